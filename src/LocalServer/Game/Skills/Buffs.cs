using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: buffs, which strengthen or weaken a hero for a while. They come from his own skills, from potions, or from
/// enemy attacks.</summary>
sealed class Buffs : Feature
{
    readonly Companions _companions = null!;
    readonly Levels _levels = null!;
    readonly GuildBattles _guildBattles = null!;
    readonly Monsters _monsters = null!;
    readonly RunTime _runTime = null!;
    readonly Stats _stats = null!;
    readonly Zones _zones = null!;

    static int Left(HeldBuff buff) => buff.Ends == long.MaxValue ? 0 : (int)Math.Max(0, buff.Ends - Stamp);

    public static BUFF_INFO InfoOf(HeldBuff buff) =>
        new()
        {
            buff_serial_id = buff.Serial,
            status_effect_id = buff.Effect,
            ability_id = buff.Ability,
            remain_time = Left(buff),
            skill_level = buff.Level,
        };

    /// <summary>Stack type of effects that can be active several times at once. Others restart when they are added again.</summary>
    const int SideBySide = 3;

    /// <summary>Effects that last at least this many seconds are kept after they end, see <see cref="KeepEnded"/>.</summary>
    const int WorthKeeping = 600;

    /// <summary>The kinds of crowd control that keep a hero from moving or acting.</summary>
    const int Hold = 5,
        Freeze = 8;

    /// <summary>Attack type of effects that go on doing damage.</summary>
    const int Lasting = 3;

    /// <summary>Adds a buff to a hero, even if he is dead or offline; then it is active when he returns.</summary>
    public void AddBuff(Character character, int effect)
    {
        if (Online(character.Id) is { } player)
            AddBuff(player, effect, 0, 1, evenDead: true);
        else
            Bear(character, effect, 0, 1);
    }

    /// <summary>Adds a buff that has another effect for each level. It replaces the hero's effect of another level, so that the two don't
    /// add up.</summary>
    public void AddBuff(Character character, int effect, IEnumerable<int> levels)
    {
        if (Online(character.Id) is { } player)
            RemoveBuffs(player, IsOtherLevel);
        else
            character.Buffs.RemoveAll(IsOtherLevel);
        AddBuff(character, effect);

        bool IsOtherLevel(HeldBuff held) => held.Effect != effect && levels.Contains(held.Effect);
    }

    public void AddBuff(Player player, int effect, int ability, int level, bool evenDead = false)
    {
        if (player.Character is not { } character || player.Dead && !evenDead)
            return;
        var before = character.Buffs.Count;
        if (Bear(character, effect, ability, level) is not { } buff)
            return;
        if (Tables.StatusEffectTable.TryGetData(effect) is { CrowdControlStateType: >= Hold and <= Freeze } row)
        {
            _companions.Dismount(player);
            buff.HeldUntil = Now + row.Duration;
            Loop.After(
                row.Duration,
                () =>
                {
                    if (Online(character.Id) is { } held)
                        EndBuffs(held);
                }
            );
        }
        if (character.Buffs.Count == before)
        {
            player.Tell(new PACKET_ACK_UPDATE_BUFF { buff_info = InfoOf(buff) });
            if (buff.Shield > 0)
                _levels.TellVitals(player);
            player.Zone?.Tell(new PACKET_NTF_UPDATE_BUFF { object_id = player.ObjectId, buff_info = InfoOf(buff) }, except: player);
            return;
        }
        _stats.Calculate(player);
        player.Tell(new PACKET_ACK_ADD_BUFF { buff_info_list = { InfoOf(buff) }, stat_info_list = { _stats.StatsOf(player) } });
        player.Zone?.Tell(
            new PACKET_NTF_ADD_BUFF
            {
                object_id = player.ObjectId,
                buff_info_list = { InfoOf(buff) },
                stat_info_list = { _stats.StatsOf(player) },
            },
            except: player
        );
    }

    /// <summary>Adds a buff, or restarts the same one. An effect without a duration stays until something removes it.</summary>
    HeldBuff? Bear(Character character, int effect, int ability, int level)
    {
        if (Tables.StatusEffectTable.TryGetData(effect) is not { } row)
            return null;
        var buff = row.StatusEffectStackType == SideBySide ? null : character.Buffs.Find(held => held.Effect == effect);
        if (buff is null)
            character.Buffs.Add(buff = new HeldBuff { Serial = Accounts.NewId(), Effect = effect });
        (buff.Ability, buff.Level, buff.Shield, buff.Ends) = (
            ability,
            level,
            row.Shield + row.ShieldPerSkillLevel * (level - 1),
            row.Duration > 0 ? Stamp + LengthOf(row, level) : long.MaxValue
        );
        return buff;
    }

    static long LengthOf(TData_StatusEffect row, int level) => (long)(row.Duration + row.DurationPerSkillLevel * (level - 1));

    public override void ClockSetBack(Character hero)
    {
        foreach (var buff in hero.Buffs)
            if (Tables.StatusEffectTable.TryGetData(buff.Effect) is { Duration: > 0 and < WorthKeeping } row)
                buff.Ends = NoLater(buff.Ends, LengthOf(row, buff.Level));
    }

    public void RemoveBuffs(Player player, Predicate<HeldBuff> which)
    {
        var ended = player.Character!.Buffs.FindAll(which);
        if (ended.Count == 0)
            return;
        player.Character.Buffs.RemoveAll(which);
        _stats.Calculate(player);
        var serials = ended.Select(buff => buff.Serial);
        player.Tell(new PACKET_ACK_REMOVE_BUFF { buff_serial_id_list = { serials }, stat_info_list = { _stats.StatsOf(player) } });
        player.Zone?.Tell(
            new PACKET_NTF_REMOVE_BUFF
            {
                object_id = player.ObjectId,
                buff_serial_id_list = { serials },
                stat_info_list = { _stats.StatsOf(player) },
            },
            except: player
        );
    }

    public bool IsHeld(Player player) => player.Character!.Buffs.Exists(buff => buff.HeldUntil > Now);

    public void EndBuffs(Player player)
    {
        if (player.Session is not null)
            KeepEnded(player.Character!);
        RemoveBuffs(
            player,
            buff =>
                (buff.HeldUntil > 0 ? buff.HeldUntil <= Now : buff.Ends <= Stamp)
                || player.Zone?.Id != GuildBattles.WarZone && _guildBattles.IsOfTower(buff.Effect)
        );
    }

    /// <summary>Called when a hero enters: removes buffs that ended while he was offline, and restores those that had only ended because
    /// the clock was wrong.</summary>
    public void Settle(Character character)
    {
        KeepEnded(character);
        character.Buffs.RemoveAll(static buff => buff.Ends <= Stamp);
        character.EndedBuffs.RemoveAll(buff => _runTime.IsLongPast(buff.Ends));
        var back = character.EndedBuffs.FindAll(buff => buff.Ends > Stamp && !character.Buffs.Exists(held => held.Effect == buff.Effect));
        character.Buffs.AddRange(back);
        character.EndedBuffs.RemoveAll(back.Contains);
    }

    /// <summary>Keeps ended buffs that were long, as they may have ended by a wrong clock. Short ones from attacks aren't worth
    /// keeping.</summary>
    void KeepEnded(Character character)
    {
        foreach (var buff in character.Buffs)
            if (buff.Ends <= Stamp && Tables.StatusEffectTable.TryGetData(buff.Effect) is { Duration: >= WorthKeeping })
                character.EndedBuffs.Add(buff);
    }

    /// <summary>Removes the buffs that end with the hero's death.</summary>
    public void DieWithBuffs(Player player) =>
        RemoveBuffs(player, buff => Tables.StatusEffectTable.TryGetData(buff.Effect) is not { IsTerminateOnDeath: 0 });

    /// <summary>Adds an ability's lasting effect, which has the same id as the ability.</summary>
    public void Affect(Player player, int ability, int level, Monster? by = null)
    {
        if (
            !Tables.StatusEffectTable.IsValidData(ability)
            || Tables.AbilityTable.TryGetData(ability) is not { } row
            || !Chance(row.ApplyChance + row.ApplyChancePerSkillLevel * (level - 1))
        )
            return;
        AddBuff(player, ability, ability, level);
        if (player.Character!.Buffs.Find(buff => buff.Effect == ability) is { } held)
            held.By = by;
    }

    public static float ShieldOf(Player player) => player.Character!.Buffs.Sum(static buff => buff.Shield);

    /// <summary>Lets the hero's shields absorb damage, and returns what is left of it.</summary>
    public static int Absorb(Player player, int damage)
    {
        var left = damage;
        foreach (var buff in player.Character!.Buffs)
        {
            var taken = Math.Min(buff.Shield, left);
            (buff.Shield, left) = (buff.Shield - taken, left - taken);
        }
        if (left < damage)
        {
            var shield = Stats.InfoOf(STAT_TYPE.Shield, ShieldOf(player));
            player.Tell(new PACKET_ACK_CHAR_STAT { stat_list = { shield } });
            player.Zone!.Tell(new PACKET_NTF_OBJECT_STAT { object_id = player.ObjectId, stat_list = { shield } }, except: player);
        }
        return left;
    }

    /// <summary>Does the damage of effects such as poison. Called once a second.</summary>
    public void Fester(Player player)
    {
        foreach (var buff in player.Character!.Buffs.FindAll(static buff => buff.By is not null))
        {
            if (player.Dead || Tables.AbilityAttackTable.TryGetData(buff.Ability) is not { AttackType: Lasting } attack)
                continue;
            var hit = new SKILL_FIRE_RESULT { object_id = player.ObjectId };
            _monsters.Wound(buff.By!, player, hit, buff.Ability, attack.DamageRate);
            player.Recent.FoughtAt = Now;
            player.Zone!.Tell(
                new PACKET_NTF_FIRE_BUFF
                {
                    object_id = buff.By!.ObjectId,
                    ability_id = buff.Ability,
                    result_list = { hit },
                }
            );
            if (player.Dead)
                _zones.Die(player, buff.By);
        }
    }

    public override void Strengthen(Character character, Strength sum)
    {
        // A hero who is offline still has the buffs that have ended meanwhile.
        foreach (var buff in character.Buffs.Where(static buff => buff.Ends > Stamp))
        foreach (var row in Tables.StatusEffectStatTable.TryGetDataListById(buff.Effect) ?? [])
            sum.Add(row.StatType, row.StatValue + row.StatValuePerSkillLevel * (buff.Level - 1));
    }
}

public sealed partial class Character
{
    /// <summary>Long buffs that have ended, kept until it is certain that the clock was right.</summary>
    public List<HeldBuff> EndedBuffs { get; set; } = [];
}

public sealed partial class HeldBuff
{
    /// <summary>The monster that caused the buff.</summary>
    [JsonIgnore]
    [Fleeting]
    public Monster? By;

    /// <summary>End of a crowd control on the server's clock. The whole seconds of <see cref="Ends"/> could add half of its length.</summary>
    [JsonIgnore]
    [Fleeting]
    public double HeldUntil;

    /// <summary>Damage that the buff's shield can still absorb.</summary>
    public int Shield { get; set; }
}
