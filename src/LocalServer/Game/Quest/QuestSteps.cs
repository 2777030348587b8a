using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Number of steps that were paid, by quest. A side quest that is cancelled and accepted again doesn't pay them twice.</summary>
    public Dictionary<int, int> PaidSteps { get; set; } = [];
}

/// <summary>Server feature: the experience and gold that each step of a quest brings.</summary>
sealed class QuestSteps : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gifts _gifts = null!;
    readonly Levels _levels = null!;

    /// <summary>Sends the player the progress of his quest, and pays for the steps that he has completed with it.</summary>
    public void TellProgress(Player player, QUEST_PROGRESS_INFO progress)
    {
        var steps = StepsOf(progress.quest_id);
        var done =
            progress.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED
                ? steps.Count
                : steps.Count(step => step.ObjectiveIndex < progress.quest_objective_index);
        var reward = Unpaid(player.Character!, progress.quest_id, done);
        var answer = new PACKET_ACK_PROGRESS_QUEST { quest_progress_info = progress };
        if (reward is null)
        {
            player.Tell(answer);
            return;
        }
        answer.reward_info = reward;
        player.Tell(answer);
        var paid = player.Character!.PaidSteps.GetValueOrDefault(progress.quest_id);
        player.Character.PaidSteps[progress.quest_id] = done;
        _belongings.Give(player, (1, reward.gold));
        _levels.GainExperience(player, reward.exp);
        if (progress.quest_category == QUEST_CATEGORY.SUB)
            foreach (var step in steps[paid..done])
                _gifts.Teach(player, step.TutorialID);
    }

    /// <summary>The experience and gold for completing a quest. Includes steps that weren't paid, such as those of a quest that ended by
    /// itself while the hero was offline.</summary>
    public QUEST_REWARD_INFO Complete(Character character, TData_Quest quest)
    {
        var rest = Unpaid(character, quest.QuestID, StepsOf(quest.QuestID).Count);
        character.PaidSteps.Remove(quest.QuestID);
        return new() { exp = quest.RewardExp + (rest?.exp ?? 0), gold = quest.RewardGold + (rest?.gold ?? 0) };
    }

    QUEST_REWARD_INFO? Unpaid(Character character, int quest, int done)
    {
        var paid = character.PaidSteps.GetValueOrDefault(quest);
        if (done <= paid)
            return null;
        var steps = StepsOf(quest)[paid..done];
        return new() { exp = steps.Sum(static step => step.RewardExp), gold = steps.Sum(static step => step.RewardGold) };
    }

    List<TData_QuestObjective> StepsOf(int quest) => Tables.QuestObjectiveTable.TryGetDataListById(quest) ?? [];
}
