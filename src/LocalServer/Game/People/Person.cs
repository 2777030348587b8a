using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A bot: a player without a connection. He sends the same requests as a player and receives the same packets. A feature adds the
/// fields it needs in its own file.</summary>
public sealed partial class Person(Inhabitant row, Character self, Action<Person, Record> hears) : Player(null)
{
    public Inhabitant Row => row;

    /// <summary>The bot's hero, also while he is offline.</summary>
    public Character Self => self;

    public override void Tell(Record record) => hears(this, record);

    /// <summary>Zone and channel in which the bot lives.</summary>
    public (int Zone, long Channel) Home;

    /// <summary>Remaining corners of the bot's path, and his speed.</summary>
    public readonly Queue<Vector3> Way = [];
    public float Pace;
    public bool Walking => Way.Count > 0;
    protected override (Vector3 Goal, MOVE_MODE Mode) Course =>
        Walking ? (Way.Last(), MOVE_MODE.MOVE_RUN) : (Position, MOVE_MODE.MOVE_STOP);

    /// <summary>Does the next step of the bot's current activity; returns false when it is over.</summary>
    public Func<bool>? Task;
    public double ThinksAt;

    /// <summary>When the bot may attack again, and the index of the next attack in its series.</summary>
    public double StrikesAt;
    public int Blow;

    /// <summary>When the bot may drink the next potion.</summary>
    public double DrinksAt;

    /// <summary>Whether somebody has asked the bot to join a dungeon before.</summary>
    public bool WasAsked;

    /// <summary>The line that the bot is saying now; each player gets it in his own language.</summary>
    public Saying? Says;
}

/// <summary>Action that bots do of their own accord. One of those that are possible now is chosen at random.</summary>
/// <param name="Often">Its weight in the random choice; 1 is usual.</param>
/// <param name="May">Whether the bot can do it now.</param>
/// <param name="Does">Starts it: calls GoTo to walk, Do to send a request, or sets the bot's Task.</param>
public sealed record Deed(double Often, Func<Person, bool> May, Action<Person> Does);
