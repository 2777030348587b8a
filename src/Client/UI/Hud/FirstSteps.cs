/*
 * Teaches moving, looking round, following the quest and fighting through one hint box, but only
 * in keyboard play. Each frame Watch looks at what my hero does and Learn marks the matching bit
 * in _learnt, which is saved in the preferences. OnUpdate then picks the first lesson still open
 * and hands it to Show when it differs from the one on screen. Since Watch doesn't ask which hint
 * is up, something done early is never taught later.
 */
namespace Vandor.Client;

/// <summary>Tells a newcomer how to walk, look round, follow the story and fight: one thing at a time, until he has done it or had time to read it.</summary>
public sealed class FirstSteps : Component
{
    const string LearntKey = "FirstSteps";
    /// <summary>
    /// Bits of _learnt, so All must stay the sum of the four: 1 + 2 + 4 + 8 = 15.
    /// </summary>
    const int Walk = 1,
        Look = 2,
        Follow = 4,
        Fight = 8,
        All = 15,
        NewcomersLevel = 5;
    const float Steps = 0.8f,
        Turn = 30,
        FoeNear = 18,
        TimeToRead = 25,
        Often = 0.5f;

    public SceneObject box;
    public Label txt;

    int _learnt,
        _shown;
    /// <summary>
    /// _walked and _turned add up over several tries and are not reset, so short steps count
    /// together. _read starts again with each change of hint.
    /// </summary>
    float _walked,
        _turned,
        _yaw,
        _read,
        _nextLook;
    bool _foeNear;

    static AutoPlayMgr Auto => AutoPlayMgr.instance;

    protected override void OnStarted() => _learnt = KeyboardShortCutManager.IsKeyboardPlay ? Preferences.GetInt(LearntKey) : All;

    protected override void OnUpdate()
    {
        // A hint still on screen keeps this running after the last lesson is learnt, or the box
        // would never be hidden.
        if (_learnt == All && _shown == 0 || GetCurrentPlayer() == null || !Globals.isEnteredZone)
            return;
        if (GetCurrentLevel() > NewcomersLevel)
            Learn(All);
        Watch();
        // The offer of a find lies in the same place.
        var next =
            PopupUIWnd.Existing(nameof(PopupQuickEquip)).Is(out var offer) && offer.ActiveInHierarchy ? 0
            : (_learnt & Walk) == 0 ? Walk
            : (_learnt & Look) == 0 ? Look
            : (_learnt & Follow) == 0 ? Follow
            : (_learnt & Fight) == 0 && _foeNear ? Fight
            : 0;
        if (next != _shown)
            Show(next);
        else if (next != 0 && (_read += Clock.Delta) > TimeToRead)
            Learn(next);
    }

    void Watch()
    {
        if (GetCurrentPlayer().IsState_Move() && (MyJoystickMgr.instance._isMoving || Auto.TouchMove) && (_walked += Clock.Delta) > Steps)
            Learn(Walk);
        // The old angle is taken before _yaw is overwritten, and _yaw follows the camera in each
        // frame, so turns made without a press are not added later.
        var (yaw, view) = (_yaw, ZoneCameraCore.instance);
        _yaw = view.GetCameraRotationY();
        if (view.IsTouchInputPressed() && (_turned += MathF.Abs(Maths.DeltaAngle(yaw, _yaw))) > Turn)
            Learn(Look);
        if (Auto.IsAutoMode(eAutoMode.Quest))
            Learn(Follow);
        if (GetCurrentPlayer().IsState_Attack())
            Learn(Fight);
        if (Clock.Time < _nextLook)
            return;
        // The search through the cached objects runs only twice a second, and _foeNear holds its
        // result in between.
        _nextLook = Clock.Time + Often;
        _foeNear = NetObjectMgr.instance.objectCaching.Exists(static entity =>
            IsInnerDistance(GetCurrentPlayer().Pos, entity.Pos, FoeNear) && GameUtilCore.IsMyAttackableEntity(entity, true)
        );
    }

    void Learn(int what)
    {
        // Comparing with the whole of what, not with zero, lets Learn(All) fill the gaps: 5 is not
        // yet 15, so it is saved.
        if ((_learnt & what) == what)
            return;
        Preferences.Set(LearntKey, _learnt |= what);
        Preferences.Save();
    }

    void Show(int what)
    {
        (_shown, _read) = (what, 0);
        box.SetActive(what != 0);
        if (what == 0)
            return;
        static string Of(eShortcutType action) => KeyboardShortCutManager.instance.GetKeyString(action);
        txt.Text = what switch
        {
            Walk => StringFormatKey(
                "UI_FirstSteps_Walk",
                Of(eShortcutType.Move_Forward),
                Of(eShortcutType.Move_Left),
                Of(eShortcutType.Move_Back),
                Of(eShortcutType.Move_Right)
            ),
            Look => GetLanguageText("UI_FirstSteps_Look"),
            Follow => GetLanguageText("UI_FirstSteps_Follow"),
            _ => StringFormatKey("UI_FirstSteps_Fight", Of(eShortcutType.Skill_1), Of(eShortcutType.Move_Evade)),
        };
        TweenAlpha.Begin(box, 0, 0);
        TweenAlpha.Begin(box, 0.4f, 1);
    }
}
