/*
 * Builds the object lists behind the maps and answers questions about icons, positions and zones.
 * GetZoneInfo looks in the cache first, and on a miss LoadZoneDisposeData reads the zone's
 * placement file and sorts its objects into a visible and a hidden list. Each object gets an icon
 * type and a subtype there, which GetMinimapIconName later turns into the name of a picture.
 * Cached zones stay until DicFieldObjDataClear or ResetStatics empties the cache. The remaining
 * methods keep no state: they convert positions, search tables or classify objects.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Data for the maps: objects in a zone, their icons, and the conversion between world and map positions.</summary>
public static partial class ConstMinimap
{
    const string PLACEMENT_BUNDLE = "disposedata";
    /// <summary>
    /// Distance in world units below which two placements of the same entity count as one; exactly
    /// 3 apart still makes two.
    /// </summary>
    const float SamePlace = 3;
    /// <summary>
    /// The key is the name of the placement file, not the zone id.
    /// </summary>
    static readonly Dictionary<string, ZoneInfoCached> mDicFieldObjData = [];

    static void ResetStatics() => mDicFieldObjData.Clear();

    /// <summary>Entries of the map's legend.</summary>
    public static readonly FieldObjData[] _ZoneHelpObjDataList =
    [
        new(eMinimapIconType.Me, 0, "UI_Map_Remarks_MyPlace"),
        new(eMinimapIconType.Party, 0, "UI_Party_PartyMember"),
        new(eMinimapIconType.PK, 0, "UI_Map_Remarks_Bounties"),
        new(eMinimapIconType.NPC, 0, "EntityType_NPC"),
        new(eMinimapIconType.NPC, 2, "UI_Map_Remarks_Shop"),
        new(eMinimapIconType.NPC, 3, "UI_Map_Remarks_Wyvern"),
        new(eMinimapIconType.Monster, 1, "EntityType_Monster"),
        new(eMinimapIconType.Monster, 2, "UI_Map_Remarks_EliteMonster"),
        new(eMinimapIconType.Monster, 3, "UI_Map_Remarks_Boss"),
        new(eMinimapIconType.Gather, 0, "EntityType_Gather"),
        new(eMinimapIconType.Portal, 0, "EntityType_Portal"),
    ];

    /// <summary>Map data of a zone, cached until the main screen closes. Null if the zone has no map.</summary>
    public static ZoneInfoCached? GetZoneInfo(int zoneId)
    {
        var name = ConstDungeon.GetZoneDisposeFileName(zoneId);
        if (mDicFieldObjData.TryGetValue(name, out var known))
            return known;
        var made = GetFieldObjDataList(zoneId, name);
        // Failed loads aren't stored, so the next call tries again. Add would throw on a name that
        // is already there, but the lookup above has ruled that out.
        if (made != null)
            mDicFieldObjData.Add(name, made);
        return made;
    }

    /// <summary>
    /// This goes past the cache: each successful call reads the file again and returns a new
    /// object.
    /// </summary>
    public static ZoneInfoCached? GetFieldObjDataList(int zoneId, string zoneFileName) =>
        GExcelTableMgr.ZoneTable.GetData(zoneId) is { } row ? LoadZoneDisposeData("DisposeData/" + zoneFileName, row) : null;

    public static ZoneInfoCached? LoadZoneDisposeData(string path, TData_Zone zoneData)
    {
        if (zoneData == null || Resources.Load<byte[]>(PLACEMENT_BUNDLE, GUtilCore.AssetPathNameOnly(path)) is not { } file)
            return null;
        Placement? placement;
        // A damaged file is logged and then treated like a zone without a map, so it doesn't stop
        // the caller. Exceptions of other types still pass through.
        try
        {
            placement = Placement.Read(file, path);
        }
        catch (InvalidDataException error)
        {
            GLog.LogError($"{path}: {error.Message}");
            return null;
        }
        // The centre's height is 0, and Convert_MapPosToWorldPos returns that height, so positions
        // converted back with this centre lie at height 0.
        var info = new ZoneInfoCached
        {
            mZoneId = zoneData.ZoneID,
            mPath = path,
            mZoneData = zoneData,
            mMapCenterPos = new(zoneData.MiniMapCenterX, 0, zoneData.MiniMapCenterZ),
            mMapSizeRate = zoneData.MiniMapSizeRate,
        };
        foreach (var npc in placement.NPCs)
            Show(npc);
        // Monsters that appear only for a quest are hidden on the map until then.
        var called = placement.Ambushes();
        // Monsters that aren't marked as default get no entry at all, not even a hidden one.
        foreach (var monster in placement.MOBs)
            if (monster.IsDefaultMonster)
                Show(monster, called.Contains(monster.DisposeID));
        // A gather object also needs a row in its own table, which tells whether it stays hidden
        // until a quest activates it.
        foreach (var gather in placement.Gathers)
            if (gather.IsDefaultGather && GExcelTableMgr.EntityGatherTable.TryGetData(gather.EntityID) is { } row)
                Show(gather, row.IsActivateOnQuest > 0);
        foreach (var portal in placement.Portals)
            Show(portal);
        // Quest places come last because Show compares with the visible objects added so far. Run
        // earlier, they would be added as hidden although the same object becomes visible
        // afterwards.
        foreach (var place in placement.QuestTriggers)
            Show(place, true);
        return info;

        void Show(TData_DisposeBase row, bool hidden = false)
        {
            // Without an entity row there is no name or title to show, so the placement is left
            // out.
            if (GExcelTableMgr.EntityTable.TryGetData(row.EntityID) is not { } entity)
                return;
            // Show an object only once if its quest position is also its normal one.
            if (
                info.mFieldObjDataActcive.Exists(other =>
                    other.entityId == row.EntityID && Vector3.Distance(other.posWorld, row.Position) < SamePlace
                )
            )
                return;
            // The subtype is settled here once and stored with the object. In the entry below,
            // data0 is the target zone of a portal and 0 for everything else.
            GetMinimapIconType(row.EntityType, row.EntityID, out var icon, out var subType);
            (hidden ? info.mFieldObjDataHidden : info.mFieldObjDataActcive).Add(
                new(icon, subType, entity.Name)
                {
                    posWorld = row.Position,
                    rotation = row.Rotation,
                    entityId = row.EntityID,
                    entityType = row.EntityType,
                    keyTitle = entity.Title,
                    data0 = row is TData_DisposePortal portal ? portal.TargetZoneID : 0,
                }
            );
        }
    }

    public static void DicFieldObjDataClear()
    {
        // The zones are cleared while the dictionary still leads to them. Code that kept a
        // ZoneInfoCached from before must fetch it again through GetZoneInfo.
        foreach (var info in mDicFieldObjData.Values)
            info.Clear();
        mDicFieldObjData.Clear();
    }

    /// <summary>Converts a world position to the map, seen from above: x and z become x and y.</summary>
    public static Vector3 Convert_WorldPosToMapPos(Vector3 posWorld, Vector3 mapCenterPos, float mapSizeRate) =>
        new((posWorld.X - mapCenterPos.X) * mapSizeRate, (posWorld.Z - mapCenterPos.Z) * mapSizeRate, 0);

    public static Vector3 Convert_MapPosToWorldPos(Vector3 ptMap, Vector3 mapCenterPos, float mapSizeRate)
    {
        // A rate of 0 or less counts as 1, which avoids a division by zero. With centre (100, 0,
        // 200) and rate 2, the world position x 110, z 195 is (20, -10) on the map, and this
        // method leads back to 110 and 195. The map has no height, so the centre's is used.
        var rate = mapSizeRate > 0 ? mapSizeRate : 1;
        return new(ptMap.X / rate + mapCenterPos.X, mapCenterPos.Y, ptMap.Y / rate + mapCenterPos.Z);
    }

    /// <summary>Position of the last click or touch, in the local space of the widget that it hit.</summary>
    public static bool GetUIHitLocalPos(out Transform trHit, out Vector3 posLocal)
    {
        // Without a hit, the transform is null and the position zero, so callers must check the
        // result before they use either.
        trHit = Events.LastHit == null ? null! : Events.LastHit.Transform;
        posLocal = trHit == null ? Vector3.Zero : Events.LastHitPoint;
        return trHit != null;
    }

    public static void GetMinimapIconType(eEntityType entityType, int entityId, out eMinimapIconType iconType, out int subType)
    {
        // Other entity types get None, which DrawnType can still replace with the party's icon.
        iconType = entityType switch
        {
            eEntityType.NPC => eMinimapIconType.NPC,
            eEntityType.Monster => eMinimapIconType.Monster,
            eEntityType.Gather => eMinimapIconType.Gather,
            eEntityType.Portal => eMinimapIconType.Portal,
            _ => eMinimapIconType.None,
        };
        // Just monsters get a subtype from here, and 0 if their row is missing. Normal must be
        // tested first, since the next arm takes every other grade below Boss; Boss and all grades
        // above it give 3. The numbers match the monster entries of the legend.
        subType =
            iconType != eMinimapIconType.Monster || GExcelTableMgr.EntityMonsterTable.GetData(entityId) is not { } row
                ? 0
                : (eMonsterGradeType)row.MonsterGradeType switch
                {
                    eMonsterGradeType.Normal => 1,
                    < eMonsterGradeType.Boss => 2,
                    _ => 3,
                };
    }

    /// <summary>
    /// Arms with a fixed subtype must stand before the wildcard of the same type, or they would
    /// never be reached. Monsters with subtype 0 or 1 share the plain icon. Combinations that
    /// aren't listed, such as None, give an empty name.
    /// </summary>
    public static string GetMinimapIconName(eMinimapIconType iconType, int subType) =>
        (iconType, subType) switch
        {
            (eMinimapIconType.Me, _) => "12_icon_me",
            (eMinimapIconType.Party, _) => "12_icon_party",
            (eMinimapIconType.PK, _) => "12_icon_pk",
            (eMinimapIconType.NPC, 1) => "06_icon_dailog",
            (eMinimapIconType.NPC, 2) => "06_icon_shop",
            (eMinimapIconType.NPC, 3) => "06_icon_wyvern",
            (eMinimapIconType.NPC, _) => "12_icon_npc",
            (eMinimapIconType.Monster, 2) => "12_icon_elite",
            (eMinimapIconType.Monster, 3) => "12_icon_boss",
            (eMinimapIconType.Monster, _) => "12_icon_monster",
            (eMinimapIconType.Gather, _) => "12_icon_item",
            (eMinimapIconType.Portal, _) => "12_icon_portal",
            (eMinimapIconType.Quest, _) => "12_icon_quest",
            (eMinimapIconType.GuildWar_User or eMinimapIconType.GuildWar_Building, 1) => "12_icon_party",
            (eMinimapIconType.GuildWar_User or eMinimapIconType.GuildWar_Building, 2) => "12_icon_monster",
            _ => "",
        };

    /// <summary>
    /// A zone without a row in the permanent table has 0 channels.
    /// </summary>
    public static int GetChannelMax(int zoneId) => GExcelTableMgr.ZonePermanentTable.TryGetData(zoneId)?.MaxChannelAmount ?? 0;

    /// <summary>
    /// The first matching row decides, and 0 means that the zone belongs to no region.
    /// </summary>
    public static int GetRegionIdByZoneId(int zoneId) =>
        Array.Find(GExcelTableMgr.RegionZoneTable.arrayData, row => row.ZoneID == zoneId)?.RegionID ?? 0;

    public static int GetContinentIdByRegionId(int regionId) =>
        Array.Find(GExcelTableMgr.ContinentRegionTable.arrayData, row => row.RegionID == regionId)?.ContinentID ?? 0;

    /// <summary>
    /// A zone without a region passes 0 on to the second search, which also gives 0 unless a row
    /// has region 0.
    /// </summary>
    public static int GetContinentIdByZoneId(int zoneId) => GetContinentIdByRegionId(GetRegionIdByZoneId(zoneId));

    public static int GetFieldBossZoneId(int entityId) =>
        Array.Find(GExcelTableMgr.ZonePermanentFieldBossTable.arrayData, row => row.FieldBossID == entityId)?.ZoneID ?? 0;

    public static bool IsAttackableObjectType(eMinimapIconType iconType) =>
        iconType is eMinimapIconType.Monster or eMinimapIconType.GuildWar_User or eMinimapIconType.GuildWar_Building;

    public static bool IsMonsterTabObj(eMinimapIconType iconType) => iconType == eMinimapIconType.Monster;

    /// <summary>
    /// Gather objects share the tab with the NPCs.
    /// </summary>
    public static bool IsNPCTabObj(eMinimapIconType iconType) => iconType is eMinimapIconType.NPC or eMinimapIconType.Gather;

    /// <summary>
    /// A null object gives false here, since null equals no icon type.
    /// </summary>
    public static bool IsGuildWarUserObj(FieldObjData fObjData) => fObjData?.iconType == eMinimapIconType.GuildWar_User;

    public static bool IsGuildWarBuildingObj(FieldObjData fObjData) => fObjData?.iconType == eMinimapIconType.GuildWar_Building;

    /// <summary>
    /// The player's own entity counts as a team member too, as its team id equals itself.
    /// </summary>
    public static bool IsMyTeamObj(BaseEntity entity) =>
        entity != null && GetCurrentPlayer().Is(out var me) && entity._teamId == me._teamId;

    // ---- Icons and names

    /// <summary>Icon type to draw: party members who would have no icon get the party's.</summary>
    public static eMinimapIconType DrawnType(FieldObjData thing) =>
        thing.iconType == eMinimapIconType.None
        && thing.objectId != 0
        && ConstParty.GetPartyInfo().member_list.Exists(member => member.object_id == thing.objectId)
            ? eMinimapIconType.Party
            : thing.iconType;

    /// <summary>
    /// A text key takes precedence and is translated; realName is shown as it stands when there is
    /// no key.
    /// </summary>
    public static string NameOf(FieldObjData thing) =>
        string.IsNullOrEmpty(thing.keyName) ? thing.realName : GetLanguageText(thing.keyName);
}
