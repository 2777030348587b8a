using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vandor.Base;

namespace Vandor.Engine.Window;

/// <summary>Voices on the sound device; silent where there is none.</summary>
sealed unsafe partial class Sounds
{
    const int MostVoices = 48;

    // The system's sound library tells every device that it doesn't find on the error stream.
    [LibraryImport("libasound.so.2")]
    private static partial int snd_lib_error_set_handler(delegate* unmanaged[Cdecl]<sbyte*, int, sbyte*, int, sbyte*, void> handler);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(sbyte* file, int line, sbyte* function, int error, sbyte* format) { }

    /// <summary>A clip's samples as the device wants them, kept by the clip and by all voices that play it.</summary>
    sealed class Samples(Sound sound)
    {
        public static readonly ConcurrentQueue<Sound> Unused = new();
        public Sound Sound { get; } = sound;
        ~Samples() => Unused.Enqueue(Sound);
    }

    sealed class Voice(Samples samples, float volume, bool loop) : IVoice
    {
        float _volume = volume;
        public Samples Samples { get; } = samples;
        public Sound Sound { get; } = Raylib.LoadSoundAlias(samples.Sound);
        public bool Loops { get; } = loop;
        public bool Stopped { get; private set; }
        public float Volume { set { if (!Stopped && value != _volume) Raylib.SetSoundVolume(Sound, _volume = value); } }
        public bool Playing => !Stopped && Raylib.IsSoundPlaying(Sound);
        public void Stop() { if (Stopped) return; Stopped = true; Raylib.StopSound(Sound); }
    }

    readonly List<Voice> _voices = [];
    readonly bool _ready;

    public Sounds()
    {
        if (OperatingSystem.IsLinux()) try { _ = snd_lib_error_set_handler(&Ignore); } catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
        Raylib.SetTraceLogLevel(TraceLogLevel.None);
        Raylib.InitAudioDevice();
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        _ready = Raylib.IsAudioDeviceReady();
        if (!_ready) Log.Info("There is no sound device; the game plays in silence.");
    }

    public IVoice? Play(AudioClip clip, float volume, bool loop)
    {
        if (!_ready || _voices.Count >= MostVoices) return null;
        if (clip.Native is not Samples samples)
        {
            var wave = Raylib.LoadWaveFromMemory(clip.Data is [(byte)'O', (byte)'g', (byte)'g', ..] ? ".ogg" : ".wav", clip.Data);
            if (!Raylib.IsWaveValid(wave)) { Log.Warning($"The sound {clip.Name} can't be read."); return null; }
            clip.Native = samples = new Samples(Raylib.LoadSoundFromWave(wave));
            Raylib.UnloadWave(wave);
        }
        var voice = new Voice(samples, volume, loop);
        Raylib.SetSoundVolume(voice.Sound, volume);
        Raylib.PlaySound(voice.Sound);
        _voices.Add(voice);
        return voice;
    }

    public void Step()
    {
        while (Samples.Unused.TryDequeue(out var sound)) Raylib.UnloadSound(sound);
        for (var i = _voices.Count - 1; i >= 0; i--)
        {
            var voice = _voices[i];
            if (voice.Playing) continue;
            if (voice.Loops && !voice.Stopped) { Raylib.PlaySound(voice.Sound); continue; }
            voice.Stop();
            Raylib.UnloadSoundAlias(voice.Sound);
            _voices.RemoveAt(i);
        }
    }

    public void Close() { if (_ready) Raylib.CloseAudioDevice(); }
}
