/*
 * Shows the dispatch missions as a list or one of them in detail, and lets the player collect a
 * reward or call a mission off. CloseDetailView and OpenDetailView switch between the two views,
 * and Refresh redraws the one that is active. A row keeps only its mission id and looks up the
 * record and the table row on each use, so it follows changed data by polling. Rows reach the page
 * through the static instance. Starting, cancelling and rewarding go out as requests through
 * GamePacket, and the screen changes only once the mission status does.
 */
namespace Vandor.Client;

/// <summary>Page of the dispatch missions, for which the hero sends out pets and mounts: shows the list, or one mission in
/// detail.</summary>
public sealed class DispatchController : QuestPage
{
    public static DispatchController instance { get; private set; }

    static void ResetStatics() => instance = null;

    public SceneObject List_Dispatch;
    public DispatchDetailView Detail_Info;
    public ScrollView scroll;
    public Grid list;
    public SceneObject spr_finish_check;

    readonly List<DispatchQuestScroll> mDispatchItemList = [];
    bool bSortList;

    public DispatchDetailView _detailView => Detail_Info;
    public List<DispatchQuestScroll> _dispatchItemList => mDispatchItemList;

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        // A newer page may have registered itself before this one is destroyed, so only the page
        // that still holds the reference clears it.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override void OnEnabled()
    {
        // Must come before CloseDetailView, which rebuilds the list in the order that this flag
        // selects.
        bSortList = false;
        CloseDetailView();
        scroll.ResetPosition();
    }

    [Callable]
    public void CloseDetailView()
    {
        Detail_Info.Owner.SetActive(false);
        List_Dispatch.SetActive(true);
        RefreshDispatchList();
    }

    public void OpenDetailView(DISPATCH_MISSION_INFO info)
    {
        List_Dispatch.SetActive(false);
        Detail_Info.Owner.SetActive(true);
        Detail_Info.Show(info.dispatch_mission_id);
    }

    public override void Refresh()
    {
        // The list isn't redrawn while it is hidden. CloseDetailView rebuilds it on the way back,
        // so it can't be shown stale.
        if (Detail_Info.Owner.Active)
            Detail_Info.RefreshUI();
        else
            RefreshDispatchList();
    }

    void RefreshDispatchList()
    {
        // LINQ sorting is stable, so sorting by status on top of the id order keeps the ids rising
        // within a status: missions 1, 2 and 3 with statuses 0, 2 and 2 come out as 2, 3, 1.
        var infos = ConstQuest.GetDispatchInfoList().OrderBy(static info => info.dispatch_mission_id);
        var shown = 0;
        foreach (var info in bSortList ? infos.OrderByDescending(ConstQuest.GetDispatchStatus) : infos)
            Row(mDispatchItemList, shown++, list).SetData(info);
        HideFrom(mDispatchItemList, shown);
        list.Reposition();
        spr_finish_check.SetActive(ConstQuest.IsDispatchNotifyOn);
    }

    [Callable]
    public void OnClickSort()
    {
        bSortList = !bSortList;
        RefreshDispatchList();
    }

    [Callable]
    public void OnClickNotify()
    {
        ConstQuest.IsDispatchNotifyOn = !ConstQuest.IsDispatchNotifyOn;
        spr_finish_check.SetActive(ConstQuest.IsDispatchNotifyOn);
    }

    /// <summary>
    /// Sends the request only from the confirm callback. The mission can run out while the question
    /// is open, so the box is given the condition that the mission is still under way.
    /// </summary>
    public static void CancelDispatch(int mission)
    {
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            GetLanguageText("UI_DispatchMission_CancelCheck"),
            () => GamePacket.instance.SendReq_CancelDispatchMission(mission)
        );
        MsgBox.instance.LastsWhile(() =>
            ConstQuest.GetDispatchStatus(ConstQuest.GetDispatchInfoById(mission)) == ConstQuest.DispatchUnderWay
        );
    }
}

/// <summary>List row for a dispatch mission: its level, its reward, and its duration or the time left.</summary>
public sealed class DispatchQuestScroll : Component
{
    public Sprite spr_bg;
    public Label txt_lvl,
        txt_name,
        txt_timer,
        txt_status;
    public SceneObject spr_lock,
        spr_finished,
        reward;
    public Button btn_cancel,
        btn_backward;

    /// <summary>
    /// The state as last drawn, not the current one. RepeatRefresh compares the two to decide
    /// whether a full redraw is due.
    /// </summary>
    int curDispatchState,
        _mission;

    public DISPATCH_MISSION_INFO _dispatchData => ConstQuest.GetDispatchInfoById(_mission);
    public SceneObject _goBtn_2 => btn_backward.Owner;

    protected override void OnEnabled() => Repeat(RepeatRefresh, 1, 1);

    /// <summary>
    /// Ends the repeat started in OnEnabled, so that a hidden row stops polling and enabling it
    /// again doesn't add a second repeat.
    /// </summary>
    protected override void OnDisabled() => CancelAll();

    public void SetData(DISPATCH_MISSION_INFO dispatchData)
    {
        _mission = dispatchData.dispatch_mission_id;
        RefreshUI();
    }

    /// <summary>
    /// Redraws the whole row only when the state has changed, and otherwise just the countdown. An
    /// idle row has nothing that moves, so it is left alone.
    /// </summary>
    void RepeatRefresh()
    {
        if (ConstQuest.GetDispatchStatus(_dispatchData) != curDispatchState)
            RefreshUI();
        else if (curDispatchState == ConstQuest.DispatchUnderWay)
            ShowTime(GExcelTableMgr.DispatchMission.TryGetData(_mission));
    }

    /// <summary>
    /// A mission without a table row counts as locked. A required level equal to OpenDispatchLevel
    /// is open: with 30 reached, level 30 is free and 31 is locked.
    /// </summary>
    bool IsLocked => GExcelTableMgr.DispatchMission.TryGetData(_mission) is not { } row || row.Level > ConstQuest.OpenDispatchLevel;

    void RefreshUI()
    {
        if (GExcelTableMgr.DispatchMission.GetData(_mission) is not { } row)
            return;
        curDispatchState = ConstQuest.GetDispatchStatus(_dispatchData);
        var done = curDispatchState == ConstQuest.DispatchFinished;
        GUtil.SetUISpriteAtlasSpr(spr_bg, "MainUI_Atlas2", done ? "01_slot_01" : "01_slot_02");
        (txt_lvl.Text, txt_name.Text) = (row.Level.ToString(), GetLanguageText(row.MissionTitle));
        QuestReward.Fill(reward, [new ITEM_AMOUNT { item_id = row.Reward, amount = row.RewardAmount }]);
        ShowTime(row);
        spr_lock.SetActive(IsLocked);
        spr_finished.SetActive(done);
        // The lock is tested first and so overrides any state; a locked row shows no status text.
        txt_status.Text = curDispatchState switch
        {
            _ when IsLocked => "",
            ConstQuest.DispatchUnderWay => GetLanguageText(
                _dispatchData.start_type == DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_DOUBLE
                    ? "UI_DispatchMission_RunMissionX2"
                    : "UI_DispatchMission_RunMission"
            ),
            ConstQuest.DispatchFinished => GetLanguageText("UI_DispatchMission_MissionFinish"),
            _ => "",
        };
        btn_backward.NormalSprite =
            IsLocked ? "btn_light_gray"
            : done ? "btn_light_orange"
            : "btn_light_blue";
        GUtil.SetUIButtonLabel(btn_backward, GetLanguageText(done ? "UI_DispatchMission_CheckResult" : "UI_DispatchMission_MissionDetail"));
        WhyNot.Set(btn_backward, IsLocked ? GetLanguageText("UI_DispatchMission_Closed") : null);
        btn_cancel.Owner.SetActive(curDispatchState == ConstQuest.DispatchUnderWay);
    }

    /// <summary>
    /// MissionTime is in minutes and the formatter takes seconds, so 90 becomes 5400. Only the idle
    /// case reads the table row.
    /// </summary>
    void ShowTime(TData_DispatchMission row) =>
        txt_timer.Text = curDispatchState switch
        {
            ConstQuest.DispatchFinished => "",
            ConstQuest.DispatchUnderWay =>
                $"[ffffff]{ChangeTimeSecToTwoString(ConstQuest.GetDispatchLeftTimeSeconds(_dispatchData))} {GetLanguageText("UI_DispatchMission_LeftTime")}",
            _ => $"[adb0b4]{ChangeTimeSecToTwoString(row.MissionTime * 60)} {GetLanguageText("UI_DispatchMission_Mission")}",
        };

    [Callable]
    public void Func_Btn_1()
    {
        SoundMgr.instance.PlaySoundEffect("UI_ButtonClick");
        // Checks the live state, because the button stays visible until the next poll after the
        // mission has ended.
        if (ConstQuest.GetDispatchStatus(_dispatchData) == ConstQuest.DispatchUnderWay)
            DispatchController.CancelDispatch(_mission);
    }

    [Callable]
    public void Func_Btn_2()
    {
        SoundMgr.instance.PlaySoundEffect("UI_ButtonClick");
        if (IsLocked || _dispatchData is not { } info)
            return;
        // A finished mission is rewarded straight from the list. Idle and running ones both open
        // the detail view, which adapts to the state itself.
        if (ConstQuest.GetDispatchStatus(info) == ConstQuest.DispatchFinished)
            GamePacket.instance.SendReq_RewardDispatchMission(info.dispatch_mission_id);
        else
            DispatchController.instance.OpenDetailView(info);
    }
}
