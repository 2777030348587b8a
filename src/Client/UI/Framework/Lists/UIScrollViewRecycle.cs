namespace Vandor.Client;

/// <summary>
/// A list of any length with only as many rows as the view needs. Its owner fills a row for an index; while the list scrolls, a row that
/// has left on one side comes in on the other. The grid says how cells lie: its pivot's side is where the first entry stands.
/// </summary>
public class UIScrollViewRecycle : ScrollView
{
    /// <summary>A row and the index that it shows; -1 for none.</summary>
    public sealed class Node(SceneObject row, Type componentType)
    {
        public SceneObject Row { get; } = row;
        public Component component { get; } = componentType == null ? null : row.Get(componentType);
        public int index { get; internal set; } = -1;
        object _entry;

        /// <summary>Where the entries have moved, a click that was under way means none of those that stand there now.</summary>
        internal void TakeEntry(object entry)
        {
            if (!Equals(_entry, entry))
                foreach (var area in Row.GetAllInChildren<TouchArea>())
                    area.ShowAnew();
            _entry = entry;
        }
    }

    /// <summary>The flag tells that the row has just taken this index.</summary>
    public delegate void OnUpdateScollItemDelegate(int index, Node item, bool isFirstUpdate);

    /// <summary>The pattern of a row; without one it is the grid's first child.</summary>
    public SceneObject itemPrefab;
    public Grid mainGrid;

    /// <summary>Lines kept beyond those in view.</summary>
    public int addScrollItemCount = 2;
    public bool autoGenerateTouchArea = true;
    public Widget backgroundTouchArea;

    public ListBar bar;

    /// <summary>The first cell lies in the corner of the view, wherever the layout has put the grid.</summary>
    public bool FillsView;

    // The rows that show, by index from _firstIndex on; spare ones wait hidden.
    readonly List<Node> _shown = [],
        _next = [];
    readonly Stack<Node> _spare = new();
    OnUpdateScollItemDelegate _fill;
    string _rowName;
    Vector4 _clip;
    int _firstIndex,
        _pass;

    public Type componentType { get; private set; }
    public int itemCount { get; private set; }
    public bool initialized { get; private set; }

    /// <summary>0 to 1; y is 1 at the top.</summary>
    public Vector2 scrollPosition { get; private set; }

    bool Across => mainGrid.Vertical;
    int PerLine => Math.Max(1, mainGrid.PerLine);
    int LineCount => (itemCount + PerLine - 1) / PerLine;

    // 0, 1 and 2 from the left, and from the top.
    int PivotColumn => (int)mainGrid.Pivot % 3;
    int PivotRow => (int)mainGrid.Pivot / 3;
    bool Reversed => Across ? PivotColumn == 2 : PivotRow == 2;

    // ---- For windows

    /// <summary>
    /// A row for each entry, where the list stands now. Rows that scroll in later are filled by the same function. Where entries are made anew each
    /// time, their identity tells which are the same as before.
    /// </summary>
    public void Show<T>(IReadOnlyList<T> entries, Action<SceneObject, T> fill, Func<T, object> identity = null)
    {
        if (!initialized)
            InitializeScrollView(null, null);
        _fill = (index, node, _) =>
        {
            if (index >= entries.Count)
                return;
            node.TakeEntry(identity == null ? entries[index] : identity(entries[index]));
            fill(node.Row, entries[index]);
        };
        UpdateScrollView(entries.Count);
    }

    /// <summary>Scrolls just as far as it takes to see an entry.</summary>
    public void ScrollTo(int index, bool instant = false)
    {
        if (Panel == null || mainGrid == null || index < 0 || index >= itemCount)
            return;
        var (place, clip) = (mainGrid.Transform.LocalPosition + PlaceOf(index), Panel.FinalClip);
        var way = Across
            ? new Vector3(Into(place.X, mainGrid.CellWidth, clip.X, clip.Z), 0, 0)
            : new Vector3(0, Into(place.Y, mainGrid.CellHeight, clip.Y, clip.W), 0);
        if (instant)
        {
            StopMoving();
            MoveRelative(way);
            Bind(all: false);
        }
        else if (way != Vector3.Zero)
            SpringTo(Transform.LocalPosition + way, 13);

        static float Into(float place, float cell, float middle, float size)
        {
            var (low, high) = (place - cell / 2 - (middle - size / 2), place + cell / 2 - (middle + size / 2));
            return low < 0 ? -low
                : high > 0 ? -high
                : 0;
        }
    }

    /// <summary>The row that shows an entry now; null where none does.</summary>
    public SceneObject RowOf(int index) =>
        index >= _firstIndex && index < _firstIndex + _shown.Count ? _shown[index - _firstIndex].Row : null;

    // ---- For owners that look after rows themselves

    public void InitializeScrollView(Type componentType, OnUpdateScollItemDelegate onItemUpdate)
    {
        (this.componentType, _fill, initialized) = (componentType, onItemUpdate, true);
        if (mainGrid == null)
            return;
        // Rows are placed here.
        mainGrid.Enabled = false;
        if (itemPrefab == null && mainGrid.Transform.Children.Count > 0)
            itemPrefab = mainGrid.Transform.Children[0].Owner;
        if (itemPrefab != null && _rowName == null)
        {
            _rowName = itemPrefab.Name;
            if (itemPrefab.Transform.Parent == mainGrid.Transform)
            {
                // Whoever looks for a row by name finds one that shows something.
                itemPrefab.Name = "pattern";
                itemPrefab.SetActive(false);
            }
        }
        if (FillsView && Panel != null)
        {
            var (clip, cell) = (Panel.ClipArea, new Vector2(mainGrid.CellWidth, mainGrid.CellHeight));
            mainGrid.Transform.LocalPosition = new(
                clip.X + (PivotColumn - 1) * (clip.Z - cell.X) / 2,
                clip.Y - (PivotRow - 1) * (clip.W - cell.Y) / 2,
                0
            );
        }
        itemCount = 0;
        Bind(all: true);
    }

    /// <summary>The data have changed: every row in view is filled anew.</summary>
    public void UpdateScrollView(int count)
    {
        var before = itemCount;
        itemCount = Math.Max(0, count);
        // News of as many entries as there were leaves a list alone that is just being scrolled.
        if (!Dragging && itemCount != before)
        {
            StopMoving();
            RestrictWithinBounds(instant: true);
        }
        Bind(all: true);
        UpdateBars();
    }

    public void UpdateScrollView() => Bind(all: true);

    public List<Node> GetListViewItemList() => [.. _shown];

    // ---- Where things lie

    // From the number of items, not from the rows that happen to be there. What doesn't fill the view stays on its grid's side.
    public override Bounds ContentBounds
    {
        get
        {
            if (mainGrid == null || Panel == null)
                return base.ContentBounds;
            var (cells, clip) = (Cells, Panel.ClipArea);
            var spare = new Vector3(
                Across ? Math.Max(0, clip.Z - cells.Size.X) / 2 : 0,
                Across ? 0 : Math.Max(0, clip.W - cells.Size.Y) / 2,
                0
            );
            return new Bounds(cells.Center + new Vector3((1 - PivotColumn) * spare.X, (PivotRow - 1) * spare.Y, 0), cells.Extents + spare);
        }
    }

    Bounds Cells
    {
        get
        {
            var cell = new Vector3(mainGrid.CellWidth, mainGrid.CellHeight, 0);
            var size = Across ? new Vector3(LineCount * cell.X, PerLine * cell.Y, 0) : new Vector3(PerLine * cell.X, LineCount * cell.Y, 0);
            var spare = (size - cell) / 2;
            return new Bounds(
                mainGrid.Transform.LocalPosition + new Vector3((1 - PivotColumn) * spare.X, (PivotRow - 1) * spare.Y, 0),
                size / 2
            );
        }
    }

    /// <summary>The centre of an entry's cell, below the grid.</summary>
    Vector3 PlaceOf(int index)
    {
        var (line, place) = (index / PerLine, index % PerLine);
        var (x, y) = Across ? (line, place) : (place, line);
        var (content, start) = (Cells, mainGrid.Transform.LocalPosition);
        return new(
            (Reversed ? content.Max.X - (x + 0.5f) * mainGrid.CellWidth : content.Min.X + (x + 0.5f) * mainGrid.CellWidth) - start.X,
            (Reversed ? content.Min.Y + (y + 0.5f) * mainGrid.CellHeight : content.Max.Y - (y + 0.5f) * mainGrid.CellHeight) - start.Y,
            0
        );
    }

    public override void UpdateBars()
    {
        base.UpdateBars();
        if (bar != null)
            bar.Follow(this);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (backgroundTouchArea != null || !autoGenerateTouchArea || Panel == null || Transform.Parent == null)
            return;
        // A drag between the rows scrolls too. It stays where it is while the list moves.
        var made = GUtilCore.NewGameObj(Transform.Parent.Owner, "BackgroundTouchArea");
        made.Layer = Owner.Layer;
        made.Transform.LocalPosition = Transform.LocalPosition + new Vector3(Panel.FinalClip.X, Panel.FinalClip.Y, 0);
        backgroundTouchArea = made.Add<Widget>();
        (backgroundTouchArea.Width, backgroundTouchArea.Height) = ((int)Panel.ClipArea.Z, (int)Panel.ClipArea.W);
        backgroundTouchArea.Depth = -10;
        made.Add<TouchArea>();
        made.Add<DragRelay>().View = this;
    }

    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!initialized || Panel == null || _clip == Panel.FinalClip)
            return;
        Bind(all: false);
    }

    // ---- Rows

    void Bind(bool all)
    {
        if (!initialized || itemPrefab == null || mainGrid == null || Panel == null)
            return;
        var clip = _clip = Panel.FinalClip;
        var content = ContentBounds;
        // How much of the content has gone by on the side where it begins.
        var (passed, view, line) = Across
            ? (Reversed ? content.Max.X - clip.X - clip.Z / 2 : clip.X - clip.Z / 2 - content.Min.X, clip.Z, mainGrid.CellWidth)
            : (Reversed ? clip.Y - clip.W / 2 - content.Min.Y : content.Max.Y - clip.Y - clip.W / 2, clip.W, mainGrid.CellHeight);
        var spare = (Across ? content.Size.X : content.Size.Y) - view;
        var rate = spare > 0 ? Maths.Clamp01(passed / spare) : 0;
        scrollPosition = Across ? new(Reversed ? 1 - rate : rate, 1) : new(0, Reversed ? rate : 1 - rate);
        var lines = (int)MathF.Ceiling(view / line) + addScrollItemCount;
        var first = Math.Clamp((int)MathF.Floor(passed / line) - addScrollItemCount / 2, 0, Math.Max(0, LineCount - 1));
        var (from, to) = (first * PerLine, Math.Min(itemCount, (first + lines) * PerLine));
        if (!all && from == _firstIndex && to - from == _shown.Count)
            return;

        _next.Clear();
        for (var index = from; index < to; index++)
            _next.Add(index >= _firstIndex && index < _firstIndex + _shown.Count ? _shown[index - _firstIndex] : null);
        for (var i = 0; i < _shown.Count; i++)
            if (_firstIndex + i < from || _firstIndex + i >= to)
                _spare.Push(_shown[i]);
        _shown.Clear();
        _shown.AddRange(_next);
        _firstIndex = from;
        for (var i = 0; i < _shown.Count; i++)
        {
            var node = _shown[i];
            var comesIn = node == null;
            if (comesIn && !_spare.TryPop(out node))
                node = new(GUtilCore.NewPrefabGameObj(itemPrefab, mainGrid.Owner, _rowName), componentType);
            (_shown[i], node.index) = (node, from + i);
            if (comesIn || all)
                node.Row.Transform.LocalPosition = PlaceOf(from + i);
            if (comesIn)
                node.Row.SetActive(true);
        }
        foreach (var node in _spare)
        {
            node.index = -1;
            node.Row.SetActive(false);
        }
        // Last, for an owner may change the list meanwhile.
        var pass = ++_pass;
        for (var i = 0; pass == _pass && i < _shown.Count; i++)
            if (all || _next[i] == null)
                _fill?.Invoke(from + i, _shown[i], _next[i] == null);
    }
}
