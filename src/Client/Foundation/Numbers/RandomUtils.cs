/*
 * Draws random numbers, flags, list entries and weighted indexes. Most methods take their
 * randomness from Dice; WSeed and WRangeInt use the sequence of WellRng512 instead, whose position
 * is shared by the whole process. The RangeIndex and RangePInt overloads draw a number between two
 * seeds and reduce it with Remainder.
 */
namespace Vandor.Client;

public static class RandomUtils
{
    public static bool RandomBool() => Dice.Value > 0.5f;

    public static float RangeFloat(float min, float max) => Dice.Range(min, max);

    /// <summary>Random integer from min to max, both included.</summary>
    public static int RangeInt(int min, int max) => Dice.Range(min, max + 1);

    public static int RangeInt(int max) => (int)MathF.Round(Dice.Value * 100 % max);

    public static int RangeIndex(int max, int seed1, int seed2) => Remainder(Dice.Range(seed1, seed2), max);

    public static int RangeIndex(int max, float seedMin, float seedMax) => Remainder((int)MathF.Round(Dice.Range(seedMin, seedMax)), max);

    public static int RangePInt(int max, int seed1, int seed2) => RangeIndex(max, seed1, seed2) + 1;

    public static int RangePInt(int max, float seedMin, float seedMax) => RangeIndex(max, seedMin, seedMax) + 1;

    /// <summary>
    /// A max of 0 returns the value unchanged instead of dividing by zero. A negative value gives a
    /// negative remainder or 0.
    /// </summary>
    static int Remainder(int value, int max) => max == 0 ? value : value % max;

    public static T PickRandomFromArray<T>(IReadOnlyList<T> list) => list.Count == 0 ? default : list[Dice.Range(0, list.Count)];

    /// <summary>Returns the index of an entry with the weight maxWeight, if there is one. Otherwise returns a random index, with the
    /// weights as chances. Changes the array: each weight is divided by their number.</summary>
    public static int PickRandomWeightEntry(float[] weights, float maxWeight)
    {
        // Without this, a maxWeight of 0 would make each weight of 0 a hit.
        var target = maxWeight == 0 ? float.MaxValue : maxWeight;
        var sum = 0f;
        List<int> hits = [];
        for (var i = 0; i < weights.Length; i++)
        {
            if (Same(weights[i], target))
                hits.Add(i);
            sum += weights[i] *= 1f / weights.Length;
        }
        if (hits.Count > 0)
            return PickRandomFromArray(hits);

        // Weights 1 and 3 were scaled to 0.5 and 1.5, so sum is 2. A draw of 0.5 gives rest = 1,
        // which passes the first entry and, reduced to 0.5, stops at index 1.
        var rest = Dice.Value * sum;
        for (var i = 0; i < weights.Length; i++)
        {
            if (weights[i] > 0 && weights[i] >= rest)
                return i;
            rest -= weights[i];
        }
        // Reached when no weight is positive, and also for an empty array.
        return 0;

        static bool Same(float a, float b) =>
            MathF.Abs(b - a) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), float.Epsilon * 8);
    }

    public static void WSeed() => WellRng512.WELLINIT();

    /// <summary>
    /// Calculated as long, since max - min + 1 can exceed an int. Both ends are included; max must
    /// not be below min.
    /// </summary>
    public static int WRangeInt(int min, int max) => (int)(min + WellRng512.WELLRNG512() % ((long)max - min + 1));
}
