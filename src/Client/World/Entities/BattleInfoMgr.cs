/*
 * Holds what belongs to one level: my hero and pet, the spawn point, the safety flag, the parents
 * under which entities are sorted, and a log of placed NPCs. SetRPGCamera makes a hero mine, after
 * which other code reaches him through the static MyPlayer. The parents are created on the first
 * request through GetEntityObjectRoot, so callers needn't prepare the level. Auto play calls are
 * passed on to the buttons of AutoPlayMgr, and door triggers move the animator found below them.
 */
namespace Vandor.Client;

/// <summary>Record of an NPC in the level's placement: its ID there, its object ID, and whether it exists now.</summary>
public sealed class ClientSpawner
{
    public int DisposeCID { get; set; }
    public int CID { get; set; }
    public bool IsCreated { get; set; }
}

/// <summary>Manager of the present level: my hero in it, and one parent object for each kind of entity.</summary>
public sealed class BattleInfoMgr : MonoSingletonDestroyOnLoad<BattleInfoMgr>
{
    /// <summary>
    /// One slot for each value of eEntityObjectRoot, with the enum's number as index; Max gives the
    /// length.
    /// </summary>
    readonly SceneObject[] mEntityObjectRootList = new SceneObject[(int)eEntityObjectRoot.Max];

    /// <summary>Only for problem reports. Which NPCs are created is decided by the level's placement rows.</summary>
    public Dictionary<int, ClientSpawner> mClientSpawners { get; } = [];

    public void NoteSpawn(int disposeId, BaseEntity made)
    {
        // One record serves each placement ID for good. Passing null for the entity marks it as
        // gone with CID 0, and a later spawn at the same place reuses the record.
        if (!mClientSpawners.TryGetValue(disposeId, out var spawner))
            mClientSpawners.Add(disposeId, spawner = new() { DisposeCID = disposeId });
        (spawner.CID, spawner.IsCreated) = made == null ? (0, false) : ((int)made._objectId, true);
    }

    public BasePlayer mMyPlayer { get; private set; }
    public BasePet mMyPet { get; private set; }
    public SceneObject mLevelRoot { get; private set; }

    /// <summary>Whether my hero stands in a safety zone, where nobody can fight.</summary>
    public bool _isSafetyZone { get; set; }

    /// <summary>
    /// Null before the manager exists, so callers can ask at any time without creating it.
    /// </summary>
    public static BasePlayer MyPlayer => IsCreated() ? instance.mMyPlayer : null;
    /// <summary>
    /// Has no such check: it needs a current player and throws without one.
    /// </summary>
    public static BasePlayerController MyPlayerController => GetCurrentPlayer().MyPlayerController;
    public SceneObject LevelRoot => mLevelRoot;
    public bool IsHavePet => mMyPet != null;
    public bool IsSinglePlay => false;
    public Vector3 mPlayerSpawnPointPosition { get; private set; }
    public Quaternion mPlayerSpawnPointRotation { get; private set; } = Quaternion.Identity;

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    public void SetLevelRoot()
    {
        // Can be called repeatedly: it creates only what is missing, and entities under existing
        // parents stay where they are.
        if (mLevelRoot == null)
            mLevelRoot = new SceneObject("Level Root");
        for (var i = 0; i < mEntityObjectRootList.Length; i++)
            if (mEntityObjectRootList[i] == null)
                mEntityObjectRootList[i] = new SceneObject(((eEntityObjectRoot)i).ToString(), mLevelRoot.Transform);
    }

    public SceneObject GetEntityObjectRoot(eEntityObjectRoot root)
    {
        // Creates the whole set on first use. The argument must be a real kind, since Max lies
        // just past the end of the array.
        if (mLevelRoot == null)
            SetLevelRoot();
        return mEntityObjectRootList[(int)root];
    }

    public SceneObject PlayersRoot => GetEntityObjectRoot(eEntityObjectRoot.Players);
    public SceneObject MobRoot => GetEntityObjectRoot(eEntityObjectRoot.Monsters);
    public SceneObject NPCsRoot => GetEntityObjectRoot(eEntityObjectRoot.NPCs);
    public SceneObject PetsRoot => GetEntityObjectRoot(eEntityObjectRoot.Pets);
    public SceneObject VehicleRoot => GetEntityObjectRoot(eEntityObjectRoot.Vehicle);
    public SceneObject PropsRoot => GetEntityObjectRoot(eEntityObjectRoot.Props);
    public SceneObject DropItemRoot => GetEntityObjectRoot(eEntityObjectRoot.DropItem);
    public SceneObject GatherRoot => GetEntityObjectRoot(eEntityObjectRoot.Gather);
    public SceneObject NavBlockingVolumeRoot => GetEntityObjectRoot(eEntityObjectRoot.NavBlockingVolume);
    public SceneObject SafetyVolumeRoot => GetEntityObjectRoot(eEntityObjectRoot.SafetyVolume);
    public SceneObject TriggerRoot => GetEntityObjectRoot(eEntityObjectRoot.Trigger);
    public SceneObject QuestTriggerRoot => GetEntityObjectRoot(eEntityObjectRoot.QuestTrigger);
    public SceneObject EtcRoot => GetEntityObjectRoot(eEntityObjectRoot.Etc);

    public void SetMyPet(BasePet pet) => mMyPet = pet;

    /// <summary>
    /// Same effect as setting the property; the value is only stored here, and those who fight have
    /// to ask for it.
    /// </summary>
    public void SetSafetyZone(bool b) => _isSafetyZone = b;

    public void SetPlayerSpawnPosition(Vector3 pos, Quaternion rot) => (mPlayerSpawnPointPosition, mPlayerSpawnPointRotation) = (pos, rot);

    // ---- Auto play

    static AutoBtnMgr Buttons => AutoPlayMgr.IsCreated() ? AutoPlayMgr.instance._autoBtnMgr : null;

    public void SetAutoPlay(bool toggle, bool isQuestNotifyClick) => Buttons?.OnClick_AI_Play(toggle, isQuestNotifyClick);

    public void SetAutoBattle(bool toggle) => Buttons?.SetAutoBattleButtonToggle(toggle);

    public bool IsAuto() => Buttons is { } buttons && buttons.IsAuto();

    public bool IsAutoBattle() => Buttons is { } buttons && buttons.IsAutoBattle();

    public bool IsAutoPlay() => Buttons is { } buttons && buttons.IsAutoPlay();

    /// <summary>Sets my hero, whom the camera follows.</summary>
    public void SetRPGCamera(BasePlayer player)
    {
        mMyPlayer = player;
        // A focus chosen for the former hero must not carry over to the new one.
        AutoPlayUtil.instance.ClearFocusEntity();
    }

    // ---- Methods that triggers in a level call by name. A door is a child of its trigger.

    public static void OpenDoorTrigger(BoxCollider myCollider, Collider other, int triggerID, CustomTrigger.eTriggerState eState) =>
        MoveDoor(myCollider, "Open");

    public static void CloseDoorTrigger(BoxCollider myCollider, Collider other, int triggerID, CustomTrigger.eTriggerState eState) =>
        MoveDoor(myCollider, "Close");

    static void MoveDoor(BoxCollider trigger, string state)
    {
        // A trigger without an animator below it is ignored. The state name must exist in the
        // door's animator; the change blends over 0.2.
        if (trigger.GetInChildren<Animator>().Is(out var door))
            door.CrossFade(state, 0.2f);
    }

    // Empty, since the server spawns the monsters and force fields.
    public static void EnemySpawnTrigger(BoxCollider myCollider, Collider other, int triggerID, CustomTrigger.eTriggerState eState) { }

    public static void ForceFieldTrigger(BoxCollider myCollider, Collider other, int triggerID, CustomTrigger.eTriggerState eState) { }
}

/// <summary>
/// The names become the names of the parent objects, and the numbers index their array, so new
/// kinds belong before Max and values must stay gapless from 0.
/// </summary>
public enum eEntityObjectRoot
{
    Players,
    Monsters,
    NPCs,
    Pets,
    Vehicle,
    Props,
    DropItem,
    Gather,
    NavBlockingVolume,
    SafetyVolume,
    Trigger,
    QuestTrigger,
    Etc,
    Max,
}
