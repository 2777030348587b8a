namespace Vandor.Client;

// Test scene without a server, for trying out models and windows: ./play --scene LocalTestPlayScene

public sealed class Slayer : DevPlayer
{
    protected override BasePlayerController AddPlayerController() => Owner.GetOrAdd<SlayerController>();
}

public sealed class Berserker : DevPlayer
{
    protected override BasePlayerController AddPlayerController() => Owner.GetOrAdd<BerserkerController>();
}

public sealed class SlayerController : DevPlayerController;

public sealed class BerserkerController : DevPlayerController;

public sealed class LocalTestPlayScene : Component;

/// <summary>Marks objects that exist only in the test scene.</summary>
public sealed class TestObj : Component;

/// <summary>Loads the level of the test scene and raises an event when it is ready.</summary>
public sealed class LocalTestPlay : Component
{
    public SceneObject Level;
    public Transform PlayerSpawnPoint;
    public Color CameraBGColor = Color.Black;
    public float CameraFarClipPlane = 1000;

    public delegate void LoadComplete();

    public event LoadComplete onLoadLevelComplete;

    protected override void OnCreated()
    {
        Globals.NetworkMode = false;
        GExcelTableMgr.LoadAllDataTableImmediately();
        Objects.Copy(Level);
        if (Camera.Main.Is(out var camera))
            (camera.Background, camera.Far) = (CameraBGColor, CameraFarClipPlane);
    }

    protected override void OnStarted() => onLoadLevelComplete?.Invoke();
}

/// <summary>Entity in the test scene. Does what the server does elsewhere: places the entity and starts its attacks.</summary>
public sealed class LocalBody : Component
{
    const float FirstStrike = 2;
    static long s_objectId;

    static void ResetStatics() => s_objectId = 0;

    public int Entity = 1,
        Skill;

    /// <summary>Seconds between attacks. If 0, the entity attacks only on a key press.</summary>
    public float Every;

    public BaseAIEntity Body { get; private set; }

    protected override void OnCreated() => SceneObject.FindAny<LocalTestPlay>().onLoadLevelComplete += Appear;

    void Appear()
    {
        var row = GExcelTableMgr.EntityTable.TryGetData(Entity);
        var place = new OBJECT_SYNC_INFO { object_id = ++s_objectId, coordinate_info = Convert_CoordinateInfo(Transform.Position) };
        if (row.EntityType == (int)eEntityType.PlayerCharacter)
        {
            var body = GameUtilCore.SpawnInstantEntity(row, eEntityObjectRoot.Players);
            GUtilCore.SetLayer(body, GLayers.Player);
            BasePlayer hero = Entity == (int)ePlayerClassId.Slayer ? body.Add<Slayer>() : body.Add<Berserker>();
            hero.RecvNtf_SyncInfoOtherPlayer(
                new()
                {
                    object_sync_info = place,
                    char_essential_info = new()
                    {
                        char_id = s_objectId,
                        class_id = Entity,
                        name = GetLanguageText(row.Name),
                    },
                    stat_info =
                    {
                        new() { stat_type = STAT_TYPE.MoveSpeed, value = GExcelTableMgr.ClassTable.TryGetData(Entity).MoveSpeed },
                    },
                },
                eNetSyncType.Visible
            );
            Body = hero;
        }
        else
        {
            var body = GameUtilCore.SpawnInstantEntity(row, eEntityObjectRoot.Monsters);
            GUtilCore.SetLayer(body, GLayers.Mob);
            Body = GExcelTableMgr.EntityMonsterTable.TryGetData(Entity) is { MonsterGradeType: >= 4 }
                ? body.Add<BossMob>()
                : body.Add<NormalMob>();
            Body.RecvNtf_SyncInfoMonster(new() { object_sync_info = place, monster_id = Entity }, eNetSyncType.Visible);
        }
        Body.Rotation = Transform.Rotation;
        LocalObjectMgr.instance.AddEntity(Body);
        if (Every > 0)
            Repeat(() => Strike(Skill), FirstStrike, Every);
    }

    public void Strike(int skillId) => Body.RecvNtf_SkillCast(skillId, 0, Body.Forward, default, null, 0);
}

/// <summary>Keyboard control for the test scene: WASD moves a hero, 1 to 6 use skills, Tab selects the next hero.</summary>
public sealed class LocalHand : Component
{
    const float Step = 1.5f,
        Flicker = 0.3f;
    static readonly (Key Key, Vector3 Way)[] Ways =
    [
        (Key.W, Vector3.UnitZ),
        (Key.S, -Vector3.UnitZ),
        (Key.A, -Vector3.UnitX),
        (Key.D, Vector3.UnitX),
    ];

    /// <summary>Light that colours the heroes near it.</summary>
    public SceneObject torch;
    LocalBody[] _heroes = [];
    int _chosen;

    protected override void OnStarted()
    {
        _heroes = [.. SceneObject.FindLoaded<LocalBody>().Where(static one => !one.Owner.IsTemplate && one.Entity <= 4)];
        Repeat(Light, Flicker, Flicker);
    }

    /// <summary>A light checks only once which heroes are near. So reset all heroes and switch the light off and on again.</summary>
    void Light()
    {
        foreach (var hero in _heroes)
            hero.Body.MatShader_InitFakeLight();
        torch.SetActive(false);
        torch.SetActive(true);
    }

    protected override void OnUpdate()
    {
        if (Input.Down(Key.Tab))
            _chosen++;
        if (_heroes.Length == 0)
            return;
        var held = _heroes[_chosen % _heroes.Length];
        var hero = held.Body;
        var way = Vector3.Zero;
        foreach (var (key, to) in Ways)
            if (Input.Held(key))
                way += to;
        if (way != Vector3.Zero)
            hero.RecvNtf_MoveToGoalPos(MOVE_MODE.MOVE_RUN, hero.Pos, hero.Pos + Vector3.Normalize(way) * Step, 0);
        for (var skill = 1; skill <= 6; skill++)
            if (Input.Down(Key.Alpha0 + skill))
                held.Strike(held.Entity * 100 + skill);
    }
}

/// <summary>Empty replacement for the main window, because other code requires one.</summary>
public sealed class LocalTestMainUI : MainUIWnd
{
    public override void Create_UIObj()
    {
        if (!isCreatedOrSet())
            SetShowWndOnLoad(true);
    }

    protected override void OnStarted() { }

    protected override void OnUpdate() { }
}

/// <summary>Empty replacement for the skill buttons.</summary>
public sealed class LocalCombatInput : BattleUIWnd
{
    public override void Create_UIObj() { }

    protected override void OnStarted() { }

    protected override void OnUpdate() { }
}
