#nullable enable
namespace Vandor.Client;

/// <summary>What keeps a dungeon shut for me.</summary>
public static class DungeonLock
{
    static TData_ZoneUnlockQuest? RowOf(int zoneId) =>
        GExcelTableMgr.ZoneUnlockQuestTable.TryGetData(zoneId, GetCurrentPlayerClassId_Int());

    public static bool IsOpen(int zoneId) =>
        RowOf(zoneId) is not { } row || ConstQuest.IsUnLockQuest(row.UnlockQuestID, row.UnLockQuestObjID);

    /// <summary>Whether a hunting ground would take me in: it has levels of its own besides. Any other zone without a lock is open.</summary>
    public static bool IsGroundOpen(int zoneId) =>
        IsOpen(zoneId)
        && (
            GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zoneId) is not { } ground
            || GetCurrentLevel() >= ground.MinEnterLevel && GetCurrentLevel() <= ground.MaxEnterLevel
        );

    /// <summary>The quest that opens it, as its chapter counts it; null when it is open.</summary>
    public static string? QuestNeeded(int zoneId)
    {
        if (IsOpen(zoneId) || GExcelTableMgr.QuestTable.TryGetData(RowOf(zoneId)!.UnlockQuestID) is not { } quest)
            return null;
        return $"[d05546]{quest.ChapterID}-{ConstQuest.GetChapterMainQuestOrder(quest.ChapterID, quest.QuestID)} {GetLanguageText(quest.Name)}[-]";
    }
}
