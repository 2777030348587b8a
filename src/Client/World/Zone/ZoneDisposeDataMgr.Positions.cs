/*
 * Answers where a placed entity stands and which way it faces, by searching the rows of the loaded
 * placement file. The rows are read directly, so an entity needn't have been created yet. Without
 * a match, each method returns a fallback instead of failing.
 */
namespace Vandor.Client;

// Positions and rotations of placed entities.
public sealed partial class ZoneDisposeDataMgr
{
    /// <summary>
    /// A monster can have several rows: the first default one is preferred, otherwise the last one
    /// with the ID is taken.
    /// </summary>
    TData_DisposeBase Find(eEntityType entityType, int entityId) =>
        entityType switch
        {
            eEntityType.NPC => NPCs.Find(row => row.EntityID == entityId),
            eEntityType.Monster => MOBs.Find(row => row.EntityID == entityId && row.IsDefaultMonster)
                ?? MOBs.FindLast(row => row.EntityID == entityId),
            eEntityType.Gather => Gathers.Find(row => row.EntityID == entityId),
            eEntityType.QuestTrigger => QuestTriggers.Find(row => row.EntityID == entityId),
            eEntityType.Portal => Portals.Find(row => row.TargetZoneID == entityId),
            eEntityType.Trigger => Triggers.Find(row => row.EntityID == entityId),
            _ => null,
        };

    /// <summary>Position of a placed entity; the zero point if there is none. A gate is found by the ID of the zone behind it.</summary>
    public Vector3 GetZoneDisposePos(eEntityType entityType, int entityId) => Find(entityType, entityId)?.Position ?? default;

    /// <summary>
    /// The offset is turned by the row's rotation. With range 2, position (10, 0, 5) and no
    /// rotation, the result is (10, 0, 7).
    /// </summary>
    public Vector3 GetZoneDisposePosFront(eEntityType entityType, int entityId, float range)
    {
        // For a monster, this takes the first row with the ID, default or not, so the spot can
        // differ from that of GetZoneDisposePos.
        var row = entityType == eEntityType.Monster ? MOBs.Find(row => row.EntityID == entityId) : Find(entityType, entityId);
        return row == null ? new(0, 0, range) : row.Position + Vector3.Transform(new(0, 0, range), row.Rotation);
    }

    public Quaternion GetSpawnPointRotation(Vector3 pos)
    {
        // The search limit is the starting value of nearest. With points 12 and 8 away, the limit
        // of 10 rejects the first and takes the second. A point exactly at the limit doesn't
        // count.
        var (nearest, way) = (ConstUtil.IsGuildWarZone() ? 15f : 10f, Quaternion.Identity);
        foreach (var row in SpawnPoints)
            if (Vector3.Distance(row.Position, pos) is var away && away < nearest)
                (nearest, way) = (away, row.Rotation);
        return way;
    }

    public Quaternion GetMonsterRotation(int entityId) => MOBs.Find(row => row.EntityID == entityId)?.Rotation ?? Quaternion.Identity;
}
