using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>Finds the fire that shines on somebody.</summary>
sealed class Firelight
{
    // Middle of a body above its feet.
    static readonly Vector3 Middle = new(0, 1, 0);
    readonly List<LightProbe> _near = [];

    /// <summary>Takes those that shine on anything in view.</summary>
    public void Look(Func<Bounds, bool> sees)
    {
        _near.Clear();
        if (!Quality.Now.Firelight)
            return;
        foreach (var fire in Environment3D.LightProbes)
            if (sees(new Bounds(fire.At, new Vector3(fire.Reach))))
                _near.Add(fire);
    }

    /// <summary>The one that is brightest where a body stands; one that reaches nowhere, if there is none.</summary>
    public LightProbe On(MeshRenderer renderer)
    {
        LightProbe brightest = default;
        if (_near.Count == 0 || renderer is not SkinnedRenderer && (1 << renderer.Owner.Layer & Sunlight.Moving) == 0)
            return brightest;
        var (box, most) = (renderer.WorldBounds, 0f);
        var place = renderer is SkinnedRenderer ? box.Center + Middle : box.Center;
        foreach (var fire in _near)
            // A large one may be touched by it though its middle isn't.
            if (1 - MathF.Max(0, Vector3.Distance(place, fire.At) - 1) / fire.Reach is var light && light > most)
                (brightest, most) = (fire, light);
        return brightest;
    }
}
