/*
 * Shows a costume the player owns, together with the actions possible for it. SetItem stores the
 * item, opens the popup and calls PopupRefresh, which rewrites the texts and gives each button its
 * visibility, obstacle and caption. PopupRefresh also closes the popup once the player no longer
 * has the costume. While the popup is enabled, a repeating timer renews the label for time left or
 * binding. The click handlers send a request or pass the costume to another window or popup, and
 * all but OnClick_Extension close this one.
 */
namespace Vandor.Client;

/// <summary>Popup about a costume.</summary>
public sealed class PopupCostumeInfo : BasePopup
{
    public ItemSlotEquip ItemSlot;
    public Label txt_name,
        txt_desc,
        txt_unbelong;
    public Grid grid;
    public Button btn_equip,
        btn_compound,
        btn_unbelong,
        btn_magic,
        btn_remove,
        btn_extension,
        btn_Lock;

    /// <summary>
    /// Only SetItem writes this, so it must run before a button can be clicked. The value survives
    /// CloseSelf, which lets handlers close the popup first and still pass the item on.
    /// </summary>
    ITEM_INFO mItemInfo;

    protected override void OnEnabled() => Repeat(RefreshBelongLabel, 1, 1);

    protected override void OnDisabled() => Cancel(RefreshBelongLabel);

    public void SetItem(ITEM_INFO itemInfo)
    {
        isCreatedOrSet();
        // Stored before the popup opens, so that anything the opening sets off already finds the
        // new item.
        mItemInfo = itemInfo;
        PopupUIMgr.instance.OpenPopup(Owner);
        PopupRefresh();
    }

    /// <summary>
    /// isShown says whether the action applies to this costume at all; why holds the text of what
    /// stands in its way, or null if nothing does.
    /// </summary>
    static void Show(Button button, bool isShown, string why, string caption)
    {
        button.Owner.SetActive(isShown);
        WhyNot.Set(button, why);
        GUtil.SetUIButtonLabel(button, GetLanguageText(caption));
    }

    public override void PopupRefresh()
    {
        if (
            mItemInfo == null
            || GExcelTableMgr.ItemTable.TryGetData(mItemInfo.item_id) is not { } row
            || GExcelTableMgr.ItemCostumeTable.TryGetData(mItemInfo.item_id) is not { } costume
        )
            return;
        // The costume may have been removed or used up while the popup was open.
        if (!ConstItem.IsHaveItem(mItemInfo.serial_number))
        {
            CloseSelf();
            return;
        }
        // runsOut means that the costume has an expiry time, not that the time is over;
        // isExpiryItem is asked for that below.
        var (item, isWorn, runsOut) = (mItemInfo, ConstItem.IsRegisterEquipmentPreset(mItemInfo.serial_number), mItemInfo.expiry_time > 0);
        ItemSlot.SetItemInfo(item, true, false);
        txt_name.Text = GetLanguageText(row.Name);
        txt_desc.Text = ConstItem.GetEquipmentOptionToString(item);
        RefreshBelongLabel();
        var (isMine, inUse) = (IsForMyClass(row.RequireClassID), isWorn ? GetLanguageText("UI_Why_InUse") : null);
        // Expiry is checked before class, so an expired costume gives that reason even if the
        // class is wrong too.
        var unusable =
            ConstItem.isExpiryItem(item) ? GetLanguageText("UI_DurationItem_Expired")
            : isMine ? null
            : GetLanguageText("UI_Collection_NotMyClass");
        // A costume of another class keeps the Equip caption even when it is registered in a
        // preset.
        Show(
            btn_equip,
            true,
            unusable,
            isMine && isWorn ? "UI_Inventory_ItemInfo_Equipment_UnEquip" : "UI_Inventory_ItemInfo_Equipment_Equip"
        );
        // Being unfit for combining comes before being in use, since taking the costume off
        // wouldn't help.
        Show(
            btn_compound,
            !runsOut,
            costume.CompoundAble == 0 ? GetLanguageText("UI_Why_NeverCombined") : inUse,
            costume.CompoundAble != 0 ? "UI_Costume_ItemInfo_Button_Compound" : "UI_Costume_ItemInfo_Compound_Impossible"
        );
        // Affects only the caption; the obstacle to extending comes from Reasons.NotExtended.
        var canExtend = GExcelTableMgr.ItemExtendTable.IsValidData(item.item_id);
        Show(btn_remove, runsOut, Reasons.Kept(item), "UI_CommonText_Delete");
        Show(
            btn_extension,
            runsOut,
            Reasons.NotExtended(item),
            canExtend ? "UI_DurationItem_ListPopup_ExtendButton" : "UI_DurationItem_ListPopup_ExtendButton_Impossible"
        );
        // If the costume is both in use and expiring, the reason given is that it is in use.
        Show(
            btn_unbelong,
            item.belong == BELONG_TYPE.BELONG_GENERAL,
            inUse ?? (runsOut ? GetLanguageText("UI_Why_RunsOut") : null),
            "UIMinorCategory_Blacksmith_Unbind"
        );
        Show(btn_magic, true, unusable, "UIMinorCategory_Blacksmith_ChangeStatus_MagicEnhance");
        // Caption and icon show what a click will do, so a locked costume offers unlocking. The
        // spr_lock mark on the slot shows the present state instead.
        Show(btn_Lock, true, null, item.locked ? "UI_ItemLock_Unlock" : "UI_ItemLock_Lock");
        GUtil.SetUISpriteAtlasSpr(btn_Lock.Owner, "spr_icon", "MainUI_Atlas2", item.locked ? "03_icon_unlock" : "03_icon_lock");
        GUtilCore.SetActive(ItemSlot.Owner, "spr_lock", item.locked);
        // Runs after all buttons have been shown or hidden, so that the grid is laid out for the
        // final set.
        grid.Reposition();
    }

    void RefreshBelongLabel()
    {
        if (mItemInfo == null)
            return;
        // The time left takes precedence over the binding, and a costume with neither gets an
        // empty text.
        txt_unbelong.Text =
            mItemInfo.expiry_time > 0 ? ConstItem.GetDurationString_RemainedDuration(mItemInfo)
            : mItemInfo.belong == BELONG_TYPE.BELONG_GENERAL ? GetLanguageText("UI_CommonText_UnbelongItem")
            : mItemInfo.belong == BELONG_TYPE.BELONG_PERMANENT ? GetLanguageText("UI_CommonText_UnbelongItemForever")
            : "";
    }

    [Callable]
    public void OnClick_Equip()
    {
        // The state is looked up again at the click, not taken from the last refresh, so the
        // request fits the current preset.
        if (ConstItem.IsRegisterEquipmentPreset(mItemInfo.serial_number))
            GamePacket.instance.SendReq_DetachCostumeItem(mItemInfo.serial_number);
        else
            GamePacket.instance.SendReq_AttachCostumeItem(mItemInfo.serial_number);
        CloseSelf();
    }

    [Callable]
    public void OnClick_Compound()
    {
        CloseSelf();
        if (!GameUIWndMgr.TryGetWnd<CollectionUIWnd>(nameof(CollectionUIWnd)).Is(out var window))
            return;
        // A closed window is first opened and set to costumes, and only then is the item selected
        // in it. A window that is already open is left as it is.
        if (!window.Owner.ActiveInHierarchy)
        {
            GameUIWndMgr.instance.OpenWindow(eMenuType.Collection, true);
            window.ShowCollectionUIWnd(CollectionUIWnd.CategoryType.Costume);
        }
        window.SelectCompound(mItemInfo);
    }

    [Callable]
    public void OnClick_Lock()
    {
        // Sends the opposite of the current state, so the same button locks and unlocks.
        GamePacket.instance.SendReq_LockItem(mItemInfo.serial_number, !mItemInfo.locked, ITEM_CONTAINER_CATEGORY.COLLECTIONITEM);
        CloseSelf();
    }

    [Callable]
    public void OnClick_UnBelong() => ToSmithy(eBlacksmithTabType2.UnBelong, eSmithList.Collection);

    [Callable]
    public void OnClick_MagicEnhance() => ToSmithy(eBlacksmithTabType2.Tab_EnchantMagic);

    /// <summary>
    /// The list argument matters only to UnBelong, which passes Collection; enhancing leaves it at
    /// None.
    /// </summary>
    void ToSmithy(eBlacksmithTabType2 tab, eSmithList list = eSmithList.None)
    {
        CloseSelf();
        BlacksmithUIWnd2.SetToggleBtn(tab, mItemInfo.serial_number, list);
    }

    [Callable]
    public void OnClick_RemoveItem()
    {
        CloseSelf();
        PopupHasPeriodItem.Remove(mItemInfo);
    }

    /// <summary>
    /// Leaves this popup open underneath and passes the costume as a list of one.
    /// </summary>
    [Callable]
    public void OnClick_Extension() => PopupItemExtension.Ask([mItemInfo]);
}
