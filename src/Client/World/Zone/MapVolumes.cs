namespace Vandor.Client;

/// <summary>Something of the level that moves when a player comes, and moves back when the last has gone.</summary>
public sealed class MapObjectAnimationVolume : Component
{
    const float Fade = 0.2f;

    public Animator targetAnimation;
    public string enterAnimationClip = "Open",
        exitAnimationClip = "Close";

    readonly List<Collider> mInside = [];

    protected override void OnTriggerEnter(Collider other)
    {
        if (other.Owner.Tag != GTags.Player || mInside.Contains(other))
            return;
        mInside.Add(other);
        if (mInside.Count == 1)
            Play(enterAnimationClip);
    }

    // Who vanishes in here isn't named.
    protected override void OnTriggerExit(Collider other)
    {
        if (mInside.RemoveAll(body => body == null || body == other || !body.ActiveAndEnabled) > 0 && mInside.Count == 0)
            Play(exitAnimationClip);
    }

    protected override void OnDisabled() => mInside.Clear();

    void Play(string clip)
    {
        if (targetAnimation != null)
            targetAnimation.CrossFade(clip, Fade);
    }
}

/// <summary>What is in the air only where somebody sees it.</summary>
public sealed class MapParticleVolume : ZoneArea
{
    public ParticleSystem goParticle;

    protected override void OnMyEnter() => DoToggleParticle(true);

    protected override void OnMyExit() => DoToggleParticle(false);

    void DoToggleParticle(bool bToggle)
    {
        if (goParticle == null)
            return;
        if (bToggle)
            goParticle.Play();
        else
            goParticle.Stop();
    }
}
