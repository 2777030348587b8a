namespace Vandor.Client;

/// <summary>Gets the answer to a banner, with the number of its vote.</summary>
public delegate void Callback_OnClickVote(bool isYes, long vote);

/// <summary>
/// A question from others, at the top of the screen for as long as they wait for the answer. The next one follows with what is left of its
/// own time. What runs out is declined, but for a dungeon that costs nothing.
/// </summary>
public sealed class BannerMsg : Component
{
    const float SlideIn = 0.5f,
        TooLate = 0.2f,
        Hurry = 10,
        TimeToRead = 10,
        Place = 212,
        UnderMenu = -228,
        UnderMoney = -14;

    public Label mTxtBannerNormalMsg,
        mTxtBannerMsgCount,
        mTxtBannerTimer,
        mTxtBannerMoney;
    public Button btn_ok,
        btn_cancel;
    public Sprite mSprBannerMoneyIcon;
    public SceneObject mGoEffectRemainWarning;

    sealed record Banner(
        eNotifyType Type,
        eBannerVoteType Vote,
        string Text,
        Callback_OnClickVote Answer,
        int ItemId,
        int Cost,
        double Until,
        long Serial
    );

    readonly Queue<Banner> mBannerMsgDataList = new();
    readonly HashSet<long> mOpenedVoteSerialNumList = [];
    Banner _now;
    int _shownSeconds;

    public bool CheckExistOpenedVoteSerial(long targetSerialNum) => mOpenedVoteSerialNumList.Contains(targetSerialNum);

    public void ShowBanner(
        eNotifyType bannerType,
        eBannerVoteType voteType,
        string msg,
        Callback_OnClickVote callbackVote,
        int itemID = 0,
        int itemValue = 0,
        float agreeSecond = 0,
        long voteSerialNum = 0
    )
    {
        if (voteSerialNum < 0 || voteSerialNum > 0 && !mOpenedVoteSerialNumList.Add(voteSerialNum))
            return;
        var seconds = bannerType switch
        {
            eNotifyType.BANNER_MONEY_CANCEL_OK or eNotifyType.BANNER_CANCEL_OK => agreeSecond,
            // Nothing but time takes it away.
            eNotifyType.BANNER_NOT_BTN => ConstDataMgr.GetDesignerConfigValue("DungeonVoteTime", 0) is > 0 and var time ? time : TimeToRead,
            _ => 0,
        };
        // Real time: a pause of the game's clock gives nobody longer.
        var until = seconds > 0 ? Clock.Real + seconds : double.PositiveInfinity;
        var banner = new Banner(bannerType, voteType, msg, callbackVote, itemID, itemValue, until, voteSerialNum);
        if (_now == null)
            Display(banner);
        else
        {
            mBannerMsgDataList.Enqueue(banner);
            ShowCount();
        }
    }

    void Display(Banner banner)
    {
        (_now, _shownSeconds) = (banner, -1);
        var paid = banner.Type == eNotifyType.BANNER_MONEY_CANCEL_OK;
        var asks = paid || banner.Type == eNotifyType.BANNER_CANCEL_OK;
        btn_cancel.Owner.SetActive(asks);
        btn_ok.Owner.SetActive(asks || banner.Type == eNotifyType.BANNER_OK);
        mTxtBannerTimer.Owner.SetActive(asks && !double.IsPositiveInfinity(banner.Until));
        mTxtBannerTimer.Transform.LocalPosition = mTxtBannerTimer.Transform.LocalPosition with { Y = paid ? UnderMoney : 0 };
        mSprBannerMoneyIcon.Owner.SetActive(paid && banner.ItemId != 0);
        GUtil.SetUICurrencyIcon(mSprBannerMoneyIcon, banner.ItemId);
        mTxtBannerMoney.Text = GUtilCore.NumberToCommaText(banner.Cost);
        mTxtBannerNormalMsg.Text = banner.Text;
        mGoEffectRemainWarning.SetActive(false);
        ShowCount();
        if (Owner.Active)
            return;
        Owner.SetActive(true);
        Transform.LocalPosition = new(-UIRoot.WidthNow, Transform.LocalPosition.Y, 0);
        var way = TweenPosition.Begin(Owner, SlideIn, new(0, Transform.LocalPosition.Y, 0));
        (way.Easing, way.Unscaled) = (TweenEase.EaseOut, true);
    }

    void ShowCount()
    {
        mTxtBannerMsgCount.Transform.Parent.Owner.SetActive(mBannerMsgDataList.Count > 0);
        mTxtBannerMsgCount.Text = mBannerMsgDataList.Count.ToString();
    }

    protected override void OnUpdate()
    {
        // The open menu takes the place where a banner hangs.
        var menu = MainUIWnd.instance;
        Transform.LocalPosition = Transform.LocalPosition with { Y = menu != null && menu.IsMainMenuOpen ? UnderMenu : Place };
        if (_now == null || double.IsPositiveInfinity(_now.Until))
            return;
        var left = _now.Until - Clock.Real;
        GUtilCore.SetActive(mGoEffectRemainWarning, left <= Hurry);
        if (left <= TooLate)
        {
            Answer(_now.Vote == eBannerVoteType.Dungeon && _now.Type != eNotifyType.BANNER_MONEY_CANCEL_OK);
            return;
        }
        var seconds = (int)Math.Round(left);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        mTxtBannerTimer.Text = $"{seconds}s";
    }

    void Answer(bool isYes)
    {
        var banner = _now;
        banner?.Answer?.Invoke(isYes, banner.Serial);
        // The answer may have closed it already.
        if (ReferenceEquals(_now, banner))
            OnClick_BannerExit();
    }

    [Callable]
    public void OnClick_BannerOk()
    {
        if (_now is { ItemId: (int)eCurrencyType.Currency_BlueTolen } banner)
            GameMsgCore.Show_MsgConfirmUseGoldTolen(
                banner.Cost,
                () =>
                {
                    if (ReferenceEquals(_now, banner))
                        Answer(true);
                }
            );
        else
            Answer(true);
    }

    [Callable]
    public void OnClick_BannerCancel() => Answer(false);

    /// <summary>The vote is over, whether its banner shows or waits. Whoever else has asked still gets his answer.</summary>
    public void EndVote()
    {
        Banner[] others = [.. mBannerMsgDataList.Where(banner => !IsOfVote(banner))];
        mBannerMsgDataList.Clear();
        foreach (var banner in others)
            mBannerMsgDataList.Enqueue(banner);
        if (_now != null && IsOfVote(_now))
            OnClick_BannerExit();
        else
            ShowCount();
    }

    static bool IsOfVote(Banner banner) => banner.Serial > 0 || banner.Type == eNotifyType.BANNER_NOT_BTN;

    /// <summary>Goes without an answer; the next one that still has time takes its place.</summary>
    public void OnClick_BannerExit()
    {
        _now = null;
        while (mBannerMsgDataList.TryDequeue(out var next))
            if (next.Until - Clock.Real > TooLate)
            {
                Display(next);
                return;
            }
        Owner.SetActive(false);
    }
}

public enum eBannerVoteType
{
    None,
    Dungeon,
    GuildRaid,
    InviteParty,
    InviteGuild,
    InviteDuel,
}
