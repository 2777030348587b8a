#nullable enable
namespace Vandor.Client;

// Battle power: one number to compare items by. It is calculated on each call; _dicBattlePower keeps the last results.
public static partial class ConstItem
{
    public static Dictionary<long, int> _dicBattlePower { get; } = [];

    // Equipment may have no second stat.
    static float Weight(int statType) => statType < 1 ? 0 : GExcelTableMgr.CharacterStatTypeTable.GetData(statType)?.PowerWeight ?? 0;

    static int Weighted(float value, int statType) => (int)MathF.Round(value * Weight(statType));

    static int Weighted(float value, STAT_TYPE statType) => Weighted(value, (int)statType);

    public static int GetBattlePowerByItemInfo(ITEM_INFO itemInfo)
    {
        SetBattlePowerByItemInfo(itemInfo);
        return _dicBattlePower.GetValueOrDefault(itemInfo.serial_number);
    }

    /// <summary>The equipped item that this one would replace; null if there is none, or if it is broken and gives nothing.</summary>
    static ITEM_INFO? ReplacedBy(ITEM_INFO itemInfo) =>
        GetItemInfoByEquipmentType(GetEquipmentType(itemInfo.item_id)) is { } worn && !IsBroken(worn) ? worn : null;

    /// <summary>Battle power gained by equipping the item in place of the current one. A broken item counts as 0.</summary>
    public static int GetBattlePowerGain(ITEM_INFO itemInfo) =>
        GetBattlePowerByItemInfo(itemInfo) - (ReplacedBy(itemInfo) is { } worn ? GetBattlePowerByItemInfo(worn) : 0);

    /// <summary>Battle power with the real weight of gems and of relics' options. In the number that players see, gems count by their bare
    /// value and those options not at all, so a weapon with three rubies would seem worse than one that deals less damage.</summary>
    public static int GetStrength(ITEM_INFO itemInfo) =>
        GetBattlePowerByItemInfo(itemInfo)
        + GetGemStatList(itemInfo, null!).Sum(gem => Weighted(gem.value, gem.statType) - (int)gem.value)
        + itemInfo.antique_equipment_option_list.Sum(option => Weighted(option.value, option.stat_type));

    /// <summary>Whether the item can be equipped and is stronger than the equipped one. All comparisons of equipment use this
    /// rule.</summary>
    public static bool IsBetterThanWorn(ITEM_INFO itemInfo) =>
        RowOf(itemInfo) is { } row
        && GetEquipmentType(row) != (int)eEquipmentType.None
        && CheckItemRequirement(row)
        && !IsBroken(itemInfo)
        && !isExpiryItem(itemInfo)
        && GetBattlePowerGain(itemInfo) > 0
        && (ReplacedBy(itemInfo) is not { } worn || GetStrength(itemInfo) > GetStrength(worn));

    /// <summary>The strongest item in the bag for an equipment slot, or null if the equipped one is as strong.</summary>
    public static ITEM_INFO? GetBetterEquipment(eEquipmentType type) =>
        GetItemListByEquipmentType(type).FindAll(IsBetterThanWorn).MaxBy(GetStrength);

    public static void SetBattlePowerByItemInfo(ITEM_INFO itemInfo)
    {
        // Some records contain only the serial number of an item in the bag.
        if (itemInfo.item_id == 0 && (itemInfo = GetItemInfoBySN(itemInfo.serial_number)!) == null)
            return;
        var power = MainPower(itemInfo);
        foreach (var option in itemInfo.equipment_option_list)
            if (GExcelTableMgr.EquipmentOptionTable.TryGetData(option.option_id) is { } row && StatRow(row.StatType) is { } stat)
                power += (int)MathF.Round(stat.PowerWeight * option.value);
        _dicBattlePower[itemInfo.serial_number] = power;
    }

    static int MainPower(ITEM_INFO itemInfo)
    {
        var item = GetItemData(itemInfo);
        switch ((eItemType)(item?.ItemType ?? 0))
        {
            case eItemType.AntiqueEquipment:
                GetEquipmentValue(itemInfo, item!, out var min, out var max);
                return (eEquipmentType)GetEquipmentType(item!) switch
                {
                    eEquipmentType.None => 0,
                    eEquipmentType.Weapon => Weighted(min, STAT_TYPE.MinDamage) + Weighted(max, STAT_TYPE.MaxDamage),
                    eEquipmentType.Necklace or eEquipmentType.Ring or eEquipmentType.Bracelet => Weighted(max, STAT_TYPE.MaxHP),
                    _ => Weighted(max, STAT_TYPE.Armor),
                };
            case eItemType.Equipment when GExcelTableMgr.ItemEquipmentTable.GetData(item!.ItemID) is { } equipment:
                GetEquipmentValue(itemInfo, item, out min, out max);
                var main =
                    equipment.EquipmentType == (int)eEquipmentType.Weapon
                        ? Weighted(min, equipment.MainStatType) + Weighted(max, equipment.MainStatType2)
                        : Weighted(max, equipment.MainStatType);
                // Gem stats are added without a weight.
                return main + GetGemStatList(itemInfo, null!).Sum(line => (int)line.value);
            case eItemType.Mount or eItemType.Pet or eItemType.Wing:
                return
                    GExcelTableMgr.ItemCollectionLevelTable.GetData(item!.ItemID, itemInfo.equipment_level) is { EquipStatType: >= 1 } level
                    ? Weighted(level.EquipStatValue, level.EquipStatType)
                    : 0;
            default:
                return 0;
        }
    }

    public static void RemoveBattlePowerByItemSN(long mSN) => _dicBattlePower.Remove(mSN);

    public static void SetBattlePowerByEquipmentType(int equipmentType)
    {
        foreach (var sn in _dicBattlePower.Keys.ToArray())
            if (GetItemInfoBySN(sn) is { } item && GetEquipmentType(item.item_id) == equipmentType)
                SetBattlePowerByItemInfo(item);
    }

    /// <summary>Forgets the battle power of items that are no longer in the bag.</summary>
    public static void RefreshBattlePowerDic()
    {
        foreach (var sn in _dicBattlePower.Keys.ToArray())
            if (!IsHaveItem(sn))
                _dicBattlePower.Remove(sn);
    }
}

/// <summary>Rules about transformations: battle power, skills and attack range.</summary>
public static partial class ConstChangeform
{
    public const int ChangeformType_HeroChange = 1;

    public static float GetStatPowerWeight_fromStatType(int statType) =>
        GExcelTableMgr.CharacterStatTypeTable.TryGetData(statType)?.PowerWeight ?? 0;

    static float Weight(STAT_TYPE statType) => GetStatPowerWeight_fromStatType((int)statType);

    public static int GetCurrentChangeformBattlePower_fromIdLevel(int collectionId, int level)
    {
        if (GExcelTableMgr.ItemChangeformLevelTable.TryGetData(collectionId, level) is not { } row)
            return 0;
        var suits = IsMatchChangeformAttackRangeType(collectionId, 0)
            ? ConstDataMgr.GetDesignerConfigValue("Changeform_RangeType_Addstat", 0)
            : 1;
        return (int)(
            suits
                * (
                    row.Damage * Weight(STAT_TYPE.Damage)
                    + row.Armor * Weight(STAT_TYPE.Armor)
                    + row.MaxHP * Weight(STAT_TYPE.MaxHP)
                    + row.MaxMP * Weight(STAT_TYPE.MaxMP)
                )
            + row.AtkSpdStatValue * Weight(STAT_TYPE.AttackSpeedRate)
            + row.MovSpdStatValue * Weight(STAT_TYPE.MoveSpeedRate)
        );
    }

    public static List<TData_Skill> SkillsOf(int itemId) =>
        [
            .. (GExcelTableMgr.ItemChangeformSkillTable.TryGetDataListById(itemId) ?? [])
                .Select(static row => GExcelTableMgr.SkillTable.TryGetData(row.SkillID))
                .OfType<TData_Skill>(),
        ];

    /// <summary>Names of the skills that replace the hero's own during a transformation; empty if the hero keeps his own.</summary>
    public static string GetSkillsInstead(int itemId) =>
        GExcelTableMgr.ItemChangeformTable.TryGetData(itemId) is { ChangeformType: not ChangeformType_HeroChange }
            ? string.Join(", ", SkillsOf(itemId).Select(static skill => GetLanguageText(skill.Name)))
            : "";

    /// <summary>Whether the transformation's attack range (melee or ranged) matches the class. Class 0 means my hero's.</summary>
    public static bool IsMatchChangeformAttackRangeType(int itemId, int classId)
    {
        var player = GExcelTableMgr.ClassTable.TryGetData(classId < 1 ? GetCurrentPlayerClassId_Int() : classId);
        var form = GExcelTableMgr.ItemChangeformTable.TryGetData(itemId);
        return player != null && form != null && player.AttackRangeType == form.AttackRangeType;
    }
}
