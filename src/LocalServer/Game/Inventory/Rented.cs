namespace Vandor.LocalServer;

/// <summary>Server feature: items with an expiry date. They are taken off when they expire, and can be extended.</summary>
sealed class Rented : Feature
{
    readonly Belongings _belongings = null!;
    readonly Companions _companions = null!;
    readonly Costumes _costumes = null!;
    readonly Gear _gear = null!;
    readonly RunTime _runTime = null!;
    readonly Stats _stats = null!;

    public override void Answers() => Routes.On<PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM>(Extend);

    /// <summary>Takes off expired items. They stay in the bag, where they can be extended; only tickets are finally removed.</summary>
    public void EndRented(Player player)
    {
        var character = player.Character!;
        var ended = character.Items.FindAll(item => item.HasRunOut && (item.InUse || item.Called || IsSpent(item)));
        if (ended.Count == 0)
            return;
        var (worn, gone) = (new List<HeldItem>(), new List<HeldItem>());
        foreach (var item in ended)
            if (IsSpent(item))
                Belongings.Lose(character, item, item.Amount, gone);
            else
            {
                if (item.Called)
                    _companions.Dismiss(player, item);
                if (_gear.SlotOf(item.Item) > 0 && item.SlotIn(character.GearSet) > 0)
                    _gear.TakeOff(player, item);
                if (item.InUse && KindOf(item) == ItemKind.Costume)
                    _costumes.ShowUndressed(player, item);
                else if (item.InUse && ItemKind.IsCompanion(KindOf(item)))
                    _companions.ShowTakenOff(player, item);
                item.Places.Clear();
                worn.Add(item);
            }
        if (gone.Count > 0)
            _belongings.TellGone(player, gone);
        if (worn.Count > 0)
            TellTakenOff(player, worn);
    }

    bool IsSpent(HeldItem item) => KindOf(item) == ItemKind.Token && _runTime.IsLongPast(item.Expires);

    /// <summary>Tells the client that expired gear was taken off. Only this answer makes it refresh the hero's figure and stats.</summary>
    public void TellTakenOff(Player player, IEnumerable<HeldItem> items)
    {
        _stats.Calculate(player);
        player.Tell(
            new PACKET_ACK_DETACH_EQUIPMENT_ITEM
            {
                item_info = { items.Select(_belongings.InfoOf) },
                stat_info = { _stats.StatsOf(player) },
            }
        );
    }

    void Extend(Player player, PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM request)
    {
        var answer = new PACKET_ACK_EXTEND_EXPIRED_TIME_ITEM();
        var (character, items, price) = (player.Character!, new List<HeldItem>(), new List<Thing>());
        foreach (var serial in request.serial_number_list)
        {
            var item = Belongings.Owned(player, serial);
            if (item is null || items.Contains(item) || Tables.ItemExtendTable.TryGetData(item.Item) is not { } row)
                answer.result = Errors.NoItem;
            else if (item.Expires == 0 || item.Expires - Stamp > Setting("IsExtendableTime") * 3600)
                answer.result = Errors.CannotUse;
            else
            {
                items.Add(item);
                price.Add((row.CurrencyType, row.ExtendCost));
            }
        }
        if (answer.result == 0 && items.Count == 0)
            answer.result = Errors.NoItem;
        // The price is sent in a packet of its own, because the client treats every item in this answer as extended.
        if (
            answer.result == 0
            && !_belongings.Take(
                player,
                price.GroupBy(one => one.Item).SelectMany(sum => _belongings.PriceIn(character, sum.Key, sum.Sum(one => one.Amount)))
            )
        )
            answer.result = Errors.TooPoor;
        if (answer.result == 0)
            foreach (var item in items)
            {
                item.Expires = Math.Max(item.Expires, Stamp) + Tables.ItemExtendTable.TryGetData(item.Item)!.Duration * 3600L;
                answer.item_info.Add(_belongings.InfoOf(item));
            }
        player.Tell(answer);
    }
}
