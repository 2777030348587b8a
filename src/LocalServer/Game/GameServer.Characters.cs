/*
 * Answers the requests around a player's list of characters and brings one of them into the world.
 * Creating tests the request, builds the character with its first goods and letters, and then adds
 * it to the account and saves. Entering clears what the last stay left behind, has Place bind
 * player, character and zone together, and only then builds Snapshot, which reads the object id,
 * zone and stats that Place has set. Reconnecting goes through Place too, but sends a smaller
 * answer and then tells party, guild and race again. The state they share is player.Character and
 * the _playing map.
 */
using System.Text.RegularExpressions;

namespace Vandor.LocalServer;

// The list of characters, and entering with one.
public sealed partial class GameServer
{
    /// <summary>
    /// Holds for each server by itself. A character that is being deleted still takes one of the
    /// places, since CharactersOf doesn't look at Deleted.
    /// </summary>
    const int MostCharacters = 4;
    const int FirstZone = 10;

    void RouteCharacters()
    {
        _routes.On<PACKET_REQ_RECONNECT>(Reconnect);
        _routes.On<PACKET_REQ_CHAR_LIST>((player, _) => ListCharacters(player));
        _routes.On<PACKET_REQ_CREATE_CHAR>(CreateCharacter);
        _routes.On<PACKET_REQ_DELETE_CHAR>(DeleteCharacter);
        _routes.On<PACKET_REQ_RENAME_CHAR>(RenameCharacter);
        _routes.On<PACKET_REQ_RENAME_CHAR_BY_ITEM>(RenameByItem);
        _routes.On<PACKET_REQ_ENTER_CHAR>(EnterCharacter);
        _routes.On<PACKET_REQ_LEAVE_CHAR>(
            (player, _) =>
            {
                Leave(player);
                player.Tell(new PACKET_ACK_LEAVE_CHAR());
            }
        );
    }

    /// <summary>A game that lost its session comes with a new one and finds its character standing where it was.</summary>
    void Reconnect(Player player, PACKET_REQ_RECONNECT request)
    {
        // Starts as "back to the list" and is raised to "entered" only if the player still has a
        // character. Without one, this state is all that the game hears.
        var answer = new PACKET_ACK_RECONNECT { session_state = PACKET_ACK_RECONNECT.SESSION_STATE.SESSION_CHAR_LIST };
        if (player.Character is { } character)
        {
            // Place sets Sees to false, so it has to be set to true after this call and not
            // before. While it is false, Recover passes the player over.
            Place(player, character);
            player.Sees = true;
            answer.session_state = PACKET_ACK_RECONNECT.SESSION_STATE.SESSION_CHAR_ENTER;
            answer.player_state = player.Dead ? CREATURE_STATE.DEAD : CREATURE_STATE.IDLE;
            answer.player_coordinate = player.Position.ToRecord();
            answer.player_stat_list.AddRange(StatsOf(player));
            // Buffs that have ended are only left out of the answer here. Snapshot is what removes
            // them from the character.
            answer.player_buff_list.AddRange(character.Buffs.Where(buff => buff.Ends > Stamp).Select(InfoOf));
            answer.sync_object_list_info = Around(player);
            ShowRunAgain(player, answer);
            // The others in the zone are shown him anew; he himself is left out because the answer
            // carries his own state.
            player.Zone!.Tell(
                new PACKET_ACK_VISIBLE_OBJECT { sync_object_list_info = new() { char_sync_info = { Seen(player) } } },
                except: player
            );
        }
        player.Tell(answer);
        // His game has forgotten his company.
        if (player.Character is not null)
        {
            if (PartyOf(player) is { } party)
                TellWhole(party, player);
            TellGuildInfo(player);
            // What the cut held back tells a time that is long past.
            TellRace(player);
            Arrive(player);
        }
    }

    /// <summary>His on this server, those that are being deleted too.</summary>
    static IEnumerable<Character> CharactersOf(Player player) =>
        player.Account!.Characters.Where(character => character.Server == player.Server);

    /// <summary>
    /// Gives null alike for an unknown id, a character of another account or server, and one that
    /// is being deleted, so a caller has a single case to refuse.
    /// </summary>
    static Character? Living(Player player, long charId) =>
        CharactersOf(player).FirstOrDefault(character => character.Id == charId && character.Deleted == 0);

    /// <summary>
    /// Those being deleted are listed as well, and delete_time tells them apart: it is 0 for the
    /// living. The battle power is worked out anew for each character, so it needs no player in the
    /// world.
    /// </summary>
    void ListCharacters(Player player)
    {
        var answer = new PACKET_ACK_CHAR_LIST { last_char_id = player.Account!.LastCharacter };
        foreach (var character in CharactersOf(player))
        {
            var worn = WornBy(character).Select(item => item.Item);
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
                battle_power = PowerOf(character),
                create_time = character.Created,
                delete_time = character.Deleted,
                last_logout_time = character.LastLogout,
                last_zone_id = character.Zone,
            };
            info.equipment_item_list.AddRange(worn);
            // Costumes and wings show only while they are in use and haven't run out. Without such
            // a wing the id is 0.
            info.costume_item_list.AddRange(
                character.Items.Where(item => item.InUse && KindOf(item) == Costume && !HasRunOut(item)).Select(static item => item.Item)
            );
            info.wing_item_id = character.Items.Find(item => item.InUse && KindOf(item) == Wing && !HasRunOut(item))?.Item ?? 0;
            answer.char_list_info.Add(info);
        }
        player.Tell(answer);
    }

    /// <summary>
    /// One letter of any script, then one to nine letters or decimal digits, so two to ten in all:
    /// "Ab1" passes, "A" and "1Ab" don't. The \z refuses a line break at the end, which $ would let
    /// through.
    /// </summary>
    [GeneratedRegex(@"^\p{L}[\p{L}\p{Nd}]{1,9}\z")]
    private static partial Regex GoodName();

    /// <summary>
    /// 0 means that the name can be used. The form is tested first, so IsNameTaken is asked only
    /// about well-formed names.
    /// </summary>
    int CheckName(string name) =>
        !GoodName().IsMatch(name) ? Errors.WrongName
        : IsNameTaken(name) ? Errors.NameTaken
        : 0;

    /// <summary>
    /// Each test runs only while the result is still 0, so the player hears of the first thing that
    /// is wrong: name, then number, then class or head. Nothing is stored until all have passed.
    /// </summary>
    void CreateCharacter(Player player, PACKET_REQ_CREATE_CHAR request)
    {
        var answer = new PACKET_ACK_CREATE_CHAR { result = CheckName(request.name) };
        if (answer.result == 0 && CharactersOf(player).Count() >= MostCharacters)
            answer.result = Errors.TooManyCharacters;
        // Head types go from 0 to 2. That the class is in the table is what lets the lookup below
        // do without a null test.
        if (answer.result == 0 && (Tables.ClassTable.TryGetData(request.class_id) is null || request.head_type is < 0 or > 2))
            answer.result = Errors.NoCharacter;
        if (answer.result == 0)
        {
            // The row gives the basic attack, the evasion, the first gear and the first quest. One
            // more skill gets its number from the class: class 3 starts with 301, which goes to
            // slot 2 beside the basic attack in slot 1.
            var row = Tables.ClassTable.TryGetData(request.class_id)!;
            var start = ZoneOf(FirstZone).SpawnPoint();
            var character = new Character
            {
                Id = _game.Accounts.NewId(),
                Server = player.Server,
                Name = request.name,
                Class = request.class_id,
                Head = request.head_type,
                Created = Stamp,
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
                SkillSlots = FirstSlots,
                Slots = { [1] = row.BasicAttackSkill, [2] = row.ClassID * 100 + 1 },
                Quest = row.DefaultQuest,
                QuestState = QUEST_PROGRESS_TYPE.WORK,
            };
            // Goes up from 1 until IsMoney says no, so a number that is no money ends the search,
            // while money that the item table lacks is only skipped. Each kind gets an entry of 0,
            // so that the snapshot lists a purse even when it is empty.
            for (var currency = 1; IsMoney(currency); currency++)
                if (Tables.ItemTable.IsValidData(currency))
                    character.Items.Add(Make((currency, 0)));
            var first = new List<HeldItem>();
            Give(character, [(1, 150), (row.DefaultItem, 1), (20001, 15), (20002, 10)], first);
            // Index 0 is passed over, for the money is given first. With four entries the gear at
            // index 1 gets slot 1, the stack at 2 gets slot 1 as well, and the one at 3 gets slot
            // 2. Gear counts in Strength only with a slot above 0, so the order of the gifts above
            // matters here.
            for (var slot = 1; slot < first.Count; slot++)
                first[slot].Slot = Math.Max(1, slot - 1);
            Post(character, LetterKind.Welcome, (20001, 10));
            // The hook is optional. It gets the character with its goods and the welcome letter,
            // but before the account holds it and before the later letters.
            _game.Options.Born?.Invoke(character);
            player.Account!.Characters.Add(character);
            Post(character, LetterKind.Notice);
            // Counted over all servers, unlike the limit above, and after the Add: 1 means that
            // the account's list was empty before.
            if (player.Account.Characters.Count == 1)
            {
                Post(character, LetterKind.AccountGift, (24001, 2));
                Post(character, LetterKind.Ticket, (StorageTicket, 1));
            }
            // Saved once, when goods and letters are complete, and before the player is told that
            // the character exists.
            _game.Accounts.Save();
            answer.created_char_id = character.Id;
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Refusals come first and change nothing. After them the old stay is ended, the saved
    /// character is put in order, Place brings him into a zone, and the snapshot goes out before
    /// the other news.
    /// </summary>
    void EnterCharacter(Player player, PACKET_REQ_ENTER_CHAR request)
    {
        // A name that contains NewNameWanted bars the way until the character is renamed. It is
        // answered like a character that doesn't exist.
        if (Living(player, request.char_id) is not { } character || character.Name.Contains(NewNameWanted))
        {
            player.Tell(new PACKET_ACK_ENTER_CHAR { result = Errors.NoCharacter });
            return;
        }
        // A block that lies in the past, or 0, lets him in. A running one is answered with its own
        // packet, which names the time when it ends.
        if (character.BlockedUntil > Stamp)
        {
            player.Tell(new PACKET_ACK_BLOCK_CHAR { block_time = character.BlockedUntil });
            return;
        }
        // Whoever comes in again stands in the old place no longer.
        if (player.Character == character)
        {
            Remember(player);
            Disappear(player);
        }
        else if (player.Character is not null)
            Leave(player);
        player.Account!.LastCharacter = character.Id;
        ComeBack(character);
        // Should the program end without a farewell, this is when he was here.
        character.LastLogout = Stamp;
        // A saved zone that the table doesn't know is replaced by the first one. This has to be
        // done before Place looks up where he stands.
        if (Tables.ZoneTable.TryGetData(character.Zone) is null)
            character.Zone = FirstZone;
        EndFlight(character);
        SendHome(character, kind => kind == Pet);
        // Nobody comes back to see others leave.
        if (character.Inside?.Run is { Status: DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE })
            character.Inside = null;
        Place(player, character);
        player.IsBack = true;
        // Must follow Place: the snapshot reads player.Zone without a null test, and it sends the
        // object id and the stats that were set there.
        player.Tell(Snapshot(player, character));
        TellArenaReward(player);
        TellPresence(character);
        BringGifts(character);
        Attend(player);
    }

    /// <summary>
    /// Binds player and character and puts him into a zone. An object id that he already has is
    /// kept, so he comes back under the same one. His goal is set to where he stands, so that no
    /// earlier walk goes on. A zone that is handed in replaces only the one he goes into; his
    /// position still comes from WhereIs.
    /// </summary>
    void Place(Player player, Character character, Zone? zone = null)
    {
        player.Character = character;
        _playing[character.Id] = player;
        if (player.ObjectId == 0)
            player.ObjectId = NewObject();
        (player.Zone, player.Position) = WhereIs(character);
        (player.Goal, player.Mode) = (player.Position, MOVE_MODE.MOVE_STOP);
        player.Sees = false;
        // Needs player.Character, which was set at the top. It also cuts health and mana to what
        // the character can have now.
        Calculate(player);
        Recall(player);
        GoInto(zone ?? player.Zone!, player);
    }

    /// <summary>
    /// Filled at the first entry by a search for methods of this signature, and kept from then on.
    /// </summary>
    Action<Player, PACKET_ACK_ENTER_CHAR>[]? _entries;

    /// <summary>All that a hero is told when he enters. A feature adds its part by a method that takes him and this answer, found by itself.</summary>
    PACKET_ACK_ENTER_CHAR Snapshot(Player player, Character character)
    {
        // The skill row in use is capped at the last one he has: a SkillRow of 3 with 2 rows gives
        // index 1. The team is 0 outside a run, or when the run doesn't know him.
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
                daily_instant_revive = RevivesToday(character),
                last_guild_gold_harvest_time = character.GoldHarvested,
                last_guild_aether_harvest_time = character.AetherHarvested,
                option_hide_helm = character.Hides.Helmet,
                option_hide_wing = character.Hides.Wings,
                option_hide_costume = character.Hides.Costume,
                option_hide_costume_back = character.Hides.Back,
                // Whoever comes back into a run knows by this which of its teams is his.
                indun_team_id = player.Zone.Run?.Of(player)?.Team ?? 0,
            },
            activate_skill_group_index = Math.Min(character.SkillRow, character.SkillRows - 1),
        };
        snapshot.overall_stat_list.AddRange(StatsOf(player));
        // Empty containers are sent too, for their size can't be told from the items.
        foreach (var container in Enum.GetValues<ITEM_CONTAINER_CATEGORY>())
            snapshot.item_container_list.Add(
                new ITEM_CONTAINER_INFO { item_container_category = container, available_slot_size = SizeOf(character, container) }
            );
        snapshot.item_list.AddRange(character.Items.Select(InfoOf));
        snapshot.last_buy_time_guild_halidom_buff_list.AddRange(BlessingsOf(character));
        snapshot.skill_list.AddRange(character.Skills.Select(skill => new SKILL_INFO { skill_id = skill.Key, skill_level = skill.Value }));
        snapshot.skill_group_list.AddRange(RowsOf(character));
        // Only id and time are kept of a finished quest. Its category is found by the id: SUB if
        // the table of side quests has it, otherwise MAIN.
        snapshot.quest_complete_list.AddRange(
            character.CompletedQuests.Select(quest => new QUEST_COMPLETE_INFO
            {
                quest_category = Tables.QuestSubTable.IsValidData(quest.Key) ? QUEST_CATEGORY.SUB : QUEST_CATEGORY.MAIN,
                quest_id = quest.Key,
                complete_time = quest.Value,
            })
        );
        snapshot.ads_remain_seconds_list.AddRange(AdvertsOf(player.Account!));
        // Has to come before the buffs are copied below. One that ends at this very moment counts
        // as over, as it does in Reconnect.
        character.Buffs.RemoveAll(static buff => buff.Ends <= Stamp);
        snapshot.elixir_stat_list.AddRange(ElixirsOf(character));
        snapshot.buff_list.AddRange(character.Buffs.Select(InfoOf));
        snapshot.mail_list.AddRange(MailOf(character).Select(InfoOf));
        // Friends for whom FriendOf gives null are dropped by OfType, and so are blocked players
        // below.
        snapshot.friend_list.AddRange(character.Friends.Keys.Select(friend => FriendOf(character, friend)).OfType<FRIEND_INFO>());
        snapshot.block_player_info_list.AddRange(
            character.Blocked.Select(block => BlockOf(block.Key, block.Value)).OfType<BLOCK_PLAYER_INFO>()
        );
        // All of them, for his game changes only what is named, and may still know what another hero refused.
        snapshot.social_block_option_list.AddRange(
            Enum.GetValues<BLOCK_OPTION_TYPE>()
                .Where(option => option != BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_NONE)
                .Select(option => new SOCIAL_BLOCK_OPTION { block_option_type = option, is_block = character.Refuses.Contains(option) })
        );
        snapshot.block_time_info_list.AddRange(BarsOf(character));
        snapshot.dungeon_list.AddRange(DungeonsOf(character));
        snapshot.dispatch_mission_list.AddRange(character.Dispatches.Select(sent => StateOf(sent.Key, sent.Value)));
        // Comes before the missions are read, so that the list already shows what this call
        // changes.
        FinishByTime(character, null);
        snapshot.mission_list.AddRange(MissionsOf(character));
        if (GuildOf(character.Id) is { } guild)
            snapshot.guild_info = Known(guild, player);
        // 0 or less means that there is no main quest to report; the side quests are added either
        // way.
        if (character.Quest > 0)
            snapshot.quest_progress_list.Add(ProgressOf(character));
        snapshot.quest_progress_list.AddRange(character.SideQuests.Select(ProgressOf));
        // Each category gets an entry, but only equipment has a set to choose. The others are told
        // 0.
        foreach (var category in Enum.GetValues<SYMBOLICLINK_CATEGORY>())
            snapshot.activate_symboliclink_index_list.Add(
                new ACTIVATE_SYMBOLICLINK_INDEX
                {
                    symboliclink_category = category,
                    activate_index = category == SYMBOLICLINK_CATEGORY.EQUIPMENT ? character.GearSet : 0,
                }
            );
        // The features come last, so they find the snapshot filled and can add to it or change
        // what stands there.
        foreach (var add in _entries ??= MethodsLike<Action<Player, PACKET_ACK_ENTER_CHAR>>())
            add(player, snapshot);
        return snapshot;
    }

    static CHAR_ESSENTIAL_INFO Essence(Character character) =>
        new()
        {
            char_id = character.Id,
            name = character.Name,
            class_id = character.Class,
            head_type = character.Head,
        };

    static CHAR_GRADE_INFO GradeOf(Character character) =>
        new()
        {
            level = character.Level,
            experience = character.Experience,
            mastery_level = character.MasteryLevel,
            mastery_experience = character.MasteryExperience,
            pk_chaotic_point = character.PkPoints,
        };

    static CHAR_BASIC_INFO BasicsOf(Character character) =>
        new()
        {
            char_id = character.Id,
            char_name = character.Name,
            char_class = character.Class,
            char_level = character.Level,
        };
}
