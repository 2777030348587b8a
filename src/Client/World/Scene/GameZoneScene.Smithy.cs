/*
 * Handles the answers to work on equipment, costumes and gems. Nearly all handlers only choose a
 * tab and an analysis event and leave the rest to Smithed, which reports the result, shows it, and
 * then updates the bag, the stats and the hero's model in that order. Crafting takes a path of its
 * own through ConstCraft.
 */
namespace Vandor.Client;

// Answers of the blacksmith. The result is shown before the bag is updated, since it compares with the old items.
public sealed partial class GameZoneScene
{
    /// <summary>
    /// IItemWork gives the different packets a common result, item list and stat list, so one
    /// method can serve them all. A refused answer shows its error and changes nothing here.
    /// </summary>
    void Smithed<T>(T answer, eBlacksmithTabType2 kind, Action<List<ITEM_INFO>> analyse)
        where T : IItemWork
    {
        if (Refused(answer.result))
            return;
        var items = answer.item_info;
        // Exchanges pass null, as they report no event.
        analyse?.Invoke(items);
        // The answer only continues the last work if that was of the same kind. An answer of
        // another kind leaves it untouched.
        if (SmithWork.Last is { } work && work.Kind == kind)
            work.Follow(items);
        if (kind != eBlacksmithTabType2.None)
            Screen.ShowSmithed(kind, items);
        // Asked before UpdateMyItem, so it tells whether one of the items was worn when the answer
        // came. One match is enough to refresh the model.
        var looks = items.Exists(item => ConstItem.IsHaveEquipItem(item.serial_number));
        ConstItem.UpdateMyItem(items, null);
        TakeStats(answer.stat_info, false);
        // Comes last, so that the model is built from the updated items.
        if (looks)
            MyPlayerRefreshCharModel();
    }

    void RecvAck_LevelUpEquipmentItem(PACKET_ACK_LEVEL_UP_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_LevelUp, AnalysisMgr.Event_Blacksmith_EquipLvUpResult);

    void RecvAck_EnchantEquipmentItem(PACKET_ACK_ENCHANT_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_Enchant, AnalysisMgr.Event_Blacksmith_EquipEnchantResult);

    void RecvAck_OptionRerollEquipmentItem(PACKET_ACK_OPTION_REROLL_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_OptionReroll, AnalysisMgr.Event_Blacksmith_EquipOptionRerollResult);

    void RecvAck_RepairEquipmentItem(PACKET_ACK_REPAIR_EQUIPMENT_ITEM packet)
    {
        Smithed(packet, eBlacksmithTabType2.Tab_Repair, AnalysisMgr.Event_Blacksmith_EquipRepairResult);
        // An item is taken off when it breaks.
        Screen.OfferToWear(packet.item_info);
    }

    void RecvAck_MagicEnhanceCostumeItem(PACKET_ACK_MAGIC_ENHANCE_COSTUME_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_EnchantMagic, AnalysisMgr.Event_Blacksmith_CostumeMagicResult);

    void RecvAck_UpgradeEquipmentItem(PACKET_ACK_UPGRADE_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_EquipmentUpgrade, AnalysisMgr.Event_Blacksmith_UpgradeResult);

    void RecvAck_ComposeEquipmentItem(PACKET_ACK_COMPOSE_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_EquipmentCompose, AnalysisMgr.Event_Blacksmith_ComposeResult);

    void RecvAck_ReleaseBelongItem(PACKET_ACK_RELEASE_BELONG_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.UnBelong, AnalysisMgr.Event_Blacksmith_UnbelongResult);

    void RecvAck_ExchangeEquipmentItem(PACKET_ACK_EXCHANGE_EQUIPMENT_ITEM packet)
    {
        // Stored before Smithed runs, so the exchange data is already new when the screen shows
        // the result.
        if (packet.exchange_info != null)
            GetMyCharInfo()._myCharSpecificInfo.SetItemExchange(packet.exchange_info);
        Smithed(packet, eBlacksmithTabType2.Tab_EquipmentExchange, null);
    }

    // ---- Gems

    void RecvAck_AddSocketEquipmentItem(PACKET_ACK_ADD_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_GemAddSocket, AnalysisMgr.Event_Blacksmith_AddGemSocketResult);

    void RecvAck_ChangeColorSocketEquipmentItem(PACKET_ACK_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_GemSocketChange, AnalysisMgr.Event_Blacksmith_ChangeGemSocketResult);

    /// <summary>
    /// With None the screen isn't told of a result. The event, the bag and the stats are handled as
    /// usual. Removing a gem works the same way.
    /// </summary>
    void RecvAck_InsertGemSocketEquipmentItem(PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.None, AnalysisMgr.Event_Blacksmith_GemInsertResult);

    void RecvAck_RemoveGemSocketEquipmentItem(PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.None, AnalysisMgr.Event_Blacksmith_GemRemoveResult);

    /// <summary>
    /// A gem in a socket and a loose one share the tab, and only the analysis event tells them
    /// apart. The two handlers for composing gems follow the same pattern.
    /// </summary>
    void RecvAck_LevelUpGemSocketEquipmentItem(PACKET_ACK_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_GemLeveUp, AnalysisMgr.Event_Blacksmith_GemLvUp_EquippedResult);

    void RecvAck_LevelUpGemItem(PACKET_ACK_LEVEL_UP_GEM_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_GemLeveUp, AnalysisMgr.Event_Blacksmith_GemLvUpResult);

    void RecvAck_ComposeGemSocketEquipmentItem(PACKET_ACK_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_GemCompose, AnalysisMgr.Event_Blacksmith_GemCompose_EquippedResult);

    void RecvAck_ComposeGemItem(PACKET_ACK_COMPOSE_GEM_ITEM packet) =>
        Smithed(packet, eBlacksmithTabType2.Tab_GemCompose, AnalysisMgr.Event_Blacksmith_GemComposeResult);

    /// <summary>
    /// Doesn't use Smithed, so no bag, stats or model are updated here. The list goes to
    /// ConstCraft, which takes over the result.
    /// </summary>
    void RecvAck_CraftItem(PACKET_ACK_CRAFT_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        AnalysisMgr.Event_Blacksmith_CraftResult(packet.item_list);
        ConstCraft.Result_CraftItem(packet.item_list);
    }
}

public partial interface IScreen
{
    /// <summary>
    /// Never called with None or for a refused answer. The items are those of the answer, in their
    /// new state.
    /// </summary>
    void ShowSmithed(eBlacksmithTabType2 kind, List<ITEM_INFO> items);
}
