/*
 * Plays scenes in a zone with a Game that joins a client and a server, and checks what the hero
 * meets there. A typical test enters the game, puts the hero somewhere with Stand, changes server
 * state inside Server.Loop.Do and then waits with Until for the client to follow. The client is
 * read through static singletons such as NetObjectMgr.instance, so these reads come after the Game
 * has been created. Where a value must have settled, a test steps a fixed number of frames instead
 * of waiting. Several tests end by requiring an empty error log.
 */
using System.Numerics;
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Tests of what a zone contains: monsters, barriers, fog, rain, and the paths between its places.</summary>
public class PlacesTest
{
    static ZoneDisposeDataMgr Places => ZoneDisposeDataMgr.instance;

    /// <summary>Moves the hero to a position, both in the client and on the server.</summary>
    static void Stand(Game game, float x, float z)
    {
        // The height of 25 is only a starting value, because GetNavPos turns the point into a
        // position for walking.
        GetCurrentPlayer().SetEntityPosImmediately(GetNavPos(new(x, 25, z)));
        // The position is read back from the client here, so the server gets exactly the place
        // where the client put the hero.
        var place = GetCurrentPlayer().Pos;
        game.Server.Loop.Do(() =>
        {
            game.Hero().Position = place;
        });
    }

    [Fact]
    public void ThePathToADeadBossEndsAtItsPlace()
    {
        const int golem = 1005,
            varrow = 1010;
        using var game = new Game();
        game.SpareLine("A disconnect would end the walk that this test starts.");
        game.Enter();
        game.Server.Loop.Do(() =>
        {
            var great = game.Hero().Zone.Monsters.First(monster => monster.Row.EntityID == golem);
            // No blow is struck, so the health is set to 0 by hand before Fall handles the death.
            great.Health = 0;
            game.Server.Game.Of<Combat>().Fall(game.Hero(), great);
        });
        // The death happens on the server, and the journey must not start before the client knows
        // of it.
        game.Until(() => FieldBossClock.IsAway(golem), "his fall");
        // From here to the goal it is 2 by 10 units, about 10.2, so the walk is short enough for
        // the limit below.
        Stand(game, 392, 384);
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Battle, GetCurrentZoneID(), golem, new(394, 33, 394));
        // Without this check, the next wait would also succeed if the journey had never started.
        Assert.True(AutoPlayMgr.instance.IsAutoMode());
        game.Until(() => !AutoPlayMgr.instance.IsAutoMode(), "the end of the way", 10);
        Assert.NotNull(SceneObject.FindActive("PopupMessage/system_msg"));

        // A monster that appears only during a quest isn't on the map before.
        var shown = new List<FieldObjData>();
        ConstMinimap.GetZoneInfo(GetCurrentZoneID()).GetCurrentFieldObjList(shown);
        // The dead boss keeps exactly one mark on the map.
        Assert.Single(shown, mark => mark.entityId == golem);
        Assert.DoesNotContain(shown, mark => mark.entityId == varrow);
    }

    [Fact]
    public void AmbushesBarricadesAndWeatherWork()
    {
        using var game = new Game();
        game.Enter();
        // Current and maximum health are raised together, so the hero survives the ambush and the
        // guards during the long waits.
        void Strengthen() =>
            game.Server.Loop.Do(() =>
            {
                var player = game.Hero();
                (player.MaxHealth, player.Health) = (1e6f, 1e6f);
            });
        Strengthen();
        // The query runs on the server's loop and returns an array of the same Monster objects, so
        // a later look at Dead shows their current state.
        Monster[] At(int place) =>
            game.Server.Loop.Ask(() => game.Hero().Zone.Monsters.Where(monster => monster.Spawn.DisposeID == place).ToArray());

        // The wolves of the ambush exist from the start but count as dead until the hero comes
        // near.
        Assert.All(At(311), wolf => Assert.True(wolf.Dead));
        Stand(game, 248, 311);
        game.Until(() => At(311).All(wolf => !wolf.Dead), "the ambush");

        // The path to the camp leads around the barricade until its guards are dead.
        var (before, behind) = (GetNavPos(new(224, 24, 360)), GetNavPos(new(220, 24, 370)));
        // Adds the distances between neighbouring corners: for A, B and C that is AB + BC. An
        // incomplete path counts as infinitely long, so it can't be mistaken for an open gate.
        float Way()
        {
            var corners = new List<Vector3>();
            return Navigation.Path(before, behind, corners) == PathStatus.Complete
                ? corners.Zip(corners.Skip(1), Vector3.Distance).Sum()
                : float.PositiveInfinity;
        }
        // The two points are about 4 by 10 units apart, 10.8 in a straight line. A way of 13 or
        // more is therefore a detour, and the limit of 80 rules out an infinite one.
        Assert.InRange(Way(), 13, 80);
        game.Server.Loop.Do(() =>
        {
            foreach (var guard in game.Hero().Zone.Monsters)
                if (guard.Spawn.DisposeID == 312)
                {
                    guard.Health = 0;
                    game.Server.Game.Of<Combat>().Fall(game.Hero(), guard);
                }
        });
        // The hero may have reached a new level, which resets his health to the usual value.
        Strengthen();
        // Under 12 is close to the straight 10.8, so the path now leads through the gate.
        game.Until(() => Way() < 12, "an open gate");
        // The guards have to come back first, hence the much larger limit.
        game.Until(() => Way() > 13, "the guards again, and the gate shut", 400);

        // There is rain and fog at the camp.
        var far = GExcelTableMgr.ZoneSettingTable.GetData(10).Fog_End;
        static Color SkyColor() => Environment3D.Sky.GetColor("_Tint");
        // The tint is stored before the hero goes to the camp, to be compared during the rain and
        // after it.
        var clear = SkyColor();
        Stand(game, 216, 384);
        // The fog must end at less than half the distance that the zone's own settings give.
        game.Until(() => Environment3D.FogEnd < far / 2 && SceneObject.FindActive("Rain") != null, "rain and mist");
        Assert.NotEqual(clear, SkyColor());
        Stand(game, 350, 284);
        game.Until(() => Environment3D.FogStart > 7, "a mist that breathes");
        game.Until(() => SkyColor() == clear, "the sky without the rain", 5);
        // Another area's fog replaces the first one at once, and none stays when the hero leaves, even if he disappears inside it.
        Stand(game, 352, 238);
        // Until would accept a value that the fog merely passes through. Checking after 90 frames
        // shows where it comes to rest.
        for (var frame = 0; frame < 90; frame++)
            Runtime.Step();
        Assert.Equal((6, 95), (Environment3D.FogStart, Environment3D.FogEnd));
        // The collider is off during the move and on again only afterwards, so the hero vanishes
        // from the fog area instead of walking out of it.
        GetCurrentPlayer().Get<CapsuleCollider>().Enabled = false;
        for (var frame = 0; frame < 5; frame++)
            Runtime.Step();
        Stand(game, 300, 296);
        GetCurrentPlayer().Get<CapsuleCollider>().Enabled = true;
        for (var frame = 0; frame < 90; frame++)
            Runtime.Step();
        // The fog is back at the value from the zone's settings, not at that of the area he left.
        Assert.Equal(far, Environment3D.FogEnd);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void MonstersOfAQuestLeaveWhenItEnds()
    {
        const int errand = 104,
            gorse = 1011;
        using var game = new Game();
        game.Enter();
        // Near enough to make the monster appear, too far to be attacked.
        Stand(game, 380, 355);
        var hero = game.Hero().Character;
        // Looks in the client's cache, so it shows what the player would see. The static lambda
        // may use gorse because it is a constant.
        bool IsThere() => NetObjectMgr.instance.objectCaching.Exists(static entity => entity._entityId == gorse);
        // Cancelling comes first because it removes the quest from the list. After the other
        // order, the finished errand would still be there when the second round adds the same one.
        foreach (var isCancelled in (bool[])[true, false])
        {
            var quest = new SideQuest { Quest = errand, State = QUEST_PROGRESS_TYPE.WORK };
            game.Server.Loop.Do(() => hero.SideQuests.Add(quest));
            game.Until(IsThere, "the quest's monster", 60);
            // The monster must not just appear but still be found after a while.
            game.Settle(3);
            game.Until(IsThere, "the monster as long as the quest lasts", 10);
            game.Server.Loop.Do(() =>
            {
                if (isCancelled)
                    hero.SideQuests.Remove(quest);
                else
                    quest.State = QUEST_PROGRESS_TYPE.FINISHED;
            });
            game.Until(() => !IsThere(), "its leaving", 10);
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TurningBackFromAStoryBossReturnsToTheSharedZone()
    {
        using var game = DungeonTest.Start(20, 17, static hero => hero.Zone = 20);
        game.SpareLine("While a session has ended, the test can't move its hero.");
        // The second round shows that turning back doesn't use up the way into the hero's own
        // zone.
        for (var attempt = 0; attempt < 2; attempt++)
        {
            Stand(game, 234, 330);
            game.Until(GUtilCore.IsPhaseChange, "a zone of his own", 60);
            game.Until(() => Globals.isEnteredZone, "its monsters");
            game.Settle(3);
            // After the pause he must still be in his own zone and not have been sent back
            // already.
            Assert.True(GUtilCore.IsPhaseChange());
            Stand(game, 300, 216);
            // Both conditions are needed: isEnteredZone alone already held in the zone he is
            // leaving.
            game.Until(() => !GUtilCore.IsPhaseChange() && Globals.isEnteredZone, "the shared zone", 10);
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void HeroesWalkAlongRoadsAndRaysFindTheGround()
    {
        using var game = new Game();
        game.Enter();
        var camp = GetNavPos(new(216, 24, 380));
        // The network of waypoints is built before a route through it is requested.
        Assert.True(WayPointAStarMgr.instance.BuildWayPointAStar());
        var route = WayPointAStarMgr.instance.Calc_PathVectorList(GetCurrentPlayer().Pos, camp);
        Assert.InRange(route.Count, 8, 40);
        Assert.True(GetDistanceNoY(route[^1], camp) < 1);
        // The route must pass within 6 units of this point on the road. Its height of 0 doesn't
        // matter, as the distance leaves height out.
        Assert.Contains(route, point => GetDistanceNoY(point, new(262, 0, 290)) < 6);
        // The list names the zones still to be entered, so the starting zone 10 isn't in it.
        Assert.Equal([20], ZoneFind.instance.GetZonePathList(10, 20));
        // Paths leave the road if it is three times as long as the way across the field.
        var (here, there) = (GetNavPos(new(356, 24, 312)), GetNavPos(new(352, 24, 272)));
        // The points are 4 by 40 units apart, about 40.2 in a straight line, so at most 52 allows
        // only a small bend.
        Assert.InRange(ConstNavAgent.LengthOf(ConstNavAgent.Calc_Waypointlist(here, there)), 39, 52);

        for (var frame = 0; frame < 60; frame++)
            Runtime.Step();
        var corners = new List<Vector3>();
        Assert.All(
            NetObjectMgr.instance.objectCaching,
            entity => Assert.Equal(PathStatus.Complete, Navigation.Path(GetCurrentPlayer().Pos, GetNavPos(entity.Pos), corners))
        );
        // The fixed seed gives the same rays in each run, which keeps the count at the end
        // repeatable.
        var (random, hits, found) = (new Random(3), new List<APARaycastHit>(), 0);
        for (var i = 0; i < 200; i++)
        {
            // Rays start at a height of 90 and point down. Each sideways part is at most half the
            // downward one, so they lean by no more than about 35 degrees.
            var ray = new Ray(
                new(random.Next(200, 400), 90, random.Next(200, 400)),
                Vector3.Normalize(new(random.NextSingle() - 0.5f, -1, random.NextSingle() - 0.5f))
            );
            var ground = Physics.Raycast(ray, out var hit, 1000, GLayers.Mask_Terrain);
            // Both kinds of ray must agree on whether there is ground at all. Only then are their
            // points compared.
            Assert.Equal(ground, APARaycast.RaycastAll(ray, 1000, GLayers.Mask_Terrain, hits));
            if (!ground)
                continue;
            found++;
            // The first entry of the list has to be the same point that the single ray found.
            Assert.InRange(Vector3.Distance(hit.Point, hits[0].point), 0, 0.05f);
        }
        // Rays that miss are skipped above, so without this count the loop would also pass if none
        // hit.
        Assert.True(found > 150);
    }

    [Fact]
    public void AutoBattleSkipsMonstersWithoutAPathToThem()
    {
        using var game = new Game();
        // A hero with a sword, because arrows could reach the monster.
        game.Enter("Ash", 1);
        // Without a nearest point the result is the zero vector. That is at least 282 units from
        // any place in the grid below, so the search passes over such a place.
        static Vector3 Ground(Vector3 place) => Navigation.Nearest(place, 9, out var found) ? found : default;
        // A position where nobody can stand, near one where the hero can.
        var away = Enumerable
            .Range(0, 2500)
            .Select(i => new Vector3(200 + i % 50 * 4, 22, 200 + i / 50 * 4))
            .First(place => GetDistanceNoY(Ground(place), place) is > 5 and < 8);
        // The search went through 50 by 50 points in steps of 4; i = 51, for example, is (204, 22,
        // 204). It took the first one that is more than 5 and less than 8 units from walkable
        // ground, and the hero stands on that ground.
        var here = Ground(away);
        // The second place lies 9 units in the opposite direction. The reachable monster is thus
        // the farther one, and choosing by distance alone would pick the wrong one.
        var near = Ground(here + Maths.Unit(here - away) * 9);
        Stand(game, here.X, here.Z);
        var foes = NetObjectMgr.instance.objectCaching.Where(entity => GameUtilCore.IsMyAttackableEntity(entity, false)).Take(2).ToArray();
        // The hero even faces the monster that he can't reach.
        GetCurrentPlayer().SetRotToTarget(away);
        AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(true);
        game.Until(
            () =>
            {
                // Both monsters are put back at each check, since they could otherwise move away
                // from their places while the test waits.
                foes[0].SetEntityPos(away);
                foes[1].SetEntityPos(near);
                return GetCurrentPlayer().IsState_Attack() && AutoPlayUtil.instance.GetFocusEntity() != foes[0];
            },
            "a blow for another"
        );
    }

    [Fact]
    public void GroundEffectsOfSkillsEndByThemselves()
    {
        using var game = new Game();
        game.Enter();
        // The effect is created at a height of 30, above the ground, so that the wait below can
        // tell whether it was lowered.
        var mark = new VOLUME_SYNC_INFO
        {
            object_sync_info = new()
            {
                object_id = 777_777,
                coordinate_info = new()
                {
                    x = 304,
                    y = 30,
                    z = 296,
                },
            },
            volume_id = 3701,
            owner_object_id = GetCurrentPlayer()._objectId,
        };
        // The second round uses the same object ID, which must be free again after the first
        // effect has ended.
        for (var time = 0; time < 2; time++)
        {
            // The client gets this directly and the server has no part in it, so the effect has to
            // end without a message from there.
            GameUtil.CreateSyncObjectList(new() { volume_sync_info = { mark } }, eNetSyncType.Spawn);
            game.Until(
                () => NetObjectMgr.instance.FindEntityFromAllObjects(777_777).Is(out DynamicVolume volume) && volume.Pos.Y < 25,
                "frost on the ground"
            );
            game.Until(() => NetObjectMgr.instance.FindEntityFromAllObjects(777_777) == null, "its end", 7);
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Whatever a placement file contains, heroes can enter the zone, and its valid rows are used.</summary>
    [Theory]
    [InlineData("nothing"), InlineData("rubbish"), InlineData("another zone"), InlineData("bad rows")]
    public void InvalidPlacementFilesKeepNobodyOut(string what)
    {
        var content = Directory.CreateTempSubdirectory("vandor-content").FullName;
        // All content is linked into the temporary folder except the placement file. A link in its
        // place would lead the later write to the shared content.
        foreach (var path in Directory.EnumerateFiles(Sources.FindUp("out/content"), "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(content, Path.GetRelativePath(Sources.FindUp("out/content"), path));
            // The folder is created even for the file that isn't linked, because the new bundle is
            // saved there.
            Directory.CreateDirectory(Path.GetDirectoryName(copy));
            if (Path.GetFileName(path) != "disposedata")
                File.CreateSymbolicLink(copy, path);
        }
        // Builds a row that is valid unless an argument spoils it. The DisposeID joins type and
        // entity: 5 and 2002 give "52002".
        static PlacementRecord Row(int type, int entity, string position = "300,21.5,300", string zone = "10") =>
            new()
            {
                ["DisposeID"] = $"{type}{entity}",
                ["EntityType"] = $"{type}",
                ["EntityID"] = $"{entity}",
                ["Position"] = position,
                ["Rotation"] = "0,0,0,1",
                ["Scale"] = "1,1,1",
                ["BoundaryMin"] = "0,0,0",
                ["BoundaryMax"] = "9,9,9",
                ["ZoneID"] = zone,
            };
        // For "nothing", none of the cases below applies, and the bundle is saved empty.
        var bundle = new BundleWriter();
        if (what == "rubbish")
            bundle.Add("bytes", "zone_10", [1, 2, 3, 4, 5, 6, 7, 8, 9]);
        // One row names zone 20 although it is packed for zone 10, and the other belongs there.
        if (what == "another zone")
            bundle.Add("bytes", "zone_10", Placement.Pack([Row(14, 0, zone: "20"), Row(5, 2001)]));
        if (what == "bad rows")
        {
            // Three faulty rows of each type: with an unknown entity, with an entity of another type, and with an invalid position.
            var rows = Enumerable
                .Range(5, 9)
                .SelectMany(type => new[] { Row(type, 987654), Row(type, type == 5 ? 3001 : 2001), Row(type, 2002, "here") });
            // Types 5 to 13 give 27 faulty rows. The three valid ones come last, so reading must
            // go on after each fault to reach them.
            bundle.Add("bytes", "zone_10", Placement.Pack([.. rows, Row(14, 0), Row(5, 2002), Row(12, 3601)]));
        }
        bundle.Save(Path.Combine(content, "bundles", "disposedata"));

        using var game = new Game(content: content);
        game.Enter();
        // Preloading has to finish in all four cases, or the hero would wait for it forever.
        Assert.True(Places.IsPreloadComplete);
        if (what == "bad rows")
        {
            game.Until(() => LocalObjectMgr.instance.SearchEntity(2002, GetCurrentPlayer().Pos, 100) != null, "the smith");
            Assert.Single(Places.SafetyZones, row => row.IsVisible);
        }
        Directory.Delete(content, recursive: true);
    }
}
