/*
 * Popup for finding players for a dungeon, or for managing or finding a party. The static entry
 * points choose a tab through OnClick_TabBtn, and the tab's handler, ShowPage, fills the page.
 * PartyMgrController asks ConstParty at each Refresh whether the hero has a party, and switches
 * between PartyFindBoard and the boards for members and invitations. The buttons send requests
 * through GamePacket, and the boards show the result when they are drawn again.
 */
namespace Vandor.Client;

/// <summary>Popup with two tabs: finding players for a dungeon, and managing my party or finding one. The party window itself is <see
/// cref="PopupPartyUI2"/>.</summary>
public sealed class PopupPartyUI : ZonePopup<PopupPartyUI>
{
    /// <summary>
    /// Tab indexes, which must match the order of the tabs in mTabToggles.
    /// </summary>
    const int Dungeons = 0,
        Parties = 1;

    public TabRow mTabToggles;
    public PartyMgrController cPartyMgrController;
    public PartyDungeonFindController cDungeonFindController;
    public Label txt_parties;

    bool IsFinding => mTabToggles.Chosen == Dungeons;

    protected override void OnCreated() => mTabToggles.Chose = _ => ShowPage();

    /// <summary>
    /// Runs when a tab is chosen. The dungeon page keeps the kind chosen before, while the party
    /// page goes back to its members tab.
    /// </summary>
    void ShowPage()
    {
        txt_parties.Text = ConstParty.IsParty() ? GetLanguageText("UI_Party_Recruit") : GetLanguageText("UI_Party_PartySearch");
        if (IsFinding)
            cDungeonFindController.SetDungeonFindList();
        else
            cPartyMgrController.SetManageTab();
    }

    /// <summary>
    /// Shared way in for every opening: shows the popup, then chooses the tab, whose handler fills
    /// the page. Does nothing if there is no popup to get.
    /// </summary>
    static void OnClick_TabBtn(int tab)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        popup.mTabToggles.Choose(tab);
    }

    /// <summary>Opens on the dungeons if a search for one is running, else on the parties.</summary>
    public static void ShowPartyUI() =>
        OnClick_TabBtn(GetMyCharInfo()._partyState == ConstParty.PartyState.FIND_DUNGEON ? Dungeons : Parties);

    public static void OpenManagement() => OnClick_TabBtn(Parties);

    public static void ShowDungeonWaitUi() => OnClick_TabBtn(Dungeons);

    public override void OpenFromMenu() => ShowPartyUI();

    public static void ShowFound(List<PARTY_INFO> parties)
    {
        // An answer may arrive after the popup was closed, the tab was changed or the hero joined
        // a party. It is then dropped; the board asks anew when it is enabled.
        if (IsOpen && Self is var popup && popup.cPartyMgrController.cPartyFindBoard.Owner.ActiveInHierarchy)
            popup.cPartyMgrController.cPartyFindBoard.SetPartyFindBoard(parties);
    }

    /// <summary>Closes when the hero loses the party that the player was managing here.</summary>
    public override bool Lasts => IsFinding || ConstParty.IsParty() || !cPartyMgrController.IsManaging;

    /// <summary>
    /// Redraws the page without choosing a tab, so the player stays on the inner tab he is using.
    /// </summary>
    public override void PopupRefresh()
    {
        if (IsFinding)
            cDungeonFindController.Refresh();
        else
            cPartyMgrController.Refresh();
    }
}

/// <summary>Component of the second tab: members and invitations of my party, or the open parties if the hero has none.</summary>
public sealed class PartyMgrController : Component
{
    /// <summary>
    /// Index of the members tab; any other index shows the invitations.
    /// </summary>
    const int Members = 0;

    public TabRow tabs;
    public PartyMemberBoard cPartyMemberBoard;
    public PartyInviteBoard cPartyInviteBoard;
    public PartySettingSummary cPartySettingSummary;
    public PartyFindBoard cPartyFindBoard;

    /// <summary>
    /// Tells what the last Refresh drew, not whether the hero has a party now. PopupPartyUI.Lasts
    /// needs that difference: when the party is lost, IsParty() is already false but this is still
    /// true, so the popup closes. A Refresh before Lasts is read would turn the find board on and
    /// hide the loss.
    /// </summary>
    public bool IsManaging => !cPartyFindBoard.Owner.Active;

    protected override void OnCreated() => tabs.Chose = _ => Refresh();

    public void SetManageTab() => tabs.Choose(Members);

    public void Refresh()
    {
        var isMember = ConstParty.IsParty();
        tabs.Owner.SetActive(isMember);
        cPartySettingSummary.Owner.SetActive(isMember);
        cPartyFindBoard.Owner.SetActive(!isMember);
        cPartyMemberBoard.Owner.SetActive(isMember && tabs.Chosen == Members);
        cPartyInviteBoard.Owner.SetActive(isMember && tabs.Chosen != Members);
        if (!isMember)
        {
            // Draws the parties already known. Fresh ones are requested by the board's OnEnabled
            // when the lines above switch it on. The return keeps the member boards, which read
            // the hero's party, from being drawn without one.
            cPartyFindBoard.Show();
            return;
        }
        cPartySettingSummary.ShowSettingSummary();
        if (tabs.Chosen == Members)
            cPartyMemberBoard.ShowPartyMemberBoard();
        else
            cPartyInviteBoard.ShowInviteBoard();
    }
}

/// <summary>Component that shows the party's purpose and whether anyone may join; the leader can change the latter.</summary>
public sealed class PartySettingSummary : Component
{
    public Label txt_purpose,
        txt_access;
    public Button btn_access;

    public void ShowSettingSummary()
    {
        var isPrivate = ConstParty.GetPartyOption().access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE;
        txt_purpose.Text = PartyTab.FullNameOf(ConstParty.GetPartyPurpose());
        txt_access.Text = isPrivate ? GetLanguageText("UI_Party_Private") : GetLanguageText("UI_Party_Public");
        txt_access.Color = isPrivate ? COLOR_RED : COLOR_GREEN;
        btn_access.Owner.SetActive(ConstParty.IsParty());
        // The access is visible to each member, but the button's condition is met for the leader
        // alone.
        WhyNot.Set(btn_access, ConstParty.JudgeMyPositionState() == ePartyPosition.PartyLeader, "UI_Party_OnlyLeader");
    }

    [Callable]
    public void OnClick_PublicBtn()
    {
        // A copy: the party's own options change with the server's answer.
        var option = new PARTY_OPTION();
        ConstParty.CopyPartyOption(option);
        // Only the access type changes; the copy carries the other options along unchanged. Any
        // type other than private turns private.
        option.access_type =
            option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE
                ? PARTY_ACCESS_TYPE.PARTY_ACCESS_PUBLIC
                : PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE;
        GamePacket.instance.SendReq_ChangePartyOption(option);
    }
}

public sealed class PartyMemberBoard : Component
{
    public UIScrollViewRecycle list;
    public Button btn_promote;

    /// <summary>
    /// The Clock.Time from which the party may be announced again. It starts at 0, so the first
    /// announcement does not wait.
    /// </summary>
    double _promotesFrom;

    /// <summary>
    /// Needs a party, as the result of GetPartyInfo is used without a null check;
    /// PartyMgrController.Refresh calls this for members only.
    /// </summary>
    public void ShowPartyMemberBoard()
    {
        var my = GetMyCharInfo()._charId;
        var party = ConstParty.GetPartyInfo();
        // Puts the hero first and keeps the others in order. ToList makes a new list, so the empty
        // rows added below do not end up in the party's own data.
        var members = party.member_list.OrderByDescending(member => member.char_id == my).ToList();
        // The count is taken before the list is filled up. With 3 members and room for 5, the list
        // grows to 5 entries, two of them null, and the members' rows still read "3/5".
        var (count, most) = (members.Count, ConstParty.RoomOf(party));
        // Free places get a row of their own.
        while (members.Count < most)
            members.Add(null);
        list.Show(members, (row, member) => Fill(row, member, $"{count}/{most}"), static member => member?.char_id);
        UpdateBtn();
    }

    /// <summary>
    /// Draws a member, or a free place if member is null. A row can change from one to the other
    /// between draws, so both branches set the same elements.
    /// </summary>
    static void Fill(SceneObject row, PARTY_MEMBER_INFO member, string count)
    {
        GUtilCore.SetActive(row, "badge", member != null);
        GUtilCore.SetActive(row, "spr_plus", member == null);
        GUtil.SetUILabelText(row, "txt_count", member == null ? "" : count);
        var name = GUtilCore.GetChild<Label>(row, "txt_name");
        name.Color = member?.char_id == GetMyCharInfo()._charId ? COLOR_GREEN : COLOR_WHITE;
        if (member == null)
        {
            name.Text = GetLanguageText("UI_Party_PartyInvite");
            GUtil.SetUILabelText(row, "txt_place", "");
            GUtilCore.SetActive(row, "btn_leader", false);
            GUtilCore.SetActive(row, "btn_remove", false);
            return;
        }
        // leads is about the player's own hero, isLeader about the member in this row. The click
        // handlers below keep the values of this draw.
        var (id, leads, isLeader) = (
            member.char_id,
            ConstParty.JudgeMyPositionState() == ePartyPosition.PartyLeader,
            ConstParty.IsMyPartyLeader(member.char_id)
        );
        SocialRows.ShowWho(row, member.class_id, member.level, member.name);
        // The server tells a member's new zone only to the others.
        var place = id == GetMyCharInfo()._charId ? GetCurrentZoneID() : member.zone_id;
        GUtil.SetUILabelText(row, "txt_place", GExcelTableMgr.ZoneTable.TryGetData(place) is { } zone ? GetLanguageText(zone.Name) : "");
        // The button is also the leader's mark: the leader's row shows it to everyone, other rows
        // only to the leader, with the icon for handing over the lead.
        GUtilCore.SetActive(row, "btn_leader", isLeader || leads);
        GUtil.SetUISpriteAtlasSpr(row, "btn_leader/icon", "MainUI_Atlas2", isLeader ? "20_icon_leader" : "20_icon_leader_give");
        GUtilCore.SetActive(row, "btn_remove", leads && !isLeader);
        GUtil.SetUIButtonOnClickEvent(
            row,
            "btn_leader",
            () =>
            {
                // On the leader's own row the button is just a mark, so a click sends nothing.
                if (leads && !isLeader)
                    GamePacket.instance.SendReq_ChangePartyLeader(id);
            }
        );
        GUtil.SetUIButtonOnClickEvent(row, "btn_remove", () => GamePacket.instance.SendReq_KickPartyMember(id));
    }

    /// <summary>
    /// Gives the first reason that applies: not the leader, party full, party private, announced
    /// too recently. Null means there is none.
    /// </summary>
    void UpdateBtn() =>
        WhyNot.Set(
            btn_promote,
            ConstParty.JudgeMyPositionState() != ePartyPosition.PartyLeader ? GetLanguageText("UI_Party_OnlyLeader")
                : ConstParty.IsPartyFull() ? GetLanguageText("UI_Party_IsFull")
                : ConstParty.GetPartyOption().access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE ? GetLanguageText("UI_Party_OpenFirst")
                : Clock.Time < _promotesFrom ? GetLanguageText("UI_Why_JustDone")
                : null
        );

    /// <summary>
    /// The wait runs out without an event that would redraw the button, so its state is checked
    /// repeatedly while the board is enabled. OnDisabled ends this.
    /// </summary>
    protected override void OnEnabled() => Repeat(UpdateBtn, 1, 1);

    protected override void OnDisabled() => Cancel(UpdateBtn);

    /// <summary>Announces in the chat that the party is looking for members.</summary>
    [Callable]
    public void OnClick_PromoteBtn()
    {
        // Keeps a second quick click from sending another announcement.
        if (Clock.Time < _promotesFrom)
            return;
        // With a delay of 30 at time 100, this becomes 130: a click at 129 is ignored, one at 130
        // passes. The default of 0 means no wait.
        _promotesFrom = Clock.Time + ConstDataMgr.GetDesignerConfigValue("Party_Promote_Delay", 0f);
        GamePacket.instance.SendReq_PromoteParty();
        GamePacket.instance.SendReq_Chat(
            MESSAGE_TYPE.MESSAGE_PROMOTE,
            ConstSocial.ChangePartyOptionToChatMessage(ConstParty.GetPartyOption()),
            0
        );
        // Shows the wait at once instead of at the next repeat.
        UpdateBtn();
    }

    [Callable]
    public void OnClick_LeaveParty() => GamePacket.instance.SendReq_LeaveParty();
}

/// <summary>Board that lists friends and guild members who are online and can be invited.</summary>
public sealed class PartyInviteBoard : Component
{
    public TabRow categories;
    public UIScrollViewRecycle list;
    public SceneObject txt_nobody;

    protected override void OnCreated() => categories.Chose = _ => Refresh();

    /// <summary>
    /// Keeps the category chosen before; a negative index becomes 0, the friends.
    /// </summary>
    public void ShowInviteBoard() => categories.Choose(Math.Max(0, categories.Chosen));

    void Refresh()
    {
        // Both sources are reduced to the same character data. Friends come already filtered for
        // being online, guild members are filtered here. Entries without data, the hero himself
        // and members of his party are then left out.
        var people = (
            categories.Chosen == 0
                ? ConstSocial.GetOnlineFriendList().Select(friend => friend.char_info)
                : ConstUtil
                    .GetMyCharInfo()
                    ._guildInfo.guild_member_info_list.Where(member => member.online)
                    .Select(member => member.char_basic_info)
        )
            .Where(who => who != null && who.char_id != GetMyCharInfo()._charId && !ConstParty.IsMyPartyMember(who.char_id))
            .ToList();
        txt_nobody.SetActive(people.Count == 0);
        list.Show(
            people,
            static (row, who) =>
            {
                SocialRows.ShowWho(row, who.char_class, who.char_level, who.char_name);
                GUtil.SetUIButtonOnClickEvent(row, "btn_invite", () => ConstSocial.InviteToParty(who.char_name));
            }
        );
    }
}
