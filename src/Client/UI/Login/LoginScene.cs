namespace Vandor.Client;

/// <summary>Hears the login server's answers and decides what a refusal means, before the login window acts on them.</summary>
public sealed class LoginScene : EventBehaviour
{
    // Codes after which the kept account is worth nothing any more are 120006 and its kin; these others say something about now.
    static readonly int[] SaidPlainly = [120004, 120014, 120015, 120022];

    int nRetry;

    static UserInfo User => UserDataMgr.myUserInfo;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Globals.isReconnect = false;
        Globals._eSceneType = Globals.eSCENE_TYPE.LOGIN_SCENE;
        SoundMgr.instance.PlayBGM("Bgm_Login", 1);
    }

    static void Forward(string eventName, params object[] parameter) =>
        EventNotifier.instance.SendEvent("LoginUI", "", eventName, parameter);

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName, parameter.FirstOrDefault())
        {
            case ("RecvAck_Auth", PACKET_ACK_AUTH auth):
                RecvAck_Auth(auth);
                break;
            case ("RecvAck_NewAccount", PACKET_ACK_NEW_ACCOUNT account):
                RecvAck_NewAccount(account);
                break;
            case ("RecvAck_Server_Char", PACKET_ACK_SERVER_CHAR characters):
                Forward("RecvServerCharInfo", characters);
                break;
            case ("RecvAck_ConnectServer", PACKET_ACK_CONNECT_SERVER connect):
                RecvAck_ConnectServer(connect);
                break;
            case ("RecvAck_WaitServer", PACKET_ACK_WAIT_CONNECT wait):
                Forward("WaitGameServer", wait);
                break;
            case ("RecvAck_CancelConnect", PACKET_ACK_CANCEL_CONNECT cancel):
                if (Accepted(cancel.result))
                    Forward("CancelConnectGameServer", cancel);
                break;
        }
        return true;
    }

    bool Accepted(int result)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (result == 0)
            nRetry = 0;
        else
            Recv_Error(result);
        return result == 0;
    }

    void Recv_Error(int result)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        GameMsgCore.instance.Show_ErrorMsgBox(result, (_, _) => Forward("ConnectBtnEnable"));
    }

    void RecvAck_Auth(PACKET_ACK_AUTH packet)
    {
        if (packet.result == 0)
        {
            Take(packet.account_id, packet.server_list);
            Forward("ShowChannelList", packet);
            return;
        }
        if (SaidPlainly.Contains(packet.result) || nRetry > 0)
        {
            Recv_Error(packet.result);
            return;
        }
        // A server that doesn't know the account says so; only the player may give the account up for it.
        GameMsgCore.instance.Hide_SystemMsgText();
        GameMsgCore.GetErrorCodeTitleAndText(packet.result, out var title, out var text);
        GameMsgCore.instance.Show_GameMsgBox(
            title,
            text + "\n" + ConstUtil.GetLanguageText("UI_Login_NewGuestAsk"),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (!isYes)
                {
                    Forward("ConnectBtnEnable");
                    return;
                }
                nRetry++;
                Forward("LinkAccountUI");
            }
        );
    }

    void RecvAck_NewAccount(PACKET_ACK_NEW_ACCOUNT packet)
    {
        if (!Accepted(packet.result))
            return;
        Take(packet.account_id, packet.server_list);
        Forward("Recv_NewAccount", packet);
    }

    void Take(string accountId, List<SERVER_INFO> servers)
    {
        nRetry = 0;
        GameMsgCore.instance.Hide_SystemMsgText();
        User.ServerInfo = servers;
        if (accountId.Length > 0)
            User.AccountID = accountId;
    }

    void RecvAck_ConnectServer(PACKET_ACK_CONNECT_SERVER packet)
    {
        if (!Accepted(packet.result))
        {
            Forward("Toggle_ScreenTouchUI", false);
            return;
        }
        UserDataMgr.SetLoginInfo(packet.access_token);
        ReConnectUIMgr.IgnoreLosses = true;
        ZekoSessionMgr.instance.mLoginSession.CloseSession();
        Forward("ConnectGameServer");
    }
}

/// <summary>The game servers that the account may choose from, and where it has characters.</summary>
public sealed class GameServerMgr : MonoSingleton<GameServerMgr>
{
    public List<SERVER_INFO> GameServerList { get; private set; } = [];
    public List<SERVER_INFO> RecommendServerList { get; private set; } = [];
    public List<SERVER_CHAR_INFO> CreatedMyCahrInfoList { get; private set; } = [];

    public void SetGameServerLitst(List<SERVER_INFO> list)
    {
        if (list == null)
            return;
        GameServerList = [.. list.OrderBy(server => server.server_id)];
        RecommendServerList = [.. GameServerList.Where(server => server.is_recommended_server && !server.is_pcstyle_server)];
    }

    public void SetMyCharList(List<SERVER_CHAR_INFO> list)
    {
        if (list != null)
            CreatedMyCahrInfoList = [.. list];
    }

    public SERVER_INFO GetGameServerInfo(int serverId) => GameServerList.Find(server => server.server_id == serverId);

    public SERVER_INFO GetCharHaveServerInfo() =>
        CreatedMyCahrInfoList.MaxBy(character => character.logout_time) is { } last ? GetGameServerInfo(last.server_id) : null;

    public bool IsHaveGameServer() => GameServerList.Exists(server => server.server_state == SERVER_INFO.SERVER_STATE.OPEN);
}
