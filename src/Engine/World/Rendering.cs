using System.Numerics;

namespace Vandor.Engine;

/// <summary>Names of the layers 0 to 31. Masks are signed 32-bit numbers with one bit for each layer.</summary>
public static class Layers
{
    static readonly string[] Names = new string[32];
    public const int Default = 0,
        TransparentFX = 1,
        UI = 5,
        Terrain = 8,
        Player = 9,
        Mob = 10,
        NPC = 11,
        Effect = 12,
        Pet = 13,
        UI3D = 14,
        PowerSaving = 15,
        Hideable = 25,
        NoCull = 29,
        BlockingVolume = 31;

    static Layers()
    {
        (Names[0], Names[1], Names[5], Names[8], Names[9], Names[10], Names[11], Names[12]) = (
            "Default",
            "TransparentFX",
            "UI",
            "Terrain",
            "Player",
            "Mob",
            "NPC",
            "Effect"
        );
        (Names[13], Names[14], Names[15], Names[25], Names[29], Names[31]) = (
            "Pet",
            "3DUI",
            "PowerSaving",
            "Hideable",
            "NoCull",
            "BlockingVolume"
        );
    }

    /// <summary>Number of a layer, or -1 for an unknown name.</summary>
    public static int Find(string name) => Array.IndexOf(Names, name);

    public static int Mask(params ReadOnlySpan<string> names)
    {
        var mask = 0;
        foreach (var name in names)
            if (Find(name) is >= 0 and var layer)
                mask |= 1 << layer;
        return mask;
    }
}

public enum ClearMode
{
    Sky,
    Color,
    Depth,
    Nothing,
}

/// <summary>Component that renders the layers of its mask into the window or a texture. Screen positions are in pixels from the bottom
/// left.</summary>
public sealed class Camera : Component
{
    public float FieldOfView = 60,
        OrthographicSize = 1,
        Near = 0.3f,
        Far = 1000,
        Depth;
    public bool Orthographic;
    public ClearMode Clear = ClearMode.Sky;
    public Color Background = Color.Black;
    public int Mask = -1;
    public RenderTexture? Target;

    /// <summary>Final effect applied to the camera's image in the window, or null for none. The shader "finish" lists the names of its
    /// values.</summary>
    public Material? Blit;

    /// <summary>Whether colours may be brighter than white until the image reaches the window.</summary>
    public bool HDR;

    /// <summary>Objects between the camera and this point are drawn see-through.</summary>
    public Vector3? Focus;

    internal static readonly List<Camera> All = [];

    /// <summary>Set while something covers the whole screen: the world isn't rendered, and its last image stays.</summary>
    public static bool WorldRests { get; set; }

    static Camera() =>
        Runtime.OnStart(() =>
        {
            All.Clear();
            Asked.Clear();
            WorldRests = false;
        });

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    /// <summary>The first active camera tagged "MainCamera".</summary>
    public static Camera? Main => Registry.FirstTagged<Camera>("MainCamera");

    public static Camera? ForLayer(int layer) => All.Find(camera => (camera.Mask & 1 << layer) != 0);

    public float PixelWidth => Target is null ? Runtime.Platform.Width : Target.Width;
    public float PixelHeight => Target is null ? Runtime.Platform.Height : Target.Height;
    public float Aspect => PixelWidth / Math.Max(1, PixelHeight);

    /// <summary>Screen position of a point: x and y in pixels, z the distance in front of the camera, negative behind it.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        var v = WorldToViewport(point);
        return new Vector3(v.X * PixelWidth, v.Y * PixelHeight, v.Z);
    }

    public Vector3 WorldToViewport(Vector3 point)
    {
        var local = Vector3.Transform(point - Transform.Position, Quaternion.Inverse(Transform.Rotation));
        var half = HalfHeight(local.Z);
        return new Vector3(local.X / (half * Aspect) * 0.5f + 0.5f, local.Y / half * 0.5f + 0.5f, local.Z);
    }

    public Vector3 ScreenToWorld(Vector3 point) => ViewportToWorld(new Vector3(point.X / PixelWidth, point.Y / PixelHeight, point.Z));

    public Vector3 ViewportToWorld(Vector3 point)
    {
        var half = HalfHeight(point.Z);
        var local = new Vector3((point.X * 2 - 1) * half * Aspect, (point.Y * 2 - 1) * half, point.Z);
        return Transform.Position + Vector3.Transform(local, Transform.Rotation);
    }

    public Ray ScreenToRay(Vector2 point)
    {
        var near = ScreenToWorld(new Vector3(point, Near));
        return Orthographic
            ? new Ray(near, Transform.Forward)
            : new Ray(near, Maths.Unit(ScreenToWorld(new Vector3(point, Near + 1)) - near));
    }

    /// <summary>Whether a sphere may be partly visible. W is its radius.</summary>
    public bool Sees(Vector4 sphere)
    {
        var (local, radius) = (
            Vector3.Transform(new Vector3(sphere.X, sphere.Y, sphere.Z) - Transform.Position, Quaternion.Inverse(Transform.Rotation)),
            sphere.W
        );
        if (local.Z < Near - radius || local.Z > Far + radius)
            return false;
        if (Orthographic)
            return MathF.Abs(local.X) < OrthographicSize * Aspect + radius && MathF.Abs(local.Y) < OrthographicSize + radius;
        // The view's sides are slanted, so measured sideways the sphere reaches further than its radius.
        var rise = MathF.Tan(FieldOfView * Maths.DegToRad / 2);
        bool Between(float aside, float slope) => MathF.Abs(aside) - local.Z * slope < radius * MathF.Sqrt(1 + slope * slope);
        return Between(local.X, rise * Aspect) && Between(local.Y, rise);
    }

    float HalfHeight(float depth)
    {
        if (Orthographic)
            return OrthographicSize;
        var half = MathF.Tan(FieldOfView * Maths.DegToRad / 2) * MathF.Abs(depth);
        return half < 1e-6f ? 1e-6f : half;
    }

    /// <summary>Renders this camera once in the next frame, whether it is enabled or not. Without a target, the image stays in the window
    /// until another camera renders there.</summary>
    public void RenderOnce()
    {
        if (!Asked.Contains(this))
            Asked.Add(this);
    }

    internal static readonly List<Camera> Asked = [];
}

/// <summary>Component that draws a mesh at its object's position.</summary>
public class MeshRenderer : Component
{
    [Field]
    Material[] _materials = [];
    bool _own;

    internal static readonly List<MeshRenderer> All = [];

    static MeshRenderer() => Runtime.OnStart(All.Clear);

    protected internal override void OnEnabled() => All.Add(this);

    protected internal override void OnDisabled() => All.Remove(this);

    public Mesh? Mesh;
    public bool CastsShadow = true;

    /// <summary>Shader values for this renderer only. The shared material stays unchanged.</summary>
    public PropertyBlock? Properties;

    /// <summary>Index in <see cref="Environment3D.LightMaps"/>, or -1 for no light map.</summary>
    public int LightMapIndex = -1;
    public Texture? LightMap =>
        LightMapIndex >= 0 && LightMapIndex < Environment3D.LightMaps.Count ? Environment3D.LightMaps[LightMapIndex] : null;

    /// <summary>Takes precedence over the distance when transparent objects are sorted.</summary>
    public int SortingOrder;

    /// <summary>Materials shared with other renderers. Never change their values.</summary>
    public Material[] SharedMaterials
    {
        get => _materials;
        set
        {
            _materials = value;
            _own = false;
        }
    }

    /// <summary>This renderer's own copies of its materials, created on first use.</summary>
    public Material[] Materials
    {
        get
        {
            if (!_own)
            {
                _materials = [.. _materials.Select(material => material.Copy())];
                _own = true;
            }
            return _materials;
        }
        set
        {
            _materials = value;
            _own = true;
        }
    }

    public Material? Material
    {
        get => Materials.Length > 0 ? Materials[0] : null;
        set => Materials = value is null ? [] : [value];
    }

    /// <summary>Whether any camera saw the object in the last frame.</summary>
    public bool Visible { get; set; } = true;
    public virtual Bounds WorldBounds => Mesh is null ? new(Transform.Position, Vector3.Zero) : Mesh.Bounds.In(Transform.World);
}

/// <summary>Shader values by name.</summary>
public sealed class PropertyBlock
{
    public readonly Dictionary<string, Vector4> Vectors = [];
    public readonly Dictionary<string, Matrix4x4> Matrices = [];
}

/// <summary>Light of a fire or a lamp, and how far it reaches.</summary>
public readonly record struct LightProbe(Vector3 At, float Reach, Color Color);

/// <summary>Sky, light and fog of the current level, set by its components.</summary>
public static class Environment3D
{
    public static Color SkyTop = new(0.33f, 0.55f, 0.83f),
        SkyHorizon = new(0.78f, 0.86f, 0.92f),
        Ambient = new(0.52f, 0.56f, 0.64f),
        Sun = new(1, 0.95f, 0.84f);

    /// <summary>Direction in which the sunlight travels, as Euler angles.</summary>
    public static Vector3 SunEuler = new(46, 38, 0);
    public static bool Fog = true;
    public static Color FogColor = new(0.74f, 0.83f, 0.9f);
    public static float FogStart = 60,
        FogEnd = 260;

    /// <summary>Fires and lamps that shine on entities. Static objects have their light baked into the vertex colours.</summary>
    public static LightProbe[] LightProbes = [];

    /// <summary>Light maps of flat meshes. Entries can be null.</summary>
    public static readonly List<Texture?> LightMaps = [];

    /// <summary>Material of the sky, which replaces the colours above: "_Top", "_Horizon" and "_Clouds". A "_Tint" of one half leaves them
    /// unchanged.</summary>
    public static Material? Sky;

    public static (Color Top, Color Horizon, float Clouds) SkyLook
    {
        get
        {
            if (Sky is not { } sky)
                return (SkyTop, SkyHorizon, 1);
            var tint = sky.Has("_Tint") ? sky.GetColor("_Tint") * 2 : Color.White;
            return (
                (sky.Has("_Top") ? sky.GetColor("_Top") : SkyTop) * tint,
                (sky.Has("_Horizon") ? sky.GetColor("_Horizon") : SkyHorizon) * tint,
                sky.Floats.GetValueOrDefault("_Clouds", 1)
            );
        }
    }

    static Environment3D() =>
        Runtime.OnStart(() =>
        {
            (Fog, FogStart, FogEnd) = (true, 60, 260);
            (Sky, LightProbes) = (null, []);
            LightMaps.Clear();
        });
}
