/*
 * Shows a maintenance notice and asks the gate server whether the maintenance is over. SetData
 * fills the window and stores the end time; after that OnUpdate redraws the countdown, or the
 * progress dots while a request runs, and starts a request by itself after five minutes. The
 * button and this timer share one coroutine, which either feeds a new notice back into SetData or
 * puts the answer in Opened. SetData has to run first, because it finds the button without which
 * OnUpdate does nothing.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Window about server maintenance: its times, its reason, and a button that counts down to the end and then asks the gate server
/// again.</summary>
public sealed class InspectUI : Component
{
    const string Form = "yyyy/MM/dd HH:mm";
    const float TIME_UPDATE_INFO_SEC = 300,
        DotEvery = 0.5f;

    /// <summary>The largest offset of any time zone from UTC.</summary>
    const int MostHours = 14;

    Button mBtnConnectGate;
    DateTime mDtEnd;
    int mUtc;
    /// <summary>
    /// Holds the time of the next automatic request, not of the last one; _askedAt is the start of
    /// the latest request and drives the dots.
    /// </summary>
    double mLastUpdateInfo,
        _askedAt;
    bool mIsTryLogin;
    /// <summary>
    /// Seconds left when the button was last drawn. The countdown is never negative, so -1 forces a
    /// redraw.
    /// </summary>
    int _shown;

    /// <summary>The gate server's answer that ended the maintenance; null until then.</summary>
    public GateCheck Opened { get; private set; }

    /// <summary>
    /// Text that is null or doesn't match Form exactly gives the fallback. SetData passes the
    /// current time, so an unknown end counts as reached and the countdown is 0.
    /// </summary>
    static DateTime Convert_DateTime(string text, DateTime fallback) =>
        DateTime.TryParseExact(text, Form, CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment) ? moment : fallback;

    public void SetData(Maintance maintenance)
    {
        mBtnConnectGate = GUtilCore.GetChild<Button>(Owner, "btn_connect_gate");
        (Opened, mUtc, _shown) = (null, maintenance.server_state_utc is >= -MostHours and <= MostHours and var hours ? hours : 0, -1);
        if (!Owner.Active)
        {
            Owner.SetActive(true);
            OpenMotion.Play(Owner);
        }
        mLastUpdateInfo = Clock.Time + TIME_UPDATE_INFO_SEC;
        // The notice gives its times at its own offset, so the current time is shifted by the same
        // hours wherever the two are compared.
        var now = GTimeMgr.GetNow_UTC().AddHours(mUtc);
        var begin = Convert_DateTime(maintenance.server_state_time_begin, now);
        mDtEnd = Convert_DateTime(maintenance.server_state_time_end, now);
        // Without known times, a period of no length would only confuse.
        var period =
            mDtEnd > begin
                ? $"\n{begin.ToString(Form, CultureInfo.InvariantCulture)} ~ {mDtEnd.ToString(Form, CultureInfo.InvariantCulture)} {string.Format(CultureInfo.InvariantCulture, "(UTC{0:+0;-0})", mUtc)} ({Length((long)(mDtEnd - begin).TotalSeconds)})"
                : "";
        GUtil.SetUILabelText(Owner, "txt_desc_time", GetLanguageText("UI_login_InspectionTime") + period);
        var text = Globals.GetCurrentLanguage() == eLanguage.ko ? maintenance.server_state_text?.kr : maintenance.server_state_text?.en;
        GUtil.SetUILabelText(
            Owner,
            "txt_desc_text",
            string.IsNullOrEmpty(text) ? "" : $"{GetLanguageText("UI_login_InspectionIssue")}\n{GUtilCore.Literal(text).Replace('|', '\n')}"
        );
        RefresConnectGateButton();
    }

    static string Length(long seconds) =>
        seconds < MINUTE_TO_SECOND ? StringFormatKey("UI_CommonText_Timer_Second", seconds) : HoursAndMinutes(seconds);

    protected override void OnUpdate()
    {
        if (mBtnConnectGate == null)
            return;
        if (mIsTryLogin)
            ShowProgress();
        else if (Clock.Time > mLastUpdateInfo)
            OnClick_ConnectGate();
        else
            RefresConnectGateButton();
    }

    void RefresConnectGateButton()
    {
        // Rounding up keeps the button at 1 until the end has really passed, and the clamp turns a
        // past end into 0. With 3725 seconds left, the text below becomes 1:02:05.
        var left = (int)Math.Clamp(Math.Ceiling((mDtEnd - GTimeMgr.GetNow_UTC().AddHours(mUtc)).TotalSeconds), 0, int.MaxValue);
        if (left == _shown)
            return;
        _shown = left;
        GUtil.SetUILabelText(
            Owner,
            "btn_connect_gate/txt",
            left > 0 ? $"{left / 3600}:{left / 60 % 60:00}:{left % 60:00}" : GetLanguageText("UI_login_Connect")
        );
        GUtil.SetGoldButton(mBtnConnectGate, left == 0);
        WhyNot.Tell(mBtnConnectGate, GetLanguageText("UI_login_StillClosed"));
    }

    [Callable]
    public void OnClick_ConnectGate()
    {
        if (!mIsTryLogin)
            StartRoutine(Co_GetGateInfoAndCheck());
    }

    // The button shows one dot, two dots, none, and so on.
    void ShowProgress() =>
        GUtil.SetUILabelText(
            Owner,
            "btn_connect_gate/txt",
            GetLanguageText("UI_login_Connecting") + new string('.', (1 + (int)((Clock.Time - _askedAt) / DotEvery)) % 3)
        );

    IEnumerator Co_GetGateInfoAndCheck()
    {
        mIsTryLogin = true;
        _askedAt = Clock.Time;
        GUtil.SetGoldButton(mBtnConnectGate, false);
        ShowProgress();
        var gate = new GateCheck();
        yield return gate.Run();
        // Cleared before the answer is examined, so that without an answer the countdown simply
        // resumes and the next automatic try is five minutes away. Resetting _shown replaces the
        // progress text even if the seconds left are unchanged.
        mIsTryLogin = false;
        (_shown, mLastUpdateInfo) = (-1, Clock.Time + TIME_UPDATE_INFO_SEC);
        if (gate.Answer == null)
            yield break;
        if (gate.IsMaintenance)
            SetData(gate.Answer.info.maintance);
        else
            Opened = gate;
    }

    [Callable]
    public void OnClick_ChangeNation() => LoginUI.GetCreateUI("SelectNationUI");
}
