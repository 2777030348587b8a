namespace Vandor.Client;

// Messages after the first zone has loaded: event rewards to collect and finished dispatch missions.
public sealed partial class GameUIWndMgr
{
    const float EventWait = 1,
        DispatchEvery = 3;
    const int EventCategory = 100;

    readonly HashSet<int> mDispatchAlreadyShowList = [];

    /// <summary>True until the main screen has been set up for the first zone.</summary>
    public bool _isWaitEventUI { get; set; } = true;

    void TellAfterEntry()
    {
        StartRoutine(OpenEventWnd_atFirst());
        StartRoutine(OpenDispatchCheck_atFirst(ConstDataMgr.GetDesignerConfigValue("DispatchFirstNotifyTime", 10)));
    }

    IEnumerator OpenEventWnd_atFirst()
    {
        // Wait until no cutscene or dialogue is running and no popup is open: the window would cover what a tutorial points at.
        do
        {
            while (_isWaitEventUI || Moment.Now <= eMoment.Popup)
                yield return null;
            yield return Wait.Seconds(EventWait);
        } while (Moment.Now <= eMoment.Popup || IsInDanger());
        if (GameUtil.IsOpenUI(EventCategory) && EventUIWnd2.HasReward)
            OpenWindow(eMenuType.Event, true);
    }

    /// <summary>Whether the hero is dead, fights or soon has to, so that he could die behind a window. Auto battle goes on there. Monsters that
    /// only defend themselves don't count: a hero who comes back to a meadow always has some around him.</summary>
    static bool IsInDanger()
    {
        if (!GetCurrentPlayer().Is(out var me) || me.IsDead())
            return true;
        if (AutoPlayMgr.instance._autoBtnMgr.IsAutoBattle())
            return false;
        if (Moment.Holds(eMoment.Fight))
            return true;
        var near = NetObjectMgr.instance.GetCollisionEntities_ByCircle(
            me,
            me.Pos,
            GetMyCharInfo()._detectRange,
            eCollisionFlag.FLAG_PLAYER_AND_MONSTER
        );
        GameUtilCore.FilteringInavlidEnemyEntities(me, near);
        return !BattleInfoMgr.instance._isSafetyZone
            && near != null
            && near.Exists(static foe => GExcelTableMgr.EntityMonsterTable.TryGetData(foe._entityId) is { IsHostile: 1 });
    }

    IEnumerator OpenDispatchCheck_atFirst(float wait)
    {
        while (_isWaitEventUI)
            yield return null;
        yield return Wait.Seconds(wait);
        Repeat(CheckFinishedDispatch, DispatchEvery, DispatchEvery);
        foreach (var mission in GetMyCharInfo()._dispatchInfoList)
            if (ConstQuest.IsDispatchFinished(mission))
                mDispatchAlreadyShowList.Add(mission.dispatch_mission_id);
        if (mDispatchAlreadyShowList.Count > 0)
            TellDispatch(StringFormatKey("UI_DispatchMission_Msg_MissionNoti", mDispatchAlreadyShowList.Count));
    }

    public void CheckFinishedDispatch()
    {
        foreach (var mission in GetMyCharInfo()._dispatchInfoList)
            if (
                ConstQuest.IsDispatchFinished(mission)
                && mDispatchAlreadyShowList.Add(mission.dispatch_mission_id)
                && ConstQuest.IsDispatchNotifyOn
                && GExcelTableMgr.DispatchMission.TryGetData(mission.dispatch_mission_id) is { } row
            )
                TellDispatch(StringFormatKey("UI_DispatchMission_Msg_FinishNoti", GetLanguageText(row.MissionTitle)));
    }

    static void TellDispatch(string text)
    {
        GameMsgCore.instance.Show_GameMsgText(text);
        ConstSocial.AddSystemChat(text, true);
    }

    /// <summary>Call when the mission's reward was collected, so that the next time it finishes is announced again.</summary>
    public bool RefreshDispatchInfo(DISPATCH_MISSION_INFO dInfo) =>
        dInfo != null && mDispatchAlreadyShowList.Remove(dInfo.dispatch_mission_id);

    public void CleanDispatchInfo() => mDispatchAlreadyShowList.Clear();
}
