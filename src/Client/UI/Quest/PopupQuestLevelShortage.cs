/*
 * Tells the player which level the main quest needs and shows whether two ways to gain levels are
 * open to him. SetQuestLevelShortage opens the popup, then SetScenarioLock and SetDailyLock each
 * compare the hero's level and story progress with the unlock tables. Both pass their result to
 * Lock, which shows the reasons on the button. The click handlers close the popup before they open
 * their destination.
 */
namespace Vandor.Client;

/// <summary>Popup shown when the hero's level is too low for the next main quest, with buttons to places where he can gain
/// levels.</summary>
public sealed class PopupQuestLevelShortage : ZonePopup<PopupQuestLevelShortage>
{
    const int ScenarioZone = 1000,
        ScenarioMenu = 71,
        DailyZone = 2001,
        AboveReason = 9;

    public Button btn_scenario,
        btn_daily;
    public Label txt_need;

    public void SetQuestLevelShortage()
    {
        Show();
        if (ConstQuest.GetMainQuestProgressInfo() is { } main && GExcelTableMgr.QuestTable.TryGetData(main.quest_id) is { } quest)
            txt_need.Text = StringFormatKey("UI_Quest_Level", quest.QuestLevel);
        SetScenarioLock();
        SetDailyLock();
    }

    /// <summary>
    /// A needsLevel or needsQuest of 0 means that this isn't a reason, so its label stays hidden.
    /// An open button shows neither.
    /// </summary>
    static void Lock(Button button, bool open, int needsLevel, int needsQuest)
    {
        var (level, quest) = (
            GUtilCore.GetChild<Label>(button.Owner, "txt_level_lock"),
            GUtilCore.GetChild<Label>(button.Owner, "txt_quest_lock")
        );
        GUtilCore.SetActive(level, !open && needsLevel > 0);
        // A quest that is already complete isn't named as a reason.
        GUtilCore.SetActive(quest, !open && needsQuest > 0 && !ConstQuest.IsCompleteQuestList(QUEST_CATEGORY.MAIN, needsQuest));
        // Without a reason below it, the name is centered.
        var name = GUtilCore.GetChild(button.Owner, "txt").Transform;
        // Reads the active states set just above, so it must come after them.
        name.LocalPosition = name.LocalPosition with { Y = level.Owner.Active || quest.Owner.Active ? AboveReason : 0 };
        level.Text = $"Lv.{needsLevel} {GetLanguageText("UI_CommonText_Need")}";
        if (GExcelTableMgr.QuestTable.TryGetData(needsQuest) is { } row)
            quest.Text = GetLanguageText(row.Name);
        // Gives one reason only, and the level goes before the quest. It uses the texts filled in
        // above.
        WhyNot.Set(
            button,
            open ? null
                : needsLevel > 0 ? level.Text
                : StringFormatKey("UI_Dungeon_StoryFirst", quest.Text)
        );
    }

    void SetScenarioLock()
    {
        if (GExcelTableMgr.UISubCategoryTable.TryGetData(ScenarioMenu) is not { } menu)
            return;
        var grown = GetCurrentLevel() >= menu.UnlockLevel;
        // Without a row for the hero's class only the level counts. Otherwise the main quest must
        // have reached the row's step, where a higher id counts as later: for quest 30, step 2,
        // the button is closed at step 1 of quest 30, but open at its step 2 or anywhere in quest
        // 31. The level is passed on as a reason only while it is missing.
        if (GExcelTableMgr.UISubCategoryUnlockQuestTable.TryGetData(ScenarioMenu, GetCurrentPlayerClassId_Int()) is not { } row)
            Lock(btn_scenario, grown, menu.UnlockLevel, 0);
        else if (ConstQuest.GetMainQuestProgressInfo() is { } main)
            Lock(
                btn_scenario,
                grown
                    && (
                        main.quest_id > row.QuestID || main.quest_id == row.QuestID && main.quest_objective_index >= row.QuestObjectiveIndex
                    ),
                grown ? 0 : menu.UnlockLevel,
                row.QuestID
            );
    }

    void SetDailyLock()
    {
        if (GExcelTableMgr.ZoneUnlockQuestTable.TryGetData(DailyZone, GetCurrentPlayerClassId_Int()) is not { } row)
            return;
        // The story may open the dungeon before the hero has the level for it.
        var needsLevel = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(DailyZone, 1)?.MinEnterLevel ?? 0;
        // Names one obstacle at a time: the level matters only once the quest has unlocked the
        // zone, and before that 0 keeps it out of the reasons.
        if (ConstQuest.IsUnLockQuest(row.UnlockQuestID, row.UnLockQuestObjID))
            Lock(btn_daily, GetCurrentLevel() >= needsLevel, needsLevel, 0);
        else
            Lock(btn_daily, false, 0, row.UnlockQuestID);
    }

    [Callable]
    public void OnClick_Sub()
    {
        Close();
        Screen.OpenSubQuests();
    }

    [Callable]
    public void OnClick_Scenario()
    {
        Close();
        DungeonUIWnd.OpenAt((int)eDungeonCategoryType.Dungeon, ScenarioZone, 0);
    }

    [Callable]
    public void OnClick_Daily()
    {
        Close();
        DungeonUIWnd.OpenAt((int)eDungeonCategoryType.DailyDungeon, DailyZone, 0);
    }

    [Callable]
    public void OnClick_Close() => Close();
}
