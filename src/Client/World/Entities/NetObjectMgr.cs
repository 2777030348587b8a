namespace Vandor.Client;

/// <summary>Everything in the zone by its number. New things come a few each frame, in the order they were told of; whoever is asked for comes at once.</summary>
public sealed class NetObjectMgr : MonoSingleton<NetObjectMgr>
{
    const int BornPerFrame = 2, SparesOfAKind = 24;

    readonly Dictionary<long, BaseEntity> mObjects = [];
    readonly Dictionary<long, Func<BaseEntity>> _unborn = [];
    readonly Queue<long> _order = new();
    readonly List<BaseEntity> _placed = [];
    readonly Dictionary<int, Stack<SceneObject>> _spareBodies = [];
    readonly List<BaseSafetyZone> _areas = [];

    public static BasePlayer MyPlayer { get; private set; }
    static void ResetStatics() => MyPlayer = null;

    public IReadOnlyCollection<BaseEntity> All => mObjects.Values;
    /// <summary>Whom one may strike.</summary>
    public IEnumerable<BaseNPC> Foes => mObjects.Values.OfType<BaseNPC>().Where(entity => entity != null && entity.IsMonster && !entity.IsDead);
    /// <summary>Townsfolk, gates and other things that the zone itself brings.</summary>
    public IReadOnlyList<BaseEntity> Placed => _placed;
    public int WaitingCount => _unborn.Count;

    public BaseEntity Find(long objectId)
    {
        if (mObjects.TryGetValue(objectId, out var known)) return known == null ? null : known;
        return _unborn.Remove(objectId, out var birth) ? birth() : null;
    }

    public BaseAIEntity FindAI(long objectId) => Find(objectId) as BaseAIEntity;

    protected override void OnUpdate()
    {
        for (var born = 0; born < BornPerFrame && _order.TryDequeue(out var id);)
            if (_unborn.Remove(id, out var birth)) { birth(); born++; }
    }

    void Announce(long objectId, Func<BaseEntity> birth)
    {
        if (objectId <= 0 || mObjects.ContainsKey(objectId) || MyPlayer != null && objectId == MyPlayer._objectId) return;
        if (_unborn.TryAdd(objectId, birth)) _order.Enqueue(objectId);
    }

    public void CreateSyncObjectList(SYNC_OBJECT_LIST_INFO list, bool spawned)
    {
        if (list == null) return;
        foreach (var info in list.char_sync_info) Announce(info.object_sync_info.object_id, () => CreateOtherPlayer(info));
        foreach (var info in list.monster_sync_info)
            if (info.creature_state_info.creature_state != CREATURE_STATE.DEAD) Announce(info.object_sync_info.object_id, () => CreateMonster(info, spawned));
        foreach (var info in list.gathering_sync_info) Announce(info.object_sync_info.object_id, () => CreateGather(info));
    }

    // A thing without its model still is there: it can be hit, talked to and walked through.
    static T Make<T>(int entityId, eNetObjectType type, long objectId, string name, Vector3 pos, Quaternion rotation, int layer, Action<T> first = null) where T : BaseEntity, new()
    {
        if (!GExcelTableMgr.EntityTable.GetData(entityId, out var row)) return null;
        var body = TakeBody(row, $"{typeof(T).Name}_{entityId}");
        body.Transform.Position = ConstUtil.GetNavPos(pos);
        body.Transform.Rotation = rotation.LengthSquared() < 0.5f ? Quaternion.Identity : rotation;
        GUtilCore.SetLayer(body, layer);
        body.SetActive(true);
        var entity = body.GetOrAdd<T>();
        first?.Invoke(entity);
        entity.Setup(row, type, objectId, name.Length > 0 ? name : row.Name);
        entity.SetEntityPos(ConstUtil.GetNavPos(pos));
        return entity;
    }

    static SceneObject TakeBody(TData_Entity row, string name)
    {
        if (instance._spareBodies.TryGetValue(row.EntityID, out var spares))
            while (spares.TryPop(out var spare)) if (spare != null) return spare;
        var copy = GUtilCore.NewPrefabGameObj(row.Prefab.Length == 0 ? null : Resources.Load<SceneObject>(row.BundleName, row.Prefab), null, name);
        return copy != null ? copy : new SceneObject(name);
    }

    // Only the body serves again. Who lived in it is gone for everybody who still holds him.
    void Retire(BaseEntity entity)
    {
        if (!_spareBodies.TryGetValue(entity._entityId, out var spares)) _spareBodies[entity._entityId] = spares = new();
        if (entity.Is(out BasePlayer _) || spares.Count >= SparesOfAKind) { entity.Despawn(); return; }
        var body = entity.Owner;
        entity.LeaveBody();
        body.SetActive(false);
        Engine.Objects.DestroyNow(entity);
        spares.Push(body);
    }

    static Quaternion AnyWay => Quaternion.CreateFromAxisAngle(Vector3.UnitY, Dice.Range(0f, MathF.Tau));

    BaseEntity Add(BaseEntity entity) { if (entity != null) mObjects[entity._objectId] = entity; return entity; }

    public BasePlayer CreateMyPlayer(FullCharInfo info)
    {
        if (MyPlayer != null) GUtilCore.SafeDestroy(MyPlayer.Owner);
        MyPlayer = Make<BasePlayer>(info._classId, eNetObjectType.MyPlayerCharacter, info._objectId, info._charName, info._bornPosition, Quaternion.Identity, Layers.Player, player => player.SetupMine(info));
        if (MyPlayer == null) return null;
        MyPlayer.RefreshModel();
        MyPlayer.Owner.GetOrAdd<BasePlayerController>();
        Add(MyPlayer);
        return MyPlayer;
    }

    BaseEntity CreateOtherPlayer(CHAR_SYNC_INFO info)
    {
        var essence = info.char_essential_info;
        var player = Make<BasePlayer>(essence.class_id, eNetObjectType.OtherPlayerCharacter, info.object_sync_info.object_id, essence.name, ConstUtil.Convert_CoordinateInfo(info.object_sync_info.coordinate_info), AnyWay, Layers.Player, made => made.SetupOther(info));
        if (player == null) return null;
        player.RefreshModel();
        if (info.creature_state_info.creature_state == CREATURE_STATE.DEAD) player.Die();
        return Add(player);
    }

    BaseEntity CreateMonster(MONSTER_SYNC_INFO info, bool spawned)
    {
        var monster = Make<BaseNPC>(info.monster_id, eNetObjectType.Monster, info.object_sync_info.object_id, "", ConstUtil.Convert_CoordinateInfo(info.object_sync_info.coordinate_info), AnyWay, Layers.Mob);
        if (monster == null) return null;
        monster.mNetObjectInfo.AddStatInfoList(info.stat_info);
        if (monster.MonsterData is { } row) monster.mNetObjectInfo.SetLevel(row.Level);
        monster.mTargetId = info.target_object_id;
        if (spawned) { monster.Act("Spawn", 0.8f); EntityEffect.Play("vfx_common|spawn", monster.Pos); }
        return Add(monster);
    }

    BaseEntity CreateGather(GATHERING_SYNC_INFO info) =>
        Add(Make<BaseGather>(info.gathering_id, eNetObjectType.Gathering, info.object_sync_info.object_id, "", ConstUtil.Convert_CoordinateInfo(info.object_sync_info.coordinate_info), AnyWay, Layers.NPC));

    /// <summary>What the zone's placement file puts there for everybody.</summary>
    public void CreatePlaced(Placement placement)
    {
        foreach (var row in placement.NPCs)
            if (Make<BaseNPC>(row.EntityID, eNetObjectType.NPC, 0, "", row.Position, row.Rotation, Layers.NPC) is var npc && npc != null) { npc._disposeID = row.DisposeID; _placed.Add(npc); }
        foreach (var row in placement.Portals)
            if (Make<BasePortal>(row.EntityID, eNetObjectType.Portal, 0, "", row.Position, row.Rotation, Layers.NPC, portal => portal.SetPortal(row)) is var portal && portal != null) _placed.Add(portal);
        foreach (var row in placement.SafetyZones) _areas.Add(BaseSafetyZone.New(row));
    }

    public void Remove(long objectId)
    {
        _unborn.Remove(objectId);
        if (mObjects.Remove(objectId, out var entity) && entity != null) Retire(entity);
    }

    public void Clear()
    {
        foreach (var entity in mObjects.Values) if (entity != null) entity.Despawn();
        foreach (var entity in _placed) if (entity != null) entity.Despawn();
        foreach (var area in _areas) if (area != null) GUtilCore.SafeDestroy(area.Owner);
        foreach (var spares in _spareBodies.Values) foreach (var body in spares) if (body != null) GUtilCore.SafeDestroy(body);
        _areas.Clear();
        _spareBodies.Clear();
        mObjects.Clear();
        _placed.Clear();
        _unborn.Clear();
        _order.Clear();
        MyPlayer = null;
    }
}
