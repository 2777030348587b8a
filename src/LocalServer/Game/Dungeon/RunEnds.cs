using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>What somebody has given for an entry.</summary>
public sealed class PaidEntry
{
    public int Zone { get; set; }
    public long Day { get; set; }

    /// <summary>It was one of those that a day brings.</summary>
    public bool IsFree { get; set; }
    public List<Thing> Price { get; set; } = [];
}

/// <summary>A run that ended while he was away.</summary>
public sealed class MissedRun
{
    public int Zone { get; set; }
    public int Difficulty { get; set; }
    public bool IsWon { get; set; }

    /// <summary>His missions have counted it, on the day on which it was won and for the guild that he had then. Older files don't say so.</summary>
    public bool IsCounted { get; set; }
}

public sealed partial class Character
{
    /// <summary>His last entry, until its run ends, he leaves it or has had something for it. See <see cref="BrokenOff"/>.</summary>
    public PaidEntry? Entry { get; set; }

    /// <summary>Those that he hasn't heard of yet.</summary>
    public List<MissedRun> Missed { get; set; } = [];
}

/// <summary>What an entry comes to whose run breaks off before anything was had for it, as when the servers end.</summary>
enum BrokenOff
{
    GivenBack,

    /// <summary>Who breaks off a match would otherwise never lose one.</summary>
    Defeat,
}

/// <summary>How a run ends: with a reward, also for those who are away just then, or by breaking off, and then the entry was for nothing.</summary>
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

    /// <summary>He has gained something in this run. What he or his guild gave to be here is used up by it: gains stay, whatever becomes of the run.</summary>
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
        // The last blows count on the board as they do in the result.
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
                if (isPaid)
                    character.Missed.Add(
                        new()
                        {
                            Zone = run.Kind.ZoneID,
                            Difficulty = run.Row.DungeonDifficultyType,
                            IsWon = cleared,
                            IsCounted = true,
                        }
                    );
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
            // The first clear's gift is claimed by the game, and joins what the result shows.
            if (cleared)
                CountClear(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType);
        }
        if (type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR)
            foreach (var member in run.Members)
                if (!member.Left && _people.Selves.TryGetValue(member.Id, out var fellow))
                    _guildMissions.CountForGuild(fellow, Merit.ClearDungeon, _dungeons.RecordZone(run.Kind.ZoneID));
    }

    /// <summary>The heroes who belong to a run until its end, each with his player if he is there.</summary>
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

    /// <summary>Whoever is back learns what became of his last run. What it brought has come as letters; what he learned there he has now.</summary>
    public void HearOfRuns(Player player)
    {
        var character = player.Character!;
        foreach (var missed in character.Missed.ToArray())
        {
            character.Missed.Remove(missed);
            if (Tables.ZoneInstanceDifficultyTable.TryGetData(missed.Zone, missed.Difficulty) is not { } row)
                continue;
            _levels.GainExperience(player, row.RewardExp);
            if (missed is { IsWon: true, IsCounted: false })
                CountClear(character, missed.Zone, missed.Difficulty);
            else if (missed.IsWon)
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

    /// <summary>Out of a run, a ground or a ring, back to where he came from.</summary>
    public void LeaveRun(Player player)
    {
        PartFromRun(player);
        if (player is Person { IsCopy: true })
            Server.Leave(player);
        else
            _copies.GoBack(player, ENTER_REASON.LEAVE_DUNGEON);
    }

    /// <summary>Whichever way he goes, he is on his feet, and out of a ring he comes as he went in.</summary>
    public void PartFromRun(Player player)
    {
        var ring = player.Zone?.Run is { } run && Rings.IsRing(run) ? run.Of(player) : null;
        LeaveOthers(player);
        Runs.TellTeam(player, 0);
        _copies.StandUp(player);
        if (ring is not null)
            Rings.HealAfterRing(player, ring);
    }

    /// <summary>The others go on without him. Whoever runs away from a ring has lost.</summary>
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
