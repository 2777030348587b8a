/*
 * Fills a few tables, puts an ItemSlotEquip on a small tree of labels and sprites, and reads back
 * what the slot writes there. The slot is driven first by a full item record and then by bare item
 * IDs, and it keeps its state between these steps, so their order matters. The test also covers
 * the search through nested reward boxes and the hours recorded from mail.
 */
namespace Vandor.Client.Tests;

public class ItemSlotTests : ClientTest
{
    /// <summary>
    /// GetOrAdd makes the label on the first call, before the slot component is added, and hands
    /// back that same label when the assertions read it.
    /// </summary>
    static Label Text(SceneObject slot, string name) => slot.Find(name).GetOrAdd<Label>();

    [Fact]
    public void A_slot_shows_amount_quality_and_time_left()
    {
        var tables = new GameTables();
        GExcelTableMgr.Use(tables);
        tables.ItemTable.Take(
            (TData_Item[])
                [
                    new()
                    {
                        ItemID = 1,
                        ItemType = 14,
                        ItemQualityType = 3,
                        PlusMarkable = 2,
                        RequireClassID = 2,
                    },
                    new()
                    {
                        ItemID = 2,
                        ItemType = 12,
                        IsDirectUse = 1,
                    },
                    new()
                    {
                        ItemID = 3,
                        ItemType = 14,
                        Duration = 24,
                    },
                ]
        );
        tables.ItemQualityTypeTable.Take(
            (TData_ItemQualityType[])
                [
                    new()
                    {
                        Index = 3,
                        ColorCode = "3f78c0",
                        QualityLetter = "A",
                    },
                ]
        );
        tables.EntityTable.Take((TData_Entity[])[new() { EntityID = 2, Name = "PC_Wizard" }]);
        tables.LocaleTable.Take((TData_Locale[])[new() { Key = "PC_Wizard", Text = "Wizard" }]);
        tables.ItemTreasureBoxRewardTable.Take(
            (TData_ItemTreasureBoxReward[])
                [new() { ItemID = 9, RewardItemID = 2 }, new() { ItemID = 2, RewardItemID = 2 }, new() { ItemID = 2, RewardItemID = 3 }]
        );
        var go = Tree("slot", "spr_item", "spr_bg", "txt_count", "txt_quality", "txt_enchant_level", "txt_tier", "spr_periodicon");
        foreach (var name in new[] { "txt_count", "txt_quality", "txt_enchant_level", "txt_tier" })
            Text(go, name);
        foreach (var name in new[] { "spr_item", "spr_bg", "spr_periodicon" })
            go.Find(name).Add<Sprite>();
        var slot = go.Add<ItemSlotEquip>();

        slot.SetItemInfo(
            new()
            {
                item_id = 1,
                amount = 1234567,
                enchant_level = 12,
                forge_level = 1,
            },
            false,
            true
        );
        // The class name takes two lookups: RequireClassID 2 leads to EntityID 2, whose Name,
        // PC_Wizard, is the locale key of "Wizard".
        Assert.Equal(
            ("1,234,567", "[3f78c0]A +++", "+12", "Wizard"),
            (Text(go, "txt_count").Text, Text(go, "txt_quality").Text, Text(go, "txt_enchant_level").Text, Text(go, "txt_tier").Text)
        );
        Assert.Equal("03_item_bg_03", go.Find("spr_bg").Get<Sprite>().SpriteName);
        // Item 77 has no row, so the slot must fall back to ID 0 and background 00, and hide the
        // count in spite of the amount 5.
        slot.SetItemID(77, 5);
        Assert.Equal((false, "03_item_bg_00", 0), (go.Find("txt_count").Active, go.Find("spr_bg").Get<Sprite>().SpriteName, slot._itemID));

        // A box that contains itself must not make the search endless.
        Assert.True(ItemSlotBasic.FindReward(9, 3));
        // Item 1 is nowhere in the chain 9, 2, 3, so this search ends only after following
        // everything, the box inside itself included.
        Assert.False(ItemSlotBasic.FindReward(9, 1));

        var hours = 0;
        Assert.False(PopupGetItem.TryGetValue(1, ref hours));
        PopupGetItem.RecordMail(1, 24);
        PopupGetItem.RecordMail(1, 72);
        slot.SetItemID(1, 1);
        // Two mails were recorded for the item, and the 24 hours must survive the later 72. The
        // row of item 1 sets no Duration, so the hours come from those records.
        Assert.True(PopupGetItem.TryGetValue(1, ref hours) && hours == 24 && go.Find("spr_periodicon").Active);
    }
}
