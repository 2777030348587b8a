using System.Numerics;
using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>
/// What a hero did of late. It outlasts his connection, or whoever signs in again would be rid of it, but not the servers' run, whose clock it
/// goes by. A feature adds what it needs in its own file; what must outlast that, too, stands in <see cref="Character"/> itself.
/// </summary>
public sealed partial class Recent
{
    public double FoughtAt = double.NegativeInfinity;

    /// <summary>When he may ride again.</summary>
    public double RidesAt;
}

public sealed partial class Character
{
    [JsonIgnore]
    public Recent Recent { get; } = new();
}

/// <summary>
/// Somebody in the world. Mostly a session of the game server is behind him, with an account, and while he plays a character; a
/// <see cref="Person"/> has none. He is a figure in a zone and what it does just now: a new connection begins a new one.
/// </summary>
public partial class Player(ServerSession? session) : Creature
{
    public ServerSession? Session { get; } = session;

    /// <summary>Tells him something: his game gets it as a message.</summary>
    public virtual void Tell(Record record) => Session?.Send(record);

    /// <summary>The language of his game.</summary>
    public string Locale = "en";

    public Account? Account;
    public Character? Character;
    public Recent Recent => Character!.Recent;

    /// <summary>His zone has loaded: he can play, and be hunted.</summary>
    public bool Sees;

    /// <summary>He stands somewhere on his feet, and may go elsewhere. Whoever flies has paid for where he lands.</summary>
    public bool MaySetOff => this is { Dead: false, Zone: not null, Character.FliesTo: 0 };

    /// <summary>He knows who is in his zone. From then on he is told whatever changes there, though his game may still be loading.</summary>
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

    /// <summary>The channel that he is about to go to, and from when he may.</summary>
    public (long Channel, double From) Leaves;
    public long Gathering;
    public double GatherSince;

    /// <summary>Parties (by their leader) and guilds that have asked him in, and until when he may say yes.</summary>
    public readonly Dictionary<long, double> Invitations = [];
}
