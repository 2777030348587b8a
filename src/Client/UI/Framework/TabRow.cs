namespace Vandor.Client;

/// <summary>Row of tabs, one of which is selected. Its children are the tab buttons, in order.</summary>
public sealed class TabRow : Component
{
    const string On = "tab_on",
        Off = "tab";

    /// <summary>Pages of the tabs, in the same order. Only the selected tab's page is active.</summary>
    public SceneObject[] pages = [];

    /// <summary>Called with the index of the clicked tab, also when it was selected already.</summary>
    public Action<int> Chose;

    public int Chosen { get; private set; } = -1;

    protected override void OnCreated()
    {
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var tab = i;
            Transform.GetChild(i).Owner.Get<Button>().Tapped.Add(() => Choose(tab));
        }
    }

    protected override void OnEnabled() => RefreshBadges();

    /// <summary>Refreshes the red dots on the tabs.</summary>
    public void RefreshBadges()
    {
        foreach (var badge in GetAllInChildren<UIBadge>(inactive: true))
            if (badge.mBadgeType != eBadgeType.None)
                badge.Refresh();
    }

    public SceneObject Page => pages.ElementAtOrDefault(Chosen);

    public void Choose(int tab)
    {
        Paint(tab);
        // Before the page is shown: tabs inside the page may set other currencies.
        ShowGoods();
        ShowPage();
        Chose?.Invoke(tab);
    }

    /// <summary>Makes the top bar show the currencies of the selected tab.</summary>
    public void ShowGoods()
    {
        if (Owner.ActiveInHierarchy && Chosen >= 0 && Transform.GetChild(Chosen).Owner.Get<UISubCategory>().Is(out var menu))
            menu.OnClick();
    }

    /// <summary>Selects a tab without calling <see cref="Chose"/>.</summary>
    public void Mark(int tab)
    {
        Paint(tab);
        ShowPage();
    }

    void ShowPage()
    {
        for (var i = 0; i < pages.Length; i++)
            pages[i].SetActive(i == Chosen);
    }

    void Paint(int tab)
    {
        Chosen = tab;
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).Owner.Get<Button>().NormalSprite = i == tab ? On : Off;
    }
}
