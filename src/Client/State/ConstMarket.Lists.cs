/*
 * Keeps the market lists that the server sends and derives from them what the market screens can
 * show. The setters replace a cached list as a whole, while UpdateMarketItem patches a single
 * offer and keeps the count of its item type in step. The queries read these caches together with
 * the item tables. The filters and most sorts work on a list that the caller passes in, through
 * the shared helpers Filter and Order. Some results are the caller's own list or hold the cached
 * objects themselves, so check for that before changing a result.
 */
#nullable enable
namespace Vandor.Client;

// Lists of the market: item types in a category, and the offers for one item type. A filter without matches returns null.
public static partial class ConstMarket
{
    // ---- Answers from the server

    public static void SetMarketCategoryList(List<MARKET_CATEGORY_INFO> list) => mMarketCategoryInfoList = list;

    public static void SetMarketItemInfoList(List<MARKET_ITEM_INFO> list) => mMarketItemInfoList = list;

    /// <summary>
    /// The list itself must not be null, but a null entry in it is skipped by UpdateMarketItem.
    /// </summary>
    public static void UpdateMarketItemList(List<MARKET_ITEM_INFO> list)
    {
        foreach (var entry in list)
            UpdateMarketItem(entry);
    }

    /// <summary>Updates an offer, or removes it if it is no longer on sale. New offers come with the next list.</summary>
    public static void UpdateMarketItem(MARKET_ITEM_INFO updateMarektItem)
    {
        // A null update, a missing list and an unknown offer all give -1 and end at the next
        // check. Past that check, the update and the list are both known to exist, which is what
        // the null-forgiving marks below rely on.
        var at =
            updateMarektItem == null
                ? -1
                : mMarketItemInfoList?.FindIndex(entry => entry.market_item_id == updateMarektItem.market_item_id) ?? -1;
        if (at < 0)
            return;
        if (updateMarektItem!.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE)
            mMarketItemInfoList![at] = updateMarektItem;
        else
        {
            // The item id must be read before the removal, because afterwards the index points to
            // the next offer or past the end.
            var item = mMarketItemInfoList![at].item_info?.item_id;
            mMarketItemInfoList.RemoveAt(at);
            // The list of kinds isn't requested again when the player goes back to it.
            if (mMarketCategoryInfoList?.Find(line => line.item_id == item) is { registered_count: > 0 } kind)
                kind.registered_count--;
        }
    }

    // ---- Items in a category

    static TData_Item? RowOf(int itemId) => GExcelTableMgr.ItemTable.TryGetData(itemId);

    /// <summary>
    /// With isShowExistItemList, null means that no line belongs to the category, while an empty
    /// list means that lines belong to it but none has offers. Two lines with counts 0 and 0 give
    /// an empty list, and with counts 0 and 4 they give one line.
    /// </summary>
    public static List<MARKET_CATEGORY_INFO>? GetCurrentSelectCategoryList(int categoryID, bool isShowExistItemList)
    {
        if (mMarketCategoryInfoList == null)
        {
            GLog.Log($"Null mMarketCategoryInfoList : {categoryID}");
            return null;
        }
        bool Belongs(MARKET_CATEGORY_INFO line) => RowOf(line.item_id)?.MarketGoodsID == categoryID;
        if (isShowExistItemList)
        {
            var belonging = mMarketCategoryInfoList.FindAll(Belongs);
            return belonging.Count > 0 ? belonging.FindAll(static line => line.registered_count > 0) : null;
        }
        // Here the market table leads, so items without offers appear too, in the order of the
        // table's rows.
        if (!GExcelTableMgr.GetDataList_MarketItems(categoryID, out var rows))
        {
            GLog.Log($"Null categoryMarketItemList  : {categoryID}");
            return null;
        }
        var lines = new List<MARKET_CATEGORY_INFO>();
        // An item that the server didn't list gets a new line with count 0, which isn't added to
        // the cache. A known line is the cached object itself, so a later change of its count
        // shows in both lists. It is skipped if its item row names another category.
        foreach (var row in rows)
            if (mMarketCategoryInfoList.Find(line => line.item_id == row.ItemId) is not { } known)
                lines.Add(new() { item_id = row.ItemId, registered_count = 0 });
            else if (Belongs(known))
                lines.Add(known);
        return lines.Count > 0 ? lines : null;
    }

    /// <summary>
    /// The counts cover the whole cached offer list without looking at itemID, so that list must
    /// hold the offers for this item when the method is called.
    /// </summary>
    public static List<MARKET_CATEGORY_INFO_ITEMLEVEL>? GetCurrentSelectItemList_ByLevel(int itemID)
    {
        var most = ConstItem.IsEquipmentType(itemID)
            ? GExcelTableMgr.ItemEquipmentTable.TryGetData(itemID)?.MaxEquipmentLevel
            : GExcelTableMgr.ItemGemTable.TryGetData(itemID)?.MaxGemLevel;
        var levels = new List<MARKET_CATEGORY_INFO_ITEMLEVEL>();
        // The maximum level is included: 3 checks levels 0, 1, 2 and 3. Without a table row the
        // maximum is null, the comparison is false at once, and the result is null.
        for (var level = 0; level <= most; level++)
            if (GetCurrentSelectItemListCount_ByLevel(level) is > 0 and var count)
                levels.Add(new(itemID, count, level));
        return levels.Count > 0 ? levels : null;
    }

    /// <summary>
    /// Offers without item data have no level and match none, not even level 0.
    /// </summary>
    public static int GetCurrentSelectItemListCount_ByLevel(int level) =>
        mMarketItemInfoList?.Count(entry => entry.item_info?.equipment_level == level) ?? 0;

    public static MARKET_ITEM_INFO? GetLastSelectedMarketItemInfo(long marketSerialNum) =>
        mMarketItemInfoList?.FindLast(entry => entry.item_info != null && entry.market_item_id == marketSerialNum);

    // ---- Filters

    static List<T>? Filter<T>(List<T> list, int value, Func<T, int> itemOf, Func<int, bool> passes)
    {
        // Value 0 means "no filter" and hands back the same list, not a copy, so sorting the
        // result in place also reorders the caller's list. Any other value gives a new list, or
        // null without matches.
        if (list == null || value == 0)
            return list;
        var kept = list.FindAll(entry => passes(itemOf(entry)));
        return kept.Count > 0 ? kept : null;
    }

    /// <summary>
    /// An offer without item data is judged as item 0.
    /// </summary>
    static int ItemOf(MARKET_ITEM_INFO entry) => entry.item_info?.item_id ?? 0;

    static int ItemOf(MARKET_CATEGORY_INFO line) => line.item_id;

    /// <summary>Whether the class can use the item. Most costumes are for all classes.</summary>
    static bool IsFor(int item, ePlayerClassId classID) =>
        RowOf(item) is { } row && (row.RequireClassID == 0 || row.RequireClassID == (int)classID);

    /// <summary>
    /// An item without a costume row yields null, which equals no slot, so it is dropped.
    /// </summary>
    static bool IsWornOn(int item, eCostumeEquipSlotType type) =>
        GExcelTableMgr.ItemCostumeTable.TryGetData(item)?.CostumeEquipSlotType == (int)type;

    /// <summary>
    /// A row in the collection table is required in both cases. After that, a grow material passes
    /// if the caller asks for them, even when its changeform type differs or is missing.
    /// </summary>
    static bool IsShape(int item, eChangeformMarketCategory type, bool isGrownMaterial) =>
        GExcelTableMgr.ItemCollectionTable.TryGetData(item) is { } collected
        && (
            isGrownMaterial && collected.IsGrowMaterial > 0
            || GExcelTableMgr.ItemChangeformTable.TryGetData(item)?.ChangeformType == (int)type
        );

    public static List<MARKET_ITEM_INFO>? GetFilteredClass_MakretItemList(ePlayerClassId classID, List<MARKET_ITEM_INFO> list) =>
        Filter(list, (int)classID, ItemOf, item => IsFor(item, classID));

    public static List<MARKET_CATEGORY_INFO>? GetFilteredClass_MakretCategoryList(
        ePlayerClassId classID,
        List<MARKET_CATEGORY_INFO> list
    ) => Filter(list, (int)classID, ItemOf, item => IsFor(item, classID));

    public static List<MARKET_ITEM_INFO>? GetFilteredCostumeSlotType_MakretItemList(
        eCostumeEquipSlotType type,
        List<MARKET_ITEM_INFO> list
    ) => Filter(list, (int)type, ItemOf, item => IsWornOn(item, type));

    public static List<MARKET_CATEGORY_INFO>? GetFilteredCostumeSlotType_MakretCategoryList(
        eCostumeEquipSlotType type,
        List<MARKET_CATEGORY_INFO> list
    ) => Filter(list, (int)type, ItemOf, item => IsWornOn(item, type));

    /// <summary>
    /// With type None, Filter returns the list before IsShape runs, so isGrownMaterial has no
    /// effect then.
    /// </summary>
    public static List<MARKET_ITEM_INFO>? GetFilteredChangeformType_MakretItemList(
        eChangeformMarketCategory type,
        List<MARKET_ITEM_INFO> list,
        bool isGrownMaterial
    ) => Filter(list, (int)type, ItemOf, item => IsShape(item, type, isGrownMaterial));

    public static List<MARKET_CATEGORY_INFO>? GetFilteredChangeformType_MakretCategoryList(
        eChangeformMarketCategory type,
        List<MARKET_CATEGORY_INFO> list,
        bool isGrownMaterial
    ) => Filter(list, (int)type, ItemOf, item => IsShape(item, type, isGrownMaterial));

    // ---- Sort orders

    static List<T> Order<T, TKey>(IEnumerable<T>? list, Func<T, TKey> key, bool isRising) =>
        list == null ? null!
        : isRising ? [.. list.OrderBy(key)]
        : [.. list.OrderByDescending(key)];

    /// <summary>
    /// Items without a table row count as quality 0, so they share the place of the lowest quality.
    /// </summary>
    static int GradeOf(MARKET_CATEGORY_INFO line) => RowOf(line.item_id)?.ItemQualityType ?? 0;

    static List<MARKET_CATEGORY_INFO>? SortInPlace(List<MARKET_CATEGORY_INFO> list, bool isRising)
    {
        if (list == null)
            return null;
        // The sorted copy must be complete before the list is cleared, since it is built from that
        // list. Lines of equal quality keep their earlier order in both directions.
        var sorted = Order(list, GradeOf, isRising);
        list.Clear();
        list.AddRange(sorted);
        return list;
    }

    public static List<MARKET_CATEGORY_INFO>? GetCategoryList_SortByGrade(List<MARKET_CATEGORY_INFO> list, bool isIncrease) =>
        SortInPlace(list, isIncrease);

    /// <summary>Sorts by quality, best first. If isDescending is set, the order is ascending, despite its name.</summary>
    public static List<MARKET_CATEGORY_INFO>? GetCurrentSelectItemList_SortByGrade(List<MARKET_CATEGORY_INFO> list, bool isDescending) =>
        SortInPlace(list, isDescending);

    /// <summary>Sorts by the item names in the player's language. Items without a table row are left out, and they stay in the given
    /// list.</summary>
    public static List<MARKET_CATEGORY_INFO>? GetCurrentSelectItemList_SortByKorean(List<MARKET_CATEGORY_INFO> list, bool isAscending)
    {
        if (list == null)
            return null;
        // Names are sorted instead of lines, and each name is then exchanged for its line. The
        // lookup removes the line it finds, so two lines with the same name are each returned
        // once, instead of the first one twice.
        var names = list.FindAll(static line => RowOf(line.item_id) != null).ConvertAll(NameOf);
        names.Sort(StringComparer.OrdinalIgnoreCase);
        var sorted = names.ConvertAll(name => GetMarketCategoryInfo_ByString(list, name!)!);
        if (!isAscending)
            sorted.Reverse();
        return sorted;
    }

    static string? NameOf(MARKET_CATEGORY_INFO line) => RowOf(line.item_id) is { } row ? GetLanguageText(row.Name) : null;

    /// <summary>Finds an entry by name and removes it from the list.</summary>
    public static MARKET_CATEGORY_INFO? GetMarketCategoryInfo_ByString(List<MARKET_CATEGORY_INFO> list, string targetName)
    {
        // The match is exact, although the sort above ignores case. "Ring" and "ring" therefore
        // sort as equals, yet each leads to its own line.
        var at = list.FindIndex(line => NameOf(line) == targetName);
        if (at < 0)
            return null;
        var found = list[at];
        list.RemoveAt(at);
        return found;
    }

    /// <summary>
    /// No sort option, or one that isn't listed here, gives null. Otherwise the result is a new
    /// list, and the cached one keeps its order.
    /// </summary>
    public static List<MARKET_ITEM_INFO>? GetCurrentSelectItemList_ByLast(SortOption sortOption) =>
        sortOption?._sortOption switch
        {
            SORT_OPTION.LEVEL => Order(mMarketItemInfoList, static entry => entry.item_info?.equipment_level ?? 0, sortOption._isAsending),
            SORT_OPTION.ENCHANT => GetCurrentSelectItemList_SortByEnchantLevel(mMarketItemInfoList, sortOption._isAsending),
            SORT_OPTION.PRICE => GetCurrentSelectItemList_SortByPrice(mMarketItemInfoList, sortOption._isAsending),
            _ => null,
        };

    public static List<MARKET_CATEGORY_INFO_ITEMLEVEL> GetCurrentSelectItemList_SortByLevel(
        List<MARKET_CATEGORY_INFO_ITEMLEVEL> list,
        bool isAscending
    ) => Order(list, static entry => entry.item_level, isAscending);

    public static List<MARKET_ITEM_INFO> GetCurrentSelectItemList_SortByEnchantLevel(List<MARKET_ITEM_INFO> list, bool isAscending) =>
        Order(list, static entry => entry.item_info?.enchant_level ?? 0, isAscending);

    public static List<MARKET_ITEM_INFO> GetCurrentSelectItemList_SortByPrice(List<MARKET_ITEM_INFO> list, bool isAscending) =>
        Order(list, static entry => entry.unit_price, isAscending);
}

/// <summary>
/// The filter compares these numbers with ChangeformType in the table, so reordering the members or
/// inserting one changes which items match. None must stay 0, the value that switches the filter
/// off.
/// </summary>
public enum eChangeformMarketCategory
{
    None,
    HeroChange,
    Monster,
    NPC,
    GrownMaterial,
    Max,
}
