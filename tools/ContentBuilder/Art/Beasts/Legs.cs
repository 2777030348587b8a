using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A leg of two bones and a foot, with the position of its sole and the direction in which its joint bends.</summary>
sealed record Leg(string Upper, string Lower, string Foot, Vector3 Sole, Vector3 Bend);

/// <summary>Computes how legs must bend for their feet to stand where a pose puts them.</summary>
static class Legs
{
    public static Pose Plant(Skeleton skeleton, Pose pose)
    {
        if (skeleton.Legs.Count == 0 || pose.Loose >= 1)
            return pose;
        foreach (var leg in skeleton.Legs)
        {
            var (parentTurn, hip) = Reach(skeleton, pose, leg.Upper);
            var (upper, lower, foot) = (skeleton.Place(leg.Upper), skeleton.Place(leg.Lower), skeleton.Place(leg.Foot));
            // The foot stays on the ground however the body moves, and rolls over its sole.
            var footTurn = Motions.Turn(pose.Turns.GetValueOrDefault(leg.Foot));
            var ankle = leg.Sole + pose.Feet.GetValueOrDefault(leg.Foot) + Vector3.Transform(foot - leg.Sole, footTurn);
            var (thigh, shin) = (Vector3.Distance(upper, lower), Vector3.Distance(lower, foot));
            var way = ankle - hip;
            var length = Math.Clamp(way.Length(), MathF.Abs(thigh - shin) + 0.01f, (thigh + shin) * 0.998f);
            way = Maths.Unit(way);
            ankle = hip + way * length;
            var along = (thigh * thigh - shin * shin + length * length) / (2 * length);
            var bend = Vector3.Transform(leg.Bend, parentTurn);
            bend = Maths.Unit(bend - way * Vector3.Dot(bend, way));
            var knee = hip + way * along + bend * MathF.Sqrt(MathF.Max(0, thigh * thigh - along * along));
            var upperTurn = Between(Vector3.Transform(lower - upper, parentTurn), knee - hip) * parentTurn;
            var lowerTurn = Between(Vector3.Transform(foot - lower, upperTurn), ankle - knee) * upperTurn;
            Set(pose, leg.Upper, Quaternion.Inverse(parentTurn) * upperTurn);
            Set(pose, leg.Lower, Quaternion.Inverse(upperTurn) * lowerTurn);
            Set(pose, leg.Foot, Quaternion.Inverse(lowerTurn) * footTurn);
        }
        return pose;
    }

    static void Set(Pose pose, string bone, Quaternion turn) =>
        pose.Exact[bone] = pose.Loose <= 0 ? turn : Quaternion.Slerp(turn, Motions.Turn(pose.Turns.GetValueOrDefault(bone)), pose.Loose);

    /// <summary>The rotation of a bone's parent, and the position where the bone begins.</summary>
    static (Quaternion Turn, Vector3 Place) Reach(Skeleton skeleton, Pose pose, string bone)
    {
        var number = skeleton.Number(bone);
        var parent = skeleton.Bones[number].Parent;
        if (parent.Length == 0)
            return (Quaternion.Identity, skeleton.Bones[number].Place + pose.Root);
        var (turn, place) = Reach(skeleton, pose, parent);
        turn *= pose.Exact.TryGetValue(parent, out var exact) ? exact : Motions.Turn(pose.Turns.GetValueOrDefault(parent));
        return (turn, place + Vector3.Transform(skeleton.Local(number) + pose.Shifts.GetValueOrDefault(bone), turn));
    }

    static Quaternion Between(Vector3 from, Vector3 to)
    {
        (from, to) = (Maths.Unit(from), Maths.Unit(to));
        var cosine = Vector3.Dot(from, to);
        return cosine < -0.9999f
            ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI)
            : Quaternion.Normalize(new(Vector3.Cross(from, to), 1 + cosine));
    }

    /// <summary>A foot's offset from its rest position at a phase of the step. On the ground it moves back as fast as the body moves
    /// forward, so that it doesn't slide.</summary>
    public static (Vector3 Place, float Lift) Step(float t, float speed, float length, float stands, float height)
    {
        t -= MathF.Floor(t);
        var half = speed * length * stands / 2;
        if (t < stands)
            return (new(0, 0, half - t / stands * half * 2), 0);
        var s = (t - stands) / (1 - stands);
        var lift = MathF.Sin(s * MathF.PI);
        return (new(0, lift * height, -half + half * 2 * (s * s * (3 - 2 * s))), lift * (1 - s * 0.4f));
    }
}
