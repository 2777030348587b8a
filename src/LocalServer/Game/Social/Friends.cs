/*
 * Handles friend requests, friendships, suggestions and blocks, and pays gifts when heroes come
 * online. Each hero holds his own table of friend states by hero id, so a relation consists of two
 * entries: ASK with the sender and ANSWER with the receiver, or FRIEND on both sides. Request
 * handlers check first, send their result, and then change both sides through Relate, which also
 * informs each owner who is online. Blocks are kept on one side only. FriendOf and BlockOf build
 * the entries that clients see, and BringGifts works through the online friends that FriendsHere
 * finds.
 */
namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Ids of the heroes with whom this one was last in a party, latest first.</summary>
    public List<long> PlayedWith { get; set; } = [];

    /// <summary>The day on which the hero's friends last got a gift for his coming online.</summary>
    public long GiftsOn { get; set; }
}

/// <summary>Server feature: the friend list and the block list.</summary>
sealed class Friends : Feature
{
    readonly Belongings _belongings = null!;
    readonly Guilds _guilds = null!;
    readonly Missions _missions = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;

    /// <summary>
    /// FriendPoints is what Belongings.Give hands out, not how much of it. MostSuggestions applies
    /// to each of the two lists of suggestions separately, so one answer holds 20 heroes at most.
    /// </summary>
    const int MostBlocked = 100,
        MostSuggestions = 10,
        FriendPoints = 6;
    public const float NearBy = 50;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_ASK_FRIEND>(
            (player, request) =>
            {
                var me = player.Character!;
                var other = CharacterOf(request.char_id);
                // The first matching case wins, and the later ones rely on the first having ruled
                // out null. ANSWER is let through because it means that the other hero asked
                // first; ASK and FRIEND count as done already.
                var error =
                    other is null || other == me ? Errors.Nobody
                    : me.Friends.TryGetValue(other.Id, out var state) && state != FRIEND_INFO.FRIEND_STATE.ANSWER ? Errors.DoneAlready
                    : HasEnough(me) || HasEnough(other) ? Errors.Full
                    : other.Refuses.Contains(BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_FRIEND) || other.Blocked.ContainsKey(me.Id)
                        ? Errors.Declines
                    : 0;
                player.Tell(new PACKET_ACK_ASK_FRIEND { result = error });
                if (error != 0)
                    return;
                // If both have sent each other a request, they become friends at once.
                var mutual = me.Friends.ContainsKey(other!.Id);
                // Example: B has asked A, so B holds ASK and A holds ANSWER. If A now asks B, the
                // entry makes this mutual and both sides become FRIEND. Without an earlier
                // request, the sender gets ASK and the receiver ANSWER.
                Relate(me, other, mutual ? FRIEND_INFO.FRIEND_STATE.FRIEND : FRIEND_INFO.FRIEND_STATE.ASK);
                Relate(other, me, mutual ? FRIEND_INFO.FRIEND_STATE.FRIEND : FRIEND_INFO.FRIEND_STATE.ANSWER);
            }
        );
        Routes.On<PACKET_REQ_ACCEPT_FRIEND>(
            (player, request) =>
            {
                var me = player.Character!;
                // Only a request that waits for this hero's answer can be accepted or declined.
                // His own open request (ASK) or an existing friend leads to NotListed, and so does
                // a sender who can't be found any more.
                var other =
                    me.Friends.GetValueOrDefault(request.char_id) == FRIEND_INFO.FRIEND_STATE.ANSWER ? CharacterOf(request.char_id) : null;
                // Room is checked again because either list may have filled up since the request
                // was sent. Declining skips that check, so it works with a full list, too.
                var error =
                    other is null ? Errors.NotListed
                    : request.accept && (HasEnough(me) || HasEnough(other)) ? Errors.Full
                    : 0;
                player.Tell(new PACKET_ACK_ACCEPT_FRIEND { result = error });
                if (error != 0)
                    return;
                // Declining deletes the entry on both sides, so the sender's ASK doesn't outlive
                // the receiver's ANSWER.
                var state = request.accept ? FRIEND_INFO.FRIEND_STATE.FRIEND : FRIEND_INFO.FRIEND_STATE.DELETE;
                Relate(me, other!, state);
                Relate(other!, me, state);
            }
        );
        Routes.On<PACKET_REQ_DELETE_FRIEND>(
            (player, request) =>
            {
                var me = player.Character!;
                // Any state counts here, so this also withdraws a request that was sent or drops
                // one that was received.
                var known = me.Friends.ContainsKey(request.char_id);
                player.Tell(new PACKET_ACK_DELETE_FRIEND { result = known ? 0 : Errors.NotListed, char_id = request.char_id });
                if (!known)
                    return;
                // Relate needs the other hero to build its message. If he can't be found, only
                // this hero's own entry is removed, and the answer above is all that the client
                // gets.
                if (CharacterOf(request.char_id) is { } other)
                {
                    Relate(me, other, FRIEND_INFO.FRIEND_STATE.DELETE);
                    Relate(other, me, FRIEND_INFO.FRIEND_STATE.DELETE);
                }
                else
                    me.Friends.Remove(request.char_id);
            }
        );
        Routes.On<PACKET_REQ_SEARCH_FRIEND>(
            (player, request) =>
            {
                // Upper and lower case don't matter here, unlike for the name in a request to
                // block somebody.
                var found = _people.Everybody.FirstOrDefault(character =>
                    string.Equals(character.Name, request.char_name, StringComparison.OrdinalIgnoreCase)
                );
                var answer = new PACKET_ACK_SEARCH_FRIEND { result = found is null ? Errors.Nobody : 0 };
                if (found is not null)
                    (answer.char_info, answer.logout_time) = (Characters.BasicsOf(found), LastSeen(found));
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_RECOMMEND_PLAYER>(
            (player, _) =>
            {
                var me = player.Character!;
                // Sorted by distance before Suggest cuts the list, so the closest ones are kept. A
                // player outside any zone gets an empty list.
                var near = (player.Zone?.Players ?? [])
                    .Where(other => other != player && Geometry.Flat(other.Position, player.Position) <= NearBy)
                    .OrderBy(other => Geometry.Flat(other.Position, player.Position))
                    .Select(other => other.Character!);
                player.Tell(
                    new PACKET_ACK_RECOMMEND_PLAYER
                    {
                        near_player_info_list = { Suggest(near, FRIEND_INFO.FRIEND_STATE.NEAR_PLAYER) },
                        recently_player_info_list =
                        {
                            Suggest(me.PlayedWith.Select(CharacterOf).OfType<Character>(), FRIEND_INFO.FRIEND_STATE.RECENTLY_PLAY),
                        },
                    }
                );

                // Filters before it counts, so friends, open requests and blocked heroes don't use
                // up places: of 12 heroes nearby with 3 friends among them, 9 are suggested. The
                // order of the input is kept. The state only labels the entry in the answer and
                // isn't stored.
                List<FRIEND_INFO> Suggest(IEnumerable<Character> among, FRIEND_INFO.FRIEND_STATE state) =>
                    [
                        .. among
                            .Where(other => !me.Friends.ContainsKey(other.Id) && !me.Blocked.ContainsKey(other.Id))
                            .Take(MostSuggestions)
                            .Select(other => new FRIEND_INFO
                            {
                                char_id = other.Id,
                                char_info = Characters.BasicsOf(other),
                                friend_state = state,
                                logout_time = LastSeen(other),
                            }),
                    ];
            }
        );
        Routes.On<PACKET_REQ_SIMPLE_REFERENCE_CHAR>(
            (player, request) =>
            {
                // Starts out as a failure; the result becomes 0 only if the hero is found.
                var answer = new PACKET_ACK_SIMPLE_REFERENCE_CHAR { result = Errors.Nobody };
                if (CharacterOf(request.char_id) is { } found)
                {
                    // The party is looked up through the online player, so an offline hero shows
                    // 0. The guild is looked up by hero id and is shown either way.
                    var online = Online(found.Id);
                    (answer.result, answer.basic_info, answer.online) = (0, Characters.BasicsOf(found), online is not null);
                    (answer.party_id, answer.guild_id) = (
                        online is null ? 0 : _parties.PartyOf(online)?.Id ?? 0,
                        (int)(_guilds.GuildOf(found.Id)?.guild_basic_info.guild_id ?? 0)
                    );
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_ADD_BLOCK_PLAYER>(
            (player, request) =>
            {
                // Either the id or the exact name is enough. The hero himself is left out of the
                // search, so trying to block oneself ends in Nobody.
                var found = _people.Everybody.FirstOrDefault(character =>
                    character != player.Character && (character.Id == request.char_id || character.Name == request.char_name)
                );
                var answer = new PACKET_ACK_ADD_BLOCK_PLAYER
                {
                    result =
                        found is null ? Errors.Nobody
                        : player.Character!.Blocked.ContainsKey(found.Id) ? Errors.DoneAlready
                        : player.Character.Blocked.Count >= MostBlocked ? Errors.Full
                        : 0,
                };
                if (answer.result == 0)
                {
                    // The value stored with the id is the time of the block, which BlockOf passes
                    // on to the client as its creation time.
                    player.Character!.Blocked.Add(found!.Id, Stamp);
                    answer.block_player = BlockOf(found.Id, Stamp)!;
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_REMOVE_BLOCK_PLAYER>(
            (player, request) =>
                player.Tell(
                    new PACKET_ACK_REMOVE_BLOCK_PLAYER
                    {
                        result = player.Character!.Blocked.Remove(request.char_id) ? 0 : Errors.NotListed,
                        char_id = request.char_id,
                    }
                )
        );
        Routes.On<PACKET_REQ_SOCIAL_BLOCK_OPTION>(
            (player, request) =>
            {
                // Only the options named in the request change; the others stay as they were.
                // Asking for a friend checks this list on the receiver's side.
                foreach (var option in request.social_block_option_list)
                    if (option.is_block)
                        player.Character!.Refuses.Add(option.block_option_type);
                    else
                        player.Character!.Refuses.Remove(option.block_option_type);
                player.Tell(new PACKET_ACK_SOCIAL_BLOCK_OPTION { social_block_option_list = { request.social_block_option_list } });
            }
        );
    }

    /// <summary>Whether the list of friends is full; requests don't count.</summary>
    bool HasEnough(Character character) =>
        character.Friends.Values.Count(state => state == FRIEND_INFO.FRIEND_STATE.FRIEND) >= (int)Setting("Friend_MaxMember");

    /// <summary>Removes a deleted hero from all lists. Nobody sees him there, so other players couldn't do it themselves.</summary>
    public override void Deleting(Character hero)
    {
        // The hero must still be found by CharacterOf while this runs, because Relate describes
        // him in its message to the other player.
        foreach (var other in _people.Everybody)
        {
            // Heroes who list him neither as friend nor as blocked are skipped, so that only
            // changed ones are reported to Accounts. The block is removed after Relate as well,
            // since one hero can be in both lists.
            if (other.Friends.ContainsKey(hero.Id))
                Relate(other, hero, FRIEND_INFO.FRIEND_STATE.DELETE);
            else if (!other.Blocked.ContainsKey(hero.Id))
                continue;
            other.Blocked.Remove(hero.Id);
            // Ids in Selves belong to bots, which aren't reported to Accounts.
            if (!_people.Selves.ContainsKey(other.Id))
                Accounts.Changed(other);
        }
    }

    /// <summary>
    /// Open requests and offline friends are left out. The sequence is lazy: it looks up who is
    /// online each time it is walked through.
    /// </summary>
    IEnumerable<Player> FriendsHere(Character character) =>
        character
            .Friends.Where(friend => friend.Value == FRIEND_INFO.FRIEND_STATE.FRIEND)
            .Select(friend => Online(friend.Key))
            .OfType<Player>();

    /// <summary>
    /// Covers players who stay online past the change of day and so don't come online anew.
    /// </summary>
    public override void DayTurned(Player player) => BringGifts(player.Character!);

    /// <summary>When a hero comes online for the first time in a day, his online friends get points: more, the more friends of theirs are
    /// online.</summary>
    public void BringGifts(Character comer)
    {
        // A bot never enters the branch below, so the calls for a player's bot friends go only one
        // level deep.
        var isBot = _people.Selves.ContainsKey(comer.Id);
        // Bots are online before any player. Their gifts wait until a player who is their friend is there.
        if (!isBot)
            foreach (var friend in FriendsHere(comer).OfType<Person>().ToList())
                BringGifts(friend.Self);
        // A bot's day isn't used up while its online friends are all bots, or while it has none
        // online; it can still pay later. A player's day is used up even if no friend is there.
        if (comer.GiftsOn == DayOf(Stamp) || isBot && FriendsHere(comer).All(static friend => friend is Person))
            return;
        comer.GiftsOn = DayOf(Stamp);
        foreach (var friend in FriendsHere(comer).ToList())
        {
            // A bot's waiting gift counts once. Otherwise all bots would pay for each other when the player signs in.
            var here = isBot ? 1 : FriendsHere(friend.Character!).Count();
            // Example: a friend with 3 friends online, the comer included, gets 3 times
            // Friend_GiftAmount. If the comer is a bot, he gets it once, and the message names 1
            // as well.
            _belongings.Give(friend, [(FriendPoints, here * (long)Setting("Friend_GiftAmount"))]);
            friend.Tell(new PACKET_ACK_FRIEND_GIFT { char_id = comer.Id, online_friend_count = here });
        }
    }

    /// <summary>The hero's last logout, or 0 while he is online. One who has never entered the world counts from his creation.</summary>
    long LastSeen(Character character) => Online(character.Id) is null ? Math.Max(character.LastLogout, character.Created) : 0;

    /// <summary>
    /// Null if the hero can't be found. An id that isn't in the owner's list gets the state DELETE,
    /// which is how Relate reports a removal after the entry is gone.
    /// </summary>
    public FRIEND_INFO? FriendOf(Character owner, long id) =>
        CharacterOf(id) is { } friend
            ? new()
            {
                char_id = id,
                char_info = Characters.BasicsOf(friend),
                friend_state = owner.Friends.GetValueOrDefault(id, FRIEND_INFO.FRIEND_STATE.DELETE),
                logout_time = LastSeen(friend),
            }
            : null;

    /// <summary>
    /// Null if the hero can't be found; the time of the block comes from the caller.
    /// </summary>
    public BLOCK_PLAYER_INFO? BlockOf(long id, long since) =>
        CharacterOf(id) is { } blocked ? new() { basic_info = Characters.BasicsOf(blocked), create_time = since } : null;

    /// <summary>
    /// Changes only the owner's side. Callers make a second call with the heroes swapped to keep
    /// both lists in step, except when a deleted hero's own list no longer matters.
    /// </summary>
    void Relate(Character owner, Character other, FRIEND_INFO.FRIEND_STATE state)
    {
        if (state == FRIEND_INFO.FRIEND_STATE.DELETE)
            owner.Friends.Remove(other.Id);
        else
            owner.Friends[other.Id] = state;
        if (state == FRIEND_INFO.FRIEND_STATE.FRIEND)
            _missions.Achieve(owner, Merit.Friend);
        // Comes after the change, because FriendOf reads the new state from the list. An offline
        // owner gets no message, though his list has changed.
        Online(owner.Id)?.Tell(new PACKET_ACK_FRIEND_INFO { friend_info = FriendOf(owner, other.Id)! });
    }

    /// <summary>Tells friends and guild members that a hero has come online, gone offline, or has a new name or level. He is told, too,
    /// because his guild's list of members contains himself.</summary>
    public void TellPresence(Character character)
    {
        // Open requests count, too: the client refuses to whisper to anybody in its list who seems offline.
        foreach (var id in character.Friends.Keys)
            if (Online(id) is { } other && other.Character!.Friends.ContainsKey(character.Id))
                other.Tell(new PACKET_ACK_FRIEND_INFO { friend_info = FriendOf(other.Character, character.Id)! });
        if (_guilds.GuildOf(character.Id) is { } guild)
            _guilds.TellGuild(guild, new() { guild_member_info_list = { _guilds.Known(Guilds.MemberOf(guild, character.Id)!) } });
    }
}
