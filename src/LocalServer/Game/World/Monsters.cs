using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: monsters. They wander around their spawn point, attack heroes nearby, and respawn some time after their
/// death.</summary>
sealed class Monsters : Feature
{
    readonly Abilities _abilities = null!;
    readonly Bosses _bosses = null!;
    readonly Buffs _buffs = null!;
    readonly Combat _combat = null!;
    readonly Feats _feats = null!;
    readonly Movement _movement = null!;
    readonly News _news = null!;
    readonly Stats _stats = null!;
    readonly Strikes _strikes = null!;
    readonly Triggers _triggers = null!;
    readonly Zones _zones = null!;

    /// <summary>How far from home a monster follows a hero. Bosses follow farther, since heroes have to run from their attacks.</summary>
    public const float Leash = 32,
        GreatLeash = 55;

    /// <summary>How far a monster follows a hero who has used no skill for <see cref="Patience"/> seconds. Otherwise it would go on hitting
    /// him while he talks to somebody in the village.</summary>
    const float ShortLeash = 20;
    const double RollLasts = 0.7,
        NoticeLasts = 0.9,
        Patience = 5;
    const int NoticeSkill = 5007,
        PreyEffect = 50000;

    /// <summary>A hero with less than this share of his health who doesn't fight back is warned.</summary>
    const float Hurt = 0.7f;
    public const float ElbowRoom = 1.4f;

    public void Populate(Zone zone)
    {
        foreach (var spawn in zone.Placement.MOBs)
            if (Tables.EntityMonsterTable.TryGetData(spawn.EntityID) is { } row)
                for (var i = 0; i < Math.Max(1, spawn.SpawnMax); i++)
                {
                    var monster = Place(zone, spawn, row);
                    _bosses.RecallFall(zone, monster);
                    if (zone.Ambushes.Contains(spawn.DisposeID))
                        (monster.Health, monster.BackAt) = (0, double.PositiveInfinity);
                }
        foreach (var spawn in zone.Placement.Gathers)
            for (var i = 0; i < Math.Max(1, spawn.SpawnMax); i++)
                zone.Gathers.Add(
                    new GatherPoint
                    {
                        ObjectId = NewObject(),
                        Entity = spawn.EntityID,
                        Position = zone.Ways.Free(_zones.Near(spawn.Position, spawn.SpawnRadius)),
                    }
                );
    }

    public Monster Place(Zone zone, TData_DisposeMob spawn, TData_EntityMonster row)
    {
        var skills = Tables.EntityMonsterSkillTable.TryGetDataListById(row.EntityID) ?? [];
        var monster = new Monster
        {
            Row = row,
            Spawn = spawn,
            Zone = zone,
            MaxHealth = row.MaxHP,
            Skill = skills.FirstOrDefault(skill => skill.StanceIndex == 0)?.SkillID ?? 5001,
            Feats = [.. skills.Where(skill => skill.StanceIndex > 0)],
        };
        Wake(monster);
        zone.Monsters.Add(monster);
        return monster;
    }

    void Wake(Monster monster)
    {
        monster.ObjectId = NewObject();
        // The home never changes. If each respawn chose another one, all monsters would in time be out of reach of auto battle.
        if (monster.Home == default)
            monster.Home = monster.Zone!.Ways.Free(_zones.Near(monster.Spawn.Position, monster.Spawn.SpawnRadius));
        monster.Position = monster.Home;
        monster.Health = monster.MaxHealth;
        monster.Target = null;
        monster.HomeBy = 0;
        monster.Way.Clear();
        monster.Hurt.Clear();
        monster.ThinkAt = Now + 1 + Random.NextDouble() * 6;
        _feats.Calm(monster);
    }

    public static MONSTER_SYNC_INFO Seen(Monster monster) =>
        new()
        {
            object_sync_info = monster.Sync,
            monster_id = monster.Row.EntityID,
            target_object_id = monster.Target?.ObjectId ?? 0,
            indun_team_id = monster.Team,
            creature_state_info = monster.State,
            stat_info =
            {
                Stats.InfoOf(STAT_TYPE.HP, monster.Health),
                Stats.InfoOf(STAT_TYPE.MaxHP, monster.MaxHealth),
                Stats.InfoOf(STAT_TYPE.MoveSpeed, monster.Walking ? monster.Speed : monster.Row.RunSpeed),
                Stats.InfoOf(STAT_TYPE.FixedMoveSpeed, monster.Row.RunSpeed),
                Stats.InfoOf(STAT_TYPE.BattlePower, monster.Row.BattlePower),
            },
        };

    public void Think(Zone zone, Monster monster)
    {
        if (monster.Dead)
        {
            if (Now < monster.BackAt)
                return;
            Wake(monster);
            zone.Tell(new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = new() { monster_sync_info = { Seen(monster) } } });
            _triggers.Happened(zone, eTriggerConditionType.Spawn, monster);
            _news.TellBoss(monster);
            _bosses.TellFieldBoss(zone, monster);
            return;
        }
        // A monster without attacks, such as a training post, never moves.
        if (monster.Row.MaxDamage == 0)
            return;
        if (monster.Row.MonsterGradeType >= Combat.BossGrade)
            _bosses.TurnToHated(zone, monster);
        if (Now < monster.HeldUntil)
            return;
        monster.Position = Along(monster.Way, monster.Position, monster.Speed * (float)GameServer.Step);
        if (Now < monster.HomeBy)
        {
            // An attack may have stopped the monster on its way home.
            if (!monster.Walking && Geometry.Flat(monster.Position, monster.Home) > 1)
                Walk(monster, monster.Home, monster.Row.RunSpeed, MOVE_MODE.MOVE_RUN);
            return;
        }
        if (monster.Target is { } target)
        {
            // In a dungeon run bosses follow without limit. Otherwise a hero could step out of reach between two shots, and the boss would
            // go home and heal.
            var isPlain = monster.Row.MonsterGradeType < Combat.BossGrade;
            var leash =
                isPlain && zone.Run is null && Now - target.Cast.At > Patience ? ShortLeash
                : isPlain ? Leash
                : zone.Run is null ? GreatLeash
                : float.PositiveInfinity;
            if (
                target.Dead
                || target.Zone != zone
                || !_bosses.AreFoes(monster, target)
                // A renegade may have earned his pardon meanwhile, and couldn't strike back.
                || !Strikes.MayStrike(target, monster)
                || Geometry.Flat(monster.Position, monster.Home) > leash
            )
            {
                GiveUp(monster);
                return;
            }
            Hunt(zone, monster, target);
            return;
        }
        if (Now < monster.ThinkAt)
            return;
        monster.ThinkAt = Now + 0.5;
        if (
            monster.Row.IsHostile == 1
            && zone
                .Players.Where(player =>
                    player.Sees
                    && !player.Dead
                    && (player.HasActed || Now >= player.OverlookedUntil)
                    && !GuildBattles.IsOwn(player, monster)
                    && Strikes.IsPrey(player, monster)
                    && Geometry.Flat(player.Position, monster.Position) < monster.Row.DetectRange
                    && _bosses.AreFoes(monster, player)
                )
                .MinBy(player => Geometry.Flat(player.Position, monster.Position))
                is { } prey
        )
        {
            Notice(zone, monster, prey);
            return;
        }
        if (monster.Walking || Now < monster.WandersAt)
            return;
        var goal = _zones.Near(monster.Home, monster.Row.WanderingRadius);
        // Monsters don't wander to places where somebody stands.
        if (zone.Players.Exists(player => Geometry.Flat(player.Position, goal) < 2.5f))
            return;
        // The long pause leaves time for the animation of lying down and getting up.
        monster.WandersAt =
            Now
            + Geometry.Flat(monster.Position, goal) / monster.Row.WalkSpeed
            + (Chance(0.3) ? 21.5 + Random.NextDouble() * 2 : 3 + Random.NextDouble() * 5);
        Walk(monster, goal, monster.Row.WalkSpeed, MOVE_MODE.MOVE_WALK);
    }

    /// <summary>The point that is <paramref name="left"/> metres along a path. Removes the corners that were passed.</summary>
    public static Vector3 Along(Queue<Vector3> way, Vector3 from, float left)
    {
        while (way.TryPeek(out var corner))
        {
            var away = Vector3.Distance(corner, from);
            if (away > left)
                return from + (corner - from) * (left / away);
            (from, left) = (way.Dequeue(), left - away);
        }
        return from;
    }

    /// <summary>The monster has seen a hero: it stops and threatens him for a moment before it attacks.</summary>
    void Notice(Zone zone, Monster monster, Player prey)
    {
        monster.Target = prey;
        if (monster.Walking)
            Stop(monster);
        monster.HeldUntil = Now + NoticeLasts;
        TellCast(zone, monster, NoticeSkill, prey);
    }

    static void TellCast(Zone zone, Monster monster, int skill, Player target) =>
        zone.Tell(
            new PACKET_NTF_SKILL_CAST
            {
                object_id = monster.ObjectId,
                skill_id = skill,
                target_list = { target.ObjectId },
                direction_coordinate = Vector3.Normalize(target.Position - monster.Position + new Vector3(0, 0, 0.001f)).ToRecord(),
            }
        );

    /// <summary>A hero has left the zone, or, with <paramref name="isForGood"/>, has revived elsewhere. Monsters that attacked him choose
    /// another target. Those that only he fought heal completely, so that nobody wins by leaving again and again. His damage to monsters
    /// that others also fight is kept, in case he returns, unless he left for good.</summary>
    public void LeaveFights(Zone zone, Player player, bool isForGood = false)
    {
        foreach (var monster in zone.Monsters)
        {
            var fought = monster.Fights(player);
            if (monster.Target == player)
                monster.Target = null;
            if (fought && !zone.Players.Exists(other => other != player && monster.HurtBy(other) > 0))
                GiveUp(monster);
            else if (isForGood)
                monster.Hurt.Remove(player.Character!.Id);
        }
    }

    /// <summary>Puts a monster back home with full health, without telling anybody. For zones without players.</summary>
    public static void Forget(Monster monster)
    {
        (monster.Target, monster.Health, monster.Position) = (null, monster.MaxHealth, monster.Home);
        monster.Hurt.Clear();
        monster.Way.Clear();
    }

    public void GiveUp(Monster monster)
    {
        monster.Target = null;
        monster.Hurt.Clear();
        monster.Health = monster.MaxHealth;
        monster.Zone!.Tell(
            new PACKET_NTF_OBJECT_STAT { object_id = monster.ObjectId, stat_list = { Stats.InfoOf(STAT_TYPE.HP, monster.Health) } }
        );
        Walk(monster, monster.Home, monster.Row.RunSpeed, MOVE_MODE.MOVE_RUN);
        // Until it is home the monster ignores everybody. Otherwise a hero shooting from outside its range would make it turn, give up and
        // heal over and over.
        monster.HomeBy = Now + Geometry.Flat(monster.Position, monster.Home) / monster.Row.RunSpeed;
        monster.ThinkAt = Now + 4;
        _feats.Calm(monster);
    }

    void Hunt(Zone zone, Monster monster, Player target)
    {
        _movement.EndLeap(target);
        var reach = (Tables.SkillActiveTable.TryGetData(monster.Skill)?.FireRange ?? 2.5f) * 0.85f;
        var distance = Geometry.Flat(monster.Position, target.Position);
        if (Now >= monster.AttackAt && _feats.FeatOf(monster, distance) is { } feat)
        {
            _feats.Perform(zone, monster, target, feat);
            return;
        }
        if (distance > reach)
        {
            // A new goal is sent only if the target has moved on.
            var goal = PlaceAround(zone, monster, target, reach * 0.87f, place => IsTaken(zone, monster, place));
            if (Now >= monster.AttackAt - 0.6 && (!monster.Walking || Geometry.Flat(goal, monster.Goal) > 1.2f))
                Walk(monster, goal, monster.Row.RunSpeed, MOVE_MODE.MOVE_RUN);
            return;
        }
        if (monster.Walking)
        {
            if (Geometry.Flat(monster.Position, monster.Goal) > 0.3f && IsTaken(zone, monster, monster.Position))
                return;
            Stop(monster);
        }
        else if (
            Now < monster.AttackAt - 0.8
            && IsTaken(zone, monster, monster.Position)
            && PlaceAround(zone, monster, target, reach * 0.87f, place => IsTaken(zone, monster, place)) is var free
            && Geometry.Flat(free, monster.Position) > 0.8f
        )
        {
            Walk(monster, free, monster.Row.WalkSpeed, MOVE_MODE.MOVE_WALK);
            return;
        }
        if (Now < monster.AttackAt)
            return;
        monster.AttackAt = Now + monster.Row.AttackDelay * (0.9 + Random.NextDouble() * 0.25);
        TellCast(zone, monster, monster.Skill, target);
        var blow = Tables.SkillActiveAbilityTable.TryGetDataListById(monster.Skill)?.FirstOrDefault();
        // An area attack hits the place it was aimed at, which the players can see.
        Vector3? aimed = Tables.AbilityTargetBaseTable.TryGetData(blow?.AbilityID ?? 0) is { PositionOffsetZ: > 0 } area
            ? monster.Position + Vector3.Normalize(target.Position - monster.Position + new Vector3(0, 0, 0.001f)) * area.PositionOffsetZ
            : null;
        Loop.After(blow?.FireTime ?? 0.45, () => Strike(zone, monster, target, blow?.AbilityID ?? 50001, aimed));
    }

    /// <summary>A free place beside the target, as close as possible to the attacker's direct path.</summary>
    public static Vector3 PlaceAround(Zone zone, Creature who, Creature target, float away, Func<Vector3, bool> isTaken)
    {
        var way = who.Position - target.Position;
        var angle = MathF.Atan2(way.X, way.Z);
        Vector3 At(int turn) =>
            MathF.SinCos(angle + turn * 0.85f) is var (sine, cosine) ? target.Position + new Vector3(sine, 0, cosine) * away : default;
        foreach (var turn in (ReadOnlySpan<int>)[0, 1, -1, 2, -2, 3, -3])
            if (!isTaken(At(turn)) && Geometry.Flat(zone.Ways.Free(At(turn)), At(turn)) < 0.5f)
                return At(turn);
        return At(0);
    }

    static bool IsTaken(Zone zone, Monster monster, Vector3 place)
    {
        foreach (var other in zone.Monsters)
            if (
                other != monster
                && !other.Dead
                && other.Target == monster.Target
                && Geometry.Flat(other.Walking ? other.Goal : other.Position, place) < ElbowRoom
                && other.ObjectId < monster.ObjectId
            )
                return true;
        return false;
    }

    public void Strike(Zone zone, Monster monster, Player target, int ability, Vector3? aimed = null)
    {
        if (monster.Dead || Now < monster.HeldUntil || target.Dead || target.Zone != zone)
            return;
        // A hero who moved away in time is missed. The extra half metre allows for the delay of his position.
        var reach =
            (
                aimed is null
                    ? (Tables.SkillActiveTable.TryGetData(monster.Skill)?.FireRange ?? 2.5f) * 1.3f
                    : Tables.AbilityTargetBaseTable.TryGetData(ability)!.RadiusnLength
            ) + 0.5f;
        var hit = new SKILL_FIRE_RESULT
        {
            object_id = target.ObjectId,
            fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.MISS,
            current_hp = target.Health,
        };
        if (
            Geometry.Flat(aimed ?? monster.Position, _movement.PlaceOf(target)) <= reach
            && !Rolls(target)
            && !Chance(0.06 + _stats.Share(target, STAT_TYPE.DodgeRating))
        )
            Wound(monster, target, hit, ability);
        target.Recent.FoughtAt = Now;
        zone.Tell(
            new PACKET_NTF_SKILL_FIRE
            {
                object_id = monster.ObjectId,
                skill_id = monster.Skill,
                ability_id = ability,
                result_list = { hit },
            }
        );
        if (target.Dead)
            _zones.Die(target, monster);
        else if (hit.damage > 0)
        {
            _buffs.Affect(target, ability, 1, monster);
            WarnPrey(target);
            var killed = new List<Monster>();
            _abilities.FirePassives(target, Abilities.Occasion.IsStruck, monster, killed);
            foreach (var fallen in killed)
                _combat.Fall(target, fallen);
        }
    }

    /// <summary>Warns a player who may not see that his hero is being hurt, since a window hides the world.</summary>
    void WarnPrey(Player prey)
    {
        if (
            prey.Session is not null
            && prey.Health < prey.MaxHealth * Hurt
            && Now - prey.Cast.At > Patience
            && !prey.Character!.Buffs.Exists(static buff => buff.Effect == PreyEffect)
        )
            _buffs.AddBuff(prey, PreyEffect, 0, 1);
    }

    public void Wound(Monster monster, Player target, SKILL_FIRE_RESULT hit, int ability, float rate = 1)
    {
        var raw = (monster.Row.MinDamage + Random.NextSingle() * (monster.Row.MaxDamage - monster.Row.MinDamage)) * rate;
        var withstands = _strikes.Withstands(target, Tables.AbilityAttackTable.TryGetData(ability));
        var damage = Math.Max(1, (int)(raw * withstands * (1 - _stats.Share(target, STAT_TYPE.Armor))));
        target.Health = Math.Max(0, target.Health - Buffs.Absorb(target, damage));
        target.Rage = Math.Min(100, target.Rage + 4);
        (hit.fire_result, hit.damage, hit.current_hp) = (SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL, damage, target.Health);
    }

    /// <summary>Whether the hero is in an evasive roll, during which attacks miss him.</summary>
    public bool Rolls(Player player) =>
        player.Cast.Skill == Tables.ClassTable.TryGetData(player.Character!.Class)?.EvadeSkill && Now - player.Cast.At < RollLasts;

    void Walk(Monster monster, Vector3 goal, float speed, MOVE_MODE mode)
    {
        (monster.Goal, monster.Speed) = (goal, speed);
        // Only the goal is sent, as the client finds the path around obstacles itself.
        var end = monster.Zone!.Ways.Find(monster.Position, goal, monster.Way);
        monster.Zone.Tell(
            new PACKET_NTF_MOVE_TO_GOAL_COORDINATE
            {
                object_sync_info = monster.Sync,
                goal_coordinate_info = end.ToRecord(),
                move_mode = mode,
                stat_info =
                {
                    Stats.InfoOf(STAT_TYPE.MoveSpeed, mode == MOVE_MODE.MOVE_WALK ? monster.Row.WalkSpeed : monster.Row.RunSpeed),
                },
            }
        );
    }

    public void Stop(Monster monster)
    {
        monster.Way.Clear();
        monster.Zone!.Tell(StandsAt(monster));
    }

    public static PACKET_NTF_MOVE_STOP StandsAt(Monster monster) =>
        new() { object_sync_info = monster.Sync, move_mode = MOVE_MODE.MOVE_STOP };
}
