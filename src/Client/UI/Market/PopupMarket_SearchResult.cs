namespace Vandor.Client;

/// <summary>Panel that lists the items whose name was searched for. A click opens an item's offers.</summary>
public sealed class PopupMarket_SearchResult : Component
{
    public UIScrollViewRecycle list;

    /// <summary>Shows the results; hides the panel if there are none.</summary>
    public void SetSearchResultList(List<ConstMarket.MARKET_SEARCH_ITEM_INFO> itemSearchList)
    {
        Owner.SetActive(itemSearchList is { Count: > 0 });
        if (itemSearchList is not { Count: > 0 })
            return;
        list.Show(
            itemSearchList,
            (row, entry) =>
            {
                var item = row.Get<SearchResultScrollItem>();
                item.OnClickResultSlot = OnClickMarketResultItemSlot;
                item.SetItemInfo(entry);
            }
        );
        list.ResetPosition();
    }

    public void OnClickMarketResultItemSlot(int itemID, string itemName)
    {
        Owner.SetActive(false);
        MarketUIWnd.instance._buyController.SetSearchInput(Label.StripTags(GetLanguageText(itemName)));
        SetMarketCategory_FromMarketItemSearch(itemID);
    }

    public void SetMarketCategory_FromMarketItemSearch(int itemID)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(itemID) is { } row)
            MarketUIWnd.instance._buyController.GoTo(
                GetMarketMainCategoryID_FromSubCategoryID(row.MarketGoodsID),
                row.MarketGoodsID,
                itemID
            );
        else
            GLog.Log("Category id not exist!");
    }

    /// <summary>The first digit of a sub-category's id is the id of its main category.</summary>
    public static int GetMarketMainCategoryID_FromSubCategoryID(int subCategoryID) =>
        subCategoryID.ToString(System.Globalization.CultureInfo.InvariantCulture)[0] is >= '0' and <= '9' and var digit ? digit - '0' : 0;
}

/// <summary>List row with an item's name in the colour of its quality. It also says why my hero can't use the item: some items exist once
/// for each class, with the same name.</summary>
public sealed class SearchResultScrollItem : Component
{
    public Label txt_name;

    public Action<int, string> OnClickResultSlot;

    int mItemID;
    string mItemName = "";

    public void SetItemInfo(ConstMarket.MARKET_SEARCH_ITEM_INFO info)
    {
        (mItemID, mItemName) = (info.item_id, info.item_name);
        ShowName();
    }

    void ShowName()
    {
        if (
            GExcelTableMgr.ItemTable.TryGetData(mItemID) is { } row
            && GExcelTableMgr.ItemQualityTypeTable.TryGetData(row.ItemQualityType) is { } quality
        )
            txt_name.Text = StringFormat("[{0}]{1}[-]", quality.ColorCode, GetLanguageText(mItemName)) + MarketScrollItem.WhyUnfit(row);
    }

    [Callable]
    public void OnClick() => OnClickResultSlot?.Invoke(mItemID, mItemName);
}
