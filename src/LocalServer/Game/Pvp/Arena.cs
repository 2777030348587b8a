using System.Text.Json;
using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed class ArenaRecord
{
    public int Points { get; set; }
    public int Matches { get; set; }
    public int Wins { get; set; }
    public int Streak { get; set; }
    public int WinsToday { get; set; }

    /// <summary>Highest points of the day after a win. They decide about the tiers' rewards, so that a later defeat takes none
    /// away.</summary>
    public int BestToday { get; set; }

    [JsonIgnore]
    public int CountedToday => WinsToday > 0 ? Math.Max(BestToday, Points) : 0;

    /// <summary>Tiers whose reward was claimed today, one bit for each.</summary>
    public long Taken { get; set; }
}

public sealed partial class Character
{
    public ArenaRecord Arena { get; set; } = new();

    /// <summary>Ids of the opponents that were offered. They are saved, as the client may go on showing them after signing in
    /// again.</summary>
    public HashSet<long> Opponents { get; set; } = [];
}

public partial class Player
{
    /// <summary>Id of the opponent whom the player has chosen.</summary>
    public long Rival;

    /// <summary>Whether the player is still to be sent his new standing after a match.</summary>
    public bool AwaitsStanding;
}

public sealed partial class Person
{
    /// <summary>Whether this bot is online for one run only: the copy of a hero in the arena, or a bot whom his guild called to war.</summary>
    public bool LeavesAfterRun { get; set; }

    /// <summary>Whether this is the copy of a hero in the arena.</summary>
    public bool IsCopy => Row.Id == 0;
}

/// <summary>Server feature: the arena. Players fight copies of other heroes with a similar standing, for points and daily
/// rewards.</summary>
sealed class Arena : Feature
{
    readonly Belongings _belongings = null!;
    readonly Characters _characters = null!;
    readonly People _people = null!;
    readonly Runs _runs = null!;
    readonly Stats _stats = null!;

    const double NewcomersShare = 0.7;
    const int ForWin = 20,
        ForStreak = 2,
        MostForStreak = 10,
        ForLoss = 10,
        Opposed = 12,
        OpposedAtTop = 6,
        BestPoints = 2600,
        BestOfArena = 50;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_RANKING_INFO>((player, _) => OfferOpponents(player));
        Routes.On<PACKET_REQ_TOP_RANKING_INFO>(
            (player, _) =>
                player.Tell(
                    new PACKET_ACK_TOP_RANKING_INFO
                    {
                        ranking_top_list =
                        {
                            Ranked(_people.Everybody)
                                .Where(one => TierOf(one.Arena.Points) is { IsLeaderboardPrintable: 1 })
                                .Take(BestOfArena)
                                .Select(StandingOf),
                        },
                    }
                )
        );
        Routes.On<PACKET_REQ_ARENA_DAILY_REWARD>(
            (player, request) =>
            {
                var tier = Tables.ArenaRankTable.TryGetData(request.arena_rank_id);
                var answer = new PACKET_ACK_ARENA_DAILY_REWARD { result = Errors.CannotUse };
                if (tier is not null && (RewardsOf(player.Character!) & BitOf(tier)) != 0)
                {
                    player.Character!.Arena.Taken |= BitOf(tier);
                    _belongings.Give(player, (tier.DailyRewardItemID, tier.RewardAmount));
                    answer.result = 0;
                    answer.reward_item_list.Add(new ITEM_AMOUNT { item_id = tier.DailyRewardItemID, amount = tier.RewardAmount });
                }
                player.Tell(answer);
                if (answer.result == 0)
                    TellArenaReward(player);
            }
        );
    }

    public override void TurnDay(Character hero, Turn turn, List<Thing> unclaimed)
    {
        var owed = RewardsOf(hero);
        unclaimed.AddRange(
            Tables
                .ArenaRankTable.arrayData.Where(tier => (owed & BitOf(tier)) != 0)
                .Select(static tier => new Thing(tier.DailyRewardItemID, tier.RewardAmount))
        );
        (hero.Arena.WinsToday, hero.Arena.BestToday, hero.Arena.Taken) = (0, 0, 0);
    }

    public override void DayTurned(Player player) => TellArenaReward(player);

    // ---- Standing

    TData_ArenaRank? TierOf(int points) => Array.FindLast(Tables.ArenaRankTable.arrayData, row => row.MinArenaPoint <= points);

    static IEnumerable<Character> Ranked(IEnumerable<Character> all) =>
        all.Where(static one => one.Arena.Matches > 0).OrderByDescending(static one => one.Arena.Points).ThenBy(static one => one.Id);

    int PlaceOf(Character character) => 1 + _people.Everybody.Count(other => other.Arena.Points > character.Arena.Points);

    RANKING_INFO StandingOf(Character character) =>
        new()
        {
            ranking_id = PlaceOf(character),
            ranking_value = character.Arena.Points,
            basic_info = Characters.BasicsOf(character),
            battle_power = _stats.PowerOf(character),
            daily_win_count = character.Arena.WinsToday,
            total_count = character.Arena.Matches,
            total_win_count = character.Arena.Wins,
            total_win_repeated_count = character.Arena.Streak,
        };

    public void CountMatch(Character character, bool won, PACKET_ACK_COMPLETE_DUNGEON_REWARD result)
    {
        var record = character.Arena;
        record.Matches++;
        if (won)
        {
            var streak = TierOf(record.Points) is { IsChainWinBoost: 1 } ? Math.Min(MostForStreak, record.Streak * ForStreak) : 0;
            (record.Points, record.Wins, record.Streak, record.WinsToday) = (
                record.Points + ForWin + streak,
                record.Wins + 1,
                record.Streak + 1,
                record.WinsToday + 1
            );
            record.BestToday = Math.Max(record.BestToday, record.Points);
        }
        else
            (record.Points, record.Streak) = (Math.Max(0, record.Points - ForLoss), 0);
        (result.arena_score, result.arena_ranking, result.arena_daily_win_count) = (record.Points, PlaceOf(character), record.WinsToday);
        (result.arena_win_count, result.arena_continue_win_count, result.arena_total_count) = (record.Wins, record.Streak, record.Matches);
        if (Online(character.Id) is { } player)
            player.AwaitsStanding = true;
    }

    // ---- Daily rewards of the tiers

    static long BitOf(TData_ArenaRank tier) => 1L << (tier.ArenaRankID - 1);

    long RewardsOf(Character character)
    {
        var record = character.Arena;
        return record.WinsToday == 0
            ? 0
            : Tables.ArenaRankTable.arrayData.Where(tier => tier.MinArenaPoint <= record.CountedToday).Sum(BitOf) & ~record.Taken;
    }

    /// <summary>Sends the rewards that can be claimed. There are none before the day's first win.</summary>
    public void TellArenaReward(Player player)
    {
        var record = player.Character!.Arena;
        player.Tell(
            new PACKET_ACK_ARENA_DAILY_REWARD_INFO
            {
                arena_rank_id = TierOf(record.Points)?.ArenaRankID ?? 0,
                arena_reward_score = record.CountedToday,
                able_rank_id = RewardsOf(player.Character!),
            }
        );
    }

    // ---- Opponents

    /// <summary>Whether the hero has reached the highest level.</summary>
    bool IsGrown(Character one) => one.Level >= (int)Setting("MaxLevel");

    /// <summary>Offers the opponents with the nearest points. Heroes of the highest level only meet each other.</summary>
    void OfferOpponents(Player player)
    {
        var self = player.Character!;
        var isTop = IsGrown(self);
        // A new hero doesn't start at 0 points, where all opponents are weak, but a little below others of his battle power.
        if (self.Arena is { Matches: 0, Points: 0 })
            self.Arena.Points = (int)(PointsFor(_stats.PowerOf(self), BestPower) * NewcomersShare);
        var chosen = _people
            .Everybody.Where(other => other != self && IsGrown(other) == isTop)
            .OrderBy(other => Math.Abs(other.Arena.Points - self.Arena.Points))
            .ThenBy(other => Math.Abs(other.Level - self.Level))
            .Take(isTop ? OpposedAtTop : Opposed)
            .ToList();
        self.Opponents = [.. chosen.Select(static one => one.Id)];
        player.Tell(new PACKET_ACK_RANKING_INFO { my_info = StandingOf(self), ranking_arena_list = { chosen.Select(StandingOf) } });
    }

    /// <summary>Sends the player his new standing once he is back from the match.</summary>
    public void TellArenaStanding(Player player)
    {
        if (!player.AwaitsStanding || player.Zone is not { Passes: false })
            return;
        player.AwaitsStanding = false;
        OfferOpponents(player);
    }

    /// <summary>Chooses an opponent. Returns an error if he wasn't offered.</summary>
    public int AskForMatch(Player player, long rival)
    {
        if (!player.Character!.Opponents.Contains(rival))
            return Errors.Nobody;
        player.Rival = rival;
        return 0;
    }

    public int BeginMatch(Player player, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
    {
        var rival = player.Rival;
        player.Rival = 0;
        if (!player.Character!.Opponents.Remove(rival) || CharacterOf(rival) is not { } other)
            return Errors.Nobody;
        Loop.AtEnd(() =>
        {
            if (_runs.BeginRun(kind, row) is not { } run)
                return;
            _runs.EnterRun(run, player, 1);
            var copy = Likeness(other);
            _characters.Place(copy, copy.Self, run.Zone);
            _runs.EnterRun(run, copy, 2);
        });
        return 0;
    }

    /// <summary>A copy of a hero with his name, gear and skills, at full health and without friends or buffs.</summary>
    Person Likeness(Character other)
    {
        var self = JsonSerializer.Deserialize<Character>(JsonSerializer.SerializeToUtf8Bytes(other))!;
        (self.Id, self.Health, self.Mana) = (Accounts.NewId(), 0, 0);
        self.Friends.Clear();
        self.Buffs.Clear();
        self.Missed.Clear();
        var saying = _people.Inhabitants.People.Select(static one => one.Line).FirstOrDefault()!;
        return new(new Inhabitant(0, self.Name, self.Class, self.Head, self.Level, Trade.Hunter, 0, "", saying, []), self, _people.Hear)
        {
            LeavesAfterRun = true,
        };
    }

    int BestPower => _people.Selves.Values.Select(_stats.PowerOf).DefaultIfEmpty(1).Max();

    static int PointsFor(int power, int best) => (int)((long)BestPoints * Math.Min(power, best) / best);

    /// <summary>Gives the bots their first standings, by battle power. The scale is the same at all levels, so that a hero who reaches the
    /// highest one meets opponents as strong as those before.</summary>
    public void SeedArena()
    {
        var best = BestPower;
        foreach (var self in _people.Selves.Values)
            self.Arena = new()
            {
                Points = PointsFor(_stats.PowerOf(self), best),
                Matches = 20 + (int)(self.Id % 40),
                Wins = (int)((20 + self.Id % 40) * (35 + self.Id % 30) / 100),
                Streak = (int)(self.Id % 4),
            };
    }
}
