using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Layers of the screen, from back to front. Within a layer, the panel shown last is in front. Panels without a layer belong to
/// the main screen and lie behind all layers, sorted by depth.</summary>
public enum ScreenLayer
{
    None,

    /// <summary>Things that appear by themselves and don't interrupt the player.</summary>
    Aside,
    Talk,

    /// <summary>The top bar, in front of windows and dialogues.</summary>
    Bar,
    Popup,
    Lesson,

    /// <summary>Messages shown in front of whatever is open.</summary>
    Notice,
    Tools,
    Film,
    Question,
    Warning,
    Loading,
}

/// <summary>Component that draws the widgets below it, down to the next panel, with a common alpha and clip area.</summary>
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

    /// <summary>The layer of this panel and all panels below it. With None, they lie in the layer of the outer panel, in which their depths
    /// count.</summary>
    public ScreenLayer Front
    {
        get => _front;
        set
        {
            _front = value;
            Raise();
        }
    }

    /// <summary>Another panel whose layer this one joins, although it isn't below that panel in the tree.</summary>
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

    /// <summary>Brings the panel to the front of its layer.</summary>
    public void Raise()
    {
        Raised = _front == ScreenLayer.None ? 0 : ++_raised;
        UISystem.HierarchyChanged();
    }

    /// <summary>Takes precedence over the depth in the drawing order.</summary>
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

    /// <summary>Centre (x, y) and size of the clip area, in local units.</summary>
    public Vector4 ClipArea = new(0, 0, 200, 200);
    public Vector2 ClipOffset;
    public Vector2 ClipSoftness;

    /// <summary>The clip area including its offset. Children are arranged within it.</summary>
    public Vector4 FinalClip => new(ClipArea.X + ClipOffset.X, ClipArea.Y + ClipOffset.Y, ClipArea.Z, ClipArea.W);

    /// <summary>Order numbers of the panel's first and last draw call.</summary>
    public int FirstDrawOrder { get; internal set; } = 3000;
    public int LastDrawOrder { get; internal set; } = 3000;
    public event Action<int>? DrawCallAdded;

    internal void RaiseDrawCallAdded(int order) => DrawCallAdded?.Invoke(order);

    internal List<Widget> Widgets = [],
        WidgetsBefore = [];
    internal readonly List<DrawCall> Calls = [];

    /// <summary>Position in the drawing order of all panels; the last one is in front.</summary>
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

    /// <summary>Finds the panel's layer, and when that was last raised.</summary>
    internal void FindGround()
    {
        var lies = this;
        while (lies._front == ScreenLayer.None && (lies._among is { Running: true } ? lies._among : lies.Outer) is { } around)
            lies = around;
        Ground = (lies._front, lies.Raised);
    }

    protected internal override void OnDestroyed() => (Widgets, WidgetsBefore) = ([], []);

    /// <summary>Whether a point in world space is inside the clip areas of this panel and its outer panels.</summary>
    public bool Sees(Vector3 worldPoint)
    {
        for (
            var panel = this;
            panel != null;
            panel = panel.Transform.Parent == null ? null : panel.Transform.Parent.GetInParents<Panel>(inactive: true)
        )
        {
            if (!panel.Clips)
                continue;
            var (point, clip) = (panel.Transform.WorldToLocal(worldPoint), panel.FinalClip);
            if (MathF.Abs(point.X - clip.X) > clip.Z / 2 || MathF.Abs(point.Y - clip.Y) > clip.W / 2)
                return false;
        }
        return true;
    }

    /// <summary>Whether any part of the widget is inside the clip area.</summary>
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

/// <summary>Root of the interface, which sets its scale: 720 units high, as wide as the window allows, and 2 units high in world space. In
/// a window narrower than 16:9 there are more units in height, so that 1280 units always fit in width.</summary>
public sealed class UIRoot : Component
{
    const float Least = 720,
        LeastWidth = 1280;
    static readonly List<UIRoot> All = [];

    static UIRoot() => Runtime.OnStart(All.Clear);

    public static float Height => MathF.Max(Least, LeastWidth * Runtime.Platform.Height / Math.Max(1, Runtime.Platform.Width));

    /// <summary>Size of an interface unit in world units.</summary>
    public static float Unit => 2 / Height;

    /// <summary>Interface units per screen pixel.</summary>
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

/// <summary>Component that keeps its object at a side of the root or of another widget, with an offset.</summary>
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

    /// <summary>Left, bottom, right and top of the container, or of the whole screen, in the space of the component's parent.</summary>
    internal static Vector4 AreaOf(Component component, Widget? container)
    {
        var parent = component.Transform.Parent;
        if (container != null)
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            container.GetCorners(corners);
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
            parent.WorldToLocal(root.Transform.LocalToWorld(new Vector3(-width, -height, 0))),
            parent.WorldToLocal(root.Transform.LocalToWorld(new Vector3(width, height, 0)))
        );
        return new Vector4(from.X, from.Y, to.X, to.Y);
    }
}

/// <summary>Component that stretches its widget, or its panel's clip area, over the root or a container, minus margins (left, top, right,
/// bottom).</summary>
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

    /// <summary>Rounds a length up, but ignores rounding errors, which would make a whole length one unit longer.</summary>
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
