namespace Vandor.Client;

/// <summary>Scroll view whose scroll range is computed from the cells of its grid instead of the widgets in them.</summary>
public sealed class UIScrollView3 : ScrollView
{
    public enum CalculateBoundsType
    {
        Default,
        ContainerSize,
    }

    public CalculateBoundsType calculateBoundsType;

    /// <summary>Padding at the left, right, top and bottom; positive values make the scroll range smaller.</summary>
    public Vector4 boundsPadding;

    Grid mGrid;

    public override Bounds ContentBounds
    {
        get
        {
            if (calculateBoundsType == CalculateBoundsType.Default)
                return base.ContentBounds;
            if (mGrid == null)
                mGrid = Owner.GetInChildren<Grid>(inactive: true);
            // The bounds always include the view's own origin.
            var (low, high) = (Vector3.Zero, Vector3.Zero);
            if (mGrid == null)
                return new Bounds(low, high);
            var (at, scale, half) = (
                mGrid.Transform.LocalPosition,
                mGrid.Transform.LocalScale,
                new Vector3(mGrid.CellWidth, mGrid.CellHeight, 0) / 2
            );
            foreach (var child in mGrid.Transform.Children)
            {
                if (!mGrid.KeepsInactive && !child.Owner.Active)
                    continue;
                var place = child.LocalPosition with { Z = 0 };
                low = Vector3.Min(low, at + (place - half) * scale + new Vector3(boundsPadding.X, boundsPadding.W, 0));
                high = Vector3.Max(high, at + (place + half) * scale - new Vector3(boundsPadding.Y, boundsPadding.Z, 0));
            }
            return Bounds.FromMinMax(low with { Z = 0 }, high with { Z = 0 });
        }
    }
}
