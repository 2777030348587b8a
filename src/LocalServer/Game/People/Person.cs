using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>
/// Somebody of the server's own: a player without a session. He acts through the same requests as any other and hears what he is told.
/// A feature adds what he has to know for it in its own file.
/// </summary>
public sealed partial class Person(Inhabitant row, Character self, Action<Person, Record> hears) : Player(null)
{
    public Inhabitant Row => row;

    /// <summary>His character, whether he is in the world or away.</summary>
    public Character Self => self;

    public override void Tell(Record record) => hears(this, record);

    /// <summary>Where he spends his days: a zone and its channel.</summary>
    public (int Zone, long Channel) Home;

    /// <summary>The corners still before him, and how fast he goes.</summary>
    public readonly Queue<Vector3> Way = [];
    public float Pace;
    public bool Walking => Way.Count > 0;
    public MOVE_MODE Gait => Pace > PeopleDays.StrollPace ? MOVE_MODE.MOVE_RUN : MOVE_MODE.MOVE_WALK;
    protected override (Vector3 Goal, MOVE_MODE Mode) Course => Walking ? (Way.Last(), Gait) : (Position, MOVE_MODE.MOVE_STOP);

    /// <summary>What he is about: one step of it, until it says that it is through.</summary>
    public Func<bool>? Task;
    public double ThinksAt;

    /// <summary>When his next blow may fall, and which of a row it is.</summary>
    public double StrikesAt;
    public int Blow;

    /// <summary>Whether somebody has asked him along to a dungeon before.</summary>
    public bool WasAsked;

    /// <summary>What he is saying now; each listener hears it in his own language.</summary>
    public Saying? Says;
}

/// <summary>Something that people do of themselves. Among those that are possible now one is drawn, the frequent ones more often.</summary>
/// <param name="Often">Its share, beside 1 for a usual deed.</param>
/// <param name="May">Whether he may and can do it now.</param>
/// <param name="Does">Begins it: walks off by GoTo, asks for something by Do, or sets his Task.</param>
public sealed record Deed(double Often, Func<Person, bool> May, Action<Person> Does);
