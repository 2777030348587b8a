/*
 * Takes the server's snapshot into the hero's record. GetInfo stops at once on a refusal;
 * otherwise it stores the zone first, because later steps read it, and then hands each section of
 * the packet to a setter of this class or to a shared manager. Several of those setters merge into
 * what is held, so GetInfo empties their lists just before calling them. The CHAR_ methods accept
 * null, and a field with a Specified flag is written only when that flag is set, so a partial
 * update leaves the other values as they were.
 */
#nullable enable
namespace Vandor.Client;

// Fills the record from the server's snapshot, which is sent each time the hero enters the world.
public sealed partial class FullCharInfo
{
    /// <summary>Fills the record. Returns false if the server refused or the snapshot contains no object id.</summary>
    public bool GetInfo(PACKET_ACK_ENTER_CHAR pkt)
    {
        // A result other than 0 is a refusal. Nothing has been written at this point, so the
        // earlier record stays as it was.
        if (pkt.result != 0)
            return false;
        if (pkt.object_idSpecified)
        {
            _MyNetObjectInfo.SetObjectId(pkt.object_id);
            _MyNetObjectInfo.SetNetObjectType(eNetObjectType.MyPlayerCharacter);
        }
        // Zone id and parameter must be stored before _enterReason is worked out, because that
        // test reads the held fields. If the packet omits one of them, the value already held
        // takes part in the test.
        if (pkt.zone_idSpecified)
            _zoneId = pkt.zone_id;
        if (pkt.zone_parameterSpecified)
            _zoneParameter = pkt.zone_parameter;
        // Outside of dungeons, a zone with a quest as its parameter is a private copy for that quest.
        _enterReason =
            !ConstUtil.IsDungeon(_zoneId) && GExcelTableMgr.QuestTable.IsValidData(_zoneParameter)
                ? ENTER_REASON.PHASE_CHANGE
                : ENTER_REASON.ENTER_REASON_NONE;
        Get_CHAR_ESSENTIAL_INFO(pkt.char_essential_info);
        Get_CHAR_GRADE_INFO(pkt.char_grade_info);
        _bornPosition = Convert_CoordinateInfo(pkt.coordinate_info);
        // Empty first, then add, so that stats and buffs of an earlier entry don't mix with those
        // of this snapshot.
        _MyNetObjectInfo.ClearStatAndBuffList();
        _MyNetObjectInfo.AddStatInfoList(pkt.overall_stat_list);
        _MyNetObjectInfo.AddBuffInfoList(pkt.buff_list);
        _elixirStatList.Refill(pkt.elixir_stat_list);
        _itemContainerList.Refill(pkt.item_container_list);
        _MyNetPlayerInfo.SetEquipSetActiveNum(pkt.activate_symboliclink_index_list);
        _itemList.Clear();
        _itemDic.Clear();
        ConstItem.UpdateMyItem(pkt.item_list, null);
        SetSkillList(pkt.skill_list);
        _questCompleteList.Refill(pkt.quest_complete_list);
        _missionList.Refill(pkt.mission_list);
        ConstQuest.SetProgressQuestList(pkt.quest_progress_list);
        _orbList.Refill(pkt.orb_list);
        Set_CHAR_SPECIFIC_INFO(pkt.char_specific_info);
        // SetReputation writes one zone at a time, so without this a zone missing from the
        // snapshot would keep its old value instead of reading as 0 in GetReputation.
        _reputationList.Clear();
        foreach (var reputation in pkt.reputation_list)
            SetReputation(reputation);
        // Set_GOODS_PURCHASE_INFO merges by goods_id. With the list empty, the first record for
        // each id is stored whole, and goods that the server no longer lists are gone.
        _goodsPurchaseInfoList.Clear();
        Set_GOODS_PURCHASE_INFO(pkt.goods_purchase_list);
        InGameTimeMgr.instance.SetShopRefreshTime(GTimeMgr.GetNow_Server().Ticks);
        // SetMailInfoList skips serial ids that are already held, so old mail would otherwise stay
        // in the list with its old content.
        _mailInfoList.Clear();
        SetMailInfoList(pkt.mail_list);
        // SetFriendInfoList only adds and updates. Clearing is what drops friends who are no
        // longer in the snapshot.
        _allFriendInfoList.Clear();
        SetFriendInfoList(pkt.friend_list);
        // The mastery setters also merge, by stat type and by category, so both lists start empty
        // to lose entries that the snapshot lacks.
        _masteryStatList.Clear();
        SetMasteryStatList(pkt.mastery_stat_list);
        _masteryStatPointList.Clear();
        SetMasteryStatPointList(pkt.mastery_stat_point_list);
        _lastBuyTimeGuildHalidomBuffList.Clear();
        SetLastBuyTimeGuildHalidomBuff(pkt.last_buy_time_guild_halidom_buff_list);
        InappMgr.instance.SendAgain();
        AdMobMgr.instance.InitAdvertiseNetInfo();
        foreach (var advert in pkt.ads_remain_seconds_list)
            AdMobMgr.instance.UpdateAdvertiseNetInfo(advert.ads_index, advert.ads_remain_seconds);
        _IsPartyLeaderCastMove = false;
        _dungeonCompleteList.Refill(pkt.dungeon_list);
        // Both calls are needed. SetInitDetectRange stores the player's range but leaves
        // _detectRange alone in a dungeon; InitDetectRange then copies it regardless of the zone.
        // With a setting of 20 and a held range of 15, a hero entering a dungeon has 15 after the
        // first call and 20 after the second.
        SetInitDetectRange(SettingUIOptions.GetDetectRange(SettingUIOptions._battleRange_InAuto));
        InitDetectRange();
        // SetChatBlock touches just the ban types it is given, so a ban that the snapshot no
        // longer mentions has to be cleared here. The player block list needs no such step, since
        // its setter refills it.
        _chatBlockTimeInfoList.Clear();
        SetChatBlock(pkt.block_time_info_list);
        SetPlayerBlockInfo(pkt.block_player_info_list);
        SetSocialBlockOption(pkt.social_block_option_list);
        SetMarketLogList(pkt.market_log_list);
        SetMarketManageList(pkt.managed_market_item_list);
        if (pkt.activate_skill_group_indexSpecified)
            ConstSkill._skillInfoMgr._groupNo = pkt.activate_skill_group_index;
        ConstSkill._skillInfoMgr.SetGroupList(pkt.skill_group_list);
        _collectionSetList.Refill(pkt.collection_set_info_list);
        // Must run before the loop: it resets the list to one idle record per table row and frees
        // the dispatched items. The loop then replaces the records of the missions that the server
        // reports.
        InitDispatchMissionData();
        foreach (var dispatch in pkt.dispatch_mission_list)
            SetDispatchInfo(dispatch);
        // Only the first container is read. An empty list keeps the present storage size.
        if (pkt.account_item_container_list.Count > 0)
            _StorageItemContainerInfo.available_slot_size = pkt.account_item_container_list[0].available_slot_size;
        _StorageItemList.Refill(pkt.account_item_list);
        ConstPetRace._RaceInfoHolder.InitRaceInfo();
        MenuLocks.SetKnown();
        AnalysisMgr.Event_CharLogin();
        // The answer depends on the held object id, not on the packet's flag, and comes after all
        // steps above have run.
        return _objectId != 0;
    }

    /// <summary>
    /// The entity id isn't sent; it is looked up from the class id. If the class table has no such
    /// row, the entity id stays as it was while the other values are still taken.
    /// </summary>
    public void Get_CHAR_ESSENTIAL_INFO(CHAR_ESSENTIAL_INFO info)
    {
        if (info == null)
            return;
        _MyNetObjectInfo.SetClassId(info.class_id);
        if (GExcelTableMgr.ClassTable.GetData(info.class_id, out var row))
            _MyNetObjectInfo.SetEntityId(row.EntityID);
        _MyNetObjectInfo.SetObjectName(info.name);
        _MyNetPlayerInfo.SetCharId(info.char_id);
        _modelCustomSet.SetHeadType(info.head_type);
    }

    /// <summary>
    /// Stores level and experience and tells the screen what changed. The order within each pair
    /// matters: the comparison and the rest of the old level must be read before the setters
    /// overwrite them.
    /// </summary>
    public void Get_CHAR_GRADE_INFO(CHAR_GRADE_INFO info)
    {
        if (info == null)
            return;
        var (level, mastery) = (false, false);
        var (gained, masteryGained) = (0L, 0L);
        if (info.levelSpecified)
        {
            // On a level up, the amount starts with what was missing to fill the old level, and
            // the experience in the new level is added below. From 900 of 1000 to the next level
            // with 50, that is 100 + 50 = 150. Levels skipped in between aren't counted, and a
            // lower level is stored without being reported as a rise.
            if (_level < info.level)
                (level, gained) = (true, GetCurrentMaxExp() - _exp);
            _MyNetObjectInfo.SetLevel(info.level);
        }
        if (info.experienceSpecified)
        {
            gained += info.experience;
            _MyNetObjectInfo.SetExp(info.experience);
        }
        if (info.mastery_levelSpecified)
        {
            // Same reckoning as for the level, with the mastery's own maximum and experience.
            if (_masteryLevel < info.mastery_level)
                (mastery, masteryGained) = (true, GetCurrentMaxMasteryExp() - _masteryExp);
            _MyNetObjectInfo.SetMasteryLevel(info.mastery_level);
        }
        if (info.mastery_experienceSpecified)
        {
            masteryGained += info.mastery_experience;
            _MyNetObjectInfo.SetMasteryExp(info.mastery_experience);
        }
        if (info.pk_chaotic_pointSpecified)
            _MyNetPlayerInfo.SetChaoticPoint(info.pk_chaotic_point);
        // Only a rise in level or mastery marks the hero record as changed; new experience alone
        // reaches the screen through the call below.
        if (level || mastery)
            Records.Changed(eRecord.Hero);
        Screen.UpdateCharGradeInfo(level, mastery, gained, masteryGained);
    }

    /// <summary>
    /// Spreads one packet section over several owners: the specific info, the player info, the
    /// object info, the skill manager and fields of this class. Null changes nothing and sends no
    /// change notice.
    /// </summary>
    public void Set_CHAR_SPECIFIC_INFO(CHAR_SPECIFIC_INFO info)
    {
        if (info == null)
            return;
        var (own, player) = (_myCharSpecificInfo, _MyNetPlayerInfo);
        if (info.skill_active_lockSpecified)
            own.SetSkillActiveLock(info.skill_active_lock);
        if (info.achievement_pointSpecified)
            own.SetAchievementPoint(info.achievement_point);
        if (info.rest_secondsSpecified)
            own.SetRestSeconds(info.rest_seconds);
        if (info.option_hide_helmSpecified)
            SetHideHelmet(info.option_hide_helm);
        if (info.option_hide_wingSpecified)
            SetHideWing(info.option_hide_wing);
        if (info.daily_quest_renewalSpecified)
            own.SetDailyQuestRewenal(info.daily_quest_renewal);
        if (info.daily_dungeon_sweepSpecified)
            own.SetDailyDungeonSweep(info.daily_dungeon_sweep);
        if (info.daily_instant_reviveSpecified)
            own.SetDailyInstantRevive(info.daily_instant_revive);
        if (info.daily_lawful_coinSpecified)
            player.SetDailyLawfulCoin(info.daily_lawful_coin);
        if (info.daily_chaotic_coinSpecified)
            player.SetDailyChaoticCoin(info.daily_chaotic_coin);
        if (info.pk_bounty_coinSpecified)
            player.SetBountyCoin(info.pk_bounty_coin);
        if (info.pk_chaotic_typeSpecified)
            player.SetChaoticType(info.pk_chaotic_type);
        if (info.pk_mode_typeSpecified)
            _pkModeType = info.pk_mode_type;
        if (info.indun_team_idSpecified)
            _MyNetObjectInfo.SetTeamId(info.indun_team_id);
        if (info.consumption_slot_sizeSpecified)
            own.SetConsumptionSlotSize(info.consumption_slot_size);
        if (info.last_guild_aether_harvest_timeSpecified)
            own.SetLastGuildAetherHarvestTime(info.last_guild_aether_harvest_time);
        if (info.last_guild_gold_harvest_timeSpecified)
            own.SetLastGuildGoldHarvestTime(info.last_guild_gold_harvest_time);
        if (info.skill_group_sizeSpecified)
            ConstSkill._skillInfoMgr._groupSize = info.skill_group_size;
        if (info.daily_crystal_mineSpecified)
            own.SetDailyCrystalMineCount(info.daily_crystal_mine);
        // Mount and pet slots share one dictionary, keyed by category, so each flag updates its
        // own entry only.
        if (info.mount_slot_sizeSpecified)
            _collectionSlotSizeList[SYMBOLICLINK_CATEGORY.SYMBOLICLINK_MOUNT] = info.mount_slot_size;
        if (info.pet_slot_sizeSpecified)
            _collectionSlotSizeList[SYMBOLICLINK_CATEGORY.SYMBOLICLINK_PET] = info.pet_slot_size;
        if (info.option_hide_costumeSpecified)
            SetHideCostume(info.option_hide_costume);
        if (info.option_hide_costume_backSpecified)
            SetHideCostumeBack(info.option_hide_costume_back);
        // This list has no flag, so it is handed over on each call, even when the update was meant
        // for another field.
        own.SetItemExchangeList(info.item_exchange_list);
        Records.Changed(eRecord.Hero);
    }

    /// <summary>
    /// The skills live in the shared skill manager, not in this record.
    /// </summary>
    public void SetSkillList(List<SKILL_INFO> lstSkillInfo) => ConstSkill._skillInfoMgr.SetSkillList(lstSkillInfo);
}

public partial interface IScreen
{
    /// <summary>Called when the hero's level or experience has changed.</summary>
    void UpdateCharGradeInfo(bool bLevel, bool bMasteryLevel, long exp, long masteryExp);
}
