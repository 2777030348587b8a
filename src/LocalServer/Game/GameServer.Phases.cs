using Vandor.GameData;

namespace Vandor.LocalServer;

// Some foes are hunted alone: the hero steps into a copy of the field that nobody else sees.
public sealed partial class GameServer
{
    const double PhaseEnds = 3;

    void RoutePhases()
    {
        _routes.On<PACKET_REQ_LEAVE_PHASE_CHANGE>(
            (player, _) =>
            {
                var inside = IsInPhase(player);
                player.Tell(new PACKET_ACK_LEAVE_PHASE_CHANGE { result = inside ? 0 : Errors.CannotGo });
                if (inside)
                    LeavePhase(player);
            }
        );
        _game.Loop.Every(
            1,
            () =>
            {
                foreach (var copy in _copies.FindAll(copy => copy.Run is null))
                {
                    copy.EmptySince = copy.Players.Count > 0 ? double.PositiveInfinity : Math.Min(copy.EmptySince, Now);
                    if (Now >= copy.EmptySince + EmptyLasts)
                        EndCopy(copy);
                }
            }
        );
    }

    static bool IsInPhase(Player player) => player.Zone is { Passes: true, Run: null };

    /// <summary>The quest for which he has to meet this foe alone, 0 when it waits for everybody.</summary>
    int PhaseFor(Character character, int zone, int monster)
    {
        foreach (var (quest, step) in Hunted(character))
            if (
                Tables.QuestObjectiveTable.TryGetData(quest, step) is { IsPhaseChange: > 0 } objective
                && IsHunt(objective, monster)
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

    void EnterPhase(Player player, int quest)
    {
        if (player.Zone is not { Passes: false } field || Copy(field.Id, quest, $"{field.Id}_q{quest}") is not { } phase)
            return;
        Populate(phase);
        KeepWayBack(player);
        MoveTo(player, phase, player.Position, ENTER_REASON.PHASE_CHANGE);
    }

    void LeavePhase(Player player)
    {
        // Whoever has fallen rises far from there: the foe would only call him in again, and his game doesn't load anything that would raise him.
        if (player.Dead)
            Revive(player, new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.SPOT });
        var (here, way) = (player.Position, player.Character!.CameFrom);
        // The land is the same: he stays where he stands.
        MoveTo(player, ZoneOf(player.Zone!.Id, way?.Channel ?? 0), here, ENTER_REASON.PHASE_CHANGE_LEAVE);
        player.Character.CameFrom = null;
    }

    /// <summary>Whom he came for has fallen.</summary>
    void EndPhase(Player player)
    {
        if (!IsInPhase(player))
            return;
        var phase = player.Zone!;
        _game.Loop.After(
            PhaseEnds,
            () =>
            {
                // He may have come back with another session, or still be away: then he comes back into the field.
                foreach (var hero in phase.Players.ToArray())
                    LeavePhase(hero);
                EndCopy(phase);
            }
        );
    }
}

public sealed partial class Zone
{
    public double EmptySince = double.PositiveInfinity;
}
