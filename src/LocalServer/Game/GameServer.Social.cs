namespace Vandor.LocalServer;

// Talking to each other.
public sealed partial class GameServer
{
    const int LongestLine = 200;

    void RouteSocial() => _routes.On<PACKET_REQ_CHAT>(MessageType.packet_req_chat, (player, request) =>
    {
        var text = request.message.Trim();
        var answer = new PACKET_ACK_CHAT();
        if (player.Character is not { } character || text.Length is 0 or > LongestLine) { player.Session.Send(MessageType.packet_ack_chat, answer); return; }
        var told = new PACKET_NTF_CHAT { message_type = request.message_type, char_basic_info = BasicsOf(character), message = text };
        if (request.target_char_id != 0) told.target_char_id = request.target_char_id;
        player.Session.Send(MessageType.packet_ack_chat, answer);
        foreach (var session in Wire.Sessions)
            if (session.Owner is Player { Character: { } listener } other && request.message_type switch
            {
                MESSAGE_TYPE.MESSAGE_WORLD => true,
                MESSAGE_TYPE.MESSAGE_ZONE => other.Zone == player.Zone,
                MESSAGE_TYPE.MESSAGE_PERSONAL => listener.Id == request.target_char_id || other == player,
                _ => other == player,
            }) session.Send(MessageType.packet_ntf_chat, told);
    });
}
