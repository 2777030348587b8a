/*
 * Works out what a character can take and deal, and keeps the player's current values within it.
 * Strength sums up class, level, worn gear, elixirs, companions and buffs; Calculate stores the
 * result in the player, and PowerOf turns it into one number. StatsOf and Recover read the stored
 * values, so a change to any of those sources shows only after Calculate has run. GainExperience
 * calls it after a new level, before it refills the player and teaches him skills.
 */
namespace Vandor.LocalServer;

// What a character can take and deal, from level, class and what he wears; and how he grows.
public sealed partial class GameServer
{
    /// <summary>
    /// The index is the class id, so 0 holds an empty entry and an id above 4 would throw. Each
    /// pair is the value at level 1 and what a further level adds: class 1 at level 10 has 170 + 27
    /// * 9 = 413 health.
    /// </summary>
    static readonly (float Health, float HealthUp, float Mana, float ManaUp, float Damage, float DamageUp)[] Nature =
    [
        default,
        (170, 27, 90, 8, 11, 3.1f),
        (120, 20, 150, 14, 13, 3.7f),
        (210, 33, 70, 6, 14, 3.5f),
        (140, 22, 110, 10, 12, 3.3f),
    ];

    /// <summary>
    /// Without this row in the table the rate is 0, and enchanting adds nothing to gear.
    /// </summary>
    float EnchantRate =>
        Tables.DesignerConfigTable.arrayData.FirstOrDefault(row => row.Name == "EnchantLevel_MainStatBonusRate")?.Value ?? 0;

    (float Health, float Mana, float Damage, float Armor) Strength(Character character)
    {
        var nature = Nature[character.Class];
        var up = character.Level - 1;
        var (health, mana, damage, armor) = (
            nature.Health + nature.HealthUp * up,
            nature.Mana + nature.ManaUp * up,
            nature.Damage + nature.DamageUp * up,
            2f + up
        );
        // Rates are added to each other and applied once at the end, to the sum of all flat
        // values. Two bonuses of 0.1 give 1.2 and not 1.21, and it doesn't matter which source is
        // added first.
        var (healthRate, manaRate, damageRate, armorRate) = (1f, 1f, 1f, 1f);
        // Only what has a slot above 0 and a row of equipment counts. The value is rounded down
        // for each item: 25 with enchant 3 at a rate of 0.05 gives 28.75, so 28.
        foreach (var item in character.Items)
            if (item.Slot > 0 && Tables.ItemEquipmentTable.TryGetData(item.Item) is { } equipment)
                Add((STAT_TYPE)equipment.MainStatType, MathF.Floor(equipment.MainStatValue * (1 + item.Enchant * EnchantRate)));
        foreach (var (type, value) in character.Elixirs)
            Add((STAT_TYPE)type, value);
        AddCompanions(character, Add);
        AddBuffs(character, Add);
        return (health * healthRate, mana * manaRate, damage * damageRate, armor * armorRate);

        // Changes the sums of the enclosing method directly, which is why it can be handed on to
        // the companions and buffs. Stat types that aren't named here are ignored.
        void Add(STAT_TYPE type, float value)
        {
            switch (type)
            {
                case STAT_TYPE.Damage:
                    damage += value;
                    break;
                case STAT_TYPE.Armor:
                    armor += value;
                    break;
                case STAT_TYPE.MaxHP:
                    health += value;
                    break;
                case STAT_TYPE.MaxMP:
                    mana += value;
                    break;
                case STAT_TYPE.DamageRate:
                    damageRate += value;
                    break;
                case STAT_TYPE.ArmorRate:
                    armorRate += value;
                    break;
                case STAT_TYPE.HPRate:
                    healthRate += value;
                    break;
                case STAT_TYPE.MPRate:
                    manaRate += value;
                    break;
            }
        }
    }

    /// <summary>
    /// Needs a player with a character. Health and mana are only cut to the new maximum, never
    /// raised, so stronger gear gives room that has to be filled by recovery.
    /// </summary>
    void Calculate(Player player)
    {
        (player.MaxHealth, player.MaxMana, player.Damage, player.Armor) = Strength(player.Character!);
        player.Health = Math.Min(player.Health, player.MaxHealth);
        player.Mana = Math.Min(player.Mana, player.MaxMana);
    }

    /// <summary>
    /// Takes the character and not the player, so it also works for one who isn't in the world.
    /// Class 1 at level 1 with nothing on has 11 * 5 + 2 * 3 + 170 * 0.5 + 90 * 0.3 = 173.
    /// </summary>
    int PowerOf(Character character)
    {
        var (health, mana, damage, armor) = Strength(character);
        return (int)(damage * 5 + armor * 3 + health * 0.5f + mana * 0.3f);
    }

    static STAT_INFO Stat(STAT_TYPE type, float value) => new() { stat_type = type, value = value };

    List<STAT_INFO> StatsOf(Player player)
    {
        var row = Tables.ClassTable.TryGetData(player.Character!.Class)!;
        // Damage is shown as a span of 15 percent to both sides. The battle power is worked out
        // anew from the character, while health, mana, damage and armor are the values stored by
        // Calculate.
        return
        [
            Stat(STAT_TYPE.HP, player.Health),
            Stat(STAT_TYPE.MP, player.Mana),
            Stat(STAT_TYPE.Rage, player.Rage),
            Stat(STAT_TYPE.MaxHP, player.MaxHealth),
            Stat(STAT_TYPE.MaxMP, player.MaxMana),
            Stat(STAT_TYPE.MaxRage, 100),
            Stat(STAT_TYPE.Damage, player.Damage),
            Stat(STAT_TYPE.MinDamage, player.Damage * 0.85f),
            Stat(STAT_TYPE.MaxDamage, player.Damage * 1.15f),
            Stat(STAT_TYPE.Armor, player.Armor),
            Stat(STAT_TYPE.MoveSpeed, row.MoveSpeed),
            Stat(STAT_TYPE.FixedMoveSpeed, CarriedSpeed(player.Character, row.RushSpeed)),
            .. Haste(player.Character),
            Stat(STAT_TYPE.CriticalHitChance, 0.08f),
            Stat(STAT_TYPE.HitChance, 0.97f),
            Stat(STAT_TYPE.BattlePower, PowerOf(player.Character)),
        ];
    }

    /// <summary>
    /// He himself gets all three values, the others in his zone only his health. That is taken as
    /// the first of the list, so HP has to stay in front.
    /// </summary>
    void TellVitals(Player player)
    {
        List<STAT_INFO> stats = [Stat(STAT_TYPE.HP, player.Health), Stat(STAT_TYPE.MP, player.Mana), Stat(STAT_TYPE.Rage, player.Rage)];
        player.Tell(MessageType.packet_ack_char_stat, new PACKET_ACK_CHAR_STAT { stat_list = { stats } });
        player.Zone!.Tell(
            MessageType.packet_ntf_object_stat,
            new PACKET_NTF_OBJECT_STAT { object_id = player.ObjectId, stat_list = { stats[0] } },
            except: player
        );
    }

    void Recover(Player player)
    {
        if (player.Dead || !player.Sees)
            return;
        // True only in the step in which the clock passes a full second: with a step of 0.05, a
        // Now of 12.02 compares 12 with 11. The rates below are therefore for one second.
        var second = (int)Now != (int)(Now - Step);
        if (!second)
            return;
        EndBuffs(player);
        EndShape(player);
        // Calm begins when the last fight is more than 6 seconds past. With 1000 health he then
        // gains 50 a second instead of 3, and only then does his rage fall.
        var calm = Now - player.FoughtAt > 6;
        var before = (player.Health, player.Mana, player.Rage);
        player.Health = Math.Min(player.MaxHealth, player.Health + player.MaxHealth * (calm ? 0.05f : 0.003f));
        player.Mana = Math.Min(player.MaxMana, player.Mana + player.MaxMana * (calm ? 0.06f : 0.02f));
        if (calm)
            player.Rage = Math.Max(0, player.Rage - 4);
        // Someone who is full and without rage changes nothing, and so causes no packets.
        if (before != (player.Health, player.Mana, player.Rage))
            TellVitals(player);
    }

    /// <summary>Experience, with all that a new level brings.</summary>
    public void GainExperience(Player player, long gained)
    {
        var character = player.Character!;
        var level = character.Level;
        character.Experience += gained;
        // Experience counts from the start of the current level, and one gain can bring several
        // levels: if levels 1 and 2 need 100 and 150, then 270 from zero leads to level 3 with 20
        // left. At the last level there is no next row, so the loop stops and experience just adds
        // up.
        while (
            Tables.PlayerCharacterLevelTable.TryGetData(character.Level) is { RequireExp: > 0 } row
            && character.Experience >= row.RequireExp
            && Tables.PlayerCharacterLevelTable.IsValidData(character.Level + 1)
        )
        {
            character.Experience -= row.RequireExp;
            character.Level++;
        }
        // Sent even without a new level, for the experience has changed.
        player.Tell(MessageType.packet_ack_char_grade, new PACKET_ACK_CHAR_GRADE { grade_info = GradeOf(character) });
        if (level == character.Level)
            return;
        // Has to come before the refill, which takes the new maximums.
        Calculate(player);
        (player.Health, player.Mana) = (player.MaxHealth, player.MaxMana);
        player.Tell(MessageType.packet_ack_char_stat, new PACKET_ACK_CHAR_STAT { stat_list = { StatsOf(player) } });
        player.Zone!.Tell(
            MessageType.packet_ntf_object_grade,
            new PACKET_NTF_OBJECT_GRADE { object_id = player.ObjectId, grade_info = GradeOf(character) },
            except: player
        );
        LearnNew(player);
    }

    /// <summary>Skills that come by themselves with a level.</summary>
    void LearnNew(Player player)
    {
        var character = player.Character!;
        var learned = new PACKET_ACK_SKILL_INIT();
        // TryAdd leaves a known skill at its level and adds a missing one at 1, so calling this
        // again does no harm.
        foreach (var row in Tables.ClassSkillTable.arrayData)
            if (row.ClassID == character.Class && row.LearnSkillLevel <= character.Level && character.Skills.TryAdd(row.SkillID, 1))
                learned.skill_info.Add(new SKILL_INFO { skill_id = row.SkillID, skill_level = 1 });
        if (learned.skill_info.Count == 0)
            return;
        // What was gathered so far only showed whether anything is new. The packet itself carries
        // the whole list of skills.
        learned.skill_info.Clear();
        learned.skill_info.AddRange(character.Skills.Select(skill => new SKILL_INFO { skill_id = skill.Key, skill_level = skill.Value }));
        learned.stat_info.AddRange(StatsOf(player));
        player.Tell(MessageType.packet_ack_skill_init, learned);
    }
}
