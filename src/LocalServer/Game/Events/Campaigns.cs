namespace Vandor.LocalServer;

/// <summary>Server feature: weekly events. Event goods are sold from Thursday to Sunday, and boxes give bonus points from Monday to
/// Wednesday.</summary>
sealed class Campaigns : Feature
{
    const int OneWeek = 7;

    HashSet<int>? _eventGoods;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_CAMPAIGN_LIST>((player, _) => TellCampaigns(player));
    }

    public override void DayTurned(Player player) => TellCampaigns(player);

    // The day may have changed while the player was at the list of heroes.
    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) => TellCampaigns(player);

    void TellCampaigns(Player player) => player.Tell(new PACKET_ACK_CAMPAIGN_LIST { campaign_list = { All } });

    static long Monday => (WeekOf(DayOf(Stamp)) * OneWeek - 3) * OneDay;

    static bool IsEvent => Stamp >= Monday + 3 * OneDay;

    public HashSet<int> GoodsOfEvent =>
        IsEvent ? _eventGoods ??= [.. Tables.GoodsTable.arrayData.Where(row => row.EventID != 0).Select(row => row.GoodsID)] : [];

    /// <summary>When boxes stop giving bonus points; 0 while they give none.</summary>
    public static long BonusUntil => IsEvent ? 0 : Monday + 3 * OneDay;

    /// <summary>All events of this week. The client forgets those that aren't in the list.</summary>
    public List<SERVER_CAMPAIGN> All =>
        [
            Attendance.WeeklyEvent,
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
            date_from = (int)(Monday + from * OneDay),
            date_until = (int)(Monday + until * OneDay),
            goods_ids = { goods },
        };
}
