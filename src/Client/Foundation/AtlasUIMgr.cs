namespace Vandor.Client;

/// <summary>The atlases that sprites take by name.</summary>
public sealed class AtlasUIMgr : MonoSingleton<AtlasUIMgr>
{
    readonly Dictionary<string, Atlas> mDicAtlasList = [];

    public Atlas FindAtlas(string atlasName)
    {
        if (mDicAtlasList.TryGetValue(atlasName, out var known) && known != null)
            return known;
        var atlas = Resources.Load<Atlas>("ingameui", atlasName);
        if (atlas == null)
            GLog.LogError("[AtlasUIMgr] Not Load Atlas! " + atlasName);
        else
            mDicAtlasList[atlasName] = atlas;
        return atlas;
    }

    public bool UnloadAtlas(string atlasName) => mDicAtlasList.Remove(atlasName);

    /// <summary>On the way back to the title; the bundles close with it.</summary>
    public void ClearAtlas() => mDicAtlasList.Clear();
}
