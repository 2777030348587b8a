namespace Vandor.Client;

/// <summary>Says which packet answers a request, and whether the request may be repeated before that. Requests that are in none of these
/// lists are actions: they are sent only once until they are answered. The answer, even a refusal, has the next higher number.</summary>
static class Requests
{
    /// <summary>Requests that are never held back, because each one counts or because they have no answer.</summary>
    internal static readonly HashSet<MessageType> Free =
    [
        // Sent at the beginning of each connection and zone.
        MessageType.packet_req_auth_game,
        MessageType.packet_req_reconnect,
        MessageType.packet_req_char_list,
        MessageType.packet_req_enter_char,
        MessageType.packet_req_leave_char,
        MessageType.packet_req_sync_object_list,
        MessageType.packet_req_client_state_playable,
        // Movement, attacks and chat.
        MessageType.packet_req_move_to_goal_coordinate,
        MessageType.packet_req_move_stop,
        MessageType.packet_req_jump,
        MessageType.packet_req_common_action,
        MessageType.packet_req_fly_to_goal_coordinate,
        MessageType.packet_req_fly_stop,
        MessageType.packet_req_fly,
        MessageType.packet_req_landing,
        MessageType.packet_req_skill_cast,
        MessageType.packet_req_skill_fire,
        MessageType.packet_req_skill_motion,
        MessageType.packet_req_chat,
        // GamePacket counts the answers itself.
        MessageType.packet_req_char_look,
        // Requests without an answer, or with one only on failure.
        MessageType.packet_req_advise_quest,
        MessageType.packet_req_trigger_active,
        MessageType.packet_req_call_collection_item,
        MessageType.packet_req_vote_join_dungeon,
        MessageType.packet_req_enter_guild_fort,
        MessageType.packet_req_leave_guild_fort,
        MessageType.packet_req_client_log,
        MessageType.packet_req_sync_object_test,
    ];

    /// <summary>Requests that set or read a state and cost nothing. Only a repetition of the last one is held back: on, off, on has to end
    /// as on.</summary>
    internal static readonly HashSet<MessageType> States =
    [
        // Equipment, bag and quick slots.
        MessageType.packet_req_attach_equipment_item,
        MessageType.packet_req_detach_equipment_item,
        MessageType.packet_req_swap_equipment_item,
        MessageType.packet_req_attach_costume_item,
        MessageType.packet_req_detach_costume_item,
        MessageType.packet_req_attach_orb_item,
        MessageType.packet_req_detach_orb_item,
        MessageType.packet_req_attach_consumption_item,
        MessageType.packet_req_detach_consumption_item,
        MessageType.packet_req_sync_consumption_item,
        MessageType.packet_req_attach_collection_item,
        MessageType.packet_req_detach_collection_item,
        MessageType.packet_req_select_collection,
        MessageType.packet_req_call_collection,
        MessageType.packet_req_attach_skill,
        MessageType.packet_req_detach_skill,
        MessageType.packet_req_switch_skill_group,
        MessageType.packet_req_lock_item,
        MessageType.packet_req_arrange_item,
        // Actions that can be cancelled.
        MessageType.packet_req_cast_move_instance,
        MessageType.packet_req_cancel_move_instance,
        MessageType.packet_req_begin_gather,
        MessageType.packet_req_end_gather,
        MessageType.packet_req_accept_quest,
        MessageType.packet_req_cancel_quest,
        // Settings and choices.
        MessageType.packet_req_update_pk_mode_type,
        MessageType.packet_req_pk_select_target,
        MessageType.packet_req_social_block_option,
        MessageType.packet_req_add_block_player,
        MessageType.packet_req_remove_block_player,
        MessageType.packet_req_add_collection_set_bookmark,
        MessageType.packet_req_remove_collection_set_bookmark,
        // Party and guild.
        MessageType.packet_req_create_party,
        MessageType.packet_req_leave_party,
        MessageType.packet_req_change_party_option,
        MessageType.packet_req_change_party_leader,
        MessageType.packet_req_quickjoin_party,
        MessageType.packet_req_stop_quickjoin_party,
        MessageType.packet_req_search_join_dungeon,
        MessageType.packet_req_stop_search_join_dungeon,
        MessageType.packet_req_join_request_guild,
        MessageType.packet_req_cancel_join_request_guild,
        MessageType.packet_req_change_join_requirement_guild,
        MessageType.packet_req_change_guild_introduce,
        MessageType.packet_req_change_guild_notification,
        MessageType.packet_req_change_guild_member_grade,
        MessageType.packet_req_change_guild_member_grade_name,
        MessageType.packet_req_change_guild_member_grade_authorize,
        MessageType.packet_req_buy_guild_support,
        MessageType.packet_req_application_guild_warfare,
        // Requests that only read data.
        MessageType.packet_req_campaign_list,
        MessageType.packet_req_refresh_mission_info,
        MessageType.packet_req_reference_char,
        MessageType.packet_req_simple_reference_char,
        MessageType.packet_req_search_friend,
        MessageType.packet_req_recommend_player,
        MessageType.packet_req_search_party,
        MessageType.packet_req_zone_wanted_list,
        MessageType.packet_req_pk_log,
        MessageType.packet_req_top_ranking_info,
        MessageType.packet_req_ranking_info,
        MessageType.packet_req_player_ranking,
        MessageType.packet_req_recommend_guild,
        MessageType.packet_req_recommend_guild_detail_info,
        MessageType.packet_req_recommend_guild_member_list,
        MessageType.packet_req_search_guild,
        MessageType.packet_req_guild_log,
        MessageType.packet_req_refresh_guild_mission,
        MessageType.packet_req_guild_warfare_condition,
        MessageType.packet_req_reference_guild_info,
        MessageType.packet_req_reference_guild_member_info,
        MessageType.packet_req_reference_guild_ranking_info,
        MessageType.packet_req_reference_guild_building_info,
        MessageType.packet_req_sale_market_category_list,
        MessageType.packet_req_sale_market_item_list,
        MessageType.packet_req_market_price,
        MessageType.packet_req_pet_race_info,
    ];

    /// <summary>Requests whose answer isn't always the next higher number.</summary>
    static readonly Dictionary<MessageType, MessageType[]> Named = new()
    {
        [MessageType.packet_req_link_provider_game] =
        [
            MessageType.packet_ack_link_provider_game,
            MessageType.packet_ack_overlap_provider_game,
        ],
        // The request can also combine costumes.
        [MessageType.packet_req_compound_collection_item] =
        [
            MessageType.packet_ack_compound_collection_item,
            MessageType.packet_ack_compound_costume_item,
        ],
        [MessageType.packet_req_quick_join_dungeon] = [MessageType.packet_ack_enter_dungeon],
        [MessageType.packet_req_remove_item] = [MessageType.packet_ack_removed_item, MessageType.packet_ack_updated_item_notice],
        [MessageType.packet_req_purchase_google] = [MessageType.packet_ack_purchase_goods],
        [MessageType.packet_req_purchase_apple] = [MessageType.packet_ack_purchase_goods],
        [MessageType.packet_req_purchase_onestore] = [MessageType.packet_ack_purchase_goods],
        [MessageType.packet_req_purchase_steam_start] = [MessageType.packet_ack_purchase_goods],
        [MessageType.packet_req_purchase_steam_final] = [MessageType.packet_ack_purchase_goods],
        [MessageType.packet_req_purchase_steam_cancel] = [MessageType.packet_ack_purchase_goods],
    };

    /// <summary>Whether the request is never held back. The request to get off a wyvern has the same type as mounting it, but no
    /// answer.</summary>
    public static bool IsFree(MessageType request, Record packet) =>
        Free.Contains(request) || packet is PACKET_REQ_RIDE_WYVERN { ride_on: false };

    public static bool IsAnsweredBy(MessageType request, MessageType answer) =>
        Named.TryGetValue(request, out var answers) ? answers.Contains(answer) : answer == request + 1;
}
