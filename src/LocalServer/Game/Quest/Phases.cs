namespace Vandor.LocalServer;

/// <summary>Some foes are hunted alone: the hero steps into a copy of the field that nobody else sees.</summary>
sealed class Phases : Feature
{
    readonly Copies _copies = null!;
    readonly Monsters _monsters = null!;
    readonly Zones _zones = null!;

    const double PhaseEnds = 3;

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
                }
            }
        );
    }

    static bool IsInPhase(Player player) => player.Zone is { Passes: true, Run: null };

    /// <summary>The quest for which he has to meet this foe alone, 0 when it waits for everybody.</summary>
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
        // Whoever has fallen rises far from there: the foe would only call him in again, and his game doesn't load anything that would raise him.
        if (player.Dead)
            _zones.Revive(player, new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.SPOT });
        var (here, way) = (player.Position, Copies.TakeWayBack(player));
        // The land is the same: he stays where he stands.
        _zones.MoveTo(player, ZoneOf(player.Zone!.Id, way?.Channel ?? 0), here, ENTER_REASON.PHASE_CHANGE_LEAVE);
    }

    /// <summary>Whom he came for has fallen.</summary>
    public void EndPhase(Player player)
    {
        if (!IsInPhase(player))
            return;
        var phase = player.Zone!;
        Loop.After(
            PhaseEnds,
            () =>
            {
                // He may have come back with another session, or still be away: then he comes back into the field.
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
