namespace Vandor.LocalServer;

/// <summary>Server feature: what bots do with their gear now and then. They enchant it, swap it, or use an item to change their
/// name.</summary>
sealed class PeopleGear : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly Using _using = null!;

    /// <summary>Seconds between two such actions of any bot.</summary>
    const double ShowsOffEvery = 180;

    double _showsOffFrom;

    public override void Answers() => _people.Deeds.Add(new(0.5, _ => Now >= _showsOffFrom, ShowOff));

    void ShowOff(Person person)
    {
        _showsOffFrom = Now + ShowsOffEvery;
        var draw = Random.Next(10);
        if (draw == 0)
            TakeAnotherName(person);
        else if (draw < 5)
            ChangeClothes(person);
        else
            HaveSharpened(person);
    }

    /// <summary>Enchants the bot's weapon to a level that is high enough to be announced to all players.</summary>
    void HaveSharpened(Person person)
    {
        const int stone = 30104;
        if (_gear.WornBy(person.Self).FirstOrDefault(item => _gear.SlotOf(item.Item) == 1) is not { } weapon)
            return;
        weapon.Enchant = Math.Max(weapon.Enchant, 8 + Random.Next(4));
        weapon.Durability = weapon.MaxDurability;
        _belongings.Give(person.Self, [(1, 50_000), (stone, 50)], []);
        _people.Do(person, new PACKET_REQ_ENCHANT_EQUIPMENT_ITEM { serial_number = weapon.Serial, material_item_id = stone });
    }

    /// <summary>Swaps to the other gear set. If that is empty, it gets the same items except for one.</summary>
    void ChangeClothes(Person person)
    {
        var (self, next) = (person.Self, 1 - person.Self.GearSet);
        if (!self.Items.Exists(item => _gear.SlotOf(item.Item) > 0 && item.SlotIn(next) > 0))
        {
            var worn = _gear.WornBy(self).ToList();
            foreach (var item in worn)
                item.Put(next, _gear.SlotOf(item.Item));
            // The ids of one kind of gear are in order of its tiers.
            if (worn.Find(item => _gear.SlotOf(item.Item) is 1 or 3) is { } old && Tables.ItemEquipmentTable.IsValidData(old.Item - 1))
            {
                var other = _belongings.Make((old.Item - 1, 1));
                other.Amount = 1;
                self.Items.Add(other);
                old.Put(next, 0);
                other.Put(next, _gear.SlotOf(old.Item));
            }
        }
        _people.Do(person, new PACKET_REQ_SWAP_EQUIPMENT_ITEM { index = next });
    }

    /// <summary>Changes the bot's name, unless a player knows him by it.</summary>
    public void TakeAnotherName(Person person)
    {
        const int paper = 21011;
        if (_people.IsKnown(person.Self.Id) || _parties.PartyOf(person) is not null)
            return;
        if (_people.Inhabitants.Spares.FirstOrDefault(name => !_people.IsNameTaken(name)) is not { } name)
            return;
        _belongings.Give(person.Self, [(paper, 1)], []);
        _people.Do(person, new PACKET_REQ_RENAME_CHAR_BY_ITEM { item_id = paper, new_name = name });
    }

    /// <summary>Enchantment levels per hero level that a diligent player is expected to have.</summary>
    const double SharpenedByLevel = 0.6;

    /// <summary>How much a bot invests in himself, from 0 to 1: gear, enchantments, elixirs and training. Bots of the same level differ in
    /// it.</summary>
    public static double ZealOf(Character self) => self.Id * 53 % 100 / 99.0;

    public void Adorn(Character self)
    {
        var zeal = ZealOf(self);
        self.Elixirs = _using.MostByElixirs(self).ToDictionary(static most => most.Key, most => (float)(int)(most.Value * zeal));
        foreach (var skill in self.Skills.Keys.ToArray())
            if (Tables.SkillLevelTable.TryGetDataListById(skill)?.FindLast(row => row.RequireLevel <= self.Level) is { } most)
                self.Skills[skill] = 1 + (int)((most.SkillLevel - 1) * zeal);
        foreach (var item in self.Items)
            if (Tables.ItemEquipmentTable.TryGetData(item.Item) is { } gear)
            {
                _gear.RollOptions(item, gear);
                (item.Enchant, item.Level) = ((int)(self.Level * SharpenedByLevel * zeal), (int)(gear.MaxEquipmentLevel * zeal));
                if (self.Id % 4 == 0 && gear.MaxSocketAmount > 0)
                    item.Sockets.Add(new(1, GEM_TYPE.GEM_RED, 40801, 2));
            }
    }
}
