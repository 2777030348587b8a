using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.ContentBuilder.Tests;

public class EconomyTests
{
    const int Gold = 1,
        Hide = 30,
        Sack = 40;

    readonly GameTables _tables = new();

    /// <summary>Creates a hide that traders buy for 60 gold, and a sack that contains two hides on average.</summary>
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
    [InlineData(Hide, 59, 1, "costs only 59 gold but brings 60")]
    [InlineData(Hide, 500, 10, "costs only 500 gold but brings 600")]
    [InlineData(Sack, 120, 1, null)]
    [InlineData(Sack, 100, 1, "costs only 100 gold but brings 120")]
    public void OpeningBoughtItemsBringsNoProfit(int item, int price, int amount, string? gain)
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
    public void CraftingFromBoughtItemsBringsNoProfit(float chance, int cost, bool gains)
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

    /// <summary>Traders pay 120 gold for two hides. Boots of quality 2 bring some 160 gold on the market, and cost 180 there.</summary>
    [Theory]
    [InlineData(120, 150, 200, null)]
    [InlineData(121, 0, 0, "DispatchMission")]
    [InlineData(0, 200, 0, "EquipmentUnbind")]
    [InlineData(0, 0, 300, "EquipmentUpgrade")]
    public void MissionsUnbindingAndUpgradesCostNoMoreThanTheyBring(int mission, int unbinding, int upgrade, string? loses)
    {
        const int worn = 31,
            boots = 32;
        _tables.ItemTable.Take(
            (TData_Item[])
                [
                    new()
                    {
                        ItemID = Hide,
                        IsSellable = 1,
                        SellPrice = 60,
                    },
                    new() { ItemID = worn, ItemType = 14 },
                    new()
                    {
                        ItemID = boots,
                        ItemType = 14,
                        ItemQualityType = 2,
                        BasePrice = 150,
                        MarketGoodsID = 204,
                        MarketBasePriceRate = 1,
                    },
                ]
        );
        _tables.DesignerConfigTable.Take((TData_DesignerConfig[])[new() { Name = "MarketBasicCost", Value = 1 }]);
        _tables.ItemEquipmentTable.Take((TData_ItemEquipment[])[new() { ItemID = worn }, new() { ItemID = boots }]);
        _tables.DispatchMission.Take(
            (TData_DispatchMission[])
                [
                    new()
                    {
                        MissionID = 1,
                        CostType = Gold,
                        Cost = mission,
                        Reward = Hide,
                        RewardAmount = 2,
                    },
                ]
        );
        _tables.EquipmentUnbindTable.Take((TData_EquipmentUnbind[])[new() { ItemQualityType = 2, GoldCost = unbinding }]);
        _tables.EquipmentUpgradeTable.Take(
            (TData_EquipmentUpgrade[])
                [
                    new()
                    {
                        ItemID = worn,
                        ResultItemID = boots,
                        GoldCost = upgrade,
                    },
                ]
        );
        Assert.Equal(loses is null ? [] : [loses], new Economy(_tables).Losses().Select(static loss => loss.Table));
    }

    [Theory, InlineData(2, false), InlineData(3, true)]
    public void MissionsNeedNoMoreStoryQuestsThanExist(int asked, bool isTooMuch)
    {
        // The last two quests are alternatives: a hero can do only one of them.
        _tables.ChapterMainQuestTable.Take(
            (TData_ChapterMainQuest[])
                [
                    new()
                    {
                        ChapterID = 1,
                        ClassID = 1,
                        Order = 1,
                        QuestID = 1,
                    },
                    new()
                    {
                        ChapterID = 1,
                        ClassID = 1,
                        Order = 2,
                        QuestID = 2,
                    },
                    new()
                    {
                        ChapterID = 1,
                        ClassID = 1,
                        Order = 2,
                        QuestID = 3,
                    },
                ]
        );
        _tables.MissionTable.Take((TData_Mission[])[new() { MissionID = 2, MissionObjectiveType = (int)Merit.MainQuest }]);
        _tables.MissionPhaseTable.Take(
            (TData_MissionPhase[])
                [
                    new()
                    {
                        MissionID = 2,
                        Index = 1,
                        ObjectiveValue = asked,
                    },
                ]
        );
        Assert.Equal(isTooMuch, Goals.OutOfReach(_tables).Any());
    }

    [Theory]
    [InlineData(2000, 95, 0, true)]
    [InlineData(2000, 96, 0, false)]
    [InlineData(2000, 95, 5, false)]
    [InlineData(1000, 95, 0, false)]
    public void AHigherLevelOfAGuildsBuildingGivesMoreForMoreGold(int cost, int value, int value2, bool isRefused)
    {
        _tables.GuildBuildingTable.Take(
            (TData_GuildBuilding[])
                [
                    new()
                    {
                        BuildingType = 8,
                        BuildingLevel = 1,
                        GoldCost = 1000,
                        Value = 95,
                    },
                    new()
                    {
                        BuildingType = 8,
                        BuildingLevel = 2,
                        GoldCost = cost,
                        Value = value,
                        Value2 = value2,
                    },
                ]
        );
        Assert.Equal(isRefused, new Economy(_tables).Losses().Any());
    }
}
