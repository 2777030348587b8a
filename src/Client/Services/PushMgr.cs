/*
 * Keeps the push topics in line with the player's settings and turns recorded end times into
 * reminders when the client quits. AddPushRecord collects records in memory; OnQuit schedules them
 * and stores how many were scheduled. Init later uses that count to cancel them, then updates the
 * topics. Without a service nothing is subscribed or scheduled.
 */
namespace Vandor.Client;

/// <summary>The platform's push notifications, for players who aren't playing. By default there is none.</summary>
public interface IPushService
{
    string Token { get; }
    void Subscribe(string topic);
    void Unsubscribe(string topic);
    void CancelNotice(int id);
    void Schedule(int id, TimeSpan delay, string title, string message, bool sound);
}

/// <summary>Event with an end time, of which the player is notified in advance.</summary>
public sealed class PushRecord
{
    public string mCharName = "";
    public ePushType mPushType;
    public DateTime mPushTime;
    /// <summary>
    /// Id of a row in the item table. Together with mPushType it identifies a record within one
    /// character.
    /// </summary>
    public int mArg1;
}

/// <summary>Manages the player's push topics, and reminders that are shown after the client has closed.</summary>
public sealed class PushMgr : MonoSingleton<PushMgr>
{
    const string KeyPush = "KeyPush",
        KeyCount = "PushCount",
        All = "All";
    static readonly TimeSpan NightBegins = new(22, 0, 0),
        NightEnds = new(6, 30, 0);

    readonly Dictionary<string, List<PushRecord>> mPushRecords = [];

    public IPushService Service { get; set; }
    public bool IsAvailableFCM => Service != null;
    public string _FCMToken => Service?.Token ?? "";

    public void Init()
    {
        for (var id = 0; Service != null && id < Preferences.GetInt(KeyCount); id++)
            Service.CancelNotice(id);
        SetPushState(SettingUIOptions._isReceivePushMessage);
    }

    public void SetPushState(bool isOn)
    {
        if (Service == null)
            return;
        var (before, now) = (Preferences.GetInt(KeyPush, -1), (int)ZekoSessionMgr._Nation);
        // Leave the stored nation's topic if the nation has changed or push is turned off. A
        // stored -1 means there is no topic to leave.
        if (before >= 0 && (before != now || !isOn))
            Service.Unsubscribe(((GameServiceNation)before).ToString());
        if (isOn)
        {
            Service.Subscribe(All);
            Service.Subscribe(ZekoSessionMgr._Nation.ToString());
        }
        else
            Service.Unsubscribe(All);
        Preferences.Set(KeyPush, isOn ? now : -1);
        Preferences.Save();
    }

    public void AddPushRecord(PushRecord record)
    {
        if (!mPushRecords.TryGetValue(record.mCharName, out var records))
            mPushRecords.Add(record.mCharName, records = []);
        // A repeated record only moves the time, so an extended item gets one reminder, not two.
        if (records.Find(known => known.mPushType == record.mPushType && known.mArg1 == record.mArg1) is { } same)
            same.mPushTime = record.mPushTime;
        else
            records.Add(record);
    }

    /// <summary>
    /// Night spans midnight, hence the "or": 23:00 passes the first test and 05:00 the second. Both
    /// limits count as night.
    /// </summary>
    public static bool IsNight(DateTime local) => local.TimeOfDay >= NightBegins || local.TimeOfDay <= NightEnds;

    protected override void OnQuit()
    {
        SendPush();
        base.OnQuit();
    }

    void SendPush()
    {
        if (Service == null || mPushRecords.Count == 0)
            return;
        var lead = TimeSpan.FromHours((int)ConstDataMgr.GetDesignerConfigValue("ExtendItem_PushNotice", 0));
        var count = 0;
        foreach (var record in mPushRecords.Values.SelectMany(records => records))
        {
            // With a lead of 1 hour and 5 hours left, the reminder comes in 4 hours. If less than
            // the lead is left, its moment has passed and it is skipped.
            var left = record.mPushTime - GTimeMgr.GetNow_Server();
            if (
                !SettingUIOptions._isReceivePeriodPushMessage
                || left < lead
                || GExcelTableMgr.ItemTable.TryGetData(record.mArg1) is not { } item
            )
                continue;
            // Only scheduled records take an id, so the ids run from 0 without gaps and Init can
            // cancel them by count. The sound depends on the local time at which the reminder will
            // appear.
            Service.Schedule(
                count++,
                left - lead,
                Device.Package,
                StringFormatKey("PushMsg_ExtendItem_Notice_1Hour", record.mCharName, GetLanguageText(item.Name), (int)lead.TotalHours),
                sound: !IsNight(GTimeMgr.GetNow_Local() + left - lead)
            );
        }
        Preferences.Set(KeyCount, count);
        Preferences.Save();
    }
}

public enum ePushType
{
    PeriodItem,
    End,
}
