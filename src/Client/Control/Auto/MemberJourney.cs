namespace Vandor.Client;

/// <summary>Functions for my hero's way to a party member, who may move on meanwhile.</summary>
public static class MemberJourney
{
    public const float Arrived = 3;
    const float Strayed = 10;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    /// <summary>The way that my hero is on, if it leads to this member; otherwise null.</summary>
    public static ReferenceCommand To(PARTY_MEMBER_INFO member) =>
        Auto.IsAutoMode(eAutoMode.Journey) && Auto.refrenceCommand.targetCharId == member.char_id ? Auto.refrenceCommand : null;

    public static void Go(PARTY_MEMBER_INFO member, Vector3 place) =>
        Auto.SetJourneyModeToChar(eAutoCommandType.Move, member.zone_id, 0, 0, member.char_id, member.zone_channel_id, place);

    /// <summary>Changes the channel if the member is in another one of this zone, because my hero can meet him only there. The change ends his
    /// journey. Returns false if he need not change.</summary>
    public static bool ChangeChannel(PARTY_MEMBER_INFO member)
    {
        var (his, mine) = (member.zone_channel_id, GetCurrentChannelId());
        // A hero in a quest's phase has no channel, but soon returns to the same place in his old one.
        if (member.zone_id != GetCurrentZoneID() || his == mine || his < 0 || mine < 0)
            return false;
        GetCurrentPlayer().TrySend_ChannelChangeCast(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, his, 0, 0, 0);
        return true;
    }

    static PARTY_MEMBER_INFO Followed =>
        ConstParty.GetPartyInfo().member_list.Find(static one => one.coordinate_info != null && To(one) != null);

    static bool IsInstance(int zone) => GExcelTableMgr.ZoneInstanceTable.IsValidData(zone);

    /// <summary>Corrects the destination if the member has moved on. His card on the main screen can't do this, because the player may hide
    /// it.</summary>
    public static void CheckPartyPos()
    {
        if (Followed is not { } member)
            return;
        var here = GetCurrentZoneID();
        if (
            IsInstance(here)
            || IsInstance(member.zone_id)
            || !GoOn() && member.zone_id == here && GetDistanceNoY(GetCurrentPlayerPos(), To(member).targetPos) <= Arrived
        )
            Auto.CancelAutoMode();
    }

    /// <summary>Sends my hero on if the member has left the place to which he runs. Returns false if he need not go on.</summary>
    public static bool GoOn()
    {
        if (Followed is not { } member || IsInstance(member.zone_id))
            return false;
        if (ChangeChannel(member))
            return true;
        var (journey, place) = (To(member), Convert_CoordinateInfo(member.coordinate_info));
        if (
            journey.targetZoneId == member.zone_id
            && (member.zone_id != GetCurrentZoneID() || GetDistanceNoY(place, journey.targetPos) < Strayed)
        )
            return false;
        Go(member, place);
        return true;
    }
}
