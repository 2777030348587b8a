namespace Vandor.ContentBuilder;

// Rewards for the steps of quests.
public static partial class Tables
{
    /// <summary>Part of a quest's experience and gold that its steps bring. The rest comes with the quest's completion.</summary>
    const double ShareOfSteps = 0.3;

    /// <summary>Takes a part of the experience and gold of each quest and divides it equally among its steps.</summary>
    static void RewardSteps(Dictionary<string, List<Source>> sources)
    {
        string[] columns = ["RewardExp", "RewardGold"];
        var objectives = sources.GetValueOrDefault("QuestObjective", []);
        var steps = objectives.SelectMany(static part => part.Rows).CountBy(static row => row.Cells[0]).ToDictionary();
        var rewards = new Dictionary<string, string[]>();
        foreach (var part in sources.GetValueOrDefault("Quest", []))
        foreach (var (_, cells) in part.Rows)
            if (steps.TryGetValue(cells[0], out var count))
                rewards[cells[0]] = [.. columns.Select(column => Share(cells, Array.IndexOf(part.Columns, column), count))];
        for (var i = 0; i < objectives.Count; i++)
            objectives[i] = objectives[i] with
            {
                Columns = [.. objectives[i].Columns, .. columns],
                Rows = objectives[i]
                    .Rows.ConvertAll(row => (row.Line, (string[])[.. row.Cells, .. rewards.GetValueOrDefault(row.Cells[0], ["", ""])])),
            };

        // Numbers that can't be read are reported later.
        static string Share(string[] cells, int column, int steps)
        {
            if (column < 0 || !int.TryParse(cells[column], out var sum))
                return "";
            var each = 5 * (int)Math.Round(sum * ShareOfSteps / steps / 5);
            cells[column] = (sum - each * steps).ToString();
            return each.ToString();
        }
    }
}
