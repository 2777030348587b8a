namespace Vandor.Client;

/// <summary>Board with rewards for 14 days of attendance, one week at a time. Exists only while the server runs that event.</summary>
public sealed class EventWeek : EventBoard
{
    const int Week = 7;

    static TData_Mission Mission => ConstEvent.GetWeeklyAttendanceData();

    public override void Refresh()
    {
        var record = Mission == null ? new() : RecordOf(Mission);
        ShowCount(record.objective_value);
        var phases = ConstEvent.IsWeekRunning ? PhasesOf(Mission) : [];
        Fill(Mission, [.. record.phase_index >= Week ? phases.Skip(Week) : phases.Take(Week)], OnClickSlot, isIncludeName: true);
    }

    static void OnClickSlot(EventSlotItem slot)
    {
        var record = RecordOf(Mission);
        if (slot._index == record.phase_index && slot._index < record.objective_value)
            Claim(Mission);
    }
}

/// <summary>Board with rewards for four weeks of attendance. It starts again after the last one.</summary>
public sealed class EventMonth : EventBoard
{
    static TData_Mission Mission => ConstEvent.GetMonthlyAttendanceData();

    public override void Refresh()
    {
        if (Mission == null)
            return;
        ShowCount(RecordOf(Mission).objective_value);
        Fill(Mission, PhasesOf(Mission), static _ => Claim(Mission), isIncludeName: false, static day => day.ToString());
    }
}

/// <summary>Board with rewards for the total number of days on which the player has logged in.</summary>
public sealed class EventContinuation : EventBoard
{
    static TData_Mission Mission => ConstEvent.GetAccmulateAttendanceData();

    public override void Refresh()
    {
        if (Mission == null)
            return;
        ShowCount(RecordOf(Mission).objective_value);
        Fill(
            Mission,
            PhasesOf(Mission),
            static _ => Claim(Mission),
            isIncludeName: false,
            static day => day + GetLanguageText("UI_CommonText_Day")
        );
    }
}

/// <summary>Board with rewards for a player who returns after a long absence. The first one needs a confirmation, because its bonus days
/// start at once.</summary>
public sealed class EventComback : EventBoard
{
    static TData_Mission Mission => ConstEvent.GetCombackUserRewardData();

    public override void Refresh()
    {
        if (Mission == null)
            return;
        GUtil.SetUILabelText(Owner, "font_check_duration", GetLanguageText(Mission.Name));
        ShowCount(RecordOf(Mission).objective_value);
        Fill(Mission, PhasesOf(Mission).FindAll(static phase => phase.RewardItemID > 0), OnClickSlot, isIncludeName: true);
    }

    static void OnClickSlot(EventSlotItem slot)
    {
        if (!slot._isCompleted || Mission == null)
            return;
        if (RecordOf(Mission).phase_index > 0)
            Claim(Mission);
        else
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_System_Notice",
                "UI_ReturnUserReward_RewardPopup_Desc",
                eMsgBoxType.YesNo,
                static (_, isYes) =>
                {
                    if (isYes && Mission != null)
                        Claim(Mission);
                }
            );
    }
}
