/*
 * Turns a zone's placement file into typed rows, one list for each kind of object that it keeps.
 * Read gets the raw records from ReadRecords and hands each to Add, which chooses the row type by
 * EntityType and fills the row through Base, Placed and Box. A FormatException from a record's
 * conversions costs just that record, because a row enters its list only after it has been filled.
 * Pack goes the other way, from raw records to file bytes, without using the rows.
 */
using System.Text;
using Vandor.Base;

namespace Vandor.GameData;

/// <summary>Content of a zone's placement file: everything that stands in the zone from the beginning. A malformed record is reported and
/// skipped.</summary>
public sealed class Placement
{
    /// <summary>
    /// A record's numbered fields describe its first five actions, with the suffixes 0 to 4. A
    /// higher count, up to MostActions, is accepted, but the further actions stay empty.
    /// </summary>
    const int ActionsOfRecord = 5,
        MostActions = 64;

    /// <summary>The zone's extent, or null if the file doesn't contain it.</summary>
    public TData_DisposeFieldBox? FieldBox { get; private set; }
    public List<TData_DisposeNPC> NPCs { get; } = [];
    public List<TData_DisposeMob> MOBs { get; } = [];
    public List<TData_DisposeGather> Gathers { get; } = [];
    public List<TData_DisposeSpawnPoint> SpawnPoints { get; } = [];
    public List<TData_DisposeQuestTrigger> QuestTriggers { get; } = [];
    public List<TData_DisposePortal> Portals { get; } = [];
    public List<TData_DisposeTrigger> Triggers { get; } = [];
    public List<TData_DisposeSafetyVolume> SafetyZones { get; } = [];
    public List<TData_DisposeNavBlockingVolume> NavBlockingVolumes { get; } = [];

    /// <summary>Spawn points whose monsters appear only when a trigger spawns them.</summary>
    public HashSet<int> Ambushes() =>
        [
            .. Triggers
                .SelectMany(static trigger => trigger.EventActionList)
                .Where(static action => action.ActionType == eTriggerActionType.Spawn)
                .SelectMany(static action => action.ActionDisposeIDList),
        ];

    /// <summary>Throws <see cref="InvalidDataException"/> if the file as a whole is unreadable.</summary>
    public static Placement Read(byte[] file, string source)
    {
        var placement = new Placement();
        var number = 0;
        foreach (var record in ReadRecords(file))
        {
            // Counted before the record is converted, so the number in the log is its position in
            // the file, starting at 1, even after skipped records.
            number++;
            try
            {
                placement.Add(record);
            }
            catch (FormatException error)
            {
                Log.Error($"{source}, record {number} (DisposeID {record.Text("DisposeID")}): {error.Message}");
            }
        }
        return placement;
    }

    /// <summary>
    /// Returns the records as text in file order, without looking at their types, so it also keeps
    /// those that Add would ignore. A field is stored when its text arrives; an element without
    /// text leaves no entry, which the conversion methods treat like an empty value.
    /// </summary>
    public static List<PlacementRecord> ReadRecords(byte[] file)
    {
        var xml = new XmlScanner(PackedFile.Unpack(file));
        // The first token must open the root element; anything else means that the file as a whole
        // is unusable, so this throws instead of skipping.
        if (xml.Next() != XmlToken.Start || !xml.Name.SequenceEqual("root"u8))
            throw new InvalidDataException("the root element is not 'root'");
        var records = new List<PlacementRecord>();
        var (inList, field) = (false, "");
        for (var token = xml.Next(); token != XmlToken.Finished; token = xml.Next())
        {
            // Each element directly below the root switches the list on or off, so records in any
            // other section are passed over.
            if (token == XmlToken.Start && xml.Depth == 2)
                inList = xml.Name.SequenceEqual("entities"u8);
            else if (!inList)
                continue;
            else if (token == XmlToken.Start && xml.Depth == 3 && xml.Name.SequenceEqual("entity"u8))
                records.Add([]);
            else if (token == XmlToken.Start && xml.Depth == 4)
                field = Encoding.UTF8.GetString(xml.Name);
            else if (token == XmlToken.Text && xml.Depth == 4 && records.Count > 0)
                records[^1][field] = XmlScanner.Decode(xml.Raw);
        }
        return records;
    }

    /// <summary>Creates a placement file with these records, in their order.</summary>
    public static byte[] Pack(IEnumerable<PlacementRecord> records)
    {
        // Values are escaped here and decoded again by ReadRecords. Field names are written
        // unchanged, so they must be valid XML element names.
        var text = new StringBuilder("<root><entities>");
        foreach (var record in records)
        {
            text.Append("<entity>");
            foreach (var (field, value) in record)
                text.Append($"<{field}>{System.Security.SecurityElement.Escape(value)}</{field}>");
            // The line break is outside the fields, where ReadRecords ignores text.
            text.Append("</entity>\n");
        }
        return PackedFile.Pack(Encoding.UTF8.GetBytes(text.Append("</entities></root>").ToString()));
    }

    /// <summary>
    /// Fills only the identifying fields. Rows whose record may lack a position or rotation start
    /// here, since Placed would reject them.
    /// </summary>
    static T Base<T>(PlacementRecord record, eEntityType type)
        where T : TData_DisposeBase, new() =>
        new()
        {
            DisposeID = record.Int("DisposeID"),
            EntityType = type,
            EntityID = record.Int("EntityID"),
        };

    /// <summary>
    /// Position and Rotation are mandatory here: if either is absent or malformed, the conversion
    /// throws and Read skips the whole record.
    /// </summary>
    static T Placed<T>(PlacementRecord record, eEntityType type)
        where T : TData_DisposeBase, new()
    {
        var row = Base<T>(record, type);
        (row.Position, row.Rotation) = (record.Vector("Position"), record.Rotation("Rotation"));
        return row;
    }

    /// <summary>
    /// Both corners are mandatory. The row is returned so that the call can wrap Placed or Base in
    /// one expression.
    /// </summary>
    static T Box<T>(T row, PlacementRecord record)
        where T : TData_DisposeVolume
    {
        (row.BoundsMin, row.BoundsMax) = (record.Vector("BoundaryMin"), record.Vector("BoundaryMax"));
        return row;
    }

    /// <summary>
    /// A type without a case, including 0 for an absent EntityType, adds nothing and isn't
    /// reported, because the cast accepts any number and the switch has no default.
    /// </summary>
    void Add(PlacementRecord record)
    {
        var type = (eEntityType)record.Int("EntityType");
        switch (type)
        {
            case eEntityType.NPC:
                var npc = Placed<TData_DisposeNPC>(record, type);
                npc.SpawnMax = record.Int("SpawnMax");
                (npc.SpawnInterval, npc.SpawnRadius, npc.MovableRadius) = (
                    record.Float("SpawnInterval"),
                    record.Float("SpawnRadius"),
                    record.Float("MovableRadius")
                );
                NPCs.Add(npc);
                break;
            case eEntityType.Monster:
                AddMonsters(record);
                break;
            case eEntityType.Gather:
                var gather = Placed<TData_DisposeGather>(record, type);
                (gather.IsBigCrystal, gather.AutoRespwan, gather.IsDefaultGather) = (
                    record.Flag("IsBigCrystal"),
                    record.Flag("AutoRespwan"),
                    record.Flag("IsDefaultGather")
                );
                (gather.SpawnMax, gather.SpawnInterval, gather.SpawnRadius) = (
                    record.Int("SpawnMax"),
                    record.Float("SpawnInterval"),
                    record.Float("SpawnRadius")
                );
                Gathers.Add(gather);
                break;
            case eEntityType.SpawnPoint:
                var spawn = Placed<TData_DisposeSpawnPoint>(record, type);
                (spawn.TeamID, spawn.SpawnRadius, spawn.IsDefaultSpawnPoint, spawn.IsWyvern) = (
                    record.Int("TeamID"),
                    record.Float("SpawnRadius"),
                    record.Flag("IsDefaultSpawnPoint"),
                    record.Flag("IsWyvern")
                );
                SpawnPoints.Add(spawn);
                break;
            case eEntityType.QuestTrigger:
                // Scale must be present for a quest trigger, unlike for a blocking volume below,
                // which keeps the row's default of one when the field is absent.
                var questTrigger = Box(Placed<TData_DisposeQuestTrigger>(record, type), record);
                questTrigger.Scale = record.Vector("Scale");
                QuestTriggers.Add(questTrigger);
                break;
            case eEntityType.Portal:
                var portal = Placed<TData_DisposePortal>(record, type);
                (portal.TargetZoneID, portal.TargetSpawnPointDisposeID, portal.PortalRadius) = (
                    record.Int("TargetZoneID"),
                    record.Int("TargetSpawnPointDisposeID"),
                    record.Float("PortalRadius")
                );
                Portals.Add(portal);
                break;
            case eEntityType.Trigger:
                Triggers.Add(ReadTrigger(record));
                break;
            case eEntityType.SafetyVolume:
                SafetyZones.Add(ReadSafety(record));
                break;
            case eEntityType.NavBlockingVolume:
                var blocking = Box(Placed<TData_DisposeNavBlockingVolume>(record, type), record);
                if (record.Has("Scale"))
                    blocking.Scale = record.Vector("Scale");
                NavBlockingVolumes.Add(blocking);
                break;
            case eEntityType.FieldBox:
                // Built on Base, so the record needs its two corners but no position or rotation.
                var box = Box(Base<TData_DisposeFieldBox>(record, type), record);
                box.ZoneID = record.Int("ZoneID");
                // If a file has several field boxes, the last valid one wins.
                FieldBox = box;
                break;
        }
    }

    // A spawn point with several kinds of monsters is a single record in the file, but one row for each kind here.
    void AddMonsters(PlacementRecord record)
    {
        // An absent count reads as 0 and means a single kind, given by the record's own EntityID
        // and TeamID.
        var kinds = record.Int("SpawnListCount");
        if (kinds < 1)
        {
            MOBs.Add(Monster());
            return;
        }
        // The count only limits the list: with "7|50,8|50" a count of 2 gives rows for 7 and 8, a
        // count of 1 only the row for 7, and a count of 5 still two. The rates are not kept.
        foreach (var entity in record.SpawnEntities("SpawnList").Take(kinds))
        {
            // Each kind needs an object of its own because its EntityID is overwritten. The rows
            // share the record's DisposeID, so that number doesn't identify a single row in MOBs.
            var row = Monster();
            (row.EntityID, row.TeamID) = (entity, 0);
            MOBs.Add(row);
        }

        // Reads the record again at each call and returns a new row, with the record's own entity
        // and team until the caller replaces them.
        TData_DisposeMob Monster()
        {
            var row = Placed<TData_DisposeMob>(record, eEntityType.Monster);
            (row.AutoRespwan, row.IsDefaultMonster, row.TeamID, row.SpawnMax) = (
                record.Flag("AutoRespwan"),
                record.Flag("IsDefaultMonster"),
                record.Int("TeamID"),
                record.Int("SpawnMax")
            );
            (row.SpawnInterval, row.SpawnRadius, row.MovableRadius) = (
                record.Float("SpawnInterval"),
                record.Float("SpawnRadius"),
                record.Float("MovableRadius")
            );
            return row;
        }
    }

    /// <summary>
    /// Needs position, rotation, both corners and scale; the lists and numbers may be absent and
    /// then become empty or 0.
    /// </summary>
    static TData_DisposeTrigger ReadTrigger(PlacementRecord record)
    {
        var row = Box(Placed<TData_DisposeTrigger>(record, eEntityType.Trigger), record);
        row.Scale = record.Vector("Scale");
        // Only the exact text "True" switches the trigger on; the other spellings that Flag
        // accepts count as off here.
        row.SwitchOnOff = record.Text("SwitchOnOff") == "True";
        row.ConditionType = record.Enum<eTriggerConditionType>("ConditionType");
        row.ConditionDisposeIDList = record.Ids("ConditionDisposeIDList");
        row.TriggerEntityType = record.Enum<eTriggerEntityType>("TriggerEntityType");
        (row.TriggrMonsterID, row.HP, row.IsHPOver) = (record.Int("TriggrMonsterID"), record.Float("HP"), record.Flag("IsHPOver"));
        var actions = record.Int("ActionListCount");
        // Stops a damaged count from creating a huge list. The exception drops the trigger as a
        // whole, not just its surplus actions. A count of 0 or less passes and gives no actions.
        if (actions > MostActions)
            throw new FormatException($"{actions} actions are too many");
        // The list gets as many entries as the count says. With a count of 7, entries 0 to 4 are
        // read from the fields and entries 5 and 6 are empty actions of type None.
        for (var i = 0; i < actions; i++)
            row.EventActionList.Add(
                i >= ActionsOfRecord
                    ? new()
                    : new()
                    {
                        ActionType = record.Enum<eTriggerActionType>("ActionType" + i),
                        ActionDisposeIDList = record.Ids("ActionDisposeIDList" + i),
                        SkillID = record.Int("SkillID" + i),
                        MovePathList = record.Path("MovePathList" + i),
                    }
            );
        (row.DisposeTriggerOnIDList, row.DisposeTriggerOffIDList) = (
            record.Ids("DisposeTriggerOnIDList"),
            record.Ids("DisposeTriggerOffIDList")
        );
        return row;
    }

    /// <summary>
    /// The radius decides the shape: above 0 the area is a sphere and needs a position, otherwise
    /// it is a box and needs both corners.
    /// </summary>
    static TData_DisposeSafetyVolume ReadSafety(PlacementRecord record)
    {
        var row = Base<TData_DisposeSafetyVolume>(record, eEntityType.SafetyVolume);
        (row.IsSafety, row.SafetyName, row.IsBgmReplaceable) = (
            record.Flag("IsSafety"),
            record.Text("SafetyName"),
            record.Flag("IsBgmReplaceable")
        );
        (row.BgmKey, row.BgmStart, row.BgmEnd) = (record.Text("BgmKey"), record.Text("BgmStart"), record.Text("BgmEnd"));
        // A negative radius becomes 0 and so makes the area a box.
        row.SafetyRadius = Math.Max(0, record.Float("SafetyRadius"));
        // Vector throws if the field is absent, so a sphere without a centre is rejected, while a
        // box without a position keeps the zero vector.
        if (row.SafetyRadius > 0 || record.Has("Position"))
            row.Position = record.Vector("Position");
        // A sphere leaves before Box, which would throw for its missing corners.
        if (row.SafetyRadius > 0)
            return row;
        // Asking Has first makes the rotation optional; without it the row keeps the all-zero
        // value.
        if (record.Has("Rotation"))
            row.Rotation = record.Rotation("Rotation");
        if (record.Has("Scale"))
            row.Scale = record.Vector("Scale");
        return Box(row, record);
    }
}
