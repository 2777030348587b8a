using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>What belongs to all characters of somebody. A feature adds what it keeps in its own file.</summary>
public sealed partial class Account
{
    public string Id { get; set; } = "";
    public long LastCharacter { get; set; }
    public List<Character> Characters { get; set; } = [];

    /// <summary>Their numbers, by which the file knows them: each is kept by itself.</summary>
    [JsonInclude]
    internal long[] Roster { get; set; } = [];

    /// <summary>Those whose record can't be read. They may be one day, by a mended hand or program.</summary>
    [JsonIgnore]
    internal long[] Unread { get; set; } = [];
}

/// <summary>One character as it is kept between visits. A feature adds what it keeps in its own file.</summary>
public sealed partial class Character
{
    public long Id { get; set; }
    public int Server { get; set; } = 1;
    public string Name { get; set; } = "";
    public int Class { get; set; }
    public int Head { get; set; }
    public int Level { get; set; } = 1;
    public long Experience { get; set; }
    public int Zone { get; set; }
    public float X { get; set; }
    public float Y { get; set; }
    public float Z { get; set; }
    public float Health { get; set; }
    public float Mana { get; set; }
    public long Created { get; set; }
    public long LastLogout { get; set; }
    public long Deleted { get; set; }
    public List<HeldItem> Items { get; set; } = [];
    public Dictionary<int, int> Skills { get; set; } = [];

    /// <summary>The battle pad: skill by slot, those of the second row from 11 on.</summary>
    public Dictionary<int, int> Slots { get; set; } = [];
    public int SkillRow { get; set; }
    public int Quest { get; set; }
    public int Objective { get; set; }
    public int Progress { get; set; }
    public QUEST_PROGRESS_TYPE QuestState { get; set; }
    public Dictionary<int, long> CompletedQuests { get; set; } = [];
    public List<SideQuest> SideQuests { get; set; } = [];
    public List<Letter> Mail { get; set; } = [];

    /// <summary>Friends, and those who asked or were asked to become one.</summary>
    public Dictionary<long, FRIEND_INFO.FRIEND_STATE> Friends { get; set; } = [];

    /// <summary>Whom he doesn't want to hear, and since when.</summary>
    public Dictionary<long, long> Blocked { get; set; } = [];
    public HashSet<BLOCK_OPTION_TYPE> Refuses { get; set; } = [];
    public List<HeldBuff> Buffs { get; set; } = [];

    /// <summary>What elixirs have added for good, by stat.</summary>
    public Dictionary<int, float> Elixirs { get; set; } = [];
}

/// <summary>What belongs to the world and to nobody in it: offers, rankings, races. A feature adds what it keeps in its own file.</summary>
public sealed partial class Realm { }

public sealed partial class HeldBuff
{
    public long Serial { get; set; }
    public int Effect { get; set; }
    public int Ability { get; set; }
    public int Level { get; set; }
    public long Ends { get; set; }
}

public sealed class Letter
{
    public long Serial { get; set; }

    /// <summary>Names its words, and how long it is kept.</summary>
    public int Kind { get; set; }
    public long Sent { get; set; }
    public int Item { get; set; }
    public long Amount { get; set; }
    public int Hours { get; set; }
    public BELONG_TYPE Belong { get; set; }
    public int Enchant { get; set; }
    public int Level { get; set; }

    [JsonInclude, JsonPropertyName("Bound")]
    bool BoundOfOlderFiles
    {
        set => Belong = value ? BELONG_TYPE.BELONG_GENERAL : Belong;
    }

    /// <summary>The gift itself, where it was somebody's before and isn't like others of its kind.</summary>
    public HeldItem? Returned { get; set; }

    [JsonIgnore]
    public Thing Gift =>
        new(Item, Amount)
        {
            Hours = Hours,
            Belong = Belong,
            Enchant = Enchant,
            Level = Level,
        };
}

public sealed partial class SideQuest
{
    public int Quest { get; set; }
    public int Objective { get; set; }
    public int Progress { get; set; }
    public QUEST_PROGRESS_TYPE State { get; set; }
}
