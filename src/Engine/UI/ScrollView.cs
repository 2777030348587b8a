/*
 * Scrolls by moving the panel's transform and shifting its clip offset the opposite way, so the
 * visible window stays put while the content slides. Dragging moves the content at once through
 * MoveRelative, while the wheel only adds momentum; OnLateUpdate plays out momentum and spring
 * targets on unscaled time, a spring target taking precedence. Comparing the content bounds with
 * the clip rectangle decides whether scrolling is possible, how far the content is out of range
 * and where the bars stand. Bars and position drive each other, and _barsMoving breaks that loop.
 */
using System.Numerics;

namespace Vandor.Engine.UI;

public enum DragLimit
{
    None,
    /// <summary>
    /// Content can be pulled past its end and glides back on release, or when coasting has carried
    /// it too far or become slow.
    /// </summary>
    Spring,
    Hard,
}

/// <summary>Component that scrolls a panel's content within its clip area by dragging, wheel and scroll bars.</summary>
public class ScrollView : Component
{
    public bool Horizontal,
        Vertical = true;
    public DragLimit Limit = DragLimit.Spring;
    /// <summary>
    /// Larger values coast longer: speed decays by exp(-175 / Momentum) per second, so 35 halves it
    /// about every 0.14 seconds. Values below 1 count as 1.
    /// </summary>
    public float Momentum = 35,
        WheelFactor = 1;
    public Slider? HorizontalBar,
        VerticalBar;

    internal static readonly List<ScrollView> All = [];

    static ScrollView() => Runtime.OnStart(All.Clear);

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    /// <summary>Whether content that fits can't be dragged.</summary>
    public bool OnlyIfNeeded = true;
    bool _pressed,
        _barsMoving;
    /// <summary>
    /// Target in local position, or null while no spring runs. Pressing, wheel scrolling and
    /// SetDragAmount cancel it.
    /// </summary>
    Vector3? _springTo;
    float _springStrength;
    Action? _springStep;

    public Panel? Panel => Get<Panel>();
    public bool Dragging { get; protected set; }

    /// <summary>Speed of the scrolling content in units per second.</summary>
    public Vector3 CurrentMomentum { get; set; }
    public event Action? DragStarted,
        DragEnded,
        Moved;

    protected void RaiseMoved() => Moved?.Invoke();

    protected void RaiseDragStarted() => DragStarted?.Invoke();

    protected void RaiseDragEnded() => DragEnded?.Invoke();

    /// <summary>Bounds of the content, in the panel's space.</summary>
    public virtual Bounds ContentBounds
    {
        get
        {
            // The first active child sets the bounds, because including it into default bounds
            // would stretch them to the origin. Without active children the result stays default.
            var (found, all) = (false, default(Bounds));
            foreach (var child in Transform.Children)
            {
                if (!child.Owner.Active)
                    continue;
                var part = WidgetBounds.Of(child, Transform);
                if (!found)
                    (found, all) = (true, part);
                else
                    all.Include(part);
            }
            return all;
        }
    }

    protected internal override void OnStarted()
    {
        if (VerticalBar != null)
            VerticalBar.Changed.Add(FollowBars);
        if (HorizontalBar != null)
            HorizontalBar.Changed.Add(FollowBars);
        UpdateBars();
    }

    void FollowBars()
    {
        if (_barsMoving)
            return;
        // The vertical bar is inverted: its value 1 is the top, where the drag amount is 0.
        SetDragAmount(HorizontalBar != null ? HorizontalBar.Value : 0, VerticalBar != null ? 1 - VerticalBar.Value : 0);
    }

    /// <summary>
    /// The clip has its centre in X and Y and its size in Z and W. Both outputs are filled even
    /// when the result is false. An overflow of up to half a unit still counts as fitting, matching
    /// the margin in UpdateBars.
    /// </summary>
    protected bool CanMove(out Bounds content, out Vector4 clip)
    {
        (content, clip) = (ContentBounds, Panel?.FinalClip ?? default);
        return !OnlyIfNeeded || Vertical && content.Size.Y > clip.W + 0.5f || Horizontal && content.Size.X > clip.Z + 0.5f;
    }

    public virtual void ResetPosition()
    {
        StopMoving();
        SetDragAmount(0, 0, updateBars: true);
    }

    /// <summary>Scrolls to a fraction of the content from 0 (top or left) to 1.</summary>
    public virtual void SetDragAmount(float x, float y, bool updateBars = false)
    {
        if (Panel is not { } panel)
            return;
        _springTo = null;
        var (content, clip) = (ContentBounds, panel.FinalClip);
        var way = Vector3.Zero;
        if (Horizontal)
        {
            var spare = MathF.Max(0, content.Size.X - clip.Z);
            way.X = clip.X - clip.Z / 2 - content.Min.X - spare * x;
        }
        if (Vertical)
        {
            var spare = MathF.Max(0, content.Size.Y - clip.W);
            // With a clip centred at 0 and 100 high, and content 300 high whose top is at 50,
            // spare is 200. An amount of 0.5 then gives a way of 50 - 50 + 100 = 100 upwards.
            way.Y = clip.Y + clip.W / 2 - content.Max.Y + spare * y;
        }
        if (content.Size != Vector3.Zero)
            MoveRelative(way);
        // MoveRelative also updates the bars, but it returns early for a zero way and isn't called
        // for empty content.
        if (updateBars)
            UpdateBars();
    }

    /// <summary>Moves the content while the clip area stays in place on the screen.</summary>
    public virtual void MoveRelative(Vector3 way)
    {
        if (way == Vector3.Zero || Panel is not { } panel)
            return;
        Transform.LocalPosition += way;
        panel.ClipOffset -= new Vector2(way.X, way.Y);
        RaiseMoved();
        UpdateBars();
    }

    /// <summary>How far the content has to move to be back within its limits.</summary>
    public Vector3 OffsetInside()
    {
        var (content, clip) = (ContentBounds, Panel?.FinalClip ?? default);
        var way = Vector3.Zero;
        if (Horizontal)
            way.X = Inside(content.Min.X, content.Max.X, clip.X - clip.Z / 2, clip.X + clip.Z / 2, fromLow: true);
        if (Vertical)
            way.Y = Inside(content.Min.Y, content.Max.Y, clip.Y - clip.W / 2, clip.Y + clip.W / 2, fromLow: false);
        return way;

        // Content that fits is aligned to the left or top edge, even if it already lies inside.
        // Larger content only closes a gap: with a clip from -50 to 50 and content from -30 to
        // 170, the result is -20.
        static float Inside(float low, float high, float clipLow, float clipHigh, bool fromLow) =>
            high - low <= clipHigh - clipLow ? (fromLow ? clipLow - low : clipHigh - high)
            : low > clipLow ? clipLow - low
            : high < clipHigh ? clipHigh - high
            : 0;
    }

    /// <summary>Moves the content back within its limits; returns whether that was necessary.</summary>
    public virtual bool RestrictWithinBounds(bool instant)
    {
        var way = OffsetInside();
        if (way.Length() < 0.5f)
            return false;
        if (instant)
        {
            MoveRelative(way);
            CurrentMomentum = default;
        }
        else
            SpringTo(Transform.LocalPosition + way, 13);
        return true;
    }

    public virtual void UpdateBars()
    {
        if (VerticalBar == null && HorizontalBar == null)
            return;
        var (content, clip) = (ContentBounds, Panel?.FinalClip ?? default);
        // Must be set before the bar values change, so that FollowBars ignores changes raised
        // meanwhile.
        _barsMoving = true;
        if (VerticalBar != null)
            VerticalBar.Owner.SetActive(content.Size.Y > clip.W + 0.5f);
        if (HorizontalBar != null)
            HorizontalBar.Owner.SetActive(content.Size.X > clip.Z + 0.5f);
        // Requiring a positive overflow also keeps the division from meeting zero; a bar whose
        // content fits keeps its old value.
        if (VerticalBar != null && content.Size.Y - clip.W is > 0 and var tall)
            VerticalBar.Value = 1 - (content.Max.Y - clip.Y - clip.W / 2) / tall;
        if (HorizontalBar != null && content.Size.X - clip.Z is > 0 and var wide)
            HorizontalBar.Value = (clip.X - clip.Z / 2 - content.Min.X) / wide;
        _barsMoving = false;
    }

    protected internal override void OnPress(bool down) => Press(down);

    protected internal override void OnDrag(Vector2 delta) => Drag(delta);

    public void Press(bool down)
    {
        if (down == _pressed)
            return;
        _pressed = down;
        if (down)
        {
            CurrentMomentum = default;
            _springTo = null;
            return;
        }
        // If a spring starts here, it clears the momentum. Otherwise the momentum from the drag
        // remains and the content coasts on.
        if (Limit == DragLimit.Spring && CanMove(out _, out _))
            RestrictWithinBounds(instant: false);
        if (!Dragging)
            return;
        // Cleared before the event, so handlers already see Dragging as false.
        Dragging = false;
        RaiseDragEnded();
    }

    public void Drag(Vector2 delta)
    {
        if (!CanMove(out _, out _))
            return;
        if (!Dragging)
        {
            Dragging = true;
            RaiseDragStarted();
        }
        var way = new Vector3(Horizontal ? delta.X : 0, Vertical ? delta.Y : 0, 0);
        // Beyond its end the content follows at half speed, so that the player feels the end.
        if (Limit == DragLimit.Spring && OffsetInside().Length() > 1)
            way *= 0.5f;
        MoveRelative(way);
        // Blends 40% of the newest speed into the old one: 10 units in 0.02 seconds are 500 per
        // second, which raises a momentum of 0 to 200. A zero frame time would divide by zero.
        if (Clock.UnscaledDelta > 0)
            CurrentMomentum = Vector3.Lerp(CurrentMomentum, way / Clock.UnscaledDelta, 0.4f);
        if (Limit == DragLimit.Hard)
            RestrictWithinBounds(instant: true);
    }

    public void Scroll(float turn)
    {
        if (!CanMove(out _, out _))
            return;
        _springTo = null;
        var way = -turn * WheelFactor * 700;
        // The vertical axis wins when both are enabled; the wheel moves content sideways only if
        // Vertical is off.
        CurrentMomentum += Vertical ? new Vector3(0, way, 0) : new Vector3(-way, 0, 0);
    }

    public void StopMoving()
    {
        CurrentMomentum = default;
        _springTo = null;
    }

    /// <summary>Scrolls smoothly to a local position of the panel.</summary>
    public void SpringTo(Vector3 position, float strength = 8, Action? step = null)
    {
        (_springTo, _springStrength, _springStep) = (position, strength, step);
        CurrentMomentum = default;
    }

    protected internal override void OnLateUpdate()
    {
        var delta = Clock.UnscaledDelta;
        if (_springTo is { } target)
        {
            // Covers a share of the remaining way, 16% at strength 8 and 0.02 seconds. The cap of
            // 1 prevents overshooting in long frames.
            var way = (target - Transform.LocalPosition) * MathF.Min(1, _springStrength * delta);
            if ((target - Transform.LocalPosition).Length() < 0.5f)
            {
                way = target - Transform.LocalPosition;
                // Cleared before the move and the step callback, so either may start a new spring
                // that survives.
                _springTo = null;
            }
            MoveRelative(way);
            _springStep?.Invoke();
            return;
        }
        if (_pressed)
        {
            // Momentum fades while the pointer is held, so a pause before release leaves little
            // coasting.
            CurrentMomentum *= MathF.Max(0, 1 - delta * 9);
            return;
        }
        if (CurrentMomentum.Length() < 5)
        {
            CurrentMomentum = default;
            return;
        }
        MoveRelative(CurrentMomentum * delta);
        CurrentMomentum *= MathF.Exp(-delta * 175 / MathF.Max(1, Momentum));
        // Spring lets coasting content overshoot by 40 units before pulling it back, whereas Hard
        // corrects at half a unit, instantly. Below a speed of 60, Spring pulls back smaller
        // overshoots too.
        if (Limit != DragLimit.None && OffsetInside().Length() > (Limit == DragLimit.Hard ? 0.5f : 40))
            RestrictWithinBounds(Limit == DragLimit.Hard);
        else if (Limit == DragLimit.Spring && CurrentMomentum.Length() < 60)
            RestrictWithinBounds(instant: false);
    }
}
