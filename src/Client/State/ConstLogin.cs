#nullable enable
namespace Vandor.Client;

/// <summary>Lookup of game servers in the server table.</summary>
public static class ConstLogin
{
    public static TData_ServerList? GetServerListTableData(int serverId) =>
        GExcelTableMgr.ServerListTable.dicData.Values.SelectMany(rows => rows).FirstOrDefault(row => row.ServerID == serverId);

    /// <summary>Group of a server, or -1 if the table doesn't list it.</summary>
    public static int GetServerGroupId(int serverId) => GetServerListTableData(serverId)?.ServerGroup ?? -1;
}
