using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vandor.Base;

namespace Vandor.Engine.Window;

/// <summary>Plays sounds on the sound device. Without a device, nothing is played.</summary>
sealed unsafe partial class Sounds
{
    const int MostVoices = 48;

    // ALSA prints an error for each device that it doesn't find; our handler ignores them.
    [LibraryImport("libasound.so.2")]
    private static partial int snd_lib_error_set_handler(delegate* unmanaged[Cdecl]<sbyte*, int, sbyte*, int, sbyte*, void> handler);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int setenv(string name, string value, int replaces);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Ignore(sbyte* file, int line, sbyte* function, int error, sbyte* format) { }

    /// <summary>The decoded variants of a clip, shared by the clip and all voices that play it.</summary>
    sealed class Samples(AudioClip clip)
    {
        public static readonly ConcurrentQueue<Sound> Unused = new();
        readonly Sound?[] _takes = new Sound?[clip.Takes.Length];
        int _last;

        // A random generator of its own, so that the choice of a variant never influences the game.
        static readonly Random Chance = new(5);

        /// <summary>Returns a variant other than the last one, if there are several; null if it can't be read.</summary>
        public Sound? Next(AudioClip clip)
        {
            _last = (_last + (_takes.Length > 1 ? Chance.Next(1, _takes.Length) : 0)) % _takes.Length;
            if (_takes[_last] is { } known)
                return known;
            var wave = Raylib.LoadWaveFromMemory(TypeOf(clip.Takes[_last]), clip.Takes[_last]);
            if (!Raylib.IsWaveValid(wave))
            {
                Log.Warning($"The sound {clip.Name} can't be read.");
                return null;
            }
            var sound = Raylib.LoadSoundFromWave(wave);
            Raylib.UnloadWave(wave);
            _takes[_last] = sound;
            return sound;
        }

        ~Samples()
        {
            foreach (var take in _takes)
                if (take is { } sound)
                    Unused.Enqueue(sound);
        }
    }

    static string TypeOf(byte[] file) =>
        QoaReader.Is(file) ? ".qoa"
        : file is [(byte)'O', (byte)'g', (byte)'g', ..] ? ".ogg"
        : ".wav";

    sealed class Voice(Samples samples, Sound take, float volume, bool loop) : IVoice
    {
        float _volume = volume;
        public Samples Samples { get; } = samples;
        public Sound Sound { get; } = Raylib.LoadSoundAlias(take);
        public bool Loops { get; } = loop;
        public bool Stopped { get; private set; }
        public float Volume
        {
            set
            {
                if (!Stopped && value != _volume)
                    Raylib.SetSoundVolume(Sound, _volume = value);
            }
        }
        public bool Playing => !Stopped && Raylib.IsSoundPlaying(Sound);

        public void Stop()
        {
            if (Stopped)
                return;
            Stopped = true;
            Raylib.StopSound(Sound);
        }
    }

    /// <summary>A long piece of music, decoded while it plays. When stopped, it fades out while the next one begins.</summary>
    sealed class Tune(string name, QoaReader reader, float volume, bool loop, float level) : IVoice
    {
        const float FadeTime = 1.2f;
        readonly AudioStream _stream = Raylib.LoadAudioStream((uint)reader.Rate, 16, (uint)reader.Channels);
        readonly short[] _ahead = new short[Ahead * reader.Channels];
        float _level = level;
        bool _ended;
        volatile float _volume = volume;
        volatile bool _stopped;

        public string Name => name;
        public int Place => reader.Place;
        public float Volume
        {
            set => _volume = value;
        }
        public bool Playing => !_stopped;

        public void Stop() => _stopped = true;

        /// <summary>Continues playing. Returns false once the music has ended or faded out.</summary>
        public bool Step(float time)
        {
            _level = Math.Clamp(_level + (_stopped ? -time : time) / FadeTime, 0, 1);
            Raylib.SetAudioStreamVolume(_stream, _volume * _level);
            while (Raylib.IsAudioStreamProcessed(_stream))
            {
                if (_ended)
                    return false;
                var count = reader.Read(_ahead, loop);
                if (_ended = count < Ahead)
                    Array.Clear(_ahead, count * reader.Channels, _ahead.Length - count * reader.Channels);
                fixed (short* samples = _ahead)
                    Raylib.UpdateAudioStream(_stream, samples, Ahead);
            }
            if (!Raylib.IsAudioStreamPlaying(_stream))
                Raylib.PlayAudioStream(_stream);
            return !_stopped || _level > 0 && _volume > 0;
        }

        public void Close()
        {
            _stopped = true;
            Raylib.UnloadAudioStream(_stream);
        }
    }

    // Size of each of the two stream buffers in samples. They are large because the machine is busy while a level loads, and music must not
    // stop for that.
    const int Ahead = 16000;

    // Length in seconds up to which a sound is decoded completely instead of being streamed.
    const float LongestWhole = 20;

    // Seconds during which the position in stopped music is remembered. A player who returns to a place in that time hears its music go on.
    const double Remembered = 180;

    readonly List<Voice> _voices = [];
    readonly List<Tune> _tunes = [];
    readonly Dictionary<string, (int Place, double When)> _left = [];
    readonly bool _ready;
    Thread? _reader;
    bool _closed;

    public Sounds()
    {
        if (OperatingSystem.IsLinux())
            try
            {
                // The default buffer of 25 ms causes gaps whenever the machine is busy for longer. The device reads this from the C
                // library's environment.
                _ = setenv("PULSE_LATENCY_MSEC", "60", 0);
                _ = snd_lib_error_set_handler(&Ignore);
            }
            catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException) { }
        Raylib.SetTraceLogLevel(TraceLogLevel.None);
        Raylib.SetAudioStreamBufferSizeDefault(Ahead);
        Raylib.InitAudioDevice();
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        _ready = Raylib.IsAudioDeviceReady();
        if (!_ready)
            Log.Info("There is no sound device; the game plays in silence.");
    }

    public IVoice? Play(AudioClip clip, float volume, bool loop, float side)
    {
        if (!_ready || clip.Takes.Length == 0)
            return null;
        if (clip.Length > LongestWhole && QoaReader.Is(clip.Takes[0]))
            return Read(clip, volume, loop);
        if (_voices.Count >= MostVoices)
            return null;
        if (clip.Native is not Samples samples)
            clip.Native = samples = new Samples(clip);
        if (samples.Next(clip) is not { } take)
            return null;
        var voice = new Voice(samples, take, volume, loop);
        Raylib.SetSoundVolume(voice.Sound, volume);
        // The library's pan goes from 0 (right) to 1 (left).
        Raylib.SetSoundPan(voice.Sound, 0.5f - side / 2);
        Raylib.PlaySound(voice.Sound);
        _voices.Add(voice);
        return voice;
    }

    Tune Read(AudioClip clip, float volume, bool loop)
    {
        lock (_tunes)
        {
            var reader = new QoaReader(clip.Takes[0]);
            // Music that is started again while it still fades out continues, too. A clip that plays once starts from its beginning.
            var fading = _tunes.FindLast(tune => tune.Name == clip.Name);
            var wasLeft = _left.Remove(clip.Name, out var left) && Clock.Real - left.When < Remembered;
            var goesOn = loop && (wasLeft || fading is not null);
            if (goesOn)
                reader.Place = fading is null ? left.Place : Math.Max(0, fading.Place - Ahead);
            var tune = new Tune(clip.Name, reader, volume, loop, goesOn ? 0 : 1);
            _tunes.Add(tune);
            if (_reader is null)
                (_reader = new Thread(Feed) { IsBackground = true, Name = "music" }).Start();
            return tune;
        }
    }

    void Feed()
    {
        for (var last = Stopwatch.GetTimestamp(); ; Thread.Sleep(20))
            lock (_tunes)
            {
                if (_closed)
                    return;
                var time = (float)Stopwatch.GetElapsedTime(last).TotalSeconds;
                last = Stopwatch.GetTimestamp();
                for (var i = _tunes.Count - 1; i >= 0; i--)
                {
                    var tune = _tunes[i];
                    if (tune.Step(time))
                        continue;
                    _left[tune.Name] = (tune.Place, Clock.Real);
                    tune.Close();
                    _tunes.RemoveAt(i);
                }
            }
    }

    public void Step()
    {
        while (Samples.Unused.TryDequeue(out var sound))
            Raylib.UnloadSound(sound);
        for (var i = _voices.Count - 1; i >= 0; i--)
        {
            var voice = _voices[i];
            if (voice.Playing)
                continue;
            if (voice.Loops && !voice.Stopped)
            {
                Raylib.PlaySound(voice.Sound);
                continue;
            }
            voice.Stop();
            Raylib.UnloadSoundAlias(voice.Sound);
            _voices.RemoveAt(i);
        }
    }

    public void Close()
    {
        lock (_tunes)
        {
            _closed = true;
            foreach (var tune in _tunes)
                tune.Close();
            _tunes.Clear();
        }
        if (_ready)
            Raylib.CloseAudioDevice();
    }
}
