/*
 * Shows what can be done with one player, from the packet that the server sent about him.
 * ShowSimpleCharReference stores the packet and ShowButtons lets ConstSocial decide which buttons
 * appear and why one can't be used. A click normally goes through Finish, which sends the request
 * and closes the menu; party invitations, blocking and teleporting handle closing in their own
 * way.
 */
namespace Vandor.Client;

/// <summary>Small menu about a player who was clicked in the chat or in the friends list.</summary>
public sealed class SimpleCharReference : Component
{
    public Grid mGrid;
    public Label txt_name,
        txt_level;

    /// <summary>
    /// Null after Close. Who reads through it, so handlers must test it first.
    /// </summary>
    PACKET_ACK_SIMPLE_REFERENCE_CHAR mTargetInfo;

    CHAR_BASIC_INFO Who => mTargetInfo.basic_info;

    public void ShowSimpleCharReference(PACKET_ACK_SIMPLE_REFERENCE_CHAR target)
    {
        mTargetInfo = target;
        // An answer without basic info hides the menu, and the texts and buttons are then left
        // alone.
        Owner.SetActive(target?.basic_info != null);
        if (!Owner.Active)
            return;
        txt_name.Text = GUtilCore.Literal(Who.char_name);
        txt_level.Text = StringFormatKey("UI_Char_Level", Who.char_level);
        ShowButtons();
    }

    /// <summary>Updates the buttons, for instance after a friend has come online or left.</summary>
    public void Refresh()
    {
        if (mTargetInfo?.basic_info != null)
            ShowButtons();
    }

    void ShowButtons()
    {
        // Runs again on each refresh, so the buttons follow changes in my own friends, party or
        // guild as far as WhatToAsk looks at them.
        foreach (
            var (name, isShown, why) in ConstSocial.WhatToAsk(Who.char_id, mTargetInfo.online, mTargetInfo.party_id, mTargetInfo.guild_id)
        )
            SocialRows.Show(mGrid, name, isShown, why);
        SocialRows.Show(mGrid, "btn_char_detail", Who.char_id != GetMyCharInfo()._charId && Globals.isShowUserInfo);
        // Has to follow the showing and hiding, so that the grid arranges the final set of
        // buttons.
        mGrid.Reposition();
    }

    [Callable]
    public void Close()
    {
        mTargetInfo = null;
        Owner.SetActive(false);
    }

    /// <summary>
    /// The action runs before Close because the lambdas read Who and mTargetInfo, which Close
    /// clears. A second click finds null and sends nothing.
    /// </summary>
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
        // Closes only if InviteToParty returns true, so otherwise the menu stays for another try.
        // The null test comes first to keep Who from being read without a target.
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

    /// <summary>
    /// Only starts the question about blocking; the menu isn't closed here.
    /// </summary>
    [Callable]
    public void OnClick_BlockPlayer()
    {
        if (mTargetInfo != null)
            ConstSocial.AskToBlock(Who.char_id, Who.char_name);
    }

    /// <summary>Teleports my hero to the player, for a scroll or for money.</summary>
    [Callable]
    public void OnClick_Warp()
    {
        if (mTargetInfo == null)
            return;
        // The id is copied because the action may run later, when the menu may be closed or show
        // someone else; Close also clears the target just before the request.
        var id = Who.char_id;
        ConstTeleport.Ask(() =>
        {
            Close();
            GamePacket.instance.SendReq_TeleportToPlayer(id);
        });
    }
}
