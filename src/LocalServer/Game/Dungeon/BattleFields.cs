using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: battlefields, where two teams fight. Each kill gives a point, and the first team with enough points
/// wins.</summary>
sealed class BattleFields : Feature
{
    readonly GuildBattles _guildBattles = null!;
    readonly Missions _missions = null!;
    readonly Parties _parties = null!;
    readonly Rings _rings = null!;
    readonly RunEnds _runEnds = null!;
    readonly Runs _runs = null!;
    readonly Stats _stats = null!;

    const int PointsToWin = 15,
        KillsOfHeroes = 3;

    /// <summary>How many times more a player achieves there than a bot of the same battle power.</summary>
    public const float WorthOfHeroes = 1.25f;

    const double StandsUpAfter = 10,
        LiesAtLeast = 5;

    /// <summary>Divides the players into two teams of equal strength. Parties stay together, and the strongest of the others join the
    /// weaker team.</summary>
    public void EnterBattle(List<Player> players, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
    {
        var parties = players
            .GroupBy(player => _parties.PartyOf(player)?.Id ?? -player.Character!.Id)
            .OrderByDescending(static party => party.Count())
            .ThenByDescending(static party => StrengthOf(party))
            .ToList();
        var (first, second) = (new List<Player>(), new List<Player>());
        // If there are few opponents, the largest party still stays together.
        var most = Math.Max((players.Count + 1) / 2, parties[0].Count());
        foreach (var party in parties)
        {
            var (side, other) = StrengthOf(first) <= StrengthOf(second) ? (first, second) : (second, first);
            if (side.Count + party.Count() > most)
                (side, other) = (other, side);
            foreach (var player in party)
                (side.Count < most ? side : other).Add(player);
        }
        _runs.EnterRun(players, kind, row, player => first.Contains(player) ? 1 : 2);
    }

    /// <summary>Strength of some players together. Squared, because a hero with twice the battle power does twice the damage and also
    /// survives twice as long.</summary>
    public static float StrengthOf(IEnumerable<Player> all) =>
        all.Sum(static player => MathF.Pow(player.Stats[STAT_TYPE.BattlePower] * (player is Person ? 1 : WorthOfHeroes), 2));

    /// <summary>By how many points the player's team is ahead, also in a guild war. Bots of a leading team fight more slowly. 0 if it is
    /// the larger team, whose bots always fight at full speed.</summary>
    public static int LeadOf(Player player)
    {
        if (
            player.Zone?.Run is not { } run
            || run.Match is null && run.Kind.InstanceType != InstanceKind.BattleField
            || run.Of(player)?.Team is not { } team
        )
            return 0;
        return CountOf(run, team) > CountOf(run, 3 - team) ? 0 : ScoreOf(run, team) - ScoreOf(run, 3 - team);
    }

    public static int CountOf(DungeonRun run, int team) => run.Members.Count(member => !member.Left && member.Team == team);

    static int ScoreOf(DungeonRun run, int team) =>
        run.Members.Where(member => member.Team == team).Sum(member => member.Progress.kill_player);

    public override void Beaten(Player fallen, Player killer, DungeonRun? run, bool struckFirst)
    {
        if (run?.Match is { } match)
        {
            _guildBattles.FellInWar(match, fallen, killer);
            return;
        }
        if (run is not null && Rings.IsRing(run))
        {
            _rings.EndRing(run, run.Of(killer)?.Team ?? 0);
            return;
        }
        if (run?.Of(fallen) is not { } his || run.Of(killer) is not { } mine)
            return;
        mine.Progress.kill_player++;
        mine.Progress.repeated_kill_player++;
        his.Progress.death++;
        his.Progress.repeated_kill_player = 0;
        LetLie(run, his);
        run.Zone.Tell(
            new PACKET_ACK_BATTLE_PROGRESS_INFO
            {
                attacker_team_id = mine.Team,
                attacker_id = killer.ObjectId,
                target_id = fallen.ObjectId,
                repeated_kill = mine.Progress.repeated_kill_player,
                a_team_score = ScoreOf(run, 1),
                b_team_score = ScoreOf(run, 2),
            }
        );
        Mark(run, mine, mine.Progress.repeated_kill_player >= KillsOfHeroes);
        Mark(run, his, hero: false);
        if (ScoreOf(run, mine.Team) >= PointsToWin)
            EndBattle(run);
    }

    static void Mark(DungeonRun run, DungeonMember member, bool hero)
    {
        var mark = hero ? BATTLE_INFO.BATTLE_HERO : BATTLE_INFO.BATTLE_NONE;
        if (member.Progress.battle_info == mark)
            return;
        member.Progress.battle_info = mark;
        Runs.TellProgress(run, member);
    }

    /// <summary>Sets when a dead hero revives. If possible he revives together with others of his team, as one who came back alone would
    /// only be killed again. The others' revival isn't delayed for it, since their clients already count down.</summary>
    public void LetLie(DungeonRun run, DungeonMember fallen) =>
        fallen.StandsUpAt = run
            .Members.Where(other => other.Team == fallen.Team && other.IsLying && other.StandsUpAt >= Now + LiesAtLeast)
            .Select(static other => other.StandsUpAt)
            .DefaultIfEmpty(Now + StandsUpAfter)
            .Max();

    public void RiseAgain(DungeonRun run, DungeonMember member, Player fallen)
    {
        if (!fallen.Dead || fallen.Zone != run.Zone)
            return;
        (fallen.Position, fallen.Goal) = (Runs.TeamPlace(run.Zone, member.Team), Runs.TeamPlace(run.Zone, member.Team));
        (fallen.Health, fallen.Mana) = (fallen.MaxHealth, fallen.MaxMana);
        fallen.Tell(
            new PACKET_ACK_REVIVE
            {
                revive_option = REVIVE_OPTION.STAND,
                current_coordinate_info = fallen.Position.ToRecord(),
                stat_info = { _stats.StatsOf(fallen) },
            }
        );
        run.Zone.Tell(
            new PACKET_NTF_REVIVE
            {
                object_id = fallen.ObjectId,
                stat_info = { _stats.StatsOf(fallen) },
                current_coordinate_info = fallen.Position.ToRecord(),
            },
            except: fallen
        );
    }

    public void EndBattle(DungeonRun run)
    {
        // An attack can kill several heroes, and the first death may already have ended the battle.
        if (run.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE)
            return;
        var (a, b) = (ScoreOf(run, 1), ScoreOf(run, 2));
        foreach (var (_, hero, _) in _runEnds.HeroesOf(run))
            _missions.Achieve(hero, Merit.BattleField, run.Kind.ZoneID);
        _runEnds.Complete(
            run,
            DUNGEON_COMPLETE_TYPE.DUNGEON_DRAW,
            member =>
                a == b ? DUNGEON_COMPLETE_TYPE.DUNGEON_DRAW
                : member.Team == 1 == a > b ? DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR
                : DUNGEON_COMPLETE_TYPE.DUNGEON_FAILED
        );
    }
}
