/*
 * Builds requests to the game server: each method fills one packet record from its arguments and
 * hands it to Send. Send silently drops the packet while the client is offline, during sign-in
 * unless it is the game sign-in or the request to enter with a character, or when Unanswered
 * reports it as repeated. Nothing is returned, so a caller can't tell whether the request went
 * out; answers arrive later through the handlers that RegisterHandler sets up.
 */
namespace Vandor.Client;

public sealed partial class GamePacket
{
    // Movement
    public void SendReq_EnterChar(long charId) => Send(new PACKET_REQ_ENTER_CHAR { char_id = charId, build_type = 0 });

    /// <summary>
    /// The answer, packet_ack_create_char, is listed in SelectScene, so it goes straight to
    /// CharSelectScene as an event and not into the zone's packet queue. Deleting and renaming by
    /// character id work the same way.
    /// </summary>
    public void SendReq_CreateChar(string charName, int classId, int headType) =>
        Send(
            new PACKET_REQ_CREATE_CHAR
            {
                name = charName,
                class_id = classId,
                head_type = headType,
            }
        );

    public void SendReq_DeleteChar(long charId) => Send(new PACKET_REQ_DELETE_CHAR { char_id = charId });

    public void SendReq_RenameChar(long charid, string newName) =>
        Send(new PACKET_REQ_RENAME_CHAR { char_id = charid, new_name = newName });

    /// <summary>
    /// The packet carries the item's id and, unlike SendReq_RenameChar, no character id.
    /// </summary>
    public void SendReq_RenameCharItem(int itemId, string newName) =>
        Send(new PACKET_REQ_RENAME_CHAR_BY_ITEM { item_id = itemId, new_name = newName });

    public void SendReq_WarpZone(int portalDisposeId, long channelId) =>
        Send(new PACKET_REQ_USE_PORTAL { dispose_id = portalDisposeId, channel_id = channelId });

    public void SendReq_RideWyvern(int zoneId, bool isRide) => Send(new PACKET_REQ_RIDE_WYVERN { zone_id = zoneId, ride_on = isRide });

    public void SendReq_SyncObjectList(int zoneId) => Send(new PACKET_REQ_SYNC_OBJECT_LIST());

    public void SendReq_ClientStatePlayable(int zoneId) => Send(new PACKET_REQ_CLIENT_STATE_PLAYABLE());

    public void SendReq_CancelMoveinstance(CAST_INSTANCE_MOVE_TYPE moveType) =>
        Send(new PACKET_REQ_CANCEL_MOVE_INSTANCE { type = moveType });

    public void SendReq_Jump() => Send(new PACKET_REQ_JUMP());

    /// <summary>
    /// The inner braces are a collection initializer: they call Add on the list the packet already
    /// holds and don't assign a new list.
    /// </summary>
    public void SendReq_Mastery_StatUp(STAT_POINT_INFO statInfo) => Send(new PACKET_REQ_MASTERY_STAT_UP { stat_point_list = { statInfo } });

    /// <summary>
    /// Add gets the whole list as one argument, so three entries travel in one packet, not in three
    /// requests.
    /// </summary>
    public void SendReq_Mastery_StatUp(List<STAT_POINT_INFO> statInfoList) =>
        Send(new PACKET_REQ_MASTERY_STAT_UP { stat_point_list = { statInfoList } });

    public void SendReq_SkillUp(int skillId) => Send(new PACKET_REQ_SKILL_UP { skill_id = skillId });

    public void SendReq_AttachSkill(int skillId, int slot) => Send(new PACKET_REQ_ATTACH_SKILL { skill_id = skillId, skill_slot = slot });

    public void SendReq_DetachSkill(int skillId) => Send(new PACKET_REQ_DETACH_SKILL { skill_id = skillId });

    public void SendReq_ReviveMyChar(REVIVE_OPTION reviveOption) => Send(new PACKET_REQ_REVIVE { revive_option = reviveOption });

    public void SendReq_LinkProviderGame(SERVICE_PROVIDER_INFO provider) =>
        Send(new PACKET_REQ_LINK_PROVIDER_GAME { provider_info = provider });

    public void SendReq_SelectProviderGame(SERVICE_PROVIDER_INFO provider) =>
        Send(new PACKET_REQ_SELECT_PROVIDER_GAME { select_provider = provider });

    public void SendReq_OverwriteProviderGame(SERVICE_PROVIDER_INFO provider) =>
        Send(new PACKET_REQ_OVERWRITE_PROVIDER_GAME { select_provider = provider });

    public void SendReq_UnLinkProviderGame() => Send(new PACKET_REQ_UNLINK_PROVIDER_GAME());

    public void SendReq_Delete_Provider_Game() => Send(new PACKET_REQ_DELETE_PROVIDER_GAME());

    public void SendReq_TriggerActive(int trigger_dispos_id) =>
        Send(new PACKET_REQ_TRIGGER_ACTIVE { trigger_dispos_id = trigger_dispos_id });

    public void SendReq_TeleportToPlayer(long charid) => Send(new PACKET_REQ_TELEPORT_TO_PLAYER { char_id = charid });

    public void SendReq_TeleportToDestination(int zoneId, COORDINATE_INFO coordinateInfo, bool isQuest, long channelId) =>
        Send(
            new PACKET_REQ_TELEPORT_TO_DESTINATION
            {
                zone_id = zoneId,
                coordinate_info = coordinateInfo,
                is_quest = isQuest,
                channel_id = channelId,
            }
        );
}

/// <summary>
/// Values follow the order: None is 0 and therefore the default, and a member inserted before
/// ChangeForm would change its number.
/// </summary>
public enum eTestBroadCastType
{
    None,
    Mount,
    ChangeForm,
}
