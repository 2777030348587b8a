/*
 * Shapes and paints a level's ground from its lists of hills, flats, waters and roads. Height
 * works out the ground at a point from these lists and fixed noise alone, and slope, walkability
 * and colour build on it. Ground samples a grid once, cuts it into chunk meshes, gathers triangles
 * for the navmesh and has Map draw the picture from above; Water lays a disc over each pool. The
 * lists and _blockers must be full before Ground runs, since its parallel loops read them without
 * locks.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// The lie of the land, its colours, and what one walks on.
sealed partial class Level
{
    /// <summary>
    /// Scrambles a grid point into a fixed value from 0 to 1, both included. The products may
    /// overflow and wrap, which only mixes the bits further; the same point gives the same value in
    /// each run, so levels build alike.
    /// </summary>
    static float Hash(int x, int z) { var n = (uint)(x * 374761393 + z * 668265263); n = (n ^ n >> 13) * 1274126177; return ((n ^ n >> 16) & 0xffff) / 65535f; }

    static float Noise(float x, float z)
    {
        // Floor, not a plain cast, which would turn -0.5 into 0 and leave a fraction below zero.
        var (ix, iz) = ((int)MathF.Floor(x), (int)MathF.Floor(z));
        var (fx, fz) = (x - ix, z - iz);
        (fx, fz) = (fx * fx * (3 - 2 * fx), fz * fz * (3 - 2 * fz));
        return Maths.Lerp(Maths.Lerp(Hash(ix, iz), Hash(ix + 1, iz), fx), Maths.Lerp(Hash(ix, iz + 1), Hash(ix + 1, iz + 1), fx), fz);
    }

    /// <summary>
    /// Runs from 0 at one bound to 1 at the other, level at both ends so that blends show no
    /// crease. With bounds 10 and 20, a value of 12.5 gives t = 0.25 and so 0.156. The bounds must
    /// differ.
    /// </summary>
    static float Smooth(float from, float to, float value) { var t = Math.Clamp((value - from) / (to - from), 0, 1); return t * t * (3 - 2 * t); }

    float Height(float x, float z)
    {
        var p = new Vector2(x, z);
        var height = _base + (Noise(x * 0.022f, z * 0.022f) - 0.5f) * _rough * 2.4f + (Noise(x * 0.07f, z * 0.07f) - 0.5f) * _rough * 0.7f;
        // Hills add up where they overlap: the full height at the centre, half of it at half the
        // radius, nothing from the radius on.
        foreach (var hill in _hills) height += hill.Height * (1 - Smooth(0, 1, Vector2.Distance(p, hill.Center) / hill.Radius));
        // Flats come after hills and so level them. A radius of 20 gives exactly the flat's height
        // out to 15 and leaves the ground alone from 34 on.
        foreach (var flat in _flats) height = Maths.Lerp(flat.Height, height, Smooth(flat.Radius * 0.75f, flat.Radius * 1.7f, Vector2.Distance(p, flat.Center)));
        foreach (var water in _waters)
        {
            var away = Vector2.Distance(p, water.Center) + (Noise(x * 0.09f, z * 0.09f) - 0.5f) * 7;
            height = Maths.Lerp(water.Height - 3.2f, height, Smooth(water.Radius * 0.55f, water.Radius * 1.35f, away));
        }
        var edge = MathF.Max(MathF.Abs(x - 300), MathF.Abs(z - 300)) * 0.45f + Vector2.Distance(p, new(300)) * 0.55f + (Noise(x * 0.05f, z * 0.05f) - 0.5f) * 12;
// The rim rises in two steps past the border, by 20 to 36 over the first 30 units and by up to 14
// more over the next 40. It is added last, on top of flats and waters alike.
height += Smooth(0, 30, edge - _border) * 27 * (0.75f + Noise(x * 0.06f + 9, z * 0.06f) * 0.6f) + Smooth(30, 70, edge - _border) * 14 * Noise(x * 0.04f, z * 0.04f + 5);
        return Math.Clamp(height, 4, 95);
    }

    float RoadAt(Vector2 p)
    {
        var nearest = 1000f;
        foreach (var road in _roads)
            for (var i = 1; i < road.Length; i++)
            {
                var (a, b) = (road[i - 1], road[i]);
                // Where along the piece the nearest point lies, held to its ends. The 0.01 keeps
                // two equal points from dividing by zero; t is then 0.
                var t = Math.Clamp(Vector2.Dot(p - a, b - a) / MathF.Max(0.01f, Vector2.DistanceSquared(a, b)), 0, 1);
                nearest = MathF.Min(nearest, Vector2.Distance(p, a + (b - a) * t));
            }
        return nearest + (Noise(p.X * 0.35f, p.Y * 0.35f) - 0.5f) * 1.8f;
    }

    float DepthAt(float x, float z, float height)
    {
        // The first water in reach with its surface above the ground decides. Without the reach of
        // 1.6 radii, a low hollow far away would count as flooded.
        foreach (var water in _waters) if (Vector2.Distance(new(x, z), water.Center) < water.Radius * 1.6f && height < water.Height) return water.Height - height;
        return 0;
    }

    bool Walkable(float x, float z) => DepthAt(x, z, Height(x, z)) < 0.45f && Steep(x, z) < 0.8f;
    float Steep(float x, float z) => new Vector2(Height(x + 1, z) - Height(x - 1, z), Height(x, z + 1) - Height(x, z - 1)).Length() / 2;

    Color PaintAt(float x, float z, float height)
    {
        var p = new Vector2(x, z);
        var color = Color.Lerp(_paints[0], _paints[1], Math.Clamp(Noise(x * 0.05f + 40, z * 0.05f) * 1.5f - 0.25f, 0, 1));
        color = Color.Lerp(color, _paints[2], 1 - Smooth(1.3f, 2.9f, RoadAt(p)));
        // Only the first flat gets the road colour about its centre, so the order of the flat
        // lines matters.
        foreach (var flat in _flats.Take(1)) color = Color.Lerp(color, _paints[2], (1 - Smooth(5, 13, Vector2.Distance(p, flat.Center) + Noise(x * 0.2f, z * 0.2f) * 5)) * 0.9f);
        foreach (var water in _waters) if (Vector2.Distance(p, water.Center) < water.Radius * 1.6f) color = Color.Lerp(Humans.Hex("c9b88a"), color, Smooth(water.Height + 0.1f, water.Height + 1.1f, height));
        color = Color.Lerp(color, _paints[3], Smooth(0.62f, 0.95f, Steep(x, z)));
        return Color.Lerp(color, Humans.Hex("eef3f8"), Smooth(44, 50, height + (Noise(x * 0.15f, z * 0.15f) - 0.5f) * 9));
    }

    void Ground(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        var cells = (int)((High - Low) / Cell);
        var (heights, paints) = (new float[cells + 1, cells + 1], new Color[cells + 1, cells + 1]);
        // Each i writes only its own row of both arrays, which lets the rows run in parallel.
        Parallel.For(0, cells + 1, i =>
        {
            for (var j = 0; j <= cells; j++)
            {
                var (x, z) = (Low + i * Cell, Low + j * Cell);
                heights[i, j] = Height(x, z);
                var paint = PaintAt(x, z, heights[i, j]);
                // What stands here throws a soft shade.
                var shade = 1f;
                foreach (var blocker in _blockers)
                {
                    // Distance to the blocker's rough edge, from a sample moved by 0.6 so that the
                    // shade leans towards greater x and z. For a blocker 4 wide, a sample 2.9 from
                    // its centre has 1.1 left, and the shade is 0.85.
                    var away = Vector2.Distance(new(x - 0.6f, z - 0.6f), new(blocker.Center.X, blocker.Center.Z)) - MathF.Max(blocker.Size.X, blocker.Size.Z) * 0.45f;
                    if (away < 2.2f) shade = MathF.Min(shade, 0.7f + 0.3f * Math.Clamp(away / 2.2f, 0, 1));
                }
                paints[i, j] = new Color(paint.R * shade, paint.G * shade, paint.B * shade);
            }
        });
        var (points, triangles) = (new List<Vector3>(), new List<int>());
        Vector3 P(int i, int j) => new(Low + i * Cell, heights[Math.Clamp(i, 0, cells), Math.Clamp(j, 0, cells)], Low + j * Cell);
        var step = (int)(Chunk / Cell);
        for (var ci = 0; ci < cells; ci += step)
            for (var cj = 0; cj < cells; cj += step)
            {
                var mesh = new Mesh { Name = $"earth_{ci / step}_{cj / step}" };
                var (w, h) = (Math.Min(step, cells - ci), Math.Min(step, cells - cj));
                var (positions, normals, colors, faces) = (new List<Vector3>(), new List<Vector3>(), new List<uint>(), new List<int>());
                for (var i = 0; i <= w; i++)
                    for (var j = 0; j <= h; j++)
                    {
                        positions.Add(P(ci + i, cj + j));
                        // The slope comes from the whole grid, not from the chunk, so that
                        // neighbouring chunks agree along their seam.
                        normals.Add(Maths.Unit(new Vector3(P(ci + i - 1, cj + j).Y - P(ci + i + 1, cj + j).Y, Cell * 2, P(ci + i, cj + j - 1).Y - P(ci + i, cj + j + 1).Y)));
                        var c = paints[ci + i, cj + j];
                        colors.Add((uint)(c.R * 255) | (uint)(c.G * 255) << 8 | (uint)(c.B * 255) << 16 | 0xff000000);
                    }
                for (var i = 0; i < w; i++)
                    for (var j = 0; j < h; j++)
                    {
                        var a = i * (h + 1) + j;
                        var b = a + h + 1;
                        // Along the lower diagonal, so that ridges and furrows stay smooth.
                        var along = MathF.Abs(positions[a].Y - positions[b + 1].Y) < MathF.Abs(positions[a + 1].Y - positions[b].Y);
                        int[] cell = along ? [a, a + 1, b + 1, a, b + 1, b] : [a, a + 1, b, a + 1, b + 1, b];
                        faces.AddRange(cell);
                        var middle = (positions[a] + positions[b + 1]) / 2;
                        // Deep or outer cells stay in the visible mesh and are left out only of
                        // the navmesh's triangles.
                        if (DepthAt(middle.X, middle.Z, middle.Y) > 0.5f || MathF.Abs(middle.X - 300) > 142 || MathF.Abs(middle.Z - 300) > 142) continue;
                        foreach (var corner in cell) { triangles.Add(points.Count); points.Add(positions[corner]); }
                    }
                (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Triangles, mesh.TexturePlaces) = ([.. positions], [.. normals], [.. colors], [.. faces], new Vector2[positions.Count]);
                mesh.FitBounds();
                Models.Add(bundle, mesh);
                text.Append($"  Mesh {mesh.Name} tag=NoCull layer=8 Mesh={name}|{mesh.Name} SharedMaterials=ent_common|terrain\n    +MeshCollider Mesh={name}|{mesh.Name}\n{Barrier(name, mesh)}");
            }
        Map(name, heights, paints);
        // Needs at least one spawn line, or First throws.
        var home = Of("spawn").First().Point(1);
        var ground = NavMeshBuilder.Connected(NavMeshBuilder.Build(points, triangles, _blockers, steepest: 42), new(home.X, Height(home.X, home.Y), home.Y));
        bundle.Add("navmesh", "ground", ground.Write);
    }

    /// <summary>The zone from above: its colours with a little light on the slopes, water, and what stands there. North is up.</summary>
    void Map(string name, float[,] heights, Color[,] paints)
    {
        const int size = 512;
        var pixels = new byte[size * size * 4];
        var cells = heights.GetLength(0) - 1;
        Parallel.For(0, size, row =>
        {
            for (var column = 0; column < size; column++)
            {
                var (x, z) = (Low + (High - Low) * column / size, High - (High - Low) * row / size);
                // Kept one cell off the rim, so that the light below finds a neighbour on each
                // side.
                var (i, j) = (Math.Clamp((int)((x - Low) / Cell), 1, cells - 1), Math.Clamp((int)((z - Low) / Cell), 1, cells - 1));
                var height = Height(x, z);
                var paint = PaintAt(x, z, height);
                // Slopes falling towards greater x and lesser z, right and down on the picture,
                // come out brighter, by 0.05 for each unit of height difference.
                var light = 0.82f + (heights[i - 1, j] - heights[i + 1, j] + heights[i, j + 1] - heights[i, j - 1]) * 0.05f;
                var depth = DepthAt(x, z, height);
                if (depth > 0) (paint, light) = (Color.Lerp(Humans.Hex("7fb8c8"), Humans.Hex("2f6a86"), Math.Clamp(depth / 2, 0, 1)), 1);
                foreach (var blocker in _blockers)
                    if (MathF.Abs(blocker.Center.X - x) < 6 && MathF.Abs(blocker.Center.Z - z) < 6)
                    {
                        var local = Vector3.Transform(new Vector3(x, 0, z) - blocker.Center with { Y = 0 }, Quaternion.CreateFromAxisAngle(Vector3.UnitY, -blocker.Yaw * Maths.DegToRad));
                        // A tree's blocker is only as thick as its trunk, under 0.68, and would
                        // hardly show; it is drawn as a disc of radius 1.5 instead.
                        var tree = blocker.Size.X < 0.8f && blocker.Size.Z < 0.8f;
                        if (tree ? local.Length() < 1.5f : MathF.Abs(local.X) < blocker.Size.X / 2 && MathF.Abs(local.Z) < blocker.Size.Z / 2) (paint, light) = (tree ? Humans.Hex("3f6a3a") : blocker.Size.X > 4 ? Humans.Hex("a8563f") : Humans.Hex("8a8078"), 1);
                    }
                var at = (row * size + column) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (Byte(paint.R * light), Byte(paint.G * light), Byte(paint.B * light), 255);
            }
        });
        Interface.SavePicture(build.Bundle("mapindun"), "map_" + name[(name.IndexOf('_') + 1)..], size, size, pixels);
        static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255);
    }

    /// <summary>What no camera goes through.</summary>
    static string Barrier(string name, Mesh mesh) => $"    Node barrier layer=31\n      +MeshCollider Mesh={name}|{mesh.Name}\n";

    void Water(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        for (var w = 0; w < _waters.Count; w++)
        {
            var (center, radius, height) = _waters[w];
            const int rings = 12, sides = 36;
            var mesh = new Mesh { Name = $"water_{w}" };
            var (positions, colors, faces) = (new List<Vector3>(), new List<uint>(), new List<int>());
            for (var r = 0; r <= rings; r++)
                for (var s = 0; s <= sides; s++)
                {
                    // The last s lies on the first again and closes the circle, so a ring has
                    // sides + 1 points.
                    var a = MathF.Tau * s / sides;
                    var (x, z) = (center.X + MathF.Cos(a) * radius * 1.45f * r / rings, center.Y + MathF.Sin(a) * radius * 1.45f * r / rings);
                    positions.Add(new(x, height, z));
                    // Alpha follows the depth: none at the shore, 127 at 1.5 deep, full from 3 on.
                    // The colour itself stays white.
                    colors.Add((uint)(Math.Clamp((height - Height(x, z)) / 3, 0, 1) * 255) << 24 | 0xffffff);
                }
            for (var r = 0; r < rings; r++)
                for (var s = 0; s < sides; s++) { var a = r * (sides + 1) + s; faces.AddRange([a, a + 1, a + sides + 1, a + 1, a + sides + 2, a + sides + 1]); }
            (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Triangles, mesh.TexturePlaces) = ([.. positions], [.. positions.Select(_ => Vector3.UnitY)], [.. colors], [.. faces], new Vector2[positions.Count]);
            mesh.FitBounds();
            Models.Add(bundle, mesh);
            text.Append($"  Mesh water_{w} Mesh={name}|water_{w} SharedMaterials=ent_common|water\n{Barrier(name, mesh)}");
        }
    }
}
