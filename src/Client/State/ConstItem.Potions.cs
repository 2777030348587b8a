#nullable enable
namespace Vandor.Client;

// Potions and their quick slots.
public static partial class ConstItem
{
    const int BOOSTER_ITEM = 2100310,
        BOOSTER_EFFECT = 313100,
        PEACE_EFFECT = 314000,
        BOOSTER_MAX_LEFT = 9 * HOUR_TO_SECOND;

    static int PotionTypeOf(int itemId) => GExcelTableMgr.ItemPotionTable.TryGetData(itemId)?.PotionType ?? 0;

    public static bool IsItemPotionTable(TData_Item itemData) =>
        itemData is { ItemType: (int)eItemType.Potion } && GExcelTableMgr.ItemPotionTable.GetData(itemData.ItemID) != null;

    public static bool IsItemPotion(TData_Item itemData) =>
        IsItemPotionTable(itemData) && (ePotionType)PotionTypeOf(itemData.ItemID) is ePotionType.HP or ePotionType.MP;

    public static bool IsAutoUse_ItemPotionTable(TData_Item itemData) =>
        GExcelTableMgr.ItemPotionTable.GetData(itemData.ItemID) is { IsAutoUse: 1 };

    public static bool IsRegisterPotionSlot(int potionType) =>
        GetCurrentItemList()
            .Exists(item =>
                item.symboliclink_info_list.Exists(link => link.symboliclink_category == SYMBOLICLINK_CATEGORY.CONSUMPTION)
                && GExcelTableMgr.ItemPotionTable.GetData(item.item_id) is { } row
                && row.PotionType == potionType
            );

    /// <summary>The usable potion of a type with the highest or lowest item id.</summary>
    public static ITEM_INFO? GetPotionInfo_byItemLevel(bool isHighGradePotion, int potionType)
    {
        var usable = GetCurrentItemList()
            .FindAll(item =>
                RowOf(item) is { } row && IsItemPotion(row) && CheckItemRequirement(row) && PotionTypeOf(row.ItemID) == potionType
            );
        return isHighGradePotion ? usable.MaxBy(item => item.item_id) : usable.MinBy(item => item.item_id);
    }

    /// <summary>Puts a potion into its quick slot, or removes it from there.</summary>
    public static void SendRegistPotionItem(long sn)
    {
        if (GetItemInfoBySN(sn) is not { } item)
            return;
        if (item.symboliclink_info_list.Count > 0)
            GamePacket.instance.SendReq_DetachConsumptionItem(sn);
        else
            GamePacket.instance.SendReq_AttachConsumptionItem(sn);
    }

    /// <summary>Fills an empty quick slot with a potion that was just received, if the player's option allows it.</summary>
    public static void AutoRegisterPotion_fromGetItemList(List<ITEM_INFO> lstGetItem)
    {
        foreach (var item in lstGetItem)
        {
            if (!IsItemPotion(GetItemData(item)!))
                continue;
            var type = PotionTypeOf(item.item_id);
            var choice = type == (int)ePotionType.HP ? SettingUIOptions._hpPotionAutoRegister : SettingUIOptions._manaPotionAutoRegister;
            if (choice == 2 || IsRegisterPotionSlot(type))
                continue;
            if (GetPotionInfo_byItemLevel(choice != 0, type) is { } potion)
                SendRegistPotionItem(potion.serial_number);
        }
    }

    public static int GetTypeRemovePotion(List<ITEM_INFO> lstRemoveItem)
    {
        foreach (var item in lstRemoveItem)
            if (GetItemInfoBySN(item.serial_number) is { } held && GExcelTableMgr.ItemPotionTable.TryGetData(held.item_id) is { } row)
                return row.PotionType;
        return 0;
    }

    public static bool IsHavePotion(int potionType) =>
        GetCurrentItemList()
            .Exists(item =>
                PotionTypeOf(item.item_id) == potionType
                && GExcelTableMgr.ItemPotionTable.IsValidData(item.item_id)
                && RowOf(item) is { } row
                && IsWithinLevel(row)
            );

    public static bool IsHaveBuff(int status_effect_id) =>
        GetMyCharInfo()._buffList.Exists(buff => buff._buffInfo.status_effect_id == status_effect_id);

    /// <summary>Whether a booster can be used. It extends the running booster, but only up to a limit.</summary>
    public static bool CheckItemPotionBooster(TData_Item itemData)
    {
        if (itemData.ItemID != BOOSTER_ITEM)
            return true;
        if (GetMyCharInfo()._objectId == 0)
            return false;
        var end = (int)(GetMyCharInfo()._buffList.Find(buff => buff._buffInfo.status_effect_id == BOOSTER_EFFECT)?._realDestroyTime ?? 0);
        return end == 0 || Math.Ceiling(end - Clock.Real) is 0 or < BOOSTER_MAX_LEFT;
    }

    /// <summary>Whether using a second one makes sense while the first still works: boosters last longer then, and some effects add
    /// up.</summary>
    public static bool AddsUp(int itemId)
    {
        const int sideBySide = 3;
        return itemId == BOOSTER_ITEM
            || GExcelTableMgr.ItemPotionTable.TryGetData(itemId) is { } potion
                && GExcelTableMgr.StatusEffectTable.TryGetData(potion.StatusEffectID) is { StatusEffectStackType: sideBySide };
    }

    /// <summary>Whether the peace potion can't be used: in zones made for fights between players, and by renegades.</summary>
    public static bool IsPotionPeaceFlag_ChaoticPoint(int itemId) =>
        GExcelTableMgr.ItemPotionTable.TryGetData(itemId) is { StatusEffectID: PEACE_EFFECT }
        && (
            GUtilCore.IsEliteCrystal()
            || GetMyCharInfo()._MyNetPlayerInfo._chaoticPoint < 0
            || GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID()) is { IsInstanceZone: 1 }
        );
}

public enum ePotionType
{
    None,
    HP,
    MP,
}
