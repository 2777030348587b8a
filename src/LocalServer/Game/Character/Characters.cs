/*
 * Handles what a client asks about its heroes: listing them, creating one, entering the world with
 * one and restoring the state after a lost connection. Answers ties each request packet to its
 * handler. Entering is the longest path: EnterCharacter refuses or accepts the hero, takes the
 * player out of his former place, puts saved values in order, and calls Place, which joins player,
 * hero and zone. Only then can Snapshot run, because it reads the zone, position and stats that
 * Place has set. Hero data lives in the account's Character objects, while Player holds what
 * belongs to the current connection.
 */
namespace Vandor.LocalServer;

public sealed partial class Account
{
    /// <summary>Whether the account has had the gifts for its first hero.</summary>
    public bool HadFirstGifts { get; set; }
}

/// <summary>Server feature: the list of heroes, creating one, entering the world and reconnecting.</summary>
sealed class Characters : Feature
{
    /// <summary>
    /// Nothing in this class assigns these fields, so they have to be filled in before the first
    /// packet is handled. The null! only silences the compiler's null check.
    /// </summary>
    readonly Arena _arena = null!;
    readonly Attendance _attendance = null!;
    readonly Belongings _belongings = null!;
    readonly Buffs _buffs = null!;
    readonly Companions _companions = null!;
    readonly Copies _copies = null!;
    readonly Costumes _costumes = null!;
    readonly Dungeons _dungeons = null!;
    readonly Flights _flights = null!;
    readonly Friends _friends = null!;
    readonly Guilds _guilds = null!;
    readonly Mail _mail = null!;
    readonly Missions _missions = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly PetRaces _petRaces = null!;
    readonly Quests _quests = null!;
    readonly Returns _returns = null!;
    readonly Runs _runs = null!;
    readonly SideQuests _sideQuests = null!;
    readonly SignIn _signIn = null!;
    readonly Stats _stats = null!;
    readonly Store _store = null!;
    readonly Zones _zones = null!;

    /// <summary>
    /// Counted for each server separately, and deleted heroes that are still kept count too: three
    /// living heroes and one deleted hero leave no room for another.
    /// </summary>
    const int MostCharacters = 4;
    /// <summary>
    /// New heroes begin here, and EnterCharacter sends a hero here if the tables don't know his
    /// saved zone.
    /// </summary>
    public const int FirstZone = 10;

    /// <summary>
    /// Marks accounts that already hold heroes before a packet can create another one. Otherwise
    /// CreateCharacter would take the next hero of such an account for its first and post the
    /// account's gifts. The |= can only turn the flag on, so an account that has had the gifts and
    /// holds no heroes now keeps it.
    /// </summary>
    public override void Answers()
    {
        // Older save files lack this value.
        foreach (var account in Accounts.All)
            account.HadFirstGifts |= account.Characters.Count + account.Unread.Length > 0;
        Routes.On<PACKET_REQ_RECONNECT>(Reconnect);
        Routes.On<PACKET_REQ_CHAR_LIST>((player, _) => ListCharacters(player));
        Routes.On<PACKET_REQ_CREATE_CHAR>(CreateCharacter);
        Routes.On<PACKET_REQ_DELETE_CHAR>(_signIn.DeleteCharacter);
        Routes.On<PACKET_REQ_RENAME_CHAR>(_signIn.RenameCharacter);
        Routes.On<PACKET_REQ_RENAME_CHAR_BY_ITEM>(_signIn.RenameByItem);
        Routes.On<PACKET_REQ_ENTER_CHAR>(EnterCharacter);
        Routes.On<PACKET_REQ_LEAVE_CHAR>(
            (player, _) =>
            {
                Server.Leave(player);
                player.Tell(new PACKET_ACK_LEAVE_CHAR());
            }
        );
    }

    /// <summary>Sends the current state to a client that has reconnected within its session. Nothing changes for the hero or for other
    /// players.</summary>
    void Reconnect(Player player, PACKET_REQ_RECONNECT request)
    {
        // A hero and a zone are both needed. If either is missing there is no state to restore,
        // and the client is told to go on from the list of heroes.
        if (player is not { Character: { } character, Zone: not null })
        {
            player.Tell(new PACKET_ACK_RECONNECT { session_state = PACKET_ACK_RECONNECT.SESSION_STATE.SESSION_CHAR_LIST });
            return;
        }
        // The client is also sent all packets that it has missed, among them the result of a run.
        character.Missed.RemoveAll(static missed => missed.IsUnpaid);
        var answer = new PACKET_ACK_RECONNECT
        {
            session_state = PACKET_ACK_RECONNECT.SESSION_STATE.SESSION_CHAR_ENTER,
            player_state = player.Dead ? CREATURE_STATE.DEAD : CREATURE_STATE.IDLE,
        };
        answer.player_stat_list.AddRange(_stats.StatsOf(player));
        // A buff that ends in this very second is already left out, as its end has to be later
        // than the current stamp.
        answer.player_buff_list.AddRange(character.Buffs.Where(static buff => buff.Ends > Stamp).Select(Buffs.InfoOf));
        // After a flight or portal the hero may be in a zone that the client is still loading. It then asks for the entities there by
        // itself.
        if (player.Hears)
        {
            answer.player_coordinate = player.Position.ToRecord();
            answer.sync_object_list_info = _zones.Around(player);
            _runs.ShowRunAgain(player, answer);
        }
        player.Tell(answer);
        if (_parties.PartyOf(player) is { } party)
            _parties.TellWhole(party, player);
        _guilds.TellGuildInfo(player);
        // Notices held back by the disconnect contain outdated times, so the current ones are sent after them.
        _petRaces.TellRace(player);
        _runs.TellTime(player);
    }

    /// <summary>The player's heroes on the server that he chose, including deleted ones that are still kept.</summary>
    public static IEnumerable<Character> CharactersOf(Player player) =>
        player.Account!.Characters.Where(character => character.Server == player.Server);

    /// <summary>
    /// Finds a hero by the id that a client sent. The result is null if the id belongs to another
    /// account or another server, or if the hero is deleted, so callers need no further check of
    /// ownership.
    /// </summary>
    public static Character? Living(Player player, long charId) =>
        CharactersOf(player).FirstOrDefault(character => character.Id == charId && character.Deleted == 0);

    /// <summary>
    /// Deleted heroes are in the answer as well; their delete_time other than 0 tells them apart
    /// from living ones. The player must have an account by now.
    /// </summary>
    void ListCharacters(Player player)
    {
        var answer = new PACKET_ACK_CHAR_LIST { last_char_id = player.Account!.LastCharacter };
        foreach (var character in CharactersOf(player))
        {
            var info = new CHAR_LIST_INFO
            {
                char_id = character.Id,
                name = character.Name,
                class_id = character.Class,
                head_type = character.Head,
                level = character.Level,
                exp = character.Experience,
                mastery_level = character.MasteryLevel,
                mastery_exp = character.MasteryExperience,
                battle_power = _stats.PowerOf(character),
                create_time = character.Created,
                delete_time = character.Deleted,
                // A hero whose connection was lost a moment ago is still in the world.
                last_logout_time = Online(character.Id) is null ? character.LastLogout : Stamp,
                last_zone_id = character.Zone,
            };
            _costumes.Dress(info, character);
            answer.char_list_info.Add(info);
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Returns 0 if the name can be used, otherwise the error for the client. The form is checked
    /// first, so only well-formed names are looked up among the taken ones.
    /// </summary>
    public int CheckName(string name) =>
        !Names.IsGood(name) ? Errors.WrongName
        : _people.IsNameTaken(name) ? Errors.NameTaken
        : 0;

    /// <summary>
    /// Each check runs only while the result is still 0, so the client gets the first error found.
    /// The hero is built only after all checks have passed, and a refusal changes nothing. The
    /// answer is sent either way, but only success fills in created_char_id.
    /// </summary>
    void CreateCharacter(Player player, PACKET_REQ_CREATE_CHAR request)
    {
        var answer = new PACKET_ACK_CREATE_CHAR { result = CheckName(request.name) };
        if (answer.result == 0 && CharactersOf(player).Count() >= MostCharacters)
            answer.result = Errors.TooManyCharacters;
        // The head type has to be 0, 1 or 2, and the class has to have a row. The row is fetched
        // again below with !, which relies on this check.
        if (answer.result == 0 && (Tables.ClassTable.TryGetData(request.class_id) is null || request.head_type is < 0 or > 2))
            answer.result = Errors.NoCharacter;
        if (answer.result == 0)
        {
            var row = Tables.ClassTable.TryGetData(request.class_id)!;
            var start = ZoneOf(FirstZone).SpawnPoint();
            // The new hero knows three skills at level 1. The third is computed from the class:
            // ClassID 3 would give 3 * 100 + 1 = 301. The basic attack goes to slot 1 and the
            // computed skill to slot 2, while the evade skill is known without being put in a slot
            // here.
            var character = new Character
            {
                Id = Accounts.NewId(),
                Server = player.Server,
                Name = request.name,
                Class = request.class_id,
                Head = request.head_type,
                Created = Stamp,
                CountedOn = DayOf(Stamp),
                Zone = FirstZone,
                X = start.X,
                Y = start.Y,
                Z = start.Z,
                Skills =
                {
                    [row.BasicAttackSkill] = 1,
                    [row.EvadeSkill] = 1,
                    [row.ClassID * 100 + 1] = 1,
                },
                SkillSlots = Skills.FirstSlots,
                Slots = { [1] = row.BasicAttackSkill, [2] = row.ClassID * 100 + 1 },
                Quest = row.DefaultQuest,
                QuestState = QUEST_PROGRESS_TYPE.WORK,
                // In peace mode he wouldn't strike back, and auto play would let him be killed.
                PkMode = PK_MODE_TYPE.PK_MODE_DEFENCE,
            };
            // Gives the hero an entry with amount 0 for each currency before anything is handed
            // out. The loop ends at the first id that isn't money, so currency ids must follow one
            // another from 1. An id without a row in the item table is skipped but doesn't end the
            // loop.
            for (var currency = 1; IsMoney(currency); currency++)
                if (Tables.ItemTable.IsValidData(currency))
                    character.Items.Add(_belongings.Make((currency, 0)));
            var first = new List<HeldItem>();
            // The order of this list matters, since the loop below gives out slots by an item's
            // place in the list that Give fills.
            _belongings.Give(character, [(1, 150), (row.DefaultItem, 1), (20001, 15), (20002, 10)], first);
            // The entry at index 0 keeps its slot. Indexes 1, 2 and 3 get the slots 1, 1 and 2. If
            // Give reports the items in the order above, the default item and item 20001 both get
            // number 1, and item 20002 gets number 2.
            for (var slot = 1; slot < first.Count; slot++)
                first[slot].Slot = Math.Max(1, slot - 1);
            _mail.Post(character, LetterKind.Welcome, (20001, 10));
            // An optional hook. It sees the hero with his first items and the welcome letter, but
            // before he is in the account's list; if it throws, he isn't added.
            Options.Born?.Invoke(character);
            player.Account!.Characters.Add(character);
            // The flag belongs to the account and not to the hero. A second hero gets only the
            // welcome letter, and so does a new hero after all others were deleted.
            if (!player.Account.HadFirstGifts)
            {
                player.Account.HadFirstGifts = true;
                // A letter without a gift would stay, and with it the red dot, until the player deletes it.
                _mail.Post(character, LetterKind.Notice, (20002, 5));
                _mail.Post(character, LetterKind.AccountGift, (24001, 2));
                _mail.Post(character, LetterKind.Ticket, (Storage.StorageTicket, 1));
            }
            // Saved before the answer goes out, so the client learns the new id only after Save
            // has returned.
            Accounts.Save();
            answer.created_char_id = character.Id;
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Both refusals come before the first change, so a refused request leaves the player where he
    /// was. After them the order is fixed: leave the old place, correct the saved values, place the
    /// hero, send the snapshot, and then send the rest.
    /// </summary>
    void EnterCharacter(Player player, PACKET_REQ_ENTER_CHAR request)
    {
        // A hero whose name contains the mark for a wanted new name can't enter until he is
        // renamed. He is refused with the same error as an unknown or deleted hero.
        if (Living(player, request.char_id) is not { } character || character.Name.Contains(SignIn.NewNameWanted))
        {
            player.Tell(new PACKET_ACK_ENTER_CHAR { result = Errors.NoCharacter });
            return;
        }
        // A blocked hero gets a packet of its own with the end of the block, instead of an error
        // in the usual answer.
        if (character.BlockedUntil > Stamp)
        {
            player.Tell(new PACKET_ACK_BLOCK_CHAR { block_time = character.BlockedUntil });
            return;
        }
        // The hero enters again without having left: he is removed from his old place, and gets no bonus for having been away.
        if (player.Character == character)
        {
            Attendance.CountSleep(player);
            _returns.Remember(player);
            _zones.Disappear(player);
        }
        else
        {
            // Here the player has either another hero or none at all, so Leave is also called for
            // players who aren't in the world.
            Server.Leave(player);
            _attendance.ComeBack(character);
        }
        // ListCharacters sends this id back as last_char_id.
        player.Account!.LastCharacter = character.Id;
        // Save the time of logout already now, in case the server ends without a proper logout.
        character.LastLogout = Stamp;
        // The zone, an unfinished flight and a completed run have to be dealt with before WhereIs
        // is asked, which happens below for the companions and again in Place.
        if (Tables.ZoneTable.TryGetData(character.Zone) is null)
            character.Zone = FirstZone;
        _flights.EndFlight(character);
        _quests.ContinueStory(character);
        // A hero isn't put back into a dungeon run that is already completed.
        if (character.Inside?.Run is { Status: DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE })
            character.Inside = null;
        _companions.LimitLevels(character);
        _companions.ComeAlong(character, _copies.WhereIs(character).Zone);
        // Snapshot sends the hero's buffs without looking at their end, unlike Reconnect, so they
        // have to be settled before it.
        _buffs.Settle(character);
        // Must come before Snapshot, which uses player.Zone without a null check and reads the
        // object id, position and stats set here.
        Place(player, character);
        (player.IsBack, player.HasActed) = (true, false);
        player.Tell(Snapshot(player, character));
        // Follows the snapshot, so that the client knows its hero before it hears about his
        // rewards.
        _arena.TellArenaReward(player);
        _friends.TellPresence(character);
        _friends.BringGifts(character);
        _attendance.Attend(player);
    }

    /// <summary>
    /// Joins the player with the hero and puts both into the world. A given zone replaces only the
    /// zone that WhereIs finds; the position still comes from WhereIs, so it has to make sense in
    /// the given zone.
    /// </summary>
    public void Place(Player player, Character character, Zone? zone = null)
    {
        // Packets about the hero's party weren't sent while the client showed the list of heroes.
        if (player.IsAtList)
            (player.IsAtList, player.KnownParty) = (false, 0);
        player.Character = character;
        Server.Entered[character.Id] = player;
        // 0 means that the player has no object id yet. An existing one is kept when he enters
        // again or changes to another hero.
        if (player.ObjectId == 0)
            player.ObjectId = NewObject();
        (var where, player.Position) = _copies.WhereIs(character);
        (player.Goal, player.Mode) = (player.Position, MOVE_MODE.MOVE_STOP);
        // Hero, object id and position have to be set before the zone takes the player in. His
        // goal is his own position and his mode is a stop, so a movement begun in the former place
        // doesn't go on here.
        _zones.GoInto(zone ?? where, player);
        _stats.Calculate(player);
        _returns.Recall(player);
    }

    /// <summary>Everything that a client is sent when its hero enters the world. A feature adds its part in <see
    /// cref="Feature.Entering"/>.</summary>
    PACKET_ACK_ENTER_CHAR Snapshot(Player player, Character character)
    {
        // Needs a player whom Place has already put into a zone. The index of the active skill row
        // counts from 0 and is limited to the rows the hero has: with 2 rows, a saved index of 3
        // is sent as 1. The team is 0 outside a run.
        var snapshot = new PACKET_ACK_ENTER_CHAR
        {
            object_id = player.ObjectId,
            zone_id = player.Zone!.Id,
            zone_parameter = player.Zone.Parameter,
            coordinate_info = player.Position.ToRecord(),
            char_essential_info = Essence(character),
            char_grade_info = GradeOf(character),
            char_specific_info = new CHAR_SPECIFIC_INFO
            {
                skill_active_lock = character.SkillSlots,
                skill_group_size = character.SkillRows,
                consumption_slot_size = character.PotionSlots,
                mount_slot_size = character.MountPlaces,
                pet_slot_size = character.PetPlaces,
                achievement_point = character.AchievementPoints,
                rest_seconds = character.Rested,
                last_guild_gold_harvest_time = character.GoldHarvested,
                last_guild_aether_harvest_time = character.AetherHarvested,
                option_hide_helm = character.Hides.Helmet,
                option_hide_wing = character.Hides.Wings,
                option_hide_costume = character.Hides.Costume,
                option_hide_costume_back = character.Hides.Back,
                // Tells a hero who returns to a run which team he belongs to.
                indun_team_id = player.Zone.Run?.Of(player)?.Team ?? 0,
            },
            activate_skill_group_index = Math.Min(character.SkillRow, character.SkillRows - 1),
        };
        snapshot.overall_stat_list.AddRange(_stats.StatsOf(player));
        // Goes through all values of the enum, so a new container category is sent without a
        // change here, but SizeOf has to be able to answer for it.
        foreach (var container in Enum.GetValues<ITEM_CONTAINER_CATEGORY>())
            snapshot.item_container_list.Add(
                new ITEM_CONTAINER_INFO
                {
                    item_container_category = container,
                    available_slot_size = _belongings.SizeOf(character, container),
                }
            );
        snapshot.item_list.AddRange(character.Items.Select(_belongings.InfoOf));
        snapshot.last_buy_time_guild_halidom_buff_list.AddRange(GuildRelics.BlessingsOf(character));
        snapshot.skill_list.AddRange(character.Skills.Select(skill => new SKILL_INFO { skill_id = skill.Key, skill_level = skill.Value }));
        snapshot.skill_group_list.AddRange(Skills.RowsOf(character));
        // Only the id is saved with a completed quest, so its category is looked up: an id in the
        // side quest table is SUB, and any other id counts as MAIN.
        snapshot.quest_complete_list.AddRange(
            character.CompletedQuests.Select(quest => new QUEST_COMPLETE_INFO
            {
                quest_category = Tables.QuestSubTable.IsValidData(quest.Key) ? QUEST_CATEGORY.SUB : QUEST_CATEGORY.MAIN,
                quest_id = quest.Key,
                complete_time = quest.Value,
            })
        );
        snapshot.ads_remain_seconds_list.AddRange(_store.AdvertsOf(player.Account!));
        snapshot.elixir_stat_list.AddRange(Using.ElixirsOf(character));
        snapshot.buff_list.AddRange(character.Buffs.Select(Buffs.InfoOf));
        snapshot.mail_list.AddRange(_mail.MailOf(character).Select(_mail.InfoOf));
        // FriendOf and BlockOf can return null. OfType drops those entries, so the client gets no
        // empty records in either list.
        snapshot.friend_list.AddRange(character.Friends.Keys.Select(friend => _friends.FriendOf(character, friend)).OfType<FRIEND_INFO>());
        snapshot.block_player_info_list.AddRange(
            character.Blocked.Select(block => _friends.BlockOf(block.Key, block.Value)).OfType<BLOCK_PLAYER_INFO>()
        );
        // All options are sent, as the client only changes those in the list and may still have another hero's values.
        snapshot.social_block_option_list.AddRange(
            Enum.GetValues<BLOCK_OPTION_TYPE>()
                .Where(option => option != BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_NONE)
                .Select(option => new SOCIAL_BLOCK_OPTION { block_option_type = option, is_block = character.Refuses.Contains(option) })
        );
        snapshot.block_time_info_list.AddRange(Chat.BarsOf(character));
        snapshot.dungeon_list.AddRange(_dungeons.DungeonsOf(character));
        snapshot.dispatch_mission_list.AddRange(character.Dispatches.Select(sent => Dispatches.StateOf(sent.Key, sent.Value)));
        // Has to stay above the lines that read missions and side quests, so that the snapshot
        // shows them as they are after this call.
        _sideQuests.FinishByTime(character, null);
        snapshot.mission_list.AddRange(_missions.MissionsOf(character));
        if (_guilds.GuildOf(character.Id) is { } guild)
            snapshot.guild_info = _guilds.Known(guild, player);
        // With Quest at 0 no main quest is sent, and the list holds only side quests.
        if (character.Quest > 0)
            snapshot.quest_progress_list.Add(_quests.ProgressOf(character));
        snapshot.quest_progress_list.AddRange(character.SideQuests.Select(_sideQuests.ProgressOf));
        // Every category gets an entry, but only equipment has a saved choice; the others are sent
        // with 0.
        foreach (var category in Enum.GetValues<SYMBOLICLINK_CATEGORY>())
            snapshot.activate_symboliclink_index_list.Add(
                new ACTIVATE_SYMBOLICLINK_INDEX
                {
                    symboliclink_category = category,
                    activate_index = category == SYMBOLICLINK_CATEGORY.EQUIPMENT ? character.GearSet : 0,
                }
            );
        // Runs last, when the hero is placed and the common parts are filled in, so a feature can
        // rely on both. Masteries adds its points and stats this way.
        foreach (var feature in Server.All)
            feature.Entering(player, snapshot);
        return snapshot;
    }

    public static CHAR_ESSENTIAL_INFO Essence(Character character) =>
        new()
        {
            char_id = character.Id,
            name = character.Name,
            class_id = character.Class,
            head_type = character.Head,
        };

    /// <summary>
    /// Also sent by Levels after each gain of experience, so the client gets the same fields on
    /// entering and while playing.
    /// </summary>
    public static CHAR_GRADE_INFO GradeOf(Character character) =>
        new()
        {
            level = character.Level,
            experience = character.Experience,
            mastery_level = character.MasteryLevel,
            mastery_experience = character.MasteryExperience,
            pk_chaotic_point = character.PkPoints,
        };

    public static CHAR_BASIC_INFO BasicsOf(Character character) =>
        new()
        {
            char_id = character.Id,
            char_name = character.Name,
            char_class = character.Class,
            char_level = character.Level,
        };
}
