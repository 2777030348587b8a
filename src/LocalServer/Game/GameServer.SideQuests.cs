/*
 * Takes a side quest from offer to reward. TakeSideQuest adds it to the character's list if
 * MayTake agrees, CountSideQuests moves it through its objectives until it is FINISHED, and
 * CompleteSideQuest takes it off the list, notes the time and pays. DropSideQuest removes it
 * without a trace. The noted time comes back into MayTake, where it opens later quests and holds
 * back those that were already done.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

// What people ask for beside the story: several at a time, some of them every day.
public sealed partial class GameServer
{
    /// <summary>
    /// Finished quests count too until they are completed or dropped, as they stay in the same
    /// list.
    /// </summary>
    const int MostSideQuests = 5;

    static QUEST_PROGRESS_INFO ProgressOf(SideQuest quest) =>
        new()
        {
            quest_category = QUEST_CATEGORY.SUB,
            quest_id = quest.Quest,
            quest_progress_type = quest.State,
            quest_objective_index = quest.Objective,
            quest_objective_value = quest.Progress,
        };

    /// <summary>
    /// All conditions must hold; the quest needs a row in both tables, since one has the giver and
    /// the repeat rules and the other the levels and class.
    /// </summary>
    bool MayTake(Player player, int questId)
    {
        var character = player.Character!;
        if (Tables.QuestSubTable.TryGetData(questId) is not { } side || Tables.QuestTable.TryGetData(questId) is not { } quest)
            return false;
        if (character.SideQuests.Count >= MostSideQuests || character.SideQuests.Exists(held => held.Quest == questId))
            return false;
        if (
            character.Level < quest.QuestLevel
            || character.Level > quest.QuestMaxLevel
            || quest.ClassID != 0 && quest.ClassID != character.Class
        )
            return false;
        // The giver must be placed in the player's present zone and within TalkRange; a player
        // without a zone finds none.
        if (
            player.Zone?.Placement.NPCs.Find(placed => placed.EntityID == side.GiveNpcID) is not { } giver
            || Geometry.Flat(giver.Position, player.Position) > TalkRange
        )
            return false;
        // A quest done before is refused unless it is repeatable, or daily and last done on
        // another day. Done at stamp 86399, a daily one is free again at 86400, as the day goes
        // from 0 to 1.
        if (
            character.CompletedQuests.TryGetValue(questId, out var done)
            && side.IsRepeatable == 0
            && (side.IsDailyQuest == 0 || DayOf(done) == DayOf(Stamp))
        )
            return false;
        // Rows for another class are passed over; for the rest the earlier quest must be
        // completed. A quest without rows passes.
        return (Tables.QuestSubConditionTable.TryGetDataListById(questId) ?? []).TrueForAll(row =>
            row.ClassID != 0 && row.ClassID != character.Class || character.CompletedQuests.ContainsKey(row.PreQuestID)
        );
    }

    static long DayOf(long stamp) => stamp / 86400;

    void TakeSideQuest(Player player, int questId)
    {
        var answer = new PACKET_ACK_ACCEPT_QUEST { result = Errors.QuestNotReady };
        if (MayTake(player, questId))
        {
            var quest = new SideQuest { Quest = questId, State = QUEST_PROGRESS_TYPE.WORK };
            player.Character!.SideQuests.Add(quest);
            (answer.result, answer.quest_progress_info) = (0, ProgressOf(quest));
        }
        player.Tell(MessageType.packet_ack_accept_quest, answer);
    }

    /// <summary>
    /// One event can move several quests at once, and each one that moves is told by itself.
    /// </summary>
    void CountSideQuests(Player player, ObjectiveKind kind, int entity)
    {
        foreach (var quest in player.Character!.SideQuests)
        {
            if (
                quest.State != QUEST_PROGRESS_TYPE.WORK
                || Tables.QuestObjectiveTable.TryGetData(quest.Quest, quest.Objective) is not { } objective
            )
                continue;
            // A zone of 0 in the objective means that it counts anywhere.
            if (
                objective.QuestObjectiveType != (int)kind
                || objective.ParameterValue2 != entity
                || objective.ParameterValue1 != 0 && objective.ParameterValue1 != player.Zone!.Id
            )
                continue;
            // With an ObjectiveValue of 3, the third count either opens the next objective with
            // progress 0 or, when there is no row for the next index, finishes the quest.
            if (++quest.Progress >= objective.ObjectiveValue)
            {
                if (Tables.QuestObjectiveTable.IsValidData(quest.Quest, quest.Objective + 1))
                    (quest.Objective, quest.Progress) = (quest.Objective + 1, 0);
                else
                    quest.State = QUEST_PROGRESS_TYPE.FINISHED;
            }
            player.Tell(MessageType.packet_ack_progress_quest, new PACKET_ACK_PROGRESS_QUEST { quest_progress_info = ProgressOf(quest) });
        }
    }

    /// <summary>
    /// True when the main quest or any side quest at work asks for this monster now; only the main
    /// quest also looks one objective ahead.
    /// </summary>
    bool Hunts(Character character, int monster) =>
        character.QuestState == QUEST_PROGRESS_TYPE.WORK
            && (
                IsHunt(ObjectiveOf(character), monster)
                // A scene may show him first.
                || ObjectiveOf(character) is { QuestObjectiveType: (int)ObjectiveKind.Watch }
                    && IsHunt(Tables.QuestObjectiveTable.TryGetData(character.Quest, character.Objective + 1), monster)
            )
        || character.SideQuests.Exists(quest =>
            quest.State == QUEST_PROGRESS_TYPE.WORK && IsHunt(Tables.QuestObjectiveTable.TryGetData(quest.Quest, quest.Objective), monster)
        );

    static bool IsHunt(TData_QuestObjective? objective, int monster) =>
        objective is { QuestObjectiveType: (int)ObjectiveKind.Kill } && objective.ParameterValue2 == monster;

    void CompleteSideQuest(Player player, QUEST_INFO asked)
    {
        var character = player.Character!;
        var answer = new PACKET_ACK_COMPLETE_QUEST { result = Errors.QuestNotReady };
        if (
            character.SideQuests.Find(held => held.Quest == asked.quest_id && held.State == QUEST_PROGRESS_TYPE.FINISHED) is not { } quest
            || Tables.QuestTable.TryGetData(quest.Quest) is not { } row
        )
        {
            player.Tell(MessageType.packet_ack_complete_quest, answer);
            return;
        }
        // Off the list before anything is paid, so a second request finds no finished quest and
        // gets QuestNotReady.
        character.SideQuests.Remove(quest);
        character.CompletedQuests[quest.Quest] = Stamp;
        answer.result = 0;
        answer.quest_info = asked;
        answer.complete_info = new QUEST_COMPLETE_INFO
        {
            quest_category = QUEST_CATEGORY.SUB,
            quest_id = quest.Quest,
            complete_time = Stamp,
        };
        // This only tells the player of gold and experience; Give and GainExperience below hand
        // them out.
        answer.reward_info = new QUEST_REWARD_INFO { exp = row.RewardExp, gold = row.RewardGold };
        player.Tell(MessageType.packet_ack_complete_quest, answer);
        Give(player, [(1, row.RewardGold), .. RewardsOf(character, row)]);
        GainReputation(player, player.Zone!.Id, ReputeOfAnErrand);
        GainExperience(player, row.RewardExp);
        Achieve(player, Merit.SideQuest, quest.Quest);
    }

    void DropSideQuest(Player player, PACKET_REQ_CANCEL_QUEST request)
    {
        // Works in any state, finished ones included. Nothing goes into CompletedQuests, so the
        // quest can be taken again if MayTake allows. Other categories are refused.
        var dropped =
            request.quest_info.quest_category == QUEST_CATEGORY.SUB
            && player.Character!.SideQuests.RemoveAll(quest => quest.Quest == request.quest_info.quest_id) > 0;
        player.Tell(
            MessageType.packet_ack_cancel_quest,
            dropped
                ? new PACKET_ACK_CANCEL_QUEST { quest_info = request.quest_info }
                : new PACKET_ACK_CANCEL_QUEST { result = Errors.QuestNotReady }
        );
    }
}
