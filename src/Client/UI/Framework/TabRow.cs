namespace Vandor.Client;

/// <summary>A row of tabs, one of which is chosen. Its buttons hang below it in their order.</summary>
public sealed class TabRow : Component
{
    const string On = "tab_on",
        Off = "tab";

    /// <summary>What the tabs show, in their order: only the chosen one's page is on.</summary>
    public SceneObject[] pages = [];

    /// <summary>Called with the number of the tab when another one, or the same again, is chosen.</summary>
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

    /// <summary>What waits behind a tab may have been done, or have come, since it was last seen.</summary>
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
        // First, since tabs within the page may spend something else.
        ShowGoods();
        ShowPage();
        Chose?.Invoke(tab);
    }

    /// <summary>The bar shows what the chosen tab spends, whoever has chosen it.</summary>
    public void ShowGoods()
    {
        if (Owner.ActiveInHierarchy && Chosen >= 0 && Transform.GetChild(Chosen).Owner.Get<UISubCategory>().Is(out var menu))
            menu.OnClick();
    }

    /// <summary>Chooses a tab without telling anybody.</summary>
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
