namespace Vandor.Client;

// From above or from behind.
public partial class MainUIWnd
{
    public Toggle mToggleView;
    public Label txt_view;
    public MainFrontViewUI _mainFrontViewUI;

    public bool Is2dView() => mToggleView != null && mToggleView.Value;

    public void Set2dViewToggle(bool b2dView)
    {
        if (mToggleView != null && mToggleView.Value != b2dView)
            mToggleView.Set(b2dView);
    }

    [Callable]
    public void OnClick_View()
    {
        var camera = ZoneCameraCore.instance;
        if (mToggleView == null || camera == null)
            return;
        txt_view.Text = mToggleView.Value ? "2D" : "3D";
        camera.ViewModeChange(!mToggleView.Value);
        if (!camera.IsD3View() || _mainFrontViewUI == null)
            return;
        UISpawn.instance.SetScaleDamageHUD(0.4f);
        _mainFrontViewUI.SetActiveFrontViewUI(false);
        RefreshSetActive_Chat_Social_FrontView();
    }

    /// <summary>From behind it looks ahead again; from above it asks how far.</summary>
    [Callable]
    public void OnClick_FrontView()
    {
        var camera = ZoneCameraCore.instance;
        if (camera == null)
            return;
        if (camera.IsD3View())
            camera.SetOwnerBackView(true);
        else if (_mainFrontViewUI != null)
        {
            Social.Close_Social();
            _mainFrontViewUI.SetActiveFrontViewUI(!_mainFrontViewUI._mIsShowFrontView);
            RefreshSetActive_Chat_Social_FrontView();
        }
    }

    [Callable]
    public void OnClick_Map() => _mMainMinimapUI.ToggleMinimap();

    bool HidesChat => Social._isShowUISocial || _mainFrontViewUI != null && _mainFrontViewUI._mIsShowFrontView;

    /// <summary>Of the chat, the gestures and the view's distances one is shown at a time.</summary>
    public void RefreshSetActive_Chat_Social_FrontView() => GUtilCore.TrySetActive(Owner.Find("Chat"), !HidesChat);

    /// <summary>False when nothing had taken the chat's place.</summary>
    public bool BringBackChat()
    {
        if (!HidesChat)
            return false;
        if (_mainFrontViewUI != null)
            _mainFrontViewUI.SetActiveFrontViewUI(false);
        Social.Close_Social();
        RefreshSetActive_Chat_Social_FrontView();
        return true;
    }
}
