/*
 * Runs the tabs of the hero's own guild and the buttons around them. A press on a tab reaches
 * OnClick_TabBtn through tabs.Chose, which stores the tab in mCurTab, marks it and sets up its
 * board. Refresh redraws the chosen board, or picks the summary if no tab was chosen yet. Both end
 * in UpdateBTN, because the visible buttons depend on the tab and the zone. The summary board
 * requests its log entries by packet and receives them later in SetGuildLog.
 */
namespace Vandor.Client;

/// <summary>Component for my hero's guild: a board for each tab, and buttons to its raids, wars, missions and fort.</summary>
public sealed class GuildController : Component
{
    public enum GuildTab
    {
        None,
        Summary,
        Status,
        Member,
        Castle,
        Activity,
    }

    /// <summary>Tabs in the order of their buttons. Status has no board.</summary>
    static readonly GuildTab[] Tabs = [GuildTab.Summary, GuildTab.Member, GuildTab.Castle, GuildTab.Activity];

    public TabRow tabs;
    public GuildSummaryBoard _guildSummaryBoard;
    public GuildMemberBoard _guildMemberBoard;
    public GuildCastleBoard _guildCastleBoard;
    public GuildActivityBoard _guildActivityBoard;
    public Button btn_guild_raid,
        btn_guild_grade,
        btn_guild_war,
        btn_enter_castle;

    /// <summary>
    /// Starts as None, the enum's zero value, and keeps the chosen tab while the component is
    /// disabled.
    /// </summary>
    GuildTab mCurTab;

    /// <summary>
    /// The row reports a button's position, which Tabs turns into a tab: position 2 gives Castle,
    /// although Castle is 4 in the enum.
    /// </summary>
    protected override void OnCreated() => tabs.Chose = tab => OnClick_TabBtn(Tabs[tab]);

    protected override void OnEnabled()
    {
        if (mCurTab != GuildTab.None)
            UpdateBTN();
    }

    public void OnClick_TabBtn(GuildTab tab)
    {
        // A second press on the open tab leaves its board alone, so that the member list or log
        // doesn't start over.
        if (tab == mCurTab)
        {
            UpdateBTN();
            return;
        }
        mCurTab = tab;
        tabs.Mark(Array.IndexOf(Tabs, tab));
        switch (tab)
        {
            case GuildTab.Summary:
                _guildSummaryBoard.SetGuildSummaryBoard();
                break;
            case GuildTab.Member:
                _guildMemberBoard.InitNewItem(true);
                break;
            case GuildTab.Castle:
                _guildCastleBoard.UpdateUI();
                break;
            case GuildTab.Activity:
                _guildActivityBoard.Init();
                break;
        }
        UpdateBTN();
    }

    public void Refresh()
    {
        // Activity has no case, as its board requests new entries by itself when it is enabled or
        // the guild's record changes.
        switch (mCurTab)
        {
            case GuildTab.None:
                // OnClick_TabBtn sets up the board and the buttons itself, hence the return
                // without UpdateBTN.
                OnClick_TabBtn(GuildTab.Summary);
                return;
            case GuildTab.Summary:
                _guildSummaryBoard.Refresh();
                break;
            case GuildTab.Member:
                _guildMemberBoard.Refresh();
                break;
            case GuildTab.Castle:
                _guildCastleBoard.UpdateUI();
                break;
        }
        UpdateBTN();
    }

    void UpdateBTN()
    {
        // Inactive badges are included, since a badge that is hidden now may have to appear.
        foreach (var badge in GetAllInChildren<UIBadge>(inactive: true))
            badge.Refresh();
        var zone = GetCurrentZoneID();
        var free = !ConstDungeon.IsDungeon(zone) && !GUtilCore.IsPhaseChange();
        btn_guild_grade.Owner.SetActive(mCurTab == GuildTab.Member);
        btn_enter_castle.Owner.SetActive(free);
        // The raid button also stays in the guild fort and in elite dungeons, even when the hero
        // isn't free to go elsewhere.
        btn_guild_raid.Owner.SetActive(free || IsZone_GuildFort(zone) || ConstDungeon.IsEliteDungeon());
        btn_guild_war.Owner.SetActive(
            (int)ConstDataMgr.GetDesignerConfigValue("GuildWar_OpenValue", 0f) == 1 && ConstGuild.IsGuildWarBlockedNation()
        );
    }

    [Callable]
    public void OnClick_LeaveGuild()
    {
        GameMsgCore.Ask(
            GetLanguageText("UI_Guild_GuildLeave_Warning_Title"),
            GetLanguageText("UI_Guild_GuildLeave_Warning_Desc"),
            GamePacket.instance.SendReq_LeaveGuild
        );
        // Applies to the question just opened, so it must follow Ask. The question lasts only
        // while the hero is in a guild, because afterwards there is nothing to leave.
        MsgBox.instance.LastsWhile(ConstGuild.IsGuild);
    }

    [Callable]
    public void OnClick_GuildMission()
    {
        // The guild window closes first, and stays closed even if the popup can't be had.
        GameUIWndMgr.instance.CloseWindow();
        if (PopupUIWnd.TryGetPopupUI<PopupGuildMission>(nameof(PopupGuildMission)).Is(out var popup))
            popup.ShowPopup(eGuildMissionTabType.Person);
    }

    [Callable]
    public void OnClick_GuildRaid() => GameUIWndMgr.instance.OpenWindow(eMenuType.GuildRaid, true);

    [Callable]
    public void OnClick_GuildWar() => GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);

    [Callable]
    public void OnClick_GuildGrade()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupEditGuildGrade>(nameof(PopupEditGuildGrade)).Is(out var popup))
            popup.SetPopupEditGuildGrade();
    }

    [Callable]
    public void OnClick_EnterCastle() => ConstGuild.EnterZone(Zone_GuildFort);
}

/// <summary>Board of the first tab: the guild's description, its notices and its latest log entries.</summary>
public sealed class GuildSummaryBoard : Component
{
    const int Notices = 3,
        News = 10;

    public GuildInfoBoard info;
    public SceneObject notices,
        news;

    /// <summary>
    /// Covers changes to the guild's record while the board is open; OnEnabled covers its opening.
    /// </summary>
    protected override void OnCreated() => Redraw.With(this, eRecord.Guild, AskForNews);

    protected override void OnEnabled() => AskForNews();

    void AskForNews()
    {
        // The 0 asks for the newest page. Nothing is sent while the board is hidden, when
        // ShowGuildLog would not pass the answer on.
        if (Owner.ActiveInHierarchy && ConstGuild.IsGuild())
            GamePacket.instance.SendReq_GuildLog(GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_ALL, 0);
    }

    public void SetGuildSummaryBoard()
    {
        Refresh();
        // Empties the rows until the requested log arrives, so no old entries remain from before.
        SetGuildLog(null);
    }

    public void Refresh()
    {
        info.SetGuildInfoBoard(ConstGuild.GetMyGuildInfo());
        SetGuildNotice(ConstGuild.GetMyGuildInfo().guild_notification_info_list);
    }

    /// <summary>Fills the rows for notices. Rows without a notice stay visible, for adding one.</summary>
    public void SetGuildNotice(List<GUILD_NOTIFICATION_INFO> list) =>
        GUtil.FillRows(
            notices,
            [.. Enumerable.Range(0, Notices)],
            (row, i) => row.Get<GuildNotificationItem>().SetNotificationItem(list.ElementAtOrDefault(i))
        );

    /// <summary>
    /// Null clears the rows. Otherwise the first ten entries are shown, which are the latest
    /// because a page begins with the newest.
    /// </summary>
    public void SetGuildLog(List<GUILD_LOG_INFO> list) =>
        GUtil.FillRows(news, [.. (list ?? []).Take(News)], (row, entry) => row.Get<GuildNewsScrollItem>().SetGuildNewsScrollItem(entry));
}
