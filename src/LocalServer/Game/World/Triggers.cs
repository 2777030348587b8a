using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: triggers in the zone's placement data. A hero's step, a monster's death or a respawn fires them; they call
/// ambushes and open doors.</summary>
sealed class Triggers : Feature
{
    readonly Phases _phases = null!;
    readonly SideQuests _sideQuests = null!;

    public const float StepsLate = 8;
    const double ArmsAgain = 240,
        WantedAgain = 20;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_TRIGGER_ACTIVE>(
            (player, request) =>
            {
                // Another player may have fired the trigger first. That isn't an error to be shown.
                if (
                    player.Zone is not { } zone
                    || player.Dead
                    || zone.Placement.Triggers.Find(placed => placed.DisposeID == request.trigger_dispos_id)
                        is not { ConditionType: eTriggerConditionType.Trigger } trigger
                )
                    return;
                if (
                    zone.Armed.Contains(trigger.DisposeID)
                    && Geometry.Flat(trigger.Position, player.Position) <= trigger.Scale.Length() / 2 + StepsLate
                )
                    Fire(zone, trigger);
            }
        );
        Loop.Every(
            1,
            () =>
            {
                foreach (var zone in Server.Zones.Values)
                    if (zone.IsWatched)
                        CallWanted(zone);
            }
        );
    }

    public void Fire(Zone zone, TData_DisposeTrigger trigger)
    {
        zone.Armed.Remove(trigger.DisposeID);
        zone.Armed.UnionWith(trigger.DisposeTriggerOnIDList);
        zone.Armed.ExceptWith(trigger.DisposeTriggerOffIDList);
        zone.Tell(Stands(trigger, TRIGGER_STATUS.TRIGGER_STATUS_OFF));
        foreach (var action in trigger.EventActionList)
            if (action.ActionType == eTriggerActionType.Spawn)
                foreach (var monster in zone.Monsters)
                    if (monster.Dead && action.ActionDisposeIDList.Contains(monster.Spawn.DisposeID))
                        monster.BackAt = Now;
        if (trigger.ConditionType is eTriggerConditionType.Trigger or eTriggerConditionType.Start)
            Loop.After(
                trigger.ConditionType == eTriggerConditionType.Start ? WantedAgain : ArmsAgain,
                () =>
                {
                    if (zone.Armed.Add(trigger.DisposeID))
                        zone.Tell(Stands(trigger, TRIGGER_STATUS.TRIGGER_STATUS_ON));
                }
            );
    }

    /// <summary>Spawns monsters that exist only for a quest, once a hero with that quest comes near, and removes those that no hero in the
    /// zone hunts any more.</summary>
    void CallWanted(Zone zone)
    {
        foreach (var trigger in zone.Placement.Triggers)
        {
            if (trigger.ConditionType != eTriggerConditionType.Start)
                continue;
            var wanted = zone.Monsters.FindAll(monster =>
                trigger.EventActionList.Any(action =>
                    action.ActionType == eTriggerActionType.Spawn && action.ActionDisposeIDList.Contains(monster.Spawn.DisposeID)
                )
            );
            if (!zone.Passes)
                foreach (var left in wanted.Where(monster => monster is { Dead: false, Target: null } && !IsHunted(zone, monster)))
                {
                    (left.Health, left.BackAt) = (0, double.PositiveInfinity);
                    zone.Tell(new PACKET_ACK_INVISIBLE_OBJECT { object_id = { left.ObjectId } });
                    EndHelpers(left);
                }
            if (
                zone.Armed.Contains(trigger.DisposeID)
                && !zone.Monsters.Exists(one => !one.Dead && wanted.Exists(monster => monster.Row == one.Row))
                && zone.Players.Find(player =>
                    player.Sees
                    && !player.Dead
                    && Geometry.Flat(trigger.Position, player.Position) <= trigger.Scale.X / 2
                    && wanted.Exists(monster => _sideQuests.Hunts(player.Character!, monster.Row.EntityID) || Runs.IsNext(zone, monster))
                )
                    is { } hunter
            )
            {
                var phase = wanted.Select(monster => _phases.PhaseFor(hunter.Character!, zone.Id, monster.Row.EntityID)).Max();
                if (phase == 0 || zone.Passes)
                    Fire(zone, trigger);
                else
                    Loop.After(0, () => _phases.EnterPhase(hunter, phase));
            }
        }
    }

    bool IsHunted(Zone zone, Monster monster) =>
        zone.Players.Exists(player => player is not Person && _sideQuests.Hunts(player.Character!, monster.Row.EntityID));

    public static PACKET_ACK_TRIGGER_ACTIVE Stands(TData_DisposeTrigger trigger, TRIGGER_STATUS status) =>
        new()
        {
            trigger_info = new() { trigger_dispos_id = trigger.DisposeID, trigger_status = status },
        };

    public override void Fallen(Player victor, Monster monster)
    {
        Happened(monster.Zone!, eTriggerConditionType.Dead, monster);
        EndHelpers(monster);
    }

    /// <summary>Kills the monsters that a dead or removed one had called for help. Otherwise they would strike the hero during the cutscene
    /// that follows a boss of the story.</summary>
    static void EndHelpers(Monster dead)
    {
        var zone = dead.Zone!;
        var called = zone
            .Placement.Triggers.Where(trigger =>
                trigger.ConditionType == eTriggerConditionType.HPCondition && trigger.ConditionDisposeIDList.Contains(dead.Spawn.DisposeID)
            )
            .SelectMany(static trigger => trigger.EventActionList)
            .Where(static action => action.ActionType == eTriggerActionType.Spawn)
            .SelectMany(static action => action.ActionDisposeIDList)
            .ToHashSet();
        foreach (var helper in zone.Monsters.Where(monster => called.Contains(monster.Spawn.DisposeID)))
        {
            // The last attack on the monster may have called helpers that haven't appeared yet.
            helper.BackAt = double.PositiveInfinity;
            if (helper.Dead)
                continue;
            helper.Health = 0;
            zone.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = helper.ObjectId, killer_object_id = dead.ObjectId });
        }
    }

    /// <summary>Fires the triggers that wait for a place's first monster to appear or its last one to die.</summary>
    public void Happened(Zone zone, eTriggerConditionType what, Monster monster)
    {
        foreach (var trigger in zone.Placement.Triggers)
            if (
                trigger.ConditionType == what
                && zone.Armed.Contains(trigger.DisposeID)
                && trigger.ConditionDisposeIDList.Contains(monster.Spawn.DisposeID)
                && (
                    what != eTriggerConditionType.Dead
                    || zone.Monsters.TrueForAll(other => other.Dead || !trigger.ConditionDisposeIDList.Contains(other.Spawn.DisposeID))
                )
            )
                Fire(zone, trigger);
    }

    /// <summary>Sends a new player the triggers that have fired: his client starts with all of them as in the placement data.</summary>
    public static void TellTriggers(Zone zone, Player player)
    {
        foreach (var trigger in zone.Placement.Triggers)
            if (trigger.SwitchOnOff && !zone.Armed.Contains(trigger.DisposeID))
                player.Tell(Stands(trigger, TRIGGER_STATUS.TRIGGER_STATUS_OFF));
    }
}
