/*
 * Shows a long list with a small pool of rows that are moved and refilled. The owner calls
 * InitializeScrollView first, then UpdateScrollView with the item count whenever the data change.
 * While the list scrolls, OnLateUpdate notices that the panel's clip has changed and calls Bind.
 * Bind works out which indices are needed, keeps the rows that already show them, gives the
 * missing ones to free rows and hides the rest. ContentBounds is calculated from the item count,
 * so the scroll range doesn't depend on which rows exist.
 */
namespace Vandor.Client;

/// <summary>
/// A list of any length with only as many rows as the view needs. Its owner names the row's component and fills a row for an index; while
/// the list scrolls, a row that has left on one side comes in on the other.
/// </summary>
public sealed class UIScrollViewRecycle : ScrollView
{
    /// <summary>A row and the index that it shows; -1 for none.</summary>
    public sealed class Node(SceneObject row, Type componentType)
    {
        public SceneObject Row { get; } = row;
        public Component component { get; } = componentType == null ? null : row.Get(componentType);
        public int index { get; internal set; } = -1;
    }

    /// <summary>
    /// isFirstUpdate is true whenever the row has just been given this index, also for a reused
    /// row, which still has the content of its old index. It is false when a row is refilled in
    /// place.
    /// </summary>
    public delegate void OnUpdateScollItemDelegate(int index, Node item, bool isFirstUpdate);

    public SceneObject itemPrefab;
    public Grid mainGrid;

    /// <summary>Lines kept beyond those in view.</summary>
    public int addScrollItemCount = 2;
    public bool autoGenerateTouchArea = true;
    public Widget backgroundTouchArea;

    readonly List<Node> _nodes = [];
    /// <summary>
    /// Working list of Bind, rebuilt on each full pass; its nodes stay in _nodes as well.
    /// </summary>
    readonly Stack<Node> _free = new();
    OnUpdateScollItemDelegate _fill;
    Type _componentType;
    Vector4 _clip;
    int _firstLine = -1,
        _lines;

    public int itemCount { get; private set; }
    public bool initialized { get; private set; }

    /// <summary>0 to 1; y is 1 at the top.</summary>
    public Vector2 scrollPosition { get; private set; } = Vector2.UnitY;

    /// <summary>
    /// True if the list scrolls sideways; a line is then a column, otherwise a row.
    /// </summary>
    bool Across => mainGrid.Vertical;
    int PerLine => Math.Max(1, mainGrid.PerLine);
    /// <summary>
    /// Rounds up, so that a partly filled line counts: 10 items at 3 per line give 4.
    /// </summary>
    int LineCount => (itemCount + PerLine - 1) / PerLine;
    float LineSize => Across ? mainGrid.CellWidth : mainGrid.CellHeight;
    bool FromBottom => mainGrid.Pivot is Pivot.BottomLeft or Pivot.Bottom or Pivot.BottomRight;

    public void InitializeScrollView(Type componentType, OnUpdateScollItemDelegate onItemUpdate)
    {
        (_componentType, _fill, initialized) = (componentType, onItemUpdate, true);
        // Bind places the rows itself, so the grid's own layout is switched off.
        mainGrid.Enabled = false;
        if (itemPrefab != null && itemPrefab.Transform.Parent == mainGrid.Transform)
            itemPrefab.SetActive(false);
        // Hides rows from an earlier use; nothing is shown until UpdateScrollView sets a count.
        itemCount = 0;
        Bind(all: true);
    }

    /// <summary>The data have changed: every row in view is filled anew.</summary>
    public void UpdateScrollView(int count)
    {
        itemCount = Math.Max(0, count);
        // During a drag the list isn't stopped or moved under the player's finger. Otherwise this
        // comes before Bind, which reads the clip that results from it.
        if (!Dragging)
        {
            StopMoving();
            RestrictWithinBounds(instant: true);
        }
        Bind(all: true);
        UpdateBars();
    }

    public void UpdateScrollView() => Bind(all: true);

    /// <summary>
    /// Sorted, because reuse leaves the pool in no particular order.
    /// </summary>
    public List<Node> GetListViewItemList() => [.. _nodes.Where(node => node.index >= 0).OrderBy(node => node.index)];

    // From the number of items, not from the rows that happen to be there.
    public override Bounds ContentBounds
    {
        get
        {
            if (mainGrid == null)
                return base.ContentBounds;
            var (start, cell) = (mainGrid.Transform.LocalPosition, new Vector3(mainGrid.CellWidth, mainGrid.CellHeight, 0));
            var size = Across ? new Vector3(LineCount * cell.X, PerLine * cell.Y, 0) : new Vector3(PerLine * cell.X, LineCount * cell.Y, 0);
            // The grid's position is the centre of the first cell, not a corner: 10 lines of 50
            // are 500 high, so their centre lies (500 - 50) / 2 = 225 from it.
            var centre = start + new Vector3((size.X - cell.X) / 2, (FromBottom ? size.Y - cell.Y : cell.Y - size.Y) / 2, 0);
            return new Bounds(centre, size / 2);
        }
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (backgroundTouchArea == null && autoGenerateTouchArea && Panel is var panel && panel != null)
        {
            // A drag between the rows scrolls too.
            var made = GUtilCore.NewGameObj(Owner.Transform.Parent == null ? Owner : Owner.Transform.Parent.Owner, "BackgroundTouchArea");
            made.Layer = Owner.Layer;
            made.Transform.LocalPosition = Transform.LocalPosition + new Vector3(panel.FinalClip.X, panel.FinalClip.Y, 0);
            backgroundTouchArea = made.Add<Widget>();
            (backgroundTouchArea.Width, backgroundTouchArea.Height, backgroundTouchArea.Depth) = (
                (int)panel.ClipArea.Z,
                (int)panel.ClipArea.W,
                -10
            );
            made.Add<TouchArea>();
            made.Add<DragRelay>().View = this;
        }
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!initialized || Panel == null || _clip == Panel.FinalClip)
            return;
        _clip = Panel.FinalClip;
        Bind(all: false);
    }

    void Bind(bool all)
    {
        if (!initialized || itemPrefab == null || mainGrid == null || Panel == null)
            return;
        var (start, clip) = (mainGrid.Transform.LocalPosition, Panel.FinalClip);
        // Distance from the list's first edge to the view's first edge. The clip holds its centre
        // in X and Y and its size in Z and W. With the grid at 0, lines of 50 and a clip centred
        // at -400 with height 300, the view's top is at -250 and passed is 25 + 250 = 275.
        var passed =
            Across ? clip.X - clip.Z / 2 - (start.X - LineSize / 2)
            : FromBottom ? clip.Y - clip.W / 2 - (start.Y - LineSize / 2)
            : start.Y + LineSize / 2 - (clip.Y + clip.W / 2);
        var first = Math.Max(0, (int)MathF.Floor(passed / LineSize) - addScrollItemCount / 2);
        var lines = (int)MathF.Ceiling((Across ? clip.Z : clip.W) / LineSize) + addScrollItemCount;
        // Length that can be scrolled; if all items fit, the rate stays 0.
        var spare = Across ? ContentBounds.Size.X - clip.Z : ContentBounds.Size.Y - clip.W;
        var rate = spare > 0 ? Maths.Clamp01(passed / spare) : 0;
        scrollPosition = Across ? new(rate, 1) : new(0, FromBottom ? rate : 1 - rate);
        // Most small movements need no other lines, so the rows are left alone. scrollPosition is
        // set before this, to stay current.
        if (!all && first == _firstLine && lines == _lines)
            return;
        (_firstLine, _lines) = (first, lines);
        // If the count has shrunk, to can be below from; all rows are then freed and none is
        // filled.
        var (from, to) = (first * PerLine, Math.Min(itemCount, (first + lines) * PerLine));
        _free.Clear();
        foreach (var node in _nodes)
            if (node.index < from || node.index >= to)
                _free.Push(node);
        var shown = new HashSet<int>();
        foreach (var node in _nodes)
            if (node.index >= from && node.index < to)
            {
                shown.Add(node.index);
                // Rows that stay in range keep their content during scrolling and are refilled
                // only when the data may have changed.
                if (all)
                    _fill?.Invoke(node.index, node, false);
            }
        for (var index = from; index < to; index++)
        {
            if (shown.Contains(index))
                continue;
            // A row is created only if none is free, so the pool grows to the largest number
            // needed at once and then stays.
            if (!_free.TryPop(out var node))
                _nodes.Add(node = new(GUtilCore.NewPrefabGameObj(itemPrefab, mainGrid.Owner, itemPrefab.Name), _componentType));
            node.index = index;
            var (line, place) = (index / PerLine, index % PerLine);
            node.Row.Transform.LocalPosition = Across
                ? new(line * mainGrid.CellWidth, -place * mainGrid.CellHeight, 0)
                : new(place * mainGrid.CellWidth, (FromBottom ? line : -line) * mainGrid.CellHeight, 0);
            node.Row.SetActive(true);
            _fill?.Invoke(index, node, true);
        }
        // Rows left over wait hidden for the next pass; index -1 keeps them out of
        // GetListViewItemList.
        foreach (var node in _free)
        {
            node.index = -1;
            node.Row.SetActive(false);
        }
    }
}
