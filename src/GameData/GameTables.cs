namespace Vandor.GameData;

/// <summary>All tables of the game. Client and server have a set each.</summary>
public sealed partial class GameTables
{
    /// <summary>Texts and error codes from the data bundle, before they are merged into those that were read at startup.</summary>
    public TableData_Locale LocaleBundleTable { get; } = new();
    public TableData_ErrorCode ErrorCodeBundleTable { get; } = new();

    /// <summary>The tables that a full load reads, in this order.</summary>
    public List<TableData> GetTableList() => MakeTableList();
}
