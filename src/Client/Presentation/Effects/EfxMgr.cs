/*
 * Hands out an effect from the spawner while a SpawnerMgr exists, and otherwise loads the prefab
 * and copies it. The other overloads go through the first one, which reports a failure and returns
 * null, so callers must check the result.
 */
namespace Vandor.Client;

/// <summary>Functions that create effects by bundle and path, from pools in a zone and as new copies elsewhere.</summary>
public static class EfxMgr
{
    public static SceneObject NewEfxObj(string bundleName, string pathPrefab)
    {
        var made =
            SpawnerMgr.instance != null
                ? SpawnerMgr.instance.GetGameObject(bundleName, pathPrefab)
                : GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(bundleName, GUtilCore.AssetPathNameOnly(pathPrefab)), null);
        // Only a copy made without the spawner is switched on here; a spawner object keeps the
        // state GetGameObject gave it.
        if (made == null)
            GUtilCore.Err_FuncDesc(nameof(NewEfxObj), pathPrefab);
        else if (SpawnerMgr.instance == null)
            made.SetActive(true);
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
