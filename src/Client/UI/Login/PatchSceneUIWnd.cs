/*
 * Runs the patch screen as one routine, Co_Patch. It fetches the patch list, compares it in the
 * background, asks the player where needed and starts the download on mPatchThread. Then, frame by
 * frame, it takes finished files, starts Co_PreLoad_Table once the table bundle is here and
 * refreshes the display. When download and tables are both done, Co_ConnectGameServer takes over.
 * The table flags belong to the window and not to the routine, so a repeated Co_Patch finds them
 * as the last run left them.
 */
namespace Vandor.Client;

/// <summary>Patch screen: downloads new content, loads the tables and connects to the game server.</summary>
public sealed class PatchSceneUIWnd : Component
{
    const float ConnectPatience = 30;
    /// <summary>
    /// The loading pages are shown as multiple only if the list has more than 5 files and more than
    /// 4 MB (4,194,304 bytes) are still to come.
    /// </summary>
    const int FilesOfAShow = 5;
    const long SizeOfAShow = 4 << 20;

    /// <summary>Set if the content changed while the client was running, so that the tables are loaded again.</summary>
    public static bool mIsTableClear;

    static void ResetStatics() => mIsTableClear = false;

    PatchThread mPatchThread;
    PatchPage mPatchPage;
    Slider mSldBar;
    bool mTablesRead,
        mTablesStarted,
        mTablesDamaged,
        mIsAgreed;
    double mDownStartTime;

    protected override void OnStarted()
    {
        mSldBar = GUtilCore.GetChild<Slider>(Owner, "Panel_Front/LoadingBar");
        mPatchPage = Owner.Get<PatchPage>();
        // The old tables have to go before Co_Patch starts, because that routine loads them anew.
        // The flag is then lowered so that the next visit keeps its tables.
        if (mIsTableClear)
            GExcelTableMgr.Clear();
        mIsTableClear = false;
        StartRoutine(Co_Patch());
    }

    /// <summary>
    /// The field is null until Co_Patch has made the first PatchThread.
    /// </summary>
    protected override void OnDestroyed() => mPatchThread?.Dispose();

    public void Show(string key, float share, string count = "", string percent = "", string left = "")
    {
        GUtil.SetUILabelText(Owner, "Panel_Front/txt_explainprogress", GetLanguageText(key));
        GUtil.SetUILabelText(Owner, "Panel_Front/txt_count", count);
        GUtil.SetUILabelText(Owner, "Panel_Front/txt_percent", percent);
        GUtil.SetUILabelText(Owner, "Panel_Front/txt_remaintime", left);
        if (mSldBar != null)
            mSldBar.Value = share;
    }

    IEnumerator Co_Patch()
    {
        Show("UI_Patch_Check", 0);
        var gate = ZekoSessionMgr.mFirstConnectInfo.info;
        // A retry comes through here too, so the PatchThread of the previous attempt is released
        // first. Popup_FailDownload has already disposed it by then, so Dispose must bear a second
        // call.
        mPatchThread?.Dispose();
        mPatchThread = new PatchThread(gate.path_bundle, gate.patch_version, Resources.DownloadFolder)
        {
            Shipped = Path.Combine(Resources.ContentFolder, "bundles"),
        };
        var list = WebRequest.Get(mPatchThread.AddressOf("PatchList.txt"));
        yield return list;
        // The comparison runs in the background and is polled each frame, so the screen keeps
        // moving. A list that couldn't be fetched becomes a finished task with false and takes the
        // same error path. IsCompletedSuccessfully is tested before Result, which would throw for
        // a failed task.
        var compare = list.Succeeded ? Background.Run(() => mPatchThread.Compare(list.Text)) : Task.FromResult(false);
        yield return Wait.Until(() => compare.IsCompleted);
        if (!compare.IsCompletedSuccessfully || !compare.Result)
        {
            GLog.LogError("[PatchScene] Error : " + (list.Succeeded ? mPatchThread.Error : list.Error));
            Popup_FailDownload();
            yield break;
        }
        if (mPatchThread.mPatchList.Count > 0)
        {
            // With the local server nothing is downloaded over the internet, so the player needn't agree.
            if (!Deployment.AtHome)
                yield return Ask(StringFormatKey("UI_LogIn_System_AutoPatch", ToFileSize(mPatchThread.mTotalSize)), sub: true);
            if (mPatchThread.mTotalSize > Device.FreeSpace)
                yield return Ask(GetLanguageText("UI_Common_Continue_Download"), sub: false);
            // Taken after the questions, so the time the player spends answering doesn't spoil the
            // estimate of the time left.
            mDownStartTime = Clock.Time;
            mPatchThread.Start();
        }
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_START_PATCH);
        AnalysisMgr.Event_StartPatch();
        // The tables are loaded as soon as their bundle has arrived, while other files are still downloading.
        while (!mPatchThread.Done || !mTablesRead)
        {
            if (mPatchThread.Error.Length > 0)
            {
                GLog.LogError("[PatchScene] Error : " + mPatchThread.Error);
                Popup_FailDownload();
                yield break;
            }
            // Check this before handling finished files: tables that arrived in between would be loaded now and thrown away as outdated in
            // the next frame.
            var areTablesHere = !IsComing(GExcelTableMgr.DataBundle);
            // Several files can finish within one frame, so the queue is emptied. This happens
            // before the tables are started below, because ProcBundleDownload clears them.
            while (mPatchThread.TryTakeFinished(out var name))
                ProcBundleDownload(name);
            if (areTablesHere && !mTablesStarted)
            {
                mTablesStarted = true;
                StartRoutine(Co_PreLoad_Table());
            }
            ShowPages();
            if (mPatchThread.Done)
                Show("UI_Loading_LoadingData", GExcelTableMgr._Progress);
            else
                RefreshUI_Downloading();
            yield return null;
        }
        // The list of images is in the tables, which may have been loaded last.
        ShowPages();
        if (mTablesDamaged)
        {
            // Stays null until the player answers. With No the game goes on with the tables as
            // they are.
            bool? again = null;
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Patch_Damaged", eMsgBoxType.YesNo, (_, isYes) => again = isYes);
            yield return Wait.Until(() => again != null);
            if (again == true)
            {
                // Yes repeats the whole patch with the table bundle forgotten. Both flags must be
                // lowered, or the new run would see mTablesStarted and not load the tables again.
                // This run ends here so that only one is active.
                mPatchThread.Forget(GExcelTableMgr.DataBundle);
                GExcelTableMgr.Clear();
                mTablesStarted = mTablesRead = false;
                StartRoutine(Co_Patch());
                yield break;
            }
        }
        AnalysisMgr.Event_CompletePatch();
        Show("UI_Loading_LoadingData", 1);
        yield return Co_ConnectGameServer();
    }

    static void ProcBundleDownload(string name)
    {
        if (name != GExcelTableMgr.DataBundle)
            return;
        // Notes the server's time at which the table bundle arrived, in a format that doesn't
        // depend on the device's language.
        Preferences.Set(
            GExcelTableMgr.KeyUpdateDataTable,
            GTimeMgr.GetNow_Server().ToString("yyyy-MM-dd HH:mm:ss", System.Globalization.CultureInfo.InvariantCulture)
        );
        Preferences.Save();
        GExcelTableMgr.Clear();
    }

    /// <summary>Whether a bundle is still downloading.</summary>
    bool IsComing(string bundle) =>
        !mPatchThread.Done && mPatchThread.mPatchList.FindIndex(info => info.BaseName == bundle) >= mPatchThread._CurPatchIndex;

    void ShowPages()
    {
        // Called every frame; IsShowing keeps the pages from being created twice.
        if (mTablesRead && mPatchPage != null && !mPatchPage.IsShowing && !IsComing("ui_loading_bg"))
            mPatchPage.CreatePageUI(
                isMulti: mPatchThread.mPatchList.Count > FilesOfAShow && mPatchThread.mTotalSize - mPatchThread.Received > SizeOfAShow
            );
    }

    IEnumerator Co_PreLoad_Table()
    {
        var before = GExcelTableMgr.Failures;
        yield return GExcelTableMgr.Co_LoadBundleTable();
        // Failures counts only if this load has replaced the object and the new one isn't empty.
        // Entries left by an earlier load are thus not blamed on this one.
        mTablesDamaged = !ReferenceEquals(before, GExcelTableMgr.Failures) && GExcelTableMgr.Failures.Count > 0;
        LoadingScreens.Choose();
        mTablesRead = true;
    }

    void RefreshUI_Downloading()
    {
        // The total is at least 1, so the percentage can't divide by zero.
        var (received, total) = (mPatchThread.Received, Math.Max(1, mPatchThread.mTotalSize));
        // Assumes that the rest arrives at the average speed so far. Example: 20 of 100 bytes in
        // 10 seconds give 10 * 80 / 20 = 40 seconds. Before the first byte there is no speed, so
        // dots are shown.
        var left = received == 0 ? "..." : ChangeTimeSecToTwoString((int)((Clock.Time - mDownStartTime) * (total - received) / received));
        Show(
            "UI_Loading_Downloading",
            mPatchThread.ShareOfFile,
            $"{Math.Min(mPatchThread._CurPatchIndex + 1, mPatchThread.mPatchList.Count)} / {mPatchThread.mPatchList.Count}",
            FormattableString.Invariant($"{received * 100f / total:0.0}%"),
            StringFormatKey("UI_Loading_LeftTime", left)
        );
    }

    IEnumerator Co_ConnectGameServer()
    {
        ConstDataMgr.InitAndLoadValue();
        ZekoSessionMgr.instance.mGameSession.CloseSession();
        yield return null;
        // If the connection can't even be started, the error appears without the wait. Otherwise
        // the routine sleeps for 30 seconds, and it gets past that only if neither a scene change
        // nor PatchScene.Leave has stopped it.
        if (LoginPacket.instance.ConnectGameServer())
            yield return Wait.Seconds(ConnectPatience);
        // The scene hasn't changed, so the server didn't answer in time.
        ZekoSessionMgr.instance.CloseAll();
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "SystemMsgBox_ConnectFailed_Title",
            "SystemMsgBox_ConnectFailed_Desc",
            eMsgBoxType.Ok,
            (_, _) => LoadLevelMgr.instance.LoadScene(LOGIN_SCENE)
        );
    }

    // Asks the player; waits until he agrees. Any other answer leads back to the title screen.
    Wait Ask(string text, bool sub)
    {
        // Lowered for each question, because the download can ask twice and the first Yes would
        // otherwise answer the second. After a No it stays false, so the waiting routine doesn't
        // go on to download.
        mIsAgreed = false;
        var box = MsgBox.instance.CreateMsgBox(
            GetLanguageText("UI_System_Notice"),
            text,
            eMsgBoxType.YesNo,
            CB_DownloadAgree,
            0,
            0,
            null,
            null
        );
        if (sub)
            box.SetSubMessage(GetLanguageText("UI_LogIn_System_AutoPatch2"));
        return Wait.Until(() => mIsAgreed);
    }

    void CB_DownloadAgree(eMsgBoxType boxType, bool isYes)
    {
        mIsAgreed = isYes;
        if (!isYes)
            LoadLevelMgr.instance.LoadScene(LOGIN_SCENE);
    }

    /// <summary>
    /// The most specific cause wins: a full disk, then a wrong list, then the general text. Yes
    /// starts Co_Patch from the beginning, No returns to the title screen.
    /// </summary>
    void Popup_FailDownload() =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            mPatchThread.IsDiskFull ? "UI_System_Notice" : "SystemMsgBox_Disconnected_Title",
            mPatchThread.IsDiskFull ? "UI_Patch_DiskFull"
                : mPatchThread.IsListWrong ? "UI_Patch_WrongList"
                : "UI_Patch_Failed",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                mPatchThread.Dispose();
                if (isYes)
                    StartRoutine(Co_Patch());
                else
                    LoadLevelMgr.instance.LoadScene(LOGIN_SCENE);
            }
        );

    /// <summary>
    /// The arms are tested from the largest unit down, so the first match is the right one.
    /// Examples: 1536 gives "1.50 KB", 5242880 gives "5.00 MB" and 1610612736 gives "1.5 GB", since
    /// only gigabytes drop trailing zeros.
    /// </summary>
    public static string ToFileSize(long length) =>
        length switch
        {
            >= 1L << 30 => FormattableString.Invariant($"{length / (float)(1 << 30):0.##} GB"),
            >= 1 << 20 => FormattableString.Invariant($"{length / (float)(1 << 20):0.00} MB"),
            >= 1 << 10 => FormattableString.Invariant($"{length / 1024f:0.00} KB"),
            _ => $"{length} Bytes",
        };
}
