/*
 * Builds a person's head in layers and puts the headgear on it. PaintHead makes the skull and the
 * hair volume, then asks for the headgear before it paints any skin, because the returned cover
 * decides which skin and hair to leave out. A caller can pass its own hat function; otherwise Hat
 * chooses by the style of the Look, and some styles end in Hood. Headgear is painted onto the
 * Shape on the way, and the Flesh that comes back serves only for distance tests. Flesh methods
 * change the object they are called on, so a volume is extended into a cover only after its
 * surface has been painted.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Whole heads: face, hair and headgear.</summary>
static partial class Humans
{
    public static void PaintHead(Shape s, Look look, Face face, Func<Shape, Flesh, Flesh?>? hat = null)
    {
        // Scales about a point in the neck, which stays in place while the head grows around it.
        // For an adult the top of the skull ball goes from 1.802 to 1.54 + 0.262 * 1.16 = 1.844.
        // The measures used for skull, face and hats are those before scaling.
        s.At = Matrix4x4.CreateScale(HeadSize(face), new(0, face.Age < 0 ? 1.61f : 1.54f, -0.02f));
        var (skull, bulk) = (Skull(face), Bulk(face));
        // Headbands lie on hair and skin alike, so their surface is both together.
        var whole = bulk is null ? skull : new Flesh().And(bulk).And(skull);
        var cover = hat is null ? Hat(s, look, face, whole) : hat(s, whole);
        // Distance is negative inside a volume, so a point counts as covered once it is more than
        // 3 mm deep. The margin keeps skin and hair right at the edge of the headgear, where a gap
        // could show. With no cover, nothing is hidden.
        bool Covered(Vector3 p) => cover is not null && cover.Distance(p) < -0.003f;
        // Gives the front of the face a care of 5, the neck 0.5 and the rest 1. Skin more than 4
        // mm under the hair volume is left out, as is covered skin.
        var skin = Skinned(
            skull,
            0.0062f,
            660,
            care: p =>
                p.Z > 0.03f && p.Y is > 1.56f and < 1.71f ? 5
                : p.Y < 1.55f ? 0.5f
                : 1,
            smooth: 0.0075f,
            depth: 0.42f,
            hidden: p => bulk is not null && bulk.Distance(p) < -0.004f || Covered(p)
        );
        skin.Warmth = 0.3f;
        if (bulk is not null)
            skin.Region(bulk.Paint, p => -bulk.Distance(p));
        skin.Onto(s, Carry);
        PaintFace(s, skull, face);
        // Covered works for both sources of headgear, but the volume itself is passed on only if
        // the caller supplied the hat.
        PaintHair(s, skull, bulk, face, Covered, hat is null ? null : cover);
        // A bandit's mask lies over mouth and chin, so the beard is skipped. Beard that is more
        // than 5 mm inside the skull is left out too, since the skin hides it.
        if (look.Style != "bandit" && Beard(face) is { } beard)
            Skinned(beard, 0.0062f, 150, hidden: p => skull.Distance(p) < -0.005f).Onto(s, Carry);
        s.Home();
    }

    /// <summary>The headgear of a class or trade. Returns the volume that it covers: hair inside isn't made.</summary>
    static Flesh? Hat(Shape s, Look look, Face face, Flesh skull)
    {
        var (cloth, trim, leather, metal) = (C(look.Cloth), C(look.Trim), C(look.Leather), C(look.Metal));
        // The cases add their shapes to this one Flesh and then paint it. Soft sets how widely the
        // next shapes blend with those before, which is why it is called again between parts.
        var f = new Flesh
        {
            Limb = HeadLimb,
            Paint = cloth,
            Melt = 0.02f,
        };
        // Hair that is combed back is thicker under a headband.
        if (face.Locks is "swept" or "wild")
            skull = new Flesh { Limb = HeadLimb }
                .And(skull)
                .Ball(0, 1.722f, -0.038f, 0.098f, 0.092f, 0.113f);
        // Order matters for rangers: cropped hair is tested first, so a woman with cropped hair
        // gets the hood and not the feathers, and a man with other hair gets nothing. For thick
        // hair, skull is by now a new Flesh with a ball added; adding it to the caller's object
        // would have changed the head that PaintHead paints next.
        switch (look.Style)
        {
            case "wizard":
                // A pointed hat: the wide brim droops, and the point has sunk in.
                f.Loft(
                    [(1.737f, 0.178f, 0.165f, 0.18f, 0.006f), (1.749f, 0.172f, 0.16f, 0.175f, 0.005f), (1.762f, 0.12f, 0.12f, 0.13f, 0)],
                    5,
                    1,
                    new(0, 0, -0.016f),
                    0.005f
                );
                f.Soft(0.03f)
                    .Strand(
                        [
                            new(0, 1.75f, -0.018f),
                            new(0, 1.835f, -0.03f),
                            new(face.Woman ? 0.01f : -0.01f, 1.94f, -0.07f),
                            new(face.Woman ? 0.05f : -0.04f, 2.01f, -0.15f),
                        ],
                        0.098f,
                        0.008f
                    );
                f.Tint(Color.Lerp(cloth, Color.White, 0.3f), p => Ramp(1.8f, 2, p.Y) * 0.5f);
                // Later regions win over earlier ones, so the trim is left as a band from 1.768 to
                // 1.8 with lighter cloth above it. The point bends to one side, so the hat can't
                // be mirrored.
                Skinned(f, 0.0085f, 300, mirrored: false, shade: skull)
                    .Region(trim, p => p.Y - 1.768f)
                    .Region(Color.Lerp(cloth, Color.White, 0.08f), p => p.Y - 1.8f)
                    .Onto(s, Carry);
                s.Bone = Head;
                s.With(Color.Lerp(trim, Color.White, 0.3f))
                    .Ball(0, 1.786f, 0.079f, 0.018f, 0.018f, 0.01f, 6, 4)
                    .With(C("7fd4ff"))
                    .Ball(0, 1.786f, 0.087f, 0.013f, 0.011f, 0.008f, 6, 4);
                // The hat is painted already, so this ball only enlarges the cover. It reaches
                // down to 2.05 - 0.3 = 1.75 and hides hair that would stick out through the hat.
                return f.Soft(0).Ball(0, 2.05f, 0, 0.4f, 0.3f, 0.4f);
            case "ranger" when face.Locks == "cropped":
                return Hood(s, f, trim);
            case "bandit":
                // A cloth over nose and mouth, knotted at the back.
                var mask = new Flesh
                {
                    Limb = HeadLimb,
                    Paint = trim,
                    Melt = 0.02f,
                }
                    .Ball(0, 1.612f, 0.03f, 0.076f, 0.052f, 0.072f)
                    .Ball(0, 1.634f, 0.088f, 0.022f, 0.02f, 0.036f)
                    .Bone(new(0, 1.58f, 0.07f), new(0, 1.535f, 0.062f), 0.034f, 0.012f);
                // Cut removes the side that its normal points to: here everything above the bridge
                // of the nose, so the eyes stay free.
                mask.Soft(0.004f).Cut(new(0, 1.652f, 0.1f), new(0, 1, -0.16f));
                Skinned(mask, 0.0075f, 150, hidden: p => skull.Distance(p) < -0.006f).Onto(s, Carry);
                return Hood(s, f.With(Color.Lerp(cloth, Color.Black, 0.25f)), Color.Lerp(cloth, Color.Black, 0.4f));
            case "fisher":
                // A knitted cap with a rolled rim.
                f.Ball(0, 1.735f, -0.024f, 0.095f, 0.09f, 0.112f)
                    .Soft(0.02f)
                    .Ball(0.006f, 1.822f, -0.045f, 0.03f, 0.022f, 0.034f)
                    .Soft(0.004f)
                    .Cut(new(0, 1.742f, 0), new(0, -1, 0.28f));
                Skinned(f, 0.008f, 180, shade: skull).Onto(s, Carry);
                // The rim uses the plane of the cut, 1 cm higher, so it hides the cut edge. Both
                // tilt: the cut lies at about 1.764 over the forehead (z 0.08) and 1.706 at the
                // back (z -0.13).
                Tailor.Band(s, f, new(0, 1.752f, 0), new(0, 1, -0.28f), 0.03f, 0.007f, Color.Lerp(cloth, trim, 0.45f), 14);
                return f.Soft(0).Ball(0, 1.9f, 0, 0.3f, 0.15f, 0.3f);
            case "guard":
                // A round helmet with a rim, a ridge and a nose guard.
                f.With(metal)
                    .Ball(0, 1.722f, -0.016f, 0.1f, 0.104f, 0.115f)
                    .Soft(0.01f)
                    .Carve(0, 1.64f, 0.1f, 0.074f, 0.09f, 0.09f)
                    .Soft(0.004f)
                    .Cut(new(0, 1.655f, 0), new(0, -1, 0.3f));
                // Ridge and nose guard are added after the opening for the face is carved, or the
                // carving would take the nose guard away.
                f.Soft(0.008f)
                    .Strand([new(0, 1.72f, 0.098f), new(0, 1.8f, 0.065f), new(0, 1.826f, -0.016f), new(0, 1.78f, -0.1f)], 0.01f, 0.01f);
                // The trim shows only as a band 3 cm high, because metal is painted again above
                // it. The term with p.Z raises the band towards the front.
                Skinned(f, 0.0075f, 300)
                    .Region(metal, p => 1.715f - p.Y + (p.Z + 0.02f) * 0.1f, true)
                    .Region(trim, p => p.Y - 1.715f - (p.Z + 0.02f) * 0.1f)
                    .Region(metal, p => p.Y - 1.745f - (p.Z + 0.02f) * 0.1f, true)
                    .Onto(s, Carry);
                s.Bone = Head;
                s.With(C("a83232"))
                    .Tube(
                        new(0, 1.815f, 0.02f),
                        new(0, 1.8f, -0.17f),
                        [(0, 0.012f), (0.3f, 0.038f), (0.7f, 0.032f), (1, 0.005f)],
                        7,
                        flat: 0.55f
                    );
                return f.Soft(0).Ball(0, 1.9f, 0, 0.3f, 0.175f, 0.3f);
            case "druid":
                // Antlers on a wreath.
                f.With(C("7a5c40")).Soft(0.004f);
                foreach (var x in Both)
                    f.Strand(
                            [
                                new(x * 0.06f, 1.76f, 0.03f),
                                new(x * 0.1f, 1.83f, 0),
                                new(x * 0.16f, 1.88f, -0.02f),
                                new(x * 0.17f, 1.97f, 0),
                            ],
                            0.013f,
                            0.004f
                        )
                        .Strand([new(x * 0.1f, 1.835f, 0), new(x * 0.095f, 1.89f, 0.03f), new(x * 0.1f, 1.93f, 0.035f)], 0.009f, 0.003f)
                        .Strand(
                            [new(x * 0.155f, 1.88f, -0.018f), new(x * 0.2f, 1.9f, -0.03f), new(x * 0.225f, 1.95f, -0.03f)],
                            0.008f,
                            0.003f
                        );
                Skinned(f, 0.0055f, 220).Onto(s, Carry);
                s.Bone = Head;
                for (var i = 0; i < 11; i++)
                {
                    // Eleven leaves stand on an ellipse around the head, starting at the front.
                    // Odd ones end 8 mm higher, and every third, from the first on, has the
                    // lighter green.
                    var (sine, cosine) = MathF.SinCos(i * MathF.Tau / 11);
                    s.With(C(i % 3 == 0 ? "a8c060" : "5a8a3c"))
                        .Tube(
                            new(sine * 0.09f, 1.746f, -0.016f + cosine * 0.106f),
                            new(sine * 0.112f, 1.778f + i % 2 * 0.008f, -0.018f + cosine * 0.126f),
                            [(0, 0.016f), (0.5f, 0.018f), (1, 0.002f)],
                            4,
                            flat: 0.35f,
                            closed: false
                        );
                }
                // Antlers and leaves enclose no hair, so there is no cover and the hair is made in
                // full.
                return null;
            case "slayer" when !face.Woman:
                Tailor.Band(s, skull, new(0, 1.727f, 0), new(0, 1, -0.16f), 0.019f, 0.005f, Color.Lerp(cloth, C("ff4a3a"), 0.3f), 16);
                return null;
            case "ranger" when face.Woman:
                Tailor.Band(s, skull, new(0, 1.735f, 0), new(0, 1, -0.2f), 0.012f, 0.005f, trim, 16);
                s.Bone = Head;
                // The number y moves the tip back on all three axes, not just in height: the first
                // feather ends at (0.125, 1.85, -0.14), the second at (0.105, 1.83, -0.16).
                foreach (var (y, paint) in (ReadOnlySpan<(float, string)>)[(0, "e8e2d0"), (0.02f, "c8442e")])
                    s.With(C(paint))
                        .Tube(
                            new(0.094f, 1.735f, -0.02f),
                            new(0.125f - y, 1.85f - y, -0.14f - y),
                            [(0, 0.003f), (0.4f, 0.016f), (1, 0.002f)],
                            5,
                            flat: 0.2f
                        );
                return null;
            case "berserker":
                if (face.Locks == "crest")
                    return null;
                Tailor.Band(s, skull, new(0, 1.732f, 0), new(0, 1, -0.12f), 0.03f, 0.006f, leather, 16);
                f.With(C("e4dac4")).Soft(0.004f);
                foreach (var x in Both)
                    f.Strand(
                        [
                            new(x * 0.085f, 1.745f, 0.005f),
                            new(x * 0.15f, 1.77f, 0),
                            new(x * 0.185f, 1.83f, 0.015f),
                            new(x * 0.165f, 1.9f, 0.04f),
                        ],
                        0.031f,
                        0.004f
                    );
                // Darkens the horns at the root: 0.85 up to 9 cm from the middle, fading to
                // nothing at 15 cm.
                f.Tint(C("6a4a34"), p => Ramp(0.15f, 0.09f, MathF.Abs(p.X)) * 0.85f);
                Skinned(f, 0.0075f, 150).Onto(s, Carry);
                s.Bone = Head;
                foreach (var x in Both)
                    s.With(metal).Ball(x * 0.098f, 1.745f, 0.003f, 0.018f, 0.036f, 0.036f, 7, 5);
                return null;
        }
        return null;
    }

    /// <summary>A hood that is up. Only the hair in front shows below it.</summary>
    static Flesh Hood(Shape s, Flesh f, Color rim)
    {
        f.Ball(0, 1.7f, -0.025f, 0.106f, 0.124f, 0.126f)
            .Soft(0.04f)
            .Bone(new(0, 1.63f, -0.045f), new(0, 1.48f, -0.03f), 0.093f, 0.1f)
            .Strand([new(0, 1.77f, -0.1f), new(0, 1.745f, -0.165f), new(0, 1.69f, -0.2f)], 0.055f, 0.012f);
        // The hollow is carved after all outer shapes are joined, since a shape added later would
        // fill it again. The second carving opens the front for the face, and the cut ends the
        // hood at 1.5.
        f.Soft(0.006f)
            .Carve(0, 1.695f, 0.015f, 0.095f, 0.112f, 0.115f)
            .Soft(0.012f)
            .Carve(0, 1.655f, 0.105f, 0.075f, 0.108f, 0.1f)
            .Soft(0)
            .Cut(new(0, 1.5f, 0), -Vector3.UnitY);
        // The rim is the front edge, from z 0.056 at eye level and a little further back above and
        // below. Below 1.555 the value -1 keeps the cloth colour.
        Skinned(f, 0.0075f, 320, depth: 0.85f)
            .Region(rim, p => p.Y > 1.555f ? p.Z - 0.056f + MathF.Abs(p.Y - 1.69f) * 0.12f : -1)
            .Onto(s, Carry);
        return new Flesh { Melt = 0 }
            .Ball(0, 1.7f, -0.05f, 0.11f, 0.13f, 0.115f)
            .Ball(0, 1.9f, 0, 0.3f, 0.162f, 0.3f);
    }
}
