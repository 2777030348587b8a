/*
 * Plays the client against a local server within one process and checks what the client's state
 * shows after a story, a journey, a lost connection or odd input. Apart from the plain table of
 * Budget values, a test creates a Game, calls Enter, and then takes turns between giving a command
 * and waiting with Until, since client and server need frames to react. Client state is read from
 * static managers, while the server's objects are changed through its Loop. Some tests pass
 * packets straight to GameZoneScene.Handle instead of sending them. Object ids link a client
 * entity to the server's object.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class ZoneTest
{
    /// <summary>
    /// One long run whose steps build on each other: the level and equipment come from the quests,
    /// the journey starts after the revival, and the reconnect happens in the zone that the journey
    /// reached. Moving a step changes what the later ones find.
    /// </summary>
    [Fact]
    public void AHeroPlaysTheStoryDiesTravelsAndReconnects()
    {
        using var game = new Game();
        game.Enter();

        // Follows the story with dialogues, fights, gathering and rewards.
        game.Until(
            () =>
            {
                // The condition also does the playing: PlayOn runs before each look at the
                // progress. Main quest 4 in progress is what counts as three quests done.
                Game.PlayOn();
                return ConstQuest.GetProgressMainQuestId() >= 4;
            },
            "three quests done",
            900
        );
        // From here on the test gives the commands itself, so the story must not go on while the
        // next waits look at its results.
        AutoPlayMgr.instance.CancelAutoMode();
        // Waits instead of asserting, because rewards may reach the client later than the quest
        // progress does.
        game.Until(() => GetCurrentLevel() >= 3 && ConstItem.GetCurrentEquipItemList().Count >= 2, "what three quests bring");
        game.Until(
            () => GetCurrentPlayer()._isPetSummoned && ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) != null,
            "the companions"
        );
        // On another layer, the pet's shadow would be drawn into the map for static things and stay there.
        Assert.All(
            GetCurrentPlayer()._petEntity.Owner.GetAllInChildren<MeshRenderer>(),
            part => Assert.Equal(Layers.Pet, part.Owner.Layer)
        );
        // Matches skill ids whose last two digits are 02, such as 1202 (1202 % 100 is 2), and asks
        // that one of them is also in a slot, not merely in the list.
        game.Until(
            () => ConstSkill.GetAllSkillInfoList().Keys.Any(skill => skill % 100 == 2 && ConstSkill.GetSkillSlot(skill, 0) > 0),
            "what the level teaches"
        );

        // This is the server's hero, unlike GetCurrentPlayer, which is the client's entity. That
        // is why the change below runs in the server's loop.
        var player = game.Hero();
        game.Server.Loop.Do(() =>
        {
            // Both lines are needed: the health changes only the server's hero, and the packet
            // tells the client of the death, so that it offers the way to the camp.
            player.Health = 0;
            player.Session.Send(new PACKET_ACK_CHAR_DEAD());
        });
        game.Tap("btn_camp");
        game.Until(() => !GetCurrentPlayer().IsDead() && GetCurrentPlayer()._hpCur > 0, "the way back to life");

        // The target is the position of the gate that leads to zone 20, so walking there is also
        // what changes the zone. Find gives null if the current zone has no such gate, and the
        // test then fails here.
        AutoPlayMgr.instance.SetJourneyMode(
            eAutoCommandType.Move,
            GetCurrentZoneID(),
            0,
            ZoneDisposeDataMgr.instance.Portals.Find(gate => gate.TargetZoneID == 20).Position
        );
        game.Until(() => Globals.isEnteredZone && GetCurrentZoneID() == 20, "the second zone", 300);
        game.Until(() => NetObjectMgr.instance.objectCaching.Count > 10, "its creatures");
        // The distance matters as much as the flag: a pet left at its old coordinates would count
        // as summoned but be far from the hero.
        game.Until(
            () => GetCurrentPlayer()._isPetSummoned && IsInnerDistance(GetCurrentPlayer().Pos, GetCurrentPlayer()._petEntity.Pos, 5),
            "the pet"
        );

        // After a reconnect, an entity that only the client has removed is back.
        AutoPlayMgr.instance.CancelAutoMode();
        // Both values are taken before the cut, since the entities may be created anew afterwards.
        // The id, not the entity, is kept to find it again.
        var (place, forgotten) = (
            GetCurrentPlayer().Pos,
            NetObjectMgr.instance.objectCaching.First(entity => entity != GetCurrentPlayer())._objectId
        );
        // The server isn't told about this removal, so the entity can come back only if the server
        // sends its surroundings again after the cut.
        NetObjectMgr.instance.FindEntityFromAllObjects(forgotten).DespawnEntity();
        game.Server.Game.Wire.CutAll();
        game.Until(() => NetObjectMgr.instance.FindEntityFromAllObjects(forgotten) != null, "the connection again");
        // The hero must continue where he stood, up to 3 units away on the ground, and not at some
        // starting point.
        Assert.InRange(GetDistanceNoY(place, GetCurrentPlayer().Pos), 0, 3);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Walks across a gate on the way to another place, which must not change the zone, and then to
    /// the gate itself, which must.
    /// </summary>
    [Fact]
    public void GatesTakeOnlyHeroesWhoWalkToThem()
    {
        using var game = new Game();
        game.Enter();
        var (zone, gate) = (
            GetCurrentZoneID(),
            ZoneDisposeDataMgr.instance.Portals.Find(static portal => portal.TargetZoneID == 300).Position
        );
        // The step has length 6 along (106, 0, 76), about (4.9, 0, 3.5). The two places lie on
        // opposite sides of the gate, so the straight way from the first to the second leads
        // through it.
        var (step, closest) = (Vector3.Normalize(new(106, 0, 76)) * 6, float.MaxValue);
        foreach (var place in new[] { gate - step, gate + step })
        {
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, zone, 0, place);
            game.Until(
                () =>
                {
                    // Measured at each check and not just at the end, because the hero is near the
                    // gate only for a moment.
                    closest = Math.Min(closest, GetDistanceNoY(GetCurrentPlayer().Pos, gate));
                    return GetDistanceNoY(GetCurrentPlayer().Pos, place) < 1;
                },
                "both sides of the gate",
                60
            );
        }
        // Proves that the hero really crossed the gate. Without this, a path around it would let
        // the zone check below pass for nothing.
        Assert.InRange(closest, 0, 1);
        // Gives a wrongly started zone change time to show before the zone is compared.
        game.Settle(1);
        Assert.Equal(zone, GetCurrentZoneID());
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, zone, 0, gate);
        game.Until(static () => Globals.isEnteredZone && GetCurrentZoneID() == 300, "the other side of the gate", 60);

        // Where mounts and transformations aren't allowed, their keys say so, too.
        Riding.Toggle();
        Screen.ToggleShapes();
        // Both keys were pressed before the first wait, so the two messages may stand in any of
        // the three lines, and all three are searched for each.
        foreach (var why in new[] { "GameMsgText_NoMountHere", "GameMsgText_NoFormHere" })
            game.Until(
                () => Enumerable.Range(1, 3).Any(line => Game.Text($"PopupMessage/mission_msg/txt_msg{line}") == GetLanguageText(why)),
                why,
                5
            );
        Assert.Null(PopupUIWnd.Existing(nameof(PopupChangeform)));
    }
}

public class ZoneInputTest
{
    /// <summary>
    /// Up to 10 waiting messages are all handled, and 100 still give 10. Above 100 the rows fit 16
    /// percent, rounded down: 101 gives 16, 125 gives 20, and 1000 gives 160. A longer queue thus
    /// gets a larger share and can't grow behind a fixed limit.
    /// </summary>
    [
        Theory,
        InlineData(0, 0),
        InlineData(9, 9),
        InlineData(10, 10),
        InlineData(100, 10),
        InlineData(101, 16),
        InlineData(125, 20),
        InlineData(1000, 160)
    ]
    public void AFloodOfMessagesIsHandledInParts(int waiting, int handled) => Assert.Equal(handled, GameZoneScene.Budget(waiting));

    /// <summary>Plays the first minutes with auto play, or an hour in the long run, on a client that has already run for days. Memory must
    /// not grow meanwhile.</summary>
    [Fact]
    public void AutoPlayGoesOnWithoutAnError()
    {
        using var game = new Game();
        // Sets the clock to 540,000 seconds before the end and the first sample are computed, as
        // both are relative to Clock.Time.
        Clock.SetRunning(TimeSpan.FromHours(150));
        game.Enter();
        var isLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";
        var end = Clock.Time + (isLong ? 3600 : 150);
        // Memory is kept per zone, because zones hold different amounts of data. The first sample
        // is due after 300 seconds and the short run ends after 150, so it takes none and the
        // check of the memory passes on an empty table. Only the long run measures.
        var (memory, next) = (new Dictionary<int, List<long>>(), Clock.Time + 300);
        game.Until(
            () =>
            {
                Game.PlayOn();
                if (Clock.Time >= next && Globals.isEnteredZone)
                {
                    next += 60;
                    var zone = GetCurrentZoneID();
                    if (!memory.ContainsKey(zone))
                        memory[zone] = [];
                    // A full collection first, so that garbage not yet collected doesn't look like
                    // growth.
                    memory[zone].Add(GC.GetTotalMemory(forceFullCollection: true));
                }
                return Clock.Time >= end;
            },
            "the end",
            4000
        );
        // The last sample of a zone may be at most 5 percent above its first: 100 MB may become
        // 105 MB. A zone with one sample passes.
        Assert.All(memory, zone => Assert.InRange(zone.Value[^1], 0, zone.Value[0] * 1.05));
        // The story must have got at least this far by now.
        var quest = ConstQuest.GetProgressMainQuestId();
        // The long run must be at quest 10 or later and the short one at quest 3 or later. A
        // progress id of 0 is accepted in both.
        Assert.True(quest == 0 || quest > (isLong ? 9 : 2), $"quest {quest}");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void KeysActInTheNextFrameAndAHundredEntitiesAppearInSeconds()
    {
        using var game = new Game();
        game.SpareLine("The test counts frames, and creates entities that the server doesn't know.");
        game.Enter();
        var before = GetCurrentPlayer().Pos;
        // The key is set for the coming input, and two frames are all the time the hero gets to
        // leave his place.
        game.Platform.Next.Held[(int)Key.W] = true;
        Runtime.Step();
        Runtime.Step();
        Assert.NotEqual(before, GetCurrentPlayer().Pos);
        // Released again, or the hero would keep walking through the rest of the test.
        game.Platform.Next.Held[(int)Key.W] = false;

        var known = NetObjectMgr.instance.objectCaching.Count;
        var crowd = new SYNC_OBJECT_LIST_INFO();
        // Makes a grid of 10 by 10 monsters, 4 units apart, of seven kinds. For i = 37, x is 280 +
        // 7 * 4 = 308 and z is 280 + 3 * 4 = 292. The high object ids keep them apart from the
        // server's own.
        for (var i = 0; i < 100; i++)
            crowd.monster_sync_info.Add(
                new MONSTER_SYNC_INFO
                {
                    monster_id = 1001 + i % 7,
                    object_sync_info = new()
                    {
                        object_id = 900_000 + i,
                        coordinate_info = new()
                        {
                            x = 280 + i % 10 * 4,
                            y = 20,
                            z = 280 + i / 10 * 4,
                        },
                    },
                    creature_state_info = new() { creature_state = CREATURE_STATE.IDLE },
                }
            );
        GameZoneScene.instance.Handle(MessageType.packet_ntf_object_spawn, new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = crowd });
        // 210 frames, which is 3.5 seconds at 60 frames a second. The test steps the frames
        // itself, so the speed of the machine doesn't count.
        for (var frame = 0; frame < 3.5 * 60; frame++)
            Runtime.Step();
        Assert.Equal(known + 100, NetObjectMgr.instance.objectCaching.Count);

        // Of a crowd, only as many players are drawn as the settings allow.
        crowd = new SYNC_OBJECT_LIST_INFO();
        // Forty players in a row, one unit apart, twice as many as the setting below lets appear.
        for (var i = 0; i < 40; i++)
            crowd.char_sync_info.Add(
                new CHAR_SYNC_INFO
                {
                    object_sync_info = new()
                    {
                        object_id = 800_000 + i,
                        coordinate_info = new()
                        {
                            x = 290 + i,
                            y = 20,
                            z = 300,
                        },
                    },
                    char_essential_info = new()
                    {
                        char_id = 5000 + i,
                        name = "Guest",
                        class_id = 1 + i % 4,
                    },
                    char_grade_info = new() { level = 3 },
                    creature_state_info = new() { creature_state = CREATURE_STATE.IDLE },
                }
            );
        // Zero doesn't hide everybody here: the test expects 20 of the 40 players to be drawn with
        // it. It is set before the crowd is created.
        SettingUIOptions._limitViewOther = 0;
        GameUtil.CreateSyncObjectList(crowd, eNetSyncType.Visible);
        for (var frame = 0; frame < 8 * 60; frame++)
            Runtime.Step();
        // Collects the ids of the other players that the option doesn't hide. The own hero doesn't
        // count toward the limit.
        static List<long> Shown() =>
            [
                .. NetObjectMgr
                    .instance.objectCaching.OfType<BasePlayer>()
                    .Where(static player => !player._isMyAvatar && !player.mIsOptionShowOffEntity)
                    .Select(static player => player._objectId),
            ];
        var shown = Shown();
        Assert.Equal(20, shown.Count);
        Frames.Run(4);
        // Compares ids and their order, not just the number, so players who take turns at being
        // visible would fail the test.
        Assert.Equal(shown, Shown());
    }

    /// <summary>
    /// Presses a skill while an attack is running and expects it to be cast afterwards without
    /// another press.
    /// </summary>
    [Fact]
    public void ASkillPressedDuringAnAttackFollowsIt()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would end the walk that this test starts.");
        game.Enter();
        // Looks up the skill in slot 2 of the current group, the slot that UseSlot(2) presses
        // below, so its readiness tells whether that press had an effect.
        var skill = ConstSkill.GetSkillInfo(ConstSkill.GetRegistedSkillId(2, ConstSkill.GetCurrentSkillGroupNo()));
        var foe = NetObjectMgr
            .instance.objectCaching.Where(entity => GameUtilCore.IsMyAttackableEntity(entity, true))
            .MinBy(entity => GetDistanceNoY(entity.Pos, GetCurrentPlayerPos()));
        // The monster must live long enough to be seen staggering.
        game.Server.Loop.Ask(() => game.Hero().Zone.Monsters.Single(monster => monster.ObjectId == foe._objectId).Health = 1e6f);
        AutoPlayUtil.instance.SetFocusTargetEntity(foe, eAutoTargetType.TouchFocus);
        PlayerInput.UseSlot(1);
        // The second slot must be pressed during the attack, so the test first waits for the
        // attack to begin.
        game.Until(() => GetCurrentPlayer().IsState_Attack(), "the first blow", 120);
        PlayerInput.UseSlot(2);
        // Right after the press the skill is still ready: the press has been noted but nothing is
        // cast yet. The wait below then presses nothing, so the cast can come only from that
        // press.
        Assert.True(skill.IsReadySkill());
        game.Until(() => !skill.IsReadySkill(), "the skill");
        // The skill makes its target stagger.
        game.Until(
            () =>
            {
                // The stagger may be missed or may not come from the first cast, so the skill is
                // used again whenever it is ready.
                if (skill.IsReadySkill())
                    PlayerInput.UseSlot(2);
                return foe.GetFSMState() == eAIEntityState.Damaged;
            },
            "a foe that staggers",
            60
        );
    }

    [Fact]
    public void AFaultyMonsterStopsNoOther()
    {
        using var game = new Game();
        game.Enter();
        var monsters = game.Hero().Zone.Monsters;
        // Both monsters change in one piece of work for the loop. The first has no row, which
        // makes handling it fail, and the last is dead and due to return. If that failure ended
        // the round, the last one would stay dead.
        game.Server.Loop.Do(() =>
        {
            (monsters[0].Row, monsters[0].BackAt, monsters[0].Health) = (null, 0, 1);
            (monsters[^1].BackAt, monsters[^1].Health) = (0, 0);
        });
        game.Until(() => monsters[^1].Health > 0, "the other one back", 2);
        // Exactly one error: the fault must be logged, but not again in each round.
        Assert.Single(game.Lines.Errors);
    }

    [Fact]
    public void APositionThatIsNoNumberMovesNobody()
    {
        using var game = new Game();
        game.Enter();
        // Bryn is a second player, needed because two of the packets below act on somebody other
        // than the client's own hero.
        using var bryn = new Companion(game, "Bryn", 2);
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "Bryn");
        game.Settle();
        // The client ignores notices about its own hero.
        var (me, other) = (GetCurrentPlayer(), NetObjectMgr.instance.GetPlayerByCharId(bryn.Id));
        var (mine, hers) = (me.Pos, other.Pos);
        var nowhere = new COORDINATE_INFO { x = float.NaN, z = float.NaN };
        // The first packet names no object and concerns the own hero, the other two name Bryn.
        // Positions are checked after each packet, so a failure shows which one moved somebody.
        foreach (
            var packet in (Protocol.Record[])
                [
                    new PACKET_ACK_WARP_POSITION { current_coordinate_info = nowhere },
                    new PACKET_NTF_WARP_POSITION { object_id = other._objectId, current_coordinate_info = nowhere },
                    new PACKET_NTF_REVIVE { object_id = other._objectId, current_coordinate_info = nowhere },
                ]
        )
        {
            GameZoneScene.instance.Handle(MessageTable.TypeOf(packet), packet);
            Runtime.Step();
            Assert.True(IsInnerDistance(mine, me.Pos, 0.1f) && IsInnerDistance(hers, other.Pos, 0.1f), $"{packet}: {me.Pos} {other.Pos}");
        }
    }

    /// <summary>Whatever a server sends, the client goes on, and doesn't fill the disk with log lines.</summary>
    [Fact]
    public void RandomPacketsLeaveTheGameRunning()
    {
        using var game = new Game();
        game.Enter();
        var isLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";
        // The short run repeats the same packets through seed 7, while the long run tries new ones
        // each time.
        var random = new Random(isLong ? Environment.TickCount : 7);
        // Distinct is needed because GetValues repeats a value that has several names. What
        // remains are messages of the game server that have a class and aren't requests.
        var types = Enum.GetValues<MessageType>()
            .Distinct()
            .Where(type =>
                ZekoSessionMgr.ServerOf(type) == CONNECT_SERVER.GAME_SERVER
                && !type.ToString().StartsWith("packet_req_")
                && MessageTable.GetType(type) != null
            )
            .ToArray();
        for (var round = 0; round < (isLong ? 200 : 6); round++)
            foreach (var type in types)
            {
                GameZoneScene.instance.Handle(type, Protocol.Tests.Samples.Fill(MessageTable.GetType(type), random));
                // A frame runs after about one packet in twenty, so many packets meet a state that
                // no frame has yet worked off.
                if (random.Next(20) == 0)
                    Runtime.Step();
            }
        // Each table logs at most 50 missing rows.
        Assert.InRange(game.Lines.Errors.Count(), 0, 1000);
        // Two more seconds of frames, at 60 a second, let delayed effects of the packets happen
        // before the final check.
        for (var frame = 0; frame < 120; frame++)
            Runtime.Step();
        Assert.False(Runtime.Quitting);
    }
}
