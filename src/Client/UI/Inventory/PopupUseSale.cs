/*
 * Asks for an amount and then sends the request to use, sell or buy. Every way in ends in Open,
 * which stores either an item or shop goods, never both, and sets the limits of the number field;
 * mGoodsData being null or not later separates the item path from the shop path. Each change of
 * the number runs ShowText, which remembers the price on screen. OnClick_Ok compares that price
 * with the current one, closes the popup and only then sends, for goods through Buy.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup that asks for the amount to use, sell or buy.</summary>
public sealed class PopupUseSale : BasePopup
{
    public enum eOkType
    {
        /// <summary>
        /// Also marks a popup that has been answered: OnClick_Ok sets it, and sends nothing while
        /// it holds.
        /// </summary>
        None,
        Use,
        Sale,
        Buy,
        BuyInventory,
    }

    public UIMultipleIntInput mMultipleIntInput;
    public Label txt_title,
        txt_item_name,
        txt_desc,
        txt_price,
        txt_ok;
    public Sprite spr_currency_icon;
    public SceneObject amount;
    public ItemSlotEquip slot;

    /// <summary>
    /// 0 when the popup was opened for a kind of item or for shop goods and not for a certain
    /// stack.
    /// </summary>
    long mSN;
    int mShopID,
        mMaxCount;
    TData_Item mItemData;
    TData_Goods mGoodsData;
    eOkType mOkType;
    long _shownPrice;

    static PopupUseSale Self => PopupUIWnd.TryGetPopupUI<PopupUseSale>(nameof(PopupUseSale));

    /// <summary>
    /// With a maximum of 0 or less nothing opens. A maximum beyond the int range is limited before
    /// the cast, as it would wrap otherwise.
    /// </summary>
    public static void Ask(long sn, TData_Item itemData, eOkType okType, long most)
    {
        if (Self.Is(out var popup) && most > 0)
            popup.SetPopupUseSale(sn, itemData, okType, (int)Math.Min(int.MaxValue, most));
    }

    public static void AskToBuy(TData_Goods goodsData, int shopID, eOkType okType, long most)
    {
        if (Self.Is(out var popup) && most > 0)
            popup.SetPopupUseSale(goodsData, shopID, okType, (int)Math.Min(int.MaxValue, most));
    }

    public void SetPopupUseSale(long sn, TData_Item itemData, eOkType okType, int maxValue)
    {
        // The caller's maximum may exceed the stack: with 30 held and a maximum of 99 the limit is
        // 30. The number also starts there, so the whole stack is preselected.
        var most = (int)Math.Min(ConstItem.GetItemAmount(sn), maxValue);
        Open(sn, itemData, null, 0, okType, most, most);
    }

    public void SetPopupUseSale(TData_Item itemData, eOkType okType, int maxValue) =>
        Open(0, itemData, null, 0, okType, maxValue, maxValue);

    /// <summary>
    /// Unlike the two for items, this starts at 1, so that a quick confirmation doesn't buy the
    /// maximum.
    /// </summary>
    public void SetPopupUseSale(TData_Goods goodsData, int shopID, eOkType okType, int maxValue) =>
        Open(0, null, goodsData, shopID, okType, maxValue, 1);

    void Open(long sn, TData_Item item, TData_Goods goods, int shop, eOkType okType, int most, int first)
    {
        // The callback is attached on the first opening only, and serves the later ones because
        // ShowText reads the current fields.
        if (!isCreatedOrSet())
            mMultipleIntInput.onValueChanged = _ => ShowText();
        (mSN, mItemData, mGoodsData, mShopID, mOkType, mMaxCount) = (sn, item, goods, shop, okType, most);
        PopupUIMgr.instance.OpenPopup(Owner);
        slot.Clear();
        amount.SetActive(most > 1);
        // The minimum follows a maximum of 0 down to 0, which avoids a range from 1 to 0. Changing
        // the number can run ShowText, so the fields have to hold the new item or goods before
        // this.
        mMultipleIntInput.SetMinMax(Math.Min(1, most), most);
        mMultipleIntInput.SetValue(first);
        if (ConstItem.GetItemInfoBySN(sn) is { } held)
            slot.SetItemInfo(held, true, true);
        else if (item != null)
            slot.SetItemData(item);
        else
            slot.SetItemID(goods.ItemID, goods.Amount);
        txt_item_name.Text = item != null ? ConstItem.GetItemColorName(item) : GetLanguageText(goods.Name);
        txt_title.Text = GetLanguageText(
            okType == eOkType.Use ? "QuestObjectiveType_UseItem"
            : okType == eOkType.Sale ? "UI_CommonText_Sell"
            : "UI_CommonText_Buy"
        );
        txt_ok.Text = okType == eOkType.Use ? GetLanguageText("UI_CommonText_Use") : txt_title.Text;
        spr_currency_icon.Owner.SetActive(okType != eOkType.Use);
        if (goods != null)
            ConstShop.SetCurrencyTypeIcon(spr_currency_icon, goods.CurrencyType);
        else
            GUtil.SetUISpriteAtlasSpr(spr_currency_icon, "ItemEquipMisc_Atlas", "currency_gold");
        txt_desc.Text = okType switch
        {
            eOkType.Use => ConstItem.GetDescription(item),
            eOkType.Sale when ConstItem.GetItemInfoBySN(sn) is { } sold => PopupItemInfo.Warnings(
                item,
                sold,
                "UI_Inventory_SellSocketedGear"
            ) + GetLanguageText("UI_Inventory_SellConfirm"),
            eOkType.Buy or eOkType.BuyInventory => GetLanguageText(goods.Descriptions),
            _ => "",
        };
        // Needed besides the callback: the number may be the same as at the last opening while the
        // price differs.
        ShowText();
    }

    /// <summary>Closes when the item has left the bag.</summary>
    public override bool Lasts => mSN == 0 || ConstItem.GetItemAmount(mSN) > 0;

    /// <summary>Lowers the maximum if the stack has shrunk, for example because potions are used automatically.</summary>
    public override void PopupRefresh()
    {
        // Goods and kinds of items have serial number 0 and no held stack, so their maximum stays
        // as it was.
        if (ConstItem.GetItemInfoBySN(mSN) is not { } held)
            return;
        slot.SetItemInfo(held, true, true);
        // The maximum only ever goes down, so a growing stack can't exceed the caller's limit. If
        // a stack of 30 falls to 12 while 20 is entered, both the maximum and the number become
        // 12.
        if (held.amount >= mMaxCount)
            return;
        mMaxCount = (int)held.amount;
        mMultipleIntInput.SetMinMax(1, mMaxCount);
        if (Count > mMaxCount)
            mMultipleIntInput.SetValue(mMaxCount);
    }

    int Count => mMultipleIntInput.value;

    // long: the price times the amount may exceed 32 bits.
    long Price =>
        mGoodsData != null ? (long)ConstShop.PriceOf(mGoodsData) * Count
        : ConstItem.GetItemAmount(mSN) is > 0 and var held ? ConstItem.GetItemSellPrice(mSN) / held * Count
        : 0;

    /// <summary>
    /// Selling and using cost nothing, so only goods are checked, against the price of the whole
    /// amount.
    /// </summary>
    bool CanPay => mGoodsData == null || ConstUtil.GetCurrency(mGoodsData.CurrencyType, true) >= Price;

    void ShowText()
    {
        // Kept for the comparison in OnClick_Ok. For a sale, Price divides the stack's value by
        // the number held and multiplies by the number chosen: a stack of 10 worth 1,000 gives 300
        // for 3.
        _shownPrice = Price;
        var price = _shownPrice.ToString("#,##0", CultureInfo.InvariantCulture);
        txt_price.Text =
            mOkType == eOkType.Use ? ""
            : CanPay ? price
            : $"[ff8a7a]{price}[-]";
    }

    [Callable]
    public void OnClick_Plus() => mMultipleIntInput.SetValue(Count + 1);

    [Callable]
    public void OnClick_Minus() => mMultipleIntInput.SetValue(Count - 1);

    [Callable]
    public void OnClick_Max() => mMultipleIntInput.SetValue(mMaxCount);

    /// <summary>Closes before the request is sent, so that a second click has no effect.</summary>
    [Callable]
    public void OnClick_Ok()
    {
        // If the check of the shown against the current price fails, the popup stays open and can
        // be confirmed again. An answered popup skips the check.
        if (mOkType != eOkType.None && !Terms.Hold(_shownPrice, Price, ShowText))
            return;
        // Copied before mOkType is cleared, because the code below still needs the kind.
        var (okType, count, canPay, price) = (mOkType, Count, CanPay, Price);
        mOkType = eOkType.None;
        CloseSelf();
        if (PopupUIWnd.Existing("PopupItemInfo").Is(out var page))
            PopupUIMgr.instance.ClosePopup(page);
        if (count < 1 || okType == eOkType.None)
            return;
        // A stack is found by its serial number, and a kind of item by its item ID. If it has left
        // the bag, nothing is sent.
        if (mGoodsData != null)
            Buy(mGoodsData, mShopID, count, canPay, price);
        else if ((mSN != 0 ? ConstItem.GetItemInfoBySN(mSN) : ConstItem.GetItemInfoByItemId(mItemData.ItemID)) is { } held)
        {
            if (okType == eOkType.Use)
                GamePacket.instance.SendReq_UseItem(held.serial_number, count, held.item_container_category);
            else
                GamePacket.instance.SendReq_SellItem([
                    new()
                    {
                        serial_number = held.serial_number,
                        item_id = held.item_id,
                        amount = count,
                        item_container_category = held.item_container_category,
                    },
                ]);
            Unanswered.ShowWait();
        }
    }

    /// <summary>
    /// The price and whether it can be paid were worked out before the popup closed.
    /// </summary>
    static void Buy(TData_Goods goods, int shop, int count, bool canPay, long price)
    {
        if (!canPay)
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(goods.CurrencyType);
            return;
        }
        void Send()
        {
            GamePacket.instance.SendReq_BuyGoods(goods.GoodsID, shop, ConstShop.IsShowSaleMark(goods.GoodsID, out _), count);
            Unanswered.ShowWait();
        }
        // Spending this currency has to be confirmed first, with the total price, so Send is
        // handed over as the callback. Other currencies are spent at once.
        if (goods.CurrencyType == (int)eCurrencyType.Currency_BlueTolen)
            GameMsgCore.Show_MsgConfirmUseGoldTolen(price, Send);
        else
            Send();
    }

    [Callable]
    public void OnClick_Cancel() => CloseSelf();
}
