/*
 * Plays a full client against a server in the same process and checks rankings, fights between
 * heroes, bounties, the arena and duels from both sides. The client plays the hero Ash, while the
 * opponent in most fights in the open is Bryn, a Companion without a scene who speaks to the
 * server in packets. Tests prepare heroes on the server by passing delegates to Server.Loop, then
 * use Game.Until to wait until the client or the server has caught up. Shared helpers set the
 * scene: InTheWilds, Strike, Fell and Trace serve the hunts, and AtTheArena, Challenge and Leave
 * frame a match. A companion has no loading screen, so after a move the test itself reports Bryn
 * as playable where the server has to know it.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>
/// InTheWilds returns a game that the test still has to enter, but AtTheArena returns one that is
/// already entered. Either way the test owns the game and disposes it.
/// </summary>
public class ContestTest
{
    /// <summary>
    /// Walks through the tabs twice: first to fill the client's lists, then to see which parts
    /// change after Ash joins a guild and after the server counts again.
    /// </summary>
    [Fact]
    public void RankingsAreUpdatedFromTimeToTime()
    {
        using var game = new Game(options => options.People = 30);
        game.Enter();
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.Ranking);
        // Reads from the row of the player's own hero, which changes with the tab. Waiting for an
        // expected text here also waits for the answer that fills the row.
        string Own(string part) => Game.Text($"RankUIWnd/page/frame/mine/{part}");
        game.Until(() => Own("txt_name") == "Ash", "my own row");
        // The 30 people from the options stand above the new hero, so he comes 31st.
        Assert.Equal("31", Own("txt_ranking"));
        game.Tap("RankUIWnd/page/frame/btn_next");
        Assert.Equal("2", Game.Text("RankUIWnd/page/frame/txt_page"));
        // Of the 31 ranked heroes, 20 fit on the first page, which leaves 11 for this one.
        Assert.Equal(11, RankingUIWnd.instance.list.itemCount);

        // The hero has no points in this ranking yet.
        game.Tap("main_tabs/tab_progress");
        game.Until(() => RankingUIWnd.instance.list.itemCount > 0, "deeds");
        Assert.Equal("-", Own("txt_ranking"));
        var places = RankingUIWnd
            .instance.sub_tabs.Transform.Children.Where(static tab => tab.Owner.Active)
            .Select(static tab => tab.LocalPosition);
        // Counts positions and not tabs: if six tabs are shown and two of them lie on top of each
        // other, the result is 5.
        Assert.Equal(6, places.Distinct().Count());

        game.Tap("main_tabs/tab_guild");
        game.Until(() => RankingUIWnd.instance.list.itemCount > 0, "guilds");
        // Leaves the guild tab, whose list is now loaded, so that the next tap on it has to show
        // the kept list again with a changed row.
        game.Tap("main_tabs/tab_general");
        // The client keeps the rankings, but the row of my hero's guild changes with the guild.
        var guild = game.Server.Loop.Ask(() => game.Server.Accounts.Guilds.Find(static one => one.guild_join_requirement_info.auto_join)!);
        // The guild was picked for auto_join, so nobody has to approve the request and the wait
        // below can end without a guild master.
        GamePacket.instance.SendReq_JoinRequestGuild(guild.guild_basic_info.guild_id);
        game.Until(ConstGuild.IsGuild, "a guild");
        game.Tap("main_tabs/tab_guild");
        game.Until(() => Own("txt_name") == guild.guild_basic_info.guild_name, "its row");
        game.Tap("main_tabs/tab_general");
        game.Until(() => Own("txt_guild") == guild.guild_basic_info.guild_name, "my guild in my own row");
        game.Tap("sub_tabs/tab_2");
        game.Until(() => Own("txt_ranking") == "31", "his place by level");
        var player = game.Hero();
        // The level is raised and the heroes are ranked again in one delegate, so the new count
        // already sees level 99.
        game.Server.Loop.Do(() =>
        {
            player.Character!.Level = 99;
            game.Server.Game.Of<Rankings>().RankAnew();
        });
        // A list that has become null shows that the client dropped what it had kept. The next tap
        // on the tab then has to fetch the new ranking.
        game.Until(() => ConstRanking.GetRankingInfoList(RANKING_CATEGORY.RANKING_LEVEL) == null, "word of a new count");
        // The new count also invalidates lists that weren't open, such as that of the guilds.
        Assert.Null(ConstRanking.GetGuildRankingInfoList(RANKING_CATEGORY.RANKING_GUILD_TOTAL));
        game.Tap("sub_tabs/tab_2");
        // The first place is recognized by an active sprite, not by a number in txt_ranking as
        // with the 31st place above.
        game.Until(() => SceneObject.FindActive("RankUIWnd/page/frame/mine/spr_ranking") != null, "the first place");

        // A refusal that arrives late must not hide a ranking that is already shown.
        game.Server.Loop.Do(() =>
        {
            player.Tell(new PACKET_ACK_PLAYER_RANKING { result = Errors.CannotUse });
        });
        // Without this wait, the check for a missing error text could pass before the refusal has
        // even arrived. The short pause after it gives the window time to react.
        game.Until(() => ConstRanking.IsRefused, "the refusal");
        game.Settle(0.2);
        Assert.Null(SceneObject.FindActive("RankUIWnd/page/frame/txt_error"));
        Assert.Equal("Ash", Own("txt_name"));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Starts heroes of level 12 in the wilds, far from the safe camp.</summary>
    static Game InTheWilds(float moreHealth = 0) =>
        new(options =>
            options.Born = character =>
            {
                (character.Level, character.Zone, character.X, character.Y, character.Z) = (12, 20, 346, 22, 250);
                // Item 1 is the gold that the Gold property counts. The prices checked in these
                // tests are taken from this 5000.
                character.Items.Find(item => item.Item == 1).Amount = 5000;
                character.Elixirs[(int)STAT_TYPE.MaxHP] = moreHealth;
            }
        );

    /// <summary>
    /// Counts what the client knows, which lags behind the server. After a payment, tests therefore
    /// wait for the new amount before they rely on it.
    /// </summary>
    static long Gold => ConstItem.GetItemAmount(1, true, true, true, 0);

    /// <summary>
    /// Sends cast and fire back to back, as Bryn has no client to time them. The result isn't
    /// checked here, because some tests expect the strike to be refused; callers look at health or
    /// state afterwards.
    /// </summary>
    static void Strike(Game game, Companion striker, int skill, Player victim)
    {
        striker.Say(new PACKET_REQ_SKILL_CAST { skill_id = skill, target_list = { victim.ObjectId } });
        striker.Say(new PACKET_REQ_SKILL_FIRE { skill_id = skill, target_list = { victim.ObjectId } });
        // Gives the server time to handle both packets and keeps repeated strikes apart. The test
        // that compares exact health relies on this length.
        game.Settle(0.7);
    }

    /// <summary>Attacks until the victim is dead.</summary>
    static void Fell(Game game, Companion striker, int skill, Player victim)
    {
        // With one point of health left, a single hit that lands is enough.
        game.Server.Loop.Ask(() => victim.Health = 1);
        game.Until(
            () =>
            {
                // The condition itself strikes, so a strike without effect is simply repeated at
                // the next check.
                Strike(game, striker, skill, victim);
                // Asks the server, so the client may learn of the death a little later. Tests that
                // look at the client's hero have to wait for that separately.
                return game.Server.Loop.Ask(() => victim.Dead);
            },
            "his fall"
        );
    }

    /// <summary>
    /// Runs once with quest play and once with a journey set by hand. Both lead to zone 10, so the
    /// same arrival check at the end shows that the attack didn't make the hero forget his goal.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void AnAttackByAnotherHeroDoesNotEndQuestPlayOrAJourney(bool followsQuest)
    {
        using var game = InTheWilds();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        // The attacker has to be known to the client before the blow, or the client would have
        // nobody to react to.
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        bryn.Say(new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = PK_MODE_TYPE.PK_MODE_HOSTILE });
        if (followsQuest)
            MainUIWnd.instance.SetAutoPlay(true, false);
        else
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, 10, 0, new(300, 25, 300));
        Strike(game, bryn, 200, game.Hero("Ash"));
        // A hero on a journey runs on. Quest play waits for the end of the fight.
        if (followsQuest)
        {
            var foe = game.Hero("Bryn");
            game.Until(() => GetCurrentPlayer().IsState_Attack(), "the first blow", 10);
            // Ash's next hit now ends the fight, so the test doesn't depend on how long two heroes
            // of equal level would need.
            game.Server.Loop.Ask(() => foe.Health = 1);
            game.Until(() => game.Server.Loop.Ask(() => foe.Dead), "the end of the fight", 20);
        }
        // The limit of 90 seconds covers the rest of the way on foot. Reaching the zone proves
        // that the goal outlived the attack.
        game.Arrive(10, "the village", 90);
    }

    /// <summary>After a revival at the camp he stands still, as after any other death.</summary>
    [Theory, InlineData("btn_here", true), InlineData("btn_camp", false)]
    public void AHeroKilledByAnotherGoesOnWithHisQuestAfterTheRevival(string button, bool goesOn)
    {
        using var game = InTheWilds();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        bryn.Say(new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = PK_MODE_TYPE.PK_MODE_HOSTILE });
        MainUIWnd.instance.SetAutoPlay(true, false);
        // Noted before the attack, because a revival at the camp resets mAutoQuestID to 0 and the
        // value couldn't be read afterwards.
        var quest = ConstQuest.mAutoQuestID;
        Strike(game, bryn, 200, game.Hero("Ash"));
        // Ash defends himself automatically at this point. The test needs that state, since it
        // checks below that the fight doesn't linger as auto battle.
        Assert.True(AutoPlayMgr.instance.IsAutoMode(eAutoMode.War));
        Fell(game, bryn, 200, game.Hero("Ash"));
        game.Tap("PopupRevival/" + button);
        game.Until(() => !GetCurrentPlayer().IsDead(), "life");
        game.Settle(0.1);
        // For btn_here this expects the old quest and true, for btn_camp 0 and false.
        Assert.Equal((goesOn ? quest : 0, goesOn), (ConstQuest.mAutoQuestID, MainUIWnd.instance.IsAutoPlay()));
        Assert.False(AutoPlayMgr.instance._autoBtnMgr.IsAutoBattle());
    }

    /// <summary>
    /// Follows one murder from the first blow to the reward. The steps build on each other: the
    /// blow gives the right to strike back, the death allows the curse, and the bounty allows the
    /// trace and the lawful kill.
    /// </summary>
    [Fact]
    public void AMurdererIsMarkedCursedHuntedAndPaysABounty()
    {
        using var game = InTheWilds();
        game.SpareLine("The test needs the exact health, and the hero regenerates during a disconnect.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        var stranger = NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);

        // A new hero can only strike back, and in peace mode not even that.
        Assert.False(GameUtilCore.IsMyAttackableEntity(stranger, false));
        // Picks the mode through the window, as a player would. The pauses let the window open and
        // the server answer. Checking the mode here keeps a failed choice from looking like a
        // wrong rule for attacks later.
        void Choose(PK_MODE_TYPE mode)
        {
            game.Tap("btn_pk");
            game.Settle(0.2);
            SceneObject.FindLoaded<PopupPKModeTypeInfoScrollItem>().First(row => row._pkModeType == mode).OnClick();
            game.Settle(0.2);
            Assert.Equal(mode, GetMyCharInfo()._pkModeType);
        }

        // Bryn attacks first. Client and server agree on the damage.
        bryn.Say(new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = PK_MODE_TYPE.PK_MODE_HOSTILE });
        // Strike takes 0.7 seconds. Begun between 0.1 and 0.2, it ends between 0.8 and 0.9 of the
        // same second, so health is read before it regenerates again.
        game.Until(() => game.Server.Loop.Now % 1 is > 0.1 and < 0.2, "the time just after health has regenerated");
        Strike(game, bryn, 200, me);
        // Finds Ash's entry in the result that Bryn received and reads the server's own value
        // beside it. The client's value joins them in the comparison below.
        var (told, left) = (
            bryn.Hear<PACKET_ACK_SKILL_FIRE>().result_list.Find(hit => hit.object_id == me.ObjectId),
            game.Server.Loop.Ask(() => me.Health)
        );
        // Three sources have to agree: the packet to the attacker, the client's hero and the
        // server.
        Assert.Equal((left, left), (told.current_hp, GetCurrentPlayer()._hpCur));
        // Holds only because Ash had full health before this single hit. A hit of 30 on 500, for
        // example, has to leave 470.
        Assert.Equal(me.MaxHealth, left + told.damage);
        game.Until(() => GameUtilCore.IsMyAttackableEntity(stranger, false), "the right to strike back", 5);
        // Peace mode takes away the right that was just gained. Returning to defence afterwards
        // also sets the mode that has to come back when the draught ends.
        Choose(PK_MODE_TYPE.PK_MODE_PEACE);
        Assert.False(GameUtilCore.IsMyAttackableEntity(stranger, false));
        Choose(PK_MODE_TYPE.PK_MODE_DEFENCE);
        // The Draught of Peace changes the mode only while it lasts.
        game.Server.Loop.Do(() => game.Server.Game.Of<Buffs>().AddBuff(me.Character, 314000));
        game.Until(() => GetMyCharInfo()._pkModeType == PK_MODE_TYPE.PK_MODE_PEACE, "peace", 5);
        // Moves the end of the buffs to time 0, so they run out at once and the test needn't wait
        // for their normal duration.
        game.Server.Loop.Do(() => me.Character.Buffs.ForEach(static buff => buff.Ends = 0));
        game.Until(() => GetMyCharInfo()._pkModeType == PK_MODE_TYPE.PK_MODE_DEFENCE, "its end", 5);
        Fell(game, bryn, 200, me);
        game.Until(() => GetCurrentPlayer().IsDead() && PopupRevival.IsOpen, "my death");
        // One murder brings Bryn to -50 points and a bounty of 10. The same 10 is what Ash earns
        // for the kill further down.
        Assert.Equal((-50f, 10), game.Server.Loop.Ask(() => (foe.Character.PkPoints, foe.Character.Bounty)));
        game.Until(() => stranger._netPlayerInfo._chaoticType == CHAOTIC_TYPE.CHAOTIC_RENEGADE, "his mark");

        // A dead hero can curse his murderer once.
        game.Tap("PopupRevival/btn_curse");
        // The last curse costs an item that he doesn't have.
        SceneObject.FindLoaded<PopupCurseScrollItem>().Last(static row => row.Owner.ActiveInHierarchy).OnClick();
        game.Tap("btnOK");
        // Read after the refused curse, so the difference of 1000 is the price of the second one
        // alone.
        var gold = Gold;
        game.Tap("PopupPvpCurse/popup/frame/list/grid/row/btn_curse");
        // The button has to vanish as well, which is how the client shows that there is no second
        // curse for this death.
        game.Until(() => Gold == gold - 1000 && SceneObject.FindActive("PopupRevival/btn_curse") == null, "the price of a curse");
        Assert.True(game.Server.Loop.Ask(() => foe.Character.Buffs.Exists(buff => buff.Effect == 201)));
        game.Tap("PopupRevival/btn_here");
        game.Until(() => !GetCurrentPlayer().IsDead(), "rising again");

        // The murderer is wanted. Tracing him costs gold and shows him on the map.
        game.Tap("btn_wanted");
        game.Tap("Wanted_00/btn_trace");
        game.Settle(0.2);
        // Ash is still in defence mode, so the window warns him that he isn't lawful. The trace
        // can be bought nevertheless.
        Assert.Equal(GetLanguageText("UI_Bounty_NotLawful"), Game.Text("PvpUIPopup_Trace/popup/frame/txt_safe"));
        gold = Gold;
        game.Tap("PvpUIPopup_Trace/popup/frame/btn_go");
        game.Until(() => Gold == gold - 100, "the price of a trace");
        game.Until(() => GameUIWndMgr.instance.IsWindows(eMenuType.MiniMap), "the way to him");

        // In lawful mode a hero can attack renegades, and gets the bounty. The default mode doesn't allow that.
        GameUIWndMgr.instance.CloseAllWindows();
        GamePacket.instance.SendReq_UpdatePKModeType(PK_MODE_TYPE.PK_MODE_LAWFUL);
        game.Until(() => GetMyCharInfo()._pkModeType == PK_MODE_TYPE.PK_MODE_LAWFUL, "lawfulness");
        Assert.True(GameUtilCore.IsMyAttackableEntity(stranger, false));
        // Puts Bryn within reach of the basic attack and one hit from death. Goal is set together
        // with Position, so that no older goal draws Bryn away.
        game.Server.Loop.Do(() =>
        {
            foe.Health = 1;
            foe.Position = foe.Goal = me.Position;
        });
        // Taken from the table of Ash's class, so the attack doesn't depend on which class the
        // test hero has.
        var basic = GExcelTableMgr.ClassTable.TryGetData(GetMyCharInfo()._classId).BasicAttackSkill;
        game.Until(
            () =>
            {
                // Until checks its condition again and again. This limits the attack to one try in
                // two thirds of a second instead of one at each check, and repeats it until the
                // kill is rewarded.
                if (Frames.Every(2 / 3.0))
                {
                    GamePacket.SendReq_Packet(MessageType.packet_req_skill_cast, new PACKET_REQ_SKILL_CAST { skill_id = basic });
                    GamePacket.SendReq_Packet(
                        MessageType.packet_req_skill_fire,
                        new PACKET_REQ_SKILL_FIRE { skill_id = basic, target_list = { foe.ObjectId } }
                    );
                }
                return GetMyCharInfo()._MyNetPlayerInfo._dailyLawfulCoin == 10;
            },
            "the price on his head"
        );
        // The bounty of 10 is paid out as item 7 and is also counted as the day's lawful coins.
        Assert.Equal(10, ConstItem.GetItemAmount(7, true, true, true, 0));
        // The lawful kill leaves Ash at 50 points, where the murder left Bryn at -50.
        Assert.Equal(50, GetMyCharInfo()._MyNetPlayerInfo._chaoticPoint);
        game.Until(() => GetMyCharInfo()._wantedCharInfoList.Count == 0, "an empty list");
        // A new wanted player is announced before he enters the zone.
        game.Until(() => SceneObject.FindActive("btn_wanted") == null, "nobody to hunt");
        // Sends just the announcement. No hero named Cole takes part, so the button has to come
        // back because of the packet alone.
        game.Server.Loop.Do(() =>
        {
            me.Tell(new PACKET_NTF_ENTER_WANTED { char_name = "Cole" });
        });
        game.Until(() => SceneObject.FindActive("btn_wanted") != null, "somebody to hunt", 3);
        GamePacket.instance.SendReq_BountHuntLog();
        game.Until(() => PopupBountyHunterRecord.IsOpen, "the record");
        // Ash cursed first and killed later, so this order means that the newest entry comes
        // first.
        Assert.Equal(
            [PK_LOG_TYPE.PK_LOG_KILL, PK_LOG_TYPE.PK_LOG_CURSE],
            GetMyCharInfo()._bountyHuntLogInfo.Select(entry => entry.pk_log_type)
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Covers a bounty that ends without a kill, because the wanted hero's points recover with
    /// time.
    /// </summary>
    [Fact]
    public void WhoMakesAmendsIsWantedNoMore()
    {
        using var game = InTheWilds();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var foe = game.Hero("Bryn");
        // With -1 point, Bryn is just short of zero, which keeps the recovery within the 70
        // seconds allowed below. TellWanted sends the list at once, so the client sees the bounty
        // before it ends.
        game.Server.Loop.Do(() =>
        {
            (foe.Character.Bounty, foe.Character.PkPoints) = (30, -1);
            game.Server.Game.Of<Renegades>().TellWanted(foe.Zone);
        });
        game.Until(static () => GetMyCharInfo()._wantedCharInfoList.Count == 1, "a wanted hero");
        game.Until(static () => GetMyCharInfo()._wantedCharInfoList.Count == 0, "an honest one", 70);
        Assert.Equal(0, game.Server.Loop.Ask(() => foe.Character.Bounty));
    }

    /// <summary>Pays for the trace of the first wanted hero.</summary>
    static void Trace(Game game)
    {
        // Takes the first row, so the intended target has to lead the list. A call costs 100 gold.
        PvpUIWnd.OpenAt(PvpUIWnd.Wanted, 0);
        game.Tap("Wanted_00/btn_trace");
        game.Tap("PvpUIPopup_Trace/popup/frame/btn_go");
        game.Until(() => GameUIWndMgr.instance.IsWindows(eMenuType.MiniMap), "the way to him");
    }

    /// <summary>A hero can't change the channel during an attack, and auto battle always begins the next one.</summary>
    [Fact]
    public void AHuntInAnotherChannelBeginsDuringAutoBattle()
    {
        // The extra health keeps Ash alive beside a monster that doesn't die during the test.
        using var game = InTheWilds(moreHealth: 50_000);
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        game.Server.Loop.Do(() =>
        {
            // The bounty makes Bryn traceable, and the move to channel 1 makes the hunt begin with
            // a change of channel.
            foe.Character.Bounty = 30;
            game.Server.Game.Of<Zones>().MoveTo(foe, game.Server.Game.ZoneOf(20, 1), foe.Position);
            // An opponent who outlives the test.
            var target = me.Zone.Monsters.First(static monster => !monster.Dead);
            target.Health = 1e6f;
            game.Server.Game.Of<Movement>().Stand(me, target.Position);
        });
        // Stand moved Ash on the server. The client's hero is set to the same place, so that both
        // agree before auto battle looks for a target.
        GetCurrentPlayer().SetEntityPosImmediately(me.Position);
        MainUIWnd.instance.OnClick_AutoBattle();
        game.Until(static () => GetCurrentPlayer().IsState_Attack(), "a fight", 20);
        Trace(game);
        // One second is short on purpose: a hero who went on to further attacks before changing
        // the channel would miss it.
        game.Until(static () => GetCurrentPlayer().IsState_MoveChannel(), "the change of channel", 1);
        game.Until(static () => GetCurrentChannelId() == 1, "his channel", 30);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Traces Bryn three times: the first hunt is ended by walking, the second by a tap on another
    /// place, and the third runs through a gate to the end.
    /// </summary>
    [Fact]
    public void AHuntContinuesThroughGates()
    {
        using var game = InTheWilds();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        // The last assignment is returned because Ask, unlike Do, needs a result. The value itself
        // isn't used.
        game.Server.Loop.Ask(() =>
        {
            foe.Position = foe.Goal = me.Position - new Vector3(0, 0, 30);
            return foe.Character.Bounty = 30;
        });
        // The hunted player is in another channel, so the hero goes there first. A player who walks away meanwhile ends the hunt.
        game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().MoveTo(foe, game.Server.Game.Of<Channels>().Copy(20, 1), foe.Position));
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        Trace(game);
        game.Until(() => GetCurrentPlayer().IsState_MoveChannel(), "the change of channel", 5);
        GameUIWndMgr.instance.CloseAllWindows();
        // Holds the key for half a second while the change of channel is under way, as a player
        // does who walks off.
        game.Platform.Next.Held[(int)Key.W] = true;
        game.Settle(0.5);
        game.Platform.Next.Held[(int)Key.W] = false;
        // Long enough for the interrupted change to show itself if it went on after all. Ash has
        // to be in channel 0 still.
        game.Settle(12);
        Assert.Equal(0, GetCurrentChannelId());
        Trace(game);
        // The channel alone isn't enough. The command has to keep Bryn as its target after the
        // change, or the hunt would end on arrival.
        game.Until(() => GetCurrentChannelId() == 1 && AutoPlayMgr.instance.refrenceCommand.targetCharId == bryn.Id, "his channel", 30);
        // A hero who was sent elsewhere must stay on his way, even if the answer with the hunted player's position arrives just then.
        var auto = AutoPlayMgr.instance;
        // The answer isn't awaited, so it comes in after the next line has replaced the hunt with
        // a journey by touch. That is the overlap under test.
        GamePacket.instance.SendReq_ChaseWanted_Coordinate(foe.Character.Id, true);
        auto.SetJourneyModeByTouch(eAutoCommandType.Move, 20, 0, GetCurrentPlayerPos() + new Vector3(4, 0, 0), Vector3.UnitY);
        game.Settle(7);
        // A target of 0 means that the late answer didn't turn the journey back into a hunt.
        Assert.Equal(0, auto.refrenceCommand.targetCharId);
        Trace(game);

        // The hunted player leaves through a gate, and the hero follows him. The list of wanted players, requested meanwhile, must not stop
        // the hunt.
        var gate = ZoneDisposeDataMgr.instance.Portals.Find(portal => portal.TargetZoneID == 10);
        // Bryn has to stand at the gate on the server before asking to use it.
        game.Server.Loop.Ask(() => foe.Position = foe.Goal = gate.Position);
        bryn.Say(new PACKET_REQ_USE_PORTAL { dispose_id = gate.DisposeID });
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        GamePacket.instance.SendReq_ZoneWantedList(0);
        // The command is redirected to zone 10 while Ash is still in zone 20, which shows that he
        // follows through the gate and doesn't stop where Bryn vanished.
        game.Until(() => auto.refrenceCommand.targetZoneId == 10, "word of where he went", 15);
        game.Arrive(10, "the gate");
        // The chained assignment returns the new position, so the client's distance is measured to
        // exactly the place set on the server. The height is kept from Bryn's current position.
        var refuge = game.Server.Loop.Ask(() => foe.Position = foe.Goal = new(300, foe.Position.Y, 330));
        game.Until(() => GetDistanceNoY(GetCurrentPlayerPos(), refuge) < 4, "the hunted", 90);
        // Three traces at 100 each leave 4700 of the 5000 gold. Following Bryn through channels
        // and the gate costs nothing more.
        Assert.Equal(4700, Gold);
        // A player who has left the game isn't on the zone's list any more.
        bryn.Dispose();
        game.Until(() => GetMyCharInfo()._wantedCharInfoList.Count == 0, "an empty list", 100);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Sends requests that no client would send: they must gain nothing and harm nobody.</summary>
    [Fact]
    public void InvalidPvpRequestsGainNothing()
    {
        using var game = InTheWilds();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        // Changes the place on the server without telling the client, which is enough here because
        // the server judges the requests.
        void Put(Player who, Vector3 place) => game.Server.Loop.Ask(() => who.Position = who.Goal = place);

        var mode = bryn.Ask<PACKET_ACK_UPDATE_PK_MODE_TYPE>(
            new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = PK_MODE_TYPE.PK_MODE_HOSTILE }
        );
        Assert.Equal(PK_MODE_TYPE.PK_MODE_HOSTILE, mode.pk_mode_type);
        // An invalid mode is still answered, but with the mode that remains in force.
        mode = bryn.Ask<PACKET_ACK_UPDATE_PK_MODE_TYPE>(new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = PK_MODE_TYPE.PK_MODE_NONE });
        Assert.Equal(PK_MODE_TYPE.PK_MODE_HOSTILE, mode.pk_mode_type);

        // Refused: attacks on a friend, on a player a hundred metres away, and on one in the safe camp.
        var (health, near) = game.Server.Loop.Ask(() => (me.Health, me.Position));
        // Entered on Bryn's side only, and removed after the strike, so that the next refusals
        // can't be put down to friendship.
        game.Server.Loop.Ask(() => foe.Character.Friends[me.Character.Id] = FRIEND_INFO.FRIEND_STATE.FRIEND);
        Strike(game, bryn, 200, me);
        game.Server.Loop.Ask(() => foe.Character.Friends.Remove(me.Character.Id));
        Put(foe, near + new Vector3(0, 0, 100));
        Strike(game, bryn, 200, me);
        // The two stand 2 metres apart, so distance can't be the reason for this refusal and only
        // the camp remains.
        Put(foe, new(300, near.Y, 210));
        Put(me, new(300, near.Y, 208));
        Strike(game, bryn, 200, me);
        // The count of attackers is checked along with health, since it would also reveal an
        // attack that did no damage or whose damage had healed.
        Assert.Equal((health, 0), game.Server.Loop.Ask(() => (me.Health, me.Recent.Attackers.Count)));
        Put(me, near);

        // Refused: tracing a wanted hero without payment, and curses on a player who never attacked the sender and on the sender. A request
        // for a page before the first one gets the first.
        game.Server.Loop.Ask(() => me.Character.Bounty = 10);
        // Hides the class's own Trace inside this test. Here Bryn asks for Ash's place directly
        // and gets just the result code back.
        int Trace(bool goesOn) =>
            bryn.Ask<PACKET_ACK_CHASE_WANTED_COORDINATE>(
                new PACKET_REQ_CHASE_WANTED_COORDINATE { char_id = GetMyCharInfo()._charId, is_continue = goesOn }
            ).result;
        // Claims to continue a trace that Bryn never paid for.
        Assert.Equal(136001, Trace(true));
        // One less than the price of 100, to test the limit exactly.
        game.Server.Loop.Ask(() => foe.Character.Items.Find(item => item.Item == 1).Amount = 99);
        Assert.Equal(134039, Trace(false));
        var page = bryn.Ask<PACKET_ACK_ZONE_WANTED_LIST>(new PACKET_REQ_ZONE_WANTED_LIST { page_number = -1 });
        // Page -1 is answered as page 0, and its single entry is Ash, who was given a bounty
        // above.
        Assert.Equal((0, 1), (page.current_page_number, page.char_wanted_info_list.Count));
        foreach (var name in new[] { "Ash", "Bryn" })
            Assert.Equal(136001, bryn.Ask<PACKET_ACK_PK_CURSE>(new PACKET_REQ_PK_CURSE { char_name = name, pk_debuff_ID = 201 }).result);

        // Refused: a duel with oneself, a reward that isn't due, and an opponent who wasn't offered.
        Assert.Equal(136001, bryn.Ask<PACKET_ACK_INVITE_DUEL>(new PACKET_REQ_INVITE_DUEL { player_id = bryn.Id }).result);
        Assert.Equal(
            134002,
            bryn.Ask<PACKET_ACK_ARENA_DAILY_REWARD>(new PACKET_REQ_ARENA_DAILY_REWARD { arena_rank_id = 1, item_id = 10 }).result
        );
        Assert.Equal(136001, game.Server.Loop.Ask(() => game.Server.Game.Of<Arena>().AskForMatch(foe, GetMyCharInfo()._charId)));
        // None of the refused requests has taken or brought gold.
        Assert.Equal(99, game.Server.Loop.Ask(() => foe.Character.Items.Find(item => item.Item == 1).Amount));
        // Neither hero carries a buff, so the refused curses left no trace on the sender or on the
        // target.
        Assert.Empty(game.Server.Loop.Ask(() => me.Character.Buffs.Concat(foe.Character.Buffs).ToList()));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Needs no client hero: Bryn asks for the opponents, and the server's own list of people
    /// supplies the expected answer.
    /// </summary>
    [Fact]
    public void TheArenaOffersOpponentsNearTheHeroSortedByPower()
    {
        // A constant, because the static lambdas below can't capture a local variable.
        const int top = 20;
        using var game = new Game(options =>
            (options.People, options.Born) = (int.MaxValue, static hero => (hero.Level, hero.Arena.Points) = (top, 1))
        );
        using var bryn = new Companion(game, "Bryn", 2);
        var offered = bryn.Ask<PACKET_ACK_RANKING_INFO>(new PACKET_REQ_RANKING_INFO()).ranking_arena_list;
        // Bryn has one point, so the nearest opponents of the same level are those with the fewest
        // points. As many are taken as were offered.
        var lowest = game.Server.Loop.Ask(() =>
            game
                .Server.Game.Of<People>()
                .Selves.Values.Where(static self => self.Level == top)
                .OrderBy(static self => self.Arena.Points)
                .Take(offered.Count)
                .Select(static self => self.Id)
                .ToList()
        );
        // Compares the order too. Together with the next check this means that among these
        // opponents, power doesn't fall as points rise.
        Assert.Equal(lowest, offered.Select(static one => one.basic_info.char_id));
        Assert.Equal(offered.OrderBy(static one => one.battle_power), offered);

        // A hero who reaches the highest level meets opponents as strong as before.
        var hero = game.Hero("Bryn").Character;
        // Gives Bryn the level and 1500 points, then returns the average power of the opponents
        // offered for them.
        float Strength(int level)
        {
            game.Server.Loop.Ask(() => (hero.Level, hero.Arena.Points) = (level, 1500));
            return bryn.Ask<PACKET_ACK_RANKING_INFO>(new PACKET_REQ_RANKING_INFO())
                .ranking_arena_list.Average(static one => one.battle_power);
        }
        // An average of 900 at the top after 1000 one level below gives 0.9 and passes, while 600
        // gives 0.6 and fails.
        Assert.InRange(Strength(top) / Strength(top - 1), 0.75, 1.25);
    }

    /// <summary>Starts a hero in front of the arena. With 20,000 additional damage he wins every match.</summary>
    static Game AtTheArena(float damage, int matches = 0)
    {
        var game = new Game(options =>
        {
            options.People = 40;
            options.Born = character =>
            {
                character.Level = 12;
                character.Items.Find(item => item.Item == 2).Amount = 50;
                character.Elixirs[(int)STAT_TYPE.MaxHP] = 200_000;
                character.Elixirs[(int)STAT_TYPE.Damage] = damage;
                // Both counters start at the given number, as if so many matches had been played
                // today. With 5, the next match is the sixth.
                character.Dungeons[5000] = new() { Free = matches, Today = matches };
                // A hero without points counts as new in the arena and gets points by his battle power. With one point, his rank follows
                // from his matches.
                character.Arena.Points = 1;
            };
        });
        game.Enter("Ash", 3);
        return game;
    }

    /// <summary>
    /// Suits matches that begin without a question. Where a price or a party leads to a dialog
    /// first, the test taps the card and answers by itself.
    /// </summary>
    static void Challenge(Game game)
    {
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.PvP);
        game.Tap("cards/card_0/btn_fight");
        game.Arrive(5000, "the ring");
    }

    static void Leave(Game game)
    {
        // The button appears some time after the result opens, so the result alone isn't enough to
        // go on.
        game.Until(() => SceneObject.FindActive("PopupDungeonResult/BG/btn_leave") != null, "its figures", 20);
        game.Tap("PopupDungeonResult/BG/btn_leave");
        game.Arrive(10, "the way back");
    }

    /// <summary>
    /// Checks the crowd, the points and both rewards of a win, and finally that the server removes
    /// the ring.
    /// </summary>
    [Fact]
    public void AWonArenaMatchIsRewarded()
    {
        using var game = AtTheArena(20_000);
        Challenge(game);
        var crowd = SceneObject.FindAny<Onlookers>();
        // Checked before the first blow, so that the cheers below are known to come from the
        // fight.
        Assert.False(crowd.IsCheering);
        game.Until(() => crowd.IsCheering, "cheers for the first blow", 60);
        game.Until(() => PopupDungeonResult.IsOpen, "the result", 200);
        game.Until(() => !crowd.IsCheering, "the crowd's rest");
        // The hero began with 1 point, so the win brought 20.
        Assert.Equal(21, ConstPvp._myRankInfo.ranking_value);
        Leave(game);

        // The reward for the day's first win and that of the tier can each be taken once.
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.PvP);
        game.Tap("boards/Enter/btn_claim");
        game.Until(() => ConstQuest.GetMissionInfoByMissionID(103)?.phase_index == 1, "the first phase");
        game.Tap("arena_tabs/tab_tiers");
        game.Tap("boards/Tiers/list/grid/row/btn_accept");
        // A rank of 0 means that no reward is left to take, while the score of 21 stays as it was.
        game.Until(() => ConstDungeon.mArenaDailyRewardInfo.able_rank_id == 0, "the tier's reward");
        Assert.Equal(21, ConstDungeon.mArenaDailyRewardInfo.arena_reward_score);
        Assert.Equal(1, ConstDungeon.GetDungeonEnterCount(5000));
        // Each match has its own copy of the ring, which has to be gone once the hero has left.
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.Of<Copies>().All.Count) == 0, "the end of the ring");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheSixthArenaMatchOfADayCostsTolens()
    {
        using var game = AtTheArena(0, matches: 5);
        var player = game.Hero();
        // With 100 points instead of 1, the loss of 10 can be seen in full.
        game.Server.Loop.Ask(() => player.Character.Arena.Points = 100);
        var tolens = GetCurrencyTotalTolen();
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.PvP);
        game.Tap("cards/card_0/btn_fight");
        // Confirms the price. The first match of a day in the test above starts without this
        // question.
        game.Tap("btnYES");
        game.Arrive(5000, "the ring");
        Assert.Equal(tolens - 10, GetCurrencyTotalTolen());
        // The hero doesn't fight and has one point of health left, so he loses.
        game.Until(
            () =>
            {
                // The ring switches automatic play on, so it is switched off whenever it is found
                // running.
                if (AutoPlayMgr.instance.IsAutoMode())
                    MainUIWnd.instance.SetAutoPlay(false, false);
                // Min lowers a healthy hero to 1 but leaves a dead one at 0. Setting 1 outright
                // would give him health again after his death.
                game.Server.Loop.Ask(() => player.Health = Math.Min(player.Health, 1));
                return PopupDungeonResult.IsOpen;
            },
            "the result",
            100
        );
        Assert.True(GetCurrentPlayer().IsDead());
        Leave(game);
        Assert.False(GetCurrentPlayer().IsDead());
        // 100 points less 10 for the loss.
        game.Until(() => ConstPvp._myRankInfo.ranking_value == 90, "his new standing");
        // The five matches from the start and this one.
        Assert.Equal(6, ConstDungeon.GetDungeonDaiyEnterCount(5000));

        // Only offered opponents can be challenged, whatever the client sends.
        Assert.Equal(136001, game.Server.Loop.Ask(() => game.Server.Game.Of<Arena>().AskForMatch(player, 7777)));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>A match requires the hero to leave his party. The player cancels it.</summary>
    [Fact]
    public void AnOpponentIsKeptIfTheMatchIsCancelled()
    {
        using var game = AtTheArena(0);
        GamePacket.instance.SendReq_CreateParty(new() { match_id = 1 });
        game.Until(ConstParty.IsParty, "his party", 5);
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.PvP);
        game.Tap("cards/card_0/btn_fight");
        game.Settle(0.6);
        // Counted while the question is open, so the comparison after btnNO shows whether
        // cancelling uses up the opponent.
        var offered = ConstPvp._pvpInfoList.Count;
        game.Tap("btnNO");
        game.Settle(0.6);
        Assert.Equal(offered, ConstPvp._pvpInfoList.Count);
        game.Tap("cards/card_0/btn_fight");
        game.Settle(0.6);
        game.Tap("btnYES");
        game.Arrive(5000, "the ring");
        // Once the match has really begun, the opponent is gone from the offer.
        Assert.Equal(offered - 1, ConstPvp._pvpInfoList.Count);
    }

    /// <summary>
    /// Keeps the connection cut in two stages: 40 seconds, after which the match goes on, and then
    /// until the server counts it as lost.
    /// </summary>
    [Fact]
    public void AnArenaMatchSurvivesADisconnectOfUnderAMinute()
    {
        using var game = AtTheArena(0);
        var player = game.Hero();
        // The place is kept for the check after the return. The record is the hero's own object on
        // the server, so it shows later changes to his points.
        var (place, record) = game.Server.Loop.Ask(() => (player.Position, player.Character.Arena));
        record.Points = 100;
        Challenge(game);
        // Read after the arrival, when the hero's zone is the ring. The reference stays usable
        // after he has been taken out of it.
        var run = player.Zone.Run;
        game.Until(() => run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK, "the fight");
        void StayAway(Func<bool> met, string what) =>
            game.Until(
                () =>
                {
                    // Cuts the connection again at each check, since the client would otherwise
                    // reconnect in the meantime.
                    game.Server.Game.Wire.CutAll();
                    // Keep both heroes alive until the condition is met.
                    game.Server.Loop.Do(() =>
                    {
                        // Without healing, a death in the ring could decide the match and be
                        // mistaken for the effect of the absence.
                        foreach (var one in run.Zone.Players)
                            one.Health = one.MaxHealth;
                    });
                    return met();
                },
                what,
                100
            );

        var back = Clock.Time + 40;
        StayAway(() => Clock.Time > back, "forty seconds");
        game.Settle(3);
        // Forty seconds away have neither ended the match nor cost points.
        Assert.Equal((DUNGEON_STATUS.DUNGEON_STATUS_WORK, 100), (run.Status, record.Points));
        Assert.True(Globals.isEnteredZone && GetCurrentZoneID() == 5000);

        StayAway(() => record.Points == 90, "his loss");
        // The loss is counted as one match, although the connection was cut many times.
        Assert.Equal(1, record.Matches);
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(
            () =>
            {
                // The way from the login to the game leads through several dialogs. Three times a
                // second, whichever of these buttons is shown and enabled is tapped, so their
                // order doesn't matter.
                if (Frames.Every(1 / 3.0))
                    foreach (var path in (string[])["btnOK", "btnYES", "touchScreen", "btn_world_enter"])
                        if (SceneObject.FindActive(path).Is(out var found) && found.Get<Button>() is { Interactable: true } button)
                            button.Tap();
                return Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE && Globals.isEnteredZone && GetCurrentPlayer() != null;
            },
            "the way back"
        );
        Assert.Equal(10, GetCurrentZoneID());
        Assert.False(GetCurrentPlayer().IsDead());
        // He returns to within a metre of where he stood before the match, although he never left
        // the ring himself.
        Assert.InRange(GetDistanceNoY(place, GetCurrentPlayerPos()), 0, 1);
    }

    /// <summary>
    /// Goes through a wrong reply, a refusal, a fought duel and one that the opponent abandons,
    /// with the same two heroes throughout.
    /// </summary>
    [Fact]
    public void ADuelIsOfferedRefusedAndFought()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 5);
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var (me, foe) = (game.Hero("Ash"), game.Hero("Bryn"));
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "a stranger");
        void Invite()
        {
            // A second invitation before the answer to the first one would be held back as a repeated request.
            game.Settle(0.1);
            TargetContextMenu.SetActiveContextMenu(NetObjectMgr.instance.GetPlayerByCharId(bryn.Id));
            game.Tap("TargetContextMenu/box/btn_duel");
            // Waits until Bryn has received the offer. A reply sent earlier would find no
            // invitation.
            Assert.Equal("Ash", bryn.Hear<PACKET_ACK_SUGGEST_DUEL>().suggest_char_name);
        }
        void Reply(long who, bool agree) => bryn.Say(new PACKET_REQ_ACCEPT_DUEL { player_id = who, agree = agree });

        Invite();
        // Nobody with this ID has invited Bryn. The refusal must leave Ash's invitation open,
        // because the next reply declines it successfully.
        Reply(7777, true);
        Assert.NotEqual(0, bryn.Hear<PACKET_ACK_ACCEPT_DUEL>().result);
        Reply(GetMyCharInfo()._charId, false);
        Assert.Equal(0, bryn.Hear<PACKET_ACK_ACCEPT_DUEL>().result);
        // The invitation is over, so it can't be accepted any more.
        Reply(GetMyCharInfo()._charId, true);
        Assert.NotEqual(0, bryn.Hear<PACKET_ACK_ACCEPT_DUEL>().result);

        var place = game.Server.Loop.Ask(() => me.Position);
        Invite();
        Reply(GetMyCharInfo()._charId, true);
        // Bryn has to be sent to the ring before reporting as playable, or the report would belong
        // to the old zone.
        bryn.Hear<PACKET_ACK_MOVE_ZONE>();
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Arrive(5100, "the ring");
        game.Until(() => MyDungeon.mDungeonState == eDungeonState.START, "the start", 40);
        // Potions for health, tonics and brews are all forbidden here, and their pages say so.
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(me, (20001, 1), (20021, 1), (20032, 1)));
        foreach (var potion in (int[])[20001, 20021, 20032])
        {
            // The item's page is built from the client's own inventory, so the gift from the
            // server has to arrive there first.
            game.Until(() => ConstItem.IsHaveItem(potion), "a potion");
            GameUtil.ShowPopupItemInfo(ConstItem.GetItemInfoByItemId(potion), GExcelTableMgr.ItemTable.TryGetData(potion), true);
            Assert.Equal(
                GetLanguageText("GameMsgText_NoPotionHere"),
                SceneObject.FindActive("PopupItemInfo/BTN/btn_use").Get<WhyNot>().Words
            );
            PopupUIMgr.instance.CloseAllPopup();
        }
        // Puts Bryn on the same spot, so that no strike fails because of distance.
        game.Server.Loop.Ask(() => foe.Position = foe.Goal = me.Position);
        Fell(game, bryn, 200, me);
        game.Until(() => PopupDungeonResult.IsOpen, "the result");
        // A death in a duel ends with the result. The choice of where to revive must not appear.
        Assert.False(PopupRevival.IsOpen);
        Leave(game);
        Assert.False(GetCurrentPlayer().IsDead());
        // The duel returns him to exactly the place he was invited from, and the kill puts no
        // bounty on Bryn.
        Assert.Equal(place, game.Server.Loop.Ask(() => me.Position));
        Assert.Equal(0, game.Server.Loop.Ask(() => foe.Character.Bounty));

        // If the opponent disconnects before the fight begins, the hero has won and the countdown disappears.
        bryn.Say(new PACKET_REQ_LEAVE_DUNGEON());
        bryn.Hear<PACKET_ACK_MOVE_ZONE>();
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        // Invite opens a menu on Bryn's figure, so it has to be in sight again.
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "the stranger again");
        game.Settle(5);
        Invite();
        Reply(GetMyCharInfo()._charId, true);
        Assert.Equal(0, bryn.Hear<PACKET_ACK_ACCEPT_DUEL>().result);
        // Bryn leaves without having reported as playable in the ring, so the fight can't have
        // begun. The using declaration disposes Bryn again at the end, which Companion has to
        // tolerate.
        bryn.Dispose();
        game.Until(() => PopupDungeonResult.IsOpen, "a victory", 100);
        Assert.Null(SceneObject.FindActive("PopupDungeonStart"));
        Assert.Empty(game.Lines.Errors);
    }
}
