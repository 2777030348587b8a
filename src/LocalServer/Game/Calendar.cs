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

    /// <summary>What the servers' clock shows.</summary>
    public static DateTime Clock => DateTimeOffset.FromUnixTimeSeconds(GameServer.Stamp).DateTime;
}
