using System.Numerics;
using Vandor.Engine.UI;

namespace Vandor.Engine.Tests;

public class WidgetTests : EngineTest
{
    readonly SceneObject _root;

    sealed class Pages : Component { public List<string> Log = []; [Callable] public void Note(string text) => Log.Add(text); [Callable] public void Changed(Toggle toggle) => Log.Add(toggle.Name + toggle.Value); }

    public WidgetTests()
    {
        var camera = new SceneObject("Camera") { Layer = Layers.UI }.Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Mask, camera.Near) = (true, 1, 1 << Layers.UI, -10);
        _root = new SceneObject("UIRoot") { Layer = Layers.UI };
        _root.Add<UIRoot>();
        _root.Add<Panel>();
    }

    SceneObject Make(string layout)
    {
        var made = Objects.Copy(Layouts.Parse(layout, "test"), _root.Transform);
        SetLayer(made);
        return made;
        static void SetLayer(SceneObject item) { item.Layer = Layers.UI; for (var i = 0; i < item.Transform.ChildCount; i++) SetLayer(item.Transform.GetChild(i).Owner); }
    }

    /// <summary>A point in units of the interface, from the middle.</summary>
    void PointAt(float x, float y) => Platform.Next.Mouse = new Vector2(640 + x, 360 + y);

    void Tap(float x, float y)
    {
        PointAt(x, y);
        Platform.Next.Held[(int)Key.Mouse0] = true;
        Steps();
        Platform.Next.Held[(int)Key.Mouse0] = false;
        Steps(2);
    }

    [Fact]
    public void Labels_know_their_size_at_once()
    {
        var label = _root.Add<Label>();
        label.Overflow = Overflow.GrowBoth;
        label.Text = "Hello";
        var one = label.PrintedSize;
        Assert.InRange(one.X, 35, 60);
        label.Text = "[ff0000]Hello[-]\n가나다";
        Assert.Equal(one.Y * 2, label.PrintedSize.Y, 2f);
        Assert.Equal("Hello\n가나다", Label.StripTags(label.Text));
        label.UseTags = false;
        Assert.True(label.PrintedSize.X > one.X * 2);
        (label.UseTags, label.Overflow, label.Width) = (true, Overflow.GrowHeight, 60);
        label.Text = "one two three four";
        Assert.True(label.PrintedSize.Y >= one.Y * 2.9f && label.PrintedSize.X <= 61, label.PrintedSize.ToString());
    }

    [Fact]
    public void The_topmost_area_gets_the_whole_touch()
    {
        var window = Make("""
            Node window
              +Pages
              Touch back size=400,400
              Button low size=100,100 depth=1 tap=Pages.Note('low')
              Panel front
                Button high size=50,50 tap=Pages.Note('high')
            """);
        var log = window.Get<Pages>()!.Log;
        Tap(0, 0);
        Tap(40, 40);
        Tap(190, 0);
        Assert.Equal(["high", "low"], log);
        window.Find("front/high")!.Get<Button>()!.Interactable = false;
        Tap(0, 0);
        Assert.Equal(2, log.Count);
        window.Find("front")!.SetActive(false);
        Tap(0, 0);
        Assert.Equal(["high", "low", "low"], log);
    }

    [Fact]
    public void What_lies_outside_the_clip_area_is_not_touched()
    {
        var log = Make("""
            Node window
              +Pages
              Panel list clip=100,100
                Button in size=80,80 tap=Pages.Note('in')
                Button out size=80,80 at=0,120 tap=Pages.Note('out')
            """).Get<Pages>()!.Log;
        Tap(0, 0);
        Tap(0, 120);
        Assert.Equal(["in"], log);
    }

    [Fact]
    public void A_drag_is_no_tap_and_events_come_in_order()
    {
        var area = Make("Touch x size=300,300").Get<TouchArea>()!;
        var log = new List<string>();
        area.Pressed += down => log.Add(down ? "press" : "release");
        area.Selected += _ => log.Add("select");
        area.DragStarted += () => log.Add("start");
        area.Dragged += delta => log.Add($"drag {delta.X:0}");
        area.Tapped += () => log.Add("tap");
        Tap(0, 0);
        PointAt(0, 0);
        Platform.Next.Held[(int)Key.Mouse0] = true;
        Steps();
        PointAt(20, 0);
        Steps();
        PointAt(30, 0);
        Steps();
        Platform.Next.Held[(int)Key.Mouse0] = false;
        Steps();
        Assert.Equal(["press", "select", "release", "tap", "press", "start", "drag 20", "drag 10", "release"], log);
    }

    [Fact]
    public void Toggles_are_silent_or_tell()
    {
        var window = Make("""
            Node window
              +Pages
              Toggle a size=50,50 at=-100,0 group=3 StartsOn=true pages=pageA change=Pages.Changed(this)
              Toggle b size=50,50 at=100,0 group=3 pages=pageB change=Pages.Changed(this)
              Node pageA
              Node pageB
            """);
        var (log, a, b) = (window.Get<Pages>()!.Log, window.Find("a")!.Get<Toggle>()!, window.Find("b")!.Get<Toggle>()!);
        Assert.True(window.Find("pageA")!.Active && !window.Find("pageB")!.Active);
        b.Value = true;
        b.Value = false;
        Assert.Empty(log);
        Tap(100, 0);
        Assert.Equal(["aFalse", "bTrue"], log);
        Assert.True(!window.Find("pageA")!.Active && window.Find("pageB")!.Active);
        Tap(100, 0);
        Assert.True(b.Value && !a.Value);
        Assert.Same(b, Toggle.GetOn(3));
    }

    [Fact]
    public void Lists_lay_out_inside_the_call()
    {
        var grid = Make("Grid g CellWidth=10 CellHeight=20 PerLine=2\n  Node a\n  Node b off\n  Node c\n  Node d").Get<Grid>()!;
        grid.Reposition();
        Vector3 At(int i) => grid.Transform.GetChild(i).LocalPosition;
        Assert.Equal([new(0, 0, 0), new(10, 0, 0), new(0, -20, 0)], [At(0), At(2), At(3)]);
        grid.KeepsInactive = true;
        grid.Reposition();
        Assert.Equal([new(0, 0, 0), new(0, -20, 0), new(10, -20, 0)], [At(0), At(2), At(3)]);

        var table = Make("Table t\n  Widget a size=10,30 pivot=topleft\n  Widget b size=10,50 pivot=center").Get<Table>()!;
        table.Reposition();
        Assert.Equal(-55, table.Transform.GetChild(1).LocalPosition.Y);
    }

    [Fact]
    public void A_scroll_view_stays_within_its_content()
    {
        var view = Make("""
            ScrollView v clip=100,100
              Widget a size=100,200 pivot=top at=0,50
              Widget b size=100,200 pivot=top at=0,-150
            """).Get<ScrollView>()!;
        view.ResetPosition();
        Assert.Equal(0, view.Transform.LocalPosition.Y, 0.01f);
        view.SetDragAmount(0, 1);
        Assert.Equal(300, view.Transform.LocalPosition.Y, 0.01f);
        Assert.False(view.Panel!.Sees(view.Transform.Find("a")!.Get<Widget>()!));
        view.MoveRelative(new Vector3(0, 80, 0));
        Assert.True(view.RestrictWithinBounds(instant: true));
        Assert.Equal(300, view.Transform.LocalPosition.Y, 1f);
        view.Scroll(3);
        Steps(120);
        Assert.InRange(view.Transform.LocalPosition.Y, -0.1f, 250);
    }

    [Fact]
    public void Text_is_typed_at_the_caret()
    {
        var input = Make("Input i size=200,40 limit=6\n  Label l").Get<TextInput>()!;
        Tap(0, 0);
        Assert.True(TextInput.AnyFocused);
        Platform.Next.Typed.AddRange("용사ab\u0007");
        Steps();
        Platform.Next.Held[(int)Key.Left] = true;
        Steps();
        Platform.Next.Held[(int)Key.Left] = false;
        Platform.Next.Typed.AddRange("xyz");
        Steps();
        Assert.Equal("용사axyb", input.Text);
        Tap(500, 300);
        Assert.False(TextInput.AnyFocused);
    }

    [Fact]
    public void Panels_are_redrawn_only_on_change_and_then_cost_nothing()
    {
        var atlas = new Atlas { Texture = new Texture(8, 8, new byte[256]) };
        atlas.Sprites["x"] = new AtlasSprite("x", 0, 0, 8, 8, 0, 0, 0, 0, 1);
        for (var i = 0; i < 300; i++)
        {
            var sprite = new SceneObject("s", _root.Transform).Add<Sprite>();
            (sprite.Atlas, sprite.SpriteName) = (atlas, "x");
        }
        Steps(3);
        var call = Assert.Single(DrawList.Calls);
        Assert.Equal((3000, 1200), (call.Order, call.VertexCount));
        var version = call.Version;
        var before = GC.GetAllocatedBytesForCurrentThread();
        Steps(10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(version, call.Version);
        _root.Get<Panel>()!.Alpha = 0.5f;
        Steps();
        Assert.NotEqual(version, call.Version);
    }

    [Fact]
    public void Tweens_end_where_they_should()
    {
        var item = new SceneObject("x", _root.Transform);
        var ended = 0;
        TweenPosition.Begin(item, 0.5f, new Vector3(10, 0, 0)).Ended.Add(() => ended++);
        Steps(20);
        Assert.InRange(item.Transform.LocalPosition.X, 1, 9);
        Steps(20);
        Assert.Equal((10, 1), (item.Transform.LocalPosition.X, ended));
        TweenScale.Begin(item, 0, new Vector3(2));
        Assert.Equal(2, item.Transform.LocalScale.X);
    }
}
