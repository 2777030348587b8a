#nullable enable
namespace Vandor.Client;

/// <summary>
/// What has changed since it was last drawn. Whoever writes a record says so here, and that is all he has to do: at the end of the frame each
/// open window that shows such records draws itself anew, once, however much has come.
/// </summary>
public static class Records
{
    static eRecord _changed;

    static void ResetStatics() => _changed = eRecord.None;

    public static void Changed(eRecord records) => _changed |= records;

    /// <summary>For whoever draws: what is new since he last asked.</summary>
    public static eRecord TakeChanges()
    {
        var changes = _changed;
        _changed = eRecord.None;
        return changes;
    }
}

/// <summary>What records are about, by the features' words.</summary>
[Flags]
public enum eRecord
{
    None = 0,

    /// <summary>Name, level and looks.</summary>
    Hero = 1 << 0,
    Stats = 1 << 1,
    Skills = 1 << 2,

    /// <summary>All that one has, money and what lies in store included.</summary>
    Items = 1 << 3,
    Collection = 1 << 4,
    Quests = 1 << 5,
    Missions = 1 << 6,
    Events = 1 << 7,
    Dungeons = 1 << 8,

    /// <summary>The arena, battlefields, the wanted and those who hunt them.</summary>
    Contests = 1 << 9,
    Rankings = 1 << 10,

    /// <summary>The guild, its fort, its raids and its wars.</summary>
    Guild = 1 << 11,
    Party = 1 << 12,

    /// <summary>How those in my party fare, and where. It comes every second, so only who names it hears of it.</summary>
    Health = 1 << 20,

    /// <summary>The dungeon that I am in: its task, scores and ranks. It changes with each blow, and only who names it hears of it.</summary>
    Run = 1 << 21,

    /// <summary>Friends, and whoever is kept away.</summary>
    Friends = 1 << 13,
    Mail = 1 << 14,
    Market = 1 << 15,
    Shop = 1 << 16,
    PetRace = 1 << 17,

    /// <summary>What belongs to the account, and what those who run the server switch.</summary>
    Account = 1 << 18,

    /// <summary>Where I am, and what is on there.</summary>
    Zone = 1 << 19,

    All = ~(Health | Run),
}
