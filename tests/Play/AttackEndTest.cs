/*
 * Enters a game and goes through the motions of all monster skills in the tables, looking for any
 * whose animation lacks the event that ends it.
 */
namespace Vandor.Play.Tests;

/// <summary>Test that monsters can go on after each of their attacks.</summary>
public class AttackEndTest
{
    [Fact]
    public void EveryAttackHasAnEnd()
    {
        using var game = new Game();
        game.Enter();
        var tables = game.Server.Game.Tables;
        // A motion without any events is listed too, since a missing entry gives null, which is
        // not true either. Monsters of grade 4 and above are looked up among the boss animations.
        var endless =
            from row in tables.EntityMonsterSkillTable.dicData.Values.SelectMany(static rows => rows)
            let isBoss = tables.EntityMonsterTable.TryGetData(row.EntityID)!.MonsterGradeType >= 4
            let model = GExcelTableMgr.EntityTable.TryGetData(row.EntityID).Prefab
            from motion in tables.SkillActiveMotionTable.TryGetDataListById(row.SkillID)!
            let state = EntityAnimHash.GetSkillAnimHashByMotionName(motion.MotionName)
            let events = GameAnimEventMgr.GetAnimEvnetDataByExcelData(isBoss ? eAnimEntityType.BossMob : eAnimEntityType.NormalMob, model)
            where events?.GetValueOrDefault(state)?.Exists(static moment => moment.functionName == "OnAnimEvent_AnimEnd") != true
            select $"{model} {motion.MotionName}";
        Assert.Equal("", string.Join(", ", endless.Distinct()));
    }
}
