/*
 * Applies the server's packets about collection items to my hero, to other heroes and to the
 * screen. Refused ends the handling of a refused answer, and news about another hero is dropped if
 * Somebody doesn't find him. Wearing an item and calling it are separate steps: attaching a pet
 * can send a request for the call, whose answer arrives in RecvAck_CallCollectionItem. Calls go
 * through the Callable table, where a null item sends the companion away. Changed sets meet in
 * ChangedSets, and TakeCompanions brings companions back after a change of zone.
 */
namespace Vandor.Client;

// Packets about collection items: mounts, pets, transformations and wings.
public sealed partial class GameZoneScene
{
    /// <summary>
    /// Item types that can be called, each with two ways to do so: by the item itself, or by its id
    /// when only that is known. A collection type without an entry, such as wings, can be worn but
    /// has nothing to call.
    /// </summary>
    static readonly Dictionary<eItemType, (Action<BasePlayer, ITEM_INFO> Sync, Action<BasePlayer, int> SyncById)> Callable = new()
    {
        [eItemType.Mount] = ((player, item) => player.OnRecv_MountSync(item), (player, id) => player.OnRecv_MountSyncByItemId(id)),
        [eItemType.Changeform] = (
            (player, item) => player.OnRecv_ChangeformSync(item),
            (player, id) => player.OnRecv_ChangeformSyncByItemId(id)
        ),
        [eItemType.Pet] = ((player, item) => player.OnRecv_PetSync(item), (player, id) => player.OnRecv_PetSyncByItemId(id)),
    };

    /// <summary>The type of a collection item; None for any other item.</summary>
    static eItemType CollectedType(int itemId) =>
        GExcelTableMgr.ItemTable.GetData(itemId, out var row) && GExcelTableMgr.ItemCollectionTable.GetData(itemId) != null
            ? (eItemType)row.ItemType
            : eItemType.None;

    void RecvAck_CollectionInfo(PACKET_ACK_COLLECTION_INFO _) { }

    /// <summary>
    /// Refused is called here for what it does about a refusal; its result isn't needed, since a
    /// success changes nothing at this point.
    /// </summary>
    void RecvAck_UpgradeCollection(PACKET_ACK_UPGRAE_COLLECTION packet) => Refused(packet.result);

    void RecvAck_SelectCollection(PACKET_ACK_SELECT_COLLECTION packet) => Refused(packet.result);

    void RecvNtf_SelectCollection(PACKET_NTF_SELECT_COLLECTION _) { }

    void RecvAck_CallCollection(PACKET_ACK_CALL_COLLECTION packet) => Refused(packet.result);

    void RecvNtf_CallCollection(PACKET_NTF_CALL_COLLECTION _) { }

    void RecvAck_AttachCollectionItem(PACKET_ACK_ATTACH_COLLECTION_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        SoundMgr.instance.PlaySoundEffect("UI_ArmorON");
        // Wear comes before the loop, because the loop looks up each item by its serial number and
        // asks whether it is registered, which has to reflect the new state.
        Wear(packet.item_list, []);
        // A newly worn pet is called at once, but only if my hero is alive, isn't a vehicle and
        // stands in a zone that allows pets. Otherwise it stays worn and uncalled. The pet appears
        // only when the server answers this request.
        foreach (var changed in packet.item_list)
            if (
                ConstItem.GetItemInfoBySN(changed.serial_number) is { } item
                && CollectedType(item.item_id) == eItemType.Pet
                && ConstCollection.IsRegistedCollectionItem(item, 0)
                && GetCurrentPlayer().Is(out var me)
                && me.IsAlive()
                && !me._isModelVehicle
                && ConstDataMgr._currentZoneInfo._isPetSummonable
            )
                GamePacket.instance.SendReq_CallCollectionItem(true, item.serial_number);
    }

    void RecvAck_DetachCollectionItem(PACKET_ACK_DETACH_COLLECTION_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        SoundMgr.instance.PlaySoundEffect("UI_ArmorOFF");
        // Taken from the packet before Wear changes what is worn. The pet is sent away below only
        // if no pet is registered after Wear, so exchanging one pet for another doesn't remove the
        // new one.
        var isPet = packet.item_list.Exists(static item => CollectedType(ConstItem.IdOf(item)) == eItemType.Pet);
        Wear(packet.item_list, []);
        if (GetCurrentPlayer() != null && isPet && ConstCollection.GetRegistedCollectionItem(eItemType.Pet, 0) == null)
            GetCurrentPlayer().OnRecv_PetSync(null);
    }

    void RecvNtf_AttachCollectionItem(PACKET_NTF_ATTACH_COLLECTION_ITEM packet)
    {
        // The else belongs to the inner if: costumes and collection items are kept apart, while an
        // absent hero, a missing item or an id without a table row changes nothing.
        if (
            packet.item_info != null
            && Somebody(packet.object_id).Is(out var other)
            && GExcelTableMgr.ItemTable.GetData(packet.item_info.item_id, out var row)
        )
            if (row.ItemType == (int)eItemType.Costume)
                other.AddCostumeItemList(packet.item_info);
            else
                other.AddCollectionItem(packet.item_info);
    }

    void RecvNtf_DetachCollectionItem(PACKET_NTF_DETACH_COLLECTION_ITEM packet)
    {
        // The packet holds only an id here, so the table row decides from which of the two lists
        // the item is taken. It has to be the same choice as on attaching, or the item would stay
        // in the other list.
        if (Somebody(packet.object_id).Is(out var other) && GExcelTableMgr.ItemTable.GetData(packet.item_id, out var row))
            if (row.ItemType == (int)eItemType.Costume)
                other.RemoveCostumeItemId(packet.item_id);
            else
                other.RemoveCollectionItemId(packet.item_id);
    }

    void RecvAck_CallCollectionItem(PACKET_ACK_CALL_COLLECTION_ITEM packet)
    {
        // The packet names the item by serial number only, so an item that my hero doesn't have
        // ends the handling here.
        if (Refused(packet.result) || ConstItem.GetItemInfoBySN(packet.serial_number) is not { } item)
            return;
        var type = CollectedType(item.item_id);
        if (type == eItemType.None)
            return;
        // For a type without an entry in Callable only the record of the collection is marked as
        // changed; the packet's stats are then not registered.
        if (GetCurrentPlayer().Is(out var me) && Callable.TryGetValue(type, out var call))
        {
            me.RegistStatInfoList(packet.stat_list, true);
            if (type == eItemType.Changeform)
                SoundMgr.instance.PlaySoundEffect("UI_Changeform");
            // One call covers both directions: the item when it is called, null when it is sent
            // away.
            call.Sync(me, packet.is_call ? item : null);
            if (type == eItemType.Changeform && !packet.is_call)
                Screen.ShowShape(false, -1);
        }
        Records.Changed(eRecord.Collection);
    }

    void RecvNtf_CallCollectionItem(PACKET_NTF_CALL_COLLECTION_ITEM packet)
    {
        var (type, other) = (CollectedType(packet.item_id), Somebody(packet.object_id));
        if (type == eItemType.None || other == null)
            return;
        // Stats come before the lookup in Callable, so that they are registered for other
        // collection types too, unlike for my own hero.
        other.RegistStatInfoList(packet.stat_list, false);
        if (!Callable.TryGetValue(type, out var call))
            return;
        // Another hero's item isn't in my bag, so it is called by its id. Sending it away needs no
        // id, and a null item does that.
        if (packet.is_call)
            call.SyncById(other, packet.item_id);
        else
            call.Sync(other, null);
    }

    void RecvAck_UpgradeCollectionItem(PACKET_ACK_UPGRADE_COLLECTION_ITEM packet)
    {
        if (Refused(packet.result))
        {
            // The window waits for the answer, so it has to be enabled again before leaving.
            Screen.RefuseGrowth();
            return;
        }
        AnalysisMgr.Event_Collection_UpgradeResult(packet.item_list);
        ConstItem.UpdateMyItem(packet.item_list, null);
        TakeStats(packet.stat_list, true);
        // Without a factor in the packet, 1 stands for ordinary growth; a sent factor of 2 is
        // shown as 2.
        Screen.ShowGrowth(packet.multiply_expSpecified ? packet.multiply_exp : 1);
    }

    void RecvAck_CompoundCollectionItem(PACKET_ACK_COMPOUND_COLLECTION_ITEM packet)
    {
        if (RefusedCompound(packet.result))
            return;
        AnalysisMgr.Event_Collection_CompoundResult(packet.item_list);
        TakeCompound("UI_Collection_Compound_Result", packet.item_list);
    }

    /// <summary>
    /// Tells the combining window about a failure first, then returns the verdict of Refused. A
    /// result of 0 leaves the window alone.
    /// </summary>
    static bool RefusedCompound(int result)
    {
        if (result != 0)
            Screen.RefuseCompound();
        return Refused(result);
    }

    /// <summary>
    /// Keeps the order that ShowCompound asks for, so a caller mustn't update the bag itself
    /// beforehand. Callers check for a refusal first, since the items are taken as made.
    /// </summary>
    static void TakeCompound(string title, List<ITEM_INFO> items)
    {
        Screen.ShowCompound(title, items);
        ConstItem.UpdateMyItem(items, null);
    }

    void RecvAck_UnlockCollectionItemSlot(PACKET_ACK_UNLOCK_COLLECTION_ITEM_SLOT packet)
    {
        if (Refused(packet.result))
            return;
        // The packet holds the new size, not the gain, so it replaces the old one. It is stored
        // before the record and the screen are told, so that they find the new size.
        GetMyCharInfo()._collectionSlotSizeList[packet.symboliclink_category] = packet.slot_size;
        Records.Changed(eRecord.Collection);
        Screen.ShowNewPlace(packet.symboliclink_category, packet.slot_size);
    }

    void RecvAck_CollectionSet(PACKET_ACK_COLLECTION_SET packet)
    {
        // The update returns the sets to announce. A set without a table row is still updated, but
        // gets no notice.
        foreach (var complete in ConstCollection.UpdateCollectionSetWithNewList(packet.collection_set_info_list))
            if (GExcelTableMgr.CollectionSetTable.GetData(complete.collection_set_id) is { } row)
                Screen.ShowItemNews(StringFormatKey("UI_CollectionSet_SystemMsg_Complete", GetLanguageText(row.Name)));
    }

    void RecvAck_CollectionSetDouble(PACKET_ACK_COLLECTION_SET_DOUBLE packet) => ChangedSets(packet.result, [packet.collection_set_info]);

    void RecvAck_CollectionSetDoubles(PACKET_ACK_COLLECTION_SET_DOUBLES packet) =>
        ChangedSets(packet.result, packet.collection_set_info_list);

    void RecvAck_CollectionSetLevelUp(PACKET_ACK_COLLECTION_SET_LEVEL_UP packet)
    {
        ChangedSets(packet.result, [packet.collection_set_info]);
        // ChangedSets doesn't tell whether it was refused, so the result is tested again. The set
        // is already updated when the screen shows it.
        if (packet.result == 0)
            Screen.ShowSetUp(packet.collection_set_info);
    }

    void RecvAck_CollectionSetAddBookmark(PACKET_ACK_ADD_COLLECTION_SET_BOOKMARK packet) =>
        ChangedSets(packet.result, [packet.collection_set_info]);

    void RecvAck_CollectionSetRemoveBookmark(PACKET_ACK_REMOVE_COLLECTION_SET_BOOKMARK packet) =>
        ChangedSets(packet.result, [packet.collection_set_info]);

    /// <summary>
    /// Shared end of the answers about sets. Callers with a single set wrap it in a list without
    /// checking it, so a null entry is skipped here.
    /// </summary>
    static void ChangedSets(int result, List<COLLECTION_SET_INFO> sets)
    {
        if (Refused(result))
            return;
        foreach (var set in sets)
            if (set != null)
                ConstCollection.UpdateCollectionSet(set);
    }

    /// <summary>Restores the mount, transformation and pet that my hero had before he changed the zone.</summary>
    static void TakeCompanions(PACKET_ACK_CLIENT_STATE_PLAYABLE packet)
    {
        // A companion that the packet doesn't specify is left as it is. For a specified one whose
        // lookup gives null, the sync is the same as sending it away.
        if (GetCurrentPlayer().Is(out var me))
        {
            if (packet.mount_itemSpecified)
                me.OnRecv_MountSync(ConstItem.GetItemInfoBySN(packet.mount_item));
            if (packet.changeform_itemSpecified)
                me.OnRecv_ChangeformSync(ConstItem.GetItemInfoBySN(packet.changeform_item));
            if (packet.pet_itemSpecified)
                me.OnRecv_PetSync(ConstItem.GetItemInfoBySN(packet.pet_item));
        }
        // Stands outside the block above, so the remaining time is shown even if my hero doesn't
        // exist yet.
        if (packet.changeform_remain_timeSpecified)
            Screen.ShowShape(true, packet.changeform_remain_time);
    }
}

public partial interface IScreen
{
    /// <summary>Shows whether my hero is transformed, and the seconds left; -1 if they haven't changed.</summary>
    void ShowShape(bool isTaken, float remainTime);

    /// <summary>Shows that an item has gained experience; <paramref name="times"/> is the factor of a lucky result.</summary>
    void ShowGrowth(float times);

    /// <summary>Leveling up was refused: enables the window again.</summary>
    void RefuseGrowth();

    /// <summary>Shows the result of a combination. Call this before the bag is updated: the popup still needs the old items.</summary>
    void ShowCompound(string title, List<ITEM_INFO> made);
    void RefuseCompound();
    /// <summary>
    /// The number of places is the size now stored for this kind, not how many were added.
    /// </summary>
    void ShowNewPlace(SYMBOLICLINK_CATEGORY kind, int places);
    void ShowSetUp(COLLECTION_SET_INFO set);

    /// <summary>Shows a notice about items that my hero got, after the player has seen them.</summary>
    void ShowItemNews(string text);
}
