/*
 * Keeps one list of items per account and moves items between it and the bag of the hero who is
 * being played. A request passes through all checks before anything changes: the items are looked
 * up, the rules for storing are applied, and HasRoomFor rehearses the move on copies. Only then
 * does Move change both lists, collecting the touched items for the answer. The rehearsal and the
 * real move both choose stacks through PileFor, so the two must keep following the same rule.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: the storage that all heroes of an account share.</summary>
sealed class Storage : Feature
{
    readonly Belongings _belongings = null!;

    /// <summary>
    /// Needed in the bag, and not run out, to put items into the storage. Taking them out works
    /// without it.
    /// </summary>
    public const int StorageTicket = 131;

    public int StorageSize(Account account) => (int)Setting("StorageSlotMin") + account.BoughtStorageSlots;

    /// <summary>
    /// The search through all accounts serves heroes who are offline, and the result is null if
    /// none of them has the hero.
    /// </summary>
    public Account? AccountOf(Character character) =>
        Online(character.Id)?.Account ?? Accounts.All.FirstOrDefault(account => account.Characters.Contains(character));

    public override void Answers() =>
        Routes.On<PACKET_REQ_MOVE_ITEM_STORAGE>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_MOVE_ITEM_STORAGE();
                if (player.Account is not { } account)
                    return;
                var (bag, chest) = (player.Character!.Items, account.Storage);
                var moved = Belongings.Named(player.Character!, request.to_character ? chest : bag, request.item_list);
                if (moved is null)
                    answer.result = Errors.NoItem;
                else if (!request.to_character && !HasTicket(player.Character!) || moved.Exists(one => one.Item.Expires > 0))
                    answer.result = Errors.NotInStorage;
                else if (!request.to_character && !moved.TrueForAll(one => MayBeStored(one.Item)))
                    answer.result = Errors.CannotUse;
                else if (!HasRoomFor(player.Character!, account, request.to_character, moved))
                    answer.result = Errors.NoRoom;
                else
                {
                    // Items touched in the source and in the target list. Which of them is the bag
                    // depends on the direction, hence the swapped choices for the answer below.
                    var (from, to) = (new List<HeldItem>(), new List<HeldItem>());
                    foreach (var (item, amount) in moved)
                        Move(item, amount, request.to_character ? chest : bag, request.to_character ? bag : chest, from, to);
                    if (request.to_character)
                        foreach (var item in to)
                            Potions.TakeSlot(player.Character!, item);
                    answer.character_item_list.AddRange((request.to_character ? to : from).Select(_belongings.InfoOf));
                    answer.account_item_list.AddRange((request.to_character ? from : to).Select(_belongings.InfoOf));
                }
                player.Tell(answer);
            }
        );

    /// <summary>
    /// Gives the client the size and contents of the storage on entering, so that later answers
    /// need to name only the items that changed.
    /// </summary>
    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot)
    {
        if (player.Account is not { } account)
            return;
        snapshot.account_item_container_list.Add(
            new() { item_container_category = ITEM_CONTAINER_CATEGORY.COMMON, available_slot_size = StorageSize(account) }
        );
        snapshot.account_item_list.AddRange(account.Storage.Select(_belongings.InfoOf));
    }

    /// <summary>
    /// Items in use or called, permanently bound ones, money and relics stay with the hero. This is
    /// checked only on the way into the storage.
    /// </summary>
    bool MayBeStored(HeldItem item) =>
        item is { InUse: false, Called: false, BelongWhole: not BELONG_TYPE.BELONG_PERMANENT }
        && !IsMoney(item.Item)
        && KindOf(item) != ItemKind.Relic;

    static bool HasTicket(Character character) => character.Items.Exists(item => item.Item == StorageTicket && !item.HasRunOut);

    bool HasRoomFor(Character character, Account account, bool toCharacter, List<(HeldItem Item, long Amount)> moved)
    {
        // Tries the whole request on a copy first: a stack with room for each single item may not have room for all.
        var there = (toCharacter ? character.Items : account.Storage).ConvertAll(static item => item.Copy(item.Serial, item.Amount));
        var added = new List<HeldItem>();
        // Example: stacks hold 100, and one there has 90. Of three moved items of 10 each, the
        // first fills that stack, the second needs a new place, and the third joins the second,
        // because the new copy is in both lists. One free place is enough.
        foreach (var (item, amount) in moved)
            if (PileFor(there, item, amount) is { } pile)
                pile.Amount += amount;
            else
            {
                added.Add(item.Copy(item.Serial, amount));
                there.Add(added[^1]);
            }
        // The bag is divided into containers, each with its own free places; the storage has one
        // common limit.
        return toCharacter
            ? added
                .GroupBy(item => _belongings.ContainerOf(item.Item))
                .All(group => group.Count() <= _belongings.FreeIn(character, group.Key))
            : added.Count <= StorageSize(account) - account.Storage.Count;
    }

    /// <summary>The stacks that an item can be added to, each with its remaining room.</summary>
    public IEnumerable<(HeldItem Pile, long Room)> PilesFor(List<HeldItem> items, HeldItem item) =>
        Tables.ItemTable.TryGetData(item.Item) is { MaxStackAmount: > 1 } row
            ? items
                .Where(other => other.Item == item.Item && other.Belong == item.Belong && other.Expires == item.Expires)
                .Select(other => (other, row.MaxStackAmount - other.Amount))
            : [];

    /// <summary>A stack with room for the whole amount.</summary>
    HeldItem? PileFor(List<HeldItem> items, HeldItem item, long amount) =>
        PilesFor(items, item).FirstOrDefault(pile => pile.Room >= amount).Pile;

    /// <summary>Moves an item. It keeps its id if all of it is moved; a part becomes a new item.</summary>
    void Move(HeldItem item, long amount, List<HeldItem> source, List<HeldItem> target, List<HeldItem> from, List<HeldItem> to)
    {
        // Moving 10 of 30 leaves 20 under the old id and gives the 10 a new one.
        var moved = item.Copy(amount == item.Amount ? item.Serial : Accounts.NewId(), amount);
        item.Amount -= amount;
        // Noted after the subtraction, so the answer shows what is left: 0 if everything was
        // moved.
        Belongings.Note(item, from);
        if (item.Amount == 0)
            source.Remove(item);
        // If a stack takes in the whole amount, it keeps its own id, and the stack is noted
        // instead of the moved copy.
        if (PileFor(target, moved, amount) is { } pile)
            (pile.Amount, moved) = (pile.Amount + amount, pile);
        else
            target.Add(moved);
        Belongings.Note(moved, to);
    }
}

static partial class Errors
{
    public const int NotInStorage = 134150;
}

public sealed partial class Account
{
    public List<HeldItem> Storage { get; set; } = [];
    /// <summary>
    /// Added to the general minimum in StorageSize. Each entry in the list above takes one slot,
    /// whatever its amount.
    /// </summary>
    public int BoughtStorageSlots { get; set; }
}
