/*
 * Encodes 16-bit samples as small corrections to a prediction. Pack writes the header and the
 * frames, and has Slice encode each channel in short runs. Slice tries several scales on copies of
 * the channel's Guess and hands back the best copy, with which the next slice of that channel
 * continues. The Guess learns only from values that a decoder can rebuild, so that both predict
 * the same.
 */
using System.Buffers.Binary;

namespace Vandor.ContentBuilder;

/// <summary>Packs sound into the "Quite OK Audio" format: a fifth of the size, and fast to decode.</summary>
static class Qoa
{
    /// <summary>
    /// A slice fills 8 bytes: 4 bits for its scale and 20 codes of 3 bits.
    /// </summary>
    const int SliceLength = 20,
        FrameLength = 256 * SliceLength;

    static readonly int[] Scales = [.. Enumerable.Range(1, 16).Select(s => (int)Math.Round(Math.Pow(s, 2.75)))];
    static readonly double[] Steps = [0.75, -0.75, 2.5, -2.5, 4.5, -4.5, 7, -7];

    // The value of each code at each scale, rounded away from zero.
    static readonly int[][] Values =
    [
        .. Scales.Select(scale => Steps.Select(step => (int)Math.Round(scale * step, MidpointRounding.AwayFromZero)).ToArray()),
    ];

    // The nearest code for each eighth of a scale, from -8 to 8 scales.
    static readonly byte[] Nearest =
    [
        .. Enumerable.Range(-64, 129).Select(place => (byte)Enumerable.Range(0, 8).MinBy(code => Math.Abs(Steps[code] - place / 8.0))),
    ];

    /// <summary>Predicts the next sample from the last four, and adapts to its errors.</summary>
    struct Guess
    {
        /// <summary>
        /// The last four samples, oldest first, and their weights, in which 1 &lt;&lt; 13 stands
        /// for 1.
        /// </summary>
        public int H0,
            H1,
            H2,
            H3,
            W0,
            W1,
            W2,
            W3;

        public readonly int Next => (H0 * W0 + H1 * W1 + H2 * W2 + H3 * W3) >> 13;

        public void Learn(int sample, int error)
        {
            // An error of 40 moves each weight by 2, up or down by the sign of its sample, which
            // pulls the prediction towards the real value.
            var delta = error >> 4;
            W0 += H0 < 0 ? -delta : delta;
            W1 += H1 < 0 ? -delta : delta;
            W2 += H2 < 0 ? -delta : delta;
            W3 += H3 < 0 ? -delta : delta;
            (H0, H1, H2, H3) = (H1, H2, H3, sample);
        }
    }

    public static byte[] Pack(int rate, params short[][] channels)
    {
        var length = channels[0].Length;
        using var memory = new MemoryStream();
        void Write(ulong value, int bytes)
        {
            Span<byte> all = stackalloc byte[8];
            BinaryPrimitives.WriteUInt64BigEndian(all, value);
            memory.Write(all[(8 - bytes)..]);
        }
        Write(0x716f6166, 4);
        Write((ulong)length, 4);
        var guesses = new Guess[channels.Length];
        // These weights continue a straight line: after 100 and 110, the guess is 2 * 110 - 100 =
        // 120.
        for (var c = 0; c < guesses.Length; c++)
            guesses[c] = new Guess { W2 = -(1 << 13), W3 = 1 << 14 };
        var scales = new int[channels.Length];
        for (var from = 0; from < length; from += FrameLength)
        {
            var count = Math.Min(FrameLength, length - from);
            Write((ulong)channels.Length, 1);
            Write((ulong)rate, 3);
            Write((ulong)count, 2);
            // A full stereo frame has 8 + 2 * (16 + 256 * 8) = 4136 bytes.
            Write((ulong)(8 + channels.Length * (16 + (count + SliceLength - 1) / SliceLength * 8)), 2);
            foreach (var guess in guesses)
            {
                foreach (var part in (int[])[guess.H0, guess.H1, guess.H2, guess.H3])
                    Write((ushort)part, 2);
                foreach (var part in (int[])[guess.W0, guess.W1, guess.W2, guess.W3])
                    Write((ushort)part, 2);
            }
            for (var at = from; at < from + count; at += SliceLength)
            for (var c = 0; c < channels.Length; c++)
                Write(Slice(channels[c].AsSpan(at, Math.Min(SliceLength, from + count - at)), ref guesses[c], ref scales[c]), 8);
        }
        return memory.ToArray();
    }

    // Packs a slice with the scale that gives the smallest error. Scales near the last one are tried first, the others only if those fit
    // badly.
    static ulong Slice(ReadOnlySpan<short> samples, ref Guess guess, ref int scale)
    {
        var (least, best, bestGuess, bestScale) = (long.MaxValue, 0ul, guess, scale);
        for (var tried = 0; tried < 16; tried++)
        {
            // The seven tries so far were the last scale and three to either side, wrapping around
            // at 16. They suffice if the mean squared error is below the square of the best scale.
            if (tried == 7 && least < samples.Length * (long)Scales[bestScale] * Scales[bestScale])
                break;
            var s = (scale + (tried % 2 == 0 ? -tried / 2 : (tried + 1) / 2)) & 15;
            var (now, wrong, slice) = (guess, 0L, (ulong)s);
            var (values, eighths) = (Values[s], 8f / Scales[s]);
            foreach (var sample in samples)
            {
                var next = now.Next;
                // At scale 7, a difference of 20 is 23 eighths. The nearest step is 2.5, so code 2
                // adds 18 and leaves an error of 2.
                var code = Nearest[(int)Math.Clamp(MathF.Round((sample - next) * eighths), -64, 64) + 64];
                var heard = Math.Clamp(next + values[code], short.MinValue, short.MaxValue);
                long error = sample - heard;
                wrong += error * error;
                // The slice stays incomplete, but the error can only grow, so it won't be chosen.
                if (wrong >= least)
                    break;
                now.Learn(heard, values[code]);
                slice = slice << 3 | code;
            }
            // Weights that grow too large would overflow later.
            var weights = ((long)now.W0 * now.W0 + (long)now.W1 * now.W1 + (long)now.W2 * now.W2 + (long)now.W3 * now.W3 >> 18) - 0x8ff;
            // The starting weights give 1280 - 2303, far from any penalty.
            if (weights > 0)
                wrong += weights * weights;
            if (wrong < least)
                (least, best, bestGuess, bestScale) = (wrong, slice, now, s);
        }
        (guess, scale) = (bestGuess, bestScale);
        // Moves a short last slice up, so that its scale is still in the top bits: 5 samples need
        // a shift of 45.
        return best << (SliceLength - samples.Length) * 3;
    }
}
