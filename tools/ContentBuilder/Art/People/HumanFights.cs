/*
 * Builds the fighting poses and named attack clips of four fighters by chaining small changes onto
 * Stance values. The Fighters table joins a Grip to the functions that make a fighter's idle,
 * running, attack and showing poses. Each Fights function first derives a few key poses from the
 * ready stance, then hands them to Motions.Act as lists of (time, pose), where time runs from 0 to
 * 1 whatever the clip's length. A pose is often reused after others have been derived from it, so
 * the code relies on Stance calls leaving their receiver unchanged. Many poses build on earlier
 * ones, so a changed number can move several clips at once.
 */
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// How each class stands, runs and fights: two blades, a staff, a great axe, a bow. All poses are described for the left hand, which holds
// the first blade and the bow. Staff and axe are held in the right hand, so their poses are mirrored.
static partial class Humans
{
    /// <summary>A class's way of standing, running and fighting. Carry and Charge get the phase of the stride to move the arms; Fights gets
    /// the weapon's grip and the stance that attacks start from and return to.</summary>
    sealed record Fighter(
        Grip Grip,
        Func<float, Stance> Stand,
        Func<float, Stance> Ready,
        Func<Stance, float, Stance> Carry,
        Func<Stance, float, Stance> Charge,
        Action<Motions, Grip, Stance> Fights,
        Func<Stance, (float, Stance)[]> Showing
    )
    {
        /// <summary>
        /// The keys are built anew on each read, from the ready stance at time 0. The showing
        /// functions open on that same stance and return to it, so the flourish can join an idle
        /// that starts at Ready(0).
        /// </summary>
        public (float, Stance)[] Flourish => Showing(Ready(0));
    }

    /// <summary>
    /// The position in this array is the fighter's number: 1 blades, 2 staff, 3 axe, 4 bow. Entry 0
    /// is null and only keeps the count starting at 1, so using it as a Fighter throws. Keep the
    /// order when adding a row, and keep the functions in the order of the record's parameters.
    /// </summary>
    static readonly Fighter[] Fighters =
    [
        null!,
        new(default, BladesDown, BladesUp, BladesCarried, BladesCharge, Blades, BladesShown),
        new(new(62, RightHanded: true), StaffDown, StaffUp, StaffCarried, StaffCharge, Staff, StaffShown),
        new(new(34, true, true), AxeDown, AxeUp, AxeCarried, AxeCharge, Axe, AxeShown),
        new(default, BowDown, BowUp, BowCarried, BowCharge, Bow, BowShown),
    ];

    // ---- Two blades: quick and low, with many turns

    static Stance BladesDown(float t) => Standing(t).Wrist('L', 42, 6).Wrist('R', 42, 6);

    /// <summary>
    /// The left foot stands ahead (0.27) and the right one behind (-0.27), and the attacks step
    /// further out with the left. The Wave terms are small offsets around fixed angles, so the
    /// stance breathes without leaving the pose that the attacks return to.
    /// </summary>
    static Stance BladesUp(float t) =>
        Stance
            .Plain.Hip(0, -0.15f - Wave(t) * 0.01f, 0.02f)
            .Turn(6, 20)
            .Bend(14 + Wave(t) * 1.5f, 4)
            .Look(4, Wave(t, 1, 0.2f) * 2)
            .Foot('L', 0.13f, 0.27f)
            .Foot('R', 0.17f, -0.27f)
            .Sole('L', 0, 4, 4)
            .Sole('R', 14, 34, 8)
            .Hand('L', 26, -34 + Wave(t, 1, 0.1f) * 2, 0.72f)
            .Aim('L', -14, 22 + Wave(t, 1, 0.15f) * 3)
            .Elbow('L', 30)
            .Hand('R', 46, -62 + Wave(t, 1, 0.12f) * 2, 0.8f)
            .Aim('R', 6, -8 + Wave(t, 1, 0.2f) * 3)
            .Elbow('R', 34);

    /// <summary>
    /// The cosine enters with opposite signs, so the arms swing against each other around -108. At
    /// wave 0 the left hand is at -124 and the right at -92; half a stride later they have changed
    /// places.
    /// </summary>
    static Stance BladesCarried(Stance body, float wave) =>
        body.Hand('L', 24, -108 - MathF.Cos(wave) * 16, 0.88f)
            .Hand('R', 24, -108 + MathF.Cos(wave) * 16, 0.88f)
            .Aim('L', 160, -32)
            .Aim('R', 160, -32)
            .Elbow('L', 24)
            .Elbow('R', 24);

    /// <summary>
    /// The arms still swing in opposition, but only by 6 instead of 16, so the blades stay trailing
    /// behind. The sine of the doubled phase moves both points together, up and down twice in one
    /// stride.
    /// </summary>
    static Stance BladesCharge(Stance body, float wave) =>
        body.Lean(6)
            .Hand('L', 40, -118 - MathF.Cos(wave) * 6, 0.94f)
            .Hand('R', 40, -118 + MathF.Cos(wave) * 6, 0.94f)
            .Aim('L', 150, -6 + MathF.Sin(wave * 2) * 4)
            .Aim('R', 150, -6 + MathF.Sin(wave * 2) * 4)
            .Elbow('L', 30)
            .Elbow('R', 30);

    /// <summary>
    /// Poses are named for their place in a cut: drawn before it, hit at contact, past after it.
    /// Nearly all derive from ready, so a change to BladesUp shifts them too; only breath starts
    /// from Stance.Plain.
    /// </summary>
    static void Blades(Motions moves, Grip grip, Stance ready)
    {
        // Keeps the left blade in front of the body while the right one cuts. The three right-hand
        // poses start from it, and pastR then moves the left hand out to 66 to prepare the
        // answering cut.
        var guard = ready.Hand('L', 10, -20, 0.62f).Aim('L', -50, 30);
        // Four basic attacks: the right blade down across, the left one up across, both from the outside in, and a leap at the enemy.
        var (drawnR, hitR, pastR) = (
            guard.Shift(0, -0.06f).Turn(2, 44).Bend(4, 30).Hand('R', 74, 46, 0.86f).Aim('R', 130, 50).Elbow('R', 46),
            guard.Shift(0, 0.12f).Sink(0.04f).Turn(10, 0).Bend(18, -10).Foot('L', 0.13f, 0.42f).Hand('R', 4, 2, 0.98f).Aim('R', 8, 6),
            guard
                .Shift(0, 0.15f)
                .Sink(0.07f)
                .Turn(12, -26)
                .Bend(24, -34)
                .Foot('L', 0.13f, 0.42f)
                .Hand('R', -50, -52, 0.86f)
                .Aim('R', -96, -30)
                .Hand('L', 66, -60, 0.9f)
                .Aim('L', 120, -20)
        );
        // Both poses grow out of pastR, not ready, so the left cut keeps the forward step and low
        // hips of the right one. A change to pastR therefore reaches Attack00, Attack01, Skill01
        // and Skill90, and through pastL also the start of Attack02.
        var (hitL, pastL) = (
            pastR.Turn(8, 4).Bend(12, 8).Hand('L', 4, 0, 0.98f).Aim('L', 0, 4).Hand('R', 20, -50, 0.7f).Aim('R', 20, 20),
            pastR
                .Sink(-0.05f)
                .Turn(2, 34)
                .Bend(2, 36)
                .Hand('L', -52, 36, 0.84f)
                .Aim('L', -110, 46)
                .Hand('R', 70, -64, 0.9f)
                .Aim('R', 130, -30)
        );
        // The arms open to 84 on both sides and then cross to -18 past the middle, which makes a
        // scissor cut. The right hand ends at -14 and the left at -8, so that the crossing arms
        // are not at the same height.
        var (wide, crossed) = (
            ready
                .Shift(0, -0.05f)
                .Turn(-4, 8)
                .Bend(-14, 4)
                .Look(2)
                .Hand('L', 84, 24, 0.94f)
                .Hand('R', 84, 24, 0.94f)
                .Aim('L', 110, 30)
                .Aim('R', 110, 30),
            ready
                .Shift(0, 0.16f)
                .Sink(0.05f)
                .Turn(14, 4)
                .Bend(24, 0)
                .Foot('L', 0.13f, 0.44f)
                .Hand('L', -18, -8, 0.95f)
                .Hand('R', -18, -14, 0.95f)
                .Aim('L', -14, 0)
                .Aim('R', -14, -6)
        );
        // In the leap the feet get heights of their own (0.52 and 0.5) besides the raised hip. A
        // higher leap must raise all three: Skill03 gives Hip 0.75 instead of 0.32 and the left
        // foot 0.95 instead of 0.52, both 0.43 more. Raising the hip alone would stretch the legs
        // towards the old foot positions.
        var (leap, down) = (
            ready
                .Hip(0, 0.32f, 0.05f)
                .Turn(-8)
                .Bend(-22)
                .Look(8)
                .Foot('L', 0.12f, 0.16f, 0.52f)
                .Foot('R', 0.12f, -0.36f, 0.5f)
                .Sole('L', 14)
                .Sole('R', 54)
                .Hand('L', 10, 104, 0.86f)
                .Hand('R', 10, 104, 0.86f)
                .Aim('L', 165, 30)
                .Aim('R', 165, 30),
            ready
                .Sink(0.2f)
                .Shift(0, 0.08f)
                .Turn(24, 4)
                .Bend(34)
                .Look(10)
                .Foot('L', 0.15f, 0.36f)
                .Foot('R', 0.16f, -0.34f)
                .Sole('R', 44, 20)
                .Hand('L', 10, 8, 0.97f)
                .Hand('R', 10, 8, 0.97f)
                .Aim('L', 2, 30)
                .Aim('R', 2, 30)
        );
        // Attack01 opens on pastR and Attack02 on pastL, the poses in which the attack before has
        // just finished its cut, so the three can run on without passing through ready. Attack03
        // opens on ready and stands alone. The late keys, such as 0.45 and 0.6 in Attack02, differ
        // by only a few degrees, so the body drifts slowly instead of freezing before it recovers.
        moves
            .Act(
                "Attack00",
                0.72f,
                grip,
                (0, ready),
                (0.19f, drawnR),
                (0.34f, hitR),
                (0.46f, pastR),
                (0.62f, pastR.Lean(2, -3)),
                (1, ready)
            )
            .Act(
                "Attack01",
                0.72f,
                grip,
                (0, pastR),
                (0.18f, pastR.Lean(2, -8).Hand('L', 84, -40, 0.9f)),
                (0.34f, hitL),
                (0.46f, pastL),
                (0.62f, pastL.Lean(-1, 3)),
                (1, ready)
            )
            .Act(
                "Attack02",
                0.76f,
                grip,
                (0, pastL),
                (0.18f, wide),
                (0.33f, crossed),
                (0.45f, crossed.Lean(6).Hand('L', -58, -44, 0.86f).Hand('R', -58, -50, 0.86f).Aim('L', -110, -20).Aim('R', -110, -26)),
                (0.6f, crossed.Lean(6).Hand('L', -60, -46, 0.86f).Hand('R', -60, -52, 0.86f).Aim('L', -114, -20).Aim('R', -114, -26)),
                (1, ready)
            )
            .Act(
                "Attack03",
                0.95f,
                grip,
                (0, ready),
                (0.1f, Crouch.ArmsOf(wide)),
                (0.25f, leap),
                (0.37f, down),
                (0.46f, down.Sink(0.05f).Hand('L', 14, -72, 0.96f).Hand('R', 14, -72, 0.96f).Aim('L', 60, -50).Aim('R', 60, -50)),
                (0.66f, down.Sink(0.04f).Hand('L', 16, -74, 0.96f).Hand('R', 16, -74, 0.96f).Aim('L', 66, -46).Aim('R', 66, -46)),
                (1, ready)
            );

        // A lunge with two cuts in quick succession.
        var lunge = hitR.Sink(0.06f).Foot('L', 0.13f, 0.5f).Shift(0, 0.06f);
        // The right blade hits at 0.28 and the left at 0.42. The left hand is set to 80 or more in
        // the keys before that, because drawnR, lunge and pastR would otherwise bring their own
        // left hand, and the second cut would lack its backswing.
        moves.Act(
            "Skill01",
            1,
            grip,
            (0, ready),
            (0.16f, drawnR.Sink(0.06f).Hand('L', 80, -30, 0.9f).Aim('L', 130, -10)),
            (0.28f, lunge.Hand('L', 84, -30, 0.92f).Aim('L', 130, 0)),
            (0.34f, pastR.Sink(0.04f).Hand('L', 80, -34, 0.94f)),
            (0.42f, hitL.Sink(0.04f)),
            (0.5f, pastL),
            (0.7f, pastL.Lean(-2, 4)),
            (1, ready)
        );
        // One full turn on the ball of the foot, both blades level.
        var level = ready
            .Sink(0.08f)
            .Turn(8)
            .Bend(10)
            .Hand('L', 78, -6, 0.97f)
            .Hand('R', 78, -6, 0.97f)
            .Aim('L', 88, 0)
            .Aim('R', 88, 0)
            .Foot('L', 0.14f, 0.12f)
            .Foot('R', 0.16f, -0.14f)
            .Sole('L', 26)
            .Sole('R', 26);
        // Skill02 winds up to -50 degrees, spins through 330, overshoots to 420 and settles at
        // 360. The last key must be ready turned by 360: it looks the same as ready, but plain
        // ready would make the body unwind the whole turn. Skill05 ends on 1080, three turns, for
        // the same reason. Skill03 is the leap of Attack03 made higher, with contact at 0.38.
        moves
            .Act(
                "Skill02",
                1,
                grip,
                (0, ready),
                (0.18f, level.Tumble(0, -50).Lean(4, -24).Hand('R', -30, -20, 0.8f)),
                (0.3f, level.Tumble(0, 40)),
                (0.5f, level.Tumble(0, 330)),
                (0.62f, level.Tumble(0, 420).Lean(4, 20)),
                (0.76f, level.Tumble(0, 400).Lean(4, 16)),
                (1, ready.Tumble(0, 360))
            )
            .Act(
                "Skill03",
                1.1f,
                grip,
                (0, ready),
                (0.08f, Crouch.ArmsOf(ready)),
                (0.22f, leap.Hip(0, 0.75f).Foot('L', 0.12f, 0.1f, 0.95f).Foot('R', 0.12f, -0.4f, 0.86f)),
                (0.31f, leap.Hip(0, 0.4f).Tumble(14)),
                (0.38f, down.Sink(0.06f)),
                (0.48f, down.Sink(0.1f).Hand('L', 20, -78, 0.96f).Hand('R', 20, -78, 0.96f).Aim('L', 70, -40).Aim('R', 70, -40)),
                (0.7f, down.Sink(0.07f).Hand('L', 20, -78, 0.96f).Hand('R', 20, -78, 0.96f).Aim('L', 70, -40).Aim('R', 70, -40)),
                (1, ready)
            );
        // Starts from Stance.Plain to bring the feet nearly side by side (0.04 and -0.04), out of
        // the long fighting step. The body can then curl and open evenly to both sides.
        var breath = Stance.Plain.Hip(0, -0.06f).Foot('L', 0.16f, 0.04f).Foot('R', 0.16f, -0.04f).Sole('L', 0, 14).Sole('R', 0, 14);
        // The arms fold across the chest at 0.18 and are thrown open by 0.42, going from -44 to
        // 62, while the bend changes from 22 forward to 16 back. The key at 0.7 is a slightly
        // softer copy, so the open pose is held before the return to ready.
        moves.Act(
            "Skill04",
            1.2f,
            grip,
            (0, ready),
            (
                0.18f,
                breath
                    .Sink(0.1f)
                    .Turn(10)
                    .Bend(22)
                    .Look(24)
                    .Hand('L', -44, -46, 0.7f)
                    .Hand('R', -44, -46, 0.7f)
                    .Aim('L', -70, -40)
                    .Aim('R', -70, -40)
            ),
            (
                0.42f,
                breath
                    .Sink(-0.03f)
                    .Bend(-16)
                    .Look(-18)
                    .Hand('L', 62, -34, 0.95f)
                    .Hand('R', 62, -34, 0.95f)
                    .Aim('L', 90, -50)
                    .Aim('R', 90, -50)
            ),
            (
                0.7f,
                breath
                    .Sink(-0.02f)
                    .Bend(-12)
                    .Look(-12)
                    .Hand('L', 58, -40, 0.95f)
                    .Hand('R', 58, -40, 0.95f)
                    .Aim('L', 90, -54)
                    .Aim('R', 90, -54)
            ),
            (1, ready)
        );
        // Three turns, each higher than the last.
        moves.Act(
            "Skill05",
            1.25f,
            grip,
            (0, ready),
            (0.12f, level.Tumble(0, -60).Lean(6, -20)),
            (0.24f, level.Tumble(0, 120).Hand('L', 80, -26, 0.97f).Hand('R', 80, 10, 0.97f)),
            (0.44f, level.Tumble(0, 480).Sink(-0.08f).Hand('L', 80, 12, 0.97f).Hand('R', 80, -22, 0.97f)),
            (
                0.56f,
                level
                    .Tumble(0, 740)
                    .Hip(0, 0.22f)
                    .Foot('L', 0.12f, 0.1f, 0.3f)
                    .Foot('R', 0.14f, -0.16f, 0.36f)
                    .Hand('L', 80, 24, 0.97f)
                    .Hand('R', 80, 24, 0.97f)
            ),
            (0.66f, level.Tumble(0, 1010).Sink(0.1f).Foot('L', 0.14f, 0.2f).Foot('R', 0.16f, -0.24f)),
            (0.76f, level.Tumble(0, 1110).Sink(0.14f).Foot('L', 0.14f, 0.26f).Foot('R', 0.17f, -0.3f).Bend(22, 16)),
            (0.86f, level.Tumble(0, 1096).Sink(0.12f).Foot('L', 0.14f, 0.26f).Foot('R', 0.17f, -0.3f).Bend(20, 14)),
            (1, ready.Tumble(0, 1080))
        );
        // Lifts the feet along with the hip, as Skill03 does, since the foot heights are set apart
        // from the hip height.
        var turned = leap.Hip(0, 0.8f).Foot('L', 0.12f, 0.1f, 0.96f).Foot('R', 0.12f, -0.36f, 0.9f);
        // A turning cut comes first, then the leap. The turn runs the other way, so it counts down
        // to -360, and each key after that repeats -360 up to the last; a key without it would
        // spin the body a full circle and back. The two equal keys at 0.47 and 0.53 let the hero
        // hang in the air before the landing at 0.585.
        moves.Act(
            "Skill90",
            1.4f,
            grip,
            (0, ready),
            (0.1f, drawnR.Sink(0.1f).Hand('L', 30, -60, 0.7f)),
            (0.22f, drawnR.Sink(0.12f)),
            (0.33f, hitR.Sink(0.06f).Tumble(0, -60)),
            (0.38f, pastR.Tumble(0, -330)),
            (0.47f, turned.Tumble(0, -360)),
            (0.53f, turned.Tumble(0, -360)),
            (0.585f, down.Sink(0.08f).Tumble(0, -360)),
            (
                0.66f,
                down.Sink(0.12f).Tumble(0, -360).Hand('L', 50, -60, 0.96f).Hand('R', 50, -60, 0.96f).Aim('L', 100, -20).Aim('R', 100, -20)
            ),
            (
                0.84f,
                down.Sink(0.1f).Tumble(0, -360).Hand('L', 54, -60, 0.96f).Hand('R', 54, -60, 0.96f).Aim('L', 106, -16).Aim('R', 106, -16)
            ),
            (1, ready.Tumble(0, -360))
        );
    }

    /// <summary>
    /// Returns bare keys without a name, length or grip, because Flourish hands them out and does
    /// not add them to a Motions.
    /// </summary>
    static (float, Stance)[] BladesShown(Stance ready)
    {
        // Calmer versions of the scissor poses in Blades: they neither shift the body nor move the
        // feet, so the hero shows off on the spot.
        var (wide, crossed) = (
            ready.Turn(-4, 10).Bend(-12).Hand('L', 80, 20, 0.94f).Hand('R', 80, 20, 0.94f).Aim('L', 100, 40).Aim('R', 100, 40),
            ready.Sink(0.04f).Bend(20, -6).Hand('L', -26, -10, 0.9f).Hand('R', -26, 0, 0.9f).Aim('L', -40, 30).Aim('R', -40, 30)
        );
        // Like the level pose of the spinning skills, but with the hip lowered by 0.04 instead of
        // 0.08 and the feet a little closer, for a lighter turn.
        var level = ready
            .Sink(0.04f)
            .Bend(8)
            .Hand('L', 78, -6, 0.97f)
            .Hand('R', 78, -6, 0.97f)
            .Aim('L', 88, 0)
            .Aim('R', 88, 0)
            .Foot('L', 0.14f, 0.1f)
            .Foot('R', 0.15f, -0.12f)
            .Sole('L', 20)
            .Sole('R', 20);
        // The turn goes from -40 to 340 between 0.32 and 0.5, and the rest of the keys carry 360
        // so that the body does not unwind. The poses at 0.62 and 0.84 differ by about two
        // degrees, which gives a long hold with a little life in it.
        return
        [
            (0, ready),
            (0.12f, wide),
            (0.22f, crossed),
            (0.32f, level.Tumble(0, -40)),
            (0.5f, level.Tumble(0, 340)),
            (0.62f, ready.Tumble(0, 360).Hand('L', 10, -4, 0.9f).Aim('L', 0, 10).Hand('R', 60, 40, 0.8f).Aim('R', -20, 60)),
            (0.84f, ready.Tumble(0, 360).Hand('L', 10, -6, 0.9f).Aim('L', 0, 8).Hand('R', 60, 38, 0.8f).Aim('R', -20, 58)),
            (1, ready.Tumble(0, 360)),
        ];
    }

    // ---- A staff: upright, with wide gestures of the free hand

    static Stance StaffDown(float t) => Standing(t).Hand('L', 26, -58, 0.84f).Aim('L', 4, 89).Elbow('L', 26);

    /// <summary>
    /// The right foot leads here (0.2 against -0.16), opposite to the blades, and the attacks step
    /// forward with it. As the pose is mirrored for the right-handed grip, the lead foot changes
    /// sides together with the weapon hand.
    /// </summary>
    static Stance StaffUp(float t) =>
        Stance
            .Plain.Hip(0, -0.08f - Wave(t) * 0.01f)
            .Turn(2, -16)
            .Bend(5 + Wave(t) * 1.5f, -6)
            .Look(3, Wave(t, 1, 0.2f) * 2)
            .Foot('L', 0.13f, -0.16f)
            .Foot('R', 0.14f, 0.2f)
            .Sole('L', 4, 32, 6)
            .Sole('R', 0, 6)
            .Hand('L', 34, -42 + Wave(t, 1, 0.1f) * 2, 0.8f)
            .Aim('L', -8, 72 + Wave(t, 1, 0.1f) * 2)
            .Elbow('L', 34)
            .Hand('R', 20, -30 + Wave(t, 1, 0.14f) * 4, 0.68f)
            .Elbow('R', 24)
            .Wrist('R', -46 + Wave(t, 1, 0.2f) * 6, 10);

    /// <summary>
    /// Swing moves the free right arm with the stride, and the left arm is then set by hand so that
    /// the staff stays under control. At wave 0 the left hand is at -92, half a stride later at
    /// -72.
    /// </summary>
    static Stance StaffCarried(Stance body, float wave) =>
        Swing(body, 'R', -MathF.Cos(wave), Gait.Run())
            .Hand('L', 26, -82 - MathF.Cos(wave) * 10, 0.84f)
            .Aim('L', 12, 26 + MathF.Sin(wave * 2) * 3)
            .Elbow('L', 20);

    /// <summary>
    /// Same pattern as StaffCarried, with the staff hand higher (-60 instead of -82), a smaller
    /// swing and the tip raised to 44, so the staff is nearer to its fighting position when an
    /// attack begins.
    /// </summary>
    static Stance StaffCharge(Stance body, float wave) =>
        Swing(body, 'R', -MathF.Cos(wave), Gait.Run())
            .Hand('L', 40, -60 - MathF.Cos(wave) * 8, 0.82f)
            .Aim('L', -6, 44 + MathF.Sin(wave * 2) * 3)
            .Elbow('L', 30);

    /// <summary>
    /// The basic attacks set up poses that the spells build on: reach comes from gather, and flung
    /// from throws. Check Skill01 after changing either of them.
    /// </summary>
    static void Staff(Motions moves, Grip grip, Stance ready)
    {
        // Basic attacks: a thrust of the staff, a gesture of the bare hand, and the staff swung over the head.
        var (back, thrust) = (
            ready.Shift(0, -0.08f).Turn(-4, -34).Bend(-4, -24).Hand('L', 70, -20, 0.72f).Aim('L', 20, 64).Hand('R', 4, -8, 0.9f),
            ready
                .Shift(0, 0.1f)
                .Sink(0.03f)
                .Turn(8, 10)
                .Bend(10, 24)
                .Foot('R', 0.14f, 0.3f)
                .Hand('L', 4, 4, 0.97f)
                .Aim('L', -6, 18)
                .Hand('R', 60, -70, 0.9f)
                .Wrist('R', 0)
        );
        // The bare right hand does the work here, from a bent arm at 0.6 reach to an almost
        // straight one at 0.98. The trunk twists from 30 to -26 with it, while the left hand keeps
        // the staff out of the way at 50.
        var (gather, throws) = (
            ready.Shift(0, -0.06f).Turn(0, 22).Bend(-6, 30).Hand('R', 66, 6, 0.6f).Elbow('R', 50).Wrist('R', -40),
            ready
                .Shift(0, 0.1f)
                .Sink(0.04f)
                .Turn(8, -24)
                .Bend(12, -26)
                .Foot('R', 0.14f, 0.32f)
                .Hand('R', 4, 6, 0.98f)
                .Wrist('R', -60)
                .Hand('L', 50, -50, 0.82f)
                .Aim('L', 20, 70)
        );
        // The sweep is the thrust bent further down, so it keeps the forward step of the right
        // foot. Both poses serve Attack02 and the separate Attack03.
        var (over, sweep) = (
            ready.Turn(-6, -10).Bend(-16, -10).Look(-4).Hand('L', 20, 92, 0.9f).Aim('L', 150, 20).Hand('R', 40, -20, 0.8f),
            thrust.Sink(0.05f).Bend(20, 16).Hand('L', 0, -8, 0.97f).Aim('L', -8, -4)
        );
        // Attack01 opens on thrust and Attack02 on throws, so a follow-up continues from the blow
        // before it. Attack03 opens on ready and names sweep at both 0.4 and 0.6, which holds the
        // pose still between those keys.
        moves
            .Act(
                "Attack00",
                0.72f,
                grip,
                (0, ready),
                (0.2f, back),
                (0.36f, thrust),
                (0.44f, thrust.Lean(-4).Hand('L', 4, 10, 0.94f)),
                (0.62f, thrust.Lean(-2)),
                (1, ready)
            )
            .Act(
                "Attack01",
                0.72f,
                grip,
                (0, thrust),
                (0.2f, gather),
                (0.36f, throws),
                (0.44f, throws.Lean(-4)),
                (0.62f, throws.Lean(-2)),
                (1, ready)
            )
            .Act(
                "Attack02",
                0.76f,
                grip,
                (0, throws),
                (0.2f, over),
                (0.36f, sweep),
                (0.46f, sweep.Lean(4)),
                (0.62f, sweep.Lean(2)),
                (1, ready)
            )
            .Act("Attack03", 0.95f, grip, (0, ready), (0.24f, over), (0.4f, sweep), (0.6f, sweep), (1, ready));

        // Three spells: fire is thrown from the shoulder, frost is struck out of the ground, and the meteor is pulled down with both arms.
        var (reach, flung) = (
            gather.Sink(0.04f).Bend(-12, 40).Hand('R', 84, 40, 0.86f).Hand('L', 10, -10, 0.9f).Aim('L', 0, 60),
            throws.Sink(0.06f).Bend(22, -36).Foot('R', 0.14f, 0.42f).Shift(0, 0.06f)
        );
        // The contrast makes the blow: high lifts the hip by 0.05 and raises the heels, planted
        // lowers it by 0.2, so the body drops 0.25 in the tenth of the clip between 0.29 and 0.39.
        // The staff hand falls from 62 to -46 in that time.
        var (high, planted) = (
            ready
                .Sink(-0.05f)
                .Bend(-12)
                .Look(-8)
                .Hand('L', 8, 62, 0.9f)
                .Aim('L', 0, 84)
                .Hand('R', 50, -10, 0.9f)
                .Sole('L', 20, 30)
                .Sole('R', 20, 6),
            ready
                .Sink(0.2f)
                .Turn(14, 0)
                .Bend(18)
                .Look(12)
                .Foot('R', 0.15f, 0.3f)
                .Foot('L', 0.16f, -0.28f)
                .Sole('L', 40, 20)
                .Hand('L', 6, -46, 0.86f)
                .Aim('L', 0, 62)
                .Hand('R', 70, -30, 0.95f)
                .Wrist('R', -50)
        );
        // The pulled pose takes its legs and low hip from planted. A change to planted therefore
        // reaches not just Skill02 but also Skill03, Skill05 and Skill90.
        var (sky, pulled) = (
            ready
                .Sink(-0.04f)
                .Turn(-6)
                .Bend(-22)
                .Look(-26)
                .Hand('L', 14, 84, 0.96f)
                .Aim('L', 0, 70)
                .Hand('R', 20, 80, 0.96f)
                .Wrist('R', -30)
                .Foot('L', 0.15f, -0.12f)
                .Foot('R', 0.15f, 0.14f),
            planted.Shift(0, 0.08f).Bend(32).Hand('L', 10, -30, 0.95f).Aim('L', 0, 10).Hand('R', 16, -34, 0.96f)
        );
        // The three spells share one rhythm: gather by about 0.25, release at 0.39 or 0.4, hold
        // until about 0.7, then recover. An effect timed to the release would have to move along
        // with these keys.
        moves
            .Act(
                "Skill01",
                1,
                grip,
                (0, ready),
                (0.22f, reach),
                (0.3f, reach.Lean(-2, 4)),
                (0.4f, flung),
                (0.5f, flung.Lean(4, -6)),
                (0.68f, flung.Lean(2, -4)),
                (1, ready)
            )
            .Act(
                "Skill02",
                1,
                grip,
                (0, ready),
                (0.22f, high),
                (0.29f, high.Lean(-2)),
                (0.39f, planted),
                (0.46f, planted.Sink(0.03f)),
                (0.68f, planted),
                (1, ready)
            )
            .Act(
                "Skill03",
                1.1f,
                grip,
                (0, ready),
                (0.14f, ready.Sink(0.1f).Bend(18).Hand('L', 20, -50, 0.8f).Hand('R', 20, -50, 0.8f)),
                (0.27f, sky),
                (0.32f, sky.Lean(-3)),
                (0.4f, pulled),
                (0.48f, pulled.Sink(0.03f)),
                (0.7f, pulled),
                (1, ready)
            );
        // Starts from Stance.Plain so that the feet stand level with each other, and points the
        // staff nearly straight up (86). The three middle keys of Skill04 add only the body and
        // arm movement to it.
        var light = Stance
            .Plain.Hip(0, -0.04f)
            .Foot('L', 0.14f, 0)
            .Foot('R', 0.14f, 0)
            .Sole('L', 0, 12)
            .Sole('R', 0, 12)
            .Hand('L', 24, -34, 0.84f)
            .Aim('L', 0, 86);
        // The free hand is drawn in to the chest at 0.46 reach and then opened up and outwards at
        // 0.92, while the head goes from 20 down to 16 up. The key at 0.72 is the same gesture
        // slightly lowered, as a hold.
        moves.Act(
            "Skill04",
            1.2f,
            grip,
            (0, ready),
            (0.2f, light.Sink(0.04f).Bend(12).Look(20).Hand('R', -34, -24, 0.46f).Wrist('R', -20)),
            (0.42f, light.Sink(-0.03f).Bend(-10).Look(-16).Hand('R', 50, 46, 0.92f).Wrist('R', -40).Hand('L', 30, 6, 0.88f)),
            (0.72f, light.Sink(-0.02f).Bend(-8).Look(-12).Hand('R', 46, 40, 0.92f).Wrist('R', -40).Hand('L', 30, 2, 0.88f)),
            (1, ready)
        );
        // The staff stabs at the sky once for each lightning strike.
        Stance Calls(float s) => sky.Turn(-4, s * 16).Bend(-12, s * 22).Look(-12, s * 10).Hand('R', 50, -6, 0.95f).Wrist('R', -50);
        // The argument is a side, 1 or -1, and flips the sideways parts of the pose. Calls(1)
        // twists the trunk to 22 and Falls(1) to -24, so each stab crosses the body; with -1 both
        // are reversed. The negative Sink keeps these stabs higher than planted, which leaves the
        // deepest drop to the last strike.
        Stance Falls(float s) => planted.Sink(-0.07f).Bend(18, -s * 24).Hand('L', 10, 0, 0.96f).Aim('L', s * 10, 24);
        // The strikes come at 0.24, 0.44 and 0.64, evenly 0.2 apart, which is 0.25 of the clip's
        // length of 1.25. Sides alternate for the first two, and the third uses pulled for a
        // heavier finish that is held until 0.8.
        moves.Act(
            "Skill05",
            1.25f,
            grip,
            (0, ready),
            (0.13f, Calls(1)),
            (0.24f, Falls(1)),
            (0.34f, Calls(-1)),
            (0.44f, Falls(-1)),
            (0.54f, Calls(1).Lean(-6)),
            (0.64f, pulled),
            (0.8f, pulled),
            (1, ready)
        );
        // The hero floats up during the spell and comes down with its impact.
        var float_ = sky.Hip(0, 0.34f)
            .Turn(-4)
            .Foot('L', 0.08f, -0.04f, 0.3f)
            .Foot('R', 0.09f, -0.14f, 0.38f)
            .Sole('L', 44)
            .Sole('R', 52)
            .Hand('R', 60, 40, 0.96f)
            .Hand('L', 50, 50, 0.94f)
            .Aim('L', 10, 80);
        // The hip climbs from 0.34 to 0.44 over four keys while the feet keep their heights, so
        // the hero rises and the legs straighten. The lean goes to -4, 4 and -8, a sway that ends
        // in a windup before the drop at 0.59. The extra Sink peaks at 0.66 and eases off, which
        // makes the landing give and recover.
        moves.Act(
            "Skill90",
            1.4f,
            grip,
            (0, ready),
            (0.1f, Crouch.ArmsOf(ready)),
            (0.24f, float_),
            (0.33f, float_.Hip(0, 0.38f).Lean(-4)),
            (0.42f, float_.Hip(0, 0.4f).Lean(4)),
            (0.52f, float_.Hip(0, 0.44f).Lean(-8)),
            (0.59f, pulled.Sink(0.04f)),
            (0.66f, pulled.Sink(0.08f)),
            (0.84f, pulled.Sink(0.04f)),
            (1, ready)
        );
    }

    /// <summary>
    /// There is no turn in this showing, so it can end on plain ready.
    /// </summary>
    static (float, Stance)[] StaffShown(Stance ready)
    {
        // These poses stay near the ready footing, unlike the poses of the same kind in Staff,
        // which raise the heels or step.
        var (open, high) = (
            ready.Bend(4, 14).Hand('R', 40, 6, 0.9f).Wrist('R', -70).Look(0, 20),
            ready.Sink(-0.03f).Bend(-12, 0).Look(-10).Hand('L', 10, 66, 0.94f).Aim('L', 0, 80).Hand('R', 70, 0, 0.94f).Wrist('R', -40)
        );
        // The free hand opens first, the staff goes up at 0.46 and is held until 0.64, and a short
        // dip at 0.76 puts weight into setting it down again.
        return
        [
            (0, ready),
            (0.16f, open),
            (0.28f, open.Hand('R', 60, 20, 0.9f)),
            (0.46f, high),
            (0.64f, high.Lean(-2)),
            (0.76f, ready.Sink(0.08f).Bend(14).Hand('L', 10, -30, 0.88f).Aim('L', 0, 80).Hand('R', 60, -30, 0.9f)),
            (1, ready),
        ];
    }

    // ---- A great axe: slow to lift, heavy to land

    static Stance AxeDown(float t) =>
        Standing(t).Hand('L', 2, -34 + Wave(t, 2, 0.12f), 0.56f).Aim('L', 176, 44).Elbow('L', 16).Hand('R', 26, -84, 0.96f).Elbow('R', 30);

    /// <summary>
    /// The feet stand wider than in the other ready stances (0.19 and 0.2), to carry the big
    /// swings. The right hand is left to Both: poses in Axe that derive from ready do not place it
    /// with Hand, while the roar, which starts from Stance.Plain, places it in each key.
    /// </summary>
    static Stance AxeUp(float t) =>
        Stance
            .Plain.Hip(0, -0.15f - Wave(t) * 0.012f)
            .Turn(6, -20)
            .Bend(13 + Wave(t) * 2, -6)
            .Look(4)
            .Foot('L', 0.19f, -0.2f)
            .Foot('R', 0.2f, 0.24f)
            .Sole('L', 6, 38, 10)
            .Sole('R', 0, 10, 8)
            .Hand('L', 0, -34 + Wave(t, 1, 0.1f) * 2, 0.72f)
            .Aim('L', 62, 50 + Wave(t, 1, 0.14f) * 3)
            .Both(-0.27f)
            .Elbow('L', 50)
            .Elbow('R', 40);

    /// <summary>
    /// Holds the axe almost as AxeDown does, with the hand at 2 and 0.56 reach and the axe aimed at
    /// 176, so going from standing to running barely moves the weapon. Only the free right arm
    /// takes part in the swing.
    /// </summary>
    static Stance AxeCarried(Stance body, float wave) =>
        Swing(body, 'R', -MathF.Cos(wave), Gait.Run())
            .Hand('L', 2, -36 + MathF.Sin(wave * 2) * 3, 0.56f)
            .Aim('L', 176, 40 + MathF.Sin(wave * 2) * 3)
            .Elbow('L', 16);

    /// <summary>
    /// The axe hand drops back to about -112 with the arm nearly straight, so the weapon trails
    /// behind the leaning body. Its bob uses the doubled phase and so follows each step, not each
    /// stride.
    /// </summary>
    static Stance AxeCharge(Stance body, float wave) =>
        Swing(body, 'R', -MathF.Cos(wave), Gait.Run())
            .Lean(6)
            .Hand('L', 44, -112 + MathF.Sin(wave * 2) * 4, 0.92f)
            .Aim('L', 140, -2 + MathF.Sin(wave * 2) * 5)
            .Elbow('L', 40);

    /// <summary>
    /// The basic attacks form a chain of poses that the skills reuse heavily, with deep as the
    /// usual landing. Look through the later Act calls before changing one of them.
    /// </summary>
    static void Axe(Motions moves, Grip grip, Stance ready)
    {
        // Basic attacks: left to right, back again, down from above, and a leap with the full weight.
        var (drawn, hit, past) = (
            ready.Shift(0, -0.1f).Turn(4, -46).Bend(4, -40).Hand('L', 62, 4, 0.84f).Aim('L', 130, 30),
            ready.Shift(0, 0.12f).Sink(0.06f).Turn(10, 2).Bend(16, 10).Foot('R', 0.2f, 0.36f).Hand('L', -8, -10, 0.96f).Aim('L', 8, -2),
            ready.Shift(0, 0.14f).Sink(0.06f).Turn(10, 32).Bend(14, 44).Foot('R', 0.2f, 0.36f).Hand('L', -58, -8, 0.84f).Aim('L', -112, 8)
        );
        // The way back reuses the way there: hitBack is hit with the twist reversed, from 10 to
        // -8, and pastBack is drawn with the weight moved 0.12 forward and the right foot out at
        // 0.36. The backward cut so ends in a loaded position without stepping back first.
        var (hitBack, pastBack) = (
            hit.Turn(8, -10).Bend(14, -8).Hand('L', 0, -18, 0.95f).Aim('L', -6, -8),
            drawn.Shift(0, 0.12f).Foot('R', 0.2f, 0.36f).Hand('L', 66, 8, 0.86f).Aim('L', 120, 16)
        );
        // The hip goes from 0.08 above ready to 0.18 below it, and the bend from -24 to 36. This
        // fall of 0.26 gives the axe its weight, more than the arms do.
        var (high, chop) = (
            ready
                .Shift(0, -0.08f)
                .Sink(-0.08f)
                .Turn(-8, -8)
                .Bend(-24, -4)
                .Look(0)
                .Hand('L', 4, 96, 0.88f)
                .Aim('L', 172, 34)
                .Foot('R', 0.2f, 0.22f)
                .Sole('L', 20, 30),
            ready
                .Shift(0, 0.14f)
                .Sink(0.18f)
                .Turn(26, 0)
                .Bend(36)
                .Look(12)
                .Foot('R', 0.2f, 0.42f)
                .Foot('L', 0.2f, -0.3f)
                .Sole('L', 36, 26, 8)
                .Hand('L', -6, 6, 0.95f)
                .Aim('L', -4, 36)
        );
        // Takes arms and trunk from high and lifts the feet by their own heights, 0.56 and 0.54.
        // The keys that change only the hip, such as 0.28 in Attack03, fold or stretch the legs
        // while the feet stay up.
        var leap = high.Hip(0, 0.34f).Foot('L', 0.14f, -0.3f, 0.56f).Foot('R', 0.16f, 0.2f, 0.54f).Sole('L', 56).Sole('R', 10);
        // The lowest landing pose, used by Attack03, Skill01, Skill02, Skill05 and Skill90. Their
        // keys add a little more Sink after contact and mostly take it back, so the knees give
        // under the blow.
        var deep = chop.Sink(0.07f).Lean(4);
        // Attack01 opens on past and Attack02 on pastBack, so each blow starts where the one
        // before ended. In Attack02 the key at 0.33 already has the arms of the chop but a higher,
        // less bent body; the axe comes down first and the weight follows until 0.42.
        moves
            .Act("Attack00", 0.72f, grip, (0, ready), (0.2f, drawn), (0.35f, hit), (0.46f, past), (0.64f, past.Lean(2, 6)), (1, ready))
            .Act(
                "Attack01",
                0.72f,
                grip,
                (0, past),
                (0.19f, past.Lean(0, 10)),
                (0.35f, hitBack),
                (0.47f, pastBack),
                (0.64f, pastBack.Lean(0, -5)),
                (1, ready)
            )
            .Act(
                "Attack02",
                0.76f,
                grip,
                (0, pastBack),
                (0.2f, high),
                (0.33f, chop.Sink(-0.08f).Lean(-8)),
                (0.42f, chop),
                (0.62f, chop.Sink(0.02f)),
                (1, ready)
            )
            .Act(
                "Attack03",
                0.95f,
                grip,
                (0, ready),
                (0.12f, Crouch.ArmsOf(drawn)),
                (0.27f, leap),
                (0.33f, leap.Hip(0, 0.28f)),
                (0.43f, deep),
                (0.5f, deep.Sink(0.03f)),
                (0.7f, deep),
                (1, ready)
            );

        // Skill01 adds a key at 0.82 that raises and straightens the body before ready, so the axe
        // is heaved out of the ground. In Skill02 the right foot is up at about 0.4 for the kick
        // and lands wide at 0.26. The wide feet are repeated in each key until 0.72, since deep
        // alone has them at 0.2 and they would slide together.
        moves
            .Act(
                "Skill01",
                1,
                grip,
                (0, ready),
                (0.2f, high.Lean(-4)),
                (0.3f, high.Lean(-8).Shift(0, -0.04f)),
                (0.4f, deep),
                (0.46f, deep.Sink(0.03f)),
                (0.7f, deep),
                (0.82f, deep.Sink(-0.1f).Lean(-16)),
                (1, ready)
            )
            // A kick first, then the axe.
            .Act(
                "Skill02",
                1,
                grip,
                (0, ready),
                (0.2f, high.Foot('R', 0.2f, 0.3f, 0.42f).Sole('R', -10, 10).Hip(0.06f, -0.06f)),
                (0.3f, high.Foot('R', 0.2f, 0.34f, 0.4f).Sole('R', -10, 10).Hip(0.06f, -0.02f).Lean(-6)),
                (0.4f, deep.Foot('L', 0.26f, -0.2f).Foot('R', 0.26f, 0.34f)),
                (0.48f, deep.Sink(0.04f).Foot('L', 0.26f, -0.2f).Foot('R', 0.26f, 0.34f)),
                (0.72f, deep.Foot('L', 0.26f, -0.2f).Foot('R', 0.26f, 0.34f)),
                (1, ready)
            );
        // A charge, shoulder first; the axe follows.
        var ram = ready
            .Shift(0, 0.1f)
            .Sink(0.08f)
            .Turn(30, 34)
            .Bend(18, 20)
            .Look(6)
            .Foot('L', 0.12f, 0.36f, 0.14f)
            .Foot('R', 0.12f, -0.5f, 0.16f)
            .Sole('R', 70)
            .Sole('L', -8)
            .Hand('L', 30, -80, 0.8f)
            .Aim('L', 150, 10);
        // The two ram keys swap the legs and so make a running step: the left foot goes from 0.36
        // ahead to 0.4 behind, and the right one from 0.5 behind to 0.4 ahead. The step has to end
        // with the right foot in front, because hit has it at 0.36 and it would otherwise slide
        // through under the blow.
        moves.Act(
            "Skill03",
            1.1f,
            grip,
            (0, ready),
            (0.09f, Crouch.ArmsOf(drawn).Turn(30, -10)),
            (0.2f, ram),
            (0.32f, ram.Foot('L', 0.12f, -0.4f, 0.2f).Foot('R', 0.12f, 0.4f, 0.12f).Sole('L', 66).Sole('R', -8)),
            (0.4f, hit.Sink(0.04f)),
            (0.5f, past),
            (0.72f, past.Lean(2, 6)),
            (1, ready)
        );
        // Starts from Stance.Plain with the feet side by side and wide apart (0.24), so the body
        // can rear back without a leading leg.
        var roar = Stance.Plain.Hip(0, -0.14f).Foot('L', 0.24f, 0).Foot('R', 0.24f, 0).Sole('L', 0, 22, 8).Sole('R', 0, 22, 8);
        // The body curls at 0.18 and is thrown back by 0.36. The keys at 0.44 and 0.52 tilt trunk
        // and head to 4 and then to -4 and move the hands by four degrees, which makes the roar
        // shake; the key at 0.74 lets it fade.
        moves.Act(
            "Skill04",
            1.2f,
            grip,
            (0, ready),
            (
                0.18f,
                roar.Sink(0.12f).Turn(14).Bend(34).Look(36).Limp(0.4f).Hand('L', -10, -50, 0.7f).Aim('L', 40, -30).Hand('R', -10, -50, 0.7f)
            ),
            (0.36f, roar.Sink(-0.05f).Bend(-26).Look(-30).Hand('L', 56, 24, 0.94f).Aim('L', 40, 60).Hand('R', 66, -24, 0.9f)),
            (0.44f, roar.Sink(-0.03f).Bend(-24, 4).Look(-32, 4).Hand('L', 56, 20, 0.94f).Aim('L', 44, 58).Hand('R', 66, -28, 0.9f)),
            (0.52f, roar.Sink(-0.05f).Bend(-26, -4).Look(-28, -4).Hand('L', 56, 24, 0.94f).Aim('L', 40, 60).Hand('R', 66, -24, 0.9f)),
            (0.74f, roar.Sink(-0.03f).Bend(-22).Look(-24).Hand('L', 54, 20, 0.94f).Aim('L', 40, 58).Hand('R', 64, -28, 0.9f)),
            (1, ready)
        );
        // Strings the basic blows together in one clip, with contact at 0.24, 0.44 and 0.645. The
        // leap before the last one uses a hip height of only 0.2, as it has little time: barely a
        // tenth of the clip lies between it and the landing.
        moves.Act(
            "Skill05",
            1.25f,
            grip,
            (0, ready),
            (0.12f, drawn.Lean(4, -10)),
            (0.24f, hit),
            (0.32f, past.Lean(6, 12)),
            (0.44f, hitBack.Sink(0.04f)),
            (0.51f, pastBack.Lean(4, -10)),
            (0.565f, leap.Hip(0, 0.2f)),
            (0.645f, deep),
            (0.7f, deep.Sink(0.04f)),
            (0.84f, deep),
            (1, ready)
        );
        // The axe hits the ground, comes up, and hits it again harder.
        moves.Act(
            "Skill90",
            1.4f,
            grip,
            (0, ready),
            (0.08f, Crouch.ArmsOf(drawn)),
            (0.2f, leap.Hip(0, 0.55f)),
            (0.26f, leap.Hip(0, 0.5f)),
            (0.33f, deep),
            (0.38f, deep.Sink(0.04f)),
            (0.48f, high.Hip(0, 0.1f).Lean(-6)),
            (0.52f, leap.Hip(0, 0.3f).Lean(-6)),
            (0.585f, deep.Sink(0.05f)),
            (0.64f, deep.Sink(0.08f)),
            (0.86f, deep.Sink(0.04f)),
            (1, ready)
        );
    }

    /// <summary>
    /// Shows two slow swings, a raise and a drop without stepping or turning, so it ends on plain
    /// ready.
    /// </summary>
    static (float, Stance)[] AxeShown(Stance ready)
    {
        // To show the axe in one hand, high resets Both to 0 before it places the right hand by
        // itself. The low pose makes neither call and so keeps the two-handed hold of the ready
        // stance.
        var (high, low) = (
            ready.Sink(-0.05f).Bend(-18).Look(-4).Hand('L', 30, 70, 0.94f).Aim('L', 20, 70).Both(0, 0).Hand('R', 60, -40, 0.86f),
            ready.Sink(0.12f).Turn(18).Bend(26).Look(6).Hand('L', -6, -2, 0.92f).Aim('L', -4, 20)
        );
        // The first two poses copy the swing of drawn and past without their steps. The raised axe
        // is held from 0.42 to 0.52 and comes down in less than a tenth of the clip, so the drop
        // looks heavy next to the slow lift.
        return
        [
            (0, ready),
            (0.14f, ready.Turn(4, -40).Bend(4, -30).Hand('L', 60, 0, 0.84f).Aim('L', 130, 30)),
            (0.26f, ready.Turn(8, 34).Bend(10, 40).Hand('L', -56, -8, 0.84f).Aim('L', -110, 8)),
            (0.42f, high),
            (0.52f, high.Lean(-4)),
            (0.6f, low),
            (0.76f, low.Sink(0.01f)),
            (1, ready),
        ];
    }

    // ---- A bow: the body stands sideways, and the string hand does the work

    static Stance BowDown(float t) => Standing(t).Hand('L', 20, -76 + Wave(t, 2, 0.12f) * 1.2f, 0.94f).Wrist('L', 8, 10);

    /// <summary>
    /// The trunk is already turned sideways by 34, and the string hand waits in front of the body
    /// at -24 with the arm bent to 0.56. A shot then needs only a small turn, to 44, before the
    /// draw.
    /// </summary>
    static Stance BowUp(float t) =>
        Stance
            .Plain.Hip(0, -0.1f - Wave(t) * 0.01f)
            .Turn(4, 34)
            .Bend(6 + Wave(t) * 1.5f, 12)
            .Look(3, Wave(t, 1, 0.2f) * 2)
            .Foot('L', 0.12f, 0.24f)
            .Foot('R', 0.15f, -0.22f)
            .Sole('L', 0, -4, 4)
            .Sole('R', 6, 50, 8)
            .Hand('L', 40, -44 + Wave(t, 1, 0.1f) * 2, 0.86f)
            .Aim('L', 36, -18 + Wave(t, 1, 0.12f) * 2)
            .Elbow('L', 30)
            .Hand('R', -24, -40 + Wave(t, 1, 0.1f) * 2, 0.56f)
            .Elbow('R', 50);

    /// <summary>
    /// The bow arm swings by 16 and the free arm is moved by Swing. At wave 0 the bow hand is at
    /// -108, half a stride later at -76.
    /// </summary>
    static Stance BowCarried(Stance body, float wave) =>
        Swing(body, 'R', -MathF.Cos(wave), Gait.Run()).Hand('L', 24, -92 - MathF.Cos(wave) * 16, 0.86f).Aim('L', 20, -24).Elbow('L', 26);

    /// <summary>
    /// The bow hand is held higher than in BowCarried (-62 instead of -92) and swings half as far,
    /// closer to where Shot needs it.
    /// </summary>
    static Stance BowCharge(Stance body, float wave) =>
        Swing(body, 'R', -MathF.Cos(wave), Gait.Run()).Hand('L', 30, -62 - MathF.Cos(wave) * 8, 0.82f).Aim('L', 6, -14).Elbow('L', 40);

    /// <summary>Two poses of a shot: the string drawn to the cheek, and just after release.</summary>
    static (Stance Drawn, Stance Loosed) Shot(Stance ready, float height = 0, float yaw = 0)
    {
        // The upward angle is shared out: a quarter goes to the trunk and three quarters to the
        // bow arm, while the head follows by half. A height of 40 bends the trunk to -10 and
        // raises the arm to 4 + 30 = 34. A negative height aims down in the same way, and yaw
        // turns the hips and the head.
        var body = ready
            .Turn(2, 44 + yaw)
            .Bend(-height * 0.25f, 26)
            .Look(-height * 0.5f, yaw)
            .Sole('R', 2, 62, 4)
            .Hand('L', 68, 4 + height * 0.75f, 0.985f)
            .Aim('L', 70, 2 + height * 0.75f)
            .Elbow('L', 50);
        // Both poses come from the same body, so the bow arm keeps its aim at the moment of
        // release and mainly the string hand flies back. Only the drawn hand follows the height,
        // by 0.4 of it, as it must stay near the line of the arrow.
        return (body.Hand('R', -30, 26 + height * 0.4f, 0.42f).Elbow('R', 86), body.Lean(-3, 8).Hand('R', 70, 14, 0.62f).Elbow('R', 84));
    }

    /// <summary>
    /// Shot turns a stance into a pair of poses, so most clips here choose the legs first and then
    /// time the drawn and loosed halves. Only the herbs of Skill04 do without a shot.
    /// </summary>
    static void Bow(Motions moves, Grip grip, Stance ready)
    {
        // Basic attacks: standing, low on one knee, leaning out, and a shot with a full draw.
        var (plain, low, out_) = (
            Shot(ready),
            Shot(ready.Sink(0.16f).Foot('L', 0.13f, 0.36f).Foot('R', 0.16f, -0.34f)),
            Shot(ready.Shift(0.08f, 0).Foot('R', 0.3f, -0.2f), 4, 8)
        );
        // Gives the first three attacks the same timing, with the release between 0.28 and 0.34.
        // The key at 0.7 is halfway between the loosed pose and ready, so the bow comes down
        // gradually. It takes moves, grip and ready from the enclosing method.
        void Quick(string name, Stance from, (Stance Drawn, Stance Loosed) shot) =>
            moves.Act(
                name,
                0.72f,
                grip,
                (0, from),
                (0.2f, shot.Drawn),
                (0.28f, shot.Drawn.Lean(-1, 1)),
                (0.34f, shot.Loosed),
                (0.5f, shot.Loosed.Lean(1)),
                (0.7f, Stance.Blend(shot.Loosed, ready, 0.5f)),
                (1, ready)
            );
        // Each following attack starts in the loosed pose of the one before, which makes the three
        // a chain; changing their order means changing these start poses too.
        Quick("Attack00", ready, plain);
        Quick("Attack01", plain.Loosed, low);
        Quick("Attack02", low.Loosed, out_);
        // The body sinks and leans its weight back over a right foot placed at -0.36, for a longer
        // draw than the quick shots. Attack03, Skill01 and the last shot of Skill90 all use this
        // pair.
        var full = Shot(ready.Sink(0.06f).Shift(0, -0.05f).Foot('R', 0.16f, -0.36f));
        // The draw tightens from 0.2 to 0.32, then the release comes within 0.05 of the clip. The
        // recoil pushes the body back by 0.05 and is gone again at 0.5.
        moves.Act(
            "Attack03",
            0.95f,
            grip,
            (0, ready),
            (0.2f, full.Drawn),
            (0.32f, full.Drawn.Lean(-4, 3)),
            (0.37f, full.Loosed.Shift(0, -0.05f).Lean(-5)),
            (0.5f, full.Loosed),
            (0.7f, Stance.Blend(full.Loosed, ready, 0.4f)),
            (1, ready)
        );

        // Same shot as Attack03 with more force: the tension is held longer (0.16 to 0.31), the
        // recoil shift is 0.08 instead of 0.05, and it takes until 0.7 to settle.
        moves.Act(
            "Skill01",
            1,
            grip,
            (0, ready),
            (0.16f, full.Drawn),
            (0.31f, full.Drawn.Sink(0.03f).Lean(-5, 4)),
            (0.35f, full.Loosed.Shift(0, -0.08f).Lean(-8, 4)),
            (0.48f, full.Loosed.Shift(0, -0.05f)),
            (0.7f, full.Loosed),
            (1, ready)
        );
        // A height of 62 sends the arrow steeply up: the bow arm goes to 4 + 46.5 = 50.5, the
        // trunk to -15.5 and the head to -31.
        var rain = Shot(ready.Sink(0.05f), 62);
        // After the release the bow stays up until 0.7, and only the head comes back to level with
        // Look(0), so the hero looks at the field before lowering the weapon.
        moves.Act(
            "Skill02",
            1,
            grip,
            (0, ready),
            (0.16f, rain.Drawn),
            (0.26f, rain.Drawn.Lean(-3)),
            (0.3f, rain.Loosed.Sink(0.04f)),
            (0.5f, rain.Loosed),
            (0.7f, rain.Loosed.Look(0)),
            (1, ready)
        );
        // A leap up and back; the arrow is released in the air.
        var (jump, loose) = Shot(ready.Hip(0, 0.34f).Foot('L', 0.12f, 0.36f, 0.46f).Foot('R', 0.12f, 0.02f, 0.36f).Sole('L', 10), -14);
        // The first Tumble value tips the whole body back by 12 to 14 degrees in the air. The
        // release lies between 0.26 and 0.29, before the crouched landing at 0.38. That landing
        // sets its own feet, and the clip then settles into the low shot of Attack01.
        moves.Act(
            "Skill03",
            1.1f,
            grip,
            (0, ready),
            (0.06f, Crouch.ArmsOf(ready)),
            (0.18f, jump.Tumble(-12)),
            (0.26f, jump.Tumble(-14).Lean(-2)),
            (0.29f, loose.Tumble(-12)),
            (0.38f, Crouch.ArmsOf(loose).Foot('L', 0.14f, 0.3f).Foot('R', 0.17f, -0.3f).Sole('R', 40, 30)),
            (0.52f, low.Loosed.Sink(0.04f)),
            (0.7f, low.Loosed),
            (1, ready)
        );
        // Fixes the kneeling legs and the bow hand once, so that the keys of Skill04 only have to
        // move the string hand, the head and the trunk.
        var herbs = Kneeling.Hand('L', 26, -66, 0.86f).Aim('L', 30, -10);
        // The right hand reaches down to -96, comes back close to the body at 0.4 reach and rises
        // to 10 at 0.36 while the trunk tips back by 22. It then opens outwards, and the small
        // changes between 0.66 and 0.78 hold that pose.
        moves.Act(
            "Skill04",
            1.2f,
            grip,
            (0, ready),
            (0.2f, herbs.Hand('R', 40, -96, 0.8f).Look(26, 20)),
            (0.34f, herbs.Hand('R', -30, -8, 0.4f).Elbow('R', 30).Look(18)),
            (0.5f, herbs.Lean(-22).Hand('R', -26, 10, 0.36f).Look(-10)),
            (0.66f, herbs.Lean(-26).Hand('R', 50, -40, 0.86f).Look(-14)),
            (0.78f, herbs.Lean(-20).Hand('R', 40, -50, 0.86f).Look(-6)),
            (1, ready)
        );
        // The yaw of -14, 10 and 0 spreads the three arrows, and the hip sinks from 0.04 to 0.1 to
        // 0.16, so each shot is lower than the last.
        var (one, two, three) = (
            Shot(ready.Sink(0.04f), 2, -14),
            Shot(ready.Sink(0.1f), 2, 10),
            Shot(ready.Sink(0.16f).Foot('L', 0.13f, 0.36f).Foot('R', 0.16f, -0.34f), 4)
        );
        // Each drawn pose appears twice, which keeps the aim still for a moment, and its release
        // follows 0.03 later. The releases at 0.22, 0.42 and 0.62 are 0.2 apart, or 0.25 of the
        // clip's length of 1.25.
        moves.Act(
            "Skill05",
            1.25f,
            grip,
            (0, ready),
            (0.13f, one.Drawn),
            (0.19f, one.Drawn),
            (0.22f, one.Loosed),
            (0.32f, two.Drawn),
            (0.39f, two.Drawn),
            (0.42f, two.Loosed),
            (0.52f, three.Drawn),
            (0.59f, three.Drawn),
            (0.62f, three.Loosed.Lean(-4)),
            (0.78f, three.Loosed),
            (1, ready)
        );
        // The height of 30 counts from a body already in the air, with the hip at 0.5 and both
        // feet above that. Foot heights and hip height must be changed together here too.
        var hawk = Shot(ready.Hip(0, 0.5f).Foot('L', 0.1f, 0.14f, 0.62f).Foot('R', 0.1f, -0.28f, 0.6f).Sole('L', 40).Sole('R', 56), 30);
        // The body winds up to -30 and spins to 360 before the first arrow, which leaves between
        // 0.31 and 0.34 at the top of the leap. All later keys, through the landing and the second
        // shot at 0.59, keep 360 up to the turned ready at the end; dropping it from one would
        // spin the hero back in the middle of the aim.
        moves.Act(
            "Skill90",
            1.4f,
            grip,
            (0, ready),
            (0.1f, Crouch.ArmsOf(ready).Tumble(0, -30)),
            (0.2f, hawk.Drawn.Tumble(0, 240)),
            (0.27f, hawk.Drawn.Tumble(0, 360)),
            (0.31f, hawk.Drawn.Tumble(0, 360)),
            (0.34f, hawk.Loosed.Tumble(0, 360)),
            (0.43f, Crouch.ArmsOf(ready).Tumble(0, 360)),
            (0.5f, full.Drawn.Tumble(0, 360)),
            (0.56f, full.Drawn.Sink(0.05f).Lean(-5, 4).Tumble(0, 360)),
            (0.59f, full.Loosed.Shift(0, -0.08f).Lean(-8, 4).Tumble(0, 360)),
            (0.84f, full.Loosed.Tumble(0, 360)),
            (1, ready.Tumble(0, 360))
        );
    }

    /// <summary>
    /// Shows two shots with a full turn between them, so the last key is ready turned by 360.
    /// </summary>
    static (float, Stance)[] BowShown(Stance ready)
    {
        // The first shot points up at height 40 from the ready footing; the second is level, with
        // a lower hip and a longer step.
        var (up, at) = (Shot(ready, 40), Shot(ready.Sink(0.08f).Foot('L', 0.13f, 0.34f).Foot('R', 0.16f, -0.3f)));
        // The turn takes two keys, 180 at 0.38 and 360 at 0.5, and the later keys keep 360. The
        // second draw is then held until 0.72, much longer than the first, before its release at
        // 0.75.
        return
        [
            (0, ready),
            (0.16f, up.Drawn),
            (0.24f, up.Drawn.Lean(-2)),
            (0.27f, up.Loosed),
            (0.38f, ready.Tumble(0, 180).Sink(0.04f)),
            (0.5f, at.Drawn.Tumble(0, 360)),
            (0.72f, at.Drawn.Tumble(0, 360).Lean(-2, 2)),
            (0.75f, at.Loosed.Tumble(0, 360)),
            (0.86f, at.Loosed.Tumble(0, 360)),
            (1, ready.Tumble(0, 360)),
        ];
    }
}
