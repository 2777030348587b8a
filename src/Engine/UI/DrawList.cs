using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Vertex of an interface quad, in world space. A texture x of 2 or more refers to the glyph page, at x minus 2.</summary>
public record struct UIVertex(Vector3 Position, Vector2 Texture, uint Color);

/// <summary>Quads that share one texture, one glyph page and one clip area. The window draws the calls by sorting order, then by
/// order.</summary>
public sealed class DrawCall
{
    /// <summary>Position in the drawing order, counted up from 3000 over all panels. Effects between panels have numbers in the same
    /// sequence.</summary>
    public int Order,
        SortingOrder;
    public int Layer;
    public Panel? Panel;
    public Texture? Texture,
        Glyphs;
    public RenderTexture? Film;
    public Material? Material;

    /// <summary>Four vertices for each quad.</summary>
    public UIVertex[] Vertices = new UIVertex[64];
    public int VertexCount;

    /// <summary>Incremented whenever the quads change.</summary>
    public int Version;
    public bool Clips;

    /// <summary>Transformation from world space to the panel's space, in which the clip area (centre and size) is given.</summary>
    public Matrix4x4 ToClip;
    public Vector4 ClipArea;
    public Vector2 ClipSoftness;
    public object? Native;
}

/// <summary>All draw calls of the interface in this frame, complete before drawing begins.</summary>
public static class DrawList
{
    public static List<DrawCall> Calls { get; } = [];
}

/// <summary>One rendered letter: its coverage bytes, and its offset in pixels from the pen position on the baseline (y down).</summary>
public readonly record struct GlyphBitmap(int Width, int Height, int OffsetX, int OffsetY, byte[] Coverage);

/// <summary>Turns widgets into quads, and the quads of a panel into draw calls.</summary>
sealed class QuadWriter
{
    Panel _panel = null!;
    DrawCall _call = null!;
    int _used;
    Vector3 _origin,
        _right,
        _up;

    public void Begin(Panel panel)
    {
        _panel = panel;
        _used = 0;
        _call = null!;
    }

    public void Widget(Widget widget)
    {
        var world = widget.Transform.World;
        (_origin, _right, _up) = (world.Translation, new(world.M11, world.M12, world.M13), new(world.M21, world.M22, world.M23));
    }

    DrawCall NextCall()
    {
        if (_used == _panel.Calls.Count)
            _panel.Calls.Add(new DrawCall { Panel = _panel });
        var call = _panel.Calls[_used++];
        (call.VertexCount, call.Texture, call.Glyphs, call.Film, call.Material, call.Layer) = (
            0,
            null,
            null,
            null,
            null,
            _panel.Owner.Layer
        );
        call.Version++;
        return _call = call;
    }

    public void Use(Texture texture, Material? material = null)
    {
        if (
            _call is null
            || _call.Film is not null
            || !ReferenceEquals(_call.Material, material)
            || _call.Texture is not null && !ReferenceEquals(_call.Texture, texture)
        )
            NextCall().Material = material;
        _call!.Texture = texture;
    }

    public void Use(RenderTexture film, Material? material)
    {
        NextCall().Film = film;
        _call.Material = material;
    }

    public void UseGlyphs(Texture page)
    {
        if (
            _call is null
            || _call.Film is not null
            || _call.Material is not null
            || _call.Glyphs is not null && !ReferenceEquals(_call.Glyphs, page)
        )
            NextCall();
        _call!.Glyphs = page;
    }

    public int End() => _used;

    /// <summary>Colours may be brighter than white, for example under the pointer. They are divided by this when packed, and the shader
    /// multiplies by the same number.</summary>
    const float Brightest = 1.5f;

    static uint Pack(Color c) => Byte(c.R / Brightest) | Byte(c.G / Brightest) << 8 | Byte(c.B / Brightest) << 16 | Byte(c.A) << 24;

    static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);

    /// <summary>Adds an upright quad: left, bottom, right, top, and the texture coordinates of its top left and bottom right corners. The
    /// slant moves its top to the right.</summary>
    public void Quad(Vector4 area, Vector2 from, Vector2 to, Color color, float slant = 0) =>
        Corners(
            new(area.X, area.Y),
            new(area.X + slant, area.W),
            new(area.Z + slant, area.W),
            new(area.Z, area.Y),
            new(from.X, to.Y),
            from,
            new(to.X, from.Y),
            to,
            color
        );

    public void Corners(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Vector2 ta, Vector2 tb, Vector2 tc, Vector2 td, Color color)
    {
        var call = _call;
        if (call.VertexCount + 4 > call.Vertices.Length)
            Array.Resize(ref call.Vertices, call.Vertices.Length * 2);
        var packed = Pack(color);
        var to = call.Vertices.AsSpan(call.VertexCount, 4);
        to[0] = new UIVertex(_origin + _right * a.X + _up * a.Y, ta, packed);
        to[1] = new UIVertex(_origin + _right * b.X + _up * b.Y, tb, packed);
        to[2] = new UIVertex(_origin + _right * c.X + _up * c.Y, tc, packed);
        to[3] = new UIVertex(_origin + _right * d.X + _up * d.Y, td, packed);
        call.VertexCount += 4;
    }
}
