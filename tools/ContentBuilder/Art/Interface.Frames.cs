/*
 * Turns the rows of the sprite tables into sprites and adds them to the atlases that Make has set
 * up. ReadSprites skips comments, lets Repeated expand a row, and hands the words to a callback:
 * Frame for frames.txt, a lambda in Make for icons.txt. Frame picks Box, Round or Bar by the first
 * word and the count of words, with Size, Number and Hex reading single fields. Bad input is
 * signalled by throwing; ReadSprites turns that into a problem with file and line, then goes on to
 * the next row.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Vandor.ContentBuilder;

// The tables of sprites, and the frames that they describe.
public static partial class Interface
{
    /// <summary>Adds the sprites of a table to their atlases. A row that begins with "for t=1..5" makes five, with their number in place
    /// of {t}.</summary>
    /// <param name="make">Paints the sprite of a row's words and number, and names its atlas.</param>
    internal static void ReadSprites(
        Build build,
        string table,
        Dictionary<string, List<Drawn>> atlases,
        Func<string[], int, (string Atlas, Drawn Sprite)> make
    )
    {
        foreach (var file in build.Files("sprites", table))
        {
            var line = 0;
            foreach (var row in File.ReadLines(file))
            {
                line++;
                if (row.Length == 0 || row[0] == '#')
                    continue;
                try
                {
                    foreach (var (words, number) in Repeated(row.Split(' ', StringSplitOptions.RemoveEmptyEntries)))
                    {
                        var (name, sprite) = make(words, number);
                        if (!atlases.TryGetValue(name, out var atlas))
                            throw new FormatException($"there is no atlas '{name}'");
                        // The check includes sprites that code has added before the tables are
                        // read. The same name in two atlases passes.
                        if (atlas.Exists(other => other.Name == sprite.Name))
                            throw new FormatException($"{name} has '{sprite.Name}' already");
                        atlas.Add(sprite);
                    }
                }
                catch (Exception error) when (error is FormatException or ArgumentException or IndexOutOfRangeException)
                {
                    // Covers the FormatExceptions thrown here, colours that C cannot cut or parse,
                    // and indexes past the end, such as words[0] of a row of spaces or a tier
                    // above 6. Copies of a repeated row made before the failure stay in the atlas.
                    build.Problem(file, line, error.Message);
                }
            }
        }
    }

    static IEnumerable<(string[] Words, int Number)> Repeated(string[] words)
    {
        // A plain row counts as number 1, which the lambda for icons.txt takes as the tier.
        if (words[0] != "for")
            return [(words, 1)];
        // Splitting "t=1..5" at '=' and '.' gives t, 1, an empty part and 5; the empty part shows
        // that there were two dots.
        if (
            words.Length < 3
            || words[1].Split('=', '.') is not [_, var start, "", var end]
            || !int.TryParse(start, CultureInfo.InvariantCulture, out var first)
            || !int.TryParse(end, CultureInfo.InvariantCulture, out var last)
        )
            throw new FormatException("a repeated row begins like 'for n=1..5 box ...'");
        // The last number is included. 5..4 gives no sprites, and 5..3 throws, because the count
        // would be -1. The letter before the '=' is not compared: a single word character in
        // braces is replaced, whichever it is.
        return Enumerable
            .Range(first, last - first + 1)
            .Select(number =>
                (words[2..].Select(word => Regex.Replace(word, @"\{\w\}", number.ToString(CultureInfo.InvariantCulture))).ToArray(), number)
            );
    }

    /// <summary>Paints a row of frames.txt.</summary>
    internal static Drawn Frame(string[] words) =>
        words switch
        {
            [("box" or "flat") and var kind, var name, var size, var border, var radius, var width, .. { Length: 4 } colors] => Box(
                name,
                Size(size),
                Size(border),
                Number(radius),
                Number(width),
                (Hex(colors[0]), Hex(colors[1])),
                (Hex(colors[2]), Hex(colors[3])),
                shadow: kind == "box"
            ),
            ["round", var name, var size, var width, .. { Length: 4 } colors] => Round(
                name,
                Size(size),
                Number(width),
                (Hex(colors[0]), Hex(colors[1])),
                (Hex(colors[2]), Hex(colors[3]))
            ),
            ["bar", var name, var color] => Bar(name, Hex(color)),
            ["box" or "flat" or "round" or "bar", ..] => throw new FormatException($"{words.Length} words are too few or too many"),
            _ => throw new FormatException($"there is no kind '{words[0]}'"),
        };

    /// <summary>
    /// Digits alone, without sign or spaces. Borders pass through here too, so the border of a box
    /// or flat frame is at least 1.
    /// </summary>
    static int Size(string text) =>
        int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var size) && size is > 0 and <= 512
            ? size
            : throw new FormatException($"'{text}' is not a size from 1 to 512");

    static float Number(string text) =>
        float.TryParse(text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw new FormatException($"'{text}' is not a number");

    /// <summary>
    /// Reads rrggbb or rrggbbaa and moves the last two digits to the front: a8423a80 becomes
    /// #80a8423a. With six digits that part is empty and the colour is opaque.
    /// </summary>
    static SKColor Hex(string text) =>
        text == "none" ? SKColors.Transparent
        // Skia wants the alpha first.
        : text.Length is 6 or 8 && SKColor.TryParse($"#{text[6..]}{text[..6]}", out var color) ? color
        : throw new FormatException($"'{text}' is not a colour");

    static Drawn Box(
        string name,
        int size,
        int border,
        float radius,
        float width,
        (SKColor Top, SKColor Bottom) fill,
        (SKColor Top, SKColor Bottom) edge,
        bool shadow
    ) =>
        new(
            name,
            Paint(
                size,
                size,
                canvas =>
                {
                    // The shadow needs room, so a box is drawn 4 units from the edge and a flat
                    // frame 1. Blur aside, the shade reaches out 1 unit at the left and right and
                    // 2 below, but not above.
                    var inset = shadow ? 4f : 1f;
                    if (shadow)
                        using (var shade = Shadow(130, 2))
                            canvas.DrawRoundRect(inset - 1, inset, size - inset * 2 + 2, size - inset * 2 + 2, radius, radius, shade);
                    canvas.DrawRoundRect(
                        inset,
                        inset,
                        size - inset * 2,
                        size - inset * 2,
                        radius,
                        radius,
                        Down(size, fill.Top, fill.Bottom)
                    );
                    // The bottom colour decides: "none" there leaves the edge out. The stroke is
                    // moved in by half its width, so its outer side lies on the rim of the fill.
                    if (edge.Bottom.Alpha > 0)
                        canvas.DrawRoundRect(
                            inset + width / 2,
                            inset + width / 2,
                            size - inset * 2 - width,
                            size - inset * 2 - width,
                            radius - width / 2,
                            radius - width / 2,
                            Stroke(Down(size, edge.Top, edge.Bottom), width)
                        );
                    using var inner = Line(new SKColor(255, 255, 255, 18), 1);
                    canvas.DrawRoundRect(
                        inset + width + 0.5f,
                        inset + width + 0.5f,
                        size - inset * 2 - width * 2 - 1,
                        size - inset * 2 - width * 2 - 1,
                        MathF.Max(0, radius - width),
                        MathF.Max(0, radius - width),
                        inner
                    );
                }
            ),
            (int)(border * Scale)
        );

    static Drawn Round(string name, int size, float width, (SKColor Top, SKColor Bottom) fill, (SKColor Top, SKColor Bottom) edge) =>
        new(
            name,
            Paint(
                size,
                size,
                canvas =>
                {
                    var half = size / 2f;
                    // A fill whose top colour is "none" gives a bare ring without shade. Otherwise
                    // the 3 units around the disc leave room for the blur.
                    if (fill.Top.Alpha > 0)
                    {
                        using var shade = Shadow(140, 1.6f);
                        canvas.DrawCircle(half, half + 1, half - 3, shade);
                        canvas.DrawCircle(half, half, half - 3, Down(size, fill.Top, fill.Bottom));
                    }
                    canvas.DrawCircle(half, half, half - 3 - width / 2, Stroke(Down(size, edge.Top, edge.Bottom), width));
                }
            ),
            0
        );

    static Drawn Bar(string name, SKColor color) =>
        new(
            name,
            Paint(
                14,
                14,
                canvas =>
                {
                    // The radius of 4 and the gloss, which ends 5 units down, fit into the border
                    // of 5. That is 10 of 28 pixels on each side and leaves 8 between.
                    canvas.DrawRoundRect(
                        0,
                        0,
                        14,
                        14,
                        4,
                        4,
                        Down(14, color, Mix(color, SKColors.Black, 0.23f), Mix(color, SKColors.Black, 0.4f))
                    );
                    canvas.DrawRoundRect(1, 1, 12, 4, 3, 3, Fill(new SKColor(255, 255, 255, 90)));
                }
            ),
            (int)(5 * Scale)
        );
}
