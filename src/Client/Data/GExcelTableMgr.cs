namespace Vandor.Client;

/// <summary>All tables, by their getters.</summary>
public sealed partial class GExcelTableMgr
{
    public static GameTables Tables { get; private set; } = new();

    /// <summary>Tests and tools bring tables of their own.</summary>
    public static void Use(GameTables tables) => Tables = tables;
}
