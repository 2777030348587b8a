/*
 * Builds the artwork of the user interface and writes it to the bundles. Make runs the steps: it
 * loads the drawings, collects named sprites from code, tables and place pictures in a dictionary
 * of atlases, packs each list with Pack, and then saves the larger pictures that stand alone.
 * Sprites are painted through Paint, where one unit is Scale pixels; landscapes are painted
 * directly in pixels. The small paint makers, C and Mix serve the emblems and frames as well. The
 * lists must be complete before the packing loop, since an atlas is written once.
 */
using SkiaSharp;
using Vandor.Engine;
using Vandor.Engine.UI;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Draws the sprites of the user interface (frames, icons, pictures) and packs them into atlases.</summary>
public static partial class Interface
{
    /// <summary>
    /// Pixels per unit. Paint uses it for the bitmap and the canvas, the sprites' borders are
    /// multiplied by it, and Pack writes it into the atlas entries, so these must keep using the
    /// same value.
    /// </summary>
    const float Scale = 2;

    /// <summary>
    /// The border is in pixels of the picture, not in units, hence the "* Scale" where one is set;
    /// 0 means no border.
    /// </summary>
    internal sealed record Drawn(string Name, SKBitmap Picture, int Border);

    public static void Make(Build build)
    {
        var atlases = new Dictionary<string, List<Drawn>>
        {
            ["MainUI_Atlas2"] = [.. Shapes()],
            ["ItemEquipMisc_Atlas"] = [],
            ["PVPUI_Atlas"] = [],
            ["ItemSkill_Class"] = [],
        };
        // The first space splits a name from its path data. Two drawings of one name make
        // ToDictionary throw, and that stops Make.
        var drawings = build
            .Files("sprites", "drawings.txt")
            .SelectMany(File.ReadLines)
            .Where(line => line.Length > 0 && line[0] != '#')
            .ToDictionary(line => line[..line.IndexOf(' ')], line => SKPath.ParseSvgPathData(line[(line.IndexOf(' ') + 1)..]));
        atlases["GuildEmblem_Atlas"] = [.. Emblems(drawings)];
        atlases["GuildUI_Atlas"] = [];
        atlases["GuildWarIcon_Atlas"] = [.. Buildings(drawings)];
        ReadSprites(build, "frames.txt", atlases, static (words, _) => ("MainUI_Atlas2", Frame(words)));
        ReadSprites(
            build,
            "icons.txt",
            atlases,
            (words, tier) =>
            {
                LineForm.Check(words, "ATLAS NAME DRAWING STYLE COLOUR");
                // A sixth word is the dark colour; ElementAtOrDefault lets it be missing. The
                // number of a repeated row is the tier, so one row "for t=1..5" can give an icon
                // in five tiers.
                return drawings.TryGetValue(words[2], out var drawing)
                    ? (words[0], new(words[1], Icon(drawing, words[3], words[4], words.ElementAtOrDefault(5) ?? "", tier), 0))
                    : throw new FormatException($"there is no drawing '{words[2]}' in drawings.txt");
            }
        );
        foreach (var file in build.Files("pictures", "*.webp"))
            atlases["MainUI_Atlas2"].Add(ShowPlace(build, file));
        // Message boxes have an atlas of their own, because they can open before the other bundles are there.
        atlases["MsgBoxUI_Atlas"] = [.. atlases["MainUI_Atlas2"].Where(sprite => sprite.Name is "square" or "panel" or "ornament")];
        // The packed bytes go out twice, into the bundle ingameui and, under "Atlas/", into the
        // built-in set. The list for message boxes shares its sprites with the main atlas and has
        // to wait for the tables, as "panel" is not one of Shapes.
        foreach (var (name, sprites) in atlases)
        {
            foreach (var sprite in sprites)
                build.Sprites.Add((name, sprite.Name));
            var file = Pack(build, name, sprites);
            build.Bundle("ingameui").Add("atlas", name, file);
            build.BuiltIn.Add("atlas", "Atlas/" + name, file);
        }
        Save(build.BuiltIn, "Pictures/login", Landscape(1, dusk: true));
        Save(
            build.Bundle("ingame_drama"),
            "old_asleep",
            Landscape(3, dusk: true, (canvas, color) => OldOne(canvas, color, 760, 520, 300, false))
        );
        Save(
            build.Bundle("ingame_drama"),
            "old_awake",
            Landscape(2, dusk: false, (canvas, color) => OldOne(canvas, color, 820, 540, 380, true))
        );
        Save(build.Bundle("ui_loading_bg"), "loading_1", Landscape(2, dusk: false));
        Save(build.Bundle("ui_loading_bg"), "loading_2", Landscape(3, dusk: true));
        Save(build.Bundle("event_banner"), "banner_harvest", Landscape(6, dusk: true));
        // Sample pictures of the graphics quality levels. They are built in, because the title screen shows them before any download.
        foreach (var (name, width) in ((string, int)[])[("low", 96), ("middle", 192), ("high", 320), ("highup", 560)])
        {
            using var fine = Thumbnail();
            // The height keeps the ratio 560 to 260 in whole pixels: width 96 gives 44, width 320
            // gives 148. Smaller widths hold less detail, which is what sets the four samples
            // apart.
            var rough = new SKBitmap(new SKImageInfo(width, width * 260 / 560, SKColorType.Rgba8888, SKAlphaType.Premul));
            fine.ScalePixels(rough, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            Save(build.BuiltIn, "Etc/Texture/tx_graphic_" + name, rough);
        }
        // This loading picture contains text, so each language has its own.
        foreach (var (form, words) in ((string, string)[])[("en", "The wilds remember"), ("ko", "숲은 기억하고 있다")])
            Save(build.Bundle("ui_loading_words." + form), "loading_words", Written(build, Landscape(4, dusk: true), words));
    }

    /// <summary>Makes three pictures of a place: for the loading screen, for windows, and a small one for lists.</summary>
    static Drawn ShowPlace(Build build, string file)
    {
        // In units, so the bitmap is 88 pixels wide. Inside this method the name hides the method
        // Icon.
        const int Icon = 44,
            Corner = 7;
        var name = Path.GetFileNameWithoutExtension(file);
        using var read = SKBitmap.Decode(file);
        // Save writes the raw bytes without their colour type, so the decoded picture is first
        // brought to RGBA.
        using var whole = read.Copy(SKColorType.Rgba8888);
        Save(build.Bundle("ui_places"), "thumb_" + name, whole);
        using var image = SKImage.FromBitmap(whole);
        // Cuts out the middle at full height with the ratio wide to high. From an image of 1000 by
        // 400, Middle(2, 1) takes x 100 to 900 and Middle(1, 1) takes 300 to 700. The cut lies
        // inside the image if that is, in proportion, at least as wide as the ratio asks.
        SKRect Middle(float wide, float high) =>
            SKRect.Create(image.Width / 2f - image.Height * wide / high / 2, 0, image.Height * wide / high, image.Height);
        var fine = new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear);
        using var window = Paint(256, 128, canvas => canvas.DrawImage(image, Middle(2, 1), new SKRect(0, 0, 256, 128), fine));
        Save(build.Bundle("ingameui"), "thumb_" + name, window);
        return new(
            "place_" + name,
            Paint(
                Icon,
                Icon,
                canvas =>
                {
                    using var frame = new SKRoundRect(SKRect.Create(1, 1, Icon - 2, Icon - 2), Corner);
                    canvas.Save();
                    canvas.ClipRoundRect(frame, antialias: true);
                    canvas.DrawImage(image, Middle(1, 1), SKRect.Create(Icon, Icon), fine);
                    // Drops the clip before the edge is drawn; with it the outer half of the line
                    // would be cut away.
                    canvas.Restore();
                    using var edge = Line(C("c9a667"), 1.4f);
                    canvas.DrawRoundRect(frame, edge);
                }
            ),
            0
        );
    }

    static SKBitmap Thumbnail()
    {
        using var land = Landscape(2, dusk: true);
        var picture = new SKBitmap(new SKImageInfo(512, 256, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(C("ffe0b0"), SKBlendMode.Modulate) };
        using var image = SKImage.FromBitmap(land);
        // The source is 1440 by 720, the middle of a landscape 1720 wide with 140 cut from each
        // side. It has the 2 to 1 ratio of the target, so nothing is stretched.
        canvas.DrawImage(
            image,
            new SKRect(140, 0, 1580, 720),
            new SKRect(0, 0, 512, 256),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear),
            paint
        );
        return picture;
    }

    static SKBitmap Written(Build build, SKBitmap picture, string words)
    {
        using var canvas = new SKCanvas(picture);
        using var face = SKTypeface.FromFile(Path.Combine(build.Content, "fonts", "Pretendard-Bold.ttf"));
        using var font = new SKFont(face, 58);
        // The order matters: first a see-through dark copy 3 pixels right and down, then the light
        // words over it.
        foreach (var (offset, color) in ((float, SKColor)[])[(3, C("1c1428", 160)), (0, C("ffeec4"))])
            using (var paint = Fill(color))
                canvas.DrawText(words, picture.Width / 2f + offset, 250 + offset, SKTextAlign.Center, font, paint);
        return picture;
    }

    /// <summary>
    /// Places the sprites in rows, from the tallest to the lowest, then paints the sheet and
    /// returns the atlas as bytes. An empty list gives a sheet 4 pixels high.
    /// </summary>
    static byte[] Pack(Build build, string name, List<Drawn> sprites)
    {
        const int width = 2048;
        // x and y are the next free corner, and row is the height of the current row. Two pixels
        // stay free between sprites, so that filtering at an edge does not pick up a neighbour.
        var (x, y, row) = (2, 2, 0);
        var placed = new List<(Drawn Sprite, int X, int Y)>();
        // Sorting by height keeps the sprites of a row alike and wastes little space. The name
        // breaks ties in ordinal order, so the layout does not depend on the order of the tables
        // or on the culture.
        foreach (
            var sprite in sprites.OrderByDescending(sprite => sprite.Picture.Height).ThenBy(sprite => sprite.Name, StringComparer.Ordinal)
        )
        {
            // Begins a new row when the sprite and its gap would pass 2048. After a sprite 96
            // wide, x goes from 2 to 100. A sprite can be at most 2044 pixels wide, which even a
            // frame of 512 units, 1024 pixels, keeps to.
            if (x + sprite.Picture.Width + 2 > width)
                (x, y, row) = (2, y + row + 2, 0);
            placed.Add((sprite, x, y));
            x += sprite.Picture.Width + 2;
            row = Math.Max(row, sprite.Picture.Height);
        }
        var height = y + row + 2;
        if (height > 4096)
            build.Problem(
                Path.Combine(build.Content, "sprites", "icons.txt"),
                0,
                $"the atlas {name} is higher than 4096 pixels: move some sprites to another one"
            );
        using var sheet = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(sheet))
        {
            canvas.Clear(SKColors.Transparent);
            // White around the plain square: filtered with the transparent gap, two squares side by side would show a seam.
            using (var white = Fill(SKColors.White))
                foreach (var (sprite, left, top) in placed.Where(static entry => entry.Sprite.Name == "square"))
                    canvas.DrawRect(left - 1, top - 1, sprite.Picture.Width + 2, sprite.Picture.Height + 2, white);
            foreach (var (sprite, left, top) in placed)
                using (var image = SKImage.FromBitmap(sprite.Picture))
                    canvas.DrawImage(image, left, top, SKSamplingOptions.Default);
        }
        var pixels = new byte[width * height * 4];
        unsafe
        {
            // The sheet holds colours multiplied by alpha; ReadPixels divides it out again, so the
            // atlas gets straight RGBA. The array must stay pinned while native code writes into
            // it, and its rows have no padding.
            fixed (byte* start = pixels)
                sheet
                    .PeekPixels()
                    .ReadPixels(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (IntPtr)start, width * 4);
        }
        var entries = placed
            .Select(entry => new AtlasSprite(
                entry.Sprite.Name,
                entry.X,
                entry.Y,
                entry.Sprite.Picture.Width,
                entry.Sprite.Picture.Height,
                entry.Sprite.Border,
                entry.Sprite.Border,
                entry.Sprite.Border,
                entry.Sprite.Border,
                Scale
            ))
            .ToArray();
        using var memory = new MemoryStream();
        // Disposing the writer flushes it before ToArray reads the bytes. It closes the stream
        // too, but ToArray works on a closed MemoryStream.
        using (var writer = new BinaryWriter(memory))
            AssetFiles.WriteAtlas(writer, entries, width, height, pixels);
        return memory.ToArray();
    }

    /// <summary>
    /// Hands over the pixel bytes as they are, so the bitmap must be RGBA; alpha is not converted
    /// here, unlike in Pack.
    /// </summary>
    static void Save(BundleWriter bundle, string name, SKBitmap picture) =>
        bundle.Add("texture", name, writer => AssetFiles.WriteTexture(writer, picture.Width, picture.Height, picture.GetPixelSpan()));

    /// <summary>
    /// Uses the first six digits and takes alpha apart from them. A shorter text, or one that is
    /// not hexadecimal, throws a kind of ArgumentException, which ReadSprites reports for colours
    /// from icons.txt.
    /// </summary>
    static SKColor C(string hex, byte alpha = 255) => SKColor.Parse("#" + hex[..6]).WithAlpha(alpha);

    /// <summary>
    /// Width and height are in units; 48 gives 96 pixels. The callback runs before this method
    /// returns, on a canvas already scaled, so it draws in units too. The bitmap belongs to the
    /// caller.
    /// </summary>
    static SKBitmap Paint(int width, int height, Action<SKCanvas> paint)
    {
        var picture = new SKBitmap(new SKImageInfo((int)(width * Scale), (int)(height * Scale), SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(Scale);
        paint(canvas);
        return picture;
    }

    static SKPaint Fill(SKColor color) => new() { Color = color, IsAntialias = true };

    /// <summary>
    /// The blur is measured in the canvas's current units, so it shrinks with the scale: Icon
    /// passes 10 in drawing units, Box 2 in sprite units.
    /// </summary>
    static SKPaint Shadow(byte alpha, float blur) =>
        new()
        {
            Color = new SKColor(0, 0, 0, alpha),
            IsAntialias = true,
            MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur),
        };

    static SKPaint Line(SKColor color, float width) =>
        new()
        {
            Color = color,
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = width,
        };

    /// <summary>
    /// The gradient runs from 0 to height in canvas coordinates, not from the top of the shape,
    /// with the colours evenly spread. A shape that starts lower begins partway through it.
    /// </summary>
    static SKPaint Down(float height, params SKColor[] colors) =>
        new() { IsAntialias = true, Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, height), colors, SKShaderTileMode.Clamp) };

    // ---- Sprites whose shape no kind in frames.txt has

    static IEnumerable<Drawn> Shapes()
    {
        // Holds the full strength over the first 55%, about 74 of 134 units, and fades to nothing
        // at the right.
        foreach (var (name, ground, strong) in new[] { ("hud_fade", C("10141a"), (byte)195), ("hud_fade_over", C("3a3020"), (byte)235) })
            yield return new(
                name,
                Paint(
                    134,
                    8,
                    canvas =>
                        canvas.DrawRect(
                            0,
                            0,
                            134,
                            8,
                            new SKPaint
                            {
                                Shader = SKShader.CreateLinearGradient(
                                    new(0, 0),
                                    new(134, 0),
                                    [ground.WithAlpha(strong), ground.WithAlpha(strong), ground.WithAlpha(0)],
                                    [0, 0.55f, 1],
                                    SKShaderTileMode.Clamp
                                ),
                            }
                        )
                ),
                0
            );
        yield return new(
            "map_step",
            Paint(
                7,
                7,
                canvas =>
                {
                    canvas.DrawCircle(3.5f, 3.5f, 2.6f, Fill(C("10141a", 200)));
                    canvas.DrawCircle(3.5f, 3.5f, 1.9f, Fill(C("fff0b8")));
                }
            ),
            0
        );
        foreach (var (name, up) in new[] { ("17_btn_list_up", true), ("17_btn_list_down", false) })
            yield return new(
                name,
                Paint(
                    22,
                    22,
                    canvas =>
                    {
                        // Mirrors what is drawn next about y = 11, the middle: the tip at 15 goes
                        // to 7, so one path serves both arrows.
                        if (up)
                            canvas.Scale(1, -1, 11, 11);
                        using var path = new SKPathBuilder();
                        path.MoveTo(4, 8);
                        path.LineTo(11, 15);
                        path.LineTo(18, 8);
                        canvas.DrawPath(
                            path.Detach(),
                            new SKPaint
                            {
                                IsAntialias = true,
                                Color = C("f2ecdd"),
                                Style = SKPaintStyle.Stroke,
                                StrokeWidth = 3,
                                StrokeCap = SKStrokeCap.Round,
                                StrokeJoin = SKStrokeJoin.Round,
                            }
                        );
                    }
                ),
                0
            );
        yield return new(
            "spr_aim",
            Paint(
                14,
                40,
                canvas =>
                {
                    using var path = new SKPathBuilder();
                    path.MoveTo(12, 3);
                    path.LineTo(3, 8);
                    path.LineTo(3, 32);
                    path.LineTo(12, 37);
                    canvas.DrawPath(
                        path.Detach(),
                        new SKPaint
                        {
                            IsAntialias = true,
                            Color = C("ff6a52"),
                            Style = SKPaintStyle.Stroke,
                            StrokeWidth = 2.6f,
                            StrokeCap = SKStrokeCap.Round,
                            StrokeJoin = SKStrokeJoin.Round,
                        }
                    );
                }
            ),
            0
        );
        // Pack looks for the name "square" to add the white rim, and Make copies it for message
        // boxes, so renaming it needs changes there. The border takes 4 of 12 pixels on each side.
        yield return new("square", Paint(6, 6, canvas => canvas.Clear(SKColors.White)), (int)(2 * Scale));
        yield return new("disc", Paint(64, 64, canvas => canvas.DrawCircle(32, 32, 31, Fill(SKColors.White))), 0);
        yield return new(
            "glow",
            Paint(
                64,
                64,
                canvas =>
                    canvas.DrawCircle(
                        32,
                        32,
                        32,
                        new SKPaint
                        {
                            IsAntialias = true,
                            Shader = SKShader.CreateRadialGradient(
                                new(32, 32),
                                32,
                                [SKColors.White, new SKColor(255, 255, 255, 90), new SKColor(255, 255, 255, 0)],
                                [0, 0.35f, 1],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    )
            ),
            0
        );
        yield return new(
            "fade_up",
            Paint(8, 64, canvas => canvas.DrawRect(0, 0, 8, 64, Down(64, new SKColor(0, 0, 0, 0), new SKColor(0, 0, 0, 210)))),
            0
        );
        yield return new(
            "fade_mid",
            Paint(
                128,
                8,
                canvas =>
                    canvas.DrawRect(
                        0,
                        0,
                        128,
                        8,
                        new SKPaint
                        {
                            Shader = SKShader.CreateLinearGradient(
                                new(0, 0),
                                new(128, 0),
                                [new SKColor(255, 255, 255, 0), SKColors.White, SKColors.White, new SKColor(255, 255, 255, 0)],
                                [0, 0.35f, 0.65f, 1],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    )
            ),
            0
        );
        yield return new(
            "glow_edge",
            Paint(
                128,
                72,
                canvas =>
                {
                    // Squeezes a square of 128 into a height of 72, which turns the round gradient
                    // into an ellipse. The radius of 92 just passes the corners, 90.5 from the
                    // centre, so they are about 96% white, while the middle of each side, 64 away,
                    // has about 32%.
                    canvas.Scale(1, 72f / 128);
                    canvas.DrawRect(
                        0,
                        0,
                        128,
                        128,
                        new SKPaint
                        {
                            Shader = SKShader.CreateRadialGradient(
                                new(64, 64),
                                92,
                                [new SKColor(255, 255, 255, 0), new SKColor(255, 255, 255, 0), SKColors.White],
                                [0, 0.55f, 1],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    );
                }
            ),
            0
        );
        yield return new(
            "fade_side",
            Paint(
                64,
                8,
                canvas =>
                    canvas.DrawRect(
                        0,
                        0,
                        64,
                        8,
                        new SKPaint
                        {
                            Shader = SKShader.CreateLinearGradient(
                                new(0, 0),
                                new(64, 0),
                                [new SKColor(255, 255, 255, 255), new SKColor(255, 255, 255, 0)],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    )
            ),
            0
        );
        yield return new(
            "line",
            Paint(
                128,
                3,
                canvas =>
                    canvas.DrawRect(
                        0,
                        1,
                        128,
                        1.2f,
                        new SKPaint
                        {
                            Shader = SKShader.CreateLinearGradient(
                                new(0, 0),
                                new(128, 0),
                                [C("c9a667", 0), C("c9a667"), C("c9a667", 0)],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    )
            ),
            0
        );
        yield return new(
            "triangle",
            Paint(
                20,
                14,
                canvas =>
                {
                    using var path = new SKPathBuilder();
                    path.MoveTo(1, 1);
                    path.LineTo(19, 1);
                    path.LineTo(10, 13);
                    path.Close();
                    canvas.DrawPath(path.Detach(), Fill(C("f2ecdd")));
                }
            ),
            0
        );
        yield return new(
            "balloon",
            Paint(
                220,
                84,
                canvas =>
                {
                    const string outline =
                        "M20 2H200A18 18 0 0 1 218 20V48A18 18 0 0 1 200 66H54Q36 80 8 82Q24 74 26 66H20A18 18 0 0 1 2 48V20A18 18 0 0 1 20 2Z";
                    using var path = SKPath.ParseSvgPathData(outline);
                    canvas.DrawPath(path, Fill(C("f6f0e2")));
                    canvas.DrawPath(path, Line(C("8a6a2a"), 2));
                }
            ),
            0
        );
        yield return new(
            "ornament",
            Paint(
                220,
                26,
                canvas =>
                {
                    canvas.DrawRect(
                        0,
                        12.4f,
                        220,
                        1.2f,
                        new SKPaint
                        {
                            Shader = SKShader.CreateLinearGradient(
                                new(0, 0),
                                new(220, 0),
                                [C("c9a667", 0), C("e9c98c"), C("e9c98c"), C("c9a667", 0)],
                                [0, 0.35f, 0.65f, 1],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    );
                    // The diamond goes over the line, and its dark fill hides the middle of it.
                    // Turned by 45 degrees its half width is about 8.5 units, or 9.5 with the
                    // outline, so it fits into the height of 26.
                    canvas.Save();
                    canvas.Translate(110, 13);
                    canvas.RotateDegrees(45);
                    canvas.DrawRect(-6, -6, 12, 12, Fill(C("1b2129")));
                    canvas.DrawRect(-6, -6, 12, 12, Line(C("e9c98c"), 1.4f));
                    canvas.DrawRect(-2.5f, -2.5f, 5, 5, Fill(C("e9c98c")));
                    canvas.Restore();
                }
            ),
            0
        );
    }

    /// <summary>
    /// Changes the paint it gets and returns the same one, so pass a fresh paint, as the calls do
    /// with Down.
    /// </summary>
    static SKPaint Stroke(SKPaint paint, float width)
    {
        (paint.Style, paint.StrokeWidth) = (SKPaintStyle.Stroke, width);
        return paint;
    }

    /// <summary>
    /// t = 0 gives a and t = 1 gives b; outside that range a channel could leave the byte.
    /// Fractions are cut off: 122 mixed 45% towards black is 67.1 and becomes 67. Alpha is mixed
    /// too.
    /// </summary>
    static SKColor Mix(SKColor a, SKColor b, float t) =>
        new(
            (byte)(a.Red + (b.Red - a.Red) * t),
            (byte)(a.Green + (b.Green - a.Green) * t),
            (byte)(a.Blue + (b.Blue - a.Blue) * t),
            (byte)(a.Alpha + (b.Alpha - a.Alpha) * t)
        );

    // ---- Icons

    static readonly (string Light, string Dark)[] Tiers =
    [
        ("", ""),
        ("d8d4cc", "7a7a78"),
        ("c8f0c0", "3f8a4a"),
        ("b8dcff", "2f6ac0"),
        ("e0c0ff", "7a3fc0"),
        ("ffe0a0", "d07a1a"),
        ("ffc8b8", "c03a3a"),
    ];

    /// <summary>
    /// Draws a 512-unit drawing in one of the styles: "tile" puts it on a rounded ground, "item"
    /// gives it an outline and a slanted gradient, "plain" is smaller and has neither.
    /// </summary>
    static SKBitmap Icon(SKPath drawing, string style, string light, string dark, int tier) =>
        Paint(
            style == "plain" ? 40 : 48,
            style == "plain" ? 40 : 48,
            canvas =>
            {
                // "tier" replaces both colours, so a sixth word has no effect then. Rows without
                // "for" have tier 1; a number above 6 throws an index error that ReadSprites
                // reports.
                if (light == "tier")
                    (light, dark) = Tiers[tier];
                var size = style == "plain" ? 40f : 48f;
                if (style == "tile")
                {
                    var ground = C(dark);
                    canvas.DrawRoundRect(
                        1,
                        1,
                        size - 2,
                        size - 2,
                        8,
                        8,
                        new SKPaint
                        {
                            IsAntialias = true,
                            Shader = SKShader.CreateRadialGradient(
                                new(size * 0.4f, size * 0.3f),
                                size * 0.85f,
                                [Mix(ground, SKColors.White, 0.28f), ground, Mix(ground, SKColors.Black, 0.5f)],
                                [0, 0.45f, 1],
                                SKShaderTileMode.Clamp
                            ),
                        }
                    );
                    canvas.DrawRoundRect(1.8f, 1.8f, size - 3.6f, size - 3.6f, 7.4f, 7.4f, Line(new SKColor(0, 0, 0, 150), 1.4f));
                }
                // The margins leave 34 units for the drawing in a tile and in a plain icon, and 38
                // otherwise.
                var margin =
                    style == "tile" ? 7f
                    : style == "plain" ? 3f
                    : 5f;
                canvas.Translate(margin, margin);
                canvas.Scale((size - margin * 2) / 512);
                using (var shade = Shadow(style == "plain" ? (byte)150 : (byte)190, 10))
                {
                    // Moves the shade 10 drawing units down, less than 1 unit of the icon, and
                    // then moves back so that the drawing itself stays centred.
                    canvas.Translate(0, 10);
                    canvas.DrawPath(drawing, shade);
                    canvas.Translate(0, -10);
                }
                if (style == "item")
                    canvas.DrawPath(
                        drawing,
                        new SKPaint
                        {
                            IsAntialias = true,
                            Color = new SKColor(10, 12, 16, 220),
                            Style = SKPaintStyle.Stroke,
                            StrokeWidth = 26,
                            StrokeJoin = SKStrokeJoin.Round,
                        }
                    );
                using var paint =
                    style == "item"
                        ? new SKPaint
                        {
                            IsAntialias = true,
                            Shader = SKShader.CreateLinearGradient(
                                new(100, 0),
                                new(400, 512),
                                [Mix(C(light), SKColors.White, 0.3f), C(light), C(dark)],
                                [0, 0.35f, 1],
                                SKShaderTileMode.Clamp
                            ),
                        }
                        : Down(512, Mix(C(light), SKColors.White, 0.25f), C(light));
                canvas.DrawPath(drawing, paint);
            }
        );

    // ---- Pictures: rows of hills, with a town on the nearest

    /// <summary>One of the story's giants between the hills: asleep under his trees, or walking with them on his back.</summary>
    static void OldOne(SKCanvas canvas, SKColor color, float x, float ground, float size, bool walks)
    {
        using var stone = Fill(color);
        using var limb = Line(color, size * 0.13f);
        limb.StrokeCap = SKStrokeCap.Round;
        // Centre height and half axes of the body: walking, it is carried 0.62 of the size above
        // the ground; asleep, it lies low and about twice as wide.
        var (back, wide, high) = walks
            ? (ground - size * 0.62f, size * 0.36f, size * 0.3f)
            : (ground - size * 0.1f, size * 0.78f, size * 0.3f);
        for (var i = -4; i <= 4; i++)
        {
            // i / 5.2 stays within 0.77, so the trees keep off the ends of the oval and the root
            // below is real. The remainder varies their height without chance; in C# it keeps the
            // sign of the dividend, so it runs from -4 to 4: i = -1 gives 0.044 of the size, i = 3
            // gives 0.156.
            var (along, tall) = (i / 5.2f, size * (0.1f + (i * 37 + 8) % 5 * 0.014f));
            var foot = back - high * MathF.Sqrt(1 - along * along) + size * 0.02f;
            using var tree = new SKPathBuilder();
            tree.MoveTo(x + along * wide - tall * 0.3f, foot);
            tree.LineTo(x + along * wide, foot - tall);
            tree.LineTo(x + along * wide + tall * 0.3f, foot);
            canvas.DrawPath(tree.Detach(), stone);
        }
        canvas.DrawOval(x, back, wide, high, stone);
        if (!walks)
        {
            canvas.DrawOval(x - size * 0.86f, ground - size * 0.08f, size * 0.17f, size * 0.14f, stone);
            return;
        }
        // Limbs as shares of the size, measured from x and the ground: start, joint and end. Two
        // of them end 0.1 below the ground, where the hills that Landscape paints next can cover
        // them.
        foreach (
            var (from, bend, to) in ((SKPoint, SKPoint, SKPoint)[])
                [
                    (new(-0.26f, -0.62f), new(-0.5f, -0.4f), new(-0.44f, -0.08f)),
                    (new(0.24f, -0.6f), new(0.42f, -0.36f), new(0.3f, -0.12f)),
                    (new(-0.1f, -0.4f), new(-0.2f, -0.2f), new(-0.2f, 0.1f)),
                    (new(0.14f, -0.4f), new(0.2f, -0.18f), new(0.32f, 0.1f)),
                ]
        )
        {
            SKPoint At(SKPoint part) => new(x + part.X * size, ground + part.Y * size);
            canvas.DrawLine(At(from), At(bend), limb);
            canvas.DrawLine(At(bend), At(to), limb);
        }
        var (headX, headY) = (x - size * 0.36f, ground - size * 0.74f);
        canvas.DrawOval(headX, headY, size * 0.14f, size * 0.12f, stone);
        using var light = new SKPaint { Color = C("ffd27a"), MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, size * 0.008f) };
        foreach (var side in (ReadOnlySpan<float>)[-0.07f, 0.01f])
            canvas.DrawOval(headX + side * size, headY, size * 0.018f, size * 0.012f, light);
    }

    /// <param name="behind">Draws things between the far and the near hills, in the colour of that distance.</param>
    static SKBitmap Landscape(int seed, bool dusk, Action<SKCanvas, SKColor>? behind = null)
    {
        // Pixels, not units: Scale plays no part. Thumbnail's cut-out and the giants' places in
        // Make rely on this size.
        const int width = 1720,
            height = 720;
        var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        var sky = dusk
            ? new[] { C("26345c"), C("6b5a8c"), C("d88a6a"), C("f6c98a") }
            : [C("3f7ab8"), C("86b8dc"), C("cfe4ea"), C("f4ecd0")];
        canvas.DrawRect(
            0,
            0,
            width,
            height,
            new SKPaint
            {
                Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, height * 0.72f), sky, [0, 0.4f, 0.78f, 1], SKShaderTileMode.Clamp),
            }
        );
        // The seed moves the sun to the right: seed 1 puts it at 774, seed 3 at about 1221. With
        // seed 6 it lies at 1892, past the right edge, and the glow alone reaches in, from 1472
        // on.
        var (sunX, sunY) = (width * (0.32f + seed * 0.13f), height * 0.5f);
        canvas.DrawCircle(
            sunX,
            sunY,
            420,
            new SKPaint
            {
                Shader = SKShader.CreateRadialGradient(
                    new(sunX, sunY),
                    420,
                    [C("fff2c8", 210), C("ffd89a", 70), C("ffd89a", 0)],
                    [0, 0.3f, 1],
                    SKShaderTileMode.Clamp
                ),
            }
        );
        canvas.DrawCircle(sunX, sunY, 42, Fill(C("fff6dc")));
        // A fixed seed makes the picture the same in each build. The numbers are drawn in a fixed
        // order, so an added, removed or moved call changes the clouds, hills and trees after it.
        // dusk takes no part in this: seed 2 has the same hills by day and at dusk.
        var random = new Random(seed * 77);
        for (var i = 0; i < 16; i++)
        {
            using var cloud = new SKPaint
            {
                Color = C(dusk ? "ffd8c0" : "ffffff", (byte)(40 + random.Next(60))),
                MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 14),
            };
            canvas.DrawOval(random.Next(width), random.Next(40, 320), 90 + random.Next(170), 10 + random.Next(18), cloud);
        }
        var (far, near) = (dusk ? C("a87a8c") : C("a8c8d0"), dusk ? C("141a2c") : C("1f3a2c"));
        const int layers = 7;
        for (var layer = 0; layer < layers; layer++)
        {
            var t = layer / (layers - 1f);
            // t runs from 0 for the farthest hills to 1 for the nearest. The power below 1 lets
            // the colours darken a little sooner: t = 0.5 gives 0.55.
            var color = Mix(far, near, MathF.Pow(t, 0.85f));
            // What the callback draws stands behind layer 3 and over the three farther ones. Its
            // colour is moved 30% from this layer's towards the far one, so it shows against the
            // hill in front.
            if (layer == 3)
                behind?.Invoke(canvas, Mix(color, far, 0.3f));
            var (ground, rough) = (height * (0.56f + t * 0.36f), 150 - t * 90);
            var (a, b, c) = (random.NextSingle() * 9, random.NextSingle() * 9, random.NextSingle() * 9);
            // Three waves of different length make the outline; y grows downwards, so subtracting
            // lifts it. The sum lies between -0.62 and 1.22, which for the nearest layer means up
            // to 73 pixels above the base line and 37 below. The two farthest layers get peaks of
            // up to 60 more. Trees and town use the same function, so they stand on the painted
            // line.
            float Ridge(float x) =>
                ground
                - (MathF.Sin(x * 0.0031f + a) * 0.5f + MathF.Sin(x * 0.0083f + b) * 0.3f + MathF.Sin(x * 0.021f + c) * 0.12f + 0.3f) * rough
                - (layer < 2 ? MathF.Abs(MathF.Sin(x * 0.013f + c)) * 60 : 0);
            using var path = new SKPathBuilder();
            path.MoveTo(0, height);
            for (var x = 0; x <= width; x += 4)
                path.LineTo(x, Ridge(x));
            path.LineTo(width, height);
            path.Close();
            canvas.DrawPath(
                path.Detach(),
                new SKPaint
                {
                    IsAntialias = true,
                    Shader = SKShader.CreateLinearGradient(
                        new(0, ground - rough),
                        new(0, height),
                        [color, Mix(color, far, 0.25f)],
                        SKShaderTileMode.Clamp
                    ),
                }
            );
            if (layer is 3 or 4 or 5 or 6)
                for (var i = 0; i < 90; i++)
                {
                    var x = random.Next(width);
                    var size = (10 + random.Next(16)) * (0.5f + t * 1.6f);
                    // Leaves x 946 to 1376 free for the town. The check comes after both random
                    // numbers are drawn, so a skipped tree does not shift the later ones.
                    if (layer == 4 && x > width * 0.55f && x < width * 0.8f)
                        continue;
                    using var tree = new SKPathBuilder();
                    var foot = Ridge(x) + 4;
                    // Three triangles, each narrower and 0.45 of the size higher than the last.
                    // The tip of one passes the base of the next, so they overlap, and the tree is
                    // 1.85 times the size high.
                    for (var part = 0; part < 3; part++)
                    {
                        tree.MoveTo(x - size * (0.42f - part * 0.09f), foot - size * part * 0.45f);
                        tree.LineTo(x, foot - size * (0.95f + part * 0.45f));
                        tree.LineTo(x + size * (0.42f - part * 0.09f), foot - size * part * 0.45f);
                        tree.Close();
                    }
                    canvas.DrawPath(tree.Detach(), Fill(Mix(color, SKColors.Black, 0.18f)));
                }
            if (layer == 4)
                Town(canvas, Ridge, width * 0.68f, Mix(color, SKColors.Black, 0.35f), dusk);
        }
        // Darkens the rim: clear within 55% of the radius, about 586 pixels from the centre, then
        // growing to alpha 110.
        canvas.DrawRect(
            0,
            0,
            width,
            height,
            new SKPaint
            {
                Shader = SKShader.CreateRadialGradient(
                    new(width / 2f, height * 0.45f),
                    width * 0.62f,
                    [new SKColor(0, 0, 0, 0), new SKColor(0, 0, 0, 110)],
                    [0.55f, 1],
                    SKShaderTileMode.Clamp
                ),
            }
        );
        return picture;
    }

    static void Town(SKCanvas canvas, Func<float, float> ridge, float middle, SKColor color, bool dusk)
    {
        using var wall = Fill(color);
        using var light = Fill(C("ffd88a", (byte)(dusk ? 255 : 150)));
        for (var i = -6; i <= 6; i++)
        {
            var x = middle + i * 27;
            // Widths and heights vary with i, without chance. Adding 29 before the second
            // remainder keeps it from going negative left of the middle: i = -1 gives -8, then 21,
            // so its height is 34 + 21 + 60 = 115. The 60 makes towers of the middle three. The
            // width is at most 27, the distance between houses.
            var (w, h) = (16 + (i * i * 7) % 13, 34 + (i * 37 % 29 + 29) % 29 + (Math.Abs(i) < 2 ? 60 : 0));
            var foot = ridge(x) + 8;
            canvas.DrawRect(x - w / 2f, foot - h, w, h, wall);
            using var roof = new SKPathBuilder();
            roof.MoveTo(x - w * 0.66f, foot - h);
            roof.LineTo(x, foot - h - w * 1.25f);
            roof.LineTo(x + w * 0.66f, foot - h);
            roof.Close();
            canvas.DrawPath(roof.Detach(), wall);
            // One row of windows for each full 18 pixels of height: 115 gives 6. The sum of i and
            // j lights alternate rows, shifted from house to house.
            for (var j = 0; j < h / 18; j++)
                if ((i + j) % 2 == 0)
                    canvas.DrawRect(x - 2, foot - h + 8 + j * 16, 4, 6, light);
        }
    }
}
