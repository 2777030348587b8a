namespace Vandor.Client;

public enum MecanimEventParamTypes
{
    None,
    Int32,
    Float,
    String,
    Boolean,
}

public enum EventConditionParamTypes
{
    Int,
    Float,
    Boolean,
}

public enum EventConditionModes
{
    Equal,
    NotEqual,
    GreaterThan,
    LessThan,
    GreaterEqualThan,
    LessEqualThan,
}

/// <summary>Event at a certain time of an animation, for example a step, a sound or an effect.</summary>
public sealed record MecanimEvent(
    string functionName,
    float normalizedTime,
    MecanimEventParamTypes paramType = MecanimEventParamTypes.None,
    string stringParam = null,
    int intParam = 0,
    float floatParam = 0,
    bool boolParam = false
)
{
    public EventCondition condition { get; init; } = new();

    /// <summary>Whether the event is raised even if its state ends before its time.</summary>
    public bool critical { get; init; }
    public bool isEnable { get; init; } = true;

    public object parameter =>
        paramType switch
        {
            MecanimEventParamTypes.Int32 => intParam,
            MecanimEventParamTypes.Float => floatParam,
            MecanimEventParamTypes.String => stringParam,
            MecanimEventParamTypes.Boolean => boolParam,
            _ => null,
        };

    /// <summary>Method that the event calls; null if its name is unknown.</summary>
    internal Action<EntityBehaviour, int, string> Hook { get; } = MecanimEventHash.HookOf(functionName);
}

/// <summary>Record of the animator, layer and state in which an event was passed.</summary>
public readonly record struct EventContext(int controllerId, int layer, int stateHash, int tagHash);

/// <summary>Conditions on an animator's parameters, all of which must hold for the event to be raised.</summary>
public sealed class EventCondition
{
    public List<EventConditionEntry> conditions { get; } = [];

    public bool Test(Animator animator)
    {
        foreach (var entry in conditions)
            if (!entry.Test(animator))
                return false;
        return true;
    }
}

public sealed record EventConditionEntry(
    string conditionParam,
    EventConditionParamTypes conditionParamType,
    EventConditionModes conditionMode = default,
    float floatValue = 0,
    int intValue = 0,
    bool boolValue = false
)
{
    public bool Test(Animator animator)
    {
        if (string.IsNullOrEmpty(conditionParam))
            return true;
        switch (conditionParamType)
        {
            case EventConditionParamTypes.Boolean:
                return animator.GetBool(conditionParam) == boolValue;
            case EventConditionParamTypes.Float:
                var number = animator.GetFloat(conditionParam);
                return conditionMode switch
                {
                    EventConditionModes.GreaterThan => number > floatValue,
                    EventConditionModes.LessThan => number < floatValue,
                    _ => true,
                };
            default:
                var whole = animator.GetInt(conditionParam);
                return conditionMode switch
                {
                    EventConditionModes.Equal => whole == intValue,
                    EventConditionModes.NotEqual => whole != intValue,
                    EventConditionModes.GreaterThan => whole > intValue,
                    EventConditionModes.LessThan => whole < intValue,
                    EventConditionModes.GreaterEqualThan => whole >= intValue,
                    EventConditionModes.LessEqualThan => whole <= intValue,
                    _ => true,
                };
        }
    }
}

/// <summary>Table of the methods that events can call. Content can't call any others.</summary>
static class MecanimEventHash
{
    static readonly (string Name, Action<EntityBehaviour, int, string> Call)[] Hooks =
    [
        ("OnAnimEvent_AnimEnd", static (entity, state, _) => entity.OnAnimEvent_AnimEnd(state)),
        ("OnAnimEvent_Effect", static (entity, state, text) => entity.OnAnimEvent_Effect(state, text)),
        ("OnAnimEvent_Sound", static (entity, state, text) => entity.OnAnimEvent_Sound(state, text)),
        ("OnAnimEvent_FootStep", static (entity, state, _) => entity.OnAnimEvent_FootStep(state)),
        ("OnAnimEvent_CameraAnim", static (entity, state, text) => entity.OnAnimEvent_CameraAnim(state, text)),
        ("OnAnimEvent_Fire", static (entity, state, _) => entity.OnAnimEvent_Fire(state)),
        ("OnAnimEvent_AllowInput", static (entity, state, _) => entity.OnAnimEvent_AllowInput(state)),
        ("OnAnimEvent_MotionConnect", static (entity, state, _) => entity.OnAnimEvent_MotionConnect(state)),
        ("OnAnimEvent_MoveConnect", static (entity, state, _) => entity.OnAnimEvent_MoveConnect(state)),
        ("OnAnimEvent_MoveStart", static (entity, state, _) => entity.OnAnimEvent_MoveStart(state)),
        ("OnAnimEvent_MoveEnd", static (entity, state, _) => entity.OnAnimEvent_MoveEnd(state)),
        ("OnAnimEvent_AfterImage", static (entity, state, text) => entity.OnAnimEvent_AfterImage(state, text)),
        ("OnAnimEvent_JumpEnd", static (entity, state, _) => entity.OnAnimEvent_JumpEnd(state)),
    ];

    /// <summary>Finds the method for an event. The event's name may continue after that of the method; the rest is ignored.</summary>
    public static Action<EntityBehaviour, int, string> HookOf(string functionName) =>
        Array.Find(Hooks, hook => functionName.StartsWith(hook.Name, StringComparison.Ordinal)).Call;
}
