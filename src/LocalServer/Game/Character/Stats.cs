using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: the stats of each hero, summed up from all sources. Attacks, battle power and the client's display use them. A
/// feature adds its share in <see cref="Feature.Strengthen"/>. Code that changes such a share must call Calculate(player) and send
/// StatsOf(player), or do both with TellStrength(player).</summary>
sealed class Stats : Feature
{
    readonly Companions _companions = null!;

    public static readonly (float Health, float HealthUp, float Mana, float ManaUp, float Damage, float DamageUp)[] Nature =
    [
        default,
        (190, 27, 90, 8, 14, 3.6f),
        (120, 20, 150, 14, 13, 3.7f),
        (210, 33, 70, 6, 14, 3.5f),
        (140, 22, 110, 10, 12, 3.3f),
    ];

    /// <summary>A weapon's lowest and highest damage, as shares of its mean.</summary>
    const float Weakest = 0.85f,
        Strongest = 1.15f;

    public Strength StrengthOf(Character character)
    {
        var sum = new Strength();
        foreach (var feature in Server.All)
            feature.Strengthen(character, sum);
        var power = PowerOf(sum);
        sum.PutOn();
        sum[STAT_TYPE.MaxHP] *= 1 + sum[STAT_TYPE.HPRate];
        sum[STAT_TYPE.MaxMP] *= 1 + sum[STAT_TYPE.MPRate];
        sum[STAT_TYPE.Damage] *= 1 + sum[STAT_TYPE.DamageRate];
        sum[STAT_TYPE.Armor] *= 1 + sum[STAT_TYPE.ArmorRate];
        sum[STAT_TYPE.BattlePower] = power;
        sum[STAT_TYPE.MinDamage] = sum[STAT_TYPE.Damage] * Weakest;
        sum[STAT_TYPE.MaxDamage] = sum[STAT_TYPE.Damage] * Strongest;
        for (var stat = STAT_TYPE.HitRating; stat <= STAT_TYPE.PvpResist; stat++)
            if (IsRating(stat))
                sum.Add(stat, RatingBase(character.Level));
        return sum;
    }

    /// <summary>Battle power of a hero. Each item counts exactly the power that the client shows for it, so that changing gear changes the
    /// total by that amount.</summary>
    float PowerOf(Strength sum)
    {
        var power = 0f;
        foreach (var row in Tables.CharacterStatTypeTable.arrayData)
            if (row.Index < (int)STAT_TYPE.MaxStat && (STAT_TYPE)row.Index is not (STAT_TYPE.MinDamage or STAT_TYPE.MaxDamage))
                power += sum[(STAT_TYPE)row.Index] * row.PowerWeight;
        return MathF.Floor(power) + sum.GearPower;
    }

    public int Weighted(float value, int stat) =>
        (int)MathF.Round(value * (Tables.CharacterStatTypeTable.TryGetData(stat)?.PowerWeight ?? 0));

    public int PowerOf(Character character) => (int)StrengthOf(character)[STAT_TYPE.BattlePower];

    // ---- Ratings

    static bool IsRating(STAT_TYPE stat) =>
        stat is >= STAT_TYPE.HitRating and <= STAT_TYPE.PvpPower or >= STAT_TYPE.DodgeRating and <= STAT_TYPE.PvpResist;

    /// <summary>The average rating at a level, which neither helps nor harms.</summary>
    float RatingBase(int level) => Setting("CommonStatCaculate_BaseValue") * Growing(level);

    float Growing(int level) => (Setting("CommonStatCaculate_LinearCoefficient") * level + 1) * MathF.Pow(1.0002f, level);

    /// <summary>A rating as a factor at the hero's level, as the client shows it; 1 is average.</summary>
    public float Share(Player player, STAT_TYPE stat) => Share(stat, player.Stats[stat], player.Character!.Level);

    /// <summary>A monster's rating as a factor. Its table row only has the difference from the average of its level.</summary>
    public float Share(Monster monster, STAT_TYPE stat) =>
        Share(
            stat,
            RatingBase(monster.Row.Level) + (Array.Find(MonsterStats, column => column.Stat == stat).ValueOf?.Invoke(monster.Row) ?? 0),
            monster.Row.Level
        );

    /// <summary>Chance to hit this target. Accuracy above the average, which the client shows as 100%, makes up for what the target dodges.</summary>
    public float Aim(Player player, Creature foe)
    {
        const float usual = 0.97f;
        var (value, middle) = (player.Stats[STAT_TYPE.HitRating], RatingBase(player.Character!.Level));
        return usual * Math.Min(1, 2 * value / (value + middle) * (1 - Share(foe, STAT_TYPE.DodgeRating)));
    }

    static readonly (STAT_TYPE Stat, Func<TData_EntityMonster, int> ValueOf)[] MonsterStats = StatColumns<TData_EntityMonster>();

    public float Share(Creature creature, STAT_TYPE stat) =>
        creature is Monster monster ? Share(monster, stat) : Share((Player)creature, stat);

    float Share(STAT_TYPE stat, float value, int level)
    {
        var middle = RatingBase(level);
        return stat switch
        {
            STAT_TYPE.HitRating => Math.Clamp(2 * value / (value + middle), 0, 1),
            STAT_TYPE.CriticalHitRating => Math.Clamp(MathF.Pow(value / (value + middle), 4), 0, 1),
            STAT_TYPE.CriticalHitPower => Math.Clamp(4 * value / (value + middle), 1.5f, 4),
            STAT_TYPE.BasicAttackPower or STAT_TYPE.SkillPower or STAT_TYPE.PvpPower => Math.Clamp(2 * value / (value + middle), 0.5f, 2),
            >= STAT_TYPE.PhysicalPower and <= STAT_TYPE.LightPower => Math.Clamp(3 * value / (value + 2 * middle), 0.33f, 3),
            STAT_TYPE.Armor => Math.Clamp(value / (value + Setting("CommonStatCaculate_ArmorValue") * Growing(level)), 0, 1),
            STAT_TYPE.DodgeRating => Math.Clamp(1 - 2 * middle / (value + middle), 0, 1),
            STAT_TYPE.CriticalHitDodgeRating => Math.Clamp(MathF.Pow(middle / (value + middle), 4), 0, 1),
            STAT_TYPE.CriticalHitResist => Math.Clamp(4 * middle / (value + middle), 1.5f, 4),
            STAT_TYPE.BasicAttackResist or STAT_TYPE.SkillResist or STAT_TYPE.PvpResist => Math.Clamp(
                2 * middle / (value + middle),
                0.5f,
                2
            ),
            >= STAT_TYPE.PhysicalResist and <= STAT_TYPE.LightResist => Math.Clamp(3 * middle / (2 * value + middle), 0.33f, 3),
            STAT_TYPE.MPCostReduction => Math.Clamp(value / (value + middle), 0, 1),
            _ => 0,
        };
    }

    // ---- Basic stats of every hero

    public override void Strengthen(Character character, Strength sum)
    {
        AddNature(character, sum);
        AddRank(character, sum);
        foreach (var (stat, value) in character.Elixirs)
            sum.Add(stat, value);
    }

    static void AddNature(Character character, Strength sum)
    {
        var (nature, up) = (Nature[character.Class], character.Level - 1);
        sum.Add(STAT_TYPE.MaxHP, nature.Health + nature.HealthUp * up);
        sum.Add(STAT_TYPE.MaxMP, nature.Mana + nature.ManaUp * up);
        sum.Add(STAT_TYPE.Damage, nature.Damage + nature.DamageUp * up);
        sum.Add(STAT_TYPE.Armor, 2 + up);
    }

    void AddRank(Character character, Strength sum)
    {
        if (
            Tables.PlayerCharacterLevelTable.TryGetData(character.Level) is not { } level
            || Tables.ClassRankStatTable.TryGetData(character.Class, level.Rank) is not { } rank
        )
            return;
        foreach (var (stat, valueOf) in RankStats)
            sum.Add(stat, valueOf(rank));
    }

    static readonly (STAT_TYPE Stat, Func<TData_ClassRankStat, int> ValueOf)[] RankStats = StatColumns<TData_ClassRankStat>();

    /// <summary>The columns of a table that are named like stats.</summary>
    public static (STAT_TYPE Stat, Func<TRow, int> ValueOf)[] StatColumns<TRow>() =>
        [
            .. typeof(TRow)
                .GetProperties()
                .Where(column => column.PropertyType == typeof(int) && Enum.TryParse<STAT_TYPE>(column.Name, out _))
                .Select(column => (Enum.Parse<STAT_TYPE>(column.Name), column.GetMethod!.CreateDelegate<Func<TRow, int>>())),
        ];

    // ---- Sending stats

    public void Calculate(Player player)
    {
        var before = player.MaxHealth;
        player.Stats = StrengthOf(player.Character!);
        player.MaxHealth = player.Stats[STAT_TYPE.MaxHP];
        player.Health = Math.Min(player.Health, player.MaxHealth);
        player.Mana = Math.Min(player.Mana, player.MaxMana);
        // Other players see his health as a share of this maximum.
        if (player.MaxHealth != before && player.Sees)
            player.Zone?.Tell(
                new PACKET_NTF_OBJECT_STAT
                {
                    object_id = player.ObjectId,
                    stat_list = { InfoOf(STAT_TYPE.MaxHP, player.MaxHealth), InfoOf(STAT_TYPE.HP, player.Health) },
                },
                except: player
            );
    }

    public static STAT_INFO InfoOf(STAT_TYPE type, float value) => new() { stat_type = type, value = value };

    public List<STAT_INFO> StatsOf(Player player)
    {
        var row = Tables.ClassTable.TryGetData(player.Character!.Class)!;
        List<STAT_INFO> stats =
        [
            InfoOf(STAT_TYPE.HP, player.Health),
            InfoOf(STAT_TYPE.Shield, Buffs.ShieldOf(player)),
            InfoOf(STAT_TYPE.MP, player.Mana),
            InfoOf(STAT_TYPE.Rage, player.Rage),
            InfoOf(STAT_TYPE.MaxRage, 100),
            InfoOf(STAT_TYPE.MoveSpeed, row.MoveSpeed),
            InfoOf(STAT_TYPE.FixedMoveSpeed, _companions.CarriedSpeed(player.Character, row.RushSpeed)),
            InfoOf(STAT_TYPE.BattlePower, player.Stats[STAT_TYPE.BattlePower]),
        ];
        foreach (var stat in Tables.CharacterStatTypeTable.arrayData)
            if (stat.IsClientUsable == 1 && stat.Index is < (int)STAT_TYPE.MaxStat and not (int)STAT_TYPE.MoveSpeed)
                stats.Add(InfoOf((STAT_TYPE)stat.Index, player.Stats[(STAT_TYPE)stat.Index]));
        return stats;
    }

    public void TellStats(Player player) => player.Tell(new PACKET_ACK_CHAR_STAT { stat_list = { StatsOf(player) } });

    public void TellStrength(Player player)
    {
        Calculate(player);
        TellStats(player);
    }
}

/// <summary>Sum of a hero's stats from all sources.</summary>
public sealed class Strength
{
    readonly float[] _values = new float[(int)STAT_TYPE.MaxStat];

    /// <summary>Stats from gear, kept apart until battle power is calculated, and the battle power that they count for.</summary>
    public Strength? Gear;
    public int GearPower;

    public void PutOn()
    {
        for (var stat = 0; Gear is not null && stat < _values.Length; stat++)
            _values[stat] += Gear._values[stat];
        Gear = null;
    }

    public float this[STAT_TYPE stat]
    {
        get => _values[(int)stat];
        set => _values[(int)stat] = value;
    }

    public void Add(STAT_TYPE stat, float value)
    {
        if (stat is > 0 and < STAT_TYPE.MaxStat)
            _values[(int)stat] += value;
    }

    /// <summary>Adds to a stat by its number in the tables.</summary>
    public void Add(int stat, float value) => Add((STAT_TYPE)stat, value);
}

public partial class Player
{
    public Strength Stats = new();
    public float MaxMana => Stats[STAT_TYPE.MaxMP];
    public float Damage => Stats[STAT_TYPE.Damage];
    public float Armor => Stats[STAT_TYPE.Armor];
}
