namespace Vandor.Client;

/// <summary>
/// What answers a request, and whether it may be asked again before that. Whatever stands in none of these lists is a deed: it is done once, and
/// answered, also when it is refused, by the message whose number follows its own.
/// </summary>
static class Requests
{
    /// <summary>Nothing of these is ever held back: each move, blow and word counts, and what has no answer would wait for nothing.</summary>
    internal static readonly HashSet<MessageType> Free =
    [
        // Each connection and each zone begins with these.
        MessageType.packet_req_auth_game,
        MessageType.packet_req_reconnect,
        MessageType.packet_req_char_list,
        MessageType.packet_req_enter_char,
        MessageType.packet_req_leave_char,
        MessageType.packet_req_sync_object_list,
        MessageType.packet_req_client_state_playable,
        // Moves, blows and words.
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
        // Its answers are counted.
        MessageType.packet_req_char_look,
        // These have no answer, or none when all went well.
        MessageType.packet_req_advise_quest,
        MessageType.packet_req_trigger_active,
        MessageType.packet_req_call_collection_item,
        MessageType.packet_req_vote_join_dungeon,
        MessageType.packet_req_enter_guild_fort,
        MessageType.packet_req_leave_guild_fort,
        MessageType.packet_req_client_log,
        MessageType.packet_req_sync_object_test,
    ];

    /// <summary>
    /// These set a state or read one, and cost nothing: on, off, on must end as on. Only the same twice in a row means the same once.
    /// </summary>
    internal static readonly HashSet<MessageType> States =
    [
        // What a hero wears, carries and has at hand.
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
        // What he has begun and can leave again.
        MessageType.packet_req_cast_move_instance,
        MessageType.packet_req_cancel_move_instance,
        MessageType.packet_req_begin_gather,
        MessageType.packet_req_end_gather,
        MessageType.packet_req_accept_quest,
        MessageType.packet_req_cancel_quest,
        // What he has chosen.
        MessageType.packet_req_update_pk_mode_type,
        MessageType.packet_req_pk_select_target,
        MessageType.packet_req_social_block_option,
        MessageType.packet_req_add_block_player,
        MessageType.packet_req_remove_block_player,
        MessageType.packet_req_add_collection_set_bookmark,
        MessageType.packet_req_remove_collection_set_bookmark,
        // His party and his guild.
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
        // What he reads.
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

    /// <summary>Those that the next number doesn't answer, or not always.</summary>
    static readonly Dictionary<MessageType, MessageType[]> Named = new()
    {
        [MessageType.packet_req_link_provider_game] =
        [
            MessageType.packet_ack_link_provider_game,
            MessageType.packet_ack_overlap_provider_game,
        ],
        // What is put together may be costumes, too.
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

    /// <summary>Whoever is in the air asks with the same message to be set down, and that has no answer of its own.</summary>
    public static bool IsFree(MessageType request, Record packet) =>
        Free.Contains(request) || packet is PACKET_REQ_RIDE_WYVERN { ride_on: false };

    public static bool IsAnsweredBy(MessageType request, MessageType answer) =>
        Named.TryGetValue(request, out var answers) ? answers.Contains(answer) : answer == request + 1;
}
