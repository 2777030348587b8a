namespace Vandor.Client;

// Switching between the top-down (2D) and the third-person (3D) view.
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

    /// <summary>Turns the camera behind my hero. In the top-down view it opens or closes the distance options instead.</summary>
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

    /// <summary>Hides the chat while the gestures or the view options are open.</summary>
    public void RefreshSetActive_Chat_Social_FrontView() => GUtilCore.TrySetActive(Owner.Find("Chat"), !HidesChat);

    /// <summary>Closes whatever hides the chat. Returns false if the chat was visible.</summary>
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
