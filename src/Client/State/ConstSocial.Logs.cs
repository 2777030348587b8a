/*
 * Keeps the battle log and the world notices, and passes both on to the screen. AddBattleLog
 * stores an entry, trims the list and shows the newest, whose text is built on demand by
 * ToMessageString. OnRecvNtf_WorldNotice makes one notice object, has AddWorldNotifyLog store it
 * and copy it to the chat, and then decides separately about a popup. Both logs are lists that
 * ForgetHero empties along with the chat.
 */
#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>
/// The numbers are the row keys of BattleLogtable, so changing one would select another text.
/// </summary>
public enum BATTLELOG_TYPE
{
    Attack = 1,
    AttackCritical = 2,
    AttackMiss = 3,
    AttackKill = 4,
    Damaged = 11,
    DamagedCritical = 12,
    DamagedMiss = 13,
    DamagedKill = 14,
    KillGetItem = 21,
    Revive = 22,
    ReviveSafeZone = 23,
}

/// <summary>Entry of the battle log. Its text is made when it is first shown.</summary>
public sealed class BATTLELOG_INFO(BATTLELOG_TYPE type, params object[] arguments)
{
    public object[] arguments { get; } = arguments;
    public BATTLELOG_TYPE logType { get; } = type;
    public DateTime time { get; } = GTimeMgr.GetNow_Local();

    string cachedMessage = "";
    CHAT_INFO? cachedChatInfo;

    public string ToMessageString()
    {
        // Only a finished text is cached; after a failure the next call tries again and logs
        // again.
        if (cachedMessage.Length > 0)
            return cachedMessage;
        var colour = logType switch
        {
            BATTLELOG_TYPE.AttackKill => "[e8d90e]",
            BATTLELOG_TYPE.DamagedKill => "[d80504]",
            _ => "[ffffff]",
        };
        // string.Format ignores surplus arguments and throws if there are too few, so the count is
        // compared with the row first.
        if (GExcelTableMgr.BattleLogtable.GetData((int)logType) is not { } row || row.BattleLogArqumentsNumber != arguments.Length)
        {
            LogError(null!);
            return "";
        }
        try
        {
            var text = string.Format(CultureInfo.InvariantCulture, GetLanguageText(row.BattleLogString), arguments);
            // Particles are fitted after the arguments are filled in, because a Korean particle
            // depends on the word before it.
            return cachedMessage = $"{colour}{KoreanParticles.Fit(text)}[-]";
        }
        catch (FormatException error)
        {
            LogError(error);
            return "";
        }
    }

    void LogError(FormatException error)
    {
        var all = string.Join(",", arguments);
        GLog.LogError(
            error == null
                ? $"BATTLELOG_INFO Error [TYPE:{logType}] {all}"
                : $"BATTLELOG_INFO ArgumentException [TYPE:{logType}] {all}\n{error.Message}"
        );
    }

    /// <summary>The entry as a chat line, or null without a hero.</summary>
    public CHAT_INFO? ToChatInfo()
    {
        var me = GetCurrentPlayer();
        // Nothing is cached while there is no hero, so a later call can still make the line. It
        // carries the time of the event, not of the first display.
        if (cachedChatInfo == null && me != null)
            cachedChatInfo = new CHAT_INFO
            {
                charID = me._charId,
                message = ToMessageString(),
                receiveTime = time,
                showTime = true,
                isNotChatMessage = true,
            };
        return cachedChatInfo;
    }
}

// Battle log and world notices.
public static partial class ConstSocial
{
    const int MostNotices = 100;

    public static bool AddBattleLog(BATTLELOG_TYPE type, params object[] arguments)
    {
        var log = _allBattlLogList;
        log.Add(new BATTLELOG_INFO(type, arguments));
        var most = (int)ConstDataMgr.GetDesignerConfigValue("BattleLog_Max_ListNumber", 0);
        // Drops the oldest entries first. With a limit of 0 even the new one goes, hence the count
        // check before log[^1].
        while (log.Count > most)
            log.RemoveAt(0);
        if (log.Count > 0)
            Screen.AddBattleLog(log[^1]);
        return true;
    }

    public static IReadOnlyList<BATTLELOG_INFO> GetAllBattleLog() => _allBattlLogList;

    public static List<WORLD_NOTIFY_INFO> GetAllWorldNotifyLog() => _allWorldNotifyLog;

    public static bool AddWorldNotifyLog(WORLD_NOTIFY_INFO news)
    {
        if (!Globals.isEnteredZone || news.ToStringMessage().Length == 0)
            return false;
        var log = _allWorldNotifyLog;
        log.Add(news);
        while (log.Count > MostNotices)
            log.RemoveAt(0);
        // The notice is already in the log here, so false means only that no chat line was made.
        if (news.ToChatInfo() is not { } line)
            return false;
        AddChatListByMessageType(MESSAGE_TYPE.MESSAGE_SYSTEM, line);
        AddAllChatList(MESSAGE_TYPE.MESSAGE_SYSTEM, line);
        return true;
    }

    const int OnlyLogged = 0,
        AtTheBottom = 3;

    public static void OnRecvNtf_WorldNotice(PACKET_WORLD_NOTIFY pkt)
    {
        // Make the text only once, because that may also play a sound.
        var news = new WORLD_NOTIFY_INFO(pkt);
        // The result isn't needed: a notice that wasn't logged can still reach the popup below.
        AddWorldNotifyLog(news);
        ConstPetRace.ShowWayByNotice(pkt.msg_type);
        // No popup if the row is missing, its Type is 0, or the hero is in a guild war zone; the
        // log and the chat have the notice by then.
        if (GExcelTableMgr.WorldMsgTable.TryGetData((int)pkt.msg_type) is not { Type: not OnlyLogged } row || ConstUtil.IsGuildWarZone())
            return;
        // Type 3 goes to the rolling bottom line and any other nonzero type to the top, each with
        // its own player option.
        var bottom = row.Type == AtTheBottom;
        if (
            (bottom ? SettingUIOptions._isShowWorldMsgBottom : SettingUIOptions._isShowWorldMsgTop)
            && news.ToStringMessage() is { Length: > 0 } text
        )
            GameMsgCore.instance.Show_PopupMessage_UINotify(bottom ? eNotifyType.ROLLING_MSG_BOTTOM : eNotifyType.NOTIFY_MSG, text);
    }
}
