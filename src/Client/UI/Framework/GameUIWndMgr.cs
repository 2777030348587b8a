namespace Vandor.Client;

/// <summary>Manager of the full-screen windows: a stack of which only the top one is visible, with the main screen behind them.</summary>
public sealed partial class GameUIWndMgr : Component
{
    const string Bundle = "ingame_wndui";
    const int Deepest = 10;

    sealed record MenuWindow(eMenuType mMenuType, bool mIsShowTopMenu, SceneObject mGo);

    /// <summary>Name of each menu's window, and its row in UISubCategory: the top bar's title, currencies and help page.</summary>
    static readonly Dictionary<eMenuType, (string Window, int SubCategory)> Menus = new()
    {
        [eMenuType.Character] = ("CharUIWnd", 10),
        [eMenuType.Skill] = ("SkillUIWnd", 20),
        [eMenuType.Inventory] = ("InventoryUIWnd", 30),
        [eMenuType.Blacksmith] = ("BlacksmithUIWnd2", 40),
        [eMenuType.Collection] = ("CollectionUIWnd", 50),
        [eMenuType.Quest] = ("QuestUIWnd", 60),
        [eMenuType.Market] = ("MarketUIWnd", 150),
        [eMenuType.Dungeon] = ("DungeonUIWnd", 70),
        [eMenuType.PvP] = ("PvpUIWnd", 80),
        [eMenuType.Guild] = ("GuildUIWnd", 90),
        [eMenuType.Event] = ("EventUIWnd2", 100),
        [eMenuType.Ranking] = ("RankUIWnd", 140),
        [eMenuType.Setting] = ("SettingUIWnd", 110),
        [eMenuType.Shop] = ("ShopUIWnd", 120),
        [eMenuType.MiniMap] = ("MinimapUIWnd", 0),
        [eMenuType.WyvernMap] = ("WyvernMapWnd", 0),
        [eMenuType.GuildRaid] = ("GuildRaidUIWnd", 91),
        [eMenuType.GuildHalidom] = ("GuildHalidomUIWnd", 93),
        [eMenuType.GuildCraft] = ("GuildCraftUIWnd", 94),
        [eMenuType.GuildWar] = ("GuildWarUIWnd", 96),
        [eMenuType.PetRace] = ("PetRaceUIWnd", 160),
        [eMenuType.Storage] = ("StorageUIWnd", 180),
        [eMenuType.TCoinShop] = ("ShopUIWnd", 128),
    };

    static GameUIWndMgr m_Instance;

    static void ResetStatics() => m_Instance = null;

    public static GameUIWndMgr instance => m_Instance;

    readonly Dictionary<string, BaseUIWnd> mListUIWnd = [];
    readonly List<MenuWindow> mWindowsList = [];

    public bool _isStackExist => mWindowsList.Count > 0;

    protected override void OnCreated()
    {
        m_Instance = this;
        foreach (var window in GetAllInChildren<BaseUIWnd>(inactive: true))
        {
            // A window that starts inactive must be activated once, or its components are never created.
            if (!window.Owner.ActiveInHierarchy)
            {
                window.Owner.SetActive(true);
                window.Owner.SetActive(false);
            }
            Register(window);
        }
    }

    void Register(BaseUIWnd window)
    {
        window.Create_UIObj();
        foreach (var group in window.GetAllInChildren<BaseGroupUI>(inactive: true))
            group.Create_UIObj();
        mListUIWnd[window.Owner.Name] = window;
    }

    protected override void OnStarted()
    {
        foreach (var window in mListUIWnd.Values.ToArray())
            window.ShowWnd(window.isShowWndOnLoad);
        TellAfterEntry();
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(m_Instance, this))
            m_Instance = null;
    }

    /// <summary>Returns a window by name and creates it if needed; null if there is no template for it.</summary>
    public static BaseUIWnd TryGetWnd(string wndName)
    {
        if (m_Instance == null)
            return null;
        if (m_Instance.mListUIWnd.TryGetValue(wndName, out var known) && known != null)
            return known;
        var template = Resources.Load<SceneObject>(Bundle, wndName);
        if (template == null)
            return null;
        var made = GUtilCore.NewPrefabGameObj(template, m_Instance.Owner, wndName);
        var window = made.Get<BaseUIWnd>();
        if (window == null)
        {
            Objects.Destroy(made);
            return null;
        }
        m_Instance.Register(window);
        made.SetActive(false);
        return window;
    }

    public static T TryGetWnd<T>(string wndName)
        where T : BaseUIWnd => TryGetWnd(wndName) as T;

    /// <summary>Returns a menu's window only if it has been created already, else null. <see cref="WindowOf"/> creates it.</summary>
    public static SceneObject TryGetWnd(eMenuType menuType) =>
        m_Instance != null
        && menuType != eMenuType.TCoinShop
        && Menus.TryGetValue(menuType, out var menu)
        && m_Instance.mListUIWnd.TryGetValue(menu.Window, out var window)
        && window != null
            ? window.Owner
            : null;

    /// <summary>Returns a menu's window and creates it if needed; null if there is none.</summary>
    public static BaseUIWnd WindowOf(eMenuType type) => Menus.TryGetValue(type, out var menu) ? TryGetWnd(menu.Window) : null;

    public static int MainUITypeToSubCategoryId(eMenuType type) => Menus.GetValueOrDefault(type).SubCategory;

    public static int SubCategoryOf(string window) => Menus.Values.FirstOrDefault(menu => menu.Window == window).SubCategory;

    /// <summary>Opens a menu's window on top of the stack. Does nothing if the window doesn't exist.</summary>
    public void OpenWindow(eMenuType type, bool showTopMenu)
    {
        var window = WindowOf(type);
        if (window == null)
        {
            GLog.LogWarning($"There is no window for {type}");
            return;
        }
        if (type != eMenuType.Guild && PopupUIWnd.Existing("PopupGuildMission").Is(out var missions))
            PopupUIMgr.instance.AbsoluteClosePopup(missions);
        if (mWindowsList.Count > 0 && mWindowsList[^1].mGo == window.Owner)
            return;
        // This popup leaves the buttons of the main screen free. It would cover the window, and both may need the 3D figure.
        if (PopupFieldBoss.IsOpen)
            PopupFieldBoss.Close();
        // A skill that was pressed before it was ready would be used behind the window.
        MyJoystickMgr.ClearSkillButtonPressed();
        foreach (var entry in mWindowsList)
            entry.mGo.SetActive(false);
        if (mWindowsList.Count == Deepest)
            mWindowsList.RemoveAt(0);
        mWindowsList.Add(new(type, showTopMenu, window.Owner));
        Moment.Changed();
        window.Owner.SetActive(true);
        OpenMotion.Play(window.Owner);
        ShowTopMenu(mWindowsList[^1]);
    }

    static void ShowTopMenu(MenuWindow top)
    {
        var bar = PopupUIWnd.TryGetPopupUI<PopupTopMenu>(PopupTopMenu.TopMenuAssetName);
        if (bar == null)
            return;
        if (top != null)
        {
            bar.SetGoods(MainUITypeToSubCategoryId(top.mMenuType));
            foreach (var tabs in top.mGo.GetAllInChildren<TabRow>())
                tabs.ShowGoods();
        }
        if (top is { mIsShowTopMenu: true })
        {
            bar.SetTopMenu(GetMenuName(top.mGo.Name), true);
            top.mGo.Get<BaseUIWnd>().ShowInTopMenu();
        }
        else
            bar.Owner.SetActive(false);
    }

    public void CloseWindow()
    {
        if (mWindowsList.Count == 0)
            return;
        var top = mWindowsList[^1];
        if (top.mMenuType is eMenuType.Event or eMenuType.Setting)
            SetMainUICloseType(eMainUICloseType.Init, false);
        if (top.mGo != null)
            top.mGo.SetActive(false);
        mWindowsList.RemoveAt(mWindowsList.Count - 1);
        Moment.Changed();
        if (mWindowsList.Count > 0)
            mWindowsList[^1].mGo.SetActive(true);
        ShowTopMenu(mWindowsList.LastOrDefault());
        if (mWindowsList.Count > 0)
            return;
        SetMainUICloseType(eMainUICloseType.Init, false);
        MainUIWnd.TogglePostProcessing(eMenuType.None);
        if (MainUIWnd.instance != null)
            MainUIWnd.instance._mMainMinimapUI.ShowMiniMap(true);
    }

    /// <summary>Removes the windows of these menus from anywhere in the stack, because their subject no longer exists.</summary>
    public void CloseWindows(params ReadOnlySpan<eMenuType> menus)
    {
        for (var i = mWindowsList.Count - 2; i >= 0; i--)
            if (menus.Contains(mWindowsList[i].mMenuType))
                mWindowsList.RemoveAt(i);
        if (mWindowsList.Count > 0 && menus.Contains(mWindowsList[^1].mMenuType))
            CloseWindow();
    }

    public void CloseAllWindows()
    {
        foreach (var entry in mWindowsList)
            if (entry.mGo != null)
                entry.mGo.SetActive(false);
        mWindowsList.Clear();
        Moment.Changed();
        ShowTopMenu(null);
        MainUIWnd.TogglePostProcessing(eMenuType.None);
    }

    public bool IsWindows(eMenuType type) => mWindowsList.Find(entry => entry.mMenuType == type) is { } entry && entry.mGo.Active;

    /// <summary>Hides or shows the main screen and the top window together. The top bar can stay visible.</summary>
    public void SetActiveWnd(bool isActive, bool isTopMenuActive)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.IsShowMainUIAll = isActive;
        if (mWindowsList.Count == 0)
            return;
        mWindowsList[^1].mGo.SetActive(isActive);
        var bar = PopupUIWnd.TryGetPopupUI<PopupTopMenu>(PopupTopMenu.TopMenuAssetName);
        if (bar != null)
            bar.Owner.SetActive(isTopMenuActive || isActive && mWindowsList[^1].mIsShowTopMenu);
    }
}

/// <summary>Root object of the interface in a zone.</summary>
public sealed class GameUIRoot : Component
{
    protected override void OnCreated()
    {
        Globals.mGameUIRoot = Owner;
        _ = AtlasUIMgr.instance;
    }
}

public enum eMenuType
{
    None,
    Character,
    Skill,
    Inventory,
    Blacksmith,
    Collection,
    Quest,
    Market,
    Dungeon,
    PvP,
    Guild,
    Event,
    Ranking,
    Setting,
    Shop,
    MiniMap,
    WyvernMap,
    GuildRaid,
    GuildHalidom,
    GuildCraft,
    GuildWar,
    PetRace,
    Storage,
    TCoinShop,
}

public static partial class ConstUtil
{
    /// <summary>Title of a full-screen window: the name of its row in UISubCategory.</summary>
    public static string GetMenuName(string goName) =>
        GameUIWndMgr.SubCategoryOf(goName) is > 0 and var id && GExcelTableMgr.UISubCategoryTable.GetData(id, out var row)
            ? GetLanguageText(row.Name)
            : "";
}
