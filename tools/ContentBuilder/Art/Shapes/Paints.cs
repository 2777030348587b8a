using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>What all art is painted with.</summary>
static class Paints
{
    /// <summary>A colour by its six digits: red, green and blue.</summary>
    public static Color C(string hex) => Color.TryParse(hex, out var color) ? color : throw new FormatException(hex);
}
