namespace Vandor.Client;

/// <summary>What the window's shape means for the game.</summary>
public static class ResolutionManager
{
    const float TargetAspectRatio = 16f / 9,
        PerRatio = 16;

    /// <summary>Above 0 on narrow windows, where the view must widen to show as much.</summary>
    public static float DeviceNTargetAspectRatio =>
        (TargetAspectRatio - (float)Runtime.Platform.Width / Math.Max(1, Runtime.Platform.Height)) * PerRatio;
}
