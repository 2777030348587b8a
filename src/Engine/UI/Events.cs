using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Turns touches, the mouse and the wheel into events of the topmost touch area.</summary>
public static class Events
{
    const float DragBegins = 8;

    /// <summary>Seconds that a player needs to notice a new button. Earlier clicks weren't meant for it.</summary>
    internal const double ReadingTime = 0.5;
    const double SlowestDouble = 0.8;
    const float LongestLook = 0.1f;

    /// <summary>Seconds of frames shown to the player so far. A long frame counts only in part: meanwhile the player still sees the frame
    /// before it, and his clicks are processed late.</summary>
    internal static double Seen { get; private set; }

    sealed class Finger
    {
        public int Id;
        public TouchArea? Pressed;
        public Vector2 Start,
            Last;
        public bool Dragging,
            NoTap;

        /// <summary><see cref="TouchArea.ShownSince"/> of the pressed area at the time of the press. If it has changed at the release, the
        /// button has got another meaning.</summary>
        public (int Frame, double Time) Meaning;

        /// <summary>The list around the pressed row, if the row doesn't use drags itself.</summary>
        public ScrollView? View;
    }

    static readonly List<Finger> Fingers = [];
    static TouchArea? _hovered,
        _under;
    static SceneObject? _selected;
    static Finger? _current;

    // Position of the resting pointer and the frame in which it came to rest; position, time and area of the last press.
    static Vector2 _restPlace,
        _pressPlace;
    static int _restsSince;
    static double _pressedAt = double.NegativeInfinity;
    static TouchArea? _pressedLast;

    static Events() =>
        Runtime.OnStart(static () =>
        {
            Fingers.Clear();
            _hovered = _under = null;
            _selected = null;
            _current = null;
            _pressedLast = null;
            (_restPlace, _restsSince, _pressedAt) = (new(float.PositiveInfinity), 0, double.NegativeInfinity);
            LastHit = null;
            Enabled = true;
        });

    public static SceneObject? Hovered => _hovered == null ? null : _hovered.Owner;
    public static SceneObject? PressedObject => _current?.Pressed is { Destroyed: false } area ? area.Owner : null;

    public static SceneObject? Selected
    {
        get => _selected == null ? null : _selected;
        set
        {
            if (_selected == value)
                return;
            var before = _selected;
            _selected = value;
            if (before != null && before.Get<TouchArea>() is { } old)
                old.RaiseSelected(false);
            if (value != null && value.Get<TouchArea>() is { } area)
                area.RaiseSelected(true);
        }
    }

    /// <summary>The collider that the last touch hit, and the point in that object's own space.</summary>
    public static Collider? LastHit { get; private set; }
    public static Vector3 LastHitPoint { get; private set; }

    /// <summary>Position of the current event's touch, in pixels from the bottom left.</summary>
    public static Vector2 TouchPosition { get; private set; }

    /// <summary>Number of the finger, or 0 for the mouse.</summary>
    public static int TouchId { get; private set; }

    /// <summary>True when the pointer is over a touch area other than the catcher behind all windows.</summary>
    public static bool OverInterface
    {
        get
        {
            // A drag belongs to the area where it began, wherever the pointer is now.
            var area = MouseHolds ?? _under;
            return area != null && !IsCatcher(area);
        }
    }

    static bool IsCatcher(TouchArea area) => area.Owner.Tag.Equals("TouchCatcher", StringComparison.Ordinal);

    /// <summary>Whether the area is the world behind all windows, or a map on which a click sends the hero off as well.</summary>
    static bool IsGround(TouchArea area) => IsCatcher(area) || area.Owner.Tag.Equals("Ground", StringComparison.Ordinal);

    /// <summary>While false, touches and clicks are ignored.</summary>
    public static bool Enabled { get; set; } = true;

    /// <summary>The topmost touch area at a screen position, or null if there is none.</summary>
    public static TouchArea? Pick(Vector2 point, out Vector3 localPoint)
    {
        localPoint = default;
        TouchArea? best = null;
        var bestKey = (Camera: float.NegativeInfinity, Panel: -2, Depth: int.MinValue, Order: int.MinValue);
        UISystem.Order();
        foreach (var camera in Camera.All)
        {
            if (camera.Target is not null || camera.Depth < bestKey.Camera)
                continue;
            var ray = camera.ScreenToRay(point);
            foreach (var area in TouchArea.All)
            {
                if ((camera.Mask & 1 << area.Owner.Layer) == 0 || !Hits(area, ray, out var local))
                    continue;
                var widget = area.Get<Widget>();
                var panel = widget?.DrawnBy ?? area.GetInParents<Panel>();
                if (panel is not null && !panel.Sees(area.Transform.LocalToWorld(local)))
                    continue;
                var place = panel is { Running: true } ? panel.Place : -1;
                var key = (camera.Depth, place, widget?.Depth ?? int.MinValue + 1, widget?.Order ?? 0);
                if (best is not null && key.CompareTo(bestKey) <= 0)
                    continue;
                (best, bestKey, localPoint) = (area, key, local);
            }
        }
        return best;
    }

    static bool Hits(TouchArea area, Ray ray, out Vector3 local)
    {
        local = default;
        if (!Matrix4x4.Invert(area.Transform.World, out var inverse))
            return false;
        var (from, direction) = (Vector3.Transform(ray.Origin, inverse), Vector3.TransformNormal(ray.Direction, inverse));
        if (MathF.Abs(direction.Z) < 1e-9f)
            return false;
        var (center, size) = area.Box;
        var way = (center.Z - from.Z) / direction.Z;
        if (way < 0)
            return false;
        local = from + direction * way;
        return MathF.Abs(local.X - center.X) <= size.X / 2 && MathF.Abs(local.Y - center.Y) <= size.Y / 2;
    }

    internal static void Run()
    {
        Seen += Math.Min(Clock.UnscaledDelta, LongestLook);
        if (!IsNear(Input.Mouse, _restPlace))
            (_restPlace, _restsSince) = (Input.Mouse, Clock.Frame);
        var point = Vector3.Zero;
        var over = _under = Enabled ? Pick(Input.Mouse, out point) : null;
        // While an area is held down, no other area is hovered: dragging a slider's thumb must not highlight buttons on the way.
        if (MouseHolds is { } held && !ReferenceEquals(over, held))
            over = null;
        if (!ReferenceEquals(over, _hovered))
        {
            var before = _hovered;
            _hovered = over;
            if (before != null)
                before.RaiseHovered(false);
            if (over != null)
                over.RaiseHovered(true);
        }
        for (var i = 0; i < Input.Touches.Count; i++)
            Run(Input.Touches[i]);
        if (Input.Wheel.Y == 0 || !Enabled)
            return;
        for (var t = _hovered == null ? null : _hovered.Transform; t is not null; t = t.Parent)
        {
            if (t.Owner.Get<ScrollView>() is { } view)
            {
                view.Scroll(Input.Wheel.Y);
                return;
            }
            if (t.Owner.Get<DragRelay>() is { View: { } relayed })
            {
                relayed.Scroll(Input.Wheel.Y);
                return;
            }
        }
        if (_hovered == null)
            return;
        if (ReferenceEquals(_hovered, _under) && ListOver(_hovered, point) is { } list)
            list.Scroll(Input.Wheel.Y);
        else
            _hovered.RaiseWheel(Input.Wheel.Y);
    }

    /// <summary>The list at this point, if the touch area is the frame behind it: a touch between two rows hits the frame, but is meant for
    /// the list.</summary>
    static ScrollView? ListOver(TouchArea area, Vector3 point)
    {
        if (IsCatcher(area) || (area.Get<Widget>()?.DrawnBy ?? area.GetInParents<Panel>()) is not { } frame)
            return null;
        foreach (var view in ScrollView.All)
            if (
                view.Panel is { Running: true, Clips: true } panel
                && panel.Transform.IsBelow(frame.Transform)
                && panel.Sees(area.Transform.LocalToWorld(point))
            )
                return view;
        return null;
    }

    static TouchArea? MouseHolds
    {
        get
        {
            foreach (var finger in Fingers)
                if (finger.Id == 0 && finger.Pressed != null)
                    return finger.Pressed;
            return null;
        }
    }

    static void Run(Touch touch)
    {
        var finger = Fingers.Find(f => f.Id == touch.Finger);
        if (finger is null)
            Fingers.Add(finger = new Finger { Id = touch.Finger });
        (_current, TouchPosition, TouchId) = (finger, touch.Position, touch.Finger);
        switch (touch.Phase)
        {
            case TouchPhase.Began when Enabled:
                Press(finger, touch.Position);
                break;
            case TouchPhase.Moved or TouchPhase.Stationary:
                Move(finger, touch.Position);
                break;
            case TouchPhase.Ended or TouchPhase.Canceled:
                Move(finger, touch.Position);
                Release(finger, touch.Phase == TouchPhase.Ended);
                break;
        }
        _current = null;
    }

    static bool IsNear(Vector2 a, Vector2 b) => (a - b).Length() * UIRoot.PerPixel <= DragBegins;

    /// <summary>Whether the player can have meant this area. Rejects clicks on a button that has just appeared under the resting pointer,
    /// and the second half of a double click if the first half has uncovered another area.</summary>
    static bool IsMeant(TouchArea? area, int finger, Vector2 position)
    {
        // The last click has given the same button a new meaning, such as a skill's next level or undoing the action.
        var hasChanged = area != null && ReferenceEquals(area, _pressedLast) && area.ShownSince.Time > _pressedAt;
        // These cases also reject slow double clicks: a mistaken second click would pay twice or send the hero off, and a rejected one only
        // has to be repeated.
        var time = hasChanged || area != null && IsGround(area) ? SlowestDouble : ReadingTime;
        var isSecond = Seen - _pressedAt < time && IsNear(position, _pressPlace) && (hasChanged || !ReferenceEquals(area, _pressedLast));
        var isNew = finger == 0 && area != null && area.ShownSince.Frame >= _restsSince && !area.IsRead;
        (_pressedAt, _pressPlace, _pressedLast) = (Seen, position, area);
        // The pointer trembles around the position of a press; that doesn't count as movement.
        if (finger == 0)
            _restPlace = position;
        return !isSecond && !isNew;
    }

    static void Press(Finger finger, Vector2 position)
    {
        finger.Pressed = Pick(position, out var point);
        (finger.Start, finger.Last, finger.Dragging) = (position, position, false);
        finger.NoTap = !IsMeant(finger.Pressed, finger.Id, position);
        (LastHit, LastHitPoint) = (finger.Pressed, point);
        if (finger.Pressed == null)
        {
            Selected = null;
            return;
        }
        finger.View = finger.Pressed.TakesDrags ? null : finger.Pressed.GetInParents<ScrollView>() ?? ListOver(finger.Pressed, point);
        if (finger.View != null)
            finger.View.Press(true);
        finger.Pressed.RaisePressed(true);
        if (finger.Pressed != null)
            finger.Meaning = finger.Pressed.ShownSince;
        Selected = finger.Pressed == null ? null : finger.Pressed.Owner;
    }

    static void Move(Finger finger, Vector2 position)
    {
        if (finger.Pressed == null || position == finger.Last)
            return;
        var perPixel = UIRoot.PerPixel;
        if (!finger.Dragging && (position - finger.Start).Length() * perPixel > DragBegins)
        {
            finger.Dragging = true;
            finger.Pressed.RaiseDragStarted();
            finger.Last = finger.Start;
        }
        if (!finger.Dragging || finger.Pressed == null)
            return;
        var delta = (position - finger.Last) * perPixel;
        finger.Last = position;
        finger.Pressed.RaiseDragged(delta);
        if (finger.View != null)
            finger.View.Drag(delta);
    }

    static void Release(Finger finger, bool taps)
    {
        var area = finger.Pressed;
        finger.Pressed = null;
        if (finger.View != null)
            finger.View.Press(false);
        finger.View = null;
        if (area == null)
            return;
        // If an answer from the server changed the button's meaning while it was held down, the release isn't a tap.
        var isSame = area.ShownSince == finger.Meaning;
        area.RaisePressed(false);
        if (finger.Dragging)
        {
            if (area != null)
                area.RaiseDragEnded();
        }
        else if (
            taps
            && isSame
            && !finger.NoTap
            && area != null
            && area.ActiveAndEnabled
            && ReferenceEquals(Pick(TouchPosition, out _), area)
        )
            area.RaiseTapped();
        finger.Dragging = false;
    }
}
