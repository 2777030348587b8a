/*
 * Draws the mailbox from the letters in the hero's data, as a list per category or as one open
 * letter. Two fields hold the whole view state: the active category and the serial number of the
 * open letter. Clicks on tabs, rows and the back button change these fields and then call
 * RefreshMailList, which looks the letters up again and redraws. Taking or deleting a letter only
 * sends a request; the list here is not changed by hand.
 */
namespace Vandor.Client;

/// <summary>Popup of the mailbox: a list of letters, or one letter with its text, its expiry and its gift.</summary>
public sealed class PopupMail : BasePopup
{
    public UIScrollViewRecycle list;
    public SceneObject detail,
        font_no_mail,
        font_warnning_account_mail;
    public Label txt_title,
        txt_detail,
        txt_claim;
    public Button btn_claim,
        btn_tab_00,
        btn_tab_01;

    MAIL_CATEGORY mCurrentActiveTabNum;
    /// <summary>
    /// 0 means that no letter is open. A number is kept instead of the letter itself, so once the
    /// letter has left the data Selected becomes null and the next refresh falls back to the list.
    /// </summary>
    long mSelectMailSerialNumber;

    static TData_SystemMail RowOf(MAIL_INFO mail) => GExcelTableMgr.SystemMailTable.TryGetData(mail.mail_table_id);

    List<MAIL_INFO> Mails => GetMyCharInfo()._mailInfoList.FindAll(mail => mail.mail_category == mCurrentActiveTabNum);
    MAIL_INFO Selected => GetMyCharInfo()._mailInfoList.Find(mail => mail.mail_serial_id == mSelectMailSerialNumber);

    /// <summary>
    /// Starts on the lowest category value found among the letters; an empty mailbox gives the
    /// enum's zero value.
    /// </summary>
    public static void ShowMailUIWnd()
    {
        var popup = PopupUIWnd.TryGetPopupUI<PopupMail>(nameof(PopupMail));
        if (popup == null)
            return;
        popup.isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(popup.Owner);
        // The mail button has a dot for the account's letters, too, so they are shown first if the hero has none of his own.
        popup.OnClick_Tab(GetMyCharInfo()._mailInfoList.Select(static mail => mail.mail_category).DefaultIfEmpty().Min());
    }

    public override void OpenFromMenu() => ShowMailUIWnd();

    protected override void OnDisabled() => mSelectMailSerialNumber = 0;

    public override void PopupRefresh() => RefreshMailList();

    /// <summary>
    /// The open letter must be forgotten together with the tab, because Selected searches the
    /// letters of both tabs and would still find it.
    /// </summary>
    [Callable]
    public void OnClick_Tab(MAIL_CATEGORY category)
    {
        (mCurrentActiveTabNum, mSelectMailSerialNumber) = (category, 0);
        RefreshMailList();
    }

    [Callable]
    public void OnClick_BackBtn()
    {
        mSelectMailSerialNumber = 0;
        RefreshMailList();
    }

    /// <summary>The back key closes an open letter first, and the mailbox afterwards.</summary>
    public override void Back()
    {
        // Asks for the letter and not for the stored number: if the letter has gone meanwhile, the
        // list is already on screen and one press closes the popup.
        if (Selected != null)
            OnClick_BackBtn();
        else
            base.Back();
    }

    [Callable]
    public void OnClick_CloseBtn()
    {
        CloseSelf();
        SoundMgr.instance.PlaySoundEffect("UI_MailClose");
    }

    public void RefreshMailList()
    {
        // Both getters search the mail list at each access, so they are read once and the whole
        // redraw works with the same result.
        var (mails, open) = (Mails, Selected);
        ShowTab(btn_tab_00, MAIL_CATEGORY.MAIL_CHARACTER);
        ShowTab(btn_tab_01, MAIL_CATEGORY.MAIL_ACCOUNT);
        list.Owner.SetActive(open == null);
        detail.SetActive(open != null);
        font_no_mail.SetActive(open == null && mails.Count == 0);
        font_warnning_account_mail.SetActive(mCurrentActiveTabNum == MAIL_CATEGORY.MAIL_ACCOUNT);
        // With a letter open the button is usable even if the tab's list is empty; otherwise the
        // tab needs at least one letter.
        WhyNot.Set(btn_claim, open != null || mails.Count > 0, "UI_Why_NothingYet");
        // The label follows what OnClick_ClaimAll will do: no open letter takes all, a letter with
        // a gift is taken, one without is deleted. The last two send the same request.
        GUtil.SetUIButtonLabel(
            txt_claim,
            GetLanguageText(
                open == null ? "UI_Mail_TakeAllMail"
                : open.item_id > 0 ? "UI_CommonText_Take"
                : "UI_CommonText_Delete"
            )
        );
        if (open != null)
        {
            txt_title.Text = GetLanguageText(RowOf(open)?.MailTitleName);
            txt_detail.Text = GetLanguageText(RowOf(open)?.MailContentsName);
            GUtil.SetUILabelText(detail, "txt_time", TimeLeft(open));
            ShowItem(detail, open);
        }
        else
            list.Show(mails, FillRow);
    }

    /// <summary>The tab's red dot shows that there are letters, since the other tab may be open.</summary>
    void ShowTab(Button tab, MAIL_CATEGORY category)
    {
        tab.NormalSprite = category == mCurrentActiveTabNum ? "tab_on" : "tab";
        GUtilCore
            .GetChild<UIBadge>(tab.Owner, "spr_badge")
            .ShowBadge(GetMyCharInfo()._mailInfoList.Exists(mail => mail.mail_category == category));
    }

    void FillRow(SceneObject row, MAIL_INFO mail)
    {
        GUtil.SetUILabelText(row, "txt_title", GetLanguageText(RowOf(mail)?.MailTitleName));
        GUtil.SetUILabelText(row, "txt_time", TimeLeft(mail));
        // Letters that "take all" leaves out must be opened first.
        var mustRead = RowOf(mail) is { IsReceiveAll: < 1 };
        // A letter without a table row doesn't match the pattern above, so mustRead is false and
        // its gift can be taken right here, although "take all" skips it.
        GUtil.SetUILabelText(
            row,
            "btn_take/txt",
            GetLanguageText(
                mustRead ? "UI_CommonText_View"
                : mail.item_id > 0 ? "UI_CommonText_Take"
                : "UI_CommonText_MoreInfo"
            )
        );
        ShowItem(row, mail);
        void Read()
        {
            mSelectMailSerialNumber = mail.mail_serial_id;
            RefreshMailList();
        }
        // The handlers capture this letter, so they have to be set again each time the row is
        // filled with another one.
        GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), Read);
        GUtil.SetUIButtonOnClickEvent(
            row,
            "btn_take",
            () =>
            {
                // A gift with IsReceiveAll 1 is requested at once; with IsReceiveAll 0, or without
                // a gift, the same button opens the letter.
                if (mail.item_id > 0 && !mustRead)
                    GamePacket.instance.SendReq_ReceptionMail([mail.mail_serial_id]);
                else
                    Read();
            }
        );
    }

    static void ShowItem(SceneObject row, MAIL_INFO mail)
    {
        GUtilCore.SetActive(row, "Item", mail.item_id > 0);
        if (mail.item_id > 0)
            GUtilCore.GetChild<ItemSlotEquip>(row, "Item").SetItemID(mail.item_id, mail.item_amount);
        // The duration is counted in hours, so 24 becomes the text for one day. Without a duration
        // the label is emptied, or a reused row would keep the text of another letter.
        GUtil.SetUILabelText(
            row,
            "txt_periodtime",
            mail.item_duration > 0 ? ChangeTimeSecToTwoString(mail.item_duration * HOUR_TO_SECOND) : ""
        );
    }

    /// <summary>
    /// Adds KeepDay days to the time of receipt and subtracts the server's time: received 5 days
    /// ago with KeepDay 7 leaves 2 days. A negative KeepDay means no limit, an expired letter shows
    /// 0, and one without a table row shows nothing.
    /// </summary>
    static string TimeLeft(MAIL_INFO mail)
    {
        if (RowOf(mail) is not { } row)
            return "";
        if (row.KeepDay < 0)
            return GetLanguageText("PopupMsg_Post_nolimit");
        var left = GTimeMgr.CalcDateTime_SVR(mail.receive_time, false).AddDays(row.KeepDay) - GTimeMgr.GetNow_Server();
        return StringFormatKey("UI_DurationItem_SystemMail_Desc", ChangeTimeSecToTwoString((int)Math.Max(0, left.TotalSeconds)));
    }

    /// <summary>Takes the gift of the open letter, or all gifts of the list.</summary>
    [Callable]
    public void OnClick_ClaimAll()
    {
        // An open letter is sent whether it has a gift or not. From the list only gifts with
        // IsReceiveAll above 0 go along, so a tab may have letters and still give an empty result.
        List<long> taken = Selected is { } open
            ? [open.mail_serial_id]
            : [.. Mails.Where(mail => mail.item_id > 0 && RowOf(mail) is { IsReceiveAll: > 0 }).Select(mail => mail.mail_serial_id)];
        // Must come after the serial numbers are collected, since it clears the selection that
        // Selected depends on.
        OnClick_BackBtn();
        if (taken.Count > 0)
            GamePacket.instance.SendReq_ReceptionMail(taken);
        else
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Mail_ReceiveNoMore");
    }
}
