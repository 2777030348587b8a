namespace Vandor.LocalServer;

/// <summary>Server feature: the quick slots for potions. The first is for health potions, the second for mana, and the others for tonics,
/// which are drunk automatically.</summary>
sealed class Potions : Feature
{
    readonly Belongings _belongings = null!;

    public const int MostPotionSlots = 20,
        FirstTonic = 3;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_ATTACH_CONSUMPTION_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_ATTACH_CONSUMPTION_ITEM();
                if (
                    Belongings.Held(player, request.serial_number) is not { } item
                    || Tables.ItemPotionTable.TryGetData(item.Item) is not { PotionType: 1 or 2 } potion
                )
                    answer.result = Errors.NoItem;
                else
                {
                    foreach (var before in OnBoard(player.Character!).Where(other => other != item && other.Slot == potion.PotionType))
                    {
                        before.Slot = 0;
                        answer.item_info.Add(_belongings.InfoOf(before));
                    }
                    item.Slot = potion.PotionType;
                    answer.item_info.Add(_belongings.InfoOf(item));
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_DETACH_CONSUMPTION_ITEM>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_DETACH_CONSUMPTION_ITEM();
                if (
                    Belongings.Held(player, request.serial_number) is not { } item
                    || !item.InUse
                    || !Tables.ItemPotionTable.IsValidData(item.Item)
                )
                    answer.result = Errors.NoItem;
                else
                {
                    item.Slot = 0;
                    answer.item_info.Add(_belongings.InfoOf(item));
                }
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_SYNC_CONSUMPTION_ITEM>(LayOut);
    }

    List<HeldItem> OnBoard(Character character) =>
        character.Items.FindAll(item => item.InUse && Tables.ItemPotionTable.IsValidData(item.Item));

    /// <summary>Sets all quick slots at once: an item that the request doesn't name loses its slot.</summary>
    void LayOut(Player player, PACKET_REQ_SYNC_CONSUMPTION_ITEM request)
    {
        var answer = new PACKET_ACK_SYNC_CONSUMPTION_ITEM();
        var character = player.Character!;
        var wanted = new List<(HeldItem Item, int Slot)>();
        var next = FirstTonic;
        foreach (var serial in request.serial_number)
        {
            var item = Belongings.Held(player, serial);
            var potion = Tables.ItemPotionTable.TryGetData(item?.Item ?? 0);
            var slot =
                potion is null ? 0
                : potion.PotionType is 1 or 2 ? potion.PotionType
                : potion.IsAutoUse == 1 ? next++
                : 0;
            if (slot == 0 || slot > character.PotionSlots || wanted.Exists(other => other.Slot == slot || other.Item == item))
                answer.result = item is null ? Errors.NoItem : Errors.CannotUse;
            else
                wanted.Add((item!, slot));
        }
        if (answer.result == 0)
        {
            character.EmptyTonicSlots.Clear();
            var changed = OnBoard(character);
            foreach (var item in changed)
                item.Slot = 0;
            foreach (var (item, slot) in wanted)
            {
                item.Slot = slot;
                Belongings.Note(item, changed);
            }
            answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
        }
        player.Tell(answer);
    }

    /// <summary>Passes the slot of a tonic that was used up on to another stack of it, or keeps it until the hero gets new ones.</summary>
    public static void PassOn(Character character, int tonic, int slot, List<HeldItem> changed)
    {
        if (character.Items.Find(item => item.Item == tonic && !item.InUse) is { } next)
        {
            next.Slot = slot;
            Belongings.Note(next, changed);
        }
        else
            character.EmptyTonicSlots[tonic] = slot;
    }

    /// <summary>Puts new tonics into the slot that was kept for them, if there is one.</summary>
    public static void TakeSlot(Character character, HeldItem item)
    {
        if (character.EmptyTonicSlots.Remove(item.Item, out var slot))
            item.Slot = slot;
    }
}

public sealed partial class Character
{
    public int PotionSlots { get; set; } = 4;

    /// <summary>Slots of tonics that were used up, by item. The next stack of the same tonic gets the slot.</summary>
    public Dictionary<int, int> EmptyTonicSlots { get; set; } = [];
}
