/*
 * Asks for confirmation before goods are bought, in a plain form and in one with a choice of the
 * amount. SetPopupPurchase stores the goods, resets the count to 1 and opens the popup; ShowPopup
 * then draws from mGoodsTable and mPurchaseCount and runs again at each refresh or change of the
 * count. OnClick_OkBtn checks the terms and the balance and passes the purchase on to ShopUIWnd.
 * ShopPopupPurchaseMulti adds the number input and works out its upper limit, while the
 * confirmation stays in the base class.
 */
namespace Vandor.Client;

/// <summary>Popup for buying goods.</summary>
public class ShopPopupPurchase : BasePopup
{
    public GoodsView view;
    public Label txt_warning,
        txt_priority;
    public SceneObject txt_terms;

    protected TData_Goods mGoodsTable;
    protected int mPurchaseCount = 1;

    public virtual void SetPopupPurchase(TData_Goods goods)
    {
        isCreatedOrSet();
        (mGoodsTable, mPurchaseCount) = (goods, 1);
        PopupUIMgr.instance.OpenPopup(Owner);
        ShowPopup();
    }

    public override void PopupRefresh()
    {
        // A refresh can arrive while the popup is closed or before it has been given goods.
        if (Owner.Active && mGoodsTable != null)
            ShowPopup();
    }

    public virtual void ShowPopup()
    {
        view.Show(mGoodsTable, mPurchaseCount);
        ShowTerms();
    }

    protected virtual void ShowTerms()
    {
        const int preferred = 3;
        var (dress, owned) = (HasLastingDress(mGoodsTable), IsOwned(mGoodsTable));
        // Only one warning fits, and the one about costumes comes first. Owned goods without such
        // a costume get a warning only if they are equipment.
        txt_warning.Text =
            dress ? GetLanguageText(owned ? "UI_Shop_SecondDress" : "UI_Costume_Shop_Compound_ImPossible_Tip")
            : owned && ConstItem.IsEquipmentType(mGoodsTable.ItemID) ? GetLanguageText("UI_Shop_SecondGear")
            : "";
        txt_terms.SetActive(GoodsView.IsForMoney(mGoodsTable));
        txt_priority.Owner.SetActive(
            mGoodsTable.CurrencyType == (int)eCurrencyType.Currency_BlueTolen
                && ConstDataMgr.GetDesignerConfigLongValue("PriorityTolenUse", 0) == preferred
        );
    }

    /// <summary>Whether my hero has this item already, and for good.</summary>
    public static bool IsOwned(TData_Goods goods) => ConstItem.GetItemAmount(goods.ItemID, false, true, true, 0) > 0;

    /// <summary>Whether the goods contain a costume that can't be combined into another one. The player is warned about that.</summary>
    public static bool HasLastingDress(TData_Goods goods) =>
        IsLastingDress(goods.ItemID)
        || (GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(goods.ItemID) ?? []).Exists(row =>
            IsLastingDress(row.RewardItemID)
        );

    /// <summary>
    /// Either table can rule out combining. An item with ItemComposeable 1 still counts as lasting
    /// if its costume row has CompoundAble 0, whereas a missing costume row changes nothing.
    /// </summary>
    static bool IsLastingDress(int item) =>
        GExcelTableMgr.ItemTable.TryGetData(item) is { ItemType: (int)eItemType.Costume } row
        && (row.ItemComposeable == 0 || GExcelTableMgr.ItemCostumeTable.TryGetData(item) is { CompoundAble: 0 });

    [Callable]
    public void OnClick_OkBtn()
    {
        // Compares the terms that the player saw with those computed now for the same goods and
        // count. The purchase goes on only if Terms.Hold accepts them; ShowPopup is handed over
        // for drawing the current ones.
        if (!Terms.Hold(view.ShownTerms, GoodsView.TermsOf(mGoodsTable, mPurchaseCount), ShowPopup))
            return;
        if (!GoodsView.CanPay(mGoodsTable, mPurchaseCount))
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(mGoodsTable.CurrencyType);
            CloseSelf();
        }
        else if (ShopUIWnd.instance != null)
            ShopUIWnd.instance.BuyPurchaseAndGoodsCheck(mGoodsTable, mPurchaseCount);
    }

    [Callable]
    public void OnClick_CancelBtn() => CloseSelf();

    [Callable]
    public virtual void OnClick_Terms() => PopupTerms.Open(PopupTerms.eTermsType.Withdraw);
}

/// <summary>Popup for buying goods with a choice of the amount.</summary>
public sealed class ShopPopupPurchaseMulti : ShopPopupPurchase
{
    public UIMultipleIntInput mMultipleIntInput;
    public Label txt_owned;

    int mPurchaseCountMax;

    public override void SetPopupPurchase(TData_Goods goods)
    {
        // The handler is set only on the first call. It ignores a count equal to mPurchaseCount,
        // so the SetValue(1) below doesn't draw the popup a second time.
        if (!isCreatedOrSet())
            mMultipleIntInput.onValueChanged = count =>
            {
                if (mGoodsTable == null || count == mPurchaseCount)
                    return;
                mPurchaseCount = count;
                ShowPopup();
            };
        mPurchaseCountMax = MostOf(goods);
        // The base call comes before the input is changed: it stores the new goods, so a change
        // reported by SetMinMax or SetValue is already applied to them.
        base.SetPopupPurchase(goods);
        mMultipleIntInput.SetMinMax(1, mPurchaseCountMax);
        mMultipleIntInput.SetValue(1);
    }

    /// <summary>The largest amount that the hero is allowed to buy, can pay for and has space for. At least 1, so that a purchase can tell
    /// the reason for a refusal. Free goods come one at a time.</summary>
    static int MostOf(TData_Goods goods)
    {
        if (ConstShop.CheckFreeOfferGoods(goods))
            return 1;
        // Each step can only lower the limit. With MaxPurchaseCount 50, a price of 100 and a
        // balance of 1250, it falls to 12; with 10 purchases left, to 10; with room for 35 items
        // and an Amount of 5, to 7.
        long most = goods.MaxPurchaseCount;
        // Goods sold for money have no balance to compare with, and a price of 0 would be a
        // division by zero, so both skip this step.
        if (ConstShop.PriceOf(goods) is > 0 and var price && !GoodsView.IsForMoney(goods))
            most = Math.Min(most, GameUtil.GetCurrencyTypePrice(goods) / price);
        // A negative number sets no limit here, whereas 0 does and ends up as 1 in the return.
        if (ConstShop.GetRemainPurchaseCount(goods) is >= 0 and var left)
            most = Math.Min(most, left);
        // Random boxes skip the check for space. For other goods, Math.Max guards the division
        // against an Amount of 0.
        if (goods.IsRandomBoxResult == 0)
            most = Math.Min(most, ConstItem.GetRoomFor(goods.ItemID) / Math.Max(1, goods.Amount));
        return (int)Math.Max(1, most);
    }

    public override void ShowPopup()
    {
        base.ShowPopup();
        var owned = ConstItem.GetItemAmount(mGoodsTable.ItemID, true, true, true, 0);
        txt_owned.Text = owned == 0 ? "" : StringFormatKey("UI_Shop_Owned", GUtilCore.NumberToCommaText(owned));
    }

    [Callable]
    public void OnClick_Plus() => mMultipleIntInput.SetValue(mPurchaseCount + 1);

    [Callable]
    public void OnClick_Minus() => mMultipleIntInput.SetValue(mPurchaseCount - 1);

    [Callable]
    public void OnClick_Max() => mMultipleIntInput.SetValue(mPurchaseCountMax);
}
