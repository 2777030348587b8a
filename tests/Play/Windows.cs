#nullable disable
using System.Numerics;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Vandor.Play.Tests;

/// <summary>Opens all windows and popups, inside the world and before it, and lists the faults in what they show.</summary>
static partial class Windows
{
    /// <summary>The names of the main screen, the windows and the popups.</summary>
    public static string[] Names =>
        [
            .. Others.Keys,
            .. Directory
                .GetFiles(Sources.FindUp("content/layouts/ingame_wndui"), "*.txt")
                .Order()
                .Select(Path.GetFileNameWithoutExtension)
                .Where(static name => name.Contains("Wnd")),
            .. Directory
                .GetFiles(Sources.FindUp("content/layouts/ingame_popupui"), "Popup*.txt")
                .Order()
                .Select(Path.GetFileNameWithoutExtension),
            "OptionUI",
            "PopupBuffInfo",
            .. Doors.Keys,
        ];

    /// <summary>Opens a window or popup. Returns null if it didn't appear.</summary>
    public static SceneObject Open(Game game, string name, double rest = 0.6)
    {
        var opened =
            Others.TryGetValue(name, out var other) ? other.Open(game)
            : Doors.TryGetValue(name, out var door) ? door(game)
            : Call(name);
        game.Settle(rest);
        if (Staged.TryGetValue(name, out var play))
        {
            play(game);
            game.Settle(rest);
            opened = PopupUIWnd.Existing(name);
        }
        return opened.Is(out var root) && root.ActiveInHierarchy ? root : null;
    }

    static SceneObject Call(string name)
    {
        foreach (var type in Enum.GetValues<eMenuType>())
            if (GameUIWndMgr.WindowOf(type).Is(out var window) && window.Owner.Name == name)
            {
                GameUIWndMgr.instance.OpenWindow(type, showTopMenu: type != eMenuType.MiniMap);
                window.ShowFirstPage();
                return window.Owner;
            }
        if (Popups.TryGetValue(name, out var open))
            open();
        else if (!Staged.ContainsKey(name))
            MainUIWnd.instance.OpenPopup(name);
        return PopupUIWnd.Existing(name);
    }

    public static void CloseAll(Game game)
    {
        if (MainUIWnd.instance == null)
            return;
        // Closed by other code, this popup would return until the player has read it.
        if (PopupUIWnd.Existing(nameof(PopupGetItem)).Is(out var gained))
            gained.Get<PopupGetItem>().CloseUI();
        foreach (var other in Others.Values)
            other.Close();
        PopupUIMgr.instance.CloseAllPopup();
        PopupDungeonStart.Hide();
        GameUIWndMgr.instance.CloseAllWindows();
        Runtime.Step(0.01f);
    }

    /// <summary>Selects one tab after the other, optionally also the tabs inside their pages, and yields after each of them.</summary>
    public static IEnumerable<string> Pages(Game game, SceneObject root, bool within = true)
    {
        yield return "";
        foreach (var page in Turn(game, root, "", [], within))
            yield return page;
    }

    static IEnumerable<string> Turn(Game game, SceneObject below, string before, HashSet<TabRow> seen, bool within)
    {
        foreach (var tabs in below.GetAllInChildren<TabRow>().Where(seen.Add).ToList())
            for (var i = 0; i < tabs.Transform.ChildCount && tabs.Owner.ActiveInHierarchy; i++)
            {
                if (!tabs.Transform.GetChild(i).Owner.Active)
                    continue;
                tabs.Choose(i);
                game.Settle(within ? 0.3 : 0.1);
                var page = $"{before} {tabs.Owner.Name}.{i}";
                yield return page;
                if (within)
                    foreach (var inner in Turn(game, below, page, [.. seen], within))
                        yield return inner;
            }
    }

    /// <summary>Lists visible faults: texts that don't fit, overlap or leave the window, missing texts, and buttons that do
    /// nothing.</summary>
    public static IEnumerable<string> Faults(SceneObject root)
    {
        if (
            UIModelObjRenderTextureMgr.IsShown
            && root.Get<Panel>().Is(out var ground)
            && UIModelObjRenderTextureMgr.instance.panel.Place < ground.Place
        )
            yield return $"{root.Path}: hides its own figure";
        var frames = root.GetAllInChildren<Sprite>()
            .Where(static picture => picture is { SpriteName: "panel", IsVisible: true })
            .Select(static picture => Area(picture, picture.LocalArea))
            .ToList();
        var texts = new List<(Label Label, Vector4 Area)>();
        foreach (var label in root.GetAllInChildren<Label>())
        {
            var words = Label.StripTags(label.Text).Trim();
            if (words.Length == 0 || !label.IsVisible || label.Panel.Is(out var panel) && !panel.Sees(Middle(label)))
                continue;
            var area = Area(label, label.PrintedArea);
            string Fault(string what) => $"{label.Owner.Path}: \"{words}\" {what}";
            if (words.Contains("No Language") || Key().IsMatch(words))
                yield return Fault("is a key");
            if (Unfilled().IsMatch(words))
                yield return Fault("lacks what belongs into it");
            if (IsTooDark(label))
                yield return Fault($"is too dark to read ({label.Color})");
            if (label.IsCut)
                yield return Fault("is cut off");
            else if (label.PrintedFontSize < Math.Min(label.FontSize, Readable))
                yield return Fault($"is printed too small ({label.PrintedFontSize})");
            if (area.X < -UIRoot.WidthNow / 2 || area.Z > UIRoot.WidthNow / 2 || area.Y < -UIRoot.Height / 2 || area.W > UIRoot.Height / 2)
                yield return Fault("leaves the screen");
            else if (frames.Exists(frame => Overlap(area, frame)) && !frames.Exists(frame => Holds(frame, area)))
                yield return Fault("leaves its window");
            foreach (var (other, place) in texts)
                if (other.Panel == label.Panel && Overlap(area, place))
                    yield return Fault($"lies over \"{Label.StripTags(other.Text)}\" of {other.Owner.Name}");
            texts.Add((label, area));
        }
        foreach (var picture in root.GetAllInChildren<Sprite>().Where(IsCrisp))
        {
            var plate = Area(picture, picture.LocalArea);
            foreach (var (label, area) in texts)
                if (
                    !picture.Transform.IsBelow(label.Transform)
                    && !label.Transform.IsBelow(picture.Transform)
                    && label.Panel == picture.Panel
                    && Overlap(area, plate)
                    && !Holds(plate, area)
                )
                    yield return $"{label.Owner.Path}: \"{Label.StripTags(label.Text)}\" runs into {picture.Owner.Name} ({picture.SpriteName})";
        }
        // The selected tab does nothing when clicked, and skill buttons react to the press, not to the click.
        foreach (var button in root.GetAllInChildren<Button>().Where(static button => button.GetInParents<SkillSlotButton>() == null))
            if (
                button.Interactable
                && button.NormalSprite != "tab_on"
                && button.Tapped.Count == 0
                && button.Get<Widget>() is { IsVisible: true }
                && !button.Owner.Components.Any(IsTapped)
            )
                yield return $"{button.Owner.Path}: a button that does nothing";
            else if (IsBlank(button))
                yield return $"{button.Owner.Path}: a button without words or a picture";
            else if (IsMute(button))
                yield return $"{button.Owner.Path}: a grey button that doesn't say why";
    }

    /// <summary>Whether this is an icon or a button that no text may touch. Not included are pictures that have their own marks on them:
    /// items, ranks, skills and places on a map.</summary>
    static bool IsCrisp(Sprite picture) =>
        picture.IsVisible
        && picture.Color.A > 0.5f
        && (picture.Owner.Get<Button>() != null || Math.Max(picture.Width, picture.Height) <= Icon)
        && picture.GetInParents<ItemSlotBase>(inactive: true) == null
        && picture.GetInParents<IItemID2>(inactive: true) == null
        && picture.GetInParents<RankBadge>(inactive: true) == null
        && picture.GetInParents<MinimapUIWnd2>(inactive: true) == null
        && picture.GetInParents<BattleUIWnd>(inactive: true) == null
        && (picture.Panel.Is(out var panel) && panel.Sees(picture.Transform.Position));

    /// <summary>Whether the text is too dark for a window's background. Nearly black texts on gold and faded ones on disabled buttons are
    /// allowed.</summary>
    static bool IsTooDark(Label label)
    {
        var (red, green, blue) = (label.Color.R, label.Color.G, label.Color.B);
        return 0.21f * red * red + 0.72f * green * green + 0.07f * blue * blue is > OnGold and < Dim
            && label.GetInParents<Button>(inactive: true) is not { Interactable: false };
    }

    const float OnGold = 0.03f,
        Dim = 0.15f;
    const int Icon = 64;
    const int Readable = 12;
    const float Touches = 4;

    static bool Overlap(Vector4 a, Vector4 b) =>
        Math.Min(a.Z, b.Z) - Math.Max(a.X, b.X) > Touches && Math.Min(a.W, b.W) - Math.Max(a.Y, b.Y) > Touches;

    static bool Holds(Vector4 plate, Vector4 area) =>
        area.X > plate.X - Touches && area.Z < plate.Z + Touches && area.Y > plate.Y - Touches && area.W < plate.W + Touches;

    static Vector3 Middle(Label label)
    {
        var area = label.PrintedArea;
        return label.Transform.LocalToWorld(new Vector3((area.X + area.Z) / 2, (area.Y + area.W) / 2, 0));
    }

    /// <summary>Left, bottom, right and top in units of the interface, measured from the middle of the screen.</summary>
    static Vector4 Area(Widget widget, Vector4 area)
    {
        var root = widget.GetInParents<UIRoot>(inactive: true).Transform;
        var (low, high) = (
            root.WorldToLocal(widget.Transform.LocalToWorld(new Vector3(area.X, area.Y, 0))),
            root.WorldToLocal(widget.Transform.LocalToWorld(new Vector3(area.Z, area.W, 0)))
        );
        return new Vector4(low.X, low.Y, high.X, high.Y);
    }

    /// <summary>Whether the button has a label without text, and no picture either.</summary>
    static bool IsBlank(Button button) =>
        button.Get<Sprite>() is { IsVisible: true, Color.A: > 0.1f }
        && button.GetAllInChildren<Widget>().Where(part => part.Owner != button.Owner && part.IsVisible).ToList() is { Count: > 0 } parts
        && parts.All(static part => part is Label { Text.Length: 0 });

    /// <summary>Lists that don't scroll although the mouse wheel turns above them, tested in their middle, at their sides and in their
    /// corners.</summary>
    public static IEnumerable<string> StuckLists(Game game, SceneObject root)
    {
        foreach (var list in root.GetAllInChildren<ScrollView>().ToList())
        {
            var (content, clip) = (list.ContentBounds.Size, list.Panel.FinalClip);
            if (list.Vertical ? content.Y < clip.W + Touches : content.X < clip.Z + Touches)
                continue;
            for (var spot = 0; spot < 9; spot++)
            {
                list.ResetPosition();
                Runtime.Step();
                clip = list.Panel.FinalClip;
                var (x, y) = (clip.X + (spot % 3 - 1) * clip.Z * 0.48f, clip.Y + (spot / 3 - 1) * clip.W * 0.48f);
                var place = Camera.ForLayer(list.Owner.Layer).WorldToScreen(list.Transform.LocalToWorld(new Vector3(x, y, 0)));
                game.Platform.Next.Mouse = new(place.X, place.Y);
                Runtime.Step();
                // Another widget may cover the list here.
                if (Events.Pick(game.Platform.Next.Mouse, out _) is not { } area || !area.Transform.IsBelow(root.Transform))
                    continue;
                var before = list.Transform.LocalPosition;
                game.Platform.Next.Wheel = new(0, -1);
                game.Settle(0.1);
                if (list.Transform.LocalPosition == before)
                    yield return $"{list.Owner.Path}: the wheel does nothing over {area.Owner.Name} ({spot})";
            }
            list.ResetPosition();
        }
    }

    /// <summary>Whether a disabled button gives no reason. Only buttons that the pointer can reach count: a lock above a button gives the
    /// reason for it.</summary>
    static bool IsMute(Button button) =>
        !button.Interactable
        && button.Get<Widget>() is { IsVisible: true }
        && button.Get<WhyNot>() is not { Words.Length: > 0 }
        && Camera.ForLayer(button.Owner.Layer) is { } camera
        && camera.WorldToScreen(button.Transform.Position) is var place
        && Events.Pick(new Vector2(place.X, place.Y), out _) is { } area
        && area.Owner == button.Owner;

    static bool IsTapped(Component part) =>
        part is not Button
        && part.GetType().GetMethod("OnTap", BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)?.DeclaringType
            != typeof(Component);

    [GeneratedRegex(@"^[A-Z][A-Za-z0-9]+(_[A-Za-z0-9]+)+$")]
    private static partial Regex Key();

    [GeneratedRegex(@"\{\d\}")]
    private static partial Regex Unfilled();
}
