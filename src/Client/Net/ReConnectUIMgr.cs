namespace Vandor.Client;

/// <summary>Handles lost connections. The transport repairs short interruptions without a message; after five seconds the player is
/// informed. In the game zone the client then signs in again automatically, but only once. In other scenes, and if that fails, it returns
/// to the login scene.</summary>
public sealed partial class ReConnectUIMgr : MonoSingleton<ReConnectUIMgr>
{
    const float NoticeDelay = 5,
        ReloginPatience = 30;

    sealed record Notice(string Title, string Text);

    static readonly Dictionary<eNetType, Notice> Notices = new()
    {
        [eNetType.SessionClosed] = new("SystemMsgBox_SessionClosed_Title", "SystemMsgBox_SessionClosed_Desc"),
        [eNetType.ConnectFailed] = new("SystemMsgBox_ConnectFailed_Title", "SystemMsgBox_ConnectFailed_Desc"),
        [eNetType.Disconnected] = new("SystemMsgBox_Disconnected_Title", "SystemMsgBox_Disconnected_Desc"),
    };

    /// <summary>Handler of the back key for the current scene, called after popups had their turn. Returns true if it handled the
    /// key.</summary>
    public static Func<bool> SceneBackAction;

    /// <summary>Set while the login scene shows maintenance or a block, or moves on: lost connections are ignored then.</summary>
    public static bool IgnoreLosses;

    /// <summary>Set during an automatic sign-in, while the hero is still visible. Requests for the hero must not be sent then: the server
    /// closes a connection on which they arrive before the hero has entered.</summary>
    public static bool IsSigningIn;

    static void ResetStatics()
    {
        IsSigningIn = false;
        SceneBackAction = null;
        IgnoreLosses = false;
    }

    bool mIsOverlapAccess;
    eNetType _pending;

    public int SessionReconnectCount { get; set; }
    static bool InZone => Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE;

    public void SetOverlapAccess(bool flag) => mIsOverlapAccess = flag;

    public void ZekoSessionEvent(eNetType netType)
    {
        if (IgnoreLosses && Globals._eSceneType <= Globals.eSCENE_TYPE.PATCH_SCENE)
            return;
        // The transport has given up reconnecting; treat it as a failed connection.
        if (netType == eNetType.ConnectTimeout)
            netType = eNetType.ConnectFailed;
        if (!Notices.ContainsKey(netType))
            return;
        Globals.isGameZoneZekoConnect = false;
        // The transport reports each failed attempt to connect again. They don't postpone the notice of the disconnect.
        if (_pending == eNetType.Disconnected && netType == eNetType.ConnectFailed)
            return;
        _pending = netType;
        var scene = Globals._eSceneType;
        StopRoutine(nameof(Tell));
        StartRoutine(Tell(netType, scene));
    }

    IEnumerator Tell(eNetType netType, Globals.eSCENE_TYPE scene)
    {
        yield return Wait.Seconds(NoticeDelay);
        while (PrologueMovie.IsPlaying)
            yield return null;
        // A lost login server doesn't matter once the login scene is left.
        if (_pending != netType || scene == Globals.eSCENE_TYPE.LOGIN_SCENE && Globals._eSceneType != scene)
            yield break;
        _pending = eNetType.None;
        PopupSendAsk.Show(false);
        // The text about a running request would cover the message box.
        GameMsgCore.instance.Hide_SystemMsgText();
        var notice = Notices[netType];
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            notice.Title,
            notice.Text,
            eMsgBoxType.Ok,
            (_, isOk) =>
            {
                if (isOk)
                    Repair(netType);
            },
            netType == eNetType.SessionClosed ? null : GetLanguageText("SystemMsgBox_Reconnect")
        );
        // The transport may still connect again, and then there is nothing to repair.
        Screen.SystemBoxLastsWhile(static () => !Globals.isGameZoneZekoConnect);
    }

    void Repair(eNetType netType)
    {
        if (mIsOverlapAccess || !InZone || LoadLevelMgr.IsLoading)
        {
            LoginSceneChange();
            return;
        }
        PopupSendAsk.Show(true);
        StopRoutine(nameof(Mend));
        StartRoutine(Mend(netType));
    }

    /// <summary>Called when a connection is established. If the game server's connection is back, requests what has changed.</summary>
    public void TransportStarted(CONNECT_SERVER server, bool again)
    {
        _pending = eNetType.None;
        if (!again || server != CONNECT_SERVER.GAME_SERVER)
            return;
        PopupSendAsk.Show(false);
        if (InZone)
            AutoPlayMgr.instance.Pause();
        Unanswered.WaitAnew();
        GamePacket.instance.SendReq_Reconnect();
    }

    IEnumerator Mend(eNetType netType)
    {
        var gate = new GateCheck();
        yield return gate.Run();
        var patched =
            gate.Answer != null
            && ZekoSessionMgr.mFirstConnectInfo != null
            && gate.Answer.info?.patch_version != ZekoSessionMgr.mFirstConnectInfo.info.patch_version;
        if (gate.Answer == null || gate.NeedsNewVersion || gate.IsMaintenance || patched)
        {
            LoginSceneChange();
            yield break;
        }
        if (netType == eNetType.Disconnected && ZekoSessionMgr.instance.mGameSession.getNetwork is { Started: true } network)
        {
            network.Reconnect();
            yield break;
        }
        if (++SessionReconnectCount > 1)
        {
            LoginSceneChange();
            yield break;
        }
        Globals.isReconnect = IsSigningIn = true;
        Statics.ForgetSession();
        ZekoSessionMgr.instance.CloseAll();
        yield return SocialConnect.instance.Co_SignInAgain();
        if (!LoginPacket.instance.ConnectLoginServer())
        {
            LoginSceneChange();
            yield break;
        }
        Cancel(ReloginTimedOut);
        Delay(ReloginTimedOut, ReloginPatience);
    }

    void ReloginTimedOut()
    {
        if (Globals.isReconnect)
            ReloginFailed(0);
    }

    /// <summary>Shows why the automatic sign-in failed, then returns to the login scene.</summary>
    public void ReloginFailed(int result) =>
        ReloginFailed(leave =>
        {
            if (result != 0)
                GameMsgCore.instance.Show_ErrorMsgBox(result, leave);
            else
                GameMsgCore.instance.Show_SystemMsgBoxKey(
                    "SystemMsgBox_ConnectFailed_Title",
                    "SystemMsgBox_ConnectFailed_Desc",
                    eMsgBoxType.Ok,
                    leave
                );
        });

    public void ReloginFailed(Action<GameMsgCore.CALLBACK> tell)
    {
        if (!Globals.isReconnect)
            return;
        Globals.isReconnect = false;
        PopupSendAsk.Show(false);
        ZekoSessionMgr.instance.CloseAll();
        tell((_, _) => LoginSceneChange());
    }

    public void ReconnectLoadLevel(int zoneId)
    {
        if (GExcelTableMgr.ZoneTable.GetData(zoneId, out var row))
            LoadLevelMgr.instance.LoadToGameZone(row.Prefab, "EnteredZoneByEnterChar");
    }

    /// <summary>Handles the server's state after a reconnect; the zone updates itself from it.</summary>
    public void RecvAck_Reconnect(PACKET_ACK_RECONNECT pkt)
    {
        if ((int)pkt.session_state == 0)
        {
            ZekoSessionEvent(eNetType.ConnectFailed);
            return;
        }
        // The zone sets this flag again if the hero has to enter it again.
        Globals.isReconnect = false;
        // While the first zone loads, its controller doesn't exist yet. It requests the zone's state itself when it is ready.
        if (InZone && Globals.mGameZoneScene != null)
            EventNotifier.instance.SendEvent("GameZoneScene", "", "Resync", pkt);
    }

    /// <summary>Discards everything that belongs to the hero and returns to the login scene.</summary>
    public void LoginSceneChange()
    {
        // Close the windows first, because some of them send requests when they close.
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.CloseAllWindows();
        CancelAll();
        StopAllRoutines();
        // An open connection sends its pending requests before it closes. A connection that is just reconnecting has to be waited for.
        var line = GameLine;
        var waits = line is { CurrentState: QuorinSession.State.kReconnecting, HasUnconfirmedMessages: true };
        if (!waits)
        {
            BeginAnew();
            return;
        }
        PopupSendAsk.Show(true);
        StartRoutine(LeaveWhenAllIsTold(line));
    }

    IEnumerator LeaveWhenAllIsTold(QuorinSession line)
    {
        var until = Clock.Real + LongestLeave;
        yield return Wait.Until(() => !Owes(line, until));
        BeginAnew();
    }

    void BeginAnew()
    {
        PopupSendAsk.Show(false);
        if (GameZoneScenePacketMgr.IsCreated())
            GameZoneScenePacketMgr.instance.PacketListClear();
        (mIsOverlapAccess, SessionReconnectCount, _pending) = (false, 0, eNetType.None);
        Globals.isReconnect = IsSigningIn = false;
        ZekoSessionMgr.instance.CloseAll();
        AtlasUIMgr.instance.ClearAtlas();
        LoadLevelMgr.instance.LoadScene(LOGIN_SCENE);
    }

    // Maximum seconds to wait for pending requests. A lost connection usually returns within one or two seconds.
    const float LongestLeave = 4;

    static QuorinSession GameLine => ZekoSessionMgr.instance.mGameSession.getNetwork;

    /// <summary>Whether the server may still be missing requests, and there is time left to wait.</summary>
    static bool Owes(QuorinSession line, double until) => line is { Started: true, HasUnconfirmedMessages: true } && Clock.Real < until;
}

public partial interface IScreen
{
    /// <summary>Withdraws the last system message when holds returns false.</summary>
    void SystemBoxLastsWhile(Func<bool> holds);
}

public enum eNetType
{
    None,
    SessionClosed,
    ConnectFailed,
    ConnectTimeout,
    Disconnected,
    Reconnected,
}
