namespace Vandor.Client;

/// <summary>Gets the answer to a banner, with the number of its vote.</summary>
public delegate void Callback_OnClickVote(bool isYes, long vote);

/// <summary>
/// A question from others, at the top of the screen for as long as they wait for the answer. A vote ends for everybody at once; any other
/// question has its whole time from when it is seen. What runs out is declined, but for a dungeon that costs nothing.
/// </summary>
public sealed class BannerMsg : Component
{
    const float SlideIn = 0.5f,
        TooLate = 0.2f,
        Hurry = 10,
        TimeToRead = 10,
        Place = 212,
        UnderMenu = -228,
        Top = 332,
        UnderMoney = -12,
        Patience = 35;

    const int TextFrom = -356,
        TextWidth = 354;

    public Label mTxtBannerNormalMsg,
        mTxtBannerMsgCount,
        mTxtBannerTimer,
        mTxtBannerMoney;
    public Button btn_ok,
        btn_cancel;
    public Sprite mSprBannerMoneyIcon,
        spr_zone;
    public SceneObject mGoEffectRemainWarning;

    sealed class Banner(BannerMsg place) : ScreenEntry
    {
        public eNotifyType Type;
        public eBannerVoteType Vote;
        public string Text;
        public Callback_OnClickVote Answer;
        public Func<bool> LastsWhile;
        public int ItemId,
            Cost,
            Zone;
        public long Serial;

        /// <summary>Seconds from when it is seen; 0 when it waits for ever.</summary>
        public float Time;
        public double Until = double.PositiveInfinity;

        public bool IsOfVote => Serial > 0 || Type == eNotifyType.BANNER_NOT_BTN;
        public bool AgreesBySilence => Vote == eBannerVoteType.Dungeon && Type != eNotifyType.BANNER_MONEY_CANCEL_OK;

        public override eAllowed Kind => eAllowed.Invitations;
        public override bool Lasts => LastsWhile == null || LastsWhile();
        public override bool IsShown => place != null && ReferenceEquals(place._now, this);

        public override void Show()
        {
            if (Until == double.PositiveInfinity && Time > 0)
                Until = Clock.Real + Time;
            place.Display(this);
        }

        public override bool Withdraw()
        {
            // Nothing is taken from it while nobody can see it; only a vote goes on.
            if (!IsOfVote)
                Until = double.PositiveInfinity;
            place.Hide();
            return true;
        }

        public override void RunOut() => Answer?.Invoke(AgreesBySilence, Serial);
    }

    readonly HashSet<long> mOpenedVoteSerialNumList = [];
    Banner _now;
    int _shownSeconds;

    /// <summary>Notices stay below it.</summary>
    public bool IsAsking => _now != null;

    public bool CheckExistOpenedVoteSerial(long targetSerialNum) => mOpenedVoteSerialNumList.Contains(targetSerialNum);

    public void ShowBanner(
        eNotifyType bannerType,
        eBannerVoteType voteType,
        string msg,
        Callback_OnClickVote callbackVote,
        int itemID = 0,
        int itemValue = 0,
        float agreeSecond = 0,
        long voteSerialNum = 0,
        int zoneId = 0,
        Func<bool> lastsWhile = null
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
        var ends = voteSerialNum > 0 && seconds > 0 ? Clock.Real + seconds : double.PositiveInfinity;
        ScreenQueue.Add(
            new Banner(this)
            {
                Type = bannerType,
                Vote = voteType,
                Text = msg,
                Answer = callbackVote,
                LastsWhile = lastsWhile,
                ItemId = itemID,
                Cost = itemValue,
                Zone = zoneId,
                Serial = voteSerialNum,
                Time = seconds,
                Until = ends,
                WaitsUntil = Math.Min(ends - TooLate, Clock.Real + Patience),
            }
        );
        ShowCount();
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
        var zone = GExcelTableMgr.ZoneTable.TryGetData(banner.Zone);
        spr_zone.Owner.SetActive(zone != null);
        if (zone != null)
            GUtil.SetUISpriteAtlasSpr(spr_zone, zone.IconAtlas, zone.IconSprite);
        var room = zone == null ? 0 : spr_zone.Width + 8;
        mTxtBannerNormalMsg.Transform.LocalPosition = mTxtBannerNormalMsg.Transform.LocalPosition with { X = TextFrom + room };
        mTxtBannerNormalMsg.Width = TextWidth - room;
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
        var waiting = ScreenQueue.CountWaiting(eAllowed.Invitations);
        mTxtBannerMsgCount.Transform.Parent.Owner.SetActive(waiting > 0);
        mTxtBannerMsgCount.Text = waiting.ToString();
    }

    protected override void OnUpdate()
    {
        // The open menu takes the place where a banner hangs. Windows and popups have their tabs there and their buttons below, but at the top
        // hardly anything to press.
        var y =
            Moment.IsCovered ? Top
            : Moment.Holds(eMoment.Menu) ? UnderMenu
            : Place;
        Transform.LocalPosition = Transform.LocalPosition with { Y = y };
        ShowCount();
        if (_now is { Lasts: false })
        {
            OnClick_BannerExit();
            return;
        }
        if (_now == null || double.IsPositiveInfinity(_now.Until))
            return;
        var left = _now.Until - Clock.Real;
        GUtilCore.SetActive(mGoEffectRemainWarning, left <= Hurry);
        if (left <= TooLate)
        {
            Answer(_now.AgreesBySilence);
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
        ScreenQueue.Drop(static entry => entry is Banner { IsOfVote: true });
        if (_now is { IsOfVote: true })
            OnClick_BannerExit();
    }

    /// <summary>Goes without an answer; the next one takes its place.</summary>
    public void OnClick_BannerExit()
    {
        Hide();
        ScreenQueue.Run();
    }

    void Hide()
    {
        _now = null;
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
