/*
 * Keeps my hero's record, bag, skills and quests in step with the server and shows the gains.
 * ListenToGrowth is the entry: it registers its own handlers and then calls ListenToItems,
 * ListenToSkills and ListenToQuests, which do the same for their fields. Handlers that change the
 * bag go through Update, directly or by way of Wear, and it ends with RefreshWindows so that open
 * windows show the new state. Most handlers first let Refused report an error, and leave the
 * records alone if there was one.
 */
namespace Vandor.Client;

// What I gain, own, learn and am asked to do; and what people say.
public sealed partial class GameZoneScene
{
    void ListenToGrowth()
    {
        On<PACKET_ACK_CHAR_STAT>(MessageType.packet_ack_char_stat, packet => My._MyNetObjectInfo.AddStatInfoList(packet.stat_list));
        On<PACKET_ACK_CHAR_GRADE>(MessageType.packet_ack_char_grade, packet =>
        {
            // Kept from before the update, because the packet also comes when the level stays the
            // same. From 11 to 12 the level-up is shown; from 12 to 12 nothing more happens. The
            // record is updated even if my hero isn't in the zone.
            var before = My._level;
            My.Get_CHAR_GRADE_INFO(packet.grade_info);
            if (My._level <= before || Me == null) return;
            ConstQuest.ShowSubQuestExclamationMark();
            EntityEffect.Play("vfx_common|levelup", Me.Pos, Me.Transform);
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.LEVEL_UP, "");
        });
        // Just tells the player what the kill brought. The items are announced here but not put
        // into the bag.
        On<PACKET_ACK_CHAR_KILL_REWARD>(MessageType.packet_ack_char_kill_reward, packet =>
        {
            if (packet.exp > 0) HudFeed.Add(ConstUtil.StringFormatKey("UI_Notice_Exp", packet.exp), "MainUI_Atlas2", "01_icon_exp_02");
            if (packet.gold > 0) HudFeed.Add(ConstUtil.StringFormatKey("UI_Notice_Gold", packet.gold), "MainUI_Atlas2", "01_icon_gold_02");
            foreach (var item in packet.item_list) TellItem(item.item_id, item.amount);
        });
        ListenToItems();
        ListenToSkills();
        ListenToQuests();
        On<PACKET_ACK_CHAT>(MessageType.packet_ack_chat, packet => Refused(packet.result));
        On<PACKET_NTF_CHAT>(MessageType.packet_ntf_chat, packet => ChatUI.Say(packet.char_basic_info?.char_name ?? "", packet.message, packet.message_type));
    }

    static void TellItem(int itemId, long amount)
    {
        // An item that the table doesn't know gets neither a line nor a sound.
        if (GExcelTableMgr.ItemTable.TryGetData(itemId) is not { } row) return;
        HudFeed.Add(ConstUtil.StringFormatKey("UI_Notice_Item", ConstUtil.GetLanguageText(row.Name), amount), row.IconAtlas, row.IconSprite);
        SoundMgr.instance.PlaySoundEffect("UI_ItemGet");
    }

    /// <summary>
    /// Applies changed items to the bag. UpdateMyItem fills gains with what has come in, and that
    /// list, not the packet's, is announced if tell is set, so used-up items aren't reported as
    /// gains.
    /// </summary>
    static void Update(List<ITEM_INFO> items, bool tell = false)
    {
        var gains = new List<ITEM_INFO>();
        // If a potion has run out, the whole bag is offered to the quick slots, otherwise just the
        // gains. The test of amountSpecified keeps an entry without an amount from being read as
        // 0. A potion sent with amount 0 therefore leads to a search of the bag, one sent with 3
        // does not.
        ConstItem.UpdateMyItem(items, gains);
        // An empty quick slot takes what has come in, and what is left when its potion was the last.
        ConstItem.AutoRegisterPotion_fromGetItemList(items.Exists(item => item.amountSpecified && item.amount <= 0 && GExcelTableMgr.ItemPotionTable.IsValidData(item.item_id)) ? ConstItem.GetCurrentItemList() : gains);
        if (tell) foreach (var gain in gains) TellItem(gain.item_id, gain.amount);
        RefreshWindows();
    }

    /// <summary>
    /// Null while there is no battle window, so test it before use.
    /// </summary>
    static BattleUIWnd Pad => BattleUIWnd.instance;

    static void RefreshWindows()
    {
        if (GameUIWndMgr.instance != null) GameUIWndMgr.instance.WindowRefresh();
        PopupUIMgr.instance.PopupRefresh();
    }

    void ListenToItems()
    {
        On<PACKET_ACK_UPDATED_ITEM>(MessageType.packet_ack_updated_item, packet => Update(packet.item_list));
        On<PACKET_ACK_ATTACH_EQUIPMENT_ITEM>(MessageType.packet_ack_attach_equipment_item, packet => { if (!Refused(packet.result)) Wear(packet.item_info, packet.stat_info); });
        On<PACKET_ACK_DETACH_EQUIPMENT_ITEM>(MessageType.packet_ack_detach_equipment_item, packet => { if (!Refused(packet.result)) Wear(packet.item_info, packet.stat_info); });
        On<PACKET_NTF_ATTACH_EQUIPMENT_ITEM>(MessageType.packet_ntf_attach_equipment_item, packet =>
        {
            // My own hero is left out: his equipment changes through Wear, with the answer to the
            // request.
            if (!NetObjectMgr.instance.GetEntityByObjectId(packet.object_id).Is(out BasePlayer other) || other == Me) return;
            other.AddEquipItemList(packet.item_info);
        });
        On<PACKET_NTF_DETACH_EQUIPMENT_ITEM>(MessageType.packet_ntf_detach_equipment_item, packet =>
        {
            if (!NetObjectMgr.instance.GetEntityByObjectId(packet.object_id).Is(out BasePlayer other) || other == Me) return;
            other.RemoveEquipItemId(packet.item_id);
        });
        On<PACKET_ACK_USE_ITEM>(MessageType.packet_ack_use_item, packet =>
        {
            if (Refused(packet.result)) return;
            My._MyNetObjectInfo.AddStatInfoList(packet.stat_list);
            Update(packet.item_list, tell: true);
            // MP potions get the mana effect, and every other type gets the healing one. Items
            // without a row in the potion table show none.
            if (Me != null && GExcelTableMgr.ItemPotionTable.TryGetData(packet.use_item_id) is { } potion) EntityEffect.Play(potion.PotionType == (int)ePotionType.MP ? "vfx_common|mana" : "vfx_common|heal", Me.Pos, Me.Transform);
        });
        On<PACKET_ACK_SELL_ITEM>(MessageType.packet_ack_sell_item, packet =>
        {
            if (Refused(packet.result)) return;
            Update(packet.item_info);
            SoundMgr.instance.PlaySoundEffect("UI_Coin");
        });
        On<PACKET_ACK_LOCK_ITEM>(MessageType.packet_ack_lock_item, packet => { if (!Refused(packet.result)) Update(packet.item_info); });
        On<PACKET_ACK_REMOVED_ITEM>(MessageType.packet_ack_removed_item, packet => Update(packet.item_list));
        On<PACKET_ACK_UPGRADE_EQUIPMENT_ITEM>(MessageType.packet_ack_upgrade_equipment_item, packet =>
        {
            // Before the check, so that the waiting popup also closes after a refusal.
            PopupSendAsk.Show(false);
            if (Refused(packet.result)) return;
            Wear(packet.item_info, packet.stat_info);
            SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
            // Wear announces nothing, so the result is looked up here: the first entry that is
            // still owned and is equipment. Given 5 stones, an old sword with amount 0 and a new
            // sword with amount 1, the stones have no slot and the old sword is gone, so the new
            // sword is told.
            if (packet.item_info.Find(item => item.amount > 0 && SlotOf(item.item_id) > 0) is { } made) TellItem(made.item_id, 1);
        });
        On<PACKET_ACK_BUY_GOODS>(MessageType.packet_ack_buy_goods, packet =>
        {
            PopupSendAsk.Show(false);
            if (Refused(packet.result)) return;
            // One purchase can bring several results, each with its own purchase record and items.
            foreach (var bought in packet.result_list)
            {
                My.Set_GOODS_PURCHASE_INFO(bought.purchase_info);
                Update(bought.item_list, tell: true);
            }
        });
    }

    /// <summary>
    /// Gives 0 for items that aren't equipment, so a value above 0 also serves as the test for
    /// equipment.
    /// </summary>
    static int SlotOf(int itemId) => GExcelTableMgr.ItemEquipmentTable.TryGetData(itemId)?.EquipmentType ?? 0;

    /// <summary>
    /// Shared by putting on, taking off and upgrading. The model is refreshed last, when stats and
    /// bag already hold the change.
    /// </summary>
    static void Wear(List<ITEM_INFO> items, List<STAT_INFO> stats)
    {
        My._MyNetObjectInfo.AddStatInfoList(stats);
        Update(items);
        if (Me != null) Me.RefreshPlayerModelParts();
    }

    void ListenToSkills()
    {
        On<PACKET_ACK_SKILL_INIT>(MessageType.packet_ack_skill_init, packet =>
        {
            My._MyNetObjectInfo.AddStatInfoList(packet.stat_info);
            foreach (var skill in packet.skill_info)
            {
                // Must be asked before AddSkillList, after which the skill would be found. Skills
                // already known are updated, but don't take a slot or raise a notice again.
                var isNew = ConstSkill.GetSkillInfo(skill.skill_id) == null;
                ConstSkill.AddSkillList(skill);
                if (!isNew) continue;
                ConstSkill.SetAttachSkillEmptySlot(skill.skill_id);
                GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.NEW_SKILL, skill.skill_id.ToString());
            }
            if (Pad != null) Pad.Refresh();
            RefreshWindows();
        });
        On<PACKET_ACK_SKILL_UP>(MessageType.packet_ack_skill_up, packet =>
        {
            if (Refused(packet.result)) return;
            ConstSkill.AddSkillList(packet.skill_info);
            My._MyNetObjectInfo.AddStatInfoList(packet.stat_info);
            SoundMgr.instance.PlaySoundEffect("UI_NewInfo");
            RefreshWindows();
        });
        On<PACKET_ACK_SKILL_COOLTIME>(MessageType.packet_ack_skill_cooltime, packet => { if (Pad != null) Pad.OnRecv_SkillCoolTime(packet.skill_cooltime); });
        On<PACKET_ACK_SWITCH_SKILL_GROUP>(MessageType.packet_ack_switch_skill_group, packet =>
        {
            // Cleared before the check, so that a refused switch doesn't leave the pad waiting.
            if (Pad != null) Pad.IsSwitchSkillGroup = false;
            if (Refused(packet.result)) return;
            // Without an index the current group stays. An index out of range is pulled to the
            // nearest group: with 3 groups, 5 becomes 2. Math.Clamp needs a group size of at least
            // 1.
            if (packet.indexSpecified) ConstSkill._skillInfoMgr._groupNo = Math.Clamp(packet.index, 0, ConstSkill._skillInfoMgr._groupSize - 1);
            if (Pad != null)
            {
                Pad.Refresh();
                // Comes after the refusal check, so a switch that didn't happen costs no waiting
                // time.
                Pad.StartCoolTime_BySwitchGroup();
            }
            RefreshWindows();
        });
        On<PACKET_ACK_ATTACH_SKILL>(MessageType.packet_ack_attach_skill, packet => { if (!Refused(packet.result)) Lay(packet.skill_group_info, attached: true); });
        On<PACKET_ACK_DETACH_SKILL>(MessageType.packet_ack_detach_skill, packet => { if (!Refused(packet.result)) Lay(packet.skill_group_info, attached: false); });
    }

    static void Lay(List<SKILL_GROUP_INFO> slots, bool attached)
    {
        // Id 0 empties a slot. When detaching, the id in the packet is ignored, and just its slot
        // and group index count.
        foreach (var slot in slots) ConstSkill.SetRegisterSkillList(attached ? slot.skill_id : 0, slot.skill_slot, slot.index);
        if (Pad != null) Pad.Refresh();
        RefreshWindows();
    }

    void ListenToQuests()
    {
        On<PACKET_ACK_ACCEPT_QUEST>(MessageType.packet_ack_accept_quest, packet => { if (!Refused(packet.result)) ConstQuest.UpdateProgressQuestInfo(null, packet.quest_progress_info); });
        On<PACKET_ACK_PROGRESS_QUEST>(MessageType.packet_ack_progress_quest, packet =>
        {
            // The window opens when the update returns true; other progress is recorded without
            // it.
            if (ConstQuest.UpdateProgressQuestInfo(null, packet.quest_progress_info)) PopupQuestComplete.Open(packet.quest_progress_info);
        });
        On<PACKET_ACK_COMPLETE_QUEST>(MessageType.packet_ack_complete_quest, packet =>
        {
            // Closed even if the server refuses, so the player isn't left with a window that has
            // been answered.
            PopupQuestComplete.Close();
            if (Refused(packet.result)) return;
            // The finished quest is recorded before the next one takes its place in the progress.
            // Each part may be missing from the packet, hence the checks for null.
            if (packet.complete_info != null) ConstQuest.SetCompleteQuestInfo(packet.complete_info);
            if (packet.quest_info != null) ConstQuest.QuestExclamationMarkComplete(packet.quest_info.quest_id);
            ConstQuest.UpdateProgressQuestInfo(packet.quest_info, packet.next_quest_info);
            SoundMgr.instance.PlaySoundEffect("UI_QuestDone");
        });
        // Gathering starts with the server's consent, and a refusal stops what the client has
        // begun.
        On<PACKET_ACK_BEGIN_GATHER>(MessageType.packet_ack_begin_gather, packet => { if (!Refused(packet.result)) QuestMgr.instance.Gather(packet.object_id); else QuestMgr.StopGathering(); });
        // A failed or interrupted gathering changes nothing in the bag.
        On<PACKET_ACK_END_GATHER>(MessageType.packet_ack_end_gather, packet => { if (packet.gather_result) Update(packet.item_list, tell: true); });
    }
}
