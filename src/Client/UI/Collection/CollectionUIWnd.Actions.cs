/*
 * Handles the clicks in the collection window: equipping items, buying slots, changing filters,
 * and opening the panels for leveling up and combining. Handlers that equip or remove items check
 * the selection or slot and then send a request through Server; they don't edit the items
 * themselves. Filter and panel handlers change the window's state and call WndRefresh. CanPlace is
 * the common test for equipping the selected item, used by OnClick_Equip and OnClick_Slot, while
 * OnClick_AutoEquip filters its candidates itself.
 */
namespace Vandor.Client;

// Clicks, and the requests that they send.
public sealed partial class CollectionUIWnd
{
    const int MageTower = 3;

    static GamePacket Server => GamePacket.instance;

    static void SayItIsFood() =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_Collection_GrowMaterial_Equip_Hint_Title",
            "UI_Collection_GrowMaterial_Equip_Hint",
            eMsgBoxType.Ok
        );

    /// <summary>Whether the chosen item may be equipped. Shows a message if it is only material for leveling up.</summary>
    bool CanPlace()
    {
        // The wrong class, a missing table row and expiry fail silently; only material gets a
        // message.
        if (
            ConstItem.GetItemData(mSelectItemInfo) is not { } row
            || !IsForMyClass(row.RequireClassID)
            || GExcelTableMgr.ItemCollectionTable.TryGetData(row.ItemID) is not { } collection
        )
            return false;
        if (collection.IsGrowMaterial > 0)
        {
            SayItIsFood();
            return false;
        }
        return !ConstItem.isExpiryItem(mSelectItemInfo);
    }

    [Callable]
    public void OnClick_Equip()
    {
        if (!CanPlace())
            return;
        if (ConstCollection.IsRegistedCollectionItem(mSelectItemInfo, -1))
        {
            Server.SendReq_DetachCollectionItem(mSelectItemInfo.serial_number);
            return;
        }
        // FirstOrDefault gives 0 both if slot 0 is free and if no slot is, and ItemIn(0) tells the
        // two apart below. With slots 0 and 1 taken and 2 free it gives 2.
        var free = Enumerable.Range(0, Slots).FirstOrDefault(IsFree);
        // With no free slot the item replaces the leader in slot 0, who must be unsummoned first.
        if (free == 0 && ItemIn(0) is { } leader && ConstCollection.IsCalledCollectionItem(leader))
            Server.SendReq_CallCollectionItem(false, leader.serial_number);
        Server.SendReq_AttachCollectionItem(mSelectItemInfo.serial_number, free);
    }

    /// <summary>Fills all free slots with the best items that aren't equipped yet.</summary>
    [Callable]
    public void OnClick_AutoEquip()
    {
        // GetItemList applies the window's current filters, so an item hidden by a filter isn't
        // equipped either.
        var candidates = mCurTabController
            .GetItemList(true)
            .FindAll(item =>
                !ConstCollection.IsRegistedCollectionItem(item, -1)
                && !ConstCollection.IsCollectionInDispatchMission(item)
                && GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) is { IsGrowMaterial: < 1 }
                && ConstItem.GetItemData(item) is { } row
                && ConstItem.CheckItemRequirement(row)
                && !ConstItem.isExpiryItem(item)
            );
        // Each key counts only when those before it are equal: quality 4 at level 0 comes before
        // quality 3 at level 10. The serial number settles ties between like items, so the order
        // doesn't depend on the inventory's.
        var best = new Queue<ITEM_INFO>(
            candidates
                .OrderByDescending(item => ConstItem.GetItemData(item).ItemQualityType)
                .ThenByDescending(item => item.equipment_level)
                .ThenByDescending(ConstItem.GetBattlePowerByItemInfo)
                .ThenBy(item => item.item_id)
                .ThenBy(item => item.serial_number)
        );
        // The order of the tests picks the notice: no candidate, then no free slot, where a locked
        // slot changes the text. Wings use slot 0 only. For the others an item leaves the queue
        // only for a free slot, so the best goes to the lowest one; 3 free slots and 2 items send
        // 2 requests.
        if (best.Count == 0)
            GameMsgCore.Notice("UI_Collection_NobodyElse");
        else if (!Enumerable.Range(0, Slots).Any(IsFree))
            GameMsgCore.Notice(Enumerable.Range(0, Slots).Any(IsShut) ? "UI_Collection_OpenPlace" : "UI_Collection_NoPlace");
        else if (mCurCollectionType == CategoryType.Wing)
        {
            if (ConstCollection.GetRegistedCollectionItem(eItemType.Wing, 0) == null)
                Server.SendReq_AttachCollectionItem(best.Peek().serial_number, 0);
            else
                GameMsgCore.Notice("UI_Collection_NoPlace");
        }
        else
            for (var slot = 0; slot < Slots; slot++)
                if (IsFree(slot) && best.TryDequeue(out var item))
                    Server.SendReq_AttachCollectionItem(item.serial_number, slot);
        UpdateScrollItems();
    }

    void OnClick_Slot(int slot)
    {
        // Unlike OnClick_Equip, this uses the clicked slot and doesn't replace: a taken slot is
        // emptied, and only a free one gets the selected item.
        if (IsShut(slot))
            AskForSlot();
        else if (ItemIn(slot) is { } item)
            Server.SendReq_DetachCollectionItem(item.serial_number);
        else if (mSelectItemInfo != null && CanPlace())
            Server.SendReq_AttachCollectionItem(mSelectItemInfo.serial_number, slot);
    }

    /// <summary>Asks whether to buy the next slot; slots open in order, whichever locked one was clicked.</summary>
    void AskForSlot()
    {
        // Type and category are kept in locals, so a confirmed purchase is for the tab on which it
        // was asked, even if the player has changed tabs. The slot size is read only after the
        // yes, so it includes slots opened meanwhile.
        var type = CategoryToItemType(mCurCollectionType);
        var category = ConstCollection.ItemTypeToSymboliclinkCategory(type);
        PopupCurrencyMsgBox.ShowPopup(
            $"{ConstCollection.ItemTypeToString(type)} {GetLanguageText("UI_Collection_EquipSlot_Buy_Title")}",
            GetLanguageText("UI_Collection_EquipSlot_Buy"),
            GetLanguageText("UI_Collection_EquipSlot_Buy_Desc"),
            eMsgBoxType.YesNo,
            new Dictionary<int, long>
            {
                [(int)ConstDataMgr.GetDesignerConfigValue("ItemCollectionEquipSlotOpenCurrency", 0)] = (long)
                    ConstDataMgr.GetDesignerConfigValue("ItemMountEquipSlotOpenCost", 0),
            },
            (_, isYes) =>
            {
                if (isYes)
                    Server.SendReq_UnlockCollectionItemSlot(category, ConstCollection.GetCollectionItemSlotSize(category));
            }
        );
    }

    [Callable]
    public void OnClick_ItemLock()
    {
        if (mSelectItemInfo != null)
            Server.SendReq_LockItem(mSelectItemInfo.serial_number, !mSelectItemInfo.locked, ITEM_CONTAINER_CATEGORY.COLLECTIONITEM);
    }

    [Callable]
    public void OnClick_RemoveItem()
    {
        if (mSelectItemInfo != null)
            PopupHasPeriodItem.Remove(mSelectItemInfo);
    }

    [Callable]
    public void OnClick_UnBelong()
    {
        if (mSelectItemInfo == null)
            return;
        // An item without an expiry time goes to the blacksmith; a timed one gets the extension
        // popup if it can be extended, and otherwise nothing happens.
        if (mSelectItemInfo.expiry_time < 1)
            BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.UnBelong, mSelectItemInfo.serial_number, eSmithList.Collection);
        else if (ConstItem.isExtendableItem(mSelectItemInfo))
            PopupItemExtension.Ask([mSelectItemInfo]);
    }

    // ---- Costumes

    [Callable]
    public void OnClick_Costume_Shop() => PopupTopMenu.OpenShopPage(130000000);

    [Callable]
    public void OnClick_Costume_AutoUnequip()
    {
        if (ConstUtil.GetCurrentCostumeItemList().Count == 0)
            GameMsgCore.Notice("UI_Costume_NoneWorn");
        // The array is a copy, so the loop holds if the worn list changes while the requests go
        // out. The pattern skips null entries as well as those with serial number 0.
        foreach (var item in ConstUtil.GetCurrentCostumeItemList().ToArray())
            if (item is { serial_number: > 0 })
                Server.SendReq_DetachCostumeItem(item.serial_number);
    }

    [Callable]
    public void OnClick_MagicEnhance() =>
        BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_EnchantMagic, 0, eSmithList.EnchantMagic_Costume);

    // ---- Sorting and filters

    [Callable]
    public void OnClick_FilterLevel()
    {
        if (_marks)
            return;
        mFilter_Level = btn_level.Value;
        WndRefresh(false);
    }

    [Callable]
    public void OnClick_FilterQuality()
    {
        if (_marks)
            return;
        mFilter_Quality = btn_quality.Value;
        WndRefresh(false);
    }

    [Callable]
    public void OnClick_FilterChangeform()
    {
        // Steps through 0, 1, 2, 3 and back to 0, where IsListed doesn't filter by shape.
        mFilter_ChangeformType = (mFilter_ChangeformType + 1) % 4;
        WndRefresh(false);
    }

    // ---- Help popups

    [Callable]
    public void OnClick_InfoButton()
    {
        var type = CategoryToItemType(mCurCollectionType);
        if (PopupUIWnd.TryGetPopupUI<PopupCollectionBonusStat>(nameof(PopupCollectionBonusStat)).Is(out var popup))
            popup.SetStatList(
                ConstCollection.GetCollectionItemBonusStat(type),
                StringFormatKey("UI_Collection_EquipStat_Title", ConstCollection.ItemTypeToString(type)),
                GetLanguageText("UI_Collection_Level_Hint"),
                -1
            );
    }

    [Callable]
    public void OnClick_QustionButton()
    {
        // The text keys contain the name of the current category, so each category with slots
        // needs texts under its exact enum name; for Mount the second key is
        // UI_Collection_Mount_Equip_Hint.
        if (HasSlots && PopupUIWnd.TryGetPopupUI<PopupDescription>(nameof(PopupDescription)).Is(out var popup))
            popup.Show(
                GetLanguageText($"UI_Collection_{mCurCollectionType}_Equip_Hint_Title"),
                GetLanguageText($"UI_Collection_{mCurCollectionType}_Equip_Hint")
            );
    }

    // ---- Leveling up and combining

    [Callable]
    public void OnClick_OpenLevelUpMenu()
    {
        // The tab's IsListed looks at whether the panel is active and which item it holds, so both
        // are set before the refresh.
        _levelUpUI.Owner.SetActive(true);
        _levelUpUI.SetItem(mSelectItemInfo);
        WndRefresh(true);
    }

    [Callable]
    public void OnClick_OpenCompoundMenu() => SelectCompound(mSelectItemInfo);

    /// <summary>Opens the combining panel with an item; also called by the popup about a costume.</summary>
    [Callable]
    public void SelectCompound(ITEM_INFO item)
    {
        // The candidates change twice: opening the panel limits them to items that can be
        // combined, and choosing the main item limits them to its quality. That's why a refresh
        // follows each step.
        _compoundUI.Owner.SetActive(true);
        WndRefresh(true);
        _compoundUI.SelectItem(item);
        WndRefresh(true);
    }

    [Callable]
    public void OnClick_LevelUp_AutoSelect() => PopupCollectionAutoSelect.Open();

    [Callable]
    public void OnClick_LevelUp_AutoUnselect()
    {
        if (IsFeeding)
            _levelUpUI.ClearItems();
    }

    [Callable]
    public void OnClick_NoCollection_GoShop()
    {
        // Wings lead to the dungeon window, the other cases to a shop page each. A category
        // without a case does nothing.
        switch (mCurCollectionType)
        {
            case CategoryType.Wing:
                DungeonUIWnd.OpenAt(MageTower, 0, 0);
                break;
            case CategoryType.Mount:
                PopupTopMenu.OpenShopPage(160000000);
                break;
            case CategoryType.Pet:
                PopupTopMenu.OpenShopPage(170000000);
                break;
            case CategoryType.Changeform:
                PopupTopMenu.OpenShopPage(180000000);
                break;
        }
    }
}
