namespace Vandor.ContentBuilder;

/// <summary>Mixes voices and adds reverb. In a looping sound, a voice that runs past the end continues at the beginning.</summary>
sealed class Mix(double seconds, bool circle)
{
    public const int Rate = 32000;

    readonly float[] _left = new float[(int)(seconds * Rate)],
        _right = new float[(int)(seconds * Rate)];
    readonly float[] _farLeft = new float[(int)(seconds * Rate)],
        _farRight = new float[(int)(seconds * Rate)];

    public double Seconds => seconds;

    /// <summary>Adds a voice at a position from left (-1) to right (1). <paramref name="far"/> is the share of it that gets
    /// reverb.</summary>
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

    /// <summary>Adds reverb: eight delay lines that feed each other, each echo a little duller than the one before.</summary>
    public void Room(double size, double fall)
    {
        int[] lengths = [.. ((int[])[1031, 1187, 1319, 1499, 1657, 1823, 1993, 2203]).Select(length => (int)(length * size))];
        var lines = lengths.Select(length => new float[length]).ToArray();
        var keep = lengths.Select(length => (float)Math.Pow(0.001, length / (fall * Rate))).ToArray();
        var places = new int[8];
        // The input is scattered first, or a single hit would come back as eight separate echoes.
        Scatter[] scatterLeft = [new(149), new(211), new(347), new(523)],
            scatterRight = [new(167), new(229), new(367), new(541)];
        Span<float> heard = stackalloc float[8],
            dull = stackalloc float[8];
        var (lowLeft, lowRight) = (0f, 0f);
        // In a looping sound, the reverb of the end is already there at the beginning.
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
                // The tiny offset prevents denormal numbers, which are slow to compute.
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

    // Raises frequencies above 2 kHz by half, which makes the sound seem closer.
    static void Brighten(float[] channel)
    {
        var low = 0f;
        for (var i = 0; i < channel.Length; i++)
        {
            low += (channel[i] - low) * 0.33f;
            channel[i] += (channel[i] - low) * 0.8f;
        }
    }

    /// <summary>The finished sound, packed, at a perceived loudness in decibels.</summary>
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
