#nullable enable
namespace Vandor.Client;

/// <summary>Chat line from a player or from the client itself.</summary>
public sealed class CHAT_INFO
{
    public long charID;
    public string charName = "";
    public int charLevel,
        charClassID;

    /// <summary>Recipient of a whisper; for a party advert, the id of the party.</summary>
    public long targetID;
    public string targetName = "",
        message = "";
    public DateTime receiveTime;
    public bool showTime,
        isPromote;
    public MESSAGE_TYPE messageType;

    /// <summary>Whether the client made this line. Its colour tags are applied, and the channel filters don't hide it.</summary>
    public bool isNotChatMessage;

    /// <summary>Called with the clicked widget when the player clicks the line.</summary>
    public Action<Widget>? onClickChat;

    /// <summary>Text for a label that applies tags. Tags typed by players are escaped.</summary>
    public string Shown => isNotChatMessage || isPromote ? message : GUtilCore.Literal(message);
}

/// <summary>All whispers exchanged with one player.</summary>
public sealed class WHISPER_ROOM
{
    public long charID;
    public string charName = "";
    public int charLv,
        classID;
    public List<CHAT_INFO> chatInfoList = [];
}
