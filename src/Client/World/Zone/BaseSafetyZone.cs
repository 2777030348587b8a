namespace Vandor.Client;

/// <summary>Named area of the zone that has music of its own, or in which nobody can fight.</summary>
public sealed class BaseSafetyZone : ZoneArea
{
    // Areas can overlap: my hero is safe until he has left all safe ones.
    static readonly HashSet<BaseSafetyZone> Safe = new(ReferenceEqualityComparer.Instance);

    // If areas with music overlap, the music of the one entered last plays.
    static readonly List<BaseSafetyZone> Sounding = [];

    static void ResetStatics()
    {
        Safe.Clear();
        Sounding.Clear();
    }

    /// <summary>Music of the area in which my hero is; null if the zone's own music plays.</summary>
    public static string MusicHere => Sounding.FindLast(static area => area.IsExpiryDate()).Is(out var area) ? area._row.BgmKey : null;

    TData_DisposeSafetyVolume _row;
    bool _heard;

    public int _disposeID => _row.DisposeID;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.SafetyVolume);
    }

    public void SetArea(TData_DisposeSafetyVolume row) => _row = row;

    /// <summary>Whether the area's music plays at the present date.</summary>
    public bool IsExpiryDate() => GameUtilCore.IsExpiryDate(_row.BgmStart, _row.BgmEnd);

    protected override void OnMyEnter()
    {
        if (_row.IsSafety)
        {
            Safe.Add(this);
            AutoPlayUtil.instance.ClearPreemitiveAttacker();
        }
        TellSafety();
        Screen.ShowSafety(_row.SafetyName);
    }

    // Not in OnMyEnter: the zone's own music starts when my hero has arrived in the zone, and would replace this one.
    protected override void OnMyStay()
    {
        if (_heard || !Globals.isEnteredZone)
            return;
        _heard = true;
        if (!_row.IsBgmReplaceable || !IsExpiryDate())
            return;
        Sounding.Add(this);
        SoundMgr.instance.StopBGM(0);
        SoundMgr.instance.PlayBGMOfZone();
    }

    protected override void OnMyExit()
    {
        Safe.Remove(this);
        Sounding.Remove(this);
        _heard = false;
        if (!BattleInfoMgr.IsCreated())
            return;
        TellSafety();
        Screen.EndSafety();
        if (!_row.IsBgmReplaceable || !Globals.isEnteredZone)
            return;
        SoundMgr.instance.StopBGM(0);
        SoundMgr.instance.PlayBGMOfZone();
    }

    static void TellSafety() => BattleInfoMgr.instance.SetSafetyZone(Safe.Count > 0);
}

public partial interface IScreen
{
    /// <summary>Shows that my hero has entered a safe area. The name may be empty.</summary>
    void ShowSafety(string name);
    void EndSafety();
}
