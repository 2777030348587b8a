/*
 * Shows a region with its zones or the continent with its regions, using one base class for both.
 * Show fills picture and marks when the id changes, then Refresh places the markers for my hero
 * and the auto play target. The derived classes supply the picture, the list of places and the way
 * from a zone to its place. A click on a mark goes to MinimapUIWnd2, which opens the next smaller
 * map.
 */
namespace Vandor.Client;

/// <summary>Base class of the region and continent maps: an image with a mark for each place on it, for my hero and for the target of auto
/// play.</summary>
public abstract class PaintedMap<TMark> : Component
    where TMark : Component
{
    /// <summary>
    /// On the continent map the target can be another zone in my hero's own region. The shift keeps
    /// the two markers from covering each other.
    /// </summary>
    static readonly Vector3 Above = new(0, 10, 0);

    public Picture picture;
    public SceneObject marks,
        me,
        goal;

    protected int Shown { get; private set; }

    public void Show(bool bShow, int id)
    {
        Owner.SetActive(bShow);
        if (!bShow)
            return;
        // Marks are filled only for a new id, while the markers below are placed again each time,
        // as hero or target may have changed.
        if (id != Shown)
        {
            Shown = id;
            GUtil.SetUITexture(picture, PictureOf(id));
            GUtil.FillRows(marks, PlacesOf(id), (row, place) => Fill(row.Get<TMark>(), place));
        }
        Refresh();
    }

    /// <summary>
    /// The order must be the same on each call for one id, because Mark uses a place's index as the
    /// index of its child under marks.
    /// </summary>
    protected abstract string PictureOf(int id);

    /// <summary>Ids of the places on the map.</summary>
    protected abstract List<int> PlacesOf(int id);

    protected abstract void Fill(TMark mark, int place);

    /// <summary>Id of the place on this map that contains a zone; 0 for none.</summary>
    protected abstract int PlaceOf(int zoneId);

    public void Refresh()
    {
        Mark(me, GetCurrentZoneID(), default);
        var auto = AutoPlayMgr.instance;
        // Zone 0 stands for no target and hides the marker. A target in my hero's present zone is
        // treated likewise.
        var target = auto.IsAutoMode() ? auto.refrenceCommand.targetZoneId : 0;
        Mark(goal, target == GetCurrentZoneID() ? 0 : target, Above);
    }

    void Mark(SceneObject marker, int zoneId, Vector3 aside)
    {
        // With the places 11, 12 and 15, zone 12 on a region map has index 1 and takes the
        // position of child 1. A place not on this map gives -1, and the marker is hidden.
        var place = zoneId == 0 ? -1 : PlacesOf(Shown).IndexOf(PlaceOf(zoneId));
        marker.SetActive(place >= 0);
        if (place >= 0)
            marker.Transform.LocalPosition = marks.Transform.GetChild(place).LocalPosition + aside;
    }

    /// <summary>
    /// Only removes the marker when auto play ends; a new target appears with the next Refresh.
    /// </summary>
    protected override void OnUpdate()
    {
        if (goal.Active && !AutoPlayMgr.instance.IsAutoMode())
            goal.SetActive(false);
    }
}

/// <summary>Map of a region with its zones.</summary>
public sealed class RegionMapController : PaintedMap<MinimapZoneMark>
{
    public int _regionId => Shown;

    /// <summary>
    /// Leaves out zones without a valid row and those not meant for the world map. An unknown
    /// region gives an empty list.
    /// </summary>
    public static List<int> ZonesOf(int regionId) =>
        [
            .. (GExcelTableMgr.RegionZoneTable.TryGetDataListById(regionId) ?? [])
                .Select(row => row.ZoneID)
                .Where(zone =>
                    GExcelTableMgr.ZoneTable.IsValidData(zone)
                    && GExcelTableMgr.ZonePermanentTable.TryGetData(zone) is { IsWorldMap: not 0 }
                ),
        ];

    protected override string PictureOf(int id) => GExcelTableMgr.RegionTable.GetData(id)?.MiniMapSprite ?? "";

    protected override List<int> PlacesOf(int id) => ZonesOf(id);

    protected override int PlaceOf(int zoneId) => zoneId;

    protected override void Fill(MinimapZoneMark mark, int place) =>
        mark.SetZoneMarkInfo(
            GExcelTableMgr.ZoneTable.GetData(place),
            isWyvernNode: false,
            null,
            chosen => MinimapUIWnd2.instance.ShowZoneMap(chosen._zoneId)
        );
}

/// <summary>Map of the continent with its regions.</summary>
public sealed class ContinentMapController : PaintedMap<MinimapRegionMark>
{
    public const string Picture = "worldmap_arcross";

    public int _continentId => Shown;

    public static List<int> RegionsOf(int continentId) =>
        [
            .. (GExcelTableMgr.ContinentRegionTable.TryGetDataListById(continentId) ?? [])
                .Select(row => row.RegionID)
                .Where(region => GExcelTableMgr.RegionTable.IsValidData(region)),
        ];

    protected override string PictureOf(int id) => Picture;

    protected override List<int> PlacesOf(int id) => RegionsOf(id);

    /// <summary>
    /// The places here are regions, so a zone is found through the region it belongs to.
    /// </summary>
    protected override int PlaceOf(int zoneId) => ConstMinimap.GetRegionIdByZoneId(zoneId);

    protected override void Fill(MinimapRegionMark mark, int place) =>
        mark.SetRegionMarkInfo(GExcelTableMgr.RegionTable.GetData(place), chosen => MinimapUIWnd2.instance.ShowRegionMap(chosen._regionId));
}
