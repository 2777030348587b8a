/*
 * Opens a copy of a zone for a group and drives it by polling twice a second until the run is
 * over. BeginRun puts the new run in _runs, EnterRun adds and moves the members, and Arrive starts
 * the countdown once their clients have loaded. From then on Watch picks the next step from the
 * run's status and from its times, which are compared with Now; infinity in Ends or EmptySince
 * means that nothing is due. Hits, kills and reached places come in through Report, and TakeStep
 * advances the matching tasks. The end of the main task or of the time hands over to RunEnds, or
 * for special kinds to Rings or BattleFields.
 */
using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: dungeon runs, from gathering the group and the countdown to the tasks, the time limit and the way
/// out.</summary>
sealed class Runs : Feature
{
    readonly BattleFields _battleFields = null!;
    readonly Copies _copies = null!;
    readonly Dungeons _dungeons = null!;
    readonly Grounds _grounds = null!;
    readonly GuildBattles _guildBattles = null!;
    readonly Matching _matching = null!;
    readonly Monsters _monsters = null!;
    readonly PeopleRuns _peopleRuns = null!;
    readonly Rings _rings = null!;
    readonly RunEnds _runEnds = null!;
    readonly Zones _zones = null!;

    /// <summary>
    /// All in seconds. ComesWithin is how long an open run waits for members who are still loading,
    /// Countdown the time between Start and Advance, and LeavesWithin the stay after the result,
    /// which RunEnds.Complete writes into Ends. ChainBreaks is the longest pause between two hits
    /// of one chain.
    /// </summary>
    public const double ComesWithin = 20,
        Countdown = 6,
        LeavesWithin = 30,
        ChainBreaks = 3;

    /// <summary>
    /// The runs that Watch looks after. BeginRun adds a run, and Watch removes it together with its
    /// copy of the zone.
    /// </summary>
    readonly List<DungeonRun> _runs = [];

    public override void Answers()
    {
        Routes.On<PACKET_REQ_LEAVE_DUNGEON>(
            (player, _) =>
            {
                // Hunting grounds have no run but are left by the same request, so they are
                // checked separately.
                var inside = player.Zone is { } zone && (zone.Run is not null || _grounds.IsGround(zone.Id));
                player.Tell(new PACKET_ACK_LEAVE_DUNGEON { result = inside ? 0 : Errors.CannotGo });
                if (!inside)
                    return;
                // Whoever leaves by his own request forfeits his entry. If it stayed set,
                // HearOfRuns would take the run for one that broke off, and would give the price
                // back or count an arena match as lost.
                player.Character!.Entry = null;
                _runEnds.LeaveRun(player);
            }
        );
        Loop.Every(
            0.5,
            () =>
            {
                // Iterates over a snapshot, because Watch can remove the run from the list.
                foreach (var run in _runs.ToArray())
                    Watch(run);
            }
        );
    }

    // ---- Entering

    public void EnterRun(List<Player> players, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row, Func<Player, int>? teamOf = null)
    {
        // The copy is made before anybody is touched. If that fails, all players get a refusal,
        // and nobody has paid or been moved yet.
        if (BeginRun(kind, row) is not { } run)
        {
            foreach (var player in players)
                player.Tell(new PACKET_ACK_ENTER_DUNGEON { result = Errors.CannotGo });
            return;
        }
        // Without teamOf all players join team 1.
        foreach (var player in players)
            EnterRun(run, player, teamOf?.Invoke(player) ?? 1);
    }

    public DungeonRun? BeginRun(TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
    {
        if (_copies.Copy(kind.ZoneID, row.DungeonDifficultyType, $"{kind.ZoneID}_{row.DungeonDifficultyType}") is not { } zone)
        {
            Log.Error($"There is no placement for dungeon {kind.ZoneID}, difficulty {row.DungeonDifficultyType}");
            return null;
        }
        // Opened starts the waiting time of ComesWithin, after which Watch begins without the
        // missing members.
        var run = zone.Run = new DungeonRun(zone, kind, row) { Opened = Now };
        _runs.Add(run);
        return run;
    }

    public void EnterRun(DungeonRun run, Player player, int team)
    {
        // Ends the votes that the player is still part of elsewhere, so that they can't pull him
        // into a second run. The vote that led here was already removed by EndVote.
        _matching.Withdraw(player);
        var (character, record) = (player.Character!, _dungeons.RecordOf(player.Character!, run.Kind.ZoneID));
        // Entries and Rewarded are copied before PayEntry below, so they show the record as it was
        // before this entry. LootShare relies on it: with 0 earlier entries today the factor is 1
        // / (0 + 1) = 1, with one it is 1/2.
        run.Members.Add(
            new DungeonMember
            {
                Id = character.Id,
                Name = character.Name,
                Class = character.Class,
                Level = character.Level,
                Team = team,
                Entries = record.Today,
                Entered = (DayOf(Stamp), record.Rewarded),
                Health = player.Health,
            }
        );
        // Kept with the character so that HearOfRuns can return it if the run breaks off.
        // Complete, UseUp and a voluntary exit set it to null.
        character.Entry = _dungeons.PayEntry(player, run.Kind, run.Row);
        // A hero who is still loading doesn't count as present, and the run must not end as empty meanwhile.
        if (player is not Person)
            run.EmptySince = double.PositiveInfinity;
        TellTeam(player, team);
        // Must come before MoveTo, while the player is still at the place to which LeaveRun will
        // bring him back.
        _copies.KeepWayBack(player);
        _zones.MoveTo(player, run.Zone, ArrivalPlace(run, team), ENTER_REASON.ENTER_DUNGEON);
    }

    /// <summary>Where a new member appears: the first one at the team's spawn point, the others around it.</summary>
    static Vector3 ArrivalPlace(DungeonRun run, int team)
    {
        const float apart = 1.6f,
            turn = 2.4f;
        // The new member is already in Members, hence the -1. Members who have left are counted
        // too, so a later one doesn't get their place.
        var (place, before) = (TeamPlace(run.Zone, team), run.Members.Count(member => member.Team == team) - 1);
        // Lays the members out in a spiral: each is turned 2.4 radians further, and the distance
        // grows with the square root, which keeps the spacing even. The second member (before = 1)
        // stands 1.6 from the spawn point, the fifth (before = 4) 3.2.
        var (sine, cosine) = MathF.SinCos(before * turn);
        return before == 0 ? place : run.Zone.Ways.Free(place + new Vector3(sine, 0, cosine) * (apart * MathF.Sqrt(before)));
    }

    /// <summary>
    /// Falls back to the zone's general spawn point if the placement has none for this team.
    /// </summary>
    public static Vector3 TeamPlace(Zone zone, int team) =>
        zone.Placement.SpawnPoints.Find(point => point.TeamID == team)?.Position ?? zone.SpawnPoint();

    /// <summary>
    /// Team 0 means no team; RunEnds sends it when a player parts from a run.
    /// </summary>
    public static void TellTeam(Player player, int team) =>
        player.Tell(new PACKET_ACK_CHAR_SPECIFIC { specific_info = new CHAR_SPECIFIC_INFO { indun_team_id = team } });

    /// <summary>The answer to a player who has entered a zone. In a dungeon it includes his teams and tasks.</summary>
    public PACKET_ACK_ENTERED_ZONE Entered(Player player)
    {
        var zone = player.Zone!;
        var entered = new PACKET_ACK_ENTERED_ZONE
        {
            zone_id = zone.Id,
            zone_instance_id = zone.Passes ? -1 : zone.Channel,
            zone_parameter = zone.Parameter,
        };
        if (zone.Run is not { } run)
            return entered;
        entered.dungeon_status = run.Status;
        entered.team_info_list.AddRange(TeamsOf(run));
        // Before the work begins the tasks are sent by Announce instead, and after completion they
        // no longer matter.
        if (run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
        {
            entered.dungeon_quest_progress_list.AddRange(run.Tasks.Select(task => task.Info));
            entered.trigger_state_list.AddRange(ChangedTriggers(zone));
        }
        return entered;
    }

    /// <summary>Adds teams, tasks and open doors to the answer after a reconnect, as the client needs them again.</summary>
    public void ShowRunAgain(Player player, PACKET_ACK_RECONNECT answer)
    {
        if (player.Zone?.Run is not { } run)
            return;
        answer.dungeon_team_info.AddRange(TeamsOf(run));
        answer.dungeon_quest_progress_list.AddRange(run.Tasks.Select(task => task.Info));
        answer.dungeon_trigger_state_list.AddRange(ChangedTriggers(run.Zone));
    }

    /// <summary>
    /// Finds the triggers that the placement switches on but that are no longer in Armed, and
    /// reports them as off. The others still stand as the placement has them, so the client needs
    /// no word of them.
    /// </summary>
    static IEnumerable<TRIGGER_STATE_INFO> ChangedTriggers(Zone zone) =>
        zone
            .Placement.Triggers.Where(trigger => trigger.SwitchOnOff && !zone.Armed.Contains(trigger.DisposeID))
            .Select(trigger => Triggers.Stands(trigger, TRIGGER_STATUS.TRIGGER_STATUS_OFF).trigger_info);

    IEnumerable<TEAM_INFO> TeamsOf(DungeonRun run)
    {
        // A snapshot for the lazy query below, which runs only when the caller adds its results to
        // a packet. A team whose members have all left disappears from the list, unless it is a
        // side of a match.
        var members = run.Members.FindAll(static member => !member.Left);
        // In a guild war the enemy's buildings are listed even while no enemy is there.
        return members
            .Select(static member => member.Team)
            .Union(run.Match?.Sides.Select(static side => side.Team) ?? [])
            .Order()
            .Select(team => new TEAM_INFO
            {
                team_id = team,
                member_list = { members.Where(member => member.Team == team).Select(InfoOf).ToList() },
                team_building_list = { GuildBattles.BuildingsOf(run, team).ToList() },
            });
    }

    /// <summary>
    /// Also refreshes the object id in Progress, which TellProgress sends too. For a member who is
    /// offline the last known id remains.
    /// </summary>
    public TEAM_MEMBER_INFO InfoOf(DungeonMember member)
    {
        // After signing in again a player may have a new object id.
        if (Online(member.Id) is { } player)
            member.Progress.object_id = player.ObjectId;
        return new TEAM_MEMBER_INFO
        {
            object_id = member.Progress.object_id,
            team_id = member.Team,
            char_id = member.Id,
            name = member.Name,
            class_id = member.Class,
            level = member.Level,
            progress_info = member.Progress,
        };
    }

    /// <summary>The client has loaded the zone of the run.</summary>
    public void Arrive(Player player)
    {
        // Stands before the check for a run because it matters in other zones as well: a
        // broken-off entry is settled only once the player is outside an instance.
        _runEnds.HearOfRuns(player);
        if (player.Zone?.Run is not { } run || run.Of(player) is not { } member)
            return;
        // Set before the counts and the check for the start below, which would otherwise miss the
        // member who has just arrived.
        member.Came = true;
        // The others may not know this member yet, or only his old object id.
        run.Zone.Tell(new PACKET_ACK_TEAM_MEMBER_INFO { team_id = member.Team, team_member_info = InfoOf(member) }, except: player);
        if (player is Person person)
            person.Task = () => _peopleRuns.FightOn(person);
        if (run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
        {
            // A latecomer has already received the tasks with Entered, so he needs only the
            // remaining time.
            player.Tell(new PACKET_ACK_START_DUNGEON { already_work = true });
            TellTime(player);
            return;
        }
        // Members who have left count in neither number. If one of four has left and two have
        // loaded, this says 2 of 3.
        run.Zone.Tell(
            new PACKET_NTF_DUNGEON_PLAYER_COUNT
            {
                zoneid = run.Zone.Id,
                player_count = run.Members.Count(one => one.Came && !one.Left),
                max_player_count = run.Members.Count(one => !one.Left),
            }
        );
        if (run.Status != DUNGEON_STATUS.DUNGEON_STATUS_OPEN)
            return;
        // Once the countdown is running, only the new arrival is told of it. A second Start would
        // add all tasks again and put off the beginning.
        if (run.IsStarting)
            Announce(run, player);
        else if (run.Members.TrueForAll(one => one.Came || one.Left))
            Start(run);
    }

    public void TellTime(Player player)
    {
        if (player.Zone?.Run is { Status: DUNGEON_STATUS.DUNGEON_STATUS_WORK } run)
            player.Tell(Remaining(run));
    }

    /// <summary>
    /// Rounded up, so that the client shows 0 only when the time is really over: 0.2 seconds left
    /// become 1. An overdue end gives 0, not a negative number.
    /// </summary>
    PACKET_ACK_DUNGEON_REMAIN_TIME Remaining(DungeonRun run) =>
        new() { remain_second = (int)Math.Ceiling(Math.Max(0, run.Ends - Now)), dungeon_status = run.Status };

    /// <summary>
    /// Only begins the countdown: the status stays open until Watch sees that Works has passed and
    /// calls Advance. Quests that are missing from the tables or have no objectives are skipped, so
    /// a run can be without tasks and then ends by time.
    /// </summary>
    void Start(DungeonRun run)
    {
        run.Works = Now + Countdown;
        foreach (
            var own in Tables.ZoneInstanceOwnQuestTable.arrayData.Where(own =>
                own.ZoneID == run.Zone.Id && own.DungeonDifficultyType == run.Row.DungeonDifficultyType
            )
        )
            if (
                Tables.DungeonQuestTable.TryGetData(own.DungeonQuestID) is { } quest
                && Tables.DungeonQuestObjectiveTable.TryGetDataListById(own.DungeonQuestID) is { Count: > 0 } steps
            )
                run.Tasks.Add(new DungeonTask(quest, steps));
        // The tasks must be complete by now, as Announce sends them. Players who are still loading
        // are left out here and get them from Arrive.
        foreach (var player in run.Zone.Players)
            if (player.Sees)
                Announce(run, player);
    }

    static void Announce(DungeonRun run, Player player)
    {
        player.Tell(new PACKET_ACK_START_DUNGEON());
        foreach (var task in run.Tasks)
            player.Tell(new PACKET_ACK_ACCEPT_DUNGEON_QUEST { dungeon_quest_progress_info = task.Info });
    }

    // ---- Time

    void Watch(DungeonRun run)
    {
        if (Rings.IsRing(run))
            _rings.WatchRing(run);
        // Bots and players who are still loading don't keep a run alive.
        var here = run.Zone.Players.Exists(static player => player.Sees && player is not Person);
        // Min keeps the moment when the run first became empty: empty since 100, it is still 100
        // at 100.5. As soon as somebody is present it returns to infinity, and the wait starts
        // over next time.
        run.EmptySince = here ? double.PositiveInfinity : Math.Min(run.EmptySince, Now);
        // The run ends a while after the last player lost his connection. If players have left for good and only bots are still in it, it
        // ends at once.
        if (
            Now >= run.EmptySince + Copies.EmptyLasts
            || run.Members.Exists(static member => member.Left)
                && run.Members.TrueForAll(member => member.Left || Online(member.Id) is Person)
        )
        {
            // Comes first because HeroesOf skips members who have left, and LeaveRun marks them
            // so. The copy is ended last, when the players are out of it.
            _runEnds.BreakOff(run);
            // A snapshot, as leaving takes the player out of the zone's list.
            foreach (var player in run.Zone.Players.ToArray())
                _runEnds.LeaveRun(player);
            _runs.Remove(run);
            _copies.EndCopy(run.Zone);
            return;
        }
        // The order of the cases counts: the one for a passed time limit must stand before the
        // general one for running work, which would otherwise hide it.
        switch (run.Status)
        {
            // Waiting time is over: starts with those who are there, but not while nobody has
            // loaded.
            case DUNGEON_STATUS.DUNGEON_STATUS_OPEN when !run.IsStarting && here && Now >= run.Opened + ComesWithin:
                Start(run);
                break;
            case DUNGEON_STATUS.DUNGEON_STATUS_OPEN when Now >= run.Works:
                Advance(run);
                break;
            case DUNGEON_STATUS.DUNGEON_STATUS_WORK when Now >= run.Ends:
                TimeOver(run);
                break;
            case DUNGEON_STATUS.DUNGEON_STATUS_WORK:
                GoOn(run);
                break;
            // Sends the remaining players out after the time for the result. The run itself is
            // removed by a later pass, through the check for emptiness above.
            case DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE when Now >= run.Ends:
                foreach (var player in run.Zone.Players.ToArray())
                    _runEnds.LeaveRun(player);
                break;
        }
    }

    void Advance(DungeonRun run)
    {
        // Must be set before Populate: IsNext lets the monsters of a kill task appear only while
        // the run is at work.
        run.Status = DUNGEON_STATUS.DUNGEON_STATUS_WORK;
        _monsters.Populate(run.Zone);
        var seen = new SYNC_OBJECT_LIST_INFO();
        seen.monster_sync_info.AddRange(run.Zone.Monsters.Where(monster => !monster.Dead).Select(Monsters.Seen));
        seen.gathering_sync_info.AddRange(run.Zone.Gathers.Select(point => point.Info));
        run.Zone.Tell(new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = seen });
        SetClock(run);
    }

    /// <summary>Sets the time limit: that of the current objective if it has one, else that of the whole run.</summary>
    void SetClock(DungeonRun run)
    {
        // 0 if there is no main task or its objective has no limit of its own.
        var round = run.Main?.Objective.LimitTime ?? 0;
        // An objective with its own limit restarts the clock. The limit of the whole run is set
        // only once, while Ends is still infinite: with 600 seconds from 100 on it ends at 700,
        // and a later objective without a limit leaves that as it is.
        if (round > 0)
            run.Ends = Now + round;
        else if (double.IsPositiveInfinity(run.Ends))
            run.Ends = Now + run.Row.LimitTime;
        run.Zone.Tell(Remaining(run));
    }

    /// <summary>
    /// In an ordinary dungeon IsTimeComplete decides: if it isn't 0, holding out until the end is
    /// the victory, otherwise the run has failed.
    /// </summary>
    void TimeOver(DungeonRun run)
    {
        // A guild war has its own time limit.
        if (run.Match is not null)
            return;
        if (Rings.IsRing(run))
            _rings.RingTimeOver(run);
        else if (run.Kind.InstanceType == InstanceKind.BattleField)
            _battleFields.EndBattle(run);
        else
            _runEnds.Complete(
                run,
                run.Row.IsTimeComplete != 0 ? DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR : DUNGEON_COMPLETE_TYPE.DUNGEON_FAILED
            );
    }

    void GoOn(DungeonRun run)
    {
        if (run.Match is not null)
            _guildBattles.LetFallenLie(run);
        foreach (var member in run.Members)
            if (Now >= member.StandsUpAt && Online(member.Id) is { Sees: true } fallen && fallen.Zone == run.Zone)
            {
                // Cleared first, so that he rises only once. While he is offline or loading the
                // time stays due, and he rises in the first pass after he is back.
                member.StandsUpAt = double.PositiveInfinity;
                _battleFields.RiseAgain(run, member, fallen);
            }
        // No single event reports that all monsters are dead, so it is checked here.
        foreach (var task in run.Tasks)
            if (
                task is { State: QUEST_PROGRESS_TYPE.WORK, Objective.DungeonQuestObjectiveType: (int)DungeonStep.LeaveNobody }
                && run.Zone.Monsters.TrueForAll(monster => monster.Dead)
            )
                TakeStep(run, task, task.Objective.ObjectiveValue);
        TellRanks(run);
    }

    // ---- Tasks

    public enum DungeonStep
    {
        /// <summary>
        /// The numbers are compared with DungeonQuestObjectiveType from the tables, so the order
        /// must not change: Kill is 1, Watch is 7.
        /// </summary>
        None,
        Kill,
        Gather,
        Go,
        Damage,
        /// <summary>
        /// Measured by the current length of the chain, not by a sum, so its progress can fall
        /// again.
        /// </summary>
        Chain,
        /// <summary>
        /// Found by GoOn, which looks at the monsters in each pass.
        /// </summary>
        LeaveNobody,
        Watch,
    }

    /// <summary>Counts an action for the run's tasks.</summary>
    public void Report(Zone zone, DungeonStep step, int with, int amount = 1)
    {
        if (zone.Run is not { Status: DUNGEON_STATUS.DUNGEON_STATUS_WORK } run)
            return;
        // An objective with parameter 0 accepts any target. Most steps add to the value (3 kills
        // and one more make 4), while a chain replaces it: after a break it drops from 8 to 1.
        foreach (var task in run.Tasks.ToArray())
            if (
                task.State == QUEST_PROGRESS_TYPE.WORK
                && task.Objective.DungeonQuestObjectiveType == (int)step
                && (task.Objective.ParameterValue == 0 || task.Objective.ParameterValue == with)
            )
                TakeStep(run, task, step == DungeonStep.Chain ? amount : task.Value + amount);
    }

    /// <summary>Whether a current task asks to kill this monster. It spawns only then.</summary>
    public static bool IsNext(Zone zone, Monster monster) =>
        zone.Run is { Status: DUNGEON_STATUS.DUNGEON_STATUS_WORK } run
        && run.Tasks.Exists(task =>
            task is { State: QUEST_PROGRESS_TYPE.WORK, Objective.DungeonQuestObjectiveType: (int)DungeonStep.Kill }
            && task.Objective.ParameterValue == monster.Row.EntityID
        );

    void TakeStep(DungeonRun run, DungeonTask task, int value)
    {
        // Checks the status again because an earlier task in the loop of Report may just have
        // completed the run. An unchanged value is not sent again.
        if (run.Status != DUNGEON_STATUS.DUNGEON_STATUS_WORK || value == task.Value)
            return;
        // Caps the progress at the goal: 14 of 10 becomes 10. The lower bound of 1 lets an
        // objective with the value 0 still register a step.
        task.Value = Math.Min(value, Math.Max(1, task.Objective.ObjectiveValue));
        // Must be worked out before Advance, which can switch the task to its next objective with
        // another goal.
        var reached = task.Value >= task.Objective.ObjectiveValue;
        var done = reached && task.Advance();
        // Sent after Advance, so the client sees the task's new state.
        run.Zone.Tell(new PACKET_ACK_PROGRESS_DUNGEON_QUEST { dungeon_quest_progress_info = task.Info });
        // Side tasks neither end the run nor change its clock.
        if (task != run.Main)
            return;
        if (done)
            _runEnds.Complete(run, DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR);
        else if (reached)
            SetClock(run);
    }

    public override void Struck(Player player, Creature struck, int damage, float lost)
    {
        if (player.Zone?.Run is not { Status: DUNGEON_STATUS.DUNGEON_STATUS_WORK } run || run.Of(player) is not { } member)
            return;
        member.Progress.make_damage += damage;
        // Marks the figures as changed, so that TellRanks sends them next time.
        member.Told = false;
        // A hit without damage breaks the chain (0), one after more than 3 seconds begins a new
        // one (1), any other adds 1. Hits at 10, 12 and 16 seconds give 1, 2 and 1.
        player.Chain = damage == 0 || Now > player.ChainAt + ChainBreaks ? Math.Sign(damage) : player.Chain + 1;
        player.ChainAt = Now;
        // 0 for a target that isn't a monster, which then counts only for objectives without a
        // particular target.
        var with = (struck as Monster)?.Row.EntityID ?? 0;
        Report(run.Zone, DungeonStep.Damage, with, damage);
        // Reported even when it is 0, so that a broken chain also sets the task back.
        Report(run.Zone, DungeonStep.Chain, with, player.Chain);
    }

    /// <summary>
    /// Counts the kill for the tasks of the whole run, whereas Slain keeps the figures of the
    /// single player.
    /// </summary>
    public override void FallRewarded(Monster monster) => Report(monster.Zone!, DungeonStep.Kill, monster.Row.EntityID);

    public override void Slain(Player player, Monster monster, long experience, int gold)
    {
        if (monster.Zone?.Run is not { } run)
            return;
        // From the first kill on, the entry isn't given back if the run breaks off.
        _runEnds.UseUp(run, player);
        if (run.Of(player) is { } member)
        {
            member.Progress.kill_monster++;
            member.Progress.progress_exp += experience;
            member.Progress.progress_gold += gold;
        }
    }

    /// <summary>The loot box of a boss in a wave dungeon. Later bosses leave better ones.</summary>
    public IEnumerable<int> BoxOfTheWave(Monster monster)
    {
        // Yields one box or none. The objective is read only when the result is enumerated, so
        // that must happen before the kill is counted, or Main may already ask for the next boss.
        // Objective index 3, for example, leads to the setting ending in "Rare".
        if (
            monster.Zone?.Run is { Kind.InstanceType: InstanceKind.Wave, Main: { } task }
            && monster.Row.EntityID == task.Objective.ParameterValue
        )
            yield return (int)Setting(
                "LootBox_BossRaid_Collection_"
                    + task.Objective.ObjectiveIndex switch
                    {
                        <= 2 => "Uncommon",
                        <= 4 => "Rare",
                        _ => "Epic",
                    }
            );
    }

    /// <summary>Factor for the chance of loot. In some dungeons it falls with each entry of the day.</summary>
    public static double LootShare(Player player) =>
        player.Zone?.Run is { Kind.IsLootChanceReducePerEnter: > 0 } run && run.Of(player) is { } member ? 1.0 / (member.Entries + 1) : 1;

    /// <summary>The client reports that its hero has reached a place or seen a cutscene.</summary>
    public void AdviseInRun(Player player, PACKET_REQ_ADVISE_QUEST request)
    {
        var zone = player.Zone!;
        // A reached place counts only for a living hero near a placed trigger. The allowed
        // distance is half the diagonal of the trigger's box plus StepsLate, so its corners are
        // included: a scale of (6, 0, 8) gives 5 plus StepsLate.
        if (request.advise_type == PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.CINEMATIC_PAUSE)
            Report(zone, DungeonStep.Watch, request.npc_id);
        else if (
            request.advise_type == PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION
            && !player.Dead
            && zone.Placement.QuestTriggers.Find(placed => placed.EntityID == request.npc_id) is { } place
            && Geometry.Flat(place.Position, player.Position) <= place.Scale.Length() / 2 + Triggers.StepsLate
        )
            Report(zone, DungeonStep.Go, request.npc_id);
    }

    // ---- Damage ranking

    static bool RanksByDamage(DungeonRun run) => run.Kind.InstanceType is 4 or 7 or 14;

    public void TellRanks(DungeonRun run, bool atOnce = false)
    {
        // atOnce skips only the waiting time, not the check of the kind, as && binds more tightly
        // than ||.
        if (!RanksByDamage(run) || Now < run.RanksAt && !atOnce)
            return;
        // A little less than two passes of Watch, so that small delays don't cost a pass: sent at
        // 0, skipped at 0.5, sent again at 1.
        run.RanksAt = Now + 0.9;
        foreach (var member in run.Members)
            if (!member.Told && !member.Left)
            {
                // Members without a new hit since then are left out next time.
                member.Told = true;
                TellProgress(run, member);
            }
    }

    public static void TellProgress(DungeonRun run, DungeonMember member) =>
        run.Zone.Tell(new PACKET_ACK_TEAM_MEMBER_PROGRESS_INFO { team_id = member.Team, progress_info = member.Progress });
}

public partial class Player
{
    /// <summary>Number of hits in a row, and the time of the last one.</summary>
    public int Chain;
    public double ChainAt;
}
