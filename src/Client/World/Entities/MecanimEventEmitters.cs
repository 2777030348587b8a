namespace Vandor.Client;

/// <summary>Watches an animator and lets happen to an entity what its model's moments say.</summary>
public abstract class MecanimEvent_DataBase : Component
{
    const float PollEvery = 0.03f;

    // Its own, since a hook may make another emitter look.
    readonly List<(MecanimEvent Event, EventContext Context)> _passed = [];
    float _pollAt;

    protected EntityBehaviour mOwnerEntity { get; private set; }

    public virtual eAnimEventDataType AnimEventDataType => eAnimEventDataType.UnKnown;

    public virtual bool IsLoaded() => false;

    public void SetEventRecvEntity(EntityBehaviour entity)
    {
        if (entity != null)
            mOwnerEntity = entity;
    }

    protected override void OnStarted()
    {
        if (mOwnerEntity == null && Transform.Parent.Is(out var parent))
            mOwnerEntity = parent.Owner.Get<EntityBehaviour>();
    }

    protected override void OnUpdate()
    {
        if (Clock.Time < _pollAt || mOwnerEntity == null || !IsLoaded())
            return;
        _pollAt = Clock.Time + PollEvery;
        _passed.Clear();
        Look(_passed);
        foreach (var (moment, context) in _passed)
            moment.Hook?.Invoke(mOwnerEntity, context.stateHash, moment.stringParam);
    }

    protected abstract void Look(List<(MecanimEvent Event, EventContext Context)> passed);
}

/// <summary>Takes the moments from the table, by the kind and the name of the model.</summary>
public sealed class MecanimEventEmitterWithExcel : MecanimEvent_DataBase
{
    Dictionary<int, List<MecanimEvent>> loadedData;
    StateInfo lastState;

    public override eAnimEventDataType AnimEventDataType => eAnimEventDataType.ExcelTable;

    public override bool IsLoaded() => loadedData is not null;

    public List<MecanimEvent> GetEventList(int stateHash) => loadedData?.GetValueOrDefault(stateHash);

    /// <summary>Nothing for a model without events.</summary>
    public static void Attach(BaseEntity entity)
    {
        var type = entity._entityType switch
        {
            eEntityType.Monster => GExcelTableMgr.EntityMonsterTable.TryGetData(entity._entityId) is { MonsterGradeType: >= 4 }
                ? eAnimEntityType.BossMob
                : eAnimEntityType.NormalMob,
            eEntityType.NPC => eAnimEntityType.NPC,
            eEntityType.Pet => eAnimEntityType.Pet,
            _ => entity.Is(out BasePlayer _) ? eAnimEntityType.Player : eAnimEntityType.ETC,
        };
        Attach(entity, type, entity._entityData.Prefab);
    }

    /// <summary>The same for a body that belongs to no entity's row: a mount, another shape.</summary>
    public static void Attach(EntityBehaviour entity, eAnimEntityType type, string model)
    {
        var events = GameAnimEventMgr.GetAnimEvnetDataByExcelData(type, model);
        var emitter = entity.Get<MecanimEventEmitterWithExcel>();
        if (events is null && emitter == null)
            return;
        if (emitter == null)
            emitter = entity.Owner.Add<MecanimEventEmitterWithExcel>();
        emitter.loadedData = events;
        emitter.SetEventRecvEntity(entity);
    }

    protected override void Look(List<(MecanimEvent Event, EventContext Context)> passed)
    {
        var animator = mOwnerEntity.MyAnimator;
        if (animator == null)
            return;
        var now = animator.Next() is { Hash: not 0 } next ? next : animator.Current();
        GameAnimEventMgr.GetEvents(passed, loadedData, animator, lastState, now);
        lastState = now;
    }
}

/// <summary>The moments of one state of an animator.</summary>
public sealed record MecanimEventDataEntry(AnimationSet animatorController, int layer, int stateNameHash, MecanimEvent[] events);

/// <summary>Moments that belong to animators instead of models, on any of their layers.</summary>
public sealed class MecanimEventData : Component
{
    public MecanimEventDataEntry[] data = [];
}

/// <summary>Takes the moments from such a list beside it.</summary>
public sealed class MecanimEventEmitterWithData : MecanimEvent_DataBase
{
    public Animator animator;
    public MecanimEventData data;
    Dictionary<int, List<MecanimEvent>>[] loadedData;
    StateInfo[] lastStates;

    public override eAnimEventDataType AnimEventDataType => eAnimEventDataType.Mecanim;

    public override bool IsLoaded() => loadedData is not null;

    public List<MecanimEvent> GetEventList(int layer, int stateHash) =>
        loadedData is null || layer < 0 || layer >= loadedData.Length ? null : loadedData[layer].GetValueOrDefault(stateHash);

    protected override void OnStarted()
    {
        base.OnStarted();
        if (animator == null || animator.Set == null || data == null)
        {
            if (data != null)
                Log.Warning($"{Owner.Path}: there is no animator whose moments could be told");
            Enabled = false;
            return;
        }
        lastStates = new StateInfo[animator.Set.Layers.Length];
        loadedData = [.. lastStates.Select(static _ => new Dictionary<int, List<MecanimEvent>>())];
        foreach (var entry in data.data)
            if (entry.animatorController == animator.Set && entry.layer >= 0 && entry.layer < loadedData.Length)
                loadedData[entry.layer][entry.stateNameHash] = [.. entry.events];
    }

    protected override void Look(List<(MecanimEvent Event, EventContext Context)> passed)
    {
        for (var layer = 0; layer < lastStates.Length; layer++)
        {
            var now = animator.Current(layer);
            GameAnimEventMgr.GetEvents(passed, loadedData[layer], animator, lastStates[layer], now, animator.Set.Id, layer);
            lastStates[layer] = now;
        }
    }
}

public enum eAnimEventDataType
{
    UnKnown,
    Mecanim,
    ExcelTable,
}

public enum eAnimEntityType
{
    None,
    Player,
    NPC,
    Pet,
    Vehicle,
    BossMob,
    NormalMob,
    ChangeformBoss,
    ChangeformNormal,
    ETC,
}
