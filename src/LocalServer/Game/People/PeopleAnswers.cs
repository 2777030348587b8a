/*
 * Lets bots react to what players send them: chat, gestures, friend requests, party invitations,
 * duels, dungeon votes and searches for party members. Answers registers one handler per packet
 * type, and each handler returns either null for no reaction or the action to carry out. Spoken
 * replies take their text from NextWords, which advances the conversation between that bot and
 * that hero, and go out through PeopleDays.Say. Recent.GetsAnswer keeps a pause per player and
 * channel, so zone and party chat don't draw an answer to each message.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Recent
{
    /// <summary>When a bot last answered this player, by public channel.</summary>
    readonly Dictionary<MESSAGE_TYPE, double> _answeredAt = [];

    /// <summary>Whether a bot answers what this player has just said on a public channel. If so, none does so again during the
    /// pause.</summary>
    public bool GetsAnswer(MESSAGE_TYPE channel, double now, double pause)
    {
        // A channel without an entry counts as answered infinitely long ago, so its first message
        // passes. With a pause of 300 and an answer at 1000, a message at 1299 is refused and one
        // at 1300 passes.
        if (now - _answeredAt.GetValueOrDefault(channel, double.NegativeInfinity) < pause)
            return false;
        // Asking already claims the pause, so callers must test this last, once the bot is
        // otherwise sure to answer. A refusal leaves the old time, so constant chatter doesn't
        // prolong the pause.
        _answeredAt[channel] = now;
        return true;
    }
}

/// <summary>Server feature: the bots' answers to chat messages, invitations and requests.</summary>
sealed class PeopleAnswers : Feature
{
    readonly GuildFolk _guildFolk = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly PeopleParties _peopleParties = null!;
    readonly Stats _stats = null!;

    const float Earshot = 15;
    /// <summary>
    /// All in seconds: the pause between answers to a player's zone chat, how long a bot's first
    /// line counts as just said, and the silence after which a conversation starts over.
    /// </summary>
    const double GreetsAgain = 300,
        JustNow = 60,
        TalkLasts = 600;
    const int LevelsApart = 8,
        JoinForAnAdvert = 2,
        FirstGesture = 100,
        Cheer = 102;

    /// <summary>How many lines each bot has said to a hero, and when the last one was.</summary>
    readonly Dictionary<(long Person, long Hero), (int Said, double At)> _talks = [];

    /// <summary>
    /// What a handler reads outside its inner lambda is fixed when the packet is handled; what it
    /// reads inside is evaluated when the action runs.
    /// </summary>
    public override void Answers()
    {
        _people.Answer<PACKET_NTF_CHAT>(
            (person, told) =>
            {
                // Bots never answer other bots here. Whispers have no pause, so two bots could
                // otherwise keep each other talking endlessly.
                var speaker = Online(told.char_basic_info.char_id);
                // The copy of a hero in the arena has no lines of its own.
                if (speaker is null or Person || person.IsCopy)
                    return null;
                if (told.message_type == MESSAGE_TYPE.MESSAGE_PERSONAL)
                    return () => Whisper(person, speaker);
                if (told.message_type == MESSAGE_TYPE.MESSAGE_GUILD)
                    return _guildFolk.TalkBack(person, speaker);
                if (told.message_type == MESSAGE_TYPE.MESSAGE_PARTY)
                    return AnswerParty(person, speaker);
                // Every bot that gets the advert ranks all candidates itself and joins only if he
                // is among the first two. Bots in the leader's zone come first, since false sorts
                // before true, then the nearer ones.
                if (told.message_type == MESSAGE_TYPE.MESSAGE_PROMOTE)
                    return AnswerAdvert(person, speaker);
                // GetsAnswer must stay last: if it ran before the check for the nearest listener,
                // a bot who stays silent would use up the pause.
                if (
                    told.message_type != MESSAGE_TYPE.MESSAGE_ZONE
                    || NearestListener(speaker) != person
                    || !speaker.Recent.GetsAnswer(told.message_type, Now, GreetsAgain)
                )
                    return null;
                return () =>
                {
                    _people.Do(person, new PACKET_REQ_COMMON_ACTION { common_action_id = 100, target_object_id = speaker.ObjectId });
                    // If his first line was said within the last minute, the gesture alone is the
                    // answer.
                    if (!_peopleDays.WasSaid(person.Row.Line, within: JustNow))
                        Whisper(person, speaker);
                };
            }
        );
        // An action missing from the table fails the pattern as well and is answered with the
        // cheer.
        _people.Answer<PACKET_NTF_COMMON_ACTION>(
            (person, told) =>
                told.common_action_id < FirstGesture
                    ? null
                    : () =>
                        _people.Do(
                            person,
                            new PACKET_REQ_COMMON_ACTION
                            {
                                // Fireworks cost an item, so the bot cheers instead.
                                common_action_id = Tables.CommonActionTable.TryGetData(told.common_action_id) is { RequireItemID: 0 }
                                    ? told.common_action_id
                                    : Cheer,
                                target_object_id = told.object_id,
                            }
                        )
        );
        // A grump sends a refusal instead of leaving the request open.
        _people.Answer<PACKET_ACK_FRIEND_INFO>(
            (person, told) =>
                told.friend_info.friend_state != FRIEND_INFO.FRIEND_STATE.ANSWER
                    ? null
                    : () =>
                        _people.Do(
                            person,
                            new PACKET_REQ_ACCEPT_FRIEND { char_id = told.friend_info.char_id, accept = person.Row.Trade != Trade.Grump }
                        )
        );
        // The level limit is inclusive: a bot of level 20 joins a host of level 28 but not 29. A
        // host without a character counts as immensely high, so he is refused.
        _people.Answer<PACKET_ACK_INVITE_PARTY>(
            (person, told) =>
                Online(told.request_char_name) is not { } host
                    ? null
                    : () =>
                        _people.Do(
                            person,
                            new PACKET_REQ_INVITE_REPLY_PARTY
                            {
                                request_char_name = told.request_char_name,
                                agree =
                                    Now - person.Recent.FoughtAt > 2
                                    && Math.Abs((host.Character?.Level ?? int.MaxValue / 2) - person.Self.Level) <= LevelsApart,
                            }
                        )
        );
        // A gatherer doesn't reply at all, while the remaining trades that don't fight send a
        // refusal.
        _people.Answer<PACKET_ACK_SUGGEST_DUEL>(
            (person, told) =>
                person.Row.Trade == Trade.Gatherer
                    ? null
                    : () =>
                        _people.Do(
                            person,
                            new PACKET_REQ_ACCEPT_DUEL
                            {
                                player_id = told.player_id,
                                agree = person.Row.Trade is Trade.Hunter or Trade.Leader or Trade.Renegade,
                            }
                        )
        );
        _people.Answer<PACKET_NTF_VOTE_JOIN_DUNGEON>(
            (person, told) =>
            {
                // A grumpy bot agrees only when he is asked a second time.
                var agrees = person.Row.Trade != Trade.Grump || person.WasAsked;
                // The vote is worked out before this line and captured. Read inside the action,
                // WasAsked would already be true and a grump would agree at once.
                person.WasAsked = true;
                return () =>
                    _people.Do(person, new PACKET_REQ_VOTE_JOIN_DUNGEON { agree = agrees, vote_serial_num = told.vote_serial_num });
            }
        );
    }

    /// <summary>The answer to a player's message in the party chat. Only the party's first bot answers.</summary>
    Action? AnswerParty(Person person, Player speaker)
    {
        // Without a party the left side is null, which differs from every bot, so nobody answers.
        if (
            _parties.PartyOf(speaker)?.Members.Select(Online).FirstOrDefault(static member => member is Person) != person
            || !speaker.Recent.GetsAnswer(MESSAGE_TYPE.MESSAGE_PARTY, Now, PeopleDays.LinesApart)
        )
            return null;
        var hero = speaker.Character!.Id;
        // Said without a single listener, this line also postpones the bots' next spontaneous zone
        // line.
        return () => _peopleDays.Say(person, NextWords(person, hero), MESSAGE_TYPE.MESSAGE_PARTY);
    }

    /// <summary>Answers a party's search for members: the nearest free bots of a similar level join.</summary>
    Action? AnswerAdvert(Person person, Player leader) =>
        _parties.PartyOf(leader) is { } party
        && _people
            .All.Where(other =>
                other is { Character: { } self, Dead: false }
                && !PeopleFights.IsOutlaw(other)
                && !_peopleParties.HasPlan(other)
                && _parties.PartyOf(other) is null
                && !leader.Character!.Blocked.ContainsKey(self.Id)
                && Math.Abs(self.Level - leader.Character.Level) <= LevelsApart
                && _peopleParties.CanKeepUp(other, leader)
                && _stats.PowerOf(self) >= party.Option.require_power
            )
            .OrderBy(other => other.Zone != leader.Zone)
            .ThenBy(other => Geometry.Flat(other.Position, leader.Position))
            .Take(JoinForAnAdvert)
            .Contains(person)
            ? () => _people.Do(person, new PACKET_REQ_JOIN_SEARCH_PARTY { party_id = party.Id })
            : null;

    void Whisper(Person person, Player to)
    {
        // Passing the listener's id makes the line private, so it doesn't delay public lines.
        if (to.Character is { } listener)
            _peopleDays.Say(person, NextWords(person, listener.Id), MESSAGE_TYPE.MESSAGE_PERSONAL, listener.Id);
    }

    /// <summary>The bot's next line in a conversation: first his own lines, then those of other bots of his trade.</summary>
    Saying NextWords(Person person, long hero)
    {
        // An unknown pair yields zero lines said, which starts the conversation at the beginning.
        var (said, at) = _talks.GetValueOrDefault((person.Self.Id, hero));
        if (Now - at > TalkLasts)
            said = 0;
        // If the bot has just said his first line in public, he continues with the next one.
        if (said == 0 && _peopleDays.WasSaid(person.Row.Line, within: JustNow))
            said = 1;
        // Each call uses up a line and renews the time, so a conversation lapses 600 seconds after
        // its latest line, not its first.
        _talks[(person.Self.Id, hero)] = (said + 1, Now);
        Saying[] own = [person.Row.Line, .. person.Row.Answers];
        var others = _people.Inhabitants.Talk.GetValueOrDefault(person.Row.Trade, own);
        // With three own lines, counts 0 to 2 pick those. At count 3, a bot with Id 7 and five
        // lines in his trade takes index (3 - 3 + 7) % 5 = 2, then 3, 4, 0. The Id lets bots of
        // one trade start at different lines.
        return said < own.Length ? own[said] : others[(said - own.Length + person.Row.Id) % others.Length];
    }

    /// <summary>
    /// Null if the speaker is in no zone or no living bot is closer than Earshot.
    /// </summary>
    public static Person? NearestListener(Player speaker) =>
        speaker
            .Zone?.Players.OfType<Person>()
            .Where(person => !person.Dead && Geometry.Flat(person.Position, speaker.Position) < Earshot)
            .MinBy(person => Geometry.Flat(person.Position, speaker.Position));
}
