/*
 * Shows the shared storage and the hero's bag side by side and moves items between them through
 * ConstStorage. Each side has a flag for choosing, a set of chosen serial numbers and a sorted
 * list of what it shows; ShowStored and ShowBag rebuild their list and redraw cells and buttons
 * from these. The bag is also filtered by the category leaf picked in the tabs. A move only sends
 * the request: the choice is kept until WndRefresh finds that the items have left their side.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Window of the storage, which all heroes of the account share, beside the hero's bag. A single item is moved from the popup
/// about it; many can be chosen and moved at once.</summary>
public sealed class StorageUIWnd : BaseUIWndSingletonDestroyOnLoad<StorageUIWnd>
{
    const int ITEM_ID_STORAGE_TICKET = 131;

    public UIScrollViewRecycle list_stored,
        list_bag;
    public Label txt_capacity,
        txt_ticket,
        txt_sort,
        txt_none;
    public SceneObject btn_expand,
        tab_1,
        tab_2,
        tab_3;
    public Button btn_select_pull,
        btn_pull,
        btn_select_push,
        btn_push;

    // Serial numbers of the items chosen in the storage and in the bag, and whether choosing is switched on there.
    readonly HashSet<long> _pulled = [],
        _pushed = [];
    /// <summary>
    /// _byType puts the item type before the quality when the storage is sorted.
    /// </summary>
    bool _picksStored,
        _picksBag,
        _byType;
    /// <summary>
    /// A leaf of the category tree, since FirstLeaf is applied to each choice; its filter decides
    /// what the bag lists.
    /// </summary>
    StorageInventoryCategorizeNode _node;
    /// <summary>
    /// Items in the order on screen. Move searches these lists, so they must be filled by
    /// ShowStored and ShowBag first.
    /// </summary>
    List<ITEM_INFO> _stored = [],
        _bag = [];

    protected override void OnEnabled()
    {
        // The tree must exist before FirstLeaf walks it and before the tabs are drawn.
        if (ConstStorage.InventoryCategorizeRootNode == null)
            ConstStorage.InventoryCategorize_Setup();
        // Set only once, so the tab chosen last is kept when the window is enabled again.
        _node ??= FirstLeaf(ConstStorage.InventoryCategorizeRootNode);
        (_picksStored, _picksBag) = (false, false);
        // Cleared before WndRefresh, which draws the marks and counts from these sets.
        _pulled.Clear();
        _pushed.Clear();
        WndRefresh();
        list_stored.ResetPosition();
        list_bag.ResetPosition();
    }

    /// <summary>
    /// Follows the first child down to a node without children; a leaf returns itself.
    /// </summary>
    static StorageInventoryCategorizeNode FirstLeaf(StorageInventoryCategorizeNode node)
    {
        while (node.Child.Count > 0)
            node = node.Child[0];
        return node;
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        // Choosing ends once all chosen items have been moved.
        _picksStored &= !HasMoved(_pulled, ConstStorage.GetListStored());
        // HasMoved is true only if this call removed the last chosen items. With 3 chosen and 2
        // gone, 1 stays and choosing goes on; when that one goes too, it ends. A set that was
        // empty before removes nothing, so choosing isn't ended before the first pick. The &=
        // operator always evaluates its right side, so the set is trimmed even with choosing off.
        _picksBag &= !HasMoved(_pushed, ConstItem.GetCurrentStorableItemList());
        ShowStored();
        ShowTabs();
        ShowBag();
    }

    /// <summary>Removes the items that were moved from the choice; true if nothing is left to move.</summary>
    static bool HasMoved(HashSet<long> chosen, List<ITEM_INFO> there) =>
        chosen.RemoveWhere(sn => !there.Exists(item => item.serial_number == sn)) > 0 && chosen.Count == 0;

    // ---- The storage

    void ShowStored()
    {
        // Negated so that the ascending sort puts the highest quality first: 5 becomes -5 and
        // comes before -3. An item without table data counts as 0.
        static int Quality(ITEM_INFO item) => -(ConstItem.GetItemData(item)?.ItemQualityType ?? 0);
        var sorted = _byType
            ? ConstStorage.GetListStored().OrderBy(ConstStorage.GetSortOrder_ItemType).ThenBy(Quality)
            : ConstStorage.GetListStored().OrderBy(Quality).ThenBy(ConstStorage.GetSortOrder_ItemType);
        // Item id and serial number settle ties, which keeps the order steady between redraws. The
        // cells below index into this list: with 30 items and a capacity of 50, cells 30 to 49 get
        // null, and with 55 items there are 55 cells, so nothing is hidden.
        _stored = [.. sorted.ThenBy(item => item.item_id).ThenByDescending(item => item.serial_number)];
        txt_capacity.Text = $"{_stored.Count} / {ConstStorage.GetCapacity()}";
        btn_expand.SetActive(!ConstStorage.IsCapcityMax());
        txt_sort.Text = GetLanguageText(_byType ? "UI_StorageCategory_Type" : "UI_Storage_Button_Sorting");
        ShowTicket();
        // Show all slots, including the empty ones.
        list_stored.Show(
            [.. Enumerable.Range(0, Math.Max(ConstStorage.GetCapacity(), _stored.Count))],
            (cell, i) => Fill(cell, i < _stored.Count ? _stored[i] : null, _picksStored, _pulled, false)
        );
        ShowButtons(btn_select_pull, btn_pull, _picksStored, _pulled, "UI_Storage_Button_Pull");
    }

    void ShowTicket()
    {
        var left = ConstItem.TicketLeft(ITEM_ID_STORAGE_TICKET);
        // Without time left the text is wrapped in a colour tag, which [-] ends.
        txt_ticket.Text =
            left > TimeSpan.Zero
                ? $"{GetLanguageText("Token_StorageTicket")} : {ConstItem.GetTicketTime(left)}"
                : $"[ff8a7a]{GetLanguageText("Token_StorageTicket")} : {GetLanguageText("UI_CommonText_Nothing")}[-]";
    }

    [Callable]
    public void OnClickSortButton()
    {
        _byType = !_byType;
        ShowStored();
        // The order has changed completely, so the old scroll position would point at unrelated
        // items.
        list_stored.ResetPosition();
    }

    [Callable]
    public void OnClickExpand() => ConstStorage.Func_ExpandStorage();

    // ---- The bag

    void ShowTabs()
    {
        void Fill(SceneObject row, IReadOnlyList<StorageInventoryCategorizeNode> nodes) =>
            GUtil.FillRows(
                row,
                nodes,
                (tab, node) =>
                {
                    GUtil.SetUILabelText(tab, "txt", GetLanguageText(node.TableData.LocaleKey) + CountIn(node.Index));
                    // The node is asked about the selected leaf, so the tabs on the path to it are
                    // marked at each level.
                    tab.Get<Button>().NormalSprite = node.IsMyChild(_node) ? "tab_on" : "tab";
                    GUtil.SetUIButtonOnClickEvent(
                        tab.Get<Button>(),
                        () =>
                        {
                            (_node, _picksBag) = (FirstLeaf(node), false);
                            // Move finds only items of the list on screen, so a choice from the
                            // old tab couldn't be moved from the new one.
                            _pushed.Clear();
                            ShowTabs();
                            ShowBag();
                            list_bag.ResetPosition();
                        }
                    );
                }
            );
        // Gives the children of the selected leaf's ancestor at that depth. With fewer than two
        // there is nothing to choose, and without such an ancestor there are none, so the row
        // stays empty.
        IReadOnlyList<StorageInventoryCategorizeNode> Below(eStorageInventoryCategoryDepth depth) =>
            _node.GetAncestorDepthType(depth)?.Child is { Count: > 1 } nodes ? nodes : [];
        Fill(tab_1, ConstStorage.InventoryCategorizeRootNode.Child);
        Fill(tab_2, Below(eStorageInventoryCategoryDepth.MainTab));
        Fill(tab_3, Below(eStorageInventoryCategoryDepth.SubTab));
    }

    /// <summary>Number of items and capacity of the bag that a main tab shows.</summary>
    static string CountIn(int tab)
    {
        const int things = 110001,
            companions = 210001;
        // The lower tabs get no count. For the first id, 12 items in a bag of 60 give " (12/60)";
        // this counts the whole container, not the filtered rows of ShowBag.
        if (tab is not (things or companions))
            return "";
        var bag = tab == things ? ITEM_CONTAINER_CATEGORY.COMMON : ITEM_CONTAINER_CATEGORY.COLLECTIONITEM;
        return $" ({ConstItem.GetInventoryItemList(bag).Count}/{ConstItem.GetMaxInvenCapacity(bag)})";
    }

    void ShowBag()
    {
        // Filters first and then sorts like the storage does by default: quality, item id, serial
        // number. Unlike the storage, the bag shows no empty slots, so an empty result needs the
        // txt_none hint.
        _bag =
        [
            .. _node
                .ApplyFilter(ConstItem.GetCurrentStorableItemList())
                .OrderByDescending(item => ConstItem.GetItemData(item)?.ItemQualityType ?? 0)
                .ThenBy(item => item.item_id)
                .ThenByDescending(item => item.serial_number),
        ];
        txt_none.Owner.SetActive(_bag.Count == 0);
        list_bag.Show(_bag, (cell, item) => Fill(cell, item, _picksBag, _pushed, true));
        ShowButtons(btn_select_push, btn_push, _picksBag, _pushed, "UI_Storage_Button_Push");
    }

    // ---- Storage and bag

    static void ShowButtons(Button select, Button move, bool isPicking, HashSet<long> chosen, string key)
    {
        GUtil.SetUIButtonLabel(select, GetLanguageText(isPicking ? "UI_Storage_Button_CancelSelect" : "UI_Storage_Button_Select"));
        // The move button exists only while choosing, and an empty choice leaves it visible with a
        // reason why it can't be used.
        move.Owner.SetActive(isPicking);
        WhyNot.Set(move, chosen.Count > 0, "UI_Why_ChooseFirst");
        GUtil.SetUIButtonLabel(
            move,
            chosen.Count == 0
                ? GetLanguageText(key)
                : string.Create(CultureInfo.InvariantCulture, $"{GetLanguageText(key)} ({chosen.Count})")
        );
    }

    /// <summary>
    /// Fills a cell of either list. A null item is an empty slot, for which the marks must still be
    /// switched off, because the cell may have shown an item before.
    /// </summary>
    void Fill(SceneObject cell, ITEM_INFO item, bool isPicking, HashSet<long> chosen, bool isPush)
    {
        var slot = cell.Get<ItemSlotEquip>();
        slot.SetItemInfo(item, true, true);
        GUtilCore.SetActive(cell, "spr_lock", item is { locked: true });
        GUtilCore.SetActive(cell, "chosen", item != null && chosen.Contains(item.serial_number));
        // isPicking is captured as it was when the cell was drawn, so whoever changes the flag
        // must redraw the list.
        GUtil.SetUIButtonOnClickEvent(
            cell.Get<Button>(),
            () =>
            {
                if (item == null)
                    return;
                if (!isPicking)
                {
                    GameUtil.ShowPopupItemInfo_Storage(item, ConstItem.GetItemData(item), isPush);
                    return;
                }
                // Remove returns false for an item that wasn't chosen, which is then added, so
                // each click toggles it.
                if (!chosen.Remove(item.serial_number))
                    chosen.Add(item.serial_number);
                // Redraws the side of the click, for its mark and for the number on the move
                // button.
                if (isPush)
                    ShowBag();
                else
                    ShowStored();
            }
        );
    }

    [Callable]
    public void OnClickSelectPull()
    {
        // Switching in either direction starts with an empty choice, so cancelling leaves nothing
        // behind for a later move.
        _picksStored = !_picksStored;
        _pulled.Clear();
        ShowStored();
    }

    [Callable]
    public void OnClickSelectPush()
    {
        _picksBag = !_picksBag;
        _pushed.Clear();
        ShowBag();
    }

    [Callable]
    public void OnClickPullButton() => Move(_stored, _pulled, ConstStorage.Func_PullItem_List);

    [Callable]
    public void OnClickPushButton() => Move(_bag, _pushed, ConstStorage.Func_PushItem_List);

    /// <summary>
    /// Turns serial numbers back into items of the shown list and hands them to the given request.
    /// The chosen set isn't emptied here; HasMoved does that as the items leave.
    /// </summary>
    static void Move(List<ITEM_INFO> items, HashSet<long> chosen, Action<IEnumerable<ITEM_INFO>> move)
    {
        // Keep the choice until the server answers, so that a refusal doesn't lose it.
        var moved = items.FindAll(item => chosen.Contains(item.serial_number));
        // Without a match no request is sent, so there must be no waiting for an answer either.
        if (moved.Count == 0)
            return;
        move(moved);
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClickNotice()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupDescription>(nameof(PopupDescription)).Is(out var popup))
            popup.Show(GetLanguageText("UI_Storage_Tip_Title"), GetLanguageText("UI_Storage_Tip"));
    }
}
