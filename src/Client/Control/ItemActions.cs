namespace Vandor.Client;

/// <summary>Drinking, by key and in time.</summary>
public static class ItemActions
{
    static BattleUIWnd Pad => BattleUIWnd.instance;

    public static void DrinkPotion(ePotionType type)
    {
        if (Pad == null)
            return;
        if (type == ePotionType.HP)
            Pad.OnClick_Item_1();
        else
            Pad.OnClick_Item_2();
    }

    public static void DrinkInTime()
    {
        if (Pad != null)
            Pad.DrinkInTime();
    }

    /// <summary>Whether a potion out of the bag would help now. It waits as those on the pad do, and lets them wait.</summary>
    public static bool CanDrink(ITEM_INFO potion) =>
        GExcelTableMgr.ItemPotionTable.TryGetData(potion.item_id) is not { PotionType: (int)ePotionType.HP or (int)ePotionType.MP } row
        || Pad == null
        || Pad.BeginDrink((ePotionType)row.PotionType);
}
