/*
 * Tests what a guild's members may do and what they share: ranks, buildings, wars, notices, the
 * trading post and buffs. The player, Ash, founds the guild through Found, and Companions join it
 * and send requests whose result is 0 on success. Conditions that would take long are set on the
 * server inside Server.Loop, or reached by moving the clock with GameServer.Ahead. The client is
 * then polled with Until for what it has heard. Two tests compare the game's tables and need no
 * second player. Found and Emblem also serve other test classes.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class GuildTest
{
    /// <summary>
    /// Makes a new object at each access, so no two requests share one that could be changed.
    /// </summary>
    internal static GUILD_MARK_INFO Emblem => new() { main_guild_mark_id = 1 };

    /// <summary>Founds a guild. Bots join it sooner or later, unless its master must accept them.</summary>
    internal static void Found(
        Game game,
        string name,
        GUILD_JOIN_REQUIREMENT_TYPE joining = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO
    )
    {
        // The means to found a guild have to be there before the request is sent.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Ash"), [(1, 5000)]);
        });
        GamePacket.instance.SendReq_CreateGuild(name, Emblem, joining);
        // The basic info can be null as long as he has no guild. Comparing the name makes sure
        // that the wait ends with this guild and not with an earlier one.
        game.Until(() => GetMyCharInfo()._guildInfo.guild_basic_info?.guild_name == name, "a guild of his own");
    }

    /// <summary>
    /// Follows one guild from a refused building, through a promotion and the construction, to a
    /// war that it wins for lack of an opponent. The steps build on each other: the war must come
    /// last, because nothing can be built during it.
    /// </summary>
    [Fact]
    public void GuildRightsDecideWhoBuildsAndGoesToWar()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 10);
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        game.Until(() => GetMyCharInfo()._guildInfo.guild_member_info_list.Count == 2, "a second member");

        // A member without the right to build is refused, and accepted as soon as he has it.
        var build = new PACKET_REQ_BUILD_GUILD_BUILDING
        {
            guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY,
            immediately = false,
        };
        // Sends the same request each time, so a different result can only come from a change in
        // the guild.
        int Build() => bryn.Ask<PACKET_ACK_BUILD_GUILD_BUILDING>(build).result;
        // With plenty of gold, the refusal that follows must come from Bryn's rank and not from
        // the price.
        game.Server.Loop.Do(() =>
        {
            game.Server.Accounts.Guilds.Single().guild_currency_info.guild_gold = 50_000;
        });
        Assert.NotEqual(0, Build());
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        // The promotion has reached Bryn with this packet. The player's client hears of it
        // separately and is awaited next.
        bryn.Hear<PACKET_NTF_GUILD_SYNC_INFO>();
        game.Until(
            () =>
                GetMyCharInfo()._guildInfo.guild_member_info_list.Find(member => member.char_id == bryn.Id)?.grade_type
                == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER,
            "an elder"
        );
        // A clock that is wrong for a moment must not delay the work.
        GameServer.Ahead = 365 * 86400L;
        // The work begins while the clock is a year ahead, 31,536,000 seconds, so its end is first
        // reckoned from that wrong time.
        Assert.Equal(0, Build());
        // The foundry is already being built, so the same request is refused now.
        Assert.NotEqual(0, Build());
        game.Settle(2);
        // The clock is right again. If the end of the work stayed a year away, the 120 seconds
        // added below would not finish it.
        GameServer.Ahead = 0;
        game.Settle(2);
        GameServer.Ahead += 120;
        game.Until(
            () =>
                GetMyCharInfo()
                    ._guildInfo.guild_building_info_list.Exists(building =>
                        building is { guild_building_type: GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY, guild_building_level: 1 }
                    ),
            "a foundry"
        );

        // A war without an opponent is won. This waits for the next war, because the applications for the current one may close at any
        // moment.
        var war = GetMyCharInfo()._guildInfo.guild_warfare_info.guild_warfare_id;
        // War IDs grow, so a greater one than the current means a later war, whose applications
        // have just begun.
        GuildWarTest.Hurry(game, guild => guild.guild_warfare_id > war);
        GamePacket.instance.SendReq_ApplicationGuildWarfare([], GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE);
        game.Until(
            () =>
                GetMyCharInfo()._guildInfo.guild_warfare_info.guild_warfare_application_type
                == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
            "the application"
        );
        game.SpareLine("After a disconnect the server sends the war's time again, which the test changes.");
        // The war is announced some minutes before it begins. After a dialogue, the notice has the time that is left then.
        void Pass(int left)
        {
            var war = GetMyCharInfo()._guildInfo.guild_warfare_info;
            // Shifts the start in the client's own data. With 3600 seconds left and 602 wanted, it
            // is brought forward by 2998. The 4 seconds of waiting then carry the time past a full
            // minute, here from 602 to 598, which triggers the notice for 10 minutes.
            war.guild_warfare_start_time -= GTimeMgr.SecondsUntil(war.guild_warfare_start_time) - left;
            game.Settle(4);
        }
        // Searches the labels on the screen for the notice in the current language, as it reads
        // for this number of minutes.
        bool Says(int minutes, string what = "Start") =>
            SceneObject.FindAll<Label>().Any(label => label.Text.Contains(StringFormatKey("UI_GuildWar_CenterNotice_" + what, minutes)));
        Pass(602);
        // The guild has applied, so the time left to do so doesn't matter any more.
        Assert.Equal((true, false), (Says(10), Says(5, "Reservation")));
        // The dialogue is open while the mark of 5 minutes is passed, so that notice has to wait.
        PopupDialog.instance.CallDialog(2001, GExcelTableMgr.EntityNpcTable.TryGetData(2001).DefaultDialogID);
        Pass(302);
        Pass(200);
        PopupUIMgr.instance.CloseAllPopup();
        // About 194 seconds are left now, 200 less the 4 in Pass and these 2. That is a little
        // over 3 minutes and shown as 4, while the outdated 5 must not appear.
        game.Settle(2);
        Assert.Equal((false, true), (Says(5), Says(4)));
        // Building is still allowed while the war is only announced. The same question has an
        // answer once it has begun.
        Assert.Null(ConstGuild.WhyNoBuilding());
        GuildWarTest.Hurry(game, guild => guild.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        game.Until(() => GetMyCharInfo()._guildInfo.guild_warfare_info.win_count == 1, "a victory without a fight");
        Assert.NotNull(ConstGuild.WhyNoBuilding());
        Assert.NotEqual(0, Build());
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Fills both text fields to their limits in two ways, as one long run of wide letters and as
    /// many short lines, because the first strains the width and the second the height.
    /// </summary>
    [Fact]
    public void LongNoticesAndIntroductionsAreShownInFull()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        var notice = PopupUIWnd.TryGetPopupUI<PopupEditGuildNotification>(nameof(PopupEditGuildNotification));
        notice.SetPopupEditGuildNotification(null);
        var introduction = PopupUIWnd.TryGetPopupUI<PopupEditGuildIntroduce>(nameof(PopupEditGuildIntroduce));
        introduction.SetPopupEditGuildIntroduce("");
        // Korean letters are the widest.
        foreach (var input in (TextInput[])[notice.input_desc, introduction.input_desc])
        {
            input.Text = new string('가', input.Limit);
            // The label fits its letters to the new text during a frame, so the measurement has to
            // wait.
            game.Settle(0.1);
            Assert.False(input.Label.IsCut);
            // More lines than fit even with the smallest letters must not cover the buttons below.
            input.Text = string.Join('\n', Enumerable.Repeat('가', input.Limit / 2));
            // Half as many letters as the limit, with breaks between them, stay just within it: a
            // limit of 100 gives 50 letters and 49 breaks, 99 in all.
            game.Settle(0.1);
            // The lower bound of 1 makes sure that something is printed at all, since an empty
            // label would also fit its height.
            Assert.InRange(input.Label.PrintedSize.Y, 1, input.Label.Height);
        }
    }

    /// <summary>
    /// Bryn and the player buy from one limit of 10 elixirs. The test follows it through both
    /// purchases and a restart, and then raises the building while the shop is open or hidden.
    /// </summary>
    [Fact]
    public void GuildMembersShareTheTradingPostsLimits()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        PACKET_REQ_BUY_GOODS Goods(int amount, int shop, int goods) =>
            new()
            {
                goods_list =
                {
                    new GOODS_AMOUNT
                    {
                        shop_id = shop,
                        goods_id = goods,
                        amount = amount,
                    },
                },
            };
        // By default she buys the elixir, goods 9502 of shop 95, whose shared limit is tested.
        int Buy(int amount, int shop = 95, int goods = 9502) => bryn.Ask<PACKET_ACK_BUY_GOODS>(Goods(amount, shop, goods)).result;
        static GUILD_BUILDING_INFO Post(int level) =>
            new() { guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST, guild_building_level = level };
        // This object goes into the server's list and is kept here, so that Raise can change its
        // level in place.
        var post = Post(1);
        game.Server.Loop.Do(() =>
        {
            game.Server.Accounts.Guilds.Single().guild_building_info_list.Add(post);
            foreach (var name in (string[])["Ash", "Bryn"])
                game.Server.Game.Of<Belongings>().Give(game.Hero(name), (8, 1000));
        });
        // The building was added on the server without telling anybody, so the client gets a copy
        // of its own by hand.
        GetMyCharInfo()._guildInfo.guild_building_info_list.Add(Post(1));
        // Bryn isn't a member yet and is refused. The same result comes back below for the shop of
        // a level that the guild hasn't reached.
        Assert.Equal(141243, Buy(1));
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();

        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        ShopUIWnd.instance.ShowShopWindow(95, 0);
        var elixir = GExcelTableMgr.GoodsTable.TryGetData(9502);
        Assert.Equal(10, ConstShop.GetRemainPurchaseCount(elixir));
        Assert.Equal(0, Buy(4));
        // Her 4 of 10 leave 6. The player's client must hear of that although he bought nothing
        // himself.
        game.Until(() => ConstShop.GetRemainPurchaseCount(elixir) == 6, "word of what she took");
        // Looks at the state as a restarted server would load it, because the shared count must be
        // saved with the guild.
        using (var kept = game.AfterRestart())
            Assert.Equal(4, kept.Realm.GuildBooks.Values.Single().Purchases[9502].Count);
        // With 6 left, the request for 7 must not be granted, and the one for 6 may. He ends up
        // with 6, which would not be so if both or just the larger one had succeeded.
        GamePacket.instance.SendReq_BuyGoods(9502, 95, false, 7);
        GamePacket.instance.SendReq_BuyGoods(9502, 95, false, 6);
        game.Until(() => ConstItem.GetItemAmount(elixir.ItemID, true, true, true, 0) == 6, "the rest");
        // Her 4 and his 6 have used up the 10, so even one more is refused to her, and his client
        // shows 0.
        Assert.NotEqual(0, Buy(1));
        Assert.Equal(0, ConstShop.GetRemainPurchaseCount(elixir));

        // The next level's shop sells only after the upgrade. The first level's still sells then, to members who have it open.
        Assert.Equal(141243, Buy(1, 96, 9503));
        void Raise(int level) =>
            game.Server.Loop.Do(() =>
            {
                // Changes the level and tells the members in one step of the loop, so no request
                // is handled between the two.
                post.guild_building_level = level;
                game.Server.Game.Of<Guilds>().TellGuild(game.Server.Accounts.Guilds.Single(), new() { guild_building_info = post });
            });
        Raise(2);
        game.Until(static () => ConstShop._curShopID == 96, "the next level's goods in the open window");
        Assert.Equal((0, 0), (Buy(1, 96, 9503), Buy(1, 95, 9501)));
        // The window also returns with them from behind another one.
        GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true);
        // The level rises while the inventory covers the shop, so the shop has to catch up when it
        // comes back to the front.
        Raise(3);
        game.Settle(1);
        GameUIWndMgr.instance.CloseWindow();
        Assert.True(ShopUIWnd.instance.Owner.Active && ConstShop.IsGuildShop());
        // The title belongs to the third level's shop, so returning with the goods of the second
        // would fail here.
        Assert.Equal(GetLanguageText("Shop_Guild_3"), Game.Text("PopupTopMenu/Top/spr_top_wnd/txt_title_name"));
    }

    /// <summary>
    /// A buff bought from a relic and one given for a victory are each granted at level 1 and then
    /// at level 2. After each round the hero must have exactly one effect of either kind, that of
    /// the current level.
    /// </summary>
    [Fact]
    public void LevelsOfAGuildBuffDoNotAddUp()
    {
        const int might = 1;
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        // Both characters are fetched before Bryn signs out, so her buffs can be read while she is
        // offline.
        var (hero, absent) = (game.Hero("Ash").Character, game.Hero("Bryn").Character);
        bryn.Ask<PACKET_ACK_LEAVE_CHAR>(new PACKET_REQ_LEAVE_CHAR());
        // The server's list holds this same object, so raising its level below raises the guild's
        // relic.
        var relic = new GUILD_HALIDOM_INFO { guild_halidom_id = might };
        game.Server.Loop.Do(() =>
        {
            game.Server.Accounts.Guilds.Single().guild_halidom_info_list.Add(relic);
            game.Server.Game.Of<Belongings>().Give(game.Hero(), (8, 1000));
        });
        // The blessing is bought from a relic of the first level, and again after it was raised. The other buff is for winners of a war,
        // who may be offline.
        for (var level = 1; level <= 2; level++)
        {
            // The relic's level must be set before the blessing is requested, since the effect
            // depends on it. The victory's buff is granted here directly, to the player and to the
            // absent Bryn alike.
            game.Server.Loop.Do(() =>
            {
                relic.guild_halidom_level = level;
                foreach (var winner in (Character[])[hero, absent])
                    game.Server.Game.Of<GuildBattles>().Support(winner, new() { buff_id = might, level = level });
            });
            GamePacket.instance.SendReq_BuyGuildHalidomBuff(might);
            // The two effects come from different tables, though both are found by the same ID and
            // level.
            var blessing = GExcelTableMgr.GuildHalidom.TryGetData(might, level).StatusEffectID;
            var victory = GExcelTableMgr.GuildBuffGroupLevelTable.TryGetData(might, level).StatusEffectID;
            game.Until(() => ConstItem.IsHaveBuff(blessing), "the blessing", 10);
            // The IDs are sorted and compared as a whole list, so an effect left over from level 1
            // would fail in the second round. The client's list and the server's are both checked.
            Assert.Equal([blessing, victory], GetMyCharInfo()._buffList.Select(static buff => buff._buffInfo.status_effect_id).Order());
            Assert.Equal([blessing, victory], hero.Buffs.Select(static buff => buff.Effect).Order());
            // Bryn bought no blessing, so Single also proves that the purchase affected just the
            // buyer.
            Assert.Equal(victory, absent.Buffs.Single().Effect);
            GameServer.Ahead += 1801;
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Compares the shops by the game's tables alone, without entering the game, so that an upgrade
    /// of the building can't take goods away.
    /// </summary>
    [Fact]
    public void EachLevelOfTheTradingPostSellsWhatTheOneBeforeSoldAndMore()
    {
        using var game = new Game();
        var tables = game.Server.Game.Tables;
        // A row's value is the ID of the shop for that level. Level 0 is left out, and sorting
        // makes neighbours in the list follow each other as levels.
        var levels = tables
            .GuildBuildingTable.TryGetDataListById((int)GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST)
            .Where(static row => row.BuildingLevel > 0)
            .OrderBy(static row => row.BuildingLevel)
            .Select(row => tables.ShopGoodsTable.TryGetDataListById(row.Value).ConvertAll(static sold => sold.GoodsID).ToHashSet())
            .ToList();
        // Guards the next check, which would pass with nothing to compare if the list were empty.
        Assert.Equal(5, levels.Count);
        // Pairs each level with the next, four pairs for five levels. A proper subset means that
        // nothing is dropped and at least one thing is new.
        Assert.All(levels.Zip(levels.Skip(1)), static pair => Assert.True(pair.First.IsProperSubsetOf(pair.Second)));
    }

    /// <summary>
    /// Checks that an upgrade is worth showing: for any building and level with a next one, at
    /// least one of the two values displayed must have a title and differ between the levels.
    /// </summary>
    [Fact]
    public void EachLevelOfABuildingSaysWhatItBrings()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        foreach (var row in GExcelTableMgr.GuildBuildingTable.arrayData.Where(static row => row.BuildingLevel > 0))
            if (GExcelTableMgr.GuildBuildingTable.TryGetData(row.BuildingType, row.BuildingLevel + 1) is { } next)
                Assert.Contains(
                    [1, 2],
                    number =>
                        ConstGuild.GetGuildBuildingValueTitle((GUILD_BUILDING_TYPE)row.BuildingType, number).Length > 0
                        && ConstGuild.GetGuildBuildingValue(row, number) != ConstGuild.GetGuildBuildingValue(next, number)
                );
    }

    /// <summary>
    /// Sends requests that exceed a member's rank or carry impossible values, and checks both the
    /// refusal and that the guild's gold is untouched. Later Bryn becomes master, which separates
    /// refusals because of rank from those because of the value.
    /// </summary>
    [Fact]
    public void InvalidGuildRequestsGainNothing()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        // Kept from the start, because Bryn needs it to try to expel the master.
        var ash = GetMyCharInfo()._charId;
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);
        foreach (var friend in (Companion[])[bryn, cole])
        {
            friend.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
            friend.Hear<PACKET_ACK_JOIN_GUILD>();
            GamePacket.instance.SendReq_ChangeGuildMemberGrade(friend.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        }
        GUILD_INFO Guild() => game.Server.Accounts.Guilds.Single();
        // Both promotions must have gone through, as the refusals below are meant for elders and
        // not for normal members.
        game.Until(
            () =>
                GetMyCharInfo()
                    ._guildInfo.guild_member_info_list.Count(member =>
                        member.grade_type == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER
                    ) == 2,
            "two elders"
        );
        // Enough for one building but not for two, as the purchases further down show.
        game.Server.Loop.Ask(() => Guild().guild_currency_info.guild_gold = 800);
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);

        int Notice(string title, string text) =>
            bryn.Ask<PACKET_ACK_ADD_GUILD_NOTIFICATION>(
                new PACKET_REQ_ADD_GUILD_NOTIFICATION { notification_title = title, notification_message = text }
            ).result;
        // The points are a long, so that both a negative number and a huge one can be sent.
        // Neither may lead to a gain, for example through an overflow when a price is worked out.
        int Grow(long points) =>
            bryn.Ask<PACKET_ACK_GROW_GUILD_SUPPORT>(new PACKET_REQ_GROW_GUILD_SUPPORT { buff_group_id = 11, add_exp = points }).result;
        // Hides the class's Emblem property within this test. The sign is a parameter here,
        // because a valid and an invalid one are needed.
        int Emblem(int sign) =>
            bryn.Ask<PACKET_ACK_CHANGE_GUILD_MARK>(
                new PACKET_REQ_CHANGE_GUILD_MARK { guild_mark_info = new() { main_guild_mark_id = sign } }
            ).result;
        int Name(string name) =>
            bryn.Ask<PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_NAME>(
                new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_NAME
                {
                    grade_name_info = new() { grade_type = GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_NORMAL, grade_name = name },
                }
            ).result;
        // Takes the member as a parameter, so that two of them can try to spend the same gold.
        int Build(Companion who, GUILD_BUILDING_TYPE type) =>
            who.Ask<PACKET_ACK_BUILD_GUILD_BUILDING>(
                new PACKET_REQ_BUILD_GUILD_BUILDING { guild_building_type = type, immediately = false }
            ).result;
        int Harvest() =>
            bryn.Ask<PACKET_ACK_HARVEST_GUILD_CURRENCY>(
                new PACKET_REQ_HARVEST_GUILD_CURRENCY { guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY }
            ).result;

        // A member who has just left isn't a question of rights.
        Assert.Equal(136011, bryn.Ask<PACKET_ACK_KICK_OUT_GUILD_MEMBER>(new PACKET_REQ_KICK_OUT_GUILD_MEMBER { char_id = 1 }).result);
        // Refused: an elder's requests for a higher rank or for actions that his rank doesn't allow, and invalid values.
        Assert.All(
            [
                bryn.Ask<PACKET_ACK_KICK_OUT_GUILD_MEMBER>(new PACKET_REQ_KICK_OUT_GUILD_MEMBER { char_id = ash }).result,
                bryn.Ask<PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE>(
                    new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE
                    {
                        char_id = bryn.Id,
                        grade_type = GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER,
                    }
                ).result,
                Emblem(2),
                Name("Sparks"),
                Notice("News", new string('a', 100_000)),
                Grow(-1),
                Grow(1L << 60),
                // Buff 1 is only for winners and can't be bought for a war.
                bryn.Ask<PACKET_ACK_APPLICATION_GUILD_WARFARE>(
                    new PACKET_REQ_APPLICATION_GUILD_WARFARE
                    {
                        guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
                        buff_group_id_list = { 1 },
                    }
                ).result,
                Harvest(),
                // A member can't enter the war if his guild doesn't take part.
                bryn.Ask<PACKET_ACK_JOIN_GUILD_WARFARE>(new PACKET_REQ_JOIN_GUILD_WARFARE { zoneid = 11000 }).result,
            ],
            result => Assert.NotEqual(0, result)
        );
        // None of the refused requests may have charged or added anything before it failed.
        Assert.Equal(800, game.Server.Loop.Ask(() => Guild().guild_currency_info.guild_gold));

        // Two members spend the same gold: the second one is refused.
        Assert.Equal(0, Build(bryn, GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY));
        // The foundry took 600 of the 800, so the gold that Cole's request counts on is gone.
        Assert.NotEqual(0, Build(cole, GUILD_BUILDING_TYPE.GUILD_BUILDING_BANK));
        Assert.Equal(200, game.Server.Loop.Ask(() => Guild().guild_currency_info.guild_gold));
        GameServer.Ahead += 120;
        // Each poll sends a real request, and the first one that succeeds takes the yield. That is
        // why the next request must be refused.
        game.Until(() => Harvest() == 0, "the foundry's first yield");
        Assert.NotEqual(0, Harvest());

        // When the master leaves, another member becomes master and gets his rights. Invalid values are still refused.
        GamePacket.instance.SendReq_LeaveGuild();
        game.Until(() => !ConstGuild.IsGuild(), "a way out");
        // Two elders remain, and Bryn is the one expected to succeed him.
        Assert.Equal(bryn.Id, game.Server.Loop.Ask(() => Guild().guild_basic_info.guild_master_char_id));
        // She has the right to change the emblem now, so this refusal is about the sign, which is
        // invalid.
        Assert.NotEqual(0, Emblem(9999));
        // Square brackets with a colour would act as markup wherever the name is displayed.
        Assert.NotEqual(0, Name("[ff0000]"));
        // The same name was refused while she was an elder, so it was her rank that stood in the
        // way and not the name.
        Assert.Equal(0, Name("Sparks"));
        Assert.Empty(game.Lines.Errors);
    }
}
