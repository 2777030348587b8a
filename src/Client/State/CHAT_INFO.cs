#nullable enable
namespace Vandor.Client;

/// <summary>One line of talk, or one that the game itself made.</summary>
public sealed class CHAT_INFO
{
    public long charID;
    public string charName = "";
    public int charLevel,
        charClassID;

    /// <summary>Of a whisper, to whom it was said; of an advert, the party.</summary>
    public long targetID;
    public string targetName = "",
        message = "";
    public DateTime receiveTime;
    public bool showTime,
        isPromote;
    public MESSAGE_TYPE messageType;

    /// <summary>Made by the game: its colour tags count, and no channel's option hides it.</summary>
    public bool isNotChatMessage;

    /// <summary>What a tap on the line does; it is told which widget was tapped.</summary>
    public Action<Widget>? onClickChat;

    /// <summary>For a label that obeys tags: what players wrote is shown as they wrote it.</summary>
    public string Shown => isNotChatMessage || isPromote ? message : GUtilCore.Literal(message);
}

/// <summary>All that was whispered with one person.</summary>
public sealed class WHISPER_ROOM
{
    public long charID;
    public string charName = "";
    public int charLv,
        classID;
    public List<CHAT_INFO> chatInfoList = [];
}
