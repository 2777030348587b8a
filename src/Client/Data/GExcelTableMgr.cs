namespace Vandor.Client;

/// <summary>All tables, by their getters.</summary>
public sealed partial class GExcelTableMgr
{
    public static GameTables Tables { get; private set; } = new();

    /// <summary>Tests and tools bring tables of their own.</summary>
    public static void Use(GameTables tables) => Tables = tables;

    /// <summary>What is traded in a part of the market, in the table's order.</summary>
    public static bool GetDataList_MarketItems(int categoryID, out List<TData_MarketItemlist> list)
    {
        list = [.. MarketItemListTable.arrayData.Where(row => row.SubCategoryID == categoryID)];
        return list.Count > 0;
    }
}
