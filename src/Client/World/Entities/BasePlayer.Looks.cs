/*
 * Keeps the lists of what a hero wears and builds his model from them. TakeLooks fills the lists
 * from a sync packet, and the Add and Remove methods change single entries; they all end in
 * RefreshPlayerModelParts, which turns the lists into a PartFullSet and hands it to the ModelObj.
 * For my hero that refresh first refills the lists from ConstItem and ConstCollection, so these
 * decide his look and not the entries added here.
 */
namespace Vandor.Client;

// Equipment and costumes that the hero wears.
public partial class BasePlayer
{
    /// <summary>
    /// Null until the first refresh of the parts, which creates it; later refreshes apply the new
    /// look to the same component.
    /// </summary>
    ModelObj mModelObj;

    public ModelObj _modelObj => mModelObj;
    public List<ITEM_INFO> _equipItemIdList { get; } = [];
    public List<ITEM_INFO> _costumeItemIdList { get; } = [];
    public List<ITEM_INFO> _collectionItemList { get; } = [];

    void TakeLooks(CHAR_SYNC_INFO pkt)
    {
        _equipItemIdList.Refill(pkt.equipment_item_info);
        _costumeItemIdList.Refill(pkt.costume_item_info);
        _collectionItemList.Clear();
        // Wing and costume arrive as bare IDs and count only if the packet specifies them, so each
        // needs a record made for it.
        if (pkt.wing_idSpecified)
            _collectionItemList.Add(Worn(pkt.wing_id));
        if (pkt.costume_idSpecified)
            _collectionItemList.Add(Worn(pkt.costume_id));
        // Must precede the refresh, which reads this set for the head and the hidden parts.
        mNetPlayerInfo._modelCustomSet.Set(
            pkt.char_essential_info.head_type,
            pkt.option_hide_helm,
            pkt.option_hide_wing,
            pkt.option_hide_costume,
            pkt.option_hide_costume_back
        );
        RefreshPlayerModelParts();
    }

    static ITEM_INFO Worn(int itemId) => new() { item_id = itemId, equipment_level = 1 };

    public void RefreshPlayerModelParts()
    {
        if (_isMyAvatar)
        {
            _equipItemIdList.Refill(ConstItem.GetCurrentEquipItemList());
            _costumeItemIdList.Refill(ConstItem.GetCurrentCostumeItemList());
            _collectionItemList.Clear();
            foreach (var type in new[] { eItemType.Changeform, eItemType.Wing })
                if (ConstCollection.GetRegistedCollectionItem(type, 0) is { } item)
                    _collectionItemList.Add(item);
        }
        var classId = _netObjectInfo._classId;
        PartFullSet look;
        // A HeroChange takes its look from the transformation item alone; the worn lists are kept
        // but not used until it ends.
        if (_isChangeformHeroChange)
            (look = new()).SetHeroChangeMeshInfo(_itemInfoChangeform);
        else
            look = ConstModelObj.NewPartFullSet(
                classId,
                _equipItemIdList,
                _collectionItemList,
                mNetPlayerInfo._modelCustomSet,
                _costumeItemIdList,
                false
            );
        if (mModelObj == null)
            mModelObj = ModelObj.AddModelObjComponent(Owner, classId, look);
        else
            mModelObj.ApplyCharFullSet(look);
    }

    /// <summary>A part of the model has changed: apply the present fading to it, too.</summary>
    public void OnPartChanged()
    {
        ForgetRenderers();
        RefreshFadeOfNewParts();
    }

    public List<int> GetEqupItemIdList() => _equipItemIdList.ConvertAll(item => item.item_id);

    public void AddEquipItemList(ITEM_INFO item)
    {
        // Takes weapons and armor only, so jewelry never enters the list through here.
        if (
            item == null
            || GExcelTableMgr.ItemTable.TryGetData(item.item_id)
                is not { ItemType: (int)eItemType.AntiqueEquipment or (int)eItemType.Equipment }
            || ConstItem.GetEquipmentCategoryType(item.item_id)
                is not ((int)eEquipmentCategoryType.Weapon or (int)eEquipmentCategoryType.Armor)
        )
            return;
        var type = ConstItem.GetEquipmentType(item.item_id);
        // One item per equipment type: a new item of type 3 pushes out a worn one of type 3. Type
        // 0 pushes out nothing.
        _equipItemIdList.RemoveAll(worn => type != 0 && ConstItem.GetEquipmentType(worn.item_id) == type);
        _equipItemIdList.Add(item);
        RefreshPlayerModelParts();
    }

    public void AddCostumeItemList(ITEM_INFO item)
    {
        if (
            item == null
            || GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { ItemType: (int)eItemType.Costume }
            || GExcelTableMgr.ItemCostumeTable.TryGetData(item.item_id) == null
        )
            return;
        // Pieces that cannot be worn together with the new one leave the list before it is added.
        foreach (var worn in ConstItem.GetConflictCostumeList(_costumeItemIdList, item))
            _costumeItemIdList.Remove(worn);
        _costumeItemIdList.Add(item);
        RefreshPlayerModelParts();
    }

    /// <summary>
    /// Adds without a check and without replacing anything. The item must not be null, since Remove
    /// reads the item_id of the entries.
    /// </summary>
    public void AddCollectionItem(ITEM_INFO item)
    {
        _collectionItemList.Add(item);
        RefreshPlayerModelParts();
    }

    /// <summary>
    /// Takes out the first entry with this ID only. If there is none, the model is not rebuilt.
    /// </summary>
    void Remove(List<ITEM_INFO> list, int itemId)
    {
        var index = list.FindIndex(item => item.item_id == itemId);
        if (index < 0)
            return;
        list.RemoveAt(index);
        RefreshPlayerModelParts();
    }

    public void RemoveEquipItemId(int itemId) => Remove(_equipItemIdList, itemId);

    public void RemoveCostumeItemId(int itemId) => Remove(_costumeItemIdList, itemId);

    public void RemoveCollectionItemId(int itemId) => Remove(_collectionItemList, itemId);

    /// <summary>
    /// Writes the enchant level into the record already held, and only if the packet specifies one.
    /// An item that is not worn is ignored.
    /// </summary>
    public void UpdateOtherPlayerItemInfo(ITEM_INFO item)
    {
        if (item.item_id >= 1 && item.enchant_levelSpecified && _equipItemIdList.Find(worn => worn.item_id == item.item_id) is { } held)
            held.enchant_level = item.enchant_level;
    }
}

/// <summary>
/// Compared as numbers with the result of ConstItem.GetEquipmentCategoryType, so the order of the
/// members matters: Weapon is 1, Armor 2.
/// </summary>
public enum eEquipmentCategoryType
{
    None,
    Weapon,
    Armor,
    jewelry,
}
