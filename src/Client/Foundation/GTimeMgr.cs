using System.Globalization;

namespace Vandor.Client;

/// <summary>The servers' clock: UTC and 9 hours. Stamps from the servers are seconds since 1970 on that clock.</summary>
public static class GTimeMgr
{
    public const int mUTC_KR = 9;
    public const string STR_UTC_0 = "(UTC+0)";
    public const int mUTC_Hour = mUTC_KR;

    public static DateTime GetNow_Server() => Clock.UtcNow.AddHours(mUTC_Hour);

    public static DateTime GetNow_UTC() => Clock.UtcNow;

    public static DateTime GetNow_Local() => Clock.UtcNow.ToLocalTime();

    public static int _utcHour => mUTC_Hour;
    public static string _utcHourString => string.Format(CultureInfo.InvariantCulture, "(UTC{0:+0;-0})", mUTC_Hour);

    /// <summary>The zone of the player's own clock.</summary>
    public static string LocalZone
    {
        get
        {
            var (ahead, form) = (TimeZoneInfo.Local.GetUtcOffset(GetNow_UTC()), CultureInfo.InvariantCulture);
            return $"(UTC{(ahead < TimeSpan.Zero ? '-' : '+')}{ahead.ToString(ahead.Minutes == 0 ? "%h" : "h\\:mm", form)})";
        }
    }

    public static DateTime CalcDateTime_SVR(long time_sec, bool isCalcUTC) => Since1970(time_sec).AddHours(isCalcUTC ? -mUTC_Hour : 0);

    /// <summary>From now to a stamp from the servers; negative when that has passed.</summary>
    public static TimeSpan TimeUntil(long time_sec) => CalcDateTime_SVR(time_sec, false) - GetNow_Server();

    /// <summary>The same in whole seconds.</summary>
    public static int SecondsUntil(long time_sec) => (int)Math.Clamp(TimeUntil(time_sec).TotalSeconds, int.MinValue, int.MaxValue);

    /// <summary>The day of a stamp from the servers, as lists show it.</summary>
    public static string DayText(long time_sec) => CalcDateTime_UTC0(time_sec).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>A time of day that a table names by the servers' clock, by the player's own.</summary>
    public static string HourText(string time) =>
        TimeOnly.TryParse(time, CultureInfo.InvariantCulture, out var hour)
            ? (GetNow_Server().Date + hour.ToTimeSpan()).AddHours(-mUTC_Hour).ToLocalTime().ToString("HH:mm", CultureInfo.InvariantCulture)
            : time;

    /// <summary>A moment as text: its date and time, and by which clock that is.</summary>
    public static string MomentText(long time_sec, string format = "yyyy-MM-dd HH:mm") =>
        CalcDateTime_SVR(time_sec, false).ToString(format, CultureInfo.InvariantCulture) + " " + _utcHourString;

    public static DateTime CalcDateTime_UTC0(long time_sec) => Since1970(time_sec).AddHours(-mUTC_Hour);

    // A stamp beyond the calendar is held at its edge, with room for the hours added after it.
    static DateTime Since1970(long seconds) => DateTime.UnixEpoch.AddSeconds(Math.Clamp(seconds, -62_000_000_000, 253_000_000_000));
}

/// <summary>Remembers when the shop's daily counters were last refreshed, in ticks of server time.</summary>
public sealed class InGameTimeMgr : MonoSingleton<InGameTimeMgr>
{
    long mShopRefreshTime;

    public long _shopRefreshTime => mShopRefreshTime;

    public void SetShopRefreshTime(long shopRefreshTime) => mShopRefreshTime = shopRefreshTime;
}
