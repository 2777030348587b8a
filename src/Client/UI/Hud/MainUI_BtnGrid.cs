/*
 * Decides which buttons of the grid are visible and what the party search and note buttons show.
 * OnCreated registers Refresh with Redraw for the kinds of record the buttons depend on, and
 * Refresh sets the state of all of them in one pass. OnUpdate adds what has to be polled: the
 * advert and mission buttons on a timer, and a change of my party state. Both paths end in
 * SetActiveBtn, which is the place where a button is switched and the grid laid out again.
 */
namespace Vandor.Client;

/// <summary>Row of buttons that are shown only when they are of use, such as the party search or a guild war.</summary>
public sealed class MainUI_BtnGrid : Component
{
    public Grid grid;
    public SceneObject btn_note,
        unread,
        btn_search,
        btn_advert,
        btn_wanted,
        btn_raid,
        btn_war,
        btn_mission;
    public Sprite spr_search;
    public Label txt_search;

    const int WantedCategory = 82;
    const string Sparkle = "UI_MainUI_Advertise";

    /// <summary>
    /// Not flags, despite their names: SkillSlotButton.ShowEffect gets them by reference, so the
    /// sparkle of each button needs a field of its own.
    /// </summary>
    SceneObject _partyIsFull,
        _filmWaits;

    /// <summary>
    /// Text of the note that was last opened. ShowGMNoteBtn compares it with the current note, so a
    /// changed text counts as unread again.
    /// </summary>
    string mPreGMNote = "";
    /// <summary>
    /// Party state that OnUpdate last reacted to.
    /// </summary>
    ConstParty.PartyState _state;
    double _advertsAt;

    static string Note => UserDataMgr.myUserInfo._GMNote;

    protected override void OnCreated() =>
        Redraw.With(
            this,
            eRecord.Party | eRecord.Guild | eRecord.Contests | eRecord.Missions | eRecord.Shop | eRecord.Account | eRecord.Zone,
            Refresh
        );

    /// <summary>
    /// Hides the buttons whose conditions are not checked yet. The advert and mission buttons are
    /// left alone, since OnUpdate sets them by itself.
    /// </summary>
    public void InitRefresh()
    {
        SetActiveBtn(eMainUI_BtnGridType.GM_Note, false);
        SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, false);
        SetActiveBtn(eMainUI_BtnGridType.Wanted, false);
        SetActiveBtn(eMainUI_BtnGridType.Guild_Raid, false);
        SetActiveBtn(eMainUI_BtnGridType.Guild_War, false);
    }

    public void Refresh()
    {
        RefreshPartyCountBtn();
        ShowGMNoteBtn();
        ShowAdvertBtn();
        RefreshRewardableMission();
        SetActiveBtn(eMainUI_BtnGridType.Wanted, IsAnybodyWanted);
        // The button would lead to the raid, so it is hidden while my hero is already in the
        // raid's zone.
        SetActiveBtn(eMainUI_BtnGridType.Guild_Raid, ConstGuild.IsOpenGuildRaidNow() && !ConstGuild.IsGuildRaid(GetCurrentZoneID()));
        SetActiveBtn(eMainUI_BtnGridType.Guild_War, IsAtWar);
    }

    /// <summary>Whether the wanted list is unlocked and contains anybody but me.</summary>
    static bool IsAnybodyWanted =>
        GameUtil.IsOpenUI(WantedCategory)
        && (
            GetMyCharInfo()._hearsOfWanted
            || GetMyCharInfo()._wantedCharInfoList.Exists(wanted => wanted.char_basic_info?.char_id != GetMyCharInfo()._charId)
        );

    /// <summary>Whether my guild is at war and I'm not in the war's zone.</summary>
    public static bool IsAtWar =>
        !ConstUtil.IsGuildWarZone()
        && ConstGuild.GetMyGuildWarInfo() is { guild_warfare_state: GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY } war
        && ConstGuild.TakesPart(war)
        && !ConstGuild.IsOver(war);

    [Callable]
    public void OnClick_RaidBtn() => GameUIWndMgr.instance.OpenWindow(eMenuType.GuildRaid, true);

    [Callable]
    public void OnClick_GuildWarBtn() => GameUIWndMgr.instance.OpenWindow(eMenuType.GuildWar, true);

    [Callable]
    public void OnClick_Wanted() => PvpUIWnd.OpenAt(PvpUIWnd.Wanted, 0);

    public void SetActiveBtn(eMainUI_BtnGridType btnType, bool isActive)
    {
        var button = btnType switch
        {
            eMainUI_BtnGridType.GM_Note => btn_note,
            eMainUI_BtnGridType.Search_Dungeon => btn_search,
            eMainUI_BtnGridType.Advertise => btn_advert,
            eMainUI_BtnGridType.Wanted => btn_wanted,
            eMainUI_BtnGridType.Guild_Raid => btn_raid,
            eMainUI_BtnGridType.Guild_War => btn_war,
            eMainUI_BtnGridType.RewardableMission => btn_mission,
            _ => null,
        };
        // Types without a button end here, and so do calls that change nothing. Refresh and the
        // timer can therefore call this freely: the grid is laid out again only when a button
        // really appears or disappears.
        if (button == null || button.Active == isActive)
            return;
        button.SetActive(isActive);
        grid.Reposition();
    }

    protected override void OnUpdate()
    {
        // ShowAdvertBtn moves the time on by 5. After a check at 100, the next one comes in the
        // first frame past 105, or later if Refresh has run in between.
        if (Clock.Time > _advertsAt)
        {
            ShowAdvertBtn();
            RefreshRewardableMission();
        }
        var state = GetMyCharInfo()._partyState;
        // Reacts to changes only. Otherwise QuickSearch_On would run in each frame of a search and
        // overwrite the numbers that RefreshBtnSearchDungeon has put in the label.
        if (_state == state)
            return;
        _state = state;
        if (state == ConstParty.PartyState.NONE)
            QuickSearch_Off();
        else
            QuickSearch_On();
    }

    // ---- Party search

    public void QuickSearch_On()
    {
        (txt_search.Text, spr_search.Color) = (GetLanguageText("UI_HUD_DungeonSerch"), Color.White);
        SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, true);
    }

    /// <summary>
    /// The end of a search doesn't simply hide the button: a party with a dungeon as its purpose
    /// gets its member count back.
    /// </summary>
    public void QuickSearch_Off() => RefreshPartyCountBtn();

    /// <summary>
    /// Changes the text alone; colour and visibility stay as QuickSearch_On has set them. With 3
    /// and 5, the second line reads (3/5).
    /// </summary>
    public void RefreshBtnSearchDungeon(int min, int max) => txt_search.Text = $"{GetLanguageText("UI_HUD_DungeonSerch")}\n({min}/{max})";

    /// <summary>Shows how many members a dungeon party has, and by colour whether they are enough to enter.</summary>
    public void RefreshPartyCountBtn()
    {
        // The button stays visible during a search, because it opens the search.
        if (GetMyCharInfo()._partyState != ConstParty.PartyState.NONE)
        {
            SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, true);
            return;
        }
        // Both a missing purpose and one with instance type 0 mean that there is no dungeon to
        // count members for.
        if (ConstParty.GetPartyPurpose() is not { InstanceType: not 0 } purpose)
        {
            SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, false);
            return;
        }
        var count = ConstParty.GetPartyCount();
        // Text and colour are both set anew, because a search leaves its title and white behind.
        // With 3 members, a minimum of 2 and a maximum of 5, the label is (3/5) in blue without a
        // sparkle; with 1 member it is red, and with 5 it sparkles.
        txt_search.Text = $"({count}/{purpose.MaxPartyMemberCount})";
        SkillSlotButton.ShowEffect(ref _partyIsFull, Sparkle, btn_search, count >= purpose.MaxPartyMemberCount);
        spr_search.Color = count >= ConstParty.GetPartyPurposeMinMember(purpose.MatchID) ? COLOR_BLUE : COLOR_RED;
        SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, true);
    }

    [Callable]
    public void OnClick_SearchDungeon() => PopupPartyUI2.Toggle();

    // ---- Note from the game masters

    public void ShowGMNoteBtn()
    {
        SetActiveBtn(eMainUI_BtnGridType.GM_Note, Note.Length > 0);
        unread.SetActive(Note != mPreGMNote);
    }

    [Callable]
    public void OnClick_GMNote()
    {
        // The note must be remembered before ShowGMNoteBtn runs, since that compares the two texts
        // to switch the unread mark off.
        mPreGMNote = Note;
        ShowGMNoteBtn();
        if (PopupUIWnd.TryGetPopupUI<PopupGMNoteUI>(nameof(PopupGMNoteUI), eAnchorType.CENTER_LEFT).Is(out var popup))
            popup.ShowPopupPKInfo(Note);
    }

    // ---- Purchased missions with a reward to collect

    public void RefreshRewardableMission() =>
        SetActiveBtn(eMainUI_BtnGridType.RewardableMission, ConstShop.IsRewardableMissionExist() != null);

    [Callable]
    public void OnClick_RewardableMission()
    {
        // Returns a row or null, not a bool. It is asked again here, because the button may be up
        // to one timer period behind the missions.
        if (
            ConstShop.IsRewardableMissionExist() is { } row
            && PopupUIWnd.TryGetPopupUI<ShopPopupPurchaseMission>("PopupPurchaseMission").Is(out var popup)
        )
            popup.SetPopupPurchase(GExcelTableMgr.GoodsTable.TryGetData(row.GoodsID));
    }

    // ---- Adverts with a reward

    void ShowAdvertBtn()
    {
        _advertsAt = Clock.Time + 5;
        // The button and its sparkle have separate conditions, so the button can be visible
        // without sparkling.
        SetActiveBtn(eMainUI_BtnGridType.Advertise, UserDataMgr.myUserInfo._IsAdmobOn && AdMobMgr.instance.HasAdNetInfo());
        SkillSlotButton.ShowEffect(ref _filmWaits, Sparkle, btn_advert, AdMobMgr.instance.IsHasShowAd());
    }

    [Callable]
    public void OnClick_Advertise() => PopupAdvertise.Open();
}

/// <summary>
/// Keys for SetActiveBtn. None, FieldBoss, Elite_Crystal, PetRace and Party have no case there, so
/// passing them has no effect.
/// </summary>
public enum eMainUI_BtnGridType
{
    None,
    GM_Note,
    FieldBoss,
    Search_Dungeon,
    Wanted,
    Guild_Raid,
    Guild_War,
    Elite_Crystal,
    RewardableMission,
    Advertise,
    PetRace,
    Party,
}
