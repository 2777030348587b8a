namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Today's value of each <see cref="DailyCount"/>, by its name.</summary>
    public Dictionary<string, int> Counts { get; set; } = [];

    /// <summary>The day on which the hero was last counted.</summary>
    public long CountedOn { get; set; }
}

/// <summary>Change of day for a hero or guild; <paramref name="Last"/> is the day of its previous change.</summary>
readonly record struct Turn(long Last, long Today)
{
    public bool IsNewWeek => WeekOf(Last) != WeekOf(Today);

    /// <summary>Whether the week that has ended is the one directly before this one.</summary>
    public bool IsNextWeek => WeekOf(Today) == WeekOf(Last) + 1;
}

/// <summary>Count of an action that a hero may do only a limited number of times a day. Each increase is sent to the client.</summary>
sealed class DailyCount(string name, Func<float> most, Action<CHAR_SPECIFIC_INFO, int> show)
{
    public int Of(Character hero) => hero.Counts.GetValueOrDefault(name);

    public int LeftFor(Character hero) => Math.Max(0, (int)most() - Of(hero));

    public void Add(Player player, int amount = 1)
    {
        player.Character!.Counts[name] = Of(player.Character) + amount;
        var told = new CHAR_SPECIFIC_INFO();
        Show(player.Character, told);
        player.Tell(new PACKET_ACK_CHAR_SPECIFIC { specific_info = told });
    }

    internal void Show(Character hero, CHAR_SPECIFIC_INFO told) => show(told, Of(hero));
}

/// <summary>Server feature: the change of day and week, for all heroes and guilds, online or not. First each feature hands over unclaimed
/// rewards and resets its counts, then the online players are sent the new values. So a feature keeps plain numbers and never asks which
/// day they belong to.</summary>
sealed class Counts : Feature
{
    readonly GuildBooks _guildBooks = null!;
    readonly Mail _mail = null!;
    readonly People _people = null!;

    readonly List<DailyCount> _daily = [];
    long _today;

    /// <summary>Creates a daily count that the client receives as a field of the hero's info; <paramref name="most"/> names the setting
    /// with its limit.</summary>
    public DailyCount Daily(string name, string most, Action<CHAR_SPECIFIC_INFO, int> show)
    {
        _daily.Add(new(name, () => Setting(most), show));
        return _daily[^1];
    }

    public override void Answers() => Loop.Every(1, Turn);

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) => Show(player.Character!, snapshot.char_specific_info);

    public override void DayTurned(Player player)
    {
        var told = new CHAR_SPECIFIC_INFO();
        Show(player.Character!, told);
        player.Tell(new PACKET_ACK_CHAR_SPECIFIC { specific_info = told });
    }

    void Show(Character hero, CHAR_SPECIFIC_INFO told)
    {
        foreach (var count in _daily)
            count.Show(hero, told);
    }

    /// <summary>Changes the day if a new one has begun. Also runs before each request, so that none is checked against yesterday's
    /// counts.</summary>
    public void Turn()
    {
        if (DayOf(Stamp) == _today)
            return;
        _today = DayOf(Stamp);
        foreach (var hero in Accounts.Characters.Concat(_people.Selves.Values).ToArray())
            Try(() => TurnFor(hero));
        foreach (var guild in Accounts.Guilds.ToArray())
            Try(() => TurnFor(guild));
        Accounts.Save();
        foreach (var player in Playing.ToArray())
        foreach (var feature in Server.All)
            Try(() => feature.DayTurned(player));
    }

    /// <summary>Runs one step of the change of day. An error in it is only reported: the day changes only once, and must change for all
    /// others too.</summary>
    void Try(Action turn)
    {
        try
        {
            turn();
        }
        catch (Exception error)
        {
            Loop.Report("[server] a step of the daily reset failed", error);
        }
    }

    /// <summary>Changes the day for one hero. A hero who was just loaded or created may have missed several days.</summary>
    public void TurnFor(Character hero)
    {
        var turn = new Turn(hero.CountedOn, DayOf(Stamp));
        if (turn.Last == turn.Today)
            return;
        hero.CountedOn = turn.Today;
        var unclaimed = new List<Thing>();
        foreach (var feature in Server.All)
            feature.TurnDay(hero, turn, unclaimed);
        hero.Counts.Clear();
        HandOver(hero, unclaimed);
    }

    /// <summary>Sends a hero's unclaimed rewards by mail. Bots get none, as they open no mail.</summary>
    public void HandOver(Character hero, List<Thing> unclaimed)
    {
        if (!_people.Selves.ContainsKey(hero.Id))
            foreach (var kind in unclaimed.GroupBy(static thing => thing with { Amount = 0 }))
                _mail.Post(hero, LetterKind.Reward, kind.Key with { Amount = kind.Sum(static thing => thing.Amount) });
    }

    void TurnFor(GUILD_INFO guild)
    {
        var book = _guildBooks.BookOf(guild);
        if (book.Day == _today)
            return;
        var turn = new Turn(book.Day, _today);
        book.Day = _today;
        foreach (var feature in Server.All)
            feature.TurnDay(guild, turn);
    }
}
