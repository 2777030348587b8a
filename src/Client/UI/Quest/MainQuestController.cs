/*
 * Lists the main quests of a chapter for the hero's class, with at most one quest unfolded into
 * its steps. Choosing a tab, clicking a quest and refreshing all end in ShowChapter, which
 * rebuilds the list from the tables and the quest progress. Quests and steps share one list of
 * MainQuestScroll rows, so a row can change its kind between two refreshes. A click on a quest row
 * goes back to the page through Refresh_UnFlod.
 */
namespace Vandor.Client;

/// <summary>Page of the main quests, by chapter. A quest unfolds to show its steps. Where the story branches, only the chosen branch stays
/// in the list.</summary>
public sealed class MainQuestController : QuestPage
{
    public TabRow chapters;
    public ScrollView scroll;
    public Table list;

    readonly List<MainQuestScroll> mMainQuestList = [];
    /// <summary>
    /// The chapter and the quest shown last, which Refresh draws again. An unfolded id of 0 means
    /// that all quests are folded.
    /// </summary>
    int mChapterID,
        _unfolded;

    protected override void OnCreated()
    {
        for (var i = 0; i < chapters.Transform.ChildCount; i++)
        {
            // Chapter ids start at 1 and tabs at 0, so the first tab is chapter 1. Tabs without a
            // chapter are hidden.
            var row = GExcelTableMgr.ChapterTable.TryGetData(i + 1);
            chapters.Transform.GetChild(i).Owner.SetActive(row != null);
            if (row != null)
                GUtil.SetUIButtonLabel(chapters.Transform.GetChild(i).Owner.Get<Button>(), GetLanguageText(row.Name));
        }
        chapters.Chose = chapter => ShowChapter(chapter + 1, ConstQuest.GetProgressMainQuestId());
    }

    protected override void OnEnabled() => chapters.Choose(ConstQuest.GetProgressChapterId() - 1);

    public override void Refresh() => ShowChapter(mChapterID, _unfolded, scrolls: false);

    /// <summary>Lists a chapter and scrolls to the current step. A refresh doesn't scroll, because the player may be reading
    /// elsewhere.</summary>
    void ShowChapter(int chapterId, int unfolded, bool scrolls = true)
    {
        (mChapterID, _unfolded) = (chapterId, unfolded);
        var steps = 0;
        var letter = 0;
        var here = 0;
        // Null when the unfolded quest isn't in progress. It then equals no step index, and the
        // list scrolls to the quest row itself.
        var stepInHand = ConstQuest.GetQuestProgressInfo(unfolded)?.quest_objective_index;
        foreach (var row in GExcelTableMgr.ChapterMainQuestTable.TryGetDataListById(chapterId) ?? [])
        {
            if (row.ClassID != GetCurrentPlayerClassId_Int() || GExcelTableMgr.QuestTable.TryGetData(row.QuestID) == null)
                continue;
            var ways = ConstQuest.GetDivergeMainQuestList(chapterId, row.QuestID);
            var order = row.Order.ToString();
            if (ways.Count >= 2)
            {
                // The letter alternates and is set before a branch can be skipped, so a branch
                // keeps its letter when it stands alone: if the second branch of order 5 was
                // taken, the list shows just "5-B".
                letter = letter == 1 ? 2 : 1;
                order += letter == 1 ? "-A" : "-B";
                // A branch counts as taken when it is completed, or in progress with no choice
                // pending. Find returns 0 if there is none, and then both branches stay in the
                // list.
                var taken = ways.Find(static way =>
                    ConstQuest.IsCompleteQuestList(QUEST_CATEGORY.MAIN, way) || ConstQuest.IsProgressQuestInfo(way) && !IsUndecided(way)
                );
                if (taken != 0 && taken != row.QuestID)
                    continue;
            }
            var open = row.QuestID == unfolded;
            if (open)
                here = steps;
            Row(mMainQuestList, steps++, list).SetMainQuestScrollItem(this, row.QuestID, order, open);
            if (open)
                foreach (var objective in GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(row.QuestID) ?? [])
                {
                    // Overrides the position of the quest row set above, so that the list scrolls
                    // to the step in hand.
                    if (objective.ObjectiveIndex == stepInHand)
                        here = steps;
                    Row(mMainQuestList, steps++, list).SetObjective(this, objective);
                }
        }
        HideFrom(mMainQuestList, steps);
        // The rows need their places before SetDragAmount, which reads their positions.
        list.Reposition();
        if (scrolls && steps > 0)
            SetDragAmount(here, steps - 1);
    }

    /// <summary>
    /// Scrolls in proportion to the depth of the row, and fully to an end when the row is within
    /// half a view of it. With a last row at 1000 and a half view of 300, a depth of 200 gives 0,
    /// 500 gives 0.5 and 800 gives 1. A single row has a depth of 0, which is tested before the
    /// division by zero.
    /// </summary>
    void SetDragAmount(int row, int lastRow)
    {
        float DepthOf(int index) => -mMainQuestList[index].Transform.LocalPosition.Y;

        var (depth, last, half) = (DepthOf(row), DepthOf(lastRow), scroll.Panel.FinalClip.W / 2);
        if (depth < half)
            depth = 0;
        else if (depth > last - half)
            depth = last;
        scroll.ResetPosition();
        scroll.SetDragAmount(0, depth == 0 ? 0 : depth / last);
    }

    // Whether the player still has to choose between the two branches.
    static bool IsUndecided(int questId) =>
        ConstQuest.GetQuestProgressInfo(questId) is { quest_progress_type: QUEST_PROGRESS_TYPE.CLOSED, branch_quest_list.Count: >= 2 };

    /// <summary>
    /// A click on the unfolded quest folds it; any other quest takes its place.
    /// </summary>
    public void Refresh_UnFlod(int questId) => ShowChapter(mChapterID, questId == _unfolded ? 0 : questId);
}

/// <summary>List row for a main quest or one of its steps.</summary>
public sealed class MainQuestScroll : Component
{
    const string Grey = BBC_COLOR_LIGHTGRAY,
        White = "[ffffff]",
        Now = "[ffb04a]",
        Dark = "[7a828c]";

    public SceneObject Quest,
        Objective,
        Reward,
        spr_complete,
        spr_going,
        spr_exp,
        spr_gold;
    public Label txt_number,
        txt_name,
        txt_desc,
        txt_progress,
        txt_exp,
        txt_gold,
        txt_step_number,
        txt_step,
        txt_step_exp,
        txt_step_gold;
    public Sprite btn_fold;

    MainQuestController _board;

    /// <summary>
    /// 0 on a step row, which makes OnClick ignore it. It has to be reset because the row may have
    /// shown a quest before.
    /// </summary>
    public int _questId { get; private set; }

    void Show(MainQuestController board, bool isQuest)
    {
        _board = board;
        Quest.SetActive(isQuest);
        Objective.SetActive(!isQuest);
        GetComponentSize(isQuest ? 100 : 44);
    }

    /// <summary>
    /// Sets the height of the row, as quests and steps take turns in the same rows.
    /// </summary>
    void GetComponentSize(int height) => Get<Widget>().Height = height;

    public void SetMainQuestScrollItem(MainQuestController board, int questId, string order, bool bFold)
    {
        Show(board, true);
        _questId = questId;
        // The id in progress splits the quests: with 120 in progress, 110 is done, 120 is going
        // and 130 is still to come.
        var (row, current) = (GExcelTableMgr.QuestTable.TryGetData(questId), ConstQuest.GetProgressMainQuestId());
        // Ids of the main quests rise with the story. If no main quest is in progress, all are completed.
        var (done, going) = (ConstQuest.IsCompleteQuestList(QUEST_CATEGORY.MAIN, questId) || current > questId, current == questId);
        spr_complete.SetActive(done && !going);
        foreach (var part in (ReadOnlySpan<SceneObject>)[spr_going, spr_exp, spr_gold])
            part.SetActive(going);
        txt_number.Text = order;
        txt_name.Text = (done ? Grey : White) + GetLanguageText(row.Name);
        txt_desc.Text = (going ? Now : Grey) + GetLanguageText(row.Descriptions);
        var steps = GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(questId)?.Count ?? 0;
        // The index counts from 0, so the text gives the steps already done: "2/5" while the third
        // step is in hand.
        txt_progress.Text = going ? $"{ConstQuest.GetObjectiveIndex(QUEST_CATEGORY.MAIN, questId)}/{steps}" : "";
        (txt_exp.Text, txt_gold.Text) = (GUtilCore.NumberToCommaText(row.RewardExp), GUtilCore.NumberToCommaText(row.RewardGold));
        btn_fold.FlipY = bFold;
        // A completed quest passes no rewards, so that none are offered again.
        QuestReward.Fill(Reward, done && !going ? null : ConstQuest.GetRewardList(questId));
    }

    public void SetObjective(MainQuestController board, TData_QuestObjective row)
    {
        Show(board, false);
        _questId = 0;
        var (current, step) = (ConstQuest.GetProgressMainQuestId(), ConstQuest.GetObjectiveIndex(QUEST_CATEGORY.MAIN, row.QuestID));
        // With step index 2 in hand, step 1 is dark, 2 is highlighted and 3 is grey. The rewards
        // of steps still to come are darkened, the others are white.
        var (color, reward) =
            current == row.QuestID && step == row.ObjectiveIndex ? (Now, White)
            : current > row.QuestID || current == row.QuestID && step > row.ObjectiveIndex ? (Dark, White)
            : (Grey, Dark);
        // The stored index starts at 0 and the number shown at 1.
        txt_step_number.Text = $"{color}{row.ObjectiveIndex + 1}.";
        txt_step.Text = $"{color}{GetLanguageText(row.Descriptions)}";
        txt_step_exp.Text = reward + GUtilCore.NumberToCommaText(row.RewardExp);
        txt_step_gold.Text = reward + GUtilCore.NumberToCommaText(row.RewardGold);
    }

    [Callable]
    public void OnClick()
    {
        if (_questId != 0)
            _board.Refresh_UnFlod(_questId);
    }
}
