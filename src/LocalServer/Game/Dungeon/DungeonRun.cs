using System.Numerics;
using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A dungeon run: a group in its own instance of a dungeon, with its tasks and progress.</summary>
public sealed class DungeonRun(Zone zone, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
{
    public Zone Zone => zone;
    public TData_ZoneInstance Kind => kind;
    public TData_ZoneInstanceDifficulty Row => row;

    /// <summary>The guild war that is fought in this instance, if any.</summary>
    public GuildMatch? Match;
    public DUNGEON_STATUS Status = DUNGEON_STATUS.DUNGEON_STATUS_OPEN;
    public readonly List<DungeonMember> Members = [];
    public readonly List<DungeonTask> Tasks = [];

    /// <summary>End of the countdown, end of the run's time, when it was opened, and since when no player is in it.</summary>
    public double Works = double.PositiveInfinity,
        Ends = double.PositiveInfinity,
        Opened,
        EmptySince = double.PositiveInfinity;

    /// <summary>Whether the countdown to the fight has begun.</summary>
    public bool IsStarting => !double.IsPositiveInfinity(Works);

    /// <summary>When the damage ranking is sent again.</summary>
    public double RanksAt;

    /// <summary>The task that decides the run: the first main task. All others are optional.</summary>
    public DungeonTask? Main => Tasks.Find(task => task.Quest.DungeonQuestType == 1) ?? Tasks.FirstOrDefault();

    public DungeonMember? Of(Player player) => Members.Find(member => member.Id == player.Character?.Id && !member.Left);
}

/// <summary>Member of a dungeon run. He stays in the list when he dies or loses his connection.</summary>
public sealed partial class DungeonMember
{
    public required long Id;
    public required string Name;
    public int Class,
        Level,
        Team = 1;

    /// <summary>How often the hero had entered this dungeon today before. In some dungeons more entries mean less loot.</summary>
    public int Entries;

    /// <summary>The day on which the hero entered, and whether he already had that day's reward.</summary>
    public (long Day, bool IsRewarded) Entered;
    public bool Came,
        Left,
        Told;
    public double StandsUpAt = double.PositiveInfinity;
    public bool IsLying => !double.IsInfinity(StandsUpAt);
    public readonly TEAM_MEMBER_PROGRESS_INFO Progress = new();
}

/// <summary>One of a dungeon's quests, with its current objective and progress.</summary>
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

    /// <summary>Goes on to the next objective. True if there was none left.</summary>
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

/// <summary>Saved record of a hero's entries and clears of one dungeon.</summary>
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

    /// <summary>Where the hero was before he entered a zone that he leaves by a button.</summary>
    public PlaceKept? CameFrom { get; set; }

    /// <summary>The hero's position in a hunting ground, from which he entered an instance.</summary>
    public PlaceKept? LeftGround { get; set; }

    /// <summary>The instance that the hero is in. A restart of the server ends it, and he returns to where he came from.</summary>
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
    /// <summary>The dungeon run in this zone. Only instances of dungeons have one.</summary>
    public DungeonRun? Run;

    /// <summary>Difficulty of a dungeon, or id of the quest that an instance of a field was made for.</summary>
    public int Parameter { get; init; }

    /// <summary>Whether this is an instance, which ends when its players have left. Nobody's position is saved in it.</summary>
    public bool Passes { get; init; }
    public bool Ended;
}
