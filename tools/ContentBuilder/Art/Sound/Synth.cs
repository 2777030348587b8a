namespace Vandor.ContentBuilder;

/// <summary>Instruments and noises, worked out sample by sample into a piece of sound that may run in a circle.</summary>
sealed class Synth(double seconds, bool loops)
{
    public const int Rate = 32000;
    public readonly float[] Left = new float[(int)(seconds * Rate)], Right = new float[(int)(seconds * Rate)];
    readonly Random _random = new(5);

    /// <summary>Adds a voice. What runs past the end of a loop is heard at its beginning.</summary>
    void Mix(double at, double length, float loud, float side, Func<int, double, float> voice)
    {
        var (first, count) = ((int)(at * Rate), (int)(length * Rate));
        var (left, right) = (loud * MathF.Sqrt(0.5f - side / 2), loud * MathF.Sqrt(0.5f + side / 2));
        for (var i = 0; i < count; i++)
        {
            var place = first + i;
            if (place >= Left.Length) { if (!loops) return; place %= Left.Length; }
            // The last moments fade, so that no voice ends in a click.
            var value = voice(i, i / (double)Rate) * MathF.Min(1, (count - i) / 160f);
            Left[place] += value * left;
            Right[place] += value * right;
        }
    }

    float Noise() => _random.NextSingle() * 2 - 1;
    static float Rise(double time, double attack) => attack <= 0 ? 1 : (float)Math.Min(1, time / attack);

    /// <summary>A tone that slides from one pitch to another while it dies away.</summary>
    public void Tone(double at, double length, double from, double to, float loud, float side = 0, double attack = 0.002, double fall = 5)
    {
        var phase = 0.0;
        Mix(at, length, loud, side, (_, time) =>
        {
            phase += from * Math.Pow(to / from, time / length) / Rate;
            return (float)(Math.Sin(Math.Tau * phase) + 0.25 * Math.Sin(Math.Tau * phase * 2)) * Rise(time, attack) * (float)Math.Exp(-fall * time / length);
        });
    }

    /// <summary>Air and rubble: noise through a filter that slides along.</summary>
    public void Hiss(double at, double length, double from, double to, float loud, float side = 0, double attack = 0.002, double fall = 5, double narrow = 0.7)
    {
        float low = 0, band = 0;
        Mix(at, length, loud, side, (_, time) =>
        {
            var cut = (float)(2 * Math.Sin(Math.PI * Math.Min(0.22, from * Math.Pow(to / from, time / length) / Rate)));
            var high = Noise() - low - (float)narrow * band;
            band += cut * high;
            low += cut * band;
            return band * Rise(time, attack) * (float)Math.Exp(-fall * time / length);
        });
    }

    /// <summary>A plucked string: one wave that circles and softens.</summary>
    public void Pluck(double at, double length, double pitch, float loud, float side = 0, float soft = 0.85f)
    {
        const float Damp = 0.25f;
        // The string is as long as one wave; what softens it makes it longer by a part of a sample, and so does the part between two samples.
        var period = Rate / pitch - Damp;
        var size = (int)period + 1;
        var part = (float)(size - period);
        var ring = new float[size];
        // Where the finger pulls decides which overtones sound: none that rest there.
        for (var tone = 1; tone <= 14 && tone * pitch < Rate * 0.4; tone++)
        {
            var share = 0.55 * Math.Sin(Math.PI * tone * 0.22) / Math.Pow(tone, 0.6 + soft);
            for (var i = 0; i < size; i++) ring[i] += (float)(share * Math.Sin(Math.Tau * tone * i / size));
        }
        var (place, last) = (0, 0f);
        var keep = (float)Math.Pow(0.001, 1 / (pitch * Math.Clamp(length * 2.5, 0.4, 9)));
        Mix(at, length, loud, side, (_, time) =>
        {
            var value = ring[place] * (1 - part) + ring[(place + 1) % size] * part;
            ring[place] = keep * (value * (1 - Damp) + last * Damp);
            last = value;
            place = (place + 1) % size;
            return value * Rise(time, 0.003);
        });
    }

    /// <summary>Struck metal: partials that don't fit together.</summary>
    public void Bell(double at, double length, double pitch, float loud, float side = 0) => Mix(at, length, loud, side, (_, time) =>
    {
        var value = 0.0;
        foreach (var (ratio, share, fall) in (ReadOnlySpan<(double, double, double)>)[(1, 0.6, 3), (2.01, 0.3, 4.5), (2.76, 0.25, 6), (5.4, 0.12, 10)])
            value += Math.Sin(Math.Tau * pitch * ratio * time) * share * Math.Exp(-fall * time / length);
        return (float)value * Rise(time, 0.002);
    });

    /// <summary>A wooden flute with breath and a slow tremble.</summary>
    public void Flute(double at, double length, double pitch, float loud, float side = 0)
    {
        var (phase, air) = (0.0, 0f);
        Mix(at, length + 0.12, loud, side, (_, time) =>
        {
            phase += pitch * (1 + 0.004 * Math.Sin(Math.Tau * 5.1 * time) * Math.Min(1, time * 1.6)) / Rate;
            air += (Noise() - air) * 0.25f;
            var shape = Rise(time, 0.07) * (float)(time > length - 0.02 ? Math.Max(0, 1 - (time - length + 0.02) / 0.14) : 1);
            return ((float)(Math.Sin(Math.Tau * phase) + 0.28 * Math.Sin(Math.Tau * 2 * phase) + 0.12 * Math.Sin(Math.Tau * 3 * phase)) + air * 0.1f) * shape;
        });
    }

    /// <summary>Strings far away: several that are never quite in tune.</summary>
    public void Strings(double at, double length, double pitch, float loud, float side = 0)
    {
        Span<double> detune = [0.9965, 1, 1.0042];
        foreach (var tune in detune)
        {
            var (phase, smooth, smoother) = (_random.NextDouble(), 0f, 0f);
            Mix(at, length + 0.9, loud / 3, Math.Clamp(side + (float)(tune - 1) * 90, -0.9f, 0.9f), (_, time) =>
            {
                phase += pitch * tune / Rate;
                phase -= Math.Floor(phase);
                smooth += ((float)(phase * 2 - 1) - smooth) * 0.11f;
                smoother += (smooth - smoother) * 0.11f;
                return smoother * 2.4f * Rise(time, 0.7) * (float)(time > length ? Math.Max(0, 1 - (time - length) / 0.9) : 1);
            });
        }
    }

    public void Drum(double at, float loud, double pitch = 70)
    {
        Tone(at, 0.5, pitch * 1.9, pitch, loud, 0, 0.001, 7);
        Hiss(at, 0.06, 900, 300, loud * 0.4f, 0, 0.001, 5);
    }

    /// <summary>A room around everything. A loop's own end echoes into its beginning.</summary>
    public void Room(float share, float size = 1) => Parallel.Invoke(() => Echo(Left, share, size, 0), () => Echo(Right, share, size, 23));

    void Echo(float[] sound, float share, float size, int spread)
    {
        int[] lengths = [1116, 1188, 1277, 1356, 1422, 1491], passes = [556, 441, 341];
        var combs = lengths.Select(length => new float[(int)((length + spread) * size * 0.85f)]).ToArray();
        var rings = passes.Select(length => new float[length + spread]).ToArray();
        var dull = new float[combs.Length];
        var wet = new float[sound.Length];
        for (var round = loops ? 0 : 1; round < 2; round++)
            for (var i = 0; i < sound.Length; i++)
            {
                var sum = 0f;
                for (var c = 0; c < combs.Length; c++)
                {
                    ref var cell = ref combs[c][(i + round * sound.Length) % combs[c].Length];
                    sum += cell;
                    dull[c] += (cell - dull[c]) * 0.6f;
                    cell = sound[i] + dull[c] * 0.84f;
                }
                foreach (var ring in rings)
                {
                    ref var cell = ref ring[(i + round * sound.Length) % ring.Length];
                    var held = cell;
                    cell = sum + held * 0.5f;
                    sum = held - cell * 0.5f;
                }
                wet[i] = sum / 6;
            }
        for (var i = 0; i < sound.Length; i++) sound[i] += wet[i] * share;
    }

    /// <summary>A WAV file as loud as it may be; small things are kept on one channel.</summary>
    public byte[] ToWav(bool wide, float peak = 0.9f)
    {
        var most = 0.0001f;
        for (var i = 0; i < Left.Length; i++) most = MathF.Max(most, MathF.Max(MathF.Abs(Left[i]), MathF.Abs(Right[i])));
        var channels = wide ? 2 : 1;
        using var memory = new MemoryStream();
        using var writer = new BinaryWriter(memory);
        var bytes = Left.Length * 2 * channels;
        writer.Write("RIFF"u8); writer.Write(36 + bytes); writer.Write("WAVEfmt "u8); writer.Write(16);
        writer.Write((short)1); writer.Write((short)channels); writer.Write(Rate); writer.Write(Rate * 2 * channels); writer.Write((short)(2 * channels)); writer.Write((short)16);
        writer.Write("data"u8); writer.Write(bytes);
        for (var i = 0; i < Left.Length; i++)
        {
            if (wide) { writer.Write(Level(Left[i])); writer.Write(Level(Right[i])); }
            else writer.Write(Level((Left[i] + Right[i]) / 2));
        }
        return memory.ToArray();

        short Level(float value) => (short)(value / most * peak * short.MaxValue);
    }
}
