/*
 * Fills a recycled list with one row per elixir, ordered by Sort. Refresh hands the table rows to
 * the list, which calls the static Fill with a row object and an item ID. One value, why, drives
 * the grey text, the badge and the state of the use button, so these three agree.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that lists all elixirs: the stat each one raises, the hero's progress with it, and how many are in the bag.</summary>
public sealed class ElixirController : Component
{
    const string Gray = BBC_COLOR_LIGHTGRAY;

    public UIScrollViewRecycle list;

    public void Refresh() =>
        list.Show(
            [.. GExcelTableMgr.ItemElixirTable.dicData.Values.OrderBy(row => row.Sort)],
            static (row, elixir) => Fill(row, elixir.ItemID)
        );

    /// <summary>
    /// Gives 0 when the hero's list has no entry for the stat.
    /// </summary>
    static float Reached(int stat) => GetMyCharInfo()._elixirStatList.Find(known => (int)known.stat_type == stat)?.value ?? 0;

    static void Fill(SceneObject row, int itemId)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(itemId) is not { } item)
            return;
        var stats = GExcelTableMgr.ItemElixirStatTable.TryGetDataListById(itemId) ?? [];
        var held = ConstItem.GetItemInfoByItemId(itemId)?.amount ?? 0;
        // The first reason that applies wins: none held, then whatever WhyUnfit reports, then no
        // stat with a use left. One usable stat is enough for null, so an elixir with two stats,
        // one of them full, can still be used.
        var why =
            held < 1 ? GetLanguageText("UI_Elixir_HasNone")
            : ConstItem.WhyUnfit(item) is { } unfit ? unfit
            : stats.Exists(stat => GameUtil.GetElixirUses(stat) >= 1) ? null
            : GetLanguageText("UI_Elixir_GivesNoMore");
        var (cell, shade) = (GUtilCore.GetChild<ItemSlotEquip>(row, "cell"), why == null ? "" : Gray);
        cell.SetItemID(itemId, held);
        cell.SetItemCountText(shade + GUtilCore.NumberToCommaText(held));
        GUtil.SetUILabelText(row, "txt_elixir_name", shade + GetLanguageText(item.Name));
        for (var line = 0; line < 2; line++)
        {
            // Both lines are written even if the elixir has a single stat, so that empty text
            // replaces what a reused row showed before.
            var (name, value) = ("", "");
            if (line < stats.Count && GExcelTableMgr.CharacterStatTypeTable.TryGetData(stats[line].StatType) is { } type)
            {
                var stat = stats[line];
                // Bounds of 5 and 5 read "5", while 3 and 8 read "3 ~ 8".
                var range = stat.MinStatValue == stat.MaxStatValue ? $"{stat.MinStatValue}" : $"{stat.MinStatValue} ~ {stat.MaxStatValue}";
                name = $"{Gray}{GetLanguageText(type.Name)}[-] [70f38d]+{range}[-]";
                value = string.Create(
                    CultureInfo.InvariantCulture,
                    $"{Reached(stat.StatType):0.#}{Gray} / {GameUtil.GetClassElixirMaxStat((STAT_TYPE)stat.StatType):#,##0}[-]"
                );
            }
            GUtil.SetUILabelText(row, $"txt_stat_name_{line}", name);
            GUtil.SetUILabelText(row, $"txt_stat_value_{line}", value);
        }
        var use = GUtilCore.GetChild<Button>(row, "btn_use");
        WhyNot.Set(use, why);
        GUtilCore.GetChild<UIBadge>(row, "btn_use/spr_badge").ShowBadge(why == null);
        GUtil.SetUIButtonOnClickEvent(use, () => GameUtil.ItemElixirUseCheck(itemId));
    }
}
