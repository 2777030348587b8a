namespace Vandor.Client;

/// <summary>The quests at the side of the main screen. A tap on one lets the hero follow it by himself.</summary>
public sealed partial class MainUI_QuestController : Component
{
    const string NotifyPrefab = "Prefabs/UI/UIObj/QuestUIWnd/MainUI_QuestNotify";
    const int SubQuestTab = 2,
        FewQuests = 4;

    public static MainUI_QuestController instance { get; private set; }

    static void ResetStatics() => instance = null;

    SceneObject mGo;
    Grid mGrid;
    ScrollView mScrollView;
    readonly List<MainUI_QuestNotify> mQuestNotifyList = [];
    readonly List<QUEST_PROGRESS_INFO> _here = [],
        _elsewhere = [];

    public List<MainUI_QuestNotify> _questNotifyList => mQuestNotifyList;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    protected override void OnCreated() => instance = this;

    protected override void OnStarted()
    {
        CreateUI();
        ShowQuest(true);
    }

    protected override void OnDestroyed()
    {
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
        ConstQuest.mAutoQuestID = 0;
    }

    // ---- The list

    public void Refresh(bool bReposition) => ShowQuest(bReposition);

    void ShowQuest(bool isReposition)
    {
        if (mGo == null || ConstUtil.IsPetRaceZone())
            return;
        InitNewItem();
        ItemListActive(false);
        var phase = GUtilCore.IsPhaseChange();
        var elite = ConstDungeon.IsEliteDungeon();
        var slot = 0;
        if (
            !elite
            && ConstQuest.GetMainQuestProgressInfo() is { } main
            && GExcelTableMgr.QuestTable.TryGetData(main.quest_id) is { } row
            && row.QuestLevel <= (int)ConstDataMgr.GetDesignerConfigValue("MaxLevel", 700)
        )
            Show(slot++, main);
        GatherHUDRefresh();
        if (phase)
            return;
        _here.Clear();
        _elsewhere.Clear();
        ConstQuest.GetSubQuestProgressList(_here, _elsewhere);
        foreach (var info in ConstQuest.GetFinishedSubQuestProgressList())
            Show(slot++, info);
        foreach (var info in _here)
            Show(slot++, info);
        if (!elite)
        {
            foreach (var info in _elsewhere)
                Show(slot++, info);
            if (ConstQuest.IsSubQuestAcceptLimit() && IsPossibleSubQuest())
                Show(slot, new() { quest_category = QUEST_CATEGORY.SUB, quest_progress_type = QUEST_PROGRESS_TYPE.CLOSED });
        }
        Reposition(elite || isReposition);
    }

    void Show(int slot, QUEST_PROGRESS_INFO info)
    {
        var entry = mQuestNotifyList[slot];
        entry.SetQuestNotify(info);
        entry.Owner.SetActive(true);
        ResetCheckAutoQuestTargetID(info.quest_progress_type, info.quest_id, info.quest_objective_index);
    }

    /// <summary>One for each quest, and one that offers another.</summary>
    void InitNewItem()
    {
        while (mQuestNotifyList.Count <= ConstQuest.GetProgressQuestList().Count)
        {
            var made = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(NotifyPrefab), mGrid.Owner, nameof(MainUI_QuestNotify));
            mQuestNotifyList.Add(made.Get<MainUI_QuestNotify>());
            made.SetActive(false);
        }
    }

    int ItemListActive(bool bActive)
    {
        var before = 0;
        foreach (var entry in mQuestNotifyList)
        {
            if (entry.Owner.Active)
                before++;
            entry.Owner.SetActive(bActive);
        }
        return before;
    }

    void Reposition(bool isReposition)
    {
        mGrid.Reposition();
        if (isReposition || ConstQuest.GetProgressQuestList().Count <= FewQuests)
            mScrollView.ResetPosition();
    }

    static bool IsPossibleSubQuest() =>
        Array.Exists(GExcelTableMgr.QuestSubTable.arrayData, static row => ConstQuest.IsSubQuestCheck(row, true));

    /// <summary>The rings around a target go with the objective.</summary>
    static void ResetCheckAutoQuestTargetID(QUEST_PROGRESS_TYPE progressType, int questId, int objectiveIndex)
    {
        if (
            progressType == QUEST_PROGRESS_TYPE.FINISHED
            && GExcelTableMgr.QuestObjectiveTable.TryGetData(questId, objectiveIndex) is { } row
            && row.ParameterValue2 == ConstQuest.mAutoQuestTargetID
        )
            ConstQuest.mAutoQuestTargetID = 0;
    }

    // ---- Taps

    public void SetAutoQuestID(QUEST_PROGRESS_INFO questProgressInfo)
    {
        if (ConstQuest.mAutoQuestID == questProgressInfo.quest_id)
            ConstQuest.mAutoQuestID = 0;
        else
            ConstQuest.mAutoQuestID = ConstQuest.mOldAutoQuestID = questProgressInfo.quest_id;
        MainUIWnd.instance.SetAutoPlay(ConstQuest.mAutoQuestID != 0, true);
    }

    public static void OpenSubQuests()
    {
        ConstQuest.mQuestTabType = ConstQuest.mSubQuestTabType = SubQuestTab;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Quest, true);
    }

    // ---- Requests

    public void SendQuestAccept(int questId, QUEST_CATEGORY category) =>
        GamePacket.instance.SendReq_AcceptQuest(new() { quest_category = category, quest_id = questId });

    public void SendQuestComplete(int questId, QUEST_CATEGORY category, bool bComplete) =>
        GamePacket.instance.SendReq_CompleteQuest(new() { quest_category = category, quest_id = questId }, bComplete);

    public void SendCancelQuest(int questId) =>
        GamePacket.instance.SendReq_CancelQuest(new() { quest_category = QUEST_CATEGORY.SUB, quest_id = questId });
}
