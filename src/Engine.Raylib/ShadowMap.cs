using System.Numerics;
using Raylib_cs;
using Vandor.Base;

namespace Vandor.Engine.Window;

/// <summary>Depth of the world as seen from the sun. Whatever lies behind that depth is in the shadow.</summary>
sealed class ShadowMap
{
    readonly uint _frame,
        _depth;
    readonly int _size;
    readonly float _reach;
    Vector3 _center = new(float.NaN);
    Quaternion _sun;

    /// <summary>Transforms world positions into the map, with 0 to 1 on each axis.</summary>
    public Matrix4x4 ToMap { get; private set; }
    public uint Texture => _depth;
    public int Size => _size;
    public bool Works { get; }

    /// <param name="reach">Distance from the map's centre to its sides in metres.</param>
    public ShadowMap(int size, float reach)
    {
        (_size, _reach) = (size, reach);
        _frame = Rlgl.LoadFramebuffer();
        _depth = Rlgl.LoadTextureDepth(size, size, false);
        Rlgl.FramebufferAttach(_frame, _depth, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        Works = Rlgl.FramebufferComplete(_frame);
        Rlgl.DisableFramebuffer();
        if (!Works)
            Log.Warning("This graphics driver can't draw shadows.");
    }

    /// <summary>Whether the map still fits: the sun hasn't moved, and its centre is close enough to the wanted one.</summary>
    public bool Suits(Vector3 center, float slack) =>
        _sun == Maths.Euler(Environment3D.SunEuler) && Vector3.Distance(center, _center) <= slack;

    /// <summary>Moves the map to a new centre. It must then be drawn again.</summary>
    public void Follow(Vector3 center)
    {
        var sun = Maths.Euler(Environment3D.SunEuler);
        (_sun, _center) = (sun, center);
        // Move only by whole texels, or the edges of shadows flicker.
        var local = Vector3.Transform(center, Quaternion.Inverse(sun));
        var texel = _reach * 2 / _size;
        local = new Vector3(MathF.Round(local.X / texel) * texel, MathF.Round(local.Y / texel) * texel, local.Z);
        var depth = _reach * 2 + 60;
        ToMap =
            Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(sun))
            * Matrix4x4.CreateTranslation(-local)
            * Matrix4x4.CreateScale(0.5f / _reach, 0.5f / _reach, 1 / depth)
            * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
    }

    /// <summary>Starts drawing into the map. Returns the matrix to draw with.</summary>
    public Matrix4x4 Begin(bool anew = true)
    {
        Rlgl.EnableFramebuffer(_frame);
        Rlgl.Viewport(0, 0, _size, _size);
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        if (anew)
            Rlgl.ClearScreenBuffers();
        return ToMap * Matrix4x4.CreateScale(2) * Matrix4x4.CreateTranslation(-1, -1, -1);
    }

    public static void End() => Rlgl.DisableFramebuffer();

    // This also frees the depth texture.
    public void Free() => Rlgl.UnloadFramebuffer(_frame);

    public bool Covers(Bounds box)
    {
        var place = Vector3.Transform(box.Center, ToMap) - new Vector3(0.5f);
        var (x, y, z) = (
            Vector3.Abs(new(ToMap.M11, ToMap.M12, ToMap.M13)),
            Vector3.Abs(new(ToMap.M21, ToMap.M22, ToMap.M23)),
            Vector3.Abs(new(ToMap.M31, ToMap.M32, ToMap.M33))
        );
        var size = x * box.Extents.X + y * box.Extents.Y + z * box.Extents.Z + new Vector3(0.5f);
        return MathF.Abs(place.X) < size.X && MathF.Abs(place.Y) < size.Y;
    }
}
