using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>Saved record of a player's account, shared by all of his heroes. A feature adds its properties in its own file.</summary>
public sealed partial class Account
{
    public string Id { get; set; } = "";
    public long LastCharacter { get; set; }
    public List<Character> Characters { get; set; } = [];

    /// <summary>Ids of the account's heroes, each of which is a record of its own.</summary>
    [JsonInclude]
    internal long[] Roster { get; set; } = [];

    /// <summary>Ids of heroes whose records can't be read. They stay in the roster, in case the records are repaired.</summary>
    [JsonIgnore]
    internal long[] Unread { get; set; } = [];
}

/// <summary>Saved record of a hero. A feature adds its properties in its own file.</summary>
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

    /// <summary>Skills on the battle pad, by slot. The second row's slots begin at 11.</summary>
    public Dictionary<int, int> Slots { get; set; } = [];
    public int SkillRow { get; set; }
    public int Quest { get; set; }
    public int Objective { get; set; }
    public int Progress { get; set; }
    public QUEST_PROGRESS_TYPE QuestState { get; set; }
    public Dictionary<int, long> CompletedQuests { get; set; } = [];
    public List<SideQuest> SideQuests { get; set; } = [];
    public List<Letter> Mail { get; set; } = [];

    /// <summary>Friends and open friend requests, by hero id.</summary>
    public Dictionary<long, FRIEND_INFO.FRIEND_STATE> Friends { get; set; } = [];

    /// <summary>Ids of the heroes that this one has blocked, and when.</summary>
    public Dictionary<long, long> Blocked { get; set; } = [];
    public HashSet<BLOCK_OPTION_TYPE> Refuses { get; set; } = [];
    public List<HeldBuff> Buffs { get; set; } = [];

    /// <summary>Permanent stat bonuses from elixirs, by stat.</summary>
    public Dictionary<int, float> Elixirs { get; set; } = [];
}

/// <summary>Saved data of the world that belongs to no single hero, such as market offers, rankings and races. A feature adds its
/// properties in its own file.</summary>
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

    /// <summary>Kind of the letter, which decides its text and how long it is kept.</summary>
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

    /// <summary>The attached item itself, if it was somebody's before and has upgrades or options of its own.</summary>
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
