/*
 * Paints the parts of guild emblems and the building icons as named sprites, which Make puts into
 * GuildEmblem_Atlas and GuildWarIcon_Atlas. Emblems and Buildings hand drawing callbacks to Paint,
 * which runs them at once on a fresh canvas. The symbols come from the dictionary of 512-unit
 * drawings and go through Engrave, while Shield supplies one outline for fill, frame and clip.
 * Numbers in sprite names are positions in the tables plus one, so inserting or reordering an
 * entry renames the sprites after it.
 */
using SkiaSharp;

namespace Vandor.ContentBuilder;

// Guild emblems: a shield with a frame, patterns, symbols, ornaments around it, and flags. Patterns and symbols are white, because the
// client tints them in the guild's colours.
public static partial class Interface
{
    const float ShieldWide = 200,
        ShieldHigh = 220;

    /// <summary>
    /// Only the sides, the top and the bottom tip follow the inset; the points between them stay at
    /// shares of the full size. With inset 5 at the origin the sides lie at 5 and 195, the top at 5
    /// and the tip at 213.75, because the tip moves in by 1.25 times the inset.
    /// </summary>
    static SKPath Shield(float inset, float x = 0, float y = 0)
    {
        var (left, right, top, low) = (x + inset, x + ShieldWide - inset, y + inset, y + ShieldHigh - inset * 1.25f);
        float X(float share) => x + ShieldWide * share;
        float Y(float share) => y + ShieldHigh * share;
        return Drawing(
            $"M {left} {top + 10} Q {X(0.25f)} {top + 16} {X(0.5f)} {top} Q {X(0.75f)} {top + 16} {right} {top + 10} L {right} {Y(0.5f)} C {right} {Y(0.76f)} {X(0.68f)} {Y(0.9f)} {X(0.5f)} {low} C {X(0.32f)} {Y(0.9f)} {left} {Y(0.76f)} {left} {Y(0.5f)} Z"
        );
    }

    /// <summary>
    /// Taking a FormattableString delays the formatting, so the numbers get a decimal point under
    /// any culture. A decimal comma would count as a separator in path data and split one number
    /// into two.
    /// </summary>
    static SKPath Drawing(FormattableString data) => SKPath.ParseSvgPathData(FormattableString.Invariant(data));

    /// <summary>Patterns of the shield. Each one paints its part of a field with the given width and height.</summary>
    static readonly Action<SKCanvas, SKPaint, float, float>[] Patterns =
    [
        (canvas, paint, wide, high) => canvas.DrawRect(0, 0, wide, high, paint),
        (canvas, paint, wide, high) => canvas.DrawRect(0, 0, wide / 2, high, paint),
        (canvas, paint, wide, high) => canvas.DrawRect(0, 0, wide, high * 0.42f, paint),
        (canvas, paint, wide, high) =>
        {
            canvas.DrawRect(0, 0, wide / 2, high * 0.46f, paint);
            canvas.DrawRect(wide / 2, high * 0.46f, wide / 2, high, paint);
        },
        (canvas, paint, wide, high) =>
        {
            // Three stripes of 17% with a step of 34%: on a field of 200 they begin at 16, 84 and
            // 152 and are 34 wide.
            for (var i = 0; i < 3; i++)
                canvas.DrawRect(wide * (0.08f + i * 0.34f), 0, wide * 0.17f, high, paint);
        },
        (canvas, paint, wide, high) =>
            canvas.DrawPath(Band((0, 0), (wide * 0.3f, 0), (wide, high * 0.72f), (wide, high), (wide * 0.72f, high)), paint),
        (canvas, paint, wide, high) =>
            canvas.DrawPath(
                Band(
                    (wide / 2, high * 0.28f),
                    (wide, high * 0.66f),
                    (wide, high * 0.94f),
                    (wide / 2, high * 0.56f),
                    (0, high * 0.94f),
                    (0, high * 0.66f)
                ),
                paint
            ),
        (canvas, paint, wide, high) =>
            canvas.DrawPath(
                Band((wide / 2, high * 0.06f), (wide * 0.9f, high / 2), (wide / 2, high * 0.94f), (wide * 0.1f, high / 2)),
                paint
            ),
    ];

    static SKPath Band(params IEnumerable<(float X, float Y)> corners) =>
        SKPath.ParseSvgPathData("M " + string.Join(" L ", corners.Select(at => FormattableString.Invariant($"{at.X} {at.Y}"))) + " Z");

    /// <summary>
    /// Keys into drawings.txt. A name without a drawing makes the lookup in Emblems throw, outside
    /// the error handling of ReadSprites, so the exception leaves Make.
    /// </summary>
    static readonly string[] Signs =
    [
        "wolf-head",
        "sunbeams",
        "battle-axe",
        "horse-head",
        "cut-diamond",
        "flying-flag",
        "minotaur",
        "crossed-swords",
        "stars-stack",
        "herbs-bundle",
        "death-skull",
        "wizard-staff",
    ];

    /// <summary>
    /// Stripe colours from top to bottom. Three stripes of 28 units fill the 84 units of the cloth;
    /// another count would leave a gap or be clipped.
    /// </summary>
    static readonly string[][] Flags =
    [
        ["a8423a", "efe6d2", "2f4f78"],
        ["3f7a4a", "e8c860", "7a2f2f"],
        ["26324a", "c9a24a", "26324a"],
        ["efe6d2", "4a8ab0", "efe6d2"],
    ];

    static IEnumerable<Drawn> Emblems(Dictionary<string, SKPath> drawings)
    {
        var (gold, pale, ink) = (C("a3793f"), C("f4d9a0"), C("2c333d"));
        yield return new(
            "09_bg_shape2",
            Paint(
                (int)ShieldWide,
                (int)ShieldHigh,
                canvas =>
                {
                    canvas.DrawPath(Shield(5), Down(ShieldHigh, C("3a4452"), ink));
                    // A stroke of 8 centred on inset 9 covers the sides from 5 to 13. The patterns
                    // are clipped to Shield(13), so they begin where this frame ends.
                    canvas.DrawPath(Shield(9), Stroke(Down(ShieldHigh, pale, gold), 8));
                    canvas.DrawPath(Shield(5), Line(new SKColor(0, 0, 0, 150), 2));
                }
            ),
            0
        );
        for (var i = 0; i < Patterns.Length; i++)
        {
            var pattern = Patterns[i];
            yield return new(
                $"pattern_{i + 1}",
                Paint(
                    (int)ShieldWide,
                    (int)ShieldHigh,
                    canvas =>
                    {
                        canvas.ClipPath(Shield(13), antialias: true);
                        pattern(canvas, Fill(SKColors.White), ShieldWide, ShieldHigh);
                        // Shading: folds of cloth, or light on wood.
                        canvas.DrawRect(0, 0, ShieldWide, ShieldHigh, Down(ShieldHigh, new SKColor(0, 0, 0, 0), new SKColor(0, 0, 0, 60)));
                    }
                ),
                0
            );
            yield return new(
                $"pattern_{i + 1}_sq",
                Paint(
                    96,
                    96,
                    canvas =>
                    {
                        canvas.ClipRoundRect(new SKRoundRect(new SKRect(2, 2, 94, 94), 8), antialias: true);
                        canvas.Clear(C("2c333d"));
                        pattern(canvas, Fill(C("e8e2d4")), 96, 96);
                    }
                ),
                0
            );
        }
        foreach (var (sign, number) in Signs.Select((sign, number) => (sign, number + 1)))
            yield return new($"sign_{number}", Paint(120, 120, canvas => Engrave(canvas, drawings[sign], 120, 8, SKColors.White)), 0);
        yield return Around("ornament_1", drawings, "laurel-crown", "c9d890", 230);
        yield return Around("ornament_2", drawings, "stars-stack", "ffe08a", 84);
        yield return Around("ornament_3", drawings, "crossed-swords", "c8d0da", 240);
        yield return Around("ornament_4", drawings, "crown-coin", "ffd27a", 84);
        foreach (var (flag, number) in Flags.Select((flag, number) => (flag, number + 1)))
            yield return new(
                $"flag_{number}",
                Paint(
                    120,
                    120,
                    canvas =>
                    {
                        canvas.ClipRoundRect(new SKRoundRect(new SKRect(2, 18, 118, 102), 5), antialias: true);
                        for (var i = 0; i < flag.Length; i++)
                            canvas.DrawRect(2, 18 + i * 28, 116, 28, Fill(C(flag[i])));
                        canvas.DrawRect(2, 18, 116, 84, Line(new SKColor(0, 0, 0, 170), 3));
                    }
                ),
                0
            );
        yield return new(
            "09_icon_none",
            Paint(
                96,
                96,
                canvas =>
                {
                    canvas.DrawCircle(48, 48, 30, Line(C("8a909a"), 6));
                    canvas.DrawLine(27, 69, 69, 27, Line(C("8a909a"), 6));
                }
            ),
            0
        );
    }

    /// <summary>An ornament around or above the shield.</summary>
    static Drawn Around(string name, Dictionary<string, SKPath> drawings, string drawing, string color, float size) =>
        new(
            name,
            Paint(
                250,
                250,
                canvas =>
                {
                    // Sizes from 200 up are centred on the canvas of 250; smaller ones are centred
                    // sideways and start 2 units from the top. Size 230 moves the origin to (10,
                    // 10), size 84 to (83, 2).
                    canvas.Translate(125 - size / 2, size < 200 ? 2 : 125 - size / 2);
                    // Keeps a large ornament out of the shield's area, so that it seems to lie
                    // behind. The origin has moved already, hence the offsets: for size 230 they
                    // are 15 and 5, which with the shift of 10 puts the shield at (25, 15), the
                    // middle of the canvas.
                    if (size >= 200)
                        canvas.ClipPath(
                            Shield(4, size / 2 - ShieldWide / 2, size / 2 - ShieldHigh / 2),
                            SKClipOperation.Difference,
                            antialias: true
                        );
                    Engrave(canvas, drawings[drawing], size, 4, C(color));
                }
            ),
            0
        );

    /// <summary>
    /// Fits a 512-unit drawing into a square of the given size, less the margin on each side. Save
    /// and Restore give the caller its own scale back.
    /// </summary>
    static void Engrave(SKCanvas canvas, SKPath drawing, float size, float margin, SKColor color)
    {
        canvas.Save();
        canvas.Translate(margin, margin);
        canvas.Scale((size - margin * 2) / 512);
        // The width is in drawing units: at size 120 with margin 8 the scale is 104 / 512, so 20
        // becomes about 4 units. The fill goes on top and hides the inner half, leaving an outline
        // of about 2.
        var edge = Line(new SKColor(10, 12, 16, 200), 20);
        edge.StrokeJoin = SKStrokeJoin.Round;
        canvas.DrawPath(drawing, edge);
        canvas.DrawPath(drawing, Fill(color));
        canvas.Restore();
    }

    // ---- Buildings of a fortress, by number

    static readonly (string Drawing, string Ground)[] Works =
    [
        ("flying-flag", "7a5a2a"),
        ("eye", "3a5a7a"),
        ("crossed-swords", "7a3a34"),
        ("crown-coin", "6a6030"),
        ("two-coins", "8a5a24"),
        ("potion-ball", "543a7a"),
        ("cog", "4a5460"),
        ("shop", "3a6a4a"),
    ];

    static IEnumerable<Drawn> Buildings(Dictionary<string, SKPath> drawings) =>
        Works.Select(
            (work, number) =>
                new Drawn(
                    $"building_{number + 1}",
                    Paint(
                        96,
                        96,
                        canvas =>
                        {
                            var ground = C(work.Ground);
                            canvas.DrawRoundRect(
                                2,
                                2,
                                92,
                                92,
                                12,
                                12,
                                Down(96, Mix(ground, SKColors.White, 0.22f), Mix(ground, SKColors.Black, 0.45f))
                            );
                            // The frame lies 1 unit inside the ground with a radius 1 smaller, so
                            // the corners of both stay concentric.
                            canvas.DrawRoundRect(3, 3, 90, 90, 11, 11, Stroke(Down(96, C("f4d9a0"), C("a3793f")), 2.4f));
                            Engrave(canvas, drawings[work.Drawing], 96, 18, C("f6efdf"));
                        }
                    ),
                    0
                )
        );
}
