/*
 * Paints a 24 by 24 arrow, a light fill first and a black rim over it, and registers its pixels as
 * the built-in texture UI/Pointer.
 */
using SkiaSharp;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The arrow that replaces the system's mouse pointer on developers' stages.</summary>
static class PointerPicture
{
    const int Side = 24;

    public static void Make(Build build)
    {
        using var picture = new SKBitmap(Side, Side, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(new SKColor(255, 255, 255, 0));
        using var arrow = SKPath.ParseSvgPathData("M2 2L2 19L7 15L10 22L13 21L10 14L16 14Z");
        using var inside = new SKPaint { Color = new SKColor(0xff, 0xe9, 0xb0), IsAntialias = true };
        using var rim = new SKPaint
        {
            Color = SKColors.Black,
            IsAntialias = true,
            IsStroke = true,
            StrokeWidth = 1.5f,
        };
        canvas.DrawPath(arrow, inside);
        canvas.DrawPath(arrow, rim);
        // The callback reads the bitmap's own pixels, and the bitmap is disposed when Make
        // returns, so Add must run the callback before it returns.
        build.BuiltIn.Add("texture", "UI/Pointer", writer => AssetFiles.WriteTexture(writer, Side, Side, picture.GetPixelSpan()));
    }
}
