namespace Vandor.Client;

/// <summary>Receives the answer to a banner and the serial number of its vote.</summary>
public delegate void Callback_OnClickVote(bool isYes, long vote);

/// <summary>Banner at the top of the screen with a question from another player or a party vote. When its time runs out it answers no, or
/// yes for a dungeon vote that costs nothing. A question that was never shown isn't answered.</summary>
public sealed class BannerMsg : Component
{
    const float SlideIn = 0.5f,
        TooLate = 0.2f,
        Hurry = 10,
        TimeToRead = 10,
        UnderMoney = -12,
        Patience = 35;

    /// <summary>Layout of the frame, warning effect, text, price, timer, and the yes and no buttons. Font size 0 keeps the size as it
    /// is.</summary>
    static readonly (float X, float Y, int Width, int Height, int Font)[] Wide =

        [
            (0, 0, 724, 56, 0),
            (0, 0, 732, 64, 0),
            (-340, 0, 338, 48, 18),
            (18, 12, 22, 22, 0),
            (66, 0, 70, 30, 22),
            (178, 0, 140, 42, 18),
            (306, 0, 104, 42, 17),
        ],
        Narrow =

        [
            (0, 0, 340, 54, 0),
            (0, 0, 348, 62, 0),
            (-160, 12, 320, 20, 16),
            (-150, -11, 22, 22, 0),
            (-46, -11, 44, 24, 17),
            (26, -11, 88, 28, 14),
            (118, -11, 88, 28, 14),
        ];

    public Label mTxtBannerNormalMsg,
        mTxtBannerMsgCount,
        mTxtBannerTimer,
        mTxtBannerMoney;
    public Button btn_ok,
        btn_cancel;
    public Sprite mSprBannerMoneyIcon,
        spr_zone,
        back;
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

        /// <summary>Time at which the question expires. It is in real time, which goes on while the game's clock is paused.</summary>
        public double Until;

        public bool IsOfVote => Serial > 0 || Type == eNotifyType.BANNER_NOT_BTN;
        public bool AgreesBySilence => Vote == eBannerVoteType.Dungeon && Type != eNotifyType.BANNER_MONEY_CANCEL_OK;

        public override eAllowed Kind => eAllowed.Invitations;
        public override eAllowed Needs => IsOfVote ? eAllowed.Votes : Kind;
        public override bool Lasts => LastsWhile == null || LastsWhile();
        public override bool IsShown => place != null && ReferenceEquals(place._now, this);

        bool _wasShown;

        public override void Show()
        {
            _wasShown = true;
            place.Display(this);
        }

        public override bool Withdraw()
        {
            place.Hide();
            return true;
        }

        /// <summary>The default answer is sent only if the player has seen the question.</summary>
        public override void RunOut()
        {
            if (_wasShown)
                Answer?.Invoke(AgreesBySilence, Serial);
        }
    }

    readonly HashSet<long> mOpenedVoteSerialNumList = [];
    Banner _now;
    int _shownSeconds;
    bool _isNarrow;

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
            // This banner has no buttons, so it needs a time limit.
            eNotifyType.BANNER_NOT_BTN => ConstDataMgr.GetDesignerConfigValue("DungeonVoteTime", 0) is > 0 and var time ? time : TimeToRead,
            _ => 0,
        };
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
                Until = seconds > 0 ? Clock.Real + seconds : double.PositiveInfinity,
                WaitsUntil = Clock.Real + (seconds > 0 ? seconds - TooLate : Patience),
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
        mSprBannerMoneyIcon.Owner.SetActive(paid && banner.ItemId != 0);
        GUtil.SetUICurrencyIcon(mSprBannerMoneyIcon, banner.ItemId);
        mTxtBannerMoney.Text = GUtilCore.NumberToCommaText(banner.Cost);
        var zone = GExcelTableMgr.ZoneTable.TryGetData(banner.Zone);
        spr_zone.Owner.SetActive(zone != null);
        if (zone != null)
            GUtil.SetUISpriteAtlasSpr(spr_zone, zone.IconAtlas, zone.IconSprite);
        mTxtBannerNormalMsg.Text = banner.Text;
        Arrange();
        mGoEffectRemainWarning.SetActive(false);
        ShowCount();
        if (Owner.Active)
            return;
        Owner.SetActive(true);
        Transform.LocalPosition = new(-UIRoot.WidthNow, Transform.LocalPosition.Y, 0);
        var way = TweenPosition.Begin(Owner, SlideIn, new(NewsColumn.OffsetOf(back.Width), Transform.LocalPosition.Y, 0));
        (way.Easing, way.Unscaled) = (TweenEase.EaseOut, true);
    }

    /// <summary>Whether the banner has to fit into the top bar between title and currencies, or beside the "Leave" button of
    /// dungeons.</summary>
    static bool HasLittleRoom => PopupTopMenu.IsShown || ConstUtil.IsDungeon(GetCurrentZoneID());

    /// <summary>Lays out the banner in one row, or in two short rows if it has little room.</summary>
    void Arrange()
    {
        _isNarrow = HasLittleRoom;
        ReadOnlySpan<Widget> parts =
        [
            back,
            mGoEffectRemainWarning.Get<Widget>(),
            mTxtBannerNormalMsg,
            mSprBannerMoneyIcon,
            mTxtBannerTimer,
            btn_ok.Get<Widget>(),
            btn_cancel.Get<Widget>(),
        ];
        var places = _isNarrow ? Narrow : Wide;
        for (var i = 0; i < parts.Length; i++)
        {
            var (part, place) = (parts[i], places[i]);
            part.Transform.LocalPosition = new(place.X, place.Y, 0);
            (part.Width, part.Height) = (place.Width, place.Height);
            if (place.Font > 0)
                part.GetInChildren<Label>(inactive: true).FontSize = place.Font;
        }
        mTxtBannerMsgCount.Transform.Parent.LocalPosition = new(back.Width / 2 - 6, 14, 0);
        spr_zone.Alpha = _isNarrow ? 0 : 1;
        if (_isNarrow)
        {
            // Without buttons there is only one row.
            if (_now.Type == eNotifyType.BANNER_NOT_BTN)
                mTxtBannerNormalMsg.Transform.LocalPosition = mTxtBannerNormalMsg.Transform.LocalPosition with { Y = 0 };
            return;
        }
        if (spr_zone.Owner.Active)
        {
            var room = spr_zone.Width + 8;
            mTxtBannerNormalMsg.Transform.LocalPosition += new Vector3(room, 0, 0);
            mTxtBannerNormalMsg.Width -= room;
        }
        if (_now.Type == eNotifyType.BANNER_MONEY_CANCEL_OK)
            mTxtBannerTimer.Transform.LocalPosition += new Vector3(0, UnderMoney, 0);
    }

    void ShowCount()
    {
        var waiting = ScreenQueue.CountWaiting(eAllowed.Invitations);
        mTxtBannerMsgCount.Transform.Parent.Owner.SetActive(waiting > 0);
        mTxtBannerMsgCount.Text = waiting.ToString();
    }

    protected override void OnUpdate()
    {
        ShowCount();
        // Don't move the buttons under the pointer.
        if (_now != null && _isNarrow != HasLittleRoom && !NewsColumn.IsPointedAt(Owner))
            Arrange();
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
        // The callback may have closed this banner already.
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

    /// <summary>Removes the banner of a vote that has ended, whether it is shown or still waiting. Other questions stay.</summary>
    public void EndVote()
    {
        ScreenQueue.Drop(static entry => entry is Banner { IsOfVote: true });
        if (_now is { IsOfVote: true })
            OnClick_BannerExit();
    }

    /// <summary>Closes the banner without an answer and shows the next one.</summary>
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
