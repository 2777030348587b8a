/*
 * Adds equipment marks to a basic item slot: levels, tier or class name, sockets and forge pluses.
 * CreateUI finds the labels and socket objects and measures the two heights between which the tier
 * and quality labels switch. SetItemInfo calls the base class first, then the Show methods, which
 * read the slot's own item fields besides their argument. ShowPeriodItem comes last, because it
 * counts the marks that are visible by then. Clear, and SetItemData without an item, reset the
 * marks through ClearMarks.
 */
namespace Vandor.Client;

/// <summary>Item slot for equipment: also shows levels, tier or class, gems and forge level.</summary>
public class ItemSlotEquip : ItemSlotBasic
{
    static readonly Color ForOthers = Color.FromBytes(255, 138, 122);

    const int COUNT_MAX_GEM = 5;
    const float UNIT_IMG_SIZE = 100,
        GAP_Y = 24;
    const string TEXT_OPTION_ENCHANT = "Lv.",
        TEXT_ENCHANT = "+",
        TEXT_TIER = "Tier.";

    Label mTxtEquipmentLevel,
        mTxtEnchantLevel,
        mTxtTier;
    SceneObject mGoGemSlot;
    Grid mGridGemSlot;
    readonly List<SceneObject> mGemSlotList = [];
    /// <summary>
    /// Fallback heights for a slot that lacks the quality label or the background; otherwise
    /// CreateUI replaces them with values measured from this slot's layout.
    /// </summary>
    float POSITION_Y_ORIGINAL = -38,
        POSITION_Y_GEMINFO = -20;
    int mEnchantLevel;

    public override void CreateUI()
    {
        if (mIsCreated)
            return;
        base.CreateUI();
        if (mTxtQuality != null && mSprBack != null)
        {
            POSITION_Y_ORIGINAL = mTxtQuality.Transform.LocalPosition.Y;
            // The raised height scales with the slot: a background 150 wide gives 24 * 150 / 100 =
            // 36 above the quality label's own position.
            POSITION_Y_GEMINFO = POSITION_Y_ORIGINAL + GAP_Y * mSprBack.Width / UNIT_IMG_SIZE;
        }
        (mTxtEquipmentLevel, mTxtEnchantLevel, mTxtTier) = (
            Part<Label>("txt_option_level"),
            Part<Label>("txt_enchant_level"),
            Part<Label>("txt_tier")
        );
        mGoGemSlot = GUtilCore.TryGetChild(Owner, "gem_info");
        if (mGoGemSlot == null)
            return;
        mGridGemSlot = mGoGemSlot.Get<Grid>();
        // Looks for gem_00 to gem_04. A missing one is skipped, so a layout with fewer sockets
        // just gives a shorter list.
        for (var i = 0; i < COUNT_MAX_GEM; i++)
            if (GUtilCore.TryGetChild(mGoGemSlot, $"gem_0{i}").Is(out var gem))
                mGemSlotList.Add(gem);
    }

    public override void Clear()
    {
        base.Clear();
        ClearMarks();
    }

    void ClearMarks()
    {
        mEnchantLevel = 0;
        Show(mTxtEquipmentLevel, false);
        ShowEnchantLevel(0);
        Show(mTxtTier, false);
        InitGemInfo();
        ShowPeriodItem(null);
    }

    public override void SetItemInfo(ITEM_INFO itemInfo, bool isShowCount, bool isMyEquipInfo)
    {
        base.SetItemInfo(itemInfo, isShowCount, false);
        if (itemInfo == null || mItemData == null)
            return;
        ShowEquipmentLevel(itemInfo);
        ShowEnchantLevel(itemInfo.enchant_level);
        ShowItemTier(itemInfo, isMyEquipInfo);
        ShowGemInfo(itemInfo);
        ShowForgeLevel();
        ShowPeriodItem(itemInfo);
    }

    /// <summary>An item type without an item has no levels, so those of the item shown before are cleared.</summary>
    public override void SetItemData(TData_Item itemData)
    {
        base.SetItemData(itemData);
        if (mItemInfo == null)
            ClearMarks();
    }

    // ---- Levels

    public void ShowEquipmentLevel(ITEM_INFO itemInfo)
    {
        if (itemInfo == null)
            Show(mTxtEquipmentLevel, false);
        else if (ConstItem.GetItemData(itemInfo) != null)
            ShowEquipmentLevel(ConstItem.GetEquipmentLevel(itemInfo));
    }

    public void ShowEquipmentLevel(int equipmentLevel) => ShowLevel(mTxtEquipmentLevel, TEXT_OPTION_ENCHANT, equipmentLevel);

    public void ShowEnchantLevel(int level)
    {
        if (mTxtEnchantLevel == null)
            return;
        // The level is also remembered, since OnClick hands it to the tooltip.
        ShowLevel(mTxtEnchantLevel, TEXT_ENCHANT, mEnchantLevel = level);
    }

    static void ShowLevel(Label label, string before, int level)
    {
        if (label == null)
            return;
        // Zero and below hide the label and leave its old text in place; level 7 with the prefix
        // "+" shows "+7".
        Show(label, level > 0);
        if (level > 0)
            label.Text = $"{before}{level}";
    }

    public void ShowForgeLevel()
    {
        if (mTxtQuality == null || mItemInfo == null || mItemData is not { ItemType: (int)eItemType.Equipment })
            return;
        // The pluses are appended to the text that the label holds after this call, so the two
        // steps can't be swapped.
        SetItemQualityENG(mItemData);
        if (mItemInfo.forge_level >= 1)
            mTxtQuality.Text += (mItemData.PlusMarkable == 0 ? " " : "") + ConstItem.Pluses(mItemInfo.forge_level);
    }

    // ---- Tier or class

    public void ShowItemTier(ITEM_INFO itemInfo, bool isMyEquipInfo)
    {
        if (mTxtTier == null)
            return;
        // No item gives an empty text. An item for another class gives that class's name, but only
        // with isMyEquipInfo. An item for the player's class gives its tier if the antique table
        // lists it. An empty text hides the label.
        var classId = mItemData?.RequireClassID ?? 0;
        var (text, color) =
            itemInfo == null || mItemData == null ? ("", COLOR_WHITE)
            : !IsForMyClass(classId) ? (isMyEquipInfo ? GameUtilCore.GetCharacterName((ePlayerClassId)classId) : "", ForOthers)
            : (
                GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(mItemData.ItemID) is { } antique
                    ? $"{TEXT_TIER}{antique.ItemTier}"
                    : "",
                COLOR_WHITE
            );
        (mTxtTier.Text, mTxtTier.Color) = (text, color);
        Show(mTxtTier, text.Length > 0);
        // A class name takes the slot's full width, so it is placed above the quality letter.
        SetY(
            mTxtTier,
            itemInfo != null && (itemInfo.socket_info_list.Count > 0 || itemInfo.amount > 1 || !IsForMyClass(classId))
                ? POSITION_Y_GEMINFO
                : POSITION_Y_ORIGINAL
        );
    }

    public void CloseItemTier() => Show(mTxtTier, false);

    // ---- Gems

    public void InitGemInfo()
    {
        GUtilCore.TrySetActive(mGoGemSlot, false);
        SetY(mTxtQuality, POSITION_Y_ORIGINAL);
    }

    /// <summary>Shows the item's sockets with their gems.</summary>
    public void ShowGemInfo(ITEM_INFO itemInfo)
    {
        // The table row is looked up by the slot's _itemID, not by the argument, so the slot has
        // to hold the same item already. Without socket objects, an item or a row, the gem display
        // is reset.
        if (
            mGoGemSlot == null
            || mGemSlotList.Count == 0
            || itemInfo == null
            || GExcelTableMgr.ItemEquipmentTable.TryGetData(_itemID) is not { } row
        )
        {
            InitGemInfo();
            return;
        }
        mGoGemSlot.SetActive(true);
        var sockets = itemInfo.socket_info_list;
        for (var i = 0; i < mGemSlotList.Count; i++)
        {
            // The table limits how many sockets are shown: with MaxSocketAmount 3 and 4 entries in
            // the list, only indices 0 to 2 are active.
            var filled = i < row.MaxSocketAmount && i < sockets.Count;
            mGemSlotList[i].SetActive(filled);
            if (!filled)
                continue;
            if (GExcelTableMgr.GemTypeTable.TryGetData((int)sockets[i].gem_type) is { } type)
                GUtil.SetUISpriteAtlasSpr(mGemSlotList[i], "spr_gem_back", type.SocketAtlas, type.SocketSprite);
            // A socket whose item id isn't in the item table keeps its background and loses only
            // the icon.
            var gem = GExcelTableMgr.ItemTable.TryGetData(sockets[i].item_id);
            GUtilCore.SetActive(mGemSlotList[i], "spr_gem_icon", gem != null);
            if (gem != null)
                GUtil.SetUISpriteAtlasSpr(mGemSlotList[i], "spr_gem_icon", gem.IconAtlas, gem.IconSprite);
        }
        if (mGridGemSlot != null)
            mGridGemSlot.Reposition();
        // Only Mythic items move the quality label here: 3 sockets leave it at its own height,
        // COUNT_MAX_GEM - 1 = 4 raise it. The item's whole socket list counts, not just the
        // sockets shown.
        if (mItemData.ItemQualityType == (int)eItemQualityType.Mythic)
            SetY(mTxtQuality, sockets.Count < COUNT_MAX_GEM - 1 ? POSITION_Y_ORIGINAL : POSITION_Y_GEMINFO);
    }

    /// <summary>Places the icon of limited-time items above the gems, amount and tier that are shown.</summary>
    public void ShowPeriodItem(ITEM_INFO itemInfo)
    {
        if (mSprPeriodIcon == null || mSprBack == null)
            return;
        var rows =
            (mGoGemSlot != null && itemInfo is { socket_info_list.Count: > 0 } ? 1 : 0)
            + (GUtilCore.IsActive(mTxtCount) ? 1 : 0)
            + (GUtilCore.IsActive(mTxtTier) ? 1 : 0);
        // The offset starts from the icon's stored position, so repeated calls don't add up. With
        // a background 150 high and 2 rows, the icon goes up by 24 * 1.5 * 2 = 72.
        mSprPeriodIcon.Transform.LocalPosition = mVecPeriodIcon_OldPos + new Vector3(0, GAP_Y * (mSprBack.Height * 0.01f) * rows, 0);
    }

    public override void OnClick()
    {
        if (_itemID == 0 || !PopupUIWnd.TryGetPopupUI<PopupTooltip>(nameof(PopupTooltip)).Is(out var popup))
            return;
        // The item itself is preferred; a slot that was given just an item type shows the tooltip
        // of that type.
        if (mItemInfo != null)
            popup.ShowTooltip(mItemInfo, mEnchantLevel, mSprImg);
        else
            popup.ShowTooltip(mItemData, mEnchantLevel, mSprImg);
    }

    public void SetTextDuration(string text)
    {
        if (mTxtDuration != null && text != null)
            mTxtDuration.Text = text;
    }

    public Vector3 GetLocalPos_TxtEquipmentLevel() => mTxtEquipmentLevel == null ? default : mTxtEquipmentLevel.Transform.LocalPosition;

    public Vector3 GetLocalPos_TxtEnchantLevel() => mTxtEnchantLevel == null ? default : mTxtEnchantLevel.Transform.LocalPosition;
}

/// <summary>Equipment slot that can't be clicked.</summary>
public sealed class ItemSlotCharEquip : ItemSlotEquip
{
    public override void OnClick() { }
}
