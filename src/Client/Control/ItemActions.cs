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
}
