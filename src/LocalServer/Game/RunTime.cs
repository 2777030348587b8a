using System.Globalization;

namespace Vandor.LocalServer;

/// <summary>Server feature: measures how long the server has really run, whatever the machine's clock says. Expired things stop working at
/// once, but are deleted only after the server has run for a day past their date. So nothing is lost when the clock is wrong for an
/// evening.</summary>
sealed class RunTime : Feature
{
    const double CountsEvery = 60;

    /// <summary>Clock corrections of up to this many seconds aren't logged.</summary>
    const int Unremarkable = 600;

    /// <summary>A clock that shows an earlier date than this is wrong, for instance after its battery was empty.</summary>
    static readonly long First = new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    readonly Belongings _belongings = null!;
    readonly People _people = null!;
    readonly Storage _storage = null!;
    double _counted;

    /// <summary>The clock's time at the last check. The first check always counts as set back, as the previous run may have ended with a
    /// wrong clock.</summary>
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
        // While the clock shows an impossibly early date, don't limit saved start times to it: once the clock is right again, everything
        // would count as over.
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

    /// <summary>Logs a clock that went back while the server was off. A clock that went forward can't be told from a long pause.</summary>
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

    /// <summary>Letters and items that arrived while the clock showed an impossible date begin their time once the clock is right
    /// again.</summary>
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
                + " Expired items and letters are deleted only after the server has run for another day"
        );

    static string Shown(long stamp) => DateTimeOffset.FromUnixTimeSeconds(stamp).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);

    /// <summary>Notes the clock's time once per hour of running. Marks that now lie in the future are removed, as their date isn't reached
    /// yet.</summary>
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

    /// <summary>Whether things that expired on this date may be deleted.</summary>
    public bool IsLongPast(long date) => Kept.Marks is [var oldest, ..] && date <= oldest.Clock && Kept.Seconds - oldest.Seconds >= OneDay;
}

public sealed partial class Realm
{
    public Running Running { get; set; } = new();
}

/// <summary>Saved record of the server's running time.</summary>
public sealed class Running
{
    public double Seconds { get; set; }

    /// <summary>The clock's time when it was last noted.</summary>
    public long Clock { get; set; }

    /// <summary>The clock's time at each hour of the last day of running. The oldest mark is just over a day old.</summary>
    public List<ClockMark> Marks { get; set; } = [];
}

public readonly record struct ClockMark(long Clock, double Seconds);
