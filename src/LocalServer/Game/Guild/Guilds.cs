/*
 * Keeps the guilds in Accounts.Guilds and handles founding, inviting, accepting and leaving them,
 * and the passing on of their leadership. Answers first brings the loaded guilds up to date with
 * Mend, then registers the packet handlers, which check a request and hand the change to Found,
 * Admit or LeaveGuild. Those methods change the guild object itself, save or leave saving to the
 * caller, and spread the news with TellGuild for members and ShowGuild for the players nearby.
 * When the last member goes, LeaveGuild calls Dissolve, which also settles a running guild war
 * match and empties the guild's instances. Membership is stored only in the guild's member list,
 * so GuildOf searches there.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: founding, joining and leaving guilds. A change must be sent to all members before the answer to the player who
/// made it, since his client refreshes its windows when it receives that answer.</summary>
sealed class Guilds : Feature
{
    readonly Belongings _belongings = null!;
    readonly Copies _copies = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildFields _guildFields = null!;
    readonly GuildFinder _guildFinder = null!;
    readonly GuildMissions _guildMissions = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly GuildWarEnds _guildWarEnds = null!;
    readonly GuildWars _guildWars = null!;
    readonly RunEnds _runEnds = null!;
    readonly Shop _shop = null!;

    public override void Answers()
    {
        // Existing guilds are completed before a handler is registered, so handlers can rely on
        // the purse, rights, buffs and war info being there.
        foreach (var guild in Accounts.Guilds)
            Mend(guild);
        Routes.On<PACKET_REQ_CREATE_GUILD>(
            (player, request) =>
            {
                var mark = request.guild_mark_info;
                // The first failing check decides the error: already in a guild, then an undefined
                // join type or bad emblem, then the name. Nothing is changed yet.
                var error =
                    GuildOf(player) is not null ? Errors.Taken
                    : !Enum.IsDefined(request.guild_join_requiredment_type) || !IsEmblem(mark) ? Errors.CannotUse
                    : CheckGuildName(request.guild_name);
                // Paying comes last and only if the other checks passed, so a refused request
                // costs nothing.
                if (error == 0 && !PayFounding(player, mark))
                    error = Errors.TooPoor;
                player.Tell(new PACKET_ACK_CREATE_GUILD { result = error });
                if (error != 0)
                    return;
                var guild = Found(
                    request.guild_name,
                    mark,
                    request.guild_join_requiredment_type == GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO,
                    player.Character!
                );
                // Found doesn't save by itself, so the payment and the new guild are saved
                // together here.
                Accounts.Save();
                TellGuildInfo(player);
                TellGuild(guild, new() { guild_basic_info = guild.guild_basic_info });
                ShowGuild(player, guild);
            }
        );
        Routes.On<PACKET_REQ_INVITE_GUILD>(
            (player, request) =>
            {
                // Holding checks the player's right and hands out his guild. The guild is used
                // below only when the error is 0.
                var error = _guildOffice.Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_INVITE, out var guild);
                // The guest is looked up among online players, so someone offline gives the error
                // Nobody.
                var guest = Online(request.char_name);
                if (error == 0)
                    error =
                        guest is null ? Errors.Nobody
                        : GuildOf(guest) is not null ? Errors.Taken
                        : IsFull(guild) ? Errors.Full
                        : guest.Character!.Blocked.ContainsKey(player.Character!.Id) ? Errors.Declines
                        : 0;
                player.Tell(new PACKET_ACK_INVITE_GUILD { result = error });
                if (error != 0)
                    return;
                var id = guild.guild_basic_info.guild_id;
                // Invitations are keyed by guild, so a second one from the same guild replaces the
                // host and the time limit, while invitations from different guilds stand side by
                // side.
                guest!.Invitations[id] = (player.Character!.Id, Now + Parties.InvitationLife);
                // The guest receives the same packet type as the host's answer, but with the
                // guild's id and name filled in.
                guest.Tell(new PACKET_ACK_INVITE_GUILD { guild_id = id, guild_name = guild.guild_basic_info.guild_name });
            }
        );
        Routes.On<PACKET_REQ_ACCEPT_INVITE_GUILD>(
            (player, request) =>
            {
                // Remove uses up the invitation whether the player accepts or declines, so it
                // can't be answered twice. If it is missing or its time has run out, the guild
                // stays null, just as when the guild has been dissolved meanwhile.
                var guild =
                    player.Invitations.Remove(request.guild_id, out var invitation) && invitation.Until > Now
                        ? GuildBy(request.guild_id)
                        : null;
                // Declining succeeds even if the invitation has expired. When accepting,
                // membership and room are checked again, because both may have changed since the
                // invitation was sent.
                var error =
                    !request.accept ? 0
                    : guild is null ? Errors.Nobody
                    : GuildOf(player) is not null ? Errors.Taken
                    : IsFull(guild) ? Errors.Full
                    : 0;
                player.Tell(new PACKET_ACK_ACCEPT_INVITE_GUILD { result = error });
                if (error == 0 && request.accept)
                    Admit(guild!, player.Character!, GUILD_JOIN_TYPE.GUILD_JOIN_INVITE);
                else if (!request.accept && guild is not null)
                    Online(invitation.Host)?.Tell(new PACKET_ACK_INVITE_GUILD { result = Errors.InvitationDeclined });
            }
        );
        Routes.On<PACKET_REQ_LEAVE_GUILD>(
            (player, _) =>
            {
                var error = GuildOf(player) is null ? Errors.NoGuild : 0;
                if (error == 0)
                    LeaveGuild(player.Character!.Id);
                player.Tell(new PACKET_ACK_LEAVE_GUILD { result = error });
            }
        );
    }

    /// <summary>
    /// Creates a guild without checking the name, emblem or payment, which is up to the caller. The
    /// guild joins Accounts.Guilds only after Mend has completed it, so searches don't find it half
    /// filled.
    /// </summary>
    public GUILD_INFO Found(string name, GUILD_MARK_INFO mark, bool autoJoin, Character master)
    {
        var guild = new GUILD_INFO
        {
            guild_basic_info = new()
            {
                guild_id = Accounts.NewId(),
                guild_name = name,
                guild_level = 1,
                guild_exp = 0,
                guild_master_char_id = master.Id,
            },
            guild_join_requirement_info = new()
            {
                min_level = 1,
                min_power = 0,
                auto_join = autoJoin,
            },
            guild_mark_info = mark,
        };
        // The master is recorded twice, by his rank here and by guild_master_char_id above. Both
        // must agree, and Crown changes them together.
        guild.guild_member_info_list.Add(NewMember(master.Id, Rank.GUILD_MEMBER_GRADE_MASTER));
        _guildFinder.WithdrawApplications(master.Id);
        Mend(guild);
        Accounts.Guilds.Add(guild);
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_CREATE, master.Name);
        return guild;
    }

    /// <summary>
    /// The zeros are assigned on purpose: a field that was never set isn't sent to the client.
    /// </summary>
    public static GUILD_MEMBER_INFO NewMember(long charId, Rank rank) =>
        new()
        {
            char_id = charId,
            grade_type = rank,
            daily_contribution = 0,
            weekly_contribution = 0,
            last_week_contribution = 0,
            total_contribution = 0,
            join_time = Stamp,
        };

    /// <summary>Adds everything that a guild must have, for new guilds and for those from older save files.</summary>
    void Mend(GUILD_INFO guild)
    {
        // A new guild arrives here without a purse. Values that an older guild already has are
        // kept.
        guild.guild_currency_info ??= new();
        var purse = guild.guild_currency_info;
        // Assigning the values marks them as set. Otherwise they wouldn't be sent, even if they are 0.
        (purse.guild_gold, purse.guild_dark_aether, purse.guild_gold_harvest_amount, purse.guild_aether_harvest_amount) = (
            purse.guild_gold,
            purse.guild_dark_aether,
            purse.guild_gold_harvest_amount,
            purse.guild_aether_harvest_amount
        );
        // Adds only rights that have no entry yet, with their default rank, so the ranks stored in
        // existing entries stay as they are. The value 0 isn't a right and is skipped.
        foreach (var right in Enum.GetValues<Right>())
            if (right != 0 && !guild.guild_member_grade_authorize_info_list.Exists(held => held.authorize_type == right))
                guild.guild_member_grade_authorize_info_list.Add(
                    new() { authorize_type = right, min_grade_type = GuildOffice.FirstRank(right) }
                );
        // Buildings that were never begun have no entry.
        guild.guild_building_info_list.RemoveAll(building => building.guild_building_level < 1 && building.build_complete_time == 0);
        // Must follow the cleanup above. An entry with level 0 and no completion time would
        // otherwise count as present, and a building with InitialLevel 1 would stay at 0 instead
        // of being added at level 1.
        foreach (var row in Tables.GuildBuildingMainTable.arrayData)
            if (row.InitialLevel > 0 && GuildForts.BuildingOf(guild, (GUILD_BUILDING_TYPE)row.GuildBuildingID) is null)
                guild.guild_building_info_list.Add(
                    new()
                    {
                        guild_building_type = (GUILD_BUILDING_TYPE)row.GuildBuildingID,
                        guild_building_level = row.InitialLevel,
                        build_complete_time = 0,
                        repair_complete_time = 0,
                    }
                );
        // The client never adds buffs from later notices, so all must be in the list from the start.
        foreach (var row in Tables.GuildBuffGroupTable.arrayData)
            if (!guild.guild_support_info_list.Exists(buff => buff.buff_id == row.BuffGroupId))
                guild.guild_support_info_list.Add(
                    new()
                    {
                        buff_id = row.BuffGroupId,
                        exp = 0,
                        level = 1,
                    }
                );
        _guildMissions.ShowGoals(guild);
        // Raids that were running when the server stopped have broken off.
        foreach (var raid in guild.guild_raid_info_list)
            if (raid.serial_number != 0)
                GuildFields.BreakOff(_guildBooks.BookOf(guild), raid);
        // JoinCycle writes the current war's stage, id and start time into this record, so it must
        // exist first.
        guild.guild_warfare_info ??= new();
        _guildWars.JoinCycle(guild);
    }

    /// <summary>
    /// Returns null for an unknown id, which includes guilds that were dissolved while something
    /// still referred to them, such as an invitation.
    /// </summary>
    public GUILD_INFO? GuildBy(long id) => Accounts.Guilds.Find(guild => guild.guild_basic_info.guild_id == id);

    /// <summary>
    /// Returns the first guild that lists the character. This relies on a character being in one
    /// guild at most, which the handlers keep by refusing players for whom it already finds a
    /// guild.
    /// </summary>
    public GUILD_INFO? GuildOf(long charId) => Accounts.Guilds.Find(guild => MemberOf(guild, charId) is not null);

    public GUILD_INFO? GuildOf(Player player) => GuildOf(player.Character!.Id);

    public static GUILD_MEMBER_INFO? MemberOf(GUILD_INFO guild, long charId) =>
        guild.guild_member_info_list.Find(member => member.char_id == charId);

    public static int HallLevel(GUILD_INFO guild) => GuildForts.LevelOf(guild, GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL);

    /// <summary>
    /// The number of members a guild may have, from the level of its hall. A level below 1 is read
    /// as 1, and 20 applies if the table has no row for the level.
    /// </summary>
    public int Room(GUILD_INFO guild) => Tables.GuildBuildingTable.TryGetData(1, Math.Max(1, HallLevel(guild)))?.Value ?? 20;

    public bool IsFull(GUILD_INFO guild) => guild.guild_member_info_list.Count >= Room(guild);

    /// <summary>
    /// An ill-formed name is reported before a taken one. Names are compared with AreAlike instead
    /// of plain equality.
    /// </summary>
    public int CheckGuildName(string name) =>
        !Names.IsGood(name) ? Errors.WrongName
        : Accounts.Guilds.Exists(guild => Names.AreAlike(guild.guild_basic_info.guild_name, name)) ? Errors.NameTaken
        : 0;

    // ---- Emblems

    enum EmblemPart
    {
        /// <summary>
        /// The numbers are compared with GuildMarkType in the tables, so the order matters:
        /// counting from 1, Pattern is 2, Ornament 3 and Flag 4.
        /// </summary>
        Sign = 1,
        Pattern,
        Ornament,
        Flag,
    }

    /// <summary>Whether an emblem is valid: it needs a sign or a national flag, and only parts that are for sale.</summary>
    public bool IsEmblem(GUILD_MARK_INFO? mark) =>
        mark is not null
        && (mark.main_guild_mark_id > 0 || mark.nationalflag_id > 0)
        && IsPart(mark.main_guild_mark_id, EmblemPart.Sign)
        && IsPart(mark.pattern_id, EmblemPart.Pattern)
        && IsPart(mark.decoration_id, EmblemPart.Ornament)
        && IsPart(mark.nationalflag_id, EmblemPart.Flag)
        && IsColor(mark.main_guild_mark_color_id, EmblemPart.Sign)
        && IsColor(mark.pattern_color_id, EmblemPart.Pattern);

    /// <summary>
    /// An id of 0 means that the part is left out, which is allowed. An unknown id gives null,
    /// which equals no kind, so it is refused, and so is a sign's id in the place of a pattern.
    /// </summary>
    bool IsPart(int id, EmblemPart kind) => id == 0 || Tables.GuildMarkTable.TryGetData(id)?.GuildMarkType == (int)kind;

    /// <summary>
    /// Follows the same rule as IsPart, but with the color table: a color listed for signs can't be
    /// used for a pattern.
    /// </summary>
    bool IsColor(int id, EmblemPart kind) => id == 0 || Tables.GuildMarkColor.TryGetData(id)?.GuildMarkType == (int)kind;

    /// <summary>
    /// Parts without a table row, including id 0 for no part, cost nothing.
    /// </summary>
    public int PriceOfPart(int id) => Tables.GuildMarkTable.TryGetData(id)?.TolenCost ?? 0;

    /// <summary>Pays for a new guild. Of its emblem only the decoration has a price. If the player can't pay for both, nothing is
    /// taken.</summary>
    bool PayFounding(Player player, GUILD_MARK_INFO mark) =>
        _belongings.Take(
            player,
            [
                (1, (long)Setting("Guild_Creation_GoldCost")),
                .. _belongings.PriceIn(player.Character!, BlueTolen, PriceOfPart(mark.decoration_id)),
            ]
        );

    // ---- Packets to the members

    /// <summary>The guild's info for a reader, with the current state of its members.</summary>
    public GUILD_INFO Known(GUILD_INFO guild, Player reader)
    {
        // The text depends on the reader but is written into the shared guild object. The result
        // therefore fits this reader only until the next call, and Known must be called anew for
        // each recipient.
        if (guild.guild_introduce_info is { } introduction)
            introduction.introduce_message = GuildFolk.IntroductionOf(guild, reader);
        _shop.ShowPurchases(guild);
        foreach (var member in guild.guild_member_info_list)
            Known(member);
        // Returns the same object that was passed in, not a copy, so changing the result changes
        // the stored guild.
        return guild;
    }

    public GUILD_MEMBER_INFO Known(GUILD_MEMBER_INFO member)
    {
        // Name, online state and last logout are copied from the character, as the member entry
        // doesn't follow them by itself. If the character can't be found, the entry keeps what it
        // had.
        if (CharacterOf(member.char_id) is { } character)
            (member.char_basic_info, member.online, member.logout_time) = (
                Characters.BasicsOf(character),
                Online(character.Id) is not null,
                character.LastLogout
            );
        return member;
    }

    public void TellGuildInfo(Player player)
    {
        if (GuildOf(player) is not { } guild)
            return;
        player.Tell(new PACKET_ACK_GUILD_INFO { guild_info = Known(guild, player) });
    }

    public void TellGuild(GUILD_INFO guild, GUILD_SYNC_INFO news, long except = 0) =>
        TellGuild(guild, new PACKET_NTF_GUILD_SYNC_INFO { guild_sync_info = news }, except);

    // A player who is still entering a zone is left out, as he is sent the whole guild there.
    public void TellGuild(GUILD_INFO guild, Record record, long except = 0)
    {
        // Membership is checked at the moment of sending, so the member list must be changed
        // first. Someone just removed gets no notice, and someone just added gets it unless he is
        // named in except.
        foreach (var player in Playing)
            if (player.Sees && player.Character!.Id != except && MemberOf(guild, player.Character.Id) is not null)
                player.Tell(record);
    }

    public static void ShowGuild(Player player, GUILD_INFO? guild)
    {
        // Id 0 and an empty name tell the zone that the player has no guild. They stay in place
        // when the guild is null, as after leaving.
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
        // Goes to the player's whole zone, not only to him, and to nobody if he isn't in one.
        player.Zone?.Tell(told);
    }

    public void ShowGuild(GUILD_INFO guild)
    {
        // Each online member is announced in his own zone, so that a change to the guild's name or
        // emblem shows wherever its members are.
        foreach (var player in Playing)
            if (MemberOf(guild, player.Character!.Id) is not null)
                ShowGuild(player, guild);
    }

    // ---- Joining and leaving

    public override void Deleting(Character hero)
    {
        // Clears both applications and membership, so that no guild keeps the id of a deleted
        // character. If he was a master, LeaveGuild finds a successor or dissolves the guild.
        _guildFinder.WithdrawApplications(hero.Id);
        LeaveGuild(hero.Id);
    }

    /// <summary>
    /// Adds the character without checking for room or for another guild. Callers must do that
    /// first, as the handler for accepted invitations does.
    /// </summary>
    public void Admit(GUILD_INFO guild, Character character, GUILD_JOIN_TYPE how)
    {
        _guildFinder.WithdrawApplications(character.Id);
        var member = NewMember(character.Id, Rank.GUILD_MEMBER_GRADE_NORMAL);
        guild.guild_member_info_list.Add(member);
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_JOIN, character.Name, (long)how);
        Accounts.Save();
        // The newcomer is left out because he receives the whole guild below, in which he is
        // already listed.
        TellGuild(guild, new() { guild_member_info_list = { Known(member) } }, except: character.Id);
        // A character who is offline is admitted all the same, only without packets of his own.
        if (Online(character.Id) is not { } player)
            return;
        player.Tell(new PACKET_ACK_JOIN_GUILD { guild_info = Known(guild, player) });
        ShowGuild(player, guild);
    }

    /// <summary>Removes a member from his guild. If he was its master, the next in rank follows him; a guild without members is
    /// deleted.</summary>
    public void LeaveGuild(long charId, bool kicked = false)
    {
        if (GuildOf(charId) is not { } guild)
            return;
        var leaver = MemberOf(guild, charId)!;
        // Settled before the removal, while he is still in the member list.
        if (CharacterOf(charId) is { } character)
            _guildMissions.SettleWith(guild, character);
        // The last member isn't taken off the list. The whole guild leaves Accounts.Guilds
        // instead, so GuildOf no longer finds him in it.
        if (guild.guild_member_info_list.Count == 1)
            Dissolve(guild);
        else
        {
            // The name comes from what Known last stored in the member entry, and is empty if
            // there is nothing.
            _guildBooks.Write(
                guild,
                GUILD_LOG_TYPE.GUILD_LOG_LEAVE,
                leaver.char_basic_info?.char_name ?? "",
                (long)(kicked ? GUILD_LEAVE_TYPE.GUILD_LEAVE_KICK_OUT : GUILD_LEAVE_TYPE.GUILD_LEAVE_LEAVE)
            );
            // Comes before the notices, so the leaver doesn't get them, and before the choice of
            // an heir. At least one other member is left here, so HeirOf has someone to choose
            // when the master goes.
            guild.guild_member_info_list.Remove(leaver);
            if (kicked)
                TellGuild(guild, new PACKET_NTF_KICK_OUT_GUILD_MEMBER { char_id = charId });
            else
                TellGuild(guild, new PACKET_NTF_LEAVE_GUILD { char_id = charId });
            // Told after the master's leaving, because clients show only the last notice.
            if (guild.guild_basic_info.guild_master_char_id == charId)
                Crown(guild, HeirOf(guild), GUILD_MASTER_DELEGATION_TYPE.GUILD_MASTER_DELEGATION_LEAVE);
        }
        Accounts.Save();
        if (Online(charId) is { } gone)
            ShowGuild(gone, null);
    }

    void Dissolve(GUILD_INFO guild)
    {
        Accounts.Guilds.Remove(guild);
        // Only an undecided match with two sides needs settling. FightOf searches the war's
        // matches by guild id, so it still works after the guild has left the list.
        if (_guildWars.FightOf(guild) is { Match: { Over: false, Sides.Count: 2 } match } fight)
        {
            // Ends the battle first, as the guild's last member may be in it.
            _guildWarEnds.LeaveBattle(match, match.Foe(fight.Side));
            // With this side gone, the match looks like one that began without an enemy, which is
            // the form WinByDefault gets from BeginWar. The remaining side is then Sides[0], whose
            // guild is told of its war record.
            match.Sides.Remove(fight.Side);
            _guildWarEnds.WinByDefault(match);
            if (GuildBy(match.Sides[0].Guild) is { } victor)
                TellGuild(victor, new() { guild_warfare_info = victor.guild_warfare_info });
        }
        // The book holds the guild's running raid and fort. Without one there are no instances to
        // empty.
        if (!Accounts.Realm.GuildBooks.Remove(guild.guild_basic_info.guild_id, out var book))
            return;
        // The player must be told that he has left the guild before he is moved out of its instances.
        Loop.AtEnd(() =>
        {
            // The players are copied to an array first, because leaving changes the collection
            // that is being walked.
            foreach (var player in book.Raid?.Zone.Players.ToArray() ?? [])
                _runEnds.LeaveRun(player);
            foreach (var player in book.Fort?.Players.ToArray() ?? [])
                _guildFields.LeaveFort(player);
            // The fort is closed only after its players have been moved out.
            if (book.Fort is { } fort)
                _copies.EndCopy(fort);
        });
    }

    /// <summary>The member who would follow the master: the next in rank, but one who still comes online before others.</summary>
    public GUILD_MEMBER_INFO HeirOf(GUILD_INFO guild) =>
        guild
            .guild_member_info_list.Where(member => member.char_id != guild.guild_basic_info.guild_master_char_id)
            .MinBy(member => (_guildBooks.StaysAway(member), member.grade_type, member.join_time))!;

    /// <summary>
    /// The heir must be a member of the guild. Saving is left to the caller; LeaveGuild does it
    /// after this returns.
    /// </summary>
    public void Crown(GUILD_INFO guild, GUILD_MEMBER_INFO heir, GUILD_MASTER_DELEGATION_TYPE why)
    {
        // The packet refers to the guild's own objects, so the ranks and master id changed below
        // are in it when it is sent at the end.
        var changed = new GUILD_SYNC_INFO { guild_basic_info = guild.guild_basic_info, guild_member_info_list = { heir } };
        // Looked up before the master's id is overwritten, as the log needs the former name. It
        // works even if he has already left the guild.
        var formerName = CharacterOf(guild.guild_basic_info.guild_master_char_id)?.Name ?? "";
        // A master who has left the guild has no new rank in it.
        if (MemberOf(guild, guild.guild_basic_info.guild_master_char_id) is { } before)
        {
            // A master who stays becomes an elder, and is added to the notice so that clients see
            // both new ranks at once.
            before.grade_type = Rank.GUILD_MEMBER_GRADE_ELDER;
            changed.guild_member_info_list.Add(before);
        }
        heir.grade_type = Rank.GUILD_MEMBER_GRADE_MASTER;
        guild.guild_basic_info.guild_master_char_id = heir.char_id;
        // Known also refreshes the heir's entry, which is part of the notice sent next.
        _guildBooks.Write(
            guild,
            GUILD_LOG_TYPE.GUILD_LOG_DELEGATE_MASTER,
            formerName,
            (long)why,
            target: Known(heir).char_basic_info?.char_name ?? ""
        );
        TellGuild(guild, changed);
    }
}
