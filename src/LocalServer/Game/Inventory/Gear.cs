/*
 * Lets heroes put on, take off and swap gear, turns what they wear into stats and battle power,
 * and rolls the random values of new gear. A request changes an item's slot or the set in use,
 * then has the stats calculated anew, then fills the answer, so that it carries the new state.
 * Strengthen collects the result: it goes through the worn items, adds main stats, gems, relic
 * values and options, and then the set bonuses. Belongings calls RollOptions and RollRelic when it
 * makes an item. Slot 0 means "not worn" throughout.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: gear. A hero has two sets, of which he wears one; each item adds to his stats and battle power.</summary>
sealed class Gear : Feature
{
    readonly Belongings _belongings = null!;
    readonly Stats _stats = null!;

    const int MostGearSets = 2;

    /// <summary>Type of an option that gives a passive skill instead of a stat.</summary>
    public const int SkillOption = 2;

    /// <summary>Id of the ticket that allows wearing gear made for other levels.</summary>
    const int LevelToken = 110;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_ATTACH_EQUIPMENT_ITEM>(PutOn);
        Routes.On<PACKET_REQ_DETACH_EQUIPMENT_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_EQUIPMENT_ITEM();
                var set = player.Character!.GearSet;
                // Only an item worn in the current set can be taken off. One that is worn just in
                // the other set is refused like a missing one.
                if (Belongings.Held(player, request.serial_number) is not { } item || SlotOf(item.Item) == 0 || item.SlotIn(set) == 0)
                    answer.result = Errors.NoItem;
                else
                {
                    // InfoOf reads the item as it is at the call, so the slot must be cleared
                    // first.
                    TakeOff(player, item);
                    answer.item_info.Add(_belongings.InfoOf(item));
                    _stats.Calculate(player);
                    answer.stat_info.AddRange(_stats.StatsOf(player));
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_SWAP_EQUIPMENT_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_SWAP_EQUIPMENT_ITEM();
                // Sets are counted from 0, so only 0 and 1 pass. WornBy and PutOn use the stored
                // index without checking it again.
                if (request.index is < 0 or >= MostGearSets || player.Dead)
                    answer.result = Errors.CannotUse;
                else
                {
                    answer.index = player.Character!.GearSet = request.index;
                    _stats.Calculate(player);
                    answer.stat_info.AddRange(_stats.StatsOf(player));
                    // This query runs only when the packet is filled. As GearSet has changed by
                    // then, it finds the items of the new set.
                    var worn = WornBy(player.Character).Select(_belongings.InfoOf);
                    player.Zone?.Tell(
                        new PACKET_NTF_SWAP_EQUIPMENT_ITEM { object_id = player.ObjectId, equipment_item_info = { worn } },
                        except: player
                    );
                }
                player.Tell(answer);
            }
        );
    }

    void PutOn(Player player, PACKET_REQ_ATTACH_EQUIPMENT_ITEM request)
    {
        var answer = new PACKET_ACK_ATTACH_EQUIPMENT_ITEM();
        var (character, set) = (player.Character!, player.Character!.GearSet);
        // The pattern refuses slot 0 and keeps the slot number for the branches below.
        if (Belongings.Held(player, request.serial_number) is not { } item || SlotOf(item.Item) is not (> 0 and var slot))
            answer.result = Errors.NoItem;
        else if (!MayUse(player, item.Item) || item.HasRunOut)
            answer.result = Errors.CannotUse;
        else if (IsBroken(item))
            answer.result = Errors.Broken;
        else
        {
            // A slot holds one item per set, so the previous one must make way, and the answer
            // lists both. An item put on again where it already is doesn't displace itself.
            if (WornBy(character).FirstOrDefault(other => other != item && other.SlotIn(set) == slot) is { } before)
            {
                before.Put(set, 0);
                answer.item_info.Add(_belongings.InfoOf(before));
            }
            item.Put(set, slot);
            // Binding comes before InfoOf, or the client would still see the item as unbound.
            _belongings.BindUsed(item);
            answer.item_info.Add(_belongings.InfoOf(item));
            _stats.Calculate(player);
            answer.stat_info.AddRange(_stats.StatsOf(player));
            ShowWorn(player, item);
        }
        player.Tell(answer);
    }

    /// <summary>Shows other players an item that the hero has put on, or that has changed.</summary>
    public void ShowWorn(Player player, HeldItem item) =>
        player.Zone?.Tell(
            new PACKET_NTF_ATTACH_EQUIPMENT_ITEM { object_id = player.ObjectId, item_info = _belongings.InfoOf(item) },
            except: player
        );

    /// <summary>Takes off an item and tells the other players. The caller must tell the hero's own client.</summary>
    public void TakeOff(Player player, HeldItem item)
    {
        // Only the set in use is named here, so callers must make sure that the item is worn in
        // that one.
        item.Put(player.Character!.GearSet, 0);
        player.Zone?.Tell(new PACKET_NTF_DETACH_EQUIPMENT_ITEM { object_id = player.ObjectId, item_id = item.Item }, except: player);
    }

    /// <summary>The gear slot of an item, or 0 if it isn't gear.</summary>
    public int SlotOf(int itemId) =>
        Tables.ItemEquipmentTable.TryGetData(itemId)?.EquipmentType
        ?? Tables.ItemAntiqueEquipmentTable.TryGetData(itemId)?.EquipmentType
        ?? 0;

    /// <summary>
    /// InUse alone isn't enough, since potions in quick slots have it too; SlotOf leaves only gear.
    /// The query is evaluated anew each time it is gone through.
    /// </summary>
    public IEnumerable<HeldItem> WornBy(Character character) =>
        character.Items.Where(item => item.InUse && item.SlotIn(character.GearSet) > 0 && SlotOf(item.Item) > 0);

    /// <summary>
    /// Relics have no row in this table and get no durability when they are made, so their 0
    /// doesn't count as broken.
    /// </summary>
    public bool IsBroken(HeldItem item) => item.Durability <= 0 && Tables.ItemEquipmentTable.IsValidData(item.Item);

    /// <summary>
    /// A required class of 0 suits all classes. The ticket replaces only the level check, never the
    /// class check, and must not have expired. An unknown item can't be used.
    /// </summary>
    public bool MayUse(Player player, int itemId) =>
        Tables.ItemTable.TryGetData(itemId) is { } row
        && (row.RequireClassID == 0 || row.RequireClassID == player.Character!.Class)
        && (
            player.Character!.Level >= row.RequireLevel && player.Character.Level <= row.MaxRequireLevel
            || player.Character.Items.Exists(item => item.Item == LevelToken && !item.HasRunOut)
        );

    // ---- Stats of gear

    public override void Strengthen(Character character, Strength sum)
    {
        // A list, because the items are gone through again for each set below.
        var worn = WornBy(character).ToList();
        // Stats go into this new object, while battle power is added to GearPower of the outer
        // sum.
        var gear = sum.Gear = new();
        foreach (var item in worn)
        {
            if (Tables.ItemEquipmentTable.TryGetData(item.Item) is { } row)
            {
                sum.GearPower += AddMainStats(item, row, gear);
                foreach (var socket in item.Sockets)
                    sum.GearPower += AddGem(socket, row.EquipmentOptionCategoryType, gear);
            }
            else
                sum.GearPower += AddRelic(item, gear);
            // Options count for ordinary gear and relics alike. Set bonuses, added below, give
            // stats but no battle power.
            sum.GearPower += AddOptions(item, gear);
        }
        foreach (
            var group in Tables
                .EquipmentSetTable.arrayData.Where(set => set.ClassID == character.Class)
                .GroupBy(set => set.EquipmentSetGroup)
        )
            AddSets(group, worn, gear);
    }

    /// <summary>Adds the bonuses of sets. Pieces of a better set also count for the lesser ones, and for each number of pieces only the best
    /// bonus counts. Otherwise a hero who improves his gear piece by piece would be weaker until the last one.</summary>
    void AddSets(IEnumerable<TData_EquipmentSet> sets, List<HeldItem> worn, Strength gear)
    {
        // Example with bonuses at 2 and 4 pieces, and two pieces worn of each of two sets: the
        // better set gives its bonus for 2. The lesser one then has 4 pieces, skips its bonus for
        // 2 and gives the one for 4.
        var (pieces, given) = (0, 0);
        foreach (var set in sets.OrderByDescending(static set => set.ItemQualityType))
        {
            pieces += worn.Count(item => Tables.EquipmentSetPieceTable.IsValidData(set.EquipmentSetID, item.Item));
            // Kept apart from "given" until the set is done, so that several rows for the same
            // number of pieces all count.
            var reached = given;
            foreach (var row in Tables.EquipmentSetOptionTable.TryGetDataListById(set.EquipmentSetID) ?? [])
                if (row.PieceAmount > given && row.PieceAmount <= pieces)
                {
                    reached = Math.Max(reached, row.PieceAmount);
                    if (row.EquipmentOptionType == SkillOption)
                        AddPassive(row.PassiveSkillID, row.PassiveSkillLevel, gear);
                    else
                        gear.Add(row.StatType, row.StatValue);
                }
            given = reached;
        }
    }

    // These methods add stats to the sum and return the battle power that they are worth.

    public int AddOptions(HeldItem item, Strength sum)
    {
        var power = 0;
        foreach (var option in item.Options)
            if (Tables.EquipmentOptionTable.TryGetData(option.Id) is { } row)
                if (row.EquipmentOptionType == SkillOption)
                    AddPassive(row.PassiveSkillID, row.PassiveSkillLevel, sum);
                else
                {
                    // The stat comes from the table, but the value is the one rolled for this
                    // item. Passive skills add stats without battle power.
                    sum.Add(row.StatType, option.Value);
                    power += _stats.Weighted(option.Value, row.StatType);
                }
        return power;
    }

    void AddPassive(int skill, int level, Strength sum)
    {
        // Only rows of exactly this level count; those of lower levels aren't added up.
        foreach (var row in Tables.SkillPassiveStatTable.TryGetDataListById(skill) ?? [])
            if (row.SkillLevel == level)
                sum.Add(row.StatType, row.StatValue);
    }

    int AddMainStats(HeldItem item, TData_ItemEquipment gear, Strength sum)
    {
        // The rate applies to all enchant levels, not just to those above 30: at 31, the bonus is
        // 1 + 31 times the second rate.
        var rate = Setting(item.Enchant <= 30 ? "EnchantLevel_MainStatBonusRate" : "EnchantLevel_MainStatBonusRate_30_Over");
        var (bonus, level) = (1 + item.Enchant * rate, item.Level + item.Forge * Setting("ForgeLevel_EquipmentLevel_EvaluateRate"));
        return Add(gear.MainStatType, gear.MainStatValue, gear.MainStatPerEquipmentLevel)
            + Add(gear.MainStatType2, gear.MainStatValue2, gear.MainStatPerEquipmentLevel2);

        // A weapon's lowest and highest damage are added as their mean.
        int Add(int stat, int value, float perLevel)
        {
            // With a bonus of 1.5, a value of 100, level 20 and 3 per level, this is 1.5 * 160 =
            // 240.
            var worth = MathF.Floor(bonus * (value + level * perLevel));
            if ((STAT_TYPE)stat is STAT_TYPE.MinDamage or STAT_TYPE.MaxDamage)
                sum.Add(STAT_TYPE.Damage, worth / 2);
            else
                sum.Add(stat, worth);
            // Power is based on the full value, even where only half was added as damage.
            return _stats.Weighted(worth, stat);
        }
    }

    /// <summary>Adds a gem's stat. Its value counts as battle power directly, without the stat's weight.</summary>
    int AddGem(HeldSocket socket, int category, Strength sum)
    {
        // The same gem can give different stats in different categories of gear. A gem without a
        // row for this category gives nothing.
        if (
            Tables.ItemGemTable.TryGetData(socket.Gem) is not { } gem
            || Tables.ItemGemStatTable.TryGetData(socket.Gem, category) is not { } row
        )
            return 0;
        var suits = gem.GemType == (int)socket.Colour ? 1 + Setting("Gem_SameSocketStatBonus") : 1;
        // A gem with 10 and 2 per level gives 20 at level 5, or 30 if a matching colour adds 0.5.
        var worth = MathF.Floor((row.StatValue + row.StatValuePerGemLevel * socket.Level) * suits);
        sum.Add(row.StatType, worth);
        return (int)worth;
    }

    int AddRelic(HeldItem item, Strength sum)
    {
        var power = 0;
        if (Tables.ItemWeaponTable.TryGetData(item.Item) is { } weapon)
        {
            var (min, max) = (
                weapon.MinDamage + item.Enchant * weapon.MinDamagePerEnchantLevel,
                weapon.MaxDamage + item.Enchant * weapon.MaxDamagePerEnchantLevel
            );
            sum.Add(STAT_TYPE.Damage, (min + max) / 2f);
            // The stat is the mean, but power weighs both ends separately.
            power += _stats.Weighted(min, (int)STAT_TYPE.MinDamage) + _stats.Weighted(max, (int)STAT_TYPE.MaxDamage);
        }
        if (Tables.ItemArmorTable.TryGetData(item.Item) is { } armor)
            Add(STAT_TYPE.Armor, armor.Armor + item.Enchant * armor.ArmorPerEnchantLevel);
        if (Tables.ItemJewelryTable.TryGetData(item.Item) is { } jewel)
            Add(STAT_TYPE.MaxHP, jewel.MaxHP + item.Enchant * jewel.MaxHPPerEnchantLevel);
        // Rolled stats don't add to the returned power.
        foreach (var roll in item.Rolls)
            sum.Add(roll.Stat, roll.Value);
        return power;

        void Add(STAT_TYPE stat, float value)
        {
            sum.Add(stat, value);
            power += _stats.Weighted(value, (int)stat);
        }
    }

    // ---- Making gear

    public void RollOptions(HeldItem item, TData_ItemEquipment gear)
    {
        // The fixed option goes first, so that the random ones avoid its stat. It doesn't count
        // towards OptionAmount.
        if (Tables.EquipmentOptionTable.TryGetData(gear.FixedOptionID) is { } own)
            item.Options.Add(new(own.EquipmentOptionID, Roll(own)));
        // Each option is added before the next roll, which therefore can't repeat it. If no option
        // fits any more, the item gets fewer.
        for (var n = 0; n < gear.OptionAmount; n++)
            if (RollOption(item, row => row.EquipmentOptionCategoryType == gear.EquipmentOptionCategoryType) is { } option)
                item.Options.Add(option);
    }

    /// <summary>A random option that fits the item. Options with an id or stat that the item already has are left out, as the client tells
    /// options apart by these.</summary>
    public HeldOption? RollOption(HeldItem item, Func<TData_EquipmentOption, bool> suits)
    {
        // With both rates at 2, forge level 3, level 4 and item level 10, this is 2 * (2 * 3 + 4)
        // + 10 = 30. Level and forge level must therefore be set before rolling.
        var level =
            Setting("EquipmentLevel_ItemLevel_EvaluateRate") * (Setting("ForgeLevel_EquipmentLevel_EvaluateRate") * item.Forge + item.Level)
            + (Tables.ItemTable.TryGetData(item.Item)?.ItemLevel ?? 0);
        var held = item.Options.ConvertAll(option => Tables.EquipmentOptionTable.TryGetData(option.Id)?.StatType);
        var rows = Tables
            .EquipmentOptionTable.arrayData.Where(row =>
                suits(row)
                && row.IsUnique == 0
                && level >= row.MinEvaluateLevel
                && level <= row.MaxEvaluateLevel
                && !held.Contains(row.StatType)
                && !item.Options.Exists(option => option.Id == row.EquipmentOptionID)
            )
            .ToList();
        // A draw by weight: with weights 5, 3 and 2 and a draw of 6, the first row leaves 1 and
        // the second -2, so the second is taken. Without rows the result is null.
        var draw = Random.Next(Math.Max(1, rows.Sum(row => row.PickWeight)));
        return rows.Find(row => (draw -= row.PickWeight) < 0) is { } drawn ? new(drawn.EquipmentOptionID, Roll(drawn)) : null;
    }

    /// <summary>Gives a relic two random stats, each with a level of its own.</summary>
    public void RollRelic(HeldItem item, TData_ItemAntiqueEquipment relic)
    {
        const int stats = 2,
            mostLevels = 5;
        // FindAll makes a new array, so shuffling doesn't reorder the table itself.
        var rows = Array.FindAll(
            Tables.AntiqueEquipmentOptionTable.arrayData,
            row => (row.EquipmentCategoryType, row.ItemTier) == (relic.EquipmentCategoryType, relic.ItemTier)
        );
        Random.Shuffle(rows);
        foreach (var row in rows.Take(stats))
        {
            // Next excludes its upper bound, hence the + 1 here and below: levels run from 0 to 5.
            // A roll of 15 at level 3 with 2 per level becomes 21.
            var level = Random.Next(mostLevels + 1);
            var value = Random.Next(row.MinStatValue, row.MaxStatValue + 1) + level * row.StatValuePerOptionEnchantLevel;
            item.Rolls.Add(new((STAT_TYPE)row.StatType, value, level));
        }
    }

    float Roll(TData_EquipmentOption row)
    {
        var value = row.MinStatValue + Random.NextSingle() * (row.MaxStatValue - row.MinStatValue);
        // Rates keep their fraction, other stats become whole numbers. In a range from 1 to 3,
        // rounding makes 2 about twice as likely as either end.
        return Tables.CharacterStatTypeTable.TryGetData(row.StatType) is { isRateStat: 1 } ? value : MathF.Round(value);
    }

    /// <summary>Fills in values that items in older save files lack.</summary>
    public void Restore(Character character)
    {
        foreach (var item in character.Items)
        {
            // The maximum shows that the value is missing. Durability of 0 with a maximum above 0
            // is real wear and must stay.
            if (Tables.ItemEquipmentTable.TryGetData(item.Item) is { } gear && item.MaxDurability == 0)
                item.Durability = item.MaxDurability = gear.BaseDurability;
            // The same lowest level that Belongings.Make gives to new items of these kinds.
            if (item.Level == 0 && KindOf(item) is ItemKind.Gem or ItemKind.Mount or ItemKind.Pet or ItemKind.Shape or ItemKind.Wing)
                item.Level = 1;
        }
    }
}
