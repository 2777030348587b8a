/*
 * Holds two kinds of places that watch my hero's position every update instead of waiting for
 * collider events. A gate compares his distance with its radius and starts the passage, then
 * pauses. A named area tests whether he is in its box and acts only when the answer changes,
 * updating the battle window, the safety flag and the music. Both need their row first, from
 * SetPortal or New.
 */
namespace Vandor.Client;

/// <summary>A gate into another zone. Whoever steps into it goes through, once.</summary>
public sealed class BasePortal : BaseEntity
{
    const float Pause = 3;

    /// <summary>
    /// Starts one pause in the past, so that the gate works even at time 0.
    /// </summary>
    float _usedAt = -Pause;
    public int _disposeID { get; private set; }
    public int _linkZoneID { get; private set; }
    public float _radius { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Portal);
    }

    public override bool IsDead() => false;

    public void SetPortal(TData_DisposePortal portal, TData_Entity row)
    {
        (_disposeID, _linkZoneID, _radius) = (portal.DisposeID, portal.TargetZoneID, Math.Max(1, portal.PortalRadius));
        _netObjectInfo.SetEntityInfo(row.EntityID, eNetObjectType.Portal, row.EntityID, 0, row.Name);
        SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        // A rotation of all zeros has length 0 and is no valid rotation, so it is replaced; a
        // valid one has length 1.
        Rotation = portal.Rotation.LengthSquared() < 0.5f ? Quaternion.Identity : portal.Rotation;
        // PickSizeX is used as a width: 0.5 is raised to 0.8 and gives a radius of 0.4.
        var body = Owner.GetOrAdd<CapsuleCollider>();
        (body.Radius, body.Height, body.Center) = (Math.Max(row.PickSizeX, 0.8f) / 2, Math.Max(row.PickSizeY, 1), new Vector3(0, row.PickSizeY / 2, 0));
    }

    protected override void OnUpdate()
    {
        var me = ConstUtil.GetCurrentPlayer();
        if (me == null || me.IsDead() || !Globals.isEnteredZone || Clock.Time < _usedAt + Pause || !ConstUtil.IsInnerDistance(me.Pos, Pos, _radius)) return;
        // Set before the passage starts, so the next updates stop at the time test. A gate used at
        // 10 reacts again from 13 if he is still near.
        _usedAt = Clock.Time;
        EfxMgr.NewEfxObj("vfx_common", "warp", me.Pos);
        GameUtilCore.OnEnterPortal(_disposeID);
    }
}

/// <summary>A named part of the zone. Whoever walks in reads its name, and may hear music of its own.</summary>
public sealed class BaseSafetyZone : GameBehaviour
{
    TData_DisposeSafetyVolume _row;
    /// <summary>
    /// Null until the first check, so that check always counts as a change, even when he is
    /// outside.
    /// </summary>
    bool? _inside;
    /// <summary>
    /// True while this area's own music has replaced the zone's. Without it, leaving would restart
    /// the zone's music even where nothing was replaced.
    /// </summary>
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

    /// <summary>
    /// The box is a unit cube in local space, stretched by the row's scale. With a scale of 20, a
    /// point 10 from the centre is at 0.5 and still inside.
    /// </summary>
    bool Holds(Vector3 point)
    {
        var inside = Vector3.Abs(Transform.WorldToLocal(point));
        return inside is { X: <= 0.5f, Y: <= 0.5f, Z: <= 0.5f };
    }

    protected override void OnUpdate()
    {
        if (ConstUtil.GetCurrentPlayer() == null || !Globals.isEnteredZone) return;
        var inside = Holds(ConstUtil.GetCurrentPlayerPos());
        if (inside == _inside) return;
        // Whoever arrives inside is reading the zone's own name.
        var name = inside && _inside != null ? _row.SafetyName : "";
        _inside = inside;
        // Areas without IsSafety leave the shared flag alone.
        if (_row.IsSafety) BattleInfoMgr.instance._isSafetyZone = inside;
        if (BattleUIWnd.instance.Is(out var pad)) if (inside) pad.OnEventEnterSafetyZone(name); else pad.OnEventExitSafetyZone();
        if (inside && _row.IsBgmReplaceable && GameUtilCore.IsExpiryDate(_row.BgmStart, _row.BgmEnd)) { SoundMgr.instance.PlayBGM(_row.BgmKey, 1); _plays = true; }
        else if (!inside && _plays)
        {
            _plays = false;
            if (ConstUtil.GetMyCharInfo().mZoneData is { Bgm.Length: > 0 } zone) SoundMgr.instance.PlayBGM(zone.BundleNameBgm, zone.Bgm, true, 1);
        }
    }

}
