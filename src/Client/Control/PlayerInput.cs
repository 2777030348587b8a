namespace Vandor.Client;

/// <summary>Component that reads the keys and the gamepad's buttons while my hero is in a zone.</summary>
[UpdateOrder(-95)]
public sealed class PlayerInput : Component
{
    const float TargetReach = 25,
        BiteReach = 5,
        EyeHeight = 1.5f;

    static bool _evades;

    /// <summary>Whether the dodge key is still held since a dialogue, which it has ended. It doesn't make the hero dodge then.</summary>
    bool _isOldPress;

    static void ResetStatics() => _evades = false;

    /// <summary>Whether keys and the gamepad's buttons make the hero act. Not while he is dead: he would act on them as soon as he is
    /// revived.</summary>
    public static bool IsFree => Moment.Allows(eAllowed.AutoKeys) && GetCurrentPlayer().IsAlive();

    protected override void OnUpdate()
    {
        if (GetCurrentPlayer() == null || !Globals.isEnteredZone)
            return;
        var evades = _evades;
        _evades = false;
        _isOldPress = (_isOldPress || !IsFree) && KeyboardShortCutManager.instance.GetKey(eShortcutType.Move_Evade);
        if (IsFree)
        {
            evades |= GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.SkillEvade);
            ReadPad();
            if (KeyboardShortCutManager.IsKeyboardPlay)
                ReadKeys(ref evades);
        }
        MyJoystickMgr.mSkillSlotEvadeButtonPressed = evades;
    }

    void ReadKeys(ref bool evades)
    {
        var keys = KeyboardShortCutManager.instance;
        for (var slot = 1; slot <= 8; slot++)
            if (keys.GetKeyDown(eShortcutType.Skill_0 + slot))
                UseSlot(slot);
        if (keys.GetKeyDown(eShortcutType.Skill_9))
            UseSlot(9);
        if (keys.GetKeyDown(eShortcutType.BasicAttack))
            UseSlot(1);
        evades |= !_isOldPress && keys.GetKey(eShortcutType.Move_Evade);
        if (keys.GetKeyDown(eShortcutType.Potion_HP))
            ItemActions.DrinkPotion(ePotionType.HP);
        if (keys.GetKeyDown(eShortcutType.Potion_MP))
            ItemActions.DrinkPotion(ePotionType.MP);
        if (keys.GetKeyDown(eShortcutType.SkillGroup_Left))
            SkillPad.ChangeGroup(-1);
        if (keys.GetKeyDown(eShortcutType.SkillGroup_Right))
            SkillPad.ChangeGroup(1);
        if (keys.GetKeyDown(eShortcutType.Talk))
            Nearby.Interact();
        if (keys.GetKeyDown(eShortcutType.Look_At_Target))
            NextTarget();
        if (keys.GetKeyDown(eShortcutType.Look_At_Front))
            Screen.ChangeView();
        if (keys.GetKeyDown(eShortcutType.Mount))
            Riding.Toggle();
        if (keys.GetKeyDown(eShortcutType.ChangeForm))
            Screen.ToggleShapes();
        if (keys.GetKeyDown(eShortcutType.Auto))
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AI_Play(!AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay(), false);
    }

    static void ReadPad()
    {
        // The skill buttons on the screen read the other buttons of the gamepad themselves.
        if (!GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00))
            return;
        // It also talks, if there is nobody to attack.
        if (
            BattleInfoMgr.instance._isSafetyZone
            || !AutoPlayMgr.instance.IsAutoMode(eAutoMode.RepeatNormalAttack) && Nearby.ComesBefore(SkillPad.NearestFoe)
        )
            Nearby.Interact();
        else
            UseSlot(1);
    }

    public static void UseSlot(int slot)
    {
        if (slot == SkillPad.Attack)
            SkillPad.ToggleNormalAttack();
        else if (!ConstSkill.IsRegistedSkill(slot, ConstSkill.GetCurrentSkillGroupNo()) && !GetCurrentPlayer()._isChangeformMonsterOrNPC)
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Skill_EmptySlot"));
        else
            MyJoystickMgr.SetSkillSlotButtonPressed(slot);
    }

    /// <summary>Called by the button on the screen. It sets a flag, since the button is released before the keys are read.</summary>
    public static void Evade() => _evades = true;

    public static void NextTarget()
    {
        var near = NetObjectMgr.instance.objectCaching.FindAll(entity =>
            GameUtilCore.IsMyAttackableEntity(entity, true) && IsInnerDistance(GetCurrentPlayer().Pos, entity.Pos, TargetReach)
        );
        if (near.Count == 0)
        {
            GameMsgCore.instance.Show_GameMsgText(GetLanguageText("UI_Pad_NoTarget"));
            return;
        }
        var (util, view) = (AutoPlayUtil.instance, ZoneCameraCore.instance);
        bool IsSeen(BaseEntity entity) =>
            view._currentCamera.WorldToViewport(entity.Pos) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 } && !IsBehindSomething(entity);
        // Enemies within reach come first, even if they are behind the hero, then visible ones, then the rest.
        (bool, float) Rank(BaseEntity entity) =>
            GetDistanceNoYSqr(GetCurrentPlayer().Pos, entity.Pos) is var away && away < BiteReach * BiteReach
                ? (false, away)
                : (!IsSeen(entity), away);
        near.Sort((a, b) => Rank(a).CompareTo(Rank(b)));
        var (before, next) = (util.GetFocusEntity(), near[(near.IndexOf(util.GetFocusEntity()) + 1) % near.Count]);
        util.SetAttackTargetEntity(next, eAutoTargetType.TouchFocus);
        // Turn the view to a target that isn't visible, or that was chosen again because it is the only one.
        if (next == before || !IsSeen(next))
            view.SetD3FocusMode(next);
    }

    /// <summary>Whether a wall or the ground is between the entity and my hero.</summary>
    static bool IsBehindSomething(BaseEntity entity)
    {
        var from = GetCurrentPlayerPos() + Vector3.UnitY * EyeHeight;
        var way = entity.Pos + Vector3.UnitY * EyeHeight - from;
        return way != default && Physics.Raycast(new Ray(from, Vector3.Normalize(way)), out _, way.Length(), GLayers.Mask_Solid);
    }
}

public enum eDevicePlatformType
{
    AndroidDevice,
    IPhoneDevice,
    PC,
}

public partial interface IScreen
{
    void ToggleShapes();

    /// <summary>Shows the present target; null for none.</summary>
    void ShowFocusEntityInfo(BaseEntity entity);

    /// <summary>Opens the menu with what the player can do with another hero; null closes it.</summary>
    void TargetContextMenuUI(BaseEntity entity);
    void CloseGestures();
    void MarkView(bool isHigh);

    /// <summary>Turns the camera to where my hero looks; in the view from above, shows or hides the buttons for its distance.</summary>
    void ChangeView();
}
