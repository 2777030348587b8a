/*
 * Keeps the side quests that a hero has in hand, each with its own state, objective and progress.
 * TakeSideQuest adds one in WORK if MayTake allows it; actions passed on by Quests.Count, elapsed
 * time or a sweep bring it to FINISHED, and CompleteSideQuest then removes it, stamps it in
 * CompletedQuests and gives the reward. Those stamps decide when a quest can be taken again and
 * how many can still be completed today. Progress is reported through QuestSteps, which also pays
 * for the steps.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class SideQuest
{
    /// <summary>When the hero accepted the quest. Some quests finish by themselves after a while.</summary>
    public long Taken { get; set; }
}

/// <summary>Server feature: side quests. A hero can have several at a time, and some can be done every day.</summary>
sealed class SideQuests : Feature
{
    readonly Belongings _belongings = null!;
    readonly Channels _channels = null!;
    readonly Gifts _gifts = null!;
    readonly Levels _levels = null!;
    readonly Missions _missions = null!;
    readonly Quests _quests = null!;
    readonly QuestSteps _questSteps = null!;
    readonly Reputation _reputation = null!;

    /// <summary>Id of the ticket with which quests can be completed at once for free.</summary>
    const int QuestPass = 135;

    /// <summary>
    /// Registers only the sweep, as the routes for accepting, completing and cancelling are in
    /// Quests, which calls the methods here. The timer looks every 5 seconds, so a quest that ends
    /// by time can finish up to that much late.
    /// </summary>
    public override void Answers()
    {
        Routes.On<PACKET_REQ_SWEEP_QUEST>(SweepQuest);
        Loop.Every(
            5,
            () =>
            {
                foreach (var player in Playing)
                    FinishByTime(player.Character!, player);
            }
        );
    }

    public QUEST_PROGRESS_INFO ProgressOf(SideQuest quest)
    {
        var info = new QUEST_PROGRESS_INFO
        {
            quest_category = QUEST_CATEGORY.SUB,
            quest_id = quest.Quest,
            quest_progress_type = quest.State,
            quest_objective_index = quest.Objective,
            quest_objective_value = quest.Progress,
        };
        // AutoCompleteTime is in minutes and Stamp in seconds. A quest of 30 minutes accepted 600
        // seconds ago shows 1800 - 600 = 1200 seconds. The value stays at 0 between the end of the
        // time and the next check.
        if (Tables.QuestSubTable.TryGetData(quest.Quest) is { AutoCompleteTime: > 0 } row)
            info.auto_complete_remain_seconds = (int)Math.Max(0, quest.Taken + row.AutoCompleteTime * 60 - Stamp);
        return info;
    }

    /// <summary>
    /// Limits stored times that would lie in the future after the clock has gone back. With a Taken
    /// one hour ahead, a quest of 30 minutes would need 90, and a completion stamped on a later day
    /// would block a daily quest again on that day.
    /// </summary>
    public override void ClockSetBack(Character hero)
    {
        foreach (var quest in hero.SideQuests)
            quest.Taken = NoLater(quest.Taken);
        NoLater(hero.CompletedQuests);
    }

    /// <summary>Finishes quests that only take time, even while the hero is offline.</summary>
    public void FinishByTime(Character character, Player? player)
    {
        // Only quests in WORK are looked at, so one that finished earlier isn't reported again.
        // Player is null for a hero who is offline; his quest then finishes without a message.
        foreach (var quest in character.SideQuests)
            if (
                quest.State == QUEST_PROGRESS_TYPE.WORK
                && Tables.QuestSubTable.TryGetData(quest.Quest) is { AutoCompleteTime: > 0 } row
                && Stamp >= quest.Taken + row.AutoCompleteTime * 60
            )
                Finish(quest, player);
    }

    /// <summary>
    /// Jumps to the end of a quest, whatever objectives were still open, and shows the last one as
    /// fulfilled. The reward isn't given here: the player must still complete the quest.
    /// </summary>
    void Finish(SideQuest quest, Player? player)
    {
        // The last row is taken as the final objective, so the table must list them in order. A
        // quest without rows keeps its present objective and progress.
        var last = Tables.QuestObjectiveTable.TryGetDataListById(quest.Quest)?[^1];
        (quest.State, quest.Objective, quest.Progress) = (
            QUEST_PROGRESS_TYPE.FINISHED,
            last?.ObjectiveIndex ?? quest.Objective,
            last?.ObjectiveValue ?? quest.Progress
        );
        // Reporting the FINISHED state also pays for all steps that are still unpaid. Without a
        // player they stay unpaid until QuestSteps.Complete adds them to the reward.
        if (player is not null)
            _questSteps.TellProgress(player, ProgressOf(quest));
    }

    /// <summary>Whether the hero can accept a quest. For one that isn't on the quest board he must stand in front of the NPC who gives it.</summary>
    public bool MayTake(Player player, int questId, bool anywhere = false)
    {
        var character = player.Character!;
        if (Tables.QuestSubTable.TryGetData(questId) is not { } side || Tables.QuestTable.TryGetData(questId) is not { } quest)
            return false;
        // Counts the quests that take up a place. Those with another value in
        // IsIgnoreAcquireAmount are left out.
        var inHand = character.SideQuests.Count(held => Tables.QuestSubTable.TryGetData(held.Quest) is { IsIgnoreAcquireAmount: 0 });
        // The limit concerns only a quest that takes up a place itself. With a limit of 5 and five
        // such quests in hand, a sixth is refused, but one that ignores the amount isn't. Having
        // the same quest in hand refuses it in either case.
        if (
            side.IsIgnoreAcquireAmount == 0 && inHand >= Setting("Quest_Sub_MaxAcquireAmount")
            || character.SideQuests.Exists(held => held.Quest == questId)
        )
            return false;
        // Both level limits are inclusive, and ClassID 0 is open to every class. A hero without an
        // entry for the quest's zone has a reputation of 0 there.
        if (
            character.Level < quest.QuestLevel
            || character.Level > quest.QuestMaxLevel
            || quest.ClassID != 0 && quest.ClassID != character.Class
            || character.Reputation.GetValueOrDefault(side.ZoneID) < side.RequireReputation
        )
            return false;
        // Hidden quests are those that aren't on the board. The NPC must be placed in the player's
        // present zone and be within TalkRange; a caller that passes anywhere skips this check but
        // none of the others.
        if (
            side.IsHidden != 0
            && !anywhere
            && (
                player.Zone?.Placement.NPCs.Find(placed => placed.EntityID == side.GiveNpcID) is not { } giver
                || Geometry.Flat(giver.Position, player.Position) > Quests.TalkRange
            )
        )
            return false;
        // A completed quest can be taken again if it is repeatable, or if it is a daily one and
        // was completed on another day. A daily quest completed yesterday passes, one completed
        // today doesn't.
        if (
            character.CompletedQuests.TryGetValue(questId, out var done)
            && side.IsRepeatable == 0
            && (side.IsDailyQuest == 0 || DayOf(done) == DayOf(Stamp))
        )
            return false;
        var conditions = Tables.QuestSubConditionTable.TryGetDataListById(questId) ?? [];
        // The rows for all classes and those for the hero's class are two groups, and both must be
        // met, while an empty group counts as met. With A and B for all and C for class 2, a hero
        // of class 2 needs C and one of A or B; others need just A or B. An objective index in a
        // row also accepts a main quest still in progress, once the hero is past that objective.
        return Meets(conditions.FindAll(row => row.ClassID == 0)) && Meets(conditions.FindAll(row => row.ClassID == character.Class));

        // If the quest has several conditions, it is enough to meet one of them.
        bool Meets(List<TData_QuestSubCondition> rows) =>
            rows.Count == 0
            || rows.Exists(row =>
                character.CompletedQuests.ContainsKey(row.PreQuestID)
                || row.PreQuestObjectiveIndex != 0 && character.Quest == row.PreQuestID && character.Objective > row.PreQuestObjectiveIndex
            );
    }

    /// <summary>
    /// Answers in any case: with the new quest's progress, or with QuestNotReady if MayTake
    /// refuses.
    /// </summary>
    public void TakeSideQuest(Player player, int questId, bool anywhere = false)
    {
        var answer = new PACKET_ACK_ACCEPT_QUEST { result = Errors.QuestNotReady };
        if (MayTake(player, questId, anywhere))
        {
            // Starts at the index of the first objective row, which needn't be 0. Taken starts the
            // time for quests that finish by themselves, so it must be set even though most checks
            // don't read it.
            var quest = new SideQuest
            {
                Quest = questId,
                State = QUEST_PROGRESS_TYPE.WORK,
                Taken = Stamp,
                Objective = Tables.QuestObjectiveTable.TryGetDataListById(questId)?[0].ObjectiveIndex ?? 0,
            };
            player.Character!.SideQuests.Add(quest);
            (answer.result, answer.quest_progress_info) = (0, ProgressOf(quest));
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Does for the side quests what Quests.Count does for the main quest, and is called from
    /// there. One action can advance several quests at once, except for a dialogue.
    /// </summary>
    public void CountSideQuests(Player player, ObjectiveKind kind, int entity, int? reached)
    {
        // Selects the quests before any of them moves on, so each is judged by the objective that
        // it had when the action happened.
        var asked = player.Character!.SideQuests.FindAll(quest =>
            quest.State == QUEST_PROGRESS_TYPE.WORK
            && ObjectiveOf(quest) is { } objective
            && Quests.IsAsked(objective, kind, entity, player.Zone!.Id)
        );
        // Of several dialogues with an NPC, the client shows the one with the lowest id.
        if (kind == ObjectiveKind.Talk && asked.Count > 1)
            asked = [asked.MinBy(quest => ObjectiveOf(quest)!.ParameterValue3)!];
        // Every quest in the list has an objective, as the filter above has tested it, hence the
        // lookup without a null check. A given value replaces the progress here too, so a talk
        // from too far away sets it to 0.
        foreach (var quest in asked)
        {
            var objective = ObjectiveOf(quest)!;
            quest.Progress = reached ?? quest.Progress + 1;
            if (quest.Progress >= objective.ObjectiveValue)
            {
                // The next objective must have exactly the following index. After the last one the
                // index stays and the progress is set to the full value, so the client shows it as
                // completed and not beyond it.
                if (Tables.QuestObjectiveTable.IsValidData(quest.Quest, quest.Objective + 1))
                    (quest.Objective, quest.Progress) = (quest.Objective + 1, 0);
                else
                    (quest.State, quest.Progress) = (QUEST_PROGRESS_TYPE.FINISHED, objective.ObjectiveValue);
            }
            _questSteps.TellProgress(player, ProgressOf(quest));
        }
    }

    /// <summary>
    /// Null if the quest has no objective with this index. The callers treat that as a quest that
    /// asks for nothing.
    /// </summary>
    TData_QuestObjective? ObjectiveOf(SideQuest quest) => Tables.QuestObjectiveTable.TryGetData(quest.Quest, quest.Objective);

    /// <summary>
    /// Whether a monster is wanted by the main quest or by any side quest in progress. The look
    /// ahead past a cutscene applies to the main quest only: with Watch at objective 2, a Kill at
    /// objective 3 already counts as a hunt.
    /// </summary>
    public bool Hunts(Character character, int monster) =>
        character.QuestState == QUEST_PROGRESS_TYPE.WORK
            && (
                IsHunt(_quests.ObjectiveOf(character), monster)
                // A cutscene may show the monster just before the objective to kill it.
                || _quests.ObjectiveOf(character) is { QuestObjectiveType: (int)ObjectiveKind.Watch }
                    && IsHunt(Tables.QuestObjectiveTable.TryGetData(character.Quest, character.Objective + 1), monster)
            )
        || character.SideQuests.Exists(quest => quest.State == QUEST_PROGRESS_TYPE.WORK && IsHunt(ObjectiveOf(quest), monster));

    /// <summary>
    /// Compares just the monster and not the zone, so it is broader than Quests.IsAsked, which
    /// decides whether a kill really counts. Null gives false.
    /// </summary>
    public static bool IsHunt(TData_QuestObjective? objective, int monster) =>
        objective is { QuestObjectiveType: (int)ObjectiveKind.Kill } && objective.ParameterValue2 == monster;

    /// <summary>
    /// CompletedQuests keeps one stamp for each quest and also holds the main story, so this counts
    /// the different side quests whose last completion was today.
    /// </summary>
    int SideQuestsToday(Character character) =>
        character.CompletedQuests.Count(quest => DayOf(quest.Value) == DayOf(Stamp) && Tables.QuestSubTable.IsValidData(quest.Key));

    /// <summary>
    /// Turns a FINISHED quest into its reward. If it isn't finished or the daily limit is reached,
    /// the answer is QuestNotReady and the quest stays in hand, so it can still be completed on
    /// another day.
    /// </summary>
    public void CompleteSideQuest(Player player, QUEST_INFO asked)
    {
        var character = player.Character!;
        var answer = new PACKET_ACK_COMPLETE_QUEST { result = Errors.QuestNotReady };
        if (
            character.SideQuests.Find(held => held.Quest == asked.quest_id && held.State == QUEST_PROGRESS_TYPE.FINISHED) is not { } quest
            || Tables.QuestTable.TryGetData(quest.Quest) is not { } row
            || SideQuestsToday(character) >= Setting("Quest_Sub_DailyCompleteLimit")
        )
        {
            player.Tell(answer);
            return;
        }
        character.SideQuests.Remove(quest);
        // Replaces the stamp of an earlier completion. MayTake and SideQuestsToday read it, so it
        // is what starts the wait for a daily quest and uses up one of the day's completions.
        character.CompletedQuests[quest.Quest] = Stamp;
        answer.result = 0;
        answer.quest_info = asked;
        answer.complete_info = new QUEST_COMPLETE_INFO
        {
            quest_category = QUEST_CATEGORY.SUB,
            quest_id = quest.Quest,
            complete_time = Stamp,
        };
        // Includes steps that were never paid, for instance when the time ran out while the hero
        // was offline, and clears the count so that a repeated quest pays its steps again.
        var reward = _questSteps.Complete(character, row);
        answer.reward_info = reward;
        player.Tell(answer);
        // Gold is item 1 and is put in front of the reward items, so that everything is given in
        // one call.
        _belongings.Give(player, _quests.RewardsOf(character, row).Select(reward => (Thing)reward).Prepend((1, reward.gold)));
        var land = _reputation.LandOf(player, askedIn: Tables.QuestSubTable.TryGetData(quest.Quest)?.ZoneID ?? 0);
        _reputation.GainReputation(player, land, Reputation.ReputeOfAnErrand);
        _levels.GainExperience(player, reward.exp);
        _missions.Achieve(player, Merit.SideQuest, quest.Quest);
        _gifts.Teach(player, row.TutorialID);
    }

    /// <summary>
    /// Drops a quest in any state if the table allows it. The conditions are tested in order, so
    /// nothing is removed unless the category and IsCancelable have passed. PaidSteps is left
    /// alone, which keeps steps from being paid again after a new start.
    /// </summary>
    public void DropSideQuest(Player player, PACKET_REQ_CANCEL_QUEST request)
    {
        var dropped =
            request.quest_info.quest_category == QUEST_CATEGORY.SUB
            && Tables.QuestSubTable.TryGetData(request.quest_info.quest_id) is { IsCancelable: > 0 }
            && player.Character!.SideQuests.RemoveAll(quest => quest.Quest == request.quest_info.quest_id) > 0;
        player.Tell(
            dropped
                ? new PACKET_ACK_CANCEL_QUEST { quest_info = request.quest_info }
                : new PACKET_ACK_CANCEL_QUEST { result = Errors.QuestNotReady }
        );
    }

    /// <summary>Completes a quest without doing it: free with a pass, else for a token.</summary>
    void SweepQuest(Player player, PACKET_REQ_SWEEP_QUEST request)
    {
        // Value of SubQuestCategoryType that excludes a quest from being swept.
        const int important = 2;
        var character = player.Character!;
        var quest = character.SideQuests.Find(held => held.Quest == request.quest_info.quest_id && held.State == QUEST_PROGRESS_TYPE.WORK);
        var row = quest is null ? null : Tables.QuestSubTable.TryGetData(quest.Quest);
        var result = Errors.QuestNotReady;
        if (row is not null && row.SubQuestCategoryType != important)
        {
            // A pass must be held with an amount and must not have run out, and it doesn't work
            // for repeatable quests. It is only looked for here and not taken away. PayWith is
            // tried just when there is no pass, so a hero with a valid one pays no token.
            var pass =
                row.IsRepeatable == 0 && character.Items.Exists(item => item.Item == QuestPass && item.Amount > 0 && !item.HasRunOut);
            result = pass || _channels.PayWith(player, "Materia_DailyQuestClear") ? 0 : Errors.NoItem;
        }
        // The answer goes out before Finish sends the progress. Result 0 is possible only if a
        // quest was found, so it isn't null below. The player still has to complete the quest,
        // which counts towards the daily limit.
        player.Tell(new PACKET_ACK_SWEEP_QUEST { result = result });
        if (result == 0)
            Finish(quest!, player);
    }
}
