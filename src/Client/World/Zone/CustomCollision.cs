/*
 * Registers the zone's blocks by ID and finds out by position, not by physics events, who is
 * inside an area. In CustomCollisionCheck a timer calls CollisionCheck, which picks the groups of
 * entities to look at; Check then compares each distance with the list of those inside and raises
 * an event only on a change. CustomCollisionCube answers the same question for a single point and
 * a box. CheeredPlace uses the cube on its own object to tell whether my hero fights there, and
 * spaces out the cheers.
 */
namespace Vandor.Client;

/// <summary>Object of the zone that others refer to by its ID, for example a barrier.</summary>
public sealed class FieldMapBlock : Equatable<FieldMapBlock>
{
    /// <summary>
    /// Computed on first use from ID and Name and then kept. Set both before the block is hashed,
    /// since a later change doesn't alter the value.
    /// </summary>
    int? mHashCode;

    public int ID { get; set; }
    public string Name { get; set; }
    public SceneObject MyGameObject { get; set; }
    public Transform MyTransform { get; set; }

    public override int GetHashCode() => mHashCode ??= HashCodeUtils.HashObject(HashCodeUtils.HashValue(HashCodeUtils.Base, ID), Name);
}

/// <summary>Manager of the present zone's blocks.</summary>
public sealed class FieldMapBlockMgr : MonoSingletonDestroyOnLoad<FieldMapBlockMgr>
{
    /// <summary>
    /// Blocks stay in the order in which they were added, which is the order of GetDataByIndex. 100
    /// is the initial capacity, not a limit.
    /// </summary>
    readonly List<FieldMapBlock> mFieldMapBlocks = new(100);

    public int Count => mFieldMapBlocks.Count;

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    /// <summary>Adds a block, unless its ID is already in use.</summary>
    public void AddData(int id, SceneObject block, Transform place)
    {
        if (!IsValidData(id))
            mFieldMapBlocks.Add(
                new()
                {
                    ID = id,
                    Name = block.Name,
                    MyGameObject = block,
                    MyTransform = place,
                }
            );
    }

    public bool IsValidData(int id) => GetData(id, out _);

    /// <summary>
    /// Searches the list from the start. If no block has the ID, the result is false and data is
    /// null.
    /// </summary>
    public bool GetData(int id, out FieldMapBlock data) => (data = mFieldMapBlocks.Find(block => block.ID == id)) is not null;

    public bool GetDataByIndex(int index, out FieldMapBlock data) =>
        (data = index >= 0 && index < Count ? mFieldMapBlocks[index] : null) is not null;

    public void CleanUp() => mFieldMapBlocks.Clear();
}

/// <summary>Component that checks at intervals which entities are near, and raises events when they come and go.</summary>
public sealed class CustomCollisionCheck : GameBehaviour
{
    public delegate void CustomCollisionEventHandler(BaseEntity other);

    /// <summary>
    /// The radius is read at each check, but the interval only when the timer is set up: a new
    /// interval takes effect after the check has been switched off and on again.
    /// </summary>
    public float m_Radius = 2,
        m_PrecisionTime = 0.5f;

    /// <summary>Whether only my hero counts.</summary>
    public bool m_IsOnlyMe;
    public eEntityType m_TargetEntityType = eEntityType.All;

    /// <summary>
    /// Entities that were inside at their last check. Disabling empties the list without raising
    /// OnExitEvent, so an entity that is still near raises OnEnterEvent anew after enabling.
    /// </summary>
    readonly List<BaseEntity> mOnEnterEntities = [];
    Timer mCheckTimer;

    public event CustomCollisionEventHandler OnEnterEvent,
        OnExitEvent;

    public void SetIsOnlyMe(bool isOnlyMe) => m_IsOnlyMe = isOnlyMe;

    protected override void OnEnabled() => ToggleCollisionCheck(true);

    protected override void OnDisabled()
    {
        ToggleCollisionCheck(false);
        mOnEnterEntities.Clear();
    }

    public void ToggleCollisionCheck(bool bToggle)
    {
        if (!bToggle)
        {
            if (mCheckTimer != null)
                mCheckTimer.StopTimer();
            return;
        }
        if (mCheckTimer == null)
            mCheckTimer = Add<Timer>();
        // A running timer is left alone, so repeated calls don't restart its interval.
        if (mCheckTimer.IsRunning())
            return;
        // The timer is given the method by name, so CollisionCheck has to stay callable that way.
        mCheckTimer.SetupTimer(m_PrecisionTime, nameof(CollisionCheck), true, false);
        mCheckTimer.StartTimer();
    }

    [Callable]
    public void CollisionCheck()
    {
        if (m_IsOnlyMe)
        {
            var me = GetCurrentPlayer();
            // While my hero is dead or disabled he isn't checked and keeps his last state. If he
            // was inside, the exit event comes only once he is alive again and found outside.
            if (me != null && me.Enabled && me.IsAlive())
                Check(me);
            return;
        }
        // These three values are each served by one group. Any other value is split below into
        // heroes and NPCs, which come from different groups; with neither flag, nothing is
        // checked.
        if (m_TargetEntityType is eEntityType.All or eEntityType.NPC or eEntityType.PlayerCharacter)
        {
            CollisionCheckWithEntityType(m_TargetEntityType);
            return;
        }
        if (FlagsUtils.Is(m_TargetEntityType, eEntityType.PlayerCharacter))
            CollisionCheckWithEntityType(eEntityType.PlayerCharacter);
        if (FlagsUtils.Is(m_TargetEntityType, eEntityType.NPC))
            CollisionCheckWithEntityType(eEntityType.NPC);
    }

    /// <summary>Checks one type of entity. Heroes are found among those that the server has announced, all others among those that the
    /// client has placed.</summary>
    public void CollisionCheckWithEntityType(eEntityType eType)
    {
        var players = eType == eEntityType.PlayerCharacter;
        var group =
            players ? NetObjectMgr.instance.objectCaching
            : eType == eEntityType.NPC ? LocalObjectMgr.instance._npcGroup
            : LocalObjectMgr.instance._allEntityGroup;
        // Count is read on each pass because the handlers that Check calls may change the group.
        // Empty entries, inactive entities and this component's own object are skipped, and from
        // the server's objects only players are taken.
        for (var i = 0; i < group.Count; i++)
            if (
                group[i].Is(out var entity)
                && entity.ActiveAndEnabled
                && entity.Owner != Owner
                && (!players || entity.Is(out BasePlayer _))
            )
                Check(entity);
    }

    void Check(BaseEntity entity)
    {
        // Squares are compared to avoid a root: with a radius of 2, a distance of 1.5 gives 2.25
        // against 4 and is inside. The edge itself counts as inside.
        var inside = Vector3.DistanceSquared(entity.Pos, Pos) <= m_Radius * m_Radius;
        // Equal values mean that nothing has changed since the last check, so no event is due.
        if (inside == mOnEnterEntities.Contains(entity))
            return;
        if (inside)
        {
            // Added before the event: if a handler disables this component, OnDisabled empties the
            // list, and adding afterwards would leave a stale entry.
            mOnEnterEntities.Add(entity);
            OnEnterEvent?.Invoke(entity);
            return;
        }
        OnExitEvent?.Invoke(entity);
        mOnEnterEntities.Remove(entity);
    }
}

/// <summary>Box aligned to the axes that tells whether a point lies in it.</summary>
public sealed class CustomCollisionCube : GameBehaviour
{
    BoxCollider mBoxCollider;

    /// <summary>
    /// Relative to the parent, as is Size, which is the transform's scale; moving or scaling the
    /// parent therefore changes the box too.
    /// </summary>
    public Vector3 Center
    {
        get => Transform.LocalPosition;
        set => Transform.LocalPosition = value;
    }
    public Vector3 Size
    {
        get => Transform.LocalScale;
        set => Transform.LocalScale = value;
    }

    protected override void OnCreated()
    {
        mBoxCollider = Add<BoxCollider>();
        mBoxCollider.IsTrigger = true;
    }

    public void SetActiveCollision(bool bToggle) => Enabled = mBoxCollider.Enabled = bToggle;

    public bool Contains(Vector3 point) => mBoxCollider.WorldBounds.Contains(point);
}

/// <summary>Area around which onlookers cheer while my hero fights in it.</summary>
public sealed class CheeredPlace : GameBehaviour
{
    const string Cheer = "Racing_Wow";
    const float Shortest = 9,
        Longest = 18;

    CustomCollisionCube mPlace;
    double mQuietUntil;

    /// <summary>
    /// The cube is looked up only here, so it must be on the object before this component is
    /// created.
    /// </summary>
    protected override void OnCreated() => mPlace = Get<CustomCollisionCube>();

    public bool IsFoughtIn => GetCurrentPlayer().Is(out var hero) && hero.MyPlayerController.IsFighting && mPlace.Contains(hero.Pos);

    /// <summary>Plays the sound of a cheer, unless one was played a short time ago.</summary>
    public void Hear()
    {
        if (Clock.Time < mQuietUntil)
            return;
        // The pause is drawn anew for each cheer: played at 100 with a draw of 12, calls before
        // 112 do nothing.
        mQuietUntil = Clock.Time + Dice.Range(Shortest, Longest);
        SoundMgr.instance.PlaySoundEffect(Cheer);
    }
}
