namespace Vandor.Client;

// Moving to another zone, channel or position, and death and revival.
public sealed partial class GameZoneScene
{
    const float RevivalDelay = 2,
        BesideEnemy = 10;

    static readonly (string Mine, string Others, string Cancelled)[] MoveTexts =
    [
        ("", "", ""),
        ("GameMsgNotice_Change_Channel_Start", "GameMsgNotice_Change_Channel_Start_PartyMember", "GameMsgNotice_Change_Channel_Cancel"),
        ("GameMsgNotice_Move_DelayDungeon", "GameMsgNotice_Move_DelayDungeon_PartyMember", "GameMsgNotice_Move_DelayDungeon_Cancel"),
        ("GameMsgNotice_Leave_DelayDungeon", "GameMsgNotice_Leave_DelayDungeon_PartyMember", "GameMsgNotice_Leave_DelayDungeon_Cancel"),
    ];

    bool _followsStory;

    /// <summary>Whether the next change of position is a teleport that the player wanted.</summary>
    bool _teleports;

    /// <summary>The quest that auto play followed when my hero died; 0 if none.</summary>
    int _questAtDeath;

    // ---- To another zone

    void RecvAck_MoveZone(PACKET_ACK_MOVE_ZONE packet)
    {
        if (Refused(packet.result))
            return;
        if (packet.enter_reason is ENTER_REASON.LEAVE_DUNGEON or ENTER_REASON.ENTER_DUNGEON)
            ConstParty.IsPartyLeaderCastMove = false;
        if (packet.enter_reason == ENTER_REASON.LEAVE_DUNGEON)
        {
            // Done here and not on the player's request, since the server can also remove a hero from a dungeon.
            GetMyCharInfo().InitDetectRange();
            ConstSocial.RemoveChatListByMessageType(MESSAGE_TYPE.MESSAGE_TEAM);
        }
        if (packet.enter_reason == ENTER_REASON.ENTER_DUNGEON && packet.zone_id != Zone_GuildFort)
            ConstDungeon.ResetDungeonSearchingList();
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().isReqWarpZone = false;
        MoveZone(packet);
    }

    void MoveZone(PACKET_ACK_MOVE_ZONE pkt)
    {
        var before = GetCurrentZoneID();
        if (!GExcelTableMgr.ZoneTable.GetData(pkt.zone_id, out var zone))
        {
            ShowMsgBox_ErrorPacket(0, $"와프 존 실패 ZoneData(null):{pkt.zone_id}");
            return;
        }
        var teleports = _teleports;
        _teleports = false;
        AutoPlayUtil.instance.ClearPreemitiveAttacker();
        GetMyCharInfo().SetEnterZoneInfo(pkt.zone_id, pkt.coordinate_info, pkt.zone_parameterSpecified, pkt.zone_parameter);
        GetMyCharInfo()._enterReason = pkt.enter_reason;
        if (pkt.enter_reason is ENTER_REASON.PHASE_CHANGE or ENTER_REASON.PHASE_CHANGE_LEAVE)
            ZoneLoadDisposeData(eEnterZoneType.MoveZone, true);
        else if (pkt.zone_id == before)
        {
            if (pkt.coordinate_info != null)
                PutMyHero(pkt.coordinate_info);
            ZoneLoadDisposeData(eEnterZoneType.MoveZone, true);
        }
        else
        {
            Globals.isEnteredZone = false;
            Moment.Changed();
            if (ConstQuest.mAutoQuestID > 0)
                ConstQuest.mMoveZoneAutoQuestID = ConstQuest.mAutoQuestID;
            _followsStory = AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay();
            // His journey goes on there, as it does behind a gate. Otherwise he would stand idle among the enemies to whom it leads.
            if (teleports && AutoPlayMgr.instance.IsAutoMode(eAutoMode.Journey))
                AutoPlayMgr.instance.BackupCurrentMode();
            AutoPlayMgr.instance.CancelAutoMode();
            // From here on no packet is handled until the new zone is ready. LoadLevelMgr closes the popups.
            LoadLevelMgr.instance.LoadToGameZone(zone.Prefab, "EnteredZoneByWarpZone");
        }
    }

    void RecvAck_EnteredZone(PACKET_ACK_ENTERED_ZONE packet)
    {
        (Globals.isReconnect, Globals.isEnteredZone) = (false, true);
        Moment.Changed();
        // After a reconnect with a new session the client is still showing that it waits.
        Screen.Wait(false);
        Screen.Cover(false);
        GetMyCharInfo().SetZoneAndChannelId(packet.zone_id, packet.zone_instance_id);
        GetMyCharInfo().SetZoneData(packet.zone_id);
        SoundMgr.instance.PlayBGMOfZone();
        if (ConstParty.IsParty() || !ConstParty.IsSeekingParty)
            GetMyCharInfo()
                .SetPartyState(
                    ConstDungeon.GetDungeonSearchingCount() > 0 ? ConstParty.PartyState.FIND_DUNGEON : ConstParty.PartyState.NONE
                );
        Screen.Enter();
        AskForWaitingFriends();
        MyDungeon.DungeonInit_TeamSetting(packet);
        Records.Changed(eRecord.Run);
        Screen.HideDungeonStart();
        if (ConstDungeon.IsDungeon(packet.zone_id) && packet.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_OPEN)
            Screen.ShowDungeonReady();
        Screen.ReturnFromDungeon(MyDungeon.TakeLeftDungeon());
        TakeTriggers(packet);
        ConstQuest.EnteredZone();
        var me = GetCurrentPlayer();
        if (me != null && !me.IsDead())
            Screen.EndRevival();
        Screen.DismissQuestion();
        AutoPlayUtil.instance.ClearPreemitiveAttacker();
        if (me != null && me._hpCur <= 0)
            Fall(0);
    }

    // ---- Changing the channel and entering dungeons, after a countdown

    static void TellMove(CAST_INSTANCE_MOVE_TYPE type, Func<(string Mine, string Others, string Cancelled), string> text)
    {
        if ((int)type is >= 1 and <= 3)
            Notice(text(MoveTexts[(int)type]));
    }

    /// <summary>Makes the list of channels show the present channel again, instead of the requested one.</summary>
    static void StaysInChannel() => Records.Changed(eRecord.Zone);

    void RecvAck_CastMoveInstance(PACKET_ACK_CAST_MOVE_INSTANCE packet)
    {
        if (Refused(packet.result))
        {
            StaysInChannel();
            return;
        }
        if (packet.cast_player_idSpecified && packet.cast_player_id != GetMyCharInfo()._charId)
        {
            if (ConstParty.IsParty() && ConstParty.IsMyPartyLeader(packet.cast_player_id))
                ConstParty.IsPartyLeaderCastMove = true;
            TellMove(packet.type, text => text.Others);
        }
        else
        {
            if (GetCurrentPlayer() != null)
            {
                GetCurrentPlayer().RecvNtf_CastChannelChange(packet.type);
                TellMove(packet.type, text => text.Mine);
            }
            ConstParty.IsPartyLeaderCastMove = false;
        }
    }

    void RecvAck_ExecuteMoveInstance(PACKET_ACK_EXECUTE_MOVE_INSTANCE packet)
    {
        Refused(packet.result);
        ConstParty.IsPartyLeaderCastMove = false;
        if (GetCurrentPlayer() != null && (int)packet.type is >= 1 and <= 3)
            GetCurrentPlayer().RecvNtf_ExecuteChannelChange(packet.result == 0, packet.type);
        if (packet.type != CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL)
        {
            if (packet.result == 0 || packet.type == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_LEAVE_DUNGEON)
                GameMsgCore.instance.Hide_GameMsgNotice();
        }
        else if (packet.result == 0)
            Notice("GameMsgNotice_Change_Channel_Success", GetLanguageText(GetMyCharInfo().mZoneData.Name), packet.channel_id + 1);
        else
        {
            Notice("GameMsgNotice_Change_Channel_Fail");
            StaysInChannel();
        }
    }

    void RecvAck_CancelMoveInstance(PACKET_ACK_CANCEL_MOVE_INSTANCE packet)
    {
        if (Refused(packet.result))
            return;
        ConstParty.IsPartyLeaderCastMove = false;
        if (GetCurrentPlayer() != null)
        {
            GetCurrentPlayer().RecvNtf_CancelChannelChange(packet.type);
            TellMove(packet.type, text => text.Cancelled);
        }
        StaysInChannel();
    }

    void RecvNtf_CastMoveInstance(PACKET_NTF_CAST_MOVE_INSTANCE packet)
    {
        if (Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            player.RecvNtf_CastChannelChange(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL);
    }

    void RecvNtf_ExecuteMoveInstance(PACKET_NTF_EXECUTE_MOVE_INSTANCE packet)
    {
        if (Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            player.RecvNtf_ExecuteChannelChange(packet.result == 0, CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL);
    }

    void RecvNtf_CancelMoveInstance(PACKET_NTF_CANCEL_MOVE_INSTANCE packet)
    {
        if (Zone.GetPlayerByObjectId(packet.object_id).Is(out var player))
            player.RecvNtf_CancelChannelChange(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL);
    }

    // ---- Moving to another position

    void RecvAck_MoveInstanceZone(PACKET_ACK_MOVE_INSTANCE_ZONE packet) => Refused(packet.result);

    void RecvAck_UsePortal(PACKET_ACK_USE_PORTAL packet)
    {
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().isReqWarpZone = false;
        Refused(packet.result);
    }

    void RecvAck_RideWyvern(PACKET_ACK_RIDE_WYVERN packet)
    {
        // A second answer can arrive while my hero is already flying. It is ignored.
        if (Refused(packet.result))
            CutSceneUIMgr.mIsRideWyvern = false;
        else if (!CutSceneUIMgr.mIsRideWyvern && CutSceneUIMgr.instance != null)
            CutSceneUIMgr.instance.TakeWyvern(true, packet.zone_id);
    }

    void RecvAck_TeleportToPlayer(PACKET_ACK_TELEPORT_TO_PLAYER packet) => _teleports = !Refused(packet.result);

    void RecvAck_TeleportToDestination(PACKET_ACK_TELEPORT_TO_DESTINATION packet) => _teleports = !Refused(packet.result);

    /// <summary>After a teleport to an enemy, auto battle starts. An enemy who stays behind is no longer the target: he would draw my hero
    /// back.</summary>
    static void FightOn()
    {
        var (auto, util) = (AutoPlayMgr.instance, AutoPlayUtil.instance);
        if (!util.GetFocusEntity().Is(out var foe) || !GameUtilCore.IsMyAttackableEntity(foe, false))
            return;
        if (!IsInnerDistance(GetCurrentPlayerPos(), foe.Pos, BesideEnemy))
        {
            util.SetFocusTargetEntity(null, eAutoTargetType.None);
            if (auto.autoMode is eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack)
                auto.CancelAutoMode();
            else
                auto.CancelAutoCommand();
        }
        else if (!auto._autoBtnMgr.IsAuto())
            auto._autoBtnMgr.SetAutoBattleButtonToggle(true);
    }

    void RecvAck_WarpPosition(PACKET_ACK_WARP_POSITION packet)
    {
        PutMyHero(packet.current_coordinate_info);
        // The server also corrects positions that my hero can't have reached.
        if (_teleports)
            FightOn();
        _teleports = false;
        OnVisibleCheck_InZone();
    }

    /// <summary>Puts my hero to another position in his zone. Auto battle goes on there, and doesn't lead him back.</summary>
    static void PutMyHero(COORDINATE_INFO place)
    {
        if (!GetCurrentPlayer().Is(out var me))
            return;
        // A leap that isn't over yet would bring him back.
        me.MyPlayerController._netSkillInfo.moveMotionType = eMotionMoveType.None;
        me.SetEntityPosImmediately(GetNavPos(Convert_CoordinateInfo(place, me)));
        AutoPlayMgr.instance.SetAutoPlayFixedPos(me.Pos);
    }

    void RecvNtf_WarpPosition(PACKET_NTF_WARP_POSITION packet)
    {
        if (!Zone.GetAIEntityByObjectId(packet.object_id).Is(out var other))
        {
            GUtilCore.Err_NoObj($"RecvNtf_SyncMovement:No aiEntity:{packet.object_id}");
            return;
        }
        var real = Convert_CoordinateInfo(packet.current_coordinate_info, other);
        var place = GetNavPos(real);
        GLog.Log($"와프받음 Real({real}) Nav({place})");
        other.SetEntityPosImmediately(place);
        EfxMgr.NewEfxObj("vfx_common", "warp", place);
    }

    // ---- Death and revival

    void RecvAck_CharDead(PACKET_ACK_CHAR_DEAD packet) =>
        Fall(packet.killer_object_id, packet.death_penalty_item_info_list.FirstOrDefault());

    void Fall(long killer, DEATH_PENALTY_ITEM_INFO worn = null)
    {
        if (!GetCurrentPlayer().Is(out var me) || me.IsDead())
            return;
        _questAtDeath = AutoPlayMgr.instance.FollowedQuest ?? 0;
        // Another player's attack may have turned auto battle on, which would go on at the camp.
        if (_questAtDeath > 0)
            AutoPlayMgr.instance._autoBtnMgr.SetAutoBattleButtonToggle(false);
        AutoPlayMgr.instance.CancelAutoMode();
        GameZoneMgr.instance.ClearWantedChase();
        me.RecvNtf_ObjectDead(killer);
        MyDungeon.CountToRespawn();
        Screen.AskToRise(Zone.FindEntityFromAllObjects(killer), RevivalDelay, worn);
        if (Zone.GetAIEntityByObjectId(killer).Is(out var enemy))
            ConstSocial.AddBattleLog(BATTLELOG_TYPE.DamagedKill, GUtilCore.Literal(enemy._netObjectInfo._objectName));
    }

    void RecvAck_Revive(PACKET_ACK_REVIVE packet)
    {
        if (Refused(packet.result))
        {
            Screen.AskToRiseAgain();
            return;
        }
        MyDungeon.Hide_RevivalTime();
        Rise(
            packet.current_coordinate_info is { } place && GetCurrentPlayer().Is(out var me)
                ? GetNavPos(Convert_CoordinateInfo(place, me))
                : null,
            packet.stat_info
        );
        Screen.ClosePopups();
        if (packet.revive_option != REVIVE_OPTION.STAND)
            return;
        if (ConstDungeon.IsDungeon(GetMyCharInfo()._zoneId))
            MyDungeon.AutoDungeonQuest();
        else if (_questAtDeath > 0)
        {
            ConstQuest.mAutoQuestID = _questAtDeath;
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AI_Play(true, true);
        }
        else
            QuestFollow.AutoQuest(false);
    }

    void Rise(Vector3? place, List<STAT_INFO> stats)
    {
        Screen.EndRevival();
        if (!GetCurrentPlayer().Is(out var me))
            return;
        if (place is { } spot)
            me.SetEntityPosImmediately(spot);
        me.RecvNtf_ObjectRevive(stats);
        EfxMgr.NewEfxObj("vfx_common", "warp", me.Pos);
        OnVisibleCheck_InZone();
    }

    void RecvNtf_Revive(PACKET_NTF_REVIVE packet) =>
        Other(
            packet.object_id,
            risen =>
            {
                if (packet.current_coordinate_info is { } place)
                    risen.SetEntityPosImmediately(Convert_CoordinateInfo(place, risen));
                risen.RecvNtf_ObjectRevive(packet.stat_info);
                EfxMgr.NewEfxObj("vfx_common", "warp", risen.Pos);
            }
        );
}

public partial interface IScreen
{
    /// <summary>Opens the popup for revival after a delay. It also shows the equipment that the death has damaged, if any.</summary>
    void AskToRise(BaseEntity killer, float delay, DEATH_PENALTY_ITEM_INFO worn);

    /// <summary>Asks again after the server has refused the revival.</summary>
    void AskToRiseAgain();
    void EndRevival();

    /// <summary>Closes a message box that the player hasn't answered yet.</summary>
    void DismissQuestion();
    void ClosePopups();
}
