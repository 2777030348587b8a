#nullable disable
namespace Vandor.Play.Tests;

// News comes while somebody is busy with a page.
static partial class Windows
{
    const int MostNews = 4;

    /// <summary>Whether news draws it anew: the main screen's parts and the ways into the game look after themselves.</summary>
    public static bool IsRedrawn(string name) => !Others.ContainsKey(name) && !Doors.ContainsKey(name);

    /// <summary>
    /// A page that is drawn anew with nothing new looks as before: what he has scrolled, typed or chosen stays, and the button that he holds down
    /// does what he pressed it for. No page asks for more news because of it.
    /// </summary>
    public static IEnumerable<string> Forgotten(Game game, SceneObject root)
    {
        foreach (var list in root.GetAllInChildren<UIScrollViewRecycle>().Where(static list => list.itemCount > 1).ToList())
        {
            list.ScrollTo(list.itemCount - 1, instant: true);
            if (list.RowOf(list.itemCount - 1).Is(out var last) && last.Get<Button>().Is(out var row))
                row.Tap();
        }
        foreach (var input in root.GetAllInChildren<TextInput>())
            if (input.Text.Length == 0)
                input.Text = "7";
        game.Settle(0.1);
        // A row may have led elsewhere, and what makes no sense for this hero goes by itself.
        if (!root.ActiveInHierarchy || root.Get<BasePopup>() is { Lasts: false })
            yield break;
        var (before, news, ear) = (Look(root), 0, new SceneObject("ear"));
        var meant = root.GetAllInChildren<Button>()
            .Select(static button => button.Get<TouchArea>())
            .Where(static area => area != null)
            .ToDictionary(static area => area, static area => area.ShownSince);
        Redraw.With(ear.Add<Vandor.Client.Timer>(), eRecord.All, () => news++);
        Records.Changed(eRecord.All);
        Runtime.Step(0.01f);
        var after = Look(root);
        // By then those have their answer who ask because of it.
        for (var i = 0; i < 2 * MostNews; i++)
            Runtime.Step(0.01f);
        foreach (var (area, since) in meant)
            if (area.ActiveAndEnabled && area.ShownSince != since)
                yield return $"{area.Owner.Path}: news drops a click on it";
        Objects.Destroy(ear);
        if (news > MostNews)
            yield return $"asks again and again ({news})";
        var lost = before.Where(part => after.GetValueOrDefault(part.Key) != part.Value).ToList();
        if (lost.Count == 0)
            yield break;
        // A clock that ticks changes without news, too, though not by each tick.
        game.Settle(2.1);
        var later = Look(root);
        foreach (var (part, was) in lost)
            if (after.GetValueOrDefault(part) is var now && later.GetValueOrDefault(part) == now)
                yield return $"{part}: news makes {now ?? "nothing"} of {was}";
    }

    /// <summary>What there is to see, part by part.</summary>
    static Dictionary<string, string> Look(SceneObject root)
    {
        var seen = new Dictionary<string, string>();
        void See(Component part, string what)
        {
            var path = $"{part.Owner.Path} {part.GetType().Name}";
            for (var i = 2; !seen.TryAdd(path, what); i++)
                path = $"{part.Owner.Path} {part.GetType().Name} {i}";
        }
        foreach (var label in root.GetAllInChildren<Label>())
            See(label, $"\"{label.Text}\"");
        foreach (var picture in root.GetAllInChildren<Sprite>())
            See(picture, picture.SpriteName);
        foreach (var list in root.GetAllInChildren<UIScrollViewRecycle>())
            See(list, $"{list.itemCount} rows at {list.Transform.LocalPosition:0}");
        foreach (var tabs in root.GetAllInChildren<TabRow>())
            See(tabs, $"tab {tabs.Chosen}");
        foreach (var input in root.GetAllInChildren<TextInput>())
            See(input, $"\"{input.Text}\"");
        foreach (var choice in root.GetAllInChildren<DropDown>())
            See(choice, $"entry {choice.Index}");
        return seen;
    }
}
