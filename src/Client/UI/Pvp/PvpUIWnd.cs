namespace Vandor.Client;

/// <summary>
/// Contests with other players: the arena, fields of battle, and the wanted of this zone. It also keeps what the server tells of the arena.
/// </summary>
public sealed class PvpUIWnd : BaseUIWndSingletonDestroyOnLoad<PvpUIWnd>
{
    public const int Arena = 1,
        BattleField = 2,
        Wanted = 3;

    public TabRow tabs;
    public ArenaController arena;
    public BattleFieldController battle;
    public PvpUIWnd_BountyHunter _BountyHunterWnd;

    int mTabType = Arena;

    public RANKING_INFO _myRankInfo { get; } = new();
    public List<RANKING_INFO> _pvpInfoList { get; } = [];
    public List<RANKING_INFO> _topRankList { get; } = [];

    protected override void AwakeSelf() =>
        tabs.Chose = tab =>
        {
            battle.dungeons.Forget();
            Choose(tab + 1);
        };

    protected override void OnEnabled()
    {
        Choose(mTabType);
        if (Globals.isLockPacket)
            TrackingMgr.instance.ShowNoticePopup("notice_PVP");
    }

    protected override void OnDisabled() => battle.dungeons.Forget();

    /// <summary>Opens the window on a tab, with a field of battle chosen when one is named.</summary>
    public static void OpenAt(int tabType, int zoneID)
    {
        if (!GameUIWndMgr.TryGetWnd<PvpUIWnd>(nameof(PvpUIWnd)).Is(out var window))
            return;
        window.SetToggleBtn(tabType, zoneID);
    }

    public void SetToggleBtn(int tabType, int zoneID)
    {
        mTabType = tabType;
        if (zoneID != 0)
            battle.dungeons.Select(zoneID, 0);
        var open = Owner.ActiveInHierarchy;
        GameUIWndMgr.instance.OpenWindow(eMenuType.PvP, true);
        if (open)
            Choose(tabType);
    }

    void Choose(int tab)
    {
        mTabType = tab;
        tabs.Mark(tab - 1);
        if (tab == BattleField)
            battle.Refresh(true);
        UpdateBadge();
    }

    public override void WndRefresh()
    {
        if (arena.Owner.ActiveInHierarchy)
            arena.Refresh();
        else if (battle.Owner.ActiveInHierarchy)
            battle.Refresh(false);
        UpdateBadge();
    }

    static void UpdateBadge() =>
        BadgeUIMgr2.instance.Update(
            eBadgeType.PVPTab_Arena,
            eBadgeType.PVPTab_BattleField,
            eBadgeType.PVPTab_Arena_Enter,
            eBadgeType.PVPTab_Arena_RankInfo
        );

    // ---- What is known of the arena

    public void SetMyRankingInfo(RANKING_INFO info)
    {
        if (info == null)
            return;
        (_myRankInfo.ranking_id, _myRankInfo.ranking_value) = (info.ranking_id, info.ranking_value);
        if (info.total_countSpecified)
            _myRankInfo.total_count = info.total_count;
        if (info.total_win_countSpecified)
            _myRankInfo.total_win_count = info.total_win_count;
        if (info.total_win_repeated_countSpecified)
            _myRankInfo.total_win_repeated_count = info.total_win_repeated_count;
    }

    /// <summary>After a match of mine.</summary>
    public void UpdateMyRankInfo(PACKET_ACK_COMPLETE_DUNGEON_REWARD packet)
    {
        (_myRankInfo.daily_win_count, _myRankInfo.ranking_id, _myRankInfo.ranking_value) = (
            packet.arena_daily_win_count,
            packet.arena_ranking,
            packet.arena_score
        );
        (_myRankInfo.total_count, _myRankInfo.total_win_count, _myRankInfo.total_win_repeated_count) = (
            packet.arena_total_count,
            packet.arena_win_count,
            packet.arena_continue_win_count
        );
    }

    public void UpdateRankInfo(PACKET_ACK_RANKING_INFO packet)
    {
        SetMyRankingInfo(packet.my_info);
        _pvpInfoList.Refill(packet.ranking_arena_list);
        GUtilCore.ShuffleList(_pvpInfoList);
    }

    public void RemoveRankInfo(long playerId)
    {
        if (_pvpInfoList.FindIndex(one => one.basic_info.char_id == playerId) is >= 0 and var at)
            _pvpInfoList.RemoveAt(at);
    }

    public void UpdateTopRankInfo(List<RANKING_INFO> list) => _topRankList.Refill(list);
}
