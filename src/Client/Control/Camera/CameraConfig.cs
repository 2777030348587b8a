/*
 * Holds the camera's tuning values in static fields that other camera code and the hero's
 * controller read directly. The static constructor fills them with built-in defaults, so they are
 * usable before Load. Load then overwrites each field through Read, which passes the present value
 * as the fallback for a missing key. A new setting therefore needs a field, a default in
 * ResetStatics and a line in Load.
 */
namespace Vandor.Client;

/// <summary>Settings of the camera from the designers' table. Values that the table lacks keep their defaults.</summary>
public static class CameraConfig
{
    /// <summary>
    /// Tells only that Load was called: it is set before the first value is read, and stays true
    /// even if the table held none of the keys.
    /// </summary>
    public static bool _isLoaded;

    // Position and rotation of the camera at both ends of the zoom. D2 is the view from above, D3 the one from behind.
    public static Vector3 _D2_NearPos,
        _D2_NearRot,
        _D2_FarPos,
        _D2_FarRot,
        _D3_NearPos,
        _D3_NearRot,
        _D3_FarPos,
        _D3_FarRot;
    /// <summary>
    /// 0 is the near end and 1 the far end. With the defaults, 0.8 for D3 puts the camera at Z = -1
    /// - 0.8 * 17 = -14.6 with a tilt of 9 + 0.8 * 7.5 = 15 degrees.
    /// </summary>
    public static float _D2_DefaultZoomRate,
        _D3_DefaultZoomRate;

    /// <summary>Seconds for which the view stays as the player has turned it.</summary>
    public static float _touchFreezeTime;
    /// <summary>
    /// The controller shortens _dampingTime for fast heroes in the automatic view, by at most 0.3
    /// seconds, so the default of 0.5 never falls below 0.2 there.
    /// </summary>
    public static float _dampingTime,
        _focusHeightValue,
        _focusHeightRate,
        _skillBackviewTime,
        _viewChangeTime;
    /// <summary>
    /// The two autoRotation angles limit the tilt that AutoRotX builds up while my hero climbs or
    /// descends. Its clamp needs the minimum to be no greater than the maximum.
    /// </summary>
    public static float _maxAngle,
        _minAngle,
        _autoRotationMaxAngle,
        _autoRotationMinAngle,
        _moveSpeed;
    public static float _focusViewRotationSpeed,
        _focusViewChangeTime,
        _focusViewDampingTime,
        _focusViewDefaultDistance,
        _focusViewDefaultAngle;

    /// <summary>Seconds of automatic walking until my hero mounts up.</summary>
    public static float _autoMountTime;
    public static float _cameraVehicleOffsetMaxDistance,
        _cameraVehicleOffsetAccValue,
        _cameraVehicleOffsetDecValue;
    public static float _cameraVehicleFOVValue,
        _cameraVehicleFOVAccValue,
        _cameraVehicleFOVDecValue;
    /// <summary>
    /// The second value is the seconds of damping taken off per 1.0 of MoveSpeedRate. At the
    /// default 0.2, a rate of 0.5 takes off 0.1, and the limit of 0.3 is reached at a rate of 1.5.
    /// </summary>
    public static float _skillAutoCameraSkillBackView,
        _autoViewDampingSpeedConstVlaue;

    static CameraConfig() => ResetStatics();

    /// <summary>
    /// The tuples assign by position, so a name and its value must stand at the same place on both
    /// sides. Swapping two floats would still compile.
    /// </summary>
    static void ResetStatics()
    {
        _isLoaded = false;
        (_D2_NearPos, _D2_NearRot, _D2_FarPos, _D2_FarRot, _D2_DefaultZoomRate) = (
            new(0, -0.1f, -1),
            new(30, 0, 0),
            new(0, -0.1f, -21),
            new(30, 0, 0),
            0.7f
        );
        (_D3_NearPos, _D3_NearRot, _D3_FarPos, _D3_FarRot, _D3_DefaultZoomRate) = (
            new(0, 0.1f, -1),
            new(9, 0, 0),
            new(0, 0.1f, -18),
            new(16.5f, 0, 0),
            0.8f
        );
        (_touchFreezeTime, _dampingTime, _focusHeightValue, _focusHeightRate, _skillBackviewTime, _viewChangeTime) = (
            3,
            0.5f,
            5,
            0.7f,
            0.75f,
            0.5f
        );
        (_maxAngle, _minAngle, _autoRotationMaxAngle, _autoRotationMinAngle, _moveSpeed) = (70, -20, 18, -10, 10);
        (_focusViewRotationSpeed, _focusViewChangeTime, _focusViewDampingTime, _focusViewDefaultDistance, _focusViewDefaultAngle) = (
            270,
            0.2f,
            0.1f,
            10,
            14
        );
        _autoMountTime = 2;
        (_cameraVehicleOffsetMaxDistance, _cameraVehicleOffsetAccValue, _cameraVehicleOffsetDecValue) = (1.5f, 2, 2);
        (_cameraVehicleFOVValue, _cameraVehicleFOVAccValue, _cameraVehicleFOVDecValue) = (40, 50, 50);
        (_skillAutoCameraSkillBackView, _autoViewDampingSpeedConstVlaue) = (120, 0.2f);
    }

    /// <summary>
    /// Doesn't go back to the defaults first: on a second call, a key that the table lacks keeps
    /// the value of the previous load.
    /// </summary>
    public static void Load()
    {
        _isLoaded = true;
        // For a vector the name is only a prefix; the table is asked for Camera_D2_NearPosX,
        // Camera_D2_NearPosY and Camera_D2_NearPosZ.
        Read("Camera_D2_NearPos", ref _D2_NearPos);
        Read("Camera_D2_NearRot", ref _D2_NearRot);
        Read("Camera_D2_FarPos", ref _D2_FarPos);
        Read("Camera_D2_FarRot", ref _D2_FarRot);
        Read("Camera_D2_DefaultZoomRate", ref _D2_DefaultZoomRate);
        Read("Camera_D3_NearPos", ref _D3_NearPos);
        Read("Camera_D3_NearRot", ref _D3_NearRot);
        Read("Camera_D3_FarPos", ref _D3_FarPos);
        Read("Camera_D3_FarRot", ref _D3_FarRot);
        Read("Camera_D3_DefaultZoomRate", ref _D3_DefaultZoomRate);
        Read("Camera_TouchFreezeTime", ref _touchFreezeTime);
        Read("Camera_DampingTime", ref _dampingTime);
        Read("Camera_FocusHeightValue", ref _focusHeightValue);
        Read("Camera_FocusHeightRate", ref _focusHeightRate);
        Read("Camera_SkillBackviewTime", ref _skillBackviewTime);
        Read("Camera_ViewChangeTime", ref _viewChangeTime);
        Read("Camera_MaxAngle", ref _maxAngle);
        Read("Camera_MinAngle", ref _minAngle);
        Read("Camera_AutoRotationMaxAngle", ref _autoRotationMaxAngle);
        Read("Camera_AutoRotationMinAngle", ref _autoRotationMinAngle);
        Read("Camera_MoveSpeed", ref _moveSpeed);
        Read("Camera_FocusViewRotationSpeed", ref _focusViewRotationSpeed);
        Read("Camera_FocusViewChangeTime", ref _focusViewChangeTime);
        Read("Camera_FocusViewDampingTime", ref _focusViewDampingTime);
        Read("Camera_FocusViewDefaultDistance", ref _focusViewDefaultDistance);
        Read("Camera_FocusViewDefaultAngle", ref _focusViewDefaultAngle);
        // Unlike the other keys, this one has no Camera_ prefix.
        Read("AutoMountTime", ref _autoMountTime);
        Read("Camera_VehicleOffsetMaxDistance", ref _cameraVehicleOffsetMaxDistance);
        Read("Camera_VehicleOffsetAccValue", ref _cameraVehicleOffsetAccValue);
        Read("Camera_VehicleOffsetDecValue", ref _cameraVehicleOffsetDecValue);
        Read("Camera_VehicleFOVValue", ref _cameraVehicleFOVValue);
        Read("Camera_VehicleFOVAccValue", ref _cameraVehicleFOVAccValue);
        Read("Camera_VehicleFOVDecValue", ref _cameraVehicleFOVDecValue);
        Read("Camera_SkillAutoCameraSkillBackView", ref _skillAutoCameraSkillBackView);
        // The key is looked up exactly as spelled here, so it has to change together with the
        // table.
        Read("Camera_AutoViewDampingSpeedConstVlaue", ref _autoViewDampingSpeedConstVlaue);
    }

    /// <summary>
    /// The field itself is the fallback, so its default must be in place before this runs.
    /// </summary>
    static void Read(string key, ref float value) => value = ConstDataMgr.GetDesignerConfigValue(key, value);

    /// <summary>
    /// Each component falls back on its own. If the table has only Camera_D3_FarPosZ, X and Y stay
    /// at 0 and 0.1.
    /// </summary>
    static void Read(string key, ref Vector3 value)
    {
        Read(key + "X", ref value.X);
        Read(key + "Y", ref value.Y);
        Read(key + "Z", ref value.Z);
    }
}
