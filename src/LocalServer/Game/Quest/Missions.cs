using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>What missions, activities and achievements count. The number is the MissionObjectiveType of their rows; 48 to 51 and 67 are those of events.</summary>
public enum Merit
{
    None,

    /// <summary>The highest level.</summary>
    Level,
    MainQuest,
    SideQuest,

    /// <summary>Told with the kind of monster that fell.</summary>
    Kill,
    BossKill,

    /// <summary>Told with what was gathered.</summary>
    Gather,

    /// <summary>Told with the dungeon's zone.</summary>
    EnterDungeon,
    ClearDungeon,

    /// <summary>The highest difficulty or floor, with the dungeon's zone.</summary>
    ClearDifficulty,
    Dispatch,
    BattleField,
    Arena,
    Duel,
    KillPlayer,

    /// <summary>Told with the item that was worked on, as are the next ones.</summary>
    Enchant,
    Upgrade,
    Craft,
    Gem,
    Orb,
    Option,

    /// <summary>Told with the kind of companion (its ItemType).</summary>
    Collect,
    RaiseCompanion,
    Sell,
    Buy,
    Trade,
    Friend,
    Party,
    Guild,
    Race,

    /// <summary>Told with the currency that was earned.</summary>
    Earn,
    Spend,
    UseItem,
    LearnSkill,
    Explore,

    /// <summary>A mission of the highest level that is open to companions.</summary>
    RaiseDispatch,

    /// <summary>Seconds played.</summary>
    PlayTime = 48,

    /// <summary>Days on which he came.</summary>
    Attend,

    /// <summary>That he is here at the hour that the row names.</summary>
    BeHere = 51,

    /// <summary>Days since he came back from a long absence.</summary>
    Return = 67,
}

/// <summary>How far somebody has come with a mission.</summary>
public sealed class MissionCount
{
    public long Value { get; set; }

    /// <summary>The phases that have been paid.</summary>
    public int Phase { get; set; }

    /// <summary>When the count of this mission began.</summary>
    public long Since { get; set; }

    /// <summary>When its last phase was paid.</summary>
    public long Done { get; set; }
}

public sealed partial class Character
{
    public Dictionary<int, MissionCount> Missions { get; set; } = [];
    public int AchievementPoints { get; set; }
}

/// <summary>
/// All goals of all kinds are counted here. Whoever lets a player do something reports it in one line, whether a mission asks for it or not:
///
/// Achieve(player, Merit.Enchant);                     one more
/// Achieve(player, Merit.Kill, monster.Row.EntityID);  with what: missions that name one (ObjectiveParameterValue) count only that
/// Achieve(player, Merit.Earn, 1, gold);               several at once
/// Achieve(hero, Merit.Friend);                        also while he is away
/// Reach(player, Merit.Level, character.Level);        the highest counts, not the sum
///
/// The rest is in the table Mission: MissionObjectiveType (a Merit), MissionResetType (1 anew each day, 2 after ResetPeriod weeks, 3 after ResetPeriod days, 4 the day after its last gift),
/// StartTime and EndTime; and in MissionPhase. A phase is paid when the player claims it. Categories that are paid in a way of their own
/// (a guild's) put it into <see cref="Claims"/>; who wants to hear of all deeds, for goals that many share, adds himself to <see cref="MeritsHeard"/>.
/// </summary>
sealed class Missions : Feature
{
    readonly Belongings _belongings = null!;
    readonly Counts _counts = null!;
    readonly Quests _quests = null!;

    public const int CooperativeMission = 6,
        PurchasedMission = 8;

    public readonly Dictionary<int, Action<Player, TData_Mission>> Claims = [];
    public readonly List<Action<Character, Merit, int, long>> MeritsHeard = [];
    ILookup<int, TData_Mission>? _missionsByMerit;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_REFRESH_MISSION_INFO>((player, _) => TellMissions(player));
        Routes.On<PACKET_REQ_REWARD_MISSION>(ClaimMission);
    }

    public override void DayTurned(Player player) => TellMissions(player);

    public override void Slain(Player player, Monster monster, long experience, int gold)
    {
        Achieve(player, Merit.Kill, monster.Row.EntityID);
        if (monster.Row.MonsterGradeType >= Combat.BossGrade)
            Achieve(player, Merit.BossKill, monster.Row.EntityID);
    }

    public void Achieve(Player player, Merit merit, int with = 0, long amount = 1) =>
        CountMerit(player.Character, player, merit, with, amount, static (count, more) => count + more);

    public void Achieve(Character hero, Merit merit, int with = 0) =>
        CountMerit(hero, Online(hero.Id), merit, with, 1, static (count, more) => count + more);

    public void Reach(Player player, Merit merit, long value, int with = 0) =>
        CountMerit(player.Character, player, merit, with, value, Math.Max);

    public void Reach(Character hero, Merit merit, long value, int with = 0) =>
        CountMerit(hero, Online(hero.Id), merit, with, value, Math.Max);

    /// <param name="player">Who is told of it; null while the hero is away.</param>
    void CountMerit(Character? character, Player? player, Merit merit, int with, long amount, Func<long, long, long> sum)
    {
        if (character is null || amount <= 0)
            return;
        _missionsByMerit ??= Tables
            .MissionTable.arrayData.Where(row => row.MissionCategoryType != CooperativeMission)
            .ToLookup(row => row.MissionObjectiveType);
        foreach (var row in _missionsByMerit[(int)merit])
        {
            if (row.ObjectiveParameterValue != 0 && row.ObjectiveParameterValue != with || !Runs(row) || !Shop.HasMission(character, row))
                continue;
            var count = CountOf(character, row);
            var phases = Tables.MissionPhaseTable.TryGetDataListById(row.MissionID);
            if (phases is null)
                continue;
            var before = count.Value;
            // Beyond the last phase there is nothing to tell, but for the time of play: its board shows all of the day.
            if (merit == Merit.PlayTime)
                count.Value = sum(before, amount);
            else if (count.Phase < phases.Count)
                count.Value = Math.Min(sum(before, amount), phases[^1].ObjectiveValue);
            if (count.Value != before)
                player?.Tell(new PACKET_ACK_MISSION_INFO { mission_info = InfoOf(row.MissionID, count) });
        }
        foreach (var heard in MeritsHeard)
            heard(character, merit, with, amount);
        // Whoever has just signed in stands nowhere yet.
        if (player?.Zone is not null && AskedByQuests.TryGetValue(merit, out var kind))
            _quests.Count(player, kind, with);
    }

    /// <summary>What quests ask for too. Kills, talks, ways and things gathered are reported where they happen, with their place.</summary>
    static readonly Dictionary<Merit, ObjectiveKind> AskedByQuests = new()
    {
        [Merit.EnterDungeon] = ObjectiveKind.EnterDungeon,
        [Merit.ClearDungeon] = ObjectiveKind.ClearDungeon,
        [Merit.Enchant] = ObjectiveKind.Enchant,
        [Merit.Option] = ObjectiveKind.OptionEnchant,
    };

    static bool Runs(TData_Mission row) => Attendance.IsNow(row.StartTime, row.EndTime);

    public static MissionCount CountOf(Character character, TData_Mission row) => CountOf(character.Missions, row);

    public static MissionCount CountOf(Dictionary<int, MissionCount> missions, TData_Mission row)
    {
        if (!missions.TryGetValue(row.MissionID, out var count))
            missions.Add(row.MissionID, count = new MissionCount { Since = Stamp });
        return count;
    }

    static bool IsOver(TData_Mission row, MissionCount count, long today)
    {
        const int daily = 1,
            weekly = 2,
            period = 3,
            complete = 4;
        var then = DayOf(count.Since);
        return row.MissionResetType switch
        {
            daily => today != then,
            weekly => WeekOf(today) - WeekOf(then) >= Math.Max(1, row.ResetPeriod),
            period => today - then >= Math.Max(1, row.ResetPeriod),
            complete => count.Done > 0 && today != DayOf(count.Done),
            _ => false,
        };
    }

    /// <summary>Begins anew what has ended by this day, and names each phase that was reached and never claimed.</summary>
    public void TurnCounts(
        Dictionary<int, MissionCount> missions,
        Turn turn,
        Func<TData_Mission, bool> isMine,
        Action<TData_Mission, TData_MissionPhase> owe
    )
    {
        foreach (var (id, count) in missions)
        {
            if (Tables.MissionTable.TryGetData(id) is not { } row || !isMine(row) || !IsOver(row, count, turn.Today))
                continue;
            foreach (var phase in Unclaimed(row, count))
                owe(row, phase);
            // Somebody is welcomed back for some days, and then not until he has been away again.
            if (row.MissionObjectiveType == (int)Merit.Return)
                missions.Remove(id);
            else
                (count.Value, count.Phase, count.Since, count.Done) = (0, 0, Stamp, 0);
        }
    }

    /// <summary>The next phase that he may claim.</summary>
    public TData_MissionPhase? Reached(TData_Mission row, MissionCount count) =>
        Tables.MissionPhaseTable.TryGetData(row.MissionID, count.Phase + 1) is { } phase && count.Value >= phase.ObjectiveValue
            ? phase
            : null;

    /// <summary>What was reached and never claimed. It counts as paid from now on.</summary>
    public IEnumerable<TData_MissionPhase> Unclaimed(TData_Mission row, MissionCount count)
    {
        while (Reached(row, count) is { } phase)
        {
            count.Phase++;
            yield return phase;
        }
    }

    public override void ClockSetBack(Character hero) => ClockSetBack(hero.Missions);

    public static void ClockSetBack(Dictionary<int, MissionCount> missions)
    {
        foreach (var count in missions.Values)
            (count.Since, count.Done) = (NoLater(count.Since), NoLater(count.Done));
    }

    public override void TurnDay(Character hero, Turn turn, List<Thing> unclaimed) =>
        TurnCounts(hero.Missions, turn, row => !Claims.ContainsKey(row.MissionCategoryType), (_, phase) => Owe(hero, phase, unclaimed));

    static void Owe(Character hero, TData_MissionPhase phase, List<Thing> unclaimed)
    {
        hero.AchievementPoints += phase.AchievementPoint;
        if (phase.RewardItemID > 0)
            unclaimed.Add((phase.RewardItemID, phase.RewardAmount));
    }

    /// <summary>Begins one before its time is up. What was earned by it comes as at the end of a day.</summary>
    public void BeginAnew(Character hero, TData_Mission row)
    {
        var unclaimed = new List<Thing>();
        if (hero.Missions.TryGetValue(row.MissionID, out var before))
            foreach (var phase in Unclaimed(row, before))
                Owe(hero, phase, unclaimed);
        _counts.HandOver(hero, unclaimed);
        hero.Missions[row.MissionID] = new() { Since = Stamp };
    }

    public static MISSION_INFO InfoOf(int mission, MissionCount count) =>
        new()
        {
            mission_id = mission,
            objective_value = count.Value,
            phase_index = count.Phase,
        };

    /// <summary>All that he has begun: the game forgets what isn't told.</summary>
    public List<MISSION_INFO> MissionsOf(Character character) =>
        [
            .. character
                .Missions.Keys.Select(id => Tables.MissionTable.TryGetData(id))
                .OfType<TData_Mission>()
                .Select(row => InfoOf(row.MissionID, CountOf(character, row))),
        ];

    void TellMissions(Player player) =>
        player.Tell(new PACKET_ACK_REFRESH_MISSION_INFO { mission_info_list = { MissionsOf(player.Character!) } });

    void ClaimMission(Player player, PACKET_REQ_REWARD_MISSION request)
    {
        var row = Tables.MissionTable.TryGetData(request.mission_id);
        if (row is not null && Claims.TryGetValue(row.MissionCategoryType, out var claim))
        {
            claim(player, row);
            return;
        }
        var answer = new PACKET_ACK_REWARD_MISSION { result = Errors.QuestNotReady };
        if (
            row is not null
            && Shop.HasMission(player.Character!, row)
            && CountOf(player.Character!, row) is var count
            && Reached(row, count) is { } phase
        )
        {
            if (++count.Phase == Tables.MissionPhaseTable.TryGetDataListById(row.MissionID)!.Count)
                count.Done = Stamp;
            (answer.result, answer.mission_info) = (0, InfoOf(row.MissionID, count));
            if (phase.AchievementPoint > 0)
            {
                player.Character!.AchievementPoints += phase.AchievementPoint;
                player.Tell(
                    new PACKET_ACK_CHAR_SPECIFIC
                    {
                        specific_info = new CHAR_SPECIFIC_INFO { achievement_point = player.Character.AchievementPoints },
                    }
                );
            }
            if (phase.RewardItemID > 0)
            {
                _belongings.Give(player, new Thing(phase.RewardItemID, phase.RewardAmount));
                answer.item_list.Add(new ITEM_AMOUNT { item_id = phase.RewardItemID, amount = phase.RewardAmount });
            }
        }
        player.Tell(answer);
    }
}
