using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>What the drawing library doesn't ask the system about keyboard, pointer and screen.</summary>
static unsafe partial class Desktop
{
    // The numbers that keyboards give to Keyboard.Places.
    static readonly int[] Codes = [0x0c, 0x0d, .. Enumerable.Range(0x10, 12), .. Enumerable.Range(0x1e, 12), .. Enumerable.Range(0x2b, 11)];

    // To the screen's server they are counted from here.
    const int FirstCode = 8;

    // It calls these letters by their code, and others by their code after this.
    const uint Latin = 0xff,
        Unicode = 0x1000000;
    const uint ButtonsAndMoves = 0x4c,
        CodeToKey = 1,
        KeyToLetter = 2,
        WorkAreaAction = 0x30;

    [StructLayout(LayoutKind.Sequential)]
    struct KeyboardState
    {
        public byte Group,
            LockedGroup;
        public ushort BaseGroup,
            LatchedGroup;
        public fixed byte Modifiers[12];
    }

    [LibraryImport("libX11.so.6")]
    private static partial int XkbGetState(nint display, uint device, KeyboardState* state);

    [LibraryImport("libX11.so.6")]
    private static partial nuint XkbKeycodeToKeysym(nint display, byte code, int group, int level);

    [LibraryImport("libX11.so.6")]
    private static partial int XGrabPointer(
        nint display,
        nint window,
        int ownerHears,
        uint events,
        int pointerMode,
        int keyboardMode,
        nint confinedTo,
        nint cursor,
        nuint time
    );

    [LibraryImport("libX11.so.6")]
    private static partial int XUngrabPointer(nint display, nuint time);

    [LibraryImport("libX11.so.6")]
    private static partial int XWarpPointer(nint display, nint from, nint to, int fromX, int fromY, uint width, uint height, int x, int y);

    [LibraryImport("libX11.so.6")]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport("libX11.so.6")]
    private static partial int XGetWindowProperty(
        nint display,
        nint window,
        nint property,
        nint offset,
        nint length,
        int deletes,
        nint type,
        out nint typeFound,
        out int bits,
        out nuint count,
        out nuint left,
        out nint* found
    );

    [LibraryImport("libX11.so.6")]
    private static partial int XSendEvent(nint display, nint window, int propagates, nint hearers, nint* message);

    [LibraryImport("libX11.so.6")]
    private static partial int XFree(nint* found);

    [LibraryImport("user32")]
    private static partial uint MapVirtualKeyW(uint code, uint kind);

    [LibraryImport("user32")]
    private static partial int SystemParametersInfoW(uint action, uint parameter, int* found, uint changes);

    /// <summary>What the player's keyboard has at <see cref="Keyboard.Places"/>.</summary>
    public static string Letters()
    {
        var letters = Keyboard.Places.ToCharArray();
        if (OperatingSystem.IsWindows())
            for (var i = 0; i < letters.Length; i++)
                Put(ref letters[i], MapVirtualKeyW(MapVirtualKeyW((uint)Codes[i], CodeToKey), KeyToLetter));
        else if (Clicks.Display is var display and not 0)
        {
            const uint anyKeyboard = 0x100;
            KeyboardState state;
            _ = XkbGetState(display, anyKeyboard, &state);
            for (var i = 0; i < letters.Length; i++)
            {
                var found = XkbKeycodeToKeysym(display, (byte)(Codes[i] + FirstCode), state.Group, 0);
                Put(ref letters[i], found <= Latin ? found : found - Unicode);
            }
        }
        return new string(letters);

        // Another script than ours, and accents that wait for a letter, leave the place its American name.
        static void Put(ref char letter, nuint found)
        {
            if (found is > ' ' and < 0x250 and not (>= 0x7f and <= 0xa0))
                letter = char.ToLowerInvariant((char)found);
        }
    }

    /// <summary>Lets the window hear of the pointer wherever it is. Hiding it ends what a pressed button had begun, and its release beyond the
    /// window would never be heard.</summary>
    public static void FollowPointer(bool follows)
    {
        if (Clicks.Display is not (var display and not 0))
            return;
        if (follows)
            _ = XGrabPointer(display, Clicks.Window, 1, ButtonsAndMoves, 1, 1, 0, 0, 0);
        else
            _ = XUngrabPointer(display, 0);
    }

    /// <summary>Where the library itself puts it, it hears nothing of that, and believes whatever had happened before and comes in late.</summary>
    public static void PutPointer(Vector2 at)
    {
        Raylib.SetMousePosition((int)at.X + 1, (int)at.Y);
        if (Clicks.Display is var display and not 0)
            _ = XWarpPointer(display, 0, Clicks.Window, 0, 0, 0, 0, (int)at.X, (int)at.Y);
        else
            Raylib.SetMousePosition((int)at.X, (int)at.Y);
    }

    /// <summary>Asks the window manager to let the window cover the whole screen, or to end that. Many don't let a window cover their bars by its size
    /// alone, and some give it a size of their own.</summary>
    public static void FillScreen(bool fills)
    {
        if (Clicks.Display is not (var display and not 0) || Clicks.FindWindow() is not (var window and not 0))
            return;
        const int clientMessage = 33,
            managers = 0x180000;
        // An XClientMessageEvent: each of its fields takes the place of a pointer.
        var message = stackalloc nint[24];
        (message[0], message[4], message[5]) = (clientMessage, window, XInternAtom(display, "_NET_WM_STATE", 0));
        (message[6], message[7], message[8]) = (32, fills ? 1 : 0, XInternAtom(display, "_NET_WM_STATE_FULLSCREEN", 0));
        _ = XSendEvent(display, XDefaultRootWindow(display), 0, managers, message);
    }

    /// <summary>The part of the screen that bars leave to windows; null where there are none.</summary>
    public static (int X, int Y, int Width, int Height)? WorkArea()
    {
        if (OperatingSystem.IsWindows())
        {
            var edges = stackalloc int[4];
            return SystemParametersInfoW(WorkAreaAction, 0, edges, 0) == 0
                ? null
                : (edges[0], edges[1], edges[2] - edges[0], edges[3] - edges[1]);
        }
        if (Clicks.Display is not (var display and not 0))
            return null;
        const nint anyType = 0;
        if (
            XInternAtom(display, "_NET_WORKAREA", 1) is not (var name and not 0)
            || XGetWindowProperty(
                display,
                XDefaultRootWindow(display),
                name,
                0,
                4,
                0,
                anyType,
                out _,
                out _,
                out var count,
                out _,
                out var area
            ) != 0
            || area == null
        )
            return null;
        (int, int, int, int)? found = count < 4 ? null : ((int)area[0], (int)area[1], (int)area[2], (int)area[3]);
        _ = XFree(area);
        return found;
    }
}
