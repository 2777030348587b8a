using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>
/// What lies in front of what, from back to front. Within a layer, whatever has shown last is in front. Panels without one are the screen
/// itself, and lie behind all of these by their depths.
/// </summary>
public enum ScreenLayer
{
    None,

    /// <summary>What comes by itself and leaves the player at what he does.</summary>
    Aside,
    Talk,

    /// <summary>The bar over windows and talks.</summary>
    Bar,
    Popup,
    Lesson,

    /// <summary>What is told in front of whatever is open.</summary>
    Notice,
    Tools,
    Film,
    Question,
    Warning,
    Loading,
}

/// <summary>Draws the widgets below it, up to the next panel, with one alpha and one clip area.</summary>
public sealed class Panel : Component
{
    [Field]
    float _alpha = 1;

    [Field]
    int _depth,
        _sortingOrder;

    [Field]
    ScreenLayer _front;
    Panel? _among;
    static int _raised;

    public float Alpha
    {
        get => _alpha;
        set => _alpha = Maths.Clamp01(value);
    }
    public int Depth
    {
        get => _depth;
        set
        {
            if (_depth != value)
            {
                _depth = value;
                UISystem.HierarchyChanged();
            }
        }
    }

    /// <summary>
    /// The layer in which it lies, with all panels below it; None, that of the panel around it. Depths count only among the panels that lie
    /// in it together.
    /// </summary>
    public ScreenLayer Front
    {
        get => _front;
        set
        {
            _front = value;
            Raise();
        }
    }

    /// <summary>It hangs somewhere else, but is drawn among the panels of this one.</summary>
    public Panel? Among
    {
        get => _among;
        set
        {
            if (!ReferenceEquals(_among, value))
            {
                _among = value;
                UISystem.HierarchyChanged();
            }
        }
    }

    /// <summary>Brings it before everything else in its layer.</summary>
    public void Raise()
    {
        Raised = _front == ScreenLayer.None ? 0 : ++_raised;
        UISystem.HierarchyChanged();
    }

    /// <summary>A coarser key above all depths.</summary>
    public int SortingOrder
    {
        get => _sortingOrder;
        set
        {
            if (_sortingOrder != value)
            {
                _sortingOrder = value;
                UISystem.HierarchyChanged();
            }
        }
    }
    public bool Clips;

    /// <summary>Centre x, y and size of the clip area, in local units.</summary>
    public Vector4 ClipArea = new(0, 0, 200, 200);
    public Vector2 ClipOffset;
    public Vector2 ClipSoftness;

    /// <summary>The clip area after its offset, around which children are laid out.</summary>
    public Vector4 FinalClip => new(ClipArea.X + ClipOffset.X, ClipArea.Y + ClipOffset.Y, ClipArea.Z, ClipArea.W);

    /// <summary>Draw order numbers of its first and last draw call.</summary>
    public int FirstDrawOrder { get; internal set; } = 3000;
    public int LastDrawOrder { get; internal set; } = 3000;
    public event Action<int>? DrawCallAdded;

    internal void RaiseDrawCallAdded(int order) => DrawCallAdded?.Invoke(order);

    internal List<Widget> Widgets = [],
        WidgetsBefore = [];
    internal readonly List<DrawCall> Calls = [];

    /// <summary>Its place among all that are drawn; the last is nearest.</summary>
    public int Place { get; internal set; }
    internal (ScreenLayer Layer, int Raised) Ground;
    internal int Order,
        Raised,
        DrawnCalls,
        DrawnGlyphs;
    internal bool MustDraw = true;
    internal Vector4 DrawnClip;
    internal Panel? Outer;
    internal Component? Above;

    protected internal override void OnEnabled() => Raise();

    protected internal override void OnDisabled() => UISystem.HierarchyChanged();

    /// <summary>Settles the layer in which it lies, and when that came to the front.</summary>
    internal void FindGround()
    {
        var lies = this;
        while (lies._front == ScreenLayer.None && (lies._among is { Running: true } ? lies._among : lies.Outer) is { } around)
            lies = around;
        Ground = (lies._front, lies.Raised);
    }

    protected internal override void OnDestroyed() => (Widgets, WidgetsBefore) = ([], []);

    /// <summary>Whether a point of the world lies inside the clip areas of this panel and those around it.</summary>
    public bool Sees(Vector3 worldPoint)
    {
        for (
            var panel = this;
            panel != null;
            panel = panel!.Transform.Parent == null ? null : panel.Transform.Parent!.GetInParents<Panel>(inactive: true)
        )
        {
            if (!panel!.Clips)
                continue;
            var (point, clip) = (panel.Transform.WorldToLocal(worldPoint), panel.FinalClip);
            if (MathF.Abs(point.X - clip.X) > clip.Z / 2 || MathF.Abs(point.Y - clip.Y) > clip.W / 2)
                return false;
        }
        return true;
    }

    /// <summary>Whether any of the widget is inside the clip area.</summary>
    public bool Sees(Widget widget)
    {
        if (!Clips)
            return true;
        Span<Vector3> corners = stackalloc Vector3[4];
        widget.GetCorners(corners);
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in corners)
        {
            var local = Transform.WorldToLocal(corner);
            (low, high) = (Vector2.Min(low, new Vector2(local.X, local.Y)), Vector2.Max(high, new Vector2(local.X, local.Y)));
        }
        var clip = FinalClip;
        return high.X > clip.X - clip.Z / 2 && low.X < clip.X + clip.Z / 2 && high.Y > clip.Y - clip.W / 2 && low.Y < clip.Y + clip.W / 2;
    }
}

/// <summary>The interface's scale: 720 units high, as wide as the window allows, in a space 2 units high around its camera.
/// A window narrower than 16:9 gets more units instead of less room: 1280 always fit beside each other.</summary>
public sealed class UIRoot : Component
{
    const float Least = 720,
        LeastWidth = 1280;
    static readonly List<UIRoot> All = [];

    static UIRoot() => Runtime.OnStart(All.Clear);

    public static float Height => MathF.Max(Least, LeastWidth * Runtime.Platform.Height / Math.Max(1, Runtime.Platform.Width));

    /// <summary>World units of one unit of the interface.</summary>
    public static float Unit => 2 / Height;

    /// <summary>Units of the interface in one pixel of the screen.</summary>
    public static float PerPixel => Height / Math.Max(1, Runtime.Platform.Height);
    public static float WidthNow => Height * Runtime.Platform.Width / Math.Max(1, Runtime.Platform.Height);

    protected internal override void OnCreated()
    {
        All.Add(this);
        Transform.LocalScale = new Vector3(Unit);
    }

    protected internal override void OnDestroyed() => All.Remove(this);

    internal static void FitAll()
    {
        foreach (var root in All)
            root.Transform.LocalScale = new Vector3(Unit);
    }
}

/// <summary>Keeps its object at a side of the root, or of another widget, with an offset.</summary>
public sealed class Anchor : Component
{
    public Pivot Side = Pivot.Center;
    public Vector2 Offset;
    public Widget? Container;

    internal static readonly List<Anchor> Enabled_ = [];

    static Anchor() => Runtime.OnStart(Enabled_.Clear);

    protected internal override void OnEnabled()
    {
        Enabled_.Add(this);
        Apply();
    }

    protected internal override void OnDisabled() => Enabled_.Remove(this);

    public void Apply()
    {
        var area = AreaOf(this, Container);
        var side = new Vector2((int)Side % 3 * 0.5f, 1 - (int)Side / 3 * 0.5f);
        var place = new Vector2(area.X + (area.Z - area.X) * side.X, area.Y + (area.W - area.Y) * side.Y) + Offset;
        Transform.LocalPosition = new Vector3(place, Transform.LocalPosition.Z);
    }

    /// <summary>Left, bottom, right, top of the container, or of the whole screen, seen from the component's parent.</summary>
    internal static Vector4 AreaOf(Component component, Widget? container)
    {
        var parent = component.Transform.Parent;
        if (container != null)
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            container!.GetCorners(corners);
            var (low, high) = parent is null
                ? (corners[0], corners[2])
                : (parent.WorldToLocal(corners[0]), parent.WorldToLocal(corners[2]));
            return new Vector4(low.X, low.Y, high.X, high.Y);
        }
        var root = component.GetInParents<UIRoot>(inactive: true);
        var (width, height) = (UIRoot.WidthNow / 2, UIRoot.Height / 2f);
        if (root == null || parent is null)
            return new Vector4(-width, -height, width, height);
        var (from, to) = (
            parent.WorldToLocal(root!.Transform.LocalToWorld(new Vector3(-width, -height, 0))),
            parent.WorldToLocal(root.Transform.LocalToWorld(new Vector3(width, height, 0)))
        );
        return new Vector4(from.X, from.Y, to.X, to.Y);
    }
}

/// <summary>Stretches its widget, or its panel's clip area, over the root or a container, less margins (left, top, right, bottom).</summary>
public sealed class Stretch : Component
{
    public bool Horizontal = true,
        Vertical = true;
    public Vector4 Margins;
    public Widget? Container;

    internal static readonly List<Stretch> Enabled_ = [];

    static Stretch() => Runtime.OnStart(Enabled_.Clear);

    protected internal override void OnEnabled()
    {
        Enabled_.Add(this);
        Apply();
    }

    protected internal override void OnDisabled() => Enabled_.Remove(this);

    /// <summary>What is lost in sums of corners adds nothing to a length that is whole.</summary>
    static int Whole(float length) => (int)MathF.Ceiling(length - 0.01f);

    public void Apply()
    {
        var area = Anchor.AreaOf(this, Container);
        area = new Vector4(area.X + Margins.X, area.Y + Margins.W, area.Z - Margins.Z, area.W - Margins.Y);
        if (Get<Widget>() is { } widget)
        {
            if (Horizontal)
                widget.Width = Whole(area.Z - area.X);
            if (Vertical)
                widget.Height = Whole(area.W - area.Y);
            var offset = widget.PivotOffset;
            var place = Transform.LocalPosition;
            if (Horizontal)
                place.X = area.X + (area.Z - area.X) * offset.X;
            if (Vertical)
                place.Y = area.Y + (area.W - area.Y) * offset.Y;
            Transform.LocalPosition = place;
        }
        else if (Get<Panel>() is { } panel)
            panel.ClipArea = new Vector4(
                (area.X + area.Z) / 2 - Transform.LocalPosition.X,
                (area.Y + area.W) / 2 - Transform.LocalPosition.Y,
                area.Z - area.X,
                area.W - area.Y
            );
    }
}
