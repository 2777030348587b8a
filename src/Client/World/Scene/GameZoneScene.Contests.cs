/*
 * Handles the server's packets about fights between heroes and leads my hero to a wanted one. The
 * hunt is a loop: RecvAck_ChaseWanted_Coordinate sends my hero off by auto play, GameZoneMgr
 * schedules the next request, and its answer comes back here until he is reached or the hunt is
 * cleared. The list of attackers kept here also decides which heroes GameZoneMgr shows first.
 * Duels ask the player through Ask and send his answer back, while data for the arena and rankings
 * goes to ConstDungeon, ConstPvp and ConstRanking.
 */
namespace Vandor.Client;

// Packets about fights between heroes: PK mode, wanted heroes, duels, the arena and rankings.
public sealed partial class GameZoneScene
{
    /// <summary>
    /// Limit for the list of attackers. Once it holds 500, a further packet is dropped whole, with
    /// no notice and no new colour.
    /// </summary>
    const int MostAttackers = 500;

    // ---- PK mode

    /// <summary>Resets the target, which the new mode may not allow my hero to attack.</summary>
    void RecvAck_UpdatePKModeType(PACKET_ACK_UPDATE_PK_MODE_TYPE packet)
    {
        if (Refused(packet.result))
            return;
        if (packet.pk_mode_typeSpecified)
            GetMyCharInfo().SetPKModeType(packet.pk_mode_type);
        // The outline is changed before the target is reset, while the focused entity can still be
        // found.
        if (AutoPlayUtil.instance.GetFocusEntity().Is(out BaseAIEntity focus))
            focus.ChangeOutlineShader(false, true);
        AutoPlayMgr.instance.CancelAutoCommand();
        AutoPlayUtil.instance.SetAttackTargetEntity(null, eAutoTargetType.None);
        AutoPlayUtil.instance.RefreshAndSendPKModeSelectTarget(null, eAutoTargetType.None);
    }

    /// <summary>
    /// 0 stands for no target, so a refusal or an answer without an object id clears the earlier
    /// one.
    /// </summary>
    void RecvAck_PKSelectTarget(PACKET_ACK_PK_SELECT_TARGET packet) =>
        GetMyCharInfo().SetPKModeSelectTargetObjectId(packet.result == 0 && packet.object_idSpecified ? packet.object_id : 0);

    /// <summary>A hero who attacked mine first counts as an enemy from now on, which his name's colour shows.</summary>
    void RecvAck_AddPreemptiveAttacker(PACKET_ACK_ADD_PREEMPTIVE_ATTACKER packet)
    {
        if (GetMyCharInfo()._charPreemptiveAttackerList.Count >= MostAttackers)
            return;
        // A hero already on the list gets no second entry or notice, so a single Remove is enough
        // to take him off. His name's colour is refreshed either way.
        if (!GetMyCharInfo().IsPreemptiveAttackerCharId(packet.char_id))
        {
            Notice("GameMsgNotice_PlayerAttack");
            GetMyCharInfo()._charPreemptiveAttackerList.Add(packet.char_id);
        }
        RefreshPlate(packet.char_id);
    }

    void RecvAck_RemovePreemptiveAttacker(PACKET_ACK_REMOVE_PREEMPTIVE_ATTACKER packet)
    {
        foreach (var id in packet.char_id_list)
        {
            GetMyCharInfo()._charPreemptiveAttackerList.Remove(id);
            // The colour depends on the list, so it is refreshed after the removal.
            RefreshPlate(id);
        }
    }

    /// <summary>
    /// A hero who isn't in sight has no name to colour and is skipped; the list itself is kept by
    /// character id and doesn't need him present.
    /// </summary>
    static void RefreshPlate(long charId)
    {
        if (NetObjectMgr.instance.GetPlayerByCharId(charId).Is(out var player))
            player.RefreshHUDColor();
    }

    // ---- Wanted heroes

    void RecvAck_ZoneWantedList(PACKET_ACK_ZONE_WANTED_LIST packet)
    {
        if (Refused(packet.result))
            return;
        // A page is usable only with both its number and the total count. If either is missing,
        // the stored list stays as it was and the player sees an error.
        if (packet.current_page_numberSpecified && packet.total_player_countSpecified)
            GetMyCharInfo().SetZoneWantedList(packet.current_page_number, packet.char_wanted_info_list, packet.total_player_count);
        else
        {
            GLog.Log($"currentPage({packet.current_page_numberSpecified}) maxCharNumber({packet.total_player_countSpecified})");
            ShowMsgBox_ErrorPacket(0);
        }
    }

    /// <summary>The position of the wanted hero that the player hunts: auto play leads my hero there.</summary>
    void RecvAck_ChaseWanted_Coordinate(PACKET_ACK_CHASE_WANTED_COORDINATE packet)
    {
        // The player has ended the hunt since the request.
        if (packet.is_continue && !GameZoneMgr.instance.IsHunting(packet.char_id))
            return;
        // Leaving here schedules no further request, so a refusal, or a hero who is no longer on
        // the list, stops the asking.
        if (
            Refused(packet.result)
            || packet.char_id < 1
            || GetMyCharInfo()._wantedCharInfoList.Find(entry => entry.char_basic_info?.char_id == packet.char_id) is not { } wanted
        )
            return;
        var (name, place) = (wanted.char_basic_info.char_name, Convert_CoordinateInfo(packet.coordinate_info));
        // Answers to the repeated requests carry is_continue. The map is shown only for the first
        // one, or it would come up again every few seconds.
        if (!packet.is_continue)
            Screen.ShowWanted(packet.zone_id, packet.zone_instance_id, GUtilCore.Literal(name), packet.char_id, place);
        // The player's own fight comes first. Auto battle doesn't count, since it might never end.
        var auto = AutoPlayMgr.instance;
        // An attack in auto battle gives false, while the same attack outside auto mode gives
        // true. A single attack or repeated normal attacks ordered by the player give true as
        // well.
        var ownFight =
            auto.autoMode is eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack
            || !auto.IsAutoMode() && GetCurrentPlayer().Is(out var me) && me.MyPlayerController.IsAttacking;
        // Only a repeated answer gives way to the fight, and the position is asked for again in 5
        // seconds. The first answer leads my hero off even while he fights.
        if (packet.is_continue && ownFight)
        {
            GameZoneMgr.instance.SetWantedChaseContinue(packet.char_id);
            return;
        }
        // A wanted hero can only be met in his own channel. The next answer leads my hero on from there.
        if (packet.zone_id == GetCurrentZoneID() && packet.zone_instance_id != GetCurrentChannelId())
        {
            // While a change of channel is already under way, no second one is sent; only the next
            // request is scheduled.
            if (GetCurrentPlayer().Is(out var hunter) && !hunter.IsState_MoveChannel())
            {
                // A hero can't change the channel during an attack, and auto play always begins the next one.
                if (!ownFight && hunter.IsState_Attack())
                    hunter.MyPlayerController.FSM_ChangeState(eAIEntityState.Idle, 0);
                hunter.TrySend_ChannelChangeCast(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, packet.zone_instance_id, 0, 0, 0);
            }
            // This also notes whom the player hunts. Without it, the next answer would fail the
            // IsHunting check at the top and the hunt would end after the change of channel.
            GameZoneMgr.instance.SetWantedChaseContinue(packet.char_id);
            return;
        }
        AutoPlayMgr.instance.SetJourneyModeToChar(
            eAutoCommandType.Move,
            packet.zone_id,
            0,
            0,
            packet.char_id,
            packet.zone_instance_id,
            place
        );
        // Has to follow the journey above, because it measures my hero's distance to the goal of
        // auto play's command and would otherwise use the previous goal. In the same zone, 2 units
        // away ends the hunt, while 10 units away schedules another request.
        GameZoneMgr.instance.SetInfoWantedChase(packet);
        GLog.Log(
            $"* 수배자 위치 받음: name({name}) charId({packet.char_id}) zoneId({packet.zone_id}) zoneinstanceId({packet.zone_instance_id}) pos({place:0})"
        );
    }

    void RecvNtf_EnterWanted(PACKET_NTF_ENTER_WANTED packet)
    {
        TellPk(StringFormatKey("UI_Bounty_Msg_BountyWarning", GUtilCore.Literal(packet.char_name)));
        // The wanted hero himself gets the warning too, but isn't marked as hearing of a wanted
        // hero, since that would be himself.
        if (packet.char_name != GetCurrentCharName())
            GetMyCharInfo().SetHearsOfWanted(true);
    }

    static void TellPk(string text) => GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.PK_MSG, text);

    void RecvAck_BountyHunt(PACKET_ACK_BOUNTY_HUNT packet)
    {
        Screen.ShowBounty(packet.target_basic_info, packet.instance_id, packet.bounty_coin);
        // Only a hunt for the caught hero ends; one for somebody else goes on.
        if (GameZoneMgr.instance.IsHunting(packet.target_basic_info.char_id))
            GameZoneMgr.instance.ClearWantedChase();
        GetMyCharInfo().SetHearsOfWanted(false);
        GLog.Log($"* 바운티헌트: CharName({packet.target_basic_info.char_name}) BountyCoin({packet.bounty_coin})");
    }

    /// <summary>
    /// Spreads the news of a catch and clears the mark that RecvNtf_EnterWanted sets. The scheduled
    /// requests aren't touched here.
    /// </summary>
    void RecvNtf_BountyHunt(PACKET_NTF_BOUNTY_HUNT packet)
    {
        TellPk(
            StringFormatKey("UI_Bounty_Msg_BountyNotify", GUtilCore.Literal(packet.char_name), GUtilCore.Literal(packet.target_char_name))
        );
        GetMyCharInfo().SetHearsOfWanted(false);
    }

    void RecvAck_PKLog(PACKET_ACK_PK_LOG packet)
    {
        if (Refused(packet.result))
            return;
        // The record is refilled first, because ShowBountyRecord gets no data of its own.
        GetMyCharInfo()._bountyHuntLogInfo.Refill(packet.pk_log_info_list);
        Screen.ShowBountyRecord();
    }

    void RecvAck_PKCurse(PACKET_ACK_PK_CURSE packet)
    {
        if (Refused(packet.result))
            return;
        // An effect without a table row has no name to show, so only its message is left out; the
        // choices for revival are still shown below.
        if (GExcelTableMgr.StatusEffectTable.TryGetData(packet.pk_debuff_id) is { } row)
            Screen.ShowCurse(
                packet.pk_debuff_id,
                StringFormatKey(
                    "UI_Bounty_Msg_Curse_Success",
                    $"[cc2af5]{GUtilCore.Literal(packet.char_name)}[-]",
                    GetLanguageText(row.Name)
                )
            );
        Screen.ShowRevivalAgain(packet.char_name);
    }

    // ---- Duels

    void RecvAck_InviteDuel(PACKET_ACK_INVITE_DUEL packet) => Refused(packet.result);

    /// <summary>
    /// The question differs while a search for a dungeon is running (a count of 1 or more). Yes and
    /// no are both sent to the server, with the id of the player who asked. No extra condition is
    /// given, so the question lasts for the whole time for votes.
    /// </summary>
    void RecvAck_SuggestDuel(PACKET_ACK_SUGGEST_DUEL packet) =>
        Ask(
            eBannerVoteType.InviteDuel,
            StringFormatKey(
                ConstDungeon.GetDungeonSearchingCount() >= 1 ? "UI_Duel_Reply_Party" : "UI_Duel_Reply_NonParty",
                GUtilCore.Literal(packet.suggest_char_name)
            ),
            agree => GamePacket.instance.SendReq_AcceptDuel(packet.player_id, agree)
        );

    void RecvAck_SuggestDuelResult(PACKET_ACK_SUGGEST_DUEL_RESULT packet)
    {
        // An accepted duel needs no notice. INVALID_PLAYER has a text of its own, and any other
        // reason is told as a cancelled request.
        if (!Refused(packet.result) && packet.reason != DUEL_RESULT.ACCEPT)
            Notice(packet.reason == DUEL_RESULT.INVALID_PLAYER ? "UI_Duel_Notmatch_Cancel" : "UI_Duel_Request_Cancel");
    }

    void RecvAck_AcceptDuel(PACKET_ACK_ACCEPT_DUEL packet) => Refused(packet.result);

    void RecvNtf_JoinDuel(PACKET_NTF_JOIN_DUEL packet) => Refused(packet.result);

    // ---- The arena

    void RecvAck_ArenaDailyRewardInfo(PACKET_ACK_ARENA_DAILY_REWARD_INFO packet)
    {
        if (!Refused(packet.result))
            ConstDungeon.SetArenaDailyRewardInfo(packet);
    }

    void RecvAck_ArenaDailyReward(PACKET_ACK_ARENA_DAILY_REWARD packet)
    {
        if (!Refused(packet.result))
            Screen.ShowReceived(packet.reward_item_list);
    }

    void RecvAck_ArenaEnter(PACKET_ACK_ARENA_ENTER packet) => Refused(packet.result);

    void RecvAck_TopRankingInfo(PACKET_ACK_TOP_RANKING_INFO packet)
    {
        if (!Refused(packet.result))
            ConstPvp.UpdateTopRankInfo(packet.ranking_top_list);
    }

    void RecvAck_RankingInfo(PACKET_ACK_RANKING_INFO packet)
    {
        Refused(packet.result);
        // Runs for a refused answer too, so UpdateRankInfo has to cope with such a packet.
        ConstPvp.UpdateRankInfo(packet);
    }

    // ---- Rankings

    void RecvAck_PlayerRanking(PACKET_ACK_PLAYER_RANKING packet)
    {
        var category = packet.ranking_category;
        // A refusal is passed on to ConstRanking as well, so that it learns that the data it waits
        // for won't come.
        if (Refused(packet.result))
            ConstRanking.LoadDataError();
        else if (ConstRanking.IsOfGuilds(category))
        {
            // The category decides which pair of fields in the packet is read: own guild and top
            // guilds here, own hero and top heroes below. Both are stored under that category.
            ConstRanking.SetMyGuildRankingInfo(category, packet.guild_ranking_self);
            ConstRanking.SetGuildRankingInfoList(category, packet.guild_ranking_top_list);
        }
        else
        {
            ConstRanking.SetMyRankingInfo(category, packet.ranking_self);
            ConstRanking.SetRankingInfoList(category, packet.ranking_top_list);
        }
    }

    void RecvNtf_PlayerRanking_Updated(PACKET_NTF_PLAYER_RANKING_UPDATED packet)
    {
        // Drops the stored rankings, which are now out of date. No new ones are requested here.
        ConstRanking.ForgetRankings();
        GLog.Log("RecvNtf_PlayerRanking_Updated : 0");
    }
}

public partial interface IScreen
{
    /// <summary>Shows on the map where the wanted hero is.</summary>
    void ShowWanted(int zoneId, long zoneInstanceId, string name, long charId, Vector3 place);

    /// <summary>Shows that my hero has caught a wanted hero.</summary>
    void ShowBounty(CHAR_BASIC_INFO caught, long channelId, int coins);
    /// <summary>
    /// Takes its entries from my hero's stored log, which has to be refilled before the call.
    /// </summary>
    void ShowBountyRecord();
    /// <summary>
    /// Called only for an effect that has a table row; the text already contains the names of the
    /// cursed hero and the effect.
    /// </summary>
    void ShowCurse(int effectId, string text);

    /// <summary>Shows the choices for revival again. A killer who was cursed can't be cursed again.</summary>
    void ShowRevivalAgain(string cursed);
}
