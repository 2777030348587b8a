namespace Vandor.Client;

/// <summary>Map window with views of a zone, its region and the continent. Tabs lead back to the larger views; a dungeon has a single
/// tab.</summary>
public sealed class MinimapUIWnd2 : BaseUIWndSingletonDestroyOnLoad<MinimapUIWnd2>
{
    public const string AssetName = "MinimapUIWnd";
    const string On = "tab_on",
        Off = "tab";

    public Button tab_continent,
        tab_region,
        tab_zone,
        tab_dungeon;
    public ContinentMapController continent;
    public RegionMapController region;
    public ZoneMapController map;

    public ZoneMapController _zoneMapController => map;

    static int Here => GetCurrentZoneID();

    /// <summary>Whether my hero is in a quest's private phase of a zone or in a hunting ground, from where he can't walk to other
    /// zones.</summary>
    static bool IsApart => GUtilCore.IsPhaseChange() || ConstDungeon.IsEliteDungeon();

    protected override void AwakeSelf()
    {
        Create_UIObj();
        Redraw.With(this, eRecord.Zone, map.FollowPhase);
        Redraw.With(this, eRecord.Party, map.SetNeedUpdateIndunSync);
    }

    public override void Create_UIObj() => map.CreateUI();

    protected override void OnEnabled() => ShowZoneMap(Here);

    protected override void OnDisabled()
    {
        map.ClearWantedCharInfo();
        map.Show(false, map._zoneId);
    }

    // ---- Views of a zone, a region and the continent

    public void ShowZoneMap(int zoneId)
    {
        // Hunting and event grounds, too, belong to no region whose map the tabs could open.
        var alone = ConstDungeon.IsDungeon(zoneId) || ConstUtil.IsPetRaceZone() || ConstMinimap.GetRegionIdByZoneId(zoneId) == 0;
        Tabs(alone ? tab_dungeon : tab_zone);
        var name = GetZoneName(zoneId);
        GUtil.SetUIButtonLabel(alone ? tab_dungeon : tab_zone, name);
        if (!alone)
            NameAbove(ConstMinimap.GetRegionIdByZoneId(zoneId));
        continent.Show(false, 0);
        region.Show(false, 0);
        map.Show(true, zoneId);
    }

    public void ShowRegionMap(int regionId)
    {
        Tabs(tab_region);
        NameAbove(regionId);
        continent.Show(false, 0);
        map.Show(false, map._zoneId);
        region.Show(true, regionId);
    }

    public void ShowContinentMap(int continentId)
    {
        Tabs(tab_continent);
        GUtil.SetUIButtonLabel(tab_continent, NameOfContinent(continentId));
        region.Show(false, 0);
        map.Show(false, map._zoneId);
        continent.Show(true, continentId);
    }

    void NameAbove(int regionId)
    {
        GUtil.SetUIButtonLabel(tab_region, GetLanguageText(GExcelTableMgr.RegionTable.TryGetData(regionId)?.Name ?? ""));
        GUtil.SetUIButtonLabel(tab_continent, NameOfContinent(ConstMinimap.GetContinentIdByRegionId(regionId)));
    }

    static string NameOfContinent(int continentId) => GetLanguageText(GExcelTableMgr.ContinentTable.TryGetData(continentId)?.Name ?? "");

    /// <summary>Selects a tab. Tabs of larger views stay visible, those of smaller views are hidden.</summary>
    void Tabs(Button chosen)
    {
        tab_dungeon.Owner.SetActive(chosen == tab_dungeon);
        var shown = chosen != tab_dungeon;
        foreach (var tab in (ReadOnlySpan<Button>)[tab_continent, tab_region, tab_zone])
        {
            tab.Owner.SetActive(shown);
            tab.NormalSprite = tab == chosen ? On : Off;
            shown &= tab != chosen;
        }
    }

    [Callable]
    public void OnClick_TabContinentMap()
    {
        if (Stays())
            return;
        if (region.Owner.ActiveInHierarchy)
            ShowContinentMap(ConstMinimap.GetContinentIdByRegionId(region._regionId));
        else if (map.Owner.ActiveInHierarchy)
            ShowContinentMap(ConstMinimap.GetContinentIdByZoneId(map._zoneId));
    }

    [Callable]
    public void OnClick_TabRegionMap()
    {
        if (!Stays() && map.Owner.ActiveInHierarchy)
            ShowRegionMap(ConstMinimap.GetRegionIdByZoneId(map._zoneId));
    }

    [Callable]
    public void OnClick_TabZoneMap()
    {
        SoundMgr.instance.PlaySoundEffect("UI_MapOpen");
        ShowZoneMap(map._zoneId);
    }

    static bool Stays()
    {
        if (IsApart)
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "System_NotSupportFunction");
        return IsApart;
    }

    [Callable]
    public void OnClick_CloseBtn()
    {
        SoundMgr.instance.PlaySoundEffect("UI_MapClose");
        GameUIWndMgr.instance.CloseAllWindows();
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
    }

    // ---- Opening from other windows

    /// <summary>Opens the map with the position of a wanted player. Does nothing if he is in a dungeon.</summary>
    public void ShowZoneMapWithWantedChar(int zoneId, long zoneInstanceId, string charName, long charId, Vector3 posCur)
    {
        if (GExcelTableMgr.ZoneTable.GetData(zoneId) is not { IsInstanceZone: 0 })
            return;
        GameUIWndMgr.instance.CloseAllWindows();
        GameUIWndMgr.instance.OpenWindow(eMenuType.MiniMap, false);
        map.SetWantedCharInfo(zoneId, zoneInstanceId, "[ff0000]" + charName, charId, posCur);
        ShowZoneMap(zoneId);
    }
}
