#nullable enable
namespace Vandor.Client;

/// <summary>Texts that say why a button is disabled; null if it isn't.</summary>
public static class Reasons
{
    /// <summary>Reason if the player can't pay, with the way to get the currency. Gold Tolens can replace blue ones.</summary>
    public static string? Unpaid(int currency, long price) =>
        GetCurrency(currency, true) >= price ? null
        : ConstItem.GetItemData(currency) is { } row ? GameMsgCore.TextOfShortfall(row)
        : GetLanguageText("UI_CommonText_NotEnoughCost");

    /// <summary>Reason if the item is in use and can't be sold, dismantled or thrown away.</summary>
    public static string? Kept(ITEM_INFO item) =>
        !ConstItem.IsHaveEquipItem(item.serial_number) && ConstItem.IsRegisterEquipmentPresetNotActive(item)
            ? GetLanguageText("UI_Why_InOtherSet")
        : item.symboliclink_info_list.Count > 0
        || ConstItem.IsHaveEquipItem(item.serial_number)
        || ConstCollection.IsCalledCollectionItem(item)
            ? GetLanguageText("UI_Why_InUse")
        : ConstCollection.IsCollectionInDispatchMission(item) ? GetLanguageText("UI_Why_Away")
        : item.locked ? GetLanguageText("UI_Why_Locked")
        : null;

    /// <summary>Reason if the item's duration can't be extended. This is possible only shortly before it expires.</summary>
    public static string? NotExtended(ITEM_INFO item) =>
        !GExcelTableMgr.ItemExtendTable.IsValidData(item.item_id)
            ? GetLanguageText(
                (eItemType?)ConstItem.GetItemData(item)?.ItemType
                    is eItemType.Token
                        or eItemType.Costume
                        or eItemType.Changeform
                        or eItemType.Wing
                    ? "UI_Why_AnotherAddsUp"
                    : "UI_Why_NeverExtended"
            )
        : !ConstItem.isExtendableItem(item)
            ? StringFormatKey("UI_Why_ExtendedLater", (int)ConstDataMgr.GetDesignerConfigValue("IsExtendableTime", 0))
        : null;
}
