namespace Vandor.LocalServer;

/// <summary>So many of an item, as they are given, asked for or paid: <c>(itemId, amount)</c> will do.</summary>
public readonly record struct Thing(int Item, long Amount)
{
    /// <summary>For how long it is given; 0 leaves it to the item.</summary>
    public int Hours { get; init; }

    /// <summary>It belongs to whoever gets it.</summary>
    public bool Bound { get; init; }
    public int Enchant { get; init; }

    /// <summary>Of what is given: its level. Of what is asked for: at least that.</summary>
    public int Level { get; init; }

    public static implicit operator Thing((int Item, long Amount) thing) => new(thing.Item, thing.Amount);
}
