/*
 * On start, fills the flight list for one zone and hands a single popup one notice per row of the
 * world message table. After that it acts only when SelectScrollItem is called with a row.
 */
namespace Vandor.Client;

/// <summary>Shows lists in the test scene: the flight destinations of a zone, and one world notice after the other.</summary>
public sealed class LocalWindows : Component
{
    const int Boss = 1005;

    public int Zone = 10;
    public UIScrollViewRecycle flights;

    protected override void OnStarted()
    {
        WyvernZoneScrollItem.ShowFlights(flights, Owner, Zone);
        var news = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("ingame_popupui", nameof(PopupWorldNotice)), Owner, "news");
        foreach (var row in GExcelTableMgr.WorldMsgTable.arrayData)
            news.Get<PopupWorldNotice>()
                .SetWorldNotice(
                    new()
                    {
                        msg_type = (WORLD_NOTIFY_TYPE)row.Index,
                        char_name_1 = "Ash",
                        entity_id = Boss,
                    }
                );
    }

    [Callable]
    public void SelectScrollItem(WyvernZoneScrollItem chosen)
    {
        // Visits all rows, not just the chosen one, so that the earlier selection is cleared in
        // the same pass.
        foreach (var row in flights.GetAllInChildren<WyvernZoneScrollItem>())
            row.ShowSelect(row == chosen);
    }
}
