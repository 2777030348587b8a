/*
 * Turns experience beyond the highest normal level into mastery levels, whose points the player
 * spends on stats. Levels passes the experience to GainMastery, which raises the level and adds
 * points to MasteryPoints by category. SpendMastery moves points from there to MasteryStats, and
 * ForgetMastery moves them back. Strengthen turns the spent points into bonuses, so both have the
 * stats calculated again before they answer.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: mastery levels, which follow after the highest normal level. Each gives a point to spend on a stat.</summary>
sealed class Masteries : Feature
{
    readonly Stats _stats = null!;

    public override void Answers() => Routes.On<PACKET_REQ_MASTERY_STAT_UP>(SpendMastery);

    /// <summary>
    /// A request is carried out as a whole or not at all. The first loop only checks the wishes and
    /// adds up their cost for each category; nothing changes until all have passed.
    /// </summary>
    void SpendMastery(Player player, PACKET_REQ_MASTERY_STAT_UP request)
    {
        var answer = new PACKET_ACK_MASTERY_STAT_UP();
        var character = player.Character!;
        // The most points that one stat may hold at the hero's mastery level. Without a row for
        // the level it is 0, and every wish is refused.
        var most = Tables.PlayerCharacterMasteryLevelTable.TryGetData(character.MasteryLevel)?.MaxMasteryStatValue ?? 0;
        // A stat may be named only once, because each wish is checked alone against the limit:
        // with a limit of 10, two wishes of 6 would both pass and make 12. Sums are long so that
        // large values can't overflow and seem affordable.
        var (spent, asked) = (new Dictionary<int, long>(), new HashSet<STAT_TYPE>());
        foreach (var wish in request.stat_point_list)
        {
            if (
                Tables.MasteryStatTable.TryGetData((int)wish.stat_type) is not { } row
                || wish.value < 1
                || (long)character.MasteryStats.GetValueOrDefault((int)wish.stat_type) + wish.value > most
                || !asked.Add(wish.stat_type)
            )
                answer.result = Errors.CannotUse;
            else
                spent[row.MasteryStatCategoryType] = spent.GetValueOrDefault(row.MasteryStatCategoryType) + wish.value;
        }
        // An empty request is refused too. A category without an entry counts as 0 points.
        if (spent.Count == 0 || spent.Any(sum => sum.Value > character.MasteryPoints.GetValueOrDefault(sum.Key)))
            answer.result = Errors.CannotUse;
        if (answer.result == 0)
        {
            foreach (var wish in request.stat_point_list)
                character.MasteryStats[(int)wish.stat_type] = character.MasteryStats.GetValueOrDefault((int)wish.stat_type) + wish.value;
            // The entry surely exists and the sum fits an int, since the check above compared it
            // with the points that the hero has.
            foreach (var (category, sum) in spent)
                character.MasteryPoints[category] -= (int)sum;
            _stats.Calculate(player);
            answer.mastery_stat_point_list.AddRange(MasteryPointsOf(character));
            answer.mastery_stat_list.AddRange(MasteryStatsOf(character));
            answer.stat_info.AddRange(_stats.StatsOf(player));
        }
        player.Tell(answer);
    }

    /// <summary>Refunds all points. The client only changes the stats in the answer, so each is sent with 0.</summary>
    public void ForgetMastery(Player player)
    {
        var character = player.Character!;
        var answer = new PACKET_ACK_MASTERY_STAT_INIT();
        foreach (var (stat, value) in character.MasteryStats)
        {
            if (Tables.MasteryStatTable.TryGetData(stat) is { } row)
                character.MasteryPoints[row.MasteryStatCategoryType] =
                    character.MasteryPoints.GetValueOrDefault(row.MasteryStatCategoryType) + value;
            answer.mastery_stat_list.Add(Stats.InfoOf((STAT_TYPE)stat, 0));
        }
        // Cleared only after the loop has read the values, but before the stats are calculated, or
        // the old bonuses would still count.
        character.MasteryStats.Clear();
        _stats.Calculate(player);
        answer.mastery_stat_point_list.AddRange(MasteryPointsOf(character));
        answer.stat_info.AddRange(_stats.StatsOf(player));
        player.Tell(answer);
    }

    /// <summary>
    /// False once the table has no row for the next level. Levels uses this to decide whether a
    /// hero at the highest level can still gain anything.
    /// </summary>
    public bool MayLearn(Character character) => Tables.PlayerCharacterMasteryLevelTable.IsValidData(character.MasteryLevel + 1);

    /// <summary>Adds mastery experience, which a hero gains from the highest level on.</summary>
    public void GainMastery(Character character, long gained)
    {
        // Sends nothing to the client; Levels.GainExperience tells it the new grade and points
        // afterwards.
        character.MasteryExperience += gained;
        // One gain can bring several levels: if the next two cost 100 and 150, a gain of 300 from
        // zero brings both and leaves 50. The cost is in the row of the current level, but the
        // points come from the row of the level reached.
        while (
            Tables.PlayerCharacterMasteryLevelTable.TryGetData(character.MasteryLevel) is { RequireExp: > 0 } row
            && character.MasteryExperience >= row.RequireExp
            && Tables.PlayerCharacterMasteryLevelTable.TryGetData(character.MasteryLevel + 1) is { } next
        )
        {
            character.MasteryExperience -= row.RequireExp;
            character.MasteryLevel++;
            character.MasteryPoints[next.RewardMasteryStatPointType] =
                character.MasteryPoints.GetValueOrDefault(next.RewardMasteryStatPointType) + next.RewardMasteryStatPointValue;
        }
        // At the last level experience can't be exchanged any more, so it stops at that level's
        // RequireExp: with 500 there, 800 becomes 500.
        if (
            !Tables.PlayerCharacterMasteryLevelTable.IsValidData(character.MasteryLevel + 1)
            && Tables.PlayerCharacterMasteryLevelTable.TryGetData(character.MasteryLevel) is { } last
        )
            character.MasteryExperience = Math.Min(character.MasteryExperience, last.RequireExp);
    }

    /// <summary>
    /// A category whose points are all spent keeps its entry, so the client is told 0 for it.
    /// </summary>
    public static IEnumerable<MASTERY_STAT_POINT> MasteryPointsOf(Character character) =>
        character.MasteryPoints.Select(points => new MASTERY_STAT_POINT
        {
            category = (MASTERY_STAT_POINT.POINT_CATEGORY)points.Key,
            value = points.Value,
        });

    static IEnumerable<STAT_INFO> MasteryStatsOf(Character character) =>
        character.MasteryStats.Select(stat => Stats.InfoOf((STAT_TYPE)stat.Key, stat.Value));

    /// <summary>Each point is worth the same battle power, so its bonus depends on the stat's weight. The client shows the same
    /// numbers.</summary>
    public override void Strengthen(Character character, Strength sum)
    {
        // The bonus of one point is rounded before it is multiplied. With a weight of 4, 10 / 4 =
        // 2.5 is rounded to the even 2, so 5 points give 10 and not 12.5. Stats without a positive
        // weight get nothing, which also avoids a division by zero.
        const float PowerPerPoint = 10;
        foreach (var (stat, value) in character.MasteryStats)
            if (Tables.CharacterStatTypeTable.TryGetData(stat) is { PowerWeight: > 0 } row)
                sum.Add(stat, value * MathF.Round(PowerPerPoint / row.PowerWeight));
    }

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot)
    {
        snapshot.mastery_stat_point_list.AddRange(MasteryPointsOf(player.Character!));
        snapshot.mastery_stat_list.AddRange(MasteryStatsOf(player.Character!));
    }
}

public sealed partial class Character
{
    public int MasteryLevel { get; set; }
    /// <summary>
    /// Counts from the current mastery level on, not in total, as GainMastery subtracts the cost of
    /// each level.
    /// </summary>
    public long MasteryExperience { get; set; }

    /// <summary>Unspent points by category. Below: spent points by stat.</summary>
    public Dictionary<int, int> MasteryPoints { get; set; } = [];
    /// <summary>
    /// The keys are STAT_TYPE values as numbers. SpendMastery keeps each value within the limit of
    /// the hero's mastery level.
    /// </summary>
    public Dictionary<int, int> MasteryStats { get; set; } = [];
}
