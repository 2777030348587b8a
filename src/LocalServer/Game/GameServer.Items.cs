using System.Globalization;
using Vandor.GameData;

namespace Vandor.LocalServer;

// What somebody drinks, opens, sells and buys.
public sealed partial class GameServer
{
    /// <summary>A sack that holds all that its table says, not one thing of it.</summary>
    const int Package = 1;

    void RouteItems()
    {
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
        _routes.On<PACKET_REQ_SELL_ITEM>(MessageType.packet_req_sell_item, Sell);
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
        _routes.On<PACKET_REQ_REMOVE_ITEM>(MessageType.packet_req_remove_item, ThrowAway);
        _routes.On<PACKET_REQ_ARRANGE_ITEM>(
            MessageType.packet_req_arrange_item,
            (player, _) => player.Tell(MessageType.packet_ack_arrange_item, new PACKET_ACK_ARRANGE_ITEM())
        );
        _routes.On<PACKET_REQ_UPGRADE_EQUIPMENT_ITEM>(MessageType.packet_req_upgrade_equipment_item, UpgradeEquipment);
        _routes.On<PACKET_REQ_BUY_GOODS>(MessageType.packet_req_buy_goods, BuyGoods);
    }

    /// <summary>What a trader gives, as the windows say.</summary>
    long PriceOf(HeldItem item, long amount) =>
        Tables.ItemTable.TryGetData(item.Item) is not { } row
            ? 0
            : row.ItemType switch
            {
                GemKind => GemPrice(item.Item, item.Level),
                Gear => Tables.EquipmentLevelTable.TryGetData(row.ItemQualityType, item.Level) is { } level
                    ? level.SellPrice + item.Sockets.Sum(socket => GemPrice(socket.Gem, socket.Level))
                    : 0,
                _ => row.SellPrice * amount,
            };

    long GemPrice(int gem, int level) =>
        Tables.ItemTable.TryGetData(gem) is { } row ? Tables.GemLevelTable.TryGetData(row.ItemQualityType, level)?.SellPrice ?? 0 : 0;

    void Sell(Player player, PACKET_REQ_SELL_ITEM request)
    {
        var answer = new PACKET_ACK_SELL_ITEM();
        var character = player.Character!;
        if (Named(character, request.item_amount) is not { } sold)
            answer.result = Errors.NoItem;
        else if (!sold.TrueForAll(one => MayGo(one.Item) && Tables.ItemTable.TryGetData(one.Item.Item) is { IsSellable: 1 }))
            answer.result = Errors.CannotUse;
        else
        {
            var changed = new List<HeldItem>();
            var earned = sold.Sum(one => PriceOf(one.Item, one.Amount));
            foreach (var (item, amount) in sold)
                Lose(character, item, amount, changed);
            Give(character, [(1, earned)], changed);
            answer.item_info.AddRange(changed.Select(InfoOf));
        }
        player.Tell(MessageType.packet_ack_sell_item, answer);
    }

    void ThrowAway(Player player, PACKET_REQ_REMOVE_ITEM request)
    {
        var character = player.Character!;
        if (Named(character, request.item_amount) is not { } thrown || !thrown.TrueForAll(one => MayGo(one.Item, timed: true)))
        {
            player.Tell(MessageType.packet_ack_updated_item_notice, new PACKET_ACK_UPDATED_ITEM_NOTICE { result = { Errors.CannotUse } });
            return;
        }
        var changed = new List<HeldItem>();
        foreach (var (item, amount) in thrown)
            Lose(character, item, amount, changed);
        player.Tell(MessageType.packet_ack_removed_item, new PACKET_ACK_REMOVED_ITEM { item_list = { changed.Select(InfoOf) } });
    }

    /// <summary>Whether it may leave him for good.</summary>
    bool MayGo(HeldItem item, bool timed = false) => !item.Locked && IsFree(item) && !IsMoney(item.Item) && (timed || item.Expires == 0);

    void UseItem(Player player, PACKET_REQ_USE_ITEM request)
    {
        var answer = new PACKET_ACK_USE_ITEM();
        var changed = new List<HeldItem>();
        if (Held(player, request.serial_number) is not { } item || request.amount < 1 || request.amount > item.Amount)
            answer.result = Errors.NoItem;
        else if (player.Dead || HasRunOut(item) || !MayUse(player, item.Item))
            answer.result = Errors.CannotUse;
        else if ((answer.result = Use(player, item, answer, changed)) == 0)
        {
            Lose(player.Character!, item, 1, changed);
            answer.use_item_id = item.Item;
            answer.item_list.AddRange(changed.Select(InfoOf));
        }
        player.Tell(MessageType.packet_ack_use_item, answer);
        if (answer.result == 0)
            TellVitals(player);
    }

    /// <summary>Lets one piece do what it is for; answers what hinders it.</summary>
    int Use(Player player, HeldItem item, PACKET_ACK_USE_ITEM answer, List<HeldItem> changed)
    {
        const int notes = 1;
        if (Tables.ItemConsumable.TryGetData(item.Item) is { ConsumableType: notes } lesson)
        {
            GainExperience(player, lesson.Parameter);
            return 0;
        }
        if (Tables.ItemElixirTable.IsValidData(item.Item))
            return Drink(player, item.Item, answer) ? 0 : Errors.CannotUse;
        if (Tables.ItemSkillBookTable.IsValidData(item.Item))
            return ReadBook(player, item.Item) ? 0 : Errors.MaxLevel;
        if (Tables.ItemTreasureBoxTable.TryGetData(item.Item) is { } box)
            return Open(player.Character!, box, changed);
        if (Tables.ItemPotionTable.TryGetData(item.Item) is not { } potion)
            return Errors.CannotUse;
        if (potion.StatusEffectID > 0)
        {
            AddBuff(player, potion.StatusEffectID, 0, 1);
            return 0;
        }
        if (player.ReadyAt.GetValueOrDefault(potion.SkillID) > Now + 0.3)
            return Errors.CannotUse;
        player.ReadyAt[potion.SkillID] = Now + (Tables.SkillActiveTable.TryGetData(potion.SkillID)?.CooldownTime ?? 0);
        var strength = item.Item % 10 >= 1 && item.Item >= 20010 ? 0.5f : 0.35f;
        if (potion.PotionType == 1)
            player.Health = Math.Min(player.MaxHealth, player.Health + player.MaxHealth * strength);
        else
            player.Mana = Math.Min(player.MaxMana, player.Mana + player.MaxMana * strength);
        answer.stat_list.AddRange([Stat(STAT_TYPE.HP, player.Health), Stat(STAT_TYPE.MP, player.Mana)]);
        return 0;
    }

    int Open(Character character, TData_ItemTreasureBox box, List<HeldItem> changed)
    {
        if (FreeIn(character, ITEM_CONTAINER_CATEGORY.COMMON) < box.MaxItemSlotRequired)
            return Errors.NoRoom;
        var inside = (Tables.ItemTreasureBoxRewardTable.TryGetDataListById(box.ItemID) ?? []).FindAll(row =>
            row.ClassID == 0 || row.ClassID == character.Class
        );
        if (inside.Count == 0)
            return Errors.CannotUse;
        if (box.TreasureBoxType != Package)
        {
            var draw = _random.Next(Math.Max(1, inside.Sum(row => row.Weight)));
            inside = [inside.First(row => (draw -= row.Weight) < 0)];
        }
        Give(
            character,
            inside.Select(row => new Thing(row.RewardItemID, _random.Next(row.MinAmount, row.MaxAmount + 1))
            {
                Hours = row.Duration,
                Bound = row.SetBelong == 1,
                Enchant = Chance(row.EnchantRate) ? _random.Next(row.EnchantMin, row.EnchantMax + 1) : 0,
            }),
            changed
        );
        return 0;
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
            var changed = new List<HeldItem>();
            Thing[] price =
            [
                (1, row.GoldCost),
                (row.MaterialItem, row.MaterialCost),
                (row.MaterialItem2, row.MaterialCost2),
                (row.MaterialItem3, row.MaterialCost3),
                (row.MaterialItem4, row.MaterialCost4),
                (row.MaterialItem5, row.MaterialCost5),
            ];
            if (!Take(character, price, changed))
                answer.result = Errors.TooPoor;
            else
            {
                var made = Make((row.ResultItemID, 1));
                (made.Amount, made.Places, made.Sockets) = (1, old.Places, old.Sockets);
                (made.Enchant, made.Forge) = (old.Enchant, old.Forge);
                old.Places = [];
                Lose(character, old, old.Amount, []);
                character.Items.Add(made);
                answer.item_info.AddRange([InfoOf(old), InfoOf(made), .. changed.Select(InfoOf)]);
                Calculate(player);
                answer.stat_info.AddRange(StatsOf(player));
                if (made.SlotIn(character.GearSet) > 0)
                    ShowWorn(player, made);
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
            if (wanted.shop_id == 0 && Tables.GoodsTable.TryGetData(wanted.goods_id) is { } room && BuySkillRoom(player, room) is { } done)
            {
                answer.result = done;
                if (done != 0)
                    break;
                answer.result_list.Add(new BUY_GOODS_RESULT { goods_id = wanted.goods_id });
                continue;
            }
            if (
                Tables.GoodsTable.TryGetData(wanted.goods_id) is not { } goods
                || Tables.ItemTable.TryGetData(goods.ItemID) is null
                || goods.IAPProductID.Length > 0
                || !Offers(wanted.shop_id, goods)
            )
            {
                answer.result = Errors.NoItem;
                break;
            }
            var amount = goods.IsBulkBuyable == 1 ? Math.Clamp(wanted.amount, 1, Math.Max(1, goods.MaxPurchaseCount)) : 1;
            var character = player.Character!;
            var thing = new Thing(goods.ItemID, (long)goods.Amount * amount) { Hours = goods.Duration };
            var changed = new List<HeldItem>();
            answer.result =
                wanted.amount < 0
                || goods.ClassCondition != 0 && goods.ClassCondition != character.Class
                || character.Level < goods.MinLevel
                    ? Errors.CannotUse
                : !HasRoom(character, thing) ? Errors.NoRoom
                : !Take(character, [(goods.CurrencyType, (long)PriceOf(goods) * amount)], changed) ? Errors.TooPoor
                : 0;
            if (answer.result != 0)
                break;
            Give(character, [thing], changed);
            answer.result_list.Add(new BUY_GOODS_RESULT { goods_id = wanted.goods_id, item_list = { changed.Select(InfoOf) } });
        }
        player.Tell(MessageType.packet_ack_buy_goods, answer);
    }
}
