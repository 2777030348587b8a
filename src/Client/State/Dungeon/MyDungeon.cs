/*
 * Keeps the state of a dungeon run in step with the server's packets. Entering a zone or
 * reconnecting fills the teams and the objective list, and progress packets then update objectives
 * and scores; Records.Changed announces changes. MainQuest picks the quest that counts and
 * ObjectiveOf finds its table row, from which follow the auto play command, the time limit of a
 * round and the cutscene. The state is static and outlives a change of zone, so
 * DungeonInit_TeamSetting has to run on each entry, before anything else reads it.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>The current dungeon run, without widgets: its objectives, how auto play follows them, the timing and the exit. The tracker and
/// the result window show it.</summary>
public static partial class MyDungeon
{
    const int DetectRange = 256,
        DetectRangeOfWars = 512;

    /// <summary>
    /// The list object stays the same for good and is refilled in place, so code that holds it sees
    /// each update.
    /// </summary>
    public static List<DUNGEON_QUEST_PROGRESS_INFO> _dungeonQuestProgressList { get; } = [];

    /// <summary>Scores of both teams.</summary>
    public static (int Mine, int Theirs) Score { get; private set; }

    /// <summary>
    /// Here and Kind are worked out anew at each use, so they change as soon as the hero's record
    /// has a new zone id.
    /// </summary>
    static int Here => GetCurrentZoneID();
    static eZoneUIType Kind => ConstDungeon.GetZoneUIType(Here);
    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    /// <summary>
    /// Also clears mDungeonZoneID and _endedIn, which ResetClock leaves alone because they must
    /// outlast a change of zone.
    /// </summary>
    static void ForgetHero()
    {
        _dungeonQuestProgressList.Clear();
        Score = default;
        (mDungeonZoneID, _endedIn) = (0, 0);
        ResetClock();
    }

    // ---- Entering

    public static void DungeonInit_TeamSetting(PACKET_ACK_ENTERED_ZONE pkt)
    {
        ConstDungeon.ResetTeamMemberList();
        // After a reconnect, the countdown to leave goes on in the same dungeon; anywhere else it is over.
        var leavesAt = _leavesAt;
        // Zeroes _leavesAt too, hence the copy taken just before.
        ResetClock();
        // Outside a dungeon this method ends here. It has cleared teams and clock, but the
        // objective list and Score keep their last values.
        if (!ConstDungeon.IsDungeon(Here))
        {
            // A teleport out of a dungeon arrives as a plain change of zone.
            GetMyCharInfo().InitDetectRange();
            ConstGuild.TakeWinBuff();
            return;
        }
        // If the run ended in zone 501, entering 501 again after a reconnect keeps the deadline,
        // while zone 502 gets 0. A fresh visit to 501 also gets 0, because the zone change outside
        // has already cleared the deadline.
        _leavesAt = Here == _endedIn ? leavesAt : 0;
        SetTeams(pkt.team_info_list);
        // Wars get twice the range, 512 instead of 256. InitDetectRange above undoes this once the
        // hero is outside.
        GetMyCharInfo().SetDungeonDetectRange(ConstUtil.IsGuildWarZone() ? DetectRangeOfWars : DetectRange);
        // Has to come before FollowRound, which finds the round through MainQuest and so through
        // this list.
        _dungeonQuestProgressList.Refill(pkt.dungeon_quest_progress_list);
        // A deadline that was kept means the run is already over; otherwise the dungeon waits for
        // Start.
        mDungeonState = _leavesAt > 0 ? eDungeonState.END : eDungeonState.READY;
        // The opening score is the number of buildings on each side, so SetTeams must have filled
        // both lists first.
        SetScore(ConstDungeon.mMyBuildingList.Count, ConstDungeon.mOtherBuildingList.Count);
        if (pkt.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
            FollowRound();
        // Requests the other guild's record, which several windows need for its name.
        if (ConstUtil.IsGuildWarZone())
            GamePacket.instance.SendReq_GuildWarfareCondition();
    }

    /// <summary>Restores the run from the server's state after a reconnect.</summary>
    public static void Resume(PACKET_ACK_RECONNECT state)
    {
        if (!ConstDungeon.IsDungeon(Here))
            return;
        // Unlike an entry, this leaves the clock and Score as they are. FollowRound then sets a
        // new limit only if the round has moved on.
        SetTeams(state.dungeon_team_info);
        _dungeonQuestProgressList.Refill(state.dungeon_quest_progress_list);
        FollowRound();
    }

    /// <summary>
    /// Sorts members and buildings into own and other lists by comparing each team's id with that
    /// of the hero's entity.
    /// </summary>
    static void SetTeams(List<TEAM_INFO> teams)
    {
        // Members are appended below, so without this reset a second call would list them twice.
        ConstDungeon.ResetTeamMemberList();
        foreach (var team in teams)
        {
            // While the hero has no entity, no team counts as own and everybody lands in the other
            // lists.
            var own = GetCurrentPlayer() != null && team.team_id == GetCurrentPlayer()._teamId;
            (own ? ConstDungeon.mMyTeamMemberList : ConstDungeon.mOtherTeamMemberList).AddRange(team.member_list);
            (own ? ConstDungeon.mMyBuildingList : ConstDungeon.mOtherBuildingList).AddRange(team.team_building_list);
            // Passes the team on to entities already in the scene; members that aren't found are
            // skipped.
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

    static void SetScore(int mine, int theirs)
    {
        // Stored before the change is announced, so that listeners already read the new score.
        Score = (mine, theirs);
        Records.Changed(eRecord.Run);
        if (Kind == eZoneUIType.GuildWar)
            ConstGuild.SetGuildWarScore(mine, theirs);
    }

    /// <summary>Updates the scores when a hero has died or a building was destroyed.</summary>
    public static void RefreshBattleField(PACKET_ACK_BATTLE_PROGRESS_INFO pkt)
    {
        // The hero's entity is required because its team id decides which score is his; without it
        // the packet is dropped.
        if (Kind is not (eZoneUIType.BattleField or eZoneUIType.GuildWar) || !GetCurrentPlayer().Is(out var me))
            return;
        // A guild war counts buildings still standing, so its score falls, while a battlefield
        // uses the points of each team.
        var (first, second) =
            Kind == eZoneUIType.GuildWar
                ? (pkt.remain_building_count_a, pkt.remain_building_count_b)
                : (pkt.a_team_score, pkt.b_team_score);
        // Team 1 owns the first value and any other id the second. With 3 and 5, a hero of team 2
        // gets Mine 5 and Theirs 3.
        if (me._teamId == 1)
            SetScore(first, second);
        else
            SetScore(second, first);
    }

    // ---- Objectives

    /// <summary>Current main quest of the dungeon: the first that isn't completed, or the first of all.</summary>
    public static DUNGEON_QUEST_PROGRESS_INFO? MainQuest
    {
        get
        {
            static bool IsMain(DUNGEON_QUEST_PROGRESS_INFO info) =>
                GExcelTableMgr.DungeonQuestTable.TryGetData(info.dungeon_quest_id) is { DungeonQuestType: 1 };
            // If no quest is of the main type, a single entry is taken whatever its type. With
            // several entries and no main quest the result is null.
            return _dungeonQuestProgressList.Find(static info =>
                    info.dungeon_quest_progress_type == QUEST_PROGRESS_TYPE.WORK && IsMain(info)
                )
                ?? _dungeonQuestProgressList.Find(IsMain)
                ?? (_dungeonQuestProgressList.Count == 1 ? _dungeonQuestProgressList[0] : null);
        }
    }

    /// <summary>
    /// Accepts null, because callers pass MainQuest without testing it. The row is found by quest
    /// id and objective index together, and is null if the table lacks that pair.
    /// </summary>
    public static TData_DungeonQuestObjective? ObjectiveOf(DUNGEON_QUEST_PROGRESS_INFO info) =>
        info == null
            ? null
            : GExcelTableMgr.DungeonQuestObjectiveTable.TryGetData(info.dungeon_quest_id, info.dungeon_quest_objective_index);

    public static void SetDungeonQuestProgressInfo(DUNGEON_QUEST_PROGRESS_INFO questNextInfo)
    {
        if (questNextInfo == null)
            return;
        // A known quest is changed in place, which keeps one entry per quest id and the order of
        // the list. MainQuest takes the first match, so that order decides which quest leads.
        if (_dungeonQuestProgressList.Find(held => held.dungeon_quest_id == questNextInfo.dungeon_quest_id) is { } known)
            (known.dungeon_quest_objective_index, known.dungeon_quest_objective_value, known.dungeon_quest_progress_type) = (
                questNextInfo.dungeon_quest_objective_index,
                questNextInfo.dungeon_quest_objective_value,
                questNextInfo.dungeon_quest_progress_type
            );
        else
            _dungeonQuestProgressList.Add(questNextInfo);
        // Runs after the list is updated because it reads the new objective. Moving from objective
        // 2 to 3 can start a new time limit, while another packet for objective 3 leaves the clock
        // running. Listeners are told last, so they see both.
        FollowRound();
        ProcessTriggerMovie();
        Records.Changed(eRecord.Run);
    }

    // ---- Auto play

    /// <summary>Whether auto play can follow objectives here. In the other types it only fights.</summary>
    public static bool LeadsOn =>
        ConstDungeon.GetDungeonInstanceType(Here)
            is not (
                eInstanceType.BattleField
                or eInstanceType.Duel
                or eInstanceType.BossWave
                or eInstanceType.GuildFort
                or eInstanceType.GuildFort_Pillage
            );

    /// <summary>Whether auto play would lead the hero to an objective now. In the arena it fights instead.</summary>
    public static bool HasGoal =>
        LeadsOn
        && ConstDungeon.GetDungeonInstanceType(Here) != eInstanceType.Arena
        && _dungeonQuestProgressList.Exists(static info => info.dungeon_quest_progress_type == QUEST_PROGRESS_TYPE.WORK);

    /// <summary>
    /// Begin calls this when the run starts. It switches on the kind of auto play that fits the
    /// dungeon and does nothing where objectives can't be followed.
    /// </summary>
    public static void AutoDungeonQuest()
    {
        if (!LeadsOn)
            return;
        // Has to be tested before HasGoal, which is false in an arena and would end the method
        // without starting the fight.
        if (ConstDungeon.GetDungeonInstanceType(Here) == eInstanceType.Arena)
        {
            Auto._autoBtnMgr.OnClick_AutoBattle(true);
            return;
        }
        if (!HasGoal)
            return;
        // The hero may come here, or revive, with auto battle on. Only one of the two buttons may be lit.
        Auto._autoBtnMgr.SetAutoBattleButtonToggle(false);
        Auto._autoBtnMgr.SetAIPlayButtonToggle(true);
        SetDungeonQuestMode();
    }

    /// <summary>
    /// Turns the current objective into one auto play command. Without a row or a known place it
    /// sends none, and auto play keeps the command it had.
    /// </summary>
    static void SetDungeonQuestMode()
    {
        if (ObjectiveOf(MainQuest!) is not { } row)
            return;
        var place = GetFindTargetPos(row.ParameterValue, (eDungeonQuestObjectiveType)row.DungeonQuestObjectiveType);
        // The zero vector stands for no place found, which is also the result for objective types
        // without a target, such as Movie.
        if (place == default)
            return;
        switch ((eDungeonQuestObjectiveType)row.DungeonQuestObjectiveType)
        {
            case eDungeonQuestObjectiveType.KillMonster:
            case eDungeonQuestObjectiveType.DealDamage:
            case eDungeonQuestObjectiveType.ChainRedov:
                // Drops the target held so far before battle mode receives the monster and place
                // of this objective.
                AutoPlayUtil.instance.SetFocusTargetEntity(null, eAutoTargetType.None);
                Auto.SetQuestMode(eAutoCommandType.Battle, Here, row.ParameterValue, place);
                break;
            case eDungeonQuestObjectiveType.GatherObject:
            case eDungeonQuestObjectiveType.GoToPosition:
                Auto.SetQuestMode(eAutoCommandType.Move, Here, row.ParameterValue, place);
                break;
            case eDungeonQuestObjectiveType.GoToAllKillMonster:
                // Passes 0 as target because the row's parameter names a quest trigger here, not a
                // monster; only the place is used.
                Auto.SetDungeonQuestMode(eAutoCommandType.GoToAllKill, Here, 0, place);
                break;
        }
    }

    /// <summary>
    /// The same table parameter is an id of a monster, a gathering object or a quest trigger,
    /// depending on the objective type. The type therefore has to come from the same row as the id.
    /// </summary>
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

    /// <summary>
    /// True only for the current main objective and only if it asks for a position. Id 0 is refused
    /// first, so that a row with parameter 0 can't match it.
    /// </summary>
    public static bool LeadsTo(int entityId) =>
        entityId != 0
        && ObjectiveOf(MainQuest!) is { DungeonQuestObjectiveType: (int)eDungeonQuestObjectiveType.GoToPosition } row
        && row.ParameterValue == entityId;

    /// <summary>Tells the server that the hero has reached the position that an objective requires.</summary>
    public static void QuestTriggerEnter(int entityId)
    {
        // Triggers that belong to other objectives are ignored and send nothing.
        if (LeadsTo(entityId))
            GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, entityId);
    }

    /// <summary>
    /// Starts the cutscene if the current objective is one. Begin and each progress update call it,
    /// so the scene can open the run or follow an earlier objective.
    /// </summary>
    static void ProcessTriggerMovie()
    {
        // An update that arrives before the zone is entered starts nothing here; the call from
        // Begin gives the scene another chance.
        if (
            !ConstDungeon.IsDungeon(Here)
            || ObjectiveOf(MainQuest!) is not { DungeonQuestObjectiveType: (int)eDungeonQuestObjectiveType.Movie } row
            || !Globals.isEnteredZone
        )
            return;
        if (CutSceneUIMgr.instance != null && GExcelTableMgr.EntityTable.TryGetData(row.ParameterValue) is { } scene)
            CutSceneUIMgr.instance.Entity_CutSceneStart(scene, row.ParameterValue);
    }
}

/// <summary>
/// Table rows hold these as numbers, from None as 0 to Movie as 7, and the code casts them
/// directly. Add new types at the end, and give them a case in GetFindTargetPos and
/// SetDungeonQuestMode if auto play is to follow them.
/// </summary>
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
