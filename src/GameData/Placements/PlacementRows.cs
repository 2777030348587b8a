using System.Numerics;

namespace Vandor.GameData;

/// <summary>A thing that stands in a zone from the beginning.</summary>
public abstract class TData_DisposeBase
{
    /// <summary>Triggers, portals and the server name it by this number.</summary>
    public int DisposeID;
    public eEntityType EntityType;
    public int EntityID;
    public Vector3 Position;

    /// <summary>All zero where the file gives none.</summary>
    public Quaternion Rotation;
    public Vector3 Scale = Vector3.One;

    /// <summary>What was placed for it, kept by whoever did.</summary>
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

/// <summary>A box in the zone.</summary>
public abstract class TData_DisposeVolume : TData_DisposeBase
{
    public Vector3 BoundsMin,
        BoundsMax;
}

public sealed class TData_DisposeQuestTrigger : TData_DisposeVolume;

public sealed class TData_DisposeNavBlockingVolume : TData_DisposeVolume;

/// <summary>Names the zone that the file belongs to, and how far it reaches.</summary>
public sealed class TData_DisposeFieldBox : TData_DisposeVolume
{
    public int ZoneID;
}

/// <summary>A named area, a sphere or a box; in some nobody is attacked, some have music of their own.</summary>
public sealed class TData_DisposeSafetyVolume : TData_DisposeVolume
{
    /// <summary>0 for a box.</summary>
    public float SafetyRadius;
    public bool IsSafety,
        IsBgmReplaceable;
    public string SafetyName = "",
        BgmKey = "",
        BgmStart = "",
        BgmEnd = "";
}

/// <summary>Does something to other placed things when its condition comes true.</summary>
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
