/*
 * Switches the character window between four pages and redraws the one in front. The static Open
 * and a click on the tab row both end in Choose, which stores the tab, marks it and calls
 * WndRefresh; OnEnabled does the same with the stored tab. WndRefresh draws nothing while the
 * window is inactive, and also decides whether the hero popup stands beside the page.
 */
namespace Vandor.Client;

/// <summary>Window about my hero: level and mastery, elixirs, orbs, and reputation.</summary>
public sealed class CharUIWnd : BaseUIWndSingletonDestroyOnLoad<CharUIWnd>
{
    public enum eCharTab
    {
        /// <summary>
        /// The order must match the buttons of the tab row, because their number is cast straight
        /// to this enum.
        /// </summary>
        BaseInfo,
        Elixir,
        Orb,
        Region,
    }

    public TabRow tabs;
    public CharBaseInfo Tab_BaseInfo;
    public ElixirController Tab_Elixir;
    public OrbController Tab_Orb;
    public CharReputation Tab_Region;

    eCharTab mTabType;

    public OrbController _orbController => Tab_Orb;

    protected override void AwakeSelf() => tabs.Chose = tab => Choose((eCharTab)tab);

    protected override void OnEnabled() => Choose(mTabType);

    protected override void OnDisabled() => PopupCharEquipSlot.Hide();

    public static void Open(eCharTab tab, int orbType = 0)
    {
        if (!GameUIWndMgr.TryGetWnd<CharUIWnd>(nameof(CharUIWnd)).Is(out var window))
            return;
        // Stored before OpenWindow, since enabling the window runs OnEnabled, which draws whatever
        // tab is stored here.
        window.mTabType = tab;
        // The default of 0 leaves the orb page on the kind it showed last.
        if (tab == eCharTab.Orb && orbType > 0)
            window.Tab_Orb._orbTabType = orbType;
        GameUIWndMgr.instance.OpenWindow(eMenuType.Character, true);
        // Covers a window that was already open, where OnEnabled doesn't run again.
        window.Choose(tab);
    }

    void Choose(eCharTab tab)
    {
        mTabType = tab;
        tabs.Mark((int)tab);
        WndRefresh();
    }

    public override void WndRefresh()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        switch (mTabType)
        {
            case eCharTab.BaseInfo:
                Tab_BaseInfo.Refresh();
                break;
            case eCharTab.Elixir:
                Tab_Elixir.Refresh();
                break;
            case eCharTab.Orb:
                Tab_Orb.Refresh();
                break;
            case eCharTab.Region:
                Tab_Region.Refresh();
                break;
        }
        // The orb page is wide and covers the place of the hero's 3D model.
        if (mTabType == eCharTab.Orb)
            PopupCharEquipSlot.Hide();
        else if (PopupCharEquipSlot.Find().Is(out var me))
            me.ShowMyUICharModel(ConstUIModelTexPos.Key_Pos_CharUIWnd);
    }
}
