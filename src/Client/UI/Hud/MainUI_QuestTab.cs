namespace Vandor.Client;

/// <summary>Foldable panel at the side of the main screen with tabs for quests, party and dungeon.</summary>
public sealed class MainUI_QuestTab : Component
{
    public enum eTabBtnListType
    {
        None,
        Quest,
        Party,
        Dungeon,
    }

    const float FoldTime = 0.3f,
        TimeToSee = 0.5f,
        Folded = -750,
        Unfolded = -530;
    static readonly Color InCompany = Color.FromBytes(0, 192, 255);

    public SceneObject panel,
        Quest,
        Party,
        Dungeon,
        tasks,
        CommonExit,
        Crystals,
        cover;
    public Button btn_fold,
        btn_quest,
        btn_party,
        btn_dungeon;
    public Sprite spr_fold,
        spr_party;
    public Label txt_party_count;

    eTabBtnListType mTabBtnListType;
    bool _hasPages;

    public bool _mIsFold { get; private set; }

    /// <summary>Selects the tab that matters now: the party if there is one, else the dungeon or the quests.</summary>
    public void Refresh()
    {
        if (!GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID(), out var zone))
            return;
        var before = mTabBtnListType;
        mTabBtnListType =
            ConstParty.IsParty() ? eTabBtnListType.Party
            : zone.IsInstanceZone != 0 && zone.ZoneUIType != (int)eZoneUIType.PetRace ? eTabBtnListType.Dungeon
            : eTabBtnListType.Quest;
        ShowTabBtnList();
        if (mTabBtnListType != before)
            Cover();
    }

    /// <summary>Blocks clicks for a moment after the tab has changed: they were meant for the old page.</summary>
    void Cover()
    {
        cover.SetActive(true);
        Cancel(Uncover);
        Delay(Uncover, TimeToSee);
    }

    void Uncover() => cover.SetActive(false);

    public void ShowTabBtnList()
    {
        if (!GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID(), out var zone))
            return;
        btn_quest.Owner.SetActive(!_mIsFold && zone.IsInstanceZone == 0);
        btn_party.Owner.SetActive(!_mIsFold && HasPartyPage(zone));
        btn_dungeon.Owner.SetActive(!_mIsFold && zone.IsInstanceZone != 0);
        btn_dungeon.NormalSprite = mTabBtnListType == eTabBtnListType.Dungeon ? "tab_on" : "tab";
        btn_quest.NormalSprite = mTabBtnListType is eTabBtnListType.None or eTabBtnListType.Quest ? "tab_on" : "tab";
        btn_party.NormalSprite = mTabBtnListType == eTabBtnListType.Party ? "tab_on" : "tab";
        ShowActive();
    }

    static bool HasPartyPage(TData_Zone zone) =>
        zone.PartySearchZone == 1
        || GExcelTableMgr.ZoneInstanceTable.TryGetData(zone.ZoneID) is { ZoneTeamInfoVisible: > 0 }
        || ConstParty.IsParty();

    public void ShowActive()
    {
        // Pages are created when they are first shown. Activate all of them once, since dungeon notices need their page even while another
        // tab is open.
        if (!_hasPages && Owner.ActiveInHierarchy)
        {
            _hasPages = true;
            foreach (var page in (ReadOnlySpan<SceneObject>)[panel, Quest, Party, Dungeon])
                page.SetActive(true);
        }
        var racing = ConstUtil.IsPetRaceZone();
        var crystals = !racing && ConstDungeon.IsEliteCrystal();
        Quest.SetActive(!_mIsFold && mTabBtnListType is eTabBtnListType.None or eTabBtnListType.Quest && !racing && !crystals);
        Crystals.SetActive(!_mIsFold && mTabBtnListType != eTabBtnListType.Party && crystals);
        // The time left and the scores of a battle stay visible beside every tab.
        var isDungeon = !racing && ConstDungeon.IsDungeon(GetCurrentZoneID());
        CommonExit.SetActive(isDungeon);
        Dungeon.SetActive(isDungeon);
        tasks.SetActive(!_mIsFold && mTabBtnListType == eTabBtnListType.Dungeon);
        Party.SetActive(!_mIsFold && mTabBtnListType == eTabBtnListType.Party);
    }

    public void UpdatePartyInfo(bool toggle, int partyCount)
    {
        spr_party.Color = toggle ? InCompany : Color.White;
        txt_party_count.Owner.SetActive(toggle);
        if (toggle)
            txt_party_count.Text = partyCount.ToString();
        // My hero has left his party: go back to the quests.
        if (
            !toggle
            && mTabBtnListType == eTabBtnListType.Party
            && GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID(), out var zone)
            && !HasPartyPage(zone)
        )
            Refresh();
    }

    [Callable]
    public void OnClick_TabBtnList(eTabBtnListType type)
    {
        mTabBtnListType = type;
        ShowTabBtnList();
    }

    [Callable]
    public void OnClick_Fold()
    {
        if (!_mIsFold && ConstDungeon.GetDungeonInstanceType(GetCurrentZoneID()) == eInstanceType.BattleField)
        {
            GameMsgCore.instance.Show_GameMsgText(GetLanguageText("GameMsgText_NoFoldHere"));
            return;
        }
        _mIsFold = !_mIsFold;
        spr_fold.FlipY = _mIsFold;
        TweenPosition.Begin(panel, FoldTime, panel.Transform.LocalPosition with { X = _mIsFold ? Folded : Unfolded });
        ShowTabBtnList();
    }
}
