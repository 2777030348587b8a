/*
 * Chooses the window and tab for a dungeon by its instance type. Zones without an instance row,
 * and types that neither switch knows, open nothing.
 */
namespace Vandor.Client;

// Opens the window for a dungeon: the PvP window for contests, the dungeon window for all others.
public static partial class ConstDungeon
{
    public static void OpenDungeonPartyUI(int zoneID)
    {
        if (GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneID) == null)
            return;
        var contest = GetDungeonInstanceType(zoneID) switch
        {
            eInstanceType.Arena => PvpUIWnd.Arena,
            eInstanceType.BattleField => PvpUIWnd.BattleField,
            _ => 0,
        };
        if (contest > 0)
            PvpUIWnd.OpenAt(contest, zoneID);
        // The contest types give 0 here, so only one of the two windows opens.
        var tab = GetDungeonInstanceType(zoneID) switch
        {
            eInstanceType.Dungeon => 1,
            eInstanceType.DailyDungeon => 2,
            eInstanceType.InfinityTower => 3,
            eInstanceType.Raid => 4,
            eInstanceType.BossWave => 6,
            _ => 0,
        };
        // Only tab 1 gets a default difficulty; the other tabs pass 0.
        if (tab > 0)
            DungeonUIWnd.OpenAt(tab, zoneID, tab == 1 ? GetPartyDungeonDefaultDifficulty(zoneID) : 0);
    }
}
