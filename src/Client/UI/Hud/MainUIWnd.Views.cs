namespace Vandor.Client;

// From above or from behind.
public sealed partial class MainUIWnd
{
    public const string CAMERA_2D_COLLISION = "Camera2DCollision";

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
        if (camera.IsD3View() && _mainFrontViewUI != null)
            _mainFrontViewUI.SetActiveFrontViewUI(false);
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
            _mainFrontViewUI.SetActiveFrontViewUI(!_mainFrontViewUI._mIsShowFrontView);
    }
}
