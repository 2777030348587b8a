namespace Vandor.Client;

// Messages that only keep the player's record true, and what one sees of others by them. Windows read the record when they are opened.
public sealed partial class GameZoneScene
{
    /// <summary>The usual answer about things: refused, or these items and stats have changed.</summary>
    void OnItems<T>(MessageType type, Func<T, (int Result, List<ITEM_INFO> Items, List<STAT_INFO> Stats)> read) where T : Record => On<T>(type, packet =>
    {
        var (result, items, stats) = read(packet);
        if (!Refused(result)) Wear(items, stats);
    });

    static void With<T>(long objectId, Action<T> act) where T : BaseEntity { if (NetObjectMgr.instance.GetEntityByObjectId(objectId).Is(out T found)) act(found); }

    void ListenToRecord()
    {
        ListenToBuffs();
        ListenToLooks();
        ListenToOthers();
        ListenToFriends();
        ListenToParty();
        ListenToGuild();
        OnItems<PACKET_ACK_SWAP_EQUIPMENT_ITEM>(MessageType.packet_ack_swap_equipment_item, packet =>
        {
            if (packet.result == 0) My._MyNetPlayerInfo.SetEquipSetActiveNum(packet.index);
            return (packet.result, [], packet.stat_info);
        });
        OnItems<PACKET_ACK_SYNC_CONSUMPTION_ITEM>(MessageType.packet_ack_sync_consumption_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_ATTACH_CONSUMPTION_ITEM>(MessageType.packet_ack_attach_consumption_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_DETACH_CONSUMPTION_ITEM>(MessageType.packet_ack_detach_consumption_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_BREAK_ITEM>(MessageType.packet_ack_break_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_LEVEL_UP_EQUIPMENT_ITEM>(MessageType.packet_ack_level_up_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_ENCHANT_EQUIPMENT_ITEM>(MessageType.packet_ack_enchant_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_REPAIR_EQUIPMENT_ITEM>(MessageType.packet_ack_repair_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_MAGIC_ENHANCE_COSTUME_ITEM>(MessageType.packet_ack_magic_enhance_costume_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_OPTION_REROLL_EQUIPMENT_ITEM>(MessageType.packet_ack_option_reroll_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_UPGRADE_EQUIPMENT_ITEM>(MessageType.packet_ack_upgrade_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_COMPOSE_EQUIPMENT_ITEM>(MessageType.packet_ack_compose_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_ADD_SOCKET_EQUIPMENT_ITEM>(MessageType.packet_ack_add_socket_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM>(MessageType.packet_ack_change_color_socket_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM>(MessageType.packet_ack_insert_gem_socket_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM>(MessageType.packet_ack_remove_gem_socket_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM>(MessageType.packet_ack_level_up_gem_socket_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM>(MessageType.packet_ack_compose_gem_socket_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_EXCHANGE_EQUIPMENT_ITEM>(MessageType.packet_ack_exchange_equipment_item, packet => (packet.result, packet.item_info, packet.stat_info));
        OnItems<PACKET_ACK_COMPOUND_COSTUME_ITEM>(MessageType.packet_ack_compound_costume_item, packet => (packet.result, packet.item_info, []));
        OnItems<PACKET_ACK_LEVEL_UP_GEM_ITEM>(MessageType.packet_ack_level_up_gem_item, packet => (packet.result, packet.item_info, []));
        OnItems<PACKET_ACK_COMPOSE_GEM_ITEM>(MessageType.packet_ack_compose_gem_item, packet => (packet.result, packet.item_info, []));
        OnItems<PACKET_ACK_EXTEND_EXPIRED_TIME_ITEM>(MessageType.packet_ack_extend_expired_time_item, packet => (packet.result, packet.item_info, []));
        OnItems<PACKET_ACK_RELEASE_BELONG_ITEM>(MessageType.packet_ack_release_belong_item, packet => (packet.result, packet.item_info, []));
        OnItems<PACKET_ACK_ATTACH_COSTUME_ITEM>(MessageType.packet_ack_attach_costume_item, packet => (packet.result, packet.item_info, []));
        OnItems<PACKET_ACK_DETACH_COSTUME_ITEM>(MessageType.packet_ack_detach_costume_item, packet => (packet.result, packet.item_info, []));

        On<PACKET_ACK_CHAR_SPECIFIC>(MessageType.packet_ack_char_specific, packet => My.Set_CHAR_SPECIFIC_INFO(packet.specific_info));
        On<PACKET_ACK_CHAR_REPUTATION>(MessageType.packet_ack_char_reputation, packet => packet.reputation_info_list.ForEach(My.SetReputation));
        On<PACKET_ACK_MISSION_INFO>(MessageType.packet_ack_mission_info, packet => My.SetMissionInfo(packet.mission_info));
        On<PACKET_ACK_REFRESH_MISSION_INFO>(MessageType.packet_ack_refresh_mission_info, packet => { if (!Refused(packet.result)) packet.mission_info_list.ForEach(My.SetMissionInfo); });
        On<PACKET_ACK_REWARD_MISSION>(MessageType.packet_ack_reward_mission, packet =>
        {
            if (Refused(packet.result)) return;
            if (packet.mission_info != null) My.SetMissionInfo(packet.mission_info);
            foreach (var item in packet.item_list) TellItem(item.item_id, item.amount);
        });
        On<PACKET_ACK_MAIL_INFO>(MessageType.packet_ack_mail_info, packet =>
        {
            My.SetMailInfoList(packet.mail_list);
            RefreshWindows();
        });
        On<PACKET_ACK_RECEPTION_MAIL>(MessageType.packet_ack_reception_mail, packet =>
        {
            if (Refused(packet.result)) return;
            My.RemoveMailInfoListBySN(packet.mail_serial_list);
            RefreshWindows();
            foreach (var item in packet.item_list) TellItem(item.item_id, item.amount);
        });
        On<PACKET_ACK_MASTERY_STAT_UP>(MessageType.packet_ack_mastery_stat_up, packet => { if (!Refused(packet.result)) My.SetMasteryStatUp(packet.mastery_stat_list, packet.mastery_stat_point_list, packet.stat_info); });
        On<PACKET_ACK_MASTERY_STAT_INIT>(MessageType.packet_ack_mastery_stat_init, packet => { if (!Refused(packet.result)) My.SetMasteryStatUp(packet.mastery_stat_list, packet.mastery_stat_point_list, packet.stat_info); });
        On<PACKET_ACK_CANCEL_QUEST>(MessageType.packet_ack_cancel_quest, packet => { if (!Refused(packet.result) && packet.quest_info != null) ConstQuest.RemoveQuest(packet.quest_info); });
        On<PACKET_ACK_PURCHASE_GOODS>(MessageType.packet_ack_purchase_goods, packet =>
        {
            if (Refused(packet.result)) return;
            if (packet.purchase_info != null) My.Set_GOODS_PURCHASE_INFO(packet.purchase_info);
            foreach (var item in packet.item_list) TellItem(item.item_id, item.amount);
        });
        On<PACKET_ACK_UPDATE_MANAGED_MARKET_ITEM>(MessageType.packet_ack_update_managed_market_item, packet => My.SetMarketManageList(packet.market_item_list));
        On<PACKET_ACK_UPDATE_MARKET_LOG>(MessageType.packet_ack_update_market_log, packet => My.SetMarketLogList(packet.market_log_list));
    }

    // ---- What works on a body for a while

    void ListenToBuffs()
    {
        On<PACKET_ACK_ADD_BUFF>(MessageType.packet_ack_add_buff, packet => { if (Me != null) Me.RecvNtf_AddBuff(packet.buff_info_list, packet.stat_info_list); });
        On<PACKET_NTF_ADD_BUFF>(MessageType.packet_ntf_add_buff, packet => Other(packet.object_id, entity => entity.RecvNtf_AddBuff(packet.buff_info_list, packet.stat_info_list)));
        On<PACKET_ACK_REMOVE_BUFF>(MessageType.packet_ack_remove_buff, packet => { if (Me != null) Me.RecvNtf_RemoveBuff(packet.buff_serial_id_list, packet.stat_info_list); });
        On<PACKET_NTF_REMOVE_BUFF>(MessageType.packet_ntf_remove_buff, packet => Other(packet.object_id, entity => entity.RecvNtf_RemoveBuff(packet.buff_serial_id_list, packet.stat_info_list)));
        On<PACKET_ACK_UPDATE_BUFF>(MessageType.packet_ack_update_buff, packet => { if (Me != null) Me.RecvNtf_UpdateBuff(packet.buff_info); });
        On<PACKET_NTF_UPDATE_BUFF>(MessageType.packet_ntf_update_buff, packet => Other(packet.object_id, entity => entity.RecvNtf_UpdateBuff(packet.buff_info)));
        On<PACKET_NTF_FIRE_BUFF>(MessageType.packet_ntf_fire_buff, packet =>
        {
            for (var i = 0; i < packet.result_list.Count; i++) { var index = i; With<BaseAIEntity>(packet.result_list[i].object_id, struck => struck.OnHitBySkillFire(packet.result_list[index], packet.object_id, index, [packet.ability_id])); }
        });
        On<PACKET_ACK_SKILL_REDOV>(MessageType.packet_ack_skill_redov, packet => My.SetRedovNumber(packet.redov_count));
    }

    // ---- Looks and gestures

    void ListenToLooks()
    {
        On<PACKET_ACK_CHAR_LOOK>(MessageType.packet_ack_char_look, packet =>
        {
            if (Refused(packet.result)) return;
            if (packet.option_hide_helmSpecified) My.SetHideHelmet(packet.option_hide_helm);
            if (packet.option_hide_wingSpecified) My.SetHideWing(packet.option_hide_wing);
            if (packet.option_hide_costumeSpecified) My.SetHideCostume(packet.option_hide_costume);
            if (packet.option_hide_costume_backSpecified) My.SetHideCostumeBack(packet.option_hide_costume_back);
            if (Me != null) Me.RefreshPlayerModelParts();
        });
        On<PACKET_NTF_CHAR_LOOK>(MessageType.packet_ntf_char_look, packet => With<BasePlayer>(packet.object_id, other =>
        {
            if (other == Me) return;
            var look = other._netPlayerInfo._modelCustomSet;
            look.Set(look._headType, packet.option_hide_helm, packet.option_hide_wing, packet.option_hide_costume, packet.option_hide_costume_back);
            other.RefreshPlayerModelParts();
        }));
        On<PACKET_NTF_SWAP_EQUIPMENT_ITEM>(MessageType.packet_ntf_swap_equipment_item, packet => With<BasePlayer>(packet.object_id, other =>
        {
            if (other == Me) return;
            other._equipItemIdList.Refill(packet.equipment_item_info);
            other.RefreshPlayerModelParts();
        }));
        On<PACKET_NTF_ATTACH_COSTUME_ITEM>(MessageType.packet_ntf_attach_costume_item, packet => With<BasePlayer>(packet.object_id, other =>
        {
            if (other == Me) return;
            other.AddCostumeItemList(packet.item_info);
        }));
        On<PACKET_NTF_DETACH_COSTUME_ITEM>(MessageType.packet_ntf_detach_costume_item, packet => With<BasePlayer>(packet.object_id, other =>
        {
            if (other != Me) other.RemoveCostumeItemId(packet.item_id);
        }));
        On<PACKET_NTF_JUMP>(MessageType.packet_ntf_jump, packet => With<BasePlayer>(packet.object_id, jumper => { if (jumper != Me) jumper.Jump(); }));
        On<PACKET_NTF_WARP_POSITION>(MessageType.packet_ntf_warp_position, packet => With<BaseAIEntity>(packet.object_id, other =>
        {
            if (other == Me) return;
            other.SetEntityPosImmediately(ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info));
            EntityEffect.Play("vfx_common|warp", other.Pos);
        }));
        On<PACKET_ACK_TELEPORT_TO_PLAYER>(MessageType.packet_ack_teleport_to_player, packet => Refused(packet.result));
        On<PACKET_ACK_TELEPORT_TO_DESTINATION>(MessageType.packet_ack_teleport_to_destination, packet => Refused(packet.result));
    }

    // ---- Other people

    void ListenToOthers()
    {
        On<PACKET_NTF_CHAR_PK_SYSTEM>(MessageType.packet_ntf_char_pk_system, packet => With<BasePlayer>(packet.object_id, player => player._netPlayerInfo.SetPkInfo(packet.pk_chaotic_type, packet.pk_bounty_coin)));
        On<PACKET_NTF_OBJECT_PARTY>(MessageType.packet_ntf_object_party, packet => With<BasePlayer>(packet.object_id, player => player._netPlayerInfo.SetPartyId(packet.party_id)));
        On<PACKET_NTF_OBJECT_GUILD>(MessageType.packet_ntf_object_guild, packet => With<BasePlayer>(packet.object_id, player =>
        {
            player._netPlayerInfo.SetGuildId(packet.guild_id);
            player._netPlayerInfo.SetGuildName(packet.guild_name);
            if (packet.guild_mark_info != null) player._netPlayerInfo.SetGuildMarkInfo(packet.guild_mark_info);
        }));
        On<PACKET_ACK_BLOCK_TIME>(MessageType.packet_ack_block_time, packet => My.SetChatBlock(packet.block_time_info));
        On<PACKET_ACK_ADD_BLOCK_PLAYER>(MessageType.packet_ack_add_block_player, packet => { if (!Refused(packet.result) && packet.block_player != null) My.AddPlayerBlockInfo(packet.block_player); });
        On<PACKET_ACK_REMOVE_BLOCK_PLAYER>(MessageType.packet_ack_remove_block_player, packet => { if (!Refused(packet.result)) My.RemovePlayerBlockInfo(packet.char_id); });
        On<PACKET_ACK_SOCIAL_BLOCK_OPTION>(MessageType.packet_ack_social_block_option, packet => { if (!Refused(packet.result)) My.SetSocialBlockOption(packet.social_block_option_list); });
        On<PACKET_ACK_UPDATE_PK_MODE_TYPE>(MessageType.packet_ack_update_pk_mode_type, packet => { if (!Refused(packet.result)) My.SetPKModeType(packet.pk_mode_type); });
        On<PACKET_ACK_PK_SELECT_TARGET>(MessageType.packet_ack_pk_select_target, packet => { if (!Refused(packet.result)) My.SetPKModeSelectTargetObjectId(packet.object_id); });
        On<PACKET_ACK_ZONE_WANTED_LIST>(MessageType.packet_ack_zone_wanted_list, packet => { if (!Refused(packet.result)) My.SetZoneWantedList(packet.current_page_number, packet.char_wanted_info_list, packet.total_player_count); });
        On<PACKET_ACK_ADD_PREEMPTIVE_ATTACKER>(MessageType.packet_ack_add_preemptive_attacker, packet => { if (!My.IsPreemptiveAttackerCharId(packet.char_id)) My._charPreemptiveAttackerList.Add(packet.char_id); });
        On<PACKET_ACK_REMOVE_PREEMPTIVE_ATTACKER>(MessageType.packet_ack_remove_preemptive_attacker, packet => My._charPreemptiveAttackerList.RemoveAll(packet.char_id_list.Contains));
    }
}
