namespace Vandor.Client;

/// <summary>Entity that walks, fights and dies. The server decides what it does; its state machine plays the animations.</summary>
public partial class BaseAIEntity : BaseEntity
{
    const float JumpInto = 20,
        Stray = 0.01f;

    public BaseAIEntityController MyAIEntityController { get; protected set; }
    public Transform MyRotationObject => MyAIEntityController.MyRotationObject;
    public Vector3 SpawnedPos { get; set; }
    public int _monsterGrade => _netObjectInfo._grade;

    protected override void OnCreated()
    {
        base.OnCreated();
        _myEntityController = MyAIEntityController = AddController();
    }

    /// <summary>Adds the controller. Each kind of entity has its own.</summary>
    protected virtual BaseAIEntityController AddController() => Owner.GetOrAdd<BaseAIEntityController>();

    protected override void OnStarted() => InitMaterials();

    protected override void OnDespawned()
    {
        if (MyAIEntityController != null)
            MyAIEntityController.OnControllerDespawned();
        base.OnDespawned();
        if (MyAnimator != _aniEntityModel)
            SetAnimationSpeed(1);
        if (_aniEntityModel != null)
            _aniEntityModel.Speed = 1;
    }

    public virtual void PreLoadResources() { }

    /// <summary>Adds the collider for mouse clicks, the shadow on the ground, and the events of the animations.</summary>
    protected void AddBody()
    {
        var row = _entityData;
        var body = Owner.GetOrAdd<CapsuleCollider>();
        (body.Radius, body.Height) = (
            Math.Max(row?.PickSizeX ?? 0.8f, 0.8f) / 2 * _drawScale,
            Math.Max(row?.PickSizeY ?? 1.8f, 1) * _drawScale
        );
        (body.Center, body.Enabled) = (new Vector3(0, body.Height / 2, 0), true);
        // My hero's collider is a trigger, so that it reports the colliders that it touches.
        body.IsTrigger = _isMyAvatar;
        Owner.GetOrAdd<GroundShadow>().Radius = Math.Max(0.3f, _hitRadius) * 1.35f;
        MecanimEventEmitterWithExcel.Attach(this);
    }

    // ---- Rotation, which is that of the model

    public override Quaternion Rotation
    {
        get => MyAIEntityController.Rotation;
        set => MyAIEntityController.Rotation = value;
    }
    public override Quaternion LocalRotation
    {
        get => MyAIEntityController.LocalRotation;
        set => MyAIEntityController.LocalRotation = value;
    }
    public override Vector3 EulerAngles
    {
        get => MyAIEntityController.EulerAngles;
        set => MyAIEntityController.EulerAngles = value;
    }
    public override float RotationAngle => EulerAngles.Y;
    public override Vector3 Forward => MyAIEntityController.Forward;

    public override void SetScale(Vector3 scale) => MyAIEntityController.SetScale(scale);

    public void SetRotToTarget(Vector3 vTarget)
    {
        var way = vTarget - Pos;
        if (way.LengthSquared() >= 0.001f)
            EulerAngles = new(0, ConstUtil.GetRotationY(way), 0);
    }

    // ---- State

    public override eAIEntityState GetFSMState() => MyAIEntityController == null ? eAIEntityState.None : MyAIEntityController.GetStateID();

    bool IsState(eAIEntityState state) => GetFSMState() == state;

    public override bool IsDead() =>
        MyAIEntityController != null && !MyAIEntityController.IsFSM_Null() && GetFSMState() is eAIEntityState.Die or eAIEntityState.None;

    public override bool IsAlive() => !IsDead();

    public bool IsState_Dead() => IsState(eAIEntityState.Die);

    public virtual bool IsState_CanMove() => IsState_Only_IdleOrMove();

    public virtual bool IsState_CanCastSkill() => IsState_Only_IdleOrMove();

    public bool IsState_Only_IdleOrMove() => GetFSMState() is eAIEntityState.Idle or eAIEntityState.Move;

    public bool IsState_Idle() => IsState(eAIEntityState.Idle);

    public bool IsState_Move() => IsState(eAIEntityState.Move);

    public bool IsState_Attack() => IsState(eAIEntityState.Attack);

    public bool IsState_Gather() => IsState(eAIEntityState.Gather);

    public bool IsState_CommonAction() => IsState(eAIEntityState.CommonAction);

    public bool IsState_MoveChannel() => IsState(eAIEntityState.ChangeChannel);

    public bool IsState_Flying() => IsState(eAIEntityState.Flying);

    // ---- Movement as the server says

    // In arenas and battles a far move of another hero is a leap: he is put there instead of walking.
    bool LeapsTo(Vector3 pos) =>
        _objectType == eNetObjectType.OtherPlayerCharacter
        && Vector3.Distance(Pos, pos) >= JumpInto
        && ConstDataMgr._currentZoneInfo._eInstanceType
            is eInstanceType.Arena
                or eInstanceType.BattleField
                or eInstanceType.GuildFort_Pillage;

    public virtual void RecvNtf_MoveToGoalPos(MOVE_MODE moveMode, Vector3 posFrom, Vector3 posTo, long objectId)
    {
        if (LeapsTo(posFrom))
            SetEntityPosImmediately(posFrom);
        MyAIEntityController.SetMoveMode(moveMode);
        MyAIEntityController.SetReserveGoalPosForAI(posTo, objectId);
    }

    /// <summary>The entity walks the rest of the way to where it stopped, instead of being put there.</summary>
    public virtual void RecvNtf_MoveStop(Vector3 posTo)
    {
        if (LeapsTo(posTo))
            SetEntityPosImmediately(posTo);
        else
            MyAIEntityController.SetReserveGoalPosForAI(posTo, 0);
    }

    public virtual void RecvNtf_SkillMoveInput(Vector3 posTo)
    {
        var skill = MyAIEntityController._netSkillInfo;
        if (!_isMyAvatar && IsState_Attack() && skill.moveMotionType == eMotionMoveType.Input)
            skill.moveToPos = posTo;
    }

    public virtual void RecvNtf_SkillMoveStop(Vector3 posTo)
    {
        var skill = MyAIEntityController._netSkillInfo;
        if (
            !_isMyAvatar
            && IsState_Attack()
            && skill.moveMotionType == eMotionMoveType.Input
            && skill.skillCurrentTime - skill.moveStartTime <= skill.moveDurationTime
        )
            skill.moveToPos = posTo;
    }

    /// <summary>Moves the entity by one frame towards the position that the server has sent.</summary>
    public void UpdateMove_OtherAIEntity()
    {
        if (IsDead() || _isMyAvatar)
            return;
        var (control, goal) = (MyAIEntityController, MyAIEntityController._netMoveInfo.mGoalPos);
        var arrived = GetDistanceNoYSqr(Pos, goal) <= Stray;
        if (control.isNavRun)
        {
            // The notice of a stop arrives when the entity has run a little past that place. It must not turn around for this.
            if (!IsReachGoal_Rough(Pos, goal))
                control.ProcessRotation(control.MyNavAgentController._navSteeringTarget);
            if (control.MyNavAgentController.IsNoActualMoving())
            {
                control.SetReserveGoalPosForAI(Pos);
                arrived = true;
            }
        }
        if (!arrived)
        {
            if (IsState_CanMove() && !(control.isNavRun && IsReachGoal_Rough(control.GetNavDestination(), goal)))
                control.NavAgent_StartMove(goal);
            return;
        }
        if (control.isNavRun || IsState_Move())
            control.NavAgent_StopMove(true);
    }

    public override void SetEntityPosImmediately(Vector3 pos)
    {
        CheckOrGetValidWorldPos(ref pos);
        var agent = MyAIEntityController.MyNavAgentController;
        if (agent != null && agent.IsNaveMeshActiveAndEnabled)
            agent.WarpPosition(pos);
        else
            SetEntityPos(pos);
    }

    // ---- Animation events

    public override void OnAnimEvent_Effect(int stateHash, string param)
    {
        // Marks on the ground that warn of an attack are shown even if the player has hidden all effects.
        if (param?.Contains("|danger_", StringComparison.Ordinal) == true && EffectParam.Of(param) is { } mark)
            SpawnEfxObj(mark.Bundle, mark.Asset, mark.Bone, mark.Attaches, mark.Offset);
        else
            ParseEffectParam(param, 0);
    }

    public override void OnAnimEvent_FootStep(int stateHash) => PlayFootStep();

    public override void OnAnimEvent_CameraAnim(int stateHash, string param) => PlayCamera(param);

    public virtual void PlayFootStep() { }

    public void PlaySound3D(string clipName)
    {
        if (
            _objectType == eNetObjectType.Monster && _monsterGrade < 1
            || _objectType == eNetObjectType.OtherPlayerCharacter && !IsState_CommonAction()
        )
            return;
        SoundMgr.instance.PlaySoundEffectInReach(clipName, Pos);
    }
}

public enum eAIEntityState
{
    None,
    Born,
    Spawn,
    Idle,
    Move,
    Die,
    Damaged,
    Falldown,
    CC_Stun,
    CC_Paralyze,
    Freeze,
    Drama,
    Attack,
    Gather,
    CommonAction,
    ChangeChannel,
    Flying,
}

public enum eCCType
{
    None,
    Hold,
    Paralyze,
    Stun,
    Damaged,
    Falldown,
    Freeze,
}

public enum eHasStateType
{
    None,
    HasState,
    NonState,
}
