/*
 * Builds the bundle of the stage scene: three meshes and a template that places them with drifting
 * dust. The ground, stone and leaf shapes collect their faces through the whole method and only
 * become meshes at its end, so new scenery must be painted before the ToMesh calls. Props and
 * trees take their height from the same local function as the ground, so they stand on it. The
 * template finds the meshes by bundle and name, so a rename must be made in both places.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A clearing among old stones where heroes are chosen.</summary>
static class Stage
{
    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_stage");
        var (stone, leaves) = (new Shape { Variety = 0.05f }, new Shape { Variety = 0.06f });
        // The ground rolls away behind him.
        static float Height(float x, float z) => z < 3 ? 0 : MathF.Sin(x * 0.21f) * 0.5f * MathF.Min(1, (z - 3) / 8) + MathF.Max(0, z - 12) * 0.16f;
        var ground = new Shape { Variety = 0.03f, LitFromAbove = true };
        for (var x = -40; x < 40; x += 2)
            for (var z = -6; z < 56; z += 2)
            {
                // Adding 1 tests the middle of a cell 2 wide, so the path winds around x = 0 and
                // widens into a round place of radius 5 at the origin.
                var path = MathF.Abs(x + 1 + MathF.Sin(z * 0.2f) * 2) < 2.2f || new Vector2(x + 1, z + 1).Length() < 5;
                ground.With(path ? Humans.Hex("a9936a") : Color.Lerp(Humans.Hex("6f9a50"), Humans.Hex("56803f"), (MathF.Sin(x * 0.7f + z * 0.4f) + 1) / 2));
                ground.Face(new(x, Height(x, z), z), new(x, Height(x, z + 2), z + 2), new(x + 2, Height(x + 2, z + 2), z + 2), new(x + 2, Height(x + 2, z), z));
            }
        stone.With(Humans.Hex("9a988f")).Tube(new(0, -0.3f, 0), new(0, 0, 0), [(0, 2.1f), (0.5f, 2.05f), (1, 1.95f)], 26).With(Humans.Hex("b5aa8c")).Tube(new(0, -0.02f, 0), new(0, 0.012f, 0), [(0, 1.5f), (1, 1.5f)], 26);
        foreach (var (x, z, kind) in (ReadOnlySpan<(float, float, string)>)[(-4.2f, 4, "ruin"), (4.4f, 4.6f, "ruin"), (-6.5f, 8, "ruin"), (7, 9.5f, "ruin"), (-3.2f, 2.4f, "banner"), (3.3f, 2.6f, "banner"), (2.2f, 13, "altar")])
        {
            Props.Paint(stone.Move(x, Height(x, z), z, x * 40), kind, [], false);
            stone.Home();
        }
        // The fixed seed gives the same scene on each run. Trees and plants draw from this one
        // sequence, so a change to the trees also moves the plants.
        var random = new Random(5);
        for (var i = 0; i < 64; i++)
        {
            var (x, z) = ((random.NextSingle() - 0.5f) * 74, 9 + random.NextSingle() * 42);
            // Keeps the view down the middle open, wider with distance: 5.72 to each side at z =
            // 9, and 9 at z = 50. Skipped places aren't replaced, so fewer than 64 trees may
            // stand.
            if (MathF.Abs(x) < 5 + z * 0.08f) continue;
            Props.Tree(stone, leaves, new(x, Height(x, z), z), 0.9f + random.NextSingle() * 0.7f, random, Humans.Hex("5f8a48"));
        }
        for (var i = 0; i < 120; i++) Props.Plant(leaves, new((random.NextSingle() - 0.5f) * 22, 0, 1.5f + random.NextSingle() * 4), 0.7f + random.NextSingle() * 0.5f, random, false);
        Models.Add(bundle, ground.ToMesh("earth"));
        Models.Add(bundle, stone.ToMesh("stone"));
        Models.Add(bundle, leaves.ToMesh("leaves"));
        bundle.Add("template", "stage", """
            Node stage
              Mesh earth Mesh=ent_stage|earth SharedMaterials=ent_common|terrain
              Mesh stone Mesh=ent_stage|stone SharedMaterials=ent_common|plain
              Mesh leaves Mesh=ent_stage|leaves SharedMaterials=ent_common|foliage
              Particles dust at=0,1.4,2 Loop=true Shape=Box BoxSize=14,3,8 StartSpeed=0.12 Life=5 Rate=9 StartSize=0.03 EndSize=0.05 StartColor=fff0c0aa EndColor=fff0c000

            """);
    }
}
