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

/// <summary>A named part of the zone. Whoever walks in reads its name, and may hear music of its own.</summary>
public sealed class BaseSafetyZone : GameBehaviour
{
    TData_DisposeSafetyVolume _row;
    bool? _inside;
    bool _plays;

    public static BaseSafetyZone New(TData_DisposeSafetyVolume row)
    {
        var area = new SceneObject($"SafetyVolume_{row.DisposeID}");
        area.Transform.Position = row.Position;
        area.Transform.Rotation = row.Rotation.LengthSquared() < 0.5f ? Quaternion.Identity : row.Rotation;
        area.Transform.LocalScale = row.Scale;
        var made = area.Add<BaseSafetyZone>();
        made._row = row;
        return made;
    }

    bool Holds(Vector3 point)
    {
        var inside = Vector3.Abs(Transform.WorldToLocal(point));
        return inside is { X: <= 0.5f, Y: <= 0.5f, Z: <= 0.5f };
    }

    protected override void OnUpdate()
    {
        if (NetObjectMgr.MyPlayer == null || !Globals.isEnteredZone) return;
        var inside = Holds(NetObjectMgr.MyPlayer.Pos);
        if (inside == _inside) return;
        // Whoever arrives inside is reading the zone's own name.
        if (inside && _inside != null && ConstUtil.GetLanguageText(_row.SafetyName) is { Length: > 0 } name) GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.ZONE, name);
        _inside = inside;
        if (inside && _row.IsBgmReplaceable && IsExpiryDate()) { SoundMgr.instance.PlayBGM(_row.BgmKey, 1); _plays = true; }
        else if (!inside && _plays)
        {
            _plays = false;
            if (ConstUtil.GetMyCharInfo().mZoneData is { Bgm.Length: > 0 } zone) SoundMgr.instance.PlayBGM(zone.BundleNameBgm, zone.Bgm, true, 1);
        }
    }

    /// <summary>Whether its music plays on this day.</summary>
    public bool IsExpiryDate()
    {
        static bool Read(string text, out DateTime time) => DateTime.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out time);
        return Read(_row.BgmStart, out var start) && Read(_row.BgmEnd, out var end) && GTimeMgr.GetNow_Server() is var now && now > start && now < end;
    }
}
