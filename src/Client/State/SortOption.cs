/*
 * Pairs the field that market offers are sorted by, fixed at construction, with a direction that
 * can change later.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Sort order for market offers.</summary>
public sealed class SortOption(SORT_OPTION option, bool isAscending)
{
    public SORT_OPTION _sortOption { get; } = option;
    public bool _isAsending { get; set; } = isAscending;
}

public enum SORT_OPTION
{
    NONE,
    GRADE,
    NAME_KOREAN,
    LEVEL,
    ENCHANT,
    PRICE,
}
