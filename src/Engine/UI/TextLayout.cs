using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Letters with their places, made from a text with tags. Reused for the next text.</summary>
sealed class TextLayout
{
    public struct Letter
    {
        public int Code;
        public Color Color;
        public bool Bold;
        public float X, Width;
        public int Line;
    }

    readonly List<Letter> _letters = [];
    readonly List<(int Start, int End, float Width)> _lines = [];
    readonly Stack<Color> _colors = new();

    public List<Letter> Letters => _letters;
    public List<(int Start, int End, float Width)> Lines => _lines;
    public Vector2 Size { get; private set; }
    public float LineStep { get; private set; }

    /// <summary>Lays the text out in lines no wider than a width; 0 for lines that end only where the text says.</summary>
    public void Run(string text, bool useTags, bool bold, Color color, int fontSize, float wrapWidth, int spacingX, int spacingY, int maxLines)
    {
        _letters.Clear();
        _lines.Clear();
        _colors.Clear();
        var face = bold;
        for (var i = 0; i < text.Length; i++)
        {
            if (useTags && text[i] == '[' && ReadTag(text, ref i, ref color, ref face, bold)) continue;
            int code = text[i];
            if (char.IsHighSurrogate(text[i]) && i + 1 < text.Length && char.IsLowSurrogate(text[i + 1])) code = char.ConvertToUtf32(text[i], text[++i]);
            if (code == '\r') continue;
            var width = code == '\n' ? 0 : (face ? Fonts.Bold : Fonts.Regular).Advance(code) * fontSize + spacingX;
            _letters.Add(new Letter { Code = code, Color = color, Bold = face, Width = width });
        }
        BreakLines(wrapWidth, maxLines);
        LineStep = Fonts.Regular.LineHeight * fontSize + spacingY;
        var widest = 0f;
        foreach (var line in _lines) widest = MathF.Max(widest, line.Width - (line.Width > 0 ? spacingX : 0));
        Size = new Vector2(MathF.Ceiling(widest), MathF.Ceiling(_lines.Count * LineStep - (_lines.Count > 0 ? spacingY : 0)));
    }

    bool ReadTag(string text, ref int at, ref Color color, ref bool bold, bool startBold)
    {
        var end = text.IndexOf(']', at);
        if (end < 0 || end - at > 10) return false;
        var tag = text.AsSpan(at + 1, end - at - 1);
        if (tag.SequenceEqual("-")) { if (_colors.Count > 0) color = _colors.Pop(); }
        else if (tag.SequenceEqual("b")) bold = true;
        else if (tag.SequenceEqual("/b")) bold = startBold;
        else if (tag.SequenceEqual("i") || tag.SequenceEqual("/i")) { }
        else if (tag.Length is 6 or 8 && Color.TryParse(tag, out var own))
        {
            _colors.Push(color);
            color = own with { A = own.A * color.A };
        }
        else return false;
        at = end;
        return true;
    }

    /// <summary>Breaks after spaces, and between any two letters of scripts that have none.</summary>
    void BreakLines(float width, int maxLines)
    {
        var letters = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_letters);
        int start = 0, lastBreak = -1;
        float x = 0, xAtBreak = 0;
        for (var i = 0; i < letters.Length; i++)
        {
            ref var letter = ref letters[i];
            if (letter.Code == '\n')
            {
                EndLine(start, i, x);
                (start, x, lastBreak) = (i + 1, 0, -1);
                continue;
            }
            if (width > 0 && x + letter.Width > width + 0.5f && i > start && letter.Code != ' ')
            {
                var end = lastBreak > start ? lastBreak : i;
                EndLine(start, end, lastBreak > start ? xAtBreak : x);
                start = end;
                while (start < i && letters[start].Code == ' ') start++;
                x = 0;
                for (var k = start; k < i; k++) { letters[k].X = x; x += letters[k].Width; }
                lastBreak = -1;
            }
            letter.X = x;
            if (letter.Code == ' ') (lastBreak, xAtBreak) = (i, x);
            else if (letter.Code is >= 0x3000 and < 0xAC00 && i > start) (lastBreak, xAtBreak) = (i, x);
            x += letter.Width;
        }
        if (start < letters.Length || letters.Length == 0 || letters[^1].Code == '\n') EndLine(start, letters.Length, x);
        if (maxLines > 0 && _lines.Count > maxLines) _lines.RemoveRange(maxLines, _lines.Count - maxLines);
        for (var n = 0; n < _lines.Count; n++)
            for (var i = _lines[n].Start; i < _lines[n].End; i++) letters[i].Line = n;
    }

    void EndLine(int start, int end, float width) => _lines.Add((start, end, width));
}
