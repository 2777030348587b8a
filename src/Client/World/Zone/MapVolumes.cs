namespace Vandor.Client;

/// <summary>Volume that plays an animation in the level when a hero enters, and another one when the last hero has left.</summary>
public sealed class MapObjectAnimationVolume : Component
{
    const float Fade = 0.2f;

    public Animator targetAnimation;
    public string enterAnimationClip = "Open",
        exitAnimationClip = "Close";
    public Action onEnterVolume,
        onExitVolume;

    readonly List<Collider> mInside = [];

    protected override void OnTriggerEnter(Collider other)
    {
        if (other.Owner.Tag != GTags.Player || mInside.Contains(other))
            return;
        mInside.Add(other);
        if (mInside.Count == 1)
            Play(enterAnimationClip, onEnterVolume);
    }

    // The argument is null for an object that was destroyed in the volume, so remove all that no longer exist.
    protected override void OnTriggerExit(Collider other)
    {
        if (mInside.RemoveAll(body => body == null || body == other || !body.ActiveAndEnabled) > 0 && mInside.Count == 0)
            Play(exitAnimationClip, onExitVolume);
    }

    protected override void OnDisabled() => mInside.Clear();

    void Play(string clip, Action then)
    {
        if (targetAnimation == null)
            return;
        targetAnimation.CrossFade(clip, Fade);
        then?.Invoke();
    }
}

/// <summary>Component that plays the same animation on several objects: when a volume is entered and left, or at fixed times.</summary>
public sealed class CustomControlAnimations : Component
{
    const string Rest = "Idle";
    const float Fade = 0.3f;

    public float startDelayTime,
        durationTime;
    public Animator[] ControlAnimationList = [];
    public string enterAnimationClip = "Open";
    public MapObjectAnimationVolume linkVolumeObject;
    public bool isStartEnterVolume,
        isStopExitVolume;

    double timeCount;
    bool bDoneStartAnim;

    protected override void OnStarted()
    {
        timeCount = Clock.Time;
        if (linkVolumeObject == null)
            return;
        if (isStartEnterVolume)
            linkVolumeObject.onEnterVolume = OnEnterVolume;
        if (isStopExitVolume)
            linkVolumeObject.onExitVolume = OnExitVolume;
    }

    protected override void OnUpdate()
    {
        if (!bDoneStartAnim)
        {
            if (!isStartEnterVolume && Clock.Time >= timeCount + startDelayTime)
                OnEnterVolume();
        }
        else if (!isStopExitVolume && timeCount >= 0 && Clock.Time >= timeCount + durationTime)
            OnExitVolume();
    }

    public void OnEnterVolume()
    {
        Play(enterAnimationClip);
        (bDoneStartAnim, timeCount) = (true, Clock.Time);
    }

    /// <summary>Stops the animations. They don't start again by time, only when the volume is entered.</summary>
    public void OnExitVolume()
    {
        Play(Rest);
        timeCount = -1;
    }

    void Play(string clip)
    {
        foreach (var moved in ControlAnimationList)
            if (moved != null)
                moved.CrossFade(clip, Fade);
    }
}

/// <summary>Component that plays a sound at its position, for players whose hero is near enough.</summary>
public sealed class MapObjectSound : Component
{
    public string soundKey = "";

    [Callable]
    public void Play() => SoundMgr.instance.PlaySoundEffectInReach(soundKey, Transform.Position);
}

/// <summary>Area whose particles are active only while my hero is in it.</summary>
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
