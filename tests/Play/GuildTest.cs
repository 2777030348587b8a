using Vandor.LocalServer;
using Record = Vandor.Protocol.Record;

namespace Vandor.Play.Tests;

public class GuildTest
{
    internal static GUILD_MARK_INFO Emblem => new() { main_guild_mark_id = 1 };

    internal static void Found(Game game, string name)
    {
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Give(game.Hero("Ash"), [(1, 5000)]);
            return true;
        });
        GamePacket.instance.SendReq_CreateGuild(name, Emblem, GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO);
        game.Until(() => GetMyCharInfo()._guildInfo.guild_basic_info?.guild_name == name, "a guild of his own");
    }

    [Fact]
    public void AGuildBuildsPaysAndGoesToWarAsItsRightsAllow()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        game.Until(() => GetMyCharInfo()._guildInfo.guild_member_info_list.Count == 2, "a second member");

        // Whoever has no right may not; once he has it, he may at once.
        var build = new PACKET_REQ_BUILD_GUILD_BUILDING
        {
            guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY,
            immediately = false,
        };
        int Build() => bryn.Ask<PACKET_ACK_BUILD_GUILD_BUILDING>(build).result;
        game.Server.Loop.Ask(() =>
        {
            game.Server.Accounts.Guilds.Single().guild_currency_info.guild_gold = 50_000;
            return true;
        });
        Assert.NotEqual(0, Build());
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        bryn.Hear<PACKET_NTF_GUILD_SYNC_INFO>();
        game.Until(
            () =>
                GetMyCharInfo()._guildInfo.guild_member_info_list.Find(member => member.char_id == bryn.Id)?.grade_type
                == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER,
            "an elder"
        );
        Assert.Equal(0, Build());
        Assert.NotEqual(0, Build());
        GameServer.Ahead += 120;
        game.Until(
            () =>
                GetMyCharInfo()
                    ._guildInfo.guild_building_info_list.Exists(building =>
                        building is { guild_building_type: GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY, guild_building_level: 1 }
                    ),
            "a foundry"
        );

        // A war without an enemy is won. The next one: the present one's applications may be about to close.
        var war = GetMyCharInfo()._guildInfo.guild_warfare_info.guild_warfare_id;
        GuildWarTest.Hurry(game, guild => guild.guild_warfare_id > war);
        GamePacket.instance.SendReq_ApplicationGuildWarfare([], GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE);
        game.Until(
            () =>
                GetMyCharInfo()._guildInfo.guild_warfare_info.guild_warfare_application_type
                == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
            "the application"
        );
        // It is told some minutes before.
        var told = GetMyCharInfo()._guildInfo.guild_warfare_info;
        told.guild_warfare_start_time -= GTimeMgr.SecondsUntil(told.guild_warfare_start_time) - 602;
        var says = StringFormatKey("UI_GuildWar_CenterNotice_Start", 10);
        game.Until(() => SceneObject.FindAll<Label>().Any(label => label.Text.Contains(says)), says);
        Assert.Null(ConstGuild.WhyNoBuilding());
        GuildWarTest.Hurry(game, guild => guild.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        game.Until(() => GetMyCharInfo()._guildInfo.guild_warfare_info.win_count == 1, "a victory without a fight");
        Assert.NotNull(ConstGuild.WhyNoBuilding());
        Assert.NotEqual(0, Build());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AMasterWhoStaysAwayIsFollowedBySomebodyWhoStillComes()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        Companion Joins(string name, int hero)
        {
            var friend = new Companion(game, name, hero);
            friend.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
            friend.Hear<PACKET_ACK_JOIN_GUILD>();
            return friend;
        }
        using var bryn = Joins("Bryn", 2);
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        using var cole = Joins("Cole", 3);
        long Master() => game.Server.Loop.Ask(() => game.Server.Accounts.Guilds.Single().guild_basic_info.guild_master_char_id);
        // The elder, too, has stopped coming.
        bryn.Dispose();
        var ash = GetMyCharInfo()._charId;
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.PlayerCount) == 1, "two who have gone");
        GameServer.Ahead += 29 * 86400;
        game.Settle(2);
        Assert.Equal(ash, Master());
        GameServer.Ahead += 2 * 86400;
        game.Until(() => Master() == cole.Id, "another master", 10);
        GameServer.Ahead += 86400;
        game.Settle(2);
        Assert.Equal(cole.Id, Master());
    }

    [Fact]
    public void MembersShareWhatTheirTradingPostHas()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 6);
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        PACKET_REQ_BUY_GOODS Elixirs(int amount) =>
            new()
            {
                goods_list =
                {
                    new GOODS_AMOUNT
                    {
                        shop_id = 95,
                        goods_id = 9502,
                        amount = amount,
                    },
                },
            };
        int Buy(int amount) => bryn.Ask<PACKET_ACK_BUY_GOODS>(Elixirs(amount)).result;
        var post = new GUILD_BUILDING_INFO
        {
            guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST,
            guild_building_level = 1,
        };
        game.Server.Loop.Ask(() =>
        {
            game.Server.Accounts.Guilds.Single().guild_building_info_list.Add(post);
            foreach (var name in (string[])["Ash", "Bryn"])
                game.Server.Game.Give(game.Hero(name), (8, 1000));
            return true;
        });
        GetMyCharInfo()._guildInfo.guild_building_info_list.Add(post);
        Assert.Equal(141243, Buy(1));
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetMyCharInfo()._guildInfo.guild_basic_info.guild_id });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();

        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        ShopUIWnd.instance.ShowShopWindow(95, 0);
        var elixir = GExcelTableMgr.GoodsTable.TryGetData(9502);
        Assert.Equal(10, ConstShop.GetRemainPurchaseCount(elixir));
        Assert.Equal(0, Buy(4));
        game.Until(() => ConstShop.GetRemainPurchaseCount(elixir) == 6, "word of what she took");
        using (var kept = game.AfterRestart())
            Assert.Equal(4, kept.Realm.GuildBooks.Values.Single().Purchases[9502].Count);
        GamePacket.instance.SendReq_BuyGoods(9502, 95, false, 7);
        GamePacket.instance.SendReq_BuyGoods(9502, 95, false, 6);
        game.Until(() => ConstItem.GetItemAmount(elixir.ItemID, true, true, true, 0) == 6, "the rest");
        Assert.NotEqual(0, Buy(1));
        Assert.Equal(0, ConstShop.GetRemainPurchaseCount(elixir));
    }

    [Fact]
    public void GuildsOfTheServersPeopleTakeInWhomTheyWant()
    {
        using var game = new Game(options => options.People = 60);
        using var bryn = new Companion(game, "Bryn", 2);
        var guilds = game.Server.Loop.Ask(() =>
            game.Server.Accounts.Guilds.ToDictionary(guild => guild.guild_basic_info.guild_name, guild => guild.guild_basic_info.guild_id)
        );
        Assert.Equal(5, guilds.Count);
        int Ask(string guild) =>
            bryn.Ask<PACKET_ACK_JOIN_REQUEST_GUILD>(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guilds[guild] }).result;
        Assert.NotEqual(0, Ask("Oldoak"));
        Assert.NotEqual(0, Ask("Highmark"));
        Assert.Equal(0, Ask("Lakeside"));
        GameServer.Ahead += 31;
        var joined = bryn.Hear<PACKET_ACK_JOIN_GUILD>().guild_info;
        Assert.Equal("Lakeside", joined.guild_basic_info.guild_name);

        // All of them go to war, and fight it out though no hero comes; whoever belongs to a victor has the blessing, too.
        List<GUILD_WARFARE_INFO> Wars() =>
            game.Server.Loop.Ask(() => game.Server.Accounts.Guilds.ConvertAll(guild => guild.guild_warfare_info));
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        game.Until(
            () =>
                Wars()
                    .TrueForAll(war => war.guild_warfare_application_type == GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE),
            "five guilds that want to fight"
        );
        // But where a hero was before the server began anew, what he did decides.
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        var fought = game.Server.Loop.Ask(() =>
        {
            var match = game.Server.Accounts.Realm.GuildWar.Matches[0];
            match.Sides[0].Warriors.Add(new() { Id = bryn.Id, Score = 1 });
            return match;
        });
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_REWARD_PROCESSING);
        Assert.Contains(Wars(), war => war.lose_count > 0);
        Assert.Single(fought.Sides.SelectMany(side => side.Warriors));
        var won = Wars()[game.Server.Accounts.Guilds.FindIndex(guild => guild.guild_basic_info.guild_name == "Lakeside")].win_count > 0;
        Assert.Equal(won, game.Server.Loop.Ask(() => game.Hero("Bryn").Character.Buffs.Count > 0));
    }

    [Fact]
    public void WhoeverComesBackToTheFinderChoosesAnewFromTheSameList()
    {
        using var game = new Game(static options => (options.People, options.Born) = (60, static hero => hero.Level = 20));
        game.Enter();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Guild, true);
        GuildUIWnd.instance.SetGuildWindow(GuildController.GuildTab.Summary);
        var finder = GuildUIWnd.instance._guildFindController;
        void Choose()
        {
            finder.GetInChildren<GuildFindScrollItem>().Get<Button>().Tap();
            game.Until(() => finder._guildInfoBoard.Owner.Active && finder.btn_join_guild.Interactable, "what it is like");
        }
        game.Until(() => finder.list.itemCount > 1, "guilds");
        var found = finder.list.itemCount;
        Choose();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        game.Settle(0.3);
        GameUIWndMgr.instance.CloseWindow();
        game.Until(() => finder.Owner.ActiveInHierarchy, "the finder again");
        Assert.False(finder._guildInfoBoard.Owner.Active || finder.btn_join_guild.Interactable);
        Choose();
        Assert.Equal(found, finder.list.itemCount);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheServersPeopleLeadAHeroesGuildOnlyWhileHeIsAway()
    {
        using var game = new Game(options => options.People = 60);
        game.Enter();
        Found(game, "Embers");
        game.Until(() => GetMyCharInfo()._guildInfo.guild_member_info_list.Count > 1, "somebody who wants to come in", 900);
        var other = GetMyCharInfo()._guildInfo.guild_member_info_list.Find(member => member.char_id != GetMyCharInfo()._charId).char_id;
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(other, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER);
        game.Until(() => GetMyCharInfo()._guildInfo.guild_basic_info.guild_master_char_id == other, "another master");
        game.Until(
            () => GetMyCharInfo()._guildInfo.guild_basic_info.guild_master_char_id == GetMyCharInfo()._charId,
            "his office again",
            15
        );
    }

    /// <summary>Somebody else's guild, which takes everybody.</summary>
    static Companion Host(Game game)
    {
        var bryn = new Companion(game, "Bryn", 2);
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Give(game.Hero("Bryn"), [(1, 5000)]);
            return true;
        });
        bryn.Say(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Ashes",
                guild_mark_info = Emblem,
                guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO,
            }
        );
        bryn.Hear<PACKET_ACK_CREATE_GUILD>();
        return bryn;
    }

    static void Join(Game game)
    {
        GamePacket.instance.SendReq_JoinRequestGuild(game.Server.Accounts.Guilds[0].guild_basic_info.guild_id);
        game.Until(ConstGuild.IsGuild, "a guild");
        game.Settle(0.2);
    }

    static T Popup<T>()
        where T : BasePopup => PopupUIWnd.TryGetPopupUI<T>(typeof(T).Name);

    static bool IsAsked => SceneObject.FindAll<BannerMsg>().Any(banner => banner.Owner.ActiveInHierarchy);

    [Fact]
    public void WhoeverIsThrownOutKeepsNothingOfTheGuildOnHisScreen()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Give(game.Hero("Ash"), [(1, 50000), (8, 1000)]);
            foreach (var kind in Enum.GetValues<GUILD_BUILDING_TYPE>())
                if (kind > GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL)
                    game.Server.Accounts.Guilds[0]
                        .guild_building_info_list.Add(new() { guild_building_type = kind, guild_building_level = 5 });
            return true;
        });
        void Open(eMenuType menu) => GameUIWndMgr.instance.OpenWindow(menu, true);
        void ThrowOut() =>
            bryn.Ask<PACKET_ACK_KICK_OUT_GUILD_MEMBER>(new PACKET_REQ_KICK_OUT_GUILD_MEMBER { char_id = GetMyCharInfo()._charId });
        (string Name, Action Open)[] all =
        [
            ("GuildRaidUIWnd", () => Open(eMenuType.GuildRaid)),
            ("GuildHalidomUIWnd", () => Open(eMenuType.GuildHalidom)),
            ("GuildCraftUIWnd", () => Open(eMenuType.GuildCraft)),
            (
                "PopupCraft",
                () =>
                    PopupCraft.SetPopupCraft(
                        GExcelTableMgr.CraftRecipeTable.arrayData.First(recipe => recipe.CraftType == (int)eCraftType.Guild)
                    )
            ),
            (
                "ShopUIWnd",
                () =>
                {
                    Open(eMenuType.Shop);
                    ShopUIWnd.instance.ShowShopWindow(95, 0);
                }
            ),
            (
                "PopupBuyGuildWarBuff",
                () =>
                {
                    Open(eMenuType.GuildWar);
                    GuildWarUIWnd.instance.mainTabs.Chose(1);
                    game.Tap("btn_grow");
                }
            ),
            ("MsgBox(Clone)", () => GuildUIWnd.instance._guildController.OnClick_LeaveGuild()),
            ("PopupGuildMission", () => Popup<PopupGuildMission>().ShowPopup(eGuildMissionTabType.Person)),
            ("PopupEditGuildGrade", () => Popup<PopupEditGuildGrade>().SetPopupEditGuildGrade()),
            ("PopupEditGuildNotification", () => Popup<PopupEditGuildNotification>().SetPopupEditGuildNotification(null)),
            ("PopupGuildBuildUpAndFix", () => Popup<PopupGuildBuildUpAndFix>().ShowPopup(GUILD_BUILDING_TYPE.GUILD_BUILDING_BANK)),
        ];
        foreach (var (name, open) in all)
        {
            Join(game);
            Open(eMenuType.Guild);
            open();
            game.Until(() => SceneObject.FindActive(name) != null, name);
            ThrowOut();
            game.Until(() => SceneObject.FindActive(name) == null, "an end of " + name, 2);
            game.Until(() => SceneObject.FindActive("GuildUIWnd") != null, "other guilds", 2);
            GameUIWndMgr.instance.CloseAllWindows();
        }

        // Nor does anybody who has a guild found one, or answer others that want him.
        Popup<PopupCreateGuild>().SetPopupCreateGuild();
        Popup<PopupCreateEmblem>().SetPopupCreateEmblem(null, true);
        Join(game);
        Assert.Null(SceneObject.FindActive("PopupCreateEmblem"));
        ThrowOut();
        bryn.Say(new PACKET_REQ_INVITE_GUILD { char_name = "Ash" });
        game.Until(() => IsAsked, "an invitation");
        Join(game);
        Assert.False(IsAsked);

        // Whoever wasn't taken may ask again.
        ThrowOut();
        var guild = game.Server.Accounts.Guilds[0];
        game.Server.Loop.Ask(() => guild.guild_join_requirement_info.auto_join = false);
        Open(eMenuType.Guild);
        var finder = GuildUIWnd.instance._guildFindController;
        game.Until(() => finder.list.itemCount == 1, "the only guild");
        finder.GetInChildren<GuildFindScrollItem>().Get<Button>().Tap();
        game.Settle(1);
        // Many click twice, and don't mean to take back at once what they have asked.
        game.Click("btn_join_guild", 2);
        game.Settle(0.5);
        bool IsRequested() => ConstGuild.IsRequestedGuild(guild.guild_basic_info.guild_id);
        void Refuse()
        {
            bryn.Say(new PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD { char_id = GetMyCharInfo()._charId, accept = false });
            game.Until(() => !IsRequested(), "a no", 5);
        }
        Assert.True(IsRequested());
        Refuse();
        // Nor when the answer comes while the button is down for the second time.
        game.Settle(1);
        game.Platform.Next.Held[(int)Key.Mouse0] = true;
        game.Settle(0.1);
        GamePacket.instance.SendReq_JoinRequestGuild(guild.guild_basic_info.guild_id);
        game.Until(IsRequested, "the answer", 5);
        game.Platform.Next.Held[(int)Key.Mouse0] = false;
        game.Settle(0.5);
        Assert.True(IsRequested());
        Refuse();
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void WhoeverLosesARightStopsWhatNeedsIt()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        using var cole = new Companion(game, "Cole", 3);
        Join(game);
        cole.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetCurrentGuildID() });
        cole.Hear<PACKET_ACK_JOIN_GUILD>();
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        void Stand(GUILD_MEMBER_GRADE_TYPE rank)
        {
            bryn.Say(new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE { char_id = GetMyCharInfo()._charId, grade_type = rank });
            game.Until(() => ConstGuild.GetMyGuildGradeType() == rank, "another rank");
            game.Settle(0.2);
        }
        void Open(eMenuType menu)
        {
            GameUIWndMgr.instance.OpenWindow(menu, true);
            game.Settle(0.2);
        }
        (string Name, Action Open)[] all =
        [
            (
                "popup_guildwar_join",
                () =>
                {
                    Open(eMenuType.GuildWar);
                    GuildWarUIWnd.instance.OnClickRequestGuildWar();
                }
            ),
            (
                "popup_guildwar_buff_select",
                () =>
                {
                    Open(eMenuType.GuildWar);
                    GuildWarUIWnd.instance.Decide(joins: true);
                }
            ),
            (
                "MsgBox(Clone)",
                () =>
                {
                    Open(eMenuType.Guild);
                    GuildUIWnd.instance.SetGuildWindow(GuildController.GuildTab.Member);
                    game.Tap("btn_kick");
                }
            ),
            ("PopupChangeGuildGrade", () => Popup<PopupChangeGuildGrade>().SetPopupChangeGuildGrade(ConstGuild.GetGuildMember(cole.Id))),
            ("PopupEditGuildNotification", () => Popup<PopupEditGuildNotification>().SetPopupEditGuildNotification(null)),
        ];
        foreach (var (name, open) in all)
        {
            Stand(GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
            open();
            game.Until(() => SceneObject.FindActive(name) != null, name);
            Stand(GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_NORMAL);
            Assert.True(SceneObject.FindActive(name) == null, name);
            GameUIWndMgr.instance.CloseAllWindows();
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AGuildThatIsNoMoreLeavesNobodyBehind()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        GUILD_WARFARE_INFO Rival() => game.Server.Accounts.Guilds[0].guild_warfare_info;
        void Leave()
        {
            GamePacket.instance.SendReq_LeaveGuild();
            game.Until(() => !ConstGuild.IsGuild(), "nothing left of it");
        }
        void GoTo(int zone) => game.Until(() => GetCurrentZoneID() == zone && Globals.isEnteredZone, $"zone {zone}", 60);

        var raid = GExcelTableMgr.ZoneInstanceTable.arrayData.First(row => row.InstanceType == (int)eInstanceType.Raid_Guild).ZoneID;
        foreach (var zone in (int[])[Zone_GuildFort, raid])
        {
            Found(game, "Embers");
            ConstGuild.EnterZone(zone);
            GoTo(zone);
            Leave();
            GoTo(10);
        }

        // In a war the other side has won; what it does to the walls that still stand counts for nothing.
        Found(game, "Embers");
        GuildWarTest.GoToWar(game, bryn);
        bryn.Say(new PACKET_REQ_JOIN_GUILD_WARFARE { zoneid = 11000 });
        bryn.Hear<PACKET_ACK_MOVE_ZONE>();
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        bryn.Hear<PACKET_ACK_ENTERED_ZONE>();
        Leave();
        game.Until(() => PopupDungeonResult.IsOpen, "the end", 10);
        Assert.Equal(1, Rival().win_count);
        Assert.Equal(DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR, bryn.Hear<PACKET_ACK_COMPLETE_DUNGEON_REWARD>().complete_type);
        game.Server.Loop.Ask(() =>
        {
            var zone = game.Hero("Bryn").Zone;
            game.Server.Game.Fall(game.Hero("Bryn"), zone.Monsters.First(monster => monster.Building != null));
            return true;
        });
        GoTo(10);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void WhatOthersChangeLeavesWhatSomebodyIsDoingInHisHands()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetCurrentGuildID() });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        game.Server.Loop.Ask(() =>
        {
            foreach (var name in (string[])["Ash", "Bryn"])
                game.Server.Game.Give(game.Hero(name), [(1, 50000)]);
            return true;
        });

        // He writes on in a notice that she removes, and adds it anew.
        GamePacket.instance.SendReq_AddGuildNotification("Tonight", "At the gate.", false);
        List<GUILD_NOTIFICATION_INFO> Notices() => ConstGuild.GetMyGuildInfo().guild_notification_info_list;
        game.Until(() => Notices().Count == 1, "a notice");
        Popup<PopupEditGuildNotification>().SetPopupEditGuildNotification(Notices()[0]);
        Popup<PopupEditGuildNotification>().input_desc.Text = "At the gate, with torches.";
        bryn.Say(new PACKET_REQ_REMOVE_GUILD_NOTIFICATION { notification_id = Notices()[0].notification_id });
        game.Until(() => Notices().Count == 0, "no notice");
        game.Tap("btn_confirm");
        game.Until(() => Notices() is [{ notification_message: "At the gate, with torches." }], "his notice");

        // She lets a buff grow until there is less room than he wants to pay for.
        GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);
        GuildWarUIWnd.instance.mainTabs.Chose(1);
        game.Tap("btn_grow");
        var popup = Popup<PopupBuyGuildWarBuff>();
        popup.slider.Value = 1;
        popup.OnChange_Count();
        var (buff, wanted) = (ConstGuild.GetGuildWarBuffList_byType(1)[0], popup.txt_count.Text);
        Assert.Equal(
            0,
            bryn.Ask<PACKET_ACK_GROW_GUILD_SUPPORT>(new PACKET_REQ_GROW_GUILD_SUPPORT { buff_group_id = buff.buff_id, add_exp = 20 }).result
        );
        game.Settle(0.5);
        Assert.NotEqual(wanted, popup.txt_count.Text);
        PopupUIMgr.instance.CloseAllPopup();

        // He wants to join a raid, and leaves his party for it. It ends while he is asked, and he opens no other.
        var raid = GExcelTableMgr.ZoneInstanceTable.arrayData.First(row => row.InstanceType == (int)eInstanceType.Raid_Guild).ZoneID;
        bryn.Say(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" });
        game.Tap("banner_msg/btn_ok");
        game.Until(ConstParty.IsParty, "a party");
        Assert.Equal(
            0,
            bryn.Ask<PACKET_ACK_OPEN_GUILD_RAID>(new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = raid } }).result
        );
        game.Until(ConstGuild.IsOpenGuildRaidNow, "a raid");
        ConstGuild.EnterZone(raid);
        game.Server.Loop.Ask(() => game.Hero("Bryn").Zone.Run.Status = DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE);
        game.Until(() => !ConstGuild.IsOpenGuildRaidNow(), "its end");
        game.Tap("btnYES");
        game.Settle(2);
        Assert.False(ConstGuild.IsOpenGuildRaidNow());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void NobodyGetsFromAGuildWhatIsntHis()
    {
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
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
        game.Until(
            () =>
                GetMyCharInfo()
                    ._guildInfo.guild_member_info_list.Count(member =>
                        member.grade_type == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER
                    ) == 2,
            "two elders"
        );
        game.Server.Loop.Ask(() => Guild().guild_currency_info.guild_gold = 800);
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);

        int Notice(string title, string text) =>
            bryn.Ask<PACKET_ACK_ADD_GUILD_NOTIFICATION>(
                new PACKET_REQ_ADD_GUILD_NOTIFICATION { notification_title = title, notification_message = text }
            ).result;
        int Grow(long points) =>
            bryn.Ask<PACKET_ACK_GROW_GUILD_SUPPORT>(new PACKET_REQ_GROW_GUILD_SUPPORT { buff_group_id = 11, add_exp = points }).result;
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
        int Build(Companion who, GUILD_BUILDING_TYPE type) =>
            who.Ask<PACKET_ACK_BUILD_GUILD_BUILDING>(
                new PACKET_REQ_BUILD_GUILD_BUILDING { guild_building_type = type, immediately = false }
            ).result;
        int Harvest() =>
            bryn.Ask<PACKET_ACK_HARVEST_GUILD_CURRENCY>(
                new PACKET_REQ_HARVEST_GUILD_CURRENCY { guild_building_type = GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY }
            ).result;

        // An elder who wants to be more, or what his rank doesn't hold.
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
                // A winner's buff isn't the tower's.
                bryn.Ask<PACKET_ACK_APPLICATION_GUILD_WARFARE>(
                    new PACKET_REQ_APPLICATION_GUILD_WARFARE
                    {
                        guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
                        buff_group_id_list = { 1 },
                    }
                ).result,
                Harvest(),
                // His guild takes no part.
                bryn.Ask<PACKET_ACK_JOIN_GUILD_WARFARE>(new PACKET_REQ_JOIN_GUILD_WARFARE { zoneid = 11000 }).result,
            ],
            result => Assert.NotEqual(0, result)
        );
        Assert.Equal(800, game.Server.Loop.Ask(() => Guild().guild_currency_info.guild_gold));

        // Two spend the same money: the second one finds too little.
        Assert.Equal(0, Build(bryn, GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY));
        Assert.NotEqual(0, Build(cole, GUILD_BUILDING_TYPE.GUILD_BUILDING_BANK));
        Assert.Equal(200, game.Server.Loop.Ask(() => Guild().guild_currency_info.guild_gold));
        GameServer.Ahead += 120;
        game.Until(() => Harvest() == 0, "the foundry's first yield");
        Assert.NotEqual(0, Harvest());

        // The master goes, and the guild has another. What was his alone is now open to the next, but for nonsense.
        GamePacket.instance.SendReq_LeaveGuild();
        game.Until(() => !ConstGuild.IsGuild(), "a way out");
        Assert.Equal(bryn.Id, game.Server.Loop.Ask(() => Guild().guild_basic_info.guild_master_char_id));
        Assert.NotEqual(0, Emblem(9999));
        Assert.NotEqual(0, Name("[ff0000]"));
        Assert.Equal(0, Name("Sparks"));
        Assert.Empty(game.Lines.Errors);
    }
}
