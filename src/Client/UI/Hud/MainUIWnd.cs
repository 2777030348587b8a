/*
 * Builds the main screen, decides when it is visible and drives its refreshes. Create_UIObj finds
 * the regions once, and OnStarted then ties the redraws to changes of the records and starts two
 * timers. CustomUpdate polls target, buffs, party size and stats, while BadgeCheckTimer looks
 * after the red dots. InitWndRefresh sets everything up again for each zone entered, and Show
 * follows the window manager's event to hide or bring back the screen.
 */
namespace Vandor.Client;

/// <summary>Main screen: everything around the edges of the screen during play. It creates its parts and refreshes them.</summary>
public partial class MainUIWnd : BaseUIWndSingletonDestroyOnLoad<MainUIWnd>
{
    /// <summary>
    /// In seconds: CustomUpdate runs about five times a second, and the costlier check of locks and
    /// red dots every three seconds.
    /// </summary>
    const float Tick = 0.2f,
        BadgeTick = 3;

    /// <summary>Regions of the main screen that are shown in each type of zone.</summary>
    static readonly Dictionary<int, eMainUIPartFlag> dicPartUIFlag = new()
    {
        [(int)eZoneUIType.None] = eMainUIPartFlag.ALL,
        [(int)eZoneUIType.PetRace] = eMainUIPartFlag.ALL,
    };
    /// <summary>
    /// The single regions. NONE and ALL are left out because they are combinations and have no
    /// scene object of their own.
    /// </summary>
    static readonly eMainUIPartFlag[] Parts =
    [
        .. Enum.GetValues<eMainUIPartFlag>().Where(flag => flag is not (eMainUIPartFlag.NONE or eMainUIPartFlag.ALL)),
    ];

    public MainUI_CharInfo _mMainUI_CharInfo;
    public MainUI_QuestTab _mMainUI_QuestTab;
    public MainUI_BtnGrid _mMainUI_BtnGrid;
    public MainUI_Teleport TeleportUI;
    public MainMinimapUI _mMainMinimapUI;
    public MainSocialUI Social;
    public RedovEffectUI Redov;
    public MinimapUI_BtnGrid _mMinimapUI_BtnGrid;
    public MainUI_RightBtnController _mMainUI_RightBtnController;
    public MainUI_GPGSMenu _mMainUI_GPGSMenu;
    public SceneObject MainUI,
        MenuUI;

    /// <summary>
    /// Root object of each region, as found by Init_PartUI. Users must expect null for a region
    /// that the scene lacks.
    /// </summary>
    readonly Dictionary<eMainUIPartFlag, SceneObject> mPartUIlst = [];
    /// <summary>
    /// Party size at the last tick, with 0 for no party.
    /// </summary>
    int mOldPartyCount;

    /// <summary>Regions of the main screen that are currently shown.</summary>
    public eMainUIPartFlag _CurFlag { get; private set; } = eMainUIPartFlag.ALL;

    /// <summary>Whether the whole main screen is shown; false while the menu is open.</summary>
    public bool IsShowMainUIAll { get; set; } = true;

    // ---- Creating the controls

    protected override void AwakeSelf() => Create_UIObj();

    public override void Create_UIObj()
    {
        // Both AwakeSelf and InitWndRefresh come through here, so whichever is first does the work
        // and later calls change nothing.
        if (isCreatedOrSet())
            return;
        SetShowWndOnLoad(true);
        Init_All_PartUI();
        CreateBuffSlots();
        AutoInfo.SetActive(false);
    }

    protected override void OnStarted()
    {
        // OnDestroySelf must remove this handler again, or the manager would go on calling a
        // destroyed screen.
        GameUIWndMgr.instance.MainUIShown += Show;
        Redraw.With(this, eRecord.Party | eRecord.Health, RefreshPartyInfo);
        Redraw.With(this, eRecord.Hero, WndRefresh);
        Redraw.With(this, eRecord.Collection, RefreshBuffInfoIcon);
        Redraw.With(this, eRecord.Contests, _mMainUI_CharInfo.RefreshPKMode);
        Redraw.With(this, eRecord.Account, GPGSMenuCheckActive);
        Redraw.With(this, eRecord.Mail, static () => BadgeUIMgr2.instance.UpdateBadge(eBadgeType.MenuMail, eCreateType.MainMenu));
        Redraw.With(this, eRecord.Friends, RefreshFriendBtn);
        RefreshFriendBtn();
        Init_UIObj();
        // The menu's red dots would be registered only when the menu first opens, but the dot on the menu button depends on them from the
        // start.
        foreach (var badge in ActionMenu.GetAllInChildren<UIBadge>(inactive: true))
            if (badge.mBadgeType != eBadgeType.None)
                badge.SetBadgeType(badge.mCreateType, badge.mBadgeType);
        Repeat(CustomUpdate, Tick, Tick);
        Repeat(BadgeCheckTimer, 1, BadgeTick);
    }

    protected override void OnDestroySelf()
    {
        // The manager may already be gone when the game shuts down.
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.MainUIShown -= Show;
    }

    void Show(eMainUICloseType type)
    {
        // Init is the only type that shows the screen; the others say what it has to give way to.
        ShowWnd(type == eMainUICloseType.Init);
        // ScreenShot is not in this list because OnClickScreenShotMode closes the menu itself
        // before it sets that type.
        if (IsMainMenuOpen && type is eMainUICloseType.Init or eMainUICloseType.CutScene or eMainUICloseType.Dialog)
            MainMenuOpen(false);
        if (!UISpawn.IsCreated())
            return;
        // Types named in neither branch, such as CutScene, leave these displays as they are.
        // Damage numbers are handled separately below, and only a dialog hides them.
        if (type == eMainUICloseType.Init)
            UISpawn.instance.ShowSundryHUD();
        else if (type is eMainUICloseType.ScreenShot or eMainUICloseType.Dialog)
            UISpawn.instance.HideSundryHUD();
        if (type == eMainUICloseType.Dialog)
            UISpawn.instance.HideDamageHUD();
        else
            UISpawn.instance.ShowDamageHUD();
    }

    void Init_UIObj()
    {
        // Starts without a target, which hides the target panel until something is selected.
        ShowFocusEntityInfo(null);
        _mMainUI_CharInfo.InitRefresh();
        _mMainUI_BtnGrid.InitRefresh();
        _mMinimapUI_BtnGrid.InitRefresh();
    }

    // ---- Regions of the screen

    void Init_All_PartUI()
    {
        mPartUIlst.Clear();
        foreach (var flag in Parts)
            Init_PartUI(flag);
    }

    /// <summary>
    /// Finds the region by the name of its enum member, for example "MainUI/TOP_LEFT". Renaming a
    /// member or its scene object without the other breaks the lookup.
    /// </summary>
    public void Init_PartUI(eMainUIPartFlag flag) => mPartUIlst[flag] = Owner.Find($"MainUI/{flag}");

    public void ApplyPartUIFlag(eMainUIPartFlag flag)
    {
        // Shows each region whose bit is in the flag. With TOP_LEFT and CENTER the flag is 1 + 16
        // = 17: CENTER stays because 17 & 16 is not 0, and TOP_RIGHT goes because 17 & 4 is 0.
        foreach (var (part, root) in mPartUIlst)
            if (root != null)
                root.SetActive((flag & part) != 0);
        _CurFlag = flag;
    }

    /// <summary>
    /// A zone type without an entry shows all regions.
    /// </summary>
    public void AdaptPartialUI(int zoneUIType) => ApplyPartUIFlag(dicPartUIFlag.GetValueOrDefault(zoneUIType, eMainUIPartFlag.ALL));

    // ---- Refreshing

    /// <summary>Sets up the main screen after my hero has entered a zone.</summary>
    public void InitWndRefresh(int zoneUIType)
    {
        GLog.Log("------------------ MainUIWnd InitWndRefresh");
        // Needed in case the zone is entered before the screen has woken; the regions must be
        // known before AdaptPartialUI switches them.
        Create_UIObj();
        MainUIController_Refresh();
        AdaptPartialUI(zoneUIType);
        _mMinimapUI_BtnGrid.SetFieldBossInfo();
        _mMinimapUI_BtnGrid.SetActiveBtn(eMainUI_BtnGridType.PetRace, ConstPetRace.IsWayOpen);
        if (!ConstUtil.IsPetRaceZone())
            PetRaceStatusUI.Clear();
        _mMainMinimapUI.InitMapRefresh();
        RefreshMyCharInfo();
        RefreshByReconnect();
        if (PopupUIWnd.Existing("PopupMail").Is(out var mail))
            PopupUIMgr.instance.AbsoluteClosePopup(mail);
        ShowMailBtn(GetMyCharInfo()._mailInfoList.Count > 0);
        GameUIWndMgr.instance._isWaitEventUI = false;
        // A wyvern ride that ends outside a dungeon is finished by TakeWyvern. In all other cases
        // the mark is cleared, so that it can't carry over to the next zone.
        if (CutSceneUIMgr.mIsRideWyvern && !ConstDungeon.IsDungeon(GetCurrentZoneID()))
            CutSceneUIMgr.instance.TakeWyvern(false, GetCurrentZoneID());
        else
            CutSceneUIMgr.mIsRideWyvern = false;
    }

    public override void WndRefresh()
    {
        GLog.Log("------------------ MainUIWnd Refresh");
        MainUIController_Refresh();
        // Runs at each change of the hero record, so the character panel is skipped while it can't
        // be seen.
        if (_mMainUI_CharInfo.Owner.ActiveInHierarchy)
            _mMainUI_CharInfo.Refresh();
    }

    public void MainUIController_Refresh() => RefreshPartyInfo();

    public void RefreshMyCharInfo()
    {
        _mMainUI_CharInfo.Refresh();
        _mMainUI_CharInfo.RefreshBattlePower(false);
        _mMainUI_QuestTab.Refresh();
        _mMainUI_BtnGrid.Refresh();
        _mMainUI_RightBtnController.Refresh();
        if (GetCurrentPlayer() != null)
            GetCurrentPlayer().SetNameHUDVisible(SettingUIOptions._displayNickName);
        RefreshStatInfoRage();
        RefreshStatInfoExp();
        RefreshPartyInfo();
        RefreshBuffInfoIcon();
        if (_mainFrontViewUI != null)
            _mainFrontViewUI.SetActiveFrontViewUI(false);
        Social.Close_Social();
        // Must come after the view options and the gestures are closed, because HidesChat looks at
        // both to decide whether the chat may show.
        RefreshSetActive_Chat_Social_FrontView();
        TargetContextMenuUI(null);
        Invoke_ReqWantedInfoList();
        _mMainUI_CharInfo.RefreshPKMode();
    }

    /// <summary>Clears the PK and attack targets, which may no longer exist.</summary>
    public void RefreshByReconnect()
    {
        GetMyCharInfo().SetPKModeSelectTargetObjectId(0);
        AutoPlayUtil.instance.SetAttackTargetEntity(null, eAutoTargetType.None);
    }

    void CustomUpdate()
    {
        // The timer goes on while the screen is hidden. Changes in that time are not lost: the
        // stored values stay old, so the first tick after it is shown again finds the difference.
        if (!Owner.ActiveInHierarchy)
            return;
        UpdateFocusEntityInfo();
        UpdateAutoModeText();
        UpdateBuffIconFillRate();
        UpdatePartyInfo();
        WatchRecord();
    }

    void UpdatePartyInfo()
    {
        var size = ConstParty.IsParty() ? ConstParty.GetPartyCount() : 0;
        // Without a party the quest tab is told on every tick, with one only when the size
        // changes. Going from 0 to 3 members passes (true, 3) once and then runs the refreshes
        // below once.
        if (size == 0 || size != mOldPartyCount)
            _mMainUI_QuestTab.UpdatePartyInfo(size != 0, size);
        if (size == mOldPartyCount)
            return;
        // Stored before the refreshes, so that the next tick with the same size stops at the check
        // above.
        mOldPartyCount = size;
        _mMainUI_QuestTab.Refresh();
        _mMainUI_BtnGrid.Refresh();
        RefreshPartyInfo();
    }

    // ---- Parts that other code uses through the main screen

    /// <summary>Updates the buttons of the platform account, which may have been linked or unlinked.</summary>
    public void GPGSMenuCheckActive()
    {
        _mMainUI_GPGSMenu.SetGPGSButtonColor();
        _mMainUI_GPGSMenu.MenuOpenInit();
    }

    public void RefreshQuestTab() => _mMainUI_QuestTab.Refresh();

    public void CheckAndShowTeleportUI()
    {
        if (TeleportUI != null)
            TeleportUI.CheckAndShow();
    }

    public void TargetContextMenuUI(BaseEntity entity) => TargetContextMenu.SetActiveContextMenu(entity);

    public void SetChangeformOn(bool on)
    {
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.SetChangeformButtonToggle(on, -1);
    }

    public void ShowMailBtn(bool show)
    {
        // The dot is updated in either case; the argument decides only whether the sound plays.
        BadgeUIMgr2.instance.UpdateBadge(eBadgeType.MenuMail, eCreateType.MainMenu);
        if (show)
            SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
    }

    public bool IsTouchUIObj() => Events.OverInterface;

    public void CloseAllPopup()
    {
        GameUIWndMgr.instance.CloseAllWindows();
        PopupUIMgr.instance.CloseAllPopup();
    }
}

/// <summary>
/// Regions of the screen as bits that can be combined. The first three members get 0, 1 and 2 by
/// counting; from TOP_RIGHT on the values are written out, because counting would give 3, which
/// means TOP_LEFT and TOP_CENTER together.
/// </summary>
public enum eMainUIPartFlag
{
    NONE,
    TOP_LEFT,
    TOP_CENTER,
    TOP_RIGHT = 4,
    CENTER_LEFT = 8,
    CENTER = 16,
    CENTER_RIGHT = 32,
    BOTTOM_LEFT = 64,
    BOTTOM_CENTER = 128,
    BOTTOM_RIGHT = 256,
    /// <summary>
    /// The sum of all nine bits, 1 to 256. A new region would take 512 and raise this to 1023, or
    /// it would be missing wherever ALL is applied.
    /// </summary>
    ALL = 511,
}
