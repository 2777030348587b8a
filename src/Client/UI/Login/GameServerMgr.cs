namespace Vandor.Client;

/// <summary>Keeps the list of game servers, and the servers on which the account has heroes.</summary>
public sealed class GameServerMgr : MonoSingleton<GameServerMgr>
{
    public List<SERVER_INFO> GameServerList { get; private set; } = [];
    public List<SERVER_INFO> RecommendServerList { get; private set; } = [];
    public List<SERVER_CHAR_INFO> CreatedMyCahrInfoList { get; private set; } = [];

    public void SetGameServerLitst(List<SERVER_INFO> list)
    {
        if (list == null)
            return;
        GameServerList = [.. list.OrderBy(server => server.server_id)];
        RecommendServerList = GameServerList.FindAll(static server => server.is_recommended_server);
    }

    public void SetMyCharList(List<SERVER_CHAR_INFO> list)
    {
        if (list != null)
            CreatedMyCahrInfoList = [.. list];
    }

    public static bool IsOpen(SERVER_INFO server) => server.server_state == SERVER_INFO.SERVER_STATE.OPEN;

    public SERVER_INFO GetGameServerInfo(int serverId) => GameServerList.Find(server => server.server_id == serverId);

    /// <summary>The last recommended server that is open, else the first open one.</summary>
    public SERVER_INFO GetRecommendServer() =>
        RecommendServerList.FindLast(IsOpen) ?? GameServerList.Find(server => IsOpen(server) && !server.is_pcstyle_server);

    /// <summary>The server of the hero who played last.</summary>
    public SERVER_INFO GetCharHaveServerInfo() =>
        CreatedMyCahrInfoList.MaxBy(character => character.logout_time) is { } last ? GetGameServerInfo(last.server_id) : null;

    public bool IsHaveGameServer() => GameServerList.Exists(IsOpen);

    public bool IsHaveRecommendServer() => RecommendServerList.Count > 0;

    public bool IsHaveCreatedChar() => CreatedMyCahrInfoList.Count > 0;

    /// <summary>Whether players receive an item for choosing the current server, and which.</summary>
    public bool IsInRewardServer(out TData_Item item)
    {
        item = null;
        return RecommendServerList.Find(server => server.server_id == GetCurrentServerId()) is { } here
            && IsOpen(here)
            && here.recommended_server_item_idSpecified
            && (item = GExcelTableMgr.ItemTable.TryGetData(here.recommended_server_item_id)) != null;
    }

    public void SetRewardServerItemButtonActive(Button button)
    {
        var given = IsInRewardServer(out var item);
        GUtil.SetUIButtonActive(button, given);
        if (given)
            GUtil.NoAssetUIMgr_SetUIButtonAtlasSprite(button, item.IconAtlas, item.IconSprite);
    }
}
