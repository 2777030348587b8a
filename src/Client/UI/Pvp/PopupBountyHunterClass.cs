/*
 * Shows a row for each entry of PKBuffTable and scrolls to the hero's own grade. ShowPopup fills
 * the list through BountyHunterClassSlot.SetInfo. Popup and slot both ask ConstPvp for the current
 * grade, one to find the scroll position and the other to mark the row.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup that lists the grades from renegade to bounty hunter, with their requirements and effects.</summary>
public sealed class PopupBountyHunterClass : ZonePopup<PopupBountyHunterClass>
{
    public UIScrollViewRecycle list;

    public static void ShowPopup()
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        var (rows, mine) = (GExcelTableMgr.PKBuffTable.arrayData, ConstPvp.GetRenegadeStateID_fromPKBuffTable());
        popup.list.Show(rows, static (node, row) => node.Get<BountyHunterClassSlot>().SetInfo(row));
        popup.list.ResetPosition();
        // Has to follow ResetPosition, which would otherwise undo the scrolling.
        popup.list.ScrollTo(Array.FindIndex(rows, row => row.RenegadeStateID == mine), instant: true);
    }
}

/// <summary>List row for a grade.</summary>
public sealed class BountyHunterClassSlot : Component
{
    /// <summary>
    /// Color tags passed as the first argument of the requirement text, ahead of the number.
    /// </summary>
    const string Lawful = "[42a3fe]",
        Chaotic = "[d05546]";

    /// <summary>
    /// A stat that is missing here is still shown with its value, but with an empty icon.
    /// </summary>
    static readonly Dictionary<STAT_TYPE, (string Atlas, string Sprite)> Icons = new()
    {
        [STAT_TYPE.Damage] = ("MainUI_Atlas2", "01_icon_damage"),
        [STAT_TYPE.Armor] = ("MainUI_Atlas2", "01_icon_armor"),
        [STAT_TYPE.MaxHP] = ("MainUI_Atlas2", "01_icon_life"),
        [STAT_TYPE.MaxMP] = ("MainUI_Atlas2", "01_icon_mana"),
        [STAT_TYPE.ExpRate] = ("MainUI_Atlas2", "01_icon_exp_02"),
        [STAT_TYPE.GoldRate] = ("MainUI_Atlas2", "01_icon_gold_02"),
        [STAT_TYPE.ItemDropRate] = ("ItemEquipMisc3_Atlas", "pouch1"),
    };

    public Sprite spr_icon;
    public Label txt_name,
        txt_require;
    public SceneObject spr_stats_background,
        mine;

    public void SetInfo(TData_PKBuff row)
    {
        if (row == null)
            return;
        mine.SetActive(row.RenegadeStateID == ConstPvp.GetRenegadeStateID_fromPKBuffTable());
        GUtil.SetUISpriteAtlasSpr(spr_icon, "PVPUI_Atlas", row.IconSprite);
        txt_name.Text = GetLanguageText(row.Name);
        // A grade without an effect gets the fixed text for normal heroes. For the others the sign
        // picks the color: a MaxTendency of 500 is Lawful, while 0 or -500 is Chaotic.
        txt_require.Text =
            row.BuffStateEffectID == 0
                ? GetLanguageText("Pkbuff_Normal_Desc")
                : StringFormatKey(
                    "UI_Bounty_GradeRequirementTendency",
                    row.MaxTendency > 0 ? Lawful : Chaotic,
                    row.MaxTendency.ToString(CultureInfo.InvariantCulture)
                );
        var stats = GExcelTableMgr.StatusEffectStatTable.TryGetDataListById(row.BuffStateEffectID) ?? [];
        // The icons are named spr_icon_00 to spr_icon_03, so a fifth stat would not be shown.
        for (var i = 0; i < 4; i++)
        {
            var icon = GUtilCore.GetChild<Sprite>(spr_stats_background, "spr_icon_0" + i);
            icon.Owner.SetActive(i < stats.Count);
            // The loop goes on instead of stopping, because a reused row may still show icons from
            // a grade with more stats.
            if (i >= stats.Count)
                continue;
            if (Icons.TryGetValue((STAT_TYPE)stats[i].StatType, out var look))
                GUtil.SetUISpriteAtlasSpr(icon, look.Atlas, look.Sprite);
            else
                icon.SpriteName = "";
            GUtil.SetUILabelText(icon.Owner, "txt_stat_value", ConstPvp.EffectValue(stats[i]));
        }
    }
}
