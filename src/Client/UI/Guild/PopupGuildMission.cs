/*
 * Lists the guild missions that still have a phase to complete, on one tab for personal and one
 * for cooperative missions. ShowPopup and a click on a tab both go through ChangeTab, which stores
 * the tab and calls PopupRefresh to rebuild the list. Each list row is a GuildMissionScrollItem,
 * which looks up the current phase, draws progress and rewards, and sends the claim for the
 * mission it last showed. A mission's phase_index counts from 0, whereas the phase table is keyed
 * from 1.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the guild missions: those of each member, and those of the whole guild.</summary>
public sealed class PopupGuildMission : ZonePopup<PopupGuildMission>
{
    public TabRow tabs;
    public UIScrollViewRecycle list;
    public SceneObject font_complete;

    eGuildMissionTabType mGuildMissionTabType;

    /// <summary>
    /// Tabs count from 0 but the enum begins with None, hence the shift by one: tab 0 gives Person
    /// (1) and tab 1 gives Cooperate (2). ChangeTab shifts back when it marks the tab.
    /// </summary>
    protected override void OnCreated() => tabs.Chose = tab => ChangeTab((eGuildMissionTabType)(tab + 1));

    /// <summary>The popup replaced the guild window, so closing it opens the guild window again.</summary>
    public override bool CloseUI()
    {
        PopupUIMgr.instance.AbsoluteClosePopup(Owner);
        GameUIWndMgr.instance.OpenWindow(eMenuType.Guild, true);
        if (GuildUIWnd.Existing.Is(out var window))
            window.SetGuildWindow(GuildController.GuildTab.None);
        return false;
    }

    public void ShowPopup(eGuildMissionTabType tabType)
    {
        Show();
        ChangeTab(tabType);
    }

    /// <summary>
    /// The type must be stored before PopupRefresh, which reads it to choose the missions. The
    /// scroll position is reset here and not in PopupRefresh, so a plain refresh doesn't ask the
    /// list to jump.
    /// </summary>
    void ChangeTab(eGuildMissionTabType tabType)
    {
        mGuildMissionTabType = tabType;
        tabs.Mark((int)tabType - 1);
        PopupRefresh();
        list.ResetPosition();
    }

    public override bool Lasts => ConstGuild.IsGuild();

    public override void PopupRefresh()
    {
        var common = mGuildMissionTabType == eGuildMissionTabType.Cooperate;
        // A mission without a progress record is paired with a new MISSION_INFO, so neither the
        // filter nor the row has to handle null. The filter drops missions without phases and
        // finished ones: with 3 phases, a phase_index of 2 stays and 3 is left out.
        List<(TData_Mission Row, MISSION_INFO Info)> open =
        [
            .. (common ? ConstGuild.GetGuildCooperativeMissionList() : ConstGuild.GetGuildPersonalMissionList())
                .Select(row =>
                    (
                        Row: row,
                        Info: (
                            common
                                ? ConstGuild.GetGuildCooperativeMissionInfoByMissionID(row.MissionID)
                                : ConstGuild.GetGuildPersonMissionInfoByMissionID(row.MissionID)
                        ) ?? new MISSION_INFO()
                    )
                )
                .Where(mission =>
                    GExcelTableMgr.MissionPhaseTable.TryGetDataListById(mission.Row.MissionID) is { } phases
                    && mission.Info.phase_index < phases.Count
                ),
        ];
        list.Show(open, static (row, mission) => row.Get<GuildMissionScrollItem>().ShowAchievementScrollItem(mission.Row, mission.Info));
        font_complete.SetActive(open.Count == 0);
    }
}

/// <summary>List row for a guild mission with its current phase.</summary>
public sealed class GuildMissionScrollItem : Component
{
    public Sprite spr_icon;
    public Slider progress;
    public Label txt_name,
        txt_desc,
        txt_reward_person,
        txt_reward_guild;
    public Sprite btn_reward_person,
        btn_reward_guild;
    public Button btn_claim;

    int _mission;

    public void ShowAchievementScrollItem(TData_Mission missionData, MISSION_INFO missionInfo)
    {
        _mission = missionData.MissionID;
        // The mission must have phases in the table, which the popup's filter ensures before a row
        // is shown.
        var phases = GExcelTableMgr.MissionPhaseTable.TryGetDataListById(_mission).Count;
        // Turns the index into a table key: phase_index 0 reads phase 1. The cap keeps the key on
        // the last phase if the index has run past it.
        var number = Math.Min(phases, missionInfo.phase_index + 1);
        if (GExcelTableMgr.MissionPhaseTable.TryGetData(_mission, number) is not { } phase)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_icon, missionData.IconAtlas, missionData.IconSprite);
        var (name, desc) = (GetLanguageText(missionData.Name), GetLanguageText(phase.Descriptions));
        // The numeral tells the phases of one mission apart, so a mission with a single phase goes
        // without.
        txt_name.Text = phases == 1 ? name : $"{name} {ChangeIntToRomanNumeric(number)}";
        txt_desc.Text =
            phase.ObjectiveValue > 1
                ? $"{desc} ({GUtilCore.NumberToCommaText(missionInfo.objective_value)}/{GUtilCore.NumberToCommaText(phase.ObjectiveValue)})"
                : desc;
        // The cast avoids integer division: 50 of 200 gives 0.25 and not 0. An objective below 1
        // counts as full, which also avoids dividing by zero, and progress beyond the objective
        // stops at 1.
        progress.Value = phase.ObjectiveValue < 1 ? 1 : Math.Min(1, (float)missionInfo.objective_value / phase.ObjectiveValue);
        ShowReward(btn_reward_person, txt_reward_person, phase.RewardItemID, phase.RewardAmount);
        ShowReward(btn_reward_guild, txt_reward_guild, phase.GuildRewardItemID, phase.GuildRewardAmount);
        btn_claim.Owner.SetActive(missionInfo.objective_value >= phase.ObjectiveValue);
    }

    /// <summary>
    /// An item ID that isn't in the item table means no reward here, so both the icon and the
    /// amount are hidden. They are switched on again for a valid item because rows are reused.
    /// </summary>
    static void ShowReward(Sprite icon, Label amount, int item, int count)
    {
        var row = GExcelTableMgr.ItemTable.TryGetData(item);
        icon.Owner.SetActive(row != null);
        amount.Owner.SetActive(row != null);
        if (row == null)
            return;
        GUtil.SetUISpriteAtlasSpr(icon, row.IconAtlas, row.IconSprite);
        amount.Text = GUtilCore.NumberToCommaText(count);
    }

    [Callable]
    public void OnClick_Claim() => GamePacket.instance.SendReq_RewardMission(_mission);
}

/// <summary>
/// The order of the values is tied to the order of the tabs, since ChangeTab and the tab callback
/// convert by adding or subtracting one. None has no tab.
/// </summary>
public enum eGuildMissionTabType
{
    None,
    Person,
    Cooperate,
}
