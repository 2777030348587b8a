using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>How a hand holds a weapon. Tilt is the angle out of the fist in degrees; Turned points the edge back over the arm; RightHanded
/// mirrors all poses; Sheathed hangs the weapon on the belt.</summary>
readonly record struct Grip(float Tilt = 0, bool Turned = false, bool RightHanded = false, bool Sheathed = false);

/// <summary>A person's pose, described by where the feet stand, where the hands reach and where a weapon points. The joints are computed
/// from that, so feet stay in place while the body moves. Both sides are mirrored: outward is positive for each. Angles are in degrees,
/// positions in metres.</summary>
sealed class Stance
{
    const int Hips = 0,
        HipsTurn = 1,
        Back = 2,
        Eyes = 3,
        Whole = 4,
        Feet = 5,
        Soles = 7,
        Hands = 9,
        Wrists = 11,
        Aims = 13,
        Elbows = 15,
        Rest = 16,
        Base = 17,
        Count = 18;

    /// <summary>Seconds by which each part of the pose is ahead of the chest: hips lead, hands and weapons follow.</summary>
    static readonly float[] Lead =
    [
        0.035f,
        0.045f,
        0.015f,
        0.04f,
        0,
        0.03f,
        0.03f,
        0.03f,
        0.03f,
        -0.01f,
        -0.01f,
        -0.03f,
        -0.03f,
        -0.025f,
        -0.025f,
        0,
        0,
        0.02f,
    ];

    readonly Vector3[] _says = new Vector3[Count];

    Stance() { }

    public static readonly Stance Plain = new Stance()
        .Foot('L', 0.11f, 0)
        .Foot('R', 0.11f, 0)
        .Hand('L', 12, -82, 0.97f)
        .Hand('R', 12, -82, 0.97f)
        .Elbow('L', 14)
        .Elbow('R', 14);

    static int Of(char side) => side == 'L' ? 0 : 1;

    Stance With(int what, Vector3 value)
    {
        var changed = new Stance();
        _says.CopyTo(changed._says, 0);
        changed._says[what] = value;
        return changed;
    }

    /// <summary>Moves the hips from their rest position; a negative y lowers them.</summary>
    public Stance Hip(float x, float y, float z = 0) => With(Hips, new(x, y, z));

    public Stance Sink(float by) => With(Hips, _says[Hips] - new Vector3(0, by, 0));

    public Stance Shift(float x, float z) => With(Hips, _says[Hips] + new Vector3(x, 0, z));

    /// <summary>Turns the hips: forward, to the right, and tilted to the left.</summary>
    public Stance Turn(float pitch, float yaw = 0, float roll = 0) => With(HipsTurn, new(pitch, yaw, roll));

    /// <summary>Bends the back between hips and shoulders.</summary>
    public Stance Bend(float pitch, float yaw = 0, float roll = 0) => With(Back, new(pitch, yaw, roll));

    public Stance Lean(float pitch, float yaw = 0, float roll = 0) => With(Back, _says[Back] + new Vector3(pitch, yaw, roll));

    /// <summary>Turns the face, relative to the feet: the neck compensates for the back.</summary>
    public Stance Look(float pitch, float yaw = 0, float roll = 0) => With(Eyes, new(pitch, yaw, roll));

    /// <summary>Turns the whole body round its hips, for falls, rolls and turns on the spot.</summary>
    public Stance Tumble(float pitch, float yaw = 0, float roll = 0) => With(Whole, new(pitch, yaw, roll));

    /// <summary>Moves the whole body away from where it stood.</summary>
    public Stance Carry(float up, float ahead = 0) => With(Base, new(0, up, ahead));

    public Stance Foot(char side, float x, float z, float y = 0) => With(Feet + Of(side), new(x, y, z));

    /// <summary>Lifts the heel (below 0 the toes), and turns the toes and the knee outward.</summary>
    public Stance Sole(char side, float heel, float yaw = 0, float knee = 0) => With(Soles + Of(side), new(heel, yaw, knee));

    /// <summary>Puts a hand at a direction from the shoulder. A height of 0 is ahead, -90 down, 90 up; beyond these the hand is behind the
    /// body. A reach of 1 is a straight arm.</summary>
    public Stance Hand(char side, float yaw, float height, float reach = 0.97f) => With(Hands + Of(side), new(yaw, height, reach));

    public Stance Elbow(char side, float outward) =>
        With(Elbows, side == 'L' ? _says[Elbows] with { X = outward } : _says[Elbows] with { Y = outward });

    /// <summary>Bends the wrist down, outward, and twists it.</summary>
    public Stance Wrist(char side, float pitch, float yaw = 0, float roll = 0) => With(Wrists + Of(side), new(pitch, yaw, roll));

    /// <summary>Points the held weapon in a direction relative to the chest; the wrist turns as needed.</summary>
    public Stance Aim(char side, float yaw, float height, float sure = 1) => With(Aims + Of(side), new(yaw, height, sure));

    /// <summary>The right hand also grips the left hand's weapon, at this distance along it.</summary>
    public Stance Both(float along, float sure = 1) => With(Rest, _says[Rest] with { X = sure, Y = along });

    /// <summary>Lets the head hang with the back instead of looking ahead.</summary>
    public Stance Limp(float how = 1) => With(Rest, _says[Rest] with { Z = how });

    /// <summary>This pose with the arms of another.</summary>
    public Stance ArmsOf(Stance other)
    {
        var changed = With(Elbows, other._says[Elbows]);
        for (var i = Hands; i < Elbows; i++)
            changed._says[i] = other._says[i];
        (changed._says[Rest].X, changed._says[Rest].Y) = (other._says[Rest].X, other._says[Rest].Y);
        return changed;
    }

    public static Stance Blend(Stance a, Stance b, float share)
    {
        var changed = new Stance();
        for (var i = 0; i < Count; i++)
            changed._says[i] = Vector3.Lerp(a._says[i], b._says[i], share);
        return changed;
    }

    // ---- Movement between poses

    /// <summary>The pose at a time between key poses. The movement runs through the keys without stopping and doesn't overshoot them: a
    /// value that turns back comes to rest at its key.</summary>
    public static Stance Between((float At, Stance Stance)[] keys, float t, float length)
    {
        var changed = new Stance();
        for (var i = 0; i < Count; i++)
            changed._says[i] = Smooth(keys, i, Math.Clamp(t + Lead[i] / length, 0, 1));
        return changed;
    }

    static Vector3 Smooth((float At, Stance Stance)[] keys, int what, float t)
    {
        var next = Array.FindIndex(keys, key => key.At >= t);
        if (next <= 0)
            return (next == 0 ? keys[0] : keys[^1]).Stance._says[what];
        var (from, to) = (keys[next - 1], keys[next]);
        var (span, a, b) = (to.At - from.At, from.Stance._says[what], to.Stance._says[what]);
        var (leaving, coming) = (Slope(keys, next - 1, what) * span, Slope(keys, next, what) * span);
        var s = (t - from.At) / span;
        var (s2, s3) = (s * s, s * s * s);
        return a * (2 * s3 - 3 * s2 + 1) + leaving * (s3 - 2 * s2 + s) + b * (3 * s2 - 2 * s3) + coming * (s3 - s2);
    }

    static Vector3 Slope((float At, Stance Stance)[] keys, int key, int what)
    {
        if (key == 0 || key == keys.Length - 1)
            return default;
        var (before, after) = (keys[key].At - keys[key - 1].At, keys[key + 1].At - keys[key].At);
        var (a, b) = (
            (keys[key].Stance._says[what] - keys[key - 1].Stance._says[what]) / before,
            (keys[key + 1].Stance._says[what] - keys[key].Stance._says[what]) / after
        );
        float One(float x, float y) => x * y <= 0 ? 0 : 3 * (before + after) / ((2 * after + before) / x + (after + 2 * before) / y);
        return new(One(a.X, b.X), One(a.Y, b.Y), One(a.Z, b.Z));
    }

    // ---- The joints

    static Quaternion Q(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * Maths.DegToRad, degrees.X * Maths.DegToRad, degrees.Z * Maths.DegToRad);

    static Vector3 Rotate(Quaternion by, Vector3 v) => Vector3.Transform(v, by);

    static Vector3 Towards(float s, float yaw, float height)
    {
        var ((sy, cy), (sh, ch)) = (MathF.SinCos(yaw * Maths.DegToRad), MathF.SinCos(height * Maths.DegToRad));
        return new(s * sy * ch, sh, cy * ch);
    }

    static Quaternion Frame(Vector3 way, Vector3 hinge)
    {
        var z = Vector3.Normalize(way);
        var x = Vector3.Normalize(hinge - z * Vector3.Dot(hinge, z));
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>Turns both bones of a limb so that its end reaches a point and its joint bends in a direction.</summary>
    static (Quaternion Upper, Quaternion Lower) Limb(Vector3 from, Vector3 to, Vector3 poke, Vector3 upper, Vector3 lower, float hinge)
    {
        var (a, b, way) = (upper.Length(), lower.Length(), Vector3.Normalize(to - from));
        var d = Math.Clamp(Vector3.Distance(from, to), MathF.Abs(a - b) + 0.05f, (a + b) * 0.9985f);
        poke = Vector3.Normalize(poke - way * Vector3.Dot(poke, way));
        var along = (a * a + d * d - b * b) / (2 * d);
        var middle = way * along + poke * MathF.Sqrt(MathF.Max(0, a * a - along * along));
        var axis = Vector3.Cross(way, poke) * hinge;
        return (
            Frame(middle, axis) * Quaternion.Inverse(Frame(upper, Vector3.UnitX)),
            Frame(way * d - middle, axis) * Quaternion.Inverse(Frame(lower, Vector3.UnitX))
        );
    }

    public Pose Solve(Grip grip = default)
    {
        var bones = Humans.Bones;
        Vector3 Local(string bone) => bones.Local(bones.Number(bone));
        var pose = new Pose();
        var (hips, back, whole) = (Q(_says[HipsTurn]), _says[Back], Q(_says[Whole]));
        var (spine, chest) = (hips * Q(back * 0.45f), hips * Q(back));
        pose.Exact[Humans.Hips] = whole * hips;
        pose.Exact[Humans.Spine] = Q(back * 0.45f);
        pose.Exact[Humans.Chest] = Quaternion.Inverse(spine) * chest;
        var neck = Quaternion.Slerp(Quaternion.Inverse(chest) * Q(_says[Eyes]), Q(_says[Eyes]), _says[Rest].Z);
        if (neck.W < 0)
            neck = -neck;
        // A neck turns by at most 65 degrees.
        if (MathF.Acos(Math.Clamp(neck.W, -1, 1)) * 2 / Maths.DegToRad is > 65 and var far)
            neck = Quaternion.Slerp(Quaternion.Identity, neck, 65 / far);
        pose.Exact[Humans.Neck] = Quaternion.Slerp(Quaternion.Identity, neck, 0.35f);
        pose.Exact[Humans.Head] = Quaternion.Inverse(pose.Exact[Humans.Neck]) * neck;

        var hip = bones.Place(Humans.Hips) + _says[Hips];
        hip.Y -= Short(hips, hip);
        pose.Root = hip - bones.Place(Humans.Hips) + _says[Base];
        foreach (var side in Humans.Sides)
        {
            var (sole, ankle) = Ankle(side);
            var s = side == 'L' ? -1 : 1;
            var ahead = Rotate(
                Q(new(0, (_says[HipsTurn].Y + s * _says[Soles + Of(side)].Y) * 0.5f + s * _says[Soles + Of(side)].Z, 0)),
                Vector3.UnitZ
            );
            var (thigh, calf) = Limb(
                hip + Rotate(hips, Local(Humans.Thigh(side))),
                ankle,
                ahead,
                Local(Humans.Calf(side)),
                Local(Humans.Foot(side)),
                -1
            );
            pose.Exact[Humans.Thigh(side)] = Quaternion.Inverse(hips) * thigh;
            pose.Exact[Humans.Calf(side)] = Quaternion.Inverse(thigh) * calf;
            pose.Exact[Humans.Foot(side)] = Quaternion.Inverse(calf) * sole;
        }

        var breast = hip + Rotate(hips, Local(Humans.Spine)) + Rotate(spine, Local(Humans.Chest));
        var (held, shaft) = Reach('L', default, default);
        if (_says[Rest].X > 0)
            Reach('R', held + shaft * _says[Rest].Y, shaft);
        else
            Reach('R', default, default);
        return grip.RightHanded ? Mirrored(pose) : pose;

        // Poses an arm. Returns where the hand holds its weapon and the weapon's direction.
        (Vector3 Held, Vector3 Way) Reach(char side, Vector3 hold, Vector3 along)
        {
            var (s, say) = (side == 'L' ? -1 : 1, _says[Hands + Of(side)]);
            var (arm, fore, palm) = (Local(Humans.Fore(side)), Local(Humans.Hand(side)), Local(side == 'L' ? "B_LeftHand" : "B_RightHand"));
            var shoulder = breast + Rotate(chest, Local(Humans.Arm(side)));
            var to = shoulder + Rotate(chest, Towards(s, say.X, say.Y)) * (say.Z * (arm.Length() + fore.Length()));
            if (hold != default)
                to = Vector3.Lerp(to, hold - Vector3.Normalize(hold - shoulder) * palm.Length(), _says[Rest].X);
            // The elbow hangs down, turned outward by the pose's angle.
            var (yaw, pitch) = (Q(new(0, s * say.X, 0)), Q(new(-90 - say.Y, 0, 0)));
            var (sine, cosine) = MathF.SinCos((side == 'L' ? _says[Elbows].X : _says[Elbows].Y) * Maths.DegToRad);
            var poke = Rotate(chest, Rotate(yaw, Rotate(pitch, -Vector3.UnitZ) * cosine + new Vector3(s * sine, 0, 0)));
            var (upper, lower) = Limb(shoulder, to, poke, arm, fore, 1);
            var (wrist, aim, tilt) = (
                _says[Wrists + Of(side)],
                _says[Aims + Of(side)],
                side == 'L' || hold == default ? grip.Tilt * Maths.DegToRad : 0
            );
            var hand = lower * Q(new(wrist.X, s * wrist.Y, s * wrist.Z));
            var points = new Vector3(0, MathF.Sin(tilt), MathF.Cos(tilt));
            if (hold != default)
                hand = Quaternion.Slerp(hand, Maths.FromTo(Rotate(hand, Vector3.UnitZ), along) * hand, _says[Rest].X);
            else if (aim.Z > 0)
            {
                var way = Rotate(chest, Towards(s, aim.X, aim.Y));
                var sure = Maths.FromTo(Rotate(lower, points), way) * lower;
                if (grip.Turned)
                    sure = Quaternion.CreateFromAxisAngle(way, MathF.PI) * sure;
                hand = Quaternion.Slerp(hand, sure, aim.Z);
            }
            pose.Exact[Humans.Arm(side)] = Quaternion.Inverse(chest) * upper;
            pose.Exact[Humans.Fore(side)] = Quaternion.Inverse(upper) * lower;
            pose.Exact[Humans.Hand(side)] = Quaternion.Inverse(lower) * hand;
            var wristAt = shoulder + Rotate(upper, arm) + Rotate(lower, fore);
            if (grip.Sheathed)
            {
                // On the belt, the hilt stands out in front of the hip and the blade lies along the leg.
                var (thing, back) = (side == 'L' ? "B_LeftHand" : "B_RightHand", Quaternion.Inverse(hand));
                pose.Shifts[thing] = Rotate(back, hip + Rotate(hips, new(s * 0.2f, 0.065f, 0.07f)) - wristAt) - palm;
                pose.Exact[thing] = back * hips * Maths.FromTo(Vector3.UnitZ, Vector3.Normalize(new(s * 0.1f, -0.78f, -0.6f)));
            }
            return (wristAt + Rotate(hand, palm), Rotate(hand, points));
        }
    }

    static Pose Mirrored(Pose pose)
    {
        var other = new Pose { Root = pose.Root with { X = -pose.Root.X } };
        foreach (var (bone, turn) in pose.Exact)
            other.Exact[bone.Contains(" L ", StringComparison.Ordinal) ? bone.Replace(" L ", " R ") : bone.Replace(" R ", " L ")] = new(
                turn.X,
                -turn.Y,
                -turn.Z,
                turn.W
            );
        return other;
    }

    /// <summary>Turns a foot over its ball when the heel is up, and over its heel when the toes are.</summary>
    (Quaternion Sole, Vector3 Ankle) Ankle(char side)
    {
        var (s, place, turn) = (side == 'L' ? -1 : 1, _says[Feet + Of(side)], _says[Soles + Of(side)]);
        var sole = Q(new(turn.X, s * turn.Y, 0));
        var pivot = Rotate(Q(new(0, s * turn.Y, 0)), new(0, 0, turn.X > 0 ? 0.1f : -0.07f));
        return (sole, new Vector3(s * place.X, place.Y, place.Z - 0.02f) + pivot + Rotate(sole, new(0, 0.1f, turn.X > 0 ? -0.1f : 0.07f)));
    }

    /// <summary>How far the hips must come down so that both legs reach their feet.</summary>
    float Short(Quaternion hips, Vector3 hip)
    {
        var down = 0f;
        foreach (var side in Humans.Sides)
        {
            if (_says[Feet + Of(side)].Y >= 0.15f)
                continue;
            var away = Ankle(side).Ankle - hip - Rotate(hips, Humans.Bones.Local(Humans.Bones.Number(Humans.Thigh(side))));
            var most = 0.826f;
            var (flat, deep) = (away.X * away.X + away.Z * away.Z, -away.Y);
            if (flat + deep * deep > most * most && flat < most * most)
                down = MathF.Max(down, (deep - MathF.Sqrt(most * most - flat)) * (1 - MathF.Max(0, _says[Feet + Of(side)].Y) / 0.15f));
        }
        return down;
    }
}
