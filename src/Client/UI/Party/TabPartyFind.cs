/*
 * Shows two pages for finding a party. The first lets the player pick a category and lists its
 * purposes; clicking one hands it to the parent window's matching popup. The second takes a
 * purpose through ShowUI, empties its list and sends a search request. The reply comes in through
 * OnReceivePartyInfoList, which fills the list. Both sending and receiving restart the interval
 * that holds back the refresh button.
 */
namespace Vandor.Client;

/// <summary>Page that lists the purposes of parties by category.</summary>
public sealed class TabPartyFind_Purpose : PartyTab
{
    public SceneObject categories;
    public UIScrollViewRecycle list;

    /// <summary>
    /// InstanceType of the chosen category. It starts at 0 and is kept between calls of ShowUI, so
    /// the page reopens on the last choice.
    /// </summary>
    int idxCategory;

    public override void ShowUI()
    {
        ParentUI.SetBackButtonMethod(null);
        GUtil.FillRows(categories, ConstParty.GetListPurposeCategoryAll(), FillCategory);
        list.Show(ConstParty.GetListPurposeDungeonAll(idxCategory), Fill);
    }

    void FillCategory(SceneObject row, TData_PartyPurposeSet purpose)
    {
        GUtil.SetUILabelText(row, "txt", GetLanguageText(purpose.CategoryName));
        var button = row.Get<Button>();
        button.NormalSprite = purpose.InstanceType == idxCategory ? "tab_on" : "tab";
        GUtil.SetUIButtonOnClickEvent(
            button,
            () =>
            {
                // The choice must be stored before ShowUI runs, because both the tab sprites and
                // the list of purposes are derived from it. The scroll position is reset only
                // here, not in ShowUI.
                idxCategory = purpose.InstanceType;
                ShowUI();
                list.ResetPosition();
            }
        );
    }

    void Fill(SceneObject row, TData_PartyPurposeSet purpose)
    {
        // Closed purposes stay in the list, covered by the blind, and their button is given the
        // reason from WhyClosed.
        var open = ConstParty.IsPurposeSelectable(purpose);
        ShowIcon(GUtilCore.GetChild<Sprite>(row, "spr_icon"), purpose);
        GUtil.SetUILabelText(row, "txt_name", FullNameOf(purpose));
        GUtilCore.SetActive(row, "blind", !open);
        WhyNot.Set(GUtilCore.GetChild<Button>(row, "btn_select"), WhyClosed(purpose));
        GUtil.SetUIButtonOnClickEvent(row, "btn_select", () => ParentUI.OpenPopupMatching(purpose));
    }
}

/// <summary>Page that lists the open parties for a purpose, with a button to join any of them automatically.</summary>
public sealed class TabPartyFind_Party : PartyTab
{
    const float fRefreshInterval = 5;

    public UIScrollViewRecycle list;
    public Label txt_purpose,
        txt_quick;
    public SceneObject btn_refresh,
        txt_none;

    TData_PartyPurposeSet mPurposeData;
    /// <summary>
    /// Negative infinity makes MayRefresh true until the first request, whatever the clock says.
    /// </summary>
    double fLastRefreshTime = double.NegativeInfinity;

    /// <summary>
    /// Builds a new option with only the purpose set. It reads mPurposeData unchecked, so callers
    /// test that for null first.
    /// </summary>
    PARTY_OPTION Wanted => new() { match_id = mPurposeData.MatchID };

    // If a request to join is refused, the party has filled up or disbanded since the list was shown.
    protected override void OnCreated() => Redraw.With(this, eRecord.Party, SendPartyRefresh);

    public override void ShowUI() => ShowUI(mPurposeData);

    public void ShowUI(TData_PartyPurposeSet purposeData)
    {
        // The page must be active before SendPartyRefresh below, which sends nothing while the
        // owner is inactive.
        Owner.SetActive(true);
        ParentUI.SetBackButtonMethod(() => ParentUI.ShowPartyPopup(ePartyPopupOpenMode.PartyFind));
        // The parent keeps the purpose too, and the form for founding a party proposes it first.
        ParentUI._FocusedPurpose = mPurposeData = purposeData;
        txt_purpose.Text = FullNameOf(purposeData);
        txt_none.SetActive(false);
        // Parties of the previous purpose must not stay visible while the new answer is awaited.
        list.Show<PARTY_INFO>([], Fill);
        SendPartyRefresh();
    }

    void SendPartyRefresh()
    {
        if (mPurposeData == null || !Owner.ActiveInHierarchy)
            return;
        fLastRefreshTime = Clock.Time;
        GamePacket.instance.SendReq_SearchParty(Wanted);
        RefreshQuickmatchButton();
    }

    public void OnReceivePartyInfoList(List<PARTY_INFO> parties)
    {
        // The interval counts again from the answer: a request at 10.0 answered at 10.4 allows the
        // next refresh after 15.4.
        fLastRefreshTime = Clock.Time;
        // Fill reads the leader without a null check, so parties without leader data are dropped
        // here. The label for an empty result goes by what is left.
        var shown = parties.FindAll(party => ConstParty.GetPartyLeaderInfo(party) != null);
        txt_none.SetActive(shown.Count == 0);
        list.Show(shown, Fill);
        RefreshQuickmatchButton();
    }

    static void Fill(SceneObject row, PARTY_INFO party)
    {
        var (leader, count) = (ConstParty.GetPartyLeaderInfo(party), party.member_list.Count);
        var most = ConstParty.RoomOf(party);
        SocialRows.ShowWho(row, leader.class_id, leader.level, leader.name);
        GUtil.SetUILabelText(row, "txt_number", "#" + party.party_id);
        // The count is written in the first colour while there is room, as with 3 / 4, and in the
        // second once it reaches the limit, as with 4 / 4.
        GUtil.SetUILabelText(row, "txt_count", $"{(count < most ? "[01c8ff]" : "[d80504]")}{count} / {most}[-]");
        GUtil.SetUILabelText(row, "txt_power", PowerOf(party.party_option));
        WhyNot.Set(GUtilCore.GetChild<Button>(row, "btn_join"), count < most, "UI_Party_IsFull");
        GUtil.SetUIButtonOnClickEvent(row, "btn_join", () => GamePacket.instance.SendReq_JoinSearchParty(party.party_id));
    }

    public void RefreshQuickmatchButton() =>
        GUtil.SetUIButtonLabel(
            txt_quick,
            GetLanguageText(ConstParty.IsSeekingParty ? "UI_PartyMatch_Find_MatchCancel" : "UI_PartyMatch_Find_FastEnter")
        );

    bool MayRefresh => Clock.Time > fLastRefreshTime + fRefreshInterval;

    protected override void OnUpdate()
    {
        // Compares first, so the button is switched only when the state changes and not on every
        // update.
        if (btn_refresh.Active != MayRefresh)
            btn_refresh.SetActive(MayRefresh);
    }

    [Callable]
    public void OnClickRefresh()
    {
        if (MayRefresh)
            SendPartyRefresh();
    }

    [Callable]
    public void OnClickQuickMatching()
    {
        // One button both starts and cancels the quick search. Cancelling comes first and needs no
        // purpose.
        if (ConstParty.IsSeekingParty)
            GamePacket.instance.SendReq_StopQuickJoinParty();
        else if (mPurposeData != null)
            GamePacket.instance.SendReq_QuickJoinParty(Wanted);
    }
}
