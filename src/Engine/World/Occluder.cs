using System.Numerics;

namespace Vandor.Engine;

/// <summary>A solid box that stands still, a metre wide, high and deep before its node's scale. What lies wholly behind it isn't drawn.</summary>
public sealed class Occluder : Component
{
    internal static readonly List<Occluder> All = [];

    /// <summary>How far a tower of the same house stands out before its front and over its roof. It hides nothing, but fades with the house.</summary>
    public float Front,
        Top;

    static Occluder() => Runtime.OnStart(All.Clear);

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    public Bounds WorldBounds => new Bounds(default, new(0.5f)).In(Transform.World);

    // What the eye can't see has flat sides: those of the box that look at the eye, and one through the eye along each edge of the box's outline.
    // Of a box one sees at most three sides, and six edges run round them.
    readonly Vector4[] _planes = new Vector4[9];
    int _count;

    /// <summary>Finds what it hides from there.</summary>
    public void Look(Vector3 eye)
    {
        _count = 0;
        var (box, middle) = (Transform.World, Transform.Position);
        ReadOnlySpan<Vector3> halves =
        [
            new Vector3(box.M11, box.M12, box.M13) / 2,
            new Vector3(box.M21, box.M22, box.M23) / 2,
            new Vector3(box.M31, box.M32, box.M33) / 2,
        ];
        for (var axis = 0; axis < 3; axis++)
        {
            var (next, last) = (halves[(axis + 1) % 3], halves[(axis + 2) % 3]);
            for (var side = -1; side <= 1; side += 2)
            {
                var face = halves[axis] * side;
                if (IsSeen(face))
                    Add(-face, middle + face);
                // The four edges along the last axis lie between this one's sides and the next one's.
                for (var other = -1; other <= 1; other += 2)
                    if (IsSeen(face) != IsSeen(next * other))
                    {
                        var inwards = Vector3.Cross(last, middle + face + next * other - eye);
                        Add(Vector3.Dot(inwards, middle - eye) < 0 ? -inwards : inwards, eye);
                    }
            }
        }

        bool IsSeen(Vector3 face) => Vector3.Dot(face, eye - middle - face) > 0;
    }

    void Add(Vector3 inwards, Vector3 through) => _planes[_count++] = new(inwards, -Vector3.Dot(inwards, through));

    /// <summary>Whether nothing of that can be seen from where it looked last.</summary>
    public bool Hides(Bounds box)
    {
        foreach (var plane in _planes.AsSpan(0, _count))
        {
            var inwards = new Vector3(plane.X, plane.Y, plane.Z);
            if (Vector3.Dot(inwards, box.Center) + plane.W < Vector3.Dot(Vector3.Abs(inwards), box.Extents))
                return false;
        }
        // Whoever stands in the box sees all.
        return _count > 0;
    }
}
