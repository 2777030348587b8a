/*
 * Two boards about time. EventDay shows mission progress: a row of phases for today's play time,
 * and below it one slot for each mission tied to certain hours, where a click on a slot sends the
 * claim. EventExtra turns the seconds of rest into full hours, picks a rank by the hero's level,
 * and shows that rank's currencies and items. Its slots have no click handler; both buttons lead
 * to Take, which sends the request, the double one only after a confirmation of the price.
 */
namespace Vandor.Client;

/// <summary>Board with rewards for today's play time, and for being online at certain hours.</summary>
public sealed class EventDay : EventBoard
{
    static TData_Mission Mission => ConstEvent.GetDailyPlayTimeData();

    public override void Refresh()
    {
        // Without the play time mission the whole board stays as it was, including the slots for
        // certain hours.
        if (Mission == null)
            return;
        GUtil.SetUILabelText(Owner, "txt_connected_time", HoursAndMinutes(RecordOf(Mission).objective_value));
        Fill(Mission, PhasesOf(Mission), static _ => Claim(Mission), isIncludeName: true);
        // Missions without phases are left out, because the row code below reads the phase at
        // index 0.
        GUtil.FillRows(
            Owner.Find("slot_playtime_container"),
            [.. ConstEvent.GetOnTimeDataList().Where(static mission => PhasesOf(mission).Count > 0)],
            static (row, mission) =>
            {
                var (slot, phase, record) = (row.Get<EventSlotItem>(), PhasesOf(mission)[0], RecordOf(mission));
                // Each slot claims its own mission, so this handler captures it, unlike the static
                // one above.
                slot._onClickSlot = _ => Claim(mission);
                // Only the first phase is shown, so any phase_index above 0 means that the reward
                // has been received.
                slot.SetSlotInfo(
                    phase.RewardItemID,
                    phase.RewardAmount,
                    StringFormatKey(phase.Descriptions, GTimeMgr.HourText(mission.StartTime), GTimeMgr.HourText(mission.EndTime)),
                    record.objective_value >= phase.ObjectiveValue,
                    record.phase_index > 0,
                    isIncludeName: true
                );
            }
        );
    }
}

/// <summary>Board with the reward for the time spent offline: currencies for each full hour, and an item that gets better with the
/// hours.</summary>
public sealed class EventExtra : EventBoard
{
    const int Longest = 24 * 3600,
        Hour = 3600,
        BlueTolen = (int)eCurrencyType.Currency_BlueTolen;

    /// <summary>Price in Tolens for taking the reward twice.</summary>
    public int mDoublePriceAmount = 20;

    /// <summary>
    /// Read anew on each use, so the board follows the hero's data at every refresh.
    /// </summary>
    static int mRestTimeSec => GetMyCharInfo()._myCharSpecificInfo._restSeconds;

    public override void Refresh()
    {
        // Integer division drops a started hour: 7199 seconds count as 1 hour, and 3599 as 0,
        // which blocks both buttons.
        var hours = mRestTimeSec / Hour;
        GUtil.SetUILabelText(Owner, "txt_connected_time", HoursAndMinutes(mRestTimeSec));
        // The cast keeps the fraction, which integer division would cut to 0 below a full day:
        // 43200 seconds give 0.5.
        GUtilCore.GetChild<Slider>(Owner, "spr_slider_back").Value = (float)mRestTimeSec / Longest;
        GUtil.SetUILabelText(Owner, "spr_slider_back/txt_rate", $"{hours} / 24");
        foreach (var button in (ReadOnlySpan<string>)["btn_get_reward", "btn_get_reward_Double"])
            WhyNot.Set(GUtilCore.GetChild<Button>(Owner, button), hours > 0, "UI_Event_RestFirst");
        GUtil.SetUILabelText(Owner, "btn_get_reward_Double/txt_value", mDoublePriceAmount.ToString());

        // With an empty rank table, the time and buttons are already up to date, and the rank,
        // currencies and items are left alone.
        var ranks = GExcelTableMgr.RestRewardTable.arrayData;
        if (ranks.Length == 0)
            return;
        // Ten levels share a rank: levels 1 to 10 use row 0, level 11 row 1, and levels beyond the
        // table its last row.
        var rank = ranks[Math.Min((GetCurrentLevel() - 1) / 10, ranks.Length - 1)];
        GUtil.SetUILabelText(Owner, "txt_rank", StringFormatKey("UI_Event_Rank", rank.CharacterRank));
        // Currencies grow with each full hour: an amount of 100 after 5 hours shows 500.
        ShowMoney("spr_reward1_icon", "txt_reward1_amount", rank.Reward1Type, rank.Reward1Amount * hours);
        ShowMoney("spr_reward2_icon", "txt_reward2_amount", rank.Reward2Type, rank.Reward2Amount * hours);
        var things = GExcelTableMgr.RestRewardItemTable.arrayData.Where(row => row.CharacterRank == rank.CharacterRank).ToList();
        // Finds the highest step reached, since only that item is marked, not the lower ones. With
        // steps at 2, 4 and 8 hours and 5 hours of rest, it is 4. When no step is reached, -1
        // leaves the slots unmarked.
        var reached = things.Where(row => row.RestTime <= hours).Select(row => row.RestTime).DefaultIfEmpty(-1).Max();
        GUtil.FillRows(
            Owner.Find("slot_container"),
            things,
            (row, thing) =>
                row.Get<EventSlotItem>()
                    .SetSlotInfo(
                        thing.ItemReward,
                        1,
                        thing.RestTime + GetLanguageText("UI_CommonText_Hour"),
                        thing.RestTime == reached,
                        isReceived: false,
                        isIncludeName: false
                    )
        );
    }

    void ShowMoney(string icon, string amount, int item, long value)
    {
        // An item missing from the table hides the icon and empties the amount, so no earlier
        // reward stays visible.
        var row = GExcelTableMgr.ItemTable.TryGetData(item);
        GUtilCore.SetActive(Owner, icon, row != null);
        if (row != null)
            GUtil.SetUISpriteAtlasSpr(Owner, icon, row.IconAtlas, row.IconSprite);
        GUtil.SetUILabelText(Owner, amount, row == null ? "" : GUtilCore.NumberToCommaText(value));
    }

    [Callable]
    public void OnClickReceiveReward_Normal() => Take(PACKET_REQ_REST_REWARD.TAKING_TYPE.NORMAL);

    void Take(PACKET_REQ_REST_REWARD.TAKING_TYPE how)
    {
        GamePacket.instance.SendReq_RestReward(how);
        // The effect plays on the marked slot right after sending, without waiting for the
        // server's answer.
        foreach (var slot in Owner.GetAllInChildren<EventSlotItem>())
            if (slot._isCompleted)
                slot.ShowReceiving();
    }

    [Callable]
    public void OnClickReceiveReward_Double() =>
        PopupCurrencyMsgBox.ShowPopup(
            GetLanguageText("UI_System_Notice"),
            GetLanguageText("UI_Event_RestDoubleAsk"),
            "",
            eMsgBoxType.YesNo,
            new Dictionary<int, long> { [BlueTolen] = mDoublePriceAmount },
            (_, isYes) =>
            {
                // The answer may come after the board is gone, so its existence is checked before
                // Take looks through its slots.
                if (isYes && this != null)
                    Take(PACKET_REQ_REST_REWARD.TAKING_TYPE.DOUBLE);
            }
        );
}
