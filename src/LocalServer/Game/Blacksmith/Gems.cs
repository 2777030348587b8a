/*
 * Drills and recolours sockets in gear, and sets, removes, levels and combines gems. Answers
 * registers each job with Smithy.OnWork, which sends the answer built from the Work that the job
 * returns. A job first looks up its item, then checks, then pays with Take, and changes the item
 * last, so that a refusal costs nothing. A gem in a socket is no held item but an id, a level and
 * a belonging stored in the socket. Levelling and combining therefore serve both cases: a null
 * index means a loose gem, and place is then -1.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: sockets in gear, and gems.</summary>
sealed class Gems : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Smithy _smithy = null!;

    /// <summary>
    /// Item id of what LevelUpGem charges for MysticDustCost.
    /// </summary>
    const int Dust = 14;

    public override void Answers()
    {
        _smithy.OnWork<PACKET_REQ_ADD_SOCKET_EQUIPMENT_ITEM, PACKET_ACK_ADD_SOCKET_EQUIPMENT_ITEM>(
            (player, request) => Drill(player, request.serial_number)
        );
        _smithy.OnWork<PACKET_REQ_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM, PACKET_ACK_CHANGE_COLOR_SOCKET_EQUIPMENT_ITEM>(
            (player, request) => Recolour(player, request.serial_number, request.socket_index)
        );
        // The one job here that counts for missions; the others leave merit at None.
        _smithy.OnWork<PACKET_REQ_INSERT_GEM_SOCKET_EQUIPMENT_ITEM, PACKET_ACK_INSERT_GEM_SOCKET_EQUIPMENT_ITEM>(
            (player, request) => SetGem(player, request.serial_number, request.socket_index, request.gem_serial_number),
            Merit.Gem
        );
        _smithy.OnWork<PACKET_REQ_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM, PACKET_ACK_REMOVE_GEM_SOCKET_EQUIPMENT_ITEM>(
            (player, request) => TakeGem(player, request.serial_number, request.socket_index)
        );
        // The client may leave out level_count, which then means one level.
        _smithy.OnWork<PACKET_REQ_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM, PACKET_ACK_LEVEL_UP_GEM_SOCKET_EQUIPMENT_ITEM>(
            (player, request) =>
                LevelUpGem(player, request.serial_number, request.socket_index, request.level_countSpecified ? request.level_count : 1)
        );
        _smithy.OnWork<PACKET_REQ_LEVEL_UP_GEM_ITEM, PACKET_ACK_LEVEL_UP_GEM_ITEM>(
            (player, request) => LevelUpGem(player, request.serial_number, null, request.level_countSpecified ? request.level_count : 1)
        );
        _smithy.OnWork<PACKET_REQ_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM, PACKET_ACK_COMPOSE_GEM_SOCKET_EQUIPMENT_ITEM>(
            (player, request) => ComposeGem(player, request.serial_number, request.socket_index, request.gem_serial_number)
        );
        _smithy.OnWork<PACKET_REQ_COMPOSE_GEM_ITEM, PACKET_ACK_COMPOSE_GEM_ITEM>(
            (player, request) => ComposeGem(player, request.main_serial_number, null, request.sub_serial_number)
        );
    }

    /// <summary>
    /// Draws a colour from the table at random, leaving out the given one. If no other is left, it
    /// returns that same colour, so a caller can't rely on a change.
    /// </summary>
    GEM_TYPE AnyColour(GEM_TYPE but = GEM_TYPE.GEM_NONE)
    {
        var colours = Tables.GemTypeTable.arrayData.Where(row => row.Index != (int)but).ToList();
        return colours.Count == 0 ? but : (GEM_TYPE)colours[Random.Next(colours.Count)].Index;
    }

    Work Drill(Player player, long serial)
    {
        var spent = new List<HeldItem>();
        // The pattern both tests for an error and names it: any value but 0 is bound to why and
        // passed on. The other jobs use the same form, and item and gear may be used only after
        // it.
        if (_smithy.Piece(player, serial, out var item, out var gear) is not 0 and var why)
            return Work.Refused(why);
        // The table is keyed by the number of the socket to be added: an item with two sockets
        // reads row 3. Without such a row the item counts as full, even if MaxSocketAmount is
        // higher.
        if (item.Sockets.Count >= gear.MaxSocketAmount || Tables.EquipmentSocketAddTable.TryGetData(item.Sockets.Count + 1) is not { } row)
            return Work.Refused(Errors.MaxSockets);
        if (!_belongings.Take(player.Character!, [(1, row.GoldCost), (row.MaterialItemID, row.MaterialCost)], spent))
            return Work.Refused(Errors.TooPoor);
        Belongings.Note(item, spent);
        // The new index is one above the highest in use, so it can't clash with an existing one:
        // indexes 1 and 2 give 3, and the first socket gets 1. A failed attempt has been paid for
        // as well and costs durability.
        if (Chance(row.SuccessChance))
            item.Sockets.Add(new(item.Sockets.Select(socket => socket.Index).DefaultIfEmpty(0).Max() + 1, AnyColour()));
        else
            _smithy.WearDown(player, item, row.DurabilityOnFail);
        // A failed attempt is answered with result 0 too; the client sees the outcome from the
        // item's sockets and durability.
        return _smithy.Worked(player, item, spent);
    }

    /// <summary>Finds an item and one of its sockets by the socket's index. Returns an error, or 0.</summary>
    int Socket(Player player, long serial, int index, out HeldItem item, out int place)
    {
        place = -1;
        if (_smithy.Piece(player, serial, out item, out _) is not 0 and var why)
            return why;
        // The client names a socket by its Index, which need not match its position in the list.
        // With indexes 1 and 3, index 3 gives place 1.
        place = item.Sockets.FindIndex(socket => socket.Index == index);
        return place < 0 ? Errors.NoSocket : 0;
    }

    Work Recolour(Player player, long serial, int index)
    {
        var spent = new List<HeldItem>();
        if (Socket(player, serial, index, out var item, out var place) is not 0 and var why)
            return Work.Refused(why);
        // The price depends on the quality of the gear, not on the socket or on the gem in it.
        if (Tables.EquipmentSocketColorChangeTable.TryGetData(_smithy.QualityOf(item.Item)) is not { } row)
            return Work.Refused(Errors.CannotUse);
        if (!_belongings.Take(player.Character!, [(1, row.GoldCost), (row.MaterialItemID, row.MaterialCost)], spent))
            return Work.Refused(Errors.TooPoor);
        // Replaces the colour alone; a gem in the socket stays there with its level.
        item.Sockets[place] = item.Sockets[place] with { Colour = AnyColour(but: item.Sockets[place].Colour) };
        return _smithy.Worked(player, item, spent);
    }

    Work SetGem(Player player, long serial, int index, long gemSerial)
    {
        var spent = new List<HeldItem>();
        if (Socket(player, serial, index, out var item, out var place) is not 0 and var why)
            return Work.Refused(why);
        if (Belongings.Held(player, gemSerial) is not { } gem || !Tables.ItemGemTable.IsValidData(gem.Item))
            return Work.Refused(Errors.NoItem);
        // A gem id above 0 marks a filled socket. Without this check the gem already there would
        // be overwritten and lost.
        if (item.Sockets[place].Gem > 0)
            return Work.Refused(Errors.HasGem);
        if (gem.Locked || gem.Expires > 0 || !_gear.MayUse(player, gem.Item))
            return Work.Refused(Errors.CannotUse);
        // Stores all that TakeGem needs to make the gem again. It is read before Lose takes one
        // gem from the held stack, so it doesn't depend on what Lose does to that item.
        item.Sockets[place] = item.Sockets[place] with { Gem = gem.Item, Level = gem.Level, Belong = gem.Belong };
        Belongings.Lose(player.Character!, gem, 1, spent);
        return _smithy.Worked(player, item, spent);
    }

    Work TakeGem(Player player, long serial, int index)
    {
        var spent = new List<HeldItem>();
        if (Socket(player, serial, index, out var item, out var place) is not 0 and var why)
            return Work.Refused(why);
        var (character, socket) = (player.Character!, item.Sockets[place]);
        // An empty socket ends here, as its gem id has no row to take the price from.
        if (Tables.ItemGemTable.TryGetData(socket.Gem) is not { } row)
            return Work.Refused(Errors.NoGem);
        // Checked before the payment, since the gem comes back to the bag as an item of its own.
        if (!_belongings.HasRoom(character, (socket.Gem, 1)))
            return Work.Refused(Errors.NoRoom);
        if (!_belongings.Take(character, [(1, row.UnsocketGoldCost)], spent))
            return Work.Refused(Errors.TooPoor);
        // Keeps index and colour and leaves the gem fields at their defaults, which empties the
        // socket. The local socket still holds the old values, from which the gem is made below.
        item.Sockets[place] = new(socket.Index, socket.Colour);
        var gem = new List<HeldItem>();
        _belongings.Keep(character, new(socket.Gem, 1) { Level = socket.Level, Belong = socket.Belong }, gem);
        return _smithy.Worked(player, item, [.. gem, .. spent]);
    }

    /// <summary>Finds a gem in the bag, or in a socket if <paramref name="index"/> is given. Returns an error, or 0.</summary>
    int Gem(Player player, long serial, int? index, out HeldItem item, out int place, out (int Gem, int Level) gem)
    {
        (place, gem) = (-1, default);
        // With an index, serial names the gear and item is that gear; without one, item is the gem
        // itself. Callers tell the two apart by place, which stays -1 for a loose gem.
        if (index is { } socket)
        {
            if (Socket(player, serial, socket, out item, out place) is not 0 and var why)
                return why;
            gem = (item.Sockets[place].Gem, item.Sockets[place].Level);
        }
        else if ((item = Belongings.Held(player, serial)!) is not null)
            gem = (item.Item, item.Level);
        // If no item was found, the id is still 0 and is looked up like any other. The error
        // depends on whether a loose gem or a socket was asked for.
        return Tables.ItemGemTable.IsValidData(gem.Gem) ? 0
            : index is null ? Errors.NoItem
            : Errors.NoGem;
    }

    Work LevelUpGem(Player player, long serial, int? index, int count)
    {
        var spent = new List<HeldItem>();
        if (Gem(player, serial, index, out var item, out var place, out var gem) is not 0 and var why)
            return Work.Refused(why);
        // Subtracting keeps a huge count from overflowing, as adding it to the level could. With a
        // maximum of 10 and level 7, counts 1 to 3 pass.
        if (count < 1 || count > Tables.ItemGemTable.TryGetData(gem.Gem)!.MaxGemLevel - gem.Level)
            return Work.Refused(Errors.MaxGemLevel);
        if (Tables.GemLevelTable.TryGetData(_smithy.QualityOf(gem.Gem), gem.Level + 1) is not { } row)
            return Work.Refused(Errors.MaxGemLevel);
        // The price comes from the row of the next level, times count: from level 3 by 2 levels,
        // it is twice the cost in row 4. The cast makes the product 64 bits wide.
        if (!_belongings.Take(player.Character!, [(Dust, (long)row.MysticDustCost * count)], spent))
            return Work.Refused(Errors.TooPoor);
        if (place < 0)
            item.Level += count;
        else
            item.Sockets[place] = item.Sockets[place] with { Level = gem.Level + count };
        return _smithy.Worked(player, item, spent);
    }

    /// <summary>Combines two gems of the highest level and the same kind into the next better one.</summary>
    Work ComposeGem(Player player, long serial, int? index, long otherSerial)
    {
        var (character, spent) = (player.Character!, new List<HeldItem>());
        if (Gem(player, serial, index, out var item, out var place, out var gem) is not 0 and var why)
            return Work.Refused(why);
        if (Belongings.Held(player, otherSerial) is not { } other || Tables.GemComposeTable.TryGetData(gem.Gem) is not { } row)
            return Work.Refused(Errors.NoItem);
        // A loose gem can't be combined with itself, and both gems must be the same item.
        if (other == item || other.Item != gem.Gem)
            return Work.Refused(Errors.OtherGem);
        var most = Tables.ItemGemTable.TryGetData(gem.Gem)!.MaxGemLevel;
        // Expiry and lock of item matter just for a loose gem. With a socket, item is the gear
        // around the gem, and its own lock or expiry is no obstacle.
        var isLent = other.Expires > 0 || place < 0 && item.Expires > 0;
        if (gem.Level < most || other.Level < most || other.Locked || place < 0 && item.Locked || isLent)
            return Work.Refused(Errors.CannotUse);
        if (!_belongings.Take(character, [(1, row.GoldCost)], spent))
            return Work.Refused(Errors.TooPoor);
        if (place >= 0)
        {
            // Starts from the belonging stored in the socket and then takes in the other gem, so
            // both gems have a say in the new one. This must come before Lose removes the other
            // gem.
            var made = new Thing(row.ResultItemID, 1) { Belong = item.Sockets[place].Belong }.MadeOf(other);
            item.Sockets[place] = item.Sockets[place] with { Gem = made.Item, Level = 1, Belong = made.Belong };
            Belongings.Lose(character, other, 1, spent);
            return _smithy.Worked(player, item, spent);
        }
        // Two loose gems are both used up and a new item is made. No piece of gear is involved, so
        // the Work has no Piece and OnWork shows nothing to other players.
        var gone = new List<HeldItem>();
        _belongings.Turn(character, [item, other], [(row.ResultItemID, 1)], gone);
        return new Work(0, [.. gone.Concat(spent).Select(_belongings.InfoOf)], []);
    }
}
