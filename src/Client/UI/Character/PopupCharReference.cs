/*
 * Shows another player's hero from the data handed in and offers actions on him. ShowCharReference
 * stores that data, opens the popup, writes title and level, and has PopupCharEquipSlot draw the
 * figure; ShowButtons then settles which buttons appear and why some are barred. PopupRefresh
 * repeats only ShowButtons, so title, level and figure stay as they were at opening. The click
 * handlers read the stored target and pass the action to the server or to a shared helper.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup about another player's hero: appearance, equipment, and buttons to whisper, invite, teleport and so on.</summary>
public sealed class PopupCharReference : BasePopup
{
    public Label txt_title,
        txt_level;
    public Grid Menu;

    CHAR_EXTERIOR_INFO mTargetInfo;

    public CHAR_EXTERIOR_INFO _targetInfo => mTargetInfo;

    /// <summary>
    /// Throws while no target is stored, so ShowCharReference must have run first. It accepts only
    /// data with basic_info, which this and CharName rely on.
    /// </summary>
    long TargetId => mTargetInfo.basic_info.char_id;
    string CharName => mTargetInfo.basic_info.char_name;

    protected override void OnDisabled()
    {
        // Hidden before the change is announced, because the refresh may show the figure again for
        // my hero. In the other order this call could hide it again.
        PopupCharEquipSlot.Hide();
        // The window behind the popup shows my hero again.
        Records.Changed();
    }

    public void ShowCharReference(CHAR_EXTERIOR_INFO charInfo)
    {
        if (charInfo?.basic_info == null)
            return;
        isCreatedOrSet();
        mTargetInfo = charInfo;
        PopupUIMgr.instance.OpenPopup(Owner);
        // Player and guild names go through Literal, as label text may carry colour tags in square
        // brackets.
        var name = GUtilCore.Literal(CharName);
        txt_title.Text = string.IsNullOrEmpty(charInfo.guild_name) ? name : $"<{GUtilCore.Literal(charInfo.guild_name)}> {name}";
        txt_level.Text = string.Create(CultureInfo.InvariantCulture, $"Lv.{charInfo.basic_info.char_level}");
        if (PopupCharEquipSlot.Find().Is(out var figure))
            figure.ShowUIOtherCharModel(charInfo);
        ShowButtons();
    }

    public void Refresh() => PopupRefresh();

    public override void PopupRefresh()
    {
        // The target is null until the popup has been shown once, and ShowButtons can't work
        // without it.
        if (mTargetInfo != null && Owner.ActiveInHierarchy)
            ShowButtons();
    }

    FRIEND_INFO Friend => GetMyCharInfo()._allFriendInfoList.Find(friend => friend.char_id == TargetId);

    void ShowButtons()
    {
        foreach (
            var (name, isShown, why) in ConstSocial.WhatToAsk(TargetId, mTargetInfo.online, mTargetInfo.party_id, mTargetInfo.guild_id)
        )
        {
            // Only the warp button depends on the target's zone; the others run through the same
            // checks with 0.
            var there = name == "btn_warp" ? (int)mTargetInfo.zone_id : 0;
            // CanReach turns false only for a zone row with IsInstanceZone above 0, so a zone
            // without a row still shows the button. A reason from WhatToAsk goes before the one
            // about closed ground.
            SocialRows.Show(
                Menu,
                name,
                isShown && CanReach(there),
                why ?? (DungeonLock.IsGroundOpen(there) ? null : GetLanguageText("UI_Dungeon_ClosedToYou"))
            );
        }
        // Depends on where my own hero stands: a dungeon bars the duel before the target's state
        // is looked at.
        SocialRows.Show(
            Menu,
            "btn_invite_duel",
            TargetId != GetMyCharInfo()._charId,
            ConstDungeon.IsDungeon(GetCurrentZoneID())
                ? GetLanguageText("UI_UserInfo_NoDuelHere")
                : ConstSocial.WhyAway(TargetId, mTargetInfo.online)
        );
        // Runs last, once each button is shown or hidden, so that the grid is laid out for the
        // final set.
        Menu.Reposition();
    }

    /// <summary>Whether my hero can teleport to a hero in that zone; not into dungeons.</summary>
    static bool CanReach(int zone) => GExcelTableMgr.ZoneTable.TryGetData(zone) is not { IsInstanceZone: > 0 };

    [Callable]
    public void OnClick_Whisper()
    {
        // Closing keeps mTargetInfo, so the target can still be read on the next line.
        CloseSelf();
        ChatBoard.ShowWhisperTab(TargetId, CharName, mTargetInfo.basic_info.char_level, mTargetInfo.basic_info.char_class);
    }

    [Callable]
    public void OnClick_Warp()
    {
        // Copied so that a later yes teleports to the player who was asked about, even if the
        // popup has moved on to another.
        var id = TargetId;
        ConstTeleport.Ask(() => GamePacket.instance.SendReq_TeleportToPlayer(id));
    }

    [Callable]
    public void OnClick_AskFriend() => ConstSocial.AskFriend(TargetId, CharName);

    [Callable]
    public void OnClick_RemoveFriend()
    {
        // Looked up at the click, and nothing happens if the player isn't in the list. An entry in
        // state ASK gets a notice instead of a delete request.
        if (Friend is { } friend)
        {
            if (friend.friend_state == FRIEND_INFO.FRIEND_STATE.ASK)
                GameMsgCore.Notice("GameMsgNotice_Friend_RequestError");
            else
                GamePacket.instance.SendReq_DeleteFriend(TargetId);
        }
    }

    [Callable]
    public void OnClick_JoinParty()
    {
        if (ConstParty.IsParty())
            GameMsgCore.Notice("GameMsgNotice_Party_AlreadyParty");
        else
            GamePacket.instance.SendReq_JoinSearchParty(mTargetInfo.party_id);
    }

    [Callable]
    public void OnClick_InviteParty() => ConstSocial.InviteToParty(CharName);

    [Callable]
    public void OnClick_GivePartyLeader() => GamePacket.instance.SendReq_ChangePartyLeader(TargetId);

    [Callable]
    public void OnClick_KickPartyMember() => GamePacket.instance.SendReq_KickPartyMember(TargetId);

    [Callable]
    public void OnClick_JoinGuild()
    {
        // No second request is sent to a guild that already has one.
        if (!ConstGuild.IsRequestedGuild(mTargetInfo.guild_id))
            GamePacket.instance.SendReq_JoinRequestGuild(mTargetInfo.guild_id);
    }

    [Callable]
    public void OnClick_InviteGuild() => ConstSocial.InviteToGuild(CharName);

    [Callable]
    public void OnClick_InviteDuel() => ConstSocial.InviteDuel(TargetId, CharName);

    [Callable]
    public void OnClick_BlockPlayer() => ConstSocial.AskToBlock(TargetId, CharName);

    [Callable]
    public void OnClick_CloseAllButton() => CloseSelf();
}
