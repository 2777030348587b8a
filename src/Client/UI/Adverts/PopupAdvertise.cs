/*
 * Runs two popups: a list of rewarded adverts and a short timed film. The list is redrawn on
 * opening, on refresh and about once a second, so its countdowns keep moving. The film counts down
 * in OnUpdate and reports through the callback given to Play whether it was watched to the end.
 * Each way of closing it passes through End, which reports once per Play.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the adverts to watch for a reward, with the time until the next one is available.</summary>
public sealed class PopupAdvertise : ZonePopup<PopupAdvertise>
{
    /// <summary>
    /// Clock time from which the next redraw is due: a redraw at 12.3 sets it to 13.3.
    /// </summary>
    double _lookAt;

    public static void Open()
    {
        var popup = Self;
        if (popup == null)
            return;
        AnalysisMgr.Event_AdVisit();
        popup.Show();
        popup.ShowItemData();
    }

    public override void PopupRefresh() => ShowItemData();

    protected override void OnUpdate()
    {
        if (Clock.Time < _lookAt)
            return;
        _lookAt = Clock.Time + 1;
        ShowItemData();
    }

    void ShowItemData()
    {
        // Starts again with each redraw, so the titles are numbered from 1 in row order.
        var number = 0;
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "list"),
            AdMobMgr.instance._AdvertiseNetInfo,
            (row, slot) =>
            {
                GUtil.SetUILabelText(row, "txt_title", StringFormatKey(slot.mDatViewAds.Name, ++number));
                var button = GUtilCore.GetChild<Button>(row, "btn_view");
                // An unknown time becomes MaxValue only to keep the subtraction valid; the label
                // then shows a dash and ignores this value.
                var left = (slot.mNextRewardAvailable ?? DateTime.MaxValue) - GTimeMgr.GetNow_Server();
                GUtil.SetUIButtonLabel(
                    button,
                    slot.IsReady ? GetLanguageText("UI_ViewAds_Popup_Button")
                        : slot.mNextRewardAvailable == null ? "-"
                        : GUtilCore.GetTimeStringMMSS((int)left.TotalSeconds)
                );
                GUtil.SetGoldButton(button, AdMobMgr.instance.IsRewardAdAvailable(slot));
                GUtil.SetUIButtonOnClickEvent(button, () => AdMobMgr.instance.RequestRewardBasedAd(slot, null));
            }
        );
    }
}

/// <summary>Popup that plays an advert of a few seconds. Closing it early gives no reward.</summary>
public sealed class PopupFilm : ZonePopup<PopupFilm>, IMovie
{
    const float Length = 6;

    /// <summary>
    /// Null means that no film is running or that its result has been reported.
    /// </summary>
    Action<bool> _ended;
    float _left;

    /// <summary>
    /// Milliseconds played so far: with 4.5 seconds left of 6 it is 1500.
    /// </summary>
    public int Position => (int)((Length - _left) * 1000);

    public void Play(Action<bool> ended)
    {
        (_ended, _left) = (ended, Length);
        if (LoadingScreens.LoadAny() is { } picture)
            GUtilCore.GetChild<Picture>(Owner, "picture").Texture = picture;
        Show();
        PopupSubtitles.Show(this, MovieSubtitle.Opening);
    }

    protected override void OnUpdate()
    {
        if (_ended == null)
            return;
        // Unscaled time keeps the countdown independent of the game's time scale.
        _left -= Clock.UnscaledDelta;
        // Rounded up, so 0.3 seconds still reads 1. The lower limit matters after a long frame:
        // -1.5 would otherwise read -1.
        GUtil.SetUILabelText(Owner, "over/txt_left", StringFormatKey("UI_ViewAds_Left", Math.Max(0, (int)MathF.Ceiling(_left))));
        if (_left > 0)
            return;
        // Must come before CloseSelf: if closing leads to End(whole: false), the callback is
        // already gone and the full view still counts.
        End(whole: true);
        CloseSelf();
    }

    [Callable]
    public void OnClick_Close()
    {
        End(whole: false);
        CloseSelf();
    }

    /// <summary>
    /// Clears the callback before invoking it, so a second End, even one made from inside the
    /// callback, reports nothing.
    /// </summary>
    void End(bool whole)
    {
        var ended = _ended;
        _ended = null;
        PopupSubtitles.Hide();
        ended?.Invoke(whole);
    }

    public override eMoment AsMoment => eMoment.Film;

    public override void ClosedFromOutside() => End(whole: false);

    public override bool CloseUI()
    {
        End(whole: false);
        return true;
    }
}
