namespace Vandor.LocalServer;

/// <summary>Item ids of the currencies. Money is an item like any other, so <c>(GoldItem, 500)</c> is 500 gold.</summary>
static class Money
{
    public const int GoldItem = 1,
        BlueTolen = 2,
        GoldTolen = 3,
        GuildCoin = 8,
        DarkAether = 9,
        GuildGold = 12,
        Mileage = 5,
        ContentsCoin = 15;

    public static bool IsMoney(int itemId) => itemId <= 16;
}
