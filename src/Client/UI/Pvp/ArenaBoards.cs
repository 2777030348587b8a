/*
 * Fills two arena boards, the ranking and the list of tiers with daily rewards. Each board passes
 * its data to a scroll list, along with a function that fills a row component from one entry.
 * RankingBoard draws the held list first and then requests a new one, while RankInfoBoard works
 * from data already held. Waiting rewards are read from able_rank_id, by the badge as well as by
 * the rows.
 */
namespace Vandor.Client;

/// <summary>Board with the arena's ranking.</summary>
public sealed class RankingBoard : Component
{
    public UIScrollViewRecycle list;

    protected override void OnEnabled()
    {
        Refresh();
        list.ResetPosition();
        GamePacket.instance.SendReq_TopRankingInfo();
    }

    public void Refresh() => list.Show(ConstPvp._topRankList, static (row, one) => row.Get<ArenaRankingScroll>().SetArenaRanking(one));
}

/// <summary>List row for a hero in the arena's ranking.</summary>
public sealed class ArenaRankingScroll : Component
{
    public Sprite spr_back,
        spr_ranking,
        spr_tier;
    public RankBadge badge;
    public Label txt_ranking,
        txt_name,
        txt_record,
        txt_point;

    public void SetArenaRanking(RANKING_INFO info)
    {
        var (place, who) = (info.ranking_id, info.basic_info);
        spr_back.SpriteName = place == 1 ? "01_slot_05" : "01_slot_02";
        spr_ranking.Owner.SetActive(place <= 3);
        txt_ranking.Owner.SetActive(place > 3);
        if (place is >= 1 and <= 3)
            spr_ranking.SpriteName = $"07_dungeon_rank_{place}";
        txt_ranking.Text = GUtilCore.NumberToCommaText(place);
        // The tier is derived from the points, not from the place.
        if (GExcelTableMgr.ArenaRankTable.GetData(ConstPvp.GetArenaRankID(info.ranking_value)) is { } tier)
            GUtil.SetUISpriteAtlasSpr(spr_tier, tier.IconAtlas, tier.IconSprite);
        SocialRows.ShowWho(badge, txt_name, who);
        // Won, lost and total, where each fight that was not won counts as lost: 7 wins in 10 give
        // 7 / 3 / 10.
        txt_record.Text =
            $"{GUtilCore.NumberToCommaText(info.total_win_count)} / {GUtilCore.NumberToCommaText(info.total_count - info.total_win_count)} / {GUtilCore.NumberToCommaText(info.total_count)}";
        txt_point.Text = GUtilCore.NumberToCommaText(info.ranking_value);
    }
}

/// <summary>Board that lists the arena's tiers and their daily rewards.</summary>
public sealed class RankInfoBoard : Component
{
    public UIScrollViewRecycle list;
    public Label txt_mypoint;

    protected override void OnEnabled() => Refresh();

    public void Refresh()
    {
        // This score decides in the rows whether a reward counts as taken; the player's own line
        // below shows the ranking points instead.
        var score = ConstDungeon.mArenaDailyRewardInfo.arena_reward_score;
        list.Show(GExcelTableMgr.ArenaRankTable.arrayData, (row, tier) => row.Get<ArenaRankInfoScroll>().SetRankInfo(tier, score));
        txt_mypoint.Text = $"{GetLanguageText("UI_Arena_MyPoint")} {GUtilCore.NumberToCommaText(ConstPvp._myRankInfo.ranking_value)}";
    }

    [Badge(eBadgeType.PVPTab_Arena_RankInfo, eBadgeType.PVPTab_Arena)]
    public static bool HasTierReward() => ConstDungeon.mArenaDailyRewardInfo.able_rank_id != 0;
}

/// <summary>List row for a tier of the arena.</summary>
public sealed class ArenaRankInfoScroll : Component
{
    public Sprite spr_back,
        spr_tier;
    public Label txt_name,
        txt_point,
        txt_accept;
    public ItemSlotEquip cell;
    public Button btn_accept;

    /// <summary>
    /// The tier that the row shows now. SetRankInfo must have set it before OnClick_Accept uses it.
    /// </summary>
    TData_ArenaRank mArenaRankData;

    public void SetRankInfo(TData_ArenaRank rankData, int myScore)
    {
        mArenaRankData = rankData;
        GUtil.SetUISpriteAtlasSpr(spr_tier, rankData.IconAtlas, rankData.IconSprite);
        txt_name.Text = GetLanguageText(rankData.Name);
        txt_point.Text = GUtilCore.NumberToCommaText(rankData.MinArenaPoint);
        cell.SetItemID(rankData.DailyRewardItemID, rankData.RewardAmount);
        // Bit ArenaRankID - 1 stands for the tier, so IDs count from 1. The value 5, binary 101,
        // means that tiers 1 and 3 have a reward waiting: for tier 3, 5 >> 2 is 1.
        var waits = (ConstDungeon.mArenaDailyRewardInfo.able_rank_id >> (rankData.ArenaRankID - 1) & 1) != 0;
        // The test for 0 keeps a tier with a minimum of 0 from counting as taken before the first
        // win. A score of 1200 against a minimum of 1000, with no bit set, counts as taken.
        var taken = !waits && myScore != 0 && myScore >= rankData.MinArenaPoint;
        // The score is 0 until the day's first win.
        var isReached = ConstPvp._myRankInfo.ranking_value >= rankData.MinArenaPoint;
        // With no reward waiting and none taken, 1200 ranking points against a minimum of 1000
        // give UI_Arena_WinFirst, and 800 give UI_Arena_RankFirst.
        WhyNot.Set(
            btn_accept,
            waits,
            taken ? "UI_Why_Taken"
                : isReached ? "UI_Arena_WinFirst"
                : "UI_Arena_RankFirst"
        );
        btn_accept.NormalSprite = waits ? "btn_light_blue" : "btn_light_darkgray";
        spr_back.SpriteName = waits || taken ? "01_slot_01" : "01_slot_02";
        txt_accept.Text = GetLanguageText(taken ? "UI_PVE_RewardComplete" : "UI_CommonText_TakeLong");
    }

    [Callable]
    public void OnClick_Accept() =>
        GamePacket.instance.SendReq_ArenaDailyReward(mArenaRankData.ArenaRankID, mArenaRankData.DailyRewardItemID);
}
