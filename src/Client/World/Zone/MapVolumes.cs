namespace Vandor.Client;

/// <summary>Something of the level that moves when I come, and moves back when I go.</summary>
public sealed class MapObjectAnimationVolume : ZoneArea
{
    const float Fade = 0.2f;

    public Animator targetAnimation;
    public string enterAnimationClip = "Open",
        exitAnimationClip = "Close";

    protected override void OnMyEnter() => Play(enterAnimationClip);

    protected override void OnMyExit() => Play(exitAnimationClip);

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
