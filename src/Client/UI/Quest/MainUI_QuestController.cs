/*
 * Keeps the list of tracked quests on the main screen in step with the game's records. OnStarted
 * finds the child objects and draws once; after that a change to quests, hero or zone leads to
 * ShowQuest, which fills one MainUI_QuestNotify row per quest. OnUpdate redraws only the icons,
 * when the followed quest or auto mode has changed. Rows are reused rather than destroyed, so code
 * that walks mQuestNotifyList has to skip those that are not active.
 */
namespace Vandor.Client;

/// <summary>Component that lists the tracked quests at the side of the main screen. A click on a quest makes auto play follow it.</summary>
public sealed class MainUI_QuestController : Component
{
    const string NotifyPrefab = "Prefabs/UI/UIObj/QuestUIWnd/MainUI_QuestNotify";
    const int FewQuests = 4;

    public static MainUI_QuestController instance { get; private set; }

    static void ResetStatics() => instance = null;

    SceneObject mGo;
    Grid mGrid;
    ScrollView mScrollView;
    readonly List<MainUI_QuestNotify> mQuestNotifyList = [];
    readonly List<QUEST_PROGRESS_INFO> _tracked = [];
    (int Quest, bool IsAuto) _shown;
    /// <summary>
    /// Count from the last draw, kept so that ShowQuest can tell whether another quest was finished
    /// since.
    /// </summary>
    int _finished;

    public List<MainUI_QuestNotify> _questNotifyList => mQuestNotifyList;

    protected override void OnCreated()
    {
        instance = this;
        Redraw.With(this, eRecord.Quests | eRecord.Hero | eRecord.Zone, () => ShowQuest(false));
    }

    protected override void OnStarted()
    {
        CreateUI();
        // Needs CreateUI first, because ShowQuest returns at once while mGo is null.
        ShowQuest(true);
    }

    protected override void OnDestroyed()
    {
        // Another controller may have taken the place already, and its reference must survive the
        // end of this one.
        if (ReferenceEquals(instance, this))
            instance = null;
        mQuestNotifyList.Clear();
    }

    void CreateUI()
    {
        if (mGo != null)
            return;
        mGo = Owner;
        mScrollView = GUtilCore.GetChild<ScrollView>(mGo, "ScrollView");
        mGrid = GUtilCore.GetChild<Grid>(mGo, "ScrollView/UIGrid");
    }

    /// <summary>The followed quest is compared each frame, because many actions change it.</summary>
    protected override void OnUpdate()
    {
        if (_shown == (ConstQuest.mAutoQuestID, AutoPlayMgr.instance.IsAutoMode()))
            return;
        _shown = (ConstQuest.mAutoQuestID, AutoPlayMgr.instance.IsAutoMode());
        foreach (var entry in mQuestNotifyList)
            if (entry.Owner.Active)
                entry.ShowQuestIcon();
    }

    // ---- The list

    public void Refresh(bool bReposition) => ShowQuest(bReposition);

    void ShowQuest(bool isReposition)
    {
        if (mGo == null || ConstUtil.IsPetRaceZone())
            return;
        ConstQuest.GetTrackedQuestList(_tracked);
        // Finished quests are listed first; scroll to the top when there is a new one.
        var before = _finished;
        // Going from 1 to 2 finished quests scrolls to the top; going from 2 to 1 leaves the
        // scroll position to the other conditions.
        _finished = _tracked.Count(static quest => quest.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED);
        isReposition |= _finished > before;
        // Adds a last row without a quest, so its quest_id stays 0. MainUI_QuestNotify knows it by
        // SUB and CLOSED and shows it as an offer.
        if (ConstQuest.IsPossibleSubQuest())
            _tracked.Add(new() { quest_category = QUEST_CATEGORY.SUB, quest_progress_type = QUEST_PROGRESS_TYPE.CLOSED });
        // The list only grows here: after 6 quests and then 4, six rows remain and the last two
        // are hidden below.
        while (mQuestNotifyList.Count < _tracked.Count)
            mQuestNotifyList.Add(
                GUtilCore
                    .NewPrefabGameObj(Resources.Load<SceneObject>(NotifyPrefab), mGrid.Owner, nameof(MainUI_QuestNotify))
                    .Get<MainUI_QuestNotify>()
            );
        for (var i = 0; i < mQuestNotifyList.Count; i++)
        {
            mQuestNotifyList[i].Owner.SetActive(i < _tracked.Count);
            if (i >= _tracked.Count)
                continue;
            mQuestNotifyList[i].SetQuestNotify(_tracked[i]);
            ResetCheckAutoQuestTargetID(_tracked[i]);
        }
        GatherHUDRefresh();
        // Comes after the rows are switched on or off, so that the grid lays out the current set.
        mGrid.Reposition();
        if (isReposition || ConstDungeon.IsEliteDungeon() || ConstQuest.GetProgressQuestList().Count <= FewQuests)
            mScrollView.ResetPosition();
    }

    /// <summary>Removes the mark on the quest's target once the objective is reached.</summary>
    static void ResetCheckAutoQuestTargetID(QUEST_PROGRESS_INFO info)
    {
        // Only the target id is compared, not the quest, so a finished quest with the same target
        // as the followed one clears it too.
        if (
            info.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED
            && GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) is { } row
            && row.ParameterValue2 == ConstQuest.mAutoQuestTargetID
        )
            ConstQuest.mAutoQuestTargetID = 0;
    }

    static void GatherHUDRefresh()
    {
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity.Is(out BaseGather gather))
                gather.Refresh_NameHUDCheck();
    }
}
