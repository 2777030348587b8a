/*
 * Builds the description texts of skills by filling the numbers for a skill level into the
 * translated text. GetSkillDesc looks for each placeholder, takes the formula type from the
 * skill's value row, and lets GetSkillDescFomula calculate and format the number. That method
 * passes a small function to First, which tries the matching rows until one leads to an existing
 * target. Stats of passive skills come from a table of their own and are appended on a new line.
 * Nothing is stored between calls.
 */
#nullable enable
namespace Vandor.Client;

// Skill descriptions, with the values for a skill level.
public static partial class ConstSkill
{
    /// <summary>
    /// Highest placeholder number that is looked for; a text with a higher one would show it
    /// unreplaced.
    /// </summary>
    const int Placeholders = 6;
    /// <summary>
    /// The position is the ActiveSkillAttributeType, so the order must match the table. A type
    /// outside the list gives an empty text.
    /// </summary>
    static readonly string[] Attributes = ["None", "Physical", "Fire", "Cold", "Lightning", "Poison", "Light"];

    /// <summary>Name of the skill's damage type.</summary>
    public static string GetAttributeText(TData_SkillActive active) =>
        Attributes.ElementAtOrDefault(active.ActiveSkillAttributeType) is { } name ? GetLanguageText("DamageType_" + name) : "";

    /// <summary>
    /// The type is padded to two digits, so type 2 gives 02_skill_attribute_02.
    /// </summary>
    public static string GetAttributeSprite(TData_SkillActive active) => $"02_skill_attribute_{active.ActiveSkillAttributeType:00}";

    /// <summary>Description of a skill with its values. For a skill that isn't learned yet, the values of level 1.</summary>
    public static string GetSkillDesc(TData_Skill skill, int skillLevel)
    {
        var text = GetLanguageText(skill.Descriptions);
        for (var n = 1; n <= Placeholders; n++)
        {
            var place = $"{{@{n}}}";
            if (
                text.Contains(place, StringComparison.Ordinal)
                && GExcelTableMgr.SkillActiveDescValueTable.GetData(skill.SkillID, n) is { } row
            )
                text = text.Replace(place, GetSkillDescFomula(row.Index, row.ActiveSkillDescValueType, skill.SkillID, skillLevel));
        }
        // Active skills have no passive stats, so their text gets no empty line at the end.
        return GetPassiveText(skill.SkillID, skillLevel) is { Length: > 0 } stats ? $"{text}\n{stats}" : text;
    }

    /// <summary>Stats that a passive skill gives at a level; empty for active skills.</summary>
    public static string GetPassiveText(int skillId, int skillLevel) =>
        string.Join(
            ", ",
            (GExcelTableMgr.SkillPassiveStatTable.TryGetDataListById(skillId) ?? [])
                .Where(row => row.SkillLevel == Math.Max(1, skillLevel))
                .Select(row =>
                    $"{ConstItem.GetStatName((STAT_TYPE)row.StatType)} +{ConstItem.GetStatValue((STAT_TYPE)row.StatType, row.StatValue, true)}"
                )
        );

    /// <summary>
    /// Values of the tables apply to level 1 and grow by a fixed step for each further level. A
    /// DamageRate of 1.5 with 0.25 per level gives 1.5 + 0.25 * 2 = 2 at level 3, which Percent
    /// passes on as 200.
    /// </summary>
    public static string GetSkillDescFomula(int descIndex, int descFomula, int skillId, int skillLevel)
    {
        // Levels 0 and 1 both give 0 steps, so an unlearned skill shows the values of level 1.
        var up = Math.Max(0, skillLevel - 1);
        // For rates stored as fractions. If no row has a value, 0 is shown instead of an empty
        // text.
        string Percent(Func<TData_SkillActiveDescValue, float?> value) =>
            GUtilCore.NumberToCommaTextF3((First(descIndex, descFomula, skillId, value) ?? 0) * 100);
        string Whole(Func<TData_SkillActiveDescValue, float?> value) =>
            GUtilCore.StatToValue(First(descIndex, descFomula, skillId, value) ?? 0);
        // A null from one of these functions means that the row's target is missing, and First
        // goes on to the next row. Formulas 6 and 7 calculate the same value and differ only in
        // its format. Formula 12 gives the number of times a volume applies its ability: a
        // LifeSpan of 10 with an interval of 2 gives 5. Its check for an interval above 0 prevents
        // a division by zero.
        return descFomula switch
        {
            1 => Percent(row => Attack(row) is { } attack ? attack.DamageRate + attack.DamageRatePerSkillLevel * up : null),
            2 => Whole(row => Attack(row) is { } attack ? attack.ExtraDamage + up * attack.ExtraDamagePerSkillLevel : null),
            3 => Percent(row => Attack(row)?.CriticalHitChance),
            4 => Percent(row =>
                GExcelTableMgr.AbilityTable.GetData(row.TargetObjectID) is { } ability
                    ? ability.ApplyChance + ability.ApplyChancePerSkillLevel * up
                    : null
            ),
            5 => Whole(row => Effect(row) is { } effect ? effect.Duration + effect.DurationPerSkillLevel * up : null),
            6 => Percent(row => EffectStat(row) is { } stat ? stat.StatValue + stat.StatValuePerSkillLevel * up : null),
            7 => Whole(row => EffectStat(row) is { } stat ? stat.StatValue + stat.StatValuePerSkillLevel * up : null),
            8 => Percent(row => Recovery(row) is { } heal ? heal.RecoverRate + heal.RecoverRatePerSkillLevel * up : null),
            9 => Whole(row => Recovery(row) is { } heal ? heal.RecoverAmount + up * heal.RecoverAmountPerSkillLevel : null),
            10 => Whole(row => Volume(row)?.LifeSpan),
            11 => Whole(row => Volume(row)?.AbilityApplyInterval),
            12 => Whole(row => Volume(row) is { AbilityApplyInterval: > 0 } volume ? volume.LifeSpan / volume.AbilityApplyInterval : null),
            13 => Whole(row => GExcelTableMgr.AbilityDispelTable.GetData(row.TargetObjectID)?.DispelAmount),
            14 => Whole(row => GExcelTableMgr.AbilityMiscTable.GetData(row.TargetObjectID)?.Parameter),
            15 => Whole(row => Effect(row) is { } effect ? effect.Shield + up * effect.ShieldPerSkillLevel : null),
            _ => "",
        };
    }

    /// <summary>Value of the first row with this formula whose target exists in the tables.</summary>
    static float? First(int descIndex, int descFomula, int skillId, Func<TData_SkillActiveDescValue, float?> value)
    {
        // Several rows can share a skill and index but point to different targets. A value of 0
        // counts as found and ends the search; only null continues it.
        foreach (var row in GExcelTableMgr.SkillActiveDescValueTable.GetDataList(skillId, descIndex) ?? [])
            if (row.ActiveSkillDescValueType == descFomula && value(row) is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// TargetObjectID has no fixed table: the formula decides which one it refers to, so each
    /// formula must use the matching lookup.
    /// </summary>
    static TData_AbilityAttack? Attack(TData_SkillActiveDescValue row) => GExcelTableMgr.AbilityAttackTable.GetData(row.TargetObjectID);

    static TData_StatusEffect? Effect(TData_SkillActiveDescValue row) => GExcelTableMgr.StatusEffectTable.GetData(row.TargetObjectID);

    /// <summary>
    /// An effect can have several stats, so the row's StatType is needed as the second key.
    /// </summary>
    static TData_StatusEffectStat? EffectStat(TData_SkillActiveDescValue row) =>
        GExcelTableMgr.StatusEffectStatTable.GetData(row.TargetObjectID, row.StatType);

    static TData_AbilityRecoverResource? Recovery(TData_SkillActiveDescValue row) =>
        GExcelTableMgr.AbilityRecoverResourceTable.GetData(row.TargetObjectID);

    static TData_EntityDynamicVolume? Volume(TData_SkillActiveDescValue row) =>
        GExcelTableMgr.EntityDynamicVolume.GetData(row.TargetObjectID);
}
