/*
 * Brings the interface up to date and fills DrawList.Calls. Layouting.Settle is the entry: it fits
 * roots, stretches and anchors, then calls UISystem.Draw. That sorts panels and their widgets
 * through Order, which walks the tree only after HierarchyChanged, and rebuilds the quads of
 * panels for which NeedsDrawing finds a visible difference. The calls of all panels, rebuilt or
 * kept, are then numbered and given their clip area. The Drawn fields on panels and widgets hold
 * the state that the next comparison starts from.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Vandor.Engine.UI;

/// <summary>Keeps the list of widgets that each panel draws, and rebuilds a panel's quads when one of them has changed.</summary>
static class UISystem
{
    static readonly List<Panel> Panels = [];
    static readonly QuadWriter Quads = new();
    static bool _hierarchyChanged = true;
    /// <summary>
    /// Alpha up to this value counts as invisible.
    /// </summary>
    const float Unseen = 0.002f;
    static int _order,
        _width,
        _height;

    static UISystem() =>
        Runtime.OnStart(static () =>
        {
            Panels.Clear();
            DrawList.Calls.Clear();
            _hierarchyChanged = true;
        });

    public static void HierarchyChanged() => _hierarchyChanged = true;

    /// <summary>Sorts all panels into the drawing order; the last one is in front.</summary>
    public static void Order()
    {
        if (!_hierarchyChanged)
            return;
        _hierarchyChanged = false;
        _order = 0;
        Panels.Clear();
        Registry.ForEach<Panel>(static panel =>
        {
            // Start from the outermost panels; the walk finds those inside them.
            if (panel.ActiveAndEnabled && (panel.Transform.Parent is null || panel.Transform.Parent.GetInParents<Panel>() == null))
                Walk(panel.Transform, panel, null, null);
        });
        foreach (var panel in Panels)
        {
            panel.FindGround();
            panel.Widgets.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Order.CompareTo(b.Order));
            // Walk has swapped the two lists, so WidgetsBefore holds the last sorted result. Both
            // must be sorted for this to reveal a widget that was added, removed or moved. Order
            // settles equal depths, as List.Sort doesn't keep the order of equal items.
            panel.MustDraw |= !CollectionsMarshal.AsSpan(panel.Widgets).SequenceEqual(CollectionsMarshal.AsSpan(panel.WidgetsBefore));
        }
        Panels.Sort(
            static (a, b) =>
                a.SortingOrder != b.SortingOrder ? a.SortingOrder.CompareTo(b.SortingOrder)
                : a.Ground != b.Ground ? a.Ground.CompareTo(b.Ground)
                : a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth)
                : a.Order.CompareTo(b.Order)
        );
        for (var i = 0; i < Panels.Count; i++)
            Panels[i].Place = i;
    }

    static void Walk(Transform item, Panel panel, Panel? outer, Component? above)
    {
        var parts = item.Owner.Parts;
        // Panels come first, so that a widget belongs to the panel on its own object whatever the
        // order of the components.
        foreach (var component in parts)
        {
            if (component is not Panel own || !own.Running)
                continue;
            // False only for the panel the walk started from, which thus keeps no outer panel.
            if (!ReferenceEquals(own, panel))
                outer = panel;
            panel = own;
            (panel.Outer, panel.Above, panel.Order) = (outer, above, _order++);
            (panel.Widgets, panel.WidgetsBefore) = (panel.WidgetsBefore, panel.Widgets);
            panel.Widgets.Clear();
            Panels.Add(panel);
            above = panel;
        }
        foreach (var component in parts)
        {
            if (component is not Widget widget)
                continue;
            // A widget that isn't running is left out of the drawing but stays in the chain, so
            // its alpha still applies to what is below it.
            widget.Above = above;
            above = widget;
            if (!widget.Running)
                continue;
            (widget.Order, widget.DrawnBy) = (_order++, panel);
            panel.Widgets.Add(widget);
        }
        foreach (var child in item.Children)
            if (child.Owner.ActiveInHierarchy)
                Walk(child, panel, outer, above);
    }

    static float AlphaOf(Widget widget)
    {
        var alpha = widget.Alpha;
        // Follows the links set by Walk and stops early at 0. Alphas of 0.5, 0.8 and 0.5 give 0.2.
        for (var above = widget.Above; above is not null && alpha > 0; )
        {
            if (above is Widget outer)
                (alpha, above) = (alpha * outer.Alpha, outer.Above);
            else
            {
                var panel = (Panel)above;
                (alpha, above) = (alpha * panel.Alpha, panel.Above);
            }
        }
        return alpha;
    }

    public static void Draw()
    {
        if (_width != Runtime.Platform.Width || _height != Runtime.Platform.Height)
        {
            (_width, _height) = (Runtime.Platform.Width, Runtime.Platform.Height);
            GlyphPages.Clear();
        }
        // Has to happen before the panels are visited, because NeedsDrawing compares their glyphs
        // with the current Generation.
        if (GlyphPages.Full)
            GlyphPages.Clear();
        Order();
        DrawList.Calls.Clear();
        var order = 3000;
        foreach (var panel in Panels)
        {
            // Set before the panel is drawn, since Draw(Panel) reports new calls by this number.
            panel.FirstDrawOrder = order;
            if (NeedsDrawing(panel))
                Draw(panel);
            var clip = NextClip(panel);
            Matrix4x4 toClip = default;
            var area = Vector4.Zero;
            if (clip is not null)
            {
                Matrix4x4.Invert(clip.Transform.World, out toClip);
                area = Inside(clip, toClip);
            }
            // Also done for panels whose quads are kept: panels before them may have more calls
            // now, and the clipping panel may have moved.
            for (var i = 0; i < panel.DrawnCalls; i++)
            {
                var call = panel.Calls[i];
                (call.Order, call.SortingOrder, call.Clips) = (order++, panel.SortingOrder, clip is not null);
                if (clip is not null)
                    (call.ToClip, call.ClipArea, call.ClipSoftness) = (toClip, area, clip.ClipSoftness);
                DrawList.Calls.Add(call);
            }
            // A panel with 2 calls from 3000 ends at 3001. One without calls would end before its
            // start, so it gets its first number.
            panel.LastDrawOrder = Math.Max(panel.FirstDrawOrder, order - 1);
        }
    }

    static Panel? NextClip(Panel? panel)
    {
        while (panel is { Clips: false })
            panel = panel.Outer;
        return panel;
    }

    /// <summary>The part of a panel's clip area that the outer panels' clip areas leave visible.</summary>
    static Vector4 Inside(Panel clip, Matrix4x4 toClip)
    {
        var own = clip.FinalClip;
        var (low, high) = (new Vector2(own.X - own.Z / 2, own.Y - own.W / 2), new Vector2(own.X + own.Z / 2, own.Y + own.W / 2));
        for (var outer = NextClip(clip.Outer); outer is not null; outer = NextClip(outer.Outer))
        {
            // Brings the outer area, stored as centre and size, into the local space of the inner
            // panel. Min and Max put the corners in order if an axis is flipped. An own range of
            // -100 to 100 and an outer one of -50 to 300 leave -50 to 100, so centre 25 and size
            // 150.
            var (area, way) = (outer.FinalClip, outer.Transform.World * toClip);
            var a = Vector2.Transform(new Vector2(area.X - area.Z / 2, area.Y - area.W / 2), way);
            var b = Vector2.Transform(new Vector2(area.X + area.Z / 2, area.Y + area.W / 2), way);
            (low, high) = (Vector2.Max(low, Vector2.Min(a, b)), Vector2.Min(high, Vector2.Max(a, b)));
        }
        // An empty area must keep a minimal size: it still clips everything.
        return new Vector4((low + high) / 2, MathF.Max(0.001f, high.X - low.X), MathF.Max(0.001f, high.Y - low.Y));
    }

    static bool NeedsDrawing(Panel panel)
    {
        // A moved clip area needs new quads because Draw leaves out widgets that the panel doesn't
        // see. The loop below runs even if this is already true, as it records the state of the
        // widgets.
        var must = panel.MustDraw || panel.DrawnGlyphs != GlyphPages.Generation || panel.Clips && panel.DrawnClip != panel.FinalClip;
        (panel.DrawnClip, panel.DrawnGlyphs) = (panel.FinalClip, GlyphPages.Generation);
        foreach (var widget in panel.Widgets)
        {
            if (widget.DrawsNothing && widget.DrawnVersion == widget.Version)
                continue;
            var (world, alpha) = (widget.Transform.World, AlphaOf(widget));
            if (widget.Version == widget.DrawnVersion && !widget.Rough && alpha == widget.DrawnAlpha && world == widget.DrawnWorld)
                continue;
            // A widget that was invisible and still is causes no rebuild, but one that has just
            // vanished does.
            must |= alpha > Unseen || widget.DrawnAlpha > Unseen;
            (widget.DrawnVersion, widget.DrawnAlpha, widget.DrawnWorld) = (widget.Version, alpha, world);
        }
        return must;
    }

    static void Draw(Panel panel)
    {
        // Cleared first, so that a request made during drawing survives for the next pass.
        panel.MustDraw = false;
        Quads.Begin(panel);
        foreach (var widget in panel.Widgets)
        {
            if (widget.DrawsNothing)
                continue;
            var alpha = AlphaOf(widget);
            // Reset before the widget draws, which may set it again. Doing so for skipped widgets
            // too keeps them from forcing rebuilds.
            widget.Rough = false;
            if (alpha <= Unseen || panel.Clips && !panel.Sees(widget))
                continue;
            Quads.Widget(widget);
            widget.Draw(Quads, alpha);
            // Read after drawing, so that a change the widget makes to itself while drawing
            // doesn't cause another rebuild.
            widget.DrawnVersion = widget.Version;
        }
        var before = panel.DrawnCalls;
        panel.DrawnCalls = Quads.End();
        for (var i = before; i < panel.DrawnCalls; i++)
            panel.RaiseDrawCallAdded(panel.FirstDrawOrder + i);
    }
}

/// <summary>Updates sizes, anchors and draw lists before drawing.</summary>
static class Layouting
{
    /// <summary>
    /// Separate from the pair in UISystem: Settle updates its own first, and a shared pair would
    /// hide the new size from UISystem.Draw.
    /// </summary>
    static int _width,
        _height;

    public static void Settle()
    {
        if (_width != Runtime.Platform.Width || _height != Runtime.Platform.Height)
        {
            (_width, _height) = (Runtime.Platform.Width, Runtime.Platform.Height);
            UIRoot.FitAll();
            // Each step can build on the one before: roots, then stretches, then anchors. Those
            // without a container are applied only here, when the window size changes.
            for (var i = 0; i < Stretch.Enabled_.Count; i++)
                Stretch.Enabled_[i].Apply();
            for (var i = 0; i < Anchor.Enabled_.Count; i++)
                Anchor.Enabled_[i].Apply();
        }
        else
        {
            // The window has the same size, but containers may have moved or changed theirs.
            for (var i = 0; i < Stretch.Enabled_.Count; i++)
                if (Stretch.Enabled_[i].Container is not null)
                    Stretch.Enabled_[i].Apply();
            for (var i = 0; i < Anchor.Enabled_.Count; i++)
                if (Anchor.Enabled_[i].Container is not null)
                    Anchor.Enabled_[i].Apply();
        }
        UISystem.Draw();
    }
}
