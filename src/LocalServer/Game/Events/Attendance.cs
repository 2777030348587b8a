using System.Globalization;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>The last day on which the hero was online.</summary>
    public long AttendedOn { get; set; }

    /// <summary>Seconds of rest for which no reward was claimed yet.</summary>
    public int Rested { get; set; }
}

/// <summary>Server feature: rewards for days on which a player signed in, for minutes played, and for hours of rest while
/// offline.</summary>
sealed class Attendance : Feature
{
    readonly Belongings _belongings = null!;
    readonly Missions _missions = null!;

    public const int DoubledRestPrice = 20;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_REST_REWARD>(PayRest);
        Loop.Every(OneMinute, CountMinute);
    }

    public override void DayTurned(Player player) => Attend(player);

    /// <summary>The event that makes the client show the weekly attendance window. It never ends here.</summary>
    public static SERVER_CAMPAIGN WeeklyEvent =>
        new()
        {
            campaign_id = 1,
            campaign_type = CAMPAIGN_TYPE.CAMPAIGN_WEEKLY_ATTENDANCE,
            title = "Weekly",
            date_from = (int)(Stamp - OneDay),
            date_until = int.MaxValue,
        };

    public override void ClockSetBack(Character hero) => hero.LastLogout = NoLater(hero.LastLogout);

    /// <summary>A hero returns to the world: adds the time that he was away to his rest, and starts the missions for a long
    /// absence.</summary>
    public void ComeBack(Character character)
    {
        var away = Rest(character);
        foreach (var row in MissionsFor(Merit.Return))
            if (away >= row.MissionObjectiveValue * OneDay)
                _missions.BeginAnew(character, row);
    }

    /// <summary>Adds the time since the hero was last online to his rest, and returns it.</summary>
    static long Rest(Character character)
    {
        var away = character.LastLogout > 0 ? Math.Max(0, Stamp - character.LastLogout) : 0;
        character.Rested = (int)Math.Min(OneDay, character.Rested + away);
        return away;
    }

    /// <summary>If the computer has slept while the hero was in the world, adds that time to his rest. The time of logout is otherwise
    /// renewed each minute. The caller must renew it now, or the sleep counts again.</summary>
    public static bool CountSleep(Player player)
    {
        if (player is Person || Stamp - player.Character!.LastLogout <= 10 * OneMinute)
            return false;
        Rest(player.Character);
        return true;
    }

    public override void Leaving(Player player) => CountSleep(player);

    IEnumerable<TData_Mission> MissionsFor(Merit merit) =>
        Tables.MissionTable.arrayData.Where(row => row.MissionObjectiveType == (int)merit);

    public void Attend(Player player)
    {
        var character = player.Character!;
        _missions.Reach(player, Merit.Level, character.Level);
        // The events can open right after signing in, before the next minute is counted.
        _missions.Reach(player, Merit.BeHere, 1);
        if (character.AttendedOn == DayOf(Stamp))
            return;
        character.AttendedOn = DayOf(Stamp);
        _missions.Achieve(player, Merit.Attend);
        // Only players who returned after a long absence have this mission.
        if (MissionsFor(Merit.Return).Any(row => character.Missions.ContainsKey(row.MissionID)))
            _missions.Achieve(player, Merit.Return);
    }

    void CountMinute()
    {
        foreach (var player in Playing.ToArray())
        {
            _missions.Achieve(player, Merit.PlayTime, amount: OneMinute);
            _missions.Reach(player, Merit.BeHere, 1);
            if (CountSleep(player))
                player.Tell(new PACKET_ACK_REST_REWARD { rest_seconds = player.Character!.Rested });
            // Keeps the time of logout current, so that played time never counts as rest, even after a crash.
            player.Character!.LastLogout = Stamp;
        }
    }

    /// <summary>Whether the current time is between two times of day, or between two dates.</summary>
    public static bool IsNow(string from, string until) =>
        TimeOnly.TryParse(from, CultureInfo.InvariantCulture, out var start)
        && TimeOnly.TryParse(until, CultureInfo.InvariantCulture, out var end)
        && from.Length <= "00:00:00".Length
            ? TimeOnly.FromDateTime(Clock).IsBetween(start, end)
            : (!DateTime.TryParse(from, CultureInfo.InvariantCulture, out var first) || first <= Clock)
                && (!DateTime.TryParse(until, CultureInfo.InvariantCulture, out var last) || Clock <= last);

    /// <summary>Gives the reward for rest: an amount for each full hour, and the best item for a rest of this length.</summary>
    void PayRest(Player player, PACKET_REQ_REST_REWARD request)
    {
        var character = player.Character!;
        var answer = new PACKET_ACK_REST_REWARD { result = Errors.NothingRested };
        var hours = character.Rested / OneHour;
        var times = request.taking_type == PACKET_REQ_REST_REWARD.TAKING_TYPE.DOUBLE ? 2 : 1;
        var ranks = Tables.RestRewardTable.arrayData;
        var rank = ranks.Length == 0 ? null : ranks[Math.Min((character.Level - 1) / 10, ranks.Length - 1)];
        if (hours > 0 && rank is not null)
        {
            List<Thing> gifts =
            [
                (rank.Reward1Type, rank.Reward1Amount * hours * times),
                (rank.Reward2Type, rank.Reward2Amount * hours * times),
                (
                    Tables
                        .RestRewardItemTable.arrayData.Where(row => row.CharacterRank == rank.CharacterRank && row.RestTime <= hours)
                        .MaxBy(row => row.RestTime)
                        ?.ItemReward
                        ?? 0,
                    times
                ),
            ];
            gifts.RemoveAll(gift => gift.Item == 0 || gift.Amount == 0);
            if (times > 1 && !_belongings.Pay(player, BlueTolen, DoubledRestPrice))
                answer.result = Errors.TooPoor;
            else
            {
                // The incomplete hour is kept for the next reward.
                character.Rested %= OneHour;
                _belongings.Give(player, gifts);
                (answer.result, answer.rest_seconds) = (0, character.Rested);
                answer.item_list.AddRange(gifts.Select(gift => new ITEM_AMOUNT { item_id = gift.Item, amount = gift.Amount }));
            }
        }
        player.Tell(answer);
    }
}

static partial class Errors
{
    public const int NothingRested = 132011;
}
