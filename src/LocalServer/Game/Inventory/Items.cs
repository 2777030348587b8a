/*
 * Answers four requests on the hero's items: selling, locking, throwing away and merging stacks.
 * Selling and throwing away look up the named stacks, test them with MayGo and only then call
 * Lose, so one unfit stack refuses the request before anything is taken. Changed stacks are
 * gathered in a list, from which the client learns their new state.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: selling, locking, sorting and discarding items.</summary>
sealed class Items : Feature
{
    readonly Belongings _belongings = null!;
    readonly Missions _missions = null!;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_SELL_ITEM>(Sell);
        Routes.On<PACKET_REQ_LOCK_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_LOCK_ITEM();
                if (Belongings.Owned(player, request.serial_number) is not { } item)
                    answer.result = Errors.NoItem;
                else
                {
                    // Sets the requested state instead of toggling it, so a repeated request
                    // changes nothing.
                    item.Locked = request.is_lock;
                    answer.item_info.Add(_belongings.InfoOf(item));
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_REMOVE_ITEM>(ThrowAway);
        Routes.On<PACKET_REQ_ARRANGE_ITEM>((player, _) => Arrange(player));
    }

    void Sell(Player player, PACKET_REQ_SELL_ITEM request)
    {
        var answer = new PACKET_ACK_SELL_ITEM();
        var character = player.Character!;
        if (Belongings.Named(character, character.Items, request.item_amount) is not { } sold)
            answer.result = Errors.NoItem;
        else if (!sold.TrueForAll(one => MayGo(one.Item) && Tables.ItemTable.TryGetData(one.Item.Item) is { IsSellable: 1 }))
            answer.result = Errors.CannotUse;
        else
        {
            var changed = new List<HeldItem>();
            // Priced before Lose reduces the stacks, then paid as an amount of item 1 into the
            // same list, so one answer shows both loss and gain.
            var earned = sold.Sum(one => Prices.TraderPays(one.Item, one.Amount));
            foreach (var (item, amount) in sold)
                Belongings.Lose(character, item, amount, changed);
            _belongings.Give(character, [(1, earned)], changed);
            answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
            // Counts pieces, not stacks: 3 of one item and 2 of another are reported as 5.
            _missions.Achieve(player, Merit.Sell, 0, sold.Sum(static one => one.Amount));
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Unlike Sell, this accepts items with an expiry date, as MayGo is asked with timed set.
    /// </summary>
    void ThrowAway(Player player, PACKET_REQ_REMOVE_ITEM request)
    {
        var character = player.Character!;
        if (
            Belongings.Named(character, character.Items, request.item_amount) is not { } thrown
            || !thrown.TrueForAll(one => MayGo(one.Item, timed: true))
        )
        {
            player.Tell(new PACKET_ACK_UPDATED_ITEM_NOTICE { result = { Errors.CannotUse } });
            return;
        }
        var changed = new List<HeldItem>();
        foreach (var (item, amount) in thrown)
            Belongings.Lose(character, item, amount, changed);
        _belongings.TellGone(player, changed);
    }

    /// <summary>Merges stacks of the same item.</summary>
    void Arrange(Player player)
    {
        var character = player.Character!;
        var changed = new List<HeldItem>();
        // Stacks merge only if item, binding and expiry all match, so no piece gains or loses
        // time. ToList lets Lose change the hero's items during the loop.
        foreach (
            var pile in character.Items.Where(item => !IsMoney(item.Item)).GroupBy(item => (item.Item, item.Belong, item.Expires)).ToList()
        )
        {
            // An item without a table row counts as unstackable, and its pile is skipped.
            var most = Tables.ItemTable.TryGetData(pile.Key.Item)?.MaxStackAmount ?? 1;
            // Potions in quick slots and locked stacks only receive items and are never emptied.
            var stacks = pile.OrderByDescending(item => item.InUse).ThenByDescending(item => item.Locked).ToList();
            // Fills from the front and empties from the back. With a limit of 10, stacks of 7, 6
            // and 5 become 10, 6 and 2, then 10, 8 and 0.
            for (int to = 0, from = stacks.Count - 1; most > 1 && to < from; )
            {
                var moved = Math.Min(most - stacks[to].Amount, stacks[from].Amount);
                // Nothing moves if the target is already full or the source is locked; the step
                // below still advances one index, so the loop ends.
                if (moved > 0 && !stacks[from].Locked)
                {
                    stacks[to].Amount += moved;
                    Belongings.Note(stacks[to], changed);
                    Belongings.Lose(character, stacks[from], moved, changed);
                }
                if (stacks[to].Amount >= most)
                    to++;
                else
                    from--;
            }
        }
        if (changed.Count > 0)
            _belongings.TellItems(player, changed);
        player.Tell(new PACKET_ACK_ARRANGE_ITEM());
    }

    /// <summary>Whether the hero may give the item away for good.</summary>
    public bool MayGo(HeldItem item, bool timed = false) =>
        !item.Locked && _belongings.IsFree(item) && !IsMoney(item.Item) && (timed || item.Expires == 0);
}
