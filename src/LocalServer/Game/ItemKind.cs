namespace Vandor.LocalServer;

/// <summary>Item types that have rules of their own, as numbered in the item table.</summary>
static class ItemKind
{
    /// <summary>A package that gives everything in its table rows, not just one of them.</summary>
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

/// <summary>Types of instances (separate copies of a map), as numbered in the table.</summary>
static class InstanceKind
{
    public const int Dungeon = 1,
        Tower = 3,
        Arena = 5,
        BattleField = 6,
        GuildRaid = 7,
        Duel = 8,
        GuildFort = 10,
        GuildWar = 11,
        Wave = 14;
}
