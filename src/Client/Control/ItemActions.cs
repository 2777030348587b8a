namespace Vandor.Client;

/// <summary>Functions for using potions: by key, from the bag, and automatically.</summary>
public static class ItemActions
{
    const int PotionShop = 70000001;

    // Differences between health and mana potions.
    readonly record struct Drink(ePotionType Type, STAT_TYPE Stat, STAT_TYPE Most, string Full, string Sound, string Shop, int SkillId);

    static readonly Drink[] Drinks =
    [
        new(
            ePotionType.HP,
            STAT_TYPE.HP,
            STAT_TYPE.MaxHP,
            "GameMsgText_Hpfull",
            "UI_HP_01",
            "Popup_GotoRecorveryPotion_Shop",
            ConstSkill.KEY_SKILL_ID_POTION_1
        ),
        new(
            ePotionType.MP,
            STAT_TYPE.MP,
            STAT_TYPE.MaxMP,
            "GameMsgText_Manafull",
            "UI_HP_02",
            "Popup_GotoManaPotion_Shop",
            ConstSkill.KEY_SKILL_ID_POTION_2
        ),
    ];

    static readonly double[] _drunkAt = [double.NegativeInfinity, double.NegativeInfinity];

    static void ForgetHero() => Array.Fill(_drunkAt, double.NegativeInfinity);

    // Index into Drinks, which has the order of ePotionType. No search, since buttons ask for the cooldown in each frame.
    static int IndexOf(ePotionType type) => type - ePotionType.HP;

    /// <summary>Cooldown of a kind of potion in seconds, and the time at which it started.</summary>
    public static (float Seconds, double Since) CoolingOf(ePotionType type) =>
        (
            GExcelTableMgr.SkillActiveTable.TryGetData(Drinks[IndexOf(type)].SkillId) is { CooldownTime: > 0 } row
                ? row.CooldownTime
                : GConsts.GLOBAL_POTION_COOLTIME,
            _drunkAt[IndexOf(type)]
        );

    public static bool IsReady(ePotionType type) => CoolingOf(type) is var cooling && Clock.Real >= cooling.Since + cooling.Seconds;

    /// <summary>The potion in the quick slot of this kind; null if the slot is empty.</summary>
    public static ITEM_INFO LinkedPotion(ePotionType type) =>
        ConstItem
            .GetCurrentItemList()
            .FindLast(item =>
                item.amount > 0
                && item.symboliclink_info_list.Exists(link => link.symboliclink_category == SYMBOLICLINK_CATEGORY.CONSUMPTION)
                && GExcelTableMgr.ItemPotionTable.TryGetData(item.item_id) is { } row
                && row.PotionType == (int)type
            );

    static bool IsFull(Drink drink) => GetMyStatInfo(drink.Stat) >= GetMyStatInfo(drink.Most);

    static void Begin(ePotionType type)
    {
        var index = IndexOf(type);
        _drunkAt[index] = Clock.Real;
        ConstSkill._skillInfoMgr.LastCastTimeSet(Drinks[index].SkillId, _drunkAt[index]);
    }

    static bool TryDrink(Drink drink, ITEM_INFO potion)
    {
        if (GetCurrentPlayer().IsDead() || !IsReady(drink.Type))
            return false;
        Begin(drink.Type);
        SoundMgr.instance.PlaySoundEffect(drink.Sound);
        GamePacket.instance.SendReq_UseItem(potion.serial_number, 1, potion.item_container_category);
        return true;
    }

    /// <summary>Why no potion can be used in this zone, or null.</summary>
    public static string WhyNone => ConstDataMgr._currentZoneInfo._isPotionUsable ? null : GetLanguageText("GameMsgText_NoPotionHere");

    public static void DrinkPotion(ePotionType type)
    {
        if (!GetCurrentPlayer().Is(out var me) || !me.Owner.ActiveInHierarchy)
            return;
        var drink = Drinks[IndexOf(type)];
        if (WhyNone is { } why)
            GameMsgCore.instance.Show_GameMsgText(why);
        else if (LinkedPotion(type) is { } potion)
        {
            if (IsFull(drink))
                GameMsgCore.instance.Show_GameMsgText(GetLanguageText(drink.Full));
            else if (!TryDrink(drink, potion))
                GameMsgCore.instance.Show_GameMsgText(GetLanguageText("GameMsgText_Cooldown"));
        }
        else if (ConstItem.IsHavePotion((int)type))
            Screen.OpenBag(eInvenTabType.Consumable);
        else
            OfferShop(drink.Shop, PotionShop);
    }

    public static void OfferShop(string question, int identifyKey) =>
        GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText(question), () => Screen.OpenShop(identifyKey));

    /// <summary>Uses a potion when health or mana falls below the value in the player's settings. Shows no message or window, since this
    /// happens in fights.</summary>
    public static void DrinkInTime()
    {
        if (GetCurrentPlayer() == null || GetCurrentPlayer().IsDead() || !ConstDataMgr._currentZoneInfo._isPotionUsable)
            return;
        foreach (var drink in Drinks)
        {
            var rate = drink.Type == ePotionType.HP ? SettingUIOptions._hpPotionAutoRate : SettingUIOptions._manaPotionAutoRate;
            if (
                GetMyStatInfo(drink.Most) is > 0 and var most
                && GetMyStatInfo(drink.Stat) < most * rate
                && LinkedPotion(drink.Type) is { } potion
            )
                TryDrink(drink, potion);
        }
    }

    /// <summary>Whether a potion from the bag can be used now; tells the player why not. Quick slots share its cooldown.</summary>
    public static bool CanDrink(ITEM_INFO potion)
    {
        if (GExcelTableMgr.ItemPotionTable.TryGetData(potion.item_id) is not { PotionType: (int)ePotionType.HP or (int)ePotionType.MP } row)
            return true;
        var drink = Drinks[IndexOf((ePotionType)row.PotionType)];
        if (IsFull(drink) || !IsReady(drink.Type))
        {
            GameMsgCore.Notice(IsFull(drink) ? drink.Full : "GameMsgText_Cooldown");
            return false;
        }
        Begin(drink.Type);
        return true;
    }
}

public partial interface IScreen
{
    void OpenBag(eInvenTabType tab);

    /// <summary>Opens the shop at an item or a kind of items.</summary>
    void OpenShop(int identifyKey);
}
