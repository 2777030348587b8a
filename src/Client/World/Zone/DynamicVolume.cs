namespace Vandor.Client;

/// <summary>Area that a skill leaves behind for a while. It removes itself if the server's notice of its end doesn't come.</summary>
public sealed class DynamicVolume : BaseEntity
{
    const float LongestLife = 10,
        Grace = 3,
        SameSpot = 0.1f;

    float mMaxLifeTime = LongestLife,
        mTmCur;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.DynamicVolume);
    }

    public void RecvNtf_SyncInfoDynamicVolume(VOLUME_SYNC_INFO pkt, eNetSyncType netSyncType)
    {
        var (objectId, place) = (pkt.object_sync_info.object_id, Convert_CoordinateInfo(pkt.object_sync_info.coordinate_info));
        var ground = GetNavPos(place);
        if (MathF.Abs(ground.X - place.X) <= SameSpot && MathF.Abs(ground.Z - place.Z) <= SameSpot)
            place.Y = ground.Y;
        SetIsNetSyncEntity(true);
        _netObjectInfo.SetEntityInfo(pkt.volume_id, eNetObjectType.DynamicVolume, objectId);
        SetOwnerObjectId(pkt.owner_object_id);
        Rotation = NetObjectMgr.instance.FindEntityFromAllObjects(pkt.owner_object_id).Is(out BaseAIEntity caster)
            ? caster.Rotation
            : Quaternion.Identity;
        mMaxLifeTime = GExcelTableMgr.EntityDynamicVolume.GetData(pkt.volume_id, out var row)
            ? Math.Min(row.LifeSpan + Grace, LongestLife)
            : LongestLife;
        if (Get<VFXCore>().Is(out var effect))
            effect.SetLifeTime(mMaxLifeTime);
        SetEntityPos(place);
        if (!NetObjectMgr.instance.IsValidData(objectId))
            NetObjectMgr.instance.AddObject(objectId, this);
        mTmCur = 0;
    }

    /// <summary>The effect may end before the server's notice, and its object is then reused: remove the ID at once.</summary>
    protected override void OnDisabled()
    {
        if (_objectId != 0)
            ClearNetObjectId();
    }

    protected override void OnUpdate()
    {
        if ((mTmCur += Clock.UnscaledDelta) > mMaxLifeTime)
            DespawnEntity();
    }
}
