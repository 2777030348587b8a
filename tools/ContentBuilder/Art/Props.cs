/*
 * Models the props of a scene in code, from boxes, tubes, balls and rocks around an origin at
 * ground level. Paint picks a prop by its kind and draws it into the caller's shape, handing
 * buildings to House, roofs to Roof and barriers to Barriers. Footprint gives the width and depth
 * for a kind. A colour chosen by With holds until the next With, so the order of calls decides
 * what is painted how.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Houses, trees and all the small things that make a place.</summary>
static class Props
{
    static Color C(string hex) => Humans.Hex(hex);

    /// <summary>
    /// The sizes are listed by hand, not measured, so a changed model in Paint may need a change
    /// here. They are not outer limits: a big house has walls 9 wide, a footprint of 9.4 and a roof
    /// of 10.1. A kind that isn't listed, such as pier, gets (0, 0).
    /// </summary>
    public static (float Width, float Depth) Footprint(string kind, bool big) => kind switch
    {
        "house" => big ? (9.4f, 7.2f) : (6.6f, 5.4f), "smithy" => (6.4f, 5), "well" => (2.1f, 2.1f), "stall" => (3, 1.8f), "lamp" => (0.3f, 0.3f), "hay" => (1.6f, 1.6f), "cart" => (1.6f, 2.8f),
        "tent" => (3.2f, 3.2f), "fire" => (1.2f, 1.2f), "crates" => (2, 1.6f), "ruin" => (1.3f, 1.3f), "altar" => (2.4f, 1.6f), "banner" => (0.3f, 0.3f), "palisade" or "thorns" => (4.2f, 0.7f), _ => (0, 0),
    };

    /// <summary>
    /// Returns false for an unknown kind, with nothing painted. Only house reads big. The roof and
    /// cloth values are hex colours, with a fallback when the key is missing.
    /// </summary>
    public static bool Paint(Shape s, string kind, Dictionary<string, string> values, bool big)
    {
        switch (kind)
        {
            case "house": House(s, big ? 9 : 6.2f, big ? 6.8f : 5, big ? 3.6f : 2.9f, values.GetValueOrDefault("roof", "9a4a36")); break;
            case "smithy":
                // The smithy borrows House with fixed sizes and its own roof colour, then adds
                // pieces at x -3.6 and 3.6, outside the walls, which end at 2.9.
                House(s, 5.8f, 4.4f, 2.8f, "55504a");
                s.With(C("6d6a66")).Box(-3.6f, 0.55f, 0.6f, 1.5f, 1.1f, 1.5f, 0.85f).With(C("ff8a3a")).Box(-3.6f, 1.12f, 0.6f, 0.9f, 0.08f, 0.9f).With(C("5c5a58")).Box(-3.6f, 2.9f, 0, 0.9f, 3.6f, 0.7f, 0.75f);
                s.With(C("5a4030")).Tube(new(3.6f, 0, 1.6f), new(3.6f, 0.55f, 1.6f), [(0, 0.35f), (1, 0.32f)], 8).With(C("4a4e55")).Box(3.6f, 0.72f, 1.6f, 0.9f, 0.3f, 0.3f, 1.2f).Box(3.6f, 0.6f, 1.6f, 0.3f, 0.2f, 0.25f);
                break;
            case "well":
                for (var i = 0; i < 12; i++) { var a = i * MathF.Tau / 12; s.With(C(i % 2 == 0 ? "8b8a86" : "9a9890")).Box(MathF.Cos(a) * 0.9f, 0.45f, MathF.Sin(a) * 0.9f, 0.46f, 0.9f, 0.46f); }
                // The last With on this line sets the colour of the posts that the loop below
                // paints.
                s.With(C("2a4a5c")).Tube(new(0, 0.35f, 0), new(0, 0.4f, 0), [(0, 0.85f), (1, 0.85f)], 12).With(C("6b4f38"));
                foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.Box(x * 0.85f, 1.25f, 0, 0.14f, 2.5f, 0.14f);
                s.With(C("8a4a38"));
                Roof(s, 0, 2.45f, 0, 2.5f, 1.9f, 0.8f);
                s.With(C("7a5a40")).Tube(new(-0.8f, 2, 0), new(0.8f, 2, 0), [(0, 0.08f), (1, 0.08f)], 6).Tube(new(0, 1.15f, 0), new(0, 1.45f, 0), [(0, 0.15f), (1, 0.18f)], 8);
                break;
            case "stall":
                s.With(C("7a5c40"));
                foreach (var (x, z) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (-1, 1), (1, 1)]) s.Box(x * 1.3f, 1.15f, z * 0.75f, 0.1f, 2.3f, 0.1f);
                s.Box(0, 0.85f, 0.35f, 2.7f, 0.12f, 0.9f).Box(0, 0.42f, 0.75f, 2.6f, 0.8f, 0.06f);
                // Seven strips of 0.4, centred from -1.2 to 1.2, close up into an awning 2.8 wide.
                // Even strips take the cloth colour, so it lies on both outer edges.
                for (var i = 0; i < 7; i++) s.With(i % 2 == 0 ? C(values.GetValueOrDefault("cloth", "c8584a")) : C("efe6d2")).Box(-1.2f + i * 0.4f, 2.42f, 0, 0.4f, 0.08f, 2.1f);
                for (var i = 0; i < 6; i++) s.With(C(new[] { "d8a23a", "a83a3a", "6a9a4a" }[i % 3])).Ball(-1 + i * 0.4f, 0.98f, 0.35f + i % 2 * 0.2f, 0.11f, 0.1f, 0.11f, 7, 5);
                break;
            case "lamp":
                s.With(C("4a4238")).Tube(new(0, 0, 0), new(0, 2.7f, 0), [(0, 0.09f), (1, 0.06f)], 6).Box(0.25f, 2.65f, 0, 0.6f, 0.07f, 0.07f).With(C("ffd98a")).Box(0.5f, 2.4f, 0, 0.22f, 0.3f, 0.22f, 0.8f).With(C("3a342c")).Box(0.5f, 2.58f, 0, 0.32f, 0.08f, 0.32f, 0.4f);
                break;
            case "hay": s.With(C("d8b458")).Tube(new(0, 0, 0), new(0, 1.5f, 0), [(0, 0.85f), (0.4f, 0.8f), (0.8f, 0.45f), (1, 0.05f)], 9); break;
            case "cart":
                s.With(C("7d5f42")).Box(0, 0.85f, 0, 1.3f, 0.12f, 2.2f).Box(-0.65f, 1.1f, 0, 0.08f, 0.45f, 2.2f).Box(0.65f, 1.1f, 0, 0.08f, 0.45f, 2.2f).Box(0, 1.1f, -1.1f, 1.3f, 0.45f, 0.08f);
                // Wheels are short tubes along x. Their centre is as high as their radius, 0.5, so
                // they touch the ground. The hub spans 0.74 to 0.9 and the wheel 0.75 to 0.85, so
                // the hub sticks out on both sides.
                foreach (var x in (ReadOnlySpan<int>)[-1, 1]) s.With(C("5a4330")).Tube(new(x * 0.75f, 0.5f, -0.2f), new(x * 0.85f, 0.5f, -0.2f), [(0, 0.5f), (1, 0.5f)], 12).With(C("8a8a8a")).Tube(new(x * 0.74f, 0.5f, -0.2f), new(x * 0.9f, 0.5f, -0.2f), [(0, 0.1f), (1, 0.1f)], 6);
                s.With(C("5a4330")).Tube(new(-0.4f, 0.8f, 1.1f), new(-0.3f, 0.35f, 2.4f), [(0, 0.05f), (1, 0.04f)], 5).Tube(new(0.4f, 0.8f, 1.1f), new(0.3f, 0.35f, 2.4f), [(0, 0.05f), (1, 0.04f)], 5);
                s.With(C("b8924a")).Ball(0, 1.1f, 0.2f, 0.5f, 0.4f, 0.7f, 8, 5);
                break;
            case "tent":
                s.With(C("b09468"));
                var peak = new Vector3(0, 2.3f, 0);
                // Seven of eight panels are made, and the missing one is the way in. It spans
                // about -11 to 34 degrees from +Z, so the tent opens roughly to the front.
                for (var i = 0; i < 7; i++) { var (a, b) = (i * MathF.Tau / 8 + 0.6f, (i + 1) * MathF.Tau / 8 + 0.6f); s.With(C(i % 2 == 0 ? "b09468" : "9a7f58")).Outward(new(0, 1, 0), peak, new(MathF.Sin(a) * 1.8f, 0, MathF.Cos(a) * 1.8f), new(MathF.Sin(b) * 1.8f, 0, MathF.Cos(b) * 1.8f)); }
                s.With(C("5a4330")).Tube(new(0, 0, 0), new(0, 2.6f, 0), [(0, 0.05f), (1, 0.04f)], 5);
                break;
            case "fire":
                // Nine steps of 0.7 radians make 6.3, close to a full turn of 6.28, so the ring of
                // stones closes evenly.
                for (var i = 0; i < 9; i++) { var a = i * 0.7f; s.With(C("77736c")).Rock(new(MathF.Cos(a) * 0.6f, 0.08f, MathF.Sin(a) * 0.6f), new(0.17f, 0.13f, 0.16f), i, 6, 4); }
                for (var i = 0; i < 4; i++) { var a = i * 0.8f; s.With(C("4a3526")).Tube(new(MathF.Cos(a) * 0.4f, 0.08f, MathF.Sin(a) * 0.4f), new(-MathF.Cos(a) * 0.2f, 0.35f, -MathF.Sin(a) * 0.2f), [(0, 0.07f), (1, 0.06f)], 5); }
                break;
            case "crates": s.With(C("8a6b48")).Box(-0.5f, 0.4f, 0, 0.8f, 0.8f, 0.8f).Box(0.45f, 0.35f, 0.2f, 0.7f, 0.7f, 0.7f).Box(-0.1f, 1.1f, 0.05f, 0.6f, 0.6f, 0.6f).With(C("6b5138")).Tube(new(0.6f, 0, -0.7f), new(0.6f, 0.9f, -0.7f), [(0, 0.28f), (0.5f, 0.34f), (1, 0.28f)], 9); break;
            case "ruin":
                s.With(C("9a9a94")).Box(0, 0.2f, 0, 1.3f, 0.4f, 1.3f).Tube(new(0, 0.4f, 0), new(0.08f, 3.1f, 0.05f), [(0, 0.44f), (0.1f, 0.4f), (0.9f, 0.37f), (1, 0.42f)], 9).With(C("8a8c84")).Rock(new(0.1f, 3.2f, 0.05f), new(0.45f, 0.25f, 0.45f), 4).Rock(new(1.2f, 0.2f, 0.5f), new(0.45f, 0.32f, 0.4f), 5).With(C("5f8a4a")).Rock(new(0.2f, 0.42f, 0.4f), new(0.4f, 0.1f, 0.35f), 6);
                break;
            case "altar": s.With(C("8d8f8a")).Box(0, 0.25f, 0, 2.6f, 0.5f, 1.8f).Box(0, 0.8f, 0, 1.7f, 0.7f, 1).Box(0, 1.22f, 0, 2.2f, 0.18f, 1.3f).With(C("7fd8ff")).Tube(new(0, 1.5f, 0), new(0, 2.2f, 0), [(0, 0.02f), (0.4f, 0.2f), (1, 0.01f)], 6); break;
            case "banner": s.With(C("5a4330")).Tube(new(0, 0, 0), new(0, 3.8f, 0), [(0, 0.06f), (1, 0.045f)], 6).Tube(new(-0.5f, 3.6f, 0), new(0.5f, 3.6f, 0), [(0, 0.035f), (1, 0.035f)], 5).With(C("2f5a7a")).Box(0, 2.7f, 0.03f, 0.85f, 1.7f, 0.03f, 1).With(C("e0b95e")).Ball(0, 2.85f, 0.055f, 0.2f, 0.2f, 0.02f, 8, 5); break;
            // Footprint lists the same width of 4.2 for both barriers; change them together.
            case "palisade": Barriers.Logs(s, 4.2f); break;
            case "thorns": Barriers.Thorns(s, 4.2f); break;
            case "pier":
                // The first four planks sink by only 0.015 each, from 0.05 to 0.005, and the later
                // ones by 0.12, down to -0.355. Planks 0.95 long at steps of 1.05 leave gaps of
                // 0.1.
                for (var i = 0; i < 7; i++) s.With(C(i % 2 == 0 ? "8a6f50" : "7d6347")).Box(0, 0.05f - i * 0.12f + 0.35f * MathF.Min(i, 3) * 0.3f, i * 1.05f, 2, 0.1f, 0.95f);
                break;
            default: return false;
        }
        return true;
    }

    /// <summary>
    /// Makes a closed gable roof in the colour already set. The eaves lie at y and the ridge runs
    /// along x, height above them. The ridge ends at 0.96 of the half width, so the end faces lean
    /// in: a width of 7.3 gives 3.504 instead of 3.65.
    /// </summary>
    static void Roof(Shape s, float x, float y, float z, float width, float depth, float height)
    {
        var (w, d) = (width / 2, depth / 2);
        Vector3 a = new(x - w, y, z - d), b = new(x - w, y, z + d), c = new(x + w, y, z + d), e = new(x + w, y, z - d), l = new(x - w * 0.96f, y + height, z), r = new(x + w * 0.96f, y + height, z);
        // Outward gets this point with each triangle as the reference for its outer side, so it
        // must stay inside the roof.
        var inside = new Vector3(x, y + height * 0.3f, z);
        s.Outward(inside, b, c, l); s.Outward(inside, c, r, l);
        s.Outward(inside, e, a, r); s.Outward(inside, a, l, r);
        s.Outward(inside, a, b, l); s.Outward(inside, c, e, r);
        // The underside is needed because the eaves hang past the walls and can be seen from
        // below.
        s.Outward(inside, a, e, b); s.Outward(inside, e, c, b);
    }

    /// <summary>Plaster between timber, a roof with an overhang, a door towards the front.</summary>
    static void House(Shape s, float width, float depth, float wall, string roof)
    {
        // Walls stand from 0.6 to 0.6 + wall. Timbers and openings are placed from those heights
        // and from the half sizes w and d; the front is +Z.
        var (w, d) = (width / 2, depth / 2);
        // The base is 1.1 high around 0.15, so it reaches from -0.4 to 0.7: into the ground, and
        // 0.1 up the walls, which leaves no gap at either end.
        s.With(C("8a8781")).Box(0, 0.15f, 0, width + 0.3f, 1.1f, depth + 0.3f).With(C("e3d6bb")).Box(0, 0.6f + wall / 2, 0, width, wall, depth);
        s.With(C("5f4631"));
        foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(-w, -d), (w, -d), (-w, d), (w, d)]) s.Box(x, 0.6f + wall / 2, z, 0.26f, wall, 0.26f);
        foreach (var z in (ReadOnlySpan<float>)[-d, d]) { s.Box(0, 0.7f, z, width, 0.2f, 0.24f).Box(0, 0.6f + wall, z, width, 0.24f, 0.26f).Box(-w * 0.45f, 0.6f + wall / 2, z, 0.18f, wall, 0.22f).Box(w * 0.45f, 0.6f + wall / 2, z, 0.18f, wall, 0.22f); }
        foreach (var x in (ReadOnlySpan<float>)[-w, w]) s.Box(x, 0.7f, 0, 0.24f, 0.2f, depth).Box(x, 0.6f + wall, 0, 0.26f, 0.24f, depth).Box(x, 0.6f + wall / 2, 0, 0.22f, wall, 0.18f);
        s.With(C("d9caa8"));
        foreach (var x in (ReadOnlySpan<float>)[-w + 0.05f, w - 0.05f]) s.Outward(new(0, wall, 0), new(x, 0.6f + wall, -d), new(x, 0.6f + wall, d), new(x, wall + 0.5f + depth * 0.52f, 0));
        s.With(C(roof)).Variety = 0.1f;
        // The roof starts 0.15 below the top of the walls and is larger by 1.1 and 1.3, so the
        // wall tops are tucked into it.
        Roof(s, 0, 0.45f + wall, 0, width + 1.1f, depth + 1.3f, depth * 0.62f);
        // Variety stays on the shape, so the roof's 0.1 is taken back here. This is a constant and
        // not the value from before the call.
        s.Variety = 0.06f;
        s.With(C("4a3424")).Box(0, 0.6f + 1.0f, d + 0.06f, 1.15f, 2.0f, 0.1f).With(C("c8a24c")).Ball(0.38f, 1.55f, d + 0.14f, 0.05f, 0.05f, 0.04f, 6, 4).With(C("8a8781")).Box(0, 0.35f, d + 0.6f, 1.8f, 0.5f, 0.9f).Box(0, 0.12f, d + 1.2f, 2.1f, 0.3f, 0.6f);
        // Frame, pane and bar are layers whose front faces lie at d + 0.09, 0.12 and 0.15. The
        // steps keep them from sharing a plane, where they would flicker.
        foreach (var x in (ReadOnlySpan<float>)[-w * 0.68f, w * 0.68f]) s.With(C("5f4631")).Box(x, 0.6f + wall * 0.55f, d + 0.04f, 0.95f, 1.0f, 0.1f).With(C("f4cf7a")).Box(x, 0.6f + wall * 0.55f, d + 0.07f, 0.72f, 0.78f, 0.1f).With(C("5f4631")).Box(x, 0.6f + wall * 0.55f, d + 0.13f, 0.06f, 0.78f, 0.04f).With(C("b8584a")).Box(x, 0.6f + wall * 0.55f - 0.62f, d + 0.18f, 0.9f, 0.16f, 0.22f);
        // The top ends at wall + depth * 0.55 + 1.2, which is 0.75 - depth * 0.07 above the ridge:
        // 0.4 for a depth of 5. From a depth of about 10.7 the chimney would no longer rise above
        // it.
        s.With(C("8b7f76")).Box(w * 0.5f, wall + depth * 0.55f, -d * 0.3f, 0.75f, 2.4f, 0.75f, 0.9f);
    }
}
