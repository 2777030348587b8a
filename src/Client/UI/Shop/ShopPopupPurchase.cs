namespace Vandor.Client;

/// <summary>The page of a goods, on which it is bought.</summary>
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
        txt_warning.Text = HasLastingDress(mGoodsTable) ? GetLanguageText("UI_Costume_Shop_Compound_ImPossible_Tip") : "";
        txt_terms.SetActive(GoodsView.IsForMoney(mGoodsTable));
        txt_priority.Owner.SetActive(
            mGoodsTable.CurrencyType == (int)eCurrencyType.Currency_BlueTolen
                && ConstDataMgr.GetDesignerConfigLongValue("PriorityTolenUse", 0) == preferred
        );
    }

    /// <summary>Some dress can't be made into other dress.</summary>
    public static bool HasLastingDress(TData_Goods goods) =>
        IsLastingDress(goods.ItemID)
        || (GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(goods.ItemID) ?? []).Exists(row =>
            IsLastingDress(row.RewardItemID)
        );

    static bool IsLastingDress(int item) =>
        GExcelTableMgr.ItemTable.TryGetData(item) is { ItemType: (int)eItemType.Costume } row
        && (row.ItemComposeable == 0 || GExcelTableMgr.ItemCostumeTable.TryGetData(item) is { CompoundAble: 0 });

    [Callable]
    public void OnClick_OkBtn()
    {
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

/// <summary>The same for what is bought by number.</summary>
public sealed class ShopPopupPurchaseMulti : ShopPopupPurchase
{
    public UIMultipleIntInput mMultipleIntInput;
    public Label txt_owned;

    int mPurchaseCountMax;

    public override void SetPopupPurchase(TData_Goods goods)
    {
        if (!isCreatedOrSet())
            mMultipleIntInput.onValueChanged = count =>
            {
                if (mGoodsTable == null || count == mPurchaseCount)
                    return;
                mPurchaseCount = count;
                ShowPopup();
            };
        mPurchaseCountMax = MostOf(goods);
        base.SetPopupPurchase(goods);
        mMultipleIntInput.SetMinMax(1, mPurchaseCountMax);
        mMultipleIntInput.SetValue(1);
    }

    /// <summary>As many as one may have, can pay and has room for, but one at least: whoever buys it hears why not. Free ones come one at a time.</summary>
    static int MostOf(TData_Goods goods)
    {
        if (ConstShop.CheckFreeOfferGoods(goods))
            return 1;
        long most = goods.MaxPurchaseCount;
        if (ConstShop.PriceOf(goods) is > 0 and var price && !GoodsView.IsForMoney(goods))
            most = Math.Min(most, GameUtil.GetCurrencyTypePrice(goods) / price);
        if (ConstShop.GetRemainPurchaseCount(goods) is >= 0 and var left)
            most = Math.Min(most, left);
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
