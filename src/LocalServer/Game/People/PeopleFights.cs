using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: bots and attacks between heroes. There are renegades with a bounty, bots who hunt them, and bots who defend
/// themselves.</summary>
sealed class PeopleFights : Feature
{
    readonly Movement _movement = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Strikes _strikes = null!;

    const float SeesPrey = 10,
        StrikesBackWithin = 30;
    const int FairPrey = 3,
        OutlawsInChannel = 2;
    const double OutlawBackAfter = 600;

    public static bool IsOutlaw(Person person) => person.Row is { Trade: Trade.Renegade, Zone: not Characters.FirstZone };

    public override void Answers() =>
        _people.Deeds.Add(
            new(
                0.15,
                person => person.Row.Trade == Trade.Hunter && Quarry(person) is not null,
                person =>
                {
                    var quarry = Quarry(person)!;
                    person.Task = () =>
                    {
                        // Leave the renegade to players who have come since.
                        if (!_strikes.AreFoes(person, quarry) || quarry is Person && _peopleDays.IsHeroesOwn(person, quarry.Position))
                        {
                            PeopleDays.Halt(person);
                            _strikes.EndAttacks(person);
                            return false;
                        }
                        _peopleDays.Assail(person, quarry);
                        return true;
                    };
                }
            )
        );

    /// <summary>Bots who enter a channel: a few renegades each, then others until all places are taken.</summary>
    public List<Person> SettlersOf((int Zone, long Channel) home, int places)
    {
        var waiting = _people.All.FindAll(person => person.Character is null && person.Row.Zone == home.Zone);
        return [.. waiting.Where(IsOutlaw).Take(OutlawsInChannel).Concat(waiting.Where(static person => !IsOutlaw(person))).Take(places)];
    }

    /// <summary>Sets the bots' PK modes. Only the first renegade attacks players unprovoked.</summary>
    public void ChooseSides()
    {
        var worst = _people.All.Find(IsOutlaw);
        foreach (var person in _people.All)
        {
            person.Self.PkMode =
                person == worst ? PK_MODE_TYPE.PK_MODE_HOSTILE
                : person.Row.Trade == Trade.Hunter ? PK_MODE_TYPE.PK_MODE_LAWFUL
                : PK_MODE_TYPE.PK_MODE_DEFENCE;
            if (IsOutlaw(person))
                SetPrice(person);
        }
    }

    void SetPrice(Person outlaw)
    {
        outlaw.Self.Bounty = 10 * (1 + Random.Next(6));
        outlaw.Self.PkPoints = Math.Min(outlaw.Self.PkPoints, -100 - outlaw.Self.Bounty);
    }

    /// <summary>The nearest hero to fight back against. The first renegade also attacks players who come near, unless their level is too
    /// low.</summary>
    public Player? FoeOf(Person person)
    {
        var worst = person.Self.PkMode == PK_MODE_TYPE.PK_MODE_HOSTILE;
        if (!worst && person.Recent.Attackers.Count == 0)
            return null;
        Player? nearest = null;
        var distance = StrikesBackWithin;
        foreach (var other in person.Zone!.Players)
            if (
                Geometry.Flat(person.Position, _movement.PlaceOf(other)) is var away
                && away < distance
                && (
                    person.Recent.Attackers.ContainsKey(other.Character!.Id)
                    || worst && other is not Person && away < SeesPrey && other.Character.Level >= person.Self.Level - FairPrey
                )
                && _strikes.AreFoes(person, other)
            )
                (nearest, distance) = (other, away);
        return nearest;
    }

    /// <summary>Somebody with a bounty on him for a bounty hunter to attack: a player, unless his level is too low, or a bot with no player
    /// near him.</summary>
    Player? Quarry(Person hunter) =>
        hunter
            .Zone!.Players.Where(other =>
                other.Character!.Bounty > 0
                && _strikes.AreFoes(hunter, other)
                && (
                    other is Person
                        ? !_peopleDays.IsHeroesOwn(hunter, other.Position)
                        : other.Character.Level >= hunter.Self.Level - FairPrey
                )
            )
            .MinBy(static other => other is Person);

    /// <summary>The player who is fighting this hero, if that is a wanted bot.</summary>
    public static Player? HunterOf(Player fallen) =>
        fallen is Person { Zone: { Run: null } zone, Self: { Bounty: > 0 } self }
            ? zone.Players.Find(player =>
                player is not Person
                && (fallen.Recent.Attackers.ContainsKey(player.Character!.Id) || player.Recent.Attackers.ContainsKey(self.Id))
            )
            : null;

    /// <summary>A renegade killed by a hero leaves the world for a while and returns with a new bounty.</summary>
    public void Banish(Person outlaw)
    {
        var home = outlaw.Home;
        Loop.After(8, () => Server.Leave(outlaw));
        Loop.After(
            OutlawBackAfter,
            () =>
            {
                SetPrice(outlaw);
                if (outlaw.Character is null)
                    _people.Come(outlaw, home);
            }
        );
    }
}
