using System.Globalization;

namespace Vandor.LocalServer;

/// <summary>
/// How long the server has really run, whatever the machine's clock says. What has run out by the clock stops working at once, but is thrown away
/// only when the server has run for a day past that date. So a clock that was wrong for an evening destroys nothing.
/// </summary>
sealed class RunTime : Feature
{
    const double CountsEvery = 60;

    /// <summary>A clock that is set right by a few minutes isn't worth a word.</summary>
    const int Unremarkable = 600;

    /// <summary>No clock that is right shows a day before this one; an empty battery does.</summary>
    static readonly long First = new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    readonly Belongings _belongings = null!;
    readonly People _people = null!;
    readonly Storage _storage = null!;
    double _counted;

    /// <summary>The run before this one may have ended with a wrong clock.</summary>
    long _seen = long.MaxValue;

    Running Kept => Accounts.Realm.Running;

    public override void Answers()
    {
        Loop.Post(Begin);
        Loop.Every(CountsEvery, Count);
        Loop.Every(1, Watch);
    }

    void Watch()
    {
        // By such a clock all that has ever begun would count as over when it is right again.
        if (Stamp < First)
            return;
        var isSetBack = Stamp < _seen;
        _seen = Stamp;
        if (!isSetBack)
            return;
        foreach (var feature in Server.All)
            Loop.Post(() =>
            {
                feature.ClockSetBack();
                foreach (var hero in Accounts.Characters.Concat(_people.Selves.Values))
                    feature.ClockSetBack(hero);
            });
        Loop.Post(Accounts.Save);
    }

    /// <summary>How long it stood still only the clock knows. That it has gone back is certain.</summary>
    void Begin()
    {
        _counted = Now;
        if (Kept.Clock > 0 && Stamp < Kept.Clock - Unremarkable)
            TellJump(Kept.Clock);
        Mark();
    }

    void Count()
    {
        var passed = Now - _counted;
        _counted = Now;
        Kept.Seconds += passed;
        if (Math.Abs(Stamp - Kept.Clock - passed) > Unremarkable)
            TellJump(Kept.Clock + (long)passed);
        Mark();
    }

    /// <summary>What came while the clock showed such a day begins its time when the clock is right again.</summary>
    public override void TurnDay(Character hero, Turn turn, List<Thing> unclaimed)
    {
        if (Stamp < First)
            return;
        foreach (var letter in hero.Mail.Concat(_storage.AccountOf(hero)?.Mail ?? []))
            if (letter.Sent < First)
                letter.Sent = Stamp;
        foreach (var item in hero.Items)
            if (item.Expires > 0 && item.Expires < First)
                item.Expires = Stamp + Math.Max(24, _belongings.HoursOf((item.Item, 1))) * OneHour;
    }

    static void TellJump(long expected) =>
        Log.Warning(
            $"The machine's clock has jumped from {Shown(expected)} to {Shown(Stamp)}."
                + " What runs out by it is kept until the server has run for a day past its date"
        );

    static string Shown(long stamp) => DateTimeOffset.FromUnixTimeSeconds(stamp).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);

    /// <summary>Each hour of running notes what the clock showed. Dates that are still to come again don't count as reached.</summary>
    void Mark()
    {
        var marks = Kept.Marks;
        Kept.Clock = Stamp;
        marks.RemoveAll(mark => mark.Clock > Kept.Clock);
        if (marks.Count > 0 && Kept.Seconds - marks[^1].Seconds < OneHour)
            return;
        marks.Add(new(Kept.Clock, Kept.Seconds));
        while (marks.Count > 1 && Kept.Seconds - marks[1].Seconds >= OneDay)
            marks.RemoveAt(0);
        Accounts.Save();
    }

    /// <summary>Whether what ran out on this date may be thrown away.</summary>
    public bool IsLongPast(long date) => Kept.Marks is [var oldest, ..] && date <= oldest.Clock && Kept.Seconds - oldest.Seconds >= OneDay;
}

public sealed partial class Realm
{
    public Running Running { get; set; } = new();
}

/// <summary>What the server remembers of its own life.</summary>
public sealed class Running
{
    public double Seconds { get; set; }

    /// <summary>What the clock showed last.</summary>
    public long Clock { get; set; }

    /// <summary>What the clock showed at each hour of the last day of running; the oldest is just beyond it.</summary>
    public List<ClockMark> Marks { get; set; } = [];
}

public readonly record struct ClockMark(long Clock, double Seconds);
