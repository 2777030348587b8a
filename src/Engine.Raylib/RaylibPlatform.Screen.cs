using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

// Size and position of the window on the player's screen.
public sealed partial class RaylibPlatform
{
    const int UsualWidth = 1280,
        UsualHeight = 720,
        TitleBar = 32;

    public int Width => Raylib.GetRenderWidth();
    public int Height => Raylib.GetRenderHeight();
    public bool HoldsSize { get; private init; }
    public float Scale => Math.Max(1, Raylib.GetWindowScaleDPI().Y);
    public (int Width, int Height) Screen => WholeScreen is var (_, _, width, height) ? (width, height) : default;

    static (int X, int Y, int Width, int Height) WholeScreen
    {
        get
        {
            var monitor = Raylib.GetCurrentMonitor();
            var at = Raylib.GetMonitorPosition(monitor);
            return ((int)at.X, (int)at.Y, Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        }
    }

    /// <summary>Area available for the window's content, so that its title bar and all buttons stay visible.</summary>
    (int X, int Y, int Width, int Height) Room
    {
        get
        {
            var screen = WholeScreen;
            if (Desktop.WorkArea() is not { } free)
                return screen;
            var (left, top) = (Math.Max(screen.X, free.X), Math.Max(screen.Y, free.Y));
            var (right, bottom) = (
                Math.Min(screen.X + screen.Width, free.X + free.Width),
                Math.Min(screen.Y + screen.Height, free.Y + free.Height)
            );
            var title = (int)(TitleBar * Scale);
            // The work area may describe only the first screen. On another one, use the whole screen.
            return left < right && top + title < bottom
                ? (left, top + title, right - left, bottom - top - title)
                : (screen.X, screen.Y + title, screen.Width, screen.Height - title);
        }
    }

    /// <summary>Scales the initial window for high-resolution screens, or shrinks it to fit a small one. Call it after the window was
    /// opened, since the screen's data isn't known before.</summary>
    void FitScreen()
    {
        var room = Room;
        if (room.Width <= 0 || room.Height <= 0)
            return;
        var share = Math.Min(Scale, Math.Min((float)room.Width / UsualWidth, (float)room.Height / UsualHeight));
        if (share != 1)
            SetWindowSize((int)(UsualWidth * share), (int)(UsualHeight * share));
    }

    public void SetWindowSize(int width, int height)
    {
        var (before, room) = (Raylib.GetWindowPosition(), Room);
        var middle = before + new Vector2(Raylib.GetScreenWidth() - width, Raylib.GetScreenHeight() - height) / 2;
        Raylib.SetWindowSize(width, height);
        Raylib.SetWindowPosition(
            (int)Math.Clamp(middle.X, room.X, Math.Max(room.X, room.X + room.Width - width)),
            (int)Math.Clamp(middle.Y, room.Y, Math.Max(room.Y, room.Y + room.Height - height))
        );
    }

    // True between leaving full screen on the old screen and entering it on the new one.
    bool _changesScreen;
    (int, int, int, int) _screen;

    /// <summary>Adapts a full-screen window when its screen changes, for example when a laptop is docked. The window first has to leave
    /// full screen, and enters it again at the next check, since the system needs a moment for that.</summary>
    void FollowScreen()
    {
        var (before, now) = (_screen, WholeScreen);
        _screen = now;
        var at = Raylib.GetWindowPosition();
        var isMissed =
            !_changesScreen
            && FullScreen
            && before != default
            && before != now
            && ((int)at.X, (int)at.Y, Raylib.GetScreenWidth(), Raylib.GetScreenHeight()) != now;
        if (isMissed || _changesScreen)
            ToggleFullScreen();
        _changesScreen = isMissed;
    }

    public bool FullScreen
    {
        get => _changesScreen || Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode);
        set
        {
            if (value != FullScreen && !_changesScreen)
                ToggleFullScreen();
            _changesScreen = false;
        }
    }

    static void ToggleFullScreen()
    {
        var leaves = (bool)Raylib.IsWindowState(ConfigFlags.BorderlessWindowMode);
        if (leaves)
            Desktop.FillScreen(false);
        Raylib.ToggleBorderlessWindowed();
        // By default, the library keeps a full-screen window in front of all others, even after the player has switched to one of them.
        Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
        if (!leaves)
            Desktop.FillScreen(true);
    }
}
