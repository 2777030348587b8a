using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>A corner of an interface quad, in world space.</summary>
public record struct UIVertex(Vector3 Position, Vector2 Texture, uint Color);

/// <summary>A run of quads that share one texture and clip area. The window draws them by sorting order, then by order.</summary>
public sealed class DrawCall
{
    /// <summary>Counted upwards from 3000 over all panels; effects carry numbers of the same row.</summary>
    public int Order, SortingOrder;
    public int Layer;
    public Panel? Panel;
    public Texture? Texture;
    public RenderTexture? Film;
    public Material? Material;
    /// <summary>Four corners a quad.</summary>
    public UIVertex[] Vertices = [];
    public int VertexCount;
    /// <summary>Counts up when the quads were changed.</summary>
    public int Version;
    /// <summary>From world space into the panel's, where the clip area lies; null for no clipping.</summary>
    public Matrix4x4? ToClip;
    public Vector4 ClipArea;
    public Vector2 ClipSoftness;
    public object? Native;
}

/// <summary>All that the interface draws in this frame, settled before drawing.</summary>
public static class DrawList
{
    public static List<DrawCall> Calls { get; } = [];
}

/// <summary>One letter drawn in pixels: coverage bytes, and where it stands from the pen on the baseline (y down).</summary>
public readonly record struct GlyphBitmap(int Width, int Height, int OffsetX, int OffsetY, byte[] Coverage);
