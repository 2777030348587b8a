namespace Vandor.Client;

// Packets about triggers in the level.
public sealed partial class GameZoneScene
{
    void RecvAck_TriggerActive(PACKET_ACK_TRIGGER_ACTIVE packet)
    {
        if (!Refused(packet.result) && packet.trigger_info is { } news)
            TriggerMgr.instance.TriggerActive(news.trigger_dispos_id, news.trigger_status);
    }

    /// <summary>Sets the traps and doors of a dungeon that is already running to their present states.</summary>
    static void TakeTriggers(PACKET_ACK_ENTERED_ZONE packet)
    {
        if (ConstDataMgr._currentZoneInfo._isInstanceZone && packet.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
            foreach (var state in packet.trigger_state_list)
                TriggerMgr.instance.TriggerActive(state.trigger_dispos_id, state.trigger_status);
    }
}
