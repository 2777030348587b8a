/*
 * Report_OtherPlayerState gathers a text about my hero, the other players and the spawners and
 * passes it to Report_Text, which sends it or drops it. That depends on _bugReport and on
 * mLastReportTime, which all callers share.
 */
using System.Text;

namespace Vandor.Client;

/// <summary>Sends the client's state to the server for bug reports, at most once a minute and only while the server asks for it.</summary>
public static class GBugReportMgr
{
    const double REPORT_TIME_DELAY = 60;

    /// <summary>
    /// Starting 60 seconds back lets the first report through once Clock.Real is above 0.
    /// </summary>
    static double mLastReportTime = -REPORT_TIME_DELAY;

    static void ResetStatics() => mLastReportTime = -REPORT_TIME_DELAY;

    public static void Report_Text(string text)
    {
        if (ConstDataMgr._bugReport < 1)
            return;
        var passed = Clock.Real - mLastReportTime;
        // Exactly 60 seconds is still too soon.
        if (passed <= REPORT_TIME_DELAY)
        {
            GLog.Log("Too Fast For Reporting:" + passed);
            return;
        }
        // Set only for a report that goes out, so refused ones don't prolong the wait.
        mLastReportTime = Clock.Real;
        GamePacket.instance.SendReq_ClientLog(text);
    }

    /// <summary>Reports the state of my hero and of all other heroes in view.</summary>
    public static void Report_OtherPlayerState()
    {
        var text = new StringBuilder($"Report_OtherPlayerState({GTimeMgr.GetNow_Server():yyyy/MM/dd HH:mm:ss}) => \r\n");
        if (NetObjectMgr.instance == null)
        {
            Report_Text(text + " => Nothing");
            return;
        }
        if (!GetCurrentPlayer().Is(out var me))
        {
            GLog.Log("ReportOtherPlayer => No MyPlayer!!");
            return;
        }
        // My hero has index 0; the others count from 1.
        text.Append(me.GetPlayerDesc(0));
        var number = 0;
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity._objectType == eNetObjectType.OtherPlayerCharacter)
                text.Append(GetPlayerDesc(entity as BasePlayer, ++number));
        foreach (var spawner in BattleInfoMgr.instance.mClientSpawners.Values)
            text.Append($" Spawner({spawner.DisposeCID}, {spawner.CID}, {spawner.IsCreated})");
        Report_Text(text.Append("\r\n").ToString());
    }

    /// <summary>
    /// An entity that isn't a BasePlayer arrives as null and gets a line of its own instead of
    /// breaking the report.
    /// </summary>
    public static string GetPlayerDesc(BasePlayer player, int index) =>
        player == null ? $"[{index}] Player(NULL)" : player.GetPlayerDesc(index);
}
