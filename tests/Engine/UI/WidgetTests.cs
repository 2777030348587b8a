/*
 * Tests the widgets of the interface by simulated input. The constructor builds a camera and a
 * root panel, Make parses a layout and puts a copy of it under that root, and PointAt and Tap
 * write to Platform.Next, whose input the following Steps take over. Results are read from the
 * widgets, from the Log of a Pages component or from DrawList.Calls. Frames last 1/60 second, so
 * the step counts between taps are waiting times: 40 steps are about 0.67 seconds. Input stays as
 * set until a test changes it, so keys and wheel must be reset by hand.
 */
using System.Numerics;
using Vandor.Engine.UI;

namespace Vandor.Engine.Tests;

public class WidgetTests : EngineTest
{
    readonly SceneObject _root;

    sealed class Pages : Component
    {
        public List<string> Log = [];

        [Callable]
        public void Note(string text) => Log.Add(text);

        /// <summary>
        /// Receives the toggle that changed, because the layout passes "this". The entry joins name
        /// and new value, as in "bTrue".
        /// </summary>
        [Callable]
        public void Changed(Toggle toggle) => Log.Add(toggle.Name + toggle.Value);
    }

    /// <summary>
    /// The camera sees just the UI layer, so objects made later must be put on it. With an
    /// orthographic size of 1, half the height of the window is one world unit.
    /// </summary>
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
        // Children don't take over the layer from their parent, so it is set on the whole tree.
        static void SetLayer(SceneObject item)
        {
            item.Layer = Layers.UI;
            for (var i = 0; i < item.Transform.ChildCount; i++)
                SetLayer(item.Transform.GetChild(i).Owner);
        }
    }

    /// <summary>Moves the pointer to a position in units of the interface, measured from the middle.</summary>
    void PointAt(float x, float y) => Platform.Next.Mouse = new Vector2(640 + x, 360 + y);

    /// <summary>
    /// Holds the button for one frame and then lets two more pass, three frames in all. The pointer
    /// stays where it is, which matters to tests where a second tap must hit the same place.
    /// </summary>
    void Tap(float x, float y)
    {
        PointAt(x, y);
        Platform.Next.Held[(int)Key.Mouse0] = true;
        Steps();
        Platform.Next.Held[(int)Key.Mouse0] = false;
        Steps(2);
    }

    [Fact]
    public void A_label_finds_the_link_at_a_position()
    {
        var label = Make("Label l at=30,-12 size=300,40 pivot=TopLeft align=Left").Get<Label>()!;
        label.Text = "See [url=http://a/]here[/url] or\n[url=http://b/][ff0000]there[-][/url]";
        // Positions are local to the label. Its pivot is the top left corner, so y goes down into
        // the negative.
        string At(float x, float y) => label.GetLinkAt(label.Transform.LocalToWorld(new(x, y, 0)));
        // The points lie on "See", "here", "or", "there" and below the text, so a link ends with
        // its words and not with its line.
        Assert.Equal(["", "http://a/", "", "http://b/", ""], [At(10, -8), At(50, -8), At(95, -8), At(20, -32), At(20, -90)]);
        Assert.Equal("See here or\nthere", Label.StripTags(label.Text));
    }

    [Fact]
    public void The_panel_opened_last_is_in_front_of_its_layer()
    {
        int Place(SceneObject of, string path = "") => (path.Length == 0 ? of : of.Find(path)!).Get<Panel>()!.Place;
        // Compares the list with its sorted self: the panels must be passed from back to front.
        void IsOrder(params int[] places) => Assert.Equal(places.Order(), places);
        var told = Make("Panel told depth=Notice");
        var pad = Make("Panel pad off depth=Popup\n  Panel list depth=40");
        var page = Make("Panel page off depth=Popup\n  Panel list depth=40");
        var window = Make("Panel window depth=900");
        var figure = Make("Panel figure depth=2").Get<Panel>()!;
        // Both have the same depth, so the order of opening decides. The page is opened last and
        // comes in front of the pad, and each inner list stays directly with its own panel.
        pad.SetActive(true);
        page.SetActive(true);
        Steps();
        IsOrder(figure.Place, Place(window), Place(pad), Place(pad, "list"), Place(page), Place(page, "list"), Place(told));
        // A panel that was created first also comes to the front when it is opened again.
        pad.SetActive(false);
        pad.SetActive(true);
        // Puts the figure into the page's stack: in front of the page itself but behind the list
        // inside it, whatever its own depth of 2 says.
        figure.Among = page.Get<Panel>();
        Steps();
        IsOrder(Place(window), Place(page), figure.Place, Place(page, "list"), Place(pad), Place(pad, "list"), Place(told));
    }

    [Fact]
    public void A_tab_leads_to_the_next_field_only()
    {
        var fields = Enumerable.Range(0, 3).Select(i => Make($"Input i at=0,{-50 * i} size=200,40\n  Label l").Get<TextInput>()!).ToArray();
        fields[0].Focused = true;
        // The Tab key leads from the last field back to the first, so the first one gets a second
        // letter.
        foreach (var at in (int[])[0, 1, 2, 0])
        {
            Platform.Next.Typed.Add('x');
            Steps();
            Platform.Next.Typed.Clear();
            Assert.True(fields[at].Focused);
            // One press lasts one frame and is let go before the next round. A single press must
            // move the focus by one field and not run on to the one after.
            Platform.Next.Held[(int)Key.Tab] = true;
            Steps();
            Platform.Next.Held[(int)Key.Tab] = false;
            Steps();
        }
        Assert.Equal(["xx", "x", "x"], fields.Select(field => field.Text));
    }

    [Fact]
    public void Labels_know_their_size_at_once()
    {
        var label = _root.Add<Label>();
        label.Overflow = Overflow.GrowBoth;
        label.Text = "Hello";
        // No step has run yet: the size is worked out when it is asked for.
        var one = label.PrintedSize;
        Assert.InRange(one.X, 35, 60);
        label.Text = "[ff0000]Hello[-]\n가나다";
        // The colour tags take no space, and the second line doubles the height.
        Assert.Equal(one.Y * 2, label.PrintedSize.Y, 2f);
        Assert.Equal("Hello\n가나다", Label.StripTags(label.Text));
        // From here the tags are printed as plain text, which makes the first line much wider.
        label.UseTags = false;
        Assert.True(label.PrintedSize.X > one.X * 2);
        var width = label.PrintedSize.X;
        // A zero-width space after each bracket must not change the measured width.
        label.Text = label.Text.Replace("[", "[\u200b");
        Assert.Equal(width, label.PrintedSize.X);
        (label.UseTags, label.Overflow, label.Width) = (true, Overflow.GrowHeight, 60);
        label.Text = "one two three four";
        // At a width of 60 the four words need at least three lines; 2.9 leaves room for rounding.
        Assert.True(label.Height >= one.Y * 2.9f, "a growing label is as high as its text at once");
        Assert.True(label.PrintedSize.Y >= one.Y * 2.9f && label.PrintedSize.X <= 61, label.PrintedSize.ToString());
    }

    [Fact]
    public void Letters_are_aligned_to_pixels_at_any_window_size()
    {
        var drawn = new HashSet<int>();
        // Stands in for the system's own letters: it notes each pixel size asked for and returns
        // an empty bitmap of that size.
        Platform.Letters = (letter, pixels) =>
        {
            drawn.Add(pixels);
            return new GlyphBitmap(pixels / 2, pixels, 1, -pixels, new byte[pixels / 2 * pixels]);
        };
        var label = Make("Label l at=10.3,5.2 size=200,40 font=19 text=abc").Get<Label>()!;
        foreach (var (width, height) in new[] { (1280, 720), (1921, 1080), (3001, 1217) })
        {
            (Platform.Width, Platform.Height) = (width, height);
            drawn.Clear();
            Steps(2);
            // The font size of 19 applies to a height of 720. At 1080 it would be 28.5, which
            // MathF.Round takes to the even 28, and at 1217 it is 32.
            Assert.Equal([(int)MathF.Round(19 * height / 720f)], drawn);
            var call = Assert.Single(DrawList.Calls);
            // Three letters with four corners each.
            Assert.Equal(12, call.VertexCount);
            for (var i = 0; i < 12; i++)
            {
                // Vertices are in world units from the middle, where 1 is half the height, so this
                // gives their place in pixels.
                var pixel =
                    new Vector2(width, height) / 2 + new Vector2(call.Vertices[i].Position.X, call.Vertices[i].Position.Y) * height / 2;
                Assert.InRange(Vector2.Distance(pixel, new Vector2(MathF.Round(pixel.X), MathF.Round(pixel.Y))), 0, 0.02f);
            }
        }
        label.Text = "a\u0E01\u0E01";
        Steps(2);
        // The letter occurs twice in the text but is reported once.
        Assert.Single(Lines.All, line => line.ToString().Contains("U+0E01"));
        // On screens narrower than 16:9 the interface gets smaller, so that it still fits.
        (Platform.Width, Platform.Height) = (960, 720);
        // A width of 960 at 4:3 keeps the 1280 units across, so the height becomes 1280 * 720 /
        // 960 = 960 units, and one unit is 2 / 960 of the world.
        Assert.Equal(
            (1280f, 960f, 2f / 960),
            (UIRoot.WidthNow, UIRoot.Height, UIRoot.Unit),
            (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) + MathF.Abs(a.Item3 - b.Item3) < 0.01f
        );
        Steps(2);
        Assert.Equal(UIRoot.Unit, _root.Transform.LocalScale.X);
        // A growing window must not draw its text in a new size for every frame.
        (Platform.Width, Platform.Height) = (1280, 720);
        Steps(2);
        drawn.Clear();
        // The label grows from 0.3 to its full size over half a second. Drawing it sharp in each
        // frame would ask for many sizes; up to four are accepted.
        label.Transform.LocalScale = new Vector3(0.3f);
        TweenScale.Begin(label.Owner, 0.5f, Vector3.One);
        Steps(60);
        Assert.InRange(drawn.Count, 1, 4);
    }

    [Fact]
    public void Only_the_topmost_area_gets_a_click()
    {
        var window = Make(
            """
            Node window
              +Pages
              Touch back size=400,400
              Button low size=100,100 depth=1 tap=Pages.Note('low')
              Panel front
                Button high size=50,50 tap=Pages.Note('high')
            """
        );
        var log = window.Get<Pages>()!.Log;
        // The first point is on both buttons, and the front panel wins. The second is outside the
        // 25 units of the upper button but within the 50 of the lower one. The third meets just
        // the area at the back, which logs nothing.
        Tap(0, 0);
        Tap(40, 40);
        Tap(190, 0);
        Assert.Equal(["high", "low"], log);
        // A button that is switched off still covers what is below it, so the click goes nowhere.
        window.Find("front/high")!.Get<Button>()!.Interactable = false;
        Tap(0, 0);
        Assert.Equal(2, log.Count);
        window.Find("front")!.SetActive(false);
        // The lower button has just been uncovered and ignores clicks for a while, so the test
        // waits before it taps.
        Steps(40);
        Tap(0, 0);
        Assert.Equal(["high", "low", "low"], log);
    }

    [Fact]
    public void A_button_that_has_just_appeared_ignores_clicks()
    {
        var window = Make(
            """
            Node window
              +Pages
              Button ask size=100,100 tap=Pages.Note('ask')
              Panel answer off
                Button yes size=60,60 tap=Pages.Note('yes')
            """
        );
        var log = window.Get<Pages>()!.Log;
        Tap(0, 0);
        // A second click at the same place counts, since the button was there before.
        Tap(0, 0);
        Assert.Equal(["ask", "ask"], log);
        window.Find("answer")!.SetActive(true);
        // The new button has appeared under a resting pointer, so this click counts neither for it
        // nor for the one it covers.
        Tap(0, 0);
        Assert.Equal(2, log.Count);
        // A click counts if the pointer was moved to the new button, or if the button has been there long enough to be read.
        Tap(20, 20);
        Assert.Equal("yes", log[^1]);
        window.Find("answer")!.SetActive(false);
        // The lower button is uncovered under the resting pointer and is treated like one that has
        // just appeared.
        Tap(20, 20);
        Assert.Equal(3, log.Count);
        Steps(40);
        Tap(20, 20);
        Assert.Equal("ask", log[^1]);
        // The second click of a slow double click was meant for the button that is gone now, not for the world behind it.
        window.Find("ask")!.Tag = "TouchCatcher";
        window.Find("answer")!.SetActive(true);
        Steps(40);
        Tap(20, 20);
        window.Find("answer")!.SetActive(false);
        // 36 frames are 0.6 seconds, and that is still too soon after the click on the button that
        // has gone.
        Steps(36);
        Tap(20, 20);
        Assert.Equal("yes", log[^1]);
        window.Find("ask")!.Tag = "";
        Steps(40);
        Tap(20, 20);
        // A frame that takes long doesn't count as time to read.
        window.Find("answer")!.SetActive(true);
        Runtime.Step(2);
        Tap(20, 20);
        // The entries so far are ask, ask, yes, ask, yes, ask; the click after the single long
        // frame adds none.
        Assert.Equal(6, log.Count);
    }

    [Fact]
    public void A_button_whose_function_has_just_changed_ignores_clicks()
    {
        var window = Make(
            """
            Node window
              +Pages
              Button ask size=100,100 tap=Pages.Note('ask')
            """
        );
        var (log, area) = (window.Get<Pages>()!.Log, window.Find("ask")!.Get<TouchArea>()!);
        Steps(40);
        Tap(20, 0);
        // A few pixels between two clicks don't count as a movement of the pointer.
        Tap(13, 0);
        // Marks the button as new although it hasn't moved or vanished. The tap 2 units further on
        // is too close to count as a movement.
        area.ShowAnew();
        Tap(11, 0);
        Assert.Equal(2, log.Count);
        Steps(40);
        // Here the function changes between press and release, so the release must not trigger the
        // new one.
        Platform.Next.Held[(int)Key.Mouse0] = true;
        Steps(2);
        area.ShowAnew();
        Platform.Next.Held[(int)Key.Mouse0] = false;
        Steps(2);
        Assert.Equal(2, log.Count);
        // The second click of a slow double click was meant for the button's old function. The click after it counts.
        Steps(36);
        Tap(11, 0);
        Assert.Equal(2, log.Count);
        // Ten more frames bring the time since ShowAnew to about 0.85 seconds; at the ignored tap
        // it was about 0.63.
        Steps(10);
        Tap(11, 0);
        Assert.Equal(3, log.Count);
    }

    [Fact]
    public void A_list_scrolls_wherever_the_pointer_is_over_it()
    {
        var window = Make(
            """
            Panel window
              Touch frame size=400,400
              Panel list clip=300,300
                +ScrollView
                Sprite row size=280,900 at=0,-300
            """
        );
        var list = window.Find("list")!;
        // The pointer rests for two frames before the wheel turns for one, and the 30 frames after
        // it let the list move.
        void Turn(float x, float y)
        {
            PointAt(x, y);
            Steps(2);
            Platform.Next.Wheel = new(0, -1);
            Steps();
            Platform.Next.Wheel = default;
            Steps(30);
        }
        // This point is on the frame, which reaches to 200, but outside the list's clip area,
        // which ends at 150.
        Turn(0, 180);
        Assert.Equal(0, list.Transform.LocalPosition.Y);
        // Inside the clip area and over a plain sprite that takes no touches itself; the wheel
        // must still reach the list.
        Turn(100, -100);
        Assert.True(list.Transform.LocalPosition.Y > 0);
    }

    [Fact]
    public void Widgets_outside_the_clip_area_get_no_clicks()
    {
        var log = Make(
                """
                Node window
                  +Pages
                  Panel list clip=100,100
                    Button in size=80,80 tap=Pages.Note('in')
                    Button out size=80,80 at=0,120 tap=Pages.Note('out')
                """
            )
            .Get<Pages>()!
            .Log;
        Tap(0, 0);
        // The second button reaches from 80 to 160, while the clip area ends at 50, so it can't be
        // seen or clicked.
        Tap(0, 120);
        Assert.Equal(["in"], log);
    }

    [Fact]
    public void Inner_clip_areas_end_at_the_outer_ones()
    {
        Make(
            """
            Panel outer clip=100,100
              Panel inner at=40,0 clip=100,60
                Sprite s size=300,300
            """
        );
        var s = SceneObject.FindActive("s")!.Get<Sprite>()!;
        s.Atlas = new Atlas { Texture = new Texture(8, 8, new byte[256]) };
        s.Atlas.Sprites["x"] = new AtlasSprite("x", 0, 0, 8, 8, 0, 0, 0, 0, 1);
        s.SpriteName = "x";
        Steps();
        var area = Assert.Single(DrawList.Calls).ClipArea;
        // Across, the inner area goes from -10 to 90 and the outer one from -50 to 50, which
        // leaves -10 to 50: 60 wide with its middle at 20. The area is given relative to the inner
        // panel at 40, hence -20.
        Assert.True((area - new Vector4(-20, 0, 60, 60)).Length() < 0.01f, area.ToString());
    }

    [Fact]
    public void Dragging_a_row_scrolls_the_list_without_a_click()
    {
        var window = Make(
            """
            Node window
              +Pages
              ScrollView v clip=100,100
                Button a size=100,400 pivot=top at=0,50 tap=Pages.Note('tap')
            """
        );
        var view = window.GetInChildren<ScrollView>()!;
        PointAt(0, 0);
        Platform.Next.Held[(int)Key.Mouse0] = true;
        Steps();
        // The pointer goes up in steps of 10, so that the movement is a drag and the list can
        // follow frame by frame.
        for (var y = 10; y <= 60; y += 10)
        {
            PointAt(0, y);
            Steps();
        }
        Assert.InRange(view.Transform.LocalPosition.Y, 50, 61);
        Platform.Next.Held[(int)Key.Mouse0] = false;
        Steps(200);
        // After the release the list may glide on, but no further than 300: the row is 400 high
        // and 100 of it are visible. The half unit is tolerance.
        Assert.InRange(view.Transform.LocalPosition.Y, 60, 300.5f);
        Assert.Empty(window.Get<Pages>()!.Log);
    }

    [Fact]
    public void Gauges_keep_the_shape_of_their_ends()
    {
        var bar = Make("Sprite s size=100,10").Get<Sprite>()!;
        bar.Atlas = new Atlas { Texture = new Texture(16, 16, new byte[1024]) };
        bar.Atlas.Sprites["x"] = new AtlasSprite("x", 0, 0, 10, 10, 4, 4, 4, 4, 1);
        (bar.SpriteName, bar.Mode, bar.Fill) = ("x", SpriteMode.Filled, 0.5f);
        Steps();
        // The sprite has borders of 4 and is filled to one half, so it is drawn from -50 to 0.
        var call = Assert.Single(DrawList.Calls);
        // Three rows of quads for the left end, and three for the visible half of the middle.
        Assert.Equal(24, call.VertexCount);
        Assert.Equal(0, call.Vertices[..24].Max(v => v.Position.X), 1e-5f);
        // The left end stops at pixel 4 of a texture 16 wide, so it isn't squeezed when the gauge
        // is half full.
        Assert.Equal(4 / 16f, call.Vertices[2].Texture.X, 1e-5f);
    }

    /// <summary>
    /// Reads the toggle's value while the tap is handled. It is added before the toggle, so its
    /// handler would see the old value if the order of adding decided.
    /// </summary>
    sealed class Early : Component
    {
        public List<bool> Seen = [];

        protected override void OnTap() => Seen.Add(Get<Toggle>()!.Value);
    }

    [Fact]
    public void A_toggle_changes_before_its_click_handlers_run()
    {
        var item = new SceneObject("x", _root.Transform) { Layer = Layers.UI };
        var early = item.Add<Early>();
        (item.Add<Widget>(), item.Add<TouchArea>()).ToString();
        item.Add<Toggle>();
        Tap(0, 0);
        Assert.Equal([true], early.Seen);
        // A button on the same object that can't be used also keeps the tap from the other
        // handlers.
        item.Add<Button>().Interactable = false;
        Tap(0, 0);
        Assert.Equal([true], early.Seen);
    }

    [Fact]
    public void A_drag_is_no_click_and_events_come_in_order()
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
        // The second press brings no select, since the area is selected already. Each drag gives
        // the distance since the last frame, and after a drag the release isn't followed by a tap.
        Assert.Equal(["press", "select", "release", "tap", "press", "start", "drag 20", "drag 10", "release"], log);

        Platform.Next.Held[(int)Key.Mouse0] = true;
        Steps();
        // The pointer leaves the area, which ends at 150, while the button is down. The interface
        // keeps hold of it until the release.
        PointAt(400, 0);
        Steps();
        Assert.True(Events.OverInterface, "a drag belongs to where it began");
        Platform.Next.Held[(int)Key.Mouse0] = false;
        Steps(2);
        Assert.False(Events.OverInterface);
    }

    [Fact]
    public void Toggles_can_be_set_with_or_without_an_event()
    {
        var window = Make(
            """
            Node window
              +Pages
              Toggle a size=50,50 at=-100,0 group=3 StartsOn=true pages=pageA change=Pages.Changed(this)
              Toggle b size=50,50 at=100,0 group=3 pages=pageB change=Pages.Changed(this)
              Node pageA
              Node pageB
            """
        );
        var (log, a, b) = (window.Get<Pages>()!.Log, window.Find("a")!.Get<Toggle>()!, window.Find("b")!.Get<Toggle>()!);
        Assert.True(window.Find("pageA")!.Active && !window.Find("pageB")!.Active);
        b.Value = true;
        b.Value = false;
        // Values set by code raise no event; just the taps below are logged.
        Assert.Empty(log);
        Tap(100, 0);
        // The toggle that goes off reports before the one that comes on.
        Assert.Equal(["aFalse", "bTrue"], log);
        Assert.True(!window.Find("pageA")!.Active && window.Find("pageB")!.Active);
        // In a group, a tap on the toggle that is on doesn't switch it off.
        Tap(100, 0);
        Assert.True(b.Value && !a.Value);
        Assert.Same(b, Toggle.GetOn(3));
        var early = Make("Toggle c off StartsOn=true").Get<Toggle>()!;
        // A value set before the toggle is first active takes precedence over StartsOn.
        early.Value = false;
        early.Owner.SetActive(true);
        Assert.False(early.Value);
    }

    [Fact]
    public void Lists_are_laid_out_at_once()
    {
        var grid = Make("Grid g CellWidth=10 CellHeight=20 PerLine=2\n  Node a\n  Node b off\n  Node c\n  Node d").Get<Grid>()!;
        grid.Reposition();
        Vector3 At(int i) => grid.Transform.GetChild(i).LocalPosition;
        // The inactive b takes no cell, so c moves up into the first line and d begins the second.
        Assert.Equal([new(0, 0, 0), new(10, 0, 0), new(0, -20, 0)], [At(0), At(2), At(3)]);
        grid.KeepsInactive = true;
        grid.Reposition();
        // Now b keeps its cell, and c and d share the second line.
        Assert.Equal([new(0, 0, 0), new(0, -20, 0), new(10, -20, 0)], [At(0), At(2), At(3)]);

        var table = Make("Table t\n  Widget a size=10,30 pivot=topleft\n  Widget b size=10,50 pivot=center").Get<Table>()!;
        table.Reposition();
        // The first row is 30 high, and the pivot of b is its centre, 25 further down.
        Assert.Equal(-55, table.Transform.GetChild(1).LocalPosition.Y);
        table.Columns = 2;
        (table.Padding, table.Transform.GetChild(0).Owner.Get<Widget>()!.Width) = (new Vector2(1, 0), 40);
        table.Reposition();
        // The first column takes 1 + 40 + 1 with its padding. After 1 more for the second column's
        // padding and 5 to the middle of b, x is 48.
        Assert.Equal(
            [new(1, 0, 0), new(48, -25, 0)],
            [table.Transform.GetChild(0).LocalPosition, table.Transform.GetChild(1).LocalPosition]
        );
    }

    [Fact]
    public void A_scroll_view_stays_within_its_content()
    {
        var view = Make(
                """
                ScrollView v clip=100,100
                  Widget a size=100,200 pivot=top at=0,50
                  Widget b size=100,200 pivot=top at=0,-150
                """
            )
            .Get<ScrollView>()!;
        view.ResetPosition();
        Assert.Equal(0, view.Transform.LocalPosition.Y, 0.01f);
        view.SetDragAmount(0, 1);
        // The two widgets are 400 high together and the view shows 100, so the end is reached at
        // 300, where a is out of sight.
        Assert.Equal(300, view.Transform.LocalPosition.Y, 0.01f);
        Assert.False(view.Panel!.Sees(view.Transform.Find("a")!.Get<Widget>()!));
        view.MoveRelative(new Vector3(0, 80, 0));
        // The view was pushed 80 beyond its end; the result is true because it had to be moved
        // back.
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
        input.Prompt = "What is it called?";
        Tap(0, 0);
        Assert.True(TextInput.AnyFocused);
        Assert.Equal(input.Prompt, input.Label!.Text);
        // The last character is a control character and isn't taken into the text.
        Platform.Next.Typed.AddRange("용사ab\u0007");
        Steps();
        Platform.Next.Held[(int)Key.Left] = true;
        Steps();
        Platform.Next.Held[(int)Key.Left] = false;
        Platform.Next.Typed.AddRange("xyz");
        Steps();
        // The caret was between a and b, and the limit of 6 left room for just two of the three
        // letters.
        Assert.Equal("용사axyb", input.Text);

        // Presses all the keys in the same frame and lets them go in the next, so that a modifier
        // counts together with its key.
        void Type(Key key, params Key[] with)
        {
            foreach (var held in (Key[])[key, .. with])
                Platform.Next.Held[(int)held] = true;
            Steps();
            Array.Clear(Platform.Next.Held);
            Steps();
        }
        Type(Key.Left, Key.LeftShift);
        Type(Key.Left, Key.LeftShift);
        // Shift with the left arrow has selected the two letters before the caret, which now go to
        // the clipboard.
        Type(Key.X, Key.LeftControl);
        Assert.Equal(("용사ab", "xy"), (input.Text, Platform.Clipboard));
        Type(Key.Home);
        Platform.Clipboard = "12\n345";
        Type(Key.V, Key.LeftControl);
        // Four letters were left, so the limit lets two characters in, and they go to the start.
        Assert.Equal("12용사ab", input.Text);
        // On a French keyboard, A is where an American one has Q.
        Platform.Next.Letters = ")=azertyuiop^$qsdfghjklmù²*wxcvbn,;:!";
        // On this keyboard the key types q, so nothing is selected, and Backspace removes just the
        // 2 before the caret. Key.Q types a and selects the whole text.
        Type(Key.A, Key.LeftControl);
        Type(Key.Backspace);
        Assert.Equal("1용사ab", input.Text);
        Type(Key.Q, Key.LeftControl);
        Type(Key.Backspace);
        Assert.Equal("", input.Text);
        // A limit of 0 means none.
        input.Limit = 0;
        Platform.Next.Typed.AddRange("a line that is much longer than the field can ever show");
        Steps();
        // The label shows the end of the text, where the caret is, and no more than fits its
        // width.
        Assert.EndsWith("ever show", input.Label!.Text);
        Assert.True(input.Label.PrintedSize.X <= input.Label.Width);
        // Undo first removes all text typed in one go, then restores what was deleted before.
        Type(Key.W, Key.LeftControl);
        Assert.Equal("", input.Text);
        Type(Key.W, Key.LeftControl);
        Assert.Equal("1용사ab", input.Text);
        // If the game sets the text while the player types, the caret stays before the same letters.
        Type(Key.Left);
        input.Text = "사ab";
        Platform.Next.Typed.Add('-');
        Steps();
        Assert.Equal("사a-b", input.Text);
        Tap(500, 300);
        Assert.False(TextInput.AnyFocused);

        input.Text = "15";
        Tap(0, 0);
        Platform.Next.Typed.Add('3');
        Steps();
        // A tap into a field that had no focus selects its text, so the first letter typed
        // replaces it.
        Assert.Equal("3", input.Text);

        // A short text is shown whole, even right after one that was too long for the field.
        input.Text = "a line that is much longer than the field can ever show";
        input.Text = "short";
        Assert.Equal("short", input.Label.Text);

        // In a field with several lines, the arrow keys go to the line above and below.
        (input.Multiline, input.Label.Align, input.Text) = (true, TextAlign.Left, "aaaa\naa\naaaa");
        Type(Key.Left);
        foreach (var (key, letter) in ((Key, char)[])[(Key.Up, '1'), (Key.Up, '2'), (Key.Down, '3')])
        {
            Type(key);
            Platform.Next.Typed.Add(letter);
            Steps();
        }
        // The caret starts after the third letter of the last line. The line above has two
        // letters, so 1 goes to its end; 2 goes after the third letter of the first line, and 3
        // again to the end of the second.
        Assert.Equal("aaa2a\naa13\naaaa", input.Text);
        // Also if the line above breaks inside a word and is full.
        (input.Label.Width, input.Text) = ((int)input.Label.PrintedSize.X, "aaa2aaaa2a");
        // The width fits five letters, so the text breaks into two lines of five. The place after
        // the fifth letter of the upper line is also the start of the lower one, so the caret
        // stops before that letter.
        Type(Key.End);
        Type(Key.Up);
        Platform.Next.Typed.Add('1');
        Steps();
        Assert.Equal("aaa21aaaa2a", input.Text);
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
            if (i % 3 == 0)
                new SceneObject("l", sprite.Transform).Add<Label>().Text = "Label " + i;
        }
        Steps(3);
        var call = Assert.Single(DrawList.Calls);
        // Four vertices for each of the 300 sprites, all in one call because they share a texture
        // and a panel.
        Assert.Equal((3000, 1200), (call.Order, call.VertexCount));
        var version = call.Version;
        // Also brings the panel through 30 frames without a change, after which its version must
        // be the same.
        Assert.Equal(0, AllocatedInSteps(10));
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
        // Twenty frames are a third of a second, so the tween of half a second is still on its
        // way; after forty it has ended, once.
        Assert.InRange(item.Transform.LocalPosition.X, 1, 9);
        Steps(20);
        Assert.Equal((10, 1), (item.Transform.LocalPosition.X, ended));
        // With a duration of 0 the end value is set at once, without a step.
        TweenScale.Begin(item, 0, new Vector3(2));
        Assert.Equal(2, item.Transform.LocalScale.X);

        // A tween that replaces another one doesn't call the old one's end handler.
        TweenPosition.Begin(item, 0.5f, Vector3.Zero).Ended.Add(() => ended += 100);
        Steps(5);
        var late = TweenPosition.Begin(item, 0.1f, new Vector3(5, 0, 0));
        // Delay and duration make 0.6 seconds or 36 frames, so the end isn't reached after 20 and
        // is after 40. If the replaced tween had called its handler, ended would be 101.
        late.StartDelay = 0.5f;
        Steps(20);
        Assert.NotEqual(5, item.Transform.LocalPosition.X);
        Steps(20);
        Assert.Equal((5, 1), (item.Transform.LocalPosition.X, ended));
    }
}
