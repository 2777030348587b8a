/*
 * Polls my hero's stats each frame and writes them to labels and gauges. Texts are rewritten only
 * when the values remembered in _shown or _who differ, while gauges and the danger glow move every
 * frame, which is why they come before the early return for _who.
 */
namespace Vandor.Client;

/// <summary>Who I am and how I fare.</summary>
public sealed class PlayerStateUI : Component
{
    public Label txt_name, txt_level, txt_hp, txt_mp, txt_exp;
    public ProgressBar gauge_hp, gauge_mp, gauge_rage, gauge_exp;
    public Sprite spr_class, spr_danger;

    (int, int, int, int) _shown = (-1, 0, 0, 0);
    (string, int, long) _who;

    protected override void OnUpdate()
    {
        var my = ConstUtil.GetMyCharInfo();
        if (my._objectId == 0) return;
        // HP is rounded up, so a hero with 0.4 HP left reads 1 and not 0.
        var (hp, maxHp, mp, maxMp) = ((int)MathF.Ceiling(my.GetStatValue(STAT_TYPE.HP)), (int)my.GetStatValue(STAT_TYPE.MaxHP), (int)my.GetStatValue(STAT_TYPE.MP), (int)my.GetStatValue(STAT_TYPE.MaxMP));
        if (_shown != (hp, maxHp, mp, maxMp))
        {
            _shown = (hp, maxHp, mp, maxMp);
            txt_hp.Text = $"{hp} / {maxHp}";
            txt_mp.Text = $"{mp} / {maxMp}";
        }
        gauge_hp.Value = Glide(gauge_hp.Value, GUtilCore.CalcRate(hp, (float)maxHp));
        gauge_mp.Value = Glide(gauge_mp.Value, GUtilCore.CalcRate(mp, (float)maxMp));
        gauge_rage.Value = Glide(gauge_rage.Value, my.GetStatValue(STAT_TYPE.Rage) / 100);
        // The rim of the screen glows when it gets dangerous.
        var danger = maxHp > 0 && hp < maxHp * 0.3f ? 0.35f + 0.25f * MathF.Sin(Clock.Time * 5) : 0;
        // Below 30% HP the target swings between 0.10 and 0.60. Moving by at most 2 per second
        // fades the glow in and out without a jump.
        spr_danger.Alpha = Maths.MoveTowards(spr_danger.Alpha, danger, Clock.Delta * 2);
        if (_who == (my._charName, my._level, my._exp)) return;
        _who = (my._charName, my._level, my._exp);
        txt_name.Text = my._charName;
        txt_level.Text = my._level.ToString();
        GUtil.SetUISpriteAtlasSpr(spr_class, "MainUI_Atlas2", GExcelTableMgr.ClassTable.TryGetData(my._classId)?.IconSprite ?? "");
        // Without a level row, or with no experience required, the bar is full and the percentage
        // empty, which also avoids a division by zero.
        var needed = GExcelTableMgr.PlayerCharacterLevelTable.TryGetData(my._level)?.RequireExp ?? 0;
        gauge_exp.Value = needed > 0 ? (float)my._exp / needed : 1;
        txt_exp.Text = needed > 0 ? $"{100f * my._exp / needed:0.0}%" : "";
    }

    /// <summary>
    /// The speed is six times the remaining gap, but at least 0.2 per second: a gap of 0.5 closes
    /// at 3 per second, and the minimum lets the bar arrive.
    /// </summary>
    static float Glide(float from, float to) => Maths.MoveTowards(from, to, Math.Max(0.2f, MathF.Abs(to - from) * 6) * Clock.Delta);
}
