using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Collider that makes a widget touchable, independent of what is visible. The topmost area under the pointer gets the whole
/// touch.</summary>
public sealed class TouchArea : Collider
{
    public Vector3 Size = new(100, 100, 0);

    /// <summary>Whether the area always has the size of the widget on the same object.</summary>
    public bool FitsWidget = true;

    internal static readonly List<TouchArea> All = [];

    static TouchArea() => Runtime.OnStart(All.Clear);

    /// <summary>When the area appeared or last got another meaning.</summary>
    internal (int Frame, double Time) ShownSince { get; private set; }

    protected internal override void OnEnabled()
    {
        All.Add(this);
        ShowAnew();
    }

    /// <summary>Whether the area has been visible long enough for the player to read what it does.</summary>
    public bool IsRead => Events.Seen - ShownSince.Time >= Events.ReadingTime;

    /// <summary>Call when a tap gets another meaning. Taps are then ignored until the player has had time to read it.</summary>
    public void ShowAnew() => ShownSince = (Clock.Frame, Events.Seen);

    /// <summary>Call when a row or popup now shows something else: all its areas get another meaning.</summary>
    public static void ShowAnew(SceneObject root)
    {
        foreach (var area in root.GetAllInChildren<TouchArea>())
            area.ShowAnew();
    }

    protected internal override void OnDisabled() => All.Remove(this);

    internal (Vector3 Center, Vector3 Size) Box =>
        FitsWidget && Get<Widget>() is { } widget ? (widget.LocalCenter, new Vector3(widget.Width, widget.Height, 0)) : (Center, Size);
    public override Bounds WorldBounds
    {
        get
        {
            var (center, size) = Box;
            return new(Transform.LocalToWorld(center), size * Transform.Scale / 2);
        }
    }

    public event Action? Tapped;
    public event Action<bool>? Pressed,
        Hovered,
        Selected;
    public event Action? DragStarted,
        DragEnded;

    /// <summary>Raised for each movement of a drag, with the distance in units of the interface root.</summary>
    public event Action<Vector2>? Dragged;
    public event Action<float>? Wheel;

    // Calls the hook on the object's components. The area's own events are raised after that.
    void Tell(Action<Component> hook, string name, Component? but = null)
    {
        var components = Owner.Parts;
        for (var i = 0; i < components.Count; i++)
            if (components[i].Running && !ReferenceEquals(components[i], but))
                Lifecycle.Call(components[i], hook, name);
    }

    internal bool TakesDrags =>
        Dragged is not null
        || Owner.Get<Slider>() is not null
        || Owner.Get<ScrollView>() is not null
        || Owner.Get<DragRelay>() is not null
        || Owner.Get<TextInput>() is not null;

    internal void RaiseTapped()
    {
        if (Owner.Get<Button>() is { Interactable: false })
            return;
        // A toggle changes first, so that the other handlers see its new value and can undo the change.
        var toggle = Owner.Get<Toggle>();
        if (toggle is { Running: true })
            Lifecycle.Call(toggle, static c => c.OnTap(), "OnTap");
        Tell(static c => c.OnTap(), "OnTap", but: toggle);
        Tapped?.Invoke();
    }

    internal void RaisePressed(bool down)
    {
        if (down)
            Tell(static c => c.OnPress(true), "OnPress");
        else
            Tell(static c => c.OnPress(false), "OnPress");
        Pressed?.Invoke(down);
    }

    internal void RaiseHovered(bool over)
    {
        if (over)
            Tell(static c => c.OnHover(true), "OnHover");
        else
            Tell(static c => c.OnHover(false), "OnHover");
        Hovered?.Invoke(over);
    }

    internal void RaiseSelected(bool selected)
    {
        if (selected)
            Tell(static c => c.OnSelect(true), "OnSelect");
        else
            Tell(static c => c.OnSelect(false), "OnSelect");
        Selected?.Invoke(selected);
    }

    internal void RaiseDragStarted()
    {
        Tell(static c => c.OnDragStart(), "OnDragStart");
        DragStarted?.Invoke();
    }

    internal void RaiseDragEnded()
    {
        Tell(static c => c.OnDragEnd(), "OnDragEnd");
        DragEnded?.Invoke();
    }

    internal void RaiseDragged(Vector2 delta)
    {
        Tell(c => c.OnDrag(delta), "OnDrag");
        Dragged?.Invoke(delta);
    }

    internal void RaiseWheel(float turn)
    {
        Tell(c => c.OnWheel(turn), "OnWheel");
        Wheel?.Invoke(turn);
    }
}
