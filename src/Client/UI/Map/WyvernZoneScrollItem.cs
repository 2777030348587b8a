/*
 * Shows one wyvern flight as a row with target zone and price, and reports clicks to a controller
 * object. ShowFlights fills the list, SetZoneInfo binds a row to its flight, and ShowBG changes
 * the background for the selection.
 */
namespace Vandor.Client;

/// <summary>List row for a wyvern flight: target zone and price.</summary>
public sealed class WyvernZoneScrollItem : Component
{
    public Button spr_back;
    public Label txt_money,
        txt_zone;

    SceneObject mController;
    TData_ZoneFlightPath mZoneFlightPathData;

    /// <summary>
    /// Needs a flight, so SetZoneInfo must have run first.
    /// </summary>
    public int _zoneId => mZoneFlightPathData.TargetZoneID;

    /// <summary>Lists all flights from a zone. A click on a row calls the controller's "SelectScrollItem" method with it.</summary>
    public static void ShowFlights(UIScrollViewRecycle list, SceneObject controller, int fromZone) =>
        list.Show(
            GExcelTableMgr.ZoneFlightPathTable.TryGetDataListById(fromZone) ?? [],
            (row, flight) => row.Get<WyvernZoneScrollItem>().SetZoneInfo(controller, flight)
        );

    public void SetZoneInfo(SceneObject go, TData_ZoneFlightPath zoneFlightPathData)
    {
        (mController, mZoneFlightPathData) = (go, zoneFlightPathData);
        // Comes after the assignment because the texts are read from the stored flight. The
        // background is then reset, as a reused row may still look selected.
        ShowText();
        ShowBG(false);
    }

    void ShowText()
    {
        if (GExcelTableMgr.ZoneTable.GetData(_zoneId) is not { } zone)
            return;
        var price = mZoneFlightPathData.GoldCost;
        txt_money.Text = GUtilCore.NumberToCommaText(price);
        // Red only if the gold is less than the price; an equal amount suffices.
        txt_money.Color = GetCurrency(eCurrencyType.Currency_Gold, false) < price ? COLOR_RED : COLOR_WHITE;
        txt_zone.Text = GetLanguageText(zone.Name);
    }

    public void ShowBG(bool bSelect) => spr_back.NormalSprite = bSelect ? "01_slot_01" : "01_slot_03";

    public void ShowSelect(bool bSelect) => ShowBG(bSelect);

    /// <summary>
    /// The target method is found by its name in a string, so renaming it there needs a change here
    /// as well.
    /// </summary>
    [Callable]
    public void OnClick() => Calling.Call(mController, "SelectScrollItem", this);
}
