using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Actions counted by missions, activities and achievements. The numbers are the MissionObjectiveType in their table rows; 48 to
/// 51 and 67 belong to events.</summary>
public enum Merit
{
    None,

    /// <summary>Highest level reached.</summary>
    Level,
    MainQuest,
    SideQuest,

    /// <summary>Reported with the monster's id.</summary>
    Kill,
    BossKill,

    /// <summary>Reported with the id of what was gathered.</summary>
    Gather,

    /// <summary>Reported with the dungeon's zone.</summary>
    EnterDungeon,
    ClearDungeon,

    /// <summary>Highest difficulty or floor cleared; reported with the dungeon's zone.</summary>
    ClearDifficulty,
    Dispatch,
    BattleField,
    Arena,
    Duel,
    KillPlayer,

    /// <summary>This one and those up to <see cref="Option"/> are reported with the item that was worked on.</summary>
    Enchant,
    Upgrade,
    Craft,
    Gem,
    Orb,
    Option,

    /// <summary>Reported with the kind of companion (its ItemType).</summary>
    Collect,
    RaiseCompanion,
    Sell,
    Buy,
    Trade,
    Friend,
    Party,
    Guild,
    Race,

    /// <summary>Reported with the currency that was earned.</summary>
    Earn,
    Spend,
    UseItem,
    LearnSkill,
    Explore,

    /// <summary>A companion mission of the highest level.</summary>
    RaiseDispatch,

    /// <summary>Seconds played.</summary>
    PlayTime = 48,

    /// <summary>Number of days on which the player signed in.</summary>
    Attend,

    /// <summary>Being online at the hour that the table row names.</summary>
    BeHere = 51,

    /// <summary>Days since the player returned after a long absence.</summary>
    Return = 67,
}

/// <summary>Saved record of a hero's progress in a mission.</summary>
public sealed class MissionCount
{
    public long Value { get; set; }

    /// <summary>Number of phases whose reward was claimed.</summary>
    public int Phase { get; set; }

    /// <summary>When counting began.</summary>
    public long Since { get; set; }

    /// <summary>When the last phase's reward was claimed.</summary>
    public long Done { get; set; }
}

public sealed partial class Character
{
    public Dictionary<int, MissionCount> Missions { get; set; } = [];
    public int AchievementPoints { get; set; }
}

/// <summary>
/// Server feature: progress of missions, activities and achievements. Every action is reported in one line, whether a mission needs it or not:
///
/// Achieve(player, Merit.Enchant);                     counts one
/// Achieve(player, Merit.Kill, monster.Row.EntityID);  with a target: missions with an ObjectiveParameterValue count only that one
/// Achieve(player, Merit.Earn, 1, gold);               counts several at once
/// Achieve(hero, Merit.Friend);                        works for a hero who is offline, too
/// Reach(player, Merit.Level, character.Level);        keeps the highest value instead of the sum
///
/// The rules are in the tables Mission and MissionPhase. MissionObjectiveType is a Merit. MissionResetType: 1 resets each day, 2 after
/// ResetPeriod weeks, 3 after ResetPeriod days, 4 on the day after the last reward. A phase's reward is given when the player claims it.
/// Categories with rewards of their own, such as a guild's, add a handler to <see cref="Claims"/>. Features that count all players' actions
/// together add one to <see cref="MeritsHeard"/>.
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

    /// <param name="player">The player who is sent the new count; null while the hero is offline.</param>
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
            // The counts are reset for heroes who are away, too. A period then begins with the hero's first action.
            if (before == 0)
                count.Since = Stamp;
            // Nothing is counted beyond the last phase, except for play time, since its window shows the whole day.
            if (merit == Merit.PlayTime)
                count.Value = sum(before, amount);
            else if (count.Phase < phases.Count)
                count.Value = Math.Min(sum(before, amount), phases[^1].ObjectiveValue);
            if (count.Value != before)
                player?.Tell(new PACKET_ACK_MISSION_INFO { mission_info = InfoOf(row.MissionID, count) });
        }
        foreach (var heard in MeritsHeard)
            heard(character, merit, with, amount);
        // A player who has just signed in has no zone yet, and quests aren't counted.
        if (player?.Zone is not null && AskedByQuests.TryGetValue(merit, out var kind))
            _quests.Count(player, kind, with);
    }

    /// <summary>Actions that also count for quests. Kills, talks, walks and gathered items aren't here, as they are reported where they
    /// happen, with their place.</summary>
    static readonly Dictionary<Merit, ObjectiveKind> AskedByQuests = new()
    {
        [Merit.EnterDungeon] = ObjectiveKind.EnterDungeon,
        [Merit.ClearDungeon] = ObjectiveKind.ClearDungeon,
        [Merit.Enchant] = ObjectiveKind.Enchant,
        [Merit.Option] = ObjectiveKind.OptionEnchant,
        [Merit.UseItem] = ObjectiveKind.UseItem,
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
            // A board of several weeks begins on the hero's first day. With calendar weeks he would never reach its last gifts.
            weekly when row.ResetPeriod > 1 => today - then >= row.ResetPeriod * 7,
            weekly => WeekOf(today) > WeekOf(then),
            period => today - then >= Math.Max(1, row.ResetPeriod),
            complete => count.Done > 0 && today != DayOf(count.Done),
            _ => false,
        };
    }

    /// <summary>Resets the missions whose period has ended, and calls <paramref name="owe"/> for each phase that was reached but not
    /// claimed.</summary>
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
            // This mission runs for some days after a player's return, and starts again only after his next long absence.
            if (row.MissionObjectiveType == (int)Merit.Return)
                missions.Remove(id);
            else
                (count.Value, count.Phase, count.Since, count.Done) = (0, 0, Stamp, 0);
        }
    }

    /// <summary>The next phase whose reward can be claimed, if any.</summary>
    public TData_MissionPhase? Reached(TData_Mission row, MissionCount count) =>
        Tables.MissionPhaseTable.TryGetData(row.MissionID, count.Phase + 1) is { } phase && count.Value >= phase.ObjectiveValue
            ? phase
            : null;

    /// <summary>Phases that were reached but not claimed. They are marked as claimed.</summary>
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

    /// <summary>Restarts a mission early. Unclaimed rewards are sent by mail, as at the end of a day.</summary>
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

    /// <summary>All missions that the hero has begun. The client forgets those that aren't in the list.</summary>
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
            && player.Character!.Missions.TryGetValue(row.MissionID, out var count)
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
