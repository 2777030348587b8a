using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Pictures that a tool lays over everything else, anew in each frame: no widget, no camera, just pixels from the top left.</summary>
public static class ImmediatePass
{
    /// <param name="Place">Left, top, width and height in pixels.</param>
    /// <param name="Part">Of the picture, from its lower left corner: x, y, width and height, 0 to 1.</param>
    public readonly record struct Piece(Texture Texture, Vector4 Place, Vector4 Part, Color Color);

    static ImmediatePass() => Runtime.OnStart(Pieces.Clear);

    /// <summary>The window draws them last and forgets them.</summary>
    public static List<Piece> Pieces { get; } = [];

    public static Color Color { get; set; } = Color.White;

    public static void DrawTexture(Vector4 place, Texture texture, Vector4 part) => Pieces.Add(new(texture, place, part, Color));
}
