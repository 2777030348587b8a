namespace Vandor.Client;

/// <summary>State of my hero's gathering, from the request to the last answer. The mark over the object shows the progress.</summary>
public static class Gathering
{
    // Seconds for which auto battle waits for an answer of the server.
    const float Patience = 2;

    /// <summary>Object IDs of what my hero is near enough to gather.</summary>
    static readonly HashSet<long> _near = [];

    /// <summary>Time of the last step: the request, the start of the work, or its end.</summary>
    static double _begun;
    static float _lasts;

    /// <summary>Whether the work is finished and reported to the server, whose answer with the items is still missing.</summary>
    static bool _isDone;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    static void ForgetHero()
    {
        _near.Clear();
        Forget();
    }

    /// <summary>Progress from 0 to 1; -1 if my hero isn't gathering this object.</summary>
    public static float ProgressOf(long objectId) =>
        _lasts <= 0 || ConstQuest.mGatherObjectID != objectId ? -1 : Math.Min(1, (float)(Clock.Time - _begun) / _lasts);

    // ---- Objects within reach

    public static bool IsNear(long objectId) => _near.Contains(objectId);

    /// <summary>Shows the mark over an object within reach. Some objects have it only while a quest needs them.</summary>
    public static void ShowGatherEnterEvent(BaseEntity thing)
    {
        if (
            GExcelTableMgr.EntityGatherTable.TryGetData(thing._entityId) is not { } gather
            || gather.IsActivateOnQuest != 0 && !IsWantedHere(thing._entityId)
        )
            return;
        _near.Add(thing._objectId);
        Screen.ShowGatherMark(thing);
    }

    public static void ShowGatherExitEvent(long objectId)
    {
        _near.Remove(objectId);
        Screen.HideGatherMark(objectId);
    }

    static bool IsWantedHere(int entityId)
    {
        foreach (var info in ConstQuest.GetProgressQuestList())
            if (
                GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) is { } row
                && row.ParameterValue1 == GetCurrentZoneID()
                && row.ParameterValue2 == entityId
            )
                return true;
        return false;
    }

    // ---- Gathering

    /// <summary>Whether my hero gathers something, from the request to the last answer. Auto battle would lead him away from it.</summary>
    public static bool IsUnderWay => ConstQuest.mGatherObjectID != 0 && Clock.Time < _begun + _lasts + Patience;

    /// <summary>Asks to gather an object. Replaces an earlier request: my hero gathers one object at a time.</summary>
    public static void SendBeginGather(long objectId)
    {
        (_begun, _lasts, _isDone) = (Clock.Time, 0, false);
        ConstQuest.mGatherObjectID = objectId;
        GamePacket.instance.SendReq_BeginGather(objectId);
    }

    /// <summary>Starts the work after the server's answer. Ignored if my hero has turned to something else since the request.</summary>
    public static void AckBeginGather(long objectId)
    {
        if (objectId != ConstQuest.mGatherObjectID)
            return;
        if (
            !GetCurrentPlayer().Is(out var me)
            || !me.IsState_CanMove()
            || !NetObjectMgr.instance.FindEntityFromAllObjects(objectId).Is(out BaseGather thing)
            || thing.GatherData is not { } row
            || !IsNear(objectId)
        )
        {
            CancelGather();
            return;
        }
        me.MyPlayerController.FSM_ChangeState(eAIEntityState.Gather, 0);
        (_begun, _lasts) = (Clock.Time, GatherRate() * row.CastTime);
        me.SetRotToTarget(thing.Pos);
    }

    /// <summary>Factor on the duration: some transformations gather faster.</summary>
    static float GatherRate() =>
        GetCurrentPlayer()._modelChangeformType == eChangeformType.NPC
        && GetCurrentPlayer()._itemInfoChangeform is { } form
        && GExcelTableMgr.ItemChangeformLevelTable.TryGetData(form.item_id, form.equipment_level) is { } level
            ? Math.Max(0.5f, 1 - level.GatheringSpeed)
            : 1;

    /// <summary>Called in each frame.</summary>
    public static void Step()
    {
        if (_lasts <= 0)
            return;
        var id = ConstQuest.mGatherObjectID;
        if (!NetObjectMgr.instance.IsValidData(id))
        {
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("SVR_ERROR_CHAR_NO_GATHER"));
            Forget();
            Rest();
        }
        else if (Clock.Time >= _begun + _lasts)
        {
            (_begun, _lasts) = (Clock.Time, 0);
            if (Auto.IsAutoMode() && !IsNowGatherQuest(id))
                CancelGather();
            else
            {
                _isDone = true;
                GamePacket.instance.SendReq_EndGather(id, false);
            }
        }
        else
            return;
        ShowGatherExitEvent(id);
    }

    /// <summary>Whether the object may be gathered now: those that exist only for quests need one that asks for them. Before the last
    /// object of a quest, auto play is turned off so that it doesn't go on to another one.</summary>
    static bool IsNowGatherQuest(long objectId)
    {
        if (
            !NetObjectMgr.instance.FindEntityFromAllObjects(objectId).Is(out var thing)
            || GExcelTableMgr.EntityGatherTable.TryGetData(thing._entityId) is not { } gather
        )
            return false;
        if (gather.IsActivateOnQuest == 0)
            return true;
        foreach (var info in ConstQuest.GetProgressQuestList())
        {
            if (
                GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index)
                    is not { QuestObjectiveType: (int)eQuestObjectiveType.GatherObject } row
                || row.ParameterValue2 != thing._entityId
            )
                continue;
            if (info.quest_objective_value >= row.ObjectiveValue - 1)
                Auto.SetAutoMode(eAutoMode.None);
            return true;
        }
        return false;
    }

    /// <summary>Handles the server's refusal. The object that my hero gathered before is given up, too.</summary>
    public static void RefuseGather(long objectId)
    {
        if (objectId != ConstQuest.mGatherObjectID)
            return;
        Forget();
        Rest();
    }

    /// <summary>Ends the work after the server's answer. Ignored if my hero had cancelled: he may already be gathering the next object, or
    /// the same one again.</summary>
    public static void AckEndGather()
    {
        if (!_isDone)
            return;
        Forget();
        if (GetCurrentPlayer() == null || !GetCurrentPlayer().IsState_Gather())
            return;
        Rest();
        if (Auto.IsAutoCommand_Move() && Auto.currentCommand.targetEntityType == eEntityType.Gather)
            Auto.CancelAutoCommand();
    }

    /// <summary>Cancels the gathering, because the server says so or my hero walks away.</summary>
    public static void CancelGather()
    {
        if (ConstQuest.mGatherObjectID == 0)
            return;
        GamePacket.instance.SendReq_EndGather(ConstQuest.mGatherObjectID, true);
        Forget();
        Rest();
    }

    static void Forget() => (_begun, _lasts, _isDone, ConstQuest.mGatherObjectID) = (0, 0, false, 0);

    static void Rest()
    {
        if (GetCurrentPlayer().Is(out var me) && me.IsState_Gather())
            me.MyPlayerController.PlayState_Idle();
    }
}

public partial interface IScreen
{
    void ShowGatherMark(BaseEntity thing);
    void HideGatherMark(long objectId);
}
