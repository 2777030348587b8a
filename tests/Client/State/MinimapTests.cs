/*
 * Checks the conversion between world and map positions, then the list of things a zone shows on
 * its map. For the list, placements are packed into a resource that GetZoneInfo reads and joins
 * with the entity tables, and quest progress decides about some entries at the time of asking.
 */
namespace Vandor.Client.Tests;

public class MinimapTests : ClientTest
{
    [Fact]
    public void Maps_convert_world_positions_in_both_directions()
    {
        var center = new Vector3(100, 0, 200);
        // Each axis is the distance from the centre times the rate: (120 - 100) x 0.5 = 10 and
        // (180 - 200) x 0.5 = -10. The height 7 is dropped, so the way back gives 0.
        Assert.Equal(new(10, -10, 0), ConstMinimap.Convert_WorldPosToMapPos(new(120, 7, 180), center, 0.5f));
        Assert.Equal(new(120, 0, 180), ConstMinimap.Convert_MapPosToWorldPos(new(10, -10, 0), center, 0.5f));
        // A rate of 0 counts as 1, which avoids a division by zero.
        Assert.Equal(new(110, 0, 190), ConstMinimap.Convert_MapPosToWorldPos(new(10, -10, 0), center, 0));
    }

    [Fact]
    public void A_map_shows_the_zones_entities_and_those_of_quests()
    {
        var tables = new GameTables();
        GExcelTableMgr.Use(tables);
        tables.ZoneTable.Take((TData_Zone[])[new() { ZoneID = 1, MiniMapSizeRate = 1 }, new() { ZoneID = 2 }, new() { ZoneID = 3 }]);
        tables.EntityTable.Take(
            (TData_Entity[])[.. new[] { 5, 6, 7, 8 }.Select(id => new TData_Entity { EntityID = id, Name = "e" + id })]
        );
        tables.EntityMonsterTable.Take((TData_EntityMonster[])[new() { EntityID = 6, MonsterGradeType = 4 }]);
        tables.EntityGatherTable.Take((TData_EntityGather[])[new() { EntityID = 7, IsActivateOnQuest = 1 }]);
        tables.QuestObjectiveTable.Take(
            (TData_QuestObjective[])
                [
                    new()
                    {
                        QuestID = 9,
                        QuestObjectiveType = 3,
                        ParameterValue2 = 7,
                    },
                ]
        );
        // All values are text, as in the packed data, and a flag that is not passed is absent from
        // the record.
        static PlacementRecord At(int kind, int entity, params string[] flags)
        {
            var record = new PlacementRecord
            {
                ["EntityType"] = kind.ToString(),
                ["EntityID"] = entity.ToString(),
                ["Position"] = "1,2,3",
                ["Rotation"] = "0,0,0,1",
            };
            foreach (var flag in flags)
                record[flag] = "True";
            return record;
        }
        // Entity 99 has no row, and the second monster lacks its default flag, so neither is
        // shown. Entity 7 waits for a quest.
        Resources.Provide(
            "disposedata",
            "zone_1",
            Placement.Pack([At(5, 5), At(5, 99), At(6, 6, "IsDefaultMonster"), At(6, 6), At(7, 7, "IsDefaultGather"), At(10, 8)])
        );
        Resources.Provide("disposedata", "zone_2", new byte[] { 1, 2, 3 });

        var zone = ConstMinimap.GetZoneInfo(1);
        // The zone is read once and the same object is returned afterwards.
        Assert.Same(zone, ConstMinimap.GetZoneInfo(1));
        List<FieldObjData> shown = [];
        zone.GetCurrentFieldObjList(shown);
        Assert.Equal(
            [("12_icon_npc", 5), ("12_icon_boss", 6), ("12_icon_portal", 8)],
            shown.Select(item => (ConstMinimap.GetMinimapIconName(item.iconType, item.subType), item.entityId))
        );
        // Quest 9 has an objective that names entity 7. The zone object stays the same, so the
        // quest must be checked on each request.
        ConstQuest.UpdateProgressQuestInfo(null, new() { quest_id = 9, quest_category = QUEST_CATEGORY.SUB });
        zone.GetCurrentFieldObjList(shown);
        Assert.Equal(7, shown[^1].entityId);
        // Data that cannot be unpacked and a zone without data both give null.
        Assert.Null(ConstMinimap.GetZoneInfo(2));
        Assert.Null(ConstMinimap.GetZoneInfo(3));
    }
}
