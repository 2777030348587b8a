namespace Vandor.Client;

// What the smith answers: the result shows first, while the bag still has what was, and then the bag takes what is.
public sealed partial class GameZoneScene
{
    void Smithed(int result, eBlacksmithTabType2 kind, List<ITEM_INFO> items, List<STAT_INFO> stats)
    {
        HideSpinner();
        if (Refused(result))
            return;
        if (kind != eBlacksmithTabType2.None)
            PopupBlacksmithResult.Open(kind, items);
        var looks = items.Exists(item => ConstItem.IsHaveEquipItem(item.serial_number));
        ConstItem.UpdateMyItem(items, null);
        TakeStats(stats, true);
        if (looks)
            ConstUtil.MyPlayerRefreshCharModel();
        RefreshWindows();
        PopupUIMgr.instance.PopupRefresh();
    }

    void RecvAck_LevelUpEquipmentItem(PACKET_ACK_LEVEL_UP_EQUIPMENT_ITEM packet)
    {
        AnalysisMgr.Event_Blacksmith_EquipLvUpResult(packet.item_info);
        Smithed(packet.result, eBlacksmithTabType2.Tab_LevelUp, packet.item_info, packet.stat_info);
    }

    void RecvAck_EnchantEquipmentItem(PACKET_ACK_ENCHANT_EQUIPMENT_ITEM packet)
    {
        AnalysisMgr.Event_Blacksmith_EquipEnchantResult(packet.item_info);
        Smithed(packet.result, eBlacksmithTabType2.Tab_Enchant, packet.item_info, packet.stat_info);
    }

    void RecvAck_RepairEquipmentItem(PACKET_ACK_REPAIR_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_Repair, packet.item_info, packet.stat_info);

    void RecvAck_MagicEnhanceCostumeItem(PACKET_ACK_MAGIC_ENHANCE_COSTUME_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_EnchantMagic, packet.item_info, packet.stat_info);

    void RecvAck_OptionRerollEquipmentItem(PACKET_ACK_OPTION_REROLL_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_OptionReroll, packet.item_info, packet.stat_info);

    void RecvAck_UpgradeEquipmentItem(PACKET_ACK_UPGRADE_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_EquipmentUpgrade, packet.item_info, packet.stat_info);

    void RecvAck_ComposeEquipmentItem(PACKET_ACK_COMPOSE_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_EquipmentCompose, packet.item_info, packet.stat_info);

    void RecvAck_ReleaseBelongItem(PACKET_ACK_RELEASE_BELONG_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.UnBelong, packet.item_info, []);

    void RecvAck_ExchangeEquipmentItem(PACKET_ACK_EXCHANGE_EQUIPMENT_ITEM packet)
    {
        if (packet.exchange_info != null)
            My._myCharSpecificInfo.SetItemExchange(packet.exchange_info);
        Smithed(packet.result, eBlacksmithTabType2.Tab_EquipmentExchange, packet.item_info, packet.stat_info);
    }

    // ---- Gems

    void RecvAck_AddSocketEquipmentItem(PACKET_ACK_ADD_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_GemAddSocket, packet.item_info, packet.stat_info);

    void RecvAck_ChangeColorSocketEquipmentItem(PACKET_ACK_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_GemSocketChange, packet.item_info, packet.stat_info);

    void RecvAck_InsertGemSocketEquipmentItem(PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.None, packet.item_info, packet.stat_info);

    void RecvAck_RemoveGemSocketEquipmentItem(PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.None, packet.item_info, packet.stat_info);

    void RecvAck_LevelUpGemSocketEquipmentItem(PACKET_ACK_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_GemLeveUp, packet.item_info, packet.stat_info);

    void RecvAck_ComposeGemSocketEquipmentItem(PACKET_ACK_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_GemCompose, packet.item_info, packet.stat_info);

    void RecvAck_LevelUpGemItem(PACKET_ACK_LEVEL_UP_GEM_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_GemLeveUp, packet.item_info, []);

    void RecvAck_ComposeGemItem(PACKET_ACK_COMPOSE_GEM_ITEM packet) =>
        Smithed(packet.result, eBlacksmithTabType2.Tab_GemCompose, packet.item_info, []);

    void RecvAck_CraftItem(PACKET_ACK_CRAFT_ITEM packet)
    {
        HideSpinner();
        if (Refused(packet.result))
            return;
        AnalysisMgr.Event_Blacksmith_CraftResult(packet.item_list);
        CraftController.Result_CraftItem(packet);
        foreach (var item in packet.item_list)
            TellItem(item.item_id, item.amount);
        RefreshWindows();
    }
}
