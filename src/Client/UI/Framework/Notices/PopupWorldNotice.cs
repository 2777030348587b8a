namespace Vandor.Client;

/// <summary>Popup that shows world notices one after the other. Those from the server appear as banners of <see cref="PopupMessage"/>
/// instead.</summary>
public sealed class PopupWorldNotice : BasePopup
{
    public PopupWorldNoticeItem mPopupNoticeItem;

    readonly List<PACKET_WORLD_NOTIFY> mWorldNotifyList = [];
    bool mIsShowNotifyNow;

    protected override void OnCreated() => mPopupNoticeItem._setActiveStateNotiry = EndNotify_Play;

    public void SetWorldNotice(PACKET_WORLD_NOTIFY notifyInfo)
    {
        Owner.SetActive(true);
        mWorldNotifyList.Add(notifyInfo);
        if (!mIsShowNotifyNow)
            PlayWorldNotice();
    }

    void PlayWorldNotice()
    {
        mIsShowNotifyNow = mWorldNotifyList.Count > 0;
        if (mIsShowNotifyNow)
            mPopupNoticeItem.SetWorldNotice(mWorldNotifyList[0]);
    }

    void EndNotify_Play()
    {
        mWorldNotifyList.RemoveAt(0);
        PlayWorldNotice();
    }
}

/// <summary>Text of <see cref="PopupWorldNotice"/>: fades in, stays and fades out.</summary>
public sealed class PopupWorldNoticeItem : Component
{
    const float mTweenDuration = 2;

    public Label mTxtNotice;

    public Action _setActiveStateNotiry { get; set; }

    public void SetWorldNotice(PACKET_WORLD_NOTIFY pktInfo)
    {
        Cancel(SetFadeOutNotify);
        mTxtNotice.Text = GetWorldMsg(pktInfo);
        TweenAlpha.Begin(Owner, mTweenDuration, 1);
        Delay(SetFadeOutNotify, 2 * mTweenDuration);
    }

    void SetFadeOutNotify()
    {
        TweenAlpha.Begin(Owner, mTweenDuration, 0);
        Delay(_setActiveStateNotiry, mTweenDuration);
    }
}
