/*
 * Hands the data of guild requests to the windows that show it. Each method first checks that its
 * window or manager is there and otherwise drops the data, so callers needn't know what is open.
 * The shop is the exception, since its new ID is stored even while its window is hidden.
 */
namespace Vandor.Client;

// Results of guild requests, shown in the guild's windows.
public sealed partial class GameScreen
{
    /// <summary>
    /// Tests IsCreated before it reads instance, so that callers get null while there is no guild
    /// window.
    /// </summary>
    static GuildUIWnd GuildWindow => GuildUIWnd.IsCreated() ? GuildUIWnd.instance : null;

    public void ShowFoundGuilds(List<GUILD_RECOMMEND_INFO> guilds, int page, bool isLast)
    {
        if (GuildWindow.Is(out var window))
            window._guildFindController.SetGuildFindController(guilds, page, isLast);
    }

    public void ShowGuild(GUILD_RECOMMEND_DETAIL_INFO guild)
    {
        if (GuildWindow.Is(out var window))
            window._guildFindController.SetSelectedGuildDetailInfo(guild);
    }

    public void ShowGuildMembers(List<GUILD_MEMBER_INFO> members, List<GUILD_MEMBER_GRADE_NAME_INFO> grades)
    {
        if (GuildWindow.Is(out var window))
            window._guildFindController.SetSelectedGuildMemberInfo(members, grades);
    }

    public void ShowGuildLog(GUILD_LOG_GROUP_TYPE kind, List<GUILD_LOG_INFO> news)
    {
        // A log that arrives while the page is hidden can be dropped, because both boards request
        // it again when they are enabled.
        if (!GuildWindow.Is(out var window) || !window._guildController.Owner.ActiveInHierarchy)
            return;
        var guild = window._guildController;
        if (guild._guildSummaryBoard.Owner.Active)
            guild._guildSummaryBoard.SetGuildLog(news);
        if (guild._guildActivityBoard.Owner.Active)
            guild._guildActivityBoard.SetGuildLog(kind, news);
    }

    public void CloseGuild()
    {
        // The shop is closed along with the guild's windows only if it is showing the guild's
        // shop.
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.CloseWindows(
                eMenuType.GuildRaid,
                eMenuType.GuildHalidom,
                eMenuType.GuildCraft,
                eMenuType.GuildWar,
                ConstShop.IsGuildShop() ? eMenuType.Shop : default
            );
    }

    /// <summary>Shows the shop of the trading post's new level: at once, or when the window returns from behind another one.</summary>
    public void ShowGuildShop()
    {
        if (ConstShop.GuildShopID is not { } shop)
            return;
        // Stored before the visibility check, so a hidden window misses the redraw but not the new
        // ID.
        ConstShop._curShopID = shop;
        if (ShopUIWnd.IsCreated() && ShopUIWnd.instance.Owner.ActiveInHierarchy)
            ShopUIWnd.instance.ShowShopWindow(shop, 0);
    }

    public void ShowGuildAtWar(PACKET_ACK_REFERENCE_GUILD_INFO guild)
    {
        if (GuildWarUIWnd.instance.Is(out var window) && window.Owner.ActiveInHierarchy)
            window.popup_guild.SetGuildInfoBoard(guild);
    }
}
