/*
 * Interpolates from a start to an end value, with the curves available by name or, through
 * GetFunction, as a delegate chosen by an EasingType. The polynomial, sine, circular and back
 * curves go through Between and so share their shapes with Easing, while the exponential ones and
 * spring have formulas of their own. Callers pass the end value itself here, not the change that
 * Easing.Do expects, and a time that is already divided by the duration. The only state is the
 * table of delegates, which is filled once and then just read.
 */
namespace Vandor.Client;

/// <summary>Easing functions from a start to an end value, for a time from 0 to 1.</summary>
public static class Easing2
{
    /// <summary>
    /// The time is a fraction of the whole way, so the caller divides by the duration first.
    /// </summary>
    public delegate float EasingFunction(float start, float end, float time);

    /// <summary>
    /// A type can be fetched only if it has an entry here. The OutIn variants, the elastic curves
    /// and the In, Out and InOut forms of bounce have none, so GetFunction throws for them although
    /// Easing.Do can calculate them.
    /// </summary>
    static readonly Dictionary<EasingType, EasingFunction> Functions = new()
    {
        [EasingType.linear] = linear,
        [EasingType.easeInExpo] = easeInExpo,
        [EasingType.easeOutExpo] = easeOutExpo,
        [EasingType.easeInOutExpo] = easeInOutExpo,
        [EasingType.easeInQuad] = easeInQuad,
        [EasingType.easeOutQuad] = easeOutQuad,
        [EasingType.easeInOutQuad] = easeInOutQuad,
        [EasingType.easeInCubic] = easeInCubic,
        [EasingType.easeOutCubic] = easeOutCubic,
        [EasingType.easeInOutCubic] = easeInOutCubic,
        [EasingType.easeInQuart] = easeInQuart,
        [EasingType.easeOutQuart] = easeOutQuart,
        [EasingType.easeInOutQuart] = easeInOutQuart,
        [EasingType.easeInQuint] = easeInQuint,
        [EasingType.easeOutQuint] = easeOutQuint,
        [EasingType.easeInOutQuint] = easeInOutQuint,
        [EasingType.easeInSine] = easeInSine,
        [EasingType.easeOutSine] = easeOutSine,
        [EasingType.easeInOutSine] = easeInOutSine,
        [EasingType.easeInCirc] = easeInCirc,
        [EasingType.easeOutCirc] = easeOutCirc,
        [EasingType.easeInOutCirc] = easeInOutCirc,
        [EasingType.easeInBack] = easeInBack,
        [EasingType.easeOutBack] = easeOutBack,
        [EasingType.easeInOutBack] = easeInOutBack,
        [EasingType.bounce] = bounce,
        [EasingType.spring] = spring,
    };

    /// <summary>Function for a type; always the same delegate. Throws for types without a function.</summary>
    public static EasingFunction GetFunction(EasingType easeType) =>
        Functions.TryGetValue(easeType, out var function) ? function : throw new NotImplementedException($"There is no curve {easeType}.");

    /// <summary>
    /// Shape returns exactly 1 for a time of 1, so a curve ends on the full distance. The time
    /// isn't limited: from 10 to 20, easeInQuad gives 12.5 at 0.5 but 32.5 at 1.5.
    /// </summary>
    static float Between(EasingType type, float start, float end, float time) => start + (end - start) * (float)Easing.Shape(type, time);

    /// <summary>
    /// Leaves the time to Maths.Lerp instead of Between, so that method decides what happens
    /// outside 0 to 1.
    /// </summary>
    public static float linear(float start, float end, float time) => Maths.Lerp(start, end, time);

    /// <summary>Interpolates between two angles the shorter way. The result may lie outside 0 to 360.</summary>
    public static float clerp(float start, float end, float time) =>
        (end - start) switch
        {
            < -180 => start + (360 - start + end) * time,
            > 180 => start - (360 - end + start) * time,
            var way => start + way * time,
        };

    /// <summary>
    /// Shoots past the end and settles back on it: from 0 to 100, a time of 0.5 already gives about
    /// 105.
    /// </summary>
    public static float spring(float start, float end, float time)
    {
        // Without the limit, a time above 1 would raise a negative number to the power 2.2 below
        // and give NaN.
        time = Maths.Clamp01(time);
        // The sine swings faster as time grows, while the power of 1 - time fades it out. At 0 the
        // sum is 0 and at 1 it is 1, so both ends are met.
        var swing = MathF.Sin(time * MathF.PI * (0.2f + 2.5f * time * time * time)) * MathF.Pow(1 - time, 2.2f) + time;
        // The last factor falls from 2.2 to 1, which pushes the value forward early on and leaves
        // the end unchanged.
        return start + (end - start) * swing * (1 + 1.2f * (1 - time));
    }

    /// <summary>
    /// The same curve as Easing.EaseOutBounce, but for the type bounce, for which Easing.Do returns
    /// -1. From 0 to 100, a time of 0.5 gives about 76.6.
    /// </summary>
    public static float bounce(float start, float end, float time) => start + (end - start) * (float)Easing.Bounce(time);

    /// <summary>Oscillation around 0 that fades out.</summary>
    public static float punch(float amplitude, float time) =>
        time is 0 or 1 ? 0 : amplitude * MathF.Pow(2, -10 * time) * MathF.Sin(time * MathF.Tau / 0.3f);

    // These three don't reach the start and end values exactly.
    public static float easeInExpo(float start, float end, float time) => (end - start) * MathF.Pow(2, 10 * (time - 1)) + start;

    /// <summary>
    /// Starts exactly at start but stops 1/1024 of the way before end: from 0 to 1000 it arrives at
    /// about 999.02.
    /// </summary>
    public static float easeOutExpo(float start, float end, float time) => (end - start) * (1 - MathF.Pow(2, -10 * time)) + start;

    /// <summary>
    /// Both halves meet in the middle, where the second one gives 2 - 1 = 1 and so half the
    /// distance. At either end 1/2048 of the way is missing.
    /// </summary>
    public static float easeInOutExpo(float start, float end, float time) =>
        (end - start) / 2 * (time < 0.5f ? MathF.Pow(2, 10 * (2 * time - 1)) : 2 - MathF.Pow(2, -10 * (2 * time - 1))) + start;

    public static float easeInQuad(float start, float end, float time) => Between(EasingType.easeInQuad, start, end, time);

    public static float easeOutQuad(float start, float end, float time) => Between(EasingType.easeOutQuad, start, end, time);

    public static float easeInOutQuad(float start, float end, float time) => Between(EasingType.easeInOutQuad, start, end, time);

    public static float easeInCubic(float start, float end, float time) => Between(EasingType.easeInCubic, start, end, time);

    public static float easeOutCubic(float start, float end, float time) => Between(EasingType.easeOutCubic, start, end, time);

    public static float easeInOutCubic(float start, float end, float time) => Between(EasingType.easeInOutCubic, start, end, time);

    public static float easeInQuart(float start, float end, float time) => Between(EasingType.easeInQuart, start, end, time);

    public static float easeOutQuart(float start, float end, float time) => Between(EasingType.easeOutQuart, start, end, time);

    public static float easeInOutQuart(float start, float end, float time) => Between(EasingType.easeInOutQuart, start, end, time);

    public static float easeInQuint(float start, float end, float time) => Between(EasingType.easeInQuint, start, end, time);

    public static float easeOutQuint(float start, float end, float time) => Between(EasingType.easeOutQuint, start, end, time);

    public static float easeInOutQuint(float start, float end, float time) => Between(EasingType.easeInOutQuint, start, end, time);

    public static float easeInSine(float start, float end, float time) => Between(EasingType.easeInSine, start, end, time);

    public static float easeOutSine(float start, float end, float time) => Between(EasingType.easeOutSine, start, end, time);

    public static float easeInOutSine(float start, float end, float time) => Between(EasingType.easeInOutSine, start, end, time);

    /// <summary>
    /// A time above 1 or below -1 gives NaN, because Shape then takes the root of a negative
    /// number.
    /// </summary>
    public static float easeInCirc(float start, float end, float time) => Between(EasingType.easeInCirc, start, end, time);

    public static float easeOutCirc(float start, float end, float time) => Between(EasingType.easeOutCirc, start, end, time);

    public static float easeInOutCirc(float start, float end, float time) => Between(EasingType.easeInOutCirc, start, end, time);

    public static float easeInBack(float start, float end, float time) => Between(EasingType.easeInBack, start, end, time);

    /// <summary>
    /// Passes the end before it returns to it: from 0 to 100, a time of 0.5 gives about 108.8.
    /// </summary>
    public static float easeOutBack(float start, float end, float time) => Between(EasingType.easeOutBack, start, end, time);

    public static float easeInOutBack(float start, float end, float time) => Between(EasingType.easeInOutBack, start, end, time);
}
