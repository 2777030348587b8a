#nullable enable
namespace Vandor.Client;

/// <summary>
/// That something has changed since it was last drawn. Each message that may concern what is open says so by itself; whoever changes a record
/// without one, or some frames after it, says so here. At the end of the frame every open window draws itself anew, once, however much has come.
/// </summary>
public static class Records
{
    static eRecord _changed;
    static bool _isNews;

    static void ResetStatics() => (_changed, _isNews) = (eRecord.None, false);

    /// <summary>Whatever is open may show it.</summary>
    public static void Changed() => _isNews = true;

    /// <summary>So may a part of the main screen, or a page that asks the server anew because of it.</summary>
    public static void Changed(eRecord records)
    {
        _changed |= records;
        _isNews |= (records & eRecord.All) != 0;
    }

    /// <summary>For whoever draws: what is new since he last asked.</summary>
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

/// <summary>What records are about, as far as the main screen shows them or a page asks because of them.</summary>
[Flags]
public enum eRecord
{
    None = 0,

    /// <summary>Name, level and looks.</summary>
    Hero = 1 << 0,
    Skills = 1 << 1,

    /// <summary>All that one has, money and what lies in store included.</summary>
    Items = 1 << 2,
    Collection = 1 << 3,
    Quests = 1 << 4,
    Missions = 1 << 5,

    /// <summary>The arena, battlefields, the wanted and those who hunt them.</summary>
    Contests = 1 << 6,

    /// <summary>The guild, its fort, its raids and its wars.</summary>
    Guild = 1 << 7,
    Party = 1 << 8,

    /// <summary>Friends, and whoever is kept away.</summary>
    Friends = 1 << 9,
    Mail = 1 << 10,

    /// <summary>What things go for at the market.</summary>
    Market = 1 << 11,
    Shop = 1 << 12,

    /// <summary>What belongs to the account, and what those who run the server switch.</summary>
    Account = 1 << 13,

    /// <summary>Where I am, and what is on there.</summary>
    Zone = 1 << 14,

    /// <summary>How those in my party fare, and where. It comes every second, and no window is drawn anew for it.</summary>
    Health = 1 << 15,

    /// <summary>The dungeon that I am in: its task, scores and ranks. It changes with each blow, and no window is drawn anew for it.</summary>
    Run = 1 << 16,

    All = ~(Health | Run),
}
