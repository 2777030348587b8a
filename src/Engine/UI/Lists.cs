using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Component that arranges its children in cells of equal size, in child order and within the call.</summary>
public sealed class Grid : Component
{
    public float CellWidth = 100,
        CellHeight = 100;

    /// <summary>Number of cells in a line, or 0 for a single line.</summary>
    public int PerLine;

    /// <summary>Fills columns from top to bottom first, instead of rows.</summary>
    public bool Vertical;
    public Pivot Pivot = Pivot.TopLeft;

    /// <summary>Inactive children keep their cells.</summary>
    public bool KeepsInactive;
    int _shown;

    protected internal override void OnStarted() => Reposition();

    /// <summary>Closes the gap when a child was activated or deactivated by other code.</summary>
    protected internal override void OnLateUpdate()
    {
        if (!KeepsInactive && Shown() != _shown)
            Reposition();
    }

    int Shown()
    {
        var shown = 17;
        for (var i = 0; i < Transform.ChildCount; i++)
            shown = shown * 31 + (Transform.GetChild(i).Owner is { Leaving: false, Active: true } ? i + 1 : 0);
        return shown;
    }

    [Callable]
    public void Reposition()
    {
        _shown = Shown();
        int x = 0,
            y = 0,
            lastX = 0,
            lastY = 0;
        foreach (var child in Transform.Children)
        {
            if (child.Owner.Leaving || !KeepsInactive && !child.Owner.Active)
                continue;
            child.LocalPosition = new Vector3(x * CellWidth, -y * CellHeight, child.LocalPosition.Z);
            (lastX, lastY) = (Math.Max(lastX, x), Math.Max(lastY, y));
            if (Vertical)
            {
                if (++y >= PerLine && PerLine > 0)
                {
                    y = 0;
                    x++;
                }
            }
            else if (++x >= PerLine && PerLine > 0)
            {
                x = 0;
                y++;
            }
        }
        if (Pivot == Pivot.TopLeft)
            return;
        // With the top left pivot, the first cell's centre is at the origin; other pivots shift the whole block.
        var shift = new Vector3(-(int)Pivot % 3 * 0.5f * lastX * CellWidth, (int)Pivot / 3 * 0.5f * lastY * CellHeight, 0);
        foreach (var child in Transform.Children)
            if (!child.Owner.Leaving && (KeepsInactive || child.Owner.Active))
                child.LocalPosition += shift;
    }
}

/// <summary>Component that arranges its children in rows and columns as large as their content, in child order and within the
/// call.</summary>
public sealed class Table : Component
{
    /// <summary>Number of columns, or 0 for a single row.</summary>
    public int Columns = 1;
    public Vector2 Padding;
    public bool Upwards;
    readonly List<(Transform Child, Bounds Area)> _cells = [];

    protected internal override void OnStarted() => Reposition();

    [Callable]
    public void Reposition()
    {
        _cells.Clear();
        foreach (var child in Transform.Children)
            if (!child.Owner.Leaving && child.Owner.Active)
                _cells.Add((child, WidgetBounds.Of(child, Transform)));
        var columns = Columns > 0 ? Math.Min(Columns, _cells.Count) : _cells.Count;
        Span<float> lefts = columns < 64 ? stackalloc float[columns + 1] : new float[columns + 1];
        for (var column = 0; column < columns; column++)
        {
            var width = 0f;
            for (var i = column; i < _cells.Count; i += columns)
                width = MathF.Max(width, _cells[i].Area.Size.X);
            lefts[column + 1] = lefts[column] + width + Padding.X * 2;
        }
        var y = 0f;
        for (var row = 0; row < _cells.Count; row += columns)
        {
            var height = 0f;
            for (var i = row; i < Math.Min(row + columns, _cells.Count); i++)
            {
                var (child, area) = _cells[i];
                var place = child.LocalPosition;
                child.LocalPosition = new Vector3(
                    lefts[i - row] + Padding.X + place.X - area.Min.X,
                    Upwards ? y + Padding.Y + place.Y - area.Min.Y : -y - Padding.Y + place.Y - area.Max.Y,
                    place.Z
                );
                height = MathF.Max(height, area.Size.Y + Padding.Y * 2);
            }
            y += height;
        }
        _cells.Clear();
    }
}

/// <summary>Computes the bounds of widgets.</summary>
public static class WidgetBounds
{
    /// <summary>Bounds of all active widgets below an object, in the local space of another.</summary>
    public static Bounds Of(Transform item, Transform space)
    {
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        if (!Matrix4x4.Invert(space.World, out var inverse))
            return default;
        Add(item, inverse, ref low, ref high);
        return low.X > high.X ? new Bounds(Vector3.Transform(item.Position, inverse), Vector3.Zero) : Bounds.FromMinMax(low, high);
    }

    static void Add(Transform item, Matrix4x4 inverse, ref Vector3 low, ref Vector3 high)
    {
        if (!item.Owner.Active || item.Owner.Leaving)
            return;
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
        foreach (var child in item.Children)
            Add(child, inverse, ref low, ref high);
    }
}
