/*
 * Lets the player plan mastery points before sending them. Clicks on the add buttons only raise
 * counts in _added and redraw; OnClick_Apply sends them all in one request and sets _asked, which
 * locks the buttons. PopupRefresh notices the result by comparing the current total of spent
 * points with the one kept in _spent, and a difference clears both plan and lock. If the total
 * stays the same, a timer calls Unlock, which keeps the plan. Opening and closing the popup both
 * discard it.
 */
namespace Vandor.Client;

/// <summary>Popup for spending mastery points on stats. Points are spent only after the player confirms, and only once.</summary>
public sealed class PopupMasteryStat : BasePopup
{
    /// <summary>
    /// Indexed by category from 1 to 3. Entry 0 of Colors serves any other category, while Pictures
    /// is read only for 1 to 3.
    /// </summary>
    static readonly string[] Colors = ["[ffffff]", "[ffc100]", "[d05546]", "[42a3fe]"],
        Pictures = ["", "BasicBattle", "CriticalHit", "SkillnPvP"];

    /// <summary>Battle power that one point is worth, whichever stat it goes into.</summary>
    const float PowerPerPoint = 10;

    public Label txt_level,
        txt_able_point,
        txt_hint;
    public SceneObject StatGroup;
    public Button btn_apply;

    /// <summary>
    /// Planned points by stat type, not yet sent. An entry appears only with a stat's first point,
    /// so an empty dictionary means that nothing is planned.
    /// </summary>
    readonly Dictionary<int, int> _added = [];
    bool _asked;
    float _spent;

    protected override void OnEnabled() => ResetStatAddCount();

    protected override void OnDisabled() => ResetStatAddCount();

    static float AllSpent => GetMyCharInfo()._masteryStatList.Sum(static stat => stat.value);

    void ResetStatAddCount()
    {
        _added.Clear();
        // Must be taken anew here. With the old total left in place, each later PopupRefresh would
        // find a difference and clear the plan again.
        _spent = AllSpent;
        _asked = false;
        // Drops the timer of an earlier request, which could otherwise unlock the next one too
        // soon.
        Cancel(Unlock);
    }

    static IEnumerable<TData_MasteryStat> StatsOf(int category) =>
        GExcelTableMgr.MasteryStatTable.dicData.Values.Where(row => row.MasteryStatCategoryType == category).OrderBy(row => row.StatType);

    /// <summary>
    /// Planned points count as used: 5 points with 2 planned on one stat and 1 on another of the
    /// same category leave 2.
    /// </summary>
    int Left(int category) =>
        GetCurrentMasteryStatPoint((eMasteryStatCategodyType)category)
        - StatsOf(category).Sum(row => _added.GetValueOrDefault(row.StatType));

    /// <summary>How the first points are earned; null if my hero has had some.</summary>
    static string WhyNoneYet =>
        GetCurrentMasteryLevel() < 1 ? StringFormatKey("UI_Mastery_Begins", (int)ConstDataMgr.GetDesignerConfigValue("MaxLevel", 0)) : null;

    static float Spent(int stat) => GetMyCharInfo()._masteryStatList.Find(known => (int)known.stat_type == stat)?.value ?? 0;

    static string Remaining(int points) =>
        $"{GetLanguageText("UI_Character_MasteryStatPopUp_RemainPoint")} : {(points < 1 ? "[adb0b4]" : "[70f38d]")}{points}";

    public override void PopupRefresh()
    {
        // The server has spent the chosen points or refunded all of them, so the choice starts over.
        if (_spent != AllSpent)
            ResetStatAddCount();
        txt_level.Text = $"{GetLanguageText("UI_Character_MasteryLevel")} {GetCurrentMasteryLevel()}";
        // Counts the plan of all categories together, while each block below subtracts only its
        // own.
        txt_able_point.Text = Remaining(GetCurrentAllMasteryStatPoint() - _added.Values.Sum());
        txt_hint.Text = WhyNoneYet ?? "";
        // A pending request goes first, then any plan enables the button. Without a plan, the text
        // tells whether mastery hasn't begun, points wait to be placed, or there are none.
        WhyNot.Set(
            btn_apply,
            _asked ? GetLanguageText("UI_Why_Asked")
                : _added.Count > 0 ? null
                : WhyNoneYet ?? GetLanguageText(GetCurrentAllMasteryStatPoint() > 0 ? "UI_Mastery_ChooseFirst" : "UI_Mastery_NoPoints")
        );
        GUtil.FillRows(
            StatGroup,
            [.. GExcelTableMgr.MasteryStatCategoryTypeTable.dicData.Values.OrderBy(row => row.Index)],
            (block, category) =>
            {
                if (category.Index is > 0 and < 4)
                {
                    GUtil.SetUISpriteAtlasSpr(block, "spr_icon", "MainUI_Atlas2", "01_mastery_" + Pictures[category.Index]);
                    GUtil.SetUISpriteAtlasSpr(block, "spr_bg", "MainUI_Atlas2", "01_mastery_category_bg_" + Pictures[category.Index]);
                }
                GUtil.SetUILabelText(block, "txt_title", GetLanguageText(category.Name));
                GUtil.SetUILabelText(block, "txt_able_point", Remaining(Left(category.Index)));
                GUtil.FillRows(GUtilCore.GetChild(block, "StatList"), [.. StatsOf(category.Index)], Fill);
            }
        );
    }

    void Fill(SceneObject row, TData_MasteryStat stat)
    {
        if (GExcelTableMgr.CharacterStatTypeTable.TryGetData(stat.StatType) is not { } type)
            return;
        var (added, category) = (_added.GetValueOrDefault(stat.StatType), stat.MasteryStatCategoryType);
        // The limit applies to each stat and includes the plan. With 3 spent, 2 planned and a
        // limit of 5, now is 5 and no more can be added.
        var (now, most) = (Spent(stat.StatType) + added, GetCurrentMasteryStatValue());
        var name = GetLanguageText(type.Name);
        GUtil.SetUILabelText(row, "txt_stat_name", $"{Colors[category is > 0 and < 4 ? category : 0]}{name} {now:0.#}");
        GUtil.SetUILabelText(row, "txt_stat_count", $"{(added > 0 ? "[70f38d]" : "[adb0b4]")}{now:0.#}/{most}");
        var add = GUtilCore.GetChild<Button>(row, "btn_stat_add");
        var why =
            _asked ? GetLanguageText("UI_Why_Asked")
            : WhyNoneYet is { } none ? none
            : now >= most ? GetLanguageText("UI_Mastery_StatFull")
            : Left(category) < 1 ? GetLanguageText("UI_Mastery_NoPoints")
            : null;
        WhyNot.Set(add, why);
        // The tooltip shows the gain of one more point even if there is none left to spend.
        var gain = $"{name} +{MathF.Round(PowerPerPoint / type.PowerWeight)}";
        // The gain is 10 divided by the stat's PowerWeight, so a weight of 2.5 shows +4. Round
        // takes halves to the even number, so a weight of 4 gives 2.5 and shows +2.
        HoverTip.Set(add.Owner, () => why == null ? gain : $"{gain}\n{why}");
        GUtil.SetUIButtonOnClickEvent(
            add,
            () =>
            {
                // now and added date from the last draw, while Left and _asked are read at the
                // click.
                if (now >= most || Left(category) < 1 || _asked)
                    return;
                _added[stat.StatType] = added + 1;
                // Also binds a new handler with the raised count. Without the redraw, a second
                // click would store the same added + 1 again.
                PopupRefresh();
            }
        );
    }

    [Callable]
    public void OnClick_Apply()
    {
        if (_asked || _added.Count == 0)
            return;
        // Locked until the server answers, so that a second click can't spend the points twice.
        _asked = true;
        // _added isn't cleared here, because the plan must survive a refusal. PopupRefresh clears
        // it once the total has changed.
        GamePacket.instance.SendReq_Mastery_StatUp([
            .. _added.Select(stat => new STAT_POINT_INFO { stat_type = (STAT_TYPE)stat.Key, value = stat.Value }),
        ]);
        PopupRefresh();
        // Ends the lock if no change of the total arrives first; otherwise ResetStatAddCount
        // cancels this call.
        Delay(Unlock, 5);
    }

    // If the server refuses, the player's choice is kept.
    void Unlock()
    {
        _asked = false;
        PopupRefresh();
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}
