namespace Vandor.Client;

// Who is there, and where they go.
public sealed partial class GameZoneScene
{
    void ListenToObjects()
    {
        On<PACKET_ACK_SYNC_OBJECT_LIST>(MessageType.packet_ack_sync_object_list, packet =>
        {
            NetObjectMgr.instance.CreateSyncObjectList(packet.sync_object_list_info, spawned: false);
            GamePacket.instance.SendReq_ClientStatePlayable(My._zoneId);
        });
        On<PACKET_ACK_CLIENT_STATE_PLAYABLE>(MessageType.packet_ack_client_state_playable, _ => { });
        On<PACKET_ACK_ENTERED_ZONE>(MessageType.packet_ack_entered_zone, packet =>
        {
            My.SetZoneAndChannelId(packet.zone_id, packet.zone_instance_id);
            Globals.isEnteredZone = true;
            ConstQuest.ShowMainQuestExclamationMark();
            ConstQuest.ShowSubQuestExclamationMark();
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.ZONE, ConstUtil.GetLanguageText(My.mZoneData.Name));
            if (Me != null && Me.Health <= 0) Fall();
        });
        On<PACKET_ACK_VISIBLE_OBJECT>(MessageType.packet_ack_visible_object, packet => NetObjectMgr.instance.CreateSyncObjectList(packet.sync_object_list_info, spawned: false));
        On<PACKET_NTF_OBJECT_SPAWN>(MessageType.packet_ntf_object_spawn, packet => NetObjectMgr.instance.CreateSyncObjectList(packet.sync_object_list_info, spawned: true));
        On<PACKET_ACK_INVISIBLE_OBJECT>(MessageType.packet_ack_invisible_object, packet => { foreach (var id in packet.object_id) NetObjectMgr.instance.Remove(id); });
        On<PACKET_NTF_MOVE_TO_GOAL_COORDINATE>(MessageType.packet_ntf_move_to_goal_coordinate, packet =>
        {
            if (!NetObjectMgr.instance.FindAI(packet.object_sync_info.object_id).Is(out var walker) || walker == Me) return;
            walker.SyncPosition(ConstUtil.Convert_CoordinateInfo(packet.object_sync_info.coordinate_info));
            walker.MoveTo(ConstUtil.GetNavPos(ConstUtil.Convert_CoordinateInfo(packet.goal_coordinate_info)), SpeedOf(walker, packet.move_mode));
        });
        On<PACKET_NTF_MOVE_STOP>(MessageType.packet_ntf_move_stop, packet =>
        {
            if (!NetObjectMgr.instance.FindAI(packet.object_sync_info.object_id).Is(out var walker) || walker == Me) return;
            var place = ConstUtil.GetNavPos(ConstUtil.Convert_CoordinateInfo(packet.object_sync_info.coordinate_info));
            // The last steps are walked, not skipped.
            if (ConstUtil.GetDistanceNoY(walker.Pos, place) is > 0.3f and < 5) walker.MoveTo(place, SpeedOf(walker, MOVE_MODE.MOVE_RUN));
            else { walker.SyncPosition(place); walker.StopMove(); }
        });
        On<PACKET_ACK_MOVE_TO_GOAL_COORDINATE>(MessageType.packet_ack_move_to_goal_coordinate, _ => { });
        On<PACKET_ACK_MOVE_STOP>(MessageType.packet_ack_move_stop, _ => { });
        On<PACKET_ACK_WARP_POSITION>(MessageType.packet_ack_warp_position, packet => { if (Me != null) Me.SetEntityPos(ConstUtil.Convert_CoordinateInfo(packet.current_coordinate_info)); });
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

    static float SpeedOf(BaseAIEntity walker, MOVE_MODE mode)
    {
        if (walker.Is(out BaseNPC npc) && npc.MonsterData is { } row) return mode == MOVE_MODE.MOVE_WALK ? row.WalkSpeed : row.RunSpeed;
        return walker.mNetObjectInfo.GetStatValue(STAT_TYPE.MoveSpeed) is > 0 and var speed ? speed : 5;
    }
}
