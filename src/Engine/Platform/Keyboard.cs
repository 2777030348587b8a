namespace Vandor.Engine;

/// <summary>The characters printed on the player's keyboard. A <see cref="Key"/> is a position on the keyboard, named after the character
/// that an American keyboard has there.</summary>
public static class Keyboard
{
    /// <summary>The positions whose characters differ between countries, row by row.</summary>
    public const string Places = "-=qwertyuiop[]asdfghjkl;'`\\zxcvbnm,./";

    /// <summary>The characters of the player's keyboard at these positions.</summary>
    public static string Letters => Input.Letters;

    public static string NameOf(Key place)
    {
        var at = Places.IndexOf((char)place);
        if (at < 0)
            return place.ToString();
        var letter = Letters[at];
        return Enum.IsDefined((Key)letter) ? ((Key)letter).ToString() : char.ToUpperInvariant(letter).ToString();
    }

    /// <summary>The key that has a letter. Keyboards of other scripts don't have it, so they use the American position.</summary>
    public static Key PlaceOf(char letter) => (Key)(Letters.IndexOf(letter) is var at and >= 0 ? Places[at] : letter);
}
