using System.Text;
using Vandor.GameData;

namespace Vandor.LocalServer;

// A feature adds behaviour of bots in its own Answers method:
//
//     _people.Deeds.Add(new Deed(0.3, person => person.Row.Trade == Trade.Renegade && ..., person => _people.Do(person, new PACKET_REQ_INVITE_DUEL { ... })));
//     _people.Answer<PACKET_ACK_SUGGEST_DUEL>((person, told) => person.Row.Trade == Trade.Gatherer ? null : () => _people.Do(person, new PACKET_REQ_ACCEPT_DUEL { ... }));
//
// The first is an action that a bot does now and then of his own accord. The second is a bot's reaction to a packet, which happens some
// seconds later; null for no reaction. Do sends a request that is handled like a player's, with all rules.

/// <summary>Server feature: the bots, who they are and how they enter and leave the world. Their everyday behaviour is in <see
/// cref="PeopleDays"/>.</summary>
sealed class People : Feature
{
    readonly Arena _arena = null!;
    readonly Characters _characters = null!;
    readonly Counts _counts = null!;
    readonly Friends _friends = null!;
    readonly GuildFolk _guildFolk = null!;
    readonly Guilds _guilds = null!;
    readonly Parties _parties = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly PeopleFights _peopleFights = null!;
    readonly PeopleGear _peopleGear = null!;

    const double ComesEvery = 300;

    public readonly List<Person> All = [];
    public readonly Dictionary<long, Character> Selves = [];
    public readonly List<Deed> Deeds = [];
    readonly Dictionary<Type, Func<Person, Record, Action?>> _answers = [];
    public Inhabitants Inhabitants = new();
    long _bagsFilledOn;

    /// <summary>Number of bots in each channel. Bots without a place are offline.</summary>
    static readonly ((int Zone, long Channel) Home, int Places)[] Homes =
    [
        ((10, 0), 24),
        ((10, 1), 2),
        ((10, 2), 2),
        ((20, 0), 14),
        ((20, 1), 2),
        ((20, 2), 2),
        ((210, 0), 2),
        ((211, 0), 2),
        ((290, 0), 1),
        ((300, 0), 3),
    ];

    /// <summary>All heroes of players and bots, online or not.</summary>
    public IEnumerable<Character> Everybody => Accounts.Characters.Where(static character => character.Deleted == 0).Concat(Selves.Values);

    /// <summary>Sends a request of a bot. It is handled like a player's.</summary>
    public void Do<T>(Player person, T request)
        where T : Record => Routes.Do(person, request);

    public void Answer<T>(Func<Person, T, Action?> answer)
        where T : Record => _answers[typeof(T)] = (person, told) => answer(person, (T)told);

    public void Hear(Person person, Record told)
    {
        if (!_answers.TryGetValue(told.GetType(), out var answer) || answer(person, told) is not { } does)
            return;
        Loop.After(
            2 + Random.NextDouble() * 4,
            () =>
            {
                if (person.Character is not null)
                    Mind(person, does);
            }
        );
    }

    /// <summary>Runs an action of a bot. If it causes an error, only this bot pauses for a minute.</summary>
    void Mind(Person person, Action does)
    {
        try
        {
            does();
        }
        catch (Exception error)
        {
            Faint(person, error);
        }
    }

    public void Faint(Person person, Exception error)
    {
        Log.Error($"[server] the bot {person.Row.Name} failed and pauses for a minute", error);
        person.Task = null;
        person.Way.Clear();
        person.ThinksAt = Now + 60;
    }

    // ---- Entering the world

    public void Settle()
    {
        if (Options.People <= 0 || Server.File("people") is not { } file)
            return;
        Inhabitants = Inhabitants.Read(Encoding.UTF8.GetString(file), (line, what) => Log.Error($"people.txt({line}): {what}"));
        var spares = new Queue<string>(Inhabitants.Spares);
        foreach (var row in Inhabitants.People.Take(Options.People))
        {
            if (Tables.ClassTable.TryGetData(row.Class) is null)
                continue;
            var self = Accounts.People.GetValueOrDefault(row.Id) ?? new Character { Created = Stamp };
            (self.Id, self.Class, self.Head, self.Level) = (row.Id, row.Class, row.Head, row.Level);
            if (self.Name.Length == 0 || !IsKnown(row.Id))
                self.Name = row.Name;
            self.LastLogout = Math.Max(self.LastLogout, self.Created);
            while (IsNameTaken(self.Name) && spares.TryDequeue(out var spare))
                self.Name = spare;
            Outfit(self, row);
            Selves[self.Id] = self;
            _counts.TurnFor(self);
            All.Add(new Person(row, self, Hear));
        }
        // Both friends have an entry for each other, but only the player's is saved. The bot's is restored from it.
        foreach (var self in Selves.Values)
            self.Friends.Clear();
        foreach (var hero in Accounts.Characters)
        foreach (var (id, state) in hero.Friends)
            if (Selves.TryGetValue(id, out var self) && hero.Deleted == 0)
                self.Friends[hero.Id] = state switch
                {
                    FRIEND_INFO.FRIEND_STATE.ASK => FRIEND_INFO.FRIEND_STATE.ANSWER,
                    FRIEND_INFO.FRIEND_STATE.ANSWER => FRIEND_INFO.FRIEND_STATE.ASK,
                    _ => state,
                };
        _peopleFights.ChooseSides();
        _arena.SeedArena();
        foreach (var (home, places) in Homes)
        foreach (var person in _peopleFights.SettlersOf(home, places))
            Come(person, home);
        _bagsFilledOn = Stamp / 86400;
        _guildFolk.FoundFolkGuilds();
        Loop.Every(ComesEvery, Change);
        Loop.Every(60, KeepPeople);
        Loop.Every(60, FillBags);
    }

    /// <summary>Refills the bots' bags once a day.</summary>
    void FillBags()
    {
        if (_bagsFilledOn == Stamp / 86400)
            return;
        _bagsFilledOn = Stamp / 86400;
        foreach (var person in All)
            Outfit(person.Self, person.Row);
    }

    /// <summary>Whether a name is taken. A deleted hero's name is free at once, so that a player who deletes his hero to try another class
    /// can use the name again.</summary>
    public bool IsNameTaken(string name) => Everybody.Any(other => Names.AreAlike(other.Name, name));

    /// <summary>Whether a player has this bot among his friends or in his guild. The bot then keeps his name.</summary>
    public bool IsKnown(long id)
    {
        var fellows = _guilds.GuildOf(id)?.guild_member_info_list ?? [];
        return Accounts.Characters.Any(hero => hero.Friends.ContainsKey(id) || fellows.Exists(member => member.char_id == hero.Id));
    }

    public void Come(Person person, (int Zone, long Channel) home)
    {
        person.Home = home;
        var zone = ZoneOf(home.Zone, home.Channel);
        (person.Self.Zone, person.Self.Recent.Channel, person.Self.Health, person.Self.Mana) = (home.Zone, home.Channel, 0, 0);
        _characters.Place(person, person.Self, zone);
        _peopleDays.PutOnHisRound(person);
        Do(person, new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        _friends.TellPresence(person.Self);
        _friends.BringGifts(person.Self);
        // Friend requests that arrived while the bot was offline.
        foreach (var (id, state) in person.Self.Friends)
            if (state == FRIEND_INFO.FRIEND_STATE.ANSWER && _friends.FriendOf(person.Self, id) is { } asked)
                person.Tell(new PACKET_ACK_FRIEND_INFO { friend_info = asked });
    }

    /// <summary>Replaces one bot by another, so that players don't always meet the same ones. Bots in a raid or war stay.</summary>
    void Change()
    {
        var goes = Draw(
            All.FindAll(person =>
                person is { Character: not null, Task: null, Zone.Passes: false }
                && !PeopleFights.IsOutlaw(person)
                && _parties.PartyOf(person) is null
            )
        );
        if (goes is not null)
            Replace(goes);
    }

    public void Replace(Person goes)
    {
        if (
            Draw(All.FindAll(person => person.Character is null && !PeopleFights.IsOutlaw(person) && person.Row.Zone == goes.Home.Zone))
            is not { } comes
        )
            return;
        Server.Leave(goes);
        Come(comes, goes.Home);
    }

    public T? Draw<T>(List<T> among)
        where T : class => among.Count == 0 ? null : among[Random.Next(among.Count)];

    // ---- Belongings. They follow from a bot's level and number; only other changes are saved

    void Outfit(Character self, Inhabitant row)
    {
        self.Items.Clear();
        self.Skills.Clear();
        self.GearSet = 0;
        var serial = self.Id * 1000;
        for (var currency = 1; currency <= 16; currency++)
            Hold(currency, currency == 1 ? row.Level * 400 : 50, 0);
        var behind = PeopleGear.ZealOf(self) switch
        {
            < 0.3 => 2,
            < 0.6 => 1,
            _ => 0,
        };
        var tier = Math.Clamp((row.Level + 7) / 5 - behind, 1, 5);
        Hold(10000 + row.Class * 100 + tier, 1, 1);
        // Helm, body, gloves, boots and belt.
        foreach (var kind in (int[])[2, 3, 4, 5, 10])
            if (row.Level > 2 || kind is not (2 or 10))
                Hold(11000 + kind * 100 + Math.Max(1, tier - (row.Id + kind) % 2), 1, kind);
        for (var kind = 6; kind <= 9; kind++)
            if (row.Level >= 4)
                Hold(12000 + kind * 100 + Math.Clamp(tier - 1, 1, 3), 1, kind);
        Hold(row.Level < 10 ? 20001 : 20011, 99, 1);
        Hold(row.Level < 10 ? 20002 : 20012, 99, 2);
        if (row.Level >= 8)
            Hold(row.Level >= 15 ? 50002 : 50001, 1, 1);
        if (row.Id % 3 == 0)
            Hold(51001 + row.Id / 3 % 3, 1, 1);
        if (row.Level >= 12 && row.Id % 4 == 0)
            Hold(52001 + row.Id / 4 % 2, 1, 1);
        // Bots without a pet or mount wear a costume instead.
        var dresses = row.Id % 5 == 0 || row.Level < 8 && row.Id % 3 != 0;
        Hold(53000 + row.Class, 1, dresses ? Tables.ItemCostumeTable.TryGetData(53000 + row.Class)?.CostumeEquipSlotType ?? 0 : 0);
        if (row.Id % 4 == 1)
            Hold(54001 + row.Id / 4 % 3, 1, 0);
        Hold(30003, 20, 0);
        foreach (var skill in Tables.ClassSkillTable.arrayData)
            if (skill.ClassID == row.Class && skill.LearnSkillLevel <= row.Level)
                self.Skills[skill.SkillID] = 1;
        _peopleGear.Adorn(self);

        void Hold(int item, long amount, int slot)
        {
            if (Tables.ItemTable.IsValidData(item))
                self.Items.Add(
                    new HeldItem
                    {
                        Serial = ++serial,
                        Item = item,
                        Amount = amount,
                        Slot = slot,
                        Level = ItemKind.IsCompanion(KindOf(item)) ? 1 : 0,
                        Durability = Tables.ItemEquipmentTable.TryGetData(item)?.BaseDurability ?? 0,
                        MaxDurability = Tables.ItemEquipmentTable.TryGetData(item)?.BaseDurability ?? 0,
                    }
                );
        }
    }

    public void KeepPeople()
    {
        if (All.Count > 0)
            Accounts.KeepPeople(Selves.Values);
    }
}
