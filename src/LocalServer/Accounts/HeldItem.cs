using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>Something that is held, with all that can be said of it, wherever it lies. A feature adds what it keeps in its own file.</summary>
public sealed partial class HeldItem
{
    /// <summary>Never given to anything else, even when this is gone.</summary>
    public long Serial { get; set; }
    public int Item { get; set; }
    public long Amount { get; set; }
    public bool Locked { get; set; }
    public BELONG_TYPE Belong { get; set; }

    /// <summary>When it runs out, on the servers' clock; 0 for never.</summary>
    public long Expires { get; set; }

    [JsonIgnore]
    public bool HasRunOut => Expires > 0 && Expires <= GameServer.Stamp;

    /// <summary>Of gear, gems and companions, with the experience towards the next one.</summary>
    public int Level { get; set; }
    public int Experience { get; set; }

    /// <summary>How sharp it is, and how often in a row it failed to become sharper.</summary>
    public int Enchant { get; set; }
    public int Failures { get; set; }

    /// <summary>How often the smith has worked on what it was made of.</summary>
    public int Forge { get; set; }
    public int Durability { get; set; }
    public int MaxDurability { get; set; }
    public List<HeldOption> Options { get; set; } = [];

    /// <summary>What a relic has instead of options.</summary>
    public List<HeldRoll> Rolls { get; set; } = [];
    public List<HeldSocket> Sockets { get; set; } = [];

    /// <summary>It goes to others only with the gems in it, so it is as bound as they are.</summary>
    [JsonIgnore]
    public BELONG_TYPE BelongWhole => Sockets.Select(static socket => socket.Belong).Append(Belong).Max();

    /// <summary>Where it is in use: a piece of gear may lie in both sets.</summary>
    public List<HeldPlace> Places { get; set; } = [];

    [JsonIgnore]
    public bool InUse => Places.Count > 0;

    /// <summary>Its place in a set of gear, 0 for none.</summary>
    public int SlotIn(int set) => Places.Find(place => place.Set == set).Slot;

    public void Put(int set, int slot)
    {
        Places.RemoveAll(place => place.Set == set);
        if (slot > 0)
            Places.Add(new(set, slot));
    }

    /// <summary>The place of what has no sets: potions, companions, dress.</summary>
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

    /// <summary>A companion that is out with its owner.</summary>
    public bool Called { get; set; }

    /// <summary>When a shape wears off, on the servers' clock.</summary>
    public long Ends { get; set; }

    /// <summary>The same thing once more, for a stack that is divided; whoever makes it gives it a serial.</summary>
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

/// <summary>A socket by its number, its colour, and the gem in it, 0 for none, with whom that belongs to.</summary>
public readonly record struct HeldSocket(int Index, GEM_TYPE Colour, int Gem = 0, int Level = 0, BELONG_TYPE Belong = default);

public readonly record struct HeldPlace(int Set, int Slot);
