/*
 * Filters the market log by the chosen tab and shows one MarketLogScrollItem for each remaining
 * entry. Choosing a tab and enabling the component both go through OnClick_MainTab, which marks
 * the tab, rebuilds the list and resets its position. Refresh rebuilds it for the same tab without
 * that reset. The entries keep the order in which ConstMarket returns them, as nothing here sorts.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that lists past trades, newest first, with tabs for all, purchases and sales.</summary>
public sealed class Market_LogController : Component
{
    /// <summary>
    /// The values double as tab numbers, since OnClick_MainTab casts one to the other, so their
    /// order must match the tabs.
    /// </summary>
    public enum STATE
    {
        ALL,
        BUY,
        SELL,
    }

    public TabRow tabs;
    public UIScrollViewRecycle list;
    public Label txt_none;

    STATE mCurState;

    protected override void OnCreated() => tabs.Chose = OnClick_MainTab;

    protected override void OnEnabled() => OnClick_MainTab((int)mCurState);

    public void Refresh() => SetLogInfo(false);

    public void SetActiveMainTab() => tabs.Mark((int)mCurState);

    public void OnClick_MainTab(int tabNum)
    {
        mCurState = (STATE)tabNum;
        SetActiveMainTab();
        SetLogInfo(true);
    }

    public void SetLogInfo(bool isAlign)
    {
        // Failed sales match neither the purchase nor the sale type, so they appear only under
        // ALL.
        var logs = ConstMarket
            .GetMarketLogList()
            .FindAll(log =>
                mCurState == STATE.ALL
                || log.log_type == (mCurState == STATE.BUY ? MARKET_LOG_TYPE.MARKET_LOG_TYPE_BUY : MARKET_LOG_TYPE.MARKET_LOG_TYPE_SELL)
            );
        txt_none.Owner.SetActive(logs.Count == 0);
        list.Show(logs, static (row, log) => row.Get<MarketLogScrollItem>().SetLogInfo(log));
        if (isAlign)
            list.ResetPosition();
    }
}

public sealed class MarketLogScrollItem : Component
{
    public Label txt_date,
        txt_time,
        txt_desc;

    public void SetLogInfo(MARKET_LOG_INFO log)
    {
        var at = GTimeMgr.CalcDateTime_SVR(log.create_time, false);
        txt_date.Text = at.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        txt_time.Text = $"{at.ToString("HH:mm:ss", CultureInfo.InvariantCulture)} {GTimeMgr._utcHourString}";
        if (GExcelTableMgr.ItemTable.TryGetData(log.item_id) is not { } row)
            return;
        var (name, isGear) = (ConstItem.GetItemColorName(row), GExcelTableMgr.ItemEquipmentTable.IsValidData(log.item_id));
        // The first match wins, so the gear cases must stand before the general ones of the same
        // type. Gear texts get no amount, and the order of the values must fit the placeholders of
        // each text.
        txt_desc.Text = log.log_type switch
        {
            MARKET_LOG_TYPE.MARKET_LOG_TYPE_BUY when isGear => Say("UI_Market_TradeHistory_EquipItemBuy", name, log.price),
            MARKET_LOG_TYPE.MARKET_LOG_TYPE_BUY => Say("UI_Market_TradeHistory_UseItemBuy", name, log.amount, log.price),
            MARKET_LOG_TYPE.MARKET_LOG_TYPE_SELL when isGear => Say("UI_Market_TradeHistory_EquipItemSell", name, log.price, log.fees),
            MARKET_LOG_TYPE.MARKET_LOG_TYPE_SELL => Say("UI_Market_TradeHistory_UseItemSell", name, log.amount, log.price, log.fees),
            MARKET_LOG_TYPE.MARKET_LOG_TYPE_FAILED => Say("UI_Market_TradeHistory_EquipItemSellFail", name, log.price),
            _ => "",
        };
    }

    static string Say(string key, params object[] values) => StringFormatKey(key, values);
}
