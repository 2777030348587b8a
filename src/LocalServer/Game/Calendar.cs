namespace Vandor.LocalServer;

/// <summary>Days and weeks on the server's clock.</summary>
static class Calendar
{
    public const int OneMinute = 60,
        OneHour = 3600,
        OneDay = 24 * OneHour;

    public static long DayOf(long stamp) => stamp / OneDay;

    /// <summary>Weeks begin on Mondays.</summary>
    public static long WeekOf(long day) => (day + 3) / 7;

    /// <summary>Limits a saved time after the clock was set back (see <see cref="Feature.ClockSetBack()"/>): a start time is never in the
    /// future, and an end time is never further away than the whole duration.</summary>
    public static long NoLater(long stamp, long whole = 0) => Math.Min(stamp, GameServer.Stamp + whole);

    public static void NoLater<T>(Dictionary<T, long> stamps, long whole = 0)
        where T : notnull
    {
        foreach (var key in stamps.Keys.ToArray())
            stamps[key] = NoLater(stamps[key], whole);
    }

    /// <summary>The current time on the server's clock.</summary>
    public static DateTime Clock => DateTimeOffset.FromUnixTimeSeconds(GameServer.Stamp).DateTime;
}
