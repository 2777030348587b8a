/*
 * Turns table rows and server records into entity objects, and holds helpers for settings, skills
 * and material fading. A factory looks up the row, gets a body, sets its layer and adds the
 * behaviour component; bad table data is logged and gives null. Heroes get a body of their own
 * through SpawnInstantEntity, while monsters, gathering nodes, NPCs and portals draw theirs from
 * SpawnerMgr's pools. Factories for server objects other than my hero first ask Known, so a
 * repeated announcement reuses the entity. The CreateSyncObj methods of GameUtil call a factory
 * and then pass the same record to the entity, whether it is new or known.
 */
namespace Vandor.Client;

/// <summary>Functions that create entities: those that the server announces, those in the zone's placement, and my hero.</summary>
public partial class GameUtilCore
{
    /// <summary>
    /// Pool size that SpawnPoolEntity asks for. It has no effect on a pool that PreparePool was
    /// already called for with another size.
    /// </summary>
    const int SparesOfAKind = 1;

    protected GameUtilCore() { }

    /// <summary>
    /// Succeeds only if the ID exists and its row has the wanted type, so a monster ID sent as a
    /// gathering node is refused just like an unknown ID.
    /// </summary>
    static bool Row(int entityId, eEntityType type, out TData_Entity row) =>
        GExcelTableMgr.EntityTable.GetData(entityId, out row) && row.EntityType == (int)type;

    // ---- Models and their pools

    public static SceneObject SpawnInstantEntity(TData_Entity row, eEntityObjectRoot root)
    {
        // The object is named after type and ID: a Portal row with ID 70 gives "Portal_70".
        var made = GUtilCore.NewPrefabGameObj(
            Resources.Load<SceneObject>(row.BundleName, GUtilCore.AssetPathNameOnly(row.Prefab)),
            BattleInfoMgr.instance.GetEntityObjectRoot(root),
            $"{(eEntityType)row.EntityType}_{row.EntityID}"
        );
        if (made == null)
        {
            GLog.LogError($"[!] SpawnInstantEntity is failed : ({row.BundleName}, {row.Prefab})");
            return null;
        }
        made.SetActive(true);
        return made;
    }

    /// <summary>
    /// Key of the row's pool. Rows with the same prefab name share a pool, while a row without a
    /// prefab gets its own, such as "Entity_70" for ID 70. PreparePool also loads the asset by this
    /// name, so registering, loading and spawning must all use the same result.
    /// </summary>
    static string PoolOf(TData_Entity row) => row.Prefab.Length > 0 ? GUtilCore.AssetPathNameOnly(row.Prefab) : $"Entity_{row.EntityID}";

    /// <summary>Registers the pool for a table row, also for an entity without a model: it can still be hit and talked to.</summary>
    public static void PreparePool(TData_Entity row, eEntityObjectRoot root, int size)
    {
        var (name, pools) = (PoolOf(row), SpawnerMgr.instance);
        // The first registration of a name wins: a later call with another size or root changes
        // nothing.
        if (pools.IsSpawn(name))
            return;
        var template = row.Prefab.Length > 0 ? Resources.Load<SceneObject>(row.BundleName, name) : null;
        // An empty Prefab is a valid row and isn't logged. A prefab that fails to load is logged,
        // but the pool is still registered with a template made by NewTemplate, so the entity
        // exists without its model.
        if (template == null && row.Prefab.Length > 0)
            GLog.LogError($"[!] SpawnInstantEntity is failed : ({name})");
        GameObjectDatabase.instance.AddGameObject(row.Prefab, template);
        pools.Register(
            name,
            template != null ? template : SceneObject.NewTemplate(name),
            size,
            ObjectCache.eSpawnType.CharModel,
            ObjectCache.Type.FixedLimit,
            BattleInfoMgr.instance.GetEntityObjectRoot(root),
            bCache: true
        );
    }

    public static SceneObject SpawnPoolEntity(TData_Entity row, eEntityObjectRoot root, Vector3 pos)
    {
        // Must come before Spawn, which looks the pool up by name. Once the pool exists this
        // returns early, so it can run on every spawn.
        PreparePool(row, root, SparesOfAKind);
        return SpawnerMgr.instance.Spawn(PoolOf(row), pos);
    }

    // ---- Entities that the server announces

    public static BaseEntity CreateOtherPlayer(CHAR_SYNC_INFO pkt)
    {
        // Missing class info counts as class 0, and a class without a row gives entity 0. Both
        // then go through the Row check below instead of throwing here.
        var (id, classId) = (pkt.object_sync_info.object_id, pkt.char_essential_info?.class_id ?? 0);
        if (Known(id).Is(out var known))
            return known;
        var entityId = GExcelTableMgr.ClassTable.TryGetData(classId)?.EntityID ?? 0;
        // The body is only spawned once the row is accepted, because || stops at the first
        // failure.
        if (
            !Row(entityId, eEntityType.PlayerCharacter, out var row) || !SpawnInstantEntity(row, eEntityObjectRoot.Players).Is(out var body)
        )
        {
            GUtilCore.Err_FuncDesc(nameof(CreateOtherPlayer), entityId, id, classId);
            return null;
        }
        GUtilCore.SetLayer(body, GLayers.Player);
        var player = body.GetOrAdd<DevPlayer>();
        // Set only for a newly created hero; one found by Known returns earlier and keeps its
        // flag. IsOptionShowEntityEffect reads this flag to hide effects of such entities.
        player.mIsOptionShowOffEntity = NetObjectMgr.instance.IsOverShowOffOtherPlayer();
        return player;
    }

    /// <summary>
    /// Finds an entity that is already registered under this object ID and switches its object on
    /// again, since it may have been inactive. Null tells the caller to create one.
    /// </summary>
    static BaseEntity Known(long id)
    {
        if (!NetObjectMgr.instance.IsValidData(id))
            return null;
        var known = NetObjectMgr.instance.FindEntityFromAllObjects(id);
        if (known != null)
            known.Owner.SetActive(true);
        return known;
    }

    /// <summary>
    /// The server's position is converted and then passed through GetNavPos, whereas CreateGather
    /// uses the converted position as it is.
    /// </summary>
    public static BaseEntity CreateMonster(MONSTER_SYNC_INFO pkt)
    {
        var id = pkt.object_sync_info.object_id;
        if (Known(id).Is(out var known))
            return known;
        if (!Row(pkt.monster_id, eEntityType.Monster, out var row))
        {
            GUtilCore.Err_FuncDesc(nameof(CreateMonster), pkt.monster_id, id);
            return null;
        }
        var body = SpawnPoolEntity(
            row,
            eEntityObjectRoot.Monsters,
            GetNavPos(Convert_CoordinateInfo(pkt.object_sync_info.coordinate_info))
        );
        GUtilCore.SetLayer(body, GLayers.Mob);
        // A body from the pool may have been used before, so GetOrAdd takes the component it
        // already has instead of adding a second one.
        return body.GetOrAdd<DevNPC>();
    }

    public static BaseEntity CreateGather(GATHERING_SYNC_INFO pkt)
    {
        if (Known(pkt.object_sync_info.object_id).Is(out var known))
            return known;
        if (!Row(pkt.gathering_id, eEntityType.Gather, out var row))
        {
            GUtilCore.Err_FuncDesc(nameof(CreateGather), pkt.gathering_id);
            return null;
        }
        var body = SpawnPoolEntity(row, eEntityObjectRoot.Gather, Convert_CoordinateInfo(pkt.object_sync_info.coordinate_info));
        GUtilCore.SetLayer(body, GLayers.NPC);
        return body.GetOrAdd<BaseGather>();
    }

    // ---- My hero

    public static BaseEntity CreateMyPlayer(FullCharInfo pkt)
    {
        // The previous hero is unregistered and despawned before the new one is built. If the row
        // or the model then fails, the method returns null and the old hero is already gone.
        if (GetCurrentPlayer().Is(out var old))
        {
            NetObjectMgr.instance.RemoveObject(old);
            old.DespawnEntity();
        }
        if (
            !Row(pkt._entityId, eEntityType.PlayerCharacter, out var row)
            || !SpawnInstantEntity(row, eEntityObjectRoot.Players).Is(out var body)
        )
        {
            GUtilCore.Err_FuncDesc(nameof(CreateMyPlayer), pkt._entityId, pkt._objectId, pkt._classId);
            return null;
        }
        GUtilCore.SetLayer(body, GLayers.Player);
        var player = body.GetOrAdd<DevPlayer>();
        // The hero gets its data before it is registered, so a lookup by object ID never finds an
        // unfilled one.
        player.SetSyncInfo_MyPlayer(pkt);
        NetObjectMgr.instance.AddObject(pkt._objectId, player);
        return player;
    }

    // ---- Entities in the zone's placement

    public static BaseEntity CreateNPC(int entityId, Vector3 pos, Quaternion? rotation = null)
    {
        // Looks the row up directly instead of through Row, so entities of types other than NPC
        // can be placed with this method too.
        if (!GExcelTableMgr.EntityTable.GetData(entityId, out var row))
        {
            GUtilCore.Err_FuncDesc(nameof(CreateNPC), entityId);
            return null;
        }
        var body = SpawnPoolEntity(row, eEntityObjectRoot.NPCs, GetNavPos(pos));
        GUtilCore.SetLayer(body, GLayers.NPC);
        var npc = body.GetOrAdd<DevNPC>();
        npc.BeTownsfolk(row, GetNavPos(pos), rotation ?? Quaternion.Identity);
        return npc;
    }

    /// <summary>
    /// The gate stands exactly at the position in the placement table, without GetNavPos.
    /// </summary>
    public static BaseEntity CreatePortal(TData_DisposePortal portal)
    {
        if (!Row(portal.EntityID, eEntityType.Portal, out var row))
        {
            GUtilCore.Err_FuncDesc(nameof(CreatePortal), portal.EntityID);
            return null;
        }
        var body = SpawnPoolEntity(row, eEntityObjectRoot.Props, portal.Position);
        GUtilCore.SetLayer(body, GLayers.NPC);
        var gate = body.GetOrAdd<BasePortal>();
        gate.SetPortal(portal, row);
        gate.eventOnEnterPortal += OnEnterPortal;
        return gate;
    }

    /// <summary>Sends my hero through a gate. The task of auto play is saved and goes on in the next zone.</summary>
    public static void OnEnterPortal(int portalDisposeId)
    {
        // The order matters here: the target channel, the backup and the button state are all read
        // from auto play before CancelAutoMode ends it.
        var auto = AutoPlayMgr.instance;
        // With -1 the server chooses the channel.
        var channel = auto.IsAutoMode() ? auto.refrenceCommand.targetChannelId : -1;
        if (ConstQuest.mAutoQuestID > 0)
            ConstQuest.mMoveZoneAutoQuestID = ConstQuest.mAutoQuestID;
        // A command whose target is the current zone isn't saved, since it has nothing to resume
        // after the warp.
        if (auto.IsAutoMode() && auto.refrenceCommand.targetZoneId != GetCurrentZoneID())
            auto.BackupCurrentMode();
        // Remembered so that the button can be set back to the same state after the cancel.
        var follows = auto._autoBtnMgr.IsAutoPlay();
        auto.CancelAutoMode();
        auto._autoBtnMgr.SetAIPlayButtonToggle(follows);
        GamePacket.instance.SendReq_WarpZone(portalDisposeId, channel);
    }

    /// <summary>Whether the player's settings allow effects of this owner.</summary>
    public static bool IsOptionShowEntityEffect(long ownerObjectId) =>
        SettingUIOptions._showViewEffect switch
        {
            3 => true,
            1 => IsMyObjectId(ownerObjectId),
            2 => NetObjectMgr.instance.FindEntityFromAllObjects(ownerObjectId).Is(out BaseEntity owner)
                && (owner._entityType == eEntityType.PlayerCharacter ? owner._isMyAvatar : !owner.mIsOptionShowOffEntity),
            _ => false,
        };

    // ---- Skills

    /// <summary>Whether this is the basic attack of a class.</summary>
    public static bool IsNormalAttackSkill(int skillID) => skillID is 100 or 200 or 300 or 400;

    /// <summary>
    /// Goes from the skill and motion to the ability, and from there to its attack type. Only the
    /// first row with this motion index decides; a missing skill, motion or ability gives false.
    /// </summary>
    public static bool IsNormalAttackSkill(int skillId, int motionIndex) =>
        GExcelTableMgr.SkillActiveAbilityTable.TryGetDataListById(skillId)?.Find(row => row.MotionIndex == motionIndex) is { } ability
        && GExcelTableMgr.AbilityAttackTable.TryGetData(ability.AbilityID) is { AttackType: (int)eAttackType.NormalAttack };

    // ---- Transparency

    /// <summary>Draw order of transparent materials, which come after all others. OwnOrder goes back to the material's own order.</summary>
    const int ThinOrder = 3000,
        OwnOrder = -1;

    /// <param name="fadeValue">Opacity from 0 to 1; below 0 to keep the present one.</param>
    public static void ToggleMaterialFadeMode(Material material, bool toggle, float fadeValue)
    {
        if (material == null)
            return;
        material.DrawOrder = toggle ? ThinOrder : OwnOrder;
        // With toggle on, 0.4 sets the opacity to 0.4 and -1 leaves it alone. With toggle off,
        // fadeValue is ignored and the opacity returns to 1.
        if (!toggle || fadeValue >= 0)
            SetMaterialFadeValue(material, toggle ? fadeValue : 1);
    }

    /// <summary>
    /// A null array counts as empty, and null entries are skipped by the method for one material.
    /// </summary>
    public static void ToggleMaterialsFadeMode(Material[] materials, bool toggle, float fadeValue)
    {
        foreach (var material in materials ?? [])
            ToggleMaterialFadeMode(material, toggle, fadeValue);
    }

    public static void SetMaterialFadeValue(Material material, float value) => material?.SetFloat("_FadeValue", value);

    public static void SetMaterialsFadeValue(Material[] materials, float value)
    {
        foreach (var material in materials ?? [])
            SetMaterialFadeValue(material, value);
    }

    public static bool IsAliveEntity(BaseEntity entity) => entity != null && entity.IsAlive();

    public static string GetCharacterName(ePlayerClassId classId) =>
        GExcelTableMgr.EntityTable.TryGetData((int)classId) is { } row ? GetLanguageText(row.Name) : "";

    /// <summary>Sets the level of another hero. Experience and rank are ignored.</summary>
    public static void SetCharGradeInfo(NetObjectInfo record, int level, int exp, int rank) =>
        record.Get_CHAR_GRADE_INFO(new() { level = level, experience = exp });

    /// <summary>
    /// An unknown name gives 0, which can't be told apart from a setting whose index is 0.
    /// </summary>
    public static int GetNumberSettingEnumDefine(string nameKey) =>
        Array.Find(GExcelTableMgr.SettingTable.arrayData, row => row.Name == nameKey)?.Index ?? 0;

    /// <summary>
    /// The grade condition applies to monsters only: heroes are always refreshed, monsters of grade
    /// 0 never.
    /// </summary>
    public static void OnRefreshShowViewEffect()
    {
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (
                entity._entityType == eEntityType.PlayerCharacter
                || entity._entityType == eEntityType.Monster && entity._netObjectInfo._grade > 0
            )
                entity.RefreshShowBuffEfx();
    }

    /// <summary>
    /// True while the server's time lies inside the period, not once it has expired. Both ends are
    /// excluded: from 10:00 to 12:00, 11:00 gives true, but exactly 10:00 or 12:00 gives false.
    /// Text that can't be parsed gives false.
    /// </summary>
    public static bool IsExpiryDate(string startTime, string endTime)
    {
        // The invariant culture makes the tables' dates read the same in every system language.
        static bool Read(string text, out DateTime time) =>
            DateTime.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out time);
        return Read(startTime, out var start)
            && Read(endTime, out var end)
            && GTimeMgr.GetNow_Server() is var now
            && now > start
            && now < end;
    }
}

/// <summary>Functions that create entities from the records that the server sends.</summary>
public sealed partial class GameUtil : GameUtilCore
{
    public static void CreateSyncObjectList(SYNC_OBJECT_LIST_INFO objListInfo, eNetSyncType netSyncType)
    {
        if (objListInfo == null)
            return;
        // Entering a zone drops what is still waiting from before. This must precede the
        // registration, or the new list would be lost; other sync types add to what is there.
        if (netSyncType == eNetSyncType.EnterZone)
            NetObjectMgr.instance.mSyncObjectGenerageMgr.Clear();
        NetObjectMgr.instance.mSyncObjectGenerageMgr.RegistSyncObjectList(objListInfo, netSyncType);
    }

    public static void CreateSyncObj_OtherPlayer(CHAR_SYNC_INFO syncInfo, eNetSyncType netSyncType)
    {
        // Skip heroes of a class that this client's tables don't contain: there is no model for them.
        if (
            GExcelTableMgr.ClassTable.IsValidData(syncInfo.char_essential_info.class_id)
            && CreateOtherPlayer(syncInfo).Is(out BasePlayer player)
        )
            player.RecvNtf_SyncInfoOtherPlayer(syncInfo, netSyncType);
    }

    public static void CreateSyncObj_Monster(MONSTER_SYNC_INFO syncInfo, eNetSyncType netSyncType)
    {
        // A dead monster is skipped before CreateMonster runs, so no body is spawned for it. A
        // record without state info counts as not dead.
        if (syncInfo.creature_state_info?.creature_state != CREATURE_STATE.DEAD && CreateMonster(syncInfo).Is(out BaseAIEntity monster))
            monster.RecvNtf_SyncInfoMonster(syncInfo, netSyncType);
    }

    public static void CreateSyncObj_Gathering(GATHERING_SYNC_INFO syncInfo, eNetSyncType netSyncType)
    {
        if (CreateGather(syncInfo).Is(out BaseGather gather))
            gather.RecvNtf_SyncInfoGather(syncInfo, netSyncType);
    }

    public static void CreateSyncObj_DynamicVolume(VOLUME_SYNC_INFO syncInfo, eNetSyncType netSyncType)
    {
        if (CreateDynamicVolume(syncInfo).Is(out DynamicVolume volume))
            volume.RecvNtf_SyncInfoDynamicVolume(syncInfo, netSyncType);
    }
}

/// <summary>
/// The attack table stores these as numbers, and IsNormalAttackSkill compares against the cast
/// value (NormalAttack is 1), so the order must match the table.
/// </summary>
public enum eAttackType
{
    None,
    NormalAttack,
    Skill,
    Dot,
}

/// <summary>
/// Why a record arrived. CreateSyncObjectList clears the waiting objects only for EnterZone; the
/// value is otherwise passed along to the entity.
/// </summary>
public enum eNetSyncType
{
    EnterZone,
    Visible,
    Spawn,
}
