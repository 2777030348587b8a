namespace Vandor.Client;

/// <summary>Drinking: the best potion of a kind, when the last one has gone down.</summary>
public static class ItemActions
{
    const float Pause = 5;

    static readonly float[] _readyAt = new float[3];
    static void ResetStatics() => Array.Clear(_readyAt);

    public static float PotionWait(ePotionType type) => Math.Max(0, _readyAt[(int)type] - Clock.Time) / Pause;
    public static ITEM_INFO PotionOf(ePotionType type) => ConstItem.GetPotionInfo_byItemLevel(true, (int)type);

    public static bool DrinkPotion(ePotionType type, bool quietly = false)
    {
        var me = ConstUtil.GetCurrentPlayer();
        if (me == null || me.IsDead() || PotionWait(type) > 0 || !ConstDataMgr._currentZoneInfo._isPotionUsable) return false;
        if (PotionOf(type) is not { } potion)
        {
            if (!quietly) GameMsgCore.instance.Show_GameMsgNotice(ConstUtil.GetLanguageText("UI_Notice_Potion"));
            return false;
        }
        _readyAt[(int)type] = Clock.Time + Pause;
        GamePacket.instance.SendReq_UseItem(potion.serial_number, 1, potion.item_container_category);
        return true;
    }

    /// <summary>Before it is too late, as far as the player wants that.</summary>
    public static void DrinkInTime()
    {
        var me = ConstUtil.GetCurrentPlayer();
        if (me._hpCur < me._hpMax * SettingUIOptions._hpPotionAutoRate) DrinkPotion(ePotionType.HP, quietly: true);
        if (me.GetStatValue(STAT_TYPE.MP) < me.GetStatValue(STAT_TYPE.MaxMP) * SettingUIOptions._manaPotionAutoRate) DrinkPotion(ePotionType.MP, quietly: true);
    }
}
