/*
 * Turns the followed quest, whose id is in ConstQuest.mAutoQuestID (0 means none), into an auto
 * play command, a teleport, a scene or a window. AutoQuestCheck leads to AutoQuest, which finds
 * the quest's list row and passes it through SelectScrollItem to SetQuestMode, where the type of
 * the current objective decides. ObjectiveOf supplies the table row of that objective, and
 * GetObjectiveDataParameterValue reads zone, target and position from it. With no quest followed,
 * AutoQuest starts only jumps and scenes of the main quest. IsAutoQuestCompleteCheck tells instead
 * whether a quest waits for the player.
 */
namespace Vandor.Client;

// Following a quest by itself: its objective becomes work for auto play, or whatever else it asks for.
public sealed partial class MainUI_QuestController
{
    /// <summary>
    /// JumpNearSqr is compared with a squared distance, so 10 means about 3.16 units. It has to
    /// stay above the square of JumpBefore (4), or a hero near the trigger itself would be sent
    /// again.
    /// </summary>
    const float JumpBefore = 2,
        JumpNearSqr = 10;

    /// <summary>In a new zone it goes on.</summary>
    public void AutoQuestCheck()
    {
        var zone = GetCurrentZoneID();
        if (Globals.isReconnect && CutSceneUIMgr.mIsCutScene)
            StopAutoPlay();
        // AutoQuest repeats only the IsDungeon test, so the elite dungeon test holds back just
        // this automatic path.
        if (
            !CutSceneUIMgr.mIsRideWyvern
            && GetMyCharInfo()._enterReason is not (ENTER_REASON.PHASE_CHANGE or ENTER_REASON.PHASE_CHANGE_LEAVE)
            && !ConstDungeon.IsDungeon(zone)
            && !ConstDungeon.IsEliteDungeon(zone)
        )
            AutoQuest(false);
    }

    public void AutoQuest(bool isQuestNotifyClick)
    {
        if (ConstDungeon.IsDungeon(GetCurrentZoneID()))
            return;
        // && binds tighter than ||: a running tutorial blocks clicks too, while a waiting one
        // blocks only the calls that come without a click.
        if (PopupTutorial2.IsTutorial() || !isQuestNotifyClick && PopupTutorial2.IsWaiting)
        {
            Auto._autoBtnMgr.OnClick_AI_Play(false, false);
            return;
        }
        // Has to run before the lookup below, because it may put another quest into mAutoQuestID.
        if (!isQuestNotifyClick)
            SameZoneAllKillMonster();
        if (ConstQuest.mAutoQuestID != 0)
        {
            // Rows are reused and a hidden one keeps its last quest, so without the Active test a
            // stale row could match.
            var entry = mQuestNotifyList.Find(static entry =>
                entry.Owner.Active && entry._questProgressInfo.quest_id == ConstQuest.mAutoQuestID
            );
            if (entry != null && ObjectiveOf(entry._questProgressInfo) != null)
                SelectScrollItem(entry);
            // Returns even when no row was found: while a quest is followed, the main quest's jump
            // or scene is not started in its place.
            return;
        }
        // Jumps and scenes of the story come by themselves.
        if (Auto._autoBtnMgr.IsAutoPlay() || ConstQuest.GetMainQuestProgressInfo() is not { } main || ObjectiveOf(main) is not { } row)
            return;
        // Only the target is used here, for the scene, but the call can also change
        // mAutoQuestTargetID.
        GetObjectiveDataParameterValue(row, out _, out var target, out _, out _);
        if (IsJump(row))
            Jump(row);
        else if (row.QuestObjectiveType == (int)eQuestObjectiveType.Movie)
            ShowScene(target);
    }

    /// <summary>
    /// Keyed by quest id and current objective index, so the same quest yields another row once its
    /// index moves on. Callers treat null as nothing to do.
    /// </summary>
    static TData_QuestObjective ObjectiveOf(QUEST_PROGRESS_INFO info) =>
        GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index);

    /// <summary>
    /// A walk and a jump share the type GoToPosition; only the third parameter type tells them
    /// apart. A null row gives false.
    /// </summary>
    static bool IsJump(TData_QuestObjective row) =>
        row
            is {
                QuestObjectiveType: (int)eQuestObjectiveType.GoToPosition,
                QuestObjectiveParameterType3: (int)eQuestObjectiveParameterType.JumpPosition
            };

    /// <summary>
    /// With mAutoQuestID at 0 this cancels auto mode instead of starting it. The icons are drawn
    /// last, when the command is already set.
    /// </summary>
    public void SelectScrollItem(MainUI_QuestNotify questNotify)
    {
        SetQuestMode(questNotify, ConstQuest.mAutoQuestID != 0);
        ShowIcons();
    }

    void ShowIcons()
    {
        foreach (var entry in mQuestNotifyList)
            if (entry.Owner.Active)
                entry.ShowQuestIcon();
    }

    /// <summary>
    /// Clears only the mark. A command that auto play is carrying out is not cancelled here.
    /// </summary>
    public void OffAllQuest()
    {
        ConstQuest.mAutoQuestID = 0;
        ShowIcons();
    }

    /// <summary>Where there is something to hunt for one quest, talking for another can wait.</summary>
    void SameZoneAllKillMonster()
    {
        if (
            !SettingUIOptions._autoSubQuest
            || ConstQuest.mAutoQuestID == 0
            || ConstQuest.GetQuestProgressInfo(ConstQuest.mAutoQuestID) is not { quest_category: QUEST_CATEGORY.SUB } now
        )
            return;
        if (ObjectiveOf(now) is not { QuestObjectiveType: (int)eQuestObjectiveType.TalkToNPC } talk)
            return;
        // Both objective types keep their zone in ParameterValue1. If quest 201 is followed and
        // wants a talk in zone 5, and quest 202 is at work on a hunt in zone 5, 202 becomes the
        // followed one; a hunt in zone 6 changes nothing. Of several matches the first in the list
        // wins.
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

    // ---- What an objective means

    static void GetObjectiveDataParameterValue(
        TData_QuestObjective row,
        out int zoneId,
        out int targetId,
        out int dialogId,
        out Vector3 pos
    )
    {
        (zoneId, targetId, dialogId, pos) = (0, 0, 0, default);
        // Types without a case keep the zeros set above, so callers get zone 0, target 0 and the
        // default position.
        switch ((eQuestObjectiveType)row.QuestObjectiveType)
        {
            // The range rests on the numeric order of eQuestObjectiveType: a value placed between
            // KillMonster and UseItem would fall into this case as well.
            case >= eQuestObjectiveType.KillMonster and <= eQuestObjectiveType.UseItem or eQuestObjectiveType.BoardWyvern:
                (zoneId, targetId, dialogId) = (row.ParameterValue1, row.ParameterValue2, row.ParameterValue3);
                pos = GetFindTargetPos(zoneId, targetId, (eQuestObjectiveType)row.QuestObjectiveType);
                // A side effect besides the out values: the target is remembered until
                // ResetCheckAutoQuestTargetID finds a finished quest with the same target.
                ConstQuest.mAutoQuestTargetID = targetId;
                break;
            case eQuestObjectiveType.EnterDugeon or eQuestObjectiveType.ClearDugeon:
                const int zone = (int)eQuestObjectiveParameterType.ZoneID;
                // The zone may sit in any of the three parameters, so the slot whose type is
                // ZoneID (1) tells which value to read. Types 6, 1, 0 with values 2, 40, 0 give
                // zone 40. The first match wins, and none gives 0.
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

    /// <summary>Its place here, or the gate that leads to it.</summary>
    static Vector3 GetFindTargetPos(int goToZoneId, int targetId, eQuestObjectiveType objectiveType)
    {
        var here = GetCurrentZoneID();
        // A target in another zone can't be walked to directly, so the hero heads for the gate on
        // the way. Without a path the position stays at its default.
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

    void SetQuestMode(MainUI_QuestNotify questNotify, bool autoMode)
    {
        // The row that offers new sub quests has quest_id 0 and stops here, as does a quest
        // without an objective row. Neither starts nor cancels anything.
        if (questNotify._questProgressInfo is not { quest_id: not 0 } info || ObjectiveOf(info) is not { } row)
            return;
        if (!autoMode)
        {
            Auto.CancelAutoMode();
            return;
        }
        GetObjectiveDataParameterValue(row, out var zone, out var target, out _, out var pos);
        switch ((eQuestObjectiveType)row.QuestObjectiveType)
        {
            case eQuestObjectiveType.KillMonster:
                Auto.SetQuestMode(eAutoCommandType.Battle, zone, target, pos);
                break;
            case eQuestObjectiveType.TalkToNPC or eQuestObjectiveType.BoardWyvern:
                Auto.SetQuestMode(eAutoCommandType.Action, zone, target, pos);
                break;
            // Has to stand before the plain GoToPosition case below, which would give a Move
            // command instead of a teleport.
            case eQuestObjectiveType.GoToPosition when IsJump(row):
                Jump(row);
                break;
            case eQuestObjectiveType.GatherObject or eQuestObjectiveType.GoToPosition:
                Auto.SetQuestMode(eAutoCommandType.Move, zone, target, pos);
                break;
            // Auto play ends first, since from here the player has to choose in a window.
            case eQuestObjectiveType.EnterDugeon or eQuestObjectiveType.ClearDugeon:
                StopAutoPlay();
                OpenDungeon(zone);
                break;
            case eQuestObjectiveType.Movie:
                ShowScene(target);
                break;
            case eQuestObjectiveType.EnchantItem:
                StopAutoPlay();
                BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Enchant, 0);
                break;
            // No window is opened for these two; auto play just ends.
            case eQuestObjectiveType.OptionEnchantItem or eQuestObjectiveType.OptionReassingn:
                StopAutoPlay();
                break;
            case eQuestObjectiveType.RegisterSkill:
                StopAutoPlay();
                GameUIWndMgr.instance.OpenWindow(eMenuType.Skill, true);
                break;
            // Unlike the other cases that open something, this one leaves auto play as it is.
            case eQuestObjectiveType.Changeform:
                if (PopupUIWnd.TryGetPopupUI(nameof(PopupChangeform), eAnchorType.CENTER_RIGHT).Is(out var popup))
                    PopupUIMgr.instance.OpenPopup(popup);
                break;
        }
    }

    /// <summary>Fields of battle and arenas have a window of their own.</summary>
    static void OpenDungeon(int zone)
    {
        // A row in ZoneEliteDungeonTable decides which window opens, not the objective's type.
        if (GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zone) != null)
            DungeonUIWnd.OpenAt((int)eDungeonCategoryType.EliteDungeon, zone, 0);
        else
            ConstDungeon.OpenDungeonPartyUI(zone);
    }

    static void ShowScene(int entityId)
    {
        // Without a scene manager or an entity row nothing is shown, and the caller isn't told.
        if (CutSceneUIMgr.instance != null && GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row)
            CutSceneUIMgr.instance.Entity_CutSceneStart(row, entityId);
    }

    static void StopAutoPlay() => MainUIWnd.instance.SetAutoPlay(false, false);

    /// <summary>The server takes me there, unless I stand there already.</summary>
    static void Jump(TData_QuestObjective row)
    {
        // Comes before the distance test, so auto mode is cancelled even when no teleport is
        // needed.
        Auto.CancelAutoMode();
        var (zone, here) = (row.ParameterValue1, GetCurrentZoneID());
        var place = ZoneDisposeDataMgr.instance.GetZoneDisposePosFront(eEntityType.QuestTrigger, row.ParameterValue2, JumpBefore);
        // The zones are compared first, because a distance between places in different zones means
        // nothing. In the same zone 3 units away (9) counts as arrived, while 4 units (16) sends
        // the request.
        if (zone == here && Vector3.DistanceSquared(GetCurrentPlayerPos(), place) <= JumpNearSqr)
            return;
        // Within the zone the hero keeps his channel; for another zone -1 is passed in its place.
        GamePacket.instance.SendReq_TeleportToDestination(
            zone,
            Convert_CoordinateInfo(place),
            true,
            zone == here ? GetCurrentChannelId() : -1
        );
    }

    // ---- What a quest needs of the player

    /// <summary>True when it needs him, and auto play must not go on.</summary>
    public bool IsAutoQuestCompleteCheck(int questId)
    {
        // A quest without progress info also answers true, so the caller doesn't go on with it.
        if (ConstQuest.GetQuestProgressInfo(questId) is not { } info)
            return true;
        var isMain = info.quest_category == QUEST_CATEGORY.MAIN;
        // Tested before the progress type, so an open choice between branches comes first even for
        // a finished or closed main quest. A level too low is reported instead of the choice.
        if (isMain && info.branch_quest_list.Count >= 2)
        {
            StopAutoPlay();
            if (!ConstQuest.IsQuestLevel(questId))
                ShowLevelShortage();
            else if (PopupUIWnd.TryGetPopupUI<PopupQuestDiverge>(nameof(PopupQuestDiverge)).Is(out var choice))
                choice.ShowQuestDiverge(info.branch_quest_list);
            return true;
        }
        switch (info.quest_progress_type)
        {
            case QUEST_PROGRESS_TYPE.FINISHED:
                // A sub quest gets its own completion popup only when IsSubQuestAcceptLimit is
                // true; otherwise the sub quest window opens, by the same rule as a click on its
                // row.
                if (isMain || ConstQuest.IsSubQuestAcceptLimit())
                    ShowComplete(questId);
                else
                    OpenSubQuests();
                // Runs after ShowComplete, which stops auto play, so a finished hunt still ends
                // with auto battle switched on.
                if (!isMain && ObjectiveOf(info) is { QuestObjectiveType: (int)eQuestObjectiveType.KillMonster })
                    MainUIWnd.instance.SetAutoBattle(true);
                return true;
            case QUEST_PROGRESS_TYPE.CLOSED:
                // A closed main quest is accepted without asking if the level suffices. The answer
                // is true all the same, because the quest is not yet under way.
                if (!isMain)
                    OpenSubQuests();
                else if (ConstQuest.IsQuestLevel(questId))
                    SendQuestAccept(questId, info.quest_category);
                else
                    ShowLevelShortage();
                return true;
        }
        // In the remaining states the quest can go on by itself, unless a dialog is open and waits
        // for the player.
        if (!PopupDialog.IsOpen)
            return false;
        StopAutoPlay();
        return true;
    }

    static void ShowComplete(int questId)
    {
        // Stops auto play whether or not the popup can be had.
        StopAutoPlay();
        if (PopupUIWnd.TryGetPopupUI<PopupQuestComplete>(nameof(PopupQuestComplete)).Is(out var popup))
            popup.SetPopupQuestComplete(questId, ConstQuest.GetRewardList(questId));
    }

    static void ShowLevelShortage()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupQuestLevelShortage>(nameof(PopupQuestLevelShortage)).Is(out var popup))
            popup.SetQuestLevelShortage();
    }
}

/// <summary>
/// The numbers are compared with the parameter type columns of the objective table, and they follow
/// from the order here: ZoneID is 1, DialogID 3, JumpPosition 11. New names belong at the end, or
/// the existing rows change their meaning.
/// </summary>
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
