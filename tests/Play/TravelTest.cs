/*
 * Runs the client against the server inside a Game object and checks what happens to the hero
 * between places: loading screens, map clicks, flights, channel changes, teleports and auto play.
 * Each test creates its own Game, enters it, acts through the client's managers or by tapping
 * scene objects by name, and then lets time pass with Until, Settle or Arrive before it looks at
 * the result. The client's state is read from global singletons. The server's state is reached
 * through game.Server.Loop, whose Do and Ask run a delegate there. Answers arrive only while the
 * game runs, so a check directly after a request would still see the old state.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of maps, flights between zones, gestures and the screenshot mode.</summary>
public class TravelTest
{
    /// <summary>
    /// Village and Wilds are zone numbers. Keeper is the EntityID by which the keeper of the
    /// flights is found among the NPCs of the loaded zone.
    /// </summary>
    const int Village = 10,
        Wilds = 20,
        Keeper = 2021;

    [Fact]
    public void ASecondZoneStaysCoveredWhileItLoads()
    {
        using var game = new Game();
        game.Enter();
        game.Settle();
        // Loads the scene that is already active, so that both loads concern the same panel and
        // bar.
        void Load() => LoadLevelMgr.instance.LoadToGameZone(Scenes.Active.Name, "");
        Load();
        game.Until(() => SceneObject.FindActive("LoadingPanel/LoadingBar").Is(out var bar) && bar.Get<Slider>().Value >= 1, "the first");
        // The second load begins when the first has just filled its bar, the moment at which the
        // panel could start to go away. Half a second later it must still be fully opaque, so
        // nothing left over from the first load may have faded it.
        Load();
        game.Settle(0.5);
        Assert.Equal(1, SceneObject.FindActive("LoadingPanel").Get<Panel>().Alpha);
    }

    [Fact]
    public void AWayToAnUnreachablePlaceEndsWithANotice()
    {
        using var game = new Game(static options =>
            options.Born = static hero => (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z) = (20, 20, 346, 22, 250)
        );
        game.Enter();
        // The goal is in zone 20, where the hero is born, so the way fails on the ground of that
        // zone and not for want of a connection between zones.
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, 20, 0, new(20, 20, 20));
        game.Until(() => !AutoPlayMgr.instance.IsAutoMode(), "its end", 60);
        // Searches all labels below the popup, so it does not matter which of them shows the
        // notice.
        Assert.Contains(
            SceneObject.FindActive("PopupMessage").GetAllInChildren<Label>(),
            static label => label.Text == GetLanguageText("SVR_ERROR_ZONE_CANNOT_GO")
        );
    }

    [Fact]
    public void MapsFlightsAndGesturesWork()
    {
        // The errand is the side quest that the keeper gives later in the test. The other number
        // is the quest with which the hero is born, at objective 0, and whose destination is the
        // one mark expected on the map.
        const int errand = 121,
            westRoad = 8;
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest, hero.Objective) = (10, westRoad, 0));
        game.Enter();
        var me = GetCurrentPlayer();

        // The player goes from the map of the zone to that of the continent, and back.
        MainUIWnd.instance.OpenMenu(eMenuType.MiniMap);
        // Only the destination of the current quest is marked.
        Assert.Equal(
            ["Stand guard on the west road"],
            MinimapUIWnd2
                .instance.map.GetAllInChildren<MinimapFieldMark>()
                .Where(static mark => mark._isQuest)
                .Select(static mark => mark._objName)
        );
        game.Tap("tab_region");
        Assert.True(SceneObject.FindActive("Region/view/me") != null);
        game.Tap("tab_continent");
        // Each tap leads one level down again: the mark on the continent opens its region, and the
        // mark in the region opens a zone, which must be number 10.
        game.Tap("Continent/view/regions/mark");
        game.Tap("Region/view/zones/mark");
        Assert.Equal(Village, MinimapUIWnd2.instance.map._zoneId);
        // Where names would overlap, that of a boss is shown.
        MinimapUIWnd2.instance.map.Show(true, Wilds);
        // Gives the map time to decide which names it shows. The mark exists either way, so the
        // assertion also asks whether its name is active.
        game.Settle(0.5);
        Assert.Contains(
            MinimapUIWnd2.instance.map.GetAllInChildren<MinimapFieldMark>(),
            static mark => mark._objName == "Mossback" && GUtilCore.GetChild(mark.Owner, "txt_name").Active
        );
        GameUIWndMgr.instance.CloseWindow();

        // A flight is refused if the hero is far from the keeper, if he hasn't paid, or if the zone doesn't exist.
        Assert.NotNull(GameObjectDatabase.instance.GetGameObject("elder"));
        // Noted before the refused requests, so that the comparison after the landing also shows
        // that they cost nothing.
        var gold = ConstItem.GetGold();
        foreach (var (zone, on) in ((int, bool)[])[(Wilds, true), (Wilds, false), (999, true)])
        {
            GamePacket.instance.SendReq_RideWyvern(zone, on);
            game.Until(() => GameMsgText() == GetLanguageText("SVR_ERROR_ZONE_CANNOT_GO"), "a refusal");
            // All three refusals have the same text. If the label were not emptied, the next wait
            // would be satisfied at once by the previous message.
            GUtil.SetUILabelText(SceneObject.FindActive("PopupMessage/system_msg/txt_msg").Get<Label>(), "");
        }
        var keeper = ZoneDisposeDataMgr.instance.NPCs.First(npc => npc.EntityID == Keeper);
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, Village, Keeper, keeper.Position);
        // Height is ignored here, and the journey may still be under way at a distance just below
        // 4. It is therefore cancelled before the conversation starts.
        game.Until(() => GetDistanceNoY(me.Pos, keeper.Position) < 4, "the keeper", 60);
        AutoPlayMgr.instance.CancelAutoMode();

        // The keeper has an errand whose objective is this flight.
        BattleUIWnd.instance.DialogNPC(Keeper);
        game.Tap("PopupDialog/btn_skip");
        PopupDialog.instance.OnClick_NpcFunction(1);
        game.Tap("PopupDialog/btn_skip");
        game.Tap("PopupSubQuestAccept/btn_accept");
        // Accepting is a request to the server. The flight must not start before the client lists
        // the errand as in progress, because the flight is its objective.
        game.Until(() => ConstQuest.IsProgressQuestInfo(errand), "his errand");

        // The panel with gestures must close, and the pet and the barriers of this zone must disappear.
        game.Tap("btn_social");
        // Calls the client's handler directly with the first pet of the table, so no pet has to be
        // obtained from the server.
        me.OnRecv_PetSyncByItemId(GExcelTableMgr.ItemPetTable.dicData.Keys.First());
        // These keys are taken before the flight, as they are needed in the other zone to look up
        // what belonged to this one.
        var (walker, gate) = (me._objectId, 701);
        Assert.True(PetMgr.instance.IsValidData(walker));

        GameUIWndMgr.instance.OpenWindow(eMenuType.WyvernMap, true);
        // The connection is down, so nothing happens and the player clicks again.
        game.Server.Game.Wire.CutAll();
        game.Tap("region_page/zones/mark");
        GamePacket.instance.SendReq_RideWyvern(Wilds, true);

        // A disconnect during the flight still ends in a landing.
        game.Until(() => CutSceneUIMgr.mIsRideWyvern && !MainUIWnd.instance.Owner.ActiveInHierarchy, "the take-off");
        game.Server.Game.Wire.CutAll();
        game.Arrive(Wilds, "the other zone");
        Assert.False(PetMgr.instance.GetData(walker, out var pet) && pet == null);
        Assert.True(FieldMapBlockMgr.instance.GetData(gate, out var bar) && bar.MyGameObject != null);
        // Models that are needed only in the village are unloaded here.
        Assert.Null(GameObjectDatabase.instance.GetGameObject("elder"));
        // Both conditions are needed: the main window must be back, and the flight must have ended
        // for the client.
        game.Until(() => MainUIWnd.instance.Owner.ActiveInHierarchy && !CutSceneUIMgr.mIsRideWyvern, "the landing", 30);
        Assert.False(MainUIWnd.instance.Social._isShowUISocial);
        // The fare of 50 is taken exactly once, in spite of the refusals, the click without a
        // connection and the disconnect in the air.
        Assert.Equal(gold - 50, ConstItem.GetGold());
        // The server, too, must regard the flight as over: while a flight is pending, this field
        // holds the number of its destination.
        Assert.Equal(0, game.Server.Loop.Ask(() => game.Hero().Character!.FliesTo));
        // While the errand is missing from the list, the comparison with null is false, and the
        // wait goes on.
        game.Until(
            () =>
                ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB).Find(one => one.quest_id == errand)?.quest_progress_type
                == QUEST_PROGRESS_TYPE.FINISHED,
            "his errand done"
        );

        // No gesture is played during a jump.
        GetCurrentPlayer().Jump();
        // Requested in the same frame as the jump, without a step in between, so the refusal must
        // come from the client itself.
        GetCurrentPlayer().TrySend_CommonAction(eCommonActionType.SocialHello, 0);
        Assert.False(GetCurrentPlayer().IsState_CommonAction());
        // The gesture with the firework below would be refused as well if he were still in the
        // air.
        game.Until(() => !GetCurrentPlayer().MyPlayerController.mIsJumpAni, "his feet on the ground");

        // When the last firework is used, its button disappears.
        game.Server.Loop.Do(() =>
        {
            // Exactly one is given, so that a single use empties the stack. It is given on the
            // server's loop, and the client learns of it only some frames later.
            game.Server.Game.Of<Belongings>().Give(game.Hero(), new Thing(21023, 1));
        });
        game.Until(() => ConstItem.IsHaveItem(21023), "a firework");
        game.Tap("btn_social");
        game.Tap("btn_social_9");
        Assert.True(GetCurrentPlayer().IsState_CommonAction());
        game.Until(() => !ConstItem.IsHaveItem(21023) && SceneObject.FindActive("btn_social_9") == null, "it gone");
        game.Tap("btn_social");

        MainUIWnd.instance.OnClickScreenShotMode();
        Assert.False(MainUIWnd.instance.Owner.ActiveInHierarchy);
        game.Tap("PopupScreenShot/guide/btn_close");
        Assert.True(MainUIWnd.instance.Owner.ActiveInHierarchy);
        // Catches errors that were logged anywhere on the way, even if no assertion above noticed
        // their effect.
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void OthersSeeAChannelChangeAndItsCancellation()
    {
        using var game = new Game();
        game.SpareLine("The test keeps a reference to another hero's entity, and a reconnect creates all entities again.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        // Looks her up anew at each call, and gives null until the client has created her entity.
        BasePlayer Bryn() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id);
        game.Until(() => Bryn() != null, "Bryn");

        // The screenshot mode hides Bryn's name plate, which returns afterwards.
        var plate = (EntityHUD)Bryn()._nameHUD;
        MainUIWnd.instance.OnClickScreenShotMode();
        game.Settle(0.1);
        Assert.Equal(0, plate.body.Alpha);
        game.Tap("PopupScreenShot/guide/btn_close");
        // It must be the very same plate, active and fixed to her head again. A new plate, or one
        // that has lost its target, would fail.
        Assert.True(plate == Bryn()._nameHUD && plate.Owner.Active && plate.TargetTransform == Bryn().mSocketHead);

        var type = CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL;
        // Bryn speaks to the server in plain packets, so her state in this client can change only
        // by what the server passes on.
        bryn.Say(new PACKET_REQ_CAST_MOVE_INSTANCE { type = type, channel_id = 1 });
        game.Until(() => Bryn().GetFSMState() == eAIEntityState.ChangeChannel, "her leave");
        bryn.Say(new PACKET_REQ_CANCEL_MOVE_INSTANCE { type = type });
        game.Until(() => Bryn().IsState_Idle(), "her change of mind");

        // If the hero cancels the change of channel, the list shows his present channel again.
        var channels = MainUIWnd.instance._mMainMinimapUI.mPopupDropDown_Class;
        // Choosing an entry only changes the list. The request is made by the click handler in the
        // next line, and index 0 stands for the present channel.
        channels.Index = 1;
        MainUIWnd.instance._mMainMinimapUI.OnClick_ChangeChannel();
        game.Until(() => GetCurrentPlayer().GetFSMState() == eAIEntityState.ChangeChannel, "my leave");
        GamePacket.instance.SendReq_CancelMoveinstance(type);
        game.Until(() => GetCurrentPlayer().IsState_Idle(), "my change of mind");
        Assert.Equal(0, channels.Index);

        // The zone's music plays in each channel, and again after power saving.
        void Hears(string what)
        {
            // Waits until a change of music is over, then takes the clip of the last audio source.
            game.Settle(4);
            var clip = SoundMgr.instance.Owner.GetAll<AudioSource>()[^1].Clip;
            // The moment is part of both tuples, so a failure names it. Silence is compared as an
            // empty name and fails with a readable message instead of a null reference.
            Assert.Equal((what, GExcelTableMgr.SoundTable.TryGetData("Bgm_Village").FileName), (what, clip == null ? "" : clip.Name));
        }
        Hears("at first");
        // The player cancels, and then changes the channel after all, before the server has answered.
        for (var tries = 0; tries < 2; tries++)
        {
            GetCurrentPlayer().SendReq_CancelChannelChange();
            channels.Index = 1;
            MainUIWnd.instance._mMainMinimapUI.OnClick_ChangeChannel();
            game.Until(() => tries == 1 || GetCurrentPlayer().IsState_MoveChannel(), "my leave again");
        }
        game.Until(() => GetCurrentChannelId() == 1 && Globals.isEnteredZone, "the other channel");
        Hears("there");
        PowerSavingMgr.instance.SetSavingMode(true);
        game.Settle(2);
        PowerSavingMgr.instance.SetSavingMode(false);
        Hears("awake");
    }

    /// <summary>Nothing that he was doing before may draw him back, as the teleport costs money.</summary>
    [Theory, InlineData("a fight"), InlineData("a journey"), InlineData("a leap"), InlineData("a hunt")]
    public void AfterATeleportToAPlayerTheHeroStaysThere(string deed)
    {
        using var game = new Game();
        game.SpareLine("A new login would close the question that this test answers.");
        game.Enter();
        // Gives the hero 1000 of item 2 to pay with. AHeroWithoutTolensIsShownTheShop omits this
        // step, and there the same questions lead to the shop.
        BagTest.Get(game, (2, 1000));
        using var bryn = new Companion(game, "Bryn", 2);
        // The place is 40 away on both axes, about 57 in a straight line, and is moved onto
        // walkable ground. That is far enough to tell a hero who stayed from one who went back.
        var (me, far) = (GetCurrentPlayer(), GetNavPos(GetCurrentPlayerPos() + new Vector3(40, 0, 40)));
        game.Server.Loop.Do(() => game.Server.Game.Of<Movement>().Stand(game.Hero("Bryn"), far));
        if (deed == "a fight")
        {
            // Takes the nearest enemy, so that the walk to it fits into the time allowed for the
            // attack to begin.
            var foe = NetObjectMgr
                .instance.objectCaching.Where(static entity => GameUtilCore.IsMyAttackableEntity(entity, true))
                .MinBy(entity => GetDistanceNoY(entity.Pos, me.Pos));
            AutoPlayUtil.instance.SetAttackTargetEntity(foe, eAutoTargetType.TouchFocus);
            AutoPlayMgr.instance.SetRepeatNormalAttackMode(SkillPad.GetSkillIdFromSkillSlotList(SkillPad.Attack), foe);
            game.Until(() => me.IsState_Attack(), deed, 60);
        }
        else if (deed == "a journey")
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, Village, 0, me.Pos - new Vector3(40, 0, 0));
        else if (deed == "a hunt")
            GameZoneMgr.instance.SetWantedChaseContinue(bryn.Id);
        // The request is only wrapped in a question here, and is sent when btnYES is tapped below.
        // The deed is thus still going on when the teleport happens.
        ConstTeleport.Ask(() => GamePacket.instance.SendReq_TeleportToPlayer(bryn.Id));
        game.Settle(0.6);
        // A leap is short, so it starts only after the question has opened. It must still be in
        // progress when the answer is given.
        if (deed == "a leap")
        {
            me.MyPlayerController._simpleFSM.SetBattleIdleActive(true);
            PlayerInput.Evade();
            game.Until(() => me.MyPlayerController._netSkillInfo.IsOnItsWay, deed, 1);
        }
        game.Tap("btnYES");
        // Leaves an old target or journey enough time to pull him away before his position is
        // measured.
        game.Settle(3);
        Assert.InRange(Vector3.Distance(far, me.Pos), 0, 2);
        Assert.False(AutoPlayMgr.instance.IsAutoMode() || GameZoneMgr.instance.IsHunting(bryn.Id));
    }

    /// <summary>The next zone's gate leads back to the hero's own zone. A hero sent there must not step through it.</summary>
    [Fact]
    public void AHeroSentToTheGateOfTheNextZoneStaysThere()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        BagTest.Get(game, (2, 1000));
        MainUIWnd.instance.OpenMenu(eMenuType.MiniMap);
        var map = MinimapUIWnd2.instance.map;
        map.Show(true, Wilds);
        // The map shows the wilds while the hero is still in the village, so this chooses a gate
        // in a zone that he has not entered. Selecting the mark is what brings up the offer of a
        // teleport.
        map.SelectMark(map.GetAllInChildren<MinimapFieldMark>().First(static mark => mark._iconType == eMinimapIconType.Portal));
        GameUIWndMgr.instance.CloseWindow();
        game.Until(() => MainUIWnd.instance.TeleportUI.btn.Active, "the offer of a teleport", 5);
        MainUIWnd.instance.TeleportUI.OnClick();
        game.Arrive(Wilds, seconds: 30);
        game.Settle(5);
        // The zone alone would not be enough: an auto mode that is still active could lead him
        // through the gate later.
        Assert.Equal((Wilds, eAutoMode.None), (GetCurrentZoneID(), AutoPlayMgr.instance.autoMode));
    }

    /// <summary>On foot, he would fight them, too. Otherwise he stands among them until they have killed him.</summary>
    [Fact]
    public void AHeroTeleportedToEnemiesInTheNextZoneFightsThem()
    {
        using var game = new Game(static options => options.Born = static hero => hero.Level = 20);
        game.Enter();
        BagTest.Get(game, (2, 1000));
        MainUIWnd.instance.OpenMenu(eMenuType.MiniMap);
        var map = MinimapUIWnd2.instance.map;
        map.Show(true, Wilds);
        map.SelectMark(map.GetAllInChildren<MinimapFieldMark>().First(static mark => mark._iconType == eMinimapIconType.Monster));
        GameUIWndMgr.instance.CloseWindow();
        game.Until(() => MainUIWnd.instance.TeleportUI.btn.Active, "the offer of a teleport", 5);
        MainUIWnd.instance.TeleportUI.OnClick();
        game.Arrive(Wilds, seconds: 30);
        // Nobody orders an attack. The selected monster mark alone must make him fight after his
        // arrival, whereas a selected gate must leave him without any auto mode.
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "a fight", 20);
    }

    /// <summary>The page of the other player must not stay open: it would cover the shop.</summary>
    [Fact]
    public void AHeroWithoutTolensIsShownTheShop()
    {
        using var game = new Game();
        game.SpareLine("A new login would close the questions that this test answers.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        GamePacket.instance.SendReq_ReferenceChar(bryn.Id);
        // The second and third taps answer two questions in turn. The pause after each tap lets
        // the next one open, so that btnYES is not looked for in a question that is closing.
        foreach (var button in (string[])["btn_warp", "btnYES", "btnYES"])
        {
            game.Tap(button);
            game.Settle(0.6);
        }
        Assert.True(GameUIWndMgr.instance.IsWindows(eMenuType.Shop));
        Assert.False(PopupUIMgr.instance.IsOpen(nameof(PopupCharReference)));
    }

    /// <summary>Auto play must not lead him back to his quest while he is there to see a race.</summary>
    [Fact]
    public void AHeroWhoVisitsTheRacesStaysThere()
    {
        using var game = new Game();
        game.Enter();
        // Auto play is switched on before he leaves, because the test is about whether it survives
        // the arrival.
        MainUIWnd.instance.SetAutoPlay(true, false);
        ConstDungeon.QuickStartMatchingPartyCheck(ConstPetRace.PetRaceZoneNumber, 1, 0);
        game.Arrive(ConstPetRace.PetRaceZoneNumber);
        game.Settle(3);
        Assert.Equal((ConstPetRace.PetRaceZoneNumber, eAutoMode.None), (GetCurrentZoneID(), AutoPlayMgr.instance.autoMode));
    }

    [Fact]
    public void ADungeonSearchContinuesThroughGates()
    {
        const int vault = 1000,
            race = 300;
        using var game = new Game();
        game.Enter();
        ConstDungeon.AddDungeonSearchingList(vault, 2);

        // The request is refused if the hero is far from the keeper, or if the keeper sends nobody to that zone.
        void Ask(int zone) => GamePacket.instance.SendReq_MoveInstanceZone(zone, -1);
        Ask(race);
        game.Until(() => GameMsgText() == GetLanguageText("SVR_ERROR_ZONE_CANNOT_GO"), "a refusal");
        // The next refusal has the same text, so the old one must be gone before it can be
        // recognised.
        GUtil.SetUILabelText(SceneObject.FindActive("PopupMessage/system_msg/txt_msg").Get<Label>(), "");
        var keeper = ZoneDisposeDataMgr.instance.NPCs.First(npc => npc.EntityID == Keeper);
        // Moves the hero on the server only, whose position counts for the request. Goal is set
        // along with Position so that he has no way left to walk from there.
        void Stand() => game.Server.Loop.Ask(() => game.Hero().Position = game.Hero().Goal = keeper.Position);
        Stand();
        // He now stands beside the keeper, so this refusal can only be due to the zone.
        Ask(210);
        game.Until(() => GameMsgText() == GetLanguageText("SVR_ERROR_ZONE_CANNOT_GO"), "another refusal");

        foreach (var zone in (int[])[Wilds, Village])
        {
            // Marks the flight as already begun on the server. The request with false, which is
            // refused for a hero who has not paid, then completes it without a fare or a keeper
            // nearby.
            game.Server.Loop.Ask(() => game.Hero().Character!.FliesTo = zone);
            GamePacket.instance.SendReq_RideWyvern(zone, false);
            game.Arrive(zone, "the next zone");
            Assert.Equal(ConstParty.PartyState.FIND_DUNGEON, GetMyCharInfo()._partyState);
        }
        // The flights have moved him, but the loop ends in the village, where the keeper's
        // position is valid again.
        Stand();
        Ask(race);
        game.Arrive(race, "the races");
        // Unlike the passage through ordinary zones, entering the races ends the search: the list
        // is empty and the party state is reset.
        Assert.Equal(0, ConstDungeon.GetDungeonSearchingCount());
        Assert.Equal(ConstParty.PartyState.NONE, GetMyCharInfo()._partyState);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The goal's position belongs to another zone. The hero must not walk to the same position here, and stand there for
    /// ever.</summary>
    [Fact]
    public void AutoPlayEndsWithANoticeIfNoWayLeadsToTheQuest()
    {
        const int sleepers = 210;
        using var game = new Game();
        game.Enter();
        var place = GetCurrentPlayer().Pos;
        // The position lies only 5 from the hero, so it could be reached here if the zone number
        // were ignored.
        AutoPlayMgr.instance.SetQuestMode(eAutoCommandType.Move, sleepers, 0, place + new Vector3(5, 0, 0));
        game.Until(() => GameMsgText() == GetLanguageText("UI_Auto_NoQuest"), "the notice", 10);
        Assert.False(AutoPlayMgr.instance.IsAutoMode());
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, sleepers, 0, place + new Vector3(5, 0, 0));
        game.Until(static () => !AutoPlayMgr.instance.IsAutoMode(), "the journey's end", 1);
        // Covers both attempts: he may have drifted by half a unit, while a walk to the goal would
        // have taken him 5 away.
        Assert.InRange(GetDistanceNoY(place, GetCurrentPlayer().Pos), 0, 0.5f);
    }

    /// <summary>
    /// Reads the line in which the client shows system messages. It keeps its last text, so tests
    /// that expect the same message twice empty it in between.
    /// </summary>
    static string GameMsgText() => Game.Text("PopupMessage/system_msg/txt_msg");
}
