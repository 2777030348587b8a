namespace Vandor.LocalServer;

// Things that one has for a time only: they run out, come off, and can be had for longer.
public sealed partial class GameServer
{
    const int Token = 2;

    void RouteRented() => _routes.On<PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM>(Extend);

    /// <summary>What has run out comes off but stays in the bag, where it can be extended; tokens go.</summary>
    void EndRented(Player player)
    {
        var character = player.Character!;
        var ended = character.Items.FindAll(item => HasRunOut(item) && (item.InUse || item.Called || KindOf(item) == Token));
        if (ended.Count == 0)
            return;
        var (worn, gone) = (new List<HeldItem>(), new List<HeldItem>());
        foreach (var item in ended)
            if (KindOf(item) == Token)
                Lose(character, item, item.Amount, gone);
            else
            {
                if (item.Called)
                    Dismiss(player, item);
                if (SlotOf(item.Item) > 0 && item.SlotIn(character.GearSet) > 0)
                    TakeOff(player, item);
                if (item.InUse && KindOf(item) == Costume)
                    ShowUndressed(player, item);
                else if (item.InUse && IsCompanion(KindOf(item)))
                    ShowTakenOff(player, item);
                item.Places.Clear();
                worn.Add(item);
            }
        if (gone.Count > 0)
            TellGone(player, gone);
        if (worn.Count > 0)
            TellTakenOff(player, worn);
    }

    /// <summary>Gear that comes off by itself; only this answer redraws his figure and his stats.</summary>
    void TellTakenOff(Player player, IEnumerable<HeldItem> items)
    {
        Calculate(player);
        player.Tell(new PACKET_ACK_DETACH_EQUIPMENT_ITEM { item_info = { items.Select(InfoOf) }, stat_info = { StatsOf(player) } });
    }

    void Extend(Player player, PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM request)
    {
        var answer = new PACKET_ACK_EXTEND_EXPIRED_TIME_ITEM();
        var (character, items, price) = (player.Character!, new List<HeldItem>(), new List<Thing>());
        foreach (var serial in request.serial_number_list)
        {
            var item = Held(player, serial);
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
        // The price goes ahead by itself: whatever this answer names counts as extended.
        if (
            answer.result == 0
            && !Take(player, price.GroupBy(one => one.Item).SelectMany(sum => PriceIn(character, sum.Key, sum.Sum(one => one.Amount))))
        )
            answer.result = Errors.TooPoor;
        if (answer.result == 0)
            foreach (var item in items)
            {
                item.Expires = Math.Max(item.Expires, Stamp) + Tables.ItemExtendTable.TryGetData(item.Item)!.Duration * 3600L;
                answer.item_info.Add(InfoOf(item));
            }
        player.Tell(answer);
    }
}
