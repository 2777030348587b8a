using Vandor.GameData;

namespace Vandor.ContentBuilder.Tests;

public class EconomyTests
{
    const int Gold = 1,
        Hide = 30,
        Sack = 40;

    readonly GameTables _tables = new();

    /// <summary>A hide for which a trader gives 60, and a sack with two.</summary>
    public EconomyTests()
    {
        _tables.ItemTable.Take(
            (TData_Item[])
                [
                    new() { ItemID = Gold },
                    new()
                    {
                        ItemID = Hide,
                        IsSellable = 1,
                        SellPrice = 60,
                    },
                    new() { ItemID = Sack },
                ]
        );
        _tables.ItemTreasureBoxTable.Take((TData_ItemTreasureBox[])[new() { ItemID = Sack }]);
        _tables.ItemTreasureBoxRewardTable.Take(
            (TData_ItemTreasureBoxReward[])
                [
                    new()
                    {
                        ItemID = Sack,
                        RewardItemID = Hide,
                        MinAmount = 1,
                        MaxAmount = 3,
                        Weight = 1,
                    },
                ]
        );
    }

    [Theory]
    [InlineData(Hide, 60, 1, null)]
    [InlineData(Hide, 59, 1, "costs 59 gold and brings 60")]
    [InlineData(Hide, 500, 10, "costs 500 gold and brings 600")]
    [InlineData(Sack, 120, 1, null)]
    [InlineData(Sack, 100, 1, "costs 100 gold and brings 120")]
    public void WhatIsBoughtAndOpenedBringsNoMoreThanItCost(int item, int price, int amount, string? gain)
    {
        _tables.GoodsTable.Take(
            (TData_Goods[])
                [
                    new()
                    {
                        GoodsID = 7,
                        ItemID = item,
                        CurrencyType = Gold,
                        Price = price,
                        Amount = amount,
                    },
                ]
        );
        Assert.Equal(gain is null ? [] : [("Goods", $"7 {gain}")], new Economy(_tables).Gains());
    }

    [Theory]
    [InlineData(1, 100, false)]
    [InlineData(1, 10, true)]
    [InlineData(0.5f, 10, false)]
    public void NorDoesWhatIsMadeOfIt(float chance, int cost, bool gains)
    {
        const int boots = 31;
        _tables.ItemTable.Take(
            (TData_Item[])
                [
                    new()
                    {
                        ItemID = Hide,
                        IsSellable = 1,
                        SellPrice = 60,
                    },
                    new()
                    {
                        ItemID = boots,
                        IsSellable = 1,
                        SellPrice = 100,
                    },
                ]
        );
        _tables.GoodsTable.Take(
            (TData_Goods[])
                [
                    new()
                    {
                        GoodsID = 7,
                        ItemID = Hide,
                        CurrencyType = Gold,
                        Price = 80,
                        Amount = 1,
                    },
                ]
        );
        _tables.CraftRecipeTable.Take(
            (TData_CraftRecipe[])
                [
                    new()
                    {
                        CraftRecipeID = 3,
                        ItemID = boots,
                        ItemAmount = 1,
                        CraftRate = chance,
                        CostType = Gold,
                        CostValue = cost,
                    },
                ]
        );
        _tables.CraftMaterialTable.Take(
            (TData_CraftMaterial[])
                [
                    new()
                    {
                        CraftRecipeID = 3,
                        MaterialItemID = Hide,
                        Amount = 1,
                    },
                ]
        );
        Assert.Equal(gains, new Economy(_tables).Gains().Any());
    }
}
