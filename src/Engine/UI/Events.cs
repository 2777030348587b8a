using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Turns touches, the mouse and the wheel into events of the topmost touch area.</summary>
public static class Events
{
    public static SceneObject? Hovered { get; private set; }
    public static SceneObject? Selected { get; set; }
    public static SceneObject? PressedObject { get; private set; }
    /// <summary>What the last touch hit, and where, in the object's own space.</summary>
    public static Collider? LastHit { get; private set; }
    public static Vector3 LastHitPoint { get; private set; }
    /// <summary>Where the current event's touch is, in pixels from the bottom left.</summary>
    public static Vector2 TouchPosition { get; private set; }
    /// <summary>-1 for the mouse, else the finger.</summary>
    public static int TouchId { get; private set; }
    /// <summary>True when the pointer is over a touch area of the interface, other than the catcher behind all windows.</summary>
    public static bool OverInterface => false;
    /// <summary>Called from a press or drag handler: no tap will follow this touch.</summary>
    public static void CancelTap() { }
    /// <summary>Off, nothing is touched.</summary>
    public static bool Enabled { get; set; } = true;

    internal static void Run() { }
}

/// <summary>Settles sizes, anchors and draw lists before drawing.</summary>
static class Layouting
{
    public static void Settle() { }
}
