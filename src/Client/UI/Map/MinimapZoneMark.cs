/*
 * Fills the clickable marks for zones and regions from table rows. Each Set method stores the id,
 * places and labels the mark, and gives its button a callback that receives the mark itself. The
 * caller's callback reads the id from it and decides what a click does.
 */
namespace Vandor.Client;

/// <summary>Mark of a zone on its region's map. On the wyvern map it also shows the price of the flight, and my hero's own zone is
/// grey.</summary>
public sealed class MinimapZoneMark : Component
{
    static readonly Color Here = new(0.5f, 0.5f, 0.5f);

    public Sprite spr_mark;
    public Label txt_name,
        txt_price;
    public SceneObject price;

    public int _zoneId { get; private set; }

    public void SetZoneMarkInfo(TData_Zone zoneData, bool isWyvernNode, TData_ZoneFlightPath flightPathData, Action<MinimapZoneMark> chosen)
    {
        _zoneId = zoneData.ZoneID;
        // Without a row in this table the mark keeps its present position and sprite; name, price
        // and click are still set.
        if (GExcelTableMgr.ZonePermanentTable.GetData(_zoneId) is { } place)
        {
            Transform.LocalPosition = new(place.WolrdMapIconPositionX, place.WolrdMapIconPositionY, 0);
            GUtil.SetUISpriteAtlasSpr(spr_mark, zoneData.WorldMapIconAtlas, zoneData.WorldMapIconSprite);
        }
        txt_name.Text = GetLanguageText(zoneData.Name);
        // A null flight means there is no price to show, as on the region map and for the current
        // zone on the wyvern map.
        price.SetActive(flightPathData != null);
        if (flightPathData != null)
        {
            txt_price.Text = GUtilCore.NumberToCommaText(flightPathData.GoldCost);
            // Gold equal to the cost is enough, so only a smaller amount turns the price red.
            txt_price.Color = ConstItem.GetGold() < flightPathData.GoldCost ? COLOR_LIGHTRED : COLOR_WHITE;
        }
        // White is set explicitly so that a mark that was grey does not stay so when it is filled
        // again.
        spr_mark.Color = isWyvernNode && _zoneId == GetCurrentZoneID() ? Here : Color.White;
        GUtil.SetUIButtonOnClickEvent(Get<Button>(), () => chosen(this));
    }
}

/// <summary>Mark of a region on the continent's map.</summary>
public sealed class MinimapRegionMark : Component
{
    public Sprite spr_mark;
    public Label txt_name;

    public int _regionId { get; private set; }

    public void SetRegionMarkInfo(TData_Region regionData, Action<MinimapRegionMark> chosen)
    {
        _regionId = regionData.RegionID;
        Transform.LocalPosition = new(regionData.WolrdMapIconPositionX, regionData.WolrdMapIconPositionY, 0);
        GUtil.SetUISpriteAtlasSpr(spr_mark, regionData.IconAtlas, regionData.IconSprite);
        txt_name.Text = GetLanguageText(regionData.Name);
        GUtil.SetUIButtonOnClickEvent(Get<Button>(), () => chosen(this));
    }
}
