/*
 * Shows the contents of a placement file as gizmos in a rendered picture. Markers.Place creates
 * one root object and, through its local functions Make and Box, one child with a marker component
 * for each row that it reads. The component's OnDrawGizmos then draws in the object's own space:
 * point markers draw balls and a direction line, boxes a unit cube stretched by the object's
 * scale. Subclasses supply only their kind, radii or colour to the shared drawing code. The static
 * class DisposeID is a separate counter of numbers, which Place doesn't use.
 */
using System.Globalization;
using System.Numerics;
using Vandor.Client;
using Vandor.Engine;
using Vandor.GameData;

namespace Vandor.Look;

/// <summary>Finds the next free number of each kind of placed object. Each kind begins at a thousand times its own number.</summary>
public static class DisposeID
{
    /// <summary>
    /// Holds the next free number, not the last one taken. A kind without an entry has had no
    /// number taken since the last Reset.
    /// </summary>
    static readonly Dictionary<eEntityType, int> Next = [];

    public static void Reset() => Next.Clear();

    /// <summary>
    /// Numbers may be taken in any order, because only the highest counts: after 2005 and then
    /// 2003, the next free number is 2006. Gaps below the highest aren't filled.
    /// </summary>
    public static void Take(eEntityType kind, int id) => Next[kind] = Math.Max(Next.GetValueOrDefault(kind), id + 1);

    /// <summary>
    /// Only reads, so two calls in a row return the same number unless Take is called with it in
    /// between. A kind with the number 3 and no entry gives 3000.
    /// </summary>
    public static int Free(eEntityType kind) => Next.GetValueOrDefault(kind, (int)kind * 1000);
}

/// <summary>Base class of markers that show an object of the placement file in a picture, with its number and radius.</summary>
public abstract class DisposeBase : GameBehaviour
{
    static readonly Color Way = new(0, 1, 0, 1);

    /// <summary>
    /// Inside the markers, the plain name DisposeID means this field and not the static class
    /// above. OnCreated fills EntityType, and Markers.Place fills the other two.
    /// </summary>
    public int DisposeID,
        EntityType,
        EntityID;
    public Color myPositionColor = new(0, 1, 0, 0.25f);

    /// <summary>Label shown beside the marker.</summary>
    public string Title = "";

    protected abstract eEntityType Kind { get; }
    /// <summary>
    /// Length of the line along the object's own Z axis, which shows where the object faces.
    /// </summary>
    protected virtual float Ahead => 2;

    /// <summary>The object's radii, each with its colour. Boxes have none.</summary>
    protected virtual IEnumerable<(float Radius, Color Color)> Reaches => [];

    /// <summary>
    /// For point markers, the height includes the Lift that Place adds, so it is 0.4 above the
    /// row's own value.
    /// </summary>
    public string PositionToString => Form(Transform.Position);
    public string RotationToString
    {
        // These are the four parts of the quaternion, not degrees. A quarter turn around Y reads
        // (0.0, 0.7, 0.0, 0.7).
        get
        {
            var turn = Transform.LocalRotation;
            return string.Create(CultureInfo.InvariantCulture, $"({turn.X:F1}, {turn.Y:F1}, {turn.Z:F1}, {turn.W:F1})");
        }
    }
    public string ScaleToString => Form(Transform.LocalScale);

    /// <summary>
    /// The invariant culture keeps the point as decimal sign, so that a comma only separates the
    /// parts: (1.50, 0.00, 2.00).
    /// </summary>
    protected static string Form(Vector3 value) =>
        string.Create(CultureInfo.InvariantCulture, $"({value.X:F2}, {value.Y:F2}, {value.Z:F2})");

    /// <summary>
    /// Copies the subclass's kind into the public field. A subclass that overrides this must call
    /// it, or EntityType stays 0.
    /// </summary>
    protected override void OnCreated() => EntityType = (int)Kind;

    protected override void OnDrawGizmos()
    {
        Ball(1, myPositionColor);
        Gizmos.Color = Way;
        Gizmos.DrawLine(default, new(0, 0, Ahead));
        // A radius of 0 draws nothing. An NPC's MovableRadius isn't set by Place, for example, so
        // only its spawn radius appears.
        foreach (var (radius, color) in Reaches)
            if (radius > 0)
                Ball(radius, color);
    }

    protected static void Ball(float radius, Color color)
    {
        // Draw a large radius fainter, or it would cover the whole level.
        Gizmos.Color = radius > 2 ? color with { A = color.A / 3 } : color;
        // The fill keeps its alpha up to a radius of 2. From there on it gets a third: 0.25
        // becomes about 0.08 at a radius of 5.
        Gizmos.DrawSphere(default, radius);
        // The outline is opaque at any radius, so the edge stays visible where the fill is faint.
        Gizmos.Color = color with { A = 1 };
        Gizmos.DrawWireSphere(default, radius);
    }
}

/// <summary>Marker of an object that respawns and may move around its position.</summary>
public abstract class DisposeSpawning : DisposeBase
{
    static readonly Color Spawns = new(0, 0, 1, 0.25f),
        Strays = new(1, 1, 0, 0.25f);

    /// <summary>
    /// Place sets all four values only for monsters. NPCs, gathers and spawn points get just their
    /// SpawnRadius and keep these defaults, which therefore say nothing about their rows.
    /// </summary>
    public int SpawnMax = 1;
    public float SpawnInterval = 3,
        SpawnRadius,
        MovableRadius;

    protected override IEnumerable<(float, Color)> Reaches => [(SpawnRadius, Spawns), (MovableRadius, Strays)];
}

public sealed class DisposeNPC : DisposeSpawning
{
    protected override eEntityType Kind => eEntityType.NPC;
}

public sealed class DisposeMob : DisposeSpawning
{
    public int TeamID;
    public bool IsDefaultMonster,
        AutoRespwan = true;

    protected override eEntityType Kind => eEntityType.Monster;
}

public sealed class DisposeGather : DisposeSpawning
{
    public bool IsBigCrystal,
        IsDefaultGather,
        AutoRespwan = true;

    protected override eEntityType Kind => eEntityType.Gather;
}

public sealed class DisposeSpawnPoint : DisposeSpawning
{
    public int TeamID;
    public bool IsDefaultSpawnPoint,
        IsWyvern;

    protected override eEntityType Kind => eEntityType.SpawnPoint;
}

public sealed class DisposePortal : DisposeBase
{
    static readonly Color Enters = new(1, 0, 0, 0.25f);

    public int TargetZoneID,
        TargetSpawnPointDisposeID;
    public float PortalRadius = 5;

    protected override eEntityType Kind => eEntityType.Portal;
    protected override IEnumerable<(float, Color)> Reaches => [(PortalRadius, Enters)];
}

/// <summary>Marker of a box. Its size is the scale of its scene object.</summary>
public abstract class DisposeBox : DisposeBase
{
    /// <summary>
    /// Only red, green and blue matter for the result as long as alpha is at least 0.06: the faces
    /// are capped at that value, and the edges are set to 1.
    /// </summary>
    protected abstract Color _BoundsColor { get; }

    /// <summary>
    /// Min and Max are the true corners only while the box isn't rotated, which Place ensures. A
    /// centre at 10 with a scale of 4 reaches from 8 to 12.
    /// </summary>
    public Vector3 Min => Transform.Position - Transform.Scale / 2;
    public Vector3 Max => Transform.Position + Transform.Scale / 2;
    public string MinToString => Form(Min);
    public string MaxToString => Form(Max);

    /// <summary>
    /// Replaces the base method without calling it, so a box has neither the ball at its centre nor
    /// the direction line.
    /// </summary>
    protected override void OnDrawGizmos()
    {
        // Draw the box almost transparent, or it would hide its contents.
        Gizmos.Color = _BoundsColor with
        {
            A = MathF.Min(_BoundsColor.A, 0.06f),
        };
        // The cube has a side of 1, and the object's scale stretches it to the real bounds. Any
        // other size here would no longer match Min and Max.
        Gizmos.DrawCube(default, Vector3.One);
        Gizmos.Color = _BoundsColor with { A = 1 };
        Gizmos.DrawWireCube(default, Vector3.One);
    }
}

public sealed class DisposeQuestTrigger : DisposeBox
{
    protected override eEntityType Kind => eEntityType.QuestTrigger;
    protected override Color _BoundsColor => new(0.8f, 0.1f, 0.6f, 0.4f);
}

public sealed class DisposeTrigger : DisposeBox
{
    public eTriggerConditionType ConditionType;

    protected override eEntityType Kind => eEntityType.Trigger;
    protected override Color _BoundsColor => new(0.8f, 0.1f, 0.6f, 0.4f);
}

public sealed class DisposeSafetyVolume : DisposeBox
{
    public bool IsSafety;
    public string SafetyName = "";

    protected override eEntityType Kind => eEntityType.SafetyVolume;
    protected override Color _BoundsColor => new(0.1f, 0.8f, 0.1f, 1);
}

public sealed class DisposeNavBlockingVolume : DisposeBox
{
    protected override eEntityType Kind => eEntityType.NavBlockingVolume;
    protected override Color _BoundsColor => new(0.8f, 0, 0, 0.8f);
}

/// <summary>The box around the whole zone. Each zone has exactly one, and it draws nothing.</summary>
public sealed class DisposeFieldBox : DisposeBox
{
    public int ZoneID;

    protected override eEntityType Kind => eEntityType.FieldBox;
    /// <summary>
    /// The base class demands a colour, but nothing is drawn with it here.
    /// </summary>
    protected override Color _BoundsColor => new(0.1f, 0.32f, 0.5f, 1);

    protected override void OnDrawGizmos() { }
}

static class Markers
{
    /// <summary>
    /// Height added to point markers. Boxes don't keep it, because Box sets their position again.
    /// </summary>
    const float Lift = 0.4f;

    /// <summary>Creates the markers of a placement file below one scene object.</summary>
    public static SceneObject Place(Placement placement, Func<int, string> nameOf)
    {
        var root = new SceneObject("markers");
        T Make<T>(TData_DisposeBase row, string title)
            where T : DisposeBase, new()
        {
            var marker = new SceneObject($"{typeof(T).Name} {row.DisposeID}", root.Transform).Add<T>();
            (marker.Transform.Position, marker.DisposeID, marker.EntityID) = (
                row.Position + new Vector3(0, Lift, 0),
                row.DisposeID,
                row.EntityID
            );
            // A row without a rotation holds a quaternion of four zeros, which is no valid
            // rotation. Such a marker keeps the one it was created with.
            if (row.Rotation != default)
                marker.Transform.Rotation = row.Rotation;
            // Trimming removes the space that an empty title would leave behind the number.
            marker.Title = $"{row.DisposeID} {title}".TrimEnd();
            return marker;
        }
        T Box<T>(TData_DisposeVolume row, string title)
            where T : DisposeBox, new()
        {
            var marker = Make<T>(row, title);
            // Bounds are given along the world's axes. A rotation that Make took from the row
            // would turn the box out of them, so it is undone here.
            marker.Transform.Rotation = Quaternion.Identity;
            marker.Transform.Position = (row.BoundsMin + row.BoundsMax) / 2;
            // Each side is at least 0.2, so that a flat volume can still be seen: a size of (4, 0,
            // 4) becomes (4, 0.2, 4). Min and Max of such a marker then lie slightly outside the
            // row's bounds.
            marker.Transform.LocalScale = Vector3.Max(row.BoundsMax - row.BoundsMin, new(0.2f));
            return marker;
        }
        foreach (var row in placement.NPCs)
            Make<DisposeNPC>(row, nameOf(row.EntityID)).SpawnRadius = row.SpawnRadius;
        foreach (var row in placement.MOBs)
        {
            var mob = Make<DisposeMob>(row, $"{nameOf(row.EntityID)} x{row.SpawnMax}");
            (mob.SpawnMax, mob.SpawnInterval, mob.SpawnRadius, mob.MovableRadius) = (
                row.SpawnMax,
                row.SpawnInterval,
                row.SpawnRadius,
                row.MovableRadius
            );
        }
        foreach (var row in placement.Gathers)
            Make<DisposeGather>(row, nameOf(row.EntityID)).SpawnRadius = row.SpawnRadius;
        foreach (var row in placement.SpawnPoints)
            Make<DisposeSpawnPoint>(row, "arrival").SpawnRadius = row.SpawnRadius;
        foreach (var row in placement.Portals)
            Make<DisposePortal>(row, $"to zone {row.TargetZoneID}").PortalRadius = row.PortalRadius;
        foreach (var row in placement.QuestTriggers)
            Box<DisposeQuestTrigger>(row, nameOf(row.EntityID));
        foreach (var row in placement.Triggers)
            Box<DisposeTrigger>(row, $"{row.ConditionType}");
        foreach (var row in placement.SafetyZones)
            Box<DisposeSafetyVolume>(row, row.SafetyName);
        foreach (var row in placement.NavBlockingVolumes)
            Box<DisposeNavBlockingVolume>(row, "barrier");
        return root;
    }
}
