using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Equal cells, laid out inside the call in child order.</summary>
public sealed class Grid : Component
{
    public float CellWidth = 100, CellHeight = 100;
    /// <summary>Cells to a line; 0 for one endless line.</summary>
    public int PerLine;
    /// <summary>Fills down first, then right.</summary>
    public bool Vertical;
    public Pivot Pivot = Pivot.TopLeft;
    /// <summary>Inactive children keep their cells.</summary>
    public bool KeepsInactive;

    protected internal override void OnStarted() => Reposition();

    [Callable]
    public void Reposition()
    {
        int x = 0, y = 0, lastX = 0, lastY = 0;
        foreach (var child in Transform.Children)
        {
            if (child.Owner.Leaving || !KeepsInactive && !child.Owner.Active) continue;
            child.LocalPosition = new Vector3(x * CellWidth, -y * CellHeight, child.LocalPosition.Z);
            (lastX, lastY) = (Math.Max(lastX, x), Math.Max(lastY, y));
            if (Vertical) { if (++y >= PerLine && PerLine > 0) { y = 0; x++; } }
            else if (++x >= PerLine && PerLine > 0) { x = 0; y++; }
        }
        if (Pivot == Pivot.TopLeft) return;
        // The first cell's centre stands at the origin for the top left pivot; the others move the whole block.
        var shift = new Vector3(-(int)Pivot % 3 * 0.5f * lastX * CellWidth, (int)Pivot / 3 * 0.5f * lastY * CellHeight, 0);
        foreach (var child in Transform.Children)
            if (!child.Owner.Leaving && (KeepsInactive || child.Owner.Active)) child.LocalPosition += shift;
    }
}

/// <summary>Rows of their own size, laid out inside the call in child order.</summary>
public sealed class Table : Component
{
    public int Columns = 1;
    public Vector2 Padding;
    public bool Upwards;

    protected internal override void OnStarted() => Reposition();

    [Callable]
    public void Reposition()
    {
        var (x, y, rowHeight, column) = (0f, 0f, 0f, 0);
        foreach (var child in Transform.Children)
        {
            if (child.Owner.Leaving || !child.Owner.Active) continue;
            var area = WidgetBounds.Of(child, Transform, exclude: child);
            var offset = child.LocalPosition;
            var (left, top) = (area.Min.X - offset.X, area.Max.Y - offset.Y);
            child.LocalPosition = new Vector3(x - left + Padding.X, Upwards ? y + Padding.Y - (area.Min.Y - offset.Y) : -y - Padding.Y - top, offset.Z);
            x += area.Size.X + Padding.X * 2;
            rowHeight = MathF.Max(rowHeight, area.Size.Y + Padding.Y * 2);
            if (++column < Columns || Columns == 0) continue;
            (column, x) = (0, 0);
            y += rowHeight;
            rowHeight = 0;
        }
    }
}

static class WidgetBounds
{
    /// <summary>Around all active widgets below an object, in the space of another.</summary>
    public static Bounds Of(Transform item, Transform space, Transform? exclude = null)
    {
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        if (!Matrix4x4.Invert(space.World, out var inverse)) return default;
        Add(item, inverse, ref low, ref high);
        return low.X > high.X ? new Bounds(Vector3.Transform(item.Position, inverse), Vector3.Zero) : Bounds.FromMinMax(low, high);
    }

    static void Add(Transform item, Matrix4x4 inverse, ref Vector3 low, ref Vector3 high)
    {
        if (!item.Owner.Active || item.Owner.Leaving) return;
        if (item.Owner.Get<Widget>() is { Enabled: true } widget)
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            widget.GetCorners(corners);
            foreach (var corner in corners)
            {
                var local = Vector3.Transform(corner, inverse);
                (low, high) = (Vector3.Min(low, local), Vector3.Max(high, local));
            }
        }
        foreach (var child in item.Children) Add(child, inverse, ref low, ref high);
    }
}
