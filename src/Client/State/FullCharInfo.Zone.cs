/*
 * Tracks the hero's zone and its table rows, the detection range of auto play, player combat
 * settings, wanted players and reputation. SetEnterZoneInfo moves the hero through SetZoneData,
 * which sets id and rows together, while SetZoneAndChannelId changes only the channel. The range
 * has two fields: the player's own setting and the one in force, which a dungeon can override.
 * IsOtherPlayerFriendly counts party members, friends and guild members as allies, and rules out
 * first attackers only when its flag asks for that.
 */
#nullable enable
namespace Vandor.Client;

// The hero's zone, and which players are friends or enemies there.
public sealed partial class FullCharInfo
{
    public int _zoneId { get; private set; }
    public int _zoneParameter { get; private set; }
    public long _channelId { get; private set; }
    public ENTER_REASON _enterReason { get; set; }
    public Vector3 _bornPosition { get; private set; }
    public TData_Zone mZoneData { get; private set; } = new();
    /// <summary>
    /// Can become null in spite of its type, because SetZoneData stores the result of a lookup that
    /// may find no row. Check it before use, as IsGuildWarZone does.
    /// </summary>
    public TData_ZoneInstance mZoneInstanceData { get; private set; } = new();
    public PK_MODE_TYPE _pkModeType { get; set; } = PK_MODE_TYPE.PK_MODE_DEFENCE;
    public long _pkModeSelectTargetObjectId { get; private set; }
    public int _redovNumber { get; private set; }

    /// <summary>The range that the player has set; a dungeon may have its own.</summary>
    float mInitDetectRange = 15;

    /// <summary>Distance at which auto play detects targets.</summary>
    public float _detectRange { get; private set; } = 15;

    /// <summary>
    /// Reputation by zone id. Read it through GetReputation, which gives 0 for a zone without an
    /// entry.
    /// </summary>
    public Dictionary<int, int> _reputationList { get; } = [];
    public List<long> _charPreemptiveAttackerList { get; } = [];
    public List<CHAR_WANTED_INFO> _wantedCharInfoList { get; } = [];
    public int _wantedCharPageNumber { get; private set; }
    public int _wantedCharTotalNumber { get; private set; }

    /// <summary>Whether a wanted player has just entered the zone and is still missing from the list.</summary>
    public bool _hearsOfWanted { get; private set; }
    public List<PK_LOG_INFO> _bountyHuntLogInfo { get; } = [];

    public bool _isIndunZone => mZoneData.IsInstanceZone > 0;

    /// <summary>
    /// Without an instance row the comparison is with null and gives false.
    /// </summary>
    public bool IsGuildWarZone() => mZoneInstanceData?.InstanceType == (int)eInstanceType.GuildFort_Pillage;

    public bool IsPetRaceZone() => mZoneData.ZoneUIType == (int)eZoneUIType.PetRace;

    /// <summary>
    /// Leaves _zoneId as it is: a different id is only logged, and the channel is stored
    /// regardless.
    /// </summary>
    public void SetZoneAndChannelId(int zoneId, long channelId)
    {
        _channelId = channelId;
        if (zoneId != _zoneId)
            GLog.Log($"존Id 값이 현재와 다름:현재존Id({_zoneId}) 받은존Id({zoneId}) 채널Id({channelId})");
        Records.Changed(eRecord.Zone);
    }

    public void SetZoneData(int zoneId)
    {
        _zoneId = zoneId;
        // The held row is replaced only if the table knows the id, so mZoneData isn't set to null
        // for an unknown zone.
        if (GExcelTableMgr.ZoneTable.GetData(zoneId, out var row))
            mZoneData = row;
        mZoneInstanceData = GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId)!;
        Records.Changed(eRecord.Zone);
    }

    public void SetEnterZoneInfo(int zoneId, COORDINATE_INFO posInfo, bool isZoneParameter, int zoneParameter)
    {
        SetZoneData(zoneId);
        // Without the flag the earlier parameter stays in force; ResetZoneParameter clears it.
        if (isZoneParameter)
            _zoneParameter = zoneParameter;
        _bornPosition = Convert_CoordinateInfo(posInfo);
    }

    public void SetBornPosition(Vector3 place) => _bornPosition = place;

    /// <summary>
    /// Clears both together, because the enter reason is derived from the parameter when the hero
    /// enters.
    /// </summary>
    public void ResetZoneParameter() => (_zoneParameter, _enterReason) = (0, ENTER_REASON.ENTER_REASON_NONE);

    /// <summary>
    /// Returns to the player's own range in any zone, also in a dungeon, where SetDetectRange would
    /// do nothing.
    /// </summary>
    public void InitDetectRange() => _detectRange = mInitDetectRange;

    /// <summary>
    /// Remembers the new setting even in a dungeon, where it isn't applied yet. If a dungeon has
    /// set 30 and the player picks 20, 30 stays in force until InitDetectRange brings in the 20.
    /// </summary>
    public void SetInitDetectRange(int range)
    {
        mInitDetectRange = range;
        SetDetectRange(range);
    }

    // Keep a dungeon's own range while the hero is in it.
    public void SetDetectRange(int range)
    {
        if (!ConstUtil.IsDungeon(_zoneId))
            _detectRange = range;
    }

    /// <summary>
    /// Skips the dungeon check on purpose of its callers: the range takes effect at once, and the
    /// player's setting is kept for later.
    /// </summary>
    public void SetDungeonDetectRange(int range) => _detectRange = range;

    public void SetRedovNumber(int nRedov) => _redovNumber = nRedov;

    public void SetPKModeType(PK_MODE_TYPE v)
    {
        _pkModeType = v;
        Records.Changed(eRecord.Contests);
    }

    public void SetPKModeSelectTargetObjectId(long objectId) => _pkModeSelectTargetObjectId = objectId;

    public void SetHearsOfWanted(bool hears)
    {
        _hearsOfWanted = hears;
        Records.Changed(eRecord.Contests);
    }

    public void SetZoneWantedList(int pageNumber, List<CHAR_WANTED_INFO> lstCharWantedInfo, int totalWantedCharNumber)
    {
        // The list has now arrived, so the hint about a newcomer has served its turn.
        _hearsOfWanted = false;
        // Null is treated as an empty list. With no entries, page and total become 0 whatever was
        // passed, so page 3 of 40 without players ends as 0 and 0.
        _wantedCharInfoList.Refill(lstCharWantedInfo ?? []);
        (_wantedCharPageNumber, _wantedCharTotalNumber) = _wantedCharInfoList.Count > 0 ? (pageNumber, totalWantedCharNumber) : (0, 0);
        Records.Changed(eRecord.Contests);
    }

    public void SetReputation(REPUTATION_INFO reputationInfo) => _reputationList[reputationInfo.zone_id] = reputationInfo.zone_reputation;

    public int GetReputation(int zoneId) => _reputationList.GetValueOrDefault(zoneId);

    /// <summary>Whether another player is an ally. A player who attacked first never is.</summary>
    public bool IsOtherPlayerFriendly(long charId, bool bCheckPreemptivie) =>
        !(bCheckPreemptivie && IsPreemptiveAttackerCharId(charId))
        && (IsMyPartyMemberCharId(charId) || IsMyFriendCharId(charId) || IsMyGuildMemberCharId(charId));
}
