/*
 * Drives the developer panel: each update adds the momentary frame rate to a running sum and
 * refreshes the joystick and advert texts, while a repeating call every half second shows the
 * average and starts a new sum. Advert messages arrive through a static method, so they collect
 * even while no panel exists.
 */
namespace Vandor.Client;

/// <summary>Developer panel with the frame rate, the adverts' state, and a button to send a report. It removes itself unless the settings
/// file says "developer = 1".</summary>
public sealed class DebugUIWnd : Component
{
    const string display = "{0:0.0}";
    const float frequency = 0.5f;

    static string strAdDebug = "";

    static void ResetStatics() => strAdDebug = "";

    public Label txt_frame,
        txt_pad,
        txt_adverts;
    public SceneObject advertise_debug,
        race,
        resolutions;

    /// <summary>
    /// Sum of the momentary rates since the last display: two frames at 50 and 100 give 150 / 2 =
    /// 75.0.
    /// </summary>
    float accum;
    int frames;

    public static void AdvertiseDbgLabel(string msg) => strAdDebug = $"{strAdDebug}\n{msg}";

    protected override void OnCreated()
    {
        if (!Deployment.IsDeveloper)
            GUtilCore.SafeDestroy(Owner);
    }

    protected override void OnEnabled() => Repeat(ShowRate, frequency, frequency);

    protected override void OnDisabled() => CancelAll();

    void ShowRate()
    {
        // Without an update since the last call, frames is 0, and 0 is shown instead of the result
        // of 0 / 0.
        txt_frame.Text = string.Format(System.Globalization.CultureInfo.InvariantCulture, display, frames == 0 ? 0 : accum / frames);
        (accum, frames) = (0, 0);
    }

    /// <summary>
    /// The floor of 0.0001 keeps a frame of zero length from adding infinity; it caps one sample at
    /// 10000.
    /// </summary>
    protected override void OnUpdate()
    {
        (accum, frames) = (accum + 1 / MathF.Max(Clock.UnscaledDelta, 0.0001f), frames + 1);
        txt_pad.Text =
            GJoypadInput.IsConnected_Joystick() && GJoypadInput.GetJoystickName() is { } names
                ? string.Concat(names.Select(static (name, i) => $"[{i}] {name} ")) + "\r\n" + GJoypadInput.GetDesc()
                : "";
        if (advertise_debug.Active)
            txt_adverts.Text = strAdDebug;
    }

    [Callable]
    public void OnClick_OpenAdvertiseDebug() => advertise_debug.SetActive(true);

    [Callable]
    public void OnClick_CloseAdvertiseDebug() => advertise_debug.SetActive(false);

    [Callable]
    public void OnClick_Race() => race.SetActive(!race.Active);

    [Callable]
    public void OnClick_Sizes() => resolutions.SetActive(!resolutions.Active);

    [Callable]
    public void OnClick_Report() => GBugReportMgr.Report_OtherPlayerState();
}
