namespace Vandor.Client;

// Hit areas of skills. The client tells the server whom a skill of my hero hits; the server computes the damage.
public partial class GameUtilCore
{
    const float MarkScale = 0.1f;

    public static eAbilityType GetSkillAbilityType(int skillId, int motionIndex, int fireIndex, out int abilityId)
    {
        abilityId =
            GExcelTableMgr
                .SkillActiveAbilityTable.TryGetDataListById(skillId)
                ?.Find(row => row.MotionIndex == motionIndex && row.FireIndex == fireIndex)
                ?.AbilityID
            ?? 0;
        return (eAbilityType)(GExcelTableMgr.AbilityTable.TryGetData(abilityId)?.AbilityType ?? 0);
    }

    // ---- Shapes

    static Matrix4x4 Placed(Vector3 pos, float angle) =>
        Matrix4x4.CreateRotationY(angle * MathF.PI / 180) * Matrix4x4.CreateTranslation(pos);

    /// <summary>Matrix from the shape's own space to the world. With <paramref name="isBot"/> the shape begins at the caster's feet instead
    /// of being centered on him.</summary>
    public static Matrix4x4 CalcCollisionMatrix(Vector3 pos, float angle, Vector3 offsetPos, float offsetAngle, float radius, bool isBot) =>
        CalcCollisionMatrixNoWorld(offsetPos, offsetAngle, radius, isBot) * Placed(pos, angle);

    public static Matrix4x4 CalcCollisionMatrixNoWorld(Vector3 offsetPos, float offsetAngle, float radius, bool isBot) =>
        isBot ? Matrix4x4.CreateTranslation(0, 0, radius) * Placed(offsetPos, offsetAngle) : Placed(offsetPos, offsetAngle);

    public static List<BaseEntity> GetCollisionEntityBySkill(BaseEntity caster, AbilityTargetData data)
    {
        if (caster == null)
            return null;
        var (found, origin, focus) = (new List<BaseEntity>(), caster.Pos, (BaseEntity)null);
        if (data == null)
            return found;
        if (data.abilityTargetType == eAbilityTargetType.Caster)
            found.Add(caster);
        else if (data.abilityTargetType == eAbilityTargetType.Target && AutoPlayUtil.instance.GetFocusEntityAttackable().Is(out var wanted))
        {
            var way = (wanted.Pos - caster.Pos) with { Y = 0 };
            if (way.Length() < data.fireRange + wanted._hitRadius)
            {
                found.Add(focus = wanted);
                origin = wanted.Pos;
            }
            else
                origin = caster.Pos + Vector3.Normalize(way) * data.fireRange;
        }
        // The target has died since: the remaining hits land where it stood at the cast.
        else if (
            data.abilityTargetType == eAbilityTargetType.Target
            && caster.Is(out BasePlayer hero)
            && hero.MyPlayerController._netSkillInfo is { _targetId: not 0 } aimed
            && (!NetObjectMgr.instance.FindEntityFromAllObjects(aimed._targetId).Is(out BaseAIEntity foe) || foe.IsDead())
        )
            origin = aimed._targetPos;
        if (data.shapeType == eShapeType.None)
            return found;
        var (zone, flag, isBot) = (
            NetObjectMgr.instance,
            eCollisionFlag.FLAG_PLAYER_AND_MONSTER,
            data.shapeOriginType == eShapeOriginType.Bottom
        );
        found = data.shapeType switch
        {
            eShapeType.Radial => zone.GetCollisionEntities_ByCircle(
                caster,
                flag,
                data.radius,
                origin,
                data.offsetPosition,
                data.offsetAngle,
                isBot
            ),
            eShapeType.Retangle => zone.GetCollisionEntities_ByRectangle(
                caster,
                flag,
                data.radius,
                data.angle,
                origin,
                data.offsetPosition,
                data.offsetAngle,
                isBot
            ),
            eShapeType.Sector => zone.GetCollisionEntities_ByArc(
                caster,
                flag,
                data.radius,
                data.angle,
                origin,
                data.offsetPosition,
                data.offsetAngle,
                isBot
            ),
            _ => [],
        };
        if (found == null)
            return null;
        if (caster._isMyAvatar)
            Filter(caster, data, found);
        found = NetObjectMgr.SortHitEntityByCount(found, data.targetCount);
        if (focus != null && found.IndexOf(focus) is > 0 and var index)
        {
            found.RemoveAt(index);
            found.Insert(0, focus);
        }
        return found;
    }

    static void Filter(BaseEntity caster, AbilityTargetData data, List<BaseEntity> found)
    {
        if (data.friendlyType == eFriendlyType.Hostile)
        {
            FilteringInavlidEnemyEntities(caster, found);
            return;
        }
        if (data.friendlyType != eFriendlyType.Friendly || GetMyCharInfo()._pkModeType == PK_MODE_TYPE.PK_MODE_ALL)
            found.Clear();
        if (data.friendlyType != eFriendlyType.Friendly)
            return;
        FilteringInavlidFriendlyEntities(caster, found);
        if (!found.Contains(caster))
            found.Add(caster);
    }

    public static void FilteringInavlidEnemyEntities(BaseEntity caster, List<BaseEntity> list)
    {
        if (list is not { Count: > 0 } || caster == null || !caster._isMyAvatar)
            return;
        if (!IsIndunZone())
            list.RemoveAll(entity => !IsMyAttackableEntity(entity, false));
        else
            list.RemoveAll(entity =>
                entity._teamId == caster._teamId
                && (
                    entity._objectType == eNetObjectType.OtherPlayerCharacter
                    || entity._objectType == eNetObjectType.Monster && entity._teamId != 0
                )
            );
    }

    public static void FilteringInavlidFriendlyEntities(BaseEntity caster, List<BaseEntity> list)
    {
        if (list is not { Count: > 0 } || caster == null || !caster._isMyAvatar)
            return;
        if (IsIndunZone())
            list.RemoveAll(entity => entity._objectType == eNetObjectType.OtherPlayerCharacter && entity._teamId != caster._teamId);
        else
            list.RemoveAll(entity =>
                !entity.Is(out BasePlayer player) || player._isMyAvatar || !GetMyCharInfo().IsOtherPlayerFriendly(player._charId, true)
            );
    }

    /// <summary>Whether my hero may attack the entity, by the rules of the zone and the player's settings.</summary>
    public static bool IsMyAttackableEntity(BaseEntity entity, bool bTouchNow)
    {
        if (entity == null || !entity.IsActive() || entity.IsDead())
            return false;
        if (entity._objectType == eNetObjectType.Monster)
            return IsAttackableMonster(entity);
        return entity._objectType == eNetObjectType.OtherPlayerCharacter
            && entity.Is(out BasePlayer player)
            && IsAttackablePlayer(player, bTouchNow);
    }

    static bool IsAttackableMonster(BaseEntity entity)
    {
        var my = GetMyCharInfo();
        if (ConstUtil.IsGuildWarZone())
            return entity._teamId != my._MyNetObjectInfo._teamId;
        var chaotic = my._MyNetPlayerInfo._chaoticType;
        return entity.mPlayerTargetPKType < 1
            || my._pkModeType is PK_MODE_TYPE.PK_MODE_HOSTILE or PK_MODE_TYPE.PK_MODE_ALL or PK_MODE_TYPE.PK_MODE_SELECT_TARGET
            || entity.mPlayerTargetPKType switch
            {
                3 => true,
                2 => chaotic is CHAOTIC_TYPE.CHAOTIC_NORMAL or CHAOTIC_TYPE.CHAOTIC_BOUNTYHUNTER,
                1 => chaotic == CHAOTIC_TYPE.CHAOTIC_RENEGADE,
                _ => false,
            };
    }

    static bool IsAttackablePlayer(BasePlayer player, bool bTouchNow)
    {
        var (my, rule) = (GetMyCharInfo(), ConstDataMgr._currentZoneInfo._pkRuleType);
        if (IsIndunZone())
            return player._teamId != my._MyNetObjectInfo._teamId;
        if (
            rule == ePKRuleType.Safety
            || rule != ePKRuleType.FreePK && player._netObjectInfo.IsCCOn(eCrowdControlType.PKDefense)
            || NetObjectMgr.instance.IsInSafetyZone(player.Pos)
        )
            return false;
        if (my._pkModeType == PK_MODE_TYPE.PK_MODE_PEACE)
            return false;
        if (my._pkModeType == PK_MODE_TYPE.PK_MODE_ALL)
            return true;
        if (my._pkModeType == PK_MODE_TYPE.PK_MODE_SELECT_TARGET)
            return bTouchNow || player._objectId == my._pkModeSelectTargetObjectId;
        if (my._charPreemptiveAttackerList.Contains(player._charId))
            return true;
        if (my.IsMyFriendCharId(player._charId) || my.IsMyPartyMemberCharId(player._charId) || my.IsMyGuildMemberCharId(player._charId))
            return false;
        var renegade = player._netPlayerInfo._chaoticType == CHAOTIC_TYPE.CHAOTIC_RENEGADE;
        return my._pkModeType switch
        {
            PK_MODE_TYPE.PK_MODE_HOSTILE => true,
            PK_MODE_TYPE.PK_MODE_CHAOTIC => !renegade,
            PK_MODE_TYPE.PK_MODE_LAWFUL => renegade,
            _ => false,
        };
    }

    // ---- Marks on the ground that warn of strong attacks

    public static void ShowSkillCastAttackCollision(BaseAIEntity castEntity, int skillId, int motionIndex)
    {
        if (castEntity == null || GExcelTableMgr.SkillActiveAbilityTable.TryGetDataListById(skillId) is not { } rows)
            return;
        foreach (var row in rows)
            if (row.MotionIndex == motionIndex)
                ShowSkillAbilityAttackCollision(castEntity, row.AbilityID);
    }

    public static void ShowSkillAbilityAttackCollision(BaseAIEntity castEntity, int abilityId)
    {
        if (
            castEntity == null
            || GExcelTableMgr.AbilityTargetBaseTable.TryGetData(abilityId)
                is not { AbilityTargetType: (int)eAbilityTargetType.Caster, FriendlyType: (int)eFriendlyType.Hostile } row
            || row.ShapeType == (int)eShapeType.None
        )
            return;
        var reach = row.ShapeType == (int)eShapeType.Retangle ? row.RadiusnLength / 2 : row.RadiusnLength;
        var center = CalcCollisionMatrixNoWorld(
            new(row.PositionOffsetX, row.PositionOffsetY, row.PositionOffsetZ),
            row.AngleOffset,
            reach,
            row.ShapeOriginType == (int)eShapeOriginType.Bottom
        ).Translation;
        if (row.ShapeType == (int)eShapeType.Retangle)
            ShowAttackCollisionBox(castEntity, center, row.AngleOffset, new(row.AnglenWidth, 1, 2 * reach));
        else
            ShowAttackCollisionCircle(
                castEntity,
                center,
                row.AngleOffset,
                2 * reach,
                row.ShapeType == (int)eShapeType.Sector ? row.AnglenWidth : 0
            );
    }

    public static void ShowAttackCollisionCircle(BaseAIEntity castEntity, Vector3 pos, float rotateY, float size, float angle)
    {
        var open = angle <= 0 ? 360 : new[] { 60, 90, 120, 150, 180, 240 }.FirstOrDefault(step => angle <= step, 360);
        Mark(castEntity, $"Common_Circle_{open}", pos, rotateY, new(size));
    }

    public static void ShowAttackCollisionBox(BaseAIEntity castEntity, Vector3 pos, float rotateY, Vector3 scale) =>
        Mark(castEntity, "Common_Box", pos, rotateY, scale);

    static void Mark(BaseAIEntity caster, string asset, Vector3 pos, float rotateY, Vector3 scale)
    {
        var mark = EfxMgr.NewEfxObj(KEY_BUNDLE_ATTACK_COLLISION, asset);
        if (mark == null)
            return;
        GUtilCore.SetParent(mark.Transform, caster.MyRotationObject);
        var grown = caster._drawScale is not 1 and > 0.5f ? caster._drawScale : 1;
        (mark.Transform.LocalPosition, mark.Transform.LocalEuler, mark.Transform.LocalScale) = (
            pos / grown,
            new(0, rotateY, 0),
            scale * MarkScale / grown
        );
    }
}

public enum eFriendlyType
{
    None,
    Hostile,
    Friendly,
}

public enum eShapeType
{
    None,
    Radial,
    Retangle,
    Sector,
}
