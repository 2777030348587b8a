namespace Vandor.Client;

/// <summary>Access to all tables.</summary>
public sealed partial class GExcelTableMgr
{
    public static GameTables Tables { get; private set; } = new();

    /// <summary>Sets the tables; for tests and tools.</summary>
    public static void Use(GameTables tables) => Tables = tables;

    /// <summary>Items of a market category, in the table's order.</summary>
    public static bool GetDataList_MarketItems(int categoryID, out List<TData_MarketItemlist> list)
    {
        list = [.. MarketItemListTable.arrayData.Where(row => row.SubCategoryID == categoryID)];
        return list.Count > 0;
    }
}
