/*
 * Writes the server's answers about expired items, mail, guilds, parties of other players and
 * blocked players into the records they belong to. Most handlers store the data and leave the
 * display to whoever reads the record, but extended items, mail and blocking are also shown at
 * once. Facts about other players go to the entity found by its object ID, and a player who isn't
 * found is skipped.
 */
namespace Vandor.Client;

// Packets that mostly only update the player's record, which windows read when they are opened.
public sealed partial class GameZoneScene
{
    // ---- Items

    void RecvAck_ExtendExpiredTimeItem(PACKET_ACK_EXTEND_EXPIRED_TIME_ITEM packet)
    {
        // Changed receives the result itself and runs before the test, so it also learns of
        // refusals.
        Changed(packet.result, packet.item_info, []);
        if (packet.result != 0 || packet.item_info.Count == 0)
            return;
        Screen.ShowExtended(packet.item_info);
        // An item is taken off when it expires.
        Screen.OfferToWear(packet.item_info);
    }

    // ---- Mail

    void RecvAck_MailInfo(PACKET_ACK_MAIL_INFO packet)
    {
        GetMyCharInfo().SetMailInfoList(packet.mail_list);
        // The stored list is counted after the update, not the list in the packet.
        if (GetMyCharInfo()._mailInfoList.Count > 0)
            Screen.TellOfMail();
    }

    void RecvAck_ReceptionMail(PACKET_ACK_RECEPTION_MAIL packet)
    {
        // A refusal, too, lists the letters that no longer exist.
        Refused(packet.result);
        // The letters must be looked up before the next line removes them from the list, because
        // ShowGifts needs them.
        var opened = GetMyCharInfo()._mailInfoList.FindAll(mail => packet.mail_serial_list.Contains(mail.mail_serial_id));
        GetMyCharInfo().RemoveMailInfoListBySN(packet.mail_serial_list);
        AnalysisMgr.Event_ReceptionMail(packet.mail_serial_list, packet.item_list);
        Screen.ShowGifts(opened, packet.item_list);
    }

    // ---- Other players

    void RecvNtf_ObjectParty(PACKET_NTF_OBJECT_PARTY packet)
    {
        if (Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            player._netPlayerInfo.SetPartyId(packet.party_id);
    }

    void RecvNtf_ObjectGuild(PACKET_NTF_OBJECT_GUILD packet)
    {
        if (!Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            return;
        // Each part is stored only if it was sent, so a packet with just a new mark keeps the
        // guild's ID and name. The HUD is refreshed once, after all parts are stored.
        if (packet.guild_idSpecified)
            player._netPlayerInfo.SetGuildId(packet.guild_id);
        if (packet.guild_nameSpecified)
            player._netPlayerInfo.SetGuildName(packet.guild_name);
        if (packet.guild_mark_info != null)
            player._netPlayerInfo.SetGuildMarkInfo(packet.guild_mark_info);
        player.RefreshHUDbyGuild(false);
    }

    void RecvAck_AddBlockPlayer(PACKET_ACK_ADD_BLOCK_PLAYER packet)
    {
        if (!Refused(packet.result) && packet.block_player != null)
        {
            GetMyCharInfo().AddPlayerBlockInfo(packet.block_player);
            // Without basic_info or a name, the notice is shown with an empty name.
            Notice("UI_Setting_Social_Block_Done", GUtilCore.Literal(packet.block_player.basic_info?.char_name ?? ""));
        }
    }

    void RecvAck_RemoveBlockPlayer(PACKET_ACK_REMOVE_BLOCK_PLAYER packet)
    {
        if (!Refused(packet.result))
        {
            GetMyCharInfo().RemovePlayerBlockInfo(packet.char_id);
            Notice("UI_Setting_Social_UnBlock_Done");
        }
    }

    void RecvAck_SocialBlockOption(PACKET_ACK_SOCIAL_BLOCK_OPTION packet)
    {
        if (!Refused(packet.result))
            GetMyCharInfo().SetSocialBlockOption(packet.social_block_option_list);
    }
}

public partial interface IScreen
{
    void ShowExtended(List<ITEM_INFO> items);
    void TellOfMail();

    /// <summary>Shows the gifts of opened letters.</summary>
    void ShowGifts(List<MAIL_INFO> letters, List<ITEM_AMOUNT> gifts);
}
