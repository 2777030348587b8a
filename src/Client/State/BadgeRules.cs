#nullable enable
using System.Reflection;

namespace Vandor.Client;

/// <summary>On a static question without arguments: while it holds, the red dots of these types shine.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BadgeAttribute(params eBadgeType[] types) : Attribute
{
    public eBadgeType[] Types => types;
}

/// <summary>When each red dot shines. Features put their own rules beside their other rules, marked by <see cref="BadgeAttribute"/>.</summary>
public static partial class BadgeRules
{
    static readonly ILookup<eBadgeType, Func<bool>> Rules = (
        from type in typeof(BadgeRules).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
        // Attributes take long to read, and few methods answer yes or no.
        where method.ReturnType == typeof(bool) && method.GetParameters().Length == 0
        let badge = method.GetCustomAttribute<BadgeAttribute>()
        where badge != null
        from its in badge.Types
        select (its, Rule: method.CreateDelegate<Func<bool>>())
    ).ToLookup(entry => entry.its, entry => entry.Rule);

    /// <summary>Dots that stay off while their entry is locked.</summary>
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
