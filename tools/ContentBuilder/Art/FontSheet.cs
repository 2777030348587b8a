/*
 * Rasterises the characters from space to tilde out of one font file into a white sheet with
 * varying alpha, and writes the XML record that locates each of them. One loop does both jobs, so
 * the picture and the text use the same x, y and box. Both results go to the build's built-in
 * assets, the texture under the text's name with "_0" added.
 */
using System.Globalization;
using System.Text;
using SkiaSharp;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Texture with plain letters and a description of where each one lies: the font of the developers' overlays.</summary>
static class FontSheet
{
    const int Size = 32,
        Side = 512,
        Room = 2;
    const string Name = "UI/Font/CutSceneUIFont";

    public static void Make(Build build)
    {
        using var face = SKTypeface.FromFile(Path.Combine(build.Content, "fonts", "Pretendard-Bold.ttf"));
        using var font = new SKFont(face, Size) { Edging = SKFontEdging.Antialias };
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        using var sheet = new SKBitmap(Side, Side, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var canvas = new SKCanvas(sheet);
        // White with zero alpha, so that filtering at a letter's edge brings in no dark colour.
        canvas.Clear(new SKColor(255, 255, 255, 0));
        var (x, y, tallest) = (Room, Room, 0);
        var (top, line) = (-font.Metrics.Ascent, (int)MathF.Ceiling(font.Spacing));
        var text = new StringBuilder();
        text.Append(
            CultureInfo.InvariantCulture,
            $"<font><info face=\"Pretendard\" size=\"{Size}\" outline=\"0\"/><common lineHeight=\"{line}\" base=\"{(int)top}\" scaleW=\"{Side}\" scaleH=\"{Side}\" pages=\"1\" packed=\"0\"/><chars>\n"
        );
        for (var letter = ' '; letter <= '~'; letter++)
        {
            var advance = font.MeasureText(letter.ToString(), out var box);
            // The box is relative to the pen on the baseline, so up is negative for what rises
            // above it. Rounding outwards keeps soft edges: 1.4 to 17.2 gives left 1 and width 17.
            var (left, up) = ((int)MathF.Floor(box.Left), (int)MathF.Floor(box.Top));
            var (width, height) = ((int)MathF.Ceiling(box.Right) - left, (int)MathF.Ceiling(box.Bottom) - up);
            // A row ends when the letter and its gap don't fit: 490 + 22 + 2 is 514, above 512.
            // The next row starts below the tallest letter so far.
            if (x + width + Room > Side)
                (x, y, tallest) = (Room, y + tallest + Room, 0);
            // Taking off left and up puts the box's corner, not the pen, at x, y.
            canvas.DrawText(letter.ToString(), x - left, y - up, SKTextAlign.Left, font, paint);
            text.Append(
                CultureInfo.InvariantCulture,
                $"<char id=\"{(int)letter}\" x=\"{x}\" y=\"{y}\" width=\"{width}\" height=\"{height}\" xoffset=\"{left}\" yoffset=\"{top + up:0.##}\" xadvance=\"{advance:0.##}\" page=\"0\" chnl=\"15\"/>\n"
            );
            (x, tallest) = (x + width + Room, Math.Max(tallest, height));
        }
        build.BuiltIn.Add("text", Name, text.Append("</chars></font>").ToString());
        build.BuiltIn.Add("texture", Name + "_0", writer => AssetFiles.WriteTexture(writer, Side, Side, sheet.GetPixelSpan()));
    }
}
