namespace Vandor.Client;

/// <summary>What I gather, from the first grip to the last, by the server's leave. The mark over the thing draws it.</summary>
public static class Gathering
{
    /// <summary>What lies within reach of my hands.</summary>
    static readonly HashSet<long> _near = [];
    static double _begun;
    static float _lasts;

    /// <summary>The work is done, and the server knows it; what it brought is on the way.</summary>
    static bool _isDone;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    static void ForgetHero()
    {
        _near.Clear();
        Forget();
    }

    /// <summary>How much of the work on it is done; -1 while I don't work on it.</summary>
    public static float ProgressOf(long objectId) =>
        _lasts <= 0 || ConstQuest.mGatherObjectID != objectId ? -1 : Math.Min(1, (float)(Clock.Time - _begun) / _lasts);

    // ---- What is near

    public static bool IsNear(long objectId) => _near.Contains(objectId);

    /// <summary>Some things are only there for whom a quest asks for them.</summary>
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

    // ---- The work

    /// <summary>One thing at a time.</summary>
    public static void SendBeginGather(long objectId)
    {
        (_lasts, _isDone) = (0, false);
        ConstQuest.mGatherObjectID = objectId;
        GamePacket.instance.SendReq_BeginGather(objectId);
    }

    /// <summary>Nothing for one that I have left since I asked.</summary>
    public static void AckBeginGather(long objectId)
    {
        if (objectId != ConstQuest.mGatherObjectID)
            return;
        if (
            GetCurrentPlayer() == null
            || !GetCurrentPlayer().IsState_CanMove()
            || !NetObjectMgr.instance.FindEntityFromAllObjects(objectId).Is(out BaseGather thing)
            || thing.GatherData is not { } row
            || !IsNear(objectId)
        )
        {
            CancelGather();
            return;
        }
        GetCurrentPlayer().MyPlayerController.FSM_ChangeState(eAIEntityState.Gather, 0);
        (_begun, _lasts) = (Clock.Time, GatherRate() * row.CastTime);
        GetCurrentPlayer().SetRotToTarget(thing.Pos);
    }

    /// <summary>Some shapes have quicker hands.</summary>
    static float GatherRate() =>
        GetCurrentPlayer()._modelChangeformType == eChangeformType.NPC
        && GetCurrentPlayer()._itemInfoChangeform is { } form
        && GExcelTableMgr.ItemChangeformLevelTable.TryGetData(form.item_id, form.equipment_level) is { } level
            ? Math.Max(0.5f, 1 - level.GatheringSpeed)
            : 1;

    /// <summary>Each frame.</summary>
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
            _lasts = 0;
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

    /// <summary>What only grows for quests is left alone when none asks for it. The last one of a quest sends nobody on to another.</summary>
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

    /// <summary>The server refuses to let me begin; what I worked on before is given up, too.</summary>
    public static void RefuseGather(long objectId)
    {
        if (objectId != ConstQuest.mGatherObjectID)
            return;
        Forget();
        Rest();
    }

    /// <summary>Nothing for one that I gave up: by now I may have begun with the next, or with the same again.</summary>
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

    /// <summary>Given up, by the server or by whoever walks away.</summary>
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
        if (GetCurrentPlayer() != null && GetCurrentPlayer().IsState_Gather())
            GetCurrentPlayer().MyPlayerController.PlayState_Idle();
    }
}

public partial interface IScreen
{
    void ShowGatherMark(BaseEntity thing);
    void HideGatherMark(long objectId);
}
