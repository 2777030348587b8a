/*
 * Lists the costumes my hero owns by body part and shows what is worn. The controller keeps the
 * chosen tab in mTabIndex, which GetItemList filters by, and choosing a tab redraws the window.
 * SetOwnBoard must run first, since it finds the board and connects the tabs. The board redraws
 * its slots, model and switches when it is enabled and when the controller asks. The switches send
 * a request only if they differ from the state in GamePacket.
 */
namespace Vandor.Client;

/// <summary>Component of the costume tab: lists costumes by part of the body, beside my hero's 3D model.</summary>
public sealed class Costume2Controller : BaseCollectionTabController
{
    /// <summary>Index of the last tab, which lists all costumes.</summary>
    const int All = 7;

    public TabRow parts;

    Costume2Board mCostumeBoard;

    /// <summary>The chosen tab, numbered like eCostumeEquipSlotType.</summary>
    int mTabIndex = 1;

    public Costume2Board _costumeBoard => mCostumeBoard;

    public override eCollectionType GetCollectionType() => eCollectionType.Costume;

    public override void SetOwnBoard()
    {
        mCostumeBoard = GetInChildren<Costume2Board>(inactive: true);
        // TabRow counts from 0 and mTabIndex from 1, hence the shift by one here and in the
        // handler below.
        parts.Mark(mTabIndex - 1);
        parts.Chose = tab =>
        {
            mTabIndex = tab + 1;
            parentUIWnd.WndRefresh(false);
        };
    }

    /// <summary>Called whenever a tab of the window opens. If there are no costumes of the chosen kind, the first kind with some is
    /// shown.</summary>
    public override void InitProperty()
    {
        base.InitProperty();
        // The assignment inside the call stores the new part before the tab is marked: if
        // FirstCostumes returns 3, mTabIndex becomes 3 and tab 2 is marked.
        if (ConstItem.GetCostumeItemList(mTabIndex, false).Count == 0)
            parts.Mark((mTabIndex = ConstItem.FirstCostumes()) - 1);
    }

    public void ChangeTab(int tabIndex)
    {
        // InitProperty may switch to a part that has costumes, so it runs before the requested tab
        // is set; that tab then wins even if it is empty. Values outside the range are clamped: 0
        // becomes 1 and 9 becomes 7.
        InitProperty();
        mTabIndex = Math.Clamp(tabIndex, 1, All);
        parts.Mark(mTabIndex - 1);
    }

    public override void Board_Refresh()
    {
        // An inactive board is skipped, as it refreshes itself in OnEnabled.
        if (mCostumeBoard != null && mCostumeBoard.ActiveAndEnabled)
            mCostumeBoard.Refresh();
    }

    public override void SelectItem(ITEM_INFO item) => ShowPage(item);

    public static void ShowPage(ITEM_INFO item)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupCostumeInfo>(nameof(PopupCostumeInfo)).Is(out var popup))
            popup.SetItem(item);
    }

    public override List<ITEM_INFO> GetItemList(bool sort)
    {
        // While the compound panel is open, only costumes that can be compounded and aren't
        // registered are listed.
        var combines = parentUIWnd._compoundUI.Owner.Active;
        var items = ConstItem
            .GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
            .FindAll(item =>
                ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Costume }
                && GExcelTableMgr.ItemCostumeTable.TryGetData(item.item_id) is { } costume
                && (mTabIndex >= All || costume.CostumeEquipSlotType == mTabIndex)
                && (!combines || !ConstCollection.IsRegistedCollectionItem(item, -1) && ConstCollection.IsCompoundableCollectionItem(item))
            );
        // FindAll has made a new list, so sorting doesn't reorder the inventory.
        if (sort)
            items.Sort((a, b) => ConstCollection.CompareItems(a, b, parentUIWnd._filter_quality, parentUIWnd._filter_level, false));
        return items;
    }
}

/// <summary>Component that shows the worn costumes, the parts that another costume covers, and switches to hide costumes from
/// view.</summary>
public sealed class Costume2Board : Component
{
    const int Parts = 6;

    public SceneObject slots;
    public Toggle btn_hide_costume,
        btn_hide_back;
    public Label txt_hide_back;

    /// <summary>
    /// True once the model has been shown since the board was enabled; ShowModel then keeps the
    /// player's rotation.
    /// </summary>
    bool _stands;

    protected override void OnEnabled()
    {
        txt_hide_back.Text =
            $"{GetLanguageText("ItemType_Costume")} {GetLanguageText("UI_Wing_Hide")} ({GetLanguageText("ShopCategory_Costume_Back")})";
        Refresh();
    }

    protected override void OnDisabled()
    {
        _stands = false;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
    }

    public void Refresh()
    {
        ShowSlot();
        ShowModel();
        // Set from the known state, so if this triggers the click handlers, they find no
        // difference and send nothing.
        btn_hide_costume.Value = GamePacket.instance.HidesCostume;
        btn_hide_back.Value = GamePacket.instance.HidesCostumeBack;
    }

    public void ShowSlot()
    {
        // Indexed by part from 1 to 6; index 0 stays unused.
        var (worn, covered) = (new ITEM_INFO[Parts + 1], new bool[Parts + 1]);
        foreach (var item in ConstUtil.GetCurrentCostumeItemList())
        {
            // Costumes without a row or with a part outside 1 to 6 are skipped, which also keeps
            // the array index in range.
            if (
                item == null
                || GExcelTableMgr.ItemCostumeTable.TryGetData(item.item_id) is not { CostumeEquipSlotType: >= 1 and <= Parts } row
            )
                continue;
            worn[row.CostumeEquipSlotType] = item;
            // A costume never counts as covering its own part, and the or keeps what earlier
            // costumes covered. A part can be both worn and covered; it then shows its item with
            // the disable mark.
            for (var part = 1; part <= Parts; part++)
                covered[part] |= part != row.CostumeEquipSlotType && ConstItem.Covers(row, (eCostumeEquipSlotType)part);
        }
        for (var part = 1; part <= Parts; part++)
        {
            // The children of slots must be in the order of the parts, since part 1 uses child 0.
            var slot = slots.Transform.GetChild(part - 1).Owner;
            var cell = GUtilCore.GetChild<Costume2ItemSlot>(slot, "cell");
            if (worn[part] != null)
                cell.SetItemInfo(worn[part], true, false);
            else
            {
                cell.Clear();
                cell.SetIcon("MainUI_Atlas2", ConstItem.GetCostumeDefaultIconByType(part));
            }
            GUtilCore.SetActive(slot, "disable", covered[part]);
        }
    }

    /// <summary>Shows my hero from the front, and keeps the rotation when only the costume changes.</summary>
    void ShowModel()
    {
        // Read before ShowMe, so that the player's rotation can be put back after the model is
        // shown again.
        var turned = UIModelObjRenderTextureMgr.GetUIModelRotation();
        UIModelObjRenderTextureMgr.ShowMe(ConstUIModelTexPos.Key_Pos_CostumeBoard);
        UIModelObjRenderTextureMgr.SetCamPosVector3(ConstUIModelTexPos.Key_UICameraPosWing);
        if (_stands)
            UIModelObjRenderTextureMgr.SetUIModelRotation(turned);
        _stands = true;
    }

    [Callable]
    public void OnClick_HideCostume()
    {
        // Sends only a real change; when Refresh sets the switch to the current state, the two are
        // equal.
        if (btn_hide_costume.Value == GamePacket.instance.HidesCostume)
            return;
        GamePacket.instance.SendReq_CharLookHideCostume(btn_hide_costume.Value);
        GLog.Log("코스튬 감추기:" + btn_hide_costume.Value);
    }

    [Callable]
    public void OnClick_HideCostumeBack()
    {
        if (btn_hide_back.Value == GamePacket.instance.HidesCostumeBack)
            return;
        GamePacket.instance.SendReq_CharLookHideCostumeBack(btn_hide_back.Value);
        GLog.Log("코스튬 등 감추기:" + btn_hide_back.Value);
    }
}
