/*
 * Shows the relics of one category at a time, with details and buttons for the selected one. A
 * tab, a click on a thumb or the timer in OnUpdate leads to WndRefresh, which refills the thumbs
 * and then the detail panel from ConstGuild and the GuildHalidom table. mGuildHalidomCategory and
 * _selected are the only choices the window keeps, so a refresh can run at any time.
 * GuildHalidomThumb draws one relic and hands clicks back through the action it is given.
 */
namespace Vandor.Client;

/// <summary>Window of the guild's relics. Each category has a basic relic and special ones that require it. Members buy a relic's blessing
/// with guild coins.</summary>
public sealed class GuildHalidomUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildHalidomUIWnd>
{
    public TabRow tabs;
    public SceneObject relics,
        SelectUI,
        NoSelectUI;
    public Label txt_halidom_name,
        txt_halidom_type,
        txt_halidom_desc,
        txt_time,
        txt_effect,
        txt_effect_time,
        txt_buy,
        txt_value;
    public Button btn_craft,
        btn_effect;

    eGuildHaildomCategory mGuildHalidomCategory = eGuildHaildomCategory.Attack;
    /// <summary>
    /// Id of the selected relic, or 0 for none, in which case the panel shows NoSelectUI.
    /// </summary>
    int _selected;
    float mTmCur;

    /// <summary>
    /// Tabs count from 0 and categories from 1, so tab 0 is category 1; ChooseCategory subtracts
    /// the 1 again to mark the tab.
    /// </summary>
    protected override void AwakeSelf() => tabs.Chose = tab => ChooseCategory((eGuildHaildomCategory)(tab + 1));

    /// <summary>
    /// Opening the window again keeps the last category but drops the selection.
    /// </summary>
    protected override void OnEnabled() => ChooseCategory(mGuildHalidomCategory);

    /// <summary>
    /// The selection is cleared because its id belongs to the category being left; otherwise the
    /// panel would describe a relic missing from the row above.
    /// </summary>
    void ChooseCategory(eGuildHaildomCategory category)
    {
        (mGuildHalidomCategory, _selected) = (category, 0);
        tabs.Mark((int)category - 1);
        WndRefresh();
    }

    // Refreshed each second, because timers run and blessings become available again.
    protected override void OnUpdate()
    {
        mTmCur += Clock.Delta;
        if (mTmCur < 1)
            return;
        mTmCur = 0;
        WndRefresh();
    }

    public override void WndRefresh()
    {
        // The id of a category's basic relic equals the category's number.
        GUtil.FillRows(
            relics,
            [(int)mGuildHalidomCategory, .. ConstGuild.GetEnhanceGuildHalidomIDList(mGuildHalidomCategory)],
            (row, id) =>
                row.Get<GuildHalidomThumb>()
                    .SetGuildHalidomThumb(
                        id,
                        id == _selected,
                        () =>
                        {
                            // The id is stored before the refresh, since WndRefresh compares each
                            // id with _selected to place the highlight.
                            _selected = id;
                            WndRefresh();
                        }
                    )
        );
        UpdateSelectUI();
    }

    /// <summary>
    /// Table rows exist per id and level. A relic not built yet has no info or level 0, so level 1
    /// is looked up to have something to describe; a relic at level 3 uses row 3.
    /// </summary>
    TData_GuildHalidom Selected =>
        GExcelTableMgr.GuildHalidom.TryGetData(_selected, Math.Max(1, ConstGuild.GetHalidomInfo(_selected)?.guild_halidom_level ?? 0));

    void UpdateSelectUI()
    {
        // No selection skips the lookup, and a missing table row is treated the same way.
        var row = _selected == 0 ? null : Selected;
        SelectUI.SetActive(row != null);
        NoSelectUI.SetActive(row == null);
        if (row == null)
            return;
        // Ancient relics are the basic ones: they show a level and a permanent duration, while the
        // others show the time from DestructTime.
        var (basic, name) = (row.HalidomType == (int)eGuildHaildomType.Ancient, GetLanguageText(row.Name));
        txt_halidom_name.Text = basic ? $"{name} Lv.{row.HalidomLevel}" : name;
        txt_halidom_type.Text = GetLanguageText(basic ? "UI_Guild_Fort_Halidom_BasicHalidom" : "UI_Guild_Fort_Halidom_SpecialHalidom");
        txt_halidom_desc.Text = GetLanguageText(row.Descriptions);
        txt_time.Text = basic ? GetLanguageText("UI_Guild_Fort_Halidom_Duration_Immortal") : ChangeTimeSecToTwoString(row.DestructTime);
        txt_effect.Text = PopupGuildHalidom.EffectOf(row);
        txt_effect_time.Text = ChangeTimeSecToTwoString((int)ConstDataMgr.GetDesignerConfigValue("Guild_Halidom_CooldownTime", 0f));
        var made = ConstGuild.GetHalidomInfo(row.HalidomID) is { guild_halidom_level: > 0 };
        var rests = ConstGuild.BlessingRests(row.HalidomID);
        // The first reason that applies wins, and null means the blessing can be bought. The same
        // value feeds the label and the button, so they can't disagree. Rounding up keeps the
        // countdown from reading zero too early: 0.4 seconds left shows as 1.
        var why =
            !made ? GetLanguageText("UI_Guild_Fort_Halidom_NotMade")
            : rests > 0 ? StringFormatKey("UI_Guild_Fort_Halidom_Rests", GUtilCore.GetTimeStringMMSS((int)Math.Ceiling(rests)))
            : null;
        txt_buy.Text = why ?? GetLanguageText("UI_Guild_Fort_Halidom_Cooldown_End");
        txt_value.Text = made ? GUtilCore.NumberToCommaText(row.GuildCoinCost) : "-";
        GUtil.SetUILabelColor(txt_value, ConstItem.GetCurrency(eCurrencyType.Currency_Guild_Coin) >= row.GuildCoinCost);
        WhyNot.Set(btn_effect, why);
    }

    [Callable]
    public void OnClick_CraftBtn()
    {
        if (Selected is { } row && PopupUIWnd.TryGetPopupUI<PopupGuildHalidom>(nameof(PopupGuildHalidom)).Is(out var popup))
            popup.ShowPopup(row);
    }

    [Callable]
    public void OnClick_BuyBtn()
    {
        // CanPay stands before the request, so nothing is sent when the coins don't cover the
        // cost.
        if (Selected is { } row && ConstUtil.CanPay(eCurrencyType.Currency_Guild_Coin, row.GuildCoinCost))
            GamePacket.instance.SendReq_BuyGuildHalidomBuff(row.HalidomID);
    }
}

/// <summary>List row for a relic, with its state: finished, being made, or the time until it decays.</summary>
public sealed class GuildHalidomThumb : Component
{
    public Sprite spr_icon,
        spr_select;
    public Label txt_name,
        txt_state,
        txt_time;

    public void SetGuildHalidomThumb(int id, bool selected, Action choose)
    {
        // Null when the guild has no record of this relic, which then counts as level 0 and is
        // drawn grey with the data of level 1.
        var relic = ConstGuild.GetHalidomInfo(id);
        var level = relic?.guild_halidom_level ?? 0;
        if (GExcelTableMgr.GuildHalidom.TryGetData(id, Math.Max(1, level)) is not { } row)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_icon, row.IconAtlas, row.IconSprite);
        spr_icon.Color = level > 0 ? Color.White : COLOR_GRAY;
        spr_select.Owner.SetActive(selected);
        var name = GetLanguageText(row.Name);
        txt_name.Text = level > 0 && row.HalidomType == (int)eGuildHaildomType.Ancient ? $"{name} Lv.{level}" : name;
        // Construction takes precedence over decay: while build_complete_time is set, the label
        // counts down to it, otherwise to remove_time. With neither, end is 0 and the label stays
        // blank.
        var end = relic is { build_complete_time: > 0 } ? relic.build_complete_time : relic?.remove_time ?? 0;
        // Clamped at 0, because the end may already have passed before newer guild data arrives.
        txt_time.Text = end > 0 ? ChangeTimeSecToTwoString(Math.Max(0, GTimeMgr.SecondsUntil(end))) : "";
        // The state concerns the next step, so it gets the row one level up: level 1 for an
        // unbuilt relic, or null when the table has no higher level.
        txt_state.Text = StateOf(relic, GExcelTableMgr.GuildHalidom.TryGetData(id, level + 1));
        // Set on each fill, because the action captures the id this row currently shows.
        GUtil.SetUIButtonOnClickEvent(Get<Button>(), choose);
    }

    /// <summary>
    /// The order of the checks matters: work in progress hides everything else, and next must be
    /// known to exist before its condition is tested.
    /// </summary>
    static string StateOf(GUILD_HALIDOM_INFO relic, TData_GuildHalidom next)
    {
        if (relic is { build_complete_time: > 0 })
            return GetLanguageText("UI_Guild_Fort_Halidom_CraftInprogress");
        if (next == null)
            return "";
        // With the condition unmet, a special relic shows the level it requires in colour, such as
        // Lv.3 for a ConditionHalidomLevel of 3; a basic one shows nothing.
        if (!ConstGuild.IsGuildHalidomCondition(next))
            return next.HalidomType == (int)eGuildHaildomType.Enhance ? $"[ff002a]Lv.{next.ConditionHalidomLevel}[-]" : "";
        // The relic can be made now, but only members allowed to craft are told that it is ready.
        return GetLanguageText(
            ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CRAFT_HALIDOM)
                ? "UI_Guild_Fort_Halidom_CraftReady"
                : "UI_Guild_Fort_Halidom_NoHalidom"
        );
    }
}
