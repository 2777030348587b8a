namespace Vandor.Engine.Window;

/// <summary>What a thing asks of the world's shader. A driver without a graphics card works out both sides of every condition, so a thing's
/// shader holds only what it needs.</summary>
[Flags]
enum Needs
{
    None = 0,

    /// <summary>Neither texture nor gloss, and nothing that crumbles away.</summary>
    Plain = 1,

    /// <summary>Never between the eye and whom nothing may hide.</summary>
    Firm = 2,

    /// <summary>Where no body casts its shadow.</summary>
    Away = 4,
    Fire = 8,
    Ground = 16,
    Leaves = 32,
    Grass = 64,
    Baked = 128,
    Blend = 256,

    /// <summary>Ground with a picture of its light.</summary>
    Mapped = 512,

    /// <summary>Light runs round it, which its few corners alone would spread over all of it.</summary>
    Body = 1024,
}

/// <summary>The world's shader in each variant that is needed, made when something first needs it.</summary>
sealed class WorldShaders
{
    readonly GpuShader?[] _made = new GpuShader?[2048];

    public GpuShader this[Needs needs] =>
        _made[(int)needs] ??= new("world.vs", "world.fs", needs.ToString().ToUpperInvariant().Split(", "));
}
