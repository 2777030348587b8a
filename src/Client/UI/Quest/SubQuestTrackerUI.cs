/*
 * Lists the side quests in hand and rebuilds the rows only when the combined hash of their IDs,
 * steps, counts and states differs from that of the last build.
 */
namespace Vandor.Client;

/// <summary>The side quests in hand, below the story. A finished one waits for a click.</summary>
public sealed class SubQuestTrackerUI : Component
{
    public SceneObject list;

    /// <summary>
    /// Differs from 17, the stamp of an empty list, so the first update fills the rows even when
    /// there are no quests.
    /// </summary>
    int _shown = -1;

    protected override void OnUpdate()
    {
        var stamp = 17;
        foreach (var info in ConstQuest.GetProgressQuestList())
            if (info.quest_category == QUEST_CATEGORY.SUB) stamp = HashCode.Combine(stamp, info.quest_id, info.quest_objective_index, info.quest_objective_value, info.quest_progress_type);
        if (stamp == _shown) return;
        _shown = stamp;
        GUtil.FillRows(list, ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB), (row, info) =>
        {
            var objective = GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index);
            var isDone = info.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED;
            GUtil.SetUILabelText(row, "txt", isDone ? $"[8fe08a]{ConstUtil.GetLanguageText("UI_Quest_Complete")}[-]"
                : $"{ConstUtil.GetLanguageText(objective?.Descriptions ?? "")}  [ffd27a]{info.quest_objective_value}/{objective?.ObjectiveValue}[-]");
            // isDone is fixed for this build; a change of state alters the stamp, which sets the
            // handler anew.
            GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => { if (isDone) PopupQuestComplete.Open(info); });
        });
    }
}
