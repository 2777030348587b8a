#nullable disable
namespace Vandor.Play.Tests;

/// <summary>Makes the hero's connection bad in every play test, as VANDOR_TEST_LINE says: "cut" breaks it every few seconds, "late" delays
/// the servers' packets, and "ended" ends his session now and then, for tests that can bring him back by themselves.</summary>
sealed class BadLine(Game game)
{
    const double Lag = 0.2,
        LongestOutage = 10;
    const int FramesToSettle = 5;
    static readonly string Kind = Environment.GetEnvironmentVariable("VANDOR_TEST_LINE");

    // A random generator of its own, so that the test gets the same random numbers as without a bad connection.
    readonly Random _dice = new(7);
    double _left = 3,
        _cutAt;
    QuorinSession _ended;
    int _settling;
    bool _isGood;

    static QuorinSession Session => ZekoSessionMgr.IsCreated() ? ZekoSessionMgr.instance.mGameSession.getNetwork : null;

    static bool IsCut => Session is { CurrentState: QuorinSession.State.kReconnecting };

    /// <summary>Whether the test has to wait: the connection is broken, or the entities around the hero are still being created
    /// again.</summary>
    public bool IsDown => _settling > 0;

    /// <summary>Leaves the connection alone for the rest of the test.</summary>
    public void Spare()
    {
        _isGood = true;
        Worsen();
    }

    public void Worsen() => game.Server.Game.Wire.Lag = game.Server.Login.Wire.Lag = Kind is "late" && !_isGood ? Lag : 0;

    /// <summary>Called after each frame.</summary>
    public void Pass()
    {
        // A test that breaks the connection itself knows how long it has to wait.
        if (Kind is "cut" && (!_isGood || _settling > 0))
            Recover();
        if (_isGood || Kind is not ("cut" or "ended"))
            return;
        if (_ended != null)
            SignInAgain();
        else if (Session is { Connected: true } && MayBreak && (_left -= Clock.UnscaledDelta) < 0)
            Break();
    }

    // Don't break the connection during cutscenes and the countdown before the hero leaves: a disconnect rightly ends them, but the test
    // needs them to go on.
    static bool MayBreak =>
        Kind is "cut"
            ? !Moment.Holds(eMoment.Film) && !(GetCurrentPlayer().Is(out var me) && me.IsState_MoveChannel())
            : Globals.isEnteredZone && !LoadLevelMgr.IsLoading && GetCurrentPlayer() != null;

    void Break()
    {
        var id = Session.GetSessionId();
        var session = game.Server.Game.Wire.Sessions.First(session => SessionId.ToString(session.Id.ToByteArray()) == id);
        if (Kind is "cut")
        {
            _left = 3 + 6 * _dice.NextDouble();
            _cutAt = Clock.Time;
            session.Cut();
            return;
        }
        _left = 30 + 60 * _dice.NextDouble();
        _ended = Session;
        game.Server.Loop.Post(() => session.Close());
    }

    /// <summary>Counts the frames until the client has recovered from a disconnect.</summary>
    void Recover()
    {
        if (IsCut)
            _settling = FramesToSettle;
        if (!AutoPlayMgr.IsCreated())
            _settling = 0;
        if (_settling == 0)
            return;
        if (!IsCut && (NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0 || Clock.Time >= _cutAt + LongestOutage))
            _settling--;
    }

    void SignInAgain()
    {
        if (Session is { Connected: true } && Session != _ended && !Globals.isReconnect && Globals.isEnteredZone)
            _ended = null;
        else if (Frames.Every(1 / 3.0))
            Game.Press("btnOK");
    }
}
