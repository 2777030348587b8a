/*
 * Builds the bones of a four-legged beast and computes its poses from a time that runs from 0 to 1
 * over a clip. The poses find bones by the names given in Bones, so a name changed there must
 * change in the poses too. Moves gathers the shared clips: the looping ones call Rest, Go or
 * Shuffle with the time, the others go through key poses. Poses are changed in place and returned
 * for chaining, so one that serves several keys must be copied before it is altered. The
 * skeleton's body height, the girth and the gait fit the clips to each beast.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A beast's speeds, at its own size, and the seconds that its strides take.</summary>
sealed record Gait(float Walk, float WalkLength, float Run, float RunLength, float Lift = 0.12f);

/// <summary>The skeleton and the common animations of four-legged beasts.</summary>
static class FourLegs
{
    static readonly string[] Ends = ["Fore", "Hind"];
    static readonly char[] Sides = ['L', 'R'];

    /// <summary>Positions run from the front: chest, neck, head, jaw, then the tail and its tip; for each leg hip, knee, ankle and
    /// sole.</summary>
    public static Skeleton Bones(
        Vector3 body,
        Vector3 chest,
        Vector3 neck,
        Vector3 head,
        Vector3 jaw,
        Vector3 ear,
        Vector3 tail,
        Vector3 tip,
        Vector3[] fore,
        Vector3[] hind
    )
    {
        var bones = new Skeleton();
        void Add(string name, string parent, Vector3 at) => bones.Add(name, parent, at.X, at.Y, at.Z);
        Add("Body", "", body);
        Add("Chest", "Body", chest);
        Add("Neck", "Chest", neck);
        Add("Head", "Neck", head);
        Add("Jaw", "Head", jaw);
        bones.Pair("Ear {0}", "Head", ear.X, ear.Y, ear.Z);
        Add("Tail", "Body", tail);
        Add("Tail Tip", "Tail", tip);
        // Forelegs hang from the chest and hind legs from the body, so a turn of the chest carries
        // the shoulders along. Each array needs four places in the order given above; a shorter
        // one throws an index exception.
        foreach (var (end, parent, places) in (ReadOnlySpan<(string, string, Vector3[])>)[("Fore", "Chest", fore), ("Hind", "Body", hind)])
        {
            bones
                .Pair(end + " {0}", parent, places[0].X, places[0].Y, places[0].Z)
                .Pair(end + "Shin {0}", end + " {0}", places[1].X, places[1].Y, places[1].Z)
                .Pair(end + "Foot {0}", end + "Shin {0}", places[2].X, places[2].Y, places[2].Z);
            // The sole is no bone and goes only into the leg's entry. Places are given for the
            // right side, so the left one gets its X negated: 0.2 becomes -0.2 for L and stays 0.2
            // for R.
            foreach (var side in Sides)
                bones.Legs.Add(
                    new(
                        $"{end} {side}",
                        $"{end}Shin {side}",
                        $"{end}Foot {side}",
                        places[3] with
                        {
                            X = side == 'L' ? -places[3].X : places[3].X,
                        },
                        Vector3.UnitZ
                    )
                );
        }
        return bones;
    }

    /// <summary>Standing: the beast breathes and looks about, and its ears and tail move by themselves.</summary>
    public static Pose Rest(float t, float life = 1)
    {
        // The waves below run a whole number of times per clip, so the pose at t = 1 equals the
        // one at 0 and the loop has no jump. With life 0 the chest, the neck and the looking about
        // stop, but the ears, the tail, the head's nod and a small bob of the body still follow t.
        var wave = t * MathF.Tau;
        return new Pose { Root = new(MathF.Sin(wave) * 0.008f * life, MathF.Sin(wave * 2) * 0.008f - 0.01f, 0) }
            .Turn("Chest", MathF.Sin(wave * 2) * 1.2f * life)
            .Turn("Neck", MathF.Sin(wave * 2 + 1) * 2 * life, MathF.Sin(wave) * 7 * life)
            .Turn("Head", -MathF.Sin(wave * 2) * 2, MathF.Sin(wave + 0.6f) * 7 * life, MathF.Sin(wave) * 2)
            .Turn("Ear L", Flick(t, 0.3f) * 26, 0, Flick(t, 0.3f) * 14)
            .Turn("Ear R", Flick(t, 0.72f) * 26, 0, -Flick(t, 0.72f) * 14)
            .Turn("Tail", 0, MathF.Sin(wave * 2) * 12)
            .Turn("Tail Tip", 0, MathF.Sin(wave * 2 - 0.9f) * 16);
    }

    /// <summary>Lying down on the belly with the head on the ground, then getting up, forelegs first.</summary>
    public static Pose Sleep(Skeleton bones, float t, float girth)
    {
        // The drop below is measured from the body's height, so the belly comes to 1.05 girths
        // above the ground at any size: a height of 0.8 and a girth of 0.2 give 0.21 - 0.8 =
        // -0.59.
        var (height, wave) = (bones.Place("Body").Y, t * MathF.Tau * 3);
        // Climbs from 0 to 1 in the first 16% of the clip, stays there, and falls back in the last
        // 10%. At t = 0.5 the smaller ramp is 3.1, which the clamp cuts to 1.
        var down = Math.Clamp(MathF.Min(t / 0.16f, (1 - t) / 0.1f), 0, 1);
        // Eases the start and end of the ramp: 0 and 1 stay as they are, 0.25 becomes 0.156. Both
        // factors still read the old value.
        down *= down * (3 - 2 * down);
        // The same ramp with its two times swapped and no easing. Its difference to down tips the
        // body: at t = 0.1 it is 1 - 0.68, about 7.6 degrees with the front down, and at t = 0.9
        // it is 0.625 - 1, or -9 degrees with the front up. While the beast lies, both are 1 and
        // the body is level.
        var hind = Math.Clamp(MathF.Min(t / 0.1f, (1 - t) / 0.16f), 0, 1);
        // Twice the time plays two rounds of Rest, which still close at the end of the clip. The
        // ears flick only in the first half, because afterwards t * 2 is past both their moments.
        // Life 0 takes out the breathing of Rest, as wave brings a slower one.
        var pose = Rest(t * 2, 0)
            .Up(0, (girth * 1.05f - height) * down + MathF.Sin(wave) * 0.008f * down, 0)
            .Turn("Body", (hind - down) * 24)
            .Turn("Chest", MathF.Sin(wave) * 1.4f * down)
            .Turn("Neck", 30 * down, 10 * down)
            .Turn("Head", -8 * down, 0, 8 * down)
            .Turn("Tail", 10 * down, 24 * down);
        // The feet slide forward as the body sinks, so that the legs fold in front of their joints
        // and not straight under the belly. The hind feet also spread by 0.07, L towards negative
        // X.
        foreach (var side in Sides)
            pose.Foot($"ForeFoot {side}", 0, 0, 0.24f * down)
                .Foot($"HindFoot {side}", side == 'L' ? -0.07f * down : 0.07f * down, 0, 0.3f * down);
        return pose;
    }

    /// <summary>
    /// A short peak: 1 at the given moment, falling in straight lines to 0 about 0.045 (1 / 22)
    /// before and after it. Flick(0.32, 0.3) gives 1 - 0.44 = 0.56.
    /// </summary>
    static float Flick(float t, float at) => MathF.Max(0, 1 - MathF.Abs(t - at) * 22);

    /// <summary>A walk or a gallop. In a gallop the hind legs push, the back bends, and the forelegs catch the body.</summary>
    public static Pose Go(float t, Gait gait, bool runs, float lower = 0)
    {
        // Moves gives the clips these same lengths. Change both together, or the strides no longer
        // fit the speed.
        var (speed, length) = runs ? (gait.Run, gait.RunLength) : (gait.Walk, gait.WalkLength);
        var (wave, stands) = (t * MathF.Tau, runs ? 0.3f : 0.6f);
        // A gallop heaves the body once per cycle, a walk twice and much less. The fixed 0.02 and
        // lower hold it under its standing height.
        var pose = new Pose { Root = new(0, (runs ? MathF.Sin(wave + 0.4f) * 0.05f : MathF.Sin(wave * 2) * 0.014f) - 0.02f - lower, 0) };
        // In a gallop, body, chest, neck and head follow one wave, each 1 to 1.5 radians apart
        // from the part before, so the bend runs along the spine and they don't all nod at once.
        pose.Turn("Body", runs ? MathF.Sin(wave + 1.9f) * 7 : 0, 0, runs ? 0 : MathF.Sin(wave) * 2)
            .Turn("Chest", runs ? MathF.Sin(wave + 3.4f) * 9 : 0, runs ? 0 : MathF.Sin(wave) * 3)
            .Turn("Neck", (runs ? MathF.Sin(wave + 4.6f) * 9 : MathF.Sin(wave * 2) * 3) + (runs ? 5 : 0))
            .Turn("Head", runs ? MathF.Sin(wave + 5.6f) * 5 - 5 : MathF.Sin(wave * 2 + 1) * 2)
            .Turn("Tail", runs ? -26 + MathF.Sin(wave) * 14 : 0, runs ? 0 : MathF.Sin(wave) * 12)
            .Turn("Tail Tip", runs ? MathF.Sin(wave - 1) * 18 : 0, runs ? 0 : MathF.Sin(wave - 1) * 14)
            .Turn("Ear L", runs ? 24 : 0)
            .Turn("Ear R", runs ? 24 : 0)
            .Turn("Jaw", runs ? 8 : 0);
        // A larger shift puts a foot ahead in the cycle. In a walk the feet reach the same point a
        // quarter apart: hind L, fore R, hind R, fore L. In a gallop the two hind feet follow each
        // other within 0.1, and the two forefeet within 0.12.
        foreach (
            var (foot, shift) in (ReadOnlySpan<(string, float)>)
                [
                    ("HindFoot L", 0),
                    ("HindFoot R", runs ? 0.1f : 0.5f),
                    ("ForeFoot L", runs ? 0.46f : 0.25f),
                    ("ForeFoot R", runs ? 0.58f : 0.75f),
                ]
        )
        {
            // The time goes past 1 here, up to 1.75 for the last foot of a walk, so Step has to
            // take times beyond one cycle.
            var (place, lift) = Legs.Step(t + shift, speed, length, stands, gait.Lift * (runs ? 1.6f : 1));
            pose.Foot(foot, 0, place.Y, place.Z).Turn(foot, lift * (runs ? 70 : 50));
        }
        return pose;
    }

    /// <summary>Turning on the spot in small steps.</summary>
    static Pose Shuffle(float t, float side)
    {
        // Rest at a fixed time holds the body still, so only the feet move. side is -1 for left
        // and 1 for right.
        var pose = Rest(0, 0).Turn("Neck", 0, side * 12).Turn("Chest", 0, side * 4);
        var i = 0;
        foreach (var end in Ends)
        foreach (var leg in Sides)
        {
            // i counts the legs in loop order, so the order of Ends and Sides sets the phases:
            // fore L 0, fore R 0.25, hind L 0.5 + 0.5 = 1, hind R 1.25.
            var (place, lift) = Legs.Step(t + i++ * 0.25f + (end == "Hind" ? 0.5f : 0), 0.5f, 0.5f, 0.6f, 0.07f);
            // The forward part of the step is used sideways, with forefeet and hind feet going
            // opposite ways, which turns the beast about its middle.
            pose.Foot($"{end}Foot {leg}", place.Z * (end == "Fore" ? side : -side), place.Y, 0).Turn($"{end}Foot {leg}", lift * 30);
        }
        return pose;
    }

    /// <summary>Limp legs of a dead beast.</summary>
    static Pose Limp(Pose pose, float fold)
    {
        // Changes the pose it is given. Loose poses bend the legs by turning their bones, where
        // the others move the feet. fold swings fore and hind legs in opposite senses: with 10,
        // Fore L gets -16 and Hind L gets 12.
        pose.Loose = 1;
        return pose.Turn("Fore L", -26 + fold)
            .Turn("Fore R", -44 + fold)
            .Turn("ForeShin L", 34)
            .Turn("ForeShin R", 58)
            .Turn("ForeFoot L", 30)
            .Turn("ForeFoot R", 30)
            .Turn("Hind L", 22 - fold)
            .Turn("Hind R", -4 - fold)
            .Turn("HindShin L", 10)
            .Turn("HindShin R", 34)
            .Turn("HindFoot L", 10)
            .Turn("HindFoot R", -8);
    }

    /// <summary>The animations that all four-legged beasts share; attacks and pastimes are added by each beast. <paramref name="girth"/> is
    /// half the body's breadth: a fallen beast lies on it.</summary>
    public static Motions Moves(Skeleton bones, Gait gait, float girth)
    {
        var height = bones.Place("Body").Y;
        // way is 1 or -1 and picks the side to fall on. The root drops by height less girth, so
        // the body's middle ends one girth above the ground. Each call makes a new pose, so its
        // result can be altered without a copy.
        Pose Side(float way, float fold) =>
            Limp(
                new Pose { Root = new(way * 0.12f, girth - height, 0) }
                    .Turn("Body", 0, 0, -way * 84)
                    .Turn("Chest", 0, way * -6)
                    .Turn("Neck", 8, way * 8)
                    .Turn("Head", 6, 0, -way * 8)
                    .Turn("Tail", 30),
                fold
            );
        // Equals Idle at t = 0, so clips that start or end with it join Idle without a jump. Many
        // keys share it: alter only copies.
        var rest = Rest(0);
        var kneel = Rest(0, 0)
            .Up(0, -height * 0.3f, 0.1f)
            .Turn("Body", 16)
            .Turn("Neck", 16)
            .Turn("Head", 14)
            .Turn("Jaw", 18)
            .Foot("ForeFoot L", 0, 0, -0.24f)
            .Foot("ForeFoot R", 0.04f, 0, -0.1f)
            .Turn("ForeFoot L", 60)
            .Turn("ForeFoot R", 40);
        var rolls = Side(1, 10);
        var (left, right) = (
            Rest(0).Up(-0.08f, 0, -0.06f).Turn("Body", -4, -8, 7).Turn("Neck", -16, -24).Turn("Head", -8, -10, 12).Turn("Jaw", 20),
            Rest(0).Up(0.08f, 0, -0.06f).Turn("Body", -4, 8, -7).Turn("Neck", -14, 26).Turn("Head", -10, 8, -12).Turn("Jaw", 20)
        );
        // Jump uses both poses as they are, so Spawn shifts copies of them.
        var (crouch, leap) = (
            Rest(0).Up(0, -height * 0.22f, -0.05f).Turn("Body", -6).Turn("Neck", 8),
            Limp(new Pose().Up(0, 0.5f, 0).Turn("Body", -8).Turn("Neck", -6).Turn("Tail", -30), 0)
                .Turn("Fore L", -30)
                .Turn("Fore R", -18)
                .Turn("Hind L", 34)
                .Turn("Hind R", 46)
        );
        // Rolls the same way as Side(1, ...). Damage_Down uses it so, and Death01 mirrors it
        // before falling on side -1, so that throw and landing agree.
        var thrown = Limp(new Pose().Up(0.1f, 0.22f, -0.3f).Turn("Body", -20, 0, -44).Turn("Neck", -18).Turn("Jaw", 20), 0);
        // Key times are shares of the clip's length: 0.22 of 0.42 seconds is a blow at about 0.09
        // seconds. A looping clip must give the same pose at t = 0 and 1, so keep whole numbers of
        // waves in it. The deaths end lying, with fold growing a little over the last keys as the
        // legs settle. Spawn starts 1.3 behind the beast's place and moves up to it.
        return new Motions(bones, "Body")
            .Add("Idle", 3.6f, true, t => Rest(t))
            .Add("Walk", gait.WalkLength, true, t => Go(t, gait, false))
            .Add("Run", gait.RunLength, true, t => Go(t, gait, true))
            .Add("Turn_Left", 0.5f, true, t => Shuffle(t, -1))
            .Add("Turn_Right", 0.5f, true, t => Shuffle(t, 1))
            .Keys("Damage00", 0.42f, false, (0, rest), (0.22f, left), (1, rest))
            .Keys("Damage01", 0.42f, false, (0, rest), (0.22f, right), (1, rest))
            .Keys(
                "Damage_Down",
                1.5f,
                false,
                (0, rest),
                (0.12f, thrown),
                (0.28f, Side(1, 0)),
                (0.55f, Side(1, 20)),
                (0.78f, kneel),
                (1, rest)
            )
            .Keys(
                "Death00",
                1.2f,
                false,
                (0, rest),
                (0.2f, kneel),
                (0.38f, kneel.Copy().Up(0, -height * 0.08f, 0.08f)),
                (0.62f, rolls),
                (0.7f, Side(1, 0).Up(0, 0.03f, 0)),
                (0.8f, Side(1, 14)),
                (1, Side(1, 16))
            )
            .Keys(
                "Death01",
                1,
                false,
                (0, rest),
                (0.2f, thrown.Mirror()),
                (0.42f, Side(-1, 0)),
                (0.52f, Side(-1, 6).Up(0, 0.05f, 0)),
                (0.64f, Side(-1, 14)),
                (1, Side(-1, 18))
            )
            .Add(
                "CC_Stun",
                1.6f,
                true,
                t =>
                    Rest(t, 0)
                        .Up(MathF.Sin(t * MathF.Tau) * 0.05f, -height * 0.1f, 0)
                        .Turn("Body", 0, 0, MathF.Sin(t * MathF.Tau) * 5)
                        .Turn("Neck", 18 + MathF.Cos(t * MathF.Tau * 2) * 5, MathF.Sin(t * MathF.Tau) * 20)
                        .Turn("Head", 10, 0, MathF.Cos(t * MathF.Tau) * 18)
                        .Turn("Jaw", 12)
                        .Turn("Ear L", 40)
                        .Turn("Ear R", 40)
            )
            .Add(
                "CC_Paralysis",
                0.5f,
                true,
                t =>
                    Rest(0, 0)
                        .Up(MathF.Sin(t * MathF.Tau * 3) * 0.008f, -height * 0.12f, 0)
                        .Turn("Neck", -12, MathF.Sin(t * MathF.Tau * 3) * 2)
                        .Turn("Head", -8, 0, MathF.Sin(t * MathF.Tau * 2) * 3)
                        .Turn("Jaw", 14)
                        .Turn("Tail", -30)
                        .Foot("ForeFoot L", -0.05f, 0, 0.05f)
                        .Foot("ForeFoot R", 0.05f, 0, 0.05f)
                        .Foot("HindFoot L", -0.05f, 0, -0.05f)
                        .Foot("HindFoot R", 0.05f, 0, -0.05f)
            )
            .Keys(
                "Spawn",
                0.9f,
                false,
                (0, leap.Copy().Up(0, 0.2f, -1.3f)),
                (0.28f, leap.Copy().Up(0, 0.1f, -0.5f)),
                (0.48f, crouch.Copy().Up(0, -0.04f, 0.1f)),
                (0.7f, Rest(0).Up(0, 0.02f, 0).Turn("Neck", -10)),
                (1, rest)
            )
            .Keys("Jump", 0.9f, false, (0, rest), (0.18f, crouch), (0.5f, leap), (0.85f, crouch), (1, rest));
    }
}
