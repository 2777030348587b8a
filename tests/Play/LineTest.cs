/*
 * Breaks the connection or closes the sessions at awkward moments, and compares the client's view
 * with the server's state afterwards. Client objects are read directly, while the server's heroes
 * are mostly read and changed through Ask, which runs on the server's loop. Cut breaks the line
 * and returns only when the client has received its surroundings again, so the assertions after it
 * see the new state. Tests that need the time before the reconnection call Wire.CutAll themselves
 * and choose what to wait for.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

/// <summary>Tests of disconnects and ended sessions in the middle of an action: the same hero must continue.</summary>
public sealed class LineTest
{
    /// <summary>
    /// The zone, the entity number of the NPC who offers the flight, and the item used by the tests
    /// below.
    /// </summary>
    const int Wilds = 20,
        Keeper = 2021,
        Potion = 20001;

    /// <summary>
    /// The hero is looked up first, and the question then runs on the server's loop, so that it
    /// doesn't interfere with the game's own work there. It must return something; actions without
    /// a result return 0.
    /// </summary>
    static T Ask<T>(Game game, Func<Player, T> question)
    {
        var hero = game.Hero();
        return game.Server.Loop.Ask(() => question(hero));
    }

    /// <summary>Breaks the connection and waits until the client has the server's state again: an entity removed only in the client must be
    /// back.</summary>
    static void Cut(Game game)
    {
        // Something other than the hero must be near, or First throws. The entity is removed only
        // in the client, so finding its number again proves that the server has sent it anew;
        // without this step the wait could end before the line was even cut.
        var forgotten = NetObjectMgr.instance.objectCaching.First(static entity => entity != GetCurrentPlayer())._objectId;
        NetObjectMgr.instance.FindEntityFromAllObjects(forgotten).DespawnEntity();
        game.Server.Game.Wire.CutAll();
        game.Until(() => NetObjectMgr.instance.FindEntityFromAllObjects(forgotten) != null, "the line again", 30);
    }

    [Fact]
    public void AShortDisconnectKeepsPositionAndHealth()
    {
        using var game = new Game();
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        var start = GetCurrentPlayer().Pos;
        // The state saved here is older than what follows, so it would show if the server went back to it.
        game.Server.Game.SaveAll();
        // The target is 12 away and the cut comes after more than 8, so the hero is still on his
        // way when the line breaks.
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, start + new Vector3(0, 0, 12));
        game.Until(() => GetDistanceNoY(start, GetCurrentPlayer().Pos) > 8, "some steps");
        // The health is set on the server alone, so the client can know of it only through what it
        // is sent. An infinite FoughtAt lies later than any time on the clock.
        Ask(game, static hero => (hero.Health, hero.Recent.FoughtAt) = (hero.MaxHealth * 0.7f, double.PositiveInfinity));
        Cut(game);
        // The saved state would put him back near 0, below the range. The upper end allows the
        // full 12 and a little tolerance.
        Assert.InRange(GetDistanceNoY(start, GetCurrentPlayer().Pos), 8, 13);
        // Some recovery is allowed, but full health, 1.0, would fail.
        Assert.InRange(Ask(game, static hero => hero.Health / hero.MaxHealth), 0.69f, 0.95f);
        Assert.InRange((float)GetCurrentPlayer()._hpCur / GetCurrentPlayer()._hpMax, 0.69f, 0.95f);
        // The nearest monsters are sent first, so that the hero's opponent is there at once.
        var foes = Ask(
            game,
            hero =>
                game.Server.Game.Of<Zones>()
                    .Around(hero)
                    .monster_sync_info.ConvertAll(foe => GetDistanceNoY(hero.Position, foe.object_sync_info.coordinate_info.ToPoint()))
        );
        // The list must equal its own sorted copy: distances 3, 5, 9 pass and 5, 3, 9 fail.
        Assert.Equal(foes.Order(), foes);

        // In battles heroes revive by themselves.
        Ask(
            game,
            hero =>
            {
                // The first monster of the zone serves as the killer, so the zone must have one.
                game.Server.Game.Of<Zones>().Die(hero, hero.Zone.Monsters[0]);
                return 0;
            }
        );
        game.Until(() => GetCurrentPlayer().IsDead(), "his fall");
        Cut(game);
        // The reconnection must neither revive him nor hide the way to rise, which is awaited
        // next.
        Assert.True(GetCurrentPlayer().IsDead());
        game.Until(() => PopupRevival.IsOpen, "the way to rise");
        Ask(
            game,
            static hero =>
            {
                // The test answers in the server's place: it restores the health first and then
                // tells the client, so that both sides agree before the next cut.
                hero.Health = hero.MaxHealth;
                hero.Tell(
                    new PACKET_ACK_REVIVE { revive_option = REVIVE_OPTION.STAND, current_coordinate_info = hero.Position.ToRecord() }
                );
                return 0;
            }
        );
        game.Until(() => !GetCurrentPlayer().IsDead(), "his feet again");
        Cut(game);
        // Both sides are asked, since a hero could stand in the client and still be dead on the
        // server.
        Assert.False(GetCurrentPlayer().IsDead() || Ask(game, static hero => hero.Dead));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>A hero who stopped where the connection broke would be killed there while his player is away.</summary>
    [Fact]
    public void AutoPlayContinuesAfterADisconnect()
    {
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (4, 5));
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        // The position of the zone's first monster is a target far enough away to be still pursued
        // after the second cut.
        var (auto, far) = (AutoPlayMgr.instance, ZoneDisposeDataMgr.instance.MOBs[0].Position);
        auto._autoBtnMgr.OnClick_AI_Play(true, false);
        game.Settle(1);
        Cut(game);
        // The mode, the button and the followed quest must all survive; 5 is the quest the hero
        // was born with.
        Assert.Equal((eAutoMode.Quest, true, 5), (auto.autoMode, auto._autoBtnMgr.IsAutoPlay(), ConstQuest.mAutoQuestID));
        auto.SetJourneyMode(eAutoCommandType.Move, GetCurrentZoneID(), 0, far);
        game.Settle(1);
        Cut(game);
        // A journey is a different mode with the button off, so the reconnection must not turn it
        // into quest play. The target must be kept too, within a distance of 1.
        Assert.Equal((eAutoMode.Journey, false), (auto.autoMode, auto._autoBtnMgr.IsAutoPlay()));
        Assert.True(IsInnerDistance(far, auto.refrenceCommand.targetPos, 1));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>After a disconnect, the result of a run may arrive before the zone's state, which lets auto play continue.</summary>
    [Fact]
    public void AutoPlayDoesNotContinueInADungeonThatHasEnded()
    {
        const int goldMine = 2001;
        using var game = DungeonTest.Start(12, 9);
        game.SpareLine("The test pauses auto play itself.");
        DungeonUIWnd.QuickStart(goldMine, 1);
        game.Arrive(goldMine);
        // The run is taken while the hero is still in the dungeon, since it is needed below to end
        // it from the server.
        var (auto, run) = (AutoPlayMgr.instance, game.Hero().Zone.Run);
        game.Until(auto._autoBtnMgr.IsAutoPlay, "the start", 20);
        // Pausing, ending the run and restoring the mode produce the same order of events without
        // a real cut: the result is there before auto play is asked to go on.
        auto.Pause();
        game.Server.Loop.Do(() => game.Server.Game.Of<RunEnds>().Complete(run, DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR));
        game.Until(static () => PopupDungeonResult.IsOpen, "the result", 20);
        auto.RestoreCurrentMode();
        Assert.False(auto._autoBtnMgr.IsAutoPlay());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ADisconnectAtTheListOfHeroesIsHarmless()
    {
        using var game = new Game();
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Tap("touchScreen");
        game.Until(static () => SceneObject.FindActive("btn_world_enter") != null, "the list of heroes");
        game.Settle();
        // The request is sent after the reconnection, so the server's state arrives when the zone has just begun to load.
        game.Server.Game.Wire.CutAll();
        game.Tap("btn_world_enter");
        game.Arrive(10, seconds: 30);
        // More than five objects means that the zone's creatures have come, and not just my hero.
        game.Until(static () => NetObjectMgr.instance.objectCaching.Count > 5, "the zone's creatures", 10);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void SettingsChangedDuringADisconnectAreSaved()
    {
        using var game = new Game();
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        game.Server.Game.Wire.CutAll();
        // The request must be made while the line is certainly down; without this wait it could
        // still leave over the old connection, and the test would prove nothing.
        game.Until(static () => !ZekoSessionMgr.instance.mGameSession.getNetwork.Connected, "the cut");
        SettingUIOptions._isBlockInviteParty = true;
        GamePacket.instance.SendReq_SocialBlockOption();
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(static () => LoginUI.instance != null, "the title");
        // Read from the account on the server. Exactly one refusal must be stored for its only
        // hero.
        Assert.Single(game.Server.Loop.Ask(() => game.Server.Accounts.Characters.Single().Refuses));
    }

    [Fact]
    public void LeavingDuringAFlightLeavesNoHeroBehind()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.SpareLine("This test breaks the connection itself.");
        game.Enter();
        var keeper = ZoneDisposeDataMgr.instance.NPCs.First(static npc => npc.EntityID == Keeper);
        // He is put beside the keeper on the server, where the request for the flight is judged.
        Ask(game, hero => hero.Position = keeper.Position);
        GamePacket.instance.SendReq_RideWyvern(Wilds, true);
        // Both conditions are needed: the client shows the flight while the server already has the
        // hero in the new zone.
        game.Until(() => CutSceneUIMgr.IsInFlight && Ask(game, static hero => hero.Zone.Id) == Wilds, "the take-off");
        game.Server.Game.Wire.CutAll();
        game.Settle(3);
        Assert.Equal(Wilds, Ask(game, static hero => hero.Zone.Id));
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => LoginUI.instance != null, "the title");
        game.Return();
        Assert.Equal(Wilds, GetCurrentZoneID());
        game.Until(static () => NetObjectMgr.instance.objectCaching.Count > 5, "the creatures there");
        // Counted over all zones, so a hero left behind in the old zone or doubled in the new one
        // would show.
        Assert.Single(game.Server.Loop.Ask(() => game.Server.Game.Zones.Values.SelectMany(static zone => zone.Players).ToArray()));

        // A player who can't be described in a packet must not keep the others from being shown.
        game.Server.Loop.Ask(() =>
        {
            var zone = game.Server.Game.Zones[(Wilds, 0)];
            zone.Players.Add(new Player(null) { Sees = true });
            return 0;
        });
        // Cut returns only when the creatures have come again, so this proves that the broken
        // player didn't stop the others. The error is expected in the log here, so the log isn't
        // required to be empty.
        Cut(game);
        Assert.Contains(game.Lines.Errors, static line => line.ToString().Contains("can't be shown"));
    }

    [Fact]
    public void ActionsDuringAnAutomaticLoginAreHarmless()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        var bryn = new Character
        {
            Id = 2,
            Name = "Bryn",
            Class = 2,
            Zone = 10,
            Created = GameServer.Stamp,
        };
        Ask(
            game,
            hero =>
            {
                hero.Account.Characters.Add(bryn);
                return 0;
            }
        );
        // The player enters with Ash, but Bryn was selected last in the list of heroes.
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(static () => LoginUI.instance != null, "the title");
        game.Tap("touchScreen");
        game.Tap("btn_world_enter");
        // Set after the hero has been chosen, so that the client's stored choice differs from the
        // hero in play; a login that trusted the stored choice would bring Bryn.
        UserDataMgr.myUserInfo.SetSelectedSimpleCharId(bryn.Id);
        game.Until(static () => MainUIWnd.instance != null && Globals.isEnteredZone && GetCurrentPlayer() != null, "the village");
        var potion = ConstItem.GetItemInfoByItemId(Potion);
        // Both the item and the count are taken before the sessions end, as the measure for the
        // two checks below.
        var held = BagTest.Held(Potion);
        void Drink() => GamePacket.instance.SendReq_UseItem(potion.serial_number, 1, potion.item_container_category);

        MainUIWnd.instance.SetAutoPlay(false, true);
        game.Server.Loop.Ask(() =>
        {
            // Closing the sessions, unlike cutting the line, makes the client show a message and
            // sign in again after the tap on its button.
            foreach (var session in game.Server.Game.Wire.Sessions)
                session.Close();
            return 0;
        });
        // The hero walks on until the player has read the message, and then returns to his position on the server.
        MyNavMgr.instance.NavBegin(GetCurrentPlayer().Pos + new Vector3(0, 0, 20), false);
        game.Tap("btnOK");
        var isIn = false;
        // The condition also acts: whenever it is polled during the login, the hero jumps and asks
        // for a potion. The flag remembers that the login was seen; without it the wait could end
        // before the login began, when IsSigningIn is still false.
        game.Until(
            () =>
            {
                Assert.True(LoginUI.instance == null, "He is at the title");
                isIn |= ReConnectUIMgr.IsSigningIn;
                if (ReConnectUIMgr.IsSigningIn)
                {
                    GetCurrentPlayer().Jump();
                    Drink();
                }
                return isIn && !ReConnectUIMgr.IsSigningIn && Globals.isEnteredZone && !Globals.isReconnect;
            },
            "his place again"
        );
        Assert.Equal("Ash", Ask(game, static hero => hero.Character.Name));
        Assert.InRange(GetDistanceNoY(GetCurrentPlayer().Pos, Ask(game, static hero => hero.Position)), 0, 2);
        Assert.DoesNotContain(NetObjectMgr.instance.objectCaching, static entity => entity == null);
        // No potion may be lost to the requests made during the login.
        Assert.Equal(held, BagTest.Held(Potion));
        // With health 1 the potion has something to heal. A count of exactly one less shows that
        // requests work again and that the earlier ones weren't delivered late.
        Ask(game, static hero => hero.Health = 1);
        Drink();
        game.Until(() => BagTest.Held(Potion) == held - 1, "a potion drunk", 5);
        Assert.Empty(game.Lines.Errors);
    }
}
