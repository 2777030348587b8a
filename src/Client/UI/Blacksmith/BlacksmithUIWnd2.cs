/*
 * Drives the smithy window: the chosen tab and sub-tab pick an entry of the Works table, and the
 * SmithWork cached for that entry decides which lists, items and details appear. Handlers for
 * tabs, lists, sorting and items change the shared state (_list, _sort, _costumes, _chosenSub) and
 * then call ShowList, which redraws the list, the buttons around it and the detail view from that
 * state. Crafting has no SmithWork, so its tab hides the list and view and hands the page to
 * CraftController. ShowList reads Work without a null check, so the current kind must have a work
 * when it runs.
 */
namespace Vandor.Client;

/// <summary>Window of the smithy: a list of items on the left, the chosen smith work on the right. It has seven tabs, some with several
/// works as sub-tabs; the rules of each work stand in a class of its own (State/Smithy).</summary>
public sealed class BlacksmithUIWnd2 : BaseUIWndSingletonDestroyOnLoad<BlacksmithUIWnd2>
{
    /// <summary>
    /// Equals the number of rows in Works. It also sizes _chosenSub and finds the last tab button,
    /// so a new tab means changing all of these together.
    /// </summary>
    const int Tabs = 7,
        AllCostumes = (int)eCostumeEquipSlotType.Max;

    /// <summary>
    /// Costume kind k reads entry k - 1, so kind 1 shows "EquipmentType_1". There must be at least
    /// AllCostumes entries, or filling the last button would go out of range.
    /// </summary>
    static readonly string[] KindNames =
    [
        "EquipmentType_1",
        "EquipmentType_2",
        "EquipmentType_3",
        "EquipmentType_4",
        "EquipmentType_5",
        "ItemType_Wing",
        "UI_Inven_All",
    ];

    /// <summary>
    /// Button text for each list. A list without an entry here would make Array.Find return an
    /// empty pair, whose Name is null.
    /// </summary>
    static readonly (eSmithList List, string Name)[] ListNames =
    [
        (eSmithList.Equipment, "UI_Inven_Equip"),
        (eSmithList.MaterialEnchant, "ItemType_Material"),
        (eSmithList.Gem, "ItemType_Gem"),
        (eSmithList.Collection, "ItemType_Collection"),
        (eSmithList.EnchantMagic_Costume, "ItemType_Costume"),
        (eSmithList.EnchantMagic_Material, "ItemType_Material"),
    ];

    /// <summary>
    /// The first index is the tab and the second the sub-tab, so [1][2] is Tab_EnchantMagic. The
    /// order of the rows must match the order of the tab buttons.
    /// </summary>
    static readonly eBlacksmithTabType2[][] Works =
    [
        [eBlacksmithTabType2.Tab_LevelUp, eBlacksmithTabType2.Tab_Enchant],
        [eBlacksmithTabType2.Tab_OptionReroll, eBlacksmithTabType2.Tab_Repair, eBlacksmithTabType2.Tab_EnchantMagic],
        [eBlacksmithTabType2.Gem],
        [eBlacksmithTabType2.Tab_EquipmentUpgrade, eBlacksmithTabType2.Tab_EquipmentCompose],
        [eBlacksmithTabType2.Craft],
        [eBlacksmithTabType2.UnBelong],
        [eBlacksmithTabType2.Tab_EquipmentExchange],
    ];

    public TabRow tabs,
        subs,
        lists;
    public SceneObject scroll,
        dark,
        costumes;
    public UIScrollViewRecycle list;
    public Label txt_none,
        txt_slot_count;
    public Button btn_quality,
        btn_battle_power,
        btn_clear;
    public SmithView view;
    public CraftController _craftCtr;

    /// <summary>
    /// Filled by WorkOf on first use and then kept, so a work is the same object each time its tab
    /// is chosen.
    /// </summary>
    readonly Dictionary<eBlacksmithTabType2, SmithWork> _works = [];
    /// <summary>
    /// Remembers a sub-tab for each tab, so returning to a tab opens the one used last.
    /// </summary>
    readonly int[] _chosenSub = new int[Tabs];

    /// <summary>Which kind of costumes the list shows; <see cref="AllCostumes"/> shows every kind.</summary>
    int _costumes;
    /// <summary>
    /// Should be one of the current work's Lists, since ShowList looks up its position there to
    /// mark the button.
    /// </summary>
    eSmithList _list = eSmithList.Equipment;
    eEquipSortType _sort;

    /// <summary>
    /// Creates a work on first request. A kind without a work, such as Craft, gives null, and that
    /// null is stored too, so callers that may meet such a kind must test for it.
    /// </summary>
    public SmithWork WorkOf(eBlacksmithTabType2 kind) =>
        _works.TryGetValue(kind, out var work)
            ? work
            : _works[kind] = kind switch
            {
                eBlacksmithTabType2.Tab_LevelUp => new TabLevelUp(),
                eBlacksmithTabType2.Tab_Enchant => new TabEnchant(),
                eBlacksmithTabType2.Tab_OptionReroll => new TabOptionReroll(),
                eBlacksmithTabType2.Tab_Repair => new TabRepair(),
                eBlacksmithTabType2.Tab_EnchantMagic => new TabMagicEnhance(),
                eBlacksmithTabType2.Gem => new GemBoard2(),
                eBlacksmithTabType2.Tab_EquipmentUpgrade => new TabUpgrade(),
                eBlacksmithTabType2.Tab_EquipmentCompose => new TabCompose(),
                eBlacksmithTabType2.UnBelong => new UnBelongBoard(),
                eBlacksmithTabType2.Tab_EquipmentExchange => new EquipmentExchangeBoard(),
                _ => null,
            };

    /// <summary>
    /// A negative tab index counts as tab 0. With tab 3 chosen and _chosenSub[3] at 1, the kind is
    /// Tab_EquipmentCompose.
    /// </summary>
    eBlacksmithTabType2 Kind => Works[Math.Max(0, tabs.Chosen)][_chosenSub[Math.Max(0, tabs.Chosen)]];
    SmithWork Work => WorkOf(Kind);

    protected override void AwakeSelf()
    {
        tabs.Chose = _ =>
        {
            // One sort order serves all tabs, so a change of tab resets it; a change of sub-tab or
            // list keeps it.
            _sort = eEquipSortType.None;
            // The number pad answers to the page that opened it, for example with a craft amount,
            // so it is closed before the page changes.
            PopupNumberPad.Dismiss();
            ChooseTab();
        };
        subs.Chose = sub =>
        {
            // Clicking the current sub-tab again keeps the chosen item, except for upgrading and composing, which start over.
            if (
                sub == _chosenSub[tabs.Chosen]
                && Kind is not (eBlacksmithTabType2.Tab_EquipmentUpgrade or eBlacksmithTabType2.Tab_EquipmentCompose)
            )
                return;
            // Stored before ChooseWork runs, because Kind reads it to find the work.
            _chosenSub[tabs.Chosen] = sub;
            PopupNumberPad.Dismiss();
            ChooseWork();
        };
        lists.Chose = chosen =>
        {
            // The index is a button position; ShowList labels the buttons in the order of
            // ListsShown, so both sides agree.
            _list = ListsShown[chosen];
            ShowList(stays: false);
        };
        view.Changed = WndRefresh;
        tabs.Mark(0);
    }

    protected override void OnEnabled()
    {
        // The last tab exchanges old equipment, which was only ever sold in Korea.
        tabs.Transform.GetChild(Tabs - 1).Owner.SetActive(ZekoSessionMgr._Nation == GameServiceNation.KR);
        // The grid is laid out after the last tab is shown or hidden, so that the row fits the
        // visible buttons.
        tabs.Owner.Get<Grid>().Reposition();
        _sort = eEquipSortType.None;
        ChooseTab(stays: true);
        if (Globals.isLockPacket)
            TrackingMgr.instance.ShowNoticePopup("notice_smith");
    }

    protected override void OnDisabled()
    {
        // Clears the works created so far, not only the visible one. The entry for Craft can be
        // null.
        foreach (var work in _works.Values)
            work?.Clear();
    }

    // ---- Choosing the work

    void ChooseTab(bool stays = false)
    {
        // The sub-tab row appears only for tabs with more than one work, which are tabs 0, 1 and
        // 3.
        var works = Works[tabs.Chosen];
        subs.Owner.SetActive(works.Length > 1);
        for (var i = 0; i < subs.Transform.ChildCount; i++)
        {
            var button = subs.Transform.GetChild(i).Owner;
            button.SetActive(i < works.Length);
            // The text key contains the enum member's name, for example "UI_Smith_Tab_Repair", so
            // renaming a member of eBlacksmithTabType2 also changes the key that is looked up.
            if (i < works.Length)
                GUtil.SetUILabelText(button, "txt", GetLanguageText($"UI_Smith_{works[i]}"));
        }
        subs.Owner.Get<Grid>().Reposition();
        subs.Mark(_chosenSub[tabs.Chosen]);
        var isCraft = Kind == eBlacksmithTabType2.Craft;
        scroll.SetActive(!isCraft);
        view.Owner.SetActive(!isCraft);
        btn_clear.Owner.SetActive(false);
        _craftCtr.Owner.SetActive(isCraft);
        // Craft must skip ChooseWork, which would use a null Work; CraftController fills its page
        // in its own OnEnabled.
        if (!isCraft)
            ChooseWork(stays);
    }

    void ChooseWork(bool stays = false)
    {
        // Staying only makes sense with an item chosen. Otherwise the work starts empty on its
        // first list, with the first kind of costumes.
        if (!stays || Work.Piece == null)
        {
            Work.Clear();
            _list = Work.Lists[0];
            _costumes = ConstItem.FirstCostumes();
        }
        // TapSocket casts Work to GemBoard2, so the handler is removed for all other kinds.
        view.Tapped = Kind == eBlacksmithTabType2.Gem ? TapSocket : null;
        ShowList(stays: false);
    }

    /// <summary>Opens the smithy on a work, with the item of that serial number chosen if it suits.</summary>
    public static void SetToggleBtn(eBlacksmithTabType2 tabType, long sn, eSmithList list = eSmithList.None)
    {
        GameUIWndMgr.instance.OpenWindow(eMenuType.Blacksmith, true);
        var window = instance;
        if (window == null)
            return;
        // A type found in Works opens its own tab. Otherwise values 1 to 7 count as tab numbers:
        // Enchant (1) opens tab 0 and Upgrade (4) tab 3. Anything else, such as Tab_GemAddSocket
        // (14), opens no particular work.
        var tab = Array.FindIndex(Works, works => works.Contains(tabType));
        if (tab < 0 && (int)tabType is >= 1 and <= Tabs)
            tab = (int)tabType - 1;
        if (tab < 0)
            return;
        // Set before tabs.Choose, so the tab opens on this sub-tab. A type that only names a tab,
        // such as Enchant, is not found here and leaves the last used sub-tab in place.
        if (Works[tab].Length > 1 && Array.IndexOf(Works[tab], tabType) is >= 0 and var sub)
            window._chosenSub[tab] = sub;
        window.tabs.Choose(tab);
        if (window.Work is not { } work)
            return;
        // Applied only after the tab is chosen, because ChooseWork sets _list back to the work's
        // first list.
        if (list != eSmithList.None && work.Lists.Contains(list))
            window._list = list;
        if (ConstItem.GetItemInfoBySN(sn) is { } item && work.Suits(item, work.Lists[0]))
            window.SelectScrollItem(item);
        else
            window.ShowList(stays: false);
    }

    // ---- The item list

    eSmithList[] ListsShown => Work?.Lists ?? [];

    /// <summary>
    /// Takes the items of the current list in the current order and keeps those the work accepts. A
    /// null source gives an empty list. The two EnchantMagic lists take only a flag, so any sort
    /// other than None has the same effect on them.
    /// </summary>
    List<ITEM_INFO> Candidates()
    {
        List<ITEM_INFO> Sorted(eInvenTabType tab) =>
            _sort == eEquipSortType.None ? ConstItem.GetInvenTabSorting(tab) : ConstItem.GetEquipmentSort(tab, _sort);
        var all = _list switch
        {
            eSmithList.Equipment => Sorted(eInvenTabType.Equipment),
            eSmithList.Gem => Sorted(eInvenTabType.Gem),
            eSmithList.Collection => UnBelongBoard.GetItemList(_sort != eEquipSortType.BattlePower),
            eSmithList.EnchantMagic_Costume => ConstItem.GetCostumeItemList(_costumes, _sort != eEquipSortType.None),
            eSmithList.EnchantMagic_Material => ConstItem.GetCostumeMagicEnhanceMaterialItemList(_sort != eEquipSortType.None),
            _ => Sorted(eInvenTabType.Other),
        };
        return [.. (all ?? []).Where(item => Work.Suits(item, _list))];
    }

    /// <summary>Shows the buttons for kinds of costumes, and makes the list shorter while they are visible.</summary>
    void ShowCostumeKinds()
    {
        // The height shrinks by 66 (384 to 318) and the offset of 33 is half of that, which keeps
        // one edge of a centred area in place while the other makes room for the buttons.
        var isOn = _list == eSmithList.EnchantMagic_Costume;
        costumes.SetActive(isOn);
        list.Panel.ClipArea = isOn ? new(0, 33, 350, 318) : new(0, 0, 350, 384);
        if (isOn)
            GUtil.FillRows(
                costumes,
                [.. Enumerable.Range(1, AllCostumes)],
                (row, kind) =>
                {
                    GUtil.SetUILabelText(row, "txt", GetLanguageText(KindNames[kind - 1]));
                    row.Get<Button>().NormalSprite = kind == _costumes ? "tab_on" : "tab";
                    GUtil.SetUIButtonOnClickEvent(
                        row.Get<Button>(),
                        () =>
                        {
                            _costumes = kind;
                            ShowList(stays: false);
                        }
                    );
                }
            );
    }

    static eBadgeType BadgeOf(eBlacksmithTabType2 work) =>
        work switch
        {
            eBlacksmithTabType2.Tab_EquipmentUpgrade => eBadgeType.BlacksmithTab_Upgrade_Upgrade,
            eBlacksmithTabType2.Tab_EquipmentCompose => eBadgeType.BlacksmithTab_Upgrade_Compose,
            _ => eBadgeType.None,
        };

    /// <summary>
    /// Redraws everything outside the tabs from the current state. Pass true for stays when the
    /// same list is only updated, so the player keeps the scroll position.
    /// </summary>
    void ShowList(bool stays)
    {
        ShowCostumeKinds();
        var shown = ListsShown;
        for (var i = 0; i < lists.Transform.ChildCount; i++)
        {
            var button = lists.Transform.GetChild(i).Owner;
            button.SetActive(i < shown.Length);
            if (i < shown.Length)
                GUtil.SetUILabelText(button, "txt", GetLanguageText(Array.Find(ListNames, entry => entry.List == shown[i]).Name));
        }
        lists.Owner.Get<Grid>().Reposition();
        lists.Mark(Array.IndexOf(shown, _list));
        var items = Candidates();
        txt_none.Owner.SetActive(items.Count == 0);
        txt_none.Text = Work.TextOfEmpty(_list);
        // Read once for the row callback below. With nothing chosen they are null, which equals no
        // serial number, so no row is marked.
        var (piece, material) = (Work.Piece?.serial_number, Work.Material?.serial_number);
        list.Show(
            items,
            (row, item) =>
            {
                var cell = row.Get<BlacksmithItemSlot>();
                cell.SetInvenItemSlot(item, null, true);
                GUtilCore.SetActive(row, "chosen", item.serial_number == piece || item.serial_number == material);
            }
        );
        if (!stays)
            list.ResetPosition();
        // The figures count the whole container, not the filtered list, so they can show a full
        // bag beside an empty list.
        var container = _list is eSmithList.Collection or eSmithList.EnchantMagic_Costume
            ? ITEM_CONTAINER_CATEGORY.COLLECTIONITEM
            : ITEM_CONTAINER_CATEGORY.COMMON;
        txt_slot_count.Text = $"{ConstItem.GetInventoryItemList(container).Count} / {ConstItem.GetMaxInvenCapacity(container)}";
        btn_quality.NormalSprite = _sort == eEquipSortType.Quality ? "btn_gold" : "btn";
        btn_battle_power.NormalSprite = _sort == eEquipSortType.BattlePower ? "btn_gold" : "btn";
        btn_battle_power.Owner.SetActive(_list is not (eSmithList.EnchantMagic_Costume or eSmithList.EnchantMagic_Material));
        // The same sort value carries a different label for each group of lists.
        GUtil.SetUIButtonLabel(
            btn_battle_power,
            GetLanguageText(
                _list switch
                {
                    eSmithList.MaterialEnchant or eSmithList.Gem => "UI_Blacksmith_Enchant_MaterialType",
                    eSmithList.Equipment => "UI_Smith_SortPower",
                    _ => "UI_Smith_SortLevel",
                }
            )
        );
        // This loop runs over works rather than buttons, so subs needs at least as many children
        // as the longest row of Works, which has three.
        for (var i = 0; i < Works[tabs.Chosen].Length; i++)
            GUtilCore
                .GetChild<UIBadge>(subs.Transform.GetChild(i).Owner, "spr_badge")
                .ShowBadge(BadgeRules.IsLit(BadgeOf(Works[tabs.Chosen][i]), false));
        // On while a gem waits to be put into a socket. It must be set before the next line, which
        // reads dark.Active to decide whether there is something to clear.
        dark.SetActive(Work is GemBoard2 { AttachGemSN: > 0 });
        btn_clear.Owner.SetActive(piece != null || material != null || dark.Active);
        view.Draw(Work);
    }

    public void SelectScrollItem(ITEM_INFO item)
    {
        // On the gem board a gem is not taken at once; its popup opens first, and attaching from
        // there comes back through SetAttach.
        if (ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Gem } && Work is GemBoard2)
        {
            PopupGemInfo.Open(item, 0);
            return;
        }
        // The work answers with the list to show next, for example one of materials once a piece
        // is chosen. The scroll position is kept only if the list is the same.
        var next = Work.Take(item, _list);
        var stays = next == _list;
        _list = next;
        ShowList(stays);
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        if (Kind == eBlacksmithTabType2.Craft)
        {
            _craftCtr.Refresh(false);
            return;
        }
        // Refresh can drop the chosen piece. If that happens while the last list is shown, the
        // window goes back to the first one; the gem and UnBelong boards stay where they are.
        var had = Work.Piece != null;
        Work.Refresh();
        if (had && Work.Piece == null && _list == Work.Lists[^1])
            _list = Work is GemBoard2 or UnBelongBoard ? _list : Work.Lists[0];
        ShowList(stays: true);
    }

    /// <summary>
    /// Sets the order and does not toggle it: pressing the same button again changes nothing, and
    /// choosing a tab returns to None.
    /// </summary>
    [Callable]
    public void OnClick_Sort(eEquipSortType sort)
    {
        _sort = sort;
        ShowList(stays: false);
    }

    [Callable]
    public void OnClick_ExpandInventory() => GameUtil.ExpandInventory();

    [Callable]
    public void OnClick_Clear()
    {
        Work.Clear();
        _list = Work.Lists[0];
        ShowList(stays: false);
    }

    // ---- Sockets

    void TapSocket(SmithChoice choice)
    {
        // The order of the tests matters: a waiting gem goes into the tapped socket before
        // anything else is considered. Next come the entry for adding a socket, then a filled
        // socket, which opens its gem's popup. An empty socket is chosen and the gem list shown.
        var board = (GemBoard2)Work;
        if (board.AttachGemSN > 0)
        {
            board.Attach(choice.Id);
            ShowList(stays: true);
        }
        else if (choice.Id == GemBoard2.AddSocket)
            PopupGemSocketAdd.Open(board.Piece);
        else if (choice.Item > 0)
            PopupGemInfo.Open(board.Piece, choice.Id);
        else
        {
            board.Choose(choice.Id);
            _list = eSmithList.Gem;
            ShowList(stays: false);
        }
    }

    /// <summary>Chooses a gem from the list to be put into the item's socket; 0 clears the choice.</summary>
    public void SetAttach(long gem)
    {
        // Without a chosen piece there is no socket to fill, so the call does nothing.
        if (Work is not GemBoard2 { Piece: not null } board)
            return;
        board.SetAttach(gem);
        ShowList(stays: true);
    }

    [Callable]
    public void OnClick_AttachCancel() => SetAttach(0);
}

/// <summary>
/// Values 1 to 7 double as tab numbers in SetToggleBtn, so they must keep the order of the tabs.
/// </summary>
public enum eBlacksmithTabType2
{
    None,
    Enchant,
    ChangeStatus,
    Gem,
    Upgrade,
    Craft,
    UnBelong,
    EquipmentExchange,
    Tab_LevelUp = 10,
    Tab_Enchant,
    Tab_OptionReroll,
    Tab_Repair,
    Tab_GemAddSocket,
    Tab_GemSocketChange,
    Tab_GemLeveUp,
    Tab_GemCompose,
    Tab_EquipmentUpgrade,
    Tab_EquipmentCompose,
    Tab_EquipmentExchange,
    Tab_EnchantMagic,
}

public enum eChangeStatusType
{
    None,
    OptionReroll,
    Repair,
    MagicEnhance,
}

public enum eEnchantType
{
    None,
    LevelUp,
    Enchant,
}

public enum eMaterialType
{
    Main,
    Sub,
}

public enum eScrollType
{
    Down,
    Up,
}

public enum eUpgradeType
{
    None,
    Upgrade,
    Compose,
}
