namespace Vandor.Engine;

/// <summary>Component that plays a clip, and further clips on top of it (one-shots). Without a sound device it plays silently and keeps the
/// time.</summary>
public sealed class AudioSource : Component
{
    readonly List<(IVoice? Voice, double Until, float Volume)> _shots = [];
    IVoice? _voice;
    double _until;
    float _volume = 1;

    public AudioClip? Clip;
    public bool Loop;
    public int Priority = 128;

    public float Volume
    {
        get => _volume;
        set
        {
            _volume = Maths.Clamp01(value);
            if (_voice is not null)
                _voice.Volume = _volume;
            foreach (var shot in _shots)
                if (shot.Voice is not null)
                    shot.Voice.Volume = _volume * shot.Volume;
        }
    }

    /// <summary>Whether the clip or a one-shot is playing.</summary>
    public bool Playing
    {
        get
        {
            if (_until > Clock.Real)
                return true;
            foreach (var shot in _shots)
                if (shot.Until > Clock.Real)
                    return true;
            return false;
        }
    }

    public void Play()
    {
        _voice?.Stop();
        if (Clip == null)
            return;
        _voice = Runtime.Platform.Play(Clip, _volume, Loop, 0);
        _until = Loop ? double.PositiveInfinity : Clock.Real + Clip.Length;
    }

    public void PlayOnce(AudioClip clip, float volume = 1, float side = 0)
    {
        _shots.RemoveAll(static shot => shot.Until <= Clock.Real);
        if (clip != null)
            _shots.Add((Runtime.Platform.Play(clip, _volume * volume, false, side), Clock.Real + clip.Length, volume));
    }

    public void Stop()
    {
        _voice?.Stop();
        foreach (var shot in _shots)
            shot.Voice?.Stop();
        _shots.Clear();
        (_voice, _until) = (null, 0);
    }

    protected internal override void OnDisabled() => Stop();
}

/// <summary>Stands in for a video: no videos are decoded, so it only waits for the video's length. Ended is raised for every video that
/// doesn't loop.</summary>
public sealed class VideoPlayer : Component
{
    double _started;

    /// <summary>Duration in seconds.</summary>
    public float Length = 3;
    public string Path = "";
    public bool Loop;
    public bool Playing { get; private set; }
    public event Action? Ended;

    public void Play() => (Playing, _started) = (true, Clock.Real);

    public void Stop() => Playing = false;

    protected internal override void OnUpdate()
    {
        if (!Playing || Clock.Real - _started < Length)
            return;
        if (Loop)
        {
            _started = Clock.Real;
            return;
        }
        Playing = false;
        Ended?.Invoke();
    }
}
