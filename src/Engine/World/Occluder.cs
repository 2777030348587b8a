using System.Numerics;

namespace Vandor.Engine;

/// <summary>A solid, static box of one cubic metre, multiplied by its object's scale. Objects completely behind it aren't drawn.</summary>
public sealed class Occluder : Component
{
    internal static readonly List<Occluder> All = [];

    /// <summary>How far a tower of the same house extends beyond the box's front and roof. That part hides nothing, but fades out together
    /// with the house.</summary>
    public float Front,
        Top;

    static Occluder() => Runtime.OnStart(All.Clear);

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    public Bounds WorldBounds => new Bounds(default, new(0.5f)).In(Transform.World);

    // Planes around the hidden space: the box's sides that face the camera (at most three), and a plane through the camera along each edge
    // of the box's outline (at most six).
    readonly Vector4[] _planes = new Vector4[9];
    int _count;

    /// <summary>Computes the space that is hidden from a camera position.</summary>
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
                // This side and its neighbours share the four edges along the last axis. An edge belongs to the outline if only one of its
                // two sides is visible.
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

    /// <summary>Whether a box is completely hidden from the position of the last <see cref="Look"/>.</summary>
    public bool Hides(Bounds box)
    {
        foreach (var plane in _planes.AsSpan(0, _count))
        {
            var inwards = new Vector3(plane.X, plane.Y, plane.Z);
            if (Vector3.Dot(inwards, box.Center) + plane.W < Vector3.Dot(Vector3.Abs(inwards), box.Extents))
                return false;
        }
        // From inside the box, nothing is hidden.
        return _count > 0;
    }
}
