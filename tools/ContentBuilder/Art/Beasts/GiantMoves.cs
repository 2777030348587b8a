/*
 * Computes the poses of two-legged giants and gathers them into a set of clips. Rest gives the
 * stance on which most key poses are built, Go gives the walk, the run and the turns, and Moves
 * adds all clips to one Motions. Time runs from 0 to 1 over a clip, and key times are shares of
 * its length. Poses are changed in place and returned, so a key pose that is used again is copied
 * first. Bones are found by name, so the skeleton must use the names of Humans and the "Bip001"
 * names written here.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Animations of giants: the body moves first, then the arms.</summary>
static class GiantMoves
{
    /// <summary>
    /// side must be 'L' or 'R', as the skeleton's names hold just these letters.
    /// </summary>
    static string Arm(char side) => $"Bip001 {side} UpperArm";

    static string Fore(char side) => $"Bip001 {side} Forearm";

    static string Foot(char side) => $"Bip001 {side} Foot";

    /// <summary>
    /// life scales all that moves, so with life 0 the pose is the same at any t: slightly sunk,
    /// chest bent forward by 6, arms 6 away from the body. Key poses start from that fixed stance.
    /// </summary>
    static Pose Rest(float t, float life = 1)
    {
        var wave = t * MathF.Tau;
        // Roll has opposite signs for the two arms, so that both swing away from the body as the
        // chest rises. The arms follow the breath half a radian late.
        return new Pose { Root = new(MathF.Sin(wave) * 0.02f * life, -0.04f + MathF.Sin(wave * 2) * 0.008f * life, 0) }
            .Turn(Humans.Hips, 0, 0, -MathF.Sin(wave) * 1.5f * life)
            .Turn(Humans.Chest, 6 + MathF.Sin(wave * 2) * 2 * life, MathF.Sin(wave) * 3 * life)
            .Turn(Humans.Head, -5 - MathF.Sin(wave * 2) * 2 * life, MathF.Sin(wave + 0.8f) * 12 * life)
            .Turn(Arm('L'), -4 + MathF.Sin(wave * 2 - 0.5f) * 2 * life, 0, -6 - MathF.Sin(wave * 2) * 1.5f * life)
            .Turn(Arm('R'), -4 + MathF.Sin(wave * 2 - 0.5f) * 2 * life, 0, 6 + MathF.Sin(wave * 2) * 1.5f * life)
            .Turn(Fore('L'), -16)
            .Turn(Fore('R'), -16);
    }

    /// <summary>
    /// lean is shared out over hips, spine and chest as 0.3, 0.4 and 0.3, which add up to the
    /// whole, and the head takes back 0.7 of it to keep looking ahead. A run's lean of 14 bends
    /// them by 4.2, 5.6 and 4.2 and lifts the head by 9.8. The caller must pass the clip's own
    /// length, or the steps don't fit the speed.
    /// </summary>
    static Pose Go(float t, float speed, float length, float stands, float lift, float lean)
    {
        // Terms with wave repeat once per cycle, for the sway over each leg in turn; those with
        // wave * 2 repeat for each step. Spine and chest turn against the hips, and the spine's
        // roll cancels that of the hips, so the shoulders stay level.
        var wave = t * MathF.Tau;
        // A giant falls onto each foot and heaves its body over it.
        var pose = new Pose { Root = new(-MathF.Sin(wave - 0.5f) * 0.05f, -0.07f - MathF.Cos(wave * 2 - 0.7f) * 0.03f, 0) }
            .Turn(Humans.Hips, lean * 0.3f, MathF.Cos(wave) * 9, -MathF.Sin(wave - 0.5f) * 5)
            .Turn(Humans.Spine, lean * 0.4f, -MathF.Cos(wave) * 8, MathF.Sin(wave - 0.5f) * 5)
            .Turn(Humans.Chest, 5 + lean * 0.3f - MathF.Cos(wave * 2) * 2, -MathF.Cos(wave) * 9)
            .Turn(Humans.Head, -6 - lean * 0.7f + MathF.Cos(wave * 2) * 2, MathF.Cos(wave) * 7);
        foreach (var side in (ReadOnlySpan<char>)['L', 'R'])
        {
            // The right side runs half a cycle after the left. out_ turns the arms' roll away from
            // the body on both sides.
            var (out_, p) = (side == 'L' ? -1 : 1, side == 'L' ? 0 : 0.5f);
            var (place, up) = Legs.Step(t + p, speed, length, stands, lift);
            // Uses the same shifted time as the foot, so arm and leg keep step; the 0.3 radians
            // let the arm trail.
            var swing = MathF.Cos((t + p) * MathF.Tau - 0.3f);
            // A stronger lean also swings the arms wider and bends the elbows more: the run's 14
            // gives a swing of 34 and an elbow around -36.
            pose.Foot(Foot(side), 0, place.Y, place.Z)
                .Turn(Foot(side), up * 34)
                .Turn(Arm(side), 4 + swing * (20 + lean), 0, out_ * 9)
                .Turn(Fore(side), -22 + swing * 10 - lean);
        }
        return pose;
    }

    /// <summary>All animations of a giant. Its attacks land after <paramref name="hit"/> seconds.</summary>
    public static Motions Moves(Skeleton bones, float walk, float run, float hit, float weight = 1)
    {
        // Not quite the first pose of Idle, which has life 1: there the head is already turned by
        // about 8.6 degrees. Many clips share this pose, so alter only copies.
        var rest = Rest(0, 0);
        var height = bones.Place(Humans.Hips).Y;
        // Sets both arms alike and returns the pose it was given. roll is for the right arm and
        // negated for the left, so a positive roll spreads the arms and a negative one, as in
        // smash, brings the fists together.
        Pose Arms(Pose pose, float pitch, float roll, float fore)
        {
            foreach (var side in (ReadOnlySpan<char>)['L', 'R'])
                pose.Turn(Arm(side), pitch, 0, side == 'L' ? -roll : roll).Turn(Fore(side), fore);
            return pose;
        }
        // Both fists go up behind the head, stay there for a moment, and fall.
        var bows = Arms(Rest(0, 0).Up(0, -0.12f, 0.02f).Turn(Humans.Spine, 12).Turn(Humans.Chest, 10), 20, 8, -10);
        var raised = Arms(Rest(0, 0).Up(0, 0.02f, -0.1f).Turn(Humans.Spine, -14).Turn(Humans.Chest, -18).Turn(Humans.Head, 8), -158, 4, -26)
            .Foot(Foot('R'), 0, 0, -0.14f);
        // Raised a little further, so that the pause before the blow is not frozen. It works on a
        // copy because raised is a key of its own.
        var held = Arms(raised.Copy().Up(0, 0.02f, -0.04f).Turn(Humans.Spine, -4), -8, 0, -10);
        // The head bends back by 30 against the bent spine and chest, so the giant keeps its eyes
        // on what it hits. One foot steps forward and one back to carry the lunge.
        var smash = Arms(
                Rest(0, 0).Up(0, -0.24f, 0.16f).Turn(Humans.Hips, 14).Turn(Humans.Spine, 26).Turn(Humans.Chest, 26).Turn(Humans.Head, -30),
                -62,
                -4,
                12
            )
            .Foot(Foot('L'), 0, 0, 0.2f)
            .Foot(Foot('R'), 0, 0, -0.16f);
        // The blow is the key at 0.5, so a clip of hit / 0.5 seconds lands it at hit: 0.8 gives a
        // clip of 1.6 seconds. If that key moves, this divisor must move with it. Skill01 has a
        // fixed length and strikes at 0.69 of 2.6, about 1.8 seconds.
        var length = hit / 0.5f;
        var reels = Rest(0, 0)
            .Up(-0.04f, -0.03f, -0.1f)
            .Turn(Humans.Spine, -8, -12)
            .Turn(Humans.Chest, -12, -14)
            .Turn(Humans.Head, -10, -10)
            .Turn(Arm('L'), 24, 0, -24)
            .Turn(Arm('R'), -30, 0, 10)
            .Foot(Foot('L'), 0, 0, -0.16f);
        // The hips drop by almost half their height while the feet go back and up and turn by 74,
        // which brings the knees to the ground in front of them.
        var knees = Arms(
                Rest(0, 0).Up(0, -height * 0.46f, 0.02f).Turn(Humans.Spine, 16).Turn(Humans.Chest, 18).Turn(Humans.Head, 20),
                -20,
                6,
                -10
            )
            .Foot(Foot('L'), 0, 0.1f, -0.36f)
            .Foot(Foot('R'), 0, 0.1f, -0.3f)
            .Turn(Foot('L'), 74)
            .Turn(Foot('R'), 74);
        // Lying face down, with the hips 0.3 above the ground. more goes from 0 at the first touch
        // to 1 at rest, and sinks the body by another 0.06. Each call makes a new pose, so Death00
        // can lift one for the bounce without a copy.
        Pose Lies(float more)
        {
            var pose = new Pose { Root = new(0, 0.3f - height - more * 0.06f, 0.5f), Loose = 1 }
                .Turn(Humans.Hips, 84)
                .Turn(Humans.Spine, 2)
                .Turn(Humans.Chest, 4 - more * 4)
                .Turn(Humans.Head, -16, 30)
                .Turn(Arm('L'), -120 + more * 20, 0, -30)
                .Turn(Arm('R'), -60 - more * 14, 0, 46)
                .Turn(Fore('L'), -30)
                .Turn(Fore('R'), -40)
                .Turn("Bip001 L Thigh", 2, 0, -14)
                .Turn("Bip001 R Thigh", -14, 0, 12)
                .Turn("Bip001 R Calf", 24)
                .Turn(Foot('L'), 40)
                .Turn(Foot('R'), 36);
            return pose;
        }
        // Falling backwards. The pose is loose, so thighs and calves are turned directly instead
        // of moving the feet.
        var falls = Arms(
                new Pose { Root = new(0, -height * 0.5f, -0.5f), Loose = 1 }
                    .Turn(Humans.Hips, -40)
                    .Turn(Humans.Chest, 20),
                -60,
                20,
                -20
            )
            .Turn("Bip001 L Thigh", -60)
            .Turn("Bip001 R Thigh", -50)
            .Turn("Bip001 L Calf", 40)
            .Turn("Bip001 R Calf", 50);
        // Before it rises, a giant is a heap of stones.
        var heap = Arms(
                Rest(0, 0).Up(0, -height * 0.62f, 0).Turn(Humans.Spine, 40).Turn(Humans.Chest, 40).Turn(Humans.Head, 30),
                -50,
                0,
                -50
            )
            .Foot(Foot('L'), -0.06f, 0, 0.1f)
            .Foot(Foot('R'), 0.06f, 0, 0.1f);
        // Jump goes through crouch twice, to push off and to land. The leap is loose, with the
        // legs bent unevenly.
        var (crouch, leap) = (
            Arms(Rest(0, 0).Up(0, -0.24f, 0).Turn(Humans.Spine, 20), 30, 10, -10),
            Arms(new Pose { Root = new(0, 0.5f, 0), Loose = 1 }.Turn(Humans.Spine, 8), -60, 30, -20)
                .Turn("Bip001 L Thigh", -40)
                .Turn("Bip001 R Thigh", -16)
                .Turn("Bip001 L Calf", 60)
                .Turn("Bip001 R Calf", 50)
        );
        // weight stretches Idle, Walk and Run, and Go gets the same stretched length as its clip;
        // the other clips keep their times. Turn_Left only steps on the spot and has no side of
        // its own, so Turn_Right can share it. Each Same names a clip that was added before it.
        // The looping clips use whole waves, so they close; Death00 ends with the same pose twice,
        // which holds the body still.
        return new Motions(bones, Humans.Hips)
            .Add("Idle", 3.6f * weight, true, t => Rest(t))
            .Add("Walk", 1.15f * weight, true, t => Go(t, walk, 1.15f * weight, 0.62f, 0.12f, 2))
            .Add("Run", 0.72f * weight, true, t => Go(t, run, 0.72f * weight, 0.46f, 0.2f, 14))
            .Add("Turn_Left", 0.8f, true, t => Go(t, 0.25f, 0.8f, 0.6f, 0.12f, 0))
            .Same("Turn_Right", "Turn_Left")
            .Keys(
                "Attack00",
                length,
                false,
                (0, rest),
                (0.1f, bows),
                (0.28f, raised),
                (0.42f, held),
                (0.5f, smash),
                (0.58f, smash.Copy().Up(0, 0.02f, 0)),
                (0.68f, smash),
                (1, rest)
            )
            .Keys(
                "Skill01",
                2.6f,
                false,
                (0, rest),
                (0.1f, bows),
                (0.24f, raised),
                (0.48f, held),
                (0.62f, held.Copy().Up(0, 0.06f, -0.03f)),
                (0.69f, smash),
                (0.74f, smash.Copy().Up(0, 0.03f, 0)),
                (0.86f, smash),
                (1, rest)
            )
            .Keys("Damage00", 0.5f, false, (0, rest), (0.24f, reels), (1, rest))
            .Keys("Damage01", 0.5f, false, (0, rest), (0.24f, reels.Mirror()), (1, rest))
            .Keys(
                "Damage_Down",
                1.9f,
                false,
                (0, rest),
                (0.2f, falls),
                (0.45f, falls.Copy().Turn(Humans.Head, 16)),
                (0.72f, knees),
                (1, rest)
            )
            .Keys(
                "Death00",
                1.9f,
                false,
                (0, rest),
                (0.14f, reels),
                (0.34f, knees),
                (0.5f, knees.Copy().Turn(Humans.Head, 14).Turn(Humans.Chest, 6)),
                (0.68f, Lies(0)),
                (0.74f, Lies(0).Up(0, 0.05f, 0)),
                (0.82f, Lies(1)),
                (1, Lies(1))
            )
            .Add(
                "CC_Stun",
                2,
                true,
                t =>
                    Arms(
                        Rest(0, 0)
                            .Up(MathF.Sin(t * MathF.Tau) * 0.06f, -0.1f, 0)
                            .Turn(Humans.Spine, 12, 0, MathF.Sin(t * MathF.Tau) * 8)
                            .Turn(Humans.Head, 24, MathF.Cos(t * MathF.Tau) * 24),
                        10,
                        0,
                        8
                    )
            )
            .Add(
                "CC_Paralysis",
                0.5f,
                true,
                t =>
                    Arms(
                        Rest(0, 0)
                            .Up(MathF.Sin(t * MathF.Tau * 2) * 0.008f, -0.08f, 0)
                            .Turn(Humans.Head, -14, MathF.Sin(t * MathF.Tau * 2) * 3),
                        -30,
                        22 + MathF.Sin(t * MathF.Tau * 2) * 2,
                        -50
                    )
            )
            .Keys(
                "Spawn",
                1.5f,
                false,
                (0, heap.Copy().Up(0, -0.5f, 0)),
                (0.3f, heap),
                (0.62f, knees.Copy().Up(0, 0.1f, 0)),
                (0.82f, Arms(Rest(0, 0).Turn(Humans.Chest, -16).Turn(Humans.Head, -14), 10, 26, -20)),
                (1, rest)
            )
            .Keys(
                "Idle01",
                4,
                false,
                (0, rest),
                (0.2f, Rest(0, 0).Turn(Humans.Chest, 0, 24).Turn(Humans.Head, 0, 34)),
                (0.4f, Rest(0, 0).Turn(Humans.Chest, 0, -24).Turn(Humans.Head, 0, -34)),
                (0.6f, Arms(Rest(0, 0).Turn(Humans.Chest, -14).Turn(Humans.Head, -10), -30, 50, -70)),
                (0.75f, Arms(Rest(0, 0).Turn(Humans.Chest, -14).Turn(Humans.Head, -10), -34, 40, -90)),
                (1, rest)
            )
            .Keys("Jump", 1.1f, false, (0, rest), (0.2f, crouch), (0.5f, leap), (0.84f, crouch), (1, rest))
            .Same("BattleJump", "Jump")
            .Add(
                "Gather",
                1.5f,
                true,
                t =>
                    Arms(
                        Rest(0, 0).Up(0, -0.2f, 0).Turn(Humans.Spine, 24).Turn(Humans.Chest, 16),
                        -40 + MathF.Sin(t * MathF.Tau) * 10,
                        0,
                        -10
                    )
            )
            .Same("Idle_Battle", "Idle", 1.5f);
    }
}
