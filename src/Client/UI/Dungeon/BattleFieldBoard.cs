/*
 * Lists the battlefields in a tab and adapts DungeonBoard to show one of them. SetBoard finds the
 * fitting difficulty, and the base class then calls the overrides for text, rewards and buttons.
 * The rewards are the phases of a mission that counts wins; ShowReward stores its id, which
 * OnClick_Claim sends later.
 */
namespace Vandor.Client;

/// <summary>Tab that lists the battlefields, where two teams fight each other.</summary>
public sealed class BattleFieldController : DungeonTabController
{
    protected override IEnumerable<DungeonEntry> Entries() => Instances(eInstanceType.BattleField);
}

/// <summary>Board about a battlefield: the level range of the opponents, and the rewards for the number of wins.</summary>
public sealed class BattleFieldBoard : DungeonBoard
{
    /// <summary>
    /// The panel has check marks and rewards numbered from 0 to 4.
    /// </summary>
    const int MostPhases = 5;

    int _mission;

    /// <summary>
    /// With 0 difficulties the base class hides the tabs. The open upper limit keeps its clamp from
    /// lowering the difficulty that SetBoard has found.
    /// </summary>
    protected override int Difficulties => 0;
    protected override int HighestOpen => int.MaxValue;

    /// <summary>
    /// Ignores the difficulty that the caller passes. If no fitting one is found, difficulty 1 is
    /// shown.
    /// </summary>
    public override void SetBoard(TData_Zone zoneData, int difficulty) =>
        base.SetBoard(zoneData, ConstDungeon.FittingDifficulty(zoneData.ZoneID)?.DungeonDifficultyType ?? 1);

    /// <summary>Counts the free entries first; once they are used up, all entries of the day.</summary>
    protected override void ShowText()
    {
        base.ShowText();
        // Replaces the power line that the base class has just written, with other colours and
        // wording. Without a difficulty row it is left alone.
        if (mZoneInstanceDifficultyData is { RecommendBattlePower: var needed })
        {
            var (color, verdict) = VerdictOn(needed, "[70f38d]", "[01c8ff]", "[d80504]");
            var (mine, theirs) = (GUtilCore.NumberToCommaText(GetCurrentBattlePower()), GUtilCore.NumberToCommaText(needed));
            Write("txt_battle_power", StringFormatKey("UI_Dungeon_ReqiredBattlePower", mine, theirs, $"{color}{verdict}[-]"));
        }
        // Texts and both numbers change together. With 2 of 3 free entries used, it shows 2 and 3;
        // when the free ones are used up, it shows the day's count and the day's maximum.
        var (key, count, limit) = ConstDungeon.IsOverEnterCount(ZoneId)
            ? (
                "UI_Dungeon_EnterCount_Additional",
                ConstDungeon.GetDungeonDaiyEnterCount(ZoneId),
                ConstDungeon.GetDungeonDaiyMaxEnterCount(ZoneId)
            )
            : ("UI_Dungeon_EnterCount", ConstDungeon.GetDungeonEnterCount(ZoneId), ConstDungeon.GetDungeonFreeMaxEnterCount(ZoneId));
        Write("txt_enter_count", StringFormatKey(key, count, limit));
        // Turns light red as soon as the count reaches the limit that is shown.
        Child<Label>("txt_enter_count").Color = count < limit ? COLOR_WHITE : COLOR_LIGHTRED;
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
            [.. phases.Select(static phase => new ITEM_AMOUNT { item_id = phase.RewardItemID, amount = phase.RewardAmount })],
            fromLeft: true
        );
        var record = ConstQuest.GetMissionInfoByMissionID(_mission);
        // The phase index is the number of rewards already taken, so it is also the index of the
        // next one. No mission record counts as 0.
        var (taken, waits) = (Math.Max(0, record?.phase_index ?? 0), ConstQuest.HasPhaseReward(_mission));
        // The count goes on while a reward waits, so it is shown against the first number that it hasn't reached yet.
        var fought = record?.objective_value ?? 0;
        // With targets 1, 3 and 5 and 3 wins, the next target is 5 and the text shows 3 of 5. With
        // 7 wins no target is greater, so the last one is used, and Math.Min below keeps the text
        // at 5 of 5.
        var next = phases.FirstOrDefault(phase => phase.ObjectiveValue > fought) ?? phases.LastOrDefault();
        Write(
            "txt_reward_type",
            next == null ? "" : StringFormatKey("UI_BattleField_Wins", Math.Min(fought, next.ObjectiveValue), next.ObjectiveValue)
        );
        Switch("btn_claim", waits);
        for (var i = 0; i < MostPhases; i++)
            Switch("taken/spr_check_" + i, i < taken);
        // The effect is moved onto the reward that waits. After five rewards there is no child
        // called reward_5, so the index is tested before the lookup.
        Switch("MaskEffect", waits && taken < MostPhases);
        if (waits && taken < MostPhases)
            GUtilCore.GetChild(Owner, "MaskEffect").Transform.Position = GUtilCore
                .GetChild(Owner, "Reward/reward_" + taken)
                .Transform.Position;
    }

    /// <summary>
    /// The base class switches these buttons by its own rules, so they are hidden after it has run.
    /// </summary>
    protected override void ShowBtn()
    {
        base.ShowBtn();
        Switch("btn_quick_start", false);
        Switch("btn_sweep", false);
        Switch("btn_question_02", false);
    }

    protected override (string Begin, string Stop) SearchWords => ("UI_BattleField_Search", "UI_Cancel_Battlearea");

    [Callable]
    public override void OnClick_DungeonSearch() => ConstDungeon.BattleFieldFindStart(ZoneId, mDungeonDifficulty);

    [Callable]
    public void OnClick_Claim() => GamePacket.instance.SendReq_RewardMission(_mission);
}
