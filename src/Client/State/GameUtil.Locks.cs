namespace Vandor.Client;

// Why an entry of the menu is still closed.
public sealed partial class GameUtil
{
    /// <summary>The quest that opens it, as long as it isn't done; else null.</summary>
    public static string RequiredQuest(int uiSubId)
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
            ? ConstUtil.StringFormatKey("UI_Menu_ToolTip_RequiredQuest", main.ChapterID, main.Order, ConstUtil.GetLanguageText(quest.Name))
            : null;
    }

    /// <summary>The level that opens it, as long as it isn't reached; else null.</summary>
    public static string RequiredLevel(int uiSubId) =>
        GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubId) is { } row && ConstUtil.GetCurrentLevel() < row.UnlockLevel
            ? ConstUtil.StringFormatKey("UI_Menu_ToolTip_RequiredLevel", GUtilCore.GetShowLevel(row.UnlockLevel))
            : null;

    // ---- What has just opened shines until one has been there

    static readonly HashSet<int> _unseen = [];

    static void ResetStatics() => _unseen.Clear();

    public static bool IsUnseen(int uiSubId) => _unseen.Contains(uiSubId);

    public static bool IsAnythingUnseen => _unseen.Count > 0;

    public static void SetSeen(int uiSubId) => _unseen.Remove(uiSubId);

    /// <summary>Says so when an entry is still closed, for keys and other ways past its lock.</summary>
    public static bool IsOpenOrSay(int uiSubId)
    {
        if (!GExcelTableMgr.UISubCategoryTable.IsValidData(uiSubId) || IsOpenUI(uiSubId))
            return true;
        var reasons = new[] { RequiredQuest(uiSubId), RequiredLevel(uiSubId) }.Where(reason => reason != null);
        GameMsgCore.instance.Show_GameMsgNotice(string.Join("  ", reasons));
        return false;
    }
}
