/*
 * Adds a place's background sounds to a mix by synthesizing them from tones, noise and chimes.
 * Fill goes through the requested kinds and, for each, either lays down a continuous bed of
 * filtered noise with Breeze, scatters short sounds over the mix's length with its local function
 * Now, or does both. Bird does the scattering for one bird at a time. Everything draws from the
 * one Dice passed in, so an added, removed or reordered draw changes the sounds that come after
 * it.
 */
namespace Vandor.ContentBuilder;

/// <summary>Background sounds of a place: wind, water, animals and people, each as loud as the music's "air" line says.</summary>
static class Air
{
    /// <summary>
    /// Each value in kinds is a loudness factor that scales the fixed level of its kind. An empty
    /// dictionary adds nothing, and an unknown name throws, by which time the kinds before it are
    /// already in the mix.
    /// </summary>
    public static void Fill(Mix mix, IReadOnlyDictionary<string, double> kinds, Dice dice)
    {
        // Calls what at random times: first somewhere within one interval, then after gaps of 0.5
        // to 1.5 intervals, which average out at every. With 2.6 the gaps run from 1.3 to 3.9
        // seconds. Only the start is checked against mix.Seconds, so a group of calls begun near
        // the end can run past it. Callbacks may advance their own at, because it is a copy and
        // leaves this schedule alone.
        void Now(double every, Action<double> what)
        {
            for (var at = dice.In(0, every); at < mix.Seconds; at += every * dice.In(0.5, 1.5))
                what(at);
        }

        foreach (var (kind, loud) in kinds)
        {
            var share = (float)loud;
            switch (kind)
            {
                case "wind":
                    Breeze(mix, 0.16f * share, 260, 520, 0.5, dice);
                    break;
                case "brook":
                    Breeze(mix, 0.05f * share, 700, 1100, 0.9, dice);
                    // Bubbles come about 22 times a second, so a stock of 60 is made once and
                    // reused at random; loudness and side are drawn anew each time to hide the
                    // repetition.
                    var bubbles = Enumerable
                        .Range(0, 60)
                        .Select(_ =>
                        {
                            var (sound, pitch) = (Voices.Silence(0.06), dice.In(420, 1500));
                            Voices.Tone(sound, 0, dice.In(0.02, 0.055), pitch, pitch * dice.In(1.1, 1.5), 1, 0.004, 3);
                            return sound;
                        })
                        .ToArray();
                    Now(
                        0.045,
                        at =>
                            mix.Add(
                                at,
                                bubbles[dice.Whole(0, bubbles.Length)],
                                share * (float)dice.In(0.004, 0.022),
                                (float)dice.In(-0.8, 0.8),
                                0.2f
                            )
                    );
                    break;
                case "fire":
                    Breeze(mix, 0.05f * share, 120, 190, 0.8, dice);
                    Now(
                        0.13,
                        at =>
                        {
                            var sound = Voices.Silence(0.03);
                            Voices.Hiss(sound, 0, dice.In(0.004, 0.02), dice.In(900, 3600), 700, 1, 0.0005, 5, 0.6, dice);
                            // The fifth power keeps most crackles quiet and lets a few snap: a
                            // draw of 0.5 gives 0.025, while a draw of 1 gives 0.18.
                            mix.Add(at, sound, share * (float)(0.02 + 0.16 * Math.Pow(dice.In(0, 1), 5)), (float)dice.In(-0.3, 0.3), 0.1f);
                        }
                    );
                    break;
                case "birds":
                    for (var bird = 0; bird < 5; bird++)
                        Bird(bird, (float)dice.In(-0.9, 0.9), (float)dice.In(0.5, 1.3));
                    break;
                case "crickets":
                    for (var one = 0; one < 3; one++)
                    {
                        // Each cricket keeps one chirp, pitch and side throughout. The last of the
                        // three beats ends at 0.086 seconds, within the buffer of 0.12.
                        var (chirp, pitch, side) = (Voices.Silence(0.12), dice.In(3900, 4500), (float)dice.In(-0.9, 0.9));
                        for (var beat = 0; beat < 3; beat++)
                            Voices.Tone(chirp, beat * 0.031, 0.024, pitch, pitch * 0.99, 1, 0.006, 1);
                        // The intervals of 0.62, 0.79 and 0.96 seconds differ so that the crickets
                        // don't fall into step.
                        Now(0.62 + one * 0.17, at => mix.Add(at, chirp, share * 0.011f, side, 0.25f));
                    }
                    break;
                case "owl":
                    Now(
                        17,
                        at =>
                        {
                            var hoot = Voices.Silence(2.2);
                            foreach (var (when, length) in (ReadOnlySpan<(double, double)>)[(0, 0.42), (0.85, 0.16), (1.08, 0.75)])
                                Voices.Tone(hoot, when, length, 395, 372, 1, 0.07, 1, 0.008);
                            mix.Add(at, hoot, share * 0.03f, (float)dice.In(-0.8, 0.8), 1.1f);
                        }
                    );
                    break;
                case "drips":
                    Now(
                        2.6,
                        at =>
                        {
                            var (drop, pitch) = (Voices.Silence(0.12), dice.In(700, 1500));
                            Voices.Tone(drop, 0, 0.09, pitch, pitch * 1.5, 1, 0.002, 4);
                            mix.Add(at, drop, share * 0.03f, (float)dice.In(-0.8, 0.8), 1.3f);
                        }
                    );
                    break;
                case "crows":
                    Now(
                        13,
                        at =>
                        {
                            // Side and loudness are drawn once per group, so that its calls seem
                            // to come from the same crow.
                            var (side, far) = ((float)dice.In(-0.9, 0.9), (float)dice.In(0.02, 0.045));
                            for (var call = dice.Whole(2, 5); call > 0; call--, at += dice.In(0.38, 0.5))
                            {
                                var caw = Voices.Silence(0.4);
                                Voices.Growl(caw, 0, 0.3, dice.In(420, 470), 360, 1, 0.03, 1.5, 0.5, 0.32, dice);
                                mix.Add(at, caw, share * far * 4, side, 0.9f);
                            }
                        }
                    );
                    break;
                case "anvil":
                    Now(
                        15,
                        at =>
                        {
                            for (var blow = dice.Whole(3, 6); blow > 0; blow--, at += dice.In(0.56, 0.6))
                            {
                                mix.Add(at, Voices.Chime(1870, 0.7, 1), share * 0.012f, 0.6f, 1);
                                // The hammer's rebound: 0.17 seconds after the blow and a third as
                                // loud, well before the next blow at 0.56 seconds or later.
                                mix.Add(at + 0.17, Voices.Chime(1870, 0.4, 0.5), share * 0.004f, 0.6f, 1);
                            }
                        }
                    );
                    break;
                case "market":
                    // Distant people, whose words can't be understood.
                    for (var one = 0; one < 6; one++)
                    {
                        // Pitch, size and side stay with a speaker for the whole mix; only the
                        // words vary around them.
                        var (pitch, size, side) = (dice.In(95, 210), dice.In(0.8, 1.2), (float)dice.In(-0.8, 0.8));
                        Now(
                            4.5,
                            at =>
                            {
                                for (var word = dice.Whole(3, 9); word > 0; word--)
                                {
                                    var (length, said) = (dice.In(0.1, 0.24), Voices.Silence(0.3));
                                    Voices.Growl(
                                        said,
                                        0,
                                        length,
                                        pitch * dice.In(0.9, 1.25),
                                        pitch * dice.In(0.8, 1.05),
                                        1,
                                        0.03,
                                        1,
                                        0.08,
                                        size,
                                        dice
                                    );
                                    mix.Add(at, said, share * 0.03f, side, 1.2f);
                                    // The next word starts after this one has ended plus a short
                                    // pause, so a speaker never talks over himself, though
                                    // different speakers overlap.
                                    at += length + dice.In(0.01, 0.12);
                                }
                            }
                        );
                    }
                    break;
                default:
                    throw new FormatException($"there is no background sound '{kind}'");
            }
        }

        // Only the "birds" case calls this, so the lookup of that key below can't fail. Higher
        // numbers sing less often, every 9 to 19 seconds on average. The buffer of 2.6 seconds
        // must hold the longest song, which ends at 1.96.
        void Bird(int bird, float side, float far) =>
            Now(
                9 + bird * 2.5,
                at =>
                {
                    var (song, loud) = (Voices.Silence(2.6), (float)(kinds["birds"] * 0.02));
                    if (bird == 0)
                    {
                        // A blackbird's song.
                        for (var when = 0.0; when < 1.5; when += dice.In(0.16, 0.34))
                        {
                            var pitch = dice.In(1700, 2700);
                            Voices.Tone(song, when, dice.In(0.1, 0.26), pitch, pitch * dice.In(0.82, 1.2), 0.9, 0.02, 1.5, 0.01);
                        }
                    }
                    else if (bird == 1)
                        for (var n = 0; n < 4; n++)
                        {
                            Voices.Tone(song, n * 0.31, 0.1, 4300, 4150, 0.5, 0.01, 1);
                            Voices.Tone(song, n * 0.31 + 0.14, 0.12, 3250, 3200, 0.5, 0.01, 1);
                        }
                    else if (bird == 2)
                        for (var n = 0; n < 13; n++)
                            Voices.Tone(song, n * (0.075 + n * 0.003), 0.06, 4900 - n * 130, 4100 - n * 120, 0.45, 0.008, 1);
                    else if (bird == 3)
                        foreach (
                            var (when, length, pitch) in (ReadOnlySpan<(double, double, double)>)
                                [(0, 0.3, 470), (0.42, 0.6, 520), (1.2, 0.34, 470), (1.66, 0.3, 465)]
                        )
                            Voices.Tone(song, when, length, pitch, pitch * 0.97, 1.1, 0.06, 1);
                    else
                        for (var n = 0; n < 3; n++)
                            Voices.Tone(song, n * 0.19, 0.14, 2900, 3900, 0.5, 0.02, 2);
                    mix.Add(at, song, loud, side, far);
                }
            );
    }

    /// <summary>Wind: noise that swells and fades, different on both sides. Its end leads into its beginning.</summary>
    static void Breeze(Mix mix, float loud, double from, double to, double narrow, Dice dice)
    {
        const int Seam = Mix.Rate;
        foreach (var side in (ReadOnlySpan<float>)[-0.75f, 0.75f])
        {
            // The extra second is the tail that overlaps the beginning; it also gives the fades
            // below enough samples.
            var sound = Voices.Silence(mix.Seconds + 1);
            // A random shift for each side keeps the gusts on the left and right from coming
            // together.
            var (low, band, cut, level, shift) = (0f, 0f, 0f, 0f, dice.In(0, 1) * 9);
            for (var i = 0; i < sound.Length; i++)
            {
                // Gusts change slowly, so the sines are worked out only once per 64 samples.
                if (i % 64 == 0)
                {
                    var time = i / (double)Mix.Rate;
                    // The two swings add up to 0.5, which keeps gust between 0 and 1. Wind from
                    // 260 to 520 thus has its cutoff at 390 and its level at 0.675 when gust is
                    // 0.5.
                    var gust = 0.5 + 0.28 * Math.Sin(time * 0.37 + shift) + 0.22 * Math.Sin(time * 0.83 + shift * 2);
                    (cut, level) = ((float)(Math.Tau * (from + (to - from) * gust) / Mix.Rate), (float)(0.35 + 0.65 * gust));
                }
                // A resonant low-pass filter whose state is low and band. A smaller narrow damps
                // band less and makes the noise more like a tone. The order matters: band takes
                // the new high, and low takes the new band.
                var high = dice.Noise() - low - (float)narrow * band;
                band += cut * high;
                low += cut * band;
                sound[i] = low * level;
            }
            for (var i = 0; i < Seam; i++)
            {
                // Unrelated noises add by power, hence the roots: a quarter into the overlap the
                // factors are about 0.5 and 0.87, whose squares add up to 1, so the loudness
                // doesn't dip at the seam.
                sound[i] *= MathF.Sqrt(i / (float)Seam);
                sound[^(i + 1)] *= MathF.Sqrt(i / (float)Seam);
            }
            mix.Add(0, sound, loud, side);
        }
    }
}
