#nullable enable
namespace Vandor.Client;

/// <summary>Rules for my hero's party, and for party purposes.</summary>
public static partial class ConstParty
{
    public enum PartyState
    {
        NONE,
        FIND_DUNGEON,
        FIND_PARTY,
    }

    /// <summary>Whether the leader is taking the party into an instance.</summary>
    public static bool IsPartyLeaderCastMove
    {
        get => GetMyCharInfo()._IsPartyLeaderCastMove;
        set
        {
            GetMyCharInfo()._IsPartyLeaderCastMove = value;
            Records.Changed(eRecord.Party);
        }
    }

    public static PARTY_INFO GetPartyInfo() => GetMyCharInfo()._partyInfo;

    public static bool IsParty() => GetPartyInfo().party_id > 0;

    public static int GetPartyCount() => GetPartyInfo().member_list.Count;

    /// <summary>Whether the server is searching a party for my hero.</summary>
    public static bool IsSeekingParty => GetMyCharInfo()._partyState == PartyState.FIND_PARTY;

    /// <summary>Maximum number of members for the party's purpose.</summary>
    public static int RoomOf(PARTY_INFO party) => GetPartyPurpose(party)?.MaxPartyMemberCount ?? 0;

    public static bool IsPartyFull() => IsParty() && GetPartyPurpose() != null && GetPartyCount() >= RoomOf(GetPartyInfo());

    public static PARTY_MEMBER_INFO? GetPartyInfo(long charId) => GetPartyInfo().member_list.Find(member => member.char_id == charId);

    public static bool IsMyPartyMember(long charId) => GetPartyInfo(charId) != null;

    public static bool IsMyPartyMember(string name) => GetPartyInfo().member_list.Exists(member => member.name == name);

    public static bool IsMyPartyLeader(long charId) => GetPartyInfo().party_leader_id == charId;

    public static PARTY_MEMBER_INFO? GetPartyLeaderInfo(PARTY_INFO partyInfo) =>
        partyInfo?.member_list.Find(member => member.char_id == partyInfo.party_leader_id);

    public static ePartyPosition JudgeMyPositionState() =>
        !IsParty() ? ePartyPosition.None
        : IsMyPartyLeader(GetMyCharInfo()._charId) ? ePartyPosition.PartyLeader
        : ePartyPosition.Participant;

    public static bool IsAbleKickMember() => JudgeMyPositionState() == ePartyPosition.PartyLeader && !IsPartyInstance(GetCurrentZoneID());

    public static bool IsPartyInstance(int zoneID) =>
        ConstDungeon.GetDungeonInstanceType(zoneID)
            is eInstanceType.Dungeon
                or eInstanceType.Raid
                or eInstanceType.BattleField
                or eInstanceType.BossWave;

    /// <summary>Whether the member is in the same place as my hero. Instances have no channel id of their own, so there the member must
    /// also be in sight.</summary>
    public static bool IsWithMe(PARTY_MEMBER_INFO member) =>
        member.zone_id == GetCurrentZoneID()
        && member.zone_channel_id == GetCurrentChannelId()
        && (member.zone_channel_id >= 0 || NetObjectMgr.instance.FindEntityFromAllObjects(member.object_id) != null);

    static STAT_INFO? StatOf(PARTY_MEMBER_INFO memberInfo, STAT_TYPE statType) =>
        memberInfo?.stat_list.Find(stat => stat.stat_type == statType);

    public static float GetPartyMemberStatValue(PARTY_MEMBER_INFO memberInfo, STAT_TYPE statType) =>
        StatOf(memberInfo, statType)?.value ?? 0;

    /// <summary>Adds a member, or applies an update to an existing one.</summary>
    public static void AddPartyMember(PARTY_MEMBER_INFO memberInfo)
    {
        var held = GetPartyInfo(memberInfo.char_id);
        // Updates without a name contain only position and health. They come every second.
        Records.Changed(held == null || memberInfo.nameSpecified ? eRecord.Party : eRecord.Health);
        if (held == null)
        {
            GetPartyInfo().member_list.Add(memberInfo);
            return;
        }
        if (memberInfo.class_idSpecified)
            held.class_id = memberInfo.class_id;
        if (memberInfo.levelSpecified)
            held.level = memberInfo.level;
        if (memberInfo.nameSpecified)
            held.name = memberInfo.name;
        if (memberInfo.zone_idSpecified)
            held.zone_id = memberInfo.zone_id;
        if (memberInfo.zone_channel_idSpecified)
            held.zone_channel_id = memberInfo.zone_channel_id;
        // A member gets a new object id in each zone; marks and health bars use it.
        if (memberInfo.object_idSpecified)
            held.object_id = memberInfo.object_id;
        if (memberInfo.coordinate_info != null)
            held.coordinate_info = memberInfo.coordinate_info;
        foreach (var stat in (ReadOnlySpan<STAT_TYPE>)[STAT_TYPE.HP, STAT_TYPE.MaxHP, STAT_TYPE.Shield])
            RefreshStatInfo(held, memberInfo, stat);
    }

    public static PARTY_MEMBER_INFO RefreshStatInfo(PARTY_MEMBER_INFO originInfo, PARTY_MEMBER_INFO newInfo, STAT_TYPE statType)
    {
        if (StatOf(newInfo, statType) is not { } stat)
            return originInfo;
        if (StatOf(originInfo, statType) is { } held)
            held.value = stat.value;
        else
            originInfo.stat_list.Add(stat);
        return originInfo;
    }

    /// <summary>Removes a member. When the last one is gone, the party is reset.</summary>
    public static void RemovePartyMember(long charId)
    {
        if (charId > 0)
            GetPartyInfo().member_list.RemoveFirst(member => member.char_id == charId);
        Records.Changed(eRecord.Party);
        if (GetPartyInfo().member_list.Count > 0)
            return;
        GetMyCharInfo().SetPartyInfo(new());
        GetMyCharInfo().SetPartyState(PartyState.NONE);
    }

    /// <summary>The server stops searching a party when the session ends, so the client resets its state as well.</summary>
    static void ForgetSession()
    {
        ResetPartyInfo();
        GetMyCharInfo().SetPartyState(PartyState.NONE);
    }

    public static void ResetPartyInfo()
    {
        GetMyCharInfo().ResetPartyInfo();
        IsPartyLeaderCastMove = false;
    }
}

public enum ePartyPosition
{
    None,
    PartyLeader,
    Participant,
}
