/*
 * Runs fights between two heroes, from the invitation to a duel to the return home. An invitation
 * waits in _challenges until it is answered, expires or loses one of its players; an accepted one
 * becomes a run with the challenger as team 1 and the challenged player as team 2. While the fight
 * lasts, WatchRing looks for absent heroes. WatchRing and RingTimeOver both finish through
 * EndRing, which acts once per run, reports the results and passes arena matches on to Arena.
 * Health from before the fight is kept in the DungeonMember and restored by HealAfterRing or
 * BringHome.
 */
namespace Vandor.LocalServer;

public sealed partial class DungeonMember
{
    /// <summary>The member's health before the fight, which he gets back afterwards, and since when he has been away.</summary>
    public float Health;
    /// <summary>
    /// Infinity means that the member is present, so the time limit in WatchRing can't be reached.
    /// </summary>
    public double AwaySince = double.PositiveInfinity;
}

/// <summary>A challenge to a duel that wasn't answered yet.</summary>
sealed record Challenge(long From, long To, double Until);

/// <summary>Server feature: fights between two heroes until one of them dies. They are either duels between players or arena
/// matches.</summary>
sealed class Rings : Feature
{
    readonly Arena _arena = null!;
    readonly Missions _missions = null!;
    readonly Runs _runs = null!;

    /// <summary>
    /// Key of the duel's rows in the zone instance tables; a duel uses difficulty 1.
    /// </summary>
    public const int DuelZone = 5100;
    /// <summary>
    /// How long after his last fight a hero still counts as busy, in units of Now.
    /// </summary>
    const double StillFights = 5;

    /// <summary>
    /// Open challenges, in memory only. A hero is in one at most, as an invitation is refused if
    /// either side already has one.
    /// </summary>
    readonly List<Challenge> _challenges = [];

    public static bool IsRing(DungeonRun run) => run.Kind.InstanceType is InstanceKind.Arena or InstanceKind.Duel;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_INVITE_DUEL>(
            (player, request) =>
            {
                var other = Online(request.player_id);
                // The order matters: the later checks need a player who is online. A declined
                // invitation is reported as such even if somebody is busy as well.
                var result =
                    other is null || other == player ? Errors.Nobody
                    : Chat.Declines(other, player.Character!, BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_INVITE_DUEL) ? Errors.Declines
                    : IsBusy(player) || IsBusy(other) || ChallengeOf(player) is not null || ChallengeOf(other) is not null ? Errors.Busy
                    : 0;
                player.Tell(new PACKET_ACK_INVITE_DUEL { result = result });
                if (result != 0)
                    return;
                var (from, to) = (player.Character!, other!.Character!);
                _challenges.Add(new(from.Id, to.Id, Now + Setting("DungeonVoteTime") + Matching.GraceOfVotes));
                other.Tell(new PACKET_ACK_SUGGEST_DUEL { player_id = from.Id, suggest_char_name = from.Name });
            }
        );
        Routes.On<PACKET_REQ_ACCEPT_DUEL>(AnswerChallenge);
        Loop.Every(
            1,
            () =>
            {
                // Walks a copy, because EndChallenge removes entries from the list, which would
                // break a loop over the list itself.
                foreach (var challenge in _challenges.ToArray())
                    if (Online(challenge.To) is null || Online(challenge.From) is null)
                        EndChallenge(challenge, DUEL_RESULT.INVALID_PLAYER);
                    else if (Now > challenge.Until)
                        EndChallenge(challenge, DUEL_RESULT.TIME_OUT);
            }
        );
    }

    /// <summary>
    /// A hero whose last fight was at 100 is busy at 104 and free again at 105.
    /// </summary>
    bool IsBusy(Player player) => !player.MaySetOff || player.Zone is { Passes: true } || Now - player.Recent.FoughtAt < StillFights;

    Challenge? ChallengeOf(Player player) =>
        _challenges.Find(challenge => challenge.From == player.Character!.Id || challenge.To == player.Character.Id);

    /// <summary>
    /// Removes the challenge and tells only the challenger, if he is still online. The challenged
    /// player learns the outcome from the answer to his own request, and nothing if the time runs
    /// out.
    /// </summary>
    void EndChallenge(Challenge challenge, DUEL_RESULT how)
    {
        _challenges.Remove(challenge);
        Online(challenge.From)?.Tell(new PACKET_ACK_SUGGEST_DUEL_RESULT { reason = how });
    }

    void AnswerChallenge(Player player, PACKET_REQ_ACCEPT_DUEL request)
    {
        var challenge = _challenges.Find(one => one.From == request.player_id && one.To == player.Character!.Id);
        var other = challenge is null ? null : Online(challenge.From);
        // Being busy matters only to those who agree; a refusal goes through at any time while the
        // challenger is online.
        var result =
            challenge is null || other is null ? Errors.Nobody
            : request.agree && (IsBusy(player) || IsBusy(other)) ? Errors.Busy
            : 0;
        player.Tell(new PACKET_ACK_ACCEPT_DUEL { result = result });
        if (challenge is null)
            return;
        // The challenge is used up by any answer, even a failed one. A player who agreed while
        // busy needs a new invitation, and the challenger is told INVALID_PLAYER.
        EndChallenge(
            challenge,
            result != 0 ? DUEL_RESULT.INVALID_PLAYER
                : request.agree ? DUEL_RESULT.ACCEPT
                : DUEL_RESULT.REFUSE
        );
        if (
            result != 0
            || !request.agree
            || Tables.ZoneInstanceTable.TryGetData(DuelZone) is not { } kind
            || Tables.ZoneInstanceDifficultyTable.TryGetData(DuelZone, 1) is not { } row
        )
            return;
        foreach (var (one, against) in new[] { (player, other!), (other!, player) })
            one.Tell(new PACKET_NTF_JOIN_DUEL { player_id = against.Character!.Id, invite_char_name = against.Character.Name });
        // The teams must be 1 and 2, as WatchRing finds the opponent's team by 3 - team.
        Loop.AtEnd(() => _runs.EnterRun([other!, player], kind, row, one => one == player ? 2 : 1));
    }

    // ---- During the fight

    /// <summary>A hero who stays away for a minute loses the fight.</summary>
    public void WatchRing(DungeonRun run)
    {
        if (run.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE)
            return;
        foreach (var member in run.Members)
        {
            // Present means online, in this run's zone and with Sees set.
            var here = Online(member.Id) is { } player && player.Zone == run.Zone && player.Sees ? player : null;
            // For a hero in the ring it is the time when his connection was lost, or null while it
            // holds. For others it is the present moment.
            var since = here is null ? Now : here.Session?.LostSince;
            // Min keeps the earliest moment of an absence: noticed at 100, it stays 100 at later
            // checks. Coming back sets it to infinity, so separate absences don't add up.
            member.AwaySince = since is { } lost ? Math.Min(member.AwaySince, lost) : double.PositiveInfinity;
            if (Now < member.AwaySince + Copies.EmptyLasts)
                continue;
            // The first member over the limit loses, even if the other one is away too. Returning
            // at once keeps the second from being judged in a fight that is over.
            EndRing(run, 3 - member.Team);
            return;
        }
    }

    /// <summary>Time is up: a duel is a draw, and an arena match is lost by the player who started it.</summary>
    public void RingTimeOver(DungeonRun run) => EndRing(run, run.Kind.InstanceType == InstanceKind.Arena ? 2 : 0);

    /// <summary>Ends a fight. <paramref name="winner"/> is a team, or 0 for a draw.</summary>
    public void EndRing(DungeonRun run, int winner)
    {
        // Several causes can end the same fight. Only the first counts, or points and missions
        // would be credited twice.
        if (run.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE)
            return;
        (run.Status, run.Ends) = (DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE, Now + Runs.LeavesWithin);
        // Taken once before the loop changes any hero, so that both players get the same list.
        var members = run.Members.Select(_runs.InfoOf).ToList();
        foreach (var member in run.Members)
        {
            var player = Online(member.Id);
            // Bots get no result. In an arena match, therefore, only the player's own record
            // changes, not that of the hero whose copy he fought.
            if (player is Person || CharacterOf(member.Id) is not { } character)
                continue;
            character.Entry = null;
            // No team has the number 0, so a draw leaves both members without a win.
            var won = member.Team == winner;
            var result = new PACKET_ACK_COMPLETE_DUNGEON_REWARD
            {
                complete_type =
                    won ? DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR
                    : winner == 0 ? DUNGEON_COMPLETE_TYPE.DUNGEON_DRAW
                    : DUNGEON_COMPLETE_TYPE.DUNGEON_FAILED,
                zone_id = run.Kind.ZoneID,
                zone_parameter = run.Row.DungeonDifficultyType,
                exp = 0,
                gold = 0,
                member_info = { members },
            };
            // Must come before the result is sent, since CountMatch also writes the new score,
            // place and counts into it.
            if (run.Kind.InstanceType == InstanceKind.Arena)
                _arena.CountMatch(character, won, result);
            if (won)
                _missions.Achieve(character, run.Kind.InstanceType == InstanceKind.Arena ? Merit.Arena : Merit.Duel);
            // The player is offline or in the list of heroes.
            if (player?.Zone is null)
                BringHome(character, member);
            // Covers players who can't see the result now. It is separate from the check below, so
            // one who is away but still in the ring gets the packet as well.
            if (player?.Zone is null || RunEnds.IsAway(player))
                RunEnds.Miss(character, run.Kind.ZoneID, run.Row.DungeonDifficultyType, won);
            if (player is null || player.Zone != run.Zone)
                continue;
            player.Tell(result);
            if (run.Kind.InstanceType == InstanceKind.Arena)
                _arena.TellArenaReward(player);
        }
    }

    /// <summary>
    /// Covers players who were still in a zone when the fight ended, whom EndRing didn't bring
    /// home. Leaving an unfinished fight changes nothing here; WatchRing counts that as absence.
    /// </summary>
    public override void Leaving(Player player)
    {
        if (player.Zone?.Run is { Status: DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE } over && IsRing(over) && over.Of(player) is { } member)
            BringHome(player.Character!, member);
    }

    /// <summary>A hero who is offline at the end returns to the place that he came from, alive.</summary>
    static void BringHome(Character character, DungeonMember member) =>
        (character.Inside, character.Lies, character.Health) = (null, Lying.Nowhere, Math.Max(1, member.Health));

    /// <summary>Gives a hero the health back that he had before the fight.</summary>
    public static void HealAfterRing(Player player, DungeonMember member)
    {
        // At least 1, so that the loser stands up alive, and at most the present maximum: 900
        // saved with a maximum of 800 gives 800.
        player.Health = Math.Clamp(member.Health, 1, player.MaxHealth);
        player.Tell(
            new PACKET_ACK_CHAR_STAT
            {
                stat_list = { Stats.InfoOf(STAT_TYPE.HP, player.Health), Stats.InfoOf(STAT_TYPE.MaxHP, player.MaxHealth) },
            }
        );
    }
}
