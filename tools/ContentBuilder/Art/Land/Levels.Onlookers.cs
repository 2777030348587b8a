/*
 * Turns one line of the level's description into a crowd node appended to _extra. Onlookers throws
 * random points around the line, keeps those that IsFree accepts and that leave elbow room, then
 * writes them sorted, each turned towards the watched point. IsFree reads _lines and _blockers as
 * they are at that moment, so both have to be filled before.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// "onlookers 280,320 300,326 radius=2 amount=14 at=300,300": spectators along a line who look at a point. They are drawn as a crowd, and
// players can't talk to them.
sealed partial class Level
{
    const float Elbow = 0.85f;

    void Onlookers(Line line)
    {
        Vector2[] way = [.. line.Words.Select((_, word) => line.Point(word))];
        // Seeding from the first point gives a line the same crowd on each build; moving that
        // point reshuffles it.
        var (watched, radius, amount, random) = (
            line.PointAt("at"),
            line.Get("radius", 2),
            (int)line.Get("amount", 10),
            new Random((int)(way[0].X * 977 + way[0].Y))
        );
        var kinds = line.Text("of", string.Join(',', Humans.Crowd.Select(one => one.Name))).Split(',');
        if (Array.Find(kinds, kind => !Humans.Crowd.Any(one => one.Name == kind)) is { } stranger)
            throw new FormatException($"there is no spectator '{stranger}'");
        var length = way.Zip(way.Skip(1), Vector2.Distance).Sum();
        var found = new List<(float Along, Vector2 At)>();
        // Thirty tries for each spectator bound the search. A crowd that doesn't fit ends in the
        // exception below and isn't thinned out silently.
        for (var tries = amount * 30; tries > 0 && found.Count < amount; tries--)
        {
            var (gone, part) = (random.NextSingle() * length, 0);
            // Walks the drawn distance down the segments. With segments of 20 and 10, gone = 25
            // ends at part 1 with along = 5. Stopping at Length - 2 keeps way[part + 1] valid, and
            // a single point skips the loop.
            var along = gone;
            while (part < way.Length - 2 && along > Vector2.Distance(way[part], way[part + 1]))
                along -= Vector2.Distance(way[part], way[++part]);
            // The square root spreads points evenly over the disc; without it they would crowd at
            // its centre.
            var (angle, away) = (random.NextSingle() * MathF.Tau, MathF.Sqrt(random.NextSingle()) * radius);
            var at =
                (length > 0 ? way[part] + Maths.Unit(way[part + 1] - way[part]) * along : way[0])
                + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * away;
            if (IsFree(at) && !found.Exists(other => Vector2.Distance(other.At, at) < Elbow))
                found.Add((gone, at));
        }
        if (found.Count < amount)
            throw new FormatException($"there is only room for {found.Count} spectators");

        // Sorted along the line, because figures are assigned in turn: so no two alike stand side by side.
        var places = string.Join(
            ',',
            found
                .OrderBy(one => one.Along)
                .Select(one =>
                {
                    var at = one.At;
                    var (to, size) = (watched - at, 0.94f + random.NextSingle() * 0.1f);
                    // Yaw 0 looks along +Z and 90 along +X, with up to 12 degrees of scatter
                    // either way.
                    var yaw = MathF.Atan2(to.X, to.Y) * Maths.RadToDeg + (random.NextSingle() - 0.5f) * 24;
                    // Five values for each spectator, joined by commas, so the invariant culture
                    // is needed: a decimal comma would split a number in two.
                    return FormattableString.Invariant($"{at.X:0.##},{Height(at.X, at.Y):0.##},{at.Y:0.##},{yaw:0},{size:0.##}");
                })
        );
        static string Those(IEnumerable<string> names) => string.Join(',', names.Select(name => "ent_crowd|" + name));
        _extra.Append(
            $"  Node onlookers_{line.Number} layer=11\n    +GPUSkinningModelAnimation mAnimationData=ent_crowd|onlooker mMatrixTexData=ent_crowd|onlooker\n    +Onlookers Skin=ent_crowd|onlooker Figures={Those(kinds)} Pennants={Those(Humans.Pennants.Select((_, i) => $"pennant_{i}"))} Places={places}\n"
        );
    }

    /// <summary>Whether a spectator may stand here: not in a wall, in water, on a road, or close to an NPC or a portal.</summary>
    bool IsFree(Vector2 at) =>
        DepthAt(at.X, at.Y, Height(at.X, at.Y)) <= 0
        && Steep(at.X, at.Y) < 0.7f
        && MathF.Min(RoadAt(at), PathAt(at)) > 2
        && !_lines.Exists(line => line.Kind is "npc" or "portal" && Vector2.Distance(line.Point(2), at) < 2)
        && !_blockers.Exists(blocker =>
        {
            // Turns the offset back by the blocker's yaw, so that its box can be tested along its
            // own axes. Height is ignored. A box 4 wide keeps spectators 2 + 0.425 from its centre
            // line.
            var away = Vector3.Transform(
                new Vector3(at.X, 0, at.Y) - blocker.Center with { Y = 0 },
                Quaternion.CreateFromAxisAngle(Vector3.UnitY, -blocker.Yaw * Maths.DegToRad)
            );
            return MathF.Abs(away.X) < blocker.Size.X / 2 + Elbow / 2 && MathF.Abs(away.Z) < blocker.Size.Z / 2 + Elbow / 2;
        });
}
