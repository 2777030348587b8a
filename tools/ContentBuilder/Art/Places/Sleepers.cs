/*
 * Builds the story's standing stone, whole or split, and its hearth on a Site. Props.Paint asks
 * one builder after another, so the result of Paint tells it whether the kind was found here. The
 * painters fill the site's Solid and Glow shapes, and Paint itself adds the block that stops
 * heroes. Brightness is drawn from the site's random numbers, which are seeded by position, so a
 * stone keeps its look until it is moved.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Objects of the story: the sleeping stones that hold hearts, and the hearth that burns one.</summary>
static class Sleepers
{
    static readonly Color Stone = C("9a9c94"),
        Dark = C("6f736c"),
        Moss = C("6a8f4a");

    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        if (kind == "sleeper")
        {
            // Just the presence of a key counts, not its value: "split" with the value "0" still
            // splits the stone.
            Sleeper(site, values.ContainsKey("split"));
            if (values.ContainsKey("ivy"))
                for (var side = 0; side < 6; side++)
                {
                    // The plants stand on an ellipse around the stone, each turned by its own
                    // angle. Side 1 is at x 0.54, z 0.21 with a yaw of 60.
                    var (sine, cosine) = MathF.SinCos(side * MathF.Tau / 6);
                    Houses.Ivy(site, sine * 0.62f, cosine * 0.42f, side * 60, 1.1f, 2.5f);
                }
            site.Block(0, 0, 1.7f, 1.4f, 2);
            return true;
        }
        if (kind == "hearth")
        {
            Hearth(site);
            site.Block(0, 0, 2.6f, 2.6f, 1);
            return true;
        }
        return false;
    }

    /// <summary>A standing stone, bent like a person asleep. A split one shows the hollow of its heart.</summary>
    static void Sleeper(Site site, bool split)
    {
        var s = site.Solid;
        for (var i = 0; i < 6; i++)
        {
            // Six steps of 1.13 add up to more than a full turn of 6.28, so the last gap is just
            // 0.63 and the ring looks uneven.
            var a = i * 1.13f;
            s.With(Stone.Light(site.Chance(0.7f, 1)))
                .Rock(new(MathF.Cos(a) * 0.95f, 0.06f, MathF.Sin(a) * 0.8f), new(0.28f, 0.17f, 0.22f), i + 3, 6, 4);
        }
        s.With(Moss).Rock(new(-0.3f, 0.65f, 0.44f), new(0.3f, 0.34f, 0.14f), 9).Rock(new(0.45f, 0.25f, 0.36f), new(0.3f, 0.2f, 0.2f), 5);
        if (!split)
        {
            // The axis leans towards +x, and the eyes below must follow it: at their height of
            // 2.22 it has reached about x 0.19, hence their centre at 0.2.
            s.With(Stone)
                .Tube(
                    new(0, -0.3f, 0),
                    new(0.26f, 3.1f, 0.14f),
                    [(0, 0.8f), (0.3f, 0.82f), (0.62f, 0.62f), (0.68f, 0.56f), (0.8f, 0.52f), (0.94f, 0.36f), (1, 0.08f)],
                    10,
                    flat: 0.72f
                )
                .With(Moss)
                .Rock(new(0.24f, 2.96f, 0.1f), new(0.36f, 0.16f, 0.28f), 4);
            // Two grooves that look like closed eyes.
            foreach (var side in (ReadOnlySpan<float>)[-1, 1])
                s.With(Dark)
                    .Tube(
                        new(0.2f + side * 0.09f, 2.22f, 0.52f),
                        new(0.2f + side * 0.32f, 2.27f, 0.42f),
                        [(0, 0.02f), (0.5f, 0.045f), (1, 0.02f)],
                        5
                    );
            return;
        }
        // The stump ends at a radius of 0.66, close to that of the whole stone at this height. The
        // second tube is the broken top, lying beside it.
        s.With(Stone)
            .Tube(new(0, -0.3f, 0), new(0.1f, 1.5f, 0.05f), [(0, 0.8f), (0.5f, 0.82f), (1, 0.66f)], 10, flat: 0.72f)
            .Tube(new(1.05f, 0.3f, 0.4f), new(2.3f, 0.14f, 1.1f), [(0, 0.56f), (0.6f, 0.46f), (1, 0.1f)], 9, flat: 0.75f);
        s.With(Dark.Light(0.5f)).Ball(0.1f, 1.49f, 0.05f, 0.42f, 0.07f, 0.3f, 11, 5);
        // Its top is at 1.58, just above the dark ball's 1.56, so the glow shows within a dark
        // rim.
        site.Glow.With(C("ff9a4a")).Ball(0.1f, 1.53f, 0.05f, 0.2f, 0.05f, 0.15f, 9, 4);
        // The hollow of the heart, open to the front.
        s.With(Stone.Light(1.15f)).Ball(0.08f, 0.98f, 0.47f, 0.47f, 0.5f, 0.13f, 13, 7);
        // Smaller than the pale ball but 0.03 further forward, so a pale rim remains around the
        // dark.
        s.With(Dark.Light(0.4f)).Ball(0.08f, 0.98f, 0.53f, 0.38f, 0.41f, 0.1f, 13, 7);
        site.Smoke(0.1f, 1.6f, 0.05f, 0.7f);
    }

    /// <summary>The hearth: round and knee-high, so that many can stand around it.</summary>
    static void Hearth(Site site)
    {
        for (var ring = 0; ring < 3; ring++)
        for (var i = 0; i < 13; i++)
        {
            // The middle ring is shifted by half a stone, so that joints don't line up.
            var a = (i + ring % 2 * 0.5f) * MathF.Tau / 13;
            site.Solid.With(Stone.Light(site.Chance(0.72f, 1.02f)))
                .Rock(new(MathF.Cos(a) * 1.08f, 0.12f + ring * 0.24f, MathF.Sin(a) * 1.08f), new(0.3f, 0.16f, 0.25f), i + ring * 5, 7, 5);
        }
        site.Solid.With(Dark.Light(0.5f)).Tube(new(0, 0, 0), new(0, 0.48f, 0), [(0, 0.95f), (1, 0.92f)], 12);
        for (var i = 0; i < 16; i++)
        {
            // The square root spreads the coals evenly over the disc instead of crowding the
            // middle. Coal 4 lies at 0.4, and the last at 0.77, within the core's 0.92.
            var (a, far) = (i * 2.4f, MathF.Sqrt(i / 16f) * 0.8f);
            site.Glow.With(C(i % 3 == 0 ? "ffc46a" : "ff7a2a"))
                .Rock(new(MathF.Cos(a) * far, 0.5f, MathF.Sin(a) * far), new(0.17f, 0.1f, 0.15f), i, 5, 3);
        }
        site.Fire(0, 0.5f, 0, 1.5f);
        site.Smoke(0, 2.2f, 0, 0.9f);
    }
}
