/*
 * Decides whether the bag holds something worth acting on: an elixir, an orb for an empty slot, a
 * loot box, or a gem or piece of equipment for the smithy. The attributed methods are
 * parameterless rules that IsLit calls, and they read the hero's lists and the game tables afresh
 * on each call. They share small tests: CanUse for requirements, HasGold and Has for costs, and
 * IsLootBox for the inventory tabs. Nothing is cached or changed here.
 */
#nullable enable
namespace Vandor.Client;

// Red dots for items in the bag that can be used, socketed or forged.
public static partial class BadgeRules
{
    /// <summary>
    /// The two limits are compared differently in IsBlacksmithExchange: a total of 19 still passes
    /// and 20 doesn't, while for one equipment type a count of 2 passes and 3 doesn't.
    /// </summary>
    const int ExchangesInAll = 19,
        ExchangesOfOne = 3;

    /// <summary>An elixir in the bag can still raise a stat.</summary>
    [Badge(eBadgeType.CharTab_Elixir, eBadgeType.MenuChar, eBadgeType.MainMenu)]
    public static bool GetIsElixirItem() =>
        GetMyCharInfo()
            ._itemList.Exists(item =>
                item.amount > 0
                && GExcelTableMgr.ItemElixirTable.IsValidData(item.item_id)
                && CanUse(item.item_id)
                && GExcelTableMgr.ItemElixirStatTable.TryGetDataListById(item.item_id) is { } stats
                && stats.Exists(stat =>
                    stat.MaxStatValue > 0
                    && GameUtil.GetClassElixirMaxStat((STAT_TYPE)stat.StatType)
                        > (GetMyCharInfo()._elixirStatList.Find(held => held.stat_type == (STAT_TYPE)stat.StatType)?.value ?? 0)
                )
            );

    /// <summary>
    /// An item_id below 1 marks an empty slot. Items without a row in the orb table yield null,
    /// which equals no orb type, so other things in the bag drop out without a separate test.
    /// </summary>
    public static bool IsEquipOrbAndSlot(ORB_INFO.ORB_TYPE orbType) =>
        ConstGem.GetOrbListByType(orbType).Exists(slot => slot.item_id < 1)
        && GetMyCharInfo()
            ._itemList.Exists(item =>
                GExcelTableMgr.ItemOrbTable.TryGetData(item.item_id)?.OrbType == (int)orbType && CanUse(item.item_id)
            );

    /// <summary>
    /// Asks by the type of the empty slot, so a usable orb of another type doesn't light the badge.
    /// </summary>
    [Badge(eBadgeType.CharTab_Orb, eBadgeType.MenuChar)]
    public static bool GetIsOrbItem() => GetMyCharInfo()._orbList.Exists(slot => slot.item_id < 1 && IsEquipOrbAndSlot(slot.orb_type));

    static bool IsLootBox(ITEM_INFO item) => GExcelTableMgr.ItemTable.TryGetData(item.item_id)?.ItemType == (int)eItemType.LootBox;

    /// <summary>
    /// Searches the whole bag but counts only boxes in the COMMON container, whereas the overload
    /// below searches the list that ConstItem gives for one tab.
    /// </summary>
    [Badge(eBadgeType.MenuInventory, eBadgeType.MainMenu)]
    public static bool GetIsInventoryRootBox() =>
        GetMyCharInfo()._itemList.Exists(item => item.item_container_category == ITEM_CONTAINER_CATEGORY.COMMON && IsLootBox(item));

    public static bool GetIsInventoryRootBox(eInvenTabType invenTabType) =>
        ConstItem.GetConsumableOtherList(invenTabType).Exists(IsLootBox);

    /// <summary>
    /// The rule lookup accepts only methods without parameters, so this tab and the four after it
    /// need a wrapper that fixes the argument.
    /// </summary>
    [Badge(eBadgeType.InventoryTab_Equipment)]
    static bool BoxesAmongEquipment() => GetIsInventoryRootBox(eInvenTabType.Equipment);

    [Badge(eBadgeType.InventoryTab_Gem)]
    static bool BoxesAmongGems() => GetIsInventoryRootBox(eInvenTabType.Gem);

    [Badge(eBadgeType.InventoryTab_Consumable)]
    static bool BoxesAmongSupplies() => GetIsInventoryRootBox(eInvenTabType.Consumable);

    [Badge(eBadgeType.InventoryTab_Other)]
    static bool BoxesAmongTheRest() => GetIsInventoryRootBox(eInvenTabType.Other);

    [Badge(eBadgeType.InventoryTab_Duration)]
    static bool BoxesThatExpire() => GetIsInventoryRootBox(eInvenTabType.Duration);

    // ---- Smithy

    /// <summary>The bag holds a gem that may be used, and an equipped item has an empty socket.</summary>
    [Badge(eBadgeType.BlacksmithTab_Gem, eBadgeType.MenuBlacksmith)]
    public static bool IsBlacksmithGem() =>
        GetMyCharInfo()
            ._itemList.Exists(item => !item.locked && ConstItem.GetItemData(item)?.ItemType == (int)eItemType.Gem && CanUse(item.item_id))
        && GetMyCharInfo()
            ._equipItemList.Exists(item =>
                ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Equipment } row
                && ConstItem.CheckItemRequirement(row)
                && item.socket_info_list.Exists(socket => socket.item_id == 0)
            );

    /// <summary>
    /// A piece counts only at exactly its maximum level, with durability left and no expiry time.
    /// The hero must meet the requirements of both the piece and its result, and must own the gold
    /// and the materials in all five slots; an unused slot has id 0 and passes in Has.
    /// </summary>
    [Badge(eBadgeType.BlacksmithTab_Upgrade_Upgrade, eBadgeType.BlacksmithTab_Upgrade, eBadgeType.MenuBlacksmith)]
    public static bool IsBlacksmithUpgrade() =>
        ConstItem
            .GetEquipmentList()
            .Exists(item =>
                item.durability != 0
                && item.expiry_time < 1
                && GExcelTableMgr.EquipmentUpgradeTable.TryGetData(item.item_id) is { } upgrade
                && ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Equipment } row
                && ConstItem.CheckItemRequirement(row)
                && CanUse(upgrade.ResultItemID)
                && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id)?.MaxEquipmentLevel == item.equipment_level
                && HasGold(upgrade.GoldCost)
                && Has(upgrade.MaterialItem, upgrade.MaterialCost)
                && Has(upgrade.MaterialItem2, upgrade.MaterialCost2)
                && Has(upgrade.MaterialItem3, upgrade.MaterialCost3)
                && Has(upgrade.MaterialItem4, upgrade.MaterialCost4)
                && Has(upgrade.MaterialItem5, upgrade.MaterialCost5)
            );

    /// <summary>
    /// An id without item data counts as not usable.
    /// </summary>
    static bool CanUse(int itemId) => ConstItem.GetItemData(itemId) is { } row && ConstItem.CheckItemRequirement(row);

    static bool HasGold(long price) => ConstItem.GetCurrency(eCurrencyType.Currency_Gold) >= price;

    /// <summary>
    /// Id 0 means that no material is needed. For any other id at least one must be owned, even if
    /// the amount is 0: with an amount of 5, owning 5 passes and 4 fails; with an amount of 0,
    /// owning none still fails.
    /// </summary>
    static bool Has(int itemId, int amount) => itemId == 0 || Owned(itemId) is > 0 and var owned && owned >= amount;

    /// <summary>
    /// Needs a maxed, composable piece below Mythic, a compose row for its equipment type and
    /// quality, a usable result and enough gold. Only then is the equipment searched for an equal
    /// piece that CanBeUsedUp accepts, so the nested search runs just for candidates. A null tab
    /// list gives false.
    /// </summary>
    [Badge(eBadgeType.BlacksmithTab_Upgrade_Compose, eBadgeType.BlacksmithTab_Upgrade, eBadgeType.MenuBlacksmith)]
    public static bool IsBlacksmithCompose() =>
        ConstItem
            .GetInvenTabSorting(eInvenTabType.Equipment)
            ?.Exists(item =>
                item.durability != 0
                && item.expiry_time < 1
                && ConstItem.GetItemData(item) is { ItemComposeable: not 0, ItemQualityType: not (int)eItemQualityType.Mythic } row
                && row.ItemType != (int)eItemType.AntiqueEquipment
                && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } equipment
                && item.equipment_level >= equipment.MaxEquipmentLevel
                && GExcelTableMgr.EquipmentComposeTable.TryGetData(equipment.EquipmentType, row.ItemQualityType) is { } compose
                && CanUse(compose.ResultItemID)
                && HasGold(compose.GoldCost)
                && ConstItem.CheckItemRequirement(row)
                && ConstItem.GetEquipmentList().Exists(second => ConstItem.IsEquipmentSame(item, second) && CanBeUsedUp(second))
            ) == true;

    /// <summary>Whether the smith can use the piece up to make an equal one better.</summary>
    static bool CanBeUsedUp(ITEM_INFO item) =>
        !item.locked
        && !ConstItem.HasGem(item)
        && ConstItem.GetItemData(item) is { } row
        && ConstItem.CheckItemRequirement(row)
        && TabUpgrade.IsFinished(item, row);

    /// <summary>
    /// The total over the limit ends the check before any item is looked at. After that, one usable
    /// piece whose equipment type is still under its own limit is enough.
    /// </summary>
    [Badge(eBadgeType.BlacksmithTab_Exchange, eBadgeType.MenuBlacksmith)]
    public static bool IsBlacksmithExchange() =>
        ZekoSessionMgr._Nation == GameServiceNation.KR // The tab is hidden in other nations, so the player couldn't clear the dot.
        && GameUtil.GetItemExchangeInfoCount(0) <= ExchangesInAll
        && ConstItem
            .GetEquipmentList()
            .Exists(item =>
                ConstItem.GetItemData(item) is { } row
                && row.ItemType != (int)eItemType.Equipment
                && ConstItem.CheckItemRequirement(row)
                && GameUtil.GetItemExchangeInfoCount(ConstItem.GetEquipmentType(row)) < ExchangesOfOne
            );
}
