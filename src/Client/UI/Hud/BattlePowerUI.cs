namespace Vandor.Client;

/// <summary>For a moment: how strong I am now, counted up or down from before.</summary>
public sealed class BattlePowerUI : BasePopup
{
    const float StayTime = 3;
    const string Format = "{0:#,##0}";
    static readonly Vector3 POSITION_DEFAULT = new(0, 190, 0), POSITION_MOVE_M = new(0, 110, 0);

    public NumberLabel mNumberLabel;
    public Label mTxtBattlePowerIncreased;
    Routine timer;

    public static BattlePowerUI instance { get; private set; }
    static void ResetStatics() => instance = null;

    protected override void OnCreated()
    {
        instance = this;
        mNumberLabel.setTextFormat(Format);
        mNumberLabel._callBack = SetDisableCallback;
        Owner.SetActive(false);
    }

    protected override void OnDestroyed() { if (ReferenceEquals(instance, this)) instance = null; }

    public void SetBattlePower(int battlePower) => mNumberLabel.setNumber(battlePower);

    public void RefreshBattlePower(int battlePower, int bpChange)
    {
        InitTimer();
        Place();
        Owner.SetActive(true);
        mNumberLabel.setNumberTo(battlePower);
        var rises = bpChange >= 1;
        mTxtBattlePowerIncreased.Text = $"{(rises ? "[64f077]▲" : "[d05546]▼")}{GUtilCore.NumberToCommaText(Math.Abs(bpChange))}[-]";
    }

    void Place() => Transform.LocalPosition = ChatUI.IsShowChat ? POSITION_DEFAULT : POSITION_MOVE_M;

    public void InitTimer()
    {
        if (timer != null) StopRoutine(timer);
        timer = null;
    }

    public void SetDisableCallback()
    {
        InitTimer();
        timer = StartRoutine(SetDisable());
    }

    IEnumerator SetDisable()
    {
        for (var since = Clock.Time; Clock.Time - since < StayTime;)
        {
            Place();
            yield return null;
        }
        timer = null;
        Owner.SetActive(false);
    }
}
