/*
 * Shows one zone at a time through `ShowZone`, which fills both labels and hands the zone to the
 * map; a zone without a table row leaves the window as it was. Opening starts at the current zone,
 * and the button steps on from `map._zoneId`.
 */
namespace Vandor.Client;

/// <summary>The map: first of where I am, then of any zone that I can walk to.</summary>
public sealed class MinimapUIWnd : BaseUIWnd
{
    public ZoneMapController map;
    public Label txt_zone,
        txt_desc;

    public override void Create_UIObj() => map.CreateUI();

    protected override void OnEnabled() => ShowZone(ConstUtil.GetCurrentZoneID());

    protected override void OnDisabled() => map.Show(false, map._zoneId);

    void ShowZone(int zoneId)
    {
        if (GExcelTableMgr.ZoneTable.TryGetData(zoneId) is not { } zone)
            return;
        txt_zone.Text = ConstUtil.GetLanguageText(zone.Name);
        txt_desc.Text = ConstUtil.GetLanguageText(zone.Descriptions);
        map.Show(true, zoneId);
    }

    [Callable]
    public void OnClick_NextZone()
    {
        var zones = GExcelTableMgr.ZonePermanentTable.arrayData;
        // An unlisted zone gives index -1, so the step lands on row 0; the remainder wraps the
        // last row round to the first.
        ShowZone(zones[(Array.FindIndex(zones, row => row.ZoneID == map._zoneId) + 1) % zones.Length].ZoneID);
    }
}
