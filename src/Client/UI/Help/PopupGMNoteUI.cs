/*
 * Shows a note from the game masters with its links coloured, and leads on to the web page, help
 * desk or forum. ShowPopupPKInfo is the entry: it looks up the controls through CreateUI, opens
 * the popup and sets the text. PopupRefresh later takes the note from the user data instead. A
 * touched link is checked before PopupGMNoteWeb opens it.
 */
using System.Text.RegularExpressions;

namespace Vandor.Client;

/// <summary>Popup with the game masters' note for this account, and buttons to the help desk and the forum.</summary>
public sealed partial class PopupGMNoteUI : BasePopup
{
    const int InquiryCategory = 100;

    Label mTxtMessage;
    TData_Setting mInquirySetting;

    /// <summary>
    /// Runs its setup only once. It must come before any use of mTxtMessage, which is found here.
    /// </summary>
    void CreateUI()
    {
        if (isCreatedOrSet())
            return;
        mTxtMessage = GUtilCore.GetChild<Label>(Owner, "TXT/ScrollView/txt_message");
        mInquirySetting = Array.Find(GExcelTableMgr.SettingTable.arrayData, row => row.SettingCategoryType == InquiryCategory);
        if (mInquirySetting != null)
            GUtil.SetUILabelText(Owner, "BG/btn_inquiry/txt_inquiry", GetLanguageText(mInquirySetting.Descriptions));
        else
            GLog.LogError("[Error]Inquiry Data Not Found!!!");
        GUtil.SetUILabelText(Owner, "BG/btn_community/txt_community", GetLanguageText("UI_Memo_Move_Community"));
        WhyNot.Set(GUtilCore.GetChild<Button>(Owner, "BG/btn_community"), Deployment.ForumAddress.Length > 0, "UI_Memo_NoForum");
    }

    public void ShowPopupPKInfo(string message)
    {
        CreateUI();
        PopupUIMgr.instance.OpenPopup(Owner);
        mTxtMessage.Text = WithLinks(message);
        // Comes after the new text, so that a long note is read from its start.
        GUtilCore.GetChild<ScrollView>(Owner, "TXT/ScrollView").ResetPosition();
    }

    public override void PopupRefresh() => mTxtMessage.Text = WithLinks(UserDataMgr.myUserInfo._GMNote);

    /// <summary>Gives links the colour that they have on help pages, so that they are recognised as links.</summary>
    static string WithLinks(string note) => Links().Replace(note, "$1[8fc8ff]$2[-][/url]");

    /// <summary>
    /// Group 1 is the opening tag and group 2 the link's text: "[url=x]Help[/url]" becomes
    /// "[url=x][8fc8ff]Help[-][/url]". The lazy match ends at the nearest closing tag, so two links
    /// stay separate, and Singleline lets a link's text run over a line break.
    /// </summary>
    [GeneratedRegex(@"(\[url=[^\]]*\])(.*?)\[/url\]", RegexOptions.Singleline)]
    private static partial Regex Links();

    [Callable]
    public void OnClick_Close() => CloseSelf();

    [Callable]
    public void OnClick_URL()
    {
        // A missing, malformed or relative link fails TryCreate, and an absolute one must also
        // pass IsWebAddress; otherwise the click does nothing.
        if (Uri.TryCreate(mTxtMessage.GetTouchedLink(), UriKind.Absolute, out var page) && GUtilCore.IsWebAddress(page))
            PopupGMNoteWeb.Open(page.AbsoluteUri);
    }

    [Callable]
    public void OnClick_Inquiry() => PlayNANOOMgr.instance.OpenHelp();

    [Callable]
    public void OnClick_Community() => PlayNANOOMgr.instance.OpenForum();
}
