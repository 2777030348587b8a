#nullable enable
namespace Vandor.Client;

/// <summary>Node in the tree of the storage window's tabs: a tab, a sub-tab, or a filter condition.</summary>
public sealed class StorageInventoryCategorizeNode
{
    const int DEEPEST = 10;

    public StorageInventoryCategorizeNode() { }

    public StorageInventoryCategorizeNode(TData_StorageCategory row)
    {
        if (row != null)
            (Index, Depth, TableData) = (row.Index, (eStorageInventoryCategoryDepth)row.Depth, row);
    }

    public int Index { get; }
    public eStorageInventoryCategoryDepth Depth { get; }

    /// <summary>Table row of the tab or filter; null for the root of the tree.</summary>
    public TData_StorageCategory? TableData { get; }
    public StorageInventoryCategorizeNode? Parent { get; set; }
    public List<StorageInventoryCategorizeNode> Child { get; } = [];
    public List<StorageInventoryCategorizeNode> Filter { get; } = [];

    // This node and its parents. The number of steps is limited, because a faulty table may contain a cycle.
    IEnumerable<StorageInventoryCategorizeNode> Line(string operation)
    {
        var steps = 0;
        for (var node = this; node != null; node = node.Parent)
        {
            if (steps++ == DEEPEST)
            {
                GLog.LogError($"Error : {operation} Recursion Error on Index : {Index}");
                yield break;
            }
            yield return node;
        }
    }

    /// <summary>Applies the filters of all parents and of this node, from the top down.</summary>
    public List<ITEM_INFO> ApplyFilter(List<ITEM_INFO> list)
    {
        foreach (var node in Line("ConstStorage.ApplyFilter").Reverse())
            list = node.ProcessCurNodeFilter(list);
        return list;
    }

    /// <summary>Applies only this node's filters; an item must match one of them. Items with a limited duration never match.</summary>
    public List<ITEM_INFO> ProcessCurNodeFilter(List<ITEM_INFO> list) =>
        list is not { Count: > 0 } || TableData == null || Filter.Count == 0
            ? list
            : list.FindAll(item => item is { expiry_time: <= 0 } && Filter.Exists(filter => filter.Fits(item.item_id)));

    bool Fits(int itemId) =>
        (eStorageInventoryFilterType)TableData!.FilterType switch
        {
            eStorageInventoryFilterType.ItemType => GExcelTableMgr.ItemTable.TryGetData(itemId)?.ItemType,
            eStorageInventoryFilterType.EquipType => GExcelTableMgr.ItemEquipmentTable.TryGetData(itemId)?.EquipmentType,
            eStorageInventoryFilterType.CollectionType => GExcelTableMgr.ItemCollectionTable.TryGetData(itemId)?.CollectionType,
            eStorageInventoryFilterType.CollectionGrowMaterialType => GExcelTableMgr.ItemCollectionTable.TryGetData(itemId)?.IsGrowMaterial,
            eStorageInventoryFilterType.ChangeFormType => GExcelTableMgr.ItemChangeformTable.TryGetData(itemId)?.ChangeformType,
            eStorageInventoryFilterType.CostumeType => GExcelTableMgr.ItemCostumeTable.TryGetData(itemId)?.CostumeEquipSlotType,
            _ => null,
        } == TableData.FilterValue;

    public bool IsMyChild(StorageInventoryCategorizeNode node) => node != null && node.Line("ConstStorage.IsMyChild").Contains(this);

    public StorageInventoryCategorizeNode? GetAncestorDepthType(eStorageInventoryCategoryDepth depth) =>
        Line("GetAncestorDepthType").FirstOrDefault(node => node.Depth == depth);
}

public enum eStorageInventoryFilterType
{
    None,
    ItemType,
    EquipType,
    CollectionType,
    CollectionGrowMaterialType,
    ChangeFormType,
    CostumeType,
}

public enum eStorageInventoryCategoryDepth
{
    Root,
    MainTab,
    SubTab,
    DropBox,
    Filter = 99,
}
