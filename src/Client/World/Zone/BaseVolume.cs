/*
 * Provides the box volumes of a level and turns contact with them into events. BaseVolume keeps
 * its owner and transform on creation, so subclasses that override OnCreated call the base first.
 * CustomTrigger attaches the BattleInfoMgr handler that fits its type and passes on contacts of
 * objects tagged as player. Its types other than ForceField switch their collider off on the first
 * entry and stay silent until TriggerActive is set again. RoundVolume only holds data and fits its
 * collider to its size.
 */
namespace Vandor.Client;

/// <summary>Base of the boxes in a level that do something, such as blocking the way or raising events.</summary>
public class BaseVolume : Component
{
    /// <summary>Colour of the volume when gizmos are drawn, for authors of levels.</summary>
    public Color volumeColor = new(0, 1, 0, 0.25f);
    public BoxCollider boxCollider;

    /// <summary>
    /// Size of the box that the gizmos draw. AddBoxCollider doesn't apply it to the collider.
    /// </summary>
    protected virtual Vector3 Extent => Vector3.One;

    public SceneObject myObject { get; private set; }
    public Transform myTransform { get; private set; }

    protected override void OnCreated() => (myObject, myTransform) = (Owner, Transform);

    protected override void OnDrawGizmos()
    {
        Gizmos.Color = volumeColor;
        Gizmos.DrawCube(default, Extent);
        Gizmos.Color = volumeColor with { A = 1 };
        Gizmos.DrawWireCube(default, Extent);
    }

    /// <summary>
    /// The time isn't clamped: from 2 to 6, a time of 0.5 gives 4 and a time of 1.5 gives 8.
    /// </summary>
    public static float Lerp(float startValue, float endValue, float time) => (endValue - startValue) * time + startValue;

    /// <summary>
    /// The argument applies only to a collider that is created here; one that the object already
    /// has keeps its own setting.
    /// </summary>
    public void AddBoxCollider(bool isTrigger)
    {
        boxCollider = Get<BoxCollider>();
        if (boxCollider == null)
            (boxCollider = Add<BoxCollider>()).IsTrigger = isTrigger;
    }
}

/// <summary>Volume that nothing with a collider can pass.</summary>
public sealed class BlockingVolume : BaseVolume
{
    protected override void OnCreated()
    {
        base.OnCreated();
        AddBoxCollider(false);
    }
}

/// <summary>Volume that raises an event when a hero enters it; a force field also when he leaves it.</summary>
public sealed class CustomTrigger : BaseVolume
{
    public enum eTriggerType
    {
        EnemySpawn,
        OpenDoor,
        CloseDoor,
        ForceField,
        CameraDirection,
    }

    public enum eTriggerState
    {
        Enter,
        Stay,
        Exit,
    }

    public delegate void TriggerEventHandler(BoxCollider myCollider, Collider otherCollider, int triggerID, eTriggerState eState);

    public int m_TriggerID;
    public eTriggerType m_Type;
    public event TriggerEventHandler TriggerHandleEvent;

    public eTriggerType TriggerType
    {
        get => m_Type;
        set => m_Type = value;
    }
    /// <summary>
    /// The state is that of the collider itself, so boxCollider must be set before this is used.
    /// </summary>
    public bool TriggerActive
    {
        get => boxCollider.Enabled;
        set => boxCollider.Enabled = value;
    }

    public int TriggerID
    {
        get
        {
            // Only EnemySpawn insists on an ID of 0 or more: its -1 is logged and read as 0, while
            // the other types return -1 unchanged.
            if (m_Type != eTriggerType.EnemySpawn || m_TriggerID >= 0)
                return m_TriggerID;
            GLog.LogError("[x] TriggerID is wrong: " + m_TriggerID);
            return 0;
        }
        set => m_TriggerID = value;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        AddDelegate();
    }

    protected override void OnDestroyed() => ClearDelegate();

    // Default handler for each type. CameraDirection has none.
    TriggerEventHandler Usual =>
        m_Type switch
        {
            eTriggerType.EnemySpawn => BattleInfoMgr.EnemySpawnTrigger,
            eTriggerType.OpenDoor => BattleInfoMgr.OpenDoorTrigger,
            eTriggerType.CloseDoor => BattleInfoMgr.CloseDoorTrigger,
            eTriggerType.ForceField => BattleInfoMgr.ForceFieldTrigger,
            _ => null,
        };

    /// <summary>
    /// The handler is chosen by the type at the time of the call. To change the type later, call
    /// ClearDelegate, set the type, then call AddDelegate; otherwise the old handler stays
    /// attached. For a type without a handler this adds null, which changes nothing.
    /// </summary>
    public void AddDelegate() => TriggerHandleEvent += Usual;

    /// <summary>
    /// Removal works although Usual builds a new delegate, since delegates to the same static
    /// method are equal.
    /// </summary>
    public void ClearDelegate() => TriggerHandleEvent -= Usual;

    protected override void OnTriggerEnter(Collider other)
    {
        // Without a subscriber the trigger isn't used up, because the collider is switched off
        // only below.
        if (other.Owner.Tag != GTags.Player || TriggerHandleEvent == null)
            return;
        // Switched off before the handlers run, so a handler that sets TriggerActive to true has
        // the last word. A force field stays on because it must also notice the exit.
        if (m_Type != eTriggerType.ForceField)
            TriggerActive = false;
        TriggerHandleEvent(boxCollider, other, m_TriggerID, eTriggerState.Enter);
    }

    protected override void OnTriggerExit(Collider other)
    {
        if (m_Type == eTriggerType.ForceField && other != null && other.Owner.Tag == GTags.Player)
            TriggerHandleEvent?.Invoke(boxCollider, other, m_TriggerID, eTriggerState.Exit);
    }
}

/// <summary>Volume in which a round of fights takes place.</summary>
public sealed class RoundVolume : BaseVolume
{
    public string RoundNameToTrigger = "R01";
    public SceneObject StageObject;
    public Vector3 size = new(5, 3, 1);
    public bool bTriggered;

    protected override Vector3 Extent => size;

    protected override void OnCreated()
    {
        base.OnCreated();
        // Creation adds no collider here, so there is one only if the field was filled beforehand.
        // Otherwise the size affects just the gizmos.
        if (boxCollider != null)
            boxCollider.Size = size;
    }
}

public enum eVolumeType
{
    Box,
    Sphere,
}
