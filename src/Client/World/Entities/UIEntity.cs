namespace Vandor.Client;

/// <summary>Model in front of the world that plays its talking animation whenever it is shown, or flies in and lands.</summary>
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

/// <summary>Model in a window that plays its idle animation whenever it is shown.</summary>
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

/// <summary>Component that reports the end of certain animation states to the entity above it, also when they are interrupted.</summary>
public sealed class AnimationSM_AnimEnd : Component
{
    /// <summary>Names of the states, separated by commas.</summary>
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
