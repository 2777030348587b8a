namespace Vandor.LocalServer;

/// <summary>Days and weeks on the servers' clock.</summary>
static class Calendar
{
    public const int OneMinute = 60,
        OneHour = 3600,
        OneDay = 24 * OneHour;

    public static long DayOf(long stamp) => stamp / OneDay;

    /// <summary>Weeks begin on Mondays.</summary>
    public static long WeekOf(long day) => (day + 3) / 7;

    /// <summary>
    /// The bound of whatever somebody waits for, see <see cref="Feature.ClockSetBack()"/>: its beginning is never still to come, and its end never
    /// further away than its whole time.
    /// </summary>
    public static long NoLater(long stamp, long whole = 0) => Math.Min(stamp, GameServer.Stamp + whole);

    public static void NoLater<T>(Dictionary<T, long> stamps, long whole = 0)
        where T : notnull
    {
        foreach (var key in stamps.Keys.ToArray())
            stamps[key] = NoLater(stamps[key], whole);
    }

    /// <summary>What the servers' clock shows.</summary>
    public static DateTime Clock => DateTimeOffset.FromUnixTimeSeconds(GameServer.Stamp).DateTime;
}
