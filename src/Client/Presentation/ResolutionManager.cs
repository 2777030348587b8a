namespace Vandor.Client;

/// <summary>The sizes that this screen has room for, and the change from one to another. In a window it is the window's own; on the full
/// screen the world's alone, so that what is read stays sharp.</summary>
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

    /// <summary>The entry last applied; -1 before the first.</summary>
    public int currFullscreenRes { get; private set; } = -1;

    bool mWasFullScreen;

    /// <summary>Above 0 on narrow windows, where the view must widen to show as much. On the widest a narrower one would show nothing but the
    /// hero's neck.</summary>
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
        // On the smallest screens the window stays as it is.
        if (FullscreenResolutions.Count == 0)
            FullscreenResolutions.Add((Runtime.Platform.Width, Runtime.Platform.Height));
    }

    void MakeListOnce()
    {
        if (FullscreenResolutions.Count == 0)
            MakeResolutionList(UsualWidth);
    }

    /// <summary>The last one that is no wider to the eye, whatever the size of the screen's pixels.</summary>
    public int GetDefaultResolutionIndex(int baseResX)
    {
        MakeListOnce();
        var width = Runtime.Platform.FullScreen ? baseResX : baseResX * Runtime.Platform.Scale;
        return Math.Max(0, FullscreenResolutions.FindLastIndex(size => size.Width <= width));
    }

    /// <summary>The full screen is used to its last pixel unless the player wants it otherwise.</summary>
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

    /// <param name="chosen">Just now, by the player. Otherwise a window that was drawn to another size by hand keeps it.</param>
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

    /// <summary>Hides the moment in which the window has its new size and the picture still the old one.</summary>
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
        SettingUIOptions._windowMode = mode;
        SettingUIOptions.SetValue(SettingUIOptions.GRAPHIC_WINDOW, mode);
        MakeResolutionList(UsualWidth);
        // The other way of showing begins with its own usual size.
        Quality.WorldHeight = 0;
        (currFullscreenRes, mWasFullScreen) = (
            SettingUIOptions._graphicResolution = GetDefaultResolutionIndex_PC(UsualWidth),
            Runtime.Platform.FullScreen
        );
    }
}
