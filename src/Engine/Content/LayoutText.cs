/*
 * Turns indented text into a tree of LayoutNode objects. Parse goes through the text line by line,
 * has Words split each line into key and value pairs, and hangs the new node below the nearest
 * earlier line with a smaller indent. Words in turn calls Piece, which handles quotes and escapes
 * and moves the shared position forward. Errors go to the caller's callback together with a
 * LayoutPlace, which follows markers in the text so that it names the file a line came from.
 */
using System.Text;

namespace Vandor.Engine;

/// <summary>File and line number of a layout line, for error messages.</summary>
readonly record struct LayoutPlace(string Source, int Line);

/// <summary>One line of a layout: the kind of node it creates, the node's name, its values, and the lines nested below it.</summary>
sealed class LayoutNode(string kind, string name, LayoutPlace place)
{
    public string Kind = kind;
    public string Name = name;
    public readonly LayoutPlace Place = place;
    /// <summary>
    /// A list rather than a dictionary: the order of the line is kept and a key may occur more than
    /// once.
    /// </summary>
    public List<(string Key, string Value)> Values = [];
    public List<LayoutNode> Children = [];

    public bool Has(string flag) => Values.Exists(value => value.Key == flag);

    /// <summary>
    /// Copies the whole subtree, passing kinds, names and values through fill but leaving keys
    /// alone. Place is kept, so errors in a copy point to the line it was copied from.
    /// </summary>
    public LayoutNode Copy(Func<string, string> fill)
    {
        var copy = new LayoutNode(fill(Kind), fill(Name), Place);
        foreach (var (key, value) in Values)
            copy.Values.Add((key, fill(value)));
        foreach (var child in Children)
            copy.Children.Add(child.Copy(fill));
        return copy;
    }
}

/// <summary>Parser for the indented lines of layout files. Lines with errors are reported and skipped; the rest is used.</summary>
static class LayoutText
{
    // The content builder writes this marker before lines that come from another file, followed by that file's name and the next line's
    // number there.
    const string From = "#from ";

    public static List<LayoutNode> Parse(string text, string source, Action<LayoutPlace, string> error)
    {
        var roots = new List<LayoutNode>();
        // The chain of nodes that can still receive children, with the indent growing towards the
        // top.
        var open = new Stack<(int Indent, LayoutNode Node)>();
        var place = new LayoutPlace(source, 0);
        foreach (var raw in text.Split('\n'))
        {
            place = place with { Line = place.Line + 1 };
            // Also removes the '\r' of Windows line ends.
            var line = raw.TrimEnd();
            if (
                line.StartsWith(From, StringComparison.Ordinal)
                && line.Split(' ') is [_, var file, var next]
                && int.TryParse(next, out var number)
            )
            {
                // One less than the given number, because the next line adds one before it is
                // used: after "#from a.txt 12" the following line is 12.
                place = new(file, number - 1);
                continue;
            }
            var indent = 0;
            while (indent < line.Length && line[indent] == ' ')
                indent++;
            if (indent == line.Length || line[indent] == '#')
                continue;
            if (line[indent] == '\t')
            {
                error(place, "indent with spaces");
                continue;
            }
            var words = Words(line[indent..], place, error);
            var first = 1;
            var name = "";
            // Only the second word can be a name, and only without '=' and if it isn't a flag:
            // "Label title" names the node, "Label off" doesn't.
            if (words.Count > 1 && words[1].Value is null && !IsFlag(words[1].Key))
            {
                name = words[1].Key;
                first = 2;
            }
            var node = new LayoutNode(words[0].Key, name, place);
            for (var i = first; i < words.Count; i++)
                node.Values.Add((words[i].Key, words[i].Value ?? "true"));
            // Closes siblings and deeper nodes. With indents 0, 4, 2 the third line closes the
            // second and becomes a child of the first.
            while (open.Count > 0 && open.Peek().Indent >= indent)
                open.Pop();
            (open.Count > 0 ? open.Peek().Node.Children : roots).Add(node);
            open.Push((indent, node));
        }
        return roots;
    }

    static bool IsFlag(string word) => word is "off" or "slot" or "clip";

    static List<(string Key, string? Value)> Words(string line, LayoutPlace place, Action<LayoutPlace, string> error)
    {
        var words = new List<(string, string?)>();
        var at = 0;
        while (at < line.Length)
        {
            if (line[at] == ' ')
            {
                at++;
                continue;
            }
            // A '#' starts a comment only at the beginning of a word and before a space or the
            // line's end, so "color=#ff0000" keeps its value.
            if (line[at] == '#' && (at + 1 == line.Length || line[at + 1] == ' '))
                break;
            var key = Piece(line, ref at, stopAtEquals: true, place, error);
            string? value = null;
            if (at < line.Length && line[at] == '=')
            {
                at++;
                value = Piece(line, ref at, stopAtEquals: false, place, error);
            }
            words.Add((key, value));
        }
        return words;
    }

    /// <summary>
    /// Reads from at and leaves it on the character that ended the piece, or at the line's end.
    /// Keys stop at '=', while values may contain it.
    /// </summary>
    static string Piece(string line, ref int at, bool stopAtEquals, LayoutPlace place, Action<LayoutPlace, string> error)
    {
        var piece = new StringBuilder();
        var quoted = false;
        for (; at < line.Length; at++)
        {
            var letter = line[at];
            if (letter == '"')
            {
                // Quotes only switch the mode and aren't kept, so they may begin inside a word:
                // a"b c"d gives "ab cd".
                quoted = !quoted;
                continue;
            }
            if (!quoted && (letter == ' ' || stopAtEquals && letter == '='))
                break;
            // Works inside and outside quotes: \n is a line break, and any other escaped character
            // stands for itself, such as \" or an escaped space.
            if (letter == '\\' && at + 1 < line.Length)
            {
                at++;
                piece.Append(line[at] == 'n' ? '\n' : line[at]);
                continue;
            }
            piece.Append(letter);
        }
        if (quoted)
            error(place, "a quote does not end");
        return piece.ToString();
    }
}
