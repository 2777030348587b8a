/*
 * Shows the open parties to a hero without one and lets him join. PartyFindBoard requests them
 * when it is enabled; the answer comes back through PopupPartyUI.ShowFound to SetPartyFindBoard,
 * which stores it and draws the rows. A clicked row hands its party to Look, which shows it on the
 * PartyInfoBoard with its purpose, requirements and members. Joining and quick joining only send
 * requests here.
 */
namespace Vandor.Client;

/// <summary>Board that lists all open parties, for heroes without one. A click shows a party's members.</summary>
public sealed class PartyFindBoard : Component
{
    public UIScrollViewRecycle list;
    public Label txt_none,
        txt_quick;
    public PartyInfoBoard info;

    /// <summary>
    /// The parties of the last answer, kept so that Show can redraw without a new request.
    /// </summary>
    readonly List<PARTY_INFO> mPartyInfoList = [];
    /// <summary>
    /// ID of the party clicked last. An ID outlives the PARTY_INFO objects, which each answer
    /// replaces.
    /// </summary>
    int _looked;

    protected override void OnCreated() => Redraw.With(this, eRecord.Party, Search);

    protected override void OnEnabled() => Search();

    void Search()
    {
        // A hidden board does not ask, since PopupPartyUI.ShowFound would drop the answer under
        // the same condition.
        if (Owner.ActiveInHierarchy)
            GamePacket.instance.SendReq_SearchParty(ConstParty.GetPartyOption());
    }

    public void SetPartyFindBoard(List<PARTY_INFO> parties)
    {
        // Parties without a leader are left out because PartyFindScrollItem reads the leader's
        // class, level and name without a null check.
        mPartyInfoList.Refill(parties.FindAll(static party => ConstParty.GetPartyLeaderInfo(party) != null));
        Show();
    }

    public void Show()
    {
        var seeks = ConstParty.IsSeekingParty;
        txt_none.Owner.SetActive(mPartyInfoList.Count == 0);
        txt_none.Text = seeks ? GetLanguageText("UI_Party_PartySearching") : GetLanguageText("UI_Party_NoneOpen");
        GUtil.SetUIButtonLabel(txt_quick, GetLanguageText(seeks ? "UI_PartyMatch_Find_MatchCancel" : "UI_PartyMatch_Find_FastEnter"));
        list.Show(
            mPartyInfoList,
            (row, party) => row.Get<PartyFindScrollItem>().SetFindScrollItem(party, Look),
            static party => party.party_id
        );
        // Keeps the clicked party in view while it is listed, else shows the first one. With 8
        // clicked, the list 5, 8, 9 shows 8; an answer of 5, 9 shows 5, and 8 returns if it is
        // listed again. An empty list passes null, which hides the board.
        info.ShowPartyInfoBoard(mPartyInfoList.Find(party => party.party_id == _looked) ?? mPartyInfoList.FirstOrDefault());
    }

    void Look(PARTY_INFO party)
    {
        _looked = party.party_id;
        info.ShowPartyInfoBoard(party);
    }

    /// <summary>
    /// Reads the seeking state again at the click, so the request fits the present state and not
    /// the label drawn earlier.
    /// </summary>
    [Callable]
    public void OnClick_QuickJoinBtn()
    {
        if (ConstParty.IsSeekingParty)
            GamePacket.instance.SendReq_StopQuickJoinParty();
        else
            GamePacket.instance.SendReq_QuickJoinParty(ConstParty.GetPartyOption());
    }
}

/// <summary>List row for an open party, with its leader and the number of members.</summary>
public sealed class PartyFindScrollItem : Component
{
    public RankBadge badge;
    public Label txt_name,
        txt_count;

    PARTY_INFO mPartyInfo;
    Action<PARTY_INFO> _tapped;

    public void SetFindScrollItem(PARTY_INFO party, Action<PARTY_INFO> tapped)
    {
        (mPartyInfo, _tapped) = (party, tapped);
        var leader = ConstParty.GetPartyLeaderInfo(party);
        SocialRows.ShowWho(badge, txt_name, leader.class_id, leader.level, leader.name);
        // Members against places: 3 members in a party with room for 5 read "3/5".
        txt_count.Text = $"{party.member_list.Count}/{ConstParty.RoomOf(party)}";
    }

    [Callable]
    public void OnClick_ScrollItem() => _tapped(mPartyInfo);
}

/// <summary>Board about another party: its purpose, its members, and a button to join.</summary>
public sealed class PartyInfoBoard : Component
{
    public PartyDungeonDifficultyItem purpose;
    public PartySettingBoard setting;
    public UIListView list;
    public Button btn_join;

    PARTY_INFO mPartyInfo;

    public void ShowPartyInfoBoard(PARTY_INFO partyInfo)
    {
        mPartyInfo = partyInfo;
        Owner.SetActive(partyInfo != null);
        if (partyInfo == null)
            return;
        purpose.SetLabel(PartyTab.FullNameOf(ConstParty.GetPartyPurpose(partyInfo)));
        setting.ShowSettingBoard(partyInfo.party_option);
        // The last place still counts as free: 4 of 5 can be joined, 5 of 5 cannot.
        WhyNot.Set(btn_join, partyInfo.member_list.Count < ConstParty.RoomOf(partyInfo), "UI_Party_IsFull");
        // True sorts above false, so the leader comes first and the others keep their order. The
        // sorted copy leaves the party's own list untouched.
        var members = partyInfo.member_list.OrderByDescending(member => member.char_id == partyInfo.party_leader_id).ToList();
        list._scrollView.Show(
            members,
            (row, member) => row.Get<PartyFindMemberScrollItem>().SetPartyMemberInfo(member, partyInfo),
            static member => member.char_id
        );
    }

    [Callable]
    public void OnClick_JoinBtn() => GamePacket.instance.SendReq_JoinSearchParty(mPartyInfo.party_id);
}

public sealed class PartyFindMemberScrollItem : Component
{
    public RankBadge badge;
    public Label txt_name,
        txt_class;
    public SceneObject spr_leader;

    PARTY_MEMBER_INFO mMemberInfo;

    public void SetPartyMemberInfo(PARTY_MEMBER_INFO member, PARTY_INFO party)
    {
        mMemberInfo = member;
        SocialRows.ShowWho(badge, txt_name, member.class_id, member.level, member.name);
        txt_class.Text = GetLanguageText(GExcelTableMgr.ClassTable.TryGetData(member.class_id)?.Name);
        spr_leader.SetActive(member.char_id == party.party_leader_id);
    }

    /// <summary>
    /// Requests the character's details only if the global switch allows it and the ID is above 0.
    /// </summary>
    [Callable]
    public void OnClick_ScrollItem()
    {
        if (Globals.isShowUserInfo && mMemberInfo.char_id > 0)
            GamePacket.instance.SendReq_ReferenceChar(mMemberInfo.char_id);
    }
}

/// <summary>Component that shows the purpose of a party.</summary>
public sealed class PartyDungeonDifficultyItem : Component
{
    public Label txt_difficulty;

    public void SetLabel(string text) => txt_difficulty.Text = text;
}

/// <summary>Component that shows a party's requirements. The leader changes them in the party window.</summary>
public sealed class PartySettingBoard : Component
{
    public Label txt_public,
        txt_private,
        txt_power;

    /// <summary>
    /// Accepts a null option, which reads as a public party without a power requirement.
    /// </summary>
    public void ShowSettingBoard(PARTY_OPTION option)
    {
        SetAccessType(option);
        txt_power.Text = $"{GetLanguageText("UI_Party_RequirePower")}: {PowerOf(option)}";
    }

    /// <summary>
    /// A null option and a requirement of 0 or less give the same text, that any power will do.
    /// </summary>
    static string PowerOf(PARTY_OPTION option) =>
        option is { require_power: > 0 } ? GUtilCore.NumberToCommaText(option.require_power) : GetLanguageText("UI_Party_Wahtever");

    public void SetAccessType(PARTY_OPTION option)
    {
        // Anything but private counts as public, a missing option included.
        var isPrivate = option?.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE;
        Mark(txt_public, "UI_Party_Public", !isPrivate);
        Mark(txt_private, "UI_Party_Private", isPrivate);
    }

    /// <summary>
    /// Both labels keep their text; the one that applies gets the tick and the green color.
    /// </summary>
    static void Mark(Label label, string key, bool applies) =>
        (label.Text, label.Color) = ((applies ? "✓ " : "") + GetLanguageText(key), applies ? COLOR_GREEN : COLOR_LIGHTGRAY);
}
