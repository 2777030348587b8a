/*
 * Turns an entity, new or reused from the pool, into the monster that a server packet describes,
 * and keeps its stance, name and obstacle up to date afterwards. RecvNtf_SyncInfoMonster is the
 * entrance: it calls BeMonster if the kind of monster has changed, then resets team, stats and
 * target, places the entity and brings it into the state sent. StandOnTheGround,
 * MonsterIdleRotateToTarget and CheckAndSetEnableNavMeshObstacle each do one small step per call
 * and have to be called repeatedly. They rely on the settings that BeMonster took from the tables.
 */
namespace Vandor.Client;

// Monsters: how they enter the zone, the colour of their names, and how large ones stand on slopes and block the way.
public partial class BaseAIEntity
{
    /// <summary>
    /// GroundEvery is the time between two looks at the ground, GroundPace how quickly the lean
    /// follows it. BlockReach is added to half the width of an obstacle, and FacesWithin is the
    /// angle in degrees that counts as facing the target.
    /// </summary>
    const float GroundEvery = 0.2f,
        GroundPace = 7,
        BlockHeight = 20,
        BlockReach = 2,
        TurnSpeed = 30,
        FacesWithin = 10;
    /// <summary>
    /// From this grade on, monsters in dungeons face the way they were placed instead of a random
    /// one.
    /// </summary>
    const int RareGrade = 3;

    long mEntityAttackTargetObjectId;
    bool mIsIdleRotateToTargetAction;
    public bool _isIdleRotateToTargetMonster { get; private set; }

    /// <summary>
    /// Null for an entity that is not a monster. The table is asked at each read.
    /// </summary>
    public TData_EntityMonster _monsterData =>
        _entityType == eEntityType.Monster ? GExcelTableMgr.EntityMonsterTable.TryGetData(_entityId) : null;

    public void RecvNtf_SyncInfoMonster(MONSTER_SYNC_INFO pkt, eNetSyncType netSyncType)
    {
        if (pkt == null)
            return;
        var control = MyAIEntityController;
        var objectId = pkt.object_sync_info.object_id;
        var sent = Convert_CoordinateInfo(pkt.object_sync_info.coordinate_info);
        // Creatures start at the navigation position found for the place sent; buildings use the
        // place itself.
        var born = GetNavPos(sent);
        // A pooled entity that was the same kind of monster before keeps its table data and body
        // and needs only the new object id.
        if (_entityId == 0 || _entityId != pkt.monster_id)
        {
            // Both rows are looked up before BeMonster runs, so an unknown monster does not leave
            // a half-changed entity.
            if (
                !GExcelTableMgr.EntityTable.GetData(pkt.monster_id, out var row)
                || !GExcelTableMgr.EntityMonsterTable.GetData(pkt.monster_id, out var monster)
            )
            {
                GUtilCore.Err_NoObj($"RecvNtf_SyncInfoMonster:EntityId({pkt.monster_id}), ObjectId({objectId})");
                return;
            }
            BeMonster(row, monster, pkt, objectId);
        }
        else
            _netObjectInfo.SetObjectId(objectId);
        // An entity from the pool must not keep the team of the monster that used it before.
        _netObjectInfo.SetTeamId(pkt.indun_team_idSpecified ? pkt.indun_team_id : 0);
        if (!NetObjectMgr.instance.IsValidData(objectId))
            NetObjectMgr.instance.AddObject(objectId, this);
        // This resets the rotation, so the calls that turn the monster must come later.
        control.InitNavAgentController(born, Quaternion.Identity);
        // Without this, the stats and buffs of the previous user of the entity would mix with the
        // new ones.
        _netObjectInfo.ClearStatAndBuffList();
        _netObjectInfo.AddStatInfoList(pkt.stat_info);
        // The colour can depend on the team and on the target type from the table, so both are set
        // before.
        RefreshHUDColor();
        SetEntityAttackTargetObjectId(0);
        var random = Dice.Range(0, 360);
        if (netSyncType == eNetSyncType.Spawn)
        {
            RecvNtf_ObjectSpawn();
            // Strong monsters in a dungeon are left out because their placed rotation may be
            // applied at the end.
            if (!ConstUtil.IsDungeon(GetCurrentZoneID()) || _monsterGrade < RareGrade)
                SetRotationAngle(random);
        }
        else
        {
            RecvAck_VisibleObject();
            SetRotationAngle(random);
            // Comes after the random angle, which the rotation of the building replaces.
            if (_netObjectInfo._objectMonsterType == eNetObjectMonsterType.BuldingMonster)
                StandAsBuilding(sent, pkt.indun_team_id);
            TakeState(pkt.creature_state_info, born);
            // Start the idle animation at a random time, or a whole group would move in step.
            if (IsState_Idle() && MyAnimator != null)
                MyAnimator.Play(EntityAnimHash.Idle, 0, Dice.Range(0f, 0.9f));
        }
        // Last, so that it wins over the random angle and the direction of a move. An identity
        // rotation counts as "none placed".
        if (
            _monsterGrade >= RareGrade
            && ConstUtil.IsDungeon(GetCurrentZoneID())
            && ZoneDisposeDataMgr.instance.GetMonsterRotation(_entityId) is var placed
            && !placed.IsIdentity
        )
            Rotation = placed;
    }

    void BeMonster(TData_Entity row, TData_EntityMonster monster, MONSTER_SYNC_INFO pkt, long objectId)
    {
        var control = MyAIEntityController;
        // Only an entity that has not been given a kind yet needs these two settings.
        if (_entityId == 0)
        {
            SetIsNetSyncEntity(true);
            SetEntityType(eEntityType.Monster);
        }
        _netObjectInfo.SetEntityInfo(pkt.monster_id, eNetObjectType.Monster, objectId, 0, row.Name);
        _netObjectInfo.SetLevel(monster.Level);
        _netObjectInfo.SetGrade(monster.MonsterGradeType);
        (mPlayerTargetPKType, mIsRotateOnHit, _isIdleRotateToTargetMonster) = (
            monster.PlayerTargetPKType,
            monster.IsRotateOnHit > 0,
            monster.IsRotateToTarget > 0
        );
        SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        // The state machine is made once and survives reuse. Structures do not get the
        // acceleration and rotation speed of walking monsters.
        if (control.IsFSM_Null())
        {
            control.New_SimpleFSM_Mob();
            if (monster.IsStructure != 1)
            {
                control.MyNavAgentController.SetAcceleration(50);
                control.SetRotationSpeed(8);
            }
        }
        control.SetOriginMoveSpeed(monster.RunSpeed);
        // AddBody sizes the collider and the ground shadow by draw scale and hit radius, and
        // BlockWay divides by the scale, so both must follow SetScaleWithDrawScale.
        AddBody();
        BlockWay(monster, row);
    }

    void BlockWay(TData_EntityMonster monster, TData_Entity row)
    {
        // Reads as "ShapeType is (1 or 2)", so both shapes also need IsBlock above 0.
        _isBlockObj = monster.IsBlock > 0 && monster.ShapeType is 1 or 2;
        if (!_isBlockObj)
        {
            // The obstacle may be left from the monster that used this entity before.
            if (_navMeshObstacle != null)
                _navMeshObstacle.Enabled = false;
            return;
        }
        // The obstacle is scaled with the entity, so divide by its scale here.
        var width = monster.CollisionRadius * row.DrawScale * 2 / Transform.Scale.X;
        // With a radius of 1.5, a draw scale of 2 and an entity scale of 2, the width is 3, which
        // the entity's scale turns into 6. The height of 20 around a centre at 4 reaches from 6
        // below the origin to 14 above it, in the entity's own units.
        _navMeshObstacle = Owner.GetOrAdd<NavObstacle>();
        (_navMeshObstacle.Size, _navMeshObstacle.Center, _navMeshObstacle.Carving, _navMeshObstacle.Enabled) = (
            new(width, BlockHeight, width),
            new(0, 4, 0),
            true,
            true
        );
    }

    protected virtual void StandAsBuilding(Vector3 sent, int teamId)
    {
        // The agent is switched off before the building is put on the ground at the exact place
        // sent. The team must be known by now, for the mark.
        MyAIEntityController.MyNavAgentController.SetNavAgentEnable(false);
        SetEntityPos(GameUtilCore.OnGround(sent));
        EulerAngles = GameUtilCore.GetGuildBuildingRotation(_entityId, teamId);
        CastStillShadow(Owner);
        SetTeamMark();
    }

    /// <summary>Gives a building a static shadow, like that of a house. The shadows of creatures are drawn again in every frame.</summary>
    protected static void CastStillShadow(SceneObject model)
    {
        foreach (var part in model.GetAllInChildren<MeshRenderer>(true))
            part.Owner.Layer = Layers.Default;
    }

    void TakeState(CREATURE_STATE_INFO state, Vector3 born)
    {
        var control = MyAIEntityController;
        // A missing state matches no case, as does a state not listed, and leaves the monster as
        // it is.
        switch (state?.creature_state)
        {
            case CREATURE_STATE.NON_INTERACTION or CREATURE_STATE.IDLE or CREATURE_STATE.BATTLE:
                control.PlayState_Idle();
                break;
            case CREATURE_STATE.MOVE:
                var goal = Convert_CoordinateInfo(state.goal_coordinate_info);
                control.PlayState_Idle();
                SetRotToTarget(goal);
                RecvNtf_MoveToGoalPos(state.move_mode, born, goal, state.target_object_id);
                break;
            // The monster died before it came into view, so it goes to the end of its death
            // animation instead of falling again.
            case CREATURE_STATE.DEAD:
                control.FSM_ChangeState_AnimEndFrame(eAIEntityState.Die, control.GetDeathAnimHash());
                break;
        }
    }

    // ---- Leaning with the slope of the ground: monsters whose model is made for it, and dead ones

    Vector3 mGroundNormal = Vector3.UnitY;
    double mGroundAskedAt;

    public void StandOnTheGround()
    {
        // The last condition lets a monster that no longer leans by itself, such as one reused
        // after its death, go on until it is upright.
        if (
            _entityType != eEntityType.Monster
            || MyAnimator == null
            || !MyAnimator.FollowsGround && !IsState_Dead() && MyAnimator.Lean == Quaternion.Identity
        )
            return;
        // Only the look at the ground is limited in time; the lean below moves at each call, so it
        // stays smooth.
        if (Clock.Time - mGroundAskedAt > GroundEvery)
        {
            mGroundAskedAt = Clock.Time;
            var lies = MyAnimator.FollowsGround || IsState_Dead();
            // The ray starts 1 above the position and is 2 long, so it finds ground down to 1
            // below. Without a hit the monster stands upright.
            mGroundNormal =
                lies && Physics.Raycast(new Ray(Pos + Vector3.UnitY, -Vector3.UnitY), out var ground, 2, GLayers.Mask_Terrain)
                    ? ground.Normal
                    : Vector3.UnitY;
        }
        // The normal is turned into the monster's own frame, because Lean comes on top of its
        // rotation.
        var up = Vector3.Transform(mGroundNormal, Quaternion.Inverse(Rotation));
        // The shortest turn from straight up to the normal: the cross product and 1 plus the
        // cosine, normalized, give half the angle that a quaternion needs. For up = (0.6, 0.8, 0)
        // this is (0, 0, -0.6, 1.8) before normalizing, a lean of about 37 degrees.
        var lean = Quaternion.Normalize(new(Vector3.Cross(Vector3.UnitY, up), 1 + up.Y));
        MyAnimator.Lean = Maths.Slerp(MyAnimator.Lean, lean, Clock.Delta * GroundPace);
    }

    // ---- Turning to the target while idle

    public virtual void SetEntityAttackTargetObjectId(long id) => (mEntityAttackTargetObjectId, mIsIdleRotateToTargetAction) = (id, id > 0);

    public virtual void MonsterIdleRotateToTarget()
    {
        if (!_isIdleRotateToTargetMonster || !mIsIdleRotateToTargetAction || !IsState_Idle())
            return;
        var machine = MyAIEntityController._simpleFSM;
        if (mEntityAttackTargetObjectId < 1)
        {
            mIsIdleRotateToTargetAction = false;
            machine.FSM_CheckOrPlayAnim(EntityAnimHash.Idle);
            return;
        }
        // If the target is not found or is dead, the present animation and rotation stay.
        if (!NetObjectMgr.instance.FindEntityFromAllObjects(mEntityAttackTargetObjectId).Is(out BaseAIEntity target) || !target.IsAlive())
            return;
        // Signed: below 0 the target is to the left, otherwise to the right.
        var side = Maths.DeltaAngle(RotationAngle, ConstUtil.GetRotationY(target.Pos - Pos));
        if (MathF.Abs(side) < FacesWithin)
        {
            machine.FSM_CheckOrPlayAnim(EntityAnimHash.Idle);
            return;
        }
        var turn = side < 0 ? EntityAnimHash.TurnLeft : EntityAnimHash.TurnRight;
        // A model without a turning animation still turns.
        if (HasAnimState(turn))
            machine.FSM_CheckOrPlayAnim(turn);
        MyAIEntityController.ProcessRotationWithRotationSpeed(target.Pos, TurnSpeed);
    }

    // ---- Name

    public virtual void RefreshHUDColor()
    {
        if (_objectType != eNetObjectType.Monster)
            return;
        var row = _entityData;
        var text = row is { Title.Length: > 0 } && GetLanguageText(row.Title) is { Length: > 0 } title ? $"[00ff00]{title}\n" : "";
        // Monsters with a target type below 1 are coloured by strength. For the others it depends
        // on my hero: red if he is a renegade, blue if not.
        var color =
            mPlayerTargetPKType < 1 || row == null ? GetMonsterHUDColor_fromBp()
            : GetMyCharInfo()._MyNetPlayerInfo._chaoticType == CHAOTIC_TYPE.CHAOTIC_RENEGADE ? "[d80504]"
            : "[01c8ff]";
        SetNameHUDText($"{text}{color}{_objectName}");
    }

    /// <summary>Colour of the monster's name by its strength compared with my hero: grey, white or red.</summary>
    public string GetMonsterHUDColor_fromBp()
    {
        var mine = GetCurrentBattlePower();
        // Without data or with no power of my own there is nothing to compare, and the division
        // below would fail to give a useful rate.
        if (_monsterData is not { } monster || mine <= 0)
            return "[ffffff]";
        // In a guild war the team decides, however weak the monster is.
        if (ConstUtil.IsGuildWarZone() && GetCurrentPlayer().Is(out var me) && me._teamId != _teamId)
            return "[d80504]";
        // The cast keeps the fraction: 900 against 1000 gives 0.9. A rate equal to a limit belongs
        // to the stronger group. If both limits fall back to 0, a rate of 0 or more gives red.
        var rate = (float)monster.BattlePower / mine;
        return rate < ConstDataMgr.GetDesignerConfigValue("UI_HUD_Color_BattlePower_Low", 0f) ? "[adb0b4]"
            : rate < ConstDataMgr.GetDesignerConfigValue("UI_HUD_Color_BattlePower_High", 0f) ? "[ffffff]"
            : "[d80504]";
    }

    public virtual void SetTeamMark()
    {
        // Every team other than 1, also 0 for none, shows the second mark.
        GUtilCore.TrySetActive(GUtilCore.TryGetChildByName(Owner, "Team_1"), _teamId == 1);
        GUtilCore.TrySetActive(GUtilCore.TryGetChildByName(Owner, "Team_2"), _teamId != 1);
    }

    /// <summary>A living building always blocks the paths of others. Any other monster does so only while my hero is near.</summary>
    public void CheckAndSetEnableNavMeshObstacle()
    {
        if (_navMeshObstacle == null)
            return;
        // With a size of 3 and a scale of 2, my hero has to be within 3 + 2 = 5. Without a hero,
        // only buildings block.
        var stands =
            !IsState_Dead()
            && (
                _netObjectInfo._objectMonsterType == eNetObjectMonsterType.BuldingMonster
                || GetCurrentPlayer().Is(out var me)
                    && IsInnerDistance(me.Pos, Pos, _navMeshObstacle.Size.X * Transform.Scale.X / 2 + BlockReach)
            );
        // Written only on a change, because a carving obstacle alters the navigation mesh when it
        // is switched.
        if (_navMeshObstacle.Enabled != stands)
            _navMeshObstacle.Enabled = stands;
    }
}
