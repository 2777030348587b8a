/*
 * Defines the poses and motions of the human skeleton in code. Stand, Ready and Fallen are base
 * poses; Stride computes a step cycle from a time between 0 and 1, while Cut, Spin and Raise
 * return lists of timed key poses. Brute, Guise and Moves gather these into named sets. Turn takes
 * degrees, changes the pose it is called on and returns it, so chains start from a freshly built
 * pose. Key times are fractions of a motion's length and run from 0 to 1.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>How people move. Positive pitch leans or swings back below a joint's own height; negative brings a limb forward.</summary>
static partial class Humans
{
    /// <summary>
    /// Breath is fed from a sine, so it runs from -1 to 1 and the root moves between -0.018 and
    /// -0.006. The head pitches against the chest, which keeps the gaze steadier. Left and right
    /// take opposite roll to mirror each other.
    /// </summary>
    static Pose Stand(float breath = 0) => new Pose { Root = new(0, -0.012f + breath * 0.006f, 0) }
        .Turn(Arm('L'), 6, 0, -9).Turn(Arm('R'), 6, 0, 9).Turn(Fore('L'), -22).Turn(Fore('R'), -22).Turn(Chest, breath * 1.5f).Turn(Head, -breath)
        .Turn(Thigh('L'), -3, 0, -3).Turn(Thigh('R'), -3, 0, 3).Turn(Calf('L'), 6).Turn(Calf('R'), 6).Turn(Foot('L'), -3).Turn(Foot('R'), -3);

    /// <summary>
    /// The fighting stance that most attacks start from and return to. It is deliberately uneven:
    /// the left thigh comes forward by 32 while the right goes back by 10, and the hips' yaw is
    /// answered by spine, chest and head. Breath moves the root between -0.078 and -0.062.
    /// </summary>
    static Pose Ready(float breath = 0) => new Pose { Root = new(0, -0.07f + breath * 0.008f, 0) }
        .Turn(Hips, 0, -18).Turn(Spine, 8, 6).Turn(Chest, 6 + breath * 2, 8).Turn(Head, -10, 4)
        .Turn(Arm('L'), -32, 0, -18).Turn(Arm('R'), -22, 0, 22).Turn(Fore('L'), -62).Turn(Fore('R'), -58)
        .Turn(Thigh('L'), -32, 0, -8).Turn(Thigh('R'), 10, 14, 10).Turn(Calf('L'), 38).Turn(Calf('R'), 26).Turn(Foot('L'), -6).Turn(Foot('R'), -30);

    /// <summary>
    /// One full cycle is two steps. Everything depends on t through sine and cosine of the phase,
    /// so t = 1 gives the pose of t = 0 and the motion can repeat without a jump. Swing, knee, lean
    /// and arms are in degrees; bob is the height of the bounce.
    /// </summary>
    static Pose Stride(float t, float swing, float knee, float lean, float arms, float bob, bool armed)
    {
        var phase = t * MathF.Tau;
        // The absolute sine peaks twice a cycle, once for each step, and half of bob is taken off
        // to centre it. With bob 0.07 the root runs from -0.07 at t = 0 to 0 at t = 0.25.
        var pose = new Pose { Root = new(0, -0.035f + MathF.Abs(MathF.Sin(phase)) * bob - bob * 0.5f, 0) };
        // Hips, spine and chest share the lean as 0.3, 0.4 and 0.3, which add up to all of it. The
        // head takes 0.8 back so that the runner looks ahead. Spine and chest yaw against the
        // hips.
        pose.Turn(Hips, lean * 0.3f, MathF.Sin(phase) * 7, MathF.Cos(phase) * 2.5f).Turn(Spine, lean * 0.4f, -MathF.Sin(phase) * 6).Turn(Chest, lean * 0.3f, -MathF.Sin(phase) * 8).Turn(Head, -lean * 0.8f, MathF.Sin(phase) * 5);
        foreach (var side in Sides)
        {
            // The right side runs half a cycle behind the left.
            var p = side == 'L' ? phase : phase + MathF.PI;
            var forward = MathF.Sin(p);
            // The knee folds while the leg comes forward.
            var fold = MathF.Max(0, MathF.Cos(p)) * knee + 8;
            // Negative pitch brings the thigh forward. For a walk with swing 24 and knee 34, the
            // left thigh is at -27.4 when t = 0.25, and the calf is back at its smallest fold of
            // 8.
            pose.Turn(Thigh(side), -forward * swing - knee * 0.1f).Turn(Calf(side), fold).Turn(Foot(side), forward * 14 - fold * 0.12f);
            // Each arm swings against the leg of its own side. An armed right arm is held further
            // back and swings with only 0.4 of the range.
            var opposite = -forward;
            if (armed && side == 'R') pose.Turn(Arm(side), 18 - opposite * arms * 0.4f, 0, 14).Turn(Fore(side), -52 - opposite * 8);
            else pose.Turn(Arm(side), -opposite * arms, 0, side == 'L' ? -9 : 9).Turn(Fore(side), -45 - MathF.Max(0, opposite) * 30);
        }
        return pose;
    }

    /// <summary>One arm's cut: drawn back, through, and out, with hips and chest behind it.</summary>
    static (float, Pose)[] Cut(char side, float from, float to, float height, float step)
    {
        // Mirrors yaw and roll, so that the same numbers serve a cut with either arm.
        var s = side == 'R' ? 1 : -1;
        var other = side == 'R' ? 'L' : 'R';
        // Captures side, s and from. The sign of from also picks the arm's roll: 20 for a cut that
        // starts on its own side, 5 for a backhand.
        Pose Strike(float turn, float arm, float fore, float down, float lunge) => Ready()
            .Turn(Chest, down, turn * 0.6f).Turn(Spine, down * 0.6f, turn * 0.4f).Turn(Hips, 0, turn * 0.25f)
            .Turn(Arm(side), arm, 0, s * (from > 0 ? 20 : 5)).Turn(Fore(side), fore).Turn(Arm(other), 14).Turn(Thigh('L'), -lunge).Turn(Calf('L'), lunge * 0.5f).Turn(Thigh('R'), lunge * 0.6f);
        // Draws back, strikes, follows through to 1.15 times the angle, then recovers. For the
        // right arm with from 60 and to 46 the turn goes 60, -46, -52.9. Callers elsewhere pick
        // keys 1 and 2 by index, so the order of this list matters.
        return [(0, Ready()), (0.22f, Strike(s * from, -height, -20, -6, 0)), (0.42f, Strike(-s * to, -62, 48, 14, step)), (0.6f, Strike(-s * to * 1.15f, -36, 40, 12, step)), (1, Ready())];
    }

    static (float, Pose)[] Spin(float turns)
    {
        Pose Turned(float yaw, float low) => Ready().Turn(Hips, 0, yaw).Turn(Arm('L'), -50, 0, -60).Turn(Arm('R'), -50, 0, 60).Turn(Fore('L'), 45).Turn(Fore('R'), 45).Turn(Chest, low);
        // The last key keeps the full yaw, 360 for one turn and 720 for two. That faces the same
        // way as no turn, and the number doesn't run back after the spin.
        return [(0, Ready()), (0.2f, Turned(-40, 12)), (0.7f, Turned(360 * turns, 4)), (1, Ready().Turn(Hips, 0, 360 * turns))];
    }

    /// <summary>
    /// Both scales what the left arm and elbow do: 1 makes the blow two-handed, 0 gives them no
    /// pitch. The low pose is given twice, at 0.45 and 0.7, to hold it after the blow.
    /// </summary>
    static (float, Pose)[] Raise(float both)
    {
        var up = Ready().Turn(Arm('R'), -120, 0, 10).Turn(Fore('R'), 40).Turn(Arm('L'), -120 * both, 0, -10).Turn(Fore('L'), 40 * both).Turn(Chest, -16).Turn(Head, -14);
        var down = Ready().Turn(Arm('R'), -45, 0, 0).Turn(Fore('R'), 50).Turn(Arm('L'), -45 * both).Turn(Fore('L'), 50 * both).Turn(Chest, 22).Turn(Spine, 10).Turn(Thigh('L'), -16).Turn(Calf('L'), 14);
        return [(0, Ready()), (0.3f, up), (0.45f, down), (0.7f, down), (1, Ready())];
    }

    /// <summary>
    /// Builds a new pose at each read, so turning one result leaves the others alone. The root
    /// drops by 0.82, against a hip height of 0.96 in Bones.
    /// </summary>
    static Pose Fallen => new Pose { Root = new(0, -0.82f, -0.1f) }.Turn(Hips, -86, 12).Turn(Arm('L'), -20, 0, -60).Turn(Arm('R'), -10, 0, 70).Turn(Thigh('L'), -14, 0, -12).Turn(Thigh('R'), -4, 0, 14).Turn(Calf('L'), 34).Turn(Head, 6, 24);

    /// <summary>What enemies on two legs do; heavy ones take their time.</summary>
    public static Motions Brute(float weight)
    {
        // Used up to weight 1.2; above that Attack00 becomes the two-handed Raise.
        var fist = Cut('R', 60, 46, 110, 16);
        // Weight stretches only the idle, walk and run. Attack, damage, death and spawn keep fixed
        // lengths. Each Same names a motion that has been added before it.
        return new Motions(Bones, Hips).Add("Idle", 2.2f * weight, true, t => Ready(MathF.Sin(t * MathF.Tau))).Add("Walk", 1.05f * weight, true, t => Stride(t, 24, 34, 6, 18, 0.03f, false)).Add("Run", 0.66f * weight, true, t => Stride(t, 40, 74, 14, 36, 0.06f, true))
            .Keys("Attack00", 1, false, weight > 1.2f ? Raise(1) : fist).Keys("Damage00", 0.42f, false, (0, Ready()), (0.25f, Ready().Turn(Chest, -16, 16).Turn(Head, -10)), (1, Ready())).Same("Damage01", "Damage00").Same("Damage_Down", "Damage00", 0.6f)
            .Keys("Death00", 1.3f, false, (0, Ready()), (0.7f, Fallen), (1, Fallen)).Keys("Spawn", 0.8f, false, (0, Fallen), (1, Ready())).Same("Idle_Battle", "Idle", 1.3f);
    }

    /// <summary>What a hero in another body does besides.</summary>
    public static Motions Guise(float weight)
    {
        // The roots are set after the turns and replace those from Ready and Stand, so crouch ends
        // at -0.2 and leap at 0.55.
        var (crouch, leap) = (Ready().Turn(Thigh('L'), -30).Turn(Thigh('R'), -40).Turn(Calf('L'), 50).Turn(Calf('R'), 56).Turn(Chest, 16), Stand().Turn(Thigh('L'), -52).Turn(Calf('L'), 74).Turn(Thigh('R'), -12).Turn(Calf('R'), 44).Turn(Arm('L'), -60, 0, -20).Turn(Arm('R'), -60, 0, 20));
        (crouch.Root, leap.Root) = (new(0, -0.2f, 0), new(0, 0.55f, 0));
        // Starts from the full Brute set and adds to it, with weight also stretching the jump.
        return Brute(weight).Keys("Jump", 0.9f * weight, false, (0, Ready()), (0.2f, crouch), (0.5f, leap), (0.85f, crouch), (1, Ready())).Same("BattleJump", "Jump")
            .Add("Gather", 1.5f, true, t => Ready().Turn(Chest, 34).Turn(Spine, 16).Turn(Arm('R'), -50 + MathF.Sin(t * MathF.Tau) * 14).Turn(Head, 6)).Add("CC_Stun", 1.6f, true, t => Stand().Turn(Head, 18, MathF.Sin(t * MathF.Tau) * 16)).Same("CC_Paralysis", "CC_Stun");
    }

    static Motions Moves(bool playable)
    {
        var m = new Motions(Bones, Hips);
        m.Add("Idle", 3.2f, true, t => Stand(MathF.Sin(t * MathF.Tau)));
        m.Keys("Talk01", 3, true, (0, Stand()), (0.2f, Stand().Turn(Arm('R'), -38, 0, 8).Turn(Fore('R'), -40).Turn(Head, 4, -6)), (0.45f, Stand().Turn(Arm('R'), -30, 0, 20).Turn(Fore('R'), -30).Turn(Head, -4, 6)), (0.7f, Stand().Turn(Arm('L'), -30, 0, -14).Turn(Fore('L'), -40).Turn(Head, 5)), (1, Stand()));
        m.Same("Talk", "Talk01");
        m.Keys("IdleAction", 4, false, (0, Stand()), (0.25f, Stand().Turn(Head, 0, 34).Turn(Chest, 0, 12)), (0.6f, Stand().Turn(Head, 0, -34).Turn(Chest, 0, -12)), (1, Stand()));
        m.Same("Idle01", "IdleAction");
        m.Add("Walk", 1.05f, true, t => Stride(t, 24, 34, 3, 20, 0.025f, false));
        // Those who aren't playable stop here: they get idling, talking, walking and a run made
        // from the walk, but nothing for fighting.
        if (!playable) return m.Same("Run", "Walk", 1.5f);
        m.Add("Idle_Battle", 1.8f, true, t => Ready(MathF.Sin(t * MathF.Tau)));
        m.Add("Run", 0.66f, true, t => Stride(t, 42, 84, 12, 44, 0.07f, false));
        m.Add("BattleRun", 0.62f, true, t => Stride(t, 42, 84, 18, 40, 0.06f, true));
        m.Add("FastRun", 0.52f, true, t => Stride(t, 50, 98, 24, 52, 0.08f, false));
        m.Same("NFastRun", "FastRun");
        // This leap and the crouch below are used by several motions, such as Jump, Evade_Back and
        // StartAction. Turn works in place, so a variant needs its own fresh pose.
        var leap = Stand().Turn(Thigh('L'), -52).Turn(Calf('L'), 74).Turn(Thigh('R'), -12).Turn(Calf('R'), 44).Turn(Arm('L'), -60, 0, -20).Turn(Arm('R'), -60, 0, 20);
        leap.Root = new(0, 0.65f, 0);
        var crouch = Stand().Turn(Thigh('L'), -50).Turn(Thigh('R'), -50).Turn(Calf('L'), 82).Turn(Calf('R'), 82).Turn(Chest, 20).Turn(Arm('L'), 30).Turn(Arm('R'), 30);
        crouch.Root = new(0, -0.2f, 0);
        m.Keys("Jump", 0.8f, false, (0, Stand()), (0.15f, crouch), (0.5f, leap), (0.85f, crouch), (1, Stand()));
        m.Same("BattleJump", "Jump");
        m.Keys("Attack00", 0.72f, false, Cut('R', 55, 50, 95, 10)).Keys("Attack01", 0.72f, false, Cut('L', 55, 50, 95, 14)).Keys("Attack02", 0.76f, false, Cut('R', -40, -45, 60, 18)).Keys("Attack03", 0.95f, false, Raise(1));
        m.Keys("Skill01", 1, false, Cut('R', 75, 65, 120, 24)).Keys("Skill02", 1, false, Spin(1));
        var dash = Ready().Turn(Spine, 24).Turn(Arm('L'), 60).Turn(Arm('R'), -60).Turn(Fore('R'), 50).Turn(Thigh('L'), -46).Turn(Thigh('R'), 38);
        m.Keys("Skill03", 1.1f, false, (0, Ready()), (0.12f, crouch), (0.4f, dash), (0.6f, dash), (1, Ready()));
        // Skill06 has the same keys as Skill04 and differs only in length, 1.4 instead of 1.2.
        m.Keys("Skill04", 1.2f, false, Raise(1)).Keys("Skill05", 1.25f, false, Spin(2)).Keys("Skill06", 1.4f, false, [.. Raise(1).Select(key => (key.Item1, key.Item2))]);
        var roll = new Pose { Root = new(0, -0.45f, 0) }.Turn(Hips, 180).Turn(Spine, 40).Turn(Chest, 30).Turn(Thigh('L'), -110).Turn(Thigh('R'), -110).Turn(Calf('L'), 120).Turn(Calf('R'), 120).Turn(Arm('L'), -60).Turn(Arm('R'), -60);
        // The hips' pitch goes on from 180 in the roll to 360 at the end, so the body keeps
        // turning one way and lands upright.
        m.Keys("Evade", 0.55f, false, (0, crouch), (0.5f, roll), (1, Ready().Turn(Hips, 360)));
        m.Keys("Evade_Back", 0.5f, false, (0, crouch), (0.5f, leap), (1, Ready()));
        m.Keys("Damage00", 0.42f, false, (0, Ready()), (0.25f, Ready().Turn(Chest, -16, 16).Turn(Head, -10)), (1, Ready())).Keys("Damage01", 0.42f, false, (0, Ready()), (0.25f, Ready().Turn(Chest, -12, -18).Turn(Head, -8)), (1, Ready()));
        m.Keys("Damage_Down", 1.4f, false, (0, Ready()), (0.25f, Fallen), (0.65f, Fallen), (0.85f, crouch), (1, Ready()));
        var kneel = Stand().Turn(Thigh('L'), -70).Turn(Calf('L'), 96).Turn(Thigh('R'), 12).Turn(Calf('R'), 78).Turn(Chest, 26);
        kneel.Root = new(0, -0.42f, 0);
        m.Keys("Death00", 1.5f, false, (0, Ready()), (0.35f, kneel), (0.75f, Fallen), (1, Fallen));
        m.Add("CC_Stun", 1.6f, true, t => Stand().Turn(Head, 18, MathF.Sin(t * MathF.Tau) * 16).Turn(Chest, 12, 0, MathF.Sin(t * MathF.Tau) * 4)).Same("CC_Paralysis", "CC_Stun");
        // Turn would alter kneel, which Death00 uses too, so the turns are applied to what Blend
        // returns.
        m.Add("Gather", 1.3f, true, t => Pose.Blend(kneel, kneel, 0).Turn(Arm('L'), 0).Turn(Arm('R'), -50 + MathF.Sin(t * MathF.Tau) * 14, 0, 4).Turn(Head, 16));
        m.Add("Channel_Change", 2, true, t => Stand().Turn(Arm('L'), -70, 0, -24).Turn(Arm('R'), -70, 0, 24).Turn(Head, -14 + MathF.Sin(t * MathF.Tau) * 3));
        m.Add("SelectIdle", 3, true, t => Ready(MathF.Sin(t * MathF.Tau)).Turn(Hips, 0, 14).Turn(Head, 4, -8)).Same("SelectChar", "SelectIdle");
        // Strings together single keys of other moves: index 1 of Cut, Spin and Raise is the
        // drawn-back or raised pose, index 2 of Cut is the blow. Reordering those lists changes
        // this motion and StartAction.
        m.Keys("SelectAction", 2.2f, false, (0, Ready()), (0.2f, Cut('R', 60, 50, 110, 14)[1].Item2), (0.32f, Cut('R', 60, 50, 110, 14)[2].Item2), (0.5f, Spin(1)[1].Item2), (0.75f, Raise(1)[1].Item2), (1, Ready()));
        m.Keys("StartAction", 2.4f, false, (0, crouch), (0.2f, leap), (0.4f, Cut('R', 60, 50, 110, 14)[2].Item2), (0.6f, Cut('L', 60, 50, 110, 14)[2].Item2), (0.8f, Raise(1)[1].Item2), (1, Ready()));
        m.Add("Vehicle_Idle", 2, true, t => Stand(MathF.Sin(t * MathF.Tau)).Turn(Thigh('L'), -62, 0, -26).Turn(Thigh('R'), -62, 0, 26).Turn(Calf('L'), 62).Turn(Calf('R'), 62).Turn(Arm('L'), -30).Turn(Arm('R'), -30));
        m.Same("Vehicle_Run", "Vehicle_Idle", 2).Same("Vehicle_IdleAction", "Vehicle_Idle");
        // The arm rises along a quarter sine until t = 0.25, stays at -130, and sinks in a
        // straight line from 0.85: at 0.925 it is at half, -65, and at 1 back down. The roll waves
        // the hand nearly four times meanwhile.
        m.Add("SocialHello", 2, false, t => Stand().Turn(Arm('R'), -130 * MathF.Sin(MathF.Min(1, t * 4) * MathF.PI / 2) * (t > 0.85f ? (1 - t) / 0.15f : 1), 0, 20 + MathF.Sin(t * 24) * 12));
        return m;
    }
}
