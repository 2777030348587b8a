using System.Numerics;

namespace Vandor.Engine;

/// <summary>Tells of many spheres which of them a camera sees, and in which band of distance each lies: once for each change.</summary>
public sealed class VisibilityGroup
{
    const int Unknown = -1,
        Hidden = int.MaxValue;

    /// <summary>Where each is, and its radius. There may be room for more than there are.</summary>
    public Vector4[] Spheres = [];
    public int Count;

    /// <summary>Where one band ends and the next begins, from near to far.</summary>
    public float[] Distances = [];

    /// <summary>Cameras that film none of these layers don't count.</summary>
    public int Mask = -1;

    /// <summary>The sphere's number, whether it is seen, and its band.</summary>
    public Action<int, bool, int>? Changed;
    readonly List<int> _bands = [];
    readonly Predicate<Camera> _films;

    public VisibilityGroup() => _films = camera => (camera.Mask & Mask) != 0;

    /// <summary>0 for the nearest, and for what isn't seen.</summary>
    public int BandOf(int sphere) => sphere < _bands.Count && _bands[sphere] is not (Unknown or Hidden) and var band ? band : 0;

    /// <summary>Those behind it move up by one.</summary>
    public void Remove(int sphere)
    {
        if (sphere < _bands.Count)
            _bands.RemoveAt(sphere);
    }

    /// <summary>Looks through all cameras at once: a film has its own. While none films, the window shows its last picture, and all stays as it is.</summary>
    public void Look()
    {
        if (!Camera.All.Exists(_films))
            return;
        while (_bands.Count < Count)
            _bands.Add(Unknown);
        for (var i = 0; i < Count && i < _bands.Count; i++)
        {
            var band = Hidden;
            foreach (var camera in Camera.All)
                if (_films(camera) && camera.Sees(Spheres[i]))
                    band = Math.Min(
                        band,
                        BandAt(Vector3.Distance(camera.Transform.Position, new(Spheres[i].X, Spheres[i].Y, Spheres[i].Z)))
                    );
            if (band == _bands[i])
                continue;
            _bands[i] = band;
            Changed?.Invoke(i, band != Hidden, band == Hidden ? 0 : band);
        }
    }

    int BandAt(float distance)
    {
        var band = 0;
        while (band < Distances.Length && distance >= Distances[band])
            band++;
        return band;
    }
}
