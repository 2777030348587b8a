using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vandor.Engine.Window;

/// <summary>Reads mouse clicks from the system's event queue before the drawing library does. The library only reports a button's state
/// after all events, so a click that begins and ends within one slow frame would be lost.</summary>
static unsafe partial class Clicks
{
    const int ButtonPress = 4,
        ButtonRelease = 5,
        Exposed = 12,
        Configured = 22;

    // Mouse messages of Windows. Movements are included, so that a click comes after the movement to its position.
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

    /// <summary>X11 identifier of the client's window. It is known only from events.</summary>
    public static nint Window { get; private set; }

    /// <summary>The drawing library's connection to the X server, or 0 if it draws in another way.</summary>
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

    /// <summary>Callback that records mouse events. It accepts none of them, so that it sees all and they stay in the queue.</summary>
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

    /// <summary>All waiting clicks in their order, on systems that let us see them before the library takes them.</summary>
    public static IReadOnlyList<(Key Button, bool Held, Vector2 Mouse)> Ahead()
    {
        Waiting.Clear();
        var nothing = stackalloc long[24];
        if (Display is var display and not 0)
            XCheckIfEvent(display, nothing, &Note, 0);
        return Waiting;
    }

    /// <summary>The window's X11 identifier, or 0 if there is none or no event has come yet.</summary>
    public static nint FindWindow()
    {
        if (Window == 0)
            Ahead();
        return Window;
    }

    /// <summary>On Windows, passes only the next mouse event to the library. Returns false if there are no more, and on other
    /// systems.</summary>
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
