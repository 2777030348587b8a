namespace Vandor.Client;

/// <summary>A small menu about somebody who was tapped in the talk or among friends.</summary>
public sealed class SimpleCharReference : Component
{
    const int GuildInvitations = 90;

    public Grid mGrid;
    public Label txt_name,
        txt_level;
    public Button btn_warp,
        btn_ask_friend,
        btn_remove_friend,
        btn_join_party,
        btn_invite_party,
        btn_give_party_leader,
        btn_kick_member,
        btn_join_guild,
        btn_invite_guild,
        btn_whisper,
        btn_char_detail,
        btn_block_player;

    PACKET_ACK_SIMPLE_REFERENCE_CHAR mTargetInfo;

    CHAR_BASIC_INFO Who => mTargetInfo.basic_info;

    static int Designed(string name) => (int)ConstDataMgr.GetDesignerConfigValue(name, 0);

    public void ShowSimpleCharReference(PACKET_ACK_SIMPLE_REFERENCE_CHAR target)
    {
        mTargetInfo = target;
        Owner.SetActive(target?.basic_info != null);
        if (!Owner.Active)
            return;
        txt_name.Text = GUtilCore.Literal(Who.char_name);
        txt_level.Text = StringFormatKey("UI_Char_Level", Who.char_level);
        ShowButtons();
        mGrid.Reposition();
    }

    void ShowButtons()
    {
        var (id, other) = (Who.char_id, Who.char_id != GetMyCharInfo()._charId);
        var (friend, guild, online) = (ConstSocial.GetFriendInfoByCharID(id), GetCurrentGuildID(), mTargetInfo.online);
        var (leads, fellow) = (ConstParty.IsParty() && ConstParty.IsMyPartyLeader(GetMyCharInfo()._charId), ConstParty.IsMyPartyMember(id));
        var searches = GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID()) is { PartySearchZone: 1 };
        Show(btn_ask_friend, other && friend == null);
        Show(btn_remove_friend, other && friend?.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND);
        // Whoever is in no party founds one by asking.
        Show(btn_invite_party, other && searches && mTargetInfo.party_id == 0 && !fellow && (leads || !ConstParty.IsParty()), online);
        Show(btn_join_guild, other && guild == 0 && mTargetInfo.guild_id > 0);
        Show(
            btn_invite_guild,
            other && guild > 0 && mTargetInfo.guild_id <= 0 && MayInviteToGuild,
            online && GetMyCharInfo()._level >= (GExcelTableMgr.UISubCategoryTable.TryGetData(GuildInvitations)?.UnlockLevel ?? 0)
        );
        Show(btn_whisper, other, online);
        Show(btn_warp, other, online && GetMyCharInfo()._level >= Designed("TeleportOpenCharacterLevel"));
        Show(btn_char_detail, other && Globals.isShowUserInfo);
        Show(btn_block_player, other && !GetMyCharInfo().IsTargetExistBlockList(id));
        Show(btn_join_party, other && !ConstParty.IsParty() && mTargetInfo.party_id > 0);
        Show(btn_give_party_leader, other && leads && fellow);
        Show(btn_kick_member, other && leads && fellow && ConstParty.IsAbleKickMember());
    }

    static void Show(Button button, bool shown, bool enabled = true)
    {
        button.Owner.SetActive(shown);
        button.Interactable = enabled;
    }

    static bool MayInviteToGuild =>
        GetMyCharInfo()._guildInfo.guild_member_info_list.Find(member => member.char_id == GetMyCharInfo()._charId) is { } me
        && GetMyCharInfo()
            ._guildInfo.guild_member_grade_authorize_info_list.Exists(right =>
                right.authorize_type == GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_INVITE
                && me.grade_type <= right.min_grade_type
            );

    [Callable]
    public void Close()
    {
        mTargetInfo = null;
        Owner.SetActive(false);
    }

    void Finish(Action send)
    {
        if (mTargetInfo != null)
            send();
        Close();
    }

    [Callable]
    public void OnClick_Whisper() => Finish(() => ChatBoard.ShowWhisperTab(Who.char_id, Who.char_name, Who.char_level, Who.char_class));

    [Callable]
    public void OnClick_AskFriend() => Finish(() => ConstSocial.AskFriend(Who.char_id, Who.char_name));

    [Callable]
    public void OnClick_RemoveFriend() => Finish(() => GamePacket.instance.SendReq_DeleteFriend(Who.char_id));

    [Callable]
    public void OnClick_JoinParty() => Finish(() => GamePacket.instance.SendReq_JoinSearchParty(mTargetInfo.party_id));

    [Callable]
    public void OnClick_InviteParty()
    {
        if (mTargetInfo == null || ConstSocial.InviteToParty(Who.char_name))
            Close();
    }

    [Callable]
    public void OnClick_GivePartyLeader() => Finish(() => GamePacket.instance.SendReq_ChangePartyLeader(Who.char_id));

    [Callable]
    public void OnClick_KickPartyMember() => Finish(() => GamePacket.instance.SendReq_KickPartyMember(Who.char_id));

    [Callable]
    public void OnClick_JoinGuild() => Finish(() => GamePacket.instance.SendReq_JoinRequestGuild(mTargetInfo.guild_id));

    [Callable]
    public void OnClick_InviteGuild() => Finish(() => ConstSocial.InviteToGuild(Who.char_name));

    [Callable]
    public void OnClick_CharDetail() => Finish(() => GamePacket.instance.SendReq_ReferenceChar(Who.char_id));

    [Callable]
    public void OnClick_BlockPlayer()
    {
        if (mTargetInfo != null)
            ConstSocial.AskToBlock(Who.char_id, Who.char_name);
    }

    /// <summary>To where he is, for a scroll or for money.</summary>
    [Callable]
    public void OnClick_Warp()
    {
        if (mTargetInfo == null)
            return;
        var id = Who.char_id;
        ConstTeleport.Ask(() =>
        {
            Close();
            GamePacket.instance.SendReq_TeleportToPlayer(id);
        });
    }
}
