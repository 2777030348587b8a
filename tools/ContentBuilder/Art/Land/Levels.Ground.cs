/*
 * Shapes a zone's terrain as a function of position and turns it into meshes and walkable ground.
 * Layered noise, hills, flats, sunken ways and waters give the height inside, and a distorted
 * border adds cliffs outside. The same height function feeds the ground mesh, the water's shading
 * and the slope and pier queries, so a change to it moves them together. Building the ground
 * samples that function on a grid, cuts it into square meshes, derives the navigation mesh and
 * keeps the packed free ground, which later reachability checks read.
 */
using System.Numerics;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

// Heights, the ground's mesh, walkable ground and water.
sealed partial class Level
{
    /// <summary>
    /// Gives a repeatable value from 0 to 1, both included, for a pair of whole coordinates. The
    /// multiplications rely on integer overflow wrapping round, so this must not run in a checked
    /// context.
    /// </summary>
    static float Hash(int x, int z)
    {
        var n = (uint)(x * 374761393 + z * 668265263);
        n = (n ^ n >> 13) * 1274126177;
        return ((n ^ n >> 16) & 0xffff) / 65535f;
    }

    /// <summary>
    /// Blends the hashes of the four surrounding grid points, so the result stays within 0 to 1 and
    /// callers subtract 0.5 to centre it on zero.
    /// </summary>
    static float Noise(float x, float z)
    {
        // Floor rather than a plain cast keeps the fractions within 0 to 1 for negative
        // coordinates: -0.25 gives cell -1 and fraction 0.75.
        var (ix, iz) = ((int)MathF.Floor(x), (int)MathF.Floor(z));
        var (fx, fz) = (x - ix, z - iz);
        (fx, fz) = (fx * fx * (3 - 2 * fx), fz * fz * (3 - 2 * fz));
        return Maths.Lerp(Maths.Lerp(Hash(ix, iz), Hash(ix + 1, iz), fx), Maths.Lerp(Hash(ix, iz + 1), Hash(ix + 1, iz + 1), fx), fz);
    }

    /// <summary>
    /// Rises from 0 at one bound to 1 at the other with level ends, and stays constant outside
    /// them. The bounds must differ, since their difference is the divisor. Smooth(0, 12, 3) has t
    /// = 0.25 and gives 0.15625.
    /// </summary>
    static float Smooth(float from, float to, float value)
    {
        var t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>
    /// The order of the layers matters: flats come after hills so that they can level them, and
    /// waters come after sunken ways so that a basin's bottom lies at its set depth. It only reads
    /// the level's lists, which lets the grid be sampled in parallel.
    /// </summary>
    float Height(float x, float z)
    {
        var p = new Vector2(x, z);
        var height = _base + (Noise(x * 0.022f, z * 0.022f) - 0.5f) * _rough * 2.4f + (Noise(x * 0.07f, z * 0.07f) - 0.5f) * _rough * 0.7f;
        foreach (var hill in _hills)
            height += hill.Height * (1 - Smooth(0, 1, Vector2.Distance(p, hill.Center) / hill.Radius));
        foreach (var flat in _flats)
            height = Maths.Lerp(flat.Height, height, Smooth(flat.Inner, flat.Outer, Vector2.Distance(p, flat.Center)));
        // A way has its full depth within about 2.2 of its centre line and none from 6 on. The
        // last factor brings it back to ground level at both ends, over 12 units.
        foreach (var (way, deep) in _sunken)
            height -=
                deep
                * (1 - Smooth(2.2f, 6, Away(way, p) + (Noise(x * 0.2f, z * 0.2f) - 0.5f) * 1.6f))
                * Smooth(0, 12, MathF.Min(Vector2.Distance(p, way[0]), Vector2.Distance(p, way[^1])));
        foreach (var water in _waters)
        {
            // The noise shifts the distance by up to 3.5 either way, which makes the shoreline
            // irregular instead of a circle.
            var away = Vector2.Distance(p, water.Center) + (Noise(x * 0.09f, z * 0.09f) - 0.5f) * 7;
            height = Maths.Lerp(water.Height - water.Deep, height, Smooth(water.Radius * 0.55f, water.Radius * 1.35f, away));
        }
        // The cliff terms below add nothing at -14, so they join the inner ground without a step.
        var beyond = Beyond(x, z);
        if (beyond < -14)
            return height;
        // From the inside out: rubble, a cliff, a ledge, a second cliff, then hills.
        var (first, second) = (5 + 7 * Noise(x * 0.021f + 20, z * 0.021f), 9 * Smooth(0.35f, 0.75f, Noise(x * 0.03f, z * 0.03f + 33)));
        // Between 4.6 and 8.5 the first cliff is complete and the second has not begun, which
        // leaves the ledge. Where its noise is below 0.35 the second cliff has no height at all.
        height +=
            Smooth(-14, 2, beyond) * 2.4f
            + Smooth(0, 4.6f, beyond) * first
            + Smooth(8.5f, 13, beyond) * second
            + Smooth(5, 60, beyond) * (2 + 13 * Noise(x * 0.024f, z * 0.024f + 7))
            + Smooth(50, 170, beyond) * (4 + 30 * Noise(x * 0.013f + 3, z * 0.013f));
        return Math.Clamp(height, 4, 110);
    }

    /// <summary>The distance behind the cliffs that surround the zone; negative inside the zone.</summary>
    float Beyond(float x, float z)
    {
        var p = new Vector2(x, z);
        // Mixing the distance to a square with that to a circle gives a square with rounded
        // corners around (300, 300). Without noise, (400, 300) counts as 100 and (400, 400) as
        // about 123.
        var edge =
            MathF.Max(MathF.Abs(x - 300), MathF.Abs(z - 300)) * 0.45f
            + Vector2.Distance(p, new(300)) * 0.55f
            + (Noise(x * 0.05f, z * 0.05f) - 0.5f) * 12
            + (Noise(x * 0.017f + 3, z * 0.017f) - 0.5f) * 14
            + (Noise(x * 0.16f, z * 0.16f) - 0.5f) * 5
            - _border;
        // Flats push the border outwards by up to 14 each. They can only lower the value, so
        // points already at -16 or less stay below the -14 where cliffs begin, and the loop can be
        // skipped.
        if (edge > -16)
            foreach (var flat in _flats)
                edge -= 14 * (1 - Smooth(flat.Radius * 0.9f, flat.Radius * 1.9f, Vector2.Distance(p, flat.Center)));
        return edge;
    }

    /// <summary>
    /// Distance from a point to the nearest segment of a polyline, capped at 1000, which is also
    /// the answer for fewer than two points.
    /// </summary>
    static float Away(Vector2[] road, Vector2 p)
    {
        var nearest = 1000f;
        for (var i = 1; i < road.Length; i++)
        {
            var (a, b) = (road[i - 1], road[i]);
            // The lower limit on the divisor covers two equal points in a row: t becomes 0 and the
            // distance to that point counts, instead of a division by zero.
            var t = Math.Clamp(Vector2.Dot(p - a, b - a) / MathF.Max(0.01f, Vector2.DistanceSquared(a, b)), 0, 1);
            nearest = MathF.Min(nearest, Vector2.Distance(p, a + (b - a) * t));
        }
        return nearest;
    }

    /// <summary>
    /// The noise moves the result by up to 0.9 either way, so road edges look uneven and the value
    /// can be slightly negative on the centre line.
    /// </summary>
    float RoadAt(Vector2 p)
    {
        var nearest = 1000f;
        foreach (var road in _roads)
            nearest = MathF.Min(nearest, Away(road, p));
        return nearest + (Noise(p.X * 0.35f, p.Y * 0.35f) - 0.5f) * 1.8f;
    }

    /// <summary>
    /// The caller passes the height, so a mesh's interpolated height can be tested too. The radius
    /// limit keeps low ground far from a water from counting as flooded; the first match in list
    /// order wins, and dry ground gives 0.
    /// </summary>
    float DepthAt(float x, float z, float height)
    {
        foreach (var water in _waters)
            if (Vector2.Distance(new(x, z), water.Center) < water.Radius * 1.6f && height < water.Height)
                return water.Height - height;
        return 0;
    }

    /// <summary>The height of a pier that begins at this point of a shore: above the water, whatever lies below.</summary>
    float PierAt(Vector2 shore)
    {
        const float above = 0.45f,
            steepest = 0.7f;
        // The ground must lie within 0.7 of the water's height. At water height 10, a shore at
        // 10.5 gives a pier at 10.45, while one at 11 throws.
        var ground = Height(shore.X, shore.Y);
        foreach (var water in _waters)
            if (Vector2.Distance(shore, water.Center) < water.Radius * 1.6f && MathF.Abs(ground - water.Height) < steepest)
                return water.Height + above;
        throw new FormatException("a pier begins where the ground is as high as the water");
    }

    /// <summary>
    /// Slope as rise per unit of length, from the height differences across two units on each axis;
    /// 1 means 45 degrees.
    /// </summary>
    float Steep(float x, float z) => new Vector2(Height(x + 1, z) - Height(x - 1, z), Height(x, z + 1) - Height(x, z - 1)).Length() / 2;

    /// <summary>
    /// Null until the ground has been built, so reachability can only be asked afterwards.
    /// </summary>
    FreeGround? _free;

    void Ground(BundleWriter bundle, int id, string name, System.Text.StringBuilder text)
    {
        var cells = (int)((High - Low) / Cell);
        var heights = new float[cells + 1, cells + 1];
        // Each pass writes only its own row, so the passes need no lock.
        Parallel.For(
            0,
            cells + 1,
            i =>
            {
                for (var j = 0; j <= cells; j++)
                    heights[i, j] = Height(Low + i * Cell, Low + j * Cell);
            }
        );
        Paint(bundle, name, heights);
        var (points, triangles) = (new List<Vector3>(), new List<int>());
        // Only the height lookup is clamped, so normals at the outer edge can ask for a neighbour
        // beyond the grid. Reading the shared grid also gives adjoining meshes equal normals along
        // their common border.
        Vector3 P(int i, int j) => new(Low + i * Cell, heights[Math.Clamp(i, 0, cells), Math.Clamp(j, 0, cells)], Low + j * Cell);
        var step = (int)(Field / Cell);
        for (var ci = 0; ci < cells; ci += step)
        for (var cj = 0; cj < cells; cj += step)
        {
            var mesh = new Mesh { Name = $"earth_{ci / step}_{cj / step}" };
            var (w, h) = (Math.Min(step, cells - ci), Math.Min(step, cells - cj));
            var (positions, normals, places, faces) = (new List<Vector3>(), new List<Vector3>(), new List<Vector2>(), new List<int>());
            for (var i = 0; i <= w; i++)
            for (var j = 0; j <= h; j++)
            {
                positions.Add(P(ci + i, cj + j));
                normals.Add(
                    Maths.Unit(
                        new Vector3(
                            P(ci + i - 1, cj + j).Y - P(ci + i + 1, cj + j).Y,
                            Cell * 2,
                            P(ci + i, cj + j - 1).Y - P(ci + i, cj + j + 1).Y
                        )
                    )
                );
                places.Add(new((ci + i) / (float)cells, (cj + j) / (float)cells));
            }
            for (var i = 0; i < w; i++)
            for (var j = 0; j < h; j++)
            {
                // Vertices are stored column by column with h + 1 in each, so b is a's neighbour
                // one cell further in x.
                var a = i * (h + 1) + j;
                var b = a + h + 1;
                // Each cell is split along the diagonal with the smaller difference in height, so that ridges and furrows stay smooth.
                var along = MathF.Abs(positions[a].Y - positions[b + 1].Y) < MathF.Abs(positions[a + 1].Y - positions[b].Y);
                // Both splits list corners in the same turning direction, so the triangles face
                // upwards either way.
                int[] cell = along ? [a, a + 1, b + 1, a, b + 1, b] : [a, a + 1, b, a + 1, b + 1, b];
                faces.AddRange(cell);
                var middle = (positions[a] + positions[b + 1]) / 2;
                // These cells are drawn but left out of the navigation input: water deeper than
                // 0.5, ground beyond 142 from the centre on an axis, and cliffs.
                if (
                    DepthAt(middle.X, middle.Z, middle.Y) > 0.5f
                    || MathF.Abs(middle.X - 300) > 142
                    || MathF.Abs(middle.Z - 300) > 142
                    || Beyond(middle.X, middle.Z) > 5
                )
                    continue;
                foreach (var corner in cell)
                {
                    triangles.Add(points.Count);
                    points.Add(positions[corner]);
                }
            }
            (mesh.Positions, mesh.Normals, mesh.Triangles, mesh.TexturePlaces) = ([.. positions], [.. normals], [.. faces], [.. places]);
            mesh.FitBounds();
            Models.Add(bundle, mesh);
            text.Append(
                $"  Mesh {mesh.Name} tag=NoCull layer=8 Mesh={name}|{mesh.Name} SharedMaterials={name}|earth\n    +MeshCollider Mesh={name}|{mesh.Name}\n{Barrier(name, mesh)}"
            );
        }
        // The first spawn anchors the walkable ground; without one, First throws.
        var home = Of("spawn").First().Point(1);
        var ground = NavMeshBuilder.Connected(
            NavMeshBuilder.Build(points, triangles, _blockers, steepest: 42),
            new(home.X, Height(home.X, home.Y), home.Y)
        );
        bundle.Add("navmesh", "ground", ground.Write);
        var free = FreeGround.Pack([
            .. ground.Triangles.Select(corner => ground.Vertices[corner]).Select(corner => new Vector2(corner.X, corner.Z)),
        ]);
        build.ForServer($"ground_{id}", free);
        // Reading back the packed data makes later checks use the same ground that the server
        // gets.
        _free = FreeGround.Read(free);
    }

    /// <summary>Whether heroes can walk from the spawn points to this position, or to one a step beside it.</summary>
    bool Reached(Vector2 at)
    {
        const int Step = 3;
        // The search covers the 7 by 7 squares around the position, so something standing just off
        // the walkable ground still counts.
        var (x, z) = _free!.SquareOf(at);
        for (var i = -Step; i <= Step; i++)
        for (var j = -Step; j <= Step; j++)
            if (_free.IsFree(x + i, z + j))
                return true;
        return false;
    }

    /// <summary>A collider that stops the camera.</summary>
    static string Barrier(string name, Mesh mesh) => $"    Node barrier layer=31\n      +MeshCollider Mesh={name}|{mesh.Name}\n";

    /// <summary>How far a water surface extends in a direction. Where it meets one that is drawn already it ends, because overlapping
    /// surfaces would shine twice as bright.</summary>
    float Brim(int water, Vector2 way)
    {
        // Rims are polygons, so the surfaces overlap a little to leave no gaps.
        const float Over = 1.45f,
            Overlap = 0.09f;
        var (center, radius, height, _) = _waters[water];
        var brim = radius * Over;
        // Only earlier waters of equal height cut this one, so of two that overlap just the later
        // gives way.
        foreach (var other in _waters.Take(water).Where(other => other.Height == height))
        {
            var (to, wide) = (other.Center - center, other.Radius * Over);
            var along = Vector2.Dot(to, way);
            // Intersects the ray with the other's circle; way must have length 1. With that centre
            // 20 straight ahead and a width of 14.5, half is 210.25 and the surface ends at 20 -
            // 14.5 + 0.09 = 5.59.
            var half = wide * wide - to.LengthSquared() + along * along;
            if (half > 0 && along > MathF.Sqrt(half))
                brim = MathF.Min(brim, along - MathF.Sqrt(half) + Overlap);
        }
        return brim;
    }

    void Water(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        for (var w = 0; w < _waters.Count; w++)
        {
            var (center, _, height, _) = _waters[w];
            const int rings = 20,
                sides = 48;
            var mesh = new Mesh { Name = $"water_{w}" };
            var (positions, colors, faces) = (new List<Vector3>(), new List<uint>(), new List<int>());
            // The last side repeats the first at a full turn, so faces need no wrap-around index.
            // Ring 0 puts its vertices on the centre.
            for (var r = 0; r <= rings; r++)
            for (var s = 0; s <= sides; s++)
            {
                var (sine, cosine) = MathF.SinCos(MathF.Tau * s / sides);
                // Rings are closer together towards the shore, where the depth changes.
                var away = Brim(w, new(cosine, sine)) * MathF.Sqrt((float)r / rings);
                var (x, z) = (center.X + cosine * away, center.Y + sine * away);
                positions.Add(new(x, height, z));
                // The top byte holds the depth, full from 3 units on and 0 where the ground rises
                // above the surface; a depth of 1.5 gives 127. The other three bytes stay white.
                colors.Add((uint)(Math.Clamp((height - Height(x, z)) / 3, 0, 1) * 255) << 24 | 0xffffff);
            }
            for (var r = 0; r < rings; r++)
            for (var s = 0; s < sides; s++)
            {
                var a = r * (sides + 1) + s;
                faces.AddRange([a, a + 1, a + sides + 1, a + 1, a + sides + 2, a + sides + 1]);
            }
            (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Triangles, mesh.TexturePlaces) = (
                [.. positions],
                [.. positions.Select(_ => Vector3.UnitY)],
                [.. colors],
                [.. faces],
                new Vector2[positions.Count]
            );
            mesh.FitBounds();
            Models.Add(bundle, mesh);
            text.Append($"  Mesh water_{w} Mesh={name}|water_{w} SharedMaterials=ent_common|water\n{Barrier(name, mesh)}");
        }
    }
}
