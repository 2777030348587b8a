/*
 * Answers chat requests and passes accepted lines on to those who may hear them. The speaker is
 * answered first; then a loop over Playing picks the listeners by their blocks and the kind of
 * message. InHisLanguage chooses the wording for each listener, and Declines checks a personal
 * message against the addressee's refusals and blocks.
 */
namespace Vandor.LocalServer;

// Talking to each other.
public sealed partial class GameServer
{
    const int LongestLine = 200;

    void RouteSocial() =>
        _routes.On<PACKET_REQ_CHAT>(
            MessageType.packet_req_chat,
            (player, request) =>
            {
                var (character, text) = (player.Character!, request.message.Trim());
                // An empty line, one of 201 characters after trimming or a system message is
                // dropped without an error: the answer still has result 0, but nobody hears
                // anything.
                var wanted = text.Length is > 0 and <= LongestLine && request.message_type != MESSAGE_TYPE.MESSAGE_SYSTEM;
                var addressee = request.message_type == MESSAGE_TYPE.MESSAGE_PERSONAL ? Online(request.target_char_id) : null;
                var answer = new PACKET_ACK_CHAT();
                if (request.message_type == MESSAGE_TYPE.MESSAGE_PERSONAL && addressee is null)
                    answer.result = Errors.Nobody;
                else if (addressee is not null && Declines(addressee, character, BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_CHAT_PERSONAL))
                    answer.result = Errors.Declines;
                player.Tell(MessageType.packet_ack_chat, answer);
                if (!wanted || answer.result != 0)
                    return;

                var told = new PACKET_NTF_CHAT
                {
                    message_type = request.message_type,
                    char_basic_info = BasicsOf(character),
                    message = text,
                };
                if (request.target_char_id != 0)
                    told.target_char_id = request.target_char_id;
                var (party, guild) = (PartyOf(player), GuildOf(character.Id));
                // The speaker is in Playing too, so he gets his own line back. Kinds not named in
                // the switch, such as personal messages, reach only him and the addressee, if
                // there is one.
                foreach (var other in Playing)
                    if (
                        !other.Character!.Blocked.ContainsKey(character.Id)
                        && request.message_type switch
                        {
                            MESSAGE_TYPE.MESSAGE_WORLD or MESSAGE_TYPE.MESSAGE_PROMOTE => true,
                            MESSAGE_TYPE.MESSAGE_ZONE => other.Zone == player.Zone,
                            MESSAGE_TYPE.MESSAGE_PARTY => party is not null && party.Members.Contains(other.Character.Id),
                            MESSAGE_TYPE.MESSAGE_GUILD => guild is not null && GuildOf(other.Character.Id) == guild,
                            _ => other == player || other == addressee,
                        }
                    )
                        other.Tell(MessageType.packet_ntf_chat, InHisLanguage(told, player, other));
            }
        );

    /// <summary>
    /// All listeners share one packet, so another wording needs a new one. A bot's line stays as it
    /// is if the listener's locale yields the same text, and otherwise goes out in Korean. What
    /// real players type isn't changed.
    /// </summary>
    static PACKET_NTF_CHAT InHisLanguage(PACKET_NTF_CHAT told, Player speaker, Player listener) =>
        (speaker as Person)?.Says is not { } line || line.In(listener.Locale) == told.message
            ? told
            : new()
            {
                message_type = told.message_type,
                char_basic_info = told.char_basic_info,
                target_char_id = told.target_char_id,
                message = line.Korean,
            };

    /// <summary>Whether somebody has said that he doesn't want such a thing, from anybody or from this one.</summary>
    static bool Declines(Player player, Character from, BLOCK_OPTION_TYPE what) =>
        player.Character!.Refuses.Contains(what) || player.Character.Blocked.ContainsKey(from.Id);
}
