/*
 * Reads the header once in the constructor, then decodes on demand: Read copies from _frame and
 * calls Unpack whenever that buffer is used up. Each frame carries its own predictor state, so it
 * can be decoded without those before it, and moving to another place only sets a frame index.
 * Counts and positions are in samples per channel, while the buffers interleave the channels.
 */
using System.Buffers.Binary;

namespace Vandor.Engine;

/// <summary>Decoder for audio files in the "Quite OK Audio" format. It decodes a few thousand samples at a time.</summary>
public sealed class QoaReader
{
    const int SliceLength = 20,
        FrameLength = 256 * SliceLength;

    /// <summary>
    /// One row for each scale factor, one column for each 3-bit code. Scale 2 gives 2^2.75 = 6.73,
    /// rounded to 7, so its row is 5, -5, 18, -18, 32, -32, 49, -49. Rounding ties to even would
    /// turn the 2.5 of scale 1 into 2 instead of 3.
    /// </summary>
    static readonly int[][] Values =
    [
        .. Enumerable
            .Range(1, 16)
            .Select(scale =>
                (int[])
                    [
                        .. ((double[])[0.75, -0.75, 2.5, -2.5, 4.5, -4.5, 7, -7]).Select(step =>
                            (int)Math.Round(Math.Round(Math.Pow(scale, 2.75)) * step, MidpointRounding.AwayFromZero)
                        ),
                    ]
            ),
    ];

    readonly byte[] _file;
    readonly short[] _frame;
    /// <summary>
    /// _next is the frame to unpack next, so _frame holds frame _next - 1, of whose _held samples
    /// _taken were handed out.
    /// </summary>
    int _next,
        _taken,
        _held;

    public QoaReader(byte[] file)
    {
        // The limit of 8 channels also bounds the stack buffers in Unpack.
        if (!Is(file) || file.Length < 16 || file[8] is 0 or > 8)
            throw new InvalidDataException("not a QOA file");
        (_file, Length, Channels, Rate) = (
            file,
            BinaryPrimitives.ReadInt32BigEndian(file.AsSpan(4)),
            file[8],
            file[9] << 16 | file[10] << 8 | file[11]
        );
        _frame = new short[FrameLength * Channels];
    }

    public static bool Is(ReadOnlySpan<byte> file) => file.StartsWith("qoaf"u8);

    public int Rate { get; }
    public int Channels { get; }

    /// <summary>Number of samples in each channel.</summary>
    public int Length { get; }

    /// <summary>Position in samples. Setting it is accurate to about a twentieth of a second.</summary>
    public int Place
    {
        get => _held == 0 ? _next * FrameLength : (_next - 1) * FrameLength + _taken;
        // Rounds down to the start of a frame: 12000 selects frame 2, and Place then returns
        // 10240.
        set => (_next, _taken, _held) = (Math.Clamp(value, 0, Math.Max(0, Length - 1)) / FrameLength, 0, 0);
    }

    /// <summary>Fills the buffer with interleaved samples, starting over at the end if <paramref name="circle"/> is set. Returns the number
    /// of samples per channel.</summary>
    public int Read(Span<short> samples, bool circle)
    {
        var done = 0;
        while (done < samples.Length / Channels)
        {
            if (_taken == _held && !Unpack())
            {
                // If even the first frame can't be unpacked, starting over would loop forever.
                if (!circle || _next == 0)
                    break;
                Place = 0;
                continue;
            }
            var count = Math.Min(_held - _taken, samples.Length / Channels - done);
            _frame.AsSpan(_taken * Channels, count * Channels).CopyTo(samples[(done * Channels)..]);
            (_taken, done) = (_taken + count, done + count);
        }
        return done;
    }

    bool Unpack()
    {
        var at = 8 + _next * (8 + Channels * (16 + FrameLength / SliceLength * 8));
        var count = Math.Min(FrameLength, Length - _next * FrameLength);
        // The last frame may be short, with its slices rounded up; a truncated frame counts as the
        // end.
        if (count <= 0 || at + 8 + Channels * (16 + (count + SliceLength - 1) / SliceLength * 8) > _file.Length)
            return false;
        at += 8;
        Span<int> past = stackalloc int[Channels * 4],
            weights = stackalloc int[Channels * 4];
        for (var c = 0; c < Channels; c++)
            foreach (var state in (ReadOnlySpan<bool>)[true, false])
                for (var n = 0; n < 4; n++, at += 2)
                    (state ? past : weights)[c * 4 + n] = BinaryPrimitives.ReadInt16BigEndian(_file.AsSpan(at));
        for (var from = 0; from < count; from += SliceLength)
        for (var c = 0; c < Channels; c++, at += 8)
        {
            // The top 4 bits choose the row; twenty 3-bit codes follow, shifted by 57 down to 0.
            var slice = BinaryPrimitives.ReadUInt64BigEndian(_file.AsSpan(at));
            var values = Values[slice >> 60];
            Span<int> before = past.Slice(c * 4, 4),
                guess = weights.Slice(c * 4, 4);
            for (var i = 0; i < Math.Min(SliceLength, count - from); i++)
            {
                var error = values[slice >> (57 - 3 * i) & 7];
                var sample = Math.Clamp(
                    (before[0] * guess[0] + before[1] * guess[1] + before[2] * guess[2] + before[3] * guess[3] >> 13) + error,
                    short.MinValue,
                    short.MaxValue
                );
                // The weights adapt to the samples that made this guess, so this must precede the
                // shift of the history.
                for (var n = 0; n < 4; n++)
                    guess[n] += before[n] < 0 ? -(error >> 4) : error >> 4;
                (before[0], before[1], before[2], before[3]) = (before[1], before[2], before[3], sample);
                _frame[(from + i) * Channels + c] = (short)sample;
            }
        }
        (_next, _taken, _held) = (_next + 1, 0, count);
        return true;
    }
}
