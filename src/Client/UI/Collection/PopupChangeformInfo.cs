/*
 * Shows the stats or the skills of a transformation on two boards, of which one is visible at a
 * time. It opens either from a table row or from an item; both ways end in Open, which stores the
 * two in fields and chooses a tab. The callback of the tabs then fills the matching board from
 * these fields, so they must be set before a tab is chosen.
 */
namespace Vandor.Client;

/// <summary>Popup with the stats and skills of a transformation.</summary>
public sealed class PopupChangeformInfo : ZonePopup<PopupChangeformInfo>
{
    public TabRow tabs;
    public SceneObject board_stat,
        stats;
    public UIScrollViewRecycle board_skill;
    public Label txt_desc;

    TData_ItemChangeform mChangeformData;
    /// <summary>
    /// Null when the popup was opened from a table row alone; the boards then take level 1.
    /// </summary>
    ITEM_INFO mItemInfo;

    public void SetChangeformInfo(TData_ItemChangeform changeformData, bool isSkillBoard) => Open(changeformData, null, isSkillBoard);

    public void SetChangeformInfo(ITEM_INFO itemInfo, bool isSkillBoard) =>
        Open(GExcelTableMgr.ItemChangeformTable.GetData(itemInfo.item_id), itemInfo, isSkillBoard);

    void Open(TData_ItemChangeform form, ITEM_INFO item, bool isSkillBoard)
    {
        if (form == null)
            return;
        Show();
        (mChangeformData, mItemInfo) = (form, item);
        // Has to be in place before the tab is chosen below, because it is what fills the board.
        tabs.Chose = tab =>
        {
            if (tab == 0)
                ShowStatBoard();
            else
                ShowSkillBoard();
        };
        tabs.Choose(isSkillBoard ? 1 : 0);
    }

    public void ShowStatBoard()
    {
        board_stat.SetActive(true);
        board_skill.Owner.SetActive(false);
        // Without an item, or with one at level 0, the figures of level 1 are shown.
        var level = mItemInfo is { equipment_level: > 0 } ? mItemInfo.equipment_level : 1;
        if (GExcelTableMgr.ItemChangeformLevelTable.TryGetData(mChangeformData.ItemID, level) is not { } row)
            return;
        List<(string Name, string Value)> lines =
        [
            Line(STAT_TYPE.Damage, row.Damage),
            Line(STAT_TYPE.Armor, row.Armor),
            Line(STAT_TYPE.MaxHP, row.MaxHP),
            Line(STAT_TYPE.MaxMP, row.MaxMP),
        ];
        // The speed is a fraction, so 0.25 becomes 25%. Without a bonus the line is left out
        // instead of showing 0%.
        if (row.GatheringSpeed > 0)
            lines.Add(
                (
                    GetLanguageText("Word_Changeform_Improving_GatheringSpeed_Growth"),
                    $"{MathF.Round(row.GatheringSpeed * 100, MidpointRounding.AwayFromZero)}%"
                )
            );
        GUtil.FillRows(
            stats,
            lines,
            static (line, stat) =>
            {
                GUtil.SetUILabelText(line, "txt_name", stat.Name);
                GUtil.SetUILabelText(line, "txt_value", stat.Value);
            }
        );
        // The empty text matters because the popup is reused: it removes the tip of the
        // transformation shown before.
        txt_desc.Text =
            mChangeformData.IsBattleform == 0
                ? ""
                : GetLanguageText(mChangeformData.AttackRangeType == 1 ? "UI_Changeform_Info_Tip1" : "UI_Changeform_Info_Tip2");
    }

    static (string, string) Line(STAT_TYPE stat, float value) => (ConstItem.GetStatName(stat), ConstItem.GetStatValue(stat, value, true));

    public void ShowSkillBoard()
    {
        board_skill.Owner.SetActive(true);
        board_stat.SetActive(false);
        board_skill.Show(
            ConstChangeform.SkillsOf(mChangeformData.ItemID),
            (row, skill) => row.Get<PopupPetInfoScrollItem>().Show(skill, mChangeformData.ItemID, mItemInfo)
        );
        board_skill.ResetPosition();
    }
}
