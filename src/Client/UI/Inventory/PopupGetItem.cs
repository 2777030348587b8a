namespace Vandor.Client;

/// <summary>Popup that lists received items, for example from mail, a purchase, a chest or crafting. It shows five at a time; items that
/// arrive meanwhile are queued.</summary>
public sealed class PopupGetItem : BasePopup
{
    const int Page = 5;

    public SceneObject get_item_list,
        BTN,
        effect_success,
        effect_fail;
    public Label txt_ok;

    readonly Queue<List<ITEM_AMOUNT>> mItemListQueue = [];
    List<ITEM_AMOUNT> mShowItemInfoList = [];
    TData_Goods mTempDatGoods;

    /// <summary>Whether the popup was closed by something else before the player had seen all items.</summary>
    public override bool OwesSomething => mShowItemInfoList.Count > 0;

    public override bool CloseUI()
    {
        mItemListQueue.Clear();
        mShowItemInfoList = [];
        mTempDatGoods = null;
        sRecordCraftID = 0;
        ClearRecordMail();
        return true;
    }

    // If the player closed the popup during the crafting animation, the next items must be shown without it.
    protected override void OnDisabled() => ShowList(true);

    void ShowList(bool shown)
    {
        get_item_list.SetActive(shown);
        BTN.SetActive(shown);
        if (!shown)
            return;
        effect_success.SetActive(false);
        effect_fail.SetActive(false);
    }

    /// <summary>Shows the received items, if there are any.</summary>
    public static void Show(IEnumerable<ITEM_INFO> gained, TData_Goods goods = null)
    {
        var list = gained.ToList();
        if (list.Count > 0 && PopupUIWnd.TryGetPopupUI<PopupGetItem>(nameof(PopupGetItem)).Is(out var popup))
            popup.SetPopupUI(list, goods);
    }

    public void SetPopupUI(List<ITEM_INFO> lstItemInfo, TData_Goods datGoods)
    {
        mTempDatGoods = datGoods;
        SetPopupUI(lstItemInfo?.ConvertAll(item => new ITEM_AMOUNT { item_id = item.item_id, amount = item.amount }));
    }

    public void SetPopupUI(List<ITEM_AMOUNT> lstItemAmount)
    {
        if (Take(lstItemAmount))
            SoundMgr.instance.PlaySoundEffect("UI_ItemGet");
    }

    /// <summary>For crafting that may fail: plays an animation first; <see cref="ShowPopupResult"/> then shows the items.</summary>
    public void SetPopupUI(List<ITEM_AMOUNT> lstItemAmount, bool bIsSuccess)
    {
        if (!Take(lstItemAmount))
            return;
        effect_success.SetActive(bIsSuccess);
        effect_fail.SetActive(!bIsSuccess);
        ShowList(false);
        PopupUIMgr.instance.OpenPopup(Owner);
    }

    public void ShowPopupResult(bool bIsSuccess)
    {
        ShowList(true);
        SoundMgr.instance.PlaySoundEffect(bIsSuccess ? "UI_ItemGet" : "UI_Craft_Fail");
    }

    bool Take(List<ITEM_AMOUNT> list)
    {
        isCreatedOrSet();
        if (list is not { Count: > 0 })
        {
            CloseSelf();
            GLog.LogWarning("lstItemInfo is null");
            return false;
        }
        mItemListQueue.Enqueue(list);
        if (Owner.ActiveInHierarchy)
            return true;
        // If the popup was closed too early, for example by a dialogue, continue with the items the player hasn't seen.
        if (OwesSomething)
            ShowGetItems();
        else
            ShowNext();
        return true;
    }

    void ShowNext()
    {
        if (!mItemListQueue.TryDequeue(out var list))
        {
            CloseSelf();
            return;
        }
        // Items of the same kind are added up to one entry.
        mShowItemInfoList =
        [
            .. list.Where(entry => entry.item_id > 0 && entry.amount > 0)
                .GroupBy(entry => entry.item_id)
                .Select(kind => new ITEM_AMOUNT { item_id = kind.Key, amount = kind.Sum(entry => entry.amount) }),
        ];
        if (mShowItemInfoList.Count == 0)
            ShowNext();
        else
            ShowGetItems();
    }

    void ShowGetItems()
    {
        for (var i = 0; i < Page; i++)
        {
            var cell = GUtilCore.GetChild(get_item_list, $"get_item_{i}");
            cell.SetActive(i < mShowItemInfoList.Count);
            if (i >= mShowItemInfoList.Count)
                continue;
            var (entry, slot) = (mShowItemInfoList[i], GUtilCore.GetChild<ItemSlotEquip>(cell, "cell"));
            slot.Clear();
            slot._itemGoods = mTempDatGoods;
            slot.SetItemID(entry.item_id, entry.amount);
            GUtil.SetUILabelText(cell, "txt_item_name", ConstItem.GetItemColorName(GExcelTableMgr.ItemTable.TryGetData(entry.item_id)));
        }
        get_item_list.Get<Grid>().Reposition();
        GUtil.SetUIButtonLabel(txt_ok, GetLanguageText(mShowItemInfoList.Count > Page ? "UI_CommonText_Next" : "UI_CommonText_Confirm"));
        PopupUIMgr.instance.OpenPopup(Owner);
    }

    [Callable]
    public void OnClick_Ok()
    {
        if (mShowItemInfoList.Count > Page)
        {
            mShowItemInfoList.RemoveRange(0, Page);
            ShowGetItems();
        }
        else
            ShowNext();
    }

    // ---- Data for the duration marks of items that expire

    /// <summary>Id of the recipe whose results are shown; 0 for none.</summary>
    public static int sRecordCraftID;
    static Dictionary<int, int> sDicRecordMail;

    static void ForgetHero() => (sRecordCraftID, sDicRecordMail) = (0, null);

    public static void RecordMail(int itemID, int duration) => (sDicRecordMail ??= []).TryAdd(itemID, duration);

    public static bool TryGetValue(int itemID, ref int duration) =>
        sDicRecordMail != null && sDicRecordMail.TryGetValue(itemID, out duration);

    public static void ClearRecordMail() => sDicRecordMail = null;
}
