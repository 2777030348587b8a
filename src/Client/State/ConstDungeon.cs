/*
 * Classifies zones by looking up their table rows and comparing type columns with the enums below,
 * and derives file names, sprites and texts from the same rows. A zone without a row reads as type
 * 0, None, so the checks built on the row or UI type answer false instead of failing. The enum
 * numbers are compared with table values, so their order is part of the data format. Only the name
 * of the placement file also depends on the hero, through the zone parameter.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules about types of zones. Methods without a zone parameter ask about the current zone.</summary>
public static partial class ConstDungeon
{
    /// <summary>
    /// Read anew on each call, so the answers follow a change of zone.
    /// </summary>
    static int Here => GetCurrentZoneID();

    static TData_Zone? RowOf(int zoneId) => GExcelTableMgr.ZoneTable.TryGetData(zoneId);

    public static bool IsDungeon(int zoneId) => ConstUtil.IsDungeon(zoneId);

    public static eInstanceType GetDungeonInstanceType(int zoneId) =>
        (eInstanceType)(GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId)?.InstanceType ?? 0);

    public static eZoneUIType GetZoneUIType(int zoneId) => (eZoneUIType)(RowOf(zoneId)?.ZoneUIType ?? 0);

    /// <summary>
    /// Looks at the instance type only: plain dungeons start at 2, and other types, including a
    /// zone without a row, at 1.
    /// </summary>
    public static int GetPartyDungeonDefaultDifficulty(int zoneId) => GetDungeonInstanceType(zoneId) == eInstanceType.Dungeon ? 2 : 1;

    public static bool IsEliteDungeon() => IsEliteDungeon(Here);

    public static bool IsEliteDungeon(int zoneId) => RowOf(zoneId) is { IsEliteDungeon: 1 };

    public static bool IsEliteCrystal() => GUtilCore.IsEliteCrystal();

    public static bool IsEliteCrystal(int zoneId) => GUtilCore.IsEliteCrystal(zoneId);

    public static bool IsBossWaveDungeon() => IsBossWaveDungeon(Here);

    public static bool IsBossWaveDungeon(int zoneID) => GetZoneUIType(zoneID) == eZoneUIType.BossWave;

    public static bool IsEliteEventDungeon() => IsEliteEventDungeon(Here);

    /// <summary>
    /// Both the elite flag and the UI type must agree; a zone with a matching UI type but no flag
    /// does not count.
    /// </summary>
    public static bool IsEliteEventDungeon(int zoneId) =>
        IsEliteDungeon(zoneId) && IsEliteEventDungeonByZoneUIType((int)GetZoneUIType(zoneId));

    public static bool IsEventDungeon() => IsEventDungeon(Here);

    /// <summary>
    /// A range over the enum's numbers, 15 to 20, which also takes in BossWave at 17. A type
    /// inserted between the two ends becomes an event dungeon.
    /// </summary>
    public static bool IsEventDungeon(int zoneId) => GetZoneUIType(zoneId) is >= eZoneUIType.EliteCrystalMine and <= eZoneUIType.PetRace;

    /// <summary>
    /// Lists its types one by one because BossWave lies between them in the enum and must stay out.
    /// </summary>
    public static bool IsEliteEventDungeonByZoneUIType(int zoneUIType) =>
        (eZoneUIType)zoneUIType is eZoneUIType.EliteDesertIsland or eZoneUIType.EliteMountainsInWinter or eZoneUIType.EliteChristmas;

    /// <summary>Whether the zone is entered directly, never through a party search.</summary>
    public static bool IsOnlySingleEliteEventDungeon(int zoneUIType) =>
        IsEliteEventDungeonByZoneUIType(zoneUIType) || (eZoneUIType)zoneUIType is eZoneUIType.EliteCrystalMine or eZoneUIType.PetRace;

    /// <summary>
    /// Boss waves cost an entry although they are not elite events, while the crystal mine and the
    /// pet race do not.
    /// </summary>
    public static bool IsNeedEventDungeonEnterCost(int zoneUIType) =>
        IsEliteEventDungeonByZoneUIType(zoneUIType) || (eZoneUIType)zoneUIType == eZoneUIType.BossWave;

    /// <summary>Name of a zone's placement file. Dungeons have one file for each difficulty, and some fields one for a quest; the parameter
    /// of the current zone says which.</summary>
    public static string GetZoneDisposeFileName(int zoneId)
    {
        // The parameter belongs to the zone the hero is in, so for another zone it is taken as 0.
        var parameter = zoneId == Here ? GetMyCharInfo()._zoneParameter : 0;
        // In a dungeon the parameter is the difficulty. For another dungeon the default is used:
        // zone 12 of instance type Dungeon gives "zone_12_2".
        if (IsDungeon(zoneId))
            return $"zone_{zoneId}_{(zoneId == Here ? parameter : GetPartyDungeonDefaultDifficulty(zoneId))}";
        // In a field the parameter counts only if it is the id of a quest: 7 gives "zone_12_q7" if
        // quest 7 exists, otherwise "zone_12".
        return parameter != 0 && GExcelTableMgr.QuestTable.IsValidData(parameter) ? $"zone_{zoneId}_q{parameter}" : $"zone_{zoneId}";
    }

    /// <summary>Sprite name of a dungeon's thumbnail. The bundle of the windows holds a small version, the bundle of the zones a wide
    /// one.</summary>
    public static string GetPicture(int zoneId) =>
        GExcelTableMgr.ZoneEliteDungeonTable.TryGetData(zoneId)?.ThumbnailSprite
        ?? GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId)?.ThumbnailSprite
        ?? GExcelTableMgr.ZonePermanentTable.TryGetData(zoneId)?.TumbnailSprite
        ?? "";

    public static string ChangeDungeonPurposeToVoteString(int zoneID, int difficulty) =>
        RowOf(zoneID) is { } row ? GetLanguageText(row.Name) : "";

    /// <summary>
    /// Indexed by difficulty from 1 to 4, with an unused entry at 0. Both arrays must keep the same
    /// order; the fourth level is called VeryHard in texts but elite in icon names.
    /// </summary>
    static readonly string[] Difficulties = ["", "Easy", "Normal", "Hard", "VeryHard"];
    static readonly string[] DifficultyIcons = ["", "easy", "normal", "hard", "elite"];

    public static string GetDungeonDifficultyString(int difficulty) =>
        difficulty is >= 1 and <= 4 ? GetLanguageText("DungeonDifficulityType_" + Difficulties[difficulty]) : "";

    public static void SetDungeonDifficultySprite(Sprite uISprite, int difficulty)
    {
        // Other difficulties leave the sprite as it was.
        if (difficulty is >= 1 and <= 4)
            GUtil.SetUISpriteAtlasSpr(uISprite, "MainUI_Atlas2", "20_icon_difficulty_" + DifficultyIcons[difficulty]);
    }
}

public enum eDungeonCategoryType
{
    None,
    Dungeon,
    DailyDungeon,
    InfinityTower,
    Raid,
    EliteDungeon,
    SpecialDungeon,
}

/// <summary>
/// Table values are cast to these numbers, so new names must not shift the existing ones. The count
/// runs to 8 at Duel, skips 9 and goes on from 10.
/// </summary>
public enum eInstanceType
{
    None,
    Dungeon,
    DailyDungeon,
    InfinityTower,
    Raid,
    Arena,
    BattleField,
    Raid_Guild,
    Duel,
    GuildFort = 10,
    GuildFort_Pillage,
    EliteDungeon,
    EliteCrystalMine,
    BossWave,
    BattleField_Dominion,
    BattleField_Siege,
}

/// <summary>
/// Cast from the ZoneUIType column. The number 12 is left out before Duel, and IsEventDungeon
/// depends on the order from EliteCrystalMine to PetRace.
/// </summary>
public enum eZoneUIType
{
    None,
    Dungeon,
    GoldenMauntain,
    Training,
    Abyss,
    BaturanGather,
    InfinityTower,
    Raid,
    Arena,
    BattleField,
    GuildFort,
    EliteDungeon,
    Duel = 13,
    GuildWar,
    EliteCrystalMine,
    EliteDesertIsland,
    BossWave,
    EliteMountainsInWinter,
    EliteChristmas,
    PetRace,
}
