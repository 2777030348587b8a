namespace Vandor.Client;

/// <summary>What there is to do in the dungeon that I am in. It sets up the teams when I come in, and leads auto play from task to task.</summary>
public sealed class MainUI_DungeonQuestController : Component
{
    const int DetectRange = 256,
        DetectRangeOfWars = 512;

    public MainUI_DungeonQuestNotify notify;

    public static MainUI_DungeonQuestController instance { get; private set; }

    static void ResetStatics() => instance = null;

    /// <summary>Where I was when I left by the result: its window opens again outside.</summary>
    public int mDungeonZoneID;

    public List<DUNGEON_QUEST_PROGRESS_INFO> _dungeonQuestProgressList { get; } = [];
    public MainUI_DungeonQuestNotify _dungeonQuestNotify => notify;

    static int Here => GetCurrentZoneID();

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    // ---- Coming in

    public void DungeonInit_TeamSetting(PACKET_ACK_ENTERED_ZONE pkt)
    {
        ConstDungeon.ResetTeamMemberList();
        PopupDungeonStart.Hide();
        if (!ConstDungeon.IsDungeon(Here))
            return;
        SetTeams(pkt.team_info_list, out var mine, out var theirs);
        GetMyCharInfo().SetDungeonDetectRange(ConstUtil.IsGuildWarZone() ? DetectRangeOfWars : DetectRange);
        _dungeonQuestProgressList.Refill(pkt.dungeon_quest_progress_list);
        notify.SetDungeonState(eDungeonState.READY);
        notify.InitRefresh();
        if (pkt.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_OPEN)
            PopupDungeonStart.ShowReady();
        if (pkt.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
        {
            notify.ShowQuestUI();
            foreach (var trigger in pkt.trigger_state_list)
                TriggerMgr.instance.TriggerActive(trigger.trigger_dispos_id, trigger.trigger_status);
        }
        notify.ShowBattleScore(mine, theirs);
        // Who the other guild is, for all that names it.
        if (ConstUtil.IsGuildWarZone())
            GamePacket.instance.SendReq_GuildWarfareCondition();
    }

    public static void SetTeams(List<TEAM_INFO> teams, out int mine, out int theirs)
    {
        (mine, theirs) = (0, 0);
        ConstDungeon.ResetTeamMemberList();
        foreach (var team in teams)
        {
            var own = GetCurrentPlayer() != null && team.team_id == GetCurrentPlayer()._teamId;
            (own ? ConstDungeon.mMyTeamMemberList : ConstDungeon.mOtherTeamMemberList).AddRange(team.member_list);
            (own ? ConstDungeon.mMyBuildingList : ConstDungeon.mOtherBuildingList).AddRange(team.team_building_list);
            if (own)
                mine = team.team_building_list.Count;
            else
                theirs = team.team_building_list.Count;
            foreach (var member in team.member_list)
                if (NetObjectMgr.instance.GetAIEntityByObjectId(member.object_id).Is(out var entity))
                    entity.SetTeamId(team.team_id, own);
        }
        GLog.Log(
            "--[DungeonInit] "
                + string.Concat(
                    teams.SelectMany(team => team.member_list, static (team, one) => $"charId={one.char_id}, teamId={team.team_id}|")
                )
        );
    }

    /// <summary>Back in the field the window opens on the kind of dungeon that I have just left.</summary>
    public void DungeonWindowOpen()
    {
        if (ConstDungeon.IsDungeon(Here))
            return;
        var left = mDungeonZoneID;
        mDungeonZoneID = 0;
        // Whoever follows a leader goes where he goes.
        if (ConstParty.IsParty() && !ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId))
            return;
        var type = ConstDungeon.GetDungeonInstanceType(left);
        if (type is eInstanceType.Dungeon or eInstanceType.DailyDungeon or eInstanceType.InfinityTower)
            DungeonUIWnd.OpenAt((int)type, left, 0);
        else if (type is eInstanceType.Arena or eInstanceType.BattleField)
            PvpUIWnd.OpenAt(type == eInstanceType.Arena ? 1 : 2, 0);
    }

    // ---- Auto play

    /// <summary>The task that matters: the first main one that isn't done, else the first main one.</summary>
    public DUNGEON_QUEST_PROGRESS_INFO MainQuest
    {
        get
        {
            static bool IsMain(DUNGEON_QUEST_PROGRESS_INFO info) =>
                GExcelTableMgr.DungeonQuestTable.TryGetData(info.dungeon_quest_id) is { DungeonQuestType: 1 };
            return _dungeonQuestProgressList.Find(static info =>
                    info.dungeon_quest_progress_type == QUEST_PROGRESS_TYPE.WORK && IsMain(info)
                )
                ?? _dungeonQuestProgressList.Find(IsMain)
                ?? (_dungeonQuestProgressList.Count == 1 ? _dungeonQuestProgressList[0] : null);
        }
    }

    public static TData_DungeonQuestObjective ObjectiveOf(DUNGEON_QUEST_PROGRESS_INFO info) =>
        info == null
            ? null
            : GExcelTableMgr.DungeonQuestObjectiveTable.TryGetData(info.dungeon_quest_id, info.dungeon_quest_objective_index);

    public void AutoDungeonQuest()
    {
        switch (ConstDungeon.GetDungeonInstanceType(Here))
        {
            case eInstanceType.Arena:
                MainUIWnd.instance.SetAutoBattle(true);
                return;
            case eInstanceType.BattleField or eInstanceType.Duel or eInstanceType.BossWave:
                return;
        }
        if (!_dungeonQuestProgressList.Exists(static info => info.dungeon_quest_progress_type == QUEST_PROGRESS_TYPE.WORK))
            return;
        AutoPlayMgr.instance._autoBtnMgr.SetAIPlayButtonToggle(true);
        SelectScrollItem();
    }

    public void SelectScrollItem()
    {
        notify.ShowSelected(BattleInfoMgr.instance.IsAutoPlay());
        SetDungeonQuestMode(BattleInfoMgr.instance.IsAutoPlay());
    }

    public void OffAllQuest() => notify.ShowSelected(false);

    public void SetDungeonQuestMode(bool autoMode)
    {
        if (!autoMode || ObjectiveOf(MainQuest) is not { } row)
            return;
        var place = GetFindTargetPos(row.ParameterValue, (eDungeonQuestObjectiveType)row.DungeonQuestObjectiveType);
        if (place == default)
            return;
        var auto = AutoPlayMgr.instance;
        switch ((eDungeonQuestObjectiveType)row.DungeonQuestObjectiveType)
        {
            case eDungeonQuestObjectiveType.KillMonster:
            case eDungeonQuestObjectiveType.DealDamage:
            case eDungeonQuestObjectiveType.ChainRedov:
                AutoPlayUtil.instance.SetFocusTargetEntity(null, eAutoTargetType.None);
                auto.SetQuestMode(eAutoCommandType.Battle, Here, row.ParameterValue, place);
                break;
            case eDungeonQuestObjectiveType.GatherObject:
            case eDungeonQuestObjectiveType.GoToPosition:
                auto.SetQuestMode(eAutoCommandType.Move, Here, row.ParameterValue, place);
                break;
            case eDungeonQuestObjectiveType.GoToAllKillMonster:
                auto.SetDungeonQuestMode(eAutoCommandType.GoToAllKill, Here, 0, place);
                break;
        }
    }

    static Vector3 GetFindTargetPos(int targetId, eDungeonQuestObjectiveType type) =>
        type switch
        {
            eDungeonQuestObjectiveType.KillMonster or eDungeonQuestObjectiveType.DealDamage or eDungeonQuestObjectiveType.ChainRedov =>
                ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.Monster, targetId),
            eDungeonQuestObjectiveType.GatherObject => ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.Gather, targetId),
            eDungeonQuestObjectiveType.GoToPosition or eDungeonQuestObjectiveType.GoToAllKillMonster =>
                ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.QuestTrigger, targetId),
            _ => default,
        };

    /// <summary>I stand where a task wants me.</summary>
    public void QuestTriggerEnter(int entityId)
    {
        if (
            entityId != 0
            && ObjectiveOf(MainQuest) is { DungeonQuestObjectiveType: (int)eDungeonQuestObjectiveType.GoToPosition } row
            && row.ParameterValue == entityId
        )
            GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, entityId);
    }

    public void ProcessTriggerMovie()
    {
        if (
            !ConstDungeon.IsDungeon(Here)
            || ObjectiveOf(MainQuest) is not { DungeonQuestObjectiveType: (int)eDungeonQuestObjectiveType.Movie } row
            || !Globals.isEnteredZone
        )
            return;
        if (CutSceneUIMgr.instance != null && GExcelTableMgr.EntityTable.TryGetData(row.ParameterValue) is { } scene)
            CutSceneUIMgr.instance.Entity_CutSceneStart(scene, row.ParameterValue);
    }

    // ---- Taps

    [Callable]
    public void OnClick_Select() => MainUIWnd.instance.SetAutoPlay(!BattleInfoMgr.instance.IsAutoPlay(), false);

    [Callable]
    public void OnClick_DungeonCommonExit() => DungeonUIWnd.DungeonExit();
}

public enum eDungeonQuestObjectiveType
{
    None,
    KillMonster,
    GatherObject,
    GoToPosition,
    DealDamage,
    ChainRedov,
    GoToAllKillMonster,
    Movie,
}
