namespace Vandor.Client;

/// <summary>Functions that follow a quest: its objective becomes a goal for auto play, or opens the window that it needs.</summary>
public static partial class QuestFollow
{
    const float JumpBefore = 2,
        JumpNearSqr = 10;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    /// <summary>Starts following the quest, or stops if it is already being followed.</summary>
    public static void SetAutoQuestID(QUEST_PROGRESS_INFO questProgressInfo)
    {
        if (ConstQuest.mAutoQuestID == questProgressInfo.quest_id)
            ConstQuest.mAutoQuestID = 0;
        else
            ConstQuest.mAutoQuestID = ConstQuest.mOldAutoQuestID = questProgressInfo.quest_id;
        Auto._autoBtnMgr.OnClick_AI_Play(ConstQuest.mAutoQuestID != 0, true);
    }

    /// <summary>Goes on following the quest after a change of zone.</summary>
    public static void AutoQuestCheck()
    {
        var zone = GetCurrentZoneID();
        if (Globals.isReconnect && CutSceneUIMgr.mIsCutScene)
            StopAutoPlay();
        if (
            !CutSceneUIMgr.mIsRideWyvern
            && GetMyCharInfo()._enterReason != ENTER_REASON.PHASE_CHANGE
            && !ConstDungeon.IsDungeon(zone)
            && !ConstDungeon.IsEliteDungeon(zone)
        )
            AutoQuest(false);
    }

    public static void AutoQuest(bool isQuestNotifyClick)
    {
        if (ConstDungeon.IsDungeon(GetCurrentZoneID()))
            return;
        if (Moment.IsLesson)
        {
            StopAutoPlay();
            return;
        }
        if (!isQuestNotifyClick)
            SameZoneAllKillMonster();
        if (ConstQuest.mAutoQuestID != 0)
        {
            if (ConstQuest.GetSelectQuestProgressInfo() is { } followed && ObjectiveOf(followed) != null)
                SetQuestMode(followed);
            return;
        }
        // Teleports and cutscenes of the main quest start even if no quest is being followed.
        if (Auto._autoBtnMgr.IsAutoPlay() || ConstQuest.GetMainQuestProgressInfo() is not { } main || ObjectiveOf(main) is not { } row)
            return;
        GetObjectiveDataParameterValue(row, out _, out var target, out _);
        if (IsJump(row))
            Jump(row);
        else if (row.QuestObjectiveType == (int)eQuestObjectiveType.Movie && row.ParameterValue1 == GetCurrentZoneID())
            ShowScene(target);
    }

    static TData_QuestObjective ObjectiveOf(QUEST_PROGRESS_INFO info) =>
        GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index);

    /// <summary>Whether auto play can do something for the quest. Some objectives only the player can reach, such as drinking potions, and
    /// some only take time. A finished side quest may have to wait until tomorrow for its reward.</summary>
    public static bool IsLeading(QUEST_PROGRESS_INFO info) =>
        (info.quest_category, info.quest_progress_type) switch
        {
            (_, QUEST_PROGRESS_TYPE.WORK) => ObjectiveOf(info) is { } row && !IsBeyondAutoPlay(row),
            (QUEST_CATEGORY.SUB, QUEST_PROGRESS_TYPE.FINISHED) => ConstQuest.IsSubQuestAcceptLimit(),
            _ => true,
        };

    static bool IsBeyondAutoPlay(TData_QuestObjective row) =>
        (eQuestObjectiveType)row.QuestObjectiveType
            is eQuestObjectiveType.None
                or eQuestObjectiveType.GetItem
                or eQuestObjectiveType.UseItem
                or eQuestObjectiveType.ChainRedov
                or eQuestObjectiveType.OptionEnchantItem
                or eQuestObjectiveType.OptionReassingn;

    static bool IsJump(TData_QuestObjective row) =>
        row
            is {
                QuestObjectiveType: (int)eQuestObjectiveType.GoToPosition,
                QuestObjectiveParameterType3: (int)eQuestObjectiveParameterType.JumpPosition
            };

    /// <summary>Before talking to an NPC for a side quest, follows another side quest that has monsters to kill in the same zone.</summary>
    static void SameZoneAllKillMonster()
    {
        if (
            !SettingUIOptions._autoSubQuest
            || ConstQuest.mAutoQuestID == 0
            || ConstQuest.GetQuestProgressInfo(ConstQuest.mAutoQuestID) is not { quest_category: QUEST_CATEGORY.SUB } now
        )
            return;
        if (ObjectiveOf(now) is not { QuestObjectiveType: (int)eQuestObjectiveType.TalkToNPC } talk)
            return;
        var hunt = ConstQuest
            .GetProgressQuestList(QUEST_CATEGORY.SUB)
            .Find(info =>
                info != now
                && info.quest_progress_type == QUEST_PROGRESS_TYPE.WORK
                && ObjectiveOf(info) is { QuestObjectiveType: (int)eQuestObjectiveType.KillMonster } row
                && row.ParameterValue1 == talk.ParameterValue1
            );
        if (hunt != null)
            ConstQuest.mAutoQuestID = hunt.quest_id;
    }

    // ---- Target and position of an objective

    static void GetObjectiveDataParameterValue(TData_QuestObjective row, out int zoneId, out int targetId, out Vector3 pos)
    {
        (zoneId, targetId, pos) = (0, 0, default);
        switch ((eQuestObjectiveType)row.QuestObjectiveType)
        {
            case >= eQuestObjectiveType.KillMonster and <= eQuestObjectiveType.UseItem or eQuestObjectiveType.BoardWyvern:
                (zoneId, targetId) = (row.ParameterValue1, row.ParameterValue2);
                pos = GetFindTargetPos(zoneId, targetId, (eQuestObjectiveType)row.QuestObjectiveType);
                ConstQuest.mAutoQuestTargetID = targetId;
                break;
            case eQuestObjectiveType.EnterDugeon or eQuestObjectiveType.ClearDugeon:
                const int zone = (int)eQuestObjectiveParameterType.ZoneID;
                zoneId =
                    row.QuestObjectiveParameterType1 == zone ? row.ParameterValue1
                    : row.QuestObjectiveParameterType2 == zone ? row.ParameterValue2
                    : row.QuestObjectiveParameterType3 == zone ? row.ParameterValue3
                    : 0;
                break;
            case eQuestObjectiveType.Movie:
                (zoneId, targetId) = (row.ParameterValue1, row.ParameterValue2);
                break;
        }
    }

    /// <summary>Position of the target in this zone, or of the gate that leads to its zone.</summary>
    static Vector3 GetFindTargetPos(int goToZoneId, int targetId, eQuestObjectiveType objectiveType)
    {
        var here = GetCurrentZoneID();
        if (goToZoneId != here)
            return ConstQuest.IsMovableZonePathPos(here, goToZoneId, out var gate) ? gate : default;
        return ZoneDisposeDataMgr.instance.GetZoneDisposePos(
            objectiveType switch
            {
                eQuestObjectiveType.KillMonster => eEntityType.Monster,
                eQuestObjectiveType.TalkToNPC or eQuestObjectiveType.BoardWyvern => eEntityType.NPC,
                eQuestObjectiveType.GatherObject => eEntityType.Gather,
                eQuestObjectiveType.GoToPosition => eEntityType.QuestTrigger,
                _ => eEntityType.None,
            },
            targetId
        );
    }

    static void SetQuestMode(QUEST_PROGRESS_INFO info)
    {
        if (ObjectiveOf(info) is not { } row)
            return;
        if (IsBeyondAutoPlay(row))
        {
            StopAutoPlay();
            GameMsgCore.Notice("UI_Auto_OnlyPlayer", GetLanguageText(row.Descriptions));
            return;
        }
        GetObjectiveDataParameterValue(row, out var zone, out var target, out var pos);
        switch ((eQuestObjectiveType)row.QuestObjectiveType)
        {
            case eQuestObjectiveType.KillMonster:
                Auto.SetQuestMode(eAutoCommandType.Battle, zone, target, pos);
                break;
            case eQuestObjectiveType.TalkToNPC or eQuestObjectiveType.BoardWyvern:
                Auto.SetQuestMode(eAutoCommandType.Action, zone, target, pos);
                break;
            case eQuestObjectiveType.GoToPosition when IsJump(row):
                Jump(row);
                break;
            case eQuestObjectiveType.GatherObject or eQuestObjectiveType.GoToPosition:
                Auto.SetQuestMode(eAutoCommandType.Move, zone, target, pos);
                break;
            case eQuestObjectiveType.EnterDugeon or eQuestObjectiveType.ClearDugeon:
                StopAutoPlay();
                Screen.OpenDungeon(zone);
                break;
            case eQuestObjectiveType.Movie when zone == GetCurrentZoneID():
                ShowScene(target);
                break;
            case eQuestObjectiveType.Movie:
                Auto.SetQuestMode(eAutoCommandType.Move, zone, target, GetFindTargetPos(zone, target, eQuestObjectiveType.Movie));
                break;
            case eQuestObjectiveType.EnchantItem:
                StopAutoPlay();
                Screen.OpenSmithy(eBlacksmithTabType2.Tab_Enchant);
                break;
            case eQuestObjectiveType.RegisterSkill:
                StopAutoPlay();
                Screen.OpenWindow(eMenuType.Skill);
                break;
            case eQuestObjectiveType.Changeform:
                Screen.OfferShapes();
                break;
        }
    }

    /// <summary>Starts a cutscene of the story, but not during power saving, when nobody would see it, nor for a dead hero, since the popup
    /// for reviving him would end it.</summary>
    static void ShowScene(int entityId)
    {
        if (
            CutSceneUIMgr.instance != null
            && !PowerSavingMgr.IsSaving
            && !(GetCurrentPlayer().Is(out var me) && me.IsDead())
            && !CutSceneUIMgr.instance.HasJustEnded(entityId)
            && GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row
        )
            CutSceneUIMgr.instance.Entity_CutSceneStart(row, entityId);
    }

    static void StopAutoPlay() => Auto._autoBtnMgr.OnClick_AI_Play(false, false);

    /// <summary>Asks the server to teleport my hero to the objective's position, unless he is already there.</summary>
    static void Jump(TData_QuestObjective row)
    {
        Auto.CancelAutoMode();
        var (zone, here) = (row.ParameterValue1, GetCurrentZoneID());
        var place = ZoneDisposeDataMgr.instance.GetZoneDisposePosFront(eEntityType.QuestTrigger, row.ParameterValue2, JumpBefore);
        if (zone == here && Vector3.DistanceSquared(GetCurrentPlayerPos(), place) <= JumpNearSqr)
            return;
        GamePacket.instance.SendReq_TeleportToDestination(
            zone,
            Convert_CoordinateInfo(place),
            true,
            zone == here ? GetCurrentChannelId() : -1
        );
    }

    // ---- Quests that need the player

    /// <summary>Whether the quest now needs the player, so that auto play must stop. Opens the window for it.</summary>
    public static bool IsAutoQuestCompleteCheck(int questId)
    {
        if (ConstQuest.GetQuestProgressInfo(questId) is not { } info)
            return true;
        var isMain = info.quest_category == QUEST_CATEGORY.MAIN;
        if (isMain && info.branch_quest_list.Count >= 2)
        {
            StopAutoPlay();
            TakeStory(info);
            return true;
        }
        switch (info.quest_progress_type)
        {
            case QUEST_PROGRESS_TYPE.FINISHED:
                if (isMain || ConstQuest.IsSubQuestAcceptLimit())
                {
                    // Errands that only take time may end while the hero follows another quest or fights in a dungeon.
                    if (GExcelTableMgr.QuestSubTable.TryGetData(questId) is not { AutoCompleteTime: > 0 })
                        StopAutoPlay();
                    Screen.ShowQuestComplete(questId);
                }
                else
                {
                    // The quest can't be completed today, so there is nothing left to follow.
                    if (ConstQuest.mAutoQuestID == questId)
                        StopAutoPlay();
                    Screen.OpenSubQuests();
                }
                if (!isMain && ObjectiveOf(info) is { QuestObjectiveType: (int)eQuestObjectiveType.KillMonster })
                    Auto._autoBtnMgr.OnClick_AutoBattle(true);
                return true;
            case QUEST_PROGRESS_TYPE.CLOSED:
                if (isMain)
                    TakeStory(info);
                else
                    Screen.OpenSubQuests();
                return true;
        }
        if (!Moment.Holds(eMoment.Talk))
            return false;
        StopAutoPlay();
        return true;
    }

    /// <summary>Accepts the next main quest or offers its branches. Tells the player if the hero's level is too low.</summary>
    static void TakeStory(QUEST_PROGRESS_INFO next)
    {
        if (!ConstQuest.IsQuestLevel(next.quest_id))
            Screen.ShowLevelShortage();
        else
            GoOn(next);
    }

    /// <summary>Like the other overload, but without a message if the hero's level is too low. Used after a quest was completed or the hero
    /// has gained a level.</summary>
    public static void GoOn(QUEST_PROGRESS_INFO next)
    {
        if (next is not { quest_category: QUEST_CATEGORY.MAIN, quest_id: not 0 } || !ConstQuest.IsQuestLevel(next.quest_id))
            return;
        if (next.branch_quest_list.Count >= 2)
            Screen.OfferBranches(next.branch_quest_list);
        else
            SendQuestAccept(next.quest_id, QUEST_CATEGORY.MAIN);
    }

    // ---- Requests

    public static void SendQuestAccept(int questId, QUEST_CATEGORY category) =>
        GamePacket.instance.SendReq_AcceptQuest(new() { quest_category = category, quest_id = questId });

    public static void SendQuestComplete(int questId, QUEST_CATEGORY category, bool bComplete) =>
        GamePacket.instance.SendReq_CompleteQuest(new() { quest_category = category, quest_id = questId }, bComplete);

    public static void SendCancelQuest(int questId) =>
        GamePacket.instance.SendReq_CancelQuest(new() { quest_category = QUEST_CATEGORY.SUB, quest_id = questId });
}

public partial interface IScreen
{
    void OpenDungeon(int zoneId);
    void OpenSmithy(eBlacksmithTabType2 work);
    void OfferShapes();
    void OpenSubQuests();

    void OfferBranches(List<int> questIds);
    void ShowQuestComplete(int questId);
    void ShowLevelShortage();

    /// <summary>Opens an NPC's dialogue. Does nothing if the dialogue's ID is 0.</summary>
    void Talk(int npcEntityId, int dialogId);
}

public enum eQuestObjectiveParameterType
{
    None,
    ZoneID,
    EntityID,
    DialogID,
    ItemID,
    InstanceType,
    DungeonDifficultyType,
    MonsterGradeType,
    ItemType,
    EquipmentCategoryType,
    CollectionID,
    JumpPosition,
}
