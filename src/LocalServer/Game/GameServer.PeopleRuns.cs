using Vandor.GameData;

namespace Vandor.LocalServer;

// The server's people in dungeons: they take the places that nobody else wants, and fight until it is over.
public sealed partial class GameServer
{
    /// <summary>Those who would come along, the ones of his strength first.</summary>
    IEnumerable<Player> Volunteers(List<Player> with, TData_ZoneInstanceDifficulty row)
    {
        var level = with.Average(static player => player.Character!.Level);
        return _people
            .Where(person =>
                person.Character is not null
                && person.Row.Trade != Trade.Grump
                && PartyOf(person) is null
                && !_votes.Exists(vote => vote.Asked.Contains(person.Self.Id))
                && MayEnter(person, row.ZoneID, row.DungeonDifficultyType) == 0
            )
            .OrderBy(person => Math.Abs(person.Self.Level - level));
    }

    /// <summary>One step of a run; false once he is out of it.</summary>
    bool FightOn(Person person)
    {
        if (person.Zone is not { Run: { } run } zone)
            return false;
        var foe =
            run.Status != DUNGEON_STATUS.DUNGEON_STATUS_WORK ? null
            : run.Match is not null ? NearestFoe(person, zone)
            : IsRing(run) || run.Kind.InstanceType == InstanceBattleField
                ? zone.Players.FindAll(other => AreFoes(person, other)).MinBy(other => Geometry.Flat(other.Position, person.Position))
            : (Creature?)
                zone.Monsters.FindAll(static monster => !monster.Dead).MinBy(monster => Geometry.Flat(monster.Position, person.Position));
        if (foe is null)
            Halt(person);
        else
            Assail(person, foe);
        return true;
    }
}
