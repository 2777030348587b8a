/*
 * Fills the bag's lists from the chosen tab, sort order and mode. Opening, refreshing, tab clicks
 * and sort clicks lead to ShowInvenSorting, which sets the buttons, fetches mListSort and calls
 * InitNewItem. That method picks one of two scroll views: a plain list for expiring items and a
 * grid for the rest. The grid asks for its cells through OnUpdateListViewInvenItem, which reads
 * mListSort by index, so the list must be replaced before the view is updated. The tab is stored
 * in InventoryUIWnd, while the order, mode and batch list are kept here.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component with the bag's item lists. It has four modes: normal, selling items, dismantling items, and choosing items for
/// automatic use.</summary>
public sealed partial class InvenController : Component
{
    public enum eBatchMode
    {
        COMMON,
        SALE,
        DECOMPOSITION,
        AUTO_USE,
    }

    static InvenController _instance;

    static void ResetStatics() => _instance = null;

    public static InvenController instance => _instance;

    /// <summary>
    /// The grid is filled in whole lines of 11 cells and has at least 5 lines, so even an empty tab
    /// gets 55 cells.
    /// </summary>
    const int PerLine = 11,
        LeastLines = 5;

    public TabRow tabs;
    public UIScrollViewRecycle mInvenScrollView,
        mDurationScrollView;
    public SceneObject BTN_1,
        BTN_2,
        BTN_3,
        BTN_SORT;
    public Label txt_slot_count,
        txt_none,
        txt_battle_power;
    public Button btn_quality,
        btn_battle_power,
        btn_auto_equip,
        btn_auto_use,
        btn_item_arrangement,
        btn_batch_decomposition;

    /// <summary>
    /// The first two lists run in parallel: the same index in both means the same equipment type,
    /// with the worn item in one and its better replacement in the other.
    /// </summary>
    readonly List<ITEM_INFO> mCurEquipList = [],
        mAutoEquipList = [],
        mBatchList = [];
    eEquipSortType mEquipSortType;
    List<ITEM_INFO> mListSort = [];

    public eBatchMode mBatchMode { get; private set; }
    public List<ITEM_INFO> _batchList => mBatchList;

    /// <summary>
    /// Reads and writes the window's own field, so InventoryUIWnd.instance must exist before the
    /// lists are filled or a tab is clicked.
    /// </summary>
    static eInvenTabType Tab
    {
        get => InventoryUIWnd.instance.mInvenTabType;
        set => InventoryUIWnd.instance.mInvenTabType = value;
    }

    protected override void OnCreated()
    {
        _instance = this;
        // TabRow counts from 0 and eInvenTabType from 1, so tab 0 becomes value 1. The calls of
        // tabs.Mark subtract the 1 again.
        tabs.Chose = tab => OnClick_TabBtn(tab + 1);
    }

    protected override void OnDestroyed()
    {
        // If a newer controller has registered itself before this one is destroyed, the newer one
        // must stay.
        if (ReferenceEquals(_instance, this))
            _instance = null;
    }

    /// <summary>Resets the lists when the bag opens: normal mode, default order, scrolled to the top.</summary>
    public void Open()
    {
        mEquipSortType = eEquipSortType.None;
        SetBatchModeToggle(eBatchMode.COMMON);
        ShowInvenSorting(bReposition: true);
        if (!PopupUIWnd.Existing(nameof(PopupQuickEquip)).Is(out var offer))
            return;
        offer.SetActive(false);
        offer.Get<PopupQuickEquip>().InitReservedList();
    }

    /// <summary>
    /// Unlike Open, this keeps the tab, the sort order, the mode and the scroll position, so the
    /// player isn't thrown back when the bag's contents change.
    /// </summary>
    public void Refresh()
    {
        if (AutoUseItemMgr.instance != null)
            AutoUseItemMgr.instance.SetAutoUseItem();
        // Items that have left the bag can't stay chosen.
        mBatchList.RemoveAll(item => !ConstItem.IsHaveItem(item.serial_number));
        ShowBatchCount();
        ShowInvenSorting(bReposition: false);
        if (BadgeUIMgr2.instance != null)
            BadgeUIMgr2.instance.UpdateInventory();
    }

    void ShowInvenSorting(bool bReposition)
    {
        var isGems = Tab == eInvenTabType.Gem;
        tabs.Mark((int)Tab - 1);
        BTN_SORT.SetActive(Tab == eInvenTabType.Equipment || isGems);
        // For gems only the caption differs; the order passed to GetEquipmentSort is still
        // eEquipSortType.BattlePower.
        txt_battle_power.Text = GetLanguageText(isGems ? "UI_Blacksmith_Enchant_MaterialType" : "StatType_BattlePower");
        btn_quality.NormalSprite = mEquipSortType == eEquipSortType.Quality ? "tab_on" : "tab";
        btn_battle_power.NormalSprite = mEquipSortType == eEquipSortType.BattlePower ? "tab_on" : "tab";
        BTN_1.SetActive(mBatchMode == eBatchMode.COMMON && Tab != eInvenTabType.Duration);
        btn_auto_use.Owner.SetActive(Tab == eInvenTabType.Consumable);
        btn_item_arrangement.Owner.SetActive(Tab is eInvenTabType.Orb or eInvenTabType.Consumable or eInvenTabType.Other);
        btn_batch_decomposition.Owner.SetActive(Tab is eInvenTabType.Equipment or eInvenTabType.Gem);
        // An order other than None suits only the Equipment and Gem tabs, because any other tab
        // would be given the equipment list here. That is why BTN_SORT is active on those two
        // alone and a change of tab resets the order.
        mListSort =
            mEquipSortType == eEquipSortType.None
                ? ConstItem.GetInvenTabSorting(Tab)
                : ConstItem.GetEquipmentSort(isGems ? eInvenTabType.Gem : eInvenTabType.Equipment, mEquipSortType);
        InitNewItem(bReposition);
        RefreshInvenCapacity();
    }

    void InitNewItem(bool bReposition)
    {
        var runsOut = Tab == eInvenTabType.Duration;
        mDurationScrollView.Owner.SetActive(runsOut);
        mInvenScrollView.Owner.SetActive(!runsOut);
        // Only the expiring list can look empty; the grid shows free cells instead of this text.
        txt_none.Owner.SetActive(runsOut && mListSort.Count == 0);
        var list = runsOut ? mDurationScrollView : mInvenScrollView;
        if (runsOut)
            list.Show(mListSort, static (row, item) => row.Get<InvenDurationScrollItem>().SetInvenDuration(item));
        else
        {
            // The cell type and callback are bound once, on first use, and must be in place before
            // UpdateScrollView asks for cells.
            if (!list.initialized)
                list.InitializeScrollView(typeof(InvenItemSlot), OnUpdateListViewInvenItem);
            // Fill up the list with empty slots, so that the player sees free space.
            var lines = Math.Max(LeastLines, (mListSort.Count + PerLine - 1) / PerLine);
            // Rounded up to whole lines: 60 items give (60 + 10) / 11 = 6 lines and 66 cells,
            // while 10 items give 1 line, which is raised to 5.
            list.UpdateScrollView(lines * PerLine);
        }
        if (bReposition)
            list.ResetPosition();
        if (AutoUseController.instance != null && AutoUseController.instance.Owner.ActiveInHierarchy)
            AutoUseController.instance.ShowAutoUseItem();
        CheckAutoEquipEnable();
    }

    void OnUpdateListViewInvenItem(int index, UIScrollViewRecycle.Node node, bool isFirstUpate)
    {
        var slot = (InvenItemSlot)node.component;
        // The grid has more cells than items, so an index past the end is normal. Such a cell is
        // entered as 0 and emptied.
        node.TakeEntry(index < mListSort.Count ? mListSort[index].serial_number : 0L);
        if (index >= mListSort.Count)
        {
            slot.Clear();
            return;
        }
        slot.SetInvenItemSlot(mListSort[index], null, true);
        // Must follow SetInvenItemSlot, which resets the selection and sets the item data and
        // equipped mark that ShowIconSelect reads.
        slot.ShowIconSelect(IsBatchItemSlot(mListSort[index]), mBatchMode);
    }

    /// <summary>
    /// Counts the whole COMMON container and not just the current tab, for example "37 / 120".
    /// </summary>
    public void RefreshInvenCapacity() =>
        txt_slot_count.Text = string.Create(
            CultureInfo.InvariantCulture,
            $"{ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COMMON).Count} / {ConstItem.GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY.COMMON)}"
        );

    // ---- Equipping the best items

    public List<ITEM_INFO> GetBetterEquipItemList()
    {
        CheckAutoEquipEnable();
        // This is the field itself, which the next check clears and refills. A caller that wants
        // to keep the result must copy it.
        return mAutoEquipList;
    }

    /// <summary>Finds the strongest item for each equipment slot that beats the equipped one.</summary>
    void CheckAutoEquipEnable()
    {
        mCurEquipList.Clear();
        mAutoEquipList.Clear();
        // Relies on the enum values from Weapon to Belt being consecutive; a type outside that
        // range is not looked at.
        for (var type = eEquipmentType.Weapon; type <= eEquipmentType.Belt; type++)
        {
            if (ConstItem.GetBetterEquipment(type) is not { } better)
                continue;
            // An empty equipment slot adds a blank item, so that both lists keep the same length
            // and order.
            mCurEquipList.Add(ConstItem.GetItemInfoByEquipmentType((int)type) ?? new());
            mAutoEquipList.Add(better);
        }
        WhyNot.Set(btn_auto_equip, mAutoEquipList.Count > 0 ? null : GetLanguageText("UI_Inventory_WearsTheBest"));
    }

    /// <summary>
    /// Uses the lists from the last check, which InitNewItem repeats whenever the bag is drawn.
    /// </summary>
    [Callable]
    public void OnClick_BTN1_AutoEquip()
    {
        if (mAutoEquipList.Count > 0 && PopupUIWnd.TryGetPopupUI<PopupAutoEquip>(nameof(PopupAutoEquip)).Is(out var popup))
            popup.InitPopup(mCurEquipList, mAutoEquipList);
    }

    // ---- Tabs, sorting, capacity

    [Callable]
    public void OnClick_TabBtn(int iData)
    {
        var tab = (eInvenTabType)iData;
        // When the tab stays as it is, the mark is set back to the tab still shown, and the order
        // and scroll position are kept.
        if (tab == Tab || !CanShow(tab))
        {
            tabs.Mark((int)Tab - 1);
            return;
        }
        (Tab, mEquipSortType) = (tab, eEquipSortType.None);
        ShowInvenSorting(bReposition: true);
    }

    /// <summary>
    /// Limits tab clicks to tabs whose items suit the mode; COMMON reaches the last case and allows
    /// all. Code that sets the window's tab field directly doesn't pass through this check.
    /// </summary>
    bool CanShow(eInvenTabType tab) =>
        mBatchMode switch
        {
            eBatchMode.SALE => tab != eInvenTabType.Duration,
            eBatchMode.DECOMPOSITION => tab is eInvenTabType.Equipment or eInvenTabType.Gem,
            eBatchMode.AUTO_USE => tab == eInvenTabType.Consumable,
            _ => true,
        };

    [Callable]
    public void OnClick_SortQuality() => Sort(eEquipSortType.Quality);

    [Callable]
    public void OnClick_SortBattlePower() => Sort(eEquipSortType.BattlePower);

    /// <summary>
    /// The order lasts until another tab is chosen or the bag is opened again.
    /// </summary>
    void Sort(eEquipSortType type)
    {
        mEquipSortType = type;
        ShowInvenSorting(bReposition: false);
    }

    [Callable]
    public void OnClick_BTN1_ExpandInventory() => GameUtil.ExpandInventory();

    [Callable]
    public void OnClick_BTN1_ItemArrangement() => GamePacket.instance.SendReq_ArrangeItem();
}
