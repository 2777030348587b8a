/*
 * Checks lists that keep row objects only for the visible part and refill them while scrolling.
 * Each test builds a clipping panel, a view and a grid, hands over a fill callback and then
 * scrolls or changes the count. Where a test calls Runtime.Step, the rows are inspected after that
 * frame. The later tests cover UIScrollView2, which adds a focus and a saved scroll position, and
 * InfiniteListPopulator, which mixes headings into the rows.
 */
namespace Vandor.Client.Tests;

public class RecycledListTest : ClientTest
{
    [Fact]
    public void AListOfTenThousandRowsCreatesAndFillsOnlyTheVisibleOnes()
    {
        var holder = new SceneObject("list");
        var panel = holder.Add<Panel>();
        (panel.Clips, panel.ClipArea) = (true, new(0, 0, 300, 400));
        var view = holder.Add<UIScrollViewRecycle>();
        view.mainGrid = new SceneObject("grid", holder.Transform).Add<Grid>();
        (view.mainGrid.CellWidth, view.mainGrid.CellHeight, view.mainGrid.PerLine) = (300, 40, 1);
        // The clip area is 400 high around the centre, so its top is at 200. A row 40 high touches
        // that edge with its centre at 180.
        view.mainGrid.Transform.LocalPosition = new(0, 180, 0);
        view.itemPrefab = SceneObject.NewTemplate("row");
        view.itemPrefab.Add<Label>();
        var filled = new List<int>();
        view.InitializeScrollView(
            typeof(Label),
            (index, node, _) =>
            {
                filled.Add(index);
                ((Label)node.component).Text = index.ToString();
            }
        );
        view.UpdateScrollView(10_000);
        Runtime.Step();
        // Ten rows of 40 fill the height of 400; two more are filled beyond them, which gives
        // indices 0 to 11.
        Assert.Equal(Enumerable.Range(0, 12), filled);

        filled.Clear();
        // A jump to the middle leaves no row in place, so about a whole window is filled again.
        view.SetDragAmount(0, 0.5f);
        Runtime.Step();
        Assert.InRange(filled.Count, 11, 13);
        filled.Clear();
        // Moving by exactly one row height must refill one row and leave the others alone.
        view.MoveRelative(new(0, 40, 0));
        Runtime.Step();
        Assert.Single(filled);
        Assert.InRange(view.mainGrid.Transform.Children.Count, 11, 14);
        // A recycled row that kept the text of its former entry would fail here.
        Assert.All(view.GetListViewItemList(), node => Assert.Equal(node.index.ToString(), ((Label)node.component).Text));

        view.SetDragAmount(0, 1);
        Runtime.Step();
        Assert.Equal(9_999, view.GetListViewItemList()[^1].index);
        // The view stands at the end of 10,000 rows when the count drops to 3, so it has to return
        // to the rows that still exist.
        view.UpdateScrollView(3);
        Runtime.Step();
        Assert.Equal([0, 1, 2], view.GetListViewItemList().Select(node => node.index));
    }

    // Parameters: the positions of the first three of seven entries in two columns, and the entries visible at the end of the list.
    [Theory]
    [InlineData(false, Pivot.TopLeft, "0,0 50,0 0,-20", "4 5 6")]
    [InlineData(false, Pivot.BottomRight, "0,0 -50,0 0,20", "4 5 6")]
    [InlineData(true, Pivot.TopLeft, "0,0 0,-20 50,0", "4 5 6")]
    [InlineData(true, Pivot.BottomRight, "0,0 0,20 -50,0", "4 5 6")]
    public void TheFirstRowIsPlacedAtThePivot(bool across, Pivot pivot, string places, string atTheEnd)
    {
        var holder = new SceneObject("list");
        var panel = holder.Add<Panel>();
        (panel.Clips, panel.ClipArea) = (true, new(0, 0, 100, 40));
        var view = holder.Add<UIScrollViewRecycle>();
        (view.Horizontal, view.Vertical, view.FillsView, view.addScrollItemCount) = (across, !across, true, 0);
        // Two cells per line put the seven entries on four lines: 0 1, 2 3, 4 5 and 6. The clip
        // area shows two lines in either direction and addScrollItemCount is 0, so the end shows
        // just 4, 5 and 6.
        view.mainGrid = new SceneObject("grid", holder.Transform).Add<Grid>();
        (view.mainGrid.CellWidth, view.mainGrid.CellHeight, view.mainGrid.PerLine) = (50, 20, 2);
        (view.mainGrid.Vertical, view.mainGrid.Pivot) = (across, pivot);
        _ = new SceneObject("row", view.mainGrid.Transform);
        view.Show([0, 1, 2, 3, 4, 5, 6], (row, entry) => row.Name = entry.ToString());
        Runtime.Step();
        // Entry 1 shares the line of entry 0 and entry 2 opens the next one. BottomRight turns
        // both directions round, so the offsets change sign.
        Assert.Equal(
            places,
            string.Join(' ', Enumerable.Range(0, 3).Select(i => view.RowOf(i).Transform.LocalPosition).Select(at => $"{at.X},{at.Y}"))
        );

        view.ScrollTo(6, instant: true);
        Runtime.Step();
        Assert.Equal(atTheEnd, string.Join(' ', view.GetListViewItemList().Select(node => node.Row.Name)));
        view.ScrollTo(0, instant: true);
        Assert.Equal("0", view.RowOf(0).Name);
        // An entry outside the visible part has no row, so callers of RowOf must expect null.
        Assert.Null(view.RowOf(6));
    }

    /// <summary>
    /// Builds a view of five visible rows, 100 / 20, whose row template is the object placed under
    /// the grid.
    /// </summary>
    static T List<T>()
        where T : UIScrollViewRecycle, new()
    {
        var holder = new SceneObject("list");
        var panel = holder.Add<Panel>();
        (panel.Clips, panel.ClipArea) = (true, new(0, 0, 100, 100));
        var view = holder.Add<T>();
        view.FillsView = true;
        view.mainGrid = new SceneObject("grid", holder.Transform).Add<Grid>();
        (view.mainGrid.CellWidth, view.mainGrid.CellHeight, view.mainGrid.PerLine) = (100, 20, 1);
        _ = new SceneObject("row", view.mainGrid.Transform);
        return view;
    }

    [Fact]
    public void AListOpensAtItsFocusOrItsLastScrollPosition()
    {
        var view = List<UIScrollView2>();
        var focused = new List<int>();
        void Open(UIListView.ScrollValue left) =>
            view.Init(100, 40, left, (row, index, _) => row.Name = index.ToString(), (_, index, _) => focused.Add(index));
        Open(null);
        // Without a saved scroll position the list opens at the focus index, 40.
        Assert.Equal("40", view.GetListViewItem(40).Name);
        view.SetFocusIndex(200);
        // Index 200 is beyond the 100 entries and is held to the last one, 99, which the focus
        // callback also receives.
        Assert.Equal((99, "99"), (view.GetFocusIndex(), view.GetListViewItem(99).Name));
        Assert.Equal([40, 99], focused);

        var left = view.GetScrollValue();
        view.ScrollTo(0, instant: true);
        Open(left);
        // Open asks for focus 40 again, but the saved position wins and decides the top row.
        Assert.Equal(left.drawBegin, view.GetTopItemIndex());
        view.Init(0, 3, null);
        // An empty list has neither a focus nor a top row, even if focus 3 is asked for; both are
        // -1.
        Assert.Equal((-1, -1), (view.GetFocusIndex(), view.GetTopItemIndex()));
    }

    [Fact]
    public void HeadingsTakeARowButHaveNoIndex()
    {
        var view = List<UIScrollViewRecycle>();
        var floors = view.Owner.Add<InfiniteListPopulator>();
        floors.ItemWithScrollIndexEvent += (row, index) => row.Name = index < 0 ? "heading" : $"{floors.ValueOf(index)}";
        // The second list holds the items that get a heading before them, here items 0 and 10.
        floors.InitTableView([.. Enumerable.Range(100, 50)], [0, 10], 0);
        Assert.Equal(["heading", "100", "101"], view.GetListViewItemList().Take(3).Select(node => node.Row.Name));
        floors.JumpToIndex(30);
        Assert.Equal("130", view.RowOf(floors.GetJumpIndexForItem(30)).Name);
        // Both headings come before item 30, so it stands in row 32, and row 32 leads back to item
        // 30.
        Assert.Equal((32, 30), (floors.GetJumpIndexForItem(30), floors.GetRealIndexForItem(32)));
        floors.JumpToIndex(49);
        Assert.Equal("149", view.GetListViewItemList()[^1].Row.Name);
    }
}
