namespace Vandor.LocalServer;

// What those may do in a guild who hold a right to it. All members hear of every change.
public sealed partial class GameServer
{
    const int MostNotices = 20,
        LongestNotice = 500;

    /// <summary>A change by whoever holds the right; it returns what is new, or nothing when it can't be.</summary>
    void OnGuild<T>(MessageType type, Right right, Func<int, Record> answer, Func<Player, GUILD_INFO, T, GUILD_SYNC_INFO?> change)
        where T : Record, new() =>
        _routes.On<T>(
            type,
            (player, request) =>
            {
                var guild = Holding(player, right);
                var news = guild is null ? null : change(player, guild, request);
                player.Tell(type + 1, answer(news is null ? Errors.NoRight : 0));
                if (news is null)
                    return;
                _game.Accounts.Save();
                TellGuild(guild!, news);
            }
        );

    void RouteGuildOffice()
    {
        OnGuild<PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD>(
            MessageType.packet_req_manage_join_request_guild,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST,
            result => new PACKET_ACK_MANAGE_JOIN_REQUEST_GUILD { result = result },
            (_, guild, request) =>
            {
                if (
                    !Applies(guild, request.char_id)
                    || request.accept && IsFull(guild)
                    || CharacterOf(request.char_id) is not { } applicant
                )
                    return null;
                Forget(guild, request.char_id);
                TellGuild(
                    guild,
                    MessageType.packet_ntf_cancel_join_request_guild,
                    new PACKET_NTF_CANCEL_JOIN_REQUEST_GUILD { char_id = request.char_id }
                );
                if (request.accept)
                    Admit(guild, applicant);
                return new();
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_MARK>(
            MessageType.packet_req_change_guild_mark,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_MARK,
            result => new PACKET_ACK_CHANGE_GUILD_MARK { result = result },
            (player, guild, request) =>
            {
                var (now, wanted) = (guild.guild_mark_info, request.guild_mark_info);
                var price = new[]
                {
                    (now.main_guild_mark_id, wanted.main_guild_mark_id),
                    (now.pattern_id, wanted.pattern_id),
                    (now.decoration_id, wanted.decoration_id),
                    (now.nationalflag_id, wanted.nationalflag_id),
                }
                    .Where(part => part.Item1 != part.Item2)
                    .Sum(part => Tables.GuildMarkTable.TryGetData(part.Item2)?.TolenCost ?? 0);
                if (!Pay(player, 2, price))
                    return null;
                guild.guild_mark_info = wanted;
                foreach (var member in Playing.Where(other => MemberOf(guild, other.Character!.Id) is not null))
                    ShowGuild(member, guild);
                return new() { guild_mark_info = wanted };
            }
        );
        OnGuild<PACKET_REQ_CHANGE_JOIN_REQUIREMENT_GUILD>(
            MessageType.packet_req_change_join_requirement_guild,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_JOIN_REQUIREMENT,
            result => new PACKET_ACK_CHANGE_JOIN_REQUIREMENT_GUILD { result = result },
            (_, guild, request) =>
                new() { guild_join_requirement_info = guild.guild_join_requirement_info = request.guild_join_requirement_info }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_INTRODUCE>(
            MessageType.packet_req_change_guild_introduce,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_INTRODUCE,
            result => new PACKET_ACK_CHANGE_GUILD_INTRODUCE { result = result },
            (player, guild, request) =>
                request.introduce_message.Length > LongestNotice
                    ? null
                    : new()
                    {
                        guild_introduce_info = guild.guild_introduce_info =
                            new()
                            {
                                introduce_message = request.introduce_message,
                                char_id = player.Character!.Id,
                                char_name = player.Character.Name,
                                last_update_time = Stamp,
                            },
                    }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_NAME>(
            MessageType.packet_req_change_guild_member_grade_name,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME,
            result => new PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_NAME { result = result },
            (_, guild, request) =>
            {
                if (!GoodName().IsMatch(request.grade_name_info.grade_name))
                    return null;
                guild.guild_member_grade_name_info_list.RemoveAll(name => name.grade_type == request.grade_name_info.grade_type);
                guild.guild_member_grade_name_info_list.Add(request.grade_name_info);
                return new() { guild_member_grade_name_info = request.grade_name_info };
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_AUTHORIZE>(
            MessageType.packet_req_change_guild_member_grade_authorize,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_AUTHORIZE,
            result => new PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_AUTHORIZE { result = result },
            (_, guild, request) =>
            {
                foreach (var wanted in request.authorize_info_list)
                    if (
                        wanted.min_grade_type != Rank.GUILD_MEMBER_GRADE_NONE
                        && guild.guild_member_grade_authorize_info_list.Find(right => right.authorize_type == wanted.authorize_type)
                            is { } right
                    )
                        right.min_grade_type = wanted.min_grade_type;
                return new() { guild_member_grade_authorize_info_list = { guild.guild_member_grade_authorize_info_list } };
            }
        );
    }

    void RouteRanks()
    {
        _routes.On<PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE>(
            MessageType.packet_req_change_guild_member_grade,
            (player, request) =>
            {
                var crowns = request.grade_type == Rank.GUILD_MEMBER_GRADE_MASTER;
                var guild = Holding(
                    player,
                    crowns ? Right.GUILD_MEMBER_GRADE_AUTHORIZE_DELEGATE_MASTER : Right.GUILD_MEMBER_GRADE_AUTHORIZE_APPOINTMENT_MEMBER
                );
                var member = guild is null ? null : Below(guild, player, request.char_id);
                // Nobody lifts another to his own height, but a master who steps down.
                var allowed =
                    member is not null
                    && request.grade_type != Rank.GUILD_MEMBER_GRADE_NONE
                    && (crowns || request.grade_type > MemberOf(guild!, player.Character!.Id)!.grade_type);
                player.Tell(
                    MessageType.packet_ack_change_guild_member_grade,
                    new PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE
                    {
                        result = allowed ? 0 : Errors.NoRight,
                        char_id = request.char_id,
                        grade_type = request.grade_type,
                    }
                );
                if (!allowed)
                    return;
                if (crowns)
                    Crown(guild!, member!);
                else
                {
                    member!.grade_type = request.grade_type;
                    TellGuild(guild!, new() { guild_member_info_list = { member } });
                }
                _game.Accounts.Save();
            }
        );
        _routes.On<PACKET_REQ_KICK_OUT_GUILD_MEMBER>(
            MessageType.packet_req_kick_out_guild_member,
            (player, request) =>
            {
                var member = Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_KICK_OUT) is { } guild
                    ? Below(guild, player, request.char_id)
                    : null;
                var answer = new PACKET_ACK_KICK_OUT_GUILD_MEMBER { result = member is null ? Errors.NoRight : 0 };
                if (member is not null)
                    answer.char_name = CharacterOf(request.char_id)?.Name ?? "";
                player.Tell(MessageType.packet_ack_kick_out_guild_member, answer);
                if (member is null)
                    return;
                LeaveGuild(request.char_id, kicked: true);
                Online(request.char_id)?.Tell(MessageType.packet_ack_leave_guild, new PACKET_ACK_LEAVE_GUILD());
            }
        );
        _routes.On<PACKET_REQ_RENAME_GUILD>(
            MessageType.packet_req_rename_guild,
            (player, request) =>
            {
                var guild = GuildOf(player.Character!.Id);
                var error =
                    guild?.guild_basic_info.guild_master_char_id != player.Character.Id ? Errors.NoRight : CheckGuildName(request.new_name);
                player.Tell(
                    MessageType.packet_ack_rename_guild,
                    new PACKET_ACK_RENAME_GUILD { result = error, new_name = request.new_name }
                );
                if (error != 0)
                    return;
                guild!.guild_basic_info.guild_name = request.new_name;
                _game.Accounts.Save();
                TellGuild(guild, new() { guild_basic_info = guild.guild_basic_info }, except: player.Character.Id);
                foreach (var member in Playing.Where(other => MemberOf(guild, other.Character!.Id) is not null))
                    ShowGuild(member, guild);
            }
        );
    }

    void RouteNotices()
    {
        const Right right = Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_NOTIFICATION;
        static bool Fits(string title, string text) => title.Length <= LongestLine && text.Length <= LongestNotice;
        OnGuild<PACKET_REQ_ADD_GUILD_NOTIFICATION>(
            MessageType.packet_req_add_guild_notification,
            right,
            result => new PACKET_ACK_ADD_GUILD_NOTIFICATION { result = result },
            (player, guild, request) =>
            {
                if (
                    guild.guild_notification_info_list.Count >= MostNotices
                    || !Fits(request.notification_title, request.notification_message)
                )
                    return null;
                var notice = Signed(
                    new()
                    {
                        notification_id = _game.Accounts.NewId(),
                        notification_title = request.notification_title,
                        notification_message = request.notification_message,
                        update_option = request.update_option,
                    },
                    player
                );
                guild.guild_notification_info_list.Add(notice);
                return new() { guild_notification_info = notice };
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_NOTIFICATION>(
            MessageType.packet_req_change_guild_notification,
            right,
            result => new PACKET_ACK_CHANGE_GUILD_NOTIFICATION { result = result },
            (player, guild, request) =>
            {
                if (
                    guild.guild_notification_info_list.Find(notice => notice.notification_id == request.notification_id) is not { } notice
                    || !Fits(request.notification_title, request.notification_message)
                )
                    return null;
                if (request.notification_titleSpecified)
                    notice.notification_title = request.notification_title;
                if (request.notification_messageSpecified)
                    notice.notification_message = request.notification_message;
                if (request.update_optionSpecified)
                    notice.update_option = request.update_option;
                return new() { guild_notification_info = Signed(notice, player) };
            }
        );
        OnGuild<PACKET_REQ_REMOVE_GUILD_NOTIFICATION>(
            MessageType.packet_req_remove_guild_notification,
            right,
            result => new PACKET_ACK_REMOVE_GUILD_NOTIFICATION { result = result },
            (_, guild, request) =>
            {
                if (guild.guild_notification_info_list.RemoveAll(notice => notice.notification_id == request.notification_id) == 0)
                    return null;
                TellGuild(
                    guild,
                    MessageType.packet_ntf_remove_guild_notification,
                    new PACKET_NTF_REMOVE_GUILD_NOTIFICATION { notification_id = request.notification_id }
                );
                return new();
            }
        );
    }

    static GUILD_NOTIFICATION_INFO Signed(GUILD_NOTIFICATION_INFO notice, Player player)
    {
        (notice.last_update_time, notice.last_update_char_id, notice.last_update_char_name) = (
            Stamp,
            player.Character!.Id,
            player.Character.Name
        );
        return notice;
    }

    /// <summary>Somebody's guild, when his rank there holds a right.</summary>
    GUILD_INFO? Holding(Player player, Right right) =>
        GuildOf(player.Character!.Id) is { } guild
        && guild.guild_member_grade_authorize_info_list.Find(entry => entry.authorize_type == right) is { } held
        && MemberOf(guild, player.Character.Id)!.grade_type <= held.min_grade_type
            ? guild
            : null;

    static GUILD_MEMBER_INFO? Below(GUILD_INFO guild, Player player, long charId) =>
        MemberOf(guild, charId) is { } member && member.grade_type > MemberOf(guild, player.Character!.Id)!.grade_type ? member : null;

    /// <summary>How high one must stand for a right in a new guild.</summary>
    static Rank FirstRank(Right right) =>
        right switch
        {
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_DELEGATE_MASTER
            or Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_AUTHORIZE
            or Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME
            or Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_MARK => Rank.GUILD_MEMBER_GRADE_MASTER,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_INVITE => Rank.GUILD_MEMBER_GRADE_EXPERT,
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST or Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_NOTIFICATION =>
                Rank.GUILD_MEMBER_GRADE_COMMANDER,
            _ => Rank.GUILD_MEMBER_GRADE_ELDER,
        };
}
