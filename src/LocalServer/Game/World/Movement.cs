using System.Numerics;

namespace Vandor.LocalServer;

/// <summary>Server feature: movement of heroes. The client moves its hero and sends his position; other clients are sent his goal. After a
/// change of zone a client still shows the old place until it has asked for the entities around it, so its positions are ignored until
/// then.</summary>
sealed class Movement : Feature
{
    readonly Belongings _belongings = null!;
    readonly Companions _companions = null!;
    readonly PeopleDays _peopleDays = null!;

    /// <summary>How many times faster than his class runs a hero may seem, and by how many metres more: packets may be late, and mounts are
    /// faster.</summary>
    const float SpeedTolerance = 2.2f,
        Slack = 8;

    /// <summary>Words of the log's line for a position that wasn't accepted.</summary>
    public const string PulledBack = "is pulled back";

    public override void Answers()
    {
        Routes.On<PACKET_REQ_MOVE_TO_GOAL_COORDINATE>(
            (player, request) =>
            {
                if (player.Zone is null || player.Dead || !player.Hears)
                    return;
                var sound = Believe(player, request.current_coordinate_info);
                var goal = request.goal_coordinate_info.ToPoint();
                player.Tell(new PACKET_ACK_MOVE_TO_GOAL_COORDINATE { move_mode = request.move_mode });
                // Without this check an invalid goal would give the hero an invalid position, where nothing could reach him.
                if (!Geometry.IsInWorld(goal))
                    return;
                (player.Goal, player.Mode, player.HasActed) = (goal, request.move_mode, true);
                if (!sound)
                    return;
                player.Gathering = 0;
                player.Zone.Tell(
                    new PACKET_NTF_MOVE_TO_GOAL_COORDINATE
                    {
                        object_sync_info = player.Sync,
                        goal_coordinate_info = player.Goal.ToRecord(),
                        move_mode = request.move_mode,
                    },
                    except: player
                );
            }
        );
        Routes.On<PACKET_REQ_MOVE_STOP>(
            (player, request) =>
            {
                if (player.Zone is null || player.Dead || !player.Hears)
                    return;
                Believe(player, request.current_coordinate_info);
                player.Mode = MOVE_MODE.MOVE_STOP;
                player.Tell(
                    new PACKET_ACK_MOVE_STOP { move_mode = request.move_mode, current_coordinate_info = player.Position.ToRecord() }
                );
                player.Zone.Tell(
                    new PACKET_NTF_MOVE_STOP { object_sync_info = player.Sync, move_mode = request.move_mode },
                    except: player
                );
            }
        );
        Routes.On<PACKET_REQ_JUMP>((player, _) => player.Zone?.Tell(new PACKET_NTF_JUMP { object_id = player.ObjectId }, except: player));
        Routes.On<PACKET_REQ_COMMON_ACTION>(
            (player, request) =>
            {
                if (
                    player.Dead
                    || Tables.CommonActionTable.TryGetData(request.common_action_id) is not { } action
                    || action.RequireItemID > 0 && !_belongings.Take(player, new Thing(action.RequireItemID, 1))
                )
                    return;
                _companions.Dismount(player);
                var told = new PACKET_NTF_COMMON_ACTION
                {
                    object_id = player.ObjectId,
                    common_action_id = request.common_action_id,
                    target_object_id = request.target_object_id,
                };
                player.Zone?.Tell(told, except: player);
                if (player is not Person)
                    PeopleAnswers.NearestListener(player)?.Tell(told);
            }
        );
    }

    /// <summary>Puts a hero at a place. He stands still until his client sends a new goal.</summary>
    public void Stand(Player player, Vector3 place) =>
        (player.Position, player.Goal, player.Mode, player.MovedAt) = (place, place, MOVE_MODE.MOVE_STOP, Now);

    /// <summary>Takes the goal of a roll or leap as the hero's position once he is there. His client doesn't send it, and monsters would go
    /// on attacking the position where he began.</summary>
    public void EndLeap(Player player)
    {
        if (player.Mode == MOVE_MODE.MOVE_WITH_SKILL && Geometry.Flat(PlaceOf(player), player.Goal) < 0.1f)
            Stand(player, player.Goal);
    }

    /// <summary>Rolls and leaps are about this fast, in metres a second.</summary>
    const float LeapSpeed = 15;

    /// <summary>The hero's estimated position. The client sends it only now and then, so his movement since is added.</summary>
    public Vector3 PlaceOf(Player player)
    {
        var speed =
            player.Mode == MOVE_MODE.MOVE_WITH_SKILL ? LeapSpeed : _companions.CarriedSpeed(player.Character!, _peopleDays.PaceOf(player));
        var (way, gone) = (player.Goal - player.Position, speed * (float)(Now - player.MovedAt));
        return player.Mode == MOVE_MODE.MOVE_STOP || way.LengthSquared() < 0.01f
            ? player.Position
            : player.Position + Vector3.Normalize(way) * Math.Min(gone, way.Length());
    }

    /// <summary>Accepts a position from the client if the hero could have run there; else moves him back to his last one.</summary>
    bool Believe(Player player, COORDINATE_INFO told)
    {
        var place = told.ToPoint();
        var elapsed = Math.Min(Now - player.MovedAt, 10);
        var reach = Tables.ClassTable.TryGetData(player.Character!.Class)!.RushSpeed * SpeedTolerance * (float)elapsed + Slack;
        if (!Geometry.IsInWorld(place) || Geometry.Flat(player.Position, place) > reach)
        {
            Log.Info($"[server] {player.Character.Name} {PulledBack} from {place} to {player.Position}");
            player.Tell(new PACKET_ACK_WARP_POSITION { current_coordinate_info = player.Position.ToRecord() });
            return false;
        }
        (player.Position, player.MovedAt) = (place, Now);
        return true;
    }
}
