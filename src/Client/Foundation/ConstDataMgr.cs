/*
 * Looks up settings from the designers' table by name and keeps frequently named ones in static
 * fields. InitAndLoadValue builds the dictionary from the loaded table and then fills the fields
 * through Cache. All lookups go through Find, which returns null for a missing name, so that the
 * two public getters fall back to the caller's default. ResetStatics drops the dictionary and puts
 * the fields back to their defaults.
 */
namespace Vandor.Client;

/// <summary>The designers' settings by name. Each caller passes the default for a missing setting.</summary>
public static partial class ConstDataMgr
{
    public static bool mEnableUIInputBlocking;
    public static float mGuildBuilding_Resource_1Status_HPRate,
        mGuildBuilding_Resource_2Status_HPRate;
    public static float mEnchantLevel_MainStatBonusRate,
        mEnchantLevel_MainStatBonusRate_Over_Lv30;
    public static float mForgeLevel_EquipmentLevel_EvaluateRate,
        mEquipmentLevel_ItemLevel_EvaluateRate;
    public static float mGem_SameSockBonusRate,
        mLoadMissionRequestDelayTime,
        mEnchant_Hammer_Blessed;
    public static int mDayStartTime,
        mBugReport;
    /// <summary>
    /// Null means that the settings aren't loaded yet, which Find treats differently from a missing
    /// name.
    /// </summary>
    static Dictionary<string, TData_DesignerConfig> mDicDesignerConfig;

    static void ResetStatics()
    {
        // Must be cleared before Cache runs, so that each field gets its default, such as 0.9 for
        // the first HP rate, and not the old table value.
        mDicDesignerConfig = null;
        _currentZoneInfo = new();
        Cache();
    }

    public static int _bugReport => mBugReport;
    public static CurrentZoneInfo _currentZoneInfo { get; private set; } = new();

    /// <summary>
    /// Starts with a new dictionary, so loading again doesn't report every name as a duplicate. If
    /// a name occurs twice, the first row wins and the second is only logged.
    /// </summary>
    public static void InitDictionary()
    {
        mDicDesignerConfig = [];
        foreach (var row in GExcelTableMgr.DesignerConfigTable.dicData.Values)
            if (!mDicDesignerConfig.TryAdd(row.Name, row))
                GLog.LogError("Two designer values are named " + row.Name);
    }

    /// <summary>Called once all tables are loaded.</summary>
    public static void InitAndLoadValue()
    {
        // Cache reads from this dictionary, so the order matters.
        InitDictionary();
        Cache();
        CameraConfig.Load();
        GLog.TestLog("BugReport:" + mBugReport);
    }

    /// <summary>
    /// The fields are copies and follow a change of the table only when this runs again. Some
    /// setting names differ from the field names, so search for both when renaming.
    /// </summary>
    static void Cache()
    {
        mGuildBuilding_Resource_1Status_HPRate = GetDesignerConfigValue("GuildBuilding_Resource_1Status_HPRate", 0.9f);
        mGuildBuilding_Resource_2Status_HPRate = GetDesignerConfigValue("GuildBuilding_Resource_2Status_HPRate", 0.5f);
        mEnchantLevel_MainStatBonusRate = GetDesignerConfigValue("EnchantLevel_MainStatBonusRate", 0);
        mEnchantLevel_MainStatBonusRate_Over_Lv30 = GetDesignerConfigValue("EnchantLevel_MainStatBonusRate_30_Over", 0);
        mForgeLevel_EquipmentLevel_EvaluateRate = GetDesignerConfigValue("ForgeLevel_EquipmentLevel_EvaluateRate", 0);
        mGem_SameSockBonusRate = GetDesignerConfigValue("Gem_SameSocketStatBonus", 0);
        mEquipmentLevel_ItemLevel_EvaluateRate = GetDesignerConfigValue("EquipmentLevel_ItemLevel_EvaluateRate", 0);
        mLoadMissionRequestDelayTime = GetDesignerConfigValue("LoadMissionRequestDelayTime", 0);
        mEnchant_Hammer_Blessed = GetDesignerConfigValue("Enchant_SubMaterial_ItemID", 0);
        // Any value other than 0 switches this on.
        mEnableUIInputBlocking = GetDesignerConfigValue("StopOperation_InPreparation", 0) != 0;
        // The cast cuts off decimals: 5.9 becomes 5.
        mDayStartTime = (int)GetDesignerConfigValue("System_DayStartTime", 0);
        mBugReport = (int)GetDesignerConfigValue("BugReport", 0);
    }

    /// <summary>
    /// The default applies only if the row is missing. A row with the value 0 returns 0.
    /// </summary>
    public static float GetDesignerConfigValue(string nameKey, float defaultValue) =>
        Find(nameKey, defaultValue) is { } row ? row.Value : defaultValue;

    /// <summary>
    /// Reads LongValue instead of Value, so the caller has to know which of the two the setting
    /// uses.
    /// </summary>
    public static long GetDesignerConfigLongValue(string nameKey, long defaultValue) =>
        Find(nameKey, defaultValue) is { } row ? row.LongValue : defaultValue;

    /// <summary>
    /// defaultValue serves only the log text; the callers apply it themselves when they get null.
    /// </summary>
    static TData_DesignerConfig Find(string nameKey, object defaultValue)
    {
        // Before loading, lookups fail without a log entry, so ResetStatics can run Cache without
        // an error line for each setting.
        if (mDicDesignerConfig == null)
            return null;
        if (mDicDesignerConfig.TryGetValue(nameKey, out var row))
            return row;
        GLog.Log($"======(!) ERROR FUNC Param : DesignerConfigFind({nameKey}, {defaultValue})");
        return null;
    }
}
