/*
 * Offers wyvern flights from my hero's current zone and requests the one he chooses. The region
 * page shows the flights to one region, the continent page lets him choose another region, and
 * ShowPage switches between them. A click on a zone runs through SelectMark to CostCheck, which
 * checks flight and gold before it sends the request. mRegionId keeps the last region shown, for
 * refreshing and for finding its continent.
 */
namespace Vandor.Client;

/// <summary>Window with the wyvern flights from the current zone and their prices. It opens with the current region; the continent leads to
/// the others.</summary>
public sealed class WyvernMapWnd : BaseUIWndSingletonDestroyOnLoad<WyvernMapWnd>
{
    /// <summary>
    /// Target id of a newly made flight row. In the list of rows it stands for the current zone,
    /// which has no flight to itself.
    /// </summary>
    const int MyZone = 0;

    public Button tab_continent,
        tab_region;
    public SceneObject continent_page,
        region_page,
        zones,
        regions,
        me;
    public UIGoods gold;
    public Picture picture_region,
        picture_continent;

    int mRegionId;

    static int Here => GetCurrentZoneID();

    protected override void OnEnabled()
    {
        gold.Owner.SetActive(true);
        gold.SetGoodsType((int)eGoodsType.Gold, true);
        ShowZoneMark(ConstMinimap.GetRegionIdByZoneId(Here));
    }

    /// <summary>
    /// Filling the page again updates the price colours after gold has changed. The continent page
    /// shows no prices and is left alone.
    /// </summary>
    public override void WndRefresh()
    {
        if (region_page.Active)
            ShowZoneMark(mRegionId);
    }

    /// <summary>
    /// The table is read by the zone of departure, and the targets are then narrowed down to one
    /// region. No flights at all gives an empty list.
    /// </summary>
    static List<TData_ZoneFlightPath> FlightsTo(int regionId) =>
        [
            .. (GExcelTableMgr.ZoneFlightPathTable.TryGetDataListById(Here) ?? []).Where(flight =>
                GExcelTableMgr.ZoneTable.IsValidData(flight.TargetZoneID)
                && ConstMinimap.GetRegionIdByZoneId(flight.TargetZoneID) == regionId
            ),
        ];

    void ShowZoneMark(int regionId)
    {
        // An unknown region leaves the page and mRegionId as they were.
        if (GExcelTableMgr.RegionTable.TryGetData(regionId) is not { } region)
            return;
        mRegionId = regionId;
        ShowPage(region_page);
        GUtil.SetUIButtonLabel(tab_region, GetLanguageText(region.Name));
        GUtil.SetUITexture(picture_region, region.MiniMapSprite);
        var flights = FlightsTo(regionId);
        var home = ConstMinimap.GetRegionIdByZoneId(Here) == regionId;
        // The current zone comes last and has no price.
        GUtil.FillRows(
            zones,
            home ? [.. flights, new TData_ZoneFlightPath()] : flights,
            (row, flight) =>
                row.Get<MinimapZoneMark>()
                    .SetZoneMarkInfo(
                        GExcelTableMgr.ZoneTable.GetData(flight.TargetZoneID == MyZone ? Here : flight.TargetZoneID),
                        isWyvernNode: true,
                        flight.TargetZoneID == MyZone ? null : flight,
                        SelectMark
                    )
        );
        me.SetActive(home);
        // The current zone's row follows all flights, so its index equals their number: after 3
        // flights it is child 3.
        if (home)
            me.Transform.LocalPosition = zones.Transform.GetChild(flights.Count).LocalPosition;
    }

    void ShowRegionMark(int continentId)
    {
        ShowPage(continent_page);
        GUtil.SetUITexture(picture_continent, ContinentMapController.Picture);
        var list = ContinentMapController.RegionsOf(continentId);
        GUtil.FillRows(
            regions,
            list,
            (row, region) =>
                row.Get<MinimapRegionMark>()
                    .SetRegionMarkInfo(GExcelTableMgr.RegionTable.GetData(region), chosen => ShowZoneMark(chosen._regionId))
        );
        // The index in the list is also that of the row. If my hero's region is not on this
        // continent it is -1, and his marker is hidden.
        var mine = list.IndexOf(ConstMinimap.GetRegionIdByZoneId(Here));
        me.SetActive(mine >= 0);
        if (mine >= 0)
            me.Transform.LocalPosition = regions.Transform.GetChild(mine).LocalPosition;
    }

    void ShowPage(SceneObject page)
    {
        region_page.SetActive(page == region_page);
        continent_page.SetActive(page == continent_page);
        // The region tab is visible only while its page is open, which is why its sprite below is
        // the selected one in both cases.
        tab_region.Owner.SetActive(page == region_page);
        tab_continent.NormalSprite = page == continent_page ? "tab_on" : "tab";
        tab_region.NormalSprite = "tab_on";
    }

    [Callable]
    public void OnClick_TabContinentMap() => ShowRegionMark(ConstMinimap.GetContinentIdByRegionId(mRegionId));

    void SelectMark(MinimapZoneMark zoneMark)
    {
        // My hero's own zone has a mark too, but a click on it does nothing.
        if (zoneMark._zoneId != Here)
            CostCheck(zoneMark._zoneId);
    }

    public void CostCheck(int targetZoneId)
    {
        // The flight is looked up again from the present zone, so a target without a flight from
        // here ends the attempt, as does too little gold. The window closes only after a request
        // was sent.
        if (
            GExcelTableMgr.ZoneFlightPathTable.GetData(Here, targetZoneId) is not { } flight
            || !ConstUtil.CanPay(eCurrencyType.Currency_Gold, flight.GoldCost)
        )
            return;
        GamePacket.instance.SendReq_RideWyvern(targetZoneId, true);
        GameUIWndMgr.instance.CloseWindow();
    }
}
