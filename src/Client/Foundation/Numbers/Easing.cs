namespace Vandor.Client;

/// <summary>Robert Penner's easing functions. t is the time, b the start value, c the change, and d the duration.</summary>
public static partial class Easing
{
    const double Overshoot = 1.70158;

    /// <summary>Value of a curve. Returns -1 for the two types that only <see cref="Easing2"/> supports.</summary>
    public static float Do(EasingType type, double t, double b, double c, double d) =>
        type is >= EasingType.linear and < EasingType.bounce ? (float)(b + c * Shape(type, t / d)) : -1;

    /// <summary>Interpolates between two points. Curves that overshoot are limited to the end points.</summary>
    public static Vector3 EaseVector3(EasingType easeType, Vector3 start, Vector3 end, float rate) =>
        Maths.Lerp(start, end, Do(easeType, rate, 0, 1, 1));

    public static Quaternion EaseQuaternion(EasingType easeType, Quaternion start, Quaternion end, float rate) =>
        Maths.Slerp(start, end, Do(easeType, rate, 0, 1, 1));

    public static float EaseValue(EasingType easeType, float start, float end, float rate) => Do(easeType, rate, start, end - start, 1);

    /// <summary>Value of the curve for x from 0 to 1.</summary>
    internal static double Shape(EasingType type, double x)
    {
        if (type == EasingType.linear || x == 1)
            return x;
        var (family, variant) = Math.DivRem((int)type - 1, 4);
        return variant switch
        {
            0 => In(family, x),
            1 => 1 - In(family, 1 - x),
            2 => x < 0.5 ? In(family, 2 * x, both: true) / 2 : 1 - In(family, 2 - 2 * x, both: true) / 2,
            _ => x < 0.5 ? (1 - In(family, 1 - 2 * x)) / 2 : (1 + In(family, 2 * x - 1)) / 2,
        };
    }

    // Basic form of each curve. The other variants mirror or combine it; two curves use different constants when combined (both).
    static double In(int family, double x, bool both = false)
    {
        switch (family)
        {
            case 0:
                return x == 0 ? 0 : Math.Pow(2, 10 * (x - 1));
            case 1:
                return 1 - Math.Sqrt(1 - x * x);
            case 2:
                return x * x;
            case 3:
                return 1 - Math.Cos(x * Math.PI / 2);
            case 4:
                return x * x * x;
            case 5:
                return x * x * x * x;
            case 6:
                return x * x * x * x * x;
            case 7:
                var period = both ? 0.45 : 0.3;
                return -Math.Pow(2, 10 * (x - 1)) * Math.Sin((x - 1 - period / 4) * Math.Tau / period);
            case 8:
                return 1 - Bounce(1 - x);
            default:
                var s = both ? Overshoot * 1.525 : Overshoot;
                return x * x * ((s + 1) * x - s);
        }
    }

    internal static double Bounce(double x) =>
        x switch
        {
            < 1 / 2.75 => 7.5625 * x * x,
            < 2 / 2.75 => 7.5625 * (x -= 1.5 / 2.75) * x + 0.75,
            < 2.5 / 2.75 => 7.5625 * (x -= 2.25 / 2.75) * x + 0.9375,
            _ => 7.5625 * (x -= 2.625 / 2.75) * x + 0.984375,
        };
}
