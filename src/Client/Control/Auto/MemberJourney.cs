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

    /// <summary>Corrects the destination if the member has moved on. His card on the main screen can't do this, because the player may hide
    /// it.</summary>
    public static void CheckPartyPos()
    {
        if (ConstParty.GetPartyInfo().member_list.Find(static one => To(one) != null) is not { coordinate_info: not null } member)
            return;
        var (here, journey, place) = (GetCurrentZoneID(), To(member), Convert_CoordinateInfo(member.coordinate_info));
        if (GExcelTableMgr.ZoneInstanceTable.IsValidData(here) || GExcelTableMgr.ZoneInstanceTable.IsValidData(member.zone_id))
        {
            Auto.CancelAutoMode();
            return;
        }
        if (journey.targetZoneId == member.zone_id)
        {
            if (member.zone_id != here)
                return;
            if (GetDistanceNoY(GetCurrentPlayerPos(), journey.targetPos) <= Arrived)
            {
                Auto.CancelAutoMode();
                return;
            }
            if (GetDistanceNoY(place, journey.targetPos) < Strayed)
                return;
        }
        Go(member, place);
    }
}
