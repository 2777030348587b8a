/*
 * Builds the body animations of townsfolk, heroes and two-legged monsters from computed poses,
 * plus the resting and speaking clips of the face. A pose function or a list of key poses goes
 * through Round, Act or Says, which solve the Stance for a grip and add the result to a Motions
 * set under a clip name. Hero, Folk, Brute and Guise each fill one set, and Heroes writes the four
 * hero sets and their templates to a bundle. Time is a fraction of the clip, from 0 to 1. Poses
 * are shared between clips, so the code relies on Stance calls leaving their receiver unchanged.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>People's general animations. The fighting animations of each class are in HumanFights.cs.</summary>
static partial class Humans
{
    /// <summary>A way of walking or running. Speed is in metres a second, Cycle the seconds of two steps, and Ground the part of the cycle
    /// that a foot is on the ground.</summary>
    sealed record Gait(
        float Speed,
        float Cycle,
        float Ground,
        float Ahead,
        float Lift,
        float Heel,
        float Lean,
        float Low,
        float Bob,
        float Swing,
        float Bent
    )
    {
        /// <summary>
        /// The cycle follows from the speed so that two steps cover 1.25 m: at 1.45 m/s it lasts
        /// about 0.86 s. Below about 0.74 m/s the cap of 1.7 s takes over and the steps get shorter
        /// instead. Ground is above 0.5, so for a moment both feet are down.
        /// </summary>
        public static Gait Walk(float speed = 1.45f) =>
            new(speed, MathF.Min(1.7f, 1.25f / speed), 0.58f, 0.3f, 0.1f, 34, 3, 0.055f, -0.014f, 24, 0.94f);

        /// <summary>
        /// Faster runs have a shorter cycle, less time on the ground and more lean: 5 m/s gives
        /// 0.58 s, 0.26 and 13 degrees, 7 m/s gives 0.548 s, 0.22 and 15.8. Ground stays below 0.5,
        /// so there are moments with both feet in the air. It must also stay above 0, because
        /// Stride divides by it, which limits the speed to less than 18.
        /// </summary>
        public static Gait Run(float speed = 5) =>
            new(speed, 0.66f - speed * 0.016f, 0.36f - speed * 0.02f, 0.27f, 0.3f, 62, 6 + speed * 1.4f, 0.085f, 0.035f, 52, 0.74f);
    }

    /// <summary>The pose at a phase of the stride: the left foot lands at 0, the right one at 0.5. On the ground a foot moves back exactly
    /// as fast as the body moves forward, so that it doesn't slide.</summary>
    static Stance Stride(Gait gait, float t, Func<Stance, float, Stance>? arms = null)
    {
        // Two clocks in radians: wave is 0 when the left foot lands and drives the arms and the
        // twist, while middle is 0 halfway through the left foot's time on the ground and drives
        // the hips' sway and height.
        var (wave, middle) = (t * MathF.Tau, (t - gait.Ground / 2) * MathF.Tau);
        // The height uses twice the angle, so it repeats for each step. The sign of Bob decides
        // its shape: a walk's -0.014 puts the hips highest over the standing foot, at -0.041, and
        // a run's 0.035 puts them lowest there, at -0.12, and highest a quarter of a cycle later,
        // at -0.05. Turn and Bend get the twist with opposite signs, so the chest turns against
        // the hips.
        var body = Stance
            .Plain.Hip(-MathF.Cos(middle) * 0.018f, -gait.Low - MathF.Cos(middle * 2) * gait.Bob, gait.Lean * 0.001f)
            .Turn(gait.Lean * 0.45f, MathF.Cos(wave) * (gait.Swing * 0.2f), -MathF.Cos(middle) * 3.5f)
            .Bend(gait.Lean * 0.6f, -MathF.Cos(wave) * (gait.Swing * 0.42f), MathF.Cos(middle) * 3)
            .Look(2);
        foreach (var side in Sides)
        {
            // The right foot does the same as the left, half a cycle later.
            var phase = side == 'L' ? t : t + 0.5f;
            // Wraps the phase into 0 to 1: at t = 0.7 the right foot's 1.2 becomes 0.2, which is
            // on the ground again.
            phase -= MathF.Floor(phase);
            // The way the body covers while one foot stands, and so the length of the foot's path
            // backwards. For the default walk it is 1.25 * 0.58 = 0.725 m, from 0.3 ahead to 0.425
            // behind.
            var far = gait.Speed * gait.Cycle * gait.Ground;
            // A foot stands for the first part of its phase and swings forward for the rest. Both
            // branches must agree in place and angle where they meet, or the foot jumps.
            if (phase < gait.Ground)
            {
                // Goes from 0 at landing to 1 at lifting, whatever the gait's Ground.
                var share = phase / gait.Ground;
                // The foot lands on its heel, at -16.8 degrees in a walk or -6 in a run, and is
                // flat after a fifth of its time on the ground. From 0.45 on the heel rises and
                // reaches the gait's Heel just as the foot lifts. The Max keeps a negative number
                // away from Pow, which would give NaN with the exponent 1.5.
                var heel =
                    share < 0.2f
                        ? -12 * (1 - share * 5) * (gait.Ground > 0.5f ? 1.4f : 0.5f)
                        : MathF.Pow(MathF.Max(0, share - 0.45f) / 0.55f, 1.5f) * gait.Heel;
                // The position is linear in share, because an even speed is what keeps the foot
                // from sliding. Any easing here would show as a slip on the ground.
                body = body.Foot(side, 0.085f, gait.Ahead - far * share).Sole(side, heel, 5);
            }
            else
            {
                // The foot leaves the ground and returns to it at the ground's speed.
                var share = (phase - gait.Ground) / (1 - gait.Ground);
                // The slope is the foot's speed at both ends of the swing, measured per unit of
                // share, hence the factor for the time in the air. It is negative because the
                // ground moves back under the body, and 0.8 makes it four fifths of the ground's
                // speed.
                var (s2, s3, speed) = (share * share, share * share * share, -gait.Speed * gait.Cycle * (1 - gait.Ground) * 0.8f);
                // A cubic Hermite curve. At share 0 only the first term is left and gives Ahead -
                // far, where the standing foot ended; at share 1 only the third is left and gives
                // Ahead, where it lands. The two speed terms are 0 at both ends and only shape the
                // path, so the foot drifts back a little before it swings forward and again before
                // it lands.
                var z =
                    (gait.Ahead - far) * (2 * s3 - 3 * s2 + 1)
                    + speed * (s3 - 2 * s2 + share)
                    + gait.Ahead * (3 * s2 - 2 * s3)
                    + speed * (s3 - s2);
                // Zero at both ends, so the foot meets the ground without a step. The power moves
                // the highest point forward, to a share of about 0.42 instead of 0.5.
                var high = MathF.Sin(MathF.PI * MathF.Pow(share, 0.8f));
                // The sole turns smoothly from the angle at lifting, Heel, to the one at landing,
                // -17 or -6, which continue the angles of the other branch. The sine adds up to
                // 35% of Heel in mid-air and nothing at the ends.
                body = body.Foot(side, 0.085f, z, high * gait.Lift)
                    .Sole(
                        side,
                        Maths.Lerp(gait.Heel, gait.Ground > 0.5f ? -17 : -6, share * share * (3 - 2 * share))
                            + MathF.Sin(MathF.PI * share) * gait.Heel * 0.35f,
                        4
                    );
            }
        }
        // Without an arms function each arm goes back while the leg of its side is in front: at t
        // = 0 the left one gets 1 and, in a walk, an angle of -104, the right one -1 and -56. A
        // given function receives the body without arms for the stride and must place both hands
        // itself.
        return arms is null ? Swing(Swing(body, 'L', MathF.Cos(wave), gait), 'R', -MathF.Cos(wave), gait) : arms(body, wave);
    }

    /// <summary>Swings an arm against the leg of its side; it bends more in front.</summary>
    static Stance Swing(Stance body, char side, float back, Gait gait) =>
        body.Hand(
                side,
                6 + back * 6,
                -86 - back * gait.Swing + gait.Swing * 0.25f,
                gait.Bent - MathF.Max(0, -back) * (1 - gait.Bent) * 0.35f
            )
            .Elbow(side, 16)
            .Wrist(side, 0);

    /// <summary>Adds a clip that plays once through these key poses.</summary>
    static Motions Act(this Motions moves, string name, float length, Grip grip, params (float At, Stance Stance)[] keys) =>
        moves.Add(name, length, false, t => Stance.Between(keys, t, length).Solve(grip));

    /// <summary>Adds a clip that loops: its end must match its begin.</summary>
    static Motions Round(this Motions moves, string name, float length, Grip grip, Func<float, Stance> at) =>
        moves.Add(name, length, true, t => at(t).Solve(grip));

    /// <summary>
    /// A sine between -1 and 1 over the clip. In a looping clip times must be a whole number, or
    /// the end doesn't meet the begin. The delay late is counted in waves and not in clips: Wave(t,
    /// 2, 0.12f) lags by 0.06 of the clip. Small delays make the head and hands follow the chest
    /// instead of moving with it.
    /// </summary>
    static float Wave(float t, float times = 1, float late = 0) => MathF.Sin((t * times - late) * MathF.Tau);

    // ---- Without a weapon

    /// <summary>Standing: the weight on one leg, with the breath moving from the chest to the hands.</summary>
    static Stance Standing(float t) =>
        Stance
            .Plain.Hip(0.028f, -0.022f - Wave(t, 2) * 0.003f)
            .Turn(0, -3, 2.5f)
            .Bend(1 + Wave(t, 2) * 1.4f, 4 + Wave(t) * 1.5f, -4)
            .Look(1 - Wave(t, 2, 0.1f), Wave(t, 1, 0.2f) * 4, -1)
            .Foot('L', 0.15f, 0.05f)
            .Foot('R', 0.09f, -0.03f)
            .Sole('L', 0, 16, 4)
            .Sole('R', 0, 9)
            .Hand('L', 16, -80 + Wave(t, 2, 0.12f) * 1.2f, 0.955f)
            .Hand('R', 18, -84 + Wave(t, 2, 0.15f) * 1.2f, 0.965f)
            .Elbow('L', 22)
            .Elbow('R', 20);

    /// <summary>
    /// The low point before a leap and after it, the middle of getting up in Spawn, and the begin
    /// and end of the rolls. Heroes replace its arms through ArmsOf so that the weapon stays where
    /// the ready pose holds it.
    /// </summary>
    static readonly Stance Crouch = Stance
        .Plain.Wrist('L', 50)
        .Wrist('R', 50)
        .Sink(0.27f)
        .Shift(0, -0.04f)
        .Turn(22)
        .Bend(18)
        .Look(6)
        .Foot('L', 0.13f, 0.06f)
        .Foot('R', 0.13f, -0.03f)
        .Sole('L', 0, 12, 8)
        .Sole('R', 8, 12, 8)
        .Hand('L', 12, -118, 0.85f)
        .Hand('R', 12, -118, 0.85f);
    /// <summary>
    /// The base for the three airborne keys of Leap, which give their own hip heights and feet. The
    /// arms come from here, so a change to them shows in the jumps of heroes and of their monster
    /// shapes alike.
    /// </summary>
    static readonly Stance InAir = Stance
        .Plain.Wrist('L', 56)
        .Wrist('R', 56)
        .Hip(0, 0.42f)
        .Turn(6)
        .Bend(6)
        .Look(8)
        .Foot('L', 0.1f, 0.2f, 0.7f)
        .Foot('R', 0.1f, -0.22f, 0.5f)
        .Sole('L', 22)
        .Sole('R', 48)
        .Hand('L', 40, -30, 0.82f)
        .Hand('R', 46, -18, 0.85f);
    /// <summary>
    /// On the right knee, the left foot flat in front. Getting up after a knockdown passes through
    /// it, and Gathering and the begging gesture are built on it, so a change of its height moves
    /// those too.
    /// </summary>
    static readonly Stance Kneeling = Stance
        .Plain.Wrist('L', 60)
        .Hip(0, -0.47f, -0.06f)
        .Turn(12)
        .Bend(22, 10)
        .Look(24)
        .Foot('L', 0.14f, 0.24f)
        .Foot('R', 0.11f, -0.42f, 0.02f)
        .Sole('L', 0, 8, 4)
        .Sole('R', 62)
        .Hand('L', 20, -50, 0.8f)
        .Hand('R', 0, -46, 0.9f);

    /// <summary>Lying on the back, one knee up.</summary>
    static readonly Stance Fallen = Stance
        .Plain.Tumble(-89)
        .Carry(-0.83f, -0.25f)
        .Bend(-3, 6)
        .Look(0, 22)
        .Limp()
        .Foot('L', 0.2f, 0.08f, 0.3f)
        .Foot('R', 0.2f, -0.02f, 0.02f)
        .Sole('L', 14, 20, 14)
        .Sole('R', 40, 34)
        .Hand('L', 75, -42, 0.9f)
        .Hand('R', 88, -55, 0.94f)
        .Elbow('L', 70)
        .Elbow('R', 80)
        .Aim('L', 95, -24)
        .Aim('R', 95, -10);
    /// <summary>
    /// Both knees on the ground, the stage of Death00 between the blow and lying down.
    /// </summary>
    static readonly Stance OnKnees = Stance
        .Plain.Hip(0.02f, -0.5f, 0.02f)
        .Turn(10)
        .Bend(24, -8, 6)
        .Look(30, -10, 8)
        .Limp(0.6f)
        .Foot('L', 0.13f, -0.4f, 0.02f)
        .Foot('R', 0.13f, -0.44f, 0.02f)
        .Sole('L', 66)
        .Sole('R', 66)
        .Hand('L', 20, -86, 0.93f)
        .Hand('R', 14, -80, 0.93f);
    /// <summary>
    /// Seated on a mount, with the feet wide apart and raised and both hands in front. The Vehicle
    /// clips of Hero start from this pose and not from the class's own stand.
    /// </summary>
    static readonly Stance Riding = Stance
        .Plain.Wrist('L', 60, 20)
        .Wrist('R', 60, 20)
        .Turn(-2)
        .Bend(6)
        .Look(2)
        .Foot('L', 0.36f, 0.1f, 0.38f)
        .Foot('R', 0.36f, 0.1f, 0.38f)
        .Sole('L', -8, 14, 26)
        .Sole('R', -8, 14, 26)
        .Hand('L', -14, -48, 0.72f)
        .Hand('R', -14, -48, 0.72f)
        .Elbow('L', 24)
        .Elbow('R', 24);

    /// <summary>Talking, with gestures of the free hand.</summary>
    static Motions Talks(this Motions moves, Grip grip, Stance stand, char free)
    {
        // The three gestures are made from stand, so the feet and the other hand stay as they were
        // and only the free side, the trunk and the head move. That makes them fit people who hold
        // something in the other hand.
        var (open, point, both) = (
            stand.Lean(2, -6).Hand(free, 30, -42, 0.66f).Elbow(free, 10).Wrist(free, -20, 20).Look(3, -5, 4),
            stand.Lean(5, -12).Hand(free, 4, -18, 0.78f).Elbow(free, 16).Wrist(free, 15).Look(6, 3, -3),
            stand.Lean(-3, 5).Hand(free, 58, -46, 0.7f).Elbow(free, 6).Wrist(free, -35, 30).Look(-3, 8, 6)
        );
        // The clip loops, so the first and last keys are the same pose. Between the gestures come
        // slight variants of the same pose, such as open with another lean and look at 0.19, so
        // that the body doesn't freeze while a gesture is held.
        return moves.Says(
            grip,
            (0, stand),
            (0.11f, open),
            (0.19f, open.Lean(2).Look(7, -4)),
            (0.3f, point),
            (0.36f, point.Lean(-2).Hand(free, 8, -26, 0.7f)),
            (0.44f, point.Look(8, 2)),
            (0.6f, both),
            (0.7f, both.Look(2, 6, 5).Lean(1)),
            (0.88f, stand.Look(6)),
            (1, stand)
        );
    }

    /// <summary>Talking with the blades on the belt, one hand on a hilt and the other on the hip.</summary>
    static Motions TalksArmed(this Motions moves, Grip grip)
    {
        // Starts from the general Standing and not from the fighter's own stand, then places both
        // hands: the left with its elbow at 46 and the right with its elbow at 62, which bends
        // them towards the belt and the hip.
        var stand = Standing(0)
            .Hand('L', 4, -74, 0.72f)
            .Elbow('L', 46)
            .Wrist('L', 24)
            .Hand('R', 2, -88, 0.7f)
            .Elbow('R', 62)
            .Wrist('R', 10, -30);
        // Only the right hand leaves its place for these gestures; the left one stays as stand has
        // it.
        var (tells, asks) = (
            stand.Lean(3, -8).Hand('R', -6, -34, 0.6f).Elbow('R', 24).Wrist('R', -10, 10).Look(4, -4, 3),
            stand.Lean(-2, 6).Hand('R', 22, -40, 0.66f).Elbow('R', 16).Wrist('R', -24, 20).Look(-2, 5, 5)
        );
        // The with expression makes a changed copy, so only this clip is solved with sheathed
        // blades and the caller's grip stays as it is for the clips added later.
        return moves.Says(
            grip with
            {
                Sheathed = true,
            },
            (0, stand),
            (0.14f, stand.Look(6, -3, 3)),
            (0.28f, tells),
            (0.36f, tells.Lean(2).Look(8, -2)),
            (0.48f, asks),
            (0.58f, asks.Look(3, 8, 6)),
            (0.76f, stand.Look(4)),
            (0.88f, stand.Lean(0, 3).Look(0, 6, -3)),
            (1, stand)
        );
    }

    /// <summary>
    /// Adds the looping Talk01 and then Talk, the same clip played once. Since Talk01 loops, the
    /// keys must start and end with the same pose. The length is given both to Add and to Between,
    /// so the two values of 4.4 must be changed together.
    /// </summary>
    static Motions Says(this Motions moves, Grip grip, params (float, Stance)[] keys) =>
        moves.Add("Talk01", 4.4f, true, t => Stance.Between(keys, t, 4.4f).Solve(grip)).Same("Talk", "Talk01", once: true);

    /// <summary>Two clips for the face: resting (it blinks and looks about) and speaking.</summary>
    static Motions Expressions(this Motions moves)
    {
        // A single smooth hill: 0 up to from and after to, and 1 in the middle, for example at
        // 2.55 for 2.3 and 2.8. The test at the start also avoids a division by zero if both
        // limits are equal.
        static float Bump(float at, float from, float to) => at <= from || at >= to ? 0 : MathF.Sin((at - from) / (to - from) * MathF.PI);
        // Makes the face at a moment of its 8 seconds. Blinks and glances depend on the time
        // alone, so they are the same in both clips, while the caller decides on the mouth, the
        // smile and the brows.
        static Pose At(float seconds, float open, float smile, float brows)
        {
            // Eyelids close faster than they open, and sometimes blink twice. The eyes move back behind a closing lid, because the lid is
            // flatter than they are.
            var closed = 0f;
            // The starts of the blinks in seconds; 3.8 and 4.12 are the double one. A lid closes
            // within 0.07 s, stays shut until 0.1 s and is open again at 0.22 s, for which the
            // second Ramp has its limits in reverse order. The last blink ends at 6.92 s, before
            // the clip starts again, so the eyes are open at the seam.
            foreach (var blink in (ReadOnlySpan<float>)[0.9f, 3.8f, 4.12f, 6.7f])
                closed = MathF.Max(closed, Ramp(blink, blink + 0.07f, seconds) * Ramp(blink + 0.22f, blink + 0.1f, seconds));
            // The eyes glance to one side from 1.9 to 3.26 s and to the other from 5.1 to 6.26 s,
            // with jumps of 0.06 s, and are back in the middle at the ends of the loop. A blink
            // also pulls the brows down a little.
            var pose = new Pose();
            var aside =
                (Ramp(1.9f, 1.96f, seconds) - Ramp(3.2f, 3.26f, seconds)) * 0.0013f
                - (Ramp(5.1f, 5.16f, seconds) - Ramp(6.2f, 6.26f, seconds)) * 0.0012f;
            (pose.Shifts[Lids], pose.Shifts[Eyes], pose.Shifts[Jaw]) = (
                new(0, -Wink * closed, 0.004f * closed),
                new(aside, 0, -0.006f * closed),
                new(0, -0.0085f * open, -0.001f * open)
            );
            (pose.Shifts[Smile], pose.Shifts[Brows]) = (new(0, 0.0024f * smile, 0), new(0, 0.003f * brows - 0.0012f * closed, 0));
            return pose;
        }
        // How far the mouth is open: syllables, with a pause between the halves of a sentence.
        static float Voice(float t) =>
            MathF.Max(0, MathF.Sin(t * 21.5f) * 0.55f + MathF.Sin(t * 13.2f + 1) * 0.5f + 0.12f)
            * (1 - Bump(t, 2.3f, 2.8f))
            * (1 - Bump(t, 5.2f, 5.6f));
        // Both clips take 8 seconds, and t * 8 turns the fraction into the seconds that At and
        // Voice expect. In Calm the brows rise most at about 2.2 s, during the first glance, and
        // the smile comes at 5 s. In Speak the mouth shuts at 2.55 and 5.4 s, where a Bump of 1
        // makes its factor 0. The waves of smile and brows have whole numbers of turns, so they
        // close with the loop.
        return moves
            .Look("Calm", 8, t => At(t * 8, 0, Bump(t, 0.5f, 0.75f) * 0.6f, Bump(t, 0.2f, 0.34f) * 0.5f))
            .Look(
                "Speak",
                8,
                t =>
                    At(
                        t * 8,
                        Voice(t * 8),
                        0.3f + 0.5f * MathF.Sin(t * MathF.Tau * 2),
                        MathF.Max(0, MathF.Sin(t * MathF.Tau * 3)) * 1.2f - 0.2f
                    )
            );
    }

    /// <summary>Key poses of an idle person, who looks about, shifts the weight and stretches.</summary>
    static (float, Stance)[] Boredom(Stance stand)
    {
        // The weight on the other leg: the hips move over and tilt the other way, and the upper
        // body bends against them.
        var other = stand.Shift(-0.06f, 0).Turn(0, 4, -2.5f).Bend(2, -2, 4);
        // Looks to one side, changes legs, looks to the other side and leans back to stretch. It
        // begins and ends with stand, the first pose of the Idle loop, so it can be played between
        // two rounds of it.
        return
        [
            (0, stand),
            (0.14f, stand.Look(2, 38).Lean(0, 10)),
            (0.26f, stand.Look(-2, 44, -3).Lean(0, 12)),
            (0.44f, other.Look(0, -30).Lean(0, -8)),
            (0.56f, other.Look(4, -36, 3).Lean(2, -10)),
            (0.7f, other.Lean(-9).Look(-10, -4)),
            (0.8f, other.Lean(-7).Look(-8)),
            (1, stand),
        ];
    }

    // ---- Enemies on two legs, and the shapes that heroes turn into

    static Stance Menace(float t) =>
        Stance
            .Plain.Hip(0, -0.1f - Wave(t) * 0.008f)
            .Turn(6, 14)
            .Bend(14 + Wave(t) * 2, -6)
            .Look(4)
            .Foot('L', 0.16f, 0.2f)
            .Foot('R', 0.19f, -0.2f)
            .Sole('L', 0, 8, 6)
            .Sole('R', 6, 30, 8)
            .Hand('L', 20, -42 + Wave(t, 1, 0.1f) * 2, 0.7f)
            .Hand('R', 26, -50 + Wave(t, 1, 0.14f) * 2, 0.72f)
            .Elbow('L', 30)
            .Elbow('R', 34)
            .Aim('R', -10, 30, 0.8f);

    /// <summary>Animations of monsters on two legs; heavy ones move more slowly. The strides fit the speeds in the monsters' table rows,
    /// divided by their size.</summary>
    public static Motions Brute(float weight)
    {
        // The limits belong to the heavier group: a weight of exactly 1.1 gets 0.72 and 2, and one
        // of exactly 1.4 gets 0.88 and 2.9. The numbers needn't fall with the weight, since they
        // are speeds for a body of size 1. If a speed changes in the table, it must change here
        // too, or the feet slide.
        var (walk, run) = weight switch
        {
            < 1.1f => (1.5f, 4.4f),
            < 1.4f => (0.72f, 2),
            _ => (0.88f, 2.9f),
        };
        // Only the middle group, with a speed of 2, runs with a walking gait. Its cycle becomes
        // 0.9 s instead of 0.625 s, so a foot moves 2 * 0.9 * 0.5 = 0.9 m on the ground. With
        // Ground at 0.5 one foot lands just as the other lifts, and Stride, which tests for more
        // than 0.5, lets it land as flat as in a run.
        return Beastly(
            weight,
            Gait.Walk(walk),
            run < 2.5f ? Gait.Walk(run) with { Cycle = 0.9f, Ground = 0.5f, Swing = 34 } : Gait.Run(run)
        );
    }

    /// <summary>Animations of a hero transformed into a monster on two legs: those of the monster, and the further ones that a hero
    /// needs.</summary>
    public static Motions Guise(float weight)
    {
        // The same pose that Beastly uses as its ready pose, so the jump added here joins the
        // other clips.
        var ready = Menace(0);
        // The running speeds are those of heroes in each shape, not of the monsters in Brute, and
        // their limits of 1.1 and 1.35 differ from the 1.2 at which Beastly chooses the attack. A
        // weight of 1.15 therefore runs at 5.45 and still has the light attack and the throws.
        // Heavier shapes also jump more slowly: 0.9 s times the weight.
        return Beastly(
                weight,
                Gait.Walk(),
                Gait.Run(
                    weight > 1.35f ? 5
                    : weight > 1.1f ? 5.45f
                    : 6.5f
                )
            )
            .Leap("Jump", 0.9f * weight, default, ready)
            .Same("BattleJump", "Jump")
            .Round("Gather", 1.5f, default, Gathering)
            .Round("CC_Stun", 1.6f, default, Dazed)
            .Same("CC_Paralysis", "CC_Stun");
    }

    static Motions Beastly(float weight, Gait walk, Gait run)
    {
        // Menace at 0 is also the first frame of Idle, so clips that start and end with it join
        // the loop without a jerk.
        var ready = Menace(0);
        Motions moves = new(Bones, Hips);
        // The breathing slows with the weight: 2.2 s at 1, 3.3 s at 1.5. Walk and Run must last
        // exactly one cycle of their gait, as Stride derives the feet's speed from it. The extra
        // lean in Run only tilts the body and leaves the steps as they are.
        moves
            .Round("Idle", 2.2f * weight, default, Menace)
            .Round("Walk", walk.Cycle, default, t => Stride(walk, t))
            .Round("Run", run.Cycle, default, t => Stride(run with { Lean = run.Lean + 5 }, t));
        // Heavy monsters get a single slow blow with both hands. The lighter ones strike with the
        // right hand and also get the two throwing skills, which heavy ones don't have.
        if (weight > 1.2f)
        {
            // The arms go from above the head, at 96 degrees, to -36 in front, while the trunk
            // bends from -24 to 38. Most of the weight of the blow comes from that bend and from
            // the hips sinking.
            var (up, down) = (
                ready.Shift(0, -0.08f).Turn(-10).Bend(-24).Look(-6).Hand('L', 12, 96, 0.9f).Hand('R', 12, 96, 0.9f).Wrist('R', 0),
                ready
                    .Sink(0.16f)
                    .Shift(0, 0.1f)
                    .Turn(26, 0)
                    .Bend(38)
                    .Look(14)
                    .Hand('L', -6, -36, 0.97f)
                    .Hand('R', -6, -36, 0.97f)
                    .Foot('L', 0.2f, 0.3f)
            );
            // Raises the arms, holds them until 0.38 and strikes within 0.08 s. The blow lands at
            // 0.46 s, the same moment as in the light attack below.
            moves.Act(
                "Attack00",
                1,
                default,
                (0, ready),
                (0.3f, up),
                (0.38f, up.Lean(-4)),
                (0.46f, down),
                (0.66f, down.Sink(0.02f)),
                (1, ready)
            );
        }
        else
        {
            // The trunk turns with the arm: 40 back when drawn, -6 at the hit and -26 after it. In
            // the last two the left foot steps forward to 0.36, so the body follows the blow.
            var (drawn, hit, past) = (
                ready.Turn(0, 40).Bend(4, 30).Look(2).Hand('R', 80, 40, 0.82f).Aim('R', 120, 50).Elbow('R', 40),
                ready.Shift(0, 0.12f).Turn(8, -6).Bend(16, -12).Hand('R', 0, -2, 0.96f).Aim('R', -8, 2).Foot('L', 0.15f, 0.36f),
                ready.Shift(0, 0.14f).Turn(10, -26).Bend(20, -30).Hand('R', -52, -48, 0.82f).Aim('R', -100, -20).Foot('L', 0.15f, 0.36f)
            );
            // The hit at 0.46 is passed through quickly, and the follow-through is held from 0.56
            // to 0.7 before the way back. Two keys with the same pose are how a clip holds still.
            moves.Act(
                "Attack00",
                1,
                default,
                (0, ready),
                (0.26f, drawn),
                (0.34f, drawn.Lean(-3, 6)),
                (0.46f, hit),
                (0.56f, past),
                (0.7f, past),
                (1, ready)
            );
            // The monster weighs something in its hand and throws it high.
            var (weighs, back, throws) = (
                ready.Turn(0, 16).Hand('R', -20, 20, 0.7f).Look(14, 10),
                ready.Shift(0, -0.06f).Turn(-10, 44).Bend(-8, 30).Hand('R', 110, 70, 0.85f).Look(-16),
                ready.Shift(0, 0.14f).Turn(12, -20).Bend(18, -26).Hand('R', 30, -12, 0.97f).Look(-8).Foot('L', 0.15f, 0.36f)
            );
            // Skill01 is one throw, reached at 0.6 * 1.9 = 1.14 s. Skill02 is three throws, at
            // 0.3, 0.5 and 0.7 of 3.1 s, which is 0.93, 1.55 and 2.17 s; between them the arm only
            // goes back and nothing is weighed again.
            moves
                .Act(
                    "Skill01",
                    1.9f,
                    default,
                    (0, ready),
                    (0.16f, weighs),
                    (0.3f, weighs),
                    (0.48f, back),
                    (0.6f, throws),
                    (0.76f, throws),
                    (1, ready)
                )
                .Act(
                    "Skill02",
                    3.1f,
                    default,
                    (0, ready),
                    (0.1f, weighs),
                    (0.2f, back),
                    (0.3f, throws),
                    (0.4f, back),
                    (0.5f, throws),
                    (0.6f, back),
                    (0.7f, throws),
                    (0.82f, throws),
                    (1, ready)
                );
        }
        // These clips are common to both weights. Spawn gets up from lying through a crouch, and
        // Idle_Battle is made from Idle, which has been added above.
        return moves
            .Hurts(default, ready)
            .Act("Spawn", 0.8f, default, (0, Fallen), (0.5f, Crouch), (1, ready))
            .Same("Idle_Battle", "Idle", 1.3f);
    }

    /// <summary>Reactions to hits: from the left, from the right, knocked down and getting up, and dying.</summary>
    static Motions Hurts(this Motions moves, Grip grip, Stance ready)
    {
        // The sign of s mirrors the sway, the turn and the tilt of the head: 1 for Damage00 and
        // Death00, -1 for Damage01. The step back and the thrown-up arms are the same for both
        // sides.
        Stance Struck(float s) =>
            ready
                .Shift(s * 0.05f, -0.17f)
                .Turn(-14, s * 20)
                .Bend(-24, s * 34, s * 12)
                .Look(-22, s * 34, s * 16)
                .Foot('R', 0.2f, -0.4f)
                .Hand('L', 70, -20, 0.88f)
                .Hand('R', 72, -16, 0.88f);
        // Flying starts from ready and sitting from Fallen, so each resembles the pose next to it
        // in the clip. Tumble tips the whole body: -52 in flight, -89 lying and -40 while sitting
        // up.
        var (flying, sitting) = (
            ready
                .Hip(0, -0.06f)
                .Tumble(-52)
                .Carry(-0.05f, -0.3f)
                .Turn(10)
                .Bend(26)
                .Look(30)
                .Limp(0.5f)
                .Foot('L', 0.14f, 0.34f, 0.3f)
                .Foot('R', 0.16f, 0.22f, 0.16f)
                .Hand('L', 70, 10, 0.9f)
                .Hand('R', 74, 0, 0.9f),
            Fallen
                .Tumble(-40)
                .Carry(-0.76f, -0.22f)
                .Turn(12)
                .Bend(34, -10)
                .Look(10)
                .Limp(0.3f)
                .Foot('L', 0.16f, 0.5f, 0.42f)
                .Foot('R', 0.14f, 0.62f, 0.26f)
                .Hand('L', 60, -96, 0.95f)
                .Hand('R', 10, -40, 0.7f)
        );
        // A blow is at its full effect after 0.16 * 0.42 = 0.07 s and fades slowly. In Damage_Down
        // the body lies at 0.36 s, and the change of Carry from -0.83 to -0.79 and back is a small
        // bounce; then it sits up, kneels and stands. Death00 bounces too, but stays in Fallen to
        // its end, so its last pose is the dead body.
        return moves
            .Act("Damage00", 0.42f, grip, (0, ready), (0.16f, Struck(1)), (0.4f, Struck(1).Lean(8)), (1, ready))
            .Act("Damage01", 0.42f, grip, (0, ready), (0.16f, Struck(-1)), (0.4f, Struck(-1).Lean(8)), (1, ready))
            .Act(
                "Damage_Down",
                1.5f,
                grip,
                (0, ready),
                (0.1f, flying),
                (0.24f, Fallen),
                (0.3f, Fallen.Carry(-0.79f, -0.25f)),
                (0.36f, Fallen),
                (0.52f, Fallen),
                (0.68f, sitting),
                (0.84f, Kneeling),
                (1, ready)
            )
            .Act(
                "Death00",
                1.6f,
                grip,
                (0, ready),
                (0.1f, Struck(1)),
                (0.34f, OnKnees),
                (0.46f, OnKnees.Lean(4, 0, 4)),
                (0.7f, Fallen),
                (0.76f, Fallen.Carry(-0.81f, -0.25f)),
                (0.82f, Fallen),
                (1, Fallen)
            );
    }

    /// <summary>
    /// A whole jump, whose rise is part of the clip: the hips get 0.3, 0.52 and 0.24 between two
    /// crouches. The times are fractions, so a jump of 0.8 s crouches at 0.11 s and lands at 0.64
    /// s. It begins and ends with the pose given by the caller.
    /// </summary>
    static Motions Leap(this Motions moves, string name, float length, Grip grip, Stance from) =>
        moves.Act(
            name,
            length,
            grip,
            (0, from),
            (0.14f, Crouch),
            (0.3f, InAir.Hip(0, 0.3f).Foot('L', 0.1f, 0.1f, 0.4f).Foot('R', 0.1f, -0.3f, 0.22f)),
            (0.48f, InAir.Hip(0, 0.52f).Foot('L', 0.1f, 0.22f, 0.82f)),
            (0.68f, InAir.Hip(0, 0.24f).Foot('L', 0.12f, 0.2f, 0.3f).Foot('R', 0.12f, 0, 0.26f).Sole('L', -6).Sole('R', 10)),
            (0.8f, Crouch),
            (1, from)
        );

    /// <summary>
    /// Kneels and works with the hands on something in front. The right hand sweeps sideways while
    /// its reach changes twice as fast, and the left one moves less and the other way. The waves
    /// run once or twice in the clip, so it loops.
    /// </summary>
    static Stance Gathering(float t) =>
        Kneeling
            .Lean(6 + Wave(t) * 4, Wave(t) * 5)
            .Hand('R', -8 + Wave(t, 1, 0.1f) * 12, -56, 0.9f + Wave(t, 2) * 0.06f)
            .Hand('L', 4 - Wave(t, 1, 0.2f) * 8, -52, 0.86f)
            .Wrist('R', 20 + Wave(t, 2) * 16)
            .Look(34, Wave(t) * 8)
            .Limp(0.5f);

    /// <summary>
    /// Staggers on the spot. The hips' second wave is a quarter late, so they move around an
    /// ellipse of 0.05 by 0.03 instead of back and forth. The chest follows 0.1 to 0.15 of a wave
    /// later and the head 0.2 to 0.3, which makes it loll.
    /// </summary>
    static Stance Dazed(float t) =>
        Stance
            .Plain.Hip(Wave(t) * 0.05f, -0.08f, Wave(t, 1, 0.25f) * 0.03f)
            .Turn(8, 0, -Wave(t) * 5)
            .Bend(20, Wave(t, 1, 0.1f) * 8, Wave(t, 1, 0.15f) * 6)
            .Look(26, Wave(t, 1, 0.2f) * 20, Wave(t, 1, 0.3f) * 14)
            .Limp(0.5f)
            .Foot('L', 0.17f, 0.06f)
            .Foot('R', 0.17f, -0.05f)
            .Sole('L', 0, 14)
            .Sole('R', 0, 14)
            .Hand('L', 20, -66 + Wave(t, 1, 0.3f) * 5, 0.9f)
            .Hand('R', -4, -20 + Wave(t) * 4, 0.5f)
            .Elbow('R', 40);

    // ---- Townsfolk and heroes

    /// <summary>How one of the townsfolk stands about and gestures.</summary>
    sealed record Manner(Func<float, Stance> Stand, Func<Stance, (float, Stance)[]>? Words = null);

    /// <summary>
    /// Stand gives the idle loop and, at 0, the pose that the other standing clips start from.
    /// Words makes the keys of the talking clip from that pose; without it, as for folk, the
    /// general Talks is used. As that clip loops, a new list must run from 0 to 1 in rising order
    /// and begin and end with stand.
    /// </summary>
    static readonly Dictionary<string, Manner> Manners = new()
    {
        // For people with a staff or a spear in the left hand.
        ["folk"] = new(Standing),
        // One hand on the hip, the other always moving.
        ["host"] = new(
            t =>
                Standing(t)
                    .Hand('L', 2, -86, 0.7f)
                    .Elbow('L', 64)
                    .Wrist('L', 10, -30)
                    .Hand('R', -12, -56, 0.62f)
                    .Elbow('R', 18)
                    .Wrist('R', -6, 10),
            stand =>
            {
                // The left hand leaves the hip only for wide, where both arms open. In the other
                // two it stays there, because they are made from stand.
                var (heart, wide, price) = (
                    stand.Lean(4, -6).Hand('R', -34, -32, 0.5f).Elbow('R', 26).Look(4, -4, 7),
                    stand
                        .Lean(-4, 6)
                        .Hand('R', 50, -36, 0.74f)
                        .Hand('L', 50, -36, 0.74f)
                        .Elbow('L', 8)
                        .Elbow('R', 8)
                        .Wrist('L', -34, 26)
                        .Wrist('R', -34, 26)
                        .Look(-3, 4, -6),
                    stand.Lean(7, -8).Hand('R', 4, -6, 0.6f).Elbow('R', 20).Wrist('R', -20).Look(5, 2, 5)
                );
                // Between the two equal keys at 0.6 and 0.7 the hand drops from -6 to -18 degrees
                // and comes back, a short beat to stress the words.
                return
                [
                    (0, stand),
                    (0.12f, heart),
                    (0.2f, heart.Look(7, -2, 4)),
                    (0.36f, wide),
                    (0.46f, wide.Lean(2).Look(0, 8, -3)),
                    (0.6f, price),
                    (0.65f, price.Hand('R', 4, -18, 0.56f)),
                    (0.7f, price),
                    (0.86f, stand.Look(4, 0, 6)),
                    (1, stand),
                ];
            }
        ),
        // A fist on the hip, and few gestures.
        ["sturdy"] = new(
            t => Standing(t).Hand('R', 2, -88, 0.7f).Elbow('R', 62).Wrist('R', 10, -30).Lean(-2),
            stand =>
            {
                // Both gestures use the right hand, the one that rests on the hip in this manner,
                // so it returns there whenever the keys come back to stand.
                var (thumb, shrug) = (
                    stand.Lean(2, -10).Hand('R', 60, -8, 0.58f).Elbow('R', 26).Look(4, 14, 2),
                    stand.Lean(-4, 3).Hand('R', 34, -40, 0.6f).Elbow('R', 8).Wrist('R', -34, 26).Look(2, 2, 8)
                );
                // The head goes down to 9 and up to 1 early on, a nod without the hands. The last
                // two keys are equal, so the figure rests for a moment before the loop starts
                // again.
                return
                [
                    (0, stand),
                    (0.1f, stand.Look(9)),
                    (0.17f, stand.Look(1)),
                    (0.3f, thumb),
                    (0.4f, thumb.Look(4, 2)),
                    (0.56f, stand.Look(5, -4, -4)),
                    (0.7f, shrug),
                    (0.78f, shrug.Look(0, 6, 4)),
                    (0.92f, stand),
                    (1, stand),
                ];
            }
        ),
        // A child with restless feet.
        ["eager"] = new(
            t =>
                Standing(t)
                    .Hip(0.01f + Wave(t, 2) * 0.018f, -0.015f - MathF.Abs(Wave(t, 2, 0.1f)) * 0.012f)
                    .Hand('L', 8, -112, 0.86f)
                    .Hand('R', 8, -112, 0.86f)
                    .Elbow('L', 30)
                    .Elbow('R', 30)
                    .Look(-6, Wave(t, 1, 0.2f) * 8, 4),
            stand =>
            {
                // The hips rise or sink a little with each gesture: 0.02 and 0.03 down, and for
                // the raised arm 0.01 up, as on tiptoe.
                var (huge, up, secret) = (
                    stand
                        .Sink(0.02f)
                        .Lean(-6)
                        .Hand('L', 74, 24, 0.9f)
                        .Hand('R', 74, 24, 0.9f)
                        .Elbow('L', 10)
                        .Elbow('R', 10)
                        .Look(-10, 0, -4),
                    stand.Sink(-0.01f).Lean(-3, -10).Hand('R', 14, 44, 0.9f).Hand('L', 30, -60, 0.7f).Look(-12, 10, 5),
                    stand.Sink(0.03f).Lean(16, 6).Hand('R', -30, 14, 0.42f).Elbow('R', 40).Hand('L', 10, -60, 0.7f).Look(2, -4, -7)
                );
                // From 0.14 to 0.28 the body dips by 0.03 and returns with the arms still spread,
                // a bounce of about 0.6 s.
                return
                [
                    (0, stand),
                    (0.14f, huge),
                    (0.21f, huge.Sink(0.03f)),
                    (0.28f, huge),
                    (0.42f, up),
                    (0.52f, up.Look(-4, -6, 4)),
                    (0.68f, secret),
                    (0.8f, secret.Look(6, 2, -4)),
                    (1, stand),
                ];
            }
        ),
        // The whole weight on one hip.
        ["slack"] = new(
            t =>
                Standing(t)
                    .Hip(0.05f, -0.035f)
                    .Turn(-4, -4, 5)
                    .Bend(9 + Wave(t, 2), 4, -8)
                    .Hand('L', 4, -78, 0.72f)
                    .Elbow('L', 40)
                    .Wrist('L', 20)
                    .Look(2, Wave(t, 1, 0.2f) * 6, -7),
            stand =>
            {
                // For neck the right hand goes up and far in, with a reach of 0.4 and the elbow
                // out at 64, so it ends near the head.
                var (neck, vague) = (
                    stand.Lean(-4, 4).Hand('R', 40, 52, 0.4f).Elbow('R', 64).Look(8, -10, -10),
                    stand.Lean(2, -6).Hand('R', 36, -44, 0.62f).Elbow('R', 8).Wrist('R', -20, 24).Look(0, 8, -4)
                );
                // Even the head's tilt stays close to the -7 of the stand, from -4 to -10, so the
                // figure remains lopsided while it talks.
                return
                [
                    (0, stand),
                    (0.16f, vague),
                    (0.26f, vague.Look(4, 2, -8)),
                    (0.44f, neck),
                    (0.52f, neck.Look(6, 8, -8)),
                    (0.6f, neck),
                    (0.8f, stand.Look(6, 6, -6)),
                    (1, stand),
                ];
            }
        ),
    };

    /// <summary>
    /// Makes the complete set of one of the townsfolk. The manner shapes the standing, idling and
    /// talking; the walk and the face are the same for all manners.
    /// </summary>
    static Motions Folk(Manner manner)
    {
        // The pose at 0 is the first of the Idle loop, and IdleAction and the talking start and
        // end with it.
        var (moves, stand) = (new Motions(Bones, Hips), manner.Stand(0));
        // Walking with a staff, a spear or a hammer: the left arm holds it and doesn't swing.
        static Stance Carried(Stance body, float wave) =>
            Swing(body, 'R', MathF.Cos(wave), Gait.Walk()).Hand('L', 14, -84 + MathF.Sin(wave * 2) * 2, 0.96f);
        // The walk leaves the right arm swinging and lets the left hand rise and fall slightly
        // twice a cycle, once for each step. There is no running gait here: Run is made from Walk
        // with a factor of 1.5.
        moves
            .Round("Idle", 5, default, manner.Stand)
            .Act("IdleAction", 5, default, Boredom(stand))
            .Same("Idle01", "IdleAction")
            .Round("Walk", Gait.Walk().Cycle, default, t => Stride(Gait.Walk(), t, Carried))
            .Same("Run", "Walk", 1.5f);
        // The general gestures use the right hand, since the left one may hold a staff or a spear.
        return (manner.Words is { } words ? moves.Says(default, words(stand)) : moves.Talks(default, stand, 'R')).Expressions();
    }

    /// <summary>
    /// Makes the complete set of one class. The Fighters entry supplies what differs: the grip, the
    /// standing and ready poses, the arms while moving, the fighting clips and the flourish. The
    /// class must have such an entry, as it is looked up without a check.
    /// </summary>
    public static Motions Hero(int classId)
    {
        var (who, moves) = (Fighters[classId], new Motions(Bones, Hips));
        // The first poses of the two idle loops. Peaceful clips start and end with stand, fighting
        // ones with ready, so each joins its own loop.
        var (grip, stand, ready) = (who.Grip, who.Stand(0), who.Ready(0));
        moves
            .Round("Idle", 5, grip, who.Stand)
            .Round("Idle_Battle", 2, grip, who.Ready)
            .Act("IdleAction", 5, grip, Boredom(stand))
            .Same("Idle01", "IdleAction");
        // Class 1 talks with its blades on the belt, so it has its own gestures; the others keep
        // their grip and gesture with the right hand.
        if (classId == 1)
            moves.TalksArmed(grip);
        else
            moves.Talks(grip, stand, 'R');
        // Takes the clip's length from the gait itself, so the two can't drift apart. A clip of
        // another length would make the feet slide.
        void Going(string name, Gait gait, Func<Stance, float, Stance> arms) =>
            moves.Round(name, gait.Cycle, grip, t => Stride(gait, t, arms));
        // Carry places the arms when the hero travels in peace, and Charge when the hero is in
        // battle.
        Going("Walk", Gait.Walk(), who.Carry);
        Going("Run", Gait.Run(), who.Carry);
        // Only the posture differs from Run: a lean of 18 instead of 13, and hips at 0.11 instead
        // of 0.085. Speed, cycle and ground time stay, so both fit the same speed of 5 m/s.
        Going("BattleRun", Gait.Run() with { Lean = 18, Low = 0.11f }, who.Charge);
        // A rushing hero moves faster but clips don't play faster, so these strides are made for that speed.
        Going("FastRun", Gait.Run(7) with { Lean = 25 }, who.Charge);
        // The steps of FastRun with the peaceful arms and a little less lean.
        Going("NFastRun", Gait.Run(7) with { Lean = 20 }, who.Carry);
        // The peaceful jump takes its first and last arms from the plain pose instead of from
        // stand. In between, both jumps use the arms of Crouch and InAir.
        moves.Leap("Jump", 0.8f, grip, stand.ArmsOf(Stance.Plain)).Leap("BattleJump", 0.8f, grip, ready);
        // Adds the class's fighting clips to the same set, starting from the same ready pose.
        who.Fights(moves, grip, ready);
        // The body rolled into a ball for Evade: trunk and head bent by about 60 and the feet
        // pulled up to about half a metre. It starts from ready, so what isn't set here remains as
        // in battle.
        var tucked = ready
            .Hip(0, 0)
            .Turn(20)
            .Bend(62)
            .Look(60)
            .Limp()
            .Foot('L', 0.12f, 0.2f, 0.5f)
            .Foot('R', 0.12f, 0.16f, 0.46f)
            .Sole('L', 30)
            .Sole('R', 30)
            .Hand('L', -6, -42, 0.66f)
            .Hand('R', -6, -42, 0.66f)
            .Aim('L', -40, -40, 0)
            .Aim('R', -40, -40, 0);
        // Evade rolls once around: Tumble grows from 0 through 70, 205, 275 and 330 to 360. The
        // last key must say 360 although it looks like 0, or the body would spin back from 360 at
        // the end. Carry lowers the ball as it turns and is deepest at 0.56. Evade_Back is a hop
        // without a roll, with the feet off the ground at 0.3 and a wide landing at 0.62.
        moves
            .Act(
                "Evade",
                0.55f,
                grip,
                (0, Crouch.ArmsOf(ready).Turn(34)),
                (0.2f, tucked.Tumble(70).Carry(-0.36f)),
                (0.42f, tucked.Tumble(205).Carry(-0.52f)),
                (0.56f, tucked.Tumble(275).Carry(-0.68f)),
                (0.68f, tucked.Tumble(330).Carry(-0.5f)),
                (0.8f, Crouch.ArmsOf(ready).Tumble(360)),
                (1, ready.Tumble(360))
            )
            .Act(
                "Evade_Back",
                0.5f,
                grip,
                (0, Crouch.ArmsOf(ready)),
                (
                    0.3f,
                    ready
                        .Hip(0, 0.16f)
                        .Turn(-14)
                        .Bend(10)
                        .Foot('L', 0.14f, 0.34f, 0.34f)
                        .Foot('R', 0.14f, 0.1f, 0.24f)
                        .Sole('L', -14)
                        .Sole('R', 12)
                ),
                (0.62f, Crouch.ArmsOf(ready).Foot('L', 0.15f, 0.26f).Foot('R', 0.17f, -0.24f).Sole('R', 30, 20)),
                (1, ready)
            )
            .Hurts(grip, ready)
            .Round("CC_Stun", 1.6f, grip, Dazed)
            .Same("CC_Paralysis", "CC_Stun")
            .Round("Gather", 1.5f, grip, Gathering);
        // Stands with the feet level, the arms spread and the face raised, while hips, chest and
        // hands rise and fall once in 2.4 s. Both hands have the same delay, so they move
        // together.
        moves.Round(
            "Channel_Change",
            2.4f,
            grip,
            t =>
                stand
                    .Hip(0, -0.02f + Wave(t) * 0.012f)
                    .Turn(0)
                    .Bend(-6 + Wave(t) * 2)
                    .Look(-12)
                    .Foot('L', 0.13f, 0)
                    .Foot('R', 0.13f, 0)
                    .Hand('L', 46, -20 + Wave(t, 1, 0.1f) * 6, 0.86f)
                    .Hand('R', 46, -20 + Wave(t, 1, 0.1f) * 6, 0.86f)
                    .Wrist('R', -40)
        );
        // SelectIdle mixes 45% of the ready pose into the stand at the same t, so it loops if both
        // of them do. StartAction swaps the first key of the flourish for stand and keeps the
        // rest. The flourish therefore needs at least one key, as the range would fail on an empty
        // array, and its first key should be the one at 0.
        moves
            .Round("SelectIdle", 3, grip, t => Stance.Blend(who.Stand(t), who.Ready(t), 0.45f).Look(0, -4, -2))
            .Same("SelectChar", "SelectIdle")
            .Act("SelectAction", 2.2f, grip, who.Flourish)
            .Act("StartAction", 2.4f, grip, [(0, stand), .. who.Flourish[1..]]);
        // The ride gets livelier with the clip: sitting still sways over 3 s, driving shakes the
        // hips by 0.025 twice a second, and flying leans furthest, by about 20, with the head
        // raised against it. The wave for the hips' second direction in Vehicle_Run is a quarter
        // late, which makes the shaking round.
        moves
            .Round(
                "Vehicle_Idle",
                3,
                grip,
                t => Riding.Hip(0, Wave(t) * 0.004f).Lean(Wave(t, 1, 0.1f) * 1.5f).Look(2, Wave(t, 1, 0.3f) * 8)
            )
            .Round(
                "Vehicle_Run",
                0.5f,
                grip,
                t =>
                    Riding
                        .Hip(0, Wave(t) * 0.025f, Wave(t, 1, 0.25f) * 0.02f)
                        .Turn(6 + Wave(t, 1, 0.2f) * 4)
                        .Lean(12 - Wave(t, 1, 0.3f) * 5)
                        .Hand('L', -14, -44 + Wave(t, 1, 0.2f) * 5, 0.76f)
                        .Hand('R', -14, -44 + Wave(t, 1, 0.2f) * 5, 0.76f)
            )
            .Round(
                "Vehicle_Fly",
                1.2f,
                grip,
                t =>
                    Riding
                        .Hip(0, Wave(t) * 0.02f)
                        .Turn(10 + Wave(t, 1, 0.2f) * 2)
                        .Lean(20 - Wave(t, 1, 0.3f) * 3)
                        .Look(-16, Wave(t, 1, 0.4f) * 5)
                        .Hand('L', -10, -30 + Wave(t, 1, 0.2f) * 3, 0.86f)
                        .Hand('R', -10, -30 + Wave(t, 1, 0.2f) * 3, 0.86f)
            )
            .Act(
                "Vehicle_IdleAction",
                3,
                grip,
                (0, Riding),
                (0.3f, Riding.Look(2, 40).Lean(0, 14)),
                (0.62f, Riding.Look(2, -40).Lean(0, -14)),
                (1, Riding)
            );
        return moves.Gestures(grip, stand).Expressions();
    }

    /// <summary>
    /// The social gestures, played once each. They leave the weapon's grip as it is and use mainly
    /// the right hand; except for SocialBeg, which kneels, the feet stay as in stand.
    /// </summary>
    static Motions Gestures(this Motions moves, Grip grip, Stance stand)
    {
        // The arm raised to greet; SocialHello waves it by moving the hand between 6 and 40
        // sideways.
        var high = stand.Lean(-3, 4, 4).Hand('R', 34, 62, 0.86f).Elbow('R', 20).Look(-4, 0, 4);
        // The bases for the gestures below, to which the calls add small changes. Twice plays two
        // poses in turn, a, b, a, b, a, between two keys of stand: in a clip of 2.4 s they follow
        // each other every 0.38 s.
        var (sad, fist, broad) = (
            stand.Lean(16).Sink(0.02f).Look(32, 0, 4).Limp(0.4f).Hand('R', -20, -12, 0.42f).Elbow('R', 30),
            stand.Lean(-8).Look(-10).Hand('R', 16, 84, 0.94f),
            stand.Lean(-8).Look(-6).Hand('R', 70, -10, 0.93f)
        );
        (float, Stance)[] Twice(Stance a, Stance b) => [(0, stand), (0.16f, a), (0.32f, b), (0.48f, a), (0.64f, b), (0.8f, a), (1, stand)];
        // A gesture must start and end with stand, to which the hero returns. Where a pose should
        // last, it is given twice, as the bow of SocialCompliment from 0.45 to 0.65.
        return moves
            .Act(
                "SocialHello",
                2.2f,
                grip,
                (0, stand),
                (0.16f, high),
                (0.27f, high.Hand('R', 6, 66, 0.84f)),
                (0.39f, high.Hand('R', 40, 58, 0.86f)),
                (0.51f, high.Hand('R', 6, 66, 0.84f)),
                (0.64f, high.Hand('R', 40, 58, 0.86f)),
                (0.76f, high.Look(6)),
                (1, stand)
            )
            .Act("SocialFun", 2.4f, grip, Twice(broad.Lean(-6), stand.Lean(14).Look(14).Hand('R', -20, -50, 0.5f)))
            .Act("SocialVictory", 2.2f, grip, Twice(fist.Sink(-0.02f), fist.Sink(0.08f).Hand('R', 20, 50, 0.7f)))
            .Act("SocialFrustration", 2.6f, grip, Twice(sad, sad.Look(32, 20, 8)))
            .Act(
                "SocialBeg",
                2.6f,
                grip,
                (0, stand),
                (0.25f, Kneeling.Hand('R', 6, -4, 0.8f).Look(-6)),
                (0.5f, Kneeling.Hand('R', 2, 4, 0.92f).Look(-12)),
                (0.75f, Kneeling.Hand('R', 6, -4, 0.8f).Look(-6)),
                (1, stand)
            )
            .Act(
                "SocialCompliment",
                2.2f,
                grip,
                (0, stand),
                (0.25f, stand.Hand('R', -30, -30, 0.5f).Elbow('R', 30)),
                (0.45f, stand.Turn(18).Lean(26).Look(40).Hand('R', -30, -30, 0.5f)),
                (0.65f, stand.Turn(18).Lean(26).Look(40).Hand('R', -30, -30, 0.5f)),
                (1, stand)
            )
            .Act(
                "SocialAnger",
                2.2f,
                grip,
                Twice(stand.Lean(12, -8).Look(6).Hand('R', 0, 2, 0.92f), stand.Lean(6, 8).Look(2).Hand('R', 20, 40, 0.6f))
            )
            .Act(
                "SocialSneer",
                2.2f,
                grip,
                Twice(
                    stand.Lean(-10, 16).Look(-12, -14, 8).Hand('R', 40, -40, 0.7f),
                    stand.Lean(-8, 10).Look(-10, -18, 10).Hand('R', 30, -30, 0.66f)
                )
            )
            .Act(
                "SocialDance",
                3.2f,
                grip,
                Twice(
                    stand.Shift(-0.12f, 0).Turn(0, 14, -6).Lean(0, -14, 10).Hand('R', 60, 50, 0.86f),
                    stand.Shift(0.08f, 0).Sink(0.06f).Turn(0, -14, 6).Lean(0, 14, -10).Hand('R', 10, -30, 0.7f)
                )
            )
            .Act("SocialFirework", 2.4f, grip, (0, stand), (0.2f, fist), (0.7f, fist.Look(-24)), (1, stand));
    }

    /// <summary>The heroes' animations and bodies, one set for each class.</summary>
    static void Heroes(BundleWriter bundle)
    {
        // The numbers are the keys into Fighters that Hero uses, and they become part of the names
        // in the bundle.
        for (var c = 1; c <= 4; c++)
        {
            // The name must be the one that the Animator in the template below refers to, or the
            // body finds no animations.
            Hero(c).Save(bundle, $"player_{c}_moves", "Idle", "player");
            // The skeleton in the template is written from the same Bones that the Motions were
            // made with, so clips and nodes agree. The 4 indents that tree to the level below the
            // model node's lines.
            bundle.Add(
                "template",
                $"player_{c}",
                $"Node player_{c}\n  Node model\n    +Animator Set=ent_player|player_{c}_moves\n{Tree(Bones, 4)}"
            );
        }
    }
}
