/*
 * Applies the server's answers about worn items to my hero, and its notices about other heroes to
 * their entities. For my hero, an accepted answer goes through Changed and Wear, which update the
 * items, then the stats, then the model; orbs take the similar path of ChangedOrb, which leaves
 * the model alone. Notices about others carry no result code: the hero is looked up by object ID,
 * and the notice is dropped if nobody is found.
 */
namespace Vandor.Client;

// Packets about equipment and costumes, my hero's and those of others.
public sealed partial class GameZoneScene
{
    /// <summary>Handles the usual answer about items: it is refused, or these items and stats have changed.</summary>
    static void Changed(int result, List<ITEM_INFO> items, List<STAT_INFO> stats, string sound = "")
    {
        if (Refused(result))
            return;
        // An empty string means no sound. The sound comes after the refusal check, so a refused
        // change stays silent.
        if (sound.Length > 0)
            Play(sound);
        Wear(items, stats);
    }

    /// <summary>
    /// The items are stored before the model is refreshed, so that the refresh can find what is now
    /// worn.
    /// </summary>
    static void Wear(List<ITEM_INFO> items, List<STAT_INFO> stats)
    {
        ConstItem.UpdateMyItem(items, null);
        TakeStats(stats, true);
        MyPlayerRefreshCharModel();
    }

    void RecvAck_AttachEquipmentItem(PACKET_ACK_ATTACH_EQUIPMENT_ITEM packet) =>
        Changed(packet.result, packet.item_info, packet.stat_info, "UI_ArmorON");

    void RecvAck_DetachEquipmentItem(PACKET_ACK_DETACH_EQUIPMENT_ITEM packet) =>
        Changed(packet.result, packet.item_info, packet.stat_info, "UI_ArmorOFF");

    /// <summary>
    /// Costume answers pass on no stats, so an empty list takes their place and the shared path
    /// still works.
    /// </summary>
    void RecvAck_AttachCostumeItem(PACKET_ACK_ATTACH_COSTUME_ITEM packet) => Changed(packet.result, packet.item_info, [], "UI_ArmorON");

    void RecvAck_DetachCostumeItem(PACKET_ACK_DETACH_COSTUME_ITEM packet) => Changed(packet.result, packet.item_info, [], "UI_ArmorOFF");

    void RecvAck_SwapEquipmentItem(PACKET_ACK_SWAP_EQUIPMENT_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        // This answer brings an index instead of items, so the active set is switched rather than
        // the items updated. The switch must come before the refresh, or the model could still be
        // built from the old set.
        ConstItem.SetEquipSetActive(packet.index);
        MyPlayerRefreshCharModel();
        TakeStats(packet.stat_info, true);
    }

    void RecvAck_CompoundCostumeItem(PACKET_ACK_COMPOUND_COSTUME_ITEM packet)
    {
        // Compounding has its own refusal check and its own way of taking the items, so it
        // bypasses Changed and Wear.
        if (!RefusedCompound(packet.result))
            TakeCompound("UI_Costume_Compound_Result", packet.item_info);
    }

    // ---- Orbs

    void RecvAck_AttachOrbItem(PACKET_ACK_ATTACH_ORB_ITEM packet) =>
        ChangedOrb(packet.result, packet.orb_info, packet.item_info, packet.stat_info, "UI_Equip");

    void RecvAck_DetachOrbItem(PACKET_ACK_DETACH_ORB_ITEM packet) =>
        ChangedOrb(packet.result, packet.orb_info, packet.item_info, packet.stat_info, "UI_Equip");

    /// <summary>
    /// A new slot changes no stats and plays no sound, hence the empty list and string.
    /// </summary>
    void RecvAck_AddOrbSlot(PACKET_ACK_ADD_ORB_SLOT packet) => ChangedOrb(packet.result, packet.orb_info, packet.item_info, [], "");

    static void ChangedOrb(int result, ORB_INFO orb, List<ITEM_INFO> items, List<STAT_INFO> stats, string sound)
    {
        if (Refused(result))
            return;
        if (sound.Length > 0)
            Play(sound);
        // An answer may come without an orb; the items and stats are still applied then.
        if (orb != null)
            ConstGem.UpdateOrb(orb);
        ConstItem.UpdateMyItem(items, null);
        TakeStats(stats, true);
    }

    // ---- Equipment of other heroes

    void RecvNtf_AttachEquipmentItem(PACKET_NTF_ATTACH_EQUIPMENT_ITEM packet)
    {
        if (Somebody(packet.object_id).Is(out var other))
            other.AddEquipItemList(packet.item_info);
    }

    void RecvNtf_DetachEquipmentItem(PACKET_NTF_DETACH_EQUIPMENT_ITEM packet)
    {
        // Removal needs only the item's ID, while attaching needs the whole item.
        if (Somebody(packet.object_id).Is(out var other))
            other.RemoveEquipItemId(packet.item_id);
    }

    void RecvNtf_AttachCostumeItem(PACKET_NTF_ATTACH_COSTUME_ITEM packet)
    {
        if (Somebody(packet.object_id).Is(out var other))
            other.AddCostumeItemList(packet.item_info);
    }

    void RecvNtf_DetachCostumeItem(PACKET_NTF_DETACH_COSTUME_ITEM packet)
    {
        if (Somebody(packet.object_id).Is(out var other))
            other.RemoveCostumeItemId(packet.item_id);
    }

    void RecvNtf_SwapEquipmentItem(PACKET_NTF_SWAP_EQUIPMENT_ITEM packet)
    {
        if (!Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            return;
        // Null entries are left out, so the list holds only real items. It replaces the old list
        // as a whole, and the model parts must be refreshed afterwards to show the change.
        player._equipItemIdList.Refill(packet.equipment_item_info.FindAll(item => item != null));
        player.RefreshPlayerModelParts();
    }
}
