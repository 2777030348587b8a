/*
 * Ranks heroes and guilds by category. Scores come from the totals in Deeds, which grow with the
 * merits that Missions reports, from the minutes played, or directly from level and power. A
 * ranking is counted when it is first asked for and then kept in _ranks or _guildRanks; RankAnew
 * empties both at intervals, and the next request counts again. Places can therefore lag behind
 * the heroes' actions until the next update.
 */
namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Totals of the hero's actions that count in rankings.</summary>
    public Dictionary<RANKING_CATEGORY, long> Deeds { get; set; } = [];
    /// <summary>
    /// Grows by one at each tick of a 60 second timer for those who are playing. ScoreOf turns it
    /// into full hours.
    /// </summary>
    public long MinutesPlayed { get; set; }
}

/// <summary>Server feature: the rankings of all heroes, bots included, and of guilds. They are updated at intervals, not with every
/// action.</summary>
sealed class Rankings : Feature
{
    readonly Guilds _guilds = null!;
    readonly Missions _missions = null!;
    readonly People _people = null!;
    readonly Stats _stats = null!;

    const double RanksEvery = 600;
    /// <summary>
    /// Limits the list that is sent, not the ranking: a hero in place 250 still finds his own
    /// entry.
    /// </summary>
    const int BestShown = 100;

    /// <summary>
    /// Merits that aren't listed here don't count for a ranking. Main and side quests share one
    /// category and so one total. Categories such as level or battle power are missing because
    /// ScoreOf reads them from the hero himself.
    /// </summary>
    static readonly Dictionary<Merit, RANKING_CATEGORY> CountedDeeds = new()
    {
        [Merit.Enchant] = RANKING_CATEGORY.RANKING_EQUIP_ENCHANT,
        [Merit.Upgrade] = RANKING_CATEGORY.RANKING_EQUIP_UPGRADE,
        [Merit.Option] = RANKING_CATEGORY.RANKING_EQUIP_OPTION,
        [Merit.Gem] = RANKING_CATEGORY.RANKING_GEM_COMPOSE,
        [Merit.Craft] = RANKING_CATEGORY.RANKING_CRAFT,
        [Merit.MainQuest] = RANKING_CATEGORY.RANKING_QUEST,
        [Merit.SideQuest] = RANKING_CATEGORY.RANKING_QUEST,
        [Merit.ClearDungeon] = RANKING_CATEGORY.RANKING_DUNGEON,
        [Merit.BossKill] = RANKING_CATEGORY.RANKING_BOSS_KILL,
        [Merit.Gather] = RANKING_CATEGORY.RANKING_GATHER,
    };

    /// <summary>
    /// Full rankings by category, not cut to BestShown. A missing key means that the category
    /// hasn't been counted since the last update. The entries are shared by all answers until then.
    /// </summary>
    readonly Dictionary<RANKING_CATEGORY, List<PLAYER_RANKING_INFO>> _ranks = [];
    readonly Dictionary<RANKING_CATEGORY, List<GUILD_RANKING_INFO>> _guildRanks = [];

    public override void Answers()
    {
        // Adds the reported amount to the hero's total at once, although the place changes only
        // with the next count.
        _missions.MeritsHeard.Add(
            static (hero, merit, _, amount) =>
            {
                if (CountedDeeds.TryGetValue(merit, out var category))
                    CountDeed(hero, category, amount);
            }
        );
        Routes.On<PACKET_REQ_PLAYER_RANKING>((player, request) => player.Tell(RanksFor(player, request.ranking_category)));
        Loop.Every(
            60,
            () =>
            {
                foreach (var player in Playing)
                    player.Character!.MinutesPlayed++;
            }
        );
        // Between two updates all players see the same count.
        Loop.Every(RanksEvery, RankAnew);
    }

    public static void CountDeed(Character character, RANKING_CATEGORY category, long amount = 1) =>
        character.Deeds[category] = character.Deeds.GetValueOrDefault(category) + amount;

    /// <summary>
    /// Only forgets the old rankings and counts nothing, so categories that nobody asks for cost no
    /// work. Both lists are emptied before the notice goes out, so a client that asks again at once
    /// gets new numbers. Players of type Person are left out of the notice.
    /// </summary>
    public void RankAnew()
    {
        _ranks.Clear();
        _guildRanks.Clear();
        foreach (var player in Playing)
            if (player is not Person)
                player.Tell(new PACKET_NTF_PLAYER_RANKING_UPDATED());
    }

    PACKET_ACK_PLAYER_RANKING RanksFor(Player player, RANKING_CATEGORY category)
    {
        var answer = new PACKET_ACK_PLAYER_RANKING { ranking_category = category };
        // Guild categories have their own lists in the answer and return early, so ScoreOf never
        // sees them.
        if (category is RANKING_CATEGORY.RANKING_GUILD_TOTAL or RANKING_CATEGORY.RANKING_GUILD_WARFARE)
        {
            var guilds = GuildsBy(category);
            answer.guild_ranking_top_list.AddRange(guilds.Take(BestShown));
            // Null for a player without a guild, which matches no entry, so guild_ranking_self
            // stays unset. The same happens to a guild with a score of 0, as it isn't ranked.
            var own = _guilds.GuildOf(player)?.guild_basic_info.guild_id;
            if (guilds.Find(entry => entry.basic_info.guild_id == own) is { } his)
                answer.guild_ranking_self = his;
            return answer;
        }
        // The first request after an update pays for the count and stores it for the following
        // ones.
        if (!_ranks.TryGetValue(category, out var ranks))
            _ranks.Add(category, ranks = RankPlayers(category));
        if (ranks.Find(entry => entry.basic_info.char_id == player.Character!.Id) is { } mine)
        {
            // His place is that of the last count, but a new name or guild is shown at once.
            mine.basic_info.char_name = player.Character!.Name;
            // Written into the shared entry, so other players who ask later also see the change. A
            // hero who has left his guild gets an empty name.
            mine.guild_name = _guilds.GuildOf(player)?.guild_basic_info.guild_name ?? "";
            answer.ranking_self = mine;
        }
        answer.ranking_top_list.AddRange(ranks.Take(BestShown));
        return answer;
    }

    /// <summary>
    /// The one way to the guild rankings, both for the ranking window and for PlaceOf, so both show
    /// the same place.
    /// </summary>
    List<GUILD_RANKING_INFO> GuildsBy(RANKING_CATEGORY category)
    {
        if (!_guildRanks.TryGetValue(category, out var guilds))
            _guildRanks.Add(category, guilds = RankGuilds(category));
        return guilds;
    }

    /// <summary>A guild's rank, the same in every window. A guild founded since the last update comes after all others.</summary>
    public int PlaceOf(GUILD_INFO guild)
    {
        // Guilds with a score of 0 aren't in the list either and get the same place as new ones.
        // With 12 ranked guilds, that is 13 for each of them.
        var all = GuildsBy(RANKING_CATEGORY.RANKING_GUILD_TOTAL);
        return all.Find(entry => entry.basic_info.guild_id == guild.guild_basic_info.guild_id)?.ranking ?? all.Count + 1;
    }

    /// <summary>
    /// Leaves out heroes without points and breaks ties by the lower id, so that equal scores don't
    /// change places from one count to the next. Scores of 50 for ids 9 and 4 and 30 for id 7 give
    /// the order 4, 9, 7 with places 1, 2 and 3: equal scores don't share a place.
    /// </summary>
    List<PLAYER_RANKING_INFO> RankPlayers(RANKING_CATEGORY category) =>
        [
            .. _people
                .Everybody.Select(character => (Character: character, Score: ScoreOf(character, category)))
                .Where(static entry => entry.Score > 0)
                .OrderByDescending(static entry => entry.Score)
                .ThenBy(static entry => entry.Character.Id)
                .Select(
                    (entry, index) =>
                    {
                        var who = Characters.BasicsOf(entry.Character);
                        who.char_mastery_level = entry.Character.MasteryLevel;
                        // The sorting has used the full score, so capping it to the largest int
                        // here doesn't affect the places.
                        return new PLAYER_RANKING_INFO
                        {
                            basic_info = who,
                            ranking = index + 1,
                            score = (int)Math.Min(int.MaxValue, entry.Score),
                            guild_name = _guilds.GuildOf(entry.Character.Id)?.guild_basic_info.guild_name ?? "",
                        };
                    }
                ),
        ];

    /// <summary>
    /// Warfare ranks by wins, with 0 for a guild without warfare data; any other category adds up
    /// the power of the members. Members whose character isn't found add 0. Equal scores keep the
    /// order of Accounts.Guilds, because the sort is stable.
    /// </summary>
    List<GUILD_RANKING_INFO> RankGuilds(RANKING_CATEGORY category) =>
        [
            .. Accounts
                .Guilds.Select(guild =>
                    (
                        Guild: guild,
                        Score: category == RANKING_CATEGORY.RANKING_GUILD_WARFARE
                            ? guild.guild_warfare_info?.win_count ?? 0
                            : guild.guild_member_info_list.Sum(member => CharacterOf(member.char_id) is { } one ? _stats.PowerOf(one) : 0L)
                    )
                )
                .Where(static entry => entry.Score > 0)
                .OrderByDescending(static entry => entry.Score)
                .Select(
                    static (entry, index) =>
                        new GUILD_RANKING_INFO
                        {
                            basic_info = entry.Guild.guild_basic_info,
                            ranking = index + 1,
                            score = (int)Math.Min(int.MaxValue, entry.Score),
                            guild_mark_info = entry.Guild.guild_mark_info,
                        }
                ),
        ];

    /// <summary>
    /// Level 50 with mastery 120 gives 50120, so mastery decides between equal levels as long as it
    /// stays below 1000. For play time, 150 minutes count as 2 hours, and less than 60 give 0,
    /// which keeps the hero out of the ranking. Bots get LivedBefore on top: one of level 30 with
    /// id 10 starts with 60 + 3 = 63 points for quests. The remainder of the id makes bots of equal
    /// level differ, and always by the same amount.
    /// </summary>
    long ScoreOf(Character character, RANKING_CATEGORY category) =>
        category switch
        {
            RANKING_CATEGORY.RANKING_BATTLE_POWER => _stats.PowerOf(character),
            RANKING_CATEGORY.RANKING_LEVEL => character.Level * 1000L + character.MasteryLevel,
            // Bots are online all the time, and no player could overtake them.
            RANKING_CATEGORY.RANKING_PLAY_TIME => _people.Selves.ContainsKey(character.Id) ? 0 : character.MinutesPlayed / 60,
            _ => character.Deeds.GetValueOrDefault(category),
        } + (_people.Selves.ContainsKey(character.Id) ? LivedBefore(character, category) : 0);

    /// <summary>Points with which bots start, as if they had played for long.</summary>
    static long LivedBefore(Character self, RANKING_CATEGORY category) =>
        category switch
        {
            RANKING_CATEGORY.RANKING_QUEST => self.Level * 2 + self.Id % 7,
            RANKING_CATEGORY.RANKING_DUNGEON => Math.Max(0, self.Level - 6) * 3 + self.Id % 5,
            RANKING_CATEGORY.RANKING_PLAY_TIME => self.Level * 4 + self.Id % 13,
            RANKING_CATEGORY.RANKING_BOSS_KILL => self.Level / 2 + self.Id % 5,
            RANKING_CATEGORY.RANKING_GATHER => self.Level * 6 + self.Id % 37,
            _ => 0,
        };
}
