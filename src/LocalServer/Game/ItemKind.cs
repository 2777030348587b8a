namespace Vandor.LocalServer;

/// <summary>The items' kinds that have rules of their own, by the table's numbers.</summary>
static class ItemKind
{
    /// <summary>A sack that holds all that its table says, not one thing of it.</summary>
    public const int Package = 1;

    public const int Token = 2,
        Relic = 4,
        Costume = 13,
        Gear = 14,
        Gem = 15,
        Mount = 16,
        Pet = 17,
        Shape = 18,
        Wing = 19;

    public static bool IsCompanion(int kind) => kind is Costume or Mount or Pet or Shape or Wing;
}

/// <summary>The kinds of places that some enter together, by the table's numbers.</summary>
static class InstanceKind
{
    public const int Dungeon = 1,
        Tower = 3,
        Arena = 5,
        BattleField = 6,
        Duel = 8,
        Wave = 14;
}
