namespace Vandor.Client;

/// <summary>Manager of the resolutions that fit the screen. In windowed mode the resolution is the window's size. In full screen it applies
/// only to the 3D world, so that texts stay sharp.</summary>
public sealed class ResolutionManager : MonoSingleton<ResolutionManager>
{
    public const int UsualWidth = 1350;
    const float TargetAspectRatio = 16f / 9,
        PerRatio = 16,
        Widest = -10,
        CoversBefore = 0.3f,
        CoversAfter = 0.2f;
    const int TitleBar = 150;

    static readonly (int Width, int Height)[] resolutions_PC =
    [
        (1280, 720),
        (1366, 768),
        (1600, 900),
        (1920, 1080),
        (2560, 1440),
        (3200, 1800),
        (3840, 2160),
    ];

    Camera mBlackCamera;

    public List<(int Width, int Height)> FullscreenResolutions { get; } = [];

    /// <summary>Index of the resolution applied last; -1 before the first.</summary>
    public int currFullscreenRes { get; private set; } = -1;

    bool mWasFullScreen;

    /// <summary>Resolution of the mode that isn't in use, windowed or full screen; -1 if unknown.</summary>
    int _otherMode = -1;

    /// <summary>Resolution that the window last had; -1 if unknown.</summary>
    int _windowed = -1;

    /// <summary>Correction of the view for the window's aspect ratio. Above 0 for windows narrower than 16:9, where the view must be wider
    /// to show as much. It is limited for very wide ones, where the hero's neck would fill the view.</summary>
    public static float DeviceNTargetAspectRatio =>
        Math.Max(Widest, (TargetAspectRatio - (float)Runtime.Platform.Width / Math.Max(1, Runtime.Platform.Height)) * PerRatio);

    public static void PrintResolution()
    {
        var (platform, screen) = (Runtime.Platform, Runtime.Platform.Screen);
        GLog.MustLog($"[*] Current Resolution : {screen.Width}x{screen.Height}");
        GLog.MustLog($"[*] Screen : {platform.Width}x{platform.Height}");
        GLog.MustLog($"[*] Display Main Rendering : {platform.Width}x{platform.Height}");
        GLog.MustLog($"[*] Display Main System : {screen.Width}x{screen.Height}");
    }

    public void MakeResolutionList(int baseResX)
    {
        var (width, height) = Runtime.Platform.Screen;
        if (!Runtime.Platform.FullScreen)
            height -= TitleBar;
        FullscreenResolutions.Clear();
        FullscreenResolutions.AddRange(resolutions_PC.Where(size => size.Width <= width && size.Height <= height));
        // The screen is smaller than the smallest resolution: offer the window's present size.
        if (FullscreenResolutions.Count == 0)
            FullscreenResolutions.Add((Runtime.Platform.Width, Runtime.Platform.Height));
    }

    void MakeListOnce()
    {
        if (FullscreenResolutions.Count == 0)
            MakeResolutionList(UsualWidth);
    }

    /// <summary>The largest resolution up to the given width, which is multiplied by the screen's scaling in windowed mode.</summary>
    public int GetDefaultResolutionIndex(int baseResX)
    {
        MakeListOnce();
        var width = Runtime.Platform.FullScreen ? baseResX : baseResX * Runtime.Platform.Scale;
        return Math.Max(0, FullscreenResolutions.FindLastIndex(size => size.Width <= width));
    }

    /// <summary>In full screen the default is the highest resolution.</summary>
    public int GetDefaultResolutionIndex_PC(int baseResX) =>
        Runtime.Platform.FullScreen ? GetMaxResolutionIndex() : GetDefaultResolutionIndex(baseResX);

    public int GetResolutionIndexByResX(int width)
    {
        MakeListOnce();
        return Math.Max(0, FullscreenResolutions.FindIndex(size => size.Width == width));
    }

    public int GetMaxResolutionIndex()
    {
        MakeListOnce();
        return Math.Max(0, FullscreenResolutions.Count - 1);
    }

    /// <param name="chosen">Whether the player has just chosen it. Otherwise a window that he has resized by hand keeps its size.</param>
    public void SetResolution(int index, bool fullscreen, bool chosen = false)
    {
        if (FullscreenResolutions.Count == 0)
            return;
        index = Math.Clamp(index, 0, FullscreenResolutions.Count - 1);
        var held = currFullscreenRes < 0 && Runtime.Platform.HoldsSize && !fullscreen;
        if (!chosen && (index == currFullscreenRes && fullscreen == mWasFullScreen || held))
        {
            currFullscreenRes = index;
            return;
        }
        (currFullscreenRes, mWasFullScreen) = (index, fullscreen);
        StopRoutine(nameof(Co_SetResolution));
        StartRoutine(Co_SetResolution(FullscreenResolutions[index], fullscreen));
    }

    IEnumerator Co_SetResolution((int Width, int Height) size, bool fullscreen)
    {
        var isNew = !fullscreen && (Runtime.Platform.Width, Runtime.Platform.Height) != size;
        if (isNew)
        {
            ToggleBlackCamera(true);
            yield return Wait.Seconds(CoversBefore);
            Runtime.Platform.SetWindowSize(size.Width, size.Height);
            yield return Wait.Seconds(CoversAfter);
            ToggleBlackCamera(false);
        }
        Quality.WorldHeight = fullscreen && size.Height < Runtime.Platform.Screen.Height ? size.Height : 0;
    }

    /// <summary>Covers the screen with black while the window changes its size, since the image follows a moment later.</summary>
    public void ToggleBlackCamera(bool on)
    {
        if (mBlackCamera == null)
        {
            mBlackCamera = Owner.GetOrAdd<Camera>();
            (mBlackCamera.Clear, mBlackCamera.Background, mBlackCamera.Mask, mBlackCamera.Depth) = (ClearMode.Color, Color.Black, 0, 100);
        }
        mBlackCamera.Enabled = on;
    }

    protected override void OnUpdate()
    {
        if (!Input.Down(Key.F11))
            return;
        SetWindowMode(Runtime.Platform.FullScreen ? SettingUIOptions.WINDOWED : SettingUIOptions.FULL_SCREEN);
        SettingUIOptions.SaveOptionInfo();
    }

    public void SetWindowMode(int mode)
    {
        var (was, index) = (Runtime.Platform.FullScreen, SettingUIOptions._graphicResolution);
        SettingUIOptions._windowMode = mode;
        SettingUIOptions.SetValue(SettingUIOptions.GRAPHIC_WINDOW, mode);
        MakeResolutionList(UsualWidth);
        var isFull = Runtime.Platform.FullScreen;
        if (isFull != was)
        {
            (index, _otherMode) = (_otherMode >= 0 ? _otherMode : GetDefaultResolutionIndex_PC(UsualWidth), index);
            // The window keeps its size while the game is in full screen.
            if (isFull)
                _windowed = currFullscreenRes;
            else
                currFullscreenRes = _windowed;
        }
        index = Math.Clamp(index, 0, FullscreenResolutions.Count - 1);
        var height = FullscreenResolutions[index].Height;
        Quality.WorldHeight = isFull && height < Runtime.Platform.Screen.Height ? height : 0;
        SettingUIOptions._graphicResolution = index;
        if (isFull)
            currFullscreenRes = index;
        mWasFullScreen = isFull;
        // Refresh the settings if they are open.
        Records.Changed();
    }
}
