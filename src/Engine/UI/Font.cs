using System.Buffers.Binary;
using Vandor.Base;

namespace Vandor.Engine.UI;

/// <summary>A font file. Letter widths are read from its own tables, so that text can be measured without a window, too.</summary>
public sealed class Font
{
    readonly Dictionary<int, int> _glyphOf = [];
    readonly HashSet<int> _missing = [];
    readonly ushort[] _advances = [];
    readonly float _perEm = 1000;

    public byte[] File { get; }

    /// <summary>Height above and depth below the baseline, as fractions of the font size.</summary>
    public float Ascent { get; } = 0.9f;
    public float Descent { get; } = 0.25f;
    public float LineHeight => Ascent + Descent;

    public Font(byte[] file)
    {
        File = file;
        try
        {
            var tables = new Dictionary<string, int>();
            for (var i = 0; i < U16(4); i++)
                tables[System.Text.Encoding.ASCII.GetString(file, 12 + i * 16, 4)] = (int)U32(12 + i * 16 + 8);
            _perEm = U16(tables["head"] + 18);
            var hhea = tables["hhea"];
            Ascent = (short)U16(hhea + 4) / _perEm;
            Descent = -(short)U16(hhea + 6) / _perEm;
            _advances = new ushort[U16(hhea + 34)];
            for (var i = 0; i < _advances.Length; i++)
                _advances[i] = U16(tables["hmtx"] + i * 4);
            ReadLetters(tables["cmap"]);
        }
        catch (Exception error) when (error is IndexOutOfRangeException or KeyNotFoundException or ArgumentException)
        {
            Log.Error("The font's tables can't be read: " + error.Message);
        }
    }

    ushort U16(int at) => BinaryPrimitives.ReadUInt16BigEndian(File.AsSpan(at, 2));

    uint U32(int at) => BinaryPrimitives.ReadUInt32BigEndian(File.AsSpan(at, 4));

    void ReadLetters(int cmap)
    {
        for (var i = 0; i < U16(cmap + 2); i++)
        {
            var table = cmap + (int)U32(cmap + 4 + i * 8 + 4);
            if (U16(table) == 12)
                ReadGroups(table);
            else if (U16(table) == 4)
                ReadSegments(table);
        }
    }

    void ReadGroups(int table)
    {
        for (var i = 0; i < U32(table + 12); i++)
        {
            var group = table + 16 + i * 12;
            var (first, last, glyph) = (U32(group), U32(group + 4), U32(group + 8));
            for (var letter = first; letter <= last && letter - first < 70_000; letter++)
                _glyphOf[(int)letter] = (int)(glyph + letter - first);
        }
    }

    void ReadSegments(int table)
    {
        var count = U16(table + 6) / 2;
        for (var i = 0; i < count; i++)
        {
            var last = U16(table + 14 + i * 2);
            var first = U16(table + 16 + count * 2 + i * 2);
            var delta = U16(table + 16 + count * 4 + i * 2);
            var rangeAt = table + 16 + count * 6 + i * 2;
            for (int letter = first; letter <= last && letter < 0xFFFF; letter++)
            {
                var glyph = U16(rangeAt) == 0 ? (ushort)(letter + delta) : U16(rangeAt + U16(rangeAt) + (letter - first) * 2);
                if (glyph != 0)
                    _glyphOf.TryAdd(letter, U16(rangeAt) == 0 ? glyph : (ushort)(glyph + delta));
            }
        }
    }

    public bool Has(int letter) => _glyphOf.ContainsKey(letter);

    /// <summary>The letter itself, or a question mark if the font doesn't have it.</summary>
    internal int Drawn(int letter)
    {
        if (_glyphOf.Count == 0 || Has(letter))
            return letter;
        if (_missing.Count < 20 && _missing.Add(letter))
            Log.Warning(
                $"The {(ReferenceEquals(this, Fonts.Bold) ? "bold" : "regular")} font has no letter U+{letter:X4}; a question mark stands for it."
            );
        return '?';
    }

    /// <summary>Width of a letter with its spacing, as a fraction of the font size.</summary>
    public float Advance(int letter)
    {
        if (_advances.Length == 0)
            return 0.55f;
        if (!_glyphOf.TryGetValue(letter, out var glyph))
            return letter is '\n' or '\r' ? 0
                : Advance('?') is var width && letter != '?' ? width
                : 0.5f;
        return _advances[Math.Min(glyph, _advances.Length - 1)] / _perEm;
    }
}

/// <summary>The two fonts of the interface; the game sets them at startup.</summary>
public static class Fonts
{
    static Font? _regular,
        _bold;

    public static Font Regular
    {
        get => _regular ??= LoadFace("Fonts/Regular");
        set => _regular = value;
    }
    public static Font Bold
    {
        get => _bold ??= LoadFace("Fonts/Bold");
        set => _bold = value;
    }

    static Font LoadFace(string path) => new(Resources.Load<byte[]>(path) ?? []);
}

/// <summary>A letter on a glyph page: its area there, and its offset in pixels from the pen position on the baseline.</summary>
public readonly record struct Glyph(int Page, System.Numerics.Vector4 Place, int OffsetX, int OffsetY, int Width, int Height);

/// <summary>Textures on which the letters rendered so far are packed. New ones are added when a label needs them.</summary>
public static class GlyphPages
{
    const int PageSize = 1024;

    sealed class Page
    {
        public readonly Texture Texture = new(PageSize, PageSize, new byte[PageSize * PageSize * 4]) { Name = "glyphs" };
        public int X = 5,
            Y = 1,
            RowHeight = 3;

        /// <summary>Each page begins with a white spot, which carets and text selections are drawn with.</summary>
        public Page()
        {
            for (var y = 1; y < 4; y++)
                Texture.Pixels.AsSpan((y * PageSize + 1) * 4, 12).Fill(255);
        }
    }

    static readonly List<Page> Pages = [];
    static readonly Dictionary<(Font Font, int Letter, int Pixels, int Rim), Glyph> Known = [];

    /// <summary>Opacity of one copy of the letter; eight copies, one on each side, form the outline.</summary>
    public const float RimStrength = 0.75f;

    static GlyphPages() => Runtime.OnStart(Clear);

    /// <summary>Incremented when all letters were cleared.</summary>
    public static int Generation { get; private set; }

    /// <summary>Texture coordinates of the centre of a page's white spot.</summary>
    public static System.Numerics.Vector2 White => new(2.5f / PageSize);

    /// <summary>Drops all letters. Call it when the window's size has changed, since letters are then needed in other sizes.</summary>
    public static void Clear()
    {
        Pages.Clear();
        Known.Clear();
        Generation++;
    }

    /// <summary>Whether there are so many pages that most of their letters are probably no longer visible.</summary>
    public static bool Full => Pages.Count > 16;

    public static Texture WhitePage => (Pages.Count > 0 ? Pages[^1] : NewPage()).Texture;

    public static Texture? TextureOf(int page) => page < Pages.Count ? Pages[page].Texture : null;

    /// <param name="rim">Width of the outline in pixels, to get the outline instead of the letter; 0 for the letter itself.</param>
    public static Glyph Get(Font font, int letter, int pixels, int rim = 0)
    {
        if (Known.TryGetValue((font, letter, pixels, rim), out var glyph))
            return glyph;
        glyph = Runtime.Platform.DrawGlyph(font.File, font.Drawn(letter), pixels) is { Width: > 0, Height: > 0 } drawn
            ? Add(rim > 0 ? Rim(drawn, rim) : drawn)
            : new Glyph(0, default, 0, 0, 0, 0);
        Known[(font, letter, pixels, rim)] = glyph;
        return glyph;
    }

    /// <summary>Renders the outline of a letter: the letter copied to all eight sides. It is one glyph, because every quad costs time and
    /// text is everywhere.</summary>
    static GlyphBitmap Rim(GlyphBitmap letter, int wide)
    {
        var (width, height) = (letter.Width + wide * 2, letter.Height + wide * 2);
        var left = new float[width * height];
        Array.Fill(left, 1);
        for (var down = 0; down <= wide * 2; down += wide)
        for (var right = 0; right <= wide * 2; right += wide)
        for (var y = 0; (down != wide || right != wide) && y < letter.Height; y++)
        for (var x = 0; x < letter.Width; x++)
            left[(y + down) * width + x + right] *= 1 - RimStrength * letter.Coverage[y * letter.Width + x] / 255;
        return new(
            width,
            height,
            letter.OffsetX - wide,
            letter.OffsetY - wide,
            [.. left.Select(static part => (byte)MathF.Round((1 - part) * 255))]
        );
    }

    static Glyph Add(GlyphBitmap drawn)
    {
        var page = Pages.Count > 0 ? Pages[^1] : NewPage();
        if (page.X + drawn.Width + 1 > PageSize)
        {
            page.X = 1;
            page.Y += page.RowHeight + 1;
            page.RowHeight = 0;
        }
        if (page.Y + drawn.Height + 1 > PageSize)
            page = NewPage();
        for (var y = 0; y < drawn.Height; y++)
        for (var x = 0; x < drawn.Width; x++)
        {
            var at = ((page.Y + y) * PageSize + page.X + x) * 4;
            page.Texture.Pixels.AsSpan(at, 3).Fill(255);
            page.Texture.Pixels[at + 3] = drawn.Coverage[y * drawn.Width + x];
        }
        page.Texture.Touch(page.X, page.Y, drawn.Width, drawn.Height);
        var place = new System.Numerics.Vector4(page.X, page.Y, page.X + drawn.Width, page.Y + drawn.Height) / PageSize;
        var glyph = new Glyph(Pages.Count - 1, place, drawn.OffsetX, drawn.OffsetY, drawn.Width, drawn.Height);
        page.X += drawn.Width + 1;
        page.RowHeight = Math.Max(page.RowHeight, drawn.Height);
        return glyph;
    }

    static Page NewPage()
    {
        Pages.Add(new Page());
        return Pages[^1];
    }
}
