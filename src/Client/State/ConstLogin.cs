#nullable enable
namespace Vandor.Client;

/// <summary>What the tables add to a game server's number.</summary>
public static class ConstLogin
{
    public static TData_ServerList? GetServerListTableData(int serverId) =>
        GExcelTableMgr.ServerListTable.dicData.Values.SelectMany(rows => rows).FirstOrDefault(row => row.ServerID == serverId);

    /// <summary>-1 for a server that the table doesn't list.</summary>
    public static int GetServerGroupId(int serverId) => GetServerListTableData(serverId)?.ServerGroup ?? -1;
}
