namespace Vandor.Client;

/// <summary>Virtual list: any number of entries with only as many rows as the view needs. Its owner fills a row for an index; while the
/// list scrolls, a row that leaves at one end is reused at the other. The pivot of the grid decides at which side the first entry
/// is.</summary>
public class UIScrollViewRecycle : ScrollView
{
    /// <summary>A row of the list and the index that it shows; -1 for none.</summary>
    public sealed class Node(SceneObject row, Type componentType)
    {
        public SceneObject Row { get; } = row;
        public Component component { get; } = componentType == null ? null : row.Get(componentType);
        public int index { get; internal set; } = -1;
        object _entry;

        /// <summary>Called when the row is filled. If it now shows another entry, a click already in progress is ignored: it was meant for
        /// the old one.</summary>
        internal void TakeEntry(object entry)
        {
            if (!Equals(_entry, entry))
                TouchArea.ShowAnew(Row);
            _entry = entry;
        }
    }

    /// <summary>Fills a row. The flag is true when the row has just been given this index.</summary>
    public delegate void OnUpdateScollItemDelegate(int index, Node item, bool isFirstUpdate);

    /// <summary>Template of a row; by default the grid's first child.</summary>
    public SceneObject itemPrefab;
    public Grid mainGrid;

    /// <summary>Number of extra lines kept outside the visible part.</summary>
    public int addScrollItemCount = 2;
    public bool autoGenerateTouchArea = true;
    public Widget backgroundTouchArea;

    public ListBar bar;

    /// <summary>Places the first cell in the corner of the view, regardless of the grid's position in the layout.</summary>
    public bool FillsView;

    // Visible rows, the first one for _firstIndex. Unused rows are hidden and kept in _spare.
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

    /// <summary>Scroll position from 0 to 1; y is 1 at the top.</summary>
    public Vector2 scrollPosition { get; private set; }

    bool Across => mainGrid.Vertical;
    int PerLine => Math.Max(1, mainGrid.PerLine);
    int LineCount => (itemCount + PerLine - 1) / PerLine;

    // Column and row of the grid's pivot: 0, 1 or 2, counted from the left and from the top.
    int PivotColumn => (int)mainGrid.Pivot % 3;
    int PivotRow => (int)mainGrid.Pivot / 3;
    bool Reversed => Across ? PivotColumn == 2 : PivotRow == 2;

    // ---- Simple use: one call shows a list of entries

    /// <summary>Shows one row per entry and keeps the scroll position. Rows that scroll into view later are filled by the same function. If
    /// the entries are new objects on each call, pass an identity function, so that the list can tell which entries are the same as
    /// before.</summary>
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

    /// <summary>Scrolls just far enough to make an entry visible.</summary>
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

    /// <summary>The row that currently shows an entry, or null if it has none.</summary>
    public SceneObject RowOf(int index) =>
        index >= _firstIndex && index < _firstIndex + _shown.Count ? _shown[index - _firstIndex].Row : null;

    // ---- Low-level use: the owner fills rows by index

    public void InitializeScrollView(Type componentType, OnUpdateScollItemDelegate onItemUpdate)
    {
        (this.componentType, _fill, initialized) = (componentType, onItemUpdate, true);
        if (mainGrid == null)
            return;
        // The grid is switched off, because this list positions the rows itself.
        mainGrid.Enabled = false;
        if (itemPrefab == null && mainGrid.Transform.Children.Count > 0)
            itemPrefab = mainGrid.Transform.Children[0].Owner;
        if (itemPrefab != null && _rowName == null)
        {
            _rowName = itemPrefab.Name;
            if (itemPrefab.Transform.Parent == mainGrid.Transform)
            {
                // The template is renamed, so that a search for a row by name doesn't find it: it is hidden.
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

    /// <summary>Sets the number of entries and fills all visible rows again.</summary>
    public void UpdateScrollView(int count)
    {
        var before = itemCount;
        itemCount = Math.Max(0, count);
        // Don't interrupt the player's scrolling when only the content of the entries has changed.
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

    // ---- Positions

    // The bounds are computed from the number of entries, since most have no row. If they are smaller than the view, they are extended to
    // its size, so that the entries stay at the side of the grid's pivot.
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

    /// <summary>Centre of an entry's cell, relative to the grid.</summary>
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
        // An area behind the rows, so that the player can also scroll by dragging between them. It isn't a child of the list, which would
        // move it.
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
        // Length of the content that has scrolled out of view at its first entry's side.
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
        // Fill the rows last: their owner may change the list while doing so, and that newer pass then replaces this one.
        var pass = ++_pass;
        for (var i = 0; pass == _pass && i < _shown.Count; i++)
            if (all || _next[i] == null)
                _fill?.Invoke(from + i, _shown[i], _next[i] == null);
    }
}
