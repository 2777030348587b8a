#nullable enable
namespace Vandor.Client;

/// <summary>In words, what keeps a player from something that he might want to press. Null when nothing does.</summary>
public static class Reasons
{
    /// <summary>Money that he doesn't have. Gold Tolens make up for blue ones.</summary>
    public static string? Unpaid(int currency, long price) =>
        GetCurrency(currency, true) >= price ? null
        : ConstItem.GetItemData(currency) is { } row ? StringFormatKey("UI_Why_Unpaid", GetLanguageText(row.Name))
        : GetLanguageText("UI_CommonText_NotEnoughCost");

    /// <summary>What is in use stays with its owner: it can't be sold, taken apart or thrown away.</summary>
    public static string? Kept(ITEM_INFO item) =>
        item.symboliclink_info_list.Count > 0
        || ConstItem.IsHaveEquipItem(item.serial_number)
        || ConstCollection.IsCalledCollectionItem(item)
            ? GetLanguageText("UI_Why_InUse")
        : ConstCollection.IsCollectionInDispatchMission(item) ? GetLanguageText("UI_Why_Away")
        : item.locked ? GetLanguageText("UI_Why_Locked")
        : null;

    /// <summary>Some things can be had for longer, but only shortly before they run out.</summary>
    public static string? NotExtended(ITEM_INFO item) =>
        !GExcelTableMgr.ItemExtendTable.IsValidData(item.item_id) ? GetLanguageText("UI_Why_NeverExtended")
        : !ConstItem.isExtendableItem(item)
            ? StringFormatKey("UI_Why_ExtendedLater", (int)ConstDataMgr.GetDesignerConfigValue("IsExtendableTime", 0))
        : null;
}
