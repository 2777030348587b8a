/*
 * Checks the client's item rules: stats, sorting, comparison of equipment, potions, costumes,
 * expiry, collections and world notices. Each test fills only the tables it needs, in a fresh
 * GameTables that the constructor makes current, and then asks ConstItem, ConstCollection or
 * GetWorldMsg for results. Items that the player owns are added with Hold, which sends them
 * through ConstItem.UpdateMyItem, so their order of arrival is part of the setup. Table rows must
 * be in place before the code that looks them up runs.
 */
namespace Vandor.Client.Tests;

public class ItemRulesTests : ClientTest
{
    readonly GameTables _tables = new();

    /// <summary>
    /// The character's class and level decide which items count as usable in the tests below. The
    /// PowerWeight values turn stats into battle power: a point of Damage counts 2, of Min 1 and of
    /// Max 1.5.
    /// </summary>
    public ItemRulesTests()
    {
        GExcelTableMgr.Use(_tables);
        GetMyCharInfo()._MyNetObjectInfo.SetClassId((int)ePlayerClassId.Slayer);
        GetMyCharInfo()._MyNetObjectInfo.SetLevel(10);
        _tables.CharacterStatTypeTable.Take(
            (TData_CharacterStatType[])
                [
                    new()
                    {
                        Index = 5,
                        Name = "Damage",
                        PowerWeight = 2,
                    },
                    new()
                    {
                        Index = 6,
                        Name = "Min",
                        PowerWeight = 1,
                    },
                    new()
                    {
                        Index = 7,
                        Name = "Max",
                        PowerWeight = 1.5f,
                    },
                    new()
                    {
                        Index = 52,
                        Name = "Speed",
                        isRateStat = 1,
                        PowerWeight = 100,
                    },
                ]
        );
    }

    void Items(params TData_Item[] rows) => _tables.ItemTable.Take(rows);

    /// <summary>
    /// The level argument sets ItemLevel, not the level a player needs, which is fixed at 1. A
    /// classId of 0 leaves the item open to any class, and a maxLevel below 10 shuts out the test
    /// character.
    /// </summary>
    static TData_Item Row(int id, eItemType type, int quality = 1, int classId = 0, int level = 1, int maxLevel = 100) =>
        new()
        {
            ItemID = id,
            Name = "item",
            ItemType = (int)type,
            ItemQualityType = quality,
            RequireClassID = classId,
            RequireLevel = 1,
            MaxRequireLevel = maxLevel,
            ItemLevel = level,
        };

    long _serial;

    /// <summary>
    /// Each call makes a separate item, even for the same id, because the serial number goes up.
    /// The caller gets the item as ConstItem finds it by that number, so results can be compared
    /// with it directly. Changes in the callback are made before the item is handed over.
    /// </summary>
    ITEM_INFO Hold(int id, Action<ITEM_INFO> with = null)
    {
        var item = new ITEM_INFO
        {
            item_id = id,
            serial_number = ++_serial,
            amount = 1,
            symboliclink_info_sync = true,
            equipment_option_sync = true,
            socket_info_sync = true,
        };
        with?.Invoke(item);
        ConstItem.UpdateMyItem([item], null);
        return ConstItem.GetItemInfoBySN(item.serial_number);
    }

    /// <summary>
    /// A link marks an item as in use. For equipment the index names the equipment set, and set 0
    /// is the active one until a test changes it. The result is a delegate, so it can be joined
    /// with + to further changes.
    /// </summary>
    static Action<ITEM_INFO> Linked(SYMBOLICLINK_CATEGORY category, int index = 0, int slot = 0) =>
        item =>
            item.symboliclink_info_list.Add(
                new()
                {
                    symboliclink_category = category,
                    index = index,
                    slot = slot,
                }
            );

    void Equipment(params TData_ItemEquipment[] rows) => _tables.ItemEquipmentTable.Take(rows);

    [Fact]
    public void The_main_stat_grows_with_enchant_level_and_forge()
    {
        Items(Row(1, eItemType.Equipment), Row(2, eItemType.Equipment));
        Equipment(
            new()
            {
                ItemID = 1,
                EquipmentType = 1,
                MainStatType = 6,
                MainStatValue = 100,
                MainStatPerEquipmentLevel = 10,
                MainStatType2 = 7,
                MainStatValue2 = 200,
                MainStatPerEquipmentLevel2 = 20,
            },
            new()
            {
                ItemID = 2,
                EquipmentType = 2,
                MainStatType = 5,
                MainStatValue = 50,
            }
        );
        (
            ConstDataMgr.mEnchantLevel_MainStatBonusRate,
            ConstDataMgr.mEnchantLevel_MainStatBonusRate_Over_Lv30,
            ConstDataMgr.mForgeLevel_EquipmentLevel_EvaluateRate
        ) = (0.5f, 1, 2);
        var sword = new ITEM_INFO
        {
            item_id = 1,
            enchant_level = 2,
            equipment_level = 1,
            forge_level = 2,
        };
        // Forge level 2 at rate 2 counts as 4 more equipment levels, 5 with the item's own. That
        // gives 100 + 5 × 10 = 150 and 200 + 5 × 20 = 300. Enchant level 2 at rate 0.5 then
        // doubles both, to 300 and 600.
        ConstItem.GetEquipmentValue(sword, ConstItem.GetItemData(1), out var min, out var max);
        Assert.Equal((300, 600), (min, max));
        sword.enchant_level = 31;
        ConstItem.GetEquipmentValue(sword, ConstItem.GetItemData(1), out min, out _);
        // Above level 30 the higher rate applies to all enchant levels and not just to those past
        // 30: 1 + 31 × 1 = 32 times the 150 from before.
        Assert.Equal(32 * 150, min);
        // With no levels, the power is 100 × 1 for the minimum and 200 × 1.5 for the maximum.
        Assert.Equal(100 + 300, ConstItem.GetBattlePowerByItemInfo(new() { item_id = 1, serial_number = 9 }));
        // The name follows the equipment type, not the stat: the row has stat 5, which the table
        // calls Damage, yet it is shown as armor. The prefix appears because the locale table has
        // no text for that key.
        Assert.Equal("No Language Text:StatType_Armor  50", ConstItem.GetEquipmentStat(ConstItem.GetItemData(2)));
    }

    [Theory]
    [InlineData(STAT_TYPE.MaxHP, "ResourceType_HP")]
    [InlineData(STAT_TYPE.MaxMP, "StatType_MaxMP")]
    public void A_ring_is_named_after_its_stats(STAT_TYPE stat, string name)
    {
        Items(Row(1, eItemType.Equipment));
        Equipment(
            new TData_ItemEquipment
            {
                ItemID = 1,
                EquipmentType = (int)eEquipmentType.Ring,
                MainStatType = (int)stat,
                MainStatValue = 20,
            }
        );
        var ring = $"No Language Text:{name}  20";
        Assert.Equal(ring, ConstItem.GetEquipmentStat(ConstItem.GetItemData(1)));
        // The overload for an owned item must give the same text as the one for the bare table
        // row.
        Assert.Equal(ring, ConstItem.GetEquipmentStat(new ITEM_INFO { item_id = 1 }, out _, out _));
    }

    /// <summary>
    /// A rate is shown as a percentage and keeps its decimal even when floor is set. For plain
    /// numbers floor drops the fraction without rounding up, so 12345.7 becomes 12,345.
    /// </summary>
    [Theory]
    [InlineData(1, 0.125f, true, "12.5%")]
    [InlineData(0, 12345.7f, true, "12,345")]
    [InlineData(0, 1.5f, false, "1.5")]
    public void Stats_are_written_by_their_kind(int isRate, float value, bool floor, string text) =>
        Assert.Equal(text, ConstItem.GetStatValue(isRate, value, floor));

    [Fact]
    public void A_gem_gives_more_in_a_socket_of_its_colour()
    {
        Items(Row(30, eItemType.Gem));
        ConstDataMgr.mGem_SameSockBonusRate = 0.2f;
        _tables.ItemGemTable.Take((TData_ItemGem[])[new() { ItemID = 30, GemType = 2 }]);
        _tables.ItemGemStatTable.Take(
            (TData_ItemGemStat[])
                [
                    new()
                    {
                        ItemID = 30,
                        OptionCategoryType = 1,
                        StatType = 5,
                        StatValue = 8,
                        StatValuePerGemLevel = 1,
                    },
                ]
        );
        // Gem level 2 gives 8 + 2 × 1 = 10. The socket has the gem's own type 2, so the bonus rate
        // of 0.2 raises that to 12.
        Assert.Equal(
            "12",
            ConstItem
                .GetGemStat(
                    1,
                    new()
                    {
                        gem_type = (GEM_TYPE)2,
                        item_id = 30,
                        item_level = 2,
                    }
                )
                .strValue
        );
        // The same gem in a socket of type 3 gets no bonus and stays at 10.
        Assert.Equal(
            "10",
            ConstItem
                .GetGemStat(
                    1,
                    new()
                    {
                        gem_type = (GEM_TYPE)3,
                        item_id = 30,
                        item_level = 2,
                    }
                )
                .strValue
        );
        // A socket without a gem gives an empty name and must not fail on the missing item row.
        Assert.Equal("", ConstItem.GetGemStat(1, new() { gem_type = (GEM_TYPE)3 }).name);
    }

    [Fact]
    public void The_equipment_tab_shows_what_i_can_use_before_the_rest()
    {
        Items(
            Row(1, eItemType.Equipment, quality: 1),
            Row(2, eItemType.Equipment, 5, classId: 1),
            Row(3, eItemType.Equipment, 2, classId: 2),
            Row(4, eItemType.Equipment, 3, level: 7)
        );
        Equipment([.. Enumerable.Range(1, 4).Select(id => new TData_ItemEquipment { ItemID = id, EquipmentType = id })]);
        var other = Hold(3);
        var common = Hold(4);
        // This item has the same row as the one before and differs only in its serial number, so
        // it shows that equal items keep the order in which they came.
        var better = Hold(4);
        var mine = Hold(2);
        var locked = Hold(1, item => item.locked = true);
        var preset = Hold(1, Linked(SYMBOLICLINK_CATEGORY.EQUIPMENT, index: 1));
        var worn = Hold(4, Linked(SYMBOLICLINK_CATEGORY.EQUIPMENT));
        // First comes what is worn in the active set, then what another set uses, then locked
        // items. The rest goes by quality, 5 before 3. The item for another class is last,
        // although its quality of 2 is above that of the locked one.
        Assert.Equal([worn, preset, locked, mine, common, better, other], ConstItem.GetInvenTabSorting(eInvenTabType.Equipment));
        // Sorting by quality gives the item of the other set no special place: it falls behind the
        // others with its quality of 1, but still ahead of the item that the character cannot use.
        Assert.Equal(
            [worn, locked, mine, common, better, preset, other],
            ConstItem.GetEquipmentSort(eInvenTabType.Equipment, eEquipSortType.Quality)
        );
        Assert.Null(ConstItem.GetInvenTabSorting_InMarket(eInvenTabType.Equipment));
        // Switching to set 1 swaps the worn items: the one linked with index 1 is now current and
        // the one linked with index 0 is not.
        ConstItem.SetEquipSetActive(1);
        Assert.Equal([preset], ConstItem.GetCurrentEquipItemList());
    }

    [Fact]
    public void Broken_equipment_counts_as_worse_and_relics_never_break()
    {
        Items(Row(1, eItemType.Equipment), Row(2, eItemType.Equipment), Row(3, eItemType.AntiqueEquipment));
        Equipment([
            .. new[] { 1, 2 }.Select(id => new TData_ItemEquipment
            {
                ItemID = id,
                EquipmentType = (int)eEquipmentType.Weapon,
                MainStatType = 6,
                MainStatValue = id * 10,
            }),
        ]);
        _tables.ItemAntiqueEquipmentTable.Take((TData_ItemAntiqueEquipment[])[new() { ItemID = 3, EquipmentType = 1 }]);
        _tables.ItemWeaponTable.Take((TData_ItemWeapon[])[new() { ItemID = 3, MinDamage = 30 }]);
        var worn = Linked(SYMBOLICLINK_CATEGORY.EQUIPMENT, slot: (int)eEquipmentType.Weapon);
        var plain = Hold(1, item => item.durability = 5);
        // The relic is given no durability at all, unlike the plain weapon, and must still count
        // with its full damage of 30 against 10.
        var relic = Hold(3, worn);
        Assert.Null(ConstItem.GetBetterEquipment(eEquipmentType.Weapon));
        ConstItem.RemoveMyItem(relic.serial_number);
        // The worn weapon has the higher stat, 20 against 10, but a durability of 0 makes it lose
        // to the plain one.
        var broken = Hold(2, worn + (item => item.durability = 0));
        Assert.Equal(plain, ConstItem.GetBetterEquipment(eEquipmentType.Weapon));
        Assert.Equal((true, false), (ConstItem.IsBetterThanWorn(plain), ConstItem.IsBetterThanWorn(broken)));
        // Hold runs before GetBetterEquipment, as arguments are evaluated from left to right, so
        // the new relic is already among the items when the best one is chosen.
        Assert.Equal(Hold(3), ConstItem.GetBetterEquipment(eEquipmentType.Weapon));
    }

    /// <summary>In the battle power that players see, a gem counts by its bare value, and a relic's option not at all.</summary>
    [Fact]
    public void Gems_and_options_of_relics_are_not_given_up_for_less()
    {
        Items(Row(1, eItemType.Equipment), Row(2, eItemType.Equipment), Row(3, eItemType.AntiqueEquipment), Row(30, eItemType.Gem));
        Equipment([
            .. new[] { 1, 2 }.Select(id => new TData_ItemEquipment
            {
                ItemID = id,
                EquipmentType = (int)eEquipmentType.Weapon,
                EquipmentOptionCategoryType = 1,
                MainStatType = 6,
                MainStatValue = id * 9,
            }),
        ]);
        _tables.ItemAntiqueEquipmentTable.Take((TData_ItemAntiqueEquipment[])[new() { ItemID = 3, EquipmentType = 1 }]);
        _tables.ItemWeaponTable.Take((TData_ItemWeapon[])[new() { ItemID = 3, MinDamage = 10 }]);
        _tables.ItemGemTable.Take((TData_ItemGem[])[new() { ItemID = 30, GemType = 2 }]);
        _tables.ItemGemStatTable.Take(
            (TData_ItemGemStat[])
                [
                    new()
                    {
                        // Category 1 is also the EquipmentOptionCategoryType of both weapons
                        // above.
                        ItemID = 30,
                        OptionCategoryType = 1,
                        StatType = 5,
                        StatValue = 5,
                    },
                ]
        );
        var worn = Linked(SYMBOLICLINK_CATEGORY.EQUIPMENT, slot: (int)eEquipmentType.Weapon) + (item => item.durability = 5);
        var found = Hold(2, item => item.durability = 5);
        // Checks that the shown battle power would rise with the found weapon, while the advice is
        // still to keep the worn one. It then removes the worn item, so that the next one has the
        // slot to itself.
        void Keeps(ITEM_INFO mine)
        {
            Assert.True(ConstItem.GetBattlePowerGain(found) > 0);
            Assert.Null(ConstItem.GetBetterEquipment(eEquipmentType.Weapon));
            ConstItem.RemoveMyItem(mine.serial_number);
        }
        // The found weapon has 18. The shown power of this one is 9 + 5 = 14, a loss on paper, but
        // the gem's 5 points of Damage weigh 2 each, so it is really worth 9 + 10 = 19.
        Keeps(Hold(1, worn + (item => item.socket_info_list.Add(new() { item_id = 30 }))));
        // The relic shows only its 10 damage, but with the option it is worth 10 + 5 × 2 = 20,
        // again more than 18.
        Keeps(
            Hold(
                3,
                worn
                    + (
                        item =>
                        {
                            item.antique_equipment_option_sync = true;
                            item.antique_equipment_option_list.Add(new() { stat_type = STAT_TYPE.Damage, value = 5 });
                        }
                    )
            )
        );
        // Without a gem the same weapon is worth only 9, so the found one wins. This shows that
        // the gem made the difference above.
        Hold(1, worn);
        Assert.Equal(found, ConstItem.GetBetterEquipment(eEquipmentType.Weapon));
    }

    [Fact]
    public void An_empty_potion_slot_is_filled_as_the_player_likes()
    {
        Items(Row(100, eItemType.Potion), Row(200, eItemType.Potion), Row(300, eItemType.Potion, maxLevel: 5));
        _tables.ItemPotionTable.Take(
            (TData_ItemPotion[])
                [.. new[] { 100, 200, 300 }.Select(id => new TData_ItemPotion { ItemID = id, PotionType = (int)ePotionType.HP })]
        );
        Hold(200);
        Hold(100);
        Hold(300);
        // Potion 300 is left out both times, because its MaxRequireLevel of 5 is below the
        // character's level 10. The other two have the same ItemLevel, so the first argument alone
        // turns the choice from one to the other.
        Assert.Equal(200, ConstItem.GetPotionInfo_byItemLevel(true, 1).item_id);
        Assert.Equal(100, ConstItem.GetPotionInfo_byItemLevel(false, 1).item_id);
        // Owning a potion does not fill the slot; only a CONSUMPTION link with that slot number
        // does.
        Assert.False(ConstItem.IsRegisterPotionSlot(1));
        Hold(100, Linked(SYMBOLICLINK_CATEGORY.CONSUMPTION, slot: 1));
        Assert.True(ConstItem.IsRegisterPotionSlot(1));
    }

    [Fact]
    public void Costumes_that_cover_each_other_conflict()
    {
        _tables.ItemCostumeTable.Take(
            (TData_ItemCostume[])
                [
                    new()
                    {
                        ItemID = 1,
                        CostumeEquipSlotType = 2,
                        HasBodyArmor = 1,
                    },
                    new()
                    {
                        ItemID = 2,
                        CostumeEquipSlotType = 3,
                        IsFull = 1,
                    },
                    new()
                    {
                        ItemID = 3,
                        CostumeEquipSlotType = 6,
                        HasHelm = 1,
                    },
                    new()
                    {
                        ItemID = 4,
                        CostumeEquipSlotType = 5,
                        IsFull = 1,
                    },
                ]
        );
        List<TData_Item> worn = [.. new[] { 2, 3, 4 }.Select(id => Row(id, eItemType.Costume))];
        // No two of these costumes share a slot type, so the conflicts come from what a costume
        // covers. Costume 4 is free to stay although it is marked IsFull like costume 2: the slot
        // type matters as well as the flag.
        Assert.Equal([2, 3], ConstItem.GetConflictCostumeList(worn, Row(1, eItemType.Costume)).Select(row => row.ItemID));
        // Two costumes that are both IsFull do not conflict when their slot types are 3 and 5.
        Assert.Empty(ConstItem.GetConflictCostumeList(worn[..1], Row(4, eItemType.Costume)));
    }

    /// <summary>
    /// Under a day the exact time is shown, unless it rounds to 24 hours: 23:40 becomes one day,
    /// and the zero hours are left out. 50 hours are 2 days and 2 hours, and from 1000 days on the
    /// number stops at 999+.
    /// </summary>
    [Theory]
    [InlineData(23 * 3600 + 20 * 60 + 5, "23:20:05")]
    [InlineData(23 * 3600 + 40 * 60, "1 d")]
    [InlineData(50 * 3600, "2 d 2 h")]
    [InlineData(1000 * 86400, "999+ d")]
    [InlineData(-1, "over")]
    public void Remaining_time_is_shown_roughly(int seconds, string text)
    {
        _tables.LocaleTable.Take(
            (TData_Locale[])
                [
                    new() { Key = "UI_DurationItem_Info_Desc_2", Text = "{0} d {1} h" },
                    new() { Key = "UI_DurationItem_Info_Desc_3", Text = "{0} d" },
                    new() { Key = "UI_DurationItem_Expired", Text = "over" },
                ]
        );
        Clock.SetUtcNow(new(2026, 3, 1, 0, 0, 0, DateTimeKind.Utc));
        // Expiry times are compared with a clock nine hours ahead of UTC, so an item with seconds
        // = 0 would run out exactly now and one with -1 has just expired.
        var item = new ITEM_INFO { expiry_time = new DateTimeOffset(2026, 3, 1, 9, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds() + seconds };
        Assert.Equal(text, ConstItem.GetDurationString_RemainedDuration(item));
        Assert.Equal(seconds < 0, ConstItem.isExpiryItem(item));
    }

    [Fact]
    public void Registered_collection_items_add_up()
    {
        Items(Row(1, eItemType.Mount), Row(2, eItemType.Mount));
        _tables.ItemCollectionTable.Take((TData_ItemCollection[])[new() { ItemID = 1, MaxLevel = 3 }, new() { ItemID = 2, MaxLevel = 3 }]);
        _tables.ItemCollectionLevelTable.Take(
            (TData_ItemCollectionLevel[])
                [
                    new()
                    {
                        ItemID = 1,
                        Level = 3,
                        EquipStatType = 52,
                        EquipStatValue = 0.1f,
                    },
                    new()
                    {
                        ItemID = 2,
                        Level = 1,
                        EquipStatType = 52,
                        EquipStatValue = 0.15f,
                    },
                ]
        );
        // Sets the level and links the item as a registered mount, since the bonus counts
        // registered items.
        Action<ITEM_INFO> At(int level) =>
            item =>
            {
                item.equipment_level = level;
                Linked(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_MOUNT)(item);
            };
        // Level 9 is above the item's MaxLevel and counts as 3, which gives 0.1. The second mount
        // adds 0.15 at level 1, and its copy at level 0 has no level row and adds nothing. Both
        // bonuses are for stat 52, so they are summed into one line of 25%.
        Hold(1, At(9));
        Hold(2, At(1));
        Hold(2, At(0));
        Assert.Equal("25%", Assert.Single(ConstCollection.GetCollectionItemBonusStat(eItemType.Mount)).Value);

        // A set seen for the first time and its rise to level 1 both answer true; the next rise,
        // to level 2, answers false.
        Assert.True(ConstCollection.UpdateCollectionSet(new COLLECTION_SET_INFO { collection_set_id = 1 }));
        Assert.True(ConstCollection.UpdateCollectionSet(new COLLECTION_SET_INFO { collection_set_id = 1, collection_set_level = 1 }));
        Assert.False(ConstCollection.UpdateCollectionSet(new COLLECTION_SET_INFO { collection_set_id = 1, collection_set_level = 2 }));
    }

    [Fact]
    public void World_notices_name_what_happened()
    {
        Items(Row(7, eItemType.Equipment, quality: 4));
        ConstItem.GetItemData(7).PlusMarkable = 2;
        _tables.ItemQualityTypeTable.Take(
            (TData_ItemQualityType[])
                [
                    new()
                    {
                        Index = 4,
                        Name = "Epic",
                        QualityLetter = "E",
                        ColorCode = "aa00ff",
                    },
                ]
        );
        _tables.EntityTable.Take((TData_Entity[])[new() { EntityID = 8, Name = "Boss" }]);
        _tables.WorldMsgTable.Take(
            (TData_WorldMsg[])
                [
                    new() { Index = 1, Key = "boss" },
                    new() { Index = 3, Key = "got" },
                    new() { Index = 8, Key = "end" },
                    new() { Index = 10, Key = "broken" },
                ]
        );
        _tables.LocaleTable.Take(
            (TData_Locale[])
                [
                    new() { Key = "boss", Text = "{0} on {1}" },
                    new() { Key = "got", Text = "{0} {1} {2}" },
                    new() { Key = "broken", Text = "{0} {5}" },
                    new() { Key = "Boss", Text = "Wyrm" },
                    new() { Key = "Epic", Text = "Epic" },
                    new() { Key = "item", Text = "Blade" },
                    new() { Key = "WorldMsgNotice_PetRace_End2", Text = "{0} won" },
                ]
        );
        static string Text(int type, int entity, int forge = 0) =>
            GetWorldMsg(
                new()
                {
                    msg_type = (WORLD_NOTIFY_TYPE)type,
                    entity_id = entity,
                    forgelevel = forge,
                    char_name_1 = "Ann",
                    rate = -1,
                }
            );
        Assert.Equal("Wyrm on 1", Text(1, 8));
        // An entity that is not in the table gives no notice at all, rather than one with a gap.
        Assert.Equal("", Text(1, 99));
        // The five plus signs are the item's PlusMarkable of 2 and the forge level of 3 added up.
        // The item's name is put between colour tags taken from its quality row.
        Assert.Equal("Ann [Epic (E +++++)] [aa00ff]Blade[-]", Text(3, 7, forge: 3));
        // This notice takes its text from the PetRace key and not from its row's key "end", which
        // has no text. An unknown entity is named here instead of emptying the notice.
        Assert.Equal("Unknown won", Text(8, 1));
        // The text asks for an argument that does not exist; it is then shown unformatted and no
        // exception gets out.
        Assert.Equal("{0} {5}", Text(10, 7));
        // Type 2 has no row in the message table, so the result is empty.
        Assert.Equal("", Text(2, 8));
    }
}
