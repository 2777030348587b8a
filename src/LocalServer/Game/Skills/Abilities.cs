using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: abilities that do more than damage. They heal, remove effects, shorten cooldowns, or are triggered by passive
/// skills.</summary>
sealed class Abilities : Feature
{
    readonly Buffs _buffs = null!;
    readonly Combat _combat = null!;
    readonly Levels _levels = null!;
    readonly Returns _returns = null!;
    readonly Skills _skills = null!;

    public enum Occasion
    {
        Strikes = 1,
        IsStruck,
    }

    public SKILL_FIRE_RESULT Restore(Player player, TData_AbilityRecoverResource recovery, int level)
    {
        var (rate, amount) = (
            recovery.RecoverRate + recovery.RecoverRatePerSkillLevel * (level - 1),
            recovery.RecoverAmount + recovery.RecoverAmountPerSkillLevel * (level - 1)
        );
        var isMana = recovery.ResourceType == Casts.Mana;
        var given = (int)((isMana ? player.MaxMana : player.MaxHealth) * rate) + amount;
        if (isMana)
            player.Mana = Math.Min(player.MaxMana, player.Mana + given);
        else
            player.Health = Math.Min(player.MaxHealth, player.Health + given);
        return new SKILL_FIRE_RESULT
        {
            object_id = player.ObjectId,
            fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL,
            changed_hp = isMana ? 0 : given,
            changed_mp = isMana ? given : 0,
            current_hp = player.Health,
        };
    }

    /// <summary>Removes harmful effects from a hero, or useful ones: as many as the ability says, the newest first.</summary>
    public void Dispel(Player player, int ability)
    {
        if (Tables.AbilityDispelTable.TryGetData(ability) is not { } dispel)
            return;
        var ended = player
            .Character!.Buffs.FindAll(buff =>
                Tables.StatusEffectTable.TryGetData(buff.Effect) is { DispelLevel: > 0 } row
                && row.DispelLevel <= dispel.DispelLevel
                && row.IsBuff == dispel.IsBuff
                && buff.Effect != ability
            )
            .TakeLast(dispel.DispelAmount)
            .ToHashSet();
        _buffs.RemoveBuffs(player, ended.Contains);
    }

    /// <summary>Shortens the cooldowns of all skills on the battle pad by the ability's seconds, except for the skill that does
    /// it.</summary>
    public void Hasten(Player player, int ability, int skill)
    {
        if (Tables.AbilityMiscTable.TryGetData(ability) is not { Parameter: > 0 and var seconds })
            return;
        var told = new PACKET_ACK_SKILL_COOLTIME();
        foreach (var other in Skills.RowsOf(player.Character!).Select(static slot => slot.skill_id).Distinct())
            if (other != skill && _skills.CoolsDown(player, other))
            {
                player.ReadyAt[other] = Math.Max(Now, player.ReadyAt[other] - seconds);
                told.skill_cooltime.Add(_returns.RestOf(player, other));
            }
        if (told.skill_cooltime.Count > 0)
            player.Tell(told);
    }

    /// <summary>Triggers passive skills that have a chance to act when the hero hits or is hit.</summary>
    public void FirePassives(Player player, Occasion occasion, Monster foe, List<Monster> killed)
    {
        // Works on a copy: a hit may end a run, whose reward may teach the hero a new skill.
        foreach (var (skill, level) in player.Character!.Skills.ToArray())
        {
            if (
                Tables.SkillPassiveAbilityTable.TryGetData(skill) is not { } row
                || row.PassiveSkillAbilityApplyType != (int)occasion
                || player.Dead
                || _skills.CoolsDown(player, skill)
                || !Chance(row.ApplyChance)
            )
                continue;
            player.ReadyAt[skill] = Now + row.CooldownTime;
            var fired = new PACKET_ACK_SKILL_FIRE { skill_id = skill, ability_id = row.AbilityID };
            if (Tables.AbilityRecoverResourceTable.TryGetData(row.AbilityID) is { } recovery)
                fired.result_list.Add(Restore(player, recovery, level));
            else if (Tables.AbilityAttackTable.TryGetData(row.AbilityID) is { } attack && !foe.Dead)
                fired.result_list.Add(_combat.Hit(player, foe, attack, level, killed));
            Hasten(player, row.AbilityID, skill);
            player.Tell(fired);
            var told = new PACKET_NTF_SKILL_FIRE
            {
                object_id = player.ObjectId,
                skill_id = skill,
                ability_id = row.AbilityID,
            };
            told.result_list.AddRange(fired.result_list);
            player.Zone!.Tell(told, except: player);
            _levels.TellVitals(player);
        }
    }
}
