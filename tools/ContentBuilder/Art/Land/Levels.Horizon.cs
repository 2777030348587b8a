/*
 * Builds the two backdrops of a level as meshes and appends the node lines that place them in the
 * scene. Horizon runs Hills and then Mountains, which add their meshes to the same bundle and
 * write to the same text. Hills samples the level's own Height and PaintAt in world coordinates,
 * so its vertices need no offset. Mountains shapes rings from noise around the origin, and its
 * node moves them to the centre of the zone. Fixed seeds make the scatter and the ridges
 * repeatable.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// The view beyond the zone: wooded hills, and mountains that fade into the sky.
sealed partial class Level
{
    const float HillCell = 10,
        HillReach = 190;

    void Horizon(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        Hills(bundle, name, text);
        Mountains(bundle, name, text);
    }

    /// <summary>Hills that continue the ground with a coarser mesh. Where both overlap, the hills lie a little lower.</summary>
    void Hills(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        // With these constants cells is 39, so there are 40 vertices a side and t below runs
        // exactly from -1 to 1.
        var cells = (int)(HillReach * 2 / HillCell) + 1;
        var (mesh, woods) = (new Mesh { Name = "hills" }, new Shape());
        var (positions, normals, colors, faces) = (new List<Vector3>(), new List<Vector3>(), new List<uint>(), new List<int>());
        var random = new Random(19);
        var (plants, kinds) = (new Plants(woods, woods, woods, random), Kinds(Of("level").First(), "fir,fir,oak"));
        for (var i = 0; i <= cells; i++)
        for (var j = 0; j <= cells; j++)
        {
            // Cells get larger towards the outside.
            static float Spread(float t) => 300 + t * HillReach * (1 + t * t * 0.55f);
            // t = 0 gives 300, and t = 1 gives 300 + 190 * 1.55 = 594.5. Cells are nearly 10 wide
            // in the middle and about 25 at the rim.
            var (x, z) = (Spread(i * 2f / cells - 1), Spread(j * 2f / cells - 1));
            var away = MathF.Max(MathF.Abs(x - 300), MathF.Abs(z - 300));
            var height = Height(x, z);
            // The samples lie 8 apart and the higher coordinate is subtracted, so (slope.X, 8,
            // slope.Y) points up and away from the rise, and slope.Length() / 8 is the rise per
            // unit.
            var slope = new Vector2(Height(x - 4, z) - Height(x + 4, z), Height(x, z - 4) - Height(x, z + 4));
            positions.Add(new(x, height - (away < 152 ? 1.2f : 0), z));
            normals.Add(Maths.Unit(new Vector3(slope.X, 8, slope.Y)));
            var color = PaintAt(x, z, height, slope.Length() / 8).Color;
            color = Color.Lerp(color, C("4f7040"), 0.45f);
            colors.Add((uint)Byte(color.R) | (uint)Byte(color.G) << 8 | (uint)Byte(color.B) << 16 | 0xff000000);
            if (away < 152)
                continue;
            // Two tries for each vertex, up to 5.5 to either side of it, with noise deciding where
            // woods are dense. The draws come from one seeded sequence, which the plants were
            // given too, so one draw more or less changes the trees after it.
            for (var tree = 0; tree < 2; tree++)
            {
                var at = new Vector2(x + (random.NextSingle() - 0.5f) * 11, z + (random.NextSingle() - 0.5f) * 11);
                if (
                    random.NextSingle() < Smooth(0.35f, 0.6f, Noise(at.X * 0.03f, at.Y * 0.03f + 80))
                    && Height(at.X, at.Y) is < 62 and var foot
                )
                    plants.Distant(
                        woods,
                        new(at.X, foot - 0.5f, at.Y),
                        1.1f + random.NextSingle() * 0.6f,
                        kinds[random.Next(kinds.Length)]
                    );
            }
        }
        // Vertices are lowered out to 152, but a cell is dropped only if all four corners are
        // within 149. Cells that cross this limit stay, which leaves a lowered rim.
        for (var i = 0; i < cells; i++)
        for (var j = 0; j < cells; j++)
        {
            // With 40 vertices a row, i = 1 and j = 2 give a = 42 and b = 82, and so the triangles
            // 42, 43, 83 and 42, 83, 82.
            var a = i * (cells + 1) + j;
            var b = a + cells + 1;
            // Cells below the zone itself are never seen.
            if (
                new[] { a, a + 1, b, b + 1 }.All(corner =>
                    MathF.Max(MathF.Abs(positions[corner].X - 300), MathF.Abs(positions[corner].Z - 300)) < 149
                )
            )
                continue;
            faces.AddRange([a, a + 1, b + 1, a, b + 1, b]);
        }
        (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Triangles, mesh.TexturePlaces) = (
            [.. positions],
            [.. normals],
            [.. colors],
            [.. faces],
            new Vector2[positions.Count]
        );
        mesh.FitBounds();
        Models.Add(bundle, mesh);
        Models.Add(bundle, woods.ToMesh("woods"));
        text.Append(
            $"  Mesh hills tag=NoCull CastsShadow=false Mesh={name}|hills SharedMaterials=ent_common|terrain\n  Mesh woods tag=NoCull CastsShadow=false Mesh={name}|woods SharedMaterials=ent_common|woods\n"
        );
    }

    /// <summary>Three mountain chains. The farthest comes first, because only their order decides which hides which. A vertex's alpha is
    /// the haze in front of it.</summary>
    void Mountains(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        const int around = 240,
            rows = 6;
        var shape = new Shape();
        var sun = Maths.Unit(new Vector3(-0.62f, 0.5f, 0.6f));
        foreach (
            var (away, high, air, seed) in (ReadOnlySpan<(float, float, float, int)>)
                [(940, 250, 0.6f, 5), (720, 140, 0.46f, 23), (540, 78, 0.32f, 47)]
        )
        {
            // Noise along a circle has no seam.
            float Along(float angle, float often, float more = 0) =>
                Noise(MathF.Cos(angle) * often + seed + more, MathF.Sin(angle) * often + seed * 2 + more);
            // Folds noise into a sharp crest: 0.5 gives 1, 0.25 and 0.75 give 0.5, and 0 and 1
            // give 0.
            static float Crest(float noise) => 1 - MathF.Abs(noise * 2 - 1);
            float Ridge(float angle) =>
                high
                * (0.3f + 0.7f * Along(angle, 2.3f))
                * (0.42f + 0.5f * MathF.Pow(Crest(Along(angle, 6)), 1.4f) + 0.17f * Crest(Along(angle, 15)) + 0.05f * Along(angle, 37));
            // Row 0 is the foot, sunk to -70 and drawn in to 0.74 of the distance; row 5 is the
            // crest at about the full distance. The slope therefore leans away from the viewer in
            // the middle.
            Vector3 At(int s, int r)
            {
                var (angle, up) = (MathF.Tau * s / around, r / (rows - 1f));
                // Ridges run down from the crest and spread towards the foot.
                var spur = (Crest(Along(angle + 0.012f * (rows - r), 11, r * 0.22f)) - 0.5f) * (1 - up * 0.75f) * (r == 0 ? 0 : 1);
                var reach = away * (1 - (1 - up) * 0.26f - spur * 0.1f);
                return new(
                    MathF.Cos(angle) * reach,
                    r == 0 ? -70 : Ridge(angle) * MathF.Pow(up, 1.2f) * (1 + spur * 0.3f),
                    MathF.Sin(angle) * reach
                );
            }
            var first = shape.Count;
            for (var s = 0; s < around; s++)
            for (var r = 0; r < rows; r++)
            {
                var place = At(s, r);
                // Rows are clamped because they end at foot and crest. Segments need no clamp,
                // since At(-1, r) and At(240, r) are simply angles further round the circle.
                var normal = Maths.Unit(
                    Vector3.Cross(At(s, Math.Min(r + 1, rows - 1)) - At(s, Math.Max(r - 1, 0)), At(s + 1, r) - At(s - 1, r))
                );
                if (normal.Y < 0)
                    normal = -normal;
                // Height is measured against 170 for all three chains, not against their own
                // height. Before the noise, snow begins at 0.58 * 170, about 99, so a low chain
                // gets little or none.
                var up = place.Y / 170 + Along(MathF.Tau * s / around, 30, r) * 0.16f;
                shape.With(Color.Lerp(Color.Lerp(C("48694a"), C("77736f"), Smooth(0.3f, 0.5f, up)), C("f6f8fc"), Smooth(0.58f, 0.78f, up)));
                // The last argument is what the haze leaves over. For the farthest chain it is 1 -
                // 0.94 = 0.06 at the foot and 0.4 from 0.625 of its height upwards.
                shape.Corner(
                    place,
                    normal,
                    0.4f + 0.72f * MathF.Max(0, Vector3.Dot(normal, sun)),
                    1 - Math.Clamp(air + 0.34f * (1 - Math.Clamp(place.Y / high * 1.6f, 0, 1)), 0, 1)
                );
            }
            for (var s = 0; s < around; s++)
            for (var r = 0; r < rows - 1; r++)
            {
                // The modulo joins segment 239 to segment 0 and so closes the ring; first skips
                // the vertices of the chains before.
                var (a, b) = (first + s * rows + r, first + (s + 1) % around * rows + r);
                shape.Join(a, a + 1, b);
                shape.Join(b, a + 1, b + 1);
            }
        }
        Models.Add(bundle, shape.ToMesh("mountains"));
        text.Append(
            $"  Mesh mountains tag=NoCull at=300,{_base},300 CastsShadow=false Mesh={name}|mountains SharedMaterials=ent_common|horizon\n"
        );
    }
}
