/*
 * Moves heroes between zones and keeps what their clients know of them in step. A change of zone
 * runs through MoveTo, which ends what belonged to the old zone, saves the new place on the
 * character, calls GoInto to join the zone's player list and then tells the client to load it. The
 * client answers with its own requests, and two flags follow them: Hears lets zone broadcasts
 * reach the player, Sees lets him appear in the lists sent to others. GoInto clears both, and the
 * handlers in Answers set them again. Die and Revive change health and position within a zone,
 * relying on Movement.Stand to reset the course, and Disappear is the shared way out of a zone.
 */
using System.Numerics;

namespace Vandor.LocalServer;

/// <summary>Server feature: entering and leaving zones, the list of entities around a hero, portals, death and revival.</summary>
sealed class Zones : Feature
{
    readonly Arena _arena = null!;
    readonly Belongings _belongings = null!;
    readonly Bosses _bosses = null!;
    readonly Buffs _buffs = null!;
    readonly Channels _channels = null!;
    readonly Combat _combat = null!;
    readonly Companions _companions = null!;
    readonly Counts _counts = null!;
    readonly Crystals _crystals = null!;
    readonly Gear _gear = null!;
    readonly Grounds _grounds = null!;
    readonly Guilds _guilds = null!;
    readonly Matching _matching = null!;
    readonly Monsters _monsters = null!;
    readonly Movement _movement = null!;
    readonly Parties _parties = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly PetRaces _petRaces = null!;
    readonly Renegades _renegades = null!;
    readonly Returns _returns = null!;
    readonly Runs _runs = null!;
    readonly Smithy _smithy = null!;
    readonly Stats _stats = null!;
    readonly Strikes _strikes = null!;

    /// <summary>
    /// Null until Answers registers the counter, so PayRevival depends on Answers having run.
    /// </summary>
    DailyCount _revives = null!;

    public override void Answers()
    {
        // The callback writes today's count into the daily_instant_revive field of a record.
        _revives = _counts.Daily("Revives", "Revive_Instant_DailyCount", static (told, count) => told.daily_instant_revive = count);
        Routes.On<PACKET_REQ_SYNC_OBJECT_LIST>(
            (player, _) =>
            {
                if (player.Zone is null)
                    return;
                // The list goes out before Hears is set, so the client has the entities before it
                // gets broadcasts about them. Sees stays as it was: asking for the list doesn't
                // yet show the hero to others.
                player.Tell(new PACKET_ACK_SYNC_OBJECT_LIST { sync_object_list_info = Around(player) });
                player.Hears = true;
            }
        );
        Routes.On<PACKET_REQ_CLIENT_STATE_PLAYABLE>(
            (player, _) =>
            {
                if (player.Zone is not { } zone)
                    return;
                // The answers to the client itself come before the flags below, so it learns its
                // own state and the fired triggers before its arrival is announced.
                player.Tell(Arrived(player));
                player.Tell(_runs.Entered(player));
                Chat.TellUnheard(player);
                Triggers.TellTriggers(zone, player);
                _petRaces.TellRace(player);
                // Hears is set here as well, so a client that reports itself playable without
                // asking for the list still gets broadcasts. From here on Around includes the hero
                // for other players.
                player.Sees = player.Hears = true;
                _parties.ArriveInParty(player);
                _guilds.TellGuildInfo(player);
                // Players who already had their list get the newcomer this way; those who ask
                // later find him in Around, since Sees is set by now.
                zone.Tell(
                    new PACKET_ACK_VISIBLE_OBJECT { sync_object_list_info = new() { char_sync_info = { Seen(player) } } },
                    except: player
                );
                _bosses.TellFieldBoss(player);
                _crystals.TellCrystals(player);
                _runs.Arrive(player);
                _grounds.GiveErrand(player);
                _returns.GoOnWaiting(player);
                _renegades.Warn(player);
                _arena.TellArenaStanding(player);
            }
        );
        Routes.On<PACKET_REQ_USE_PORTAL>(UsePortal);
        Routes.On<PACKET_REQ_REVIVE>(Revive);
    }

    PACKET_ACK_CLIENT_STATE_PLAYABLE Arrived(Player player)
    {
        var answer = new PACKET_ACK_CLIENT_STATE_PLAYABLE { object_id = player.ObjectId };
        if (_companions.CalledOf(player.Character!, ItemKind.Mount) is { } mount)
            answer.mount_item = mount.Serial;
        if (_companions.CalledOf(player.Character!, ItemKind.Pet) is { } pet)
            answer.pet_item = pet.Serial;
        // The remaining time is the shape's end minus the current Stamp, held at 0 or more: an end
        // of 1000 at Stamp 940 gives 60, at Stamp 1010 it gives 0.
        if (_companions.CalledOf(player.Character!, ItemKind.Shape) is { } shape)
            (answer.changeform_item, answer.changeform_remain_time) = (shape.Serial, (int)Math.Max(0, shape.Ends - Stamp));
        return answer;
    }

    /// <summary>All entities in the player's zone. The client creates one per frame, so the nearest come first: after a reconnect the hero
    /// can soon fight on.</summary>
    public SYNC_OBJECT_LIST_INFO Around(Player player)
    {
        // Sorting uses the last accepted position, while Seen sends the estimated one, so the
        // order is only approximately by distance for running heroes.
        float Away(Creature other) => Geometry.Flat(player.Position, other.Position);
        var list = new SYNC_OBJECT_LIST_INFO();
        // Heroes whose clients haven't finished loading are left out; they are announced by a
        // separate packet when they become playable.
        Show(player.Zone!.Players.Where(other => other != player && other.Sees).OrderBy(Away), Seen, list.char_sync_info);
        Show(player.Zone.Monsters.Where(static monster => !monster.Dead).OrderBy(Away), Monsters.Seen, list.monster_sync_info);
        // A gathered point stays hidden until its BackAt time has come.
        list.gathering_sync_info.AddRange(player.Zone.Gathers.Where(point => point.BackAt <= Now).Select(point => point.Info));
        return list;
    }

    /// <summary>Adds entities to the list. One that causes an error is left out.</summary>
    void Show<TCreature, TInfo>(IEnumerable<TCreature> creatures, Func<TCreature, TInfo> seen, List<TInfo> list)
        where TCreature : Creature
    {
        foreach (var creature in creatures)
            try
            {
                // The record is built completely before it is added, so an exception in seen
                // leaves no half-filled entry, and the loop goes on with the next creature.
                list.Add(seen(creature));
            }
            catch (Exception error)
            {
                Loop.Report($"[server] {creature.GetType().Name} {creature.ObjectId} can't be shown", error);
            }
    }

    /// <summary>
    /// Builds the full description of a hero for other clients, both for the list in Around and for
    /// the announcement on arrival. The player needs a Character, but his zone may be null: only
    /// the team id depends on it.
    /// </summary>
    public CHAR_SYNC_INFO Seen(Player player)
    {
        var info = new CHAR_SYNC_INFO
        {
            // A running hero's client sends his position only every few seconds.
            object_sync_info = new() { object_id = player.ObjectId, coordinate_info = _movement.PlaceOf(player).ToRecord() },
            char_essential_info = Characters.Essence(player.Character!),
            char_grade_info = Characters.GradeOf(player.Character!),
            creature_state_info = player.State,
        };
        if (_parties.PartyOf(player) is { } party)
            info.party_id = party.Id;
        if (_guilds.GuildOf(player.Character!.Id) is { } guild)
            (info.guild_id, info.guild_name, info.guild_mark_info) = (
                guild.guild_basic_info.guild_id,
                guild.guild_basic_info.guild_name,
                guild.guild_mark_info
            );
        info.stat_info.AddRange(_stats.StatsOf(player));
        // A walking bot's own pace is added after the general stats as a further MoveSpeed entry.
        if (player is Person { Walking: true } person)
            info.stat_info.Add(Stats.InfoOf(STAT_TYPE.MoveSpeed, person.Pace));
        if (player.Zone?.Run?.Of(player) is { } member)
            info.indun_team_id = member.Team;
        // Buffs that have ended but are still in the character's list are filtered out here.
        info.buff_info_list.AddRange(player.Character.Buffs.Where(static buff => buff.Ends > Stamp).Select(Buffs.InfoOf));
        (info.pk_bounty_coin, info.pk_chaotic_type) = (player.Character.Bounty, Renegades.ChaoticType(player.Character));
        info.equipment_item_info.AddRange(_gear.WornBy(player.Character!).Select(_belongings.InfoOf));
        // The two kinds are recognised differently: a costume counts when it is in use, a wing
        // when its slot is above 0. Several costume pieces are listed, but there is one wing id,
        // so a later match replaces an earlier one.
        foreach (var item in player.Character!.Items)
            if (item.InUse && KindOf(item) == ItemKind.Costume)
                info.costume_item_info.Add(_belongings.InfoOf(item));
            else if (item.Slot > 0 && KindOf(item) == ItemKind.Wing)
                info.wing_id = item.Item;
        if (_companions.CalledOf(player.Character, ItemKind.Mount) is { } mount)
            info.mount_id = mount.Item;
        if (_companions.CalledOf(player.Character, ItemKind.Pet) is { } pet)
            info.pet_id = pet.Item;
        if (_companions.CalledOf(player.Character, ItemKind.Shape) is { } shape)
            info.changeform_id = shape.Item;
        var hides = player.Character.Hides;
        (info.option_hide_helm, info.option_hide_wing) = (hides.Helmet, hides.Wings);
        (info.option_hide_costume, info.option_hide_costume_back) = (hides.Costume, hides.Back);
        return info;
    }

    /// <summary>Moves a player into a zone at once. He is sent its events only after his client has asked for the entities there.</summary>
    public void GoInto(Zone zone, Player player)
    {
        // Entering the zone he is already in skips the removal but still clears the flags below,
        // so the client has to ask for its surroundings again.
        if (player.Zone != zone)
            Disappear(player);
        (player.Zone, player.Sees, player.Hears) = (zone, false, false);
        // Keeps a player who never left from being listed twice, which would send him each
        // broadcast twice.
        if (zone.Players.Contains(player))
            return;
        // Must run before the player is added: IsWatched turns true as soon as a real player is in
        // the list, and the bots of a sleeping zone would then not be woken.
        if (player is not Person && zone is { IsWatched: false, Run: null })
            _peopleDays.WakeUp(zone);
        zone.Players.Add(player);
    }

    /// <summary>
    /// Takes a player out of his zone and has the other clients remove him. Without a zone it does
    /// nothing, so calling it twice in a row is harmless. Zone is cleared only after the fights are
    /// left and the others are told.
    /// </summary>
    public void Disappear(Player player)
    {
        if (player.Zone is not { } zone)
            return;
        // A change of channel or gathering that the player began here can't be finished elsewhere.
        (player.Leaves, player.Gathering) = (default, 0);
        zone.Players.Remove(player);
        _monsters.LeaveFights(zone, player);
        zone.Tell(new PACKET_ACK_INVISIBLE_OBJECT { object_id = { player.ObjectId } });
        player.Zone = null;
        // The wanted hero's new place is only known at the end of the event.
        if (player.Character is { Bounty: > 0 } && !zone.Passes)
            Loop.AtEnd(() => _renegades.TellWanted(zone));
    }

    void UsePortal(Player player, PACKET_REQ_USE_PORTAL request)
    {
        // A player without a zone and an unknown portal id both give null here and are refused
        // below.
        var portal = player.Zone?.Placement.Portals.Find(placed => placed.DisposeID == request.dispose_id);
        // Six metres of tolerance, as the hero has walked on since the client sent the request.
        if (portal is null || !player.MaySetOff || Geometry.Flat(portal.Position, player.Position) > portal.PortalRadius + 6)
        {
            player.Tell(new PACKET_ACK_USE_PORTAL { result = Errors.CannotGo });
            return;
        }
        player.Tell(new PACKET_ACK_USE_PORTAL());
        // A hero who leaves a zone on foot no longer needs the way back that was saved when he entered it by a button.
        (player.Character!.CameFrom, player.Character.LeftGround) = (null, null);
        var zone = _channels.Copy(portal.TargetZoneID, request.channel_id);
        MoveTo(player, zone, zone.SpawnPoint(portal.TargetSpawnPointDisposeID));
    }

    /// <summary>
    /// Spawn is a placement id; an unknown one falls back to the zone's default spawn point.
    /// </summary>
    public void MoveTo(Player player, int zoneId, int spawn) => MoveTo(player, ZoneOf(zoneId), ZoneOf(zoneId).SpawnPoint(spawn));

    /// <summary>
    /// Puts a player at a place in any zone, including the one he is in. Attacks and a forbidden
    /// shape are ended first, while he still belongs to the old zone.
    /// </summary>
    public void MoveTo(Player player, Zone zone, Vector3 place, ENTER_REASON reason = ENTER_REASON.WARP_ZONE)
    {
        _strikes.EndAttacks(player);
        // Dismiss a shape that the new zone doesn't allow: only this sends the client the stats without its bonus.
        if (!_companions.Allows(zone, ItemKind.Shape) && _companions.CalledOf(player.Character!, ItemKind.Shape) is { } shape)
            _companions.Dismiss(player, shape);
        // GoInto would skip this for a move within the same zone. Done here, the other clients
        // also drop the hero then, and he reappears when his client is playable again.
        Disappear(player);
        // Only entering a dungeon ends a search for a group; a portal doesn't.
        if (reason == ENTER_REASON.ENTER_DUNGEON)
            _matching.EndSearchOf(player);
        var character = player.Character!;
        // For a zone that Passes only Inside and InsideAt are written, so the character keeps his
        // last lasting zone and coordinates to return to. Any other zone overwrites those and
        // clears Inside.
        if (zone.Passes)
            (character.Inside, character.InsideAt) = (zone, place);
        else
            (character.Inside, character.Zone, character.Recent.Channel, character.X, character.Y, character.Z) = (
                null,
                zone.Id,
                zone.Channel,
                place.X,
                place.Y,
                place.Z
            );
        // Resets goal and time along with the position. Otherwise PlaceOf would add movement
        // towards a goal from the old zone.
        _movement.Stand(player, place);
        player.HasActed = true;
        _companions.Arrive(character, kind => _companions.Allows(zone, kind));
        GoInto(zone, player);
        // Sent directly to the player, as Zone.Tell would pass him over: GoInto has just cleared
        // Hears.
        player.Tell(
            new PACKET_ACK_MOVE_ZONE
            {
                enter_reason = reason,
                zone_id = zone.Id,
                zone_parameter = zone.Parameter,
                coordinate_info = place.ToRecord(),
            }
        );
    }

    /// <summary>
    /// Handles a hero's death; he must be in a zone, since the others there are told.
    /// </summary>
    public void Die(Player player, Creature killer)
    {
        // Whoever was fighting a wanted bot gets the bounty, even if a monster or its poison was quicker.
        if (killer is Monster && PeopleFights.HunterOf(player) is { } hunter)
        {
            // The death is handed to Combat.Beat with the hunter as victor, and none of the steps
            // below run in this call.
            _combat.Beat(hunter, player, null);
            return;
        }
        (player.Health, player.Cast) = (0, default);
        // Fixes the body where the hero has got to by now. PlaceOf is evaluated before Stand
        // changes the course: at 5 metres a second, 2 seconds after the last position, he falls up
        // to 10 metres farther on.
        _movement.Stand(player, _movement.PlaceOf(player));
        _strikes.EndAttacks(player);
        _companions.ComeBack(player);
        _buffs.DieWithBuffs(player);
        _returns.Remember(player);
        player.Tell(
            new PACKET_ACK_CHAR_DEAD { killer_object_id = killer.ObjectId, death_penalty_item_info_list = { _smithy.Fall(player) } }
        );
        player.Zone!.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = player.ObjectId, killer_object_id = killer.ObjectId }, except: player);
        // Monsters let go of the dead hero, so that they don't keep him as a target once he
        // revives.
        foreach (var monster in player.Zone.Monsters)
            if (monster.Target == player)
                monster.Target = null;
    }

    /// <summary>
    /// Revives a dead hero on the spot for a price, or at a spawn point for nothing but less
    /// health. The client is answered in either case, with an error code if it was refused.
    /// </summary>
    public void Revive(Player player, PACKET_REQ_REVIVE request)
    {
        var answer = new PACKET_ACK_REVIVE { revive_option = request.revive_option };
        if (
            player.Zone is not { } zone
            || !player.Dead
            // In contests the server decides when a hero revives.
            || zone.Run is not null && player is not Person && Tables.ZoneTable.TryGetData(zone.Id) is { ZoneReviveType: 0 }
        )
            answer.result = Errors.CannotGo;
        else
        {
            // Payment is tried only after the checks above, so a refused request costs nothing.
            if (request.revive_option == REVIVE_OPTION.STAND && !PayRevival(player))
                answer.result = Errors.TooPoor;
            else
            {
                if (request.revive_option != REVIVE_OPTION.STAND)
                {
                    // He leaves the fights before he is moved away; a hero who stands up on the
                    // spot stays in them.
                    _monsters.LeaveFights(zone, player, isForGood: true);
                    _movement.Stand(player, zone.Run?.Of(player) is { } member ? Runs.TeamPlace(zone, member.Team) : zone.SpawnPoint());
                }
                // Dead is derived from Health, so this assignment is what ends the death. It comes
                // before the stats and the state are read for the answer.
                player.Health = player.MaxHealth * (request.revive_option == REVIVE_OPTION.STAND ? 1 : Returns.Risen);
                // Mana is only raised, never lowered: if Risen were 0.5 and MaxMana 100, 20 would
                // become 50 and 80 would stay 80.
                player.Mana = Math.Max(player.Mana, player.MaxMana * Returns.Risen);
                _returns.Remember(player);
                answer.current_coordinate_info = player.Position.ToRecord();
                answer.stat_info.AddRange(_stats.StatsOf(player));
                zone.Tell(
                    new PACKET_NTF_REVIVE
                    {
                        object_id = player.ObjectId,
                        stat_info = { _stats.StatsOf(player) },
                        current_coordinate_info = player.Position.ToRecord(),
                    },
                    except: player
                );
            }
        }
        player.Tell(answer);
    }

    /// <summary>Pays for a revival: some are free each day, then it takes a Phoenix Drop, then Tolens.</summary>
    bool PayRevival(Player player)
    {
        // Each means is tried only if the one before it failed, so one revival never uses up two
        // of them.
        if (_revives.LeftFor(player.Character!) > 0)
        {
            _revives.Add(player);
            return true;
        }
        return _channels.PayWith(player, "Revive_Instant_ItemID")
            || _belongings.Pay(player, BlueTolen, (long)Setting("Revive_Instant_TolenCost"));
    }

    /// <summary>
    /// A random point in a circle around the centre, at the same height. The square root spreads
    /// the points evenly over the area: a draw of 0.25 gives half the radius, and that inner circle
    /// holds a quarter of the area. Whether the point is walkable isn't checked here.
    /// </summary>
    public Vector3 Near(Vector3 center, float radius)
    {
        var (angle, distance) = (Random.NextSingle() * MathF.Tau, radius * MathF.Sqrt(Random.NextSingle()));
        return center + new Vector3(MathF.Cos(angle) * distance, 0, MathF.Sin(angle) * distance);
    }
}
