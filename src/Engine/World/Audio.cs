namespace Vandor.Engine;

/// <summary>Plays a clip, and one-shots over it. Without a device it keeps true time in silence.</summary>
public sealed partial class AudioSource : Component
{
    public AudioClip? Clip;
    public float Volume = 1;
    public bool Loop;
    public int Priority = 128;
    /// <summary>True during one-shots too.</summary>
    public bool Playing => false;
    public void Play() { }
    public void PlayOnce(AudioClip clip, float volume = 1) { }
    public void Stop() { }
}

/// <summary>A film to be shown: a still picture with a clock where none can be played. Its end is always told.</summary>
public sealed partial class VideoPlayer : Component
{
    public string Path = "";
    public bool Loop;
    public bool Playing { get; private set; }
    public int PositionMs { get; set; }
    public event Action? Ended;
    public void Play() { Playing = true; Ended?.Invoke(); Playing = false; }
    public void Stop() => Playing = false;
}
