namespace Vandor.Client;

// What is told once the player has come into the game: rewards that wait, and helpers that have come home.
public sealed partial class GameUIWndMgr
{
    const float EventWait = 1,
        HandsRest = 2,
        DispatchEvery = 3;
    const int EventCategory = 100;

    /// <summary>The window of events, for somebody for whom something waits there.</summary>
    sealed class FirstGifts(GameUIWndMgr windows) : ScreenEntry
    {
        public override eAllowed Kind => eAllowed.EntryGifts;

        /// <summary>Who has gone straight into a dungeon or a war looks at gifts when he is back. Nobody's click is meant for a window that opens under
        /// his hand.</summary>
        public override bool IsReady => !ConstDataMgr._currentZoneInfo._isInstanceZone && Clock.Real - Input.LastActivity > HandsRest;
        public override bool IsShown => windows != null && windows.IsWindows(eMenuType.Event);

        public override void Show()
        {
            if (EventUIWnd2.HasReward)
                windows.OpenWindow(eMenuType.Event, true);
        }
    }

    readonly HashSet<int> mDispatchAlreadyShowList = [];

    /// <summary>Sales that he knows of: a part of a pile, and later the rest.</summary>
    readonly HashSet<(long Offer, MARKET_ITEM_STATE State)> _toldSales = [];

    /// <summary>True until the main screen has taken in the first zone.</summary>
    public bool _isWaitEventUI { get; set; } = true;

    void TellAfterEntry()
    {
        StartRoutine(OpenEventWnd_atFirst());
        StartRoutine(OpenDispatchCheck_atFirst(ConstDataMgr.GetDesignerConfigValue("DispatchFirstNotifyTime", 10)));
    }

    IEnumerator OpenEventWnd_atFirst()
    {
        while (_isWaitEventUI)
            yield return null;
        yield return Wait.Seconds(EventWait);
        if (GameUtil.IsOpenUI(EventCategory) && WindowOf(eMenuType.Event) != null)
            ScreenQueue.Add(new FirstGifts(this));
    }

    IEnumerator OpenDispatchCheck_atFirst(float wait)
    {
        while (_isWaitEventUI)
            yield return null;
        yield return Wait.Seconds(wait);
        Repeat(CheckFinishedDispatch, DispatchEvery, DispatchEvery);
        Repeat(TellSales, 0, DispatchEvery);
        foreach (var mission in GetMyCharInfo()._dispatchInfoList)
            if (ConstQuest.IsDispatchFinished(mission))
                mDispatchAlreadyShowList.Add(mission.dispatch_mission_id);
        if (mDispatchAlreadyShowList.Count > 0)
            TellDispatch(StringFormatKey("UI_DispatchMission_Msg_MissionNoti", mDispatchAlreadyShowList.Count));
    }

    public void CheckFinishedDispatch()
    {
        foreach (var mission in GetMyCharInfo()._dispatchInfoList)
            if (
                ConstQuest.IsDispatchFinished(mission)
                && mDispatchAlreadyShowList.Add(mission.dispatch_mission_id)
                && ConstQuest.IsDispatchNotifyOn
                && GExcelTableMgr.DispatchMission.TryGetData(mission.dispatch_mission_id) is { } row
            )
                TellDispatch(StringFormatKey("UI_DispatchMission_Msg_FinishNoti", GetLanguageText(row.MissionTitle)));
    }

    /// <summary>What was sold while he was away, and what is from now on. Behind a window nobody would read it, and a buyer takes many things at once.</summary>
    void TellSales()
    {
        if (!Moment.Allows(eAllowed.Notices))
            return;
        var sales = ConstMarket
            .GetManageMarketItemList()
            .FindAll(offer => offer.sold_amount > 0 && _toldSales.Add((offer.market_item_id, offer.state)));
        if (sales.Count == 0)
            return;
        var lines = sales.ConvertAll(static offer =>
            StringFormatKey(
                "UI_Market_SellResult_AlarmMSG",
                ConstItem.GetItemColorName(ConstItem.GetItemData(offer.item_info.item_id)),
                ConstMarket.EarnedBy(offer)
            )
        );
        GameMsgCore.instance.Show_GameMsgText(
            sales.Count == 1 ? lines[0] : StringFormatKey("UI_Market_SellResult_Several", sales.Count, sales.Sum(ConstMarket.EarnedBy))
        );
        foreach (var line in lines)
            ConstSocial.AddSystemChat(line, true);
    }

    static void TellDispatch(string text)
    {
        GameMsgCore.instance.Show_GameMsgText(text);
        ConstSocial.AddSystemChat(text, true);
    }

    /// <summary>Its reward has been taken: the next end of the same mission is told again.</summary>
    public bool RefreshDispatchInfo(DISPATCH_MISSION_INFO dInfo) =>
        dInfo != null && mDispatchAlreadyShowList.Remove(dInfo.dispatch_mission_id);

    public void CleanDispatchInfo() => mDispatchAlreadyShowList.Clear();
}
