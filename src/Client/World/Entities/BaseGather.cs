namespace Vandor.Client;

/// <summary>Object that heroes can gather, such as herbs and ore. Some can be gathered only during a quest.</summary>
public sealed class BaseGather : BaseEntity
{
    const float Reach = 2;

    public int _disposeID { get; set; }
    public bool _isActivateOnQuest { get; private set; }
    public bool _isGatherAble { get; private set; }
    public TData_EntityGather GatherData => GExcelTableMgr.EntityGatherTable.TryGetData(_entityId);

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Gather);
    }

    // Entities count as dead by default, but an object to gather never does.
    public override bool IsDead() => false;

    public void RecvNtf_SyncInfoGather(GATHERING_SYNC_INFO pkt, eNetSyncType netSyncType)
    {
        var objectId = pkt.object_sync_info.object_id;
        if (!GExcelTableMgr.EntityTable.GetData(pkt.gathering_id, out var row))
            return;
        SetIsNetSyncEntity(true);
        _netObjectInfo.SetEntityInfo(row.EntityID, eNetObjectType.Gathering, objectId, 0, row.Name);
        SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        var body = Owner.GetOrAdd<CapsuleCollider>();
        (body.Radius, body.Height, body.Center) = (
            Math.Max(row.PickSizeX, 0.8f) / 2,
            Math.Max(row.PickSizeY, 1),
            new Vector3(0, row.PickSizeY / 2, 0)
        );
        GatherArea.Attach(this, Reach);
        SetEntityPos(GetNavPos(Convert_CoordinateInfo(pkt.object_sync_info.coordinate_info)));
        if (!NetObjectMgr.instance.IsValidData(objectId))
            NetObjectMgr.instance.AddObject(objectId, this);
        SetNameHUDText(_objectName);
        _isActivateOnQuest = GatherData is { IsActivateOnQuest: 1 };
        _isGatherAble = !_isActivateOnQuest;
        Refresh_NameHUDCheck();
    }

    public void Refresh_NameHUDCheck()
    {
        if (!_isActivateOnQuest)
            return;
        _isGatherAble = ConstQuest.IsGatherQuest(_entityId);
        SetNameHUDVisible(_isGatherAble);
        // My hero may still stand beside it.
        if (!_isGatherAble)
            Gathering.ShowGatherExitEvent(_objectId);
    }
}

/// <summary>Area from which my hero can gather the object. It is a child object, or clicks near the object would hit that.</summary>
public sealed class GatherArea : Component
{
    BaseGather _gather;
    MyPresence _me;

    public static void Attach(BaseGather gather, float reach)
    {
        if (!gather.GetInChildren<GatherArea>(inactive: true).Is(out var area))
        {
            area = new SceneObject("gather_area", gather.Transform) { Layer = GLayers.Effect }.Add<GatherArea>();
            area.Owner.Add<SphereCollider>().IsTrigger = true;
            area._gather = gather;
        }
        // The area shrinks with its object, and my hero couldn't reach small ones from where he stops beside them.
        area.Get<SphereCollider>().Radius = reach / Math.Min(1, gather._drawScale);
    }

    protected override void OnTriggerEnter(Collider other)
    {
        if (_me.Enter(other))
            Gathering.ShowGatherEnterEvent(_gather);
    }

    // Not only on entering: the object may become available while my hero stands here, or he may have stopped gathering.
    protected override void OnTriggerStay(Collider other)
    {
        if (_gather._isGatherAble && MyPresence.IsMe(other) && !Gathering.IsNear(_gather._objectId))
            Gathering.ShowGatherEnterEvent(_gather);
    }

    protected override void OnTriggerExit(Collider other)
    {
        if (_me.Leave(other))
            Gathering.ShowGatherExitEvent(_gather._objectId);
    }

    protected override void OnDisabled() => _me.Leave();
}
