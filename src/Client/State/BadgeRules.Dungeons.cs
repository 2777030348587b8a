/*
 * Lights a dungeon badge while some zone of its instance type is open, fits the hero's level and
 * passes its reward test. The attributed methods pass one type to the private overload, which
 * searches the zone table and puts the matching rows to the public overload. IsLit calls them
 * through the rules that reflection collects by attribute.
 */
#nullable enable
namespace Vandor.Client;

// Red dots for dungeons whose daily reward can still be earned.
public static partial class BadgeRules
{
    /// <summary>
    /// The tests run in order and stop at the first failure. A zone without a table row gives
    /// false; otherwise the row's type picks the reward test, since battlefields have their own.
    /// </summary>
    public static bool IsDungeonEnter(int zoneId) =>
        DungeonLock.IsOpen(zoneId)
        && ConstDungeon.IsForMyLevel(ConstDungeon.FittingDifficulty(zoneId))
        && GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) is { } row
        && (
            row.InstanceType == (int)eInstanceType.BattleField
                ? ConstDungeon.IsBattleFieldBadgeCheck(zoneId)
                : ConstDungeon.IsUseDailyClearReward(zoneId, 0) && !ConstDungeon.IsDailyCleared(zoneId)
        );

    static bool IsDungeonEnter(eInstanceType instanceType) =>
        Array.Exists(
            GExcelTableMgr.ZoneInstanceTable.arrayData,
            row => row.InstanceType == (int)instanceType && IsDungeonEnter(row.ZoneID)
        );

    [Badge(eBadgeType.DungeonTab_Scenario, eBadgeType.PopupBtn_Dungeon_Scenario, eBadgeType.MenuDungeon)]
    static bool IsStoryEnter() => IsDungeonEnter(eInstanceType.Dungeon);

    [Badge(eBadgeType.DungeonTab_Daily, eBadgeType.PopupBtn_Dungeon_Daily, eBadgeType.MenuDungeon)]
    static bool IsDailyEnter() => IsDungeonEnter(eInstanceType.DailyDungeon);

    [Badge(eBadgeType.DungeonTab_Infinity, eBadgeType.PopupBtn_Dungeon_Infinity, eBadgeType.MenuDungeon)]
    static bool IsTowerEnter() => IsDungeonEnter(eInstanceType.InfinityTower);

    [Badge(eBadgeType.DungeonTab_Raid, eBadgeType.PopupBtn_Dungeon_Raid, eBadgeType.MenuDungeon)]
    static bool IsRaidEnter() => IsDungeonEnter(eInstanceType.Raid);

    [Badge(eBadgeType.PVPTab_BattleField, eBadgeType.MenuPvp)]
    static bool IsBattleFieldEnter() => IsDungeonEnter(eInstanceType.BattleField);
}
