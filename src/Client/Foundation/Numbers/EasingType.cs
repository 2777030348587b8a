/*
 * Lists the curves in an order that Easing.Shape calculates with: after linear come groups of
 * four, always In, Out, InOut, OutIn, so (number - 1) / 4 gives the family and the remainder the
 * variant.
 */
namespace Vandor.Client;

/// <summary>Curves by the numbers that skill rows store.</summary>
public enum EasingType
{
    linear,
    easeInExpo, easeOutExpo, easeInOutExpo, easeOutInExpo,
    easeInCirc, easeOutCirc, easeInOutCirc, easeOutInCirc,
    easeInQuad, easeOutQuad, easeInOutQuad, easeOutInQuad,
    easeInSine, easeOutSine, easeInOutSine, easeOutInSine,
    easeInCubic, easeOutCubic, easeInOutCubic, easeOutInCubic,
    easeInQuart, easeOutQuart, easeInOutQuart, easeOutInQuart,
    easeInQuint, easeOutQuint, easeInOutQuint, easeOutInQuint,
    easeInElastic, easeOutElastic, easeInOutElastic, easeOutInElastic,
    easeInBounce, easeOutBounce, easeInOutBounce, easeOutInBounce,
    easeInBack, easeOutBack, easeInOutBack, easeOutInBack,
    /// <summary>
    /// Must stay behind the groups, because Easing.Do rejects everything from bounce on.
    /// </summary>
    bounce, spring,
}
