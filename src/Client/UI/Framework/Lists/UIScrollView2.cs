/*
 * Adds a focused entry and a restorable scroll position to the recycling list. Init sets up the
 * rows, scrolls to a saved position or else to the focus, and then reports the focus;
 * SetFocusIndex and CurrentRefreshList do nothing until it has finished. UIListView forwards its
 * calls to such a list, so its _scrollView must be set before they are used.
 */
namespace Vandor.Client;

/// <summary>List in which one entry has the focus. It opens scrolled to that entry, reports focus changes, and can restore an earlier
/// scroll position.</summary>
public sealed class UIScrollView2 : UIScrollViewRecycle
{
    public delegate void OnUpdateListViewItem(SceneObject target, int index, bool isFirstUpate);
    /// <summary>
    /// Here the flag is true for the report made by Init and false for those of SetFocusIndex; for
    /// a row update it means that the row has just been given this index.
    /// </summary>
    public delegate void OnChangeFocusListViewItem(SceneObject target, int index, bool isFirstUpate);

    /// <summary>Whether the rows are filled again when the focus changes.</summary>
    public bool updateListViewItemOnFocusChanged;

    OnChangeFocusListViewItem onChangeFocusListViewItem;
    int _focusedIdx = -1;
    bool _inited;

    public void Init(
        int itemCnt,
        int focusIdx,
        OnUpdateListViewItem onUpdate,
        OnChangeFocusListViewItem onChangeFocus = null,
        bool bRePosition = true
    ) => Init(itemCnt, focusIdx, null, onUpdate, onChangeFocus, bRePosition);

    public void Init(
        int itemCnt,
        int focusIdx,
        UIListView.ScrollValue scrollValue,
        OnUpdateListViewItem onUpdate,
        OnChangeFocusListViewItem onChangeFocus = null,
        bool bRePosition = true
    )
    {
        // Stays false while the rows are filled, so a callback that sets the focus or refreshes
        // the list during Init has no effect.
        _inited = false;
        (onChangeFocusListViewItem, _focusedIdx) = (onChangeFocus, Math.Min(focusIdx, itemCnt - 1));
        InitializeScrollView(null, (index, node, isFirst) => onUpdate?.Invoke(node.Row, index, isFirst));
        if (bRePosition)
            ResetPosition();
        UpdateScrollView(itemCnt);
        if (scrollValue != null)
        {
            // A saved position takes precedence over the focus. The list may have become shorter
            // since it was saved, so the position is then limited to the bounds and the rows are
            // filled for the result.
            MoveRelative(scrollValue.scrollPos - Transform.LocalPosition);
            RestrictWithinBounds(instant: true);
            UpdateScrollView();
        }
        else if (_focusedIdx > 0)
            ScrollTo(_focusedIdx, instant: true);
        TellFocus(isFirst: true);
        _inited = true;
    }

    void TellFocus(bool isFirst)
    {
        // An entry that has no row at the moment isn't reported, for example when a restored
        // position is far from the focus.
        if (RowOf(_focusedIdx).Is(out var row))
            onChangeFocusListViewItem?.Invoke(row, _focusedIdx, isFirst);
    }

    /// <summary>Sets the focused entry; -1 for none.</summary>
    public void SetFocusIndex(int focusIdx)
    {
        if (!_inited)
            return;
        // With 5 entries, 9 becomes 4; in an empty list the result is -1.
        _focusedIdx = Math.Max(-1, Math.Min(focusIdx, itemCount - 1));
        if (_focusedIdx >= 0)
            ScrollTo(_focusedIdx, instant: true);
        if (updateListViewItemOnFocusChanged)
            UpdateScrollView();
        // Comes after the refill, so that the callback has the last word on the row's look. The
        // row that lost the focus isn't reported.
        TellFocus(isFirst: false);
    }

    public int GetFocusIndex() => _focusedIdx;

    /// <summary>Fills the rows again after the data has changed, without scrolling.</summary>
    public void CurrentRefreshList(int count)
    {
        // If the count differs, the base list also pulls the position back into the bounds, unless
        // the player is dragging.
        if (_inited)
            UpdateScrollView(count);
    }

    public SceneObject GetListViewItem(int idx) => RowOf(idx);

    /// <summary>
    /// The rows include spare lines outside the view, so with the default settings and one entry
    /// per line, a list scrolled by 5 lines returns 4.
    /// </summary>
    public int GetTopItemIndex() => GetListViewItemList() is [var first, ..] ? first.index : -1;

    /// <summary>
    /// Init restores scrollPos alone; drawBegin is extra information for the caller.
    /// </summary>
    public UIListView.ScrollValue GetScrollValue() => new() { scrollPos = Transform.LocalPosition, drawBegin = GetTopItemIndex() };
}

/// <summary>Component that controls a <see cref="UIScrollView2"/> from another object, and reports drags on that object.</summary>
public sealed class UIListView : Component
{
    /// <summary>Saved scroll position of a list.</summary>
    public sealed class ScrollValue
    {
        public Vector3 scrollPos;
        public int drawBegin = -1;
    }

    public delegate void OnItemDrag(SceneObject itemGo, Vector2 delta);

    public UIScrollView2 _scrollView;
    public OnItemDrag _onItemDrag;

    public void Init(
        int itemCnt,
        int focusIdx,
        UIScrollView2.OnUpdateListViewItem onUpdate,
        UIScrollView2.OnChangeFocusListViewItem onChangeFocus = null,
        ScrollValue scrollValue = null
    ) => _scrollView.Init(itemCnt, focusIdx, scrollValue, onUpdate, onChangeFocus);

    public void SetFocusIndex(int focusIdx) => _scrollView.SetFocusIndex(focusIdx);

    public int GetFocusIndex() => _scrollView.GetFocusIndex();

    public SceneObject GetListViewItem(int idx) => _scrollView.GetListViewItem(idx);

    public ScrollValue GetScrollValue() => _scrollView.GetScrollValue();

    /// <summary>
    /// The drag belongs to this object and not to a row, so the handler gets null as its item.
    /// </summary>
    protected override void OnDrag(Vector2 delta) => _onItemDrag?.Invoke(null, delta);
}
