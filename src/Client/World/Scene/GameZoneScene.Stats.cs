/*
 * Keeps levels, stats, bounty and mastery up to date and reacts to deaths and kill rewards.
 * Packets about others change their entity through Other, while those about my hero change
 * GetMyCharInfo, which is there even when he has no entity in the zone. Several handlers compare
 * old and new values to decide on effects and messages, so they must read the old ones before they
 * store the news.
 */
namespace Vandor.Client;

// Packets about stats and levels, rewards for kills, and deaths.
public sealed partial class GameZoneScene
{
    void RecvAck_CharStat(PACKET_ACK_CHAR_STAT packet) => TakeStats(packet.stat_list, false);

    void RecvNtf_ObjectStat(PACKET_NTF_OBJECT_STAT packet) =>
        Other(packet.object_id, other => other.RegistStatInfoList(packet.stat_list, false));

    void RecvNtf_ObjectGrade(PACKET_NTF_OBJECT_GRADE packet) =>
        Other(
            packet.object_id,
            other =>
            {
                // A grade without a level changes nothing.
                if (packet.grade_info is not { levelSpecified: true } grade)
                    return;
                var before = other._netObjectInfo._level;
                GameUtilCore.SetCharGradeInfo(other._netObjectInfo, grade.level, 0, 0);
                // Only a rise shows the effect, so a packet that repeats the present level stays
                // silent.
                if (other._netObjectInfo._level > before)
                    other.ParseEffectParam("vfx_common|levelup", other._objectId);
            }
        );

    void RecvAck_CharGrade(PACKET_ACK_CHAR_GRADE packet)
    {
        // Both values must be read before the next call overwrites them, or no rise would ever be
        // found.
        var (before, mastery) = (GetMyCharInfo()._level, GetMyCharInfo()._masteryLevel);
        GetMyCharInfo().Get_CHAR_GRADE_INFO(packet.grade_info);
        GetMyCharInfo().SetMasteryStatPointList(packet.mastery_stat_point_list);
        // Reports each multiple of 5 that was passed, even if several levels came at once: from 4
        // to 11 it reports 5 and 10. The start lies above the old level, so from 5 it begins with
        // 10 and doesn't report 5 again.
        for (var level = (before / 5 + 1) * 5; level <= GetMyCharInfo()._level; level += 5)
        {
            AnalysisMgr.Event_UserLevelUp(level);
            TrackingMgr.instance.FirstTimeExperience($"character_level{level}");
        }
        // One effect is enough, even if level and mastery rise together.
        if ((GetMyCharInfo()._level > before || GetMyCharInfo()._masteryLevel > mastery) && GetCurrentPlayer().Is(out var me))
            me.ParseEffectParam("vfx_common|levelup", me._objectId);
        // A rise in mastery alone doesn't move the quest on. After a new level, only a closed main
        // quest with fewer than two branches goes on by itself.
        if (GetMyCharInfo()._level <= before)
            return;
        // The next main quest may have waited for this level.
        if (
            ConstQuest.GetMainQuestProgressInfo() is
            { quest_progress_type: QUEST_PROGRESS_TYPE.CLOSED, branch_quest_list.Count: < 2 } waiting
        )
            QuestFollow.GoOn(waiting);
    }

    void RecvAck_CharSpecific(PACKET_ACK_CHAR_SPECIFIC packet)
    {
        // The old bounty is kept here because the next call replaces it. With 300 before and 450
        // now, the message names 150, and an equal or lower count shows none.
        var (news, before) = (packet.specific_info, GetMyCharInfo()._MyNetPlayerInfo._bountyCoin);
        GetMyCharInfo().Set_CHAR_SPECIFIC_INFO(news);
        if (news.pk_bounty_coinSpecified && news.pk_bounty_coin > before)
            GameMsgCore.instance.Show_PopupMessage_UINotify(
                eNotifyType.PK_MSG,
                StringFormatKey("UI_Bounty_Msg_BountyGold_Up", GUtilCore.NumberToCommaText(news.pk_bounty_coin - before))
            );
        // Must follow the update above, so that the refresh finds the new values.
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().RefreshChaoticSystem();
    }

    void RecvAck_CharReputation(PACKET_ACK_CHAR_REPUTATION packet) => packet.reputation_info_list.ForEach(GetMyCharInfo().SetReputation);

    /// <summary>
    /// The parameter type decides which packet this handles, so despite its name it receives a
    /// notice. It doesn't go through Other, since it has to serve my hero as well.
    /// </summary>
    void RecvAck_CharPKSystem(PACKET_NTF_CHAR_PK_SYSTEM packet)
    {
        if (!Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            return;
        // Both fields are optional, and one that is missing keeps its old value.
        if (packet.pk_bounty_coinSpecified)
            player._netPlayerInfo.SetBountyCoin(packet.pk_bounty_coin);
        if (packet.pk_chaotic_typeSpecified)
            player._netPlayerInfo.SetChaoticType(packet.pk_chaotic_type);
        player.RefreshChaoticSystem();
        // MayShow keeps this packet from refreshing windows, as it is often about others. For my
        // hero the change must therefore be reported here.
        if (IsMyObjectId(packet.object_id))
            Records.Changed(eRecord.Contests);
    }

    void RecvNtf_ObjectDead(PACKET_NTF_OBJECT_DEAD packet) =>
        Other(
            packet.object_id,
            dead =>
            {
                // The death is sent again for each hit on an entity that has just died.
                if (dead.IsState_Dead())
                    return;
                dead.RecvNtf_ObjectDead(packet.killer_object_id);
                if (IsMyObjectId(packet.killer_object_id) && IsWorthLogging(dead))
                    ConstSocial.AddBattleLog(BATTLELOG_TYPE.AttackKill, GUtilCore.Literal(dead._netObjectInfo._objectName));
            }
        );

    /// <summary>
    /// Players and other entities that aren't monsters are always logged. A monster needs a grade
    /// of at least 3, and one without a table row isn't logged.
    /// </summary>
    static bool IsWorthLogging(BaseAIEntity dead) =>
        dead._entityType != eEntityType.Monster
        || GExcelTableMgr.EntityMonsterTable.TryGetData(dead._netObjectInfo._entityId) is { MonsterGradeType: >= 3 };

    void RecvAck_CharKillReward(PACKET_ACK_CHAR_KILL_REWARD packet)
    {
        ConstDungeon.SetBossWaveRewardItemList(packet.item_list);
        Screen.ShowGains(packet.gold, packet.exp);
        Screen.ShowFinds(packet.item_list);
        // An item that the table doesn't know is left out of the log, though ShowFinds has already
        // received it.
        foreach (var item in packet.item_list)
            if (GExcelTableMgr.ItemTable.TryGetData(item.item_id) is { } row)
                ConstSocial.AddBattleLog(BATTLELOG_TYPE.KillGetItem, ConstItem.GetItemColorName(row), item.amount);
    }

    void RecvAck_MasteryStatUp(PACKET_ACK_MASTERY_STAT_UP packet)
    {
        if (!Refused(packet.result))
            GetMyCharInfo().SetMasteryStatUp(packet.mastery_stat_list, packet.mastery_stat_point_list, packet.stat_info);
    }

    void RecvAck_MasteryStatInit(PACKET_ACK_MASTERY_STAT_INIT packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetMasteryStatUp(packet.mastery_stat_list, packet.mastery_stat_point_list, packet.stat_info);
        // The second argument is true here, unlike in RecvAck_CharStat, because the reset also
        // concerns the battle power.
        TakeStats(packet.stat_info, true);
        Play("UI_ArmorOFF");
    }

    /// <summary>
    /// Line breaks in the command become spaces, so that each answer stays a single line in the
    /// log.
    /// </summary>
    void RecvAck_AdminCommand(PACKET_ACK_ADMIN_COMMAND packet) =>
        GLog.MustLog($"Admin:{packet.command}, {packet.result}".ReplaceLineEndings(" "));

    /// <summary>
    /// Empty on purpose: it gives the packet a handler, without which Handle would log it as
    /// unknown.
    /// </summary>
    void RecvTest_TestBroadCast(PACKET_TEST_BROADCAST _) { }
}

public partial interface IScreen
{
    /// <summary>
    /// Called for each kill reward without a check of the amounts, so either may be zero.
    /// </summary>
    void ShowGains(long gold, long exp);

    /// <summary>Shows loot and gathered items.</summary>
    void ShowFinds(List<ITEM_AMOUNT> items);
}
