#nullable enable
using System.Reflection;

namespace Vandor.Client;

/// <summary>Attribute for a static bool method without parameters: the red dots of these types are shown while it returns true.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BadgeAttribute(params eBadgeType[] types) : Attribute
{
    public eBadgeType[] Types => types;
}

/// <summary>Rules for when each red dot is shown. Other features mark their own rules with <see cref="BadgeAttribute"/>.</summary>
public static partial class BadgeRules
{
    static readonly ILookup<eBadgeType, Func<bool>> Rules = (
        from type in typeof(BadgeRules).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
        // Reading attributes is slow, so filter by signature first.
        where method.ReturnType == typeof(bool) && method.GetParameters().Length == 0
        let badge = method.GetCustomAttribute<BadgeAttribute>()
        where badge != null
        from its in badge.Types
        select (its, Rule: method.CreateDelegate<Func<bool>>())
    ).ToLookup(entry => entry.its, entry => entry.Rule);

    /// <summary>Red dots that stay hidden while their menu entry is locked.</summary>
    static readonly HashSet<eBadgeType> Locked =
    [
        eBadgeType.MenuChar,
        eBadgeType.MenuSkill,
        eBadgeType.MenuBlacksmith,
        eBadgeType.MenuCollection,
        eBadgeType.MenuQuest,
        eBadgeType.MenuDungeon,
        eBadgeType.MenuPvp,
        eBadgeType.MenuGuild,
        eBadgeType.MenuEvent,
        eBadgeType.QuestTab_SubQuest,
        eBadgeType.QuestTab_SubQuest_Going,
        eBadgeType.QuestTab_Achievement,
        eBadgeType.MarketManage,
    ];

    public static bool IsLit(eBadgeType type, bool locked) => !(locked && Locked.Contains(type)) && Rules[type].Any(rule => rule());

    static long Owned(int itemId) => ConstItem.GetItemAmount(itemId, true, true, true, 0);

    [Badge(eBadgeType.MenuMail)]
    public static bool GetIsReceivedMail() => GetMyCharInfo()._mailInfoList.Count > 0;

    [Badge(eBadgeType.CharTab_BaseInfo, eBadgeType.MenuChar)]
    public static bool HasMasteryPoints() => GetCurrentAllMasteryStatPoint() > 0;
}
