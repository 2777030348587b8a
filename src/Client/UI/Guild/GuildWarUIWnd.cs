/*
 * Runs the guild war window: the tabs, the page that fits the war's stage, the main button, and
 * the popups through which a guild decides to take part. When guild data changes, FollowWar stores
 * the stage, picks the page and requests the data of both sides; WndRefresh and the tab handlers
 * lead to RefreshWindow, which sets what is visible and fills it. The join popup reports to
 * Decide, which sends a refusal itself and leaves an acceptance to the buff popup. GuildWarInfo
 * and its rows compare the two guilds and their buildings.
 */
using Application = Vandor.Protocol.GUILD_WARFARE_APPLICATION_TYPE;
using Stage = Vandor.Protocol.GUILD_WARFARE_STATE_TYPE;

namespace Vandor.Client;

/// <summary>Window of the guild war, from the application to the rewards, and of the buffs for it.</summary>
public sealed class GuildWarUIWnd : BaseUIWndSingletonDestroyOnLoad<GuildWarUIWnd>
{
    /// <summary>
    /// The values are tab positions and also index SubMenus.
    /// </summary>
    public enum TAB_STATE_MAIN
    {
        NONE = -1,
        GUILD_WAR,
        ENCHANT,
    }

    /// <summary>
    /// Two pages for each main tab, in the order of the tabs: the value is twice the main tab plus
    /// the position of the sub tab. OnClickSubTab and RefreshWindow compute with this layout.
    /// </summary>
    public enum TAB_STATE_SUB
    {
        NONE = -1,
        GUILD_WAR_MANUAL,
        GUILD_WAR_INFO,
        ENCHANT_BUFF_WIN,
        ENCHANT_BUFF_TOWER,
    }

    public TabRow mainTabs,
        subTabs;
    public SceneObject group_guild_war,
        group_maual;
    public GuildWarInfo _guildWarInfo;
    public GuildWarStateInfo _guildWarStateInfo;
    public GuildWarBuffInfo _guildWarBuffInfo;
    public GuildWarPopupJoin popup_guildwar_join;
    public GuildWarPopupBuffSelect popup_guildwar_buff_select;
    public GuildWarGuildInfoBoard popup_guild;
    public GuildWarDebugWnd _guildWarDebugWnd;
    public Button btn_request_guild_war,
        btn_debug;

    /// <summary>
    /// The first index is the main tab, the second the sub tab; a sub tab without an entry here
    /// would fail in OnClickMainTab.
    /// </summary>
    static readonly string[][] SubMenus =
    [
        ["UI_GuildWar_Manual_Title", "UI_GuildWar_Status_Chart"],
        ["UI_GuildWar_BuffUpgrade_Popup_Title_WinBuffUpgrade", "UI_GuildWar_Reinforced_GuardTower"],
    ];

    /// <summary>
    /// The stage for which the data of both sides was last requested.
    /// </summary>
    Stage mBeforeMatchingStateType;

    public TAB_STATE_MAIN mTabMainState { get; private set; }
    public TAB_STATE_SUB mTabSubState { get; private set; }

    /// <summary>The player's decision, kept until the popups send it. The server's notices don't change it.</summary>
    public Application mApplicationType { get; private set; }

    /// <summary>
    /// The stage as last stored in ConstGuild, not read from the war data, so FollowWar has to
    /// store it before this is used.
    /// </summary>
    static Stage Now => ConstGuild._curGuildWarMatchingState;

    static bool MayApply =>
        ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_APPLICATION_GUILD_WARFARE);

    protected override void AwakeSelf()
    {
        mainTabs.Chose = OnClickMainTab;
        subTabs.Chose = OnClickSubTab;
        Redraw.With(this, eRecord.Guild, FollowWar);
        btn_debug.Owner.SetActive(Deployment.IsDeveloper);
    }

    /// <summary>
    /// Choosing the main tab resets the sub tab to the first, so FollowWar must come afterwards to
    /// turn to the page for the stage. It doesn't redraw, which is why WndRefresh comes last.
    /// </summary>
    protected override void OnEnabled()
    {
        popup_guild.OnClickClose();
        OnClickMainTab((int)mTabMainState);
        FollowWar();
        WndRefresh();
    }

    /// <summary>
    /// Forgetting the stage makes the next opening request the data again, even if the war hasn't
    /// moved on.
    /// </summary>
    protected override void OnDisabled() => mBeforeMatchingStateType = Stage.GUILD_WARFARE_STATE_NONE;

    /// <summary>Shows the page for the war's stage: the manual while guilds apply, afterwards the comparison of both sides. Called only
    /// when guild data changes, so that other refreshes don't turn the page while the player reads.</summary>
    void FollowWar()
    {
        // A closed window neither changes its page nor sends requests; OnEnabled catches up.
        if (!Owner.ActiveInHierarchy || ConstGuild.GetMyGuildWarInfo() is not { } war)
            return;
        // Must precede the lines below, because they read the stage through Now.
        ConstGuild._curGuildWarMatchingState = war.guild_warfare_state;
        // The buff tabs are left alone, and between wars the chosen page stays.
        if (mTabMainState == TAB_STATE_MAIN.GUILD_WAR && Now != Stage.GUILD_WARFARE_STATE_NONE)
            mTabSubState = Now == Stage.GUILD_WARFARE_STATE_APPLICATION ? TAB_STATE_SUB.GUILD_WAR_MANUAL : TAB_STATE_SUB.GUILD_WAR_INFO;
        // The data of both sides is requested once per stage.
        if (mBeforeMatchingStateType != Now)
            GamePacket.instance.SendReq_GuildWarfareCondition();
        mBeforeMatchingStateType = Now;
    }

    public override void WndRefresh()
    {
        if (ConstGuild.GetMyGuildWarInfo() == null)
            return;
        // A popup may still be open when the application stage ends or the player loses the right
        // to apply; it's closed so that no decision can be made from it.
        if (Now != Stage.GUILD_WARFARE_STATE_APPLICATION || !MayApply)
        {
            popup_guildwar_join.Owner.SetActive(false);
            popup_guildwar_buff_select.Owner.SetActive(false);
        }
        popup_guildwar_buff_select.Refresh();
        RefreshWindow();
    }

    void OnClickMainTab(int category)
    {
        mTabMainState = (TAB_STATE_MAIN)category;
        mainTabs.Mark(category);
        for (var i = 0; i < subTabs.Transform.ChildCount; i++)
            GUtil.SetUILabelText(subTabs.Transform.GetChild(i).Owner, "txt", GetLanguageText(SubMenus[category][i]));
        // A change of the main tab starts at its first page, and this call also redraws the
        // window.
        OnClickSubTab(0);
    }

    void OnClickSubTab(int category)
    {
        // For ENCHANT, position 1 becomes 1 + 2 = 3, which is ENCHANT_BUFF_TOWER; for the war tab,
        // position and value are equal.
        mTabSubState = (TAB_STATE_SUB)(category + (mTabMainState == TAB_STATE_MAIN.ENCHANT ? 2 : 0));
        RefreshWindow();
    }

    void RefreshWindow()
    {
        var war = mTabMainState == TAB_STATE_MAIN.GUILD_WAR;
        // Reverses the offset: 3 % 2 = 1 marks the second sub tab.
        subTabs.Mark((int)mTabSubState % 2);
        // The comparison tab is hidden while guilds still apply; the buff pages always have both
        // tabs.
        subTabs.Transform.GetChild(1).Owner.SetActive(!war || Now != Stage.GUILD_WARFARE_STATE_APPLICATION);
        subTabs.Get<Grid>().Reposition();
        group_guild_war.SetActive(war);
        _guildWarBuffInfo.Owner.SetActive(!war);
        group_maual.SetActive(mTabSubState == TAB_STATE_SUB.GUILD_WAR_MANUAL);
        _guildWarInfo.Owner.SetActive(mTabSubState == TAB_STATE_SUB.GUILD_WAR_INFO);
        btn_request_guild_war.Owner.SetActive(war);
        // The buff page needs none of the war components, so they aren't refreshed while it's
        // open.
        if (!war)
        {
            // 1 selects the buffs of the win tab and 2 those of the tower tab, the same numbers
            // that GuildWarDebugWnd passes for its list.
            _guildWarBuffInfo.SetInfo(mTabSubState == TAB_STATE_SUB.ENCHANT_BUFF_WIN ? 1 : 2);
            return;
        }
        _guildWarInfo.SetGuildWarConditionInfo(ConstGuild._guildWarConditionInfo);
        _guildWarStateInfo.RefreshGuildWarState();
        // Comes after the button was shown above, because it may hide it again when the stage has
        // no label for it.
        SetBtnRequestGuildWarState();
    }

    void SetBtnRequestGuildWarState()
    {
        var decision = ConstGuild.GetMyGuildWarInfo()?.guild_warfare_application_type ?? default;
        // Gives the label and whether the button works. During the application stage it depends on
        // the player's right, not on the decision, so an existing decision can be changed. Joining
        // needs a guild that takes part, a war still undecided and a hero outside the war zone.
        var (key, enabled) = Now switch
        {
            Stage.GUILD_WARFARE_STATE_APPLICATION => (
                decision is Application.GUILD_WARFARE_APPLICATION_TRUE or Application.GUILD_WARFARE_APPLICATION_FALSE
                    ? "UI_GuildWar_Change_Reservation"
                    : "UI_GuildWar_Reservation_War",
                MayApply
            ),
            Stage.GUILD_WARFARE_STATE_MATCHMAKING => (
                decision == Application.GUILD_WARFARE_APPLICATION_TRUE
                    ? "UI_GuildWar_Pending_participation"
                    : "UI_GuildWar_Deny_participation",
                false
            ),
            Stage.GUILD_WARFARE_STATE_PLAY => (
                "UI_GuildWar_Join_War",
                decision == Application.GUILD_WARFARE_APPLICATION_TRUE
                    && !ConstGuild.IsCompleteCurrentGuildWar()
                    && !ConstUtil.IsGuildWarZone()
            ),
            Stage.GUILD_WARFARE_STATE_PLAY_END or Stage.GUILD_WARFARE_STATE_REWARD_PROCESSING => ("UI_CommonText_Confirm", true),
            _ => ("", false),
        };
        // Hidden between wars and for heroes without a guild.
        btn_request_guild_war.Owner.SetActive(key.Length > 0);
        GUtil.SetUIButtonLabel(btn_request_guild_war, GetLanguageText(key));
        GUtil.SetGoldButton(btn_request_guild_war, enabled);
        // The order of the reasons matters, since the first that fits is passed on. During play, a
        // guild that takes part gets "UI_Dungeon_IsHere" inside the zone; what remains is a war
        // that is already decided.
        WhyNot.Set(
            btn_request_guild_war,
            enabled,
            Now == Stage.GUILD_WARFARE_STATE_APPLICATION ? "UI_GuildWar_OfficersDecide"
                : decision != Application.GUILD_WARFARE_APPLICATION_TRUE ? "UI_GuildWar_StaysAway"
                : Now == Stage.GUILD_WARFARE_STATE_MATCHMAKING ? "UI_GuildWar_OpponentsSought"
                : ConstUtil.IsGuildWarZone() ? "UI_Dungeon_IsHere"
                : "UI_GuildWar_Decided"
        );
        // The level requirement is considered only if joining is otherwise possible, so it can't
        // displace a reason given above.
        if (enabled && Now == Stage.GUILD_WARFARE_STATE_PLAY)
            WhyNot.Set(btn_request_guild_war, ConstDungeon.LevelNeeded(ConstDungeon.FittingDifficulty(ConstGuild.ZONE_ID_GUID_WAR)));
    }

    [Callable]
    public void OnClickRequestGuildWar()
    {
        // The action follows the same stages as the label; during matchmaking and between wars a
        // click does nothing.
        switch (Now)
        {
            case Stage.GUILD_WARFARE_STATE_APPLICATION:
                popup_guildwar_join.Owner.SetActive(true);
                break;
            case Stage.GUILD_WARFARE_STATE_PLAY:
                ConstGuild.EnterZone(ConstGuild.ZONE_ID_GUID_WAR);
                break;
            case Stage.GUILD_WARFARE_STATE_PLAY_END or Stage.GUILD_WARFARE_STATE_REWARD_PROCESSING:
                GameUIWndMgr.instance.CloseWindow();
                break;
        }
    }

    /// <summary>If the guild takes part, opens the choice of buffs, which sends the decision; otherwise sends it at once.</summary>
    public void Decide(bool joins)
    {
        popup_guildwar_join.Owner.SetActive(false);
        // Stored before the buff popup opens, because that popup sends the decision later.
        mApplicationType = joins ? Application.GUILD_WARFARE_APPLICATION_TRUE : Application.GUILD_WARFARE_APPLICATION_FALSE;
        if (joins)
            popup_guildwar_buff_select.Owner.SetActive(true);
        else
            GamePacket.instance.SendReq_ApplicationGuildWarfare([], mApplicationType);
    }

    [Callable]
    public void OnClickDebug() => _guildWarDebugWnd.Owner.SetActive(true);
}

/// <summary>Panel that asks whether the guild takes part in the war, with the time left to decide.</summary>
public sealed class GuildWarPopupJoin : Component
{
    public Label txt_time;

    protected override void OnUpdate()
    {
        // Applications close before the war starts, by the minutes set aside for matchmaking: 900
        // s before the start with 10 minutes of waiting, 300 s remain. Without a start time it is
        // 0.
        var left = ConstGuild.GetMyGuildWarInfo() is { guild_warfare_start_time: > 0 } war
            ? GTimeMgr.SecondsUntil(war.guild_warfare_start_time) - 60 * ConstGuild.MinutesOf("GuildWar_Maching_Waiting_TimeMinutes")
            : 0;
        // Clamped, because the difference turns negative once matchmaking should have begun.
        txt_time.Text = ChangeTimeSecToTwoString(Math.Max(0, left));
    }

    [Callable]
    public void OnClickJoin() => GuildWarUIWnd.instance.Decide(true);

    [Callable]
    public void OnClickCancel() => GuildWarUIWnd.instance.Decide(false);

    /// <summary>
    /// Closes the panel without a decision, so nothing is sent.
    /// </summary>
    [Callable]
    public void OnClickClose() => Owner.SetActive(false);
}

/// <summary>Component that compares both guilds of a war, their buffs, and the value of their buildings.</summary>
public sealed class GuildWarInfo : Component
{
    public SceneObject group_guild_info_my,
        group_guild_info_target,
        group_guild_building,
        group_worth,
        spr_bg_matching;
    public Label txt_guild_gold_value,
        txt_guild_dark_aether_value;

    /// <summary>
    /// Accepts null when no answer has arrived; both sides are then hidden, and the building rows
    /// show dashes and zeros.
    /// </summary>
    public void SetGuildWarConditionInfo(PACKET_ACK_GUILD_WARFARE_CONDITION answer)
    {
        // Only a guild that takes part waits for an opponent.
        spr_bg_matching.SetActive(
            ConstGuild.GetMyGuildWarInfo() is { guild_warfare_state: Stage.GUILD_WARFARE_STATE_MATCHMAKING } war
                && ConstGuild.TakesPart(war)
        );
        var (mine, target) = (answer?.my_guild_warfare_condition_info, answer?.target_guild_warfare_condition_info);
        // Up to matchmaking my side shows the buffs reserved in the war data; from then on those
        // in the answer.
        SetSide(
            group_guild_info_my,
            mine,
            ConstGuild._curGuildWarMatchingState <= Stage.GUILD_WARFARE_STATE_MATCHMAKING
                ? ConstGuild.GetMyGuildWarInfo()?.reserved_guild_buff_group_list
                : mine?.guild_buff_group_list
        );
        SetSide(group_guild_info_target, target, target?.guild_buff_group_list);
        group_guild_building.SetActive(GuildWarStateInfo.ComparesBuildings);
        group_worth.SetActive(GuildWarStateInfo.ComparesBuildings);
        // One row for each kind of building in the table, whether or not a guild owns it, so that
        // both sides line up.
        GUtil.FillRows(
            group_guild_building,
            [.. GExcelTableMgr.GuildBuildingMainTable.arrayData],
            (row, kind) => row.Get<GuildWarBuildingScrollItem>().SetInfo(kind, mine, target)
        );
        // Total reward for destroying the opponent's buildings. The server promises none if a watchtower protects the opponent's treasury.
        var pays = ConstGuild.IsCompleteCurrentGuildWar() || mine is not { reward_gold: 0, reward_dark_aether: 0 };
        // Each building of the opponent becomes its table row, or null if there is none, and null
        // counts as 0 in the sums. Missing data of my side counts as paying; two zero rewards in a
        // war not yet complete give an empty list and so a total of 0.
        var worth = pays ? (target?.guild_building_info_list ?? []).ConvertAll(GuildWarBuildingScrollItem.RowOf) : [];
        txt_guild_gold_value.Text = GUtilCore.NumberToCommaText(worth.Sum(row => row?.GuildWarGuildGoldBasicReward ?? 0));
        txt_guild_dark_aether_value.Text = GUtilCore.NumberToCommaText(worth.Sum(row => row?.GuildWarDarkAetherBasicReward ?? 0));
    }

    static void SetSide(SceneObject group, GUILD_WARFARE_CONDITION_INFO side, List<GUILD_SUPPORT_INFO> buffs)
    {
        // A side without basic guild data is hidden, and its old content is left unfilled.
        group.SetActive(side?.guild_basic_info != null);
        if (side?.guild_basic_info is not { } guild)
            return;
        ConstGuild.SetGuildMark(GUtilCore.GetChild(group, "GuildMark"), side.guild_mark_info);
        // The click requests that guild's details from the server; the id is captured here, so
        // each refresh has to set the handler anew.
        GUtil.SetUIButtonOnClickEvent(group, "btn_guild", () => GamePacket.instance.SendReq_Reference_Guild_Info(guild.guild_id));
        GUtil.SetUILabelText(group, "txt_guild_name_level", $"{GUtilCore.Literal(guild.guild_name)} Lv.{guild.guild_level}");
        GUtil.SetUILabelText(group, "txt_count_win", $"{side.win_count}");
        GUtil.SetUILabelText(group, "txt_count_lose", $"{side.lose_count}");
        // A missing buff list is treated as empty, and a buff without a table row passes null
        // names for atlas and icon.
        GUtil.FillRows(
            GUtilCore.GetChild(group, "buffs"),
            (buffs ?? []).ConvertAll(buff => GExcelTableMgr.GuildBuffGroupTable.TryGetData(buff.buff_id)),
            static (icon, row) => GUtil.SetUISpriteAtlasSpr(icon.Get<Sprite>(), row?.IconAtlas, row?.IconSprite)
        );
    }
}

/// <summary>List row for a kind of building: its level on both sides, and the reward for destroying it.</summary>
public sealed class GuildWarBuildingScrollItem : Component
{
    public Sprite spr_img_building;
    public Label txt_building_name,
        txt_my_level,
        txt_my_gold,
        txt_my_aether,
        txt_target_level,
        txt_target_gold,
        txt_target_aether;

    /// <summary>
    /// Type and level together form the key; the result is null if the table has no such pair, and
    /// callers must allow for that.
    /// </summary>
    public static TData_GuildBuildingLevel RowOf(GUILD_BUILDING_INFO building) =>
        GExcelTableMgr.GuildBuildingLevelTable.TryGetData((int)building.guild_building_type, building.guild_building_level);

    public void SetInfo(TData_GuildBuildingMain kind, GUILD_WARFARE_CONDITION_INFO mine, GUILD_WARFARE_CONDITION_INFO target)
    {
        GUtil.SetUISpriteAtlasSpr(spr_img_building, kind.IconAtlas, kind.IconSprite);
        txt_building_name.Text = GetLanguageText(kind.Name);
        Fill(mine, txt_my_level, txt_my_gold, txt_my_aether);
        Fill(target, txt_target_level, txt_target_gold, txt_target_aether);

        // Runs once per side with the same kind, so both columns follow the same rules.
        void Fill(GUILD_WARFARE_CONDITION_INFO side, Label level, Label gold, Label aether)
        {
            // Null if the side is unknown, owns no building of this kind, or its level has no row;
            // the column then shows "-" and two zeros.
            var row = side?.guild_building_info_list.Find(building => (int)building.guild_building_type == kind.GuildBuildingID) is { } held
                ? RowOf(held)
                : null;
            level.Text = row == null ? "-" : $"Lv.{row.BuildingLevel}";
            gold.Text = GUtilCore.NumberToCommaText(row?.GuildWarGuildGoldBasicReward ?? 0);
            aether.Text = GUtilCore.NumberToCommaText(row?.GuildWarDarkAetherBasicReward ?? 0);
        }
    }
}
