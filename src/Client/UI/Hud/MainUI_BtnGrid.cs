namespace Vandor.Client;

/// <summary>Buttons that come and go with my situation; those that show close up.</summary>
public sealed class MainUI_BtnGrid : Component
{
    public Grid grid;
    public SceneObject btn_note,
        unread,
        btn_search,
        btn_boss,
        btn_crystals;
    public Sprite spr_search;
    public Label txt_search,
        txt_boss;

    string mPreGMNote = "";
    ConstParty.PartyState _state;

    static string Note => UserDataMgr.myUserInfo._GMNote;

    public void InitRefresh()
    {
        SetActiveBtn(eMainUI_BtnGridType.GM_Note, false);
        SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, false);
        SetActiveBtn(eMainUI_BtnGridType.FieldBoss, false);
        SetActiveBtn(eMainUI_BtnGridType.Elite_Crystal, false);
    }

    public void Refresh()
    {
        RefreshPartyCountBtn();
        ShowGMNoteBtn();
    }

    public void SetActiveBtn(eMainUI_BtnGridType btnType, bool isActive)
    {
        var button = btnType switch
        {
            eMainUI_BtnGridType.GM_Note => btn_note,
            eMainUI_BtnGridType.Search_Dungeon => btn_search,
            eMainUI_BtnGridType.FieldBoss => btn_boss,
            eMainUI_BtnGridType.Elite_Crystal => btn_crystals,
            _ => null,
        };
        if (button == null || button.Active == isActive)
            return;
        button.SetActive(isActive);
        grid.Reposition();
    }

    protected override void OnEnabled() => Repeat(TickClocks, 1, 1);

    protected override void OnDisabled() => CancelAll();

    /// <summary>What comes at its hour: the zone's great one, and the crystals.</summary>
    void TickClocks()
    {
        if (!Globals.isReconnect)
            ConstDungeon.SetCrystalMineRemainTime();
        SetActiveBtn(eMainUI_BtnGridType.FieldBoss, FieldBossClock.IsKnown);
        if (FieldBossClock.IsKnown)
            txt_boss.Text =
                FieldBossClock.Remain > 0
                    ? GUtilCore.GetTimeStringMMSS(FieldBossClock.Remain)
                    : ConstUtil.GetLanguageText("UI_FieldBoss_Here");
    }

    public void ShowCrystals(bool shown) => SetActiveBtn(eMainUI_BtnGridType.Elite_Crystal, shown);

    [Callable]
    public void OnClick_FieldBoss() => PopupFieldBoss.Open();

    [Callable]
    public void OnClick_Crystals() => DungeonUIWnd.OpenAt((int)eDungeonCategoryType.SpecialDungeon, 290, 0);

    protected override void OnUpdate()
    {
        var state = ConstUtil.GetMyCharInfo()._partyState;
        if (_state == state)
            return;
        _state = state;
        if (state == ConstParty.PartyState.NONE)
            QuickSearch_Off();
        else
            QuickSearch_On();
    }

    // ---- Looking for company

    public void QuickSearch_On()
    {
        (txt_search.Text, spr_search.Color) = (ConstUtil.GetLanguageText("UI_HUD_DungeonSerch"), Color.White);
        SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, true);
    }

    public void QuickSearch_Off() => RefreshPartyCountBtn();

    public void RefreshBtnSearchDungeon(int min, int max) =>
        txt_search.Text = $"{ConstUtil.GetLanguageText("UI_HUD_DungeonSerch")}\n({min}/{max})";

    /// <summary>How full a party for a dungeon is, and whether it may go in.</summary>
    public void RefreshPartyCountBtn()
    {
        if (ConstParty.GetPartyPurpose() is not { InstanceType: not 0 } purpose)
        {
            SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, false);
            return;
        }
        var count = ConstParty.GetPartyCount();
        txt_search.Text = $"({count}/{purpose.MaxPartyMemberCount})";
        spr_search.Color = count >= ConstParty.GetPartyPurposeMinMember(purpose.MatchID) ? ConstUtil.COLOR_BLUE : ConstUtil.COLOR_RED;
        SetActiveBtn(eMainUI_BtnGridType.Search_Dungeon, true);
    }

    [Callable]
    public void OnClick_SearchDungeon() =>
        MainUIWnd.instance._mMainUI_QuestTab.OnClick_TabBtnList((int)MainUI_QuestTab.eTabBtnListType.Party);

    // ---- A word from the game masters

    public void ShowGMNoteBtn()
    {
        SetActiveBtn(eMainUI_BtnGridType.GM_Note, Note.Length > 0);
        unread.SetActive(Note != mPreGMNote);
    }

    [Callable]
    public void OnClick_GMNote()
    {
        mPreGMNote = Note;
        ShowGMNoteBtn();
        GameMsgCore.instance.Show_GameMsgBox(ConstUtil.GetLanguageText("UI_HUD_GMNote"), GUtilCore.Literal(Note));
    }
}
