namespace Vandor.LocalServer;

/// <summary>Server feature: monsters that a quest lets a hero fight alone, in an instance of the field that only he sees.</summary>
sealed class Phases : Feature
{
    readonly Copies _copies = null!;
    readonly Monsters _monsters = null!;
    readonly Zones _zones = null!;

    const double PhaseEnds = 3;

    // Beyond the distance at which bosses give up.
    const float TurnsBackAt = Monsters.GreatLeash + 5;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_LEAVE_PHASE_CHANGE>(
            (player, _) =>
            {
                var inside = IsInPhase(player);
                player.Tell(new PACKET_ACK_LEAVE_PHASE_CHANGE { result = inside ? 0 : Errors.CannotGo });
                if (inside)
                    LeavePhase(player);
            }
        );
        Loop.Every(
            1,
            () =>
            {
                foreach (var copy in _copies.All.FindAll(copy => copy.Run is null))
                {
                    copy.EmptySince = copy.Players.Count > 0 ? double.PositiveInfinity : Math.Min(copy.EmptySince, Now);
                    if (Now >= copy.EmptySince + Copies.EmptyLasts)
                        _copies.EndCopy(copy);
                    else if (Tables.ZonePhaseTable.IsValidData(copy.Id, copy.Parameter))
                        foreach (var hero in copy.Players.FindAll(hero => IsFarFromAll(copy, hero)))
                            LeavePhase(hero);
                }
            }
        );
    }

    /// <summary>Whether a living hero has turned back from the quest's monsters. He then needs the NPCs and portals of the shared
    /// zone.</summary>
    static bool IsFarFromAll(Zone phase, Player hero) =>
        hero is { Sees: true, Dead: false }
        && phase.Monsters.TrueForAll(monster =>
            (monster.Dead || monster.Target != hero) && Geometry.Flat(monster.Home, hero.Position) > TurnsBackAt
        );

    static bool IsInPhase(Player player) => player.Zone is { Passes: true, Run: null };

    /// <summary>The quest for which the hero must fight this monster alone, or 0 if it is there for everybody.</summary>
    public int PhaseFor(Character character, int zone, int monster)
    {
        foreach (var (quest, step) in Hunted(character))
            if (
                Tables.QuestObjectiveTable.TryGetData(quest, step) is { IsPhaseChange: > 0 } objective
                && SideQuests.IsHunt(objective, monster)
                && Tables.ZonePhaseTable.IsValidData(zone, quest)
            )
                return quest;
        return 0;
    }

    static IEnumerable<(int Quest, int Step)> Hunted(Character character) =>
        character
            .SideQuests.Where(quest => quest.State == QUEST_PROGRESS_TYPE.WORK)
            .Select(quest => (quest.Quest, quest.Objective))
            .Append((character.Quest, character.QuestState == QUEST_PROGRESS_TYPE.WORK ? character.Objective : -1));

    public void EnterPhase(Player player, int quest)
    {
        if (player.Zone is not { Passes: false } field || _copies.Copy(field.Id, quest, $"{field.Id}_q{quest}") is not { } phase)
            return;
        _monsters.Populate(phase);
        _copies.KeepWayBack(player);
        _zones.MoveTo(player, phase, player.Position, ENTER_REASON.PHASE_CHANGE);
    }

    void LeavePhase(Player player)
    {
        // A dead hero is revived at a spawn point, far from the monster, which would otherwise draw him in again. He must be revived here,
        // since the client loads no new zone and would go on showing him dead.
        if (player.Dead)
            _zones.Revive(player, new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.SPOT });
        var (here, way) = (player.Position, Copies.TakeWayBack(player));
        // The instance has the same terrain as the field, so the hero keeps his position.
        _zones.MoveTo(player, ZoneOf(player.Zone!.Id, way?.Channel ?? 0), here, ENTER_REASON.PHASE_CHANGE_LEAVE);
    }

    /// <summary>The quest's monster is dead: the hero returns to the field after a moment.</summary>
    public void EndPhase(Player player)
    {
        if (!IsInPhase(player))
            return;
        var phase = player.Zone!;
        Loop.After(
            PhaseEnds,
            () =>
            {
                // The players are looked up again, as the hero may have a new session by now. If he is offline, he returns to the field
                // later.
                foreach (var hero in phase.Players.ToArray())
                    LeavePhase(hero);
                _copies.EndCopy(phase);
            }
        );
    }
}

public sealed partial class Zone
{
    public double EmptySince = double.PositiveInfinity;
}
