namespace Vandor.Client;

/// <summary>Every shop of the game: the main ones as tabs, those of traders by themselves.</summary>
public sealed class ShopUIWnd : BaseUIWndSingletonDestroyOnLoad<ShopUIWnd>
{
    const int MainShop = 1;

    public SceneObject tabs,
        categories,
        detail,
        sale;
    public UIScrollViewRecycle goods;
    public Label txt_name,
        txt_desc,
        txt_owned,
        txt_count,
        txt_price,
        txt_nogoods,
        txt_sale;
    public Sprite spr_item,
        spr_price;
    public Button btn_buy,
        btn_less,
        btn_more;

    int curShopID = MainShop,
        curCategoryID;
    TData_Goods _chosen;
    int _count = 1;

    public int _curShopID => curShopID;

    protected override void OnEnabled()
    {
        ConstShop.DailyShopCountRefresh();
        ConstShop.DateShopCountRefresh();
        ShowShopWindow(curShopID, 0);
    }

    protected override void OnDisabled()
    {
        PopupSendAsk.Show(false);
        curShopID = MainShop;
    }

    public override void ShowFirstPage() => ShowShopWindow(MainShop, 0);

    /// <summary>Category 0 is the first one.</summary>
    public void ShowShopWindow(int shopId, int categoryId)
    {
        if (GExcelTableMgr.ShopTable.TryGetData(shopId) is not { } shop)
        {
            GLog.LogWarning("IsValidData - " + shopId);
            return;
        }
        curShopID = shopId;
        var isMain = shop.ShopType == 1;
        tabs.SetActive(isMain);
        PopupTopMenu.SetTitle(ConstUtil.GetLanguageText(isMain ? "UICategory_Shop" : shop.Name));
        GUtil.FillRows(
            tabs,
            [.. GExcelTableMgr.ShopTable.dicData.Values.Where(row => row.ShopType == 1).OrderBy(row => row.ShopID)],
            (tab, row) => Choice(tab, row.Name, row.ShopID == curShopID, () => ShowShopWindow(row.ShopID, 0))
        );
        SetCategory(shopId, categoryId);
    }

    /// <summary>The category that sells a currency, or the first of all.</summary>
    public void ShowShopWindowByIdentifyKey(int identifyKey)
    {
        var row = ConstShop.GetCategoryByShortcutIdentifyKey(
            identifyKey == (int)eCurrencyType.Currency_BlueTolen ? (int)eCurrencyType.Currency_GoldTolen : identifyKey
        );
        ShowShopWindow(row?.ShopID ?? MainShop, row?.Index ?? 0);
    }

    static void Choice(SceneObject row, string key, bool isOn, Action choose)
    {
        GUtil.SetUILabelText(row, "txt", ConstUtil.GetLanguageText(key));
        var button = row.Get<Button>();
        button.NormalSprite = isOn ? "tab_on" : "tab";
        GUtil.SetUIButtonOnClickEvent(button, choose);
    }

    public void SetCategory(int shopId, int categoryId)
    {
        var has = ConstShop.IsCategoryExist(shopId);
        curCategoryID = has ? Math.Max(1, categoryId) : 0;
        categories.SetActive(has);
        GUtil.FillRows(
            categories,
            ConstShop.GetVisibleCategoryList(shopId) ?? [],
            (row, category) => Choice(row, category.Name, category.Index == curCategoryID, () => SetCategory(shopId, category.Index))
        );
        _chosen = null;
        WndRefresh();
        goods.ResetPosition();
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        var rows = ConstShop.GetVisibleShopGoods(curShopID, curCategoryID);
        txt_nogoods.Owner.SetActive(rows.Count == 0);
        if (_chosen == null && rows.Count > 0)
            (_chosen, _count) = (GExcelTableMgr.GoodsTable.TryGetData(rows[0].GoodsID), 1);
        goods.Show(rows, (row, entry) => FillGoods(row, GExcelTableMgr.GoodsTable.TryGetData(entry.GoodsID)));
        ShowChosen();
    }

    void FillGoods(SceneObject row, TData_Goods entry)
    {
        var cell = GUtilCore.GetChild<ItemSlotEquip>(row, "cell");
        cell.Clear();
        cell.SetGoodsData(entry);
        // A pack may have a picture of its own.
        cell.SetIcon(entry.IconAtlas, entry.IconSprite);
        GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(entry.Name));
        GUtil.SetUILabelText(row, "txt_price", Price(entry, ConstShop.PriceOf(entry)));
        GUtilCore.SetActive(row, "spr_price", !IsForMoney(entry));
        ConstShop.SetCurrencyTypeIcon(GUtilCore.GetChild<Sprite>(row, "spr_price"), entry.CurrencyType);
        GUtilCore.SetActive(row, "sale", ConstShop.IsShowSaleMark(entry.GoodsID, out _));
        row.Get<Button>().NormalSprite = entry == _chosen ? "row_on" : "row";
        GUtil.SetUIButtonOnClickEvent(
            row.Get<Button>(),
            () =>
            {
                (_chosen, _count) = (entry, 1);
                WndRefresh();
            }
        );
    }

    static bool IsForMoney(TData_Goods entry) => entry.CurrencyType == 0 && !string.IsNullOrEmpty(entry.IAPProductID);

    static string Price(TData_Goods entry, long price) =>
        IsForMoney(entry) ? InappMgr.instance.GetPriceString(entry)
        : ConstUtil.GetCurrency(entry.CurrencyType, true) < price ? $"[ff8a7a]{GUtilCore.NumberToCommaText(price)}[-]"
        : GUtilCore.NumberToCommaText(price);

    int MostOf(TData_Goods entry)
    {
        if (entry.IsBulkBuyable != 1)
            return 1;
        var price = ConstShop.PriceOf(entry);
        var most = Math.Min(
            entry.MaxPurchaseCount,
            price < 1 ? entry.MaxPurchaseCount : ConstUtil.GetCurrency(entry.CurrencyType, true) / price
        );
        if (ConstShop.GetRemainPurchaseCount(entry) is >= 0 and var left)
            most = Math.Min(most, left);
        return (int)Math.Max(1, most);
    }

    void ShowChosen()
    {
        detail.SetActive(_chosen != null);
        if (_chosen == null)
            return;
        var most = MostOf(_chosen);
        _count = Math.Clamp(_count, 1, most);
        GUtil.SetUISpriteAtlasSpr(spr_item, _chosen.IconAtlas, _chosen.IconSprite);
        txt_name.Text = ConstUtil.GetLanguageText(_chosen.Name);
        txt_desc.Text = Facts(_chosen) + (_chosen.IsDescShow > 0 ? ConstUtil.GetLanguageText(_chosen.Descriptions) : "");
        var owned = ConstItem.GetItemAmount(_chosen.ItemID, true, true, true, 0);
        txt_owned.Text = owned == 0 ? "" : ConstUtil.StringFormatKey("UI_Shop_Owned", GUtilCore.NumberToCommaText(owned));
        txt_count.Text = _count.ToString(System.Globalization.CultureInfo.InvariantCulture);
        foreach (var button in (Button[])[btn_less, btn_more])
            button.Owner.SetActive(_chosen.IsBulkBuyable == 1);
        txt_count.Owner.SetActive(_chosen.IsBulkBuyable == 1);
        (btn_less.Interactable, btn_more.Interactable) = (_count > 1, _count < most);
        txt_price.Text = IsForMoney(_chosen)
            ? InappMgr.instance.GetPriceString(_chosen)
            : GUtilCore.NumberToCommaText((long)ConstShop.PriceOf(_chosen) * _count);
        spr_price.Owner.SetActive(!IsForMoney(_chosen));
        ConstShop.SetCurrencyTypeIcon(spr_price, _chosen.CurrencyType);
        GUtil.SetGoldButton(btn_buy, ConstShop.CheckGoodsRequirement(_chosen) != ConstShop.RequirementResult.LimitCount);
        var isSale = ConstShop.IsShowSaleMark(_chosen.GoodsID, out _);
        sale.SetActive(isSale);
        if (isSale)
            txt_sale.Text = $"-{(int)(GExcelTableMgr.GoodsDiscountTable.TryGetData(_chosen.GoodsID).DiscountMark * 100)}%";
    }

    static string Facts(TData_Goods entry)
    {
        var facts = GExcelTableMgr.ItemEquipmentTable.TryGetData(entry.ItemID) is { } row ? GearFacts.Of(row) : "";
        var reason = GExcelTableMgr.ItemTable.TryGetData(entry.ItemID) is { } item ? GearFacts.WhyNot(item) : "";
        return facts.Length + reason.Length == 0 ? "" : $"{facts}{(facts.Length > 0 && reason.Length > 0 ? "    " : "")}{reason}\n";
    }

    [Callable]
    public void OnClick_Count(int change)
    {
        _count += change;
        ShowChosen();
    }

    [Callable]
    public void OnClick_Buy() => BuyPurchaseAndGoodsCheck(_chosen, _count);

    public void BuyPurchaseAndGoodsCheck(TData_Goods entry, int count)
    {
        if (entry == null)
            return;
        if (IsForMoney(entry))
        {
            InappMgr.instance.purhcaseProduct(entry);
            return;
        }
        if (ConstUtil.GetCurrency(entry.CurrencyType, true) < (long)ConstShop.PriceOf(entry) * count)
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(entry.CurrencyType);
            return;
        }
        if (ConstShop.CheckGoodsRequirement(entry) != ConstShop.RequirementResult.Rank || entry.LevelLimitedSale != 0)
        {
            BuyGoods(entry.GoodsID, count);
            return;
        }
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_Shop_LevelCondition_Title"),
            ConstUtil.GetLanguageText("UI_Shop_LevelCondition_Desc"),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes && this != null)
                    BuyGoods(entry.GoodsID, count);
            }
        );
    }

    public void BuyGoods(int goodsId, int count)
    {
        SoundMgr.instance.PlaySoundEffect("UI_Coin");
        PopupSendAsk.Show(true);
        GamePacket.instance.SendReq_BuyGoods(goodsId, curShopID, ConstShop.IsShowSaleMark(goodsId, out _), count);
    }
}
