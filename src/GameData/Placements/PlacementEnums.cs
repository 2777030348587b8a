/*
 * Defines the numbers that placement files use for object types and for the actions, conditions
 * and targets of triggers. Integers from the file are cast straight to these enums, so reordering
 * members changes how files are read.
 */
namespace Vandor.GameData;

public enum eEntityType
{
    None,
    PlayerCharacter,
    ChangeFormCharacter,
    Mount,
    Pet,
    NPC,
    Monster,
    Gather,
    SpawnPoint,
    QuestTrigger,
    Portal,
    Trigger,
    SafetyVolume,
    NavBlockingVolume,
    FieldBox,
    DynamicVolume,
    Projectile,
    DropItem,
    GuildBulding,
    SpawnGate = 30,
    All = 99,
    /// <summary>
    /// Differs from Monster, which is 6, by more than case; Placement.Add handles only Monster.
    /// </summary>
    monster = 6000,
    gather = 7000,
}

public enum eTriggerActionType
{
    None,
    Spawn,
    NavBlockingOn,
    NavBlockingOff,
    Move,
    Skill,
    Dead,
    GoToPosition,
    Stay,
}

public enum eTriggerConditionType
{
    None,
    Start,
    Attacked,
    Trigger,
    Dead,
    Spawn,
    HPCondition,
    Interval,
}

public enum eTriggerEntityType
{
    None,
    PC,
    Monster,
    PC_Monster,
}
