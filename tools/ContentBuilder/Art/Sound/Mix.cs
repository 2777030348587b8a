namespace Vandor.ContentBuilder;

/// <summary>Voices put together in a room. What runs past the end of a circle is heard at its beginning.</summary>
sealed class Mix(double seconds, bool circle)
{
    public const int Rate = 32000;

    readonly float[] _left = new float[(int)(seconds * Rate)],
        _right = new float[(int)(seconds * Rate)];
    readonly float[] _farLeft = new float[(int)(seconds * Rate)],
        _farRight = new float[(int)(seconds * Rate)];

    public double Seconds => seconds;

    /// <summary>Puts a voice somewhere between left (-1) and right (1), and a share of it into the room.</summary>
    public void Add(double at, float[] voice, float loud, float side = 0, float far = 0)
    {
        var place = (int)(at * Rate);
        if (circle)
            place = (place % _left.Length + _left.Length) % _left.Length;
        var (left, right) = (loud * MathF.Sqrt(0.5f - side / 2), loud * MathF.Sqrt(0.5f + side / 2));
        for (var done = 0; done < voice.Length; )
        {
            var count = Math.Min(voice.Length - done, _left.Length - place);
            for (var i = 0; i < count; i++)
            {
                var value = voice[done + i];
                _left[place + i] += value * left;
                _right[place + i] += value * right;
                _farLeft[place + i] += value * left * far;
                _farRight[place + i] += value * right * far;
            }
            done += count;
            place = 0;
            if (!circle)
                return;
        }
    }

    sealed class Scatter(int length)
    {
        readonly float[] _ring = new float[length];
        int _place;

        public float Next(float value)
        {
            var held = _ring[_place];
            var result = held - value * 0.62f;
            _ring[_place] = value + result * 0.62f;
            if (++_place == _ring.Length)
                _place = 0;
            return result;
        }
    }

    /// <summary>Eight echoes that feed each other, each a little duller than what it came from.</summary>
    public void Room(double size, double fall)
    {
        int[] lengths = [.. ((int[])[1031, 1187, 1319, 1499, 1657, 1823, 1993, 2203]).Select(length => (int)(length * size))];
        var lines = lengths.Select(length => new float[length]).ToArray();
        var keep = lengths.Select(length => (float)Math.Pow(0.001, length / (fall * Rate))).ToArray();
        var places = new int[8];
        // What goes in is scattered first, so that a single blow doesn't come back as eight.
        Scatter[] scatterLeft = [new(149), new(211), new(347), new(523)],
            scatterRight = [new(167), new(229), new(367), new(541)];
        Span<float> heard = stackalloc float[8],
            dull = stackalloc float[8];
        var (lowLeft, lowRight) = (0f, 0f);
        // The end of a circle already sounds when it begins.
        for (var i = circle ? -Math.Min(_left.Length, (int)(fall * 1.2 * Rate)) : 0; i < _left.Length; i++)
        {
            var at = i < 0 ? i + _left.Length : i;
            lowLeft += (_farLeft[at] - lowLeft) * 0.03f;
            lowRight += (_farRight[at] - lowRight) * 0.03f;
            var (left, right) = (_farLeft[at] - lowLeft, _farRight[at] - lowRight);
            foreach (var one in scatterLeft)
                left = one.Next(left);
            foreach (var one in scatterRight)
                right = one.Next(right);
            var sum = 0f;
            for (var n = 0; n < 8; n++)
            {
                dull[n] += (lines[n][places[n]] - dull[n]) * 0.68f;
                sum += heard[n] = dull[n] * keep[n];
            }
            sum *= 0.25f;
            for (var n = 0; n < 8; n++)
            {
                // The whisper keeps numbers from growing so small that they take long.
                lines[n][places[n]] = heard[n] - sum + (n % 2 == 0 ? left : right) + 1e-18f;
                if (++places[n] == lengths[n])
                    places[n] = 0;
            }
            if (i < 0)
                continue;
            _left[i] += (heard[0] - heard[2] + heard[4] - heard[6]) * 0.5f;
            _right[i] += (heard[1] - heard[3] + heard[5] - heard[7]) * 0.5f;
        }
    }

    // As if one sat nearer: what is above 2 kHz comes out half as loud again.
    static void Brighten(float[] channel)
    {
        var low = 0f;
        for (var i = 0; i < channel.Length; i++)
        {
            low += (channel[i] - low) * 0.33f;
            channel[i] += (channel[i] - low) * 0.8f;
        }
    }

    /// <summary>The finished sound, at a loudness in decibels as ears weigh it.</summary>
    public byte[] Pack(double loudness, bool wide, bool whole)
    {
        if (!wide)
            for (var i = 0; i < _left.Length; i++)
                _left[i] = _right[i] = (_left[i] + _right[i]) * 0.7071f;
        float[][] channels = wide ? [_left, _right] : [_left];
        if (wide)
            foreach (var channel in channels)
                Brighten(channel);
        var gain = (float)Math.Pow(10, (loudness - Loudness.Of(channels, whole)) / 20);
        Loudness.Limit(channels, gain, 0.84f, circle);
        if (!circle)
            foreach (var channel in channels)
                for (var i = 0; i < Math.Min(640, channel.Length); i++)
                    channel[^(i + 1)] *= i / 640f;
        return Qoa.Pack(
            Rate,
            [.. channels.Select(channel => Array.ConvertAll(channel, value => (short)MathF.Round(value * short.MaxValue)))]
        );
    }
}
