using Vandor.Client;
using Vandor.GameData;

namespace Vandor.Look;

/// <summary>One stage of a dungeon: its goal, and the event that follows when it is reached.</summary>
public sealed record MissionData(
    int MissionID,
    eMissionType MissionType,
    int[] TargetIDs,
    eCompletedEventType CompletedEventType,
    int[] EventIDs
)
{
    public override string ToString() =>
        $"{MissionID} {MissionType} {string.Join(',', TargetIDs)}"
        + (CompletedEventType == eCompletedEventType.None ? "" : $" -> {CompletedEventType} {string.Join(',', EventIDs)}");
}

/// <summary>The course of a dungeon, read from the triggers of its level: which monsters have to be killed, in which order, and what
/// happens then.</summary>
public sealed record InGameMode_Dungeon(IReadOnlyList<MissionData> Missions)
{
    public static InGameMode_Dungeon Read(Placement placement) =>
        new([
            .. placement
                .Triggers.Where(static trigger => trigger.ConditionType is eTriggerConditionType.Dead or eTriggerConditionType.HPCondition)
                .Select(static trigger =>
                {
                    var action = trigger.EventActionList.FirstOrDefault();
                    return new MissionData(
                        trigger.DisposeID,
                        trigger.ConditionType == eTriggerConditionType.Dead ? eMissionType.KillAll : eMissionType.KillTarget,
                        [.. trigger.ConditionDisposeIDList],
                        action?.ActionType switch
                        {
                            eTriggerActionType.NavBlockingOff => eCompletedEventType.RemoveBlock,
                            eTriggerActionType.Spawn => eCompletedEventType.ContinueMission,
                            null => eCompletedEventType.None,
                            _ => eCompletedEventType.CustomEvent,
                        },
                        [.. action?.ActionDisposeIDList ?? []]
                    );
                }),
        ]);
}
