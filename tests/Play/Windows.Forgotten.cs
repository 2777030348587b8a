#nullable disable
namespace Vandor.Play.Tests;

// Checks of what happens to a page that is refreshed while the player is using it.
static partial class Windows
{
    const int MostNews = 4;

    /// <summary>Whether packets refresh this window. The parts of the main screen and the windows before the world do that
    /// themselves.</summary>
    public static bool IsRedrawn(string name) => !Others.ContainsKey(name) && !Doors.ContainsKey(name);

    /// <summary>Lists the faults of a page that is refreshed although nothing has changed. It must look as before: scroll position, texts
    /// and selections stay, a button that is held down keeps its function, and the page sends no requests because of the refresh.</summary>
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
        // A click on a row may have opened another page, and a popup that makes no sense for this hero closes by itself.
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
        // Enough frames for the answers to requests that the refresh may have caused.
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
        // A countdown also changes without a refresh, though not in every frame.
        game.Settle(2.1);
        var later = Look(root);
        foreach (var (part, was) in lost)
            if (after.GetValueOrDefault(part) is var now && later.GetValueOrDefault(part) == now)
                yield return $"{part}: news makes {now ?? "nothing"} of {was}";
    }

    /// <summary>The visible content of the page, by widget.</summary>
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
