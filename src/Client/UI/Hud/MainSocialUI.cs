namespace Vandor.Client;

/// <summary>Bar with ten gestures. The chat is hidden while it is open, and the firework button when my hero has no fireworks
/// left.</summary>
public sealed class MainSocialUI : Component
{
    const float Look = 0.3f;

    public SceneObject mSocial,
        mBtnSocialFirework;

    public bool _isShowUISocial => mSocial.Active;

    void Show(bool shown)
    {
        mSocial.SetActive(shown);
        MainUIWnd.instance.RefreshSetActive_Chat_Social_FrontView();
        Cancel(CheckHideSocialActionButton);
        if (shown)
            Repeat(CheckHideSocialActionButton, 0, Look);
    }

    public void Close_Social()
    {
        if (_isShowUISocial)
            Show(false);
    }

    [Callable]
    public void OnClick_SocialOnOff()
    {
        if (MainUIWnd.instance._mainFrontViewUI.Is(out var view))
            view.SetActiveFrontViewUI(false);
        Show(!_isShowUISocial);
    }

    [Callable]
    public void OnClick_SocialAction(eCommonActionType action)
    {
        if (GetCurrentPlayer().Is(out var me))
            me.TrySend_CommonAction(action, 0);
    }

    public void CheckHideSocialActionButton() => mBtnSocialFirework.SetActive(IsHaveSocialActionItem(eCommonActionType.SocialFirework));
}
