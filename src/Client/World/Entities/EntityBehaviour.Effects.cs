namespace Vandor.Client;

// Effects that are attached to a model or start at its position.
public partial class EntityBehaviour
{
    const string SmallBones = "Bip01",
        GreatBones = "Bip001";

    /// <summary>Point above the head; null if the model has none.</summary>
    protected virtual Transform SocketHead => null;

    protected virtual long EffectOwner => 0;

    /// <summary>Bone or socket to which the effect is attached; null if there is none or if it is hidden.</summary>
    Transform FindAnchor(string boneName, string assetName)
    {
        var model = GetCurrentModelTransform();
        Transform anchor;
        if (string.IsNullOrEmpty(boneName))
            anchor = model;
        else if (boneName.Contains(EntityAnimHash.KEY_MECANIM_SOCKET_ENTITY))
            anchor = Transform;
        else if (boneName.Contains(EntityAnimHash.KEY_MECANIM_SOCKET_MODEL))
            anchor = model;
        else if (boneName.Contains(EntityAnimHash.KEY_MECANIM_SOCKET_HEAD))
            anchor = SocketHead;
        else
        {
            anchor = model.FindDeep(boneName);
            if (anchor == null && boneName.StartsWith(GreatBones, StringComparison.Ordinal))
                anchor = model.FindDeep(boneName.Replace(GreatBones, SmallBones));
        }
        if (anchor == null)
            GLog.TestLog($"해당오브젝트에 본 찾기 실패: obj({Owner.Name}) asset(({assetName}) bone({boneName})");
        return anchor == null || !anchor.Owner.ActiveInHierarchy ? null : anchor;
    }

    public SceneObject SpawnEfxObj(string bundleName, string assetName, string boneName, bool bIsAttach, Vector3 posParam)
    {
        if (string.IsNullOrEmpty(bundleName) || string.IsNullOrEmpty(assetName))
        {
            GUtilCore.Err_FuncDesc(nameof(SpawnEfxObj), bundleName, assetName, boneName);
            return null;
        }
        var anchor = FindAnchor(boneName, assetName);
        if (anchor == null)
            return null;
        var made = EfxMgr.NewEfxObj(bundleName, assetName);
        if (made == null)
            return null;
        var place = made.Transform;
        if (bIsAttach)
        {
            place.SetParent(anchor, keepWorld: false);
            (place.LocalPosition, place.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        }
        else
            (place.Position, place.Rotation) = (anchor.Position, Rotation);
        place.LocalScale = Vector3.One;
        if (posParam != default)
            place.Position += place.DirectionToWorld(posParam);
        Begin(made);
        return made;
    }

    protected void Begin(SceneObject made)
    {
        // An ultimate skill hides the map. On the map's layer the skill's own effects would disappear with it.
        GUtilCore.SetLayer(made, GLayers.Effect);
        var core = made.Get<VFXCore>();
        if (core == null)
            return;
        core.SetOwnerObjectId(EffectOwner);
        core.ResetAndPlay();
    }
}
