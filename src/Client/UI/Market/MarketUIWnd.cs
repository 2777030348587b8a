namespace Vandor.Client;

/// <summary>Window of the player market, with tabs to buy items, manage my offers, and see past trades.</summary>
public sealed class MarketUIWnd : BaseUIWndSingletonDestroyOnLoad<MarketUIWnd>
{
    public enum MARKET_TYPE
    {
        BUY,
        MANAGE,
        LOG,
    }

    public TabRow tabs;
    public Market_BuyController _buyController;
    public Market_ManageController _manageController;
    public Market_LogController _logController;
    public Label txt_ticket;

    MARKET_TYPE mCurMarketType;

    public MARKET_TYPE _curMarketType => mCurMarketType;

    protected override void AwakeSelf()
    {
        tabs.Chose = OnClick_MainTab;
        ConstMarket.SetDataMarketSearchItemList();
    }

    protected override void OnEnabled()
    {
        SetActiveMainTab();
        if (Globals.isLockPacket)
            TrackingMgr.instance.ShowNoticePopup("notice_trade");
        // The server sends no notice when the market ticket expires, so its time is refreshed each second.
        Repeat(ShowTicket, 0, 1);
    }

    protected override void OnDisabled()
    {
        Cancel(ShowTicket);
        if (PopupUIWnd.Existing(PopupMarket_ItemInfo.Asset).Is(out var popup))
            popup.Get<PopupMarket_ItemInfo>().OnClick_Cancel();
    }

    void ShowTicket()
    {
        var left = ConstMarket.TicketLeft;
        txt_ticket.Text =
            $"{GetLanguageText("Token_MarketTicket")} : {(left.TotalMinutes >= 1 ? ConstItem.GetTicketTime(left) : GetLanguageText("UI_CommonText_Nothing"))}";
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        switch (mCurMarketType)
        {
            case MARKET_TYPE.BUY:
                _buyController.Refresh();
                break;
            case MARKET_TYPE.MANAGE:
                _manageController.Refresh();
                break;
            case MARKET_TYPE.LOG:
                _logController.Refresh();
                break;
        }
        BadgeUIMgr2.instance.UpdateBadge(eBadgeType.MarketManage, eCreateType.SubTab);
    }

    /// <summary>Marks the chosen tab. Its page refreshes itself when it becomes visible.</summary>
    public void SetActiveMainTab() => tabs.Mark((int)mCurMarketType);

    public void OnClick_MainTab(int tabNum)
    {
        mCurMarketType = (MARKET_TYPE)tabNum;
        SetActiveMainTab();
    }

    /// <summary>Opens the exchange for the coins that buyers pay as a fee.</summary>
    [Callable]
    public void OnClick_Exchange() => PopupTokenExchange.Open();
}
