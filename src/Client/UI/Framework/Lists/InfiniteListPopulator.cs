namespace Vandor.Client;

/// <summary>Component that fills a long list of numbers, one per row, with empty heading rows in between, and can scroll to any number. A
/// position counts the headings, a data index doesn't.</summary>
public sealed class InfiniteListPopulator : Component
{
    public delegate void ItemWithScrollIndex(SceneObject row, int index);
    public delegate void InfiniteItemIsClicked(int itemDataIndex);

    /// <summary>The list to fill; by default the one on the same object. The pivot of its grid decides whether it grows up or
    /// down.</summary>
    public UIScrollViewRecycle mScrollView;

    /// <summary>Called to fill a row with its data index, or -1 for a heading.</summary>
    public event ItemWithScrollIndex ItemWithScrollIndexEvent;
    public event InfiniteItemIsClicked InfiniteItemIsClickedEvent;

    readonly List<int> mOriginalData = [],
        mSectionsIndices = [];

    public void InitScrollItem(List<int> dataList) => InitTableView(dataList, null, 0);

    /// <summary>Fills the list. Each section index is the data index before which a heading is inserted.</summary>
    public void InitTableView(List<int> inDataList, List<int> inSectionsIndices, int inStartIndex)
    {
        if (mScrollView == null)
            mScrollView = Get<UIScrollViewRecycle>();
        mOriginalData.Clear();
        mOriginalData.AddRange(inDataList);
        mSectionsIndices.Clear();
        foreach (var before in inSectionsIndices ?? [])
            if (before < inDataList.Count)
                mSectionsIndices.Add(before + mSectionsIndices.Count);
        if (!mScrollView.initialized)
            mScrollView.InitializeScrollView(null, Fill);
        mScrollView.UpdateScrollView(inDataList.Count + mSectionsIndices.Count);
        mScrollView.ScrollTo(inStartIndex, instant: true);
    }

    public void RefreshTableView() => mScrollView.UpdateScrollView();

    void Fill(int position, UIScrollViewRecycle.Node node, bool isFirst)
    {
        var index = mSectionsIndices.Contains(position) ? -1 : GetRealIndexForItem(position);
        ItemWithScrollIndexEvent?.Invoke(node.Row, index);
        if (node.Row.Get<Button>().Is(out var button))
            GUtil.SetUIButtonOnClickEvent(
                button,
                () =>
                {
                    if (index >= 0)
                        InfiniteItemIsClickedEvent?.Invoke(index);
                }
            );
    }

    public int ValueOf(int dataIndex) => mOriginalData[dataIndex];

    /// <summary>Scrolls so that the entry is in the middle of the view, as far as the ends of the list allow.</summary>
    public void JumpToIndex(int index)
    {
        if (index < 0 || index >= mOriginalData.Count)
            return;
        var (position, half) = (GetJumpIndexForItem(index), HalfView);
        // Each call scrolls only as far as necessary, so make both ends of the wanted part visible: the entries half a view before and
        // behind.
        mScrollView.ScrollTo(Math.Max(0, position - half), instant: true);
        mScrollView.ScrollTo(Math.Min(mScrollView.itemCount - 1, position + half), instant: true);
    }

    int HalfView => (int)(mScrollView.Panel.ClipArea.W / mScrollView.mainGrid.CellHeight / 2);

    public int GetJumpIndexForItem(int itemDataIndex)
    {
        foreach (var heading in mSectionsIndices)
            if (heading <= itemDataIndex)
                itemDataIndex++;
        return itemDataIndex;
    }

    public int GetRealIndexForItem(int position) => position - mSectionsIndices.Count(heading => heading < position);
}
