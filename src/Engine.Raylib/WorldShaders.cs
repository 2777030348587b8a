namespace Vandor.Engine.Window;

/// <summary>Features of the world's shader that a mesh needs. Without a graphics card, the driver computes both sides of every condition,
/// so each shader variant contains only what is needed.</summary>
[Flags]
enum Needs
{
    None = 0,

    /// <summary>No texture, no gloss, and not dissolving.</summary>
    Plain = 1,

    /// <summary>Never between the camera and the hero.</summary>
    Firm = 2,

    /// <summary>Out of reach of the shadows of entities.</summary>
    Away = 4,
    Fire = 8,
    Ground = 16,
    Leaves = 32,
    Grass = 64,
    Baked = 128,
    Blend = 256,

    /// <summary>Ground with a light map.</summary>
    Mapped = 512,

    /// <summary>An entity. Its rim light is computed per pixel, since its few vertices would spread it over the whole figure.</summary>
    Body = 1024,
}

/// <summary>All variants of the world's shader, each compiled on first use.</summary>
sealed class WorldShaders
{
    readonly GpuShader?[] _made = new GpuShader?[2048];

    public GpuShader this[Needs needs] =>
        _made[(int)needs] ??= new("world.vs", "world.fs", needs.ToString().ToUpperInvariant().Split(", "));
}
