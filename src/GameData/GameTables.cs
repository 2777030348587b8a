namespace Vandor.GameData;

/// <summary>All tables of the game. The client and the server each hold a set of their own.</summary>
public sealed partial class GameTables
{
    /// <summary>The data bundle's texts and error codes, until they are merged into the ones that were read at start.</summary>
    public TableData_Locale LocaleBundleTable { get; } = new();
    public TableData_ErrorCode ErrorCodeBundleTable { get; } = new();

    /// <summary>What the full load reads, in order.</summary>
    public List<TableData> GetTableList() => MakeTableList();
}
