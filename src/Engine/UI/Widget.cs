using System.Numerics;

namespace Vandor.Engine.UI;

public enum Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

/// <summary>A rectangle of the interface: size, pivot, depth, colour. Sizes count in the root's units, 720 to the window's height.</summary>
public class Widget : Component
{
    [Field] int _width = 100, _height = 100, _depth;
    [Field] Pivot _pivot = Pivot.Center;
    [Field] Color _color = Color.White;

    public int Width { get => _width; set { if (_width != value) { _width = value; Changed(); } } }
    public int Height { get => _height; set { if (_height != value) { _height = value; Changed(); } } }
    /// <summary>Within its panel; higher is nearer.</summary>
    public int Depth { get => _depth; set { if (_depth != value) { _depth = value; Changed(); } } }
    public Pivot Pivot { get => _pivot; set { if (_pivot != value) { _pivot = value; Changed(); } } }
    public Color Color { get => _color; set { if (_color != value) { _color = value; Changed(); } } }
    /// <summary>Multiplied with the alpha of all widgets and panels above.</summary>
    public float Alpha { get => _color.A; set => Color = _color.WithAlpha(value); }

    /// <summary>Bottom left, top left, top right, bottom right, in world space.</summary>
    public void GetCorners(Span<Vector3> corners) { }
    /// <summary>From the pivot to the lower left corner, in local units.</summary>
    public Vector2 PivotOffset => new(((int)_pivot % 3) * 0.5f, 1 - (int)_pivot / 3 * 0.5f);
    public Vector3 LocalCenter => new((0.5f - PivotOffset.X) * Width, (0.5f - PivotOffset.Y) * Height, 0);
    /// <summary>Seen: enabled, active, not fully transparent.</summary>
    public bool IsVisible => ActiveAndEnabled && Alpha > 0;
    public Panel? Panel => GetInParents<Panel>(inactive: true);

    /// <summary>Something that is drawn has changed.</summary>
    protected virtual void Changed() { }
}

public enum Overflow { ShrinkToFit, Clip, GrowBoth, GrowHeight }
public enum TextAlign { Auto, Left, Center, Right }
public enum TextEffect { None, Shadow, Outline }

/// <summary>Text with nested tags [rrggbb], [-], [b], [i]. Its printed size is right as soon as the text is set.</summary>
public sealed class Label : Widget
{
    [Field] string _text = "";
    [Field] int _fontSize = 20;

    public string Text { get => _text; set { value ??= ""; if (_text != value) { _text = value; Changed(); } } }
    public int FontSize { get => _fontSize; set { if (_fontSize != value) { _fontSize = value; Changed(); } } }
    public Overflow Overflow = Overflow.ShrinkToFit;
    public TextAlign Align = TextAlign.Auto;
    public TextEffect Effect = TextEffect.None;
    public Color EffectColor = Color.Black;
    public int SpacingX, SpacingY, MaxLines;
    public bool Bold;
    /// <summary>Off for text that players wrote: its brackets are shown as they are.</summary>
    public bool UseTags = true;
    /// <summary>Width and height of the printed text.</summary>
    public Vector2 PrintedSize => default;
    /// <summary>The text without its tags.</summary>
    public static string StripTags(string text) => text;
}

public enum SpriteMode { Simple, Sliced, Tiled, Filled }
public enum FillMode { Horizontal, Vertical, Radial360 }

/// <summary>A picture of an atlas by name; an unknown or empty name draws nothing.</summary>
public sealed class Sprite : Widget
{
    [Field] Atlas? _atlas;
    [Field] string _spriteName = "";
    [Field] float _fill = 1;

    public Atlas? Atlas { get => _atlas; set { if (_atlas != value) { _atlas = value; Changed(); } } }
    public string SpriteName { get => _spriteName; set { value ??= ""; if (_spriteName != value) { _spriteName = value; Changed(); } } }
    /// <summary>0 to 1, clamped.</summary>
    public float Fill { get => _fill; set { value = Maths.Clamp01(value); if (_fill != value) { _fill = value; Changed(); } } }
    public SpriteMode Mode = SpriteMode.Simple;
    public FillMode FillMode = FillMode.Horizontal;
    public bool FillInverted, FlipX, FlipY;
    /// <summary>Takes the picture's own size.</summary>
    public void MakeNaturalSize() { }
}

/// <summary>Any texture, or what a camera films.</summary>
public sealed class Picture : Widget
{
    public Texture? Texture;
    public RenderTexture? Film;
    public Material? Material;
    /// <summary>x, y, width, height of the part shown, 0 to 1 from the bottom left.</summary>
    public Vector4 Part = new(0, 0, 1, 1);
}

/// <summary>Pictures on one sheet, by name.</summary>
public sealed class Atlas : EngineObject
{
    public Texture? Texture;
    public readonly Dictionary<string, AtlasSprite> Sprites = [];
    public AtlasSprite? Get(string name) => Sprites.GetValueOrDefault(name);
}

/// <summary>Place on the sheet in pixels from the top left, the uncut edges for slicing (left, top, right, bottom), natural size in units.</summary>
public sealed record AtlasSprite(string Name, int X, int Y, int Width, int Height, int Left, int Top, int Right, int Bottom, float PixelsPerUnit);

/// <summary>Draws the widgets below it, up to the next panel, with one alpha and one clip area.</summary>
public sealed class Panel : Component
{
    [Field] float _alpha = 1;
    [Field] int _depth;
    public float Alpha { get => _alpha; set => _alpha = value; }
    public int Depth { get => _depth; set => _depth = value; }
    /// <summary>A coarser key above all depths.</summary>
    public int SortingOrder;
    public bool Clips;
    /// <summary>Centre x, y and size of the clip area, in local units.</summary>
    public Vector4 ClipArea = new(0, 0, 200, 200);
    public Vector2 ClipOffset;
    public Vector2 ClipSoftness;
    /// <summary>The clip area after its offset, around which children are laid out.</summary>
    public Vector4 FinalClip => new(ClipArea.X + ClipOffset.X, ClipArea.Y + ClipOffset.Y, ClipArea.Z, ClipArea.W);
    /// <summary>Draw order numbers of its first and last draw call.</summary>
    public int FirstDrawOrder => 3000;
    public int LastDrawOrder => 3000;
    public event Action<int>? DrawCallAdded;
    public bool Sees(Widget widget) => true;
    public bool Sees(Vector3 worldPoint) => true;
    internal void RaiseDrawCallAdded(int order) => DrawCallAdded?.Invoke(order);
}

/// <summary>The interface's scale: 720 units high, as wide as the window allows, in a space 2 units high around its camera.</summary>
public sealed class UIRoot : Component
{
    public const int Height = 720;
    public static float WidthNow => Height * (float)Runtime.Platform.Width / Math.Max(1, Runtime.Platform.Height);
}

/// <summary>Keeps its object at a side of the root, or of another widget, with an offset.</summary>
public sealed class Anchor : Component
{
    public Pivot Side = Pivot.Center;
    public Vector2 Offset;
    public Widget? Container;
    public void Apply() { }
}

/// <summary>Stretches its widget over the root or a container, less margins (left, top, right, bottom).</summary>
public sealed class Stretch : Component
{
    public bool Horizontal = true, Vertical = true;
    public Vector4 Margins;
    public Widget? Container;
    public void Apply() { }
}
