/*
 * Keeps the bag, the stats and the potion quick slots in step with the server's item packets.
 * ConstItem.UpdateMyItem applies the changed items and fills the list passed to it with what was
 * gained; handlers that have no use for that pass null. The gained items then go to the popups,
 * the offer to equip them, or the empty quick slots. Code that needs an item's former state must
 * run before that update. mDeleteItemFromMarket links two packets: the answer to a market
 * registration sets it, and RecvAck_RemovedItem uses it up.
 */
namespace Vandor.Client;

// Packets about items: using, selling, finding and losing them, and the quick slots for potions.
public sealed partial class GameZoneScene
{
    /// <summary>Whether a potion is about to leave the bag for the market. Its quick slot isn't filled again then.</summary>
    bool mDeleteItemFromMarket;

    /// <summary>Updates the bag and shows the items that were gained.</summary>
    static List<ITEM_INFO> Gain(List<ITEM_INFO> items)
    {
        var gained = new List<ITEM_INFO>();
        ConstItem.UpdateMyItem(items, gained);
        Screen.ShowGained(gained);
        Screen.OfferToWear(gained);
        return gained;
    }

    void RecvAck_UseItem(PACKET_ACK_USE_ITEM packet)
    {
        var me = GetCurrentPlayer();
        // My hero died before the server handled the potion: the refusal needs no message.
        if (packet.result != 0 && me != null && me.IsDead())
            return;
        // Without a hero in the zone nothing below is applied, even if the server accepted the
        // use.
        if (Refused(packet.result) || me == null)
            return;
        // Worked out before Gain changes the bag. Only an entry that states its amount counts: a
        // potion sent with amount 0 makes this true, one without an amount doesn't.
        var wasLast = packet.item_list.Exists(item =>
            item.amountSpecified && item.amount <= 0 && GExcelTableMgr.ItemPotionTable.IsValidData(ConstItem.IdOf(item))
        );
        var gained = Gain(packet.item_list);
        TakeStats(packet.stat_list, false);
        // Fill empty quick slots with gained potions, or with any from the bag if the last potion of a slot was used.
        ConstItem.AutoRegisterPotion_fromGetItemList(wasLast ? ConstItem.GetCurrentItemList() : gained);
        if (packet.elixir_stat_info_list.Count > 0)
        {
            GetMyCharInfo().SetElixirStatInfo(packet.elixir_stat_info_list);
            Play("UI_LevelUp");
        }
        if (packet.item_container_info != null)
            GetMyCharInfo().SetItemContainerInfo(packet.item_container_info);
        // The Specified flags tell a value that was sent from one that is merely the default.
        // Without these checks, a packet that leaves out the slot size would overwrite the known
        // size.
        if (packet.consumption_slot_sizeSpecified)
            GetMyCharInfo()._myCharSpecificInfo.SetConsumptionSlotSize(packet.consumption_slot_size);
        if (packet.skill_active_slot_lockSpecified)
            GetMyCharInfo()._myCharSpecificInfo.SetSkillActiveLock(packet.skill_active_slot_lock);
        if (packet.skill_group_sizeSpecified)
            ConstSkill._skillInfoMgr._groupSize = packet.skill_group_size;
        if (packet.account_item_container_info != null)
            GetMyCharInfo().SetStorageContainerInfo(packet.account_item_container_info);
        // The rest is only for potions; any other used item ends here, with its changes already
        // applied.
        if (GExcelTableMgr.ItemPotionTable.TryGetData(packet.use_item_id) is not { } potion)
            return;
        // Potions of any type but MP show the healing effect.
        me.ParseEffectParam(potion.PotionType == (int)ePotionType.MP ? "vfx_common|mana" : "vfx_common|heal", me._objectId);
        // In auto battle, the player would notice it only when his hero is dead.
        if (wasLast && (ePotionType)potion.PotionType is ePotionType.HP or ePotionType.MP && !ConstItem.IsHavePotion(potion.PotionType))
            GameMsgCore.Notice(potion.PotionType == (int)ePotionType.HP ? "GameMsgText_NoHpLeft" : "GameMsgText_NoManaLeft");
    }

    void RecvAck_SellItem(PACKET_ACK_SELL_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        ConstItem.UpdateMyItem(packet.item_info, null);
        AnalysisMgr.Event_SellItem(packet.item_info);
        TakeStats(packet.stat_info, false);
        Play("UI_Coin");
    }

    void RecvAck_BreakItem(PACKET_ACK_BREAK_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        // The list holds both the broken items and what came out of them, so one call updates the
        // bag and shows the gains.
        Gain(packet.item_info);
        AnalysisMgr.Event_BreakItem(packet.item_info);
        TakeStats(packet.stat_info, false);
    }

    /// <summary>Changes of the bag without a request, for example loot, rewards and gifts from letters.</summary>
    void RecvAck_UpdatedItem(PACKET_ACK_UPDATED_ITEM packet)
    {
        // Gain isn't used here, so these items don't open the popup; they only fill quick slots
        // and may be offered for equipping.
        var gained = new List<ITEM_INFO>();
        ConstItem.UpdateMyItem(packet.item_list, gained);
        ConstItem.AutoRegisterPotion_fromGetItemList(gained);
        foreach (var gain in gained)
        {
            // Passes only changeform items whose row has InstantChangeform above 0, and only while
            // my hero exists. Such an item is put to use as soon as it is gained.
            if (
                GExcelTableMgr.ItemTable.TryGetData(gain.item_id) is not { ItemType: (int)eItemType.Changeform }
                || GExcelTableMgr.ItemChangeformTable.TryGetData(gain.item_id) is not { InstantChangeform: > 0 }
                || !GetCurrentPlayer().Is(out var me)
            )
                continue;
            // The present form is called off before the new one is called, so the order of these
            // two requests matters.
            if (me._isModelChangeform)
                GamePacket.instance.SendReq_CallCollectionItem(false, me._itemInfoChangeform.serial_number);
            if (gain.amount >= 1)
                GamePacket.instance.SendReq_CallCollectionItem(true, gain.serial_number);
        }
        Screen.OfferToWear(gained);
    }

    void RecvAck_RemovedItem(PACKET_ACK_REMOVED_ITEM packet)
    {
        // Read before UpdateMyItem, while the removed items can still be found in the bag. A
        // result of 0 means that no quick slot needs attention.
        var potion = ConstItem.GetTypeRemovePotion(packet.item_list);
        // The sound comes from the row of the held item, found by serial number, so this loop must
        // also come before the update.
        foreach (var item in packet.item_list)
            if (
                ConstItem.GetItemInfoBySN(item.serial_number) is { } held
                && GExcelTableMgr.ItemTable.TryGetData(held.item_id) is { UseSFX.Length: > 0 } row
            )
                Play(row.UseSFX);
        ConstItem.UpdateMyItem(packet.item_list, null);
        // After a potion was used up or lost, the whole bag is searched for a replacement. If it
        // left for the market, the slot stays empty; otherwise the next stack of the same potion
        // would move in.
        if (potion != 0 && !mDeleteItemFromMarket)
            ConstItem.AutoRegisterPotion_fromGetItemList(ConstItem.GetCurrentItemList());
        // Cleared only when a potion was removed. The removal of a sword between the market's
        // answer and the potion's removal therefore leaves the flag standing.
        if (potion != 0)
            mDeleteItemFromMarket = false;
    }

    void RecvAck_UpdateItemNotice(PACKET_ACK_UPDATED_ITEM_NOTICE packet)
    {
        // Repeated codes give one notice: the codes 5, 5 and 7 show two.
        foreach (var code in packet.result.Distinct())
        {
            GameMsgCore.GetErrorCodeTitleAndText(code, out _, out var text);
            GameMsgCore.instance.Show_GameMsgNotice(text);
        }
    }

    void RecvAck_LockItem(PACKET_ACK_LOCK_ITEM packet)
    {
        if (!Refused(packet.result))
            ConstItem.UpdateMyItem(packet.item_info, null);
    }

    void RecvAck_ArrangeItem(PACKET_ACK_ARRANGE_ITEM packet) => Refused(packet.result);

    // ---- Quick slots for potions

    void RecvAck_AttachConsumptionItem(PACKET_ACK_ATTACH_CONSUMPTION_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        foreach (var item in packet.item_info)
        {
            // Entries without a link aren't in a quick slot, so they get no notice or sound. They
            // still reach the bag, since TakePotions takes the full list after the loop.
            if (
                item.symboliclink_info_list.Count == 0
                || ConstItem.GetItemInfoBySN(item.serial_number) is not { } held
                || GExcelTableMgr.ItemTable.TryGetData(held.item_id) is not { } row
            )
                continue;
            Notice("GameMsgNotice_Potion_Registered", GetLanguageText(row.Name));
            // Types 1 and 2 have a sound; other potions are registered with the notice alone.
            if (GExcelTableMgr.ItemPotionTable.TryGetData(held.item_id) is { PotionType: 1 or 2 } potion)
                Play(potion.PotionType == 1 ? "UI_HP_01" : "UI_HP_02");
        }
        TakePotions(packet.item_info, packet.stat_info);
    }

    void RecvAck_DetachConsumptionItem(PACKET_ACK_DETACH_CONSUMPTION_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        Play("UI_Equip");
        TakePotions(packet.item_info, packet.stat_info);
    }

    void RecvAck_SyncConsumptionItem(PACKET_ACK_SYNC_CONSUMPTION_ITEM packet)
    {
        if (!Refused(packet.result))
            TakePotions(packet.item_info, packet.stat_info);
    }

    /// <summary>
    /// Shared end of attaching, detaching and syncing. The items were already in the bag, so no
    /// list of gains is asked for.
    /// </summary>
    static void TakePotions(List<ITEM_INFO> items, List<STAT_INFO> stats)
    {
        ConstItem.UpdateMyItem(items, null);
        TakeStats(stats, false);
    }

    void RecvAck_RewardAds(PACKET_ACK_REWARD_ADS packet)
    {
        if (!Refused(packet.result) && packet.ads_indexSpecified)
        {
            AdMobMgr.instance.UpdateAdvertiseNetInfo(packet.ads_index, packet.remain_seconds);
            // The reward's name comes from the item set in the designer config. If that item has
            // no data, the notice is left out.
            if (ConstItem.GetItemData((int)ConstDataMgr.GetDesignerConfigValue("ViewAdsRewardItem", 0)) is { } gift)
                Notice("UI_ViewAds_Received", GetLanguageText(gift.Name));
        }
        // Runs after a refusal too, so the ad manager learns that the answer has come in either
        // case.
        AdMobMgr.instance.OnReceiveRewardedPacket();
        Records.Changed(eRecord.Account);
    }
}

public partial interface IScreen
{
    /// <summary>Shows all gained items at once, in a popup.</summary>
    void ShowGained(List<ITEM_INFO> gained, TData_Goods goods = null);

    /// <summary>Shows received items one after another at the edge of the screen.</summary>
    void ShowReceived(IEnumerable<ITEM_AMOUNT> things);

    /// <summary>Offers to equip those of the items that are better than the present equipment.</summary>
    void OfferToWear(List<ITEM_INFO> items);
}
