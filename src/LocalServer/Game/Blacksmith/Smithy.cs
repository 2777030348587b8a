/*
 * Carries out the smith's work on gear and costumes, and provides the frame that other features
 * use for such work. OnWork ties a request to a job, and the job returns a Work with the error or
 * the changed items, from which OnWork answers the client, updates what others see, spreads news
 * and counts missions. Most jobs begin with Piece, pay through Take, change the item and end in
 * Worked. Upgrade and Melt end in Remake instead, which swaps the item for a new one. The list
 * spent gathers changed items from payment to answer.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Result of the smith's work on an item, for the answer to the client.</summary>
/// <param name="Result">0, or an error; then nothing has changed.</param>
/// <param name="Items">All changed items. The one that was worked on must be the first, as the client takes the first for it.</param>
sealed record Work(int Result, List<ITEM_INFO> Items, List<STAT_INFO> Stats, HeldItem? Piece = null)
{
    /// <summary>Announcement to all players.</summary>
    public PACKET_WORLD_NOTIFY? News { get; init; }

    /// <summary>
    /// For use before a job has changed anything: the lists are empty, so the client would not hear
    /// of a change. Piece stays null, which keeps OnWork from showing an item.
    /// </summary>
    public static Work Refused(int why) => new(why, [], []);
}

/// <summary>Server feature: the smithy, where gear is levelled, enchanted, changed, repaired, upgraded and melted. Everything is checked
/// before anything is taken.</summary>
sealed class Smithy : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Missions _missions = null!;
    readonly News _news = null!;
    readonly Rented _rented = null!;
    readonly Stats _stats = null!;

    /// <summary>
    /// Shards and MagicCoins are ids of items that are charged. Sharpens and Mends are values of
    /// MaterialType that a material must have for Sharpen and for Mend.
    /// </summary>
    const int Shards = 13,
        MagicCoins = 16,
        Sharpens = 1,
        Mends = 2;

    /// <summary>Enchantment level from which failures no longer raise the chance of the next attempt.</summary>
    const int NoBonusFrom = 30;

    public override void Answers()
    {
        OnWork<PACKET_REQ_LEVEL_UP_EQUIPMENT_ITEM, PACKET_ACK_LEVEL_UP_EQUIPMENT_ITEM>(
            (player, request) => LevelUp(player, request.serial_number, request.level_countSpecified ? request.level_count : 1),
            Merit.Upgrade
        );
        OnWork<PACKET_REQ_ENCHANT_EQUIPMENT_ITEM, PACKET_ACK_ENCHANT_EQUIPMENT_ITEM>(
            (player, request) => Sharpen(player, request.serial_number, request.material_item_id),
            Merit.Enchant
        );
        OnWork<PACKET_REQ_OPTION_REROLL_EQUIPMENT_ITEM, PACKET_ACK_OPTION_REROLL_EQUIPMENT_ITEM>(
            (player, request) => ChangeOption(player, request.serial_number, request.option_id),
            Merit.Option
        );
        OnWork<PACKET_REQ_REPAIR_EQUIPMENT_ITEM, PACKET_ACK_REPAIR_EQUIPMENT_ITEM>(
            (player, request) => Mend(player, request.serial_number, request.repair_serial_number)
        );
        OnWork<PACKET_REQ_UPGRADE_EQUIPMENT_ITEM, PACKET_ACK_UPGRADE_EQUIPMENT_ITEM>(
            (player, request) => Upgrade(player, request.serial_number),
            Merit.Upgrade
        );
        OnWork<PACKET_REQ_COMPOSE_EQUIPMENT_ITEM, PACKET_ACK_COMPOSE_EQUIPMENT_ITEM>(
            (player, request) => Melt(player, request.main_serial_number, request.sub_serial_number),
            Merit.Upgrade
        );
        OnWork<PACKET_REQ_RELEASE_BELONG_ITEM, PACKET_ACK_RELEASE_BELONG_ITEM>((player, request) => Free(player, request.serial_number));
        OnWork<PACKET_REQ_MAGIC_ENHANCE_COSTUME_ITEM, PACKET_ACK_MAGIC_ENHANCE_COSTUME_ITEM>(
            (player, request) => Enchant(player, request.serial_number, request.material_item_id, request.option_id),
            Merit.Option
        );
    }

    /// <summary>Handles a request to work on an item: answers it, shows the changed item to other players, and counts it for
    /// missions.</summary>
    public void OnWork<TRequest, TAnswer>(Func<Player, TRequest, Work> work, Merit merit = Merit.None)
        where TRequest : Record, new()
        where TAnswer : Record, IItemWork, new() =>
        Routes.On<TRequest>(
            (player, request) =>
            {
                // The job does all its changes before the answer is built, so what follows reports
                // the finished state.
                var done = work(player, request);
                var answer = new TAnswer { result = done.Result };
                answer.item_info.AddRange(done.Items);
                answer.stat_info.AddRange(done.Stats);
                player.Tell(answer);
                // Other players see just the gear set in use, so a piece worn only in another set
                // isn't shown. After Remake, the piece is the new item.
                if (done.Piece is { } piece && piece.SlotIn(player.Character!.GearSet) > 0 && _gear.SlotOf(piece.Item) > 0)
                    _gear.ShowWorn(player, piece);
                if (done.News is not null)
                    _news.TellWorld(done.News);
                // Result 0 means that the work was done, not that it succeeded: a failed
                // enchantment counts for the mission as well.
                if (done.Result == 0 && merit != Merit.None)
                    _missions.Achieve(player, merit, done.Piece?.Item ?? 0);
            }
        );

    /// <summary>Finds an item that can be worked on. Returns an error, or 0.</summary>
    public int Piece(Player player, long serial, out HeldItem item, out TData_ItemEquipment gear, bool broken = false)
    {
        (item, gear) = (Belongings.Held(player, serial)!, null!);
        // Looks up the gear row only if the item exists. After an error, item or gear can be null,
        // so callers must return before using them.
        if (item is null || (gear = Tables.ItemEquipmentTable.TryGetData(item.Item)!) is null)
            return Errors.NoItem;
        // Pass broken as true to let a broken item through, as Mend does; for other work it has to
        // be repaired first. The right to use the item and its expiry are checked in both cases.
        return !_gear.MayUse(player, item.Item) || item.HasRunOut ? Errors.CannotUse
            : !broken && _gear.IsBroken(item) ? Errors.Broken
            : 0;
    }

    /// <summary>
    /// Gives 0 for an id that isn't in the table, so a price looked up by quality is then searched
    /// under 0.
    /// </summary>
    public int QualityOf(int itemId) => Tables.ItemTable.TryGetData(itemId)?.ItemQualityType ?? 0;

    /// <summary>
    /// Closes a job that kept its item. Call it after the last change, because it reads the item
    /// and the stats as they are now.
    /// </summary>
    public Work Worked(Player player, HeldItem piece, List<HeldItem> spent)
    {
        // WearDown may have taken the piece off by now, so InUse alone isn't enough. A piece
        // listed in spent has its stats recalculated too.
        var worn = piece.InUse || spent.Exists(item => item == piece);
        if (worn)
            _stats.Calculate(player);
        // The piece goes first, as the client expects, and is left out of the rest so that it
        // isn't listed twice.
        return new Work(
            0,
            [_belongings.InfoOf(piece), .. spent.Where(item => item != piece).Select(_belongings.InfoOf)],
            worn ? _stats.StatsOf(player) : [],
            piece
        );
    }

    Work LevelUp(Player player, long serial, int count)
    {
        var spent = new List<HeldItem>();
        if (Piece(player, serial, out var item, out var gear) is not 0 and var why)
            return Work.Refused(why);
        // Written as a subtraction so that a huge count can't overflow. At level 5 of 8, counts 1
        // to 3 pass.
        if (count < 1 || count > gear.MaxEquipmentLevel - item.Level)
            return Work.Refused(Errors.CannotUse);
        // The price is read from the row of the level to be reached and multiplied by count: from
        // 5 by 3 levels, it is three times the cost in row 8.
        if (Tables.EquipmentLevelTable.TryGetData(QualityOf(item.Item), item.Level + count) is not { } row)
            return Work.Refused(Errors.CannotUse);
        if (!_belongings.Take(player.Character!, [(Shards, (long)row.MysticShardCost * count)], spent))
            return Work.Refused(Errors.TooPoor);
        item.Level += count;
        return Worked(player, item, spent);
    }

    Work Sharpen(Player player, long serial, int materialId)
    {
        var spent = new List<HeldItem>();
        if (Piece(player, serial, out var item, out var gear) is not 0 and var why)
            return Work.Refused(why);
        if (item.Enchant >= gear.MaxEnchantLevel)
            return Work.Refused(Errors.MaxEnchant);
        // The row of the next level gives the chance and what a failure costs, even when the stone
        // aims higher. The stone must have the material type for sharpening.
        if (
            Tables.ItemMaterialTable.TryGetData(materialId) is not { MaterialType: Sharpens } material
            || Tables.EquipmentEnchantTable.TryGetData(item.Enchant + 1) is not { } next
        )
            return Work.Refused(Errors.NoItem);
        // Rounded to hundredths of a percent, like in the client. A chance of 2 or more means that the stone raises the item by two levels.
        var chance = Math.Round(next.SuccessChance * material.Parameter * 100, 2) / 100;
        // The whole part of the chance is the number of levels, but at least 1: 0.5 aims one level
        // higher, 2.4 two. The maximum of the item caps it, so from one level below it a chance of
        // 2.4 still gains one.
        var aim = Math.Min(gear.MaxEnchantLevel, item.Enchant + Math.Max(1, (int)chance));
        // The price is that of the level aimed at. A step of two levels pays this one row and not
        // the sum of both.
        if (Tables.EquipmentEnchantTable.TryGetData(aim) is not { } price)
            return Work.Refused(Errors.NoItem);
        if (!_belongings.Take(player.Character!, [(1, price.GoldCost), (materialId, price.MaterialCost)], spent))
            return Work.Refused(Errors.TooPoor);
        // Each earlier failure since the last success adds the same amount: with a rate of 0.02
        // and three failures, 0.06. The last attempt with a bonus is the one from 29 to 30.
        var bonus = item.Enchant + 1 <= NoBonusFrom ? Setting("Enchant_FailBonusRate") * item.Failures : 0;
        // Kept in a variable because the news below needs the outcome after the item has changed.
        var succeeds = Chance(chance + bonus);
        if (succeeds)
            (item.Enchant, item.Failures) = (aim, 0);
        else
        {
            item.Failures++;
            // A failure can lower the level but never raise it: at 12, a row that says 10 gives
            // 10, and one that says 15 leaves 12. With the material named in the setting the level
            // stays, though the failure still counts and durability is still lost.
            if (materialId != (int)Setting("Enchant_SubMaterial_ItemID"))
                item.Enchant = Math.Min(item.Enchant, next.EnchantLevelOnFail);
            WearDown(player, item, next.DurabilityOnFail);
        }
        Belongings.Note(item, spent);
        // Whether the world hears of it depends on the row of the level aimed at, for failures as
        // well as successes. The news gives that level, not the one the item ends up with.
        return Worked(player, item, spent) with
        {
            News = price.IsWorldNoti == 1 ? NewsOf(player.Character!.Name, item.Item, aim, succeeds) : null,
        };
    }

    static PACKET_WORLD_NOTIFY NewsOf(string name, int itemId, int level, bool succeeds) =>
        new()
        {
            msg_type = succeeds ? WORLD_NOTIFY_TYPE.WORLD_NOTIFY_ENCHANT_SUCCESS : WORLD_NOTIFY_TYPE.WORLD_NOTIFY_ENCHANT_FAIL,
            char_name_1 = name,
            entity_id = itemId,
            level = level,
        };

    /// <summary>Reduces an item's durability. At 0 it is taken off, and can't be worn before it is repaired.</summary>
    public void WearDown(Player player, HeldItem item, int loss)
    {
        // Stops at 0: a durability of 1 with a loss of 2 gives 0.
        item.Durability = Math.Max(0, item.Durability - loss);
        if (item.Durability > 0 || !item.InUse)
            return;
        // TakeOff is for the gear set in use, so it is called only if the item is worn there.
        if (item.SlotIn(player.Character!.GearSet) > 0)
            _gear.TakeOff(player, item);
        // Places has an entry for each gear set that holds the item. Clearing it removes the
        // broken item from the other sets as well, so a change of set can't bring it back.
        item.Places.Clear();
    }

    /// <summary>Reduces the durability of one worn item after the hero's death.</summary>
    public List<DEATH_PENALTY_ITEM_INFO> Fall(Player player)
    {
        const int loss = 2;
        var character = player.Character!;
        // Broken items are left out, so the loss falls on a piece that still has durability. If
        // there is none, the list is empty and nothing is reported.
        var worn = character.Items.FindAll(item => item.SlotIn(character.GearSet) > 0 && item.Durability > 0);
        if (worn.Count == 0)
            return [];
        var piece = worn[Random.Next(worn.Count)];
        // Remembered first, since WearDown changes the item itself and the report needs both
        // values.
        var before = piece.Durability;
        WearDown(player, piece, loss);
        _belongings.TellItems(player, [piece]);
        // The piece had durability before, so if it is broken now, WearDown has just taken it off
        // and the client must be told.
        if (_gear.IsBroken(piece))
            _rented.TellTakenOff(player, [piece]);
        return
        [
            new()
            {
                serial_number = piece.Serial,
                old_durability = before,
                now_durability = piece.Durability,
            },
        ];
    }

    Work ChangeOption(Player player, long serial, int optionId)
    {
        var spent = new List<HeldItem>();
        if (Piece(player, serial, out var item, out var gear) is not 0 and var why)
            return Work.Refused(why);
        var place = item.Options.FindIndex(option => option.Id == optionId);
        // Unique options and skill options are fixed. The option must also be on this item, as its
        // place is needed for the replacement.
        if (place < 0 || Tables.EquipmentOptionTable.TryGetData(optionId) is not { IsUnique: 0, EquipmentOptionType: not Gear.SkillOption })
            return Work.Refused(Errors.NoReroll);
        if (Tables.EquipmentOptionRerollTable.TryGetData(QualityOf(item.Item)) is not { } price)
            return Work.Refused(Errors.NoReroll);
        // Rolled before the payment, so that the player isn't charged when no option can be
        // rolled. The new one comes from the option category of the gear.
        if (_gear.RollOption(item, row => row.EquipmentOptionCategoryType == gear.EquipmentOptionCategoryType) is not { } option)
            return Work.Refused(Errors.NoReroll);
        if (!_belongings.Take(player.Character!, [(1, price.GoldCost), (price.MaterialItemID, price.MaterialCost)], spent))
            return Work.Refused(Errors.TooPoor);
        // Put in the same place, so the other options keep their order.
        item.Options[place] = option;
        return Worked(player, item, spent);
    }

    Work Mend(Player player, long serial, long kitSerial)
    {
        var spent = new List<HeldItem>();
        // The one job that accepts a broken item, since repairing is what makes it usable again.
        if (Piece(player, serial, out var item, out _, broken: true) is not 0 and var why)
            return Work.Refused(why);
        // The same table is read twice: the quality of the damaged item sets the price, that of
        // the kit the chance of success.
        if (
            Belongings.Held(player, kitSerial) is not { } kit
            || Tables.ItemMaterialTable.TryGetData(kit.Item) is not { MaterialType: Mends }
            || Tables.EquipmentRepairTable.TryGetData(QualityOf(item.Item)) is not { } price
            || Tables.EquipmentRepairTable.TryGetData(QualityOf(kit.Item)) is not { } skill
        )
            return Work.Refused(Errors.NoItem);
        if (item.Durability >= item.MaxDurability)
            return Work.Refused(Errors.NotWorn);
        // The kit is charged by item id, not by the serial that was sent, and MaterialCost says
        // how many of that item are needed.
        if (!_belongings.Take(player.Character!, [(1, price.GoldCost), (kit.Item, price.MaterialCost)], spent))
            return Work.Refused(Errors.TooPoor);
        // Repairs fully or not at all. After a failure the durability stays as it was and the
        // price is gone.
        if (Chance(skill.RepairChance))
            item.Durability = item.MaxDurability;
        return Worked(player, item, spent);
    }

    /// <summary>Replaces an item by a new one that keeps its enchantment, forge level, lock and slot.</summary>
    Work Remake(Player player, HeldItem old, int result, List<HeldItem> spent)
    {
        // Call this after the payment and after all checks, as it can't refuse. Whatever the new
        // piece is to inherit must already be on old.
        var character = player.Character!;
        var made = _belongings.Make(new Thing(result, 1).MadeOf([old, .. spent]));
        (made.Amount, made.Enchant, made.Forge, made.Locked) = (1, old.Enchant, old.Forge, old.Locked);
        (made.Sockets, made.Places) = (old.Sockets, old.Places);
        (old.Places, old.Sockets) = ([], []);
        // By now sockets and places belong to the new piece, and old has fresh empty lists, so
        // losing it can't touch them. The list gone isn't sent, because old is named in the answer
        // anyway.
        var gone = new List<HeldItem>();
        Belongings.Lose(character, old, old.Amount, gone);
        character.Items.Add(made);
        // Comes after the swap, so that the stats count the new piece in place of the old one.
        _stats.Calculate(player);
        // The old item comes first, as the client takes the first for the one worked on. Piece is
        // the new one, so it is what other players see and what counts for missions.
        return new Work(
            0,
            [_belongings.InfoOf(old), _belongings.InfoOf(made), .. spent.Where(item => item != old).Select(_belongings.InfoOf)],
            made.InUse ? _stats.StatsOf(player) : [],
            made
        );
    }

    bool IsFinished(HeldItem item, TData_ItemEquipment gear) => item.Level >= gear.MaxEquipmentLevel;

    Work Upgrade(Player player, long serial)
    {
        var spent = new List<HeldItem>();
        if (Piece(player, serial, out var item, out var gear) is not 0 and var why)
            return Work.Refused(why);
        // An item without a row here has nothing to be upgraded to.
        if (Tables.EquipmentUpgradeTable.TryGetData(item.Item) is not { } row)
            return Work.Refused(Errors.NoItem);
        if (!IsFinished(item, gear))
            return Work.Refused(Errors.NotFinished);
        // The player must be able to use the result as well, not just the present item.
        if (item.Expires > 0 || !_gear.MayUse(player, row.ResultItemID))
            return Work.Refused(Errors.CannotUse);
        Thing[] price =
        [
            (1, row.GoldCost),
            (row.MaterialItem, row.MaterialCost),
            (row.MaterialItem2, row.MaterialCost2),
            (row.MaterialItem3, row.MaterialCost3),
            (row.MaterialItem4, row.MaterialCost4),
            (row.MaterialItem5, row.MaterialCost5),
        ];
        // Remake runs only once the whole price is paid, and gets spent so that the materials
        // reach MadeOf and the answer.
        return _belongings.Take(player.Character!, price, spent)
            ? Remake(player, item, row.ResultItemID, spent)
            : Work.Refused(Errors.TooPoor);
    }

    Work Melt(Player player, long mainSerial, long subSerial)
    {
        var spent = new List<HeldItem>();
        if (Piece(player, mainSerial, out var main, out var gear) is not 0 and var why)
            return Work.Refused(why);
        if (Piece(player, subSerial, out var sub, out var other) is not 0 and var because)
            return Work.Refused(because);
        // Both pieces must agree in equipment type, quality and level, but may be different items.
        // The main piece must allow melting, and the pair of type and quality decides the result.
        if (
            main == sub
            || (gear.EquipmentType, QualityOf(main.Item), main.Level) != (other.EquipmentType, QualityOf(sub.Item), sub.Level)
            || Tables.ItemTable.TryGetData(main.Item) is not { ItemComposeable: not 0 }
            || Tables.EquipmentComposeTable.TryGetData(gear.EquipmentType, QualityOf(main.Item)) is not { } row
        )
            return Work.Refused(Errors.NoItem);
        if (!IsFinished(main, gear) || !IsFinished(sub, other))
            return Work.Refused(Errors.NotFinished);
        // The second piece is used up, so it may not be locked or hold gems, which would be lost
        // with it. The main piece may have both, as Remake carries lock and sockets over.
        if (
            main.Expires > 0
            || sub.Expires > 0
            || sub.Locked
            || sub.Sockets.Exists(socket => socket.Gem > 0)
            || !_gear.MayUse(player, row.ResultItemID)
        )
            return Work.Refused(Errors.CannotUse);
        if (!_belongings.Take(player.Character!, [(1, row.GoldCost)], spent))
            return Work.Refused(Errors.TooPoor);
        // It doesn't matter which piece was chosen first: the better sharpening and all sockets are kept.
        (main.Enchant, main.Forge) = (Math.Max(main.Enchant, sub.Enchant), Math.Max(main.Forge, sub.Forge));
        // Adds just the sockets that the main piece lacks: with 2 on main and 3 on sub, the third
        // of sub is added, which makes 3. Those of main keep their gems.
        main.Sockets.AddRange(sub.Sockets.Skip(main.Sockets.Count));
        // The new piece is worn in every gear set in which one of the two was worn.
        main.Places.AddRange(sub.Places.FindAll(place => main.SlotIn(place.Set) == 0));
        // Recorded in spent, so that the answer tells the client that the second piece is gone.
        Belongings.Lose(player.Character!, sub, sub.Amount, spent);
        // Remake copies from main, so all that was merged above has to be on it by now.
        return Remake(player, main, row.ResultItemID, spent);
    }

    Work Free(Player player, long serial)
    {
        var spent = new List<HeldItem>();
        // Looks the item up without Piece, so it need not be gear and may be broken. The price
        // depends on its quality.
        if (Belongings.Held(player, serial) is not { } item || Tables.EquipmentUnbindTable.TryGetData(QualityOf(item.Item)) is not { } row)
            return Work.Refused(Errors.NoItem);
        // Only a general bond can be released, and not while the item is in use or has an expiry.
        if (item.Belong != BELONG_TYPE.BELONG_GENERAL || item.InUse || item.Expires > 0)
            return Work.Refused(Errors.CannotUse);
        if (!_belongings.Take(player.Character!, [(1, row.GoldCost), (row.MaterialItemID, row.MaterialCost)], spent))
            return Work.Refused(Errors.TooPoor);
        item.Belong = BELONG_TYPE.BELONG_NONE;
        return Worked(player, item, spent);
    }

    /// <summary>Enchants a costume: adds an option, or replaces the one with this id.</summary>
    Work Enchant(Player player, long serial, int materialId, int optionId)
    {
        var spent = new List<HeldItem>();
        if (
            Belongings.Held(player, serial) is not { } item
            || Tables.ItemCostumeTable.TryGetData(item.Item) is not { } costume
            || Tables.CostumeMagicEnhanceTable.TryGetData(materialId) is not { } row
        )
            return Work.Refused(Errors.NoItem);
        // The id has two meanings: that of an option on the costume, which is replaced, or the
        // number of a free slot from 0 to 2. An existing option goes first.
        var place = item.Options.FindIndex(option => option.Id == optionId);
        // With one option and a maximum of 3, the numbers 1 and 2 stand for a free slot. Either
        // way the new option is added at the end of the list, so 2 also lands in second place.
        var isEmpty = place < 0 && optionId is >= 0 and <= 2 && optionId >= item.Options.Count && optionId < costume.MagicEnhanceMaxCount;
        if (place < 0 && !isEmpty || !_gear.MayUse(player, item.Item) || item.HasRunOut)
            return Work.Refused(Errors.CannotUse);
        // Rolled from the option group of the material, and before the payment, so that a roll
        // without a result costs nothing.
        if (_gear.RollOption(item, option => option.EquipmentOptionGroupID == row.EquipmentOptionGroupID) is not { } rolled)
            return Work.Refused(Errors.NoReroll);
        if (!_belongings.Take(player.Character!, [(MagicCoins, row.MagicCoinCost), (materialId, 1)], spent))
            return Work.Refused(Errors.TooPoor);
        // Scales the rolled value for this costume: 10 with a correction of 0.5 is stored as 5.
        rolled = rolled with { Value = rolled.Value * costume.BodySetCorrectionValue };
        if (isEmpty)
            item.Options.Add(rolled);
        else
            item.Options[place] = rolled;
        return Worked(player, item, spent);
    }
}

static partial class Errors
{
    /// <summary>
    /// Codes for the result field of an answer. The jobs take 0 for success, so no error may have
    /// that value.
    /// </summary>
    public const int MaxEnchant = 134025,
        NoReroll = 134044,
        NotFinished = 134075,
        NoSocket = 134077,
        HasGem = 134078,
        NoGem = 134079,
        MaxGemLevel = 134080,
        MaxSockets = 134076,
        OtherGem = 134081,
        NotBreakable = 134033,
        NotCraftable = 134034,
        NotWorn = 134082,
        MaxExchange = 134086,
        MaxExchangeTotal = 134087;
}
