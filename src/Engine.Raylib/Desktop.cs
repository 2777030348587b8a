using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Calls to the operating system for keyboard, pointer and screen that the drawing library doesn't offer.</summary>
static unsafe partial class Desktop
{
    // Scan codes of the keys in Keyboard.Places.
    static readonly int[] Codes = [0x0c, 0x0d, .. Enumerable.Range(0x10, 12), .. Enumerable.Range(0x1e, 12), .. Enumerable.Range(0x2b, 11)];

    // X11 adds this number to the scan codes.
    const int FirstCode = 8;

    // X11 keysyms: Latin letters up to the first number are their own code; others are their Unicode code plus the second number.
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

    [LibraryImport("imm32")]
    private static partial int ImmAssociateContextEx(nint window, nint context, uint how);

    /// <summary>Allows the input method for Korean and other scripts only while the player writes. On Windows it would otherwise keep all
    /// letter keys from the game.</summary>
    public static void Compose(bool composes)
    {
        const uint usual = 0x10;
        if (OperatingSystem.IsWindows())
            _ = ImmAssociateContextEx((nint)Raylib.GetWindowHandle(), 0, composes ? usual : 0);
    }

    /// <summary>The characters of the player's keyboard at the positions of <see cref="Keyboard.Places"/>.</summary>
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

        // Keys of other scripts and dead keys (accents that wait for a letter) keep their American name.
        static void Put(ref char letter, nuint found)
        {
            if (found is > ' ' and < 0x250 and not (>= 0x7f and <= 0xa0))
                letter = char.ToLowerInvariant((char)found);
        }
    }

    /// <summary>Makes the window receive the pointer's events wherever it is. Without this, hiding the pointer would end the grab of a
    /// pressed button, and its release outside the window would be missed.</summary>
    public static void FollowPointer(bool follows)
    {
        if (Clicks.Display is not (var display and not 0))
            return;
        if (follows)
            _ = XGrabPointer(display, Clicks.Window, 1, ButtonsAndMoves, 1, 1, 0, 0, 0);
        else
            _ = XUngrabPointer(display, 0);
    }

    /// <summary>Moves the pointer through the X server, so that the library gets an event for it. After a move by the library itself there
    /// is none, and older events that arrive late would overwrite the position.</summary>
    public static void PutPointer(Vector2 at)
    {
        Raylib.SetMousePosition((int)at.X + 1, (int)at.Y);
        if (Clicks.Display is var display and not 0)
            _ = XWarpPointer(display, 0, Clicks.Window, 0, 0, 0, 0, (int)at.X, (int)at.Y);
        else
            Raylib.SetMousePosition((int)at.X, (int)at.Y);
    }

    /// <summary>Asks the window manager to start or end full screen for the window. Many don't let a window cover their bars by its size
    /// alone, and some give it another size.</summary>
    public static void FillScreen(bool fills)
    {
        if (Clicks.Display is not (var display and not 0) || Clicks.FindWindow() is not (var window and not 0))
            return;
        const int clientMessage = 33,
            managers = 0x180000;
        // An XClientMessageEvent, in which each field is as wide as a pointer.
        var message = stackalloc nint[24];
        (message[0], message[4], message[5]) = (clientMessage, window, XInternAtom(display, "_NET_WM_STATE", 0));
        (message[6], message[7], message[8]) = (32, fills ? 1 : 0, XInternAtom(display, "_NET_WM_STATE_FULLSCREEN", 0));
        _ = XSendEvent(display, XDefaultRootWindow(display), 0, managers, message);
    }

    /// <summary>The part of the screen that isn't covered by taskbars, or null if unknown.</summary>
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
