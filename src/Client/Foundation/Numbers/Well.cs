namespace Vandor.Client;

/// <summary>Random number generator (WELL512) for the whole process. Its numbers are the same in each run; WELLINIT only chooses where they
/// start.</summary>
public static class WellRng512
{
    const int WELLRNG512_TB_NUM = 16;
    static readonly uint[] _state = new uint[WELLRNG512_TB_NUM];
    static uint _index;

    static WellRng512() => ResetStatics();

    static void ResetStatics()
    {
        _index = 0;
        ReadOnlySpan<uint> start =
        [
            0xD72DD2EE,
            0x4E048355,
            0x3903B3B1,
            0xA7672662,
            0x19B74776,
            0x88085AE6,
            0xFF0F6A44,
            0x66063BDC,
            0x4E6E77AB,
            0x49694743,
            0xAED16A3B,
            0xD9D65ADE,
            0x8F669EFE,
            0xF863AE68,
            0x166CCF21,
            0x616BFF7A,
        ];
        start.CopyTo(_state);
    }

    public static void WELLINIT() => _index = (uint)Dice.Range(0, WELLRNG512_TB_NUM);

    public static uint WELLRNG512()
    {
        var s = _state;
        var a = s[_index];
        var c = s[(_index + 13) & 15];
        var b = a ^ c ^ (a << 16) ^ (c << 15);
        c = s[(_index + 9) & 15];
        c ^= c >> 11;
        a = s[_index] = b ^ c;
        var d = a ^ ((a << 5) & 0xDA442D20);
        _index = (_index + 15) & 15;
        a = s[_index];
        return s[_index] = a ^ b ^ d ^ (a << 2) ^ (b << 18) ^ (c << 28);
    }
}

/// <summary>Random number generator WELL1024a by Panneton, L'Ecuyer and Matsumoto. Each object has its own state of 32 numbers.</summary>
public sealed class WELLRNG1024a
{
    const int R = 32,
        M1 = 3,
        M2 = 24,
        M3 = 10;
    const double FACT = 2.3283064365386963e-10;
    readonly uint[] STATE = new uint[R];
    uint state_i;

    public WELLRNG1024a(uint[] init) => Seed(init);

    public void Seed(uint[] seed)
    {
        state_i = 0;
        Array.Copy(seed, STATE, R);
    }

    static uint MAT0POS(int t, uint v) => v ^ (v >> t);

    static uint MAT0NEG(int t, uint v) => v ^ (v << -t);

    ref uint At(uint offset) => ref STATE[(state_i + offset) & (R - 1)];

    /// <summary>Random number from 0 up to, but not including, 1.</summary>
    public double Generate()
    {
        var z0 = At(R - 1);
        var z1 = At(0) ^ MAT0POS(8, At(M1));
        var z2 = MAT0NEG(-19, At(M2)) ^ MAT0NEG(-14, At(M3));
        At(0) = z1 ^ z2;
        At(R - 1) = MAT0NEG(-11, z0) ^ MAT0NEG(-7, z1) ^ MAT0NEG(-13, z2);
        state_i = (state_i + R - 1) & (R - 1);
        return STATE[state_i] * FACT;
    }
}
