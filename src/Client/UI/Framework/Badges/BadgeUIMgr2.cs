namespace Vandor.Client;

/// <summary>Registry of the red dots by type, so that code can refresh a dot without knowing its widget.</summary>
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
        eBadgeType.MenuShop,
    ];

    static readonly eBadgeType[] MainMenuChecked =
    [
        eBadgeType.MenuChar,
        eBadgeType.MenuInventory,
        eBadgeType.MenuCollection,
        eBadgeType.MenuBlacksmith,
        eBadgeType.MenuQuest,
        eBadgeType.MenuDungeon,
        eBadgeType.MenuGuild,
        eBadgeType.MenuEvent,
        eBadgeType.MenuPvp,
        eBadgeType.MenuSkill,
        eBadgeType.MenuMarket,
        eBadgeType.MenuMail,
    ];

    readonly Dictionary<(eCreateType, eBadgeType), UIBadge> mBadges = [];

    /// <summary>Only the first widget of a type is registered; later ones are ignored until it is destroyed.</summary>
    public void Register(eCreateType createType, eBadgeType badgeType, UIBadge uiBadge)
    {
        if (createType is eCreateType.MainMenu or eCreateType.SubTab && GetUIBadge(badgeType, createType) == null)
            mBadges[(createType, badgeType)] = uiBadge;
    }

    public void Unregister(UIBadge uiBadge)
    {
        if (mBadges.TryGetValue((uiBadge.mCreateType, uiBadge.mBadgeType), out var held) && ReferenceEquals(held, uiBadge))
            mBadges.Remove((uiBadge.mCreateType, uiBadge.mBadgeType));
    }

    public UIBadge GetUIBadge(eBadgeType badgeType, eCreateType createType) =>
        mBadges.TryGetValue((createType, badgeType), out var badge) && badge != null ? badge : null;

    /// <summary>Refreshes a dot and returns whether it is shown now.</summary>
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

    /// <summary>Whether any entry of the main menu has a dot. Stops at the first one, so the dots after it aren't refreshed.</summary>
    public bool CheckMainMenuBadge() => Array.Exists(MainMenuChecked, type => UpdateBadge(type, eCreateType.MainMenu));

    public void UpdateEventBadge()
    {
        if (BadgeRules.IsHaveWeekEvent())
            UpdateBadge(eBadgeType.EventTab_Week, eCreateType.SubTab);
        Update(
            eBadgeType.EventTab_Day,
            eBadgeType.EventTab_Month,
            eBadgeType.EventTab_Continuation,
            eBadgeType.EventTab_Extra,
            eBadgeType.EventTab_Comback
        );
    }

    public void UpdateInventory() =>
        Update(
            eBadgeType.InventoryTab_Equipment,
            eBadgeType.InventoryTab_Gem,
            eBadgeType.InventoryTab_Consumable,
            eBadgeType.InventoryTab_Duration,
            eBadgeType.InventoryTab_Other
        );

    public void UpdateSkill() => Update(eBadgeType.SkillTab_Active, eBadgeType.SkillTab_Passive);

    /// <summary>Refreshes dots on tabs and buttons inside windows.</summary>
    public void Update(params ReadOnlySpan<eBadgeType> types)
    {
        foreach (var type in types)
            UpdateBadge(type, eCreateType.SubTab);
    }
}

public enum eCreateType
{
    None,
    MainMenu,
    SubTab,
    Objective,
    DungeonTab_Scenario = 800,
    DungeonTab_Daily,
    DungeonTab_Infinity,
    DungeonTab_Raid,
}
