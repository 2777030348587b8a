namespace Vandor.Client;

/// <summary>What nearly every class asks for, by a short name that needs no class before it.</summary>
public static class Shorthand
{
    /// <summary>My hero in the world; null while there is none.</summary>
    public static BasePlayer Me => ConstUtil.GetCurrentPlayer();

    /// <summary>All that is known of my own hero.</summary>
    public static FullCharInfo My => ConstUtil.GetMyCharInfo();

    /// <summary>What the player reads, by its key.</summary>
    public static string TextOf(string key) => ConstUtil.GetLanguageText(key);
}
