/*
 * Writes an .ico file that holds one drawing at several sizes, each as a complete PNG. Write
 * renders all sizes through Draw first, because the directory at the head states each picture's
 * length and offset before any picture data. The pictures then follow in the order of their
 * entries.
 */
using SkiaSharp;

namespace Vandor.ContentBuilder;

/// <summary>The program file's icon, as desktops show it: the same golden stone on slate as the window's icon.</summary>
static class GameIcon
{
    static readonly int[] Sides = [16, 24, 32, 48, 64, 256];

    public static void Write(string path)
    {
        var pictures = Sides.Select(Draw).ToArray();
        using var file = new BinaryWriter(File.Create(path));
        file.Write((ushort)0);
        file.Write((ushort)1);
        file.Write((ushort)pictures.Length);
        // Offset of the first picture: 6 header bytes and 16 for each entry, so 102 with six
        // sizes. Each entry then moves it on by its picture's length.
        var place = 6 + 16 * pictures.Length;
        foreach (var (side, picture) in Sides.Zip(pictures))
        {
            // The icon format has one byte for the size: 256 overflows to 0, which means 256.
            file.Write((byte)side);
            file.Write((byte)side);
            file.Write((ushort)0);
            file.Write((ushort)1);
            file.Write((ushort)32);
            file.Write(picture.Length);
            file.Write(place);
            place += picture.Length;
        }
        foreach (var picture in pictures)
            file.Write(picture);
    }

    static byte[] Draw(int side)
    {
        using var picture = new SKBitmap(side, side, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        // The drawing is laid out on a 64-unit square; side 16 scales it by 0.25.
        canvas.Scale(side / 64f);
        var slate = new SKColor(30, 38, 50);
        using var paint = new SKPaint { Color = slate, IsAntialias = true };
        canvas.DrawRoundRect(0, 0, 64, 64, 10, 10, paint);
        // Order matters, since each diamond covers the middle of the one before: slate at 21
        // leaves gold only between 21 and 28.
        foreach (var (half, color) in ((int, SKColor)[])[(28, new(226, 184, 92)), (21, slate), (14, new(255, 233, 176))])
        {
            using var stone = SKPath.ParseSvgPathData($"M32 {32 - half}L{32 + half} 32L32 {32 + half}L{32 - half} 32Z");
            paint.Color = color;
            canvas.DrawPath(stone, paint);
        }
        using var packed = picture.Encode(SKEncodedImageFormat.Png, 100);
        return packed.ToArray();
    }
}
