/*
 * Fills four reusable cards and sets the button that follows them. While the component is enabled,
 * RefreshPartyInfo runs every half second and picks one of two sources: the nearby members of my
 * team in zones that show team info, or else my party. Both ways fill cards from the first one on,
 * hide the rest and lay out the grid again. The cards must exist before that, so OnCreated clones
 * them from the one in the layout. SetPartyVoteState later finds a card by the character id it
 * holds.
 */
namespace Vandor.Client;

/// <summary>Party on the main screen: a card for each member, and a button to find or manage a party.</summary>
public sealed class MainUI_PartyController : Component
{
    public enum PartyButtonState
    {
        FIND_PARTY,
        MANAGE_PARTY,
        WAITING_DUNGEON,
        WAITING_PARTY,
    }

    const int Cards = 4;

    public Grid mGrid;
    public MainUI_PartyNotify party_notify;
    public Button btn_state;
    public Label mTxtPartyState;
    public Sprite mSprPartyStateIcon;

    readonly MainUI_PartyNotify[] cPartyNotify = new MainUI_PartyNotify[Cards];
    /// <summary>
    /// Value of Clock.Real from which ShowTeam may run again.
    /// </summary>
    double _teamFrom;

    public static MainUI_PartyController instance { get; private set; }
    public PartyButtonState _partyBtnState { get; private set; }

    static void ResetStatics() => instance = null;

    protected override void OnCreated()
    {
        instance = this;
        cPartyNotify[0] = party_notify;
        // Card 0 is the layout's own, so the clones start at 1 and are named party_notify2 to
        // party_notify4.
        for (var i = 1; i < Cards; i++)
            cPartyNotify[i] = GUtilCore.NewPrefabGameObj(party_notify.Owner, mGrid.Owner, $"party_notify{i + 1}").Get<MainUI_PartyNotify>();
        // Indexes start at 0, so the four cards take 0 to 3 and the button comes after them.
        // Without this, the clones would follow the button.
        btn_state.Transform.SiblingIndex = Cards;
        foreach (var card in cPartyNotify)
            card.Owner.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        // A newer controller may have registered itself before this one is destroyed; its
        // reference must survive.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    // The cards are refreshed regularly, because they show distances that change as my hero moves.
    protected override void OnEnabled() => Repeat(RefreshPartyInfo, 0, 0.5f);

    protected override void OnDisabled() => Cancel(RefreshPartyInfo);

    public void RefreshPartyInfo()
    {
        // A zone without an instance row also fails the pattern and shows the party.
        if (GExcelTableMgr.ZoneInstanceTable.TryGetData(GetCurrentZoneID()) is not { ZoneTeamInfoVisible: > 0 })
            ShowParty();
        else if (Clock.Real >= _teamFrom)
            ShowTeam();
    }

    /// <summary>In zones with teams, shows the nearby members of my team. Those with the lowest score come first, since they need help
    /// most.</summary>
    void ShowTeam()
    {
        // The team search is costlier than the party list, so it has its own pause. With a
        // configured pause of 2, a run at 10 makes the refreshes before 12 leave the cards as they
        // are.
        _teamFrom = Clock.Real + ConstDataMgr.GetDesignerConfigValue("TeamMemberInfoCooltime", 0);
        var range = ConstDataMgr.GetDesignerConfigValue("TeamMemberInfoRange", 0);
        var (me, others) = (
            GetCurrentPlayerPos(),
            NetObjectMgr.instance.GetEntityListByNetObjectType(eNetObjectType.OtherPlayerCharacter) ?? []
        );
        // Pairs each team member with his body in the scene; members without one are dropped
        // before their position is read. Squared distances are compared, so a range of 30 means
        // less than 900. Members without progress info get the highest score and so come last, and
        // equal scores are ordered by fewer kills.
        var near = ConstDungeon
            .mMyTeamMemberList.Where(static member => member.char_id != GetMyCharInfo()._charId)
            .Select(member => (Member: member, Body: others.Find(other => other._objectId == member.object_id)))
            .Where(mate => mate.Body != null && Vector3.DistanceSquared(mate.Body.Transform.Position, me) < range * range)
            .OrderBy(static mate => mate.Member.progress_info?.score ?? int.MaxValue)
            .ThenBy(static mate => mate.Member.progress_info?.kill_player ?? 0)
            .Take(Cards)
            .ToList();
        for (var i = 0; i < Cards; i++)
            if (i < near.Count)
                cPartyNotify[i].SetPartyNotify(near[i].Member, near[i].Body);
            else
                cPartyNotify[i].Owner.SetActive(false);
        var alone = near.Count == 0 && !ConstParty.IsPartyInstance(GetCurrentZoneID());
        btn_state.Owner.SetActive(alone);
        // Here the button only serves as a message that nobody is near. ShowParty makes it
        // clickable again.
        btn_state.Interactable = false;
        if (alone)
            (mTxtPartyState.Text, mSprPartyStateIcon.SpriteName) = (GetLanguageText("Msg_AroundNobodyOwnerUser"), "");
        mGrid.Reposition();
    }

    void ShowParty()
    {
        // Counts the cards in use, and then tells where hiding starts. In a party of three, my two
        // companions take cards 0 and 1, and cards 2 and 3 are hidden.
        var next = 0;
        foreach (var member in ConstParty.GetPartyInfo().member_list)
            if (member.char_id != GetMyCharInfo()._charId && next < Cards)
            {
                cPartyNotify[next++].SetPartyNotify(member);
                if (NetObjectMgr.instance.FindEntityFromAllObjects(member.object_id).Is(out var body))
                    body.ShowHPHUD();
            }
        for (; next < Cards; next++)
            cPartyNotify[next].Owner.SetActive(false);
        btn_state.Owner.SetActive(!ConstParty.IsPartyInstance(GetCurrentZoneID()));
        btn_state.Interactable = true;
        CheckPartyBtnState();
        mGrid.Reposition();
    }

    void CheckPartyBtnState()
    {
        // The order of the cases matters. A dungeon search wins even within a party, but a party
        // search counts only without one: a party in state FIND_PARTY still gets MANAGE_PARTY.
        var (state, party) = (GetMyCharInfo()._partyState, ConstParty.IsParty());
        (_partyBtnState, mTxtPartyState.Text, var icon) =
            state == ConstParty.PartyState.FIND_DUNGEON
                ? (PartyButtonState.WAITING_DUNGEON, GetLanguageText("UI_Party_DungeonSearching"), "00_icon_find")
            : !party && state == ConstParty.PartyState.FIND_PARTY
                ? (PartyButtonState.WAITING_PARTY, GetLanguageText("UI_Party_PartySearching"), "00_icon_find")
            : party ? (PartyButtonState.MANAGE_PARTY, GetLanguageText("UI_Party_PartyManage"), "00_icon_setting")
            : (PartyButtonState.FIND_PARTY, GetLanguageText("UI_Party_PartySearch"), "00_icon_plus");
        mSprPartyStateIcon.SpriteName = icon;
    }

    /// <summary>Shows a member's vote on his card; player id 0 means all members. The leader has started the vote, so he always counts as
    /// yes.</summary>
    public void SetPartyVoteState(long playerID, bool isShow, MainUI_PartyNotify.VoteState state)
    {
        // My hero has no card, since both lists leave him out.
        if (playerID == GetMyCharInfo()._charId)
            return;
        foreach (var card in cPartyNotify)
            if (playerID == 0 || card._charID == playerID)
                card.SetVoteState(isShow, ConstParty.IsMyPartyLeader(card._charID) ? MainUI_PartyNotify.VoteState.Yes : state);
    }

    /// <summary>
    /// Does the same in all button states; these only change the label and icon.
    /// </summary>
    [Callable]
    public void OnClick_PartyFind() => PopupPartyUI2.Toggle();
}
