using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Shared helpers for colours.</summary>
static class Paints
{
    /// <summary>A colour from six hex digits: red, green and blue.</summary>
    public static Color C(string hex) =>
        Color.TryParse(hex, out var color) ? color : throw new FormatException($"'{hex}' isn't a colour, such as 6f9249");
}
