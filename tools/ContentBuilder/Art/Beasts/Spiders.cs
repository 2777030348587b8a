/*
 * Builds a spider: a skeleton with four pairs of legs, a painted mesh and its animation clips.
 * Bones comes first and fills skeleton.Legs row by row, left before right; Paint and the poses on
 * the back find a leg's sole by that order. Clips don't bend legs themselves: they move the body
 * and give offsets of the feet from their soles, from which Legs.Plant works out the bends. Stand
 * gives the base for most poses, and Go adds the gait from Legs.Step to it.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Spiders: eight legs that carry a low body between high knees.</summary>
static class Spiders
{
    /// <summary>
    /// The three tables below hold one number per row of legs and must have at least this many, or
    /// indexing them throws.
    /// </summary>
    const int Rows = 4;
    /// <summary>
    /// The order counts: legs are added to the skeleton in it, and later looked up as row * 2, plus
    /// 1 for the right. Left is on negative X.
    /// </summary>
    static readonly char[] Sides = ['L', 'R'];

    // For each row of legs, where it leaves the body and how far out its feet stand.
    static readonly float[] Hips = [0.2f, 0.08f, -0.05f, -0.17f],
        Reach = [0.9f, 1.12f, 1.12f, 0.86f],
        Ahead = [0.92f, 0.36f, -0.34f, -0.98f];

    public static Skeleton Bones()
    {
        var bones = new Skeleton()
            .Add("Body", "", 0, 0.5f, 0)
            .Add("Rear", "Body", 0, 0.56f, -0.24f)
            .Add("Head", "Body", 0, 0.48f, 0.24f)
            .Pair("Fang {0}", "Head", 0.06f, 0.42f, 0.42f);
        for (var i = 0; i < Rows; i++)
        {
            // A point on the straight line, seen from above, from the hip (share 0) to the foot
            // (share 1), at a height of its own. For row 0 a share of 0.5 gives X 0.53 and Z 0.56,
            // and at height 0.94 that is the knee, well above the hip at 0.5.
            Vector3 At(float share, float y) => new(0.16f + (Reach[i] - 0.16f) * share, y, Hips[i] + (Ahead[i] - Hips[i]) * share);
            var (knee, ankle, tip) = (At(0.5f, 0.94f), At(0.86f, 0.4f), At(1, 0));
            // The doubled braces leave a {0} in the text, which Pair fills with the side. A bone
            // begins at its upper joint, so Shin starts at the knee and Foot at the ankle.
            bones
                .Pair($"Leg{i} {{0}}", "Body", 0.16f, 0.5f, Hips[i])
                .Pair($"Shin{i} {{0}}", $"Leg{i} {{0}}", knee.X, knee.Y, knee.Z)
                .Pair($"Foot{i} {{0}}", $"Shin{i} {{0}}", ankle.X, ankle.Y, ankle.Z);
            // The sole isn't a bone, so it is stored here, mirrored for the left. The bend points
            // up and outward; Legs.Plant uses it to choose the side on which the knee lies, which
            // keeps the knees high.
            foreach (var side in Sides)
                bones.Legs.Add(
                    new(
                        $"Leg{i} {side}",
                        $"Shin{i} {side}",
                        $"Foot{i} {side}",
                        tip with
                        {
                            X = side == 'L' ? -tip.X : tip.X,
                        },
                        new(side == 'L' ? -0.4f : 0.4f, 1, 0)
                    )
                );
        }
        return bones;
    }

    /// <summary>
    /// Six-digit hex colours. Body also covers the head, the legs and the spines of the rear, while
    /// Bands covers knees, feet and the roots of the fangs.
    /// </summary>
    public sealed record Coat(string Body, string Rear, string Mark, string Bands, string Eyes);

    /// <summary>
    /// Leg parts are laid along the places stored in the skeleton, so it must come from Bones and
    /// still be at rest. A change to the leg tables there reshapes the mesh too.
    /// </summary>
    public static void Paint(Shape shape, Skeleton bones, Coat coat, int triangles = 2250)
    {
        var flesh = new Flesh();
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On("Rear", coat.Rear, 0.05f).Ball(0, 0.72f, -0.66f, 0.37f, 0.33f, 0.46f, -14).Ball(0, 0.56f, -0.3f, 0.12f, 0.1f, 0.14f);
        // A row of five spines down the middle of the rear. The square of i makes their roots sink
        // faster towards the end, from 1.0 to 0.744, following the round back.
        for (var i = 0; i < 5; i++)
            On("Rear", coat.Body, 0.03f)
                .Bone(new(0, 1.0f - i * i * 0.016f, -0.42f - i * 0.14f), new(0, 1.2f - i * 0.07f, -0.56f - i * 0.17f), 0.06f, 0.01f);
        On("Body", coat.Body, 0.05f).Ball(0, 0.52f, 0.02f, 0.23f, 0.16f, 0.29f);
        On("Head", coat.Body, 0.05f).Ball(0, 0.51f, 0.3f, 0.17f, 0.14f, 0.16f);
        foreach (var side in Sides)
        {
            var x = side == 'L' ? -1 : 1;
            On("Rear", coat.Body, 0.03f)
                .Bone(new(x * 0.26f, 0.86f, -0.6f), new(x * 0.42f, 1.02f, -0.7f), 0.05f, 0.008f)
                .Bone(new(x * 0.24f, 0.82f, -0.86f), new(x * 0.38f, 0.94f, -1.02f), 0.045f, 0.008f);
            On("Fang " + side, coat.Bands, 0.02f).Bone(new(x * 0.07f, 0.47f, 0.4f), new(x * 0.075f, 0.37f, 0.5f), 0.062f, 0.05f);
            // The pale tip starts 0.01 inside the end of the coloured root, so the two join, and
            // hangs on the same bone, so they swing as one.
            On("Fang " + side, "f0e2c8", 0.01f)
                .Strand([new(x * 0.075f, 0.36f, 0.51f), new(x * 0.06f, 0.26f, 0.54f), new(x * 0.03f, 0.2f, 0.5f)], 0.03f, 0.006f);
            for (var i = 0; i < Rows; i++)
            {
                var (hip, knee, ankle) = (bones.Place($"Leg{i} {side}"), bones.Place($"Shin{i} {side}"), bones.Place($"Foot{i} {side}"));
                // Legs holds left and right of each row in turn: the right leg of row 2 is number
                // 5.
                var tip = bones.Legs[i * 2 + (side == 'L' ? 0 : 1)].Sole;
                On($"Leg{i} {side}", coat.Body, 0.03f)
                    .Bone(hip, Vector3.Lerp(hip, knee, 0.85f), 0.06f, 0.046f)
                    .With(C(coat.Bands))
                    .Ball(knee.X, knee.Y, knee.Z, 0.06f, 0.06f, 0.06f);
                On($"Shin{i} {side}", coat.Body, 0.02f).Bone(knee, ankle, 0.044f, 0.034f);
                // The foot stops 0.02 above the sole. With its end radius of 0.012 the flesh stays
                // just over the ground instead of dipping into it.
                On($"Foot{i} {side}", coat.Bands, 0.015f).Bone(ankle, tip + new Vector3(0, 0.02f, 0), 0.036f, 0.012f);
            }
        }
        // The glow asks the same function that paints the mark, so the light and the colour share
        // one outline.
        var skin = new Skin(flesh)
        {
            Cell = 0.024f,
            Triangles = triangles,
            Care = p => p.Z > 0.25f && MathF.Abs(p.X) < 0.2f ? 4 : 1,
            Smooth = 0.01f,
            Glow = p => Mark(p) > 0 ? 0.55f : 0,
        };
        skin.Region(C(coat.Mark), Mark);
        shape.Bone = "Body";
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        // Four eyes are listed for one side and mirrored by x, which gives eight.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        foreach (
            var (ex, ey, ez, r) in (ReadOnlySpan<(float, float, float, float)>)
                [
                    (0.055f, 0.565f, 0.44f, 0.038f),
                    (0.115f, 0.595f, 0.39f, 0.028f),
                    (0.14f, 0.53f, 0.4f, 0.022f),
                    (0.05f, 0.635f, 0.37f, 0.02f),
                ]
        )
            shape.With(C(coat.Eyes), "Head", 1).Ball(x * ex, ey, ez, r, r, r, 6, 4);
        shape.Glow = 0;
    }

    /// <summary>The mark on the back: an hourglass with a thorn on either side.</summary>
    static float Mark(Vector3 p)
    {
        // Above zero means inside the mark. The limits keep it on top of the rear: the body
        // reaches only to 0.68, and without them the pattern would go through to the belly.
        if (p.Y < 0.8f || p.Z > -0.3f)
            return -1;
        var (x, z) = (MathF.Abs(p.X), p.Z + 0.7f);
        // Half the width at this Z, less the distance from the middle: 0.035 at the waist and
        // 0.145 at the ends, 0.2 away.
        var glass = 0.035f + MathF.Abs(z) * 0.55f - x;
        // The smaller value wins, so a point must be within both the width and the length. At X
        // 0.1 and Z -0.55 that is min(0.0175, 0.05) × 8 = 0.14, inside; at the waist the same X
        // gives -0.52, outside.
        return MathF.Max(MathF.Min(glass, 0.2f - MathF.Abs(z)) * 8, -1);
    }

    /// <summary>
    /// The argument life scales all movement, so Stand(0, 0) is the plain rest pose. It is new on
    /// each call, which lets callers build on it freely.
    /// </summary>
    static Pose Stand(float t, float life)
    {
        var wave = t * MathF.Tau;
        var pose = new Pose { Root = new(0, MathF.Sin(wave) * 0.02f * life, 0) }
            .Turn("Rear", MathF.Sin(wave + 1) * 5 * life, MathF.Sin(wave) * 4 * life)
            .Turn("Head", 0, MathF.Sin(wave) * 6 * life)
            .Turn("Fang L", MathF.Max(0, MathF.Sin(wave * 3)) * -16 * life)
            .Turn("Fang R", MathF.Max(0, MathF.Sin(wave * 3 + 2)) * -16 * life);
        // Now and then a foreleg taps the ground.
        var feels = MathF.Max(0, MathF.Sin(wave)) * life;
        // The wave is cut off below zero, so the tap fills only the first half of the clip. It
        // peaks at t = 0.25 with the foot 0.16 up and 0.1 ahead; squaring the height lets the foot
        // leave the ground gently.
        return pose.Foot("Foot0 L", 0, feels * feels * 0.16f, feels * 0.1f);
    }

    /// <summary>
    /// The length must be that of the clip in seconds: Legs.Step derives from it how far a foot
    /// slides back, and with another value the feet would skid.
    /// </summary>
    static Pose Go(float t, float speed, float length, float lift)
    {
        var pose = Stand(0, 0)
            .Up(0, MathF.Sin(t * MathF.Tau * 2) * 0.02f, 0)
            .Turn("Body", 0, MathF.Sin(t * MathF.Tau) * 3)
            .Turn("Rear", MathF.Sin(t * MathF.Tau * 2) * 4, -MathF.Sin(t * MathF.Tau) * 6);
        for (var i = 0; i < Rows; i++)
            foreach (var side in Sides)
            {
                // Left legs of even rows step together with right legs of odd rows, and the other
                // four half a cycle later. Each row lags 0.04 behind the one before, which softens
                // the beat. Feet stand for 0.52 of the cycle, slightly more than half, so the two
                // groups overlap on the ground. Step wraps phases above 1.
                var (place, _) = Legs.Step(t + (i % 2 == 0 == (side == 'L') ? 0 : 0.5f) + i * 0.04f, speed, length, 0.52f, lift);
                pose.Foot($"Foot{i} {side}", 0, place.Y, place.Z);
            }
        return pose;
    }

    public static Motions Moves(Skeleton bones, float walk, float run)
    {
        // The poses built here are shared by several clips. Calls such as Foot change the pose
        // itself, so take a Copy before altering one for a single clip.
        var rest = Stand(0, 0);
        // The spider rears up with its front legs spread, then brings them down.
        Pose Rears(float more) =>
            Stand(0, 0)
                .Up(0, 0.14f, -0.2f)
                .Turn("Body", -34 - more)
                .Turn("Rear", 20)
                .Turn("Fang L", -40, -14)
                .Turn("Fang R", -40, 14)
                .Foot("Foot0 L", -0.1f, 1.36f, -0.1f)
                .Foot("Foot0 R", 0.1f, 1.36f, -0.1f)
                .Foot("Foot1 L", -0.04f, 0.9f, 0.16f)
                .Foot("Foot1 R", 0.04f, 0.9f, 0.16f);
        // The forelegs cross over: the left foot goes from X -0.9 to -0.4 and the right from 0.9
        // to 0.4, both to Z 1.42. Rows 2 and 3 get no offset, so those feet hold their ground
        // while the body lunges 0.4 ahead.
        var strikes = Stand(0, 0)
            .Up(0, -0.1f, 0.4f)
            .Turn("Body", 14)
            .Turn("Rear", -22)
            .Turn("Head", 10)
            .Turn("Fang L", 24)
            .Turn("Fang R", 24)
            .Foot("Foot0 L", 0.5f, 0.04f, 0.5f)
            .Foot("Foot0 R", -0.5f, 0.04f, 0.5f)
            .Foot("Foot1 L", 0.1f, 0, 0.34f)
            .Foot("Foot1 R", -0.1f, 0, 0.34f);
        var thrown = Stand(0, 0).Up(0, 0.3f, -0.4f).Turn("Body", -40, 0, 30);
        // The spider lying on its back, with its legs spread at curl 0 and drawn in over the belly
        // at curl 1. The body also sinks by 0.04 as the legs close.
        Pose OnBack(float curl)
        {
            var pose = new Pose { Root = new(0, -0.1f - curl * 0.04f, 0) }
                .Turn("Body", 0, 0, 180)
                .Turn("Rear", -16);
            for (var i = 0; i < Rows; i++)
                foreach (var side in Sides)
                {
                    // A spider on its back has left and right swapped.
                    var (sole, x) = (bones.Legs[i * 2 + (side == 'L' ? 0 : 1)].Sole, side == 'L' ? 1 : -1);
                    // Targets are places in space, but a pose stores offsets, so the sole is taken
                    // off. For the left leg of row 0 at curl 0 the target (0.7, 1.0, 0.736) less
                    // the sole (-0.9, 0, 0.92) gives (1.6, 1.0, -0.184). Odd rows reach a little
                    // further out, so neighbouring legs don't coincide.
                    var to =
                        Vector3.Lerp(
                            new(x * (0.7f + i % 2 * 0.1f), 1.0f, Ahead[i] * 0.8f),
                            new(x * (0.12f + i % 2 * 0.05f), 0.72f + i % 2 * 0.06f, Ahead[i] * 0.24f),
                            curl
                        ) - sole;
                    pose.Foot($"Foot{i} {side}", to.X, to.Y, to.Z);
                }
            return pose;
        }
        var (drop, crouch) = (Stand(0, 0).Up(0, 1.7f, 0).Turn("Rear", -30), Stand(0, 0).Up(0, -0.24f, 0).Turn("Rear", 16));
        // Feet don't follow the body by themselves; left alone, the legs would stretch down
        // towards the ground. They are lifted to 1.9, just under the hips at about 2.2, and pulled
        // in by 0.4.
        for (var i = 0; i < Rows; i++)
            foreach (var side in Sides)
                drop.Foot($"Foot{i} {side}", side == 'L' ? 0.4f : -0.4f, 1.9f, -Ahead[i] * 0.4f);
        // Upside down in mid-air, used both on the way onto the back in Death00 and on the way off
        // it in Damage_Down.
        var flip = OnBack(0).Up(0, 0.5f, -0.1f);
        var hit = Stand(0, 0).Up(0, -0.08f, -0.12f).Turn("Body", -12, 12, 6).Turn("Head", -10).Foot("Foot0 R", 0, 0.3f, -0.1f);
        // Key times are shares of the clip's length: the strike of Attack00 lands at 0.43 × 1.05 =
        // 0.45 seconds. Naming the same pose twice in a row holds it. For the gaits the length
        // stands twice, in Add and in Go, and both must be changed together. Death00 opens and
        // closes the legs before they curl up, and ends there instead of at rest.
        return new Motions(bones, "Body")
            .Add("Idle", 2.8f, true, t => Stand(t, 1))
            .Add("Walk", 0.56f, true, t => Go(t, walk, 0.56f, 0.14f))
            .Add("Run", 0.3f, true, t => Go(t, run, 0.3f, 0.2f))
            .Add("Turn_Left", 0.4f, true, t => Go(t, 0.3f, 0.4f, 0.12f))
            .Same("Turn_Right", "Turn_Left")
            .Keys("Attack00", 1.05f, false, (0, rest), (0.18f, Rears(0)), (0.34f, Rears(8)), (0.43f, strikes), (0.56f, strikes), (1, rest))
            .Keys("Skill01", 1.9f, false, (0, rest), (0.14f, Rears(0)), (0.46f, Rears(14)), (0.53f, strikes), (0.64f, strikes), (1, rest))
            .Keys(
                "Skill02",
                2,
                false,
                (0, rest),
                (0.16f, crouch),
                (0.44f, crouch.Copy().Up(0, -0.08f, -0.2f)),
                (0.56f, drop),
                (0.65f, strikes),
                (0.76f, strikes),
                (1, rest)
            )
            .Keys("Damage00", 0.42f, false, (0, rest), (0.22f, hit), (1, rest))
            .Keys("Damage01", 0.42f, false, (0, rest), (0.22f, hit.Mirror()), (1, rest))
            .Keys(
                "Damage_Down",
                1.4f,
                false,
                (0, rest),
                (0.14f, thrown),
                (0.3f, OnBack(0.3f)),
                (0.42f, OnBack(0)),
                (0.52f, OnBack(0.4f)),
                (0.72f, flip),
                (0.84f, crouch),
                (1, rest)
            )
            .Keys(
                "Death00",
                1.3f,
                false,
                (0, rest),
                (0.12f, Rears(0)),
                (0.32f, flip),
                (0.44f, OnBack(0)),
                (0.52f, OnBack(0.3f)),
                (0.6f, OnBack(0.1f)),
                (0.84f, OnBack(0.95f)),
                (1, OnBack(1))
            )
            .Add(
                "CC_Stun",
                1.6f,
                true,
                t =>
                    Stand(0, 0)
                        .Up(MathF.Sin(t * MathF.Tau) * 0.08f, -0.16f, 0)
                        .Turn("Body", MathF.Cos(t * MathF.Tau) * 6, 0, MathF.Sin(t * MathF.Tau) * 8)
                        .Turn("Rear", 14)
            )
            .Add(
                "CC_Paralysis",
                0.4f,
                true,
                t =>
                    Stand(0, 0)
                        .Up(MathF.Sin(t * MathF.Tau * 2) * 0.012f, -0.2f, 0)
                        .Turn("Rear", 10)
                        .Foot("Foot0 L", 0.1f, 0, -0.1f)
                        .Foot("Foot0 R", -0.1f, 0, -0.1f)
            )
            .Keys(
                "Spawn",
                0.9f,
                false,
                (0, drop),
                (0.42f, Stand(0, 0).Up(0, 0.16f, 0)),
                (0.56f, crouch),
                (0.76f, Stand(0, 0).Up(0, 0.05f, 0)),
                (1, rest)
            )
            .Keys(
                "Idle01",
                2.4f,
                false,
                (0, rest),
                (0.25f, Rears(0)),
                (0.4f, Rears(6).Turn("Body", 0, 12)),
                (0.55f, Rears(0).Turn("Body", 0, -12)),
                (0.8f, crouch),
                (1, rest)
            )
            .Keys("Jump", 0.9f, false, (0, rest), (0.2f, crouch), (0.5f, drop.Copy().Up(0, -1.1f, 0)), (0.85f, crouch), (1, rest))
            .Same("Idle_Battle", "Idle", 1.6f);
    }
}
