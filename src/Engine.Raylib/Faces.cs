using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>Selects the triangles of a large static mesh that face the camera and are in view. Without a graphics card, the driver computes
/// every vertex before it drops a triangle, so this saves time.</summary>
sealed class Faces
{
    const int Block = 64;

    readonly ushort[] _corners,
        _seen;
    readonly Vector3[] _positions;
    readonly Vector4[] _planes;
    readonly Bounds[] _boxes;
    readonly List<int> _giving = [],
        _fading = [];
    (int View, float Slack, Clearing? Clearing) _last;

    public int Count { get; private set; }

    /// <summary>End of the triangles outside the cleared space. They are drawn as usual.</summary>
    public int Firm { get; private set; }

    /// <summary>End of the triangles that may have opaque pixels or be between the camera and the hero. After them come those that fade
    /// close to the camera; some triangles are in both groups.</summary>
    public int Whole { get; private set; }
    public ReadOnlySpan<ushort> Seen => _seen.AsSpan(0, Count);

    public Faces(Vector3[] positions, ushort[] corners)
    {
        (_positions, _corners, _seen) = (positions, corners, new ushort[corners.Length * 2]);
        _planes = new Vector4[corners.Length / 3];
        _boxes = new Bounds[(_planes.Length + Block - 1) / Block];
        for (var b = 0; b < _boxes.Length; b++)
        {
            var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            for (var t = b * Block; t < Math.Min(_planes.Length, (b + 1) * Block); t++)
            {
                var (p, q, r) = (positions[corners[t * 3]], positions[corners[t * 3 + 1]], positions[corners[t * 3 + 2]]);
                var normal = Maths.Unit(Vector3.Cross(q - p, r - p));
                _planes[t] = new(normal, -Vector3.Dot(normal, p));
                (low, high) = (Vector3.Min(low, Vector3.Min(p, Vector3.Min(q, r))), Vector3.Max(high, Vector3.Max(p, Vector3.Max(q, r))));
            }
            _boxes[b] = Bounds.FromMinMax(low, high);
        }
    }

    /// <param name="view">A number that changes whenever the view does.</param>
    /// <param name="slack">How far the wind may move a triangle; infinite for two-sided triangles.</param>
    /// <param name="clearing">The space to clear, if the mesh may reach into it.</param>
    /// <returns>Whether the selected triangles have changed.</returns>
    public bool Look(int view, Vector3 eye, float slack, Func<Bounds, bool> sees, Clearing? clearing)
    {
        if (_last == (view, slack, clearing))
            return false;
        _last = (view, slack, clearing);
        var (from, count) = (new Vector4(eye, 1), 0);
        _giving.Clear();
        _fading.Clear();
        for (var b = 0; b < _boxes.Length; b++)
        {
            if (!sees(_boxes[b]))
                continue;
            var end = Math.Min(_planes.Length, (b + 1) * Block);
            var gives = clearing?.Touches(_boxes[b]) == true;
            for (var t = b * Block; t < end; t++)
            {
                // Always write the triangle, but advance only if it is visible. This avoids a branch.
                (_seen[count], _seen[count + 1], _seen[count + 2]) = (_corners[t * 3], _corners[t * 3 + 1], _corners[t * 3 + 2]);
                var towards = Vector4.Dot(_planes[t], from) + slack;
                count += gives && towards >= 0 && GivesWay(t, clearing!) ? 0 : CornersOf(towards);
            }
        }
        Firm = count;
        foreach (var t in _giving)
            Add(t);
        Whole = count;
        foreach (var t in _fading)
            Add(t);
        Count = count;
        return true;

        void Add(int t)
        {
            _corners.AsSpan(t * 3, 3).CopyTo(_seen.AsSpan(count));
            count += 3;
        }
    }

    /// <summary>Returns 3 for a triangle that faces the camera, else 0. Reads the sign bit instead of branching, since the processor
    /// couldn't predict the branch. Adding 0 turns a negative zero into a positive one.</summary>
    public static int CornersOf(float towards) => 3 & ~(BitConverter.SingleToInt32Bits(towards + 0f) >> 31);

    /// <summary>Whether a triangle may be in the cleared space. If so, it is added to the lists for that, unless it is invisible
    /// there.</summary>
    bool GivesWay(int t, Clearing clearing)
    {
        var (p, q, r) = (_positions[_corners[t * 3]], _positions[_corners[t * 3 + 1]], _positions[_corners[t * 3 + 2]]);
        var fades = clearing.IsBeforeTheEye(p, q, r);
        if (!fades && !clearing.IsBetween(p, q, r))
            return false;
        if (!fades || !clearing.Fades(p, q, r))
            _giving.Add(t);
        if (fades && !clearing.IsGone(p, q, r))
            _fading.Add(t);
        return true;
    }
}
