/*
 * Shows the five headline stats of a hero, either my own or another player's. Both update methods
 * supply a function that looks up a stat, and Show formats the results in the same way for both.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that shows a hero's battle power, damage, armour, HP and MP.</summary>
public sealed class StatBaseInfo : Component
{
    public Label txt_battle_power,
        txt_damage,
        txt_armor,
        txt_hp,
        txt_mp;
    public SceneObject btn_statbase_info;

    public void UpdateMyPlayerStat()
    {
        var my = GetMyCharInfo();
        Show(my.GetStatValue, GetCurrentBattlePower(), true);
    }

    public void UpdateOtherPlayerStat(List<STAT_INFO> statInfo)
    {
        // A stat missing from the list counts as 0, and if a type occurs twice the last entry
        // wins.
        float Of(STAT_TYPE type) => statInfo.FindLast(stat => stat.stat_type == type)?.value ?? 0;
        Show(Of, (int)Of(STAT_TYPE.BattlePower), false);
    }

    void Show(Func<STAT_TYPE, float> of, int power, bool isMine)
    {
        // The cast drops the fraction instead of rounding.
        static string Whole(float value) => ((long)value).ToString("#,##0", CultureInfo.InvariantCulture);
        txt_battle_power.Text = $"[adb0b4]{GetLanguageText("StatType_BattlePower")}[-] : [efc29b]{Whole(power)}[-]";
        // Damage is the middle of the range: 10 and 25 give 17.5, shown as 17.
        txt_damage.Text = Whole((of(STAT_TYPE.MinDamage) + of(STAT_TYPE.MaxDamage)) * 0.5f);
        txt_armor.Text = Whole(of(STAT_TYPE.Armor));
        txt_hp.Text = Whole(of(STAT_TYPE.MaxHP));
        txt_mp.Text = Whole(of(STAT_TYPE.MaxMP));
        // The button opens PopupStatInfo, which reads my own hero's stats, so it is hidden for
        // other players.
        btn_statbase_info.SetActive(isMine);
    }

    [Callable]
    public void OnClick_StatInfo()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupStatInfo>(nameof(PopupStatInfo)).Is(out var popup))
            popup.SetStatList();
    }
}
