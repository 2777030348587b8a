using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>Saved record of an item with all its upgrades, in a bag, the storage, the market or a letter. A feature adds its properties in
/// its own file.</summary>
public sealed partial class HeldItem
{
    /// <summary>Unique id of the item. It is never used again, even after the item is gone.</summary>
    public long Serial { get; set; }
    public int Item { get; set; }
    public long Amount { get; set; }
    public bool Locked { get; set; }
    public BELONG_TYPE Belong { get; set; }

    /// <summary>When the item expires, on the server's clock; 0 for never.</summary>
    public long Expires { get; set; }

    [JsonIgnore]
    public bool HasRunOut => Expires > 0 && Expires <= GameServer.Stamp;

    /// <summary>Level of gear, gems and companions; the experience counts towards the next one.</summary>
    public int Level { get; set; }
    public int Experience { get; set; }

    /// <summary>Enchantment level, and the number of failed enchantments in a row.</summary>
    public int Enchant { get; set; }
    public int Failures { get; set; }

    /// <summary>Forge level, which gear keeps when it is made into better gear.</summary>
    public int Forge { get; set; }
    public int Durability { get; set; }
    public int MaxDurability { get; set; }
    public List<HeldOption> Options { get; set; } = [];

    /// <summary>Stats of a relic, which it has instead of options.</summary>
    public List<HeldRoll> Rolls { get; set; } = [];
    public List<HeldSocket> Sockets { get; set; } = [];

    /// <summary>The strictest binding of the item and its gems, which can only be traded together.</summary>
    [JsonIgnore]
    public BELONG_TYPE BelongWhole => Sockets.Select(static socket => socket.Belong).Append(Belong).Max();

    /// <summary>The gear sets and slots that the item is worn in. It may be in both sets.</summary>
    public List<HeldPlace> Places { get; set; } = [];

    [JsonIgnore]
    public bool InUse => Places.Count > 0;

    /// <summary>The item's slot in a gear set; 0 if it isn't in it.</summary>
    public int SlotIn(int set) => Places.Find(place => place.Set == set).Slot;

    public void Put(int set, int slot)
    {
        Places.RemoveAll(place => place.Set == set);
        if (slot > 0)
            Places.Add(new(set, slot));
    }

    /// <summary>Slot of items that belong to no gear set: potions, companions and costumes.</summary>
    [JsonIgnore]
    public int Slot
    {
        get => SlotIn(0);
        set => Put(0, value);
    }

    [JsonInclude, JsonPropertyName("Slot")]
    int SlotOfOlderFiles
    {
        set => Slot = value;
    }

    /// <summary>Whether a companion is summoned.</summary>
    public bool Called { get; set; }

    /// <summary>When a transformation ends, on the server's clock.</summary>
    public long Ends { get; set; }

    /// <summary>A copy of the item with its own id, for splitting a stack.</summary>
    public HeldItem Copy(long serial, long amount)
    {
        var copy = (HeldItem)MemberwiseClone();
        (copy.Serial, copy.Amount, copy.Places, copy.Called) = (serial, amount, [], false);
        (copy.Options, copy.Rolls, copy.Sockets) = ([.. Options], [.. Rolls], [.. Sockets]);
        return copy;
    }
}

public readonly record struct HeldOption(int Id, float Value);

public readonly record struct HeldRoll(STAT_TYPE Stat, float Value, int Level);

/// <summary>A socket with its index and colour, and the gem in it (0 for none) with its level and binding.</summary>
public readonly record struct HeldSocket(int Index, GEM_TYPE Colour, int Gem = 0, int Level = 0, BELONG_TYPE Belong = default);

public readonly record struct HeldPlace(int Set, int Slot);
