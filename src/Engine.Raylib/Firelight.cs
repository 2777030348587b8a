using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>Fires and lamps that shine on entities. The shader adds up their light at each vertex, so it changes smoothly from one fire to
/// the next, and all entities near any fire can be drawn together.</summary>
sealed class Firelight
{
    /// <summary>Maximum number of lights; the same number is in world.vs.</summary>
    const int Most = 12;

    // Centre of an entity above its feet.
    static readonly Vector3 Middle = new(0, 1, 0);
    readonly List<(LightProbe Fire, float Away)> _near = [];

    // The position and reach of each light, followed by their colours.
    readonly Vector4[] _told = new Vector4[Most * 2];

    /// <summary>Selects the lights that reach anything in view; if there are too many, those nearest to the given point.</summary>
    public void Look(Vector3 middle, Func<Bounds, bool> sees)
    {
        _near.Clear();
        if (!Quality.Now.Firelight)
            return;
        foreach (var fire in Environment3D.LightProbes)
            if (sees(new Bounds(fire.At, new Vector3(fire.Reach))))
                _near.Add((fire, Vector3.Distance(fire.At, middle) - fire.Reach));
        if (_near.Count > Most)
        {
            _near.Sort(static (a, b) => a.Away.CompareTo(b.Away));
            _near.RemoveRange(Most, _near.Count - Most);
        }
        Array.Clear(_told);
        for (var i = 0; i < _near.Count; i++)
            (_told[i], _told[Most + i]) = (new(_near[i].Fire.At, 1 / _near[i].Fire.Reach), new(Sunlight.Linear(_near[i].Fire.Color), 0));
    }

    public void Tell(GpuShader shader) => shader.Set("uFires", _told);

    public bool ShinesOn(MeshRenderer renderer)
    {
        if (_near.Count == 0 || renderer is not SkinnedRenderer && (1 << renderer.Owner.Layer & Sunlight.Moving) == 0)
            return false;
        var box = renderer.WorldBounds;
        var place = renderer is SkinnedRenderer ? box.Center + Middle : box.Center;
        foreach (var (fire, _) in _near)
            // One metre of tolerance: a large entity may be lit although its centre is out of reach.
            if (Vector3.Distance(place, fire.At) - 1 < fire.Reach)
                return true;
        return false;
    }
}
