namespace Vandor.Client;

// Who is there, and where they go.
public sealed partial class GameZoneScene
{
    static NetObjectMgr Zone => NetObjectMgr.instance;

    void ListenToObjects()
    {
        On<PACKET_ACK_SYNC_OBJECT_LIST>(MessageType.packet_ack_sync_object_list, packet =>
        {
            if (Refused(packet.result)) return;
            GameUtil.CreateSyncObjectList(packet.sync_object_list_info, eNetSyncType.EnterZone);
            GamePacket.instance.SendReq_ClientStatePlayable(My._zoneId);
        });
        On<PACKET_ACK_CLIENT_STATE_PLAYABLE>(MessageType.packet_ack_client_state_playable, packet =>
        {
            if (Refused(packet.result)) return;
            if (Me != null) Me.SetClientStatePlayable(true);
            TakeCompanions(packet);
        });
        On<PACKET_ACK_ENTERED_ZONE>(MessageType.packet_ack_entered_zone, packet =>
        {
            My.SetZoneAndChannelId(packet.zone_id, packet.zone_instance_id);
            Globals.isEnteredZone = true;
            ConstQuest.ShowMainQuestExclamationMark();
            ConstQuest.ShowSubQuestExclamationMark();
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.ZONE, ConstUtil.GetLanguageText(My.mZoneData.Name));
            if (Me != null && Me._hpCur <= 0) Fall();
        });
        On<PACKET_ACK_VISIBLE_OBJECT>(MessageType.packet_ack_visible_object, packet => GameUtil.CreateSyncObjectList(packet.sync_object_list_info, eNetSyncType.Visible));
        On<PACKET_NTF_OBJECT_SPAWN>(MessageType.packet_ntf_object_spawn, packet => GameUtil.CreateSyncObjectList(packet.sync_object_list_info, eNetSyncType.Spawn));
        On<PACKET_ACK_INVISIBLE_OBJECT>(MessageType.packet_ack_invisible_object, packet =>
        {
            foreach (var id in packet.object_id)
            {
                if (Zone.mSyncObjectGenerageMgr.Forget(id) || !Zone.GetEntityByObjectId(id).Is(out var entity)) continue;
                if (AutoPlayUtil.instance.GetFocusEntity() == entity) AutoPlayUtil.instance.SetFocusTargetEntity(null, eAutoTargetType.None);
                entity.RecvNtf_InvisibleObject();
            }
        });
        On<PACKET_NTF_MOVE_TO_GOAL_COORDINATE>(MessageType.packet_ntf_move_to_goal_coordinate, packet => With<BaseAIEntity>(packet.object_sync_info.object_id, walker =>
        {
            if (walker == Me) return;
            var from = ConstUtil.Convert_CoordinateInfo(packet.object_sync_info.coordinate_info);
            var goal = packet.goal_coordinate_info == null ? from : ConstUtil.Convert_CoordinateInfo(packet.goal_coordinate_info);
            walker.RegistStatInfoList(packet.stat_info, false);
            if (packet.move_mode == MOVE_MODE.MOVE_WITH_SKILL) walker.RecvNtf_SkillMoveInput(goal);
            else walker.RecvNtf_MoveToGoalPos(packet.move_mode, from, goal, walker._objectId);
        }));
        On<PACKET_NTF_MOVE_STOP>(MessageType.packet_ntf_move_stop, packet => With<BaseAIEntity>(packet.object_sync_info.object_id, walker =>
        {
            if (walker == Me) return;
            var place = ConstUtil.Convert_CoordinateInfo(packet.object_sync_info.coordinate_info);
            if (packet.move_mode == MOVE_MODE.MOVE_WITH_SKILL) walker.RecvNtf_SkillMoveStop(place);
            else walker.RecvNtf_MoveStop(place);
        }));
        On<PACKET_ACK_MOVE_TO_GOAL_COORDINATE>(MessageType.packet_ack_move_to_goal_coordinate, _ => { });
        On<PACKET_ACK_MOVE_STOP>(MessageType.packet_ack_move_stop, _ => { });
        On<PACKET_ACK_WARP_POSITION>(MessageType.packet_ack_warp_position, packet => { if (Me != null) Me.SetEntityPosImmediately(ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info)); });
        On<PACKET_ACK_USE_PORTAL>(MessageType.packet_ack_use_portal, packet => Refused(packet.result));
        On<PACKET_ACK_MOVE_ZONE>(MessageType.packet_ack_move_zone, packet =>
        {
            if (!GExcelTableMgr.ZoneTable.GetData(packet.zone_id, out var zone)) { GLog.LogError($"There is no zone {packet.zone_id}"); return; }
            Globals.isEnteredZone = false;
            My._enterReason = packet.enter_reason;
            My.SetEnterZoneInfo(packet.zone_id, packet.coordinate_info, packet.zone_parameterSpecified, packet.zone_parameter);
            LoadLevelMgr.instance.LoadToGameZone(zone.Prefab, "EnteredZoneByEnterChar");
        });
    }

    /// <summary>What the zone's placement file puts there for everybody. A row that can't be costs only itself.</summary>
    static void Place(Placement placement)
    {
        var local = LocalObjectMgr.instance;
        foreach (var row in placement.NPCs)
        {
            if (!GameUtilCore.CreateNPC(row.EntityID, row.Position, row.Rotation).Is(out DevNPC npc)) continue;
            npc._disposeID = row.DisposeID;
            npc.SetNameHUDText(npc._objectName);
            local.AddEntity(npc);
            npc.RecvAck_VisibleObject();
        }
        foreach (var row in placement.Portals)
        {
            if (!GameUtilCore.CreatePortal(row).Is(out BaseEntity gate)) continue;
            local.AddEntity(gate);
            gate.RecvAck_VisibleObject();
        }
        foreach (var row in placement.SafetyZones) BaseSafetyZone.New(row);
        NetObjectMgr.instance.BuildCollisionSafetyVolume(placement.SafetyZones);
    }
}
