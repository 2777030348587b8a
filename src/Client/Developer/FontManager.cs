/*
 * Reads bitmap fonts from an XML description and draws text with them, one textured rectangle per
 * letter. InitFont sets the screen scale and loads the default font, and further fonts are
 * registered by name through CreateFont. Draw measures the text with GetTextBoxSize, aligns the
 * whole block by that size and hands it to DrawTextSub. Measuring and drawing each walk through
 * the text in a loop of their own, so a change to line breaks or letter spacing must be made in
 * both.
 */
using System.Xml.Linq;

namespace Vandor.Client;

public enum HAlign
{
    Left,
    Center,
    Right,
}

public enum VAlign
{
    Top,
    Center,
    Bottom,
}

/// <summary>Glyph of a bitmap font.</summary>
public sealed class GryphInfo
{
    public readonly record struct SKerningPair(int second, int amount);

    /// <summary>
    /// In texture units, uv1 is the corner of the letter and uv2 its width and height, not the
    /// opposite corner.
    /// </summary>
    public Vector2 size,
        offset,
        uv1,
        uv2;
    public float xAdvance;
    public int page,
        chnl;
    /// <summary>
    /// Pairs in which this glyph comes first; second is the character code of the one after it.
    /// </summary>
    public List<SKerningPair> KerningPairList { get; } = [];
}

/// <summary>Bitmap font: its glyphs and their texture.</summary>
public sealed class FaceInfo
{
    public string fontName { get; private set; } = "";
    public float fontSize { get; private set; }
    public int outLine { get; private set; }
    public int lineHeight { get; private set; }
    public bool bStoke => outLine > 0;
    public Dictionary<int, GryphInfo> GraphDict { get; } = [];
    public Texture texture { get; private set; }

    /// <summary>
    /// Returns false only if there is no description. Malformed XML or a missing number throws.
    /// </summary>
    public bool CreateFace(string fontAsset, Texture texture)
    {
        if (fontAsset == null)
            return false;
        // An XML declaration must be the very first thing in the text, so white space before it
        // would make the parser fail.
        var font = XElement.Parse(fontAsset.Trim());
        var (info, common) = (font.Element("info"), font.Element("common"));
        (fontName, fontSize, outLine, lineHeight) = (
            (string)info.Attribute("face"),
            (float)info.Attribute("size"),
            (int)info.Attribute("outline"),
            (int)common.Attribute("lineHeight")
        );
        var (wide, high) = ((float)common.Attribute("scaleW"), (float)common.Attribute("scaleH"));
        foreach (var letter in font.Element("chars").Elements("char"))
        {
            float Of(string name) => (float)letter.Attribute(name);
            // The description counts y from the top, the texture from the bottom. In a texture 256
            // high, a letter at y 0 with height 32 gets uv1.Y = 1 - 32/256 = 0.875. A repeated id
            // throws.
            GraphDict.Add(
                (int)letter.Attribute("id"),
                new()
                {
                    size = new(Of("width"), Of("height")),
                    offset = new(Of("xoffset"), Of("yoffset")),
                    uv1 = new(Of("x") / wide, 1 - (Of("y") + Of("height")) / high),
                    uv2 = new(Of("width") / wide, Of("height") / high),
                    xAdvance = Of("xadvance"),
                    page = (int)Of("page"),
                    chnl = (int)Of("chnl"),
                }
            );
        }
        // Must follow the loop above, because pairs are attached to glyphs that are already there.
        // Pairs whose first letter has no glyph are dropped, and a font without kernings is fine.
        foreach (var pair in font.Element("kernings")?.Elements("kerning") ?? [])
            if (GraphDict.TryGetValue((int)pair.Attribute("first"), out var first))
                first.KerningPairList.Add(new((int)pair.Attribute("second"), (int)pair.Attribute("amount")));
        this.texture = texture;
        return true;
    }
}

public sealed class FontFaceManager
{
    public Dictionary<string, FaceInfo> faceList { get; } = [];

    public bool CreateFont(string fontName, string fontAsset, Texture texture)
    {
        var face = new FaceInfo();
        if (string.IsNullOrEmpty(fontName) || !face.CreateFace(fontAsset, texture))
            return false;
        // Throws if the name is already registered.
        faceList.Add(fontName, face);
        return true;
    }
}

/// <summary>Draws text directly on the screen, for developer tools without a user interface.</summary>
public sealed class FontManager : Component
{
    public const string NonmalFont = "Normal";
    const string File = "UI/Font/CutSceneUIFont";

    static readonly Vector2 TargetScreenSize = new(1280, 720);

    /// <summary>
    /// Stays null until the first CreateFont; until then drawing does nothing and measuring gives
    /// zero.
    /// </summary>
    FontFaceManager faceManager;
    HAlign _HAlign = HAlign.Center;
    VAlign _VAlign = VAlign.Center;

    public float DPI { get; private set; } = 96;
    public float Scale_W { get; private set; }
    public float Scale_H { get; private set; }

    protected override void OnCreated() => InitFont();

    public void InitFont()
    {
        DPI = 85;
        // A screen of 1920 x 1080 gives 1.5 for both.
        SetScale(Runtime.Platform.Width / TargetScreenSize.X, Runtime.Platform.Height / TargetScreenSize.Y);
        if (faceManager == null)
            CreateFont(NonmalFont, Resources.Load<string>(File), Resources.Load<Texture>(File + "_0"));
        Owner.Name = "GameUIFontManager";
    }

    public void SetScale(float XRes, float YRes) => (Scale_W, Scale_H) = (XRes, YRes);

    public void SetAlign(HAlign hAlign, VAlign vAlign) => (_HAlign, _VAlign) = (hAlign, vAlign);

    public void CreateFont(string fontName, string fontAsset, Texture texture) =>
        (faceManager ??= new()).CreateFont(fontName, fontAsset, texture);

    /// <summary>
    /// Converts the face's pixel size to points and compares it with the wanted size. At 85 DPI a
    /// face of 85 pixels has 72 points, so size 36 gives 0.5.
    /// </summary>
    float ScaleOf(FaceInfo face, int size) => size / (face.fontSize * 72 / DPI);

    /// <param name="rtPos">Left, top, width and height in pixels.</param>
    public void DrawText(string fontName, string text, Vector4 rtPos, Color fontColor, int fontSize) =>
        Draw(fontName, text, rtPos, fontColor, fontSize, isClipped: false);

    /// <summary>Like <see cref="DrawText"/>, but leaves out letters that begin outside the rectangle.</summary>
    public void DrawTextEx(string fontName, string text, Vector4 rtPos, Color fontColor, int fontSize) =>
        Draw(fontName, text, rtPos, fontColor, fontSize, isClipped: true);

    void Draw(string fontName, string text, Vector4 rtPos, Color fontColor, int fontSize, bool isClipped)
    {
        if (faceManager?.faceList.GetValueOrDefault(fontName) is not { } face)
            return;
        var scale = ScaleOf(face, fontSize);
        var outline = Scale_W * scale * face.outLine;
        (rtPos.X, rtPos.Y) = (rtPos.X + outline, rtPos.Y + outline);
        // Measured before aligning, since the free space depends on it. The block moves as a
        // whole, and its lines all start at the same left edge.
        var size = GetTextBoxSize(fontName, rtPos.Z, text, fontSize);
        rtPos.X += _HAlign switch
        {
            HAlign.Right => rtPos.Z - size.X,
            HAlign.Center => (rtPos.Z - size.X) / 2,
            _ => 0,
        };
        // Text taller than the rectangle stays at its top instead of rising above it.
        if (_VAlign == VAlign.Center && size.Y <= rtPos.W)
            rtPos.Y += (rtPos.W - size.Y) / 2;
        (var before, ImmediatePass.Color) = (ImmediatePass.Color, fontColor);
        DrawTextSub(face, text, rtPos, scale, outline, isClipped);
        // The colour is shared by everything that the pass draws, so the earlier one is put back.
        ImmediatePass.Color = before;
    }

    void DrawTextSub(FaceInfo face, string text, Vector4 rect, float scale, float outline, bool isClipped)
    {
        var (x, y) = (rect.X, rect.Y);
        void NextLine() => (x, y) = (rect.X, y + LineOf(face, scale));
        for (var i = 0; i < text.Length; i++)
        {
            if (IsBreak(text, ref i))
            {
                NextLine();
                continue;
            }
            // Spaces at the start of a line are skipped, so wrapped lines begin flush. Characters
            // without a glyph take no room.
            if (text[i] == ' ' && x == rect.X || !face.GraphDict.TryGetValue(text[i], out var letter))
                continue;
            var pixels = scale * new Vector2(Scale_W, Scale_H);
            var (offset, size) = (letter.offset * pixels, letter.size * pixels);
            // Wraps by the right edge of the letter's picture. This has to come before left and
            // top are worked out, because NextLine changes x and y.
            if (x + offset.X + size.X > rect.X + rect.Z)
                NextLine();
            var (left, top) = (x + offset.X, y + offset.Y);
            // Only the top left corner is tested, so a letter that begins inside may reach over
            // the edge.
            if (!isClipped || left >= rect.X && left < rect.X + rect.Z && top >= rect.Y && top < rect.Y + rect.W)
                ImmediatePass.DrawTexture(
                    new(left, top, size.X, size.Y),
                    face.texture,
                    new(letter.uv1.X, letter.uv1.Y, letter.uv2.X, letter.uv2.Y)
                );
            x += outline + AdvanceOf(face, text, i, letter, scale);
        }
    }

    float LineOf(FaceInfo face, float scale) => Scale_H * (face.lineHeight + face.outLine) * scale;

    /// <summary>
    /// Kerning depends on the next character, so the last one has none. With xAdvance 20, kerning
    /// -2, scale 0.5 and Scale_W 1.5, the result is 18 * 0.75 = 13.5. Callers add the outline.
    /// </summary>
    float AdvanceOf(FaceInfo face, string text, int i, GryphInfo letter, float scale) =>
        (letter.xAdvance + (i + 1 < text.Length ? AdjustKerning(face, text[i], text[i + 1]) : 0)) * scale * Scale_W;

    // "\r\n" counts as a single line break.
    static bool IsBreak(string text, ref int i)
    {
        if (text[i] is not ('\r' or '\n'))
            return false;
        // Leaves i on the last character of the break, and the caller's loop then steps past it.
        if (text[i] == '\r' && i + 1 < text.Length && text[i + 1] == '\n')
            i++;
        return true;
    }

    /// <summary>Size of a text that is wrapped at the given width.</summary>
    public Vector2 GetTextBoxSize(string fontName, float clipWidth, string text, int fontSize)
    {
        if (faceManager?.faceList.GetValueOrDefault(fontName) is not { } face)
            return default;
        var scale = ScaleOf(face, fontSize);
        var outline = Scale_W * scale * face.outLine;
        // Starts with one line, so an empty text has the height of a line and no width.
        var (width, widest, height) = (0f, 0f, LineOf(face, scale));
        void NextLine() => (widest, width, height) = (Math.Max(widest, width), 0, height + LineOf(face, scale));
        for (var i = 0; i < text.Length; i++)
        {
            if (IsBreak(text, ref i))
            {
                NextLine();
                continue;
            }
            if (!face.GraphDict.TryGetValue(text[i], out var letter))
                continue;
            var advance = outline + AdvanceOf(face, text, i, letter, scale);
            // With a width of 100 and advances of 30, three letters fill 90. The fourth would
            // reach 120 and starts a new line, so the result is 90 wide and two lines high.
            if (width + advance >= clipWidth)
                NextLine();
            width += advance;
        }
        // The last line never went through NextLine, so its width is compared here.
        return new(Math.Max(widest, width), height);
    }

    public float GetPointSize(float pxSize) => pxSize * 72 / DPI;

    /// <summary>
    /// The amount is in the font's own units, which AdvanceOf scales. Pairs that the font doesn't
    /// list give 0.
    /// </summary>
    public static int AdjustKerning(FaceInfo faceInfo, int first, int second)
    {
        if (faceInfo.GraphDict.TryGetValue(first, out var letter))
            foreach (var pair in letter.KerningPairList)
                if (pair.second == second)
                    return pair.amount;
        return 0;
    }
}
