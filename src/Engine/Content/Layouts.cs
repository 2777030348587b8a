using System.Reflection;
using Vandor.Base;
using Vandor.Engine.UI;

namespace Vandor.Engine;

/// <summary>Table of component types by their plain names, for layouts. The game adds its own assembly. Abstract types are listed, too,
/// since bindings can name their operations.</summary>
public static class ComponentTypes
{
    static readonly Dictionary<string, Type> ByName = [];

    static ComponentTypes() => Add(typeof(ComponentTypes).Assembly);

    public static void Add(Assembly assembly) => Add(assembly.GetTypes());

    public static void Add(params IEnumerable<Type> types)
    {
        lock (ByName)
            foreach (var type in types)
                if (type.IsSubclassOf(typeof(Component)) && !type.ContainsGenericParameters)
                    ByName[type.Name] = type;
    }

    public static Type? Find(string name)
    {
        lock (ByName)
            return ByName.GetValueOrDefault(name);
    }
}

/// <summary>Builder that turns layout files into templates for windows, popups, rows, models, levels and scenes. docs/CONTENT.md describes
/// the format.</summary>
public static partial class Layouts
{
    // The components that each kind of node gets, and its default values.
    static readonly Dictionary<string, (Type[] Components, string Defaults)> Kinds = new()
    {
        ["Node"] = ([], ""),
        ["Panel"] = ([typeof(Panel)], ""),
        ["Widget"] = ([typeof(Widget)], ""),
        ["Label"] = ([typeof(Label)], ""),
        ["Sprite"] = ([typeof(Sprite)], ""),
        ["Picture"] = ([typeof(Picture)], ""),
        ["Touch"] = ([typeof(Widget), typeof(TouchArea)], ""),
        ["Button"] = ([typeof(Sprite), typeof(TouchArea), typeof(Button)], ""),
        ["Toggle"] = ([typeof(Sprite), typeof(TouchArea), typeof(Toggle)], ""),
        ["Slider"] = ([typeof(Sprite), typeof(TouchArea), typeof(Slider)], ""),
        ["Bar"] = ([typeof(Sprite), typeof(ProgressBar)], ""),
        ["DropDown"] = ([typeof(Sprite), typeof(TouchArea), typeof(DropDown)], ""),
        ["Input"] = ([typeof(Sprite), typeof(TouchArea), typeof(TextInput)], ""),
        ["ScrollView"] = ([typeof(Panel), typeof(ScrollView)], "clips=true"),
        ["Grid"] = ([typeof(Grid)], ""),
        ["Table"] = ([typeof(Table)], ""),
        ["Root"] = ([typeof(UIRoot)], ""),
        ["Camera"] = ([typeof(Camera)], ""),
        ["Mesh"] = ([typeof(MeshRenderer)], ""),
        ["Skin"] = ([typeof(SkinnedRenderer)], ""),
        ["Particles"] = ([typeof(ParticleSystem)], ""),
    };

    static readonly Dictionary<string, List<(string Key, string Value)>> Styles = [];
    static readonly Dictionary<string, LayoutNode> Templates = [];
    static readonly object SharedLock = new();
    static bool _sharedRead;

    /// <summary>Returns the game's text for a key; used for values that begin with '@'.</summary>
    public static Func<string, string> TextLookup { get; set; } = static key => key;

    /// <summary>Raised for each error in a layout; the content builder reports them as build errors.</summary>
    public static event Action<string>? Complained;

    static Layouts() =>
        Runtime.OnStart(static () =>
        {
            lock (SharedLock)
            {
                Styles.Clear();
                Templates.Clear();
                _sharedRead = false;
            }
        });

    static void Complain(LayoutPlace place, string what)
    {
        var text = $"{place.Source}({place.Line}): {what}";
        Complained?.Invoke(text);
        Log.Error(text);
    }

    /// <summary>Adds the styles and shared templates that a file defines.</summary>
    public static void AddShared(string text, string source)
    {
        lock (SharedLock)
        {
            _sharedRead = true;
            foreach (var node in LayoutText.Parse(text, source, Complain))
            {
                if (node.Kind == "style")
                    Styles[node.Name] = node.Values;
                else if (node.Kind == "define" && node.Children.Count == 1)
                    Templates[node.Name] = node.Children[0];
                else
                    Complain(node.Place, $"'{node.Kind} {node.Name}' is neither a style nor a template with one root");
            }
        }
    }

    static void ReadShared()
    {
        lock (SharedLock)
        {
            if (_sharedRead)
                return;
            _sharedRead = true;
            if (Resources.Load<string>("UI/shared") is { } text)
                AddShared(text, "UI/shared");
        }
    }

    /// <summary>Builds an inactive template outside any scene. If the file has several roots, they get a common parent node.</summary>
    public static SceneObject Parse(string text, string source)
    {
        ReadShared();
        var roots = LayoutText.Parse(text, source, Complain);
        var builder = new Builder(source);
        SceneObject made;
        if (roots.Count == 1 && !source.Contains("Scenes/", StringComparison.OrdinalIgnoreCase) && !roots[0].Has("scene"))
            made = builder.Make(Expand(roots[0]), null);
        else
        {
            made = SceneObject.NewTemplate(source[(source.LastIndexOfAny(['|', '/']) + 1)..]);
            foreach (var root in roots)
                builder.Make(Expand(root), made);
        }
        builder.Settle(made);
        return made;
    }

    /// <summary>Replaces each "use" of a shared template by the template's nodes.</summary>
    static LayoutNode Expand(LayoutNode node, int depth = 0)
    {
        if (node.Kind == "use")
        {
            var space = node.Name;
            // In "use TextButton name key=value", the first word is the template's name and the second the node's.
            if (node.Values.Count > 0 && node.Values[0] is (var own, "true") && own is not ("off" or "slot" or "clip"))
            {
                node.Name = own;
                node.Values.RemoveAt(0);
            }
            if (!Templates.TryGetValue(space, out var template) || depth > 20)
            {
                Complain(node.Place, $"there is no template '{space}'");
                node.Kind = "Node";
                node.Name = space;
                return node;
            }
            var filled = new HashSet<string>();
            var made = template.Copy(text => Fill(text, node.Values, filled));
            // The template may itself begin with a "use" of another one: pass the node's name on to that.
            if (node.Name != space && made.Kind == "use")
                made.Values.Insert(0, (node.Name, "true"));
            else if (node.Name != space)
                made.Name = node.Name;
            made.Values.AddRange(node.Values.Where(value => !filled.Contains(value.Key)));
            (FindSlot(made) ?? made).Children.AddRange(node.Children);
            return Expand(made, depth + 1);
        }
        for (var i = 0; i < node.Children.Count; i++)
            node.Children[i] = Expand(node.Children[i], depth);
        return node;
    }

    static LayoutNode? FindSlot(LayoutNode node)
    {
        if (node.Has("slot"))
            return node;
        foreach (var child in node.Children)
            if (FindSlot(child) is { } slot)
                return slot;
        return null;
    }

    /// <summary>Replaces {key} and {key:default} by the values given for them.</summary>
    static string Fill(string text, List<(string Key, string Value)> values, HashSet<string> filled)
    {
        for (var open = text.IndexOf('{'); open >= 0; open = text.IndexOf('{', open))
        {
            var close = text.IndexOf('}', open);
            if (close < 0)
                break;
            var (key, otherwise) = text[(open + 1)..close].Split(':', 2) is [var k, var o] ? (k, o) : (text[(open + 1)..close], "");
            var found = values.FindLast(value => value.Key == key);
            if (found.Key is not null)
                filled.Add(key);
            var value = found.Value ?? otherwise;
            text = text[..open] + value + text[(close + 1)..];
            open += value.Length;
            if (open >= text.Length)
                break;
        }
        return text;
    }
}
