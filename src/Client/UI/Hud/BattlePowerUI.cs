namespace Vandor.Client;

/// <summary>Popup that shows my hero's battle power for a few seconds after it has changed, counting up or down to the new value.</summary>
public sealed class BattlePowerUI : BasePopup
{
    const float StayTime = 3;
    const string Format = "{0:#,##0}";

    public NumberLabel mNumberLabel;
    public Label mTxtBattlePowerIncreased;
    Routine timer;
    bool _roseInWindow;

    public static BattlePowerUI instance { get; private set; }

    static void ResetStatics() => instance = null;

    protected override void OnCreated()
    {
        instance = this;
        mNumberLabel.setTextFormat(Format);
        mNumberLabel._callBack = SetDisableCallback;
        Owner.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    // The popup is hidden during dialogues, where it would cover the text, and once a window has opened or closed since the change.
    protected override void OnUpdate() =>
        Get<Panel>().Alpha =
            GameUIWndMgr.instance.MainUICloseType == eMainUICloseType.Init && Moment.Holds(eMoment.Window) == _roseInWindow ? 1 : 0;

    public void SetBattlePower(int battlePower) => mNumberLabel.setNumber(battlePower);

    public void RefreshBattlePower(int battlePower, int bpChange)
    {
        InitTimer();
        Owner.SetActive(true);
        _roseInWindow = Moment.Holds(eMoment.Window);
        mNumberLabel.setNumberTo(battlePower);
        var rises = bpChange >= 1;
        mTxtBattlePowerIncreased.Text = $"{(rises ? "[64f077]▲" : "[d05546]▼")}{GUtilCore.NumberToCommaText(Math.Abs(bpChange))}[-]";
    }

    public void InitTimer()
    {
        if (timer != null)
            StopRoutine(timer);
        timer = null;
    }

    public void SetDisableCallback()
    {
        InitTimer();
        timer = StartRoutine(SetDisable());
    }

    IEnumerator SetDisable()
    {
        for (var since = Clock.Time; Clock.Time - since < StayTime; )
        {
            yield return null;
        }
        timer = null;
        Owner.SetActive(false);
    }
}
