namespace Vandor.ContentBuilder;

/// <summary>Fast random numbers that are the same in every build.</summary>
sealed class Dice(uint seed)
{
    uint _state = seed * 2654435761 | 1;

    uint Next()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        return _state ^= _state << 5;
    }

    /// <summary>A random value from -1 to 1.</summary>
    public float Noise() => (int)Next() * (1f / int.MaxValue);

    public double In(double from, double to) => from + (to - from) * Next() / uint.MaxValue;

    public int Whole(int from, int to) => from + (int)(Next() % (uint)(to - from));
}
