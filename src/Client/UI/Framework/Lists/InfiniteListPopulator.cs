namespace Vandor.Client;

/// <summary>
/// A long column of numbers, one a row, with empty rows as headings between them; it opens around any of them. Positions count the headings,
/// data indices don't.
/// </summary>
public sealed class InfiniteListPopulator : Component
{
    public delegate void ItemWithScrollIndex(SceneObject row, int index);
    public delegate void InfiniteItemIsClicked(int itemDataIndex);

    /// <summary>The list on the same object, if none is named. Its grid's pivot says whether it grows up or down.</summary>
    public UIScrollViewRecycle mScrollView;

    /// <summary>Fills a row; headings have no data index and come as -1.</summary>
    public event ItemWithScrollIndex ItemWithScrollIndexEvent;
    public event InfiniteItemIsClicked InfiniteItemIsClickedEvent;

    readonly List<int> mOriginalData = [],
        mSectionsIndices = [];

    public void InitScrollItem(List<int> dataList) => InitTableView(dataList, null, 0);

    /// <summary>Each section names the data index before which its heading stands.</summary>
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

    /// <summary>With as much before it as after it, where there is so much.</summary>
    public void JumpToIndex(int index)
    {
        if (index < 0 || index >= mOriginalData.Count)
            return;
        var (position, half) = (GetJumpIndexForItem(index), HalfView);
        // First the far end of the view, then the near one.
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
