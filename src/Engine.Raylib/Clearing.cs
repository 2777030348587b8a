using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>The space that must be clear so that the player sees the hero that the camera follows: between the camera and the hero, and
/// close to the camera. The shader world.fs fades what is inside; this class finds the triangles that need that shader. Its measures must
/// match those in world.fs.</summary>
/// <param name="beside">Radius of the cleared space around the hero, in metres.</param>
/// <param name="sways">How far the wind moves the objects, in metres.</param>
sealed class Clearing(float beside, float sways)
{
    const float BeforeTheEye = 6.8f,
        TooNear = 5.6f,
        Solid = 1.2f,
        BeforeHim = 0.6f;

    // Planes that face inwards; the last one lies just in front of the hero.
    readonly Vector4[] _sides = new Vector4[5];
    readonly Vector3[] _corners = new Vector3[4];
    Vector3 _eye,
        _ahead;
    float _whole,
        _gone;
    bool _isNeeded;
    House _house;

    /// <param name="house">The house that the camera is in or right in front of.</param>
    public void Look(Vector3 eye, Vector3? focus, House house)
    {
        (_isNeeded, _house) = (focus is not null, house);
        if (focus is not { } him)
            return;
        var length = Math.Max(0.1f, Vector3.Distance(eye, him));
        (_eye, _ahead) = (eye, (him - eye) / length);
        (_whole, _gone) = (Math.Min(BeforeTheEye, length * 0.75f), Math.Min(TooNear, length * 0.6f));
        var right = Maths.Unit(Vector3.Cross(Vector3.UnitY, _ahead));
        var up = Vector3.Cross(_ahead, right);
        for (var i = 0; i < 4; i++)
        {
            var inward = _ahead * ((beside + sways) / length) + (i < 2 ? right : up) * (i % 2 == 0 ? 1 : -1);
            _sides[i] = new(inward, -Vector3.Dot(inward, eye));
            _corners[i] = him + (right * (i < 2 ? 1 : -1) + up * (i % 2 == 0 ? 1 : -1)) * beside;
        }
        _sides[4] = new(-_ahead, length - BeforeHim + Vector3.Dot(_ahead, eye));
    }

    public bool Touches(Bounds box) => IsBeforeTheEye(box) || IsBetween(box);

    public bool IsBeforeTheEye(Bounds box) => _isNeeded && (Grass.Away(box, _eye) < _whole + sways || _house.Touches(box));

    public bool IsBetween(Bounds box)
    {
        if (!_isNeeded)
            return false;
        foreach (var side in _sides)
        {
            var inward = new Vector3(side.X, side.Y, side.Z);
            if (Vector3.Dot(inward, box.Center) + side.W + Vector3.Dot(Vector3.Abs(inward), box.Extents) < 0)
                return false;
        }
        return true;
    }

    /// <summary>Whether any part of a triangle may be between the camera and the hero.</summary>
    public bool IsBetween(Vector3 p, Vector3 q, Vector3 r)
    {
        var (a, b, c) = (new Vector4(p, 1), new Vector4(q, 1), new Vector4(r, 1));
        foreach (var side in _sides)
            if (Math.Max(Vector4.Dot(side, a), Math.Max(Vector4.Dot(side, b), Vector4.Dot(side, c))) < 0)
                return false;
        return true;
    }

    /// <summary>Whether any part of a triangle may be so close to the camera that it fades.</summary>
    public bool IsBeforeTheEye(Vector3 p, Vector3 q, Vector3 r)
    {
        if (_house.Touches(Bounds.FromMinMax(Vector3.Min(p, Vector3.Min(q, r)), Vector3.Max(p, Vector3.Max(q, r)))))
            return true;
        var middle = (p + q + r) / 3;
        var reach = Farthest(middle, p, q, r) + sways;
        return Vector3.Distance(middle, _eye) - reach < _whole
            && Math.Min(Vector3.Dot(_ahead, p - _eye), Math.Min(Vector3.Dot(_ahead, q - _eye), Vector3.Dot(_ahead, r - _eye)))
                < _whole + sways;
    }

    /// <summary>Whether the whole triangle is so close to the camera that all of it fades.</summary>
    public bool Fades(Vector3 p, Vector3 q, Vector3 r) => Farthest(_eye, p, q, r) < (sways > 0 ? _whole - sways : Math.Min(_whole, Solid));

    /// <summary>Whether the whole triangle is so close to the camera that it is invisible.</summary>
    public bool IsGone(Vector3 p, Vector3 q, Vector3 r) => Farthest(_eye, p, q, r) < (sways > 0 ? _gone - sways : Math.Min(_gone, Solid));

    static float Farthest(Vector3 from, Vector3 p, Vector3 q, Vector3 r) =>
        MathF.Sqrt(
            Math.Max(Vector3.DistanceSquared(p, from), Math.Max(Vector3.DistanceSquared(q, from), Vector3.DistanceSquared(r, from)))
        );

    /// <summary>Area of the cleared space around the hero on the screen, in pixels from the lower left.</summary>
    public (int X, int Y, int Width, int Height) PlaceIn(Matrix4x4 viewProjection, int width, int height)
    {
        var (low, high) = (Vector2.One, Vector2.Zero);
        foreach (var corner in _corners)
        {
            var at = Vector4.Transform(new Vector4(corner, 1), viewProjection);
            if (at.W < 0.01f)
                return (0, 0, width, height);
            var place = Vector2.Clamp(new Vector2(at.X, at.Y) / at.W * 0.5f + new Vector2(0.5f), Vector2.Zero, Vector2.One);
            (low, high) = (Vector2.Min(low, place), Vector2.Max(high, place));
        }
        var (x, y) = ((int)(low.X * width), (int)(low.Y * height));
        return (x, y, (int)MathF.Ceiling(high.X * width) - x, (int)MathF.Ceiling(high.Y * height) - y);
    }
}
