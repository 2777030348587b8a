#nullable enable
namespace Vandor.Client;

/// <summary>Rules that say whether a dungeon is unlocked for my hero.</summary>
public static class DungeonLock
{
    static TData_ZoneUnlockQuest? RowOf(int zoneId) =>
        GExcelTableMgr.ZoneUnlockQuestTable.TryGetData(zoneId, GetCurrentPlayerClassId_Int());

    public static bool IsOpen(int zoneId) =>
        RowOf(zoneId) is not { } row || ConstQuest.IsUnLockQuest(row.UnlockQuestID, row.UnLockQuestObjID);

    /// <summary>Whether my hero can enter the zone. Elite dungeons also have a level range.</summary>
    public static bool IsGroundOpen(int zoneId) =>
        IsOpen(zoneId)
        && (
            GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zoneId) is not { } ground
            || GetCurrentLevel() >= ground.MinEnterLevel && GetCurrentLevel() <= ground.MaxEnterLevel
        );

    /// <summary>Text with the quest that unlocks the dungeon, or null if it is unlocked.</summary>
    public static string? QuestNeeded(int zoneId)
    {
        if (IsOpen(zoneId) || GExcelTableMgr.QuestTable.TryGetData(RowOf(zoneId)!.UnlockQuestID) is not { } quest)
            return null;
        return $"[d05546]{quest.ChapterID}-{ConstQuest.GetChapterMainQuestOrder(quest.ChapterID, quest.QuestID)} {GetLanguageText(quest.Name)}[-]";
    }
}
