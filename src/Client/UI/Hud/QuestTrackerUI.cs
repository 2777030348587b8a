/*
 * Watches the main quest each frame and rewrites title and description only when the quest,
 * objective, progress or state in _shown has changed. A click either opens the completion popup or
 * toggles the automatic questing.
 */
namespace Vandor.Client;

/// <summary>What the story asks for. A click sends the hero on his way.</summary>
public sealed class QuestTrackerUI : Component
{
    public Label txt_title, txt_desc;
    public Sprite spr_auto;

    (int, int, int, QUEST_PROGRESS_TYPE) _shown = (-1, 0, 0, 0);

    protected override void OnUpdate()
    {
        // Stands before the early return because it pulses every frame, between 0.30 and 1.00,
        // while auto play is on.
        spr_auto.Alpha = AutoPlayMgr.IsCreated() && AutoPlayMgr.instance._autoBtnMgr.IsAuto() ? 0.65f + 0.35f * MathF.Sin(Clock.Time * 4) : 0;
        var info = ConstQuest.GetMainQuestProgressInfo();
        // No quest gives all zeros, which differs from the initial -1, so the "none" title is
        // still written on the first frame.
        var now = info == null ? default : (info.quest_id, info.quest_objective_index, info.quest_objective_value, info.quest_progress_type);
        if (_shown == now) return;
        _shown = now;
        var objective = info == null ? null : GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index);
        txt_title.Text = info == null || GExcelTableMgr.QuestTable.TryGetData(info.quest_id) is not { } quest ? ConstUtil.GetLanguageText("UI_Quest_None") : ConstUtil.GetLanguageText(quest.Name);
        // The count appears only for objectives that need more than one, such as 3/10.
        txt_desc.Text = objective == null ? "" : info.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED ? $"[8fe08a]{ConstUtil.GetLanguageText("UI_Quest_Complete")}[-]"
            : objective.ObjectiveValue > 1 ? $"{ConstUtil.GetLanguageText(objective.Descriptions)}  [ffd27a]{info.quest_objective_value}/{objective.ObjectiveValue}[-]" : ConstUtil.GetLanguageText(objective.Descriptions);
    }

    [Callable] public void OnClick_Quest()
    {
        // Having no quest also ends in ToggleAuto, since the pattern doesn't match null.
        if (ConstQuest.GetMainQuestProgressInfo() is { quest_progress_type: QUEST_PROGRESS_TYPE.FINISHED } done) PopupQuestComplete.Open(done);
        else QuestMgr.ToggleAuto();
    }
}
