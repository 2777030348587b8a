namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>What a <see cref="DailyCount"/> has counted today, by its name.</summary>
    public Dictionary<string, int> Counts { get; set; } = [];

    /// <summary>The day that all of his counts belong to.</summary>
    public long CountedOn { get; set; }
}

/// <summary>A new day has begun for something that was counted until <paramref name="Last"/>.</summary>
readonly record struct Turn(long Last, long Today)
{
    public bool IsNewWeek => WeekOf(Last) != WeekOf(Today);

    /// <summary>The week that has ended is the one before this.</summary>
    public bool IsNextWeek => WeekOf(Today) == WeekOf(Last) + 1;
}

/// <summary>Something that a hero may do only so often in a day. Whoever counts one more has him told of it.</summary>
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

/// <summary>
/// The one place where a day or a week ends. What it ends for is a hero or a guild, whether somebody plays or not: first each feature hands
/// over what was earned and not claimed, and zeroes what it counts; then those who play are told. A feature keeps a plain number and never asks
/// which day it belongs to.
/// </summary>
sealed class Counts : Feature
{
    readonly GuildBooks _guildBooks = null!;
    readonly Mail _mail = null!;
    readonly People _people = null!;

    readonly List<DailyCount> _daily = [];
    long _today;

    /// <summary>A count that is told as a field of the hero's own values.</summary>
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

    /// <summary>Comes before the first request of a day, too, so that nobody is measured by yesterday's counts.</summary>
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

    /// <summary>The day ends only once, so whatever is wrong with one of them must keep it from nobody else.</summary>
    void Try(Action turn)
    {
        try
        {
            turn();
        }
        catch (Exception error)
        {
            Loop.Report("[server] the end of a day", error);
        }
    }

    /// <summary>Whoever comes from a file or from nowhere may have missed some days.</summary>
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

    /// <summary>What somebody has earned and not claimed comes by letter. The server's own people open none.</summary>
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
