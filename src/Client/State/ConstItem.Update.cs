/*
 * Keeps the hero's items in step with partial updates. `UpdateMyItem` finds each item by serial
 * number and adds it, merges the sent fields through `UpdateItem`, or removes it; then
 * `SetCachingItemList` rebuilds the lists derived from `_itemList`. `_itemList` and `_itemDic`
 * must hold the same objects, so both change together. The index behind `ItemsOf` is built on
 * demand, and code that changes the items sets `_byId` to null to have it rebuilt.
 */
#nullable enable
namespace Vandor.Client;

// Applies item updates from the server, which contain only the changed fields.
public static partial class ConstItem
{
    // Items by their id, because most lookups are by id. Rebuilt on the first lookup after a change.
    static Dictionary<int, List<ITEM_INFO>>? _byId;
    /// <summary>
    /// The list that `_byId` was built from. If the hero gets a different list object, the
    /// references differ and the index is rebuilt.
    /// </summary>
    static List<ITEM_INFO>? _indexed;
    /// <summary>
    /// Shared answer for ids that are not owned. Callers of `ItemsOf` must only read the result,
    /// since it is either this list or part of the index itself.
    /// </summary>
    static readonly List<ITEM_INFO> None = [];

    static void ForgetHero()
    {
        (_byId, _indexed) = (null, null);
        _dicBattlePower.Clear();
    }

    static List<ITEM_INFO> ItemsOf(int itemId)
    {
        // This notices a replaced list, but not an item added to or removed from the same list;
        // such changes must reset `_byId`.
        if (_byId == null || _indexed != GetMyCharInfo()._itemList)
        {
            _indexed = GetMyCharInfo()._itemList;
            _byId = [];
            // Each group keeps the order of `_itemList`: ids 7, 9, 7 give two items under 7 and
            // one under 9.
            foreach (var item in _indexed)
                if (_byId.TryGetValue(item.item_id, out var same))
                    same.Add(item);
                else
                    _byId.Add(item.item_id, [item]);
        }
        return _byId.GetValueOrDefault(itemId, None);
    }

    /// <summary>Item id of an update, which may contain only what has changed. Call this before the update is applied.</summary>
    public static int IdOf(ITEM_INFO update) => GetItemInfoBySN(update.serial_number)?.item_id ?? update.item_id;

    /// <summary>Applies a list of item updates. If lstGain is given, the items gained are added to it.</summary>
    public static void UpdateMyItem(List<ITEM_INFO>? lstItem, List<ITEM_INFO>? lstGain)
    {
        if (lstItem is not { Count: > 0 })
            return;
        // Removed items are collected first, so that the list is scanned once at the end and not
        // once per item.
        HashSet<ITEM_INFO>? gone = null;
        foreach (var item in lstItem)
        {
            // Looked up anew for each entry, so a second entry for the same serial number is
            // compared with the result of the first.
            var held = GetItemInfoBySN(item.serial_number);
            // A second ticket or rental adds its time to the first one.
            var isLonger = held is { expiry_time: > 0 } && held.expiry_time < item.expiry_time;
            // Must run before the update is applied, because the gain is the difference to the old
            // amount: 3 held and 10 sent gives a gain of 7. A longer expiry time counts as a gain
            // of 1.
            if (lstGain != null && (held == null ? item.item_idSpecified : isLonger || held.amount < item.amount))
                lstGain.Add(
                    held == null
                        ? item
                        : new ITEM_INFO
                        {
                            item_id = held.item_id,
                            serial_number = held.serial_number,
                            amount = isLonger ? 1 : item.amount - held.amount,
                        }
                );
            // An amount that was not sent means unchanged, not zero. An update with only the lock
            // flag is merged, while a sent amount of 0 removes the item.
            if (held == null)
                AddMyItem(item);
            else if (!item.amountSpecified || item.amount > 0)
                UpdateItem(held, item);
            else
            {
                GetMyCharInfo()._itemDic.Remove(item.serial_number);
                (gone ??= []).Add(held);
            }
        }
        // Has to come before the rebuild below, which reads `_itemList` and would otherwise list
        // removed items as equipped.
        if (gone != null)
            GetMyCharInfo()._itemList.RemoveAll(gone.Contains);
        // Also resets the index by id, which removals and changed item ids have made stale. The
        // change is reported only after this, when the lists agree again.
        SetCachingItemList();
        Records.Changed(eRecord.Items);
    }

    public static void AddMyItem(ITEM_INFO item_info)
    {
        // Without an item id there is nothing to create. The serial number check keeps the item
        // from being listed twice and `Add` below from throwing on a duplicate key.
        if (!item_info.item_idSpecified || IsHaveItem(item_info.serial_number))
            return;
        // The hero gets an object of its own, not the message. Fields that were not sent keep
        // their defaults.
        var added = new ITEM_INFO();
        UpdateItem(added, item_info);
        GetMyCharInfo()._itemList.Add(added);
        GetMyCharInfo()._itemDic.Add(item_info.serial_number, added);
        _byId = null;
    }

    /// <summary>
    /// The amount sent is what remains, not what is taken away: 5 held and 2 sent leaves 2. Unknown
    /// serial numbers are ignored.
    /// </summary>
    public static void RemoveMyItem(ITEM_INFO item_info)
    {
        if (GetItemInfoBySN(item_info.serial_number) is not { } held)
            return;
        if (item_info.amountSpecified && item_info.amount <= 0)
            RemoveMyItem(item_info.serial_number);
        else
            UpdateItem(held, item_info);
    }

    /// <summary>
    /// Returns false if the serial number is unknown, and then changes nothing.
    /// </summary>
    public static bool RemoveMyItem(long sn)
    {
        if (!GetMyCharInfo()._itemDic.Remove(sn, out var held))
            return false;
        GetMyCharInfo()._itemList.Remove(held);
        _byId = null;
        return true;
    }

    /// <summary>Rebuilds the lists of equipped items, costumes and items with a limited duration.</summary>
    public static void SetCachingItemList()
    {
        _byId = null;
        var my = GetMyCharInfo();
        // The lists are cleared in place, so references handed out earlier show the new content.
        // Don't call this while looping over one of them.
        my._equipItemList.Clear();
        my._costumeItemList.Clear();
        my._periodItemList.Clear();
        foreach (var item in my._itemList)
        {
            // Only equipment links of the active set count: with set 1 active, an item linked to
            // sets 0 and 1 is added once. Costume links count whatever their index.
            foreach (var link in item.symboliclink_info_list)
                if (link.symboliclink_category == SYMBOLICLINK_CATEGORY.SYMBOLICLINK_COSTUME)
                    my._costumeItemList.Add(item);
                else if (
                    link.symboliclink_category == SYMBOLICLINK_CATEGORY.EQUIPMENT
                    && link.index == my._MyNetPlayerInfo._equipSetActiveNum
                )
                    my._equipItemList.Add(item);
            // Tokens are left out although they can expire, and so are items without a table row.
            if (item.expiry_time > 0 && RowOf(item) is { } row && row.ItemType != (int)eItemType.Token)
                my._periodItemList.Add(item);
        }
    }

    /// <summary>Copies the fields that the update contains. A list is always sent whole, and a flag says whether it was sent.</summary>
    public static void UpdateItem(ITEM_INFO myItem, ITEM_INFO item_info)
    {
        // The flags, not the values, decide what is copied, so a sent 0 or false does overwrite:
        // `locked` sent as false unlocks the item.
        if (item_info.serial_numberSpecified)
            myItem.serial_number = item_info.serial_number;
        if (item_info.amountSpecified)
            myItem.amount = item_info.amount;
        if (item_info.belongSpecified)
            myItem.belong = item_info.belong;
        if (item_info.durabilitySpecified)
            myItem.durability = item_info.durability;
        if (item_info.enchant_chain_fail_countSpecified)
            myItem.enchant_chain_fail_count = item_info.enchant_chain_fail_count;
        if (item_info.enchant_levelSpecified)
            myItem.enchant_level = item_info.enchant_level;
        if (item_info.equipment_expSpecified)
            myItem.equipment_exp = item_info.equipment_exp;
        if (item_info.equipment_levelSpecified)
            myItem.equipment_level = item_info.equipment_level;
        if (item_info.expiry_timeSpecified)
            myItem.expiry_time = item_info.expiry_time;
        if (item_info.forge_levelSpecified)
            myItem.forge_level = item_info.forge_level;
        if (item_info.item_container_categorySpecified)
            myItem.item_container_category = item_info.item_container_category;
        // A changed id makes the index by id stale; `UpdateMyItem` resets it after the whole
        // batch.
        if (item_info.item_idSpecified)
            myItem.item_id = item_info.item_id;
        if (item_info.lockedSpecified)
            myItem.locked = item_info.locked;
        if (item_info.max_durabilitySpecified)
            myItem.max_durability = item_info.max_durability;
        // Without the flag, an empty list means that the links were not sent; with it, that the
        // item has no links any more, for example after it was taken off.
        if (item_info.symboliclink_info_syncSpecified)
        {
            myItem.symboliclink_info_sync = item_info.symboliclink_info_sync;
            myItem.symboliclink_info_list.Refill(item_info.symboliclink_info_list);
        }
        if (item_info.antique_equipment_option_syncSpecified)
            myItem.antique_equipment_option_list.Refill(item_info.antique_equipment_option_list);
        if (item_info.equipment_option_syncSpecified)
            myItem.equipment_option_list.Refill(item_info.equipment_option_list);
        if (item_info.socket_info_syncSpecified)
            myItem.socket_info_list.Refill(item_info.socket_info_list);
    }
}
