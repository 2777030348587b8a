/*
 * Shows a collection item on the board for its type, or a list of stats for a costume, together
 * with its model and, for the market, its current price. ShowCollectionInfo stores the item and
 * fills the popup from it. It also hides the market buttons, so ShowMarketBtn has to be called
 * after it. Closing drops the item and the model. The second popup below lists bonus stats under a
 * title, with either a description or a count.
 */
namespace Vandor.Client;

/// <summary>Popup about a collection item, with a 3D model that the player can rotate.</summary>
public sealed class PopupCollectionInfo : ZonePopup<PopupCollectionInfo>
{
    /// <summary>Boards by eCollectionType; costumes have a list of stats instead.</summary>
    public WingBoard Wing;
    public MountBoard Mount;
    public PetBoard Pet;
    public ChangeformBoard Changeform;
    public SceneObject Costume,
        stats;
    public Label txt_name,
        txt_quality,
        txt_no_show,
        txt_price;
    public Button btn_unbelong,
        btn_regist_market;
    public SceneObject unit_price;

    ITEM_INFO mItemInfo;
    /// <summary>
    /// Item id of the model on show, 0 for none. It saves loading the model again when a copy of
    /// the same item is opened.
    /// </summary>
    int mModelItemId;
    /// <summary>
    /// Set only by ShowMarketBtn; without it ShowItemPriceAverage shows no price.
    /// </summary>
    bool _isForMarket;

    protected override void OnDisabled()
    {
        (mItemInfo, mModelItemId) = (null, 0);
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
        // The popup took over the model view; the window below it must show its own model again.
        if (CollectionUIWnd.IsCreated() && CollectionUIWnd.instance.Owner.ActiveInHierarchy)
            GameUIWndMgr.instance.WindowRefresh();
    }

    public static void Open(ITEM_INFO item)
    {
        if (Self.Is(out var popup))
            popup.ShowCollectionInfo((eCollectionType)ConstItem.GetCollectionType(item.item_id), item);
    }

    public void ShowCollectionInfo(eCollectionType collectionType, ITEM_INFO itemInfo)
    {
        Show();
        btn_unbelong.Owner.SetActive(false);
        btn_regist_market.Owner.SetActive(false);
        (mItemInfo, _isForMarket) = (itemInfo, false);
        ShowItemPriceAverage();
        ShowModel();
        foreach (
            var (type, board) in (ReadOnlySpan<(eCollectionType, CollectionBoard)>)
                [
                    (eCollectionType.Wing, Wing),
                    (eCollectionType.Mount, Mount),
                    (eCollectionType.Pet, Pet),
                    (eCollectionType.Changeform, Changeform),
                ]
        )
        {
            board.SetUseModelDirect(false);
            // At most one of the four boards is visible; for a costume all four are hidden.
            board.Owner.SetActive(type == collectionType);
            if (type == collectionType)
                board.SetItem(itemInfo);
        }
        Costume.SetActive(collectionType == eCollectionType.Costume);
        if (collectionType == eCollectionType.Costume)
            ShowCostume();
    }

    void ShowModel()
    {
        // An item without a table row leaves the model as it is, and two copies with the same
        // item_id count as the same model.
        if (mItemInfo.item_id == mModelItemId || ConstItem.GetItemData(mItemInfo) is not { } row)
            return;
        mModelItemId = row.ItemID;
        txt_no_show.Owner.SetActive(!IsForMyClass(row.RequireClassID));
        ConstCollection.ShowPreviewModel_Popup(mItemInfo);
    }

    void ShowCostume()
    {
        if (ConstItem.GetItemData(mItemInfo) is not { } row)
            return;
        (txt_name.Text, txt_quality.Text) = (GetLanguageText(row.Name), ConstCollection.GetGradeText(mItemInfo));
        GUtil.FillRows(
            stats,
            ConstItem.GetEquipmentOptionStatList(mItemInfo, false),
            static (line, stat) => GUtil.SetUILabelText(line, "txt_stat", $"{stat.name} {stat.strValue}")
        );
    }

    /// <summary>Shows the button to sell the item on the market; a bound item must be unbound first.</summary>
    public void ShowMarketBtn()
    {
        // A bound item gets the button for unbinding and any other item the one for the market, so
        // the two are never shown together.
        var isBound = ConstItem.IsCheckItemBelong(mItemInfo);
        btn_unbelong.Owner.SetActive(isBound);
        btn_regist_market.Owner.SetActive(!isBound);
        _isForMarket = true;
        // ShowCollectionInfo has already run this while the flag was off, so the price must be
        // worked out again.
        ShowItemPriceAverage();
    }

    public override void PopupRefresh() => ShowItemPriceAverage();

    /// <summary>
    /// Hides the price while none is known. PopupRefresh calls this again, so a price that becomes
    /// known later appears then.
    /// </summary>
    void ShowItemPriceAverage()
    {
        var price = _isForMarket && mItemInfo != null ? ConstMarket.GetMarketCurPriceInfo(mItemInfo) : null;
        unit_price.SetActive(price != null);
        if (price != null)
            txt_price.Text = GUtilCore.NumberToCommaText(price.current_price);
    }

    [Callable]
    public void OnClick_UnBelong()
    {
        // Read before closing, because OnDisabled sets mItemInfo to null.
        var serial = mItemInfo.serial_number;
        CloseSelf();
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.UnBelong, serial, eSmithList.Collection);
    }

    [Callable]
    public void OnClick_RegistMarket()
    {
        // Kept in a local for the same reason: closing clears the field.
        var item = mItemInfo;
        CloseSelf();
        PopupMarket_ItemInfo.Offer(item);
    }
}

/// <summary>Popup with a title and a list of stats.</summary>
public sealed class PopupCollectionBonusStat : ZonePopup<PopupCollectionBonusStat>
{
    public Label txt_title,
        txt_desc,
        txt_count;
    public UIScrollViewRecycle list;

    /// <summary>
    /// A negative collectionCount means that there is no count: -1 shows the description, while 0
    /// or more hides it and shows the total, even if that is 0.
    /// </summary>
    public void SetStatList(OrderedDictionary<int, string> statList, string title, string desc, int collectionCount)
    {
        Show();
        (txt_title.Text, txt_desc.Text) = (title, desc);
        txt_desc.Owner.SetActive(collectionCount < 0);
        txt_count.Owner.SetActive(collectionCount >= 0);
        txt_count.Text = $"{GetLanguageText("UI_Collection_Have_Total_Collection")} : {collectionCount}";
        // Leaves out stats whose id isn't valid in the stat type table, since their names are
        // looked up by that id.
        list.Show(
            [.. statList.Where(static stat => GExcelTableMgr.CharacterStatTypeTable.IsValidData(stat.Key))],
            static (row, stat) =>
            {
                GUtil.SetUILabelText(row, "txt_name", ConstItem.GetStatName((STAT_TYPE)stat.Key));
                GUtil.SetUILabelText(row, "txt_value", stat.Value);
            }
        );
        list.ResetPosition();
    }
}
