namespace Vandor.Client;

/// <summary>Board that lists the goods of a category. The size of the rows depends on the layout.</summary>
public sealed class ShopListBoard : Component
{
    public UIScrollViewRecycle list;

    public void ShowShopGoods(int shopId, int categoryId, bool reposition)
    {
        var goods = ConstShop.GetVisibleShopGoods(shopId, categoryId);
        ShopUIWnd.instance.SetActiveNoGoodsText(goods.Count == 0);
        list.Show(goods, static (row, entry) => row.Get<ShopListScrollItem>().SetItem(GExcelTableMgr.GoodsTable.TryGetData(entry.GoodsID)));
        if (reposition)
            list.ResetPosition();
    }
}

/// <summary>List row for goods. Its button opens the popup for buying them.</summary>
public sealed class ShopListScrollItem : Component
{
    TData_Goods mGoodsTable;

    public void SetItem(TData_Goods goods)
    {
        mGoodsTable = goods;
        Get<GoodsView>().Show(goods);
    }

    [Callable]
    public void OnClick_PurchaseBtn()
    {
        if (ConstShop.GetPeriodicGoodsRemainTimeSec(mGoodsTable) > 0)
            return;
        if (
            ConstShop.TryGetMissionID(mGoodsTable.GoodsID) == 0
            && ConstShop.CheckGoodsRequirement(mGoodsTable) == ConstShop.RequirementResult.LimitCount
        )
            return;
        ShopUIWnd.instance.SetPopupPurchase(mGoodsTable);
    }
}

/// <summary>Board for a category with a single item on sale, which is shown large.</summary>
public sealed class ShopSingleItemBoard : Component
{
    public GoodsView view;
    public SceneObject txt_terms;

    public void ShowSingleItem(int shopId, int categoryId)
    {
        var goods = ConstShop.GetVisibleShopGoods(shopId, categoryId);
        ShopUIWnd.instance.SetActiveNoGoodsText(goods.Count != 1);
        Owner.SetActive(goods.Count == 1);
        if (goods.Count != 1)
            return;
        view.Show(GExcelTableMgr.GoodsTable.TryGetData(goods[0].GoodsID));
        txt_terms.SetActive(GoodsView.IsForMoney(view.Goods));
    }

    [Callable]
    public void OnClick_PriceBtn() => ShopUIWnd.instance.SetPopupPurchase(view.Goods);

    [Callable]
    public void OnClick_Terms() => PopupTerms.Open(PopupTerms.eTermsType.Withdraw);
}

/// <summary>Board with an image over the whole page. A click anywhere on it opens the popup for buying the goods.</summary>
public sealed class ShopEventBannerBoard : Component
{
    const string strBundleName = "event_banner";

    public GoodsView view;
    public Picture picture;

    string strCurTexture = "";

    public void ShowSingleItem(int shopId, int categoryId)
    {
        var goods = ConstShop
            .GetVisibleShopGoods(shopId, categoryId)
            .Select(row => GExcelTableMgr.GoodsTable.TryGetData(row.GoodsID))
            .FirstOrDefault(row => row != null);
        ShopUIWnd.instance.SetActiveNoGoodsText(goods == null);
        Owner.SetActive(goods != null);
        if (goods == null)
            return;
        view.Show(goods);
        if (strCurTexture == goods.EventImageSprite)
            return;
        strCurTexture = goods.EventImageSprite;
        picture.Texture = Resources.Load<Texture>(strBundleName, strCurTexture);
    }

    [Callable]
    public void OnClick()
    {
        if (ConstShop.CheckGoodsRequirement(view.Goods) == ConstShop.RequirementResult.None)
            ShopUIWnd.instance.SetPopupPurchase(view.Goods);
    }
}
