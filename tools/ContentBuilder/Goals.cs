using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.ContentBuilder;

/// <summary>Checks that a hero can reach the goals of missions.</summary>
public static class Goals
{
    /// <summary>Missions that ask for more story quests than one hero can do. Where several quests share a position in a chapter, a hero
    /// does only one of them.</summary>
    public static IEnumerable<(string Table, string What)> OutOfReach(GameTables tables)
    {
        var most = tables
            .ChapterMainQuestTable.arrayData.GroupBy(static row => row.ClassID)
            .Select(static story => story.DistinctBy(static row => (row.ChapterID, row.Order)).Count())
            .DefaultIfEmpty(0)
            .Max();
        foreach (var mission in tables.MissionTable.arrayData)
            if (
                mission.MissionObjectiveType == (int)Merit.MainQuest
                && (tables.MissionPhaseTable.TryGetDataListById(mission.MissionID) ?? [])
                    .Select(static phase => (long)phase.ObjectiveValue)
                    .Append(mission.MissionObjectiveValue)
                    .Max()
                    is var asked
                && asked > most
            )
                yield return ("Mission", $"{mission.MissionID} asks for {asked} story quests, but a hero can do at most {most}");
    }
}
