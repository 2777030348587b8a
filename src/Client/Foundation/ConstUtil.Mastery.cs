namespace Vandor.Client;

// Mastery points, and other questions about my hero.
public static partial class ConstUtil
{
    public const int MAX_SKILL_ACT = 7,
        MAX_SKILL_STYLE = 5,
        MAX_SKILL_PASSIVE = 18;

    /// <summary>Whether a window has used the mouse wheel in this frame. The camera ignores it then.</summary>
    public static bool IsScrollWheelHandling;

    /// <summary>Whether the main screen exists, so that its chat can show lines.</summary>
    public static bool isUseWndMgr;

    static void ResetStatics() => IsScrollWheelHandling = isUseWndMgr = false;

    static TData_PlayerCharacterMasteryLevel MasteryRow(int level) => GExcelTableMgr.PlayerCharacterMasteryLevelTable.TryGetData(level);

    public static int GetCurrentMasteryStatPoint(eMasteryStatCategodyType type) =>
        GetMyCharInfo()._masteryStatPointList.Find(point => (int)point.category == (int)type)?.value ?? 0;

    public static int GetCurrentAllMasteryStatPoint() =>
        (int)Math.Clamp(GetMyCharInfo()._masteryStatPointList.Sum(point => (long)point.value), 0, int.MaxValue);

    /// <summary>Number of mastery points of a category that my hero's levels have given.</summary>
    public static int GetCurrentMaxMasteryStatPoint(eMasteryStatCategodyType type)
    {
        var sum = 0;
        for (var level = 1; level < GetCurrentMasteryLevel(); level++)
            if (MasteryRow(level) is { } row && row.RewardMasteryStatPointType == (int)type)
                sum += row.RewardMasteryStatPointValue;
        return sum;
    }

    public static int GetCurrentAllMaxMasteryStatPoint() =>
        Enumerable.Range(0, Math.Max(0, GetCurrentMasteryLevel())).Count(level => MasteryRow(level) != null);

    public static int GetCurrentMasteryStatValue() =>
        GetCurrentMasteryLevel() < 1 ? 0 : MasteryRow(GetCurrentMasteryLevel())?.MaxMasteryStatValue ?? 0;

    public static TData_ClassElixirMaxStat GetLastElixirMaxStat(int classID, int iLevel) =>
        GExcelTableMgr.ClassElixirMaxStatTable.TryGetData(iLevel, classID);

    /// <summary>Collection items that are in use.</summary>
    public static List<ITEM_INFO> GetCurrentCollectionItemList() =>
        GetCurrentItemList()
            .FindAll(item =>
                item.item_container_category == ITEM_CONTAINER_CATEGORY.COLLECTIONITEM
                && item.symboliclink_info_list.Exists(link => link.slot == 0)
            );

    public static bool HasPeriodItem() => GetMyCharInfo()._periodItemList.Count > 0;

    /// <summary>Whether my hero can use a social action. Only fireworks require an item.</summary>
    public static bool IsHaveSocialActionItem(eCommonActionType socialType) =>
        socialType switch
        {
            eCommonActionType.None => false,
            eCommonActionType.SocialFirework => GExcelTableMgr.CommonActionTable.GetData((int)socialType) is { RequireItemID: >= 1 } row
                && ConstItem.IsHaveItem(row.RequireItemID),
            _ => true,
        };

    public static bool IsPlayer_Slayer(ePlayerClassId classId) => classId == ePlayerClassId.Slayer;

    public static bool IsPlayer_Wizard(ePlayerClassId classId) => classId == ePlayerClassId.Wizard;

    public static bool IsPlayer_Berserker(ePlayerClassId classId) => classId == ePlayerClassId.Berserker;

    public static bool IsPlayer_Ranger(ePlayerClassId classId) => classId == ePlayerClassId.Ranger;

    public static bool IsPlayer_Slayer(int classId) => IsPlayer_Slayer((ePlayerClassId)classId);

    public static bool IsPlayer_Wizard(int classId) => IsPlayer_Wizard((ePlayerClassId)classId);

    public static bool IsPlayer_Berserker(int classId) => IsPlayer_Berserker((ePlayerClassId)classId);

    public static bool IsPlayer_Ranger(int classId) => IsPlayer_Ranger((ePlayerClassId)classId);

    /// <summary>Whether keys can move the hero now.</summary>
    public static bool IsAbleKeyboardInput() => Moment.Allows(eAllowed.WalkKeys);

    /// <summary>Whether keys can open windows now.</summary>
    public static bool IsAbleUIShortCutKeyInput() => Moment.Allows(eAllowed.MenuKeys);

    /// <summary>Parent object of all marks above entities.</summary>
    public static Transform GetMarkRootTransform()
    {
        var root = SceneObject.FindActive(NetObj_MarkRoot);
        return (root != null ? root : new SceneObject(NetObj_MarkRoot)).Transform;
    }

    public static void SafeDestroyChildAll(SceneObject go) => GUtilCore.SafeDestroyChildAll(go);

    public static void SetCurrentRedovNumber(int nRedov) => SetRedovNumber(nRedov);
}

public enum eMasteryStatCategodyType
{
    None,
    BasicBattle,
    CriticalHit,
    SkillnPvP,
}
