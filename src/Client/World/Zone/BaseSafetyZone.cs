namespace Vandor.Client;

/// <summary>A named part of the zone, with music of its own or a peace that nobody may break.</summary>
public sealed class BaseSafetyZone : ZoneArea
{
    // Areas overlap: I am safe until I left the last one that says so.
    static readonly HashSet<BaseSafetyZone> Safe = new(ReferenceEqualityComparer.Instance);

    // And of several with music, the last that I came into is heard.
    static readonly List<BaseSafetyZone> Sounding = [];

    static void ResetStatics()
    {
        Safe.Clear();
        Sounding.Clear();
    }

    /// <summary>The music of the area in which I am; null where there is only the zone's own.</summary>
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

    /// <summary>The time of its music, where it has any.</summary>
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

    // The zone's own music begins with the arrival, and this one after it.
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
    /// <summary>Nobody attacks me here. The place may have no name.</summary>
    void ShowSafety(string name);
    void EndSafety();
}
