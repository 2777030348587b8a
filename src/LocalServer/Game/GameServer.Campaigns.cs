namespace Vandor.LocalServer;

// What runs only for some days: goods of an event from Thursday to Sunday, and bonus points for boxes from Monday to Wednesday.
public sealed partial class GameServer
{
    const int OneWeek = 7;

    HashSet<int>? _eventGoods;

    void RouteCampaigns()
    {
        _routes.On<PACKET_REQ_CAMPAIGN_LIST>((player, _) => TellCampaigns(player));
        _dayTurned.Add(TellCampaigns);
    }

    void TellCampaigns(Player player) => player.Tell(new PACKET_ACK_CAMPAIGN_LIST { campaign_list = { Campaigns } });

    static long Monday => (WeekOf(DayOf(Stamp)) * OneWeek - 3) * Day;

    static bool IsEvent => Stamp >= Monday + 3 * Day;

    HashSet<int> GoodsOfEvent =>
        IsEvent ? _eventGoods ??= [.. Tables.GoodsTable.arrayData.Where(row => row.EventID != 0).Select(row => row.GoodsID)] : [];

    /// <summary>When boxes stop to give bonus points; 0 while they give none.</summary>
    static long BonusUntil => IsEvent ? 0 : Monday + 3 * Day;

    /// <summary>All that run this week: the game forgets what isn't told.</summary>
    List<SERVER_CAMPAIGN> Campaigns =>
        [
            WeeklyEvent,
            IsEvent
                ? Campaign(CAMPAIGN_TYPE.CAMPAIGN_GOODS_EVENT, 3, OneWeek, GoodsOfEvent)
                : Campaign(CAMPAIGN_TYPE.CAMPAIGN_GOODS_MILEAGE_EVENT, 0, 3),
        ];

    static SERVER_CAMPAIGN Campaign(CAMPAIGN_TYPE type, int from, int until, params IEnumerable<int> goods) =>
        new()
        {
            campaign_id = (int)type,
            campaign_type = type,
            title = "",
            date_from = (int)(Monday + from * Day),
            date_until = (int)(Monday + until * Day),
            goods_ids = { goods },
        };
}
