#nullable enable
namespace Vandor.Client;

// State of the arena from the server: my hero's rank, possible opponents, and the best players.
public static partial class ConstPvp
{
    public static RANKING_INFO _myRankInfo { get; private set; } = new();
    public static List<RANKING_INFO> _pvpInfoList { get; } = [];
    public static List<RANKING_INFO> _topRankList { get; } = [];

    /// <summary>Whether new opponents were requested and the answer is still missing.</summary>
    public static bool IsAskingForOpponents { get; private set; }

    static void ForgetHero()
    {
        (_myRankInfo, IsAskingForOpponents) = (new(), false);
        _pvpInfoList.Clear();
        _topRankList.Clear();
    }

    public static void AskForOpponents()
    {
        IsAskingForOpponents = true;
        Records.Changed();
        GamePacket.instance.SendReq_RankingInfo();
    }

    /// <summary>Applies an answer. Even after a failure, opponents can be requested again.</summary>
    public static void UpdateRankInfo(PACKET_ACK_RANKING_INFO answer)
    {
        IsAskingForOpponents = false;
        if (answer.result != 0)
            return;
        _pvpInfoList.Refill(answer.ranking_arena_list);
        GUtilCore.ShuffleList(_pvpInfoList);
        if (answer.my_info is not { } mine)
            return;
        (_myRankInfo.ranking_id, _myRankInfo.ranking_value) = (mine.ranking_id, mine.ranking_value);
        if (mine.total_countSpecified)
            _myRankInfo.total_count = mine.total_count;
        if (mine.total_win_countSpecified)
            _myRankInfo.total_win_count = mine.total_win_count;
        if (mine.total_win_repeated_countSpecified)
            _myRankInfo.total_win_repeated_count = mine.total_win_repeated_count;
    }

    /// <summary>Updates my hero's rank after a match.</summary>
    public static void UpdateMyRankInfo(PACKET_ACK_COMPLETE_DUNGEON_REWARD match)
    {
        (_myRankInfo.daily_win_count, _myRankInfo.ranking_id, _myRankInfo.ranking_value) = (
            match.arena_daily_win_count,
            match.arena_ranking,
            match.arena_score
        );
        (_myRankInfo.total_count, _myRankInfo.total_win_count, _myRankInfo.total_win_repeated_count) = (
            match.arena_total_count,
            match.arena_win_count,
            match.arena_continue_win_count
        );
    }

    public static void UpdateTopRankInfo(List<RANKING_INFO> best) => _topRankList.Refill(best);

    /// <summary>Removes the next opponent from the list and shuffles the others.</summary>
    public static void RemoveRankInfo(long charId)
    {
        _pvpInfoList.RemoveFirst(one => one.basic_info.char_id == charId);
        GUtilCore.ShuffleList(_pvpInfoList);
    }
}
