using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Whether a bot has already asked this hero for friendship.</summary>
    public bool Courted { get; set; }
}

public sealed partial class Recent
{
    /// <summary>How often village bots have met the hero since the server started.</summary>
    public int MetInVillage;

    /// <summary>When a bot last invited the hero because he was looking for a party.</summary>
    public double InvitedAt = double.NegativeInfinity;
}

public sealed partial class Person
{
    /// <summary>Since when the bot has been in a party with a player, and whether he has asked one of them for friendship.</summary>
    public double JoinedAt = double.PositiveInfinity;
    public bool Asked;

    /// <summary>Since when the bot has led a party with a player in it: one that was handed to him, or his own one for a dungeon.</summary>
    public double LeadsSince = double.PositiveInfinity;

    /// <summary>When the bot noticed that his leader has left through a portal.</summary>
    public double LeftBehindAt = double.PositiveInfinity;
}

/// <summary>Server feature: bots in parties. Some lead a party of their own, others join a player's and fight beside him.</summary>
sealed class PeopleParties : Feature
{
    readonly Dungeons _dungeons = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly Guilds _guilds = null!;
    readonly Movement _movement = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Zones _zones = null!;

    const float AtHisSide = 6,
        Hurries = 12,
        HisFight = 30,
        SideBySide = 2.8f;
    public const double KeepCompanyEvery = 10,
        Stays = 1800,
        KnowsHimAfter = 300,
        FollowsAfter = 2,
        LeadsFor = 20,
        AsksAgainAfter = 180;
    const int QuestsOfAnOldHand = 3,
        WorthAsking = 5,
        KnownFace = 6;

    /// <summary>Keeps up the bots' parties, so that players always find some, and sends players invitations and friend requests.</summary>
    public void KeepCompany()
    {
        foreach (var plan in _people.Inhabitants.Parties)
        {
            if (Online(plan.Leader) is not Person leader)
                continue;
            if (_parties.PartyOf(leader) is { } left && PlayerIn(left) is null && !IsAsPlanned(left, plan))
                // A player has led this party, perhaps with other settings, and has left it.
                foreach (var member in left.Members.Select(Online).OfType<Player>().ToList())
                    _parties.LeaveParty(member, kicked: false);
            if (_parties.LedBy(leader) is { } own)
                SetOut(leader, own);
            if (_parties.PartyOf(leader) is not null)
                continue;
            _people.Do(
                leader,
                new PACKET_REQ_CREATE_PARTY
                {
                    party_option = new() { match_id = plan.Purpose, require_power = plan.Power },
                }
            );
            if (_parties.PartyOf(leader) is { } party)
                foreach (var member in plan.Members)
                    if (Online(member) is Person fellow && _parties.PartyOf(fellow) is null && !_parties.IsFull(party))
                        _parties.Join(party, fellow);
        }
        foreach (var hero in Playing.ToList())
            if (
                hero is not Person and { Zone: { } zone, Character: { Courted: false } character }
                && character.CompletedQuests.Count >= QuestsOfAnOldHand
                && zone.Players.Find(other => other is Person { Row.Trade: Trade.Stroller }) is Person neighbour
            )
                Court(neighbour, character);
        foreach (var hero in Playing.ToList())
            if (
                hero is not Person and { Zone.Id: Characters.FirstZone, Sees: true, Dead: false, Character.Level: >= WorthAsking }
                && Now - hero.Recent.FoughtAt > KeepCompanyEvery
                && ++hero.Recent.MetInVillage == KnownFace
            )
                AskAlong(hero);
        // A player who is looking for a party gets a new invitation some time after the last one.
        foreach (var hero in Playing.ToList())
            if (
                hero is not Person and { Seeks: not null, Sees: true, Dead: false }
                && !hero.Invitations.Values.Any(invitation => invitation.Until > Now)
                && Now - hero.Recent.InvitedAt > AsksAgainAfter
                && InviteAlong(hero) is not null
            )
                hero.Recent.InvitedAt = Now;
    }

    Player? PlayerIn(Party party) => party.Members.Select(Online).FirstOrDefault(static member => member is not null and not Person);

    static bool IsAsPlanned(Party party, StandingParty plan) =>
        party.Members[0] == plan.Leader
        && (party.Option.match_id, party.Option.require_power, party.Option.access_type)
            == (plan.Purpose, plan.Power, PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC);

    /// <summary>A bot who leads a party for a dungeon soon asks the player who joined to enter it. If that would cost the player something, or
    /// he can't enter yet, the bot hands him the lead, so that he can decide himself.</summary>
    void SetOut(Person leader, Party party)
    {
        var hero = PlayerIn(party);
        if (
            hero is null
            || Tables.PartyPurposeSetTable.TryGetData(party.Option.match_id) is not { InstanceType: InstanceKind.Dungeon, ZoneID: var zone }
        )
        {
            leader.LeadsSince = double.PositiveInfinity;
            return;
        }
        if (double.IsPositiveInfinity(leader.LeadsSince))
            leader.LeadsSince = Now;
        if (Now - leader.LeadsSince < LeadsFor || !hero.MaySetOff || hero.Zone is { Passes: true })
            return;
        var rows =
            _dungeons.RecordOf(hero.Character!, zone).Free < Tables.ZoneInstanceTable.TryGetData(zone)!.DailyFreeEnterCount
                ? Tables
                    .ZoneInstanceDifficultyTable.TryGetDataListById(zone)
                    ?.FindAll(row =>
                        row.MaxPlayer >= party.Members.Count
                        && row.RecommendBattlePower <= hero.Stats[STAT_TYPE.BattlePower]
                        && _dungeons.MayEnter(hero, zone, row.DungeonDifficultyType) == 0
                    )
                : null;
        if (rows is not { Count: > 0 })
        {
            HandBackTheLead(leader, hero);
            // From now on the bots are the player's company, which leaves after a while.
            if (_parties.LedBy(hero) is not null)
                foreach (var person in party.Members.Select(Online).OfType<Person>())
                    person.JoinedAt = Now;
            return;
        }
        if (
            rows.FindLast(row =>
                party.Members.TrueForAll(id => Online(id) is { } member && _dungeons.MayEnter(member, zone, row.DungeonDifficultyType) == 0)
            )
            is not { } row
        )
            return;
        leader.LeadsSince = Now + AsksAgainAfter;
        _people.Do(
            leader,
            new PACKET_REQ_QUICK_JOIN_DUNGEON
            {
                dungeon_option = new() { zone_id = zone, zone_parameter = row.DungeonDifficultyType },
            }
        );
    }

    /// <summary>One bot invites the player into a party, another one into a guild.</summary>
    void AskAlong(Player hero)
    {
        var (self, host) = (hero.Character!, InviteAlong(hero));
        var recruiter = Around(hero)
            .Find(person =>
                person != host
                && _guildOffice.Holding(person, Right.GUILD_MEMBER_GRADE_AUTHORIZE_INVITE, out var guild) == 0
                && !_guilds.IsFull(guild)
                && guild.guild_join_requirement_info is var asks
                && asks.min_level <= self.Level
                && asks.min_power == 0
            );
        if (recruiter is not null && _guilds.GuildOf(hero) is null)
            _people.Do(recruiter, new PACKET_REQ_INVITE_GUILD { char_name = self.Name });
    }

    static List<Person> Around(Player hero) => hero.Zone?.Players.OfType<Person>().Where(static person => !person.Dead).ToList() ?? [];

    /// <summary>Whether the bot's level is high enough for every party dungeon that the player's level opens to him. Otherwise he would keep
    /// the whole party out.</summary>
    public bool CanKeepUp(Person person, Player hero) =>
        !Array.Exists(
            Tables.ZoneInstanceDifficultyTable.arrayData,
            row => row.IsPartyJoinable != 0 && row.MinEnterLevel <= hero.Character!.Level && row.MinEnterLevel > person.Self.Level
        );

    /// <summary>The free bot whose level is nearest invites the player into a party.</summary>
    Person? InviteAlong(Player hero)
    {
        var host = Around(hero)
            .Where(person =>
                person.Row.Trade == Trade.Stroller
                && _parties.PartyOf(person) is null
                && !hero.Character!.Blocked.ContainsKey(person.Self.Id)
                && CanKeepUp(person, hero)
            )
            .MinBy(person => Math.Abs(person.Self.Level - hero.Character!.Level));
        if (host is not null && _parties.PartyOf(hero) is null)
            _people.Do(host, new PACKET_REQ_INVITE_PARTY { target_char_name = hero.Character!.Name });
        return host;
    }

    void Court(Person person, Character hero)
    {
        hero.Courted = true;
        _people.Do(person, new PACKET_REQ_ASK_FRIEND { char_id = hero.Id });
    }

    public bool HasPlan(Person person) =>
        _people.Inhabitants.Parties.Exists(plan => plan.Leader == person.Self.Id || plan.Members.Contains(person.Self.Id));

    /// <summary>One step of a bot who follows his party's leader. False if he has nobody to follow.</summary>
    public bool Accompany(Zone zone, Person person)
    {
        // In a duel the bot fights on, wherever his party's leader is.
        if (zone.Run is { } ring && Rings.IsRing(ring))
            return false;
        if (_parties.PartyOf(person) is not { } party)
        {
            (person.JoinedAt, person.Asked) = (double.PositiveInfinity, false);
            return false;
        }
        var hero = PlayerIn(party);
        if (hero is null)
        {
            person.JoinedAt = double.PositiveInfinity;
            if (!HasPlan(person))
                _parties.LeaveParty(person, kicked: false);
        }
        else if (double.IsPositiveInfinity(person.JoinedAt))
            person.JoinedAt = Now;
        else if ((!HasPlan(person) || _parties.LedBy(hero) is not null) && Now - person.JoinedAt > Stays && !_parties.IsPartyInstance(zone))
        {
            _parties.LeaveParty(person, kicked: false);
            return false;
        }
        else if (!person.Asked && Now - person.JoinedAt > KnowsHimAfter)
        {
            person.Asked = true;
            if (!person.Self.Friends.ContainsKey(hero.Character!.Id))
                _people.Do(person, new PACKET_REQ_ASK_FRIEND { char_id = hero.Character.Id });
        }
        if (party.Members.Count == 0 || Online(party.Members[0]) is not { } leader)
            return false;
        if (leader == person)
        {
            if (hero is not null && !HasPlan(person))
                HandBackTheLead(person, hero);
            return false;
        }
        person.LeadsSince = double.PositiveInfinity;
        if (leader.Zone != zone)
        {
            // Players are still in this run, so the bot fights on there.
            if (zone.IsWatched && zone.Run?.Of(person) is not null)
                return false;
            FollowThroughGate(person, leader);
            return true;
        }
        person.LeftBehindAt = double.PositiveInfinity;
        if (person.Task is not null)
            return false;
        if (
            Now - leader.Recent.FoughtAt < 4
            && zone
                .Monsters.Where(monster => !monster.Dead && (monster.HurtBy(leader) > 0 || monster.Target == leader))
                .MinBy(monster => Geometry.Flat(monster.Position, leader.Position))
                is { } foe
            && IsBeside(foe)
        )
        {
            // The fight ends when the leader is no longer near, for instance because he died and revived elsewhere.
            person.Task = () => IsBeside(foe) && _peopleDays.Fight(person, foe);
            return true;
        }
        var place = _movement.PlaceOf(leader);
        var away = Geometry.Flat(person.Position, place);
        if (away <= AtHisSide)
            return true;
        if (!person.Walking || Geometry.Flat(person.Way.Last(), place) > AtHisSide)
            _peopleDays.GoTo(
                person,
                _peopleDays.Beside(zone, place + ToTheSide(place - person.Position), 1),
                away > Hurries ? 8 : _peopleDays.PaceOf(person)
            );
        return true;

        // Bots walk beside their leader, since one right behind him would hide him from the camera. Two bots take different sides.
        Vector3 ToTheSide(Vector3 way) =>
            Vector3.Normalize(new Vector3(-way.Z, 0, way.X)) * (person.Self.Id % 2 == 0 ? SideBySide : -SideBySide);

        bool IsBeside(Monster foe) => Geometry.Flat(foe.Position, leader.Position) < HisFight;
    }

    /// <summary>Hands the party's leadership back to the player after a while, as the bot has nowhere to lead it.</summary>
    void HandBackTheLead(Person person, Player hero)
    {
        if (double.IsPositiveInfinity(person.LeadsSince))
            person.LeadsSince = Now;
        else if (Now - person.LeadsSince > LeadsFor)
            _people.Do(person, new PACKET_REQ_CHANGE_PARTY_LEADER { target_char_id = hero.Character!.Id });
    }

    void FollowThroughGate(Person person, Player leader)
    {
        if (leader is not { Zone: { } there, Sees: true } || there.Passes && there.Run?.Of(person) is null)
            return;
        if (double.IsPositiveInfinity(person.LeftBehindAt))
            person.LeftBehindAt = Now;
        if (Now - person.LeftBehindAt < FollowsAfter)
            return;
        person.LeftBehindAt = double.PositiveInfinity;
        person.Way.Clear();
        person.Task = null;
        _zones.MoveTo(person, there, there.Ways.Free(_zones.Near(leader.Position, 3)));
    }

    /// <summary>Makes party bots follow their leader to another zone. Bots in a zone without players aren't updated there, so this runs for
    /// all.</summary>
    public void FollowHeroes()
    {
        foreach (var party in _parties.All.ToList())
            if (Online(party.Members[0]) is { Zone: { } there } leader and not Person)
                foreach (var member in party.Members.ToList())
                    if (Online(member) is Person { Zone: { IsWatched: false } } person && person.Zone != there)
                        FollowThroughGate(person, leader);
    }
}
