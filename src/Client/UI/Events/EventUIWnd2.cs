namespace Vandor.Client;

/// <summary>Window with attendance and play time rewards: one tab and board for each kind. Some exist only for a time.</summary>
public sealed class EventUIWnd2 : BaseUIWndSingletonDestroyOnLoad<EventUIWnd2>
{
    enum eEventTabType
    {
        Week,
        Month,
        Continuation,
        Comback,
        Day,
        Extra,
    }

    const int MonthEvent = 102;

    public TabRow tabs;

    /// <summary>Rewards that open the window at the start. Rest alone doesn't.</summary>
    static readonly Func<bool>[] Rewards =
    [
        BadgeRules.GetIsCombackEvent,
        BadgeRules.GetIsWeeklyEvent,
        BadgeRules.GetIsMonthlyEvent,
        BadgeRules.GetIsContinuationEvent,
        BadgeRules.GetIsDailyEvent,
    ];

    public static bool HasReward => Array.Exists(Rewards, static reward => reward());

    protected override void OnEnabled()
    {
        BadgeUIMgr2.instance.UpdateEventBadge();
        var first = CheckVisibleTabs();
        // After a long absence, the board for returning players opens first.
        tabs.Choose((int)(BadgeRules.GetIsCombackEvent() ? eEventTabType.Comback : first));
    }

    eEventTabType CheckVisibleTabs()
    {
        void Show(eEventTabType tab, bool isShown) => tabs.Transform.GetChild((int)tab).Owner.SetActive(isShown);
        Show(eEventTabType.Week, BadgeRules.IsHaveWeekEvent());
        Show(eEventTabType.Month, GExcelTableMgr.UISubCategoryTable.IsValidData(MonthEvent));
        Show(eEventTabType.Comback, ConstEvent.IsCanRevceiveCombackUserReward());
        tabs.Get<Grid>().Reposition();
        return BadgeRules.IsHaveWeekEvent() ? eEventTabType.Week : eEventTabType.Month;
    }

    public override void WndRefresh()
    {
        var first = CheckVisibleTabs();
        // The event for returning players may end while its board is open.
        if (tabs.Chosen == (int)eEventTabType.Comback && ConstEvent.GetCombackUserRewardData() == null)
            tabs.Choose((int)first);
        if (tabs.Page.Is(out var board))
            board.Get<EventBoard>().Refresh();
        BadgeUIMgr2.instance.UpdateEventBadge();
    }

    [Callable]
    public void OnClick_Close()
    {
        GameUIWndMgr.instance.CloseWindow();
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
    }
}

/// <summary>Base class of the boards in the event window. A refresh shows the progress in my hero's mission records.</summary>
public abstract class EventBoard : Component
{
    protected override void OnEnabled() => Refresh();

    public abstract void Refresh();

    protected static MISSION_INFO RecordOf(TData_Mission mission) => ConstQuest.GetMissionInfoByMissionID(mission.MissionID) ?? new();

    protected static List<TData_MissionPhase> PhasesOf(TData_Mission mission) =>
        mission == null ? [] : GExcelTableMgr.MissionPhaseTable.TryGetDataListById(mission.MissionID) ?? [];

    protected void ShowCount(long value) => GUtil.SetUILabelText(Owner, "txt_connected_time", GUtilCore.NumberToCommaText(value));

    /// <summary>Fills the board with a slot for each given phase of the mission.</summary>
    protected void Fill(
        TData_Mission mission,
        List<TData_MissionPhase> phases,
        Action<EventSlotItem> tapped,
        bool isIncludeName,
        Func<int, string> day = null
    )
    {
        var record = mission == null ? new() : RecordOf(mission);
        GUtil.FillRows(
            Owner.Find("slot_container"),
            phases,
            (row, phase) =>
            {
                var slot = row.Get<EventSlotItem>();
                slot.SetSlotIndex(phase.Index - 1);
                slot._onClickSlot = tapped;
                slot.SetSlotInfo(phase, record.objective_value >= phase.ObjectiveValue, phase.Index <= record.phase_index, isIncludeName);
                // Only the next reward in order is highlighted. A click on a later one would claim this one instead, or nothing.
                GUtilCore.SetActive(row, "spr_active", slot._isCompleted && phase.Index == record.phase_index + 1);
                if (day != null)
                    slot.SetSlotDayNum(day(phase.ObjectiveValue));
            }
        );
    }

    protected static void Claim(TData_Mission mission) => GamePacket.instance.SendReq_RewardMission(mission.MissionID);
}
