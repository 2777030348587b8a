namespace Vandor.Client;

// Monsters and moving objects for the test scene. The game itself doesn't use them.

public sealed class NormalMob : DevNPC
{
    protected override BaseAIEntityController AddController() => Owner.GetOrAdd<NormalMobController>();

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Monster);
    }
}

public sealed class BossMob : DevNPC
{
    protected override BaseAIEntityController AddController() => Owner.GetOrAdd<BossMobController>();

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Monster);
    }
}

public sealed class NormalMobController : BaseNPCAIController;

/// <summary>Shows where a boss's attacks will hit, two seconds in advance.</summary>
public sealed class BossMobController : BaseNPCAIController
{
    const float Ahead = 2;

    public override void ProcessAnimator()
    {
        var before = _netSkillInfo.skillCurrentTime;
        base.ProcessAnimator();
        AttackNoti(before);
    }

    void AttackNoti(float before)
    {
        var skill = _netSkillInfo;
        if (skill.mActiveRangeNotify < 1 || skill.mAbilityList.Count == 0)
            return;
        skill.mAbilityList.RemoveAll(ability =>
        {
            var isDue = IsDue(before, skill.skillCurrentTime, ability.FireTime);
            if (isDue)
                GameUtilCore.ShowSkillAbilityAttackCollision(Get<BaseAIEntity>(), ability.AbilityID);
            return isDue;
        });
    }

    /// <summary>Whether to show the warning now. For attacks within the first two seconds it is shown at once.</summary>
    public static bool IsDue(float before, float now, float fireTime) =>
        fireTime <= Ahead || before < fireTime - Ahead && fireTime - Ahead <= now;
}

/// <summary>Walks back and forth between two points while a developer has switched it on.</summary>
public sealed class TestNavChar : Component
{
    public Vector3 A = new(161.35f, 31.41f, 103.87f),
        B = new(198.87f, 27, 152.42f);

    NavAgent mNavMeshAgent;
    bool mIsMove;

    protected override void OnCreated()
    {
        mNavMeshAgent = Owner.GetOrAdd<NavAgent>();
        (mNavMeshAgent.Speed, mNavMeshAgent.Radius, mNavMeshAgent.Height) = (6, 0.01f, 2);
        (mNavMeshAgent.Acceleration, mNavMeshAgent.TurningSpeed) = (10000, 30000);
    }

    protected override void OnUpdate()
    {
        if (Input.Up(Key.F12))
            mIsMove = mNavMeshAgent.SetDestination(Vector3.Distance(Transform.Position, B) < 1 ? A : B);
        if (mIsMove && IsReachGoal_Close(Transform.Position, mNavMeshAgent.Destination))
            mIsMove = false;
    }
}

/// <summary>Moves and rotates its object all the time, to test how that looks.</summary>
public sealed class TestTween : Component
{
    public Vector3 loopDist,
        rotAcc;
    public float moveSpeed = 1;

    Vector3 mBornPos;
    bool mIsReverse;

    protected override void OnCreated() => mBornPos = Transform.Position;

    protected override void OnUpdate()
    {
        if (loopDist != Vector3.Zero)
        {
            var way = mBornPos + (mIsReverse ? Vector3.Zero : loopDist) - Transform.Position;
            var step = moveSpeed * Clock.Delta;
            moveSpeed = Math.Clamp(moveSpeed, 0.01f, 100);
            if (step > way.Length())
            {
                Transform.Position += way;
                mIsReverse = !mIsReverse;
            }
            else
                Transform.Position += Vector3.Normalize(way) * step;
        }
        Transform.LocalEuler += rotAcc * Clock.Delta;
    }
}
