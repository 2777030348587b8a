namespace Vandor.Client;

/// <summary>How far the view from above is, and whether walls stop it.</summary>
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

    /// <summary>1 is near, 3 is far.</summary>
    [Callable]
    public void OnClick_Length(int length)
    {
        if (ZoneCameraMgr._mgr != null)
            ZoneCameraMgr._mgr.SetD2CameraZoomRateByDepth(length - 1);
    }
}
