namespace Vandor.Client;

/// <summary>Flashes by their "bundle|asset" names; each ends by itself.</summary>
public static class EntityEffect
{
    const float Life = 3;

    public static void Play(string reference, Vector3 position, Transform parent = null)
    {
        if (string.IsNullOrEmpty(reference) || reference.Split('|') is not [var bundle, var asset, ..]) return;
        var effect = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(bundle, GUtilCore.AssetPathNameOnly(asset)), parent == null ? null : parent.Owner);
        if (effect == null) return;
        effect.Transform.Position = position;
        effect.SetActive(true);
        Engine.Objects.Destroy(effect, Life);
    }

    /// <summary>A sound of the sound table, as loud as it is near to me.</summary>
    public static void Sound(string key, Vector3 position)
    {
        var me = ConstUtil.GetCurrentPlayer();
        SoundMgr.instance.PlaySoundEffectAtPos(GExcelTableMgr.SoundTable.TryGetData(key), position, me == null ? position : me.Pos);
    }
}
