namespace Vandor.Client;

/// <summary>How far the view from above is, and whether walls stop it.</summary>
public sealed class MainFrontViewUI : Component
{
    public SceneObject mGoFrontviewOn;
    public Toggle mToggleCollision;

    public bool mIsToggleCollision { get; private set; } = true;
    public bool _mIsShowFrontView => mGoFrontviewOn != null && mGoFrontviewOn.Active;

    protected override void OnCreated()
    {
        mIsToggleCollision = !Preferences.Has(MainUIWnd.CAMERA_2D_COLLISION) || Preferences.GetInt(MainUIWnd.CAMERA_2D_COLLISION) > 0;
        SetActiveFrontViewUI(false);
    }

    public void SetActiveFrontViewUI(bool isActive)
    {
        mGoFrontviewOn.SetActive(isActive);
        mToggleCollision.Value = mIsToggleCollision;
    }

    [Callable]
    public void OnClick_CollisionToggle()
    {
        if (mIsToggleCollision == mToggleCollision.Value)
            return;
        mIsToggleCollision = mToggleCollision.Value;
        Preferences.Set(MainUIWnd.CAMERA_2D_COLLISION, mIsToggleCollision ? 1 : 0);
        Preferences.Save();
    }

    /// <summary>1 is near, 3 is far.</summary>
    [Callable]
    public void OnClick_Length(int length)
    {
        if (ZoneCameraMgr._mgr != null)
            ZoneCameraMgr._mgr.SetD2CameraZoomRateByDepth(length - 1);
    }
}
