using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Knows which widgets each panel draws, and rebuilds a panel's quads when one of them has changed.</summary>
static class UISystem
{
    static readonly List<Panel> Panels = [];
    static readonly QuadWriter Quads = new();
    static bool _hierarchyChanged = true;
    static int _order, _width, _height;

    static UISystem() => Runtime.OnStart(static () => { Panels.Clear(); DrawList.Calls.Clear(); _hierarchyChanged = true; });

    public static void HierarchyChanged() => _hierarchyChanged = true;

    /// <summary>Panels in the order they are drawn; the last is nearest.</summary>
    public static IReadOnlyList<Panel> Ordered { get { Collect(); return Panels; } }

    static void Collect()
    {
        if (!_hierarchyChanged) return;
        _hierarchyChanged = false;
        _order = 0;
        foreach (var panel in Panels) panel.Widgets.Clear();
        Panels.Clear();
        Registry.ForEach<Panel>(static panel =>
        {
            // Panels inside others are met on the way down from those.
            if (panel.ActiveAndEnabled && (panel.Transform.Parent is null || panel.Transform.Parent.GetInParents<Panel>() == null)) Walk(panel.Transform, panel, null);
        });
        foreach (var panel in Panels) panel.Widgets.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Order.CompareTo(b.Order));
        Panels.Sort(static (a, b) => a.SortingOrder != b.SortingOrder ? a.SortingOrder.CompareTo(b.SortingOrder) : a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Order.CompareTo(b.Order));
    }

    static void Walk(Transform item, Panel panel, Panel? outer)
    {
        foreach (var component in item.Owner.Parts)
        {
            if (!component.Running) continue;
            if (component is Panel own)
            {
                if (!ReferenceEquals(own, panel)) outer = panel;
                panel = own;
                panel.Outer = outer;
                panel.Order = _order++;
                panel.MustDraw = true;
                panel.Widgets.Clear();
                Panels.Add(panel);
            }
            else if (component is Widget widget)
            {
                widget.Order = _order++;
                widget.DrawnBy = panel;
                panel.Widgets.Add(widget);
            }
        }
        foreach (var child in item.Children) if (child.Owner.ActiveInHierarchy) Walk(child, panel, outer);
    }

    static float AlphaOf(Widget widget)
    {
        var alpha = widget.Alpha;
        for (var t = widget.Transform.Parent; t is not null; t = t.Parent)
            foreach (var component in t.Owner.Parts)
            {
                if (component is Panel panel) alpha *= panel.Alpha;
                else if (component is Widget above) alpha *= above.Alpha;
            }
        if (widget.Get<Panel>() is { } own) alpha *= own.Alpha;
        return alpha;
    }

    public static void Draw()
    {
        if (_width != Runtime.Platform.Width || _height != Runtime.Platform.Height)
        {
            (_width, _height) = (Runtime.Platform.Width, Runtime.Platform.Height);
            foreach (var panel in Panels) panel.MustDraw = true;
        }
        Collect();
        DrawList.Calls.Clear();
        var order = 3000;
        foreach (var panel in Panels)
        {
            if (NeedsDrawing(panel)) Draw(panel);
            var clip = panel.Clips ? panel : panel.Outer;
            while (clip is { Clips: false }) clip = clip.Outer;
            Matrix4x4 toClip = default;
            if (clip is not null) Matrix4x4.Invert(clip.Transform.World, out toClip);
            panel.FirstDrawOrder = order;
            for (var i = 0; i < panel.DrawnCalls; i++)
            {
                var call = panel.Calls[i];
                (call.Order, call.SortingOrder, call.Clips) = (order++, panel.SortingOrder, clip is not null);
                if (clip is not null) (call.ToClip, call.ClipArea, call.ClipSoftness) = (toClip, clip.FinalClip, clip.ClipSoftness);
                DrawList.Calls.Add(call);
            }
            panel.LastDrawOrder = Math.Max(panel.FirstDrawOrder, order - 1);
        }
    }

    static bool NeedsDrawing(Panel panel)
    {
        var must = panel.MustDraw || panel.Clips && panel.DrawnClip != panel.FinalClip;
        panel.DrawnClip = panel.FinalClip;
        foreach (var widget in panel.Widgets)
        {
            if (widget.DrawsNothing && widget.DrawnVersion == widget.Version) continue;
            var (world, alpha) = (widget.Transform.World, AlphaOf(widget));
            if (widget.Version == widget.DrawnVersion && alpha == widget.DrawnAlpha && world == widget.DrawnWorld) continue;
            (widget.DrawnVersion, widget.DrawnAlpha, widget.DrawnWorld) = (widget.Version, alpha, world);
            must = true;
        }
        return must;
    }

    static void Draw(Panel panel)
    {
        panel.MustDraw = false;
        Quads.Begin(panel);
        foreach (var widget in panel.Widgets)
        {
            if (widget.DrawsNothing) continue;
            var alpha = AlphaOf(widget);
            if (alpha <= 0.002f || panel.Clips && !panel.Sees(widget)) continue;
            Quads.Widget(widget);
            widget.Draw(Quads, alpha);
            widget.DrawnVersion = widget.Version;
        }
        var before = panel.DrawnCalls;
        panel.DrawnCalls = Quads.End();
        for (var i = before; i < panel.DrawnCalls; i++) panel.RaiseDrawCallAdded(panel.FirstDrawOrder + i);
    }
}

/// <summary>Settles sizes, anchors and draw lists before drawing.</summary>
static class Layouting
{
    static int _width, _height;

    public static void Settle()
    {
        if (_width != Runtime.Platform.Width || _height != Runtime.Platform.Height)
        {
            (_width, _height) = (Runtime.Platform.Width, Runtime.Platform.Height);
            for (var i = 0; i < Stretch.Enabled_.Count; i++) Stretch.Enabled_[i].Apply();
            for (var i = 0; i < Anchor.Enabled_.Count; i++) Anchor.Enabled_[i].Apply();
        }
        else
        {
            // Containers move and grow by themselves.
            for (var i = 0; i < Stretch.Enabled_.Count; i++) if (Stretch.Enabled_[i].Container is not null) Stretch.Enabled_[i].Apply();
            for (var i = 0; i < Anchor.Enabled_.Count; i++) if (Anchor.Enabled_[i].Container is not null) Anchor.Enabled_[i].Apply();
        }
        UISystem.Draw();
    }
}
