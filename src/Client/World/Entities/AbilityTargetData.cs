/*
 * Combines an ability's targeting row with its skill's fire range into one object. `GetData` looks
 * up both rows and lets `LoadInfo` copy them; `GetTargetPos` then uses the loaded target type and
 * range to find the point aimed at. The enums below give names to the plain numbers in the tables.
 */
namespace Vandor.Client;

/// <summary>Record of what an ability can hit: its range, the shape of its area, and whether it is for enemies or allies.</summary>
public sealed class AbilityTargetData
{
    public int id,
        offsetAngle,
        targetCount;
    public float fireRange,
        radius,
        angle;
    public Vector3 offsetPosition;
    public eAbilityTargetType abilityTargetType;
    public eFriendlyType friendlyType;
    public eShapeType shapeType;
    public eShapeOriginType shapeOriginType;

    public static AbilityTargetData GetData(eAbilityType abilityType, int skillId, int abilityId)
    {
        // Volume abilities get null just as missing rows do, so a caller must check the result.
        if (
            abilityType == eAbilityType.Volume
            || !GExcelTableMgr.SkillActiveTable.GetData(skillId, out var skill)
            || !GExcelTableMgr.AbilityTargetBaseTable.GetData(abilityId, out var target)
        )
            return null;
        var data = new AbilityTargetData();
        data.LoadInfo(target, skill);
        return data;
    }

    /// <summary>
    /// Without a target row it returns false and leaves the fields untouched. Without a skill row
    /// it still loads, keeping the `fireRange` it had.
    /// </summary>
    public bool LoadInfo(TData_AbilityTargetBase target, TData_SkillActive skill)
    {
        if (target == null)
            return false;
        (id, offsetAngle, targetCount, fireRange) = (
            target.AbilityID,
            (int)target.AngleOffset,
            target.TargetCount,
            skill?.FireRange ?? fireRange
        );
        (abilityTargetType, friendlyType, shapeType, shapeOriginType) = (
            (eAbilityTargetType)target.AbilityTargetType,
            (eFriendlyType)target.FriendlyType,
            (eShapeType)target.ShapeType,
            (eShapeOriginType)target.ShapeOriginType
        );
        // Rectangles keep half of each size, other shapes the full one: a row of 6 by 4 gives
        // `radius` 3 and `angle` 2.
        var share = shapeType == eShapeType.Retangle ? 0.5f : 1;
        (radius, angle) = (target.RadiusnLength * share, target.AnglenWidth * share);
        offsetPosition = new(target.PositionOffsetX, target.PositionOffsetY, target.PositionOffsetZ);
        return true;
    }

    public string GetDescText() =>
        $"TData_AbilityTargetBase({id}), radius({radius}) angle({angle}) offsetPos({GUtilCore.GetVec3StrInt(offsetPosition)}) offsetAngle({offsetAngle}) targetType({abilityTargetType}) friendlyType({friendlyType}) ShapeType({shapeType}) OriginType({shapeOriginType})";

    /// <summary>
    /// The order of cases matters: a present target wins even without a caster, and no caster at
    /// all gives the zero vector. A `Target` ability without a target aims `fireRange` ahead of the
    /// caster. `offsetPosition` and `offsetAngle` aren't applied here.
    /// </summary>
    public Vector3 GetTargetPos(BaseEntity caster, BaseEntity target) =>
        abilityTargetType == eAbilityTargetType.Target && target != null ? target.Pos
        : caster == null ? default
        : abilityTargetType == eAbilityTargetType.Target ? caster.Pos + caster.Forward * fireRange
        : caster.Pos;
}

/// <summary>
/// Cast straight from the table's number, so inserting or reordering members changes what existing
/// rows mean.
/// </summary>
public enum eAbilityTargetType
{
    None,
    Caster,
    Target,
    Self,
    Contact,
    Attacker,
}

/// <summary>
/// Compared by number with `AbilityType` in the ability table, so the members' positions must match
/// the data.
/// </summary>
public enum eAbilityType
{
    None,
    Attack,
    RecoverResource,
    StatusEffect,
    Dispel,
    ReduceCooldown,
    KnockBack,
    Volume,
    Projectile,
    SummonMonster,
}

public enum eShapeOriginType
{
    None,
    Center,
    Bottom,
}
