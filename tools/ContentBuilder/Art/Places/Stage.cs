/*
 * Makes the bundle ent_stage: a ground mesh from a height function, the hero's plinth, old stones,
 * a distant village, plants, two light textures and the template that joins them. One set of three
 * shapes collects the geometry of the sites, while their nodes and lights are gathered in separate
 * lists. Shapes keep their place and colour between calls, so the order of steps matters. Meshes
 * are taken from the shapes after the last painting, and the template refers to them by name.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The scene of the hero selection: a clearing among old stones, with the village in sight.</summary>
static class Stage
{
    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_stage");
        var (stone, leaves, glow) = (new Shape { Variety = 0.05f }, new Shape { Variety = 0.06f }, new Shape());
        // The ground is flat under the hero and rises behind.
        static float Height(float x, float z) =>
            z < 3 ? -0.12f : -0.12f + MathF.Sin(x * 0.21f) * 0.5f * MathF.Min(1, (z - 3) / 8) + MathF.Max(0, z - 12) * 0.16f;
        var ground = new Mesh { Name = "earth" };
        const int wide = 81,
            deep = 63;
        var (positions, normals, colors, faces) = (new List<Vector3>(), new List<Vector3>(), new List<uint>(), new List<int>());
        for (var i = 0; i < wide * deep; i++)
        {
            // Vertices run row by row, one metre apart, with x from -40 to 40 and z from -6 to 56.
            // The division is one of integers: vertex 81 starts the second row at x -40, z -5.
            var (x, z) = (i % wide - 40f, i / wide - 6f);
            var wave = MathF.Sin(x * 0.7f + z * 0.4f) + MathF.Sin(x * 1.9f - z * 1.3f) * 0.6f;
            // Distance to the edge of bare earth, negative inside. The earth is a winding path
            // with a half width of 1.9, joined with a circle of radius 4.6 around the hero. The
            // wave frays the edge by up to 0.56.
            var road = MathF.Min(MathF.Abs(x + 1 + MathF.Sin(z * 0.2f) * 2) - 1.9f, new Vector2(x, z).Length() - 4.6f) + wave * 0.35f;
            // Up to 0 it is earth, from 1.4 on grass. The wave stays between -1.6 and 1.6, so the
            // mix of the two greens stays between 0 and 1.
            var paint = Color.Lerp(C("b49a6c"), Color.Lerp(C("7da65a"), C("5f8a48"), (wave + 1.6f) / 3.2f), Math.Clamp(road / 1.4f, 0, 1));
            positions.Add(new(x, Height(x, z), z));
            // The slope is measured over two metres, hence the 2 for y. Height also answers beyond
            // the border, so border vertices need no case of their own.
            normals.Add(Maths.Unit(new Vector3(Height(x - 1, z) - Height(x + 1, z), 2, Height(x, z - 1) - Height(x, z + 1))));
            // Red is in the lowest byte and alpha in the highest. Channels must not exceed 1, or
            // they would spill into the next byte.
            colors.Add((uint)(paint.R * 255) | (uint)(paint.G * 255) << 8 | (uint)(paint.B * 255) << 16 | 0xff000000);
            // The last column and row start no cell. Vertex 0 gives the triangles 0, 81, 82 and 0,
            // 82, 1.
            if (i % wide + 1 < wide && i / wide + 1 < deep)
                faces.AddRange([i, i + wide, i + wide + 1, i, i + wide + 1, i + 1]);
        }
        (ground.Positions, ground.Normals, ground.Colors, ground.Triangles, ground.TexturePlaces) = (
            [.. positions],
            [.. normals],
            [.. colors],
            [.. faces],
            [.. positions.Select(place => new Vector2((place.X + 40) / (wide - 1), (place.Z + 6) / (deep - 1)))]
        );
        ground.FitBounds();
        // Bulge stays set on the shape: 0 holds for the two discs of the plinth, and 0.25 for the
        // stones after them.
        stone.Bulge = 0;
        stone
            .With(C("9a988f"))
            .Tube(new(0, -0.3f, 0), new(0, 0, 0), [(0, 2.1f), (0.5f, 2.05f), (1, 1.95f)], 26)
            .With(C("8a857a"))
            .Tube(new(0, -0.02f, 0), new(0, 0.012f, 0), [(0, 1.35f), (1, 1.35f)], 26);
        stone.Bulge = 0.25f;
        // This site is not kept, so just its geometry reaches the scene. A kind that adds nodes or
        // lights would lose them here.
        Props.Paint(
            new Site(stone, leaves, glow, Vector3.Zero, 0),
            "paving",
            new()
            {
                ["radius"] = "1.2",
                ["whole"] = "1",
                ["color"] = "bdb29a",
            }
        );
        for (var i = 0; i < 24; i++)
        {
            // Golden signs in a ring around the hero.
            stone.Move(0, 0.02f, 0, i * 15).With(C("d8b050")).Box(0, 0, 1.66f, 0.05f, 0.02f, 0.17f);
            // Every second sign gets a side stroke, in turn 0.05 further in (i = 0) and further
            // out (i = 2).
            if (i % 2 == 0)
                stone.Box(0.09f, 0, 1.66f + (i % 4 - 1) * 0.05f, 0.12f, 0.02f, 0.04f);
        }
        var (hangs, lights, lamps) = (
            new System.Text.StringBuilder(),
            new List<(Vector3 At, float Reach, Color Color)>(),
            new List<(Vector3 At, float Reach, Color Color)>()
        );
        foreach (
            var (x, z, yaw, kind) in (ReadOnlySpan<(float, float, float, string)>)
                [
                    (-2.6f, 15, 170, "arch"),
                    (-4.4f, 4, 10, "ruin"),
                    (4.6f, 4.4f, 70, "ruin"),
                    (-6.8f, 8, 130, "ruin"),
                    (7, 9.5f, 30, "ruin"),
                    (-3.3f, 3, 180, "banner"),
                    (3.4f, 3.1f, 180, "banner"),
                    (5.6f, 10, 200, "altar"),
                    (3.5f, 52, 170, "hall"),
                    (-7, 48, 160, "house"),
                    (11, 47, 205, "cottage"),
                    (-15, 52, 150, "cottage"),
                    (20, 51, 200, "inn"),
                    (-25, 50, 165, "mill"),
                ]
        )
        {
            // The site moves the shared shapes to its place on the slope. The hall at z 52 stands
            // about 6.6 high, which lifts the village into sight.
            var site = new Site(stone, leaves, glow, new(x, Height(x, z), z), yaw);
            Props.Paint(site, kind, []);
            hangs.Append(site.Lines());
            // Lines, lights and lamps must be fetched from each site, because they aren't part of
            // the shapes. Blocks are left out.
            lights.AddRange(site.Lights);
            lamps.AddRange(site.Lamps);
        }
        // The shapes still have the place of the last site, but plants are given in coordinates of
        // the scene.
        stone.Home();
        leaves.Home();
        // A fixed seed repeats the same plants at each build. One more draw anywhere below would
        // move those that follow.
        var random = new Random(5);
        var plants = new Plants(stone, leaves, leaves, random);
        for (var i = 0; i < 64; i++)
        {
            var (x, z) = ((random.NextSingle() - 0.5f) * 74, 9 + random.NextSingle() * 42);
            // Keeps a widening view open, 15 metres to each side at z 40, and leaves the village
            // free of trees.
            if (MathF.Abs(x) < 5 + z * 0.25f || z > 42)
                continue;
            plants.Grow((Tree)random.Next(3), new(x, Height(x, z), z), 0.9f + random.NextSingle() * 0.7f);
        }
        for (var i = 0; i < 160; i++)
            plants.Flower(
                new((random.NextSingle() - 0.5f) * 22, -0.12f, 2.6f + random.NextSingle() * 4),
                0.8f + random.NextSingle() * 0.5f,
                C(i % 3 == 0 ? "f6f2e6" : "f4d84a")
            );
        Models.Add(bundle, ground);
        Mesh[] stands = [stone.ToMesh("stone"), leaves.ToMesh("leaves")];
        // The ground has only one vertex a metre, so a finer texture holds its light. Flowers are too thin to shade it. Fires reach further
        // than elsewhere, because it is evening.
        const int across = (wide - 1) * 4,
            along = (deep - 1) * 4;
        var fires = lights.Concat(lamps).Select(fire => (fire.At, fire.Reach * 2.5f, fire.Color * 3));
        // The map covers 80 by 62 metres with four texels a metre, so 320 by 248. Its corner at
        // (-40, -6) must match the ground's TexturePlaces. The stronger fires are for this map
        // alone: Dirt below gets the lights as they are.
        var (shade, shine) = VertexAO.Map([stands[0]], Height, fires, new(-40, -6), (across, along), 0.25f);
        bundle.Add("texture", "shade", writer => AssetFiles.WriteTexture(writer, across, along, shade));
        bundle.Add("texture", "shine", writer => AssetFiles.WriteTexture(writer, across, along, shine));
        VertexAO.Dirt([stands], Height, lights, VertexAO.Buildings);
        build.ForLook("ent_stage", stands);
        foreach (var mesh in (ReadOnlySpan<Mesh>)[.. stands, glow.ToMesh("glow")])
            Models.Add(bundle, mesh);
        // The names after ent_stage| must match the meshes and textures added above. The blank
        // last line of the text ends the dust node's line, so the sites' nodes, indented by two
        // spaces, start on a line of their own as children of the stage.
        bundle.Add(
            "template",
            "ent_stage",
            """
            Node stage scene
              +StageAir
              Mesh earth Mesh=ent_stage|earth SharedMaterials=ent_common|terrain
                +LightMappedBlockV5 m_Lightmaps=ent_stage|shade,ent_stage|shine
              Mesh stone Mesh=ent_stage|stone SharedMaterials=ent_common|plain
              Mesh leaves Mesh=ent_stage|leaves SharedMaterials=ent_common|foliage
              Mesh glow Mesh=ent_stage|glow SharedMaterials=ent_common|glow
              Particles dust at=0,1.4,2 Loop=true Shape=Box BoxSize=14,3,8 StartSpeed=0.12 Life=5 Rate=9 StartSize=0.03 EndSize=0.05 StartColor=fff0c0aa EndColor=fff0c000

            """
                + hangs
                + (lights.Count > 0 ? "  Node fires\n    " + Site.Probes(lights) : "")
        );
    }
}
