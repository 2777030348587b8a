using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: the bots' everyday behaviour. They stroll, hunt, gather and wave, and keep out of the players' way.</summary>
sealed class PeopleDays : Feature
{
    readonly Bosses _bosses = null!;
    readonly Buffs _buffs = null!;
    readonly Casts _casts = null!;
    readonly Companions _companions = null!;
    readonly GuildBattles _guildBattles = null!;
    readonly GuildFields _guildFields = null!;
    readonly GuildMissions _guildMissions = null!;
    readonly Movement _movement = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly PeopleFights _peopleFights = null!;
    readonly PeopleParties _peopleParties = null!;
    readonly Zones _zones = null!;

    /// <summary>Bots leave monsters and gathering points within this distance of a player to him.</summary>
    public const float RoomForHeroes = 25,
        KeepsFree = 3,
        LongWay = 40;
    public const double LinesApart = 60;

    /// <summary>Seconds between two potions of a bot who fights a player. Without a limit, he would regain health faster than a player of
    /// his level can take it.</summary>
    const double PotionsApart = 30;

    public double LinesFrom;
    int _longWayIn;

    public override void Answers()
    {
        Loop.Every(PeopleParties.KeepCompanyEvery, _peopleParties.KeepCompany);
        Loop.Every(1, _peopleParties.FollowHeroes);
        _people.Deeds.Add(new(1, person => Spots(person).Count > 0, Stroll));
        _people.Deeds.Add(
            new(0.25, person => !person.Walking, person => _people.Do(person, new PACKET_REQ_COMMON_ACTION { common_action_id = 100 }))
        );
        _people.Deeds.Add(new(4, person => person.Row.Trade is Trade.Hunter or Trade.Leader or Trade.Renegade, GoHunting));
        _people.Deeds.Add(new(4, person => person.Row.Trade == Trade.Gatherer, GoGathering));
        _people.Deeds.Add(new(0.3, _ => Now >= LinesFrom, person => SayOnce(person, person.Row.Line, MESSAGE_TYPE.MESSAGE_ZONE)));
        _people.Answer<PACKET_ACK_MOVE_ZONE>((person, _) => () => _people.Do(person, new PACKET_REQ_CLIENT_STATE_PLAYABLE()));
        _people.Answer<PACKET_ACK_CHAR_DEAD>(
            (person, told) =>
            {
                if (person.Zone?.Run is { } run && Rings.IsRing(run))
                    return null;
                // A renegade bot is only banished outside of a dungeon run, raid or war, where his team needs him.
                if (PeopleFights.IsOutlaw(person) && person.Zone is { Run: null } zone && zone.Find(told.killer_object_id) is Player)
                {
                    _peopleFights.Banish(person);
                    return null;
                }
                Loop.After(
                    10,
                    () =>
                    {
                        // In a contest between teams the bot revives together with his team.
                        if (person.Zone?.Run?.Of(person) is { IsLying: true })
                            return;
                        _people.Do(person, new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.SPOT });
                        person.ThinksAt = Now + 1;
                    }
                );
                return null;
            }
        );
    }

    // ---- Choosing the next action

    public void Live(Zone zone, Person person)
    {
        if (person.Dead || !person.Sees)
            return;
        try
        {
            LiveOn(zone, person);
        }
        catch (Exception error)
        {
            _people.Faint(person, error);
        }
    }

    void LiveOn(Zone zone, Person person)
    {
        if (_buffs.IsHeld(person))
        {
            Halt(person);
            return;
        }
        person.Position = Monsters.Along(person.Way, person.Position, person.Pace * (float)GameServer.Step);
        if (zone.Run is null && _peopleFights.FoeOf(person) is { } foe)
        {
            Assail(person, foe);
            return;
        }
        if (_peopleParties.Accompany(zone, person))
            return;
        if (person.Task is { } task)
        {
            if (task())
                return;
            person.Task = null;
            person.ThinksAt = Now + 2 + Random.NextDouble() * 4;
        }
        if (Now - person.Recent.FoughtAt < 2 && zone.Monsters.Find(monster => monster.Target == person && !monster.Dead) is { } attacker)
        {
            person.Task = () => Fight(person, attacker);
            return;
        }
        if (person.Walking || Now < person.ThinksAt)
            return;
        person.ThinksAt = Now + 4 + Random.NextDouble() * 8;
        var possible = _people.Deeds.FindAll(deed => deed.May(person));
        var draw = Random.NextDouble() * possible.Sum(deed => deed.Often);
        possible.Find(deed => (draw -= deed.Often) < 0)?.Does(person);
    }

    /// <summary>Starts a walk around obstacles. False if the bot has to try again later: only one long path is searched at a
    /// time.</summary>
    public bool GoTo(Person person, Vector3 goal, float pace)
    {
        var zone = person.Zone!;
        if (Geometry.Flat(person.Position, goal) > LongWay)
        {
            if (_longWayIn == Server.Ticks)
                return false;
            _longWayIn = Server.Ticks;
        }
        person.Pace = pace;
        var end = zone.Ways.Find(person.Position, goal, person.Way);
        zone.Tell(
            new PACKET_NTF_MOVE_TO_GOAL_COORDINATE
            {
                object_sync_info = person.Sync,
                goal_coordinate_info = end.ToRecord(),
                move_mode = MOVE_MODE.MOVE_RUN,
                stat_info = { Stats.InfoOf(STAT_TYPE.MoveSpeed, pace) },
            }
        );
        return true;
    }

    public static void Halt(Person person)
    {
        if (!person.Walking)
            return;
        person.Way.Clear();
        person.Zone!.Tell(new PACKET_NTF_MOVE_STOP { object_sync_info = person.Sync, move_mode = MOVE_MODE.MOVE_STOP });
    }

    public float PaceOf(Player player) =>
        Tables.ClassTable.TryGetData(player.Character!.Class)!.MoveSpeed * Math.Max(0.4f, 1 + player.Stats[STAT_TYPE.MoveSpeedRate]);

    // ---- Strolling

    List<Vector3> Spots(Person person)
    {
        var zone = person.Zone!;
        var height = zone.SpawnPoint().Y;
        return
        [
            .. _people
                .Inhabitants.Spots.Where(spot => spot.Zone == zone.Id)
                .Select(spot => new Vector3(spot.Place.X, height, spot.Place.Y))
                .Where(place =>
                    !zone.Players.Exists(other => Geometry.Flat(other.Position, place) < 1.5f)
                    // Nobody could earn the bounty on a renegade who rests in a safe camp.
                    && !(PeopleFights.IsOutlaw(person) && Strikes.IsSafe(zone, place))
                ),
        ];
    }

    void Stroll(Person person)
    {
        var spots = Spots(person);
        var near = spots.FindAll(spot => Geometry.Flat(spot, person.Position) < LongWay);
        var goal = Beside(person.Zone!, (near.Count > 0 ? near : spots)[Random.Next(near.Count > 0 ? near.Count : spots.Count)], 1.2f);
        if (
            Geometry.Flat(goal, person.Position) > LongWay
            && _companions.CalledOf(person.Self, ItemKind.Mount) is null
            && person.Self.Items.Find(item => item.Slot > 0 && KindOf(item) == ItemKind.Mount) is { } mount
        )
            _people.Do(person, new PACKET_REQ_CALL_COLLECTION_ITEM { is_call = true, serial_number = mount.Serial });
        // Clients show every moving hero running or riding, so at a walking pace his feet would slide.
        GoTo(person, goal, _companions.CarriedSpeed(person.Self, PaceOf(person)));
    }

    /// <summary>A free place nearby: not in a portal, at a spawn point, in front of an NPC, or where somebody stands or is going
    /// to.</summary>
    public Vector3 Beside(Zone zone, Vector3 center, float radius)
    {
        for (var attempt = 0; attempt < 6; attempt++)
        {
            var place = zone.Ways.Free(_zones.Near(center, radius));
            if (
                !zone.Placement.Portals.Exists(portal => Geometry.Flat(portal.Position, place) < KeepsFree + portal.PortalRadius)
                && !zone.Placement.SpawnPoints.Exists(point => Geometry.Flat(point.Position, place) < KeepsFree)
                && !zone.Placement.NPCs.Exists(npc => Geometry.Flat(npc.Position, place) < KeepsFree)
                && !IsTaken(zone, place)
            )
                return place;
            radius += 1.5f;
        }
        return zone.Ways.Free(center);
    }

    /// <summary>Whether another hero stands at this place or is going there.</summary>
    static bool IsTaken(Zone zone, Vector3 place, Person? by = null) =>
        zone.Players.Exists(other =>
            other != by
            && Geometry.Flat(other is Person { Walking: true } person ? person.Way.Last() : other.Position, place) < Monsters.ElbowRoom
        );

    /// <summary>Puts a bot somewhere on his usual round. Only for zones without players, who would see him jump.</summary>
    public void PutOnHisRound(Person person)
    {
        var (zone, spots) = (person.Zone!, Spots(person));
        var grounds = person.Row.Trade is Trade.Hunter or Trade.Renegade ? HuntingGrounds(person) : [];
        person.Position =
            grounds.Count > 0 ? Beside(zone, grounds[Random.Next(grounds.Count)].Home, 6)
            : spots.Count > 0 ? Beside(zone, spots[Random.Next(spots.Count)], 1.2f)
            : Beside(zone, zone.SpawnPoint(), 8);
        (person.Health, person.Mana, person.Task, person.ThinksAt) = (
            person.MaxHealth,
            person.MaxMana,
            null,
            Now + Random.NextDouble() * 8
        );
        person.Way.Clear();
    }

    /// <summary>Prepares a zone for its first player. Nothing was updated there while only bots were in it.</summary>
    public void WakeUp(Zone zone)
    {
        foreach (var monster in zone.Monsters)
            // Leave out dead monsters: Forget restores a monster's health, so it would revive them.
            if (monster is { Dead: false, Target: Person })
                Monsters.Forget(monster);
        foreach (var person in zone.Players.OfType<Person>())
            PutOnHisRound(person);
    }

    // ---- Hunting and gathering

    /// <summary>Whether a player is so near that bots must leave this place to him.</summary>
    public bool IsHeroesOwn(Person person, Vector3 place) =>
        person.Zone!.Players.Exists(player =>
            player is not Person && !AreFellows(player, person) && Geometry.Flat(_movement.PlaceOf(player), place) < RoomForHeroes
        );

    public bool AreFellows(Player one, Player other) => _parties.PartyOf(one) is { } party && party == _parties.PartyOf(other);

    bool MayStrike(Person person, Monster monster) =>
        !monster.Dead
        && monster.Zone == person.Zone
        && _bosses.AreFoes(monster, person)
        && Strikes.MayStrike(person, monster)
        && !IsHeroesOwn(person, monster.Position)
        && (monster.Target is null or Person || AreFellows(monster.Target, person))
        && !monster.Zone!.Players.Exists(other => other is not Person && monster.HurtBy(other) > 0 && !AreFellows(other, person));

    List<Monster> HuntingGrounds(Person person) =>
        person.Zone!.Monsters.FindAll(monster =>
            monster.Row.MonsterGradeType <= 1
            && monster.Row.Level <= person.Self.Level
            && monster.Row.Level >= Math.Min(person.Self.Level - 6, 12)
            && MayStrike(person, monster)
        );

    void GoHunting(Person person)
    {
        var prey = HuntingGrounds(person);
        if (prey.Count == 0)
        {
            if (Spots(person).Count > 0)
                Stroll(person);
            return;
        }
        var nearest = prey.MinBy(monster => Geometry.Flat(monster.Position, person.Position))!;
        person.Task = () => Fight(person, nearest);
    }

    /// <summary>One step of a fight against a monster: approach, attack, or drink a potion at low health. False when the fight is
    /// over.</summary>
    public bool Fight(Person person, Monster monster)
    {
        if (!MayStrike(person, monster) && monster.Target != person || monster.Dead || monster.Zone != person.Zone)
        {
            Halt(person);
            return false;
        }
        Assail(person, monster);
        return true;
    }

    /// <summary>The attack of the body that the bot has taken, which has no moves for his own skills; 0 if he has his own body.</summary>
    int AttackOfShape(Person person) =>
        _companions.CalledOf(person.Self, ItemKind.Shape) is { } shape
        && Tables.ItemChangeformSkillTable.TryGetDataListById(shape.Item) is [var attack, ..]
            ? attack.SkillID
            : 0;

    /// <summary>Walks to an enemy and attacks as soon as the next attack is ready.</summary>
    public void Assail(Person person, Creature foe)
    {
        var basic = AttackOfShape(person) is > 0 and var attack
            ? attack
            : Tables.ClassTable.TryGetData(person.Self.Class)!.BasicAttackSkill;
        var reach = (Tables.SkillActiveTable.TryGetData(basic)?.FireRange ?? 3) * 0.85f + _guildBattles.WallsOf(foe);
        if (Geometry.Flat(person.Position, foe.Position) > reach)
        {
            if (!person.Walking || Geometry.Flat(person.Way.Last(), foe.Position) > reach)
                GoTo(
                    person,
                    Monsters.PlaceAround(person.Zone!, person, foe, reach * 0.8f, place => IsTaken(person.Zone!, place, by: person)),
                    PaceOf(person)
                );
            return;
        }
        Halt(person);
        if (Now < person.StrikesAt)
            return;
        if (
            person.Health < person.MaxHealth / 2
            && Now >= person.DrinksAt
            && Tables.ZoneTable.TryGetData(person.Zone!.Id) is { IsPotionUsable: not 0 }
        )
        {
            DrinkPotion(person);
            if (foe is Player and not Person && person.Zone.Run is null)
                person.DrinksAt = Now + PotionsApart;
        }
        Blow(person, foe, basic);
    }

    void DrinkPotion(Person person)
    {
        if (
            person.Self.Items.Find(item => item.Slot == 1 && Tables.ItemPotionTable.IsValidData(item.Item)) is { } potion
            && person.ReadyAt.GetValueOrDefault(Tables.ItemPotionTable.TryGetData(potion.Item)!.SkillID) <= Now
        )
            _people.Do(person, new PACKET_REQ_USE_ITEM { serial_number = potion.Serial, amount = 1 });
    }

    void Blow(Person person, Creature foe, int basic)
    {
        // In dungeon runs and contests the bot fights as well as he can; elsewhere he takes his time.
        var isInEarnest = person.Zone!.Run is not null;
        var (skill, isHimself) = (basic, AttackOfShape(person) == 0);
        foreach (var known in person.Self.Skills.Keys)
            if (
                isHimself
                && Tables.SkillActiveTable.TryGetData(known) is { ActiveSkillCategoryType: 2 or 3 } row
                && _casts.MayCast(person, known, row) == 0
                && Chance(isInEarnest ? 0.8 : 0.3)
            )
                skill = known;
        var way = Vector3.Normalize(foe.Position - person.Position + new Vector3(0, 0, 0.001f)).ToRecord();
        var motion = isHimself && skill == basic && person.Cast.Skill == basic ? person.Blow++ % 3 : 0;
        const int fixedLength = 2;
        var (zone, move) = (person.Zone, Tables.SkillActiveMotionTable.TryGetData(skill, motion));
        // Without this, clients would show the bot where the leap ends, and its enemies where it began.
        var leap = move is { MotionMoveType: fixedLength }
            ? zone.Ways.Free(person.Position + way.ToPoint() * move.MoveParameter)
            : (Vector3?)null;
        if (motion == 0)
            _people.Do(
                person,
                new PACKET_REQ_SKILL_CAST
                {
                    skill_id = skill,
                    target_list = { foe.ObjectId },
                    direction_coordinate = way,
                    move_coordinate = leap?.ToRecord()!,
                }
            );
        else
            _people.Do(
                person,
                new PACKET_REQ_SKILL_MOTION
                {
                    skill_id = skill,
                    skill_motion_index = motion,
                    target_list = { foe.ObjectId },
                    direction_coordinate = way,
                }
            );
        if (leap is { } landed)
            Loop.After(
                move!.MoveEndTime,
                () =>
                {
                    if (!person.Dead && person.Zone == zone)
                        _movement.Stand(person, landed);
                }
            );
        var arm = move?.MotionEndTime ?? 0;
        // The further the bot's team is ahead, the longer he waits between attacks, so that no contest becomes hopeless.
        var rests = 0.4 * Math.Max(0, BattleFields.LeadOf(person) - 1);
        person.StrikesAt = Now + (isInEarnest ? arm + rests + Random.NextDouble() * 0.2 : 0.9 + Random.NextDouble() * 0.5);
        foreach (var hit in Tables.SkillActiveAbilityTable.TryGetDataListById(skill) ?? [])
            if (hit.MotionIndex == motion)
                Loop.After(
                    hit.FireTime,
                    () =>
                        _people.Do(
                            person,
                            new PACKET_REQ_SKILL_FIRE { skill_id = skill, target_list = { Caught(person, foe, hit.AbilityID) } }
                        )
                );
    }

    /// <summary>Targets of an attack: the chosen enemy and, in a run, others within its area, as for players.</summary>
    IEnumerable<long> Caught(Person person, Creature foe, int ability)
    {
        const int aroundHim = 1;
        yield return foe.ObjectId;
        if (person.Zone is not { Run: not null } zone || Tables.AbilityTargetBaseTable.TryGetData(ability) is not { TargetCount: > 1 } area)
            yield break;
        var (middle, way) = (area.AbilityTargetType == aroundHim ? person.Position : foe.Position, foe.Position - person.Position);
        foreach (var other in _guildFields.FoesOf(person, zone))
            if (
                other != foe
                && Geometry.Flat(other.Position, middle) <= area.RadiusnLength
                && (area.AnglenWidth is 0 or 360 || Vector3.Dot(other.Position - person.Position, way) > 0)
            )
                yield return other.ObjectId;
    }

    void GoGathering(Person person)
    {
        var (zone, beside) = (person.Zone!, new Vector3(0.8f, 0, 0));
        var points = zone.Gathers.FindAll(point =>
            point.BackAt <= Now
            && Tables.EntityGatherTable.TryGetData(point.Entity) is { IsActivateOnQuest: 0 }
            && !IsHeroesOwn(person, point.Position)
            && !IsTaken(zone, zone.Ways.Free(point.Position + beside))
        );
        if (points.Count == 0)
            return;
        var point = points
            .OrderBy(point => Geometry.Flat(point.Position, person.Position))
            .ElementAt(Random.Next(Math.Min(3, points.Count)));
        if (!GoTo(person, zone.Ways.Free(point.Position + beside), PaceOf(person)))
            return;
        var until = 0.0;
        person.Task = () =>
        {
            if (person.Walking)
                return true;
            if (until == 0)
            {
                until = Now + 5;
                _people.Do(person, new PACKET_REQ_BEGIN_GATHER { object_id = point.ObjectId });
                _people.Do(person, new PACKET_REQ_COMMON_ACTION { common_action_id = 1, target_object_id = point.ObjectId });
                return true;
            }
            if (Now < until)
                return true;
            // The bot cancels the gathering at its end, so that players find the point still there.
            _people.Do(person, new PACKET_REQ_END_GATHER { object_id = point.ObjectId, cancel = true });
            _guildMissions.CountForGuild(person.Self, Merit.Gather, point.Entity);
            _people.Do(person, new PACKET_REQ_COMMON_ACTION { common_action_id = 2, target_object_id = point.ObjectId });
            return false;
        };
    }

    // ---- Talking

    /// <summary>When each line was last said in public.</summary>
    readonly Dictionary<string, double> _saidAt = [];

    /// <summary>Says a line unless any bot has said it within the last hour.</summary>
    public void SayOnce(Person person, Saying line, MESSAGE_TYPE channel)
    {
        if (!WasSaid(line, within: OneHour))
            Say(person, line, channel);
    }

    public bool WasSaid(Saying line, double within) => _saidAt.TryGetValue(line.English, out var at) && Now - at < within;

    /// <summary>Says a line, in public or to one hero. All bots together say about one public line a minute of their own accord.</summary>
    public void Say(Person person, Saying line, MESSAGE_TYPE channel, long to = 0)
    {
        if (to == 0)
            LinesFrom = Now + LinesApart;
        _saidAt[line.English] = Now;
        person.Says = line;
        _people.Do(
            person,
            new PACKET_REQ_CHAT
            {
                message_type = channel,
                message = line.English,
                target_char_id = to,
            }
        );
        person.Says = null;
    }
}
