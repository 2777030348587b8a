/*
 * Presents one guild's name, levels, experience, mark, joining terms and introduction. The three
 * SetGuildInfoBoard overloads accept different sources, set the buttons through ShowBtns and then
 * pass the same five values to Fill, which calls the public setters. Those setters can also be
 * called alone to update a single part. The mark and the message are remembered, because the edit
 * buttons pass them to their popups as the starting point.
 */
namespace Vandor.Client;

/// <summary>Board about a guild and its requirements for joining. For my own guild it has buttons to edit what my rank allows.</summary>
public sealed class GuildInfoBoard : Component
{
    public SceneObject GuildMark,
        rename;
    public Label txt_guild_name,
        txt_guild_level,
        txt_exp,
        txt_guild_castle_level,
        txt_desc,
        txt_level_limit,
        txt_battle_power_limit,
        txt_join_type;
    public Slider exp;
    public Button btn_edit_guild_mark,
        btn_edit_requirement,
        btn_edit_message,
        btn_edit_guild_name;
    public TextInput inp_input;

    /// <summary>
    /// The mark last shown, handed to the emblem popup as its starting point.
    /// </summary>
    GUILD_MARK_INFO mGuildMarkInfo;
    string mIntroduceMessage;

    public void SetGuildInfoBoard(GUILD_INFO guildInfo)
    {
        // Runs before the null check, so the board and its buttons appear even without data; the
        // texts then keep what they had.
        ShowBtns(own: true);
        // The hall's level isn't taken from guildInfo but from my guild's buildings, which is only
        // right because this overload is for my own guild. Without a hall it is 0.
        if (guildInfo != null)
            Fill(
                guildInfo.guild_basic_info,
                ConstGuild.GetGuildBuildingInfo(GUILD_BUILDING_TYPE.GUILD_BUILDING_GUILD_HALL)?.guild_building_level ?? 0,
                guildInfo.guild_mark_info,
                guildInfo.guild_join_requirement_info,
                guildInfo.guild_introduce_info?.introduce_message
            );
    }

    /// <summary>
    /// For another guild the data comes in two pieces, and the texts are filled only once both are
    /// there.
    /// </summary>
    public void SetGuildInfoBoard(GUILD_RECOMMEND_INFO guildInfo, GUILD_RECOMMEND_DETAIL_INFO detailInfo)
    {
        ShowBtns(own: false);
        if (guildInfo != null && detailInfo != null)
            Fill(
                guildInfo.guild_basic_info,
                detailInfo.guild_hall_level,
                guildInfo.guild_mark_info,
                guildInfo.guild_join_requirement_info,
                detailInfo.guild_introduce_message
            );
    }

    /// <summary>
    /// The packet itself must not be null here, unlike the arguments of the other overloads; a
    /// missing guild_basic_info is still caught by Fill.
    /// </summary>
    public void SetGuildInfoBoard(PACKET_ACK_REFERENCE_GUILD_INFO guild)
    {
        ShowBtns(own: false);
        Fill(
            guild.guild_basic_info,
            guild.guild_hall_level,
            guild.guild_mark_info,
            guild.guild_join_requirement_info,
            guild.guild_introduce_message
        );
    }

    void Fill(GUILD_BASIC_INFO basics, int castleLevel, GUILD_MARK_INFO mark, GUILD_JOIN_REQUIREMENT_INFO requirement, string message)
    {
        // Without the basics the whole fill is skipped, so the board never mixes a new mark or
        // message with an old name. A null requirement or message is fine, as their setters
        // replace it.
        if (basics == null)
            return;
        SetGuildBasicInfo(basics, castleLevel);
        SetGuildMark(mark);
        SetGuildRequirement(requirement);
        SetGuildMessage(message);
    }

    void ShowBtns(bool own)
    {
        Owner.SetActive(true);
        Allow(btn_edit_guild_mark, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_MARK);
        Allow(btn_edit_requirement, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_JOIN_REQUIREMENT);
        Allow(btn_edit_message, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_INTRODUCE);
        // Renaming doesn't depend on a rank permission: it takes the master himself, and a guild
        // that has to be renamed.
        btn_edit_guild_name.Owner.SetActive(own && ConstGuild.IsGuildMaster(GetMyCharInfo()._charId) && ConstGuild.IsMustGuildReName());

        // My permissions only concern my own guild, so own is tested first; without it, the
        // buttons would also appear on another guild's board.
        void Allow(Button button, GUILD_MEMBER_GRADE_AUTHORIZE_TYPE right) =>
            button.Owner.SetActive(own && ConstGuild.GetMyAuthorizeByType(right));
    }

    public void SetGuildBasicInfo(GUILD_BASIC_INFO basicInfo, int castleLevel)
    {
        txt_guild_name.Text = GUtilCore.Literal(basicInfo.guild_name);
        txt_guild_level.Text = $"Lv.{basicInfo.guild_level}";
        txt_guild_castle_level.Text = $"Lv.{castleLevel}";
        // A maximum below 1 stands for a guild that can't gain more levels: the bar is full, the
        // text is MAX, and the division by zero is avoided.
        var most = ConstGuild.GetGuildCurrentMaxExp(basicInfo.guild_level);
        // The cast comes before the division, since whole numbers would give 0 for any unfinished
        // level. With 250 of 1000 the share is 0.25, shown as 25 percent.
        var share = most < 1 ? 1 : (float)basicInfo.guild_exp / most;
        exp.Value = share;
        txt_exp.Text =
            most < 1
                ? "MAX"
                : $"{GUtilCore.NumberToCommaText(basicInfo.guild_exp)} / {GUtilCore.NumberToCommaText(most)} ({GUtilCore.NumberToTextF2(share * 100)}%)";
    }

    public void SetGuildMark(GUILD_MARK_INFO markInfo)
    {
        // Stored as well as drawn, so that the emblem popup opens with the mark now on the board.
        mGuildMarkInfo = markInfo;
        ConstGuild.SetGuildMark(GuildMark, markInfo);
    }

    public void SetGuildRequirement(GUILD_JOIN_REQUIREMENT_INFO info)
    {
        // Not every server tells another guild's terms.
        info ??= new();
        txt_level_limit.Text =
            $"{GetLanguageText("UI_CommonText_Lv")} {GUtilCore.GetShowLevel(info.min_level)} {GetLanguageText("UI_CommonText_More")}";
        txt_battle_power_limit.Text = StringFormatKey("UI_Guild_BattlePowerCondition_Value", info.min_power);
        txt_join_type.Text = GetLanguageText(info.auto_join ? "UI_Guild_JoinType_Free" : "UI_Guild_JoinType_NeedApproval");
    }

    public void SetGuildMessage(string introduceMessage)
    {
        // An empty message is replaced by the default text, and that text is also what the edit
        // popup starts with. The field keeps the plain message; Literal is applied only for the
        // label, so its result never reaches the editor.
        mIntroduceMessage = string.IsNullOrEmpty(introduceMessage) ? GetLanguageText("UI_Guild_GuildInfo_Default") : introduceMessage;
        txt_desc.Text = GUtilCore.Literal(mIntroduceMessage);
    }

    [Callable]
    public void OnClick_EditGuildMark()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupCreateEmblem>(nameof(PopupCreateEmblem)).Is(out var popup))
            popup.SetPopupCreateEmblem(mGuildMarkInfo, false);
    }

    [Callable]
    public void OnClick_EditGuildRequirement()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupJoinGuildRequirement>(nameof(PopupJoinGuildRequirement)).Is(out var popup))
            popup.SetPopupJoinGuildRequirement();
    }

    [Callable]
    public void OnClick_EditMessage()
    {
        if (PopupUIWnd.TryGetPopupUI<PopupEditGuildIntroduce>(nameof(PopupEditGuildIntroduce)).Is(out var popup))
            popup.SetPopupEditGuildIntroduce(mIntroduceMessage);
    }

    // ---- Renaming the guild, after two guilds had the same name

    [Callable]
    public void OnClick_GuildReName()
    {
        (inp_input.Prompt, inp_input.Text) = (GetLanguageText("UI_Guild_SetName"), "");
        // Shown after the input has been emptied, so a name typed earlier doesn't reappear.
        rename.SetActive(true);
    }

    [Callable]
    public void OnClickYes_GuildNewName()
    {
        // Only an accepted name is sent. The board's own name label isn't touched here; it changes
        // with the next SetGuildBasicInfo.
        if (IsNotPossibleName(inp_input.Text))
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "UI_CharacterSelection_Create_Error_Title",
                "UI_Guild_WrongName_Desc",
                eMsgBoxType.Ok,
                null
            );
        else
            GamePacket.instance.SendReq_ReName_Guild(inp_input.Text);
        // Reached on both paths, so after a rejected name the player has to press the rename
        // button again.
        rename.SetActive(false);
    }

    [Callable]
    public void OnClickCancel_GuildNewName() => rename.SetActive(false);
}
