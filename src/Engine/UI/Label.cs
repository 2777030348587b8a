using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Ways to handle a text that is larger than its widget: the text shrinks or loses lines, or the widget grows.</summary>
public enum Overflow
{
    ShrinkToFit,
    Clip,
    GrowBoth,
    GrowHeight,
}

public enum TextAlign
{
    Auto,
    Left,
    Center,
    Right,
}

public enum TextEffect
{
    None,
    Shadow,
    Outline,
}

/// <summary>Widget that shows text. Tags can be nested: [rrggbb], [-], [b], [i], and links as [url=address]words[/url]. The printed size is
/// correct as soon as the text is set.</summary>
public sealed class Label : Widget
{
    /// <summary>A letter's quad relative to the label's pivot, its area on the glyph page, and its slant.</summary>
    readonly record struct Printed(Vector4 Area, Vector4 Place, int Page, float Slant, Color Color);

    [ThreadStatic]
    static TextLayout? _scratch;

    [Field]
    string _text = "";

    [Field]
    int _fontSize = 20,
        _spacingX,
        _spacingY;

    [Field]
    Overflow _overflow;

    [Field]
    TextAlign _align;

    [Field]
    TextEffect _effect;

    [Field]
    Color _effectColor = new(0, 0, 0, 0.75f);

    [Field]
    bool _bold,
        _useTags = true;
    int _measured,
        _usedSize;
    bool _measuring;
    Vector2 _printed;
    Printed[] _letters = [],
        _rims = [];
    int _letterCount;
    Vector4 _marked,
        _caret;
    (int Version, int Generation, int Pixels, float Unit) _madeFor;
    float _scale;

    void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            Changed();
        }
    }

    public string Text
    {
        get => _text;
        set => Set(ref _text, value ?? "");
    }
    public int FontSize
    {
        get => _fontSize;
        set => Set(ref _fontSize, value);
    }
    public Overflow Overflow
    {
        get => _overflow;
        set => Set(ref _overflow, value);
    }
    public TextAlign Align
    {
        get => _align;
        set => Set(ref _align, value);
    }
    public TextEffect Effect
    {
        get => _effect;
        set => Set(ref _effect, value);
    }
    public int SpacingX
    {
        get => _spacingX;
        set => Set(ref _spacingX, value);
    }
    public int SpacingY
    {
        get => _spacingY;
        set => Set(ref _spacingY, value);
    }
    public bool Bold
    {
        get => _bold;
        set => Set(ref _bold, value);
    }

    /// <summary>Set to false for text written by players, so that its brackets are shown as they are.</summary>
    public bool UseTags
    {
        get => _useTags;
        set => Set(ref _useTags, value);
    }

    /// <summary>Width and height of the printed text.</summary>
    public Vector2 PrintedSize
    {
        get
        {
            Measure();
            return _printed;
        }
    }

    /// <summary>Left, bottom, right and top of the printed text, relative to the pivot.</summary>
    public Vector4 PrintedArea
    {
        get
        {
            var layout = Layout();
            var (left, top) = (LeftOf(layout.Size.X), TopOf(layout));
            return new Vector4(left, top - layout.Size.Y, left + layout.Size.X, top);
        }
    }

    /// <summary>Font size of the printed text; smaller than FontSize if the text had to shrink.</summary>
    public int PrintedFontSize
    {
        get
        {
            Measure();
            return _usedSize;
        }
    }

    /// <summary>Whether some of the text doesn't fit. False for a log, which drops its first lines on purpose.</summary>
    public bool IsCut
    {
        get
        {
            Measure();
            return _isCut;
        }
    }
    bool _isCut;

    /// <summary>Index of the letter behind the caret, or -1 for no caret, and the other end of the selection.</summary>
    internal (int At, int To, bool Shown) Caret
    {
        get => _caretAt;
        set => Set(ref _caretAt, value);
    }
    (int At, int To, bool Shown) _caretAt = (-1, -1, false);

    /// <summary>The text without its tags.</summary>
    public static string StripTags(string text)
    {
        var layout = _scratch ??= new TextLayout();
        layout.Run(text, true, false, Color.White, 10, 0, 0, 0);
        var plain = new System.Text.StringBuilder(text.Length);
        foreach (var letter in layout.Letters)
            plain.Append(char.ConvertFromUtf32(letter.Code));
        return plain.ToString();
    }

    /// <summary>Address of the link at a point in world space, or "" if there is none.</summary>
    public string GetLinkAt(Vector3 point)
    {
        if (!Matrix4x4.Invert(Transform.World, out var inverse))
            return "";
        var at = Vector3.Transform(point, inverse);
        var layout = Layout();
        var line = (int)MathF.Floor((TopOf(layout) - at.Y) / layout.LineStep);
        if (line < 0 || line >= layout.Lines.Count)
            return "";
        var (start, end, width) = layout.Lines[line];
        var x = at.X - LeftOf(width);
        for (var i = start; i < end; i++)
            if (layout.Letters[i] is { Link: > 0 } letter && x >= letter.X && x < letter.X + letter.Width)
                return layout.Links[letter.Link - 1];
        return "";
    }

    /// <summary>Number of letters before a point in world space.</summary>
    internal int LetterAt(Vector3 point)
    {
        var (at, layout) = (Transform.WorldToLocal(point), Layout());
        return LetterAt(layout, (int)((TopOf(layout) - at.Y) / layout.LineStep), at.X);
    }

    /// <summary>Number of letters before the place above (-1) or below (1) a letter.</summary>
    internal int LetterBeside(int letter, int lines)
    {
        var layout = Layout();
        var line = layout.LineOf(letter);
        return LetterAt(layout, line + lines, LeftOf(layout.Lines[line].Width) + layout.PlaceOf(letter));
    }

    int LetterAt(TextLayout layout, int line, float x)
    {
        line = Math.Clamp(line, 0, layout.Lines.Count - 1);
        var (letter, end, width) = layout.Lines[line];
        x -= LeftOf(width);
        // If the line breaks inside a word, the place after its last letter is already on the next line.
        if (line + 1 < layout.Lines.Count && layout.Lines[line + 1].Start == end)
            end--;
        while (letter < end && x > layout.Letters[letter].X + layout.Letters[letter].Width / 2)
            letter++;
        return letter;
    }

    /// <summary>Address of the link that the last touch hit, or "" if there was none.</summary>
    public string GetTouchedLink() =>
        Events.LastHit is { Destroyed: false } hit ? GetLinkAt(hit.Transform.LocalToWorld(Events.LastHitPoint)) : "";

    float TopOf(TextLayout layout)
    {
        var area = LocalArea;
        return ((int)Pivot / 3) switch
        {
            0 => area.W,
            2 => area.Y + layout.Size.Y,
            _ => (area.Y + area.W + layout.Size.Y) / 2,
        };
    }

    float LeftOf(float lineWidth)
    {
        var area = LocalArea;
        var align =
            _align != TextAlign.Auto
                ? _align
                : ((int)Pivot % 3) switch
                {
                    0 => TextAlign.Left,
                    1 => TextAlign.Center,
                    _ => TextAlign.Right,
                };
        return align switch
        {
            TextAlign.Left => area.X,
            TextAlign.Right => area.Z - lineWidth,
            _ => (area.X + area.Z - lineWidth) / 2,
        };
    }

    private protected override void Settle()
    {
        if (_overflow is Overflow.GrowBoth or Overflow.GrowHeight)
            Measure();
    }

    void Measure()
    {
        if (_measured != Version && !_measuring)
            Layout();
    }

    TextLayout Layout()
    {
        _measuring = true;
        var layout = _scratch ??= new TextLayout();
        var (size, width, height) = (_fontSize, Width, Height);
        var wrap = _overflow == Overflow.GrowBoth ? 0 : width;
        layout.Run(_text, _useTags, _bold, Color, size, wrap, _spacingX, _spacingY);
        // Shrink until the text fits in width and height, but don't break a single-line text into several lines.
        bool IsTooLarge() => layout.Size.Y > Math.Max(height, size * 1.3f) + 1 || layout.Size.X > width + 1;
        while (_overflow == Overflow.ShrinkToFit && size > 8 && IsTooLarge())
            layout.Run(_text, _useTags, _bold, Color, --size, wrap, _spacingX, _spacingY);
        _isCut = _overflow == Overflow.ShrinkToFit && IsTooLarge();
        // A text with its pivot at the bottom is a log: keep its last lines instead of its first. A text that doesn't fit even with the
        // smallest letters loses lines, too, or it would cover what is below it.
        if (_overflow == Overflow.Clip || _isCut)
        {
            var (lines, isLog) = (Math.Max(1, (int)((height + _spacingY + 2) / layout.LineStep)), (int)Pivot / 3 == 2);
            _isCut |= layout.Lines.Count > lines && !isLog;
            layout.Keep(lines, last: isLog);
        }
        _usedSize = size;
        _printed = layout.Size;
        if (_overflow == Overflow.GrowBoth)
            (Width, Height) = ((int)MathF.Max(2, _printed.X), (int)MathF.Max(2, _printed.Y));
        else if (_overflow == Overflow.GrowHeight)
            Height = (int)MathF.Max(2, _printed.Y);
        _measured = Version;
        _measuring = false;
        return layout;
    }

    internal override bool DrawsNothing => _text.Length == 0 && _caretAt.At < 0;

    internal override void Draw(QuadWriter quads, float alpha)
    {
        Measure();
        var world = Transform.World;
        var scale = new Vector3(world.M21, world.M22, world.M23).Length();
        // The interface is 2 units high in world space. Name plates in the world have a larger scale, so they get letters of a fixed size.
        var inInterface = scale < UIRoot.Unit * 8;
        // While the label is scaled by an animation, use letters of only a few sizes; once it stops, render letters of the exact size.
        Rough = inInterface && scale != _scale && MathF.Abs(scale - UIRoot.Unit) > UIRoot.Unit * 0.001f;
        _scale = scale;
        var sharp = Rough ? UIRoot.Unit * MathF.Pow(2, MathF.Round(MathF.Log2(MathF.Max(scale / UIRoot.Unit, 0.25f)) * 2) / 2) : scale;
        var perUnit = inInterface ? sharp * Runtime.Platform.Height / 2 : 2;
        var pixels = Math.Clamp((int)MathF.Round(_usedSize * perUnit), 6, 160);
        var unit = pixels is 6 or 160 ? _usedSize / (float)pixels : 1 / perUnit;
        var key = (Version, GlyphPages.Generation, pixels, unit);
        if (_madeFor != key)
        {
            Print(pixels, unit);
            _madeFor = key;
        }

        // Align the letters to whole pixels, or their stems look blurred.
        var shift = Vector2.Zero;
        if (inInterface && !Rough && MathF.Abs(world.M12) < 1e-6f)
        {
            var (x, y) = (
                Runtime.Platform.Width % 2 * 0.5f + world.M41 / scale / unit,
                Runtime.Platform.Height % 2 * 0.5f + world.M42 / scale / unit
            );
            shift = new Vector2(MathF.Round(x) - x, MathF.Round(y) - y) * unit;
        }
        var part = alpha / MathF.Max(Color.A, 1e-6f);
        if (_marked.Z > _marked.X)
            Solid(quads, _marked, new Color(0.36f, 0.55f, 0.85f, 0.55f * alpha));
        if (_effect == TextEffect.Outline)
            Letters(quads, _rims, shift, _effectColor with { A = _effectColor.A / GlyphPages.RimStrength }, part);
        else if (_effect == TextEffect.Shadow)
            Letters(quads, _letters, shift + new Vector2(1, -1) * (EffectWidth(pixels) * unit), _effectColor, part);
        Letters(quads, _letters, shift, null, part);
        if (_caretAt.Shown)
            Solid(quads, _caret, CaretColor with { A = alpha });
    }

    /// <summary>The caret has a colour of its own, since it could be read as a stroke of a letter: 나 followed by a white caret looks like
    /// 내.</summary>
    static readonly Color CaretColor = new(1, 0.76f, 0.3f);

    static void Solid(QuadWriter quads, Vector4 area, Color color)
    {
        quads.UseGlyphs(GlyphPages.WhitePage);
        var white = GlyphPages.White + new Vector2(2, 0);
        quads.Quad(area, white, white, color);
    }

    static int EffectWidth(int pixels) => Math.Max(1, (int)MathF.Round(pixels / 18f));

    void Letters(QuadWriter quads, Printed[] letters, Vector2 shift, Color? one, float alpha)
    {
        var page = -1;
        foreach (ref readonly var letter in letters.AsSpan(0, _letterCount))
        {
            if (letter.Page != page)
                quads.UseGlyphs(GlyphPages.TextureOf(page = letter.Page)!);
            var color = one is { } effect ? effect with { A = effect.A * letter.Color.A } : letter.Color;
            quads.Quad(
                letter.Area + new Vector4(shift, shift.X, shift.Y),
                new(letter.Place.X + 2, letter.Place.Y),
                new(letter.Place.Z + 2, letter.Place.W),
                color with
                {
                    A = color.A * alpha,
                },
                letter.Slant
            );
        }
    }

    /// <summary>Computes the quad of every letter, on whole pixels from the pivot.</summary>
    void Print(int pixels, float unit)
    {
        var layout = Layout();
        var top = TopOf(layout);
        var baseline = Fonts.Regular.Ascent * _usedSize;
        _letterCount = 0;
        for (var n = 0; n < layout.Lines.Count; n++)
        {
            var line = layout.Lines[n];
            var left = LeftOf(line.Width);
            var y = MathF.Round((top - baseline - n * layout.LineStep) / unit);
            for (var i = line.Start; i < line.End; i++)
            {
                var letter = layout.Letters[i];
                if (letter.Code is ' ' or '\n' or '\u00A0')
                    continue;
                var font = letter.Bold ? Fonts.Bold : Fonts.Regular;
                var glyph = GlyphPages.Get(font, letter.Code, pixels);
                if (glyph.Width == 0)
                    continue;
                if (_letterCount == _letters.Length)
                    Array.Resize(ref _letters, Math.Max(8, _letters.Length * 2));
                var x = MathF.Round((left + letter.X) / unit);
                _letters[_letterCount] = At(glyph);
                if (_effect == TextEffect.Outline)
                {
                    if (_rims.Length < _letters.Length)
                        Array.Resize(ref _rims, _letters.Length);
                    _rims[_letterCount] = At(GlyphPages.Get(font, letter.Code, pixels, EffectWidth(pixels)));
                }
                _letterCount++;

                Printed At(Glyph glyph) =>
                    new(
                        new Vector4(x + glyph.OffsetX, y - glyph.OffsetY - glyph.Height, x + glyph.OffsetX + glyph.Width, y - glyph.OffsetY)
                            * unit,
                        glyph.Place,
                        glyph.Page,
                        letter.Italic ? glyph.Height * unit * 0.2f : 0,
                        letter.Color
                    );
            }
        }
        _marked = _caret = default;
        if (_caretAt.At < 0)
            return;
        float X(int at) => LeftOf(_printed.X) + layout.PlaceOf(at);
        var lineOf = layout.LineOf(_caretAt.At);
        var (high2, low) = (top - lineOf * layout.LineStep, top - (lineOf + 1) * layout.LineStep);
        var caret = MathF.Round(X(_caretAt.At) / unit) * unit;
        _caret = new Vector4(caret, low + 2, caret + MathF.Max(1, MathF.Round(1.5f / unit)) * unit, high2 - 2);
        if (_caretAt.To >= 0 && _caretAt.To != _caretAt.At && layout.LineOf(_caretAt.To) == lineOf)
            _marked = new Vector4(X(Math.Min(_caretAt.At, _caretAt.To)), low + 1, X(Math.Max(_caretAt.At, _caretAt.To)), high2 - 1);
    }
}
