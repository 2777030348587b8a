/*
 * Builds the battle pad, chooses its layout and drives it each frame. Create_UIObj finds the
 * controls in the scene and must run before the rest, since the other methods work on the fields
 * it fills. Refresh turns my hero's state and the zone into an eAttackBtnType, and
 * SetAttackButtonType shows or hides each group of buttons for it. OnUpdate advances the
 * cooldowns, then polls held buttons and the joypad, and refreshes when automatic mode has
 * changed. Button presses only set flags on the slots; PollSkillSlots and PollEvade turn those
 * into input for MyJoystickMgr.
 */
namespace Vandor.Client;

/// <summary>Layouts of the battle pad. Which one is used depends on the zone, and on whether my hero rides or is transformed.</summary>
public enum eAttackBtnType
{
    None,
    BattleZone_Attack,
    BattleZone_Mount,
    BattleZone_BattleChangeform,
    SafeZone_Attack,
    SafeZone_Mount,
    SafeZone_BattleChangeform,
    Dialog,
    Jump,
}

/// <summary>Battle pad: the attack button with skills around it in the corner; potions, mount and transformation at the bottom of the
/// screen.</summary>
[UpdateOrder(-80)]
public partial class BattleUIWnd : BaseUIWndSingletonDestroyOnLoad<BattleUIWnd>
{
    /// <summary>
    /// Index i holds button number i + 1, so the attack button is at 0. An entry stays null when
    /// the layout has no such button, which is why the loops check for null.
    /// </summary>
    public SkillSlotButton[] mSkillSlotList { get; private set; } = new SkillSlotButton[MyJoystickMgr.MAX_SKILL_SLOT_BUTTON];
    SkillSlotButton mSkillSlotEvade;
    CoolTimeSlot[] mCoolTimeSlotList = [];
    SceneObject mGoCorner,
        mGoCentre,
        mBtnJump,
        mBtnTargetChange,
        mBtnDialog,
        mGoNormalAttackRot;
    TweenRotation mTwNormalAttackRot;
    TouchArea mTouchBlock;
    /// <summary>
    /// Where the attack button stood when the controls were created. Hidden skill buttons glide to
    /// this place.
    /// </summary>
    Vector3 mAttackBtnPos;
    /// <summary>
    /// State of the last refresh. OnUpdate compares mIsAutoMode with the live value to notice a
    /// change, and PollSkillSlots drops presses while mIsJoyPadCanAttack is false.
    /// </summary>
    bool mIsAutoMode,
        mIsSafetyZone,
        mIsJoyPadCanAttack;

    static CurrentZoneInfo Rules => ConstDataMgr._currentZoneInfo;

    /// <summary>
    /// Takes the key of a language text, not the text itself.
    /// </summary>
    public static void Tell(string key) => GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, GetLanguageText(key));

    // ---- Creating the controls

    protected override void AwakeSelf() => Create_UIObj();

    public override void Create_UIObj()
    {
        // Creating the controls twice would attach a second press listener to each button.
        if (isCreatedOrSet())
            return;
        SetShowWndOnLoad(true);
        (mGoCorner, mGoCentre) = (GUtilCore.GetChild(Owner, "Corner/BOTTOM_RIGHT"), GUtilCore.GetChild(Owner, "Foot/BOTTOM_CENTER"));
        ChangePlatformUI();
        for (var i = 0; i < mSkillSlotList.Length; i++)
        {
            // A missing button is logged and skipped, so the others keep their numbers: without
            // skill_3, index 2 stays null and skill_4 still goes to index 3.
            var found = GUtilCore.TryGetChild<SkillSlotButton>(mGoCorner, $"skill_{i + 1}");
            if (found == null)
            {
                GLog.MustLog($"Null Slot : {i}");
                continue;
            }
            // Only the attack button, at index 0, is set up without a cooldown. OnUpdate therefore
            // starts its cooldown loop at index 1.
            found.InitSkillSlotButton(i + 1, bIsNoCoolTime: i == 0);
            mSkillSlotList[i] = found;
            ListenToPress(found, i + 1);
        }
        if (mSkillSlotList[0] != null)
        {
            mAttackBtnPos = mSkillSlotList[0].mOriginPos;
            mGoNormalAttackRot = GUtilCore.TryGetChild(mSkillSlotList[0].Owner, "spr_rot");
            mTwNormalAttackRot = mGoNormalAttackRot == null ? null : mGoNormalAttackRot.Get<TweenRotation>();
            if (mTwNormalAttackRot != null)
            {
                mTwNormalAttackRot.Enabled = false;
                mGoNormalAttackRot.SetActive(false);
            }
        }
        (mBtnJump, mBtnTargetChange, mBtnDialog) = (
            GUtilCore.GetChild(mGoCorner, "btn_jump"),
            GUtilCore.GetChild(mGoCorner, "btn_target"),
            GUtilCore.GetChild(mGoCorner, "btn_dialog")
        );
        GUtilCore.TrySetActive(mBtnJump, false);
        GUtilCore.TrySetActive(mBtnDialog, false);
        mTouchBlock = GUtilCore.TryGetChild<TouchArea>(mGoCorner, "touch_block");
        mSkillSlotEvade = GUtilCore.TryGetChild<SkillSlotButton>(mGoCorner, "skill_evade");
        if (mSkillSlotEvade != null)
        {
            // Evade is number 0, outside the list, and OnClick_Skill_Press and
            // OnClick_Skill_Release look it up by that number. It stays hidden until
            // RefreshJumpOrEvadeButtonVisible finds my hero ready to fight.
            mSkillSlotEvade.InitSkillSlotButton(0, bIsNoCoolTime: false);
            mSkillSlotEvade.SetOpenSkillSlot(true);
            mSkillSlotEvade.Owner.SetActive(false);
            ListenToPress(mSkillSlotEvade, 0);
        }
        CreateGroupControls();
        CreateFoot();
        foreach (var slot in mSkillSlotList)
            if (slot != null)
                slot.Owner.SetActive(false);
    }

    public void ChangePlatformUI()
    {
        if (mGoCorner != null && mGoCentre != null)
            mGoCentre.Transform.LocalPosition = new(0, 296, 0);
    }

    protected override void OnStarted()
    {
        Redraw.With(this, eRecord.Skills | eRecord.Zone, Refresh);
        Redraw.With(this, eRecord.Items | eRecord.Zone, RefreshPotions);
        // None is no battle layout, so the pad starts with its fighting buttons off. The Refresh
        // below then picks the real layout, if my hero exists already.
        SetAttackButtonType(eAttackBtnType.None, true);
        PotionItemUpdate();
        Refresh();
    }

    protected override void OnDestroySelf()
    {
        mSkillSlotList = [];
    }

    protected override void OnEnabled() => ForgetPresses();

    protected override void OnDisabled()
    {
        ForgetPresses();
        MyJoystickMgr.ClearSkillButtonPressed();
    }

    /// <summary>
    /// Clears held buttons whenever the window is switched on or off. If the window goes away under
    /// a finger, the release may not arrive, and the skill would go on counting as held.
    /// </summary>
    void ForgetPresses()
    {
        foreach (var slot in mSkillSlotList)
            if (slot != null)
                slot.mIsButtonPressed = false;
        if (mSkillSlotEvade != null)
            mSkillSlotEvade.mIsButtonPressed = false;
    }

    // ---- Layout

    /// <summary>Refreshes the whole pad for my hero's current state.</summary>
    public void Refresh()
    {
        // Stands before the check for my hero, so the group controls are refreshed even when there
        // is none yet.
        RefreshGroupControls();
        var me = GetCurrentPlayer();
        if (me == null)
            return;
        mIsSafetyZone = BattleInfoMgr.instance._isSafetyZone;
        mIsAutoMode = AutoPlayMgr.instance.IsAutoMode();
        // Transformation is checked first, then riding, then neither; the zone picks between the
        // two variants of each. A transformed hero in a safe zone gets SafeZone_BattleChangeform,
        // even if _isModelVehicle is set too.
        SetAttackButtonType(
            me._isChangeformMonsterOrNPC
                ? mIsSafetyZone
                    ? eAttackBtnType.SafeZone_BattleChangeform
                    : eAttackBtnType.BattleZone_BattleChangeform
                : me._isModelVehicle
                    ? mIsSafetyZone
                        ? eAttackBtnType.SafeZone_Mount
                        : eAttackBtnType.BattleZone_Mount
                    : mIsSafetyZone
                        ? eAttackBtnType.SafeZone_Attack
                        : eAttackBtnType.BattleZone_Attack,
            true
        );
        SetMountButtonToggle(me._isModelVehicle);
        RefreshUltimateRage();
        RefreshGoShop();
    }

    public void RefreshUltimateRage()
    {
        var index = UserDataMgr.myUserInfo._IsPCStyleServer
            ? ConstSkill.GetUltimateSkillSlotIndex()
            : ConstSkill.KEY_SKILL_ULTIMATE_UIBUTTON;
        // The unsigned comparison rejects negative indexes as well as those past the end: -1
        // becomes 4294967295, which is larger than any list length.
        if ((uint)index < (uint)mSkillSlotList.Length && mSkillSlotList[index] != null)
            mSkillSlotList[index].RefreshRageGauge();
    }

    public void SetAttackButtonType(eAttackBtnType attackBtnType, bool visible)
    {
        if (MainUIWnd.instance == null)
            return;
        // Only the three battle zone layouts count as fighting. None, Dialog and Jump are treated
        // like the safe zone ones: the attack, target and automatic battle buttons go and the
        // dialogue button comes.
        var fights =
            attackBtnType
            is eAttackBtnType.BattleZone_Attack
                or eAttackBtnType.BattleZone_Mount
                or eAttackBtnType.BattleZone_BattleChangeform;
        RefreshSkillSlotList();
        SetAttackButtonVisible(fights);
        SetDialogButtonVisible(!fights);
        SetTargetChangeButtonVisible(fights);
        MainUIWnd.instance.SetAutoBattleButtonVisible(fights);
        SetPotionButtonVisible(true);
        // Hidden only while transformed. It stays in the mount layouts, where the same button is
        // needed to get off again.
        SetMountButtonVisible(
            attackBtnType is not (eAttackBtnType.BattleZone_BattleChangeform or eAttackBtnType.SafeZone_BattleChangeform)
        );
        SetChangeformButtonVisible(true);
        SetGroupButtonVisible(fights);
    }

    /// <summary>Moves the skill buttons out from behind the attack button, or back behind it to hide them.</summary>
    public void SetAttackButtonVisible(bool shown)
    {
        if (GetCurrentPlayer() == null)
            return;
        if (mSkillSlotList[0] != null)
            mSkillSlotList[0].Owner.SetActive(shown);
        // Setting this to false also makes PollSkillSlots clear held and waiting presses on its
        // next run, so none of them fires when the pad comes back.
        mIsJoyPadCanAttack = shown;
        if (shown)
            RefreshSkillSlotList();
        if (mTouchBlock != null)
            mTouchBlock.Enabled = shown;
        // Each button, the attack button included, moves to the place with its own index, so both
        // position tables need an entry for every slot. When hiding, all of them go to
        // mAttackBtnPos and fade to 0.
        for (var i = 0; i < mSkillSlotList.Length; i++)
        {
            var slot = mSkillSlotList[i];
            if (slot == null)
                continue;
            Glide(
                slot.Owner,
                shown ? (UsesAutoPlaces ? POSITION_LIST_BATTLE_SKILL_AUTO : POSITION_LIST_BATTLE_SKILL_DEFAULT)[i] : mAttackBtnPos
            );
            Fade(slot.Owner, shown ? 1 : 0);
            // Faded-out skill buttons must not take clicks meant for the button that is now in their place.
            if (slot.mGoButton != null && slot.mGoButton.Get<TouchArea>().Is(out var touch))
                touch.Enabled = shown;
        }
    }

    public void SetDialogButtonVisible(bool shown) => GUtilCore.TrySetActive(mBtnDialog, shown);

    public void SetTargetChangeButtonVisible(bool shown) => GUtilCore.TrySetActive(mBtnTargetChange, shown);

    public void ShowDialogUI(bool toggle)
    {
        SetDialogButtonVisible(toggle);
        SetAttackButtonType(eAttackBtnType.Dialog, toggle);
    }

    // ---- Entering and leaving safe zones

    public void ApplyCurrentZoneInfo()
    {
        SetPotionButtonVisible(true);
        SetMountButtonVisible(true);
        SetChangeformButtonVisible(true);
    }

    public void OnEventEnterSafetyZone(string safetyName)
    {
        // Refreshes first, so the layout changes even when the zone has no name to show. An empty
        // text gives no message.
        Refresh();
        if (GetLanguageText(safetyName) is { Length: > 0 } name)
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.ZONE, name);
    }

    public void OnEventExitSafetyZone() => Refresh();

    // ---- Each frame

    protected override void OnUpdate()
    {
        // Cooldowns run before the check for my hero, so they go on counting down and finishing
        // while there is none.
        foreach (var wait in mCoolTimeSlotList)
            wait.UpdateTime();
        for (var i = 1; i < mSkillSlotList.Length; i++)
            if (mSkillSlotList[i] != null)
                mSkillSlotList[i].UpdateTime();
        if (mSkillSlotEvade != null)
            mSkillSlotEvade.UpdateTime();
        FollowCooling();
        var me = GetCurrentPlayer();
        if (me == null)
            return;
        PollSkillSlots();
        PollEvade();
        PollPad();
        // Automatic mode can change outside this window, so it is compared each frame. Refresh
        // stores the new value, so one change causes one refresh and not one per frame.
        if (mIsAutoMode != AutoPlayMgr.instance.IsAutoMode())
            Refresh();
    }

    void PollPad()
    {
        if (!GJoypadMapping.CanUseJoypadInput())
            return;
        // The pad's mount button reaches OnClick_Mount without a touch on the button, so it has to
        // check for itself that the button exists, is on screen and can be used. It acts on
        // release, so holding it down doesn't mount and dismount in turn.
        if (
            PlayerInput.IsFree
            && GJoypadMapping.IsJoyActBtn_Up(eJoyBtnAct.Mount)
            && !Riding.mIsReserveInputMount
            && mBtnMount != null
            && mBtnMount.Owner.ActiveInHierarchy
            && mBtnMount.Interactable
        )
            OnClick_Mount();
        if (Moment.Allows(eAllowed.MenuKeys) && GJoypadMapping.IsJoyActBtn_Up(eJoyBtnAct.Minimap))
            MainUIWnd.instance.OpenMenu(eMenuType.MiniMap);
    }

    public bool IsJoystickTouch() => MyJoystickMgr.instance._isJoystickMovePressed;

    // ---- Other buttons

    [Callable]
    public void OnClick_Jump()
    {
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().Jump();
    }

    [Callable]
    public void OnClick_Dialog() => DialogNPC(0);

    /// <summary>Continues an open dialogue. Otherwise walks to an NPC and talks to it; entity id 0 means the nearest one.</summary>
    public void DialogNPC(int entityId)
    {
        if (PopupDialog.IsOpen)
            PopupDialog.instance.OnClick_Next();
        else
            Nearby.DialogNPC(entityId);
    }

    [Callable]
    public void OnClick_ChangeTarget()
    {
        if (GetCurrentPlayer() != null)
            PlayerInput.NextTarget();
    }

    /// <summary>Rotates the ring around the attack button while my hero keeps attacking automatically.</summary>
    public void SetToggleNormalAttackRot(bool toggle)
    {
        // Asking for the state it already has changes nothing, so repeated calls don't disturb the
        // running rotation.
        if (mTwNormalAttackRot == null || mTwNormalAttackRot.Enabled == toggle)
            return;
        mTwNormalAttackRot.Enabled = toggle;
        mGoNormalAttackRot.SetActive(toggle);
    }
}
