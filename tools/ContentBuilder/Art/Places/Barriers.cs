/*
 * Builds two gates, a log barricade and a thorn wall, as animated objects and adds them to the
 * bundle. Make gives Save one callback that draws the fixed frame and one that draws the moving
 * leaf; Save ties them to two bones, then adds motions, sounds and an obstacle for navigation.
 * Logs and Thorns draw the leaves, and Camp calls them too, to put the same shapes into a site.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Barriers that block a way until a quest opens them. The moving part rises or sinks in its frame, and closes again.</summary>
static class Barriers
{
    /// <summary>
    /// Leaf and NavObstacle share this width. The posts and rocks of the frames have fixed places
    /// of their own and do not follow it.
    /// </summary>
    const float Width = 5;

    public static void Make(BundleWriter things)
    {
        // Opening lifts the leaf by 3.1, which takes the feet of the logs from y = -0.4 to 2.7.
        Save(
            things,
            "barricade",
            "Beast_Creak",
            new Vector3(0, 3.1f, 0),
            s =>
            {
                foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                {
                    s.With(C("5a4330"))
                        .Tube(new(side * 2.75f, -0.5f, 0), new(side * 2.7f, 4.6f, 0), [(0, 0.26f), (1, 0.2f)], 8)
                        .With(C("b23a32"))
                        .Box(side * 2.72f, 3.3f, 0.3f, 0.7f, 1.5f, 0.04f)
                        .With(C("e0b95e"))
                        .Ball(side * 2.72f, 3.4f, 0.34f, 0.16f, 0.2f, 0.03f, 8, 5);
                }
                s.With(C("6b4f38")).Tube(new(-3, 4.4f, 0), new(3, 4.4f, 0), [(0, 0.16f), (1, 0.16f)], 7);
            },
            s => Logs(s, Width)
        );
        // This leaf sinks by 3.4. Its stems bend below y = 2.9, so the opened wall ends up under y
        // = 0.
        Save(
            things,
            "thornwall",
            "Beast_Creak",
            new Vector3(0, -3.4f, 0),
            s =>
            {
                foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                    s.With(C("74786e"))
                        .Rock(new(side * 3, 0.9f, 0), new(0.8f, 1.5f, 0.8f), side + 3)
                        .With(C("5f8a4a"))
                        .Rock(new(side * 3, 2.1f, 0.1f), new(0.55f, 0.22f, 0.5f), side + 6);
            },
            s => Thorns(s, Width)
        );
    }

    static void Save(BundleWriter things, string name, string groans, Vector3 away, Action<Shape> frame, Action<Shape> leaf)
    {
        var bones = new Skeleton().Add("Frame", "", 0, 0, 0).Add("Leaf", "Frame", 0, 0, 0);
        var shape = new Shape(bones) { Variety = 0.05f, Bone = "Frame" };
        frame(shape);
        // The bone must change between the two callbacks, or the leaf would be drawn onto the
        // frame and stay put.
        shape.Bone = "Leaf";
        leaf(shape);
        Pose Moved(float share)
        {
            var pose = new Pose();
            pose.Shifts["Leaf"] = away * share;
            return pose;
        }
        // Open ends in the pose that Close starts from, and Close ends in that of Idle, so the
        // motions join without a jump. The key at 0.15 moves the leaf by 3% first, a short jerk
        // before the real movement.
        var moves = new Motions(bones, "Frame")
            .Keys("Idle", 1, true, (0, Moved(0)), (1, Moved(0)))
            .Keys("Open", 1.6f, false, (0, Moved(0)), (0.15f, Moved(0.03f)), (1, Moved(1)))
            .Keys("Close", 0.9f, false, (0, Moved(1)), (1, Moved(0)));
        // Replace looks for the exact line with its "\n" and leaves the template as it is if that
        // line is absent, so the sounds would be lost without an error.
        Beasts.Save(
            things,
            name,
            new(bones, shape, moves),
            "ent_object",
            template =>
                template.Replace(
                    $"Set=ent_object|{name}\n",
                    $"Set=ent_object|{name}\n    +MecanimEventData animatorController=ent_object|{name} Moments=\"Open 0 OnAnimEvent_Sound {groans}; Close 0.1 OnAnimEvent_Sound {groans}\"\n"
                        + "    +MecanimEventEmitterWithData animator=. data=.\n",
                    StringComparison.Ordinal
                ) + FormattableString.Invariant($"  +NavObstacle Center=0,1.5,0 Size={Width},4,0.9\n")
        );
    }

    public static void Logs(Shape s, float width)
    {
        var logs = (int)(width / 0.42f);
        for (var i = 0; i < logs; i++)
        {
            // i * 7 % 5 runs through 0, 2, 4, 1, 3, so neighbouring tops differ: 2.35, 2.53, 2.71,
            // 2.44, 2.62.
            var (x, high) = (-width / 2 + (i + 0.5f) * width / logs, 2.35f + i * 7 % 5 * 0.09f);
            s.With(C(i % 2 == 0 ? "7a5c40" : "6b4f38")).Tube(new(x, -0.4f, 0), new(x, high, 0), [(0, 0.2f), (0.86f, 0.18f), (1, 0.01f)], 6);
        }
        foreach (var up in (ReadOnlySpan<float>)[0.7f, 1.7f])
            s.With(C("4f3a28")).Box(0, up, 0.2f, width, 0.16f, 0.09f);
    }

    public static void Thorns(Shape s, float width)
    {
        // The fixed seed gives the same wall in each build. One more or one less draw in the loop
        // changes the stems after it.
        var random = new Random(11);
        for (var i = 0; i < width * 3; i++)
        {
            var (x, reach) = (-width / 2 + random.NextSingle() * width, 0.6f + random.NextSingle());
            var (side, high) = (random.Next(2) * 2 - 1, 1.5f + random.NextSingle() * 1.4f);
            var (foot, knee, tip) = (
                new Vector3(x, -0.3f, random.NextSingle() * 0.5f - 0.25f),
                new Vector3(x + side * reach * 0.5f, high, random.NextSingle() * 0.6f - 0.3f),
                new Vector3(x + side * reach * 1.5f, high * 0.45f, random.NextSingle() - 0.5f)
            );
            s.With(C(i % 3 == 0 ? "4a3a4c" : "5a4636"))
                .Tube(foot, knee, [(0, 0.17f), (1, 0.1f)], 6)
                .Tube(knee, tip, [(0, 0.1f), (1, 0.02f)], 6);
            for (var k = 0; k < 4; k++)
            {
                var at = Vector3.Lerp(foot, knee, 0.2f + k * 0.22f);
                s.With(C("b0485a"))
                    .Tube(
                        at,
                        at + new Vector3(random.NextSingle() - 0.5f, 0.15f, random.NextSingle() - 0.5f) * 0.7f,
                        [(0, 0.045f), (1, 0.003f)],
                        4
                    );
            }
        }
    }
}
