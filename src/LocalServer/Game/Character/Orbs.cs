/*
 * Lets a hero open orb slots for payment, put orbs from his belongings into them and take them out
 * again. The three request handlers check a request against the slots in the hero's record, change
 * the record and his belongings together, and answer with an error or with the new slot and the
 * changed items. Filling or emptying a slot also recalculates the hero's stats, which calls back
 * into this feature for the share of the orbs. On entering the world, the client gets the list of
 * opened slots.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: orbs, which add to a hero's stats. There are ten colours with four slots each, bought one after the
/// other.</summary>
sealed class Orbs : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Missions _missions = null!;
    readonly Stats _stats = null!;

    const int OrbPlaces = 4;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_ADD_ORB_SLOT>(
            (player, request) =>
            {
                var (character, answer, changed) = (player.Character!, new PACKET_ACK_ADD_ORB_SLOT(), new List<HeldItem>());
                // Without orb_info both values are 0, and slot 0 fails the range check below. The
                // slot must also be the next one of its colour: with two open, only 3 passes; with
                // four open, the next would be 5, which is out of range. So the slots of a colour
                // have no gaps. Payment is the last condition, so a refused request costs nothing.
                var (colour, slot) = (request.orb_info?.orb_type ?? 0, request.orb_info?.slot ?? 0);
                if (
                    !Tables.OrbTypeTable.IsValidData((int)colour)
                    || slot is < 1 or > OrbPlaces
                    || slot != character.Orbs.Count(orb => orb.Colour == colour) + 1
                    || Tables.OrbEquipSlotAddTable.TryGetData(slot) is not { } row
                )
                    answer.result = Errors.CannotUse;
                else if (!_belongings.Take(character, [(1, row.GoldCost)], changed))
                    answer.result = Errors.TooPoor;
                else
                {
                    character.Orbs.Add(new(colour, slot, 0));
                    answer.orb_info = InfoOf(character.Orbs[^1]);
                    answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_ATTACH_ORB_ITEM>(
            (player, request) =>
            {
                var (character, answer, changed) = (player.Character!, new PACKET_ACK_ATTACH_ORB_ITEM(), new List<HeldItem>());
                // This is -1 for a slot that isn't open, so it must be checked before it is used
                // as an index.
                var place = PlaceOf(character, request.orb_info);
                if (
                    Belongings.Held(player, request.serial_number) is not { } item
                    || Tables.ItemOrbTable.TryGetData(item.Item) is not { } row
                    || place < 0
                )
                    answer.result = Errors.NoItem;
                else if (
                    character.Orbs[place].Item > 0
                    || row.OrbType != (int)character.Orbs[place].Colour
                    || item.Locked
                    || item.Expires > 0
                    || !_gear.MayUse(player, item.Item)
                )
                    answer.result = Errors.CannotUse;
                else
                {
                    // HeldOrb is a readonly struct, so the list entry is replaced by a changed
                    // copy. The binding is kept with the orb, to be given back when it is taken
                    // out.
                    character.Orbs[place] = character.Orbs[place] with { Item = item.Item, Belong = item.Belong };
                    Belongings.Lose(character, item, 1, changed);
                    // This must follow the change of the slot, which Strengthen reads, and precede
                    // StatsOf, which sends the calculated stats.
                    _stats.Calculate(player);
                    answer.orb_info = InfoOf(character.Orbs[place]);
                    answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
                    answer.stat_info.AddRange(_stats.StatsOf(player));
                }
                player.Tell(answer);
                // Only the successful branch leaves the result at 0 and sets orb_info, which is
                // read here.
                if (answer.result == 0)
                    _missions.Achieve(player, Merit.Orb, answer.orb_info.item_id);
            }
        );
        Routes.On<PACKET_REQ_DETACH_ORB_ITEM>(
            (player, request) =>
            {
                var (character, answer, changed) = (player.Character!, new PACKET_ACK_DETACH_ORB_ITEM(), new List<HeldItem>());
                var place = PlaceOf(character, request.orb_info);
                if (place < 0 || character.Orbs[place].Item == 0)
                    answer.result = Errors.NoItem;
                else if (!_belongings.HasRoom(character, (character.Orbs[place].Item, 1)))
                    answer.result = Errors.NoRoom;
                else
                {
                    // The item and its binding are read from the slot, so this must come before
                    // the slot is cleared.
                    _belongings.Keep(character, new(character.Orbs[place].Item, 1) { Belong = character.Orbs[place].Belong }, changed);
                    character.Orbs[place] = character.Orbs[place] with { Item = 0, Belong = default };
                    _stats.Calculate(player);
                    answer.orb_info = InfoOf(character.Orbs[place]);
                    answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
                    answer.stat_info.AddRange(_stats.StatsOf(player));
                }
                player.Tell(answer);
            }
        );
    }

    /// <summary>
    /// If nothing was asked for, both sides of the comparison are null, which equals no opened
    /// slot, and the result is -1.
    /// </summary>
    static int PlaceOf(Character character, ORB_INFO? asked) =>
        character.Orbs.FindIndex(orb => (orb.Colour, orb.Slot) == (asked?.orb_type, asked?.slot));

    static ORB_INFO InfoOf(HeldOrb orb) =>
        new()
        {
            orb_type = orb.Colour,
            slot = orb.Slot,
            item_id = orb.Item,
        };

    /// <summary>
    /// Empty slots hold item 0 and add nothing unless the table has a row for that number.
    /// </summary>
    public override void Strengthen(Character character, Strength sum)
    {
        foreach (var orb in character.Orbs)
            if (Tables.ItemOrbTable.TryGetData(orb.Item) is { } row)
                sum.Add(row.StatType, row.StatValue);
    }

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) =>
        snapshot.orb_list.AddRange(player.Character!.Orbs.Select(InfoOf));
}

/// <summary>An opened orb slot, and the orb in it (0 for none) with its binding.</summary>
public readonly record struct HeldOrb(ORB_INFO.ORB_TYPE Colour, int Slot, int Item, BELONG_TYPE Belong = default);

public sealed partial class Character
{
    public List<HeldOrb> Orbs { get; set; } = [];
}
