/*
 * Places the camera once per late update. Input turns the yaw and pitch or changes the distance,
 * the pivot glides after a point above the hero, and the camera goes behind that pivot, nearer if
 * terrain is in the way. It is then lifted above the navigation ground and shaken. Settle skips
 * the glide by taking over the hero's heading and position at once. ZoneCameraCore reads the yaw
 * to turn stick input into a direction in the world.
 */
namespace Vandor.Client;

/// <summary>Follows my character from behind and above: drag to turn, wheel to come near. It never dives into the ground.</summary>
public sealed class ZoneCameraMgr : Component
{
    const float TurnPerPixel = 0.28f, TurnByStick = 150, Nearest = 4, Farthest = 17, Lowest = 8, Highest = 72, Smooth = 0.09f, Above = 0.9f, Patience = 2.5f;

    /// <summary>
    /// _distance is what the player chose with the wheel. _shown is the distance in use, so the
    /// choice survives while terrain forces the camera nearer.
    /// </summary>
    float _yaw = 0, _pitch = 17, _distance = 8, _shown = 8, _shake;
    Vector3 _pivot, _speed;
    Vector2 _mouse;
    bool _dragging;
    float _turnedAt = -Patience;

    public static ZoneCameraMgr instance { get; private set; }
    static void ResetStatics() => instance = null;
    public static float Yaw => instance == null ? 0 : instance._yaw;

    protected override void OnCreated() => instance = this;

    public void Settle()
    {
        if (ConstUtil.GetCurrentPlayer() == null) return;
        _yaw = ConstUtil.GetCurrentPlayer().RotationAngle;
        _pivot = Pivot;
        _speed = default;
    }

    static Vector3 Pivot => ConstUtil.GetCurrentPlayer().Pos + new Vector3(0, 1.45f, 0);
    /// <summary>
    /// The stronger shake wins, so repeated calls don't add up.
    /// </summary>
    public static void Shake(float strength) { if (instance != null && SettingUIOptions._camera_Shake) instance._shake = Math.Max(instance._shake, strength); }

    protected override void OnLateUpdate()
    {
        if (ConstUtil.GetCurrentPlayer() == null) return;
        Turn();
        _pivot = Maths.SmoothDamp(_pivot, Pivot, ref _speed, Smooth);
        var rotation = Quaternion.CreateFromYawPitchRoll(_yaw * Maths.DegToRad, _pitch * Maths.DegToRad, 0);
        var back = Vector3.Transform(-Vector3.UnitZ, rotation);
        var free = _distance;
        if (Physics.Raycast(new Ray(_pivot, back), out var hit, _distance, 1 << Layers.Terrain)) free = Math.Max(1.2f, hit.Distance - 0.4f);
        // Comes nearer at once, or terrain would hide the hero for some frames, but eases back
        // out.
        _shown = free < _shown ? free : Maths.Lerp(_shown, free, Math.Min(1, Clock.Delta * 6));
        var place = _pivot + back * _shown;
        if (Navigation.Nearest(place, 3, out var ground) && place.Y < ground.Y + Above) place.Y = ground.Y + Above;
        if (_shake > 0.001f) { place += new Vector3(Dice.Range(-1f, 1f), Dice.Range(-1f, 1f), 0) * _shake * 0.12f; _shake *= MathF.Exp(-9 * Clock.Delta); }
        (Transform.Position, Transform.Rotation, Camera.Main.Focus) = (place, rotation, _pivot - new Vector3(0, 0.5f, 0));
    }

    // On ways that the hero finds by himself the view swings round behind him, unless the player has just turned it.
    void FollowHeading()
    {
        var me = ConstUtil.GetCurrentPlayer();
        if (Clock.Time - _turnedAt < Patience || MyJoystickMgr.instance._isMoving || !me.IsState_Move()) return;
        var away = Maths.DeltaAngle(_yaw, me.RotationAngle);
        // Within 25 degrees of the hero's heading the view stays still, so small turns don't sway
        // it.
        if (MathF.Abs(away) > 25) _yaw += away * Math.Min(1, Clock.Delta * 0.9f);
    }

    void Turn()
    {
        if (!Events.OverInterface && Input.Wheel.Y != 0) _distance = Math.Clamp(_distance - Input.Wheel.Y * 1.1f, Nearest, Farthest);
        // A press over the interface starts no drag. Storing the pointer here keeps the first
        // movement from jumping.
        if (Input.Down(Key.Mouse0) || Input.Down(Key.Mouse1)) (_dragging, _mouse) = (!Events.OverInterface, Input.Mouse);
        if (!Input.Held(Key.Mouse0) && !Input.Held(Key.Mouse1)) _dragging = false;
        var stick = new Vector2(GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.CamRotX), GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.CamRotY));
        if (stick != Vector2.Zero)
        {
            _turnedAt = Clock.Time;
            _yaw += stick.X * TurnByStick * Clock.Delta;
            _pitch = Math.Clamp(_pitch + stick.Y * TurnByStick * 0.5f * Clock.Delta, Lowest, Highest);
        }
        if (!_dragging) { FollowHeading(); return; }
        _turnedAt = Clock.Time;
        var moved = Input.Mouse - _mouse;
        _mouse = Input.Mouse;
        // Degrees per pixel: a sensitivity of 0 gives 0.112, and 1 gives 0.448.
        var turn = TurnPerPixel * (0.4f + 1.2f * SettingUIOptions._cameraSensitivity);
        _yaw += moved.X * turn;
        _pitch = Math.Clamp(_pitch - moved.Y * turn, Lowest, Highest);
    }
}
