namespace Vandor.Client;

/// <summary>Two weeks of days, one week at a time. It belongs to an event of the server's.</summary>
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

/// <summary>Four weeks of days, which begin anew after the last gift.</summary>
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

/// <summary>All the days on which he ever came.</summary>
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

/// <summary>For somebody who was away for long. The first gift is asked about, since its days then run.</summary>
public sealed class EventComback : EventBoard
{
    static TData_Mission Mission => ConstEvent.GetCombackUserRewardData();

    public override void Refresh()
    {
        if (Mission == null)
            return;
        GUtil.SetUILabelText(Owner, "font_check_duration", GetLanguageText(Mission.Name));
        ShowCount(RecordOf(Mission).objective_value);
        Fill(Mission, PhasesOf(Mission), OnClickSlot, isIncludeName: true);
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
