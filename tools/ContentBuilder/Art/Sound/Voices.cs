using System.Collections.Concurrent;

namespace Vandor.ContentBuilder;

/// <summary>Synthesizes single notes and noises on one channel: strings, winds, drums and air.</summary>
static class Voices
{
    const int Rate = Mix.Rate;

    public static float[] Silence(double seconds) => new float[(int)(seconds * Rate)];

    /// <summary>Adds one resonance of a struck object. It fades to a thousandth within <paramref name="fall"/> seconds.</summary>
    public static void Ring(float[] into, double pitch, double loud, double fall, double at = 0)
    {
        if (pitch > Rate * 0.45)
            return;
        var (turn, keep) = (Math.Tau * pitch / Rate, Math.Pow(0.001, 1 / (fall * Rate)));
        var (first, second) = (2 * keep * Math.Cos(turn), -keep * keep);
        var (before, now, from) = (0.0, loud * Math.Sin(turn), (int)(at * Rate) + 1);
        for (var i = from; i < Math.Min(into.Length, from + fall * 1.2 * Rate); i++)
        {
            into[i] += (float)now;
            (before, now) = (now, first * now + second * before);
        }
    }

    // Fades the end out, or it would click.
    static void Ease(float[] sound)
    {
        for (var i = 0; i < Math.Min(256, sound.Length); i++)
            sound[^(i + 1)] *= i / 256f;
    }

    /// <summary>A plucked string: where it is plucked, how dull it sounds, how long it rings, how stiff it is, and how loud the finger
    /// is.</summary>
    public sealed record String(double At, double Dull, double Long, double Stiff, double Finger, int Courses = 1);

    public static float[] Pluck(String kind, double pitch, double firm, Dice dice)
    {
        var fall = kind.Long * Math.Pow(220 / pitch, 0.5);
        var sound = Silence(Math.Min(5, fall * 1.1) + 0.05);
        for (var course = 0; course < kind.Courses; course++)
        for (var n = 1; n <= 28; n++)
        {
            var share = Math.Sin(Math.PI * n * kind.At) / Math.Pow(n, kind.Dull - 0.3 * firm) / kind.Courses;
            Ring(
                sound,
                pitch * n * Math.Sqrt(1 + kind.Stiff * n * n) * (1 + course * 0.0007),
                share,
                fall / (1 + 0.16 * (n - 1) + 0.012 * (n - 1) * (n - 1))
            );
        }
        Hiss(sound, 0, 0.025, 900 + pitch, 500, kind.Finger * (0.3 + 0.7 * firm), 0.001, 5, 0.8, dice);
        Ease(sound);
        return sound;
    }

    /// <summary>Metal bars and bells, whose partials are inharmonic.</summary>
    public static float[] Chime(double pitch, double fall, double firm)
    {
        var sound = Silence(Math.Min(5, fall * 1.1));
        foreach (
            var (ratio, share, part) in (ReadOnlySpan<(double, double, double)>)
                [(1, 0.8, 1), (2.003, 0.14, 0.7), (2.756, 0.2, 0.36), (5.404, 0.07, 0.15), (8.93, 0.03, 0.07)]
        )
            Ring(sound, pitch * ratio, share * (ratio > 2.5 ? 0.5 + firm : 1), fall * part);
        Ease(sound);
        return sound;
    }

    /// <summary>Adds a tone that slides from one pitch to another while it fades.</summary>
    public static void Tone(
        float[] into,
        double at,
        double length,
        double from,
        double to,
        double loud,
        double attack,
        double fall,
        double wobble = 0
    )
    {
        var (first, count, phase) = ((int)(at * Rate), (int)(length * Rate), 0.0);
        for (var i = 0; i < Math.Min(count, into.Length - first); i++)
        {
            var time = i / (double)count;
            phase += from * Math.Pow(to / from, time) * (1 + wobble * Math.Sin(i * 0.0011)) / Rate;
            into[first + i] += (float)(
                (Math.Sin(Math.Tau * phase) + 0.16 * Math.Sin(Math.Tau * phase * 2)) * loud * Shape(i, count, attack, fall)
            );
        }
    }

    /// <summary>Adds noise through a sliding filter, for air, cloth and rubble.</summary>
    public static void Hiss(
        float[] into,
        double at,
        double length,
        double from,
        double to,
        double loud,
        double attack,
        double fall,
        double narrow,
        Dice dice
    )
    {
        var (first, count) = ((int)(at * Rate), (int)(length * Rate));
        var (low, band, cut, level, broad) = (0f, 0f, 0f, 0f, (float)narrow);
        for (var i = 0; i < Math.Min(count, into.Length - first); i++)
        {
            if (i % 32 == 0)
            {
                var middle = Math.Min(0.22, from * Math.Pow(to / from, i / (double)count) / Rate);
                // High and broad filters let more noise through, so the level is adjusted to make all equally loud.
                (cut, level) = ((float)(2 * Math.Sin(Math.PI * middle)), (float)(loud * 0.34 * Math.Sqrt(narrow / middle)));
            }
            var high = dice.Noise() - low - broad * band;
            band += cut * high;
            low += cut * band;
            into[first + i] += band * level * (float)Shape(i, count, attack, fall);
        }
    }

    // The envelope: rises within the attack's seconds, then falls by "fall" powers of e. The last moments fade out.
    static double Shape(int i, int count, double attack, double fall)
    {
        var rise = attack <= 0 ? 1 : Math.Min(1, i / (attack * Rate));
        return rise * (2 - rise) * Math.Exp(-fall * i / count) * Math.Min(1, (count - i) / Math.Min(count * 0.25, 400.0));
    }

    /// <summary>A drum: its pitch drops as the hit fades.</summary>
    public static float[] Drum(double pitch, double fall, double firm, double slap, Dice dice)
    {
        var sound = Silence(fall * 1.3);
        Tone(sound, 0, fall * 1.2, pitch * (1.25 + 0.35 * firm), pitch, 0.05, 0.001, 5);
        Tone(sound, 0, fall * 1.25, pitch * 1.06, pitch, 0.9, 0.003, 6);
        foreach (var (ratio, share) in (ReadOnlySpan<(double, double)>)[(1.59, 0.3), (2.14, 0.2), (2.65, 0.12), (3.16, 0.08)])
            Ring(sound, pitch * ratio, share * (0.4 + 0.8 * firm), fall * 0.45 / ratio);
        Hiss(sound, 0, 0.05, 700 + 1700 * slap, 300, slap * (0.3 + firm), 0.001, 5, 0.9, dice);
        return sound;
    }

    // ---- Winds and bowed strings

    /// <summary>A voice that can slur from note to note: how fast a note starts, the depth of its vibrato, its share of breath noise, and
    /// the loudness of each overtone by number, pitch and strength.</summary>
    public sealed record Throat(double Attack, double Tremble, double Air, Func<int, double, double, double> Share);

    public readonly record struct Note(double At, double Long, double Pitch, double Firm);

    /// <summary>One slurred phrase: the pitch glides between notes, and each note begins with a small dip in loudness.</summary>
    public static float[] Sing(Throat kind, IReadOnlyList<Note> notes, Dice dice, double tune = 1)
    {
        const int Step = 32;
        var (begin, breathes) = (notes[0].At, kind.Air > 0);
        var sound = Silence(notes[^1].At + notes[^1].Long - begin + kind.Attack + 0.25);
        var tables = notes.Select(note => (Soft: Table(kind, note.Pitch, 0.15), Firm: Table(kind, note.Pitch, 1))).ToArray();
        var (phase, pitch, level, tremble, air, airLow, n) = (
            (uint)dice.Whole(0, int.MaxValue),
            Math.Log2(notes[0].Pitch) - 0.012,
            0.0,
            dice.In(0, 1),
            0f,
            0f,
            0
        );
        var (speed, drift, loud) = (dice.In(4.9, 5.6), 0.0, 0f);
        for (var i = 0; i < sound.Length; i += Step)
        {
            var time = begin + i / (double)Rate;
            while (n + 1 < notes.Count && time >= notes[n + 1].At)
                n++;
            var (note, into) = (notes[n], time - notes[n].At);
            var over = n == notes.Count - 1 && into > note.Long;
            // Long notes swell and fade again.
            var bloom = 0.86 + 0.14 * Math.Sin(Math.PI * Math.Clamp(into / Math.Max(note.Long, 0.5), 0, 1));
            var aim = over ? 0 : note.Firm * bloom * (n > 0 && into < 0.035 ? 0.6 : 1);
            level += (aim - level) * (1 - Math.Exp(-Step / (Rate * (over ? 0.07 : kind.Attack * 0.45))));
            pitch += (Math.Log2(note.Pitch) - pitch) * (1 - Math.Exp(-Step / (Rate * 0.014)));
            drift += dice.In(-0.5, 0.5) * 0.00012 - drift * 0.004;
            tremble += speed * Step / Rate;
            var depth = kind.Tremble * Math.Clamp((into - 0.16) * 2.4, 0, 1);
            // The phase uses the whole range of the number for one wave: it wraps around by itself, and its upper bits are the index into
            // the table.
            var turn = (uint)(Math.Pow(2, 32 + pitch + depth * Math.Sin(Math.Tau * tremble) + drift) * tune / Rate);
            var (before, bright) = (loud, (float)Math.Clamp(level, 0, 1));
            loud = (float)(level * (1 + depth * 6 * Math.Sin(Math.Tau * tremble + 0.6)));
            var (soft, firm) = tables[n];
            for (var k = 0; k < Step && i + k < sound.Length; k++)
            {
                phase += turn;
                var (cell, part) = ((int)(phase >> 22), (phase & 0x3fffff) * (1f / 0x400000));
                var dark = soft[cell] + (soft[cell + 1] - soft[cell]) * part;
                var clear = firm[cell] + (firm[cell + 1] - firm[cell]) * part;
                if (breathes)
                {
                    air += (dice.Noise() * 0.5f - air) * 0.45f;
                    airLow += (air - airLow) * 0.08f;
                }
                sound[i + k] = (dark + (clear - dark) * bright + (air - airLow) * (float)kind.Air) * (before + (loud - before) * k / Step);
            }
        }
        Ease(sound);
        return sound;
    }

    static readonly ConcurrentDictionary<(Throat, double, double), float[]> Tables = [];

    // One wave of a voice, without the overtones that are too high for the sample rate.
    static float[] Table(Throat kind, double pitch, double firm) =>
        Tables.GetOrAdd(
            (kind, pitch, firm),
            static key =>
            {
                var (kind, pitch, firm) = key;
                var table = new float[1025];
                var power = 0.0;
                for (var n = 1; n <= 48 && n * pitch < Rate * 0.42; n++)
                {
                    var share = kind.Share(n, n * pitch, firm);
                    if (share < 0.0008)
                        continue;
                    power += share * share;
                    // Different phases keep the overtones from adding up to one high peak.
                    var (turn, phase) = (Math.Tau * n / 1024, n * n * 0.71);
                    for (var i = 0; i < 1025; i++)
                        table[i] += (float)(share * Math.Sin(turn * i + phase));
                }
                var scale = (float)(1 / Math.Sqrt(power + 1e-9));
                for (var i = 0; i < 1025; i++)
                    table[i] *= scale;
                return table;
            }
        );

    static double Hump(double pitch, double middle, double width) => Math.Exp(-Math.Pow(Math.Log2(pitch / middle) / width, 2));

    public static readonly Throat Flute =
            new(
                0.07,
                0.0045,
                0.16,
                (n, pitch, firm) =>
                    n switch
                    {
                        1 => 1,
                        2 => 0.1 + 0.28 * firm,
                        3 => 0.05 + 0.16 * firm,
                        4 => 0.015 + 0.06 * firm,
                        5 => 0.03 * firm,
                        _ => 0,
                    }
            ),
        Fiddle =
            new(
                0.06,
                0.0055,
                0.05,
                (n, pitch, firm) =>
                    Math.Pow(n, -1.05)
                    * Math.Exp(-pitch / (2300 + 3200 * firm))
                    * (
                        0.45
                        + Hump(pitch, 290, 0.3)
                        + 0.9 * Hump(pitch, 520, 0.35)
                        + 0.6 * Hump(pitch, 1100, 0.4)
                        + 0.5 * Hump(pitch, 2500, 0.35)
                    )
            ),
        Cello =
            new(
                0.09,
                0.005,
                0.04,
                (n, pitch, firm) =>
                    Math.Pow(n, -1.1)
                    * Math.Exp(-pitch / (1300 + 2400 * firm))
                    * (0.5 + Hump(pitch, 190, 0.4) + 0.8 * Hump(pitch, 400, 0.4) + 0.5 * Hump(pitch, 900, 0.4))
            ),
        Horn = new(0.08, 0.0018, 0.02, (n, pitch, firm) => Math.Exp(-(n - 1) * (0.85 - 0.5 * firm)) * (0.5 + Hump(pitch, 480, 0.8))),
        Strings =
            new(
                0.38,
                0.004,
                0,
                (n, pitch, firm) =>
                    Math.Pow(n, -1.15)
                    * Math.Exp(-pitch / (1700 + 2900 * firm))
                    * (0.6 + Hump(pitch, 480, 0.5) + 0.4 * Hump(pitch, 1000, 0.5))
            ),
        Choir =
            new(
                0.42,
                0.005,
                0.06,
                (n, pitch, firm) =>
                    Math.Pow(n, -0.9) * (0.03 + Hump(pitch, 480, 0.5) + 0.6 * Hump(pitch, 900, 0.3) + 0.3 * firm * Hump(pitch, 2700, 0.3))
            ),
        Bow =
            new(
                0.03,
                0.001,
                0.1,
                (n, pitch, firm) =>
                    Math.Pow(n, -1.0)
                    * Math.Exp(-pitch / (1100 + 2600 * firm))
                    * (0.5 + Hump(pitch, 210, 0.5) + 0.7 * Hump(pitch, 500, 0.5))
            );

    // ---- Beasts

    /// <summary>Adds a growl: vocal folds that beat unevenly, in a mouth that opens. A larger <paramref name="size"/> (in metres) sounds
    /// lower.</summary>
    public static void Growl(
        float[] into,
        double at,
        double length,
        double from,
        double to,
        double loud,
        double attack,
        double fall,
        double rough,
        double size,
        Dice dice
    )
    {
        var (first, count) = ((int)(at * Rate), (int)(length * Rate));
        var (phase, pulse, beat, jitter) = (0.0, 0f, 1f, 0.0);
        Span<float> low = stackalloc float[3],
            band = stackalloc float[3];
        Span<float> cut = stackalloc float[3];
        for (var i = 0; i < Math.Min(count, into.Length - first); i++)
        {
            var time = i / (double)count;
            if (i % 32 == 0)
            {
                // The mouth opens and closes again.
                var open = Math.Sin(Math.PI * Math.Min(1, time * 1.1));
                Span<double> mouth = [(300 + 420 * open) / size, (900 + 500 * open) / size, 2500 / Math.Sqrt(size)];
                for (var f = 0; f < 3; f++)
                    cut[f] = (float)(2 * Math.Sin(Math.PI * Math.Min(0.2, mouth[f] / Rate)));
            }
            phase += from * Math.Pow(to / from, time) * (1 + jitter) / Rate;
            if (phase >= 1)
            {
                phase -= 1;
                (jitter, beat) = (dice.In(-0.5, 0.5) * rough * 0.5, 1 - (float)rough * (float)dice.In(0, 1));
            }
            // Vocal folds open slowly and close abruptly.
            var air = dice.Noise() * 0.5f * (0.25f + 0.9f * (float)rough);
            pulse = phase < 0.62 ? (float)(phase * phase * (0.62 - phase) * 17) * (beat + air) : air * 0.12f;
            var sum = 0f;
            for (var f = 0; f < 3; f++)
            {
                var high = pulse - low[f] - 0.28f * band[f];
                band[f] += cut[f] * high;
                low[f] += cut[f] * band[f];
                sum +=
                    band[f]
                    * (
                        f == 0 ? 0.6f
                        : f == 1 ? 0.35f
                        : 0.14f
                    );
            }
            into[first + i] += (float)(sum * loud * Shape(i, count, attack, fall));
        }
    }
}
