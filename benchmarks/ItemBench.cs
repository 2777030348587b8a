/*
 * Fills the item tables and a bag with 300 pieces of equipment, and then races a plain loop, the
 * update of one item and the sorted list of a tab. ConstItem holds the bag between the calls, so
 * the tables come first, then the full update, and only then the measured changes. The plain loop
 * enters the race first, and the other times are printed relative to it.
 */
using Vandor.Client;
using Vandor.Engine;
using Vandor.GameData;
using Vandor.Protocol;

namespace Vandor.Benchmarks;

/// <summary>Compares the update of one changed item in a bag of 300 with a plain loop over the items and their links.</summary>
static class ItemBench
{
    public static void Run()
    {
        Runtime.Start(new SilentPlatform(), stepped: true);
        var tables = new GameTables();
        GExcelTableMgr.Use(tables);
        tables.ItemTable.Take(
            (TData_Item[])
                [
                    .. Enumerable
                        .Range(1, 300)
                        .Select(id => new TData_Item
                        {
                            ItemID = id,
                            ItemType = (int)eItemType.Equipment,
                            ItemQualityType = id % 7,
                        }),
                ]
        );
        // Both tables use the same ids from 1 to 300, so each item has its equipment row. The
        // types run from 1 to 10.
        tables.ItemEquipmentTable.Take(
            (TData_ItemEquipment[])
                [.. Enumerable.Range(1, 300).Select(id => new TData_ItemEquipment { ItemID = id, EquipmentType = 1 + id % 10 })]
        );
        var items = Enumerable
            .Range(1, 300)
            .Select(id =>
            {
                var item = new ITEM_INFO
                {
                    serial_number = id,
                    item_id = id,
                    amount = 1,
                    symboliclink_info_sync = true,
                };
                // Only the 30 items with an id divisible by 10 get a link. The slot is the
                // remainder by 100, so items 100, 200 and 300 share slot 0.
                if (id % 10 == 0)
                    item.symboliclink_info_list.Add(new() { symboliclink_category = SYMBOLICLINK_CATEGORY.EQUIPMENT, slot = id % 100 });
                return item;
            })
            .ToList();
        ConstItem.UpdateMyItem(items, null);

        var held = ConstItem.GetCurrentItemList();
        // The change names its item by serial number and leaves item_id unset. The same list is
        // passed in each run.
        List<ITEM_INFO> change = [new() { serial_number = 150, amount = 2 }];
        var equipped = 0;
        new Race()
            .Add(
                "plain pass",
                () =>
                {
                    foreach (var item in held)
                    foreach (var link in item.symboliclink_info_list)
                        if (link.index == 0)
                            equipped++;
                }
            )
            .Add("update of one item", () => ConstItem.UpdateMyItem(change, null))
            .Add("tab in display order", () => ConstItem.GetInvenTabSorting(eInvenTabType.Equipment))
            .Run("items");
    }
}
