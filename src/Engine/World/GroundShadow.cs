using System.Numerics;

namespace Vandor.Engine;

/// <summary>Component that draws a soft dark disc on the ground below its object, tilted with the slope.</summary>
public sealed class GroundShadow : Component
{
    internal static readonly List<GroundShadow> All = [];

    static GroundShadow() => Runtime.OnStart(All.Clear);

    public float Radius = 0.6f,
        Strength = 0.55f;

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    /// <summary>Four corners at the height of the ground. Where there is no navigation mesh, they keep the object's height.</summary>
    internal void Corners(Vector3 place, float radius, out Vector3 a, out Vector3 b, out Vector3 c, out Vector3 d)
    {
        (a, b, c, d) = (On(place, -radius, -radius), On(place, -radius, radius), On(place, radius, radius), On(place, radius, -radius));
    }

    internal static Vector3 On(Vector3 place, float x, float z, float reach = 1.2f)
    {
        var point = place + new Vector3(x, 0, z);
        var under = Navigation.Graph?.Under(point, reach, Navigation.AllAreas) ?? -1;
        return under < 0 ? point : point with { Y = Navigation.Graph!.Height(under, new Vector2(point.X, point.Z)) + 0.05f };
    }
}

/// <summary>Component that draws a ring on the ground around its object. The ring follows the ground all the way round.</summary>
public sealed class GroundRing : Component
{
    internal static readonly List<GroundRing> All = [];

    static GroundRing() => Runtime.OnStart(All.Clear);

    public float Radius = 1,
        Width = 0.15f;
    public Color Color = Color.White;

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);
}
