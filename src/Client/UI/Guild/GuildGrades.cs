/*
 * Shows a guild's ranks and lets members with the right permissions rename them, change what they
 * may do, or move a member to another rank. PopupEditGuildGrade switches between a view page, with
 * an EditGuildGradeItem per rank, and an edit page, where each EditGuildGradeAuthItem writes its
 * slider into a copied permission until OK sends the changed copies. Clicking a rank row leads to
 * PopupChangeGuildGradeName, while PopupChangeGuildGrade works on one member. Ranks are compared
 * as numbers, and a smaller number stands higher. State is read from ConstGuild and changes leave
 * as GamePacket requests.
 */
namespace Vandor.Client;

/// <summary>Popup with the guild's ranks and their permissions. In edit mode, a slider for each permission sets the lowest rank that has
/// it.</summary>
public sealed class PopupEditGuildGrade : ZonePopup<PopupEditGuildGrade>
{
    public SceneObject View,
        Edit,
        grades,
        headings;
    public UIScrollViewRecycle list;
    public Button btn_edit,
        btn_ok;

    /// <summary>
    /// Copies of the permissions being edited. The slider rows write into these same objects, so
    /// this list holds the player's choices until OK is pressed; it is refilled whenever edit mode
    /// starts.
    /// </summary>
    readonly List<GUILD_MEMBER_GRADE_AUTHORIZE_INFO> _wanted = [];

    /// <summary>
    /// Ranks 1 to 5, highest first, which is also the order of the rows and of the headings above
    /// the sliders.
    /// </summary>
    static readonly GUILD_MEMBER_GRADE_TYPE[] Ranks = [.. Enumerable.Range(1, 5).Select(rank => (GUILD_MEMBER_GRADE_TYPE)rank)];

    public void SetPopupEditGuildGrade()
    {
        Show();
        ShowPage(edit: false);
    }

    void ShowPage(bool edit)
    {
        // The pages are switched before PopupRefresh, because that method reads Edit.Active to
        // decide what to do.
        View.SetActive(!edit);
        Edit.SetActive(edit);
        btn_ok.Owner.SetActive(edit);
        PopupRefresh();
    }

    public override bool Lasts => ConstGuild.IsGuild();

    public override void PopupRefresh()
    {
        // Edit mode skips the rebuild below, so a refresh arriving from elsewhere leaves the
        // sliders alone. When the permission is gone, ShowPage turns Edit off and calls this
        // method again; that second pass takes the other path and fills the view page, so the
        // recursion ends after one step.
        if (Edit.Active)
        {
            // If the player loses the permission while editing, edit mode ends.
            if (!MayEdit)
                ShowPage(edit: false);
            return;
        }
        btn_edit.Owner.SetActive(MayEdit);
        GUtil.FillRows(grades, Ranks, (row, rank) => row.Get<EditGuildGradeItem>().SetEditGuildGradeItem(rank));
    }

    static bool MayEdit =>
        ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_AUTHORIZE);

    [Callable]
    public void OnClick_EditGrade()
    {
        GUtil.FillRows(headings, Ranks, (row, rank) => ConstGuild.SetGuildGradeNameLabel(row.Get<Label>(), rank));
        // The permissions are copied into new objects because the sliders change them in place.
        // Editing the guild's own list would alter it before OK, and OnClick_Ok would then find no
        // difference to send. The three excluded permissions get no slider and are therefore never
        // part of the request.
        _wanted.Clear();
        _wanted.AddRange(
            ConstGuild
                .GetMyGuildInfo()
                .guild_member_grade_authorize_info_list.Where(right =>
                    right.authorize_type
                        is not (
                            GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_DELEGATE_MASTER
                            or GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME
                            or GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_AUTHORIZE
                        )
                )
                .Select(right => new GUILD_MEMBER_GRADE_AUTHORIZE_INFO
                {
                    authorize_type = right.authorize_type,
                    min_grade_type = right.min_grade_type,
                })
        );
        ShowPage(edit: true);
        list.Show(_wanted, (row, right) => row.Get<EditGuildGradeAuthItem>().SetEditGuildGradeAuthItem(right));
        list.ResetPosition();
    }

    /// <summary>Sends only the permissions that were changed.</summary>
    [Callable]
    public void OnClick_Ok()
    {
        var before = ConstGuild.GetMyGuildInfo().guild_member_grade_authorize_info_list;
        // A copy is sent when its rank differs from the guild's current entry of the same type.
        // Without such an entry the left side is null, which also counts as different. For
        // example, a permission held down to rank 3 and moved to 4 is sent, while one moved to 4
        // and back to 3 is not.
        GamePacket.instance.SendReq_ChangeGuildMemberGradeAuthorize(
            _wanted.FindAll(right =>
                before.Find(held => held.authorize_type == right.authorize_type)?.min_grade_type != right.min_grade_type
            )
        );
        CloseSelf();
    }

    [Callable]
    public void OnClick_Cancel()
    {
        // Cancel goes back one step: from editing to the view page, and from there out of the
        // popup. Abandoned choices stay in _wanted but have no effect, since OnClick_EditGrade
        // clears it first.
        if (Edit.Active)
            ShowPage(edit: false);
        else
            CloseSelf();
    }
}

/// <summary>List row for a rank: its name, number of members, and permissions.</summary>
public sealed class EditGuildGradeItem : Component
{
    public Label txt_grade,
        txt_count,
        txt_auth;

    /// <summary>
    /// Remembered for the click, which needs to know the rank this row was last filled with.
    /// </summary>
    GUILD_MEMBER_GRADE_TYPE mGuildGradeType;

    public void SetEditGuildGradeItem(GUILD_MEMBER_GRADE_TYPE rank)
    {
        mGuildGradeType = rank;
        ConstGuild.SetGuildGradeNameLabel(txt_grade, rank);
        txt_count.Text = $"{ConstGuild.GetGuildGradeMemberCount(rank)} {GetLanguageText("UI_CommonText_MemberCount")}";
        var rights = ConstGuild.GetAuthorizeList(rank);
        // The master's row reads "all" whatever its list holds; for other ranks an empty list gets
        // its own text instead of a blank label.
        txt_auth.Text =
            rank == GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER ? GetLanguageText("UI_Guild_Member_Authority_All")
            : rights.Count == 0 ? GetLanguageText("UI_Guild_Member_Authority_None")
            : string.Join(", ", rights.Select(ConstGuild.GetGuildAuthTypeToString));
    }

    [Callable]
    public void OnClick_item()
    {
        // Without the permission to rename ranks, a click does nothing. The popup starts with the
        // name stored for the rank or, if there is none, with the name the guild's ranks are
        // otherwise shown by.
        if (
            ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME)
            && PopupUIWnd.TryGetPopupUI<PopupChangeGuildGradeName>(nameof(PopupChangeGuildGradeName)).Is(out var popup)
        )
            popup.SetPopupChangeGuildGradeName(
                mGuildGradeType,
                ConstGuild.GetGuildGradeNameInfoByGradeType(mGuildGradeType)?.grade_name
                    ?? ConstGuild.GetMyGuildGradeNameByGradeType(mGuildGradeType)
            );
    }
}

/// <summary>List row for a permission, with a slider for the lowest rank that has it. Promoting and kicking members only make sense with a
/// rank below, so their sliders end earlier.</summary>
public sealed class EditGuildGradeAuthItem : Component
{
    const float StepWidth = 120;

    public Label txt_name;
    public Slider slider;
    public Widget track;

    /// <summary>
    /// The same object as in the popup's _wanted list, so writing to it is all that is needed to
    /// pass on a choice. It is null while the row is being set up.
    /// </summary>
    GUILD_MEMBER_GRADE_AUTHORIZE_INFO mGuildMemberGradeAuthInfo;
    int _steps;

    public void SetEditGuildGradeAuthItem(GUILD_MEMBER_GRADE_AUTHORIZE_INFO right)
    {
        // The row may have shown another permission before. Clearing the field first makes
        // OnValue_Change ignore slider changes during the setup, which would otherwise be written
        // into a permission with the wrong number of steps.
        mGuildMemberGradeAuthInfo = null;
        // The number of ranks the slider can reach, counted from rank 1: with 3 steps it ends at
        // rank 3, with 5 it covers them all. It must stay above 1, because the conversions divide
        // by _steps - 1.
        _steps = right.authorize_type switch
        {
            GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_APPOINTMENT_MEMBER => 3,
            GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_KICK_OUT => 4,
            _ => 5,
        };
        txt_name.Text = ConstGuild.GetGuildAuthTypeToString(right.authorize_type);
        // The track grows with the number of gaps between steps, so a given rank sits at the same
        // distance on each row: 3 steps give 260, 4 give 380 and 5 give 500.
        track.Width = (int)(StepWidth * (_steps - 1) + 20);
        slider.Steps = _steps;
        // Maps the ranks 1 to _steps onto 0 to 1. Rank 3 of 4 steps becomes 2 / 3, and rank 1 is
        // always 0.
        slider.Value = ((int)right.min_grade_type - 1f) / (_steps - 1);
        mGuildMemberGradeAuthInfo = right;
    }

    [Callable]
    public void OnValue_Change()
    {
        if (mGuildMemberGradeAuthInfo == null)
            return;
        // Members of the lower ranks can't change these two permissions: the slider snaps to the third rank, the default.
        if (_steps < 5 && ConstGuild.GetMyGuildGradeType() >= GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_EXPERT)
            slider.Value = 2f / (_steps - 1);
        // The reverse of the formula in SetEditGuildGradeAuthItem. Rounding matters because the
        // slider holds a fraction: 0.6667 * 3 is about 2, which gives rank 3, while plain
        // truncation could land one rank off.
        mGuildMemberGradeAuthInfo.min_grade_type = (GUILD_MEMBER_GRADE_TYPE)(1 + (int)MathF.Round(slider.Value * (_steps - 1)));
    }
}

/// <summary>Popup for giving a member another rank. The guild master may also hand over his own rank.</summary>
public sealed class PopupChangeGuildGrade : GuildRightPopup<PopupChangeGuildGrade>
{
    protected override GUILD_MEMBER_GRADE_AUTHORIZE_TYPE Right =>
        GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_APPOINTMENT_MEMBER;

    /// <summary>
    /// The rank at index 0 of the drop-down. Index and rank run in opposite directions, so Lowest
    /// minus one gives the other.
    /// </summary>
    const int Lowest = (int)GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_NORMAL;

    public Label txt_grade,
        txt_level;
    public Sprite spr_class;
    public DropDown btn_change_grade;

    GUILD_MEMBER_INFO mMemberInfo;
    /// <summary>
    /// The rank at the time of opening, kept apart from the member's data so that Lasts can notice
    /// a later change.
    /// </summary>
    GUILD_MEMBER_GRADE_TYPE mCurGradeType;

    public void SetPopupChangeGuildGrade(GUILD_MEMBER_INFO memberInfo)
    {
        Show();
        (mMemberInfo, mCurGradeType) = (memberInfo, memberInfo.grade_type);
        var who = memberInfo.char_basic_info ?? new();
        txt_grade.Text = $"[\u200b{ConstGuild.GetMyGuildGradeNameByGradeType(mCurGradeType)}] {GUtilCore.Literal(who.char_name)}";
        txt_level.Text = $"Lv.{who.char_level}";
        GUtil.SetUISprite(spr_class, GetCharClassIcon(who.char_class, true));
        // From the lowest rank to the one below mine; the guild master's list includes his own rank.
        var mine = (int)ConstGuild.GetMyGuildGradeType();
        // If Lowest is 5 and my rank is 2, there are three entries, for ranks 5, 4 and 3. A
        // master, rank 1, gets five, down to his own rank. Math.Max keeps the count from going
        // negative, which Enumerable.Range would reject with an exception.
        btn_change_grade.Items =
        [
            .. Enumerable
                .Range(0, Math.Max(0, Lowest - mine + (mine == 1 ? 1 : 0)))
                .Select(step => ConstGuild.GetMyGuildGradeNameByGradeType((GUILD_MEMBER_GRADE_TYPE)(Lowest - step))),
        ];
        btn_change_grade.Index = Lowest - (int)mCurGradeType;
    }

    /// <summary>Closes if the member left, got another rank, or is no longer below me.</summary>
    public override bool Lasts =>
        base.Lasts
        && mCurGradeType > ConstGuild.GetMyGuildGradeType()
        && ConstGuild.GetGuildMember(mMemberInfo.char_id)?.grade_type == mCurGradeType;

    [Callable]
    public void OnClick_Ok()
    {
        var wanted = (GUILD_MEMBER_GRADE_TYPE)(Lowest - btn_change_grade.Index);
        // An index of -1, with nothing chosen, would give a rank beyond Lowest, so it is dropped
        // along with the unchanged rank.
        if (wanted == mCurGradeType || (int)wanted > Lowest)
            return;
        // Ordinary changes are sent at once; only handing over the master's rank asks first.
        if (wanted != GUILD_MEMBER_GRADE_TYPE.GUILD_MEMBER_GRADE_MASTER)
        {
            Send(wanted);
            return;
        }
        GameMsgCore.Ask(
            GetLanguageText("UI_Guild_Member_MasterDelegation_Title"),
            StringFormatKey(
                "UI_Guild_Member_MasterDelegation_Desc",
                ConstGuild.GetMyGuildGradeNameByGradeType(mCurGradeType),
                GUtilCore.Literal(mMemberInfo.char_basic_info?.char_name ?? "")
            ),
            () => Send(wanted)
        );
        // Ties the question to this popup: its answer sends the member held here, so it should not
        // outlive the popup.
        MsgBox.instance.LastsWhile(() => Owner.Active);
    }

    void Send(GUILD_MEMBER_GRADE_TYPE wanted)
    {
        GamePacket.instance.SendReq_ChangeGuildMemberGrade(mMemberInfo.char_id, wanted);
        CloseSelf();
    }
}

/// <summary>Popup for renaming one of the guild's ranks.</summary>
public sealed class PopupChangeGuildGradeName : GuildRightPopup<PopupChangeGuildGradeName>
{
    protected override GUILD_MEMBER_GRADE_AUTHORIZE_TYPE Right =>
        GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_GRADE_NAME;

    public TextInput input_desc;

    /// <summary>
    /// The name at opening, compared on OK so that an unchanged name closes the popup without a
    /// request.
    /// </summary>
    string mOldMessage;
    GUILD_MEMBER_GRADE_TYPE mGuildMemberGradeType;

    public void SetPopupChangeGuildGradeName(GUILD_MEMBER_GRADE_TYPE type, string name)
    {
        Show();
        (mGuildMemberGradeType, mOldMessage, input_desc.Text) = (type, name, name);
    }

    [Callable]
    public void OnClick_Ok()
    {
        // A rejected name leaves the popup open, so the player can correct the text.
        if (IsNotPossibleName(input_desc.Text))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_MSG_Seach_Error", "UI_MSG_Seach_Error_Desc", eMsgBoxType.Ok, null);
            return;
        }
        if (input_desc.Text != mOldMessage)
            GamePacket.instance.SendReq_ChangeGuildMemberGradeName(
                new() { grade_type = mGuildMemberGradeType, grade_name = input_desc.Text }
            );
        CloseSelf();
    }
}
