/*
 * Answers players who look for a guild and handles their applications. Listings rank the saved
 * guilds, filter them, cut the result to a page and turn each guild into an advertisement. An
 * application passes MayJoin and is then either admitted at once or stored in the guild's own
 * request list, which is the state that the listings, the checks and the withdrawals share.
 * GuildFolk's bots use the same rules: they pick applicants with MayJoin and send the same join
 * and cancel requests as players.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: searching for guilds, and applying to one.</summary>
sealed class GuildFinder : Feature
{
    readonly Guilds _guilds = null!;
    readonly Rankings _rankings = null!;
    readonly Stats _stats = null!;

    /// <summary>
    /// Both the ranked list and the name search are cut to this size, but only the ranked list can
    /// be paged further.
    /// </summary>
    const int GuildsPerPage = 25;

    public override void Answers()
    {
        // The requested type picks the filter. Recommendations leave out full guilds and those
        // whose terms the hero misses, while the auto-join list checks only the flag, so a full
        // guild can appear there. A type without its own case lists all guilds.
        Routes.On<PACKET_REQ_RECOMMEND_GUILD>(
            (player, request) =>
            {
                var me = player.Character!;
                var answer = new PACKET_ACK_RECOMMEND_GUILD { page_number = request.page_number };
                // Filtering comes before paging, so pages count matching guilds only: page 0 holds
                // the first 25 and page 2 skips 50. A negative page is treated as page 0. The
                // product is a long and is capped before the cast, so page 100,000,000 skips
                // int.MaxValue guilds and comes back empty instead of wrapping to a negative
                // number.
                answer.guild_recommend_info_list.AddRange(
                    Ranked()
                        .Where(guild =>
                            request.guild_recommend_type switch
                            {
                                GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_RECOMMEND => !_guilds.IsFull(guild) && Suits(guild, me),
                                GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_AUTO_JOIN => guild.guild_join_requirement_info.auto_join,
                                GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_JOIN_REQUEST => Applies(guild, me.Id),
                                _ => true,
                            }
                        )
                        .Skip((int)Math.Min(int.MaxValue, Math.Max(0L, request.page_number) * GuildsPerPage))
                        .Take(GuildsPerPage)
                        .Select(Advertise)
                );
                // This list ignores the filter and the page, so it names every guild the hero is
                // waiting for, in the order of Accounts.Guilds and not by rank.
                if (request.need_request_guild_id_list)
                    answer.request_guild_id_list.AddRange(
                        Accounts.Guilds.Where(guild => Applies(guild, me.Id)).Select(guild => guild.guild_basic_info.guild_id)
                    );
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_SEARCH_GUILD>(
            (player, request) =>
            {
                // A search has a single page: matches beyond the 25 best ranked are dropped, and
                // the player has to type a longer name to reach them.
                var answer = new PACKET_ACK_SEARCH_GUILD { page_number = 0 };
                answer.guild_recommend_info_list.AddRange(
                    Ranked()
                        .Where(guild => guild.guild_basic_info.guild_name.Contains(request.guild_name, StringComparison.OrdinalIgnoreCase))
                        .Take(GuildsPerPage)
                        .Select(Advertise)
                );
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_RECOMMEND_GUILD_DETAIL_INFO>(
            (player, request) =>
            {
                // The answer starts as a failure and turns into success only if the guild is
                // found, so an unknown id still gets a reply.
                var answer = new PACKET_ACK_RECOMMEND_GUILD_DETAIL_INFO { result = Errors.NotListed };
                if (_guilds.GuildBy(request.guild_id) is { } guild)
                    (answer.result, answer.guild_recommend_detail_info) = (
                        0,
                        new()
                        {
                            guild_id = request.guild_id,
                            guild_introduce_message = GuildFolk.IntroductionOf(guild, player),
                            guild_hall_level = Guilds.HallLevel(guild),
                        }
                    );
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_RECOMMEND_GUILD_MEMBER_LIST>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_RECOMMEND_GUILD_MEMBER_LIST { result = Errors.NotListed };
                if (_guilds.GuildBy(request.guild_id) is { } guild)
                {
                    answer.result = 0;
                    answer.guild_member_info_list.AddRange(_guilds.Known(guild, player).guild_member_info_list);
                    answer.guild_member_grade_name_info.AddRange(guild.guild_member_grade_name_info_list);
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_REFERENCE_GUILD_INFO>(
            (player, request) =>
                player.Tell(
                    _guilds.GuildBy(request.guild_id) is not { } guild
                        ? new() { result = Errors.NotListed }
                        : new PACKET_ACK_REFERENCE_GUILD_INFO
                        {
                            guild_basic_info = guild.guild_basic_info,
                            guild_master_info = _guilds
                                .Known(guild, player)
                                .guild_member_info_list.Find(member =>
                                    member.grade_type == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER
                                )!,
                            guild_join_requirement_info = guild.guild_join_requirement_info,
                            guild_mark_info = guild.guild_mark_info,
                            guild_introduce_message = GuildFolk.IntroductionOf(guild, player),
                            total_member_count = guild.guild_member_info_list.Count,
                            max_member_count = _guilds.Room(guild),
                            guild_hall_level = Guilds.HallLevel(guild),
                        }
                )
        );
        Routes.On<PACKET_REQ_JOIN_REQUEST_GUILD>(AskToJoin);
        Routes.On<PACKET_REQ_CANCEL_JOIN_REQUEST_GUILD>(
            (player, request) =>
            {
                var guild = _guilds.GuildBy(request.guild_id);
                // Forget both removes the application and reports whether there was one, so a
                // second cancel gets NotListed and causes no save.
                var asked = guild is not null && Forget(guild, player.Character!.Id);
                player.Tell(
                    new PACKET_ACK_CANCEL_JOIN_REQUEST_GUILD { result = asked ? 0 : Errors.NotListed, guild_id = request.guild_id }
                );
                if (asked)
                    Accounts.Save();
            }
        );
    }

    /// <summary>
    /// The guild's id, name and auto-join flag are filled in only on success; a refusal carries
    /// just the error code.
    /// </summary>
    void AskToJoin(Player player, PACKET_REQ_JOIN_REQUEST_GUILD request)
    {
        var (me, guild) = (player.Character!, _guilds.GuildBy(request.guild_id));
        var error = guild is null ? Errors.NotListed : MayJoin(guild, me);
        var answer = new PACKET_ACK_JOIN_REQUEST_GUILD { result = error };
        if (error == 0)
            (answer.guild_id, answer.guild_name, answer.is_auto_join) = (
                request.guild_id,
                guild!.guild_basic_info.guild_name,
                guild.guild_join_requirement_info.auto_join
            );
        player.Tell(answer);
        // Applying comes after the answer, so the player has his result before Admit or the notice
        // to the guild sends anything.
        if (error == 0)
            Apply(guild!, me);
    }

    public override void ClockSetBack()
    {
        // Bots accept an applicant once Stamp minus request_time reaches 30. If the clock went
        // back by 1000, an unadjusted new application would stand at -1000 and wait 1030 instead.
        foreach (var asked in Accounts.Guilds.SelectMany(static guild => guild.guild_join_request_player_info_list))
            asked.request_time = NoLater(asked.request_time);
    }

    /// <summary>
    /// Returns 0 if the hero may apply, else the error of the first check that fails. The order
    /// decides what he is told: a hero below the level of a full guild gets Full, not TermsUnmet.
    /// </summary>
    public int MayJoin(GUILD_INFO guild, Character character) =>
        _guilds.GuildOf(character.Id) is not null ? Errors.Taken
        : Applies(guild, character.Id) ? Errors.DoneAlready
        : _guilds.IsFull(guild) ? Errors.Full
        : !Suits(guild, character) ? Errors.TermsUnmet
        : 0;

    /// <summary>
    /// Both limits are inclusive and both must be met. With terms of level 20 and power 2500, a
    /// level 20 hero with power 2499 is refused.
    /// </summary>
    bool Suits(GUILD_INFO guild, Character character) =>
        character.Level >= guild.guild_join_requirement_info.min_level
        && _stats.PowerOf(character) >= guild.guild_join_requirement_info.min_power;

    /// <summary>Adds a hero to a guild at once if it accepts everybody, else to its list of applicants.</summary>
    void Apply(GUILD_INFO guild, Character character)
    {
        // An open guild takes the hero directly, without an entry in the request list or a notice
        // of an application.
        if (guild.guild_join_requirement_info.auto_join)
        {
            _guilds.Admit(guild, character, GUILD_JOIN_TYPE.GUILD_JOIN_JOIN_REQUIREMENT);
            return;
        }
        var asked = new GUILD_JOIN_REQUEST_PLAYER_INFO { char_basic_info = Characters.BasicsOf(character), request_time = Stamp };
        guild.guild_join_request_player_info_list.Add(asked);
        Accounts.Save();
        _guilds.TellGuild(guild, new() { guild_join_request_player_info = asked });
    }

    public static bool Applies(GUILD_INFO guild, long charId) =>
        guild.guild_join_request_player_info_list.Exists(request => request.char_basic_info.char_id == charId);

    /// <summary>Removes an application that was accepted, declined or withdrawn. False if there was none.</summary>
    public bool Forget(GUILD_INFO guild, long charId)
    {
        // The guild is told only if something was removed. Saving is left to the caller, as the
        // cancel handler does.
        if (guild.guild_join_request_player_info_list.RemoveAll(request => request.char_basic_info.char_id == charId) == 0)
            return false;
        _guilds.TellGuild(guild, new PACKET_NTF_CANCEL_JOIN_REQUEST_GUILD { char_id = charId });
        return true;
    }

    /// <summary>Removes all applications of a hero who has joined a guild, as he can't be in two.</summary>
    public void WithdrawApplications(long charId)
    {
        // Forget changes each guild's request list but not Accounts.Guilds itself, so it may run
        // inside this loop. Guilds he never applied to get no message.
        foreach (var guild in Accounts.Guilds)
            Forget(guild, charId);
    }

    /// <summary>All guilds by their rank, the strongest first.</summary>
    IEnumerable<GUILD_INFO> Ranked() => Accounts.Guilds.OrderBy(_rankings.PlaceOf);

    GUILD_RECOMMEND_INFO Advertise(GUILD_INFO guild) =>
        new()
        {
            guild_basic_info = guild.guild_basic_info,
            guild_join_requirement_info = guild.guild_join_requirement_info,
            guild_mark_info = guild.guild_mark_info,
            total_member_count = guild.guild_member_info_list.Count,
            max_member_count = _guilds.Room(guild),
            guild_ranking = _rankings.PlaceOf(guild),
        };
}
