/*
 * Drives an entity through three things it holds: a state machine, a navigation agent and the
 * model transform that turns. One of the New_SimpleFSM methods has to run after OnCreated before
 * states can change; until then the state reads None and requests for a change are dropped. Each
 * update runs the machine and then puts the entity on the ground, while OnMotion adds the distance
 * walked by the animation. Orders to walk go to the agent first and then switch the machine to
 * Move. The goal sent by the server is kept apart in _netMoveInfo and starts no movement here.
 */
namespace Vandor.Client;

/// <summary>Controller of an entity that walks and acts: its state machine, its path, its skill and the goal sent by the server.</summary>
public class BaseAIEntityController : BaseEntityController
{
    public const float DEFAULT_ATTACK_RADIUS = 3,
        DEFAULT_ATUOTARGETING_DISTANCE = 5;
    /// <summary>
    /// Deaths needs at least this many entries, since GetDeathAnimHash uses every index below it.
    /// </summary>
    const int DeathAnimations = 5;

    static readonly int[] Deaths =
    [
        EntityAnimHash.Death00,
        EntityAnimHash.Death01,
        EntityAnimHash.Death02,
        EntityAnimHash.Death03,
        EntityAnimHash.Death04,
    ];

    /// <summary>
    /// Number of death animations that the model offers, found by GetDeathAnimHash on its first
    /// call for a monster. 0 means not counted yet.
    /// </summary>
    int mDeathAniMax;

    public BaseAIEntity MyAIEntity { get; protected set; }
    public NavAgentController MyNavAgentController { get; protected set; }

    /// <summary>Transform that is rotated when the entity turns: that of its model.</summary>
    public Transform MyRotationObject { get; private set; }
    public SimpleFSM _simpleFSM { get; private set; }

    /// <summary>Hero to whom this pet belongs; null for all other entities.</summary>
    public BaseAIEntity OwnerEntity { get; private set; }
    public NetSkillInfo _netSkillInfo { get; } = new();
    public NetMoveInfo _netMoveInfo { get; } = new();
    public MOVE_MODE _moveMode { get; private set; } = MOVE_MODE.MOVE_RUN;
    public bool _isUseJoystick { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        MyAIEntity = Get<BaseAIEntity>();
        MyEntity = MyAIEntity;
        // Has to follow the assignment of MyAIEntity, whose animator it prefers.
        FindRotationObject();
        // An agent that is already set is kept; otherwise the one on the owner is taken, or added
        // if there is none.
        if (MyNavAgentController == null)
            MyNavAgentController = Owner.GetOrAdd<NavAgentController>();
    }

    void FindRotationObject()
    {
        // The entity's own animator wins over one found among the children. With neither, the
        // error is reported and the owner's own transform is turned, so Rotation and the other
        // overrides still have a transform to work on.
        var animator = MyAIEntity == null || MyAIEntity.MyAnimator == null ? Owner.GetInChildren<Animator>() : MyAIEntity.MyAnimator;
        if (animator == null)
            GUtilCore.Err_NoObj(Owner, "no animator");
        MyRotationObject = animator == null ? Transform : animator.Transform;
    }

    /// <summary>
    /// Hands the turning over to another object. Rotation writes through MyRotationObject, so the
    /// object has to be swapped before the rotation is set; the other way round would turn the old
    /// model. A null object changes nothing.
    /// </summary>
    public void SetMyRotationObject(SceneObject go, Quaternion rot)
    {
        if (go == null)
            return;
        MyRotationObject = go.Transform;
        Rotation = rot;
    }

    public override Quaternion Rotation
    {
        get => MyRotationObject.Rotation;
        set => MyRotationObject.Rotation = value;
    }
    public override Quaternion LocalRotation
    {
        get => MyRotationObject.LocalRotation;
        set => MyRotationObject.LocalRotation = value;
    }
    public override Vector3 EulerAngles
    {
        get => MyRotationObject.Euler;
        set => MyRotationObject.Euler = value;
    }
    public override float RotationAngle => EulerAngles.Y;

    public override void SetScale(Vector3 scale) => MyRotationObject.LocalScale = scale;

    public override Vector3 Forward => MyRotationObject.Forward;

    protected override void OnUpdate()
    {
        if (_simpleFSM == null)
            return;
        _simpleFSM.Update();
        // Comes after the machine, so that the ground and obstacle checks see the state and
        // position which this frame's update leaves behind.
        MyAIEntity.StandOnTheGround();
        if (MyAIEntity._isBlockObj)
            MyAIEntity.CheckAndSetEnableNavMeshObstacle();
    }

    /// <summary>Moves the entity by the distance that its animation has covered.</summary>
    protected override void OnMotion()
    {
        // The test for a positive frame time also protects the division below.
        if (MyAIEntity == null || MyAIEntity.MyAnimator == null || Clock.UnscaledDelta <= 0)
            return;
        var way = MyAIEntity.MyAnimator.DeltaPosition;
        // Turns the distance of this frame into a speed and applies it over the smoothed frame
        // time, which evens out jerks. For example, 0.1 units in a frame of 0.02 s is 5 units per
        // second; with a smoothed time of 0.016 s the entity moves 0.08.
        if (way != Vector3.Zero)
            MyAIEntity.SetEntityPos(MyAIEntity.Pos + way / Clock.UnscaledDelta * Clock.SmoothDelta);
    }

    // ---- States

    public bool IsFSM_Null() => _simpleFSM == null;

    public eAIEntityState GetStateID() => _simpleFSM == null ? eAIEntityState.None : _simpleFSM._stateCur;

    public void FSM_ChangeState(eAIEntityState newState, int animHash) => _simpleFSM?.ChangeState(newState, animHash);

    public void FSM_ChangeState_AnimEndFrame(eAIEntityState newState, int animHash) =>
        _simpleFSM?.ChangeState_AnimEndFrame(newState, animHash);

    /// <summary>
    /// Replaces the machine. The old one is destroyed first, so that two never drive the same
    /// entity, and what New_SimpleFSM returns is kept and started in Born.
    /// </summary>
    void Begin(SimpleFSM machine)
    {
        _simpleFSM?.Destroy();
        _simpleFSM = SimpleFSM.New_SimpleFSM(MyAIEntity, machine);
        _simpleFSM.ChangeState(eAIEntityState.Born, 0);
    }

    public void New_SimpleFSM_MyPlayer() => Begin(new SimpleFSM_MyPlayer());

    public void New_SimpleFSM_OtherPlayer() => Begin(new SimpleFSM_OtherPlayer());

    public void New_SimpleFSM_Mob() => Begin(new SimpleFSM_Mob());

    public void New_SimpleFSM_Pet() => Begin(new SimpleFSM_Pet());

    public void New_SimpleFSM_NPC() => Begin(new SimpleFSM_NPC());

    public virtual void InitFSM() { }

    public virtual void PlayState_Idle() => FSM_ChangeState(eAIEntityState.Idle, 0);

    public virtual void PlayState_Move(bool refreshAni)
    {
        if (refreshAni)
            _simpleFSM?.SetRefreshAni();
        FSM_ChangeState(eAIEntityState.Move, 0);
    }

    /// <summary>
    /// Picks the state to fall back to after an action; a dead entity stays dead. Only my hero can
    /// come to Move here: through the joystick, a running path, or because it is in Move already.
    /// Other entities go to Idle even if their agent is running.
    /// </summary>
    public virtual void PlayState_IdleOrMove()
    {
        if (GetStateID() == eAIEntityState.Die)
            return;
        if (MyAIEntity._isMyAvatar && (MyJoystickMgr.instance._isMoving || GetStateID() == eAIEntityState.Move || isNavRun))
            PlayState_Move(true);
        else
            PlayState_Idle();
    }

    public virtual void PlayState_Die()
    {
        MyAIEntity.DeSpawnNameHUD();
        MyAIEntity.DisableHPHud();
        // A dead entity must not stay the focus of automatic attacks.
        if (AutoPlayUtil.instance.GetFocusEntityAttackable() == MyAIEntity)
            AutoPlayUtil.instance.SetAttackTargetEntity(null, eAutoTargetType.None);
        // Player characters keep their stats, buffs and buff effects through death; other entities
        // lose them here.
        if (!MyAIEntity._isMyAvatar && MyAIEntity._entityType != eEntityType.PlayerCharacter)
        {
            MyAIEntity._netObjectInfo.ClearStatAndBuffList();
            // Serial 0 with an empty key selects all effects of the buff kind.
            MyAIEntity.UnregistVFXObj(eVFXObjType.VFXObj_Buff, 0, "");
        }
        FSM_ChangeState(eAIEntityState.Die, GetDeathAnimHash());
    }

    /// <summary>A random death animation. Monsters have as many as their model offers, other entities one.</summary>
    public int GetDeathAnimHash()
    {
        if (MyAIEntity._entityType != eEntityType.Monster)
            return EntityAnimHash.Death00;
        if (mDeathAniMax == 0)
        {
            // Counting stops at the first animation that is missing: a model with Death00, Death01
            // and Death03 counts 2, and Death03 is left out.
            while (mDeathAniMax < DeathAnimations && MyAIEntity.HasAnimState(Deaths[mDeathAniMax]))
                mDeathAniMax++;
            // At least 1, because 0 would mean "not counted" and repeat the search at each call.
            mDeathAniMax = Math.Max(1, mDeathAniMax);
        }
        return Deaths[GUtilCore.Rand(0, mDeathAniMax)];
    }

    // ---- Hooks that the kinds of controllers override

    public virtual void ProcessMoveInput() { }

    public virtual void ProcessMoveInput_Flying() { }

    public virtual bool ProcessButtonInput() => false;

    public virtual bool ProcessButtonInput_Flying() => false;

    public virtual void ProcessAnimator() { }

    public virtual void ProcessAnimEnd(int animHash) { }

    public virtual void ProcessRotation() { }

    public virtual void SetOwnerEntity(BaseAIEntity target) => OwnerEntity = target;

    public bool IsHaveOwnerEntity() => OwnerEntity != null;

    public virtual void SetIsUseJoystick() => _isUseJoystick = true;

    public virtual void ReleaseInput() => _isUseJoystick = false;

    // ---- Turning

    public virtual void ProcessRotation(Vector3 targetPosition)
    {
        // Turns by a share of the angle that is left, so the turn slows down towards its end. With
        // mRotationSpeed 10 and a frame of 0.02 s the share is 0.2: of 90 degrees, 18 are turned
        // in the first frame.
        var way = targetPosition - Pos;
        // Closer than 0.0001 units there is no usable direction, so the entity keeps its heading.
        // The pattern with var matches whatever Slerp returns and only names the result; the 0
        // after the colon is never used.
        if (way.LengthSquared() > 1e-8f)
            EulerAngles = new(
                0,
                Maths.Slerp(Rotation, LookRotation(way), mRotationSpeed * Clock.Delta) is var turned ? YawOf(turned) : 0,
                0
            );
    }

    /// <summary>
    /// Turns at a steady speed in degrees per second, unlike ProcessRotation. The speed mustn't be
    /// negative, as Math.Clamp throws if its lower bound is above its upper one.
    /// </summary>
    public virtual void ProcessRotationWithRotationSpeed(Vector3 targetPosition, float rotSpeed)
    {
        var way = targetPosition - Pos;
        if (way.LengthSquared() <= 1e-8f)
            return;
        var (yaw, step) = (EulerAngles.Y, Clock.Delta * rotSpeed);
        // Limits the turn to one step and never overshoots. With 360 degrees per second and a
        // frame of 0.02 s a step is 7.2: 90 degrees left turn by 7.2, while the last 5 are turned
        // exactly.
        EulerAngles = new(0, yaw + Math.Clamp(Maths.DeltaAngle(yaw, ConstUtil.GetRotationY(way)), -step, step), 0);
    }

    /// <summary>
    /// Uses only the heading, so a target that is higher or lower doesn't tilt the entity.
    /// </summary>
    static Quaternion LookRotation(Vector3 way) =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitY, ConstUtil.GetRotationY(way) * MathF.PI / 180);

    /// <summary>
    /// Turns the forward axis and measures the heading of the result, which leaves out any pitch or
    /// roll.
    /// </summary>
    static float YawOf(Quaternion turn) => ConstUtil.GetRotationY(Vector3.Transform(Vector3.UnitZ, turn));

    // ---- Speed

    public override void SetOriginMoveSpeed(float v)
    {
        base.SetOriginMoveSpeed(v);
        // The agent gets the plain speed here, without the rate that SetNavMoveSpeed applies.
        MyNavAgentController.SetNavMoveSpeedValue(v);
    }

    /// <summary>
    /// The rate is a bonus on top of 1, and the factor stays between 0 and 3. A value of 4 becomes
    /// 6 at rate 0.5, 12 at rate 2.5 and 0 at rate -1.2.
    /// </summary>
    public override void SetNavMoveSpeed(float value) =>
        SetNavMoveSpeedAbs(Math.Clamp(MyAIEntity.GetStatValue(STAT_TYPE.MoveSpeedRate) + 1, 0, 3) * value);

    public override void SetNavMoveSpeedAbs(float value)
    {
        mNavMoveSpeed = value;
        MyNavAgentController.SetNavMoveSpeedValue(value);
    }

    // ---- Navigation

    public virtual void InitNavAgentController(Vector3 bornPos, Quaternion bornRot)
    {
        if (MyNavAgentController != null)
            MyNavAgentController.Init(bornPos, bornRot);
    }

    public bool isNavRun => MyNavAgentController != null && MyNavAgentController.IsNavRun;

    public Vector3 GetNavDestination() => MyNavAgentController == null ? default : MyNavAgentController._navGoalPosition;

    /// <summary>Whether the entity isn't yet where the server wants it.</summary>
    public bool CheckMovingRequired() => _netMoveInfo.mGoalPos != default && !IsReachGoal_Rough(MyAIEntity.Pos, _netMoveInfo.mGoalPos);

    /// <summary>
    /// MOVE_STOP is never stored, so _moveMode keeps the last way of moving. The animation is
    /// refreshed only if the mode really changes.
    /// </summary>
    public void SetMoveMode(MOVE_MODE v)
    {
        if (v == MOVE_MODE.MOVE_STOP || v == _moveMode)
            return;
        _simpleFSM?.SetRefreshAni();
        _moveMode = v;
    }

    /// <summary>
    /// Only stores the goal. A goal equal to the present one is ignored together with its trace id,
    /// so the earlier id stays.
    /// </summary>
    public void SetReserveGoalPosForAI(Vector3 posTo, long traceId)
    {
        if (posTo != _netMoveInfo.mGoalPos)
            _netMoveInfo.SetGoalPos(posTo, traceId);
    }

    public void SetReserveGoalPosForAI(Vector3 posTo)
    {
        if (posTo != _netMoveInfo.mGoalPos)
            _netMoveInfo.SetGoalPos(posTo);
    }

    /// <summary>
    /// Any crowd control refuses the order. PlayState_Move doesn't check this itself, so orders to
    /// walk should come through here.
    /// </summary>
    public void NavAgent_StartMove(Vector3 pos)
    {
        if (MyNavAgentController == null || MyAIEntity.GetCurrentCCType() != eCCType.None)
            return;
        MyNavAgentController.StartMove(pos);
        PlayState_Move(true);
    }

    public void NavAgent_StartMoveMouseClick(Vector3 pos)
    {
        if (MyNavAgentController == null || MyAIEntity.GetCurrentCCType() != eCCType.None)
            return;
        MyNavAgentController.StartMoveMouseClick(pos);
        PlayState_Move(true);
    }

    public void NavAgent_StopMove(bool bPlayIdleState)
    {
        if (MyNavAgentController == null)
            return;
        // A rush is a movement of the machine, not only of the agent, so it has to be ended
        // separately.
        if (_simpleFSM is { _isRushRun: true })
            _simpleFSM.OnRushRunEnd(true);
        if (isNavRun)
            MyNavAgentController.Stop();
        // IsCreated is asked first, so that the manager is touched only if it exists.
        if (MyAIEntity._isMyAvatar && MyNavMgr.IsCreated())
            MyNavMgr.instance.myCharMoveInfo.Clear();
        // Only walking is turned into Idle; stopping the path must not cut off an attack or a
        // death.
        if (bPlayIdleState && GetStateID() == eAIEntityState.Move)
            PlayState_Idle();
    }

    public override void OnControllerDespawned()
    {
        SetOwnerEntity(null);
        _netSkillInfo.Clear();
        // A default goal counts as none, so CheckMovingRequired returns false until the next goal
        // arrives.
        _netMoveInfo.Clear(default);
        // The machine is cleared but not dropped: IsFSM_Null stays false, and Begin destroys it
        // when a new one is set.
        _simpleFSM?.Clear();
    }
}
