using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// "race 300,300 boxes=290,282": a figure-eight course that is run twice. It turns equally to both sides, so all lanes have the same length,
// and the runner who is ahead on the screen is the one who leads. The line also makes the runners' boxes, the camera paths and the places
// for fireworks.
sealed partial class Level
{
    const int RaceLanes = 6,
        RaceRounds = 2;
    const float RaceBend = 11,
        RaceReach = 17,
        RaceLane = 1.15f,
        RaceStart = 3,
        RaceStep = 2;

    /// <summary>The middle line of one lap: positions and directions at equal distances, from the start on.</summary>
    static List<(Vector2 At, Vector2 Heading)> Eight(Vector2 middle)
    {
        var lean = MathF.Asin(RaceBend / RaceReach);
        var (straight, bend) = (2 * RaceReach * MathF.Cos(lean), RaceBend * (MathF.PI + 2 * lean));
        var round = 2 * (straight + bend);
        var steps = (int)(round / RaceStep);
        (Vector2, Vector2) At(float way)
        {
            // The second half mirrors the first.
            var side = way % round < straight + bend ? 1 : -1;
            way = way % round % (straight + bend);
            var (cos, sin) = (MathF.Cos(lean), MathF.Sin(lean));
            Vector2 place,
                heading;
            if (way < straight)
                (place, heading) = (new Vector2(cos, sin) * (way - straight / 2), new(cos, sin));
            else
            {
                var turn = MathF.PI / 2 + lean - (way - straight) / RaceBend;
                place = new Vector2(RaceReach, 0) + new Vector2(MathF.Cos(turn), MathF.Sin(turn)) * RaceBend;
                heading = new(MathF.Sin(turn), -MathF.Cos(turn));
            }
            return (middle + place with { X = place.X * side }, heading with { X = heading.X * side });
        }
        return [.. Enumerable.Range(0, steps).Select(step => At(RaceStart + round * step / steps))];
    }

    void Race(Line line)
    {
        var (middle, boxes) = (line.Point(0), line.PointAt("boxes"));
        var round = Eight(middle);
        var course = Enumerable.Range(0, round.Count * RaceRounds + 1).Select(step => round[step % round.Count]).ToList();
        _paths.Add(([.. round.Append(round[0]).Select(step => step.At)], RaceLane * RaceLanes / 2 + 0.4f));

        string Place(Vector2 at, float up = 0) => Text(new(at.X, Height(at.X, at.Y) + up, at.Y));
        Vector2 Beside(int step, float aside) =>
            round[(step + round.Count) % round.Count] is var (at, heading) ? at + new Vector2(heading.Y, -heading.X) * aside : default;
        void Way(string indent, string name, IEnumerable<string> points, string more = "")
        {
            _extra.Append($"{indent}Node {name}\n{indent}  +RacePath\n{more}");
            foreach (var point in points)
                _extra.Append($"{indent}  Node p at={point}\n");
        }

        _extra.Append("  Node race\n    +PetRaceMgr\n    Node tracks\n");
        for (var lane = 0; lane < RaceLanes; lane++)
            Way(
                "      ",
                $"track_{lane:D2}_00",
                Enumerable.Range(0, course.Count).Select(step => Place(Beside(step, (lane - (RaceLanes - 1) / 2f) * RaceLane))),
                $"        +PetRaceLabChecker iWayPointLap={string.Join(',', Enumerable.Range(0, RaceRounds).Select(lap => lap * round.Count))}\n"
            );

        _extra.Append("    Node PetLockerRoom\n");
        for (var box = 0; box < RaceLanes; box++)
        {
            var at = boxes + new Vector2((box - (RaceLanes - 1) / 2f) * 2.4f, 0);
            _extra.Append(
                $"      Node box_{box} at={Place(at)} rot=0,{line.Get("yaw"):0},0\n        +TouchBoundObject strKey=race_box_{box}\n"
            );
        }
        _extra.Append("    Node ResultEffectPosition\n");
        // Fireworks stand where the camera looks at the finish: first past the last bend, then back along the course at the winner.
        var (finish, heading) = round[0];
        foreach (var (behind, aside) in ((float, float)[])[(11, -17), (17, -12), (24, -10), (23, -3)])
            _extra.Append($"      Node place at={Place(finish - heading * behind + new Vector2(heading.Y, -heading.X) * aside)}\n");

        // Camera paths come in pairs: one for the point that the camera looks at, one for its position.
        _extra.Append("    Node RaceStateCameraPreset\n");
        void Film(string state, params (string Number, IEnumerable<string> At, IEnumerable<string> Eye)[] views)
        {
            _extra.Append($"      Node {state}\n");
            foreach (var kind in (string[])["At", "Eye"])
            {
                _extra.Append($"        Node {kind}\n");
                foreach (var (number, at, eye) in views)
                    Way("          ", $"{state}_{kind}_Path{number}", kind == "At" ? at : eye);
            }
        }
        Film(
            "StartPos",
            ("", [Place(Beside(0, 0), 0.6f), Place(Beside(0, 0), 0.6f)], [Place(boxes + new Vector2(0, 4), 3), Place(Beside(4, 5), 2.4f)])
        );
        Film(
            "Introduce",
            ("", [Place(Beside(0, -3), 0.5f), Place(Beside(0, 3), 0.5f)], [Place(Beside(2, -3.6f), 1.3f), Place(Beside(2, 3.6f), 1.3f)])
        );
        Film("Ready", ("", [Place(Beside(0, 0), 0.6f), Place(Beside(2, 0), 0.6f)], [Place(Beside(4, 6), 2.2f), Place(Beside(0, 7), 4)]));
        var all = Enumerable.Range(0, course.Count).ToArray();
        string[] looks = [.. all.Select(step => Place(Beside(step, 0), 0.5f))];
        Film(
            "Running",
            ("01", looks, all.Select(step => Place(Beside(step + 3, 6.5f), 2.4f))),
            ("02", looks, all.Select(step => Place(Beside(step - 4, 0), 3.2f))),
            ("03", looks, all.Select(step => Place(Beside(step + 5, -5), 5)))
        );
    }
}
