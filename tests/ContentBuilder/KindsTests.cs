/*
 * Checks that Kinds finds rows that don't fit in with the rest of the tables. Make builds a small
 * set of tables without a gap, and each of its parameters can spoil one relation between them. The
 * first test changes one parameter at a time and expects just the table to blame. The second
 * builds its own monsters and places them in a zone, to check their distance from a field boss.
 */
using Vandor.GameData;

namespace Vandor.ContentBuilder.Tests;

public class KindsTests
{
    const int Sword = 1,
        BetterSword = 2,
        Chest = 3,
        Purse = 4,
        Pet = 5,
        Wolf = 7,
        Raid = 100;

    static void Fill<T>(TableData<T> table, params T[] rows)
        where T : class, ITableRow, new() => table.Take(rows);

    /// <summary>A wolf of this level drops a sword for level 5, which can be upgraded. The second raid is harder than the first. A pet
    /// bites. The shop sells the sword. A buff shows a ring, and a passive skill a flash.</summary>
    static GameTables Make(
        int wolf = 11,
        int upgraded = BetterSword,
        int slots = 1,
        int reward = Chest,
        int bite = 10_000,
        int soldFrom = 5,
        int composed = 0,
        int binding = 0,
        string feathers = "wing_2",
        string flash = "flash"
    )
    {
        var tables = new GameTables();
        // The levels 5 and 10 of the swords and the prices 300 and 100 of chest and purse are what
        // the rows below are measured against, so changing them moves the limits in the tests.
        Fill(
            tables.ItemTable,
            new()
            {
                ItemID = Sword,
                RequireLevel = 5,
                ItemComposeable = composed,
                ItemBelongType = binding,
            },
            new() { ItemID = BetterSword, RequireLevel = 10 },
            new() { ItemID = Chest, BasePrice = 300 },
            new()
            {
                ItemID = Purse,
                Name = "Purse",
                BasePrice = 100,
            }
        );
        // The shop must not sell the sword below the level it requires: from 5 it passes, from 4
        // it is reported.
        Fill(
            tables.GoodsTable,
            new TData_Goods
            {
                GoodsID = 1,
                ItemID = Sword,
                MinLevel = soldFrom,
            }
        );
        // Makes the equipment types 1 to slots. Both swords have type 1, so with two slots nothing
        // can be worn in the second, and EquipmentType is reported.
        Fill(tables.EquipmentTypeTable, [.. Enumerable.Range(1, slots).Select(static slot => new TData_EquipmentType { Index = slot })]);
        Fill(tables.ItemEquipmentTable, new() { ItemID = Sword, EquipmentType = 1 }, new() { ItemID = BetterSword, EquipmentType = 1 });
        Fill(tables.EquipmentSetTable, new() { EquipmentSetID = 1 }, new() { EquipmentSetID = 2 });
        Fill(
            tables.EquipmentSetPieceTable,
            new() { EquipmentSetID = 1, ItemID = Sword },
            new() { EquipmentSetID = 2, ItemID = BetterSword }
        );
        // The result must be a fitting piece of equipment. The chest has no row in
        // ItemEquipmentTable, so an upgrade to it is reported.
        Fill(tables.EquipmentUpgradeTable, new TData_EquipmentUpgrade { ItemID = Sword, ResultItemID = upgraded });
        // The wolf may be 6 levels above the sword it drops: 11 - 5 = 6 passes, 12 - 5 = 7 is
        // reported.
        Fill(
            tables.EntityMonsterTable,
            new TData_EntityMonster
            {
                EntityID = Wolf,
                Level = wolf,
                LootID = 1,
            }
        );
        Fill(tables.LootRewardTable, new TData_LootReward { LootID = 1, ItemID = Sword });
        // The harder raid must not give a poorer reward. With the purse it would give 100 after
        // the 300 of the easier one.
        Fill(
            tables.ZoneInstanceDifficultyTable,
            new()
            {
                ZoneID = Raid,
                Level = 5,
                RewardItemID = Chest,
                RewardItemAmount = 1,
            },
            new()
            {
                ZoneID = Raid + 1,
                Level = 10,
                RewardItemID = reward,
                RewardItemAmount = 1,
            }
        );
        // The sword's wing and the purse's costume must look different. If both use wing_1, the
        // gap is reported for Item, not for either of these two tables.
        Fill(tables.ItemWingTable, new TData_ItemWing { ItemID = Sword, Prefab = "wing_1" });
        Fill(
            tables.ItemCostumeTable,
            new TData_ItemCostume
            {
                ItemID = Purse,
                HasWing = 1,
                Prefab = feathers,
            }
        );
        // The effect of a passive skill must not be one that a buff shows already, so "ring" for
        // both is reported.
        Fill(tables.StatusEffectTable, new TData_StatusEffect { StatusEffectID = 1, Vfx = "ring" });
        Fill(tables.SkillPassiveAbilityTable, new TData_SkillPassiveAbility { SkillID = 1, FireVFX = flash });
        // A skill number of 10000 passes, 9999 is reported.
        Fill(tables.ItemPetSkillTable, new TData_ItemPetSkill { ItemID = Pet, SkillID = bite });
        return tables;
    }

    [Fact]
    public void FindsTheOddOneOut()
    {
        // Joins the tables of all gaps, so a change that causes two gaps, or the same one twice,
        // doesn't match a single name.
        static string Gap(GameTables tables) => string.Join(' ', Kinds.Gaps(tables).Select(static gap => gap.Table));
        // The unchanged tables must have no gap, or the cases below wouldn't show that their one
        // change is the cause.
        Assert.Equal("", Gap(Make()));
        Assert.Equal("EquipmentType", Gap(Make(slots: 2)));
        Assert.Equal("EquipmentUpgrade", Gap(Make(upgraded: Chest)));
        Assert.Equal("EntityMonster", Gap(Make(wolf: 12)));
        Assert.Equal("ZoneInstanceDifficulty", Gap(Make(reward: Purse)));
        Assert.Equal("ItemPetSkill", Gap(Make(bite: 9999)));
        Assert.Equal("Goods", Gap(Make(soldFrom: 4)));
        Assert.Equal("Item", Gap(Make(composed: 1)));
        Assert.Equal("Item", Gap(Make(binding: 1)));
        Assert.Equal("Item", Gap(Make(feathers: "wing_1")));
        Assert.Equal("SkillPassiveAbility", Gap(Make(flash: "ring")));
    }

    /// <summary>
    /// The wolf can appear up to 10 away from its place, and the boss at the origin notices up to
    /// 14. Placed at 20 the wolf may come as near as 10 and is reported, at 40 no nearer than 30.
    /// </summary>
    [Theory]
    [InlineData(40, "")]
    [InlineData(20, "monsters 2 stand within reach of the field boss, 1")]
    public void FindsMonstersNearFieldBoss(float away, string problem)
    {
        const int Boss = 8;
        var tables = new GameTables();
        Fill(
            tables.EntityMonsterTable,
            new() { EntityID = Wolf, MonsterGradeType = 1 },
            new()
            {
                EntityID = Boss,
                MonsterGradeType = 4,
                DetectRange = 14,
            }
        );
        // The message names the monsters by DisposeID, 2 and 1, not by EntityID.
        var zone = new Placement();
        zone.MOBs.Add(new() { DisposeID = 1, EntityID = Boss });
        zone.MOBs.Add(
            new()
            {
                DisposeID = 2,
                EntityID = Wolf,
                Position = new(away, 0, 0),
                SpawnRadius = 10,
            }
        );
        Assert.Equal(problem, string.Join(' ', Kinds.NearFieldBoss(tables, zone)));
    }
}
