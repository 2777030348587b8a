#nullable disable
namespace Vandor.Play.Tests;

/// <summary>
/// What VANDOR_TEST_LINE does to the hero's line in every play: "cut" cuts it every few seconds, "late" holds back what the servers say, and
/// "ended" ends his session now and then, which is for plays that bring him back under way by themselves.
/// </summary>
sealed class BadLine(Game game)
{
    const double Lag = 0.2,
        LongestOutage = 10;
    const int FramesToSettle = 5;
    static readonly string Kind = Environment.GetEnvironmentVariable("VANDOR_TEST_LINE");

    // Its own, so that the play's dice fall as they always do.
    readonly Random _dice = new(7);
    double _left = 3,
        _cutAt;
    QuorinSession _ended;
    readonly ReferenceCommand _goal = new();
    (eAutoMode Mode, bool Follows) _errand;
    int _settling;
    bool _isGood;

    static QuorinSession Session => ZekoSessionMgr.IsCreated() ? ZekoSessionMgr.instance.mGameSession.getNetwork : null;

    static bool IsCut => Session is { CurrentState: QuorinSession.State.kReconnecting };

    /// <summary>Whether answers have to wait: the line is cut, or everybody around him is still being made anew.</summary>
    public bool IsDown => _settling > 0;

    /// <summary>From here on nothing happens to it.</summary>
    public void Spare()
    {
        _isGood = true;
        Worsen();
    }

    public void Worsen() => game.Server.Game.Wire.Lag = game.Server.Login.Wire.Lag = Kind is "late" && !_isGood ? Lag : 0;

    /// <summary>After each frame.</summary>
    public void Pass()
    {
        // Who cuts it himself knows how long he waits.
        if (Kind is "cut" && (!_isGood || _settling > 0))
            Recover();
        if (_isGood || Kind is not ("cut" or "ended"))
            return;
        if (_ended != null)
            SignInAgain();
        else if (Session is { Connected: true } && MayBreak && (_left -= Clock.UnscaledDelta) < 0)
            Break();
    }

    // A cut ends auto play, films and the countdown to a way out, as it should, and then the play would go another way.
    static bool MayBreak =>
        Kind is "cut"
            ? !AutoPlayMgr.instance.IsAutoMode()
                && !Moment.Holds(eMoment.Film)
                && !(GetCurrentPlayer().Is(out var me) && me.IsState_MoveChannel())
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

    /// <summary>Coming back also ends what he was told to do just now. Whoever sees him stand there tells him again.</summary>
    void Recover()
    {
        if (IsCut)
            (_settling, _errand) = (FramesToSettle, default);
        if (!AutoPlayMgr.IsCreated())
            _settling = 0;
        if (_settling == 0)
            return;
        var auto = AutoPlayMgr.instance;
        if (auto.IsAutoMode())
        {
            _errand = (auto.autoMode, auto._autoBtnMgr.IsAutoPlay());
            _goal.SetRefrenceCommand(auto.refrenceCommand);
        }
        if (IsCut || NetObjectMgr.instance.mSyncObjectGenerageMgr.Count > 0 && Clock.Time < _cutAt + LongestOutage || --_settling > 0)
            return;
        if (_errand == default || auto.IsAutoMode() || GetCurrentPlayer() == null)
            return;
        if (_errand.Follows)
        {
            auto._autoBtnMgr.OnClick_AI_Play(true, false);
            return;
        }
        auto.SetAutoMode(_errand.Mode);
        auto.refrenceCommand.SetRefrenceCommand(_goal);
    }

    void SignInAgain()
    {
        if (Session is { Connected: true } && Session != _ended && !Globals.isReconnect && Globals.isEnteredZone)
            _ended = null;
        else if (Clock.Frame % 10 == 0)
            Game.Press("btnOK");
    }
}
