/*
 * Lists the people the hero can invite, either friends or guild members depending on the chosen
 * pool, with those online first. While the page is enabled RefreshUI runs every second, which also
 * brings back an invite button once its waiting time is over. Sending an invitation records the
 * name and time, and IsInvitable consults that record.
 */
namespace Vandor.Client;

/// <summary>Page that lists friends and guild members to invite to the party.</summary>
public sealed class TabPartyInvite : PartyTab
{
    const float fInviteCooltime = 5;

    /// <summary>
    /// Time of the last invitation by character name. Being static, it outlives the page, so
    /// reopening the page does not shorten the wait.
    /// </summary>
    static readonly Dictionary<string, double> mRecentlyInvited = [];

    static void ForgetHero() => mRecentlyInvited.Clear();

    public TabRow pools;
    public UIScrollViewRecycle list;
    public SceneObject txt_nobody;

    protected override void OnCreated() => pools.Chose = _ => RefreshUI();

    protected override void OnEnabled() => Repeat(RefreshUI, 1, 1);

    protected override void OnDisabled() => Cancel(RefreshUI);

    public override void ShowUI()
    {
        ParentUI.SetBackButtonMethod(() => ParentUI.ShowPartyPopup(ePartyPopupOpenMode.PartyInfo));
        pools.Choose(0);
        list.ResetPosition();
    }

    void RefreshUI()
    {
        List<(CHAR_BASIC_INFO Who, bool Online)> people =
        [
            .. pools.Chosen == 0
                ? ConstSocial.GetFriendList().Select(friend => (friend.char_info, friend.logout_time == 0))
                : GetMyCharInfo()._guildInfo.guild_member_info_list.Select(member => (member.char_basic_info, member.online)),
        ];
        // Entries without character data would fail in Fill, and the hero cannot invite himself.
        people.RemoveAll(static entry => entry.Who == null || entry.Who.char_id == GetMyCharInfo()._charId);
        txt_nobody.SetActive(people.Count == 0);
        list.Show(people.OrderByDescending(static entry => entry.Online).ToList(), Fill);
    }

    /// <summary>
    /// Members of the party are refused. Others are free again after the interval: asked at 100, a
    /// character can be asked again from 105 on.
    /// </summary>
    static bool IsInvitable(CHAR_BASIC_INFO who) =>
        !ConstParty.IsMyPartyMember(who.char_id)
        && (!mRecentlyInvited.TryGetValue(who.char_name, out var asked) || asked + fInviteCooltime <= Clock.Time);

    void Fill(SceneObject row, (CHAR_BASIC_INFO Who, bool Online) entry)
    {
        var who = entry.Who;
        SocialRows.ShowWho(row, who.char_class, who.char_level, who.char_name);
        GUtilCore.SetActive(row, "blind", !entry.Online);
        GUtilCore.SetActive(row, "btn_invite", entry.Online && IsInvitable(who));
        GUtil.SetUIButtonOnClickEvent(
            row,
            "btn_invite",
            () =>
            {
                // The row may be older than the waiting time or the membership it showed, so the
                // test is repeated before sending.
                if (!IsInvitable(who))
                    return;
                GamePacket.instance.SendReq_InviteParty(who.char_name);
                // Recorded before the refresh, so that the button disappears at once.
                mRecentlyInvited[who.char_name] = Clock.Time;
                RefreshUI();
            }
        );
    }
}

/// <summary>
/// Friend has the value 0, the number that RefreshUI compares with the chosen pool.
/// </summary>
public enum eInvitePool
{
    Friend,
    Guild,
}
