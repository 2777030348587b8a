using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A cast is announced, its motions follow, and at the moment of each hit the game names whom it struck; what that does is decided here.</summary>
sealed class Combat : Feature
{
    readonly Abilities _abilities = null!;
    readonly BattleFields _battleFields = null!;
    readonly Belongings _belongings = null!;
    readonly Bosses _bosses = null!;
    readonly Buffs _buffs = null!;
    readonly Combos _combos = null!;
    readonly Companions _companions = null!;
    readonly Feats _feats = null!;
    readonly Levels _levels = null!;
    readonly GuildBattles _guildBattles = null!;
    readonly GuildWarEnds _guildWarEnds = null!;
    readonly Missions _missions = null!;
    readonly Monsters _monsters = null!;
    readonly Movement _movement = null!;
    readonly News _news = null!;
    readonly Parties _parties = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Quests _quests = null!;
    readonly Renegades _renegades = null!;
    readonly Returns _returns = null!;
    readonly Runs _runs = null!;
    readonly Stats _stats = null!;
    readonly Strikes _strikes = null!;
    readonly Triggers _triggers = null!;
    readonly Volumes _volumes = null!;
    readonly Zones _zones = null!;

    const float RangeTolerance = 3.5f;

    /// <summary>What a party gains more by each of its players.</summary>
    const double EachMore = 0.25;
    public const int BossGrade = 4,
        Mana = 2,
        Rage = 4,
        SkillAttack = 2;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_SKILL_CAST>(CastSkill);
        Routes.On<PACKET_REQ_SKILL_MOTION>(
            (player, request) =>
            {
                if (player.Zone is null || player.Dead)
                    return;
                var known = player.Cast.Skill == request.skill_id;
                if (known)
                    player.Cast = (request.skill_id, request.skill_motion_index, 0, Now);
                player.Tell(new PACKET_ACK_SKILL_MOTION { result = known ? 0 : Errors.SkillNotReady, skill_id = request.skill_id });
                if (!known)
                    return;
                var told = new PACKET_NTF_SKILL_MOTION
                {
                    object_id = player.ObjectId,
                    skill_id = request.skill_id,
                    skill_motion_index = request.skill_motion_index,
                    skill_flag = request.skill_flag,
                };
                told.target_list.AddRange(request.target_list);
                (told.direction_coordinate, told.move_coordinate) = (
                    request.direction_coordinate.IfSound(),
                    request.move_coordinate.IfSound()
                );
                player.Zone.Tell(told, except: player);
            }
        );
        Routes.On<PACKET_REQ_SKILL_FIRE>(FireSkill);
    }

    public int MayCast(Player player, int skill, TData_SkillActive? row)
    {
        var level = _companions.LevelOf(player, skill);
        if (player.Dead || row is null || level == 0)
            return Errors.SkillNotReady;
        if (player.ReadyAt.GetValueOrDefault(skill) > Now + 0.3)
            return Errors.SkillNotReady;
        var cost = CostOf(player, skill, row);
        return row.ResourceType == Mana && player.Mana < cost || row.ResourceType == Rage && player.Rage < cost ? Errors.NoResource : 0;
    }

    int CostOf(Player player, int skill, TData_SkillActive row)
    {
        var cost = Tables.SkillLevelTable.TryGetData(skill, _companions.LevelOf(player, skill))?.ResourceCost ?? 0;
        return row.ResourceType == Mana ? (int)MathF.Ceiling(cost * (1 - _stats.Share(player, STAT_TYPE.MPCostReduction))) : cost;
    }

    void CastSkill(Player player, PACKET_REQ_SKILL_CAST request)
    {
        if (player.Zone is not { } zone)
            return;
        var row = Tables.SkillActiveTable.TryGetData(request.skill_id);
        var result = MayCast(player, request.skill_id, row);
        player.Tell(new PACKET_ACK_SKILL_CAST { result = result, skill_id = request.skill_id });
        if (result != 0)
            return;
        var cost = CostOf(player, request.skill_id, row!);
        if (row!.ResourceType == Mana)
            player.Mana -= cost;
        if (row.ResourceType == Rage)
            player.Rage -= cost;
        player.ReadyAt[request.skill_id] = Now + row.CooldownTime;
        if (row.CooldownTime >= GameServer.SaveEvery)
            _returns.Remember(player);
        if (_companions.IsPets(request.skill_id))
            player.PetCast = (request.skill_id, 0, 0, Now);
        else
        {
            player.Cast = (request.skill_id, 0, 0, Now);
            _companions.Dismount(player);
            // Until a leap has ended his game says no more of where he is.
            if (request.move_coordinate?.ToPoint() is { } goal && Geometry.IsInWorld(goal))
                (player.Goal, player.Mode, player.MovedAt) = (goal, MOVE_MODE.MOVE_WITH_SKILL, Now);
        }
        if (cost > 0)
            _levels.TellVitals(player);
        var told = new PACKET_NTF_SKILL_CAST
        {
            object_id = player.ObjectId,
            skill_id = request.skill_id,
            skill_flag = request.skill_flag,
        };
        told.target_list.AddRange(request.target_list);
        (told.direction_coordinate, told.move_coordinate) = (request.direction_coordinate.IfSound(), request.move_coordinate.IfSound());
        zone.Tell(told, except: player);
        _volumes.LeaveMark(zone, player, request);
    }

    void FireSkill(Player player, PACKET_REQ_SKILL_FIRE request)
    {
        if (player.Zone is not { } zone || player.Dead)
            return;
        var answer = new PACKET_ACK_SKILL_FIRE { skill_id = request.skill_id };
        ref var cast = ref _companions.IsPets(request.skill_id) ? ref player.PetCast : ref player.Cast;
        var motion = cast.Motion;
        var abilities = (Tables.SkillActiveAbilityTable.TryGetDataListById(request.skill_id) ?? []).FindAll(row =>
            row.MotionIndex == motion
        );
        // Each hit of a motion comes once, and soon.
        if (cast.Skill != request.skill_id || cast.Fires >= abilities.Count || Now - cast.At > 4)
        {
            answer.result = Errors.SkillNotReady;
            player.Tell(answer);
            return;
        }
        var ability = abilities[cast.Fires].AbilityID;
        cast.Fires++;
        answer.ability_id = ability;
        player.Recent.FoughtAt = Now;
        var killed = new List<Monster>();
        var fallen = new List<Player>();
        if (Tables.AbilityRecoverResourceTable.TryGetData(ability) is { } recovery)
        {
            foreach (
                var friend in zone.Players.FindAll(other =>
                    other == player
                    || !other.Dead
                        && request.target_list.Contains(other.ObjectId)
                        && _peopleDays.AreFellows(other, player)
                        && Geometry.Flat(other.Position, player.Position) <= Friends.NearBy
                )
            )
            {
                answer.result_list.Add(_abilities.Restore(friend, recovery, _companions.LevelOf(player, request.skill_id)));
                if (friend != player)
                    _levels.TellVitals(friend);
            }
        }
        else if (Tables.AbilityAttackTable.TryGetData(ability) is { } attack)
        {
            var shape = Tables.AbilityTargetBaseTable.TryGetData(ability);
            var reach =
                (Tables.SkillActiveTable.TryGetData(request.skill_id)?.FireRange ?? 3) + (shape?.RadiusnLength ?? 0) + RangeTolerance;
            foreach (var id in request.target_list.Distinct().Take(shape?.TargetCount ?? 1))
                if (
                    zone.Find(id) is Monster { Dead: false } monster
                    && !GuildBattles.IsOwn(player, monster)
                    && Geometry.Flat(player.Position, monster.Position) <= reach + _guildBattles.WallsOf(monster)
                )
                    answer.result_list.Add(
                        Hit(player, monster, attack, Math.Max(1, _companions.LevelOf(player, request.skill_id)), killed)
                    );
                else if (
                    zone.Find(id) is Player foe
                    && _strikes.Judge(player, foe) is not Strikes.Verdict.Spared and var verdict
                    && Geometry.Flat(player.Position, _movement.PlaceOf(foe)) <= reach
                )
                    answer.result_list.Add(
                        verdict == Strikes.Verdict.Peaceful
                            ? Strikes.Shielded(foe)
                            : _strikes.HitFoe(player, foe, attack, Math.Max(1, _companions.LevelOf(player, request.skill_id)), fallen)
                    );
                // He sees it where it isn't: something held it up in his game, and he would go on striking at nothing.
                else if (zone.Find(id) is Monster { Dead: false, Building: null } strayed)
                    player.Tell(
                        new PACKET_ACK_VISIBLE_OBJECT { sync_object_list_info = new() { monster_sync_info = { Monsters.Seen(strayed) } } }
                    );
                // Or he sees somebody who has fallen or left.
                else if (zone.Find(id) is not { } shown)
                    player.Tell(new PACKET_ACK_INVISIBLE_OBJECT { object_id = { id } });
                else if (shown.Dead)
                    player.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = id });
            if (answer.result_list.Count > 0)
                player.Rage = Math.Min(100, player.Rage + 5);
            _combos.CountCombo(player, request.skill_id, answer.result_list.Count);
        }
        if (!_companions.IsPets(request.skill_id))
        {
            _buffs.Affect(player, ability, _companions.LevelOf(player, request.skill_id));
            _abilities.Dispel(player, ability);
            _abilities.Hasten(player, ability, request.skill_id);
        }
        player.Tell(answer);
        var told = new PACKET_NTF_SKILL_FIRE
        {
            object_id = player.ObjectId,
            skill_id = request.skill_id,
            ability_id = ability,
        };
        told.result_list.AddRange(answer.result_list);
        zone.Tell(told, except: player);
        StealLife(player, answer.result_list.Sum(static hit => hit.damage));
        _levels.TellVitals(player);
        if (
            answer.result_list.Find(static hit => hit.damage > 0) is { } first
            && zone.Find(first.object_id) is Monster { Dead: false } struck
            && !_companions.IsPets(request.skill_id)
        )
            _abilities.FirePassives(player, Abilities.Occasion.Strikes, struck, killed);
        foreach (var monster in killed)
            Fall(player, monster);
        foreach (var foe in fallen)
        {
            var struckFirst = player.Recent.Attackers.ContainsKey(foe.Character!.Id);
            _zones.Die(foe, player);
            if (zone.Run is null)
                _renegades.Murdered(foe, player, struckFirst);
            else
                _battleFields.FellInBattle(foe, player);
        }
    }

    /// <summary>Some gear gives its bearer back a part of the blood that he sheds.</summary>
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
        if (Chance(0.97 * _stats.Share(player, STAT_TYPE.HitRating) * (1 - _stats.Share(monster, STAT_TYPE.DodgeRating))))
        {
            var (damage, critical) = _strikes.ForceOf(player, attack, level, monster, monster.Row.Armor);
            _guildBattles.TearDown(player, monster, Math.Min(monster.Health, damage));
            monster.Health = Math.Max(0, monster.Health - damage);
            monster.Hurt[player.Character!.Id] = monster.HurtBy(player) + damage;
            (hit.fire_result, hit.damage, hit.current_hp) = (
                critical ? SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL : SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL,
                damage,
                monster.Health
            );
        }
        _runs.DealtInRun(player, (int)hit.damage, monster.Row.EntityID);
        monster.Target ??= player;
        if (monster.Dead)
            killed.Add(monster);
        else if (hit.damage > 0)
        {
            // What a guild's building has lost is lost for the whole war, though everybody leaves the field or the server ends.
            if (monster.Building is { } building)
                building.Health = monster.Health;
            Stagger(player, monster, attack, hit);
            _feats.Weakened(monster);
        }
        return hit;
    }

    /// <summary>Skills, and blows that hit well, stop it for a moment and push it back; the heaviest throw it on its back. Great ones and walls stand.</summary>
    void Stagger(Player player, Monster monster, TData_AbilityAttack attack, SKILL_FIRE_RESULT hit)
    {
        var falls = attack.IsDownAttack == 1 && monster.Row.MonsterGradeType < 2;
        if (
            monster.Row.MonsterGradeType > 2
            || monster.Row.IsStructure == 1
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
        monster.HeldUntil = Now + (falls ? 1.5 : 0.45);
        monster.AttackAt = Math.Max(monster.AttackAt, monster.HeldUntil);
    }

    public void Fall(Player killer, Monster monster)
    {
        var zone = monster.Zone!;
        monster.BackAt =
            zone.Passes || zone.Ambushes.Contains(monster.Spawn.DisposeID)
                ? double.PositiveInfinity
                : Now + Math.Max(5, monster.Spawn.SpawnInterval);
        _bosses.NoteFall(zone, monster);
        // Whoever is told of the deed must still know the building.
        if (zone.Run?.Match is { } match && monster.Building is not null)
            _guildBattles.Razed(match, killer, monster);
        zone.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = monster.ObjectId, killer_object_id = killer.ObjectId });
        _triggers.Happened(zone, eTriggerConditionType.Dead, monster);
        _bosses.TellFieldBoss(zone, monster);
        var player = zone.Players.Where(hero => hero is not Person && monster.HurtBy(hero) > 0).MaxBy(monster.HurtBy) ?? killer;
        // The server's own people have no use for a reward.
        if (player is not Person)
        {
            _news.TellBoss(monster, player.Character!.Name);
            var company = CompanyOf(player, monster);
            foreach (var member in company)
                Reward(member, monster, (1 + EachMore * (company.Count - 1)) / company.Count);
        }
        _runs.Report(zone, Runs.DungeonStep.Kill, monster.Row.EntityID);
        if (zone.Run?.Match is { Over: false } fought && fought.Sides.Exists(static side => side.Standing == 0))
            _guildWarEnds.EndMatch(fought);
    }

    /// <summary>
    /// Those of his party, or in a dungeon of his team, who are near enough to have had a part in it. Whoever has struck it had one, though he has
    /// fallen since.
    /// </summary>
    List<Player> CompanyOf(Player player, Monster monster)
    {
        var (party, run) = (_parties.PartyOf(player), player.Zone!.Run);
        return player.Zone.Players.FindAll(other =>
            other == player
            || other is not Person
                && (!other.Dead || monster.HurtBy(other) > 0)
                && (
                    party is not null && party.Members.Contains(other.Character!.Id)
                    || run is not null && run.Of(other) is { } fellow && fellow.Team == run.Of(player)?.Team
                )
                && Geometry.Flat(other.Position, player.Position) <= Friends.NearBy
        );
    }

    void Reward(Player player, Monster monster, double share)
    {
        var character = player.Character!;
        // Far below one's own strength there is little to learn.
        var lesson = Math.Clamp(1 - (character.Level - monster.Row.Level - 5) * 0.15, 0.1, 1);
        var luck = _companions.Luck(character);
        var experience = (long)Math.Max(1, monster.Row.RewardExp * lesson * (luck.Experience + player.Stats[STAT_TYPE.ExpRate]) * share);
        var gold = (int)(
            Random.Next(monster.Row.MinRewardGold, monster.Row.MaxRewardGold + 1) * (luck.Gold + player.Stats[STAT_TYPE.GoldRate]) * share
        );
        var finds = Runs.LootShare(player);
        var reward = new PACKET_ACK_CHAR_KILL_REWARD { exp = experience, gold = gold };
        var changed = new List<HeldItem>();
        _belongings.Give(character, [(1, gold)], changed);
        var left = Tables
            .LootRewardTable.arrayData.Where(loot => loot.LootID == monster.Row.LootID && Chance(loot.DropChance * finds))
            .Select(static loot => loot.ItemID)
            .Concat(
                (Tables.EntityMonsterItemReward.TryGetDataListById(monster.Row.EntityID) ?? [])
                    .Where(own => Chance(own.ItemDropChance * finds))
                    .Select(static own => own.RewardItemID)
            )
            .Concat(_runs.BoxOfTheWave(monster));
        foreach (var item in left)
            if (_belongings.Keep(character, (item, 1), changed) == 0)
            {
                reward.item_list.Add(new ITEM_AMOUNT { item_id = item, amount = 1 });
                _news.TellFind(character, item);
            }
            else
                _belongings.TellLost(player);
        player.Tell(reward);
        _levels.GainExperience(player, experience);
        _belongings.TellItems(player, changed);
        _quests.Count(player, ObjectiveKind.Kill, monster.Row.EntityID);
        _runs.SlainInRun(player, monster, experience, gold);
        _missions.Achieve(player, Merit.Kill, monster.Row.EntityID);
        if (monster.Row.MonsterGradeType >= BossGrade)
            _missions.Achieve(player, Merit.BossKill, monster.Row.EntityID);
    }
}
