using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Textures that developer tools draw over everything else. They are submitted again in each frame, without widgets or cameras, in
/// pixels from the top left.</summary>
public static class ImmediatePass
{
    /// <param name="Place">Left, top, width and height in pixels.</param>
    /// <param name="Part">Area of the texture: x, y, width and height, 0 to 1 from the lower left corner.</param>
    public readonly record struct Piece(Texture Texture, Vector4 Place, Vector4 Part, Color Color);

    static ImmediatePass() => Runtime.OnStart(Pieces.Clear);

    /// <summary>The window draws these last and then clears the list.</summary>
    public static List<Piece> Pieces { get; } = [];

    public static Color Color { get; set; } = Color.White;

    public static void DrawTexture(Vector4 place, Texture texture, Vector4 part) => Pieces.Add(new(texture, place, part, Color));
}
