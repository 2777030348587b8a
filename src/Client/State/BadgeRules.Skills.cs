/*
 * Lights the skill badges while some player skill can go up a level. AnySkill walks the hero's
 * skills, picks those of one type and asks IsSkillLevelUp, which checks the level cap, the hero's
 * level and the cost. That cost is either a skill book, found through BookOf, or two materials.
 * BookOf keeps a static map from skill to book, built on first use.
 */
#nullable enable
namespace Vandor.Client;

// Red dots for skills that can be learned or leveled up.
public static partial class BadgeRules
{
    /// <summary>
    /// OfPlayers is compared with SkillUserType, the other two with SkillType, so the shared value
    /// 1 is no clash.
    /// </summary>
    const int OfPlayers = 1,
        Active = 1,
        Passive = 2;

    static readonly Dictionary<int, int> _books = [];
    /// <summary>
    /// The array that _books was built from; null forces a rebuild.
    /// </summary>
    static TData_ItemSkillBook[]? _booksOf;

    static void ResetStatics()
    {
        _books.Clear();
        _booksOf = null;
    }

    /// <summary>Id of the book that teaches a skill, or 0. Books that are used as soon as they are looted don't count; of the others, the
    /// first one does.</summary>
    public static int BookOf(int skillId)
    {
        var rows = GExcelTableMgr.ItemSkillBookTable.arrayData;
        // A reloaded table brings a new array, which makes the map stale. Changes inside the same
        // array go unnoticed.
        if (!ReferenceEquals(rows, _booksOf))
        {
            _books.Clear();
            _booksOf = rows;
            foreach (var row in rows)
                if (GExcelTableMgr.ItemTable.TryGetData(row.ItemID) is { IsDirectUse: 0 })
                    _books.TryAdd(row.SkillID, row.ItemID);
        }
        return _books.GetValueOrDefault(skillId);
    }

    /// <summary>
    /// Costs and required level come from the row of the next level: a skill at level 3 reads row
    /// 4. Without that row the answer is false.
    /// </summary>
    public static bool IsSkillLevelUp(SkillInfo skillInfo, TData_Skill skillData) =>
        skillInfo != null
        && skillData != null
        && skillInfo._skillLevel < skillData.MaxSkillLevel
        && GExcelTableMgr.SkillLevelTable.TryGetData(skillData.SkillID, skillInfo._skillLevel + 1) is { } next
        && GetCurrentLevel() >= next.RequireLevel
        && (
            skillData.IsSkillBookRequired != 0
                ? Owned(BookOf(skillData.SkillID)) >= 1
                : Owned(next.ItemID_2) >= next.Cost_2 && Owned(next.ItemID_1) >= next.Cost_1
        );

    static bool AnySkill(int type) =>
        ConstSkill
            .GetAllSkillInfoList()
            .Any(skill =>
                GExcelTableMgr.SkillTable.TryGetData(skill.Key) is { SkillUserType: OfPlayers } row
                && row.SkillType == type
                && IsSkillLevelUp(skill.Value, row)
            );

    [Badge(eBadgeType.SkillTab_Active, eBadgeType.MenuSkill)]
    public static bool IsActiveSkill() => AnySkill(Active);

    [Badge(eBadgeType.SkillTab_Passive, eBadgeType.MenuSkill)]
    public static bool IsPassiveSkill() => AnySkill(Passive);
}
