/*
 * Turns a string with optional bracket tags into letters with a style and an X position, and into
 * lines that are index ranges over those letters. Run does the whole job in order: ReadTag
 * consumes tags and changes the current style, BreakLines places the letters and cuts the lines,
 * and Measure derives the size. Keep, LineOf and PlaceOf work on the result of the last Run. The
 * lists themselves are handed out, so a later Run changes what a caller still holds.
 */
using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Positions of all letters of a text with tags. The object is reused for the next text.</summary>
sealed class TextLayout
{
    public struct Letter
    {
        public int Code;
        public Color Color;
        public bool Bold,
            Italic;
        public float X,
            Width;

        /// <summary>Number of the link that the letter belongs to, from 1; 0 for none.</summary>
        public int Link;
    }

    readonly List<Letter> _letters = [];
    /// <summary>
    /// Start is inclusive and End exclusive. A '\n' and the space at which a line was wrapped lie
    /// in no range. Width still includes the spacing after the last letter.
    /// </summary>
    readonly List<(int Start, int End, float Width)> _lines = [];
    readonly Stack<Color> _colors = new();
    readonly List<string> _links = [];
    int _link;
    int _spacingX,
        _spacingY;

    public List<Letter> Letters => _letters;
    public List<(int Start, int End, float Width)> Lines => _lines;
    public List<string> Links => _links;
    public Vector2 Size { get; private set; }
    public float LineStep { get; private set; }

    /// <summary>Breaks the text into lines no wider than <paramref name="wrapWidth"/>; with 0, only at its own line ends.</summary>
    public void Run(string text, bool useTags, bool bold, Color color, int fontSize, float wrapWidth, int spacingX, int spacingY)
    {
        _letters.Clear();
        _lines.Clear();
        _colors.Clear();
        _links.Clear();
        _link = 0;
        var (face, italic) = (bold, false);
        for (var i = 0; i < text.Length; i++)
        {
            // A bracket that opens no known tag leaves i and the style untouched and is laid out
            // as ordinary text.
            if (useTags && text[i] == '[' && ReadTag(text, ref i, ref color, ref face, ref italic, bold))
                continue;
            int code = text[i];
            if (char.IsHighSurrogate(text[i]) && i + 1 < text.Length && char.IsLowSurrogate(text[i + 1]))
                code = char.ConvertToUtf32(text[i], text[++i]);
            // Dropping '\r' turns a "\r\n" pair into one line end. Because of dropped characters,
            // tags and surrogate pairs, letter indexes don't match string indexes.
            if (code is '\r' or >= 0x200B and <= 0x200F or 0xFEFF)
                continue;
            var width = code == '\n' ? 0 : (face ? Fonts.Bold : Fonts.Regular).Advance(code) * fontSize + spacingX;
            _letters.Add(
                new Letter
                {
                    Code = code,
                    Color = color,
                    Bold = face,
                    Italic = italic,
                    Width = width,
                    Link = _link,
                }
            );
        }
        BreakLines(wrapWidth);
        LineStep = Fonts.Regular.LineHeight * fontSize + spacingY;
        (_spacingX, _spacingY) = (spacingX, spacingY);
        Measure();
    }

    void Measure()
    {
        var widest = 0f;
        // Each letter's width carries the spacing after it, so the last one's is taken off. The
        // height works alike: 3 lines with a step of 24 and a spacing of 4 need 68.
        foreach (var line in _lines)
            widest = MathF.Max(widest, line.Width - (line.Width > 0 ? _spacingX : 0));
        Size = new Vector2(MathF.Ceiling(widest), MathF.Ceiling(_lines.Count * LineStep - (_lines.Count > 0 ? _spacingY : 0)));
    }

    /// <summary>Keeps a number of lines and drops the others, from the beginning if the last ones are to stay.</summary>
    public void Keep(int lines, bool last)
    {
        if (_lines.Count <= lines)
            return;
        // The letters stay in their list, so letter indexes remain valid.
        _lines.RemoveRange(last ? 0 : lines, _lines.Count - lines);
        Measure();
    }

    public int LineOf(int letter)
    {
        // Starts ascend, so the first match from the back is the right line. Letters before the
        // first kept line give 0.
        for (var n = _lines.Count - 1; n > 0; n--)
            if (letter >= _lines[n].Start)
                return n;
        return 0;
    }

    /// <summary>Distance of a letter from the start of its line. Also works for the position after the last letter.</summary>
    public float PlaceOf(int letter)
    {
        if (letter < _letters.Count)
            return _letters[letter].X;
        return _letters.Count == 0 || _letters[^1].Code == '\n' ? 0 : _letters[^1].X + _letters[^1].Width;
    }

    bool ReadTag(string text, ref int at, ref Color color, ref bool bold, ref bool italic, bool startBold)
    {
        var end = text.IndexOf(']', at);
        if (end > 0 && text.AsSpan(at).StartsWith("[url="))
        {
            _links.Add(text[(at + 5)..end]);
            (_link, at) = (_links.Count, end);
            return true;
        }
        // Links, which may be longer, were handled above. The longest other tag has 8 characters
        // between its brackets, which makes end - at 9.
        if (end < 0 || end - at > 10)
            return false;
        var tag = text.AsSpan(at + 1, end - at - 1);
        if (tag.SequenceEqual("-"))
        {
            if (_colors.Count > 0)
                color = _colors.Pop();
        }
        else if (tag.SequenceEqual("b"))
            bold = true;
        else if (tag.SequenceEqual("/b"))
            bold = startBold;
        else if (tag.SequenceEqual("/url"))
            _link = 0;
        else if (tag.SequenceEqual("i"))
            italic = true;
        else if (tag.SequenceEqual("/i"))
            italic = false;
        else if (tag.Length is 6 or 8 && Color.TryParse(tag, out var own))
        {
            // The saved colour comes back with "[-]". Alpha multiplies through nesting: 0.5 inside
            // 0.5 gives 0.25.
            _colors.Push(color);
            color = own with { A = own.A * color.A };
        }
        else
            return false;
        at = end;
        return true;
    }

    /// <summary>Breaks lines after spaces, and between any two letters of scripts that don't use spaces.</summary>
    void BreakLines(float width)
    {
        var letters = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_letters);
        int start = 0,
            lastBreak = -1;
        float x = 0,
            xAtBreak = 0;
        for (var i = 0; i < letters.Length; i++)
        {
            ref var letter = ref letters[i];
            if (letter.Code == '\n')
            {
                letter.X = x;
                EndLine(start, i, x);
                (start, x, lastBreak) = (i + 1, 0, -1);
                continue;
            }
            if (width > 0 && x + letter.Width > width + 0.5f && i > start && letter.Code != ' ')
            {
                // Breaks at the last opportunity, or right here if the line has none after its
                // start. With letters 4 wide and a width of 10, "ab cd" overflows at 'c' (12 + 4):
                // the line is 0 to 2 with width 8, the space is skipped, and 'c' starts the next
                // line at 0. Letters between the break and i were already placed on the old line,
                // so the loop below places them again.
                var end = lastBreak > start ? lastBreak : i;
                EndLine(start, end, lastBreak > start ? xAtBreak : x);
                start = end;
                while (start < i && letters[start].Code == ' ')
                    start++;
                x = 0;
                for (var k = start; k < i; k++)
                {
                    letters[k].X = x;
                    x += letters[k].Width;
                }
                lastBreak = -1;
            }
            letter.X = x;
            // A space never overflows a line itself. In the branch after this one the break lies
            // before the letter, which then opens the next line.
            if (letter.Code == ' ')
                (lastBreak, xAtBreak) = (i, x);
            else if (letter.Code is >= 0x3000 and < 0xAC00 && i > start)
                (lastBreak, xAtBreak) = (i, x);
            x += letter.Width;
        }
        // Closes the last line. Empty text and text that ends in '\n' get an empty line here, so
        // Run always leaves at least one.
        if (start < letters.Length || letters.Length == 0 || letters[^1].Code == '\n')
            EndLine(start, letters.Length, x);
    }

    void EndLine(int start, int end, float width) => _lines.Add((start, end, width));
}
