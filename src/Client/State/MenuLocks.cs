#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>Rules for locked menu entries: what unlocks them, and which have just been unlocked.</summary>
public static class MenuLocks
{
    /// <summary>Rows of the UISubCategory table for the dungeon and arena menus, which are locked inside dungeons.</summary>
    static readonly int[] ClosedInDungeons = [70, 71, 80];

    /// <summary>Whether the entry is locked because my hero is inside a dungeon.</summary>
    public static bool IsClosedHere(int uiSubId) =>
        ClosedInDungeons.Contains(uiSubId)
        && !ConstDungeon.IsEliteDungeon()
        && (ConstDungeon.IsDungeon(GetMyCharInfo()._zoneId) || GUtilCore.IsPhaseChange());

    /// <summary>Quest steps that unlock the entry for my hero's class. One of them is enough.</summary>
    public static List<TData_UISubCategoryUnlockQuest> UnlockQuests(int uiSubId)
    {
        var classId = GetCurrentPlayerClassId_Int();
        return
        [
            .. GExcelTableMgr.UISubCategoryUnlockQuestTable.arrayData.Where(row =>
                row.UISubCategoryID == uiSubId && row.ClassID == classId
            ),
        ];
    }

    public static bool IsPassed(TData_UISubCategoryUnlockQuest row, QUEST_PROGRESS_INFO main) =>
        row.QuestID < main.quest_id || row.QuestID == main.quest_id && row.QuestObjectiveIndex < main.quest_objective_index;

    /// <summary>Text with the quest that unlocks the entry, or null if that quest is done.</summary>
    public static string? RequiredQuest(int uiSubId)
    {
        var quests = UnlockQuests(uiSubId);
        if (
            quests.Count == 0
            || ConstQuest.IsStoryOver
            || ConstQuest.GetMainQuestProgressInfo() is { } now && quests.Exists(row => IsPassed(row, now))
        )
            return null;
        var id = quests[0].QuestID;
        return GExcelTableMgr.QuestMainTable.TryGetData(id) is { } main && GExcelTableMgr.QuestTable.TryGetData(id) is { } quest
            ? StringFormatKey("UI_Menu_ToolTip_RequiredQuest", main.ChapterID, main.Order, GetLanguageText(quest.Name))
            : null;
    }

    /// <summary>Text with the level that unlocks the entry, or null if the hero has reached it.</summary>
    public static string? RequiredLevel(int uiSubId) =>
        GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubId) is { } row && GetCurrentLevel() < row.UnlockLevel
            ? StringFormatKey("UI_Menu_ToolTip_RequiredLevel", GUtilCore.GetShowLevel(row.UnlockLevel))
            : null;

    // ---- Newly unlocked entries

    static readonly HashSet<int> _open = [];
    static long _hero;

    static void ResetStatics()
    {
        _open.Clear();
        _hero = 0;
    }

    /// <summary>Stores which entries are open when the hero enters, so that these aren't announced.</summary>
    public static void SetKnown()
    {
        if (_hero == GetMyCharInfo()._charId)
            return;
        _open.Clear();
        _hero = GetMyCharInfo()._charId;
        foreach (var row in GExcelTableMgr.UISubCategoryTable.arrayData)
            if (GameUtil.IsOpenUI(row.UISubCategoryID))
                _open.Add(row.UISubCategoryID);
    }

    /// <summary>Announces, once, the entries that a new level or main quest has unlocked.</summary>
    public static void TellNews()
    {
        foreach (var row in GExcelTableMgr.UISubCategoryTable.arrayData)
            if (GameUtil.IsOpenUI(row.UISubCategoryID) && _open.Add(row.UISubCategoryID))
                GameMsgCore.instance.Show_PopupMessage_UINotify(
                    eNotifyType.NEW_UI,
                    row.UISubCategoryID.ToString(CultureInfo.InvariantCulture)
                );
    }

    /// <summary>Whether the entry is open; if not, shows what unlocks it. Needed for key shortcuts, which work without the locked
    /// button.</summary>
    public static bool IsOpenOrSay(int uiSubId)
    {
        if (IsClosedHere(uiSubId))
        {
            GameMsgCore.Notice("UI_Menu_ToolTip_ClosedHere");
            return false;
        }
        if (!GExcelTableMgr.UISubCategoryTable.IsValidData(uiSubId) || GameUtil.IsOpenUI(uiSubId))
            return true;
        var reasons = new[] { RequiredQuest(uiSubId), RequiredLevel(uiSubId) }.Where(reason => reason != null);
        GameMsgCore.instance.Show_GameMsgNotice(string.Join("  ", reasons));
        return false;
    }
}
