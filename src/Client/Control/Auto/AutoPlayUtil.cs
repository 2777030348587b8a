namespace Vandor.Client;

/// <summary>Manager of my hero's target: chosen by the player, or found because it is near or has attacked first.</summary>
public sealed class AutoPlayUtil : MonoSingletonDestroyOnLoad<AutoPlayUtil>
{
    const float View = 90,
        LetBeFor = 5;

    BaseEntity mFocusEntity,
        mOldPreemitiveAttacker;
    readonly List<BaseEntity> mPreemitiveAttackerList = [];

    /// <summary>Enemies that my hero can't reach or hurt. Others come first until the given time, or until the enemy has left the given
    /// position (if any).</summary>
    readonly Dictionary<BaseEntity, (Vector3? Place, double Until)> mLeft = [];

    /// <summary>The attacked enemy, his health at the last attack, the time of that attack, and since when he is unharmed.</summary>
    (BaseEntity Foe, int Health, double Last, double Since) mStruck;
    eAutoTargetType mFocusType;
    int mNextSkillId;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    public BaseEntity GetFocusEntity() => mFocusEntity == null ? null : mFocusEntity;

    public BaseEntity GetFocusEntityAttackable() => GameUtilCore.IsMyAttackableEntity(mFocusEntity, false) ? mFocusEntity : null;

    public eAutoTargetType GetAutoTargetType() => mFocusType;

    // ---- Choosing a target

    public void SetFocusEntity(BaseEntity entity)
    {
        var old = mFocusEntity;
        mFocusEntity = entity;
        if (entity == null)
        {
            Screen.ShowFocusEntityInfo(null);
            // The menu for another player stays open while my hero kills one monster after another.
            if (old.Is(out BasePlayer _))
                Screen.TargetContextMenuUI(null);
        }
        else if (entity._entityType == eEntityType.Monster || entity._objectType == eNetObjectType.OtherPlayerCharacter)
            Screen.ShowFocusEntityInfo(entity);
    }

    public void ClearFocusEntity()
    {
        mFocusEntity = null;
        ClearPreemitiveAttacker();
        mLeft.Clear();
        mStruck = default;
        mFocusType = eAutoTargetType.None;
    }

    /// <summary>Gives other enemies precedence, for a while or until this one moves.</summary>
    public void LetBe(BaseEntity entity) => LetBe(entity, entity.Pos);

    void LetBe(BaseEntity entity, Vector3? place)
    {
        mLeft[entity] = (place, Clock.Time + LetBeFor);
        SetFocusTargetEntity(null, eAutoTargetType.None);
    }

    /// <summary>Call this before each attack. If the enemy has taken no damage for some seconds, others get precedence, even if this one
    /// moves: they may be attacking my hero.</summary>
    public bool LetsBeWhoTakesNoHarm(BaseEntity foe)
    {
        const float patience = 6,
            pause = 3;
        var health = foe._hpCur + foe._shield;
        var isHurt = foe != mStruck.Foe || health < mStruck.Health || Clock.Time - mStruck.Last > pause;
        mStruck = (foe, health, Clock.Time, isHurt ? Clock.Time : mStruck.Since);
        if (Clock.Time - mStruck.Since < patience)
            return false;
        mStruck = default;
        LetBe(foe, null);
        return true;
    }

    bool IsLeft(BaseEntity entity) =>
        mLeft.TryGetValue(entity, out var left)
        && Clock.Time < left.Until
        && (left.Place is not { } place || IsInnerDistance(entity.Pos, place, 1));

    void Take(BaseEntity entity, eAutoTargetType type)
    {
        mFocusType = entity == null ? eAutoTargetType.None : type;
        if (entity == null)
            SetFocusEntity(null);
        RefreshAndSendPKModeSelectTarget(entity, type);
    }

    public void SetFocusTargetEntity(BaseEntity entity, eAutoTargetType type)
    {
        var camera = ZoneCameraCore.instance;
        if (entity != mFocusEntity || entity != null && type != mFocusType)
        {
            SetFocusEntity(entity);
            if (camera != null && camera.IsD3View())
            {
                if (type == eAutoTargetType.TouchFocus && entity != null)
                    camera.SetD3FocusMode(entity);
                else
                    camera.SetD3FocusMode(null);
            }
        }
        Take(entity, type);
    }

    public void SetAttackTargetEntity(BaseEntity entity, eAutoTargetType type)
    {
        if (entity != mFocusEntity)
            SetFocusEntity(entity);
        if (entity != null && entity._objectType == eNetObjectType.Monster)
            RefreshFocusView(SettingUIOptions._focusView_ToBoss && !ConstDataMgr._currentZoneInfo._isEliteDungeon);
        Take(entity, type);
    }

    /// <summary>Makes the camera keep the target in view, if the target is one of the large monsters that ask for it.</summary>
    public void RefreshFocusView(bool on)
    {
        var camera = ZoneCameraCore.instance;
        if (camera == null)
            return;
        if (!on)
            camera.SetD3FocusMode(null);
        else if (GetFocusEntityAttackable().Is(out BaseAIEntity foe) && foe._monsterData is { IsFocusView: 1 })
            camera.SetD3FocusMode(foe);
    }

    /// <summary>Drops a target that has died or disappeared, and one that was found automatically and is too far away now.</summary>
    public void UpdateFocusTargetEntity()
    {
        if (ReferenceEquals(mFocusEntity, null))
        {
            // Without a target the camera has nothing to focus on.
            if (ZoneCameraCore.instance.Is(out var camera))
                camera.SetD3FocusMode(null);
            return;
        }
        var found = mFocusType == eAutoTargetType.Search;
        if (
            !IsExistEntityInNetOrLocal(mFocusEntity)
            || !GameUtilCore.IsAliveEntity(mFocusEntity)
            || found && !IsInnerDistance(GetCurrentPlayer().Pos, mFocusEntity.Pos, GetMyCharInfo()._detectRange + mFocusEntity._hitRadius)
        )
            SetFocusTargetEntity(null, eAutoTargetType.None);
        else if (
            found
            && Auto.IsAutoMode(eAutoMode.War)
            && !MyJoystickMgr.instance._isMoving
            && !GameUtilCore.IsMyAttackableEntity(mFocusEntity, false)
        )
        {
            SetFocusTargetEntity(null, eAutoTargetType.None);
            SearchAttackTargetEntity(null);
        }
    }

    // ---- Searching a target

    static bool MayFight => GetCurrentPlayer() != null && GetCurrentPlayer().IsAlive() && !BattleInfoMgr.instance._isSafetyZone;

    public BaseEntity SearchAttackTargetEntity(BaseEntity exclude) =>
        GetCurrentPlayer() == null ? null : SearchAttackTargetEntity(GetCurrentPlayer().Pos, exclude);

    public BaseEntity SearchAttackTargetEntity(Vector3 pos, BaseEntity exclude)
    {
        if (!MayFight)
        {
            if (mFocusEntity != null)
                SetFocusTargetEntity(null, eAutoTargetType.None);
            return null;
        }
        var found = FixedPos_SearchAttackTargetEntity(pos, exclude);
        if (found != null)
            SetAttackTargetEntity(found, eAutoTargetType.Search);
        return found;
    }

    public BaseEntity FixedPos_SearchAttackTargetEntity(Vector3 pos, BaseEntity exclude)
    {
        if (!MayFight)
            return null;
        var attacker = GetPreemitiveAttacker();
        if (attacker != null)
            return attacker;
        var (zone, reach, flag) = (NetObjectMgr.instance, GetMyCharInfo()._detectRange, eCollisionFlag.FLAG_PLAYER_AND_MONSTER);
        // In the view from behind, enemies at the hero's back aren't visible, so those in front of him come first.
        var isBehindHero = ZoneCameraCore.instance.Is(out var camera) && camera.IsD3View();
        return
            isBehindHero
            && Choose(zone.GetCollisionEntities_ByArc(GetCurrentPlayer(), flag, reach, View, pos, default, 0, false), pos, exclude)
                .Is(out var ahead)
            ? ahead
            : Choose(zone.GetCollisionEntities_ByCircle(GetCurrentPlayer(), pos, reach, flag), pos, exclude);
    }

    BaseEntity Choose(List<BaseEntity> candidates, Vector3 pos, BaseEntity exclude)
    {
        if (candidates is not { Count: > 0 })
            return null;
        GameUtilCore.FilteringInavlidEnemyEntities(GetCurrentPlayer(), candidates);
        var wanted = Auto.refrenceCommand.targetEntityId;
        var only =
            wanted != 0 && (!ConstDataMgr._currentZoneInfo._isNoTargetChange || candidates.Exists(entity => entity._entityId == wanted));
        var attackers = GetMyCharInfo()._charPreemptiveAttackerList;
        BaseEntity best = null;
        var nearest = float.PositiveInfinity;
        foreach (var entity in candidates)
        {
            if (
                entity == exclude
                || IsLeft(entity)
                || only
                    && (
                        entity.Is(out BasePlayer player)
                            ? attackers.Count > 0 && !attackers.Contains(player._charId)
                            : entity._entityId != wanted
                    )
            )
                continue;
            var away = Vector3.DistanceSquared(entity.Pos, pos);
            if (away < nearest)
                (best, nearest) = (entity, away);
        }
        return best;
    }

    /// <summary>Finds the entity that is the goal of a command.</summary>
    public BaseEntity SearchAutoCommandTargetEntity(int entityId, eEntityType type, float maxDistance)
    {
        if (entityId == 0 && type == eEntityType.None)
            return null;
        var (zone, local, pos) = (NetObjectMgr.instance, LocalObjectMgr.instance, GetCurrentPlayer().Pos);
        var found = entityId > 0 ? zone.SearchEntity(entityId, pos, maxDistance) : zone.SearchEntity(type, pos, maxDistance);
        return found != null ? found
            : entityId > 0 ? local.SearchEntity(entityId, pos, maxDistance)
            : local.SearchEntity(type, pos, maxDistance);
    }

    public static bool IsExistEntityInNetOrLocal(BaseEntity entity) =>
        entity != null && (!entity.IsNetSyncEntity || NetObjectMgr.instance.IsExistEntity(entity));

    public static bool IsValidAttackTargetEntity(BaseEntity entity) =>
        entity != null && MayFight && IsExistEntityInNetOrLocal(entity) && GameUtilCore.IsMyAttackableEntity(entity, false);

    // ---- Enemies who attacked first

    void ForgetFallenAttackers() =>
        mPreemitiveAttackerList.RemoveAll(entity => !IsExistEntityInNetOrLocal(entity) || !GameUtilCore.IsAliveEntity(entity));

    public void SetPreemitiveAttacker(BaseEntity entity)
    {
        ForgetFallenAttackers();
        if (!mPreemitiveAttackerList.Contains(entity))
            mPreemitiveAttackerList.Add(entity);
    }

    /// <summary>Returns the attackers in turn, never the same one twice in a row.</summary>
    public BaseEntity GetPreemitiveAttacker()
    {
        ForgetFallenAttackers();
        var next = mPreemitiveAttackerList.Find(entity => entity != mOldPreemitiveAttacker && !IsLeft(entity));
        if (next != null)
            mOldPreemitiveAttacker = next;
        return next;
    }

    public void ClearPreemitiveAttacker()
    {
        mPreemitiveAttackerList.Clear();
        mOldPreemitiveAttacker = null;
    }

    public void RefreshAndSendPKModeSelectTarget(BaseEntity entity, eAutoTargetType type)
    {
        var my = GetMyCharInfo();
        var wanted =
            type == eAutoTargetType.TouchFocus
            && my._pkModeType == PK_MODE_TYPE.PK_MODE_SELECT_TARGET
            && entity != null
            && entity._objectType == eNetObjectType.OtherPlayerCharacter
                ? entity._objectId
                : 0;
        if (wanted == my._pkModeSelectTargetObjectId)
            return;
        my.SetPKModeSelectTargetObjectId(wanted);
        GamePacket.instance.SendReq_PKSelectTarget(wanted);
    }

    // ---- The next skill that the player has chosen

    public bool UpdateNextPlayerAttackSkill(ref eSkillSlotReady slotReady)
    {
        // My hero may already be gone, for example while the zone changes.
        if (
            GetCurrentPlayer() == null
            || !GetCurrentPlayer().MyPlayerController.Is(out DevPlayerController control)
            || control.GetInputPlayerAttackID(ref slotReady) is not (> 0 and var skillId)
        )
            return false;
        mNextSkillId = skillId;
        return true;
    }

    public int GetNextSkillId()
    {
        if (mNextSkillId != 0 && !SkillPad.IsReadyAttackSkillId(mNextSkillId))
            mNextSkillId = 0;
        return mNextSkillId;
    }

    public void SetNextSkillId(int skillId) => mNextSkillId = skillId;

    // ---- Commands

    public static bool SetAutoCommand_Move(AutoCommand command, eAutoCommandType type, int zoneId, int entityId, Vector3 pos) =>
        SetAutoCommand_MoveToObject(command, type, zoneId, entityId, 0, pos);

    public static bool SetAutoCommand_MoveToObject(
        AutoCommand command,
        eAutoCommandType type,
        int zoneId,
        int entityId,
        long objectId,
        Vector3 pos
    )
    {
        command.Clear();
        var kind = (eEntityType)(GExcelTableMgr.EntityTable.TryGetData(entityId)?.EntityType ?? 0);
        if (!AutoCommand.IsPlace(zoneId, entityId, kind, pos))
        {
            GUtilCore.Err_FuncDesc("", command, zoneId, entityId, kind, pos);
            return false;
        }
        (
            command.commandType,
            command.targetZoneId,
            command.targetEntityId,
            command.targetEntityType,
            command.targetObjectId,
            command.targetPos
        ) = (type, zoneId, entityId, kind, objectId, GetNavPos(pos));
        Screen.CheckAndShowTeleportUI();
        return true;
    }

    /// <summary>Sets a command to attack. With skill 0 the skill is chosen here; without a target the nearest enemy is taken.</summary>
    public bool SetAutoCommand_Battle(AutoCommand command, int skillId, BaseEntity target)
    {
        command.Clear();
        if (skillId == 0)
            (skillId, mNextSkillId) = (mNextSkillId, 0);
        if (target == null)
            target = SearchAttackTargetEntity(null);
        if (target == null)
            return false;
        skillId = SkillPad.CheckValidOrGetRandomSkillId(skillId);
        if (GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is not { } row || GetCurrentPlayer() == null)
            return false;
        (command.commandType, command.skillId, command.fireDistance, command.targetEntity, command.targetPos) = (
            eAutoCommandType.Battle,
            skillId,
            // A skill without a range is used where my hero stands.
            row.FireRange > 0
                ? row.FireRange - 1
                : float.PositiveInfinity,
            target,
            GetNavPos(target.Pos)
        );
        GetCurrentPlayer().MyPlayerController._simpleFSM.SetBattleIdleActive(true);
        return true;
    }
}

public partial interface IScreen
{
    /// <summary>Offers to teleport my hero to the goal of the way that has just begun, if it is a long way.</summary>
    void CheckAndShowTeleportUI();
}

public enum eAutoTargetType
{
    None,
    TouchFocus,
    Search,
}
