namespace Vandor.Client;

/// <summary>What the game asks of the camera.</summary>
public sealed class ZoneCameraCore : MonoSingletonDestroyOnLoad<ZoneCameraCore>
{
    public bool _isHideMap { get; private set; }
    public void HideMap(bool hide) => _isHideMap = hide;
    public bool IsD3View() => true;
    public void SetD3FocusMode(BaseEntity entity) { }

    /// <summary>Forward is where the camera looks.</summary>
    public Vector3 GetPlayerMoveVector(Vector2 axis)
    {
        var yaw = ZoneCameraMgr.Yaw * Maths.DegToRad;
        var (sin, cos) = (MathF.Sin(yaw), MathF.Cos(yaw));
        return new(axis.X * cos + axis.Y * sin, 0, axis.Y * cos - axis.X * sin);
    }
}
