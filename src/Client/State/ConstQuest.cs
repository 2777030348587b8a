#nullable enable
namespace Vandor.Client;

/// <summary>Rules for my hero's quests, and their state from the server.</summary>
public static partial class ConstQuest
{
    /// <summary>Id of the quest that auto play follows; 0 for none. The other two store the id while auto play is interrupted and during
    /// the way to another zone.</summary>
    public static int mAutoQuestID,
        mOldAutoQuestID,
        mMoveZoneAutoQuestID;

    /// <summary>Entity id of auto play's target for the quest.</summary>
    public static int mAutoQuestTargetID;
    public static long mGatherObjectID;

    /// <summary>Tabs that were open last in the quest window.</summary>
    public static int mQuestTabType,
        mSubQuestTabType;

    static void ForgetHero()
    {
        (mAutoQuestID, mOldAutoQuestID, mMoveZoneAutoQuestID, mAutoQuestTargetID, mGatherObjectID) = (0, 0, -1, 0, 0);
        mQuestTabType = mSubQuestTabType = 1;
        mNotifyAchievementDic.Clear();
        _completesAt.Clear();
    }

    static TData_QuestObjective? ObjectiveOf(QUEST_PROGRESS_INFO info) =>
        GExcelTableMgr.QuestObjectiveTable.GetData(info.quest_id, info.quest_objective_index);

    public static List<QUEST_PROGRESS_INFO> GetProgressQuestList() => GetMyCharInfo()._questProgressList;

    public static List<QUEST_PROGRESS_INFO> GetProgressQuestList(QUEST_CATEGORY questCategory) =>
        GetProgressQuestList().FindAll(info => info.quest_category == questCategory);

    public static QUEST_PROGRESS_INFO? GetMainQuestProgressInfo() =>
        GetProgressQuestList().Find(info => info.quest_category == QUEST_CATEGORY.MAIN);

    public static int GetProgressMainQuestId() => GetMainQuestProgressInfo()?.quest_id ?? 0;

    public static QUEST_PROGRESS_INFO? GetQuestProgressInfo(int questId) => GetProgressQuestList().Find(info => info.quest_id == questId);

    public static bool IsProgressQuestInfo(int questId) => GetQuestProgressInfo(questId) != null;

    public static int GetObjectiveIndex(QUEST_CATEGORY questCategory, int questId) =>
        GetProgressQuestList().Find(info => info.quest_category == questCategory && info.quest_id == questId)?.quest_objective_index ?? 0;

    public static List<QUEST_PROGRESS_INFO> GetFinishedSubQuestProgressList() =>
        GetProgressQuestList(QUEST_CATEGORY.SUB).FindAll(info => info.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED);

    /// <summary>Chapter of the current main quest, or the last chapter after the end of the story.</summary>
    public static int GetProgressChapterId()
    {
        if (GetMainQuestProgressInfo() is { } main)
            return GExcelTableMgr.QuestTable.GetData(main.quest_id)?.ChapterID ?? 0;
        return GExcelTableMgr.ChapterMainQuestTable.TryGetDataListById(GExcelTableMgr.ChapterMainQuestTable.Count) is { Count: > 0 } last
            ? last[^1].ChapterID
            : 0;
    }

    static List<TData_ChapterMainQuest> ChapterRows(int chapterId) =>
        GExcelTableMgr.ChapterMainQuestTable.TryGetDataListById(chapterId)?.FindAll(row => row.ClassID == GetCurrentPlayerClassId_Int())
        ?? [];

    public static int GetChapterMainQuestOrder(int chapterId, int questId) =>
        ChapterRows(chapterId).Find(row => row.QuestID == questId)?.Order ?? 0;

    /// <summary>Quests that are offered together as branches of the story.</summary>
    public static List<int> GetDivergeMainQuestList(int chapterId, int questId)
    {
        var order = GetChapterMainQuestOrder(chapterId, questId);
        return [.. ChapterRows(chapterId).Where(row => row.Order == order).Select(row => row.QuestID)];
    }

    /// <summary>After entering a zone, shows its quest marks and lets auto play continue the quest that it followed.</summary>
    public static void EnteredZone()
    {
        Screen.ShowQuestMarks();
        QuestFollow.AutoQuestCheck();
    }

    public static bool IsQuestLevel(int questId) =>
        GExcelTableMgr.QuestTable.GetData(questId) is { } row && GetCurrentLevel() >= row.QuestLevel;

    /// <summary>Ids of the entities that the current objectives require.</summary>
    public static List<int> GetQuestTargetEntityIDList()
    {
        var ids = new List<int>();
        foreach (var info in GetProgressQuestList())
            if (IsQuestLevel(info.quest_id) && ObjectiveOf(info) is { ParameterValue2: > 0 } objective)
                ids.Add(objective.ParameterValue2);
        return ids;
    }

    public static bool IsGatherQuest(int entityId) => ObjectiveAt(eQuestObjectiveType.GatherObject, entityId) != null;

    /// <summary>Current objective of this type for the entity, or null.</summary>
    public static TData_QuestObjective? ObjectiveAt(eQuestObjectiveType type, int entityId)
    {
        foreach (var info in GetProgressQuestList())
            if (
                GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) is { } objective
                && objective.QuestObjectiveType == (int)type
                && objective.ParameterValue2 == entityId
            )
                return objective;
        return null;
    }

    /// <summary>Whether the main quests have passed this step. Ids of main quests rise along the story.</summary>
    public static bool IsUnLockQuest(int unLockQuestId, int unLoackQuestobjId) =>
        GetMainQuestProgressInfo() is { } main
            ? main.quest_id > unLockQuestId || main.quest_id == unLockQuestId && main.quest_objective_index > unLoackQuestobjId
            : IsStoryOver;

    /// <summary>Whether the last main quest is completed. No main quest is in progress then, but all unlocked content stays open.</summary>
    public static bool IsStoryOver =>
        GetMainQuestProgressInfo() == null
        && GetCompleteQuestList().Exists(static info => GExcelTableMgr.QuestMainTable.TryGetData(info.quest_id) != null);

    /// <summary>Rewards of a quest, or null. A package is replaced by its contents for my hero's class, since the server unpacks it. Chests
    /// with random contents aren't unpacked.</summary>
    public static List<ITEM_AMOUNT>? GetRewardList(int questId)
    {
        const int Package = 1;
        if (
            questId == 0
            || GExcelTableMgr.QuestTable.GetData(questId) is not { } quest
            || GExcelTableMgr.ItemTable.TryGetData(quest.RewardItemID) is not { } item
        )
            return null;
        if (GExcelTableMgr.ItemTreasureBoxTable.TryGetData(item.ItemID) is not { TreasureBoxType: Package })
            return [new() { item_id = item.ItemID, amount = quest.RewardItemAmount }];
        return
        [
            .. ConstItem.GetBoxContents(item.ItemID).Select(row => new ITEM_AMOUNT { item_id = row.RewardItemID, amount = row.MinAmount }),
        ];
    }

    /// <summary>Applies an answer: the completed quest and the one in progress. Returns true if a quest was just finished.</summary>
    public static bool UpdateProgressQuestInfo(QUEST_INFO completeInfo, QUEST_PROGRESS_INFO questNextInfo)
    {
        var finished = false;
        if (questNextInfo is { quest_id: not 0 })
        {
            var held = GetProgressQuestList()
                .Find(info => info.quest_category == questNextInfo.quest_category && info.quest_id == questNextInfo.quest_id);
            if (held != null)
            {
                CopyQuest(held, questNextInfo);
                finished = held.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED;
            }
            else
            {
                // Only one main quest can be in progress.
                if (questNextInfo.quest_category == QUEST_CATEGORY.MAIN)
                    GetProgressQuestList().RemoveAll(info => info.quest_category == QUEST_CATEGORY.MAIN);
                var added = new QUEST_PROGRESS_INFO();
                CopyQuest(added, questNextInfo);
                GetProgressQuestList().Add(added);
            }
        }
        if (completeInfo != null)
            RemoveQuest(completeInfo);
        Records.Changed(eRecord.Quests);
        Screen.ShowQuestMarks();
        return finished;
    }

    public static void CopyQuest(QUEST_PROGRESS_INFO myProgressInfo, QUEST_PROGRESS_INFO progressInfo)
    {
        var (oldQuestId, oldIndex, oldValue) = (
            myProgressInfo.quest_id,
            myProgressInfo.quest_objective_index,
            myProgressInfo.quest_objective_value
        );
        if (progressInfo.auto_complete_remain_secondsSpecified)
        {
            myProgressInfo.auto_complete_remain_seconds = progressInfo.auto_complete_remain_seconds;
            _completesAt[progressInfo.quest_id] = Clock.Real + progressInfo.auto_complete_remain_seconds;
        }
        myProgressInfo.branch_quest_list.Refill(progressInfo.branch_quest_list);
        myProgressInfo.quest_category = progressInfo.quest_category;
        myProgressInfo.quest_id = progressInfo.quest_id;
        if (progressInfo.quest_objective_indexSpecified)
            myProgressInfo.quest_objective_index = progressInfo.quest_objective_index;
        if (progressInfo.quest_objective_valueSpecified)
            myProgressInfo.quest_objective_value = progressInfo.quest_objective_value;
        if (progressInfo.quest_progress_typeSpecified)
            myProgressInfo.quest_progress_type = progressInfo.quest_progress_type;
        NotifyMsg(oldQuestId, oldIndex, oldValue, progressInfo);
    }

    public static void RemoveQuest(QUEST_INFO questInfo) =>
        GetProgressQuestList().RemoveFirst(info => info.quest_category == questInfo.quest_category && info.quest_id == questInfo.quest_id);

    /// <summary>Shows a message about the progress of killing or gathering. After the objective has changed, the old one is shown with its
    /// full count.</summary>
    public static void NotifyMsg(int oldQuestId, int oldObjectiveIndex, int oldObjectiveValue, QUEST_PROGRESS_INFO progressInfo)
    {
        if (oldQuestId == 0 || !progressInfo.quest_objective_indexSpecified)
            return;
        if (
            GExcelTableMgr.QuestObjectiveTable.GetData(oldQuestId, oldObjectiveIndex) is not { } row
            || (eQuestObjectiveType)row.QuestObjectiveType is not (eQuestObjectiveType.KillMonster or eQuestObjectiveType.GatherObject)
        )
            return;
        var count = progressInfo.quest_objective_value;
        if (count <= oldObjectiveValue)
        {
            if (progressInfo.quest_objective_index == oldObjectiveIndex)
                return;
            count = row.ObjectiveValue;
        }
        GameMsgCore.instance.Show_GameMsgText($"{GetLanguageText(row.Descriptions)} ({count}/{row.ObjectiveValue})");
        if (row.FakeQuestItemID != 0)
            Screen.ShowQuestItem(row.FakeQuestItemID);
    }

    /// <summary>Called after a dialogue: if a quest required it, tells the server.</summary>
    public static bool ObjectiveDialogCompleteCheck(QUEST_CATEGORY category, int npcId)
    {
        foreach (var info in GetProgressQuestList(category))
        {
            if (ObjectiveOf(info) is not { } objective)
                return false;
            if (objective.ParameterValue2 != npcId)
                continue;
            if (objective.QuestObjectiveType == (int)eQuestObjectiveType.TalkToNPC)
                GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.TALK_TO_NPC, npcId);
            if (objective.QuestObjectiveType == (int)eQuestObjectiveType.GoToPosition)
                GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, npcId);
            return true;
        }
        return false;
    }

    /// <summary>Requests the item of a tutorial if the current quest or objective names one. Must be called before the answer about the
    /// quest is applied.</summary>
    public static bool TutorialQuestCheck(bool isObjectiveData)
    {
        if (GetMainQuestProgressInfo() is not { } main)
            return false;
        var lesson =
            !isObjectiveData ? GExcelTableMgr.QuestTable.TryGetData(main.quest_id)?.TutorialID
            : ObjectiveOf(main) is { } objective && main.quest_objective_value >= objective.ObjectiveValue - 1 ? objective.TutorialID
            : 0;
        if (lesson is not > 0)
            return false;
        GamePacket.instance.SendReq_TutorialItem(lesson.Value);
        return true;
    }

    /// <summary>Position of the portal on the way to another zone.</summary>
    public static bool IsMovableZonePathPos(int currentZoneId, int goToZoneId, out Vector3 portalPos)
    {
        var next = ZoneFind.instance.GetZonePathList(currentZoneId, goToZoneId) is [var first, ..] ? first : goToZoneId;
        portalPos = ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.Portal, next);
        return portalPos != default;
    }

    /// <summary>Whether enough monsters of this type were killed for the quest that auto play follows.</summary>
    public static bool ObjectiveCompleteCheck(int targetId) =>
        GetSelectQuestProgressInfo() is { } info
        && ObjectiveOf(info) is { QuestObjectiveType: (int)eQuestObjectiveType.KillMonster } objective
        && objective.ParameterValue2 == targetId
        && info.quest_objective_value >= objective.ObjectiveValue;
}

public enum eQuestObjectiveType
{
    None,
    KillMonster,
    TalkToNPC,
    GatherObject,
    GoToPosition,
    GetItem,
    UseItem,
    EnterDugeon,
    ClearDugeon,
    ChainRedov,
    Movie,
    EnchantItem,
    OptionEnchantItem,
    OptionReassingn,
    RegisterSkill,
    BoardWyvern,
    Changeform,
}

public partial interface IScreen
{
    /// <summary>Updates the quest marks above NPCs and other targets.</summary>
    void ShowQuestMarks();

    /// <summary>Shows an item that exists only in the story and never lies in the bag.</summary>
    void ShowQuestItem(int itemId);
}
