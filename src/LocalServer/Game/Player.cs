using System.Numerics;

namespace Vandor.LocalServer;

/// <summary>
/// Somebody in the world. Mostly a session of the game server is behind him, with an account, and while he plays a character; a
/// <see cref="Person"/> has none. A feature adds what it needs in its own file.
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

    /// <summary>His zone has loaded, so he can be told about things in it.</summary>
    public bool Sees;

    public float Mana,
        Rage;
    public Vector3 Goal;
    public MOVE_MODE Mode;
    public double MovedAt,
        FoughtAt = double.NegativeInfinity;
    public readonly Dictionary<int, double> ReadyAt = [];
    public (int Skill, int Motion, int Fires, double At) Cast,
        PetCast;

    /// <summary>When he may ride again.</summary>
    public double RidesAt;

    /// <summary>The channel that he is about to go to, and from when he may.</summary>
    public (long Channel, double From) Leaves;
    public long Gathering;
    public double GatherSince;

    /// <summary>Parties (by their leader) and guilds that have asked him in, and until when he may say yes.</summary>
    public readonly Dictionary<long, double> Invitations = [];
}
