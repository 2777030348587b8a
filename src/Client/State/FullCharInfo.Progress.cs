/*
 * Keeps the hero's missions, dispatches, mastery and elixir stats, purchases, containers, party
 * and market lists. GetInfo fills them on entry, and later server messages go through the same
 * setters. Two kinds of setter must be told apart: those that refill a list replace its content,
 * while those that match by a key update or add single entries and leave the others alone. Most of
 * the mission, shop and party setters also report their record to Records; the stat, container and
 * market setters don't.
 */
#nullable enable
namespace Vandor.Client;

// Missions, masteries, purchases, containers, party and market.
public sealed partial class FullCharInfo
{
    public List<MISSION_INFO> _missionList { get; } = [];
    /// <summary>
    /// Holds a record for each mission in the table, idle ones included, once
    /// InitDispatchMissionData has run. Its serial numbers are mirrored in _dispatchItemList, so
    /// change the two together.
    /// </summary>
    public List<DISPATCH_MISSION_INFO> _dispatchInfoList { get; } = [];

    /// <summary>Serial numbers of the items that are out on dispatch missions.</summary>
    public HashSet<long> _dispatchItemList { get; } = [];
    public List<STAT_INFO> _masteryStatList { get; } = [];
    public List<MASTERY_STAT_POINT> _masteryStatPointList { get; } = [];
    public List<STAT_INFO> _elixirStatList { get; } = [];
    public List<GOODS_PURCHASE_INFO> _goodsPurchaseInfoList { get; } = [];

    /// <summary>Time at which the remaining time of each free offer was received, in seconds since the start.</summary>
    public Dictionary<int, double> _goodsFreeOfferTimePivotDic { get; } = [];
    public List<ITEM_CONTAINER_INFO> _itemContainerList { get; } = [];
    /// <summary>
    /// The storage has its own record and isn't an entry of _itemContainerList. The object stays
    /// the same and is updated in place.
    /// </summary>
    public ITEM_CONTAINER_INFO _StorageItemContainerInfo { get; } = new();
    public PARTY_INFO _partyInfo { get; private set; } = new();
    public ConstParty.PartyState _partyState { get; private set; }
    public List<MARKET_LOG_INFO> _marketLogInfoList { get; } = [];
    public List<MARKET_ITEM_INFO> _marketManageList { get; } = [];

    /// <summary>
    /// Replaces the complete list; SetMissionInfo is the one for a single mission.
    /// </summary>
    public void SetMissionList(List<MISSION_INFO> missionList)
    {
        _missionList.Refill(missionList);
        Records.Changed(eRecord.Missions);
    }

    public void SetMissionInfo(MISSION_INFO info)
    {
        _missionList.TakeOrAdd(info, entry => entry.mission_id);
        Records.Changed(eRecord.Missions);
    }

    /// <summary>Creates an idle record for each dispatch mission in the table.</summary>
    public void InitDispatchMissionData()
    {
        // Both collections are emptied together, since serial numbers left over would keep items
        // marked as dispatched without a mission that holds them.
        _dispatchInfoList.Clear();
        _dispatchItemList.Clear();
        foreach (var row in GExcelTableMgr.DispatchMission.arrayData)
            _dispatchInfoList.Add(
                new DISPATCH_MISSION_INFO
                {
                    dispatch_mission_id = row.MissionID,
                    start_type = DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_NONE,
                }
            );
    }

    public void SetDispatchInfo(DISPATCH_MISSION_INFO info)
    {
        if (info == null)
            return;
        // The old serial numbers must be taken out before the record is replaced, because
        // afterwards they are no longer known. If a mission held items 101 and 102 and the update
        // lists 102 and 103, the set first loses 101 and 102 and then gains 102 and 103. An update
        // without items frees them all.
        var held = _dispatchInfoList.FindIndex(entry => entry.dispatch_mission_id == info.dispatch_mission_id);
        if (held >= 0)
            _dispatchItemList.ExceptWith(_dispatchInfoList[held].serial_number_list);
        _dispatchInfoList.ReplaceOrAdd(info, entry => entry.dispatch_mission_id);
        _dispatchItemList.UnionWith(info.serial_number_list);
        Records.Changed(eRecord.Missions);
    }

    /// <summary>
    /// Only items of the collection category can match. Null gives false.
    /// </summary>
    public bool IsCollectionInDispatchMission(ITEM_INFO iInfo) =>
        iInfo != null
        && iInfo.item_container_category == ITEM_CONTAINER_CATEGORY.COLLECTIONITEM
        && _dispatchItemList.Contains(iInfo.serial_number);

    /// <summary>
    /// Applies the three results of one mastery step: the mastery stats and the points left go into
    /// this record, the resulting stats into the hero's object info.
    /// </summary>
    public void SetMasteryStatUp(
        List<STAT_INFO> masteryStatList,
        List<MASTERY_STAT_POINT> masteryStatPointList,
        List<STAT_INFO> statInfoList
    )
    {
        SetMasteryStatList(masteryStatList);
        SetMasteryStatPointList(masteryStatPointList);
        _MyNetObjectInfo.AddStatInfoList(statInfoList);
    }

    public void SetMasteryStatList(List<STAT_INFO> masteryStatList) => TakeStats(_masteryStatList, masteryStatList);

    public void SetElixirStatInfo(List<STAT_INFO> elixirStatInfoList) => TakeStats(_elixirStatList, elixirStatInfoList);

    /// <summary>
    /// Merges by stat type, so stats missing from the update keep their value, and null changes
    /// nothing. Each entry is built anew, which keeps the held list from sharing objects with the
    /// packet.
    /// </summary>
    static void TakeStats(List<STAT_INFO> held, List<STAT_INFO> stats)
    {
        foreach (var stat in stats ?? [])
            held.TakeOrAdd(new STAT_INFO { stat_type = stat.stat_type, value = stat.value }, entry => entry.stat_type);
    }

    /// <summary>
    /// Same merge as TakeStats, but matched by category.
    /// </summary>
    public void SetMasteryStatPointList(List<MASTERY_STAT_POINT> masteryStatPointList)
    {
        foreach (var point in masteryStatPointList ?? [])
            _masteryStatPointList.TakeOrAdd(
                new MASTERY_STAT_POINT { category = point.category, value = point.value },
                entry => entry.category
            );
    }

    /// <summary>
    /// Needs a list that isn't null. An empty one changes nothing and sends no notice.
    /// </summary>
    public void Set_GOODS_PURCHASE_INFO(List<GOODS_PURCHASE_INFO> info)
    {
        foreach (var goods in info)
            Set_GOODS_PURCHASE_INFO(goods);
    }

    public void Set_GOODS_PURCHASE_INFO(GOODS_PURCHASE_INFO info)
    {
        // Placed ahead of the returns below, so that each path through the method has reported the
        // shop, even for null.
        Records.Changed(eRecord.Shop);
        if (info == null)
            return;
        // The remaining time counts from the moment of receipt, so that moment is noted with it:
        // 3600 seconds received at 100 leave 3540 at 160. It has to happen before the return for
        // new goods, or a first record would have no starting point.
        if (info.free_remain_timeSpecified)
            _goodsFreeOfferTimePivotDic[info.goods_id] = Clock.Real;
        // The first record for these goods is kept as it came. For known goods, only the flagged
        // fields below are copied, so a partial update doesn't reset the purchase count or times.
        if (_goodsPurchaseInfoList.Find(entry => entry.goods_id == info.goods_id) is not { } held)
        {
            _goodsPurchaseInfoList.Add(info);
            return;
        }
        if (info.free_remain_timeSpecified)
            held.free_remain_time = info.free_remain_time;
        if (info.purchase_countSpecified)
            held.purchase_count = info.purchase_count;
        if (info.purchase_timeSpecified)
            held.purchase_time = info.purchase_time;
        if (info.mileage_pointSpecified)
            held.mileage_point = info.mileage_point;
        if (info.mileage_remain_timeSpecified)
            held.mileage_remain_time = info.mileage_remain_time;
    }

    /// <summary>Updates the number of slots. The server sends only purchased slots; the table adds the basic ones.</summary>
    public void SetItemContainerInfo(ITEM_CONTAINER_INFO itemContainerInfo)
    {
        // For a container already held, the table's basic slots are added to the number sent: 20
        // sent and a DefaultSlotAmount of 30 give 50. If the table has no row for the category,
        // the held size stays.
        var held = _itemContainerList.Find(entry => entry.item_container_category == itemContainerInfo.item_container_category);
        if (held == null)
            _itemContainerList.Add(
                new()
                {
                    item_container_category = itemContainerInfo.item_container_category,
                    available_slot_size = itemContainerInfo.available_slot_size,
                }
            );
        else if (GExcelTableMgr.ItemContainerTypeTable.GetData((int)held.item_container_category, out var row))
            held.available_slot_size = itemContainerInfo.available_slot_size + row.DefaultSlotAmount;
    }

    /// <summary>
    /// Returns true if a size was sent or the category differs. The size isn't compared with the
    /// held one, so sending the same size again still gives true. Null gives false.
    /// </summary>
    public bool SetStorageContainerInfo(ITEM_CONTAINER_INFO storageContainerInfo)
    {
        if (storageContainerInfo == null)
            return false;
        var changed = false;
        // Zero counts as no size sent and keeps the present one. Otherwise the configured minimum
        // is added: with a minimum of 10, a size of 5 becomes 15.
        if (storageContainerInfo.available_slot_size != 0)
        {
            _StorageItemContainerInfo.available_slot_size =
                storageContainerInfo.available_slot_size + (int)ConstDataMgr.GetDesignerConfigValue("StorageSlotMin", 10);
            changed = true;
        }
        if (storageContainerInfo.item_container_category == _StorageItemContainerInfo.item_container_category)
            return changed;
        _StorageItemContainerInfo.item_container_category = storageContainerInfo.item_container_category;
        return true;
    }

    /// <summary>
    /// The party id is taken each time, the leader only if flagged, and the options only if
    /// present, so a short update keeps the rest.
    /// </summary>
    public void SetPartyInfo(PARTY_INFO partyInfo)
    {
        _partyInfo.party_id = partyInfo.party_id;
        if (partyInfo.party_leader_idSpecified)
            _partyInfo.party_leader_id = partyInfo.party_leader_id;
        // An empty list means that the members weren't sent, not that the party is empty;
        // ResetPartyInfo is the way to clear it. The second test compares references and keeps the
        // held list from being refilled from itself.
        if (partyInfo.member_list.Count > 0 && partyInfo.member_list != _partyInfo.member_list)
            _partyInfo.member_list.Refill(partyInfo.member_list);
        SetPartyOption(partyInfo.party_option);
        Records.Changed(eRecord.Party);
    }

    public void SetPartyOption(PARTY_OPTION option)
    {
        if (option != null)
            (_partyInfo.party_option ??= new()).TakePresent(option);
        Records.Changed(eRecord.Party);
    }

    public void ResetPartyInfo()
    {
        // Makes a new object, so a reference taken earlier keeps the old party. _partyState isn't
        // touched and has to be set on its own.
        _partyInfo = new();
        Records.Changed(eRecord.Party);
    }

    public void SetPartyState(ConstParty.PartyState state)
    {
        _partyState = state;
        Records.Changed(eRecord.Party);
    }

    public void SetMarketLogList(List<MARKET_LOG_INFO> logInfoList)
    {
        // The cached prices are dropped even when the log is null and the held log stays.
        ConstMarket.ClearMarketPriceInfo();
        if (logInfoList != null)
            _marketLogInfoList.Refill(logInfoList);
    }

    public void SetMarketManageList(List<MARKET_ITEM_INFO> manageList)
    {
        if (manageList != null)
            _marketManageList.Refill(manageList);
    }
}
