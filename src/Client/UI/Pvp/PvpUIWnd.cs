/*
 * Holds the pages for the arena, the battlefields and the wanted heroes. Clicks, enabling the
 * window and OpenAt all lead to Choose, which stores and marks the tab and updates the badges.
 * WndRefresh redraws only the page that is active.
 */
namespace Vandor.Client;

/// <summary>Window of fights with other players, with tabs for the arena, the battlefields and the wanted heroes of this zone.</summary>
public sealed class PvpUIWnd : BaseUIWndSingletonDestroyOnLoad<PvpUIWnd>
{
    public const int Arena = 1,
        BattleField = 2,
        Wanted = 3;

    public TabRow tabs;
    public ArenaController arena;
    public BattleFieldController battle;
    public PvpUIWnd_BountyHunter _BountyHunterWnd;

    /// <summary>
    /// Kept while the window is disabled, so that enabling it again returns to the same tab.
    /// </summary>
    int mTabType = Arena;

    protected override void AwakeSelf() =>
        tabs.Chose = tab =>
        {
            // A click by the player drops the battlefield that was selected earlier, before Choose
            // refreshes that page.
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

    /// <summary>Opens the window on a tab, with a battlefield chosen unless its id is 0.</summary>
    public static void OpenAt(int tabType, int zoneID)
    {
        if (!GameUIWndMgr.TryGetWnd<PvpUIWnd>(nameof(PvpUIWnd)).Is(out var window))
            return;
        window.SetToggleBtn(tabType, zoneID);
    }

    public void SetToggleBtn(int tabType, int zoneID)
    {
        // Tab and battlefield must be set before the window opens, because OnEnabled chooses the
        // stored tab.
        mTabType = tabType;
        if (zoneID != 0)
            battle.dungeons.Select(zoneID, 0);
        // Read before OpenWindow, which changes it. A closed window chooses the tab in OnEnabled;
        // an open one isn't enabled again, so Choose has to be called here.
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
        else if (_BountyHunterWnd.Owner.ActiveInHierarchy)
            _BountyHunterWnd.Refresh();
        UpdateBadge();
    }

    static void UpdateBadge() =>
        BadgeUIMgr2.instance.Update(
            eBadgeType.PVPTab_Arena,
            eBadgeType.PVPTab_BattleField,
            eBadgeType.PVPTab_Arena_Enter,
            eBadgeType.PVPTab_Arena_RankInfo
        );
}
