/*
 * Plants a level: Scatter fills a circle with one kind of growth, OneTree, OneBush and Hedge
 * follow exact places, and Rim covers the cliffs. The plants are drawn into shapes that are shared
 * by all plants of the same square of ground, which In finds or creates and PlantsAt bundles.
 * Whoever plants something solid also calls Block for it, and trees within reach are noted in
 * _stems and _crowns. Random numbers come from fixed seeds, so the same level gives the same
 * plants, but adding, removing or reordering a draw changes all that follow it.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// Woods with clearings, meadows, shores, and the trees on the cliffs around the zone.
sealed partial class Level
{
    /// <summary>
    /// The side of the squares for trunks, leaves and the far shapes. Small plants use the default
    /// of In instead.
    /// </summary>
    const float Grove = 37.5f;

    /// <summary>
    /// Scatter picks from these by noise; the list can grow or shrink, because the index is
    /// computed from its length.
    /// </summary>
    static readonly string[] Petals = ["f4d84a", "e88ab0", "f6f2e6", "8f9cf0", "e8743a"];

    /// <summary>
    /// Returns the shape of the square that holds the place and creates it at first use. With
    /// squares of 37.5, the place 80,30 belongs to the square 2,0.
    /// </summary>
    Shape In(Dictionary<(int, int), Shape> shapes, Vector2 at, float chunk = Chunk)
    {
        var key = ((int)(at.X / chunk), (int)(at.Y / chunk));
        return shapes.TryGetValue(key, out var shape) ? shape : shapes[key] = new Shape { Variety = 0.06f };
    }

    /// <summary>
    /// The plants draw from the caller's random numbers, so what they use up shifts the caller's
    /// later draws as well.
    /// </summary>
    Plants PlantsAt(Vector2 at, Random random) =>
        new(In(_trunks, at, Grove), In(_leaves, at, Grove), In(_fine, at), random, In(_far, at, Grove));

    /// <summary>
    /// The names are separated by commas, in any case, and an unknown one throws. Repeating a name
    /// makes it likelier: "oak,oak,birch,fir" gives oaks half of the time.
    /// </summary>
    static Tree[] Kinds(Line line, string otherwise) =>
        [.. line.Text("of", otherwise).Split(',').Select(kind => Enum.Parse<Tree>(kind, true))];

    /// <summary>
    /// Throws places into the circle and drops those that don't suit the kind, until the amount is
    /// reached or the tries run out.
    /// </summary>
    void Scatter(Line line)
    {
        var (center, radius, amount) = (line.Point(0), line.Get("radius"), (int)line.Get("amount"));
        // The seed depends on the centre alone. Changing the radius or amount keeps the sequence
        // of draws, moving the circle gives a new one.
        var random = new Random((int)(center.X * 977 + center.Y));
        var kept = new List<Vector2>();
        var kinds = Kinds(line, line.Kind == "shore" ? "willow" : "oak,oak,birch,fir");
        // The least distance between two plants of this line. Meadows fall under the last case.
        var near = line.Kind switch
        {
            "forest" => 3.1f,
            "shore" => 6,
            "rocks" => 3.2f,
            "reeds" => 0.7f,
            "barley" => 0.62f,
            "glowcaps" => 5,
            _ => 0.25f,
        };
        // Twelve tries for each wanted plant, so 50 plants get at most 600. On narrow or
        // unsuitable ground fewer grow than asked for, without a message.
        for (var tries = 0; kept.Count < amount && tries < amount * 12; tries++)
        {
            // The root spreads the places evenly over the area; without it they would crowd in the
            // middle. A draw of 0.25 gives half the radius, and that inner circle holds a quarter
            // of the area.
            var (angle, away) = (random.NextSingle() * MathF.Tau, radius * MathF.Sqrt(random.NextSingle()));
            var at = center + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * away;
            if (Beyond(at.X, at.Y) > 0)
                continue;
            var height = Height(at.X, at.Y);
            var depth = DepthAt(at.X, at.Y, height);
            // Reeds need water between 0.04 and 1.3 deep, everything else needs dry ground.
            if (line.Kind == "reeds" ? depth is < 0.04f or > 1.3f : depth > 0)
                continue;
            var road = RoadAt(at);
            // Trees keep the widest distance from roads, then rocks, then the rest. Flat places
            // stay free too, though a meadow may grow into the outer half of their radius. Reeds
            // skip both tests.
            if (
                line.Kind != "reeds"
                && (
                    road
                        < (
                            line.Kind is "forest" or "shore" ? 4.4f
                            : line.Kind == "rocks" ? 3
                            : 2
                        )
                    || _flats.Exists(flat => Vector2.Distance(flat.Center, at) < flat.Radius * (line.Kind == "meadow" ? 0.5f : 1))
                )
            )
                continue;
            // Trees avoid steep ground, and where the noise is low they leave a clearing.
            if (line.Kind is "forest" && (Steep(at.X, at.Y) > 0.9f || Noise(at.X * 0.06f + 3, at.Y * 0.06f + 50) < 0.32f))
                continue;
            // Flowers and reeds grow in groups with gaps between them.
            if (line.Kind is "meadow" or "reeds" && Noise(at.X * 0.16f + 60, at.Y * 0.16f) < 0.52f)
                continue;
            // Trees on a shore stand 0.3 to 2.4 above the level of a water and within 1.7 times
            // its radius, so not on the high ground around it.
            if (
                line.Kind is "shore"
                && !_waters.Exists(water =>
                    height - water.Height is > 0.3f and < 2.4f && Vector2.Distance(at, water.Center) < water.Radius * 1.7f
                )
            )
                continue;
            // Compares with the plants of this line, not with those of other lines. It comes after
            // the other tests, so that only places which passed them are kept and compared.
            if (kept.Exists(other => Vector2.Distance(other, at) < near))
                continue;
            kept.Add(at);
            var (place, size, plants) = (new Vector3(at.X, height, at.Y), 0.8f + random.NextSingle() * 0.5f, PlantsAt(at, random));
            switch (line.Kind)
            {
                // Grow just draws the tree and notes its crown; the obstacle and the stem have to
                // be added here.
                case "forest" or "shore":
                    Grow(plants, kinds[random.Next(kinds.Length)], place, size);
                    Block(at, 0.5f * size, 0.5f * size, 0);
                    _stems[at] = 0.25f * size;
                    if (line.Kind == "forest")
                        Undergrowth(at, random, line.Has("dark"));
                    break;
                case "rocks":
                    Rocks(at, size, random, plants);
                    break;
                case "reeds":
                    // In deeper water lilies float instead: ground plus depth is the surface, so
                    // ground at 1 under 0.6 of water puts them at 1.6.
                    if (depth > 0.45f)
                        plants.Lilies(place with { Y = height + depth }, size);
                    else
                        plants.Reeds(place, size);
                    break;
                // Some of the barley is trampled.
                case "barley":
                    plants.Barley(place, size, Noise(at.X * 0.19f + 20, at.Y * 0.19f + 7) < 0.42f);
                    break;
                case "glowcaps":
                    // The colour is used twice, for the plant itself and for the light it casts
                    // around it, whose reach grows with its size.
                    var shine = C(line.Text("shine", "4fd0b4"));
                    plants.Glowcaps(In(_glow, at), place, size, shine);
                    _shines.Add((at, 4.5f * size, shine, 0.45f));
                    break;
                default:
                    // The noise changes slowly, so neighbours mostly share a colour. With five
                    // colours, 0.5 gives 3.5 and thus index 3, while 0.8 gives 5.6, which the
                    // remainder brings from 5 back to 0.
                    var petals = C(Petals[(int)(Noise(at.X * 0.07f + 70, at.Y * 0.07f) * 1.4f * Petals.Length) % Petals.Length]);
                    plants.Flower(place, size * 1.25f, petals);
                    // From afar flowers are only a colour on the ground.
                    _dots.Add((at, petals));
                    break;
            }
        }
    }

    /// <summary>Small plants, stones and dead wood between the trees.</summary>
    void Undergrowth(Vector2 tree, Random random, bool dark)
    {
        // Two tries for each tree, and not each one leaves something: places near a road are
        // skipped, and some draws below have no case.
        for (var i = 0; i < 2; i++)
        {
            var (angle, away) = (random.NextSingle() * MathF.Tau, 0.9f + random.NextSingle() * 2.4f);
            var at = tree + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * away;
            if (RoadAt(at) < 2.8f)
                continue;
            // The shapes are looked up for this place rather than the tree's, since it may lie in
            // the next square.
            var (place, size, plants) = (
                new Vector3(at.X, Height(at.X, at.Y), at.Y),
                0.7f + random.NextSingle() * 0.5f,
                PlantsAt(at, random)
            );
            // Of 16 draws, 6 give a fern, 4 a bush, 3 mushrooms and one each a stump or a log. 15
            // gives nothing, and neither does 14 within 5 of a road, where a log would reach too
            // close.
            switch (random.Next(16))
            {
                case < 6:
                    plants.Fern(place, size);
                    break;
                case < 10:
                    plants.Bush(
                        place,
                        size,
                        Color.Lerp(_paints[1], _paints[0], random.NextSingle()),
                        random.Next(3) == 0 ? C(dark ? "8a6ad0" : "d8483a") : null
                    );
                    break;
                case < 13:
                    // In dark woods the mushrooms go into the glowing shapes instead of the
                    // ordinary ones.
                    plants.Mushrooms(
                        dark ? In(_glow, at) : In(_fine, at),
                        place,
                        size,
                        C(
                            dark ? "58d8b8"
                            : random.Next(2) == 0 ? "c8483a"
                            : "c89a5a"
                        )
                    );
                    break;
                case 13:
                    plants.Stump(place, size);
                    Block(at, 0.8f, 0.8f, 0, 2);
                    break;
                case 14 when RoadAt(at) > 5:
                    // The log takes its angle in radians, the obstacle in degrees and with the
                    // opposite sign. Both must use the same angle, or heroes would bump into empty
                    // ground beside the log.
                    plants.Log(place, size, angle);
                    Block(at, 3 * size, 0.7f, -angle * Maths.RadToDeg, 2);
                    break;
            }
        }
    }

    /// <summary>Grows a tree and remembers roughly where its leaves are: the client hides the names of characters behind them.</summary>
    void Grow(Plants plants, Tree kind, Vector3 place, float size)
    {
        plants.Grow(kind, place, size);
        // The height of the crown's middle and its radius for a tree of size 1; both grow with the
        // size. A fir of size 1.2 has its crown 3.6 up with a radius of 1.92. Dead trees have no
        // leaves, so their zero radius adds none.
        var (up, radius) = kind switch
        {
            Tree.Birch => (4.4f, 1.2f),
            Tree.Fir => (3, 1.6f),
            Tree.Willow => (3.2f, 2.1f),
            Tree.Dead => default,
            _ => (3.8f, 1.9f),
        };
        if (radius > 0)
            _crowns.Add(new(place + new Vector3(0, up * size, 0), radius * size));
    }

    /// <summary>
    /// Plants exactly where the line says, without the tests of Scatter for roads, water or slopes.
    /// If several kinds are given, the first is taken.
    /// </summary>
    void OneTree(Line line)
    {
        var (at, size) = (line.Point(0), line.Get("size", 1));
        Grow(PlantsAt(at, new Random((int)(at.X * 977 + at.Y))), Kinds(line, "oak")[0], new(at.X, Height(at.X, at.Y), at.Y), size);
        Block(at, 0.6f * size, 0.6f * size, 0);
        _stems[at] = 0.3f * size;
    }

    /// <summary>
    /// Like OneTree, but a bush leaves no entry in _stems or _crowns.
    /// </summary>
    void OneBush(Line line)
    {
        var (at, size) = (line.Point(0), line.Get("size", 1));
        PlantsAt(at, new Random((int)(at.X * 977 + at.Y)))
            .Bush(new(at.X, Height(at.X, at.Y), at.Y), size, C("4f7a3a"), C(line.Text("flowers", "d8483a")));
        Block(at, 0.9f * size, 0.9f * size, 0, 2);
    }

    /// <summary>A hedge of thorns along a line, which heroes can't cross.</summary>
    void Hedge(Line line)
    {
        for (var w = 1; w < line.Words.Length; w++)
        {
            var (a, b) = (line.Point(w - 1), line.Point(w));
            // Pieces are about 2 long, and at least one is made: a stretch of 7 gets 3 pieces of
            // 2.33, each planted at its middle.
            var parts = Math.Max(1, (int)(Vector2.Distance(a, b) / 2));
            for (var i = 0; i < parts; i++)
            {
                var at = Vector2.Lerp(a, b, (i + 0.5f) / parts);
                // Leaves a gap where a road passes through, in the plants and in the obstacle
                // alike.
                if (RoadAt(at) < 2.8f)
                    continue;
                var yaw = MathF.Atan2(b.Y - a.Y, b.X - a.X);
                PlantsAt(at, new Random((int)(at.X * 977 + at.Y))).Bramble(new(at.X, Height(at.X, at.Y), at.Y), 1.05f, yaw);
                // Each obstacle is as long as its piece, so neighbours meet without a gap to slip
                // through.
                Block(at, Vector2.Distance(a, b) / parts, 1.2f, -yaw * Maths.RadToDeg, 3);
            }
        }
    }

    /// <summary>A boulder with broken pieces around it.</summary>
    void Rocks(Vector2 at, float size, Random random, Plants plants)
    {
        // Inside a circle of snow the stones are capped in white, elsewhere in a green mixed from
        // the ground's paint.
        var moss = _snows.Exists(snow => Vector2.Distance(snow.Center, at) < snow.Radius)
            ? White
            : Color.Lerp(_paints[1], C("7f9a3c"), 0.4f);
        var wide = size * (0.6f + random.NextSingle());
        // Draws one stone with a random height; two out of three get the moss or snow.
        void Stone(Vector2 where, float radius) =>
            plants.Boulder(
                new(where.X, Height(where.X, where.Y) + radius * 0.2f, where.Y),
                new Vector3(1, 0.6f + random.NextSingle() * 0.45f, 0.9f) * radius,
                _paints[3],
                random.Next(3) > 0 ? moss : null
            );
        Stone(at, wide);
        // The broken pieces lie up to 1.7 times the boulder's width away on each axis and are 0.2
        // to 0.4 of its size. They don't block; the obstacle below covers the boulder.
        for (var i = 0; i < 2; i++)
            Stone(
                at + new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * wide * 3.4f,
                wide * (0.2f + random.NextSingle() * 0.2f)
            );
        Block(at, 1.5f * wide, 1.5f * wide, 0, 3);
    }

    /// <summary>Woods on the cliffs: detailed trees at the edge, simple ones behind, where no hero goes.</summary>
    void Rim()
    {
        // The fixed seed keeps the woods the same from build to build.
        var random = new Random(77);
        var kinds = Kinds(Of("level").First(), "fir,fir,oak");
        const float step = 5.6f;
        for (var x = Low + 3; x < High - 2; x += step)
        for (var z = Low + 3; z < High - 2; z += step)
        {
            // Each square of the grid gets one candidate, moved by up to 2.52 on each axis. That
            // hides the rows and still keeps neighbours from falling on the same spot.
            var at = new Vector2(x + (random.NextSingle() - 0.5f) * step * 0.9f, z + (random.NextSingle() - 0.5f) * step * 0.9f);
            var (beyond, size, chance) = (Beyond(at.X, at.Y), 0.95f + random.NextSingle() * 0.6f, random.NextSingle());
            // The noise makes thick and thin woods: the chance of a tree runs from 0.15 to 0.9.
            // Ground less than 6.2 beyond the edge and steep faces stay bare.
            if (
                beyond < 6.2f
                || chance > 0.15f + Smooth(0.3f, 0.6f, Noise(at.X * 0.045f, at.Y * 0.045f + 80)) * 0.75f
                || Steep(at.X, at.Y) > 1
            )
                continue;
            var place = new Vector3(at.X, Height(at.X, at.Y), at.Y);
            var (kind, plants) = (kinds[random.Next(kinds.Length)], PlantsAt(at, random));
            // Up to 11 beyond the edge the trees are full ones with crowns. Neither sort gets an
            // obstacle, unlike the trees of Scatter.
            if (beyond < 11)
                Grow(plants, kind, place, size);
            else
                plants.Distant(In(_behind, at, Field), place, size, kind);
        }
    }
}
