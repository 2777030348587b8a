#nullable enable
namespace Vandor.Client;

/// <summary>Object on a map.</summary>
public sealed class FieldObjData
{
    public eMinimapIconType iconType;
    public int subType;
    public Vector3 posWorld;
    public Quaternion rotation = Quaternion.Identity;
    public int entityId;
    public eEntityType entityType;

    /// <summary>Object id, or 0 if the object comes only from the placement file.</summary>
    public long objectId;
    public string keyName = "",
        keyTitle = "";

    /// <summary>A player's name, which needs no translation.</summary>
    public string realName = "";

    /// <summary>Index of a channel, or the zone that a portal leads to.</summary>
    public int data0;

    public FieldObjData() { }

    public FieldObjData(eMinimapIconType iconType, int subType, string keyName) =>
        (this.iconType, this.subType, this.keyName) = (iconType, subType, keyName);

    /// <summary>Map object for an entity that is in the zone now.</summary>
    public FieldObjData(BaseEntity entity)
    {
        (entityId, entityType, objectId, posWorld, rotation) = (
            entity._entityId,
            entity._entityType,
            entity._objectId,
            entity.Pos,
            entity.Rotation
        );
        ConstMinimap.GetMinimapIconType(entityType, entityId, out iconType, out subType);
        if (entity._entityType == eEntityType.PlayerCharacter)
            realName = GUtilCore.Literal(entity._objectName);
        else if (GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row)
            (keyName, keyTitle) = (row.Name, row.Title);
    }

    public void LoadData(FieldObjData from) =>
        (iconType, subType, posWorld, rotation, entityId, entityType, objectId, keyName, keyTitle, realName, data0) = (
            from.iconType,
            from.subType,
            from.posWorld,
            from.rotation,
            from.entityId,
            from.entityType,
            from.objectId,
            from.keyName,
            from.keyTitle,
            from.realName,
            from.data0
        );
}

/// <summary>Map data of a zone: its size and the objects placed in it.</summary>
public sealed class ZoneInfoCached
{
    public int mZoneId;
    public string mPath = "";
    public TData_Zone? mZoneData;
    public Vector3 mMapCenterPos;

    /// <summary>Map units per metre.</summary>
    public float mMapSizeRate;
    public List<FieldObjData> mFieldObjDataActcive { get; } = [];

    /// <summary>Objects that are shown only while a quest needs them.</summary>
    public List<FieldObjData> mFieldObjDataHidden { get; } = [];

    /// <summary>Fills the list with the objects that are visible now.</summary>
    public void GetCurrentFieldObjList(List<FieldObjData> lstCurrentObj)
    {
        lstCurrentObj.Clear();
        lstCurrentObj.AddRange(mFieldObjDataActcive);
        foreach (var hidden in mFieldObjDataHidden)
            if (
                hidden.entityType == eEntityType.Gather && ConstQuest.IsGatherQuest(hidden.entityId)
                || hidden.entityType == eEntityType.Monster
                    && ConstQuest.ObjectiveAt(eQuestObjectiveType.KillMonster, hidden.entityId) != null
            )
                lstCurrentObj.Add(hidden);
            else if (
                hidden.entityType == eEntityType.QuestTrigger
                && ConstQuest.ObjectiveAt(eQuestObjectiveType.GoToPosition, hidden.entityId) is { } objective
            )
                lstCurrentObj.Add(
                    new(eMinimapIconType.Quest, 0, objective.Descriptions)
                    {
                        posWorld = hidden.posWorld,
                        rotation = hidden.rotation,
                        entityId = hidden.entityId,
                        entityType = hidden.entityType,
                    }
                );
    }

    /// <summary>Position and rotation of an object by its entity id. If several have this id, as portals do, the one at the chosen
    /// position, or else the first.</summary>
    public bool GetEntiyPosAndRot(int entityId, out Vector3 pos, out Quaternion rot, Vector3 chosen = default)
    {
        var all = mFieldObjDataActcive.Concat(mFieldObjDataHidden).Where(item => item.entityId == entityId).ToList();
        var found = all.Find(item => item.posWorld == chosen) ?? all.FirstOrDefault();
        (pos, rot) = found == null ? (Vector3.Zero, Quaternion.Identity) : (found.posWorld, found.rotation);
        return found != null;
    }

    public void Clear()
    {
        (mZoneId, mPath, mZoneData) = (0, "", null);
        mFieldObjDataActcive.Clear();
        mFieldObjDataHidden.Clear();
    }
}
