namespace Vandor.Client;

/// <summary>Sends the requests to the game server, one method for each, and passes the answers to the scenes. <see cref="LoginPacket"/> does
/// so for the login server.</summary>
public sealed partial class GamePacket
{
    public const int PROTOCOL_VERSION = 200731001;
    const int DuplicatedConnect = 130000;

    public static GamePacket instance { get; } = new();

    // Windows that close with the client still send requests; the connection is gone by then.
    static bool IsOffline => !Globals.NetworkMode || GSingletonMgr._isAppQuit;

    /// <summary>Sends a packet to the server that handles its type.</summary>
    public static void SendReq_Packet(MessageType msgType, Record packet)
    {
        if (IsOffline)
            return;
        var network = ZekoSessionMgr.instance.SessionOf(msgType).getNetwork;
        if (network == null)
            GLog.MustLog($"{msgType} wasn't sent: there is no connection to {ZekoSessionMgr.ServerOf(msgType)}");
        else if (QuorinMessage.CreateQuoMessage(packet, msgType) is { } envelope)
            network.SendMessage(msgType, envelope);
    }

    static void Send(Record packet)
    {
        if (IsOffline || ReConnectUIMgr.IsSigningIn && packet is not (PACKET_REQ_AUTH_GAME or PACKET_REQ_ENTER_CHAR))
            return;
        var type = MessageTable.TypeOf(packet);
        // Without a connection the request is lost, and mustn't hold back the same one after the next sign-in.
        if (ZekoSessionMgr.instance.SessionOf(type).getNetwork != null && Unanswered.IsRepeated(type, packet))
            return;
        SendReq_Packet(type, packet);
    }

    /// <summary>Converts an amount for a market request. Throws if it is too large, because it would become a different amount.</summary>
    static int Amount(long amount) => checked((int)amount);

    /// <summary>Reads the packet from a received message. Null if the message has no packet of this type, or if a required field is
    /// missing.</summary>
    public static T MsgToPacket<T>(MessageType type, QuoMessage body)
        where T : Record
    {
        var packet = QuorinMessage.GetMessage<T>(body, type);
        if (packet?.IsWhole() != false)
            return packet;
        GLog.LogError($"{type} was ignored: a required field is missing");
        return null;
    }

    // Answers for the character selection. All other packets of the game server are for the game zone.
    static readonly HashSet<MessageType> SelectScene =
    [
        MessageType.packet_ack_create_char,
        MessageType.packet_ack_delete_char,
        MessageType.packet_ack_rename_char,
    ];

    public void RegisterHandler()
    {
        var connections = ZekoSessionMgr.instance;
        foreach (var type in Enum.GetValues<MessageType>())
            if (SelectScene.Contains(type))
                connections.RegisterHandler(type, RecvPacket_SelectScene);
            else if (ZekoSessionMgr.ServerOf(type) == CONNECT_SERVER.GAME_SERVER && !type.ToString().StartsWith("packet_req_"))
                connections.RegisterHandler(type, RecvPacket_GameZone);
        // These packets are handled at once, without waiting for the zone.
        On<PACKET_ACK_AUTH_GAME>(RecvAck_AuthGame);
        On<PACKET_ACK_CHAR_LIST>(packet =>
            EventNotifier.instance.SendEvent(
                Globals._eSceneType == Globals.eSCENE_TYPE.CHARSELECT_SCENE ? "CharSelectScene" : "PatchScene",
                "",
                "RecvAck_CharList",
                packet
            )
        );
        On<PACKET_ACK_RECONNECT>(packet => ReConnectUIMgr.instance.RecvAck_Reconnect(packet));
        On<PACKET_ACK_ENTER_CHAR>(RecvAck_EnterChar);
        On<PACKET_ACK_GUILD_INFO>(packet =>
        {
            GetMyCharInfo().SetGuildInfo(packet.guild_info);
            GameZoneScene.ShowFort();
        });
        On<PACKET_ACK_BLOCK_CHAR>(packet =>
        {
            // During an automatic sign-in no scene shows the reason, so show it here.
            if (Globals.isReconnect)
                ReConnectUIMgr.instance.ReloginFailed(leave => LoginPacket.ShowBlocked(packet, leave));
            else
                EventNotifier.instance.SendEvent("CharSelectScene", "", "packet_ack_block_char", packet);
        });
        On<PACKET_ACK_FORCE_DISCONNECT>(packet =>
        {
            if (packet.reason == DuplicatedConnect)
                ReConnectUIMgr.instance.SetOverlapAccess(true);
        });
    }

    /// <summary>Registers a handler for packets of type T.</summary>
    public static void On<T>(Action<T> handler)
        where T : Record =>
        ZekoSessionMgr.instance.RegisterHandler(
            MessageTable.TypeOf<T>(),
            (type, body) =>
            {
                Unanswered.Answer(type);
                if (MsgToPacket<T>(type, body) is { } packet)
                    handler(packet);
                else
                    GLog.LogError($"{type} was ignored: it contains no valid packet");
            }
        );

    static void RecvPacket_SelectScene(MessageType type, QuoMessage body)
    {
        Unanswered.Answer(type);
        if (MsgToPacket<Record>(type, body) is { } packet)
            EventNotifier.instance.SendEvent("CharSelectScene", "", type.ToString(), packet);
    }

    static void RecvPacket_GameZone(MessageType type, QuoMessage body)
    {
        if (MsgToPacket<Record>(type, body) is { } packet && GameZoneScenePacketMgr.IsCreated())
            GameZoneScenePacketMgr.instance.GameZonePacketAdd(type, packet);
        else
            Unanswered.Answer(type);
    }

    void RecvAck_AuthGame(PACKET_ACK_AUTH_GAME packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (packet.result == 0)
        {
            var user = UserDataMgr.myUserInfo;
            if (packet.gm_noteSpecified)
                user.SetGMNote(packet.gm_note);
            if (packet.chat_blockSpecified)
                user.SetChatBlock(packet.chat_block);
            if (packet.admobSpecified)
                user._IsAdmobOn = packet.admob;
            if (packet.pcstyle_serverSpecified)
                user._IsPCStyleServer = packet.pcstyle_server;
            user.SetEventCampaignList(packet.campaign_list);
        }
        if (!Globals.isReconnect)
            EventNotifier.instance.SendEvent("PatchScene", "", "RecvAck_AuthGame", packet);
        else if (packet.result != 0)
            ReConnectUIMgr.instance.ReloginFailed(packet.result);
        else
        {
            // The server sends members their guild while they enter, but sends nothing to a hero who was expelled meanwhile.
            GetMyCharInfo().SetGuildInfo((GUILD_INFO)null);
            SendReq_EnterChar(GetMyCharInfo()._charId);
        }
    }

    static void RecvAck_EnterChar(PACKET_ACK_ENTER_CHAR packet)
    {
        ReConnectUIMgr.IsSigningIn = false;
        if (!Globals.isReconnect)
        {
            EventNotifier.instance.SendEvent("CharSelectScene", "", "packet_ack_enter_char", packet);
            return;
        }
        var zone = GetCurrentZoneID();
        if (!GetMyCharInfo().GetInfo(packet))
            ReConnectUIMgr.instance.ReloginFailed(packet.result);
        else if (GetCurrentZoneID() != zone)
            ReConnectUIMgr.instance.ReconnectLoadLevel(GetCurrentZoneID());
        else
            EventNotifier.instance.SendEvent("GameZoneScene", "", "EnteredZoneByEnterChar", Scenes.Active.Name);
    }
}

/// <summary>Queue for packets that arrive before the zone has loaded.</summary>
public sealed class GameZoneScenePacketMgr : MonoSingleton<GameZoneScenePacketMgr>
{
    public readonly record struct GameZonePacket(MessageType msgType, Record body);

    public Queue<GameZonePacket> mGameZonePacketList { get; } = new();

    public void GameZonePacketAdd(MessageType msgType, Record body) => mGameZonePacketList.Enqueue(new(msgType, body));

    public void PacketListClear() => mGameZonePacketList.Clear();
}
