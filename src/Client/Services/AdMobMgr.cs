namespace Vandor.Client;

/// <summary>Shows reward videos. An ad network can be connected here in place of the built-in film.</summary>
public interface IRewardedVideo
{
    /// <summary>Calls begun with whether the video starts, and ended with whether it was watched to the end.</summary>
    void Show(string placement, Action<bool> begun, Action<bool> ended);
}

/// <summary>Ad slot: its table row, and the time from which it can be watched again. Not available until the server has sent that
/// time.</summary>
public sealed class AdvertiseNetInfo(TData_ViewAds row)
{
    public TData_ViewAds mDatViewAds { get; } = row;
    public DateTime? mNextRewardAvailable;

    public bool IsReady => mNextRewardAvailable is { } from && GTimeMgr.GetNow_Server() > from;
}

/// <summary>Manages reward videos: after watching one, the server gives a reward, and the slot has to wait.</summary>
public sealed class AdMobMgr : MonoSingleton<AdMobMgr>
{
    const float Patience = 20;

    AdvertiseNetInfo mCurrentAdInfo;

    public IRewardedVideo Service { get; set; } = new HomeFilm();
    public List<AdvertiseNetInfo> _AdvertiseNetInfo { get; } = [];

    /// <summary>Raised when the server has answered; red dots and lists refresh.</summary>
    public event Action rcvRewarded;

    public void InitAdvertiseNetInfo()
    {
        if (_AdvertiseNetInfo.Count == 0)
            _AdvertiseNetInfo.AddRange(GExcelTableMgr.ViewAds.arrayData.Select(row => new AdvertiseNetInfo(row)));
    }

    public void UpdateAdvertiseNetInfo(int index, long remainTime = 0)
    {
        if (_AdvertiseNetInfo.Find(slot => slot.mDatViewAds.Index == index) is { } slot)
            slot.mNextRewardAvailable = GTimeMgr.GetNow_Server().AddSeconds(remainTime);
    }

    static void ForgetHero()
    {
        if (!IsCreated())
            return;
        instance.ClearAdvertiseNetInfo();
        instance.Forget();
    }

    public void ClearAdvertiseNetInfo() => _AdvertiseNetInfo.Clear();

    public bool HasAdNetInfo() => _AdvertiseNetInfo.Count > 0;

    public bool IsHasShowAd() => _AdvertiseNetInfo.Exists(slot => slot.IsReady);

    public bool IsAdLoading() => mCurrentAdInfo != null;

    public bool IsRewardAdAvailable(AdvertiseNetInfo adInfo) =>
        Service != null && UserDataMgr.myUserInfo._IsAdmobOn && mCurrentAdInfo == null && adInfo.IsReady;

    public void RequestRewardBasedAd(AdvertiseNetInfo adInfo, Action<bool> callback)
    {
        if (adInfo == null || !IsRewardAdAvailable(adInfo))
            return;
        mCurrentAdInfo = adInfo;
        DebugUIWnd.AdvertiseDbgLabel("asked for " + adInfo.mDatViewAds.Index);
        AnalysisMgr.Event_AdmobTry();
        Service.Show(
            adInfo.mDatViewAds.PlacemntIDAos,
            begun =>
            {
                callback?.Invoke(begun);
                if (begun)
                    return;
                mCurrentAdInfo = null;
                GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_ERROR", "UI_ViewAds_Popup_Error_Desc");
            },
            whole =>
            {
                if (!whole)
                {
                    mCurrentAdInfo = null;
                    return;
                }
                GamePacket.instance.SendReq_RewardAds(adInfo.mDatViewAds.Index);
                AnalysisMgr.Event_AdmobComplete();
                // Forget the ad after a while, so that a lost answer doesn't block all further ones.
                Delay(Forget, Patience);
            }
        );
    }

    void Forget() => mCurrentAdInfo = null;

    /// <summary>Called for each answer, even if the reward was refused.</summary>
    public void OnReceiveRewardedPacket()
    {
        Cancel(Forget);
        Forget();
        rcvRewarded?.Invoke();
    }
}

/// <summary>Built-in film: a picture shown for some seconds, without advertising.</summary>
public sealed class HomeFilm : IRewardedVideo
{
    public void Show(string placement, Action<bool> begun, Action<bool> ended)
    {
        var film = PopupUIWnd.TryGetPopupUI<PopupFilm>(nameof(PopupFilm));
        begun(film != null);
        if (film != null)
            film.Play(ended);
    }
}
