/*
 * Draws the effect textures by formula. Make hands Paint a name and a function that gives the
 * brightness at a point, with x and y from -1 to 1 and y upwards; Paint samples it for the pixels
 * and stores the result as alpha. The small functions at the end are the building blocks: Line and
 * Soft turn a distance into light, Turn moves the point, and Star, Crescent, Bolt, Crack and Rune
 * combine them. Sums may exceed 1, since Paint clamps them. Tongues works apart from this, with
 * its own loop, colours, material and mesh.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Textures of the effects. They are white on transparent, because particle systems give them their colours.</summary>
static class EffectPictures
{
    /// <summary>
    /// Side in pixels of a square texture, and of one frame in the sheet that Tongues draws.
    /// </summary>
    const int Size = 128;

    /// <summary>The share of their texture that marks on the ground fill.</summary>
    public const float MarkReach = 0.92f;

    /// <summary>
    /// Many formulas use "is var x ? ... : 0". The pattern matches whatever the value is, so it
    /// just names a value inside an expression, and the 0 branch is not reached.
    /// </summary>
    public static void Make(BundleWriter bundle)
    {
        // A bright rim at radius 0.82 with a faint glow inside it. The last factor makes the glow
        // vanish at the centre.
        Paint(bundle, "ring", p => Line(p.Length() - 0.82f, 0.05f) + 0.25f * Soft(0.82f - p.Length(), 0.5f) * p.Length());
        // The line lies at radius 0.90, so that its outer half ends near MarkReach. The inside
        // gets a weak fill of 0.16.
        Paint(bundle, "mark", p => Line(p.Length() - MarkReach + 0.02f, 0.025f) + 0.16f * Soft(MarkReach - p.Length(), 0.02f));
        // Brightness grows with the square of the radius, from 0.25 at the centre to about 0.63
        // near the edge, so the rim reads clearest.
        Paint(bundle, "disc", p => Soft(MarkReach - p.Length(), 0.03f) * (0.25f + 0.45f * p.LengthSquared()));
        // Four long rays, four weaker ones between them that end by radius 0.6, and a round core.
        Paint(bundle, "flare", p => Star(p, 4, 0.03f) + 0.45f * Star(Turn(p, 45), 4, 0.02f) * Fall(p, 0.6f) + Fall(p, 0.35f));
        Paint(
            bundle,
            "burst",
            p => (Star(p, 5, 0.07f) + 0.7f * Star(Turn(p, 22), 7, 0.04f) * Fall(p, 0.8f) + Fall(p, 0.45f)) * Soft(1 - p.Length(), 0.2f)
        );
        // A thin arc that bends up to y = 0.13 in the middle. There its width is 0.062; towards
        // the ends it shrinks to 0.012 while the light goes to zero.
        Paint(
            bundle,
            "cut",
            p =>
                1 - p.X * p.X is var along ? Line(p.Y - 0.13f * along, 0.012f + 0.05f * along * along) * MathF.Sqrt(MathF.Max(0, along)) : 0
        );
        // The lower part is cut away and the rest fades in between y = -0.2 and y = 0.3, which
        // hides the ends of the crescent.
        Paint(bundle, "swing", p => p.Y < -0.2f ? 0 : Crescent(p, 0.8f, 0.16f) * Math.Clamp((p.Y + 0.2f) * 2, 0, 1));
        // Three curved scratches, 0.34 apart. Width and light both fall to zero at y = 1 and y =
        // -1; pixel centres stay just short of that, so Line does not get a width of zero.
        Paint(
            bundle,
            "claws",
            p => Enumerable.Range(-1, 3).Max(i => Line(p.X - i * 0.34f - p.Y * p.Y * 0.2f, 0.05f * (1 - p.Y * p.Y)) * (1 - p.Y * p.Y))
        );
        // Distance counts across the beam alone, so it is a vertical stripe that ends at x = 0.42
        // on both sides and fades towards top and bottom.
        Paint(bundle, "beam", p => MathF.Pow(Fall(new(p.X, 0), 0.42f), 1.2f) * Math.Clamp(1 - p.Y * p.Y, 0, 1));
        Paint(bundle, "puff", p => Fall(p, 0.95f) * (0.55f + 0.45f * Cloud(p * 3.1f)));
        // Scaling x by 2.2 squeezes the round spot: it reaches 0.9 up and down but about 0.41
        // sideways.
        Paint(bundle, "drop", p => Fall(new(p.X * 2.2f, p.Y), 0.9f));
        Paint(bundle, "rune", Rune);
        Paint(bundle, "glow", p => Fall(p, 0.97f));
        // The main bolt and a slanted, thinner branch with other corners. The branch fades in
        // below y = 0.35, so it seems to split off on the way down.
        Paint(
            bundle,
            "bolt",
            p => Bolt(p, 1, 0) + 0.6f * Bolt(p with { X = p.X * 1.6f + p.Y * 0.5f - 0.15f }, 0.6f, 2) * Soft(0.35f - p.Y, 0.2f)
        );
        // Nine cracks around the centre; Max keeps their crossing from growing brighter than a
        // single crack.
        Paint(bundle, "crack", p => Enumerable.Range(0, 9).Max(i => Crack(p, i)));
        // The two roots give the half width, which is zero at y = -0.92 and y = 0.86. Max keeps
        // them from taking the root of a negative number, and the sine in x bends the outline.
        Paint(
            bundle,
            "flame",
            p =>
                Soft(
                    0.62f
                        * MathF.Sqrt(MathF.Max(0, 0.86f - p.Y))
                        * MathF.Sqrt(MathF.Max(0, p.Y + 0.92f))
                        * (0.8f + 0.12f * MathF.Sin(p.Y * 9))
                        - MathF.Abs(p.X + MathF.Sin(p.Y * 5) * 0.08f),
                    0.4f
                )
        );
        Tongues(bundle);
        // Ice grows from the ground, which is at the middle of the texture.
        Paint(
            bundle,
            "spike",
            p =>
                p.Y < 0
                    ? 0
                    : Enumerable
                        .Range(-1, 3)
                        .Max(i =>
                            (p.X - i * 0.24f - i * p.Y * 0.35f) / (0.17f - MathF.Abs(i) * 0.05f) is var x
                                ? Soft(1 - p.Y / (0.9f - MathF.Abs(i) * 0.35f) - MathF.Abs(x), 0.08f) * (x < 0 ? 1 : 0.6f)
                                : 0
                        )
        );
        // Each absolute value below 0.6 is a band through the centre. The four bands together cut
        // out an uneven polygon, and Max picks the side that is nearest.
        Paint(
            bundle,
            "stone",
            p =>
                Soft(
                    0.6f
                        - MathF.Max(
                            MathF.Max(MathF.Abs(p.X), MathF.Abs(p.Y) * 1.15f),
                            MathF.Max(MathF.Abs(p.X * 0.8f + p.Y * 0.7f), MathF.Abs(p.X * 0.6f - p.Y * 0.9f))
                        ),
                    0.05f
                )
        );
        // Points up: a thin shaft, a head that narrows from a half width of 0.15 at y = 0.62 to
        // its tip at 0.92, and dimmer feathers below y = -0.55.
        Paint(
            bundle,
            "arrow",
            p =>
                MathF.Max(
                    Soft(0.035f - MathF.Abs(p.X), 0.02f) * Soft(0.9f - MathF.Abs(p.Y), 0.05f),
                    MathF.Max(
                        Soft((0.92f - p.Y) * 0.5f - MathF.Abs(p.X), 0.03f) * Soft(p.Y - 0.62f, 0.03f),
                        Soft(0.13f - MathF.Abs(p.X), 0.03f) * Soft(-0.55f - p.Y, 0.05f) * 0.8f
                    )
                )
        );
        // The middle factor drops to 0.75 at x = 0, which leaves a darker vein along the leaf.
        Paint(
            bundle,
            "leaf",
            p =>
                Soft(0.36f * MathF.Cos(p.Y * 1.7f) - MathF.Abs(p.X), 0.06f)
                * (0.75f + 0.25f * Soft(MathF.Abs(p.X), 0.05f))
                * Soft(0.88f - MathF.Abs(p.Y), 0.05f)
        );
        // Using the absolute x mirrors one wing to both sides. The first part is the body; the
        // second follows an arched line and thins outwards, with a sine that notches its edge like
        // feathers.
        Paint(
            bundle,
            "hawk",
            p =>
                MathF.Abs(p.X) is var x
                    ? MathF.Max(
                        Soft(0.13f * MathF.Cos(p.Y * 2) - x, 0.04f) * Soft(0.75f - MathF.Abs(p.Y), 0.05f),
                        Soft(
                            0.24f * (1.05f - x) * (0.75f + 0.25f * MathF.Abs(MathF.Sin(x * 16)))
                                - MathF.Abs(p.Y - 0.34f * MathF.Sin(x * 3.1f) + 0.05f),
                            0.05f
                        )
                    )
                    : 0
        );
        // An exclamation mark: a bar that widens upwards from y = -0.2 to 0.85, and a dot at y =
        // -0.55.
        Paint(
            bundle,
            "alert",
            p =>
                MathF.Max(
                    Soft(0.1f + p.Y * 0.08f + 0.02f - MathF.Abs(p.X), 0.05f) * Soft(0.85f - p.Y, 0.06f) * Soft(p.Y + 0.2f, 0.06f),
                    Soft(0.15f - new Vector2(p.X, p.Y + 0.55f).Length(), 0.05f)
                )
        );
        // Three lines through the centre, 60 degrees apart, make six arms. The second term draws a
        // small cross on an arm at 0.45 from the centre.
        Paint(
            bundle,
            "snow",
            p =>
                Enumerable
                    .Range(0, 3)
                    .Max(i =>
                        Turn(p, i * 60) is var q
                            ? Line(q.X, 0.05f) * Soft(0.85f - MathF.Abs(q.Y), 0.1f)
                                + Line(MathF.Abs(q.X) - MathF.Abs(MathF.Abs(q.Y) - 0.45f), 0.04f) * Soft(0.24f - MathF.Abs(q.X), 0.05f)
                            : 0
                    )
        );
        // Head and jaw are added, then the eyes and a slit between the teeth are subtracted. The
        // eyes count twice, so they are fully dark already half way into their soft edge.
        Paint(
            bundle,
            "skull",
            p =>
                Math.Max(
                    0,
                    Soft(0.55f - new Vector2(p.X, p.Y - 0.15f).Length(), 0.06f)
                        + Soft(0.3f - MathF.Max(MathF.Abs(p.X), MathF.Abs(p.Y + 0.42f)), 0.05f)
                        - Soft(0.15f - new Vector2(MathF.Abs(p.X) - 0.23f, p.Y - 0.08f).Length(), 0.05f) * 2
                        - Line(p.X, 0.03f) * Soft(-0.35f - p.Y, 0.03f)
                )
        );
    }

    /// <summary>A looping fire of eight frames, and the quad that shows it.</summary>
    static void Tongues(BundleWriter bundle)
    {
        const int columns = 4,
            rows = 2;
        // Eight frames in a sheet of 512 by 256 pixels, with four bytes for a pixel.
        var pixels = new byte[Size * Size * columns * rows * 4];
        for (var i = 0; i < Size * Size * columns * rows; i++)
        {
            var (x, y) = (i % (Size * columns), i / (Size * columns));
            // Integer division finds the frame, row by row: pixel (130, 5) lies in frame 1. Eight
            // steps make one full turn, and time is used inside sines alone, so the last frame
            // leads back to the first.
            var time = (y / Size * columns + x / Size) * MathF.Tau / (columns * rows);
            // Within a frame, x runs from -1 to 1 and y from 0 at the ground to 1 at the top.
            var p = new Vector2((x % Size + 0.5f) / Size * 2 - 1, 1 - (y % Size + 0.5f) / Size);
            var heat = 0f;
            foreach (
                var (place, tall, wide, beat) in (ReadOnlySpan<(float, float, float, float)>)
                    [(0, 0.9f, 0.42f, 0), (-0.34f, 0.6f, 0.3f, 2.1f), (0.36f, 0.66f, 0.28f, 4)]
            )
            {
                // Height as a share of this tongue: 0 at its foot, 1 at its tip. The tongue grows
                // and shrinks by 12 percent over the loop.
                var high = p.Y / (tall * (1 + 0.12f * MathF.Sin(time + beat)));
                // The tongues lean together towards their tips. The sway is multiplied by the
                // height, so the feet stand still, and subtracting time makes the wave climb.
                var middle = place * (1 - high * 0.5f) + MathF.Sin(high * 5 - time + beat) * 0.13f * high;
                heat = MathF.Max(
                    heat,
                    (1 - high) * Soft(wide * MathF.Sqrt(MathF.Max(0, 1 - high)) - MathF.Abs(p.X - middle), 0.22f) * 1.5f
                );
            }
            // Fades the foot and the sides, because this loop lacks the border of Paint and
            // neighbouring frames would show. Heat 0.5 then gives green 165, blue 50 and alpha
            // 164.
            heat = Math.Clamp(heat * Soft(p.Y, 0.06f) * Soft(1 - MathF.Abs(p.X), 0.1f), 0, 1);
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = (
                255,
                (byte)(90 + 150 * heat),
                (byte)(20 + 120 * heat * heat),
                (byte)(MathF.Min(1, heat * 1.4f) * 235)
            );
        }
        Pictures.Save(bundle, "tongues", Size * columns, Size * rows, pixels);
        // The colour is white because this sheet, unlike the painted textures, carries its fire
        // colours in its pixels.
        bundle.Add(
            "material",
            "tongues",
            "shader Standard\ncolor ffffff\ntexture vfx_common|tongues\n_Glow 1.2\n_RimPower 0\nkeyword Transparent\nkeyword TwoSided\n"
        );
        // Stands on y = 0 with its middle at x = 0. The texture's v is 1 at the foot, because the
        // first pixel row is the top, and the corners span the whole sheet.
        var board = new Mesh
        {
            Name = "board",
            Positions = [new(-0.5f, 0, 0), new(0.5f, 0, 0), new(0.5f, 1, 0), new(-0.5f, 1, 0)],
            TexturePlaces = [new(0, 1), new(1, 1), new(1, 0), new(0, 0)],
            Normals = [.. Enumerable.Repeat(Vector3.UnitZ, 4)],
            Colors = [.. Enumerable.Repeat(uint.MaxValue, 4)],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
        board.FitBounds();
        Models.Add(bundle, board);
    }

    static void Paint(BundleWriter bundle, string name, Func<Vector2, float> lightAt)
    {
        var pixels = new byte[Size * Size * 4];
        for (var i = 0; i < Size * Size; i++)
        {
            // Samples at pixel centres, from about -0.992 to 0.992. Row 0 is the top, so y is
            // flipped when lightAt is called.
            var p = new Vector2(i % Size + 0.5f, i / Size + 0.5f) / Size * 2 - Vector2.One;
            // The picture fades before its border, or the edge of the quad would show.
            var border = Math.Clamp((1 - MathF.Max(MathF.Abs(p.X), MathF.Abs(p.Y))) * 12, 0, 1);
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = (
                255,
                255,
                255,
                (byte)(Math.Clamp(lightAt(p with { Y = -p.Y }) * border, 0, 1) * 255)
            );
        }
        Pictures.Save(bundle, name, Size, Size, pixels);
    }

    /// <summary>
    /// A soft line: 1 at distance 0, about 0.37 at one width. The sign of the distance does not
    /// matter, but the width must not be zero.
    /// </summary>
    static float Line(float away, float width) => MathF.Exp(-away * away / (width * width));

    /// <summary>
    /// A filled shape with a blurred edge. The first value is the distance to the border, positive
    /// inside: 0.03 with an edge of 0.06 gives 0.5.
    /// </summary>
    static float Soft(float inside, float edge) => Math.Clamp(inside / edge, 0, 1);

    /// <summary>
    /// A round glow that ends at reach. Clamping comes before Pow, which would give NaN for a
    /// negative base.
    /// </summary>
    static float Fall(Vector2 p, float reach) => MathF.Pow(Math.Clamp(1 - p.Length() / reach, 0, 1), 1.6f);

    /// <summary>
    /// Rotates the sample point about the centre, so the picture itself appears turned the other
    /// way.
    /// </summary>
    static Vector2 Turn(Vector2 p, float degrees) => Vector2.Transform(p, Matrix3x2.CreateRotation(degrees * MathF.PI / 180));

    static float Star(Vector2 p, int rays, float width)
    {
        // Zero along the rays, so it acts as the distance to the nearest one. The angle is
        // multiplied as a float before it is halved, so odd numbers such as 5 work too.
        var turned = MathF.Abs(MathF.Sin(MathF.Atan2(p.Y, p.X) * rays / 2)) * p.Length();
        return Line(turned, width + 0.04f * (1 - p.Length())) * MathF.Pow(Math.Clamp(1 - p.Length(), 0, 1), 1.2f);
    }

    // A crescent: thick in the middle, thin at both ends, with a sharp outer edge.
    static float Crescent(Vector2 p, float radius, float breadth)
    {
        // 1 at the top, falling to 0 at 1.9 radians, about 109 degrees, on both sides. The return
        // below also keeps the later division by it from reaching zero.
        var along = 1 - MathF.Abs(MathF.Atan2(p.X, p.Y)) / 1.9f;
        if (along <= 0)
            return 0;
        var inside = radius - p.Length();
        return inside < 0 ? Line(inside, 0.03f) * along : MathF.Exp(-inside / (breadth * along)) * MathF.Sqrt(along);
    }

    // A lightning bolt from top to bottom.
    static float Bolt(Vector2 p, float strong, int seed)
    {
        // Splits the height into eight pieces. At y = 0.3 the value is 5.2, so the bolt is a fifth
        // of the way from corner 5 to corner 6.
        var (at, away) = ((p.Y + 1) * 4, 0f);
        // A fixed offset of at most 0.2, so builds repeat the same bolt; another seed moves on to
        // other corners.
        float Jump(int corner) => MathF.Sin((corner + seed) * 12.9f) * 0.2f;
        away = p.X - Maths.Lerp(Jump((int)at), Jump((int)at + 1), at - (int)at);
        return strong * (Line(away, 0.022f) + 0.22f * Line(away, 0.1f));
    }

    static float Crack(Vector2 p, int number)
    {
        // 0.698 radians is about 40 degrees, so nine cracks fill the circle; the sine makes their
        // spacing uneven.
        var (far, angle) = (p.Length(), number * 0.698f + MathF.Sin(number * 5.1f) * 0.25f);
        // Turns the crack onto the positive x axis. Points with negative x are then dropped, or
        // the crack would go on behind the centre.
        var q = Turn(p, -angle * 180 / MathF.PI);
        // A zigzag between -0.035 and 0.035 that repeats for each 0.2 of distance. The number
        // shifts it, so the cracks do not bend in step.
        var jag = MathF.Abs(far * 5 + number * 0.37f - MathF.Floor(far * 5 + number * 0.37f) - 0.5f) * 0.14f - 0.035f;
        return q.X < 0 ? 0 : Soft(0.055f * (1 - far / (0.7f + 0.25f * MathF.Sin(number * 3.3f))) - MathF.Abs(q.Y - jag), 0.02f);
    }

    /// <summary>
    /// Two warped sines sum to between -2 and 2; the rest maps that to 0 to 1.
    /// </summary>
    static float Cloud(Vector2 p) =>
        (MathF.Sin(p.X * 2.1f + MathF.Sin(p.Y * 1.7f)) + MathF.Sin(p.Y * 2.7f + MathF.Cos(p.X * 3.1f)) + 2) / 4;

    static float Rune(Vector2 p)
    {
        // Three rings. The loop below adds two parallel lines for each of three directions, which
        // form a six-pointed star that ends at the 0.8 ring.
        var light = Line(p.Length() - 0.9f, 0.018f) + Line(p.Length() - 0.8f, 0.012f) + Line(p.Length() - 0.42f, 0.014f);
        for (var i = 0; i < 3; i++)
            light += Line(MathF.Abs(Turn(p, i * 120).Y) - 0.4f, 0.012f) * Soft(0.8f - p.Length(), 0.03f) * 0.8f;
        // The sine is zero at 24 angles, and the test below 0.35 turns them into 24 short ticks
        // between the two outer rings.
        var step = MathF.Abs(MathF.Sin(MathF.Atan2(p.Y, p.X) * 12));
        return light + (p.Length() is > 0.8f and < 0.9f && step < 0.35f ? 0.6f : 0) + 0.12f * Soft(0.9f - p.Length(), 0.6f);
    }
}
