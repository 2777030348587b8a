/*
 * Draws one row of the goods table and keeps it current. Show stores the goods and fills every
 * part; while the component is enabled, UpdateTime runs repeatedly, refreshes the times and calls
 * Show again when the price, the better draw or a waiting period has changed. ShownTerms and
 * _isWaiting hold what was last displayed, which makes these changes noticeable. The static
 * methods for price and requirements need no instance and can serve other windows too.
 * GachaBonusProgressBar at the end draws the points of a box as segments.
 */
namespace Vandor.Client;

/// <summary>Component that shows goods for sale: name, price, limits, free offers, bonus and marks. It finds its parts by name; parts that
/// a layout doesn't have are left out. Remaining times are refreshed automatically.</summary>
public sealed class GoodsView : Component
{
    /// <summary>
    /// MONTH and HOUR are in seconds, a month being 30 days. PERIODIC is the highest valid limit
    /// period and the only valid one without a limit text.
    /// </summary>
    const int MONTH = 2592000,
        HOUR = 3600,
        PERIODIC = 4;

    /// <summary>
    /// Null until Show is called with goods; UpdateTime then has nothing to do.
    /// </summary>
    TData_Goods mGoodsTable;
    int _count;
    /// <summary>
    /// Whether a free offer or a waiting time was running at the last ShowTimes. UpdateTime
    /// compares it to notice the end.
    /// </summary>
    bool _isWaiting;

    /// <summary>Whether goods for other levels can't be bought here. Elsewhere, some of them can, after a question.</summary>
    public bool IsStrict;

    public TData_Goods Goods => mGoodsTable;

    /// <summary>The price on display, and whether the next draw of the box is announced as a better one.</summary>
    public (long Price, bool IsBetterDraw) ShownTerms { get; private set; }

    // ---- Optional parts

    T Part<T>(string path)
        where T : Component
    {
        var found = Owner.Find(path);
        return found == null ? null : found.Get<T>();
    }

    void Show(string path, bool isShown) => GUtilCore.TrySetActive(Owner.Find(path), isShown);

    /// <summary>Sets a label's text; an empty text hides the label.</summary>
    void Write(string path, string text, Color? color = null)
    {
        if (!Part<Label>(path).Is(out var label))
            return;
        label.Text = text;
        // Without a color the label keeps the one it has.
        if (color is { } its)
            label.Color = its;
        label.Owner.SetActive(text.Length > 0);
    }

    // ---- Refreshing everything

    protected override void OnEnabled() => Repeat(UpdateTime, 1, 1);

    /// <summary>
    /// Ends the repetition started in OnEnabled, so hidden goods aren't refreshed.
    /// </summary>
    protected override void OnDisabled() => Cancel(UpdateTime);

    public void Show(TData_Goods goods, int count = 1)
    {
        (mGoodsTable, _count) = (goods, count);
        if (goods == null)
            return;
        // Must come before RefreshGachaBonus, which reads it, and has to be updated on each call,
        // or UpdateTime would see a difference every time and redraw without end.
        ShownTerms = TermsOf(goods, count);
        Write("txt_name", GetLanguageText(goods.Name));
        Write("txt_desc", goods.IsDescShow > 0 ? ConstItem.GetDescription(goods) : "");
        GUtil.SetUISpriteAtlasSpr(Part<Sprite>("spr_icon"), goods.IconAtlas, goods.IconSprite);
        ShowItem();
        Write("lines/txt_gear", GearOf(goods.ItemID));
        ShowLimitCount();
        ShowBonus();
        Write("lines/txt_duration", goods.Duration > 0 ? ConstItem.GetDurationString_GivenDurationHour(goods.Duration) : "");
        ShowState();
        ShowRequirement();
        RefreshGachaBonus();
        ShowTimes();
        // Comes last, because the calls above show and hide the lines that the grid arranges.
        if (Part<Grid>("lines").Is(out var lines))
            lines.Reposition();
    }

    /// <summary>Shows the item itself, beside the image of the goods.</summary>
    void ShowItem()
    {
        if (!Part<ItemSlotEquip>("cell").Is(out var cell))
            return;
        // The item appears only if the goods ask for it and the item exists in the table.
        var isShown = mGoodsTable.ShowItemIcon == 1 && GExcelTableMgr.ItemTable.IsValidData(mGoodsTable.ItemID);
        cell.Owner.SetActive(isShown);
        if (!isShown)
            return;
        cell.Clear();
        cell.SetGoodsData(mGoodsTable);
    }

    /// <summary>Stats and required level of a piece of equipment; empty for other items.</summary>
    static string GearOf(int itemId) =>
        GExcelTableMgr.ItemTable.TryGetData(itemId) is { ItemType: (int)eItemType.Equipment } item
            ? $"{ConstItem.GetEquipmentStat(item)}  {LevelOf(item.RequireLevel)}"
            : "";

    void ShowLimitCount()
    {
        // Period 2 with a limit of 5 and a purchase count of 3 fills the text
        // "UI_Shop_PurchaseLimitPeriod2" with 3 and 5. Without a limit, or with another period
        // than 0 to 3, the line is hidden.
        var (period, most) = (mGoodsTable.PurchaseLimitPeriod, mGoodsTable.PurchaseLimitCount);
        if (period is < 0 or > PERIODIC)
            GLog.LogWarning("Invalid Period - " + period);
        Write(
            "lines/txt_limit",
            most > 0 && period is >= 0 and < PERIODIC
                ? StringFormatKey("UI_Shop_PurchaseLimitPeriod" + period, ConstShop.GetPurchaseCount(mGoodsTable), most)
                : "",
            ConstShop.GetRemainPurchaseCount(mGoodsTable) == 0 ? COLOR_LIGHTGRAY : COLOR_WHITE
        );
    }

    void ShowBonus()
    {
        Show("lines/bonus", mGoodsTable.BonusAmount > 0);
        if (mGoodsTable.BonusAmount < 1 || Owner.Find("lines/bonus") == null)
            return;
        ConstShop.SetCurrencyTypeIcon(Part<Sprite>("lines/bonus/spr_icon"), mGoodsTable.BonusItemID);
        // A bonus of 30 for a count of 3 shows 90. The cast comes before the multiplication, so
        // that large amounts are calculated as long; a count below 1 is treated as 1.
        Write("lines/bonus/txt_value", " + " + GUtilCore.NumberToCommaText((long)mGoodsTable.BonusAmount * Math.Max(1, _count)));
    }

    // ---- Marks

    static bool IsAhead(string date) =>
        DateTime.TryParse(date, System.Globalization.CultureInfo.InvariantCulture, out var until) && until > GTimeMgr.GetNow_Server();

    void ShowState()
    {
        var isSale = ConstShop.IsShowSaleMark(mGoodsTable.GoodsID, out _);
        Show("marks/sale", isSale);
        // A DiscountMark of 0.3 becomes "-30%".
        if (isSale)
            Write(
                "marks/sale/txt",
                $"-{(int)MathF.Round(GExcelTableMgr.GoodsDiscountTable.TryGetData(mGoodsTable.GoodsID).DiscountMark * 100)}%"
            );
        // Only the first date still ahead of the server's time counts, in the order event, hot,
        // new. A date that can't be read counts as past.
        var mark =
            IsAhead(mGoodsTable.EventMarkdate) ? "event"
            : IsAhead(mGoodsTable.HotMarkDate) ? "hot"
            : IsAhead(mGoodsTable.NewMarkDate) ? "new"
            : "";
        // Goes through all three, so that a mark left over from earlier goods is hidden.
        foreach (var name in (ReadOnlySpan<string>)["event", "hot", "new"])
            Show("marks/" + name, name == mark);
        Show("marks/double", mGoodsTable.IsDoubleMark > 0);
        if (Part<Grid>("marks").Is(out var marks))
            marks.Reposition();
    }

    /// <summary>Shows the time left of a sale, if it ends within a month.</summary>
    void ShowSaleTime()
    {
        var isSoon = ConstShop.IsShowSaleMark(mGoodsTable.GoodsID, out var left) && left is > 0 and < MONTH;
        Show("sale_time", isSoon);
        if (!isSoon)
            return;
        var isWeekly =
            GExcelTableMgr.GoodsDiscountTable.TryGetData(mGoodsTable.GoodsID) is { DiscountType: (int)eGoodsDiscountType.WeeklyDiscount };
        // Weekly sales name their days and stay white. Otherwise 600 seconds left are shown as
        // minutes and seconds in red, and 7200 as a longer text in white.
        Write(
            "sale_time/band/txt",
            isWeekly ? StringFormatKey("UI_Shop_DiscountWeekly", ConstShop.GetDiscountDayOfWeeks(mGoodsTable.GoodsID))
                : left < HOUR ? StringFormatKey("UI_Shop_DiscountDrawnear", GUtilCore.GetTimeStringMMSS(left))
                : StringFormatKey("UI_Shop_UntilDiscountEnd", ChangeTimeSecToOneString(left, -1)),
            !isWeekly && left < HOUR ? COLOR_RED : COLOR_WHITE
        );
    }

    // ---- Remaining times

    void ShowTimes()
    {
        ShowSaleTime();
        // The free line needs both an offer and a time left. The time until periodic goods return
        // is separate and covers them with the blind.
        var (free, left) = (ConstShop.GetRemainFreeOfferCount(mGoodsTable), ConstShop.GetRemainFreeOfferTime(mGoodsTable));
        var wait = ConstShop.GetPeriodicGoodsRemainTimeSec(mGoodsTable);
        Write(
            "lines/txt_free",
            free > 0 && left > 0
                ? StringFormatKey("UI_Shop_FreeOfferIntervalTime", ChangeTimeSecToTwoString(left), free, mGoodsTable.FreeOfferCount)
                : ""
        );
        Show("blind", wait > 0);
        if (wait > 0)
            Write("blind/txt", GUtilCore.GetTimeStringHHMMSS((int)wait, " : "));
        // Either countdown is enough: a free offer with time left, or a wait.
        _isWaiting = free > 0 && left > 0 || wait > 0;
    }

    void UpdateTime()
    {
        if (mGoodsTable == null)
            return;
        // Has to be read first, because ShowTimes overwrites it.
        var wasWaiting = _isWaiting;
        ShowTimes();
        // A sale or an event has begun or ended while the goods are on screen.
        if (ShownTerms != TermsOf(mGoodsTable, _count))
            Show(mGoodsTable, _count);
        // Goes on only at the moment when a countdown has run out. The goods may be free or
        // available again, so the shop's badge and the whole view are renewed.
        if (!wasWaiting || _isWaiting)
            return;
        if (ShopUIWnd.instance != null)
            ShopUIWnd.instance.UpdateBadge();
        Show(mGoodsTable, _count);
    }

    // ---- The price button

    public static bool IsForMoney(TData_Goods goods) => goods.CurrencyType == 0 || !string.IsNullOrEmpty(goods.IAPProductID);

    /// <summary>The price that the server will charge; 0 for free offers and for goods sold for real money.</summary>
    public static long PriceOf(TData_Goods goods, int count) =>
        IsForMoney(goods) || ConstShop.CheckFreeOfferGoods(goods) ? 0 : (long)ConstShop.PriceOf(goods) * Math.Max(1, count);

    /// <summary>
    /// Tuples compare by value, so UpdateTime can detect a change with a simple comparison.
    /// </summary>
    public static (long Price, bool IsBetterDraw) TermsOf(TData_Goods goods, int count) =>
        (PriceOf(goods, count), ConstShop.IsGachaBonusFull(goods));

    /// <summary>
    /// A price of 0 can always be paid. Since PriceOf also gives 0 for real money, no balance is
    /// checked for it.
    /// </summary>
    public static bool CanPay(TData_Goods goods, int count) =>
        PriceOf(goods, count) is var price && (price == 0 || ConstUtil.GetCurrency(goods.CurrencyType, true) >= price);

    /// <summary>Shows the price on the button: free, in a currency, or in real money. Red if the hero can't pay.</summary>
    public static void ShowPrice(Button button, TData_Goods goods, int count = 1, string why = null)
    {
        if (button == null)
            return;
        // A reason in "why" is what turns the button off; null leaves it on.
        var (isFree, isOn) = (ConstShop.CheckFreeOfferGoods(goods), why == null);
        // A free offer takes precedence and shows how many are left. Goods that cost 0 gold get a
        // plain "free" text.
        var caption =
            isFree ? StringFormatKey("UI_Shop_FreeOffer", ConstShop.GetRemainFreeOfferCount(goods), goods.FreeOfferCount)
            : goods is { CurrencyType: (int)eCurrencyType.Currency_Gold, Price: 0 } ? GetLanguageText("UI_Market_Button_Free")
            : "";
        var isCoins = caption.Length == 0 && !IsForMoney(goods);
        // A caption replaces the amount. Without one, the button shows the currency's icon and
        // amount, or the store's price text with no icon, since currency 0 hides it.
        WritePrice(
            button,
            isCoins ? goods.CurrencyType : 0,
            caption.Length > 0 ? ""
                : isCoins ? ConstShop.GetPriceText(PriceOf(goods, count))
                : InappMgr.instance.GetPriceString(goods),
            caption
        );
        WhyNot.Set(button, why);
        GUtil.SetUIButtonEnable(button, isOn, isOn ? "btn_light_blue" : "btn_light_darkgray");
        // Gray for a disabled button comes before the light red for a price the hero can't pay.
        GUtil.SetUIButtonLabel(
            button,
            !isOn ? COLOR_LIGHTGRAY
                : CanPay(goods, count) ? COLOR_WHITE
                : COLOR_LIGHTRED,
            isOn
        );
    }

    /// <summary>Centers the icon and the amount together.</summary>
    static void WritePrice(Button button, int currency, string value, string caption)
    {
        const float room = 15;
        var (icon, label) = (GUtilCore.GetChild<Sprite>(button.Owner, "spr_icon"), GUtilCore.GetChild<Label>(button.Owner, "txt_value"));
        GUtil.SetUICurrencyIcon(icon, currency);
        label.Text = value;
        GUtil.SetUILabelText(button.Owner, "txt_label", caption);
        icon.Owner.SetActive(currency > 0);
        // The amount moves right to make room for the icon, and back to the middle when there is
        // none.
        label.Transform.LocalPosition = label.Transform.LocalPosition with { X = currency > 0 ? room : 0 };
        // Half the text's width plus a small gap: a text 80 wide gives -42. The text must
        // therefore be set before its size is read.
        icon.Transform.LocalPosition = icon.Transform.LocalPosition with { X = -label.PrintedSize.X / 2 - 2 };
    }

    void ShowRequirement()
    {
        var (button, requirement) = (Part<Button>("btn_price"), ConstShop.CheckGoodsRequirement(mGoodsTable));
        var mission = ConstShop.TryGetMissionID(mGoodsTable.GoodsID);
        // The hero holds the mission that belongs to these goods, so they are bought and the
        // button is about the reward.
        var isMine = mission != 0 && ConstQuest.GetMissionInfoByMissionID(mission) != null;
        var isSoldOut = requirement == ConstShop.RequirementResult.LimitCount;
        Show("soldout", isSoldOut);
        Write("soldout/txt", isMine ? GetLanguageText("UI_Shop_Bought") : SoldOutText(mGoodsTable));
        // The levels are named even where the goods can still be bought.
        Write("lines/txt_need", requirement == ConstShop.RequirementResult.Rank ? LevelsOf(mGoodsTable) : "");
        if (button == null)
            return;
        var isOnOrder = mission != 0 && !isMine && InappMgr.instance.IsOnOrder(mGoodsTable);
        // The first reason that applies wins: on order, sold out, then wrong level. The level
        // blocks the button only if IsStrict is set or the goods demand it.
        ShowPrice(
            button,
            mGoodsTable,
            _count,
            isOnOrder ? GetLanguageText("UI_Shop_OnOrder_Desc")
                : isSoldOut && !isMine ? SoldOutText(mGoodsTable)
                : requirement == ConstShop.RequirementResult.Rank && (IsStrict || mGoodsTable.LevelLimitedSale == 1) ? LevelsOf(mGoodsTable)
                : null
        );
        // Has to follow ShowPrice, which would otherwise write the price over it.
        if (isOnOrder)
            WritePrice(button, 0, "", GetLanguageText("UI_Shop_OnOrder"));
        if (!isMine)
            return;
        var isDone = ConstShop.IsCompletedMissionPurchase(mission);
        WritePrice(button, 0, "", GetLanguageText(isDone ? "UI_Shop_ReceivedAlready" : "UI_Shop_ReceiveReward"));
        // Overrides the state set by ShowPrice: for bought goods the button stays usable, and gray
        // only marks a reward already received.
        GUtil.SetUIButtonEnable(button, true, isDone ? "btn_light_gray" : "btn_light_blue");
    }

    static string SoldOutText(TData_Goods goods) =>
        GetLanguageText(ConstShop.IsOwnedForGood(goods) ? "UI_CommonText_Own" : "UI_Shop_SoldOut");

    /// <summary>
    /// Levels 10 to 10 name one level and 10 to 20 a range. If the upper level isn't in the level
    /// table, only the lower one is named.
    /// </summary>
    static string LevelsOf(TData_Goods goods) =>
        goods.MinLevel == goods.MaxLevel ? StringFormatKey("UI_Shop_RankLimit", LevelOf(goods.MinLevel))
        // Most goods have an upper limit that no hero reaches.
        : !GExcelTableMgr.PlayerCharacterLevelTable.IsValidData(goods.MaxLevel)
            ? StringFormatKey("UI_Shop_RankLimitFrom", LevelOf(goods.MinLevel))
        : StringFormatKey("UI_Shop_RankLimitRange", LevelOf(goods.MinLevel), LevelOf(goods.MaxLevel));

    /// <summary>Why the hero can't buy one of the goods; null if he can.</summary>
    public static string WhyNotFor(TData_Goods goods) =>
        ConstShop.CheckGoodsRequirement(goods) switch
        {
            ConstShop.RequirementResult.LimitCount => SoldOutText(goods),
            ConstShop.RequirementResult.Rank => LevelsOf(goods),
            _ => CanPay(goods, 1) ? null : Reasons.Unpaid(goods.CurrencyType, PriceOf(goods, 1)),
        };

    /// <summary>
    /// Converts the table's level into the one shown to players.
    /// </summary>
    static string LevelOf(int level) => $"Lv.{GUtilCore.GetShowLevel(level)}";

    // ---- Bonus for boxes

    void RefreshGachaBonus()
    {
        var isOn = mGoodsTable.GachaBonus > 0 && ConstShop.IsGachaBonusEvent();
        Show("gacha", isOn);
        // Runs before the return below, so that an icon still shaking from earlier goods is
        // stopped even without an event.
        ShakeIcon(ShownTerms.IsBetterDraw);
        if (!isOn || !Part<GachaBonusProgressBar>("gacha/gauge").Is(out var gauge))
            return;
        var points = ConstShop.GetGachaBonusGauge(mGoodsTable.GoodsID);
        // The same number twice means no segment is new, so nothing blinks here.
        gauge.SetData(points, points);
        Write(
            "gacha/txt_rate",
            ShownTerms.IsBetterDraw
                ? StringFormatKey("UI_GachaBonus_Rate_1", ConstShop.GetGachaBonusRate(mGoodsTable.GoodsID))
                    + " "
                    + ConstShop.GetGachaBonusGradeType(mGoodsTable.GoodsID)
                : ""
        );
        // With less than a day left, only hours and minutes are named; 1 day and 5 hours uses the
        // text with days. Once the time is up, the line is hidden.
        var left = ConstShop.GetGachaBonusPaybackExpireTime(mGoodsTable.GoodsID) - GTimeMgr.GetNow_Server();
        Write(
            "gacha/txt_payback",
            left <= TimeSpan.Zero
                ? ""
                : GetLanguageText("UI_GachaBonus_Payback_1")
                    + " "
                    + (
                        left.Days < 1
                            ? StringFormatKey("UI_GachaBonus_Payback_3", left.Hours, left.Minutes)
                            : StringFormatKey("UI_GachaBonus_Payback_2", left.Days, left.Hours, left.Minutes)
                    )
        );
    }

    void ShakeIcon(bool isOn)
    {
        if (!Part<TweenRotation>("spr_icon").Is(out var shake))
            return;
        shake.Enabled = isOn;
        // Stopping the tween leaves the icon at its last angle, so it is set upright again.
        if (!isOn)
            shake.Transform.LocalEuler = Vector3.Zero;
    }

    [Callable]
    public void ShowGachaBonusPaybackNoticePopup() => ConstShop.ShowGachaBonusPaybackNoticePopup(mGoodsTable.GoodsID);
}

/// <summary>Component with ten segments: how many draws of a box count towards a better one. New segments blink.</summary>
public sealed class GachaBonusProgressBar : Component
{
    /// <summary>
    /// The object in "segments" needs at least this many children, each with a TweenAlpha and a
    /// Sprite.
    /// </summary>
    const int iMaxCount = 10;

    public SceneObject segments,
        fever;

    public void SetData(int prevCount, int curCount)
    {
        // Fewer points than before mean that a new round has begun, so all lit segments are new.
        // From 3 to 5, the fourth and fifth blink; from 8 to 2, the first two do.
        var isNewRound = curCount < prevCount;
        for (var i = 0; i < iMaxCount; i++)
        {
            var unit = segments.Transform.GetChild(i).Owner;
            unit.SetActive(i < curCount);
            var blink = unit.Get<TweenAlpha>();
            blink.Enabled = i < curCount && (isNewRound || i >= prevCount);
            // A blink may have stopped halfway, so the segment is made fully opaque again.
            if (!blink.Enabled)
                unit.Get<Sprite>().Alpha = 1;
        }
        // Appears with the last segment and stays on for counts above ten.
        fever.SetActive(curCount >= iMaxCount);
    }
}
