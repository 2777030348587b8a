using System.Numerics;
using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>What some have to do together in a copy of a dungeon that is theirs alone, and how far they have come.</summary>
public sealed class DungeonRun(Zone zone, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
{
    public Zone Zone => zone;
    public TData_ZoneInstance Kind => kind;
    public TData_ZoneInstanceDifficulty Row => row;

    /// <summary>The guild war that is fought here.</summary>
    public GuildMatch? Match;
    public DUNGEON_STATUS Status = DUNGEON_STATUS.DUNGEON_STATUS_OPEN;
    public readonly List<DungeonMember> Members = [];
    public readonly List<DungeonTask> Tasks = [];

    /// <summary>When the countdown ends, when time is up, and since when nobody is here.</summary>
    public double Works = double.PositiveInfinity,
        Ends = double.PositiveInfinity,
        Opened,
        EmptySince = double.PositiveInfinity;

    /// <summary>When its visitors hear next who has done most harm.</summary>
    public double RanksAt;

    /// <summary>The first task that matters is the run's own; others are extras.</summary>
    public DungeonTask? Main => Tasks.Find(task => task.Quest.DungeonQuestType == 1) ?? Tasks.FirstOrDefault();

    public DungeonMember? Of(Player player) => Members.Find(member => member.Id == player.Character?.Id && !member.Left);
}

/// <summary>Somebody who takes part. He stays listed when he falls or loses his line.</summary>
public sealed partial class DungeonMember
{
    public required long Id;
    public required string Name;
    public int Class,
        Level,
        Team = 1;

    /// <summary>How often he had been here today before: loot gets rarer.</summary>
    public int Entries;

    /// <summary>The day on which he came in, and whether he had its prize already.</summary>
    public (long Day, bool IsRewarded) Entered;
    public bool Came,
        Left,
        Told;
    public double StandsUpAt = double.PositiveInfinity;
    public bool IsLying => !double.IsInfinity(StandsUpAt);
    public readonly TEAM_MEMBER_PROGRESS_INFO Progress = new();
}

/// <summary>One of a dungeon's quests, at one of its objectives.</summary>
public sealed class DungeonTask(TData_DungeonQuest quest, List<TData_DungeonQuestObjective> steps)
{
    int _step;
    public int Value;
    public TData_DungeonQuest Quest => quest;
    public TData_DungeonQuestObjective Objective => steps[_step];
    public QUEST_PROGRESS_TYPE State = QUEST_PROGRESS_TYPE.WORK;

    public DUNGEON_QUEST_PROGRESS_INFO Info =>
        new()
        {
            dungeon_quest_id = quest.DungeonQuestID,
            dungeon_quest_progress_type = State,
            dungeon_quest_objective_index = Objective.ObjectiveIndex,
            dungeon_quest_objective_value = Value,
        };

    /// <summary>True when that was all of it.</summary>
    public bool Advance()
    {
        if (_step + 1 < steps.Count)
        {
            (_step, Value) = (_step + 1, 0);
            return false;
        }
        State = QUEST_PROGRESS_TYPE.FINISHED;
        return true;
    }
}

/// <summary>How often somebody has been in a dungeon, and what he has done there.</summary>
public sealed class DungeonRecord
{
    public int Free { get; set; }
    public int Today { get; set; }
    public bool Rewarded { get; set; }
    public HashSet<int> Cleared { get; set; } = [];
}

public sealed partial class Character
{
    public Dictionary<int, DungeonRecord> Dungeons { get; set; } = [];

    /// <summary>Where he came from to a place that one leaves by a button.</summary>
    public PlaceKept? CameFrom { get; set; }

    /// <summary>Where he stood in a hunting ground from which he went into a copy.</summary>
    public PlaceKept? LeftGround { get; set; }

    /// <summary>The copy of a zone that he is in. A restart ends it; then he stands where he came from.</summary>
    [JsonIgnore]
    [Fleeting]
    public Zone? Inside;

    [JsonIgnore]
    [Fleeting]
    public Vector3 InsideAt;
}

public sealed class PlaceKept
{
    public int Zone { get; set; }
    public long Channel { get; set; }
    public float X { get; set; }
    public float Y { get; set; }
    public float Z { get; set; }
}

public sealed partial class Zone
{
    /// <summary>What its visitors have to do. Only copies of dungeons have that.</summary>
    public DungeonRun? Run;

    /// <summary>The difficulty of a dungeon, or the quest that a copy of a field is for.</summary>
    public int Parameter { get; init; }

    /// <summary>It ends when its visitors have gone, so nobody's place is kept here.</summary>
    public bool Passes { get; init; }
    public bool Ended;
}
