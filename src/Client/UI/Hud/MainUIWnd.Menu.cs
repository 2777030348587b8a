namespace Vandor.Client;

// Opening windows and popups from the main screen.
public partial class MainUIWnd
{
    const float WantedListDelay = 3,
        BehindFade = 0.12f;

    static readonly (eShortcutType Action, eMenuType Menu)[] Keys =
    [
        (eShortcutType.UI_Inventory, eMenuType.Inventory),
        (eShortcutType.UI_Character, eMenuType.Character),
        (eShortcutType.UI_Skill, eMenuType.Skill),
        (eShortcutType.UI_Blacksmith, eMenuType.Blacksmith),
        (eShortcutType.UI_Collection, eMenuType.Collection),
        (eShortcutType.UI_Quest, eMenuType.Quest),
        (eShortcutType.UI_Minimap, eMenuType.MiniMap),
        (eShortcutType.UI_Shop, eMenuType.Shop),
        (eShortcutType.UI_Setting, eMenuType.Setting),
    ];

    /// <summary>Menus that can be assigned to the shortcut buttons in the settings, by text key. The community menu has no
    /// window.</summary>
    static readonly Dictionary<string, eMenuType> ShortKeys = new()
    {
        ["UICategory_Character"] = eMenuType.Character,
        ["UICategory_Skill"] = eMenuType.Skill,
        ["UICategory_Inventory"] = eMenuType.Inventory,
        ["UICategory_Blacksmith"] = eMenuType.Blacksmith,
        ["UICategory_Collection"] = eMenuType.Collection,
        ["UICategory_Quest"] = eMenuType.Quest,
        ["UI_Market_Main_Title"] = eMenuType.Market,
        ["UICategory_Dungeon"] = eMenuType.Dungeon,
        ["UICategory_PvP"] = eMenuType.PvP,
        ["UICategory_Guild"] = eMenuType.Guild,
        ["UICategory_Event"] = eMenuType.Event,
        ["UICategory_Setting"] = eMenuType.Setting,
        ["UICategory_Shop"] = eMenuType.Shop,
        ["UICategory_Community"] = eMenuType.None,
        ["UICategory_Ranking"] = eMenuType.Ranking,
        ["UICategory_Market"] = eMenuType.Market,
        ["UICategory_Storage"] = eMenuType.Storage,
    };

    public SceneObject ActionMenu;

    public bool IsMainMenuOpen { get; private set; }

    // The main screen fades out behind windows, which would cover only parts of it.
    void FadeBehindWindows()
    {
        var panel = Get<Panel>();
        panel.Alpha += (Moment.Holds(eMoment.Window) ? -1 : 1) * Clock.Delta / BehindFade;
    }

    protected override void OnUpdate()
    {
        FadeBehindWindows();
        // A click outside closes the menu, but not one on a tutorial or question above it.
        if (
            IsMainMenuOpen
            && Input.Down(Key.Mouse0)
            && !(
                Events.Hovered.Is(out var under)
                && (under.Transform.IsBelow(MenuUI.Transform) || under.Transform.IsBelow(PopupUIWnd.instance.Transform))
            )
        )
            MainMenuOpen(false);
        // The chat is switched off while it is hidden, so it can't read the key itself.
        if (HidesChat && HideChatController.IsCalled && BringBackChat())
            Owner.Find("Chat").Get<HideChatController>().Open();
        if (!KeyboardShortCutManager.IsKeyboardPlay || !IsAbleUIShortCutKeyInput())
            return;
        // These keys also work while another window is open. The key of the open window closes it.
        foreach (var (action, menu) in Keys)
            if (KeyboardShortCutManager.instance.GetKeyDown(action))
                OpenMenu(menu);
    }

    public void OpenPetRaceUI()
    {
        if (PetRaceMgr.IsCreated())
            PetRaceMgr.instance.OnClickPetRaceBtn();
    }

    // ---- The action menu

    [Callable]
    public void OnClick_MainMenu() => MainMenuOpen(!IsMainMenuOpen);

    public void MainMenuOpen(bool bOpen)
    {
        (IsMainMenuOpen, IsShowMainUIAll) = (bOpen, !bOpen);
        Moment.Changed();
        ActionMenu.SetActive(bOpen);
        if (!bOpen)
        {
            Social.Close_Social();
            return;
        }
        MenuUICategoryCheck();
        ActionMenu.Transform.LocalScale = new(0.92f);
        TweenScale.Begin(ActionMenu, 0.12f, Vector3.One).Easing = TweenEase.EaseOut;
    }

    public void MenuUICategoryCheck()
    {
        foreach (var entry in GetAllInChildren<UISubCategory>())
            entry.LockCheck();
        foreach (var badge in ActionMenu.GetAllInChildren<UIBadge>(inactive: true))
            badge.Refresh();
        BadgeUIMgr2.instance.UpdateMainMenuBadge();
        BadgeUIMgr2.instance.UpdateBadge(eBadgeType.FriendBtn, eCreateType.MainMenu);
    }

    /// <summary>Refreshes locks and red dots of the open menu, and the dot on the menu button.</summary>
    void BadgeCheckTimer()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        if (IsMainMenuOpen)
            MenuUICategoryCheck();
        var badges = BadgeUIMgr2.instance;
        // These buttons are always visible. The check below stops at the first dot and leaves the others as they are.
        badges.UpdateBadge(eBadgeType.MenuShop, eCreateType.MainMenu);
        badges.UpdateBadge(eBadgeType.MenuInventory, eCreateType.MainMenu);
        if (badges.GetUIBadge(eBadgeType.MainMenu, eCreateType.MainMenu).Is(out var menu))
            menu.ShowBadge(badges.CheckMainMenuBadge());
    }

    // ---- Screenshots and power saving

    [Callable]
    public void OnClickScreenShotMode()
    {
        MainMenuOpen(false);
        if (PopupUIWnd.TryGetPopupUI<BasePopup>("PopupScreenShot") == null)
        {
            SayNotYet();
            return;
        }
        GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.ScreenShot, false);
        OpenPopup("PopupScreenShot");
    }

    [Callable]
    public void OnClickPowerSavingMode()
    {
        MainMenuOpen(false);
        PowerSavingMgr.instance.SetSavingMode(true);
    }

    // ---- Windows

    /// <summary>Dims the ambient light for windows with a 3D figure, which makes its shape easier to see. Any other type restores the
    /// zone's light.</summary>
    public static void TogglePostProcessing(eMenuType eType)
    {
        if (eType is eMenuType.Character or eMenuType.Inventory or eMenuType.Collection)
            Environment3D.Ambient = new Color(0.3f, 0.3f, 0.3f) * 0.8f;
        else
            GameZoneScene.RevertAmbientLightChar();
    }

    /// <summary>Opens a menu's window, or closes it if it is open.</summary>
    [Callable]
    public void OpenMenu(eMenuType menu)
    {
        var windows = GameUIWndMgr.instance;
        if (windows.IsWindows(menu))
            windows.CloseWindow();
        else
            OnClick_RootMenu(menu);
    }

    /// <summary>Opens a menu from the main screen; used by buttons, keys, shortcuts and the gamepad.</summary>
    public void OnClick_RootMenu(eMenuType eType)
    {
        if (IsMainMenuOpen)
            MainMenuOpen(false);
        if (eType == eMenuType.None || !MenuLocks.IsOpenOrSay(GameUIWndMgr.MainUITypeToSubCategoryId(eType)))
            return;
        if (eType == eMenuType.Market && !ConstMarket.MayITrade)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "UI_Market_Popup_Error_Desc");
            return;
        }
        if (eType == eMenuType.Dungeon)
        {
            OpenPopup("PopupDungeonSelect");
            return;
        }
        var window = GameUIWndMgr.WindowOf(eType);
        if (window == null)
        {
            SayNotYet();
            return;
        }
        PopupUIMgr.instance.MakeWayForWindow();
        SoundMgr.instance.PlaySoundEffect("UI_Open");
        TogglePostProcessing(eType);
        GameUIWndMgr.instance.OpenWindow(eType, showTopMenu: eType != eMenuType.MiniMap);
        window.ShowFirstPage();
    }

    /// <summary>Opens a popup by name.</summary>
    [Callable]
    public void OpenPopup(string popupName)
    {
        if (IsMainMenuOpen)
            MainMenuOpen(false);
        var popup = PopupUIWnd.TryGetPopupUI<BasePopup>(popupName);
        if (popup == null)
            SayNotYet();
        else
            popup.OpenFromMenu();
    }

    static void SayNotYet() => GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Menu_NotYet"));

    [Callable]
    public void OnClick_ShortkeyBtn(int index) =>
        OpenWindow_fromSettingShortKey(
            index switch
            {
                0 => SettingUIOptions._shortkeySlot_00,
                1 => SettingUIOptions._shortkeySlot_01,
                2 => SettingUIOptions._shortkeySlot_02,
                3 => SettingUIOptions._shortkeySlot_03,
                4 => SettingUIOptions._shortkeySlot_04,
                5 => SettingUIOptions._shortkeySlot_05,
                _ => "",
            }
        );

    public void OpenWindow_fromSettingShortKey(string keyName)
    {
        if (keyName != null && ShortKeys.TryGetValue(keyName, out var menu))
            OnClick_RootMenu(menu);
    }

    public static bool IsOpenShortKey(string keyName) =>
        GameUIWndMgr.MainUITypeToSubCategoryId(ShortKeys.GetValueOrDefault(keyName)) is var menu
        && !MenuLocks.IsClosedHere(menu)
        && GameUtil.IsOpenUI(menu);

    public static TData_UICategory GetShortkeyData_ByKeyName(string keyName) =>
        Array.Find(GExcelTableMgr.UICategoryTable.arrayData, row => row.Name == keyName);

    // ---- Leaving the game

    [Callable]
    public void OnClick_Exit()
    {
        MainMenuOpen(false);
        OptionUI.Open();
    }

    [Callable]
    public void OnClick_BeginningScreen()
    {
        MainMenuOpen(false);
        GameMsgCore.Ask(
            GetLanguageText("UI_System_Notice"),
            GetLanguageText("UI_Common_Back_Beginning_Screen_Desc"),
            ReConnectUIMgr.instance.LoginSceneChange
        );
    }

    // ---- Wanted players

    /// <summary>Requests the zone's list of wanted players after a moment. Dungeons have none.</summary>
    public void Invoke_ReqWantedInfoList()
    {
        Cancel(ReqWantedInfoList);
        if (!ConstUtil.IsDungeon(GetCurrentZoneID()))
            Delay(ReqWantedInfoList, WantedListDelay);
    }

    void ReqWantedInfoList() => GamePacket.instance.SendReq_ZoneWantedList(0);
}
