/*
 * Handles putting on, taking off and hiding costumes, and supplies a hero's visible appearance for
 * the list of heroes. Answers registers the three requests. Putting on and taking off change the
 * Places of the held items, then refresh the hero's strength, tell the other players in the zone
 * and answer the client. The look request only replaces Character.Hides, which Dress reads later
 * together with the items in use. Conflict and Covers decide which costume parts can't be worn
 * together, and Strengthen adds the options of worn costumes to the hero's stats.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>
    /// A struct value, so a hero who has never chosen anything has all four flags false and hides
    /// nothing.
    /// </summary>
    public HiddenLooks Hides { get; set; }
}

/// <summary>Parts of a hero's appearance that he has hidden.</summary>
public readonly record struct HiddenLooks(bool Helmet, bool Wings, bool Costume, bool Back);

/// <summary>Server feature: costumes, which are worn over the gear, and which parts of a hero's appearance are visible.</summary>
sealed class Costumes : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Stats _stats = null!;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_ATTACH_COSTUME_ITEM>(PutOnCostume);
        Routes.On<PACKET_REQ_DETACH_COSTUME_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_COSTUME_ITEM();
                // An item that is held but not worn, or worn but not a costume, gets the same
                // NoItem error as one that isn't held.
                if (Belongings.Held(player, request.serial_number) is not { InUse: true } item || KindOf(item) != ItemKind.Costume)
                    answer.result = Errors.NoItem;
                else
                {
                    // The places must be empty before the rest runs: InfoOf should describe the
                    // item as taken off, and Strengthen counts only costumes in use.
                    item.Places.Clear();
                    answer.item_info.Add(_belongings.InfoOf(item));
                    _stats.TellStrength(player);
                    ShowUndressed(player, item);
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_CHAR_LOOK>(
            (player, request) =>
            {
                var hides = player.Character!.Hides;
                // The client may send only the options that changed; an option that isn't
                // specified keeps its value. If wings were hidden and the request specifies only
                // the helmet, the wings stay hidden. Both messages below carry all four resulting
                // flags.
                player.Character.Hides = hides = new(
                    request.option_hide_helmSpecified ? request.option_hide_helm : hides.Helmet,
                    request.option_hide_wingSpecified ? request.option_hide_wing : hides.Wings,
                    request.option_hide_costumeSpecified ? request.option_hide_costume : hides.Costume,
                    request.option_hide_costume_backSpecified ? request.option_hide_costume_back : hides.Back
                );
                player.Tell(
                    new PACKET_ACK_CHAR_LOOK
                    {
                        option_hide_helm = hides.Helmet,
                        option_hide_wing = hides.Wings,
                        option_hide_costume = hides.Costume,
                        option_hide_costume_back = hides.Back,
                    }
                );
                player.Zone?.Tell(
                    new PACKET_NTF_CHAR_LOOK
                    {
                        object_id = player.ObjectId,
                        option_hide_helm = hides.Helmet,
                        option_hide_wing = hides.Wings,
                        option_hide_costume = hides.Costume,
                        option_hide_costume_back = hides.Back,
                    },
                    except: player
                );
            }
        );
    }

    void PutOnCostume(Player player, PACKET_REQ_ATTACH_COSTUME_ITEM request)
    {
        var answer = new PACKET_ACK_ATTACH_COSTUME_ITEM();
        // The item must be held and have a row in the costume table, because the row supplies its
        // slot and what it covers.
        if (Belongings.Held(player, request.serial_number) is not { } item || Tables.ItemCostumeTable.TryGetData(item.Item) is not { } row)
            answer.result = Errors.NoItem;
        else if (!_gear.MayUse(player, item.Item) || item.HasRunOut)
            answer.result = Errors.CannotUse;
        else
        {
            // Takes off each worn costume that conflicts with the new one, before the new one is
            // put on. Other players thus see the old parts vanish first, and the answer lists them
            // ahead of the new item. The item itself is left out, so wearing it again doesn't
            // report it as removed.
            foreach (
                var before in player.Character!.Items.FindAll(other =>
                    other != item && other.InUse && Tables.ItemCostumeTable.TryGetData(other.Item) is { } worn && Conflict(row, worn)
                )
            )
            {
                before.Places.Clear();
                answer.item_info.Add(_belongings.InfoOf(before));
                ShowUndressed(player, before);
            }
            // Old places are dropped first, so the item ends up only in its costume slot of the
            // current gear set.
            item.Places.Clear();
            item.Put(player.Character.GearSet, row.CostumeEquipSlotType);
            // Binding comes before InfoOf, so that the client and the other players receive the
            // item's state after it.
            _belongings.BindUsed(item);
            answer.item_info.Add(_belongings.InfoOf(item));
            _stats.TellStrength(player);
            player.Zone?.Tell(
                new PACKET_NTF_ATTACH_COSTUME_ITEM { object_id = player.ObjectId, item_info = _belongings.InfoOf(item) },
                except: player
            );
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Names the item by its table id and leaves out the wearer, who learns of the change from the
    /// answer to his request. Without a zone nobody is told.
    /// </summary>
    public void ShowUndressed(Player player, HeldItem item) =>
        player.Zone?.Tell(new PACKET_NTF_DETACH_COSTUME_ITEM { object_id = player.ObjectId, item_id = item.Item }, except: player);

    /// <summary>Adds the hero's visible appearance to the list of heroes.</summary>
    public void Dress(CHAR_LIST_INFO info, Character character)
    {
        var hides = character.Hides;
        // Ids of the worn items of one kind; those that have run out don't show, even while still
        // in use.
        IEnumerable<int> InUse(int kind) =>
            character.Items.Where(item => item.InUse && KindOf(item) == kind && !item.HasRunOut).Select(static item => item.Item);
        var gear = _gear.WornBy(character).Select(static item => item.Item);
        info.equipment_item_list.AddRange(hides.Helmet ? gear.Where(item => _gear.SlotOf(item) != Helmet) : gear);
        // Hidden costumes give an empty list, which also means that no costume can cover the wings
        // below.
        List<TData_ItemCostume> dress = hides.Costume
            ? []
            : [.. InUse(ItemKind.Costume).Select(item => Tables.ItemCostumeTable.TryGetData(item)).OfType<TData_ItemCostume>()];
        info.costume_item_list.AddRange(
            dress.Where(costume => !hides.Back || costume.CostumeEquipSlotType != Back).Select(static costume => costume.ItemID)
        );
        // Hiding the back removes wings only if a worn costume covers the back. With Back hidden
        // and a costume whose HasWing is 1, the wing id is 0; without such a costume the wings
        // still show. The check uses the whole list, including back parts filtered out above.
        var bare = hides.Wings || hides.Back && dress.Exists(static costume => Covers(costume, Back));
        info.wing_item_id = bare ? 0 : InUse(ItemKind.Wing).FirstOrDefault();
    }

    /// <summary>
    /// Slot numbers, compared with CostumeEquipSlotType and, for the helmet, also with the slot of
    /// ordinary gear.
    /// </summary>
    const int Helmet = 2,
        Back = 6;

    /// <summary>Whether two costume parts exclude each other: they use the same slot, or one covers the other's.</summary>
    static bool Conflict(TData_ItemCostume one, TData_ItemCostume other) =>
        one.CostumeEquipSlotType == other.CostumeEquipSlotType
        || Covers(one, other.CostumeEquipSlotType)
        || Covers(other, one.CostumeEquipSlotType);

    /// <summary>
    /// A place without a flag of its own counts as not covered. For example, a costume in slot 3
    /// with HasHelm 1 covers place 2, so Conflict excludes it with any costume in slot 2, whichever
    /// of them is put on first.
    /// </summary>
    static bool Covers(TData_ItemCostume costume, int place) =>
        place switch
        {
            1 => costume.HasWeapon,
            Helmet => costume.HasHelm,
            3 => costume.HasBodyArmor,
            4 => costume.HasGloves,
            5 => costume.HasBoots,
            Back => costume.HasWing,
            _ => 0,
        } > 0;

    /// <summary>Adds the stats of enchanted costumes.</summary>
    public override void Strengthen(Character character, Strength sum)
    {
        foreach (var item in character.Items)
            if (item.InUse && item.Options.Count > 0 && KindOf(item) == ItemKind.Costume)
                _gear.AddOptions(item, sum);
    }
}
