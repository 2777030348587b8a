namespace Vandor.Client;

/// <summary>Component with the positions of the treetops in a level. They have no colliders, but hide what is behind them.</summary>
public sealed class TreeCrowns : Component
{
    /// <summary>Spheres with four numbers each: the center and the radius.</summary>
    [Field]
    public float[] spheres = [];

    static TreeCrowns _here;

    static void ResetStatics() => _here = null;

    protected override void OnEnabled() => _here = this;

    protected override void OnDisabled()
    {
        if (ReferenceEquals(_here, this))
            _here = null;
    }

    public static bool Hide(Vector3 from, Vector3 to)
    {
        if (_here == null)
            return false;
        var (way, length) = (Maths.Unit(to - from), Vector3.Distance(from, to));
        var spheres = _here.spheres;
        for (var i = 0; i + 3 < spheres.Length; i += 4)
        {
            var aside = new Vector3(spheres[i], spheres[i + 1], spheres[i + 2]) - from;
            var along = Vector3.Dot(aside, way);
            if (along > 0 && along < length && aside.LengthSquared() - along * along < spheres[i + 3] * spheres[i + 3])
                return true;
        }
        return false;
    }
}
