/*
 * Turns lines of a level's description into the things placed in its zone, by two routes. Weather,
 * mist, cheered places, rounds, skies and the points around a boss are appended to _extra as scene
 * text, in which the indentation makes one node the child of another. Spawn points, characters,
 * areas, portals, quests, barriers and triggers become records of text values, which Record adds
 * to the lists in _placed. Waypoints cuts _roads into paths and writes them to the builder it is
 * given. Most positions take their height from Height, so whatever that reads must be ready before
 * these methods run.
 */
using System.Globalization;
using System.Numerics;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.ContentBuilder;

// Placed characters and triggers, the paths between them, and the weather.
sealed partial class Level
{
    /// <summary>
    /// Without a size the box is 10 by 10. A text that doesn't split into exactly two parts throws,
    /// and the invariant culture keeps "7.5,4" readable on machines that write decimals with a
    /// comma.
    /// </summary>
    static (float Width, float Depth) Size(Line line) =>
        line.Text("size", "10,10").Split(',') is [var width, var depth]
            ? (float.Parse(width, CultureInfo.InvariantCulture), float.Parse(depth, CultureInfo.InvariantCulture))
            : throw new FormatException("size must be WIDTH,DEPTH");

    /// <summary>Parses "Dead:312,313": the name of an enum's value, then the numbers of placed things.</summary>
    static (string Code, string Ids) Named<T>(string text)
        where T : struct, Enum =>
        text.Split(':') is var parts
            ? (
                Convert.ToInt32(Enum.Parse<T>(parts[0]), CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture),
                parts.ElementAtOrDefault(1) ?? ""
            )
            : default;

    // ---- Weather

    const string Rain =
            "Additive=false Shape=Box BoxSize=34,1,34 StartSpeed=-15 Life=0.8 StartSize=0.035 EndSize=0.035 Stretch=0.035 StartColor=c4d4e488 EndColor=c4d4e466",
        RainFall = "Height=10",
        Snow =
            "Additive=false Shape=Box BoxSize=32,3,32 StartSpeed=-1.7 SpeedSpread=0.3 Life=5 StartSize=0.08 EndSize=0.07 StartColor=ffffffee EndColor=ffffff99",
        SnowFall = "mEmissionCount=260 Height=7",
        Fire =
            "Shape=Box BoxSize=30,1,30 StartSpeed=1.1 SpeedSpread=0.5 Life=4 Spin=40 StartSize=0.15 EndSize=0.04 StartColor=ffc070ff EndColor=ff4a2000",
        FireFall = "mEmissionCount=190 Height=0.6";

    /// <summary>
    /// The first word is the type of weather and decides by its start and its end what is attached:
    /// "RainFog" would get the rain particles and the fog, "Rain" the particles alone. The second
    /// word is the place.
    /// </summary>
    void Weather(Line line)
    {
        // The line's number goes into the name of the node, so two lines with the same weather
        // still get different names.
        var (at, (width, depth)) = (line.Point(1), Size(line));
        _extra.Append(
            FormattableString.Invariant(
                $"  Node weather_{line.Number} at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} layer=12\n    +BoxCollider Size={width},80,{depth} IsTrigger=true\n    +Weather _weatherType={line.Words[0]}\n"
            )
        );
        // The particles are indented by four spaces, which puts them below the weather node, and
        // Falling by six, which puts it on the particles. A new kind of weather needs its row
        // here, with the name its types start with.
        foreach (var (name, look, fall) in new[] { ("Rain", Rain, RainFall), ("Snow", Snow, SnowFall), ("Fire", Fire, FireFall) })
            if (line.Words[0].StartsWith(name, StringComparison.Ordinal))
                _extra.Append($"    Particles {name} off Loop=true Maximum=1 {look}\n      +Falling {fall}\n");
        // The colour and distances of the fog are read just for types that end in "Fog"; on other
        // lines they have no effect.
        if (line.Words[0].EndsWith("Fog", StringComparison.Ordinal))
            _extra.Append(
                FormattableString.Invariant(
                    $"    Node Fog off\n      +Fog mTriggerFogColor={line.Text("fog")} mTriggerFogStart={line.Get("near")} mTriggerFogEnd={line.Get("far")} mTriggerSkyColor={line.Text("tint", "808080")}\n"
                )
            );
    }

    /// <summary>Paths to the sides of a boss, so that the heroes who attack it don't all stand in front.</summary>
    void Around(Line line)
    {
        // The angle "from" is in degrees. Zero points along the second map coordinate and positive
        // angles turn towards the first, because the sine goes to X and the cosine to Y.
        var (at, radius, from) = (line.Point(0), line.Get("radius"), line.Get("from"));
        _extra.Append("  Node _boss_around\n");
        for (var way = 0; way < 4; way++)
        {
            _extra.Append($"    Node way_{way}\n");
            // Ways 0 and 1 get one point, ways 2 and 3 get two, so that the longer ones lead past
            // the flank and on behind.
            for (var i = 0; i <= way / 2; i++)
            {
                // Even ways turn to one side and odd ways to the other, by 55 degrees for each
                // point. With from=0, way 2 passes 55 and 110 degrees, way 3 passes -55 and -110.
                var turn = (from + (way % 2 == 0 ? 1 : -1) * 55 * (i + 1)) * Maths.DegToRad;
                var place = at + new Vector2(MathF.Sin(turn), MathF.Cos(turn)) * radius;
                _extra.Append(
                    FormattableString.Invariant($"      Node pt_{i} at={place.X:0.##},{Height(place.X, place.Y):0.##},{place.Y:0.##}\n")
                );
            }
        }
    }

    void Mist(Line line)
    {
        // There is no word before the place here, unlike in Weather and Sky. The Stay values are
        // derived from the same two distances: near=10 and far=40 give a StayFogStart of 5 and a
        // StayFogEnd of 24, so the mist draws closer.
        var (at, (width, depth)) = (line.Point(0), Size(line));
        _extra.Append(
            FormattableString.Invariant(
                $"  Node mist_{line.Number} at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} layer=12\n    +BoxCollider Size={width},80,{depth} IsTrigger=true\n    +FogVolumeEx FogColor={line.Text("fog")} DurationTime=2 FogStart={line.Get("near")} FogEnd={line.Get("far")} StayDurationTime={line.Get("breath")} StayFogStart={line.Get("near") * 0.5f} StayFogEnd={line.Get("far") * 0.6f}\n"
            )
        );
    }

    void Cheered(Line line)
    {
        // The size is written as the scale of the node, not as the size of a collider as in the
        // other volumes, so anything put below this node would be stretched with it.
        var (at, (width, depth)) = (line.Point(0), Size(line));
        _extra.Append(
            FormattableString.Invariant(
                $"  Node cheered_{line.Number} at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} scale={width},20,{depth}\n    +CustomCollisionCube\n    +CheeredPlace\n"
            )
        );
    }

    /// <summary>"round R01 300,212 size=16,16": marks where a round of a stage is fought. It only helps the authors of levels.</summary>
    void Round(Line line)
    {
        // The node is raised by half of this, so that a box of this height around it stands on the
        // ground: at a height of 10 the node is at 12 and the box reaches from 10 to 14.
        const float high = 4;
        var (at, (width, depth)) = (line.Point(1), Size(line));
        _extra.Append(
            FormattableString.Invariant(
                $"  Node {line.Words[0]} at={at.X:0.##},{Height(at.X, at.Y) + high / 2:0.##},{at.Y:0.##} layer=12\n    +BoxCollider IsTrigger=true\n    +RoundVolume RoundNameToTrigger={line.Words[0]} size={width},{high},{depth} boxCollider=.\n"
            )
        );
    }

    void Sky(Line line)
    {
        // The first word completes the name of the sky in the bundle ent_common, so a sky called
        // sky_NAME must exist there for each NAME used in a level.
        var (at, (width, depth)) = (line.Point(1), Size(line));
        _extra.Append(
            FormattableString.Invariant(
                $"  Node sky_{line.Number} at={at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##} layer=12\n    +BoxCollider Size={width},80,{depth} IsTrigger=true\n    +SkyBoxChange mSkyBox=ent_common|sky_{line.Words[0]}\n"
            )
        );
    }

    /// <summary>Paths along the roads, on which characters walk: one for each piece between two crossings.</summary>
    void Waypoints(System.Text.StringBuilder text)
    {
        // The wanted distance between two points. The number of parts is rounded down, so pieces
        // of 27 or longer get steps of at least 9: a length of 50 gives 5 steps of 10.
        const float step = 9;
        text.Append("  Node waypoints\n    +WaypointManager\n");
        // A crossing is a point that two or more roads have in common, with exactly equal
        // coordinates. Distinct comes first so that a road which returns to its own point, such as
        // a ring, doesn't count as crossing itself.
        var crossings = _roads
            .SelectMany(road => road.Distinct())
            .GroupBy(point => point)
            .Where(group => group.Count() > 1)
            .Select(group => group.Key)
            .ToHashSet();
        // Counts on through all the roads, which keeps the names of the paths unique.
        var number = 0;
        foreach (var road in _roads)
        {
            // Holds the points since the last crossing. It starts with the road's first point,
            // which is why the loop below adds parts from 1 and no point is written twice.
            var piece = new List<Vector2> { road[0] };
            for (var i = 1; i < road.Length; i++)
            {
                // A path needs at least four points, because its ends are left out where it meets others.
                var parts = Math.Max(3, (int)(Vector2.Distance(road[i - 1], road[i]) / step));
                for (var part = 1; part <= parts; part++)
                    piece.Add(Vector2.Lerp(road[i - 1], road[i], (float)part / parts));
                // The piece grows across ordinary bends and is written out at a crossing or at the
                // end of the road.
                if (i < road.Length - 1 && !crossings.Contains(road[i]))
                    continue;
                text.Append($"    Node path_{number++}\n");
                foreach (var point in piece)
                    text.Append(
                        FormattableString.Invariant($"      Node point at={point.X:0.##},{Height(point.X, point.Y):0.##},{point.Y:0.##}\n")
                    );
                // The next piece begins at the same crossing, so the two paths share that point.
                // After the last point of the road this list is dropped.
                piece = [road[i]];
            }
        }
    }

    /// <summary>
    /// The form of vectors in a record: rounded to two decimals, separated by commas, with a point
    /// as the decimal sign in any culture.
    /// </summary>
    static string Text(Vector3 v) => FormattableString.Invariant($"{v.X:0.##},{v.Y:0.##},{v.Z:0.##}");

    /// <summary>
    /// These are the kinds that Record has a case for. A kind added there must be added here too,
    /// or its numbers aren't checked.
    /// </summary>
    static bool IsPlaced(string kind) =>
        kind is "spawn" or "npc" or "monsters" or "gather" or "portal" or "area" or "quest" or "trigger" or "barrier";

    /// <summary>Reports numbers that are used twice. Placed things are identified by their number alone, in the zone and in each stage: of
    /// two with the same number, the second would never appear.</summary>
    void CheckNumbers()
    {
        // Lines before the first "stage" line are kept under the empty name, which stands for the
        // zone. After such a line the words of it are the stages that the following lines belong
        // to, and a line is counted in each of them.
        Dictionary<string, List<Line>> placed = [];
        string[] stages = [""];
        foreach (var line in _lines)
            if (line.Kind == "stage")
                stages = line.Words;
            else if (IsPlaced(line.Kind))
                foreach (var stage in stages)
                    (placed.TryGetValue(stage, out var there) ? there : placed[stage] = []).Add(line);
        // A line that clashes in several stages is reported once: Add returns false for a line
        // that was reported before.
        var told = new HashSet<int>();
        foreach (var there in placed.Values)
        foreach (var same in there.GroupBy(static line => line.Words[0]))
        foreach (var second in same.Skip(1).Where(line => told.Add(line.Number)))
        {
            // Names that aren't numbers count as 0, so that they don't disturb the search for a
            // free number.
            var taken = there.Select(static line => (line.Kind, Id: int.TryParse(line.Words[0], out var id) ? id : 0)).ToList();
            // The search starts after the highest number of the same kind, then steps over numbers
            // that other kinds use. If the npcs have 301 and 302 and a portal has 303, the answer
            // is 304.
            var free = taken.Where(other => other.Kind == second.Kind).Max(static other => other.Id) + 1;
            while (taken.Exists(other => other.Id == free))
                free++;
            build.Problem(
                file,
                second.Number,
                $"{second.Kind} {same.Key}: line {same.First().Number} has this number already; the next free one is {free}"
            );
        }
    }

    void Record(Line line)
    {
        // A spawn has just its number before the place; the other kinds have a second word there,
        // the entity or the name.
        var at = line.Point(line.Kind is "spawn" ? 1 : 2);
        var place = new Vector3(at.X, Height(at.X, at.Y), at.Y);
        // The yaw is given in degrees and turns around the vertical axis; without one the rotation
        // should come out as no turn, as long as Get yields 0 by default.
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, line.Get("yaw") * Maths.DegToRad);
        var record = new PlacementRecord
        {
            ["DisposeID"] = line.Words[0],
            ["Position"] = Text(place),
            ["Rotation"] = FormattableString.Invariant($"{turn.X:0.####},{turn.Y:0.####},{turn.Z:0.####},{turn.W:0.####}"),
        };
        // For things that appear again and again around a place. It writes to the record above, as
        // Box does, so both can be called from any case of the switch.
        void Spots()
        {
            record["SpawnRadius"] = line.Text("radius");
            record["SpawnMax"] = line.Text("amount");
            record["SpawnInterval"] = line.Text("every", "10");
        }
        // The bounds reach 30 below and 30 above the ground, so slopes inside the area are
        // covered. For size=10,20 at 100,5,200 they go from 95,-25,190 to 105,35,210.
        void Box()
        {
            var (width, depth) = Size(line);
            (record["Scale"], record["BoundaryMin"], record["BoundaryMax"]) = (
                Text(new(width, 60, depth)),
                Text(place - new Vector3(width / 2, 30, depth / 2)),
                Text(place + new Vector3(width / 2, 30, depth / 2))
            );
        }
        switch (line.Kind)
        {
            case "spawn":
                record["EntityType"] = "8";
                if (line.Has("default"))
                    record["IsDefaultSpawnPoint"] = "true";
                // The key is left out when no team is given, rather than written as an empty text.
                if (line.Text("team").Length > 0)
                    record["TeamID"] = line.Text("team");
                break;
            case "npc":
                (record["EntityType"], record["EntityID"], record["SpawnMax"]) = ("5", line.Words[1], "1");
                break;
            case "monsters":
                (record["EntityType"], record["EntityID"], record["IsDefaultMonster"], record["AutoRespwan"]) = (
                    "6",
                    line.Words[1],
                    line.Has("unlisted") ? "false" : "true",
                    "true"
                );
                Spots();
                break;
            case "gather":
                (record["EntityType"], record["EntityID"], record["IsDefaultGather"], record["AutoRespwan"]) = (
                    "7",
                    line.Words[1],
                    "true",
                    "true"
                );
                Spots();
                break;
            case "portal":
                (
                    record["EntityType"],
                    record["EntityID"],
                    record["TargetZoneID"],
                    record["TargetSpawnPointDisposeID"],
                    record["PortalRadius"]
                ) = ("10", line.Words[1], line.Text("zone"), line.Text("to"), line.Text("radius"));
                break;
            case "area":
                (record["EntityType"], record["EntityID"], record["SafetyName"], record["IsSafety"]) = (
                    "12",
                    "3601",
                    line.Words[1],
                    line.Has("safe") ? "true" : "false"
                );
                // Needs the position computed above and the line's size, or 10 by 10 without one.
                Box();
                if (line.Text("bgm").Length > 0)
                    (record["BgmKey"], record["IsBgmReplaceable"], record["BgmStart"], record["BgmEnd"]) = (
                        line.Text("bgm"),
                        "true",
                        "2000-01-01",
                        "2100-01-01"
                    );
                break;
            case "quest":
                (record["EntityType"], record["EntityID"]) = ("9", line.Words[1]);
                Box();
                break;
            // A barrier ignores size: its bounds are fixed at 6 by 6 and reach from the ground to
            // 4 above it.
            case "barrier":
                (record["EntityType"], record["EntityID"]) = ("13", line.Words[1]);
                (record["BoundaryMin"], record["BoundaryMax"]) = (Text(place - new Vector3(3, 0, 3)), Text(place + new Vector3(3, 4, 3)));
                break;
            case "trigger":
                (record["EntityType"], record["EntityID"], record["SwitchOnOff"], record["ActionListCount"]) = (
                    "11",
                    line.Words[1],
                    line.Has("off") ? "False" : "True",
                    line.Text("does").Length > 0 ? "1" : "0"
                );
                // The condition is "Trigger" if the line names none. Named turns "Dead:312,313"
                // into the number of Dead and the list "312,313"; a name the enum lacks throws,
                // and one without a colon gets an empty list.
                Box();
                (record["ConditionType"], record["ConditionDisposeIDList"]) = Named<eTriggerConditionType>(line.Text("when", "Trigger"));
                // A trigger has one action at most. This test must agree with the one for
                // ActionListCount above, or the count would promise an action that isn't there.
                if (line.Text("does").Length > 0)
                    (record["ActionType0"], record["ActionDisposeIDList0"]) = Named<eTriggerActionType>(line.Text("does"));
                if (line.Text("hp").Length > 0)
                    record["HP"] = line.Text("hp");
                (record["DisposeTriggerOnIDList"], record["DisposeTriggerOffIDList"]) = (line.Text("arms"), line.Text("disarms"));
                break;
        }
        // Comes last, when all the values are set. The record goes into each list that _placed
        // holds at this moment, and nowhere if it holds none.
        foreach (var stage in _placed)
            stage.Add(record);
    }
}
