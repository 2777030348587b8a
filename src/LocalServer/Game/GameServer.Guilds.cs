namespace Vandor.LocalServer;

// Founding, finding, joining and leaving guilds.
public sealed partial class GameServer
{
    const int Page = 25;
    const int FoundingCost = 1000;

    void RouteGuilds()
    {
        _routes.On<PACKET_REQ_CREATE_GUILD>(
            MessageType.packet_req_create_guild,
            (player, request) =>
            {
                var me = player.Character!;
                var error = GuildOf(me.Id) is not null ? Errors.Taken : CheckGuildName(request.guild_name);
                if (error == 0 && !Pay(player, 1, FoundingCost))
                    error = Errors.TooPoor;
                player.Tell(MessageType.packet_ack_create_guild, new PACKET_ACK_CREATE_GUILD { result = error });
                if (error != 0)
                    return;
                var guild = new GUILD_INFO
                {
                    guild_basic_info = new()
                    {
                        guild_id = _game.Accounts.NewId(),
                        guild_name = request.guild_name,
                        guild_level = 1,
                        guild_exp = 0,
                        guild_master_char_id = me.Id,
                    },
                    guild_currency_info = new()
                    {
                        guild_gold = 0,
                        guild_dark_aether = 0,
                        guild_gold_harvest_amount = 0,
                        guild_aether_harvest_amount = 0,
                    },
                    guild_join_requirement_info = new()
                    {
                        min_level = 1,
                        min_power = 0,
                        auto_join = request.guild_join_requiredment_type == GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO,
                    },
                    guild_mark_info = request.guild_mark_info,
                    guild_warfare_info = new(),
                };
                foreach (var right in Enum.GetValues<Right>())
                    if (right != Right.GUILD_MEMBER_GRADE_AUTHORIZE_NONE)
                        guild.guild_member_grade_authorize_info_list.Add(
                            new() { authorize_type = right, min_grade_type = FirstRank(right) }
                        );
                foreach (var building in Enum.GetValues<GUILD_BUILDING_TYPE>())
                    if (building != 0)
                        guild.guild_building_info_list.Add(
                            new() { guild_building_type = building, guild_building_level = (int)building == 1 ? 1 : 0 }
                        );
                guild.guild_member_info_list.Add(
                    new()
                    {
                        char_id = me.Id,
                        grade_type = Rank.GUILD_MEMBER_GRADE_MASTER,
                        join_time = Stamp,
                    }
                );
                _game.Accounts.Guilds.Add(guild);
                _game.Accounts.Save();
                player.Tell(MessageType.packet_ack_guild_info, new PACKET_ACK_GUILD_INFO { guild_info = Known(guild) });
                TellGuild(guild, new() { guild_basic_info = guild.guild_basic_info });
                ShowGuild(player, guild);
            }
        );
        _routes.On<PACKET_REQ_RECOMMEND_GUILD>(
            MessageType.packet_req_recommend_guild,
            (player, request) =>
            {
                var answer = new PACKET_ACK_RECOMMEND_GUILD { page_number = request.page_number };
                answer.guild_recommend_info_list.AddRange(
                    _game.Accounts.Guilds.Skip(Math.Max(0, request.page_number) * Page).Take(Page).Select(Advertise)
                );
                answer.request_guild_id_list.AddRange(
                    _game
                        .Accounts.Guilds.Where(guild => Applies(guild, player.Character!.Id))
                        .Select(guild => guild.guild_basic_info.guild_id)
                );
                player.Tell(MessageType.packet_ack_recommend_guild, answer);
            }
        );
        _routes.On<PACKET_REQ_SEARCH_GUILD>(
            MessageType.packet_req_search_guild,
            (player, request) =>
            {
                var answer = new PACKET_ACK_SEARCH_GUILD { page_number = 0 };
                answer.guild_recommend_info_list.AddRange(
                    _game
                        .Accounts.Guilds.Where(guild =>
                            guild.guild_basic_info.guild_name.Contains(request.guild_name, StringComparison.OrdinalIgnoreCase)
                        )
                        .Take(Page)
                        .Select(Advertise)
                );
                player.Tell(MessageType.packet_ack_search_guild, answer);
            }
        );
        _routes.On<PACKET_REQ_RECOMMEND_GUILD_DETAIL_INFO>(
            MessageType.packet_req_recommend_guild_detail_info,
            (player, request) =>
            {
                var answer = new PACKET_ACK_RECOMMEND_GUILD_DETAIL_INFO { result = Errors.Nobody };
                if (GuildBy(request.guild_id) is { } guild)
                    (answer.result, answer.guild_recommend_detail_info) = (
                        0,
                        new()
                        {
                            guild_id = request.guild_id,
                            guild_introduce_message = guild.guild_introduce_info?.introduce_message ?? "",
                            guild_hall_level = HallLevel(guild),
                        }
                    );
                player.Tell(MessageType.packet_ack_recommend_guild_detail_info, answer);
            }
        );
        _routes.On<PACKET_REQ_RECOMMEND_GUILD_MEMBER_LIST>(
            MessageType.packet_req_recommend_guild_member_list,
            (player, request) =>
            {
                var answer = new PACKET_ACK_RECOMMEND_GUILD_MEMBER_LIST { result = Errors.Nobody };
                if (GuildBy(request.guild_id) is { } guild)
                {
                    answer.result = 0;
                    answer.guild_member_info_list.AddRange(Known(guild).guild_member_info_list);
                    answer.guild_member_grade_name_info.AddRange(guild.guild_member_grade_name_info_list);
                }
                player.Tell(MessageType.packet_ack_recommend_guild_member_list, answer);
            }
        );
        _routes.On<PACKET_REQ_JOIN_REQUEST_GUILD>(
            MessageType.packet_req_join_request_guild,
            (player, request) =>
            {
                var (me, guild) = (player.Character!, GuildBy(request.guild_id));
                var terms = guild?.guild_join_requirement_info;
                var error =
                    guild is null ? Errors.Nobody
                    : GuildOf(me.Id) is not null || Applies(guild, me.Id) ? Errors.Taken
                    : IsFull(guild) ? Errors.Full
                    : me.Level < terms!.min_level || PowerOf(me) < terms.min_power ? Errors.NoRight
                    : 0;
                var answer = new PACKET_ACK_JOIN_REQUEST_GUILD { result = error };
                if (error == 0)
                    (answer.guild_id, answer.guild_name, answer.is_auto_join) = (
                        request.guild_id,
                        guild!.guild_basic_info.guild_name,
                        terms!.auto_join
                    );
                player.Tell(MessageType.packet_ack_join_request_guild, answer);
                if (error != 0)
                    return;
                if (terms!.auto_join)
                {
                    Admit(guild!, me);
                    return;
                }
                var asked = new GUILD_JOIN_REQUEST_PLAYER_INFO { char_basic_info = BasicsOf(me), request_time = Stamp };
                guild!.guild_join_request_player_info_list.Add(asked);
                TellGuild(guild, new() { guild_join_request_player_info = asked });
            }
        );
        _routes.On<PACKET_REQ_CANCEL_JOIN_REQUEST_GUILD>(
            MessageType.packet_req_cancel_join_request_guild,
            (player, request) =>
            {
                var guild = GuildBy(request.guild_id);
                var asked = guild is not null && Forget(guild, player.Character!.Id);
                player.Tell(
                    MessageType.packet_ack_cancel_join_request_guild,
                    new PACKET_ACK_CANCEL_JOIN_REQUEST_GUILD { result = asked ? 0 : Errors.Nobody, guild_id = request.guild_id }
                );
            }
        );
        _routes.On<PACKET_REQ_INVITE_GUILD>(
            MessageType.packet_req_invite_guild,
            (player, request) =>
            {
                var (guild, guest) = (Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_INVITE), Online(request.char_name));
                var error =
                    guild is null ? Errors.NoRight
                    : guest is null ? Errors.Nobody
                    : GuildOf(guest.Character!.Id) is not null ? Errors.Taken
                    : IsFull(guild) ? Errors.Full
                    : guest.Character.Blocked.ContainsKey(player.Character!.Id) ? Errors.Declines
                    : 0;
                player.Tell(MessageType.packet_ack_invite_guild, new PACKET_ACK_INVITE_GUILD { result = error });
                if (error != 0)
                    return;
                var id = guild!.guild_basic_info.guild_id;
                guest!.Invitations[id] = Now + InvitationLife;
                guest.Tell(
                    MessageType.packet_ack_invite_guild,
                    new PACKET_ACK_INVITE_GUILD { guild_id = id, guild_name = guild.guild_basic_info.guild_name }
                );
            }
        );
        _routes.On<PACKET_REQ_ACCEPT_INVITE_GUILD>(
            MessageType.packet_req_accept_invite_guild,
            (player, request) =>
            {
                var guild = player.Invitations.Remove(request.guild_id, out var until) && until > Now ? GuildBy(request.guild_id) : null;
                var error =
                    guild is null ? Errors.Nobody
                    : !request.accept ? 0
                    : GuildOf(player.Character!.Id) is not null ? Errors.Taken
                    : IsFull(guild) ? Errors.Full
                    : 0;
                player.Tell(MessageType.packet_ack_accept_invite_guild, new PACKET_ACK_ACCEPT_INVITE_GUILD { result = error });
                if (error == 0 && request.accept)
                    Admit(guild!, player.Character!);
            }
        );
        _routes.On<PACKET_REQ_LEAVE_GUILD>(
            MessageType.packet_req_leave_guild,
            (player, _) =>
            {
                var (id, guild) = (player.Character!.Id, GuildOf(player.Character.Id));
                // A master first hands his guild on, unless he is the last.
                var allowed =
                    guild is not null && (guild.guild_basic_info.guild_master_char_id != id || guild.guild_member_info_list.Count == 1);
                player.Tell(MessageType.packet_ack_leave_guild, new PACKET_ACK_LEAVE_GUILD { result = allowed ? 0 : Errors.NoRight });
                if (allowed)
                    LeaveGuild(id);
            }
        );
        _routes.On<PACKET_REQ_REFERENCE_GUILD_INFO>(
            MessageType.packet_req_reference_guild_info,
            (player, request) =>
            {
                var answer = new PACKET_ACK_REFERENCE_GUILD_INFO { result = Errors.Nobody };
                if (GuildBy(request.guild_id) is { } guild)
                {
                    (answer.result, answer.guild_basic_info, answer.guild_mark_info, answer.guild_join_requirement_info) = (
                        0,
                        guild.guild_basic_info,
                        guild.guild_mark_info,
                        guild.guild_join_requirement_info
                    );
                    answer.guild_master_info = Known(MemberOf(guild, guild.guild_basic_info.guild_master_char_id)!);
                    answer.guild_introduce_message = guild.guild_introduce_info?.introduce_message ?? "";
                    (answer.total_member_count, answer.max_member_count, answer.guild_hall_level) = (
                        guild.guild_member_info_list.Count,
                        Room(guild),
                        HallLevel(guild)
                    );
                }
                player.Tell(MessageType.packet_ack_reference_guild_info, answer);
            }
        );
    }

    GUILD_INFO? GuildBy(long id) => _game.Accounts.Guilds.Find(guild => guild.guild_basic_info.guild_id == id);

    GUILD_INFO? GuildOf(long charId) => _game.Accounts.Guilds.Find(guild => MemberOf(guild, charId) is not null);

    static GUILD_MEMBER_INFO? MemberOf(GUILD_INFO guild, long charId) =>
        guild.guild_member_info_list.Find(member => member.char_id == charId);

    static bool Applies(GUILD_INFO guild, long charId) =>
        guild.guild_join_request_player_info_list.Exists(request => request.char_basic_info.char_id == charId);

    static int HallLevel(GUILD_INFO guild) =>
        guild.guild_building_info_list.Find(building => (int)building.guild_building_type == 1)?.guild_building_level ?? 1;

    int Room(GUILD_INFO guild) => Tables.GuildBuildingTable.TryGetData(1, HallLevel(guild))?.Value ?? 20;

    bool IsFull(GUILD_INFO guild) => guild.guild_member_info_list.Count >= Room(guild);

    int CheckGuildName(string name) =>
        !GoodName().IsMatch(name) ? Errors.WrongName
        : _game.Accounts.Guilds.Exists(guild => string.Equals(guild.guild_basic_info.guild_name, name, StringComparison.OrdinalIgnoreCase))
            ? Errors.NameTaken
        : 0;

    GUILD_RECOMMEND_INFO Advertise(GUILD_INFO guild) =>
        new()
        {
            guild_basic_info = guild.guild_basic_info,
            guild_join_requirement_info = guild.guild_join_requirement_info,
            guild_mark_info = guild.guild_mark_info,
            total_member_count = guild.guild_member_info_list.Count,
            max_member_count = Room(guild),
            guild_ranking = _game.Accounts.Guilds.IndexOf(guild) + 1,
        };

    /// <summary>With what is known of its members now.</summary>
    GUILD_INFO Known(GUILD_INFO guild)
    {
        foreach (var member in guild.guild_member_info_list)
            Known(member);
        return guild;
    }

    GUILD_MEMBER_INFO Known(GUILD_MEMBER_INFO member)
    {
        if (CharacterOf(member.char_id) is { } character)
            (member.char_basic_info, member.online, member.logout_time) = (
                BasicsOf(character),
                Online(character.Id) is not null,
                character.LastLogout
            );
        return member;
    }

    void TellGuild(GUILD_INFO guild, GUILD_SYNC_INFO news, long except = 0) =>
        TellGuild(guild, MessageType.packet_ntf_guild_sync_info, new PACKET_NTF_GUILD_SYNC_INFO { guild_sync_info = news }, except);

    void TellGuild(GUILD_INFO guild, MessageType type, Record record, long except = 0)
    {
        foreach (var member in guild.guild_member_info_list)
            if (member.char_id != except)
                Online(member.char_id)?.Tell(type, record);
    }

    static void ShowGuild(Player player, GUILD_INFO? guild)
    {
        var told = new PACKET_NTF_OBJECT_GUILD
        {
            object_id = player.ObjectId,
            guild_id = 0,
            guild_name = "",
        };
        if (guild is not null)
            (told.guild_id, told.guild_name, told.guild_mark_info) = (
                guild.guild_basic_info.guild_id,
                guild.guild_basic_info.guild_name,
                guild.guild_mark_info
            );
        player.Zone?.Tell(MessageType.packet_ntf_object_guild, told);
    }

    static bool Forget(GUILD_INFO guild, long charId) =>
        guild.guild_join_request_player_info_list.RemoveAll(request => request.char_basic_info.char_id == charId) > 0;

    void Admit(GUILD_INFO guild, Character character)
    {
        foreach (var other in _game.Accounts.Guilds)
            Forget(other, character.Id);
        var member = new GUILD_MEMBER_INFO
        {
            char_id = character.Id,
            grade_type = Rank.GUILD_MEMBER_GRADE_NORMAL,
            join_time = Stamp,
        };
        guild.guild_member_info_list.Add(member);
        _game.Accounts.Save();
        TellGuild(guild, new() { guild_member_info_list = { Known(member) } }, except: character.Id);
        if (Online(character.Id) is not { } player)
            return;
        player.Tell(MessageType.packet_ack_join_guild, new PACKET_ACK_JOIN_GUILD { guild_info = Known(guild) });
        ShowGuild(player, guild);
    }

    /// <summary>Whoever goes for good. The next in rank follows a master; a guild without members is none.</summary>
    void LeaveGuild(long charId, bool kicked = false)
    {
        if (GuildOf(charId) is not { } guild)
            return;
        guild.guild_member_info_list.RemoveAll(member => member.char_id == charId);
        if (kicked)
            TellGuild(guild, MessageType.packet_ntf_kick_out_guild_member, new PACKET_NTF_KICK_OUT_GUILD_MEMBER { char_id = charId });
        else
            TellGuild(guild, MessageType.packet_ntf_leave_guild, new PACKET_NTF_LEAVE_GUILD { char_id = charId });
        if (guild.guild_member_info_list.Count == 0)
            _game.Accounts.Guilds.Remove(guild);
        else if (guild.guild_basic_info.guild_master_char_id == charId)
            Crown(guild, guild.guild_member_info_list.MinBy(member => (member.grade_type, member.join_time))!);
        _game.Accounts.Save();
        if (Online(charId) is { } gone)
            ShowGuild(gone, null);
    }

    void Crown(GUILD_INFO guild, GUILD_MEMBER_INFO heir)
    {
        var changed = new GUILD_SYNC_INFO { guild_basic_info = guild.guild_basic_info, guild_member_info_list = { heir } };
        if (MemberOf(guild, guild.guild_basic_info.guild_master_char_id) is { } before)
        {
            before.grade_type = Rank.GUILD_MEMBER_GRADE_ELDER;
            changed.guild_member_info_list.Add(before);
        }
        heir.grade_type = Rank.GUILD_MEMBER_GRADE_MASTER;
        guild.guild_basic_info.guild_master_char_id = heir.char_id;
        TellGuild(guild, changed);
    }
}
