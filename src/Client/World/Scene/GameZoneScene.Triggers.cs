namespace Vandor.Client;

// What a step into a trigger has set off.
public sealed partial class GameZoneScene
{
    void RecvAck_TriggerActive(PACKET_ACK_TRIGGER_ACTIVE packet)
    {
        if (!Refused(packet.result) && packet.trigger_info is { } news)
            TriggerMgr.instance.TriggerActive(news.trigger_dispos_id, news.trigger_status);
    }

    /// <summary>A dungeon that is under way says how its traps and doors stand.</summary>
    static void TakeTriggers(PACKET_ACK_ENTERED_ZONE packet)
    {
        if (ConstDataMgr._currentZoneInfo._isInstanceZone && packet.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
            foreach (var state in packet.trigger_state_list)
                TriggerMgr.instance.TriggerActive(state.trigger_dispos_id, state.trigger_status);
    }
}
