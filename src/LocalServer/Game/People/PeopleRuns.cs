using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: bots in dungeon runs and contests. They fill the places that no player takes, and fight until the
/// end.</summary>
sealed class PeopleRuns : Feature
{
    readonly Dungeons _dungeons = null!;
    readonly GuildFields _guildFields = null!;
    readonly Matching _matching = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;

    /// <summary>Bots who can join a group, those closest in strength first.</summary>
    public IEnumerable<Player> Volunteers(List<Player> with, TData_ZoneInstanceDifficulty row) =>
        MostEvenFirst(
            _people.All.Where(person =>
                person.Character is not null
                && person.Row.Trade != Trade.Grump
                && _parties.PartyOf(person) is null
                && !_matching.Votes.Exists(vote => vote.Asked.Contains(person.Self.Id))
                && _dungeons.MayEnter(person, row.ZoneID, row.DungeonDifficultyType) == 0
            ),
            with,
            Tables.ZoneInstanceTable.TryGetData(row.ZoneID) is { InstanceType: InstanceKind.BattleField } ? BattleFields.WorthOfHeroes : 1
        );

    /// <summary>Bots of about the same level as these heroes, those closest in battle power first.</summary>
    public static IEnumerable<Person> MostEvenFirst(IEnumerable<Person> people, IReadOnlyCollection<Player> heroes, float worth = 1)
    {
        const int aboutAsHigh = 4;
        var (level, power) = (heroes.Average(static hero => hero.Character!.Level), heroes.Average(PowerOf) * worth);
        return people
            .OrderBy(person => (int)Math.Abs(person.Self.Level - level) / aboutAsHigh)
            .ThenBy(person => Math.Abs(PowerOf(person) - power));

        static float PowerOf(Player player) => player.Stats[STAT_TYPE.BattlePower];
    }

    /// <summary>One step of a bot in a run; false once he is out of it.</summary>
    public bool FightOn(Person person)
    {
        if (person.Zone is not { Run: { } run } zone)
            return false;
        var foe =
            run.Status != DUNGEON_STATUS.DUNGEON_STATUS_WORK ? null
            : run.Match is not null || Rings.IsRing(run) || run.Kind.InstanceType == InstanceKind.BattleField
                ? _guildFields.NearestFoe(person, zone)
            : zone.Monsters.FindAll(static monster => !monster.Dead).MinBy(monster => Geometry.Flat(monster.Position, person.Position));
        if (foe is null)
            PeopleDays.Halt(person);
        else
            _peopleDays.Assail(person, foe);
        return true;
    }
}
