/*
 * Reads a gamepad through the engine's Input and translates game actions into its buttons and
 * axes. A query by action goes to GJoypadMapping, which checks that a gamepad can be used, looks
 * up the button or axis in its fixed tables and passes it to GJoypadInput. There the button's
 * number becomes a Key, and the axis's enum name becomes the name that Input is asked for. The
 * numbers and names of the enum members are therefore part of the logic. Nothing is kept between
 * calls.
 */
using System.Globalization;
using System.Text;

namespace Vandor.Client;

/// <summary>Functions that read the buttons and axes of a gamepad by their numbers.</summary>
public static class GJoypadInput
{
    /// <summary>
    /// Indexed by enum value, which works as long as eJoyAxisKey counts up from 0 without gaps.
    /// Renaming a member changes the axis that is read.
    /// </summary>
    static readonly string[] _axes = Enum.GetNames<eJoyAxisKey>();

    /// <summary>
    /// Joy_Btn_00 has the value 1, hence the - 1: Joy_Btn_07 is 8 and gives Pad0 + 7. None would
    /// give the key before Pad0, so callers must exclude it first.
    /// </summary>
    static Key KeyOf(eJoyBtnKey button) => Key.Pad0 + (int)button - 1;

    public static bool GetJoyBtn_Pressed(eJoyBtnKey button) => button != eJoyBtnKey.None && Input.Held(KeyOf(button));

    public static bool GetJoyBtn_Down(eJoyBtnKey button) => button != eJoyBtnKey.None && Input.Down(KeyOf(button));

    public static bool GetJoyBtn_Up(eJoyBtnKey button) => button != eJoyBtnKey.None && Input.Up(KeyOf(button));

    public static float GetJoyAxis_Value(eJoyAxisKey axis) => Input.Axis(_axes[(int)axis]);

    /// <summary>
    /// None comes first but never counts as pressed, so with several buttons held the lowest number
    /// wins.
    /// </summary>
    public static eJoyBtnKey Get_PressedJoyBtn() =>
        GJoypadMapping.CanUseJoypadInput() ? Enum.GetValues<eJoyBtnKey>().FirstOrDefault(GetJoyBtn_Pressed) : eJoyBtnKey.None;

    public static eJoyAxisKey GetPressed_AixsBtn() =>
        GJoypadMapping.CanUseJoypadInput()
            ? Enum.GetValues<eJoyAxisKey>().FirstOrDefault(axis => GetJoyAxis_Value(axis) != 0)
            : eJoyAxisKey.None;

    /// <summary>
    /// Looks at the whole list, unlike CanUseJoypadInput: with the names "" and "Pad" this is true,
    /// but the mapping reads nothing.
    /// </summary>
    public static bool IsConnected_Joystick() => Input.Pads.Any(name => name.Length > 0);

    /// <summary>
    /// Callers must expect null, not an empty array, when the list has no entries.
    /// </summary>
    public static string[] GetJoystickName() => Input.Pads.Count == 0 ? null : [.. Input.Pads];

    /// <summary>Lists all pressed buttons and moved axes, for setting up a gamepad.</summary>
    public static string GetDesc()
    {
        var text = new StringBuilder();
        if (!GJoypadMapping.CanUseJoypadInput())
            return "";
        foreach (var button in Enum.GetValues<eJoyBtnKey>())
            if (GetJoyBtn_Pressed(button))
                text.Append(button).Append(' ');
        // Starts after None and stops before Joy_Axis_Max, as neither is a real axis. A value of
        // 0.5 on the first one is written as "Joy_Axis_03(0.5) ".
        for (var axis = eJoyAxisKey.Joy_Axis_03; axis < eJoyAxisKey.Joy_Axis_Max; axis++)
            if (GetJoyAxis_Value(axis) is not 0 and var value)
                text.Append(CultureInfo.InvariantCulture, $"{axis}({value}) ");
        return text.ToString();
    }
}

/// <summary>Mapping of a gamepad's buttons and axes to actions.</summary>
public static class GJoypadMapping
{
    static readonly Dictionary<eJoyBtnAct, eJoyBtnKey> mJoyBtnActList = new()
    {
        [eJoyBtnAct.Skill00] = eJoyBtnKey.Joy_Btn_00,
        [eJoyBtnAct.Skill01] = eJoyBtnKey.Joy_Btn_01,
        [eJoyBtnAct.Skill02] = eJoyBtnKey.Joy_Btn_02,
        [eJoyBtnAct.Skill03] = eJoyBtnKey.Joy_Btn_03,
        [eJoyBtnAct.Skill04] = eJoyBtnKey.Joy_Btn_04,
        [eJoyBtnAct.Skill05] = eJoyBtnKey.Joy_Btn_05,
        [eJoyBtnAct.SkillEvade] = eJoyBtnKey.Joy_Btn_06,
        [eJoyBtnAct.Jump] = eJoyBtnKey.Joy_Btn_07,
        [eJoyBtnAct.Mount] = eJoyBtnKey.Joy_Btn_08,
    };
    static readonly Dictionary<eJoyAxisAct, eJoyAxisKey> mJoyAxisActList = new()
    {
        [eJoyAxisAct.CamRotX] = eJoyAxisKey.Joy_Axis_03,
        [eJoyAxisAct.CamRotY] = eJoyAxisKey.Joy_Axis_05,
    };

    public static bool CanUseJoypadInput() => Input.Pads.Count > 0 && Input.Pads[0].Length > 0;

    /// <summary>
    /// An action without an entry, such as Minimap, yields None, which GetJoyBtn_Pressed answers
    /// with false.
    /// </summary>
    public static bool IsJoyActBtn_Pressed(eJoyBtnAct act) =>
        CanUseJoypadInput() && GJoypadInput.GetJoyBtn_Pressed(mJoyBtnActList.GetValueOrDefault(act));

    public static bool IsJoyActBtn_Down(eJoyBtnAct act) =>
        CanUseJoypadInput() && GJoypadInput.GetJoyBtn_Down(mJoyBtnActList.GetValueOrDefault(act));

    public static bool IsJoyActBtn_Up(eJoyBtnAct act) =>
        CanUseJoypadInput() && GJoypadInput.GetJoyBtn_Up(mJoyBtnActList.GetValueOrDefault(act));

    /// <summary>
    /// Needs TryGetValue, since GetJoyAxis_Value doesn't reject None and would ask Input for an
    /// axis of that name.
    /// </summary>
    public static float GetJoyActAxis_Value(eJoyAxisAct act) =>
        CanUseJoypadInput() && mJoyAxisActList.TryGetValue(act, out var axis) ? GJoypadInput.GetJoyAxis_Value(axis) : 0;
}

public enum eJoyAxisKey
{
    None,
    Joy_Axis_03,
    Joy_Axis_04,
    Joy_Axis_05,
    Joy_Axis_06,
    Joy_Axis_07,
    Joy_Axis_08,
    Joy_Axis_09,
    Joy_Axis_10,
    /// <summary>
    /// Exclusive end for loops; new axes belong before it.
    /// </summary>
    Joy_Axis_Max,
}

public enum eJoyBtnKey
{
    None,
    Joy_Btn_00,
    Joy_Btn_01,
    Joy_Btn_02,
    Joy_Btn_03,
    Joy_Btn_04,
    Joy_Btn_05,
    Joy_Btn_06,
    Joy_Btn_07,
    Joy_Btn_08,
    Joy_Btn_09,
    Joy_Btn_10,
    Joy_Btn_11,
    Joy_Btn_12,
    Joy_Btn_13,
    Joy_Btn_14,
    Joy_Btn_15,
    Joy_Btn_16,
    Joy_Btn_17,
    Joy_Btn_18,
    Joy_Btn_19,
}

public enum eJoyAxisAct
{
    CamRotX,
    CamRotY,
    Skill03,
    Skill04,
    Skill06,
    Skill07,
    Skill08,
    Skill09,
}

public enum eJoyBtnAct
{
    Skill00,
    Skill01,
    Skill02,
    Skill03,
    Skill04,
    Skill05,
    Skill06,
    Skill07,
    Skill08,
    Skill09,
    SkillEvade,
    Jump,
    Mount,
    Minimap,
    ESC,
}
