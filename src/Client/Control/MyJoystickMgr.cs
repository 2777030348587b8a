namespace Vandor.Client;

/// <summary>Manager of the player's input in this frame: direction, skill buttons and quick slots, whether from stick, gamepad, keys or
/// buttons on the screen.</summary>
[UpdateOrder(-90)]
public sealed class MyJoystickMgr : MonoSingletonDestroyOnLoad<MyJoystickMgr>
{
    public const int MAX_SKILL_SLOT_BUTTON = 9;
    const float Still = 0.0001f;

    // Direction and strength of the player's steering as reported last. They take effect with the next update.
    public static Vector2 _realMoveValue { get; private set; }
    public static Vector2 _realRateValue { get; private set; }

    /// <summary>Pressed skill buttons. Index 0 is slot 1, the basic attack.</summary>
    public static bool[] mSkillSlotButtonPressed { get; } = new bool[MAX_SKILL_SLOT_BUTTON];
    public static bool[] mSkillSlotButtonOld { get; } = new bool[MAX_SKILL_SLOT_BUTTON];
    public static bool mSkillSlotEvadeButtonPressed,
        mSkillSlotEvadeButtonOld;

    /// <summary>Whether input is ignored because the scene is changing.</summary>
    public static bool mStop;

    static void ResetStatics()
    {
        ClearSkillButtonPressed();
        (_realMoveValue, _realRateValue, mStop) = (default, default, false);
    }

    public Vector2 _inputAxis { get; private set; }
    public Vector2 _inputRate { get; private set; }
    public bool _isJoystickMovePressed { get; private set; }
    public bool _isMoving => _isJoystickMovePressed;

    /// <summary>True only in the frame in which the player starts or stops steering.</summary>
    public bool _isJoystickMoveDown { get; private set; }
    public bool _isJoystickMoveUp { get; private set; }
    public bool _isBtn_Item01 { get; private set; }
    public bool _isBtn_Item02 { get; private set; }
    public bool _isBtn_Mount { get; private set; }

    protected override void OnEnabled() => _realMoveValue = default;

    protected override void OnDestroySelf() => _realMoveValue = default;

    static Vector2 WithoutStir(Vector2 v) => new(MathF.Abs(v.X) < Still ? 0 : v.X, MathF.Abs(v.Y) < Still ? 0 : v.Y);

    public static void SetJoystickMoveValue(Vector2 v)
    {
        v = WithoutStir(v);
        _realMoveValue = v.X != 0 && v.Y != 0 ? Vector2.Normalize(v) : v;
    }

    public static void SetJoystickRateValue(Vector2 v) => _realRateValue = WithoutStir(v);

    public static bool IsSkillSlotButtonPressed(int slot) => mSkillSlotButtonPressed[slot - 1];

    /// <summary>Marks a skill button as pressed. It replaces a skill pressed earlier, which may still be waiting for its cooldown. The
    /// basic attack stays pressed beside a skill.</summary>
    public static void SetSkillSlotButtonPressed(int slot)
    {
        if (slot is < 1 or > MAX_SKILL_SLOT_BUTTON || mSkillSlotButtonPressed[slot - 1])
            return;
        if (slot > 1)
            Array.Clear(mSkillSlotButtonPressed);
        mSkillSlotButtonPressed[slot - 1] = true;
    }

    public static void ClearSkillButtonPressed()
    {
        Array.Clear(mSkillSlotButtonPressed);
        Array.Clear(mSkillSlotButtonOld);
        mSkillSlotEvadeButtonPressed = mSkillSlotEvadeButtonOld = false;
    }

    public void SetBtn_Item01() => _isBtn_Item01 = true;

    public void SetBtn_Item02() => _isBtn_Item02 = true;

    public void SetBtn_Mount() => _isBtn_Mount = true;

    public void ClearBtnInput() => _isBtn_Item01 = _isBtn_Item02 = _isBtn_Mount = false;

    protected override void OnUpdate()
    {
        if (mStop)
            return;
        if (GetCurrentPlayer().Is(out var me))
            (_inputAxis, _inputRate) = me.GetCurrentCCType() != eCCType.None ? default : (_realMoveValue, _realRateValue);
        var held = MathF.Abs(_inputAxis.X) >= Still || MathF.Abs(_inputAxis.Y) >= Still;
        (_isJoystickMoveDown, _isJoystickMoveUp, _isJoystickMovePressed) = (
            held && !_isJoystickMovePressed,
            !held && _isJoystickMovePressed,
            held
        );
    }

    // Save the buttons at the end of the frame, since keys and buttons are read in the middle of it.
    protected override void OnLateUpdate()
    {
        if (mStop)
            return;
        mSkillSlotButtonPressed.CopyTo(mSkillSlotButtonOld, 0);
        mSkillSlotEvadeButtonOld = mSkillSlotEvadeButtonPressed;
    }

    /// <summary>Whether a pressed skill button has a skill that can be used now.</summary>
    public bool IsCanUseSkillSlotButtonPressed()
    {
        for (var slot = 1; slot <= MAX_SKILL_SLOT_BUTTON; slot++)
            if (IsSkillSlotButtonPressed(slot) && SkillPad.IsReadyAttackSkillSlot(slot))
                return true;
        return mSkillSlotEvadeButtonPressed && SkillPad.IsReadyEvadeSkillSlot();
    }

    public bool IsJoystickBtn() => IsCanUseSkillSlotButtonPressed() || _isBtn_Item01 || _isBtn_Item02 || _isBtn_Mount;
}
