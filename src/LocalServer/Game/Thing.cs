namespace Vandor.LocalServer;

/// <summary>An amount of an item that is given, required or paid. <c>(itemId, amount)</c> converts to it.</summary>
public readonly record struct Thing(int Item, long Amount)
{
    /// <summary>Hours until the item expires; 0 uses the time in its table row.</summary>
    public int Hours { get; init; }

    /// <summary>Whether the item is bound to its owner or may be traded.</summary>
    public BELONG_TYPE Belong { get; init; }
    public int Enchant { get; init; }

    /// <summary>Level of the item; for a required or paid item, the lowest level that counts.</summary>
    public int Level { get; init; }

    /// <summary>The same item, made of other items. It is as bound as the most bound of them; otherwise crafting could unbind
    /// items.</summary>
    public Thing MadeOf(params IEnumerable<HeldItem> parts) =>
        this with
        {
            Belong = parts.Select(static part => part.Belong).Append(Belong).Max(),
        };

    public static implicit operator Thing((int Item, long Amount) thing) => new(thing.Item, thing.Amount);
}
