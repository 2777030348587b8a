/*
 * Draws the guild's building and relic popups in one of two views: the next level with its gain
 * and cost, or the running work with its countdown and the price to finish now. ShowPopup of a
 * subclass stores a key and calls Begin, which opens the popup and runs Draw; OnUpdate and
 * PopupRefresh run the same Draw again. Unless its table row is missing, a Draw calls DrawHead,
 * then either DrawRunning or DrawInfo, and ends with DrawButton. DrawButton leaves the action in
 * _does, and a click runs that action and closes the popup.
 */
namespace Vandor.Client;

/// <summary>Base class of popups for work that the guild pays for, like a building. They show the gain and cost of the next level or, while
/// the work is running, the time left and the price to finish it now.</summary>
public abstract class GuildWorkPopup : BasePopup
{
    const int GuildGold = 12;

    public Label txt_title,
        txt_level,
        txt_gold,
        txt_aether,
        txt_desc,
        txt_need_gold,
        txt_need_aether,
        txt_need_time,
        txt_running,
        txt_haste,
        txt_time,
        txt_price,
        txt_hint;
    public Sprite spr_gold,
        spr_price;
    public SceneObject info,
        rows,
        running;
    public Button btn_ok;

    /// <summary>
    /// Action of the latest DrawButton call, or null when a click should only close the popup.
    /// Since each redraw replaces it, a click acts on the view drawn last.
    /// </summary>
    Action _does;
    float _tick;

    /// <summary>Refreshes everything, because other members may build, spend money or change permissions at any time.</summary>
    protected abstract void Draw();

    /// <summary>
    /// The subclass must store its building type or relic id before calling this, because Draw runs
    /// at once and looks everything up by that key.
    /// </summary>
    protected void Begin()
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        Draw();
    }

    public override bool Lasts => ConstGuild.IsGuild();

    public override void PopupRefresh() => Draw();

    protected override void OnUpdate()
    {
        // Redraws about once a second instead of on each update, which keeps the countdown, price
        // and funds current. The excess over one second is dropped, so redraws don't bunch up
        // after a long frame.
        _tick += Clock.Delta;
        if (_tick < 1)
            return;
        _tick = 0;
        Draw();
    }

    /// <summary>
    /// ownGold picks the gold for the whole popup: the hero's own or the guild's. It sets the icon
    /// beside the funds and beside the price alike, so a subclass must pass the same value to
    /// DrawRunning, or the icon and the purse checked there would disagree.
    /// </summary>
    protected void DrawHead(string name, string desc, int level, bool ownGold)
    {
        (txt_title.Text, txt_desc.Text) = (GetLanguageText(name), GetLanguageText(desc));
        txt_level.Text = $"Lv.{level}";
        foreach (var icon in (ReadOnlySpan<Sprite>)[spr_gold, spr_price])
            GUtil.SetUICurrencyIcon(icon, ownGold ? (int)eCurrencyType.Currency_Gold : GuildGold);
        txt_gold.Text = GUtilCore.NumberToCommaText(Purse(ownGold));
        txt_aether.Text = GUtilCore.NumberToCommaText(ConstGuild.GetGuildDarkAether());
    }

    static long Purse(bool ownGold) => ownGold ? ConstItem.GetCurrency(eCurrencyType.Currency_Gold) : ConstGuild.GetGuildGold();

    /// <summary>Shows the changes of the next level; <paramref name="cost"/> is null at the last level.</summary>
    protected void DrawInfo(List<(string Title, string Now, string Next)> lines, (int Gold, int Aether, int Minutes)? cost)
    {
        // One of the two views is active at a time; DrawRunning switches them the other way. The
        // cost here is checked against the guild's funds only, so this view belongs with a head
        // drawn with ownGold false.
        info.SetActive(true);
        running.SetActive(false);
        GUtil.FillRows(
            rows,
            lines,
            static (row, line) =>
            {
                GUtil.SetUILabelText(row, "txt_title", line.Title);
                GUtil.SetUILabelText(row, "txt_value1", line.Now);
                GUtil.SetUILabelText(row, "txt_value2", line.Next);
                // An empty Now means that there is nothing to compare, so the arrow goes. A dash
                // counts as a value: "-" to "1" has an arrow, "" to a list of needs has none.
                GUtilCore.SetActive(row, "spr_arrow", line.Now.Length > 0);
            }
        );
        txt_need_gold.Text = cost is { } gold ? GUtilCore.NumberToCommaText(gold.Gold) : "-";
        txt_need_aether.Text = cost is { } aether ? GUtilCore.NumberToCommaText(aether.Aether) : "-";
        // The cost is in minutes and the formatter takes seconds, so 90 becomes 5400.
        txt_need_time.Text = cost is { } time ? ChangeTimeSecToTwoString(time.Minutes * 60) : "-";
        GUtil.SetUILabelColor(txt_need_gold, cost == null || ConstGuild.GetGuildGold() >= cost.Value.Gold);
        GUtil.SetUILabelColor(txt_need_aether, cost == null || ConstGuild.GetGuildDarkAether() >= cost.Value.Aether);
    }

    /// <summary>Shows the running work. Returns the reason why it can't be finished now for money, or null.</summary>
    protected string DrawRunning(string title, string hint, string haste, long end, string setting, bool ownGold)
    {
        info.SetActive(false);
        running.SetActive(true);
        var left = Math.Max(0, GTimeMgr.SecondsUntil(end));
        // A minute that has begun is paid in full. The seconds left are rounded down.
        var price = (long)((left + 60) / 60) * (int)ConstDataMgr.GetDesignerConfigValue(setting, 0f);
        (txt_running.Text, txt_hint.Text, txt_haste.Text) = (GetLanguageText(title), GetLanguageText(hint), GetLanguageText(haste));
        (txt_time.Text, txt_price.Text) = (ChangeTimeSecToTwoString(left), GUtilCore.NumberToCommaText(price));
        GUtil.SetUILabelColor(txt_price, Purse(ownGold) >= price);
        return Purse(ownGold) >= price ? null : Poor(ownGold ? "Currency_Gold" : "Currency_GuildGold");
    }

    static string Poor(string currency) => StringFormatKey("UI_Why_Unpaid", GetLanguageText(currency));

    /// <summary>Why the guild can't pay for the work, or null. To be checked after all other requirements.</summary>
    protected static string WhyUnpaid(int gold, int aether) =>
        ConstGuild.GetGuildGold() < gold ? Poor("Currency_GuildGold")
        : ConstGuild.GetGuildDarkAether() < aether ? Poor("Currency_DarkAether")
        : null;

    /// <summary>Sets up the popup's button; without an action it only closes the popup.</summary>
    protected void DrawButton(string key, string why, Action does)
    {
        // Without an action the reason is dropped too, since closing needs none. A member without
        // the permission thus gets a plain close button, even if the funds are also short.
        _does = does;
        GUtil.SetUIButtonLabel(btn_ok, GetLanguageText(does == null ? "UI_CommonText_CloseLong" : key));
        WhyNot.Set(btn_ok, does == null ? null : why);
    }

    [Callable]
    public void OnClick_OkBtn()
    {
        _does?.Invoke();
        CloseSelf();
    }
}

/// <summary>Popup for building, upgrading and repairing a building of the fort.</summary>
public sealed class PopupGuildBuildUpAndFix : GuildWorkPopup
{
    GUILD_BUILDING_TYPE mBuildingType;

    public void ShowPopup(GUILD_BUILDING_TYPE buildingType)
    {
        mBuildingType = buildingType;
        Begin();
    }

    TData_GuildBuilding RowOf(int level) => GExcelTableMgr.GuildBuildingTable.TryGetData((int)mBuildingType, level);

    protected override void Draw()
    {
        var (building, state) = (ConstGuild.GetGuildBuildingInfo(mBuildingType), ConstGuild.GetBuildingState(mBuildingType));
        var level = building?.guild_building_level ?? 0;
        // Level 0 means not built yet. The table is then read at level 1, so that name and
        // description can be shown before the first build. Without a row, Draw leaves the popup as
        // it is.
        if (RowOf(Math.Max(1, level)) is not { } row)
            return;
        // Repair comes first: in BuildAndFix the popup shows the repair and its price, and the
        // build view appears once the state is plain Build.
        var fixes = state is eBuildingState.Fix or eBuildingState.BuildAndFix;
        DrawHead(row.Name, row.Descriptions, level, ownGold: fixes);
        var may = ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_MANAGE_FORT);
        if (fixes)
        {
            var paid = DrawRunning(
                "UI_Guild_Fort_Build_RepairInprogress",
                "UI_Guild_Fort_Build_RepairInprogress_Hint",
                "UI_Guild_Fort_Build_QuickRepairCost",
                building.repair_complete_time,
                "Guild_QuickRepair_GoldCostPerMin",
                ownGold: true
            );
            DrawButton(
                "UI_Guild_Fort_Build_QuickRepair",
                paid,
                may ? () => GamePacket.instance.SendReq_RepairGuildBuiling(mBuildingType, true) : null
            );
            return;
        }
        if (state == eBuildingState.Build)
        {
            var paid = DrawRunning(
                "UI_Guild_Fort_Build_BuildInprogress",
                "UI_Guild_Fort_Build_BuildInprogress_Hint",
                "UI_Guild_Fort_Build_QuickBuildCost",
                building.build_complete_time,
                "Guild_QuickBuilding_GoldCostPerMin",
                ownGold: false
            );
            // Both build actions go through Build, which checks for a war first; the repair above
            // sends its request directly.
            DrawButton("UI_Guild_Fort_Build_QuickBuild", paid, may ? () => Build(atOnce: true) : null);
            return;
        }
        // At level 0 this is the same row as above, that of level 1. After the last level it is
        // null, which makes the cost, the reason and the action null.
        var next = RowOf(level + 1);
        DrawInfo(LinesOf(row, next, level), next == null ? null : (next.GoldCost, next.DarkAetherCost, next.BuildTime));
        // One reason is named at a time: unmet requirements, then guild gold, then aether. With
        // both funds short, only the gold is named.
        DrawButton(
            "UI_Guild_Fort_Build_Start",
            next == null ? null
                : state != eBuildingState.BuildPossible
                    ? $"{GetLanguageText("UI_Guild_Fort_Needs")}: {ConstGuild.GetBuildingCondition(next)}"
                : WhyUnpaid(next.GoldCost, next.DarkAetherCost),
            may && next != null ? () => Build(atOnce: false) : null
        );
    }

    /// <summary>Checked again, because building is forbidden near a war, and one may be near since the popup was opened.</summary>
    void Build(bool atOnce)
    {
        if (!ConstGuild.TellNoBuilding())
            GamePacket.instance.SendReq_BuildGuildBuiling(mBuildingType, atOnce);
    }

    /// <summary>
    /// Builds the rows as title, value now and value next. At level 3 the level row reads 3 to 4,
    /// and at level 0 it reads - to 1. At the last level the value now is empty and the next column
    /// holds the maximum text.
    /// </summary>
    List<(string, string, string)> LinesOf(TData_GuildBuilding row, TData_GuildBuilding next, int level)
    {
        List<(string, string, string)> lines = [];
        if (next != null)
            lines.Add(
                (
                    GetLanguageText("UI_Guild_Fort_Needs"),
                    "",
                    ConstGuild.IsBuildingEnoughCondition(mBuildingType)
                        ? ConstGuild.GetBuildingCondition(next)
                        : $"[ff002a]{ConstGuild.GetBuildingCondition(next)}[-]"
                )
            );
        lines.Add(
            (
                GetLanguageText("UI_Guild_Fort_Level"),
                next == null ? "" : Now($"{level}"),
                next == null ? GetLanguageText("UI_CommonText_MaxLevel") : Next($"{level + 1}")
            )
        );
        // A building has up to two values; one whose title is empty or null gets no row.
        for (var number = 1; number <= 2; number++)
            if (ConstGuild.GetGuildBuildingValueTitle(mBuildingType, number) is { Length: > 0 } title)
            {
                var value = ConstGuild.GetGuildBuildingValue(row, number);
                lines.Add(next == null ? (title, "", value) : (title, Now(value), Next(ConstGuild.GetGuildBuildingValue(next, number))));
            }
        return lines;

        // Before the first build, row is that of level 1, so its values must not pass for current
        // ones; a dash stands there instead.
        string Now(string text) => level < 1 ? "-" : text;
        static string Next(string text) => $"[00bbff]{text}[-]";
    }
}

/// <summary>Popup for making and upgrading a relic.</summary>
public sealed class PopupGuildHalidom : GuildWorkPopup
{
    int _id;

    public void ShowPopup(TData_GuildHalidom guildHalidomData)
    {
        // Only the id is kept, so that each Draw finds the relic's current level and row instead
        // of those at opening.
        _id = guildHalidomData.HalidomID;
        Begin();
    }

    protected override void Draw()
    {
        var relic = ConstGuild.GetHalidomInfo(_id);
        var level = relic?.guild_halidom_level ?? 0;
        if (GExcelTableMgr.GuildHalidom.TryGetData(_id, Math.Max(1, level)) is not { } row)
            return;
        DrawHead(row.Name, row.Descriptions, level, ownGold: false);
        var may = ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CRAFT_HALIDOM);
        // A positive completion time alone means that the craft is running, even a time already
        // past, which then shows 0 left. A missing record fails the pattern, too.
        if (relic is { build_complete_time: > 0 })
        {
            var paid = DrawRunning(
                "UI_Guild_Fort_Halidom_CraftInprogress",
                "UI_Guild_Fort_Halidom_CraftInprogress_Hint",
                "UI_Guild_Fort_Haste",
                relic.build_complete_time,
                "Guild_QuickHalidom_GoldCostPerMin",
                ownGold: false
            );
            DrawButton(
                "UI_Guild_Fort_Halidom_QuickCraft",
                paid,
                may ? () => GamePacket.instance.SendReq_CraftGuildHalidom(_id, true) : null
            );
            return;
        }
        var next = GExcelTableMgr.GuildHalidom.TryGetData(_id, level + 1);
        var lines = new List<(string, string, string)>();
        if (next != null)
            lines.Add((GetLanguageText("UI_Guild_Fort_Needs"), "", ConstGuild.GetGuildHalidomCondition(next)));
        lines.Add(
            (
                GetLanguageText("UI_Guild_Fort_Level"),
                next == null ? ""
                : level < 1 ? "-"
                : $"{level}",
                next == null ? GetLanguageText("UI_CommonText_MaxLevel") : $"[00bbff]{level + 1}[-]"
            )
        );
        // The current blessing needs a level above 0, since row is that of level 1 for an unmade
        // relic. Both blessing rows leave the value now empty and so have no arrow.
        if (level > 0)
            lines.Add((GetLanguageText("UI_Guild_Fort_Blessing"), "", EffectOf(row)));
        if (next != null)
            lines.Add(
                (GetLanguageText(level > 0 ? "UI_Guild_Fort_BlessingNext" : "UI_Guild_Fort_Blessing"), "", $"[00bbff]{EffectOf(next)}[-]")
            );
        DrawInfo(lines, next == null ? null : (next.GoldCost, next.DarkAetherCost, next.MakingTime));
        DrawButton(
            "UI_Guild_Fort_Halidom_Craft_Start",
            next == null ? null
                : !ConstGuild.IsGuildHalidomCondition(next)
                    ? $"{GetLanguageText("UI_Guild_Fort_Needs")}: {ConstGuild.GetGuildHalidomCondition(next)}"
                : WhyUnpaid(next.GoldCost, next.DarkAetherCost),
            may && next != null ? () => GamePacket.instance.SendReq_CraftGuildHalidom(_id, false) : null
        );
    }

    /// <summary>The effect and duration of the relic's blessing. The relic itself lasts longer.</summary>
    public static string EffectOf(TData_GuildHalidom row) =>
        GExcelTableMgr.StatusEffectTable.TryGetData(row.StatusEffectID) is { } effect
            ? $"{GameUtil.GetBuffInfoDescription(effect, 1)} ({ChangeTimeSecToTwoString((int)effect.Duration)})"
            : "-";
}
