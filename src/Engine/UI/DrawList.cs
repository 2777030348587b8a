using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>A corner of an interface quad, in world space. Texture x of 2 and more means the glyph page, less 2.</summary>
public record struct UIVertex(Vector3 Position, Vector2 Texture, uint Color);

/// <summary>A run of quads that share one picture, one page of letters and one clip area. The window draws them by sorting order, then by order.</summary>
public sealed class DrawCall
{
    /// <summary>Counted upwards from 3000 over all panels; effects carry numbers of the same row.</summary>
    public int Order, SortingOrder;
    public int Layer;
    public Panel? Panel;
    public Texture? Texture, Glyphs;
    public RenderTexture? Film;
    public Material? Material;
    /// <summary>Four corners a quad.</summary>
    public UIVertex[] Vertices = new UIVertex[64];
    public int VertexCount;
    /// <summary>Counts up when the quads were changed.</summary>
    public int Version;
    public bool Clips;
    /// <summary>From world space into the panel's, where the clip area (centre and size) lies.</summary>
    public Matrix4x4 ToClip;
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

/// <summary>Turns widgets into quads, and quads of one panel into draw calls.</summary>
sealed class QuadWriter
{
    Panel _panel = null!;
    DrawCall _call = null!;
    int _used;
    Matrix4x4 _world;
    bool _snap;

    public void Begin(Panel panel)
    {
        _panel = panel;
        _used = 0;
        _call = null!;
    }

    public void Widget(Widget widget) => _world = widget.Transform.World;

    DrawCall NextCall()
    {
        if (_used == _panel.Calls.Count) _panel.Calls.Add(new DrawCall { Panel = _panel });
        var call = _panel.Calls[_used++];
        (call.VertexCount, call.Texture, call.Glyphs, call.Film, call.Material, call.Layer) = (0, null, null, null, null, _panel.Owner.Layer);
        call.Version++;
        return _call = call;
    }

    public void Use(Texture texture, Material? material = null)
    {
        if (_call is null || _call.Film is not null || !ReferenceEquals(_call.Material, material) || _call.Texture is not null && !ReferenceEquals(_call.Texture, texture)) NextCall().Material = material;
        _call!.Texture = texture;
    }

    public void Use(RenderTexture film, Material? material)
    {
        NextCall().Film = film;
        _call.Material = material;
    }

    void UseGlyphs(Texture page)
    {
        if (_call is null || _call.Film is not null || _call.Material is not null || _call.Glyphs is not null && !ReferenceEquals(_call.Glyphs, page)) NextCall();
        _call!.Glyphs = page;
    }

    public int End() => _used;

    static uint Pack(Color c) =>
        (uint)(Math.Clamp(c.R, 0, 1) * 255 + 0.5f) | (uint)(Math.Clamp(c.G, 0, 1) * 255 + 0.5f) << 8 | (uint)(Math.Clamp(c.B, 0, 1) * 255 + 0.5f) << 16 | (uint)(Math.Clamp(c.A, 0, 1) * 255 + 0.5f) << 24;

    /// <summary>An upright quad: left, bottom, right, top; texture places of the top left and bottom right corner.</summary>
    public void Quad(Vector4 area, Vector2 from, Vector2 to, Color color) =>
        Corners(new(area.X, area.Y), new(area.X, area.W), new(area.Z, area.W), new(area.Z, area.Y), new(from.X, to.Y), from, new(to.X, from.Y), to, color);

    public void Corners(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Vector2 ta, Vector2 tb, Vector2 tc, Vector2 td, Color color)
    {
        var call = _call;
        if (call.VertexCount + 4 > call.Vertices.Length) Array.Resize(ref call.Vertices, call.Vertices.Length * 2);
        var packed = Pack(color);
        var at = call.VertexCount;
        call.Vertices[at] = new UIVertex(Vector3.Transform(new Vector3(a, 0), _world), ta, packed);
        call.Vertices[at + 1] = new UIVertex(Vector3.Transform(new Vector3(b, 0), _world), tb, packed);
        call.Vertices[at + 2] = new UIVertex(Vector3.Transform(new Vector3(c, 0), _world), tc, packed);
        call.Vertices[at + 3] = new UIVertex(Vector3.Transform(new Vector3(d, 0), _world), td, packed);
        call.VertexCount += 4;
    }

    /// <summary>How many pixels high letters are drawn, and how long a pixel is in the label's units.</summary>
    public void BeginText(Matrix4x4 world, int fontSize, out int pixels, out float unit)
    {
        var scale = new Vector3(world.M21, world.M22, world.M23).Length();
        // Interface space is 2 units high over the whole window; plates in the world are drawn larger than they mostly appear.
        var inInterface = scale < UIRoot.Unit * 8;
        var pixelsPerUnit = inInterface ? scale * Runtime.Platform.Height / 2 : 2;
        pixels = Math.Clamp((int)MathF.Round(fontSize * pixelsPerUnit), 6, 160);
        unit = fontSize / (float)pixels;
        _snap = inInterface && MathF.Abs(world.M12) < 1e-6f && MathF.Abs(pixelsPerUnit * unit - 1) < 0.2f;
    }

    public void Letter(Font font, int letter, int pixels, float unit, float x, float y, float dx, float dy, Color color)
    {
        var glyph = GlyphPages.Get(font, letter, pixels);
        if (glyph.Width == 0) return;
        UseGlyphs(GlyphPages.TextureOf(glyph.Page)!);
        if (_snap)
        {
            // Letters stand on whole pixels, or their stems blur.
            var perUnit = 1 / unit;
            var (ox, oy) = (_world.M41 / UIRoot.Unit, _world.M42 / UIRoot.Unit);
            x = MathF.Round((x + ox) * perUnit) / perUnit - ox;
            y = MathF.Round((y + oy) * perUnit) / perUnit - oy;
        }
        var (left, top) = (x + dx + glyph.OffsetX * unit, y + dy - glyph.OffsetY * unit);
        var p = glyph.Place;
        Quad(new Vector4(left, top - glyph.Height * unit, left + glyph.Width * unit, top), new Vector2(p.X + 2, p.Y), new Vector2(p.Z + 2, p.W), color);
    }
}
