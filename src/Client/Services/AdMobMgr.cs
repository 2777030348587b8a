namespace Vandor.Client;

/// <summary>Whoever shows short films for a gift. A network's service can be put in place of the game's own film.</summary>
public interface IRewardedVideo
{
    /// <summary>First whether it begins, then, at its end, whether it was seen whole.</summary>
    void Show(string placement, Action<bool> begun, Action<bool> ended);
}

/// <summary>An advert's place: its row, and from when it may be watched. Until the server says so, it may not.</summary>
public sealed class AdvertiseNetInfo(TData_ViewAds row)
{
    public TData_ViewAds mDatViewAds { get; } = row;
    public DateTime? mNextRewardAvailable;

    public bool IsReady => mNextRewardAvailable is { } from && GTimeMgr.GetNow_Server() > from;
}

/// <summary>Short films for which the game server gives something, each after a wait.</summary>
public sealed class AdMobMgr : MonoSingleton<AdMobMgr>
{
    const float Patience = 20;

    AdvertiseNetInfo mCurrentAdInfo;

    public IRewardedVideo Service { get; set; } = new HomeFilm();
    public List<AdvertiseNetInfo> _AdvertiseNetInfo { get; } = [];

    /// <summary>An answer has come; marks and lists look again.</summary>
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
                // An answer that is lost must not end all films of this run.
                Delay(Forget, Patience);
            }
        );
    }

    void Forget() => mCurrentAdInfo = null;

    /// <summary>The server has answered, whatever it said.</summary>
    public void OnReceiveRewardedPacket()
    {
        Cancel(Forget);
        Forget();
        rcvRewarded?.Invoke();
    }
}

/// <summary>The game's own film: some seconds of a picture, with nobody who advertises.</summary>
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
