/*
 * Carries chat lines from a player to those who may read them. Talk cleans the text with Spoken,
 * checks the right to use the channel, lets IsPatient limit the rate, and then goes through the
 * playing heroes, leaving out those who blocked the speaker. Lines for a client that can't take
 * them yet wait in Unheard until TellUnheard sends them or Leaving drops them. Blocks are kept in
 * Bars as end times on Stamp, while the rate is measured on Now. IsPatient sets a block, and
 * LiftBars removes it after its end and tells the player.
 */
namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Channels on which the hero is blocked for writing too much, and when each block ends.</summary>
    public Dictionary<BLOCK_TIME_TYPE, long> Bars { get; set; } = [];
}

public sealed partial class Recent
{
    /// <summary>Times of the hero's last messages, by channel.</summary>
    public readonly Dictionary<MESSAGE_TYPE, Queue<double>> Spoke = [];
}

public partial class Player
{
    /// <summary>Chat lines for a client that is loading a zone. It would drop them, so they are sent once it has entered.</summary>
    public readonly List<PACKET_NTF_CHAT> Unheard = [];

    /// <summary>Whether the player has just advertised his party: his next message is the advert.</summary>
    public bool Advertises;
}

/// <summary>Server feature: the chat, its channels and its limits.</summary>
sealed class Chat : Feature
{
    readonly Guilds _guilds = null!;
    readonly Parties _parties = null!;

    /// <summary>
    /// The message that would be number LinesAtOnce within LinesWithin seconds is the first to be
    /// refused, so six get through.
    /// </summary>
    const int LongestLine = 200,
        LinesAtOnce = 7,
        MostUnheard = 100;
    const double LinesWithin = 10;
    const int BarLasts = 60;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_CHAT>(Talk);
        Loop.Every(1, LiftBars);
    }

    void Talk(Player player, PACKET_REQ_CHAT request)
    {
        var (character, type) = (player.Character!, request.message_type);
        var text = Spoken(request.message);
        var addressee = type == MESSAGE_TYPE.MESSAGE_PERSONAL ? Online(request.target_char_id) : null;
        var (party, guild) = (_parties.PartyOf(player), _guilds.GuildOf(character.Id));
        var answer = new PACKET_ACK_CHAT
        {
            result = type switch
            {
                MESSAGE_TYPE.MESSAGE_PERSONAL => addressee is null || addressee == player ? Errors.Nobody
                : Declines(addressee, character, BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_CHAT_PERSONAL) ? Errors.Declines
                : 0,
                MESSAGE_TYPE.MESSAGE_WORLD => Options.Silenced || character.Level < (int)Setting("Chatting_World_RequireLevel")
                    ? Errors.NoRight
                    : 0,
                MESSAGE_TYPE.MESSAGE_ZONE => Options.Silenced ? Errors.NoRight : 0,
                MESSAGE_TYPE.MESSAGE_PARTY => party is null ? Errors.NoRight : 0,
                MESSAGE_TYPE.MESSAGE_GUILD => guild is null ? Errors.NoRight : 0,
                MESSAGE_TYPE.MESSAGE_PROMOTE => party is null || !player.Advertises ? Errors.NoRight : 0,
                _ => Errors.NoRight,
            },
        };
        // IsPatient comes last because it counts the message: one that is empty or not allowed
        // doesn't use up the limit. It also writes the end of a block into the answer, so it has
        // to run before the answer is sent.
        var said = answer.result == 0 && text.Length > 0 && IsPatient(player, type, answer);
        player.Tell(answer);
        if (!said)
            return;
        // What the player typed is replaced by the party's advert, though it must not be empty to
        // get this far. The flag is cleared here, so a message that IsPatient refused doesn't use
        // it up.
        if (type == MESSAGE_TYPE.MESSAGE_PROMOTE)
            (player.Advertises, text) = (false, _parties.AdvertOf(party!));

        var told = new PACKET_NTF_CHAT
        {
            message_type = type,
            char_basic_info = Characters.BasicsOf(character),
            message = text,
        };
        if (addressee is not null)
            told.target_char_id = request.target_char_id;
        // The checks above have refused party and guild messages without a party or guild, so
        // neither is null in its case. The last case is the personal message, which goes to the
        // speaker as well as to the addressee.
        foreach (var other in Playing)
            if (
                !other.Character!.Blocked.ContainsKey(character.Id)
                && type switch
                {
                    MESSAGE_TYPE.MESSAGE_WORLD or MESSAGE_TYPE.MESSAGE_PROMOTE => true,
                    MESSAGE_TYPE.MESSAGE_ZONE => other.Zone == player.Zone,
                    MESSAGE_TYPE.MESSAGE_PARTY => party!.Members.Contains(other.Character.Id),
                    MESSAGE_TYPE.MESSAGE_GUILD => Guilds.MemberOf(guild!, other.Character.Id) is not null,
                    _ => other == player || other == addressee,
                }
            )
            {
                var line = InHisLanguage(told, player, other);
                if (other.Sees || other is Person)
                {
                    other.Tell(line);
                    continue;
                }
                // When 100 lines are waiting, the oldest makes room for the new one.
                if (other.Unheard.Count == MostUnheard)
                    other.Unheard.RemoveAt(0);
                other.Unheard.Add(line);
            }
    }

    public override void Leaving(Player player) => player.Unheard.Clear();

    /// <summary>
    /// Sends the lines in the order in which they were said. The list has to be emptied, or the
    /// next call would send them again.
    /// </summary>
    public static void TellUnheard(Player player)
    {
        foreach (var line in player.Unheard)
            player.Tell(line);
        player.Unheard.Clear();
    }

    /// <summary>The text that other players receive: without control characters and banned words, and shortened if it is too
    /// long.</summary>
    string Spoken(string message)
    {
        // The first limit bounds the work to 800 characters, and the second counts what is left
        // without control characters. After 300 control characters, 250 letters give a line of
        // 200; after 800 of them, nothing is left.
        var text = new string([.. message.Take(LongestLine * 4).Where(sign => !char.IsControl(sign)).Take(LongestLine)]).Trim();
        // Empty keys are skipped because Replace throws on them. The mask is one sign longer than
        // the word, four letters becoming five asterisks, so the limit of 200 applies to the text
        // before masking.
        foreach (var row in Tables.BanWordTable.arrayData)
            if (row.IsBanned is 0 or 2 && row.Key.Length > 0)
                text = text.Replace(row.Key, new string('*', row.Key.Length + 1), StringComparison.OrdinalIgnoreCase);
        return text;
    }

    /// <summary>
    /// CHAT_NONE marks the channels that have no block, where IsPatient just drops the surplus.
    /// </summary>
    static BLOCK_TIME_TYPE BarOf(MESSAGE_TYPE type) =>
        type switch
        {
            MESSAGE_TYPE.MESSAGE_WORLD => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_WORLD,
            MESSAGE_TYPE.MESSAGE_ZONE => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_ZONE,
            MESSAGE_TYPE.MESSAGE_PERSONAL => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_PERSONAL,
            _ => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_NONE,
        };

    /// <summary>Whether the player may write now. Too many messages block him on public channels for a minute; on party, guild and similar
    /// channels only the surplus messages are dropped.</summary>
    bool IsPatient(Player player, MESSAGE_TYPE type, PACKET_ACK_CHAT answer)
    {
        var (bars, bar) = (player.Character!.Bars, BarOf(type));
        // Compares the end itself, so a block that LiftBars hasn't removed yet no longer counts
        // once it is over. Messages during a block aren't counted and don't lengthen it.
        if (bars.TryGetValue(bar, out var ends) && ends > Stamp)
        {
            answer.block_time = ends;
            return false;
        }
        if (!player.Recent.Spoke.TryGetValue(type, out var spoke))
            player.Recent.Spoke.Add(type, spoke = new());
        // Times are queued in order, so it is enough to look at the front. After six messages at
        // seconds 0 to 5, one at second 8 is refused, but at 10.5 the first has dropped out and
        // there is room again.
        while (spoke.TryPeek(out var when) && Now - when > LinesWithin)
            spoke.Dequeue();
        if (spoke.Count < LinesAtOnce - 1)
        {
            spoke.Enqueue(Now);
            return true;
        }
        if (bar == BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_NONE)
            return false;
        // Forgets the earlier messages, so that they can't count again after the block. The new
        // end must be in Bars before TellBar, which reads it from there.
        spoke.Clear();
        answer.block_time = bars[bar] = Stamp + BarLasts;
        TellBar(player, bar, true);
        return false;
    }

    static void TellBar(Player player, BLOCK_TIME_TYPE bar, bool holds) =>
        player.Tell(
            new PACKET_ACK_BLOCK_TIME
            {
                block_time_info = new()
                {
                    block_time_type = bar,
                    is_block = holds,
                    block_time = player.Character!.Bars.GetValueOrDefault(bar),
                },
            }
        );

    /// <summary>
    /// Ends are times on Stamp: if the clock went back an hour, a block of a minute would last an
    /// hour longer. BarLasts is given as the longest rest a block can have.
    /// </summary>
    public override void ClockSetBack(Character hero) => NoLater(hero.Bars, BarLasts);

    void LiftBars()
    {
        // Goes through a copy, as entries are removed on the way. TellBar comes before the
        // removal, or it would find no end to send. Heroes who aren't playing keep their old
        // entries until they are back.
        foreach (var player in Playing)
            if (player.Character!.Bars is { Count: > 0 } bars)
                foreach (var (bar, ends) in bars.ToArray())
                    if (ends <= Stamp)
                    {
                        TellBar(player, bar, false);
                        bars.Remove(bar);
                    }
    }

    public static IEnumerable<BLOCK_TIME_INFO> BarsOf(Character character) =>
        character.Bars.Select(bar => new BLOCK_TIME_INFO
        {
            block_time_type = bar.Key,
            is_block = true,
            block_time = bar.Value,
        });

    /// <summary>
    /// One packet is shared by the listeners and may still wait in somebody's Unheard, so a
    /// translation goes into a new packet instead of changing the message in it. The shared one is
    /// used when the speaker isn't a Person with a line, or when the listener's text is the same.
    /// </summary>
    static PACKET_NTF_CHAT InHisLanguage(PACKET_NTF_CHAT told, Player speaker, Player listener) =>
        (speaker as Person)?.Says is not { } line || line.In(listener.Locale) is var text && text == told.message
            ? told
            : new()
            {
                message_type = told.message_type,
                char_basic_info = told.char_basic_info,
                target_char_id = told.target_char_id,
                message = text,
            };

    /// <summary>Whether the player refuses such requests, from everybody or from this hero.</summary>
    public static bool Declines(Player player, Character from, BLOCK_OPTION_TYPE what) =>
        player.Character!.Refuses.Contains(what) || player.Character.Blocked.ContainsKey(from.Id);
}
