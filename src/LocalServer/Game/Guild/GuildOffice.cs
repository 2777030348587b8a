/*
 * Handles the requests by which members manage their guild: applications, emblem, texts, ranks,
 * rights, notices and name. Most of them go through OnGuild, which finds the guild, checks the
 * right with Holding, runs the change, saves and replies; changes of rank, kicks and renames do
 * these steps in handlers of their own. Ranks are compared as numbers, and a smaller number is a
 * higher rank, with the master at the top. Whether a member holds a right depends on the guild's
 * own list, which stores the lowest rank allowed for each right.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: managing a guild, for members whose rank has the right to do so. Every change is sent to all members.</summary>
sealed class GuildOffice : Feature
{
    readonly Belongings _belongings = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildFinder _guildFinder = null!;
    readonly Guilds _guilds = null!;

    /// <summary>
    /// LongestNotice also limits the guild's introduction. The limits themselves are still allowed:
    /// a text of exactly 500 characters passes.
    /// </summary>
    const int MostNotices = 3,
        LongestNotice = 500,
        LongestTitle = 40,
        HighestMinPower = 10_000_000;

    /// <summary>Handles a request that needs a right. <paramref name="change"/> makes the change, tells the members, and returns 0 or an
    /// error.</summary>
    public void OnGuild<T>(Right right, Func<int, Record> answer, Func<Player, GUILD_INFO, T, int> change)
        where T : Record, new() =>
        Routes.On<T>(
            (player, request) =>
            {
                // With an error, guild may be null, so the change runs only after a 0. The answer
                // is sent in either case, and on success only after the change has been saved.
                var error = Holding(player, right, out var guild);
                if (error == 0)
                    error = change(player, guild, request);
                // A change that returns an error isn't saved here, so it should make its checks
                // before it alters the guild.
                if (error == 0)
                    Accounts.Save();
                player.Tell(answer(error));
            }
        );

    public override void Answers()
    {
        AnswerOnRanks();
        AnswerOnNotices();
        OnGuild<PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST,
            result => new PACKET_ACK_MANAGE_JOIN_REQUEST_GUILD { result = result },
            (_, guild, request) =>
            {
                if (!GuildFinder.Applies(guild, request.char_id))
                    return Errors.NotListed;
                // Checked before the application is forgotten, so it stays in the list and can be
                // accepted once there's room.
                if (request.accept && _guilds.IsFull(guild))
                    return Errors.Full;
                // Forgotten before the next check, so the application of someone who has meanwhile
                // joined a guild disappears, although the answer is an error.
                _guildFinder.Forget(guild, request.char_id);
                if (request.accept && _guilds.GuildOf(request.char_id) is not null)
                    return Errors.Taken;
                if (request.accept && CharacterOf(request.char_id) is { } applicant)
                    _guilds.Admit(guild, applicant, GUILD_JOIN_TYPE.GUILD_JOIN_JOIN_REQUIREMENT);
                else
                    // The client lets the applicant apply again only after it has received this answer.
                    Online(request.char_id)?.Tell(new PACKET_ACK_CANCEL_JOIN_REQUEST_GUILD { guild_id = guild.guild_basic_info.guild_id });
                return 0;
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_MARK>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_MARK,
            result => new PACKET_ACK_CHANGE_GUILD_MARK { result = result },
            (player, guild, request) =>
            {
                var wanted = request.guild_mark_info;
                if (!_guilds.IsEmblem(wanted))
                    return Errors.CannotUse;
                // Paid by the player himself and not by the treasury. The price compares the old
                // emblem with the new one, so it must be worked out before the emblem is replaced.
                if (!_belongings.Pay(player, BlueTolen, PriceOfChange(guild.guild_mark_info, wanted)))
                    return Errors.TooPoor;
                guild.guild_mark_info = wanted;
                _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CHANGE_MARK, player.Character!.Name);
                _guilds.TellGuild(guild, new() { guild_mark_info = wanted });
                _guilds.ShowGuild(guild);
                return 0;
            }
        );
        OnGuild<PACKET_REQ_CHANGE_JOIN_REQUIREMENT_GUILD>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_JOIN_REQUIREMENT,
            result => new PACKET_ACK_CHANGE_JOIN_REQUIREMENT_GUILD { result = result },
            (player, guild, request) =>
            {
                var (before, asked) = (guild.guild_join_requirement_info, request.guild_join_requirement_info);
                // Values out of range are moved to the nearest limit and not refused: a level of 0
                // becomes 1, a power of -5 becomes 0. The inner Math.Max is needed because
                // Math.Clamp throws if its upper limit is below the lower one.
                var now = new GUILD_JOIN_REQUIREMENT_INFO
                {
                    min_level = Math.Clamp(asked.min_level, 1, Math.Max(1, (int)Setting("MaxLevel"))),
                    min_power = Math.Clamp(asked.min_power, 0, HighestMinPower),
                    auto_join = asked.auto_join,
                };
                guild.guild_join_requirement_info = now;
                // Limits and automatic joining are logged apart, and only if they differ from
                // before; the members are told in any case.
                if ((before.min_level, before.min_power) != (now.min_level, now.min_power))
                    _guildBooks.Write(
                        guild,
                        GUILD_LOG_TYPE.GUILD_LOG_CHANGE_JOIN_REQUIREMENT,
                        player.Character!.Name,
                        now.min_level,
                        now.min_power
                    );
                if (before.auto_join != now.auto_join)
                    _guildBooks.Write(
                        guild,
                        GUILD_LOG_TYPE.GUILD_LOG_CHANGE_ASK_JOIN_REQUEST,
                        player.Character!.Name,
                        now.auto_join ? 1 : 2
                    );
                _guilds.TellGuild(guild, new() { guild_join_requirement_info = now });
                return 0;
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_INTRODUCE>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_INTRODUCE,
            result => new PACKET_ACK_CHANGE_GUILD_INTRODUCE { result = result },
            (player, guild, request) =>
            {
                if (request.introduce_message.Length > LongestNotice)
                    return Errors.CannotUse;
                // The whole record is replaced, so the author and the time always belong to the
                // present text.
                guild.guild_introduce_info = new()
                {
                    introduce_message = request.introduce_message,
                    char_id = player.Character!.Id,
                    char_name = player.Character.Name,
                    last_update_time = Stamp,
                };
                _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CHANGE_INTRODUCE, player.Character.Name);
                _guilds.TellGuild(guild, new() { guild_introduce_info = guild.guild_introduce_info });
                return 0;
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_NAME>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME,
            result => new PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_NAME { result = result },
            (_, guild, request) =>
            {
                var name = request.grade_name_info;
                if (!Names.IsGood(name.grade_name))
                    return Errors.WrongName;
                if (!IsRank(name.grade_type))
                    return Errors.CannotUse;
                // Removing the old entry first keeps one name for each rank.
                guild.guild_member_grade_name_info_list.RemoveAll(held => held.grade_type == name.grade_type);
                guild.guild_member_grade_name_info_list.Add(name);
                _guilds.TellGuild(guild, new() { guild_member_grade_name_info = name });
                return 0;
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_AUTHORIZE>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_AUTHORIZE,
            result => new PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_AUTHORIZE { result = result },
            (_, guild, request) =>
            {
                var rights = guild.guild_member_grade_authorize_info_list;
                // One entry that isn't allowed refuses the whole request before anything has
                // changed, so rights are never set in part. For example, the right to kick can go
                // down to GUILD_MEMBER_GRADE_EXPERT and no further, and renaming ranks can't leave
                // the master.
                if (request.authorize_info_list.Exists(wanted => !MayFallTo(wanted.authorize_type, wanted.min_grade_type)))
                    return Errors.CannotUse;
                // Only rights already in the guild's list are changed; an entry for a right that
                // is missing there is passed over without an error.
                foreach (var wanted in request.authorize_info_list)
                    if (rights.Find(right => right.authorize_type == wanted.authorize_type) is { } right)
                        right.min_grade_type = wanted.min_grade_type;
                // The members get the complete list, including the rights that stayed the same.
                _guilds.TellGuild(guild, new() { guild_member_grade_authorize_info_list = { rights } });
                return 0;
            }
        );
    }

    /// <summary>
    /// Depends on the master having the smallest number and the normal member the largest. It keeps
    /// out numbers in a request that are no rank.
    /// </summary>
    static bool IsRank(Rank rank) => rank is >= Rank.GUILD_MEMBER_GRADE_MASTER and <= Rank.GUILD_MEMBER_GRADE_NORMAL;

    /// <summary>Whether a right can be given to a rank. Kicking or promoting members needs a rank above others, and the most important
    /// rights stay with the master.</summary>
    static bool MayFallTo(Right right, Rank rank) =>
        rank >= Rank.GUILD_MEMBER_GRADE_MASTER
        && rank
            <= right switch
            {
                Right.GUILD_MEMBER_GRADE_AUTHORIZE_DELEGATE_MASTER
                or Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_AUTHORIZE
                or Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME => Rank.GUILD_MEMBER_GRADE_MASTER,
                Right.GUILD_MEMBER_GRADE_AUTHORIZE_APPOINTMENT_MEMBER => Rank.GUILD_MEMBER_GRADE_COMMANDER,
                Right.GUILD_MEMBER_GRADE_AUTHORIZE_KICK_OUT => Rank.GUILD_MEMBER_GRADE_EXPERT,
                _ => Rank.GUILD_MEMBER_GRADE_NORMAL,
            };

    /// <summary>Price of a new emblem. Only the changed parts cost something; a national flag replaces all of them.</summary>
    int PriceOfChange(GUILD_MARK_INFO now, GUILD_MARK_INFO wanted)
    {
        // A new flag that is in the table is charged alone, whatever else changes. If the flag is
        // taken away or stays the same, the parts below are added up: when only the pattern
        // differs, the price is that of the pattern.
        if (now.nationalflag_id != wanted.nationalflag_id && Tables.GuildMarkTable.IsValidData(wanted.nationalflag_id))
            return _guilds.PriceOfPart(wanted.nationalflag_id);
        return (now.main_guild_mark_id == wanted.main_guild_mark_id ? 0 : _guilds.PriceOfPart(wanted.main_guild_mark_id))
            + (now.pattern_id == wanted.pattern_id ? 0 : _guilds.PriceOfPart(wanted.pattern_id))
            + (now.decoration_id == wanted.decoration_id ? 0 : _guilds.PriceOfPart(wanted.decoration_id));
    }

    void AnswerOnRanks()
    {
        // Doesn't use OnGuild, because the right needed depends on the rank asked for and the
        // answer repeats the member and the rank. So this handler has to save and reply by itself.
        Routes.On<PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE>(
            (player, request) =>
            {
                var crowns = request.grade_type == Rank.GUILD_MEMBER_GRADE_MASTER;
                var error = Holding(
                    player,
                    crowns ? Right.GUILD_MEMBER_GRADE_AUTHORIZE_DELEGATE_MASTER : Right.GUILD_MEMBER_GRADE_AUTHORIZE_APPOINTMENT_MEMBER,
                    out var guild
                );
                // The order of the condition matters: guild can be null while there is an error.
                if (error == 0 && Guilds.MemberOf(guild, request.char_id) is null)
                    error = Errors.NotListed;
                // Below gives null for a member of the same or a higher rank, and for the player
                // himself, which ends in NoRight. A player of rank 2 can move a member from 4 to
                // 3, but not to 2, nor touch another member of rank 2.
                var member = error == 0 ? Below(guild, player, request.char_id) : null;
                // A member can only promote others to ranks below his own. The exception is a master who hands over the guild.
                if (
                    error == 0
                    && (
                        member is null
                        || !IsRank(request.grade_type)
                        || !crowns && request.grade_type <= Guilds.MemberOf(guild, player.Character!.Id)!.grade_type
                    )
                )
                    error = Errors.NoRight;
                if (error == 0 && crowns)
                    _guilds.Crown(guild, member!, GUILD_MASTER_DELEGATION_TYPE.GUILD_MASTER_DELEGATION_MANUAL);
                else if (error == 0)
                {
                    // Written before the rank is changed, because the entry holds the old rank as
                    // well as the new one.
                    _guildBooks.Write(
                        guild,
                        GUILD_LOG_TYPE.GUILD_LOG_APPOINTMENT_MEMBER,
                        player.Character!.Name,
                        (long)member!.grade_type,
                        (long)request.grade_type,
                        member.char_basic_info?.char_name ?? ""
                    );
                    member.grade_type = request.grade_type;
                    _guilds.TellGuild(guild, new() { guild_member_info_list = { member } });
                }
                if (error == 0)
                    Accounts.Save();
                player.Tell(
                    new PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE
                    {
                        result = error,
                        char_id = request.char_id,
                        grade_type = request.grade_type,
                    }
                );
            }
        );
        Routes.On<PACKET_REQ_KICK_OUT_GUILD_MEMBER>(
            (player, request) =>
            {
                var error = Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_KICK_OUT, out var guild);
                var member = error == 0 ? Below(guild, player, request.char_id) : null;
                // Below returns null both for a stranger and for a member who ranks too high, so
                // MemberOf is asked again to tell NotListed from NoRight. It's reached only
                // without an error, when guild isn't null.
                var answer = new PACKET_ACK_KICK_OUT_GUILD_MEMBER
                {
                    result =
                        error != 0 ? error
                        : Guilds.MemberOf(guild, request.char_id) is null ? Errors.NotListed
                        : member is null ? Errors.NoRight
                        : 0,
                };
                // A member was found only if the right was held, so this condition is enough to
                // know that the result is 0.
                if (member is not null)
                {
                    answer.char_name = member.char_basic_info?.char_name ?? "";
                    _guilds.LeaveGuild(request.char_id, kicked: true);
                    // Sent to him directly, as he has left the guild by now and messages to its
                    // members would miss him.
                    Online(request.char_id)?.Tell(new PACKET_NTF_KICK_OUT_GUILD_MEMBER { char_id = request.char_id });
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_RENAME_GUILD>(
            (player, request) =>
            {
                var guild = _guilds.GuildOf(player);
                // Renaming isn't one of the rights that can be given to a rank: the player must be
                // the master by his id. The new name is checked last, once the player is known to
                // be allowed to change it.
                var error =
                    guild is null ? Errors.NoGuild
                    : guild.guild_basic_info.guild_master_char_id != player.Character!.Id ? Errors.NoRight
                    : _guilds.CheckGuildName(request.new_name);
                if (error == 0)
                {
                    guild!.guild_basic_info.guild_name = request.new_name;
                    Accounts.Save();
                    _guilds.TellGuild(guild, new() { guild_basic_info = guild.guild_basic_info });
                    _guilds.ShowGuild(guild);
                }
                player.Tell(new PACKET_ACK_RENAME_GUILD { result = error, new_name = request.new_name });
            }
        );
    }

    // Kinds of changes to a guild notice, as the packet numbers them.
    const int Removed = 0,
        Added = 1,
        Changed = 2;

    void AnswerOnNotices()
    {
        const Right right = Right.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_NOTIFICATION;
        // Used for new and changed notices alike. Empty texts fit, as only the length is limited.
        static bool Fits(string title, string text) => title.Length <= LongestTitle && text.Length <= LongestNotice;
        // A notice that its author has locked can only be changed by him and the guild's master.
        static bool IsLocked(GUILD_INFO guild, GUILD_NOTIFICATION_INFO notice, long charId) =>
            notice.update_option && notice.last_update_char_id != charId && guild.guild_basic_info.guild_master_char_id != charId;
        OnGuild<PACKET_REQ_ADD_GUILD_NOTIFICATION>(
            right,
            result => new PACKET_ACK_ADD_GUILD_NOTIFICATION { result = result },
            (player, guild, request) =>
            {
                if (!Fits(request.notification_title, request.notification_message))
                    return Errors.CannotUse;
                // With three notices in place a fourth is refused; one has to be removed first.
                if (guild.guild_notification_info_list.Count >= MostNotices)
                    return Errors.Full;
                // The writer and the time are left out here, because Publish fills them in before
                // the members see the notice.
                var notice = new GUILD_NOTIFICATION_INFO
                {
                    notification_id = Accounts.NewId(),
                    notification_title = request.notification_title,
                    notification_message = request.notification_message,
                    update_option = request.update_option,
                };
                guild.guild_notification_info_list.Add(notice);
                Publish(guild, notice, player.Character!, Added);
                return 0;
            }
        );
        OnGuild<PACKET_REQ_CHANGE_GUILD_NOTIFICATION>(
            right,
            result => new PACKET_ACK_CHANGE_GUILD_NOTIFICATION { result = result },
            (player, guild, request) =>
            {
                if (guild.guild_notification_info_list.Find(held => held.notification_id == request.notification_id) is not { } notice)
                    return Errors.NotListed;
                // Tested against the notice as it is held, before the request can alter
                // update_option, so nobody can lift a lock by sending the change together with an
                // unlock.
                if (IsLocked(guild, notice, player.Character!.Id))
                    return Errors.NoRight;
                if (!Fits(request.notification_title, request.notification_message))
                    return Errors.CannotUse;
                // Only the fields that the request really contains are taken over, so a request
                // with just a new title keeps the text and the lock as they were.
                if (request.notification_titleSpecified)
                    notice.notification_title = request.notification_title;
                if (request.notification_messageSpecified)
                    notice.notification_message = request.notification_message;
                if (request.update_optionSpecified)
                    notice.update_option = request.update_option;
                Publish(guild, notice, player.Character, Changed);
                return 0;
            }
        );
        OnGuild<PACKET_REQ_REMOVE_GUILD_NOTIFICATION>(
            right,
            result => new PACKET_ACK_REMOVE_GUILD_NOTIFICATION { result = result },
            (player, guild, request) =>
            {
                if (guild.guild_notification_info_list.Find(held => held.notification_id == request.notification_id) is not { } notice)
                    return Errors.NotListed;
                if (IsLocked(guild, notice, player.Character!.Id))
                    return Errors.NoRight;
                // Publish can't be used for a removal, since it would send the notice to the
                // members again. The log entry is written here, and a packet with the id tells
                // them what to drop.
                guild.guild_notification_info_list.Remove(notice);
                _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CHANGE_NOTIFICATION, player.Character.Name, Removed);
                _guilds.TellGuild(guild, new PACKET_NTF_REMOVE_GUILD_NOTIFICATION { notification_id = request.notification_id });
                return 0;
            }
        );
    }

    /// <summary>
    /// Last step of adding and changing. The writer and the time are set before the notice is sent,
    /// so members get them with it, and IsLocked later compares against this writer.
    /// </summary>
    void Publish(GUILD_INFO guild, GUILD_NOTIFICATION_INFO notice, Character writer, int how)
    {
        (notice.last_update_time, notice.last_update_char_id, notice.last_update_char_name) = (Stamp, writer.Id, writer.Name);
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CHANGE_NOTIFICATION, writer.Name, how);
        _guilds.TellGuild(guild, new() { guild_notification_info = notice });
    }

    /// <summary>Finds the player's guild and checks his right in it. Returns 0 or an error. Without a given right, being a member is
    /// enough.</summary>
    public int Holding(Player player, Right right, out GUILD_INFO guild)
    {
        // The ! only quiets the compiler: guild is null when NoGuild is returned, so callers have
        // to look at the result before they use it. A right of 0 skips the check of the rank but
        // not that of membership.
        guild = _guilds.GuildOf(player)!;
        return guild is null ? Errors.NoGuild
            : right == 0 || Holds(guild, player.Character!.Id, right) ? 0
            : Errors.NoRight;
    }

    /// <summary>
    /// A right without an entry in the list is held by nobody, not even the master. Otherwise the
    /// member's rank number must not exceed the stored one: with 3 stored, ranks 1 to 3 hold the
    /// right and 4 doesn't.
    /// </summary>
    static bool Holds(GUILD_INFO guild, long charId, Right right) =>
        guild.guild_member_grade_authorize_info_list.Find(entry => entry.authorize_type == right) is { } held
        && Guilds.MemberOf(guild, charId) is { } member
        && member.grade_type <= held.min_grade_type;

    /// <summary>
    /// Finds a member who ranks strictly lower than the player. The player must belong to this
    /// guild himself, or the ! on his own entry fails; callers make sure of it through Holding.
    /// </summary>
    static GUILD_MEMBER_INFO? Below(GUILD_INFO guild, Player player, long charId) =>
        Guilds.MemberOf(guild, charId) is { } member && member.grade_type > Guilds.MemberOf(guild, player.Character!.Id)!.grade_type
            ? member
            : null;

    /// <summary>The lowest rank that has a right in a new guild.</summary>
    public static Rank FirstRank(Right right) =>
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
