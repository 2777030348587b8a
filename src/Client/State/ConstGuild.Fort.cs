/*
 * Derives what the fort screens show and allow by comparing the guild's own records with the table
 * rows for buildings, relics and unlocks. Buildings go through Row and IsMet: the row of the next
 * level names the condition, and the guild or another building must meet it. Relic checks work the
 * same way against the workshop or a relic already held. The plunder methods instead read the
 * records of a target guild and combine its stock with the bank's protection and the building's
 * rates. Nothing here changes guild data.
 */
#nullable enable
namespace Vandor.Client;

// Rules for the guild fort: buildings, harvests, relics, raids, and the resources that a war can take.
public static partial class ConstGuild
{
    /// <summary>
    /// Also the first key for the bank's rows in the level table, and compared with
    /// guild_building_type as a number.
    /// </summary>
    public const int GUILD_BUILDING_BANK_ID = 4;
    /// <summary>
    /// Opening colour tag for unmet conditions; the text behind it has to end with "[-]".
    /// </summary>
    const string Unmet = BBC_COLOR_RED;

    /// <summary>
    /// Null when the table has no such level, which the callers use to recognise the highest level.
    /// </summary>
    static TData_GuildBuilding? Row(GUILD_BUILDING_TYPE type, int level) => GExcelTableMgr.GuildBuildingTable.TryGetData((int)type, level);

    // ---- Buildings

    public static eBuildingState GetBuildingState(GUILD_BUILDING_TYPE type)
    {
        var building = GetGuildBuildingInfo(type);
        // Running work goes before any question about levels. The case with both timers must stay
        // first, since each of the single cases would match it too.
        switch (building)
        {
            case { repair_complete_time: > 0, build_complete_time: > 0 }:
                return eBuildingState.BuildAndFix;
            case { repair_complete_time: > 0 }:
                return eBuildingState.Fix;
            case { build_complete_time: > 0 }:
                return eBuildingState.Build;
        }
        // A building that does not exist counts as level 0, so the row of level 1 is checked.
        // Without a next row, an existing building is at its maximum, and a missing one has no
        // state.
        if (Row(type, (building?.guild_building_level ?? 0) + 1) is not { } next)
            return building == null ? eBuildingState.None : eBuildingState.MaxLevel;
        return IsMet(next) ? eBuildingState.BuildPossible : eBuildingState.BuildNotPossible;
    }

    /// <summary>Whether the guild or the required building has the level that the row asks for.</summary>
    static bool IsMet(TData_GuildBuilding row) =>
        row.ConditionType == 0
            ? GetGuildLevel() >= row.ConditionLevel
            : GetGuildBuildingInfo((GUILD_BUILDING_TYPE)row.ConditionType) is { } first && first.guild_building_level >= row.ConditionLevel;

    /// <summary>
    /// Condition type 0 means the guild level; another value is the type of the building required,
    /// whose name is taken from its row at the required level.
    /// </summary>
    public static string GetBuildingCondition(TData_GuildBuilding buildingData) =>
        buildingData.ConditionType == 0
            ? GetLanguageText("Word_GuildLevel") + buildingData.ConditionLevel
            : $"{GetLanguageText(Row((GUILD_BUILDING_TYPE)buildingData.ConditionType, buildingData.ConditionLevel)?.Name)} Lv.{buildingData.ConditionLevel}";

    /// <summary>
    /// Checks the condition of the next level only. Unlike GetBuildingState it ignores running
    /// work, and it is false at the highest level because there is no next row. A negative level is
    /// treated as 0.
    /// </summary>
    public static bool IsBuildingEnoughCondition(GUILD_BUILDING_TYPE type) =>
        Row(type, Math.Max(0, GetGuildBuildingInfo(type)?.guild_building_level ?? 0) + 1) is { } next && IsMet(next);

    public static bool IsHarvest(GUILD_BUILDING_TYPE type)
    {
        // The building must stand at level 1 or higher and must not be under construction or
        // repair.
        if (
            GetGuildBuildingInfo(type) is not { guild_building_level: > 0 }
            || GetBuildingState(type) is eBuildingState.Build or eBuildingState.Fix or eBuildingState.BuildAndFix
        )
            return false;
        long last;
        switch (type)
        {
            case GUILD_BUILDING_TYPE.GUILD_BUILDING_GOLD_FOUNDRY:
                last = GetMyCharInfo()._myCharSpecificInfo._last_guild_gold_harvest_time;
                break;
            case GUILD_BUILDING_TYPE.GUILD_BUILDING_AETHER_REFINERY:
                last = GetMyCharInfo()._myCharSpecificInfo._last_guild_aether_harvest_time;
                break;
            // Only the foundry and the refinery have a harvest time.
            default:
                return false;
        }
        // 0 means never harvested and is ready at once; a negative time is not ready. Otherwise
        // more than a full day must have passed on the server's clock: a harvest at 14:00 is ready
        // again just after 14:00 on the next day.
        return last == 0 || last > 0 && GTimeMgr.CalcDateTime_SVR(last, false).AddDays(1) < GTimeMgr.GetNow_Server();
    }

    /// <summary>Label of a building's first or second value; empty if the building has no such value.</summary>
    public static string GetGuildBuildingValueTitle(GUILD_BUILDING_TYPE type, int valueNum) =>
        GetLanguageText(
            ((int)type, valueNum) switch
            {
                (1, 1) => "UI_Guild_Fort_Build_MaxMember",
                (2, 1) => "UI_Guild_Fort_Build_PlunderProtection",
                (3, 1) => "UI_Guild_Fort_Build_MercenaryGrade",
                (4, 1) => "UI_Guild_Fort_Build_GoldProtection",
                (4, 2) => "UI_Guild_Fort_Build_DarkAetherProtection",
                (5, 1) => "UI_Guild_Fort_Build_GoldOutput",
                (6, 1) => "UI_Guild_Fort_Build_DarkAetherOutput",
                (5 or 6, 2) => "UI_Guild_Fort_Build_HarvestReward",
                (7, 1) => "UI_Guild_Fort_Build_RelicLevels",
                (7, 2) => "UI_Guild_Fort_Build_Recipes",
                (8, 1) => "UI_Guild_Fort_Build_ShopGrade",
                _ => "",
            }
        );

    public static string GetGuildBuildingValue(GUILD_BUILDING_TYPE type, int value, int valueNum)
    {
        var number = GUtilCore.NumberToCommaText(value);
        // The meaning of value depends on the building: for (2, 1) it is in minutes, so 90 becomes
        // 5400 seconds, and for (8, 1) it is the id of a shop. The workshop's entries ignore it
        // and count from the guild's current workshop level; the overload that takes a row counts
        // from the row's level instead, so that levels can be compared.
        return ((int)type, valueNum) switch
        {
            (1 or 4, 1) or (4 or 5 or 6, 2) => number,
            (2, 1) => StringFormatKey("UI_Guild_Fort_PlunderProtection_RemainingTime", ChangeTimeSecToTwoString(value * 60)),
            (3, 1) => StringFormatKey("UI_Guild_Fort_MercenaryGrade_Value", number),
            (5 or 6, 1) => StringFormatKey("UI_Guild_Fort_Build_OutputValue", number),
            (7, 1) => WorkshopLevel > 0 ? StringFormatKey("UI_Guild_Fort_Halidom_Value", CountRelics(WorkshopLevel)) : "",
            (7, 2) => StringFormatKey("UI_Guild_Fort_Craft_Value", CountRecipes(WorkshopLevel)),
            (8, 1) => GetLanguageText(GExcelTableMgr.ShopTable.TryGetData(value)?.Name),
            _ => "",
        };
    }

    /// <summary>Text of a building's first or second value at the row's level, for comparing levels.</summary>
    public static string GetGuildBuildingValue(TData_GuildBuilding row, int valueNum) =>
        ((GUILD_BUILDING_TYPE)row.BuildingType, valueNum) switch
        {
            (GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP, 1) => GUtilCore.NumberToCommaText(CountRelics(row.BuildingLevel)),
            (GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP, 2) => GUtilCore.NumberToCommaText(CountRecipes(row.BuildingLevel)),
            var (type, _) => GetGuildBuildingValue(type, valueNum == 1 ? row.Value : row.Value2, valueNum),
        };

    /// <summary>
    /// 0 without a workshop. CountRelics then still counts enhancing relics, which depend on the
    /// relics held, and CountRecipes still counts recipes tied to another building if that unlock
    /// is met.
    /// </summary>
    static int WorkshopLevel => GetGuildBuildingInfo(GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP)?.guild_building_level ?? 0;

    /// <summary>Number of relic levels that the guild can make with a workshop of this level.</summary>
    static int CountRelics(int workshopLevel) =>
        GExcelTableMgr.GuildHalidom.arrayData.Count(row =>
            (eGuildHaildomType)row.HalidomType switch
            {
                eGuildHaildomType.Ancient => row.WorkshopLevel != 0 && row.WorkshopLevel <= workshopLevel,
                eGuildHaildomType.Enhance => row.ConditionHalidomLevel != 0
                    && GetHalidomInfo(row.ConditionHalidomID) is { } first
                    && row.ConditionHalidomLevel <= first.guild_halidom_level,
                _ => false,
            }
        );

    /// <summary>Number of guild recipes that are unlocked with a workshop of this level.</summary>
    static int CountRecipes(int workshopLevel) =>
        GExcelTableMgr.CraftRecipeTable.arrayData.Count(row =>
            row.CraftType == (int)eCraftType.Guild
            && GExcelTableMgr.GuildUnlock.TryGetData((int)eGuildUnlockContentsType.GuildCraft, row.CraftRecipeID) is { } unlock
            && (
                unlock.BuildingType == (int)GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP
                    ? unlock.BuildingLevel <= workshopLevel
                    : IsGuildUnlock(unlock)
            )
        );

    // ---- Relics

    public static GUILD_HALIDOM_INFO? GetHalidomInfo(int HalidomID) =>
        GetMyGuildInfo().guild_halidom_info_list.Find(relic => relic.guild_halidom_id == HalidomID);

    /// <summary>
    /// Read from the row of level 1, so a relic's type must be the same on all levels. A missing
    /// row gives None.
    /// </summary>
    public static eGuildHaildomType GetGuildHalidomType(int halidomID) => (eGuildHaildomType)(Relic(halidomID, 1)?.HalidomType ?? 0);

    /// <summary>
    /// The ids come from a list that has already required a first row for each, which is why the
    /// lookup is marked as not null.
    /// </summary>
    public static Dictionary<int, List<TData_GuildHalidom>>? GetEnhanceGuildHalidomDIc(eGuildHaildomCategory category) =>
        GetEnhanceGuildHalidomIDList(category).ToDictionary(id => id, id => GExcelTableMgr.GuildHalidom.TryGetDataListById(id)!);

    /// <summary>
    /// The table has several rows for a relic, so ids are made distinct first. Only the first row
    /// decides on type and category, and the list pattern rejects a missing or empty group.
    /// </summary>
    public static List<int> GetEnhanceGuildHalidomIDList(eGuildHaildomCategory category) =>
        [
            .. GExcelTableMgr
                .GuildHalidom.arrayData.Select(row => row.HalidomID)
                .Distinct()
                .Where(id =>
                    GExcelTableMgr.GuildHalidom.TryGetDataListById(id) is [var first, ..]
                    && first.HalidomType == (int)eGuildHaildomType.Enhance
                    && first.ConditionHalidomID == (int)category
                ),
        ];

    public static string GetGuildHalidomCondition(TData_GuildHalidom guildHalidomData)
    {
        var text = (eGuildHaildomType)guildHalidomData.HalidomType switch
        {
            eGuildHaildomType.Ancient => $"{GetLanguageText("UI_Guild_Fort_Workshop")} Lv.{guildHalidomData.WorkshopLevel}",
            eGuildHaildomType.Enhance =>
                $"{GetLanguageText(Relic(guildHalidomData.ConditionHalidomID, guildHalidomData.ConditionHalidomLevel)?.Name)} Lv.{guildHalidomData.ConditionHalidomLevel}",
            _ => "",
        };
        // An unmet condition is wrapped in the colour tag. A type other than Ancient or Enhance
        // never counts as met, so its empty text is wrapped as well.
        return IsGuildHalidomCondition(guildHalidomData) ? text : $"{Unmet}{text}[-]";
    }

    /// <summary>
    /// The workshop or the earlier relic must exist in the guild's records; a missing one fails
    /// even if the required level is 0.
    /// </summary>
    public static bool IsGuildHalidomCondition(TData_GuildHalidom guildHalidomData) =>
        (eGuildHaildomType)guildHalidomData.HalidomType switch
        {
            eGuildHaildomType.Ancient => GetGuildBuildingInfo(GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP) is { } workshop
                && workshop.guild_building_level >= guildHalidomData.WorkshopLevel,
            eGuildHaildomType.Enhance => GetHalidomInfo(guildHalidomData.ConditionHalidomID) is { } first
                && first.guild_halidom_level >= guildHalidomData.ConditionHalidomLevel,
            _ => false,
        };

    /// <summary>
    /// The guild must hold the relic at level 1 or higher, and the cooldown since this character's
    /// last purchase must be over. Without a purchase on record the wait is 0.
    /// </summary>
    public static bool IsPossibleBuyGuildHalidomBuff(int halidomID) =>
        GetHalidomInfo(halidomID) is { guild_halidom_level: > 0 } && BlessingRests(halidomID) <= 0;

    /// <summary>Seconds until the relic's blessing can be bought again; 0 or less if it can be bought now.</summary>
    public static double BlessingRests(int halidomID) =>
        GetMyCharInfo()._lastBuyTimeGuildHalidomBuffList.Find(entry => entry.halidom_id == halidomID) is { } last
            ? GTimeMgr.SecondsUntil(last.last_time + (int)ConstDataMgr.GetDesignerConfigValue("Guild_Halidom_CooldownTime", 0f))
            : 0;

    // ---- Raids

    static GUILD_RAID_INFO? OpenRaid => GetMyGuildInfo().guild_raid_info_list.Find(raid => raid.serial_number > 0);

    /// <summary>
    /// A raid is open when its serial number is above 0. This check and the two getters for its
    /// zone and character all use the first such raid in the list, so they describe the same one.
    /// </summary>
    public static bool IsOpenGuildRaidNow() => OpenRaid != null;

    /// <summary>The guild's record of a raid, whether the raid is open or not.</summary>
    public static GUILD_RAID_INFO? GetOpenGuildRaidInfo(int zoneId) =>
        GetMyGuildInfo().guild_raid_info_list.Find(raid => raid.zone_id == zoneId);

    /// <summary>
    /// 0 means that no raid is open.
    /// </summary>
    public static int GetOpenGuildRaidID() => OpenRaid?.zone_id ?? 0;

    public static long GetOpenGuildRaidCharID() => OpenRaid?.char_id ?? 0;

    // ---- War plunder

    public static int GetBankBuildingLevel(GUILD_WARFARE_CONDITION_INFO info) =>
        info.guild_building_info_list.Find(building => (int)building.guild_building_type == GUILD_BUILDING_BANK_ID)?.guild_building_level
        ?? 1;

    /// <summary>
    /// The bank row may be null in spite of the mark; Plunder tests for it and then returns 0 for
    /// both resources.
    /// </summary>
    public static long GetGuildGold_FromBuilding(GUILD_WARFARE_CONDITION_INFO targetInfo, int buildingType, int level) =>
        Plunder(targetInfo, GetBankLevelRow(level)!, buildingType, level).Gold;

    public static long GetGuildDarkAether_FromBuilding(GUILD_WARFARE_CONDITION_INFO targetInfo, int buildingType, int level) =>
        Plunder(targetInfo, GetBankLevelRow(level)!, buildingType, level).DarkAether;

    /// <summary>
    /// In this row Value is the protected amount of gold and Value2 that of dark aether.
    /// </summary>
    static TData_GuildBuildingLevel? GetBankLevelRow(int level) =>
        GExcelTableMgr.GuildBuildingLevelTable.TryGetData(GUILD_BUILDING_BANK_ID, level);

    /// <summary>Resources taken by destroying a building: its share of what waits for the harvest and of what exceeds the bank's
    /// protection.</summary>
    static (long Gold, long DarkAether) Plunder(
        GUILD_WARFARE_CONDITION_INFO target,
        TData_GuildBuildingLevel bank,
        int buildingType,
        int level
    )
    {
        // Nothing is taken if the bank row, the target's stock, the building's level row or its
        // main row is missing.
        if (
            bank == null
            || target.guild_currency_info is not { } stock
            || !GExcelTableMgr.GuildBuildingLevelTable.IsValidData(buildingType, level)
            || GExcelTableMgr.GuildBuildingMainTable.TryGetData(buildingType) is not { } main
        )
            return default;
        return (
            Part(main.GuildGoldPillageRate, stock.guild_gold_harvest_amount, stock.guild_gold, bank.Value),
            Part(main.DarkAetherPillageRate, stock.guild_aether_harvest_amount, stock.guild_dark_aether, bank.Value2)
        );

        // Stock below the protection counts as 0 and must not reduce the waiting harvest. At a
        // rate of 0.25, with 100 waiting, 1500 held and 1000 protected, the part is 0.25 * (100 +
        // 500) = 150; with 800 held it is 25. Fractions are rounded up, so 25.25 becomes 26.
        static long Part(float rate, long waiting, long held, long safe) =>
            (long)MathF.Ceiling(rate * (waiting + Math.Max(0, held - safe)));
    }
}

/// <summary>
/// Build, Fix and BuildAndFix mean work in progress, while BuildPossible and BuildNotPossible tell
/// whether the next level's condition is met.
/// </summary>
public enum eBuildingState
{
    None,
    BuildNotPossible,
    BuildPossible,
    Build,
    Fix,
    BuildAndFix,
    MaxLevel,
}

/// <summary>
/// Compared with the CraftType column of the recipes, where guild recipes have the value 4; the
/// order must not change.
/// </summary>
public enum eCraftType
{
    None,
    Craft,
    QualityUp,
    TierUp,
    Guild,
}

/// <summary>
/// Follows the numbers of the ConditionType column as IsMet reads them: 0 is the guild level, and
/// GuildBankLevel is 4 like GUILD_BUILDING_BANK_ID.
/// </summary>
public enum eGuildBuildUpConditionType
{
    GuildLevel,
    GuildHallLevel,
    GuildGuardianTowerLevel,
    GuildBarrackLevel,
    GuildBankLevel,
    GuildGoldFoundryLevel,
    GuildAetherRefineryLevel,
    GuildWorkshopLevel,
    GuildTradingPostLevel,
}

/// <summary>
/// The number doubles as a relic id: a relic belongs to the category whose number its first row
/// names in ConditionHalidomID.
/// </summary>
public enum eGuildHaildomCategory
{
    None,
    Attack,
    Defence,
    Survive,
    Skill,
}

/// <summary>
/// Cast from the HalidomType column. Ancient relics depend on the workshop's level, enhancing ones
/// on the level of another relic.
/// </summary>
public enum eGuildHaildomType
{
    None,
    Ancient,
    Enhance,
}
