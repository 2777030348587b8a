/*
 * Shows the buildings of the guild's fort and answers lookups for buildings in a guild war.
 * SetGuildBuilding checks its input and passes on to CreateGuildBuilding or DespawnGuildBuilding.
 * The standing buildings are kept in LocalObjectMgr's entity list, which is searched by building
 * type, so there is no second record to keep in step. A change of level replaces the whole object.
 */
namespace Vandor.Client;

/// <summary>Building in the guild's fort.</summary>
public class BaseGuildBuilding : BaseEntity
{
    public eBuildingType _buildingType { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.GuildBulding);
    }

    public void SetBuildingType(eBuildingType buildingType) => _buildingType = buildingType;
}

// Creates and removes the buildings of the guild's fort, by their levels.
public partial class GameUtilCore
{
    /// <summary>
    /// Read anew at each call, so a request that arrives after my hero has left the fort has no
    /// effect.
    /// </summary>
    static bool InFort => IsZone_GuildFort(GetCurrentZoneID());

    /// <summary>Shows a building at the given level. A level below 0 removes it.</summary>
    public static BaseEntity SetGuildBuilding(int buildingType, int level)
    {
        if (!InFort)
            return null;
        // None and Max are bounds and no buildings, so 1 to 8 pass. The check comes before the
        // casts below.
        if (buildingType is <= (int)eBuildingType.None or >= (int)eBuildingType.Max)
        {
            GLog.TestLog($"InvalidBuilding: BuildingType({buildingType}) BuildingLevel({level})");
            return null;
        }
        if (level >= 0)
            return CreateGuildBuilding((eBuildingType)buildingType, level);
        DespawnGuildBuilding((eBuildingType)buildingType);
        return null;
    }

    public static BaseEntity CreateGuildBuilding(eBuildingType type, int level)
    {
        if (!InFort)
            return null;
        // Both rows are checked before the old building is touched, so a level without data leaves
        // it standing.
        if (
            GExcelTableMgr.GuildBuildingTable.TryGetData((int)type, level) is not { EntityID: > 0 } row
            || GExcelTableMgr.EntityTable.TryGetData(row.EntityID) is not { } entity
        )
        {
            GLog.TestLog($"길드빌딩없슴: {type}, {level}");
            return null;
        }
        // The same level again returns the standing building, which makes repeated notices cheap
        // and keeps the object.
        var standing = TryFindGuildBuilding(type);
        if (standing != null && standing._netObjectInfo._level == level)
            return standing;
        DespawnGuildBuilding(type);
        var body = SpawnInstantEntity(entity, eEntityObjectRoot.NPCs);
        if (body == null)
            return null;
        var building = body.GetOrAdd<BaseGuildBuilding>();
        // The entity ID also serves as the object ID here.
        building._netObjectInfo.SetEntityInfo(row.EntityID, eNetObjectType.GuildBulding, row.EntityID);
        building._netObjectInfo.SetLevel(level);
        building.SetBuildingType(type);
        building.SetEntityPos(OnGround(new(row.PosX, row.PosY, row.PosZ)));
        building.EulerAngles = new(row.RotX, row.RotY, row.RotZ);
        // Without this entry, TryFindGuildBuilding and Despawn couldn't find the building, and the
        // next call would put a second one in its place.
        LocalObjectMgr.instance.AddEntity(building);
        return building;
    }

    /// <summary>Puts a position on the ground: the tables don't hold heights.</summary>
    public static Vector3 OnGround(Vector3 place) =>
        Physics.Raycast(new Ray(place + new Vector3(0, 100, 0), -Vector3.UnitY), out var ground, 200, GLayers.Mask_Terrain)
            ? ground.Point
            : place;

    public static BaseEntity TryFindGuildBuilding(eBuildingType type) =>
        InFort
            ? LocalObjectMgr.instance._allEntityGroup.FindLast(entity =>
                entity.Is(out BaseGuildBuilding building) && building._buildingType == type
            )
            : null;

    public static void DespawnGuildBuilding(eBuildingType type) => Despawn(building => building._buildingType == type);

    public static void DespawnAllGuildBuilding() => Despawn(static _ => true);

    static void Despawn(Predicate<BaseGuildBuilding> which)
    {
        if (!InFort)
            return;
        // The predicate also destroys what it matches, so the object and its list entry go in one
        // pass.
        LocalObjectMgr.instance._allEntityGroup.RemoveAll(entity =>
        {
            if (!entity.Is(out BaseGuildBuilding building) || !which(building))
                return false;
            GUtilCore.SafeDestroy(building.Owner);
            return true;
        });
    }

    // ---- Buildings in a guild war

    public static Vector3 GetGuildBuildingRotation(int entityId, int teamId)
    {
        // The level row leads from the entity to its building ID, with which the placement for
        // this zone and team is found. If either is missing, the rotation is zero.
        var level = Array.FindLast(GExcelTableMgr.GuildBuildingLevelTable.arrayData, row => row.EntityID == entityId);
        var place =
            level == null
                ? null
                : Array.Find(
                    GExcelTableMgr.GuildBuildingDispose.arrayData,
                    row => row.ZoneID == GetCurrentZoneID() && row.TeamIndex == teamId && row.GuildBuildingID == level.GuildBuildingID
                );
        return place == null ? default : new(place.RotX, place.RotY, place.RotZ);
    }

    /// <summary>ID of the resources for a building's states of damage; 0 if its look never changes.</summary>
    public static int GetGuildBuildingResourceId(int entityId) =>
        Array
            .Find(GExcelTableMgr.GuildBuildingLevelTable.arrayData, row => row.EntityID == entityId && row.GuildBuildingResourceID > 0)
            ?.GuildBuildingResourceID
        ?? 0;
}

/// <summary>
/// The numbers are keys in GuildBuildingTable, so the order must match the table. New buildings go
/// before Max, which SetGuildBuilding uses as its upper bound.
/// </summary>
public enum eBuildingType
{
    None,
    GuildHall,
    GuardianTower,
    Barrack,
    Bank,
    AlchemyLaboratory,
    ChaosStoneRefinery,
    Workshop,
    TradingPost,
    Max,
}
