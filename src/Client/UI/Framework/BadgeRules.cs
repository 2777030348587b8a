namespace Vandor.Client;

/// <summary>When each red dot shines.</summary>
public static class BadgeRules
{
    static readonly Dictionary<eBadgeType, Func<bool>> Rules = new() { [eBadgeType.MenuMail] = GetIsReceivedMail };

    /// <summary>Dots that stay off while their entry is locked.</summary>
    static readonly HashSet<eBadgeType> Locked = [];

    public static bool IsLit(eBadgeType type, bool locked) =>
        !(locked && Locked.Contains(type)) && Rules.TryGetValue(type, out var rule) && rule();

    public static bool GetIsReceivedMail() => ConstUtil.GetMyCharInfo()._mailInfoList is { Count: > 0 };
}
