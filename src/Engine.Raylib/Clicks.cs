using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vandor.Engine.Window;

/// <summary>
/// The presses and releases of the mouse that still wait for the library. It tells only how a button stands after all of them, so that a click
/// which came and went within one slow frame would never have been.
/// </summary>
static unsafe partial class Clicks
{
    const int ButtonPress = 4,
        ButtonRelease = 5,
        Exposed = 12,
        Configured = 22;

    // Movements are among them, so that a click comes after the way to its place.
    const uint FirstOfMouse = 0x200,
        LastOfButtons = 0x209;

    [StructLayout(LayoutKind.Sequential)]
    struct ButtonEvent
    {
        public int Type;
        public nuint Serial;
        public int Sent;
        public nint Display,
            Window,
            Root,
            Child;
        public nuint Time;
        public int X,
            Y,
            RootX,
            RootY;
        public uint State,
            Button;
    }

    static readonly List<(Key Button, bool Held, Vector2 Mouse)> Waiting = [];
    static bool _isThere = true;

    [LibraryImport("libGL.so.1")]
    private static partial nint glXGetCurrentDisplay();

    [LibraryImport("libX11.so.6")]
    private static partial int XCheckIfEvent(
        nint display,
        void* found,
        delegate* unmanaged[Cdecl]<nint, ButtonEvent*, nint, int> wants,
        nint with
    );

    [LibraryImport("user32")]
    private static partial int PeekMessageW(void* message, nint window, uint first, uint last, uint removes);

    [LibraryImport("user32")]
    private static partial nint DispatchMessageW(void* message);

    /// <summary>The game's window, as the screen's server calls it. Only events tell its number.</summary>
    public static nint Window { get; private set; }

    /// <summary>The library's own line to the screen's server, if it draws in this way; else 0.</summary>
    public static nint Display
    {
        get
        {
            if (_isThere && OperatingSystem.IsLinux())
                try
                {
                    return glXGetCurrentDisplay();
                }
                catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
                {
                    _isThere = false;
                }
            return 0;
        }
    }

    /// <summary>Wants none of them, and so sees them all and leaves them where they are.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Note(nint display, ButtonEvent* happened, nint with)
    {
        if (happened->Type is ButtonPress or ButtonRelease or Exposed or Configured)
            Window = happened->Window;
        if (happened->Type is not (ButtonPress or ButtonRelease))
            return 0;
        if (happened->Button is >= 1 and <= 3)
            Waiting.Add(
                (
                    happened->Button switch
                    {
                        1 => Key.Mouse0,
                        2 => Key.Mouse2,
                        _ => Key.Mouse1,
                    },
                    happened->Type == ButtonPress,
                    new(happened->X, happened->Y)
                )
            );
        return 0;
    }

    /// <summary>All of them in their order, where they can be seen before the library takes them.</summary>
    public static IReadOnlyList<(Key Button, bool Held, Vector2 Mouse)> Ahead()
    {
        Waiting.Clear();
        var nothing = stackalloc long[24];
        if (Display is var display and not 0)
            XCheckIfEvent(display, nothing, &Note, 0);
        return Waiting;
    }

    /// <summary>Its number, or 0 where there is none or nothing has happened yet.</summary>
    public static nint FindWindow()
    {
        if (Window == 0)
            Ahead();
        return Window;
    }

    /// <summary>Gives the library only the next of them, where the system lets us; false when there are no more.</summary>
    public static bool HandOver()
    {
        if (!OperatingSystem.IsWindows())
            return false;
        var message = stackalloc long[8];
        if (PeekMessageW(message, 0, FirstOfMouse, LastOfButtons, 1) == 0)
            return false;
        DispatchMessageW(message);
        return true;
    }
}
