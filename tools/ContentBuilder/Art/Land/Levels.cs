/*
 * Turns a text description of a level into its bundle of meshes, its node template and its
 * placement records, and adds the materials that levels share. Read splits the file into Line
 * records, expanding rings. Make then goes through the lines twice: ShapeGround fills the lists of
 * ground shapes, and Place adds objects, which stand at the height of that ground. Placing only
 * collects, in chunked shapes, blockers, lights and the text in _extra; Make writes it out at the
 * end. A malformed line is reported through Try and the build goes on, so that one run can show
 * several mistakes.
 */
using System.Globalization;
using System.Numerics;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Builds the levels from their descriptions: ground, water, objects, walkable ground, and placed characters.</summary>
public static class Levels
{
    /// <summary>
    /// These names are a contract with the template that Level.Make writes: it refers to them as
    /// "ent_common|NAME", and to skies as "ent_common|sky_NAME" with "day" as the default. Rename a
    /// material here and the table of stands, or the levels' sky values, must follow.
    /// </summary>
    public static void Make(Build build)
    {
        build.Bundle("ent_common").Add("material", "terrain", "shader Terrain\ncolor ffffff\n");
        // Materials of plants. Trees are drawn in full up to some distance, and as simple outlines beyond. Only single leaves are visible
        // from both sides.
        foreach (
            var (name, look) in new[]
            {
                ("cloth", "keyword TwoSided"),
                ("foliage", "_Leafy 1\nkeyword TwoSided"),
                ("undergrowth", "_Leafy 0.7\n_Reach 46\nkeyword TwoSided"),
                ("leaves", "_Leafy 1\n_Reach 92"),
                ("distance", "_Leafy 1\n_From 90"),
                ("woods", "_Leafy 1"),
            }
        )
            build.Bundle("ent_common").Add("material", name, $"shader Foliage\ncolor ffffff\n{look}\n");
        // The reach equals that of "leaves", so that trunk and crown go together. The simple trees
        // of "distance" begin at 90, two units before the whole ones end at 92, so there is no gap
        // between them.
        build.Bundle("ent_common").Add("material", "trunks", "shader Standard\ncolor ffffff\n_Reach 92\n");
        build.Bundle("ent_common").Add("material", "horizon", "shader Horizon\n");
        // Materials of skies. A tint of 0.5 leaves the colours unchanged.
        foreach (
            var (name, look) in new[]
            {
                ("day", "_Clouds 1"),
                ("gloom", "_Top 0.34,0.46,0.5,1\n_Horizon 0.62,0.68,0.62,1\n_Clouds 1.35"),
                ("night", "_Top 0.02,0.04,0.12,1\n_Horizon 0.17,0.25,0.42,1\n_Clouds 0.7"),
                ("dusk", "_Top 0.16,0.13,0.3,1\n_Horizon 0.78,0.42,0.36,1\n_Clouds 1.2"),
            }
        )
            build.Bundle("ent_common").Add("material", "sky_" + name, $"shader Sky\n_Tint 0.5,0.5,0.5,0.5\n{look}\n");
        build.Bundle("ent_common").Add("material", "water", "shader Water\ncolor 24607ae0\n");
    }

    /// <summary>
    /// A Level gathers its state in fields and doesn't clear them, so each file needs a new one,
    /// and Make is to be run once on it.
    /// </summary>
    public static void Make(Build build, string file) => new Level(build, file).Make();
}

sealed partial class Level(Build build, string file)
{
    const float Low = 150,
        High = 450,
        Cell = 2.5f,
        Chunk = 25,
        Field = 50;

    /// <summary>
    /// Words holds the parts without "=", counted from the one after the kind: in "spawn 3 300,280"
    /// word 0 is "3" and word 1 is the point. Parts with "=" go to Values, wherever they stand in
    /// the line.
    /// </summary>
    sealed record Line(int Number, string Kind, string[] Words, Dictionary<string, string> Values)
    {
        /// <summary>
        /// A missing word throws IndexOutOfRangeException and a bad point FormatException. Both are
        /// among the errors that Try turns into a problem report.
        /// </summary>
        public Vector2 Point(int word) => Place(Words[word]);

        /// <summary>
        /// Unlike Get and Text, this has no default: a missing key is an error.
        /// </summary>
        public Vector2 PointAt(string key) =>
            Values.TryGetValue(key, out var text) ? Place(text) : throw new FormatException($"{key}=X,Z is missing");

        /// <summary>
        /// Needs exactly two numbers, so "290" and "1,2,3" both fail. The second one is the world's
        /// Z, although it is kept in the vector's Y; heights come separately from Height.
        /// </summary>
        static Vector2 Place(string text) =>
            text.Split(',') is [var x, var z] ? new(Parse(x), Parse(z)) : throw new FormatException($"'{text}' isn't a point: write X,Z");

        /// <summary>
        /// The default only stands in for a missing key. A value that is there but isn't a number
        /// throws instead of falling back.
        /// </summary>
        public float Get(string key, float otherwise = 0) => Values.TryGetValue(key, out var text) ? Parse(text) : otherwise;

        public string Text(string key, string otherwise = "") => Values.GetValueOrDefault(key, otherwise);

        public bool Has(string word) => Words.Contains(word);

        /// <summary>
        /// The invariant culture keeps "2.5" the same number on machines whose language writes a
        /// decimal comma.
        /// </summary>
        static float Parse(string text) => float.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Lines in the order of the file, with rings already expanded to single objects.
    /// </summary>
    readonly List<Line> _lines = [];
    readonly List<Vector2[]> _roads = [];
    readonly List<(Vector2 Center, float Radius, float Height)> _hills = [],
        _snows = [];
    /// <summary>
    /// Discs of level ground. A path is stored as a row of overlapping discs, so one "flat" line
    /// can add many entries.
    /// </summary>
    readonly List<(Vector2 Center, float Radius, float Height, float Inner, float Outer)> _flats = [];
    readonly List<(Vector2 Center, float Radius, float Height, float Deep)> _waters = [];
    /// <summary>
    /// Roads with a "deep" value. They are in _roads as well, and share the same array of points.
    /// </summary>
    readonly List<(Vector2[] Way, float Deep)> _sunken = [];
    readonly List<NavBlocker> _blockers = [];
    /// <summary>
    /// Keyed by the place of the stem, so two stems at exactly the same point count as one. The
    /// value is written as the fourth number of a tree in GridTracking.
    /// </summary>
    readonly Dictionary<Vector2, float> _stems = [];
    readonly List<Vector4> _crowns = [];
    readonly List<(Vector2 At, Color Paint)> _dots = [];
    readonly List<(Vector2 At, float Radius, Color Paint, float Strength)> _shines = [];
    /// <summary>
    /// One shape per chunk of land and per kind of surface. The key becomes part of the mesh's
    /// name, and the kind decides its material in Make.
    /// </summary>
    readonly Dictionary<(int X, int Z), Shape> _solid = [],
        _paving = [],
        _cloth = [],
        _glow = [],
        _trunks = [],
        _leaves = [],
        _fine = [],
        _far = [],
        _behind = [];
    /// <summary>
    /// Both lists end in the light probes, but only _lights take part in the shading of buildings
    /// by VertexAO.Dirt.
    /// </summary>
    readonly List<(Vector3 At, float Reach, Color Color)> _lights = [],
        _lamps = [];

    // Placement records of the level itself, and of the stages that reuse it, by the end of their files' names.
    readonly Dictionary<string, List<PlacementRecord>> _stages = [];
    /// <summary>
    /// The lists that are open at the moment: the zone's own one at first, and those of the latest
    /// "stage" line after that.
    /// </summary>
    List<PlacementRecord>[] _placed = [];
    /// <summary>
    /// Nodes written during placement. Make puts them under the root node "level", so their text
    /// has to be indented by at least two spaces.
    /// </summary>
    readonly System.Text.StringBuilder _extra = new();
    float _base,
        _rough,
        _border,
        _grass;
    Color[] _paints = [];

    /// <summary>Flattens a round place, or a path along which the height changes evenly. The edge blends softly into the land, or has the
    /// width that "edge" gives.</summary>
    void Flatten(Line line)
    {
        var (radius, low, edge) = (line.Get("radius"), line.Get("height"), line.Get("edge"));
        // With radius 10 and no edge, the inner radius is 7.5 and the outer 17. With edge=3 they
        // are 10 and 13, so the whole radius stays level.
        var (inner, outer) = edge > 0 ? (radius, radius + edge) : (radius * 0.75f, radius * 1.7f);
        // The points are read before anything is added, so a bad point leaves no half-finished
        // path in _flats.
        Vector2[] way = [.. line.Words.Select((_, word) => line.Point(word))];
        var length = way.Zip(way.Skip(1), Vector2.Distance).Sum();
        var gone = 0f;
        _flats.Add((way[0], radius, low, inner, outer));
        for (var i = 1; i < way.Length; i++)
        {
            var stretch = Vector2.Distance(way[i - 1], way[i]);
            // Discs lie at most 0.7 radii apart, so that they overlap. A stretch of 30 with radius
            // 10 gives 30 / 7, rounded up to 5 steps of 6 units.
            var steps = (int)MathF.Ceiling(stretch / (radius * 0.7f));
            for (var step = 1; step <= steps; step++)
            {
                var share = (float)step / steps;
                // The share is taken of the whole path and not of this stretch, so the slope stays
                // even across bends. From height 2 to 6 over a length of 40, the point 10 units
                // along gets 3. Without "to" the path is level.
                var height = Maths.Lerp(low, line.Get("to", low), (gone + stretch * share) / length);
                _flats.Add((Vector2.Lerp(way[i - 1], way[i], share), radius, height, inner, outer));
            }
            gone += stretch;
        }
    }

    void ShapeGround(Line line)
    {
        // Kinds that aren't ground fall through without an error, because Place deals with them
        // later. A new kind of ground must also be added to the first case of Place, or it is
        // taken for an object there.
        switch (line.Kind)
        {
            case "flat":
                Flatten(line);
                break;
            case "hill":
                _hills.Add((line.Point(0), line.Get("radius"), line.Get("height")));
                break;
            case "water":
                _waters.Add((line.Point(0), line.Get("radius"), line.Get("height"), line.Get("deep", 3.2f)));
                break;
            case "snow":
                // The height is unused filling: snow shares its tuple type with hills.
                _snows.Add((line.Point(0), line.Get("radius"), 0));
                break;
            case "road":
                _roads.Add([.. Enumerable.Range(0, line.Words.Length).Select(line.Point)]);
                if (line.Get("deep") > 0)
                    _sunken.Add((_roads[^1], line.Get("deep")));
                break;
        }
    }

    /// <summary>
    /// Searches anew at each call and keeps the file's order, so First() takes the earliest line
    /// when a kind is given twice.
    /// </summary>
    IEnumerable<Line> Of(string kind) => _lines.Where(line => line.Kind == kind);

    /// <summary>The words that a line of this kind needs.</summary>
    static string FormOf(string kind) =>
        kind switch
        {
            "zone" => "zone NUMBER NAME",
            "level" => "level HEIGHT",
            "ground" => "ground GRASS SHADE PATH ROCK DRY",
            "stage" => "stage ZONE",
            "ring" => "ring OBJECT X,Z",
            "spawn" => "spawn NUMBER X,Z",
            "area" => "area NUMBER NAME X,Z",
            "weather" or "sky" or "round" or "arrows" => $"{kind} NAME X,Z",
            _ when IsPlaced(kind) => $"{kind} NUMBER ENTITY X,Z",
            _ => $"{kind} X,Z",
        };

    void Read()
    {
        var number = 0;
        foreach (var raw in File.ReadLines(file))
        {
            // Counted before blank lines and comments are skipped, so that a reported number is
            // the one an editor shows.
            number++;
            // A comment inside a line needs a blank before its "#", so "paint=#a" keeps its value.
            // A line that starts with "#" has no such blank and is caught by the test below.
            var text = raw.Split(" #")[0].Trim();
            if (text.Length == 0 || text[0] == '#')
                continue;
            var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            // Splits at the first "=" only: "a=b=c" gives the key "a" and the value "b=c".
            var line = new Line(
                number,
                parts[0],
                [.. parts.Skip(1).Where(part => !part.Contains('='))],
                parts
                    .Skip(1)
                    .Where(part => part.Contains('='))
                    .ToDictionary(part => part[..part.IndexOf('=')], part => part[(part.IndexOf('=') + 1)..])
            );
            Try(line, Add);
        }
    }

    void Add(Line line)
    {
        var form = FormOf(line.Kind);
        LineForm.Check([line.Kind, .. line.Words], form);
        // The blanks in the form tell where the point stands: "spawn NUMBER X,Z" has two, so it is
        // word 1, and "hill X,Z" has one, so it is word 0. The result is dropped; the call is
        // there to report a bad point early.
        if (form.EndsWith("X,Z", StringComparison.Ordinal))
            line.Point(form.Count(' ') - 1);
        // Ring runs while AddRange goes through it, so its errors also reach the Try around Add.
        _lines.AddRange(line.Kind == "ring" ? Ring(line) : [line]);
    }

    /// <summary>Handles a line, and reports what is wrong with it.</summary>
    void Try(Line line, Action<Line> handle)
    {
        try
        {
            handle(line);
        }
        catch (Exception error) when (error is FormatException or ArgumentException or IndexOutOfRangeException)
        {
            // Only errors that a wrong text can cause are reported here. Others pass through and
            // stop the build, as they point to the program and not to the level.
            build.Problem(file, line.Number, $"'{line.Kind}': {error.Message}");
        }
    }

    /// <summary>Expands a "ring" line to many objects round a point. Values separated by "|" are used in turn.</summary>
    static IEnumerable<Line> Ring(Line line)
    {
        // Word 0 is the object and word 1 the middle. Without "amount" the ring is empty.
        var (middle, amount) = (line.Point(1), (int)line.Get("amount"));
        var without = line.Text("without").Split(',');
        for (var i = 0; i < amount; i++)
        {
            // A place left out stays a gap: the angles depend on the index and the full amount, so
            // the others don't move up.
            if (without.Contains(i.ToString(CultureInfo.InvariantCulture)))
                continue;
            var turn = line.Get("turn") + 360f * i / amount;
            // Sine goes to X and cosine to Z, so 0 degrees points along Z and 90 along X. That is
            // the direction in which a yaw of the same size turns the Z axis, so the plain turn
            // faces outwards.
            var (sine, cosine) = MathF.SinCos(turn * Maths.DegToRad);
            var at = middle + new Vector2(sine, cosine) * line.Get("radius");
            // With "a|b|c" the object of index 4 gets "b". Places left out count too. The ring's
            // own keys, such as "radius", are handed on to the objects, but its other words
            // aren't.
            var values = line.Values.ToDictionary(
                value => value.Key,
                value => value.Value.Split('|') is var some ? some[i % some.Length] : ""
            );
            // Replaces a yaw given in the line. In a ring of 8, index 2 stands at 90 degrees and,
            // with "inwards", gets yaw 270.
            values["yaw"] = FormattableString.Invariant($"{(line.Has("inwards") ? turn + 180 : turn) % 360:0.#}");
            // The objects keep the number of the ring's line, so problems with them point to a
            // line that exists in the file.
            yield return new(line.Number, line.Words[0], [FormattableString.Invariant($"{at.X:0.##},{at.Y:0.##}")], values);
        }
    }

    public void Make()
    {
        Read();
        // Find gives null when none is missing. The steps below take First() of these kinds, so
        // the level is given up here; only the first missing kind is named, with 0 because there
        // is no line to point at.
        if (Array.Find(["zone", "level", "ground", "spawn"], kind => !Of(kind).Any()) is { } missing)
        {
            build.Problem(file, 0, $"a level needs a line '{FormOf(missing)}'");
            return;
        }
        var zone = Of("zone").First();
        var (id, name) = (int.Parse(zone.Words[0], CultureInfo.InvariantCulture), zone.Words[1]);
        // The zone's own list has to be open before the first object is placed. Passing the number
        // through int drops leading zeros, so "007" becomes "7".
        _placed = [_stages[id.ToString(CultureInfo.InvariantCulture)] = []];
        CheckNumbers();
        var level = Of("level").First();
        (_base, _rough, _border) = (
            float.Parse(level.Words[0], CultureInfo.InvariantCulture),
            level.Get("rough", 2),
            level.Get("border", 115)
        );
        var ground = Of("ground").First();
        (_paints, _grass) = ([.. ground.Words.Select(C)], ground.Get("grass", 1));
        // A pass of its own, so that a hill further down in the file counts for objects described
        // above it.
        foreach (var line in _lines)
            Try(line, ShapeGround);
        // Spectators come last, because they stand in the space that is left.
        foreach (var line in _lines.OrderBy(line => line.Kind == "onlookers"))
            Try(line, Place);

        Rim();
        var bundle = build.Bundle(name);
        var text = new System.Text.StringBuilder(
            $"Node level tag=CullRoot scene\n  +LevelGround Mesh={name}|ground\n  +LevelSky Sky=ent_common|sky_{zone.Text("sky", "day")}\n"
        );
        Ground(bundle, id, name, text);
        Horizon(bundle, name, text);
        Water(bundle, name, text);
        Waypoints(text);
        // Shapes that stayed empty are dropped. Sorting by name makes the output independent of
        // the order in which the chunks came into being.
        var stands = new[]
        {
            ("solid", _solid, "plain"),
            ("paving", _paving, "plain"),
            ("cloth", _cloth, "cloth"),
            ("glow", _glow, "glow"),
            ("trunks", _trunks, "trunks"),
            ("leaves", _leaves, "leaves"),
            ("far", _far, "distance"),
            ("behind", _behind, "woods"),
            ("fine", _fine, "undergrowth"),
        }
            .SelectMany(kind =>
                kind.Item2.Where(entry => entry.Value.Count > 0)
                    .Select(entry =>
                        (entry.Key, Mesh: entry.Value.ToMesh($"{kind.Item1}_{entry.Key.Item1}_{entry.Key.Item2}"), Material: kind.Item3)
                    )
            )
            .OrderBy(thing => thing.Mesh.Name, StringComparer.Ordinal)
            .ToArray();
        var crowns = stands.Where(thing => thing.Material == "leaves").ToArray();
        var shaded = stands.Where(thing => thing.Material is "plain" or "cloth").ToArray();
        // Meshes of one chunk are handed over together, so solid things, paving and cloth of the
        // same place are shaded as one group. Crowns follow below, each on its own and without
        // lights.
        VertexAO.Dirt(
            [.. shaded.GroupBy(thing => thing.Key, thing => thing.Mesh).Select(place => place.ToArray())],
            Height,
            _lights,
            VertexAO.Buildings
        );
        VertexAO.Dirt([.. crowns.Select(thing => new[] { thing.Mesh })], Height, [], VertexAO.Crowns);
        Parallel.ForEach(stands.Where(thing => thing.Material == "plain"), thing => Simplify.Coarsen(thing.Mesh, 0.4f, 0.15f));
        build.ForLook(name, shaded.Concat(crowns).Select(thing => thing.Mesh));
        // In small levels everything is always in view, so the meshes are combined instead of culled one by one.
        var whole = new System.Text.StringBuilder();
        foreach (var (_, mesh, material) in stands)
        {
            Models.Add(bundle, mesh);
            // Paving shares the material "plain" with solid things, so only its name tells them
            // apart.
            var paving = mesh.Name.StartsWith("paving", StringComparison.Ordinal);
            // The two extra blanks make the mesh a child of the node "whole". Glowing meshes stay
            // out of it, so the fixed indent of their TorchLightFlicker line fits.
            var into = level.Has("whole") && material is ("plain" or "cloth") && !paving ? whole.Append("  ") : text;
            into.Append(
                $"  Mesh {mesh.Name}{(paving ? " layer=8" : "")} Mesh={name}|{mesh.Name} SharedMaterials=ent_common|{material}{(paving || material is "undergrowth" or "distance" or "woods" ? " CastsShadow=false" : "")}\n{(material == "glow" ? "    +TorchLightFlicker\n" : "")}"
            );
        }
        if (whole.Length > 0)
            text.Append("  Node whole\n    +CombineChildren isCastShadows=true\n").Append(whole);
        if (_crowns.Count > 0)
            text.Append(
                "  Node crowns\n    +TreeCrowns spheres="
                    + string.Join(
                        ',',
                        _crowns.Select(crown => FormattableString.Invariant($"{crown.X:0.#},{crown.Y:0.#},{crown.Z:0.#},{crown.W:0.#}"))
                    )
                    + "\n"
            );
        text.Append(_extra);
        if (_stems.Count > 0)
            text.Append(
                "  Node woods\n    +GridTracking Trees="
                    + string.Join(
                        ',',
                        _stems.Select(stem =>
                            FormattableString.Invariant(
                                $"{stem.Key.X:0.##},{Height(stem.Key.X, stem.Key.Y):0.##},{stem.Key.Y:0.##},{stem.Value:0.##}"
                            )
                        )
                    )
                    + "\n"
            );
        if (_lights.Count + _lamps.Count > 0)
            text.Append("  Node fires\n    " + Site.Probes(_lights.Concat(_lamps)));
        bundle.Add("template", name, text.ToString());

        foreach (var (stage, placed) in _stages)
        {
            // Goes in front of the records already collected, so this has to wait until all
            // placing is done. For a stage named "12_3" the ZoneID is "12".
            placed.Insert(
                0,
                new PlacementRecord
                {
                    ["DisposeID"] = "1000",
                    ["EntityType"] = "14",
                    ["ZoneID"] = stage.Split('_')[0],
                    ["BoundaryMin"] = "0,0,0",
                    ["BoundaryMax"] = "600,200,600",
                }
            );
            var placement = Placement.Pack(placed);
            // The game's bundle and the server get the same bytes, so both know the same
            // placements.
            build.Bundle("disposedata").Add("bytes", "zone_" + stage, placement);
            build.ForServer("zone_" + stage, placement);
        }
        // Asked last, when the blockers of the whole level are known. In these kinds word 2 is the
        // place, after the number and the entity.
        foreach (var line in _lines.Where(line => line.Kind is "npc" or "monsters" or "gather" or "portal" or "quest" or "trigger"))
            if (!Reached(line.Point(2)))
                build.Problem(file, line.Number, $"heroes can't get to {line.Words[2]}");
    }

    // ---- Objects

    void Block(Vector2 at, float width, float depth, float yaw, float height = 4) =>
        _blockers.Add(new(new(at.X, Height(at.X, at.Y) + height / 2 - 0.5f, at.Y), new(width, height, depth), yaw));

    void Place(Line line)
    {
        switch (line.Kind)
        {
            // Done by ShapeGround or Make. They are listed so that they don't reach the code for
            // objects below, which would report them as unknown.
            case "zone" or "ground" or "level" or "flat" or "hill" or "water" or "road" or "snow":
                return;
            case "forest" or "shore" or "rocks" or "meadow" or "reeds" or "barley" or "glowcaps":
                Scatter(line);
                return;
            case "tree":
                OneTree(line);
                return;
            case "bush":
                OneBush(line);
                return;
            case "stage":
                // Placement lines after this one go to new, empty lists. Make's OrderBy is stable,
                // so lines keep their order behind their "stage" line. Naming a stage again
                // replaces its earlier list.
                _placed = [.. line.Words.Select(stage => _stages[stage] = [])];
                return;
            case "stain":
                _shines.Add((line.Point(0), line.Get("radius"), C(line.Text("paint")), line.Get("strength", 0.8f)));
                return;
            case "hedge":
                Hedge(line);
                return;
            case "path":
                Path(line);
                return;
            case "fence":
                Fence(line);
                return;
            case var kind when IsPlaced(kind):
                Record(line);
                return;
            case "race":
                Race(line);
                return;
            case "arrows":
                Arrows(line);
                return;
            case "around":
                Around(line);
                return;
            case "mist":
                Mist(line);
                return;
            case "cheered":
                Cheered(line);
                return;
            case "round":
                Round(line);
                return;
            case "onlookers":
                Onlookers(line);
                return;
            case "weather":
                Weather(line);
                return;
            case "sky":
                Sky(line);
                return;
        }
        var (at, yaw) = (line.Point(0), line.Get("yaw"));
        // Paving gets a mesh of its own: it never hides a character, so it is cheaper to draw.
        var site = new Site(
            In(line.Kind == "paving" ? _paving : _solid, at),
            In(_cloth, at),
            In(_glow, at),
            new(at.X, line.Kind == "pier" ? PierAt(at) : Height(at.X, at.Y), at.Y),
            yaw
        );
        var (size, known) = (line.Get("size", 1), false);
        // Props.Paint does the drawing inside the callback, so that the size applies to it, and
        // tells whether it knows the kind. The answer is read right after, so On must run the
        // callback before it returns.
        site.On(0, 0, 0, 0, () => known = Props.Paint(site, line.Kind, line.Values), size);
        if (!known)
            build.Problem(file, line.Number, $"there is no object '{line.Kind}'");
        Stand(site, at, yaw, size);
    }

    /// <summary>Adds the parts of an object that aren't its mesh: blocks, lights and nodes.</summary>
    void Stand(Site site, Vector2 at, float yaw, float larger)
    {
        var (turn, foot) = (
            Quaternion.CreateFromAxisAngle(Vector3.UnitY, yaw * Maths.DegToRad),
            new Vector3(at.X, Height(at.X, at.Y), at.Y)
        );
        foreach (var (center, plain, own) in site.Blocks)
        {
            // Only the size is multiplied here; the centre is turned and moved, but not scaled.
            var size = plain * larger;
            var place = foot + Vector3.Transform(center, turn);
            Block(new(place.X, place.Z), size.X, size.Z, yaw + own, MathF.Max(2, size.Y));
            // The test uses the enlarged height: a block 2 high with size=1.5 is 3 high and gets a
            // wall too. Lower ones only block walking, with a height of at least 2.
            if (size.Y > 2.6f)
                _extra.Append(
                    FormattableString.Invariant(
                        $"  Node wall at={Text(place)} rot=0,{yaw + own:0.#},0 scale={Text(size)} layer=31\n    +BlockingVolume\n"
                    )
                );
        }
        _lights.AddRange(site.Lights);
        _lamps.AddRange(site.Lamps);
        _extra.Append(site.Lines());
    }

    void Fence(Line line)
    {
        for (var w = 1; w < line.Words.Length; w++)
        {
            var (a, b) = (line.Point(w - 1), line.Point(w));
            // Parts are 2 units long or a little more: 7 units give 3 parts of 2.33. A stretch
            // shorter than 2 still gets one.
            var parts = Math.Max(1, (int)(Vector2.Distance(a, b) / 2));
            for (var i = 0; i < parts; i++)
            {
                var (p, q) = (Vector2.Lerp(a, b, (float)i / parts), Vector2.Lerp(a, b, (i + 1f) / parts));
                // Leaves an opening where the middle of the part is close to a road.
                if (RoadAt((p + q) / 2) < 2.6f)
                    continue;
                // The height is taken at both ends, so the rails follow the slope.
                var (hp, hq) = (Height(p.X, p.Y), Height(q.X, q.Y));
                var s = In(_solid, p).Home().With(C("7d6248"));
                // Only the start of a part gets a post; the one at its end belongs to the next
                // part.
                s.Tube(new(p.X, hp - 0.2f, p.Y), new(p.X, hp + 1.1f, p.Y), [(0, 0.09f), (1, 0.07f)], 5);
                foreach (var up in (ReadOnlySpan<float>)[0.45f, 0.85f])
                    s.Tube(new(p.X, hp + up, p.Y), new(q.X, hq + up, q.Y), [(0, 0.045f), (1, 0.045f)], 4);
                var middle = (p + q) / 2;
                // The block's depth runs along the part, and its yaw is measured from Z: a part
                // along X gives Atan2(1, 0), which is 90 degrees.
                Block(middle, 0.2f, Vector2.Distance(p, q), MathF.Atan2(q.X - p.X, q.Y - p.Y) * Maths.RadToDeg, 2);
            }
        }
    }
}
