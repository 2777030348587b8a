namespace Vandor.Client;

/// <summary>Popup that shows a web page inside the game, such as the help page of a window or a link in a note. The page can close it by a
/// message.</summary>
public sealed class PopupGMNoteWeb : BasePopup
{
    public const int ShopCategory = 12;

    WebviewUI _webView;
    SceneObject mSprLoading;
    bool mIsWVLoading;

    public static void Open(string url)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupGMNoteWeb>(nameof(PopupGMNoteWeb)).Is(out var popup))
            popup.ShowPopupInfo(url);
    }

    /// <summary>Opens the help page of a row of the UISubCategory table in the player's language. Does nothing if the row has
    /// none.</summary>
    public static void ShowHelp(int uiSubCategoryId)
    {
        if (GExcelTableMgr.UISubCategoryTable.TryGetData(uiSubCategoryId, out var row))
            // Addresses of shop pages also contain the number of the shop's build type.
            ShowLocalized(
                row.UICategoryID == ShopCategory
                    ? row.HelpPageURL.Replace("{0}", $"{(int)Globals.GetShopBuildType()}").Replace("{1}", "{0}")
                    : row.HelpPageURL
            );
    }

    /// <summary>Opens a page. "{0}" in the address stands for the language code. An address without a host belongs to the host of the login
    /// pages.</summary>
    public static void ShowLocalized(string address)
    {
        if (string.IsNullOrEmpty(address))
            return;
        address = address.Replace("{0}", SettingUIOptions.GetLanguageCode());
        if (address[0] == '/' && Uri.TryCreate(ZekoSessionMgr.mLoginWebUrl, UriKind.Absolute, out var home))
            address = new Uri(home, address).AbsoluteUri;
        Open(address);
    }

    public void ShowPopupInfo(string url)
    {
        if (!isCreatedOrSet())
        {
            _webView = GUtilCore.GetChild<WebviewUI>(Owner, "WebView");
            mSprLoading = Owner.Find("BG/Body/spr_loading");
            (_webView.Said, _webView.Loaded) = (CB_JavaScript, CB_LoadComplete);
        }
        PopupUIMgr.instance.OpenPopup(Owner);
        mSprLoading.SetActive(true);
        mIsWVLoading = true;
        _webView.Load(url);
    }

    void CB_JavaScript(string msg)
    {
        GLog.Log("A page says: " + msg);
        if (msg.Equals("close", StringComparison.OrdinalIgnoreCase))
            OnClick_Close();
    }

    void CB_LoadComplete(bool succeeded)
    {
        if (mIsWVLoading)
            mSprLoading.SetActive(!succeeded);
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();

    protected override void OnDisabled() => mIsWVLoading = false;
}

public enum eShowWebview
{
    None,
    ShowShopItem,
    End,
}
