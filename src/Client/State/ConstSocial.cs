/*
 * Stores chat lines per channel, per whisper partner and in one combined list, and handles macros
 * and the text of party adverts. A new line normally goes through two calls:
 * AddChatListByMessageType files it under its channel or whisper room, and AddAllChatList puts it
 * in the combined list and on the screen. Both ask Takes whether the line is accepted and how many
 * may be kept, and store through Keep. The lists are shared static state that ForgetHero empties
 * between heroes. The player's channel filters are not applied when storing; Passes answers that
 * for a line.
 */
#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>Chat: lines by channel, whispers by player, and macros. Views only read the lists.</summary>
public static partial class ConstSocial
{
    const string CHAT_MACRO_KEY = "ChattingMacro_{0}";

    /// <summary>Number of fields in the message of a party advert.</summary>
    public const int AdvertPieces = 6;

    public static List<CHAT_INFO> _allChatList { get; } = [];
    /// <summary>
    /// Each named channel gets its list up front, so readers find an empty list instead of a
    /// missing key.
    /// </summary>
    public static Dictionary<MESSAGE_TYPE, List<CHAT_INFO>> _chatDic { get; } =
        Enum.GetValues<MESSAGE_TYPE>().ToDictionary(type => type, _ => new List<CHAT_INFO>());
    public static Dictionary<long, WHISPER_ROOM> _whisperRoomDic { get; } = [];
    public static List<BATTLELOG_INFO> _allBattlLogList { get; } = [];
    public static List<WORLD_NOTIFY_INFO> _allWorldNotifyLog { get; } = [];

    /// <summary>Clears the chat for the next hero.</summary>
    static void ForgetHero()
    {
        // The lists are emptied in place, as the properties have no setter; a view that holds one
        // sees it become empty.
        _allChatList.Clear();
        foreach (var lines in _chatDic.Values)
            lines.Clear();
        _whisperRoomDic.Clear();
        _allBattlLogList.Clear();
        _allWorldNotifyLog.Clear();
    }

    /// <summary>
    /// Refuses a line before the zone is entered, from a blocked sender, or if the limit table has
    /// no row for the channel. The limit is 0 whenever it refuses for one of the first two reasons.
    /// </summary>
    static bool Takes(MESSAGE_TYPE limitOf, CHAT_INFO chatInfo, out int limit)
    {
        limit = 0;
        if (!Globals.isEnteredZone || chatInfo == null || GetMyCharInfo().IsTargetExistBlockList(chatInfo.charID))
            return false;
        var row = GExcelTableMgr.MessageLimitTable.GetData((int)limitOf);
        limit = row?.Value ?? 0;
        return row != null;
    }

    static void Keep(List<CHAT_INFO> lines, CHAT_INFO line, int limit)
    {
        // Removes at most one line per call, so a list at its limit keeps its length: with limit 3
        // and 3 lines, the oldest goes and the new one makes 3 again. The count check lets an
        // empty list take a line even at limit 0.
        if (lines.Count > 0 && lines.Count >= limit)
            lines.RemoveAt(0);
        lines.Add(line);
    }

    public static void AddChatListByMessageType(MESSAGE_TYPE type, CHAT_INFO chatInfo)
    {
        if (!Takes(type, chatInfo, out var limit))
            return;
        if (type == MESSAGE_TYPE.MESSAGE_PERSONAL)
        {
            // A room is keyed by the other player, so my own line is filed under its target and a
            // received one under its sender.
            var isMine = chatInfo.charID == GetMyCharInfo()._charId;
            var partner = isMine ? chatInfo.targetID : chatInfo.charID;
            // Only a received line can open a room, because the room's name, level and class are
            // taken from the sender, which for my own line would be me.
            if (_whisperRoomDic.TryGetValue(partner, out var room))
                Keep(room.chatInfoList, chatInfo, limit);
            else if (!isMine)
                _whisperRoomDic.Add(
                    partner,
                    new WHISPER_ROOM
                    {
                        charID = partner,
                        charName = chatInfo.charName,
                        charLv = chatInfo.charLevel,
                        classID = chatInfo.charClassID,
                        chatInfoList = [chatInfo],
                    }
                );
            return;
        }
        // The initializer covers the named channels, so this catches a type whose number has no
        // name in the enum.
        if (!_chatDic.TryGetValue(type, out var lines))
        {
            GLog.LogWarning("여기 들어오면 채팅 초기화가 제대로 안된것, 확인필요함");
            _chatDic.Add(type, lines = []);
        }
        Keep(lines, chatInfo, limit);
    }

    /// <summary>Adds a line to the list of all channels and shows it. Party adverts are shown, but not stored.</summary>
    public static void AddAllChatList(MESSAGE_TYPE type, CHAT_INFO chatInfo)
    {
        // The combined list uses the limit of the world channel, whatever the line's own type is.
        if (!Takes(MESSAGE_TYPE.MESSAGE_WORLD, chatInfo, out var limit))
            return;
        if (type != MESSAGE_TYPE.MESSAGE_PROMOTE)
            Keep(_allChatList, chatInfo, limit);
        Screen.AddChat(chatInfo);
    }

    public static void RemoveChatListByMessageType(MESSAGE_TYPE type)
    {
        if (_chatDic.TryGetValue(type, out var lines))
            lines.Clear();
    }

    public static List<CHAT_INFO> GetChatListByMessageType(MESSAGE_TYPE type, long charID)
    {
        // The literal 0 converts to the enum value 0, whose lines are mixed into the world and
        // zone views below.
        if (!_chatDic.TryGetValue(type, out var lines) || !_chatDic.TryGetValue(0, out var system))
            return [];
        // World and zone give a new merged list, while the other channels and an existing whisper
        // room give the live stored list, which must not be changed by the caller.
        return type switch
        {
            MESSAGE_TYPE.MESSAGE_WORLD or MESSAGE_TYPE.MESSAGE_ZONE => MergeChatInfo(lines, system),
            MESSAGE_TYPE.MESSAGE_PERSONAL => GetWhisperRoomByCharID(charID)?.chatInfoList ?? [],
            _ => lines,
        };
    }

    /// <summary>Merges two lists by time. At equal times, the line from the first list comes first. Local times would be wrong in the hour
    /// that is repeated when daylight saving time ends.</summary>
    public static List<CHAT_INFO> MergeChatInfo(List<CHAT_INFO> first, List<CHAT_INFO> second) =>
        first == null || second == null ? [] : [.. first.Concat(second).OrderBy(static line => line.receiveTime.ToUniversalTime())];

    public static WHISPER_ROOM? GetWhisperRoomByCharID(long charID) => _whisperRoomDic.GetValueOrDefault(charID);

    public static void RemoveWhisperByCharID(long charID) => _whisperRoomDic.Remove(charID);

    /// <summary>
    /// Copies the rooms, so a caller can remove some while going through the result.
    /// </summary>
    public static List<WHISPER_ROOM> GetWhisperRoomList() => [.. _whisperRoomDic.Values];

    /// <summary>Whether the player's filters let the line through. Lines made by the client always pass.</summary>
    public static bool Passes(CHAT_INFO chat) => chat.isNotChatMessage || IsFiltedChatType(chat.messageType);

    /// <summary>Whether the player's options show lines of a channel.</summary>
    public static bool IsFiltedChatType(MESSAGE_TYPE type) =>
        type switch
        {
            MESSAGE_TYPE.MESSAGE_WORLD => SettingUIOptions._isOnChatWorld,
            MESSAGE_TYPE.MESSAGE_ZONE => SettingUIOptions._isOnChatLocal,
            MESSAGE_TYPE.MESSAGE_PARTY => SettingUIOptions._isOnChatParty,
            MESSAGE_TYPE.MESSAGE_GUILD => SettingUIOptions._isOnChatGuild,
            MESSAGE_TYPE.MESSAGE_PERSONAL => SettingUIOptions._isOnChatWhisper,
            _ => true,
        };

    /// <summary>Adds a line made by the client.</summary>
    public static bool AddSystemChat(string text, bool isNotChatMessage)
    {
        if (string.IsNullOrEmpty(text))
            return false;
        var me = GetCurrentPlayer();
        var line = new CHAT_INFO
        {
            message = text,
            charID = me == null ? 0 : me._charId,
            receiveTime = GTimeMgr.GetNow_Local(),
            showTime = true,
            isNotChatMessage = isNotChatMessage,
        };
        // Each call checks the line for itself, so the result true says only that the text wasn't
        // empty, not that it was stored.
        AddChatListByMessageType(MESSAGE_TYPE.MESSAGE_SYSTEM, line);
        AddAllChatList(MESSAGE_TYPE.MESSAGE_SYSTEM, line);
        return true;
    }

    // ---- Macros

    static string MacroKey(int index) => string.Format(CultureInfo.InvariantCulture, CHAT_MACRO_KEY, index);

    public static bool SetChatMacro(int index, string text)
    {
        // An empty text is refused and the saved macro stays as it was.
        if (string.IsNullOrEmpty(text))
            return false;
        Preferences.Set(MacroKey(index), text);
        return true;
    }

    public static string GetChatMacro(int index) => Preferences.GetText(MacroKey(index));

    public static bool SendChatMacro(int index, MESSAGE_TYPE type, long targetID)
    {
        var text = GetChatMacro(index);
        if (text.Length == 0)
            return false;
        // Line breaks go before the word filter runs, so a word split across two lines reaches it
        // in one piece.
        GamePacket.instance.SendReq_Chat(type, SetBanWordChatText(text.Replace("\n", "")), targetID);
        return true;
    }

    // ---- Party adverts: sent as numbers, shown as text

    public static string ChangePartyOptionToChatMessage(PARTY_OPTION option) =>
        string.Create(CultureInfo.InvariantCulture, $"{ConstParty.GetPartyInfo().party_id}.{option.match_id}.{option.require_power}");

    /// <summary>Text of a party advert; empty if the message isn't one.</summary>
    public static string ChangeChatMessageToPromoteMessage(string message)
    {
        // "7.3.5000.a.b.c" has the six pieces needed and gives match 3 and power 5000. The party
        // id is only checked to be a number, and the pieces after the third aren't read. Ordinary
        // chat with dots fails a check and gives an empty text.
        var pieces = message.Split('.');
        if (
            pieces.Length < AdvertPieces
            || !long.TryParse(pieces[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out _)
            || !int.TryParse(pieces[1], NumberStyles.Integer, CultureInfo.InvariantCulture, out var matchId)
            || !int.TryParse(pieces[2], NumberStyles.Integer, CultureInfo.InvariantCulture, out var power)
            || GExcelTableMgr.PartyPurposeSetTable.TryGetData(matchId) is not { } purpose
        )
            return "";
        var name = GetLanguageText(purpose.CategoryName);
        // The zone is added in brackets only for a purpose with a nonzero InstanceType and a known
        // zone; otherwise the category name stands alone.
        if (purpose.InstanceType != 0 && GExcelTableMgr.ZoneTable.TryGetData(purpose.ZoneID) is { } zone)
            name = $"{name} ({GetLanguageText(zone.Name)})";
        // A required power of 0 means no requirement and is shown as words instead of a number.
        return StringFormatKey(
            "Message_PartyTout",
            name,
            power == 0 ? GetLanguageText("UI_Party_Wahtever") : GUtilCore.NumberToCommaText(power)
        );
    }
}

public partial interface IScreen
{
    void AddChat(CHAT_INFO line);
    void AddBattleLog(BATTLELOG_INFO blow);
    void EndSending(bool isRefused);
}
