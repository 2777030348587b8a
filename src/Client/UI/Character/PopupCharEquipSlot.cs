/*
 * Shows one hero between his equipment slots, mine through ShowMyUICharModel or another player's
 * through ShowUIOtherCharModel. Both look up the slots, set _isMine and mItemInfoList, place the
 * popup, load the 3D model, and fill icons and stats. From then on _isMine decides how ItemAt
 * matches items to slots and whether PopupRefresh does anything. The 3D model is shared, so my
 * hero gives way while another player's page is open, and OnDisabled turns the model off.
 */
namespace Vandor.Client;

/// <summary>Popup with a hero's 3D model between the equipped items, shown beside the bag, the character window and another player's page.
/// It opens and closes with them, and the back key ignores it.</summary>
public sealed class PopupCharEquipSlot : BasePopup
{
    public SceneObject CharEquip,
        EquipPreset;
    public StatBaseInfo mStatBaseInfo;
    public Toggle btn_hide_helmet;
    public Button btn_preset_00,
        btn_preset_01;

    const float BesideWindow = -396,
        InPopup = -240,
        Lower = -16;

    // Panel depths above the texture of the 3D model, whose own depth comes from its table row.
    const int OverWindow = 40,
        OverPopup = 4;

    /// <summary>
    /// Child paths with the equipment type as index; entry 0 is only a filler. Placeholders follows
    /// the same order, so a new type needs an entry in both arrays.
    /// </summary>
    static readonly string[] Slots =
    [
        "",
        "LEFT/item_slot_weapon",
        "RIGHT/item_slot_helm",
        "RIGHT/item_slot_body_armor",
        "RIGHT/item_slot_gloves",
        "RIGHT/item_slot_boots",
        "LEFT/item_slot_necklace",
        "LEFT/item_slot_ring",
        "LEFT/item_slot_bracelet",
        "LEFT/item_slot_earring",
        "RIGHT/item_slot_belt",
    ];
    static readonly string[] Placeholders =
    [
        "",
        "weapon",
        "helm",
        "armor",
        "gloves",
        "boots",
        "necklace",
        "ring",
        "bracelet",
        "earring",
        "belt",
    ];

    /// <summary>
    /// Filled by CreateUI from index 1 on. Entry 0 stays null, so loops must start at 1.
    /// </summary>
    readonly ItemSlotEquip[] mEquipDict = new ItemSlotEquip[Slots.Length];
    List<ITEM_INFO> mItemInfoList = [];
    /// <summary>
    /// _isMine tells whose hero is on show. _marks is true only while PopupRefresh itself sets the
    /// helmet switch.
    /// </summary>
    bool _isMine,
        _marks;

    public static PopupCharEquipSlot Find() => PopupUIWnd.TryGetPopupUI<PopupCharEquipSlot>(nameof(PopupCharEquipSlot));

    void CreateUI()
    {
        // Both Show methods call this first, and the guard keeps later calls from searching the
        // children again.
        if (isCreatedOrSet())
            return;
        for (var type = 1; type < Slots.Length; type++)
            mEquipDict[type] = GUtilCore.GetChild<ItemSlotEquip>(CharEquip, Slots[type]);
    }

    protected override void OnDisabled() => UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();

    public static void Hide()
    {
        if (PopupUIWnd.Existing(nameof(PopupCharEquipSlot)).Is(out var popup))
            popup.SetActive(false);
    }

    void Place(float x, int depth, SceneObject popup)
    {
        Transform.LocalPosition = new(x, Lower, 0);
        var panel = Get<Panel>();
        (panel.Depth, panel.Among) = (depth, popup == null ? null : popup.Get<Panel>());
        Owner.SetActive(true);
    }

    // ---- The hero on show

    /// <summary>Shows my hero. The table row with the given key sets the position of his 3D model.</summary>
    public void ShowMyUICharModel(string keyName)
    {
        // Another player's page in front of the window needs the 3D model.
        if (GetCurrentPlayer() == null || PopupUIWnd.Existing(nameof(PopupCharReference)).Is(out var other) && other.Active)
            return;
        CreateUI();
        // Read before _isMine is overwritten and Place activates the popup, or it would be true
        // each time. A rotation is worth keeping only if my own hero was already on show.
        var wasShown = Owner.Active && _isMine;
        (_isMine, mItemInfoList) = (true, ConstItem.GetCurrentEquipItemList());
        Place(BesideWindow, OverWindow, null);
        EquipPreset.SetActive(true);
        ShowHelmetSwitch(true);
        // Read before ShowMe and written back after it, so that a redraw of the window doesn't
        // undo the player's turning of the model.
        var turned = UIModelObjRenderTextureMgr.GetUIModelRotation();
        UIModelObjRenderTextureMgr.ShowMe(keyName, forceHideCostume: true);
        if (wasShown)
            UIModelObjRenderTextureMgr.SetUIModelRotation(turned);
        // Has to come after _isMine is set and Place has activated the popup, because PopupRefresh
        // returns at once without either.
        PopupRefresh();
    }

    void ShowHelmetSwitch(bool isShown)
    {
        btn_hide_helmet.Owner.SetActive(isShown);
    }

    public void ShowUIOtherCharModel(CHAR_EXTERIOR_INFO other)
    {
        CreateUI();
        (_isMine, mItemInfoList) = (false, other.equipment_item_list);
        Place(InPopup, OverPopup, PopupUIWnd.Existing(nameof(PopupCharReference)));
        EquipPreset.SetActive(false);
        ShowHelmetSwitch(false);
        var classId = other.basic_info.char_class;
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(
            ConstUIModelTexPos.Key_UICameraPosDefault,
            new(ConstUIModelTexPos.Key_Pos_CharRefrence, classId)
        );
        UIModelObjRenderTextureMgr.LoadUICharModel(classId, other.equipment_item_list, null, new(), other.costume_item_list);
        UIModelObjRenderTextureMgr.SetUIModelRotation(ConstUIModelTexPos.Key_UIModelRotCharEquip);
        // Called directly, since PopupRefresh ignores another hero. His stats likewise come from
        // the data passed in, not from my own records.
        ShowEquipIcon();
        mStatBaseInfo.UpdateOtherPlayerStat(other.extra_stat_list);
    }

    public override void PopupRefresh()
    {
        // Another hero's stats don't change while the popup is open.
        if (!_isMine || !Owner.Active)
            return;
        // Read again because this also runs on its own, after my equipment may have changed.
        mItemInfoList = ConstItem.GetCurrentEquipItemList();
        ShowEquipIcon();
        mStatBaseInfo.UpdateMyPlayerStat();
        // Setting Value can trigger the toggle's handler as a click would. While _marks is true,
        // OnClick_HideHelmet sends nothing.
        _marks = true;
        btn_hide_helmet.Value = GamePacket.instance.HidesHelmet;
        _marks = false;
        SetActiveEquipPresetNum(GetMyCharInfo()._MyNetPlayerInfo._equipSetActiveNum);
    }

    void ShowEquipIcon()
    {
        for (var type = 1; type < Slots.Length; type++)
        {
            var slot = mEquipDict[type];
            // Cleared first because the branch for an empty slot sets only an icon, and the
            // details of a removed item would otherwise remain.
            slot.Clear();
            // For my hero an item needs an equipment link with this slot in the active set; for
            // another hero only the first link of an item counts. If several items match, the last
            // in the list wins.
            if (ItemAt(type) is { } item)
                slot.SetItemInfo(item, _isMine, _isMine);
            else
                slot.SetIcon("MainUI_Atlas2", "01_base_equip_" + Placeholders[type]);
        }
    }

    /// <summary>The item in an equipment slot. Both of my equipment sets may hold the same ring in different slots, so the active set
    /// decides.</summary>
    ITEM_INFO ItemAt(int type) =>
        mItemInfoList.FindLast(item =>
            item != null
            && (
                _isMine
                    ? item.symboliclink_info_list.Exists(link =>
                        link.symboliclink_category == SYMBOLICLINK_CATEGORY.EQUIPMENT
                        && link.slot == type
                        && link.index == GetMyCharInfo()._MyNetPlayerInfo._equipSetActiveNum
                    )
                    : item.symboliclink_info_list is [var first, ..] && first.slot == type
            )
        );

    /// <summary>
    /// A number other than 0 and 1 leaves both buttons unmarked.
    /// </summary>
    void SetActiveEquipPresetNum(int activeNum) =>
        (btn_preset_00.NormalSprite, btn_preset_01.NormalSprite) = (activeNum == 0 ? "tab_on" : "tab", activeNum == 1 ? "tab_on" : "tab");

    // ---- Clicks

    [Callable]
    public void OnClick_EquipSlot(eEquipmentType equipmentType)
    {
        // An empty slot, or an item without a table row, ignores the click. For another hero his
        // whole item list goes along; for mine it is null.
        if (ItemAt((int)equipmentType) is { } item && GExcelTableMgr.ItemTable.TryGetData(item.item_id) is { } row)
            GameUtil.ShowPopupItemInfo(item, row, _isMine, _isMine ? null : mItemInfoList);
    }

    [Callable]
    public void OnClick_HideHelmet()
    {
        // The comparison also stops a request when the switch already agrees with the stored
        // setting.
        if (!_marks && btn_hide_helmet.Value != GamePacket.instance.HidesHelmet)
            GamePacket.instance.SendReq_CharLookHideHelmet(btn_hide_helmet.Value);
    }

    [Callable]
    public void OnClick_EquipPreset(int number)
    {
        // The button is marked at once, without waiting for the server. The next PopupRefresh sets
        // the mark again from the set that is really active.
        SetActiveEquipPresetNum(number);
        if (GetMyCharInfo()._MyNetPlayerInfo._equipSetActiveNum != number)
            GamePacket.instance.SendReq_Swap_EquipmentItem(number);
    }
}
