/*
 * Draws the selection mark for the bag's current mode and decides what a click on the slot does.
 * ShowIconSelect relies on the item data and equipped mark that SetInvenItemSlot has set before.
 */
using System.Globalization;

namespace Vandor.Client;

// Marks on the slot while the player chooses many items at once.
public partial class InvenItemSlot
{
    /// <summary>
    /// _isSelect ends up meaning that the mark is visible, not that the item is chosen: items the
    /// mode excludes get it too, with a different sprite.
    /// </summary>
    public void ShowIconSelect(bool bShow, InvenController.eBatchMode batchMode)
    {
        _isSelect = bShow;
        string sprite;
        var isSelling = batchMode == InvenController.eBatchMode.SALE;
        var isWorn = GUtilCore.IsActive(mSprEquipped);
        switch (batchMode)
        {
            // Worn items fail both conditions and reach the default case, so they get neither a
            // sale nor a dismantling mark.
            case InvenController.eBatchMode.SALE when !isWorn:
            case InvenController.eBatchMode.DECOMPOSITION when !isWorn:
                // Expiring items are excluded in both modes, unsellable ones only when selling.
                var isOut = mItemInfo is { expiry_time: > 0 } || isSelling && mItemData is { IsSellable: 0 };
                sprite =
                    isOut ? "03_item_not_sale"
                    : isSelling ? "03_item_sale_bg"
                    : "03_item_decomposition_bg";
                _isSelect |= isOut;
                isSelling &= !isOut;
                break;
            case InvenController.eBatchMode.AUTO_USE:
                var isTonic =
                    mItemData != null
                    && ConstItem.CheckItemRequirement(mItemData)
                    && ConstItem.IsItemPotionTable(mItemData)
                    && ConstItem.IsAutoUse_ItemPotionTable(mItemData);
                sprite = isTonic ? "03_item_use_bg" : "03_item_not_sale";
                _isSelect |= !isTonic;
                break;
            default:
                (sprite, isSelling) = ("03_item_use_bg", false);
                // Replaces bShow: outside the batch modes the mark tells whether the item is on
                // the automatic use list.
                _isSelect = AutoUseItemMgr.IsAutoUseItemList(mSN);
                break;
        }
        Show(mSprSelect, _isSelect);
        if (_isSelect && mSprSelect != null)
            mSprSelect.SpriteName = sprite;
        // The price appears only on chosen items that can be sold, since isSelling was cleared for
        // excluded ones. A price of 12500 is written as 12,500.
        Show(mTxtSaleMoney, isSelling && _isSelect);
        if (isSelling && _isSelect && mTxtSaleMoney != null)
            mTxtSaleMoney.Text = ConstItem.GetItemSellPrice(mSN).ToString("#,##0", CultureInfo.InvariantCulture);
    }

    /// <summary>In the bag, a click does what the bag's mode says; anywhere else it opens the popup about the item.</summary>
    public override void OnClick()
    {
        if (InvenController.instance != null && Transform.IsBelow(InvenController.instance.Transform))
            InvenController.instance.SelectScrollItem(this);
        else if (_isValid && mItemInfo != null)
            GameUtil.ShowPopupItemInfo(mItemInfo, mItemData, ConstItem.IsHaveItem(mSN));
    }
}
