#nullable enable
namespace Vandor.Client;

/// <summary>Marks data as changed, so that open windows refresh. Packets that may concern a window do this automatically; code that changes
/// a record without a packet, or some frames after it, must call Changed. All open windows refresh once at the end of the frame, however
/// many changes there were.</summary>
public static class Records
{
    static eRecord _changed;
    static bool _isNews;

    static void ResetStatics() => (_changed, _isNews) = (eRecord.None, false);

    /// <summary>Refreshes all open windows.</summary>
    public static void Changed() => _isNews = true;

    /// <summary>Refreshes all open windows, and the parts of the main screen or pages that depend on these records.</summary>
    public static void Changed(eRecord records)
    {
        _changed |= records;
        _isNews |= (records & eRecord.All) != 0;
    }

    /// <summary>Returns the changes since the last call.</summary>
    public static eRecord TakeChanges()
    {
        var changes = _changed;
        _changed = eRecord.None;
        return changes;
    }

    public static bool TakeNews()
    {
        var isNews = _isNews;
        _isNews = false;
        return isNews;
    }
}

/// <summary>Groups of records, as far as the main screen shows them or a page sends a new request when they change.</summary>
[Flags]
public enum eRecord
{
    None = 0,

    /// <summary>Name, level and appearance.</summary>
    Hero = 1 << 0,
    Skills = 1 << 1,

    /// <summary>All items, including currencies and the storage.</summary>
    Items = 1 << 2,
    Collection = 1 << 3,
    Quests = 1 << 4,
    Missions = 1 << 5,

    /// <summary>Arena, battlefields, wanted players and bounty hunters.</summary>
    Contests = 1 << 6,

    /// <summary>The guild, its fort, raids and wars.</summary>
    Guild = 1 << 7,
    Party = 1 << 8,

    /// <summary>Friends and blocked players.</summary>
    Friends = 1 << 9,
    Mail = 1 << 10,

    /// <summary>Market offers and prices.</summary>
    Market = 1 << 11,
    Shop = 1 << 12,

    /// <summary>Account data, and features that the server switches on or off.</summary>
    Account = 1 << 13,

    /// <summary>The current zone and its events.</summary>
    Zone = 1 << 14,

    /// <summary>Health and positions of party members. Changes every second, so windows don't refresh for it.</summary>
    Health = 1 << 15,

    /// <summary>Objectives, scores and ranks in the current dungeon. Changes with each hit, so windows don't refresh for it.</summary>
    Run = 1 << 16,

    All = ~(Health | Run),
}
