/*
 * Shows the bag or the companions in a grid, next to the worn gear, the stats and the details of
 * the chosen thing, and sends requests to use or sell it. WndRefresh redraws it all from the
 * character's data and ends with ShowChosen; opening the window, changing the tab and choosing a
 * thing set _tab or _chosen and then call it. The buttons act on _chosen. They only send requests
 * and don't change the item list here, so a later WndRefresh has to show the result.
 */
namespace Vandor.Client;

/// <summary>What I carry and wear, and what that makes of me.</summary>
public sealed class InventoryUIWnd : BaseUIWnd
{
    static readonly STAT_TYPE[] Shown =
    [
        STAT_TYPE.BattlePower,
        STAT_TYPE.MaxHP,
        STAT_TYPE.MaxMP,
        STAT_TYPE.Damage,
        STAT_TYPE.Armor,
        STAT_TYPE.MoveSpeed,
    ];
    static readonly string[] Tabs = ["UI_Inven_All", "UI_Inven_Equip", "UI_Inven_Other"];

    public SceneObject tabs,
        grid,
        worn,
        stats,
        detail,
        hint;
    public Label txt_slots,
        txt_name,
        txt_type,
        txt_desc,
        txt_use;
    public Sprite spr_item,
        spr_back;
    public Button btn_use,
        btn_sell;

    const int Companions = 3,
        PerLine = 9,
        Lines = 4,
        BelowName = 22,
        BelowFacts = 4;

    /// <summary>
    /// 0 lists the whole bag except worn things, 1 its equipment, 2 the rest and 3 the companions.
    /// </summary>
    int _tab;
    /// <summary>
    /// Serial number of the chosen thing, 0 for none. It is looked up anew at each use, so it may
    /// outlive the item.
    /// </summary>
    long _chosen;

    static FullCharInfo My => ConstUtil.GetMyCharInfo();

    protected override void OnEnabled()
    {
        _chosen = 0;
        WndRefresh();
    }

    [Callable]
    public void SetTab(int tab)
    {
        (_tab, _chosen) = (tab, 0);
        WndRefresh();
    }

    public override void WndRefresh()
    {
        // A hidden window can skip the work, because OnEnabled redraws it when it opens.
        if (!Owner.ActiveInHierarchy)
            return;
        // Worn things are still in this list, so they count as used slots although the grid leaves
        // them out.
        var bag = My._itemList.Where(item => item.item_container_category == ITEM_CONTAINER_CATEGORY.COMMON).ToList();
        // Things without a table row are left out, since sorting reads it. In the bag, IsEquipment
        // is compared with _tab == 1, so tab 1 keeps equipment and tab 2 what isn't. Descending
        // order puts true first, so equipment leads on tab 0.
        var listed =
            _tab == Companions
                ? ConstItem
                    .GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
                    .Where(item => Row(item) != null)
                    .OrderBy(item => Row(item).ItemType)
                    .ThenBy(item => item.item_id)
                    .ToList()
                : bag.Where(item => Row(item) != null && !IsWorn(item) && (_tab == 0 || IsEquipment(item) == (_tab == 1)))
                    .OrderByDescending(IsEquipment)
                    .ThenByDescending(item => Row(item).ItemQualityType)
                    .ThenBy(item => item.item_id)
                    .ToList();
        // Empty places show that there is room.
        while (listed.Count < PerLine * Lines || listed.Count % PerLine != 0)
            listed.Add(null);
        // The list now has at least 36 places and whole lines of 9: 20 things are filled up to 36,
        // and 40 up to 45. Null stands for an empty place, so Fill and Choose have to accept it.
        GUtil.FillRows(grid, listed, Fill);
        for (var tab = 0; tab < tabs.Transform.Children.Count; tab++)
            tabs.Transform.Children[tab].Owner.Get<Button>().NormalSprite = tab == _tab ? "tab_on" : "tab";
        txt_slots.Text = ConstUtil.StringFormatKey(
            "UI_Inven_Slots",
            bag.Count,
            My._itemContainerList.Find(box => box.item_container_category == ITEM_CONTAINER_CATEGORY.COMMON)?.available_slot_size ?? 60
        );
        foreach (var place in worn.Transform.Children)
        {
            // The children of worn must be named worn_ plus a number: worn_3 gives slot 3, and
            // int.Parse throws if no number follows.
            var slot = int.Parse(place.Name["worn_".Length..], System.Globalization.CultureInfo.InvariantCulture);
            var item = ConstItem.GetItemInfoByEquipmentType(slot);
            Fill(place.Owner, item);
            GUtilCore.SetActive(place.Owner, "empty", item == null);
            // Comes after Fill, which has set a tip with no text for an empty place.
            if (item == null)
                HoverTip.Set(place.Owner, () => ConstUtil.GetLanguageText($"EquipmentType_{slot}"));
        }
        GUtil.FillRows(
            stats,
            Shown,
            (row, type) =>
            {
                GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText($"Stat_{type}"));
                GUtil.SetUILabelText(row, "txt_value", GUtilCore.NumberToCommaTextF1(My.GetStatValue(type)));
            }
        );
        ShowChosen();
    }

    static TData_Item Row(ITEM_INFO item) => GExcelTableMgr.ItemTable.TryGetData(item.item_id);

    static bool IsEquipment(ITEM_INFO item) => GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) != null;

    static bool IsWorn(ITEM_INFO item) =>
        item.symboliclink_info_list.Exists(link => link.symboliclink_category == SYMBOLICLINK_CATEGORY.EQUIPMENT);

    static bool IsCompanion(ITEM_INFO item) => item.item_container_category == ITEM_CONTAINER_CATEGORY.COLLECTIONITEM;

    /// <summary>
    /// A companion is in use if it is registered or is the shape the player has now. The second
    /// test gives false without a player or a shape.
    /// </summary>
    static bool IsInUse(ITEM_INFO item) =>
        IsCompanion(item)
        && (
            ConstCollection.IsRegistedCollectionItem(item, -1)
            || ConstUtil.GetCurrentPlayer() is var me && me != null && me._itemInfoChangeform?.serial_number == item.serial_number
        );

    /// <summary>Mounts, pets, wings and costumes are put on and off, a shape is taken.</summary>
    static void UseCompanion(ITEM_INFO item)
    {
        // The state decides the request: what is in use is taken off, the rest is put on. A shape
        // has one request for both, told apart by its first argument.
        var (inUse, ask) = (IsInUse(item), GamePacket.instance);
        switch ((eItemType)Row(item).ItemType)
        {
            case eItemType.Changeform:
                ask.SendReq_CallCollectionItem(!inUse, item.serial_number);
                break;
            case eItemType.Costume:
                if (inUse)
                    ask.SendReq_DetachCostumeItem(item.serial_number);
                else
                    ask.SendReq_AttachCostumeItem(item.serial_number);
                break;
            default:
                if (inUse)
                    ask.SendReq_DetachCollectionItem(item.serial_number);
                else
                    ask.SendReq_AttachCollectionItem(item.serial_number, 0);
                break;
        }
    }

    void Fill(SceneObject cell, ITEM_INFO item)
    {
        var slot = cell.Get<ItemSlotEquip>();
        slot.SetItemInfo(item, true, true);
        if (item != null && IsInUse(item))
            slot.SetItemCountText(ConstUtil.GetLanguageText("UI_Inven_InUse"));
        GUtilCore.SetActive(cell, "chosen", item != null && item.serial_number == _chosen);
        GUtilCore.SetActive(cell, "spr_updown", item != null && ConstItem.IsBetterThanWorn(item));
        // The handler holds the item of this drawing, so it is set again at each refresh, when the
        // cell may show another thing.
        GUtil.SetUIButtonOnClickEvent(cell.Get<Button>(), () => Choose(item));
        HoverTip.Set(
            cell,
            () =>
                item == null ? ""
                : Facts(item) is { Length: > 0 } facts ? $"{ConstItem.GetItemColorName(Row(item))}\n{facts}"
                : ConstItem.GetItemColorName(Row(item))
        );
    }

    /// <summary>The second click on a thing does what its button does.</summary>
    void Choose(ITEM_INFO item)
    {
        if (item == null)
            return;
        if (_chosen == item.serial_number)
        {
            OnClick_Use();
            return;
        }
        _chosen = item.serial_number;
        WndRefresh();
    }

    void ShowChosen()
    {
        // Once the chosen thing is gone, for example sold, the lookup gives nothing and the hint
        // takes the place of the details.
        var item = ConstItem.GetItemInfoBySN(_chosen);
        var row = item == null ? null : Row(item);
        detail.SetActive(row != null);
        hint.SetActive(row == null);
        if (row == null)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_item, row.IconAtlas, row.IconSprite);
        spr_back.SpriteName = $"03_item_bg_0{row.ItemQualityType}";
        txt_name.Text = ConstUtil.GetLanguageText(row.Name);
        var equipment = GExcelTableMgr.ItemEquipmentTable.TryGetData(row.ItemID);
        txt_type.Text = Facts(item);
        txt_desc.Text =
            (GearFacts.WhyNot(row) is { Length: > 0 } reason ? reason + "\n" : "") + ConstUtil.GetLanguageText(row.Descriptions);
        // Without facts the description moves up from 4 to 22, so that the empty line leaves no
        // gap.
        txt_desc.Transform.LocalPosition = txt_desc.Transform.LocalPosition with { Y = txt_type.Text.Length == 0 ? BelowName : BelowFacts };
        btn_use.Owner.SetActive(equipment != null || IsCompanion(item) || IsUsable(row));
        txt_use.Text = ConstUtil.GetLanguageText(
            IsCompanion(item)
                ? row.ItemType == (int)eItemType.Changeform
                    ? "UI_Item_Use"
                    : IsInUse(item)
                        ? "UI_Item_Unequip"
                        : "UI_Item_Equip"
                : equipment == null
                    ? "UI_Item_Use"
                    : IsWorn(item)
                        ? "UI_Item_Unequip"
                        : "UI_Item_Equip"
        );
        btn_use.Interactable = ConstItem.CheckItemRequirement(row);
        // Selling is offered if the table allows it and the thing is neither worn, in use nor
        // locked.
        btn_sell.Owner.SetActive(row.IsSellable == 1 && !IsWorn(item) && !IsInUse(item) && !item.locked);
    }

    // What can be drunk, read or opened.
    static bool IsUsable(TData_Item row) =>
        ConstItem.IsItemPotionTable(row)
        || row.ItemType == (int)eItemType.Elixir
        || GExcelTableMgr.ItemTreasureBoxTable.IsValidData(row.ItemID)
        || GExcelTableMgr.ItemConsumable.TryGetData(row.ItemID) is { ConsumableType: (int)eConsumableType.Experence };

    /// <summary>
    /// A companion's options come on separate lines and are joined into one with two spaces between
    /// them. Other things without a row in the equipment table give an empty text, and callers test
    /// its length to leave the line out.
    /// </summary>
    static string Facts(ITEM_INFO item) =>
        IsCompanion(item)
            ? $"[8fe08a]{string.Join("  ", ConstItem.GetEquipmentOptionToString(item).Split('\n', StringSplitOptions.RemoveEmptyEntries))}[-]"
        : GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } row ? GearFacts.Of(row, !IsWorn(item))
        : "";

    /// <summary>
    /// The order of the cases matters: companions and elixirs have requests of their own and are
    /// taken out before the test for equipment, whose other branch sends a plain use request.
    /// Equipment is put on or taken off by whether it is worn now.
    /// </summary>
    [Callable]
    public void OnClick_Use()
    {
        if (ConstItem.GetItemInfoBySN(_chosen) is not { } item)
            return;
        if (IsCompanion(item))
            UseCompanion(item);
        else if (Row(item) is { ItemType: (int)eItemType.Elixir })
            GameUtil.ItemElixirUseCheck(item.item_id);
        else if (!IsEquipment(item))
        {
            if (IsUsable(Row(item)))
                GamePacket.instance.SendReq_UseItem(_chosen, 1, item.item_container_category);
        }
        else if (IsWorn(item))
            GamePacket.instance.SendReq_DetachEquipmentItem(_chosen);
        else
            GamePacket.instance.SendReq_AttachEquipmentItem(_chosen);
    }

    [Callable]
    public void OnClick_Sell()
    {
        if (ConstItem.GetItemInfoBySN(_chosen) is not { } item || Row(item) is not { } row)
            return;
        var text = ConstUtil.StringFormatKey(
            "UI_Item_SellAsk",
            ConstUtil.GetLanguageText(row.Name),
            GUtilCore.NumberToCommaText(ConstItem.GetItemSellPrice(item.serial_number))
        );
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_Item_Sell"),
            text,
            eMsgBoxType.YesNo,
            (_, yes) =>
            {
                // Nothing is sent until the player agrees. The request names the item's whole
                // amount, so a stack of 20 is sold at once.
                if (yes)
                    GamePacket.instance.SendReq_SellItem([
                        new ITEM_AMOUNT
                        {
                            serial_number = item.serial_number,
                            item_id = item.item_id,
                            amount = item.amount,
                        },
                    ]);
            }
        );
    }
}
