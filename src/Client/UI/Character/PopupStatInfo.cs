/*
 * Builds one flat list of category headings and stat lines from the hero's current values, and
 * explains the line that is clicked. SetStatList clears the choice and calls PopupRefresh, which
 * rebuilds _lines and passes them to the recycled list; Fill then draws each row. A click goes to
 * StatDesc, which stores the choice in _chosen, writes the description and has the rows redrawn.
 * GetValue is a separate calculation that turns a rating into a percentage for that description,
 * from constants in the designer config.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup that lists all of my hero's stats by category, and explains the chosen one.</summary>
public sealed class PopupStatInfo : BasePopup
{
    /// <summary>
    /// The index is the StatCategoryType number of the stat table. The loop in PopupRefresh starts
    /// at 1, so entry 0 is just a filler and stats of category 0 aren't listed.
    /// </summary>
    static readonly string[] Categories =
    [
        "",
        "StatCategoryType_Offensive",
        "StatCategoryType_Defensive",
        "StatCategoryType_Resource",
        "StatCategoryType_Misc",
    ];

    public UIScrollViewRecycle list;
    public Label txt_title,
        txt_desc;

    /// <summary>
    /// A line whose Type is NoneStat is a category heading: its Name holds the category and its
    /// Value is empty.
    /// </summary>
    readonly record struct Line(STAT_TYPE Type, string Name, string Value);

    readonly List<Line> _lines = [];
    STAT_TYPE _chosen;

    public void SetStatList()
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        (_chosen, txt_title.Text, txt_desc.Text) = (STAT_TYPE.NoneStat, "", GetLanguageText("UI_Stat_Hint"));
        // The choice has to be cleared before this call, because Fill compares each line with
        // _chosen.
        PopupRefresh();
        list.ResetPosition();
    }

    /// <summary>
    /// Rebuilds the lines from the current stats but leaves _chosen alone, so the highlighted stat
    /// stays highlighted after a refresh.
    /// </summary>
    public override void PopupRefresh()
    {
        _lines.Clear();
        for (var category = 1; category < Categories.Length; category++)
        {
            // If the count still equals this when a stat passes the tests, that stat is the first
            // of its category and the heading goes in before it. A category without usable stats
            // therefore gets no heading.
            var begins = _lines.Count;
            // Goes through all stat types again for each category, so lines are ordered by
            // category and then by enum value. A stat added after ItemDropRate in the enum isn't
            // listed unless this limit moves.
            for (var type = (STAT_TYPE)0; type <= STAT_TYPE.ItemDropRate; type++)
            {
                var value = 0f;
                // The order of the tests counts: GetStatValue also fills value, and row can be
                // read in the last test because the one before it has matched.
                if (
                    // The minimum damage is shown in the same line as the maximum.
                    type is STAT_TYPE.MinDamage or STAT_TYPE.Damage
                    || !GetMyCharInfo().GetStatValue(type, ref value)
                    || GExcelTableMgr.CharacterStatTypeTable.TryGetData((int)type) is not { IsClientUsable: 1 } row
                    || row.StatCategoryType != category
                )
                    continue;
                if (_lines.Count == begins)
                    _lines.Add(new(STAT_TYPE.NoneStat, GetLanguageText(Categories[category]), ""));
                // The maximum damage line shows a range: a minimum of 10 and a maximum of 25.5
                // give "10 ~ 25.5".
                _lines.Add(
                    new(
                        type,
                        NameOf(type, row),
                        type == STAT_TYPE.MaxDamage
                            ? string.Create(
                                CultureInfo.InvariantCulture,
                                $"{GetMyCharInfo().GetStatValue(STAT_TYPE.MinDamage):0.#} ~ {value:0.#}"
                            )
                            : ConstItem.GetStatValue(row.isRateStat, value, true)
                    )
                );
            }
        }
        list.Show(_lines, Fill);
    }

    /// <summary>
    /// The maximum damage line stands for both ends of the range, so the list and the description
    /// title call it plain damage.
    /// </summary>
    static string NameOf(STAT_TYPE type, TData_CharacterStatType row) =>
        GetLanguageText(type == STAT_TYPE.MaxDamage ? "StatType_Damage" : row.Name);

    void Fill(SceneObject row, Line line)
    {
        var isStat = line.Type != STAT_TYPE.NoneStat;
        row.Get<Button>().NormalSprite =
            !isStat ? "tab"
            : line.Type == _chosen ? "row_on"
            : "row";
        // Both name labels are written each time and one is emptied; otherwise a row reused for
        // another kind of line would keep its old text.
        GUtil.SetUILabelText(row, "txt_category_name", isStat ? "" : line.Name);
        GUtil.SetUILabelText(row, "txt_stat_name", isStat ? line.Name : "");
        GUtil.SetUILabelText(row, "txt_stat_value", line.Value);
        // Headings get the handler too, but StatDesc returns at once for NoneStat.
        GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => StatDesc(line.Type));
    }

    void StatDesc(STAT_TYPE type)
    {
        if (type == STAT_TYPE.NoneStat || GExcelTableMgr.CharacterStatTypeTable.TryGetData((int)type) is not { } row)
            return;
        _chosen = type;
        txt_title.Text = NameOf(type, row);
        txt_desc.Text = StringFormatKey(
            row.Descriptions,
            GetValue(type, GetMyCharInfo().GetStatValue(type), GetCurrentLevel()).ToString("#,##0.#", CultureInfo.InvariantCulture)
        );
        // The highlight comes from _chosen in Fill, so the rows have to be drawn again once it has
        // changed.
        list.UpdateScrollView();
    }

    /// <summary>The percentage that a rating stat amounts to at a level; 0 for stats that aren't ratings.</summary>
    public static float GetValue(STAT_TYPE type, float s, int level)
    {
        static float Constant(string name, float otherwise = 0) =>
            (float)ConstDataMgr.GetDesignerConfigValue("CommonStatCaculate_" + name, otherwise);
        // Scales the base values with level: a linear part times 0.02% compound growth. With a
        // coefficient of 0.1 at level 50 this is 6 * 1.0101, about 6.06.
        var growth = (Constant("LinearCoefficient") * level + 1) * MathF.Pow(1.0002f, level);
        var v = Constant("BaseValue") * growth;
        // Each case gives a percentage and its limits, with v as the level's yardstick. Offensive
        // ratings rise with s: HitRating with s = 300 and v = 900 is 600 / 1200, so 50%. Critical
        // hit and crit dodge use a fourth power: s = v gives 0.5^4, so 6.25%. Resist ratings put v
        // on top, so the result falls as s grows. DodgeRating is 0 until s exceeds v: s = 2700 and
        // v = 900 give 100 - 50 = 50%.
        var (value, least, most) = type switch
        {
            STAT_TYPE.HitRating => (Part(2 * s, s + v), 0, 100),
            STAT_TYPE.CriticalHitRating => (100 * MathF.Pow(Part(s, s + v) / 100, 4), 0, 100),
            STAT_TYPE.CriticalHitPower => (Part(4 * s, s + v), 150, 400),
            STAT_TYPE.BasicAttackPower or STAT_TYPE.SkillPower or STAT_TYPE.PvpPower => (Part(2 * s, s + v), 50, 200),
            >= STAT_TYPE.PhysicalPower and <= STAT_TYPE.LightPower => (Part(3 * s, s + 2 * v), 33, 300),
            STAT_TYPE.Armor => (Part(s, s + Constant("ArmorValue") * growth), 0, 100),
            STAT_TYPE.DodgeRating => (100 - Part(2 * v, s + v), 0, 100),
            STAT_TYPE.CriticalHitDodgeRating => (100 * MathF.Pow(Part(v, s + v) / 100, 4), 0, 100),
            STAT_TYPE.CriticalHitResist => (Part(4 * v, s + v), 150, 400),
            STAT_TYPE.BasicAttackResist or STAT_TYPE.SkillResist or STAT_TYPE.PvpResist => (Part(2 * v, s + v), 50, 200),
            >= STAT_TYPE.PhysicalResist and <= STAT_TYPE.LightResist => (Part(3 * v, 2 * s + v), 33, 300),
            STAT_TYPE.HPExtraRecover or STAT_TYPE.MPExtraRecover or STAT_TYPE.MPCostReduction or STAT_TYPE.CrowdControlResist => (
                Part(s, s + v),
                0,
                100
            ),
            STAT_TYPE.CooldownReduction => (Part(s, s + v * Constant("CooldownReductionCoefficient", 1)), 0, 100),
            _ => (0f, 0, 0),
        };
        // Applies the limits last: CriticalHitPower with s = 300 and v = 900 works out at 100 and
        // is raised to 150. Other stats have the limits 0 and 0.
        return Math.Clamp(value, least, most);

        // A float division of 0 by 0 gives NaN, which would pass through Math.Clamp, so a whole of
        // 0 counts as 0%.
        static float Part(float part, float whole) => whole == 0 ? 0 : part / whole * 100;
    }
}
