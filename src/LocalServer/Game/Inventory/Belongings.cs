namespace Vandor.LocalServer;

// How to give and take items:
//
//     HasRoom(character, things)      whether there is room for all of them
//     Give(player, things)            gives them and tells the client; what doesn't fit into the bag is sent by mail
//     Take(player, things)            takes them and tells the client; false if any is missing, and then takes nothing
//     Pay(player, currency, price)    the same for a single price; gold Tolens replace missing blue ones, see PriceIn
//
// To send all changes in one answer of your own, have them collected in a list and add InfoOf each to the answer:
//
//     Give(character, things, changed)
//     Take(character, things, changed)
//     Named(owner, items, asked)      the items that a request names by id and amount; null if any of it is wrong
//     Lose(character, item, amount, changed)
//     Return(character, item, changed)  gives back an existing item with all its upgrades
//     Turn(character, parts, things, changed)  turns some of the hero's items into others
//
// Use Turn or Thing.MadeOf for everything made from other items, as it must stay bound if they were.
//
// Money is an item like any other, so (1, 500) is 500 gold. First check everything, then take, and give last.

/// <summary>Server feature: the items and money of heroes. All other features give and take items only through its methods.</summary>
sealed class Belongings : Feature
{
    readonly Companions _companions = null!;
    readonly Gear _gear = null!;
    readonly Mail _mail = null!;
    readonly Storage _storage = null!;

    /// <summary>Number of slots in a container. Worn gear takes up slots, too.</summary>
    public int SizeOf(Character character, ITEM_CONTAINER_CATEGORY container) =>
        (Tables.ItemContainerTypeTable.TryGetData((int)container)?.DefaultSlotAmount ?? 0)
        + (container == ITEM_CONTAINER_CATEGORY.COMMON ? character.BoughtBagSlots : 0);

    public int FreeIn(Character character, ITEM_CONTAINER_CATEGORY container) =>
        container == ITEM_CONTAINER_CATEGORY.CURRENCY
            ? int.MaxValue
            : SizeOf(character, container) - character.Items.Count(item => ContainerOf(item.Item) == container);

    /// <summary>The container for an item: the bag, or one of those for special kinds.</summary>
    public ITEM_CONTAINER_CATEGORY ContainerOf(int itemId) =>
        Tables.ItemTable.TryGetData(itemId) is { } row && Tables.ItemTypeTable.TryGetData(row.ItemType) is { } type
            ? (ITEM_CONTAINER_CATEGORY)type.ItemContainerType
            : ITEM_CONTAINER_CATEGORY.COMMON;

    public bool HasRoom(Character character, params IEnumerable<Thing> things)
    {
        var needed = new Dictionary<ITEM_CONTAINER_CATEGORY, long>();
        foreach (var group in things.GroupBy(thing => thing with { Amount = 0 }))
        {
            if (Tables.ItemTable.TryGetData(group.Key.Item) is not { } row || LentOf(character, group.Key) is not null)
                continue;
            var most = Math.Max(1, row.MaxStackAmount);
            var left = group.Sum(thing => thing.Amount) - StacksFor(character, group.Key).Sum(stack => most - stack.Amount);
            if (left > 0)
                needed[ContainerOf(row.ItemID)] = needed.GetValueOrDefault(ContainerOf(row.ItemID)) + (left + most - 1) / most;
        }
        return needed.All(entry => entry.Value <= FreeIn(character, entry.Key));
    }

    /// <summary>Stacks that an item can be added to. Items only stack if they are equally bound and have no expiry date.</summary>
    List<HeldItem> StacksFor(Character character, Thing thing) =>
        Tables.ItemTable.TryGetData(thing.Item) is { MaxStackAmount: > 1 } row && HoursOf(thing) == 0
            ? character.Items.FindAll(item =>
                item.Item == thing.Item && item.Expires == 0 && item.Belong == BelongOf(thing) && item.Amount < row.MaxStackAmount
            )
            : [];

    public void Give(Player player, params IEnumerable<Thing> things)
    {
        var changed = new List<HeldItem>();
        Give(player.Character!, things, changed);
        TellItems(player, changed);
    }

    public void Give(Character character, IEnumerable<Thing> things, List<HeldItem> changed)
    {
        foreach (var thing in things)
            if (Tables.ItemTable.IsValidData(thing.Item))
            {
                if (Keep(character, thing, changed) is > 0 and var left)
                    _mail.Post(character, LetterKind.BagFull, thing with { Amount = left });
            }
            // An id of 0 is an empty cell in a table, and isn't an error.
            else if (thing.Item != 0)
            {
                Log.Error(
                    $"{character.Name} can't get item {thing.Item}, because no table [Item] in content/tables has it. What he paid is given back"
                );
                GiveBack(character, changed);
            }
    }

    /// <summary>Items taken during the current event, so that they can be given back if something fails.</summary>
    readonly List<(Character Owner, HeldItem Item, long Amount)> _paid = [];

    void GiveBack(Character character, List<HeldItem> changed)
    {
        foreach (var (owner, item, amount) in _paid)
            if (owner == character)
            {
                item.Amount += amount;
                if (!character.Items.Contains(item))
                    character.Items.Add(item);
                Note(item, changed);
            }
        _paid.RemoveAll(paid => paid.Owner == character);
    }

    void Spend(Character character, HeldItem item, long amount, List<HeldItem> changed)
    {
        Lose(character, item, amount, changed);
        _paid.Add((character, item, amount));
        if (_paid.Count == 1)
            Loop.AtEnd(_paid.Clear);
    }

    /// <summary>Turns some of the hero's items into others.</summary>
    public void Turn(Character character, HeldItem[] parts, IEnumerable<Thing> things, List<HeldItem> changed, long ofEach = 1)
    {
        var made = things.Select(thing => thing.MadeOf(parts)).ToList();
        foreach (var part in parts)
            Spend(character, part, ofEach, changed);
        Give(character, made, changed);
    }

    /// <summary>Adds as much of an item as there is room for, and returns the rest.</summary>
    public long Keep(Character character, Thing thing, List<HeldItem> changed)
    {
        var most = Math.Max(1, Tables.ItemTable.TryGetData(thing.Item)!.MaxStackAmount);
        var left = thing.Amount;
        if (LentOf(character, thing) is { } lent)
        {
            lent.Expires = Math.Max(lent.Expires, Stamp) + HoursOf(thing) * 3600L * left;
            Note(lent, changed);
            return 0;
        }
        foreach (var stack in StacksFor(character, thing))
            Fill(stack);
        var free = left > 0 ? FreeIn(character, ContainerOf(thing.Item)) : 0;
        if (IsMoney(thing.Item) && character.Items.Exists(item => item.Item == thing.Item))
            return 0; // Each currency has a single stack, and this one is full.
        for (; left > 0 && free > 0; free--)
        {
            var item = Make(thing);
            Add(character, item);
            Fill(item);
        }
        return left;

        void Fill(HeldItem stack)
        {
            if (left <= 0)
                return;
            var more = Math.Min(left, most - stack.Amount);
            (stack.Amount, left) = (stack.Amount + more, left - more);
            Note(stack, changed);
        }
    }

    /// <summary>The ticket that a second one extends, even if it has expired: the client's windows expect a single one. The same applies to
    /// rented things that a hero can only wear once. A rented mount is extended by itself, and a second one can go on missions.</summary>
    HeldItem? LentOf(Character character, Thing thing) =>
        KindOf(thing.Item) is ItemKind.Token or ItemKind.Costume or ItemKind.Shape or ItemKind.Wing && HoursOf(thing) > 0
            ? character.Items.Find(item => item.Item == thing.Item && item.Expires > 0)
            : null;

    static void Add(Character character, HeldItem item)
    {
        character.Items.Add(item);
        Potions.TakeSlot(character, item);
    }

    public bool HasRoom(Character character, HeldItem item, long amount) =>
        _storage.PilesFor(character.Items, item).Sum(static pile => Math.Max(0, pile.Room)) >= amount
        || FreeIn(character, ContainerOf(item.Item)) > 0;

    /// <summary>Gives back an existing item with all its upgrades. If the bag is full, it is sent by mail.</summary>
    public void Return(Character character, HeldItem item, List<HeldItem> changed)
    {
        var left = item.Amount;
        foreach (var (pile, room) in _storage.PilesFor(character.Items, item))
            if (Math.Min(left, room) is > 0 and var more)
            {
                (pile.Amount, left) = (pile.Amount + more, left - more);
                Note(pile, changed);
            }
        if (left == 0)
            return;
        var rest = left == item.Amount ? item : item.Copy(item.Serial, left);
        if (FreeIn(character, ContainerOf(item.Item)) > 0)
        {
            Add(character, rest);
            Note(rest, changed);
        }
        else
            _mail.Post(character, LetterKind.Market, new(rest.Item, rest.Amount), rest);
    }

    public static void Note(HeldItem item, List<HeldItem> changed)
    {
        if (!changed.Contains(item))
            changed.Add(item);
    }

    public int HoursOf(Thing thing) => thing.Hours > 0 ? thing.Hours : Tables.ItemTable.TryGetData(thing.Item)?.Duration ?? 0;

    /// <summary>Binding of a new item. Money is never bound.</summary>
    BELONG_TYPE BelongOf(Thing thing) =>
        IsMoney(thing.Item) ? BELONG_TYPE.BELONG_NONE
        : Tables.ItemTable.TryGetData(thing.Item) is { ItemBelongType: 2 } ? BELONG_TYPE.BELONG_PERMANENT
        : thing.Belong;

    /// <summary>Binds an item that becomes bound with its first use.</summary>
    public void BindUsed(HeldItem item)
    {
        if (item.Belong == BELONG_TYPE.BELONG_NONE && Tables.ItemTable.TryGetData(item.Item) is { ItemBelongType: 1 })
            item.Belong = BELONG_TYPE.BELONG_GENERAL;
    }

    /// <summary>Creates a new item with an amount of 0.</summary>
    public HeldItem Make(Thing thing)
    {
        var item = new HeldItem
        {
            Serial = Accounts.NewId(),
            Item = thing.Item,
            Belong = BelongOf(thing),
            Enchant = thing.Enchant,
            Expires = HoursOf(thing) is > 0 and var hours ? Stamp + hours * 3600L : 0,
            Level = Math.Max(
                thing.Level,
                KindOf(thing.Item) is ItemKind.Gem or ItemKind.Mount or ItemKind.Pet or ItemKind.Shape or ItemKind.Wing ? 1 : 0
            ),
        };
        if (Tables.ItemEquipmentTable.TryGetData(thing.Item) is { } gear)
        {
            item.Durability = item.MaxDurability = gear.BaseDurability;
            _gear.RollOptions(item, gear);
        }
        if (Tables.ItemAntiqueEquipmentTable.TryGetData(thing.Item) is { } relic)
            _gear.RollRelic(item, relic);
        return item;
    }

    public bool Take(Player player, params IEnumerable<Thing> things)
    {
        var changed = new List<HeldItem>();
        if (!Take(player.Character!, things, changed))
            return false;
        if (changed.Count > 0)
            TellItems(player, changed);
        return true;
    }

    public bool Pay(Player player, int currency, long price) => Take(player, PriceIn(player.Character!, currency, price));

    /// <summary>The items that make up a price. A price in blue Tolens takes gold ones for what is missing.</summary>
    public Thing[] PriceIn(Character character, int currency, long price) =>
        currency == BlueTolen && Math.Min(price, AmountOf(character, BlueTolen)) is var blue
            ? [(BlueTolen, blue), (GoldTolen, price - blue)]
            : [(currency, price)];

    public long Wealth(Character character, int currency) =>
        currency == BlueTolen ? AmountOf(character, BlueTolen) + AmountOf(character, GoldTolen) : AmountOf(character, currency);

    public bool Take(Character character, IEnumerable<Thing> things, List<HeldItem> changed)
    {
        var taken = new List<(HeldItem Item, long Amount)>();
        foreach (var group in things.GroupBy(thing => thing with { Amount = 0 }))
        {
            var left = 0L;
            foreach (var thing in group)
                if (thing.Amount < 0 || (left += thing.Amount) < 0)
                    return false;
            foreach (var item in SpareOf(character, group.Key.Item))
            {
                var free = item.Amount - taken.Where(other => other.Item == item).Sum(other => other.Amount);
                if (left == 0 || free == 0 || item.Level < group.Key.Level)
                    continue;
                taken.Add((item, Math.Min(left, free)));
                left -= taken[^1].Amount;
            }
            if (left > 0)
                return false;
        }
        foreach (var (item, amount) in taken)
            Spend(character, item, amount, changed);
        return true;
    }

    /// <summary>Items of a kind that the hero can spend: not locked, worn or expired. They are in the order in which they are spent:
    /// potions in quick slots last, items with few upgrades before others, and among equals unbound ones first, since whatever is made from
    /// a bound item is bound, too.</summary>
    IEnumerable<HeldItem> SpareOf(Character character, int itemId) =>
        character
            .Items.Where(item =>
                item.Item == itemId
                && item.Amount > 0
                && !item.Locked
                && !item.HasRunOut
                && IsFree(item)
                && !Dispatches.IsAway(character, item.Serial)
            )
            .OrderBy(item => item.InUse)
            // Improved items and those with gems come last. The client warns the player before a recipe uses one.
            .ThenBy(static item => item.Level + item.Enchant + item.Forge > 0 || item.Sockets.Exists(static socket => socket.Gem > 0))
            .ThenBy(item => item.Level + item.Enchant + item.Forge + item.Sockets.Count)
            .ThenBy(item => item.Belong);

    public long AmountOf(Character character, int itemId) => SpareOf(character, itemId).Sum(item => item.Amount);

    // A potion in a quick slot is still in the bag, so it counts as free.
    public bool IsFree(HeldItem item) => !item.InUse || Tables.ItemPotionTable.IsValidData(item.Item);

    public static List<(HeldItem Item, long Amount)>? Named(Character owner, List<HeldItem> items, IEnumerable<ITEM_AMOUNT> asked)
    {
        var named = new List<(HeldItem Item, long Amount)>();
        foreach (var one in asked)
        {
            if (
                items.Find(item => item.Serial == one.serial_number) is not { } item
                || one.amount < 1
                || one.amount > item.Amount
                || named.Exists(other => other.Item == item)
                || Dispatches.IsAway(owner, item.Serial)
            )
                return null;
            named.Add((item, one.amount));
        }
        return named.Count > 0 ? named : null;
    }

    /// <summary>Removes some of an item. An item that is used up stays in <paramref name="changed"/> with an amount of 0; money stays in
    /// the bag as well.</summary>
    public static void Lose(Character character, HeldItem item, long amount, List<HeldItem> changed)
    {
        item.Amount -= amount;
        Note(item, changed);
        if (item.Amount <= 0 && !IsMoney(item.Item))
        {
            item.Places.Clear();
            character.Items.Remove(item);
        }
    }

    /// <summary>Tells the player, at most once a minute, that loot is lost because the bag is full.</summary>
    public void TellLost(Player player)
    {
        if (Now < player.Recent.HearsOfLossAt)
            return;
        player.Recent.HearsOfLossAt = Now + 60;
        player.Tell(new PACKET_ACK_UPDATED_ITEM_NOTICE { result = { Errors.LootLost } });
    }

    public static HeldItem? Held(Player player, long serial) => Dispatches.IsAway(player.Character!, serial) ? null : Owned(player, serial);

    /// <summary>An item of the player by its id. A companion that is away on a mission is found, too.</summary>
    public static HeldItem? Owned(Player player, long serial) =>
        player.Character!.Items.Find(item => item.Serial == serial && item.Amount > 0);

    public void TellItems(Player player, IEnumerable<HeldItem> items) =>
        player.Tell(new PACKET_ACK_UPDATED_ITEM { item_list = { items.Distinct().Select(InfoOf).ToList() } });

    public void TellGone(Player player, IEnumerable<HeldItem> items) =>
        player.Tell(new PACKET_ACK_REMOVED_ITEM { item_list = { items.Select(InfoOf) } });

    /// <summary>The item as a packet record, with all fields that the client keeps.</summary>
    public ITEM_INFO InfoOf(HeldItem item)
    {
        var info = new ITEM_INFO
        {
            serial_number = item.Serial,
            item_container_category = ContainerOf(item.Item),
            item_id = item.Item,
            amount = Math.Max(0, item.Amount),
            enchant_level = item.Enchant,
            expiry_time = item.Expires,
            locked = item.Locked,
            belong = item.Belong,
            forge_level = item.Forge,
            equipment_level = item.Level,
            equipment_exp = item.Experience,
            enchant_chain_fail_count = item.Failures,
            durability = item.Durability,
            max_durability = item.MaxDurability,
            antique_equipment_option_sync = true,
            equipment_option_sync = true,
            socket_info_sync = true,
            symboliclink_info_sync = true,
        };
        foreach (var option in item.Options)
            info.equipment_option_list.Add(new() { option_id = option.Id, value = option.Value });
        foreach (var roll in item.Rolls)
            info.antique_equipment_option_list.Add(
                new()
                {
                    stat_type = roll.Stat,
                    value = roll.Value,
                    level = roll.Level,
                }
            );
        foreach (var socket in item.Sockets)
            info.socket_info_list.Add(
                new()
                {
                    index = socket.Index,
                    gem_type = socket.Colour,
                    item_id = socket.Gem,
                    item_level = socket.Level,
                }
            );
        foreach (var place in item.Places)
            info.symboliclink_info_list.Add(_companions.LinkOf(item, place));
        return info;
    }
}

public sealed partial class Recent
{
    public double HearsOfLossAt;
}

public sealed partial class Character
{
    public int BoughtBagSlots { get; set; }

    /// <summary>Index of the gear set that the hero wears; he has two.</summary>
    public int GearSet { get; set; }
}
