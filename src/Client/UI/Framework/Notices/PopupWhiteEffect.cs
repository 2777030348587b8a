/*
 * Fades a panel in and out by elapsed time: Show stores the start and both durations, and OnUpdate
 * derives the alpha from them until it closes the popup.
 */
namespace Vandor.Client;

/// <summary>Popup that flashes the whole screen white and then closes itself.</summary>
public sealed class PopupWhiteEffect : ZonePopup<PopupWhiteEffect>
{
    double mStartTime;
    float mFadeInTime,
        mFadeOutTime;

    public static void Show(float fadeInTime, float fadeOutTime)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        (popup.mStartTime, popup.mFadeInTime, popup.mFadeOutTime) = (Clock.Time, fadeInTime, fadeOutTime);
        popup.OnUpdate();
    }

    protected override void OnUpdate()
    {
        var t = (float)(Clock.Time - mStartTime);
        // A duration of 0 fails its test, so nothing is divided by zero.
        if (t < mFadeInTime)
            Get<Panel>().Alpha = t / mFadeInTime;
        else if (t - mFadeInTime < mFadeOutTime)
            Get<Panel>().Alpha = 1 - (t - mFadeInTime) / mFadeOutTime;
        else
            CloseSelf();
    }
}
