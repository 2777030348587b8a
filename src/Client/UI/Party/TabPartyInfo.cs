/*
 * Draws the party from the state held by ConstParty and lets the hero act on it. ShowUI fills the
 * header and the buttons, then pads the member list with nulls up to the purpose's size, and Fill
 * turns each null into a free place. The click handlers check again what the buttons showed, since
 * the party or the zone may have changed since the last drawing, and then send a request or open
 * another window.
 */
namespace Vandor.Client;

/// <summary>Page about the hero's party: its purpose, its members, and the leader's buttons.</summary>
public sealed class TabPartyInfo : PartyTab
{
    public Label txt_category,
        txt_count,
        txt_access,
        txt_power,
        txt_start;
    public Sprite spr_icon,
        spr_zone;
    public Button btn_start,
        btn_quit;
    public SceneObject btn_dungeon,
        btn_recruit;
    public UIScrollViewRecycle list;

    static bool Leads => ConstParty.JudgeMyPositionState() == ePartyPosition.PartyLeader;
    static bool IsInside => ConstParty.IsPartyInstance(GetCurrentZoneID());

    public void ResetScroll() => list.ResetPosition();

    public override void ShowUI()
    {
        ParentUI.SetBackButtonMethod(null);
        // Without a party the labels keep their last content; only the back button has been
        // changed.
        if (!ConstParty.IsParty())
            return;
        var option = ConstParty.GetPartyOption();
        txt_power.Text = PowerOf(option);
        if (ConstParty.GetPartyPurpose() is not { } purpose)
            return;
        // A purpose with InstanceType 0 has no dungeon, so the zone picture, the start button and
        // the dungeon button are hidden.
        var dungeon = purpose.InstanceType != 0;
        ShowCategoryIcon(spr_icon, purpose);
        spr_zone.Owner.SetActive(dungeon);
        if (dungeon)
            ShowIcon(spr_zone, purpose);
        txt_category.Text = dungeon ? $"{GetLanguageText(purpose.CategoryName)}: {NameOf(purpose)}" : GetLanguageText(purpose.CategoryName);
        txt_access.Text =
            option.access_type == PARTY_ACCESS_TYPE.PARTY_ACCESS_PRIVATE
                ? GetLanguageText("UI_Party_Private")
                : GetLanguageText("UI_Party_Public");
        // Sorting by a bool in descending order puts the leader first, and the sort is stable, so
        // the others keep their order. ToList makes a separate list, so the nulls added below do
        // not reach the party's own member_list.
        var members = ConstParty
            .GetPartyInfo()
            .member_list.OrderByDescending(member => ConstParty.IsMyPartyLeader(member.char_id))
            .ToList();
        // Must be read before the padding below. With three members and room for five it shows 3 /
        // 5, and only then are two nulls added.
        txt_count.Text = $"{members.Count} / {purpose.MaxPartyMemberCount}";
        // Blue means that the purpose's minimum number of members is reached, which may be below
        // its maximum.
        txt_count.Color = members.Count >= ConstParty.GetPartyPurposeMinMember(purpose.MatchID) ? COLOR_BLUE : COLOR_RED;
        btn_dungeon.SetActive(dungeon && !IsInside);
        btn_start.Owner.SetActive(dungeon && Leads);
        // Null outside the party's dungeon, which leaves the buttons without an obstacle. For
        // quitting, being inside takes precedence over a running cast as the reason shown.
        var inside = IsInside ? GetLanguageText("UI_Party_InsideDungeon") : null;
        WhyNot.Set(btn_start, inside);
        WhyNot.Set(btn_quit, inside ?? (ConstDungeon.IsDungeonCasting() ? GetLanguageText("UI_Party_Leaving") : null));
        // A cast or any running search turns the label of the start button into Cancel.
        var waits = ConstDungeon.IsDungeonCasting() || ConstDungeon.GetDungeonSearchingCount() > 0;
        GUtil.SetUIButtonLabel(txt_start, GetLanguageText(waits ? "UI_CommonText_Cancel" : "UI_CommonText_Enter"));
        btn_recruit.SetActive(Leads);
        // Free places get a row with a button to invite someone.
        while (members.Count < purpose.MaxPartyMemberCount)
            members.Add(null);
        // Rows are keyed by character id; free places have the key null.
        list.Show(members, Fill, static member => member?.char_id);
    }

    /// <summary>
    /// A null member stands for a free place. Everything that needs a member is switched off for
    /// it, and the leader sees an invitation to click instead.
    /// </summary>
    void Fill(SceneObject row, PARTY_MEMBER_INFO member)
    {
        var isLeader = member != null && ConstParty.IsMyPartyLeader(member.char_id);
        GUtilCore.SetActive(row, "spr_leader", isLeader);
        GUtilCore.SetActive(row, "btn_promote", Leads && member != null && !isLeader);
        // The leader's own row never offers kicking; for the others ConstParty decides whether the
        // hero may kick.
        GUtilCore.SetActive(row, "btn_kick", member != null && !isLeader && ConstParty.IsAbleKickMember());
        GUtilCore.SetActive(row, "badge", member != null);
        GUtilCore.SetActive(row, "spr_plus", member == null && Leads);
        GUtilCore.GetChild<Label>(row, "txt_name").Alpha = member == null ? 0.6f : 1;
        if (member == null)
            GUtil.SetUILabelText(row, "txt_name", Leads ? GetLanguageText("UI_CommonText_Invite") : "");
        else
        {
            // The handlers hold the id, so a click concerns the character drawn here even if the
            // order of members has changed since.
            var id = member.char_id;
            SocialRows.ShowWho(row, member.class_id, member.level, member.name);
            GUtil.SetUIButtonOnClickEvent(row, "btn_kick", () => GamePacket.instance.SendReq_KickPartyMember(id));
            GUtil.SetUIButtonOnClickEvent(row, "btn_promote", () => GamePacket.instance.SendReq_ChangePartyLeader(id));
        }
        // The handler is set on rows with a member as well, where a click does nothing. Only a
        // free place leads to the invite page.
        GUtil.SetUIButtonOnClickEvent(
            row.Get<Button>(),
            () =>
            {
                if (member == null)
                    ParentUI.ShowPartyPopup(ePartyPopupOpenMode.PartyInvite);
            }
        );
    }

    [Callable]
    public void OnClickQuit()
    {
        // The same two conditions that block the button in ShowUI, tested at the moment of the
        // click.
        if (!IsInside && !ConstDungeon.IsDungeonCasting())
            GamePacket.instance.SendReq_LeaveParty();
    }

    /// <summary>Starts the party's dungeon, or stops the search that is running.</summary>
    [Callable]
    public void OnClickStart()
    {
        // Nothing starts unless the hero leads, the purpose has a dungeon, and the hero is not
        // already in its zone.
        if (!Leads || ConstParty.GetPartyPurpose() is not { InstanceType: not 0 } purpose || purpose.ZoneID == GetCurrentZoneID())
            return;
        // A running search is stopped, unless the purpose is a battlefield: that goes to
        // PartyDungeonStart even while a search exists.
        if (ConstDungeon.FirstSearch is { } search && ConstDungeon.GetDungeonInstanceType(purpose.ZoneID) != eInstanceType.BattleField)
            GamePacket.instance.SendReq_StopSearchJoinDungeon(search.Zone, search.Difficulty);
        else
            ConstDungeon.PartyDungeonStart(purpose.ZoneID);
    }

    [Callable]
    public void OnClickOpenDungeonUI()
    {
        // Mirrors the condition under which ShowUI shows the button.
        if (IsInside || ConstParty.GetPartyPurpose() is not { InstanceType: not 0 } purpose)
            return;
        ParentUI.CloseSelf();
        ConstDungeon.OpenDungeonPartyUI(purpose.ZoneID);
    }

    [Callable]
    public void OnClickRecruit()
    {
        ParentUI.CloseSelf();
        PopupPartyUI.OpenManagement();
    }
}
