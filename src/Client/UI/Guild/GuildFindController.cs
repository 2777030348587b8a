/*
 * Lets the player look for a guild and apply to it. The dropdown, a search or scrolling sends a
 * request, and SetGuildFindController fills the list with the page that comes back. Choosing a row
 * sets mSelectedGuildInfo and drops the details and members of the guild before; OnClick_TabBtn
 * then shows the open tab from what is loaded, or requests it. The answers arrive in
 * SetSelectedGuildDetailInfo and SetSelectedGuildMemberInfo, which show their board only if its
 * tab is still open. Refresh brings the join button and the list of applications up to date.
 */
namespace Vandor.Client;

/// <summary>Component for finding a guild: several lists, a search by name, details of the chosen guild, and a button to found
/// one.</summary>
public sealed class GuildFindController : Component
{
    const int InfoTab = 0,
        MemberTab = 1;

    static readonly GUILD_RECOMMEND_TYPE[] Kinds =
    [
        GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_RECOMMEND,
        GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_AUTO_JOIN,
        GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_JOIN_REQUEST,
    ];

    public TabRow tabs;
    public GuildInfoBoard _guildInfoBoard;
    public GuildFindMemberBoard _guildFindMemberBoard;
    public UIScrollViewRecycle list;
    public DropDown kinds;
    public TextInput btn_input;
    public Button btn_join_guild;
    public SceneObject font_no_guild,
        font_no_search;

    List<GUILD_RECOMMEND_INFO> mRecommendGuildList = [];
    GUILD_RECOMMEND_INFO mSelectedGuildInfo;
    GUILD_RECOMMEND_DETAIL_INFO mSelectedGuildDetailInfo;
    List<GUILD_MEMBER_INFO> mSelectedGuildMemberInfo;
    List<GUILD_MEMBER_GRADE_NAME_INFO> mSelectedGuildMemberNameInfo;
    /// <summary>
    /// The first is the kind that the last received page was shown under, the second the kind
    /// chosen now. They differ between a change of the dropdown and its answer.
    /// </summary>
    GUILD_RECOMMEND_TYPE mPrevGuildRecommendType,
        mGuildRecommendType = GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_RECOMMEND;
    /// <summary>
    /// Starts as true so that OnUpdate requests no further page before a first one has arrived.
    /// </summary>
    bool mIsLastPage = true,
        mShowRequestedOnly;
    /// <summary>
    /// mCurPageIndex is the last page received, -1 before the first. _asked is the page requested
    /// by scrolling, or 0 if none is awaited.
    /// </summary>
    int mCurTabNum,
        mCurPageIndex = -1,
        _asked;

    /// <summary>
    /// The dropdown holds these texts and not the kinds, so OnValueChange_PopupList finds the kind
    /// by its name. The names therefore have to differ.
    /// </summary>
    static string NameOf(GUILD_RECOMMEND_TYPE kind) => ConstGuild.GetGuildRecommendTypeString(kind);

    protected override void OnCreated()
    {
        kinds.Items = [.. Kinds.Select(NameOf)];
        // Set before the handler is added, so that this first value doesn't send a request.
        kinds.Value = NameOf(mGuildRecommendType);
        kinds.Changed.Add(OnValueChange_PopupList);
        tabs.Chose = OnClick_TabBtn;
    }

    /// <summary>Each time the page opens, the list is shown without a chosen guild.</summary>
    protected override void OnEnabled()
    {
        // The choice is cleared first, because ShowList marks the row of the chosen guild.
        ResetSelectedInfo();
        ShowList();
    }

    /// <summary>
    /// Forgets the choice when the page closes. Details that arrive afterwards are then ignored, as
    /// there is no chosen guild for their ID to match.
    /// </summary>
    protected override void OnDisabled()
    {
        (mSelectedGuildInfo, mSelectedGuildDetailInfo, mSelectedGuildMemberInfo) = (null, null, null);
        mCurTabNum = InfoTab;
    }

    // ---- The guild list

    public void SetGuildFindController(GUILD_RECOMMEND_TYPE guildRecommendType)
    {
        mCurTabNum = InfoTab;
        _guildInfoBoard.Owner.SetActive(false);
        _guildFindMemberBoard.Owner.SetActive(false);
        // Setting the dropdown to the value it has is no change, so the same kind is requested
        // directly. Another kind is requested by OnValueChange_PopupList.
        if (guildRecommendType == mGuildRecommendType)
            Ask(0, withRequests: true);
        else
            kinds.Value = NameOf(guildRecommendType);
        OnClick_TabBtn(InfoTab);
    }

    /// <summary>
    /// Called with a page of guilds. After page 1, page 2 is appended, while page 0 or 3 replaces
    /// the list. The comparison needs the previous page index, so that field is updated afterwards.
    /// Resetting _asked to 0 lets scrolling request the page after this one.
    /// </summary>
    public void SetGuildFindController(List<GUILD_RECOMMEND_INFO> recommendList, int pageIndex, bool isLastPage)
    {
        // The next page is appended to the list; any other page replaces it.
        mRecommendGuildList =
            pageIndex > 0 && pageIndex == mCurPageIndex + 1 ? [.. mRecommendGuildList, .. recommendList] : [.. recommendList];
        (mIsLastPage, mCurPageIndex, _asked) = (isLastPage, pageIndex, 0);
        font_no_search.SetActive(mRecommendGuildList.Count == 0);
        ShowList();
        // A further page of the same kind keeps the scroll position, so the player can read on
        // where the list was extended.
        if (mPrevGuildRecommendType != mGuildRecommendType || pageIndex == 0)
            list.ResetPosition();
        mPrevGuildRecommendType = mGuildRecommendType;
        ShowBtn();
    }

    /// <summary>
    /// The row to mark is found by comparison with mSelectedGuildInfo, so the list has to be shown
    /// again after that field changes.
    /// </summary>
    void ShowList() =>
        list.Show(
            mRecommendGuildList,
            (row, guild) => row.Get<GuildFindScrollItem>().SetGuildFindScrollItem(guild, guild == mSelectedGuildInfo, OnClick_ScrollItem)
        );

    void OnValueChange_PopupList()
    {
        // A text that fits none of the kinds gives 0, the default of Find, and is ignored.
        var kind = Array.Find(Kinds, kind => NameOf(kind) == kinds.Value);
        if (kind == 0)
            return;
        mGuildRecommendType = kind;
        Ask(0, withRequests: true);
    }

    void Ask(int page, bool withRequests)
    {
        // Remembers whether the requested list consists of my applications, since only then may
        // RemoveCancelRequestGuild take guilds out of it.
        mShowRequestedOnly = mGuildRecommendType == GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_JOIN_REQUEST;
        GamePacket.instance.SendReq_RecommendGuild(mGuildRecommendType, page, withRequests);
    }

    /// <summary>Requests the next page once the player has scrolled to the end.</summary>
    protected override void OnUpdate()
    {
        if (mIsLastPage || mRecommendGuildList.Count == 0)
            return;
        // Y nears 0 at the end of the list, and anything up to 0.02 counts as the end.
        var isAtEnd = list.scrollPosition.Y <= 0.02f;
        // A page that the server refused is requested again when the player returns to the end.
        if (!isAtEnd && !Unanswered.IsAsked(MessageType.packet_req_recommend_guild))
            _asked = 0;
        // Stops a repeated request in each frame. With page 0 shown and _asked at 0, page 1 is
        // requested and _asked becomes 1; as 1 > 0, nothing more is sent until the answer resets
        // it.
        if (!isAtEnd || _asked > mCurPageIndex)
            return;
        _asked = mCurPageIndex + 1;
        Ask(_asked, withRequests: false);
    }

    [Callable]
    public void OnClick_GuildRecommend()
    {
        ResetSelectedInfo();
        Ask(0, withRequests: false);
    }

    [Callable]
    public void OnClick_Search()
    {
        var name = btn_input.Text;
        // An empty name leads back to the recommended guilds: directly if that kind is chosen
        // already, otherwise through the dropdown's change.
        if (name.Length == 0)
        {
            if (mGuildRecommendType == GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_RECOMMEND)
                OnClick_GuildRecommend();
            else
                kinds.Value = NameOf(GUILD_RECOMMEND_TYPE.GUILD_RECOMMEND_RECOMMEND);
        }
        else if (IsNotPossibleFindName(name))
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_MSG_Seach_Error", "UI_MSG_Seach_Error_Desc", eMsgBoxType.Ok, null);
        else
        {
            // A search also finds guilds that I haven't applied to.
            mShowRequestedOnly = false;
            GamePacket.instance.SendReq_SearchGuild(name);
        }
    }

    // ---- The chosen guild

    void OnClick_ScrollItem(GUILD_RECOMMEND_INFO guild)
    {
        // A press on the chosen row is ignored, which keeps its loaded details and members.
        if (guild == mSelectedGuildInfo)
            return;
        (mSelectedGuildInfo, mSelectedGuildDetailInfo, mSelectedGuildMemberInfo) = (guild, null, null);
        ShowList();
        // Uses the tab that is open, so a player who compares members sees those of the next guild
        // at once.
        OnClick_TabBtn(mCurTabNum);
        ShowBtn();
    }

    void OnClick_TabBtn(int tabNum)
    {
        tabs.Mark(tabNum);
        // Without a chosen guild the tab is only marked and the hint shown. mCurTabNum doesn't
        // change.
        if (mSelectedGuildInfo is not { } guild)
        {
            font_no_guild.SetActive(true);
            return;
        }
        // Must be set before the calls below, because they show their board only if this number
        // matches.
        mCurTabNum = tabNum;
        _guildInfoBoard.Owner.SetActive(tabNum == InfoTab);
        _guildFindMemberBoard.Owner.SetActive(tabNum == MemberTab);
        if (tabNum == MemberTab)
        {
            // An empty list counts as not loaded and is requested again.
            if (mSelectedGuildMemberInfo is { Count: > 0 })
                SetSelectedGuildMemberInfo(mSelectedGuildMemberInfo, mSelectedGuildMemberNameInfo);
            else
                GamePacket.instance.SendReq_RecommendGuildMemberList(guild.guild_basic_info.guild_id);
        }
        else if (mSelectedGuildDetailInfo != null)
            SetSelectedGuildDetailInfo(mSelectedGuildDetailInfo);
        else
            GamePacket.instance.SendReq_RecommendGuildDetalInfo(guild.guild_basic_info.guild_id);
    }

    /// <summary>Called with a guild's details; ignored if another guild was chosen meanwhile.</summary>
    public void SetSelectedGuildDetailInfo(GUILD_RECOMMEND_DETAIL_INFO detailInfo)
    {
        // Null passes this test and clears the details. Without a chosen guild the right side is
        // null, which equals no ID, so past this point details imply a chosen guild.
        if (detailInfo != null && detailInfo.guild_id != mSelectedGuildInfo?.guild_basic_info.guild_id)
            return;
        // Kept even if the member tab is open by now, so that going back to the first tab needs no
        // new request.
        mSelectedGuildDetailInfo = detailInfo;
        font_no_guild.SetActive(detailInfo == null);
        if (mCurTabNum == InfoTab && detailInfo != null)
            _guildInfoBoard.SetGuildInfoBoard(mSelectedGuildInfo, detailInfo);
        else
            _guildInfoBoard.Owner.SetActive(false);
        ShowBtn();
    }

    /// <summary>
    /// Also clears the board: ResetSelectedInfo passes null for both lists, which hides it and
    /// shows the hint.
    /// </summary>
    public void SetSelectedGuildMemberInfo(List<GUILD_MEMBER_INFO> memberList, List<GUILD_MEMBER_GRADE_NAME_INFO> nameInfo)
    {
        (mSelectedGuildMemberInfo, mSelectedGuildMemberNameInfo) = (memberList, nameInfo);
        var known = mSelectedGuildInfo != null && memberList != null && nameInfo != null;
        font_no_guild.SetActive(!known);
        if (known && mCurTabNum == MemberTab)
            _guildFindMemberBoard.SetGuildFindMemberBoard(mSelectedGuildInfo, memberList, nameInfo);
        else
            _guildFindMemberBoard.Owner.SetActive(false);
    }

    /// <summary>
    /// The fields come first, since the calls after them read mSelectedGuildInfo. The list isn't
    /// redrawn here, so the old row stays marked until ShowList runs.
    /// </summary>
    public void ResetSelectedInfo()
    {
        (mSelectedGuildInfo, mSelectedGuildDetailInfo) = (null, null);
        _guildInfoBoard.Owner.SetActive(false);
        SetSelectedGuildMemberInfo(null, null);
        ShowBtn();
    }

    // ---- Applying to join, and founding a guild

    public void Refresh()
    {
        RemoveCancelRequestGuild();
        ShowBtn();
    }

    /// <summary>Removes guilds from the list of my applications once the application is cancelled.</summary>
    void RemoveCancelRequestGuild()
    {
        // RemoveAll runs only if the list holds my applications. A result of 0 means that none was
        // cancelled, and the choice and the list stay as they are.
        if (
            !mShowRequestedOnly
            || mRecommendGuildList.RemoveAll(static guild => !ConstGuild.IsRequestedGuild(guild.guild_basic_info.guild_id)) == 0
        )
            return;
        // Drops the chosen guild, whether or not it is among those removed, before the list is
        // drawn again.
        ResetSelectedInfo();
        font_no_search.SetActive(mRecommendGuildList.Count == 0);
        ShowList();
    }

    void ShowBtn()
    {
        // One button serves for applying and cancelling. OnClick_JoinRequest repeats this test
        // when pressed, so label and action follow the same rule.
        var asked = mSelectedGuildInfo != null && ConstGuild.IsRequestedGuild(mSelectedGuildInfo.guild_basic_info.guild_id);
        GUtil.SetUIButtonLabel(btn_join_guild, GetLanguageText(asked ? "UI_Guild_JoiningRequest_Cancel" : "UI_Guild_JoiningRequest"));
        WhyNot.Set(btn_join_guild, mSelectedGuildInfo != null, "UI_Why_ChooseFirst");
    }

    [Callable]
    public void OnClick_JoinRequest()
    {
        // Ends here if no guild is chosen; otherwise the pattern takes the ID out of its basic
        // info.
        if (mSelectedGuildInfo?.guild_basic_info is not { guild_id: var id })
            return;
        if (ConstGuild.IsRequestedGuild(id))
            GamePacket.instance.SendReq_CancelJoinRequestGuild(id);
        else
            GamePacket.instance.SendReq_JoinRequestGuild(id);
    }

    [Callable]
    public void OnClick_CreateGuild()
    {
        var cost = (int)ConstDataMgr.GetDesignerConfigValue("Guild_Creation_GoldCost", 0f);
        // Having exactly the cost is enough: at a cost of 500, 499 gold brings the message and 500
        // the popup.
        if (ConstItem.GetCurrency(eCurrencyType.Currency_Gold) < cost)
            GameMsgCore.instance.Show_GameMsgBox(
                GetLanguageText("PopupMsg_Guildmake_error_title"),
                StringFormatKey("PopupMsg_Guildmake_error_Lackcost", GUtilCore.NumberToCommaText(cost)),
                eMsgBoxType.Ok,
                null
            );
        else if (PopupUIWnd.TryGetPopupUI<PopupCreateGuild>(nameof(PopupCreateGuild)).Is(out var popup))
            popup.SetPopupCreateGuild();
    }
}

/// <summary>List row for a guild that the player may apply to.</summary>
public sealed class GuildFindScrollItem : Component
{
    public SceneObject GuildMark;
    public Label txt_name,
        txt_level,
        txt_rank,
        txt_limit_level,
        txt_limit_battlepower,
        txt_join_type,
        txt_member_count;

    public void SetGuildFindScrollItem(GUILD_RECOMMEND_INFO guild, bool selected, Action<GUILD_RECOMMEND_INFO> choose)
    {
        var (basics, terms) = (guild.guild_basic_info, guild.guild_join_requirement_info);
        txt_name.Text = GUtilCore.Literal(basics.guild_name);
        txt_level.Text = $"{GetLanguageText("UI_MainMenu_Guild")} Lv.{basics.guild_level}";
        txt_rank.Text = $"{guild.guild_ranking}";
        txt_limit_level.Text = $"Lv.{terms.min_level} {GetLanguageText("UI_CommonText_More")}";
        txt_limit_battlepower.Text = StringFormatKey("UI_Guild_BattlePowerCondition_Value", terms.min_power);
        txt_join_type.Text = GetLanguageText(terms.auto_join ? "UI_Guild_JoinType_Free" : "UI_Guild_JoinType_NeedApproval");
        txt_member_count.Text = StringFormatKey("UI_CommonText_Member_Count", guild.total_member_count, guild.max_member_count);
        ConstGuild.SetGuildMark(GuildMark, guild.guild_mark_info);
        var button = Get<Button>();
        button.NormalSprite = selected ? "01_slot_01" : "01_slot_02";
        // The action holds on to this row's guild, so it must be set anew whenever the row is
        // filled with another one.
        GUtil.SetUIButtonOnClickEvent(button, () => choose(guild));
    }
}

/// <summary>Board that lists the members of the chosen guild.</summary>
public sealed class GuildFindMemberBoard : Component
{
    public UIScrollViewRecycle list;
    public Label txt_member_count;

    public void SetGuildFindMemberBoard(
        GUILD_RECOMMEND_INFO guild,
        List<GUILD_MEMBER_INFO> members,
        List<GUILD_MEMBER_GRADE_NAME_INFO> nameInfo
    )
    {
        // The board shows itself here, as GuildFindController hides it while members are missing
        // or another tab is open.
        Owner.SetActive(true);
        // Counts the members received, not the total given in the guild's list entry.
        txt_member_count.Text = $"{members.Count}/{guild.max_member_count}";
        list.Show(members, (row, member) => row.Get<SmallGuildMemberScrollItem>().SetMemberScrollItem(member, nameInfo));
        list.ResetPosition();
    }
}

public sealed class SmallGuildMemberScrollItem : Component
{
    public Label txt_title,
        txt_name,
        txt_class;
    public RankBadge badge;
    public Button btn_info;

    public void SetMemberScrollItem(GUILD_MEMBER_INFO info, List<GUILD_MEMBER_GRADE_NAME_INFO> gradeInfoList)
    {
        if (info.char_basic_info is not { } who)
            return;
        // The invisible space after the bracket keeps a grade's name from being read as a tag,
        // such as the [-] that ends the colour.
        txt_title.Text =
            $"{ConstGuild.GetGuildGradeNameColor(info.grade_type)}[\u200b{ConstGuild.GetOtherGuildGradeNameByGradeType(gradeInfoList, info.grade_type)}][-]";
        txt_class.Text = GetLanguageText(GExcelTableMgr.ClassTable.TryGetData(who.char_class)?.Name);
        SocialRows.ShowWho(badge, txt_name, who);
        // Hidden for my own hero, for IDs of 0 or less, and while isShowUserInfo is off.
        btn_info.Owner.SetActive(Globals.isShowUserInfo && info.char_id > 0 && info.char_id != GetMyCharInfo()._charId);
        GUtil.SetUIButtonOnClickEvent(btn_info, () => GamePacket.instance.SendReq_ReferenceChar(info.char_id));
    }
}
