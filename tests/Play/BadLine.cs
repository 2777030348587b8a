#nullable disable
namespace Vandor.Play.Tests;

/// <summary>
/// What VANDOR_TEST_LINE does to the hero's line in every play: "cut" cuts it every few seconds, "late" holds back what the servers say, and
/// "ended" ends his session now and then, which is for plays that bring him back under way by themselves.
/// </summary>
sealed class BadLine(Game game)
{
    const double Lag = 0.2;
    static readonly string Kind = Environment.GetEnvironmentVariable("VANDOR_TEST_LINE");

    // Its own, so that the play's dice fall as they always do.
    readonly Random _dice = new(7);
    double _left = 3;
    QuorinSession _ended;
    readonly ReferenceCommand _goal = new();
    (eAutoMode Mode, bool Follows, int Quest) _errand;
    int _back;
    bool _isGood;

    static QuorinSession Session => ZekoSessionMgr.IsCreated() ? ZekoSessionMgr.instance.mGameSession.getNetwork : null;

    /// <summary>Whether nothing that is asked can be answered just now.</summary>
    public bool IsDown => Kind is "cut" && Session is { CurrentState: QuorinSession.State.kReconnecting };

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
        if (Kind is "cut")
            SendAgain();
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
            session.Cut();
            return;
        }
        _left = 30 + 60 * _dice.NextDouble();
        _ended = Session;
        game.Server.Loop.Post(() => session.Close());
    }

    /// <summary>Coming back also ends what he was told to do while the line was down. Whoever sees him stand there tells him again.</summary>
    void SendAgain()
    {
        const int framesToSettle = 5;
        var auto = AutoPlayMgr.IsCreated() ? AutoPlayMgr.instance : null;
        if (auto == null)
            return;
        if (IsDown)
        {
            _back = framesToSettle;
            _errand = (auto.autoMode, auto._autoBtnMgr.IsAutoPlay(), ConstQuest.mAutoQuestID);
            _goal.SetRefrenceCommand(auto.refrenceCommand);
        }
        else if (_back > 0 && --_back == 0 && _errand.Mode != eAutoMode.None && !auto.IsAutoMode())
        {
            auto.SetAutoMode(_errand.Mode);
            auto.refrenceCommand.SetRefrenceCommand(_goal);
            auto._autoBtnMgr.SetAIPlayButtonToggle(_errand.Follows);
            ConstQuest.mAutoQuestID = _errand.Quest;
        }
    }

    void SignInAgain()
    {
        if (Session is { Connected: true } && Session != _ended && !Globals.isReconnect && Globals.isEnteredZone)
            _ended = null;
        else if (Clock.Frame % 10 == 0)
            Game.Press("btnOK");
    }
}
