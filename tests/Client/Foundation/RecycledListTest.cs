namespace Vandor.Client.Tests;

public class RecycledListTest : ClientTest
{
    [Fact]
    public void TenThousandRowsNeedOnlyThoseInViewAndFillOnlyWhatComesIn()
    {
        var holder = new SceneObject("list");
        var panel = holder.Add<Panel>();
        (panel.Clips, panel.ClipArea) = (true, new(0, 0, 300, 400));
        var view = holder.Add<UIScrollViewRecycle>();
        view.mainGrid = new SceneObject("grid", holder.Transform).Add<Grid>();
        (view.mainGrid.CellWidth, view.mainGrid.CellHeight, view.mainGrid.PerLine) = (300, 40, 1);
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
        Assert.Equal(Enumerable.Range(0, 12), filled);

        filled.Clear();
        view.SetDragAmount(0, 0.5f);
        Runtime.Step();
        Assert.InRange(filled.Count, 11, 13);
        filled.Clear();
        view.MoveRelative(new(0, 40, 0));
        Runtime.Step();
        Assert.Single(filled);
        Assert.InRange(view.mainGrid.Transform.Children.Count, 11, 14);
        Assert.All(view.GetListViewItemList(), node => Assert.Equal(node.index.ToString(), ((Label)node.component).Text));

        view.SetDragAmount(0, 1);
        Runtime.Step();
        Assert.Equal(9_999, view.GetListViewItemList()[^1].index);
        view.UpdateScrollView(3);
        Runtime.Step();
        Assert.Equal([0, 1, 2], view.GetListViewItemList().Select(node => node.index));
    }
}
