namespace Vandor.Client;

/// <summary>
/// What happens when a server is lost. Short cuts mend themselves unseen; after five seconds the player is told. In the zone the client
/// then signs in again by itself, once; everywhere else, and when that fails, it goes back to the beginning. It owns the back key too.
/// </summary>
public sealed class ReConnectUIMgr : MonoSingleton<ReConnectUIMgr>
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

    /// <summary>What the back key does in each scene, after popups. Scenes put theirs here.</summary>
    public static Func<bool> SceneBackAction;

    /// <summary>The login scene shows maintenance, a block or moves on: lost connections don't matter.</summary>
    public static bool IgnoreLosses;

    /// <summary>
    /// The game signs in by itself while the hero still stands there. The server ends a line on which he does anything before he has entered.
    /// </summary>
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
        // The transport has given up for good; that is a failed connection like any other.
        if (netType == eNetType.ConnectTimeout)
            netType = eNetType.ConnectFailed;
        if (!Notices.ContainsKey(netType))
            return;
        Globals.isGameZoneZekoConnect = false;
        _pending = netType;
        var scene = Globals._eSceneType;
        StopRoutine(nameof(Tell));
        StartRoutine(Tell(netType, scene));
    }

    IEnumerator Tell(eNetType netType, Globals.eSCENE_TYPE scene)
    {
        yield return Wait.Seconds(NoticeDelay);
        // Whoever has left the title needs its server no longer; the game's own is missed in every scene that follows.
        if (_pending != netType || scene == Globals.eSCENE_TYPE.LOGIN_SCENE && Globals._eSceneType != scene)
            yield break;
        _pending = eNetType.None;
        PopupSendAsk.Show(false);
        var notice = Notices[netType];
        GameMsgCore.instance.Show_SystemMsgBoxKey(notice.Title, notice.Text, eMsgBoxType.Ok, (_, _) => Repair(netType));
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

    /// <summary>Every start of a connection ends the worry about it; the game's own, when it comes back, has news to fetch.</summary>
    public void TransportStarted(CONNECT_SERVER server, bool again)
    {
        _pending = eNetType.None;
        if (!again || server != CONNECT_SERVER.GAME_SERVER)
            return;
        PopupSendAsk.Show(false);
        if (InZone)
            AutoPlayMgr.instance.CancelAutoMode();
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
            && gate.Answer.info.patch_version != ZekoSessionMgr.mFirstConnectInfo.info.patch_version;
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

    /// <summary>One of the steps was refused: say why, then begin anew.</summary>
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

    /// <summary>The server says how things stand after a cut; the zone puts itself right by it.</summary>
    public void RecvAck_Reconnect(PACKET_ACK_RECONNECT pkt)
    {
        if ((int)pkt.session_state == 0)
        {
            ZekoSessionEvent(eNetType.ConnectFailed);
            return;
        }
        // The zone sets it again where the character has to enter anew.
        Globals.isReconnect = false;
        if (InZone)
            EventNotifier.instance.SendEvent("GameZoneScene", "", "Resync", pkt);
    }

    /// <summary>Everything that belongs to the character goes, and the game begins anew.</summary>
    public void LoginSceneChange()
    {
        // What a window tells when it closes still has to reach the server.
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.CloseAllWindows();
        CancelAll();
        StopAllRoutines();
        // A sound line takes along what is under way; one that is cut just now has to come back first.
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

    // A line that is cut just now mostly comes back within a second or two.
    const float LongestLeave = 4;

    static QuorinSession GameLine => ZekoSessionMgr.instance.mGameSession.getNetwork;

    /// <summary>Whether the server may still miss something that he did.</summary>
    static bool Owes(QuorinSession line, double until) => line is { Started: true, HasUnconfirmedMessages: true } && Clock.Real < until;

    public static void Quit()
    {
        TrackingMgr.instance.EndSession();
        Runtime.Quit();
    }

    /// <summary>What a window tells when it closes reaches the server also when the whole game is closed.</summary>
    public static void TakeLeave()
    {
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.CloseAllWindows();
        var (line, until) = (GameLine, Clock.Real + LongestLeave);
        while (Owes(line, until))
            Runtime.Step();
        ZekoSessionMgr.instance.CloseAll();
        while (line is { Started: true } && Clock.Real < until)
            Runtime.Step();
    }

    public static void AskToQuit() => Ask("UI_Common_ExitGame", Quit);

    protected override void OnUpdate()
    {
        if (Input.Up(Key.Escape) || GJoypadMapping.IsJoyActBtn_Up(eJoyBtnAct.Jump))
            OnClick_BackButton();
    }

    public void OnClick_BackButton()
    {
        if (SceneObject.FindAll<DropDown>().FirstOrDefault(static list => list.IsOpen).Is(out var open))
        {
            open.Close();
            return;
        }
        if (
            PowerSavingMgr.TakesBack()
            || TextInput.AnyFocused && !UIMultipleIntInput.IsTyped
            || PopupUIMgr.IsCreated() && PopupUIMgr.instance.ClosePopup()
            || SceneBackAction?.Invoke() == true
        )
            return;
        switch (Globals._eSceneType)
        {
            case Globals.eSCENE_TYPE.LOGIN_SCENE:
                AskToQuit();
                break;
            case Globals.eSCENE_TYPE.PATCH_SCENE or Globals.eSCENE_TYPE.CHARSELECT_SCENE:
                Ask("UI_Common_Back_Beginning_Screen_Desc", LoginSceneChange);
                break;
            case Globals.eSCENE_TYPE.GAMEZONE_SCENE:
                if (MainUIWnd.instance != null && MainUIWnd.instance.IsMainMenuOpen)
                    MainUIWnd.instance.MainMenuOpen(false);
                else if (BackKey.Press())
                    break;
                else if (GameUIWndMgr.instance != null && GameUIWndMgr.instance._isStackExist)
                    GameUIWndMgr.instance.CloseWindow();
                // What plays over the world comes to its own end.
                else if (!Moment.Allows(eAllowed.BackKey))
                    break;
                else if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.MainUICloseType != eMainUICloseType.Init)
                    GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
                else if (TargetContextMenu.IsOpen)
                    TargetContextMenu.SetActiveContextMenu(null);
                else if (MainUIWnd.instance == null || !MainUIWnd.instance.BringBackChat())
                    Ask("UI_Common_Back_Beginning_Screen_Desc", LoginSceneChange);
                break;
        }
    }

    static void Ask(string text, Action yes) => GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText(text), yes);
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
