namespace Vandor.Engine;

/// <summary>What is printed on the player's keys. A <see cref="Key"/> is a place, which is called after what an American keyboard has there.</summary>
public static class Keyboard
{
    /// <summary>The places whose letters differ between countries, row by row.</summary>
    public const string Places = "-=qwertyuiop[]asdfghjkl;'`\\zxcvbnm,./";

    /// <summary>What this keyboard has at these places.</summary>
    public static string Letters => Input.Letters;

    public static string NameOf(Key place)
    {
        var at = Places.IndexOf((char)place);
        if (at < 0)
            return place.ToString();
        var letter = Letters[at];
        return Enum.IsDefined((Key)letter) ? ((Key)letter).ToString() : char.ToUpperInvariant(letter).ToString();
    }

    /// <summary>Where one finds a letter. Whoever writes in another script uses the American places.</summary>
    public static Key PlaceOf(char letter) => (Key)(Letters.IndexOf(letter) is var at and >= 0 ? Places[at] : letter);
}
