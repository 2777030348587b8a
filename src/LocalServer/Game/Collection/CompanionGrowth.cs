/*
 * Handles requests to open mount and pet slots, to feed companions to another one and to combine
 * two into a new one. Each request is checked in full and paid for before anything else changes,
 * so a refusal leaves the hero's items as they were. Feed passes the experience to Grow, and
 * Compound asks ChildOf for the result and its price. After answering, both call LookThroughSets,
 * because collection sets depend on which companions a hero has and on their levels.
 */
namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>Number of mounts and pets that the hero can have in slots.</summary>
    public int MountPlaces { get; set; } = 1;
    /// <summary>
    /// Raised by OpenPlace one at a time, up to MostPlaces.
    /// </summary>
    public int PetPlaces { get; set; } = 1;
}

/// <summary>Server feature: companions gain experience from others of their kind, two of the highest level can be combined into a better
/// one, and more slots can be bought.</summary>
sealed class CompanionGrowth : Feature
{
    readonly Belongings _belongings = null!;
    readonly CollectionSets _collectionSets = null!;
    readonly Companions _companions = null!;
    readonly Missions _missions = null!;
    readonly Smithy _smithy = null!;
    readonly Stats _stats = null!;

    /// <summary>
    /// MostPlaces applies to mounts and pets separately. MostFood limits the companions fed in one
    /// request.
    /// </summary>
    const int MostPlaces = 5,
        MostFood = 100;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_UNLOCK_COLLECTION_ITEM_SLOT>(OpenPlace);
        Routes.On<PACKET_REQ_UPGRADE_COLLECTION_ITEM>(Feed);
        // Both kinds of request share Compound; isDress only matters for choosing the type of the
        // answer.
        Routes.On<PACKET_REQ_COMPOUND_COLLECTION_ITEM>(
            (player, request) => Compound(player, request.main_serial_number, request.stuff_serial_number, isDress: false)
        );
        Routes.On<PACKET_REQ_COMPOUND_COSTUME_ITEM>(
            (player, request) => Compound(player, request.main_costume_serial_number, request.sub_costume_serial_number, isDress: true)
        );
    }

    void OpenPlace(Player player, PACKET_REQ_UNLOCK_COLLECTION_ITEM_SLOT request)
    {
        var character = player.Character!;
        var kind = request.symboliclink_category switch
        {
            SYMBOLICLINK_CATEGORY.SYMBOLICLINK_MOUNT => ItemKind.Mount,
            SYMBOLICLINK_CATEGORY.SYMBOLICLINK_PET => ItemKind.Pet,
            _ => 0,
        };
        // The current number of slots is filled in before the checks, so a refusal tells it to the
        // client as well.
        var answer = new PACKET_ACK_UNLOCK_COLLECTION_ITEM_SLOT
        {
            symboliclink_category = request.symboliclink_category,
            slot_size = Companions.PlacesFor(character, kind),
        };
        // The requested slot counts from 0, so the next one to open equals the number of open
        // slots: with 2 open, only 2 is accepted, and the answer says 3. A repeated request no
        // longer matches and isn't charged again. With 5 open, nothing more can be bought.
        if (kind == 0 || request.slot != answer.slot_size || request.slot >= MostPlaces)
            answer.result = Errors.CannotUse;
        else if (!_belongings.Pay(player, (int)Setting("ItemCollectionEquipSlotOpenCurrency"), (long)Setting("ItemMountEquipSlotOpenCost")))
            answer.result = Errors.TooPoor;
        else
        {
            answer.slot_size++;
            if (kind == ItemKind.Mount)
                character.MountPlaces = answer.slot_size;
            else
                character.PetPlaces = answer.slot_size;
        }
        player.Tell(answer);
    }

    /// <summary>Whether the companion can be used up: it isn't locked, in a slot, summoned or rented.</summary>
    static bool IsSpare(HeldItem item) => item is { Locked: false, InUse: false, Called: false, Expires: 0 };

    void Feed(Player player, PACKET_REQ_UPGRADE_COLLECTION_ITEM request)
    {
        var (character, answer) = (player.Character!, new PACKET_ACK_UPGRADE_COLLECTION_ITEM());
        // Serials that the hero doesn't hold become null here and are refused by the first check,
        // so the later steps can rely on every entry.
        var food = request.stuff_serial_number_list.ConvertAll(serial => Belongings.Held(player, serial));
        // Only companions of the same kind can be fed, and not the one that is to grow. The next
        // check refuses a companion listed twice, which would otherwise give its experience twice.
        if (
            Belongings.Held(player, request.main_serial_number) is not { } item
            || Tables.ItemCollectionTable.TryGetData(item.Item) is not { } row
            || food.Exists(one => one is null || one == item || KindOf(one) != KindOf(item))
        )
            answer.result = Errors.NoItem;
        else if (
            food.Count is 0 or > MostFood
            || food.Distinct().Count() < food.Count
            || !food.TrueForAll(one => IsSpare(one!))
            || row.IsGrowMaterial > 0
            || item.Level < 1
            || item.Level >= row.MaxLevel
            || item.HasRunOut
        )
            answer.result = Errors.CannotUse;
        else
        {
            var (changed, spent) = (new List<HeldItem>(), new List<HeldItem>());
            // The price depends on the number of companions fed: with a GoldCost of 200, three of
            // them cost 600.
            if (!_belongings.Take(character, [(1, (long)row.GoldCost * food.Count)], spent))
                answer.result = Errors.TooPoor;
            else
            {
                // One roll from 0 up to 1 decides, with the shares laid end to end. If Great were
                // 0.05 and VeryGood 0.15, a roll of 0.03 would be great, 0.12 very good and 0.5
                // would leave the experience as it is.
                var luck = Random.NextDouble();
                answer.multiply_exp =
                    luck < Prices.Great ? Setting("ItemCollectionLevelUpGreat")
                    : luck < Prices.Great + Prices.VeryGood ? Setting("ItemCollectionLevelUpVeryGood")
                    : 1;
                foreach (var one in food)
                    Belongings.Lose(character, one!, one!.Amount, changed);
                // A companion without a row for its level gives 0. The bonus factor is applied to
                // the whole sum and the fraction dropped, so 33 times 1.5 gives 49.
                var gained = food.Sum(one => (long)(Tables.ItemCollectionLevelTable.TryGetData(one!.Item, one.Level)?.SupplyExpValue ?? 0));
                Grow(item, row.MaxLevel, (long)(gained * (double)answer.multiply_exp));
                changed.Add(item);
                answer.item_list.AddRange(changed.Concat(spent).Select(_belongings.InfoOf));
                // The grown companion may be in a slot, so the stats have to be calculated again
                // before StatsOf reads them for the answer.
                _stats.Calculate(player);
                answer.stat_list.AddRange(_stats.StatsOf(player));
                _missions.Achieve(player, Merit.RaiseCompanion, KindOf(item));
            }
        }
        player.Tell(answer);
        if (answer.result != 0)
            return;
        // The player is left out because the answer already carried these stats.
        player.Zone?.Tell(new PACKET_NTF_OBJECT_STAT { object_id = player.ObjectId, stat_list = { answer.stat_list } }, except: player);
        _collectionSets.LookThroughSets(player);
    }

    /// <summary>
    /// Experience counts from the current level, and each row holds the cost of reaching its level.
    /// At level 3 with 50 experience, gaining 300 makes 350; if level 4 costs 100 and level 5 costs
    /// 200, the companion ends at level 5 with 50 left.
    /// </summary>
    void Grow(HeldItem item, int most, long gained)
    {
        gained += item.Experience;
        while (
            item.Level < most
            && Tables.ItemCollectionLevelTable.TryGetData(item.Item, item.Level + 1) is { } next
            && gained >= next.RequireExpValue
        )
        {
            gained -= next.RequireExpValue;
            item.Level++;
        }
        // At the highest level the surplus is lost. Below it, which happens when a row is missing
        // too, the rest is kept but capped to fit an int.
        item.Experience = item.Level < most ? (int)Math.Min(gained, int.MaxValue) : 0;
    }

    /// <summary>The result of combining two companions and its price in gold; null if they can't be combined.</summary>
    (int Item, int Gold)? ChildOf(HeldItem main, HeldItem other)
    {
        if (Tables.ItemTable.TryGetData(main.Item) is not { ItemComposeable: > 0 } row)
            return null;
        // Costumes need no level and cost no gold. The two qualities are added to find the result,
        // so 2 and 3 look up 5, in the slot type of the main costume. A result equal to either of
        // the two counts as not combinable.
        if (row.ItemType == ItemKind.Costume)
            return
                Tables.ItemCostumeTable.TryGetData(main.Item) is { CompoundAble: > 0 } dress
                && Tables.ItemCostumeTable.TryGetData(other.Item) is { CompoundAble: > 0 }
                && Tables.CostumeCompoundTable.TryGetData(row.ItemQualityType + _smithy.QualityOf(other.Item), dress.CostumeEquipSlotType)
                    is { } sewn
                && sewn.ItemID != main.Item
                && sewn.ItemID != other.Item
                ? (sewn.ItemID, 0)
                : null;
        // Other companions must both be at their highest level and share quality and form. Items
        // without a changeform row have form 0, so mounts and pets can match as well.
        var form = FormOf(main);
        return
            IsGrown(main)
            && IsGrown(other)
            && _smithy.QualityOf(other.Item) == row.ItemQualityType
            && FormOf(other) == form
            && Tables
                .ItemCollectionCompoundTable.TryGetDataList(row.ItemType, form)
                ?.Find(compound => compound.CollectionGradeType == row.ItemQualityType)
                is { } made
            ? (made.ItemID, made.GoldCost)
            : null;

        int FormOf(HeldItem item) => Tables.ItemChangeformTable.TryGetData(item.Item)?.ChangeformType ?? 0;
        bool IsGrown(HeldItem item) => Tables.ItemCollectionTable.TryGetData(item.Item) is { } grown && item.Level >= grown.MaxLevel;
    }

    void Compound(Player player, long mainSerial, long otherSerial, bool isDress)
    {
        var (character, result, changed) = (player.Character!, 0, new List<HeldItem>());
        var (main, other) = (Belongings.Held(player, mainSerial), Belongings.Held(player, otherSerial));
        // Comparing main with other stops a request that names the same companion twice. ChildOf
        // relies on the kinds being equal, as it reads the kind from main only.
        if (main is null || other is null || main == other || !ItemKind.IsCompanion(KindOf(main)) || KindOf(main) != KindOf(other))
            result = Errors.NoItem;
        else if (
            !IsSpare(main)
            || !IsSpare(other)
            || _companions.IsFood(main)
            || _companions.IsFood(other)
            || ChildOf(main, other) is not { } child
        )
            result = Errors.CannotUse;
        else
        {
            // Gold is taken first because that can fail, but it is noted in a list of its own so
            // that it can be added last.
            var spent = new List<HeldItem>();
            if (!_belongings.Take(character, [(1, child.Gold)], spent))
                result = Errors.TooPoor;
            else
            {
                // Keep this order: the used companions, the new one, then the gold. The client shows the first of each kind.
                _belongings.Turn(character, [main, other], [(child.Item, 1)], changed);
                changed.AddRange(spent);
            }
        }
        // The main item decides too, so a costume sent with the companion request still gets the
        // costume answer. If it isn't held, only isDress can tell. After a refusal the item list
        // is empty.
        if (isDress || main is not null && KindOf(main) == ItemKind.Costume)
            player.Tell(new PACKET_ACK_COMPOUND_COSTUME_ITEM { result = result, item_info = { changed.Select(_belongings.InfoOf) } });
        else
            player.Tell(new PACKET_ACK_COMPOUND_COLLECTION_ITEM { result = result, item_list = { changed.Select(_belongings.InfoOf) } });
        if (result == 0)
            _collectionSets.LookThroughSets(player);
    }
}
