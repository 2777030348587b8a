/*
 * Extends the basic item slot with a serial number and with marks worked out from the item and the
 * player's equipment. CreateUI looks up the parts, SetInvenItemSlot fills the slot and then runs
 * the Show methods one by one, and Clear turns the marks off. The Show methods read mItemInfo and
 * mItemData, so the item must be set before they are called.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Slot for an item, with marks for equipped, better than the equipped item, locked, broken, and level too low.</summary>
public partial class InvenItemSlot : ItemSlotEquip
{
    /// <summary>
    /// Code that writes a text, sprite or badge to one of these parts checks it for null first;
    /// keep to that when adding more.
    /// </summary>
    Sprite mSprUpDown,
        mSprEquipped,
        mSprSelect,
        mSprLock,
        mSprDurability;
    Label mTxtLockLevel,
        mTxtSaleMoney;
    UIBadge mBadge;
    long mSN;

    public long _sn => mSN;
    public bool _isSelect { get; protected set; }
    /// <summary>
    /// Clear sets the serial number to 0, so an emptied slot is not valid.
    /// </summary>
    public bool _isValid => mSN >= 1 && _itemID > 0;

    public override void CreateUI()
    {
        if (mIsCreated)
            return;
        base.CreateUI();
        (mSprUpDown, mSprEquipped, mSprSelect) = (Part<Sprite>("spr_updown"), Part<Sprite>("spr_equipped"), Part<Sprite>("spr_select"));
        (mSprLock, mSprDurability) = (Part<Sprite>("spr_lock"), Part<Sprite>("spr_durability"));
        (mTxtLockLevel, mTxtSaleMoney) = (Part<Label>("txt_lock_level"), Part<Label>("txt_sale_money"));
        mBadge = Part<UIBadge>("spr_badge");
    }

    public override void Clear()
    {
        base.Clear();
        (mSN, _isSelect) = (0, false);
        foreach (var mark in (Component[])[mSprUpDown, mSprEquipped, mSprSelect, mSprLock, mSprDurability, mTxtLockLevel, mTxtSaleMoney])
            Show(mark, false);
        // ShowBadge reads mItemData, so it runs after the base slot has been cleared.
        ShowBadge();
    }

    /// <summary>Shows an item; null empties and hides the slot.</summary>
    public virtual void SetInvenItemSlot(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem)
    {
        // A newly filled slot starts unselected; the bag calls ShowIconSelect afterwards to bring
        // the selection back.
        _isSelect = false;
        if (itemInfo == null)
        {
            Clear();
            Owner.SetActive(false);
            return;
        }
        // Needed because an earlier null item may have switched the slot off.
        Owner.SetActive(true);
        SetItemInfo(itemInfo, true, true);
        mSN = itemInfo.serial_number;
        // The marks below depend on the item's table row, and IsGear would fail on null.
        if (mItemData == null)
            return;
        ShowIconEquipped();
        ShowLockLevel();
        ShowLock();
        ShowBadge();
        ShowIconUpDown(itemInfo);
        ShowIconRepair(isMyItem);
    }

    /// <summary>
    /// Antiques count as gear for the equipped mark, but the arrow and the repair mark accept only
    /// eItemType.Equipment.
    /// </summary>
    static bool IsGear(TData_Item row) => (eItemType)row.ItemType is eItemType.AntiqueEquipment or eItemType.Equipment;

    /// <summary>
    /// Besides equipped items this covers those that IsRegisterEquipmentPresetNotActive reports.
    /// ShowIconSelect takes the visible mark as worn, so a change here also changes which items can
    /// be marked for sale or dismantling.
    /// </summary>
    public void ShowIconEquipped() =>
        Show(
            mSprEquipped,
            mItemInfo != null
                && IsGear(mItemData)
                && (ConstItem.IsHaveEquipItem(mSN) || ConstItem.IsRegisterEquipmentPresetNotActive(mItemInfo))
        );

    public void ShowLockLevel()
    {
        if (mTxtLockLevel == null)
            return;
        var isLocked = ConstItem.IsShowLockText(mItemData);
        Show(mTxtLockLevel, isLocked);
        if (isLocked)
            mTxtLockLevel.Text = string.Create(CultureInfo.InvariantCulture, $"Lv.{mItemData.RequireLevel}");
    }

    public void ShowLock() => Show(mSprLock, mItemInfo is { locked: true });

    public void ShowBadge()
    {
        if (mBadge != null)
            mBadge.ShowBadge(mItemData is { ItemType: (int)eItemType.LootBox });
    }

    /// <summary>Shows the arrow of stronger equipment. Relics have none.</summary>
    public void ShowIconUpDown(ITEM_INFO curItemInfo) =>
        Show(mSprUpDown, mItemData is { ItemType: (int)eItemType.Equipment } && ConstItem.IsBetterThanWorn(curItemInfo));

    /// <summary>
    /// Broken means a durability below 1. The mark is kept off when isMyItem is false.
    /// </summary>
    public void ShowIconRepair(bool isMyItem) =>
        Show(mSprDurability, isMyItem && mItemInfo is { durability: < 1 } && mItemData.ItemType == (int)eItemType.Equipment);
}
