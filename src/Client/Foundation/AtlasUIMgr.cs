namespace Vandor.Client;

/// <summary>Cache of the atlases, from which sprites are loaded by name.</summary>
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

    /// <summary>Clears the cache on the way back to the login scene, because the bundles are closed there.</summary>
    public void ClearAtlas() => mDicAtlasList.Clear();
}
