using System.Numerics;
using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>Data about a hero's last minutes, such as cooldowns. It outlives a connection, so that signing in again doesn't reset it, but
/// not a restart of the server, whose clock its times refer to. A feature adds its fields in its own file; data that must outlive a restart
/// belongs into <see cref="Character"/>.</summary>
public sealed partial class Recent
{
    /// <summary>The channel of the hero's zone. After a restart of the server he begins in the first one, where most bots are.</summary>
    public long Channel;

    public double FoughtAt = double.NegativeInfinity;

    /// <summary>When the hero may mount again.</summary>
    public double RidesAt;

    /// <summary>The hero's name before he was renamed.</summary>
    public string? FormerName;
}

public sealed partial class Character
{
    [JsonIgnore]
    public Recent Recent { get; } = new();
}

/// <summary>A player's connection to the game server, with his account and, once he has entered, his hero in a zone. Each connection gets a
/// new one. Bots are <see cref="Person"/>s, without session and account.</summary>
public partial class Player(ServerSession? session) : Creature
{
    public ServerSession? Session { get; } = session;

    /// <summary>Whether the hero was taken over from another connection and hasn't entered the world yet. The client still shows the list
    /// of heroes. The player may choose another one there, to whom the client would apply this hero's packets.</summary>
    public bool IsAtList;

    /// <summary>Sends a packet to the player's client.</summary>
    public virtual void Tell(Record record)
    {
        // Packets about accounts and the list of heroes have lower numbers than all others.
        if (!IsAtList || MessageTable.TypeOf(record) < MessageType.packet_ack_move_zone)
            Session?.Send(record);
    }

    /// <summary>Language of the player's client.</summary>
    public string Locale = "en";

    public Account? Account;
    public Character? Character;
    public Recent Recent => Character!.Recent;

    /// <summary>Whether the client has loaded the zone. Only then can the hero act and be attacked.</summary>
    public bool Sees;

    /// <summary>Whether the hero may travel: he is alive, in a zone and not on a flight. A flight is paid for and always ends at its
    /// goal.</summary>
    public bool MaySetOff => this is { Dead: false, Zone: not null, Character.FliesTo: 0 };

    /// <summary>Whether the client has got the list of entities in its zone. From then on it is sent all changes, even while it is still
    /// loading.</summary>
    public bool Hears;

    public float Mana,
        Rage;
    public Vector3 Goal;
    public MOVE_MODE Mode;
    public double MovedAt;
    protected override (Vector3 Goal, MOVE_MODE Mode) Course => (Goal, Mode);
    public readonly Dictionary<int, double> ReadyAt = [];
    public (int Skill, int Motion, int Fires, double At) Cast,
        PetCast;

    /// <summary>The channel that the player is about to change to, and the earliest time for it.</summary>
    public (long Channel, double From) Leaves;
    public long Gathering;
    public double GatherSince;

    /// <summary>Open invitations to parties (by their leader's id) and guilds: who has sent each, and when it expires.</summary>
    public readonly Dictionary<long, (long Host, double Until)> Invitations = [];
}
