namespace Vandor.Client;

/// <summary>What the player reads, by its key; every class may call it by this short name.</summary>
public static class Texts
{
    public static string TextOf(string key) => ConstUtil.GetLanguageText(key);
}
