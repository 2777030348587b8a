/*
 * Builds the wyvern as three models in the bundle "ent_object": one with neck, head, trunk and
 * saddle, and one for each wing. Neck also calls Trunk, so the whole body is a single model.
 * Forward is positive z, and limbs that come in pairs are drawn with a side of -1 or 1 that
 * mirrors x. Bodies are chains of tubes along a list of points, with a list of thicknesses beside
 * it.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The wyvern that carries travellers. Players see it from behind during the flight.</summary>
static class Wyverns
{
    static readonly Color Hide = C("4c5a4a"),
        Belly = C("a89468"),
        Skin = C("7a4a3a"),
        Horn = C("d8ccb0"),
        Leather = C("5a3a24");

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_object");
        Models.Still(bundle, "wyvern_neck", Neck, "ent_object");
        Models.Still(bundle, "wyvern_wing_l", shape => Wing(shape, -1), "ent_object");
        Models.Still(bundle, "wyvern_wing_r", shape => Wing(shape, 1), "ent_object");
    }

    static void Neck(Shape shape)
    {
        // Both lists must have the same length. The first point and thickness equal those in
        // Trunk, so neck and back join without a step.
        Vector3[] spine = [new(0, -0.5f, -1.2f), new(0, -0.12f, 0), new(0, 0.02f, 1), new(0, 0.26f, 1.8f), new(0, 0.4f, 2.5f)];
        float[] thick = [0.62f, 0.5f, 0.34f, 0.25f, 0.2f];
        for (var i = 1; i < spine.Length; i++)
        {
            shape.With(Hide).Tube(spine[i - 1], spine[i], [(0, thick[i - 1]), (1, thick[i])], 10);
            // Spikes run down the neck.
            for (var s = 0; s < 3; s++)
            {
                // Spikes stand at 0, 1/3 and 2/3 of a piece, so the next piece's first one doesn't
                // double the last. The height uses the thinner end of the piece, which sinks their
                // roots into the hide.
                var root = Vector3.Lerp(spine[i - 1], spine[i], s / 3f) + new Vector3(0, thick[i] * 0.92f, 0);
                shape.With(Horn).Tube(root, root + new Vector3(0, 0.17f, -0.1f), [(0, 0.045f), (1, 0)], 5);
            }
        }
        Trunk(shape);
        shape.With(Hide).Ball(0, 0.44f, 2.72f, 0.24f, 0.2f, 0.34f);
        shape.With(Hide).Ball(0, 0.36f, 3.06f, 0.15f, 0.12f, 0.32f);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            shape.With(Horn).Tube(new(side * 0.14f, 0.56f, 2.6f), new(side * 0.34f, 0.86f, 2.14f), [(0, 0.06f), (0.6f, 0.04f), (1, 0)], 6);
            shape.With(Leather).Tube(new(side * 0.2f, 0.4f, 2.8f), new(side * 0.32f, 0.3f, 0.1f), [(0, 0.018f), (1, 0.018f)], 5);
        }
    }

    /// <summary>Back, hind legs and tail, and the saddle between neck and wings.</summary>
    static void Trunk(Shape shape)
    {
        Vector3[] spine =
        [
            new(0, -0.5f, -1.2f),
            new(0, -0.56f, -2),
            new(0, -0.46f, -2.9f),
            new(0, -0.3f, -3.9f),
            new(0, -0.22f, -4.9f),
            new(0, -0.26f, -5.8f),
        ];
        float[] thick = [0.62f, 0.5f, 0.3f, 0.18f, 0.1f, 0.02f];
        for (var i = 1; i < spine.Length; i++)
        {
            shape.With(Hide).Tube(spine[i - 1], spine[i], [(0, thick[i - 1]), (1, thick[i])], 10);
            // Here one spike stands at the front end of each piece, so it takes the thickness of
            // that end.
            var root = spine[i - 1] + new Vector3(0, thick[i - 1] * 0.92f, 0);
            shape.With(Horn).Tube(root, root + new Vector3(0, 0.2f, -0.14f), [(0, 0.05f), (1, 0)], 5);
        }
        // The tail ends in a fin.
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            // The flat fin is drawn twice, with the first point once above and once below it, to
            // cover both of its sides.
            foreach (var above in (ReadOnlySpan<float>)[-1, 1])
                shape
                    .With(Skin)
                    .Outward(new(side, -0.26f - above, -5.6f), new(0, -0.24f, -5), new(side * 0.55f, -0.2f, -5.9f), new(0, -0.26f, -6.1f));
            // The lower leg starts at the end point and thickness of the upper leg; move both
            // together.
            shape
                .With(Hide)
                .Tube(new(side * 0.36f, -0.7f, -1.7f), new(side * 0.5f, -1.05f, -2.5f), [(0, 0.26f), (1, 0.11f)], 7)
                .Tube(new(side * 0.5f, -1.05f, -2.5f), new(side * 0.46f, -0.95f, -3.2f), [(0, 0.11f), (1, 0.06f)], 7);
        }
        shape.With(Leather).Ball(0, 0.3f, 0.62f, 0.24f, 0.12f, 0.34f, 10, 6).Ball(0, 0.42f, 0.34f, 0.2f, 0.14f, 0.06f, 9, 5);
    }

    static void Wing(Shape shape, int side)
    {
        // Only x is multiplied by the side, so the left and right wings are exact mirror images.
        Vector3 shoulder = new(side * 0.4f, -0.15f, 0.1f),
            elbow = new(side * 1.9f, 0.5f, -0.1f),
            wrist = new(side * 3.4f, 0.75f, 0.7f);
        shape.With(Hide).Tube(shoulder, elbow, [(0, 0.17f), (1, 0.11f)], 8).Tube(elbow, wrist, [(0, 0.11f), (1, 0.07f)], 8);
        Vector3[] tips =
        [
            new(side * 5.9f, 0.5f, 0.5f),
            new(side * 5.3f, 0.15f, -1.1f),
            new(side * 4, -0.05f, -2.1f),
            new(side * 2.2f, -0.2f, -2.3f),
            new(side * 0.5f, -0.4f, -1.6f),
        ];
        // Three fingers start at the wrist and the fourth at the elbow. The fifth tip has no
        // finger: it is only the corner where the skin ends near the body.
        for (var i = 0; i < 4; i++)
            shape.With(Hide).Tube(i < 3 ? wrist : elbow, tips[i], [(0, 0.05f), (1, 0.015f)], 5);
        // The joint from which the skin to each tip starts. The list is as long as tips, since the
        // loop also reads the entry after the current one.
        Vector3[] roots = [wrist, wrist, wrist, elbow, shoulder];
        for (var i = 0; i + 1 < tips.Length; i++)
        {
            // The skin between two fingers sags a little.
            var sag = (tips[i] + tips[i + 1]) / 2 * 0.86f + roots[i] * 0.14f - new Vector3(0, 0.08f, 0);
            // Two triangles meet at the sagging point, which pulls the rear edge inwards. The
            // third closes the gap where the joint changes, from wrist to elbow and from elbow to
            // shoulder; between two fingers of the wrist it has no area.
            foreach (
                var (a, b, c) in ((Vector3, Vector3, Vector3)[])
                    [(roots[i], tips[i], sag), (roots[i], sag, tips[i + 1]), (roots[i], tips[i + 1], roots[i + 1])]
            )
            {
                // The same triangle is laid twice, with the first point below it for one colour
                // and above it for the other, so that the two sides of the skin differ.
                shape.With(Skin).Outward(a - Vector3.UnitY, a, b, c);
                shape.With(Belly).Outward(a + Vector3.UnitY, a, b, c);
            }
        }
    }
}
