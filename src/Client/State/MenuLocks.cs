#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>Why an entry of the menu is still closed, and which have just opened.</summary>
public static class MenuLocks
{
    /// <summary>The steps of the story that open it for my class; any of them will do.</summary>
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

    /// <summary>The quest that opens it, as long as it isn't done; else null.</summary>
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

    /// <summary>The level that opens it, as long as it isn't reached; else null.</summary>
    public static string? RequiredLevel(int uiSubId) =>
        GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubId) is { } row && GetCurrentLevel() < row.UnlockLevel
            ? StringFormatKey("UI_Menu_ToolTip_RequiredLevel", GUtilCore.GetShowLevel(row.UnlockLevel))
            : null;

    // ---- What has just opened

    static readonly HashSet<int> _open = [];
    static long _hero;

    static void ResetStatics()
    {
        _open.Clear();
        _hero = 0;
    }

    /// <summary>What is open when a hero comes in is no news.</summary>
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

    /// <summary>Tells, once, what a new level or a step of the story has opened.</summary>
    public static void TellNews()
    {
        foreach (var row in GExcelTableMgr.UISubCategoryTable.arrayData)
            if (GameUtil.IsOpenUI(row.UISubCategoryID) && _open.Add(row.UISubCategoryID))
                GameMsgCore.instance.Show_PopupMessage_UINotify(
                    eNotifyType.NEW_UI,
                    row.UISubCategoryID.ToString(CultureInfo.InvariantCulture)
                );
    }

    /// <summary>Says so when an entry is still closed, for keys and other ways past its lock.</summary>
    public static bool IsOpenOrSay(int uiSubId)
    {
        if (!GExcelTableMgr.UISubCategoryTable.IsValidData(uiSubId) || GameUtil.IsOpenUI(uiSubId))
            return true;
        var reasons = new[] { RequiredQuest(uiSubId), RequiredLevel(uiSubId) }.Where(reason => reason != null);
        GameMsgCore.instance.Show_GameMsgNotice(string.Join("  ", reasons));
        return false;
    }
}
