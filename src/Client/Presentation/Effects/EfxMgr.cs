namespace Vandor.Client;

/// <summary>Effects by bundle and template path, out of their pools.</summary>
public static class EfxMgr
{
    public static SceneObject NewEfxObj(string bundleName, string pathPrefab)
    {
        if (SpawnerMgr.instance == null)
        {
            GUtilCore.Err_FuncDesc(nameof(NewEfxObj), bundleName, pathPrefab, "SpawnerMgr.instance(NULL)");
            return null;
        }
        var made = SpawnerMgr.instance.GetGameObject(bundleName, pathPrefab);
        if (made == null)
            GUtilCore.Err_FuncDesc(nameof(NewEfxObj), pathPrefab);
        return made;
    }

    public static SceneObject NewEfxObj(string bundleName, string pathPrefab, Vector3 posWorld)
    {
        var made = NewEfxObj(bundleName, pathPrefab);
        if (made != null)
            made.Transform.Position = posWorld;
        return made;
    }

    public static bool NewEfxObj(string bundleName, string pathPrefab, out SceneObject made) =>
        (made = NewEfxObj(bundleName, pathPrefab)) != null;

    public static bool NewEfxObj(string bundleName, string pathPrefab, Vector3 posWorld, out SceneObject made) =>
        (made = NewEfxObj(bundleName, pathPrefab, posWorld)) != null;
}
