namespace Vandor.Client.Tests;

public class EntityTests : ClientTest
{
    static NetObjectMgr Objects => NetObjectMgr.instance;

    public EntityTests()
    {
        GExcelTableMgr.LoadAllDataTableImmediately();
        Navigation.Mesh = NavMeshBuilder.Build([new(0, 0, 0), new(0, 0, 200), new(200, 0, 200), new(200, 0, 0)], [0, 1, 2, 0, 2, 3], []);
    }

    static SYNC_OBJECT_LIST_INFO Crowd(long firstId, int count)
    {
        var crowd = new SYNC_OBJECT_LIST_INFO();
        for (var i = 0; i < count; i++)
            crowd.monster_sync_info.Add(new()
            {
                monster_id = 1001 + i % 7, object_sync_info = new() { object_id = firstId + i, coordinate_info = new() { x = 20 + i % 10 * 10, z = 20 + i / 10 * 10 } },
                creature_state_info = new() { creature_state = CREATURE_STATE.IDLE }, stat_info = { new() { stat_type = STAT_TYPE.HP, value = 50 }, new() { stat_type = STAT_TYPE.MaxHP, value = 50 } },
            });
        return crowd;
    }

    static BaseNPC One(long id = 1)
    {
        Objects.CreateSyncObjectList(Crowd(id, 1), spawned: false);
        return (BaseNPC)Objects.Find(id);
    }

    /// <summary>An hour of it on request, else its first minute.</summary>
    [Fact]
    public void AHundredComeWalkFightFallAndLeaveNothingBehind()
    {
        var rounds = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 240 : 4;
        var (known, held) = (0, 0L);
        for (var round = 0; round < rounds; round++)
        {
            var first = 1 + round * 1000L;
            Objects.CreateSyncObjectList(Crowd(first, 100), spawned: true);
            Steps(60);
            var all = Enumerable.Range(0, 100).Select(i => Objects.FindAI(first + i)).ToArray();
            Assert.All(all, monster => Assert.False(monster.IsDead));

            var starts = Array.ConvertAll(all, monster => monster.Pos);
            foreach (var monster in all) monster.MoveTo(monster.Pos + new Vector3(5, 0, 3), 4);
            Steps(60, 1 / 20f);
            for (var i = 0; i < 100; i++) Assert.InRange(ConstUtil.GetDistanceNoY(starts[i], all[i].Pos), 5.5f, 6);
            Assert.All(all, monster => Assert.True(monster.mAnimator.Current().Is("Idle") && !monster.IsMoving));

            foreach (var monster in all)
            {
                monster.RecvNtf_SkillCast(5001, 0, Vector3.UnitX, [first]);
                monster.OnHitBySkillFire(new() { object_id = monster._objectId, damage = 50, current_hp = 0 }, 1, first);
            }
            Assert.All(all, monster => Assert.Equal(0, monster.Health));
            // Most fall; some are only lost from view.
            foreach (var monster in all) if (monster._objectId % 5 == 0) Objects.Remove(monster._objectId); else monster.Die();
            Steps(10 * 20, 1 / 20f);
            Assert.Empty(Objects.All);
            Assert.All(all, monster => Assert.True(monster == null));

            var (count, memory) = (SceneObject.FindLoaded<Transform>().Length, GC.GetTotalMemory(true));
            if (round > 1) { Assert.Equal(known, count); Assert.InRange(memory - held, long.MinValue, 2_000_000); }
            if (round <= 1) (known, held) = (count, memory);
        }
        Assert.Empty(Lines.Errors);
    }

    [Fact]
    public void ABodyServesTheNextOneAsNew()
    {
        var fallen = One();
        var body = fallen.Owner;
        fallen.Die();
        Steps(100, 0.05f);
        Assert.True(fallen == null);
        Assert.False(body.Active);
        var next = One(2);
        Assert.Same(body, next.Owner);
        Steps(5);
        Assert.True(next.mAnimator.Current().Is("Idle") && next.Owner.Get<CapsuleCollider>().Enabled && !next.IsDead);
        Assert.All(next.Owner.GetAllInChildren<MeshRenderer>(), part => Assert.Equal(0, part.Material.GetFloat("_DissolveValue")));
    }

    [Theory]
    [InlineData(eCrowdControlType.Hold, false)]
    [InlineData(eCrowdControlType.Stun, true)]
    [InlineData(eCrowdControlType.Freeze, true)]
    [InlineData(eCrowdControlType.NoDeath, null)]
    public void WhatHoldsABodyStopsItUntilItIsTakenOff(eCrowdControlType type, bool? helpless)
    {
        GExcelTableMgr.Tables.StatusEffectTable.Take((TData_StatusEffect[])[new() { StatusEffectID = 77, IsCrowdControl = 1, CrowdControlStateType = (int)type }]);
        var monster = One();
        monster.MoveTo(monster.Pos + new Vector3(50, 0, 0), 4);
        monster.mNetObjectInfo.AddBuffInfoList([new() { buff_serial_id = 1, status_effect_id = 77 }]);
        Steps(5);
        Assert.Equal((helpless is null, helpless ?? false), (monster.IsMoving, monster.IsHelpless));
        Assert.Equal(type == eCrowdControlType.Freeze ? 0 : 1, monster.mAnimator.Speed);
        monster.mNetObjectInfo._buffList.Clear();
        monster.MoveTo(monster.Pos + new Vector3(50, 0, 0), 4);
        Steps(5);
        Assert.True(monster.IsMoving && monster.mAnimator.Speed == 1);
    }

    [Fact]
    public void AHeavyBlowThrowsBack()
    {
        var monster = One();
        monster.MoveTo(monster.Pos + new Vector3(50, 0, 0), 4);
        Steps(5);
        monster.OnHitBySkillFire(new() { damage = 1, current_hp = 49, hitback_result = SKILL_FIRE_RESULT.HITBACK_RESULT.DOWN, knockback_goal = new() { x = 60, z = 70 } }, 1, 5);
        Steps(5);
        Assert.Equal(new Vector2(60, 70), new Vector2(monster.Pos.X, monster.Pos.Z));
        Assert.True(!monster.IsMoving && monster.IsBusy);
    }
}
