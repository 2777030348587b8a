/*
 * Shows guild notices as rows, opens a popup to read or edit one, and has a second popup for the
 * guild's description. A row hands its notice to SetPopupEditGuildNotification, or null if it is
 * empty, and that null makes the popup add a notice instead of changing one. ShowBtns derives the
 * buttons and the editable inputs from the held notice and the player's rights, on opening and
 * again on each PopupRefresh. The handlers send a request and close the popup; they don't change
 * the held notice themselves.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>List row for a guild notice, or an empty row for adding one.</summary>
public sealed class GuildNotificationItem : Component
{
    public Label txt_date,
        txt_title;
    public SceneObject font_empty,
        spr_edit;

    /// <summary>
    /// Null for the empty row.
    /// </summary>
    GUILD_NOTIFICATION_INFO mGuildNotificationInfo;

    /// <summary>
    /// Asks for the permission at each read, so rows and popup follow a change of rights the next
    /// time they are drawn.
    /// </summary>
    public static bool MayWrite =>
        ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_NOTIFICATION);

    public void SetNotificationItem(GUILD_NOTIFICATION_INFO notice)
    {
        mGuildNotificationInfo = notice;
        // Server time, so that the date is the same as in the notice's popup.
        txt_date.Text =
            notice == null
                ? ""
                : GTimeMgr.CalcDateTime_SVR(notice.last_update_time, false).ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        txt_title.Text = GUtilCore.Literal(notice?.notification_title ?? "");
        font_empty.SetActive(notice == null);
        spr_edit.SetActive(MayWrite);
    }

    [Callable]
    public void OnClick_Item()
    {
        // Anyone can open an existing notice to read it, but the empty row opens only for a player
        // who may write.
        if (
            (mGuildNotificationInfo != null || MayWrite)
            && PopupUIWnd.TryGetPopupUI<PopupEditGuildNotification>(nameof(PopupEditGuildNotification)).Is(out var popup)
        )
            popup.SetPopupEditGuildNotification(mGuildNotificationInfo);
    }
}

/// <summary>Popup for reading, writing, editing and deleting a guild notice.</summary>
public sealed class PopupEditGuildNotification : ZonePopup<PopupEditGuildNotification>
{
    public TextInput input_title,
        input_desc;
    public Label txt_date,
        txt_writer;
    public Toggle btn_check;
    public Button btn_confirm,
        btn_ok,
        btn_delete,
        btn_change;

    /// <summary>
    /// Null while a new notice is being written.
    /// </summary>
    GUILD_NOTIFICATION_INFO mGuildNotificationInfo;

    public void SetPopupEditGuildNotification(GUILD_NOTIFICATION_INFO notice)
    {
        Show();
        mGuildNotificationInfo = notice;
        input_title.Prompt = GetLanguageText("UI_Guild_Notice_SetTitle");
        input_desc.Prompt = GetLanguageText("UI_Guild_Notice_SetMessage");
        input_title.Text = notice?.notification_title ?? "";
        input_desc.Text = notice?.notification_message ?? "";
        ShowBtns();
        btn_check.Value = notice?.update_option ?? false;
        txt_date.Text = notice == null ? "" : GTimeMgr.MomentText(notice.last_update_time);
        txt_writer.Text = GUtilCore.Literal(notice?.last_update_char_name ?? "");
    }

    /// <summary>A new notice is closed if the player loses the permission to write it.</summary>
    public override bool Lasts => ConstGuild.IsGuild() && (mGuildNotificationInfo != null || GuildNotificationItem.MayWrite);

    public override void PopupRefresh()
    {
        // For a new notice the id compared with is null, which matches nothing, so the result
        // stays null. A reader without the permission keeps a notice that was deleted meanwhile,
        // because null would make Lasts false and end his reading.
        var now = ConstGuild
            .GetMyGuildInfo()
            .guild_notification_info_list.Find(held => held.notification_id == mGuildNotificationInfo?.notification_id);
        // If another member deleted the notice, a player who may write notices can add his text as a new one.
        if (now != null || GuildNotificationItem.MayWrite)
            mGuildNotificationInfo = now;
        // Only buttons and input states are redrawn. The texts are left alone, since setting them
        // here would wipe out what the player is typing.
        ShowBtns();
    }

    void ShowBtns()
    {
        // A notice that its writer locked can only be edited by him and the guild master.
        var (notice, my) = (mGuildNotificationInfo, GetMyCharInfo()._charId);
        // The pattern is also true for null, so a new notice needs the permission only. If
        // character 7 locked a notice, character 9 can just read it unless he is the guild master.
        var mine =
            GuildNotificationItem.MayWrite
            && (notice is not { update_option: true } || notice.last_update_char_id == my || ConstGuild.IsGuildMaster(my));
        // With a notice, the player gets either delete and change or the plain OK button, never
        // both sets; confirm is for a new notice only.
        btn_confirm.Owner.SetActive(notice == null && mine);
        btn_delete.Owner.SetActive(notice != null && mine);
        btn_change.Owner.SetActive(notice != null && mine);
        btn_ok.Owner.SetActive(notice != null && !mine);
        foreach (var part in (ReadOnlySpan<Component>)[input_title, input_desc, btn_check])
            part.Enabled = mine;
    }

    /// <summary>
    /// Checks both texts for banned words and wants a title that isn't blank; the message may be
    /// empty. Both failures show the same box. Trim serves the test only, so the title is sent with
    /// its spaces.
    /// </summary>
    bool IsClean()
    {
        if (!IsBanWordByChat(input_title.Text) && !IsBanWordByChat(input_desc.Text) && input_title.Text.Trim().Length > 0)
            return true;
        GameMsgCore.instance.Show_GameMsgBoxKey("UI_MSG_Seach_Error", "UI_MSG_Seach_Error_Desc", eMsgBoxType.Ok, null);
        return false;
    }

    [Callable]
    public void OnClick_ConfirmBtn()
    {
        if (!IsClean())
            return;
        GamePacket.instance.SendReq_AddGuildNotification(input_title.Text, input_desc.Text, btn_check.Value);
        CloseSelf();
    }

    [Callable]
    public void OnClick_ChangeBtn()
    {
        if (!IsClean())
            return;
        // The held notice isn't null here: PopupRefresh may set it to null, but ShowBtns then
        // hides this button.
        GamePacket.instance.SendReq_ChangeGuildNotification(
            mGuildNotificationInfo.notification_id,
            input_title.Text,
            input_desc.Text,
            btn_check.Value
        );
        CloseSelf();
    }

    [Callable]
    public void OnClick_DeleteBtn()
    {
        GamePacket.instance.SendReq_RemoveGuildNotification(mGuildNotificationInfo.notification_id);
        CloseSelf();
    }
}

/// <summary>Popup for editing the guild's description.</summary>
public sealed class PopupEditGuildIntroduce : GuildRightPopup<PopupEditGuildIntroduce>
{
    /// <summary>
    /// Read by Lasts in the base class, so this one value ties the popup to the right to change the
    /// description.
    /// </summary>
    protected override GUILD_MEMBER_GRADE_AUTHORIZE_TYPE Right =>
        GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_INTRODUCE;

    public TextInput input_desc;

    /// <summary>
    /// The text at opening, kept so that OnClick_Ok can skip the request if nothing was changed.
    /// </summary>
    string mOldMessage;

    public void SetPopupEditGuildIntroduce(string message)
    {
        Show();
        mOldMessage = message;
        input_desc.Prompt = GetLanguageText("UI_Guild_GuildInfo_Default");
        input_desc.Text = message;
    }

    [Callable]
    public void OnClick_Ok()
    {
        var text = input_desc.Text;
        // A refused text leaves the popup open, so the player can correct it.
        if (IsBanWordByName(text))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_MSG_Seach_Error", "UI_MSG_Seach_Error_Desc", eMsgBoxType.Ok, null);
            return;
        }
        if (text != mOldMessage)
            GamePacket.instance.SendReq_ChangeGuildIntroduce(text);
        CloseSelf();
    }
}
