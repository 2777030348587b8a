namespace Vandor.Client;

/// <summary>Keys and mouse, as desktop players expect them.</summary>
[UpdateOrder(-100)]
public sealed class PlayerInput : Component
{
    const float ClickReach = 200, TargetReach = 25;

    // Beside the keys that the player may choose.
    static readonly (Key Key, Vector2 Way)[] Arrows = [(Key.Up, new(0, 1)), (Key.Down, new(0, -1)), (Key.Left, new(-1, 0)), (Key.Right, new(1, 0))];

    static BasePlayer Me => ConstUtil.GetCurrentPlayer();

    protected override void OnUpdate()
    {
        if (Me == null || !Globals.isEnteredZone) return;
        var keys = KeyboardShortCutManager.instance;
        var listens = KeyboardShortCutManager.IsKeyboardPlay && ConstUtil.IsAbleKeyboardInput();
        var way = Vector2.Zero;
        if (listens)
        {
            way = new Vector2(keys.GetAxis(isHorizontal: true), keys.GetAxis(isHorizontal: false));
            foreach (var (key, direction) in Arrows) if (Input.Held(key)) way += direction;
        }
        // What covers the world stops the pad too.
        if (way == Vector2.Zero && ConstUtil.IsAbleKeyboardInput()) way = new Vector2(Input.Axis("Horizontal"), Input.Axis("Vertical"));
        MyJoystickMgr.SetJoystickMoveValue(way);
        if (!ConstUtil.IsAbleKeyboardInput() || PopupDialog.IsOpen) return;
        ReadPad();
        if (!listens) return;
        for (var slot = 1; slot <= 8; slot++) if (keys.GetKeyDown(eShortcutType.Skill_0 + slot)) UseSlot(slot);
        if (Input.Down(Key.Alpha9)) UseSlot(9);
        if (keys.GetKeyDown(eShortcutType.BasicAttack)) UseSlot(1);
        MyJoystickMgr.mSkillSlotEvadeButtonPressed = keys.GetKey(eShortcutType.Move_Evade);
        // There is one group of skills, so the keys that would change it are for drinking.
        if (keys.GetKeyDown(eShortcutType.Potion_HP) || keys.GetKeyDown(eShortcutType.SkillGroup_Left)) ItemActions.DrinkPotion(ePotionType.HP);
        if (keys.GetKeyDown(eShortcutType.Potion_MP) || keys.GetKeyDown(eShortcutType.SkillGroup_Right)) ItemActions.DrinkPotion(ePotionType.MP);
        if (keys.GetKeyDown(eShortcutType.Talk)) QuestMgr.Interact();
        if (keys.GetKeyDown(eShortcutType.Look_At_Target)) NextTarget();
        if (keys.GetKeyDown(eShortcutType.Look_At_Front) && ZoneCameraMgr.instance != null) ZoneCameraMgr.instance.Settle();
        if (keys.GetKeyDown(eShortcutType.Mount) || Input.Down(Key.V)) BattleUIWnd.instance.OnClick_Mount();
        if (keys.GetKeyDown(eShortcutType.ChangeForm) || Input.Down(Key.C)) BattleUIWnd.instance.OnClick_Changeform();
        if (Input.Down(Key.G)) QuestMgr.ToggleAuto();
    }

    static void ReadPad()
    {
        if (!GJoypadMapping.CanUseJoypadInput()) return;
        for (var slot = 1; slot <= 5; slot++) if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00 + slot)) UseSlot(slot);
        if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.SkillEvade)) Evade();
        if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Mount)) BattleUIWnd.instance.OnClick_Mount();
        if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00)) QuestMgr.Interact();
    }

    public static void UseSlot(int slot)
    {
        if (slot == 1 && Strikeable().Is(out var target)) AutoPlayMgr.instance.SetRepeatNormalAttackMode(BattleUIWnd.instance.GetSkillIdFromSkillSlotList(1), target);
        else MyJoystickMgr.SetSkillSlotButtonPressed(slot);
    }

    static BaseEntity Strikeable() => AutoPlayUtil.instance.GetFocusEntityAttackable() is var focus && focus != null ? focus : AutoPlayUtil.instance.SearchAttackTargetEntity(null);

    public static void Evade() => MyJoystickMgr.mSkillSlotEvadeButtonPressed = true;

    static void NextTarget()
    {
        var near = NetObjectMgr.instance.objectCaching.FindAll(entity => GameUtilCore.IsMyAttackableEntity(entity, true) && ConstUtil.IsInnerDistance(Me.Pos, entity.Pos, TargetReach));
        if (near.Count == 0) return;
        near.Sort((a, b) => ConstUtil.GetDistanceNoYSqr(Me.Pos, a.Pos).CompareTo(ConstUtil.GetDistanceNoYSqr(Me.Pos, b.Pos)));
        AutoPlayUtil.instance.SetFocusTargetEntity(near[(near.IndexOf(AutoPlayUtil.instance.GetFocusEntity()) + 1) % near.Count], eAutoTargetType.TouchFocus);
    }

    /// <summary>A click on the world that no drag has made into a turn of the camera.</summary>
    public static void ClickWorld()
    {
        var camera = Camera.Main;
        if (Me == null || Me.IsDead() || camera == null || !Globals.isEnteredZone) return;
        var ray = camera.ScreenToRay(Input.Mouse);
        var person = Physics.Raycast(ray, out var body, ClickReach, GLayers.Mask_Player) ? body.Collider.Owner.Get<BaseEntity>() : null;
        TargetContextMenu.SetActiveContextMenu(person);
        if (person != null && person != Me) return;
        if (!Physics.Raycast(ray, out var hit, ClickReach, GLayers.Mask_Mob | GLayers.Mask_NPC | GLayers.Mask_Terrain)) return;
        var entity = hit.Collider.Owner.Get<BaseEntity>();
        if (GameUtilCore.IsMyAttackableEntity(entity, true))
        {
            AutoPlayUtil.instance.SetFocusTargetEntity(entity, eAutoTargetType.TouchFocus);
            if (KeyboardShortCutManager.instance.PCControlType == ePCControlType.Normal) AutoPlayMgr.instance.SetRepeatNormalAttackMode(BattleUIWnd.instance.GetSkillIdFromSkillSlotList(1), entity);
            return;
        }
        if (entity != null && QuestMgr.Approach(entity)) return;
        AutoPlayMgr.instance.SetJourneyModeByTouch(eAutoCommandType.Move, ConstUtil.GetCurrentZoneID(), 0, hit.Point, hit.Normal);
    }
}
