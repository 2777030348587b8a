namespace Vandor.Client;

// Switches for auto play.
public partial class MainUIWnd
{
    const double DoubleClick = 0.5;

    public SceneObject btn_auto_battle;

    (bool IsBattle, double At) _switched = (false, double.NegativeInfinity);

    static AutoBtnMgr Switches => AutoPlayMgr.instance._autoBtnMgr;

    public bool IsAuto() => Switches.IsAuto();

    public bool IsAutoBattle() => Switches.IsAutoBattle();

    public bool IsAutoPlay() => Switches.IsAutoPlay();

    public void SetAutoBattle(bool on)
    {
        if (on)
            ShowAutoModeForAWhile();
        Switches.OnClick_AutoBattle(on);
    }

    public void SetAutoPlay(bool on, bool isQuestNotifyClick) => Switches.OnClick_AI_Play(on, isQuestNotifyClick);

    /// <summary>Shows or hides the switch for automatic attacks, which is of no use in zones without fights.</summary>
    public void SetAutoBattleButtonVisible(bool shown) => GUtilCore.TrySetActive(btn_auto_battle, shown);

    /// <summary>Whether this is the second click of a double click, which must not undo the first one.</summary>
    bool IsSecondHalf(bool isBattle)
    {
        var last = _switched;
        _switched = (isBattle, Clock.Real);
        return last.IsBattle == isBattle && Clock.Real - last.At < DoubleClick;
    }

    [Callable]
    public void OnClick_Auto()
    {
        if (!IsSecondHalf(isBattle: false))
            SetAutoPlay(!IsAutoPlay(), false);
    }

    [Callable]
    public void OnClick_AutoBattle()
    {
        if (!IsSecondHalf(isBattle: true))
            SetAutoBattle(!IsAutoBattle());
    }
}

/// <summary>Component that makes an auto play switch glow while it is on.</summary>
public sealed class AutoSwitchGlow : Component
{
    public bool battle;
    public Sprite glow;

    protected override void OnUpdate()
    {
        if (AutoPlayMgr.IsCreated())
            glow.Alpha =
                (battle ? AutoPlayMgr.instance._autoBtnMgr.IsAutoBattle() : AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay())
                    ? 0.65f + 0.35f * (float)Math.Sin(Clock.Time * 4)
                    : 0;
    }
}
