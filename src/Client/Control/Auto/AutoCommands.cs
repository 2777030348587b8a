/*
 * Holds the data of auto play: ReferenceCommand is the goal and AutoCommand the step being
 * performed towards it. Both are reused objects that Clear returns to an empty state with the type
 * None. A goal is set through SetRefrenceCommand, which stores the values, tests them with
 * AutoCommand.IsPlace and corrects the position with GetNavPos, while the fields of a step are
 * written directly by its users.
 */
namespace Vandor.Client;

/// <summary>Goal of an auto play mode, for example a position, an NPC or a hero.</summary>
public sealed class ReferenceCommand
{
    /// <summary>
    /// True once mTargetPos has been through GetNavPos. While it is false, reading targetPos can
    /// replace the stored position, so that getter isn't a plain read.
    /// </summary>
    bool mIsNavPos;
    Vector3 mTargetPos;

    public eAutoCommandType commandType { get; private set; }
    public int targetZoneId { get; private set; }
    public int targetEntityId { get; private set; }
    public long targetObjectId { get; private set; }
    public long targetCharId { get; private set; }

    /// <summary>Channel of the goal; -1 for any.</summary>
    public long targetChannelId { get; private set; } = -1;
    public eEntityType targetEntityType { get; private set; }
    public Vector3 realTargetPos { get; private set; }

    /// <summary>Position to walk to. It is corrected to the ground as soon as my hero is in its zone.</summary>
    public Vector3 targetPos
    {
        get
        {
            if (!mIsNavPos && commandType != eAutoCommandType.None && targetZoneId == GetCurrentZoneID())
                SetTargetPos(mTargetPos);
            return mTargetPos;
        }
    }

    public void SetTargetPos(Vector3 pos) => (mTargetPos, mIsNavPos) = (GetNavPos(pos), true);

    /// <summary>
    /// The channel returns to -1 and not 0, because -1 stands for any channel. The type None also
    /// keeps the targetPos getter from correcting the emptied position.
    /// </summary>
    public void Clear()
    {
        (commandType, targetZoneId, targetEntityId, targetObjectId, targetCharId, targetChannelId, targetEntityType) = (
            eAutoCommandType.None,
            0,
            0,
            0,
            0,
            -1,
            eEntityType.None
        );
        (mTargetPos, realTargetPos, mIsNavPos) = (default, default, false);
    }

    /// <summary>Returns false if the goal is invalid.</summary>
    public bool SetRefrenceCommand(
        eAutoCommandType type,
        int zoneId,
        int entityId,
        long objectId,
        long charId,
        long channelId,
        Vector3 pos,
        Vector3 realPos
    )
    {
        (commandType, targetZoneId, targetEntityId, targetObjectId, targetCharId, targetChannelId) = (
            type,
            zoneId,
            entityId,
            objectId,
            charId,
            channelId
        );
        (mTargetPos, realTargetPos, mIsNavPos) = (pos, realPos, false);
        if (GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row)
            targetEntityType = (eEntityType)row.EntityType;
        // On false the fields already hold the refused values, so the caller has to check the
        // result before using the goal.
        if (!AutoCommand.IsPlace(zoneId, entityId, targetEntityType, pos))
            return false;
        // In the current zone the hero is led to realPos, although IsPlace tested pos. For another
        // zone pos is used.
        SetTargetPos(zoneId == GetCurrentZoneID() ? realPos : pos);
        return true;
    }

    /// <summary>
    /// Copying runs the same test again, so copying a cleared goal returns false: its entity is 0
    /// and its position is the origin. Reading other.targetPos may also correct the position in the
    /// source.
    /// </summary>
    public bool SetRefrenceCommand(ReferenceCommand other) =>
        SetRefrenceCommand(
            other.commandType,
            other.targetZoneId,
            other.targetEntityId,
            other.targetObjectId,
            other.targetCharId,
            other.targetChannelId,
            other.targetPos,
            other.realTargetPos
        );
}

/// <summary>Action that auto play performs at the moment, as a step towards its goal.</summary>
public sealed class AutoCommand
{
    public eAutoCommandType commandType;
    public int targetZoneId,
        targetEntityId,
        skillId;
    public long targetObjectId;
    public eEntityType targetEntityType;
    public Vector3 targetPos;
    public BaseEntity targetEntity;
    public float fireDistance,
        mCurrentTime,
        mTryMountTime;

    /// <summary>
    /// Also drops the reference to the target entity, so that a finished step doesn't hold on to
    /// it.
    /// </summary>
    public void Clear()
    {
        (commandType, targetZoneId, targetEntityId, skillId, targetObjectId, targetEntityType) = (
            eAutoCommandType.None,
            0,
            0,
            0,
            0,
            eEntityType.None
        );
        (targetPos, targetEntity, fireDistance, mCurrentTime, mTryMountTime) = (default, null, 0, 0, 0);
    }

    /// <summary>
    /// Restarts only this time and leaves the rest of the step as it is, unlike Clear.
    /// </summary>
    public void ResetTryMountTime() => mTryMountTime = 0;

    /// <summary>
    /// Without an entity the position must lie more than 1 from the origin, so an unset one is
    /// refused: (1, 0, 0) has the squared length 1 and fails, (3, 0, 4) has 25 and passes. With an
    /// entity only its type counts, and the position may be empty.
    /// </summary>
    internal static bool IsPlace(int zoneId, int entityId, eEntityType type, Vector3 pos) =>
        (zoneId == GetCurrentZoneID() || GExcelTableMgr.ZoneTable.IsValidData(zoneId))
        && (entityId == 0 ? pos.LengthSquared() > 1 : type != eEntityType.None);
}
