using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Saved record of what a hero paid to enter a dungeon, so that it can be given back.</summary>
public sealed class PaidEntry
{
    public int Zone { get; set; }
    public long Day { get; set; }

    /// <summary>Whether it was one of the day's free entries.</summary>
    public bool IsFree { get; set; }
    public List<Thing> Price { get; set; } = [];
}

/// <summary>Saved record of a run that ended while the hero was offline.</summary>
public sealed class MissedRun
{
    public int Zone { get; set; }
    public int Difficulty { get; set; }
    public bool IsWon { get; set; }

    /// <summary>Whether the run was already counted for the hero's missions, on the day of the victory and for his guild at that time.
    /// False in older files.</summary>
    public bool IsCounted { get; set; }

    /// <summary>Whether the hero has no more experience to get for the run: it brought none, or he already has it.</summary>
    public bool IsUnpaid { get; set; }
}

public sealed partial class Character
{
    /// <summary>The hero's last paid entry. Null once the run has ended, he has left it, or he has gained something in it. See <see
    /// cref="BrokenOff"/>.</summary>
    public PaidEntry? Entry { get; set; }

    /// <summary>Runs that the hero hasn't been told of yet.</summary>
    public List<MissedRun> Missed { get; set; } = [];
}

/// <summary>Says what happens to a paid entry if the run breaks off before the hero has gained anything, for instance at a restart of the
/// server.</summary>
enum BrokenOff
{
    GivenBack,

    /// <summary>The match counts as lost. Otherwise a player could avoid every defeat by breaking off.</summary>
    Defeat,
}

/// <summary>Server feature: the end of dungeon runs. Gives the rewards, also to members who are offline, and gives entries back if a run
/// breaks off.</summary>
sealed class RunEnds : Feature
{
    readonly Arena _arena = null!;
    readonly Belongings _belongings = null!;
    readonly Copies _copies = null!;
    readonly Dungeons _dungeons = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildMissions _guildMissions = null!;
    readonly Guilds _guilds = null!;
    readonly Levels _levels = null!;
    readonly Mail _mail = null!;
    readonly Missions _missions = null!;
    readonly People _people = null!;
    readonly Quests _quests = null!;
    readonly Rings _rings = null!;
    readonly Runs _runs = null!;

    static BrokenOff WhenBrokenOff(TData_ZoneInstance? kind) =>
        kind?.InstanceType == InstanceKind.Arena ? BrokenOff.Defeat : BrokenOff.GivenBack;

    /// <summary>A hero has gained something in a run, which he keeps in any case. So his entry, or his guild's for a raid, isn't given back
    /// if the run breaks off.</summary>
    public void UseUp(DungeonRun run, Player player)
    {
        player.Character!.Entry = null;
        if (_guilds.GuildOf(player) is { } guild && _guildBooks.BookOf(guild) is { RaidIsUsed: false } book && book.Raid == run)
        {
            book.RaidIsUsed = true;
            Accounts.Save();
        }
    }

    public void Complete(DungeonRun run, DUNGEON_COMPLETE_TYPE type, Func<DungeonMember, DUNGEON_COMPLETE_TYPE>? typeOf = null)
    {
        run.Status = DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE;
        run.Ends = Now + Runs.LeavesWithin;
        // Sends the damage ranking once more, so that it matches the result.
        _runs.TellRanks(run, atOnce: true);
        foreach (var monster in run.Zone.Monsters)
            (monster.BackAt, monster.HeldUntil) = (double.PositiveInfinity, double.PositiveInfinity);
        var members = run.Members.Where(member => !member.Left).Select(_runs.InfoOf).ToList();
        foreach (var (member, character, player) in HeroesOf(run))
        {
            character.Entry = null;
            var ending = typeOf?.Invoke(member) ?? type;
            var cleared = ending == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR;
            var isPaid = cleared || run.Kind.InstanceType == InstanceKind.BattleField;
            var record = _dungeons.RecordOf(character, run.Kind.ZoneID);
            var prize = isPaid
                ? _dungeons.PrizeOf(
                    character,
                    run.Kind,
                    run.Row,
                    !cleared
                        || record.Cleared.Add(run.Row.DungeonDifficultyType)
                            && Tables.MissionTable.IsValidData(run.Kind.FirstClearMissionID),
                    member,
                    cleared
                )
                : [];
            if (player is null)
            {
                foreach (var thing in prize)
                    _mail.Post(character, LetterKind.Reward, thing);
                Miss(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType, cleared, isPaid);
                if (cleared)
                    CountClear(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType);
                continue;
            }
            var result = new PACKET_ACK_COMPLETE_DUNGEON_REWARD
            {
                complete_type = ending,
                zone_id = _dungeons.RecordZone(run.Kind.ZoneID),
                zone_parameter = run.Row.DungeonDifficultyType,
                exp = 0,
                gold = 0,
                member_info = { members },
            };
            if (isPaid)
            {
                _belongings.Give(player, prize);
                (result.exp, result.gold) = (run.Row.RewardExp, Dungeons.GoldOf(run.Row, cleared));
                result.reward_item_list.AddRange(Dungeons.ThingsIn(prize));
                result.daily_reward_complete = record.Rewarded;
                _levels.GainExperience(player, run.Row.RewardExp);
            }
            player.Tell(result);
            if (IsAway(player))
                Miss(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType, cleared);
            // Counted only after the result was sent: the client then claims the gift for the first clear, and shows it with the result.
            if (cleared)
                CountClear(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType);
        }
        if (type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR)
            foreach (var member in run.Members)
                if (!member.Left && _people.Selves.TryGetValue(member.Id, out var fellow))
                    _guildMissions.CountForGuild(fellow, Merit.ClearDungeon, _dungeons.RecordZone(run.Kind.ZoneID));
    }

    /// <summary>Called when a run ends because nobody is in it any more. Heroes who have already gained something in it are told of its end
    /// when they return. The others get their entry back.</summary>
    public void BreakOff(DungeonRun run)
    {
        if (run.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE || run.Match is not null || Rings.IsRing(run))
            return;
        foreach (var (_, character, player) in HeroesOf(run))
            if (player is null && character.Entry is null)
                Miss(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType, isWon: false);
    }

    /// <summary>A run has ended without the hero's player, who is told so when he returns.</summary>
    public static void Miss(Character character, int zone, int difficulty, bool isWon, bool isPaid = false) =>
        character.Missed.Add(
            new()
            {
                Zone = zone,
                Difficulty = difficulty,
                IsWon = isWon,
                IsCounted = true,
                IsUnpaid = !isPaid,
            }
        );

    /// <summary>Whether the player is offline or has lost his connection. In the second case he must be sent everything all the same: if he
    /// reconnects he gets it, and only a new login loses it.</summary>
    public static bool IsAway(Player? player) => player?.Session is not { LostSince: null };

    /// <summary>The heroes who haven't left a run, each with his player if he is online and there. Without bots.</summary>
    public IEnumerable<(DungeonMember Member, Character Character, Player? Player)> HeroesOf(DungeonRun run)
    {
        foreach (var member in run.Members)
            if (
                !member.Left
                && !_people.Selves.ContainsKey(member.Id)
                && CharacterOf(member.Id) is { } character
                && character.Inside == run.Zone
            )
                yield return (member, character, Online(member.Id) is { } player && player.Zone == run.Zone ? player : null);
    }

    void CountClear(Character hero, int zone, int difficulty)
    {
        _missions.Reach(hero, Merit.ClearDifficulty, difficulty, _dungeons.RecordZone(zone));
        _missions.Achieve(hero, Merit.ClearDungeon, _dungeons.RecordZone(zone));
    }

    /// <summary>Tells a player who is back how his last run ended, and gives him its experience. Its items were sent by mail.</summary>
    public void HearOfRuns(Player player)
    {
        var character = player.Character!;
        foreach (var missed in character.Missed.ToArray())
        {
            character.Missed.Remove(missed);
            if (Tables.ZoneInstanceDifficultyTable.TryGetData(missed.Zone, missed.Difficulty) is not { } row)
                continue;
            Keeping.Announce(player, EndOf(missed));
            if (!missed.IsUnpaid)
                _levels.GainExperience(player, row.RewardExp);
            if (missed is { IsWon: true, IsCounted: false })
                CountClear(character, missed.Zone, missed.Difficulty);
            else if (missed is { IsWon: true, IsUnpaid: false })
                _quests.Count(player, ObjectiveKind.ClearDungeon, _dungeons.RecordZone(missed.Zone));
        }
        if (character.Entry is not { } entry || player.Zone is { Passes: true })
            return;
        character.Entry = null;
        if (WhenBrokenOff(Tables.ZoneInstanceTable.TryGetData(entry.Zone)) == BrokenOff.Defeat)
        {
            _arena.CountMatch(character, won: false, new());
            Keeping.Announce(
                player,
                new("Your last match broke off. It counts as lost.", "지난 대전이 도중에 끊겨 패배로 처리되었습니다.")
            );
            return;
        }
        if (entry.Day == DayOf(Stamp))
        {
            var record = _dungeons.RecordOf(character, entry.Zone);
            record.Today--;
            record.Free -= entry.IsFree ? 1 : 0;
        }
        _belongings.Give(player, entry.Price);
        _dungeons.TellEntries(player, entry.Zone);
        Keeping.Announce(
            player,
            new("Your last run broke off. You have its entry back.", "지난 던전이 도중에 끊겨 입장 횟수를 돌려받았습니다.")
        );
    }

    Saying EndOf(MissedRun missed) =>
        (Tables.ZoneInstanceTable.TryGetData(missed.Zone)?.InstanceType, missed.IsWon) switch
        {
            (InstanceKind.Arena or InstanceKind.Duel, true) => new(
                "You won your last match while you were away.",
                "자리를 비운 사이 지난 대전에서 승리했습니다."
            ),
            (InstanceKind.Arena or InstanceKind.Duel, false) => new(
                "Your last match ended without a victory while you were away.",
                "자리를 비운 사이 지난 대전이 승리 없이 끝났습니다."
            ),
            (InstanceKind.GuildWar, true) => new(
                "Your guild won its last war while you were away.",
                "자리를 비운 사이 길드가 지난 길드전에서 승리했습니다."
            ),
            (InstanceKind.GuildWar, false) => new(
                "Your guild's last war ended without a victory while you were away.",
                "자리를 비운 사이 지난 길드전이 승리 없이 끝났습니다."
            ),
            (_, true) => new("Your last run was won while you were away.", "자리를 비운 사이 지난 던전을 완료했습니다."),
            _ => new("Your last run ended without a victory while you were away.", "자리를 비운 사이 지난 던전이 승리 없이 끝났습니다."),
        };

    /// <summary>Moves a player out of a run, hunting ground or duel, back to where he came from.</summary>
    public void LeaveRun(Player player)
    {
        PartFromRun(player);
        if (player is Person { LeavesAfterRun: true } person)
        {
            person.LeavesAfterRun = false;
            Server.Leave(player);
        }
        else
            _copies.GoBack(player, ENTER_REASON.LEAVE_DUNGEON);
    }

    /// <summary>Ends a player's part in a run, however he leaves it. He is revived if he is dead, and after a duel he gets his earlier
    /// health back.</summary>
    public void PartFromRun(Player player)
    {
        var ring = player.Zone?.Run is { } run && Rings.IsRing(run) ? run.Of(player) : null;
        LeaveOthers(player);
        Runs.TellTeam(player, 0);
        _copies.StandUp(player);
        if (ring is not null)
            Rings.HealAfterRing(player, ring);
    }

    /// <summary>Tells the other members that a player has left. In a duel or arena match he loses by it.</summary>
    void LeaveOthers(Player player)
    {
        if (player.Zone?.Run is not { } run || run.Of(player) is not { } member)
            return;
        if (Rings.IsRing(run))
            _rings.EndRing(run, 3 - member.Team);
        if (run.Match is { } match && GuildBattles.WarriorOf(match, player) is { } own)
            own.Warrior.Left = true;
        member.Left = true;
        run.Zone.Tell(new PACKET_ACK_TEAM_MEMBER_EXIT { object_id = player.ObjectId }, except: player);
    }
}
