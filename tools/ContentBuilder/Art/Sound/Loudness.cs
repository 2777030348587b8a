namespace Vandor.ContentBuilder;

/// <summary>Measures perceived loudness (ITU-R BS.1770), so that all sounds fit together.</summary>
static class Loudness
{
    /// <summary>The loudness of the whole sound without its pauses, or that of its loudest tenth of a second.</summary>
    public static double Of(float[][] channels, bool whole)
    {
        var (block, step) = whole ? (Mix.Rate * 2 / 5, Mix.Rate / 10) : (Mix.Rate / 10, Mix.Rate / 50);
        var power = new double[Math.Max(1, (channels[0].Length - block) / step + 1)];
        foreach (var channel in channels)
        {
            var sums = new double[channel.Length + 1];
            // The standard's two filters: ears hear high sounds louder and very low ones hardly at all.
            var (head, deep) = (new Filter(1.511178, -2.464889, 1.041633, -1.539045, 0.626967), new Filter(1, -2, 1, -1.985090, 0.985145));
            for (var i = 0; i < channel.Length; i++)
            {
                var heard = deep.Next(head.Next(channel[i]));
                sums[i + 1] = sums[i] + heard * heard;
            }
            for (var i = 0; i < power.Length; i++)
                power[i] += (sums[Math.Min(channel.Length, i * step + block)] - sums[i * step]) / block;
        }
        if (!whole)
            return Decibels(power.Max());
        var loud = power.Where(one => Decibels(one) > -70).DefaultIfEmpty(1e-7).ToArray();
        var gate = Decibels(loud.Average()) - 10;
        return Decibels(loud.Where(one => Decibels(one) > gate).Average());
    }

    static double Decibels(double power) => -0.691 + 10 * Math.Log10(power + 1e-12);

    struct Filter(double b0, double b1, double b2, double a1, double a2)
    {
        double _z1,
            _z2;

        public double Next(double value)
        {
            var result = b0 * value + _z1;
            _z1 = b1 * value - a1 * result + _z2;
            _z2 = b2 * value - a2 * result;
            return result;
        }
    }

    /// <summary>Applies a gain, and lowers it for some milliseconds around peaks that would exceed the maximum.</summary>
    public static void Limit(float[][] channels, float gain, float most, bool circle)
    {
        const int Ahead = 96;
        var length = channels[0].Length;
        var need = new float[length];
        foreach (var channel in channels)
            for (var i = 0; i < length; i++)
                need[i] = MathF.Max(need[i], MathF.Abs(channel[i]));
        for (var i = 0; i < length; i++)
            need[i] = MathF.Min(1, most / (need[i] * gain + 1e-9f));
        var now = 1f;
        // A looping sound needs two rounds, so that its end takes a peak at its beginning into account.
        for (var round = circle ? 0 : 1; round < 2; round++)
        for (var i = length - 1; i >= 0; i--)
            need[i] = now = Math.Min(need[i], now + (1 - now) / Ahead + 1e-5f);
        now = 1;
        for (var i = 0; i < length; i++)
        {
            now = Math.Min(need[i], now + (1 - now) * 0.0006f + 1e-6f);
            foreach (var channel in channels)
                channel[i] = Math.Clamp(channel[i] * gain * now, -most, most);
        }
    }
}
