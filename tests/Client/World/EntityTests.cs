/*
 * Creates monsters from sync messages and drives them through moving, hits, crowd control, death
 * and leaving sight. The constructor loads the data tables, adds a SpawnerMgr and sets a
 * navigation mesh. Crowd builds the messages, One and Born pass them to GameUtil, and the tests
 * then send the entities further notices and advance time with Steps. NetObjectMgr is the shared
 * state: entities are looked up there by object id, and its cache shows whether one has stayed
 * behind.
 */
namespace Vandor.Client.Tests;

public class EntityTests : ClientTest
{
    static NetObjectMgr Objects => NetObjectMgr.instance;

    public EntityTests()
    {
        GExcelTableMgr.LoadAllDataTableImmediately();
        new SceneObject("pools").Add<SpawnerMgr>();
        // Two triangles form a flat floor from 0 to 200 on x and z. The grid made by Crowd and the
        // goals used in the tests lie inside it.
        Navigation.Mesh = NavMeshBuilder.Build([new(0, 0, 0), new(0, 0, 200), new(200, 0, 200), new(200, 0, 0)], [0, 1, 2, 0, 2, 3], []);
    }

    /// <summary>
    /// Places the monsters in rows of ten, 10 apart, starting at (20, 20), and lets the monster ids
    /// 1001 to 1007 take turns. For example, i = 23 gives x 50, z 40 and monster id 1003.
    /// </summary>
    static SYNC_OBJECT_LIST_INFO Crowd(long firstId, int count)
    {
        var crowd = new SYNC_OBJECT_LIST_INFO();
        for (var i = 0; i < count; i++)
            crowd.monster_sync_info.Add(
                new()
                {
                    monster_id = 1001 + i % 7,
                    object_sync_info = new()
                    {
                        object_id = firstId + i,
                        coordinate_info = new() { x = 20 + i % 10 * 10, z = 20 + i / 10 * 10 },
                    },
                    creature_state_info = new() { creature_state = CREATURE_STATE.IDLE },
                    stat_info =
                    {
                        new() { stat_type = STAT_TYPE.HP, value = 50 },
                        new() { stat_type = STAT_TYPE.MaxHP, value = 50 },
                    },
                }
            );
        return crowd;
    }

    /// <summary>
    /// The lookup follows without a step, so the tests rely on a Visible monster existing as soon
    /// as CreateSyncObjectList returns.
    /// </summary>
    static BaseAIEntity One(long id = 1)
    {
        GameUtil.CreateSyncObjectList(Crowd(id, 1), eNetSyncType.Visible);
        return Objects.GetAIEntityByObjectId(id);
    }

    /// <summary>
    /// Works off the queue of waiting objects, one for each step, and returns when it is empty, so
    /// the caller can look up the monsters at once. If nothing was queued, no step is taken.
    /// </summary>
    static void Born(long first, int count, eNetSyncType type)
    {
        GameUtil.CreateSyncObjectList(Crowd(first, count), type);
        while (Objects.mSyncObjectGenerageMgr.Count > 0)
        {
            Objects.mSyncObjectGenerageMgr.GenerateOneSyncObj();
            Steps(1);
        }
    }

    /// <summary>Simulates an hour in the long run of the tests, otherwise a minute.</summary>
    [Fact]
    public void AHundredMonstersLiveAndDieWithoutLeaks()
    {
        // A round simulates 3 + 4 + 10 seconds besides the spawning, so 4 rounds make 68 seconds
        // and 240 make 4080.
        var rounds = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 240 : 4;
        var (known, held) = (0, 0L);
        for (var round = 0; round < rounds; round++)
        {
            // Each round has its own range of ids, 1 to 100, then 1001 to 1100 and so on, so no id
            // of an earlier round returns.
            var first = 1 + round * 1000L;
            Born(first, 100, eNetSyncType.Spawn);
            Steps(60, 1 / 20f);
            var all = Enumerable.Range(0, 100).Select(i => Objects.GetAIEntityByObjectId(first + i)).ToArray();
            Assert.All(all, monster => Assert.True(monster.IsState_Idle()));

            var starts = Array.ConvertAll(all, monster => monster.Pos);
            foreach (var monster in all)
            {
                // The sync message carries only health, so the speed is given here, before the
                // move is ordered.
                monster.RegistStatInfoList([new() { stat_type = STAT_TYPE.MoveSpeed, value = 4 }], false);
                monster.RecvNtf_MoveToGoalPos(MOVE_MODE.MOVE_RUN, monster.Pos, monster.Pos + new Vector3(5, 0, 3), 0);
            }
            // The goal is 5 and 3 away on the two axes, which makes the root of 34 or about 5.83.
            // The range from 5.5 to 6 lets a monster stop slightly off it.
            Steps(80, 1 / 20f);
            for (var i = 0; i < 100; i++)
                Assert.InRange(GetDistanceNoY(starts[i], all[i].Pos), 5.5f, 6);
            Assert.All(all, monster => Assert.True(monster.IsState_Idle() && monster.IsAnimState(EntityAnimHash.Idle)));

            foreach (var monster in all)
            {
                monster.RecvNtf_SkillCast(5001, 0, Vector3.UnitX, default, [first], 0);
                monster.OnHitBySkillFire(
                    new()
                    {
                        object_id = monster._objectId,
                        damage = 50,
                        current_hp = 0,
                    },
                    first,
                    0,
                    []
                );
            }
            Assert.All(all, monster => Assert.Equal(0, monster._hpCur));
            // Most monsters die; every fifth only leaves the visible range.
            foreach (var monster in all)
                if (monster._objectId % 5 == 0)
                    monster.RecvNtf_InvisibleObject();
                else
                    monster.RecvNtf_ObjectDead(0);
            // After 10 simulated seconds both ways out, death and leaving sight, must have ended
            // alike: gone from the cache, dead and inactive.
            Steps(10 * 20, 1 / 20f);
            Assert.Empty(Objects.objectCaching);
            Assert.All(all, monster => Assert.True(monster.IsDead() && !monster.IsActive()));

            // Rounds 0 and 1 only record, and round 1 becomes the measure for the later ones. From
            // round 2 on the number of transforms must be equal, while memory may grow by up to
            // 2,000,000 bytes or shrink by any amount. GetTotalMemory(true) collects first, so
            // that garbage isn't taken for a leak.
            var (count, memory) = (SceneObject.FindLoaded<Transform>().Length, GC.GetTotalMemory(true));
            if (round > 1)
            {
                Assert.Equal(known, count);
                Assert.InRange(memory - held, long.MinValue, 2_000_000);
            }
            if (round <= 1)
                (known, held) = (count, memory);
        }
        Assert.Empty(Lines.Errors);
    }

    /// <summary>A restarted server counts its object ids from one again.</summary>
    [Fact]
    public void ObjectIdsAreReusedOnlyAfterTheEntityIsDestroyed()
    {
        var (first, other) = (One(), One(2));
        // Id 1 is still taken, so the second entity is refused: the first keeps the id and one
        // error is logged.
        Objects.AddObject(1, other);
        Assert.Same(first, Objects.GetEntityByObjectId(1));
        Assert.Single(Lines.Errors);

        // Destroying the object frees its id at once, with no step in between, so the new monster
        // can take it without another error.
        Engine.Objects.DestroyNow(first.Owner);
        Born(1, 1, eNetSyncType.Visible);
        var next = Objects.GetEntityByObjectId(1);
        Assert.True(next != null);
        Assert.Equal([other, next], Objects.objectCaching);
        Assert.Single(Lines.Errors);
    }

    [Fact]
    public void APooledBodyIsReusedLikeANewOne()
    {
        var fallen = One();
        fallen.RecvNtf_ObjectDead(0);
        // Six simulated seconds are enough for the body to return to its pool. Both monsters have
        // the monster id 1001, so the second one gets the same object.
        Steps(120, 0.05f);
        Assert.False(fallen.IsActive());
        var next = One(2);
        Assert.Same(fallen.Owner, next.Owner);
        // Check this soon: an idle monster starts other animations after a while.
        Steps(5, 0.05f);
        // Nothing of the former life may be left: state, animation, collider, id, health and the
        // dissolve amount must be those of a fresh monster.
        Assert.Equal(
            (eAIEntityState.Idle, EntityAnimHash.Idle, true, 2, 50),
            (next.GetFSMState(), next.MyAnimator.Current().Hash, next.Get<CapsuleCollider>().Enabled, next._objectId, next._hpCur)
        );
        Assert.All(next.Owner.GetAllInChildren<MeshRenderer>(), part => Assert.Equal(1, part.Material.GetFloat("_DissolveAmount")));
    }

    /// <summary>
    /// Hold has no state of its own here and leaves the monster idle. NoDeath is the counterexample
    /// that must not stop it.
    /// </summary>
    [Theory]
    [InlineData(eCrowdControlType.Hold, eAIEntityState.Idle)]
    [InlineData(eCrowdControlType.Stun, eAIEntityState.CC_Stun)]
    [InlineData(eCrowdControlType.Freeze, eAIEntityState.Freeze)]
    [InlineData(eCrowdControlType.NoDeath, eAIEntityState.Move)]
    public void CrowdControlStopsAMonsterUntilItEnds(eCrowdControlType type, eAIEntityState state)
    {
        GExcelTableMgr.Tables.StatusEffectTable.Take(
            (TData_StatusEffect[])
                [
                    new()
                    {
                        StatusEffectID = 77,
                        IsCrowdControl = 1,
                        CrowdControlStateType = (int)type,
                    },
                ]
        );
        var monster = One();
        // The goal is 50 ahead of the current position, so the monster is still on its way when
        // the checks run.
        void Send() => monster.RecvNtf_MoveToGoalPos(MOVE_MODE.MOVE_RUN, monster.Pos, monster.Pos + new Vector3(50, 0, 0), 0);
        monster.RegistStatInfoList([new() { stat_type = STAT_TYPE.MoveSpeed, value = 4 }], false);
        Send();
        Steps(5);
        Assert.True(monster.IsState_Move());
        monster.RecvNtf_AddBuff([new() { buff_serial_id = 1, status_effect_id = 77 }], []);
        // The place is taken after the buff arrives, so any difference after the steps is movement
        // under its effect. Only the NoDeath row expects one.
        var (place, moves) = (monster.Pos, state == eAIEntityState.Move);
        Steps(10);
        Assert.Equal((state, moves), (monster.GetFSMState(), monster.Pos != place));
        Assert.Equal(type == eCrowdControlType.Freeze ? 0 : 1, monster.MyAnimator.Speed);
        monster.RecvNtf_RemoveBuff([1], []);
        // Movement is ordered anew once the buff is gone; the test doesn't expect a stopped
        // monster to resume by itself.
        Send();
        Steps(5);
        Assert.True(monster.IsState_Move() && monster.MyAnimator.Speed == 1);
    }

    [Fact]
    public void AHeavyAttackPushesItsTargetBack()
    {
        var monster = One();
        Steps(5);
        monster.OnHitBySkillFire(
            new()
            {
                damage = 1,
                current_hp = 49,
                hitback_result = SKILL_FIRE_RESULT.HITBACK_RESULT.DOWN,
                knockback_goal = new() { x = 60, z = 70 },
            },
            5,
            0,
            []
        );
        // Five steps bring the monster from (20, 20) to the knockback goal, where it lies in
        // Falldown. It needs up to 3 more simulated seconds to be idle again.
        Steps(5);
        Assert.Equal((new Vector2(60, 70), eAIEntityState.Falldown), (new Vector2(monster.Pos.X, monster.Pos.Z), monster.GetFSMState()));
        Steps(60, 0.05f);
        Assert.True(monster.IsState_Idle());
    }
}
