/*
 * Checks how the packed placement records of a zone become typed rows. Each test describes records
 * as short strings, which Record turns into field dictionaries and Read packs and reads back under
 * the name zone_1. Log.Capture comes before Read, because a bad record shows up in the captured
 * log and not as an exception.
 */
using System.Numerics;
using Vandor.Base;

// The tests capture the same log, so they can't run at the same time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Vandor.GameData.Tests;

public class PlacementTests
{
    static PlacementRecord Record(string fields)
    {
        // Both fields are set beforehand, so a test names only what it cares about and can still
        // replace them. Fields are parted by spaces, so no value in the string may hold one.
        var record = new PlacementRecord { ["Position"] = "1, 2,3", ["Rotation"] = "0,0,0,1" };
        foreach (var field in fields.Split(' '))
            record[field[..field.IndexOf('=')]] = field[(field.IndexOf('=') + 1)..];
        return record;
    }

    static Placement Read(params string[] records) => Placement.Read(Placement.Pack(records.Select(Record)), "zone_1");

    [Fact]
    public void Every_kind_of_record_becomes_its_row()
    {
        using var log = Log.Capture();
        var zone = Read(
            "EntityType=6 DisposeID=1 EntityID=50 TeamID=2 SpawnMax=4 IsDefaultMonster=True",
            "EntityType=6 DisposeID=2 SpawnListCount=2 SpawnList=101|30,102|70,103|1 TeamID=2",
            "EntityType=8 IsDefaultSpawnPoint=true",
            "EntityType=14 ZoneID=10 BoundaryMin=0,0,0 BoundaryMax=600,100,600",
            "EntityType=12 SafetyRadius=5 SafetyName=<Inn>",
            "EntityType=4 DisposeID=9",
            "EntityType=11 Scale=1,1,1 BoundaryMin=0,0,0 BoundaryMax=1,1,1 SwitchOnOff=true ActionListCount=6 ActionType1=4 MovePathList1=(1,2,3)|4,5,6 ActionDisposeIDList1=7,8"
        );
        Assert.Empty(log.Errors);
        // Only SpawnListCount entries are used: 101 and 102 give rows, 103 gives none. These rows
        // have TeamID 0 although their record says 2.
        Assert.Equal([(50, 2), (101, 0), (102, 0)], zone.MOBs.Select(row => (row.EntityID, row.TeamID)));
        Assert.Equal(new Vector3(1, 2, 3), zone.MOBs[2].Position);
        Assert.Equal((10, 600f), (zone.FieldBox!.ZoneID, zone.FieldBox.BoundsMax.X));
        Assert.True(Assert.Single(zone.SpawnPoints).IsDefaultSpawnPoint);
        Assert.Equal(
            ("<Inn>", 5f, default(Quaternion)),
            (zone.SafetyZones[0].SafetyName, zone.SafetyZones[0].SafetyRadius, zone.SafetyZones[0].Rotation)
        );
        var trigger = Assert.Single(zone.Triggers);
        Assert.Equal((false, 6), (trigger.SwitchOnOff, trigger.EventActionList.Count));
        // The numbers in the field names count from 0, so ActionType1 fills the second of the six
        // entries. Points of a path are parted by | and may stand in brackets or not.
        Assert.Equal([new(1, 2, 3), new(4, 5, 6)], trigger.EventActionList[1].MovePathList);
        Assert.Equal([7, 8], trigger.EventActionList[1].ActionDisposeIDList);
    }

    [Theory]
    [InlineData("EntityType=wolf")]
    [InlineData("EntityType=6 Position=1,2")]
    [InlineData("EntityType=5 Rotation=0,0,0")]
    [InlineData("EntityType=6 Position=1,NaN,2")]
    [InlineData("EntityType=11 Scale=1,1,1 BoundaryMin=0,0,0 BoundaryMax=1,1,1 ActionListCount=2000000000")]
    [InlineData("EntityType=9 Scale=1,1,1")]
    public void A_malformed_record_is_logged_and_skipped(string bad)
    {
        using var log = Log.Capture();
        // The good record comes second to show that reading goes on after a bad one. The message
        // counts records from 1.
        var zone = Read(bad + " DisposeID=3", "EntityType=5 DisposeID=4");
        Assert.StartsWith("zone_1, record 1 (DisposeID 3): ", Assert.Single(log.Errors));
        Assert.Equal(4, Assert.Single(zone.NPCs).DisposeID);
    }
}
