/*
 * Moves players between zones and handles their death and revival. MoveTo takes a player out of
 * his old zone with Disappear, stores his new place, enters him with GoInto and tells his client.
 * Until that client reports that it is playable, Sees stays false and Around hides him from
 * others; then he is announced to the zone. Die leaves him in his zone, and Revive raises him
 * there, either on the spot or at a spawn point.
 */
using System.Numerics;

namespace Vandor.LocalServer;

// Coming into a zone, seeing what is there, portals, death and the way back.
public sealed partial class GameServer
{
    void RouteZones()
    {
        _routes.On<PACKET_REQ_SYNC_OBJECT_LIST>(
            (player, _) =>
            {
                if (player.Zone is null)
                    return;
                player.Tell(new PACKET_ACK_SYNC_OBJECT_LIST { sync_object_list_info = Around(player) });
            }
        );
        _routes.On<PACKET_REQ_CLIENT_STATE_PLAYABLE>(
            (player, _) =>
            {
                if (player.Zone is not { } zone)
                    return;
                // He gets his own data first. The others in the zone aren't sent here, as his
                // client asks for them with the request above.
                player.Tell(Arrived(player));
                player.Tell(Entered(player));
                TellTriggers(zone, player);
                TellRace(player);
                // From now on Around lists him for others, and the packet to the zone below covers
                // those who have asked for their list already.
                player.Sees = true;
                ArriveInParty(player);
                TellGuildInfo(player);
                zone.Tell(
                    new PACKET_ACK_VISIBLE_OBJECT { sync_object_list_info = new() { char_sync_info = { Seen(player) } } },
                    except: player
                );
                TellFieldBoss(player);
                TellCrystals(player);
                Arrive(player);
                GoOnWaiting(player);
                Warn(player);
                TellArenaStanding(player);
            }
        );
        _routes.On<PACKET_REQ_USE_PORTAL>(UsePortal);
        _routes.On<PACKET_REQ_REVIVE>(Revive);
    }

    PACKET_ACK_CLIENT_STATE_PLAYABLE Arrived(Player player)
    {
        var answer = new PACKET_ACK_CLIENT_STATE_PLAYABLE { object_id = player.ObjectId };
        if (CalledOf(player.Character!, Mount) is { } mount)
            answer.mount_item = mount.Serial;
        if (CalledOf(player.Character!, Pet) is { } pet)
            answer.pet_item = pet.Serial;
        // The remaining time is cut to whole numbers: 12.7 becomes 12, and a form that has run out
        // gives 0 instead of a negative time.
        if (CalledOf(player.Character!, Shape) is { } shape)
            (answer.changeform_item, answer.changeform_remain_time) = (shape.Serial, (int)Math.Max(0, shape.Ends - Now));
        return answer;
    }

    /// <summary>
    /// The player must be in a zone. Monsters that are dead and gathering points that aren't back
    /// yet are left out, as are players who are still loading.
    /// </summary>
    SYNC_OBJECT_LIST_INFO Around(Player player)
    {
        var list = new SYNC_OBJECT_LIST_INFO();
        list.char_sync_info.AddRange(player.Zone!.Players.Where(other => other != player && other.Sees).Select(Seen));
        list.monster_sync_info.AddRange(player.Zone.Monsters.Where(monster => !monster.Dead).Select(Seen));
        list.gathering_sync_info.AddRange(player.Zone.Gathers.Where(point => point.BackAt <= Now).Select(point => point.Info));
        return list;
    }

    /// <summary>
    /// Builds the full look of a hero for other clients. Around and the announcement on arrival
    /// both use it, so a field added here reaches those who were there before him and those who
    /// come later.
    /// </summary>
    CHAR_SYNC_INFO Seen(Player player)
    {
        var info = new CHAR_SYNC_INFO
        {
            object_sync_info = player.Sync,
            char_essential_info = Essence(player.Character!),
            char_grade_info = GradeOf(player.Character!),
            creature_state_info = new CREATURE_STATE_INFO { creature_state = player.Dead ? CREATURE_STATE.DEAD : CREATURE_STATE.IDLE },
        };
        if (PartyOf(player) is { } party)
            info.party_id = party.Id;
        if (GuildOf(player.Character!.Id) is { } guild)
            (info.guild_id, info.guild_name, info.guild_mark_info) = (
                guild.guild_basic_info.guild_id,
                guild.guild_basic_info.guild_name,
                guild.guild_mark_info
            );
        info.stat_info.AddRange(StatsOf(player));
        if (player.Zone?.Run?.Of(player) is { } member)
            info.indun_team_id = member.Team;
        // The end of a buff is compared with Stamp, the calendar clock, while forms and gathering
        // points are measured by Now, the loop's clock. The two must not be mixed.
        info.buff_info_list.AddRange(player.Character.Buffs.Where(static buff => buff.Ends > Stamp).Select(InfoOf));
        (info.pk_bounty_coin, info.pk_chaotic_type) = (player.Character.Bounty, ChaoticType(player.Character));
        info.equipment_item_info.AddRange(WornBy(player.Character!).Select(InfoOf));
        // A costume counts if it is in use, a wing if its slot is above 0. There is room for one
        // wing only, so the last one found would win.
        foreach (var item in player.Character!.Items)
            if (item.InUse && KindOf(item) == Costume)
                info.costume_item_info.Add(InfoOf(item));
            else if (item.Slot > 0 && KindOf(item) == Wing)
                info.wing_id = item.Item;
        if (CalledOf(player.Character, Mount) is { } mount)
            info.mount_id = mount.Item;
        if (CalledOf(player.Character, Pet) is { } pet)
            info.pet_id = pet.Item;
        if (CalledOf(player.Character, Shape) is { } shape)
            info.changeform_id = shape.Item;
        var hides = player.Character.Hides;
        (info.option_hide_helm, info.option_hide_wing) = (hides.Helmet, hides.Wings);
        (info.option_hide_costume, info.option_hide_costume_back) = (hides.Costume, hides.Back);
        return info;
    }

    /// <summary>
    /// May be called again for a player who is already listed: he isn't added twice.
    /// </summary>
    void GoInto(Zone zone, Player player)
    {
        player.Zone = zone;
        if (zone.Players.Contains(player))
            return;
        // Unwatched zones are skipped by the tick, so a real hero wakes the zone before he joins
        // it. Bots don't wake it.
        if (player is not Person && !zone.IsWatched)
            WakeUp(zone);
        zone.Players.Add(player);
    }

    /// <summary>
    /// Does nothing for a player without a zone, so it may be called twice. The zone is kept in a
    /// local variable, because player.Zone is cleared before the delayed call needs it.
    /// </summary>
    void Disappear(Player player)
    {
        if (player.Zone is not { } zone)
            return;
        EndAttacks(player);
        zone.Players.Remove(player);
        // Monsters must let go of him, or they would go on aiming at somebody who is no longer in
        // their zone.
        foreach (var monster in zone.Monsters)
            if (monster.Target == player)
                monster.Target = null;
        zone.Tell(new PACKET_ACK_INVISIBLE_OBJECT { object_id = { player.ObjectId } });
        player.Zone = null;
        // Where he has gone is known only then, and who follows him goes on.
        if (player.Character is { Bounty: > 0 } && !zone.Passes)
            _game.Loop.AtEnd(() => TellWanted(zone));
    }

    void UsePortal(Player player, PACKET_REQ_USE_PORTAL request)
    {
        // Only portals of his present zone are searched. Without a zone there is no portal, and he
        // is refused like somebody who stands too far away: at a radius of 3, anything beyond 9.
        var portal = player.Zone?.Placement.Portals.Find(placed => placed.DisposeID == request.dispose_id);
        // A step of tolerance: he has walked on while the message travelled.
        if (portal is null || player.Dead || Geometry.Flat(portal.Position, player.Position) > portal.PortalRadius + 6)
        {
            player.Tell(new PACKET_ACK_USE_PORTAL { result = Errors.CannotGo });
            return;
        }
        // The answer goes out before MoveTo sends the change of zone, so the client sees its
        // request accepted first.
        player.Tell(new PACKET_ACK_USE_PORTAL());
        var zone = Copy(portal.TargetZoneID, request.channel_id);
        MoveTo(player, zone, zone.SpawnPoint(portal.TargetSpawnPointDisposeID));
    }

    void MoveTo(Player player, int zoneId, int spawn) => MoveTo(player, ZoneOf(zoneId), ZoneOf(zoneId).SpawnPoint(spawn));

    void MoveTo(Player player, Zone zone, Vector3 place, ENTER_REASON reason = ENTER_REASON.WARP_ZONE)
    {
        // This must come first: it works on the old zone, which GoInto overwrites.
        Disappear(player);
        // A walk through a gate ends no search.
        if (reason == ENTER_REASON.ENTER_DUNGEON && SearchOf(player) is { } search)
            EndSearch(search);
        var character = player.Character!;
        // In a zone that passes, only Inside and InsideAt are set. The character's Zone, X, Y and
        // Z keep his last place in a lasting zone. Entering a lasting zone clears Inside again.
        if (zone.Passes)
            (character.Inside, character.InsideAt) = (zone, place);
        else
            (character.Inside, character.Zone, character.X, character.Y, character.Z) = (null, zone.Id, place.X, place.Y, place.Z);
        Stand(player, place);
        // Hidden from others until his client reports that it is playable.
        player.Sees = false;
        SendHome(character, kind => Allows(zone, kind));
        GoInto(zone, player);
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
    /// The player must be in a zone, and stays there while he is dead. His own client gets the
    /// penalty list from Fall; the others only learn who died and who killed him.
    /// </summary>
    public void Die(Player player, Creature killer)
    {
        (player.Health, player.Cast) = (0, default);
        Stand(player, player.Position);
        EndAttacks(player);
        ComeBack(player);
        DieWithBuffs(player);
        Remember(player);
        player.Tell(new PACKET_ACK_CHAR_DEAD { killer_object_id = killer.ObjectId, death_penalty_item_info_list = { Fall(player) } });
        player.Zone!.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = player.ObjectId, killer_object_id = killer.ObjectId }, except: player);
        // Only the target is cleared. His entry in Hurt stays, so that a revival on the spot
        // continues the fight; LeaveFights removes it if he rises elsewhere.
        foreach (var monster in player.Zone.Monsters)
            if (monster.Target == player)
                monster.Target = null;
    }

    /// <summary>Whoever rises somewhere else begins anew: wounds stay only while somebody fights on, or lies there and may yet stand up.</summary>
    void LeaveFights(Player player, Zone zone)
    {
        // Remove is true only for monsters he has hurt. If A and B hurt one and A rises elsewhere,
        // it goes on while B is in the zone, even dead; when B leaves the fight the same way, it
        // gives up.
        foreach (var monster in zone.Monsters)
            if (
                monster is { Dead: false, Building: null, Row.MaxDamage: > 0 }
                && monster.Hurt.Remove(player)
                && !monster.Hurt.Keys.Any(other => other.Zone == zone)
            )
                GiveUp(monster);
    }

    /// <summary>
    /// Dividing by 86400 gives the number of the day, so a count stored on another day reads as 0
    /// and needs no reset at midnight.
    /// </summary>
    static int RevivesToday(Character character) => character.DailyRevivesOn == Stamp / 86400 ? character.DailyRevives : 0;

    void Revive(Player player, PACKET_REQ_REVIVE request)
    {
        var answer = new PACKET_ACK_REVIVE { revive_option = request.revive_option };
        if (player.Zone is not { } zone || !player.Dead)
            answer.result = Errors.CannotGo;
        else
        {
            var character = player.Character!;
            // Payment is tried only for standing up on the spot. If it fails, he stays dead and
            // may ask again with another option.
            if (request.revive_option == REVIVE_OPTION.STAND && !PayRevival(player))
                answer.result = Errors.TooPoor;
            else
            {
                if (request.revive_option != REVIVE_OPTION.STAND)
                {
                    LeaveFights(player, zone);
                    // In an instance, a member rises at his team's place, and anybody else at the
                    // zone's spawn point. He doesn't change zones, so no MoveTo is needed.
                    Stand(player, zone.Run?.Of(player) is { } member ? TeamPlace(zone, member.Team) : zone.SpawnPoint());
                }
                // Standing up on the spot restores full health, other options only the share
                // Risen. Mana is raised to that share at least, but what he had beyond it isn't
                // taken away.
                player.Health = player.MaxHealth * (request.revive_option == REVIVE_OPTION.STAND ? 1 : Risen);
                player.Mana = Math.Max(player.Mana, player.MaxMana * Risen);
                Remember(player);
                answer.current_coordinate_info = player.Position.ToRecord();
                answer.stat_info.AddRange(StatsOf(player));
                zone.Tell(
                    new PACKET_NTF_REVIVE
                    {
                        object_id = player.ObjectId,
                        stat_info = { StatsOf(player) },
                        current_coordinate_info = player.Position.ToRecord(),
                    },
                    except: player
                );
            }
        }
        player.Tell(answer);
    }

    /// <summary>Free some times a day, then for a feather, then for money.</summary>
    bool PayRevival(Player player)
    {
        var character = player.Character!;
        // With a daily count of 3 and 2 used, this one is free and 3 is stored; the next one must
        // be paid for.
        if (RevivesToday(character) < Setting("Revive_Instant_DailyCount"))
        {
            (character.DailyRevives, character.DailyRevivesOn) = (RevivesToday(character) + 1, Stamp / 86400);
            player.Tell(new PACKET_ACK_CHAR_SPECIFIC { specific_info = new() { daily_instant_revive = character.DailyRevives } });
            return true;
        }
        // Money is tried only if paying with the item fails, so one revival never costs both.
        return PayWith(player, "Revive_Instant_ItemID") || Pay(player, BlueTolen, (long)Setting("Revive_Instant_TolenCost"));
    }

    /// <summary>
    /// A random point in a level circle around the centre. The height is the centre's own and isn't
    /// fitted to the ground.
    /// </summary>
    Vector3 Near(Vector3 center, float radius)
    {
        // The square root spreads the points evenly over the area. With radius 10, a random 0.25
        // gives distance 5, as the inner half of the radius holds a quarter of the area; without
        // it, points would crowd at the centre.
        var (angle, distance) = (_random.NextSingle() * MathF.Tau, radius * MathF.Sqrt(_random.NextSingle()));
        return center + new Vector3(MathF.Cos(angle) * distance, 0, MathF.Sin(angle) * distance);
    }
}
