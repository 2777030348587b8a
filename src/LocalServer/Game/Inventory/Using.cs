/*
 * Handles the use of one or more pieces of a held item, and offers slot growth, elixir limits, the
 * skill list and chest rewards to other features. The request handler calls Use once for each
 * piece; Use finds the table that knows the item and applies the effect at once. Chest contents
 * are only collected in a list, and after the last piece Turn exchanges the used pieces for them
 * in one step. The answer packet is passed along and filled on the way, and its use_item_id also
 * marks items that work only once in a request.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Types of consumable items, as numbered in their table.</summary>
enum Consumable
{
    /// <summary>
    /// The numbers must match ConsumableType in the item table, as rows are cast to this enum. A
    /// number not listed here ends in the default branch of Use, where MayGrow refuses it.
    /// </summary>
    Experience = 1,
    Slots = 3,
    Reputation = 6,
    Unlearning = 8,
    PotionSlots = 9,
}

/// <summary>Server feature: using items such as potions, elixirs, skill books, chests and bag extensions. Of several pieces only those that
/// have an effect are used up.</summary>
sealed class Using : Feature
{
    readonly Belongings _belongings = null!;
    readonly Buffs _buffs = null!;
    readonly Gear _gear = null!;
    readonly Levels _levels = null!;
    readonly Masteries _masteries = null!;
    readonly Missions _missions = null!;
    readonly News _news = null!;
    readonly Reputation _reputation = null!;
    readonly Shop _shop = null!;
    readonly Stats _stats = null!;
    readonly Storage _storage = null!;
    readonly Strikes _strikes = null!;

    /// <summary>
    /// These two items are recognized by their number: the first is handled before the tables are
    /// searched, the second extends its running buff instead of being refused.
    /// </summary>
    const int MasteryReset = 1201,
        Booster = 2100310;

    /// <summary>Longest time in seconds to which repeated boosters can add up.</summary>
    const long LongestBoost = 9 * 3600;

    public override void Answers() =>
        Routes.On<PACKET_REQ_USE_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_USE_ITEM();
                // The first list holds stacks whose new state the client must see, the second
                // holds things from chests that the hero doesn't have yet.
                var (changed, found) = (new List<HeldItem>(), new List<Thing>());
                var used = 0;
                // The amount must lie between 1 and the size of the stack, so the loop below can't
                // use more pieces than there are.
                if (Belongings.Held(player, request.serial_number) is not { } item || request.amount < 1 || request.amount > item.Amount)
                    answer.result = Errors.NoItem;
                else if (player.Dead || item.HasRunOut || !_gear.MayUse(player, item.Item))
                    answer.result = Errors.CannotUse;
                else
                {
                    // Stops at the first piece that has no effect and keeps its error, which
                    // reaches the client only if no piece worked.
                    while (used < request.amount && (answer.result = Use(player, item.Item, answer, changed, found)) == 0)
                        used++;
                    // Partial success counts as success: if 5 are requested and the third is
                    // refused, 2 are used up and the result is 0.
                    if (used > 0)
                    {
                        answer.result = 0;
                        // Remembered before Turn, because the slot is still needed when the stack
                        // is used up.
                        var slot = item.Slot;
                        // Items of the same kind are added together, so that what doesn't fit into the bag comes in one letter for each.
                        _belongings.Turn(
                            player.Character!,
                            [item],
                            found
                                .GroupBy(thing => thing with { Amount = 0 })
                                .Select(kind => kind.Key with { Amount = kind.Sum(one => one.Amount) }),
                            changed,
                            used
                        );
                        // Only tonic slots, from 3 up, are handed to another stack or kept for
                        // later; the two slots for health and mana potions are not.
                        if (item.Amount == 0 && slot >= Potions.FirstTonic)
                            Potions.PassOn(player.Character!, item.Item, slot, changed);
                        // Set here for all kinds of items, as most branches of Use leave it at 0
                        // during the loop.
                        answer.use_item_id = item.Item;
                        answer.item_list.AddRange(changed.Select(_belongings.InfoOf));
                    }
                }
                player.Tell(answer);
                if (answer.result != 0)
                    return;
                // The follow-up work comes after the answer has been sent, and is skipped if no
                // piece was used.
                _news.TellJackpots(player.Character!, answer.use_item_id, found);
                _missions.Achieve(player, Merit.UseItem, answer.use_item_id, used);
                _levels.TellVitals(player);
                // Use only checks that there is something to reset; the masteries are forgotten
                // here, once for the whole request.
                if (answer.use_item_id == MasteryReset)
                    _masteries.ForgetMastery(player);
            }
        );

    /// <summary>Uses one piece of an item. Returns 0 or an error.</summary>
    int Use(Player player, int itemId, PACKET_ACK_USE_ITEM answer, List<HeldItem> changed, List<Thing> found)
    {
        var character = player.Character!;
        // The masteries are still there until the handler resets them, so their count alone would
        // let further pieces through. The mark set by Once refuses the second piece, and a request
        // for 5 uses up 1.
        if (itemId == MasteryReset)
            return character.MasteryStats.Count > 0 && answer.use_item_id == 0 && Once(answer, itemId) ? 0 : Errors.CannotUse;
        // The tables are asked in a fixed order, and the first one that has the item decides what
        // it does.
        if (Tables.ItemConsumable.TryGetData(itemId) is { } row)
        {
            switch ((Consumable)row.ConsumableType)
            {
                case Consumable.Experience:
                    if (!_levels.MayLearn(character))
                        return Errors.NothingToLearn;
                    _levels.GainExperience(player, row.Parameter);
                    return 0;
                // Without a zone this case doesn't match, and the item falls through to the
                // default branch, where MayGrow refuses it.
                case Consumable.Reputation when player.Zone is { } zone:
                    if (!_reputation.IsKept(zone.Id))
                        return Errors.NoRepute;
                    // Tested again for each piece, so a stack stops being used up as soon as the
                    // zone's highest demand is met.
                    if (character.Reputation.GetValueOrDefault(zone.Id) >= _reputation.MostAskedFor(zone.Id))
                        return Errors.TrustedEnough;
                    _reputation.GainReputation(player, zone.Id, row.Parameter);
                    return 0;
                case Consumable.Unlearning:
                    // The refund goes straight into the changed stacks and not through the list of
                    // found things.
                    return Unlearn(player, changed) ? 0 : Errors.CannotUse;
                default:
                    // Slots are added one piece at a time, so each check already counts what the
                    // pieces before it have added.
                    if (!MayGrow(character, (itemId, 1)))
                        return Errors.CannotUse;
                    Grow(character, (itemId, 1), answer);
                    return 0;
            }
        }
        if (Tables.ItemElixirTable.IsValidData(itemId))
            return Drink(player, itemId, answer) ? 0 : Errors.CannotUse;
        if (Tables.ItemSkillBookTable.TryGetData(itemId) is { } book)
            return Read(player, book.SkillID) ? 0 : Errors.MaxLevel;
        if (Tables.ItemTreasureBoxTable.TryGetData(itemId) is { } box)
            return Open(character, box, found);
        return Tables.ItemPotionTable.TryGetData(itemId) is { } potion ? Swallow(player, potion, answer) : Errors.CannotUse;
    }

    /// <summary>
    /// Marks the item as used in this request. It returns true so that it can end a chain of
    /// conditions, where it runs only if the ones before it hold.
    /// </summary>
    static bool Once(PACKET_ACK_USE_ITEM answer, int itemId)
    {
        answer.use_item_id = itemId;
        return true;
    }

    /// <summary>
    /// Takes one of three ways: a running booster is prolonged, a potion with a status effect adds
    /// a buff, and the others restore health or mana at once.
    /// </summary>
    int Swallow(Player player, TData_ItemPotion potion, PACKET_ACK_USE_ITEM answer)
    {
        if (Tables.ZoneTable.TryGetData(player.Zone?.Id ?? 0) is not { IsPotionUsable: not 0 })
            return Errors.CannotUse;
        // Applies only while the booster's buff is running; the first booster goes on to the
        // branch below, which starts it.
        if (potion.ItemID == Booster && player.Character!.Buffs.Find(buff => buff.Effect == potion.StatusEffectID) is { } boost)
        {
            // The limit is compared with the time left before adding: at 32,400 seconds or more
            // the piece is refused.
            if (boost.Ends - Stamp >= LongestBoost)
                return Errors.CannotUse;
            boost.Ends += (long)(Tables.StatusEffectTable.TryGetData(boost.Effect)?.Duration ?? 0);
            player.Tell(new PACKET_ACK_UPDATE_BUFF { buff_info = Buffs.InfoOf(boost) });
            return 0;
        }
        if (potion.StatusEffectID > 0)
        {
            // A second potion of the same kind would only restart the effect.
            if (answer.use_item_id == potion.ItemID)
                return Errors.CannotUse;
            // Renegades can't use potions of peace.
            if (_strikes.BringsPeace(potion.StatusEffectID) && Renegades.IsRenegade(player.Character!))
                return Errors.CannotUse;
            _buffs.AddBuff(player, potion.StatusEffectID, 0, 1);
            // Makes the check above refuse the next piece, so that a request for 3 uses up 1.
            answer.use_item_id = potion.ItemID;
            return 0;
        }
        // A potion is accepted up to 0.3 seconds early: one that is ready at 110 works from 109.7.
        // A skill without an entry counts as ready.
        if (player.ReadyAt.GetValueOrDefault(potion.SkillID) > Now + 0.3)
            return Errors.CannotUse;
        player.ReadyAt[potion.SkillID] = Now + (Tables.SkillActiveTable.TryGetData(potion.SkillID)?.CooldownTime ?? 0);
        // Numbers above 20010 that don't end in 0 restore half of the maximum, the others 35
        // percent: 20011 gives 0.5, but 20010 gives 0.35.
        var strength = potion.ItemID % 10 >= 1 && potion.ItemID >= 20010 ? 0.5f : 0.35f;
        // Needed to report the real gain, as the maximum caps it: 900 of 1000 health plus 350 ends
        // at 1000, a change of 100.
        var before = (player.Health, player.Mana);
        if (potion.PotionType == 1)
            player.Health = Math.Min(player.MaxHealth, player.Health + player.MaxHealth * strength);
        else
            player.Mana = Math.Min(player.MaxMana, player.Mana + player.MaxMana * strength);
        answer.stat_list.AddRange([Stats.InfoOf(STAT_TYPE.HP, player.Health), Stats.InfoOf(STAT_TYPE.MP, player.Mana)]);
        // The client shows how much a potion gives back only if a packet about its skill says so.
        var restored = new SKILL_FIRE_RESULT
        {
            object_id = player.ObjectId,
            fire_result = SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL,
            changed_hp = (int)(player.Health - before.Health),
            changed_mp = (int)(player.Mana - before.Mana),
            current_hp = player.Health,
        };
        player.Tell(new PACKET_ACK_SKILL_FIRE { skill_id = potion.SkillID, result_list = { restored } });
        return 0;
    }

    // ---- Extensions of bag and storage

    bool IsStorageSlot(int itemId) => Tables.GoodsTable.TryGetData((int)Setting("Goods_Function_StorageSlot"))?.ItemID == itemId;

    /// <summary>Whether this many slots can still be added.</summary>
    public bool MayGrow(Character character, Thing places)
    {
        if (Tables.ItemConsumable.TryGetData(places.Item) is not { } row)
            return false;
        // Each piece adds the row's parameter: 2 pieces with a parameter of 5 need room for 10
        // slots.
        var more = row.Parameter * places.Amount;
        // The storage case must stand before the general one for slots, or storage items would be
        // measured against the bag. A missing account or a missing table row for the bag gives
        // false.
        return (Consumable)row.ConsumableType switch
        {
            Consumable.Slots when IsStorageSlot(places.Item) => _storage.AccountOf(character) is { } account
                && _storage.StorageSize(account) + more <= Setting("StorageSlotMax"),
            Consumable.Slots => _belongings.SizeOf(character, ITEM_CONTAINER_CATEGORY.COMMON) + more
                <= Tables.ItemContainerTypeTable.TryGetData((int)ITEM_CONTAINER_CATEGORY.COMMON)?.MaxSlotAmount,
            Consumable.PotionSlots => character.PotionSlots + more <= Potions.MostPotionSlots,
            _ => false,
        };
    }

    /// <summary>Adds slots. For bag and storage the answer only has the bought ones, as the client adds those that every hero
    /// has.</summary>
    public void Grow(Character character, Thing places, PACKET_ACK_USE_ITEM answer)
    {
        // Checks no limit and relies on the item's row and, for storage, the account being there,
        // so MayGrow must have agreed first.
        var row = Tables.ItemConsumable.TryGetData(places.Item)!;
        var more = (int)(row.Parameter * places.Amount);
        switch ((Consumable)row.ConsumableType)
        {
            case Consumable.Slots when IsStorageSlot(places.Item):
                var account = _storage.AccountOf(character)!;
                // Storage slots are kept on the account, while those of the bag and for potions
                // are kept on the character.
                account.BoughtStorageSlots += more;
                answer.account_item_container_info = new()
                {
                    item_container_category = ITEM_CONTAINER_CATEGORY.COMMON,
                    available_slot_size = account.BoughtStorageSlots,
                };
                break;
            case Consumable.Slots:
                character.BoughtBagSlots += more;
                answer.item_container_info = new()
                {
                    item_container_category = ITEM_CONTAINER_CATEGORY.COMMON,
                    available_slot_size = character.BoughtBagSlots,
                };
                break;
            case Consumable.PotionSlots:
                // Unlike the other two, this sends the full total: a hero with the initial 4 slots
                // who adds 1 is told 5.
                answer.consumption_slot_size = character.PotionSlots += more;
                break;
        }
    }

    // ---- Elixirs and skills

    static readonly (STAT_TYPE Stat, Func<TData_ClassElixirMaxStat, int> ValueOf)[] ElixirBounds =
        Stats.StatColumns<TData_ClassElixirMaxStat>();

    /// <summary>Highest total bonus from elixirs at the hero's level, by stat.</summary>
    public Dictionary<int, int> MostByElixirs(Character character) =>
        Tables.ClassElixirMaxStatTable.TryGetData(character.Level, character.Class) is { } bound
            ? ElixirBounds.ToDictionary(static column => (int)column.Stat, column => column.ValueOf(bound))
            : [];

    /// <summary>Adds an elixir's permanent bonus, up to the limit of the hero's level.</summary>
    bool Drink(Player player, int itemId, PACKET_ACK_USE_ITEM answer)
    {
        var character = player.Character!;
        var grown = false;
        // An elixir can raise several stats. It is used up if at least one of them grows, and
        // refused if all are at their limit or it has no rows.
        foreach (var row in Tables.ItemElixirStatTable.TryGetDataListById(itemId) ?? [])
        {
            // A stat without a limit for this class and level gets 0, so it can't grow.
            var most = MostByElixirs(character).GetValueOrDefault(row.StatType);
            var held = character.Elixirs.GetValueOrDefault(row.StatType);
            if (held >= most)
                continue;
            // The upper bound of Next is exclusive, hence the 1 added. The roll is cut at the
            // limit: with 95 held, a limit of 100 and a roll of 8, the result is 100.
            character.Elixirs[row.StatType] = Math.Min(most, held + Random.Next(row.MinStatValue, row.MaxStatValue + 1));
            grown = true;
        }
        if (!grown)
            return false;
        _stats.Calculate(player);
        // Several elixirs can be drunk in one request and share this answer, so the lists are
        // emptied first and end up with only the latest values.
        answer.elixir_stat_info_list.Clear();
        answer.elixir_stat_info_list.AddRange(ElixirsOf(character));
        answer.stat_list.Clear();
        answer.stat_list.AddRange(_stats.StatsOf(player));
        return true;
    }

    public static IEnumerable<STAT_INFO> ElixirsOf(Character character) =>
        character.Elixirs.Select(stat => Stats.InfoOf((STAT_TYPE)stat.Key, stat.Value));

    bool Read(Player player, int skill)
    {
        var character = player.Character!;
        // An unknown skill counts as level 0, so its first book teaches level 1. If the next level
        // has no row or asks for a higher hero level, the book is kept.
        var next = character.Skills.GetValueOrDefault(skill) + 1;
        if (Tables.SkillLevelTable.TryGetData(skill, next) is not { } row || row.RequireLevel > character.Level)
            return false;
        // Stored before TellSkills, which calculates and sends the stats from the new level.
        character.Skills[skill] = next;
        _missions.Achieve(player, Merit.LearnSkill, skill);
        TellSkills(player);
        return true;
    }

    /// <summary>Resets all skills to their first level and refunds the cost.</summary>
    bool Unlearn(Player player, List<HeldItem> changed)
    {
        var character = player.Character!;
        var paid = new List<Thing>();
        // Works on a copy, as the levels are changed inside the loop. Skills at level 1 have
        // nothing to give back.
        foreach (var (skill, level) in character.Skills.Where(skill => skill.Value > 1).ToList())
        {
            // Skills from books keep their levels, as the books are used up.
            if (Tables.SkillTable.TryGetData(skill) is not { IsSkillBookRequired: 0 })
                continue;
            // Refunds each level from the second up to the current one: a skill at level 4 returns
            // the costs of levels 2, 3 and 4, with up to two currencies for each.
            for (var learned = 2; learned <= level; learned++)
                if (Tables.SkillLevelTable.TryGetData(skill, learned) is { } row)
                    paid.AddRange(((Thing[])[(row.ItemID_1, row.Cost_1), (row.ItemID_2, row.Cost_2)]).Where(cost => cost.Amount > 0));
            character.Skills[skill] = 1;
        }
        // With nothing to refund the piece isn't used up. This also ends a request for several, as
        // the first piece has already reset the skills.
        if (paid.Count == 0)
            return false;
        _belongings.Give(
            character,
            paid.GroupBy(cost => cost.Item).Select(cost => new Thing(cost.Key, cost.Sum(one => one.Amount))),
            changed
        );
        TellSkills(player);
        return true;
    }

    /// <summary>Sends all of the hero's skills and his new stats.</summary>
    public void TellSkills(Player player)
    {
        // Must come before StatsOf, so that the packet carries stats that match the skills in it.
        _stats.Calculate(player);
        var skills = player.Character!.Skills.Select(skill => new SKILL_INFO { skill_id = skill.Key, skill_level = skill.Value });
        player.Tell(new PACKET_ACK_SKILL_INIT { skill_info = { skills }, stat_info = { _stats.StatsOf(player) } });
    }

    // ---- Chests

    /// <summary>Opens a chest and adds its content to <paramref name="found"/>. Only the first of several needs free slots; the content of
    /// the others may come by mail.</summary>
    int Open(Character character, TData_ItemTreasureBox box, List<Thing> found)
    {
        // An empty list means that this is the first chest of the request, the only one for which
        // room is checked.
        if (found.Count == 0 && _belongings.FreeIn(character, ITEM_CONTAINER_CATEGORY.COMMON) < SlotsNeeded(character, box))
            return Errors.NoRoom;
        // A package gives all the rows that InsideFor returns, other chests give the single row
        // that is drawn, or nothing if the draw returns null.
        var inside =
            box.TreasureBoxType != ItemKind.Package
                ? _shop.Draw(character, box.ItemID) is { } drawn
                    ? [drawn]
                    : []
                : _shop.InsideFor(character, box.ItemID);
        if (inside.Count == 0)
            return Errors.CannotUse;
        // Amounts and enchantments are rolled here, separately for each chest. Nothing is in the
        // bag yet; the handler adds up equal things and hands them over.
        found.AddRange(inside.Select(Inside));
        return 0;
    }

    /// <summary>Free slots of the bag that a chest needs. Companions and costumes don't go into the bag.</summary>
    int SlotsNeeded(Character character, TData_ItemTreasureBox box) =>
        Math.Min(
            box.MaxItemSlotRequired,
            _shop.InsideFor(character, box.ItemID).Count(row => _belongings.ContainerOf(row.RewardItemID) == ITEM_CONTAINER_CATEGORY.COMMON)
        );

    /// <summary>
    /// Turns a reward row into a thing with a rolled amount, both bounds included: 2 to 4 can give
    /// 2, 3 or 4. A row without a duration gives a permanent item, even if the item table has one;
    /// with 24 in the row and 168 in the table, it lasts 168 hours. The enchantment stays 0 unless
    /// the row allows one and its chance succeeds.
    /// </summary>
    public Thing Inside(TData_ItemTreasureBoxReward row) =>
        new(row.RewardItemID, Random.Next(row.MinAmount, row.MaxAmount + 1))
        {
            // An item from a chest lasts at least as long as its own table row says.
            Hours = row.Duration > 0 ? Math.Max(row.Duration, Tables.ItemTable.TryGetData(row.RewardItemID)?.Duration ?? 0) : 0,
            Belong = (BELONG_TYPE)row.SetBelong,
            Enchant = row.EnchantMax > 0 && Chance(row.EnchantRate) ? Random.Next(row.EnchantMin, row.EnchantMax + 1) : 0,
        };
}
