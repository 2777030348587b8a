using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

// The window's size and its place on the player's screen.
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

    /// <summary>Where the window's own part can lie so that its title and all that can be clicked stay within reach.</summary>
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
            // On other screens than the first, the system may tell nothing of bars.
            return left < right && top + title < bottom
                ? (left, top + title, right - left, bottom - top - title)
                : (screen.X, screen.Y + title, screen.Width, screen.Height - title);
        }
    }

    /// <summary>As large as usual to the eye, or as the screen lets it be. What that has is known only once there is a window.</summary>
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

    // Between a full screen that is gone and the one that came for it.
    bool _changesScreen;
    (int, int, int, int) _screen;

    /// <summary>A laptop gets another screen at its desk, and has its own again when it leaves. The window takes a new one only from a size of its
    /// own, which the system needs a moment for.</summary>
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
        // The library keeps a full screen in front of all other windows, also of the one that the player switches to.
        Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
        if (!leaves)
            Desktop.FillScreen(true);
    }
}
