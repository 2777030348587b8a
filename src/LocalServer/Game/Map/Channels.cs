/*
 * Moves players between channels in two steps, and to places or other players in one. A cast
 * stores the wished channel and the earliest time in player.Leaves; the execute request checks and
 * clears them before the zone changes, and a cancel just clears them. Casts of other types are
 * handed to Grounds, and their answers are passed on to the party members who follow. Teleports
 * are checked first, then paid, then answered, and only then carried out by Jump.
 */
using System.Numerics;

namespace Vandor.LocalServer;

/// <summary>Server feature: changing the channel of a zone, and travelling to places and players for money.</summary>
sealed class Channels : Feature
{
    /// <summary>
    /// These fields must be filled before the first request arrives, since the handlers use them
    /// without a null check.
    /// </summary>
    readonly Belongings _belongings = null!;
    readonly Grounds _grounds = null!;
    readonly Movement _movement = null!;
    readonly Parties _parties = null!;
    readonly RunEnds _runEnds = null!;
    readonly Zones _zones = null!;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_CAST_MOVE_INSTANCE>(CastMove);
        Routes.On<PACKET_REQ_EXECUTE_MOVE_INSTANCE>(ExecuteMove);
        Routes.On<PACKET_REQ_CANCEL_MOVE_INSTANCE>(
            (player, request) =>
            {
                // Leaves is default when no channel move is pending, and then the others in the
                // zone have nothing to see cancelled.
                if (player.Leaves != default)
                    player.Zone?.Tell(new PACKET_NTF_CANCEL_MOVE_INSTANCE { object_id = player.ObjectId }, except: player);
                // Has to come before Summons is cleared, because FollowersOf reads it.
                foreach (var follower in FollowersOf(player))
                    follower.Tell(
                        new PACKET_ACK_CANCEL_MOVE_INSTANCE { type = player.Summons.Type, cast_player_id = player.Character!.Id }
                    );
                (player.Leaves, player.Summons) = (default, default);
                player.Tell(new PACKET_ACK_CANCEL_MOVE_INSTANCE { type = request.type });
            }
        );
        Routes.On<PACKET_REQ_TELEPORT_TO_DESTINATION>(Teleport);
        Routes.On<PACKET_REQ_TELEPORT_TO_PLAYER>(TeleportToPlayer);
    }

    /// <summary>
    /// Channels count from 0, so an amount of 3 allows 0, 1 and 2. A zone missing from the table
    /// has 0, which makes CastMove refuse every channel.
    /// </summary>
    public long ChannelsOf(int zone) => Tables.ZonePermanentTable.TryGetData(zone)?.MaxChannelAmount ?? 0;

    void CastMove(Player player, PACKET_REQ_CAST_MOVE_INSTANCE request)
    {
        var answer = new PACKET_ACK_CAST_MOVE_INSTANCE { type = request.type, channel_id = request.channel_id };
        if (request.type != CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL)
        {
            answer.result = _grounds.CastWay(player, request);
            if (answer.result == 0)
                foreach (var follower in FollowersOf(player))
                    follower.Tell(new PACKET_ACK_CAST_MOVE_INSTANCE { type = request.type, cast_player_id = player.Character!.Id });
        }
        else if (
            player.Zone is not { } zone
            || !player.MaySetOff
            || request.channel_id == zone.Channel
            || request.channel_id < 0
            || request.channel_id >= ChannelsOf(zone.Id)
        )
            answer.result = Errors.CannotGo;
        else
        {
            // The earliest time is one less than the setting, but not before now: a setting of 5
            // gives Now + 4, and 0 or 1 gives Now.
            player.Leaves = (request.channel_id, Now + Math.Max(0, Setting("Change_Channel_Delay") - 1));
            zone.Tell(new PACKET_NTF_CAST_MOVE_INSTANCE { object_id = player.ObjectId }, except: player);
        }
        player.Tell(answer);
    }

    /// <summary>The party members whom the player is about to take into a dungeon.</summary>
    List<Player> FollowersOf(Player player) =>
        player.Summons is { Type: CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON } summons
        && Tables.ZoneInstanceDifficultyTable.TryGetData(summons.Zone, summons.Parameter) is { MaxPlayer: > 1 }
        && _parties.LedBy(player) is { } party
            ? [.. party.Members.Select(Online).OfType<Player>().Where(member => member != player)]
            : [];

    void ExecuteMove(Player player, PACKET_REQ_EXECUTE_MOVE_INSTANCE request)
    {
        if (request.type != CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL)
        {
            // Listed before EndWay runs, so the answers go to those who followed at that moment,
            // whatever EndWay changes.
            var followers = FollowersOf(player);
            player.Tell(new PACKET_ACK_EXECUTE_MOVE_INSTANCE { type = request.type, result = _grounds.EndWay(player, request.type) });
            // The followers aren't sent the result: only the leader is told why he can't enter.
            foreach (var follower in followers)
                follower.Tell(new PACKET_ACK_EXECUTE_MOVE_INSTANCE { type = request.type, cast_player_id = player.Character!.Id });
            return;
        }
        var (channel, from) = player.Leaves;
        // Cleared before the checks, so a refused attempt uses up the cast too and the player has
        // to cast again.
        player.Leaves = default;
        var answer = new PACKET_ACK_EXECUTE_MOVE_INSTANCE { type = request.type, channel_id = channel };
        // Without the test for 0, a player who never cast would pass with channel 0, as the
        // default of Leaves is (0, 0). The channel must also be the one that was cast: after
        // casting 2, a request for 3 is refused.
        if (player.Zone is null || player.Dead || from == 0 || Now < from || request.channel_id != channel)
            answer.result = Errors.CannotGo;
        player.Tell(answer);
        // Other players have seen the move begin, so they are sent its end.
        if (from != 0)
            player.Zone?.Tell(new PACKET_NTF_EXECUTE_MOVE_INSTANCE { object_id = player.ObjectId, result = answer.result }, except: player);
        // Comes last because the notice above goes to player.Zone, which must still be the zone he
        // is leaving.
        if (answer.result == 0)
            _zones.MoveTo(player, ZoneOf(player.Zone!.Id, channel), player.Position);
    }

    /// <summary>The channel of a zone that a player has chosen, or the first one if it doesn't exist.</summary>
    public Zone Copy(int zone, long wish) => ZoneOf(zone, wish >= 0 && wish < ChannelsOf(zone) ? wish : 0);

    void Teleport(Player player, PACKET_REQ_TELEPORT_TO_DESTINATION request)
    {
        var place = request.coordinate_info.ToPoint();
        var possible = Tables.ZoneTable.TryGetData(request.zone_id) is { IsInstanceZone: 0 } && Geometry.IsInWorld(place);
        // PayJump takes the payment itself, so every reason to refuse has to be known by now.
        var result = PayJump(player, possible ? _grounds.MayJumpTo(player, request.zone_id) : Errors.CannotGo);
        player.Tell(new PACKET_ACK_TELEPORT_TO_DESTINATION { result = result });
        if (result != 0)
            return;
        var (here, channel) = (player.Zone!, request.channel_id);
        // A negative channel means no particular wish. From channel 2, a request for -1 in the
        // same zone stays in 2, while -1 for another zone makes Copy choose channel 0.
        var stays = request.zone_id == here.Id && (channel < 0 || channel == here.Channel || here.Passes);
        Jump(player, stays ? here : Copy(request.zone_id, channel), place);
    }

    void TeleportToPlayer(Player player, PACKET_REQ_TELEPORT_TO_PLAYER request)
    {
        // Choosing oneself is treated like choosing someone who is offline: there is no zone, so
        // the jump is refused before payment.
        var other = Online(request.char_id);
        var there = other == player ? null : other?.Zone;
        // Instances made for a quest can't be entered by others.
        var possible = there is { Passes: false } && Tables.ZoneTable.TryGetData(there.Id) is { IsInstanceZone: 0 };
        var result = PayJump(player, possible ? _grounds.MayJumpTo(player, there!.Id) : Errors.CannotGo);
        player.Tell(new PACKET_ACK_TELEPORT_TO_PLAYER { result = result });
        // Goes to the very zone object the other player is in, so both end up in the same channel.
        if (result == 0)
            Jump(player, there!, other!.Position);
    }

    /// <summary>
    /// Returns 0 once paid, otherwise an error with nothing taken by the earlier checks. The item
    /// is tried first, and money is taken only if that fails.
    /// </summary>
    int PayJump(Player player, int refusal) =>
        refusal != 0 ? refusal
        : !player.MaySetOff ? Errors.CannotGo
        : PayWith(player, "TeleportItemID") || _belongings.Pay(player, BlueTolen, (long)Setting("TeleportTolenCost")) ? 0
        : Errors.TooPoor;

    void Jump(Player player, Zone zone, Vector3 place)
    {
        // Compares zone objects, not ids, so another channel of the same zone counts as a
        // different zone here.
        if (zone != player.Zone)
        {
            // The run has to be left while player.Zone is still the zone it belongs to, so this
            // precedes the move.
            if (player.Zone!.Run is not null)
            {
                player.Character!.Entry = null;
                _runEnds.PartFromRun(player);
            }
            // GoOut is only for grounds with another id; a change of channel within the same
            // ground goes through MoveTo.
            if (_grounds.IsGround(zone.Id) && zone.Id != player.Zone!.Id)
                _grounds.GoOut(player, zone.Id, place);
            else
                _zones.MoveTo(player, zone, place);
            return;
        }
        // Within the same zone only the position changes: the player gets the answer and the
        // others there a notice.
        _movement.Stand(player, place);
        player.Tell(new PACKET_ACK_WARP_POSITION { current_coordinate_info = place.ToRecord() });
        zone.Tell(new PACKET_NTF_WARP_POSITION { object_id = player.ObjectId, current_coordinate_info = place.ToRecord() }, except: player);
    }

    /// <summary>Takes the item that can be used instead of money, if the hero has one.</summary>
    public bool PayWith(Player player, string setting)
    {
        // A setting of 0 or less means that no item is accepted, so PayJump goes on to money.
        var wanted = (int)Setting(setting);
        return wanted > 0 && _belongings.Take(player, (wanted, 1));
    }
}
