/*
 * Gives each curve that Do accepts a method of its own, so that a caller can name the curve in the
 * call and needs no EasingType value. The methods hold neither state nor formulas: each passes its
 * fixed type and its arguments to Do, which divides t by d, lets Shape bend that fraction,
 * multiplies it by c and adds b. So c is the distance to travel and not the end value, and d must
 * not be 0. Nothing limits t to the range from 0 to d, but at t = d the result is exactly b + c.
 */
namespace Vandor.Client;

// A method for each easing curve.
public static partial class Easing
{
    public static float Linear(double t, double b, double c, double d) => Do(EasingType.linear, t, b, c, d);

    /// <summary>
    /// Exactly b at t = 0, because In treats 0 as a special case; the power alone would still give
    /// 1/1024 of c there.
    /// </summary>
    public static float EaseInExpo(double t, double b, double c, double d) => Do(EasingType.easeInExpo, t, b, c, d);

    public static float EaseOutExpo(double t, double b, double c, double d) => Do(EasingType.easeOutExpo, t, b, c, d);

    public static float EaseInOutExpo(double t, double b, double c, double d) => Do(EasingType.easeInOutExpo, t, b, c, d);

    public static float EaseOutInExpo(double t, double b, double c, double d) => Do(EasingType.easeOutInExpo, t, b, c, d);

    /// <summary>
    /// Needs t from -d to d, because beyond that the square root gets a negative number and the
    /// result is NaN.
    /// </summary>
    public static float EaseInCirc(double t, double b, double c, double d) => Do(EasingType.easeInCirc, t, b, c, d);

    public static float EaseOutCirc(double t, double b, double c, double d) => Do(EasingType.easeOutCirc, t, b, c, d);

    public static float EaseInOutCirc(double t, double b, double c, double d) => Do(EasingType.easeInOutCirc, t, b, c, d);

    public static float EaseOutInCirc(double t, double b, double c, double d) => Do(EasingType.easeOutInCirc, t, b, c, d);

    /// <summary>
    /// With b = 10, c = 20 and d = 2, t = 1 gives the fraction 0.5, squared 0.25, and so 15.
    /// </summary>
    public static float EaseInQuad(double t, double b, double c, double d) => Do(EasingType.easeInQuad, t, b, c, d);

    /// <summary>
    /// Runs the In curve backwards: the same call gives 1 - 0.25 = 0.75, and so 25.
    /// </summary>
    public static float EaseOutQuad(double t, double b, double c, double d) => Do(EasingType.easeOutQuad, t, b, c, d);

    /// <summary>
    /// Squeezes In into the first half and its mirror image into the second: a quarter of the time
    /// gives 0.5² / 2 = 0.125.
    /// </summary>
    public static float EaseInOutQuad(double t, double b, double c, double d) => Do(EasingType.easeInOutQuad, t, b, c, d);

    public static float EaseOutInQuad(double t, double b, double c, double d) => Do(EasingType.easeOutInQuad, t, b, c, d);

    public static float EaseInSine(double t, double b, double c, double d) => Do(EasingType.easeInSine, t, b, c, d);

    public static float EaseOutSine(double t, double b, double c, double d) => Do(EasingType.easeOutSine, t, b, c, d);

    public static float EaseInOutSine(double t, double b, double c, double d) => Do(EasingType.easeInOutSine, t, b, c, d);

    public static float EaseOutInSine(double t, double b, double c, double d) => Do(EasingType.easeOutInSine, t, b, c, d);

    public static float EaseInCubic(double t, double b, double c, double d) => Do(EasingType.easeInCubic, t, b, c, d);

    public static float EaseOutCubic(double t, double b, double c, double d) => Do(EasingType.easeOutCubic, t, b, c, d);

    public static float EaseInOutCubic(double t, double b, double c, double d) => Do(EasingType.easeInOutCubic, t, b, c, d);

    /// <summary>
    /// Slows down toward the middle and speeds up again after it: three quarters of the time give
    /// (1 + 0.5³) / 2 = 0.5625.
    /// </summary>
    public static float EaseOutInCubic(double t, double b, double c, double d) => Do(EasingType.easeOutInCubic, t, b, c, d);

    public static float EaseInQuart(double t, double b, double c, double d) => Do(EasingType.easeInQuart, t, b, c, d);

    public static float EaseOutQuart(double t, double b, double c, double d) => Do(EasingType.easeOutQuart, t, b, c, d);

    public static float EaseInOutQuart(double t, double b, double c, double d) => Do(EasingType.easeInOutQuart, t, b, c, d);

    public static float EaseOutInQuart(double t, double b, double c, double d) => Do(EasingType.easeOutInQuart, t, b, c, d);

    public static float EaseInQuint(double t, double b, double c, double d) => Do(EasingType.easeInQuint, t, b, c, d);

    public static float EaseOutQuint(double t, double b, double c, double d) => Do(EasingType.easeOutQuint, t, b, c, d);

    public static float EaseInOutQuint(double t, double b, double c, double d) => Do(EasingType.easeInOutQuint, t, b, c, d);

    public static float EaseOutInQuint(double t, double b, double c, double d) => Do(EasingType.easeOutInQuint, t, b, c, d);

    /// <summary>
    /// Swings to both sides of b before it arrives; at half the time the shape is about -0.0156.
    /// </summary>
    public static float EaseInElastic(double t, double b, double c, double d) => Do(EasingType.easeInElastic, t, b, c, d);

    public static float EaseOutElastic(double t, double b, double c, double d) => Do(EasingType.easeOutElastic, t, b, c, d);

    public static float EaseInOutElastic(double t, double b, double c, double d) => Do(EasingType.easeInOutElastic, t, b, c, d);

    /// <summary>
    /// Keeps the period of 0.3, while EaseInOutElastic swings with 0.45.
    /// </summary>
    public static float EaseOutInElastic(double t, double b, double c, double d) => Do(EasingType.easeOutInElastic, t, b, c, d);

    public static float EaseInBounce(double t, double b, double c, double d) => Do(EasingType.easeInBounce, t, b, c, d);

    /// <summary>
    /// Follows Easing.Bounce directly, because the mirroring in Shape cancels the one in In; half
    /// the time gives 0.765625.
    /// </summary>
    public static float EaseOutBounce(double t, double b, double c, double d) => Do(EasingType.easeOutBounce, t, b, c, d);

    public static float EaseInOutBounce(double t, double b, double c, double d) => Do(EasingType.easeInOutBounce, t, b, c, d);

    public static float EaseOutInBounce(double t, double b, double c, double d) => Do(EasingType.easeOutInBounce, t, b, c, d);

    /// <summary>
    /// First moves away from the target: at half the time the shape is about -0.088.
    /// </summary>
    public static float EaseInBack(double t, double b, double c, double d) => Do(EasingType.easeInBack, t, b, c, d);

    public static float EaseOutBack(double t, double b, double c, double d) => Do(EasingType.easeOutBack, t, b, c, d);

    /// <summary>
    /// Uses the enlarged overshoot, since halving the curve would also halve how far it swings out:
    /// a quarter of the time gives about -0.1.
    /// </summary>
    public static float EaseInOutBack(double t, double b, double c, double d) => Do(EasingType.easeInOutBack, t, b, c, d);

    public static float EaseOutInBack(double t, double b, double c, double d) => Do(EasingType.easeOutInBack, t, b, c, d);
}
