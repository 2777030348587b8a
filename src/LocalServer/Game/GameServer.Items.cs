using System.Globalization;
using Vandor.GameData;

namespace Vandor.LocalServer;

// What somebody holds, wears, drinks, sells and buys.
public sealed partial class GameServer
{
    const int BagSize = 60;

    /// <summary>A sack that holds all that its table says, not one thing of it.</summary>
    const int Package = 1;

    void RouteItems()
    {
        _routes.On<PACKET_REQ_ATTACH_EQUIPMENT_ITEM>(
            MessageType.packet_req_attach_equipment_item,
            (player, request) =>
            {
                var answer = new PACKET_ACK_ATTACH_EQUIPMENT_ITEM();
                if (
                    Held(player, request.serial_number) is not { } item
                    || Tables.ItemEquipmentTable.TryGetData(item.Item) is not { } equipment
                )
                    answer.result = Errors.NoItem;
                else if (!MayUse(player, item.Item))
                    answer.result = Errors.CannotUse;
                else
                {
                    var before = player.Character!.Items.Find(other =>
                        other.Slot == equipment.EquipmentType && Tables.ItemEquipmentTable.IsValidData(other.Item)
                    );
                    if (before is not null)
                    {
                        before.Slot = 0;
                        answer.item_info.Add(InfoOf(before));
                    }
                    item.Slot = equipment.EquipmentType;
                    answer.item_info.Add(InfoOf(item));
                    Calculate(player);
                    answer.stat_info.AddRange(StatsOf(player));
                    player.Zone?.Tell(
                        MessageType.packet_ntf_attach_equipment_item,
                        new PACKET_NTF_ATTACH_EQUIPMENT_ITEM { object_id = player.ObjectId, item_info = InfoOf(item) },
                        except: player
                    );
                }
                player.Tell(MessageType.packet_ack_attach_equipment_item, answer);
            }
        );
        _routes.On<PACKET_REQ_DETACH_EQUIPMENT_ITEM>(
            MessageType.packet_req_detach_equipment_item,
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_EQUIPMENT_ITEM();
                if (Held(player, request.serial_number) is not { Slot: > 0 } item)
                    answer.result = Errors.NoItem;
                else
                {
                    item.Slot = 0;
                    answer.item_info.Add(InfoOf(item));
                    Calculate(player);
                    answer.stat_info.AddRange(StatsOf(player));
                    player.Zone?.Tell(
                        MessageType.packet_ntf_detach_equipment_item,
                        new PACKET_NTF_DETACH_EQUIPMENT_ITEM { object_id = player.ObjectId, item_id = item.Item },
                        except: player
                    );
                }
                player.Tell(MessageType.packet_ack_detach_equipment_item, answer);
            }
        );
        _routes.On<PACKET_REQ_ATTACH_CONSUMPTION_ITEM>(
            MessageType.packet_req_attach_consumption_item,
            (player, request) =>
            {
                var answer = new PACKET_ACK_ATTACH_CONSUMPTION_ITEM();
                if (Held(player, request.serial_number) is not { } item || Tables.ItemPotionTable.TryGetData(item.Item) is not { } potion)
                    answer.result = Errors.NoItem;
                else
                {
                    foreach (
                        var before in player.Character!.Items.Where(other =>
                            other != item && other.Slot == potion.PotionType && Tables.ItemPotionTable.IsValidData(other.Item)
                        )
                    )
                    {
                        before.Slot = 0;
                        answer.item_info.Add(InfoOf(before));
                    }
                    item.Slot = potion.PotionType;
                    answer.item_info.Add(InfoOf(item));
                }
                player.Tell(MessageType.packet_ack_attach_consumption_item, answer);
            }
        );
        _routes.On<PACKET_REQ_DETACH_CONSUMPTION_ITEM>(
            MessageType.packet_req_detach_consumption_item,
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_CONSUMPTION_ITEM();
                if (Held(player, request.serial_number) is not { Slot: > 0 } item || !Tables.ItemPotionTable.IsValidData(item.Item))
                    answer.result = Errors.NoItem;
                else
                {
                    item.Slot = 0;
                    answer.item_info.Add(InfoOf(item));
                }
                player.Tell(MessageType.packet_ack_detach_consumption_item, answer);
            }
        );
        _routes.On<PACKET_REQ_USE_ITEM>(MessageType.packet_req_use_item, UseItem);
        _routes.On<PACKET_REQ_SELL_ITEM>(
            MessageType.packet_req_sell_item,
            (player, request) =>
            {
                var answer = new PACKET_ACK_SELL_ITEM();
                var earned = 0L;
                foreach (var sold in request.item_amount)
                    if (
                        Held(player, sold.serial_number) is { Locked: false } item
                        && IsFree(item)
                        && Tables.ItemTable.TryGetData(item.Item) is { IsSellable: 1 } row
                        && sold.amount > 0
                    )
                    {
                        var amount = Math.Min(sold.amount, item.Amount);
                        Lose(player.Character!, item, amount);
                        earned += PriceOf(row) * amount;
                        answer.item_info.Add(InfoOf(item));
                    }
                if (answer.item_info.Count == 0)
                    answer.result = Errors.NoItem;
                else
                    answer.item_info.Add(InfoOf(Gain(player.Character!, 1, earned)!));
                player.Tell(MessageType.packet_ack_sell_item, answer);
            }
        );
        _routes.On<PACKET_REQ_LOCK_ITEM>(
            MessageType.packet_req_lock_item,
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
                player.Tell(MessageType.packet_ack_lock_item, answer);
            }
        );
        _routes.On<PACKET_REQ_REMOVE_ITEM>(
            MessageType.packet_req_remove_item,
            (player, request) =>
            {
                var answer = new PACKET_ACK_REMOVED_ITEM();
                foreach (var thrown in request.item_amount)
                    if (Held(player, thrown.serial_number) is { Locked: false } item && IsFree(item) && thrown.amount > 0)
                    {
                        Lose(player.Character!, item, Math.Min(thrown.amount, item.Amount));
                        answer.item_list.Add(InfoOf(item));
                    }
                player.Tell(MessageType.packet_ack_removed_item, answer);
            }
        );
        _routes.On<PACKET_REQ_ARRANGE_ITEM>(
            MessageType.packet_req_arrange_item,
            (player, _) => player.Tell(MessageType.packet_ack_arrange_item, new PACKET_ACK_ARRANGE_ITEM())
        );
        _routes.On<PACKET_REQ_UPGRADE_EQUIPMENT_ITEM>(MessageType.packet_req_upgrade_equipment_item, UpgradeEquipment);
        _routes.On<PACKET_REQ_BUY_GOODS>(MessageType.packet_req_buy_goods, BuyGoods);
    }

    // Gear and gems sell by quality and level, as the player's windows say; all of them are of level 1 here.
    long PriceOf(TData_Item row) =>
        row.ItemType switch
        {
            14 => Tables.EquipmentLevelTable.TryGetData(row.ItemQualityType, 1)?.SellPrice ?? 0,
            15 => Tables.GemLevelTable.TryGetData(row.ItemQualityType, 1)?.SellPrice ?? 0,
            _ => row.SellPrice,
        };

    // A potion on the pad is still in the bag.
    bool IsFree(HeldItem item) => item.Slot == 0 || Tables.ItemPotionTable.IsValidData(item.Item);

    static HeldItem? Held(Player player, long serial) => player.Character!.Items.Find(item => item.Serial == serial && item.Amount > 0);

    bool MayUse(Player player, int itemId) =>
        Tables.ItemTable.TryGetData(itemId) is { } row
        && (row.RequireClassID == 0 || row.RequireClassID == player.Character!.Class)
        && player.Character!.Level >= row.RequireLevel
        && player.Character.Level <= row.MaxRequireLevel;

    /// <summary>Adds to a stack or begins one; null when the bag is full or there is no such item.</summary>
    HeldItem? Gain(Character character, int itemId, long amount)
    {
        if (Tables.ItemTable.TryGetData(itemId) is not { } row)
            return null;
        var item = row.MaxStackAmount > 1 ? character.Items.Find(held => held.Item == itemId) : null;
        if (item is null)
        {
            if (row.ItemType != 1 && !IsCompanion(row.ItemType) && Carried(character) >= BagSize)
                return null;
            character.Items.Add(item = new HeldItem { Serial = _game.Accounts.NewId(), Item = itemId });
        }
        item.Amount = Math.Min(row.MaxStackAmount, item.Amount + amount);
        return item;
    }

    /// <summary>Puts things into somebody's bag and tells him.</summary>
    public void Give(Player player, IEnumerable<(int Item, long Amount)> things) =>
        TellItems(player, things.Select(thing => Gain(player.Character!, thing.Item, thing.Amount)).OfType<HeldItem>().ToList());

    static bool IsMoney(int itemId) => itemId <= 16;

    int Carried(Character character) => character.Items.Count(item => PlaceOf(item) == ITEM_CONTAINER_CATEGORY.COMMON);

    // Gone things stay in the answer with an amount of 0; money stays for good.
    static void Lose(Character character, HeldItem item, long amount)
    {
        item.Amount -= amount;
        if (item.Amount <= 0 && !IsMoney(item.Item))
            character.Items.Remove(item);
    }

    bool Pay(Player player, int currency, long price)
    {
        if (price <= 0)
            return true;
        if (player.Character!.Items.Find(item => item.Item == currency) is not { } purse || purse.Amount < price)
            return false;
        purse.Amount -= price;
        TellItems(player, [purse]);
        return true;
    }

    void TellItems(Player player, IEnumerable<HeldItem> items) =>
        player.Tell(
            MessageType.packet_ack_updated_item,
            new PACKET_ACK_UPDATED_ITEM { item_list = { items.Distinct().Select(InfoOf).ToList() } }
        );

    ITEM_INFO InfoOf(HeldItem item)
    {
        var info = new ITEM_INFO
        {
            serial_number = item.Serial,
            item_id = item.Item,
            amount = Math.Max(0, item.Amount),
            locked = item.Locked,
            enchant_level = item.Enchant,
            equipment_level = 1,
            durability = 100,
            max_durability = 100,
            item_container_category = PlaceOf(item),
            belong = BELONG_TYPE.BELONG_GENERAL,
            antique_equipment_option_sync = true,
            equipment_option_sync = true,
            socket_info_sync = true,
            symboliclink_info_sync = true,
        };
        if (item.Slot > 0)
            info.symboliclink_info_list.Add(LinkOf(item));
        return info;
    }

    void UseItem(Player player, PACKET_REQ_USE_ITEM request)
    {
        var answer = new PACKET_ACK_USE_ITEM();
        if (Held(player, request.serial_number) is not { } item)
            answer.result = Errors.NoItem;
        else if (!player.Dead && MayUse(player, item.Item) && Consume(player, item.Item, answer))
        {
            Lose(player.Character!, item, 1);
            answer.use_item_id = item.Item;
            answer.item_list.Add(InfoOf(item));
        }
        else if (Tables.ItemPotionTable.TryGetData(item.Item) is { StatusEffectID: > 0 } tonic && !player.Dead && MayUse(player, item.Item))
        {
            Lose(player.Character!, item, 1);
            AddBuff(player, tonic.StatusEffectID, 0, 1);
            answer.use_item_id = item.Item;
            answer.item_list.Add(InfoOf(item));
        }
        else if (
            Tables.ItemPotionTable.TryGetData(item.Item) is not { StatusEffectID: 0 } potion
            || player.Dead
            || !MayUse(player, item.Item)
            || player.ReadyAt.GetValueOrDefault(potion.SkillID) > Now + 0.3
        )
            answer.result = Errors.CannotUse;
        else
        {
            player.ReadyAt[potion.SkillID] = Now + (Tables.SkillActiveTable.TryGetData(potion.SkillID)?.CooldownTime ?? 0);
            var strength = item.Item % 10 >= 1 && item.Item >= 20010 ? 0.5f : 0.35f;
            if (potion.PotionType == 1)
                player.Health = Math.Min(player.MaxHealth, player.Health + player.MaxHealth * strength);
            else
                player.Mana = Math.Min(player.MaxMana, player.Mana + player.MaxMana * strength);
            Lose(player.Character!, item, 1);
            answer.use_item_id = item.Item;
            answer.item_list.Add(InfoOf(item));
            answer.stat_list.AddRange([Stat(STAT_TYPE.HP, player.Health), Stat(STAT_TYPE.MP, player.Mana)]);
        }
        player.Tell(MessageType.packet_ack_use_item, answer);
        if (answer.result == 0)
            TellVitals(player);
    }

    /// <summary>Reads notes and opens sacks; false for anything else, and for a sack that the bag has no room for.</summary>
    bool Consume(Player player, int itemId, PACKET_ACK_USE_ITEM answer)
    {
        const int notes = 1;
        var character = player.Character!;
        if (Tables.ItemConsumable.TryGetData(itemId) is { ConsumableType: notes } lesson)
        {
            GainExperience(player, lesson.Parameter);
            return true;
        }
        if (Tables.ItemElixirTable.IsValidData(itemId))
            return Drink(player, itemId, answer);
        if (Tables.ItemTreasureBoxTable.TryGetData(itemId) is not { } box || Carried(character) + box.MaxItemSlotRequired > BagSize)
            return false;
        var inside = (Tables.ItemTreasureBoxRewardTable.TryGetDataListById(itemId) ?? []).FindAll(row =>
            row.ClassID == 0 || row.ClassID == character.Class
        );
        if (box.TreasureBoxType != Package && inside.Count > 0)
        {
            var draw = _random.Next(Math.Max(1, inside.Sum(row => row.Weight)));
            inside = [inside.First(row => (draw -= row.Weight) < 0)];
        }
        foreach (var row in inside)
            if (Gain(character, row.RewardItemID, _random.Next(row.MinAmount, row.MaxAmount + 1)) is { } found)
                answer.item_list.Add(InfoOf(found));
        return inside.Count > 0;
    }

    /// <summary>Stronger for good, as far as his level can bear it.</summary>
    bool Drink(Player player, int itemId, PACKET_ACK_USE_ITEM answer)
    {
        var character = player.Character!;
        var grown = false;
        foreach (var row in Tables.ItemElixirStatTable.TryGetDataListById(itemId) ?? [])
        {
            var most = Tables.ClassElixirMaxStatTable.TryGetData(character.Level, character.Class) is { } bound
                ? (STAT_TYPE)row.StatType switch
                {
                    STAT_TYPE.Damage => bound.Damage,
                    STAT_TYPE.Armor => bound.Armor,
                    STAT_TYPE.MaxHP => bound.MaxHP,
                    _ => 0,
                }
                : 0;
            var held = character.Elixirs.GetValueOrDefault(row.StatType);
            if (held >= most)
                continue;
            character.Elixirs[row.StatType] = Math.Min(most, held + _random.Next(row.MinStatValue, row.MaxStatValue + 1));
            grown = true;
        }
        if (!grown)
            return false;
        Calculate(player);
        answer.elixir_stat_info_list.AddRange(ElixirsOf(character));
        answer.stat_list.AddRange(StatsOf(player));
        return true;
    }

    static IEnumerable<STAT_INFO> ElixirsOf(Character character) => character.Elixirs.Select(stat => Stat((STAT_TYPE)stat.Key, stat.Value));

    /// <summary>The next better thing takes the old one's place, in the bag or on the body.</summary>
    void UpgradeEquipment(Player player, PACKET_REQ_UPGRADE_EQUIPMENT_ITEM request)
    {
        var answer = new PACKET_ACK_UPGRADE_EQUIPMENT_ITEM();
        var character = player.Character!;
        var old = Held(player, request.serial_number);
        var row = old is null ? null : Tables.EquipmentUpgradeTable.TryGetData(old.Item);
        if (old is null || row is null || old.Locked)
            answer.result = Errors.NoItem;
        else if (!MayUse(player, row.ResultItemID))
            answer.result = Errors.CannotUse;
        else
        {
            var needs = new[]
            {
                (row.MaterialItem, row.MaterialCost),
                (row.MaterialItem2, row.MaterialCost2),
                (row.MaterialItem3, row.MaterialCost3),
                (row.MaterialItem4, row.MaterialCost4),
                (row.MaterialItem5, row.MaterialCost5),
            }
                .Where(need => need.Item1 > 0)
                .Select(need => (Stack: character.Items.Find(item => item.Item == need.Item1), Amount: need.Item2))
                .ToList();
            if (needs.Exists(need => need.Stack is null || need.Stack.Amount < need.Amount) || !Pay(player, 1, row.GoldCost))
                answer.result = Errors.TooPoor;
            else
            {
                foreach (var (stack, amount) in needs)
                {
                    Lose(character, stack!, amount);
                    answer.item_info.Add(InfoOf(stack!));
                }
                var slot = old.Slot;
                old.Slot = 0;
                Lose(character, old, old.Amount);
                var made = Gain(character, row.ResultItemID, 1)!;
                (made.Slot, made.Enchant) = (slot, old.Enchant + 1);
                answer.item_info.AddRange([InfoOf(old), InfoOf(made)]);
                Calculate(player);
                answer.stat_info.AddRange(StatsOf(player));
                if (slot > 0)
                    player.Zone?.Tell(
                        MessageType.packet_ntf_attach_equipment_item,
                        new PACKET_NTF_ATTACH_EQUIPMENT_ITEM { object_id = player.ObjectId, item_info = InfoOf(made) },
                        except: player
                    );
            }
        }
        player.Tell(MessageType.packet_ack_upgrade_equipment_item, answer);
    }

    bool Offers(int shopId, TData_Goods goods) =>
        Tables.ShopGoodsTable.TryGetDataListById(shopId)?.Exists(row => row.GoodsID == goods.GoodsID && row.BuildType == 0) ?? false;

    // Sales of the local shops run for their whole time.
    int PriceOf(TData_Goods goods) =>
        Tables.GoodsDiscountTable.TryGetData(goods.GoodsID) is { } sale
        && DateTime.TryParse(sale.DiscountStart, CultureInfo.InvariantCulture, out var start)
        && DateTime.TryParse(sale.DiscountEnd, CultureInfo.InvariantCulture, out var end)
        && DateTime.UtcNow.AddHours(9) is var now
        && now >= start
        && now <= end
            ? sale.FinalPrice
            : goods.Price;

    void BuyGoods(Player player, PACKET_REQ_BUY_GOODS request)
    {
        var answer = new PACKET_ACK_BUY_GOODS();
        foreach (var wanted in request.goods_list)
        {
            if (
                Tables.GoodsTable.TryGetData(wanted.goods_id) is not { } goods
                || Tables.ItemTable.TryGetData(goods.ItemID) is null
                || !Offers(wanted.shop_id, goods)
            )
            {
                answer.result = Errors.NoItem;
                break;
            }
            var amount = goods.IsBulkBuyable == 1 ? Math.Clamp(wanted.amount, 1, Math.Max(1, goods.MaxPurchaseCount)) : 1;
            var character = player.Character!;
            if (goods.ClassCondition != 0 && goods.ClassCondition != character.Class || character.Level < goods.MinLevel)
            {
                answer.result = Errors.CannotUse;
                break;
            }
            if (!Pay(player, goods.CurrencyType, (long)PriceOf(goods) * amount))
            {
                answer.result = Errors.TooPoor;
                break;
            }
            if (Gain(character, goods.ItemID, (long)goods.Amount * amount) is not { } item)
            {
                // A full bag takes nothing and costs nothing.
                TellItems(player, [Gain(character, goods.CurrencyType, (long)PriceOf(goods) * amount)!]);
                answer.result = Errors.CannotUse;
                break;
            }
            answer.result_list.Add(new BUY_GOODS_RESULT { goods_id = wanted.goods_id, item_list = { InfoOf(item) } });
        }
        player.Tell(MessageType.packet_ack_buy_goods, answer);
    }
}
