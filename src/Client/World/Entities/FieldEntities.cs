namespace Vandor.Client;

/// <summary>Herbs and ore, there to be taken.</summary>
public sealed class BaseGather : BaseEntity
{
    public TData_EntityGather GatherData => GExcelTableMgr.EntityGatherTable.TryGetData(_entityId);
}

/// <summary>A gate into another zone. Whoever steps into it goes through, once.</summary>
public sealed class BasePortal : BaseEntity
{
    const float Pause = 3;

    float _usedAt = -Pause;
    public int _disposeID { get; private set; }
    public int _linkZoneID { get; private set; }
    public float _radius { get; private set; }

    public void SetPortal(TData_DisposePortal row) => (_disposeID, _linkZoneID, _radius) = (row.DisposeID, row.TargetZoneID, Math.Max(1, row.PortalRadius));

    protected override void OnUpdate()
    {
        var me = NetObjectMgr.MyPlayer;
        if (me == null || me.IsDead || !Globals.isEnteredZone || Clock.Time < _usedAt + Pause || !ConstUtil.IsInnerDistance(me.Pos, Pos, _radius)) return;
        _usedAt = Clock.Time;
        me.StopMove();
        EntityEffect.Play("vfx_common|warp", me.Pos);
        GamePacket.instance.SendReq_WarpZone(_disposeID, 0);
    }
}
