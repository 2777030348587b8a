namespace Vandor.Client;

// What a step into a trigger has set off.
public sealed partial class GameZoneScene
{
    void RecvAck_TriggerActive(PACKET_ACK_TRIGGER_ACTIVE packet)
    {
        if (!Refused(packet.result) && packet.trigger_info is { } news) TriggerMgr.instance.TriggerActive(news.trigger_dispos_id, news.trigger_status);
    }
}
