/*
 * Two quest pages, one for achievements by category and one for open daily goals, share the row
 * AchievementScrollItem. Both take their goals from ConstQuest, reuse row objects through Row with
 * a running count, and hide the surplus with HideFrom. A row combines the table data of a goal
 * with the hero's stored progress. Its claim button only sends a request, so the page has to be
 * refreshed once the progress changes.
 */
namespace Vandor.Client;

/// <summary>Page that lists the achievements by category.</summary>
public sealed class AchievementController : QuestPage
{
    public TabRow tabs;
    public ScrollView scroll;
    public Grid list;
    public Label txt_points;

    readonly List<AchievementScrollItem> mScrollItemList = [];

    public List<AchievementScrollItem> _mScrollItemList => mScrollItemList;

    protected override void OnCreated() =>
        tabs.Chose = _ =>
        {
            Refresh();
            // Done only on a change of tab, since the new category may be shorter. A plain Refresh
            // keeps the player's place in the list.
            scroll.ResetPosition();
        };

    /// <summary>
    /// A negative index, for no tab chosen yet, becomes the first tab.
    /// </summary>
    protected override void OnEnabled() => tabs.Choose(Math.Max(0, tabs.Chosen));

    public override void Refresh()
    {
        txt_points.Text = GUtilCore.NumberToCommaText(GetMyCharInfo()._myCharSpecificInfo._achievementPoint);
        var shown = 0;
        // Categories count from 1 and tabs from 0, so the tabs must stand in the order of the
        // enum.
        foreach (var row in ConstQuest.GetAchievementListBySubCategory((eMissionSubCategoryType)(tabs.Chosen + 1)))
            Row(mScrollItemList, shown++, list).ShowAchievementScrollItem(row);
        HideFrom(mScrollItemList, shown);
        list.Reposition();
        // All tabs are checked, not just the chosen one, so the dots also point to rewards waiting
        // in other categories.
        for (var i = 0; i < tabs.Transform.ChildCount; i++)
            GUtilCore.SetActive(
                tabs.Transform.GetChild(i).Owner,
                "dot",
                ConstQuest
                    .GetAchievementListBySubCategory((eMissionSubCategoryType)(i + 1))
                    .Exists(static row => ConstQuest.HasPhaseReward(row.MissionID))
            );
    }
}

/// <summary>Page that lists the daily goals that aren't completed yet.</summary>
public sealed class ActivityController : QuestPage
{
    public ScrollView scroll;
    public Grid list;
    public SceneObject font_complete;

    readonly List<AchievementScrollItem> scrollItemList = [];

    protected override void OnEnabled()
    {
        Refresh();
        scroll.ResetPosition();
    }

    public override void Refresh()
    {
        var shown = 0;
        // The count rises only for unfinished goals, so the rows in use stay without gaps.
        foreach (var row in ConstQuest.GetActivityList())
            if (!ConstQuest.IsMissionFinished(row.MissionID))
                Row(scrollItemList, shown++, list).ShowAchievementScrollItem(row);
        HideFrom(scrollItemList, shown);
        list.Reposition();
        // Also appears when there are no daily goals at all.
        font_complete.SetActive(shown == 0);
    }
}

/// <summary>List row for a goal: the progress, the reward, and the button to claim it.</summary>
public sealed class AchievementScrollItem : Component
{
    public Sprite spr_icon;
    public ProgressBar spr_progress;
    public Label txt_name,
        txt_desc,
        txt_point;
    public SceneObject reward,
        btn_claim,
        complete;

    TData_Mission mMissionData;

    /// <summary>
    /// Draws the phase the hero is working on. The goal must have at least one row in
    /// MissionPhaseTable, because the phase found there is used for texts, progress and reward.
    /// </summary>
    public void ShowAchievementScrollItem(TData_Mission missionData)
    {
        mMissionData = missionData;
        var phases = GExcelTableMgr.MissionPhaseTable.TryGetDataListById(missionData.MissionID);
        // A goal without stored progress is drawn as a new one, with no phase done.
        var info = ConstQuest.GetMissionInfoByMissionID(missionData.MissionID) ?? new MISSION_INFO { mission_id = missionData.MissionID };
        // Phases count from 1, while phase_index is the number already done. With three phases, an
        // index of 1 gives step 2; an index of 3 would give 4 and is held at 3, so a completed
        // goal keeps showing its last phase.
        var step = Math.Min(phases.Count, info.phase_index + 1);
        var phase = GExcelTableMgr.MissionPhaseTable.TryGetData(missionData.MissionID, step);
        var name = GetLanguageText(missionData.Name);
        // The numeral is left out when there is only one phase to tell apart.
        txt_name.Text = phases.Count == 1 ? name : $"{name} {ChangeIntToRomanNumeric(step)}";
        txt_desc.Text = GetLanguageText(phase.Descriptions);
        if (missionData.IsProgresShowable == 1)
            txt_desc.Text += $" ({GUtilCore.NumberToCommaText(info.objective_value)}/{GUtilCore.NumberToCommaText(phase.ObjectiveValue)})";
        // Progress beyond the target fills the bar without overrunning it: 12 of 10 gives 1. A
        // target of 0 leaves it empty and avoids the division.
        spr_progress.Value = phase.ObjectiveValue > 0 ? Math.Clamp((float)info.objective_value / phase.ObjectiveValue, 0, 1) : 0;
        GUtil.SetUISpriteAtlasSpr(spr_icon, missionData.IconAtlas, missionData.IconSprite);
        QuestReward.Fill(reward, [new ITEM_AMOUNT { item_id = phase.RewardItemID, amount = phase.RewardAmount }]);
        GUtilCore.SetActive(txt_point, phase.AchievementPoint > 0);
        txt_point.Text = GUtilCore.NumberToCommaText(phase.AchievementPoint);
        btn_claim.SetActive(ConstQuest.HasPhaseReward(missionData.MissionID));
        complete.SetActive(info.phase_index >= phases.Count);
    }

    [Callable]
    public void OnClick_Claim() => GamePacket.instance.SendReq_RewardMission(mMissionData.MissionID);
}
