using System.Numerics;

namespace Vandor.Engine.UI;

public enum Pivot
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

/// <summary>A rectangle of the interface with size, pivot, depth and colour. Sizes are in units of the root: 720 for the window's
/// height.</summary>
public class Widget : Component
{
    [Field]
    int _width = 100,
        _height = 100,
        _depth;

    [Field]
    Pivot _pivot = Pivot.Center;

    [Field]
    Color _color = Color.White;

    public int Width
    {
        get
        {
            Settle();
            return _width;
        }
        set
        {
            if (_width != value)
            {
                _width = value;
                Changed();
            }
        }
    }
    public int Height
    {
        get
        {
            Settle();
            return _height;
        }
        set
        {
            if (_height != value)
            {
                _height = value;
                Changed();
            }
        }
    }

    /// <summary>Drawing order within the panel; higher is further in front.</summary>
    public int Depth
    {
        get => _depth;
        set
        {
            if (_depth != value)
            {
                _depth = value;
                UISystem.HierarchyChanged();
            }
        }
    }
    public Pivot Pivot
    {
        get => _pivot;
        set
        {
            if (_pivot != value)
            {
                _pivot = value;
                Changed();
            }
        }
    }
    public Color Color
    {
        get => _color;
        set
        {
            if (_color != value)
            {
                _color = value;
                Changed();
            }
        }
    }

    /// <summary>The widget's own alpha. It is multiplied by that of all widgets and panels above.</summary>
    public float Alpha
    {
        get => _color.A;
        set => Color = _color.WithAlpha(value);
    }

    // Used by UISystem to find out whether the widget has to be drawn again.
    internal int Version = 1,
        DrawnVersion;
    internal Matrix4x4 DrawnWorld;
    internal float DrawnAlpha = -1;
    internal Panel? DrawnBy;
    internal int Order;

    /// <summary>The next widget or panel above in the tree; its alpha applies to this widget, too.</summary>
    internal Component? Above;

    /// <summary>Whether the widget was drawn in a rough size because its scale was changing. It is drawn again until the scale is
    /// stable.</summary>
    internal bool Rough;

    /// <summary>Fills in the corners in world space: bottom left, top left, top right, bottom right.</summary>
    public void GetCorners(Span<Vector3> corners)
    {
        var (world, area) = (Transform.World, LocalArea);
        corners[0] = Vector3.Transform(new Vector3(area.X, area.Y, 0), world);
        corners[1] = Vector3.Transform(new Vector3(area.X, area.W, 0), world);
        corners[2] = Vector3.Transform(new Vector3(area.Z, area.W, 0), world);
        corners[3] = Vector3.Transform(new Vector3(area.Z, area.Y, 0), world);
    }

    /// <summary>The pivot's distance from the lower left corner, as a fraction of the size.</summary>
    public Vector2 PivotOffset => new((int)_pivot % 3 * 0.5f, 1 - (int)_pivot / 3 * 0.5f);

    /// <summary>Left, bottom, right and top of the widget in local units.</summary>
    public Vector4 LocalArea
    {
        get
        {
            Settle();
            var offset = PivotOffset;
            var (left, bottom) = (-offset.X * _width, -offset.Y * _height);
            return new Vector4(left, bottom, left + _width, bottom + _height);
        }
    }
    public Vector3 LocalCenter => new((0.5f - PivotOffset.X) * Width, (0.5f - PivotOffset.Y) * Height, 0);
    public bool IsVisible => ActiveAndEnabled && Alpha > 0;
    public Panel? Panel => GetInParents<Panel>(inactive: true);

    /// <summary>Call when something visible has changed, so that the widget is drawn again.</summary>
    protected void Changed() => Version++;

    /// <summary>Updates a size that depends on the content.</summary>
    private protected virtual void Settle() { }

    internal virtual void Draw(QuadWriter quads, float alpha) { }

    internal virtual bool DrawsNothing => true;

    protected internal override void OnEnabled() => UISystem.HierarchyChanged();

    protected internal override void OnDisabled() => UISystem.HierarchyChanged();
}

public enum SpriteMode
{
    Simple,
    Sliced,
    Tiled,
    Filled,
}

public enum FillMode
{
    Horizontal,
    Vertical,
    Radial360,
}

/// <summary>Widget that shows a sprite of an atlas by name. An unknown or empty name draws nothing.</summary>
public sealed class Sprite : Widget
{
    [Field]
    Atlas? _atlas;

    [Field]
    string _spriteName = "";

    [Field]
    float _fill = 1;

    [Field]
    SpriteMode _mode;

    [Field]
    FillMode _fillMode;

    [Field]
    bool _flipX,
        _flipY;

    void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            Changed();
        }
    }

    public Atlas? Atlas
    {
        get => _atlas;
        set
        {
            if (_atlas != value)
            {
                _atlas = value;
                Changed();
            }
        }
    }
    public string SpriteName
    {
        get => _spriteName;
        set => Set(ref _spriteName, value ?? "");
    }

    /// <summary>Part of the sprite that is drawn, 0 to 1, for bars and cooldowns.</summary>
    public float Fill
    {
        get => _fill;
        set => Set(ref _fill, Maths.Clamp01(value));
    }
    public SpriteMode Mode
    {
        get => _mode;
        set => Set(ref _mode, value);
    }
    public FillMode FillMode
    {
        get => _fillMode;
        set => Set(ref _fillMode, value);
    }
    public bool FlipX
    {
        get => _flipX;
        set => Set(ref _flipX, value);
    }
    public bool FlipY
    {
        get => _flipY;
        set => Set(ref _flipY, value);
    }

    AtlasSprite? Found => _atlas == null || _spriteName.Length == 0 ? null : _atlas.Get(_spriteName);
    internal override bool DrawsNothing => _spriteName.Length == 0 || _atlas == null;

    /// <summary>Sets the widget's size to that of the sprite.</summary>
    public void MakeNaturalSize()
    {
        if (Found is { } s)
            (Width, Height) = ((int)MathF.Round(s.Width / s.PixelsPerUnit), (int)MathF.Round(s.Height / s.PixelsPerUnit));
    }

    internal override void Draw(QuadWriter quads, float alpha)
    {
        if (Found is not { } s || _atlas!.Texture is not { } texture)
            return;
        quads.Use(texture);
        var area = LocalArea;
        var sheet = new Vector2(texture.Width, texture.Height);
        var (first, last) = (new Vector2(s.X, s.Y) / sheet, new Vector2(s.X + s.Width, s.Y + s.Height) / sheet);
        if (_flipX)
            (first.X, last.X) = (last.X, first.X);
        if (_flipY)
            (first.Y, last.Y) = (last.Y, first.Y);
        var color = Color with { A = alpha };
        switch (_mode)
        {
            case SpriteMode.Sliced:
                Slice(quads, s, area, area, sheet, color);
                break;
            case SpriteMode.Tiled:
                Tile(quads, s, area, first, last, color);
                break;
            case SpriteMode.Filled when _fillMode == FillMode.Radial360:
                Radial(quads, area, first, last, color);
                break;
            case SpriteMode.Filled when s.Left + s.Right + s.Top + s.Bottom > 0:
                Slice(quads, s, area, FilledPart(area), sheet, color);
                break;
            case SpriteMode.Filled:
                if (_fillMode == FillMode.Horizontal)
                    quads.Quad(FilledPart(area), first, last with { X = first.X + (last.X - first.X) * _fill }, color);
                else
                    quads.Quad(FilledPart(area), first with { Y = last.Y + (first.Y - last.Y) * _fill }, last, color);
                break;
            default:
                quads.Quad(area, first, last, color);
                break;
        }
    }

    Vector4 FilledPart(Vector4 area) =>
        _fillMode == FillMode.Horizontal
            ? area with
            {
                Z = area.X + (area.Z - area.X) * _fill,
            }
            : area with
            {
                W = area.Y + (area.W - area.Y) * _fill,
            };

    /// <summary>Draws a sliced sprite: its corners keep their size and the rest is stretched. Only the given part of the area is
    /// drawn.</summary>
    static void Slice(QuadWriter quads, AtlasSprite s, Vector4 area, Vector4 part, Vector2 sheet, Color color)
    {
        var scale =
            MathF.Min(
                1,
                MathF.Min(
                    (area.Z - area.X) / MathF.Max(1, (s.Left + s.Right) / s.PixelsPerUnit),
                    (area.W - area.Y) / MathF.Max(1, (s.Top + s.Bottom) / s.PixelsPerUnit)
                )
            ) / s.PixelsPerUnit;
        Span<float> xs = [area.X, area.X + s.Left * scale, area.Z - s.Right * scale, area.Z];
        Span<float> ys = [area.W, area.W - s.Top * scale, area.Y + s.Bottom * scale, area.Y];
        Span<float> us = [s.X, s.X + s.Left, s.X + s.Width - s.Right, s.X + s.Width];
        Span<float> vs = [s.Y, s.Y + s.Top, s.Y + s.Height - s.Bottom, s.Y + s.Height];
        for (var row = 0; row < 3; row++)
        for (var column = 0; column < 3; column++)
        {
            var (left, bottom, right, top) = (xs[column], ys[row + 1], xs[column + 1], ys[row]);
            var cut = new Vector4(MathF.Max(left, part.X), MathF.Max(bottom, part.Y), MathF.Min(right, part.Z), MathF.Min(top, part.W));
            if (cut.Z <= cut.X || cut.W <= cut.Y)
                continue;
            var (from, to) = (new Vector2(us[column], vs[row]), new Vector2(us[column + 1], vs[row + 1]));
            var perUnit = (to - from) / new Vector2(right - left, top - bottom);
            quads.Quad(
                cut,
                (from + new Vector2(cut.X - left, top - cut.W) * perUnit) / sheet,
                (from + new Vector2(cut.Z - left, top - cut.Y) * perUnit) / sheet,
                color
            );
        }
    }

    static void Tile(QuadWriter quads, AtlasSprite s, Vector4 area, Vector2 from, Vector2 to, Color color)
    {
        var (width, height) = (MathF.Max(4, s.Width / s.PixelsPerUnit), MathF.Max(4, s.Height / s.PixelsPerUnit));
        for (var y = area.W; y > area.Y; y -= height)
        for (var x = area.X; x < area.Z; x += width)
        {
            var part = new Vector2(MathF.Min(1, (area.Z - x) / width), MathF.Min(1, (y - area.Y) / height));
            quads.Quad(new Vector4(x, y - height * part.Y, x + width * part.X, y), from, from + (to - from) * part, color);
        }
    }

    /// <summary>Draws a sector that fills clockwise from the top, as a fan of slices.</summary>
    void Radial(QuadWriter quads, Vector4 area, Vector2 from, Vector2 to, Color color)
    {
        const int steps = 32;
        var center = new Vector2((area.X + area.Z) / 2, (area.Y + area.W) / 2);
        Vector2 Edge(float part)
        {
            var angle = part * MathF.Tau;
            var direction = new Vector2(MathF.Sin(angle), MathF.Cos(angle));
            direction /= MathF.Max(MathF.Abs(direction.X), MathF.Abs(direction.Y));
            return center + direction * new Vector2((area.Z - area.X) / 2, (area.W - area.Y) / 2);
        }
        Vector2 Place(Vector2 p) =>
            new(
                from.X + (to.X - from.X) * (p.X - area.X) / (area.Z - area.X),
                from.Y + (to.Y - from.Y) * (area.W - p.Y) / (area.W - area.Y)
            );
        for (var i = 0; i < steps; i++)
        {
            var (a, b) = (i / (float)steps, MathF.Min(_fill, (i + 1) / (float)steps));
            if (a >= b)
                continue;
            var (p, q) = (Edge(a), Edge(b));
            quads.Corners(center, p, q, center, Place(center), Place(p), Place(q), Place(center), color);
        }
    }
}

/// <summary>Widget that shows a texture or the image of a camera.</summary>
public sealed class Picture : Widget
{
    [Field]
    Texture? _texture;

    [Field]
    RenderTexture? _film;

    [Field]
    Material? _material;

    [Field]
    Vector4 _part = new(0, 0, 1, 1);

    public Texture? Texture
    {
        get => _texture;
        set
        {
            if (_texture != value)
            {
                _texture = value;
                Changed();
            }
        }
    }
    public RenderTexture? Film
    {
        get => _film;
        set
        {
            if (_film != value)
            {
                _film = value;
                Changed();
            }
        }
    }
    public Material? Material
    {
        get => _material;
        set
        {
            if (_material != value)
            {
                _material = value;
                Changed();
            }
        }
    }

    /// <summary>The part of the texture that is shown: x, y, width and height, 0 to 1 from the bottom left.</summary>
    public Vector4 Part
    {
        get => _part;
        set
        {
            if (_part != value)
            {
                _part = value;
                Changed();
            }
        }
    }

    internal override bool DrawsNothing => _texture == null && _film == null;

    internal override void Draw(QuadWriter quads, float alpha)
    {
        if (_film != null)
            quads.Use(_film!, _material);
        else
            quads.Use(_texture!, _material);
        quads.Quad(
            LocalArea,
            new Vector2(_part.X, 1 - _part.Y - _part.W),
            new Vector2(_part.X + _part.Z, 1 - _part.Y),
            Color with
            {
                A = alpha,
            }
        );
    }
}

/// <summary>Sprites on a common texture, by name.</summary>
public sealed class Atlas : EngineObject
{
    public Texture? Texture;
    public readonly Dictionary<string, AtlasSprite> Sprites = [];

    public AtlasSprite? Get(string name) => Sprites.GetValueOrDefault(name);
}

/// <summary>A sprite's area on the sheet in pixels from the top left, its borders for slicing (left, top, right, bottom), and its
/// scale.</summary>
public sealed record AtlasSprite(
    string Name,
    int X,
    int Y,
    int Width,
    int Height,
    int Left,
    int Top,
    int Right,
    int Bottom,
    float PixelsPerUnit
);
