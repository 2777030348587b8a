/*
 * Runs the main story from the fields Quest, QuestState, Objective and Progress of the character.
 * A quest is offered as CLOSED, turns to WORK when it is accepted and to FINISHED after its last
 * objective; completing it pays the reward and offers the next one as CLOSED. Requests and game
 * events end in Count, which compares the action with the current objective through IsAsked, moves
 * the progress and leaves the message and the pay for steps to QuestSteps. Requests for side
 * quests arrive at the same routes and are passed on to SideQuests, which in turn uses IsAsked,
 * ObjectiveOf and RewardsOf from here.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>
/// The numbers are compared with QuestObjectiveType in the quest tables, so the order is data: Kill
/// is 1, UseItem 6, Watch 10. A value inserted in the middle would shift all that follow it.
/// IsAsked also relies on the order, because it treats everything up to UseItem as one group.
/// </summary>
public enum ObjectiveKind
{
    None,
    Kill,
    Talk,
    Gather,
    Go,
    GetItem,
    UseItem,
    EnterDungeon,
    ClearDungeon,
    Chain,
    Watch,
    Enchant,
    OptionEnchant,
    OptionReassign,
    RegisterSkill,
    BoardWyvern,
    Changeform,
}

/// <summary>Server feature: the main story, with one quest at a time and its objectives in order.</summary>
sealed class Quests : Feature
{
    readonly Belongings _belongings = null!;
    readonly Companions _companions = null!;
    readonly Crystals _crystals = null!;
    readonly Flights _flights = null!;
    readonly Levels _levels = null!;
    readonly Missions _missions = null!;
    readonly Movement _movement = null!;
    readonly Phases _phases = null!;
    readonly QuestSteps _questSteps = null!;
    readonly Reputation _reputation = null!;
    readonly RunEnds _runEnds = null!;
    readonly Runs _runs = null!;
    readonly SideQuests _sideQuests = null!;
    readonly Using _using = null!;

    /// <summary>
    /// Both are flat distances, measured with Geometry.Flat. SideQuests.MayTake uses TalkRange too,
    /// for quests that are accepted in front of an NPC, so a change here moves that limit as well.
    /// </summary>
    public const float TalkRange = 12,
        GatherRange = 6;

    /// <summary>
    /// Registers the requests for quests and gathering. Accepting, completing and cancelling serve
    /// both categories, so a SUB request has to be passed on before the main quest's fields are
    /// read.
    /// </summary>
    public override void Answers()
    {
        Routes.On<PACKET_REQ_ACCEPT_QUEST>(
            (player, request) =>
            {
                if (request.quest_info.quest_category == QUEST_CATEGORY.SUB)
                {
                    _sideQuests.TakeSideQuest(player, request.quest_info.quest_id);
                    return;
                }
                var character = player.Character!;
                var answer = new PACKET_ACK_ACCEPT_QUEST { result = Errors.QuestNotReady };
                var chosen = request.quest_info.quest_id;
                // WaysOn is empty unless the quest is still CLOSED, so another way of a fork can
                // be chosen until one is accepted, and after that just the current quest passes. A
                // hero below QuestLevel gets QuestNotReady and keeps the offer.
                if (
                    (character.Quest == chosen || WaysOn(character).Contains(chosen))
                    && Tables.QuestTable.TryGetData(chosen) is { } quest
                    && character.Level >= quest.QuestLevel
                )
                {
                    // A repeated request for a quest that is already in WORK or FINISHED succeeds
                    // but changes nothing, so its progress isn't lost. ProgressOf has to come
                    // after this change: the answer then shows WORK and no longer lists the ways
                    // of the fork.
                    if (character.QuestState == QUEST_PROGRESS_TYPE.CLOSED)
                        (character.Quest, character.QuestState) = (chosen, QUEST_PROGRESS_TYPE.WORK);
                    (answer.result, answer.quest_progress_info) = (0, ProgressOf(character));
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_COMPLETE_QUEST>(CompleteQuest);
        Routes.On<PACKET_REQ_CANCEL_QUEST>(_sideQuests.DropSideQuest);
        Routes.On<PACKET_REQ_ADVISE_QUEST>(
            (player, request) =>
            {
                // In a run, Runs takes over the whole request, so none of the cases below apply
                // there.
                if (player.Zone?.Run is not null)
                {
                    _runs.AdviseInRun(player, request);
                    return;
                }
                if (request.advise_type == PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION)
                {
                    // The trigger is treated as a circle with half the length of its Scale as
                    // radius, widened by Triggers.StepsLate. With a Scale of length 10 the hero
                    // may be 5 plus that margin away. Outside of it, or without such a trigger in
                    // the zone, the request is dropped with no answer.
                    if (
                        player.Zone?.Placement.QuestTriggers.Find(placed => placed.EntityID == request.npc_id) is { } place
                        && Geometry.Flat(place.Position, player.Position) <= place.Scale.Length() / 2 + Triggers.StepsLate
                    )
                        Count(player, ObjectiveKind.Go, request.npc_id);
                    return;
                }
                if (request.advise_type == PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.BOARDING_WYVERN)
                {
                    _flights.CountFlight(player);
                    return;
                }
                if (request.advise_type == PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.CINEMATIC_PAUSE)
                {
                    Count(player, ObjectiveKind.Watch, request.npc_id);
                    return;
                }
                // An NPC that isn't placed in the player's zone ends the request silently, unlike
                // one that is merely too far away.
                if (
                    request.advise_type != PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.TALK_TO_NPC
                    || player.Zone?.Placement.NPCs.Find(placed => placed.EntityID == request.npc_id) is not { } npc
                )
                    return;
                // A talk from too far away doesn't count. The progress is still sent: auto play waits for it, and then walks up again.
                var isNear = Geometry.Flat(npc.Position, player.Position) <= TalkRange;
                // Null lets Count add one, while 0 sets the progress to 0. That keeps the
                // objective open and still makes Count send the progress.
                Count(player, ObjectiveKind.Talk, request.npc_id, reached: isNear ? null : 0);
            }
        );
        Routes.On<PACKET_REQ_BEGIN_GATHER>(
            (player, request) =>
            {
                _movement.EndLeap(player);
                var point = player.Zone?.Gathers.Find(gather => gather.ObjectId == request.object_id && gather.BackAt <= Now);
                // A point whose BackAt lies ahead isn't found, so a used-up point, a dead hero and
                // too great a distance all lead to the same answer, TooFar. MayGatherHere is asked
                // only after these checks, and its refusal gives EnoughCrystals instead.
                var near = point is not null && !player.Dead && Geometry.Flat(point.Position, player.Position) <= GatherRange;
                var may = near && _crystals.MayGatherHere(player);
                if (may)
                {
                    // EndGather compares the request with this object id and measures the cast
                    // from this time, so a gather that was refused here can't be ended with loot.
                    _companions.Dismount(player);
                    (player.Gathering, player.GatherSince) = (point!.ObjectId, Now);
                }
                player.Tell(
                    new PACKET_ACK_BEGIN_GATHER
                    {
                        result =
                            may ? 0
                            : near ? Errors.EnoughCrystals
                            : Errors.TooFar,
                        object_id = request.object_id,
                    }
                );
            }
        );
        Routes.On<PACKET_REQ_END_GATHER>(EndGather);
    }

    /// <summary>
    /// Builds the client's view from the character's current fields, so it must be called after
    /// they have changed, not before.
    /// </summary>
    public QUEST_PROGRESS_INFO ProgressOf(Character character)
    {
        var info = new QUEST_PROGRESS_INFO
        {
            quest_category = QUEST_CATEGORY.MAIN,
            quest_id = character.Quest,
            quest_progress_type = character.QuestState,
            quest_objective_index = character.Objective,
            quest_objective_value = character.Progress,
        };
        // WaysOn includes the current quest itself, so one entry means that there is no fork. The
        // list is filled from two entries on, and only while the quest is CLOSED.
        if (WaysOn(character) is { Count: > 1 } ways)
            info.branch_quest_list.AddRange(ways);
        return info;
    }

    /// <summary>The quests among which the hero can choose at a fork of the story. They have the same position in their chapter.</summary>
    List<int> WaysOn(Character character) =>
        character.QuestState != QUEST_PROGRESS_TYPE.CLOSED || Tables.QuestMainTable.TryGetData(character.Quest) is not { } now
            ? []
            :
            [
                .. Tables
                    .QuestMainTable.arrayData.Where(row => (row.ChapterID, row.Order) == (now.ChapterID, now.Order))
                    .Select(row => row.QuestID),
            ];

    /// <summary>
    /// Null if no row has exactly this quest and index, which is the case without a quest and past
    /// the last objective. Count uses that null to recognise the end of a quest.
    /// </summary>
    public TData_QuestObjective? ObjectiveOf(Character character) =>
        Tables.QuestObjectiveTable.arrayData.FirstOrDefault(row =>
            row.QuestID == character.Quest && row.ObjectiveIndex == character.Objective
        );

    /// <summary>Whether an action counts for an objective. Dungeons are compared by their zone, and many objectives accept any target of
    /// the kind.</summary>
    public static bool IsAsked(TData_QuestObjective objective, ObjectiveKind kind, int entity, int zone)
    {
        // Value of a QuestObjectiveParameterType that marks its parameter as the zone. The first
        // two types are tested in order and the third parameter is the fallback: with types 2 and
        // 1, ParameterValue2 is compared with the entity.
        const int zoneId = 1;
        if (objective.QuestObjectiveType != (int)kind)
            return false;
        // The order of the cases matters, as the dungeon kinds come before the general ones. Kinds
        // up to UseItem, and Watch, need both the exact entity and the zone, so a kill in another
        // zone doesn't count. For the remaining kinds a ParameterValue2 of 0 accepts any entity:
        // an Enchant objective with 0 counts for every item, one with 500 just for entity 500.
        return kind switch
        {
            ObjectiveKind.EnterDungeon or ObjectiveKind.ClearDungeon => entity
                == (
                    objective.QuestObjectiveParameterType1 == zoneId ? objective.ParameterValue1
                    : objective.QuestObjectiveParameterType2 == zoneId ? objective.ParameterValue2
                    : objective.ParameterValue3
                ),
            // Any flight counts. The NPC and zone in the objective only guide the player there.
            ObjectiveKind.BoardWyvern => true,
            <= ObjectiveKind.UseItem or ObjectiveKind.Watch => objective.ParameterValue2 == entity && objective.ParameterValue1 == zone,
            _ => objective.ParameterValue2 == 0 || objective.ParameterValue2 == entity,
        };
    }

    /// <summary>
    /// Compares by the monster's EntityID from its table row, which is what kill objectives name,
    /// and not by the id of the single monster.
    /// </summary>
    public override void Slain(Player player, Monster monster, long experience, int gold) =>
        Count(player, ObjectiveKind.Kill, monster.Row.EntityID);

    /// <summary>Counts an action for the hero's quests: adds one, or sets the progress to <paramref name="reached"/>.</summary>
    public void Count(Player player, ObjectiveKind kind, int entity, int? reached = null)
    {
        var character = player.Character!;
        // A quest that is only offered or already finished has no objective to count for. The
        // action still goes on to the side quests.
        var objective = character.QuestState == QUEST_PROGRESS_TYPE.WORK ? ObjectiveOf(character) : null;
        // From here on, null means that the main quest doesn't want this action. It decides both
        // whether a dialogue is left to the side quests and whether the main quest's progress is
        // touched.
        if (objective is not null && !IsAsked(objective, kind, entity, player.Zone!.Id))
            objective = null;
        // A dialogue belongs to one quest, and the client shows that of the main quest first.
        if (kind != ObjectiveKind.Talk || objective is null)
            _sideQuests.CountSideQuests(player, kind, entity, reached);
        if (objective is null)
            return;
        // A given value replaces the progress, so callers must pass the total and not an increase.
        // With an ObjectiveValue of 3, a third kill moves 2 to 3 and completes the objective; the
        // surplus of a larger value isn't carried over to the next one.
        character.Progress = reached ?? character.Progress + 1;
        if (character.Progress >= objective.ObjectiveValue)
        {
            // Runs before the index moves, so character.Objective still names the completed
            // objective during EndPhase.
            if (objective.IsPhaseChange > 0)
                _phases.EndPhase(player);
            // Steps ahead first and then looks whether a row exists there. With objectives 0 and
            // 1, completing 1 moves to 2, finds nothing and goes back to 1 as FINISHED. The
            // indexes must have no gaps, or the quest would end at the gap.
            character.Objective++;
            character.Progress = 0;
            if (ObjectiveOf(character) is null)
            {
                // The last objective stays visible as completed.
                character.Objective--;
                character.Progress = objective.ObjectiveValue;
                character.QuestState = QUEST_PROGRESS_TYPE.FINISHED;
            }
        }
        // Reached for each counted action, not just for a completed objective. It must follow the
        // changes above, because QuestSteps finds the steps to pay from the new index, or pays all
        // that remain when the state is FINISHED.
        _questSteps.TellProgress(player, ProgressOf(character));
    }

    /// <summary>
    /// Completes the main quest at the client's request. The quest must be the current one and
    /// FINISHED; otherwise the answer is QuestNotReady and nothing is changed.
    /// </summary>
    void CompleteQuest(Player player, PACKET_REQ_COMPLETE_QUEST request)
    {
        if (request.quest_info.quest_category == QUEST_CATEGORY.SUB)
        {
            _sideQuests.CompleteSideQuest(player, request.quest_info);
            return;
        }
        var character = player.Character!;
        var answer = new PACKET_ACK_COMPLETE_QUEST { result = Errors.QuestNotReady };
        if (
            character.Quest != request.quest_info.quest_id
            || character.QuestState != QUEST_PROGRESS_TYPE.FINISHED
            || Tables.QuestTable.TryGetData(character.Quest) is not { } quest
        )
        {
            player.Tell(answer);
            return;
        }
        character.CompletedQuests[quest.QuestID] = Stamp;
        // Adds the steps that weren't paid yet and forgets the count of paid ones. If the quest
        // brings 500 experience and a last step of 200 is unpaid, the reward is 700.
        var reward = _questSteps.Complete(character, quest);
        var gained = new List<HeldItem>();
        // Item 1 is gold, so it goes in as the first entry of the same list. The list gained is
        // filled for Befriend, which needs the held items after the answer has been sent.
        _belongings.Give(character, [(1, reward.gold), .. RewardsOf(character, quest)], gained);
        answer.result = 0;
        answer.quest_info = request.quest_info;
        answer.complete_info = new QUEST_COMPLETE_INFO
        {
            quest_category = QUEST_CATEGORY.MAIN,
            quest_id = quest.QuestID,
            complete_time = Stamp,
        };
        answer.reward_info = reward;
        // Overwrites character.Quest, so everything from here on takes the completed id from the
        // table row. It has to run before next_quest_info is filled, which describes the new
        // offer, or id 0 at the end of the story.
        OfferNext(character, quest.QuestID);
        answer.next_quest_info = character.Quest == 0 ? new QUEST_PROGRESS_INFO { quest_id = 0 } : ProgressOf(character);
        player.Tell(answer);
        _companions.Befriend(player, gained);
        _reputation.GainReputation(player, _reputation.LandOf(player), Reputation.ReputeOfAnErrand);
        _levels.GainExperience(player, reward.exp);
        _missions.Achieve(player, Merit.MainQuest, quest.QuestID);
    }

    /// <summary>Offers the main quest that follows this one, or none at the end of the story. The other quests of a fork are
    /// skipped.</summary>
    void OfferNext(Character character, int questId)
    {
        // Takes the lowest id above the completed one that has another chapter position. If 10 and
        // 11 form a fork and 12 follows, completing 10 leads to 12. If the completed quest has no
        // row in the main table, done is null, no position is excluded and just the id decides.
        // Without a successor the quest becomes 0, which ContinueStory looks for.
        var done = Tables.QuestMainTable.TryGetData(questId);
        var next = Tables
            .QuestMainTable.arrayData.Where(row => row.QuestID > questId && (row.ChapterID, row.Order) != (done?.ChapterID, done?.Order))
            .MinBy(row => row.QuestID);
        (character.Quest, character.Objective, character.Progress, character.QuestState) = (
            next?.QuestID ?? 0,
            0,
            0,
            QUEST_PROGRESS_TYPE.CLOSED
        );
    }

    /// <summary>Offers a hero who has finished the story the first quest that was added to it since.</summary>
    public void ContinueStory(Character character)
    {
        // CompletedQuests also holds side quests, so its keys are filtered by the main table. The
        // cast to a nullable number makes Max return null for an empty sequence instead of
        // throwing, which leaves out a hero without a completed main quest. If nothing follows the
        // last one, OfferNext sets the quest to 0 again.
        if (
            character.Quest == 0
            && character.CompletedQuests.Keys.Where(Tables.QuestMainTable.IsValidData).Max(static id => (int?)id) is { } last
        )
            OfferNext(character, last);
    }

    /// <summary>The reward items of a quest. A package is replaced by its content for the hero's class, as the client's window shows
    /// it.</summary>
    public List<Thing> RewardsOf(Character character, TData_Quest quest)
    {
        if (quest.RewardItemID == 0)
            return [];
        // Anything but a package is given as the item itself, including other kinds of treasure
        // box, which stay closed.
        if (Tables.ItemTreasureBoxTable.TryGetData(quest.RewardItemID) is not { TreasureBoxType: ItemKind.Package })
            return [(quest.RewardItemID, quest.RewardItemAmount)];
        // Rows with ClassID 0 are for every class, so a hero gets those together with the rows of
        // his own class. A package must have rows in the reward table, since the lookup isn't
        // checked for null.
        return
        [
            .. Tables
                .ItemTreasureBoxRewardTable.TryGetDataListById(quest.RewardItemID)!
                .Where(row => row.ClassID == 0 || row.ClassID == character.Class)
                .Select(_using.Inside),
        ];
    }

    /// <summary>
    /// Ends a gather, either cancelled or with loot. The answer is sent in both cases, but quests,
    /// runs and missions hear only of a successful one.
    /// </summary>
    void EndGather(Player player, PACKET_REQ_END_GATHER request)
    {
        var answer = new PACKET_ACK_END_GATHER { object_id = request.object_id };
        // Looked up again and not remembered from the beginning, because another player may have
        // used up the point during the cast.
        var point = player.Zone?.Gathers.Find(gather => gather.ObjectId == request.object_id && gather.BackAt <= Now);
        var row = point is null ? null : Tables.EntityGatherTable.TryGetData(point.Entity);
        var done = false;
        // The cast is shortened by Deftness, with half a second of tolerance. A CastTime of 3 with
        // a Deftness of 0.2 gives 3 * 0.8 - 0.5, so 1.9 seconds must have passed. A cancel is
        // tested first and gives result 0, whatever the state of the point.
        if (
            request.cancel
            || row is null
            || player.Gathering != request.object_id
            || Now - player.GatherSince < row.CastTime * (1 - _companions.Deftness(player.Character!)) - 0.5
        )
            answer.result = request.cancel ? 0 : Errors.SkillNotReady;
        else
        {
            var found = new List<HeldItem>();
            // Each row with this LootID is rolled on its own, so one gather can bring several
            // items or none. Keep runs only for a successful roll and puts what was kept into
            // found; a result above 0 makes TellLost report a loss to the player.
            foreach (var loot in Tables.LootRewardTable.arrayData)
                if (
                    loot.LootID == row.LootID
                    && Chance(loot.DropChance)
                    && _belongings.Keep(player.Character!, (loot.ItemID, 1), found) > 0
                )
                    _belongings.TellLost(player);
            answer.item_list.AddRange(found.Select(_belongings.InfoOf));
            done = true;
            if (player.Zone!.Run is { } run)
                _runEnds.UseUp(run, player);
            // Hides the point from both lookups for 25 seconds, for every player in the zone.
            point!.BackAt = Now + 25;
            player.Zone.Tell(new PACKET_ACK_INVISIBLE_OBJECT { object_id = { point.ObjectId } });
            // The callback runs much later, when player.Zone may be another zone, so it works with
            // the zone and the point as they are now.
            var (zone, gone) = (player.Zone, point);
            // In a zone that Passes, the infinite time means that the point never returns.
            // Elsewhere it is shown after 25.2 seconds, slightly later than BackAt, so a player
            // who sees it can also gather it at once.
            if (zone.Passes)
                gone.BackAt = double.PositiveInfinity;
            else
                Loop.After(
                    25.2,
                    () =>
                    {
                        // The new id must be set before the message is built, because gone.Info
                        // describes the point to the clients.
                        gone.ObjectId = NewObject();
                        zone.Tell(new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = new() { gathering_sync_info = { gone.Info } } });
                    }
                );
        }
        // Cleared on every outcome, so each attempt at loot needs its own begin request.
        player.Gathering = 0;
        // Gets the answer as an argument, so it has to run before the answer is sent.
        if (done)
            _crystals.GatherCrystal(player, point!, answer);
        player.Tell(answer);
        if (done)
        {
            // Follows the answer, so the client learns of its loot before the quest progress. Here
            // done guarantees that row and point aren't null. For GetItem, each entry of the list
            // adds one, whatever its amount.
            Count(player, ObjectiveKind.Gather, row!.EntityID);
            foreach (var item in answer.item_list)
                Count(player, ObjectiveKind.GetItem, item.item_id);
            _runs.Report(player.Zone!, Runs.DungeonStep.Gather, row.EntityID);
            _missions.Achieve(player, Merit.Gather, row.EntityID);
        }
    }
}
