/*
 * Handles what a player does to the items he carries, each request routed to a handler that
 * answers the same player. Selling and throwing away first check the whole request and only then
 * take anything, so a refused request changes nothing. The stacks that a handler touches are
 * gathered in one list, from which the client learns the new state. MayGo decides for both what
 * may leave; arranging only shifts amounts between stacks.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

// What somebody sells, locks, arranges and throws away.
public sealed partial class GameServer
{
    void RouteItems()
    {
        _routes.On<PACKET_REQ_SELL_ITEM>(Sell);
        _routes.On<PACKET_REQ_LOCK_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_LOCK_ITEM();
                if (Held(player, request.serial_number) is not { } item)
                    answer.result = Errors.NoItem;
                else
                {
                    item.Locked = request.is_lock;
                    answer.item_info.Add(InfoOf(item));
                }
                player.Tell(answer);
            }
        );
        _routes.On<PACKET_REQ_REMOVE_ITEM>(ThrowAway);
        _routes.On<PACKET_REQ_ARRANGE_ITEM>((player, _) => Arrange(player));
    }

    /// <summary>
    /// One locked, expiring or unsellable thing refuses the whole sale, not just its own entry.
    /// </summary>
    void Sell(Player player, PACKET_REQ_SELL_ITEM request)
    {
        var answer = new PACKET_ACK_SELL_ITEM();
        var character = player.Character!;
        if (Named(character, character.Items, request.item_amount) is not { } sold)
            answer.result = Errors.NoItem;
        else if (!sold.TrueForAll(one => MayGo(one.Item) && Tables.ItemTable.TryGetData(one.Item.Item) is { IsSellable: 1 }))
            answer.result = Errors.CannotUse;
        else
        {
            var changed = new List<HeldItem>();
            // Summed before Lose shrinks the stacks that the price is worked out from.
            var earned = sold.Sum(one => Prices.TraderPays(one.Item, one.Amount));
            foreach (var (item, amount) in sold)
                Lose(character, item, amount, changed);
            Give(character, [(1, earned)], changed);
            answer.item_info.AddRange(changed.Select(InfoOf));
            // Counts entries, not pieces: 50 from one stack is a single sale.
            Achieve(player, Merit.Sell, 0, sold.Count);
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Unlike a sale, this lets things with an expiry go, hence timed.
    /// </summary>
    void ThrowAway(Player player, PACKET_REQ_REMOVE_ITEM request)
    {
        var character = player.Character!;
        if (
            Named(character, character.Items, request.item_amount) is not { } thrown
            || !thrown.TrueForAll(one => MayGo(one.Item, timed: true))
        )
        {
            player.Tell(new PACKET_ACK_UPDATED_ITEM_NOTICE { result = { Errors.CannotUse } });
            return;
        }
        var changed = new List<HeldItem>();
        foreach (var (item, amount) in thrown)
            Lose(character, item, amount, changed);
        TellGone(player, changed);
    }

    /// <summary>Lays together what belongs on one pile.</summary>
    void Arrange(Player player)
    {
        var character = player.Character!;
        var changed = new List<HeldItem>();
        foreach (
            var pile in character.Items.Where(item => !IsMoney(item.Item)).GroupBy(item => (item.Item, item.Belong, item.Expires)).ToList()
        )
        {
            // An item without a row counts as unstackable, and the loop below then leaves it
            // alone.
            var most = Tables.ItemTable.TryGetData(pile.Key.Item)?.MaxStackAmount ?? 1;
            // What lies on the board stays there, and locked things keep their lock.
            var stacks = pile.OrderByDescending(item => item.InUse).ThenByDescending(item => item.Locked).ToList();
            // Fills from the front and empties from the back until both ends meet. With most at
            // 100, stacks of 80, 50 and 30 become 100, 50, 10 and then 100, 60. A locked stack may
            // receive but doesn't give; the back end just steps past it.
            for (int to = 0, from = stacks.Count - 1; most > 1 && to < from; )
            {
                var moved = Math.Min(most - stacks[to].Amount, stacks[from].Amount);
                if (moved > 0 && !stacks[from].Locked)
                {
                    stacks[to].Amount += moved;
                    Note(stacks[to], changed);
                    Lose(character, stacks[from], moved, changed);
                }
                if (stacks[to].Amount >= most)
                    to++;
                else
                    from--;
            }
        }
        if (changed.Count > 0)
            TellItems(player, changed);
        // Sent even when nothing moved, so the request gets its answer.
        player.Tell(new PACKET_ACK_ARRANGE_ITEM());
    }

    /// <summary>Whether it may leave him for good.</summary>
    bool MayGo(HeldItem item, bool timed = false) => !item.Locked && IsFree(item) && !IsMoney(item.Item) && (timed || item.Expires == 0);
}
