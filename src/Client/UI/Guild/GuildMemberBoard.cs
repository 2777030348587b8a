/*
 * Shows the guild's members or its join requests in one list and turns clicks on a row into server
 * requests. A tab sets mMemberState, InitNewItem picks the data for that state, and each row is
 * filled by one of the two SetMemberScrollItem overloads. The row remembers the character id and,
 * for a member, his info; its click handlers read only these, so a row has to be filled before its
 * buttons are of use. ShowBtn then decides from grades and permissions which buttons appear.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Board that lists the guild's members and applicants, with the buttons that my rank allows.</summary>
public sealed class GuildMemberBoard : Component
{
    /// <summary>
    /// The order matters, because tabs are mapped to these values by number: tab 0 is All and tab 3
    /// is Requested. None has no tab.
    /// </summary>
    public enum MemberState
    {
        None,
        All,
        Online,
        Offline,
        Requested,
    }

    public TabRow tabs;
    public UIScrollViewRecycle list;
    public Label txt_member_count,
        txt_nobody;
    public SceneObject font_contribution;

    MemberState mMemberState = MemberState.All;
    /// <summary>
    /// Starts as an empty list, not null, because InitNewItem reads its Count even if no requests
    /// were fetched.
    /// </summary>
    List<GUILD_JOIN_REQUEST_PLAYER_INFO> mRequestList = [];

    protected override void OnCreated()
    {
        // Tabs count from 0, but None takes 0 in the enum, so tab 1 becomes Online (2). Mark needs
        // the reverse step, minus 1.
        tabs.Chose = tab => OnClick_TabMemberState((MemberState)(tab + 1));
        tabs.Mark((int)mMemberState - 1);
    }

    public void OnClick_TabMemberState(MemberState state)
    {
        mMemberState = state;
        tabs.Mark((int)state - 1);
        InitNewItem(true);
    }

    /// <summary>
    /// Keeps the scroll position, as the player still looks at the same list; a tab click goes back
    /// to the top.
    /// </summary>
    public void Refresh() => InitNewItem(false);

    public void InitNewItem(bool bReposition)
    {
        var guild = ConstGuild.GetMyGuildInfo();
        var hall = ConstGuild.GetGuildBuildingInfo(GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL);
        // The second number comes from the table row for the guild hall's level. Without a hall or
        // such a row the label is emptied.
        txt_member_count.Text =
            hall != null
            && GExcelTableMgr.GuildBuildingTable.TryGetData((int)hall.guild_building_type, hall.guild_building_level) is { } row
                ? StringFormatKey("UI_CommonText_Member_Count", guild.guild_member_info_list.Count, row.Value)
                : "";
        // Requests carry no contribution, so the heading goes away together with that part of each
        // row.
        font_contribution.SetActive(mMemberState != MemberState.Requested);
        if (mMemberState == MemberState.Requested)
        {
            var may = ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST);
            if (may)
                mRequestList = ConstGuild.GetJoinRequestedList();
            list.Show(
                mRequestList,
                (item, request) => item.Get<GuildMemberScrollItem>().SetMemberScrollItem(request),
                static request => request.char_basic_info?.char_id
            );
            txt_nobody.Owner.SetActive(mRequestList.Count == 0);
            // There may be requests that only officers see.
            txt_nobody.Text = GetLanguageText(may ? "UI_Guild_Nobody" : "UI_GuildWar_OfficersDecide");
        }
        else
        {
            // All takes the guild's own list. Any other state that gets here is passed on as a
            // bool, true for Online and false for the rest.
            var members =
                mMemberState == MemberState.All
                    ? guild.guild_member_info_list
                    : ConstGuild.GetGuildMemberListByOnline(mMemberState == MemberState.Online);
            list.Show(
                members,
                (item, member) => item.Get<GuildMemberScrollItem>().SetMemberScrollItem(member),
                static member => member.char_id
            );
            txt_nobody.Owner.SetActive(members.Count == 0);
            txt_nobody.Text = GetLanguageText("UI_Guild_Nobody");
        }
        if (bReposition)
            list.ResetPosition();
    }
}

/// <summary>List row for a member or an applicant.</summary>
public sealed class GuildMemberScrollItem : Component
{
    public RankBadge badge;
    public Label txt_grade,
        txt_name,
        txt_join_time,
        txt_logout_time,
        txt_week_contribution,
        txt_last_week_contribution,
        txt_daily_contribution,
        txt_total_contribution;
    public SceneObject Contribution;
    public Button btn_reject,
        btn_accept,
        btn_kick,
        btn_change_grade;

    /// <summary>
    /// Character id of the member or applicant; 0 if a request came without character info, and
    /// then OnClick and Manage send nothing.
    /// </summary>
    long _id;
    /// <summary>
    /// Null while the row shows an applicant, which makes the kick and grade handlers do nothing.
    /// </summary>
    GUILD_MEMBER_INFO mMemberInfo;

    public void SetMemberScrollItem(GUILD_MEMBER_INFO member)
    {
        (mMemberInfo, _id) = (member, member.char_id);
        ShowBasicInfo(member.char_basic_info, member.grade_type);
        ShowTime("UI_CommonText_Join", member.join_time);
        // A logout lies in the past, so SecondsUntil is negative: -90 becomes 90 seconds ago. Max
        // keeps the result at 0 if the logout time is slightly ahead of the clock.
        txt_logout_time.Text = member.online
            ? GetLanguageText("UI_Guild_Member_Connecting")
            : ChangeTimeSecToTwoString(Math.Max(0, -GTimeMgr.SecondsUntil(member.logout_time)));
        txt_logout_time.Color = member.online ? COLOR_WHITE : COLOR_LIGHTGRAY;
        Contribution.SetActive(true);
        static string Plain(int points) => points.ToString(CultureInfo.InvariantCulture);
        (txt_week_contribution.Text, txt_last_week_contribution.Text) = (
            Plain(member.weekly_contribution),
            Plain(member.last_week_contribution)
        );
        (txt_daily_contribution.Text, txt_total_contribution.Text) = (Plain(member.daily_contribution), Plain(member.total_contribution));
        ShowBtn(false);
    }

    public void SetMemberScrollItem(GUILD_JOIN_REQUEST_PLAYER_INFO request)
    {
        (mMemberInfo, _id) = (null, request.char_basic_info?.char_id ?? 0);
        // Grade 0 means no grade; ShowBasicInfo then clears the label, which may still hold the
        // grade of a member shown in this row before.
        ShowBasicInfo(request.char_basic_info, 0);
        ShowTime("UI_Guild_JoiningRequest", request.request_time);
        txt_logout_time.Text = "";
        Contribution.SetActive(false);
        ShowBtn(true);
    }

    void ShowBasicInfo(CHAR_BASIC_INFO who, GUILD_MEMBER_GRADE_TYPE grade)
    {
        SocialRows.ShowWho(badge, txt_name, who);
        if (grade == 0)
            txt_grade.Text = "";
        else
            ConstGuild.SetGuildGradeNameLabel(txt_grade, grade);
    }

    void ShowTime(string caption, long time) => txt_join_time.Text = $"{GetLanguageText(caption)} {GTimeMgr.DayText(time)}";

    /// <summary>Shows the buttons. Members can only be promoted or kicked by someone of a higher rank.</summary>
    void ShowBtn(bool asks)
    {
        // A smaller grade number is a higher rank, and 0 means no grade. With grade 2 the player
        // gets the buttons for a member of grade 3, but not for grade 2 or 1. The test of asks
        // must stay first, because mMemberInfo is null for an applicant.
        var above = !asks && ConstGuild.GetMyGuildGradeType() is var mine && mine != 0 && mine < mMemberInfo.grade_type;
        Allow(btn_reject, asks, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST);
        Allow(btn_accept, asks, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_ASK_JOIN_REQUEST);
        Allow(btn_kick, above, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_KICK_OUT);
        Allow(btn_change_grade, above, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_APPOINTMENT_MEMBER);

        // A button is shown only if the row calls for it and the player's grade has the
        // permission; otherwise it is hidden, not greyed out.
        static void Allow(Button button, bool may, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE right) =>
            button.Owner.SetActive(may && ConstGuild.GetMyAuthorizeByType(right));
    }

    [Callable]
    public void OnClick()
    {
        // The player's own row asks for nothing.
        if (Globals.isShowUserInfo && _id > 0 && _id != GetMyCharInfo()._charId)
            GamePacket.instance.SendReq_ReferenceChar(_id);
    }

    [Callable]
    public void OnClick_Accept() => Manage(true);

    [Callable]
    public void OnClick_Reject() => Manage(false);

    void Manage(bool accept)
    {
        if (_id > 0)
            GamePacket.instance.SendReq_ManageJoinRequestGuild(_id, accept);
    }

    [Callable]
    public void OnClick_Kick()
    {
        // Stops for an applicant's row and for a member without character info, whose name the
        // question needs.
        if (mMemberInfo?.char_basic_info is not { } who)
            return;
        // Keep the id: list rows are reused, and this one may show another member when the player confirms.
        var id = _id;
        GameMsgCore.Ask(
            GetLanguageText("UI_Guild_Member_KickOut_Title"),
            StringFormatKey(
                "UI_Guild_Member_KickOut_Desc",
                ConstGuild.GetMyGuildGradeNameByGradeType(mMemberInfo.grade_type),
                GUtilCore.Literal(who.char_name)
            ),
            () => GamePacket.instance.SendReq_KickOutGuildMember(id)
        );
        // The condition holds while the member is in the guild and still ranks below the player.
        // If he has left, the grade is null, and a comparison with null is false.
        MsgBox.instance.LastsWhile(() => ConstGuild.GetGuildMember(id)?.grade_type > ConstGuild.GetMyGuildGradeType());
    }

    [Callable]
    public void OnClick_ChangeGrade()
    {
        if (mMemberInfo != null && PopupUIWnd.TryGetPopupUI<PopupChangeGuildGrade>(nameof(PopupChangeGuildGrade)).Is(out var popup))
            popup.SetPopupChangeGuildGrade(mMemberInfo);
    }
}
