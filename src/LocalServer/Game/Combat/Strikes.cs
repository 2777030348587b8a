using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Recent
{
    /// <summary>Heroes who attacked this one first, by id, and the time of the last attack between the two.</summary>
    public readonly Dictionary<long, double> Attackers = [];
}

public sealed partial class Character
{
    /// <summary>The PK mode that the hero had before an effect of peace, and gets again when it ends.</summary>
    public PK_MODE_TYPE ModeAfterPeace { get; set; }
}

public partial class Player
{
    /// <summary>Object id of the only hero whom the player may attack in "selected target" mode.</summary>
    public long Picked;
}

/// <summary>Server feature: attacks between heroes. In a contest the teams decide who may attack whom; elsewhere the zone and the
/// attacker's PK mode do.</summary>
sealed class Strikes : Feature
{
    readonly Buffs _buffs = null!;
    readonly Combos _combos = null!;
    readonly Guilds _guilds = null!;
    readonly Monsters _monsters = null!;
    readonly Movement _movement = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Stats _stats = null!;

    const double AttackForgottenAfter = 60;
    const int PeaceEffect = 3;

    public enum Verdict
    {
        Spared,

        /// <summary>The attack is allowed, but an effect of peace protects the target.</summary>
        Peaceful,
        Struck,
    }

    public override void Answers()
    {
        Routes.On<PACKET_REQ_UPDATE_PK_MODE_TYPE>(
            (player, request) =>
            {
                var (character, before) = (player.Character!, player.Character!.PkMode);
                SetMode(player, request.pk_mode_type == PK_MODE_TYPE.PK_MODE_NONE ? before : request.pk_mode_type);
                // The client requests peace mode by itself when an effect of peace begins.
                if (character.PkMode == PK_MODE_TYPE.PK_MODE_PEACE && IsAtPeace(character))
                    character.ModeAfterPeace = before;
            }
        );
        Routes.On<PACKET_REQ_PK_SELECT_TARGET>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_PK_SELECT_TARGET();
                player.Picked = 0;
                if (
                    player.Character!.PkMode == PK_MODE_TYPE.PK_MODE_SELECT_TARGET
                    && player.Zone?.Find(request.object_id) is Player { Dead: false } target
                    && target != player
                )
                    player.Picked = answer.object_id = target.ObjectId;
                player.Tell(answer);
            }
        );
        Loop.Every(1, ForgetAttacks);
        Loop.Every(1, EndPeace);
    }

    static void SetMode(Player player, PK_MODE_TYPE mode)
    {
        (player.Character!.PkMode, player.Character.ModeAfterPeace, player.Picked) = (mode, PK_MODE_TYPE.PK_MODE_NONE, 0);
        player.Tell(new PACKET_ACK_UPDATE_PK_MODE_TYPE { pk_mode_type = mode });
    }

    void EndPeace()
    {
        foreach (var player in Playing)
            if (player is { Sees: true, Character: { ModeAfterPeace: not PK_MODE_TYPE.PK_MODE_NONE } character } && !IsAtPeace(character))
                SetMode(player, character.ModeAfterPeace);
    }

    // ---- Who may attack whom

    public Verdict Judge(Player player, Player foe)
    {
        if (player == foe || foe.Dead || player.Dead || player.Zone is not { } zone || foe.Zone != zone || !foe.Sees)
            return Verdict.Spared;
        if (zone.Run is { } run)
            return
                run.Status == DUNGEON_STATUS.DUNGEON_STATUS_WORK
                && run.Of(player) is { } mine
                && run.Of(foe) is { } his
                && mine.Team != his.Team
                ? Verdict.Struck
                : Verdict.Spared;
        const int safety = 0,
            free = 4;
        var rule = Tables.ZoneTable.TryGetData(zone.Id)?.PkRuleType ?? safety;
        if (zone.Passes || rule == safety || IsSafe(zone, player.Position) || IsSafe(zone, _movement.PlaceOf(foe)) || !Chooses(player, foe))
            return Verdict.Spared;
        return rule != free && IsAtPeace(foe.Character!) ? Verdict.Peaceful : Verdict.Struck;
    }

    /// <summary>Whether a monster attacks this hero on sight. Some leave renegades alone, and some attack only them.</summary>
    public static bool IsPrey(Player player, Monster monster) =>
        monster.Row.PlayerTargetPKType switch
        {
            1 => Renegades.IsRenegade(player.Character!),
            2 => !Renegades.IsRenegade(player.Character!),
            _ => true,
        };

    public static bool MayStrike(Player player, Monster monster) =>
        !GuildBattles.IsOwn(player, monster)
        && (
            IsPrey(player, monster)
            || player.Character!.PkMode is PK_MODE_TYPE.PK_MODE_HOSTILE or PK_MODE_TYPE.PK_MODE_ALL or PK_MODE_TYPE.PK_MODE_SELECT_TARGET
        );

    public bool AreFoes(Player player, Player other) => Judge(player, other) == Verdict.Struck;

    /// <summary>Whether the player's PK mode allows attacking this hero. In most modes anybody who attacked him first may be attacked, even
    /// friends.</summary>
    bool Chooses(Player player, Player foe) =>
        player.Character!.PkMode switch
        {
            PK_MODE_TYPE.PK_MODE_NONE or PK_MODE_TYPE.PK_MODE_PEACE => false,
            PK_MODE_TYPE.PK_MODE_ALL => true,
            PK_MODE_TYPE.PK_MODE_SELECT_TARGET => player.Picked == foe.ObjectId,
            var mode => player.Recent.Attackers.ContainsKey(foe.Character!.Id)
                || !IsDear(player, foe)
                    && mode switch
                    {
                        PK_MODE_TYPE.PK_MODE_HOSTILE => true,
                        PK_MODE_TYPE.PK_MODE_CHAOTIC => !Renegades.IsRenegade(foe.Character),
                        PK_MODE_TYPE.PK_MODE_LAWFUL => Renegades.IsRenegade(foe.Character),
                        _ => false,
                    },
        };

    bool IsDear(Player player, Player other) =>
        player.Character!.Friends.GetValueOrDefault(other.Character!.Id) == FRIEND_INFO.FRIEND_STATE.FRIEND
        || _peopleDays.AreFellows(player, other)
        || _guilds.GuildOf(player) is { } guild && guild == _guilds.GuildOf(other);

    public static bool IsSafe(Zone zone, Vector3 place) =>
        zone.Placement.SafetyZones.Exists(area =>
            area.IsSafety
            && (
                area.SafetyRadius > 0
                    ? Geometry.Flat(area.Position, place) <= area.SafetyRadius
                    : Math.Abs(place.X - area.Position.X) <= area.Scale.X / 2 && Math.Abs(place.Z - area.Position.Z) <= area.Scale.Z / 2
            )
        );

    public bool BringsPeace(int effect) => Tables.StatusEffectTable.TryGetData(effect)?.CrowdControlStateType == PeaceEffect;

    bool IsAtPeace(Character character) => character.Buffs.Exists(buff => buff.Ends > Stamp && BringsPeace(buff.Effect));

    // ---- The attack itself

    /// <summary>Values for a target with average resistance to critical hits.</summary>
    const float PlainCriticalDodge = 1 / 16f,
        PlainCriticalResist = 2;

    /// <summary>Damage of an attack against a target with this armour, and whether it is a critical hit.</summary>
    public (int Damage, bool Critical) ForceOf(
        Player player,
        TData_AbilityAttack attack,
        int level,
        Creature foe,
        float armor,
        float rate = 1
    )
    {
        var critical = Chance(
            (attack.CriticalHitChance + _stats.Share(player, STAT_TYPE.CriticalHitRating))
                * _stats.Share(foe, STAT_TYPE.CriticalHitDodgeRating)
                / PlainCriticalDodge
        );
        var raw =
            (
                player.Damage * (0.85f + Random.NextSingle() * 0.3f) * (attack.DamageRate + attack.DamageRatePerSkillLevel * (level - 1))
                + attack.ExtraDamage
                + attack.ExtraDamagePerSkillLevel * (level - 1)
            )
            * _stats.Share(player, attack.AttackType == Combat.SkillAttack ? STAT_TYPE.SkillPower : STAT_TYPE.BasicAttackPower)
            * ElementOf(player, attack, STAT_TYPE.PhysicalPower)
            * Withstands(foe, attack)
            * (
                critical
                    ? _stats.Share(player, STAT_TYPE.CriticalHitPower)
                        * _stats.Share(foe, STAT_TYPE.CriticalHitResist)
                        / PlainCriticalResist
                    : 1
            )
            * (1 + _combos.ComboBonus(player))
            * rate;
        return (Math.Max(1, (int)(raw * 100 / (100 + Math.Max(0, armor - player.Stats[STAT_TYPE.Penetration]) * 2))), critical);
    }

    /// <summary>Damage factor from the target's resistances against the kind of attack and its element.</summary>
    public float Withstands(Creature foe, TData_AbilityAttack? attack) =>
        _stats.Share(foe, attack?.AttackType == Combat.SkillAttack ? STAT_TYPE.SkillResist : STAT_TYPE.BasicAttackResist)
        * ElementOf(foe, attack, STAT_TYPE.PhysicalResist);

    /// <summary>A creature's stat for the element of an attack. The stats of the six elements follow each other in the same
    /// order.</summary>
    float ElementOf(Creature creature, TData_AbilityAttack? attack, STAT_TYPE first) =>
        attack is { DamageType: >= 1 and <= 6 } ? _stats.Share(creature, first + attack.DamageType - 1) : 1;

    /// <summary>Hits another hero. His armour counts like a monster's.</summary>
    public SKILL_FIRE_RESULT HitFoe(Player player, Player foe, TData_AbilityAttack attack, int level, List<Player> fallen)
    {
        var hit = new SKILL_FIRE_RESULT
        {
            object_id = foe.ObjectId,
            fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.MISS,
            current_hp = foe.Health,
        };
        foe.Recent.FoughtAt = Now;
        if (player.Zone!.Run is null)
        {
            _buffs.RemoveBuffs(player, buff => BringsPeace(buff.Effect));
            NoteAttack(player, foe);
        }
        if (_monsters.Rolls(foe) || !Chance(_stats.Aim(player, foe)))
            return hit;
        var rate =
            Math.Max(0.1f, 1 + player.Stats[STAT_TYPE.PvpDamageRate] - foe.Stats[STAT_TYPE.PvpDamageReductionRate])
            * _stats.Share(player, STAT_TYPE.PvpPower)
            * _stats.Share(foe, STAT_TYPE.PvpResist);
        var (damage, critical) = ForceOf(player, attack, level, foe, foe.Armor, rate);
        var before = foe.Health;
        foe.Health = Math.Max(0, foe.Health - Buffs.Absorb(foe, damage));
        foe.Rage = Math.Min(100, foe.Rage + 4);
        foreach (var feature in Server.All)
            feature.Struck(player, foe, damage, before - foe.Health);
        (hit.fire_result, hit.damage, hit.current_hp) = (
            critical ? SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL : SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL,
            damage,
            foe.Health
        );
        if (foe.Dead)
            fallen.Add(foe);
        return hit;
    }

    public static SKILL_FIRE_RESULT Shielded(Player foe) =>
        new()
        {
            object_id = foe.ObjectId,
            fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.PKDEFENSE,
            current_hp = foe.Health,
        };

    // ---- Who attacked first

    void NoteAttack(Player player, Player foe)
    {
        var (mine, his) = (player.Character!.Id, foe.Character!.Id);
        if (player.Recent.Attackers.ContainsKey(his))
        {
            player.Recent.Attackers[his] = Now;
            return;
        }
        if (!foe.Recent.Attackers.ContainsKey(mine))
            foe.Tell(new PACKET_ACK_ADD_PREEMPTIVE_ATTACKER { char_id = mine });
        foe.Recent.Attackers[mine] = Now;
    }

    void ForgetAttacks()
    {
        foreach (var player in Playing)
            if (player.Recent.Attackers.Count > 0)
                ForgetAttackers(
                    player,
                    [.. player.Recent.Attackers.Where(entry => Now - entry.Value > AttackForgottenAfter).Select(entry => entry.Key)]
                );
    }

    static void ForgetAttackers(Player player, List<long> who)
    {
        who.RemoveAll(id => !player.Recent.Attackers.Remove(id));
        if (who.Count > 0)
            player.Tell(new PACKET_ACK_REMOVE_PREEMPTIVE_ATTACKER { char_id_list = { who } });
    }

    /// <summary>Sends a client that has signed in again who attacked its hero first.</summary>
    public void TellAttackers(Player player)
    {
        foreach (var attacker in player.Recent.Attackers.Keys)
            player.Tell(new PACKET_ACK_ADD_PREEMPTIVE_ATTACKER { char_id = attacker });
    }

    /// <summary>A hero has died or leaves: ends the fights between him and all others.</summary>
    public void EndAttacks(Player player)
    {
        if (player.Character is not { } character)
            return;
        ForgetAttackers(player, [.. player.Recent.Attackers.Keys]);
        foreach (var other in player.Zone?.Players ?? [])
            if (other != player && other.Recent.Attackers.ContainsKey(character.Id))
                ForgetAttackers(other, [character.Id]);
    }
}
