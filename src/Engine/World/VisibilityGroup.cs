using System.Numerics;

namespace Vandor.Engine;

/// <summary>Tracks which of many spheres are visible to a camera, and in which distance band each is. Reports every change once.</summary>
public sealed class VisibilityGroup
{
    const int Unknown = -1,
        Hidden = int.MaxValue;

    /// <summary>Centre and radius (W) of each sphere. Only the first <see cref="Count"/> entries are used.</summary>
    public Vector4[] Spheres = [];
    public int Count;

    /// <summary>Distances at which one band ends and the next begins, in ascending order.</summary>
    public float[] Distances = [];

    /// <summary>Cameras that render none of these layers are ignored.</summary>
    public int Mask = -1;

    /// <summary>Called with the sphere's index, whether it is visible, and its band.</summary>
    public Action<int, bool, int>? Changed;
    readonly List<int> _bands = [];
    readonly Predicate<Camera> _films;

    public VisibilityGroup() => _films = camera => (camera.Mask & Mask) != 0;

    /// <summary>The sphere's distance band: 0 for the nearest and for invisible ones.</summary>
    public int BandOf(int sphere) => sphere < _bands.Count && _bands[sphere] is not (Unknown or Hidden) and var band ? band : 0;

    /// <summary>Removes a sphere; the indices of those after it decrease by one.</summary>
    public void Remove(int sphere)
    {
        if (sphere < _bands.Count)
            _bands.RemoveAt(sphere);
    }

    /// <summary>Updates all spheres for all cameras, since cutscenes have their own. If no camera renders, the window keeps its last image,
    /// and nothing changes here.</summary>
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
