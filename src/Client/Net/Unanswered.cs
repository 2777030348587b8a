namespace Vandor.Client;

/// <summary>
/// What the server hasn't answered yet, of all that uses something up or can be done only once. Whoever taps again because nothing happens means
/// the same deed once; but while the line is down every tap would wait on its way, and each would be paid for or refused.
/// </summary>
static class Unanswered
{
    readonly record struct Request(MessageType Type, byte[] Body, double Until);

    // An answer that never comes must not lock the player out, but a line that fell silent is noticed only after 20 seconds.
    const float Patience = 25;

    /// <summary>All of them are answered whatever comes of them. A landing, for one, isn't, so a flight can't stand here.</summary>
    internal static readonly HashSet<MessageType> Once =
    [
        MessageType.packet_req_buy_goods,
        MessageType.packet_req_buy_market_item,
        MessageType.packet_req_register_market_item,
        MessageType.packet_req_cancel_market_item,
        MessageType.packet_req_collect_market_payment,
        MessageType.packet_req_exchange_contents_coin,
        MessageType.packet_req_use_item,
        MessageType.packet_req_sell_item,
        MessageType.packet_req_break_item,
        MessageType.packet_req_craft_item,
        MessageType.packet_req_move_item_storage,
        MessageType.packet_req_extend_expired_time_item,
        MessageType.packet_req_release_belong_item,
        MessageType.packet_req_reception_mail,
        MessageType.packet_req_detach_equipment_item,
        MessageType.packet_req_repair_equipment_item,
        MessageType.packet_req_level_up_equipment_item,
        MessageType.packet_req_enchant_equipment_item,
        MessageType.packet_req_option_reroll_equipment_item,
        MessageType.packet_req_upgrade_equipment_item,
        MessageType.packet_req_compose_equipment_item,
        MessageType.packet_req_exchange_equipment_item,
        MessageType.packet_req_add_socket_equipment_item,
        MessageType.packet_req_change_color_socket_equipment_item,
        MessageType.packet_req_insert_gem_socket_equipment_item,
        MessageType.packet_req_remove_gem_socket_equipment_item,
        MessageType.packet_req_level_up_gem_socket_equipment_item,
        MessageType.packet_req_compose_gem_socket_equipment_item,
        MessageType.packet_req_level_up_gem_item,
        MessageType.packet_req_compose_gem_item,
        MessageType.packet_req_add_orb_slot,
        MessageType.packet_req_detach_costume_item,
        MessageType.packet_req_magic_enhance_costume_item,
        MessageType.packet_req_compound_costume_item,
        MessageType.packet_req_detach_collection_item,
        MessageType.packet_req_upgrade_collection_item,
        MessageType.packet_req_compound_collection_item,
        MessageType.packet_req_unlock_collection_item_slot,
        MessageType.packet_req_collection_set_level_up,
        MessageType.packet_req_collection_set_double,
        MessageType.packet_req_collection_set_doubles,
        MessageType.packet_req_skill_up,
        MessageType.packet_req_mastery_stat_up,
        MessageType.packet_req_revive,
        MessageType.packet_req_teleport_to_destination,
        MessageType.packet_req_teleport_to_player,
        MessageType.packet_req_chase_wanted_coordinate,
        MessageType.packet_req_pk_curse,
        MessageType.packet_req_accept_quest,
        MessageType.packet_req_complete_quest,
        MessageType.packet_req_sweep_quest,
        MessageType.packet_req_reward_mission,
        MessageType.packet_req_rest_reward,
        MessageType.packet_req_start_dispatch_mission,
        MessageType.packet_req_cancel_dispatch_mission,
        MessageType.packet_req_reward_dispatch_mission,
        MessageType.packet_req_sweep_dungeon_reward,
        MessageType.packet_req_arena_daily_reward,
        MessageType.packet_req_pet_race_betting,
        MessageType.packet_req_create_party,
        MessageType.packet_req_leave_party,
        MessageType.packet_req_ask_friend,
        MessageType.packet_req_accept_friend,
        MessageType.packet_req_delete_friend,
        MessageType.packet_req_create_guild,
        MessageType.packet_req_join_request_guild,
        MessageType.packet_req_leave_guild,
        MessageType.packet_req_rename_guild,
        MessageType.packet_req_change_guild_mark,
        MessageType.packet_req_add_guild_notification,
        MessageType.packet_req_remove_guild_notification,
        MessageType.packet_req_build_guild_building,
        MessageType.packet_req_repair_guild_building,
        MessageType.packet_req_harvest_guild_currency,
        MessageType.packet_req_craft_guild_halidom,
        MessageType.packet_req_buy_guild_halidom_buff,
        MessageType.packet_req_grow_guild_support,
        MessageType.packet_req_select_guild_warfare_win_buff,
        MessageType.packet_req_open_guild_raid,
    ];

    static readonly List<Request> Asked = [];

    static void ForgetSession() => Asked.Clear();

    /// <summary>Whether the same has been asked and not answered. If it hasn't, it is from now on.</summary>
    public static bool IsRepeated(MessageType type, Record packet)
    {
        if (!Once.Contains(type))
            return false;
        var body = packet.ToBytes();
        Asked.RemoveAll(static request => Globals.isGameZoneZekoConnect && request.Until < Clock.Real);
        if (Asked.Exists(request => request.Type == type && request.Body.AsSpan().SequenceEqual(body)))
            return true;
        Asked.Add(new(type, body, Clock.Real + Patience));
        return false;
    }

    /// <summary>Answers come in the order of what was asked, and their numbers follow those of the requests.</summary>
    public static void Answer(MessageType type)
    {
        var first = Asked.FindIndex(request => request.Type + 1 == type);
        if (first >= 0)
            Asked.RemoveAt(first);
    }

    /// <summary>The line is back: only now the requests reach the server.</summary>
    public static void WaitAnew()
    {
        for (var i = 0; i < Asked.Count; i++)
            Asked[i] = Asked[i] with { Until = Clock.Real + Patience };
    }
}
