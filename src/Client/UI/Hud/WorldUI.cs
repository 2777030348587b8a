/*
 * Draws plates over nearby entities and flying numbers for hits and heals, by placing interface
 * objects at projected world points. In each late update Show decides for the entities of the
 * network and local lists whether they need a plate, then the hidden plates go to a spare stack
 * and MoveNumbers advances the numbers. ShowNumber only adds a number through the static instance,
 * and a later update places it. Both kinds of object move between a collection in use and a stack
 * of spares, and must never be in both.
 */
namespace Vandor.Client;

/// <summary>What hangs in the air over the zone: names, health, quest marks and the numbers of hits. Plates are reused; only who is near has one.</summary>
public sealed class WorldUI : Component
{
    static readonly Color ErrandColor = new(0.62f, 0.85f, 1);
    /// <summary>
    /// Reach and BossReach are distances from my hero, Rise is in interface units, and NumberTime
    /// is a number's whole life on Clock.Time.
    /// </summary>
    const float Reach = 34, BossReach = 60, Rise = 70, NumberTime = 0.85f;

    /// <summary>
    /// Finds the children once, so that Show needn't look them up by name each frame; the prefab
    /// must use these names. Level and MyLevel are the levels the text was made for, and a change
    /// in either makes Show dress the plate again.
    /// </summary>
    sealed class Plate(SceneObject root)
    {
        public readonly SceneObject Root = root, Health = root.Find("gauge"), Mark = root.Find("spr_quest"), Aim = root.Find("spr_target");
        public readonly Label Name = root.Find("txt_name").Get<Label>(), Title = root.Find("txt_title").Get<Label>();
        public readonly ProgressBar Bar = root.Find("gauge").Get<ProgressBar>();
        public int Level = -1, MyLevel = -1;
    }

    sealed class Number(SceneObject root)
    {
        public readonly SceneObject Root = root;
        public readonly Label Text = root.Get<Label>();
        public Vector3 Place;
        public float Since, Side, Size = 1;
    }

    public SceneObject plate, number;

    readonly Dictionary<BaseEntity, Plate> _plates = [];
    readonly Stack<Plate> _sparePlates = new();
    readonly List<Number> _numbers = [];
    readonly Stack<Number> _spareNumbers = new();
    /// <summary>
    /// Filled while walking over _plates, so that the removal comes after the walk; empty again at
    /// the end of each pass.
    /// </summary>
    readonly List<BaseEntity> _gone = [];

    public static WorldUI instance { get; private set; }
    static void ResetStatics() => instance = null;
    protected override void OnCreated() => instance = this;

    protected override void OnLateUpdate()
    {
        var camera = Camera.Main;
        if (camera == null || ConstUtil.GetCurrentPlayer() == null) return;
        var target = AutoPlayUtil.instance.GetFocusEntity();
        foreach (var entity in NetObjectMgr.instance.objectCaching) Show(entity, camera, target);
        foreach (var entity in LocalObjectMgr.instance._allEntityGroup) Show(entity, camera, target);
        // Show has just switched off the roots of entities that are dead, too far or out of view,
        // so an inactive root frees the plate within the same frame.
        foreach (var (entity, plate) in _plates)
            if (entity == null || entity.Destroyed || !plate.Root.Active) _gone.Add(entity);
        foreach (var entity in _gone) if (_plates.Remove(entity, out var spare)) { spare.Root.SetActive(false); _sparePlates.Push(spare); }
        _gone.Clear();
        MoveNumbers(camera);
    }

    /// <summary>A point of the world in the interface's units; false when it isn't in view.</summary>
    static bool Project(Camera camera, Vector3 point, out Vector3 place)
    {
        // The viewport runs from 0 to 1 with the middle at 0.5, while the interface has its zero
        // in the middle: at a width of 1920, X 0.75 gives 480. The test below allows a tenth of
        // the screen beyond each edge, so a plate doesn't vanish while part of it can still be
        // seen.
        var seen = camera.WorldToViewport(point);
        place = new(MathF.Round((seen.X - 0.5f) * UIRoot.WidthNow), MathF.Round((seen.Y - 0.5f) * UIRoot.Height), 0);
        return seen.Z > 0.5f && seen.X is > -0.1f and < 1.1f && seen.Y is > -0.1f and < 1.1f;
    }

    void Show(BaseEntity entity, Camera camera, BaseEntity target)
    {
        if (entity == null) return;
        var isMe = entity == ConstUtil.GetCurrentPlayer();
        var reach = entity.Is(out BaseAIEntity boss) && boss._monsterGrade >= (int)eMonsterGradeType.Boss ? BossReach : Reach;
        // With the name setting off, player characters lose the whole plate, health bar included;
        // monsters and NPCs keep theirs.
        var wanted = !entity.IsDead() && !(entity.Is(out BasePlayer other) && other.mIsOptionShowOffEntity) && (SettingUIOptions._displayNickName || entity._netObjectInfo._objectType is not (eNetObjectType.MyPlayerCharacter or eNetObjectType.OtherPlayerCharacter)) && ConstUtil.IsInnerDistance(entity.Pos, ConstUtil.GetCurrentPlayer().Pos, reach);
        var place = Vector3.Zero;
        wanted = wanted && Project(camera, entity.HeadPos, out place);
        if (!_plates.TryGetValue(entity, out var plate))
        {
            if (!wanted) return;
            plate = _sparePlates.TryPop(out var spare) ? spare : new Plate(GUtilCore.NewPrefabGameObj(this.plate, Owner, "EntityHUD"));
            _plates.Add(entity, plate);
            // A reused plate still carries another entity's text, and its stored levels may match
            // by chance, so it is dressed here without relying on the level check below.
            Dress(plate, entity);
        }
        plate.Root.SetActive(wanted);
        if (!wanted) return;
        plate.Root.Transform.LocalPosition = place;
        var isMonster = entity._entityType == eEntityType.Monster;
        if (plate.Level != entity._netObjectInfo._level || plate.MyLevel != ConstUtil.GetCurrentLevel()) Dress(plate, entity);
        var body = entity as BaseAIEntity;
        // Unhurt monsters and players show a bar only while they are the target; my own hero has
        // none here.
        var hurt = body != null && !isMe && (isMonster || entity is BasePlayer) && (body._hpCur < body._hpMax || body == target);
        plate.Health.SetActive(hurt);
        // 30 of 120 gives 0.25; a maximum of 0 is taken as 1 to avoid dividing by zero.
        if (hurt) plate.Bar.Value = (float)body._hpCur / Math.Max(1, body._hpMax);
        plate.Aim.SetActive(body != null && body == target);
        var mark = isMonster ? null : ConstQuest.GetQuestMark(entity._entityId);
        plate.Mark.SetActive(mark is { IsEmpty: false });
        if (mark is { IsEmpty: false }) plate.Mark.Get<Sprite>().Color = mark.IsMain ? Color.White : ErrandColor;
    }

    static void Dress(Plate plate, BaseEntity entity)
    {
        (plate.Level, plate.MyLevel) = (entity._netObjectInfo._level, ConstUtil.GetCurrentLevel());
        plate.Name.Text = entity._entityType == eEntityType.Monster ? $"{ConstUtil.StringFormatKey("UI_Char_Level", plate.Level)} {entity._objectName}" : entity._objectName;
        plate.Name.Color = entity switch
        {
            BasePlayer player when player._isMyAvatar => new(0.72f, 1, 0.62f),
            BasePlayer => new(0.72f, 0.88f, 1),
            BaseNPC { _entityType: eEntityType.Monster } foe => ColorOf(foe),
            _ => new(1, 0.9f, 0.6f),
        };
        var title = entity._entityData?.Title ?? "";
        plate.Title.Text = title.Length > 0 ? ConstUtil.GetLanguageText(title) : "";
    }

    // How dangerous it looks from my level.
    static Color ColorOf(BaseNPC foe)
    {
        var ahead = foe._netObjectInfo._level - ConstUtil.GetCurrentLevel();
        // The higher step must be tested first. At my level 20, a foe of 24 is red, 22 or 23
        // orange, 16 to 21 nearly white, and 15 or less grey.
        return ahead >= 4 ? new(1, 0.45f, 0.38f) : ahead >= 2 ? new(1, 0.72f, 0.4f) : ahead <= -5 ? new(0.75f, 0.75f, 0.75f) : new(1, 0.95f, 0.88f);
    }

    // ---- Numbers

    /// <summary>My own blows are bright, what I suffer is red.</summary>
    public static void ShowNumber(BaseEntity who, eDamageHUDType type, int amount)
    {
        if (instance == null) return;
        // The order of the cases matters: healing and misses keep their own look on my hero too,
        // while a critical hit on my hero is caught by the avatar case and stays red at normal
        // size.
        var (text, color, size) = type switch
        {
            eDamageHUDType.Hp => ($"+{amount}", new Color(0.55f, 1, 0.55f), 1f),
            eDamageHUDType.Mp => ($"+{amount}", new Color(0.5f, 0.72f, 1), 1f),
            eDamageHUDType.Miss or eDamageHUDType.PKDefense => (ConstUtil.GetLanguageText("UI_HUD_Miss"), new Color(0.8f, 0.85f, 0.9f), 0.85f),
            _ when who._isMyAvatar => (amount.ToString(), new Color(1, 0.4f, 0.35f), 1f),
            eDamageHUDType.Critical => (amount.ToString(), new Color(1, 0.78f, 0.2f), 1.5f),
            _ => (amount.ToString(), new Color(1, 1, 0.94f), 1.05f),
        };
        instance.Throw(who.HeadPos, text, color, size);
    }

    void Throw(Vector3 place, string text, Color color, float size)
    {
        var number = _spareNumbers.TryPop(out var spare) ? spare : new Number(GUtilCore.NewPrefabGameObj(this.number, Owner, "DamageHUD"));
        (number.Place, number.Since, number.Side, number.Size) = (place, Clock.Time, Dice.Range(-34f, 34f), size);
        number.Text.Text = text;
        number.Text.Color = color;
        number.Root.SetActive(true);
        _numbers.Add(number);
    }

    void MoveNumbers(Camera camera)
    {
        // Runs backwards because RemoveAt shifts the later entries down.
        for (var i = _numbers.Count - 1; i >= 0; i--)
        {
            var number = _numbers[i];
            var t = (Clock.Time - number.Since) / NumberTime;
            // A number that leaves the view is given up for good, even if its time isn't over.
            if (t >= 1 || !Project(camera, number.Place, out var place))
            {
                number.Root.SetActive(false);
                _numbers.RemoveAt(i);
                _spareNumbers.Push(number);
                continue;
            }
            // Up at once, then slower; it pops in large and fades at the end.
            number.Root.Transform.LocalPosition = place + new Vector3(number.Side * t, Rise * (1 - (1 - t) * (1 - t)), 0);
            // The scale starts at 1.7 and reaches about 1 at t 0.12 (1.7 - 0.696), so the change
            // to the fixed size shows no jump.
            number.Root.Transform.LocalScale = new Vector3(number.Size * (t < 0.12f ? 1.7f - t * 5.8f : 1));
            // Alpha is 1 at t 0.65, 0.5 at 0.825 and near 0 at the end; the other branch restores
            // a reused number that had faded out.
            number.Text.Alpha = t > 0.65f ? (1 - t) / 0.35f : 1;
        }
    }
}
