namespace Vandor.Client;

/// <summary>Functions that find obstacles between the camera and the point that it looks at.</summary>
public static class ZoneCameraUtil
{
    static readonly List<RayHit> _closestRaycastHits = [];
    static readonly Comparison<RayHit> RaycastHitComparator = static (a, b) => a.Distance.CompareTo(b.Distance);

    [Lasting("Written before each look at it.")]
    static readonly Vector3[] _corners = new Vector3[4];

    static void ResetStatics() => _closestRaycastHits.Clear();

    public static Quaternion CalcLookRotation(Vector3 vDir) =>
        QuaternionUtils.LookRotation(Maths.Unit(vDir), Vector3.UnitY, Quaternion.Identity);

    /// <summary>Vectors from the camera to the corners of its near clipping plane.</summary>
    public static ReadOnlySpan<Vector3> setUpClippingPlanes(Vector3 eye, Vector3 at, Camera camera)
    {
        var height = camera.Near * MathF.Tan(camera.FieldOfView / 2 * Maths.DegToRad);
        var forward = Maths.Unit(at - eye);
        var right = camera.Transform.Right;
        var up = Maths.Unit(Vector3.Cross(forward, right)) * height;
        right *= height * camera.Aspect;
        forward *= camera.Near;
        (_corners[0], _corners[1], _corners[2], _corners[3]) = (
            forward - right + up,
            forward + right + up,
            forward - right - up,
            forward + right - up
        );
        return _corners;
    }

    static bool ImprovedRaycastAll(Vector3 start, Vector3 direction, float distance)
    {
        if (!Physics.Raycast(new Ray(start, direction), out var hit, distance, GLayers.Mask_BlockingVolume))
            return false;
        _closestRaycastHits.Add(hit);
        return true;
    }

    /// <summary>Distance from the point looked at to the first obstacle; -1 if at most the corners of the view are covered.</summary>
    public static float CheckForOccultation(Vector3 eye, Vector3 at, Camera camera)
    {
        var (way, length) = (eye - at, Vector3.Distance(eye, at));
        _closestRaycastHits.Clear();
        if (!ImprovedRaycastAll(at, way, length))
            return -1;
        foreach (var corner in setUpClippingPlanes(eye, at, camera))
            ImprovedRaycastAll(at + corner, way, length);
        _closestRaycastHits.Sort(RaycastHitComparator);
        return _closestRaycastHits[0].Distance;
    }
}
