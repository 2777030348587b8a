/*
 * Covers the client's state for quests, missions, the party, zone placements and storage, one area
 * per test. The constructor installs empty tables and stops the clock at a known time, and each
 * test takes only the rows it needs. Most tests then feed in records as the server would send them
 * and read the state back through the static classes. That state builds up within a test, so the
 * order of the calls is part of each case.
 */
namespace Vandor.Client.Tests;

public class QuestAndPartyTests : ClientTest
{
    readonly GameTables _tables = new();

    public QuestAndPartyTests()
    {
        GExcelTableMgr.Use(_tables);
        Clock.SetUtcNow(new(2026, 3, 10, 14, 0, 0, DateTimeKind.Utc));
    }

    /// <summary>
    /// Index and value are assigned only when passed, so that an update can leave them out, which
    /// differs from sending 0.
    /// </summary>
    static QUEST_PROGRESS_INFO Quest(int id, QUEST_CATEGORY category = QUEST_CATEGORY.MAIN, int? index = null, int? value = null)
    {
        var info = new QUEST_PROGRESS_INFO
        {
            quest_id = id,
            quest_category = category,
            quest_progress_type = QUEST_PROGRESS_TYPE.WORK,
        };
        if (index is { } i)
            info.quest_objective_index = i;
        if (value is { } v)
            info.quest_objective_value = v;
        return info;
    }

    /// <summary>
    /// Takes the wall clock of the server and encodes it as if it were UTC, which is the form
    /// complete_time has here.
    /// </summary>
    static long ServerTime(int day, int hour) => new DateTimeOffset(2026, 3, day, hour, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    [Fact]
    public void A_new_main_quest_replaces_the_old_one()
    {
        // The first argument names a quest to remove and the second one to add or change. The
        // result is true for the update that finishes the quest, and false for this first one.
        Assert.False(ConstQuest.UpdateProgressQuestInfo(null, Quest(100, index: 2)));
        ConstQuest.UpdateProgressQuestInfo(null, Quest(7, QUEST_CATEGORY.SUB));
        // Progress is at quest 100, objective 2. That point itself is not yet passed, but
        // objective 1 is, and so is any objective of the lower quest 99.
        Assert.Equal(
            [false, true, true],
            new[] { (100, 2), (100, 1), (99, 9) }.Select(point => ConstQuest.IsUnLockQuest(point.Item1, point.Item2))
        );
        var done = Quest(100);
        done.quest_progress_type = QUEST_PROGRESS_TYPE.FINISHED;
        Assert.True(ConstQuest.UpdateProgressQuestInfo(null, done));
        // The finishing update carried no index, so the 2 from before must remain.
        Assert.Equal(2, ConstQuest.GetMainQuestProgressInfo().quest_objective_index);
        ConstQuest.UpdateProgressQuestInfo(null, Quest(101));
        // Quest 101 takes the place of main quest 100, while the sub quest 7 is untouched.
        Assert.Equal([7, 101], ConstQuest.GetProgressQuestList().Select(info => info.quest_id));
        ConstQuest.UpdateProgressQuestInfo(new() { quest_id = 7, quest_category = QUEST_CATEGORY.SUB }, null);
        Assert.Equal([101], ConstQuest.GetProgressQuestList().Select(info => info.quest_id));
    }

    [Fact]
    public void A_day_of_quests_ends_at_the_reset_hour()
    {
        // The day of quests begins at 05:00, so the completion at 06:00 belongs to the 10th and
        // the one at 03:00 to the day before.
        ConstDataMgr.mDayStartTime = 5;
        ConstQuest.SetCompleteQuestInfo(
            new()
            {
                quest_id = 1,
                quest_category = QUEST_CATEGORY.SUB,
                complete_time = ServerTime(10, 6),
            }
        );
        ConstQuest.SetCompleteQuestInfo(
            new()
            {
                quest_id = 2,
                quest_category = QUEST_CATEGORY.SUB,
                complete_time = ServerTime(10, 3),
            }
        );
        // It is now 23:00 on the 10th by the server's clock.
        Assert.Equal(1, ConstQuest.GetCompleteSubQuestCount());
        // The server is nine hours ahead of UTC: this is 04:59 on the 11th, still within the same
        // day of quests. Two minutes later it is 05:01, the count starts again and quest 1 may be
        // repeated.
        Clock.SetUtcNow(new(2026, 3, 10, 19, 59, 0, DateTimeKind.Utc));
        Assert.Equal((1, false), (ConstQuest.GetCompleteSubQuestCount(), ConstQuest.IsDateSubQuestPossible(QUEST_CATEGORY.SUB, 1)));
        Clock.SetUtcNow(new(2026, 3, 10, 20, 1, 0, DateTimeKind.Utc));
        Assert.Equal((0, true), (ConstQuest.GetCompleteSubQuestCount(), ConstQuest.IsDateSubQuestPossible(QUEST_CATEGORY.SUB, 1)));
    }

    [Fact]
    public void Missions_show_waiting_rewards_first()
    {
        _tables.MissionTable.Take(
            (TData_Mission[])
                [
                    .. Enumerable
                        .Range(1, 4)
                        .Select(id => new TData_Mission { MissionID = id, MissionCategoryType = (int)eMissionCategoryType.DailyMission }),
                ]
        );
        // Mission 4 gets no phases and is therefore missing from the list. The others need 10 and
        // then 20.
        _tables.MissionPhaseTable.Take(
            (TData_MissionPhase[])
                [
                    .. Enumerable
                        .Range(1, 3)
                        .SelectMany(id =>
                            new[] { 1, 2 }.Select(index => new TData_MissionPhase
                            {
                                MissionID = id,
                                Index = index,
                                ObjectiveValue = index * 10,
                            })
                        ),
                ]
        );
        ConstUtil
            .GetMyCharInfo()
            .SetMissionInfo(
                new()
                {
                    mission_id = 2,
                    phase_index = 2,
                    objective_value = 20,
                }
            );
        // A value of 12 is past the 10 of the first phase, and no phase index is set, so this
        // mission has a reward waiting and must lead the list.
        var ready = new MISSION_INFO { mission_id = 3, objective_value = 12 };
        GetMyCharInfo().SetMissionInfo(ready);
        Assert.Equal([3, 2, 1], ConstQuest.GetActivityList().Select(row => row.MissionID));
        // The same record is asked about twice: the first call reports completion and the second
        // no longer does. Select runs the calls in order, so the second sees what the first left
        // behind.
        Assert.Equal([true, false], new[] { ready, ready }.Select(ConstQuest.IsMissionComplete));
        // The third number is the objective value. Text with fewer parts, without numbers, empty
        // or null gives null instead of an exception.
        Assert.Equal(300, ConstQuest.ConvertStringToMissionInfo("12,1,300").objective_value);
        Assert.All(new[] { "12,1", "", "a,b,c", null }, text => Assert.Null(ConstQuest.ConvertStringToMissionInfo(text)));
    }

    [Fact]
    public void A_members_update_changes_only_what_it_carries()
    {
        GetMyCharInfo().SetPartyInfo(new() { party_id = 5, party_leader_id = 1 });
        ConstParty.AddPartyMember(
            new()
            {
                char_id = 1,
                name = "Ann",
                level = 3,
            }
        );
        // Name and level are left unset here, and the member must keep those it had. The object ID
        // is new and is taken over.
        var update = new PARTY_MEMBER_INFO { char_id = 1, object_id = 77 };
        update.stat_list.Add(new() { stat_type = STAT_TYPE.HP, value = 50 });
        update.stat_list.Add(new() { stat_type = STAT_TYPE.Damage, value = 9 });
        ConstParty.AddPartyMember(update);
        var ann = Assert.Single(ConstParty.GetPartyInfo().member_list);
        // HP arrives with its 50, but Damage reads as 0 although the update carries 9, so not
        // every kind of stat is kept for members.
        Assert.Equal(
            ("Ann", 3, 77, 50f, 0f),
            (
                ann.name,
                ann.level,
                ann.object_id,
                ConstParty.GetPartyMemberStatValue(ann, STAT_TYPE.HP),
                ConstParty.GetPartyMemberStatValue(ann, STAT_TYPE.Damage)
            )
        );
        // Character 1 is the leader and the only member, so the party ends with its removal.
        ConstParty.RemovePartyMember(1);
        Assert.False(ConstParty.IsParty());
    }

    [Fact]
    public void Placements_are_named_by_zone_difficulty_and_quest()
    {
        _tables.ZoneTable.Take(
            (TData_Zone[])
                [
                    new() { ZoneID = 12, Name = "field" },
                    new()
                    {
                        ZoneID = 501,
                        IsInstanceZone = 1,
                        ZoneUIType = (int)eZoneUIType.PetRace,
                    },
                ]
        );
        _tables.QuestTable.Take((TData_Quest[])[new() { QuestID = 3001 }]);
        // Enters a zone with a parameter and then asks for the file name of a zone that may be
        // another one.
        string At(int zone, int parameter, int asked)
        {
            GetMyCharInfo().SetEnterZoneInfo(zone, new(), true, parameter);
            return ConstDungeon.GetZoneDisposeFileName(asked);
        }
        // In a field the parameter counts as a quest, and only if the quest has a row: 3001 has
        // one, 3002 has not. In an instance zone it is the difficulty, giving zone_501_2. In the
        // last case the zone asked for is not the one entered, so the parameter is ignored.
        Assert.Equal(
            ["zone_12", "zone_12_q3001", "zone_12", "zone_501_2", "zone_12"],
            [At(12, 0, 12), At(12, 3001, 12), At(12, 3002, 12), At(501, 2, 501), At(501, 3001, 12)]
        );
        // These answers depend on zone 501, which the last call above entered; its PetRace type
        // counts as an event but not as an elite one. Zone -5 has no row.
        Assert.Equal(
            [true, false, false],
            new[] { ConstDungeon.IsEventDungeon(), ConstDungeon.IsEliteEventDungeon(), ConstDungeon.IsDungeon(-5) }
        );
    }

    [Fact]
    public void Storage_tabs_narrow_from_the_top_down()
    {
        _tables.ItemTable.Take(
            (TData_Item[])[new() { ItemID = 1, ItemType = 14 }, new() { ItemID = 2, ItemType = 14 }, new() { ItemID = 3, ItemType = 7 }]
        );
        _tables.ItemEquipmentTable.Take(
            (TData_ItemEquipment[])[new() { ItemID = 1, EquipmentType = 1 }, new() { ItemID = 2, EquipmentType = 2 }]
        );
        // Rows with Depth 99 are not tabs but filters for their parent: row 2 limits tab 1 to
        // ItemType 14, and row 4 limits tab 3 to EquipmentType 2. Row 5 stands before its parent 6
        // on purpose.
        _tables.StorageCategoryTable.Take(
            (TData_StorageCategory[])
                [
                    new() { Index = 1, Depth = 1 },
                    new()
                    {
                        Index = 2,
                        ParentIndex = 1,
                        Depth = 99,
                        FilterType = 1,
                        FilterValue = 14,
                    },
                    new()
                    {
                        Index = 3,
                        ParentIndex = 1,
                        Depth = 2,
                    },
                    new()
                    {
                        Index = 4,
                        ParentIndex = 3,
                        Depth = 99,
                        FilterType = 2,
                        FilterValue = 2,
                    },
                    new()
                    {
                        Index = 5,
                        ParentIndex = 6,
                        Depth = 2,
                    },
                    new() { Index = 6, Depth = 1 },
                ]
        );
        // Builds the tree from the table, so the rows have to be in place first.
        ConstStorage.InventoryCategorize_Setup();
        List<ITEM_INFO> items =
        [
            new() { item_id = 1 },
            new() { item_id = 2 },
            new() { item_id = 2, expiry_time = 9 },
            new() { item_id = 3 },
        ];
        // Item 3 fails the type filter, and the second item 2 is dropped because its expiry time
        // is long past.
        Assert.Equal([1, 2], ConstStorage.GetCategorizeNode(1).ApplyFilter(items).Select(item => item.item_id));
        Assert.Equal([2], ConstStorage.GetCategorizeNode(3).ApplyFilter(items).Select(item => item.item_id));
        // Only the rows of Depth 1 hang from the root; the filter rows and tab 5 do not appear.
        Assert.Equal([1, 6], ConstStorage.InventoryCategorizeRootNode.Child.Select(node => node.Index));
        Assert.True(ConstStorage.GetCategorizeNode(1).IsMyChild(ConstStorage.GetCategorizeNode(3)));
        // Parents are looked up while the rows are read in order, so a child listed before its
        // parent has none.
        Assert.Null(ConstStorage.GetCategorizeNode(5).Parent);

        // Entry 4 leaves its amount unset and is stored, while an amount given as 0 means that
        // nothing is left, so entry 5 is not added.
        ConstStorage.UpdateMyStorage([new() { serial_number = 4, item_id = 3 }, new() { serial_number = 5, amount = 0 }]);
        Assert.Single(ConstStorage.GetListStored());
        // The serial number alone identifies the entry to remove; the item ID is not needed.
        ConstStorage.UpdateMyStorage(new ITEM_INFO { serial_number = 4, amount = 0 });
        Assert.Empty(ConstStorage.GetListStored());
    }
}
