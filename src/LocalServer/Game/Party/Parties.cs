using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A party. Its members are saved by hero id, because a player who reconnects may have a new session.</summary>
sealed class Party(int id, PARTY_OPTION option)
{
    public int Id => id;
    public PARTY_OPTION Option = option;

    /// <summary>Hero ids of the members. The leader is the first.</summary>
    public readonly List<long> Members = [];

    /// <summary>The state of each member that was last sent to the others.</summary>
    public readonly Dictionary<long, (int Zone, long Channel, Vector3 Place, float Health, float Most, int Level)> Known = [];
}

public sealed partial class Recent
{
    /// <summary>When the hero may advertise his party again.</summary>
    public double AdvertisesFrom;
}

public partial class Player
{
    /// <summary>The kind of party that the player is looking for. He joins one as soon as it has a free place.</summary>
    public PARTY_OPTION? Seeks;

    /// <summary>Id of the party whose members were sent to the client.</summary>
    public int KnownParty;
}

/// <summary>Server feature: parties, from searching and inviting to the members' state on the screen.</summary>
sealed class Parties : Feature
{
    readonly Matching _matching = null!;
    readonly Missions _missions = null!;
    readonly Movement _movement = null!;
    readonly Stats _stats = null!;

    public const double InvitationLife = 60;
    const int MostPartyMembers = 5,
        MostPlayedWith = 10;

    public readonly List<Party> All = [];
    int _lastParty;

    public override void Leaving(Player player) => LeaveParty(player, kicked: false);

    public override void Answers()
    {
        Loop.Every(1, TellParties);
        Routes.On<PACKET_REQ_CREATE_PARTY>(
            (player, request) =>
            {
                var error =
                    PartyOf(player) is not null ? Errors.Taken
                    : PurposeOf(request.party_option) is null ? Errors.Nobody
                    : 0;
                player.Tell(new PACKET_ACK_CREATE_PARTY { result = error });
                if (error == 0)
                    Join(Found(request.party_option), player);
            }
        );
        Routes.On<PACKET_REQ_INVITE_PARTY>(InviteToParty);
        Routes.On<PACKET_REQ_INVITE_REPLY_PARTY>(AnswerInvitation);
        Routes.On<PACKET_REQ_LEAVE_PARTY>(
            (player, _) =>
            {
                var error = PartyOf(player) is null || IsPartyInstance(player.Zone) ? Errors.NoRight : 0;
                player.Tell(new PACKET_ACK_LEAVE_PARTY { result = error });
                if (error == 0)
                    LeaveParty(player, kicked: false);
            }
        );
        Routes.On<PACKET_REQ_CHANGE_PARTY_OPTION>(ChangeOption);
        Routes.On<PACKET_REQ_CHANGE_PARTY_LEADER>(
            (player, request) =>
            {
                var party = LedBy(player);
                var allowed =
                    party is not null && Online(request.target_char_id) is not null && party.Members.Remove(request.target_char_id);
                if (allowed)
                    party!.Members.Insert(0, request.target_char_id);
                player.Tell(new PACKET_ACK_CHANGE_PARTY_LEADER { result = allowed ? 0 : RefusalAbout(party, request.target_char_id) });
                if (allowed)
                    TellLeader(party!);
            }
        );
        Routes.On<PACKET_REQ_KICK_PARTY_MEMBER>(
            (player, request) =>
            {
                var (party, id) = (LedBy(player), request.target_char_id);
                var allowed =
                    party is not null && id != player.Character!.Id && party.Members.Contains(id) && !IsPartyInstance(player.Zone);
                player.Tell(new PACKET_ACK_KICK_PARTY_MEMBER { result = allowed ? 0 : RefusalAbout(party, id) });
                if (allowed)
                    LeaveParty(party!, id, kicked: true);
            }
        );
        Routes.On<PACKET_REQ_PROMOTE_PARTY>(
            (player, _) =>
            {
                var allowed = LedBy(player) is not null && Now >= player.Recent.AdvertisesFrom;
                if (allowed)
                    (player.Advertises, player.Recent.AdvertisesFrom) = (true, Now + Setting("Party_Promote_Delay"));
                player.Tell(new PACKET_ACK_PROMOTE_PARTY { result = allowed ? 0 : Errors.NoRight });
            }
        );
        Routes.On<PACKET_REQ_SEARCH_PARTY>(
            (player, request) =>
                player.Tell(
                    new PACKET_ACK_SEARCH_PARTY
                    {
                        party_list = { All.Where(party => Suits(party, request.party_option)).Select(party => InfoOf(party)).ToList() },
                    }
                )
        );
        Routes.On<PACKET_REQ_JOIN_SEARCH_PARTY>(
            (player, request) =>
            {
                var party = All.Find(party => party.Id == request.party_id);
                var error =
                    party is null ? Errors.NotListed
                    : party.Option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE || Bars(party, player) ? Errors.Declines
                    : PartyOf(player) is not null ? Errors.Taken
                    : IsFull(party) ? Errors.Full
                    : _stats.PowerOf(player.Character!) < party.Option.require_power ? Errors.TooWeak
                    : 0;
                player.Tell(new PACKET_ACK_JOIN_SEARCH_PARTY { result = error });
                if (error == 0)
                    Join(party!, player);
            }
        );
        Routes.On<PACKET_REQ_QUICKJOIN_PARTY>(
            (player, request) =>
            {
                var free = PartyOf(player) is null;
                player.Tell(new PACKET_ACK_QUICKJOIN_PARTY { result = free ? 0 : Errors.Taken });
                if (free)
                    player.Seeks = request.party_option;
            }
        );
        Routes.On<PACKET_REQ_STOP_QUICKJOIN_PARTY>(
            (player, _) =>
            {
                player.Seeks = null;
                player.Tell(new PACKET_ACK_STOP_QUICKJOIN_PARTY());
            }
        );
    }

    /// <summary>The error for a leader's request about a member, who may have left just before it.</summary>
    static int RefusalAbout(Party? party, long member) =>
        party is not null && !party.Members.Contains(member) ? Errors.NotListed : Errors.NoRight;

    // ---- Invitations

    void InviteToParty(Player player, PACKET_REQ_INVITE_PARTY request)
    {
        var (me, party, guest) = (player.Character!, PartyOf(player), Online(request.target_char_name));
        var error =
            guest is null || guest == player ? Errors.Nobody
            : party is not null && party.Members[0] != me.Id ? Errors.NoRight
            : PartyOf(guest) is not null ? Errors.Taken
            : party is not null && IsFull(party) ? Errors.Full
            : Chat.Declines(guest, me, BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_PARTY) ? Errors.Declines
            : 0;
        player.Tell(new PACKET_ACK_INVITE_PARTY { result = error });
        if (error != 0)
            return;
        // The client may show this invitation later, if another window is open.
        guest!.Invitations[me.Id] = (me.Id, Now + InvitationLife);
        guest.Tell(new PACKET_ACK_INVITE_PARTY { request_char_name = me.Name });
    }

    void AnswerInvitation(Player player, PACKET_REQ_INVITE_REPLY_PARTY request)
    {
        var host = Online(request.request_char_name);
        var invited = host is not null && player.Invitations.Remove(host.Character!.Id, out var invitation) && invitation.Until > Now;
        var party = invited ? PartyOf(host!) : null;
        var error =
            !request.agree ? 0
            : !invited ? Errors.Nobody
            : PartyOf(player) is not null ? Errors.Taken
            // Meanwhile the host has joined a party that somebody else leads.
            : party is not null && party.Members[0] != host!.Character!.Id ? Errors.Taken
            : party is not null && IsFull(party) ? Errors.Full
            : 0;
        var joins = error == 0 && request.agree;
        player.Tell(new PACKET_ACK_INVITE_REPLY_PARTY { result = error, agree = joins });
        // Declining an expired invitation needs no message to anybody.
        if (error != 0 || !invited)
            return;
        host!.Tell(
            new PACKET_ACK_INVITE_REPLY_PARTY
            {
                result = joins ? 0 : Errors.InvitationDeclined,
                target_char_name = player.Character!.Name,
                agree = joins,
            }
        );
        if (!joins)
            return;
        if (party is null)
            Join(party = Found(new PARTY_OPTION { match_id = WidestFieldPurpose }), host);
        Join(party, player);
    }

    // ---- Purpose of a party

    TData_PartyPurposeSet? PurposeOf(PARTY_OPTION option) => Tables.PartyPurposeSetTable.TryGetData(option.match_id);

    int PlacesOf(PARTY_OPTION option) => PurposeOf(option)?.MaxPartyMemberCount ?? MostPartyMembers;

    int WidestFieldPurpose =>
        Tables
            .PartyPurposeSetTable.arrayData.Where(static row => row.InstanceType == 0)
            .MaxBy(static row => row.MaxPartyMemberCount)
            ?.MatchID
        ?? 1;

    /// <summary>Whether this is an instance that a party enters together. Members can't leave the party there.</summary>
    public bool IsPartyInstance(Zone? zone) =>
        zone is not null && Tables.ZoneInstanceTable.TryGetData(zone.Id) is { InstanceType: 1 or 4 or 6 or 14 };

    void ChangeOption(Player player, PACKET_REQ_CHANGE_PARTY_OPTION request)
    {
        var party = LedBy(player);
        var error =
            party is null ? Errors.NoRight
            : PurposeOf(request.party_option) is null ? Errors.Nobody
            : party.Members.Count > PlacesOf(request.party_option) ? Errors.Full
            : 0;
        // The client keeps its old value for a missing field.
        request.party_option.access_typeSpecified = request.party_option.require_powerSpecified = true;
        var answer = new PACKET_ACK_CHANGE_PARTY_OPTION { result = error, party_option = request.party_option };
        player.Tell(answer);
        if (error != 0)
            return;
        party!.Option = request.party_option;
        TellParty(
            party,
            new PACKET_ACK_PARTY_INFO
            {
                party_info = new() { party_id = party.Id, party_option = party.Option },
            },
            except: player
        );
        _matching.EndSearchOf(player);
    }

    /// <summary>The advert's text in the form that clients parse: party, purpose, battle power, members, places, and a reserved
    /// number.</summary>
    public string AdvertOf(Party party) =>
        string.Join('.', party.Id, party.Option.match_id, party.Option.require_power, party.Members.Count, PlacesOf(party.Option), 0);

    // ---- Joining and leaving

    public Party? PartyOf(Player player) =>
        player.Character is { } character ? All.Find(party => party.Members.Contains(character.Id)) : null;

    public Party? LedBy(Player player) => All.Find(party => party.Members[0] == player.Character!.Id);

    public bool IsFull(Party party) => party.Members.Count >= PlacesOf(party.Option);

    /// <summary>Whether the party's leader has blocked this player.</summary>
    bool Bars(Party party, Player player) =>
        Online(party.Members[0]) is { Character: { } leader } && leader.Blocked.ContainsKey(player.Character!.Id);

    static bool Suits(Party party, PARTY_OPTION wanted) =>
        party.Option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC
        && (wanted.match_id == 0 || wanted.match_id == party.Option.match_id);

    Party Found(PARTY_OPTION option)
    {
        var party = new Party(++_lastParty, option);
        All.Add(party);
        return party;
    }

    public void Join(Party party, Player player)
    {
        var me = player.Character!;
        player.Seeks = null;
        foreach (var member in party.Members)
        {
            RememberFellow(me, member);
            if (CharacterOf(member) is { } fellow)
                RememberFellow(fellow, me.Id);
        }
        TellParty(party, new PACKET_ACK_PARTY_MEMBER_INFO { party_member_info = MemberInfo(me.Id) });
        party.Members.Add(me.Id);
        // A party counts for the achievement once it has a second member, and then for its founder, too.
        if (party.Members.Count > 1)
            foreach (var id in party.Members.Count == 2 ? party.Members : [me.Id])
                if (CharacterOf(id) is { } hero)
                    _missions.Achieve(hero, Merit.Party);
        TellWhole(party, player);
        player.Zone?.Tell(new PACKET_NTF_OBJECT_PARTY { object_id = player.ObjectId, party_id = party.Id });
    }

    static void RememberFellow(Character character, long fellow)
    {
        character.PlayedWith.Remove(fellow);
        character.PlayedWith.Insert(0, fellow);
        if (character.PlayedWith.Count > MostPlayedWith)
            character.PlayedWith.RemoveRange(MostPlayedWith, character.PlayedWith.Count - MostPlayedWith);
    }

    public void LeaveParty(Player player, bool kicked)
    {
        player.Seeks = null;
        if (PartyOf(player) is { } party)
            LeaveParty(party, player.Character!.Id, kicked);
    }

    void LeaveParty(Party party, long id, bool kicked)
    {
        var led = party.Members[0] == id;
        var exit = new PACKET_ACK_PARTY_MEMBER_EXIT { exit_char_id = id };
        if (kicked)
            exit.is_kick = true;
        if (Online(id) is { } gone)
        {
            gone.KnownParty = 0;
            if (kicked)
                gone.Tell(exit);
            gone.Zone?.Tell(new PACKET_NTF_OBJECT_PARTY { object_id = gone.ObjectId, party_id = 0 });
        }
        party.Members.Remove(id);
        party.Known.Remove(id);
        // Votes about a common dungeon are cancelled, as the group has changed.
        foreach (var vote in _matching.Votes.FindAll(vote => vote.Asked.Contains(id) && vote.Asked.Exists(party.Members.Contains)))
            _matching.EndVote(vote, VOTE_PROCESS_TYPE.VOTE_CANCEL);
        TellParty(party, exit);
        if (party.Members.Count == 0)
            All.Remove(party);
        else if (led)
            TellLeader(party);
    }

    // ---- State of the members

    /// <summary>Sends a member's new name to his party.</summary>
    public void TellName(Player player)
    {
        if (PartyOf(player) is { } party && player.Character is { } me)
            TellParty(
                party,
                new PACKET_ACK_PARTY_MEMBER_INFO
                {
                    party_member_info = new() { char_id = me.Id, name = me.Name },
                }
            );
    }

    void TellParty(Party party, Record record, Player? except = null)
    {
        foreach (var member in party.Members)
            if (Online(member) is { } player && player != except)
                player.Tell(record);
    }

    void TellLeader(Party party) =>
        TellParty(
            party,
            new PACKET_ACK_PARTY_INFO
            {
                party_info = new() { party_id = party.Id, party_leader_id = party.Members[0] },
            }
        );

    public void TellWhole(Party party, Player player)
    {
        var info = InfoOf(party);
        // After a reconnect the client still knows the party. It would report the options as changed, and drop its search for a dungeon.
        if (player.KnownParty == party.Id)
            info.party_option = null!;
        player.KnownParty = party.Id;
        player.Tell(new PACKET_ACK_PARTY_INFO { party_info = info });
    }

    /// <summary>A player enters a zone: he is sent his party if his client doesn't know it yet, and the party is sent his new
    /// place.</summary>
    public void ArriveInParty(Player player)
    {
        if (PartyOf(player) is not { } party)
            return;
        if (player.KnownParty != party.Id)
            TellWhole(party, player);
        party.Known.Remove(player.Character!.Id);
        TellNews(party, player);
    }

    /// <summary>Sends the members' places and health to each other, and adds players who are looking for a party to one with a free
    /// place.</summary>
    void TellParties()
    {
        foreach (var party in All)
            if (party.Members.Exists(member => Online(member) is { } player and not Person))
                foreach (var member in party.Members)
                    if (Online(member) is { Sees: true } player)
                        TellNews(party, player);
        if (All.Count > 0)
            foreach (var player in Playing)
                if (
                    player.Seeks is { } wanted
                    && All.Find(party =>
                        Suits(party, wanted)
                        && !IsFull(party)
                        && !Bars(party, player)
                        && !player.Character!.Blocked.ContainsKey(party.Members[0])
                        && _stats.PowerOf(player.Character) >= party.Option.require_power
                    )
                        is { } found
                )
                    Join(found, player);
    }

    /// <summary>Sends a member's state to the party. Only changed fields are sent, as each packet makes the client refresh every display of
    /// the party.</summary>
    void TellNews(Party party, Player player)
    {
        var id = player.Character!.Id;
        var place = _movement.PlaceOf(player);
        (int Zone, long Channel, Vector3 Place, float Health, float Most, int Level) now = (
            player.Zone?.Id ?? 0,
            ChannelOf(player),
            place,
            MathF.Round(player.Health),
            MathF.Round(player.MaxHealth),
            player.Character.Level
        );
        var known = party.Known.TryGetValue(id, out var before);
        // A new level is sent to the member himself as well, because his client expects it.
        if (known && before.Level != now.Level)
        {
            party.Known[id] = before with { Level = now.Level };
            TellParty(
                party,
                new PACKET_ACK_PARTY_MEMBER_INFO
                {
                    party_member_info = new() { char_id = id, level = now.Level },
                }
            );
        }
        var moved = !known || (before.Zone, before.Channel) != (now.Zone, now.Channel);
        var walked = moved || Geometry.Flat(before.Place, place) >= 1;
        var hurt = !known || (before.Health, before.Most) != (now.Health, now.Most);
        if (!walked && !hurt)
            return;
        party.Known[id] = walked ? now : now with { Place = before.Place };
        var info = new PARTY_MEMBER_INFO { char_id = id };
        // The member's level may have changed since the others received the party's list.
        if (!known)
            info.level = now.Level;
        if (moved)
            (info.zone_id, info.zone_channel_id, info.object_id) = (now.Zone, now.Channel, player.ObjectId);
        if (walked)
            info.coordinate_info = place.ToRecord();
        if (hurt)
            info.stat_list.AddRange([Stats.InfoOf(STAT_TYPE.HP, player.Health), Stats.InfoOf(STAT_TYPE.MaxHP, player.MaxHealth)]);
        TellParty(party, new PACKET_ACK_PARTY_MEMBER_INFO { party_member_info = info }, except: player);
    }

    /// <summary>The player's channel, or -1 in an instance, which can't be reached by channel.</summary>
    static long ChannelOf(Player player) => player.Zone is { Passes: false } zone ? zone.Channel : -1;

    PARTY_INFO InfoOf(Party party) =>
        new()
        {
            party_id = party.Id,
            party_leader_id = party.Members[0],
            party_option = party.Option,
            member_list = { party.Members.Select(MemberInfo).ToList() },
        };

    /// <summary>All data of a member. Of one who is offline only name, class and level.</summary>
    PARTY_MEMBER_INFO MemberInfo(long id)
    {
        var info = new PARTY_MEMBER_INFO { char_id = id };
        if (CharacterOf(id) is { } character)
            (info.name, info.class_id, info.level, info.mastery_level) = (character.Name, character.Class, character.Level, 0);
        if (Online(id) is { } player)
        {
            (info.object_id, info.zone_id, info.zone_channel_id) = (player.ObjectId, player.Zone?.Id ?? 0, ChannelOf(player));
            info.coordinate_info = player.Position.ToRecord();
            info.stat_list.AddRange([Stats.InfoOf(STAT_TYPE.HP, player.Health), Stats.InfoOf(STAT_TYPE.MaxHP, player.MaxHealth)]);
        }
        return info;
    }
}
