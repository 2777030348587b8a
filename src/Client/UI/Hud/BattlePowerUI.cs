namespace Vandor.Client;

/// <summary>For a moment: how strong I am now, counted up or down from before.</summary>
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

    // It would stand over the words of whoever talks, and over a window that has nothing to do with it.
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
