/*
 * Builds each level from a text file that describes one thing a line. Levels.Make adds the shared
 * materials, then runs a Level for each file. Level.Make reads the lines, fills the terrain lists,
 * places each thing, and only then builds ground, water and paths, since placing needs Height and
 * the ground needs the blockers that placing leaves behind. Place sorts lines by their first word
 * and gathers shapes by chunk, template text in _extra and records in _placed. Meshes, a template,
 * a navmesh, a map picture and the packed placements come out of it.
 */
using System.Globalization;
using System.Numerics;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Levels from their descriptions: ground, water, what stands on it, where one can walk, and who waits there.</summary>
public static class Levels
{
    public static void Make(Build build)
    {
        build.Bundle("ent_common").Add("material", "terrain", "shader Terrain\ncolor ffffff\n");
        build.Bundle("ent_common").Add("material", "foliage", "shader Foliage\ncolor ffffff\n");
        // A tint of one half leaves a sky as it is.
        foreach (var (name, look) in new[] { ("day", "_Clouds 1"), ("gloom", "_Top 0.34,0.46,0.5,1\n_Horizon 0.62,0.68,0.62,1\n_Clouds 1.35"), ("dusk", "_Top 0.16,0.13,0.3,1\n_Horizon 0.78,0.42,0.36,1\n_Clouds 1.2") })
            build.Bundle("ent_common").Add("material", "sky_" + name, $"shader Sky\n_Tint 0.5,0.5,0.5,0.5\n{look}\n");
        build.Bundle("ent_common").Add("material", "water", "shader Water\ncolor 2a6a86e0\n");
        // A new Level for each file, since its lists are filled once and never emptied.
        foreach (var file in build.Files("levels", "*.txt")) new Level(build, file).Make();
    }
}

sealed class Level(Build build, string file)
{
    /// <summary>
    /// The ground covers 150 to 450 both ways, about the middle of 300 that the code below writes
    /// out as a number. Cell must divide both Chunk and the whole width evenly: 120 cells a side,
    /// 20 to a chunk, six chunks a side.
    /// </summary>
    const float Low = 150, High = 450, Cell = 2.5f, Chunk = 50;

    /// <summary>
    /// One line of the description: the first word is its kind, words without = keep their order,
    /// the others become keys. Number counts from 1 and is what problems are reported with.
    /// </summary>
    sealed record Line(int Number, string Kind, string[] Words, Dictionary<string, string> Values)
    {
        /// <summary>
        /// Reads "x,z" into X and Y, so the Y of such a point is the level's z. A missing word or a
        /// malformed number throws what Make catches round Place.
        /// </summary>
        public Vector2 Point(int word) { var parts = Words[word].Split(','); return new(Parse(parts[0]), Parse(parts[1])); }
        /// <summary>
        /// A missing key gives the fallback, while a malformed number throws.
        /// </summary>
        public float Get(string key, float otherwise = 0) => Values.TryGetValue(key, out var text) ? Parse(text) : otherwise;
        public string Text(string key, string otherwise = "") => Values.GetValueOrDefault(key, otherwise);
        public bool Has(string word) => Words.Contains(word);
        static float Parse(string text) => float.Parse(text, CultureInfo.InvariantCulture);
    }

    readonly List<Line> _lines = [];
    readonly List<Vector2[]> _roads = [];
    /// <summary>
    /// Filled by Make before the first call of Height. Their order counts, as later flats and
    /// waters are laid over earlier ones.
    /// </summary>
    readonly List<(Vector2 Center, float Radius, float Height)> _flats = [], _hills = [], _waters = [];
    /// <summary>
    /// Boxes kept out of the navmesh; they also shade the ground and are drawn on the map.
    /// </summary>
    readonly List<NavBlocker> _blockers = [];
    /// <summary>
    /// Keyed by chunk, so that many small things share one mesh.
    /// </summary>
    readonly Dictionary<(int, int), Shape> _solid = [], _leaves = [];
    readonly List<PlacementRecord> _placed = [];
    /// <summary>
    /// Template text written while placing, held back until the meshes have been listed.
    /// </summary>
    readonly System.Text.StringBuilder _extra = new();
    readonly Random _random = new(7);
    float _base, _rough, _border;
    Color[] _paints = [];

    /// <summary>
    /// Keeps the order of the file, which decides what First picks when a kind stands there twice.
    /// </summary>
    IEnumerable<Line> Of(string kind) => _lines.Where(line => line.Kind == kind);

    void Read()
    {
        var number = 0;
        foreach (var raw in File.ReadLines(file))
        {
            number++;
            // A comment starts at a space followed by #, so a # inside a word stays.
            var text = raw.Split(" #")[0].Trim();
            if (text.Length == 0 || text[0] == '#') continue;
            var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            // "house 310,320 yaw=90 big" gives the kind house, the words 310,320 and big, and yaw
            // with 90. Only the first = splits. A key may stand once in a line, as ToDictionary
            // throws on a second.
            var line = new Line(number, parts[0], [.. parts.Skip(1).Where(part => !part.Contains('='))], parts.Skip(1).Where(part => part.Contains('=')).ToDictionary(part => part[..part.IndexOf('=')], part => part[(part.IndexOf('=') + 1)..]));
            _lines.Add(line);
        }
    }

    public void Make()
    {
        Read();
        // The zone, level, ground and spawn lines must each be there, for First throws without
        // one.
        var zone = Of("zone").First();
        var (id, name) = (int.Parse(zone.Words[0], CultureInfo.InvariantCulture), zone.Words[1]);
        var level = Of("level").First();
        (_base, _rough, _border) = (float.Parse(level.Words[0], CultureInfo.InvariantCulture), level.Get("rough", 2), level.Get("border", 115));
        // PaintAt needs four colours: two mixed for open ground, the third for roads, the fourth
        // for steep slopes.
        _paints = [.. Of("ground").First().Words.Select(Humans.Hex)];
        // All terrain is gathered before anything is placed, so a hill named further down still
        // lifts a house named before it.
        foreach (var line in Of("flat")) _flats.Add((line.Point(0), line.Get("radius"), line.Get("height")));
        foreach (var line in Of("hill")) _hills.Add((line.Point(0), line.Get("radius"), line.Get("height")));
        foreach (var line in Of("water")) _waters.Add((line.Point(0), line.Get("radius"), line.Get("height")));
        // Each word of a road is taken as a point, so flags have no place there.
        foreach (var line in Of("road")) _roads.Add([.. Enumerable.Range(0, line.Words.Length).Select(line.Point)]);
        // A bad line is reported by its number and the rest go on, so one build can show several.
        // Exceptions of other types pass through.
        foreach (var line in _lines)
            try { Place(line); }
            catch (Exception error) when (error is FormatException or IndexOutOfRangeException) { build.Problem(file, line.Number, $"'{line.Kind}': {error.Message}"); }

        var bundle = build.Bundle(name);
        var text = new System.Text.StringBuilder($"Node level tag=CullRoot scene\n  +LevelGround Mesh={name}|ground\n  +LevelSky Sky=ent_common|sky_{zone.Text("sky", "day")}\n");
        Ground(bundle, name, text);
        Water(bundle, name, text);
        Waypoints(text);
        // Sorted by chunk, so that the text comes out in a fixed order. These numbers count from 0
        // and not from Low: a house at 310,320 goes into solid_6_6 but stands on earth_3_3.
        foreach (var (kind, shapes, material) in new[] { ("solid", _solid, "plain"), ("leaves", _leaves, "foliage") })
            foreach (var ((x, z), shape) in shapes.OrderBy(entry => entry.Key))
            {
                Models.Add(bundle, shape.ToMesh($"{kind}_{x}_{z}"));
                text.Append($"  Mesh {kind}_{x}_{z} Mesh={name}|{kind}_{x}_{z} SharedMaterials=ent_common|{material}\n");
            }
        text.Append(_extra);
        bundle.Add("template", name, text.ToString());

        // The zone's own record goes ahead of those from Place, whatever the order of the lines.
        _placed.Insert(0, new PlacementRecord { ["DisposeID"] = "1000", ["EntityType"] = "14", ["ZoneID"] = id.ToString(CultureInfo.InvariantCulture), ["BoundaryMin"] = "0,0,0", ["BoundaryMax"] = "600,200,600" });
        var placement = Placement.Pack(_placed);
        // The same bytes go to the bundle and to the server, so that both hold the same
        // placements.
        build.Bundle("disposedata").Add("bytes", $"zone_{id}", placement);
        build.ForServer($"zone_{id}", placement);
        // These kinds have their place in the third word. The check only reports; the records are
        // packed by now.
        foreach (var line in _lines.Where(line => line.Kind is "npc" or "monsters" or "gather" or "portal" or "quest" or "trigger"))
            if (!Walkable(line.Point(2).X, line.Point(2).Y)) build.Problem(file, line.Number, $"nobody can stand at {line.Words[2]}");
    }

    // ---- The lie of the land

    static float Hash(int x, int z) { var n = (uint)(x * 374761393 + z * 668265263); n = (n ^ n >> 13) * 1274126177; return ((n ^ n >> 16) & 0xffff) / 65535f; }

    /// <summary>
    /// Blends the four grid values about the point, so the result stays within 0 to 1 and callers
    /// subtract 0.5 to swing both ways. The scale they multiply by sets the width of a bump: 0.022
    /// puts grid points some 45 units apart.
    /// </summary>
    static float Noise(float x, float z)
    {
        var (ix, iz) = ((int)MathF.Floor(x), (int)MathF.Floor(z));
        var (fx, fz) = (x - ix, z - iz);
        (fx, fz) = (fx * fx * (3 - 2 * fx), fz * fz * (3 - 2 * fz));
        return Maths.Lerp(Maths.Lerp(Hash(ix, iz), Hash(ix + 1, iz), fx), Maths.Lerp(Hash(ix, iz + 1), Hash(ix + 1, iz + 1), fx), fz);
    }

    /// <summary>
    /// Held to 0 and 1 outside the bounds, so callers need no test of their own for points out of
    /// reach.
    /// </summary>
    static float Smooth(float from, float to, float value) { var t = Math.Clamp((value - from) / (to - from), 0, 1); return t * t * (3 - 2 * t); }

    float Height(float x, float z)
    {
        var p = new Vector2(x, z);
        // Broad swells of up to 1.2 times _rough either way, and bumps on a grid of about 14 units
        // of up to 0.35 times. With the default roughness of 2 that makes 2.4 and 0.7.
        var height = _base + (Noise(x * 0.022f, z * 0.022f) - 0.5f) * _rough * 2.4f + (Noise(x * 0.07f, z * 0.07f) - 0.5f) * _rough * 0.7f;
        foreach (var hill in _hills) height += hill.Height * (1 - Smooth(0, 1, Vector2.Distance(p, hill.Center) / hill.Radius));
        foreach (var flat in _flats) height = Maths.Lerp(flat.Height, height, Smooth(flat.Radius * 0.75f, flat.Radius * 1.7f, Vector2.Distance(p, flat.Center)));
        foreach (var water in _waters)
        {
            // Noise moves the shore by up to 3.5 either way, so that pools are not perfect
            // circles.
            var away = Vector2.Distance(p, water.Center) + (Noise(x * 0.09f, z * 0.09f) - 0.5f) * 7;
            // The bed lies 3.2 below the surface out to 0.55 radii and meets the old ground at
            // 1.35, which is 11 and 27 for a radius of 20. Waters come after flats and dig into
            // them.
            height = Maths.Lerp(water.Height - 3.2f, height, Smooth(water.Radius * 0.55f, water.Radius * 1.35f, away));
        }
        // Part square, part circle: straight out from the middle both distances agree, while a
        // corner counts as farther. At 450,300 the edge is 150, at 450,450 about 184, give or take
        // 6 for the noise.
        var edge = MathF.Max(MathF.Abs(x - 300), MathF.Abs(z - 300)) * 0.45f + Vector2.Distance(p, new(300)) * 0.55f + (Noise(x * 0.05f, z * 0.05f) - 0.5f) * 12;
height += Smooth(0, 30, edge - _border) * 27 * (0.75f + Noise(x * 0.06f + 9, z * 0.06f) * 0.6f) + Smooth(30, 70, edge - _border) * 14 * Noise(x * 0.04f, z * 0.04f + 5);
        // Stays well inside the zone's box, which Make writes as 0 to 200 high.
        return Math.Clamp(height, 4, 95);
    }

    /// <summary>
    /// Distance to the nearest road, frayed by up to 0.9 either way, so it can fall slightly below
    /// zero. Without roads it stays near 1000, which callers read as far away.
    /// </summary>
    float RoadAt(Vector2 p)
    {
        var nearest = 1000f;
        foreach (var road in _roads)
            for (var i = 1; i < road.Length; i++)
            {
                var (a, b) = (road[i - 1], road[i]);
                var t = Math.Clamp(Vector2.Dot(p - a, b - a) / MathF.Max(0.01f, Vector2.DistanceSquared(a, b)), 0, 1);
                nearest = MathF.Min(nearest, Vector2.Distance(p, a + (b - a) * t));
            }
        return nearest + (Noise(p.X * 0.35f, p.Y * 0.35f) - 0.5f) * 1.8f;
    }

    /// <summary>
    /// Takes the height from the caller, which has often worked it out already, and gives 0 on dry
    /// ground.
    /// </summary>
    float DepthAt(float x, float z, float height)
    {
        foreach (var water in _waters) if (Vector2.Distance(new(x, z), water.Center) < water.Radius * 1.6f && height < water.Height) return water.Height - height;
        return 0;
    }

    /// <summary>
    /// Less than 0.45 of water and a rise under 0.8 a unit, some 39 degrees. Ground gives the
    /// navmesh limits of its own, 0.5 deep and 42 degrees.
    /// </summary>
    bool Walkable(float x, float z) => DepthAt(x, z, Height(x, z)) < 0.45f && Steep(x, z) < 0.8f;
    /// <summary>
    /// Rise per unit in the steepest direction, measured over two units along each axis. It costs
    /// four calls of Height.
    /// </summary>
    float Steep(float x, float z) => new Vector2(Height(x + 1, z) - Height(x - 1, z), Height(x, z + 1) - Height(x, z - 1)).Length() / 2;

    /// <summary>
    /// Lays each colour over the one before: open ground, road, first flat, shore, steep slope,
    /// pale heights. The order decides what shows where they meet, so a steep bank beside a road
    /// takes the slope's colour.
    /// </summary>
    Color PaintAt(float x, float z, float height)
    {
        var p = new Vector2(x, z);
        var color = Color.Lerp(_paints[0], _paints[1], Math.Clamp(Noise(x * 0.05f + 40, z * 0.05f) * 1.5f - 0.25f, 0, 1));
        // Full road colour within 1.3 of the middle line, half at 2.1, none from 2.9 on.
        color = Color.Lerp(color, _paints[2], 1 - Smooth(1.3f, 2.9f, RoadAt(p)));
        foreach (var flat in _flats.Take(1)) color = Color.Lerp(color, _paints[2], (1 - Smooth(5, 13, Vector2.Distance(p, flat.Center) + Noise(x * 0.2f, z * 0.2f) * 5)) * 0.9f);
        // Full shore colour up to 0.1 above the water, gone at 1.1, so the bed has it too. The
        // reach of 1.6 radii keeps it off low ground elsewhere.
        foreach (var water in _waters) if (Vector2.Distance(p, water.Center) < water.Radius * 1.6f) color = Color.Lerp(Humans.Hex("c9b88a"), color, Smooth(water.Height + 0.1f, water.Height + 1.1f, height));
        color = Color.Lerp(color, _paints[3], Smooth(0.62f, 0.95f, Steep(x, z)));
        // Noise shifts the height by up to 4.5, so the pale colour sets in somewhere between 39.5
        // and 48.5.
        return Color.Lerp(color, Humans.Hex("eef3f8"), Smooth(44, 50, height + (Noise(x * 0.15f, z * 0.15f) - 0.5f) * 9));
    }

    void Ground(BundleWriter bundle, string name, System.Text.StringBuilder text)
    {
        var cells = (int)((High - Low) / Cell);
        // One more point than cells each way, 121 by 121, since the last cell needs a far side.
        var (heights, paints) = (new float[cells + 1, cells + 1], new Color[cells + 1, cells + 1]);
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
                    var away = Vector2.Distance(new(x - 0.6f, z - 0.6f), new(blocker.Center.X, blocker.Center.Z)) - MathF.Max(blocker.Size.X, blocker.Size.Z) * 0.45f;
                    if (away < 2.2f) shade = MathF.Min(shade, 0.7f + 0.3f * Math.Clamp(away / 2.2f, 0, 1));
                }
                paints[i, j] = new Color(paint.R * shade, paint.G * shade, paint.B * shade);
            }
        });
        var (points, triangles) = (new List<Vector3>(), new List<int>());
        // Indices past the rim get the rim's height, so that the normals need no special case
        // there.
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
                        normals.Add(Maths.Unit(new Vector3(P(ci + i - 1, cj + j).Y - P(ci + i + 1, cj + j).Y, Cell * 2, P(ci + i, cj + j - 1).Y - P(ci + i, cj + j + 1).Y)));
                        var c = paints[ci + i, cj + j];
                        // Red in the lowest byte, then green and blue, with alpha full.
                        colors.Add((uint)(c.R * 255) | (uint)(c.G * 255) << 8 | (uint)(c.B * 255) << 16 | 0xff000000);
                    }
                for (var i = 0; i < w; i++)
                    for (var j = 0; j < h; j++)
                    {
                        // Points run along j first, h + 1 to a row, so b is a's neighbour at the
                        // next i. Both ways of cutting the cell list their corners in the same
                        // turning direction; reversing one would make its triangles face down.
                        var a = i * (h + 1) + j;
                        var b = a + h + 1;
                        // Along the lower diagonal, so that ridges and furrows stay smooth.
                        var along = MathF.Abs(positions[a].Y - positions[b + 1].Y) < MathF.Abs(positions[a + 1].Y - positions[b].Y);
                        int[] cell = along ? [a, a + 1, b + 1, a, b + 1, b] : [a, a + 1, b, a + 1, b + 1, b];
                        faces.AddRange(cell);
                        var middle = (positions[a] + positions[b + 1]) / 2;
                        if (DepthAt(middle.X, middle.Z, middle.Y) > 0.5f || MathF.Abs(middle.X - 300) > 142 || MathF.Abs(middle.Z - 300) > 142) continue;
                        // The navmesh's triangles share no points: each corner is added anew, so
                        // the indices simply count up.
                        foreach (var corner in cell) { triangles.Add(points.Count); points.Add(positions[corner]); }
                    }
                (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Triangles, mesh.TexturePlaces) = ([.. positions], [.. normals], [.. colors], [.. faces], new Vector2[positions.Count]);
                mesh.FitBounds();
                Models.Add(bundle, mesh);
                text.Append($"  Mesh {mesh.Name} tag=NoCull layer=8 Mesh={name}|{mesh.Name} SharedMaterials=ent_common|terrain\n    +MeshCollider Mesh={name}|{mesh.Name}\n{Barrier(name, mesh)}");
            }
        Map(name, heights, paints);
        var home = Of("spawn").First().Point(1);
        var ground = NavMeshBuilder.Connected(NavMeshBuilder.Build(points, triangles, _blockers, steepest: 42), new(home.X, Height(home.X, home.Y), home.Y));
        bundle.Add("navmesh", "ground", ground.Write);
    }

    /// <summary>The zone from above: its colours with a little light on the slopes, water, and what stands there. North is up.</summary>
    void Map(string name, float[,] heights, Color[,] paints)
    {
        // 300 units over 512 pixels, about 0.59 to a pixel.
        const int size = 512;
        var pixels = new byte[size * size * 4];
        var cells = heights.GetLength(0) - 1;
        Parallel.For(0, size, row =>
        {
            for (var column = 0; column < size; column++)
            {
                // Row 0 lies at High, as rows run down the picture while z grows upwards on it.
                var (x, z) = (Low + (High - Low) * column / size, High - (High - Low) * row / size);
                var (i, j) = (Math.Clamp((int)((x - Low) / Cell), 1, cells - 1), Math.Clamp((int)((z - Low) / Cell), 1, cells - 1));
                var height = Height(x, z);
                var paint = PaintAt(x, z, height);
                var light = 0.82f + (heights[i - 1, j] - heights[i + 1, j] + heights[i, j + 1] - heights[i, j - 1]) * 0.05f;
                var depth = DepthAt(x, z, height);
                // Water replaces the slope's light as well as the ground's colour; the second tone
                // is reached at 2 deep.
                if (depth > 0) (paint, light) = (Color.Lerp(Humans.Hex("7fb8c8"), Humans.Hex("2f6a86"), Math.Clamp(depth / 2, 0, 1)), 1);
                // A later blocker paints over an earlier one. The window of 6 either way spares
                // turning the point for distant ones.
                foreach (var blocker in _blockers)
                    if (MathF.Abs(blocker.Center.X - x) < 6 && MathF.Abs(blocker.Center.Z - z) < 6)
                    {
                        // Turned back by the blocker's yaw, the point can be compared with its
                        // half width and half depth directly.
                        var local = Vector3.Transform(new Vector3(x, 0, z) - blocker.Center with { Y = 0 }, Quaternion.CreateFromAxisAngle(Vector3.UnitY, -blocker.Yaw * Maths.DegToRad));
                        var tree = blocker.Size.X < 0.8f && blocker.Size.Z < 0.8f;
                        if (tree ? local.Length() < 1.5f : MathF.Abs(local.X) < blocker.Size.X / 2 && MathF.Abs(local.Z) < blocker.Size.Z / 2) (paint, light) = (tree ? Humans.Hex("3f6a3a") : blocker.Size.X > 4 ? Humans.Hex("a8563f") : Humans.Hex("8a8078"), 1);
                    }
                // Four bytes to a pixel. Each row writes only its own stretch, so the rows can run
                // in parallel.
                var at = (row * size + column) * 4;
                (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (Byte(paint.R * light), Byte(paint.G * light), Byte(paint.B * light), 255);
            }
        });
        // A name such as "zone_meadow" gives map_meadow. Without an underscore IndexOf gives -1,
        // and the whole name is kept.
        Interface.SavePicture(build.Bundle("mapindun"), "map_" + name[(name.IndexOf('_') + 1)..], size, size, pixels);
        // Light can lift a colour above 1, which would not fit the byte without the clamp.
        static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255);
    }

    /// <summary>What no camera goes through.</summary>
    static string Barrier(string name, Mesh mesh) => $"    Node barrier layer=31\n      +MeshCollider Mesh={name}|{mesh.Name}\n";

    /// <summary>
    /// Writes the colliders of a house or a smithy, both by the house's footprint. The drawn shape
    /// comes from Props.Paint, and the navmesh is kept out by Block.
    /// </summary>
    void House(Vector2 at, float yaw, bool big)
    {
        var (width, depth) = Props.Footprint("house", big);
        // The roof's box starts at this height: for a small house 8 deep it runs from 3.5 up to
        // 6.7 and is 3.6 deep.
        var wall = big ? 4.2f : 3.5f;
        _extra.Append(FormattableString.Invariant($"  Node house at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} rot=0,{yaw:0.#},0 layer=31\n"));
        // Half the wall height as centre stands the box on the ground, and it is drawn in by 0.2
        // on each side.
        _extra.Append(FormattableString.Invariant($"    +BoxCollider Center=0,{wall / 2},0 Size={width - 0.4f:0.##},{wall},{depth - 0.4f:0.##}\n"));
        // Under the roof it narrows.
        _extra.Append(FormattableString.Invariant($"    Node roof layer=31\n      +BoxCollider Center=0,{wall + depth * 0.2f:0.##},0 Size={width:0.##},{depth * 0.4f:0.##},{depth * 0.45f:0.##}\n"));
    }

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
                    var a = MathF.Tau * s / sides;
                    // Reaches 1.45 radii, past the 1.35 where the dug bed meets the old ground.
                    // Ring 0 is the centre, repeated for each s.
                    var (x, z) = (center.X + MathF.Cos(a) * radius * 1.45f * r / rings, center.Y + MathF.Sin(a) * radius * 1.45f * r / rings);
                    positions.Add(new(x, height, z));
                    // Points where the ground is above the water get alpha 0, so the disc fades
                    // out before its edge shows.
                    colors.Add((uint)(Math.Clamp((height - Height(x, z)) / 3, 0, 1) * 255) << 24 | 0xffffff);
                }
            // At ring 0 the first of the two triangles has no area, since a and a + 1 are both the
            // centre.
            for (var r = 0; r < rings; r++)
                for (var s = 0; s < sides; s++) { var a = r * (sides + 1) + s; faces.AddRange([a, a + 1, a + sides + 1, a + 1, a + sides + 2, a + sides + 1]); }
            (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Triangles, mesh.TexturePlaces) = ([.. positions], [.. positions.Select(_ => Vector3.UnitY)], [.. colors], [.. faces], new Vector2[positions.Count]);
            mesh.FitBounds();
            Models.Add(bundle, mesh);
            text.Append($"  Mesh water_{w} Mesh={name}|water_{w} SharedMaterials=ent_common|water\n{Barrier(name, mesh)}");
        }
    }

    // ---- What stands there

    Shape In(Dictionary<(int, int), Shape> shapes, Vector2 at)
    {
        // 310 / 50 is cut to 6. A thing goes whole into the chunk of the point given, even if it
        // reaches into the next.
        var key = ((int)(at.X / Chunk), (int)(at.Y / Chunk));
        // Made at first use, so a chunk where nothing stands gets no mesh.
        return shapes.TryGetValue(key, out var shape) ? shape : shapes[key] = new Shape { Variety = 0.06f };
    }

    /// <summary>
    /// The box starts 0.5 under the ground, so that it still meets a slope: with the default height
    /// of 4 it runs from -0.5 to 3.5. Yaw is in degrees, and depth lies along z before the turn.
    /// </summary>
    void Block(Vector2 at, float width, float depth, float yaw, float height = 4) => _blockers.Add(new(new(at.X, Height(at.X, at.Y) + height / 2 - 0.5f, at.Y), new(width, height, depth), yaw));

    /// <summary>
    /// Sends a line to its maker by kind; a kind not named here is taken for a prop that Props
    /// draws. A new kind of record needs its case here and in Record, and a name in Make's last
    /// check if someone must be able to stand there.
    /// </summary>
    void Place(Line line)
    {
        switch (line.Kind)
        {
            // Make has put these to use already.
            case "zone" or "ground" or "level" or "flat" or "hill" or "water" or "road": return;
            case "forest" or "rocks" or "meadow" or "reeds": Scatter(line); return;
            case "fence": Fence(line); return;
            case "spawn" or "npc" or "monsters" or "gather" or "portal" or "area" or "quest" or "trigger" or "barrier": Record(line); return;
            case "weather": Weather(line); return;
            case "sky": Sky(line); return;
        }
        var at = line.Point(0);
        var yaw = line.Get("yaw");
        // The shape is shared by the whole chunk, so the move made here is ended with Home below,
        // before the next thing is drawn into it.
        var s = In(_solid, at).Move(at.X, Height(at.X, at.Y), at.Y, yaw);
        if (!Props.Paint(s, line.Kind, line.Values, line.Has("big"))) build.Problem(file, line.Number, $"there is nothing called '{line.Kind}'");
        s.Home();
        var (width, depth) = Props.Footprint(line.Kind, line.Has("big"));
        // A prop without a footprint can be walked through.
        if (width > 0) Block(at, width, depth, yaw);
        if (line.Kind is "house" or "smithy") House(at, yaw, line.Has("big"));
        // A fire's particles start 0.3 above the ground and shrink from 0.5 to 0.08; a smithy's
        // start at 4.6 and grow from 0.7 to 1.6. The line number keeps the names apart.
        if (line.Kind is "fire" or "smithy")
            _extra.Append(FormattableString.Invariant($"  Particles fire_{line.Number} at={at.X:0.##},{Height(at.X, at.Y) + (line.Kind == "fire" ? 0.3f : 4.6f):0.##},{at.Y:0.##} Loop=true Radius=0.28 Spread=8 StartSpeed=1.5 Life=0.8 Rate=26 StartSize={(line.Kind == "fire" ? 0.5f : 0.7f)} EndSize={(line.Kind == "fire" ? 0.08f : 1.6f)} StartColor={(line.Kind == "fire" ? "ff9a3acc" : "60606466")} EndColor={(line.Kind == "fire" ? "ff3a1000" : "90909400")} Additive={(line.Kind == "fire" ? "true" : "false")}\n"));
    }

    void Fence(Line line)
    {
        for (var w = 1; w < line.Words.Length; w++)
        {
            var (a, b) = (line.Point(w - 1), line.Point(w));
            // Pieces of at least 2 where the length allows: 7 units make 3 pieces of 2.33. Without
            // the minimum of one, a stretch shorter than 2 would vanish.
            var parts = Math.Max(1, (int)(Vector2.Distance(a, b) / 2));
            for (var i = 0; i < parts; i++)
            {
                var (p, q) = (Vector2.Lerp(a, b, (float)i / parts), Vector2.Lerp(a, b, (i + 1f) / parts));
                // Leaves a gap where the fence meets a road.
                if (RoadAt((p + q) / 2) < 2.6f) continue;
                // Both ends are measured, so that the rails follow the slope.
                var (hp, hq) = (Height(p.X, p.Y), Height(q.X, q.Y));
                var s = In(_solid, p).Home().With(Humans.Hex("7d6248"));
                s.Tube(new(p.X, hp - 0.2f, p.Y), new(p.X, hp + 1.1f, p.Y), [(0, 0.09f), (1, 0.07f)], 5);
                foreach (var up in (ReadOnlySpan<float>)[0.45f, 0.85f]) s.Tube(new(p.X, hp + up, p.Y), new(q.X, hq + up, q.Y), [(0, 0.045f), (1, 0.045f)], 4);
                var middle = (p + q) / 2;
                // Depth runs along the fence, hence x before z in Atan2: a piece towards greater x
                // gets a yaw of 90.
                Block(middle, 0.2f, Vector2.Distance(p, q), MathF.Atan2(q.X - p.X, q.Y - p.Y) * Maths.RadToDeg, 2);
            }
        }
    }

    void Scatter(Line line)
    {
        var (center, radius, amount) = (line.Point(0), line.Get("radius"), (int)line.Get("amount"));
        // Seeded by the line number, so each build scatters alike. A line added higher up changes
        // the number and with it the pattern.
        var random = new Random(line.Number * 31);
        var kept = new List<Vector2>();
        // Ends short of the amount if eight tries for each thing were not enough, as where there
        // is little room.
        for (var tries = 0; kept.Count < amount && tries < amount * 8; tries++)
        {
            // The root spreads points evenly over the disc: half of them land beyond 0.71 of the
            // radius, where half of the area lies. Without it they would crowd the centre.
            var (angle, away) = (random.NextSingle() * MathF.Tau, radius * MathF.Sqrt(random.NextSingle()));
            var at = center + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * away;
            // Keeps to 155 to 445 both ways, just inside the ground's rim.
            if (MathF.Abs(at.X - 300) > 145 || MathF.Abs(at.Y - 300) > 145) continue;
            var height = Height(at.X, at.Y);
            var depth = DepthAt(at.X, at.Y, height);
            var near = line.Kind switch { "forest" => 3.1f, "rocks" => 3.6f, _ => 0.9f };
            if (kept.Exists(other => Vector2.Distance(other, at) < near)) continue;
            // Reeds stand in 0.05 to 0.9 of water, the others on dry ground.
            if (line.Kind == "reeds" ? depth is < 0.05f or > 0.9f : depth > 0) continue;
            // Trees keep 4 from the roads, rocks and meadow plants 2.2. Trees and rocks stay off a
            // flat's whole radius, while a meadow may grow in to 0.35 of it.
            if (line.Kind != "reeds" && (RoadAt(at) < (line.Kind == "forest" ? 4 : 2.2f) || _flats.Exists(flat => Vector2.Distance(flat.Center, at) < flat.Radius * (line.Kind == "meadow" ? 0.35f : 1)))) continue;
            if (line.Kind is "forest" && Steep(at.X, at.Y) > 0.9f) continue;
            kept.Add(at);
            var place = new Vector3(at.X, height, at.Y);
            // From 0.75 up to 1.35. It is drawn only for places that were kept, so changing a test
            // above shifts the random numbers of what follows.
            var size = 0.75f + random.NextSingle() * 0.6f;
            if (line.Kind == "forest")
            {
                // Takes both shapes, as the leaves have a material of their own.
                Props.Tree(In(_solid, at), In(_leaves, at), place, size, random, _paints[1]);
                // Under 0.68 both ways, below the 0.8 by which Map tells trees; rocks start at
                // 1.125 and so stay above it. Plants get no blocker.
                Block(at, 0.5f * size, 0.5f * size, 0);
            }
            else if (line.Kind == "rocks")
            {
                In(_solid, at).Home().With(_paints[3]).Rock(place + new Vector3(0, 0.2f * size, 0), new Vector3(1, 0.75f, 0.9f) * size * (0.6f + random.NextSingle()), tries);
                Block(at, 1.5f * size, 1.5f * size, 0, 3);
            }
            else Props.Plant(In(_leaves, at), place, size, random, line.Kind == "reeds");
        }
    }

    /// <summary>
    /// The test is always true and only gives the split text a name. A size with one number throws
    /// IndexOutOfRangeException, which Make reports.
    /// </summary>
    static (float Width, float Depth) Size(Line line) => line.Text("size", "10,10").Split(',') is var parts ? (float.Parse(parts[0], CultureInfo.InvariantCulture), float.Parse(parts[1], CultureInfo.InvariantCulture)) : default;

    /// <summary>"Dead:312,313": what, and with which of the placed things.</summary>
    static (string Code, string Ids) Named<T>(string text) where T : struct, Enum => text.Split(':') is var parts ? (Convert.ToInt32(Enum.Parse<T>(parts[0]), CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture), parts.ElementAtOrDefault(1) ?? "") : default;

    // ---- What is in the air

    const string Rain = "Additive=false Shape=Box BoxSize=34,1,34 StartSpeed=-15 Life=0.8 StartSize=0.035 EndSize=0.035 Stretch=0.035 StartColor=c4d4e488 EndColor=c4d4e466", RainFall = "Height=10",
        Snow = "Additive=false Shape=Box BoxSize=32,3,32 StartSpeed=-1.7 SpeedSpread=0.3 Life=5 StartSize=0.08 EndSize=0.07 StartColor=ffffffee EndColor=ffffff99", SnowFall = "mEmissionCount=260 Height=7",
        Fire = "Shape=Box BoxSize=30,1,30 StartSpeed=1.1 SpeedSpread=0.5 Life=4 Spin=40 StartSize=0.15 EndSize=0.04 StartColor=ffc070ff EndColor=ff4a2000", FireFall = "mEmissionCount=190 Height=0.6";

    /// <summary>
    /// The type is the first word and the place the second, unlike props, which start with their
    /// place.
    /// </summary>
    void Weather(Line line)
    {
        var (at, (width, depth)) = (line.Point(1), Size(line));
        // The box is centred on the ground, so it reaches 40 up and 40 down.
        _extra.Append(FormattableString.Invariant($"  Node weather_{line.Number} at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} layer=12\n    +BoxCollider Size={width},80,{depth} IsTrigger=true\n    +Weather _weatherType={line.Words[0]}\n"));
        // Start and end of the type are tested apart, so one that starts with Rain and ends with
        // Fog gets both nodes. They are written as off.
        foreach (var (name, look, fall) in new[] { ("Rain", Rain, RainFall), ("Snow", Snow, SnowFall), ("Fire", Fire, FireFall) })
            if (line.Words[0].StartsWith(name, StringComparison.Ordinal)) _extra.Append($"    Particles {name} off Loop=true Maximum=1 {look}\n      +Falling {fall}\n");
        if (line.Words[0].EndsWith("Fog", StringComparison.Ordinal))
            _extra.Append(FormattableString.Invariant($"    Node Fog off\n      +Fog mTriggerFogColor={line.Text("fog")} mTriggerFogStart={line.Get("near")} mTriggerFogEnd={line.Get("far")} mTriggerSkyColor={line.Text("tint", "808080")}\n"));
    }

    void Sky(Line line)
    {
        var (at, (width, depth)) = (line.Point(1), Size(line));
        // The first word must be one of the skies that Levels.Make adds: day, gloom or dusk.
        _extra.Append(FormattableString.Invariant($"  Node sky_{line.Number} at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} layer=12\n    +BoxCollider Size={width},80,{depth} IsTrigger=true\n    +SkyBoxChange mSkyBox=ent_common|sky_{line.Words[0]}\n"));
    }

    /// <summary>People walk along the roads: a path for each piece between two crossings.</summary>
    void Waypoints(System.Text.StringBuilder text)
    {
        const float step = 9;
        text.Append("  Node waypoints\n    +WaypointManager\n");
        // Points that two or more roads share. Distinct keeps a road that returns to its own point
        // from counting twice. Roads meet only where their coordinates are exactly equal.
        var crossings = _roads.SelectMany(road => road.Distinct()).GroupBy(point => point).Where(group => group.Count() > 1).Select(group => group.Key).ToHashSet();
        var number = 0;
        foreach (var road in _roads)
        {
            var piece = new List<Vector2> { road[0] };
            for (var i = 1; i < road.Length; i++)
            {
                // At least four, since the ends of a path are left out where it meets others.
                var parts = Math.Max(3, (int)(Vector2.Distance(road[i - 1], road[i]) / step));
                // Starts at 1, since the piece already holds the point before. A stretch of 50
                // gets 5 steps of 10.
                for (var part = 1; part <= parts; part++) piece.Add(Vector2.Lerp(road[i - 1], road[i], (float)part / parts));
                // A path ends at a crossing or at the end of the road; other bends stay inside it.
                if (i < road.Length - 1 && !crossings.Contains(road[i])) continue;
                text.Append($"    Node path_{number++}\n");
                foreach (var point in piece) text.Append(FormattableString.Invariant($"      Node point at={point.X:0.##},{Height(point.X, point.Y):0.##},{point.Y:0.##}\n"));
                // The next path starts on the crossing where this one ended.
                piece = [road[i]];
            }
        }
    }

    /// <summary>
    /// At most two decimals, with a decimal point whatever the machine's language.
    /// </summary>
    static string Text(Vector3 v) => FormattableString.Invariant($"{v.X:0.##},{v.Y:0.##},{v.Z:0.##}");

    /// <summary>
    /// Turns a line into a record of text values for _placed. The first word is the DisposeID for
    /// each kind, and the switch adds what the kind needs.
    /// </summary>
    void Record(Line line)
    {
        // Other kinds have an id or a name before the place; a spawn has none, so its place comes
        // one word earlier.
        var at = line.Point(line.Kind is "spawn" ? 1 : 2);
        var place = new Vector3(at.X, Height(at.X, at.Y), at.Y);
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, line.Get("yaw") * Maths.DegToRad);
        // Without a yaw the rotation comes out as 0,0,0,1.
        var record = new PlacementRecord { ["DisposeID"] = line.Words[0], ["Position"] = Text(place), ["Rotation"] = FormattableString.Invariant($"{turn.X:0.####},{turn.Y:0.####},{turn.Z:0.####},{turn.W:0.####}") };
        // Passed on as text without parsing, so a malformed number is not noticed here.
        void Spots() { record["SpawnRadius"] = line.Text("radius"); record["SpawnMax"] = line.Text("amount"); record["SpawnInterval"] = line.Text("every", "10"); }
        void Box()
        {
            // 60 high, centred on the ground. With size=20,10 at 300,12,300 the box runs from
            // 290,-18,295 to 310,42,305.
            var (width, depth) = Size(line);
            (record["Scale"], record["BoundaryMin"], record["BoundaryMax"]) = (Text(new(width, 60, depth)), Text(place - new Vector3(width / 2, 30, depth / 2)), Text(place + new Vector3(width / 2, 30, depth / 2)));
        }
        switch (line.Kind)
        {
            case "spawn": record["EntityType"] = "8"; if (line.Has("default")) record["IsDefaultSpawnPoint"] = "true"; break;
            case "npc": (record["EntityType"], record["EntityID"], record["SpawnMax"]) = ("5", line.Words[1], "1"); break;
            case "monsters": (record["EntityType"], record["EntityID"], record["IsDefaultMonster"], record["AutoRespwan"]) = ("6", line.Words[1], "true", "true"); Spots(); break;
            case "gather": (record["EntityType"], record["EntityID"], record["IsDefaultGather"], record["AutoRespwan"]) = ("7", line.Words[1], "true", "true"); Spots(); break;
            case "portal": (record["EntityType"], record["EntityID"], record["TargetZoneID"], record["TargetSpawnPointDisposeID"], record["PortalRadius"]) = ("10", line.Words[1], line.Text("zone"), line.Text("to"), line.Text("radius")); break;
            case "area":
                (record["EntityType"], record["EntityID"], record["SafetyName"], record["IsSafety"]) = ("12", "3601", line.Words[1], line.Has("safe") ? "true" : "false");
                Box();
                // The music fields are written only if the line names a bgm.
                if (line.Text("bgm").Length > 0) (record["BgmKey"], record["IsBgmReplaceable"], record["BgmStart"], record["BgmEnd"]) = (line.Text("bgm"), "true", "2000-01-01", "2100-01-01");
                break;
            case "quest": (record["EntityType"], record["EntityID"]) = ("9", line.Words[1]); Box(); break;
            // A fixed box, 6 by 6 and 4 high from the ground up; a size on the line is not read.
            case "barrier":
                (record["EntityType"], record["EntityID"]) = ("13", line.Words[1]);
                (record["BoundaryMin"], record["BoundaryMax"]) = (Text(place - new Vector3(3, 0, 3)), Text(place + new Vector3(3, 4, 3)));
                break;
            // On unless the line says off. The action count is 1 just when the line has a does, in
            // step with the action fields below.
            case "trigger":
                (record["EntityType"], record["EntityID"], record["SwitchOnOff"], record["ActionListCount"]) = ("11", line.Words[1], line.Has("off") ? "False" : "True", line.Text("does").Length > 0 ? "1" : "0");
                Box();
                (record["ConditionType"], record["ConditionDisposeIDList"]) = Named<eTriggerConditionType>(line.Text("when", "Trigger"));
                // The part before the colon becomes the enum's number, the part after it the list
                // of ids.
                if (line.Text("does").Length > 0) (record["ActionType0"], record["ActionDisposeIDList0"]) = Named<eTriggerActionType>(line.Text("does"));
                (record["DisposeTriggerOnIDList"], record["DisposeTriggerOffIDList"]) = (line.Text("arms"), line.Text("disarms"));
                break;
        }
        // Added last, so that a line that throws on the way leaves no half-filled record.
        _placed.Add(record);
    }
}
