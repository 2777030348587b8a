/*
 * Runs the power saving screen through three levels: 1 with the device information and the handle,
 * 2 with only the logo, and 0 while the background dissolves. OnEnabled starts at level 1, with
 * routines that keep time, battery, connection and inventory up to date. The _SavingLevel setter
 * switches the visible objects and the routine that belongs to a level. Pulling the handle far
 * enough and letting go asks PowerSavingMgr to end the mode; EndPowerSaving plays the dissolve
 * through PowerSavingEffect and then calls the given action.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Dark screen of the power saving mode: time, battery and connection, and a handle to pull for leaving the mode. After 30 seconds
/// without input only a moving logo remains.</summary>
public sealed class PowerSavingUI : Component
{
    const int mBatteryMaxGauageSize = 50,
        m_iSavingTime_Level2 = 30;
    /// <summary>
    /// Offsets from the resting height, downward. At -35 the handle snaps to -40 and counts as
    /// pulled.
    /// </summary>
    const float Pulled = -40,
        PulledFarEnough = -35;
    const string Drawn = "bow01-animation_5",
        Slack = "bow01-animation_0";

    SceneObject mLevel1,
        mLevel2,
        mEffect1,
        mEffect2;
    Sprite mSprBG,
        mSprInven,
        mSprMain1,
        mSprEvent,
        mSprBatteryGauage;
    Label mTxtConnect,
        mTxtTime,
        mSprLogo;
    PowerSavingEffect mBGEffect;
    Action onCompleteEffect;
    int mSavingLevel = 1;
    /// <summary>
    /// mDragX lasts from the press to the release; mDragComplete is set once the handle is pulled
    /// and cleared at the next OnEnabled.
    /// </summary>
    bool mDragComplete,
        mDragX;
    float mLastPos;

    protected override void OnCreated()
    {
        const string info = "Level1/Bottom_Left/DeviceInfo/";
        (mLevel1, mLevel2) = (GUtilCore.GetChild(Owner, "Level1"), GUtilCore.GetChild(Owner, "Level2"));
        (mEffect1, mEffect2) = (
            GUtilCore.GetChild(Owner, "Level1/event/spr_main2/UI_SleepMode"),
            GUtilCore.GetChild(Owner, "UI_SleepMode_Hit")
        );
        mSprBG = GUtilCore.GetChild<Sprite>(Owner, "spr_bg");
        mSprInven = GUtilCore.GetChild<Sprite>(Owner, info + "spr_inventory");
        mSprMain1 = GUtilCore.GetChild<Sprite>(Owner, "Level1/spr_main1");
        mSprEvent = GUtilCore.GetChild<Sprite>(Owner, "Level1/event/spr_main2");
        mSprLogo = GUtilCore.GetChild<Label>(Owner, "Level2/spr_logo");
        mSprBatteryGauage = GUtilCore.GetChild<Sprite>(Owner, info + "spr_battery_bg/spr_battery_guage");
        mTxtConnect = GUtilCore.GetChild<Label>(Owner, info + "txt_network");
        mTxtTime = GUtilCore.GetChild<Label>(Owner, info + "txt_time");
        mBGEffect = GUtilCore.GetChild<PowerSavingEffect>(Owner, "BGEffect");
        // Takes only the press. The release is polled in OnUpdate, so it counts wherever the
        // pointer is by then.
        mSprEvent.Get<TouchArea>().Pressed += down =>
        {
            if (down)
                (mDragX, mLastPos) = (true, PointerHeight);
        };
    }

    /// <summary>Height of the pointer in interface units.</summary>
    static float PointerHeight => Input.Mouse.Y * 720 / Math.Max(1, Runtime.Platform.Height);

    /// <summary>
    /// Puts back what the last use left behind, such as a pulled handle. Level 1 is assigned even
    /// if it is current, because the setter starts the wait for level 2.
    /// </summary>
    protected override void OnEnabled()
    {
        (mDragX, mDragComplete) = (false, false);
        mSprEvent.Transform.LocalPosition = default;
        mSprMain1.SpriteName = Slack;
        mEffect1.SetActive(false);
        mEffect2.SetActive(false);
        mBGEffect.Init();
        _SavingLevel = 1;
        StartRoutine(Co_UpdateConnect());
        StartRoutine(Co_Update1Sec());
        StartRoutine(Co_Refresh());
    }

    protected override void OnDisabled() => StopAllRoutines();

    int _SavingLevel
    {
        set
        {
            mSavingLevel = Math.Clamp(value, 0, 2);
            mBGEffect.Owner.SetActive(mSavingLevel == 0);
            mSprBG.Owner.SetActive(mSavingLevel > 0);
            mLevel1.SetActive(mSavingLevel == 1);
            mLevel2.SetActive(mSavingLevel == 2);
            // Both are stopped before one starts, so that setting the same level again restarts
            // its routine and does not add another.
            StopRoutine(nameof(Co_RandMove));
            StopRoutine(nameof(Co_CheckUserInputLevel2));
            if (mSavingLevel == 1)
                StartRoutine(Co_CheckUserInputLevel2());
            else if (mSavingLevel == 2)
                StartRoutine(Co_RandMove());
        }
    }

    IEnumerator Co_CheckUserInputLevel2()
    {
        yield return PowerSavingMgr.Untouched(m_iSavingTime_Level2);
        _SavingLevel = 2;
    }

    // Moves the logo every few seconds to avoid burn-in.
    IEnumerator Co_RandMove()
    {
        // Half the logo's size is kept from the edges of a 1280 by 720 area around the center. A
        // logo 200 wide moves between -540 and 540.
        var (halfWidth, halfHeight) = (mSprLogo.Width / 2, mSprLogo.Height / 2);
        while (true)
        {
            mSprLogo.Transform.LocalPosition = new(
                GUtilCore.Rand(halfWidth - 640, 640 - halfWidth),
                GUtilCore.Rand(halfHeight - 360, 360 - halfHeight),
                0
            );
            mSprLogo.Alpha = 0;
            TweenAlpha.Begin(mSprLogo.Owner, 0.5f, 1);
            yield return Wait.Seconds(5 + 3 * Dice.Value);
        }
    }

    IEnumerator Co_UpdateConnect()
    {
        // Read once for each opening: with a negative level the gauge is hidden and its width is
        // left alone. A level of 0.5 gives a width of 25.
        var hasBattery = Device.Battery >= 0;
        mSprBatteryGauage.Transform.Parent.Owner.SetActive(hasBattery);
        while (true)
        {
            if (hasBattery)
                mSprBatteryGauage.Width = (int)(Device.Battery * mBatteryMaxGauageSize);
            mTxtConnect.Text = Device.Online ? "WIFI" : "X";
            yield return Wait.Seconds(5);
        }
    }

    IEnumerator Co_Update1Sec()
    {
        while (true)
        {
            // The zone is literal text and holds only together with UtcNow. The invariant culture
            // keeps day and month names in English whatever the device's language.
            mTxtTime.Text = Clock.UtcNow.ToString("ddd d MMM 'UTC+0' HH:mm", CultureInfo.InvariantCulture).ToUpperInvariant();
            yield return Wait.Seconds(1);
        }
    }

    IEnumerator Co_Refresh()
    {
        while (true)
        {
            mSprInven.Owner.SetActive(ConstItem.IsInvenFull(ITEM_CONTAINER_CATEGORY.COMMON));
            yield return Wait.Seconds(20);
        }
    }

    protected override void OnUpdate()
    {
        if (!mDragX)
            return;
        if (!Input.Held(Key.Mouse0) && Input.Touches.Count == 0)
        {
            LetGo();
            return;
        }
        if (mDragComplete)
            return;
        var y = mSprEvent.Transform.LocalPosition.Y + PointerHeight - mLastPos;
        // Above the resting place the handle stays at 0 and mLastPos is kept, so the pointer must
        // first come back down. Pressed at 300 and moved to 320, the handle stays; at 290 it
        // stands at -10.
        if (y > 0)
            y = 0;
        else
            mLastPos = PointerHeight;
        if (y <= PulledFarEnough)
        {
            (y, mDragComplete) = (Pulled, true);
            mSprMain1.SpriteName = Drawn;
            mEffect1.SetActive(true);
        }
        mSprEvent.Transform.LocalPosition = new(0, y, 0);
    }

    void LetGo()
    {
        mDragX = false;
        if (!mDragComplete)
        {
            TweenPosition.Begin(mSprEvent.Owner, 0.2f, default);
            return;
        }
        mSprMain1.SpriteName = Slack;
        mEffect2.SetActive(true);
        mEffect1.SetActive(false);
        PowerSavingMgr.instance.SetSavingMode(false);
    }

    /// <summary>Goes back from the logo to the screen with the handle. Returns false if that is already shown.</summary>
    public bool Brighten()
    {
        if (mSavingLevel != 2)
            return false;
        _SavingLevel = 1;
        return true;
    }

    [Callable]
    public void OnClick_Back() => Brighten();

    /// <summary>
    /// Level 0 has to be set before the dissolve: it shows the background effect and stops the
    /// routine that would switch to level 2.
    /// </summary>
    public void EndPowerSaving(Action completeAction)
    {
        onCompleteEffect = completeAction;
        _SavingLevel = 0;
        StartRoutine(Co_EndPowerSaving());
    }

    IEnumerator Co_EndPowerSaving()
    {
        // Lasts about a second. Math.Min makes the last step exactly 1, so the background ends at
        // 0, fully dissolved.
        for (var part = 0f; part < 1; )
        {
            part = Math.Min(1, part + Clock.Delta);
            mBGEffect._DisolveValue = 1 - part;
            yield return null;
        }
        onCompleteEffect?.Invoke();
        SonMgr.instance.RequestMarketReview(100);
    }
}

/// <summary>Background of the power saving screen, which dissolves when the mode ends.</summary>
public sealed class PowerSavingEffect : Component
{
    readonly Material mMat = new();

    /// <summary>Visibility of the background: 1 is fully visible, 0 fully dissolved.</summary>
    public float _DisolveValue
    {
        set => mMat.SetFloat("_DissolveValue", value);
    }

    protected override void OnCreated() =>
        (Get<Picture>().Texture, Get<Picture>().Material) = (new Texture(1, 1, [255, 255, 255, 255]), mMat);

    /// <summary>
    /// Needed at each opening, since the dissolve leaves the value at 0.
    /// </summary>
    public void Init() => _DisolveValue = 1;
}
