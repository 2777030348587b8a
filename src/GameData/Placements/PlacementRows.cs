using System.Numerics;

namespace Vandor.GameData;

/// <summary>Base class of everything that is placed in a zone.</summary>
public abstract class TData_DisposeBase
{
    /// <summary>Number by which triggers, portals and the server refer to the placed object.</summary>
    public int DisposeID;
    public eEntityType EntityType;
    public int EntityID;
    public Vector3 Position;

    /// <summary>Rotation of the placed object; all zero if the file contains none.</summary>
    public Quaternion Rotation;
    public Vector3 Scale = Vector3.One;

    /// <summary>The object created for this row, set by the code that created it.</summary>
    public object? Placed;
    public bool IsVisible;
}

public sealed class TData_DisposeNPC : TData_DisposeBase
{
    public int SpawnMax;
    public float SpawnInterval,
        SpawnRadius,
        MovableRadius;
}

public sealed class TData_DisposeMob : TData_DisposeBase
{
    public bool AutoRespwan,
        IsDefaultMonster;
    public int SpawnMax,
        TeamID;
    public float SpawnInterval,
        SpawnRadius,
        MovableRadius;
}

public sealed class TData_DisposeGather : TData_DisposeBase
{
    public bool IsBigCrystal,
        AutoRespwan,
        IsDefaultGather;
    public int SpawnMax;
    public float SpawnInterval,
        SpawnRadius;
}

public sealed class TData_DisposeSpawnPoint : TData_DisposeBase
{
    public int TeamID;
    public bool IsDefaultSpawnPoint,
        IsWyvern;
    public float SpawnRadius;
}

public sealed class TData_DisposePortal : TData_DisposeBase
{
    public int TargetZoneID,
        TargetSpawnPointDisposeID;
    public float PortalRadius;
}

/// <summary>Base class of boxes in a zone.</summary>
public abstract class TData_DisposeVolume : TData_DisposeBase
{
    public Vector3 BoundsMin,
        BoundsMax;
}

public sealed class TData_DisposeQuestTrigger : TData_DisposeVolume;

public sealed class TData_DisposeNavBlockingVolume : TData_DisposeVolume;

/// <summary>Box around the whole zone, which also names the zone of the file.</summary>
public sealed class TData_DisposeFieldBox : TData_DisposeVolume
{
    public int ZoneID;
}

/// <summary>A named area, either a sphere or a box. In a safety zone nobody can be attacked; areas can have their own music.</summary>
public sealed class TData_DisposeSafetyVolume : TData_DisposeVolume
{
    /// <summary>Radius of a sphere, or 0 for a box.</summary>
    public float SafetyRadius;
    public bool IsSafety,
        IsBgmReplaceable;
    public string SafetyName = "",
        BgmKey = "",
        BgmStart = "",
        BgmEnd = "";
}

/// <summary>Trigger that runs actions on other placed objects when its condition is fulfilled.</summary>
public sealed class TData_DisposeTrigger : TData_DisposeVolume
{
    public sealed class EventAction
    {
        public eTriggerActionType ActionType;
        public List<int> ActionDisposeIDList = [];
        public int SkillID;
        public List<Vector3> MovePathList = [];
    }

    public bool SwitchOnOff;
    public eTriggerConditionType ConditionType;
    public List<int> ConditionDisposeIDList = [];
    public eTriggerEntityType TriggerEntityType;
    public int TriggrMonsterID;
    public float HP;
    public bool IsHPOver;
    public List<EventAction> EventActionList = [];
    public List<int> DisposeTriggerOnIDList = [],
        DisposeTriggerOffIDList = [];
}
