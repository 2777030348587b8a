#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>What points amount to: a tier of the arena, or a grade of those who strike others.</summary>
public static partial class ConstPvp
{
    /// <summary>The rank that so many points reach; 0 when even the first asks for more.</summary>
    public static int GetArenaRankID(int arenaPoint) =>
        Array.FindLast(GExcelTableMgr.ArenaRankTable.arrayData, row => row.MinArenaPoint <= arenaPoint)?.ArenaRankID ?? 0;

    /// <summary>-1 when none fits.</summary>
    public static int GetRenegadeStateID_fromPKBuffTable()
    {
        if (GetMyCharInfo() is not { } my)
            return -1;
        var point = my._MyNetPlayerInfo._chaoticPoint;
        // A band of evil deeds is written from the better end to the worse.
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

    /// <summary>What an effect does to a stat, as a whole number or in percent.</summary>
    public static string EffectValue(TData_StatusEffectStat stat) =>
        ConstItem.IsRateStat(stat.StatType)
            ? MathF.Round(stat.StatValue * 100, 3).ToString(CultureInfo.InvariantCulture) + "%"
            : $"{(int)stat.StatValue}";
}
