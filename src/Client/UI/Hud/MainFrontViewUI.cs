namespace Vandor.Client;

/// <summary>Panel with options of the top-down view: camera distance, and whether walls block the camera.</summary>
public sealed class MainFrontViewUI : Component
{
    public SceneObject mGoFrontviewOn;
    public Toggle mToggleCollision;

    public bool _mIsShowFrontView => mGoFrontviewOn != null && mGoFrontviewOn.Active;

    protected override void OnCreated() => SetActiveFrontViewUI(false);

    public void SetActiveFrontViewUI(bool isActive)
    {
        mGoFrontviewOn.SetActive(isActive);
        mToggleCollision.Value = ZoneCameraMgr.mIsToggleCollision;
    }

    [Callable]
    public void OnClick_CollisionToggle()
    {
        if (ZoneCameraMgr.mIsToggleCollision != mToggleCollision.Value)
            ZoneCameraMgr.mIsToggleCollision = mToggleCollision.Value;
    }

    /// <summary>Sets the camera distance, from 1 (near) to 3 (far).</summary>
    [Callable]
    public void OnClick_Length(int length)
    {
        if (ZoneCameraMgr._mgr != null)
            ZoneCameraMgr._mgr.SetD2CameraZoomRateByDepth(length - 1);
    }
}
