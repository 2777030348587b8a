using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: special attacks of bosses. More of them become available as the boss loses health. The ground shows where an
/// attack will land, and heroes who leave that area or roll in time aren't hit.</summary>
sealed class Feats : Feature
{
    readonly Abilities _abilities = null!;
    readonly Bosses _bosses = null!;
    readonly Buffs _buffs = null!;
    readonly Monsters _monsters = null!;
    readonly Movement _movement = null!;
    readonly Triggers _triggers = null!;
    readonly Zones _zones = null!;

    /// <summary>The client warns its player when a special attack begins, so its start is sent only to players within this
    /// distance.</summary>
    const float WarnsWithin = 40;

    /// <summary>Whether a special attack is available: those of the first stance always are, each further stance needs another quarter of
    /// the health lost.</summary>
    static bool Knows(Monster monster, TData_EntityMonsterSkill feat) =>
        monster.Health <= monster.MaxHealth * (1.25f - feat.StanceIndex * 0.25f);

    public TData_SkillActive? FeatOf(Monster monster, float distance)
    {
        foreach (var feat in monster.Feats)
            if (
                Knows(monster, feat)
                && monster.ReadyAt.GetValueOrDefault(feat.SkillID) <= Now
                && Tables.SkillActiveTable.TryGetData(feat.SkillID) is { } skill
                && distance <= skill.FireRange
            )
                return skill;
        return null;
    }

    public void Perform(Zone zone, Monster monster, Player target, TData_SkillActive feat)
    {
        if (monster.Walking)
            _monsters.Stop(monster);
        var motion = Tables.SkillActiveMotionTable.TryGetDataListById(feat.SkillID)![0];
        monster.FeatUntil = monster.HeldUntil = monster.AttackAt = Now + motion.MotionEndTime;
        monster.ReadyAt[feat.SkillID] = Now + feat.CooldownTime;
        var cast = new PACKET_NTF_SKILL_CAST
        {
            object_id = monster.ObjectId,
            skill_id = feat.SkillID,
            target_list = { target.ObjectId },
            direction_coordinate = Vector3.Normalize(target.Position - monster.Position + new Vector3(0, 0, 0.001f)).ToRecord(),
        };
        var leap = motion.MotionMoveType != 0 ? _movement.PlaceOf(target) : (Vector3?)null;
        if (leap is { } there)
            cast.move_coordinate = there.ToRecord();
        var near = zone.Players.FindAll(player => Geometry.Flat(_movement.PlaceOf(player), monster.Position) <= WarnsWithin);
        var others = zone.Players.Except(near).ToList();
        zone.Tell(cast, near);
        foreach (var blow in Tables.SkillActiveAbilityTable.TryGetDataListById(feat.SkillID) ?? [])
        {
            // The ground mark has the same id as the ability.
            var (area, mark) = (
                Tables.AbilityTargetBaseTable.TryGetData(blow.AbilityID),
                Tables.EntityDynamicVolume.TryGetData(blow.AbilityID)
            );
            if (area is null || mark is null)
                continue;
            Loop.After(
                blow.FireTime - mark.LifeSpan,
                () =>
                {
                    if (monster.Dead || target.Zone != zone)
                        return;
                    var warned = leap is null && area.AbilityTargetType != OfCaster ? OneOfThose(zone, monster, target, feat) : target;
                    var place = leap ?? (area.AbilityTargetType == OfCaster ? monster.Position : _movement.PlaceOf(warned));
                    var seen = new OBJECT_SYNC_INFO { object_id = NewObject(), coordinate_info = place.ToRecord() };
                    // The mark belongs to each hero whom it warns: his client then shows it even if he has hidden other players' effects.
                    foreach (var hero in zone.Players)
                        hero.Tell(
                            new PACKET_NTF_OBJECT_SPAWN
                            {
                                sync_object_list_info = new()
                                {
                                    volume_sync_info =
                                    {
                                        new VOLUME_SYNC_INFO
                                        {
                                            object_sync_info = seen,
                                            volume_id = blow.AbilityID,
                                            owner_object_id = hero.ObjectId,
                                        },
                                    },
                                },
                            }
                        );
                    Loop.After(mark.LifeSpan, () => Land(zone, monster, feat.SkillID, blow.AbilityID, place, area.RadiusnLength));
                }
            );
        }
        if (leap is { } landed)
            Loop.After(
                motion.MoveEndTime,
                () =>
                {
                    if (monster.Dead)
                        return;
                    monster.Position = landed;
                    zone.Tell(Monsters.StandsAt(monster), others);
                }
            );
    }

    const int OfCaster = 1;

    /// <summary>Target of a thrown attack: any hero who fights the boss, not only its current target.</summary>
    Player OneOfThose(Zone zone, Monster monster, Player target, TData_SkillActive feat)
    {
        var others = zone.Players.FindAll(player =>
            player is { Sees: true, Dead: false }
            && monster.HurtBy(player) > 0
            && Geometry.Flat(_movement.PlaceOf(player), monster.Position) <= feat.FireRange
        );
        return others.Count > 0 ? others[Random.Next(others.Count)] : target;
    }

    /// <summary>Factor for classes with little health, so that a hit costs every class about the same share of its health.</summary>
    static float Frailty(Character character) => Math.Min(1, Stats.Nature[character.Class].HealthUp / Stats.Nature[1].HealthUp);

    /// <summary>The special attack lands: hits every hero who is still in the area.</summary>
    public void Land(Zone zone, Monster monster, int skill, int ability, Vector3 place, float radius)
    {
        if (monster.Dead)
            return;
        var told = new PACKET_NTF_SKILL_FIRE
        {
            object_id = monster.ObjectId,
            skill_id = skill,
            ability_id = ability,
        };
        var struck = zone.Players.FindAll(player =>
            player.Sees && !player.Dead && Geometry.Flat(_movement.PlaceOf(player), place) <= radius && _bosses.AreFoes(monster, player)
        );
        foreach (var player in struck)
        {
            var hit = new SKILL_FIRE_RESULT
            {
                object_id = player.ObjectId,
                fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.MISS,
                current_hp = player.Health,
            };
            if (!_monsters.Rolls(player))
                _monsters.Wound(
                    monster,
                    player,
                    hit,
                    ability,
                    (Tables.AbilityAttackTable.TryGetData(ability)?.DamageRate ?? 1) * Frailty(player.Character!)
                );
            player.Recent.FoughtAt = Now;
            told.result_list.Add(hit);
        }
        if (struck.Count > 0)
            zone.Tell(told);
        foreach (var (player, hit) in struck.Zip(told.result_list))
            if (player.Dead)
                _zones.Die(player, monster);
            else if (hit.damage > 0)
            {
                _buffs.Affect(player, ability, 1, monster);
                _abilities.Dispel(player, ability);
            }
    }

    /// <summary>The monster has healed completely: its cooldowns end, and its calls for help can happen again.</summary>
    public void Calm(Monster monster)
    {
        monster.ReadyAt.Clear();
        foreach (var trigger in monster.Zone!.Placement.Triggers)
            if (
                trigger.ConditionType == eTriggerConditionType.HPCondition
                && trigger.ConditionDisposeIDList.Contains(monster.Spawn.DisposeID)
            )
                monster.Zone.Armed.Add(trigger.DisposeID);
    }

    /// <summary>Fires triggers for monsters that call for help at low health.</summary>
    public override void Weakened(Monster monster)
    {
        foreach (var trigger in monster.Zone!.Placement.Triggers)
            if (
                trigger.ConditionType == eTriggerConditionType.HPCondition
                && monster.Zone.Armed.Contains(trigger.DisposeID)
                && trigger.ConditionDisposeIDList.Contains(monster.Spawn.DisposeID)
                && monster.Health <= monster.MaxHealth * trigger.HP
            )
                _triggers.Fire(monster.Zone, trigger);
    }
}
