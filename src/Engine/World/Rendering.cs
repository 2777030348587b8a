using System.Numerics;

namespace Vandor.Engine;

/// <summary>Layers 0 to 31 by name; masks are signed 32-bit numbers.</summary>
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

    /// <summary>-1 for an unknown name.</summary>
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

/// <summary>Films what its layers show, into the window or a texture. Screen points count in pixels from the bottom left.</summary>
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

    /// <summary>What happens to the picture on its way into the window; null for nothing. See the window's shader "finish" for the names.</summary>
    public Material? Blit;

    /// <summary>Lights may be brighter than white until they reach the window.</summary>
    public bool HDR;

    /// <summary>Things that stand before this point are seen through.</summary>
    public Vector3? Focus;

    internal static readonly List<Camera> All = [];

    /// <summary>Something covers the whole screen: the last picture of the world stays as it is.</summary>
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

    /// <summary>x and y in pixels, z the distance in front of the camera, negative behind it.</summary>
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

    /// <summary>Whether some of a sphere may be in the picture; its last number is its radius.</summary>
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
        // The sides lean outwards, so a sphere reaches further along them than its radius.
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

    /// <summary>Draws this camera at the next drawing, enabled or not. Without a target that picture stays in the window for as long as
    /// no other camera fills it.</summary>
    public void RenderOnce()
    {
        if (!Asked.Contains(this))
            Asked.Add(this);
    }

    internal static readonly List<Camera> Asked = [];
}

/// <summary>Draws a mesh at its object's place, or posed by bones.</summary>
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

    /// <summary>What its shader needs to know of this thing alone, by the shader's own names; its material stays everybody's.</summary>
    public PropertyBlock? Properties;

    /// <summary>Which of the scene's pictures of light lies on it; -1 for none.</summary>
    public int LightMapIndex = -1;
    public Texture? LightMap =>
        LightMapIndex >= 0 && LightMapIndex < Environment3D.LightMaps.Count ? Environment3D.LightMaps[LightMapIndex] : null;

    /// <summary>Coarser draw order among transparent things.</summary>
    public int SortingOrder;

    /// <summary>Shared with all that use them: never change these.</summary>
    public Material[] SharedMaterials
    {
        get => _materials;
        set
        {
            _materials = value;
            _own = false;
        }
    }

    /// <summary>This renderer's own copies, made at first use.</summary>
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

    /// <summary>Seen by some camera in the last drawing.</summary>
    public bool Visible { get; set; } = true;
    public virtual Bounds WorldBounds => Mesh is null ? new(Transform.Position, Vector3.Zero) : Mesh.Bounds.In(Transform.World);
}

/// <summary>Values for a shader, by name.</summary>
public sealed class PropertyBlock
{
    public readonly Dictionary<string, Vector4> Vectors = [];
    public readonly Dictionary<string, Matrix4x4> Matrices = [];
}

/// <summary>A fire or a lamp, and how far it shines.</summary>
public readonly record struct LightProbe(Vector3 At, float Reach, Color Color);

/// <summary>Sky, light and fog of what is drawn now; levels set them.</summary>
public static class Environment3D
{
    public static Color SkyTop = new(0.33f, 0.55f, 0.83f),
        SkyHorizon = new(0.78f, 0.86f, 0.92f),
        Ambient = new(0.52f, 0.56f, 0.64f),
        Sun = new(1, 0.95f, 0.84f);

    /// <summary>The direction in which the light travels, as Euler angles.</summary>
    public static Vector3 SunEuler = new(46, 38, 0);
    public static bool Fog = true;
    public static Color FogColor = new(0.74f, 0.83f, 0.9f);
    public static float FogStart = 60,
        FogEnd = 260;

    /// <summary>What shines on bodies. The light on what stands still is worked into its colours.</summary>
    public static LightProbe[] LightProbes = [];

    /// <summary>Pictures of the light on flat things.</summary>
    public static readonly List<Texture?> LightMaps = [];

    /// <summary>What the sky looks like, over the colours above: "_Top", "_Horizon" and "_Clouds". A "_Tint" of one half leaves it as it is.</summary>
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
