namespace Vandor.Client;

/// <summary>Keys and mouse, as desktop players expect them.</summary>
[UpdateOrder(-100)]
public sealed class PlayerInput : Component
{
    const float ClickReach = 200;

    // Beside the keys that the player may choose.
    static readonly (Key Key, Vector2 Way)[] Arrows = [(Key.Up, new(0, 1)), (Key.Down, new(0, -1)), (Key.Left, new(-1, 0)), (Key.Right, new(1, 0))];

    bool _walked;

    static BasePlayerController Controller => NetObjectMgr.MyPlayer == null ? null : NetObjectMgr.MyPlayer.Get<BasePlayerController>();

    protected override void OnUpdate()
    {
        var me = Controller;
        if (me == null || !Globals.isEnteredZone) return;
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
        if (way.LengthSquared() > 0)
        {
            AutoPlayMgr.Touched();
            me.SetHeading(Relative(way));
            _walked = true;
        }
        else if (_walked) { me.SetHeading(default); _walked = false; }
        if (!ConstUtil.IsAbleKeyboardInput() || PopupDialog.IsOpen) return;
        ReadPad();
        if (!listens) return;
        for (var slot = 1; slot <= 8; slot++) if (keys.GetKeyDown(eShortcutType.Skill_0 + slot)) UseSlot(slot);
        if (Input.Down(Key.Alpha9)) UseSlot(9);
        if (keys.GetKeyDown(eShortcutType.BasicAttack)) Strike(me);
        if (keys.GetKeyDown(eShortcutType.Move_Evade)) Evade();
        // There is one group of skills, so the keys that would change it are for drinking.
        if (keys.GetKeyDown(eShortcutType.Potion_HP) || keys.GetKeyDown(eShortcutType.SkillGroup_Left)) ItemActions.DrinkPotion(ePotionType.HP);
        if (keys.GetKeyDown(eShortcutType.Potion_MP) || keys.GetKeyDown(eShortcutType.SkillGroup_Right)) ItemActions.DrinkPotion(ePotionType.MP);
        if (keys.GetKeyDown(eShortcutType.Talk)) QuestMgr.Interact();
        if (keys.GetKeyDown(eShortcutType.Look_At_Target)) NextTarget(me);
        if (keys.GetKeyDown(eShortcutType.Look_At_Front) && ZoneCameraMgr.instance != null) ZoneCameraMgr.instance.Settle();
        if (Input.Down(Key.G)) AutoPlayMgr.Toggle();
    }

    static void ReadPad()
    {
        if (!GJoypadMapping.CanUseJoypadInput()) return;
        for (var slot = 1; slot <= 5; slot++) if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00 + slot)) UseSlot(slot);
        if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.SkillEvade)) Evade();
        if (GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00)) QuestMgr.Interact();
    }

    public static void UseSlot(int slot)
    {
        var me = Controller;
        var skillId = ConstSkill.GetRegistedSkillId(slot, ConstSkill.GetCurrentSkillGroupNo());
        if (me == null || skillId <= 0) return;
        if (skillId == me.BasicAttack) Strike(me);
        else me.CastSkill(skillId);
    }

    static void Strike(BasePlayerController me) => me.Attack(me.Target != null && !me.Target.IsDead ? me.Target : me.FindFoe(18));

    public static void Evade()
    {
        var me = Controller;
        if (me != null) me.CastSkill(ConstSkill._skillInfoMgr._evadeSkillId);
    }

    static void NextTarget(BasePlayerController me)
    {
        var near = NetObjectMgr.instance.Foes.Where(entity => ConstUtil.IsInnerDistance(me.Player.Pos, entity.Pos, 25)).OrderBy(entity => ConstUtil.GetDistanceNoY(me.Player.Pos, entity.Pos)).ToList();
        if (near.Count > 0) me.SetTarget(near[(near.IndexOf(me.Target as BaseNPC) + 1) % near.Count]);
    }

    // Forward is where the camera looks.
    static Vector3 Relative(Vector2 way)
    {
        var yaw = ZoneCameraMgr.Yaw * MathF.PI / 180;
        var (sin, cos) = (MathF.Sin(yaw), MathF.Cos(yaw));
        return Vector3.Normalize(new Vector3(way.X * cos + way.Y * sin, 0, way.Y * cos - way.X * sin));
    }

    /// <summary>A click on the world that no drag has made into a turn of the camera.</summary>
    public static void ClickWorld()
    {
        var (me, camera) = (Controller, Camera.Main);
        if (me == null || camera == null || !Globals.isEnteredZone) return;
        var ray = camera.ScreenToRay(Input.Mouse);
        AutoPlayMgr.Touched();
        var person = Physics.Raycast(ray, out var body, ClickReach, 1 << Layers.Player) ? body.Collider.Owner.Get<BaseEntity>() : null;
        TargetContextMenu.SetActiveContextMenu(person);
        if (person != null && person != NetObjectMgr.MyPlayer) return;
        if (Physics.Raycast(ray, out var hit, ClickReach, 1 << Layers.Mob | 1 << Layers.NPC | 1 << Layers.Terrain) is false) return;
        var entity = hit.Collider.Owner.Get<BaseEntity>();
        if (entity.Is(out BaseNPC foe) && foe.IsMonster && !foe.IsDead)
        {
            if (KeyboardShortCutManager.instance.PCControlType == ePCControlType.Normal) me.Attack(foe);
            return;
        }
        if (entity != null && QuestMgr.Approach(entity)) return;
        me.CancelOrders();
        me.MoveTo(hit.Point);
        EntityEffect.Play("vfx_common|click", hit.Point);
    }
}
