#nullable enable
using System.Globalization;

namespace Vandor.Client;

// Helpers for windows: locked features, prices, buffs and elixirs.
public sealed partial class GameUtil
{
    // ---- Unlocked features

    public static bool IsOpenUI(int uiSubId)
    {
        if (GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubId) is not { } row)
            return false;
        var (quests, grown) = (MenuLocks.UnlockQuests(uiSubId), GetCurrentLevel() >= row.UnlockLevel);
        if (quests.Count == 0)
            return grown;
        return ConstQuest.GetMainQuestProgressInfo() is not { } main || grown && quests.Exists(quest => MenuLocks.IsPassed(quest, main));
    }

    /// <summary>Announces, once, the features that a new level or main quest has unlocked.</summary>
    public static void UICategoryOpenNotify() => MenuLocks.TellNews();

    // ---- Prices

    public static string GetCurrencyTypeSprName(int currencyType) => GExcelTableMgr.ItemTable.TryGetData(currencyType)?.IconSprite ?? "";

    public static long GetCurrencyTypePrice(TData_Goods goods) => ConstUtil.GetCurrency(goods.CurrencyType, true);

    /// <summary>White if the price can be paid, otherwise red.</summary>
    public static Color GetCurrentyTypeColor(TData_Goods goods, int count) =>
        count >= 1 && GetCurrencyTypePrice(goods) >= (long)count * ConstShop.PriceOf(goods) ? COLOR_WHITE : COLOR_LIGHTRED;

    // ---- A hero's rank, which depends on his level

    public static void SetCharacterRankAndClassAndLevel(
        Sprite rankBack,
        Sprite labelBack,
        Sprite classIcon,
        Label level,
        int charLevel,
        int classId
    )
    {
        GUtil.SetUISprite(rankBack, GetLevelIconSpriteName(charLevel));
        GUtil.SetUISprite(labelBack, GetLevelBarSpriteName(charLevel));
        if (classIcon != null)
            classIcon.SpriteName = GetCharClassIcon(classId, true);
        if (level != null)
            level.Text = GUtilCore.GetShowLevel(charLevel).ToString();
    }

    // ---- Buffs and elixirs

    /// <summary>Description of a buff with its values for the skill level.</summary>
    public static string GetBuffInfoDescription(TData_StatusEffect row, int skillLevel)
    {
        var text = GetLanguageText(row.Descriptions);
        if (GExcelTableMgr.StatusEffectStatTable.TryGetDataListById(row.StatusEffectID) is not { Count: > 0 } stats)
            return text;
        // The text may have fewer placeholders than there are stats.
        var places = text.Count(letter => letter == '{');
        return StringFormat(
            text,
            [
                .. stats
                    .Take(places)
                    .Select(
                        object (stat) =>
                        {
                            var value = stat.StatValue + stat.StatValuePerSkillLevel * (skillLevel - 1);
                            return GExcelTableMgr.CharacterStatTypeTable.TryGetData(stat.StatType) is { isRateStat: not 0 }
                                ? MathF.Round(value * 100, 2).ToString(CultureInfo.InvariantCulture) + "%"
                                : ((int)value).ToString(CultureInfo.InvariantCulture);
                        }
                    ),
            ]
        );
    }

    /// <summary>Maximum to which elixirs can raise a stat. The table has a column named after each stat.</summary>
    public static int GetClassElixirMaxStat(STAT_TYPE statType)
    {
        var row = GetLastElixirMaxStat(GetCurrentPlayerClassId_Int(), GetCurrentLevel());
        return
            row != null
            && typeof(TData_ClassElixirMaxStat).GetProperty(statType.ToString()) is { } column
            && column.GetValue(row) is int most
            ? most
            : 0;
    }

    /// <summary>How many more of the elixir can raise the stat.</summary>
    public static int GetElixirUses(TData_ItemElixirStat row)
    {
        var reached = GetMyCharInfo()._elixirStatList.Find(stat => (int)stat.stat_type == row.StatType)?.value ?? 0;
        return row.MaxStatValue < 1 ? 0 : (int)MathF.Ceiling((GetClassElixirMaxStat((STAT_TYPE)row.StatType) - reached) / row.MaxStatValue);
    }

    /// <summary>Asks how many elixirs to use. If none of their stats can rise any further, shows a notice instead.</summary>
    public static void ItemElixirUseCheck(int itemId)
    {
        if (
            GExcelTableMgr.ItemElixirStatTable.TryGetDataListById(itemId) is not { } stats
            || GExcelTableMgr.ItemTable.TryGetData(itemId) is not { } row
        )
            return;
        var most = stats.Max(GetElixirUses);
        if (most < 1)
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("GameMsgNotice_ElixirMax"));
        else if (ConstItem.GetItemInfoByItemId(itemId) is { } item)
            Screen.AskHowManyToUse(item, most);
    }

    public static int GetItemExchangeInfoCount(int equipmentType) =>
        ConstUtil
            .GetMyCharInfo()
            ._myCharSpecificInfo._itemExchangeList.Where(entry => equipmentType == 0 || entry.equipment_type == equipmentType)
            .Sum(entry => entry.count);

    // ---- More slots

    /// <summary>Asks the player how many bag slots to buy, within the limit and what can be paid.</summary>
    public static void ExpandInventory()
    {
        var most = GExcelTableMgr.ItemContainerTypeTable.TryGetData((int)ITEM_CONTAINER_CATEGORY.COMMON)?.MaxSlotAmount ?? 0;
        Expand("Goods_Function_ItemSlot", most - ConstItem.GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY.COMMON));
    }

    /// <summary>Asks how many packs of slots to buy. Only whole packs that fit within the limit are offered.</summary>
    public static void Expand(string goodsKey, long room)
    {
        if (GExcelTableMgr.GoodsTable.TryGetData((int)ConstDataMgr.GetDesignerConfigValue(goodsKey, 0)) is not { ItemID: not 0 } goods)
            return;
        var most = room / Math.Max(1, goods.Amount);
        if (most < 1)
        {
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Inventory_NotTooMuch"));
            return;
        }
        var affordable = goods.Price < 1 ? 0 : ConstUtil.GetCurrency(goods.CurrencyType, true) / goods.Price;
        if (affordable > 0)
            Screen.AskHowManyToBuy(goods, Math.Min(affordable, most));
        else
            GameMsgCore.Show_Msg_CurrenyInsufficient(goods.CurrencyType);
    }
}

public partial interface IScreen
{
    void AskHowManyToUse(ITEM_INFO item, long most);
    void AskHowManyToBuy(TData_Goods goods, long most);
}
