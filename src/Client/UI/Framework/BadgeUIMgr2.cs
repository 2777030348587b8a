namespace Vandor.Client;

/// <summary>The red dots by their type, for whoever knows only that something has changed.</summary>
public sealed class BadgeUIMgr2 : MonoSingleton<BadgeUIMgr2>
{
    static readonly eBadgeType[] MainMenu =
    [
        eBadgeType.MenuChar,
        eBadgeType.MenuInventory,
        eBadgeType.MenuCollection,
        eBadgeType.MenuBlacksmith,
        eBadgeType.MenuQuest,
        eBadgeType.MenuMarket,
        eBadgeType.MenuMail,
        eBadgeType.MenuDungeon,
        eBadgeType.MenuGuild,
        eBadgeType.MenuEvent,
        eBadgeType.MenuPvp,
        eBadgeType.MenuSkill,
    ];

    readonly Dictionary<(eCreateType, eBadgeType), UIBadge> mBadges = [];

    /// <summary>The first widget of a type stays the one that is refreshed, for as long as it lives.</summary>
    public void Register(eCreateType createType, eBadgeType badgeType, UIBadge uiBadge)
    {
        if (createType is eCreateType.MainMenu or eCreateType.SubTab && GetUIBadge(badgeType, createType) == null)
            mBadges[(createType, badgeType)] = uiBadge;
    }

    public UIBadge GetUIBadge(eBadgeType badgeType, eCreateType createType) =>
        mBadges.TryGetValue((createType, badgeType), out var badge) && badge != null ? badge : null;

    /// <summary>Whether the dot shines now.</summary>
    public bool UpdateBadge(eBadgeType badgeType, eCreateType createType)
    {
        var badge = GetUIBadge(badgeType, createType);
        if (badge == null)
            return false;
        badge.Refresh();
        return badge.IsShown;
    }

    public void UpdateMainMenuBadge()
    {
        foreach (var type in MainMenu)
            UpdateBadge(type, eCreateType.MainMenu);
    }
}
