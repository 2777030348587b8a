/*
 * Writes lines with a prefix and the server's time of day to the base log. MustLog, LogWarning and
 * LogError don't depend on UseLog.
 */
namespace Vandor.Client;

/// <summary>Log with server time. Ordinary lines are written only while UseLog is on.</summary>
public static class GLog
{
    public static bool UseLog;

    static void ResetStatics() => UseLog = false;

    /// <summary>
    /// The invariant culture keeps the colons whatever the machine's settings.
    /// </summary>
    static string Stamp => GTimeMgr.GetNow_Server().ToString("HH:mm:ss.fff", System.Globalization.CultureInfo.InvariantCulture);

    public static void Log(string msg)
    {
        if (UseLog)
            MustLog(msg);
    }

    public static void TestLog(string msg) => Log(msg);

    /// <summary>
    /// The full name is needed, since Log alone means the method above.
    /// </summary>
    public static void MustLog(string msg) => Vandor.Base.Log.Info($"--- [{Stamp}] {msg}");

    public static void LogWarning(string msg) => Vandor.Base.Log.Warning($"--- [LOG Warning] [{Stamp}] {msg}");

    public static void LogError(string msg) => Vandor.Base.Log.Error($"--- [LOG Error] [{Stamp}] {msg}");

    public static void Toggle() => Log("로그 GUI 사용 안함");
}
