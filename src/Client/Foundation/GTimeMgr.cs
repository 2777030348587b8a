using System.Globalization;

namespace Vandor.Client;

/// <summary>Server time, which is UTC+9. Timestamps from the servers are seconds since 1970 in that time zone.</summary>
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

    /// <summary>Time zone of the player's machine.</summary>
    public static string LocalZone
    {
        get
        {
            var (ahead, form) = (TimeZoneInfo.Local.GetUtcOffset(GetNow_UTC()), CultureInfo.InvariantCulture);
            return $"(UTC{(ahead < TimeSpan.Zero ? '-' : '+')}{ahead.ToString(ahead.Minutes == 0 ? "%h" : "h\\:mm", form)})";
        }
    }

    public static DateTime CalcDateTime_SVR(long time_sec, bool isCalcUTC) => Since1970(time_sec).AddHours(isCalcUTC ? -mUTC_Hour : 0);

    /// <summary>Time until a server timestamp; negative if it has passed.</summary>
    public static TimeSpan TimeUntil(long time_sec) => CalcDateTime_SVR(time_sec, false) - GetNow_Server();

    /// <summary>Whole seconds until a server timestamp; negative if it has passed.</summary>
    public static int SecondsUntil(long time_sec) => (int)Math.Clamp(TimeUntil(time_sec).TotalSeconds, int.MinValue, int.MaxValue);

    /// <summary>Date of a server timestamp, for lists.</summary>
    public static string DayText(long time_sec) => CalcDateTime_UTC0(time_sec).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>Converts a time of day from server time to the player's local time.</summary>
    public static string HourText(string time) =>
        TimeOnly.TryParse(time, CultureInfo.InvariantCulture, out var hour)
            ? (GetNow_Server().Date + hour.ToTimeSpan()).AddHours(-mUTC_Hour).ToLocalTime().ToString("HH:mm", CultureInfo.InvariantCulture)
            : time;

    /// <summary>Date and time of a server timestamp, with the time zone.</summary>
    public static string MomentText(long time_sec, string format = "yyyy-MM-dd HH:mm") =>
        CalcDateTime_SVR(time_sec, false).ToString(format, CultureInfo.InvariantCulture) + " " + _utcHourString;

    public static DateTime CalcDateTime_UTC0(long time_sec) => Since1970(time_sec).AddHours(-mUTC_Hour);

    // Limits invalid timestamps to the range of DateTime, with room for the hours that are added later.
    static DateTime Since1970(long seconds) => DateTime.UnixEpoch.AddSeconds(Math.Clamp(seconds, -62_000_000_000, 253_000_000_000));
}

/// <summary>Stores when the shop's daily limits were last reset, in ticks of server time.</summary>
public sealed class InGameTimeMgr : MonoSingleton<InGameTimeMgr>
{
    long mShopRefreshTime;

    public long _shopRefreshTime => mShopRefreshTime;

    public void SetShopRefreshTime(long shopRefreshTime) => mShopRefreshTime = shopRefreshTime;
}
