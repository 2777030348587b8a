/*
 * Shows the guild's treasury and a row for each building, and keeps their times running. UpdateUI
 * reads the current state from ConstGuild and fills the rows through
 * GuildBuildingPanel.SetUpBuilding, which keeps the building's kind and info for its buttons and
 * timer. Between those calls OnUpdate renews only the rest text and the rows' times, about once a
 * second, so a new level or state appears with the next UpdateUI.
 */
using Building = Vandor.Protocol.GUILD_BUILDING_TYPE;

namespace Vandor.Client;

/// <summary>Board about the guild's fort: its treasury and eight buildings.</summary>
public sealed class GuildCastleBoard : Component
{
    public Label txt_gold,
        txt_aether,
        txt_level,
        txt_rest;
    public SceneObject buildings;

    float _tick;

    /// <summary>
    /// Leaves out the enum's zero value. The rest come in the order of their numbers, and the rows
    /// are filled in that order.
    /// </summary>
    static readonly Building[] Kinds = [.. Enum.GetValues<Building>().Where(kind => kind != 0)];

    /// <summary>Refreshes the board. Viewing it clears the badge for finished buildings.</summary>
    public void UpdateUI()
    {
        txt_gold.Text = GUtilCore.NumberToCommaText(ConstGuild.GetGuildGold());
        txt_aether.Text = GUtilCore.NumberToCommaText(ConstGuild.GetGuildDarkAether());
        txt_level.Text = $"{GetLanguageText("UI_Guild_Level")} Lv {ConstGuild.GetGuildLevel()}";
        GUtil.FillRows(buildings, Kinds, (row, kind) => row.Get<GuildBuildingPanel>().SetUpBuilding(kind));
        // The flag is cleared before the badge is updated, so that the badge is drawn from the new
        // state.
        GetMyCharInfo().SetBadgeGuildBuildingComplete(false);
        BadgeUIMgr2.instance.UpdateBadge(eBadgeType.Guild_Fort, eCreateType.SubTab);
        ShowRest();
    }

    protected override void OnUpdate()
    {
        // Gathers frame times until they reach a second. What is left over is dropped: 0.99 + 0.03
        // gives 1.02 and starts again from 0.
        _tick += Clock.Delta;
        if (_tick < 1)
            return;
        _tick = 0;
        ShowRest();
    }

    /// <summary>
    /// A null reason empties the label.
    /// </summary>
    void ShowRest() => txt_rest.Text = ConstGuild.WhyNoBuilding() ?? "";
}

/// <summary>List row for a building: its level and effect, the time left while it is built or repaired, and its buttons.</summary>
public sealed class GuildBuildingPanel : Component
{
    const string Grey = BBC_COLOR_LIGHTGRAY;

    public Sprite spr_building,
        spr_lock;
    public Label txt_name,
        txt_time,
        txt_building_state,
        txt_building_desc;
    public Button btn_first,
        btn_second;

    Building _kind;
    GUILD_BUILDING_INFO _building;
    float _tick;

    public void SetUpBuilding(Building kind)
    {
        (_kind, _building) = (kind, ConstGuild.GetGuildBuildingInfo(kind));
        // A building without info counts as level 0, which means not built yet.
        var level = _building?.guild_building_level ?? 0;
        // An unbuilt building borrows the table row of level 1 for its name, image and
        // description: level 0 looks up 1, level 3 looks up 3.
        var row = GExcelTableMgr.GuildBuildingTable.TryGetData((int)kind, Math.Max(1, level));
        // Without a table row the panel hides itself and leaves the rest as it was. A later call
        // with a row shows it again.
        Owner.SetActive(row != null);
        if (row == null)
            return;
        var (name, state) = (GetLanguageText(row.Name), ConstGuild.GetBuildingState(kind));
        GUtil.SetUISpriteAtlasSpr(spr_building, row.IconAtlas, row.IconSprite);
        // Only an unbuilt building gets the lock. One that stands but can't be upgraded is shown
        // without it.
        spr_lock.Owner.SetActive(level < 1 && state == eBuildingState.BuildNotPossible);
        // The image is darkened behind a timer or a lock.
        var works = state is eBuildingState.Build or eBuildingState.Fix or eBuildingState.BuildAndFix;
        // Reads back the lock's active flag, so the lock must be set first.
        spr_building.Color = spr_lock.Owner.Active || works ? new Color(0.4f, 0.4f, 0.4f) : Color.White;
        txt_name.Text = level < 1 ? name : $"Lv.{level} {name}";
        txt_building_state.Owner.SetActive(state == eBuildingState.BuildPossible);
        txt_building_state.Text = GetLanguageText(level < 1 ? "UI_Guild_Fort_NoBuilding" : "UI_Guild_Fort_Upgradeable");
        txt_building_desc.Text = level < 1 ? GetLanguageText(row.ShotDesc) : Gives(row);
        ShowButtons(level, row);
        // Draws the times at once instead of waiting up to a second for OnUpdate.
        UpdateTime();
    }

    /// <summary>
    /// Describes the effect of a built level. The helpers read _kind, so SetUpBuilding has to set
    /// that field before it calls this.
    /// </summary>
    string Gives(TData_GuildBuilding row)
    {
        string Value(int value, int number) => ConstGuild.GetGuildBuildingValue(_kind, value, number);
        // Puts a grey title before the value. The number tells ConstGuild which of the building's
        // values is meant, 1 for Value and 2 for Value2.
        string Line(int value, int number) => $"{Grey}{ConstGuild.GetGuildBuildingValueTitle(_kind, number)}[-] {Value(value, number)}";
        return _kind switch
        {
            Building.GUILD_BUILDING_GUILD_HALL => StringFormatKey("UI_Guild_MaxMember", Grey, row.Value),
            Building.GUILD_BUILDING_GUARDIAN_TOWER => StringFormatKey(
                "UI_Guild_Plunder_BuildingSummary",
                Grey,
                ChangeTimeSecToTwoString(row.Value * 60)
            ),
            Building.GUILD_BUILDING_BARRACK => Line(row.Value, 1),
            Building.GUILD_BUILDING_BANK =>
                $"{Grey}{GetLanguageText("UI_Guild_Fort_Save_Material")}[-]\n{Line(row.Value, 1)}\n{Line(row.Value2, 2)}",
            Building.GUILD_BUILDING_GOLD_FOUNDRY =>
                $"{Line(row.Value, 1)}\n{Waits(ConstGuild.GetGuildGoldHarvestAmount())}\n{Line(row.Value2, 2)}",
            Building.GUILD_BUILDING_AETHER_REFINERY =>
                $"{Line(row.Value, 1)}\n{Waits(ConstGuild.GetGuildDarkAetherHarvestAmount())}\n{Line(row.Value2, 2)}",
            Building.GUILD_BUILDING_WORK_SHOP => $"{Value(row.Value, 1)}\n{Value(row.Value, 2)}",
            _ => Value(row.Value, 1),
        };

        // Unlike the lines from the table, this amount is the guild's current stock that waits to
        // be harvested.
        static string Waits(long amount) => $"{Grey}{GetLanguageText("UI_Guild_Fort_Waiting")}[-] {GUtilCore.NumberToCommaText(amount)}";
    }

    void ShowButtons(int level, TData_GuildBuilding row)
    {
        // A key that stays null hides its button. That happens at level 0 and for kinds without a
        // case below.
        var (first, second) = ((string)null, (string)null);
        Action does = null;
        if (level > 0)
            switch (_kind)
            {
                // With nothing to harvest the condition fails and no other case matches, so the
                // button disappears until the next SetUpBuilding finds a harvest.
                case Building.GUILD_BUILDING_GOLD_FOUNDRY or Building.GUILD_BUILDING_AETHER_REFINERY when ConstGuild.IsHarvest(_kind):
                    (first, does) = ("UI_Guild_Fort_Harvest", () => GamePacket.instance.SendReq_HarvestGuildCurrency(_kind));
                    break;
                case Building.GUILD_BUILDING_WORK_SHOP:
                    (first, second, does) = (
                        "UISub_Recipes",
                        "UISub_Relics",
                        () => GameUIWndMgr.instance.OpenWindow(eMenuType.GuildCraft, true)
                    );
                    break;
                case Building.GUILD_BUILDING_TRADING_POST:
                    (first, does) = ("Shop_Guild", () => OpenShop(row.Value));
                    break;
            }
        Set(btn_first, first, does);
        // Only the workshop gives the second button a key, so its action can be the same for all
        // rows.
        Set(btn_second, second, static () => GameUIWndMgr.instance.OpenWindow(eMenuType.GuildHalidom, true));

        static void Set(Button button, string key, Action does)
        {
            button.Owner.SetActive(key != null);
            GUtil.SetUIButtonLabel(button, GetLanguageText(key));
            GUtil.SetUIButtonOnClickEvent(button, does);
        }
    }

    static void OpenShop(int shop)
    {
        // The window is opened first and then switched to the trading post's shop, whose ID comes
        // from the Value of its table row.
        GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, true);
        if (GameUIWndMgr.TryGetWnd<ShopUIWnd>(nameof(ShopUIWnd)).Is(out var window))
            window.ShowShopWindow(shop, 0);
    }

    // ---- Timers

    protected override void OnUpdate()
    {
        _tick += Clock.Delta;
        if (_tick < 1)
            return;
        _tick = 0;
        UpdateTime();
    }

    void UpdateTime()
    {
        // Missing info gives 0 for both times, and 0 means that no such work is under way.
        var (build, fix) = (_building?.build_complete_time ?? 0, _building?.repair_complete_time ?? 0);
        txt_time.Owner.SetActive(build > 0 || fix > 0);
        if (!txt_time.Owner.Active)
            return;
        // Once the end has passed, the time stays at 0 until SetUpBuilding brings new info: 5
        // seconds late would be -5 and is shown as 0.
        static string Left(string key, long end) =>
            end > 0 ? $"{GetLanguageText(key)}\n{ChangeTimeSecToTwoString(Math.Max(0, GTimeMgr.SecondsUntil(end)))}" : "";
        // Building and repair can run together and then take one entry each. Empty entries are
        // filtered out, so a single one has no blank line beside it.
        txt_time.Text = string.Join(
            '\n',
            ((string[])[Left("UI_Guild_Fort_Build_BuildInprogress", build), Left("UI_Guild_Fort_Build_RepairInprogress", fix)]).Where(
                static line => line.Length > 0
            )
        );
    }

    [Callable]
    public void OnClickThumb()
    {
        // If TellNoBuilding returns true, the popup isn't even looked up.
        if (
            !ConstGuild.TellNoBuilding()
            && PopupUIWnd.TryGetPopupUI<PopupGuildBuildUpAndFix>(nameof(PopupGuildBuildUpAndFix)).Is(out var popup)
        )
            popup.ShowPopup(_kind);
    }
}
