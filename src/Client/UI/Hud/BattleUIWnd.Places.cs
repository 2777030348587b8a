/*
 * Holds the places of the pad's buttons and moves them there with short tweens. At and AtFoot pick
 * the normal or the auto-play place, and Glide and Fade start a tween only if the target is new,
 * so they can be called on every refresh. The controls for switching skill groups are found by
 * CreateGroupControls. After that, RefreshGroupControls decides which of them are active by the
 * current group, while SetGroupButtonVisible slides and fades them in or out as a whole.
 */
namespace Vandor.Client;

// Positions of the battle pad's buttons, and their movement.
public partial class BattleUIWnd
{
    const float mFadeTime = 0.35f;

    static readonly Vector3[] POSITION_LIST_BATTLE_SKILL_DEFAULT =
    [
        new(522, -244, 0),
        new(413, -316, 0),
        new(406, -229, 0),
        new(430, -148, 0),
        new(508, -123, 0),
        new(594, -124, 0),
        new(332, -154, 0),
        new(374, -84, 0),
        new(447, -52, 0),
    ];
    /// <summary>
    /// The same array object as the default one, so a change to an element shows in both. Static
    /// fields are initialised in the order of the text, so each AUTO field has to stand after the
    /// DEFAULT it copies.
    /// </summary>
    static readonly Vector3[] POSITION_LIST_BATTLE_SKILL_AUTO = POSITION_LIST_BATTLE_SKILL_DEFAULT;
    static readonly Vector3 POSITION_BTN_POTION1_DEFAULT = new(-105, -318, 0),
        POSITION_BTN_POTION1_AUTO = POSITION_BTN_POTION1_DEFAULT;
    static readonly Vector3 POSITION_BTN_POTION2_DEFAULT = new(-35, -318, 0),
        POSITION_BTN_POTION2_AUTO = POSITION_BTN_POTION2_DEFAULT;
    static readonly Vector3 POSITION_BTN_CHANGEFORM_DEFAULT = new(35, -318, 0),
        POSITION_BTN_CHANGEFORM_AUTO = POSITION_BTN_CHANGEFORM_DEFAULT;
    static readonly Vector3 POSITION_BTN_MOUNT_DEFAULT = new(105, -318, 0),
        POSITION_BTN_MOUNT_AUTO = POSITION_BTN_MOUNT_DEFAULT;
    static readonly Vector3 POSITION_BTN_GROUP_LEFT_DEFAULT = new(237, -330, 0),
        POSITION_BTN_GROUP_LEFT_AUTO = POSITION_BTN_GROUP_LEFT_DEFAULT;
    static readonly Vector3 POSITION_BTN_GROUP_RIGHT_DEFAULT = new(237, -230, 0),
        POSITION_BTN_GROUP_RIGHT_AUTO = POSITION_BTN_GROUP_RIGHT_DEFAULT;
    static readonly Vector3 POSITION_BTN_GROUP_OPTION_DEFAULT = new(237, -330, 0),
        POSITION_BTN_GROUP_OPTION_AUTO = POSITION_BTN_GROUP_OPTION_DEFAULT;
    static readonly Vector3 POSITION_TXT_GROUP_NUM_DEFAULT = new(237, -280, 0),
        POSITION_TXT_GROUP_NUM_AUTO = POSITION_TXT_GROUP_NUM_DEFAULT;

    SceneObject mBtnLeft,
        mBtnRight,
        mTxtGroupNum,
        mBtnOption;

    bool UsesAutoPlaces => mIsAutoMode && SettingUIOptions._autoBattleToSkillButtonSwap;

    Vector3 At(Vector3 normally, Vector3 inAuto) => UsesAutoPlaces ? inAuto : normally;

    /// <summary>
    /// The foot buttons also take their auto places in a safety zone without auto mode, as long as
    /// the swap setting is on.
    /// </summary>
    Vector3 AtFoot(Vector3 normally, Vector3 inAuto) =>
        UsesAutoPlaces || mIsSafetyZone && SettingUIOptions._autoBattleToSkillButtonSwap ? inAuto : normally;

    // The pad is refreshed often: a button that is already there, or on its way, isn't moved again.
    static void Glide(SceneObject thing, Vector3 to)
    {
        if (thing == null)
            return;
        var tween = thing.Get<TweenPosition>();
        // While a tween runs, its target is compared, not the position: a button halfway there
        // would differ from the target and be started afresh on each refresh.
        if (tween != null && tween.Enabled ? tween.To == to : thing.Transform.LocalPosition == to)
            return;
        TweenPosition.Begin(thing, mFadeTime, to);
    }

    static void Fade(SceneObject thing, float to)
    {
        if (thing == null || !thing.Get<Widget>().Is(out var widget))
            return;
        var tween = thing.Get<TweenAlpha>();
        // As in Glide, a running tween is judged by its target and a resting widget by its present
        // alpha.
        if (tween != null && tween.Enabled ? tween.To == to : widget.Alpha == to)
            return;
        TweenAlpha.Begin(thing, mFadeTime, to);
    }

    void CreateGroupControls()
    {
        var controls = GUtilCore.GetChild(mGoCorner, "groups");
        GUtilCore.TrySetActive(controls, true);
        (mBtnLeft, mBtnRight, mTxtGroupNum, mBtnOption) = (
            GUtilCore.GetChild(controls, "btn_left"),
            GUtilCore.GetChild(controls, "btn_right"),
            GUtilCore.GetChild(controls, "txt_number"),
            GUtilCore.GetChild(controls, "btn_option")
        );
    }

    /// <summary>Opens the settings for the skills that auto play may use.</summary>
    [Callable]
    public void OnClick_Group_Option()
    {
        MainUIWnd.instance.OnClick_RootMenu(eMenuType.Setting);
        // Dropping the earlier call means that two quick clicks leave one pending scroll. The
        // delay gives the settings window time to open.
        Cancel(OptionOpened);
        Delay(OptionOpened, 0.1f);
    }

    // These settings are at the end of the page, so scroll there.
    void OptionOpened()
    {
        // The player may have closed the window or turned to another page during the delay; then
        // nothing is scrolled.
        if (SettingUIWnd.instance != null && SettingUIWnd.instance._gamePlayWnd.Owner.ActiveInHierarchy)
            SettingUIWnd.instance._gamePlayWnd.ScrollView.SetDragAmount(0, 1);
    }

    void RefreshGroupControls()
    {
        // Groups count from 0. In group 1 of 3, both arrows are active, the options button is not,
        // and the number reads 2. With a single group, only the options button remains.
        var (now, all) = (Skills._groupNo, Skills._groupSize);
        GUtilCore.TrySetActive(mBtnLeft, all > 1 && now > 0);
        // The options button and the left button share one position.
        GUtilCore.TrySetActive(mBtnOption, all <= 1 || now == 0);
        GUtilCore.TrySetActive(mBtnRight, all > 1 && now + 1 < all);
        GUtilCore.TrySetActive(mTxtGroupNum, all > 1);
        if (mTxtGroupNum != null)
            mTxtGroupNum.Get<Label>().Text = $"{now + 1}";
    }

    public void SetGroupButtonVisible(bool shown)
    {
        // Hides the controls while the hero has another model, except for a shape marked
        // _isChangeformHeroChange. Without a hero the caller's wish stands.
        shown &= !GetCurrentPlayer().Is(out var me) || !me._isModelChangeform || me._isChangeformHeroChange;
        if (mBtnLeft == null || mBtnRight == null || mTxtGroupNum == null || mBtnOption == null)
            return;
        Move(mBtnOption, POSITION_BTN_GROUP_OPTION_DEFAULT, POSITION_BTN_GROUP_OPTION_AUTO);
        Move(mBtnLeft, POSITION_BTN_GROUP_LEFT_DEFAULT, POSITION_BTN_GROUP_LEFT_AUTO);
        Move(mBtnRight, POSITION_BTN_GROUP_RIGHT_DEFAULT, POSITION_BTN_GROUP_RIGHT_AUTO);
        Move(mTxtGroupNum, POSITION_TXT_GROUP_NUM_DEFAULT, POSITION_TXT_GROUP_NUM_AUTO);

        // Hidden controls slide to the attack button while they fade. Touch is switched at once
        // rather than at the end of the tween, so a fading control no longer takes taps meant for
        // that button.
        void Move(SceneObject control, Vector3 normally, Vector3 inAuto)
        {
            Glide(control, shown ? At(normally, inAuto) : mAttackBtnPos);
            Fade(control, shown ? 1 : 0);
            if (control.Get<TouchArea>().Is(out var touch))
                touch.Enabled = shown;
        }
    }
}
