namespace Vandor.LocalServer;

/// <summary>So many of an item, as they are given, asked for or paid: <c>(itemId, amount)</c> will do.</summary>
public readonly record struct Thing(int Item, long Amount)
{
    /// <summary>For how long it is given; 0 leaves it to the item.</summary>
    public int Hours { get; init; }

    /// <summary>Whether it may ever go to others than whoever gets it.</summary>
    public BELONG_TYPE Belong { get; init; }
    public int Enchant { get; init; }

    /// <summary>Of what is given: its level. Of what is asked for: at least that.</summary>
    public int Level { get; init; }

    /// <summary>The same, made of somebody's things: it is as bound as the most bound of them, or whatever is bound could be made free.</summary>
    public Thing MadeOf(params IEnumerable<HeldItem> parts) =>
        this with
        {
            Belong = parts.Select(static part => part.Belong).Append(Belong).Max(),
        };

    public static implicit operator Thing((int Item, long Amount) thing) => new(thing.Item, thing.Amount);
}
