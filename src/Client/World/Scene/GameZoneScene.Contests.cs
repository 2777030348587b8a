namespace Vandor.Client;

// Rankings.
public sealed partial class GameZoneScene
{
    void RecvAck_PlayerRanking(PACKET_ACK_PLAYER_RANKING packet)
    {
        var window = RankingUIWnd.IsCreated() ? RankingUIWnd.instance : null;
        if (Refused(packet.result))
        {
            if (window != null)
                window.LoadDataError();
            return;
        }
        var category = packet.ranking_category;
        if (ConstRanking.IsOfGuilds(category))
        {
            ConstRanking.SetMyGuildRankingInfo(category, packet.guild_ranking_self);
            ConstRanking.SetGuildRankingInfoList(category, packet.guild_ranking_top_list);
        }
        else
        {
            ConstRanking.SetMyRankingInfo(category, packet.ranking_self);
            ConstRanking.SetRankingInfoList(category, packet.ranking_top_list);
        }
        if (window != null && window.Owner.ActiveInHierarchy)
            window.ShowCurPageList();
    }

    void RecvNtf_PlayerRanking_Updated(PACKET_NTF_PLAYER_RANKING_UPDATED packet)
    {
        ConstRanking.ForgetPlayerRankings();
        GLog.Log("RecvNtf_PlayerRanking_Updated : 0");
    }
}
