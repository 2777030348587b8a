/*
 * Runs the party window as a set of modes, one page per mode, except that founding a party and
 * changing its settings share a form. ShowPartyPopup replaces a mode that the hero's role rules
 * out, stores the result in curOpenMode, then labels the tabs and shows the page. PartyInfoRefresh
 * calls it again when the hero's party no longer fits the page. The pages derive from PartyTab,
 * whose static helpers also give other party screens the names of purposes.
 */
namespace Vandor.Client;

/// <summary>Popup of the party window. It offers pages to find or found a party, or to manage the hero's own; which ones depends on whether
/// he is a member or the leader.</summary>
public sealed class PopupPartyUI2 : ZonePopup<PopupPartyUI2>
{
    const string strLocaleKey_PartyFind = "UI_Party_PartySearch",
        strLocaleKey_PartyCreate = "UI_PartyMatch_Top_TabName_Creat",
        strLocaleKey_PartyManage = "UI_Party_PartyManage",
        strLocaleKey_PartyInfo = "UI_Party_PartyInfo";

    /// <summary>The texts of both tabs in each mode, and the index of the highlighted one.</summary>
    static readonly Dictionary<ePartyPopupOpenMode, (string First, string Second, int Lit)> Tabs = new()
    {
        [ePartyPopupOpenMode.PartyFind] = (strLocaleKey_PartyFind, strLocaleKey_PartyCreate, 0),
        [ePartyPopupOpenMode.PartyCreate] = (strLocaleKey_PartyFind, strLocaleKey_PartyCreate, 1),
        [ePartyPopupOpenMode.PartyInvite] = (strLocaleKey_PartyManage, strLocaleKey_PartyInfo, 1),
        [ePartyPopupOpenMode.PartySetting] = (strLocaleKey_PartyManage, strLocaleKey_PartyInfo, 0),
        [ePartyPopupOpenMode.PartyInfo] = (strLocaleKey_PartyManage, strLocaleKey_PartyInfo, 1),
    };

    public TabRow tabs;
    public Label txt_tab_0,
        txt_tab_1;
    public TabPartyFind_Purpose tabPartyFindPurpose;
    public TabPartyFind_Party tabPartyFindParty;
    public TabPartyInfo tabPartyInfo;
    public TabPartyInvite tabPartyInvite;
    public TabPartySetting tabPartySetting;

    /// <summary>
    /// Set only in ShowPartyPopup, after Possible has replaced Auto. Tabs has no entry for Auto, so
    /// looking up the initial value would throw.
    /// </summary>
    ePartyPopupOpenMode curOpenMode;
    Action mBackButtonMethod;

    /// <summary>The purpose whose parties the player viewed last, proposed when he founds one.</summary>
    public TData_PartyPurposeSet _FocusedPurpose { get; set; }

    static bool IsMember => ConstParty.IsParty();

    protected override void OnCreated() =>
        tabs.Chose = tab =>
        {
            // A click on the highlighted tab keeps the mode. On the invite page tab 1 is lit, so
            // clicking it does not leave for PartyInfo.
            if (tab != Tabs[curOpenMode].Lit)
                ShowPartyPopup(ModeOf(tab));
            // Checked after the switch above, so it also applies when the click has just opened
            // the info page.
            if (curOpenMode == ePartyPopupOpenMode.PartyInfo)
                tabPartyInfo.ResetScroll();
        };

    /// <summary>
    /// The same tab means different pages: tab 0 is PartyFind for a hero who is finding or
    /// founding, but PartySetting for a member. Possible still has to approve the result.
    /// </summary>
    ePartyPopupOpenMode ModeOf(int tab) =>
        (curOpenMode is ePartyPopupOpenMode.PartyFind or ePartyPopupOpenMode.PartyCreate, tab) switch
        {
            (true, 0) => ePartyPopupOpenMode.PartyFind,
            (true, _) => ePartyPopupOpenMode.PartyCreate,
            (false, 0) => ePartyPopupOpenMode.PartySetting,
            _ => ePartyPopupOpenMode.PartyInfo,
        };

    protected override void OnDisabled()
    {
        // Forgets the purpose only when the popup itself was switched off. If just something above
        // it was hidden, Owner.Active is still true and the purpose stays.
        if (!Owner.Active)
            _FocusedPurpose = null;
    }

    // ---- Opening

    public static void Open(ePartyPopupOpenMode mode = ePartyPopupOpenMode.Auto)
    {
        if (Self.Is(out var popup))
            popup.ShowPartyPopup(mode);
    }

    public static void Toggle()
    {
        if (IsOpen)
            PopupUIMgr.instance.ClosePopup(Self.Owner);
        else
            Open();
    }

    public override void OpenFromMenu() => ShowPartyPopup(ePartyPopupOpenMode.Auto);

    public static void ShowFound(List<PARTY_INFO> parties)
    {
        // The mode stays PartyFind both on the purpose page and on the list of parties; answers
        // that arrive in another mode are dropped.
        if (IsOpen && Self is var popup && popup.curOpenMode == ePartyPopupOpenMode.PartyFind)
            popup.tabPartyFindParty.OnReceivePartyInfoList(parties);
    }

    /// <summary>Opens the list of parties for a dungeon, or the hero's own party.</summary>
    public static void ShowPartyFind(int zoneID)
    {
        // Has to come before OpenPopupMatching, because ShowPartyPopup hides the list of parties
        // and starts at the purposes. Without a purpose for the zone, the player stays there.
        Open(IsMember ? ePartyPopupOpenMode.Auto : ePartyPopupOpenMode.PartyFind);
        if (!IsMember && Self.Is(out var popup) && ConstParty.GetPartyPurposeByZoneID(zoneID) is { } purpose)
            popup.OpenPopupMatching(purpose);
    }

    // ---- Pages

    static ePartyPopupOpenMode Possible(ePartyPopupOpenMode mode)
    {
        // The page to fall back on when the requested one does not fit the hero's role.
        var usual = IsMember ? ePartyPopupOpenMode.PartyInfo : ePartyPopupOpenMode.PartyFind;
        // Finding and founding are for heroes without a party, inviting and settings for leaders.
        // A member who asks for PartySetting gets PartyInfo instead.
        return mode switch
        {
            ePartyPopupOpenMode.Auto => usual,
            ePartyPopupOpenMode.PartyFind or ePartyPopupOpenMode.PartyCreate when IsMember => usual,
            ePartyPopupOpenMode.PartyInvite
            or ePartyPopupOpenMode.PartySetting when ConstParty.JudgeMyPositionState() != ePartyPosition.PartyLeader => usual,
            _ => mode,
        };
    }

    public void ShowPartyPopup(ePartyPopupOpenMode openMode)
    {
        // Other popups are closed only on opening; a later call just changes the page.
        if (!IsOpen)
        {
            PopupUIMgr.instance.CloseAllPopup();
            Show();
        }
        // Must be set before the steps below, as the tab texts and Page read it.
        curOpenMode = Possible(openMode);
        var (first, second, lit) = Tabs[curOpenMode];
        (txt_tab_0.Text, txt_tab_1.Text) = (GetLanguageText(first), GetLanguageText(second));
        tabs.Mark(lit);
        // The first tab is for finding while the hero has no party, which anyone may do. For
        // members it is for managing, which needs the leader.
        WhyNot.Set(
            tabs.Transform.GetChild(0).Owner.Get<Button>(),
            !IsMember || ConstParty.JudgeMyPositionState() == ePartyPosition.PartyLeader,
            "UI_Party_OnlyLeader"
        );
        // The list of parties is a second step within PartyFind, so each change of page closes it.
        tabPartyFindParty.Owner.SetActive(false);
        Page(tabPartyFindPurpose, ePartyPopupOpenMode.PartyFind);
        Page(tabPartyInvite, ePartyPopupOpenMode.PartyInvite);
        Page(tabPartyInfo, ePartyPopupOpenMode.PartyInfo);
        // One form serves both modes. It does not go through Page because its ShowUI must be told
        // whether a party is being founded.
        var setting = curOpenMode is ePartyPopupOpenMode.PartyCreate or ePartyPopupOpenMode.PartySetting;
        tabPartySetting.Owner.SetActive(setting);
        if (setting)
            tabPartySetting.ShowUI(curOpenMode == ePartyPopupOpenMode.PartyCreate);
    }

    /// <summary>
    /// Switches the page on before filling it; pages of other modes are only switched off.
    /// </summary>
    void Page(PartyTab tab, ePartyPopupOpenMode mode)
    {
        tab.Owner.SetActive(curOpenMode == mode);
        if (curOpenMode == mode)
            tab.ShowUI();
    }

    /// <summary>
    /// Goes from the purposes to the parties of one purpose. curOpenMode does not change, so
    /// ShowFound still delivers answers to the list.
    /// </summary>
    public void OpenPopupMatching(TData_PartyPurposeSet pData)
    {
        tabPartyFindPurpose.Owner.SetActive(false);
        tabPartyFindParty.ShowUI(pData);
    }

    public override void PopupRefresh() => PartyInfoRefresh();

    /// <summary>Shows the page that fits the hero's party now. The form for its settings keeps the player's input, unless the settings
    /// themselves have changed.</summary>
    public void PartyInfoRefresh()
    {
        // A hero whose party has just been founded goes from PartyCreate to PartyInfo; one who
        // loses his party on the settings page goes to PartyFind. Without a party, the founding
        // form is not redrawn and keeps its input.
        if (IsMember)
        {
            if (curOpenMode is ePartyPopupOpenMode.PartyFind or ePartyPopupOpenMode.PartyCreate or ePartyPopupOpenMode.PartyInfo)
                ShowPartyPopup(ePartyPopupOpenMode.PartyInfo);
            else if (curOpenMode == ePartyPopupOpenMode.PartySetting && tabPartySetting.IsOutdated)
                ShowPartyPopup(ePartyPopupOpenMode.PartySetting);
        }
        else if (curOpenMode is ePartyPopupOpenMode.PartyInvite or ePartyPopupOpenMode.PartySetting or ePartyPopupOpenMode.PartyInfo)
            ShowPartyPopup(ePartyPopupOpenMode.PartyFind);
        else if (tabPartyFindParty.Owner.Active)
            tabPartyFindParty.RefreshQuickmatchButton();
    }

    /// <summary>
    /// Null stands for closing the popup, so a page without a step to go back to can pass null.
    /// </summary>
    public void SetBackButtonMethod(Action callback) => mBackButtonMethod = callback ?? CloseSelf;

    [Callable]
    public void OnClickBackButton() => mBackButtonMethod?.Invoke();
}

/// <summary>Base class of the party window's pages.</summary>
public abstract class PartyTab : Component
{
    PopupPartyUI2 _parent;

    /// <summary>
    /// Looked up on first use and then kept; the page must lie below the popup.
    /// </summary>
    protected PopupPartyUI2 ParentUI => _parent != null ? _parent : _parent = GetInParents<PopupPartyUI2>();

    public abstract void ShowUI();

    /// <summary>Name of a purpose: hunting, or the name of its dungeon.</summary>
    public static string NameOf(TData_PartyPurposeSet purpose) =>
        purpose == null ? ""
        : purpose.InstanceType == 0 ? GetLanguageText(purpose.CategoryName)
        : GExcelTableMgr.ZoneTable.TryGetData(purpose.ZoneID) is { } zone ? GetLanguageText(zone.Name)
        : "";

    /// <summary>
    /// Needs a purpose, unlike NameOf and FullNameOf, which turn null into an empty text.
    /// </summary>
    public static string SizeOf(TData_PartyPurposeSet purpose) => StringFormatKey("UI_PartyMatch_Creat_Count", purpose.MaxPartyMemberCount);

    /// <summary>Name of a purpose; for hunting with the party size, the only thing in which those purposes differ.</summary>
    public static string FullNameOf(TData_PartyPurposeSet purpose) =>
        purpose is { InstanceType: 0 } ? $"{NameOf(purpose)} ({SizeOf(purpose)})" : NameOf(purpose);

    /// <summary>Which quest unlocks the purpose's dungeon; null if the purpose can be chosen.</summary>
    public static string WhyClosed(TData_PartyPurposeSet purpose) =>
        ConstParty.IsPurposeSelectable(purpose) ? null : StringFormatKey("UI_Dungeon_StoryFirst", DungeonLock.QuestNeeded(purpose.ZoneID));

    public static string PowerOf(PARTY_OPTION option) =>
        option is { require_power: > 0 }
            ? StringFormatKey("UI_PartyMatch_Creat_BattleLimit", GUtilCore.NumberToCommaText(option.require_power))
            : "";

    /// <summary>Shows the icon of the purpose's dungeon; hunting has none and shows its category's icon.</summary>
    public static void ShowIcon(Sprite icon, TData_PartyPurposeSet purpose)
    {
        // The dungeon's icon needs both a zone row and a sprite name that is not empty; otherwise
        // the category's icon is shown.
        if (purpose.InstanceType != 0 && GExcelTableMgr.ZoneTable.TryGetData(purpose.ZoneID) is { IconSprite.Length: > 0 } zone)
            GUtil.SetUISpriteAtlasSpr(icon, zone.IconAtlas, zone.IconSprite);
        else
            ShowCategoryIcon(icon, purpose);
    }

    public static void ShowCategoryIcon(Sprite icon, TData_PartyPurposeSet purpose) =>
        GUtil.SetUISpriteAtlasSpr(icon, "MainUI_Atlas2", ConstParty.GetPurposeCategoryIconName(purpose.InstanceType));
}

/// <summary>
/// Modes of the party window. Auto is only a request, which Possible turns into PartyInfo for
/// members and PartyFind for others. A new mode needs an entry in Tabs and a page in
/// ShowPartyPopup.
/// </summary>
public enum ePartyPopupOpenMode
{
    Auto,
    PartyFind,
    PartyCreate,
    PartyInvite,
    PartySetting,
    PartyInfo,
}
