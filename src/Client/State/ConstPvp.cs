#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>Rules for PvP ranks: the arena rank for a number of points, and the alignment grade of heroes who attack others.</summary>
public static partial class ConstPvp
{
    /// <summary>Highest arena rank that the points reach; 0 if they aren't enough for the first.</summary>
    public static int GetArenaRankID(int arenaPoint) =>
        Array.FindLast(GExcelTableMgr.ArenaRankTable.arrayData, row => row.MinArenaPoint <= arenaPoint)?.ArenaRankID ?? 0;

    /// <summary>Id of my hero's alignment grade, or -1 if none fits.</summary>
    public static int GetRenegadeStateID_fromPKBuffTable()
    {
        if (GetMyCharInfo() is not { } my)
            return -1;
        var point = my._MyNetPlayerInfo._chaoticPoint;
        // For negative alignment, the table has minimum and maximum in reverse order.
        return Array
                .Find(
                    GExcelTableMgr.PKBuffTable.arrayData,
                    row =>
                        row is { MinTendency: < 0, MaxTendency: < 0 }
                            ? row.MaxTendency <= point && point <= row.MinTendency
                            : row.MinTendency <= point && point <= row.MaxTendency
                )
                ?.RenegadeStateID
            ?? -1;
    }

    /// <summary>An effect's change of a stat, as an integer or a percentage.</summary>
    public static string EffectValue(TData_StatusEffectStat stat) =>
        ConstItem.IsRateStat(stat.StatType)
            ? MathF.Round(stat.StatValue * 100, 3).ToString(CultureInfo.InvariantCulture) + "%"
            : $"{(int)stat.StatValue}";
}
