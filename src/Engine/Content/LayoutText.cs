using System.Text;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>A line of a layout: what it makes, its name, its values, and the lines below it.</summary>
sealed class LayoutNode(string kind, string name, int line)
{
    public string Kind = kind;
    public string Name = name;
    public readonly int Line = line;
    public List<(string Key, string Value)> Values = [];
    public List<LayoutNode> Children = [];

    public bool Has(string flag) => Values.Exists(value => value.Key == flag);

    public LayoutNode Copy(Func<string, string> fill)
    {
        var copy = new LayoutNode(Kind, fill(Name), Line);
        foreach (var (key, value) in Values) copy.Values.Add((key, fill(value)));
        foreach (var child in Children) copy.Children.Add(child.Copy(fill));
        return copy;
    }
}

/// <summary>Reads the indented lines of layout files. Errors are told and passed over; what stands is used.</summary>
static class LayoutText
{
    public static List<LayoutNode> Parse(string text, Action<int, string> error)
    {
        var roots = new List<LayoutNode>();
        var open = new Stack<(int Indent, LayoutNode Node)>();
        var number = 0;
        foreach (var raw in text.Split('\n'))
        {
            number++;
            var line = raw.TrimEnd();
            var indent = 0;
            while (indent < line.Length && line[indent] == ' ') indent++;
            if (indent == line.Length || line[indent] == '#') continue;
            if (line[indent] == '\t') { error(number, "indent with spaces"); continue; }
            var words = Words(line[indent..], number, error);
            var first = 1;
            var name = "";
            if (words.Count > 1 && words[1].Value is null && !IsFlag(words[1].Key)) { name = words[1].Key; first = 2; }
            var node = new LayoutNode(words[0].Key, name, number);
            for (var i = first; i < words.Count; i++) node.Values.Add((words[i].Key, words[i].Value ?? "true"));
            while (open.Count > 0 && open.Peek().Indent >= indent) open.Pop();
            (open.Count > 0 ? open.Peek().Node.Children : roots).Add(node);
            open.Push((indent, node));
        }
        return roots;
    }

    static bool IsFlag(string word) => word is "off" or "slot" or "clip";

    static List<(string Key, string? Value)> Words(string line, int number, Action<int, string> error)
    {
        var words = new List<(string, string?)>();
        var at = 0;
        while (at < line.Length)
        {
            if (line[at] == ' ') { at++; continue; }
            if (line[at] == '#' && (at + 1 == line.Length || line[at + 1] == ' ')) break;
            var key = Piece(line, ref at, stopAtEquals: true, number, error);
            string? value = null;
            if (at < line.Length && line[at] == '=') { at++; value = Piece(line, ref at, stopAtEquals: false, number, error); }
            words.Add((key, value));
        }
        return words;
    }

    static string Piece(string line, ref int at, bool stopAtEquals, int number, Action<int, string> error)
    {
        var piece = new StringBuilder();
        var quoted = false;
        for (; at < line.Length; at++)
        {
            var letter = line[at];
            if (letter == '"') { quoted = !quoted; continue; }
            if (!quoted && (letter == ' ' || stopAtEquals && letter == '=')) break;
            if (letter == '\\' && at + 1 < line.Length) { at++; piece.Append(line[at] == 'n' ? '\n' : line[at]); continue; }
            piece.Append(letter);
        }
        if (quoted) error(number, "a quote does not end");
        return piece.ToString();
    }
}
