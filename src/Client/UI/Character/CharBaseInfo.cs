/*
 * Fills two parts of the character window from the hero's current data and the game tables. In
 * CharBaseInfo, Refresh writes the four blocks once, while a repeating UpdateExp keeps the
 * experience current as long as the component is enabled. CharReputation builds a flat list of
 * region and zone lines, of which one region at most is unfolded. A click on a row comes back
 * through Refresh_UnFlod, which changes _open and builds the list again.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that shows my hero's name, class, level, mastery, alignment (renegade or bounty hunter) and guild.</summary>
public sealed class CharBaseInfo : Component
{
    const int UISUBID_GUILD_WND = 90,
        WantedCategory = 82;
    const string Gray = BBC_COLOR_LIGHTGRAY;

    public SceneObject Main,
        Mastery,
        Chaotic,
        Guild;

    protected override void OnEnabled() => Repeat(UpdateExp, 1, 1);

    protected override void OnDisabled() => Cancel(UpdateExp);

    public void Refresh()
    {
        ShowMainInfo();
        ShowMastery();
        ShowChaotic();
        ShowGuild();
    }

    void ShowMainInfo()
    {
        var classId = GetMyCharInfo()._classId;
        GUtil.SetUISprite(GUtilCore.GetChild<Sprite>(Main, "spr_icon_class"), GetCharClassIcon(classId, false));
        GUtil.SetUILabelText(Main, "txt_nick_name", GetMyCharInfo()._charName);
        GUtil.SetUILabelText(Main, "txt_class_name", GetLanguageText(GExcelTableMgr.ClassTable.TryGetData(classId)?.Name ?? ""));
        GUtil.SetUILabelText(Main, "txt_rank_level", GetCurrentRankName());
        UpdateExp();
    }

    void UpdateExp()
    {
        // Written first for both cases; once the mastery level is in use, the lines below replace
        // the text and fill the gauge. The mastery block itself is only updated by Refresh.
        ShowExp(Main, GetCurrentExp(), GetCurrentMaxExp());
        if (!IsUsingMasteryLevel())
            return;
        // At the highest level all experience counts for the mastery.
        GUtil.SetUILabelText(Main, "txt_exp", GetLanguageText("UI_CommonText_MaxLevel"));
        GUtilCore.GetChild<ProgressBar>(Main, "gauge").Value = 1;
    }

    static void ShowExp(SceneObject block, long exp, long max)
    {
        // A max of 0 or less would make the division meaningless, so the rate is 0 and only the
        // bare number is shown. Otherwise 1500 of 6000 gives "1,500 / 6,000 (25%)". The gauge is
        // limited to the range 0 to 1, but the text isn't.
        var rate = max > 0 ? (float)exp / max : 0;
        GUtil.SetUILabelText(
            block,
            "txt_exp",
            max > 0
                ? string.Create(CultureInfo.InvariantCulture, $"{exp:#,##0} / {max:#,##0} ({rate * 100:0.##}%)")
                : exp.ToString("#,##0", CultureInfo.InvariantCulture)
        );
        GUtilCore.GetChild<ProgressBar>(block, "gauge").Value = Maths.Clamp01(rate);
    }

    void ShowMastery()
    {
        // Spent points are the difference: 10 earned with 3 unspent gives "7/10 pt" and "+3pt".
        // Math.Max keeps the number from going negative if unspent is ever the larger one.
        var (unspent, earned) = (GetCurrentAllMasteryStatPoint(), GetCurrentAllMaxMasteryStatPoint());
        GUtil.SetUILabelText(
            Mastery,
            "txt_mastery_level",
            $"Lv.{GetCurrentMasteryLevel()}  {Gray}{Math.Max(0, earned - unspent)}/{earned} pt"
        );
        GUtil.SetUILabelText(Mastery, "txt_able_point", unspent > 0 ? $"+{unspent}pt" : "");
        ShowExp(Mastery, GetCurrentMasteryExp(), GetCurrentMaxMasteryExp());
        GUtil.SetUIButtonLabel(
            GUtilCore.GetChild<Button>(Mastery, "btn_mastery_info"),
            (unspent > 0 ? "+ " : "") + GetLanguageText("UI_Char_Mastery")
        );
    }

    void ShowChaotic()
    {
        var (key, color) = GetMyCharInfo()._MyNetPlayerInfo._chaoticType switch
        {
            CHAOTIC_TYPE.CHAOTIC_NORMAL => ("UI_Bounty_TendencyType_Normal", "[ffffff]"),
            CHAOTIC_TYPE.CHAOTIC_RENEGADE => ("UI_Bounty_TendencyType_Chaotic", "[d05546]"),
            CHAOTIC_TYPE.CHAOTIC_BOUNTYHUNTER => ("UI_Bounty_TendencyType_Lawful", "[01c8ff]"),
            _ => ("", "[ffffff]"),
        };
        // Without a row for the current state there is no grade, and the icon is hidden.
        var grade = GExcelTableMgr.PKBuffTable.TryGetData(ConstPvp.GetRenegadeStateID_fromPKBuffTable());
        GUtilCore.SetActive(Chaotic, "spr_chaotic", grade != null);
        GUtil.SetUISpriteAtlasSpr(Chaotic, "spr_chaotic", "PVPUI_Atlas", grade?.IconSprite);
        GUtil.SetUILabelText(Chaotic, "txt_chaotic", color + (key.Length == 0 ? "-" : GetLanguageText(key)));
        // The cast drops any fraction, so the grey colour below applies exactly when the displayed
        // number is 0.
        var point = (int)GetMyCharInfo()._MyNetPlayerInfo._chaoticPoint;
        GUtil.SetUILabelText(
            Chaotic,
            "txt_chaotic_value",
            string.Create(
                CultureInfo.InvariantCulture,
                $"{Gray}{GetLanguageText("PcData_Alignment")}[-] {(Math.Abs(point) < 1 ? Gray : color)}{point:#,##0}"
            )
        );
        void Fill(string gauge, string key)
        {
            // Each gauge shows the share of its own end. With an end of -1000, -300 points fill
            // 0.3 of it; against an end of 1000 the same points give -0.3, which is clamped to 0,
            // so only the gauge on the hero's side fills. An end of 0, also the default for a
            // missing value, leaves the gauge empty.
            var end = (float)ConstDataMgr.GetDesignerConfigValue(key, 0);
            GUtilCore.GetChild<ProgressBar>(Chaotic, gauge).Value = end == 0 ? 0 : Maths.Clamp01(point / end);
        }
        Fill("gauge_left", "PK_TendencyMin");
        Fill("gauge_right", "PK_TendencyMax");
    }

    void ShowGuild()
    {
        var guild = GetMyCharInfo()._guildInfo?.guild_basic_info;
        // Guild data may be present without a membership, so a guild_id above 0 is required too. A
        // null guild fails the same test, which makes the accesses behind has possible.
        var has = guild is { guild_id: > 0 };
        GUtilCore.SetActive(Guild, "GuildMark", has);
        if (has)
            ConstGuild.SetGuildMark(GUtilCore.GetChild(Guild, "GuildMark"), GetMyCharInfo()._guildInfo.guild_mark_info);
        GUtil.SetUILabelText(
            Guild,
            "txt_guild_name",
            has ? $"{GUtilCore.Literal(guild.guild_name)}  Lv.{guild.guild_level}" : $"{GetLanguageText("PcData_Guild")} : -"
        );
        GUtil.SetUILabelText(
            Guild,
            "txt_guildmember_grade",
            $"{GetLanguageText("UI_Guild_Member_Grade")} : {(has ? ConstGuild.GetMyGuildGradeNameByGradeType(ConstGuild.GetMyGuildGradeType()) : "-")}"
        );
        var button = GUtilCore.GetChild<Button>(Guild, "btn_guild_info");
        // Two separate rules: the button is visible only if the guild window is open to the
        // player, and without a guild it gets a reason instead of null.
        button.Owner.SetActive(GameUtil.IsOpenUI(UISUBID_GUILD_WND));
        WhyNot.Set(button, has ? null : GetLanguageText("UI_Char_NoGuild"));
    }

    [Callable]
    public void OnClick_RankInfo()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupRankInfo>(nameof(PopupRankInfo)).Is(out var popup))
            popup.SetPopupRankInfo();
    }

    [Callable]
    public void OnClick_OpenBountyHunterWnd()
    {
        if (MenuLocks.IsOpenOrSay(WantedCategory))
            PvpUIWnd.OpenAt(PvpUIWnd.Wanted, 0);
    }

    [Callable]
    public void OnClick_OpenGuildWnd() => MainUIWnd.instance.OnClick_RootMenu(eMenuType.Guild);

    [Callable]
    public void OnClick_OpenMasteryStat() => MainUIWnd.instance.OpenPopup(nameof(PopupMasteryStat));
}

/// <summary>Component that lists my hero's reputation in each zone, grouped by region.</summary>
public sealed class CharReputation : Component
{
    public UIScrollViewRecycle list;

    /// <summary>
    /// Zone 0 marks the heading of a region; Fill relies on this to tell headings from zones.
    /// </summary>
    readonly record struct Line(int Region, int Zone, string Name);

    /// <summary>
    /// -1 means that nothing has been chosen yet, 0 that all regions are folded, and any other
    /// value is the ID of the unfolded region. Disabling sets it back to -1, so the next Refresh
    /// unfolds the first region again.
    /// </summary>
    int _open = -1;

    protected override void OnDisabled() => _open = -1;

    public void Refresh()
    {
        var lines = new List<Line>();
        foreach (var region in GExcelTableMgr.RegionTable.dicData.Values)
        {
            if (region.IsShowReputation == 0)
                continue;
            // Comes after the visibility test, so the region unfolded by default is the first one
            // that is really listed.
            if (_open < 0)
                _open = region.RegionID;
            lines.Add(new(region.RegionID, 0, GetLanguageText(region.Name)));
            if (region.RegionID != _open)
                continue;
            // A region without zone rows adds only its heading, and instance zones are left out.
            foreach (var place in GExcelTableMgr.RegionZoneTable.TryGetDataListById(region.RegionID) ?? [])
                if (GExcelTableMgr.ZoneTable.TryGetData(place.ZoneID) is { IsInstanceZone: 0 } zone)
                    lines.Add(new(region.RegionID, zone.ZoneID, GetLanguageText(zone.Name)));
        }
        list.Show(lines, Fill);
    }

    void Fill(SceneObject row, Line line) =>
        row.Get<RegionScrollItem>().SetRegion(this, line.Region, line.Zone, line.Name, line.Zone == 0, line.Region == _open);

    /// <summary>Unfolds a region and folds the others; a click on the open region folds it.</summary>
    public void Refresh_UnFlod(RegionScrollItem row)
    {
        // Folding stores 0 and not -1, because Refresh would take -1 as no choice and unfold the
        // first region at once. With 3 open, a click on 3 gives 0 and a click on 5 gives 5.
        _open = _open == row._regionId ? 0 : row._regionId;
        Refresh();
    }
}
