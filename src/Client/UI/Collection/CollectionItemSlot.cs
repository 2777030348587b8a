/*
 * Adds collection marks to an equipment slot: level, equipped, leader, chosen, locked and busy.
 * CreateUI looks up the parts once, and SetItemInfo fills the marks from an item of the bag, while
 * SetCollection shows an item by its collection id. SetItemInfo resets the chosen and equipped
 * flags, so callers have to use SetSelect and SetEquipped after it. Costume2ItemSlot overrides
 * ShowIconEquipped to work out the equipped mark itself, and opens its own page on a click.
 */
namespace Vandor.Client;

/// <summary>Slot for a collection item, with its level and marks for equipped, leader, chosen, locked and away on a mission.</summary>
public class CollectionItemSlot : ItemSlotEquip
{
    Widget mWidget;
    /// <summary>
    /// A slot's layout may lack some of these parts, so code that uses them has to allow for null.
    /// </summary>
    Sprite mSprEquipped,
        mSprEquippedLeader,
        mSprSelect,
        mSprLock;
    SceneObject mGoOnMission;
    Label mTxtOnMission,
        mTxtLockLevel,
        mTxtLevel;

    /// <summary>If set, replaces the default action of a click.</summary>
    public Action<CollectionItemSlot> onClick;

    public bool _isSelect { get; private set; }
    public bool _isEquiped { get; protected set; }

    /// <summary>
    /// Lets a subclass use the equipped sprite for its own meaning, as the costume slot does.
    /// </summary>
    protected Sprite MarkOfUse => mSprEquipped;

    public override void CreateUI()
    {
        // Makes repeated calls harmless, which SetAlpha relies on.
        if (mIsCreated)
            return;
        base.CreateUI();
        mWidget = Get<Widget>();
        (mSprEquipped, mSprEquippedLeader, mSprSelect, mSprLock) = (
            Part<Sprite>("spr_equipped"),
            Part<Sprite>("spr_equipped_leader"),
            Part<Sprite>("spr_select"),
            Part<Sprite>("spr_lock")
        );
        mGoOnMission = GUtilCore.TryGetChild(Owner, "OnMission");
        (mTxtOnMission, mTxtLockLevel, mTxtLevel) = (
            Part<Label>("OnMission/txt_label"),
            Part<Label>("txt_lock_level"),
            Part<Label>("txt_option_level")
        );
    }

    public override void Clear()
    {
        base.Clear();
        SetEquipped(false, false);
        SetSelect(false);
        Show(mSprLock, false);
        Show(mTxtLockLevel, false);
        GUtilCore.TrySetActive(mGoOnMission, false);
    }

    public override void SetItemInfo(ITEM_INFO itemInfo, bool isShowCount, bool isMyEquipInfo)
    {
        base.SetItemInfo(itemInfo, isShowCount, true);
        if (itemInfo == null)
        {
            Clear();
            return;
        }
        if (GExcelTableMgr.ItemTable.TryGetData(itemInfo.item_id) is not { } row)
            return;
        (_isSelect, _isEquiped) = (false, false);
        var isOthers = !IsForMyClass(row.RequireClassID);
        // The required level is shown just for items of my own class.
        Show(mTxtLockLevel, !isOthers && ConstItem.IsShowLockText(row));
        if (mTxtLockLevel != null)
            mTxtLockLevel.Text = $"Lv.{GUtilCore.GetShowLevel(row.RequireLevel)}";
        ShowCollectionLevel(itemInfo.equipment_level);
        // Virtual: here it clears both equipped marks, while the costume slot goes on to set its
        // own.
        ShowIconEquipped();
        ShowLock();
        if (mGoOnMission == null || mTxtOnMission == null)
            return;
        // The first match wins: an item that is called but not registered shows the changeform
        // text even if it is also on a mission. With neither, text is null and the mark is hidden.
        var text =
            ConstCollection.IsCalledCollectionItem(itemInfo) && !ConstCollection.IsRegistedCollectionItem(itemInfo, -1)
                ? "UI_Collection_Changeform_Ing"
            : ConstCollection.IsCollectionInDispatchMission(itemInfo) ? "UI_DispatchMission_OnMission"
            : null;
        mGoOnMission.SetActive(text != null);
        if (text != null)
            mTxtOnMission.Text = GetLanguageText(text);
    }

    public void ShowCollectionLevel(int level)
    {
        // Level 0 hides the label.
        Show(mTxtLevel, level > 0);
        if (mTxtLevel != null)
            mTxtLevel.Text = GetLanguageText("UI_CommonText_Lv") + level;
    }

    /// <summary>Shows an item by its collection id instead of an item of the bag.</summary>
    public void SetCollection(int collectionId, int level)
    {
        // An id without an item row leaves the slot as it was.
        if (GExcelTableMgr.ItemTable.TryGetData(ConstCollection.CollectionIdToItemId(collectionId)) is not { } row)
            return;
        SetItemData(row);
        ShowLock();
        ShowCollectionLevel(level);
    }

    public void SetSelect(bool isSelect)
    {
        // Without the sprite the slot can't be marked as chosen, and _isSelect keeps its value.
        if (mSprSelect == null)
            return;
        _isSelect = isSelect;
        Show(mSprSelect, isSelect);
    }

    /// <summary>
    /// The two marks exclude each other: an equipped leader shows the leader mark alone. isLeader
    /// has no effect on an item that isn't equipped.
    /// </summary>
    public void SetEquipped(bool isEquipped, bool isLeader)
    {
        _isEquiped = isEquipped;
        Show(mSprEquipped, isEquipped && !isLeader);
        Show(mSprEquippedLeader, isEquipped && isLeader);
    }

    public virtual void ShowIconEquipped()
    {
        _isEquiped = false;
        Show(mSprEquipped, false);
        Show(mSprEquippedLeader, false);
    }

    /// <summary>
    /// An empty slot doesn't match the pattern, so its lock is hidden.
    /// </summary>
    public void ShowLock() => Show(mSprLock, mItemInfo is { locked: true });

    public void SetAlpha(float alpha)
    {
        // The alpha may be set before the slot is first filled; without this call the widget would
        // still be null and the value lost.
        CreateUI();
        if (mWidget != null)
            mWidget.Alpha = alpha;
    }

    [Callable]
    public override void OnClick()
    {
        // A set onClick replaces everything else. Without a bag item, as in a slot filled by id, a
        // tooltip opens; otherwise the item is selected in the collection window, if that exists
        // and is visible. IsCreated is tested before instance is used.
        if (onClick != null)
            onClick(this);
        else if (mItemInfo == null)
            PopupTooltip.ShowFor(_itemID, mSprImg);
        else if (CollectionUIWnd.IsCreated() && CollectionUIWnd.instance.Owner.ActiveInHierarchy)
            CollectionUIWnd.instance.SelectItem(mItemInfo);
    }
}

/// <summary>Slot for a costume; a click opens the costume's page.</summary>
public sealed class Costume2ItemSlot : CollectionItemSlot
{
    public override void Clear()
    {
        base.Clear();
        // The base method hides the lock, and this sets it again from mItemInfo.
        ShowLock();
    }

    /// <summary>Marks a costume that is worn now or belongs to the other equipment set.</summary>
    public override void ShowIconEquipped()
    {
        // Has to come first: it clears the flag and marks, so the early return below leaves the
        // costume unmarked.
        base.ShowIconEquipped();
        if (MarkOfUse == null || mItemInfo == null || mItemData is not { ItemType: (int)eItemType.Costume })
            return;
        var isWorn = ConstItem.IsHaveCostumeItem(mItemInfo.serial_number);
        // Just the last link that isn't null counts. With links to sets 0 and 2, the costume is
        // marked while set 0 is active; while set 2 is active it is marked just if it is worn.
        _isEquiped =
            isWorn
            || mItemInfo.symboliclink_info_list.LastOrDefault(link => link != null) is { } last
                && last.index != GetMyCharInfo()._MyNetPlayerInfo._equipSetActiveNum;
        Show(MarkOfUse, _isEquiped);
    }

    [Callable]
    public override void OnClick()
    {
        // Doesn't look at onClick, so a handler set on a costume slot isn't called. An empty slot
        // ignores the click.
        if (mItemInfo != null)
            Costume2Controller.ShowPage(mItemInfo);
    }
}
