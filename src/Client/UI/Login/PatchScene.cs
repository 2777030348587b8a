namespace Vandor.Client;

/// <summary>Hears the game server's first answers: the account is let in, then its characters come.</summary>
public sealed class PatchScene : EventBehaviour
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Globals.isReconnect = false;
        Globals._eSceneType = Globals.eSCENE_TYPE.PATCH_SCENE;
        ReConnectUIMgr.IgnoreLosses = false;
    }

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName, parameter.FirstOrDefault())
        {
            case ("RecvAck_AuthGame", _):
                GameMsgCore.instance.Show_SystemMsgText(
                    "[70f38d]" + ConstUtil.GetLanguageText("UI_LogIn_Entering_GameServer"),
                    new Vector3(0, -60, 0)
                );
                GamePacket.instance.SendReq_CharList();
                break;
            case ("RecvAck_CharList", PACKET_ACK_CHAR_LIST list):
                RecvAck_CharList(list);
                break;
        }
        return true;
    }

    public static void RecvAck_CharList(PACKET_ACK_CHAR_LIST packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (packet.result != 0)
        {
            GameMsgCore.instance.Show_ErrorMsgBox(packet.result, (_, _) => ReConnectUIMgr.instance.LoginSceneChange());
            return;
        }
        var user = UserDataMgr.myUserInfo;
        user.entryCharInfoList.Clear();
        user.entryCharInfoList.AddRange(packet.char_list_info.Select(info => new EntryCharInfo(info)));
        user.SetSelectedSimpleCharId(
            packet.last_char_idSpecified && user.entryCharInfoList.Exists(info => info.char_id == packet.last_char_id)
                ? packet.last_char_id
                : -1
        );
        LoadLevelMgr.instance.LoadScene(ConstUtil.CHAR_SELECT_SCENE);
    }
}

/// <summary>Brings the game's content up to date, reads the tables, and knocks at the game server.</summary>
public sealed class PatchSceneUIWnd : Component
{
    const float ConnectPatience = 30;

    /// <summary>The content changed while the game ran: read the tables anew.</summary>
    public static bool mIsTableClear;

    static void ResetStatics() => mIsTableClear = false;

    PatchThread mPatchThread;
    Slider mSldBar;

    protected override void OnStarted()
    {
        mSldBar = GUtilCore.GetChild<Slider>(Owner, "Panel_Front/LoadingBar");
        if (mIsTableClear)
            GExcelTableMgr.Clear();
        mIsTableClear = false;
        StartRoutine(Co_Patch());
    }

    protected override void OnDestroyed() => mPatchThread?.Dispose();

    void Show(string key, float share, string count = "")
    {
        GUtil.SetUILabelText(Owner, "Panel_Front/txt_desc", ConstUtil.GetLanguageText(key));
        GUtil.SetUILabelText(Owner, "Panel_Front/txt_count", count);
        if (mSldBar != null)
            mSldBar.Value = share;
    }

    IEnumerator Co_Patch()
    {
        Show("UI_Patch_Check", 0);
        var gate = ZekoSessionMgr.mFirstConnectInfo.info;
        mPatchThread = new PatchThread(gate.path_bundle, gate.patch_version, Resources.DownloadFolder);
        var list = WebRequest.Get(mPatchThread.AddressOf("PatchList.txt"));
        yield return list;
        if (!list.Succeeded || !mPatchThread.Compare(list.Text))
        {
            Popup_FailDownload();
            yield break;
        }
        if (mPatchThread.mPatchList.Count > 0)
        {
            yield return Ask(ConstUtil.StringFormatKey("UI_Patch_Ask", ToFileSize(mPatchThread.mTotalSize)));
            if (mPatchThread.mTotalSize > Device.FreeSpace)
                yield return Ask(ConstUtil.GetLanguageText("UI_Common_Continue_Download"));
            mPatchThread.Start();
            while (!mPatchThread.Done)
            {
                if (mPatchThread.Error.Length > 0)
                {
                    GLog.LogError("[PatchScene] Error : " + mPatchThread.Error);
                    Popup_FailDownload();
                    yield break;
                }
                Show(
                    "UI_Patch_Download",
                    (float)mPatchThread.Received / mPatchThread.mTotalSize,
                    $"{Math.Min(mPatchThread._CurPatchIndex + 1, mPatchThread.mPatchList.Count)} / {mPatchThread.mPatchList.Count}"
                );
                yield return null;
            }
            while (mPatchThread.TryTakeFinished(out var name))
            {
                if (name != "datatable")
                    continue;
                Preferences.Set(
                    GExcelTableMgr.KeyUpdateDataTable,
                    GTimeMgr.GetNow_Server().ToString("yyyy-MM-dd HH:mm:ss", System.Globalization.CultureInfo.InvariantCulture)
                );
                Preferences.Save();
                GExcelTableMgr.Clear();
            }
        }
        var tables = GExcelTableMgr.Co_LoadBundleTable();
        while (tables.MoveNext())
        {
            Show("UI_Patch_Tables", GExcelTableMgr._Progress);
            yield return tables.Current;
        }
        Show("UI_Patch_Tables", 1);
        ConstDataMgr.InitAndLoadValue();
        ZekoSessionMgr.instance.mGameSession.CloseSession();
        yield return null;
        if (LoginPacket.instance.ConnectGameServer())
            yield return Wait.Seconds(ConnectPatience);
        // Still here: nobody answered.
        ZekoSessionMgr.instance.CloseAll();
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "SystemMsgBox_ConnectFailed_Title",
            "SystemMsgBox_ConnectFailed_Desc",
            eMsgBoxType.Ok,
            (_, _) => LoadLevelMgr.instance.LoadScene(ConstUtil.LOGIN_SCENE)
        );
    }

    // Only a yes goes on; a no leads back to the title.
    static Wait Ask(string text)
    {
        var agreed = false;
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_System_Notice"),
            text,
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    agreed = true;
                else
                    LoadLevelMgr.instance.LoadScene(ConstUtil.LOGIN_SCENE);
            }
        );
        return Wait.Until(() => agreed);
    }

    void Popup_FailDownload() =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "SystemMsgBox_ConnectFailed_Title",
            "UI_Patch_Failed",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                mPatchThread.Dispose();
                if (isYes)
                    StartRoutine(Co_Patch());
                else
                    LoadLevelMgr.instance.LoadScene(ConstUtil.LOGIN_SCENE);
            }
        );

    public static string ToFileSize(long length) =>
        length switch
        {
            >= 1L << 30 => FormattableString.Invariant($"{length / (float)(1 << 30):0.##} GB"),
            >= 1 << 20 => FormattableString.Invariant($"{length / (float)(1 << 20):0.00} MB"),
            >= 1 << 10 => FormattableString.Invariant($"{length / 1024f:0.00} KB"),
            _ => $"{length} Bytes",
        };
}
