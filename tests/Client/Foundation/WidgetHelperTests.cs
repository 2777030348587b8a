/*
 * Checks the widget helpers GUtilCore and GUtil: child lookup by path, global searches, row
 * creation, price buttons, timed effects and scroll amounts. The tests build small trees of named
 * objects, add components by path through Widget and read back what the helpers changed. Failed
 * lookups are checked through the captured log lines, because the helpers report them there and do
 * not throw.
 */
namespace Vandor.Client.Tests;

public class WidgetHelperTests : ClientTest
{
    static T Widget<T>(SceneObject root, string path)
        where T : Component, new() => GUtilCore.GetChild(root, path).Add<T>();

    [Fact]
    public void A_missing_child_is_logged_with_its_path()
    {
        var root = Tree("Wnd", "frame/title");
        // The object exists but has no Label: the result is null, and the missing-object message
        // is not written.
        Assert.Null(GUtilCore.GetChild<Label>(root, "frame/title"));
        Assert.DoesNotContain(Lines.All, line => line.Contains("NO OBJ"));
        GUtilCore.SetActive(root, "frame/nothing", true);
        Assert.Contains(Lines.All, line => line.EndsWith("======(!) NO OBJ : obj(Wnd), frame/nothing"));
        // One wrong path gives two messages: the lookup reports the path, then the null it
        // returned is reported as an object without a name.
        Assert.Contains(Lines.All, line => line.EndsWith("======(!) NO OBJ : obj(null), no_name"));
        GUtilCore.Err_FuncDesc("Buy", 5, null, "x");
        Assert.Contains(Lines.All, line => line.EndsWith("======(!) ERROR FUNC Param : Buy(5, null, x)"));
    }

    [Fact]
    public void Slow_searches_find_inactive_objects()
    {
        var root = Tree("Root", "off/deep");
        // Only the parent is switched off. The global searches therefore skip the child by
        // default, while IsActive below still reports true for the child's own flag.
        root.Find("off").SetActive(false);
        Widget<Label>(root, "off/deep");
        Assert.Null(GUtilCore.GlobalFindByName("deep"));
        Assert.Same(root.Find("off/deep"), GUtilCore.GlobalFindByName("deep", includeInactive: true));
        Assert.Null(GUtilCore.GlobalFind<Label>());
        Assert.NotNull(GUtilCore.GlobalFind<Label>(includeInactive: true));
        Assert.True(GUtilCore.IsActive(root, "off/deep"));
    }

    [Fact]
    public void Rows_are_copied_numbered_and_filled()
    {
        var row = SceneObject.NewTemplate("Row.x");
        // The offset differs from zero so that the check below can tell whether the copies were
        // reset to the origin.
        row.Transform.LocalPosition = new(5, 5, 5);
        Resources.Provide("ingameui", "Row.x", row);
        var parent = Tree("Grid", "old");
        parent.Layer = GLayers.UI;
        var seen = new List<string>();
        var made = GUtil.FillItemUIObj(
            "UI/Rows/Row.x",
            parent,
            (go, item, index) => seen.Add($"{go.Name} {item} {index}"),
            ["a", "b"],
            deleteChildAll: true
        );
        // The copies are named after the prefab plus their index. The dot is part of the name and
        // must not be cut off like a file extension.
        Assert.Equal(["Row.x_0 a 0", "Row.x_1 b 1"], seen);
        // The children are exactly the new rows, so the child "old" has been removed.
        Assert.Equal(made, parent.Transform.Children.Select(child => child.Owner));
        Assert.All(made, go => Assert.Equal((GLayers.UI, Vector3.Zero), (go.Layer, go.Transform.LocalPosition)));
        // A count of zero gives an empty list, whereas a prefab that cannot be found gives null.
        // Callers have to tell the two apart.
        Assert.Empty(GUtilCore.NewPrefabGameObj(row, 0, parent));
        Assert.Null(GUtil.FillItemUIObj("UI/Rows/None", parent, null, ["a"], deleteChildAll: false));
    }

    [Fact]
    public void A_price_shows_whether_it_can_be_paid()
    {
        ConstUtil
            .GetCurrentItemList()
            .Add(
                new ITEM_INFO
                {
                    item_id = 1,
                    serial_number = 1,
                    amount = 100,
                }
            );
        var root = Tree("btn", "spr_icon", "txt_value");
        var button = root.Add<Button>();
        root.Add<Sprite>();
        Widget<Sprite>(root, "spr_icon");
        var amount = Widget<Label>(root, "txt_value");
        // The price equals the 100 owned, which still counts as payable. The helper gets only the
        // button and finds the amount label below it.
        GUtil.SetUIButtonCurrency(button, 1, 100, changeBtnSprite: true, changeLabelColor: true);
        Assert.Equal(("100", "btn_light_blue", COLOR_WHITE), (amount.Text, button.NormalSprite, amount.Color));
        GUtil.SetUIButtonCurrency(button, 1, 1001, changeBtnSprite: true, changeLabelColor: true);
        Assert.Equal(("1,001", "btn_light_darkgray", COLOR_RED), (amount.Text, button.NormalSprite, amount.Color));
        // Disabling the button also recolours the label, replacing the red of the price that
        // cannot be paid.
        GUtil.SetUIButtonEnable(button, false);
        Assert.Equal(COLOR_LIGHTGRAY, amount.Color);
    }

    [Fact]
    public void An_effect_ends_after_its_time()
    {
        var (effect, ends) = (new SceneObject("effect"), 0);
        GUtil.SetUIEffectCallback(effect, 1, () => ends += 100);
        // The second call replaces the callback but not the time: the effect ends between steps 50
        // and 65 as set by the first call, and ends grows by 1 instead of 100.
        GUtil.SetUIEffectCallback(effect, 9, () => ends++);
        Steps(50);
        Assert.Equal((0, true), (ends, effect.Active));
        Steps(15);
        Assert.Equal((1, false), (ends, effect.Active));
        // Switching the effect on again restarts its time, and the callback is still registered.
        effect.SetActive(true);
        Steps(65);
        Assert.Equal(2, ends);
    }

    [Fact]
    public void A_list_tells_how_far_it_is_scrolled()
    {
        var root = Tree("list", "row");
        var panel = root.Add<Panel>();
        (panel.Clips, panel.ClipArea) = (true, new(0, 0, 100, 100));
        var view = root.Add<ScrollView>();
        var row = Widget<Sprite>(root, "row");
        (row.Width, row.Height) = (100, 400);
        // The row is 400 high in an area of 100, so there is something to scroll. Inverted gives
        // the amount as it was set, the other form counts from the opposite end: 0.25 reads as
        // 0.75.
        foreach (var amount in new[] { 0f, 0.25f, 1f })
        {
            view.SetDragAmount(0, amount);
            Assert.Equal(amount, GUtil.GetUIScrollViewAmount(view, inverted: true), 2);
            Assert.Equal(1 - amount, GUtil.GetUIScrollViewAmount(view, inverted: false), 2);
        }
        // A missing view gives -1, which lies outside the range of real amounts.
        Assert.Equal(-1, GUtil.GetUIScrollViewAmount(null, true));
    }

    /// <summary>
    /// A band includes its multiple of 300: level 300 still shows picture 01, 301 begins 02 and
    /// 3000 ends 10. Level 0 shares the first band.
    /// </summary>
    [Theory]
    [InlineData(0, "00_spr_rank_01_bg")]
    [InlineData(300, "00_spr_rank_01_bg")]
    [InlineData(301, "00_spr_rank_02_bg")]
    [InlineData(3000, "00_spr_rank_10_bg")]
    public void Levels_have_a_band_each_three_hundred(int level, string sprite) => Assert.Equal(sprite, GetLevelIconSpriteName(level));
}
