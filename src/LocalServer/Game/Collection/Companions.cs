namespace Vandor.LocalServer;

/// <summary>Server feature: mounts, pets, transformations and wings. Puts them into slots and summons them.</summary>
sealed class Companions : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Quests _quests = null!;
    readonly Stats _stats = null!;

    /// <summary>Seconds after a fight until a hero can mount. A little less than in the client, as packets may be late.</summary>
    const double CalmBeforeRiding = 4.5;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_ATTACH_COLLECTION_ITEM>(PutToUse);
        Routes.On<PACKET_REQ_DETACH_COLLECTION_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_COLLECTION_ITEM();
                if (
                    Belongings.Held(player, request.serial_number) is not { Slot: > 0 } item
                    || KindOf(item) is not (ItemKind.Mount or ItemKind.Pet or ItemKind.Shape or ItemKind.Wing)
                )
                    answer.result = Errors.NoItem;
                else
                {
                    if (item.Called)
                        Dismiss(player, item);
                    item.Slot = 0;
                    answer.item_list.Add(_belongings.InfoOf(item));
                    _stats.TellStrength(player);
                    ShowTakenOff(player, item);
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_CALL_COLLECTION_ITEM>(
            (player, request) =>
            {
                var item = Belongings.Held(player, request.serial_number);
                var result =
                    item is null ? Errors.NoItem
                    : request.is_call ? Call(player, item)
                    : 0;
                if (result != 0)
                    player.Tell(new PACKET_ACK_CALL_COLLECTION_ITEM { result = result });
                else if (!request.is_call && item!.Called)
                    Dismiss(player, item);
            }
        );
    }

    void PutToUse(Player player, PACKET_REQ_ATTACH_COLLECTION_ITEM request)
    {
        var (character, answer) = (player.Character!, new PACKET_ACK_ATTACH_COLLECTION_ITEM());
        if (
            Belongings.Held(player, request.serial_number) is not { } item
            || KindOf(item) is not (ItemKind.Mount or ItemKind.Pet or ItemKind.Shape or ItemKind.Wing)
            || IsFood(item)
        )
            answer.result = Errors.NoItem;
        else if (
            request.slot < 0
            || request.slot >= PlacesFor(character, KindOf(item))
            || !_gear.MayUse(player, item.Item)
            || item.HasRunOut
        )
            answer.result = Errors.CannotUse;
        else
        {
            // Only the companion in the first slot can be summoned, so one that is moved away from there is dismissed.
            if (item.Called && KindOf(item) != ItemKind.Shape && request.slot > 0)
                Dismiss(player, item);
            if (
                character.Items.Find(other => other != item && other.Slot == request.slot + 1 && KindOf(other) == KindOf(item)) is
                { } before
            )
            {
                if (before.Called && KindOf(before) != ItemKind.Shape)
                    Dismiss(player, before);
                before.Slot = 0;
                answer.item_list.Add(_belongings.InfoOf(before));
                ShowTakenOff(player, before);
            }
            item.Slot = request.slot + 1;
            _belongings.BindUsed(item);
            answer.item_list.Add(_belongings.InfoOf(item));
            _stats.TellStrength(player);
            player.Zone?.Tell(
                new PACKET_NTF_ATTACH_COLLECTION_ITEM { object_id = player.ObjectId, item_info = _belongings.InfoOf(item) },
                except: player
            );
        }
        player.Tell(answer);
    }

    /// <summary>Tells other players that a companion was taken off.</summary>
    public void ShowTakenOff(Player player, HeldItem item) =>
        player.Zone?.Tell(new PACKET_NTF_DETACH_COLLECTION_ITEM { object_id = player.ObjectId, item_id = item.Item }, except: player);

    public static int PlacesFor(Character character, int kind) =>
        kind switch
        {
            ItemKind.Mount => character.MountPlaces,
            ItemKind.Pet => character.PetPlaces,
            _ => 1,
        };

    /// <summary>Whether the item only serves to give experience to companions.</summary>
    public bool IsFood(HeldItem item) => Tables.ItemCollectionTable.TryGetData(item.Item) is { IsGrowMaterial: > 0 };

    public SYMBOLICLINK_INFO LinkOf(HeldItem item, HeldPlace place) =>
        KindOf(item) switch
        {
            ItemKind.Costume => Link(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_COSTUME, place.Slot, place.Set),
            // In this packet the slots of companions count from 0.
            ItemKind.Mount => Link(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_MOUNT, place.Slot - 1),
            ItemKind.Pet => Link(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_PET, place.Slot - 1),
            ItemKind.Shape => Link(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_CHANGEFORM, place.Slot - 1),
            ItemKind.Wing => Link(SYMBOLICLINK_CATEGORY.SYMBOLICLINK_WING, place.Slot - 1),
            ItemKind.Gear or ItemKind.Relic => Link(SYMBOLICLINK_CATEGORY.EQUIPMENT, place.Slot, place.Set),
            _ => Link(SYMBOLICLINK_CATEGORY.CONSUMPTION, place.Slot),
        };

    static SYMBOLICLINK_INFO Link(SYMBOLICLINK_CATEGORY category, int slot, int set = 0) =>
        new()
        {
            symboliclink_category = category,
            index = set,
            slot = slot,
        };

    /// <summary>Puts a hero's first mount, pet or wings into their slot at once, and summons the pet.</summary>
    public void Befriend(Player player, List<HeldItem> gained)
    {
        var first = gained.FindAll(item =>
            KindOf(item) is ItemKind.Mount or ItemKind.Pet or ItemKind.Wing
            && !IsFood(item)
            && !player.Character!.Items.Exists(other => other.Slot > 0 && KindOf(other) == KindOf(item))
        );
        foreach (var item in first.FindAll(item => KindOf(item) != ItemKind.Wing))
        {
            item.Slot = 1;
            _belongings.BindUsed(item);
        }
        _belongings.TellItems(player, gained);
        foreach (var item in first)
            if (KindOf(item) == ItemKind.Pet)
                Call(player, item);
            else if (KindOf(item) == ItemKind.Wing)
                // Clients add the wings to the hero's model only when they are told that he has put them on.
                PutToUse(player, new() { serial_number = item.Serial });
    }

    // ---- Summoning and dismissing

    public HeldItem? CalledOf(Character character, int kind) => character.Items.Find(item => item.Called && KindOf(item) == kind);

    public bool Allows(Zone zone, int kind) =>
        Tables.ZoneTable.TryGetData(zone.Id) is { } row
        && kind switch
        {
            ItemKind.Mount => row.IsMountable,
            ItemKind.Pet => row.IsPetSummonable,
            ItemKind.Shape => row.IsFormChangeable,
            _ => 0,
        } > 0;

    /// <summary>Whether one of the two is a mount and the other a shape with a body of its own. Hero shapes keep the hero's body.</summary>
    bool Excludes(HeldItem one, HeldItem other) =>
        (KindOf(one), KindOf(other)) switch
        {
            (ItemKind.Mount, ItemKind.Shape) => Tables.ItemChangeformTable.TryGetData(other.Item) is { ChangeformType: > 1 },
            (ItemKind.Shape, ItemKind.Mount) => Excludes(other, one),
            _ => false,
        };

    int Call(Player player, HeldItem item)
    {
        var kind = KindOf(item);
        if (player.Zone is not { } zone || player.Dead || item.Called || !Allows(zone, kind) || !_gear.MayUse(player, item.Item))
            return Errors.CannotUse;
        if (kind is ItemKind.Mount or ItemKind.Pet && item.Slot == 0 || item.HasRunOut || IsFood(item))
            return Errors.CannotUse;
        if (kind == ItemKind.Mount && (Now - player.Recent.FoughtAt < CalmBeforeRiding || Now < player.Recent.RidesAt))
            return Errors.SkillNotReady;
        if (
            kind == ItemKind.Shape
            && Tables.ItemChangeformTable.TryGetData(item.Item) is { ChangeMaterialCost: > 0 } row
            && !_belongings.Pay(player, row.ChangeMaterialItemID, row.ChangeMaterialCost)
        )
            return Errors.TooPoor;
        // Only one companion of each kind can be summoned, and a mount can't carry a hero with another body.
        foreach (var other in player.Character!.Items.FindAll(other => other.Called && (KindOf(other) == kind || Excludes(item, other))))
            Dismiss(player, other);
        item.Called = true;
        if (kind == ItemKind.Shape)
            item.Ends = Stamp + LastsFor(item);
        player.Gathering = 0;
        TellCall(player, item);
        if (kind == ItemKind.Shape)
            _quests.Count(player, ObjectiveKind.Changeform, item.Item);
        return 0;
    }

    long LastsFor(HeldItem shape) => (long)(Tables.ItemChangeformLevelTable.TryGetData(shape.Item, shape.Level)?.Duration ?? 60);

    public void EndShape(Player player)
    {
        if (CalledOf(player.Character!, ItemKind.Shape) is { } shape && Stamp >= shape.Ends)
            Dismiss(player, shape);
    }

    /// <summary>Lowers companions to the highest level of their kind. In older saves some are above it, and would give the hero nothing,
    /// because the tables have no row for their level.</summary>
    public void LimitLevels(Character character)
    {
        foreach (var item in character.Items)
            if (Tables.ItemCollectionTable.TryGetData(item.Item) is { } row)
                item.Level = Math.Min(item.Level, row.MaxLevel);
    }

    /// <summary>Decides what stays summoned when a hero signs in: his pet, and his transformation until it ends. If the clock was set back
    /// meanwhile, a transformation would last too long, so it ends as well.</summary>
    public void ComeAlong(Character character, Zone zone) =>
        Arrive(
            character,
            kind =>
                Allows(zone, kind)
                && (
                    kind == ItemKind.Pet
                    || kind == ItemKind.Shape
                        && CalledOf(character, kind) is { } shape
                        && shape.Ends - Stamp is var left
                        && left > 0
                        && left <= LastsFor(shape)
                )
        );

    public void Dismiss(Player player, HeldItem item)
    {
        item.Called = false;
        if (KindOf(item) == ItemKind.Mount)
            player.Recent.RidesAt = Now + (Tables.ItemMountLevelTable.TryGetData(item.Item, item.Level)?.CooldownTime ?? 0);
        TellCall(player, item);
        // A pet that was chosen while riding is summoned now.
        if (KindOf(item) == ItemKind.Mount && PetOf(player.Character!) is { Called: false } pet)
            Call(player, pet);
    }

    void TellCall(Player player, HeldItem item)
    {
        _stats.Calculate(player);
        var stats = _stats.StatsOf(player);
        player.Tell(
            new PACKET_ACK_CALL_COLLECTION_ITEM
            {
                is_call = item.Called,
                serial_number = item.Serial,
                stat_list = { stats },
            }
        );
        player.Zone?.Tell(
            new PACKET_NTF_CALL_COLLECTION_ITEM
            {
                object_id = player.ObjectId,
                is_call = item.Called,
                item_id = item.Item,
                stat_list = { stats },
            },
            except: player
        );
    }

    /// <summary>Dismisses the hero's mount, for actions that can't be done while riding.</summary>
    public void Dismount(Player player)
    {
        if (CalledOf(player.Character!, ItemKind.Mount) is { } mount)
            Dismiss(player, mount);
    }

    public void ComeBack(Player player)
    {
        foreach (var item in player.Character!.Items.FindAll(item => item.Called && KindOf(item) is ItemKind.Mount or ItemKind.Shape))
            Dismiss(player, item);
    }

    /// <summary>Dismisses the companions that can't stay with the hero in his new zone, and summons his pet if it is allowed there. No
    /// packets are sent, as entering the zone tells everybody.</summary>
    public void Arrive(Character character, Func<int, bool> stays)
    {
        foreach (var item in character.Items)
            if (item.Called && !stays(KindOf(item)))
                item.Called = false;
        if (stays(ItemKind.Pet) && PetOf(character) is { } pet)
            pet.Called = true;
    }

    /// <summary>The pet in the first slot, which is always summoned.</summary>
    HeldItem? PetOf(Character character) => character.Items.Find(item => item.Slot == 1 && KindOf(item) == ItemKind.Pet && !item.HasRunOut);

    // ---- Bonuses

    /// <summary>Adds the stats of companions in slots, and of an active transformation.</summary>
    public override void Strengthen(Character character, Strength sum)
    {
        foreach (var item in character.Items)
        {
            if (
                item.InUse
                && KindOf(item) is ItemKind.Mount or ItemKind.Pet or ItemKind.Shape or ItemKind.Wing
                && Tables.ItemCollectionLevelTable.TryGetData(item.Item, item.Level) is { } worth
            )
                sum.Add(worth.EquipStatType, worth.EquipStatValue);
            if (item.InUse && Tables.ItemWingLevelTable.TryGetData(item.Item, item.Level) is { } wing)
                Add(wing.Damage, wing.Armor, wing.MaxHP, wing.MaxMP);
            if (item.Called && Tables.ItemChangeformLevelTable.TryGetData(item.Item, item.Level) is { } shape)
            {
                Add(shape.Damage, shape.Armor, shape.MaxHP, shape.MaxMP);
                sum.Add(STAT_TYPE.AttackSpeedRate, shape.AtkSpdStatValue);
                sum.Add(STAT_TYPE.MoveSpeedRate, shape.MovSpdStatValue);
            }
        }

        void Add(float damage, float armor, float health, float mana)
        {
            sum.Add(STAT_TYPE.Damage, damage);
            sum.Add(STAT_TYPE.Armor, armor);
            sum.Add(STAT_TYPE.MaxHP, health);
            sum.Add(STAT_TYPE.MaxMP, mana);
        }
    }

    public float CarriedSpeed(Character character, float otherwise) =>
        CalledOf(character, ItemKind.Mount) is { } mount && Tables.ItemMountLevelTable.TryGetData(mount.Item, mount.Level) is { } ride
            ? ride.FixedMoveSpeed
        : CalledOf(character, ItemKind.Shape) is { } shape
        && Tables.ItemChangeformTable.TryGetData(shape.Item) is { FixedMoveSpeed: > 0 } form
            ? form.FixedMoveSpeed
        : otherwise;

    /// <summary>Share of the gathering time that the current transformation saves.</summary>
    public float Deftness(Character character) =>
        CalledOf(character, ItemKind.Shape) is { } shape
            ? Tables.ItemChangeformLevelTable.TryGetData(shape.Item, shape.Level)?.GatheringSpeed ?? 0
            : 0;

    /// <summary>Factors by which a summoned pet increases experience and gold.</summary>
    public (float Experience, float Gold) Luck(Character character) =>
        CalledOf(character, ItemKind.Pet) is { } pet && Tables.ItemPetLevelTable.TryGetData(pet.Item, pet.Level) is { } row
            ? (1 + row.ExpBonusRate, 1 + row.GoldBonusRate)
            : (1, 1);

    /// <summary>Level of a skill of the hero, his transformation or his pet; 0 if none of them has it.</summary>
    public int LevelOf(Player player, int skill)
    {
        if (player.Character!.Skills.TryGetValue(skill, out var level))
            return level;
        return CalledOf(player.Character, ItemKind.Pet) is { } pet && Tables.ItemPetSkillTable.IsValidData(pet.Item, skill)
                ? Math.Max(1, pet.Level)
            : CalledOf(player.Character, ItemKind.Shape) is { } shape && Tables.ItemChangeformSkillTable.IsValidData(shape.Item, skill)
                ? Math.Max(1, shape.Level)
            : 0;
    }

    public bool IsPets(int skill) => Tables.SkillTable.TryGetData(skill) is { SkillUserType: 4 };
}
