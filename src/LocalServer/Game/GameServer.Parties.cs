/*
 * Keeps the parties in one list and answers the requests of their members, guests and seekers.
 * RouteParties binds the requests; a handler checks the rules, then changes the list through
 * Found, Join or LeaveParty, or changes the party itself. Members are held by character id, so
 * Online has to turn them into players before TellParty can reach them. The first member leads, so
 * a party must not stay in the list without members: Join follows Found at once, and LeaveParty
 * removes a party with its last member. TellParties is the recurring step that spreads whereabouts
 * and seats those who seek a party.
 */
namespace Vandor.LocalServer;

/// <summary>People who play together. Its members are characters: a player whose connection broke comes back with another session.</summary>
sealed class Party(int id, PARTY_OPTION option)
{
    public int Id => id;
    /// <summary>
    /// Replaced as a whole when the leader changes it. Its match_id decides the size of the party;
    /// access_type and require_power decide who may come in without an invitation.
    /// </summary>
    public PARTY_OPTION Option = option;

    /// <summary>The leader comes first.</summary>
    public readonly List<long> Members = [];
}

public sealed partial class GameServer
{
    /// <summary>
    /// Added to Now when the invitation goes out; a reply counts only while that sum is still
    /// greater than Now.
    /// </summary>
    const double InvitationLife = 60;
    /// <summary>
    /// Used only when the party's match_id has no row in PartyPurposeSetTable.
    /// </summary>
    const int MostPartyMembers = 4;

    readonly List<Party> _parties = [];
    /// <summary>
    /// Raised before use, so the first party gets 1; 0 stays free to tell a zone that somebody has
    /// no party.
    /// </summary>
    int _lastParty;

    void RouteParties()
    {
        _routes.On<PACKET_REQ_CREATE_PARTY>(
            MessageType.packet_req_create_party,
            (player, request) =>
            {
                var free = PartyOf(player) is null;
                player.Tell(MessageType.packet_ack_create_party, new PACKET_ACK_CREATE_PARTY { result = free ? 0 : Errors.Taken });
                // Found gives a party without members, and LedBy reads the first one, so the
                // founder has to join at once. That also makes him the leader.
                if (free)
                    Join(Found(request.party_option), player);
            }
        );
        _routes.On<PACKET_REQ_INVITE_PARTY>(
            MessageType.packet_req_invite_party,
            (player, request) =>
            {
                var (me, party, guest) = (player.Character!, PartyOf(player), Online(request.target_char_name));
                // The first case that fits wins, and guest is tested for null first because the
                // later cases use it. Somebody without a party may invite too: his party is
                // founded only when the guest agrees.
                var error =
                    guest is null || guest == player ? Errors.Nobody
                    : party is not null && party.Members[0] != me.Id ? Errors.NoRight
                    : PartyOf(guest) is not null ? Errors.Taken
                    : party is not null && IsFull(party) ? Errors.Full
                    : Declines(guest, me, BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_PARTY) ? Errors.Declines
                    : 0;
                player.Tell(MessageType.packet_ack_invite_party, new PACKET_ACK_INVITE_PARTY { result = error });
                if (error != 0)
                    return;
                // Kept with the guest under the host's character id, so another invitation from
                // the same host only renews the time.
                guest!.Invitations[me.Id] = Now + InvitationLife;
                guest.Tell(MessageType.packet_ack_invite_party, new PACKET_ACK_INVITE_PARTY { request_char_name = me.Name });
            }
        );
        _routes.On<PACKET_REQ_INVITE_REPLY_PARTY>(
            MessageType.packet_req_invite_reply_party,
            (player, request) =>
            {
                var host = Online(request.request_char_name);
                // Remove uses the invitation up whatever comes of the reply, even when it is too
                // late or the party is full. Invited at 100, it lasts until 160: a reply at 159
                // counts, one at 160 doesn't.
                var invited = host is not null && player.Invitations.Remove(host.Character!.Id, out var until) && until > Now;
                // Looked up now and not when the invitation went out, since the host may have
                // founded, joined or left a party meanwhile. Null after a valid invitation means
                // that a party has yet to be founded.
                var party = invited ? PartyOf(host!) : null;
                var error =
                    !invited ? Errors.Nobody
                    : PartyOf(player) is not null ? Errors.Taken
                    : party is not null && IsFull(party) ? Errors.Full
                    : 0;
                // A refusal is no error: the result stays 0 and both sides are told agree = false.
                var joins = error == 0 && request.agree;
                player.Tell(MessageType.packet_ack_invite_reply_party, new PACKET_ACK_INVITE_REPLY_PARTY { result = error, agree = joins });
                if (error != 0)
                    return;
                host!.Tell(
                    MessageType.packet_ack_invite_reply_party,
                    new PACKET_ACK_INVITE_REPLY_PARTY { target_char_name = player.Character!.Name, agree = joins }
                );
                if (!joins)
                    return;
                // The host joins before the guest, which puts him first and so makes him the
                // leader.
                if (party is null)
                    Join(party = Found(new PARTY_OPTION { match_id = 1 }), host);
                Join(party, player);
            }
        );
        // LeaveParty runs while the answer is being built, so the others hear of the exit before
        // the player gets his result.
        _routes.On<PACKET_REQ_LEAVE_PARTY>(
            MessageType.packet_req_leave_party,
            (player, _) =>
                player.Tell(
                    MessageType.packet_ack_leave_party,
                    new PACKET_ACK_LEAVE_PARTY { result = LeaveParty(player, kicked: false) ? 0 : Errors.NoRight }
                )
        );
        _routes.On<PACKET_REQ_CHANGE_PARTY_OPTION>(
            MessageType.packet_req_change_party_option,
            (player, request) =>
            {
                // Null both for somebody without a party and for a member who doesn't lead; either
                // way the answer is NoRight.
                var party = LedBy(player);
                var answer = new PACKET_ACK_CHANGE_PARTY_OPTION
                {
                    result = party is null ? Errors.NoRight : 0,
                    party_option = request.party_option,
                };
                player.Tell(MessageType.packet_ack_change_party_option, answer);
                if (party is null)
                    return;
                // Has to be set before InfoOf reads it for the others. The leader is left out
                // there because his own answer already carries the option.
                party.Option = request.party_option;
                TellParty(
                    party,
                    MessageType.packet_ack_party_info,
                    new PACKET_ACK_PARTY_INFO { party_info = InfoOf(party) },
                    except: player
                );
            }
        );
        _routes.On<PACKET_REQ_CHANGE_PARTY_LEADER>(
            MessageType.packet_req_change_party_leader,
            (player, request) =>
            {
                var party = LedBy(player);
                // Remove is also the test of membership: it is true only when the target was in
                // the party. The target then goes in front and the rest keep their order, so 7, 8,
                // 9 with 9 chosen becomes 9, 7, 8. Only ids are moved, so the chosen one needn't
                // be online.
                var allowed = party is not null && party.Members.Remove(request.target_char_id);
                if (allowed)
                    party!.Members.Insert(0, request.target_char_id);
                player.Tell(
                    MessageType.packet_ack_change_party_leader,
                    new PACKET_ACK_CHANGE_PARTY_LEADER { result = allowed ? 0 : Errors.NoRight }
                );
                if (allowed)
                    TellParty(party!, MessageType.packet_ack_party_info, new PACKET_ACK_PARTY_INFO { party_info = InfoOf(party!) });
            }
        );
        _routes.On<PACKET_REQ_KICK_PARTY_MEMBER>(
            MessageType.packet_req_kick_party_member,
            (player, request) =>
            {
                // Null unless the asker leads, the target is in his party and the target is
                // online, because LeaveParty works on a Player and not on an id.
                var gone =
                    LedBy(player) is { } party && party.Members.Contains(request.target_char_id) ? Online(request.target_char_id) : null;
                // A leader can't kick himself; he goes by the leave request.
                var allowed = gone is not null && gone != player;
                player.Tell(
                    MessageType.packet_ack_kick_party_member,
                    new PACKET_ACK_KICK_PARTY_MEMBER { result = allowed ? 0 : Errors.NoRight }
                );
                if (allowed)
                    LeaveParty(gone!, kicked: true);
            }
        );
        _routes.On<PACKET_REQ_PROMOTE_PARTY>(
            MessageType.packet_req_promote_party,
            (player, _) =>
                player.Tell(
                    MessageType.packet_ack_promote_party,
                    new PACKET_ACK_PROMOTE_PARTY { result = LedBy(player) is null ? Errors.NoRight : 0 }
                )
        );
        // Suits doesn't look at require_power, so the list can hold parties that ask for more
        // power than the player has; that is checked when he joins.
        _routes.On<PACKET_REQ_SEARCH_PARTY>(
            MessageType.packet_req_search_party,
            (player, request) =>
                player.Tell(
                    MessageType.packet_ack_search_party,
                    new PACKET_ACK_SEARCH_PARTY
                    {
                        party_list = { _parties.Where(party => Suits(party, request.party_option)).Select(InfoOf).ToList() },
                    }
                )
        );
        _routes.On<PACKET_REQ_JOIN_SEARCH_PARTY>(
            MessageType.packet_req_join_search_party,
            (player, request) =>
            {
                var party = _parties.Find(party => party.Id == request.party_id);
                // Checked afresh, because the party may have filled up, closed or gone since the
                // search. A private party gives the same answer as one that doesn't exist.
                var error =
                    party is null || party.Option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE ? Errors.Nobody
                    : PartyOf(player) is not null ? Errors.Taken
                    : IsFull(party) ? Errors.Full
                    : PowerOf(player.Character!) < party.Option.require_power ? Errors.NoRight
                    : 0;
                player.Tell(MessageType.packet_ack_join_search_party, new PACKET_ACK_JOIN_SEARCH_PARTY { result = error });
                if (error == 0)
                    Join(party!, player);
            }
        );
        _routes.On<PACKET_REQ_QUICKJOIN_PARTY>(
            MessageType.packet_req_quickjoin_party,
            (player, request) =>
            {
                var free = PartyOf(player) is null;
                player.Tell(MessageType.packet_ack_quickjoin_party, new PACKET_ACK_QUICKJOIN_PARTY { result = free ? 0 : Errors.Taken });
                // Only the wish is noted here; TellParties looks for the party later. Another
                // request replaces the wish.
                if (free)
                    player.Seeks = request.party_option;
            }
        );
        _routes.On<PACKET_REQ_STOP_QUICKJOIN_PARTY>(
            MessageType.packet_req_stop_quickjoin_party,
            (player, _) =>
            {
                player.Seeks = null;
                player.Tell(MessageType.packet_ack_stop_quickjoin_party, new PACKET_ACK_STOP_QUICKJOIN_PARTY());
            }
        );
    }

    /// <summary>
    /// One result is enough because the requests here let nobody join who already has a party. The
    /// player must have chosen a character.
    /// </summary>
    Party? PartyOf(Player player) => _parties.Find(party => party.Members.Contains(player.Character!.Id));

    /// <summary>
    /// The first member can be read without a check because empty parties don't stay in the list.
    /// </summary>
    Party? LedBy(Player player) => _parties.Find(party => party.Members[0] == player.Character!.Id);

    /// <summary>
    /// The table's size for this match_id counts, else MostPartyMembers: without a row three
    /// members leave room and four are full.
    /// </summary>
    bool IsFull(Party party) =>
        party.Members.Count >= (Tables.PartyPurposeSetTable.TryGetData(party.Option.match_id)?.MaxPartyMemberCount ?? MostPartyMembers);

    /// <summary>
    /// A wanted match_id of 0 takes any purpose; otherwise it must be the same. Private and full
    /// parties never suit.
    /// </summary>
    bool Suits(Party party, PARTY_OPTION wanted) =>
        party.Option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC
        && !IsFull(party)
        && (wanted.match_id == 0 || wanted.match_id == party.Option.match_id);

    /// <summary>
    /// The caller must let somebody join at once, as the new party is already in the list but has
    /// no leader.
    /// </summary>
    Party Found(PARTY_OPTION option)
    {
        var party = new Party(++_lastParty, option);
        _parties.Add(party);
        return party;
    }

    /// <summary>
    /// Checks nothing: the caller has made sure that the player has no party and that there is
    /// room.
    /// </summary>
    void Join(Party party, Player player)
    {
        // Were the wish kept, TellParties could put him into a second party.
        player.Seeks = null;
        party.Members.Add(player.Character!.Id);
        TellParty(
            party,
            MessageType.packet_ack_party_member_info,
            new PACKET_ACK_PARTY_MEMBER_INFO { party_member_info = InfoOf(player) },
            except: player
        );
        // Sent after he was added, so the list he gets includes himself; the others only needed
        // the newcomer.
        player.Tell(MessageType.packet_ack_party_info, new PACKET_ACK_PARTY_INFO { party_info = InfoOf(party) });
        player.Zone?.Tell(
            MessageType.packet_ntf_object_party,
            new PACKET_NTF_OBJECT_PARTY { object_id = player.ObjectId, party_id = party.Id }
        );
    }

    /// <summary>
    /// False when he has no party, but his search for one ends even then.
    /// </summary>
    bool LeaveParty(Player player, bool kicked)
    {
        player.Seeks = null;
        if (PartyOf(player) is not { } party)
            return false;
        // Read before he is removed, because afterwards the first member is somebody else or
        // nobody.
        var (id, led) = (player.Character!.Id, party.Members[0] == player.Character.Id);
        var exit = new PACKET_ACK_PARTY_MEMBER_EXIT { exit_char_id = id, is_kick = kicked };
        // He has to be told here, as TellParty below no longer finds him among the members.
        if (kicked)
            player.Tell(MessageType.packet_ack_party_member_exit, exit);
        party.Members.Remove(id);
        player.Zone?.Tell(MessageType.packet_ntf_object_party, new PACKET_NTF_OBJECT_PARTY { object_id = player.ObjectId, party_id = 0 });
        TellParty(party, MessageType.packet_ack_party_member_exit, exit);
        // Whoever is next in the list now leads without further steps: when 7 leaves 7, 8, 9, it
        // is 8. Only a change of leader needs the whole info again.
        if (party.Members.Count == 0)
            _parties.Remove(party);
        else if (led)
            TellParty(party, MessageType.packet_ack_party_info, new PACKET_ACK_PARTY_INFO { party_info = InfoOf(party) });
        return true;
    }

    /// <summary>
    /// Members who aren't online are passed over but keep their place in the party.
    /// </summary>
    void TellParty(Party party, MessageType type, Record record, Player? except = null)
    {
        foreach (var member in party.Members)
            if (Online(member) is { } player && player != except)
                player.Tell(type, record);
    }

    /// <summary>Where the others are and how they fare; and places for those who look for some.</summary>
    void TellParties()
    {
        // Each member with Sees set is told to all the others, so a full party of four gives up to
        // twelve messages a round. Somebody alone has nobody to tell.
        foreach (var party in _parties)
            if (party.Members.Count > 1)
                foreach (var member in party.Members)
                    if (Online(member) is { Sees: true } player)
                        TellParty(
                            party,
                            MessageType.packet_ack_party_member_info,
                            new PACKET_ACK_PARTY_MEMBER_INFO { party_member_info = Whereabouts(player) },
                            except: player
                        );
        // The first party in the list that suits and whose power he meets takes him. Room is
        // counted anew for each seeker, so when one place is left the first gets it and the next
        // looks further. No party is founded for seekers.
        if (_parties.Count > 0)
            foreach (var player in Playing)
                if (
                    player.Seeks is { } wanted
                    && _parties.Find(party => Suits(party, wanted) && PowerOf(player.Character!) >= party.Option.require_power) is { } found
                )
                    Join(found, player);
    }

    /// <summary>
    /// The leader's id is given even when he is offline, though member_list then lacks him, since
    /// it holds only those online.
    /// </summary>
    PARTY_INFO InfoOf(Party party) =>
        new()
        {
            party_id = party.Id,
            party_leader_id = party.Members[0],
            party_option = party.Option,
            member_list = { party.Members.Select(Online).OfType<Player>().Select(InfoOf).ToList() },
        };

    /// <summary>
    /// The short form for recurring news: place and health only. Without a zone, both zone numbers
    /// are 0.
    /// </summary>
    PARTY_MEMBER_INFO Whereabouts(Player player) =>
        new()
        {
            char_id = player.Character!.Id,
            object_id = player.ObjectId,
            zone_id = player.Zone?.Id ?? 0,
            zone_channel_id = player.Zone?.Channel ?? 0,
            coordinate_info = player.Position.ToRecord(),
            stat_list = { Stat(STAT_TYPE.HP, player.Health), Stat(STAT_TYPE.MaxHP, player.MaxHealth) },
        };

    /// <summary>
    /// Adds to Whereabouts what somebody who meets him first needs; Join and the party's info use
    /// this form.
    /// </summary>
    PARTY_MEMBER_INFO InfoOf(Player player)
    {
        var info = Whereabouts(player);
        (info.name, info.class_id, info.level, info.mastery_level) = (
            player.Character!.Name,
            player.Character.Class,
            player.Character.Level,
            0
        );
        return info;
    }
}
