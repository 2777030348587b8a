/*
 * Runs this same program once for each wanted line of places.txt, in a process of its own, and
 * turns the PNG file it leaves into a smaller WebP file beside the list. The first failure ends
 * the run with its exit code, while pictures finished before it stay. The paths are relative, so
 * it must be started in the folder that contains content.
 */
using System.Diagnostics;
using SkiaSharp;

namespace Vandor.Look;

/// <summary>Takes pictures of dungeons for loading screens. They are stored with the content, because the content builder has no
/// window.</summary>
static class PlacePictures
{
    const string Folder = "content/pictures";
    const int Width = 1376,
        Height = 576,
        Quality = 88;

    public static int Take(string[] names)
    {
        foreach (var line in File.ReadLines(Path.Combine(Folder, "places.txt")))
        {
            // Skips empty lines, comments and lines of spaces. Otherwise the first word names the
            // picture, and the rest are passed on as arguments.
            if (
                line.Length == 0
                || line[0] == '#'
                || line.Split(' ', StringSplitOptions.RemoveEmptyEntries) is not [var name, .. var words]
            )
                continue;
            if (names.Length > 0 && !names.Contains(name))
                continue;
            var drawn = Path.GetFullPath($"out/look/{name}.png");
            Directory.CreateDirectory(Path.GetDirectoryName(drawn)!);
            // Render in a higher resolution than needed and scale down, for smooth edges.
            using (
                var look = Process.Start(
                    Environment.ProcessPath!,
                    [typeof(PlacePictures).Assembly.Location, drawn, "size=1892x792", .. words]
                )
            )
            {
                // The picture can be decoded only after the other process has written it.
                look.WaitForExit();
                if (look.ExitCode != 0)
                    return look.ExitCode;
            }
            using var large = SKBitmap.Decode(drawn);
            if (large is null)
                return 1;
            // The rendered 1892x792 is 1.375 times this size in both directions, so scaling
            // doesn't distort. Change both sizes together.
            using var picture = large.Resize(
                new SKImageInfo(Width, Height),
                new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)
            );
            using var file = File.Create(Path.Combine(Folder, name + ".webp"));
            picture.Encode(file, SKEncodedImageFormat.Webp, Quality);
            Console.WriteLine(name);
        }
        return 0;
    }
}
