namespace Vandor.Client;

// Messages that only keep the player's record true, and what one sees of others by them. Windows read the record when they are opened.
public sealed partial class GameZoneScene
{
    // ---- Things

    void RecvAck_ExtendExpiredTimeItem(PACKET_ACK_EXTEND_EXPIRED_TIME_ITEM packet)
    {
        Changed(packet.result, packet.item_info, []);
        if (
            packet.result == 0
            && packet.item_info.Count > 0
            && PopupUIWnd.TryGetPopupUI<PopupItemExtensionResult>(nameof(PopupItemExtensionResult)).Is(out var popup)
        )
            popup.SetPopupUI(packet.item_info);
    }

    // ---- Letters

    void RecvAck_MailInfo(PACKET_ACK_MAIL_INFO packet)
    {
        var isNew = packet.mail_list.Exists(mail => !My._mailInfoList.Exists(known => known.mail_serial_id == mail.mail_serial_id));
        My.SetMailInfoList(packet.mail_list);
        RefreshWindows();
        if (!isNew)
            return;
        Notice("GameMsgText_Mail");
        Play("UI_MailOpen");
    }

    void RecvAck_ReceptionMail(PACKET_ACK_RECEPTION_MAIL packet)
    {
        if (Refused(packet.result))
            return;
        foreach (var mail in My._mailInfoList)
            if (
                packet.mail_serial_list.Contains(mail.mail_serial_id)
                && mail.item_duration > 0
                && ConstItem.GetItemData(mail.item_id) is { ItemType: not (int)eItemType.Token }
            )
                PopupGetItem.RecordMail(mail.item_id, mail.item_duration);
        My.RemoveMailInfoListBySN(packet.mail_serial_list);
        RefreshWindows();
        if (packet.item_list.Count > 0 && PopupUIWnd.TryGetPopupUI<PopupGetItem>(nameof(PopupGetItem)).Is(out var popup))
            popup.SetPopupUI(packet.item_list);
    }

    // ---- Other people

    void RecvNtf_ObjectParty(PACKET_NTF_OBJECT_PARTY packet)
    {
        if (Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            player._netPlayerInfo.SetPartyId(packet.party_id);
    }

    void RecvNtf_ObjectGuild(PACKET_NTF_OBJECT_GUILD packet)
    {
        if (!Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            return;
        player._netPlayerInfo.SetGuildId(packet.guild_id);
        player._netPlayerInfo.SetGuildName(packet.guild_name);
        if (packet.guild_mark_info != null)
            player._netPlayerInfo.SetGuildMarkInfo(packet.guild_mark_info);
    }

    void RecvAck_AddBlockPlayer(PACKET_ACK_ADD_BLOCK_PLAYER packet)
    {
        if (!Refused(packet.result) && packet.block_player != null)
            My.AddPlayerBlockInfo(packet.block_player);
        RefreshWindows();
    }

    void RecvAck_RemoveBlockPlayer(PACKET_ACK_REMOVE_BLOCK_PLAYER packet)
    {
        if (!Refused(packet.result))
            My.RemovePlayerBlockInfo(packet.char_id);
        RefreshWindows();
    }

    void RecvAck_SocialBlockOption(PACKET_ACK_SOCIAL_BLOCK_OPTION packet)
    {
        if (!Refused(packet.result))
            My.SetSocialBlockOption(packet.social_block_option_list);
    }

    void RecvAck_UpdatePKModeType(PACKET_ACK_UPDATE_PK_MODE_TYPE packet)
    {
        if (!Refused(packet.result))
            My.SetPKModeType(packet.pk_mode_type);
    }

    void RecvAck_PKSelectTarget(PACKET_ACK_PK_SELECT_TARGET packet)
    {
        if (!Refused(packet.result))
            My.SetPKModeSelectTargetObjectId(packet.object_id);
    }

    void RecvAck_ZoneWantedList(PACKET_ACK_ZONE_WANTED_LIST packet)
    {
        if (!Refused(packet.result))
            My.SetZoneWantedList(packet.current_page_number, packet.char_wanted_info_list, packet.total_player_count);
    }

    /// <summary>Where he whom I hunt was just now: after him.</summary>
    void RecvAck_ChaseWanted_Coordinate(PACKET_ACK_CHASE_WANTED_COORDINATE packet)
    {
        if (
            Refused(packet.result)
            || packet.char_id < 1
            || My._wantedCharInfoList.Find(entry => entry.char_basic_info?.char_id == packet.char_id) is not { } wanted
        )
            return;
        var place = ConstUtil.Convert_CoordinateInfo(packet.coordinate_info);
        AutoPlayMgr.instance.SetJourneyModeToChar(
            eAutoCommandType.Move,
            packet.zone_id,
            0,
            0,
            packet.char_id,
            packet.zone_instance_id,
            place
        );
        GameZoneMgr.instance.SetInfoWantedChase(packet);
        GLog.Log(
            $"* 수배자 위치 받음: name({wanted.char_basic_info.char_name}) charId({packet.char_id}) zoneId({packet.zone_id}) zoneinstanceId({packet.zone_instance_id}) pos({place:0})"
        );
    }

    const int MostAttackers = 500;

    /// <summary>Who attacked me first is a foe from now on, and his name says so.</summary>
    void RecvAck_AddPreemptiveAttacker(PACKET_ACK_ADD_PREEMPTIVE_ATTACKER packet)
    {
        if (My.IsPreemptiveAttackerCharId(packet.char_id) || My._charPreemptiveAttackerList.Count >= MostAttackers)
            return;
        My._charPreemptiveAttackerList.Add(packet.char_id);
        Notice("GameMsgNotice_PlayerAttack");
        RefreshPlate(packet.char_id);
    }

    void RecvAck_RemovePreemptiveAttacker(PACKET_ACK_REMOVE_PREEMPTIVE_ATTACKER packet)
    {
        My._charPreemptiveAttackerList.RemoveAll(packet.char_id_list.Contains);
        foreach (var id in packet.char_id_list)
            RefreshPlate(id);
    }

    static void RefreshPlate(long charId)
    {
        if (NetObjectMgr.instance.GetPlayerByCharId(charId).Is(out var player))
            player.RefreshHUDColor();
    }
}
