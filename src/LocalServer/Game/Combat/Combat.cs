using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: attacks. At each hit the client names the targets of its skill; the server decides the damage and the effects,
/// and tells the other features.</summary>
sealed class Combat : Feature
{
    readonly Abilities _abilities = null!;
    readonly Buffs _buffs = null!;
    readonly Combos _combos = null!;
    readonly Companions _companions = null!;
    readonly GuildBattles _guildBattles = null!;
    readonly Levels _levels = null!;
    readonly Monsters _monsters = null!;
    readonly Movement _movement = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Spoils _spoils = null!;
    readonly Stats _stats = null!;
    readonly Strikes _strikes = null!;
    readonly Zones _zones = null!;

    /// <summary>How many metres beyond its range an attack still hits, as the hero and his target may have moved meanwhile.</summary>
    public const float RangeTolerance = 3.5f;
    public const int BossGrade = 4,
        SkillAttack = 2;

    public override void Answers() => Routes.On<PACKET_REQ_SKILL_FIRE>(FireSkill);

    void FireSkill(Player player, PACKET_REQ_SKILL_FIRE request)
    {
        // Others can't see or attack a hero whose client is still loading the zone, so he can't attack either.
        if (player.Zone is not { } zone || player.Dead || !player.Sees)
            return;
        var answer = new PACKET_ACK_SKILL_FIRE { skill_id = request.skill_id };
        if (NextAbility(player, request.skill_id) is not { } ability)
        {
            answer.result = Errors.SkillNotReady;
            player.Tell(answer);
            return;
        }
        answer.ability_id = ability;
        var (killed, fallen) = (new List<Monster>(), new List<Player>());
        if (Tables.AbilityRecoverResourceTable.TryGetData(ability) is { } recovery)
            Help(player, request, recovery, answer.result_list);
        else if (Tables.AbilityAttackTable.TryGetData(ability) is { } attack)
        {
            Strike(player, request, attack, answer.result_list, killed, fallen);
            if (answer.result_list.Count > 0)
                player.Rage = Math.Min(100, player.Rage + 5);
            _combos.CountCombo(player, request.skill_id, answer.result_list.Count);
        }
        if (!_companions.IsPets(request.skill_id))
        {
            // A pet's attacks don't count as its owner's fight: his client would offer a mount that the server then refuses.
            player.Recent.FoughtAt = Now;
            _buffs.Affect(player, ability, _companions.LevelOf(player, request.skill_id));
            _abilities.Dispel(player, ability);
            _abilities.Hasten(player, ability, request.skill_id);
        }
        TellBlow(player, answer);
        FirePassives(player, answer, killed);
        foreach (var monster in killed)
            Fall(player, monster);
        foreach (var foe in fallen)
            Beat(player, foe, zone.Run);
    }

    /// <summary>The ability of the next hit in the current motion. Null if all hits of the motion were used, or it is too late for
    /// one.</summary>
    int? NextAbility(Player player, int skill)
    {
        ref var cast = ref _companions.IsPets(skill) ? ref player.PetCast : ref player.Cast;
        var motion = cast.Motion;
        var abilities = (Tables.SkillActiveAbilityTable.TryGetDataListById(skill) ?? []).FindAll(row => row.MotionIndex == motion);
        return cast.Skill != skill || cast.Fires >= abilities.Count || Now - cast.At > 4 ? null : abilities[cast.Fires++].AbilityID;
    }

    /// <summary>Heals the hero himself and the party members whom he chose.</summary>
    void Help(Player player, PACKET_REQ_SKILL_FIRE request, TData_AbilityRecoverResource recovery, List<SKILL_FIRE_RESULT> results)
    {
        foreach (
            var friend in player.Zone!.Players.FindAll(other =>
                other == player
                || !other.Dead
                    && request.target_list.Contains(other.ObjectId)
                    && _peopleDays.AreFellows(other, player)
                    && Geometry.Flat(other.Position, player.Position) <= Friends.NearBy
            )
        )
        {
            results.Add(_abilities.Restore(friend, recovery, _companions.LevelOf(player, request.skill_id)));
            if (friend != player)
                _levels.TellVitals(friend);
        }
    }

    void Strike(
        Player player,
        PACKET_REQ_SKILL_FIRE request,
        TData_AbilityAttack attack,
        List<SKILL_FIRE_RESULT> results,
        List<Monster> killed,
        List<Player> fallen
    )
    {
        var zone = player.Zone!;
        var shape = Tables.AbilityTargetBaseTable.TryGetData(attack.AbilityID);
        var reach = (Tables.SkillActiveTable.TryGetData(request.skill_id)?.FireRange ?? 3) + (shape?.RadiusnLength ?? 0) + RangeTolerance;
        foreach (var id in request.target_list.Distinct().Take(shape?.TargetCount ?? 1))
            if (
                zone.Find(id) is Monster { Dead: false } monster
                && Strikes.MayStrike(player, monster)
                && Geometry.Flat(player.Position, monster.Position) <= reach + _guildBattles.WallsOf(monster)
            )
                results.Add(Hit(player, monster, attack, Math.Max(1, _companions.LevelOf(player, request.skill_id)), killed));
            else if (
                zone.Find(id) is Player foe
                && _strikes.Judge(player, foe) is not Strikes.Verdict.Spared and var verdict
                && Geometry.Flat(player.Position, _movement.PlaceOf(foe)) <= reach
            )
                results.Add(
                    verdict == Strikes.Verdict.Peaceful
                        ? Strikes.Shielded(foe)
                        : _strikes.HitFoe(player, foe, attack, Math.Max(1, _companions.LevelOf(player, request.skill_id)), fallen)
                );
            else
                ShowAsItIs(player, id);
    }

    /// <summary>Corrects the client's view of a target that it named wrongly. Otherwise the hero would go on attacking nothing.</summary>
    static void ShowAsItIs(Player player, long id)
    {
        // The monster is elsewhere than in the client.
        if (player.Zone!.Find(id) is Monster { Dead: false, Building: null } strayed)
            player.Tell(new PACKET_ACK_VISIBLE_OBJECT { sync_object_list_info = new() { monster_sync_info = { Monsters.Seen(strayed) } } });
        // The target has left the zone or is dead.
        else if (player.Zone.Find(id) is not { } shown)
            player.Tell(new PACKET_ACK_INVISIBLE_OBJECT { object_id = { id } });
        else if (shown.Dead)
            player.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = id });
    }

    void TellBlow(Player player, PACKET_ACK_SKILL_FIRE answer)
    {
        player.Tell(answer);
        var told = new PACKET_NTF_SKILL_FIRE
        {
            object_id = player.ObjectId,
            skill_id = answer.skill_id,
            ability_id = answer.ability_id,
        };
        told.result_list.AddRange(answer.result_list);
        player.Zone!.Tell(told, except: player);
        StealLife(player, answer.result_list.Sum(static hit => hit.damage));
        _levels.TellVitals(player);
    }

    /// <summary>Passive skills may cause a second hit on a target that was damaged.</summary>
    void FirePassives(Player player, PACKET_ACK_SKILL_FIRE blow, List<Monster> killed)
    {
        if (
            blow.result_list.Find(static hit => hit.damage > 0) is { } first
            && player.Zone!.Find(first.object_id) is Monster { Dead: false } struck
            && !_companions.IsPets(blow.skill_id)
        )
            _abilities.FirePassives(player, Abilities.Occasion.Strikes, struck, killed);
    }

    /// <summary>Some gear heals its wearer by a share of the damage that he does.</summary>
    void StealLife(Player player, int damage)
    {
        var stolen = (int)Math.Min(player.MaxHealth - player.Health, damage * player.Stats[STAT_TYPE.HPSteal]);
        if (stolen < 1)
            return;
        player.Health += stolen;
        player.Tell(new PACKET_ACK_STEAL_HP { steal_hp = stolen });
        player.Zone!.Tell(new PACKET_NTF_STEAL_HP { object_id = player.ObjectId, steal_hp = stolen }, except: player);
    }

    public SKILL_FIRE_RESULT Hit(Player player, Monster monster, TData_AbilityAttack attack, int level, List<Monster> killed)
    {
        var hit = new SKILL_FIRE_RESULT
        {
            object_id = monster.ObjectId,
            fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.MISS,
            current_hp = monster.Health,
        };
        var lost = 0f;
        if (Chance(_stats.Aim(player, monster)))
        {
            var (damage, critical) = _strikes.ForceOf(
                player,
                attack,
                level,
                monster,
                monster.Row.Armor,
                _guildBattles.RateAgainst(player, monster)
            );
            lost = Math.Min(monster.Health, damage);
            monster.Health = Math.Max(0, monster.Health - damage);
            monster.Hurt[player.Character!.Id] = monster.HurtBy(player) + damage;
            (hit.fire_result, hit.damage, hit.current_hp) = (
                critical ? SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL : SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL,
                damage,
                monster.Health
            );
        }
        foreach (var feature in Server.All)
            feature.Struck(player, monster, (int)hit.damage, lost);
        monster.Target ??= player;
        if (monster.Dead)
            killed.Add(monster);
        else if (hit.damage > 0)
        {
            Stagger(player, monster, attack, hit);
            foreach (var feature in Server.All)
                feature.Weakened(monster);
        }
        return hit;
    }

    /// <summary>Skills and strong hits stun a monster for a moment and push it back; the strongest knock it down. Bosses and buildings
    /// aren't affected.</summary>
    void Stagger(Player player, Monster monster, TData_AbilityAttack attack, SKILL_FIRE_RESULT hit)
    {
        var falls = attack.IsDownAttack == 1 && monster.Row.MonsterGradeType < 2;
        if (
            monster.Row.MonsterGradeType > 2
            || monster.Row.IsStructure == 1
            // A special attack in progress can't be interrupted, since its mark on the ground hits all the same.
            || Now < monster.FeatUntil
            || !falls && attack.AttackType != SkillAttack && hit.fire_result != SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL
            || Chance(monster.Row.CrowdControlResist / 100.0)
        )
            return;
        hit.hitback_result = falls ? SKILL_FIRE_RESULT.HITBACK_RESULT.DOWN : SKILL_FIRE_RESULT.HITBACK_RESULT.HITBACK;
        var way = monster.Position - player.Position with { Y = monster.Position.Y };
        if (way.LengthSquared() > 0.01f)
            monster.Position = monster.Zone!.Ways.Free(monster.Position + Vector3.Normalize(way) * (falls ? 1.2f : 0.4f));
        hit.knockback_goal = monster.Position.ToRecord();
        _monsters.Stop(monster);
        monster.HeldUntil = Math.Max(monster.HeldUntil, Now + (falls ? 1.5 : 0.45));
        monster.AttackAt = Math.Max(monster.AttackAt, monster.HeldUntil);
    }

    public void Fall(Player killer, Monster monster)
    {
        var zone = monster.Zone!;
        monster.BackAt =
            zone.Passes || zone.Ambushes.Contains(monster.Spawn.DisposeID)
                ? double.PositiveInfinity
                : Now + Math.Max(5, monster.Spawn.SpawnInterval);
        foreach (var feature in Server.All)
            feature.Falling(killer, monster);
        zone.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = monster.ObjectId, killer_object_id = killer.ObjectId });
        var victor = zone.Players.Where(hero => hero is not Person && monster.HurtBy(hero) > 0).MaxBy(monster.HurtBy) ?? killer;
        // In a dungeon run, players also share what the bots of their team kill alone.
        if (victor is Person && zone.Run is not null)
            victor = _spoils.CompanyOf(victor, monster).Find(static hero => hero is not Person) ?? victor;
        foreach (var feature in Server.All)
            feature.Fallen(victor, monster);
        // Bots get no rewards.
        if (victor is not Person)
            _spoils.Share(victor, monster);
        foreach (var feature in Server.All)
            feature.FallRewarded(monster);
    }

    public void Beat(Player player, Player foe, DungeonRun? run)
    {
        var struckFirst = player.Recent.Attackers.ContainsKey(foe.Character!.Id);
        _zones.Die(foe, player);
        foreach (var feature in Server.All)
            feature.Beaten(foe, player, run, struckFirst);
    }
}
