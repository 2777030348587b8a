/*
 * Holds the chat, the friends list and the search for new friends behind one row of tabs, plus the
 * menu about a clicked player. A tab choice goes through TabRow and comes back to SetSocialUIWnd,
 * which fills the chosen board. Answers and titles from elsewhere enter through static methods,
 * which do nothing unless the popup is active.
 */
namespace Vandor.Client;

/// <summary>Popup with tabs for the chat, the friends and finding new ones. A click on a player opens a small menu.</summary>
public sealed class PopupSocialUI : ZonePopup<PopupSocialUI>
{
    public const int ChatTab = 0,
        FriendTab = 1,
        AddTab = 2;
    const int HelpRow = 170;

    public TabRow tabs;
    public Label txt_title;
    public ChatBoard _chatBoard;
    public FriendsController _friendsController;
    public FriendsAddBoard _friendsAddBoard;
    public SimpleCharReference Menu;

    /// <summary>
    /// -1 is no tab, so the first choice counts as a change.
    /// </summary>
    int mCurTabIndex = -1;

    /// <summary>
    /// Null while the popup is missing or inactive, which lets late answers be dropped.
    /// </summary>
    static PopupSocialUI Existing =>
        PopupUIWnd.Existing(nameof(PopupSocialUI)).Is(out var popup) && popup.Active ? popup.Get<PopupSocialUI>() : null;

    protected override void OnCreated() => tabs.Chose = SetSocialUIWnd;

    protected override void OnDisabled() => Menu.Close();

    /// <summary>Opens the popup on a tab; false if it can't be created.</summary>
    public static bool ShowTab(int tab)
    {
        if (!Self.Is(out var popup))
            return false;
        // Existing finds only an active popup, so a title set through SetTitle while the tab opens
        // would be lost if the tab were chosen first.
        popup.Show();
        popup.OnClick_TabBtn(tab);
        return true;
    }

    /// <summary>
    /// The tab matters only for opening; an open popup is closed whichever tab it shows.
    /// </summary>
    public static void Toggle(int tab)
    {
        if (IsOpen)
            PopupUIMgr.instance.ClosePopup();
        else
            ShowTab(tab);
    }

    public override void OpenFromMenu() => ShowTab(FriendTab);

    public static void SetTitle(string title)
    {
        if (Existing.Is(out var popup))
            popup.txt_title.Text = title;
    }

    [Callable]
    public void OnClick_TabBtn(int tab) => tabs.Choose(tab);

    public void SetSocialUIWnd(int tab)
    {
        // Choosing the current tab again leaves the player menu open but still refreshes the
        // board.
        if (tab != mCurTabIndex)
            Menu.Close();
        mCurTabIndex = tab;
        txt_title.Text = GetLanguageText("UI_Menu_Social");
        if (tab == FriendTab)
            _friendsController.Refresh(true);
        else if (tab == AddTab)
            _friendsAddBoard.ShowFriendsAddBoard();
    }

    /// <summary>
    /// Goes by which board is active and updates just that one.
    /// </summary>
    public override void PopupRefresh()
    {
        Menu.Refresh();
        if (_chatBoard.Owner.Active)
            _chatBoard.RefreshRights();
        else if (_friendsController.Owner.Active)
            _friendsController.Refresh(false);
        else if (_friendsAddBoard.Owner.Active)
            _friendsAddBoard.Refresh(false);
    }

    public static void ShowReference(PACKET_ACK_SIMPLE_REFERENCE_CHAR packet)
    {
        if (Existing.Is(out var popup))
            popup.Menu.ShowSimpleCharReference(packet);
    }

    public static void ShowSearchResult(CHAR_BASIC_INFO found, long logoutTime)
    {
        // The player may have switched tabs between the search and its result, so the board is
        // checked as well as the popup.
        if (Existing.Is(out var popup) && popup._friendsAddBoard.Owner.Active)
            popup._friendsAddBoard.SetSearchResult(found, logoutTime);
    }

    public static void ShowSuggestions(List<FRIEND_INFO> near, List<FRIEND_INFO> recent)
    {
        if (Existing.Is(out var popup) && popup._friendsAddBoard.Owner.Active)
            popup._friendsAddBoard.SetRecommendFriendList(near, recent);
    }

    [Callable]
    public void OnClick_Help() => PopupGMNoteWeb.ShowHelp(HelpRow);
}
