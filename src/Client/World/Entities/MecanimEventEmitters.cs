using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that watches an animator and raises the animation events on an entity.</summary>
public abstract class MecanimEvent_DataBase : Component
{
    internal const float PollEvery = 0.03f;

    // Not shared with other emitters, since an event's handler may make another emitter check its animator.
    readonly List<(MecanimEvent Event, EventContext Context)> _passed = [];
    double _pollAt;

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

/// <summary>Emitter that takes the events from the table, by the kind and name of the model.</summary>
public sealed class MecanimEventEmitterWithExcel : MecanimEvent_DataBase
{
    Dictionary<int, List<MecanimEvent>> loadedData;
    StateInfo lastState;

    public override eAnimEventDataType AnimEventDataType => eAnimEventDataType.ExcelTable;

    public override bool IsLoaded() => loadedData is not null;

    public List<MecanimEvent> GetEventList(int stateHash) => loadedData?.GetValueOrDefault(stateHash);

    /// <summary>Adds an emitter to the entity, if its model has events.</summary>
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

    /// <summary>Adds an emitter to a model that has no entity of its own, such as a mount or a transformation.</summary>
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

/// <summary>Events of one state of an animator.</summary>
public sealed record MecanimEventDataEntry(AnimationSet animatorController, int layer, int stateNameHash, MecanimEvent[] events);

/// <summary>Component that lists events for animators instead of models, on any of their layers.</summary>
public sealed class MecanimEventData : Component
{
    public MecanimEventDataEntry[] data = [];

    /// <summary>The events as text in levels and models: "State Time Method Argument", separated by semicolons. The argument is optional.
    /// Example: "Ring 0.05 Play; Ring 0.15 Play".</summary>
    public string Moments = "";
    public AnimationSet animatorController;

    protected override void OnCreated()
    {
        if (Moments.Length > 0)
            data =
            [
                .. Moments
                    .Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                    .Select(moment => moment.Split(' ', 4))
                    .GroupBy(words => words[0], Read)
                    .Select(state => new MecanimEventDataEntry(
                        animatorController,
                        0,
                        Animator.HashOf("Base Layer." + state.Key),
                        [.. state]
                    )),
            ];
    }

    static MecanimEvent Read(string[] words) =>
        new(
            words[2],
            float.Parse(words[1], CultureInfo.InvariantCulture),
            words.Length > 3 ? MecanimEventParamTypes.String : MecanimEventParamTypes.None,
            words.ElementAtOrDefault(3)
        );
}

/// <summary>Emitter that takes the events from a <see cref="MecanimEventData"/> component.</summary>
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
                Log.Warning($"{Owner.Path}: no animation events, because there is no animator");
            Enabled = false;
            return;
        }
        lastStates = new StateInfo[animator.Set.Layers.Length];
        loadedData = GameAnimEventMgr.LoadData(data, animator.Set);
    }

    protected override void Look(List<(MecanimEvent Event, EventContext Context)> passed) =>
        GameAnimEventMgr.GetEvents(passed, loadedData, animator, lastStates);
}

/// <summary>Component that registers the listed events for all objects with the same animations.</summary>
public sealed class MecanimEventSetupHelper : Component
{
    public MecanimEventData dataSource;

    protected override void OnCreated()
    {
        if (dataSource == null)
            Log.Warning("Please setup data source of event system.");
        else
            GameAnimEventMgr.SetEventDataSource(dataSource);
    }
}

public enum MecanimEventEmitTypes
{
    Default,
    Upwards,
    Broadcast,
}

/// <summary>Emitter for animated objects that aren't entities. An event calls the method of its name on this object, its parents or its
/// children.</summary>
public sealed class MecanimEventEmitter : Component
{
    public Animator animator;
    public MecanimEventEmitTypes emitType;

    readonly List<(MecanimEvent Event, EventContext Context)> _passed = [];
    StateInfo[] _lastStates;
    double _pollAt;

    protected override void OnStarted()
    {
        if (animator == null || animator.Set == null)
        {
            Log.Warning("Do not find animator component.");
            Enabled = false;
            return;
        }
        _lastStates = new StateInfo[animator.Set.Layers.Length];
    }

    protected override void OnUpdate()
    {
        if (Clock.Time < _pollAt || GameAnimEventMgr.SharedEvents(animator.Set) is not { } events)
            return;
        _pollAt = Clock.Time + MecanimEvent_DataBase.PollEvery;
        _passed.Clear();
        GameAnimEventMgr.GetEvents(_passed, events, animator, _lastStates);
        foreach (var (moment, _) in _passed)
            Send(moment.functionName, moment.parameter);
    }

    void Send(string name, object argument)
    {
        if (emitType == MecanimEventEmitTypes.Broadcast)
            Calling.CallTree(Owner, name, argument);
        else
            for (var at = Transform; at != null; at = emitType == MecanimEventEmitTypes.Upwards ? at.Parent : null)
                Calling.Call(at.Owner, name, argument);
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
