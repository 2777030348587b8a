/*
 * Plays guild scenarios in which somebody else changes or ends the player's guild while he uses
 * it, and checks that his client follows. A test creates a Game, enters it, and gets a guild
 * either from Host, where the Companion Bryn is master and Join makes the player a member, or from
 * Found, where he is master himself. Companions then send raw packets as other players, while the
 * player's side is driven through the client's windows and popups. Server data is changed inside
 * Server.Loop. The client learns of changes later, so the tests poll with Until or wait with
 * Settle before they assert.
 */
using static Vandor.Play.Tests.GuildTest;

namespace Vandor.Play.Tests;

/// <summary>Tests of changes that others make in a guild, or of its end, while the player is using one of its pages.</summary>
public class GuildNewsTest
{
    /// <summary>Another player with a guild that accepts everybody.</summary>
    static Companion Host(Game game)
    {
        // The companion belongs to the caller, who must dispose it. The tests do so with "using
        // var".
        var bryn = new Companion(game, "Bryn", 2);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Bryn"), [(1, 5000)]);
        });
        // Automatic acceptance matters here: Join waits for membership without any answer from
        // Bryn, so with another requirement its wait would not end.
        bryn.Say(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Ashes",
                guild_mark_info = Emblem,
                guild_join_requiredment_type = GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO,
            }
        );
        // Waiting for the answer makes sure that the guild exists on the server before a caller
        // reads Guilds[0].
        bryn.Hear<PACKET_ACK_CREATE_GUILD>();
        return bryn;
    }

    /// <summary>
    /// Joins the guild at index 0 of the server's list, so Bryn's guild must have been founded
    /// before any other. Until waits for the client's own view of the membership, and the short
    /// pause afterwards lets windows react, which some callers check without another wait.
    /// </summary>
    static void Join(Game game)
    {
        GamePacket.instance.SendReq_JoinRequestGuild(game.Server.Accounts.Guilds[0].guild_basic_info.guild_id);
        game.Until(ConstGuild.IsGuild, "a guild");
        game.Settle(0.2);
    }

    /// <summary>
    /// Taken from the zone table, so the tests follow its data. First throws if the table has no
    /// guild raid.
    /// </summary>
    static int Raid => GExcelTableMgr.ZoneInstanceTable.arrayData.First(row => row.InstanceType == (int)eInstanceType.Raid_Guild).ZoneID;

    /// <summary>
    /// Looks a popup up by the name of its class, so T must be named exactly as the popup is
    /// registered.
    /// </summary>
    static T Popup<T>()
        where T : BasePopup => PopupUIWnd.TryGetPopupUI<T>(typeof(T).Name);

    /// <summary>
    /// Banners can be found while they are hidden, so one counts as a question to the player only
    /// while its object and the parents above it are active.
    /// </summary>
    static bool IsAsked => SceneObject.FindAll<BannerMsg>().Any(banner => banner.Owner.ActiveInHierarchy);

    /// <summary>
    /// Opens one guild page after another as a member, has Bryn expel the player and expects the
    /// page to close by itself. Afterwards it checks the popups and banners that joining a guild
    /// must remove, and then an application that is refused and repeated.
    /// </summary>
    [Fact]
    public void RemovalFromAGuildClosesItsPages()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        // Done before the first Join, so that the player finds the buildings when he becomes a
        // member. The comparison uses the order of the enum: the guild hall and any kind below it
        // are left out, and the kinds above it are added at level 5.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Ash"), [(1, 50000), (8, 1000)]);
            foreach (var kind in Enum.GetValues<GUILD_BUILDING_TYPE>())
                if (kind > GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL)
                    game.Server.Accounts.Guilds[0]
                        .guild_building_info_list.Add(new() { guild_building_type = kind, guild_building_level = 5 });
        });
        void Open(eMenuType menu) => GameUIWndMgr.instance.OpenWindow(menu, true);
        // Ask returns with the server's answer to Bryn. The player's client may not have heard of
        // it yet, so callers still have to wait for the effect.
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
                    // The shop window has to be open before its instance can be told which shop to
                    // show.
                    Open(eMenuType.Shop);
                    ShopUIWnd.instance.ShowShopWindow(99, 0);
                }
            ),
            (
                "PopupBuyGuildWarBuff",
                () =>
                {
                    Open(eMenuType.GuildWar);
                    // The button that opens the popup is on this tab, so the window, the tab and
                    // the tap must come in this order.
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
            // The round before ended with an expulsion, so the player has to become a member again
            // first.
            Join(game);
            Open(eMenuType.Guild);
            open();
            // Without this wait, a page that did not open at all would pass the check for its
            // disappearance below.
            game.Until(() => SceneObject.FindActive(name) != null, name);
            ThrowOut();
            game.Until(() => SceneObject.FindActive(name) == null, "an end of " + name, 2);
            // The guild window itself stays open. It was opened as a member's window and must now
            // serve a player without a guild.
            game.Until(() => SceneObject.FindActive("GuildUIWnd") != null, "other guilds", 2);
            // Leftover windows would otherwise be found in the next round, or cover what it opens.
            GameUIWndMgr.instance.CloseAllWindows();
        }

        // A hero who joins a guild can't found one or answer other guilds' invitations any more.
        Popup<PopupCreateGuild>().SetPopupCreateGuild();
        // The emblem popup is opened on top of the one for founding a guild. Its disappearance
        // after joining is what the test looks at.
        Popup<PopupCreateEmblem>().SetPopupCreateEmblem(null, true);
        Join(game);
        Assert.Null(SceneObject.FindActive("PopupCreateEmblem"));
        ThrowOut();
        // The text is compared in the client's current language, so the check doesn't depend on a
        // certain translation.
        game.Until(
            () => Game.Text("PopupMessage/system_msg/txt_msg") == GetLanguageText("GameMsgNotice_Guild_Kick"),
            "the notice of his expulsion"
        );
        bryn.Say(new PACKET_REQ_INVITE_GUILD { char_name = "Ash" });
        game.Until(() => IsAsked, "an invitation");
        // He joins directly and not through the banner, so the banner has to vanish because of the
        // membership and not because it was answered.
        Join(game);
        Assert.False(IsAsked);

        // A hero whose application was refused may apply again.
        ThrowOut();
        var guild = game.Server.Accounts.Guilds[0];
        // From here on an application stays open until Bryn answers it, where it made him a member
        // at once before. The change is made on the server's loop, which owns this data.
        game.Server.Loop.Ask(() => guild.guild_join_requirement_info.auto_join = false);
        Open(eMenuType.Guild);
        var finder = GuildUIWnd.instance._guildFindController;
        // Bryn's guild is the only one in this game, so one entry means that the list has arrived
        // and the first item is hers.
        game.Until(() => finder.list.itemCount == 1, "the only guild");
        finder.GetInChildren<GuildFindScrollItem>().Get<Button>().Tap();
        game.Settle(1);
        // A double click must not withdraw the application at once.
        game.Click("btn_join_guild", 2);
        game.Settle(0.5);
        // Asks the client for its own record of the application, which is what the window's button
        // depends on.
        bool IsRequested() => ConstGuild.IsRequestedGuild(guild.guild_basic_info.guild_id);
        // Say doesn't wait for an answer, so the wait for the client's record to be cleared is
        // what tells that the refusal has arrived.
        void Refuse()
        {
            bryn.Say(new PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD { char_id = GetMyCharInfo()._charId, accept = false });
            game.Until(() => !IsRequested(), "a no", 5);
        }
        Assert.True(IsRequested());
        Refuse();
        // The second click also has no effect if the answer arrives while the button is held down for it.
        game.Settle(1);
        // The press begins before the application exists and the release comes after the answer.
        // The request is sent directly, so that the answer surely falls between the two. A click
        // completed by the release must not withdraw it.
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

    /// <summary>
    /// Raises the player to elder, opens a page that needs this rank, lowers him to a normal member
    /// and expects the page to be gone. Cole is there as the member whom an elder can expel or give
    /// another rank.
    /// </summary>
    [Fact]
    public void LosingAGuildRankClosesPagesThatNeedIt()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        using var cole = new Companion(game, "Cole", 3);
        Join(game);
        // The guild's ID comes from the player's client, so he must have joined before Cole can
        // ask for the same guild.
        cole.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetCurrentGuildID() });
        cole.Hear<PACKET_ACK_JOIN_GUILD>();
        // The first two pages belong to the application for a war, so the war has to be in that
        // state before they are opened.
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        // Bryn, as master, changes the rank. The wait is for the client's own view of it, and the
        // pause gives open pages time to react, because the check after the second call doesn't
        // wait any more.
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
            // The round before left him a normal member, who could not open the next page.
            Stand(GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
            open();
            game.Until(() => SceneObject.FindActive(name) != null, name);
            Stand(GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_NORMAL);
            // The name is passed as the message, so that a failure tells which page stayed open.
            Assert.True(SceneObject.FindActive(name) == null, name);
            GameUIWndMgr.instance.CloseAllWindows();
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The player founds guilds and leaves them while he is in the fort, in a raid or at war. The
    /// first two must send him back to zone 10, the last must end with a victory for Bryn's guild.
    /// </summary>
    [Fact]
    public void DissolvingAGuildEndsItsRaidFortAndWar()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        // Bryn's guild was founded first and so has index 0. The record is read anew at each call,
        // so the check sees the state of that moment.
        GUILD_WARFARE_INFO Rival() => game.Server.Accounts.Guilds[0].guild_warfare_info;
        void Leave()
        {
            GamePacket.instance.SendReq_LeaveGuild();
            game.Until(() => !ConstGuild.IsGuild(), "nothing left of it");
        }

        foreach (var zone in (int[])[Zone_GuildFort, Raid])
        {
            // Leave ended the guild of the round before, so it is founded again, under the same
            // name.
            Found(game, "Embers");
            ConstGuild.EnterZone(zone);
            game.Arrive(zone);
            Leave();
            game.Arrive(10);
        }

        // If a guild is dissolved during a war, the other side has won. What happens to the remaining buildings doesn't matter then.
        Found(game, "Embers");
        GuildWarTest.GoToWar(game, bryn);
        // A companion has no client that loads zones, so the test plays the whole exchange: ask to
        // join, hear of the move, report that loading is done, and hear of the entry.
        bryn.Say(new PACKET_REQ_JOIN_GUILD_WARFARE { zoneid = 11000 });
        bryn.Hear<PACKET_ACK_MOVE_ZONE>();
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        bryn.Hear<PACKET_ACK_ENTERED_ZONE>();
        Leave();
        game.Until(() => PopupDungeonResult.IsOpen, "the end", 10);
        // The departure alone must decide the war, since no building was destroyed by this test
        // until now.
        Assert.Equal(1, Rival().win_count);
        Assert.Equal(DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR, bryn.Hear<PACKET_ACK_COMPLETE_DUNGEON_REWARD>().complete_type);
        game.Server.Loop.Do(() =>
        {
            var zone = game.Hero("Bryn").Zone;
            // Lets one of the buildings that still stand fall after the decision. First throws if
            // none is left, so this also shows that the war didn't end by their destruction.
            game.Server.Game.Of<Combat>().Fall(game.Hero("Bryn"), zone.Monsters.First(monster => monster.Building != null));
        });
        // The player goes back to zone 10 after the result, and the late fall of the building must
        // not have caused an error.
        game.Arrive(10);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Unlike the dissolution above, the guild lives on here and just the player is expelled, once
    /// in the raid and once in the war. Both times he must be taken back to zone 10.
    /// </summary>
    [Fact]
    public void RemovalFromAGuildLeavesItsRaidAndWar()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        using var bryn = Host(game);
        using var cole = new Companion(game, "Cole", 3);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero("Cole"), [(1, 5000)]);
        });
        // Cole's guild is the opponent for the war. It is founded after Bryn's, so Guilds[0],
        // which Join uses, is still hers.
        cole.Ask<PACKET_ACK_CREATE_GUILD>(new PACKET_REQ_CREATE_GUILD { guild_name = "Sparks", guild_mark_info = Emblem });
        // Arriving first makes sure that the expulsion meets him inside the zone. The answer to
        // Bryn isn't awaited, because the return to zone 10 is the proof.
        void ThrowOutOf(int zone)
        {
            game.Arrive(zone);
            bryn.Say(new PACKET_REQ_KICK_OUT_GUILD_MEMBER { char_id = GetMyCharInfo()._charId });
            game.Arrive(10);
        }

        Join(game);
        bryn.Ask<PACKET_ACK_OPEN_GUILD_RAID>(new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = Raid } });
        // The client must know that the raid is open before it is asked to enter it.
        game.Until(ConstGuild.IsOpenGuildRaidNow, "a raid");
        ConstGuild.EnterZone(Raid);
        ThrowOutOf(Raid);

        Join(game);
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
        // Both guilds apply, so that the war has two sides and is not won at once for lack of an
        // opponent.
        foreach (var master in (Companion[])[bryn, cole])
            master.Ask<PACKET_ACK_APPLICATION_GUILD_WARFARE>(
                new PACKET_REQ_APPLICATION_GUILD_WARFARE
                {
                    guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
                }
            );
        GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
        ConstGuild.EnterZone(11000);
        ThrowOutOf(11000);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The roles are reversed: the player is master and Bryn, as an elder, changes things while he
    /// is in the middle of an input. His text must survive, his selection must be adjusted, and an
    /// outdated answer must have no effect.
    /// </summary>
    [Fact]
    public void ChangesByOtherMembersKeepThePlayersInput()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 20);
        game.Enter();
        Found(game, "Embers");
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = GetCurrentGuildID() });
        bryn.Hear<PACKET_ACK_JOIN_GUILD>();
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(bryn.Id, GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_ELDER);
        game.Server.Loop.Do(() =>
        {
            foreach (var name in (string[])["Ash", "Bryn"])
                game.Server.Game.Of<Belongings>().Give(game.Hero(name), [(1, 50000)]);
        });

        // The player edits a notice that Bryn deletes meanwhile: saving it adds it again.
        GamePacket.instance.SendReq_AddGuildNotification("Tonight", "At the gate.", false);
        // Fetches the list at each call, because a list kept from before might not show later
        // changes.
        List<GUILD_NOTIFICATION_INFO> Notices() => ConstGuild.GetMyGuildInfo().guild_notification_info_list;
        game.Until(() => Notices().Count == 1, "a notice");
        Popup<PopupEditGuildNotification>().SetPopupEditGuildNotification(Notices()[0]);
        Popup<PopupEditGuildNotification>().input_desc.Text = "At the gate, with torches.";
        bryn.Say(new PACKET_REQ_REMOVE_GUILD_NOTIFICATION { notification_id = Notices()[0].notification_id });
        game.Until(() => Notices().Count == 0, "no notice");
        game.Tap("btn_confirm");
        // The pattern matches exactly one notice with the new text, so a duplicate or the old text
        // would fail.
        game.Until(() => Notices() is [{ notification_message: "At the gate, with torches." }], "his notice");

        // Bryn raises a buff's level, so that the player can buy fewer levels than he has selected.
        GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);
        GuildWarUIWnd.instance.mainTabs.Chose(1);
        game.Tap("btn_grow");
        var popup = Popup<PopupBuyGuildWarBuff>();
        // The slider is moved to 1 by code, and the popup's handler is called by hand to work out
        // the count for that position.
        popup.slider.Value = 1;
        popup.OnChange_Count();
        var (buff, wanted) = (ConstGuild.GetGuildWarBuffList_byType(1)[0], popup.txt_count.Text);
        Assert.Equal(
            0,
            bryn.Ask<PACKET_ACK_GROW_GUILD_SUPPORT>(new PACKET_REQ_GROW_GUILD_SUPPORT { buff_group_id = buff.buff_id, add_exp = 20 }).result
        );
        game.Settle(0.5);
        // Bryn's 20 points leave less to buy, so the count shown must have changed although the
        // player didn't touch the slider.
        Assert.NotEqual(wanted, popup.txt_count.Text);
        PopupUIMgr.instance.CloseAllPopup();

        // To join a raid, the hero has to leave his party. The raid ends while the player is asked, and his answer must not open another
        // one.
        bryn.Say(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" });
        game.Tap("banner_msg/btn_ok");
        game.Until(ConstParty.IsParty, "a party");
        Assert.Equal(
            0,
            bryn.Ask<PACKET_ACK_OPEN_GUILD_RAID>(new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = Raid } }).result
        );
        game.Until(ConstGuild.IsOpenGuildRaidNow, "a raid");
        // Because he is in a party, this doesn't enter at once but opens the question that is
        // answered with "btnYES" below.
        ConstGuild.EnterZone(Raid);
        // Ends the raid on the server while the question is open. Bryn's zone is the raid, since
        // Bryn opened it.
        game.Server.Loop.Ask(() => game.Hero("Bryn").Zone.Run.Status = DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE);
        game.Until(() => !ConstGuild.IsOpenGuildRaidNow(), "its end");
        game.Tap("btnYES");
        // The check below is for something that must not happen, so a raid opened by mistake needs
        // time to become known first.
        game.Settle(2);
        Assert.False(ConstGuild.IsOpenGuildRaidNow());
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Cuts the player's connection twice, and the second time he is expelled before he signs in
    /// again. The order matters: after an expulsion he would have no guild left for the round that
    /// expects him to keep it.
    /// </summary>
    [Fact]
    public void AMemberWhoSignsInAgainKnowsWhetherHeIsStillOne()
    {
        using var game = new Game();
        game.SpareLine("This test ends the session itself, at a certain moment.");
        game.Enter();
        using var bryn = Host(game);
        Join(game);
        foreach (var isExpelled in (bool[])[false, true])
        {
            game.Server.Loop.Do(() =>
            {
                // The session is found by the name of the character that it belongs to, so Bryn's
                // connection stays open.
                game.Server.Game.Wire.Sessions.First(static session => session.Owner is Player { Character.Name: "Ash" }).Close();
            });
            game.Until(() => SceneObject.FindActive("btnOK") != null, "the notice");
            // He is offline at this moment and can't hear of it, so his client has to learn it
            // from signing in.
            if (isExpelled)
                bryn.Ask<PACKET_ACK_KICK_OUT_GUILD_MEMBER>(new PACKET_REQ_KICK_OUT_GUILD_MEMBER { char_id = GetMyCharInfo()._charId });
            game.Tap("btnOK");
            // The flags alone could be right before the hero stands in his zone again, so the
            // player object must exist too.
            game.Until(
                static () => !ReConnectUIMgr.IsSigningIn && !Globals.isReconnect && Globals.isEnteredZone && GetCurrentPlayer() != null,
                "his place again"
            );
            game.Settle(1);
            Assert.Equal(!isExpelled, ConstGuild.IsGuild());
        }
    }

    /// <summary>
    /// A raid without heroes in it ends after a while. Cole is told to move there shortly before
    /// that and needs longer to load than the time that was left, and must still be let in.
    /// </summary>
    [Fact]
    public void ARaidWaitsForAHeroWhoIsStillLoading()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.SpareLine("The test joins in the raid's last seconds, and the raid also ends during a disconnect.");
        game.Enter();
        using var bryn = Host(game);
        using var cole = new Companion(game, "Cole", 3);
        cole.Say(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = game.Server.Accounts.Guilds[0].guild_basic_info.guild_id });
        cole.Hear<PACKET_ACK_JOIN_GUILD>();
        // Bryn opens the raid and never finishes loading.
        bryn.Ask<PACKET_ACK_OPEN_GUILD_RAID>(new PACKET_REQ_OPEN_GUILD_RAID { dungeon_option = new() { zone_id = Raid } });
        // Joining 2 seconds before the limit and loading for 4 seconds puts the entry about 2
        // seconds after the time at which the empty raid would have ended.
        game.Settle(Copies.EmptyLasts - 2);
        cole.Say(new PACKET_REQ_JOIN_GUILD_RAID { zoneid = Raid });
        Assert.Equal(Raid, cole.Hear<PACKET_ACK_MOVE_ZONE>().zone_id);
        game.Settle(4);
        cole.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        Assert.Equal(Raid, cole.Hear<PACKET_ACK_ENTERED_ZONE>().zone_id);
    }

    /// <summary>The newest page of the log is requested again when the guild changes, here together with an older one.</summary>
    [Fact]
    public void AChangeInTheGuildKeepsTheOlderPagesOfItsLog()
    {
        // The log's whole length. The loop below writes 49 entries, for the levels 2 to 50, and
        // the total of 50 counts one more that the guild has already.
        const int entries = 50;
        using var game = new Game();
        game.Enter();
        Found(game, "Embers");
        game.Server.Loop.Do(() =>
        {
            for (var level = 2; level <= entries; level++)
                game.Server.Game.Of<GuildBooks>()
                    .Write(game.Server.Accounts.Guilds.Single(), GUILD_LOG_TYPE.GUILD_LOG_INCREASE_LEVEL, value1: level);
        });
        GameUIWndMgr.instance.OpenWindow(eMenuType.Guild, true);
        GuildUIWnd.instance.SetGuildWindow(GuildController.GuildTab.Activity);
        var list = GuildUIWnd.instance._guildController._guildActivityBoard.list;
        game.Until(() => list.itemCount == 20, "the newest page");
        // The list grows from 20 to 40 and then to 50, because the last page has just 10 entries
        // left.
        foreach (var known in (int[])[40, entries])
        {
            // Showing the last item requests the next older page, and the change reported right
            // after it requests the newest one again. A lost page would give too few entries, and
            // one added twice too many.
            list.ScrollTo(list.itemCount - 1, instant: true);
            Records.Changed(eRecord.Guild);
            game.Settle(0.5);
            Assert.Equal(known, list.itemCount);
        }
    }
}
