/*
 * Plays dungeons through a real client against a local server that can be reached directly from
 * the test. Each test starts a game, acts by tapping the client's windows or by sending packets,
 * and waits with Until, because the answers arrive later. Companions are further players who send
 * and hear packets without a client of their own. Changes to the server's state are passed to
 * Server.Loop with Do or Ask, so that they run inside its loop, while the checks mostly read what
 * the client has learned. Many tests finish by checking that no errors were logged.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of dungeons with other players: votes, team battles, waves and hunting grounds. Also of story bosses that a hero fights
/// alone, and of companions' missions.</summary>
public class DungeonKindsTest
{
    /// <summary>Keeps the hero alive while waiting, for tests that aren't about his death.</summary>
    static void UntilUnhurt(Game game, Func<bool> met, string what, double seconds)
    {
        // The hero is looked up once, before the wait, so the same object is healed during all of
        // it.
        var hero = game.Hero();
        game.Until(
            () =>
            {
                // Health is refilled each time the condition is polled, before it is checked. The
                // hero therefore survives as long as he loses less than 100,000 between two polls.
                game.Server.Loop.Ask(() => hero.Health = 100_000);
                return met();
            },
            what,
            seconds
        );
    }

    /// <summary>
    /// Counts what the client has in its object cache, not who is in the zone on the server. It
    /// therefore shows whom the player can see at this moment, without his own avatar.
    /// </summary>
    static int Others => NetObjectMgr.instance.objectCaching.Count(entity => entity.Is(out BasePlayer other) && !other._isMyAvatar);

    /// <summary>Starts a hero who has cleared the vault's first difficulty, among bots who can join him for the next one.</summary>
    static Game AmongPeople() =>
        DungeonTest.Start(12, 20, static character => character.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] }), people: 70);

    [Fact]
    public void ASingleNoEndsAVoteAndAllYesEntersTheDungeon()
    {
        using var game = AmongPeople();
        // Invite more bots than there are free places, because some of them decline.
        foreach (var (name, party) in new[] { ("Silas", 2), ("Merle", 3), ("Liv", 3), ("Halvard", 3), ("Petra", 3) })
            if (ConstParty.GetPartyCount() < party)
            {
                // Bots who are in a fight decline.
                GamePacket.instance.SendReq_InviteParty(name);
                // The pause leaves time for an answer before the party's size is compared for the
                // next name. Silas is invited below a size of 2 and the others below 3, so once
                // two have joined, the remaining names are skipped.
                game.Settle(6);
            }
        Assert.Equal(3, ConstParty.GetPartyCount());
        DungeonUIWnd.OpenAt(1, 1000, 2);
        game.Settle();
        game.Tap("Scenario/Board/btn_quick_start");
        game.Tap("btnOK");
        // The first attempt ended with a message and left the hero in zone 10. The same button
        // must then begin a new vote, and that one leads into zone 1000.
        Assert.Equal(10, GetCurrentZoneID());
        game.Tap("Scenario/Board/btn_quick_start");
        game.Arrive(1000);
        game.Until(() => ConstDungeon.GetDungeonTeamMemberCount() == 3, "all three", 30);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Makes a party of heroes who may enter the vault; the first one leads it.</summary>
    static void Gather(Game game, PARTY_OPTION option, Companion leader, params Companion[] others)
    {
        // All three names are looked up, so Ash, Bryn and Cole must already be in the game. They
        // are prepared before the party is made, because their level, quest and cleared difficulty
        // decide whether they may enter.
        game.Server.Loop.Do(() =>
        {
            foreach (var name in new[] { "Ash", "Bryn", "Cole" })
            {
                var hero = game.Hero(name).Character!;
                (hero.Level, hero.Quest) = (12, 20);
                // TryAdd keeps a record that the hero already has, such as the one given to Ash
                // when the game was started.
                hero.Dungeons.TryAdd(1000, new DungeonRecord { Cleared = [1] });
            }
        });
        // A null companion stands for the client's own hero, both as leader and among the others.
        // His requests go through the client, and those of companions are asked directly and must
        // return result 0.
        var create = new PACKET_REQ_CREATE_PARTY { party_option = option };
        if (leader == null)
            GamePacket.instance.SendReq_CreateParty(option);
        else
            Assert.Equal(0, leader.Ask<PACKET_ACK_CREATE_PARTY>(create).result);
        game.Settle(0.5);
        // The party is joined by the fixed number 1, so it has to be the first one created in this
        // game. The pause above lets it come into being before anybody joins.
        var join = new PACKET_REQ_JOIN_SEARCH_PARTY { party_id = 1 };
        foreach (var other in others)
            if (other == null)
                GamePacket.instance.SendReq_JoinSearchParty(1);
            else
                Assert.Equal(0, other.Ask<PACKET_ACK_JOIN_SEARCH_PARTY>(join).result);
        // The size is read in the client, so its own hero has to be a member. With two others the
        // wait ends at 2 + 1 = 3.
        game.Until(() => ConstParty.GetPartyCount() == others.Length + 1, "the party", 10);
    }

    [Fact]
    public void APartyReadsWhyItsSearchHasEnded()
    {
        using var game = DungeonTest.Start(12, 20, static character => character.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] }));
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);
        Gather(game, new() { match_id = 4 }, null, bryn, cole);
        // Bryn's level drops only after the party is complete. The party can thus be formed and
        // its search begun, and the search then ends because of her.
        game.Server.Loop.Do(() => game.Hero("Bryn").Character!.Level = 3);
        ConstDungeon.FindStart(1000, 2);
        // The search has to be seen first. Without this wait, the next one would be met at once by
        // a count of 0 from before the search.
        game.Until(static () => ConstDungeon.GetDungeonSearchingCount() == 1, "a search", 5);
        game.Until(static () => ConstDungeon.GetDungeonSearchingCount() == 0, "its end", 60);
        game.Settle(0.1);
        // Only the end of the message is compared, so the text before the reason may vary.
        Assert.EndsWith("somebody's level doesn't fit.", Game.Text("PopupMessage/system_msg/txt_msg"), StringComparison.Ordinal);
    }

    [Fact]
    public void LeavingThePartyEndsItsVote()
    {
        using var game = DungeonTest.Start(12, 20, static character => character.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] }));
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);
        Gather(game, new() { match_id = 4 }, null, bryn, cole);
        // Other servers send the last vote and the result in one packet.
        game.Server.Loop.Do(() =>
        {
            game.Hero("Ash")
                .Tell(
                    new PACKET_NTF_VOTE_RESULT_DUNGEON
                    {
                        process = VOTE_PROCESS_TYPE.VOTE_COMPLETE,
                        player_id = bryn.Id,
                        agree = true,
                    }
                );
        });
        game.Settle(0.5);
        // The packet above reports Bryn's yes and the completed vote together. The client must
        // then hide the vote marks on all party cards, although it got no separate packet for the
        // end.
        Assert.DoesNotContain(SceneObject.FindAll<MainUI_PartyNotify>(), static card => card.mSprVoteState.Owner.Active);
        DungeonUIWnd.QuickStart(1000, 2);
        // The vote's number is kept, so that answers to it can still be sent after it has ended.
        var vote = bryn.Hear<PACKET_NTF_VOTE_JOIN_DUNGEON>().vote_serial_num;
        // Ask waits for the server's reply, so Bryn has left before the test looks for the
        // message.
        bryn.Ask<PACKET_ACK_LEAVE_PARTY>(new PACKET_REQ_LEAVE_PARTY());
        game.Until(() => SceneObject.FindActive("btnOK") != null, "the end of the vote", 3);
        game.Tap("btnOK");
        // Both answers come too late: one from Bryn, who has left, and one from Cole, who is still
        // a member. Neither may revive the vote or move anybody.
        foreach (var one in new[] { bryn, cole })
            one.Say(new PACKET_REQ_VOTE_JOIN_DUNGEON { vote_serial_num = vote, agree = true });
        game.Settle(3);
        // The hero is still in zone 10, and of the three members two are left.
        Assert.Equal((10, 2), (GetCurrentZoneID(), ConstParty.GetPartyCount()));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void EnteringADungeonEndsOtherVotes()
    {
        using var game = AmongPeople();
        // The search is for the second difficulty. Its question is deliberately left unanswered,
        // so that it is still open when the hero enters the first difficulty by himself.
        GamePacket.instance.SendReq_SearchJoinDungeon(new() { zone_id = 1000, zone_parameter = 2 });
        game.Until(static () => SceneObject.FindActive("banner_msg/btn_ok") != null, "the question", 90);
        DungeonUIWnd.QuickStart(1000, 1);
        game.Arrive(1000);
        game.Settle(3);
        // Neither the old question nor a message about its end may follow the hero into the
        // dungeon.
        Assert.Null(SceneObject.FindActive("banner_msg/btn_ok"));
        Assert.Null(SceneObject.FindActive("btnOK"));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>During the vote the leader clicks the start button again. Then the connection breaks, and the hero has to sign in again.
    /// The vote of a party search must reach him in the same way.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AVoteSurvivesASecondClickAndANewLogin(bool searches)
    {
        using var game = DungeonTest.Start(12, 20, static character => character.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] }));
        game.SpareLine("The search would end with the hero's session, before the vote begins.");
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);
        // Bryn leads, and the client's hero is only a member. That is why he is asked a question
        // instead of starting the vote himself.
        Gather(game, new() { match_id = 4 }, bryn, null, cole);
        var vault = new INSTANCE_ZONE_OPTION { zone_id = 1000, zone_parameter = 2 };
        void Start() =>
            bryn.Say(
                searches
                    ? new PACKET_REQ_SEARCH_JOIN_DUNGEON { dungeon_option = vault }
                    : new PACKET_REQ_QUICK_JOIN_DUNGEON { dungeon_option = vault }
            );
        Start();
        // Cole agrees before the connection breaks. The hero's answer is then the last one the
        // test gives, and his tap after the new login must be enough to bring everybody in.
        cole.Say(
            new PACKET_REQ_VOTE_JOIN_DUNGEON { vote_serial_num = cole.Hear<PACKET_NTF_VOTE_JOIN_DUNGEON>().vote_serial_num, agree = true }
        );
        Start();
        const string yes = "banner_msg/btn_ok";
        game.Until(() => SceneObject.FindActive(yes) != null, "the question", 10);
        ReConnectUIMgr.instance.LoginSceneChange();
        // The return counts as complete only when the question is on the screen again, since the
        // client lost it with the old scene.
        game.Return(also: static () => SceneObject.FindActive(yes) != null);
        game.Settle(0.6);
        game.Tap(yes);
        game.Arrive(1000, "all of them inside", 20);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void PartyChangesDuringAQuestionAreRespected()
    {
        using var game = DungeonTest.Start(12, 20, static character => character.Dungeons.Add(1000, new DungeonRecord { Cleared = [1] }));
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 3);
        Gather(game, new() { match_id = 4 }, bryn, null, cole);

        // The party's new purpose costs something, so each member is asked. A member who closes the question without an answer stays in the
        // party.
        var wave = GExcelTableMgr.PartyPurposeSetTable.arrayData.First(static row => row.InstanceType == (int)eInstanceType.BossWave);
        // The question can be closed in two ways, through the message box itself and through the
        // popup manager. Both must count as no answer, so the same steps run once for each.
        foreach (var close in new Action[] { () => MsgBox.instance.Dismiss(), static () => PopupUIMgr.instance.ClosePopup() })
        {
            bryn.Say(new PACKET_REQ_CHANGE_PARTY_OPTION { party_option = new() { match_id = wave.MatchID } });
            game.Until(() => SceneObject.FindActive("btnNO") != null, "the question", 10);
            close();
            game.Settle(0.5);
            Assert.Equal(3, ConstParty.GetPartyCount());
            // The old purpose is restored at the end of each pass. The next pass then changes it
            // again, which brings up a new question.
            bryn.Say(new PACKET_REQ_CHANGE_PARTY_OPTION { party_option = new() { match_id = 4 } });
            game.Settle(0.5);
        }

        // The leader prepares to enter and then makes another hero leader: that ends the preparation.
        var enters = CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON;
        bryn.Say(
            new PACKET_REQ_CAST_MOVE_INSTANCE
            {
                type = enters,
                zone_id = 1000,
                zone_parameter = 2,
            }
        );
        // The client must first know that the leader is preparing. Otherwise the check for the end
        // of the preparation would succeed without proving anything.
        game.Until(() => ConstParty.IsPartyLeaderCastMove, "her way into the vault", 5);
        bryn.Say(new PACKET_REQ_CHANGE_PARTY_LEADER { target_char_id = cole.Id });
        game.Until(() => ConstParty.IsMyPartyLeader(cole.Id), "another leader", 5);
        Assert.False(ConstParty.IsPartyLeaderCastMove);

        // The dungeon requires the hero to leave his party, but he is removed from it before he answers.
        DungeonUIWnd.QuickStart(2001, 1);
        game.Until(() => SceneObject.FindActive("btnYES") != null, "the question", 5);
        // Cole can remove the hero because the leadership was passed to her above. The question
        // about leaving the party stays open meanwhile.
        cole.Ask<PACKET_ACK_KICK_PARTY_MEMBER>(new PACKET_REQ_KICK_PARTY_MEMBER { target_char_id = GetMyCharInfo()._charId });
        game.Until(() => !ConstParty.IsParty(), "his dismissal", 5);
        // The yes now agrees to leave a party that no longer exists. The hero must still get into
        // zone 2001, without a message about the missing party.
        game.Tap("btnYES");
        game.Arrive(2001);
        game.Settle(0.5);
        Assert.False(MsgBox.instance.IsActive());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ABattleIsFoughtAndRewarded()
    {
        using var game = DungeonTest.Start(14, 20, people: 70);
        var panel = MainUIWnd.instance._mMainUI_QuestTab;
        // The panel is folded here in the field, which sets up the check inside the battle.
        panel.OnClick_Fold();
        PvpUIWnd.OpenAt(PvpUIWnd.BattleField, 0);
        game.Settle(1);
        game.Click("BattleField/Board/btn_dungeon_search", 2);
        game.Tap("btn_ok");
        game.Arrive(6000);
        game.Until(
            () => ConstDungeon.mMyTeamMemberList.Count == 3 && ConstDungeon.mOtherTeamMemberList.Count == 3,
            "three against three",
            30
        );
        // The panel was folded before the battle. In here it can only be unfolded.
        panel.OnClick_Fold();
        // The first click unfolds the panel, and this second one would fold it again in the field.
        // In the battle it must have no effect, so _mIsFold stays false.
        panel.OnClick_Fold();
        Assert.False(panel._mIsFold);
        MainUIWnd.instance.SetAutoBattle(true);
        game.Until(() => GetCurrentPlayer().IsDead(), "a fall", 200);
        game.Until(() => !GetCurrentPlayer().IsDead(), "rising by itself", 12);
        // Nobody switches auto battle on again after the fall. The short limit shows that it goes
        // on by itself once the hero has risen.
        game.Until(() => AutoPlayMgr.instance.IsAutoMode(eAutoMode.War), "fighting on", 1);
        game.Until(() => PopupDungeonResult.IsOpen, "the end", 320);
        game.Arrive(10);
        // The windows are closed first, so that the battle window is opened afresh with the
        // progress made in the battle.
        GameUIWndMgr.instance.CloseAllWindows();
        PvpUIWnd.OpenAt(PvpUIWnd.BattleField, 0);
        game.Tap("BattleField/Board/btn_claim");
        game.Until(() => SceneObject.FindActive("taken/spr_check_0") != null, "the first phase paid", 10);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void APartyStaysTogetherInABattle()
    {
        using var game = DungeonTest.Start(14, 20, people: 70);
        GamePacket.instance.SendReq_CreateParty(new() { match_id = ConstParty.GetPartyPurposeByZoneID(6000).MatchID });
        game.Settle(0.5);
        // The bots are put into the party directly on the server, because they could decline an
        // invitation. They must be in the hero's zone, have level 10 or more and belong to no
        // party, and joining stops when the party is full.
        game.Server.Loop.Do(() =>
        {
            var (parties, hero) = (game.Server.Game.Of<Parties>(), game.Hero());
            // ToList takes a copy of the bots before the first one joins, so the loop doesn't
            // depend on the collection staying unchanged.
            foreach (var bot in game.Server.Game.Of<People>().All.ToList())
                if (bot.Zone == hero.Zone && bot.Character!.Level >= 10 && parties.PartyOf(bot) is null)
                    if (!parties.IsFull(parties.LedBy(hero)))
                        parties.Join(parties.LedBy(hero), bot);
        });
        PvpUIWnd.OpenAt(PvpUIWnd.BattleField, 0);
        game.Tap("BattleField/Board/btn_dungeon_search");
        game.Arrive(6000);
        game.Until(() => ConstDungeon.mOtherTeamMemberList.Count == 3, "their opponents", 30);
        // A party member among the opponents would mean that the party had been split between the
        // two teams.
        Assert.DoesNotContain(ConstDungeon.mOtherTeamMemberList, static foe => GetMyCharInfo().IsMyPartyMemberCharId(foe.char_id));
    }

    /// <summary>Without bots, there are only pairs: one alone has no opponents, and a third one would be torn apart.</summary>
    [Fact]
    public void PairsFightPairsInABattle()
    {
        using var game = DungeonTest.Start(14, 20);
        using var bryn = new Companion(game, "Bryn", 2);
        using var cole = new Companion(game, "Cole", 2);
        using var dora = new Companion(game, "Dora", 2);
        using var eli = new Companion(game, "Eli", 2);
        using var finn = new Companion(game, "Finn", 2);
        var option = new PARTY_OPTION { match_id = ConstParty.GetPartyPurposeByZoneID(6000).MatchID };
        // Adds up the players asked in all open votes. It is read inside the server's loop,
        // because no single client sees every vote.
        int Asked() => game.Server.Loop.Ask(() => game.Server.Game.Of<Matching>().Votes.Sum(static vote => vote.Asked.Count));
        GamePacket.instance.SendReq_CreateParty(option);
        // Ash's party is created through the client, and Cole and Eli create theirs here. Each of
        // the three leaders needs a party before a partner can be added.
        foreach (var leader in (Companion[])[cole, eli])
            leader.Ask<PACKET_ACK_CREATE_PARTY>(new PACKET_REQ_CREATE_PARTY { party_option = option });
        // Chunk(2) makes the pairs Ash and Bryn, Cole and Dora, Eli and Finn. The first of each
        // pair is the leader whose party the second one joins.
        foreach (var pair in new[] { "Ash", "Bryn", "Cole", "Dora", "Eli", "Finn" }.Select(game.Hero).Chunk(2))
            game.Server.Loop.Do(() =>
            {
                var parties = game.Server.Game.Of<Parties>();
                parties.Join(parties.PartyOf(pair[0])!, pair[1]);
                (pair[0].Character!.Level, pair[1].Character!.Level) = (14, 14);
            });
        GamePacket.instance.SendReq_SearchJoinDungeon(new() { zone_id = 6000 });
        game.Settle(15);
        // Only the first pair is searching so far. Even after a long pause nobody may be asked,
        // since there are no opponents.
        Assert.Equal(0, Asked());
        foreach (var leader in (Companion[])[cole, eli])
            leader.Say(new PACKET_REQ_SEARCH_JOIN_DUNGEON { dungeon_option = new() { zone_id = 6000 } });
        game.Until(() => Asked() > 0, "a vote", 15);
        // Six players are searching now, but only two pairs are asked: 2 × 2 = 4. A count of 6
        // would mean three against three, with one pair divided between the teams.
        Assert.Equal(4, Asked());
    }

    [Fact]
    public void WavesOfMonstersLeaveBoxes()
    {
        using var game = DungeonTest.Start(20, 24, people: 70);
        DungeonUIWnd.OpenAt(6, 295, 0);
        game.Tap("Special/Board/btn_dungeon_search");
        // Auto battle is on before he enters, and must still be on inside.
        MainUIWnd.instance.SetAutoBattle(true);
        game.Tap("btn_ok");
        game.Arrive(295);
        game.Until(() => MyDungeon.mDungeonState == eDungeonState.START, "the start", 30);
        // This zone is shown from above.
        Assert.False(ZoneCameraCore.instance.IsD3View());
        // Auto battle was switched on outside, so the hero has to start fighting without another
        // command.
        game.Until(() => AutoPlayMgr.instance.IsAutoMode(eAutoMode.War), "his fight", 5);
        // There is no task that auto play could follow here, so its button must not stay lit.
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.False(MainUIWnd.instance.IsAutoPlay());
        MainUIWnd.instance.SetAutoBattle(true);
        // The first reward entry has to show exactly 2. The hero is healed meanwhile, because his
        // death would end the collecting before the second box.
        UntilUnhurt(game, () => ConstDungeon._bossWaveRewardItemAmountList[0].amount == 2, "the boxes of the first two", 300);
        // A new login in here sets the zone's view again. The player's own view must still return afterwards.
        ZoneCameraCore.instance.NewZoneCameraSet();
        GamePacket.instance.SendReq_LeaveDungeon();
        game.Arrive(10);
        // The view was from above inside the zone, where IsD3View was false. It has to become true
        // again after leaving, even though the zone's view was set twice.
        game.Until(ZoneCameraCore.instance.IsD3View, "the view from behind", 5);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AStoryBossIsFoughtAlone()
    {
        using var game = DungeonTest.Start(20, 17, static character => character.Zone = 20, people: 70);
        // Other players must be visible first. Otherwise finding none at the boss would prove
        // nothing.
        game.Until(() => Others > 3, "neighbours");
        MainUIWnd.instance.SetAutoPlay(true, false);
        game.Until(GUtilCore.IsPhaseChange, "a place of his own", 200);
        // The phase can change before the client has entered the place, so its cache is counted
        // only after that.
        game.Until(() => Globals.isEnteredZone, "its sight");
        Assert.Equal(0, Others);
        game.Until(() => !GUtilCore.IsPhaseChange() && Others > 0, "the others again", 200);
        // The quest is still 17, but its progress has reached objective 1, so the fight was
        // counted.
        Assert.Equal(
            (17, 1),
            (ConstQuest.GetMainQuestProgressInfo().quest_id, ConstQuest.GetMainQuestProgressInfo().quest_objective_index)
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ADeathAtAStoryBossAllowsANewAttempt()
    {
        using var game = DungeonTest.Start(20, 17, static character => character.Zone = 20);
        var hero = game.Hero();
        MainUIWnd.instance.SetAutoPlay(true, false);
        game.Until(GUtilCore.IsPhaseChange, "a place of his own", 200);
        game.Settle(1);
        // The death is caused directly on the server, with the zone's first monster as the killer,
        // so the test doesn't have to wait for the hero to lose. The zone therefore needs at least
        // one monster.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Zones>().Die(hero, hero.Zone.Monsters[0]);
        });
        game.Tap("btn_exit");
        game.Until(() => !GUtilCore.IsPhaseChange() && !GetCurrentPlayer().IsDead(), "the field", 20);
        game.Settle(4);
        // The state is checked again after a pause, so that a late packet which puts him back into
        // the fight, or reopens the revival window, is noticed.
        Assert.False(GUtilCore.IsPhaseChange() || PopupRevival.IsOpen || GetCurrentPlayer().IsDead());
        // Auto play is switched on again to lead him back to the boss. Reaching the phase a second
        // time shows that the death hasn't blocked the quest.
        MainUIWnd.instance.SetAutoPlay(true, false);
        game.Until(GUtilCore.IsPhaseChange, "another try", 200);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void LeavingTheGameAfterAStoryBossReturnsToTheZone()
    {
        using var game = DungeonTest.Start(20, 17, static character => character.Zone = 20);
        MainUIWnd.instance.SetAutoPlay(true, false);
        game.Until(GUtilCore.IsPhaseChange, "a place of his own", 200);
        game.Settle(1);
        // All the monsters fall within one step of the server's loop. The client is sent to the
        // login right afterwards, before it is given time to return to the field by itself.
        game.Server.Loop.Ask(() =>
        {
            var hero = game.Hero();
            hero.Zone.Monsters.ForEach(foe => game.Server.Game.Of<Combat>().Fall(hero, foe));
            return hero.Character.Objective;
        });
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Return("his game again");
        game.Settle(4);
        Assert.False(game.Hero().Zone.Passes);
        // No copy may remain on the server once the hero has come back, or places made for one
        // hero would pile up.
        Assert.Equal(0, game.Server.Loop.Ask(() => game.Server.Game.Of<Copies>().All.Count));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AHuntingGroundHasAnErrandAndBots()
    {
        using var game = DungeonTest.Start(17, 20, people: int.MaxValue);
        DungeonUIWnd.OpenAt(5, 210, 0);
        // Auto play doesn't follow the story in here, so its button must not stay lit: a hero who follows a quest doesn't fight back.
        MainUIWnd.instance.SetAutoPlay(true, false);
        game.Tap("Elite/Board/btn_quick_start");
        game.Arrive(210);
        Assert.False(MainUIWnd.instance.IsAutoPlay());
        // The errand is quest 301. Exactly two other players must be visible, although the game
        // was started with as many bots as possible.
        game.Until(() => ConstQuest.GetQuestProgressInfo(301) != null && Others == 2, "its errand, and two hunters", 30);
        // Auto play is switched on a second time, now that the errand has arrived and gives it
        // something to follow.
        MainUIWnd.instance.SetAutoPlay(true, false);
        UntilUnhurt(game, () => ConstQuest.GetQuestProgressInfo(301).quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED, "it done", 500);
        // The next monster must not keep a hero from leaving.
        MainUIWnd.instance.SetAutoBattle(true);
        UntilUnhurt(game, () => GetCurrentPlayer().IsState_Only_IdleOrMove(), "a pause between two blows", 20);
        game.Tap("btn_leave_ground");
        // The monsters can still strike while he is leaving, so he is kept alive until the client
        // reports zone 10. Only then does Arrive wait for the rest.
        UntilUnhurt(game, static () => GetCurrentZoneID() == 10, "the way back", 15);
        game.Arrive(10);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void CompanionsReturnAndTheNextMissionIsUnlocked()
    {
        using var game = DungeonTest.Start(14, 20);
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), [(51001, 1), (51002, 1), (51003, 1)]);
            return 0;
        });
        game.Settle();
        QuestUIWnd.OpenAt(QuestUIWnd.Dispatch);
        game.Tap("btn_backward");
        // The back key returns to the list of missions first, and then closes the window.
        ReConnectUIMgr.instance.OnClick_BackButton();
        game.Settle(0.3);
        // The same button opens the mission's details again. They have to be active, because the
        // pets to choose from are looked up inside them.
        game.Tap("btn_backward");
        game.Settle(0.3);
        foreach (var pet in SceneObject.FindActive("Detail_Info/choice").GetAllInChildren<DispatchScrollItem>())
            pet.OnClick();
        // One of the selected pets is called by the hero before the mission starts.
        var called = ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM).Find(static item => item.item_id == 51002);
        GamePacket.instance.SendReq_AttachCollectionItem(called.serial_number, 0);
        game.Until(() => GetCurrentPlayer()._isPetSummoned, "a pet beside him");
        game.Tap("btn_send_normal");
        // The mission's record is looked up anew on each call, so a wait sees the change even if
        // the record has been replaced.
        bool Is(int status) => ConstQuest.GetDispatchStatus(ConstQuest.GetDispatchInfoById(1)) == status;
        game.Until(() => Is(ConstQuest.DispatchUnderWay), "them on their way", 10);
        // A companion that expires during the mission is replaced by a text.
        var missions = SceneObject.FindAny<DispatchController>();
        bool IsToldOfOneLess()
        {
            // Opening the details again refreshes their labels, so each call shows the companions
            // as they are at that moment.
            missions.OpenDetailView(ConstQuest.GetDispatchInfoById(1));
            return missions._detailView.targets.GetAllInChildren<Label>().Any(static label => label.Text == "Expired");
        }
        // The text must be missing before a companion is removed. Only then does its appearance
        // afterwards prove anything.
        Assert.False(IsToldOfOneLess());
        // The first companion on the mission's list is removed only from the client's items. The
        // mission still names its serial number, and the details have to cope with that.
        ConstItem.RemoveMyItem(ConstQuest.GetDispatchInfoById(1).serial_number_list[0]);
        Assert.True(IsToldOfOneLess());
        // Companions that have returned meanwhile can't be called back, and keep what they bring.
        DispatchController.CancelDispatch(1);
        game.Until(() => Is(ConstQuest.DispatchFinished), "them back", 320);
        // The details give way to the list, which shows what they have brought.
        game.Until(() => !missions._detailView.Owner.Active, "the list", 2);
        // Only players who have switched this notice on get it.
        var told = StringFormatKey(
            "UI_DispatchMission_Msg_FinishNoti",
            GetLanguageText(GExcelTableMgr.DispatchMission.TryGetData(1).MissionTitle)
        );
        // The order matters, because lines stay in the chat. The notice must be missing while it
        // is switched off, before the second pass brings it about.
        foreach (var wants in (bool[])[false, true])
        {
            ConstQuest.IsDispatchNotifyOn = wants;
            GameUIWndMgr.instance.CleanDispatchInfo();
            game.Settle(3.2);
            Assert.Equal(wants, ConstSocial._chatDic[MESSAGE_TYPE.MESSAGE_SYSTEM].Exists(line => line.message.Contains(told)));
        }
        game.Settle(0.2);
        Assert.False(MsgBox.instance.IsActive());
        // This request goes straight to the server, past the client's own handling in
        // CancelDispatch. The finished mission must stay finished here too.
        GamePacket.instance.SendReq_CancelDispatchMission(1);
        game.Settle(0.5);
        Assert.True(Is(ConstQuest.DispatchFinished));
        // A message that the refused request may have opened is closed, so that it doesn't cover
        // the button tapped next.
        MsgBox.instance.Dismiss();
        game.Tap("btn_backward");
        // The next level opens only after the button has been tapped for the finished mission, not
        // when the companions return.
        game.Until(() => ConstQuest.OpenDispatchLevel == 2, "the next level", 30);
        Assert.Empty(game.Lines.Errors);
    }
}
