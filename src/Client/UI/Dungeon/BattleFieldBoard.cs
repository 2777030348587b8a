namespace Vandor.Client;

/// <summary>The fields where two teams meet.</summary>
public sealed class BattleFieldController : DungeonTabController
{
    protected override IEnumerable<DungeonEntry> Entries() => Instances(eInstanceType.BattleField);

    [Badge(eBadgeType.PVPTab_BattleField, eBadgeType.MenuPvp)]
    public static bool HasReward() =>
        Instances(eInstanceType.BattleField)
            .Any(static entry =>
                ConstQuest.HasPhaseReward(ConstDungeon.GetZoneMissionId(entry.Zone.ZoneID, eMissionCategoryType.Miscellaneous))
            );
}

/// <summary>My level decides against whom I fight; wins add up to a row of rewards.</summary>
public sealed class BattleFieldBoard : DungeonBoard
{
    int _mission;

    protected override int Difficulties => 0;
    protected override int HighestOpen => int.MaxValue;

    public override void SetBoard(TData_Zone zoneData, int difficulty)
    {
        var rows = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetDataListById(zoneData.ZoneID) ?? [];
        var row =
            rows.Find(row =>
                ConstDungeon.CanRegistDungeon(zoneData.ZoneID, row.DungeonDifficultyType) != ConstDungeon.DungeonRegistResult.LevelCap
            ) ?? rows.LastOrDefault();
        base.SetBoard(zoneData, row?.DungeonDifficultyType ?? 1);
    }

    protected override void ShowReward()
    {
        Switch("txt_drop_rate", false);
        Switch("btn_question_01", false);
        Switch("DailyRewardCompleted", false);
        _mission = ConstDungeon.GetZoneMissionId(ZoneId, eMissionCategoryType.Miscellaneous);
        var phases = GExcelTableMgr.MissionPhaseTable.TryGetDataListById(_mission) ?? [];
        QuestReward.Fill(
            GUtilCore.GetChild(Owner, "Reward"),
            [.. phases.Select(static phase => new ITEM_AMOUNT { item_id = phase.RewardItemID, amount = phase.RewardAmount })]
        );
        var record = ConstQuest.GetMissionInfoByMissionID(_mission);
        var next = phases.Count == 0 ? null : phases[Math.Min(record?.phase_index ?? 0, phases.Count - 1)];
        Write(
            "txt_reward_type",
            next == null ? "" : ConstUtil.StringFormatKey("UI_BattleField_Wins", record?.objective_value ?? 0, next.ObjectiveValue)
        );
        Switch("btn_claim", ConstQuest.HasPhaseReward(_mission));
    }

    protected override void ShowBtn()
    {
        base.ShowBtn();
        Switch("btn_quick_start", false);
        Switch("btn_sweep", false);
        Switch("btn_question_02", false);
        GUtil.SetUIButtonLabel(
            Child<Button>("btn_dungeon_search"),
            Text(ConstDungeon.IsDungeonSearching(ZoneId, mDungeonDifficulty) ? "UI_Cancel_Battlearea" : "UI_BattleField_Search")
        );
    }

    protected override void Find() => ConstDungeon.BattleFieldFindStart(ZoneId, mDungeonDifficulty);

    [Callable]
    public void OnClick_Claim() => GamePacket.instance.SendReq_RewardMission(_mission);
}
