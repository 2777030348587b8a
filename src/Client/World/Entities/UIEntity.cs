namespace Vandor.Client;

/// <summary>A figure before the world that talks whenever it is shown, or flies in and lands.</summary>
public sealed class UIEntityAnimator : EntityBehaviour
{
    protected override void OnCreated()
    {
        base.OnCreated();
        if (MyAnimator == null)
            SetMyAnimator(Get<Animator>());
    }

    protected override void OnEnabled() => TalkPlayAnim();

    protected override void OnStarted() => TalkPlayAnim();

    public void TalkPlayAnim() => PlayDramaAnim(EntityAnimHash.UI_GateTalk, 0);

    public void LandingAnim() => PlayDramaAnim(EntityAnimHash.UI_Landing, 0.2f);

    public void FlyAnim() => PlayDramaAnim(EntityAnimHash.UI_Fly, 0.2f);
}

/// <summary>A figure in a window, which stands idle whenever it is shown.</summary>
public sealed class UIEntityController : EntityBehaviour
{
    protected override void OnCreated()
    {
        base.OnCreated();
        if (MyAnimator == null)
            SetMyAnimator(Get<Animator>());
    }

    protected override void OnEnabled() => Native_PlayAnim_OneSpeed(EntityAnimHash.Idle);

    protected override void OnStarted() => Native_PlayAnim_OneSpeed(EntityAnimHash.Idle);
}

/// <summary>Tells the entity above the animator that one of these states is over, also when something else broke it off.</summary>
public sealed class AnimationSM_AnimEnd : Component
{
    /// <summary>By name, split by commas.</summary>
    public string states = "";

    BaseAIEntity myAIEntity;
    HashSet<int> _watched;

    protected override void OnCreated()
    {
        _watched = [.. states.Split(',').Select(static state => Animator.HashOf("Base Layer." + state))];
        var animator = Get<Animator>();
        if (animator == null)
            return;
        animator.Entered += OnEntered;
        animator.Left += OnLeft;
    }

    void OnEntered(int layer, StateInfo state)
    {
        if (layer == 0 && _watched.Contains(state.Hash))
            myAIEntity = GetInParents<BaseAIEntity>();
    }

    void OnLeft(int layer, StateInfo state)
    {
        if (layer == 0 && _watched.Contains(state.Hash) && myAIEntity != null)
            myAIEntity.OnAnimEvent_AnimEnd(state.Hash);
    }
}
